#pragma once

#include <string>
#include <vector>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "protocol/Match.h"
#include "ui/screens/UIObject.h"

struct TierConfig;

/// One seat of the match that is being put together.
class UIMatchmakingInfo final : public Component {
public:
    Ref<ClipPlayer> enteringAnim;
    Ref<Text> tfNumber, tfNickname, tfSearching;
    Ref<SceneObject> PlayerFoundGo, PlayerNotYetFoundGo;
    Ref<ImageView> AvatarImage;
    Color ThePlayerColor, OtherPlayersColor;
    std::vector<Ref<Graphic>> ThePlayerColoredParts;

    void Setup(int iPos, const std::string& strName, bool hasFoundPlayer, const std::string& userId, bool bIsYou, float multiplier = 0,
               int level = 0);
    /// Null for the usual picture.
    void UpdateSprite(Sprite* sprite);
    void PlayEnterAnim();
    const std::string& UserID() const { return userId; }

private:
    std::string userId;
};

/// Stands between the request for a match and its start: fills up with those who will play, and lets the player change his mind until then.
class UIMatchmaking final : public UIPopup {
public:
    Ref<Text> TierTitleText, GamePlayModeText, tfModeDescription, FindingMatchText, PlayerJoinedNumberText;
    Ref<ImageView> TierLogo, modeIcon;
    Ref<SceneObject> RushModeIcon, StandardModeIcon, BackButton, FeeDestination, PlayersRoot, ChallengeRoot;
    Ref<Sprite> RushSprite, ClassicSprite;
    std::vector<Ref<UIMatchmakingInfo>> PlayersInfo;  // the first seat is the player's own

    // What others look after
    static inline Event<> Opened;
    enum class End { Quit, Timeout };
    static inline Event<End> Ended;  // without a match

    /// All who will play, the local player too.
    void OnPlayersReceived(const std::vector<golf::golf_player>& players);
    /// The match that was found doesn't begin: the server has taken nothing for it.
    void GiveEntryBack();
    /// The queue is left: back to where the player came from.
    void OnLeaveGameQueueReceived();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override;
    void OnWake() override;

private:
    void ShowMode();
    void ShowTier();
    void ShowSeats();
    Routine FillSeats();
    Routine GiveUpLater();
    Routine WaitForFriends();
    void ChargeEntry();
    /// Up or down by one ticket, or by the fee.
    void MoveEntry(bool back) const;
    void SeatOpponent(int seat, const golf::golf_player& player);
    /// The picture of a player, or the usual one until it comes.
    Sprite* AvatarOf(const std::string& userId);
    UIMatchmakingInfo* SeatOf(const std::string& userId) const;

    const TierConfig* tierConfig = nullptr;  // looked up anew with every showing
    enum class Entry { None, Ticket, Coins };
    Entry paid = Entry::None;
    RoutineHandle fillingSeats, waitTooMuch;
    std::vector<golf::golf_player> receivedPlayers;
};
