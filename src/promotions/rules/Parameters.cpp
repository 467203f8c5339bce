#include "promotions/rules/Parameters.h"

namespace Orv_RuledActions {

int64_t WholeNumber(const Json& written) {
    Assert(written.GetKind() == Json::Kind::Whole, written.Write() + " is no whole number");
    return written.AsWhole();
}

std::string Word(const Json& written) {
    Assert(written.IsText(), written.Write() + " is no text");
    return written.AsText();
}

const Json& OnlyValue(const Json& parameters) {
    Assert(parameters.Size() == 1, "Expected one value. No less, no more");
    Assert(parameters.Has("value"), "Expected Key 'value'");
    return parameters["value"];
}

void Comparison::Initialize(const Json& parameters) {
    if (parameters.Has("value"))
        wanted = WholeNumber(parameters["value"]);
    else
        range.emplace(parameters["range"]);
}

void RangeComparisonRule::Initialize(const Json& parameters) {
    Assert(parameters.IsObject() && parameters.Size() == 1, "Expected only one value");
    const std::string& key = parameters.Members().front().name;
    Assert(key == "value" || key == "range", "Unexpected key:" + key);
    comparison.Initialize(parameters);
}

}  // namespace Orv_RuledActions
