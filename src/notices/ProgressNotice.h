#pragma once

#include <cstdint>

#include "engine/animation/ClipPlayer.h"
#include "menu/UIMissionBar.h"
#include "notices/NotificationsManager.h"

namespace GolfNotification {

/// Tells how far something has come.
class ProgressData : public NotificationData {
public:
    ProgressData(NotificationType type, std::uint32_t before, std::uint32_t now, std::uint32_t total)
        : NotificationData(type, 0), PrevProgress(before), NewProgress(now), TotalProgress(total) {}

    const std::uint32_t PrevProgress;
    std::uint32_t NewProgress;  // more may come while it waits, and while it shows
    const std::uint32_t TotalProgress;

    /// The next progress needs a notice of its own.
    bool HasShown = false;
};

/// A notice whose bar grows. What else it shows its class fills in; the layout has the clips.
class ProgressNotice : public Notification {
public:
    Ref<UIMissionBar> bar;
    Ref<ClipPlayer> anim;
    Ref<SceneObject> completion;  // for a goal that is reached
    float progressAnimationStartDelay = 0.1f, progressAnimationDuration = 0.7f, progressAnimationEndDelay = 0.8f;  // seconds

    void OnShow(const Notice& notice) override;

protected:
    ProgressNotice() = default;
    ProgressNotice(const ProgressNotice&) = default;
    /// Before it comes into sight.
    virtual void Fill(const ProgressData& data) = 0;

private:
    Routine ShowProgress();
};

}  // namespace GolfNotification
