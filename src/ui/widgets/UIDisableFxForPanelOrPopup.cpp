#include "ui/widgets/UIDisableFxForPanelOrPopup.h"

#include "engine/objects/SceneObject.h"

REGISTER(UIDisableFxForPanelOrPopup) {
    FIELDS(allowPanels, allowPopups);
}

void UIDisableFxForPanelOrPopup::OnWake() {
    for (ParticleSystem* effect : Object().GetAllInChildren<ParticleSystem>(true)) fxList.push_back(effect);
}

void UIDisableFxForPanelOrPopup::ForceUpdate(bool canPlay) {
    std::erase_if(fxList, [](const Ref<ParticleSystem>& effect) { return !effect; });
    if (fxList.empty() || fxList.front()->IsPlaying() == canPlay) return;
    for (const Ref<ParticleSystem>& effect : fxList) {
        if (canPlay)
            effect->Play();
        else
            effect->Stop(true, true);
    }
}
