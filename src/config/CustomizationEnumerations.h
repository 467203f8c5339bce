#pragma once

#include "engine/data/Enumeration.h"

enum class CustomizationItemRarity { common, premium, vip, legendary };
VALUE_NAMES(CustomizationItemRarity, common, premium, vip, legendary)

/// Collections whose items aren't found in boxes.
enum class CustomizationSpecialCollectionTag { none, piggy, golden };
VALUE_NAMES(CustomizationSpecialCollectionTag, none, piggy, golden)

enum class CustomizationItemTypeComboCriteria { Additive, Exclusive, Single, Multiple };
VALUE_NAMES(CustomizationItemTypeComboCriteria, Additive, Exclusive, Single, Multiple)
