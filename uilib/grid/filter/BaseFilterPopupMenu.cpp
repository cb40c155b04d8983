#include "uilib/grid/filter/BaseFilterPopupMenu.h"

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/grid/res/resource.h"
#include "uilib/toolbars/MenuSite.h"

IMPLEMENT_DYNAMIC(CZavuBaseFilterPopupMenu, CZavuPopupMenu)

BEGIN_MESSAGE_MAP(CZavuBaseFilterPopupMenu, CZavuPopupMenu)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_WINDOWPOSCHANGING()
ON_WM_KEYDOWN()
ON_WM_SETFOCUS()
END_MESSAGE_MAP()

CZavuBaseFilterPopupMenu::CZavuBaseFilterPopupMenu(UINT command, const CStringList& values)
    : m_Dialog(command, values) {
    // An animation shows a picture of the bar, and the dialog is not in that.
    m_bNoAnimation = TRUE;
    SetMenuLogo(0, logoBottom, TRUE);
}

void CZavuBaseFilterPopupMenu::OnApply(CWnd* target, UINT command) {
    if (target && target->m_hWnd) {
        target->PostMessage(WM_COMMAND, command);
    }
}

int CZavuBaseFilterPopupMenu::GetIndent() {
    return m_Bar.GetGutterWidth();
}

int CZavuBaseFilterPopupMenu::OnCreate(LPCREATESTRUCT create) {
    // By so much the user can make it lower than it opens.
    const int slack = GlobalData().Scale(9);
    if (CZavuPopupMenu::OnCreate(create) == -1 || !m_Dialog.Create(IDD_ZAVU_GRID_FILTER_LIST, this)) {
        return -1;
    }
    m_Dialog.ShowWindow(SW_SHOWNOACTIVATE);
    m_Dialog.SetFont(&GlobalData().fontRegular);
    m_Dialog.SetOwner(TopLevelFrameOf(this));
    CRect dialog;
    m_Dialog.GetWindowRect(&dialog);
    m_Bar.m_nDialogWidth = dialog.Width() + GetIndent();
    nLogoSize = dialog.Height();
    EnableResize(CSize(std::max<int>(sizeFinal.cx, m_Bar.m_nDialogWidth), sizeFinal.cy + nLogoSize - slack));
    // The place that was found for the items alone says nothing about this size.
    ptLocation = ptOrigin;
    RecalcLayout();
    return 0;
}

void CZavuBaseFilterPopupMenu::OnDestroy() {
    m_Dialog.DestroyWindow();
    CZavuPopupMenu::OnDestroy();
}

void CZavuBaseFilterPopupMenu::RecalcLayout(BOOL notify) {
    CZavuPopupMenu::RecalcLayout(notify);
    if (!m_Dialog.m_hWnd) {
        return;
    }
    m_Bar.AdjustLocations();
    CRect place = GetInnerRect();
    place.top = place.bottom - nLogoSize;
    place.left += GetIndent();
    m_Dialog.SetWindowPos(nullptr, place.left, place.top, place.Width(), place.Height(), SWP_NOZORDER | SWP_NOACTIVATE);
    m_Dialog.m_bMenuIsEmpty = GetMenuItemCount() == 0;
}

void CZavuBaseFilterPopupMenu::OnWindowPosChanging(WINDOWPOS* position) {
    if (bSizing && !(position->flags & SWP_NOSIZE)) {
        CRect now;
        GetWindowRect(&now);
        nLogoSize += position->cy - now.Height();
        m_Bar.m_nDialogWidth += position->cx - now.Width();
    }
    CZavuPopupMenu::OnWindowPosChanging(position);
}

void CZavuBaseFilterPopupMenu::OnSetFocus(CWnd* former) {
    // As a frame it would hand the keyboard on to the dialog, and its items could not be reached.
    if (GetMenuItemCount() == 0) {
        CZavuPopupMenu::OnSetFocus(former);
    }
}

void CZavuBaseFilterPopupMenu::OnKeyDown(UINT key, UINT repeat, UINT flags) {
    if (key != VK_TAB || ::GetKeyState(VK_SHIFT) < 0) {
        return CZavuPopupMenu::OnKeyDown(key, repeat, flags);
    }
    m_Dialog.GetDlgItem(IDC_ZAVU_GRID_FILTER_SEARCH)->SetFocus();
    m_Bar.iHighlighted = m_Bar.iHot = -1;
    m_Bar.RedrawWindow();
}
