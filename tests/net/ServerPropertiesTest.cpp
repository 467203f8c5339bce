#include <gtest/gtest.h>

#include "config/build/ServerData.h"
#include "net/session/ServerProperties.h"

TEST(ServerProperties, KeepWhatTheServerDoesNotName) {
    ServerProperties::Read(R"({"server_id": 7, "public_room_as_default": "True", "custom_logic": "slow", "custom_parameter": "12"})");
    EXPECT_EQ(ServerData::Current().Id, "7");
    EXPECT_EQ(ServerProperties::publicRoomAsDefault, true);
    EXPECT_EQ(ServerProperties::CUSTOM_LOGIC, "slow");
    EXPECT_EQ(ServerProperties::CUSTOM_LOGIC_VALUE, 12);

    for (const char* nothing : {"", "[1]", "{damaged"}) {
        SCOPED_TRACE(nothing);
        ServerProperties::Read(nothing);
        EXPECT_EQ(ServerData::Current().Id, "0");
        EXPECT_EQ(ServerProperties::publicRoomAsDefault, true);
        EXPECT_EQ(ServerProperties::CUSTOM_LOGIC, "");
        EXPECT_EQ(ServerProperties::CUSTOM_LOGIC_VALUE, 0);
    }

    ServerProperties::Read(R"({"public_rooms_are_enabled": false})");
    EXPECT_EQ(ServerProperties::publicRoomAsDefault, false) << "no room can be public now";
}
