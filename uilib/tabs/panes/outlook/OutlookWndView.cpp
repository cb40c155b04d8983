// The painting of the Outlook window.

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/tabs/panes/outlook/OutlookBar.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr UINT kOneLine = DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS;
// Right of a label.
constexpr int kLabelMargin = 8;
constexpr int kGripperRoom = 11;

}  // namespace

void CZavuOutlookWnd::OnPaint() {
    CPaintDC dc(this);
    CZavuMemDC buffer(dc, this);
    Draw(&buffer.GetDC(), false);
}

LRESULT CZavuOutlookWnd::OnPrintClient(WPARAM dc, LPARAM flags) {
    if (flags & PRF_CLIENT) {
        Draw(CDC::FromHandle(reinterpret_cast<HDC>(dc)), true);
    }
    return 0;
}

void CZavuOutlookWnd::Draw(CDC* dc, bool isPrinting) {
    CZavuGlobalData& data = GlobalData();
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    const CZavuSavedDC saved(dc);
    CRect rect;
    GetClientRect(&rect);
    if (!isPrinting || m_nActiveTab < 0) {
        if (CZavuOutlookBar* const bar = GetBar()) {
            look.OnFillBarBackground(dc, bar, rect, rect, FALSE);
        } else {
            dc->FillRect(&rect, &data.brBarFace);
        }
    }
    for (int line = 0; line < m_nOuterBorder; ++line, rect.DeflateRect(1, 1)) {
        dc->Draw3dRect(&rect, data.clrBarFace, data.clrBarFace);
    }
    const bool isNavigationPane = IsNavigationPane();
    if (!isNavigationPane && m_bDrawSeparator) {
        CZavuDrawManager(*dc).DrawLine(m_rectPage.left - 1, m_rectPage.bottom, m_rectPage.right + 1, m_rectPage.bottom,
                                       data.clrBarShadow);
    }

    dc->SetBkMode(TRANSPARENT);
    dc->SelectObject(GetBar() && GetBar()->GetButtonsFont() ? GetBar()->GetButtonsFont() : &data.fontRegular);
    for (int tab = 0; tab < GetTabCount(); ++tab) {
        DrawTabButton(dc, tab);
    }
    if (m_bScrollButtons && m_nActiveTab == GetTabCount() - 1) {
        const CRect strip(rect.left, rect.bottom - m_nTabsHeight, rect.right, rect.bottom);
        dc->FillRect(&strip, &data.brBarFace);
    }
    if (!m_rectCaption.IsRectEmpty()) {
        DrawCaption(dc, rect);
    }
    if (m_bDrawFrame) {
        look.OnDrawOutlookBarFrame(dc, rect);
    }
    if (isNavigationPane) {
        look.OnDrawOutlookBarSplitter(dc, m_rectSplitter);
    }
}

void CZavuOutlookWnd::DrawCaption(CDC* dc, CRect& framed) {
    CZavuGlobalData& data = GlobalData();
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    if (look.IsOutlookBarSplitterVisible(this)) {
        const CRect above(m_rectCaption.left, m_rectCaption.top - GlobalData().Scale(5), m_rectCaption.right,
                          m_rectCaption.top);
        dc->FillRect(&above, &data.brBarFace);
    }
    COLORREF color = data.clrBarText;
    look.OnFillOutlookBarCaption(dc, m_rectCaption, color);
    CString label;
    GetTabLabel(m_nActiveTab, label);
    CRect text = m_rectCaption;
    text.DeflateRect(GlobalData().Scale(kTextMargin), 0);
    dc->SelectObject(look.IsLargeCaptionFont() ? &data.fontLarge : &data.fontRegular);
    dc->SetTextColor(color);
    dc->DrawText(label, &text, kOneLine);
    framed.top = m_rectCaption.bottom - 1;
}

/// Answers its width.
int CZavuOutlookWnd::DrawTabImage(CDC* dc, const CZavuTabInfo& tab) const {
    const CSize size = tab.m_nImage >= 0 || tab.GetIcon() ? GetImageSize() : CSize();
    if (size.cx == 0 || size.cx + GlobalData().Scale(kImageMargin) > tab.m_rect.Width()) {
        return size.cx;
    }
    const CPoint at(tab.m_rect.left + GlobalData().Scale(kImageMargin),
                    tab.m_rect.top + (tab.m_rect.Height() - size.cy) / 2);
    if (tab.GetIcon()) {
        ::DrawIconEx(dc->m_hDC, at.x, at.y, tab.GetIcon(), size.cx, size.cy, 0, nullptr, DI_NORMAL);
    } else if (CImageList* const images = GetImageList()) {
        images->Draw(dc, tab.m_nImage, at, ILD_TRANSPARENT);
    }
    return size.cx;
}

void CZavuOutlookWnd::DrawTabButton(CDC* dc, int tab, bool mayLookPressed) {
    const CZavuTabInfo& info = *InfoOf(tab);
    if (info.m_rect.IsRectEmpty()) {
        return;
    }
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    const bool isNavigationPane = IsNavigationPane();
    const bool highlighted = tab == m_nHighlightedTab;
    const bool pressed = (tab == m_nPressedTab && mayLookPressed) || (isNavigationPane && tab == m_nActiveTab);
    COLORREF color = GlobalData().clrBarText;
    if (!HasLoneTab()) {
        CRect face = info.m_rect;
        look.OnFillOutlookPageButton(dc, face, highlighted, pressed, color);
        look.OnDrawOutlookPageButtonBorder(dc, face, highlighted, pressed);
    }

    CRect text = info.m_rect;
    text.left += GlobalData().Scale(kImageMargin) + GlobalData().Scale(kTextMargin) + DrawTabImage(dc, info);
    UINT alignment = DT_LEFT;
    if (!isNavigationPane) {
        text.right -= GlobalData().Scale(IsTabDetachable(tab) ? kGripperRoom : kLabelMargin);
        alignment = m_nLabelAlignment == TA_LEFT ? DT_LEFT : m_nLabelAlignment == TA_RIGHT ? DT_RIGHT : DT_CENTER;
    }
    dc->SetTextColor(color);
    dc->DrawText(info.GetLabel(), &text, kOneLine | alignment);

    if (IsTabDetachable(tab)) {
        CRect gripper(text.right, text.top, info.m_rect.right, text.bottom);
        gripper.DeflateRect(GlobalData().Scale(4), GlobalData().Scale(2));
        // It looks like that of any bar, whatever the window's own bar is.
        CZavuControlBar plainBar;
        look.OnDrawBarGripper(dc, gripper, TRUE, &plainBar);
    }
}
