#include "platform/app/dialogs/ColorPalette.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/controls/common/Face.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/input/ReadingDirection.h"

BEGIN_MESSAGE_MAP(ColorPalette, CWnd)
ON_WM_PAINT()
ON_WM_LBUTTONDOWN()
ON_WM_KEYDOWN()
ON_WM_SETFOCUS()
ON_WM_KILLFOCUS()
ON_WM_GETDLGCODE()
ON_MESSAGE(WM_PRINTCLIENT, OnPrintClient)
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
END_MESSAGE_MAP()

namespace {

/// Each column one hue from light to dark, greys in the last one. In the order of web colour codes.
constexpr DWORD kColors[ColorPalette::kRows][ColorPalette::kColumns] = {
    {0xFFC0C0, 0xFFE0C0, 0xFFFFC0, 0xC0FFC0, 0xC0FFFF, 0xC0C0FF, 0xFFC0FF, 0xFFFFFF},
    {0xFF8080, 0xFFC080, 0xFFFF80, 0x80FF80, 0x80FFFF, 0x8080FF, 0xFF80FF, 0xE0E0E0},
    {0xFF0000, 0xFF8000, 0xFFFF00, 0x00FF00, 0x00FFFF, 0x0000FF, 0xFF00FF, 0xC0C0C0},
    {0xC00000, 0xC06000, 0xC0C000, 0x00C000, 0x00C0C0, 0x0000C0, 0xC000C0, 0x808080},
    {0x800000, 0x804000, 0x808000, 0x008000, 0x008080, 0x000080, 0x800080, 0x404040},
    {0x400000, 0x402000, 0x404000, 0x004000, 0x004040, 0x000040, 0x400040, 0x000000},
};

}  // namespace

BOOL ColorPalette::Create(const RECT& rect, CWnd* parent, UINT id) {
    return CWnd::Create(nullptr, u"Colours", WS_CHILD | WS_VISIBLE | WS_TABSTOP, rect, parent, id);
}

COLORREF ColorPalette::ColorOf(int index) {
    const DWORD code = index < 0 ? 0 : kColors[index / kColumns][index % kColumns];
    return RGB(code >> 16, code >> 8 & 0xFF, code & 0xFF);
}

CRect ColorPalette::CellRect(int index) const {
    CRect client;
    GetClientRect(&client);
    const int column = index % kColumns;
    const int row = index / kColumns;
    return {client.Width() * column / kColumns, client.Height() * row / kRows, client.Width() * (column + 1) / kColumns,
            client.Height() * (row + 1) / kRows};
}

void ColorPalette::Select(COLORREF color) {
    selected_ = -1;
    for (int index = 0; index < kColumns * kRows; ++index) {
        if (ColorOf(index) == color) {
            selected_ = index;
        }
    }
    Invalidate();
}

void ColorPalette::Choose(int index) {
    selected_ = index;
    Invalidate();
    ::NotifyWinEvent(EVENT_OBJECT_FOCUS, m_hWnd, OBJID_CLIENT, index + 1);
    GetParent()->SendMessage(WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(), LBN_SELCHANGE), reinterpret_cast<LPARAM>(m_hWnd));
}

void ColorPalette::OnLButtonDown(UINT, CPoint point) {
    const bool isPressed = windows::FocusByPress(*this, *this);
    for (int index = 0; isPressed && index < kColumns * kRows; ++index) {
        if (CellRect(index).PtInRect(point)) {
            Choose(index);
        }
    }
}

void ColorPalette::OnKeyDown(UINT key, UINT, UINT) {
    key = InReadingDirection(m_hWnd, key);
    int column = std::max(selected_, 0) % kColumns;
    int row = std::max(selected_, 0) / kColumns;
    if (selected_ >= 0) {
        column += (key == VK_RIGHT) - (key == VK_LEFT);
        row += (key == VK_DOWN) - (key == VK_UP);
    }
    if (key >= VK_LEFT && key <= VK_DOWN && column >= 0 && column < kColumns && row >= 0 && row < kRows) {
        Choose(row * kColumns + column);
    }
}

void ColorPalette::OnSetFocus(CWnd*) {
    Invalidate();
}

void ColorPalette::OnKillFocus(CWnd*) {
    Invalidate();
}

controls::AccessibleItem ColorPalette::DescribeItem(int item) {
    if (item == kSelf) {
        return {};
    }
    const COLORREF color = ColorOf(item);
    CString name;
    name.Format(u"Red %d, green %d, blue %d", GetRValue(color), GetGValue(color), GetBValue(color));
    const bool isSelected = item == selected_;
    return {.state = STATE_SYSTEM_FOCUSABLE | STATE_SYSTEM_SELECTABLE | (isSelected ? STATE_SYSTEM_SELECTED : 0) |
                     (isSelected && GetFocus() == this ? STATE_SYSTEM_FOCUSED : 0),
            .name = name,
            .action = u"Choose",
            .place = CellRect(item)};
}

void ColorPalette::ActOnItem(int item) {
    if (item != kSelf) {
        Choose(item);
    }
}

LRESULT ColorPalette::OnGetObject(WPARAM, LPARAM lParam) {
    return lParam == OBJID_CLIENT ? AnswerWithItems(m_hWnd) : Default();
}

LRESULT ColorPalette::OnPrintClient(WPARAM wParam, LPARAM) {
    Draw(*CDC::FromHandle(reinterpret_cast<HDC>(wParam)));
    return 0;
}

void ColorPalette::OnPaint() {
    CPaintDC dc(this);
    Draw(dc);
}

void ColorPalette::Draw(CDC& dc) {
    CRect client;
    GetClientRect(&client);
    dc.FillSolidRect(&client, ::GetSysColor(COLOR_BTNFACE));
    const int gap = controls::Scale(3);
    const bool hasFocus = GetFocus() == this;
    for (int index = 0; index < kColumns * kRows; ++index) {
        CRect cell = CellRect(index);
        if (index == selected_) {
            dc.FillSolidRect(&cell, ::GetSysColor(hasFocus ? COLOR_HIGHLIGHT : COLOR_BTNSHADOW));
        }
        cell.DeflateRect(gap, gap);
        dc.FillSolidRect(&cell, ColorOf(index));
        dc.Draw3dRect(&cell, ::GetSysColor(COLOR_BTNSHADOW), ::GetSysColor(COLOR_BTNSHADOW));
    }
    if (selected_ < 0 && hasFocus) {
        controls::DrawFocusMark(dc, client);
    }
}
