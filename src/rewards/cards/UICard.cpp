#include "rewards/cards/UICard.h"

#include "config/GolfABTests.h"
#include "core/time/TimeManager.h"
#include "engine/math/Random.h"
#include "engine/objects/Layout.h"
#include "engine/picture/ParticleSystem.h"
#include "menu/doors/Ads.h"
#include "presentation/UICamera3DManager.h"
#include "rewards/cards/UICardsSpawnPage.h"
#include "ui/GameSounds.h"

REGISTER(UICard) {
    FIELDS(Anim, uiFront, uiBack, quantityRoot, backPicture, flashLight, tfQuantity, videoAdsGo, videoAdsVersionA, videoAdsVersionB,
           FxOnAppear, FxGlowAppear, FxDuplicatedItemSwap, DestroyEffect, revealEffectsBefore, IsRandomCard);
    METHODS(OnTokenClick);
}

namespace {

constexpr const char* extraCard = "bagcommoncard";  // the video that grants it
constexpr float nearEnough = 0.2f;                  // world units

constexpr Color CardColors[] = {{142 / 255.0f, 224 / 255.0f, 254 / 255.0f}, {253 / 255.0f, 220 / 255.0f, 0}};  // premium, VIP

void SwitchOn(const Ref<SceneObject>& effect) {
    if (!effect) return;
    effect->SetActive(false);  // begins anew
    effect->SetActive(true);
}

void SwitchOff(std::initializer_list<Ref<SceneObject>> effects) {
    for (const Ref<SceneObject>& effect : effects)
        if (effect) effect->SetActive(false);
}

}  // namespace

// Out of the box

void UICard::Initialize(SceneObject& place, UICardsSpawnPage& page, CustomizationItemRarity usualRarity) {
    destination = &place;
    spawnPage = &page;
    defaultRarity = usualRarity;
    uiFront->SetActive(false);
    uiBack->SetActive(true);
    backPicture->SetSpriteNamed("sp_LogoWhite");
    SwitchOff({quantityRoot, videoAdsGo, FxGlowAppear, FxDuplicatedItemSwap, DestroyEffect});
    StopGlow();
    SwitchOn(FxOnAppear);
    Anim->Restart("Card@Appear");

    Random& random = Random::Shared();
    Object().SetEulerAngles({random.Fraction(-180, 180), random.Fraction(-80, 80), random.Fraction(-180, 180)});
    velocity = {random.Fraction(-3.5f, 3.5f), random.Fraction(5.5f, 7.5f), random.Fraction(-2, 0)};
}

void UICard::OnFrame() {
    if (!destination) return;
    Fly();
    if (!floatingAnim && isInPosition && !Anim->IsPlaying("Card@Appear")) Land();
    if (boxItem && isInPosition && !std::exchange(revealEffectBeforeCheck, true) && CanRevealEffectBefore)
        CheckRevealEffectBefore({.shakes = false, .bursts = false, .staysBehind = true});
    if (Anim->IsPlaying("Card@Shake") && Anim->State("Card@Shake")->NormalizedTime() > 0.8f)
        Anim->CrossFade(tapCount == 1 ? "Card@Tap" : "Card@Floating");
}

void UICard::Land() {
    floatingAnim = true;
    Anim->CrossFade("Card@Floating", 0.5f);
    if (FxOnAppear)
        for (ParticleSystem* trail : FxOnAppear->GetAllInChildren<ParticleSystem>(true)) trail->emitting = false;
}

/// Thrown up, then drawn to its place, a little past it and back.
void UICard::Fly() {
    constexpr float damping = 0.78f;  // 1: not past it
    constexpr float longestStep = 0.02f;
    const float pull = isHurried ? 12.0f : 5.4f;  // a second
    const Vector3 goal = destination->Position();
    Vector3 position = Object().Position();
    const float seconds = TimeManager::deltaTime();
    for (float left = seconds; left > 0; left -= longestStep) {
        const float step = std::min(left, longestStep);
        velocity += ((goal - position) * (pull * pull) - velocity * (2 * damping * pull)) * step;
        position += velocity * step;
    }
    Object().SetPosition(position);
    const float distance = Vector3::Distance(position, goal);
    isInPosition = distance <= nearEnough;

    const float turn = distance < nearEnough * 3 || isHurried ? 9.0f : 2.5f;  // tumbles until it's nearly there
    Object().SetRotation(Quaternion::Slerp(Object().Rotation(), destination->Rotation(), 1 - std::exp(-turn * seconds)));
}

// What it holds

void UICard::Setup(std::shared_ptr<BoxItem> item) {
    boxItem = std::move(item);
    if (boxItem->specialCardType == BoxItem::golden) backPicture->SetSpriteNamed("sp_GoldenCard");
    if (boxItem->specialCardType == BoxItem::piggy) backPicture->SetSpriteNamed("sp_PiggyCard");
    CreateFace(boxItem);
}

void UICard::CreateFace(const std::shared_ptr<BoxItem>& item) {
    if (cardContent) cardContent->Object().DestroyNow();
    cardContent = nullptr;
    const char* layout = UICardContent::LayoutFor(item->type);
    SceneObject* face = layout ? Layout::Create(layout, uiFront.Get()) : nullptr;
    if (!face) return;
    face->SetAsFirstSibling();
    cardContent = face->Get<UICardContent>();
    Expect(static_cast<bool>(cardContent), "a card face without its component");
    cardContent->Setup(item, *this);
    cardContent->SetInputEnabled(!item->IsDuplicate);
}

void UICard::ShowQuantity() {
    const BoxItem& item = boxItem->swapItem && boxItem->IsDuplicate ? *boxItem->swapItem : *boxItem;
    const bool isOnFace = item.type == BoxItem::softCurr || item.type == BoxItem::hardCurr || item.type == BoxItem::freeTicket ||
                          item.type == BoxItem::goldenShot || item.type == BoxItem::piggyBank;
    quantityRoot->SetActive(!isOnFace && item.quantity > 1);
    tfQuantity->SetText("x" + std::to_string(item.quantity));
}

void UICard::Refresh() {
    if (cardContent) cardContent->Refresh();
}
void UICard::RefreshPage() {
    spawnPage->RefreshCards();
}

// Glowing

bool UICard::CheckRevealEffectBefore(Glow glow) {
    const std::optional<RevealEffectsTypes> rarity = cardContent ? cardContent->Glow(defaultRarity) : std::nullopt;
    if (!rarity || !revealEffectsBefore) return false;
    const RevealEffectsTypes type = IsRandomCard ? RevealEffectsTypes::Random : *rarity;
    for (const Ref<ParticleSystem>& particles : revealEffectsBefore->GetParticleSystems(type)) {
        particles->emitting = glow.bursts;
        if (type != RevealEffectsTypes::Random) particles->startColor = CardColors[static_cast<size_t>(type)];
    }
    revealEffectsBefore->SetActiveEffectByType(type, true);
    revealEffectsBefore->SetBackOverEnable(type, glow.staysBehind);
    revealEffectsBefore->SetShakeDispatcherEnable(type, glow.shakes);
    if (ShakeDispatcher* hand = revealEffectsBefore->GetShakeDispatcher(type)) hand->ShakeCamera();
    if (glow.shakes) Anim->Restart("Card@Shake");
    return true;
}

void UICard::StopGlow() {
    if (!revealEffectsBefore) return;
    for (RevealEffectsTypes type : AllValues<RevealEffectsTypes>()) revealEffectsBefore->SetActiveEffectByType(type, false);
}

// Turning

void UICard::OnTokenClick() {
    if (HasStartedCollecting() || !isInPosition || !DataReceived()) return;
    if (IsVideoCard()) {
        IRewardedVideos* videos = RoomAbove<IRewardedVideos>();
        if (tapCount == 2 || !videos) return;
        tapCount = 2;
        videos->RequestVideoAds(extraCard, [self = Ref<UICard>(this)](bool won) {
            if (self && !won) self->OnVideoAdFail();
        });
        return;
    }
    const bool waitsForSecondTap = cardContent && cardContent->IsDifferentRarityLevel(defaultRarity) && !CanRevealEffectBefore;
    if (waitsForSecondTap && tapCount == 0) {
        tapCount = 1;
        IsRandomCard = false;
        if (CheckRevealEffectBefore({.shakes = true, .bursts = true, .staysBehind = true})) return GameSounds::Play("menu_card_fx");
    }
    Turn();
}

void UICard::Turn() {
    if (HasStartedCollecting() || !isInPosition || !DataReceived()) return;
    tapCount = 2;
    StopGlow();
    collecting = Start(CollectTask());
}

Routine UICard::CollectTask() {
    Anim->Restart("Card@Collect");
    if (cardContent) cardContent->OnStartRotation();
    const float length = Anim->Length("Card@Collect");
    co_await Seconds(length / 3.5f);  // it's seen from the side

    uiFront->SetActive(true);
    uiBack->SetActive(false);
    if (cardContent) cardContent->OnShown();
    Flash();
    ShowQuantity();
    co_await Seconds(length * (0.65f - 1 / 3.5f));
    IsRandomCard = false;
    if (CheckRevealEffectBefore({.shakes = false, .bursts = true, .staysBehind = false})) GameSounds::Play("menu_card_fx");
    co_await Seconds(0.1f);
    if (boxItem->IsDuplicate) co_await SwapDuplicate();
    co_await Seconds(0.3f);

    spawnPage->OnEquipTokenShown(*this);
    if (cardContent) cardContent->OnEndRotation();
    co_await Seconds(0.3f);
    isShown = true;
    floatingAnim = false;
}

void UICard::Flash() {
    const std::optional<RevealEffectsTypes> rarity = cardContent ? cardContent->Glow(defaultRarity) : std::nullopt;
    if (flashLight) flashLight->SetColor(rarity ? Color::Lerp(CardColors[static_cast<size_t>(*rarity)], Color::white, 0.4f) : Color::white);
    SwitchOn(FxGlowAppear);
}

Routine UICard::SwapDuplicate() {
    co_await Seconds(1);
    Anim->Restart("CardDuplicate@Shake");
    SwitchOn(FxDuplicatedItemSwap);
    co_await Seconds(0.35f);
    CreateFace(spawnPage->PrizeInPlaceOf(*boxItem));
    if (cardContent) {
        cardContent->OnStartRotation();
        cardContent->OnShown();
    }
    ShowQuantity();
    co_await Seconds(0.3f);
}

// Gifts for watching a video

void UICard::SetupForVideoAds(std::shared_ptr<BoxItem> offer) {
    boxItem = std::move(offer);
    const bool hasLookA = GolfABTests::GetGroupForAbTest(AbTests::common_bag_video_card) == "A";
    videoAdsVersionA->SetActive(hasLookA);
    videoAdsVersionB->SetActive(!hasLookA);
    videoAdsGo->SetActive(true);
    spawnPage->OnEquipTokenShown(*this);
}

void UICard::OnVideoAdsDone(std::shared_ptr<BoxItem> itemWon) {
    videoAdsGo->SetActive(false);
    Setup(std::move(itemWon));
    tapCount = 0;
    OnTokenClick();
}

// Going

void UICard::DestroyWithEffect(float delay) {
    Start(FallApart(delay));
}

Routine UICard::FallApart(float delay) {
    if (delay > 0) co_await Seconds(delay);
    Anim->Object().SetActive(false);
    SwitchOn(DestroyEffect);
    GameSounds::Play("menu_card_destroy");
    co_await Seconds(1);
    Object().Destroy();
}
