#include "debug/servers/UIDebugConfigurationPage.h"

#include <algorithm>

#include "config/ConfigurationManager.h"
#include "config/RoomsAbove.h"
#include "config/build/ServerData.h"
#include "config/document/CellText.h"
#include "core/services/RoomAbove.h"
#include "debug/DebugDoor.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "engine/data/Utf8.h"
#include "engine/storage/Settings.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "ui/GameSounds.h"

REGISTER(UIDebugConfigurationPage, UIDebugPage) {}

using Builds = BuildConfigurationHandling;

static constexpr const char* ownText = "<custom>";
static constexpr const char* deviceTime = "DEVICE";

static constexpr const char* customServerKeys[] = {"Debug_CustomServer_Url", "Debug_CustomServer_Port1", "Debug_CustomServer_Port2"};

void UIDebugConfigurationPage::OnWake() {
    UIDebugPage::OnWake();
    console = &DebugConsole::On(Object(), 250);
}

void UIDebugConfigurationPage::InvokeShowStart() {
    UIDebugPage::InvokeShowStart();
    customValue = nullptr;
    isTimestampPanelOpen = false;
    if (std::exchange(firstTime, false)) TellValues();
}

void UIDebugConfigurationPage::InvokeHideEnd() {
    UIDebugPage::InvokeHideEnd();
    ApplyPendingChanges();
}

void UIDebugConfigurationPage::Write() {
    Heading("All values");
    Buttons({{"Live", [this] { Restore(BuildConfigurationPredefinedSet::LIVE); }},
             {"Live, no CDN", [this] { Restore(BuildConfigurationPredefinedSet::TEST_BUNDLES); }}});
    Buttons({{"Development", [this] { Restore(BuildConfigurationPredefinedSet::DEVELOPMENT); }},
             {"Test configuration", [this] { Restore(BuildConfigurationPredefinedSet::TEST_CONFIG); }}});

    Heading("One by one");
    const std::string custom = Name(ServerCategory::Custom);
    Names servers = Builds::ServerData->GetAllPossibleKeys();
    servers.push_back(custom);
    Choice({"SERVER", "serversDropDown"}, servers, Builds::ServerData->GetCurrentKey().value_or(custom),
           [this](const std::string& key) { ChooseServer(key); });
    UpdateCustomServerRow();
    const auto fill = [this](const char* name, const char* dropDown, const Builds::Value& data, bool& pending) {
        FillInDropDownWithBuildConfigurationData({name, dropDown}, *data, pending);
    };
    fill("CONFIGURATION URL", "configurationUrlsDropDown", Builds::ConfigurationData, pendingConfigChange);
    fill("ASSET BUNDLE PATH", "bundlePathsDropDown", Builds::AssetBundlePathData, pendingAssetBundleChange);
    fill("ASSET BUNDLE POSTFIX", "bundlePathsPostfixDropDown", Builds::AssetBundlePostfixData, pendingAssetBundleChange);
    fill("LATEST FILE NAME", "latestFileNamesDropDown", Builds::LatestFileNameData, pendingConfigChange);
    Choice({"BTL", "btlDropDown"}, Builds::BTLData->GetAllPossibleKeys(), Builds::BTLData->GetCurrentKey().value_or(""),
           [](const std::string& key) {
               Builds::BTLData->SetKey(key);
               UpdateBTLState();
           });
    WriteTimestamp();

    Heading("On this device");
    Buttons({{"Clear content packs", [this] { Signal_ClearBundleCache(); }}, {"Clear settings", [this] { ClearSettings(); }}});
}

// Values of the build configuration

void UIDebugConfigurationPage::FillInDropDownWithBuildConfigurationData(const Label& label, BuildConfigurationData& data, bool& pending) {
    Names names = data.GetAllPossibleKeys();
    names.emplace_back(ownText);
    Choice(label, names, data.GetCurrentKey().value_or(ownText), [this, name = label.text, &data, &pending](const std::string& chosen) {
        if (chosen == ownText) return OpenCustomInput(data);
        data.SetKey(chosen);
        Take(name, data, pending);
    });
    if (customValue == &data) WriteCustomInput(label.text, data, pending);
}

void UIDebugConfigurationPage::OpenCustomInput(BuildConfigurationData& data) {
    data.PrepareCustomValue();
    customValue = &data;
    customText = data.GetCustomValue();
}

void UIDebugConfigurationPage::WriteCustomInput(const std::string& name, BuildConfigurationData& data, bool& pending) {
    Inputs({{{"own " + name, "customInputField"}, customText}});
    Buttons({{"Save",
              [this, name, &data, &pending] {
                  data.SetCustomData(std::string(Utf8::Trimmed(customText)));
                  Take(name, data, pending);
                  customValue = nullptr;
              }},
             {"Cancel", [this] { customValue = nullptr; }}});
}

void UIDebugConfigurationPage::ChooseServer(const std::string& key) {
    const Settings& settings = Settings::Player();
    if (!Builds::ServerData->SetKey(key) && !Builds::ServerData->IsUsingCustomData())
        Builds::ServerData->SetCustomData(Format("{}:{}:{}", settings.GetText(customServerKeys[0], "localhost"),
                                                 settings.GetInt(customServerKeys[1]), settings.GetInt(customServerKeys[2])));
    Take("SERVER", *Builds::ServerData, pendingServerChange);
}

/// A server of one's own has an address and two ports: that of the game, and that of its web server where it isn't the usual one (else 0).
void UIDebugConfigurationPage::UpdateCustomServerRow() {
    const BuildConfigurationData& data = *Builds::ServerData;
    if (!data.IsUsingCustomData()) return;
    const std::vector<std::string> inUse = CellText::Split(data.GetCustomValue(), ':');
    for (size_t i = 0; i < customServer.size(); i++) customServer[i] = i < inUse.size() ? inUse[i] : "0";
    Inputs({{{"Address", "CustomIpInputField"}, customServer[0]},
            {{"First port", "CustomIpFirstPort"}, customServer[1]},
            {{"Second port", "CustomIpSecondPort"}, customServer[2]}});
    Buttons({{"Save the server", [this] { Signal_SaveServerCustomData(); }}});
}

void UIDebugConfigurationPage::Signal_SaveServerCustomData() {
    const std::optional<int> first = Numbers::ParseInt(customServer[1]), second = Numbers::ParseInt(customServer[2]);
    if (!first || !second) return console->LogOnConsole("One or more custom ports are not valid");
    Settings& settings = Settings::Player();
    settings.SetText(customServerKeys[0], customServer[0]);
    settings.SetInt(customServerKeys[1], *first);
    settings.SetInt(customServerKeys[2], *second);
    Builds::ServerData->SetCustomData(Format("{}:{}:{}", customServer[0], *first, *second));
    Take("SERVER", *Builds::ServerData, pendingServerChange);
}

void UIDebugConfigurationPage::Take(const std::string& name, const BuildConfigurationData& data, bool& pending) {
    console->LogOnConsole("CHANGED " + name + " --> " + Text::Literal(data.LogValueState()) + "\n");
    pending = true;
    if (&pending == &pendingServerChange) GolfLoginFlow::Instance()->Abort();
}

void UIDebugConfigurationPage::Restore(BuildConfigurationPredefinedSet set) {
    Builds::RestorePredefinedDataSet(set);
    TellValues();
    pendingServerChange = pendingConfigChange = pendingAssetBundleChange = true;
    UpdateBTLState();
}

void UIDebugConfigurationPage::UpdateBTLState() {
    const std::string key = Builds::BTLData->GetCurrentKey().value_or("");
    Settings::Player().SetInt("BotEnabled", key == "FORCE BOT");
    Settings::Player().SetInt("BotLogicEnabled", key == "DISABLE BOT LOGIC");
}

// The clock value

static std::optional<DateTime> OwnTime() {
    const std::optional<double> seconds = Numbers::ParseFraction(Builds::TimestampData->GetCustomValue());
    if (!Builds::TimestampData->IsUsingCustomData() || !seconds) return {};
    return DateTime::FromUnixSeconds(*seconds);
}

void UIDebugConfigurationPage::WriteTimestamp() {
    const std::optional<DateTime> own = OwnTime();
    Line([text = "TIMESTAMP: " + (own ? own->Text() : deviceTime)] { return text; },
         {{{"Change", "TIMESTAMP"}, [this] { Signal_OnTimestampClick(); }}});
    if (!isTimestampPanelOpen) return;
    Inputs({{{"Year", "yearIF"}, timestampFields[0]},
            {{"Month", "monthIF"}, timestampFields[1]},
            {{"Day", "dayIF"}, timestampFields[2]},
            {{"Hour", "hourIF"}, timestampFields[3]},
            {{"Minute", "minuteIF"}, timestampFields[4]},
            {{"Second", "secondIF"}, timestampFields[5]}});
    Buttons({{"Save the time", [this] { Signal_OnSaveTimestampClick(); }},
             {"Use the device's", [this] { Signal_OnUseDeviceDateTimeClick(); }}});
}

void UIDebugConfigurationPage::Signal_OnTimestampClick() {
    timestampOldValue = Builds::TimestampData->GetCurrentValue();
    SetTimestampPanelWithDateTime(OwnTime().value_or(DateTime::LocalNow()));
    isTimestampPanelOpen = true;
}

void UIDebugConfigurationPage::Signal_OnSaveTimestampClick() {
    Builds::TimestampData->SetCustomData(Format("{:.0f}", GetDateTimeFromTimestampPanel().UnixSeconds()));
    EndTimestampInput();
}

void UIDebugConfigurationPage::Signal_OnUseDeviceDateTimeClick() {
    Builds::TimestampData->SetKey(deviceTime);
    EndTimestampInput();
}

void UIDebugConfigurationPage::EndTimestampInput() {
    isTimestampPanelOpen = false;
    if (timestampOldValue != Builds::TimestampData->GetCurrentValue()) pendingTimestampChange = true;
}

void UIDebugConfigurationPage::SetTimestampPanelWithDateTime(const DateTime& date) {
    const int parts[] = {date.Year(), date.Month(), date.Day(), date.Hour(), date.Minute()};
    std::ranges::transform(parts, timestampFields.begin(), [](int part) { return std::to_string(part); });
    timestampFields.back().clear();
}

/// What can't be read is taken from the device's clock; the second is 0 then.
DateTime UIDebugConfigurationPage::GetDateTimeFromTimestampPanel() {
    const DateTime now = DateTime::LocalNow();
    std::array parts{now.Year(), now.Month(), now.Day(), now.Hour(), now.Minute(), 0};
    for (size_t i = 0; i < parts.size(); i++) parts[i] = Numbers::ParseInt(timestampFields[i]).value_or(parts[i]);
    const std::optional<DateTime> date = DateTime::From(parts[0], parts[1], parts[2], parts[3], parts[4], parts[5]);
    if (!date) console->LogOnConsole("Invalid Date Time!", ConsoleLogImportance::Error);
    return date.value_or(now);
}

// This device

void UIDebugConfigurationPage::Signal_ClearBundleCache() {
    GameSounds::Play("challenge");
    IContentPackCache* cache = RoomAbove<IContentPackCache>();
    if (cache && cache->Clear()) return console->LogOnConsole("BUNDLE CACHE CLEARED!\n");
    console->LogOnConsole("BUNDLE CACHE CLEANING FAILED, cache was in use, restart please!\n");
    Settings::Player().SetInt(DebugDoor::clearsCacheAtStart, 1);
}

void UIDebugConfigurationPage::ClearSettings() {
    const bool clearsCache = Settings::Player().GetInt(DebugDoor::clearsCacheAtStart) > 0;
    Settings::Player().DeleteAll();
    Builds::SaveAllPrefs();
    if (clearsCache) Settings::Player().SetInt(DebugDoor::clearsCacheAtStart, 1);
    console->LogOnConsole("PLAYER PREFS CLEARED!\n");
    GolfLoginFlow::SignOutFromIdSourceNetworks();
}

/// The new configuration is asked for before the new login, which needs it.
void UIDebugConfigurationPage::ApplyPendingChanges() {
    if (std::exchange(pendingAssetBundleChange, false)) Signal_ClearBundleCache();
    if (std::exchange(pendingConfigChange, false)) ConfigurationManager::Instance()->CheckConfigurationFile();
    if (std::exchange(pendingServerChange, false)) GolfNetworkManager::Instance()->ChangeHost();
    if (std::exchange(pendingTimestampChange, false)) Log::Warning("The clock value is only kept: the game's clocks don't follow it");
}

void UIDebugConfigurationPage::TellValues() {
    const std::pair<const char*, const Builds::Value&> values[] = {{"SERVER", Builds::ServerData},
                                                                   {"CONFIGURATION URL", Builds::ConfigurationData},
                                                                   {"ASSET BUNDLE PATH", Builds::AssetBundlePathData},
                                                                   {"ASSET BUNDLE POSTFIX", Builds::AssetBundlePostfixData},
                                                                   {"LATEST FILE NAME", Builds::LatestFileNameData},
                                                                   {"BTL", Builds::BTLData},
                                                                   {"TIMESTAMP", Builds::TimestampData}};
    for (const auto& [name, value] : values)
        console->LogOnConsole("CURRENT " + std::string(name) + " --> " + Text::Literal(value->LogValueState()),
                              ConsoleLogImportance::Verbose);
    console->LogLineBreak();
}
