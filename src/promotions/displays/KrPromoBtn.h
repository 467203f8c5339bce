#pragma once

#include <string>
#include <vector>

#include "engine/canvas/Text.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "promotions/displays/UIPromoBadgeController.h"
#include "ui/widgets/UIDisableFxForPanelOrPopup.h"

/// A button that stands for an offer, outside of the offer's own layout. Deaf until it is enabled, and while the player learns the game.
class KrPromoBtn final : public Component {
public:
    using BadgeType = UIPromoBadgeController::BadgeType;

    // For whoever made it
    BadgeType badgeType = BadgeType::MINI;
    std::string promoSystemId;

    std::string offerId;
    bool isEnabled = false;
    std::string clickSndName = "click";
    std::vector<Ref<SceneObject>> languageContents;  // each named after a language, such as "en": only that of the player shows
    Ref<Text> tfLabel, tfTimerLabel, tfTimer;        // may be missing
    Ref<UIDisableFxForPanelOrPopup> fxParticles;     // in the order of `transformForSiblingIndex` among its siblings
    Ref<SceneObject> transformForSiblingIndex;

    Event<const std::string&> clickCallback;  // the offer's id

    void Setup();
    void OnClick();

    void OnWake() override;
    void OnEnable() override { Setup(); }

private:
    /// This button has no countdown: the label takes its room.
    void SetupTimer();

    Vector2 labelPos;  // as the layout has it
};
