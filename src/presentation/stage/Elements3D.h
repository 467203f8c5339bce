#pragma once

#include "core/scene/Manager.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"

/// The 3D scenes behind the menus, one at a time: the view from the home page, an opening box, the piggy bank.
class Elements3D final : public Manager<Elements3D> {
public:
    // Set by the scene
    Ref<SceneObject> Menu, BoxesRoot, PiggyBankRoot;
    std::string BoxesTemplate, PiggyBankTemplate;  // layouts, made on first use
    Ref<Camera> Cam;

    /// Nothing of them is seen.
    void OnPlayingEnter();
    /// Other pages than the home page have its view without the bag, which would stick out behind them.
    void OnGameMenuEnter(bool withBag = true);
    void OnOpenBoxEnter();
    void OnOpenPiggyBankEnter();
    // Their page has gone. The next one may have entered its own scene already: that stays.
    void OnMenuExit() { Leave(Menu); }
    void OnOpenBoxExit() { Leave(BoxesRoot); }
    void OnOpenPiggyBankExit() { Leave(PiggyBankRoot); }

    void OnWake() override;
    void OnFrame() override;

private:
    void ShowOnly(SceneObject* scene);
    void LetMenuRest(bool rests);
    void Leave(const Ref<SceneObject>& scene);
    void UseCamera(float fieldOfView);
    /// Made on its first visit. All cards are in the picture, also on a narrow screen.
    void ShowReveal(SceneObject& root, const std::string& layout);

    float fovDefault = 0;  // of the camera as it was made
    bool menuRests = false;
};
