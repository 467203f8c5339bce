#include "social/gifts/GolfGifts.h"

#include <algorithm>
#include <limits>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/SocialConfigurationHandler.h"
#include "config/player/ProductIdsMapper.h"
#include "core/gameevents/GolfGameEvents.h"
#include "menu/UIHeader.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/Request.h"
#include "social/friends/FriendsManager.h"
#include "ui/GameSounds.h"
#include "ui/popups/InputBlock.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/screens/UIManager.h"

REGISTER(GolfGifts) {}

namespace {

constexpr int coins = 8000;

bool IsFrom(const GiftData& gift, const std::string& userId) {
    return gift.CoreDetails.Id == userId;
}

const GiftData* Find(const std::vector<GiftData>& among, const std::string& userId) {
    const auto found = std::ranges::find_if(among, [&](const GiftData& gift) { return IsFrom(gift, userId) && gift.IsValid(); });
    return found == among.end() ? nullptr : &*found;
}

int Count(size_t number) {
    return static_cast<int>(number);
}

}  // namespace

/// Of a flow whose answers are coming in.
struct GolfGifts::Progress {
    Flow flow;
    bool isOver = false;  // what comes later counts by itself
    bool isGone = false;  // one of the gifts had been collected before
    int agreed = 0;
    uint32_t coins = 0;
};

void GolfGifts::OnWake() {
    Manager::OnWake();
    giftsCooldown = std::make_shared<GiftCooldowns>("gifts_cooldowns");
    requestsCooldown = std::make_shared<GiftCooldowns>("gift_requests_cooldowns");
    suggestions = std::make_shared<GiftSuggestions>(GiftSuggestions::Inbox{
        .canBeGifted = [this](const std::string& id) { return CanSendGiftToUser(id); },
        .isContained = [this](const std::string& id) { return GetGiftSentByUser(id) || GetGiftRequestedByUser(id); }});
    ServeRoomsBelow<IGifts>(this);
    if (FriendsManager* friends = FriendsManager::Instance()) friends->ListReceived.Once(this, &GolfGifts::OnFriendsListReceived);
}

// The inbox

std::vector<GiftData> GolfGifts::GetAllReceivedGifts() const {
    std::vector<GiftData> all = freeGifts;
    for (const GiftData& gift : gifts)
        if (gift.Amount > 0 && &gift == GetGiftSentByUser(gift.CoreDetails.Id)) all.push_back(gift);
    return all;
}

std::vector<GiftData> GolfGifts::GetAllFullfillableGiftRequests() const {
    std::vector<GiftData> all;
    for (const GiftData& request : requests)
        if (const std::string& id = request.CoreDetails.Id;
            &request == GetGiftRequestedByUser(id) && CanSendGiftToUser(id) && !GetGiftSentByUser(id))
            all.push_back(request);
    return all;
}

int GolfGifts::CountWaiting() const {
    return Count(GetAllReceivedGifts().size() + GetAllFullfillableGiftRequests().size() + GetAllFullfillableGiftSuggestedRequests().size());
}

const GiftData* GolfGifts::GetGiftSentByUser(const std::string& senderId) const {
    return Find(gifts, senderId);
}
const GiftData* GolfGifts::GetGiftRequestedByUser(const std::string& senderId) const {
    return Find(requests, senderId);
}

void GolfGifts::Forget(std::vector<GiftData>& among, const GiftData& gift) {
    const auto found =
        std::ranges::find_if(among, [&](const GiftData& one) { return IsFrom(one, gift.CoreDetails.Id) && one.Amount == gift.Amount; });
    if (found != among.end()) among.erase(found);
}

// A session

void GolfGifts::OnSessionStateReceived(const golf::session_state& state, bool isOtherUser) {
    running.Stop();
    const GiftingConfigData& config = ConfigurationHandlers::Current().SocialConfigHandler->CurrentGiftingConfigData;
    freeGifts.clear();
    gifts.clear();
    requests.clear();
    suggestions->ClearSuggestionsList();
    if (isOtherUser) {
        giftsCooldown->Clear();
        requestsCooldown->Clear();
        suggestions->OnSuccessiveLoginWithNewUser();
    }
    for (const golf::gifting_exchange& received : state.last_received_gifts) {
        if (received.other_party.OrDefault().user_id == config.FreeGiftUserId())
            freeGifts.push_back(GiftData::CreateFree(received, config.FreeGiftDisplayName));
        else
            gifts.push_back(GiftData::Create(received));
    }
    for (const golf::gifting_exchange& received : state.last_received_gift_requests) requests.push_back(GiftData::Create(received));

    const auto takeWaits = [](GiftCooldowns& cooldowns, const std::vector<golf::gifting_exchange>& sent) {
        for (const golf::gifting_exchange& one : sent) cooldowns.StartFor(std::span(&one.other_party.OrDefault().user_id, 1), one.ttl_next);
    };
    takeWaits(*giftsCooldown, state.last_sent_gifts);
    takeWaits(*requestsCooldown, state.last_sent_gift_requests);
}

void GolfGifts::OnFriendsListReceived() {
    for (std::vector<GiftData>* list : {&gifts, &requests})
        for (GiftData& one : *list)
            if (const auto known = FriendsManager::Instance()->GetFriend(one.CoreDetails.Id)) one.UpdateWithFriendData(*known);
    suggestions->StartGiftSuggestions();
    RefreshUi();
}

void GolfGifts::OnNewGiftReceived(const golf::gift_action& action) {
    const UserFriends& friends = FriendsManager::Instance()->Friends();
    if (action.type == golf::send_gift) gifts.push_back(GiftData::CreateOnNewGiftReceived(action, friends, {}));
    if (action.type == golf::send_gift_request) requests.push_back(GiftData::CreateOnNewGiftRequestReceived(action, friends));
    suggestions->TryRemoveFromSuggestionsList(action.other_party.OrDefault().user_id);
    RefreshUi();
}

// Flows

GolfGifts::Deed GolfGifts::ToFriend(golf::gift_action_type type, const std::string& userId) {
    GiftData gift;
    gift.CoreDetails.Id = userId;
    return {type, gift};
}

void GolfGifts::AcceptGift(const std::string& senderId) {
    const GiftData* gift = Find(freeGifts, senderId);
    if (!gift) gift = GetGiftSentByUser(senderId);
    if (gift) Run(Flow::AcceptGift, {{golf::consume_gift, *gift}});
}

void GolfGifts::AcceptGiftAndReturn(const std::string& senderId) {
    if (const GiftData* gift = GetGiftSentByUser(senderId))
        Run(Flow::AcceptGiftAndReturn, {ToFriend(golf::send_gift, senderId), {golf::consume_gift, *gift}});
}

void GolfGifts::AcceptGiftRequest(const std::string& senderId) {
    if (const GiftData* request = GetGiftRequestedByUser(senderId))
        Run(Flow::AcceptGiftRequest, {ToFriend(golf::send_gift, senderId), {golf::consume_gift_request, *request}});
}

void GolfGifts::AcceptGiftRequestSuggestion(const std::string& friendId) {
    if (suggestions->GetGiftRequestSuggestionByUser(friendId))
        Run(Flow::AcceptGiftRequestSuggestion, {ToFriend(golf::send_gift, friendId)});
}

void GolfGifts::SendGifts(const std::vector<std::string>& friendIds) {
    Deeds deeds;
    for (const std::string& id : friendIds) deeds.push_back(ToFriend(golf::send_gift, id));
    Run(Flow::SendGifts, deeds);
}

void GolfGifts::RequestGifts(const std::vector<std::string>& friendIds) {
    Deeds deeds;
    for (const std::string& id : friendIds) deeds.push_back(ToFriend(golf::send_gift_request, id));
    Run(Flow::RequestGifts, deeds);
}

void GolfGifts::AcceptAll() {
    const std::vector<GiftData> received = GetAllReceivedGifts(), asked = GetAllFullfillableGiftRequests();
    Deeds deeds;
    for (const GiftData& gift : received)
        if (!gift.IsFreeGift && CanSendGiftToUser(gift.CoreDetails.Id)) deeds.push_back(ToFriend(golf::send_gift, gift.CoreDetails.Id));
    for (const std::vector<GiftData>& wanting : {asked, GetAllFullfillableGiftSuggestedRequests()})
        for (const GiftData& one : wanting) deeds.push_back(ToFriend(golf::send_gift, one.CoreDetails.Id));
    for (const GiftData& one : asked) deeds.push_back({golf::consume_gift_request, one});
    for (const GiftData& one : received) deeds.push_back({golf::consume_gift, one});
    Run(Flow::AcceptAll, deeds);
}

void GolfGifts::Run(Flow flow, Deeds deeds) {
    if (!IsBusy() && !deeds.empty()) running = Start(Carry(flow, std::move(deeds)));
}

Routine GolfGifts::Carry(Flow flow, Deeds deeds) {
    const InputBlock untilItEnds = InputBlock::Hold();
    const float patience = ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("giftsServerMessagesTimeoutSeconds", 5);
    GolfGiftActionGameEvent::OnGiftActionBegin(Count(GetAllReceivedGifts().size()), Count(GetAllFullfillableGiftRequests().size()),
                                               Count(GetAllFullfillableGiftSuggestedRequests().size()));

    const auto progress = std::make_shared<Progress>(Progress{flow});
    std::vector<Question> questions;
    for (const Deed& deed : deeds) questions.push_back(Ask(deed, progress));
    const auto isWaiting = [&](double seconds) {
        return std::ranges::any_of(questions, [&](const Question& one) { return one.IsAwaited(seconds); });
    };
    while (isWaiting(patience)) co_await NextFrame();

    progress->isOver = true;
    const bool isServerSilent = isWaiting(std::numeric_limits<double>::max());
    End(*progress, progress->agreed == Count(deeds.size()));
    GolfNetworkManager* network = GolfNetworkManager::Instance();
    if (isServerSilent && network) network->RebootConnectionFromServer();  // a new session knows what was given
}

Question GolfGifts::Ask(const Deed& deed, const std::shared_ptr<Progress>& progress) {
    golf::gift_action action;
    action.type = deed.type;
    action.amount = deed.gift.Amount;
    action.other_party =
        golf::gifting_exchange_party{.user_id = deed.gift.CoreDetails.Id, .display_name = deed.gift.CoreDetails.DisplayName};
    using req = golf::req;
    return Question::Ask<req::gift_action_response>(golf::Message<req::gift_action_request>(std::move(action)), this,
                                                    [this, deed, progress](const auto& answer) {
                                                        if (const auto* told = answer.Told()) Take(deed, *progress, told->status);
                                                    });
}

void GolfGifts::Take(const Deed& deed, Progress& progress, golf::gift_action_result::status_type status) {
    using Result = golf::gift_action_result;
    if (status == Result::internal_error) return;
    const std::string& id = deed.gift.CoreDetails.Id;
    const bool isAgreed = status == Result::success;
    progress.agreed += isAgreed;
    switch (deed.type) {
        case golf::send_gift:
            giftsCooldown->Start(std::span(&id, 1));
            if (!isAgreed) return;
            GolfGiftActionGameEvent::OnSendingGifts(1);
            if (suggestions->GetGiftRequestSuggestionByUser(id)) GolfGiftActionGameEvent::OnSendingSuggestedGifts(1);
            return suggestions->OnGiftSent(id);
        case golf::send_gift_request:
            requestsCooldown->Start(std::span(&id, 1));
            if (isAgreed) GolfGiftActionGameEvent::OnRequestingGifts(1);
            return;
        case golf::consume_gift_request:
            Forget(requests, deed.gift);
            if (isAgreed) GolfGiftActionGameEvent::OnAcceptingRequests(1);
            return;
        case golf::consume_gift:
            Forget(deed.gift.IsFreeGift ? freeGifts : gifts, deed.gift);
            progress.isGone |= !isAgreed;
            if (isAgreed) TakeCoins(deed.gift, progress);
            return;
    }
}

void GolfGifts::TakeCoins(const GiftData& gift, Progress& progress) {
    GolfGiftActionGameEvent::OnAcceptingGift(gift.IsFreeGift, gift.Amount);
    if (progress.flow == Flow::AcceptGift && !gift.IsFreeGift) giftsCooldown->Start(std::span(&gift.CoreDetails.Id, 1));
    if (progress.isOver)
        Earning(coins, static_cast<int>(gift.Amount)).Credit();
    else
        progress.coins += gift.Amount;
}

void GolfGifts::End(const Progress& progress, bool success) {
    if (success) GameSounds::Play("sent_gift");
    Outcome outcome{progress.flow, success, std::make_shared<Earning>(coins, static_cast<int>(progress.coins))};
    OnGiftFlowEnd.Raise(outcome);
    if (outcome.earned.use_count() == 1 && outcome.earned->Credit()) UIManager::Instance->Get<UIHeader>()->UpdateCurrency();
    if (progress.isGone) {
        UIFeedbackMessage::Say("gifting_already_collected_message");
    }
    RefreshUi();
    GolfGiftActionGameEvent::OnGiftActionEnd();
}
