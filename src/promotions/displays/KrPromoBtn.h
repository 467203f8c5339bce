#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "ui/widgets/UIDisableFxForPanelOrPopup.h"

/// A button that stands for an offer, outside of the offer's own layout. Deaf until it is enabled, and while the player learns the game.
class KrPromoBtn final : public Component {
public:
    std::string offerId;
    bool isEnabled = false;
    std::string clickSndName = "click";
    std::vector<Ref<SceneObject>> languageContents;  // each named after a language, such as "en": only that of the player shows
    Ref<UIDisableFxForPanelOrPopup> fxParticles;     // in the order of `transformForSiblingIndex` among its siblings
    Ref<SceneObject> transformForSiblingIndex;

    Event<const std::string&> clickCallback;  // the offer's id

    void Setup();
    void OnClick();
    void OnEnable() override { Setup(); }
};
