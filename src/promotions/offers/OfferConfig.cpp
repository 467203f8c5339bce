#include "promotions/offers/OfferConfig.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"

using namespace Corvalen::PromoSystem;

REGISTER(MultiTriggerEventInfo) {
    FIELDS(EventsNames, ActivateOnFirstEvent);
}
REGISTER(TriggerConfig) {
    FIELDS(TriggerName, MaxActivations, ResetOnDisable, OnActivateEvents, ResetEventInfo, EnableEventInfo, DisableEventInfo);
}
REGISTER(TriggerOnEventConfig, TriggerConfig) {
    FIELDS(maxCount, activationEventConfig);
}
REGISTER(TriggerOnDeltaTimeConfig, TriggerConfig) {
    FIELDS(DeltaTime, allowTriggerMoreThanOnceOnUpdate);
}
REGISTER(TriggerOnDateConfig, TriggerConfig) {
    FIELDS(ActivationDates);
}
REGISTER(DateComponents) {
    FIELDS(weekday, hour, minute);
}
REGISTER(TriggerOnRecurringDateConfig, TriggerConfig) {
    FIELDS(ActivationDates);
}
REGISTER(TriggerOnNestedTriggersConfig, TriggerConfig) {
    FIELDS(triggerConfigs);
}
REGISTER(TriggerOnNestedAndTriggersConfig, TriggerOnNestedTriggersConfig) {}
REGISTER(TriggerOnNestedOrTriggersConfig, TriggerOnNestedTriggersConfig) {}
REGISTER(TriggerOnNestedSequencedTriggersConfig, TriggerOnNestedTriggersConfig) {}

REGISTER(PromotionDisplayConfig) {
    FIELDS(Type, AssetPath, SendAnalyticsEvents, KeepInFocusIfDeactivatedWhileOnFocus, setsDataJsonString);
}
REGISTER(StoreChanges) {
    FIELDS(ProductToActivate, ProductToDeactivate);
}
REGISTER(ActionConfig) {
    FIELDS(ActionId, MethodName, Parameter, OfferName, ActionLimit, ActionDismissesVisual, LimitDismissesVisual, LimitDeactivatesOffer,
           LimitKillsOffer);
}
REGISTER(NotificationConfig) {
    FIELDS(Identifier, Message);
    Field("NotificationType", &NotificationConfig::Type);
    FIELDS(DeltaTime);
}
REGISTER(DataAccess) {
    FIELDS(PropertyName, jsonSerializedData, serializedData);
}
REGISTER(OfferConfig) {
    FIELDS(campaignId, offerId, familyId, subFamilyId, offerType, badgePriority, isAuto, isVisible, isEnabled, shouldInstanceOffer,
           shouldSkipSaveState, startDate, endOfActivationDate, endDate, displayConfigs, startTriggerConfig, wakeUpTriggerConfig,
           badgeEndTriggerConfig, interruptTriggerConfig, resumeTriggerConfig, killTriggerConfig, resetTriggerConfig, popupTriggerConfig,
           storeChanges, actionConfigs, notificationConfigs, persistenceKeyIds, DataAccessDictionary);
}
REGISTER(PromoPackageInfo) {
    FIELDS(CampaignId, ManifestName, DownloadDate, ExpireDate, UserDefinedDownloadDate, UserDefinedExpireDate);
}
REGISTER(PackageFile) {
    FIELDS(Packages, DownloadList, DownloadOffset, PersistentDependencies, ImplicitDependencies, DataAccessDictionary);
}

namespace Corvalen::PromoSystem {

// What may depend on the player, and the fields for it
static constexpr std::pair<std::string_view, std::string_view> offerFields[] = {{"IsEnabled", "isEnabled"},
                                                                                {"IsVisible", "isVisible"},
                                                                                {"IsAuto", "isAuto"},
                                                                                {"ShouldInstanceOffer", "shouldInstanceOffer"},
                                                                                {"OfferPriority", "badgePriority"},
                                                                                {"DisplayConfigs", "displayConfigs"},
                                                                                {"ActionConfigs", "actionConfigs"},
                                                                                {"NotificationConfigs", "notificationConfigs"},
                                                                                {"StoreChanges", "storeChanges"}};
static constexpr std::pair<std::string_view, std::string_view> listFields[] = {{"Packages", "Packages"}, {"DownloadList", "DownloadList"}};

template <typename Kind>
static void LoadAccesses(Kind& asset, DataAccess::Fields fields) {
    if (asset.DataAccessDictionary.empty()) return;
    Kind& trial = Assets::Create<Kind>(asset.name);
    for (DataAccess& access : asset.DataAccessDictionary) access.Load(asset, fields, trial);
    Assets::Unload(trial);
}

void OfferConfig::OnLoaded() {
    Check();
    LoadAccesses(*this, offerFields);
    for (const DataAccess& access : DataAccessDictionary)
        for (std::string& key : access.PersistenceKeys()) persistenceKeyIds.push_back(std::move(key));
}

const ActionConfig* OfferConfig::GetAction(const std::string& actionId) const {
    const auto found = std::ranges::find(actionConfigs, actionId, &ActionConfig::ActionId);
    return found == actionConfigs.end() ? nullptr : &*found;
}

bool OfferConfig::ProcessDataAccess(std::string_view propertyName, DataAccessPersistenceManager& player) {
    return !DataAccessDictionary.empty() && player.Process(DataAccessDictionary, propertyName, *this);
}

void PackageFile::OnLoaded() {
    LoadAccesses(*this, listFields);
    for (const PromoPackageInfo& campaign : Packages)
        if (campaign.ExpireDate <= campaign.DownloadDate) Warn(campaign.CampaignId + " is over before it begins");
    for (const std::string& id : DownloadList)
        if (std::ranges::find(Packages, id, &PromoPackageInfo::CampaignId) == Packages.end()) TellMistake("it has no campaign " + id);
}

void PackageFile::ProcessDataAccesses(DataAccessPersistenceManager& player) {
    for (const DataAccess& access : DataAccessDictionary) player.Process(DataAccessDictionary, access.PropertyName, *this);
}

}  // namespace Corvalen::PromoSystem
