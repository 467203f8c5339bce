#include "matchview/matchmaking/UIMatchmaking.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/FeatureSwitches.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "content/PackPictures.h"
#include "core/text/Translation.h"
#include "core/utils/ListExtensions.h"
#include "gameplay/match/Match.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "menu/UIHeader.h"
#include "menu/doors/CollectionFrame.h"
#include "menu/doors/FriendRooms.h"
#include "net/GameStatus.h"
#include "presentation/audio/GameAudioManager.h"
#include "ui/GameSounds.h"
#include "ui/popups/UIFeedbackButtonsPopup.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIMatchmakingInfo) {
    FIELDS(enteringAnim, tfNumber, tfNickname, tfSearching, PlayerFoundGo, PlayerNotYetFoundGo, AvatarImage, ThePlayerColor,
           OtherPlayersColor, ThePlayerColoredParts);
}

REGISTER(UIMatchmaking, UIPopup) {
    FIELDS(TierTitleText, GamePlayModeText, tfModeDescription, FindingMatchText, PlayerJoinedNumberText, TierLogo, modeIcon, RushModeIcon,
           StandardModeIcon, BackButton, FeeDestination, PlayersRoot, ChallengeRoot, RushSprite, ClassicSprite, PlayersInfo);
    METHODS(OnBackButton);
}

// One seat

void UIMatchmakingInfo::Setup(int iPos, const std::string& strName, bool hasFoundPlayer, const std::string& user, bool bIsYou,
                              float multiplier, int level) {
    userId = user;
    if (tfNumber) tfNumber->SetText(std::to_string(iPos + 1));
    UpdateSprite(nullptr);
    PlayerFoundGo->SetActive(hasFoundPlayer);
    PlayerNotYetFoundGo->SetActive(!hasFoundPlayer);
    (hasFoundPlayer ? tfNickname : tfSearching)->SetText(strName);
    if (!hasFoundPlayer) return;
    for (const Ref<Graphic>& part : ThePlayerColoredParts) part->SetColor(bIsYou ? ThePlayerColor : OtherPlayersColor);
    if (auto* frame = Object().GetInChildren<ICollectionFrame>(true)) frame->SetupWithMultiplier(multiplier, level, bIsYou);
}

void UIMatchmakingInfo::UpdateSprite(Sprite* sprite) {
    AvatarImage->SetSprite(sprite ? sprite : UserAvatar::DefaultSprite());
}

void UIMatchmakingInfo::PlayEnterAnim() {
    if (enteringAnim) enteringAnim->Restart();
}

// Opening

void UIMatchmaking::OnWake() {
    UIPopup::OnWake();
    BaseOffset = OffsetType::Panel;
}

void UIMatchmaking::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    UIManager& screens = *UIManager::Instance;
    UIHeader& header = *screens.Show<UIHeader>();
    header.SetupLayout(UIHeader::Layout::ShowPageName);
    header.EnableCurrencyButtons(false);
    screens.Hide<UIFeedbackButtonsPopup>();
    if (FeeDestination) FeeDestination->SetActive(false);
    Opened.Raise();

    ShowMode();
    ShowTier();
    receivedPlayers.clear();
    paid = Entry::None;
    BackButton->SetActive(true);
    const IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    const bool isWithFriends = rooms && rooms->HasRoom();
    PlayersRoot->SetActive(!isWithFriends);
    ChallengeRoot->SetActive(isWithFriends);
    if (PlayerJoinedNumberText) PlayerJoinedNumberText->Object().SetActive(!isWithFriends);
    if (isWithFriends) {
        FindingMatchText->SetKey("matchmaking_find_friends");
        BackButton->SetActive(false);
        fillingSeats = Start(WaitForFriends());
    } else {
        if (Match* match = Match::Instance()) match->LastMatchRoomId.clear();
        ShowSeats();
        fillingSeats = Start(FillSeats());
        waitTooMuch = Start(GiveUpLater());
    }
    AppStateManager::Change(StateManager::State::Matchmaking_Page);
}

void UIMatchmaking::ShowMode() {
    const bool isRush = GameStatus::Instance()->SelectedGameplayType == GameplayTypes::rush;
    const std::string title = isRush ? "game_mode_title_rush" : "game_mode_title_standard";
    if (RushModeIcon) RushModeIcon->SetActive(isRush);
    if (StandardModeIcon) StandardModeIcon->SetActive(!isRush);
    if (GamePlayModeText) GamePlayModeText->SetKey(title);
    if (modeIcon) modeIcon->SetSprite((isRush ? RushSprite : ClassicSprite).Get());
    if (tfModeDescription) tfModeDescription->SetKey(isRush ? "tier_info_rush_description" : "tier_info_standard_description");
    const bool hasTitle = isRush || RushGameplayTypeConfig::IsRushEnabled();
    UIManager::Instance->Get<UIHeader>()->SetPageDescriptionText(hasTitle ? Translation::Text(title) : "");
}

void UIMatchmaking::ShowTier() {
    const Match* match = Match::Instance();
    tierConfig = match ? ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(match->CurrentSelectedTierId) : nullptr;
    if (!tierConfig) return;
    TierTitleText->SetKey(tierConfig->DisplayName + "_title");
    Sprite* logo = tierConfig->PackageName.empty() ? Sprite::Find(tierConfig->InternalTierLogoSpriteName)
                                                   : PackPictures::TierLogo(tierConfig->PackageName);
    TierLogo->Object().SetActive(logo != nullptr);
    TierLogo->SetSprite(logo);
}

void UIMatchmaking::ShowSeats() {
    const PlayerData& player = *PlayerData::Instance();
    for (size_t i = 0; i < PlayersInfo.size(); i++) {
        UIMatchmakingInfo& seat = *PlayersInfo[i];
        const int place = static_cast<int>(i);
        if (place == 0) {
            seat.Setup(place, player.CoreDetails->DisplayName, true, player.Id(), true);
            seat.UpdateSprite(player.AvatarSprite());
        } else {
            seat.Setup(place, Translation::Text("matchmaking_searching"), false, {}, false);
        }
        seat.Object().SetActive(false);
    }
}

// The others come

Routine UIMatchmaking::FillSeats() {
    for (size_t i = 0; i < PlayersInfo.size(); i++) {
        PlayersInfo[i]->Object().SetActive(true);
        PlayersInfo[i]->PlayEnterAnim();
        co_await NextFrame();
    }
    while (receivedPlayers.empty()) co_await NextFrame();

    BackButton->SetActive(false);
    ChargeEntry();
    size_t seat = 1;
    for (size_t i = 0; i < receivedPlayers.size() && seat < PlayersInfo.size(); i++) {
        if (receivedPlayers[i].user_id == PlayerData::Instance()->Id()) continue;
        SeatOpponent(static_cast<int>(seat++), receivedPlayers[i]);
        co_await NextFrame();
    }
}

/// The server takes the same when the match begins.
void UIMatchmaking::ChargeEntry() {
    if (!tierConfig) return;
    paid = PlayerData::Instance()->UserProducts->GetFreeTicketsAmount(tierConfig->FreeTicketId) > 0 ? Entry::Ticket : Entry::Coins;
    MoveEntry(false);
}

void UIMatchmaking::GiveEntryBack() {
    if (tierConfig && paid != Entry::None) MoveEntry(true);
    paid = Entry::None;
}

void UIMatchmaking::MoveEntry(bool back) const {
    const PlayerData& player = *PlayerData::Instance();
    if (paid == Entry::Coins) return player.CurrenciesData->SpendSoftCurrency(back ? -tierConfig->GetFee() : tierConfig->GetFee(), !back);
    const int ticket = tierConfig->FreeTicketId, left = player.UserProducts->GetFreeTicketsAmount(ticket) + (back ? 1 : -1);
    player.UserProducts->UpdateProduct(ticket, golf::user_info_update::product, static_cast<uint64_t>(left), false);
}

void UIMatchmaking::SeatOpponent(int place, const golf::golf_player& player) {
    UIMatchmakingInfo& seat = *PlayersInfo[static_cast<size_t>(place)];
    seat.Setup(place, CoreUserDetails::BuildDisplayName(player.display_name), true, player.user_id, false,
               static_cast<float>(player.collections_multiplier), player.level);
    seat.UpdateSprite(AvatarOf(player.user_id));
    const GameAudioManager* sounds = GameAudioManager::Instance.Get();
    if (sounds && !sounds->IsPlayingSound("opponent_counter")) GameSounds::Play("opponent_counter");
}

void UIMatchmaking::OnPlayersReceived(const std::vector<golf::golf_player>& players) {
    waitTooMuch.Stop();
    if (players.empty()) return;
    std::vector<golf::golf_player> shuffled = players;
    ListExtensions::Shuffle(shuffled, static_cast<int>(players.back().id));
    receivedPlayers = std::move(shuffled);
    for (const golf::golf_player& player : receivedPlayers) AvatarOf(player.user_id);
}

Sprite* UIMatchmaking::AvatarOf(const std::string& userId) {
    const auto take = [self = Ref<UIMatchmaking>(this), userId](Sprite* picture) {
        if (UIMatchmakingInfo* seat = self ? self->SeatOf(userId) : nullptr) seat->UpdateSprite(picture);
    };
    return UserAvatar::GetOrRequestUserAvatar(
               userId, [take](Sprite* received, const std::string&) { take(received); }, [take](const std::string&) { take(nullptr); },
               UserAvatar::SizeTier::Small)
        .sprite;
}

UIMatchmakingInfo* UIMatchmaking::SeatOf(const std::string& userId) const {
    const auto seat = std::ranges::find_if(PlayersInfo, [&](const auto& info) { return info->UserID() == userId; });
    return seat == PlayersInfo.end() || userId.empty() ? nullptr : seat->Get();
}

// Leaving without a match

Routine UIMatchmaking::GiveUpLater() {
    constexpr float longestWait = 20;  // seconds
    co_await Seconds(longestWait);
    UIFeedbackMessage::Say("feedback_no_opponents_available");
    Ended.Raise(End::Timeout);
    OnLeaveGameQueueReceived();
}

Routine UIMatchmaking::WaitForFriends() {
    constexpr float longestWait = 20;  // seconds
    co_await Seconds(longestWait);
    const IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    if (!rooms || !rooms->HasRoom())
        UIManager::Instance->Show("UIMain");
    else if (!rooms->IsMatchPlaying())
        UIManager::Instance->Show("UIRoomPage");
    UIManager::Instance->Hide(*this);
}

void UIMatchmaking::OnBackButton() {
    if (!BackButton->IsActiveSelf()) return;
    BackButton->SetActive(false);
    TierChoice::isRematch = false;
    fillingSeats.Stop();  // players who come now are too late: the server takes no entry for them
    OnLeaveGameQueue::Send();
}

void UIMatchmaking::OnLeaveGameQueueReceived() {
    if (!IsShown()) return;
    waitTooMuch.Stop();
    Ended.Raise(End::Quit);
    UIManager& screens = *UIManager::Instance;
    screens.Hide(*this);
    const bool isFirstMatch = GameStatus::Instance()->IsInTutorial() && PlayerData::Instance()->ActivityDetails->GamesPlayed == 0;
    if (isFirstMatch || !tierConfig) {
        screens.Show("UIMain");
        return;
    }
    TierChoice::ForceToTierId = tierConfig->ID;
    screens.Show("UITiersPage");
}

void UIMatchmaking::InvokeHideEnd() {
    waitTooMuch.Stop();
    fillingSeats.Stop();
    UIHeader& header = *UIManager::Instance->Get<UIHeader>();
    header.EnableCurrencyButtons(true);
    if (UIManager::Instance->FindShown("UIRoomPage")) UIManager::Instance->Hide<UIHeader>();
    UIPopup::InvokeHideEnd();
}
