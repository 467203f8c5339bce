#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "rewards/cards/UICardContent.h"

class UICardsSpawnPage;

/// A reward card: flies out of the box face down, glows when it holds something rare, and turns when it's tapped. A prize that came in
/// place of something the player owns shows that first, and changes before his eyes.
class UICard final : public Component {
public:
    Ref<ClipPlayer> Anim;
    Ref<SceneObject> uiFront, uiBack, quantityRoot;
    Ref<ImageView> backPicture, flashLight;
    Ref<Text> tfQuantity;
    Ref<SceneObject> videoAdsVersionA, videoAdsVersionB;  // one of them, by the player's group of a test
    Ref<SceneObject> videoAdsGo, FxOnAppear, FxGlowAppear, FxDuplicatedItemSwap, DestroyEffect;
    Ref<RevealEffectsElement> revealEffectsBefore;

    /// A rare card may glow while it flies in; the first tap turns it then.
    bool CanRevealEffectBefore = false;
    /// Glows in both colours until it turns: nobody knows what it is.
    bool IsRandomCard = false;

    void Initialize(SceneObject& destination, UICardsSpawnPage& page, CustomizationItemRarity usualRarity);
    void ChangeDest(SceneObject& place) { destination = &place; }
    void Setup(std::shared_ptr<BoxItem> item);
    void SetupForVideoAds(std::shared_ptr<BoxItem> offer);
    void OnVideoAdsDone(std::shared_ptr<BoxItem> itemWon);
    void OnVideoAdFail() { tapCount = 0; }

    /// The player wants to see it.
    void OnTokenClick();
    /// Without the second tap that rare ones ask for.
    void Turn();
    /// The player won't wait until it has landed.
    void Hurry() { isHurried = true; }
    void DestroyWithEffect(float delay = 0);
    /// The player put something on from this card: all cards look again.
    void RefreshPage();
    void Refresh();

    bool IsShown() const { return isShown; }
    bool HasStartedCollecting() const { return collecting || isShown; }
    bool IsInPosition() const { return isInPosition; }
    bool DataReceived() const { return boxItem != nullptr; }
    bool IsVideoCard() const { return boxItem && boxItem->type == BoxItem::video; }
    UICardsSpawnPage& Page() const { return *spawnPage; }

    void OnFrame() override;

private:
    struct Glow {
        bool shakes, bursts, staysBehind;
    };

    void Fly();
    void Land();
    void CreateFace(const std::shared_ptr<BoxItem>& item);
    void ShowQuantity();
    /// In the colour of what is on it.
    void Flash();
    /// False when the prize is nothing special.
    bool CheckRevealEffectBefore(Glow glow);
    void StopGlow();
    Routine CollectTask();
    Routine SwapDuplicate();
    Routine FallApart(float delay);

    Ref<SceneObject> destination;
    Ref<UICardsSpawnPage> spawnPage;
    Ref<UICardContent> cardContent;
    std::shared_ptr<BoxItem> boxItem;
    CustomizationItemRarity defaultRarity = CustomizationItemRarity::common;

    Vector3 velocity;
    int tapCount = 0;  // 1: glows and waits for the second tap; 2: turns, or a video plays
    bool isInPosition = false, isHurried = false, isShown = false, revealEffectBeforeCheck = false, floatingAnim = false;
    RoutineHandle collecting;
};
