#include "matchview/matchmaking/Matchmaking.h"

#include "config/FeatureSwitches.h"
#include "config/player/PlayerData.h"
#include "customization/equipment/CustomizationDataHolder.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "menu/doors/CollectionFrames.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Match.h"
#include "protocol/Message.h"
#include "ui/popups/UIFeedbackPopup.h"
#include "ui/screens/UIManager.h"

CALLBACK_HANDLER(OnEnterGameQueue)
CALLBACK_HANDLER(OnLeaveGameQueue)
CALLBACK_HANDLER(OnRequestMatch)

// Into the queue

OnEnterGameQueue::OnEnterGameQueue() {
    RegisterEvent<golf::req::enter_game_queue_response>(&OnEnterGameQueue::Received);
}

/// The player as opponents will see it.
static golf::golf_player LocalPlayer() {
    const PlayerData& player = *PlayerData::Instance();
    golf::golf_player result;
    result.display_name = player.CoreDetails->DisplayName;
    result.level = player.ActivityDetails->Level();
    if (const ICollectionFrames* collections = RoomAbove<ICollectionFrames>())
        result.collections_multiplier = collections->OfPlayer().bonus.value_or(0);
    result.ball_color = -1;
    result.equipped_items = CustomizationDataHolder::AsMessage();
    return result;
}

void OnEnterGameQueue::Send(int tierId) {
    GameStatus& game = *GameStatus::Instance();
    golf::enter_game_queue_request request;
    request.tier_id = tierId;
    request.use_cash_conversion = true;
    request.game_type = golf::enter_game_queue_request::normal;
    request.player_customization = LocalPlayer();
    request.with_shootout = game.SelectedGameplayType == GameplayTypes::standard &&
                            ShootoutGameplayTypeConfig::ConfigStandard() == ShootoutGameplayTypeConfig::Shootout;

    GolfNetworkManager::Send(golf::Message<golf::req::enter_game_queue_request>(std::move(request)));
    game.IsMatchWithAllBots = false;
}

void OnEnterGameQueue::Received(const golf::enter_game_queue_result& answer) {
    if (answer.result != golf::enter_game_queue_result::insufficent_funds) return;
    UIManager& screens = *UIManager::Instance;
    screens.Hide<UIMatchmaking>();
    screens.Show("UIMain");
    screens.Show<UIFeedbackPopup>()->Setup("feedback_error", "feedback_insufficient_funds", "menu_continue", {}, true);
}

// Out of it

OnLeaveGameQueue::OnLeaveGameQueue() {
    RegisterEvent<golf::req::leave_game_queue>(&OnLeaveGameQueue::Received);
}

void OnLeaveGameQueue::Send() {
    GolfNetworkManager::Send(golf::Message(golf::req::leave_game_queue));
}

/// Whatever the answer is, the player isn't in the queue any more.
void OnLeaveGameQueue::Received(const golf::req&) {
    UIManager::Instance->Get<UIMatchmaking>()->OnLeaveGameQueueReceived();
    GameStatus::Instance()->LeaveMatchmaking();
}

// A match with one other player

OnRequestMatch::OnRequestMatch() {
    RegisterEvent<golf::req::match_request_declined>(&OnRequestMatch::Declined);
}

void OnRequestMatch::Send(const std::string& opponentId, int tierId) {
    GolfNetworkManager::Send(golf::Message<golf::req::request_match>({.opponent_id = opponentId, .tier_id = tierId}));
}

void OnRequestMatch::Declined(const golf::req&) {
    GameStatus::Instance()->LeaveMatchmaking();
    UIManager::Instance->HideAll<UIPage>();
    UIManager::Instance->Show("UIMain");
}
