#include "config/GolfABTests.h"

#include "protocol/Settings.h"

namespace {
std::map<std::string, std::string, std::less<>> currentAbTests;
}

void GolfABTests::TreatABTestData(const std::vector<golf::abtest_registration>& registrations) {
    currentAbTests.clear();
    for (const golf::abtest_registration& registration : registrations) currentAbTests[registration.test_id] = registration.test_group;
}

void GolfABTests::SetGroups(std::map<std::string, std::string, std::less<>> groupsByTest) {
    currentAbTests = std::move(groupsByTest);
}

bool GolfABTests::IsAbTestActive(std::string_view testId) {
    return currentAbTests.contains(testId);
}
bool GolfABTests::IsAbTestActive(AbTests test) {
    return IsAbTestActive(Name(test));
}

std::string GolfABTests::GetGroupForAbTest(std::string_view testId) {
    auto found = currentAbTests.find(testId);
    return found == currentAbTests.end() ? std::string() : found->second;
}
std::string GolfABTests::GetGroupForAbTest(AbTests test) {
    return GetGroupForAbTest(Name(test));
}

std::string GolfABTests::GetGroupOrControl(std::string_view testId) {
    return IsAbTestActive(testId) ? GetGroupForAbTest(testId) : std::string(ControlGroupName);
}
std::string GolfABTests::GetGroupOrControl(AbTests test) {
    return GetGroupOrControl(Name(test));
}

const std::map<std::string, std::string, std::less<>>& GolfABTests::GetCurrentAbTests() {
    return currentAbTests;
}
