#include "config/player/CoreUserDetails.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "core/utils/GameUtils.h"
#include "engine/data/Utf8.h"

namespace {

const GeneralConfigHandler& General() {
    return *ConfigurationHandlers::Current().GeneralConfigs;
}

/// A default name; any name as long as nobody knows what separates its parts.
bool StaysWhole(const std::string& name) {
    return CoreUserDetails::IsDefaultUser(name) || !General().IsLoaded();
}

std::string BeforeLastSeparator(const std::string& name) {
    return GameUtils::GetSubstringBeforeLastOcurrenceOf(name, General().GetStringValue("usernameLimitCharacters", "_"));
}

std::string FirstWord(const std::string& name) {
    return GameUtils::GetSubstringBeforeFirstOcurrenceOf(name, " ");
}

}  // namespace

CoreUserDetails::CoreUserDetails(std::string userId, std::string displayName, float collectionsMultiplier)
    : Id(std::move(userId)),
      DisplayNameRaw(std::move(displayName)),
      DisplayName(BuildDisplayName(DisplayNameRaw)),
      DisplayFirstName(BuildFirstName(DisplayName)),
      CollectionsMultiplier(collectionsMultiplier) {}

bool CoreUserDetails::DisplayNameContains(std::string_view text) const {
    return Utf8::ContainsIgnoringCase(DisplayName, text);
}

std::string CoreUserDetails::BuildDisplayName(const std::string& name) {
    return StaysWhole(name) ? name : BeforeLastSeparator(name);
}

std::string CoreUserDetails::BuildFirstName(const std::string& name) {
    return StaysWhole(name) ? name : FirstWord(BeforeLastSeparator(name));
}

std::string CoreUserDetails::BuildDisplayNameFromFacebookName(const std::string& name) {
    return StaysWhole(name) ? name : FirstWord(name);
}
