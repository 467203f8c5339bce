#pragma once

#include "core/scene/Manager.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"

/// The 3D scenes behind the menus, one at a time: an opening box, the piggy bank.
class Elements3D final : public Manager<Elements3D> {
public:
    // Set by the scene
    Ref<SceneObject> BoxesRoot, PiggyBankRoot;
    std::string BoxesTemplate, PiggyBankTemplate;  // layouts, made on first use
    Ref<Camera> Cam;

    /// Nothing of them is seen.
    void OnPlayingEnter();
    void OnOpenBoxEnter();
    void OnOpenPiggyBankEnter();

    void OnWake() override;

private:
    void ShowOnly(SceneObject* scene);
    void UseCamera(float fieldOfView);
    /// Made on its first visit. All cards are in the picture, also on a narrow screen.
    void ShowReveal(SceneObject& root, const std::string& layout);

    float fovDefault = 0;  // of the camera as it was made
};
