#include "analytics/GolfHalvern.h"

#include <any>
#include <optional>

#include "analytics/Deployment.h"
#include "analytics/events/EventTable.h"
#include "config/player/PlayerData.h"
#include "core/events/EventDispatcher.h"
#include "core/events/MainThreadDispatcher.h"
#include "engine/data/Expect.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "services/consents/GolfConsents.h"

REGISTER(GolfHalvern) {}

using Corvalen::Halvern;

namespace {

constexpr float transmissionInterval = 5;  // seconds between the end of one batch and the next
constexpr const char* othersEvents = "analytics_event";

std::string ConsentKey(const std::string& userId) {
    return "analytics_consent_" + userId;
}

}  // namespace

void GolfHalvern::OnWake() {
    Manager::OnWake();
    std::optional<Deployment> deployment = Deployment::Find();
    if (!deployment) return;
    const auto consentOf = [this](const std::string& userId) { return ConsentOf(userId); };
    *client = std::make_unique<Halvern>(std::move(deployment->events), Files::PlayerFolder() + "/Halvern.data", consentOf);
    (*client)->Start();
    ListenToOthers();
}

void GolfHalvern::OnStart() {
    if (!*client) return;
    GolfConsents::GetOrCreate(true)->Changed.Add(this, &GolfHalvern::OnConsentsChanged);
    Start(Transmit());
}

void GolfHalvern::OnPause(bool paused) {
    if (!*client) return;
    paused ? (*client)->Stop() : (*client)->Start();
}

void GolfHalvern::OnQuit() {
    if (*client) (*client)->Stop();
}

void GolfHalvern::OnDestroy() {
    Corvalen::Core::EventDispatcher<>::GlobalInstance().RemoveSubscriber(othersEvents, this);
    client->reset();
    Manager::OnDestroy();
}

Routine GolfHalvern::Transmit() {
    for (;;) {
        co_await RealSeconds(transmissionInterval);
        (*client)->Transmit();
        while ((*client)->IsTransmitting()) co_await NextFrame();
    }
}

// Events

void GolfHalvern::Report(std::string_view type, const Json& event) {
    const GolfHalvern* self = Instance();
    if (!self || !*self->client) return;
    const EventTable* table = EventTable::Find(type);
    Expect(table != nullptr, "there is no table for this analytics event");
    for (const std::string& fault : table->FaultsOf(event)) Log::Warning("Analytics event {}: {}", type, fault);
    (*self->client)->Queue(std::string(type), table->Write(event));
}

/// Lower rooms publish events of their own, from any thread: nothing here may touch this object before the main thread does.
void GolfHalvern::ListenToOthers() {
    const auto take = [](const std::string&, const std::vector<std::any>& arguments) {
        const Json* event = arguments.empty() ? nullptr : std::any_cast<Json>(&arguments.front());
        if (!event || (*event)["event_name"].AsText().empty()) return Log::Error("An analytics event has no name");
        Corvalen::Core::MainThreadDispatcher::Invoke(
            [type = (*event)["event_name"].AsText(), payload = (*event)["payload"]] { Report(type, payload); }, true);
    };
    Corvalen::Core::EventDispatcher<>::GlobalInstance().AddSubscriber(othersEvents, take, this);
}

// Who plays, and what he lets us tell

void GolfHalvern::SetGlobalParameters() {
    const PlayerData& player = *PlayerData::Instance();
    if (*client) (*client)->SetPlay(player.Id(), std::to_string(player.SessionId));
}

Halvern::Consent GolfHalvern::PlayersConsent() {
    return Instance() && *Instance()->client ? Instance()->ConsentOf(PlayerData::Instance()->Id()) : Halvern::Consent::Nothing;
}

/// While the player is being asked, nothing counts that he said before.
Halvern::Consent GolfHalvern::ConsentOf(const std::string& userId) const {
    const PlayerData* player = PlayerData::Instance();
    const GolfConsents* consents = GolfConsents::Instance();
    const bool playsNow = player && player->Id() == userId;
    if (playsNow && !(consents && consents->IsSettled() && consents->MayReport())) return Halvern::Consent::Nothing;
    return static_cast<Halvern::Consent>(Settings::Player().GetInt(ConsentKey(userId)));
}

void GolfHalvern::OnConsentsChanged() {
    using enum GolfConsents::TargetedAds;
    using enum Halvern::Consent;
    const GolfConsents& consents = *GolfConsents::Instance();
    if (!consents.IsSettled()) return;
    const std::string key = ConsentKey(PlayerData::Instance()->Id());
    const GolfConsents::TargetedAds ads = consents.Ads();
    const auto known = static_cast<Halvern::Consent>(Settings::Player().GetInt(key));
    const Halvern::Consent usual = ads == Unknown ? std::max(known, NothingPersonal) : ads == Refused ? NothingPersonal : Everything;
    Settings::Player().SetInt(key, static_cast<int>(consents.MayReport() ? usual : Nothing));
    (*client)->TransmitVipEvents();
    ConsentChanged.Raise();
}
