#include "rewards/prizes/UIMultiplePrizePopup.h"

#include <algorithm>

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "core/time/TimeManager.h"
#include "engine/objects/Layout.h"
#include "menu/CollectCurrency.h"
#include "menu/UIFooter.h"
#include "rewards/Delivery.h"
#include "rewards/RoomsAbove.h"
#include "rewards/SecondsOrTap.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/prizes/ProductPicture.h"
#include "ui/GameSounds.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIPrizeItem) {
    FIELDS(icon, frame, tfDescr, tfRarity, loader, collectFx, face);
}
REGISTER(UIMultiplePrizePopup, UIPopup) {
    FIELDS(TfTitle, tfCollect, tfYourItems, collectBtn, list, buttonClose, PrizeRoot, row);
    METHODS(Signal_OnCollectRelease);
}

// A line

void UIPrizeItem::Setup(std::shared_ptr<BoxItem> next) {
    *prize = std::move(next);
    const ProductPicture picture = ProductPicture::Of((*prize)->id);
    tfDescr->SetText(picture.Describe((*prize)->quantity));
    constexpr const char* frames[] = {"card_blue", "card_yellow", "card_purple", "card_red"};
    frame->SetSpriteNamed(frames[static_cast<size_t>(picture.rarity)]);
    if (tfRarity) {
        const bool isVip = picture.rarity == CustomizationItemRarity::vip, isPremium = picture.rarity == CustomizationItemRarity::premium;
        tfRarity->Object().SetActive((isPremium || isVip) && ProductIdsMapper::ProductIsForBall((*prize)->id));
        tfRarity->SetKey(isVip ? "rarity_vip" : "rarity_premium");
    }
    if (face) {
        const bool isFrame = ProductIdsMapper::ProductIsFrame((*prize)->id);
        face->Object().SetActive(isFrame);
        if (isFrame) face->Show(PlayerData::Instance()->Id());
    }
    ShowPicture();
}

void UIPrizeItem::ShowPicture() {
    const ProductPicture picture = ProductPicture::Of((*prize)->id, (*prize)->quantity);
    icon->SetSprite(picture.sprite);
    icon->Object().SetActive(picture.sprite != nullptr);
    loader->SetActive(picture.isComing);
    refreshIconTimer = picture.isComing ? TimeManager::time() : -1;
}

void UIPrizeItem::OnFrame() {
    constexpr double tryAgainAfter = 1;  // seconds
    if (refreshIconTimer >= 0 && TimeManager::time() > refreshIconTimer + tryAgainAfter) ShowPicture();
}

float UIPrizeItem::Collect(bool withEffect) {
    if (withEffect && collectFx) collectFx->SetActive(true);
    if (IsCurrency()) {
        CollectCurrency((*prize)->earning, icon->Object().Position());
        return 0.4f;
    }
    if (!withEffect) return 0;
    using Ids = ProductIdsMapper;
    const int id = (*prize)->id;
    GameSounds::Play(Ids::ProductIsForBall(id) ? "lucky_ball_in_area_ok" : "collect_gems");
    return 0.15f;
}

// The popup

void UIMultiplePrizePopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
    SetupTexts("promo_acquisition_title", "purchase_completed_descr", "menu_collect");
    collectBtn->SetAlpha(1);
    AppStateManager::ChangeMinor("MultiplePrizePopup");
}

void UIMultiplePrizePopup::PlayShowSound() {
    GameSounds::Play("menu_congratulation_panel");
}

void UIMultiplePrizePopup::SetupTexts(const std::string& titleTag, const std::string& descrTag, const std::string& collectTag) {
    TfTitle->SetKey(titleTag);
    tfYourItems->SetKey(descrTag);
    tfCollect->SetKey(collectTag);
}

void UIMultiplePrizePopup::Setup(Prizes next, std::function<void()> continueCallback, bool showCloseButton) {
    Delivery::CreditAll(*prizes);  // of a showing that this one replaces
    *prizes = std::move(next);
    buttonClose->SetActive(showCloseButton);
    action = std::move(continueCallback);
    for (const Ref<UIPrizeItem>& item : prizeItems)
        if (item) item->Object().DestroyNow();
    prizeItems.clear();
    for (const auto& prize : *prizes) {
        using Ids = ProductIdsMapper;
        const bool isWrapping =
            Ids::ProductIsPromotion(prize->id) || Ids::ProductIsPomItem(prize->id) || Ids::ProductIsTierStarterKit(prize->id);
        if (isWrapping && prize->id != Ids::SeasonPass) continue;
        auto* item = Layout::Create(row, PrizeRoot.Get())->Get<UIPrizeItem>();
        item->Setup(prize);
        prizeItems.emplace_back(item);
    }

    constexpr float mostHeight = 560;
    list->SetHeight(std::min(RectPlace::Of(*PrizeRoot).PreferredHeight(), mostHeight));
}

void UIMultiplePrizePopup::Signal_OnCollectRelease() {
    if (IsHiding() || collectBtn->Alpha() < 1) return;
    collectBtn->SetAlpha(0);
    Start(Collect());
}

Routine UIMultiplePrizePopup::Collect() {
    bool hadCurrency = false;
    for (const Ref<UIPrizeItem>& item : std::vector(prizeItems)) {
        if (!item) continue;
        hadCurrency |= item->IsCurrency();
        co_await SecondsOrTap(item->Collect(itemCollectAnimEnabled));
    }
    co_await SecondsOrTap((hadCurrency ? 1.0f : 0) + std::max(additiveDelayBeforeClosePopup, 0.0f));
    UIManager::Instance->Get<UIFooter>()->OnRefreshBadgeState();
    RewardMoments::PrizesCollected.Raise();
    const auto next = std::exchange(*action, {});
    const std::vector<BoxCategory> boxes = Boxes();
    UIManager::Instance->Hide(*this);
    if (next) {
        next();
    } else if (!boxes.empty()) {
        BoxesManager::Instance()->AddBoxBought(boxes);
        BoxesManager::Instance()->OpenMultipleBox(true);
    }
}

std::vector<BoxCategory> UIMultiplePrizePopup::Boxes() const {
    std::vector<BoxCategory> boxes;
    for (const auto& prize : *prizes)
        if (BoxesManager::IsBox(prize->id) && !ProductIdsMapper::ProductIsTimedBag(prize->id))
            boxes.insert(boxes.end(), static_cast<size_t>(std::max(prize->quantity, 0)), BoxesManager::GetCategoryFromInt(prize->id));
    return boxes;
}

void UIMultiplePrizePopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    ShopParticles::Play();
    Delivery::CreditAll(std::exchange(*prizes, {}));
    itemCollectAnimEnabled = false;
    additiveDelayBeforeClosePopup = 0;
    AppStateManager::StepBack();
}
