#include "customization/Wardrobe.h"
#include "customization/screens/ItemsListAdapter.h"
#include "customization/screens/UIClubsItemSelector.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "customization/screens/UIPopupInfoStats.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "menu/UIFooter.h"
#include "protocol/Profile.h"
#include "ui/popups/UIBalloon.h"

namespace {

class CustomizePageTest : public testing::Test {
protected:
    CustomizePageTest() {
        world.player->ActivityDetails->SetLevel(9);
        world.player->CurrenciesData->SoftCurrency = 25'000;
        world.player->CurrenciesData->HardCurrency = 40;
        for (int item : {2, 6, 11, 13, 19, 21, 1004, 1007, 1010, 1501, 1505, 1508}) world.Own(item);
        for (auto [club, level, cards] :
             {std::tuple{500, 3, 30}, {501, 1, 2}, {502, 2, 9}, {504, 1, 1}, {600, 2, 7}, {602, 1, 4}, {700, 1, 3}})
            world.clubs->UpdateClubQuantity(club, level, cards);
    }
    ~CustomizePageTest() override { UICustomizationTabsPage::AreaToBeShownAtStartUp.clear(); }
    UICustomizationTabsPage& Open() {
        auto& page = *world.Screens().Show<UICustomizationTabsPage>();
        world.RunFor(1);
        return page;
    }
    void Tap(const SceneObject* what) {
        ASSERT_NE(what, nullptr);
        world.Tap(*what);
        world.RunFor(0.6);
    }
    static SceneObject* CardOf(UICustomizationTabsPage& page, int club) {
        for (UIClubItem* card : page.Object().GetAllInChildren<UIClubItem>())
            if (card->ClubId() == club && card->IndexInScroller > 0) return &card->Object();
        return nullptr;
    }
    static SceneObject* CellOf(UICustomizationTabsPage& page, int item) {
        for (UICustomizationItem* cell : page.Object().GetAllInChildren<UICustomizationItem>())
            if (cell->ItemId() == item && cell->IndexInScroller > 0) return &cell->Object();
        return nullptr;
    }

    Wardrobe world;
};

TEST_F(CustomizePageTest, TapsWearAndUpgrade) {
    UICustomizationTabsPage& page = Open();
    Tap(CardOf(page, 502)->Find("upgrade"));
    EXPECT_TRUE(world.clubs->WaitingUpdateData());
    EXPECT_EQ(UICustomizationTabsPage::ActiveAnimations, 1);
    Tap(CardOf(page, 501)->Find("land"));
    EXPECT_TRUE(world.clubs->IsEquipped(500)) << "taps wait for the upgrade";
    world.AnswerUpgrade("502");
    world.RunFor(2);
    EXPECT_EQ(CardOf(page, 502)->FindDeep("TfLevel")->Get<Text>()->GetText(), "3");
    EXPECT_EQ(UICustomizationTabsPage::ActiveAnimations, 0);

    Tap(CardOf(page, 501)->Find("land"));
    EXPECT_TRUE(world.clubs->IsEquipped(501));
    EXPECT_TRUE(CardOf(page, 501)->Find("EquippedObj")->IsActive());
    EXPECT_FALSE(CardOf(page, 500)->Find("EquippedObj")->IsActive());
    EXPECT_EQ(page.bagStrip->content->Object().Child(0)->Get<UIClubItem>()->ClubId(), 501);

    Tap(page.Object().Find("tabs/effects"));
    Tap(CellOf(page, 6));
    EXPECT_TRUE(world.worn->IsEquipped(CustomizationSlotId::BallItems, 6));
    EXPECT_EQ(page.EquippedItems[0]->ItemId(), 6);
    Tap(CellOf(page, 1));
    EXPECT_TRUE(world.worn->IsEquipped(CustomizationSlotId::BallItems, 6)) << "the other one isn't owned";
    EXPECT_EQ(world.player->UserProducts->NewItemsCount(), 11);
    world.Screens().HideAll<UIPage>();
    world.RunFor(0.5);
    EXPECT_EQ(world.player->UserProducts->NewItemsCount(), 0);
}

TEST_F(CustomizePageTest, WhatIsLockedSaysHowToGetIt) {
    UICustomizationTabsPage& page = Open();
    Tap(page.Object().Find("tabs/effects"));
    Tap(CellOf(page, 1));
    const auto& balloon = *world.Screens().Get<UIBalloon>();
    EXPECT_TRUE(balloon.IsShown());
    EXPECT_NE(balloon.text->GetText().find("box"), std::string::npos);
    world.Capture("locked_item_tapped");
    world.RunFor(4);
    EXPECT_FALSE(balloon.IsShown());

    auto& popup = *world.Screens().Show<UIPopupInfoStats>();
    world.RunFor(0.6);
    Input::Tap({20, static_cast<float>(Screen::Height()) / 2});
    world.RunFor(0.6);
    EXPECT_FALSE(popup.IsShown()) << "a tap outside closes what is only read";
}

// An upgrade that is answered after the page has closed leaves the page as any other one.
TEST_F(CustomizePageTest, AnUpgradeOutlivesThePage) {
    UICustomizationTabsPage& page = Open();
    Tap(CardOf(page, 502)->Find("upgrade"));
    world.Screens().HideAll<UIPage>();
    world.RunFor(0.5);
    EXPECT_EQ(UICustomizationTabsPage::ActiveAnimations, 0);
    world.AnswerUpgrade("502");
    Open();
    EXPECT_EQ(CardOf(page, 502)->FindDeep("TfLevel")->Get<Text>()->GetText(), "3");
    EXPECT_FALSE(CardOf(page, 502)->Find("upgrade")->IsActive());
}

TEST_F(CustomizePageTest, WhatIsWornLeadsToItsSection) {
    UICustomizationTabsPage& page = Open();
    const auto isAtTop = [&](UISectionScroller& scroller, const std::string& name, const std::string& next) {
        const float header = page.TabsSelectorTransform->WorldCorners()[0].y;
        const float top = RectPlace::Of(scroller.GetArea(name)->Object()).WorldCorners()[1].y;
        return std::abs(header - top) < 0.02f && top > RectPlace::Of(scroller.GetArea(next)->Object()).WorldCorners()[1].y;
    };
    EXPECT_TRUE(isAtTop(*page.clubsScroller, "Grass", "Sand"));
    Tap(page.bagStrip->content->Object().Child(1));
    EXPECT_TRUE(isAtTop(*page.clubsScroller, "Sand", "Grass"));
    Tap(page.Object().Find("tabs/effects"));
    EXPECT_TRUE(isAtTop(*page.effectsScroller, "skins", "ballTrail"));
    Tap(&page.EquippedItems[1]->Object());
    EXPECT_TRUE(isAtTop(*page.effectsScroller, "ballTrail", "skins"));

    world.Screens().HideAll<UIPage>();
    world.RunFor(0.5);
    Open();
    EXPECT_TRUE(isAtTop(*page.effectsScroller, "ballTrail", "skins")) << "it opens where it was left";

    page.effectsScroller->MyScrollerContent->SetAnchoredPosition({0, 300});
    world.RunFor(0.2);
    world.catalogue->Initialize();  // as after each content pack
    world.RunFor(0.2);
    EXPECT_NEAR(page.effectsScroller->ScrollPosition(), 300, 1);
    EXPECT_NE(CellOf(page, 1007), nullptr);
}

// Cards of clubs in collections and deals, and lists and tabs for other pages.
TEST_F(CustomizePageTest, CardsStandElsewhereToo) {
    UIClubItem& card = *world.Show(R"(<clubCard/>)").GetInChildren<UIClubItem>();
    card.SetupForCollection(502);
    EXPECT_TRUE(card.UpgradeGO->Object().IsActive());
    card.Signal_OnClubUpgradeInCollectionRelease();
    world.RunFor(2);
    EXPECT_FALSE(card.UpgradeGO->Object().IsActive()) << "the server hasn't answered";
    world.AnswerUpgrade("502");
    world.RunFor(0.2);
    EXPECT_EQ(card.TfLevel->GetText(), "3");
    card.SetupForCollection(503);
    EXPECT_EQ(card.TfUnlockLabel->GetText(), "Find it in boxes");

    golf::user_data somebody;
    somebody.level = 1;
    somebody.equipped_items_level = {4};
    for (auto [club, place, level] : {std::tuple{502, 0, "4"}, {502, 1, "1"}, {700, 0, ""}}) {
        card.SetupForUserProfile(*world.clubs->GetClub(club), &somebody, place);
        EXPECT_EQ(card.TfLevel->GetText(), level);
        EXPECT_EQ(card.LockedObj->IsActive(), club == 700) << "the ice is closed to beginners";
    }

    card.Setup(*world.clubs->GetClub(501));
    EXPECT_EQ(card.TfExp->GetText(), "2/4");
    world.clubs->UpdateClubQuantity(501, 1, 4);
    card.AnimateExpFromCurrentToActual();
    world.RunFrame();
    EXPECT_EQ(card.TfExp->GetText(), "3/4");
    world.RunFor(2);
    EXPECT_TRUE(card.UpgradeGO->Object().IsActive());

    auto& list = *world.Show(R"(<list type="ItemsListAdapter" size="200 600"><itemCell/></list>)").GetInChildren<ItemsListAdapter>();
    list.Initialize({0, 1, 2, 3, 4, 5, 6, 11, 13, 19});
    world.RunFrame();
    EXPECT_EQ(list.GetActualItemIdx(), 0);
    list.ISmoothScrollTo(7, 0.2f, 0.5f);
    world.RunFor(0.4);
    EXPECT_GT(list.GetActualItemIdx(), 4);

    auto& tab = *world.Show(R"(<terrainTab clubType="Sand"/>)").GetInChildren<UIClubsItemSelector>();
    tab.SetUpgradeCount(2);
    tab.ToggleSelectedStatus(true);
    EXPECT_EQ(tab.tfTitle->GetText() + " " + tab.tfUpgradeCount->GetText(), "Sand clubs 2");
    tab.SetLockedActive(true);
    EXPECT_FALSE(tab.upgradeCountGO->IsActive());
}

// What a player sees
TEST_F(CustomizePageTest, Pictures) {
    const auto capture = [&](const std::string& name) {
        world.Capture("customize/" + name);
        Picture::Rest();  // until the next one: drawing takes nearly all the time
    };
    UICustomizationTabsPage& page = Open();
    capture("clubs");
    page.Signal_EffectsRelease();
    world.worn->Equip(CustomizationSlotId::BallItems, 13);
    world.worn->Equip(CustomizationSlotId::BallItems, 1007);
    world.RunFor(1);
    world.Capture("customize/balls");
    for (int i = 0; i < 30; i++) world.RunFrame();
    capture("balls");
}

}  // namespace
