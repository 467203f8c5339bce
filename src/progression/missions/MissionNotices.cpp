#include "progression/missions/MissionNotices.h"

#include <algorithm>

#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "progression/missions/GolfMissionsManager.h"
#include "ui/popups/UIFlyersRequestsManager.h"

using GolfNotification::NotificationsManager;
using GolfNotification::ProgressData;
using GolfNotification::ProgressNotice;
using ZOMissions::Mission;

REGISTER(UIMissionProgressNotice, ProgressNotice) {
    FIELDS(tfMissionTitle, missionIcon);
}
REGISTER(UIFlyerMissionFeedback, UIFlyer) {
    FIELDS(tfLabel);
}
REGISTER(GolfMissionProgressNotifier) {}

// The notice

MissionNotifData::MissionNotifData(const Mission& mission, std::uint32_t before, std::uint32_t now)
    : ProgressData(GolfNotification::NotificationType::MissionProgress, before, now, mission.total), MissionId(mission.Id()) {}

/// Claimed or replaced before its turn came.
bool MissionNotifData::IsObsolete() const {
    return !GolfMissionsManager::Instance()->GetMissionByMissionId(MissionId);
}

void UIMissionProgressNotice::Fill(const ProgressData& data) {
    const Mission* mission = GolfMissionsManager::Instance()->GetMissionByMissionId(static_cast<const MissionNotifData&>(data).MissionId);
    if (!mission) return;
    const std::string total = KDT::Core::StringUtils::FormatGroupSeparator(static_cast<int>(mission->total));
    tfMissionTitle->SetText(Translation::Text(mission->Config.title, {{"$", total}}));
    missionIcon->Show(mission->Config.icon);
}

// The flyer

void UIFlyerMissionFeedback::InvokeShowStart() {
    tfLabel->SetText(stringToShow);
    UIFlyer::InvokeShowStart();
}

void UIFlyerMissionFeedback::InvokeShowEnd() {
    UIFlyer::InvokeShowEnd();
    UIFlyersRequestsManager::Instance()->RequestInGameFlyerHide<UIFlyerMissionFeedback>();
}

// Who shows them

void GolfMissionProgressNotifier::OnStart() {
    GolfMissionsManager& missions = *GolfMissionsManager::Instance();
    missions.OnMissionsProgressChangedAction.Add(this, &GolfMissionProgressNotifier::OnMissionProgressChanged);
    missions.OnMissionScoreUpdateRequestAction.Add(this, &GolfMissionProgressNotifier::OnScoreRequested);
}

void GolfMissionProgressNotifier::OnMissionProgressChanged(const Mission& mission, std::uint32_t before, std::uint32_t now) {
    if (before >= now) return;
    if (const auto last = MissionNotifications[mission.Id()].lock(); last && !last->HasShown) {
        last->NewProgress = now;
        return;
    }
    const auto notice = std::make_shared<MissionNotifData>(mission, before, now);
    MissionNotifications[mission.Id()] = notice;
    if (NotificationsManager* notices = NotificationsManager::Instance()) notices->EnqueueNotification(notice);
}

void GolfMissionProgressNotifier::OnScoreRequested(const Mission& mission, std::uint32_t before, std::uint32_t now) {
    if (now <= before) return;
    const auto counts = [&](const char* word) {
        return std::ranges::any_of(mission.Config.gameEventCondition,
                                   [&](const std::string& condition) { return condition.find(word) != std::string::npos; });
    };
    if (counts("bankShot"))
        Start(ShowFlyer(Translation::Text("mission_flyer_bank_shot")));
    else if (counts("shotDist"))
        Start(ShowFlyer(Translation::Text("mission_flyer_long_shot",
                                          {{"$", GolfPlayer::GetFlagDistanceYardStr(Match::Instance()->LastShotInHoleDist, 2)}})));
    else if (counts("firstInHole"))
        Start(ShowFlyer(Translation::Text("mission_flyer_first_in_hole")));
}

Routine GolfMissionProgressNotifier::ShowFlyer(std::string text) {
    UIManager::Instance->Get<UIFlyerMissionFeedback>()->Setup(text);
    co_await Seconds(0.5f);
    UIFlyersRequestsManager::Instance()->RequestInGameFlyerShow<UIFlyerMissionFeedback>();
}
