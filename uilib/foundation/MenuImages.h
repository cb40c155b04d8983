#pragma once

#include "platform/app/drawing/Dc.h"

/// The library's small signs: arrows, check marks, crosses. They are drawn from shapes, so they are sharp at any scale.
class CZavuMenuImages {
public:
    // Numbers of the signs.
    static constexpr int kArrowDown = 0;
    static constexpr int kArrowRight = 1;
    static constexpr int kCheck = 2;
    static constexpr int kMinimize = 3;
    static constexpr int kRestore = 4;
    static constexpr int kClose = 5;
    static constexpr int kMaximize = 6;
    static constexpr int kArrowUp = 7;
    static constexpr int kShowAll = 8;  ///< two chevrons, downwards
    static constexpr int kArrowLeft = 9;
    static constexpr int kSmallClose = 10;
    static constexpr int kMoreButtons = 11;  ///< two chevrons, to the right
    static constexpr int kRadio = 12;
    static constexpr int kLargeArrowDown = 13;
    static constexpr int kLargeArrowRight = 14;
    static constexpr int kUnpinned = 15;
    static constexpr int kPinned = 16;
    static constexpr int kLargeArrowLeft = 17;
    static constexpr int kArrowFirst = 18;
    static constexpr int kArrowLast = 19;
    static constexpr int kMarkerRight = 20;
    static constexpr int kMarkerLeft = 21;
    static constexpr int kHollowArrowRight = 22;
    static constexpr int kHollowArrowLeft = 23;
    static constexpr int kLargeArrowUp = 24;
    static constexpr int kSmallMoreLeft = 25;  ///< two small arrows
    static constexpr int kHelp = 26;
    static constexpr int kWideArrowLeft = 27;
    static constexpr int kWideArrowRight = 28;
    static constexpr int kCustomizeDown = 29;  ///< an arrow under a bar
    static constexpr int kCustomizeLeft = 30;
    static constexpr int kSmallMoreRight = 31;
    static constexpr int kSmallMoreDown = 32;
    static constexpr int kLargeCustomizeDown = 33;
    static constexpr int kBoldClose = 34;
    static constexpr int kLaunch = 35;  ///< an arrow out of a corner
    static constexpr int kChevronUp = 36;
    static constexpr int kChevronDown = 37;

    // Numbers of the colour sets.
    static constexpr int kBlack = 0;
    static constexpr int kGray = 1;
    static constexpr int kLightGray = 2;
    static constexpr int kWhite = 3;
    static constexpr int kDarkGray = 4;
    static constexpr int kSecondBlack = 5;  ///< looks may give it another colour than the first

    /// 9 x 9 at 96 pixels an inch.
    static CSize Size();
    /// A size of 0 is the natural one. FALSE: there is no such sign.
    static BOOL Draw(CDC* dc, int glyph, CPoint topLeft, int colorSet = kBlack, CSize size = CSize(0, 0));
    static BOOL DrawCentered(CDC* dc, int glyph, const CRect& rect, int colorSet = kBlack, CSize size = CSize(0, 0));
    /// The set that stands out from a background, or is like a text's colour: black or white.
    static int GetSetForBackground(COLORREF color, BOOL isBackground = TRUE);
    /// From now on the set has this colour; CLR_NONE: its own again.
    static void CreateColorSet(int colorSet, COLORREF color);
};
