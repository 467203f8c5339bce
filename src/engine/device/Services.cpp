#include "engine/device/Services.h"

#include <string>
#include <unordered_map>

#include "engine/data/DataNode.h"
#include "engine/data/Log.h"
#include "engine/device/CompanyPages.h"
#include "engine/device/ConsentService.h"
#include "engine/device/GamesService.h"
#include "engine/device/IdentityProvider.h"
#include "engine/device/Measurement.h"
#include "engine/device/MobileAds.h"
#include "engine/device/NewsBoard.h"
#include "engine/device/Notifications.h"
#include "engine/device/ProductStore.h"
#include "engine/device/SocialNetwork.h"
#include "engine/device/StoreRating.h"
#include "engine/device/TrackingPermission.h"
#include "engine/objects/TypeInfo.h"
#include "engine/objects/World.h"
#include "engine/time/Clocks.h"

namespace {

std::unordered_map<std::type_index, std::unique_ptr<OutsideService>>& All() {
    static std::unordered_map<std::type_index, std::unique_ptr<OutsideService>> all;
    return all;
}

template <typename S>
void Read(const FieldSource& source) {
    detail::ReadRecord(source, TypeOf<S>(), &Services::Script<S>());
}

const std::unordered_map<std::string_view, void (*)(const FieldSource&)> standIns = {
    {"SocialNetwork", Read<SocialNetworkStandIn>},
    {"IdentityProvider", Read<IdentityProviderStandIn>},
    {"GamesService", Read<GamesServiceStandIn>},
    {"ConsentService", Read<ConsentServiceStandIn>},
    {"CompanyPages", Read<CompanyPagesStandIn>},
    {"NewsBoard", Read<NewsBoardStandIn>},
    {"RatePopup", Read<RatePopupStandIn>},
    {"InAppReview", Read<InAppReviewStandIn>},
    {"PushMessages", Read<PushMessagesStandIn>},
    {"MobileAds", Read<MobileAdsStandIn>},
    {"AttributionService", Read<AttributionServiceStandIn>},
    {"PlatformAnalytics", Read<PlatformAnalyticsStandIn>},
    {"ProductStore", Read<ProductStoreStandIn>},
    {"TrackingPermission", Read<TrackingPermissionStandIn>},
};

}  // namespace

OutsideService& Services::Find(std::type_index type, std::unique_ptr<OutsideService> (*make)()) {
    std::unique_ptr<OutsideService>& service = All()[type];
    if (!service) service = make();
    return *service;
}

void Services::Put(std::type_index type, std::unique_ptr<OutsideService> service) {
    All()[type] = std::move(service);
}
void Services::Reset() {
    All().clear();
}

void Services::Answer(std::function<void()> call, float delay) {
    if (delay <= 0) return MainThread::Post(std::move(call));
    MainThread::Post([call = std::move(call), due = RealTime::Now() + delay] { Answer(call, static_cast<float>(due - RealTime::Now())); });
}

bool Services::ReadAnswers(std::string_view xml, std::string_view file) {
    std::optional<DataNode> root = ParseXml(xml, file);
    if (!root) return false;
    bool understood = true;
    for (const DataNode& node : root->children) {
        auto standIn = standIns.find(node.name);
        if (standIn != standIns.end()) {
            standIn->second({node.text, &node, node.line, file, nullptr});
        } else {
            Log::Warning("{}:{}: there is no service called {}", file, node.line, node.name);
            understood = false;
        }
    }
    return understood;
}
