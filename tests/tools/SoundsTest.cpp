#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <vector>

#include "engine/storage/Files.h"

/// Every recipe makes something that is heard, leaves room for other sounds and ends without a click.
TEST(Sounds, FitBesideEachOther) {
    const std::string folder = ASSETS "/sounds/";
    int count = 0;
    for (const std::string& file : Files::List(folder)) {
        if (!file.ends_with(".wav")) continue;
        SCOPED_TRACE(file);
        constexpr size_t head = 44;
        const std::string bytes = Files::Read(folder + file).value_or("");
        ASSERT_GT(bytes.size(), head + 1000);
        std::vector<int16_t> values((bytes.size() - head) / 2);
        std::memcpy(values.data(), bytes.data() + head, values.size() * 2);
        int peak = 0;
        for (int value : values) peak = std::max(peak, std::abs(value));
        constexpr int full = 32768;
        EXPECT_GT(peak, full / 20);
        EXPECT_LT(peak, full * 0.56);
        const bool isLoop = file.starts_with("ambience") || file.starts_with("music");
        EXPECT_LT(std::abs(values.back() - (isLoop ? values.front() : 0)), full / 20);
        count++;
    }
    EXPECT_GT(count, 100);
}
