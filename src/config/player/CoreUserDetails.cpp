#include "config/player/CoreUserDetails.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "core/utils/GameUtils.h"
#include "engine/data/Utf8.h"

namespace {

std::string BeforeLastSeparator(const std::string& name) {
    const std::string separator = ConfigurationHandlers::Current().GeneralConfigs->GetStringValue("usernameLimitCharacters", "_");
    return GameUtils::GetSubstringBeforeLastOcurrenceOf(name, separator);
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
    return IsDefaultUser(name) ? name : BeforeLastSeparator(name);
}

std::string CoreUserDetails::BuildFirstName(const std::string& name) {
    return IsDefaultUser(name) ? name : FirstWord(BeforeLastSeparator(name));
}

std::string CoreUserDetails::BuildDisplayNameFromFacebookName(const std::string& name) {
    return IsDefaultUser(name) ? name : FirstWord(name);
}
