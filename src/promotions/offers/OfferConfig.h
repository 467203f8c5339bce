#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/objects/Asset.h"
#include "promotions/offers/DataAccess.h"
#include "promotions/offers/TriggerConfig.h"

namespace Corvalen::PromoSystem {

/// Where an offer shows. Campaigns and analytics name these places.
enum class DisplayType {
    StartPagePopup = 0,
    ShopOffersSection = 10,
    ShopPomSection = 20,
    ShopPage = 30,
    OutOfCoins = 40,
    StartPageLobbyButton = 50
};
VALUE_NAMES(DisplayType, StartPagePopup, ShopOffersSection, ShopPomSection, ShopPage, OutOfCoins, StartPageLobbyButton)

enum class TernaryBoolean { Default = 0, Yes = 10, No = 20 };
VALUE_NAMES(TernaryBoolean, Default, Yes, No)

struct PromotionDisplayConfig {
    DisplayType Type = DisplayType::StartPagePopup;
    std::string AssetPath;  // "objects/welcome_popup.xml": a layout in the pack "welcome_popup"
    TernaryBoolean SendAnalyticsEvents = TernaryBoolean::Default, KeepInFocusIfDeactivatedWhileOnFocus = TernaryBoolean::Default;
    std::string setsDataJsonString;  // {"price tag": true, "title": "promo_welcome"}: what differs in a layout that several offers share
};

/// A product that another one stands for while the offer is active.
struct StoreChanges {
    std::string ProductToActivate, ProductToDeactivate;
    bool operator==(const StoreChanges&) const = default;
};

/// What a button of an offer does.
struct ActionConfig {
    std::string ActionId, MethodName, Parameter, OfferName;
    int ActionLimit = 0;  // uses, then the four below; 0 for no end
    bool ActionDismissesVisual = false, LimitDismissesVisual = false, LimitDeactivatesOffer = false, LimitKillsOffer = false;
};

enum class NotificationType { BeforeBegin, AfterBegin, BeforeEnd, AfterStartDate, BeforeEndDate };
VALUE_NAMES(NotificationType, BeforeBegin, AfterBegin, BeforeEnd, AfterStartDate, BeforeEndDate)

struct NotificationConfig {
    std::string Identifier, Message;  // the message is a text's key
    NotificationType Type = NotificationType::BeforeBegin;
    int DeltaTime = 0;  // seconds
};

enum class OfferType { None = 0, Information = 50, TimeBased = 100, Triggered = 150 };
VALUE_NAMES(OfferType, None, Information, TimeBased, Triggered)

/// An offer as designers wrote it. Its name is its key everywhere.
class OfferConfig final : public Asset {
public:
    std::string campaignId = "DefaultPack", offerId, familyId, subFamilyId;  // without an id its name is the id
    OfferType offerType = OfferType::None;                                   // Triggered: shows by itself, and waits for no cooldown
    int badgePriority = 0;
    bool isAuto = false, isVisible = true, isEnabled = true, shouldSkipSaveState = false;
    int64_t startDate = -1, endOfActivationDate = -1, endDate = -1;
    std::vector<PromotionDisplayConfig> displayConfigs;
    std::shared_ptr<TriggerConfig> startTriggerConfig, wakeUpTriggerConfig, badgeEndTriggerConfig, interruptTriggerConfig,
        resumeTriggerConfig, killTriggerConfig, resetTriggerConfig, popupTriggerConfig;
    std::vector<StoreChanges> storeChanges;
    std::vector<ActionConfig> actionConfigs;
    std::vector<NotificationConfig> notificationConfigs;
    std::vector<std::string> persistenceKeyIds;  // questions whose answers stay; those of its own needn't be named
    std::vector<DataAccess> DataAccessDictionary;

    bool shouldInstanceOffer = true;  // only a data access makes it false

    const ActionConfig* GetAction(const std::string& actionId) const;
    std::vector<std::shared_ptr<TriggerConfig>> Triggers() const;  // those that it has
    EventNames Events() const;
    /// Takes the player's value for this property; false when the offer has none for him.
    bool ProcessDataAccess(std::string_view propertyName, DataAccessPersistenceManager& player);

    void OnLoaded() override;

private:
    void Check();
    void CheckDates(const OnMistake& tell);
};

/// The campaigns that there are. Each has a pack of its name.
struct PromoPackageInfo {
    std::string CampaignId, ManifestName;
    int64_t DownloadDate = 0, ExpireDate = 0;
    bool UserDefinedDownloadDate = false, UserDefinedExpireDate = false;
};
class PackageFile final : public Asset {
public:
    std::vector<PromoPackageInfo> Packages;
    std::vector<std::string> DownloadList;
    int DownloadOffset = 0;  // this and the next two are for the designers' tools alone
    std::vector<std::string> PersistentDependencies, ImplicitDependencies;
    std::vector<DataAccess> DataAccessDictionary;

    /// The list may be another one for each player.
    void ProcessDataAccesses(DataAccessPersistenceManager& player);
    void OnLoaded() override;
};

}  // namespace Corvalen::PromoSystem
