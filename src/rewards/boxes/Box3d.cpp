#include "rewards/boxes/Box3d.h"

#include "core/scene/DatabaseHandler.h"
#include "core/utils/GameUtils.h"
#include "engine/objects/Layout.h"
#include "engine/picture/MeshRenderer.h"
#include "presentation/UICamera3DManager.h"
#include "rewards/BoxData.h"
#include "ui/GameSounds.h"

REGISTER(Box3d) {
    Field("spawnTr", &Box3d::spawnTr);
    Field("fxLand", &Box3d::fxLand);
    Field("shadow", &Box3d::shadow);
}
REGISTER(OpenBoxes3DElements) {
    Field("Box3DRef", &OpenBoxes3DElements::Box3DRef);
    Field("CardsPositions", &OpenBoxes3DElements::CardsPositions);
    Field("CardsRoot", &OpenBoxes3DElements::CardsRoot);
}

namespace {

// As the clips of the boxes have it.
constexpr float untilItLands = 0.25f, untilItHasGone = 2.3f;

const BoxData& LookOf(BoxCategory category) {
    const BoxData* look = DatabaseHandler::GetDatabaseOfType<BoxDatabase>().Get(Name(category));
    Expect(look != nullptr, "a kind of box without a look");
    return *look;
}

}  // namespace

void Box3d::Setup(BoxCategory newCategory, bool golden) {
    if (!boxMdl || category != newCategory || isGolden != golden) {
        category = newCategory;
        isGolden = golden;
        MakeModel();
    }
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
    const BoxData& look = LookOf(category);
    boxMdl = Layout::Create(look.boxMdl, &Object());
    Expect(static_cast<bool>(boxMdl), "a box without a model");
    boxMdl->Get<Animator>()->SetController(look.runtimeAnimatorController.Get());
    fxOpen = MakeEffect(look.FxOpen);
    fxGolden = isGolden ? MakeEffect(look.FxGolden) : nullptr;
    if (isGolden && look.MtGolden)
        for (MeshRenderer* part : boxMdl->GetAllInChildren<MeshRenderer>(true)) part->SetSharedMaterials({look.MtGolden});
    boxMdl->SetLayerInChildren(Object().layer);
}

SceneObject* Box3d::MakeEffect(const std::string& layout) const {
    return layout.empty() ? nullptr : Layout::Create(layout, boxMdl.Get());
}

void Box3d::Open() {
    if (UICamera3DManager* camera = UICamera3DManager::Instance()) camera->OnBoxOpen();
    boxMdl->Get<Animator>()->Play("Open");
    GameSounds::Play("menu_box_open");
    if (fxOpen) {
        fxOpen->SetActive(true);
        GameUtils::PlayParticles(*fxOpen, true);
    }
    if (fxGolden) fxGolden->SetActive(false);
    Start(Burst());
}

namespace {
void ShakeHand(UICamera3DManager::CamShakeType type) {
    if (UICamera3DManager* camera = UICamera3DManager::Instance()) camera->StartCamShake(type);
}
}  // namespace

Routine Box3d::Land() {
    if (shadow) shadow->SetActive(false);
    co_await Seconds(untilItLands);
    if (shadow) shadow->SetActive(true);
    ShakeHand(UICamera3DManager::CamShakeType::soft);
}

Routine Box3d::Burst() {
    co_await Seconds(untilItBursts);
    ShakeHand(UICamera3DManager::CamShakeType::hard);
    co_await Seconds(untilItHasGone - untilItBursts);
    if (shadow) shadow->SetActive(false);
}

void Box3d::DestroyWithEffect() {
    if (boxMdl) boxMdl->SetActive(false);
}
