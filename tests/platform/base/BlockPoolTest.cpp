#include <gtest/gtest.h>

#include <cstring>
#include <random>
#include <vector>

#include "platform/base/system/BlockPool.h"

namespace {

TEST(BlockPoolTest, BlocksNeverOverlapHoweverTheyComeAndGo) {
    constexpr std::size_t kSize = 136;
    constexpr int kMost = 60'000;  // of several slabs
    constinit static BlockPool pool(kSize);
    std::mt19937 random(7);
    std::vector<std::pair<unsigned char*, unsigned char>> taken;
    const auto isWhole = [](const auto& block) {
        return std::all_of(block.first, block.first + kSize, [&](unsigned char byte) { return byte == block.second; });
    };
    for (const int wanted : {kMost, 100, kMost, 0, kMost / 2, 0}) {
        while (std::ssize(taken) != wanted) {
            const bool takes = std::ssize(taken) < wanted ? random() % 4 != 0 : random() % 4 == 0;
            if (takes) {
                const auto mark = static_cast<unsigned char>(random());
                taken.emplace_back(static_cast<unsigned char*>(pool.Take()), mark);
                std::memset(taken.back().first, mark, kSize);
            } else if (!taken.empty()) {
                std::swap(taken[random() % taken.size()], taken.back());
                ASSERT_TRUE(isWhole(taken.back()));
                pool.GiveBack(taken.back().first);
                taken.pop_back();
            }
        }
        ASSERT_TRUE(std::ranges::all_of(taken, isWhole));
    }
}

}  // namespace
