#include "uilib/toolbars/buttons/ToolbarSystemMenuButton.h"

#include <algorithm>

#include "platform/app/mdi/MDIChildWnd.h"
#include "platform/app/mdi/MDIFrameWnd.h"
#include "platform/graphics/images/Icons.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/menus/PopupMenu.h"

IMPLEMENT_DYNCREATE(CZavuToolbarSystemMenuButton, CZavuToolbarMenuButton)

namespace {

constexpr UINT kNoSuchItem = static_cast<UINT>(-1);

}  // namespace

CZavuToolbarSystemMenuButton::CZavuToolbarSystemMenuButton(HMENU systemMenu, HICON icon)
    : CZavuToolbarMenuButton(0, systemMenu, -1),
      hChildIcon(icon ? icon : ::LoadIcon(nullptr, IDI_APPLICATION)),
      hChildSysMenu(systemMenu) {}

CMDIChildWnd* CZavuToolbarSystemMenuButton::GetActiveChild(CWnd* window) {
    const auto* const frame = dynamic_cast<CMDIFrameWnd*>(TopLevelFrameOf(window));
    return frame ? frame->MDIGetActive() : nullptr;
}

bool CZavuToolbarSystemMenuButton::AllowsClosing(HMENU systemMenu) {
    return !(::GetMenuState(systemMenu, SC_CLOSE, MF_BYCOMMAND) & (MF_GRAYED | MF_DISABLED));
}

void CZavuToolbarSystemMenuButton::CopyFrom(const CZavuToolbarButton& source) {
    CZavuToolbarMenuButton::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CZavuToolbarSystemMenuButton*>(&source)) {
        hChildIcon = other->hChildIcon;
        hChildSysMenu = other->hChildSysMenu;
    }
}

CSize CZavuToolbarSystemMenuButton::OnCalculateSize(CDC*, const CSize& defaultSize, BOOL) {
    return {::GetSystemMetrics(SM_CXMENUSIZE), defaultSize.cy};
}

HICON CZavuToolbarSystemMenuButton::GetIconOf(const CWnd& child) {
    const LRESULT icon = ::SendMessage(child.m_hWnd, WM_GETICON, ICON_SMALL, 0);
    return icon ? reinterpret_cast<HICON>(icon)
                : reinterpret_cast<HICON>(::GetClassLongPtr(child.m_hWnd, GCLP_HICONSM));
}

void CZavuToolbarSystemMenuButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages*, BOOL, BOOL, BOOL, BOOL,
                                          BOOL) {
    // The child may have changed it, and destroyed the former one.
    if (const CMDIChildWnd* const child = GetActiveChild(pParentWnd); child && GetIconOf(*child)) {
        hChildIcon = GetIconOf(*child);
    }
    if (!hChildIcon) {
        dc->FillSolidRect(place, RGB(255, 0, 0));
        return;
    }
    const int width = std::min(::GetSystemMetrics(SM_CXSMICON), ::GetSystemMetrics(SM_CXMENUSIZE));
    const int height = std::min(::GetSystemMetrics(SM_CYSMICON), ::GetSystemMetrics(SM_CYMENUSIZE));
    for (const HICON icon : {hChildIcon, ::LoadIcon(nullptr, IDI_APPLICATION)}) {
        if (::DrawIconEx(dc->m_hDC, place.left, place.top + (place.Height() - height) / 2, icon, width, height, 0,
                         nullptr, DI_NORMAL)) {
            return;
        }
    }
}

void CZavuToolbarSystemMenuButton::OnDblClk(CWnd* bar) {
    if (CZavuToolBar::bCustomizeMode) {
        return;
    }
    OnCancelMode();
    CMDIChildWnd* const child = GetActiveChild(bar);
    if (!child) {
        return;
    }
    const HMENU menu = ::GetSystemMenu(child->m_hWnd, FALSE);
    if (::GetMenuState(menu, SC_CLOSE, MF_BYCOMMAND) == kNoSuchItem || AllowsClosing(menu)) {
        child->SendMessage(WM_SYSCOMMAND, SC_CLOSE);
    }
}

int CZavuToolbarSystemMenuButton::CreateFromMenu(HMENU menu) {
    hChildSysMenu = menu;
    return static_cast<int>(subItems.size());
}

HMENU CZavuToolbarSystemMenuButton::CreateMenu() const {
    const HMENU menu = CZavuToolbarMenuButton::CreateMenu();
    for (int position = 0; menu && position < ::GetMenuItemCount(hChildSysMenu); ++position) {
        const UINT command = ::GetMenuItemID(hChildSysMenu, position);
        if (IsRealCommand(command)) {
            const UINT state = ::GetMenuState(hChildSysMenu, command, MF_BYCOMMAND);
            ::CheckMenuItem(menu, command, state & MF_CHECKED);
            ::EnableMenuItem(menu, command, state & (MF_DISABLED | MF_GRAYED));
        }
    }
    return menu;
}

void CZavuToolbarSystemMenuButton::OnAfterCreatePopupMenu() {
    if (CMDIChildWnd* const child = pOpenPopup ? GetActiveChild(pParentWnd) : nullptr) {
        pOpenPopup->pMessageWnd = child;
    }
}
