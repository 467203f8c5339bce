#include "notices/ProgressNotice.h"

#include <algorithm>
#include <cmath>

#include "engine/time/Clocks.h"
#include "ui/GameSounds.h"

using namespace GolfNotification;

REGISTER(ProgressNotice, Notification) {
    FIELDS(bar, anim, completion, progressAnimationStartDelay, progressAnimationDuration, progressAnimationEndDelay);
}

namespace GolfNotification {

void ProgressNotice::OnShow(const Notice& notice) {
    Notification::OnShow(notice);
    Fill(*std::dynamic_pointer_cast<ProgressData>(notice));
    Start(ShowProgress());
}

Routine ProgressNotice::ShowProgress() {
    const auto data = std::dynamic_pointer_cast<ProgressData>(notificationData);
    if (completion) completion->SetActive(false);
    bar->Show(data->PrevProgress, data->TotalProgress);
    anim->Restart("noticeIn");
    co_await Seconds(anim->Length("noticeIn") + progressAnimationStartDelay);

    GameSounds::Play("lucky_circles", 0.5f);
    bar->StartGlowAnimation(progressAnimationDuration);
    bar->PlayLeftImageBounce();
    for (float passed = 0; passed < progressAnimationDuration; passed += FrameTime::Delta()) {
        const float before = static_cast<float>(data->PrevProgress), now = static_cast<float>(data->NewProgress);
        bar->Show(static_cast<std::uint32_t>(std::lround(std::lerp(before, now, passed / progressAnimationDuration))), data->TotalProgress);
        co_await NextFrame();
    }
    bar->Show(data->NewProgress, data->TotalProgress);
    data->HasShown = true;
    if (data->NewProgress >= data->TotalProgress) {
        if (completion) completion->SetActive(true);
        GameSounds::Play("collect_coins", 0.5f);
    }
    co_await Seconds(progressAnimationEndDelay);
    anim->Restart("noticeOut");
    co_await Seconds(anim->Length("noticeOut"));
    OnHide();
}

}  // namespace GolfNotification
