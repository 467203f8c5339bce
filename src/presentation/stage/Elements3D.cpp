#include "presentation/stage/Elements3D.h"

#include <algorithm>

#include "engine/animation/ClipPlayer.h"
#include "engine/objects/Layout.h"
#include "engine/picture/ParticleSystem.h"
#include "presentation/UICamera3DManager.h"
#include "ui/screens/UIManager.h"

REGISTER(Elements3D) {
    FIELDS(Menu, BoxesRoot, PiggyBankRoot, BoxesTemplate, PiggyBankTemplate, Cam);
}

void Elements3D::OnWake() {
    Manager::OnWake();
    fovDefault = Cam->fieldOfView;
    if (Menu) Menu->SetLayerInChildren(Menu->layer);
    OnPlayingEnter();
}

/// Behind a popup the view stands still: the picture needn't be drawn anew all the time for what nobody looks at.
void Elements3D::OnFrame() {
    const bool isBehindPopup = UIManager::Instance && UIManager::Instance->Popups().ActivePopupsCount() > 0;
    if (Menu && menuRests != isBehindPopup) LetMenuRest(isBehindPopup);
}

void Elements3D::LetMenuRest(bool rests) {
    menuRests = rests;
    for (ClipPlayer* player : Menu->GetAllInChildren<ClipPlayer>(true)) {
        ClipState* clip = player->State();
        const float time = clip ? clip->time : 0;
        player->SetEnabled(!rests);  // begins anew, and goes on where it was
        if (clip) clip->time = time;
    }
    for (ParticleSystem* particles : Menu->GetAllInChildren<ParticleSystem>(true)) rests ? particles->Pause() : particles->Play();
}

void Elements3D::ShowOnly(SceneObject* scene) {
    for (const Ref<SceneObject>& root : {Menu, BoxesRoot, PiggyBankRoot})
        if (root) root->SetActive(root.Get() == scene);
    Cam->SetEnabled(scene != nullptr);
    Cam->clear = scene == Menu.Get() ? CameraClear::Nothing : CameraClear::Color;  // the menu's view fills the screen
    Cam->isLeisurely = scene == Menu.Get();  // clouds drift, a flag waves: a phone that lies there with its menu open stays cool
}

void Elements3D::OnPlayingEnter() {
    ShowOnly(nullptr);
}

void Elements3D::OnGameMenuEnter(bool withBag) {
    if (!Menu) return;
    if (SceneObject* bag = Menu->FindDeep("golfBag")) bag->SetActive(withBag);
    UseCamera(fovDefault);
    if (UICamera3DManager* camera = UICamera3DManager::Instance()) camera->OnMain();
    ShowOnly(Menu.Get());
}

void Elements3D::Leave(const Ref<SceneObject>& scene) {
    if (scene && scene->IsActiveSelf()) ShowOnly(nullptr);
}

void Elements3D::OnOpenBoxEnter() {
    ShowReveal(*BoxesRoot, BoxesTemplate);
}

void Elements3D::OnOpenPiggyBankEnter() {
    ShowReveal(*PiggyBankRoot, PiggyBankTemplate);
}

/// The camera's manager widens the menu's view on its own and takes that back when it leaves: it must have left.
void Elements3D::UseCamera(float fieldOfView) {
    if (UICamera3DManager* camera = UICamera3DManager::Instance()) camera->OnBoxAppear();
    Cam->fieldOfView = fieldOfView;
}

void Elements3D::ShowReveal(SceneObject& root, const std::string& layout) {
    constexpr float narrowest = 0.56f;  // width by height for which the cards were laid out
    ShowOnly(&root);
    UseCamera(fovDefault * std::max(1.0f, narrowest / Cam->Aspect()));
    if (root.ChildCount() > 0) return;
    if (SceneObject* scene = Layout::Create(layout, &root)) scene->SetLayerInChildren(root.layer);
}
