#include "shell/views/MorlithLeftTreeView.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinThread.h"
#include "platform/bars/GlobalData.h"
#include "res/resource.h"
#include "shell/frame/FrameMessages.h"
#include "shell/views/PaneCaption.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"

IMPLEMENT_DYNAMIC(CTreeCtrlCustom, CTreeCtrl)
IMPLEMENT_DYNCREATE(CMorlithLeftTreeView, CView)

namespace {

constexpr UINT kTreeId = 4101;
/// To itself: the check box of an item has changed by now, or stays as it was, which lParam tells.
constexpr UINT kItemChecked = WM_APP + 1;

}  // namespace

BEGIN_MESSAGE_MAP(CMorlithLeftTreeView, CView)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_ERASEBKGND()
ON_WM_SETFOCUS()
ON_NOTIFY(NM_CLICK, kTreeId, OnTreeClick)
ON_NOTIFY(NM_RCLICK, kTreeId, OnTreeRightClick)
ON_NOTIFY(TVN_KEYDOWN, kTreeId, OnTreeKeyDown)
ON_NOTIFY(TVN_DELETEITEM, kTreeId, OnTreeItemGone)
ON_COMMAND(ID_TREE_REFRESH, OnRefresh)
ON_MESSAGE(UWM_GET_TREE_CTRL, OnGetTreeCtrl)
ON_MESSAGE(kItemChecked, OnChecked)
END_MESSAGE_MAP()

void ExpandItemAncestors(CTreeCtrl& tree, HTREEITEM item) {
    while ((item = tree.GetParentItem(item))) {
        tree.Expand(item, TVE_EXPAND);
    }
}

int CMorlithLeftTreeView::OnCreate(LPCREATESTRUCT create) {
    if (CView::OnCreate(create) == -1) {
        return -1;
    }
    constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_TABSTOP | TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT |
                             TVS_DISABLEDRAGDROP | TVS_SHOWSELALWAYS | TVS_CHECKBOXES;
    if (!m_wndTree.Create(kStyle, CRect(), this, kTreeId)) {
        return -1;
    }
    m_wndTree.SetWindowText(u"SQL Database Objects");
    m_wndTree.SetFont(&afxGlobalData.fontRegular);
    LoadTreeImages(m_images);
    m_wndTree.SetImageList(&m_images, TVSIL_NORMAL);
    return 0;
}

void CMorlithLeftTreeView::OnSize(UINT kind, int width, int height) {
    CView::OnSize(kind, width, height);
    const int band = PaneCaptionHeight();
    m_wndTree.MoveWindow(0, band, width, std::max(0, height - band));
    // The end of the caption moves with the width.
    const CRect caption(0, 0, width, band);
    InvalidateRect(&caption);
}

void CMorlithLeftTreeView::OnSetFocus(CWnd*) {
    m_wndTree.SetFocus();
}

void CMorlithLeftTreeView::OnDraw(CDC* dc) {
    CRect client;
    GetClientRect(&client);
    DrawPaneCaption(*dc, client, u"SQL Database Objects");
}

int CMorlithLeftTreeView::WidthFor(HTREEITEM folder) {
    CClientDC dc(&m_wndTree);
    CFont* const former = dc.SelectObject(&afxGlobalData.fontBold);
    LONG longest = 0;
    for (HTREEITEM item = m_wndTree.GetChildItem(folder); item; item = m_wndTree.GetNextSiblingItem(item)) {
        longest = std::max(longest, dc.GetTextExtent(m_wndTree.GetItemText(item)).cx);
    }
    dc.SelectObject(former);
    // Each level begins an indent further in than the one above it.
    CRect first;
    m_wndTree.GetItemRect(m_wndTree.GetRootItem(), &first, TRUE);
    int indent = 0;
    for (HTREEITEM item = folder; item; item = m_wndTree.GetParentItem(item)) {
        indent += static_cast<int>(m_wndTree.GetIndent());
    }
    constexpr int kMargins = 8;
    return first.left + indent + longest + GlobalData().Scale(kMargins) + ::GetSystemMetrics(SM_CXVSCROLL);
}

// ---- what the user does in the tree ----

HTREEITEM CMorlithLeftTreeView::ClickedItem(UINT& flags) const {
    CPoint point = CursorPosition();
    m_wndTree.ScreenToClient(&point);
    return m_wndTree.HitTest(point, &flags);
}

void CMorlithLeftTreeView::Show(HTREEITEM item) {
    const LRESULT isShown = AfxGetMainWnd()->SendMessage(UWM_SHOW_TREE_ITEM, reinterpret_cast<WPARAM>(item));
    m_hShown = isShown ? item : nullptr;  // what was there before may be gone, too
    m_wndTree.SetFocus();
}

void CMorlithLeftTreeView::WatchCheck(HTREEITEM item) {
    PostMessage(kItemChecked, reinterpret_cast<WPARAM>(item), m_wndTree.GetCheck(item));
}

void CMorlithLeftTreeView::OnTreeClick(NMHDR*, LRESULT*) {
    UINT flags = 0;
    const HTREEITEM item = ClickedItem(flags);
    if (!item) {
        return;
    }
    if (flags & TVHT_ONITEMSTATEICON) {
        WatchCheck(item);
    } else if ((flags & (TVHT_ONITEMICON | TVHT_ONITEMLABEL)) && item != m_hShown) {
        Show(item);
        return;
    }
    m_wndTree.SetFocus();
}

void CMorlithLeftTreeView::OnTreeKeyDown(NMHDR* header, LRESULT*) {
    const HTREEITEM item = m_wndTree.GetSelectedItem();
    if (!item) {
        return;
    }
    const WORD key = reinterpret_cast<const NMTVKEYDOWN*>(header)->wVKey;
    if (key == VK_RETURN) {
        Show(item);
    } else if (key == VK_SPACE) {
        WatchCheck(item);
    }
}

void CMorlithLeftTreeView::OnTreeItemGone(NMHDR* header, LRESULT*) {
    if (reinterpret_cast<const NMTREEVIEW*>(header)->itemOld.hItem == m_hShown) {
        m_hShown = nullptr;
    }
}

LRESULT CMorlithLeftTreeView::OnChecked(WPARAM wParam, LPARAM before) {
    const auto item = reinterpret_cast<HTREEITEM>(wParam);
    // A blank may also be a letter of what the user searches for.
    if (const BOOL check = m_wndTree.GetCheck(item); check != before) {
        SetChildrenCheck(item, check);
    }
    return 0;
}

void CMorlithLeftTreeView::SetChildrenCheck(HTREEITEM item, BOOL check) {
    for (HTREEITEM child = m_wndTree.GetChildItem(item); child; child = m_wndTree.GetNextSiblingItem(child)) {
        SetChildrenCheck(child, check);
        m_wndTree.SetCheck(child, check);
    }
}

void CMorlithLeftTreeView::OnTreeRightClick(NMHDR*, LRESULT*) {
    UINT flags = 0;
    const HTREEITEM item = ClickedItem(flags);
    if (!item || item != m_wndTree.GetSelectedItem()) {
        return;
    }
    CMenu menu;
    const CPoint point = CursorPosition();
    if (menu.LoadMenu(IDR_MENU_REFRESH)) {
        menu.GetSubMenu(0)->TrackPopupMenu(TPM_LEFTALIGN | TPM_RIGHTBUTTON, point.x, point.y, this);
    }
}

void CMorlithLeftTreeView::OnRefresh() {
    Show(m_wndTree.GetSelectedItem());
}
