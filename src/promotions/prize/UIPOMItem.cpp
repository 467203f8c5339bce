#include "promotions/prize/UIPOMItem.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "core/text/Translation.h"
#include "engine/time/Clocks.h"
#include "promotions/GolfPromoManager.h"
#include "promotions/displays/GolfProductInfoDelegate.h"
#include "rewards/prizes/ProductPicture.h"
#include "ui/GameSounds.h"

REGISTER(UIPOMItem) {
    FIELDS(background, backgroundFooterGradient, container, progressBar, progessBarValue, contents, ownedText, oldPriceText, priceText,
           redLine, ownedRoot, stars, disappearingParticles, bt, completedAnimation, progressBarValueAnimation);
}

/// "120 Gems", and what else the pack holds, one below the other.
static std::string ContentsOf(const std::string& product) {
    const ProductExtraData* pack = ConfigurationHandlers::Current().ExtraProductsConfigs->GetExtraProductsForPurchase(product);
    std::string lines;
    if (!pack) return lines;
    for (const ProductData& row : ConfigurationHandlers::Current().ProductsDataConfigs->GetProductsDictionary()) {
        const int* amount = pack->ExtraProducts.Find(std::to_string(row.ProductId));
        const std::string line = amount ? ProductPicture::Of(row.ProductId).Describe(*amount) : "";
        if (!line.empty() && lines.find(line) == std::string::npos) lines += (lines.empty() ? "" : "\n") + line;
    }
    return lines;
}

void UIPOMItem::Setup(const Orv_Pom::PomPromoItem& item, const UIPOMItemData& look, SceneObject& content) {
    itemData = item;
    product = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductStringId(item.itemId);
    background->SetSpriteNamed(look.SpriteBgName);
    background->SetColor(look.BgSpriteColor);
    backgroundFooterGradient->SetColor(look.FooterBgGradientColor);
    SceneObject::Clone(content, container.Get()).SetActive(true);
    contents->SetText(ContentsOf(product));
    progessBarLastValue = GolfPom::NumOwnedItems(item);
    Draw(static_cast<float>(progessBarLastValue));
    ShowOwned(GolfPom::OwnsAllRequired(item));
    RefreshPrice();
}

void UIPOMItem::ShowOwned(bool isComplete) {
    const GolfPom& promotion = GolfPromoManager::Instance()->Pom();
    ownedText->SetText(Translation::Text("shop_owned") + " " + std::to_string(promotion.OwnCards()) + "/" +
                       std::to_string(promotion.GetNumAvailablePromoItems()));
    ownedRoot->SetActive(isComplete);
    stars->SetActive(!isComplete);
    bt->Object().SetActive(!isComplete);
}

void UIPOMItem::RefreshPrice() {
    const std::string price = GolfProductInfoDelegate::GetPrice(product), oldPrice = GolfProductInfoDelegate::GetUndiscountedPrice(product);
    bt->SetInteractable(!price.empty());
    priceText->SetText(price);
    oldPriceText->SetText(oldPrice);
    redLine->SetActive(!oldPrice.empty());
}

void UIPOMItem::Draw(float owned) {
    const int needed = itemData.numRequiredItems;
    progressBar->Object().SetLocalScale({needed > 0 ? std::clamp(owned / static_cast<float>(needed), 0.0f, 1.0f) : 1, 1, 1});
    progessBarValue->SetText(std::to_string(static_cast<int>(owned)) + "/" + std::to_string(needed));
}

void UIPOMItem::RefreshData() {
    const int owned = GolfPom::NumOwnedItems(itemData), before = std::exchange(progessBarLastValue, owned);
    if (owned > before) {
        Start(Fill(before, owned));
        return;
    }
    ShowOwned(GolfPom::OwnsAllRequired(itemData));  // others have come
    OnAnimationEnded.Raise();
}

Routine UIPOMItem::Fill(int from, int to) {
    constexpr float eachTakes = 0.5f, fills = 0.2f;  // seconds
    GameSounds::Play("menu_stats_upgrade_ready");
    for (int owned = from; owned < to; owned++) {
        for (float time = 0; time < fills; time += FrameTime::Delta()) {
            Draw(static_cast<float>(owned) + time / fills);
            co_await NextFrame();
        }
        Draw(static_cast<float>(owned + 1));
        progressBarValueAnimation->Restart();
        co_await Seconds(eachTakes - fills);
    }
    if (to >= itemData.numRequiredItems) {
        ShowOwned(true);
        completedAnimation->Restart("ShopPOMItemOwned");
        co_await Seconds(0.4f);
    }
    OnAnimationEnded.Raise();
}

void UIPOMItem::PlayDisappearAnimation() {
    completedAnimation->Restart("ShopPOMItemDisappear");
    disappearingParticles->SetActive(true);
    for (const Ref<SceneObject>& part : {ownedRoot, stars}) part->SetActive(false);
}

void UIPOMItem::OnDeactivate() {
    stars->SetActive(false);
    bt->SetInteractable(false);
}
