#include "flow/FlowSession.h"

#include "flow/tutorial/FirstGameplayTutorial.h"
#include "flow/tutorial/TimedBoxTutorial.h"
#include "flow/tutorial/TutorialManager.h"
#include "flow/whatsnew/WhatsNewManager.h"
#include "gameplay/course/StageManager.h"
#include "protocol/Player.h"
#include "protocol/Request.h"

void FlowSession::UnloadCourse() {
    if (StageManager* stage = StageManager::Instance()) stage->Unload();
}

void FlowSession::StartTutorials(const golf::session_state& state) {
    const golf::tutorial_shown& place = state.tutorial_data.OrDefault();
    if (TutorialManager* tutorial = TutorialManager::Instance()) tutorial->SessionStart(place.index, place.completed_states);
}

void FlowSession::StartWhatsNew() {
    if (WhatsNewManager* news = WhatsNewManager::Instance()) news->OnSessionState();
}

bool FlowSession::IsInTutorial() {
    return TutorialManager::Instance() && TutorialManager::Instance()->IsInTutorial();
}

/// Also between a broken link and the next session, which begins it anew.
bool FlowSession::IsInFirstTutorial() {
    const TutorialManager* tutorial = TutorialManager::Instance();
    if (!tutorial || !tutorial->IsInTutorial()) return false;
    const bool comesAgain = tutorial->GetTutorialStateId() < 0 && !tutorial->GetStateDone<FirstGameplayTutorial>();
    return tutorial->IsInState<FirstGameplayTutorial>() || comesAgain;
}

bool FlowSession::AreFirstTutorialsDone() {
    const TutorialManager* tutorial = TutorialManager::Instance();
    return !tutorial || (tutorial->GetStateDone<MatchWithBotFirstGameplay>() && tutorial->GetStateDone<TimedBoxTutorial>());
}

void FlowSession::OnMatchFinished() {
    MatchWithBotFirstGameplay::OnMatchFinished();
}
