#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "analytics/Halvern.h"
#include "core/scene/Manager.h"
#include "engine/data/Json.h"

/// The game's way to the analytics service: knows the service, who plays, and what he lets us tell. Without a service nothing is collected.
class GolfHalvern final : public Manager<GolfHalvern> {
public:
    /// One event, by the table of its type.
    static void Report(std::string_view type, const Json& event);

    /// A session has begun: who plays now.
    void SetGlobalParameters();
    /// Of who plays now.
    static Corvalen::Halvern::Consent PlayersConsent();
    Event<> ConsentChanged;

    void OnWake() override;
    void OnStart() override;
    void OnPause(bool paused) override;
    void OnQuit() override;
    void OnDestroy() override;

private:
    Corvalen::Halvern::Consent ConsentOf(const std::string& userId) const;
    void OnConsentsChanged();
    void ListenToOthers();
    Routine Transmit();

    NotCloned<std::unique_ptr<Corvalen::Halvern>> client;
};
