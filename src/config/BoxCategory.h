#pragma once

#include "engine/data/Enumeration.h"

enum class BoxCategory { common, premium, vip, timedCommon, timedPremium, timedVip, tutorial, free, legendary };
VALUE_NAMES(BoxCategory, common, premium, vip, timedCommon, timedPremium, timedVip, tutorial, free, legendary)
