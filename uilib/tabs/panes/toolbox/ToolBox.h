#pragma once

#include "uilib/tabs/panes/outlook/OutlookBar.h"

class CZavuToolBox;
class CZavuToolBoxPage;

/// The Outlook bar that fills a toolbox, and passes on to it what the user does.
class CZavuToolBoxBar : public CZavuOutlookBar {
public:
    void OnScroll(BOOL down) override;

protected:
    void OnTabNotify(int tab) override;
    void OnContextMenu(CWnd* window, CPoint screen);
    DECLARE_MESSAGE_MAP()

private:
    CZavuToolBox* GetToolBox() const;
};

/// A pane with pages of tools, one page open at a time. When the user chooses a tool, the owner gets a command with
/// the toolbox's id, and asks the active page for its selected tool.
class CZavuToolBox : public CZavuDockingControlBar {
    DECLARE_DYNCREATE(CZavuToolBox)

public:
    ~CZavuToolBox() override { DestroyOwnWindow(); }

    /// An empty one, which goes with the toolbox's window. Null before that exists.
    CZavuToolBoxPage* AddPage(LPCTSTR name);
    /// Null when there is none.
    CZavuToolBoxPage* GetPage(int index) const;
    /// -1 when it is none of its pages.
    int GetPageNumber(const CZavuToolBoxPage* page) const;
    int GetActivePage() const;
    BOOL SetActivePage(int index);
    CZavuOutlookWnd* GetOutlookWnd() const { return m_wndBar.GetOutlookWnd(); }
    /// For the active page.
    void UpdateScrollButtons();

    virtual void OnClickTool(int page, int tool);
    virtual void OnActivatePage(int /*page*/) { UpdateScrollButtons(); }
    /// Beside the tools the index is -1, beside the pages the page is null. TRUE: a menu was shown.
    virtual BOOL OnShowToolboxMenu(CPoint /*screen*/, CZavuToolBoxPage*, int /*tool*/) { return FALSE; }
    /// By one row.
    virtual void OnScroll(BOOL down);

    void RecalcLayout() override;

    BOOL IsAccessibilityCompatible() override { return TRUE; }
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accChild(VARIANT child, IDispatch** object) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    DECLARE_MESSAGE_MAP()

private:
    CZavuToolBoxBar m_wndBar;
};
