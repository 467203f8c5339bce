#pragma once

#include <memory>

#include "core/scene/Manager.h"
#include "engine/device/NewsBoard.h"
#include "menu/UIPopupPriorityManager.h"
#include "menu/doors/Newsfeed.h"
#include "net/heartbeat/OutsideScreen.h"
#include "presentation/audio/AudioManager.h"

/// The maker's board of news: opened by the button in the header, and by itself when something is urgent, once for each connection.
class GolfNewsfeed final : public Manager<GolfNewsfeed>, public INewsfeed, public INativePopup {
public:
    bool ShowBoard() override;
    bool DismissBoard() override;
    bool HasUrgentNews() const override;
    bool IsShowingNativePopup() const override { return screen != nullptr; }

    /// Connected anew, or not any more.
    void OnConnectionStateChanged();
    void SetPayingUser(bool isPaying);

    void OnWake() override;

private:
    void StartBoard();
    void SetConfiguration();
    void OnChangeLanguage();
    void UpdateNewsfeedButton();
    void ShowUrgentBoard();
    bool ParametersCheckIsAllowed();
    bool Open(bool (NewsBoard::*show)());
    Routine GiveUp();
    void OnBoardDidAppear();
    void OnBoardDidDisappear();
    void OnVideoWillStartPlaying() { silence = std::make_shared<AudioManager::Silence>(); }
    void OnVideoFinishedPlaying() { silence.reset(); }

    std::shared_ptr<OutsideScreen> screen;           // while the board has it
    std::shared_ptr<AudioManager::Silence> silence;  // while it plays a video
    bool isShowingNewsfeed = false;                  // it has come, too
    RoutineHandle waiting;
    bool oneUrgentNewsfeedHasBeenShown = false;
    double lastCheckTimestamp = -1e9;  // native time
};
