#include "promotions/rules/Range.h"

#include "promotions/rules/Parameters.h"

namespace Orv_RuledActions::Utils {

static std::optional<Endpoint> ParseEndPoint(const Json* written) {
    if (!written) return std::nullopt;
    Assert(written->Has("value"), "Expected key 'value'");
    Assert(written->Has("included"), "Expected key 'included'");
    Assert(written->Size() == 2, "Found other values that are not 'value' or 'included'");
    const Json& included = (*written)["included"];
    Assert(included.GetKind() == Json::Kind::Switch, "'included' is neither true nor false");
    return Endpoint{WholeNumber((*written)["value"]), included.AsSwitch()};
}

Range::Range(const Json& written) : lower(ParseEndPoint(written.Find("inferior"))), upper(ParseEndPoint(written.Find("superior"))) {
    const size_t known = (lower ? 1 : 0) + (upper ? 1 : 0);
    Assert(known > 0, "Expected at least one key among 'inferior' and 'superior'");
    Assert(known == written.Size(), "Found other keys different from 'inferior' and 'superior");
}

bool Range::Contains(int64_t value) const {
    if (lower && (value < lower->Value || (value == lower->Value && !lower->IsIncluded))) return false;
    return !upper || value < upper->Value || (value == upper->Value && upper->IsIncluded);
}

std::string Range::ToString() const {
    return (lower && lower->IsIncluded ? "[" : "(") + (lower ? std::to_string(lower->Value) : "-oo") + "; " +
           (upper ? std::to_string(upper->Value) : "+oo") + (upper && upper->IsIncluded ? "]" : ")");
}

}  // namespace Orv_RuledActions::Utils
