#pragma once

#include "engine/canvas/Effects.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "seasons/pass/AnimationQueue.h"
#include "seasons/pass/SeasonItemData.h"

/// One prize of the season: its picture, and over it what can be done with it. Each kind has a layout of its own with what makes it
/// special; whatever is missing there isn't shown. Lent by UISeasonItemPool.
class UISeasonItem final : public Component {
public:
    Ref<AnimationQueue> animationQueue;
    Ref<ImageView> itemIcon, bg, glow, lowerFrame, rays;  // in the season's colours
    Ref<SceneObject> frame;                               // of a prize that comes with the pass
    Ref<SceneObject> exclusive;                           // around its text
    Ref<SceneObject> loadinGO;                            // while the picture is on its way
    Ref<Text> tfQuantity, tfItemName, tfExclusive;
    // What lies over the picture; the last one is a hint
    Ref<ClipPlayer> claimableAnimationHolder, claimedAnimationHolder, lockedAnimationHolder, bubbleAnimationHolder;

    /// A status that differs from the one before is moved into.
    void Setup(const UISeasonItemData& data, ItemDataStatus prevItemStatus);
    void PlayBubbleAnimation();

    void OnDisable() override;

private:
    void SetupLooks(const UISeasonItemData& data);
    void SetupIcon(Sprite* sprite);
    void TryIcon();
    void OnCustomizationPack(const std::string&) { TryIcon(); }
    void OnBadgePack(int, const BadgeData&) { TryIcon(); }
    void StopWaitingForIcon();

    ClipPlayer* OverlayOf(ItemDataStatus status) const;
    void ShowStatus(ItemDataStatus status);
    void PlayTransition(ItemDataStatus from, ItemDataStatus to);
    void ShowPresentStatus() { ShowStatus(status); }

    int itemId = 0;
    ItemDataStatus status = ItemDataStatus::UNCLAIMABLE;
};
