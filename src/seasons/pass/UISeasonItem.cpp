#include "seasons/pass/UISeasonItem.h"

#include "content/downloads/CustomizationDownloadManager.h"
#include "content/downloads/SpriteManagers.h"
#include "presentation/audio/GameAudioManager.h"

REGISTER(UISeasonItem) {
    FIELDS(animationQueue, itemIcon, bg, glow, lowerFrame, rays, frame, exclusive, loadinGO, tfQuantity, tfItemName, tfExclusive,
           claimableAnimationHolder, claimedAnimationHolder, lockedAnimationHolder, bubbleAnimationHolder);
}

namespace {

// Every overlay has these; what can be claimed floats while it waits.
constexpr const char *comes = "seasonOverlayIn", *goes = "seasonOverlayOut", *waits = "seasonOverlayWaits";

void ShowText(const Ref<Text>& label, const std::string& text) {
    if (!label) return;
    label->Object().SetActive(!text.empty());
    label->SetText(text);
}

}  // namespace

void UISeasonItem::Setup(const UISeasonItemData& data, ItemDataStatus prevItemStatus) {
    itemId = data.itemId;
    SetupLooks(data);
    StopWaitingForIcon();
    SetupIcon(data.itemSprite);
    if (!data.itemSprite) {
        if (auto* packs = CustomizationDownloadManager::Get()) packs->OnBundleLoadedInRam.Once(this, &UISeasonItem::OnCustomizationPack);
        if (auto* packs = BadgesDownloadManager::Get()) packs->OnBundleLoadedInRam.Once(this, &UISeasonItem::OnBadgePack);
    }
    animationQueue->StopQueue();
    status = data.itemStatus;
    ShowStatus(prevItemStatus);
    if (prevItemStatus != status) PlayTransition(prevItemStatus, status);
}

void UISeasonItem::SetupLooks(const UISeasonItemData& data) {
    const bool hasCount = data.itemType == UISeasonItemType::LUCKYSHOT && !data.itemQuantity.empty();
    ShowText(tfQuantity, hasCount ? "x" + data.itemQuantity : data.itemQuantity);
    ShowText(tfItemName, data.itemName);
    ShowText(tfExclusive, data.exclusiveText);
    if (exclusive) exclusive->SetActive(!data.exclusiveText.empty());
    if (frame) frame->SetActive(data.rarity != PrizeType::FREE);
    if (!data.look) return;
    const auto paint = [](const Ref<ImageView>& image, const Color& color) {
        if (image) image->SetColor(color);
    };
    const bool isWorn = data.itemType <= UISeasonItemType::HOLE;
    paint(bg, data.look->SeasonItemBGColor);
    paint(glow, isWorn ? data.look->SeasonItemBallGlowColor : data.look->SeasonItemGlowColor);
    paint(lowerFrame, data.look->SeasonItemLowerFrameColor);
    paint(rays, data.look->SeasonItemBallRaysColor);
}

// The picture

void UISeasonItem::SetupIcon(Sprite* sprite) {
    itemIcon->SetSprite(sprite);
    itemIcon->Object().SetActive(sprite != nullptr);
    if (loadinGO) loadinGO->SetActive(!sprite);
}

void UISeasonItem::TryIcon() {
    Sprite* sprite = SeasonItemDataFactory::PictureOf(itemId);
    if (!sprite) return;
    SetupIcon(sprite);
    StopWaitingForIcon();
}

void UISeasonItem::StopWaitingForIcon() {
    if (auto* packs = CustomizationDownloadManager::Get()) packs->OnBundleLoadedInRam.Remove(this, &UISeasonItem::OnCustomizationPack);
    if (auto* packs = BadgesDownloadManager::Get()) packs->OnBundleLoadedInRam.Remove(this, &UISeasonItem::OnBadgePack);
}

// The status

ClipPlayer* UISeasonItem::OverlayOf(ItemDataStatus of) const {
    switch (of) {
        case ItemDataStatus::LOCKED: return lockedAnimationHolder.Get();
        case ItemDataStatus::CLAIMED: return claimedAnimationHolder.Get();
        case ItemDataStatus::CLAIMABLE: return claimableAnimationHolder.Get();
        default: return nullptr;
    }
}

void UISeasonItem::ShowStatus(ItemDataStatus shown) {
    ClipPlayer* overlay = OverlayOf(shown);
    for (const Ref<ClipPlayer>& other : {claimableAnimationHolder, claimedAnimationHolder, lockedAnimationHolder, bubbleAnimationHolder})
        if (other) other->Object().SetActive(other == overlay);
    if (!overlay) return;
    overlay->Stop();
    overlay->SampleAtNormalized(comes, 1);
    if (shown == ItemDataStatus::CLAIMABLE) overlay->Play(waits);
}

void UISeasonItem::PlayTransition(ItemDataStatus from, ItemDataStatus to) {
    std::vector<AnimationQueue::Step> steps;
    if (ClipPlayer* old = OverlayOf(from)) steps.push_back({old, goes});
    if (ClipPlayer* next = OverlayOf(to)) steps.push_back({next, comes});
    if (steps.empty()) return;
    animationQueue->StartQueue(steps);
    animationQueue->OnQueueOver.Once(this, &UISeasonItem::ShowPresentStatus);
    GameAudioManager* sounds = GameAudioManager::Instance.Get();
    if (sounds && to == ItemDataStatus::CLAIMED) sounds->PlaySoundDelayed("sent_gift", claimableAnimationHolder->Length(goes));
}

void UISeasonItem::PlayBubbleAnimation() {
    if (!bubbleAnimationHolder) return;
    bubbleAnimationHolder->Object().SetActive(true);
    bubbleAnimationHolder->Restart();
}

void UISeasonItem::OnDisable() {
    StopWaitingForIcon();
    for (const Ref<ClipPlayer>& overlay : {claimableAnimationHolder, claimedAnimationHolder, lockedAnimationHolder, bubbleAnimationHolder})
        if (overlay) overlay->Object().SetActive(false);
}
