#pragma once

#include "engine/data/Enumeration.h"

/// How well a bot plays; the numbers are those of the protocol.
enum class BotLevel { tutorial, very_easy, easy, medium, hard, very_hard, ultra_hard, impossible };
VALUE_NAMES(BotLevel, tutorial, very_easy, easy, medium, hard, very_hard, ultra_hard, impossible)
