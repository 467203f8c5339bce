#include "debug/servers/UIDebugConfigurationPage.h"

#include "config/ConfigurationManager.h"
#include "config/RoomsAbove.h"
#include "core/services/RoomAbove.h"
#include "debug/DebugDoor.h"
#include "engine/data/Dates.h"
#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "engine/storage/Settings.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "ui/GameSounds.h"

REGISTER(UIDebugConfigurationPage, UIDebugPage) {}

using Builds = BuildConfigurationHandling;

static constexpr const char* ownText = "<custom>";

void UIDebugConfigurationPage::InvokeShowStart() {
    UIDebugPage::InvokeShowStart();
    if (!std::exchange(wasOpen, true)) TellValues();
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
    Value("SERVER", *Builds::ServerData, pendingServerChange);
    Value("CONFIGURATION URL", *Builds::ConfigurationData, pendingConfigChange);
    Value("ASSET BUNDLE PATH", *Builds::AssetBundlePathData, pendingAssetBundleChange);
    Value("ASSET BUNDLE POSTFIX", *Builds::AssetBundlePostfixData, pendingAssetBundleChange);
    Value("LATEST FILE NAME", *Builds::LatestFileNameData, pendingConfigChange);
    Choice("BTL", Builds::BTLData->GetAllPossibleKeys(), Builds::BTLData->GetCurrentKey().value_or(""), [](const std::string& key) {
        Builds::BTLData->SetKey(key);
        UpdateBTLState();
    });
    const std::optional<double> moment = Numbers::ParseFraction(Builds::TimestampData->GetCustomValue());
    const bool hasOwnTime = Builds::TimestampData->IsUsingCustomData() && moment;
    const DateTime time = hasOwnTime ? DateTime::FromUnixSeconds(*moment) : DateTime::LocalNow();
    Input("TIMESTAMP", hasOwnTime ? time.Text("yyyy-MM-dd HH:mm:ss") : "DEVICE", [this](const std::string& text) { TakeTime(text); });

    Heading("On this device");
    Buttons({{"Clear content packs", [this] { ClearBundleCache(); }}, {"Clear settings", [this] { ClearSettings(); }}});
    Piece("debugText").Get<Text>()->SetRichText(console.Text());
}

void UIDebugConfigurationPage::Value(const std::string& name, BuildConfigurationData& data, bool& pending) {
    Names names = data.GetAllPossibleKeys();
    names.emplace_back(ownText);
    Choice(name, names, data.GetCurrentKey().value_or(ownText), [this, name, &data, &pending](const std::string& chosen) {
        if (chosen != ownText)
            data.SetKey(chosen);
        else if (!data.IsUsingCustomData()) {
            data.PrepareCustomValue();
            data.SetCustomData(data.GetCustomValue());
        }
        Take(name, data, pending);
    });
    if (!data.IsUsingCustomData()) return;
    Input("own " + name, data.GetCustomValue(), [this, name, &data, &pending](const std::string& text) {
        if (&data == Builds::ServerData.get()) return TakeServer(text);
        data.SetCustomData(text);
        Take(name, data, pending);
    });
}

void UIDebugConfigurationPage::Take(const std::string& name, const BuildConfigurationData& data, bool& pending) {
    console.Log("CHANGED " + name + " --> " + Text::Literal(data.LogValueState()));
    pending = true;
    if (&pending == &pendingServerChange) GolfLoginFlow::Instance()->Abort();
}

/// "host:port", with the port of its web server behind another colon where that isn't the usual one.
void UIDebugConfigurationPage::TakeServer(const std::string& address) {
    const size_t colon = address.find(':');
    const std::string ports = colon == std::string::npos ? "" : address.substr(colon + 1);
    const size_t next = ports.find(':');
    const bool isRight =
        Numbers::ParseInt(ports.substr(0, next)) && (next == std::string::npos || Numbers::ParseInt(ports.substr(next + 1)));
    if (!isRight) return console.Log("One or more custom ports are not valid");
    Builds::ServerData->SetCustomData(address);
    Take("SERVER", *Builds::ServerData, pendingServerChange);
}

/// "DEVICE", or a date and time. It is kept for tools; the game's clocks don't follow it.
void UIDebugConfigurationPage::TakeTime(const std::string& text) {
    if (Builds::TimestampData->SetKey(text)) return;
    const std::optional<DateTime> time = DateTime::Parse(text);
    if (!time) console.Log("Invalid Date Time!", ConsoleLogImportance::Error);
    Builds::TimestampData->SetCustomData(Format("{:.0f}", time.value_or(DateTime::LocalNow()).UnixSeconds()));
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
    Settings::Player().Save();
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
        console.Log("CURRENT " + std::string(name) + " --> " + Text::Literal(value->LogValueState()), ConsoleLogImportance::Verbose);
    console.BreakLine();
}

void UIDebugConfigurationPage::ClearBundleCache() {
    GameSounds::Play("challenge");
    IContentPackCache* cache = RoomAbove<IContentPackCache>();
    if (cache && cache->Clear()) return console.Log("BUNDLE CACHE CLEARED!");
    console.Log("BUNDLE CACHE CLEANING FAILED, cache was in use, restart please!");
    Settings::Player().SetInt(DebugDoor::clearsCacheAtStart, 1);
    Settings::Player().Save();
}

void UIDebugConfigurationPage::ClearSettings() {
    const bool clearsCache = Settings::Player().GetInt(DebugDoor::clearsCacheAtStart) > 0;
    Settings::Player().DeleteAll();
    Builds::SaveAllPrefs();
    if (clearsCache) Settings::Player().SetInt(DebugDoor::clearsCacheAtStart, 1);
    Settings::Player().Save();
    console.Log("PLAYER PREFS CLEARED!");
    GolfLoginFlow::SignOutFromIdSourceNetworks();
}

void UIDebugConfigurationPage::ApplyPendingChanges() {
    if (std::exchange(pendingAssetBundleChange, false)) ClearBundleCache();
    if (std::exchange(pendingConfigChange, false)) ConfigurationManager::Instance()->CheckConfigurationFile();
    if (std::exchange(pendingServerChange, false)) GolfNetworkManager::Instance()->ChangeHost();
}
