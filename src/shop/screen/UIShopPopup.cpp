#include "shop/screen/UIShopPopup.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/handlers/ShopConfigurationHandler.h"
#include "core/text/Translation.h"
#include "engine/objects/Layout.h"
#include "engine/time/Clocks.h"
#include "menu/Menu.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "menu/doors/Promotions.h"
#include "menu/doors/Purchases.h"
#include "rewards/RoomsAbove.h"
#include "rewards/boxes/BoxesManager.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "shop/dailydeals/UIShopDailyOffersSection.h"
#include "ui/GameSounds.h"
#include "ui/RoomsAbove.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIShopPopup, UIPopup) {
    FIELDS(ShopScroller, cachedCanvasGroup, AddedFooter, PromoDisplayGo, OwnOffersGo);
    METHODS(Signal_OnBtBackRelease);
}
REGISTER(UIShopPage, UIPage) {}
REGISTER(ShopDoor) {}

static constexpr float glideSeconds = 0.3f;

/// Boxes open in the menus only.
static bool IsPlaying() {
    const IMatchState* match = RoomAbove<IMatchState>();
    return match && !match->IsOffgame();
}

// Sections

const ShopSectionConfig* UIShopPopup::FindSection(const std::any& id) {
    const auto* wanted = std::any_cast<std::string>(&id);
    if (!wanted) return nullptr;
    const auto sections = ConfigurationHandlers::Current().ShopConfigs->SectionsOfPlayer();
    const auto found = std::ranges::find(sections, *wanted, &ShopSectionConfig::SectionID);
    return found == sections.end() ? nullptr : *found;
}

UIShopPurchaseItem* UIShopPopup::GetPurchaseItemTemplate(const std::string& name) {
    SceneObject* layout = name.empty() ? nullptr : Layout::Load(name);
    auto* item = layout ? layout->Get<UIShopPurchaseItem>() : nullptr;
    return item ? item : Layout::Load("UIShopDefaultItem")->Get<UIShopPurchaseItem>();
}

std::vector<ScrollableAreaConfiguration> UIShopPopup::Sections() const {
    const bool isPlaying = IsPlaying();
    std::vector<ScrollableAreaConfiguration> sections;
    for (const ShopSectionConfig* section : ConfigurationHandlers::Current().ShopConfigs->SectionsOfPlayer()) {
        if (IsShownAsPopup() ? !section->ShowInPopup : !section->ShowInPage) continue;
        if (isPlaying && section->SectionID == "Boxes") continue;
        SceneObject* layout = Layout::Load(section->SectionTemplateName);
        auto* area = layout ? layout->Get<UIScrollableArea>() : nullptr;
        if (area) sections.push_back({section->SectionID, area, section->SectionID, section->SpaceBelow});
    }
    return sections;
}

void UIShopPopup::AnimateToSection(const std::string& sectionName) {
    ShopScroller->AnimateTo(sectionName, glideSeconds);
}

void UIShopPopup::RefreshItems() {
    if (IsShown()) ShopScroller->Renew(Sections());
}

// Coming and going

void UIShopPopup::OnWake() {
    UIPopup::OnWake();
    BaseOffset = OffsetType::Panel;
    RewardMoments::PrizesCollected.Add(this, &UIShopPopup::RefreshItems);
    if (auto* configuration = ConfigurationManager::Instance())
        configuration->ConfigurationFileProcessed.Add(this, &UIShopPopup::RefreshItems);  // other prices, perhaps
}

void UIShopPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    headerBefore = UIManager::Instance->Get<UIHeader>()->GetLook();
    UIHeader& header = *UIManager::Instance->Show<UIHeader>();
    header.SetupLayout(UIHeader::Layout::ShowPageName);
    header.SetPageDescriptionText(Translation::Text("shop_title"));
    PromoDisplayGo->SetActive(!IsShownAsPopup());
    OwnOffersGo->SetActive(!IsPlaying());  // they may sell boxes
    ShopScroller->Configure(Sections(), AreaToBeShownAtStartup);
    previousPosition = 0;
    SectionShownAtStartup = std::exchange(AreaToBeShownAtStartup, {});
    if (SectionShownAtStartup.empty()) SectionShownAtStartup = UsualStart();
    Menu::ShopShown.Raise();
}

std::string UIShopPopup::UsualStart() {
    const IPromotions* promotions = RoomAbove<IPromotions>();
    return !promotions ? "DailyOffers" : promotions->PrizePromotion().empty() ? "Deals" : "Pom";
}

void UIShopPopup::InvokeHideEnd() {
    ShopScroller->DeleteAll();
    SectionShownAtStartup.clear();
    PromoDisplayGo->SetActive(false);
    OwnOffersGo->SetActive(false);
    UIPopup::InvokeHideEnd();
}

void UIShopPopup::PlayHideSound() {
    if (UIManager::Instance->FindShown("UIUserProfilePage")) UIPopup::PlayHideSound();
}

/// The bar is seen while the list moves.
void UIShopPopup::OnLateFrame() {
    constexpr float alphaSpeed = 5, leastMove = 0.3f;  // a second; units in a frame
    const float position = ShopScroller->ScrollPosition();
    const bool isMoving = std::abs(position - std::exchange(previousPosition, position)) > leastMove && !ShopScroller->IsLimitingPosition;
    cachedCanvasGroup->SetAlpha(std::clamp(cachedCanvasGroup->Alpha() + (isMoving ? 1 : -1) * alphaSpeed * FrameTime::Delta(), 0.0f, 1.0f));
}

void UIShopPopup::OnBackButton() {
    UIObject* page = UIManager::Instance->FindShown("UIShopPage");
    if (!page) return Signal_OnBtBackRelease();
    page->OnBackButton();
    UIManager::Instance->Get<UIFooter>()->ForceDeselectButton(UIFooter::FooterButtonIds::Shop);
}

/// The page below goes on where it was.
void UIShopPopup::Signal_OnBtBackRelease() {
    if (IsAnimating()) return;
    UIManager::Instance->Hide(*this);
    UIManager::Instance->Get<UIHeader>()->Restore(headerBefore);
}

// Boxes

void UIShopPopup::OnBoxBought(const ProductData& product) {
    RoomAbove<IPurchases>()->Checkout(product.ID, [=, self = Ref<UIShopPopup>(this)](Prizes&) {
        if (self) self->OnBagBought(product, "Boxes");
    });
}

void UIShopPopup::OnOfferBoxBought(const ProductData& product, const std::string& offer) {
    GolfDailyDealsManager::Instance()->TryBuyDeal(offer, [=, self = Ref<UIShopPopup>(this)](Prizes&) {
        if (self) self->OnBagBought(product, "DailyOffers");
    });
}

void UIShopPopup::OnBagBought(const ProductData& box, const std::string& backTo) {
    AreaToBeShownAtStartup = backTo;
    GameSounds::Play("collect_gems");
    UIManager::Instance->Hide(*this);
    BoxesManager::Instance()->OpenBox(BoxesManager::GetCategoryFromInt(box.ProductId), BoxOpening::NONE, false, true);
}

// The page

void UIShopPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    UIManager::Instance->Get<UISharedBackground>()->SetSkipAnimation(true);
    UIManager::Instance->Show<UISharedBackground>();
    UIFooter& footer = *UIManager::Instance->Show<UIFooter>();
    UIManager::Instance->Get<UIShopPopup>()->ToggleAddedFooter(false);
    UIManager::Instance->Show<UIShopPopup>();
    footer.SelectButton(UIFooter::FooterButtonIds::Shop);
    AppStateManager::Change(StateManager::State::Shop);
}

void UIShopPage::InvokeHideEnd() {
    UIManager::Instance->Hide<UIShopPopup>();
    UIManager::Instance->Hide<UISharedBackground>();
    UIPage::InvokeHideEnd();
}

// The door

void ShopDoor::SetStart(const std::string& section, bool isFromMainButton) {
    if (!section.empty() && !isFromMainButton) UIShopDailyOffersSection::DoNotShowAnimation();
    UIShopPopup::AreaToBeShownAtStartup = section;
    UIShopPopup::IsFromMainButton = isFromMainButton;
}
void ShopDoor::AnimateToSection(const std::string& section) {
    UIManager::Instance->Get<UIShopPopup>()->AnimateToSection(section);
}
void ShopDoor::ToggleAddedFooter(bool on) {
    UIManager::Instance->Get<UIShopPopup>()->ToggleAddedFooter(on);
}
bool ShopDoor::HasTimedCallPending() const {
    return UIManager::Instance->IsActiveInScene<UIWaitingPopup>();
}
void ShopDoor::RefreshItems() {
    UIManager::Instance->Get<UIShopPopup>()->RefreshItems();
}
