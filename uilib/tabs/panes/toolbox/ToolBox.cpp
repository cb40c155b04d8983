#include "uilib/tabs/panes/toolbox/ToolBox.h"

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/Answers.h"
#include "uilib/tabs/panes/PaneParts.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"
#include "uilib/tabs/panes/toolbox/ToolBoxHost.h"
#include "uilib/tabs/panes/toolbox/ToolBoxPage.h"

BEGIN_MESSAGE_MAP(CZavuToolBoxBar, CZavuOutlookBar)
ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

CZavuToolBox* CZavuToolBoxBar::GetToolBox() const {
    return dynamic_cast<CZavuToolBox*>(GetParent());
}

void CZavuToolBoxBar::OnScroll(BOOL down) {
    if (GetToolBox()) {
        GetToolBox()->OnScroll(down);
    }
}

void CZavuToolBoxBar::OnTabNotify(int tab) {
    if (GetToolBox()) {
        GetToolBox()->OnActivatePage(tab);
    }
}

void CZavuToolBoxBar::OnContextMenu(CWnd* window, CPoint screen) {
    if (GetToolBox() && !(IsInClientArea(*this, screen) && GetToolBox()->OnShowToolboxMenu(screen, nullptr, -1))) {
        CZavuDockingControlBar::OnContextMenu(window, screen);
    }
}

IMPLEMENT_DYNCREATE(CZavuToolBox, CZavuDockingControlBar)

BEGIN_MESSAGE_MAP(CZavuToolBox, CZavuDockingControlBar)
ON_WM_CREATE()
ON_WM_SIZE()
END_MESSAGE_MAP()

int CZavuToolBox::OnCreate(LPCREATESTRUCT create) {
    if (CZavuDockingControlBar::OnCreate(create) == -1 ||
        !m_wndBar.Create(u"", this, CRect(), 0, WS_CHILD | WS_VISIBLE | CBRS_ALIGN_LEFT, 0)) {
        return -1;
    }
    m_wndBar.SetBarStyle(CBRS_ALIGN_LEFT | CBRS_FLYBY | CBRS_TOOLTIPS | CBRS_SIZE_DYNAMIC);
    m_wndBar.SetTabCaptionSync(FALSE);
    return 0;
}

CZavuToolBoxPage* CZavuToolBox::AddPage(LPCTSTR name) {
    CZavuOutlookWnd* const tabs = GetOutlookWnd();
    CZavuToolBoxPage* const page =
        tabs ? CZavuToolBoxPage::CreateIn(tabs, name, static_cast<UINT>(tabs->GetTabCount() + 1)) : nullptr;
    if (page) {
        page->m_pToolBox = this;
        EnableVerticalPan(page->m_hWnd, true);
        tabs->AddTab(page, name, -1, FALSE);
        RecalcLayout();
        if (::GetFocus() == m_hWnd) {
            // A pane gets the keyboard when it is docked, which may have been before it had a page.
            page->SetFocus();
        }
    }
    return page;
}

CZavuToolBoxPage* CZavuToolBox::GetPage(int index) const {
    return GetOutlookWnd() ? dynamic_cast<CZavuToolBoxPage*>(GetOutlookWnd()->GetTabWnd(index)) : nullptr;
}

int CZavuToolBox::GetPageNumber(const CZavuToolBoxPage* page) const {
    return page && GetOutlookWnd() ? GetOutlookWnd()->GetTabFromHwnd(page->m_hWnd) : -1;
}

int CZavuToolBox::GetActivePage() const {
    return GetOutlookWnd() ? GetOutlookWnd()->GetActiveTab() : -1;
}

BOOL CZavuToolBox::SetActivePage(int index) {
    if (!GetOutlookWnd() || !GetOutlookWnd()->SetActiveTab(index)) {
        return FALSE;
    }
    OnActivatePage(index);
    return TRUE;
}

void CZavuToolBox::UpdateScrollButtons() {
    if (const CZavuToolBoxPage* const page = GetPage(GetActivePage())) {
        GetOutlookWnd()->EnableScrollButtons(TRUE, page->GetScrollPosition() > 0, page->GetRowsBelow() > 0);
    }
}

void CZavuToolBox::OnClickTool(int, int) {
    PostToolCommand(*this);
}

void CZavuToolBox::OnScroll(BOOL down) {
    CZavuToolBoxPage* const page = GetPage(GetActivePage());
    if (page && page->ScrollRow(down)) {
        UpdateScrollButtons();
    }
}

void CZavuToolBox::RecalcLayout() {
    if (!m_wndBar.m_hWnd) {
        return;
    }
    CRect client;
    GetClientRect(&client);
    m_wndBar.SetBarRect(client, kSizeOnly);
    if (GetActivePage() >= 0) {
        OnActivatePage(GetActivePage());
    }
}

void CZavuToolBox::OnSize(UINT kind, int width, int height) {
    CZavuDockingControlBar::OnSize(kind, width, height);
    RecalcLayout();
    Invalidate();
}

HRESULT CZavuToolBox::get_accChildCount(LONG* count) {
    return AnswerCount(m_wndBar.GetTabsNum(), count);
}

HRESULT CZavuToolBox::get_accChild(VARIANT child, IDispatch** object) {
    return AnswerWindow(IsNumbered(child) ? GetPage(child.lVal - 1) : nullptr, OBJID_CLIENT, object);
}

HRESULT CZavuToolBox::accHitTest(LONG left, LONG top, VARIANT* child) {
    return AnswerWindowAt(*this, {left, top}, child);
}
