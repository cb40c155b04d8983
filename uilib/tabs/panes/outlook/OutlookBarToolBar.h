#pragma once

#include "uilib/toolbars/ToolBar.h"

class CZavuOutlookWnd;

/// At the bottom of a navigation pane: a small button for each page that has no large one, and the options button.
class CZavuOutlookBarToolBar : public CZavuToolBar {
    DECLARE_DYNCREATE(CZavuOutlookBarToolBar)

public:
    explicit CZavuOutlookBarToolBar(CZavuOutlookWnd* owner = nullptr);

    static int GetHeightFor(CSize image);
    /// Leaves only the options button.
    void Reset(CSize image);
    void AddPageButton(int page, const CString& label, HICON icon, BOOL alpha);

    /// From the right; what does not fit goes into the options button's menu.
    void AdjustLocations() override;
    /// Opens the button's page.
    BOOL OnClick(CZavuToolbarButton* button) override;
    void OnUpdateCmdUI(CFrameWnd* target, BOOL disableIfNoHandler) override;
    BOOL OnUserToolTip(CZavuToolbarButton* button, CString& text) const override;
    void OnChangeVisualManager() override;
    void OnCustomizeMode(BOOL on) override;

    BOOL IsTabbed() const override { return FALSE; }
    BOOL IsInControlBarMenu() const override { return FALSE; }
    BOOL IsShownInToolbarsList() const override { return FALSE; }
    // It is made from the pages.
    BOOL LoadState(LPCTSTR = nullptr, int = -1, UINT = kNoBarId) override { return TRUE; }
    BOOL SaveState(LPCTSTR = nullptr, int = -1, UINT = kNoBarId) override { return TRUE; }

protected:
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    LRESULT OnIdleUpdateCmdUI(WPARAM, LPARAM);
    void OnNcCalcSize(BOOL, NCCALCSIZE_PARAMS*) {}
    void OnNcPaint() {}
    /// A menu that closes gives it the keyboard, which belongs to the open page.
    void OnSetFocus(CWnd*) { GetParent()->SetFocus(); }
    DECLARE_MESSAGE_MAP()

private:
    static CSize GetButtonSizeFor(CSize image);

    CZavuOutlookWnd* m_pOutlookWnd;
    std::vector<int> m_Pages;  ///< of the buttons
};
