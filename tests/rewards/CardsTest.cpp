// Boxes that open into cards. Pictures of every kind go to the build's folder "pictures".
#include "config/player/ProductIdsMapper.h"
#include "protocol/Message.h"
#include "rewards/RewardWorld.h"
#include "rewards/cards/CardFaces.h"

namespace {

constexpr int coins = ProductIdsMapper::SoftCurrency, gems = ProductIdsMapper::HardCurrency;

TEST(OpenBox, CreditsEverythingOnceWheneverThePlayerLeaves) {
    // Seconds after the contents came, taps on the way every 0.4 s.
    for (float moment : {0.0f, 0.1f, 0.6f, 1.0f, 1.6f, 2.0f, 2.3f, 2.6f, 2.9f, 3.3f, 4.0f, 5.0f, 6.5f, 9.0f}) {
        SCOPED_TRACE(moment);
        RewardWorld world;
        const uint64_t coinsBefore = world.Coins(), gemsBefore = world.Gems();
        UIOpenBoxPage& page = world.OpenBox({world.Won(coins, 120), world.Won(gems, 7), world.Won(coins, 50)});
        for (float passed = 0; passed < moment; passed += 0.4f) {
            world.RunFor(std::min(0.4f, moment - passed));
            world.TapAnywhere();
        }
        world.Screens().Hide(page);
        world.RunFor(1);
        EXPECT_EQ(world.Coins(), coinsBefore + 170);
        EXPECT_EQ(world.Gems(), gemsBefore + 7);
        EXPECT_EQ(world.boxes->FullSlotsNumber(), 0);
    }
}

TEST(OpenBox, CreditsWhatComesAfterThePlayerHasLeft) {
    RewardWorld world;
    const uint64_t before = world.Coins();
    world.boxes->AddBoxes(3000, 1);
    world.boxes->OpenBox(BoxCategory::common, BoxOpening::NONE, false);
    world.RunFor(1.2f);
    world.TapAnywhere();
    world.Screens().HideAll<UIPage>();
    world.RunFor(1);
    golf::req late = world.Message(golf::req::bag_response);
    late.bag_response_data.Make() = {.result = golf::bag_response::success, .items_won = {world.Won(coins, 30)}};
    Question::Hear(late);
    Question::Hear(late);
    EXPECT_EQ(world.Coins(), before + 30) << "once";
}

TEST(OpenBox, LetsThePlayerGoWhenNobodyAnswers) {
    RewardWorld world;
    world.boxes->InitTimedBoxes({world.Bag(1, golf::user_timed_bag::ready)}, 0);
    world.boxes->currentSelectedSlot = 0;
    world.boxes->OpenTimedBox();
    world.RunFor(1.2f);
    world.TapAnywhere();
    UIOpenBoxPage& page = *world.Screens().Get<UIOpenBoxPage>();
    EXPECT_TRUE(page.IsBoxOpened() && page.AwaitsContents());
    world.RunFor(9);
    EXPECT_FALSE(page.btBack->IsActive());
    world.RunFor(1.5f);
    EXPECT_TRUE(page.btBack->IsActive());
}

TEST(OpenBox, LetsThePlayerGoWhoHasNoSuchBox) {
    RewardWorld world;
    world.boxes->OpenBox(BoxCategory::premium, BoxOpening::NONE, false);
    world.RunFor(1.2f);
    UIOpenBoxPage& page = *world.Screens().Get<UIOpenBoxPage>();
    EXPECT_FALSE(page.btBack->IsActive());
    world.TapAnywhere();
    EXPECT_FALSE(page.IsBoxOpened());
    EXPECT_TRUE(page.btBack->IsActive());
}

TEST(OpenBox, TurnsARareCardAtTheSecondTap) {
    RewardWorld world;
    int rare = 0;
    for (const Club& club : world.clubs->GetClubList())
        if (club.Config->Rarity == CustomizationItemRarity::vip) rare = club.Config->QuantityId;
    ASSERT_NE(rare, 0);
    UIOpenBoxPage& page = world.OpenBox({world.Won(rare, 2)});
    world.RunFor(3);
    UICard& card = *page.Cards().front();
    ASSERT_TRUE(card.IsInPosition() && card.DataReceived());
    world.heard.clear();
    world.TapAnywhere();
    EXPECT_FALSE(card.HasStartedCollecting());
    EXPECT_NE(world.heard.find("menu_card_fx"), std::string::npos);
    world.RunFor(0.8f);
    world.TapAnywhere();
    EXPECT_TRUE(card.HasStartedCollecting());
    world.RunFor(2.5f);
    EXPECT_TRUE(card.IsShown());
    EXPECT_TRUE(page.btBack->IsActive());
}

TEST(OpenBox, KeepsUpWithAnImpatientFinger) {
    RewardWorld world;
    const uint64_t before = world.Coins();
    UIOpenBoxPage& page = world.OpenBox({world.Won(coins, 10), world.Won(coins, 20), world.Won(gems, 5), world.Won(6001, 3)});
    float passed = 0;
    for (; passed < 9 && !page.btBack->IsActive(); passed += 0.1f) {
        world.TapAnywhere();
        world.RunFor(0.1f - 2 / 60.0f);
    }
    EXPECT_LT(passed, 3.5f) << "the same takes 8 seconds at leisure";
    world.Screens().Hide(page);
    world.RunFor(1);
    EXPECT_EQ(world.Coins(), before + 30);
}

TEST(OpenBox, TurnsAllCardsAtOneTap) {
    RewardWorld world;
    const uint64_t before = world.Coins();
    UIOpenBoxPage& page = world.OpenBox({world.Won(coins, 10), world.Won(coins, 20), world.Won(6001, 3)});
    world.RunFor(2.5f);
    world.Tap(*page.collectAll);
    world.RunFor(3);
    EXPECT_TRUE(page.btBack->IsActive());
    EXPECT_FALSE(page.collectAll->IsActive());
    EXPECT_EQ(world.Coins(), before + 30);
}

TEST(OpenBox, GivesMoreThanThereIsRoomFor) {
    RewardWorld world;
    const uint64_t before = world.Coins();
    UIOpenBoxPage& page = world.OpenBox(std::vector(7, world.Won(coins, 10)));
    world.RunFor(3);
    world.Tap(*page.collectAll);
    world.RunFor(4);
    ASSERT_TRUE(page.btBack->IsActive());
    world.Screens().Hide(page);
    world.RunFor(1);
    EXPECT_EQ(world.Coins(), before + 70);
}

TEST(OpenBox, Pictures) {
    RewardWorld world;
    int vip = 0, premium = 0, skin = 0;
    for (const Club& club : world.clubs->GetClubList()) {
        if (club.Config->Rarity == CustomizationItemRarity::vip) vip = club.Config->QuantityId;
        if (club.Config->Rarity == CustomizationItemRarity::premium) premium = club.Config->QuantityId;
    }
    for (const CustomizationItemData& item : CharacterCustomizationManager::Instance()->GetAllItems())
        if (item.Group == EquipmentUIGroups::skins && item.Config->Rarity == CustomizationItemRarity::premium) skin = item.ID();
    UIOpenBoxPage& page = world.OpenBox({world.Won(coins, 1250), world.Won(vip, 2), world.Won(premium, 14), world.Won(skin, 1)}, 3111);
    world.RunFor(0.5f);
    world.Photograph("box_cards_fly");
    world.RunFor(2.5f);
    world.Photograph("box_cards_wait");
    for (int tap = 0; tap < 12 && !page.btBack->IsActive(); tap++) {
        world.TapAnywhere();
        world.RunFor(0.35f);
        if (tap == 1) world.Photograph("box_card_turns");
        world.RunFor(1.6f);
        if (tap == 2) world.Photograph("box_card_glows");
    }
    world.RunFor(1);
    world.Photograph("box_cards_shown");
}

TEST(OpenBox, PicturesOfWhatComesSeldom) {
    constexpr int freeTicket = 88001, goldenShot = ProductIdsMapper::LuckyShot, power = 9000;
    RewardWorld world;
    const UserProducts& products = *world.player->UserProducts;
    UIOpenBoxPage& page =
        world.OpenBox({world.Won(gems, 20), world.Won(freeTicket, 3), world.Won(goldenShot, 2), world.Won(power, 2)}, 3111);
    EXPECT_EQ(products.GetFreeTicketsAmount(freeTicket), 3);
    EXPECT_EQ(products.GetLuckyShotsOwned(), 2);
    EXPECT_EQ(BallPowerManager::Instance()->GetBallPower(power)->Quantity, 2);
    for (int tap = 0; tap < 16 && !page.btBack->IsActive(); tap++) {
        world.TapAnywhere();
        world.RunFor(2);
    }
    EXPECT_TRUE(page.btBack->IsActive());
    world.RunFor(1);
    world.Photograph("box_cards_seldom");

    for (const Ref<UICard>& card : page.Cards())
        if (const auto* face = card->Object().GetInChildren<UICardBallPower>()) world.Tap(face->Object());
    EXPECT_TRUE(BallPowerManager::Instance()->GetBallPower(power)->IsEquipped) << "a tap on its card puts it on";
}

}  // namespace
