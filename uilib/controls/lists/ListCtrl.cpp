#include "uilib/controls/lists/ListCtrl.h"

#include "platform/app/core/Handlers.h"
#include "uilib/controls/lists/LookBorder.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuListCtrl, CListCtrl)

BEGIN_MESSAGE_MAP(CZavuListCtrl, CListCtrl)
ON_WM_CREATE()
ON_WM_STYLECHANGED()
ON_WM_SYSCOLORCHANGE()
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROLVMMODE, OnSetLookStyle)
ON_MESSAGE(LVM_INSERTCOLUMN, OnInsertColumn)
ON_MESSAGE(LVM_DELETECOLUMN, OnDeleteColumn)
ON_WM_SIZE()
ON_NOTIFY_REFLECT(LVN_COLUMNCLICK, OnColumnClick)
ON_NOTIFY_REFLECT(NM_CUSTOMDRAW, OnCustomDraw)
ON_WM_ERASEBKGND()
ON_WM_NCPAINT()
ON_MESSAGE(WM_PRINT, OnPrint)
END_MESSAGE_MAP()

int CZavuListCtrl::OnCreate(LPCREATESTRUCT create) {
    if (CListCtrl::OnCreate(create) == -1) {
        return -1;
    }
    InitListCtrl();
    return 0;
}

void CZavuListCtrl::PreSubclassWindow() {
    CListCtrl::PreSubclassWindow();
    InitListCtrl();
}

void CZavuListCtrl::InitListCtrl() {
    AttachHeader();
    GetThemedHeader().SendMessage(ROVA_ONSETCONTROLVMMODE, static_cast<WPARAM>(m_bLookStyle));
}

void CZavuListCtrl::AttachHeader() {
    const auto header = reinterpret_cast<HWND>(SendMessage(LVM_GETHEADER));
    if (header && !GetThemedHeader().m_hWnd) {
        GetThemedHeader().SubclassWindow(header);
    }
}

void CZavuListCtrl::OnStyleChanged(int kind, LPSTYLESTRUCT styles) {
    Default();
    if (kind == GWL_STYLE && (styles->styleNew & ~styles->styleOld & LVS_REPORT) && !GetThemedHeader().m_hWnd) {
        AttachHeader();
    }
}

void CZavuListCtrl::OnSysColorChange() {
    Default();
    RedrawWindow();
}

LRESULT CZavuListCtrl::OnSetLookStyle(WPARAM on, LPARAM) {
    m_bLookStyle = static_cast<BOOL>(on);
    GetThemedHeader().SendMessage(ROVA_ONSETCONTROLVMMODE, on);
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME);
    return 0;
}

void CZavuListCtrl::OnSize(UINT, int, int) {
    Default();
    if (GetThemedHeader().m_hWnd) {
        GetThemedHeader().RedrawWindow();
    }
}

// ---- sorting ----

LRESULT CZavuListCtrl::OnInsertColumn(WPARAM, LPARAM) {
    LVCOLUMN sorted{};
    const bool isThere = GetColumn(m_nSortColumn, &sorted) != FALSE;
    const LRESULT place = Default();
    m_nSortColumn += isThere && place >= 0 && m_nSortColumn >= place;
    return place;
}

LRESULT CZavuListCtrl::OnDeleteColumn(WPARAM wParam, LPARAM) {
    const auto place = static_cast<int>(wParam);
    if (!Default()) {
        return FALSE;
    }
    if (m_nSortColumn == place) {
        m_nSortColumn = -1;
    } else if (m_nSortColumn > place) {
        --m_nSortColumn;
    }
    return TRUE;
}

void CZavuListCtrl::OnColumnClick(NMHDR* header, LRESULT* result) {
    *result = 0;
    const int column = reinterpret_cast<const NMLISTVIEW*>(header)->iSubItem;
    SortByColumn(column, GetThemedHeader().GetSortState(column) <= 0,
                 ::GetKeyState(VK_SHIFT) < 0 && IsMultiColumnSort());
}

void CZavuListCtrl::SortByColumn(int column, BOOL ascending, BOOL add) {
    const CWaitCursor wait;
    GetThemedHeader().SetSortState(column, ascending, add);
    m_nSortColumn = column;
    m_bSortAscending = ascending;
    SortItems(
        [](LPARAM first, LPARAM second, LPARAM parameter) {
            auto& list = *reinterpret_cast<CZavuListCtrl*>(parameter);
            const int order = list.CompareRows(first, second, list.m_nSortColumn);
            const int sign = (order > 0) - (order < 0);
            return list.m_bSortAscending ? sign : -sign;
        },
        reinterpret_cast<DWORD_PTR>(this));
    Invalidate();
}

// ---- colours ----

COLORREF CZavuListCtrl::GetCellTextColor(int, int) {
    return m_bLookStyle ? CZavuVisualManager::GetInstance()->GetListControlTextColor(this) : GetTextColor();
}

COLORREF CZavuListCtrl::GetCellBkColor(int, int) {
    return DefaultBkColor();
}

COLORREF CZavuListCtrl::DefaultBkColor() {
    LOGBRUSH brush{};
    if (m_bLookStyle &&
        ::GetObject(CZavuVisualManager::GetInstance()->GetListControlFillBrush(this), sizeof brush, &brush)) {
        return brush.lbColor;
    }
    return GetBkColor();
}

COLORREF CZavuListCtrl::SortedColumnColor() {
    constexpr double kTint = 0.97;
    return m_bLookStyle ? CZavuVisualManager::GetInstance()->GetListControlFillColor(this)
                        : CZavuDrawManager::ScaleColorChannels(GetBkColor(), kTint, kTint, kTint);
}

void CZavuListCtrl::OnCustomDraw(NMHDR* header, LRESULT* result) {
    auto& draw = *reinterpret_cast<NMLVCUSTOMDRAW*>(header);
    const DWORD stage = draw.nmcd.dwDrawStage;
    *result = CDRF_DODEFAULT;
    if (stage == CDDS_PREPAINT) {
        *result = CDRF_NOTIFYITEMDRAW;
    } else if (stage == CDDS_ITEMPREPAINT && (GetStyle() & LVS_TYPEMASK) == LVS_REPORT) {
        *result = CDRF_NOTIFYSUBITEMDRAW;
    } else if ((stage & ~CDDS_SUBITEM) == CDDS_ITEMPREPAINT) {
        *result = PrepareCell(draw);
    } else if ((stage & ~CDDS_SUBITEM) == CDDS_ITEMPOSTPAINT && m_hCellFontOld) {
        ::SelectObject(draw.nmcd.hdc, std::exchange(m_hCellFontOld, nullptr));
    }
}

LRESULT CZavuListCtrl::PrepareCell(NMLVCUSTOMDRAW& draw) {
    const auto row = static_cast<int>(draw.nmcd.dwItemSpec);
    const int column = draw.iSubItem;
    draw.clrTextBk = GetCellBkColor(row, column);
    draw.clrText = GetCellTextColor(row, column);
    if (m_bTintSortedColumn && column == m_nSortColumn && draw.clrTextBk == DefaultBkColor()) {
        draw.clrTextBk = SortedColumnColor();
    }
    if (m_bLookStyle && (draw.nmcd.uItemState & CDIS_SELECTED) &&
        (column == 0 || (GetExtendedStyle() & LVS_EX_FULLROWSELECT))) {
        UseLookSelection(draw);
    }
    const HFONT font = GetCellFont(row, column, static_cast<DWORD_PTR>(draw.nmcd.lItemlParam));
    if (!font) {
        return CDRF_DODEFAULT;
    }
    m_hCellFontOld = ::SelectObject(draw.nmcd.hdc, font);
    return CDRF_NEWFONT | CDRF_NOTIFYPOSTPAINT;
}

void CZavuListCtrl::UseLookSelection(NMLVCUSTOMDRAW& draw) {
    const BOOL isFocused = GetFocus() == this;
    const BOOL isDisabled = !IsWindowEnabled();
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    const COLORREF fill = look.GetTreeControlFillColor(nullptr, TRUE, isFocused, isDisabled);
    const COLORREF text = look.GetTreeControlTextColor(nullptr, TRUE, isFocused, isDisabled);
    if (fill != CLR_NONE && text != CLR_NONE) {
        draw.clrTextBk = fill;
        draw.clrText = text;
        // What is not marked as selected has the colours that are given.
        draw.nmcd.uItemState &= ~CDIS_SELECTED;
    }
}

BOOL CZavuListCtrl::OnEraseBkgnd(CDC* dc) {
    CRect client;
    GetClientRect(&client);
    const BOOL isErased = m_bLookStyle || Default();
    if (m_bLookStyle) {
        ::FillRect(*dc, &client, CZavuVisualManager::GetInstance()->GetListControlFillBrush(this));
    }
    if (CRect title; m_bTintSortedColumn && GetThemedHeader().GetItemRect(m_nSortColumn, &title)) {
        GetThemedHeader().MapWindowPoints(this, &title);
        dc->FillSolidRect(CRect(title.left, client.top, title.right, client.bottom), SortedColumnColor());
    }
    return isErased;
}

void CZavuListCtrl::OnNcPaint() {
    Default();
    if (m_bLookStyle) {
        lists::PaintLookBorder(*this);
    }
}

LRESULT CZavuListCtrl::OnPrint(WPARAM dc, LPARAM parts) {
    const LRESULT result = Default();
    return m_bLookStyle && lists::PrintLookBorder(*this, dc, parts) ? 0 : result;
}
