#include "uilib/tabs/panes/tasks/TasksPaneButtons.h"

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/tabs/panes/res/resource.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/toolbars/menus/PopupMenu.h"

IMPLEMENT_SERIAL(CZavuTasksPaneNavigateButton, CZavuToolbarButton, 1)
IMPLEMENT_SERIAL(CZavuTasksPaneHistoryButton, CZavuToolbarMenuButton, 1)
IMPLEMENT_SERIAL(CZavuTasksPaneMenuButton, CZavuToolbarMenuButton, 1)

namespace {

CZavuTasksPane* PaneOf(CWnd* parent) {
    return dynamic_cast<CZavuTasksPane*>(dynamic_cast<CZavuTasksPaneToolBar*>(parent) ? parent->GetParent() : parent);
}

}  // namespace

CZavuTasksPaneHistoryButton::CZavuTasksPaneHistoryButton(UINT command, int image, LPCTSTR text, BOOL userImage)
    : CZavuTasksPaneHistoryButton() {
    nCommandId = command;
    bUserImage = userImage;
    strText = text;
    CZavuToolbarButton::SetImage(image);
}

void CZavuTasksPaneHistoryButton::OnChangeParentWnd(CWnd* parent) {
    CZavuToolbarMenuButton::OnChangeParentWnd(parent);
    pMenuMessageWnd = m_pPane = PaneOf(parent);
    bShowArrow = TRUE;
}

BOOL CZavuTasksPaneHistoryButton::OnClick(CWnd* bar, BOOL delayed) {
    m_bMenuUsed = false;
    return CZavuToolbarMenuButton::OnClick(bar, delayed);
}

CZavuPopupMenu* CZavuTasksPaneHistoryButton::CreatePopupMenu() {
    // The menu is gone before its command comes, which then only tells the entry by this number.
    m_bMenuUsed = true;
    CZavuPopupMenuBar::lastCommandIndex = -1;
    return CZavuToolbarMenuButton::CreatePopupMenu();
}

void CZavuTasksPaneHistoryButton::RebuildMenu() {
    if (!m_pPane) {
        return;
    }
    CStringList names;
    if (nCommandId == ID_ZAVU_NAVIGATE_BACK) {
        m_pPane->GetPreviousPages(names);
    } else {
        m_pPane->GetNextPages(names);
    }
    CMenu menu;
    menu.CreatePopupMenu();
    for (POSITION position = names.GetHeadPosition(); position;) {
        menu.AppendMenu(MF_STRING, nCommandId, names.GetNext(position));
    }
    CreateFromMenu(menu.m_hMenu);
}

CZavuTasksPaneMenuButton::CZavuTasksPaneMenuButton(HMENU pages)
    : CZavuToolbarMenuButton(kSubMenuId, pages, -1, LibraryString(IDS_ZAVU_TASKS_PANE)) {
    bLocked = TRUE;
}

void CZavuTasksPaneMenuButton::OnChangeParentWnd(CWnd* parent) {
    CZavuToolbarMenuButton::OnChangeParentWnd(parent);
    pMenuMessageWnd = m_pPane = PaneOf(parent);
    bShowText = TRUE;
    bShowImage = FALSE;
}

HMENU CZavuTasksPaneMenuButton::CreateMenu() const {
    return m_pPane ? m_pPane->CreatePagesMenu() : nullptr;
}

CZavuPopupMenu* CZavuTasksPaneMenuButton::CreatePopupMenu() {
    auto* const popup = new CZavuPopupMenu;
    popup->bRightAlign = TRUE;
    return popup;
}
