/*
 * Shows a strip's images as rows of small buttons in one control, with selection by mouse and
 * keyboard, scrolling and optional dragging. Changes to the buttons, the size or the scroll offset
 * mark the layout as stale; RebuildLocations then places the buttons when a paint or a selection
 * needs them, and sets up the scroll bar. Button rectangles already have the scroll offset taken
 * off, so drawing, hit testing and scrolling into view share client coordinates. Clicks and keys
 * both end in SelectButton, which tells the parent by BN_CLICKED when the selection changes.
 */
#include "uilib/customize/images/ButtonsList.h"

#include <algorithm>

#include "platform/app/controls/ScrollSteps.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/transfer/OleDataSource.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/input/ReadingDirection.h"
#include "platform/windows/input/VirtualKeys.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ImagePass.h"

IMPLEMENT_DYNAMIC(CButtonsList, CButton)

BEGIN_MESSAGE_MAP(CButtonsList, CButton)
ON_WM_GETDLGCODE()
ON_WM_SIZE()
ON_WM_VSCROLL()
ON_WM_KEYDOWN()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_WM_LBUTTONUP()
ON_WM_MOUSEWHEEL()
ON_WM_ENABLE()
ON_WM_SYSCOLORCHANGE()
ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

namespace {

constexpr int kGapX = 4;
constexpr CSize kMargins{4, 5};
constexpr UINT kScrollBarId = 1;

}  // namespace

// ---- the buttons ----

CSize CButtonsList::GetDrawnImageSize() const {
    const CSize size = m_pImages ? m_pImages->GetImageSize() : CSize(16, 15);
    return {GlobalData().ScaleRounded(size.cx), GlobalData().ScaleRounded(size.cy)};
}

void CButtonsList::SetImages(CZavuToolBarImages* images) {
    m_pImages = images;
    // At a scale of 1, a 16 by 15 image gets a 22 by 22 cell, and GetLine puts rows 27 apart.
    m_sizeCell = GetDrawnImageSize() + CSize(GlobalData().Scale(6), GlobalData().Scale(7));
    RemoveButtons();
}

void CButtonsList::AddButton(CZavuToolbarButton* button) {
    m_buttons.push_back(button);
    m_bIsLaidOut = false;
    Invalidate();
}

void CButtonsList::RemoveButtons() {
    m_buttons.clear();
    m_pSelected = nullptr;
    m_bIsLaidOut = false;
    if (m_hWnd) {
        Invalidate();
    }
}

CZavuToolbarButton* CButtonsList::FindButton(CPoint point) const {
    const auto found =
        std::ranges::find_if(m_buttons, [&](const auto* button) { return button->rect.PtInRect(point); });
    return found == m_buttons.end() ? nullptr : *found;
}

void CButtonsList::SelectButton(CZavuToolbarButton* button) {
    const bool isChange = std::exchange(m_pSelected, button) != button;
    Invalidate();
    if (isChange && button) {
        // A button added since the last layout has no place yet, so this must come before its
        // rectangle is read.
        RebuildLocations();
        BringIntoView(button->rect);
    }
    // The parent has handled the choice when SendMessage returns. Selecting the same button again
    // stays silent; deselecting counts as a change.
    if (isChange) {
        ::SendMessage(::GetParent(m_hWnd), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(), BN_CLICKED),
                      reinterpret_cast<LPARAM>(m_hWnd));
    }
}

BOOL CButtonsList::SelectButtonByImage(int image) {
    const auto found =
        std::ranges::find_if(m_buttons, [image](const auto* button) { return button->GetImage() == image; });
    // Comes before found is dereferenced. Of several buttons with the image, the first wins.
    if (image >= 0 && found == m_buttons.end()) {
        return FALSE;
    }
    SelectButton(image < 0 ? nullptr : *found);
    return TRUE;
}

// ---- places ----

void CButtonsList::RebuildLocations() {
    // Set before the work, so a call arriving during the layout returns at once.
    if (std::exchange(m_bIsLaidOut, true)) {
        return;
    }
    CRect area;
    GetClientRect(&area);
    // Kept free even without a scroll bar, so that its appearing doesn't rewrap the rows.
    area.right -= ::GetSystemMetrics(SM_CXVSCROLL) + 1;
    area.DeflateRect(GlobalData().Scale(kMargins.cx), GlobalData().Scale(kMargins.cy));
    CClientDC dc(this);
    CPoint at(area.left, area.top - m_nScroll);
    for (CZavuToolbarButton* const button : m_buttons) {
        int width = button->OnCalculateSize(&dc, m_sizeCell, TRUE).cx;
        // With an area from 4 to 104, cells of 22 and gaps of 4, buttons start at 4, 30, 56 and
        // 82; a fifth at 108 would end at 130 and wraps.
        if (at.x + width > area.right) {
            if (at.x == area.left) {
                width = area.Width();
            } else {
                at = CPoint(area.left, at.y + GetLine());
            }
        }
        button->SetRect(CRect(at, CSize(width, m_sizeCell.cy)));
        at.x += width + GlobalData().Scale(kGapX);
    }
    // Adding m_nScroll back gives the height of the whole content. At a scale of 1, three rows of
    // 22 with a line of 27 end at 76; the gap makes 81, which divides into exactly 3 rows.
    const int bottom =
        m_buttons.empty() ? 0 : m_buttons.back()->rect.bottom + m_nScroll - area.top + GlobalData().Scale(kGapY);
    UpdateScrollBar(std::max(area.Height() + GlobalData().Scale(kGapY), GetLine()) / GetLine(), bottom / GetLine());
}

void CButtonsList::UpdateScrollBar(int visibleRows, int totalRows) {
    m_nVisibleRows = visibleRows;
    m_nMaxScroll = std::max(0, totalRows - visibleRows) * GetLine();
    // Once created, the bar stays and is disabled when nothing is left to scroll.
    if (m_nMaxScroll > 0 && !m_wndScroll.m_hWnd) {
        m_wndScroll.Create(WS_CHILD | WS_VISIBLE | SBS_VERT, CRect(), this, kScrollBarId);
    }
    if (!m_wndScroll.m_hWnd) {
        return;
    }
    CRect place;
    GetClientRect(&place);
    place.DeflateRect(1, 1);
    place.left = place.right - ::GetSystemMetrics(SM_CXVSCROLL) - 1;
    m_wndScroll.MoveWindow(&place);
    m_wndScroll.SetScrollRange(0, m_nMaxScroll, FALSE);
    m_wndScroll.SetScrollPos(m_nScroll);
    m_wndScroll.EnableWindow(IsWindowEnabled() && m_nMaxScroll > 0);
}

void CButtonsList::ScrollTo(int offset) {
    offset = std::clamp(offset, 0, m_nMaxScroll);
    if (std::exchange(m_nScroll, offset) != offset) {
        m_bIsLaidOut = false;
        RebuildLocations();
        Invalidate();
    }
}

void CButtonsList::BringIntoView(const CRect& place) {
    CRect area;
    GetClientRect(&area);
    area.DeflateRect(GlobalData().Scale(kMargins.cx), GlobalData().Scale(kMargins.cy));
    if (place.top < area.top) {
        ScrollTo(m_nScroll - (area.top - place.top));
    } else if (place.bottom > area.bottom) {
        const int hidden = place.bottom - area.bottom;
        // Rounds up to whole rows, so the top row stays uncut: with a line of 27, 10 hidden pixels
        // scroll by 27 and 30 by 54.
        ScrollTo(m_nScroll + (hidden + GetLine() - 1) / GetLine() * GetLine());
    }
}

void CButtonsList::OnSize(UINT kind, int width, int height) {
    CButton::OnSize(kind, width, height);
    // Another width wraps the rows differently, so the old offset no longer fits.
    m_nScroll = 0;
    m_bIsLaidOut = false;
    Invalidate();
}

// ---- the user ----

UINT CButtonsList::OnGetDlgCode() {
    // Without this the dialog would use the arrow keys to move the focus, and OnKeyDown wouldn't
    // get them.
    return DLGC_WANTARROWS;
}

void CButtonsList::OnVScroll(UINT code, UINT position, CScrollBar*) {
    // Rows are never cut at the top.
    const int thumb = (static_cast<int>(position) + GetLine() / 2) / GetLine() * GetLine();
    ScrollTo(ScrollSteps<>{m_nScroll, GetLine(), m_nVisibleRows * GetLine(), m_nMaxScroll, thumb}.After(code));
}

BOOL CButtonsList::OnMouseWheel(UINT, short delta, CPoint) {
    ScrollTo(m_nScroll + m_wheel.TurnNotches(delta) * GetLine());
    return TRUE;
}

void CButtonsList::OnKeyDown(UINT key, UINT repeats, UINT flags) {
    key = InReadingDirection(*this, key);
    const bool isBack = key == VK_LEFT || key == VK_UP;
    const bool isForward = key == VK_RIGHT || key == VK_DOWN;
    if (!isBack && !isForward && key != VK_HOME && key != VK_END) {
        CButton::OnKeyDown(key, repeats, flags);
        return;
    }
    if (m_buttons.empty()) {
        return;
    }
    const auto selected = std::ranges::find(m_buttons, m_pSelected);
    const int last = static_cast<int>(m_buttons.size()) - 1;
    int index = selected == m_buttons.end() ? 0 : static_cast<int>(selected - m_buttons.begin());
    // With nothing selected, any of these keys, End too, selects the first button. At either end
    // the index stays, and SelectButton stays silent.
    if (selected != m_buttons.end()) {
        index = key == VK_HOME ? 0 : key == VK_END ? last : std::clamp(index + (isBack ? -1 : 1), 0, last);
    }
    SelectButton(m_buttons[static_cast<std::size_t>(index)]);
}

void CButtonsList::OnLButtonDown(UINT, CPoint point) {
    CZavuToolbarButton* const button = windows::FocusByPress(*this, *this) ? FindButton(point) : nullptr;
    if (!button) {
        return;
    }
    // Comes before the drag, because DoDragDrop doesn't return until the drop, and the parent
    // hears of the choice first.
    SelectButton(button);
    if (m_bAllowDragging) {
        COleDataSource data;
        const CZavuScopedValue mark(button->bFromCollection, TRUE);
        if (button->PrepareDrag(data)) {
            data.DoDragDrop();
        }
    }
}

// ---- drawing ----

void CButtonsList::OnEnable(BOOL enable) {
    CButton::OnEnable(enable);
    // Windows sends no WM_ENABLE to the children of a disabled window, so the bar is set by hand.
    if (m_wndScroll.m_hWnd) {
        m_wndScroll.EnableWindow(enable && m_nMaxScroll > 0);
    }
    Invalidate();
}

void CButtonsList::OnSysColorChange() {
    CButton::OnSysColorChange();
    if (m_pImages) {
        m_pImages->OnSysColorChange();
    }
    Invalidate();
}

void CButtonsList::DrawItem(LPDRAWITEMSTRUCT item) {
    RebuildLocations();
    const BOOL isDisabled = !IsWindowEnabled();
    CRect client;
    GetClientRect(&client);
    CZavuMemDC memory(*CDC::FromHandle(item->hDC), this);
    CDC& dc = memory.GetDC();
    CZavuGlobalData& data = GlobalData();
    // OnEraseBkgnd leaves the background alone, so this fill has to cover the whole client area.
    dc.FillSolidRect(&client, isDisabled ? data.clrBtnFace : data.clrWindow);
    if (m_pImages) {
        m_pImages->SetTransparentColor(data.clrBtnFace);
        const CZavuImagePass pass(m_pImages, GetDrawnImageSize());
        for (CZavuToolbarButton* const button : m_buttons) {
            if (!(button->rect & client).IsRectEmpty()) {
                const bool isSelected = button == m_pSelected;
                // Both values are replaced for this drawing, so the button's own state doesn't
                // show, and come back afterwards because the button is the caller's.
                const CZavuScopedValue locked(button->bLocked, TRUE);
                const CZavuScopedValue style(button->nStyle, isDisabled ? TBBS_DISABLED : 0);
                button->OnDraw(&dc, button->rect, m_pImages, TRUE, FALSE, isSelected);
                if (isSelected) {
                    dc.DrawFocusRect(&button->rect);
                }
            }
        }
    }
    CZavuVisualManager::GetInstance()->OnDrawComboBorder(&dc, client, isDisabled, FALSE, FALSE, nullptr);
}
