/*
 * Checks rectangle arithmetic, point and size operators and MulDiv against results worked out by
 * hand. The rectangle cases are a table in which one fixed square meets a different partner per
 * row, and one loop puts each row through intersection, union and subtraction. A null rectangle in
 * the table means that the operation must return false as well as clear its result.
 */
#include "platform/base/Geometry.h"

#include <gtest/gtest.h>

#include <limits>

// GoogleTest finds this by argument-dependent lookup, so it must stay in the namespace of CRect.
void PrintTo(const CRect& rect, std::ostream* out) {
    *out << rect.left << ',' << rect.top << ',' << rect.right << ',' << rect.bottom;
}

TEST(Geometry, RectanglesAreCutJoinedAndSubtracted) {
    const CRect a(0, 0, 10, 10);
    const struct {
        CRect second, common, both, rest;
    } cases[] = {
        {{2, 3, 4, 5}, {2, 3, 4, 5}, a, a},
        {{5, -1, 20, 11}, {5, 0, 10, 10}, {0, -1, 20, 11}, {0, 0, 5, 10}},
        {{-5, 0, 3, 10}, {0, 0, 3, 10}, {-5, 0, 10, 10}, {3, 0, 10, 10}},
        {{0, 0, 10, 4}, {0, 0, 10, 4}, a, {0, 4, 10, 10}},
        {{0, 7, 10, 12}, {0, 7, 10, 10}, {0, 0, 10, 12}, {0, 0, 10, 7}},
        {{0, 7, 9, 12}, {0, 7, 9, 10}, {0, 0, 10, 12}, a},
        {a, a, a, {}},
        {{10, 0, 12, 10}, {}, {0, 0, 12, 10}, a},
        {{50, 50, 40, 60}, {}, a, a},
    };
    for (const auto& [second, common, both, rest] : cases) {
        // Starts as neither null nor an expected value, so an operation that fails without writing
        // its result is noticed.
        CRect result(9, 9, 9, 9);
        EXPECT_EQ(result.IntersectRect(a, second), !common.IsRectNull());
        EXPECT_EQ(result, common);
        EXPECT_TRUE(result.UnionRect(a, second));
        EXPECT_EQ(result, both);
        EXPECT_EQ(result.SubtractRect(a, second), !rest.IsRectNull());
        EXPECT_EQ(result, rest);
    }
}

TEST(Geometry, OperatorsMoveAndGrow) {
    CRect rect(CPoint(1, 2), CSize(10, 20));
    EXPECT_EQ(rect + CPoint(1, 1), CRect(2, 3, 12, 23));
    EXPECT_EQ(rect - CSize(1, 1), CRect(0, 1, 10, 21));
    EXPECT_EQ(rect & CRect(5, 5, 100, 7), CRect(5, 5, 11, 7));
    rect.DeflateRect(1, 2, 3, 4);
    EXPECT_EQ(rect, CRect(2, 4, 8, 18));
    rect.TopLeft() += CSize(1, 1);
    EXPECT_EQ(rect, CRect(3, 5, 8, 18));
    EXPECT_TRUE(rect.PtInRect(CPoint(3, 5)));
    // The right edge is outside: x runs from 3 to 7 here.
    EXPECT_FALSE(rect.PtInRect(CPoint(8, 5)));
    EXPECT_EQ(CPoint(MAKELPARAM(-3, 7)), CPoint(-3, 7));
}

TEST(Geometry, MulDivRoundsToNearest) {
    EXPECT_EQ(MulDiv(9, 96, 72), 12);
    EXPECT_EQ(MulDiv(5, 1, 2), 3);
    EXPECT_EQ(MulDiv(-5, 1, 2), -3);
    EXPECT_EQ(MulDiv(5, -1, -2), 3);
    EXPECT_EQ(MulDiv(5, 1, -2), -3);
    EXPECT_EQ(MulDiv(1'000'000, 1'000'000, 1'000'000), 1'000'000);
    // 2147483647 * 3 / 2 does not fit an int, which gives -1 just as a zero divisor does.
    EXPECT_EQ(MulDiv(std::numeric_limits<int>::max(), 3, 2), -1);
    EXPECT_EQ(MulDiv(1, 1, 0), -1);
}
