/*
 * Runs the gallery's main window. OnCreate fills the tree from Pages() and stores each page's
 * address both in items_ and in its tree item, so that Show can find the item and
 * OnSelectionChanged can find the page. Show and a click in the tree both end in Fill, which
 * replaces the shown page by a new one. The start, the popup menu and other classes change the
 * look through ChooseLook, which keeps look_ in step with the button's text.
 */
#include "tools/gallery/Browser.h"

#include "platform/app/core/Handlers.h"
#include "platform/controls/StandardControls.h"
#include "tools/gallery/AllLooks.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"

namespace gallery {

namespace {

constexpr UINT kTreeId = 100;
constexpr UINT kPageId = 101;
constexpr UINT kLookId = 102;
constexpr int kTreeWidth = 224;
constexpr int kLookHeight = 28;

}  // namespace

BEGIN_MESSAGE_MAP(Browser, CFrameWnd)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_GETMINMAXINFO()
ON_WM_ACTIVATE()
ON_WM_SETFOCUS()
ON_NOTIFY(TVN_SELCHANGED, kTreeId, OnSelectionChanged)
ON_COMMAND(kLookId, OnLookMenu)
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnLookChanged)
ON_WM_CLOSE()
ON_WM_DESTROY()
END_MESSAGE_MAP()

BOOL Browser::Create() {
    // The client area is to hold the tree and one page. AdjustWindowRectEx moves the left and top
    // edges below zero, so only the size of the result is used further down.
    CRect place(0, 0, Page::Scaled(kTreeWidth + Page::kSize.cx), Page::Scaled(Page::kSize.cy));
    ::AdjustWindowRectEx(&place, WS_OVERLAPPEDWINDOW, FALSE, 0);
    const LPCTSTR look = AfxRegisterWndClass(0, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE));
    return CFrameWnd::Create(look, u"Gallery", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN,
                             CRect(CPoint(0, 0), place.Size()));
}

int Browser::OnCreate(LPCREATESTRUCT create) {
    if (CFrameWnd::OnCreate(create) == -1) {
        return -1;
    }
    controls::RegisterStandardControls();
    tree_.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP | TVS_HASBUTTONS | TVS_LINESATROOT | TVS_SHOWSELALWAYS, CRect(),
                 this, kTreeId);
    // Tab leads from the tree straight into the page; the button has its mnemonic.
    lookButton_.Create(nullptr, WS_CHILD | WS_VISIBLE, CRect(), this, kLookId);
    SendMessageToDescendants(WM_SETFONT, reinterpret_cast<WPARAM>(::GetStockObject(DEFAULT_GUI_FONT)));
    // Needs the button, whose text it sets, and gives look_ its first value.
    ChooseLook(Looks().front());
    CZavuVisualManager::AddWindow(m_hWnd);
    std::map<CString, HTREEITEM> groups;
    for (const ShownPage& page : Pages()) {
        // A group not seen before gets a null handle here, which makes the next line insert it
        // once.
        HTREEITEM& group = groups[page.group];
        if (!group) {
            group = tree_.InsertItem(page.group);
        }
        // The addresses stay valid because Pages() hands out one lasting list, which must not grow
        // after this.
        items_[&page] = tree_.InsertItem(page.name, group);
        tree_.SetItemData(items_[&page], reinterpret_cast<DWORD_PTR>(&page));
        tree_.Expand(group, TVE_EXPAND);
    }
    return 0;
}

CRect Browser::PageArea() const {
    CRect area;
    GetClientRect(&area);
    area.left = Page::Scaled(kTreeWidth);
    return area;
}

// SelectItem sends TVN_SELCHANGED before it returns, so Fill has run by the time page_ is read.
// Selecting the selected item again sends nothing, hence the direct call. The returned page lives
// until the next Fill or OnDestroy.
Page& Browser::Show(const ShownPage& page) {
    if (tree_.GetSelectedItem() == items_.at(&page)) {
        Fill(page);
    } else {
        tree_.SelectItem(items_.at(&page));
    }
    return *page_;
}

void Browser::ChooseLook(const ShownLook& look) {
    look_ = &look;
    lookButton_.SetWindowText(CString(u"Loo&k: ") + look.name);
    // A new look takes back how panes are dragged.
    const int dockingMode = CZavuDockManager::nDockModeGlobal;
    ::ChooseLook(look.number);
    CZavuDockManager::nDockModeGlobal = dockingMode;
}

void Browser::Fill(const ShownPage& shown) {
    // Destroys the old page before the new one is constructed; assignment alone would do it the
    // other way round.
    page_.reset();
    page_ = std::make_unique<Page>();
    page_->Create(this, PageArea(), kPageId);
    page_->SetWindowText(shown.name);
    shown.fill(*page_);
}

void Browser::OnSize(UINT, int, int) {
    CRect area;
    GetClientRect(&area);
    const int treeHeight = area.Height() - Page::Scaled(kLookHeight);
    tree_.MoveWindow(0, 0, Page::Scaled(kTreeWidth), treeHeight);
    lookButton_.MoveWindow(0, treeHeight, Page::Scaled(kTreeWidth), Page::Scaled(kLookHeight));
    if (page_) {
        page_->MoveWindow(PageArea());
    }
}

/// Pictures show whole pages, also where the screen is smaller.
void Browser::OnGetMinMaxInfo(MINMAXINFO* info) {
    constexpr LONG kMost = 10000;
    info->ptMaxTrackSize = {kMost, kMost};
}

void Browser::OnActivate(UINT state, CWnd* other, BOOL isMinimized) {
    // The focus is still on the control at this moment. OnSetFocus gives it back later, or takes
    // the tree if that control is gone.
    if (state == WA_INACTIVE) {
        lastFocus_ = ::GetFocus();
    }
    CFrameWnd::OnActivate(state, other, isMinimized);
}

void Browser::OnSetFocus(CWnd*) {
    ::SetFocus(::IsChild(m_hWnd, lastFocus_) ? lastFocus_ : tree_.m_hWnd);
}

void Browser::OnSelectionChanged(NMHDR* header, LRESULT*) {
    const auto& change = *reinterpret_cast<const NMTREEVIEW*>(header);
    // Group items carry no address, so choosing one leaves the page as it is.
    if (const auto* const page = reinterpret_cast<const ShownPage*>(change.itemNew.lParam)) {
        Fill(*page);
    }
}

void Browser::OnLookMenu() {
    CMenu menu;
    menu.CreatePopupMenu();
    // Numbers start at 1 because TrackPopupMenu returns 0 when nothing was chosen. The third look
    // gets 3 and is Looks()[2].
    UINT_PTR number = 0;
    for (const ShownLook& look : Looks()) {
        menu.AppendMenu(&look == look_ ? MF_CHECKED : MF_UNCHECKED, ++number, look.name);
    }
    CRect place;
    lookButton_.GetWindowRect(&place);
    // Without word to the frame, which would switch off what has no handler.
    constexpr UINT kFlags = TPM_RETURNCMD | TPM_NONOTIFY | TPM_BOTTOMALIGN;
    if (const int chosen = menu.TrackPopupMenu(kFlags, place.left, place.top, this)) {
        ChooseLook(Looks()[static_cast<std::size_t>(chosen - 1)]);
    }
}

LRESULT Browser::OnLookChanged(WPARAM, LPARAM) {
    SendMessageToDescendants(ROVA_CHANGEVISUALMANAGER);
    return 0;
}

void Browser::OnClose() {
    if (!isKeptOpen_) {
        CFrameWnd::OnClose();
    }
}

void Browser::OnDestroy() {
    CZavuVisualManager::RemoveWindow(m_hWnd);
    page_.reset();
    CFrameWnd::OnDestroy();
}

// Tab and mnemonics work as in a dialog, but the frame's own keys come first.
BOOL Browser::PreTranslateMessage(MSG* message) {
    return CFrameWnd::PreTranslateMessage(message) || IsDialogMessage(message);
}

}  // namespace gallery
