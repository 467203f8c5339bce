#include "rewards/boxes/Box3d.h"

#include "core/utils/GameUtils.h"
#include "engine/objects/Layout.h"
#include "engine/picture/MeshRenderer.h"
#include "presentation/UICamera3DManager.h"
#include "ui/GameSounds.h"

REGISTER(Box3d) {
    FIELDS(spawnTr, fxLand, shadow, lights, dusk, untilItBursts);
}
REGISTER(OpenBoxes3DElements) {
    FIELDS(Box3DRef, CardsPositions, CardsRoot);
}

namespace {

// As the clips of the boxes have it.
constexpr float untilItLands = 0.25f, untilItHasGone = 1.7f;

void ShakeHand(UICamera3DManager::CamShakeType type) {
    if (UICamera3DManager* camera = UICamera3DManager::Instance()) camera->StartCamShake(type);
}

}  // namespace

void Box3d::Setup(const BoxData& newLook, bool golden) {
    if (!boxMdl || look.Get() != &newLook || isGolden != golden) {
        look = Ref<const BoxData>(&newLook);
        isGolden = golden;
        MakeModel();
    }
    hasBurst = false;
    shaking.Stop();
    leaving.Stop();
    if (fxOpen) fxOpen->SetActive(false);
    if (fxGolden) GameUtils::PlayParticles(*fxGolden, true);
    boxMdl->SetActive(true);
    boxMdl->Get<Animator>()->Play("Appear");
    if (UICamera3DManager* camera = UICamera3DManager::Instance()) camera->OnBoxAppear();
    GameSounds::Play("menu_box_appear");
    if (fxLand) GameUtils::PlayParticles(*fxLand, true);
    Start(Land());
}

void Box3d::MakeModel() {
    if (boxMdl) boxMdl->DestroyNow();
    boxMdl = Layout::Create(look->boxMdl, &Object());
    Expect(static_cast<bool>(boxMdl), "a box without a model");
    boxMdl->Get<Animator>()->SetController(look->runtimeAnimatorController.Get());
    for (const Ref<Graphic>& light : lights) light->SetColor(look->light.WithAlpha(light->GetColor().a));
    fxOpen = MakeEffect(look->FxOpen);
    fxGolden = isGolden ? MakeEffect(look->FxGolden) : nullptr;
    if (isGolden && look->MtGolden)
        for (MeshRenderer* part : boxMdl->GetAllInChildren<MeshRenderer>(true)) part->SetSharedMaterials({look->MtGolden});
    boxMdl->SetLayerInChildren(Object().layer);
}

SceneObject* Box3d::MakeEffect(const std::string& layout) const {
    return layout.empty() ? nullptr : Layout::Create(layout, boxMdl.Get());
}

void Box3d::Open() {
    if (UICamera3DManager* camera = UICamera3DManager::Instance()) camera->OnBoxOpen();
    boxMdl->Get<Animator>()->Play("Open");
    GameSounds::Play("menu_box_open");
    if (dusk) dusk->Restart("duskFalls");
    PlayEffect("leak");
    if (fxGolden) fxGolden->SetActive(false);
    shaking = Start(Shake());
}

Routine Box3d::Shake() {
    co_await Seconds(untilItBursts);
    Burst();
}

void Box3d::Burst() {
    if (std::exchange(hasBurst, true)) return;
    shaking.Stop();
    if (UICamera3DManager* camera = UICamera3DManager::Instance()) camera->OnBoxBurst();
    boxMdl->Get<Animator>()->Play("Burst");
    GameSounds::Play("menu_box_burst");
    if (dusk) dusk->Restart("duskLifts");
    if (fxOpen) fxOpen->Find("leak")->SetActive(false);
    PlayEffect("burst");
    ShakeHand(UICamera3DManager::CamShakeType::hard);
    leaving = Start(Leave());
}

/// One part of the effect of opening.
void Box3d::PlayEffect(std::string_view part) {
    if (!fxOpen) return;
    fxOpen->SetActive(true);
    SceneObject* effect = fxOpen->Find(part);
    Expect(effect != nullptr, "the effect of a box that opens lacks a part");
    effect->SetActive(true);
    GameUtils::PlayParticles(*effect, true);
}

Routine Box3d::Land() {
    if (shadow) shadow->SetActive(false);
    co_await Seconds(untilItLands);
    if (shadow) shadow->SetActive(true);
    ShakeHand(UICamera3DManager::CamShakeType::soft);
}

/// Makes room for its cards.
Routine Box3d::Leave() {
    co_await Seconds(untilItHasGone);
    if (shadow) shadow->SetActive(false);
}

void Box3d::DestroyWithEffect() {
    if (boxMdl) boxMdl->SetActive(false);
}
