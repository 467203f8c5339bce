#include "ui/states/AppState.h"

#include <cstdlib>

#include "engine/data/Expect.h"

namespace StateManager {

std::string StepDescription::ToString() const {
    return Name(major) + (minor ? AppState::STR_SEPARATOR + *minor : "");
}

AppState::AppState(std::string_view stringState) {
    Expect(!stringState.empty(), "stringState must contain a valid AppState description so it cannot be null or empty");
    const size_t first = stringState.find(STR_SEPARATOR);
    const std::optional<State> major = Parse<State>(stringState.substr(0, first));
    Expect(major.has_value(),
           "stringState must contain a valid AppState description, so the major state part must be a valid \"State\" enum");
    majorState = *major;
    Step minor;
    if (first != std::string_view::npos) {
        const std::string_view rest = stringState.substr(first + 1);
        minor = std::string(rest.substr(0, rest.find(STR_SEPARATOR)));
    }
    minorStates.push_back(std::move(minor));
}

bool AppState::SetMinorState(const Step& minorState) {
    if (minorState == MinorState()) return false;
    minorStates.push_back(minorState);
    return true;
}

Step AppState::GetPreviousStep(int step) const {
    const int index = GetStepsCount() - 1 - std::abs(step);
    return index < 0 ? Step() : minorStates[static_cast<size_t>(index)];
}

Step AppState::GetStepFromBeginning(int step) const {
    const size_t index = static_cast<size_t>(std::max(step, 0));
    return index < minorStates.size() ? minorStates[index] : Step();
}

std::string AppState::StringDump() const {
    std::string text = Name(majorState) + ": ";
    for (size_t i = 0; i < minorStates.size(); i++) text += (i > 0 ? " > " : "") + minorStates[i].value_or("*");
    return text;
}

}  // namespace StateManager
