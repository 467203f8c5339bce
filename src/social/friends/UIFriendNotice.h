#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Text.h"
#include "notices/NotificationsManager.h"

/// What all notices about friends do alike: they slide in, stay for a few seconds unless the player or something else ends them, and slide
/// out again. The first answer counts.
class UIFriendNotice : public GolfNotification::Notification {
public:
    Ref<ClipPlayer> Anim;
    Ref<Text> TfUserName;

    void OnShow(const GolfNotification::Notice& notice) override;
    void OnChangeTimeOut(float seconds) override;

    /// Away with it.
    void Signal_OnDismissRelease();
    bool TakesBackKey() const override { return !isActionTaken; }
    void OnBackButton() override { Signal_OnDismissRelease(); }

protected:
    /// False when there is nothing to tell any more: it goes unseen.
    virtual bool Fill() = 0;
    /// It would disturb now.
    virtual bool MustExit() const { return false; }
    virtual void OnMustExit() {}
    virtual void OnTimedOut() {}
    virtual void OnDismissed() {}

    /// The player has chosen something; false when it is on its way out already.
    bool TakeAction() { return !std::exchange(isActionTaken, true); }
    /// Seconds that it may be read.
    float timeout = 2;

private:
    Routine Live();
    bool isActionTaken = false;
};
