#pragma once

#include "uilib/tabs/TabHost.h"
#include "uilib/toolbars/ToolBar.h"

class CZavuTabWnd;

/// A horizontal bar whose tabs are other toolbars, which stay their owners'.
class CZavuTabbedToolbar : public CZavuToolBar, public CZavuTabHost {
    DECLARE_SERIAL(CZavuTabbedToolbar)

public:
    CZavuTabbedToolbar();
    ~CZavuTabbedToolbar() override;

    virtual BOOL CreateTabbedToolbar(CWnd* parent, DWORD style, UINT id, DWORD controlBarStyle = kBarFloat);
    /// The toolbar's title is the label. FALSE before the window exists.
    virtual BOOL AddTab(CZavuToolBar* toolBar, BOOL visible = TRUE, BOOL setActive = TRUE, BOOL detachable = TRUE);
    virtual CZavuTabWnd* GetTabWnd() const { return m_pTabWnd.get(); }

    /// It becomes as large as its largest toolbar needs.
    void AdjustLayout() override;
    CSize CalcFixedLayout(BOOL stretch, BOOL horizontal) override;
    CSize CalcDynamicLayout(int, DWORD) override { return CalcFixedLayout(FALSE, TRUE); }

    bool GetBarSize(CWnd* window, CSize& size) const override;
    /// Toolbar buttons do.
    bool OpensTabForDrag(COleDataObject* data) const override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnNcDestroy();
    LRESULT OnChangeActiveTab(WPARAM, LPARAM) { return 0; }
    DECLARE_MESSAGE_MAP()

private:
    std::unique_ptr<CZavuTabWnd> m_pTabWnd;
};
