// Claims and skipped ranks: what the player asks for, and what he sees of the answer.
#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/SeasonConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "menu/UIPopupPriorityManager.h"
#include "protocol/Message.h"
#include "protocol/SeasonPass.h"
#include "rewards/Delivery.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/cards/UIOpenBoxPage.h"
#include "rewards/prizes/UIGenericPrizePopup.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "seasons/pass/SeasonManager.h"
#include "seasons/pass/UISeasonCongratulationsPopup.h"
#include "seasons/pass/UISeasonMenu.h"
#include "seasons/pass/UISeasonPassPopup.h"
#include "ui/popups/InputBlock.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/popups/WaitSign.h"
#include "ui/screens/UIManager.h"

using Change = golf::user_info_update;
using Given = golf::claim_season_pass_prize_response;

namespace {

void ShowMoney(const Prizes& money) {
    if (money.empty()) return;
    auto& popup = *UIManager::Instance->Get<UIGenericPrizePopup>();
    popup.Setup({.titleKey = "battle_pass_congratulations", .item = money.front()});
    UIManager::Instance->Show(popup);
    popup.SetupTexts("battle_pass_prize_acquisition_descr");
    popup.SetStartCollectCallback([](UIObject& screen) { UIManager::Instance->Get<UISeasonMenu>()->OnClaimPrizeStartCollect(screen); });
}

void OpenBox(int box, Prizes contents, bool hasVideoCard) {
    UISeasonMenu::SaveScrollPosition();
    BoxesManager& boxes = *BoxesManager::Instance();
    boxes.OpenBox(BoxesManager::GetCategoryFromInt(box), BoxOpening::Season, false);
    boxes.OnProgressiveChestResponse(std::move(contents), hasVideoCard);
}

void ShowThings(Prizes things, const char* title = "battle_pass_congratulations",
                const char* description = "battle_pass_prize_acquisition_descr") {
    auto& popup = *UIManager::Instance->Show<UIMultiplePrizePopup>();
    popup.Setup(std::move(things), {}, true);
    popup.SetItemCollectAnimEnabled(true);
    popup.SetAdditiveDelayBeforeClosePopup(1);
    popup.SetupTexts(title, description, "menu_collect");
}

void ShowBadge() {
    PlayerData::Instance()->ActivityDetails->RefreshUserBadges();
    UIManager::Instance->Show<UISeasonCongratulationsPopup>();
}

/// What the ball can wear it does at once.
Prizes TakePrizes(const Delivery& delivery, const Given& given) {
    Prizes prizes = delivery.Take(given.prizes);
    for (const auto& prize : prizes)
        if (ProductIdsMapper::ProductIsForBall(prize->id)) PlayerCustomizationDataManager::Instance()->EquipBallItem(prize->id);
    return prizes;
}

void ShowPrize(const Delivery& delivery, const Given& given, bool isPlayerElsewhere) {
    Prizes prizes = TakePrizes(delivery, given), contents = delivery.Take(given.items_won);
    if (isPlayerElsewhere || given.prizes.empty()) {
        Delivery::CreditAll(prizes);
        return Delivery::CreditAll(contents);
    }
    const Change& first = given.prizes.front();
    switch (first.type) {
        case Change::coins:
        case Change::cash: return ShowMoney(prizes);
        case Change::chest:
        case Change::timed_chest: return OpenBox(first.product_id, std::move(contents), given.video_card_available);
        case Change::product: return ShowThings(std::move(prizes));
        case Change::badge: return ShowBadge();
        default: return;
    }
}

/// Several prizes of one kind are one. A session that began in between has counted what came before.
void Merge(Prizes& all, Prizes more) {
    for (std::shared_ptr<BoxItem>& prize : more) {
        const auto same = std::ranges::find(all, prize->id, &BoxItem::id);
        if (same == all.end()) {
            all.push_back(std::move(prize));
            continue;
        }
        (*same)->quantity += prize->quantity;
        const auto due = [](const Earning& earning) { return earning.IsOpen() ? earning.Amount() : 0; };
        (*same)->earning = Earning(prize->id, due((*same)->earning) + due(prize->earning));
    }
}

}  // namespace

// The player waits

void SeasonManager::HoldInput(const Question& question) {
    if (question.IsAwaited()) holding = Start(WaitFor(question));
}

Routine SeasonManager::WaitFor(Question question) {
    const InputBlock untilTheAnswer = InputBlock::Hold();
    WaitSign::Show();
    while (question.IsAwaited()) co_await NextFrame();
}

// Prizes

Question SeasonManager::ClaimPrizeRequest(const ClaimedPrize& prize, std::function<void(const ClaimAnswer&)> heard) {
    using req = golf::req;
    const golf::season_pass_prize wanted{
        .type = prize.prizeType == PrizeType::FREE ? golf::season_pass_prize::free : golf::season_pass_prize::premium,
        .rank = static_cast<std::uint32_t>(prize.rank),
        .position = 1};
    return Question::Ask<req::claim_season_pass_prize_response>(
        golf::Message<req::claim_season_pass_prize_request>({wanted}), this, [=, this, season = seasonId](const ClaimAnswer& answer) {
            const bool isGiven = answer.Success();
            if (isGiven && season == seasonId && !IsPrizeAlreadyClaimed(prize.rank, prize.prizeType)) claimedPrizes.push_back(prize);
            heard(answer);
            if (isGiven) OnSeasonPrizeClaimed.Raise(prize);
        });
}

void SeasonManager::SendClaimPrizeRequest(int itemRank, PrizeType type) {
    claiming = ClaimPrizeRequest({itemRank, type}, [=, this](const ClaimAnswer& answer) {
        holding.Stop();
        const Given* given = answer.Success();
        if (given)
            ShowPrize(Delivery(*answer), *given, answer.wasInterrupted);
        else if (answer && !IsPrizeAlreadyClaimed(itemRank, type))  // a late answer to an earlier tap may have brought it
            UIFeedbackMessage::Say("feedback_error");
        if (given && !isPremium && !answer.wasInterrupted) Start(OfferPassAfterClaim(itemRank));
    });
    HoldInput(claiming);
}

void SeasonManager::ClaimAllPrizes() {
    std::vector<ClaimedPrize> wanted;
    for (int rank = 0; rank < Rank(); rank++)
        for (PrizeType type : {PrizeType::FREE, PrizeType::PREMIUM1}) {
            const SeasonProgressionConfigData* row = RankRow(rank);
            const int product = !row ? 0 : type == PrizeType::FREE ? row->freePrizeId : row->premiumPrizeId;
            if (product > 0 && IsPrizeClaimable(rank, type)) wanted.push_back({rank, type});
        }
    if (wanted.empty()) return;

    struct Haul {
        Prizes prizes;
        size_t missing = 0;
        bool hasBadge = false;
    };
    const auto haul = std::make_shared<Haul>();
    haul->missing = wanted.size();
    for (const ClaimedPrize& prize : wanted)
        claiming = ClaimPrizeRequest(prize, [=, this](const ClaimAnswer& answer) {
            if (const Given* given = answer.Success()) {
                const Delivery delivery(*answer);
                Merge(haul->prizes, TakePrizes(delivery, *given));
                Merge(haul->prizes, delivery.Take(given->items_won));
                haul->hasBadge |= !given->prizes.empty() && given->prizes.front().type == Change::badge;
            }
            if (--haul->missing > 0) return;
            holding.Stop();
            if (answer.wasInterrupted) return Delivery::CreditAll(haul->prizes);
            if (!haul->prizes.empty())
                ShowThings(std::move(haul->prizes));
            else if (!haul->hasBadge)
                UIFeedbackMessage::Say("feedback_error");
            if (haul->hasBadge) ShowBadge();
        });
    HoldInput(claiming);
}

void SeasonManager::KeepUncollectedPrizes(const Prizes& prizes) {
    Merge(*uncollected, prizes);
    UIPopupPriorityManager::GetOrCreate(true)->TurnOf(AutomaticPopup::SeasonPrizes).Once(this, &SeasonManager::ShowUncollectedPrizes);
}

void SeasonManager::ShowUncollectedPrizes() {
    if (!uncollected->empty()) ShowThings(std::exchange(*uncollected, {}), "season_uncollected_title", "season_uncollected_descr");
}

static bool IsPrizeShown() {
    const UIManager& screens = *UIManager::Instance;
    return screens.IsActiveInScene<UIOpenBoxPage>() || screens.IsActiveInScene<UIGenericPrizePopup>() ||
           screens.IsActiveInScene<UIMultiplePrizePopup>() || screens.IsActiveInScene<UISeasonCongratulationsPopup>();
}

/// Some ranks are a good moment to tell what the pass would have brought.
Routine SeasonManager::OfferPassAfterClaim(int rank) {
    const SeasonConfigData* season = Config();
    if (!season) co_return;
    const auto trigger = std::ranges::find(season->IncentivePassTriggers, rank);
    if (trigger == season->IncentivePassTriggers.end()) co_return;
    const auto index = static_cast<size_t>(trigger - season->IncentivePassTriggers.begin());
    const std::string text = index < season->IncentivePassTags.size() ? season->IncentivePassTags[index] : season->DescriptionTag;
    co_await EndOfFrame();
    while (IsPrizeShown()) co_await NextFrame();
    if (UIManager::Instance->IsActiveInScene<UISeasonMenu>()) UISeasonPassPopup::OfferWithPrizes(text);
}

// Ranks

void SeasonManager::SendSkipRankRequest() {
    const SeasonProgressionConfigData* row = RankRow(Rank());
    if (!row) return;
    using req = golf::req;
    skipping =
        Question::Ask<req::season_skip_rank>(golf::Message(req::season_skip_rank), this, [this, cost = row->SkipCost](const auto& answer) {
            holding.Stop();
            const auto* skipped = answer.Success();
            if (!skipped) {
                if (answer) UIFeedbackMessage::Say("feedback_error");
                return;
            }
            OnRankSkipped.Raise();  // the header comes, so that the player sees what he pays
            PlayerData::Instance()->CurrenciesData->SpendHardCurrency(cost, true);
            OnSeasonPoints(static_cast<int>(skipped->season_points) - ActualProgressionData.points);
        });
    HoldInput(skipping);
}
