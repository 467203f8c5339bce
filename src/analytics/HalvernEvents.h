#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Json.h"

/// What the analytics service may answer with: each item is published on the global dispatcher, under the name of its kind ("cms",
/// "tamsel", "optimove", "feature"), as one of these records.
class HalvernEvents {
public:
    struct ContentManagement {
        std::string Key;
        Json Value;
    };
    struct Tamsel {
        std::string Trial, Group;  // of an A/B test
    };
    struct Optimove {
        std::int64_t TemplateId = 0, EndDate = 0;  // Unix seconds
    };
    struct Feature {
        std::string Name, Value;
    };
    struct HalvernResponseContent {
        std::string Key;
        Json Value;
    };

    /// The answer to an event that was sent by itself is also published as a whole, under the event's name: a list of
    /// HalvernResponseContent.
    static void send(const Json& reply, const std::string& vipEventName);
};
