#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "gameplay/state/RoomsAbove.h"
#include "net/GameStatus.h"
#include "net/link/BaseCallbackHandler.h"
#include "protocol/Match.h"
#include "protocol/Message.h"

namespace {

/// A participant whom this client plays from now on.
class OnChangeOwnership final : public BaseCallbackHandler {
public:
    OnChangeOwnership() { RegisterEvent<golf::req::change_ownership>(&OnChangeOwnership::Receive); }

private:
    void Receive(const golf::req& message) {
        Match* match = Match::Instance();
        if (!match || !message.change_ownership_data) return;
        const golf::ownership_info& ball = *message.change_ownership_data;
        GolfPlayer* player = match->GetPlayerById(static_cast<std::uint32_t>(ball.match_id));
        if (!player || player == match->ThePlayer.Get() || player->IsBot()) return;

        player->EnableBotAI(ball);
        GameStatus& game = *GameStatus::Instance();
        game.IsMatchWithAllBots = game.IsMatchWithAllBots || match->AreAllBots();
        if (player->CurrentHole() && !player->HasCompletedAllHoles()) CatchUp(*player, ball.delta_time);
        match->BotTaken.Raise(ball);
    }

    /// Nobody has played it for a while.
    static void CatchUp(GolfPlayer& player, int milliseconds) {
        const GameStatus& game = *GameStatus::Instance();
        if (!game.IsMatchWithAllBots && player.IsInHoleTrigger()) {
            player.OnReachHole(player.CurrentHole());
            if (game.SelectedGameplayType == GameplayTypes::rush) player.MoveToSpawnPoint();
        }
        if (IBotAgent* bot = player.Bot(); bot && milliseconds > 0) bot->SimulateFuturePosition(milliseconds);
    }
};
CALLBACK_HANDLER(OnChangeOwnership)

}  // namespace
