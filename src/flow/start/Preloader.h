#pragma once

#include "engine/objects/Component.h"

/// Starts the game: waits for the configuration, loads the main scene, and holds the menus back until everything that they need is there.
/// Part of the first scene; goes when it is done.
class Preloader final : public Component {
public:
    static inline bool PreloadEndOperation = false;     // the menus may open
    static inline bool showLuckyShotAtStartup = false;  // the lucky shot opens before the menus

    void OnWake() override;
    void OnStart() override;

private:
    Routine Run();
    Routine LoadMainScene();
    Routine DownloadWhatIsMandatory(bool isFirstTutorial);
    Routine OfferLuckyShot();
};
