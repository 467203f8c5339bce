// Somebody's evenings with the game: he opens it, takes what waits for him, plays his matches, makes his clubs better, and comes back the
// next day. All of it with a finger, against the practice server, whose calendar moves on.
//
// Weeks are played for whoever changes prices or prizes, and tell a line a day:
//     WEEKS=26 journeys --gtest_filter=*WeeksJourney*newcomer
#include <cstdlib>

#include "config/GeneralValues.h"
#include "config/TerrainType.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "flow/tutorial/TutorialManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "journeys/Visitor.h"
#include "luckyshot/LuckyShotManager.h"
#include "net/GameStatus.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/missions/GolfMissionsManager.h"
#include "progression/missions/UIMissionItem.h"
#include "promotions/GolfPromoManager.h"
#include "rewards/boxes/BoxesManager.h"
#include "seasons/leaderboards/LeaderboardsManager.h"
#include "seasons/pass/UISeasonMenu.h"
#include "seasons/pass/UISeasonScrollerPrizeRow.h"
#include "server/Client.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "shop/dailydeals/UIDailyDealsOfferItem.h"
#include "shop/deals/DealsManager.h"
#include "shop/deals/UIShopDealItem.h"
#include "shop/freerewards/FreeCoinsDataHandler.h"
#include "shop/freerewards/UIFreeCoinsPopup.h"
#include "shop/freerewards/UIShopFreeCoins.h"
#include "shop/piggybank/GolfPiggyBankManager.h"
#include "shop/screen/UIShopPopup.h"
#include "tiers/UITierItem.h"
#include "tiers/UITiersPage.h"
#include "ui/screens/UIManager.h"
#include "weeks/DayBook.h"

namespace {

// In seconds, like the server's clock they are added to.
constexpr double hour = 60 * 60, day = 24 * hour;

// Being set is enough to switch to the long run, whatever the value. The value itself is read
// later as a number of days, not of weeks: 26 gives 26 evenings.
bool AreWeeks() {
    return std::getenv("WEEKS") != nullptr;
}

// A test in which one person out of People lives through a row of evenings. The test body counts
// the days and calls LiveOn for each; LiveOn goes back and forth between LookAround, which does
// the chores on the main screen, and PlayMatch. Both act through the taps and waits of Visitor,
// decide by what the game's managers say or by what OnServer looks up, and note the outcome in the
// day book, on which the test finally judges.
class WeeksJourney : public testing::TestWithParam<int>, protected Visitor {
protected:
    /// The newcomer is one: his first evening begins with the tutorial.
    WeeksJourney() : Visitor(IsNewcomer() ? Journey::Player::New : Journey::Player::Known) {
        // A middling start, from which LearnFrom moves on after each match: 3 means 6 for aside
        // and 0.18 for power.
        HoldClubAs(3);
        journey.Server().Run([&] { journey.Server().givesDailyBonus = true; });
    }

    /// One evening. What goes wrong in it is told, and the game started anew, as players do.
    void LiveOn(int matches) {
        // Brings the clock to six in the evening of this day, whatever the last evening took. On
        // day 1, with the last evening ended at 66000 s, he stays away 86400 + 64800 - 66000 =
        // 85200 s.
        journey.StayAway((today * day + 18 * hour) - lived);
        StartGame();
        // The tutorial holds a match of its own, which LearnToPlay writes into the book, so one
        // fewer is left to play.
        if (today == 0 && IsNewcomer()) {
            LearnToPlay();
            matches--;
        }
        // Runs down to 0 inclusive, so there is one look around more than there are matches, and
        // the prizes of the last match are still collected. With 2 matches: look, play, look,
        // play, look. The count falls only after LookAround has succeeded, so a fault there costs
        // no match, while one during the match does. PlayMatch returning false ends the evening.
        for (int left = matches; left >= 0 && faults < mostFaults;) try {
                LookAround();
                if (left-- > 0 && !PlayMatch()) break;
            } catch (const std::exception& fault) {
                // Counted over the whole run, not by evening: at mostFaults both this loop and the
                // loop over the days stop.
                faults++;
                ADD_FAILURE() << habits.name << ", day " << today + 1 << ": " << fault.what() << " [" << Situation() << "]";
                // The picture has to come before EndGame, while the screen on which it went wrong
                // is still there. Day and fault number in its name keep pictures from overwriting
                // each other.
                journey.TakePicture(std::string("weeks_") + habits.name + "_" + std::to_string(today + 1) + "_" + std::to_string(faults));
                journey.EndGame();
                // This stands outside the try block, so an exception from here isn't caught in
                // LiveOn and ends the test.
                StartGame();
            }
        journey.ExpectWhatTheServerKnows();
        // Remembers when the evening ended, for the next StayAway to subtract.
        journey.Server().Run([&] { lived = journey.Server().Now(); });
        journey.EndGame();
    }

    static GameStatus& Game() { return *GameStatus::Instance(); }
    /// What the server knows, worked out there.
    template <typename Look>
    auto OnServer(const Look& look) {
        // The id is read here, before the work is handed to the server. The result is filled in
        // through a reference and then returned, so what a look returns must be default
        // constructible and assignable. The player has to be known to the server, as what Find
        // gives is used unchecked.
        const std::string id = PlayerData::Instance()->Id();
        std::invoke_result_t<Look, PracticeServer&, const Player&> seen;
        journey.Server().Run([&] { seen = look(journey.Server(), journey.Server().Find(id)->player); });
        return seen;
    }
    void StartGame() {
        journey.StartGame();
        // A newcomer never sees the main screen at first, so the tutorial counts as having arrived
        // too.
        const auto isThere = [&] {
            return journey.IsSignedIn() && (IsUp("UIMain") || Game().CurrentGameState() == GameStateTypes::PlayingTutorial);
        };
        Expect(journey.Until(isThere, 60), "the game doesn't start");
        // Offers and the season's pack come after the main screen. An inactive season has no pack
        // to wait for. Unlike the wait above, this one isn't checked: after 20 seconds he goes on
        // without them.
        const auto hasPacks = [] {
            const SeasonManager& season = *SeasonManager::Instance();
            return GolfPromoManager::Instance()->AreLoaded() && (season.State == SeasonState::INACTIVE || season.GetBundleData());
        };
        journey.Until(hasPacks, 20);  // they take real time
        journey.Pass(2);
    }
    // Static, and so usable in the constructor's initializer list, where the kind of player is
    // chosen before habits and the other members exist.
    static bool IsNewcomer() { return People[GetParam()].name == std::string("newcomer"); }
    /// Does what he is told: a practice hole, a match, a box.
    void LearnToPlay() {
        const double end = RealTime::Now() + 600;
        // Empty until a match has reached its reward, which tells a lost match from none at all.
        std::optional<bool> isPaid;
        while (TutorialManager::Instance()->IsInTutorial() || !IsUp("UIMain")) {
            Expect(RealTime::Now() < end, "the tutorial doesn't end");
            // The condition is never true, so this simply plays for a second. Then the loop looks
            // again at what the tutorial wants from him.
            golfer.PlayUntil([] { return false; }, 1);
            // Must be noted inside the loop, as the game leaves the reward state before the
            // tutorial is over.
            if (Game().CurrentGameState() == GameStateTypes::Reward) isPaid = Match::Instance()->LastMatchResults->WonGame;
            if (journey.Sees("tfTapToContinue") || journey.Sees("tapToOpen") || IsUp("UIOpenBoxPage")) Input::Tap(Screen::Size() * 0.5f);
            for (const char* way : {"BtBack", "btBack", "btUnlock", "slot0"}) TapIfInReach(journey.Find(way));
        }
        Expect(isPaid.has_value(), "the tutorial has no match");
        book.AddMatch(*isPaid);
    }
    /// Popups that are more to him than something in his way.
    const char* Choose(const std::string& popup) override {
        // Tells of the league once a day, even if the popup comes again. exchange stores today and
        // gives back the day before: with 2 stored on day 3 it returns 2 and he tells; the next
        // time it returns 3 and he doesn't. The start value -1 lets day 0 count as well.
        if (popup == "UILeaderboardPrizePopup" && std::exchange(toldOfLeague, today) != today) TellOfLeague();
        // Names the button to tap in this popup, or null when he has no wish of his own about it.
        // The bank is judged by the same rule as in BreakPiggyBank.
        return popup == "UIPiggyBankPopup" && WantsPiggyBank() ? "imgBtn" : nullptr;
    }
    void TellOfLeague() {
        for (const LeaderboardsManager::Award& award : LeaderboardsManager::Instance()->CompetitionAwardResultList)
            if (award.result.type == golf::leaderboard_result::league_t)
                book.Tell("place " + std::to_string(award.result.rank) + " of the league");
    }

    // What he does there, until nothing calls him any more

    void LookAround() {
        using Chore = bool (WeeksJourney::*)();
        // The order is his order of preference. Each chore starts from the main screen and either
        // returns false without having touched anything, or does one thing and returns true.
        constexpr Chore chores[] = {&WeeksJourney::OpenBox,        &WeeksJourney::TakeFreeThings,    &WeeksJourney::ClaimMissions,
                                    &WeeksJourney::SwapMission,    &WeeksJourney::ClaimSeason,       &WeeksJourney::UpgradeClub,
                                    &WeeksJourney::BreakPiggyBank, &WeeksJourney::BuyCards,          &WeeksJourney::BuyBox,
                                    &WeeksJourney::PlayLuckyShot,  &WeeksJourney::CollectAchievement};
        constexpr int patience = 60;
        ComeHome();
        // any_of stops at the first chore that did something, so after each success he goes home
        // and begins again with OpenBox. That way a chore late in the list can make an earlier one
        // possible, such as a prize that pays for an upgrade. The loop ends when all of them
        // return false in one round.
        for (int things = 0; std::ranges::any_of(chores, [&](Chore chore) { return (this->*chore)(); }); things++) {
            // Stops a chore that succeeds without using up its cause. Sixty things are allowed;
            // the sixty-first, with things at 60, is a fault.
            Expect(things < patience, "the same calls him again and again");
            ComeHome();
            WriteItDown();
        }
        WriteItDown();
    }
    void WriteItDown() {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] { book.LookAt(journey.Server(), journey.Server().Find(id)->player); });
    }

    bool OpenBox() {
        const BoxesManager& boxes = *BoxesManager::Instance();
        for (int slot = 0; slot < BoxesManager::SlotCount; slot++) {
            const TimedBox* box = boxes.InSlot(slot);
            // Passes over empty slots, boxes that are waiting, and collected ones while another is
            // already opening. What remains is either ready to open or can be started with the
            // unlock button.
            if (!box || box->state == TimedBox::waiting || (box->state == TimedBox::collected && boxes.IsThereTimedBoxOpening())) continue;
            // Kept as a value, since the tap changes the state of the box, and the wait below must
            // still know which of the two was meant.
            const bool isReady = box->state == TimedBox::ready;
            Tap("slot" + std::to_string(slot));
            if (!isReady) Tap("btUnlock");
            WaitFor("the box", [&] { return isReady ? IsUp("UIOpenBoxPage") : boxes.IsThereTimedBoxOpening(); });
            return true;
        }
        return false;
    }

    bool TakeFreeThings() {
        const FreeCoinsDataHandler& bonus = *FreeCoinsDataHandler::Instance();
        // The box goes before the coins. When both are ready the coins are left for the next round
        // of LookAround.
        const bool isBoxReady = bonus.IsFreeChestBonusReady();
        if (!isBoxReady && !bonus.IsFreeCoinsBonusReady()) return false;
        Tap("freeCoinsButton");
        // The same button can lead to the popup or to the shop, so both are accepted and the tap
        // that follows depends on which has come.
        WaitFor("free things", [] { return IsUp("UIFreeCoinsPopup") || IsUp("UIShopPopup"); });
        if (IsUp("UIFreeCoinsPopup"))
            Tap("what is free", [=] {
                auto* popup = UIManager::Instance->Get<UIFreeCoinsPopup>();
                return (isBoxReady ? popup->chest : popup->coins)->ready.Get();
            });
        else
            Tap("free coins", [] { return FindIn<UIShopFreeCoins>("UIShopPopup", [](UIShopFreeCoins&) { return true; }); });
        // An opened box shows its own page; coins are taken when the bonus stops being ready.
        WaitFor("them to be taken", [&] { return isBoxReady ? IsUp("UIOpenBoxPage") : !bonus.IsFreeCoinsBonusReady(); });
        return true;
    }

    static GolfMissionsManager& Missions() { return *GolfMissionsManager::Instance(); }
    void OpenMissions() {
        Tap("btMissions");
        WaitFor("missions", [] { return IsUp("UIMissionPopup"); });
        journey.Pass(1);
    }
    bool ClaimMissions() {
        // The big prize goes before single missions.
        const bool isChest = Missions().IsBigPrizeCompleted();
        if (!Missions().GetStatus() || (!isChest && Missions().CompletedMissions() == 0)) return false;
        OpenMissions();
        // The number of completed missions falls when one is claimed, and this is how the wait
        // below knows that the claim went through.
        const int before = Missions().CompletedMissions();
        Tap(isChest ? "claimRoot" : "btnClaimAvailable");
        if (IsUp("UIClaimRewardPopup")) return true;  // it explains the chest, once
        WaitFor("the prize", [&] { return isChest ? !Missions().IsBigPrizeCompleted() : Missions().CompletedMissions() < before; });
        // Only single missions are counted in the book; the big prize isn't.
        if (!isChest) book.AddMission();
        return true;
    }
    /// For one that is too hard for him.
    bool SwapMission() {
        const auto isHard = [](const ZOMissions::Mission& one) { return one.Id() == "holes_in_one" || one.Id() == "sand_shots"; };
        const auto* status = Missions().GetStatus();
        // Asks for nothing unless the status is there, a replacement is allowed and a hard mission
        // is among them.
        if (!status || !status->CanReplace || std::ranges::none_of(status->missions, [&](const auto& one) { return isHard(*one); }))
            return false;
        OpenMissions();
        Tap("another mission", [&]() -> SceneObject* {
            // Rows without a mission are passed over. Null is returned when no hard one is shown.
            SceneObject* row = FindIn<UIMissionItem>("UIMissionPopup",
                                                     [&](UIMissionItem& item) { return item.GetMission() && isHard(*item.GetMission()); });
            return row ? row->FindDeep("btnSkip") : nullptr;
        });
        Tap("btYes");
        // The status is fetched anew at each check instead of using the pointer from above, so
        // that the changed one is seen. The replacement is then used up, which keeps this chore
        // from calling again in the next round.
        WaitFor("another mission", [] { return !Missions().GetStatus()->CanReplace; });
        return true;
    }

    bool ClaimSeason() {
        const SeasonManager& season = *SeasonManager::Instance();
        SceneObject* button = journey.Find("btSeason");
        const int waiting = season.HowManyClaimablesPrizes();
        // The button can be present with its root switched off, and then the season can't be
        // opened from here.
        if (waiting == 0 || !button || !button->FindDeep("root")->IsActive()) return false;
        Tap("the season", [&] { return journey.Find("btSeason")->FindDeep("root"); });
        WaitFor(
            "the season", [] { return IsUp("UISeasonMenu") && UIManager::Instance->Get<UISeasonMenu>()->AreInputsEnabled(); }, 20);
        // Nothing is claimed in this case, but true sends him home and the next round comes back
        // here, as the prizes are still waiting.
        if (TopPopup()) return true;  // a new one welcomes him
        Tap("a prize of the season", [&] {
            if (journey.Sees("btClaimAll")) return journey.Find("btClaimAll");
            // Used when there is no button for all of them. A row's index is one above that of its
            // prize, so row 5 is asked about prize 4, and only about the free one.
            SceneObject* row = FindIn<UISeasonScrollerPrizeRow>(
                "UISeasonMenu", [&](auto& each) { return season.IsPrizeClaimable(each.IndexInScroller - 1, PrizeType::FREE); });
            return row ? row->FindDeep("btFree") : nullptr;
        });
        WaitFor("the season's prizes", [&] { return season.HowManyClaimablesPrizes() < waiting; });
        return true;
    }

    /// What was reached waits in his profile.
    bool CollectAchievement() {
        const AchievementsManager& achievements = *AchievementsManager::Instance();
        const int waiting = achievements.GetCollectableAchievementsCount();
        if (waiting == 0) return false;
        Tap("UIUserElement");
        Tap("btAchievements");
        Tap("btCollect");
        WaitFor("the reward", [&] { return achievements.GetCollectableAchievementsCount() < waiting; });
        return true;
    }

    /// The free one of the day, and golden ones that he has won.
    bool PlayLuckyShot() {
        const LuckyShotManager& lucky = *LuckyShotManager::Instance();
        // A golden shot needs both a shot that he owns and a prize that is left to win.
        const bool hasGolden = PlayerData::Instance()->UserProducts->GetLuckyShotsOwned() > 0 && lucky.AvailablePrizes() > 0;
        if (LuckyShotManager::IsLocked || (!lucky.IsFreeShotAvailable() && !hasGolden)) return false;
        Tap("btLuckyShot");
        WaitFor(
            "the lucky shot", [] { return IsUp("UILuckyShotInGamePage"); }, 40);
        Tap("btShot");
        // The page has to be gone before he plays. PlayUntil below ends when the page is shown,
        // and would otherwise be satisfied before the shot.
        WaitFor("the ball", [] { return !IsUp("UILuckyShotInGamePage"); });
        Expect(golfer.PlayUntil([] { return IsUp("UILuckyShotInGamePage") || TopPopup(); }, 60), "the lucky shot brings nothing");
        return true;
    }

    static bool CanSpend(const CostData& price, int reserve) {
        const CurrenciesData& money = *PlayerData::Instance()->CurrenciesData;
        // The reserve is held back in coins alone. With a reserve of 400, something for 500 coins
        // needs 900, while something for 20 gems needs just 20.
        return money.CanAfford(price.CurrencyType, price.Cost + (price.CurrencyType == CostData::SoftCurrency ? reserve : 0));
    }
    /// Matches of the dearest tier that is open, in coins.
    int Matches(int count) {
        return count * OnServer([](PracticeServer& server, const Player& player) { return DearestFee(server.sheets, player); });
    }
    bool UpgradeClub() {
        // The reserve is worked out once, when the lambda is made, so the server isn't asked again
        // for each club. Upgrades keep back 4 matches and cards 12: at a fee of 100, an upgrade
        // for 500 is made from 900 coins on, a card for 500 bought from 1700 on.
        const auto isDue = [reserve = Matches(4)](const Club& club) {
            return club.CanLevelUp() &&
                   CanSpend({club.UpgradeCost(), "", club.CostsHardCurrency() ? CostData::HardCurrency : CostData::SoftCurrency}, reserve);
        };
        const auto& clubs = ClubsManager::Instance()->GetClubList();
        const auto due = std::ranges::find_if(clubs, isDue);
        if (due == clubs.end()) return false;
        // Copied before anything is tapped, as the wait at the end compares the club's new level
        // with this one.
        const int id = due->ID(), level = due->Level;
        // Must be set before the page is opened, which then starts at the part where this club is.
        UICustomizationTabsPage::AreaToBeShownAtStartUp = Name(due->Terrain());
        Tap("Customize");
        WaitFor("the clubs", [] { return IsUp("UICustomizationTabsPage"); });
        journey.Pass(1);
        Tap("the upgrade of club " + std::to_string(id), [&]() -> SceneObject* {
            SceneObject* card = FindIn<UIClubItem>("UICustomizationTabsPage",
                                                   [&](UIClubItem& each) { return each.ClubId() == id && each.IndexInScroller > 0; });
            return card ? card->FindDeep("upgrade") : nullptr;
        });
        // Waits for the animations as well as for the level, so that he doesn't leave in the
        // middle of them.
        WaitFor("the better club",
                [&] { return ClubsManager::Instance()->GetClub(id)->Level > level && UICustomizationTabsPage::ActiveAnimations == 0; });
        return true;
    }

    void OpenShop(const char* section) {
        Tap("Shop");
        WaitFor("the shop", [] { return IsUp("UIShopPopup"); });
        journey.Pass(1);
        // The section is brought up by a call instead of a swipe; the second after it leaves time
        // for the scrolling.
        UIManager::Instance->Get<UIShopPopup>()->AnimateToSection(section);
        journey.Pass(1);
    }
    static bool WantsPiggyBank() {
        const GolfPiggyBankManager& bank = *GolfPiggyBankManager::Instance();
        // Coins to keep. CanSpend ignores it if the price is in gems.
        constexpr int reserve = 200;
        return bank.IsPiggyBankVisible() && bank.IsPiggyBankCompleted() && !bank.IsPiggyBankInAppPurchase() &&
               CanSpend(bank.GetStatus()->cost, reserve);
    }
    bool BreakPiggyBank() {
        if (!WantsPiggyBank()) return false;
        OpenShop("PiggyBank");
        TapIn("UIShopPopup", "imgBtn");
        WaitFor("the piggy bank", [] { return IsUp("UIOpenPiggyBankPage"); });
        return true;
    }
    static bool HasDailyOffers() {
        return PlayerData::Instance()->ActivityDetails->Level() >= GeneralValues::GetMinLevelGroupShopRevampType();
    }
    /// What is for sale today by this name: one of the daily offers, or the first club card for those who have none yet.
    static const PriceLadder* PriceOf(const std::string& offer) {
        // Null means that nothing is for sale by this name. Below the level for daily offers the
        // name plays no part, and the first card answers for whatever is asked.
        const DailyOffer* daily = GolfDailyDealsManager::Instance()->GetCurrentOfferById(offer);
        const ShopCard* card = DealsManager::Instance()->GetThisDealCard(0);
        return HasDailyOffers() ? (daily ? &daily->price : nullptr) : card ? &card->price : nullptr;
    }
    bool BuyCards() {
        const auto isWanted = [reserve = Matches(12)](const std::string& offer) {
            const PriceLadder* price = PriceOf(offer);
            return price && price->GetCanBeBought() && price->Cost().CurrencyType == CostData::SoftCurrency &&
                   CanSpend(price->Cost(), reserve);
        };
        const std::string main = GolfDailyDealsManager::mainDeal, more = "deal_club_cards";
        // The further cards are preferred as long as he wants them; otherwise the main deal is
        // tried, and if he doesn't want that either, the shop isn't opened at all.
        const std::string offer = HasDailyOffers() && isWanted(more) ? more : main;
        if (!isWanted(offer)) return false;
        OpenShop(HasDailyOffers() ? "DailyOffers" : "Deals");
        Tap("club cards", [&] {
            return offer == main ? FindIn<UIShopDealItem>("UIShopPopup", [](UIShopDealItem&) { return true; })
                                 : FindIn<UIDailyDealsOfferItem>("UIShopPopup", [&](auto& card) { return card.DealId() == offer; });
        });
        // Buys until the offer runs out, its price changes to another currency or his coins come
        // too near the reserve. Price and money are read anew each time round, as every purchase
        // changes them. The fall in what remains proves that the purchase has arrived.
        while (isWanted(offer)) {
            const int left = PriceOf(offer)->GetRemaining();
            TapIn("UIShopDealDescriptionPopup", "btBuy");
            WaitFor("a card", [&] { return PriceOf(offer) && PriceOf(offer)->GetRemaining() < left; });
            journey.Pass(1);
        }
        return true;
    }
    bool BuyBox() {
        constexpr const char* box = "bag_common";
        // How many gems he must have before he thinks of a box, whatever the box costs.
        constexpr int plenty = 100;  // gems
        const std::uint64_t gems = PlayerData::Instance()->CurrenciesData->HardCurrency;
        if (gems < plenty) return false;
        OpenShop("Boxes");
        Tap(box, [=] {
            return FindIn<UIShopPurchaseItem>("UIShopPopup", [=](UIShopPurchaseItem& each) { return each.currentData.ID == box; });
        });
        TapIn("UIShopBoxInfoPopup", "btBuy");
        WaitFor("the box", [] { return IsUp("UIOpenBoxPage"); });
        return true;
    }

    // Matches

    bool PlayMatch() {
        const auto tier = OnServer([](PracticeServer& server, const Player& player) { return TierToPlay(server.sheets, player); });
        // No tier for him ends the evening in LiveOn. If that happens before his first match of
        // the day, the test reports that he couldn't pay.
        if (!tier) return false;
        Tap("btClassic");
        WaitFor("the tiers", [] { return IsUp("UITiersPage"); });
        journey.Pass(1);
        const auto scroller = [] { return UIManager::Instance->Get<UITiersPage>()->TiersScroller.Get(); };
        const auto placeOf = [&](int id) { return std::ranges::find(scroller()->tierEntries(), id) - scroller()->tierEntries().begin(); };
        // Taps one step at a time and measures the distance again after a second, when the
        // scroller has moved. With the wanted tier at place 3 and the shown one at 1, away is 2,
        // then 1, then 0.
        for (long away; (away = placeOf(tier->id) - placeOf(scroller()->GetActualTierConfig()->ID)) != 0; journey.Pass(1))
            Tap(away > 0 ? "btScrollRight" : "btScrollLeft");
        const double end = RealTime::Now() + 120;
        while (!IsUp("UIMatchmaking") && !Game().IsPlayingMatches()) {  // the land may still be on its way
            Expect(RealTime::Now() < end, "no match begins");
            Tap("the tier", [&]() -> SceneObject* {
                SceneObject* card = FindIn<UITierItem>("UITiersPage", [&](UITierItem& each) { return each.TierId() == tier->id; });
                return card ? card->FindDeep("TierLogo") : nullptr;
            });
            journey.Until([] { return IsUp("UIMatchmaking"); }, 1);
        }
        std::vector<int> holes;
        // Does two things: it says whether the match is over and, being asked again and again
        // during play, collects the holes on the way. Each hole is taken once, at most three, and
        // LearnFrom needs them for par.
        const auto isOver = [&] {
            const Match* match = Match::Instance();
            const Hole* hole = match && match->ThePlayer ? match->ThePlayer->CurrentHole() : nullptr;
            if (hole && holes.size() < 3 && std::ranges::find(holes, hole->Id()) == holes.end()) holes.push_back(hole->Id());
            return Game().CurrentGameState() == GameStateTypes::Reward;
        };
        Expect(golfer.PlayUntil(isOver), "the match doesn't end");
        const MatchResultsData& results = *Match::Instance()->LastMatchResults;
        // Comes before AddMatch, because LearnFrom asks the habits for the number of matches
        // played before this one.
        LearnFrom(results, holes);
        // He is paid when his rank is among the prizes: with two prizes, rank 2 counts as paid and
        // rank 3 doesn't.
        book.AddMatch(results.PlayerRank <= std::ssize(tier->prizes));
        return true;
    }
    /// The golfer is a machine, whose strokes suit one land better than another. His hand is made so unsteady that in the long run he needs
    /// as many as somebody with these habits.
    void LearnFrom(const MatchResultsData& results, const std::vector<int>& holes) {
        const auto own = std::ranges::find(results.Ranks, Match::Instance()->ThePlayer->ID(), &PlayerInRankData::PlayerID);
        int par = 0;
        for (int hole : holes) par += ParOfHole(journey.Server().sheets, hole);
        // Without his own result, or without any hole to divide by, his hand stays as it was.
        if (own == results.Ranks.end() || holes.empty()) return;
        const double besidePar = (own->score - par) / static_cast<double>(holes.size()), wanted = habits.BesidePar(book.Matches());
        constexpr double quickness = 0.4;
        // Goes part of the way toward the wanted score, so that one odd match doesn't decide. With
        // a score of 13 on three holes of par 9 he is 1.33 over per hole; if 0.5 is wanted, a
        // clumsiness of 3 becomes 3 + 0.4 * (0.5 - 1.33), about 2.67.
        HoldClubAs(clumsiness + quickness * (wanted - besidePar));
    }
    void HoldClubAs(double wanted) {
        // The limited value is what is stored, so the next correction starts within the range and
        // not from somewhere beyond it. At most, 7 gives 14 for aside and 0.42 for power.
        clumsiness = std::clamp(wanted, 0.0, 7.0);
        golfer.mistakes = {.aside = 2 * static_cast<float>(clumsiness), .power = 0.06f * static_cast<float>(clumsiness)};
    }

    // Has to stay above the book, which is built from it; members are initialized in the order in
    // which they are declared.
    const Habits& habits = People[GetParam()];
    Golfer golfer{journey};
    DayBook book{habits};
    // lived is the server's time at the end of the last evening.
    double lived = 0, clumsiness = 0;
    int today = 0, toldOfLeague = -1, faults = 0;
    static constexpr int mostFaults = 4;
};

TEST_P(WeeksJourney, ANextGoalIsAlwaysNear) {
    // Without WEEKS a single day with a single match is played, as a quick check that the journey
    // works. A value that isn't a number is read as 0 and gives no days.
    const int days = AreWeeks() ? std::atoi(std::getenv("WEEKS")) : 1;
    std::puts(DayBook::Head(habits).c_str());
    for (; today < days && faults < mostFaults; today++) {
        const int before = book.Matches();
        LiveOn(AreWeeks() ? habits.matches : 1);
        // The match of the tutorial counts too, so the newcomer's first day passes even if he
        // plays no other.
        EXPECT_GT(book.Matches(), before) << "he couldn't pay any match on day " << today + 1;
        std::puts(book.EndDay().c_str());
        // Shows each line when its day is over, even if the output goes to a file or a pipe.
        std::fflush(stdout);
    }
    std::printf("\n%s\n", book.Summary().c_str());
    EXPECT_LE(book.FarthestGoal(), 2) << "evenings until something worth playing for";
}

// The end of the range is excluded, so 1 means the first of People alone. The names become part of
// the test names, by which a filter picks them, and so must be unique and made of letters, digits
// or underscores.
INSTANTIATE_TEST_SUITE_P(People, WeeksJourney, testing::Range(0, AreWeeks() ? static_cast<int>(std::size(People)) : 1),
                         [](const auto& person) { return std::string(People[person.param].name); });

}  // namespace
