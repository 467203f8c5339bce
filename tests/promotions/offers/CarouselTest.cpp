#include <gmock/gmock.h>

#include "promotions/offers/Carousel.h"

using namespace Orv_PromotionSystem;
using testing::ElementsAre;

static std::vector<std::string> told;

namespace {

struct Slide final : CarouselItem {
    using CarouselItem::CarouselItem;
    void NotifyActivation(bool forward) override { told.push_back(ItemId() + (forward ? "+" : "-")); }
    void DeactivateImmediately() override { OnDeactivated(true); }
    void Dispose() override { told.push_back(ItemId() + " left"); }
};

}  // namespace

TEST(Carousel, TurnsInTheOrderOfImportance) {
    Carousel carousel;
    for (const auto& [id, priority] : {std::pair("a", 1), {"b", 5}, {"c", 5}, {"b", 9}})
        carousel.AddItem(std::make_shared<Slide>(id, priority));
    carousel.Refresh();
    carousel.AdvanceCurrentItem(false);
    carousel.AdvanceCurrentItem(true);
    carousel.AdvanceCurrentItem(true);
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("b+", "a-", "b+", "c+"));

    carousel.RemoveItem("c");
    carousel.RemoveItem("a");
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("c left", "b+")) << "the other one goes between two turns";
    carousel.RemoveItem("b");
    EXPECT_EQ(carousel.CurrentItem(), nullptr);
    EXPECT_TRUE(carousel.GetPresentableItems().empty());
    told.clear();
}
