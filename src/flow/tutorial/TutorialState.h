#pragma once

#include <vector>

#include "engine/objects/Component.h"

/// A group of screen items that nobody may use while a state runs.
struct LockedAffectedItems {
    int itemId = 0;
    bool dontShowLockedGfx = false;
};

/// One chapter of the tutorial. Its object is only active while it runs.
class TutorialState : public Component {
public:
    // Set by the scene
    int id = 0;  // the next chapter has the next number
    bool isHard = false;
    bool saveStateOnServer = true;  // the player goes on here at the next start
    int steps = 1;
    bool autoStepWhenEntered = true, autoNextStateWhenExited = true;
    std::vector<LockedAffectedItems> lockedAffectedItemsGroups;

    bool done = false;

    virtual void OnEnter() {}
    virtual void OnStep(int /*step*/) {}
    virtual void OnExit() {}
    /// Cut off before its end; it may be entered again.
    virtual void OnInterrupt() {}
};

/// A part of a screen that the tutorial may lock.
class ITutorialAffectedItem {
public:
    virtual ~ITutorialAffectedItem() = default;
    virtual int GetGroupId() const = 0;
    virtual void OnTutorialSessionStart() {}
    virtual void OnTutorialStateChanged(bool gfxLocked, bool usable, int tutorialState, int tutorialStep) = 0;
    virtual void OnTutorialsEnded() {}
};
