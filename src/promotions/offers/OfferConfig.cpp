#include "promotions/offers/OfferConfig.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"
#include "promotions/offers/PromoDelegates.h"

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
    Field("DataAccessDictionary", &PackageFile::DataAccessDictionary);
}

namespace Corvalen::PromoSystem {

void OfferConfig::OnLoaded() {
    if (offerId.empty()) offerId = name;
    if (offerId != name) Log::Warning("the offer {} has another id, {}: its name counts", name, offerId);
    if (endOfActivationDate < 0) endOfActivationDate = endDate;
    for (DataAccess& access : DataAccessDictionary) {
        std::string fault;
        if (std::optional<Json> tree = Json::Parse(access.jsonSerializedData, &fault))
            access.tree = *std::move(tree);
        else
            Log::Warning("the offer {} can't know {}: {}", name, access.PropertyName, fault);
    }
}

const ActionConfig* OfferConfig::GetAction(const std::string& actionId) {
    const auto found = std::ranges::find(actionConfigs, actionId, &ActionConfig::ActionId);
    return found == actionConfigs.end() ? nullptr : &*found;
}

// What depends on the player

namespace {

bool Fits(const Json& question, const PropertyValue& value) {
    if (question.Members().size() != 1) return false;
    const auto& [kind, wanted] = question.Members().front();
    const auto isWithin = [&](const char* from, const char* to, double number) {
        return wanted[from].AsNumber() <= number && number <= wanted[to].AsNumber();
    };
    const auto cents = [](double number) { return std::nearbyint(number * 100) / 100; };
    if (const bool* on = std::get_if<bool>(&value)) return kind == "BoolUserPropertyInfo" && *on == wanted["Expected"].AsSwitch();
    if (const int* number = std::get_if<int>(&value)) return kind == "IntUserPropertyInfo" && isWithin("Min", "Max", *number);
    if (const float* number = std::get_if<float>(&value)) return kind == "FloatUserPropertyInfo" && isWithin("Min", "Max", cents(*number));
    if (const DateTime* date = std::get_if<DateTime>(&value))
        return kind == "DateTimeUserPropertyInfo" && isWithin("StartDate", "EndDate", std::floor(date->UnixSeconds()));
    const std::string* text = std::get_if<std::string>(&value);
    return text && kind == "StringUserPropertyInfo" && *text == wanted["Expected"].AsText();
}

const Json& Resolve(const Json& node, DataAccessDelegate& player) {
    if (node.Has("Entries")) {
        const PropertyValue value = player.Execute(node["MethodId"].AsInt(), node["Parameters"].Items());
        for (const Json& entry : node["Entries"].Items())
            if (Fits(entry["UserPropertyInfo"], value)) return Resolve(entry, player);
    }
    return node.Has("Default") ? Resolve(node["Default"], player) : node["Value"];
}

}  // namespace

void OfferConfig::ProcessDataAccess(std::string_view propertyName, DataAccessDelegate& player) {
    const auto access = std::ranges::find(DataAccessDictionary, propertyName, &DataAccess::PropertyName);
    if (access == DataAccessDictionary.end()) return;
    const Json& value = Resolve(access->tree, player);
    if (value.IsNull()) return;
    if (propertyName == "OfferPriority") badgePriority = value.AsInt(badgePriority);
    for (const auto& [name, target] : {std::pair{"IsEnabled", &isEnabled},
                                       {"IsVisible", &isVisible},
                                       {"IsAuto", &isAuto},
                                       {"ShouldInstanceOffer", &shouldInstanceOffer}})
        if (propertyName == name) *target = value.AsSwitch(*target);
}

}  // namespace Corvalen::PromoSystem
