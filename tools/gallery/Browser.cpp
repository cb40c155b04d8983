#include "tools/gallery/Browser.h"

#include <map>

#include "platform/app/core/Handlers.h"
#include "platform/controls/StandardControls.h"

namespace gallery {

namespace {

constexpr UINT kTreeId = 100;
constexpr UINT kPageId = 101;
constexpr int kTreeWidth = 190;

}  // namespace

BEGIN_MESSAGE_MAP(Browser, CFrameWnd)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_GETMINMAXINFO()
ON_WM_SETFOCUS()
ON_NOTIFY(TVN_SELCHANGED, kTreeId, OnSelectionChanged)
END_MESSAGE_MAP()

BOOL Browser::Create() {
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
    tree_.SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(::GetStockObject(DEFAULT_GUI_FONT)));
    std::map<CString, HTREEITEM> groups;
    for (const ShownPage& page : Pages()) {
        HTREEITEM& group = groups[page.group];
        if (!group) {
            group = tree_.InsertItem(page.group);
        }
        tree_.SetItemData(tree_.InsertItem(page.name, group), reinterpret_cast<DWORD_PTR>(&page));
        tree_.Expand(group, TVE_EXPAND);
    }
    tree_.SelectItem(tree_.GetChildItem(tree_.GetRootItem()));
    return 0;
}

CRect Browser::PageArea() const {
    CRect area;
    GetClientRect(&area);
    area.left = Page::Scaled(kTreeWidth);
    return area;
}

Page& Browser::Show(const ShownPage& shown) {
    page_ = std::make_unique<Page>();
    page_->Create(this, PageArea(), kPageId);
    page_->SetWindowText(shown.name);
    shown.fill(*page_);
    return *page_;
}

void Browser::OnSize(UINT, int, int) {
    CRect area;
    GetClientRect(&area);
    tree_.MoveWindow(0, 0, Page::Scaled(kTreeWidth), area.Height());
    if (page_) {
        page_->MoveWindow(PageArea());
    }
}

/// Pictures show whole pages, also where the screen is smaller.
void Browser::OnGetMinMaxInfo(MINMAXINFO* info) {
    constexpr LONG kMost = 10000;
    info->ptMaxTrackSize = {kMost, kMost};
}

void Browser::OnSetFocus(CWnd*) {
    tree_.SetFocus();
}

void Browser::OnSelectionChanged(NMHDR* header, LRESULT*) {
    const auto& change = *reinterpret_cast<const NMTREEVIEW*>(header);
    if (const auto* const page = reinterpret_cast<const ShownPage*>(change.itemNew.lParam)) {
        Show(*page);
    }
}

BOOL Browser::PreTranslateMessage(MSG* message) {
    return CFrameWnd::PreTranslateMessage(message) || IsDialogMessage(message);
}

}  // namespace gallery
