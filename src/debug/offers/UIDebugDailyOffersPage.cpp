#include "debug/offers/UIDebugDailyOffersPage.h"

#include <algorithm>

#include "shop/dailydeals/GolfDailyDealsManager.h"

REGISTER(UIDebugDailyOffersPage, UIDebugPage) {}

void UIDebugDailyOffersPage::Write() {
    WriteOffer("First offer", first);
    WriteOffer("Second offer", second);
    Heading("Into the shop, for half a minute");
    Buttons({{"Main deal alone", [this] { Setup(1); }}, {"With the first", [this] { Setup(2); }}, {"With both", [this] { Setup(3); }}});
    Heading("For longer");
    Buttons({{"The first one twice", [this] { GolfDailyDealsManager::Instance()->SetupTestDeals(first.type, first.isSingle); }}});
}

void UIDebugDailyOffersPage::WriteOffer(const std::string& name, Offer& offer) {
    static const Names types = {"Effect of the hole", "Box", "Club", "Coins and gems", "Any premium club", "Ball"};
    Choice(name, types, types[static_cast<size_t>(offer.type)],
           [&offer](const std::string& chosen) { offer.type = static_cast<int>(std::ranges::find(types, chosen) - types.begin()); });
    Switch(name + " is one thing", offer.isSingle);
}

void UIDebugDailyOffersPage::Setup(int count) const {
    GolfDailyDealsManager::Instance()->SetupTestDealsFromOption(count, first.isSingle ? 1 : 2, first.type, second.isSingle ? 1 : 2,
                                                                second.type);
}
