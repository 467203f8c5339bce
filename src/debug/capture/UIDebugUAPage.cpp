#include "debug/capture/UIDebugUAPage.h"

#include <algorithm>

#include "debug/capture/ObjExporter.h"
#include "debug/capture/ScreenshotsMaker.h"
#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "engine/objects/World.h"
#include "engine/picture/Camera.h"
#include "engine/picture/FlatRenderer.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "gameplay/aim/BallPowerMeter.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/match/Match.h"
#include "matchview/labels/BallLabels.h"
#include "menu/UIHeader.h"
#include "ui/screens/UIManager.h"

REGISTER(UIDebugUAPage, UIDebugPage) {}

ScreenRecorder* UIDebugUAPage::Recorder() {
    Camera* camera = Camera::Main();
    if (!camera) {
        last = "No camera shows a scene now.";
        return nullptr;
    }
    auto& recorder = camera->Object().GetOrAdd<ScreenRecorder>();
    recorder.format = format;
    recorder.fieldOfView = FOV;
    recorder.withInterface = IsUIVisible;
    recorder.cameraOffset = cameraOffset;
    recorder.cameraTurn = cameraTurn;
    recorder.hidden = Unwanted();
    if (IsUIVisible) UIManager::Instance->HideAll<UIDebugPage>();
    last = "Into " + Files::PlayerFolder() + "/screenshots";
    return &recorder;
}

void UIDebugUAPage::Write() {
    Choice("Format", format);
    Input("Seconds of a film", std::to_string(seconds),
          [this](const std::string& text) { seconds = std::max(Numbers::ParseInt(text).value_or(0), 1); });
    Switch("With the interface", IsUIVisible);
    Switch("With the players' names", IsNameVisible);
    Switch("With the aim", IsInputUIVisible);
    Buttons({{"Stop bots", [] {
                  if (Match* match = Match::Instance()) match->DisableAllBotAi();
              }}});
    Buttons({{"Picture",
              [this] {
                  if (ScreenRecorder* recorder = Recorder()) recorder->CaptureScreenshot();
              }},
             {"Film", [this] {
                  if (ScreenRecorder* recorder = Recorder()) recorder->Record(seconds * recorder->frameRate);
              }}});
    Buttons({{"Without background",
              [this] {
                  if (Recorder()) Camera::Main()->Object().GetOrAdd<ScreenshotsMaker>();
              }},
             {"Largest mesh", [this] { ExportLargestMesh(); }}});
    Line(last);
    WriteBalances();
    WriteCamera();
}

void UIDebugUAPage::WriteCamera() {
    Heading("The camera of the pictures");
    const auto number = [this](const std::string& name, float& value) {
        Input(name, Format("{}", value), [&value](const std::string& text) { value = Numbers::ParseSingle(text).value_or(0); });
    };
    number("Field of view", FOV);
    number("To the right", cameraOffset.x);
    number("Upwards", cameraOffset.y);
    number("Forwards", cameraOffset.z);
    number("Turned down", cameraTurn.x);
    number("Turned right", cameraTurn.y);
    number("Tilted", cameraTurn.z);
}

/// Only what the bar says: nobody gets richer.
void UIDebugUAPage::WriteBalances() {
    Heading("What the bar of the menus shows");
    UIHeader& bar = *UIManager::Instance->Get<UIHeader>();
    for (const auto& [name, label] : {std::pair("Coins", bar.SoftCurrencyText), std::pair("Gems", bar.HardCurrencyText)})
        Input(name, label->GetText(), [label](const std::string& text) {
            if (label) label->SetText(text);
        });
}

std::vector<Ref<SceneObject>> UIDebugUAPage::Unwanted() const {
    std::vector<Ref<SceneObject>> unwanted;
    const World& world = World::Current();
    if (!IsNameVisible)
        for (const LabelSpace* label : world.FindAll<LabelSpace>(true)) unwanted.emplace_back(&label->group->Object());
    if (IsInputUIVisible) return unwanted;
    if (const InputsManager* aim = InputsManager::Instance())
        for (const FlatRenderer* drawing : aim->Object().GetAllInChildren<FlatRenderer>(true)) unwanted.emplace_back(&drawing->Object());
    for (const UIBallPowerMeter* numbers : world.FindAll<UIBallPowerMeter>(true)) unwanted.emplace_back(&numbers->Object());
    return unwanted;
}

void UIDebugUAPage::ExportLargestMesh() {
    const auto size = [](const MeshRenderer* shown) { return shown->GetMesh() ? shown->GetMesh()->indices.size() : 0; };
    const std::vector<MeshRenderer*> all = World::Current().FindAll<MeshRenderer>();
    const auto largest = std::ranges::max_element(all, {}, size);
    if (largest == all.end()) {
        last = "Nothing is to be seen now.";
        return;
    }
    last = Files::PlayerFolder() + "/screenshots/" + (*largest)->Object().name + ".obj";
    if (!ObjExporter::MeshToFile(**largest, last)) last = "The file can't be written.";
}
