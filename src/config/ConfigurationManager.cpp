#include "config/ConfigurationManager.h"

#include "config/ConfigurationFiles.h"
#include "config/RoomsAbove.h"
#include "config/build/BuildConfigurationHandling.h"
#include "config/build/ServerData.h"
#include "config/document/ConfigurationParser.h"
#include "config/texts/LocalizationManager.h"
#include "core/text/Translation.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/web/Http.h"

namespace {

constexpr const char* latestVersionId = "k_lstvrs_cnf";
constexpr const char* latestClientVersionId = "k_lstclt_cnf";
constexpr const char* forceClearBundlesAttempts = "k_frcclrbnds_cnf";
constexpr int attemptsAfterFailure = 2;

Ref<ConfigurationManager> instance;

std::string WithoutSlashes(std::string text, bool alsoInFront) {
    while (!text.empty() && text.back() == '/') text.pop_back();
    while (alsoInFront && !text.empty() && text.front() == '/') text.erase(0, 1);
    return text;
}

std::string Address(const std::string& file) {
    const auto& base = BuildConfigurationHandling::ConfigurationData;
    return base ? WithoutSlashes(base->GetCurrentValue(), false) + "/" + file : std::string();
}

/// The number keeps caches on the way from answering with an old version.
std::string VersionFileAddress() {
    const auto& name = BuildConfigurationHandling::LatestFileNameData;
    return Address((name ? name->GetCurrentValue() : "latest.txt") + "?p=" + std::to_string(Random::Shared().Whole(111111, 999999)));
}

ConditionAwaiter EndOf(std::shared_ptr<HttpRequest> request) {
    return {[request = std::move(request)] { return request->IsDone(); }};
}

}  // namespace

REGISTER(ConfigurationManager) {
    FIELDS(ClearBundleVersion, PromoSystems);
}

ConfigurationManager* ConfigurationManager::Instance() {
    return instance.Get();
}
void ConfigurationManager::OnWake() {
    instance = this;
}
void ConfigurationManager::OnStart() {
    CheckConfigurationFile();
}

void ConfigurationManager::CheckConfigurationFile() {
    DataReady = false;
    checkAgain = load.IsRunning();
    if (!checkAgain) load = Start(Load());
}

Routine ConfigurationManager::Load() {
    do {
        checkAgain = false;
        DataReady = false;
        IsUploadingConfig = true;
        const std::shared_ptr<HttpRequest> versionFile = Http::Get(VersionFileAddress());
        ConditionAwaiter answer = EndOf(versionFile);
        co_await answer;

        const auto files = std::make_shared<ConfigurationFiles>(PromoSystems);
        const ConfigurationDecision decision = DecideConfiguration(Facts(versionFile.get(), *files));
        newestVersion = configHasChanged ? std::max(newestVersion, decision.version) : decision.version;  // announced meanwhile
        if (decision.source == ConfigurationSource::Download) {
            Routine download = Download(files, decision.version);
            co_await download;
        }

        usedVersion = decision.version;
        if (!Take(*files, decision.source)) {
            Take(*files, ConfigurationSource::BuiltIn);
            usedVersion = DEFAULT_LATEST;
            if (!configHasChanged) newestVersion = DEFAULT_LATEST;  // matches can be played with these, too
        }
        Process(*files);
    } while (checkAgain);
}

Routine ConfigurationManager::Download(std::shared_ptr<ConfigurationFiles> files, int version) {
    std::vector<std::shared_ptr<HttpRequest>> requests;
    for (const ConfigurationFiles::File& file : files->All())
        requests.push_back(Http::Get(Address(std::to_string(version) + "/" + file.serverName)));
    for (size_t i = 0; i < requests.size(); i++) {
        const std::shared_ptr<HttpRequest> request = requests[i];
        ConditionAwaiter answer = EndOf(request);
        co_await answer;
        if (request->Succeeded()) files->All()[i].text = request->Body();
    }
}

ConfigurationFacts ConfigurationManager::Facts(const HttpRequest* versionFile, const ConfigurationFiles& files) const {
    ConfigurationFacts facts;
    if (versionFile->Succeeded()) facts.latest = ReadVersionFile(versionFile->Body());
    if (Settings::Player().Has(latestVersionId)) facts.stored = Settings::Player().GetInt(latestVersionId);
    facts.filesMissing = !files.AreSaved();
    facts.localServer = ServerData::Current().IsLocal();
    if (!facts.latest) Log::Warning("The newest configuration version is unknown: {}", versionFile->Error());
    return facts;
}

bool ConfigurationManager::Take(ConfigurationFiles& files, ConfigurationSource source) {
    switch (source) {
        case ConfigurationSource::Saved: return files.LoadSaved();
        case ConfigurationSource::Download:
            if (!files.Validate("downloaded")) return false;
            break;
        case ConfigurationSource::BuiltIn:
            if (!files.LoadBuiltIn()) return false;
            break;
    }
    areFilesSaved = files.Save();
    return true;
}

void ConfigurationManager::Process(const ConfigurationFiles& files) {
    if (LocalizationManager* texts = LocalizationManager::Instance()) texts->ReloadTexts();
    ConfigurationParser::Initialize(files.GameConfig());
    VersionMatrix::Rebuild();
    InitializeClientVersionIds();
    InitializeHandlers();
    treatABTestString = files.Text(ConfigurationFiles::TREAT_AB_TEST_FILE);
    promoTexts.clear();
    for (const std::string& promotion : PromoSystems) promoTexts.emplace_back(promotion, files.Text(promotion));
    if (IWaitingPopup* popup = RoomAbove<IWaitingPopup>()) popup->Hide();

    if (areFilesSaved)  // else the next start must fetch them again
        Settings::Player().SetInt(latestVersionId, ServerData::Current().IsLocal() ? 0 : *usedVersion);
    IsUploadingConfig = false;
    DataReady = !checkAgain;
    if (DataReady) ConfigurationFileProcessed.Raise();
}

void ConfigurationManager::InitializeClientVersionIds() {
    Settings& settings = Settings::Player();
    const int lastClient = settings.GetInt(latestClientVersionId, -1), thisClient = VersionMatrix::Current();
    const int attemptsLeft = settings.GetInt(forceClearBundlesAttempts, -1);

    const bool isNewer = ClearBundleVersion >= 0 && lastClient < ClearBundleVersion && ClearBundleVersion <= thisClient;
    if (std::exchange(firstBundleCrearAttempt, false) && (attemptsLeft >= 0 || isNewer)) {
        IContentPackCache* packs = RoomAbove<IContentPackCache>();
        const bool cleared = packs && packs->Clear();
        settings.SetInt(forceClearBundlesAttempts, cleared ? -1 : attemptsLeft < 0 ? attemptsAfterFailure : attemptsLeft - 1);
    }
    settings.SetInt(latestClientVersionId, thisClient);
}

void ConfigurationManager::OnSessionStateReceived(int latest_configuration) {
    if (GetUsedConfigurationVersion() < latest_configuration) CheckConfigurationFile();
}

void ConfigurationManager::OnConfigChanged(int latest_configuration) {
    if (GetUsedConfigurationVersion() >= latest_configuration) return;
    newestVersion = latest_configuration;
    configHasChanged = true;
}

bool ConfigurationManager::CheckIfConfigHasChangedAndUpdateIfNeeded() {
    if (!std::exchange(configHasChanged, false) || HasLastConfigDownloaded()) return false;
    if (IWaitingPopup* popup = RoomAbove<IWaitingPopup>()) popup->Show(Translation::Text("menu_updating"));
    CheckConfigurationFile();
    return true;
}

bool ConfigurationManager::HasLastConfigDownloaded() const {
    return GetUsedConfigurationVersion() >= newestVersion;
}
int ConfigurationManager::GetUsedConfigurationVersion() const {
    return usedVersion ? *usedVersion : Settings::Player().GetInt(latestVersionId, 0);
}

std::string ConfigurationManager::GetAssetBundlePath() const {
    return WithoutSlashes(BuildConfigurationHandling::AssetBundlePathData->GetCurrentValue(), false) + "/" +
           WithoutSlashes(BuildConfigurationHandling::AssetBundlePostfixData->GetCurrentValue(), true) + "/";
}

std::string ConfigurationManager::GetKrPromoSystemData(const std::string& promoSystem) const {
    for (const auto& [name, text] : promoTexts)
        if (name == promoSystem) return text;
    return {};
}

int ConfigurationManager::GetClientVersionId(int versionId) {
    return VersionMatrix::GetClientVersionId(versionId);
}

void ConfigurationManager::ParseJSONStatic() {
    ConfigurationFiles files;
    files.LoadBuiltIn();
    if (files.GameConfig())
        ConfigurationParser::Initialize(files.GameConfig());
    else
        Log::Error("Configuration file: {} not found!", Files::GameFolder() + "/config/" + ConfigurationFiles::GAME_CONFIG_FILE);
}
