#include "rewards/boxes/UIBoxItem.h"

#include <cmath>

#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "engine/canvas/Effects.h"
#include "engine/data/Text.h"
#include "engine/data/Utf8.h"
#include "rewards/boxes/UIUnlockBoxPopup.h"
#include "rewards/cards/UIOpenBoxPage.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UIBoxItem) {
    FIELDS(tfName, tfFooter, tfLocked, tfOldTime, tfTimer, tfCost, icon, background, lockedRoot, speedUpRoot, openingRoot,
           speedUpTimerBackground, tapToUnlock, readyFeedback, unlockedFeedback, readyAnim, boxItemData);
    METHODS(OnBoxRelease);
}

namespace {

/// "3h", and "1.5h" while everything goes faster. Short boxes count in minutes.
std::string WaitText(float seconds) {
    constexpr float hour = 3600;
    if (seconds < hour) return UIUtils::SecondsToTimeStringFull(seconds, 1);
    const float hours = std::round(seconds / hour * 10) / 10;
    const bool isWhole = hours == std::floor(hours);
    return Translation::Text("time_hours", {{"$", isWhole ? Format("{:.0f}", hours) : Format("{:.1f}", hours)}});
}

}  // namespace

const TimedBox* UIBoxItem::Box() const {
    const BoxesManager* boxes = BoxesManager::Instance();
    return boxes ? boxes->InSlot(slot) : nullptr;
}

void UIBoxItem::Setup(int newSlot, bool updatingForLanguage) {
    slot = newSlot;
    const TimedBox* box = Box();
    if (!box) return;
    const bool isWaiting = box->state == TimedBox::waiting, isReady = box->state == TimedBox::ready;
    icon->SetSprite(BoxesManager::Instance()->IconOf(std::string(Name(box->timedBoxConfig->Category))));
    lockedRoot->SetActive(box->state == TimedBox::collected);
    openingRoot->SetActive(isWaiting);
    readyFeedback->SetActive(isReady);
    tfFooter->Object().SetActive(!isWaiting);
    unlockedFeedback->SetActive(isWaiting && !std::exchange(feedbackShown, isWaiting));
    tapToUnlock->SetActive(false);
    if (boxItemData)
        background->SetColor(isReady ? boxItemData->BgColorReady : isWaiting ? boxItemData->BgColorOpening : boxItemData->BgColorLock);

    if (isReady) return ShowReady(updatingForLanguage);
    StopAnimation();
    if (!isWaiting) return ShowLocked(*box);
    ColourTimer();
    UpdateTextOnOpening();
}

/// While the season's speed-up runs, the time looks as quick as it is.
void UIBoxItem::ColourTimer() {
    const bool isFaster = BoxesManager::Instance()->ChestSpeedUpActive();
    speedUpTimerBackground->SetActive(isFaster);
    if (!boxItemData) return;
    tfTimer->SetColor(isFaster ? boxItemData->tfColorWaitingTimerWithSpeedUp : Color::white);
    tfTimer->Get<Shadow>()->SetColor(isFaster ? boxItemData->tfShadowColorWaitingTimerWithSpeedUp : boxItemData->tfShadowColorWaitingTimer);
}

void UIBoxItem::ShowReady(bool updatingForLanguage) {
    tfFooter->SetText(Translation::Text("timed_bag_open"));
    if (readyAnim->IsPlaying()) return;
    readyAnim->Play();
    const bool isHeard = !updatingForLanguage && !UIManager::Instance->Get<UIOpenBoxPage>()->Object().IsActive();
    if (isHeard) GameSounds::Play("collect_gems", 0.4f);
}

void UIBoxItem::ShowLocked(const TimedBox& box) {
    const BoxesManager& boxes = *BoxesManager::Instance();
    const float seconds = static_cast<float>(box.timedBoxConfig->TimeMax);
    const bool isFaster = boxes.ChestSpeedUpActive();
    speedUpRoot->SetActive(isFaster);
    tfOldTime->SetText(WaitText(seconds));
    tfLocked->SetText(WaitText(isFaster ? seconds * BoxesManager::GetChestSpeedupFactor() : seconds));

    const bool mayUnlock = !boxes.IsThereTimedBoxOpening();
    tapToUnlock->SetActive(mayUnlock);
    tfName->Object().SetActive(mayUnlock);
    tfName->SetKey("timed_bag_" + Utf8::Lower(Name(box.timedBoxConfig->Category)));
    tfFooter->SetText(mayUnlock ? Translation::Text("timed_bag_taptounlock") : Translation::Text("menu_locked"));
}

void UIBoxItem::UpdateTextOnOpening() {
    const BoxesManager* boxes = BoxesManager::Instance();
    const TimedBox* box = Box();
    const float left = boxes ? boxes->CurrentOpeningTimedBoxTimer() : -1;
    if (!box || left < 0) return tfTimer->SetText("--:--:--");
    tfTimer->SetText(UIUtils::SecondsToTimeString(left, "0"));
    tfCost->SetText(std::to_string(box->PriceToOpen()));
}

void UIBoxItem::StopAnimation() {
    if (readyAnim->IsPlaying()) readyAnim->Reset();
}

void UIBoxItem::OnBoxRelease() {
    const TimedBox* box = Box();
    if (!box) return;
    if (box->state == TimedBox::ready) {
        BoxesManager::Instance()->currentSelectedSlot = slot;
        return BoxesManager::Instance()->OpenTimedBox();
    }
    UIManager::Instance->Show<UIUnlockBoxPopup>()->Setup(slot);
}
