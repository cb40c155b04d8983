/*
 * Does the arithmetic on plain rectangles that the classes in the header build on. Right and
 * bottom edges lie just outside a rectangle, which is why equal edges mean empty. Functions that
 * combine rectangles work out the outcome before they store it, so the result may be one of the
 * operands.
 */
#include "platform/base/Geometry.h"

#include <algorithm>
#include <limits>

BOOL SetRect(RECT* rect, int left, int top, int right, int bottom) {
    *rect = {left, top, right, bottom};
    return TRUE;
}

BOOL SetRectEmpty(RECT* rect) {
    *rect = {};
    return TRUE;
}

BOOL CopyRect(RECT* rect, const RECT* source) {
    *rect = *source;
    return TRUE;
}

BOOL IsRectEmpty(const RECT* rect) {
    return rect->left >= rect->right || rect->top >= rect->bottom;
}

BOOL EqualRect(const RECT* first, const RECT* second) {
    return first->left == second->left && first->top == second->top && first->right == second->right &&
           first->bottom == second->bottom;
}

BOOL PtInRect(const RECT* rect, POINT point) {
    // Of the edges from 0 to 10, 0 is inside and 10 is not, so rectangles side by side never share
    // a point.
    return point.x >= rect->left && point.x < rect->right && point.y >= rect->top && point.y < rect->bottom;
}

// Negative distances shrink, and may turn the edges round; nothing here puts them right.
BOOL InflateRect(RECT* rect, int dx, int dy) {
    *rect = {rect->left - dx, rect->top - dy, rect->right + dx, rect->bottom + dy};
    return TRUE;
}

BOOL OffsetRect(RECT* rect, int dx, int dy) {
    *rect = {rect->left + dx, rect->top + dy, rect->right + dx, rect->bottom + dy};
    return TRUE;
}

BOOL IntersectRect(RECT* result, const RECT* first, const RECT* second) {
    // The later of the starts and the earlier of the ends: 0 to 10 and 6 to 20 share 6 to 10. When
    // they are apart, the edges come out turned round and count as empty.
    const RECT common{std::max(first->left, second->left), std::max(first->top, second->top),
                      std::min(first->right, second->right), std::min(first->bottom, second->bottom)};
    const bool empty = IsRectEmpty(first) || IsRectEmpty(second) || IsRectEmpty(&common);
    *result = empty ? RECT{} : common;
    return !empty;
}

BOOL UnionRect(RECT* result, const RECT* first, const RECT* second) {
    if (IsRectEmpty(first)) {
        *result = IsRectEmpty(second) ? RECT{} : *second;
    } else if (IsRectEmpty(second)) {
        *result = *first;
    } else {
        *result = {std::min(first->left, second->left), std::min(first->top, second->top),
                   std::max(first->right, second->right), std::max(first->bottom, second->bottom)};
    }
    return !IsRectEmpty(result);
}

// From (0, 0, 10, 10), taking (0, 0, 4, 10) leaves (4, 0, 10, 10). A corner, a hole or a band
// through the middle would leave no single rectangle, so `first` then stays whole.
BOOL SubtractRect(RECT* result, const RECT* first, const RECT* second) {
    RECT rest = *first;
    RECT common;
    if (IntersectRect(&common, first, second)) {
        const bool wholeHeight = common.top == rest.top && common.bottom == rest.bottom;
        const bool wholeWidth = common.left == rest.left && common.right == rest.right;
        if (wholeHeight && wholeWidth) {
            rest = {};
        } else if (wholeHeight && common.left == rest.left) {
            rest.left = common.right;
        } else if (wholeHeight && common.right == rest.right) {
            rest.right = common.left;
        } else if (wholeWidth && common.top == rest.top) {
            rest.top = common.bottom;
        } else if (wholeWidth && common.bottom == rest.bottom) {
            rest.bottom = common.top;
        }
    }
    *result = rest;
    return !IsRectEmpty(result);
}

int MulDiv(int value, int numerator, int denominator) {
    if (denominator == 0) {
        return -1;
    }
    const std::int64_t product = std::int64_t{value} * numerator;
    // Division cuts towards zero, so half the denominator is first added away from zero: 5 * 1 / 2
    // becomes 6 / 2 = 3, and -5 * 1 / 2 becomes -3.
    const std::int64_t half = std::abs(std::int64_t{denominator}) / 2;
    const std::int64_t quotient = (product < 0 ? product - half : product + half) / denominator;
    const bool fits = quotient >= std::numeric_limits<int>::min() && quotient <= std::numeric_limits<int>::max();
    // -1 can also be a true result, so callers cannot tell failure by it alone.
    return fits ? static_cast<int>(quotient) : -1;
}

CRect CSize::operator+(const RECT& rect) const {
    return CRect(rect) + static_cast<SIZE>(*this);
}

// The rectangle is moved back by the size; its edges are not subtracted from the size. The cast
// picks the overload for SIZE.
CRect CSize::operator-(const RECT& rect) const {
    return CRect(rect) - static_cast<SIZE>(*this);
}

CRect CPoint::operator+(const RECT& rect) const {
    return CRect(rect) + static_cast<POINT>(*this);
}

CRect CPoint::operator-(const RECT& rect) const {
    return CRect(rect) - static_cast<POINT>(*this);
}

void CRect::NormalizeRect() {
    SetRect(std::min(left, right), std::min(top, bottom), std::max(left, right), std::max(top, bottom));
}
