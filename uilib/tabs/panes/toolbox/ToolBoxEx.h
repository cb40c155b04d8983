#pragma once

#include "uilib/tabs/panes/tasks/TasksPane.h"

class CZavuToolBoxPage;

/// A toolbox whose pages lie one below the other, each under a caption that collapses it. One tool of all pages is
/// selected; when the user chooses it, the owner gets a command with the toolbox's id. Tab moves between the pages.
class CZavuToolBoxEx : public CZavuTasksPane {
    DECLARE_DYNCREATE(CZavuToolBoxEx)

public:
    CZavuToolBoxEx();
    ~CZavuToolBoxEx() override { DestroyOwnWindow(); }

    /// An empty one, which goes with the toolbox's window. Null before that exists.
    CZavuToolBoxPage* AddPage(LPCTSTR name);
    int GetPageCount() const { return GetGroupCount(); }
    /// Null when there is none.
    CZavuToolBoxPage* GetPage(int index) const;
    /// -1 when it is none of its pages.
    int GetPageNumber(const CZavuToolBoxPage* page) const;

    /// Brings a part of the page into view. `top` counts from that of the whole page.
    void ScrollToPart(const CZavuToolBoxPage& page, int top, int height);

    virtual void OnClickTool(int page, int tool);
    /// Beside the tools the index is -1, beside the pages the page is null. TRUE: a menu was shown.
    virtual BOOL OnShowToolboxMenu(CPoint /*screen*/, CZavuToolBoxPage*, int /*tool*/) { return FALSE; }

    using CZavuTasksPane::RecalcLayout;
    /// Every page gets the height that its tools need.
    void RecalcLayout() override;
    BOOL IsToolBox() const override { return TRUE; }
    int GetDockingMode() const override { return CZavuBaseControlBar::GetDockingMode(); }
    BOOL ProcessNavigationKey(UINT key) override;

    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accChild(VARIANT child, IDispatch** object) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;

protected:
    void OnFillBackground(CDC* dc, CRect rect) override;
    void OnPlaceTaskWindow(HWND window, int clipped) override;
    void NotifyTaskFocus(int, int) override {}
    void NotifyAccessibleFocus(BOOL) override {}

    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    void OnContextMenu(CWnd* window, CPoint screen);
    DECLARE_MESSAGE_MAP()

private:
    bool FitWindowHeights() override;
};
