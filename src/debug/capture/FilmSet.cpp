#include "debug/capture/FilmSet.h"

#include <algorithm>

#include "debug/capture/UIDebugUAPage.h"
#include "engine/canvas/Canvas.h"
#include "engine/objects/World.h"
#include "engine/picture/Camera.h"
#include "engine/picture/FlatRenderer.h"
#include "engine/time/Clocks.h"
#include "flow/match/MatchStart.h"
#include "gameplay/aim/BallPowerMeter.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/match/Match.h"
#include "matchview/labels/BallLabels.h"
#include "ui/screens/UIManager.h"

REGISTER(FilmSet) {}

static constexpr int unseenLayer = 31;

void FilmSet::OnWake() {
    UIDebugUAPage::changeVisibilityDelegate.Add(this, &FilmSet::ShowInterface);
    UIDebugUAPage::changeInputVisibilityDelegate.Add(this, &FilmSet::ShowInputInterface);
    UIDebugUAPage::changeNameVisibilityDelegate.Add(this, &FilmSet::ShowNames);
    MatchStart::CourseChosen.Add(this, &FilmSet::ChooseCourse);
}

void FilmSet::OnLateFrame() {
    const UIManager* screens = UIManager::Instance.Get();
    if (screens) screens->CanvasForeground->Object().GetOrAdd<CanvasGroup>().SetAlpha(isUIVisible ? 1 : 0);
    if (UIDebugUAPage::FlyersState == UIDebugUAPage::Flyers::None && screens) UIManager::Instance->HideAll<UIFlyer>();
    if (Match* match = Match::Instance(); match && UIDebugUAPage::stopBOT) match->DisableAllBotAi();

    if (Camera* main = Camera::Main(); main && main != camera) {
        if (camera) {
            camera->BeforeRender.RemoveAll(this);
            camera->AfterRender.RemoveAll(this);
        }
        camera = main;
        main->cullingMask &= ~(1u << unseenLayer);
        main->BeforeRender.Once(this, &FilmSet::MoveCamera);
        main->AfterRender.Once(this, &FilmSet::MoveCameraBack);
    }
    TakeUnwanted();
}

/// Now and then: more of it may come at any time.
void FilmSet::TakeUnwanted() {
    constexpr double pace = 0.1;  // seconds
    if ((isNameVisible && isInputUIVisible) || FrameTime::Now() < nextLook) return;
    nextLook = FrameTime::Now() + pace;
    const World& world = World::Current();
    if (!isNameVisible)
        for (const LabelSpace* label : world.FindAll<LabelSpace>()) Take(label->group->Object());
    if (isInputUIVisible) return;
    if (const InputsManager* aim = InputsManager::Instance())
        for (const FlatRenderer* drawing : aim->Object().GetAllInChildren<FlatRenderer>()) Take(drawing->Object());
    ShowPowerMeter(false);
}

void FilmSet::ShowPowerMeter(bool on) {
    for (const UIBallPowerMeter* numbers : World::Current().FindAll<UIBallPowerMeter>(true))
        numbers->Object().GetOrAdd<CanvasGroup>().SetAlpha(on ? 1 : 0);
}

void FilmSet::Take(const SceneObject& object) {
    if (object.layer == unseenLayer) return;
    taken.emplace_back(const_cast<SceneObject*>(&object), object.layer);
    taken.back().first->layer = unseenLayer;
}

void FilmSet::ShowAll() {
    for (const auto& [object, layer] : taken)
        if (object) object->layer = layer;
    taken.clear();
    nextLook = 0;
}

void FilmSet::MoveCamera() {
    SceneObject& eye = camera->Object();
    position = eye.LocalPosition();
    rotation = eye.LocalRotation();
    fieldOfView = camera->fieldOfView;
    if (!UIDebugUAPage::tuneValuesCamera) return;
    eye.SetLocalPosition(position + rotation * UIDebugUAPage::cameraPosition);
    eye.SetLocalRotation(rotation * Quaternion::Euler(UIDebugUAPage::cameraRotation));
    camera->fieldOfView = UIDebugUAPage::FOV;
}

void FilmSet::MoveCameraBack() {
    camera->Object().SetLocalPosition(position);
    camera->Object().SetLocalRotation(rotation);
    camera->fieldOfView = fieldOfView;
}

void FilmSet::ChooseCourse(int& environment, std::vector<int>& holes) {
    UIDebugUAPage::receivedholelist = holes;
    if (!UIDebugUAPage::OverridesHoles) return;
    environment = UIDebugUAPage::stageID;
    const auto& wanted = UIDebugUAPage::levelIDs;
    std::copy_n(wanted.begin(), std::min(wanted.size(), holes.size()), holes.begin());
}
