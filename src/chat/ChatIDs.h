#pragma once

#include "engine/data/Enumeration.h"

/// All that players can say to each other. A phrase's name is the key of its text.
enum class ChatIDs {
    invalid = -1,
    chat_classic_1 = 1,
    chat_classic_2,
    chat_classic_3,
    chat_classic_4,
    chat_classic_5,
    chat_classic_6,
    chat_rush_1 = 51,
    chat_rush_2,
    chat_rush_3,
    chat_rush_4,
    chat_rush_5,
    chat_rush_6,
    emoticon_1 = 100,
    emoticon_2,
    emoticon_3,
    emoticon_4,
    emoticon_5,
    chat_room_1 = 151,
    chat_room_2,
    chat_room_3,
    chat_room_4,
    chat_room_5,
    chat_room_6,
    chat_host_room_1 = 161,
    chat_host_room_2,
    chat_host_room_3,
    chat_host_room_4,
    chat_host_room_5,
    chat_host_room_6,
};
VALUE_NAMES(ChatIDs, invalid, chat_classic_1, chat_classic_2, chat_classic_3, chat_classic_4, chat_classic_5, chat_classic_6, chat_rush_1,
            chat_rush_2, chat_rush_3, chat_rush_4, chat_rush_5, chat_rush_6, emoticon_1, emoticon_2, emoticon_3, emoticon_4, emoticon_5,
            chat_room_1, chat_room_2, chat_room_3, chat_room_4, chat_room_5, chat_room_6, chat_host_room_1, chat_host_room_2,
            chat_host_room_3, chat_host_room_4, chat_host_room_5, chat_host_room_6)

/// A category's phrases are those whose names contain its name.
enum class ChatCategories { chat_classic = 11, chat_rush = 22, emoticon = 33, chat_room = 44, chat_host_room = 55 };
VALUE_NAMES(ChatCategories, chat_classic, chat_rush, emoticon, chat_room, chat_host_room)
