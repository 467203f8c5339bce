#pragma once

#include "flow/tutorial/TutorialState.h"
#include "flow/tutorial/UITutorialIngamePage.h"

/// The practice hole: a hand shows how to shoot, and the ball is played until it drops. A tap leads into the first real match.
class FirstGameplayTutorial final : public TutorialState {
public:
    // Set by the scene
    int tutorialHoleID = 0, tutorialTierID = 1;
    Ref<SceneObject> cameraStartPlaceholder;         // where the first look begins
    float startCameraSpeed = 8, endCameraSpeed = 2;  // units a second

    void OnEnter() override;
    void OnStep(int step) override;
    void OnExit() override;
    void OnInterrupt() override;
    void OnFrame() override;

private:
    Routine PrepareTutorial();
    void OnAllHolesLoaded(bool success);
    Routine OnHoleLoaded();
    Routine GlideToBall();
    Routine OnScoredSequence();
    Routine GoToFirstMatch();
    void OnShot();
    void OnStop();
    void OnHole();
    /// Input, camera and screens are as they were.
    void QuitTutorial();

    Ref<UITutorialIngamePage> tutorialUI;
    bool hasShot = false, hasScored = false;
    bool waitingForRespawn = false;  // the camera hasn't come to the ball yet
    bool isRush = true;              // the first match
};

/// The first real match. Complete when one has brought the first box.
class MatchWithBotFirstGameplay final : public TutorialState {
public:
    /// Whenever balls leave a course.
    static void OnMatchFinished();
};
