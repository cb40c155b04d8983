/*
 * Lets the user edit menus where they appear: a chosen application menu is put on the real menu
 * bar, and a chosen context menu opens as a popup window. `m_hCurrentMenu` holds the menu that the
 * bar gets back in OnDestroy. The contents of a context menu are stored in `menuHash` under its
 * menu handle before the page lets go of the popup. The bar points back at the page from
 * OnInitDialog to OnDestroy, and a popup reports its closing through OnContextMenuClosed.
 * Animation and shadows start from static settings and are written back in OnDestroy.
 */
#include "uilib/customize/pages/MenuPage.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "platform/base/resources/Resource.h"
#include "platform/graphics/images/Icons.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/customize/pages/Questions.h"
#include "uilib/customize/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/commands/Templates.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/MenuHash.h"
#include "uilib/toolbars/menus/PopupMenu.h"

IMPLEMENT_DYNCREATE(CZavuMenuPage, CPropertyPage)

BEGIN_MESSAGE_MAP(CZavuMenuPage, CPropertyPage)
ON_WM_DESTROY()
ON_CBN_SELCHANGE(IDC_ZAVU_MENUS, OnSelectApplicationMenu)
ON_CBN_SELCHANGE(IDC_ZAVU_CONTEXT_MENUS, OnSelectContextMenu)
ON_BN_CLICKED(IDC_ZAVU_MENU_RESET, OnResetApplicationMenuClicked)
ON_BN_CLICKED(IDC_ZAVU_CONTEXT_RESET, OnResetContextMenuClicked)
END_MESSAGE_MAP()

namespace {

// The frame's own bar comes first; failing that, the first menu bar among the toolbars is taken.
// Null means that there is none, and the page then disables its choice of application menus.
CZavuMenuBar* FindMenuBar(const CWnd* frame) {
    const CZavuMenuSite* const site = CZavuMenuSite::Of(frame);
    if (CZavuMenuBar* const own = site ? site->GetMenuBar() : nullptr) {
        return own;
    }
    for (CZavuToolBar* const bar : CZavuToolBar::GetAllToolbars()) {
        if (auto* const found = dynamic_cast<CZavuMenuBar*>(bar)) {
            return found;
        }
    }
    return nullptr;
}

}  // namespace

CZavuMenuPage::CZavuMenuPage(CFrameWnd* frame, BOOL autoFromMenus)
    : CPropertyPage(IDD_ZAVU_MENU_PAGE),
      m_nAnimation(CZavuPopupMenu::animationType),
      m_bShadows(CZavuPopupMenu::bMenuShadows),
      m_bAutoFromMenus(autoFromMenus),
      m_pFrame(frame) {}

void CZavuMenuPage::DoDataExchange(CDataExchange* exchange) {
    CPropertyPage::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_ANIMATION_LABEL, m_wndAnimationLabel);
    DDX_Control(exchange, IDC_ZAVU_ANIMATIONS, m_wndAnimations);
    DDX_Control(exchange, IDC_ZAVU_MENU_SHADOWS, m_btnShadows);
    DDX_Control(exchange, IDC_ZAVU_CONTEXT_GROUP, m_wndContextGroup);
    DDX_Control(exchange, IDC_ZAVU_CONTEXT_HINT, m_wndContextHint);
    DDX_Control(exchange, IDC_ZAVU_CONTEXT_RESET, m_btnContextReset);
    DDX_Control(exchange, IDC_ZAVU_CONTEXT_LABEL, m_wndContextLabel);
    DDX_Control(exchange, IDC_ZAVU_CONTEXT_MENUS, m_wndContextMenus);
    DDX_Control(exchange, IDC_ZAVU_MENU_ICON, m_wndIcon);
    DDX_Control(exchange, IDC_ZAVU_MENUS, m_wndMenus);
    DDX_Text(exchange, IDC_ZAVU_MENU_DESCRIPTION, m_strDescription);
    DDX_CBStringExact(exchange, IDC_ZAVU_CONTEXT_MENUS, m_strContextMenu);
    DDX_CBStringExact(exchange, IDC_ZAVU_MENUS, m_strMenu);
    DDX_CBIndex(exchange, IDC_ZAVU_ANIMATIONS, m_nAnimation);
    DDX_Check(exchange, IDC_ZAVU_MENU_SHADOWS, m_bShadows);
}

BOOL CZavuMenuPage::OnInitDialog() {
    CPropertyPage::OnInitDialog();
    // The last line of the box stands for animSystem, the others for the type equal to their
    // position. With five lines animSystem becomes 4 here, and OnDestroy turns 4 back into
    // animSystem.
    if (m_nAnimation == CZavuPopupMenu::animSystem) {
        m_nAnimation = m_wndAnimations.GetCount() - 1;
        m_wndAnimations.SetCurSel(m_nAnimation);
    }
    m_pMenuBar = FindMenuBar(m_pFrame);
    if (m_pMenuBar) {
        m_pMenuBar->pMenuPage = this;
        // Must be taken before OnSelectApplicationMenu, which may put another menu on the bar.
        m_hCurrentMenu = m_pMenuBar->hMenu;
        ListMenus();
        OnSelectApplicationMenu();
    } else {
        m_wndMenus.EnableWindow(FALSE);
        GetDlgItem(IDC_ZAVU_MENU_RESET)->EnableWindow(FALSE);
        m_strDescription = LibraryString(IDS_ZAVU_CANNOT_CUSTOMIZE_MENUS);
        UpdateData(FALSE);
    }
    ListContextMenus();
    const auto* const sheet = dynamic_cast<const CZavuToolbarCustomize*>(GetParentSheet());
    const UINT flags = sheet ? sheet->GetFlags() : 0;
    if (!(flags & CZavuToolbarCustomize::kMenuShadows)) {
        m_btnShadows.ShowWindow(SW_HIDE);
    }
    if (!(flags & CZavuToolbarCustomize::kMenuAnimations)) {
        m_wndAnimationLabel.ShowWindow(SW_HIDE);
        m_wndAnimations.ShowWindow(SW_HIDE);
    }
    return TRUE;
}

CFrameWnd* CZavuMenuPage::GetFrame() const {
    return dynamic_cast<CFrameWnd*>(m_pFrame.Get());
}

// ---- the program's menus ----

void CZavuMenuPage::ListMenus() {
    int shown = -1;
    std::vector<UINT> listed;
    const std::vector<HMENU> current = GetMenusLike(m_hCurrentMenu);
    for (CMultiDocTemplate* const documents :
         m_bAutoFromMenus ? GetTemplatesWithMenus() : std::vector<CMultiDocTemplate*>()) {
        // Templates with the same resource share one line, so ShowTemplateMenu compares resource
        // IDs as well as pointers.
        if (std::ranges::find(listed, documents->m_nIDResource) != listed.end()) {
            continue;
        }
        listed.push_back(documents->m_nIDResource);
        CString name;
        documents->GetDocString(name, CDocTemplate::fileNewName);
        const int index = m_wndMenus.AddString(name);
        m_wndMenus.SetItemDataPtr(index, documents);
        shown = std::ranges::count(current, documents->m_hMenuShared) > 0 ? index : shown;
    }
    const int last = m_wndMenus.AddString(LibraryString(IDS_ZAVU_DEFAULT_MENU));
    m_wndMenus.SetItemData(last, 0);
    m_wndMenus.SetCurSel(shown < 0 ? last : shown);
}

// Null stands for the default menu. The index must be that of a line: for -1 the box gives an
// error value that is not null.
CMultiDocTemplate* CZavuMenuPage::GetTemplate(int index) const {
    return static_cast<CMultiDocTemplate*>(m_wndMenus.GetItemDataPtr(index));
}

/// The bar keeps what the user has made of the menu that it showed so far.
void CZavuMenuPage::ShowOnMenuBar(HMENU menu) {
    m_pMenuBar->ChangeHotButton(-1);
    m_pMenuBar->CreateFromMenu(menu);
}

void CZavuMenuPage::OnSelectApplicationMenu() {
    UpdateData(TRUE);
    if (!m_pMenuBar) {
        return;
    }
    const int index = m_wndMenus.GetCurSel();
    HICON icon = nullptr;
    m_strDescription.Empty();
    // There are three cases: a line with a template, the default line with null data, and no
    // selection. The last leaves the bar alone and clears the icon and the description.
    if (const CMultiDocTemplate* const documents = index < 0 ? nullptr : GetTemplate(index)) {
        documents->GetDocString(m_strDescription, CDocTemplate::regFileTypeName);
        icon = ::LoadIcon(AfxGetResourceHandle(), MAKEINTRESOURCE(documents->m_nIDResource));
        ShowOnMenuBar(documents->m_hMenuShared);
    } else if (index >= 0) {
        m_strDescription = LibraryString(IDS_ZAVU_DEFAULT_MENU_DESCRIPTION);
        if (const CWnd* const main = AfxGetMainWnd()) {
            icon = reinterpret_cast<HICON>(::GetClassLongPtr(main->m_hWnd, GCLP_HICON));
        }
        ShowOnMenuBar(m_pMenuBar->hDefaultMenu);
    }
    m_wndIcon.SetIcon(icon || index < 0 ? icon : ::LoadIcon(nullptr, IDI_APPLICATION));
    UpdateData(FALSE);
}

// The menu now on the bar becomes the one to restore, and this must happen before the selection
// puts another there. A null `documents` matches the default line, whose template is null too.
// FALSE means that no line fits and the bar is unchanged.
BOOL CZavuMenuPage::ShowTemplateMenu(CMultiDocTemplate* documents, BOOL) {
    if (m_pMenuBar) {
        m_hCurrentMenu = m_pMenuBar->hMenu;
    }
    for (int index = 0; index < m_wndMenus.GetCount(); ++index) {
        const CMultiDocTemplate* const listed = GetTemplate(index);
        if (listed == documents || (listed && documents && listed->m_nIDResource == documents->m_nIDResource)) {
            m_wndMenus.SetCurSel(index);
            OnSelectApplicationMenu();
            return TRUE;
        }
    }
    return FALSE;
}

// Loads the new menu before touching anything, so a failure leaves the old one in use. On success
// the old handle is replaced but not destroyed, which is left to the caller. There must be a menu
// bar.
HMENU CZavuMenuPage::ReplaceMenu(CMultiDocTemplate* documents) {
    const UINT resource = documents ? documents->m_nIDResource : m_pMenuBar->nDefaultMenuResId;
    const HMENU fresh = resource != 0 ? ::LoadMenu(AfxGetResourceHandle(), MAKEINTRESOURCE(resource)) : nullptr;
    if (!fresh) {
        return nullptr;
    }
    CFrameWnd* const frame = GetFrame();
    if (documents) {
        documents->m_hMenuShared = fresh;
        ShowOnMenuBar(fresh);
        CZavuMenuBar::UpdateMDIChildrenMenus(documents);
    } else {
        m_pMenuBar->OnDefaultMenuLoaded(fresh);
        m_pMenuBar->ChangeHotButton(-1);
        m_pMenuBar->CreateFromMenu(fresh, TRUE);
        if (frame) {
            frame->m_hMenuDefault = fresh;
        }
        if (CZavuMenuSite* const site = CZavuMenuSite::Of(frame)) {
            site->OnDefaultMenuReplaced(fresh);
        }
    }
    // The frame is told once the new menu is in place, so its handler can still work on it. A
    // nonzero answer leads to a new layout.
    if (frame && frame->SendMessage(DOVAVUDAVE_RESETMENU, resource) != 0) {
        m_pMenuBar->RecalcLayout();
    }
    return fresh;
}

void CZavuMenuPage::OnResetApplicationMenuClicked() {
    UpdateData(TRUE);
    const int index = m_wndMenus.GetCurSel();
    if (!m_pMenuBar || index < 0 || !IsConfirmedFor(*this, IDS_ZAVU_RESET_MENU_PROMPT, m_strMenu)) {
        return;
    }
    CMultiDocTemplate* const documents = GetTemplate(index);
    // The old handle must be read now, since ReplaceMenu overwrites the place it comes from.
    const HMENU former = documents ? documents->m_hMenuShared : m_pMenuBar->hDefaultMenu;
    const HMENU fresh = ReplaceMenu(documents);
    if (!fresh) {
        BeepSimply();
        return;
    }
    // `former` is destroyed further down. If it is the menu to be restored, `m_hCurrentMenu` has
    // to move on to the new one, or OnDestroy would show a destroyed menu.
    if (m_hCurrentMenu == former) {
        m_hCurrentMenu = fresh;
    }
    if (CFrameWnd* const frame = GetFrame()) {
        frame->OnUpdateFrameMenu(m_hCurrentMenu);
    }
    if (m_pMenuBar->hMenu != fresh) {
        ShowOnMenuBar(fresh);  // a frame with documents has put its current menu there
    }
    for (const HMENU same : GetMenusLike(fresh)) {
        menuHash.SaveMenuBar(same, m_pMenuBar);
    }
    // The entry goes before the menu does: Windows can give the value of a destroyed handle to a
    // later menu, which would then meet the old entry.
    menuHash.RemoveMenu(former);
    ::DestroyMenu(former);
    m_pMenuBar->RedrawWindow();
}

// ---- context menus ----

void CZavuMenuPage::ListContextMenus() {
    // Nothing is chosen: a line as long as the box has room for.
    const CString line = LibraryString(IDS_ZAVU_NO_CONTEXT_MENU);
    CRect box;
    m_wndContextMenus.GetClientRect(&box);
    CClientDC dc(&m_wndContextMenus);
    CFont* const former = dc.SelectObject(m_wndContextMenus.GetFont());
    const int room = box.Width() - ::GetSystemMetrics(SM_CXVSCROLL) - GlobalData().Scale(12);
    // The text is cut in proportion. With a box of 200 pixels, a scroll bar of 17 and a margin of
    // 12 the room is 171; a line of 60 characters and 342 pixels then keeps 60 * 171 / 342 = 30.
    // The lower limit of 1 avoids a division by zero when the text has no width.
    m_wndContextMenus.AddString(line.Left(line.GetLength() * room / std::max<int>(1, dc.GetTextExtent(line).cx)));
    dc.SelectObject(former);
    m_wndContextMenus.SetCurSel(0);
    if (!g_pContextMenuRegistry) {
        for (CWnd* const control : std::initializer_list<CWnd*>{
                 &m_wndContextLabel, &m_wndContextMenus, &m_wndContextHint, &m_wndContextGroup, &m_btnContextReset}) {
            control->ShowWindow(SW_HIDE);
        }
        return;
    }
    CStringList names;
    g_pContextMenuRegistry->ListMenuNames(names);
    for (POSITION position = names.GetHeadPosition(); position;) {
        m_wndContextMenus.AddString(names.GetNext(position));
    }
    // The line for no choice counts too, so a single real menu makes 2.
    const BOOL hasMenus = m_wndContextMenus.GetCount() > 1;
    m_wndContextLabel.EnableWindow(hasMenus);
    m_wndContextMenus.EnableWindow(hasMenus);
}

void CZavuMenuPage::OnSelectContextMenu() {
    m_btnContextReset.EnableWindow(FALSE);
    if (!g_pContextMenuRegistry) {
        return;
    }
    m_nContextMenuId = 0;
    StoreContextMenu();
    if (CZavuPopupMenu* const open = std::exchange(m_pContextMenu, {})) {
        open->SendMessage(WM_CLOSE);
    }
    if (m_wndContextMenus.GetCurSel() < 1) {
        return;
    }
    UpdateData(TRUE);
    const HMENU menu = g_pContextMenuRegistry->FindMenuByName(m_strContextMenu, &m_nContextMenuId);
    if (!menu) {
        BeepSimply();
        return;
    }
    auto* const popup = new CZavuPopupMenu(this, m_strContextMenu);
    // The menu comes from the registry and is looked up there again later, so the popup must not
    // destroy it on closing.
    popup->bDestroyMenuOnExit = FALSE;
    m_pContextMenu = popup;
    if (popup->Create(GetTopLevelFrame(), m_ptContextMenu.x, m_ptContextMenu.y, menu)) {
        m_btnContextReset.EnableWindow(TRUE);
    } else {
        m_pContextMenu = {};
        MessageBox(u"Can't create context menu!");
    }
}

void CZavuMenuPage::StoreContextMenu() {
    // The open window supplies both results: its position becomes the place for the next popup,
    // and its items go into `menuHash` under its menu handle. Without a popup or its window
    // nothing is stored.
    if (m_pContextMenu && m_pContextMenu->m_hWnd) {
        // What is changed in the menus of its entries comes to them when those close.
        m_pContextMenu->CancelMenuItems();
        CRect place;
        m_pContextMenu->GetWindowRect(&place);
        m_ptContextMenu = place.TopLeft();
        menuHash.SaveMenuBar(m_pContextMenu->hMenu, m_pContextMenu->GetMenuBar());
    }
}

// Ignores popups other than the page's own. The contents are stored while the pointer is still
// set, then the page returns to the state with no context menu chosen. Popups that the page closes
// itself have been detached before and do not match.
void CZavuMenuPage::OnContextMenuClosed(CZavuPopupMenu* popup) {
    if (popup == m_pContextMenu) {
        StoreContextMenu();
        m_pContextMenu = {};
        m_wndContextMenus.SetCurSel(0);
        m_btnContextReset.EnableWindow(FALSE);
        m_nContextMenuId = 0;
    }
}

void CZavuMenuPage::OnResetContextMenuClicked() {
    UpdateData(TRUE);
    if (!g_pContextMenuRegistry || !IsConfirmedFor(*this, IDS_ZAVU_RESET_MENU_PROMPT, m_strContextMenu)) {
        return;
    }
    const HMENU menu = g_pContextMenuRegistry->FindMenuByName(m_strContextMenu, &m_nContextMenuId);
    if (!menu || !m_pContextMenu) {
        BeepSimply();
        return;
    }
    // The registry's items go into the open popup first, and the frame may then change them.
    // OnSelectContextMenu stores that result, closes the popup and opens a new one, so
    // `m_pContextMenu` afterwards is another popup, or null if creating it failed.
    m_pContextMenu->GetMenuBar()->ImportFromMenu(menu);
    if (m_pFrame) {
        m_pFrame->SendMessage(DOVAVUDAVE_RESETCONTEXTMENU, m_nContextMenuId,
                              reinterpret_cast<LPARAM>(m_pContextMenu.Get()));
    }
    OnSelectContextMenu();
    if (m_pContextMenu) {
        m_pContextMenu->RecalcLayout();
        m_pContextMenu->GetMenuBar()->Invalidate();
    }
}

// ---- the end ----

void CZavuMenuPage::OnDestroy() {
    // The controls still exist during WM_DESTROY, so the choices can be read here for the last
    // time.
    UpdateData(TRUE);
    CZavuPopupMenu::animationType =
        m_nAnimation == m_wndAnimations.GetCount() - 1 ? int{CZavuPopupMenu::animSystem} : m_nAnimation;
    CZavuPopupMenu::bMenuShadows = m_bShadows;
    if (m_pMenuBar) {
        // The bar can outlive the page and must not keep a pointer to it.
        m_pMenuBar->pMenuPage = nullptr;
        ShowOnMenuBar(m_hCurrentMenu);
    }
    StoreContextMenu();
    // Detached before closing, as in OnSelectContextMenu. WM_CANCELMODE first lets the popup's bar
    // give up a mode such as mouse capture.
    if (CZavuPopupMenu* const open = std::exchange(m_pContextMenu, {})) {
        open->GetMenuBar()->SendMessage(WM_CANCELMODE);
        open->SendMessage(WM_CLOSE);
    }
    CPropertyPage::OnDestroy();
}
