#pragma once

#include <vector>

#include "platform/app/drawing/Dc.h"
#include "uilib/foundation/DrawManager.h"

/// A white picture to draw on, whose pixels can be read.
class Canvas : public CDC {
public:
    explicit Canvas(int width = 40, int height = 40, COLORREF ground = RGB(255, 255, 255)) {
        CreateCompatibleDC(nullptr);
        bitmap_.Attach(CZavuDrawManager::CreateBitmap32(CSize(width, height)));
        former_ = SelectObject(&bitmap_);
        const CRect all(0, 0, width, height);
        FillSolidRect(&all, ground);
    }
    ~Canvas() override { SelectObject(former_); }

    /// Ends the drawing: a picture belongs to one context at a time.
    HBITMAP Finish() {
        SelectObject(former_);
        return bitmap_;
    }
    std::vector<COLORREF> Pixels(const CRect& rect) const {
        std::vector<COLORREF> pixels;
        for (int y = rect.top; y < rect.bottom; ++y) {
            for (int x = rect.left; x < rect.right; ++x) {
                pixels.push_back(GetPixel(x, y));
            }
        }
        return pixels;
    }
    /// Pixels that are not the colour.
    int CountOther(const CRect& rect, COLORREF color = RGB(255, 255, 255)) const {
        int count = 0;
        for (int y = rect.top; y < rect.bottom; ++y) {
            for (int x = rect.left; x < rect.right; ++x) {
                count += GetPixel(x, y) != color;
            }
        }
        return count;
    }

private:
    CBitmap bitmap_;
    CBitmap* former_;
};
