#pragma once

#include <memory>

#include "core/containers/QueuePool.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "menu/UICurrency.h"
#include "ui/screens/UIObject.h"

class UIHeader;

/// A gain that rises from where gems come from: "+5".
class UIHardCurrencyFeedback final : public Component {
public:
    Ref<ClipPlayer> anim;
    Ref<Text> tfAmount;

    void Setup(const Vector3& spawnPosition, int amount, UICurrencyFeedback& owner);
    void OnFrame() override;

private:
    Ref<UICurrencyFeedback> owner;
    float cd = 1.5f;  // seconds left
};

/// Coins or gems that fly from a prize into the header, whose counter grows with each that arrives:
///
///     int before = static_cast<int>(currencies.SoftCurrency);
///     UIManager::Instance->Show<UICurrencyFeedback>()->AddCurrency(before, 500, UICurrencyAnimationData::Soft, from);
///     currencies.AddSoftCurrency(500);
///
/// It goes by itself after the last arrival. Whatever takes it away earlier, the counters end where the flights would have led them.
class UICurrencyFeedback final : public UIPopup {
public:
    using CurrencyTypes = UICurrency::CurrencyTypes;
    static constexpr int MaxAmount = 15;  // sprites of a flight

    float SpeedMin = 2, SpeedMax = 4;
    float PosSpreadMin = 5, PosSpreadMax = 10;  // world units around the start
    Color CollColor = Color::white;
    Ref<SceneObject> FeedbackEffect, FeedbackEffectHardCurr;  // bursts of coins and gems
    Ref<UICurrency> softCurrencyTemplate, hardCurrencyTemplate;
    Ref<UIHardCurrencyFeedback> hardCurrencyFeedbackTemplate;

    /// Towards the header, from a place in the world. `startTotal` is the balance before it.
    void AddCurrency(int startTotal, int amountToAdd, CurrencyTypes currency, Vector3 startPosition, bool isUpgrade = false);
    /// The other way round: out of the header.
    void BetCurrency(int startTotal, int amountToRemove, CurrencyTypes currency, Vector3 endPosition);

    void CurrencyArrived(UICurrency& sprite);
    void StopFeedbackAnimation();
    /// Colours the image of a prize that has been collected.
    void CollectedColor(ImageView& image);
    void ReleaseHardCurrencyFeedback(UIHardCurrencyFeedback& label);

    void OnWake() override;
    void OnDisable() override;
    void OnFrame() override;
    void InvokeShowStart() override;
    void PlayShowSound() override {}
    void PlayHideSound() override {}
    void OnBackButton() override {}

private:
    struct Flight {
        CurrencyAnimation data;
        Vector3 from, to;
    };

    CurrencyAnimation NewFlight(uint64_t total, uint64_t amount, int sprites, CurrencyTypes currency);
    void Spawn(Flight flight);
    Routine ReleaseSprites(Flight flight);
    void ReleaseSprite(const Flight& flight);
    Routine ShowGain(int amount, Vector3 position);
    Routine BlendToCollected(Ref<ImageView> image);
    /// Nothing flies any more, and the header knows.
    void Land();

    struct Pools {
        QueuePool<UICurrency> soft, hard;
        QueuePool<UIHardCurrencyFeedback> labels;
    };
    NotCloned<std::unique_ptr<Pools>> pools;
    NotCloned<std::vector<Ref<UICurrency>>> currentActiveCurrency;  // in flight, the first to leave first
    Ref<UIHeader> uiHeader;
    RoutineHandle blending;
    int currentAnimID = 0;
};
