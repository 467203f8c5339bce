// What is won in matches makes clubs better and balls prettier, and the others see it.
#include <algorithm>
#include <optional>

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "customization/looks/ClubModel.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/picture/MeshRenderer.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "journeys/SecondPhone.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/Shop.h"
#include "rewards/boxes/BoxesManager.h"
#include "server/Profile.h"
#include "server/rewards/Drops.h"
#include "server/rewards/Videos.h"
#include "ui/screens/UIManager.h"

namespace {

constexpr int daisy = 501, itsCards = 6001;
constexpr int skinsOfPacks = 24;  // from here on: the other phone may not have them yet

bool IsUp(const std::string& screen) {
    return UIManager::Instance && UIManager::Instance->FindShown(screen);
}
GameStatus& Game() {
    return *GameStatus::Instance();
}

/// One person with a phone. Everything is done by touches.
class Person {
public:
    explicit Person(Journey& journey) : journey(journey) {
        journey.StartGame();
        EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
        journey.Pass(1);
    }

    void AskForMatch() {
        journey.Tap("btClassic");
        ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
        journey.Pass(1);
        journey.Tap("TierLogo");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMatchmaking"); }, 5));
    }
    void PlayMatch() {
        ASSERT_NO_FATAL_FAILURE(AskForMatch());
        ASSERT_TRUE(journey.Play([] { return Game().IsPlayingMatches(); }, 40));
        ASSERT_TRUE(golfer.PlayUntil([] { return Game().CurrentGameState() == GameStateTypes::Reward; }));
        ASSERT_TRUE(journey.Play([&] { return journey.Sees("BtBack") || IsUp("UILevelUpPopup"); }, 60));
        if (IsUp("UILevelUpPopup")) {
            journey.Pass(1);
            journey.Tap("CollectBtn");
            ASSERT_TRUE(journey.Play([&] { return journey.Sees("BtBack"); }, 60));
        }
        journey.Pass(1);
        journey.Tap("BtBack");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMain") && Game().SessionStateArrived; }, 10));
        journey.Pass(2);
        for (int news = 0; news < 5 && UIManager::Instance->Popups().ActivePopupsCount() > 0; news++) {
            Input::Press(Key::Back);
            journey.Pass(1);
        }
    }

    /// The box in the first slot. The first one opens within seconds, the others take hours or gems.
    void OpenBox(bool forGems) {
        journey.Tap("UIBoxItem");
        journey.Pass(0.5);
        journey.Tap("btUnlock");
        ASSERT_TRUE(journey.Play([] { return BoxesManager::Instance()->IsThereTimedBoxOpening(); }));
        journey.Pass(0.5);
        ASSERT_TRUE(forGems || journey.Play([] { return BoxesManager::Instance()->IsThereTimedBoxReady(); }, 15));
        journey.Tap("UIBoxItem");
        journey.Pass(0.5);
        if (forGems) journey.Tap("btOpenNow");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIOpenBoxPage"); }));
        for (int tap = 0; tap < 30 && !journey.Sees("btBack"); tap++) {
            journey.Play([] { return false; }, 0.1);  // the server tells what is inside
            journey.Pass(1);
            Input::Tap({static_cast<float>(Screen::Width()) * 0.02f, static_cast<float>(Screen::Height()) * 0.5f});
        }
        journey.Pass(1);
        journey.Tap("btBack");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }));
        journey.Pass(1);
    }

    Journey& journey;
    Golfer golfer{journey};
};

/// The card in a section of the customize page; null while there is none.
template <typename Card>
const SceneObject* Find(int id, int (Card::*idOf)() const) {
    for (const Card* card : UIManager::Instance->Get<UICustomizationTabsPage>()->Object().GetAllInChildren<Card>())
        if ((card->*idOf)() == id && card->IndexInScroller > 0) return &card->Object();
    return nullptr;
}
const SceneObject* CardOf(int club) {
    return Find<UIClubItem>(club, &UIClubItem::ClubId);
}
const SceneObject* CellOf(int item) {
    return Find<UICustomizationItem>(item, &UICustomizationItem::ItemId);
}

const SceneObject* Tab(const std::string& name) {
    return UIManager::Instance->Get<UICustomizationTabsPage>()->Object().Find("tabs/" + name);
}

/// What is in the boxes is left to chance; this player has luck with the next one.
void HaveLuck(Journey& journey, std::function<bool(const std::vector<golf::item_won>&)> isLucky) {
    journey.Server().Script(golf::req::open_timed_bag_for_slot_request, [&journey, isLucky](Client& client, const golf::req& request) {
        PracticeServer& server = journey.Server();
        const int slot = request.open_timed_bag_for_slot_request_field->slot;
        const int box = static_cast<int>(client.player.state.user_timed_bags[static_cast<size_t>(slot) - 1].id);
        const int places = Drops::MostEntries - Videos::HasCardFor(box, server.sheets);
        constexpr std::uint32_t tries = 20'000;
        std::uint32_t seed = 0;
        for (bool found = false; !found && seed < tries; seed++) {
            std::mt19937 random(seed);
            found = isLucky(Drops::OfTimedBox(server.sheets, box, client.player, random, places));
        }
        EXPECT_LT(seed, tries) << "the box never has it";
        server.random.seed(seed - 1);
        server.AnswerAsUsual(client, request);
    });
}
int CardsIn(const std::vector<golf::item_won>& items, int product) {
    auto found = std::ranges::find(items, product, &golf::item_won::items_id);
    return found == items.end() ? 0 : found->quantity;
}

/// On the other phone: the first person's ball wears what the note names, and that club strikes it.
void WatchTheOther() {
    const std::string note = SecondPhone::Note(), skin = note.substr(0, note.find(' ')), club = note.substr(note.find(' ') + 1);
    Journey journey(SecondPhone::TheServers());
    Person person(journey);
    ASSERT_NO_FATAL_FAILURE(person.AskForMatch());
    ASSERT_TRUE(journey.Until([] { return Game().IsPlayingMatches(); }, 60));

    const auto& players = Match::Instance()->GetPlayers();
    const auto isPerson = [](const Ref<GolfPlayer>& player) { return !player->IsPlayer() && !player->IsBot(); };
    const auto other = std::ranges::find_if(players, isPerson);
    ASSERT_NE(other, players.end()) << "only bots play";
    const Renderer& ball = *(*other)->Object().FindDeep("BallMesh")->Get<Renderer>();
    EXPECT_EQ(ball.SharedMaterial()->GetTexture("_MainTex"), Texture::Load("skins/" + skin + ".png"));
    const MeshRenderer& struckWith = *(*other)->Object().FindDeep("ClubMesh")->Get<MeshRenderer>();
    ASSERT_TRUE(journey.Until([&] { return struckWith.Object().IsActive(); }, 60)) << "nobody struck";
    EXPECT_EQ(struckWith.GetMesh(), Mesh::Load("clubs/" + club + ".mesh"));
    journey.TakePicture("seen_by_the_other");
}

TEST(ClubsJourney, WonInPlayMadeBetterAndShown) {
    if (SecondPhone::IsThis()) return WatchTheOther();
    Journey journey;
    Person person(journey);
    PlayerData& player = *PlayerData::Instance();
    ClubsManager& clubs = *ClubsManager::Instance();

    // Two boxes have cards enough, and a skin.
    const int needed = 4;
    int skin = 0;
    ASSERT_NO_FATAL_FAILURE(person.PlayMatch());
    HaveLuck(journey, [](const auto& items) { return CardsIn(items, itsCards) > 1; });
    ASSERT_NO_FATAL_FAILURE(person.OpenBox(false));
    EXPECT_TRUE(clubs.GetClub(daisy)->IsOwned());
    for (int match = 0; match < 5 && BoxesManager::Instance()->FullSlotsNumber() == 0; match++) ASSERT_NO_FATAL_FAILURE(person.PlayMatch());
    HaveLuck(journey, [&](const std::vector<golf::item_won>& items) {
        const auto won = std::ranges::find_if(items, [](const golf::item_won& item) {
            return ProductIdsMapper::ProductIsSkin(item.items_id) && item.items_id < skinsOfPacks;
        });
        skin = won == items.end() ? 0 : won->items_id;
        return skin > 0 && CardsIn(items, itsCards) + clubs.GetClub(daisy)->Quantity >= needed;
    });
    ASSERT_NO_FATAL_FAILURE(person.OpenBox(true));
    ASSERT_TRUE(clubs.GetClub(daisy)->CanLevelUp());
    ASSERT_TRUE(player.UserProducts->IsProductOwned(skin));

    // The club becomes better, for coins.
    const std::uint64_t coins = player.CurrenciesData->SoftCurrency;
    journey.Tap("Customize");
    journey.Pass(1);
    journey.TakePicture("cards_were_won");
    const int guideline = clubs.GetClub(daisy)->GetGuidelineLevel();
    const int price = clubs.GetClub(daisy)->UpgradeCost();
    journey.Tap(*CardOf(daisy)->Find("upgrade"));
    ASSERT_TRUE(journey.Play([&] { return clubs.GetClub(daisy)->Level == 2 && UICustomizationTabsPage::ActiveAnimations == 0; }));
    EXPECT_EQ(CardOf(daisy)->FindDeep("TfLevel")->Get<Text>()->GetText(), "2");
    EXPECT_GT(clubs.GetClub(daisy)->GetGuidelineLevel(), guideline);
    EXPECT_EQ(player.CurrenciesData->SoftCurrency, coins - static_cast<std::uint64_t>(price));
    journey.Pass(1);
    journey.Tap(*CardOf(daisy)->Find("land"));
    EXPECT_TRUE(clubs.IsEquipped(daisy));
    journey.Pass(1);
    journey.TakePicture("club_is_better");
    journey.Tap(*Tab("effects"));
    ASSERT_TRUE(journey.Play([&] { return CellOf(skin) != nullptr; }));
    journey.Pass(1);
    journey.Tap(*CellOf(skin));
    EXPECT_TRUE(PlayerCustomizationDataManager::Instance()->IsEquipped(CustomizationSlotId::BallItems, skin));
    journey.Pass(1);
    journey.Tap("Home");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }));
    journey.Pass(1);

    // Whoever plays along sees both. The other one asks first and waits, however slow this machine is; and has played before, for nobody
    // meets people in the first match.
    std::optional<std::pair<Client*, golf::req>> first;  // on the server's thread
    journey.Server().Script(golf::req::enter_game_queue_request, [&journey, &first](Client& client, const golf::req& wish) {
        if (Profile::MatchesPlayed(client.player) == 0) Profile::CountMatch(client.player, {});
        if (!first) {
            first.emplace(&client, wish);
            return;
        }
        journey.Server().AnswerAsUsual(*first->first, first->second);
        journey.Server().AnswerAsUsual(client, wish);
    });
    const std::string tag = CharacterCustomizationManager::Instance()->GetCustomizationItem(skin)->Config->Tag;
    SecondPhone other(journey, tag + " " + clubs.GetClub(daisy)->Config->Tag);
    const auto isWaiting = [&] {
        bool isThere = false;
        journey.Server().Run([&] { isThere = first.has_value(); });
        return isThere || other.IsDone();
    };
    ASSERT_TRUE(journey.Until(isWaiting));
    ASSERT_NO_FATAL_FAILURE(person.AskForMatch());
    ASSERT_TRUE(journey.Play([] { return Game().IsPlayingMatches(); }, 40));
    EXPECT_EQ(Match::Instance()->GetPlayers().size(), 5u);
    ASSERT_TRUE(person.golfer.PlayUntil([&] { return other.IsDone(); }));
    EXPECT_TRUE(other.HasPassed());
}

/// What a player has, does and sees is what the server knows, whatever became of a change, and wherever the player was then.
class ChangesJourney : public testing::Test {
protected:
    enum Whereabouts { OnTheCard, OnTheOtherTab, AtHome };

    ChangesJourney() {
        const std::string id = PlayerData::Instance()->Id();
        journey.EndGame();
        journey.Server().Run([&] {
            Client& client = *journey.Server().Find(id);
            for (auto [product, quantity] : {std::pair{club, 0}, {6000, 260}, {coins, 20'000}, {daisy, 1}, {itsCards, 1}, {soccer, 1}})
                client.player.Give(product, quantity);
            journey.Server().Save(client);
        });
        person.emplace(journey);
    }

    void OpenPage(const std::string& tab) {
        if (!IsUp("UICustomizationTabsPage")) journey.Tap("Customize");
        journey.Pass(0.6);
        journey.Tap(*Tab(tab));
        ASSERT_TRUE(journey.Play([&] { return tab == "clubs" ? CardOf(daisy) && CardOf(club) : CellOf(soccer) && CellOf(0); }));
        journey.Pass(0.6);
    }
    void GoTo(Whereabouts place) {
        if (place == OnTheOtherTab) journey.Tap(*Tab("effects"));
        if (place == AtHome) journey.Tap("Home");
        if (place != OnTheCard) journey.Pass(0.6);
    }

    void ExpectWhatTheServerKnows() {
        const CurrenciesData& balances = *PlayerData::Instance()->CurrenciesData;
        ClubsManager& clubs = *ClubsManager::Instance();
        Player known;
        journey.Server().Run([&] { known = journey.Server().Find(PlayerData::Instance()->Id())->player; });
        EXPECT_EQ(balances.SoftCurrency, known.state.user_coins);
        EXPECT_EQ(balances.HardCurrency, known.state.user_bucks);
        EXPECT_EQ(clubs.GetClub(club)->Level, known.Owned(club));
        EXPECT_EQ(clubs.GetClub(club)->Quantity, known.Owned(6000));
        EXPECT_FALSE(clubs.WaitingUpdateData());
        EXPECT_EQ(UICustomizationTabsPage::ActiveAnimations, 0);

        OpenPage("clubs");
        for (const UIClubItem* card : UIManager::Instance->Get<UICustomizationTabsPage>()->Object().GetAllInChildren<UIClubItem>()) {
            if (card->ClubId() != club || !card->UpgradeGO) continue;
            EXPECT_EQ(card->TfLevel->GetText(), std::to_string(known.Owned(club)));
            EXPECT_EQ(card->UpgradeGO->Object().IsActive(), clubs.GetClub(club)->CanLevelUp());
        }
        const golf::customization_info worn = known.state.equipped_items.OrDefault();
        EXPECT_EQ(CardOf(daisy)->Find("EquippedObj")->IsActive(), std::ranges::count(worn.clubs, daisy) == 1);
        OpenPage("effects");
        EXPECT_EQ(CellOf(soccer)->FindDeep("EquippedObj")->IsActive(), std::ranges::count(worn.ball_items, soccer) == 1);
        journey.Tap("Home");
        journey.Pass(0.6);
    }

    static constexpr int club = 500, soccer = 6, coins = 8000;
    Journey journey;
    std::optional<Person> person{std::in_place, journey};
};

TEST_F(ChangesJourney, AnUpgradeEndsAsTheServerSays) {
    constexpr auto upgrade = golf::req::upgrade_product;
    constexpr double awhile = 1.5;  // until the server answers: the player has gone on by then
    const auto answersLate = [this](Client& client, const golf::req& wish) {
        client.server.Later(awhile, [this, &client, wish] { journey.Server().AnswerAsUsual(client, wish); });
    };
    const auto refusesLate = [](Client& client, const golf::req&) {
        client.server.Later(awhile, [&client] {
            golf::req answer = golf::Message(golf::req::upgrade_product_result);
            answer.upgrade_product_result_data.Make() = {"500", golf::upgrade_product_result::insufficient_funds};
            client.Send(answer);
        });
    };
    const auto staysSilent = [](Client&, const golf::req&) {};
    struct Case {
        const char* what;
        PracticeServer::AnswerFunction answer;
        bool isCut = false;
    };
    // Six upgrades lead to the highest level.
    for (const Case& each :
         {Case{"refused", refusesLate}, Case{"unanswered", staysSilent}, Case{"unheard, and the link lost", staysSilent, true},
          Case{"made", answersLate}, Case{"made, and the link lost", {}, true}}) {
        for (const Whereabouts place : {OnTheCard, OnTheOtherTab, AtHome}) {
            SCOPED_TRACE(std::string(each.what) + ", place " + std::to_string(place));
            journey.Server().Script(upgrade, each.answer);
            OpenPage("clubs");
            if (each.isCut) journey.CutBehind(upgrade);
            ASSERT_TRUE(CardOf(club)->Find("upgrade")->IsActive());
            journey.Tap(*CardOf(club)->Find("upgrade"));
            GoTo(each.isCut ? OnTheCard : place);  // a link that was cut is noticed at once
            if (each.isCut) {
                ASSERT_NO_FATAL_FAILURE(journey.ComeBack());
            } else {
                const auto isSettled = [] {
                    return !ClubsManager::Instance()->WaitingUpdateData() && UICustomizationTabsPage::ActiveAnimations == 0;
                };
                ASSERT_TRUE(journey.Play(isSettled, 15));
                journey.Pass(0.5);
                EXPECT_EQ(IsUp("UIFeedbackMessage"), each.what == std::string("refused"));
                if (IsUp("UIFeedbackMessage")) UIManager::Instance->HandleBackButton();
                journey.Pass(0.5);
            }
            ASSERT_NO_FATAL_FAILURE(ExpectWhatTheServerKnows());
        }
    }
}

// The link has gone when the player taps: the server hears of it in the next session.
TEST_F(ChangesJourney, AnUpgradeWithoutALinkIsMadeInTheNextSession) {
    GolfNetworkManager& link = *GolfNetworkManager::Instance();
    link.DisconnectFromServer(false);
    ClubsManager::Instance()->SendUpgradeItem(*ClubsManager::Instance()->GetClub(club));
    link.TryToLoginToServer(true);
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && ClubsManager::Instance()->GetClub(club)->Level == 2; }));
    journey.Pass(1);
    ExpectWhatTheServerKnows();
}

// The server says nothing when it doesn't keep what the player puts on.
TEST_F(ChangesJourney, WhatTheServerDoesNotKeepComesOff) {
    OpenPage("effects");
    journey.Server().Run([&] { journey.Server().Find(PlayerData::Instance()->Id())->player.Give(soccer, -1); });
    journey.Tap(*CellOf(soccer));
    journey.Pass(0.6);
    EXPECT_TRUE(CellOf(soccer)->FindDeep("EquippedObj")->IsActive());
    journey.Tap("Home");
    journey.Pass(1);
    ASSERT_NO_FATAL_FAILURE(ExpectWhatTheServerKnows());
    OpenPage("effects");
    EXPECT_FALSE(CellOf(soccer)->FindDeep("EquippedObj")->IsActive());
}

TEST_F(ChangesJourney, WhatIsWornIsWhatTheServerKnows) {
    for (const bool isHeard : {true, false}) {
        for (const bool isClub : {true, false}) {
            SCOPED_TRACE(std::string(isClub ? "a club" : "a ball") + (isHeard ? ", heard" : ", unheard"));
            journey.Server().Script(
                golf::req::update_equipped_items, isHeard ? PracticeServer::AnswerFunction() : [](Client&, const golf::req&) {});
            OpenPage(isClub ? "clubs" : "effects");
            journey.CutBehind(golf::req::update_equipped_items);
            const int item = isClub ? daisy : soccer;
            const bool isWorn = (isClub ? CardOf(item) : CellOf(item))->FindDeep("EquippedObj")->IsActive();
            const int wanted = !isWorn ? item : isClub ? club : 0;
            journey.Tap(isClub ? *CardOf(wanted)->Find("land") : *CellOf(wanted));
            ASSERT_NO_FATAL_FAILURE(journey.ComeBack());
            ASSERT_NO_FATAL_FAILURE(ExpectWhatTheServerKnows());
        }
    }
}

}  // namespace
