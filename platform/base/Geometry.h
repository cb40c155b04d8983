/*
 * Gives the plain SIZE, POINT and RECT structures constructors and operators, and declares the
 * functions on rectangles that CRect uses. The classes add no fields, so they convert freely to
 * and from the plain structures. Adding a point or a size to a rectangle moves it, while adding a
 * rectangle's address widens it by four margins. Rectangles may be empty or turned round, and most
 * operations keep them so.
 */
#pragma once

#include "platform/base/Types.h"

// This and the next two return TRUE whatever the values, so the result tells nothing about the
// rectangle.
BOOL SetRect(RECT* rect, int left, int top, int right, int bottom);
BOOL SetRectEmpty(RECT* rect);
BOOL CopyRect(RECT* rect, const RECT* source);
/// No width or no height; what is turned round is empty too.
BOOL IsRectEmpty(const RECT* rect);
BOOL EqualRect(const RECT* first, const RECT* second);
// The left and top edges belong to the rectangle, the right and bottom ones do not.
BOOL PtInRect(const RECT* rect, POINT point);
// `dx` is added on both sides, so the width grows by twice as much: 10 wide with dx 2 becomes 14.
BOOL InflateRect(RECT* rect, int dx, int dy);
BOOL OffsetRect(RECT* rect, int dx, int dy);
/// FALSE and an empty rectangle when the two share nothing.
BOOL IntersectRect(RECT* result, const RECT* first, const RECT* second);
/// The smallest rectangle round both; empty ones do not count.
BOOL UnionRect(RECT* result, const RECT* first, const RECT* second);
/// Takes `second` away only where a rectangle remains, that is, where it covers `first` from edge to edge.
BOOL SubtractRect(RECT* result, const RECT* first, const RECT* second);

/// value * numerator / denominator in 64 bits, rounded to nearest, halves away from zero; -1 when that does not
/// fit or the denominator is 0.
int MulDiv(int value, int numerator, int denominator);

/// Of the plain structures, so that the classes below compare with them and with one another, on either side.
constexpr bool operator==(SIZE first, SIZE second) {
    return first.cx == second.cx && first.cy == second.cy;
}
constexpr bool operator==(POINT first, POINT second) {
    return first.x == second.x && first.y == second.y;
}
// Compares the edges as they stand: two empty rectangles with different edges are not equal.
inline bool operator==(const RECT& first, const RECT& second) {
    return EqualRect(&first, &second) != FALSE;
}

// CSize names both classes in its operators before they are defined; this is enough for
// declarations, but not for bodies.
class CPoint;
class CRect;

class CSize : public SIZE {
public:
    constexpr CSize() : SIZE{0, 0} {}
    constexpr CSize(int width, int height) : SIZE{width, height} {}
    // Implicit, so that a plain SIZE can be given wherever a CSize is wanted.
    constexpr CSize(SIZE size) : SIZE(size) {}
    // Explicit, so that a position is not taken for a size by accident.
    constexpr explicit CSize(POINT point) : SIZE{point.x, point.y} {}
    // The low word is the width, the high word the height. The casts to SHORT keep the sign:
    // 0xFFFF0010 gives width 16 and height -1.
    constexpr explicit CSize(DWORD size) : SIZE{static_cast<SHORT>(LOWORD(size)), static_cast<SHORT>(HIWORD(size))} {}

    constexpr void SetSize(int width, int height) { *this = CSize(width, height); }
    constexpr void operator+=(SIZE size) { SetSize(cx + size.cx, cy + size.cy); }
    constexpr void operator-=(SIZE size) { SetSize(cx - size.cx, cy - size.cy); }
    constexpr CSize operator+(SIZE size) const { return {cx + size.cx, cy + size.cy}; }
    constexpr CSize operator-(SIZE size) const { return {cx - size.cx, cy - size.cy}; }
    constexpr CSize operator-() const { return {-cx, -cy}; }
    // Defined after CPoint, whose full definition the body needs.
    constexpr CPoint operator+(POINT point) const;
    constexpr CPoint operator-(POINT point) const;
    CRect operator+(const RECT& rect) const;
    CRect operator-(const RECT& rect) const;
};

class CPoint : public POINT {
public:
    constexpr CPoint() : POINT{0, 0} {}
    constexpr CPoint(int left, int top) : POINT{left, top} {}
    constexpr CPoint(POINT point) : POINT(point) {}
    // Explicit for the same reason as the way from point to size.
    constexpr explicit CPoint(SIZE size) : POINT{size.cx, size.cy} {}
    /// The point of a mouse message.
    constexpr explicit CPoint(LPARAM packed) : POINT{GET_X_LPARAM(packed), GET_Y_LPARAM(packed)} {}

    constexpr void SetPoint(int left, int top) { *this = CPoint(left, top); }
    constexpr void Offset(int dx, int dy) { SetPoint(x + dx, y + dy); }
    constexpr void Offset(POINT distance) { Offset(distance.x, distance.y); }
    constexpr void Offset(SIZE distance) { Offset(distance.cx, distance.cy); }
    constexpr void operator+=(SIZE size) { Offset(size); }
    // Both parts are negated and go through Offset, like the additions.
    constexpr void operator-=(SIZE size) { Offset(-size.cx, -size.cy); }
    constexpr void operator+=(POINT point) { Offset(point); }
    constexpr void operator-=(POINT point) { Offset(-point.x, -point.y); }
    constexpr CPoint operator+(SIZE size) const { return {x + size.cx, y + size.cy}; }
    constexpr CPoint operator-(SIZE size) const { return {x - size.cx, y - size.cy}; }
    // The sum of two points is a point, but their difference is a size, the distance between them.
    constexpr CPoint operator+(POINT point) const { return {x + point.x, y + point.y}; }
    constexpr CSize operator-(POINT point) const { return {x - point.x, y - point.y}; }
    constexpr CPoint operator-() const { return {-x, -y}; }
    CRect operator+(const RECT& rect) const;
    CRect operator-(const RECT& rect) const;
};

// Stands here because a CPoint can be returned only once its class is complete.
constexpr CPoint CSize::operator+(POINT point) const {
    return {cx + point.x, cy + point.y};
}
constexpr CPoint CSize::operator-(POINT point) const {
    return {cx - point.x, cy - point.y};
}

/// A rectangle that also serves wherever a `RECT*` is asked for. Nothing normalises it but `NormalizeRect`.
class CRect : public RECT {
public:
    constexpr CRect() : RECT{0, 0, 0, 0} {}
    constexpr CRect(int l, int t, int r, int b) : RECT{l, t, r, b} {}
    constexpr CRect(const RECT& rect) : RECT(rect) {}
    // Reads through the pointer at once, so it must not be null.
    constexpr CRect(const RECT* rect) : RECT(*rect) {}
    // The right and bottom edges are worked out: position (10, 20) with size (30, 5) gives (10,
    // 20, 40, 25).
    constexpr CRect(POINT position, SIZE size)
        : RECT{position.x, position.y, position.x + size.cx, position.y + size.cy} {}
    constexpr CRect(POINT topLeft, POINT bottomRight) : RECT{topLeft.x, topLeft.y, bottomRight.x, bottomRight.y} {}

    // Negative when the edges are turned round; call NormalizeRect first where a true width is
    // needed.
    constexpr int Width() const { return right - left; }
    constexpr int Height() const { return bottom - top; }
    constexpr CSize Size() const { return {Width(), Height()}; }
    /// The first two corners can be written through.
    CPoint& TopLeft() { return *reinterpret_cast<CPoint*>(&left); }
    // Relies on `right` and `bottom` lying side by side as x and y do in a point. The reference is
    // good only as long as the rectangle lives.
    CPoint& BottomRight() { return *reinterpret_cast<CPoint*>(&right); }
    constexpr CPoint TopLeft() const { return {left, top}; }
    constexpr CPoint BottomRight() const { return {right, bottom}; }
    // Halves are cut towards zero: edges 0 and 5 give 2, -5 and 0 give -2.
    constexpr CPoint CenterPoint() const { return {(left + right) / 2, (top + bottom) / 2}; }

    // Lets a CRect be passed without `&` to functions that fill or change a rectangle.
    operator RECT*() { return this; }
    operator const RECT*() const { return this; }

    // The leading `::` is needed here and below: without it the member of the same name would be
    // found, not the free function.
    bool IsRectEmpty() const { return ::IsRectEmpty(this) != FALSE; }
    // Stricter than empty: (5, 5, 5, 5) is empty but not null.
    constexpr bool IsRectNull() const { return left == 0 && right == 0 && top == 0 && bottom == 0; }
    bool PtInRect(POINT point) const { return ::PtInRect(this, point) != FALSE; }
    bool EqualRect(const RECT* other) const { return ::EqualRect(this, other) != FALSE; }

    constexpr void SetRect(int l, int t, int r, int b) { *this = CRect(l, t, r, b); }
    constexpr void SetRect(POINT topLeft, POINT bottomRight) { *this = CRect(topLeft, bottomRight); }
    constexpr void SetRectEmpty() { *this = CRect(); }
    constexpr void CopyRect(const RECT* source) { *this = CRect(source); }

    void InflateRect(int dx, int dy) { ::InflateRect(this, dx, dy); }
    void InflateRect(SIZE size) { InflateRect(size.cx, size.cy); }
    // The four values are margins for the four sides, not a place.
    void InflateRect(const RECT* edges) { InflateRect(edges->left, edges->top, edges->right, edges->bottom); }
    // (0, 0, 10, 10) with margins 1, 2, 3, 4 becomes (-1, -2, 13, 14).
    constexpr void InflateRect(int l, int t, int r, int b) { SetRect(left - l, top - t, right + r, bottom + b); }
    // More than half the width turns the edges round: from 0 to 10 with dx 6 gives left 6 and
    // right 4.
    void DeflateRect(int dx, int dy) { InflateRect(-dx, -dy); }
    void DeflateRect(SIZE size) { DeflateRect(size.cx, size.cy); }
    void DeflateRect(const RECT* edges) { DeflateRect(edges->left, edges->top, edges->right, edges->bottom); }
    constexpr void DeflateRect(int l, int t, int r, int b) { InflateRect(-l, -t, -r, -b); }

    void OffsetRect(int dx, int dy) { ::OffsetRect(this, dx, dy); }
    void OffsetRect(POINT distance) { OffsetRect(distance.x, distance.y); }
    void OffsetRect(SIZE distance) { OffsetRect(distance.cx, distance.cy); }
    // The width is taken before anything is stored, so it survives the move: 10 to 30 moved to 5
    // becomes 5 to 25.
    constexpr void MoveToX(int x) { SetRect(x, top, x + Width(), bottom); }
    constexpr void MoveToY(int y) { SetRect(left, y, right, y + Height()); }
    constexpr void MoveToXY(int x, int y) { SetRect(x, y, x + Width(), y + Height()); }
    constexpr void MoveToXY(POINT position) { MoveToXY(position.x, position.y); }

    /// Swaps edges that are turned round.
    void NormalizeRect();
    // What this rectangle held before is replaced, unless it is itself passed as an operand. FALSE
    // means that it is now empty.
    BOOL IntersectRect(const RECT* first, const RECT* second) { return ::IntersectRect(this, first, second); }
    BOOL UnionRect(const RECT* first, const RECT* second) { return ::UnionRect(this, first, second); }
    BOOL SubtractRect(const RECT* first, const RECT* second) { return ::SubtractRect(this, first, second); }

    void operator+=(POINT distance) { OffsetRect(distance); }
    void operator+=(SIZE distance) { OffsetRect(distance); }
    // Unlike the two above, this does not move the rectangle but widens it by margins.
    void operator+=(const RECT* edges) { InflateRect(edges); }
    void operator-=(POINT distance) { OffsetRect(-distance.x, -distance.y); }
    void operator-=(SIZE distance) { OffsetRect(-distance.cx, -distance.cy); }
    void operator-=(const RECT* edges) { DeflateRect(edges); }
    // Without a common part the rectangle becomes (0, 0, 0, 0), and its old position is lost.
    void operator&=(const RECT& other) { ::IntersectRect(this, this, &other); }
    void operator|=(const RECT& other) { ::UnionRect(this, this, &other); }

    // The type of `distance` decides which overload of the changing operator is meant; the work
    // itself is done on a copy.
    CRect operator+(POINT distance) const { return Changed(*this, distance, &CRect::operator+=); }
    CRect operator+(SIZE distance) const { return Changed(*this, distance, &CRect::operator+=); }
    CRect operator+(const RECT* edges) const { return Changed(*this, edges, &CRect::operator+=); }
    CRect operator-(POINT distance) const { return Changed(*this, distance, &CRect::operator-=); }
    CRect operator-(SIZE distance) const { return Changed(*this, distance, &CRect::operator-=); }
    CRect operator-(const RECT* edges) const { return Changed(*this, edges, &CRect::operator-=); }
    // The operand type is written out because it would be deduced as plain RECT, which does not
    // match the reference that `operator&=` takes.
    CRect operator&(const RECT& other) const { return Changed<const RECT&>(*this, other, &CRect::operator&=); }
    CRect operator|(const RECT& other) const { return Changed<const RECT&>(*this, other, &CRect::operator|=); }

private:
    // Takes the rectangle by value, so the change falls on a copy and the operators that use it
    // can be const.
    template <class Operand>
    static CRect Changed(CRect rect, Operand operand, void (CRect::*change)(Operand)) {
        (rect.*change)(operand);
        return rect;
    }
};
