#include "promotions/GolfPromoDelegates.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/GolfABTests.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "config/texts/LocalizationManager.h"
#include "content/downloads/PackAssets.h"
#include "content/downloads/PromoDownloadsManager.h"
#include "content/packs/Pack.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/device/OutsideApps.h"
#include "engine/objects/Layout.h"
#include "menu/UIPopupPriorityManager.h"
#include "menu/doors/Newsfeed.h"
#include "menu/doors/Purchases.h"
#include "net/GolfNetworkManager.h"
#include "promotions/GolfPromoManager.h"
#include "promotions/PromotionReports.h"
#include "promotions/displays/GolfProductInfoDelegate.h"
#include "promotions/displays/GolfSingleDisplayManager.h"
#include "promotions/displays/QuietMoment.h"
#include "promotions/offers/PromoManager.h"
#include "promotions/offers/PromotionComponent.h"
#include "promotions/prize/Mlp.h"
#include "promotions/rules/GolfRuledActions.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "shop/screen/UIShopPopup.h"
#include "ui/RoomsAbove.h"
#include "ui/screens/UIManager.h"

using namespace Corvalen::PromoSystem;

// Buttons

ActionResult GolfActionDelegate::Purchase(const std::string& product) {
    IPurchases* store = RoomAbove<IPurchases>();
    if (!store) return ActionResult::Fail;
    const ProductData* row = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(product);
    if (row && row->PurchaseType == "soft_purchase" && row->ProductType == "type_bag") {  // opens at once
        UIManager::Instance->Get<UIShopPopup>()->OnBoxBought(*row);
        return ActionResult::Delayed;
    }
    std::function<void()> collected;  // else the boxes in it open
    if (row && ProductIdsMapper::ProductIsPomItem(row->ProductId))
        collected = [] { GolfPromoManager::Instance()->Pom().OnPomPurchaseCollectedHandler(); };
    store->Checkout(product, [collected](Prizes& goods) {
        UIManager::Instance->Show<UIMultiplePrizePopup>()->Setup(std::exchange(goods, {}), collected, false);
    });
    return ActionResult::Delayed;
}

// The player

namespace {

const char* RealmName() {
    using enum golf::create_session::realm_enum;
    switch (PlayerData::Instance()->LoginData.realm) {
        case guest: return "guest";
        case facebook: return "facebook";
        case corvalen:
        case corvalen_username_password:
        case corvalen_web_token: return "corvalen";
        case googleplus: return "google";
        default: return "unknown";
    }
}

int Cut(uint64_t balance) {
    return static_cast<int>(std::min<uint64_t>(balance, INT32_MAX));
}

bool CanAfford(const std::string& product) {
    const ProductData* row = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(product);
    return row && PlayerData::Instance()->CurrenciesData->CanAfford(row->CurrencyType(), row->PurchasePrice);
}

}  // namespace

int GolfDataAccessDelegate::OwnedQuantityFor(const std::string& productId) {
    const int id = Numbers::ParseInt(productId).value_or(0);
    if (id <= 0) return 0;
    if (const ProductInfo* owned = PlayerData::Instance()->UserProducts->GetProductInfo(id)) return owned->quantity;
    const Club* club = ClubsManager::Instance() ? ClubsManager::Instance()->GetClubByQuantityId(id) : nullptr;
    return club && club->Config->QuantityId == id ? club->Quantity : 0;
}

PropertyValue GolfDataAccessDelegate::Execute(int methodId, const std::vector<Json>& parameters) {
    const PlayerData* player = PlayerData::Instance();
    if (!player) return {};
    const std::string& argument = parameters.empty() ? Json().AsText() : parameters.front().AsText();
    using enum Method;
    switch (static_cast<Method>(methodId)) {
        case UserLevel: return player->ActivityDetails->Level();
        case UserExperiencePoints: return player->ActivityDetails->Xp;
        case UserCountryCode: return player->ActivityDetails->CountryCode;
        case LocalDateTime: return DateTime::LocalNow();
        case LoginType: return RealmName();
        case UserIsPayer: return RoomAbove<IPurchases>() && RoomAbove<IPurchases>()->HasPaid();
        case UserCompletedTutorial: return RoomAbove<IMatchState>() && !RoomAbove<IMatchState>()->IsInTutorial();
        case HardCurrencyBalance: return Cut(player->CurrenciesData->HardCurrency);
        case SoftCurrencyBalance: return Cut(player->CurrenciesData->SoftCurrency);
        case ClientVersion: return ConfigurationManager::GetClientVersionId(GolfNetworkManager::CLIENT_VERSION);
        case Language: return LocalizationManager::Instance()->CurrentLangID_TwoChars();
        case Platform: return "unknown";  // the platform: neither of the two that campaigns know
        case GroupForAbTest: return GolfABTests::GetGroupForAbTest(argument);
        case Method::OwnedQuantityForProduct: return OwnedQuantityFor(argument);
        case IsAppInstalled: return !argument.empty() && OutsideApps::IsInstalled(argument);
        case UserMlp: return static_cast<int>(Mlp::Value());
        case UserDlp: return 0;  // nobody knows this value
        case LastPurchasedProduct: return GolfRuledActions::Instance()->Data.CurrentPurchasedProductID;
        case CanAffordSoftPurchase: return CanAfford(argument);
        case LastNotAffordableTierId: return GolfPromoManager::Instance() ? GolfPromoManager::Instance()->LastNotAffordableTierId : -1;
        default: return {};
    }
}

// The screens

static bool IsShopClear() {
    const UIPopup* top = UIManager::Instance ? UIManager::Instance->Popups().CurrentPopup() : nullptr;
    return dynamic_cast<const UIShopPopup*>(top) && !top->IsAnimating();
}

/// While the player collects what he got, an offer may come up underneath.
static bool IsHomePageFree() {
    const UIPopupPriorityManager* popups = UIPopupPriorityManager::Instance();
    const INewsfeed* news = RoomAbove<INewsfeed>();
    const bool isFree = popups && (popups->IsHomePageClear() || GolfSingleDisplayManager::IsOnlyPrizePopUpActive());
    return isFree && UIManager::Instance->FindShown("UIMain") && !(news && news->HasUrgentNews());
}

static bool IsQuietMoment(const PromotionComponent& place) {
    const auto* moment = place.Get<QuietMoment>();
    return !moment || moment->IsNow();
}

bool GolfLayoutDelegate::CanShowPromotionDisplayForComponent(const PromotionComponent& component) {
    if (component.displayType == DisplayType::ShopPage) return IsShopClear() && IsQuietMoment(component);
    if (component.displayType != DisplayType::StartPagePopup) return true;
    const IMatchState* match = RoomAbove<IMatchState>();
    const bool knowsTheGame = match && !match->IsInTutorial();
    return knowsTheGame && !PlayerData::Instance()->LoginData.offlineMode && IsQuietMoment(component) && IsHomePageFree();
}

bool GolfLayoutDelegate::CanBeBought(const OfferConfig& offer) const {
    return std::ranges::all_of(offer.actionConfigs, [](const ActionConfig& action) {
        return action.MethodName != "Purchase" || !GolfProductInfoDelegate::GetPrice(action.Parameter).empty();
    });
}

void GolfHalvernDelegate::PostHalvernEvent(const std::string& event, const std::string&, const Json& values) {
    PromotionReports::OfferEvent.Raise(event, values);
}

// Content

void GolfDeliveryDelegate::Fetch(const std::string& pack, Received received) {
    if (const auto known = loadedBundles.find(pack); known != loadedBundles.end()) return received(known->second.bundle.get());
    PromoDownloadsManager* downloads = PromoDownloadsManager::Get();
    if (!downloads || !Corvalen::ZOAssetBundles::Pack::IsName(pack)) {
        Log::Warning("offers want the pack \"{}\", which can't be", pack);
        return received(nullptr);
    }
    downloads->RequestDownload(pack, [self = Ref<GolfDeliveryDelegate>(this), pack, received = std::move(received)](const auto& content) {
        if (!self) return;
        if (content && !self->loadedBundles.contains(pack))
            self->loadedBundles[pack].bundle = std::make_shared<PackAssets>("promotions/" + pack, content);
        const auto found = self->loadedBundles.find(pack);
        received(found == self->loadedBundles.end() ? nullptr : found->second.bundle.get());
    });
}

void GolfDeliveryDelegate::RequestPromoConfiguration(PromoManager& promotions) {
    engine = &promotions;
    Fetch("campaigns_info", [this](const PackAssets* content) {
        const std::vector<PackageFile*> lists = content ? content->All<PackageFile>() : std::vector<PackageFile*>();
        const std::vector<std::string> due = lists.empty() ? std::vector<std::string>() : engine->TakeCampaignList(*lists.front());
        campaignsToLoad = due.size();
        areConfigurationsLoaded = due.empty();
        for (const std::string& campaign : due) Fetch(campaign, [this, campaign](const PackAssets* own) { TakeCampaign(campaign, own); });
    });
}

/// What the campaign's text can't tell by itself.
static void Check(OfferConfig& offer, const std::string& campaign) {
    if (offer.campaignId != campaign) offer.TellMistake("it is in the pack of another campaign than " + offer.campaignId);
    if (offer.offerId != offer.name) offer.TellMistake("its id isn't its name");
    const auto checkProduct = [&](const std::string& product) {
        if (!ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(product))
            offer.TellMistake("it sells " + product + ", which no sheet knows");
    };
    for (const ActionConfig& action : offer.actionConfigs)
        if (action.MethodName == "Purchase") checkProduct(action.Parameter);
    for (const StoreChanges& change : offer.storeChanges) {
        checkProduct(change.ProductToActivate);
        checkProduct(change.ProductToDeactivate);
    }
}

/// It must show at the tap, so its looks are here before it begins.
static bool IsUrgent(const PromotionDisplayConfig& display) {
    return display.Type == DisplayType::OutOfCoins;
}

void GolfDeliveryDelegate::TakeCampaign(const std::string& name, const PackAssets* content) {
    std::vector<OfferConfig*> offers = content ? content->All<OfferConfig>() : std::vector<OfferConfig*>();
    for (OfferConfig* offer : offers) Check(*offer, name);
    engine->LoadCampaign(offers);
    for (OfferConfig* offer : offers)
        for (const PromotionDisplayConfig& display : offer->displayConfigs)
            if (IsUrgent(display)) Fetch(PackOf(display.AssetPath), [](const PackAssets*) {});
    areConfigurationsLoaded = --campaignsToLoad == 0;
}

std::string GolfDeliveryDelegate::PackOf(const std::string& assetPath) {
    const size_t slash = assetPath.rfind('/'), dot = assetPath.rfind('.');
    return slash == std::string::npos || dot == std::string::npos || dot < slash ? "" : assetPath.substr(slash + 1, dot - slash - 1);
}

void GolfDeliveryDelegate::RequestVisualAssets(OfferConfig& offer) {
    std::set<std::string> wanted;
    for (const PromotionDisplayConfig& display : offer.displayConfigs) wanted.insert(PackOf(display.AssetPath));
    const auto missing = std::make_shared<size_t>(wanted.size());
    for (const std::string& pack : wanted)
        Fetch(pack, [this, missing, name = offer.name](const PackAssets* content) {
            if (content && --*missing == 0 && engine) engine->SetIsReady(name);
        });
}

SceneObject* GolfDeliveryDelegate::LoadLayoutForOffer(const PromotionDisplayConfig& display) {
    const std::string name = PackOf(display.AssetPath);
    return loadedBundles.contains(name) ? Layout::Load(name) : nullptr;
}

std::shared_ptr<const void> GolfDeliveryDelegate::HoldLayout(const PromotionDisplayConfig& display) {
    const auto found = loadedBundles.find(PackOf(display.AssetPath));
    return found == loadedBundles.end() ? nullptr : found->second.usage;
}

void GolfDeliveryDelegate::UnloadLayouts() {
    std::set<std::string> wanted, over;
    for (const auto& offer : engine->AllOffers())
        for (const PromotionDisplayConfig& display : offer->Config->displayConfigs)
            (offer->State() == OfferState::Active || IsUrgent(display) ? wanted : over).insert(PackOf(display.AssetPath));
    std::erase_if(over, [&](const std::string& name) {
        const auto pack = loadedBundles.find(name);
        return wanted.contains(name) || pack == loadedBundles.end() || pack->second.usage.use_count() > 1;
    });
    for (const std::string& name : over) {
        if (!unused.contains(name)) continue;
        for (const auto& offer : engine->AllOffers())
            if (std::ranges::any_of(offer->Config->displayConfigs, [&](const auto& display) { return PackOf(display.AssetPath) == name; }))
                engine->SetIsReady(offer->Name(), false);
        loadedBundles.erase(name);
        PromoDownloadsManager::Get()->RequestUnload(name);
    }
    unused = std::move(over);
}

void GolfDeliveryDelegate::LoadGameAsset(const std::string& pack, std::function<void()> answered) {
    if (pack.empty()) return answered();  // it is the game's own
    Fetch(pack, [answered = std::move(answered)](const PackAssets*) { answered(); });
}
