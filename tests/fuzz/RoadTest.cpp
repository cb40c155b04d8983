#include "tests/fuzz/road/Road.h"

#include <gtest/gtest.h>

#include "tests/fuzz/road/Mutator.h"
#include "tests/fuzz/road/SampleBackups.h"

namespace {

using fuzz::Change;
using fuzz::Reading;

class Sample : public testing::TestWithParam<std::size_t> {
protected:
    Reading reading(std::uint8_t flags = 0) const { return {static_cast<std::uint8_t>(GetParam()), flags}; }
};

/// A fuzzer whose seeds are refused, or whose changes hit nothing, would find nothing and look fine.
TEST_P(Sample, IsSoundUntilItIsSpoilt) {
    const fuzz::Outcome sound = fuzz::walkSpoilt({reading()});
    EXPECT_GT(sound.rows, 0);
    EXPECT_EQ(sound.losses, 0);

    const Change wipe{.action = Change::Action::WipeUnit, .group = Change::Group::Rows};
    EXPECT_GT(fuzz::walkSpoilt({reading(), {wipe}}).losses, 0);
    const Change cut{.action = Change::Action::CutFile, .group = Change::Group::Allocation};
    EXPECT_EQ(fuzz::walkSpoilt({reading(), {cut}}).rows, 0);

    const fuzz::Outcome mended = fuzz::walkSpoilt({reading(Reading::Advanced)});
    EXPECT_EQ(mended.rows, sound.rows);
    EXPECT_EQ(mended.losses, 0);
}

/// The same inputs in every run, and with the compiler that builds the product.
TEST_P(Sample, SurvivesChanges) {
    fuzz::Mutator mutator(1);
    for (std::uint8_t flags = 0; flags < 16; ++flags) {
        fuzz::Input input{reading(flags)};
        for (int step = 0; step < 20; ++step) {
            mutator.mutate(input);
            ASSERT_NO_THROW(fuzz::walkSpoilt(input)) << "flags " << int{flags} << ", step " << step;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(All, Sample, testing::Range(std::size_t{0}, fuzz::sampleCount()));

}  // namespace
