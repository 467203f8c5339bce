#pragma once

#include "engine/objects/Component.h"

class UIObject;

/// Keeps offers that open by themselves from getting under a finger. One may come as soon as the player has arrived here or has closed
/// something else; after that only while he keeps his hands off. One is enough for each visit.
class QuietMoment final : public Component {
public:
    bool IsNow() const;
    void OnOfferShown() { hadOffer = true; }

    void OnEnable() override;
    void OnFrame() override;

private:
    void BeginVisit() { hadOffer = false; }

    bool hadOffer = false;
    Ref<UIObject> top;             // the screen that the player deals with
    double free = 0, touched = 0;  // on the real clock: when that screen stood still, and the last touch
};
