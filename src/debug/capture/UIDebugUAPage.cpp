#include "debug/capture/UIDebugUAPage.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/HoleConfigHandler.h"
#include "debug/capture/FilmSet.h"
#include "debug/capture/ObjExporter.h"
#include "debug/capture/ScreenshotsMaker.h"
#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "engine/objects/World.h"
#include "engine/picture/Camera.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "menu/UIHeader.h"
#include "ui/screens/UIManager.h"

REGISTER(UIDebugUAPage, UIDebugPage) {}

void UIDebugUAPage::OnWake() {
    UIDebugPage::OnWake();
    SceneObject& set = SceneObject::Create("FilmSet");
    set.KeepAcrossScenes();
    set.Add<FilmSet>();
}

void UIDebugUAPage::Write() {
    const auto tell = [this](const Label& label, bool& value, Event<bool>& delegate) {
        Switch(label, value, [&value, &delegate](bool on) { delegate.Raise(value = on); });
    };
    Heading("What is to be seen");
    tell({"Interface", "toggleUI"}, IsUIVisible, changeVisibilityDelegate);
    tell({"Aim", "toggleInputUI"}, IsInputUIVisible, changeInputVisibilityDelegate);
    tell({"Players' names", "toggleName"}, IsNameVisible, changeNameVisibilityDelegate);
    tell({"Developers' button", "toggleMButton"}, IsMButtonVisible, changeMButtonVisibilityDelegate);
    Choice({"Flyers", "flyersState"}, FlyersState);
    Switch({"Bots rest", "toggleStopBOT"}, stopBOT);
    WriteRecorder();
    WriteCamera();
    WriteCourse();
    WriteBalances();
}

void UIDebugUAPage::WriteRecorder() {
    Heading("Pictures and films");
    Choice("Format", format);
    Input("Seconds of a film", std::to_string(seconds),
          [this](const std::string& text) { seconds = std::max(Numbers::ParseInt(text).value_or(0), 1); });
    Buttons({{"Picture",
              [this] {
                  if (ScreenRecorder* recorder = Recorder()) recorder->CaptureScreenshot();
              }},
             {"Film", [this] {
                  if (ScreenRecorder* recorder = Recorder()) recorder->Record(seconds * recorder->frameRate);
              }}});
    Buttons({{"Without background",
              [this] {
                  if (!Recorder()) return;
                  Camera::Main()->Object().GetOrAdd<ScreenshotsMaker>();
                  last = "Into the folder Screenshots, from where the game was started";
              }},
             {"Largest mesh", [this] { ExportLargestMesh(); }}});
    if (!last.empty()) Line(last);
}

void UIDebugUAPage::WriteCamera() {
    constexpr float far = 10, around = 180;  // units, degrees
    Heading("Camera");
    Switch({"Another place and angle", "tuneValuesCamera"}, tuneValuesCamera);
    if (!tuneValuesCamera) return;
    Slide({"Field of view", "sliderFOV"}, FOV, 10, 120);
    Slide({"To the right", "sliderPosX"}, cameraPosition.x, -far, far);
    Slide({"Upwards", "sliderPosY"}, cameraPosition.y, -far, far);
    Slide({"Forwards", "sliderPosZ"}, cameraPosition.z, -far, far);
    Slide({"Turned down", "sliderRotX"}, cameraRotation.x, -around, around);
    Slide({"Turned right", "sliderRotY"}, cameraRotation.y, -around, around);
    Slide({"Tilted", "sliderRotZ"}, cameraRotation.z, -around, around);
}

void UIDebugUAPage::WriteCourse() {
    const HoleConfigHandler& sheet = *ConfigurationHandlers::Current().HolesConfigs;
    const auto nameOf = [&sheet](int id) {
        const HoleConfig* hole = sheet.GetHoleConfig(id);
        return hole ? hole->HoleTemplateName : std::to_string(id);
    };
    Heading("Course of the next matches");
    if (!receivedholelist.empty()) Line("The server's last choice:");
    for (const int id : receivedholelist) Line("    " + nameOf(id), "grey");
    Switch({"Another course", "toggleOverrideHoles"}, OverridesHoles);
    if (!OverridesHoles) return;

    Names lands, holes;
    for (const EnvironmentConfig& land : sheet.GetAllEnvs()) lands.push_back(land.SceneName);
    if (!sheet.GetEnvConfig(stageID)) ChooseStage(lands.front());
    Choice({"Land", "environmentID"}, lands, sheet.GetEnvConfig(stageID)->SceneName, ChooseStage);
    for (const HoleConfig* hole : sheet.GetHoleConfigsByEnvId(stageID)) holes.push_back(hole->HoleTemplateName);
    for (size_t place = 0; place < levelIDs.size(); place++)
        Choice({Format("Hole {}", place + 1), Format("hole{}", place + 1)}, holes, nameOf(levelIDs[place]),
               [place](const std::string& chosen) {
                   for (const HoleConfig* hole : ConfigurationHandlers::Current().HolesConfigs->GetHoleConfigsByEnvId(stageID))
                       if (hole->HoleTemplateName == chosen) levelIDs[place] = hole->ID;
               });
}

/// With its first holes.
void UIDebugUAPage::ChooseStage(const std::string& land) {
    const HoleConfigHandler& sheet = *ConfigurationHandlers::Current().HolesConfigs;
    stageID = sheet.GetEnvConfig(land)->ID;
    const auto& holes = sheet.GetHoleConfigsByEnvId(stageID);
    for (size_t place = 0; place < levelIDs.size(); place++) levelIDs[place] = holes[place % holes.size()]->ID;
}

/// Only what the bar says: nobody gets richer.
void UIDebugUAPage::WriteBalances() {
    Heading("What the bar of the menus shows");
    UIHeader& bar = *UIManager::Instance->Get<UIHeader>();
    for (const auto& [name, shown] :
         {std::pair(Label("Coins", "txtCoins"), bar.SoftCurrencyText), std::pair(Label("Gems", "txtGems"), bar.HardCurrencyText)})
        Input(name, shown->GetText(), [shown](const std::string& text) {
            if (shown) shown->SetText(text);
        });
}

/// Films the whole screen while the interface is there, else what the camera sees, in the size of a film.
ScreenRecorder* UIDebugUAPage::Recorder() {
    Camera* camera = Camera::Main();
    if (!camera) {
        last = "No camera shows a scene now.";
        return nullptr;
    }
    auto& recorder = camera->Object().GetOrAdd<ScreenRecorder>();
    recorder.format = format;
    recorder.withInterface = IsUIVisible;
    if (IsUIVisible) UIManager::Instance->HideAll<UIDebugPage>();
    last = "Into " + Files::PlayerFolder() + "/screenshots";
    return &recorder;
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
