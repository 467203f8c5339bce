#include "debug/capture/UIDebugUAPage.h"

#include <algorithm>

#include "debug/capture/ObjExporter.h"
#include "debug/capture/ScreenshotsMaker.h"
#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "engine/objects/World.h"
#include "engine/picture/Camera.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "gameplay/match/Match.h"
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
    if (IsUIVisible) UIManager::Instance->HideAll<UIDebugPage>();
    last = "Into " + Files::PlayerFolder() + "/screenshots";
    return &recorder;
}

void UIDebugUAPage::Write() {
    Choice("Format", format);
    Input("Seconds of a film", std::to_string(seconds),
          [this](const std::string& text) { seconds = std::max(Numbers::ParseInt(text).value_or(0), 1); });
    Switch("With the interface", IsUIVisible);
    Input("Field of view", Format("{}", FOV),
          [this](const std::string& text) { FOV = static_cast<float>(Numbers::ParseFraction(text).value_or(0)); });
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
