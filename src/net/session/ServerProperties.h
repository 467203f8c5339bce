#pragma once

#include <optional>
#include <string>
#include <string_view>

/// What the game server switches for everybody who plays on it. Sent with every session; a property that it doesn't name stays as it was.
class ServerProperties {
public:
    /// Reads a JSON object; anything else counts as an empty one.
    static void Read(std::string_view json);

    // Friend rooms
    static inline std::optional<bool> publicRoomAsDefault, publicRoomsAreEnabled;  // empty until a server has said something

    // How this player's ball behaves for a test of the designers; no name for none
    static inline std::string CUSTOM_LOGIC;
    static inline int CUSTOM_LOGIC_VALUE = 0;
};
