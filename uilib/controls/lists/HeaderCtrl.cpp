#include "uilib/controls/lists/HeaderCtrl.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/Dialog.h"
#include "platform/app/drawing/PaintDc.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuHeaderCtrl, CHeaderCtrl)

BEGIN_MESSAGE_MAP(CZavuHeaderCtrl, CHeaderCtrl)
ON_WM_CREATE()
ON_MESSAGE(WM_SETFONT, OnSetFont)
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROLVMMODE, OnSetLookStyle)
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
ON_WM_PAINT()
ON_MESSAGE(WM_PRINTCLIENT, OnPrintClient)
ON_MESSAGE(HDM_INSERTITEM, OnInsertItem)
ON_MESSAGE(HDM_DELETEITEM, OnDeleteItem)
END_MESSAGE_MAP()

namespace {

int Margin() {
    return GlobalData().ScaleRounded(5);
}

int CenteredTop(const CRect& rect, int height) {
    return rect.top + std::max(0, (rect.Height() - height) / 2);
}

}  // namespace

int CZavuHeaderCtrl::OnCreate(LPCREATESTRUCT create) {
    if (CHeaderCtrl::OnCreate(create) == -1) {
        return -1;
    }
    FindDialog();
    return 0;
}

void CZavuHeaderCtrl::PreSubclassWindow() {
    CHeaderCtrl::PreSubclassWindow();
    FindDialog();
    m_hFont = reinterpret_cast<HFONT>(SendMessage(WM_GETFONT));
}

void CZavuHeaderCtrl::FindDialog() {
    m_bInDialog = false;
    for (const CWnd* window = GetParent(); window && !m_bInDialog; window = window->GetParent()) {
        m_bInDialog = dynamic_cast<const CDialog*>(window) != nullptr;
    }
}

LRESULT CZavuHeaderCtrl::OnSetFont(WPARAM font, LPARAM redraw) {
    m_hFont = reinterpret_cast<HFONT>(font);
    if (LOWORD(static_cast<DWORD_PTR>(redraw))) {
        RedrawWindow();
    }
    return Default();
}

LRESULT CZavuHeaderCtrl::OnSetLookStyle(WPARAM on, LPARAM) {
    m_bLookStyle = static_cast<BOOL>(on);
    Invalidate();
    return 0;
}

void CZavuHeaderCtrl::SetSortState(int column, BOOL ascending, BOOL add) {
    if (column < 0 || !add || !m_bMultiColumnSort) {
        m_mapSortState.clear();
    }
    if (column < 0) {
        return;
    }
    m_mapSortState[column] = ascending ? 1 : -1;
    if (m_hWnd) {
        RedrawWindow();
    }
}

int CZavuHeaderCtrl::GetSortState(int column) const {
    const auto state = m_mapSortState.find(column);
    return state == m_mapSortState.end() ? 0 : state->second;
}

LRESULT CZavuHeaderCtrl::OnInsertItem(WPARAM, LPARAM) {
    const int formerCount = GetItemCount();
    const LRESULT place = Default();
    std::map<int, int> states;
    for (const auto& [column, state] : m_mapSortState) {
        // One that is still to come has its place already.
        const bool isMoved = place >= 0 && column >= place && column < formerCount;
        states[column + isMoved] = state;
    }
    m_mapSortState = std::move(states);
    return place;
}

LRESULT CZavuHeaderCtrl::OnDeleteItem(WPARAM wParam, LPARAM) {
    const auto place = static_cast<int>(wParam);
    if (!Default()) {
        return FALSE;
    }
    m_mapSortState.erase(place);
    std::map<int, int> states;
    for (const auto& [column, state] : m_mapSortState) {
        states[column - (column > place)] = state;
    }
    m_mapSortState = std::move(states);
    return TRUE;
}

// ---- mouse ----

int CZavuHeaderCtrl::ItemAt(CPoint point) {
    HDHITTESTINFO hit{};
    hit.pt = point;
    const int item = HitTest(&hit);
    return hit.flags & HHT_ONHEADER ? item : -1;
}

void CZavuHeaderCtrl::SetHotItem(int item) {
    if (std::exchange(m_nHotItem, item) != item) {
        RedrawWindow();
    }
}

void CZavuHeaderCtrl::OnMouseMove(UINT keys, CPoint point) {
    if (!(keys & MK_LBUTTON)) {
        if (!std::exchange(m_bTracking, true)) {
            TRACKMOUSEEVENT request{sizeof request, TME_LEAVE, m_hWnd, 0};
            ::TrackMouseEvent(&request);
        }
        SetHotItem(ItemAt(point));
    }
    Default();
}

void CZavuHeaderCtrl::OnMouseLeave() {
    m_bTracking = false;
    SetHotItem(-1);
    Default();
}

void CZavuHeaderCtrl::OnLButtonDown(UINT, CPoint) {
    m_bButtonDown = true;
    Default();
}

void CZavuHeaderCtrl::OnLButtonUp(UINT, CPoint) {
    m_bButtonDown = false;
    Default();
}

void CZavuHeaderCtrl::OnCancelMode() {
    m_bButtonDown = false;
    Default();
    SetHotItem(-1);
}

// ---- picture ----

void CZavuHeaderCtrl::OnPaint() {
    CPaintDC dc(this);
    DrawHeader(&dc);
}

LRESULT CZavuHeaderCtrl::OnPrintClient(WPARAM dc, LPARAM parts) {
    if (m_bPrintingSelf) {
        return Default();
    }
    if (parts & PRF_CLIENT) {
        DrawHeader(CDC::FromHandle(reinterpret_cast<HDC>(dc)));
    }
    return 0;
}

void CZavuHeaderCtrl::DrawHeader(CDC* target) {
    CZavuMemDC buffer(*target, this);
    CDC& dc = buffer.GetDC();
    FillHeaderBackground(&dc);
    const bool hasFilterBar = (GetStyle() & HDS_FILTERBAR) != 0;
    if (hasFilterBar) {
        const CZavuScopedValue printing(m_bPrintingSelf, true);
        SendMessage(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(dc.m_hDC), PRF_CLIENT);
    }
    const HGDIOBJ font = ::GetObjectType(m_hFont) == OBJ_FONT ? m_hFont
                         : m_bInDialog                        ? ::GetStockObject(DEFAULT_GUI_FONT)
                                                              : GlobalData().fontRegular.GetSafeHandle();
    const HGDIOBJ former = ::SelectObject(dc, font);
    dc.SetTextColor(GlobalData().clrBtnText);
    dc.SetBkMode(TRANSPARENT);

    const CPoint pointer = CursorIn(*this);
    const int pressed = m_bButtonDown ? ItemAt(pointer) : -1;
    CRect rest;
    GetClientRect(&rest);
    ++rest.right;
    for (int item = 0; item < GetItemCount(); ++item) {
        CRect rect;
        GetItemRect(item, &rect);
        rect.bottom -= hasFilterBar ? rect.Height() / 2 : 0;
        const int saved = dc.SaveDC();
        dc.IntersectClipRect(&rect);
        DrawHeaderItem(&dc, item, rect, item == pressed, item == m_nHotItem);
        dc.RestoreDC(saved);
        rest.SetRect(std::max(rest.left, rect.right), rect.top, rest.right, rect.bottom);
    }
    DrawHeaderItem(&dc, -1, rest, FALSE, FALSE);
    ::SelectObject(dc, former);
}

void CZavuHeaderCtrl::FillHeaderBackground(CDC* dc) {
    CRect client;
    GetClientRect(&client);
    CZavuVisualManager::GetInstance()->OnFillHeaderCtrlBackground(this, dc, client);
}

void CZavuHeaderCtrl::DrawHeaderItem(CDC* dc, int item, CRect rect, BOOL pressed, BOOL highlighted) {
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    look.OnDrawHeaderCtrlBorder(this, dc, rect, pressed, highlighted);
    if (item < 0) {
        return;
    }
    DrawSortMark(dc, item, rect, pressed);
    TCHAR text[256] = {};
    HDITEM contents{};
    contents.mask = HDI_TEXT | HDI_FORMAT | HDI_BITMAP | HDI_IMAGE;
    contents.pszText = text;
    contents.cchTextMax = static_cast<int>(std::size(text));
    if (!GetItem(item, &contents)) {
        return;
    }
    DrawPictures(dc, contents, rect);
    if (!(contents.fmt & HDF_STRING)) {
        return;
    }
    const COLORREF former = dc->GetTextColor();
    const COLORREF color = look.GetHeaderCtrlTextColor(this, pressed, highlighted);
    dc->SetTextColor(color == CLR_NONE ? former : color);
    rect.DeflateRect(Margin(), 0);
    const UINT alignment = contents.fmt & HDF_CENTER ? DT_CENTER : contents.fmt & HDF_RIGHT ? DT_RIGHT : DT_LEFT;
    dc->DrawText(CString(contents.pszText), &rect,
                 DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS | alignment);
    dc->SetTextColor(former);
}

void CZavuHeaderCtrl::DrawSortMark(CDC* dc, int item, CRect& rect, bool isPressed) {
    // What makes a triangle with equal sides of a square.
    constexpr double kFlattening = 0.134;
    if (GetSortState(item) == 0) {
        return;
    }
    CRect arrow = rect;
    arrow.DeflateRect(Margin(), Margin());
    arrow.left = arrow.right - arrow.Height();
    arrow.InflateRect(0, 0, isPressed, isPressed);
    rect.right = arrow.left - 1;
    arrow.DeflateRect(0, static_cast<int>(arrow.Width() * kFlattening));
    m_bSortAscending = GetSortState(item) > 0;
    DrawSortArrow(dc, arrow);
}

void CZavuHeaderCtrl::DrawSortArrow(CDC* dc, CRect rect) {
    CZavuVisualManager::GetInstance()->OnDrawHeaderCtrlSortArrow(this, dc, rect, m_bSortAscending);
}

void CZavuHeaderCtrl::DrawPictures(CDC* dc, const HDITEM& item, CRect& rect) const {
    int width = 0;
    int height = 0;
    if ((item.fmt & HDF_IMAGE) && item.iImage >= 0 && ::ImageList_GetIconSize(GetImageList(), &width, &height)) {
        ::ImageList_Draw(GetImageList(), item.iImage, *dc, rect.left + 1, CenteredTop(rect, height), ILD_NORMAL);
        rect.left += width;
    }
    BITMAP bitmap{};
    if (!(item.fmt & (HDF_BITMAP | HDF_BITMAP_ON_RIGHT)) || !::GetObject(item.hbm, sizeof bitmap, &bitmap)) {
        return;
    }
    CPoint corner(rect.left + 1, CenteredTop(rect, bitmap.bmHeight));
    if (item.fmt & HDF_BITMAP_ON_RIGHT) {
        rect.right = corner.x = rect.right - 1 - bitmap.bmWidth;
    } else {
        rect.left = corner.x + bitmap.bmWidth;
    }
    dc->DrawState(corner, CSize(bitmap.bmWidth, bitmap.bmHeight), item.hbm, DST_BITMAP | DSS_NORMAL);
}
