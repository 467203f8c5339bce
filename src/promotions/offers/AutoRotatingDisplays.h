#pragma once

#include <limits>

#include "engine/animation/Animator.h"
#include "promotions/offers/PromotionComponent.h"

namespace Corvalen::PromoSystem {

/// Shows its offers in turn, each for as long as the cooldown. Goes on after a restart where it was.
class AutoRotatingDisplaysComponent final : public PromotionComponent {
public:
    void OnRegister(std::vector<Ref<Offer>> next) override;
    void OnOfferIsReady(Offer& offer, std::vector<Ref<Offer>> next) override;
    void OnOfferDeactivated(Offer& offer) override;
    bool ShowOffer(Offer& offer) override;
    void OnSystemGone() override;
    /// What was shown may come again: only its place knows that it was seen.
    void CloseDisplay() override;

    void OnFrame() override;

private:
    void LoadCyclingState();
    void SaveCyclingState(const Offer& last) const;
    void Take(Offer* next);

    static constexpr double never = std::numeric_limits<double>::infinity();
    Ref<Offer> next;        // waits until the one before it has left
    double turnAt = never;  // on the real clock
};

/// Has displays come in and leave by the triggers "EntranceTrigger" and "ExitTrigger" of their animator, which sets "ExitEnded" at the end.
/// One without an animator comes and goes at once.
class DefaultAutoRotatingDisplaysManager final : public Component, public IPromotionComponentManager {
public:
    Ref<SceneObject> displayPlaceholderTransform;

    bool HasExitAnimationEnded() const { return !leaving; }

    bool ShowDisplay(SceneObject& display) override;
    void RemoveDisplay() override;

    void OnFrame() override;
    void OnDisable() override;

private:
    Ref<SceneObject> display, leaving;
    bool isAnimatorMissed = false;  // told once
};

/// Says so for an animator whose last state before the end has left="OnStateExit".
class ExitStateMachine final : public Component {
public:
    void OnStateExit() { Get<Animator>()->SetBool("ExitEnded", true); }
};

}  // namespace Corvalen::PromoSystem
