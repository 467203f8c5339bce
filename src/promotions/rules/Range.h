#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/data/Json.h"

namespace Orv_RuledActions::Utils {

/// One end of a range.
struct Endpoint {
    int64_t Value = 0;
    bool IsIncluded = false;
};

/// Whole numbers between two ends, of which one may be missing. One whose ends are the wrong way round holds nothing.
///
///     {"inferior": {"value": 1, "included": true}, "superior": {"value": 10, "included": false}}
class Range {
public:
    /// Throws a RuleFault.
    explicit Range(const Json& written);
    bool Contains(int64_t value) const;
    /// "[1; 10)"
    std::string ToString() const;

private:
    std::optional<Endpoint> lower, upper;
};

}  // namespace Orv_RuledActions::Utils
