#include "journeys/screens/MenuScreens.h"
#include "seasons/pass/UISeasonMenu.h"
#include "seasons/pass/UISeasonPassPopup.h"
#include "seasons/pass/UISeasonUnlockPopup.h"
#include "ui/screens/UIManager.h"

namespace {

using Status = SeasonManager::SeasonStatusServerData;

/// Somebody on rank 7 who has claimed a few prizes.
Status OnTheWay(SeasonState state = SeasonState::ACTIVE) {
    return {.ID = "season_1",
            .state = state,
            .claimedPrizes = {{0, PrizeType::FREE}, {1, PrizeType::FREE}},
            .secsToEnd = 1'100'000,
            .points = 190};
}

std::function<void()> During(Status status, const char* screen) {
    return [=] {
        SeasonManager::Instance()->OnSeasonStatusReceived(status, true);
        UIManager::Instance->Show(screen);
    };
}

Status With(Status status, void (*change)(Status&)) {
    change(status);
    return status;
}

}  // namespace

static const MenuScreens seasons = {
    {"UIMain_season_claim", During(OnTheWay(), "UIMain")},
    {"UIMain_season", During(With(OnTheWay(),
                                  [](Status& now) {
                                      now.points = 10, now.claimedPrizes = {{0, PrizeType::FREE}};
                                  }),
                             "UIMain")},
    {"UIMain_season_soon", During({.ID = "season_2", .state = SeasonState::COMINGSOON, .secsToStart = 80'000}, "UIMain")},
    {"UIMain_season_over", During(With(OnTheWay(SeasonState::EXTENDED),
                                       [](Status& now) {
                                           now.points = 0, now.claimedPrizes = {{0, PrizeType::FREE}};
                                       }),
                                  "UIMain")},
    {"UISeasonMenu", During(OnTheWay(), "UISeasonMenu")},
    {"UISeasonMenu_begin", During(With(OnTheWay(), [](Status& now) { now.points = 0, now.claimedPrizes = {}; }), "UISeasonMenu")},
    {"UISeasonMenu_pass", During(With(OnTheWay(), [](Status& now) { now.isPremiumUser = true; }), "UISeasonMenu")},
    {"UISeasonMenu_summer", During(With(OnTheWay(), [](Status& now) { now.ID = "season_2", now.points = 700; }), "UISeasonMenu")},
    {"UISeasonMenu_last", During(With(OnTheWay(),
                                      [](Status& now) {
                                          now.points = 2465;
                                          now.claimedPrizes.clear();
                                          now.isPremiumUser = true;
                                          for (int rank = 0; rank < 29; rank++)
                                              for (PrizeType type : {PrizeType::FREE, PrizeType::PREMIUM1})
                                                  now.claimedPrizes.push_back({rank, type});
                                      }),
                                 "UISeasonMenu")},
    {"UISeasonPassPopup", During(With(OnTheWay(), [](Status& now) { now.points = 0; }), "UISeasonPassPopup")},
    {"UISeasonPassPopup_prizes",
     [] {
         SeasonManager::Instance()->OnSeasonStatusReceived(OnTheWay(), true);
         UISeasonPassPopup::Offer();
     }},
    {"UISeasonSkipRankPopup", During(OnTheWay(), "UISeasonSkipRankPopup")},
    {"UISeasonWelcomePopup", During(OnTheWay(), "UISeasonWelcomePopup")},
    {"UISeasonInfoPopup", During(OnTheWay(), "UISeasonInfoPopup")},
    {"UISeasonCongratulationsPopup", During(OnTheWay(), "UISeasonCongratulationsPopup")},
    {"UISeasonUnlockPopup",
     [] {
         SeasonManager::Instance()->OnSeasonStatusReceived(OnTheWay(), true);
         UIManager::Instance->Show<UISeasonUnlockPopup>()->Setup(true);
     }},
};
