#pragma once

#include "platform/app/Ids.h"
#include "platform/bars/BaseToolBar.h"

/// The frame's menu as a bar: opens popup menus by mouse, Alt, F10, arrows and underlined letters.
class CMFCMenuBar : public CMFCBaseToolBar {
    DECLARE_DYNAMIC(CMFCMenuBar)

public:
    BOOL Create(CWnd* parent, DWORD style = WS_CHILD | WS_VISIBLE | CBRS_TOP, UINT id = AFX_IDW_MENUBAR);
    /// Shows this menu, which stays the caller's.
    void CreateFromMenu(HMENU menu);
    HMENU GetMenu() const { return m_hMenu; }
    /// Back to the menu as it was loaded.
    BOOL RestoreOriginalState();

    /// Opens the menu whose underlined letter this is.
    BOOL OpenByLetter(WCHAR letter);
    void PressButton(int index) override;
    int CalcHeight(int width) override;
    void OnUpdateCmdUI(CFrameWnd*, BOOL) override {}

protected:
    void OnDrawBar(CDC* dc, const CRect& client) override;

private:
    HMENU m_hMenu = nullptr;
};
