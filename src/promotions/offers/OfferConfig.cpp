#include "promotions/offers/OfferConfig.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"

using namespace Corvalen::PromoSystem;

REGISTER(MultiTriggerEventInfo) {
    Field("EventsNames", &MultiTriggerEventInfo::EventsNames);
    Field("ActivateOnFirstEvent", &MultiTriggerEventInfo::ActivateOnFirstEvent);
}
REGISTER(TriggerConfig) {
    Field("TriggerName", &TriggerConfig::TriggerName);
    Field("MaxActivations", &TriggerConfig::MaxActivations);
    Field("ResetOnDisable", &TriggerConfig::ResetOnDisable);
    Field("OnActivateEvents", &TriggerConfig::OnActivateEvents);
    Field("ResetEventInfo", &TriggerConfig::ResetEventInfo);
    Field("EnableEventInfo", &TriggerConfig::EnableEventInfo);
    Field("DisableEventInfo", &TriggerConfig::DisableEventInfo);
}
REGISTER(TriggerOnEventConfig, TriggerConfig) {
    Field("maxCount", &TriggerOnEventConfig::maxCount);
    Field("activationEventConfig", &TriggerOnEventConfig::activationEventConfig);
}
REGISTER(TriggerOnDeltaTimeConfig, TriggerConfig) {
    Field("DeltaTime", &TriggerOnDeltaTimeConfig::DeltaTime);
    Field("allowTriggerMoreThanOnceOnUpdate", &TriggerOnDeltaTimeConfig::allowTriggerMoreThanOnceOnUpdate);
}
REGISTER(TriggerOnDateConfig, TriggerConfig) {
    Field("ActivationDates", &TriggerOnDateConfig::ActivationDates);
}
REGISTER(DateComponents) {
    Field("weekday", &DateComponents::weekday);
    Field("hour", &DateComponents::hour);
    Field("minute", &DateComponents::minute);
}
REGISTER(TriggerOnRecurringDateConfig, TriggerConfig) {
    Field("ActivationDates", &TriggerOnRecurringDateConfig::ActivationDates);
}
REGISTER(TriggerOnNestedTriggersConfig, TriggerConfig) {
    Field("triggerConfigs", &TriggerOnNestedTriggersConfig::triggerConfigs);
}
REGISTER(TriggerOnNestedAndTriggersConfig, TriggerOnNestedTriggersConfig) {}
REGISTER(TriggerOnNestedOrTriggersConfig, TriggerOnNestedTriggersConfig) {}
REGISTER(TriggerOnNestedSequencedTriggersConfig, TriggerOnNestedTriggersConfig) {}

REGISTER(PromotionDisplayConfig) {
    Field("Type", &PromotionDisplayConfig::Type);
    Field("AssetPath", &PromotionDisplayConfig::AssetPath);
    Field("SendAnalyticsEvents", &PromotionDisplayConfig::SendAnalyticsEvents);
    Field("KeepInFocusIfDeactivatedWhileOnFocus", &PromotionDisplayConfig::KeepInFocusIfDeactivatedWhileOnFocus);
    Field("setsDataJsonString", &PromotionDisplayConfig::setsDataJsonString);
}
REGISTER(StoreChanges) {
    Field("ProductToActivate", &StoreChanges::ProductToActivate);
    Field("ProductToDeactivate", &StoreChanges::ProductToDeactivate);
}
REGISTER(ActionConfig) {
    Field("ActionId", &ActionConfig::ActionId);
    Field("MethodName", &ActionConfig::MethodName);
    Field("Parameter", &ActionConfig::Parameter);
    Field("OfferName", &ActionConfig::OfferName);
    Field("ActionLimit", &ActionConfig::ActionLimit);
    Field("ActionDismissesVisual", &ActionConfig::ActionDismissesVisual);
    Field("LimitDismissesVisual", &ActionConfig::LimitDismissesVisual);
    Field("LimitDeactivatesOffer", &ActionConfig::LimitDeactivatesOffer);
    Field("LimitKillsOffer", &ActionConfig::LimitKillsOffer);
}
REGISTER(NotificationConfig) {
    Field("Identifier", &NotificationConfig::Identifier);
    Field("Message", &NotificationConfig::Message);
    Field("NotificationType", &NotificationConfig::Type);
    Field("DeltaTime", &NotificationConfig::DeltaTime);
}
REGISTER(DataAccess) {
    Field("PropertyName", &DataAccess::PropertyName);
    Field("jsonSerializedData", &DataAccess::jsonSerializedData);
    Field("serializedData", &DataAccess::serializedData);
}
REGISTER(OfferConfig) {
    Field("campaignId", &OfferConfig::campaignId);
    Field("offerId", &OfferConfig::offerId);
    Field("familyId", &OfferConfig::familyId);
    Field("subFamilyId", &OfferConfig::subFamilyId);
    Field("offerType", &OfferConfig::offerType);
    Field("badgePriority", &OfferConfig::badgePriority);
    Field("isAuto", &OfferConfig::isAuto);
    Field("isVisible", &OfferConfig::isVisible);
    Field("isEnabled", &OfferConfig::isEnabled);
    Field("shouldInstanceOffer", &OfferConfig::shouldInstanceOffer);
    Field("shouldSkipSaveState", &OfferConfig::shouldSkipSaveState);
    Field("startDate", &OfferConfig::startDate);
    Field("endOfActivationDate", &OfferConfig::endOfActivationDate);
    Field("endDate", &OfferConfig::endDate);
    Field("displayConfigs", &OfferConfig::displayConfigs);
    Field("startTriggerConfig", &OfferConfig::startTriggerConfig);
    Field("wakeUpTriggerConfig", &OfferConfig::wakeUpTriggerConfig);
    Field("badgeEndTriggerConfig", &OfferConfig::badgeEndTriggerConfig);
    Field("interruptTriggerConfig", &OfferConfig::interruptTriggerConfig);
    Field("resumeTriggerConfig", &OfferConfig::resumeTriggerConfig);
    Field("killTriggerConfig", &OfferConfig::killTriggerConfig);
    Field("resetTriggerConfig", &OfferConfig::resetTriggerConfig);
    Field("popupTriggerConfig", &OfferConfig::popupTriggerConfig);
    Field("storeChanges", &OfferConfig::storeChanges);
    Field("actionConfigs", &OfferConfig::actionConfigs);
    Field("notificationConfigs", &OfferConfig::notificationConfigs);
    Field("persistenceKeyIds", &OfferConfig::persistenceKeyIds);
    Field("DataAccessDictionary", &OfferConfig::DataAccessDictionary);
}
REGISTER(PromoPackageInfo) {
    Field("CampaignId", &PromoPackageInfo::CampaignId);
    Field("ManifestName", &PromoPackageInfo::ManifestName);
    Field("DownloadDate", &PromoPackageInfo::DownloadDate);
    Field("ExpireDate", &PromoPackageInfo::ExpireDate);
    Field("UserDefinedDownloadDate", &PromoPackageInfo::UserDefinedDownloadDate);
    Field("UserDefinedExpireDate", &PromoPackageInfo::UserDefinedExpireDate);
}
REGISTER(PackageFile) {
    Field("Packages", &PackageFile::Packages);
    Field("DownloadList", &PackageFile::DownloadList);
    Field("DownloadOffset", &PackageFile::DownloadOffset);
    Field("PersistentDependencies", &PackageFile::PersistentDependencies);
    Field("ImplicitDependencies", &PackageFile::ImplicitDependencies);
    Field("DataAccessDictionary", &PackageFile::DataAccessDictionary);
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
