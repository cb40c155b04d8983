#pragma once

#include "platform/app/drawing/Dc.h"

/// The library's small signs: arrows, check marks, crosses. They are drawn from shapes, so they are sharp at any scale.
class CZavuMenuImages {
public:
    // Numbers of the signs.
    static constexpr int kArrowDown = 0;
    static constexpr int kArrowRight = 1;
    static constexpr int kCheck = 2;
    static constexpr int kClose = 5;
    static constexpr int kArrowUp = 7;
    static constexpr int kShowAll = 8;  ///< two chevrons, downwards
    static constexpr int kArrowLeft = 9;
    static constexpr int kRadio = 12;
    static constexpr int kLargeArrowDown = 13;
    static constexpr int kLargeArrowRight = 14;
    static constexpr int kUnpinned = 15;
    static constexpr int kPinned = 16;
    static constexpr int kLargeArrowLeft = 17;
    static constexpr int kMarkerRight = 20;
    static constexpr int kMarkerLeft = 21;
    static constexpr int kLargeArrowUp = 24;

    // Numbers of the colour sets.
    static constexpr int kBlack = 0;
    static constexpr int kGray = 1;
    static constexpr int kLightGray = 2;
    static constexpr int kWhite = 3;
    static constexpr int kDarkGray = 4;

    /// 9 x 9 at 96 pixels an inch.
    static CSize Size();
    /// A size of 0 is the natural one. FALSE: there is no such sign.
    static BOOL Draw(CDC* dc, int glyph, CPoint topLeft, int colorSet = kBlack, CSize size = CSize(0, 0));
    static BOOL DrawCentered(CDC* dc, int glyph, const CRect& rect, int colorSet = kBlack, CSize size = CSize(0, 0));
    /// The set that stands out from a background, or is like a text's colour: black or white.
    static int GetSetForBackground(COLORREF color, BOOL isBackground = TRUE);
};
