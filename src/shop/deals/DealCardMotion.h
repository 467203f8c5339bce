#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

/// How the cards of deals come and run out. Beside a ClipPlayer with the clips "dailyDealItem@..." and a CanvasGroup.
class DealCardMotion final : public Component {
public:
    /// Can't be seen until then.
    void AnimateEntrance(float delay);
    /// Can't be seen any more, until it rests or comes again.
    void AnimateExit() { Play("dailyDealItem@Exit"); }
    void Expire() { Play("dailyDealItem@Expired"); }
    /// As it looks when it's for sale.
    void Rest();

    void OnDisable() override { Rest(); }

private:
    void Play(const char* clip);
    Routine Enter(float delay);

    RoutineHandle entering;
};
