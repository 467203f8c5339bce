#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "config/document/ConfigurationABTestValue.h"
#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

// The promotions and rules of a configuration. Their managers take them over when they wake and after every ConfigurationFileProcessed.

namespace Orv_Pom {

/// One product that a promotion asks the player to own.
struct PomPromoItem {
    std::string promoId;
    int itemId = 0;
    int numRequiredItems = 0;
    int multiplierValue = 0;
    float discountValue = 0;
    std::string actionId;  // the offer that sells it
    int buttonIndex = 0;
};

/// "Own all of these, and a prize box is yours."
struct PomPromotion {
    std::string promoId;
    std::vector<PomPromoItem> items;
    int rewardItemId = 0;
    std::string bagCategory;
    int numCardsForPrize = 0;
    std::string rewardPage, rewardTable;
};

}  // namespace Orv_Pom

class PomConfigurationHandler final : public ConfigHandler {
public:
    RecordTable<std::string, Orv_Pom::PomPromotion> promotions;

    void OnConfigFileProcessed() override;
};

/// How an offer behaves on the screens.
struct PromoExtraInfo {
    std::string promoId;
    bool hasBubble = false, blocksTierPromo = false, belongsToPomPromoSystem = false, popupCanBeDismissedOnTap = false;
};

class PromoExtraDataHandler final : public ConfigHandler {
public:
    /// A configuration without any leaves those of the one before it.
    RecordTable<std::string, PromoExtraInfo> infoByPromoId;

    void OnConfigFileProcessed() override;
};

/// An offer for another game, behind the button of the start page.
struct LobbyButtonExtraData {
    std::string promoId;
    std::string applicationBundleId;
    bool isOneTimeOnly = false;
    int64_t startDateTimeStamp = 0, endDateTimeStamp = 0;  // Unix seconds
    bool shouldExist = false;
    std::optional<ConfigurationABTestValue> shouldExistAbtest;
};

class LobbyButtonExtraDataHandler final : public ConfigHandler {
public:
    RecordTable<std::string, LobbyButtonExtraData> lobbyButtonExtraDataByPromoId;

    void OnConfigFileProcessed() override;
};

namespace Orv_RuledActions::Utils {

/// What happens when the game reports an event, as designers wrote it.
struct RuleConfiguration {
    std::string EventName;
    bool IsEnabled = false;
    std::string RuleAction, RuleJson, SuppressionRuleJson;
    int Row = 0;  // of its sheet
};

}  // namespace Orv_RuledActions::Utils

class RuledActionConfigurationHandler final : public ConfigHandler {
public:
    std::vector<Orv_RuledActions::Utils::RuleConfiguration> rules;

    void OnConfigFileProcessed() override;
};
