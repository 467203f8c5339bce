#pragma once

#include <array>

#include "debug/UIDebugPage.h"
#include "debug/capture/ScreenRecorder.h"

/// Says what is to be seen of the game while it is filmed, and takes pictures and films. The game stays in sight above it.
class UIDebugUAPage final : public UIDebugPage {
public:
    enum class Flyers { AsInPlay, None };

    // The switches, for whoever shows the game (FilmSet, DebugDoor). They hold for the whole run.
    static inline Event<bool> changeVisibilityDelegate, changeInputVisibilityDelegate, changeMButtonVisibilityDelegate,
        changeNameVisibilityDelegate;
    static inline Flyers FlyersState = Flyers::AsInPlay;
    static inline bool stopBOT = false;
    static inline bool tuneValuesCamera = false;           // else the camera is the game's own
    static inline float FOV = 70;                          // in degrees
    static inline Vector3 cameraPosition, cameraRotation;  // as seen from where the camera is; the rotation in degrees
    static inline bool OverridesHoles = false;
    static inline int stageID = 0;                    // the land of the next matches
    static inline std::array<int, 4> levelIDs{};      // and its holes
    static inline std::vector<int> receivedholelist;  // what the server chose for the last match

    void OnWake() override;

private:
    void Write() override;
    void WriteRecorder();
    void WriteCamera();
    void WriteCourse();
    static void ChooseStage(const std::string& land);
    void WriteBalances();

    ScreenRecorder* Recorder();
    void ExportLargestMesh();

    bool IsUIVisible = true, IsInputUIVisible = true, IsMButtonVisible = true, IsNameVisible = true;
    ScreenRecorder::Format format = ScreenRecorder::Format::PNG;
    int seconds = 5;   // of films
    std::string last;  // what was done last
};
VALUE_NAMES(UIDebugUAPage::Flyers, AsInPlay, None)
