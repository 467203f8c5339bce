#include "ui/ScreenLayouts.h"
#include "ui/UiWorld.h"

// Here every room is known, so no layout is passed over.
TEST(ScreenLayouts, AllResolve) {
    UiWorld world;
    EXPECT_EQ(ScreenLayouts::ExpectAllResolve(), std::vector<std::string>());
    EXPECT_TRUE(Types::CheckBases());
}
