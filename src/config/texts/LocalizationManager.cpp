#include "config/texts/LocalizationManager.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "config/ConfigurationFiles.h"
#include "config/player/PlayerData.h"
#include "core/platform/PluginsUtils.h"
#include "core/text/Translation.h"
#include "core/text/XMLReader.h"
#include "engine/canvas/Text.h"
#include "engine/data/Log.h"
#include "engine/data/Utf8.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"

namespace {

constexpr const char* languageKey = "language";
constexpr const char* followDevice = "system";
constexpr const char* lastResort = "en";

Ref<LocalizationManager> instance;

std::string Normalised(std::string_view langId) {
    std::string id = Utf8::Lower(langId);
    std::replace(id.begin(), id.end(), '-', '_');
    return id;
}

}  // namespace

REGISTER(LocalizationManager) {}

LocalizationManager* LocalizationManager::Instance() {
    return instance.Get();
}

std::string LocalizationManager::GetLocaleString(std::string_view key) {
    return instance ? instance->GetLocaleStringWithLocale(instance->currentLangId, key) : std::string(key);
}

void LocalizationManager::OnWake() {
    instance = this;
    systemLangId = PluginsUtils::GetLocale();
    savedLangId = Settings::Player().GetText(languageKey, followDevice);
    currentLangId = savedLangId == followDevice ? systemLangId : savedLangId;
    Translation::SetLookup(GetLocaleString);
    Text::SetTranslator(GetLocaleString);
}

/// Players would read the key.
static void TellMissing(std::string_view key) {
    static std::set<std::string, std::less<>> told;
    const bool isKey = !key.empty() && std::ranges::all_of(key, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
    if (isKey && told.emplace(key).second) Log::Warning("there is no text \"{}\"", key);
}

std::string LocalizationManager::GetLocaleStringWithLocale(std::string_view locale, std::string_view stringTag) {
    if (strings.empty()) ReloadTexts();
    const Texts* texts = TextsFor(Normalised(locale));
    if (!texts) return "(error)";
    auto found = texts->find(std::string(stringTag));
    if (found == texts->end()) {
        TellMissing(stringTag);
        return std::string(stringTag);
    }
    return found->second.empty() ? std::string(stringTag) + " (empty)" : found->second;
}

const LocalizationManager::Texts* LocalizationManager::TextsFor(std::string_view locale) const {
    for (std::string_view language : {locale, locale.substr(0, 2), std::string_view(lastResort)})
        if (auto found = strings.find(std::string(language)); found != strings.end()) return &found->second;
    return nullptr;
}

void LocalizationManager::ReloadTexts() {
    strings.clear();
    ReadTexts(Files::Read(Files::PlayerFolder() + "/" + ConfigurationFiles::LOCALIZATION_FILE).value_or(""));
    if (strings.contains(lastResort)) {
        if (!LanguageIsDefined(currentLangId, false)) currentLangId = lastResort;
        return;
    }
    ReadTexts(Files::Read(Files::GameFolder() + "/config/" + ConfigurationFiles::LOCALIZATION_FILE).value_or(""));
    if (!strings.contains(lastResort))
        Log::Error("There are no texts: {} is missing or has no English", ConfigurationFiles::LOCALIZATION_FILE);
}

void LocalizationManager::ReadTexts(std::string_view translations) {
    const auto root = KDT::XML::XMLReader::read(translations);
    if (root->children.empty()) return;
    for (const auto& language : root->children[0]->children) {
        auto id = language->attributes.find("id");
        if (id == language->attributes.end()) continue;
        auto [place, isNew] = strings.try_emplace(id->second);
        if (!isNew) continue;
        place->second.reserve(language->children.size());
        for (const auto& text : language->children)
            place->second.try_emplace(std::string(Utf8::Trimmed(text->tagName)), std::move(text->cdata));
    }
}

bool LocalizationManager::LanguageIsDefined(std::string_view langId, bool avoidCheckSubString) const {
    if (strings.contains(std::string(langId))) return true;
    return langId.size() >= 3 && !avoidCheckSubString && strings.contains(std::string(langId.substr(0, 2)));
}

void LocalizationManager::SetCurrentLangId(std::string_view langId) {
    if (strings.empty()) ReloadTexts();
    currentLangId = LanguageIsDefined(langId, false) ? langId : lastResort;
    Text::LanguageChanged();
    changeLanguageDelegate.Raise();
}

std::string LocalizationManager::CurrentLangID_TwoChars() const {
    const std::string id = Normalised(currentLangId);
    return strings.contains(id) ? id.substr(0, 2) : lastResort;
}

void LocalizationManager::ChangeLanguage(const std::string& langId) {
    SetCurrentLangId(langId == followDevice ? systemLangId : langId);
    savedLangId = langId;
    Settings::Player().SetText(languageKey, langId);
    LanguageChosen.Raise();
}

void LocalizationManager::OnPause(bool paused) {
    // Before the player's data is there, nobody could be told about it.
    if (paused || !PlayerData::Instance()) return;
    systemLangId = PluginsUtils::GetLocale();
    if (savedLangId == followDevice && currentLangId != systemLangId && LanguageIsDefined(systemLangId, false))
        ChangeLanguage(followDevice);
}
