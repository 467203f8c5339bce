#include "net/session/ServerProperties.h"

#include <algorithm>
#include <cctype>

#include "config/build/ServerData.h"
#include "config/handlers/SocialConfigurationHandler.h"
#include "engine/data/Json.h"
#include "engine/data/Numbers.h"

namespace {

/// Properties come as values or as their texts.
std::string TextOf(const Json& value) {
    return value.IsText() ? value.AsText() : value.IsNull() ? std::string() : value.Write();
}

std::optional<bool> SwitchOf(const Json& value) {
    std::string text = TextOf(value);
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::tolower(letter); });
    if (text != "true" && text != "false") return std::nullopt;
    return text == "true";
}

}  // namespace

void ServerProperties::Read(std::string_view json) {
    const Json properties = Json::Parse(json).value_or(Json());

    ServerData server = ServerData::Current();
    const std::string id = TextOf(properties["server_id"]);
    server.Id = id.empty() ? "0" : id;
    ServerData::SetCurrent(std::move(server));

    if (const auto gifting = SwitchOf(properties["gift_fake_on"])) GiftingConfigData::gs_enabled_from_server = *gifting;
    if (const auto isDefault = SwitchOf(properties["public_room_as_default"])) publicRoomAsDefault = isDefault;
    if (const auto areEnabled = SwitchOf(properties["public_rooms_are_enabled"])) {
        publicRoomsAreEnabled = areEnabled;
        if (!*areEnabled) publicRoomAsDefault = false;
    }
    CUSTOM_LOGIC = TextOf(properties["custom_logic"]);
    CUSTOM_LOGIC_VALUE = CUSTOM_LOGIC.empty() ? 0 : Numbers::ParseInt(TextOf(properties["custom_parameter"])).value_or(0);
}
