#pragma once

#include "engine/data/Enumeration.h"

// The enumerations that the configuration names its values by. Case and spelling are those of the data.

enum class TerrainType { Grass, Sand, Ice, HighGrass, Slope, Water, Jungle, Cliffs, Sakura };
VALUE_NAMES(TerrainType, Grass, Sand, Ice, HighGrass, Slope, Water, Jungle, Cliffs, Sakura)

/// The ways to play.
enum class GameplayTypes { none = -1, standard, rush, practice, luckyshot };
VALUE_NAMES(GameplayTypes, none, standard, rush, practice, luckyshot)

enum class BoxCategory { common, premium, vip, timedCommon, timedPremium, timedVip, tutorial, free, legendary };
VALUE_NAMES(BoxCategory, common, premium, vip, timedCommon, timedPremium, timedVip, tutorial, free, legendary)

enum class CustomizationItemRarity { common, premium, vip, legendary };
VALUE_NAMES(CustomizationItemRarity, common, premium, vip, legendary)

/// Collections whose items aren't found in boxes.
enum class CustomizationSpecialCollectionTag { none, piggy, golden };
VALUE_NAMES(CustomizationSpecialCollectionTag, none, piggy, golden)

enum class CustomizationItemTypeComboCriteria { Additive, Exclusive, Single, Multiple };
VALUE_NAMES(CustomizationItemTypeComboCriteria, Additive, Exclusive, Single, Multiple)

/// How a content pack comes to the device.
enum class BundleDownloadRule { Local, External, ExternalAutoDownloadWifi, ExternalAutoDownloadAlways };
VALUE_NAMES(BundleDownloadRule, Local, External, ExternalAutoDownloadWifi, ExternalAutoDownloadAlways)

/// How well a bot plays; the numbers are those of the protocol.
enum class BotLevel { tutorial, very_easy, easy, medium, hard, very_hard, ultra_hard, impossible };
VALUE_NAMES(BotLevel, tutorial, very_easy, easy, medium, hard, very_hard, ultra_hard, impossible)
