// Objects and pages of rows in the right pane.

#include "platform/app/controls/ListCtrl.h"
#include "res/resource.h"
#include "shell/dialogs/DialogOptions.h"
#include "shell/frame/MainFrame.h"
#include "shell/frame/WorkState.h"
#include "shell/views/MorlithLeftTreeView.h"

CTreeCtrl& CMainFrame::Tree() const {
    return *reinterpret_cast<CTreeCtrl*>(m_wndSplitter.GetPane(0, 0)->SendMessage(UWM_GET_TREE_CTRL));
}

CListCtrl& CMainFrame::List() const {
    return *reinterpret_cast<CListCtrl*>(TellListView(UWM_GET_LIST_CTRL));
}

CEdit& CMainFrame::Script() const {
    return *reinterpret_cast<CEdit*>(TellListView(UWM_GET_SCRIPT_CTRL));
}

LRESULT CMainFrame::TellListView(UINT message, WPARAM wParam, LPARAM lParam) const {
    return m_wndSplitter.GetPane(0, 1)->SendMessage(message, wParam, lParam);
}

CMainFrame::OpenedSet* CMainFrame::FindSet(HTREEITEM item) const {
    const CTreeCtrl& tree = Tree();
    while (const HTREEITEM parent = tree.GetParentItem(item)) {
        item = parent;
    }
    for (const auto& set : m_sets) {
        if (set->viewer.m_hRoot == item) {
            return set.get();
        }
    }
    return nullptr;
}

void CMainFrame::FillRightPane(const std::function<void()>& fill) {
    const CWorkScope busy(g_bBusy);
    const CWorkScope loading(g_bListLoading);
    m_bAbort = false;
    m_dlgProgress.Restart(u"Searching the backup for what you have chosen...");
    const WorkTime time(*this);
    constexpr UINT kPatience = 500;
    SetTimer(kLongLoadingTimer, kPatience, TellLongLoading);
    fill();
}

LRESULT CMainFrame::OnShowTreeItem(WPARAM wParam, LPARAM select) {
    const auto item = reinterpret_cast<HTREEITEM>(wParam);
    if (IsOccupied()) {
        return 0;
    }
    TellListView(UWM_UPDATE_RECORD_COUNT, 1);
    TellListView(UWM_SET_PAGE);
    TellListView(UWM_ENABLE_PAGER);
    if (!item) {
        return 0;
    }
    if (select) {
        CTreeCtrl& tree = Tree();
        ExpandItemAncestors(tree, item);
        tree.SelectItem(item);
        tree.SetFocus();
    }
    FillRightPane([this, item] {
        Script().SetWindowText(u"");
        ClearList();
        ShowTreeItem(item);
    });
    List().EnableWindow(TRUE);
    return 1;
}

void CMainFrame::ShowTreeItem(HTREEITEM item) {
    OpenedSet* const set = FindSet(item);
    if (!set) {
        return;
    }
    m_pSet = set;
    const CTreeCtrl& tree = Tree();
    const auto id = static_cast<int>(tree.GetItemData(item));
    if (tree.GetParentItem(item) == set->viewer.m_hUserTypes) {
        set->parser->ProcessUserType(id, &List(), &Script());
    } else {
        set->parser->ProcessObject(id, &List(), &Script());
    }
    if (m_bAbort && (Script().GetStyle() & WS_VISIBLE)) {
        // A text that was not read to its end counts as lost there.
        Script().SetWindowText(u"The reading of this object was stopped.");
    }
}

// ---- pages ----

void CMainFrame::LoadPage(POSITION page, int number) {
    CMorlithSQLParser& parser = *m_pSet->parser;
    parser.m_posPage = page;
    parser.m_nPage = number;
    parser.m_nReadPosition = parser.m_listPages.GetAt(page).m_nPosition;
    FillRightPane([this, &parser] { parser.LoadTableRows(&List()); });
}

void CMainFrame::ShowPager() const {
    const POSITION page = m_pSet && (List().GetStyle() & WS_VISIBLE) ? m_pSet->parser->m_posPage : nullptr;
    if (!page) {
        TellListView(UWM_SET_PAGE);
        return;
    }
    TellListView(UWM_SET_PAGE, static_cast<WPARAM>(m_pSet->parser->m_nPage), PageBeside(page, 1) != nullptr);
    if (IsWorking()) {
        for (const int button : {ID_PAGE_NEXT, ID_PAGE_PREV}) {
            m_wndSplitter.GetPane(0, 1)->GetDlgItem(button)->EnableWindow(FALSE);
        }
    }
}

POSITION CMainFrame::PageBeside(POSITION page, int direction) const {
    const auto& pages = m_pSet->parser->m_listPages;
    direction > 0 ? pages.GetNext(page) : pages.GetPrev(page);
    return page;
}

void CMainFrame::TurnPage(int direction) {
    const POSITION current = IsOccupied() || !m_pSet ? nullptr : m_pSet->parser->m_posPage;
    const POSITION wanted = current ? PageBeside(current, direction) : nullptr;
    if (wanted) {
        LoadPage(wanted, m_pSet->parser->m_nPage + direction);
    } else {
        // The pager has turned already.
        ShowPager();
    }
}

LRESULT CMainFrame::OnNextPage(WPARAM, LPARAM) {
    TurnPage(1);
    return 0;
}

LRESULT CMainFrame::OnPrevPage(WPARAM, LPARAM) {
    TurnPage(-1);
    return 0;
}

LRESULT CMainFrame::OnReloadPage(WPARAM, LPARAM) {
    if (!IsOccupied() && m_pSet && m_pSet->parser->m_posPage) {
        LoadPage(m_pSet->parser->m_posPage, m_pSet->parser->m_nPage);
    }
    return 0;
}

void CMainFrame::OnOptions() {
    if (IsOccupied()) {
        return;
    }
    CDialogOptions dialog(this);
    dialog.m_nAllPagesCorrupted = m_bAllPagesCorrupted;
    dialog.m_nNoIdentity = m_bNoIdentity;
    if (dialog.DoModal() == IDOK) {
        m_bAllPagesCorrupted = dialog.m_nAllPagesCorrupted != 0;
        m_bNoIdentity = dialog.m_nNoIdentity != 0;
    }
}
