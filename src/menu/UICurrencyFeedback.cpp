#include "menu/UICurrencyFeedback.h"

#include <algorithm>
#include <span>

#include "core/utils/GameUtils.h"
#include "engine/math/Random.h"
#include "engine/time/Clocks.h"
#include "menu/UIHeader.h"
#include "ui/screens/UIManager.h"

REGISTER(UIHardCurrencyFeedback) {
    FIELDS(anim, tfAmount);
}
REGISTER(UICurrencyFeedback, UIPopup) {
    Field("speedMin", &UICurrencyFeedback::SpeedMin);
    Field("speedMax", &UICurrencyFeedback::SpeedMax);
    Field("posSpreadMin", &UICurrencyFeedback::PosSpreadMin);
    Field("posSpreadMax", &UICurrencyFeedback::PosSpreadMax);
    Field("collColor", &UICurrencyFeedback::CollColor);
    FIELDS(FeedbackEffect, FeedbackEffectHardCurr, softCurrencyTemplate, hardCurrencyTemplate, hardCurrencyFeedbackTemplate);
}

namespace {

constexpr float inFront = -0.5f;  // z of what flies
constexpr float secondsBetweenSprites = 0.05f;

/// From this amount on so many sprites.
struct Crowd {
    uint64_t amount;
    int sprites;
};
constexpr Crowd gemsIn[] = {{4, 4}, {520, 5}, {1'100, 6}, {2'500, 7}, {8'000, 8}, {20'000, 10}};
constexpr Crowd coinsIn[] = {{0, 6}, {150, 7}, {20'000, 8}, {55'000, 9}, {115'000, 10}, {260'000, 11}, {800'000, 12}, {20'000'000, 14}};
constexpr Crowd gemsOut[] = {{0, 4}, {520, 5}, {1'100, 6}, {2'500, 7}, {8'000, 8}, {20'000, 10}};
constexpr Crowd coinsOut[] = {{0, 4}, {20'000, 5}, {55'000, 6}, {115'000, 7}, {260'000, 8}, {800'000, 9}, {20'000'000, 12}};

/// Below the first step each coin or gem flies by itself.
int SpritesFor(uint64_t amount, std::span<const Crowd> crowds) {
    int sprites = static_cast<int>(std::min<uint64_t>(amount, UICurrencyFeedback::MaxAmount));
    for (const Crowd& crowd : crowds)
        if (amount >= crowd.amount) sprites = crowd.sprites;
    return sprites;
}

}  // namespace

// The gain label

void UIHardCurrencyFeedback::Setup(const Vector3& spawnPosition, int amount, UICurrencyFeedback& feedback) {
    owner = &feedback;
    Object().SetPosition({spawnPosition.x, spawnPosition.y, inFront});
    tfAmount->SetText("+" + std::to_string(amount));
    anim->Reset();
    anim->Play();
    cd = 1.5f;
}

void UIHardCurrencyFeedback::OnFrame() {
    cd -= FrameTime::Delta();
    if (cd <= 0) owner->ReleaseHardCurrencyFeedback(*this);
}

// The screen

void UICurrencyFeedback::OnWake() {
    softCurrencyTemplate->Object().SetActive(false);
    hardCurrencyTemplate->Object().SetActive(false);
    hardCurrencyFeedbackTemplate->Object().SetActive(false);
    pools = std::make_unique<Pools>(Pools{{*softCurrencyTemplate, &Object(), MaxAmount},
                                          {*hardCurrencyTemplate, &Object(), MaxAmount},
                                          {*hardCurrencyFeedbackTemplate, &Object(), 4}});
    FeedbackEffect->SetActive(false);
    FeedbackEffectHardCurr->SetActive(false);
    UIPopup::OnWake();
}

void UICurrencyFeedback::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    uiHeader = UIManager::Instance->Get<UIHeader>();
}

void UICurrencyFeedback::OnFrame() {
    const bool isOverPopup = UIManager::Instance->Popups().ActivePopupsCount() > 1;
    if (uiHeader) uiHeader->StandAbovePopups(isOverPopup ? Offset : 0);
}

void UICurrencyFeedback::OnDisable() {
    Land();
    if (uiHeader) uiHeader->StandAbovePopups(0);
}

void UICurrencyFeedback::Land() {
    (*pools)->soft.ReleaseAllItems();
    (*pools)->hard.ReleaseAllItems();
    (*pools)->labels.ReleaseAllItems();
    currentActiveCurrency->clear();
    if (uiHeader) uiHeader->FinishCurrencyAnims();
}

void UICurrencyFeedback::StopFeedbackAnimation() {
    StopAllRoutines();
    Land();
    UIManager::Instance->Hide(*this);
}

// Flights

void UICurrencyFeedback::AddCurrency(int startTotal, int amountToAdd, CurrencyTypes currency, Vector3 startPosition, bool isUpgrade) {
    if (!uiHeader) return;
    if (amountToAdd < 1) return uiHeader->ResetAnims();
    uint64_t total = static_cast<uint64_t>(std::max(startTotal, 0)), amount = static_cast<uint64_t>(amountToAdd);
    if (total + amount > GameUtils::MostCurrency) {
        total = GameUtils::MostCurrency;
        amount = 0;
    }
    bool isHard = currency == UICurrencyAnimationData::Hard;
    int sprites = isHard ? SpritesFor(amount, gemsIn) : SpritesFor(amount, coinsIn);
    CurrencyAnimation data = NewFlight(total, amount, sprites, currency);
    uiHeader->SetupCurrencyAnim(data);
    if (sprites == 0 || !Object().IsActive()) {  // nothing will arrive
        uiHeader->FinishCurrencyAnim(data);
        return uiHeader->ResetAnims();
    }

    for (const Ref<UICurrency>& other : *currentActiveCurrency)
        if (other) other->IgnoreHeaderUpdate = other->type == currency;
    if (isHard && isUpgrade) Start(ShowGain(amountToAdd, startPosition));
    Spawn({data, startPosition, isHard ? uiHeader->GetHardCurrencyPosition() : uiHeader->GetSoftCurrencyPosition()});
}

void UICurrencyFeedback::BetCurrency(int startTotal, int amountToRemove, CurrencyTypes currency, Vector3 endPosition) {
    if (!uiHeader || !Object().IsActive()) return;
    bool isHard = currency == UICurrencyAnimationData::Hard;
    uint64_t amount = static_cast<uint64_t>(std::max(amountToRemove, 0));
    int sprites = isHard ? SpritesFor(amount, gemsOut) : SpritesFor(amount, coinsOut);
    CurrencyAnimation data = NewFlight(static_cast<uint64_t>(std::max(startTotal, 0)), amount, sprites, currency);
    data->closed = true;  // the payment itself counts down
    uiHeader->SetupCurrencyAnim(data);
    Spawn({data, isHard ? uiHeader->GetHardCurrencyPosition() : uiHeader->GetSoftCurrencyPosition(), endPosition});
}

CurrencyAnimation UICurrencyFeedback::NewFlight(uint64_t total, uint64_t amount, int sprites, CurrencyTypes currency) {
    auto data = std::make_shared<UICurrencyAnimationData>();
    data->AnimationID = ++currentAnimID;
    data->TotalBeforeAdding = total;
    data->AmountToAdd = amount;
    data->PartialToAdd = sprites > 0 ? static_cast<int>(amount / static_cast<uint64_t>(sprites)) : 0;
    data->AnimCurrencyType = currency;
    data->CurrencyObjectsNumber = sprites;
    return data;
}

void UICurrencyFeedback::Spawn(Flight flight) {
    FeedbackEffect->SetActive(false);
    FeedbackEffectHardCurr->SetActive(false);
    SceneObject& burst = flight.data->AnimCurrencyType == UICurrencyAnimationData::Hard ? *FeedbackEffectHardCurr : *FeedbackEffect;
    burst.SetActive(true);  // its first showing places it in the layout
    burst.SetPosition(flight.from);
    Start(ReleaseSprites(std::move(flight)));
}

Routine UICurrencyFeedback::ReleaseSprites(Flight flight) {
    int sprites = flight.data->CurrencyObjectsNumber;  // counts down with the arrivals
    for (int i = 0; i < sprites; i++) {
        ReleaseSprite(flight);
        co_await Seconds(secondsBetweenSprites);
    }
}

void UICurrencyFeedback::ReleaseSprite(const Flight& flight) {
    CurrencyTypes currency = flight.data->AnimCurrencyType;
    UICurrency& sprite = (currency == UICurrencyAnimationData::Hard ? (*pools)->hard : (*pools)->soft).GetItemFromPool();
    Vector3 from{flight.from.x, flight.from.y, inFront};
    sprite.Setup(currency, *this, from, flight.data);
    sprite.destination = flight.to;

    Random& random = Random::Shared();
    float across = random.Fraction(PosSpreadMin, PosSpreadMax), up = random.Fraction(PosSpreadMin, PosSpreadMax);
    float x = random.Fraction(-across, across), y = random.Fraction(-up, up);
    sprite.Object().SetPosition(from + Vector3(x, y, 0));
    currentActiveCurrency->push_back(&sprite);
}

void UICurrencyFeedback::CurrencyArrived(UICurrency& sprite) {
    CurrencyAnimation data = sprite.AnimationData;
    bool jumps = sprite.IgnoreHeaderUpdate, isHard = sprite.IsHardCurrency();
    std::erase(*currentActiveCurrency, Ref<UICurrency>(&sprite));
    (isHard ? (*pools)->hard : (*pools)->soft).ReleaseItem(sprite);
    // Last: the header takes this screen away when nothing flies any more.
    if (isHard)
        uiHeader->AddHardCurrencyOnArrive(data, jumps);
    else
        uiHeader->AddSoftCurrencyOnArrive(data, jumps);
}

// Extras

Routine UICurrencyFeedback::ShowGain(int amount, Vector3 position) {
    co_await Seconds(0.2f);
    (*pools)->labels.GetItemFromPool().Setup(position, amount, *this);
}

void UICurrencyFeedback::ReleaseHardCurrencyFeedback(UIHardCurrencyFeedback& label) {
    (*pools)->labels.ReleaseItem(label);
}

void UICurrencyFeedback::CollectedColor(ImageView& image) {
    blending.Stop();
    blending = Start(BlendToCollected(&image));
}

Routine UICurrencyFeedback::BlendToCollected(Ref<ImageView> image) {
    co_await Seconds(0.76f);
    while (image && image->GetColor() != CollColor) {
        co_await EndOfFrame();
        if (!image) co_return;
        Color next = Color::Lerp(image->GetColor(), CollColor, FrameTime::Delta() * 5.5f);
        image->SetColor(next == image->GetColor() ? CollColor : next);
    }
}
