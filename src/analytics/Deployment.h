#pragma once

#include <optional>

#include "analytics/Halvern.h"
#include "engine/device/Measurement.h"

/// What was agreed with the services that learn from play: a file that comes with a released game, and is in no source tree. Who plays with
/// the practice server reports to it.
struct Deployment {
    Corvalen::Halvern::Service events;
    AttributionService::Settings attribution;

    /// Nothing where nothing was agreed: then nothing is reported.
    static std::optional<Deployment> Find();
};
