#pragma once

#include "platform/app/core/Ids.h"
#include "platform/bars/BaseToolBar.h"

/// Popup menus never take the focus, whatever is asked for.
class CMFCPopupMenu {
public:
    static void SetForceMenuFocus(BOOL) {}
};

/// The frame's menu as a bar: opens popup menus by mouse, Alt, F10, arrows and underlined letters.
class CMFCMenuBar : public CMFCBaseToolBar {
    DECLARE_DYNAMIC(CMFCMenuBar)

public:
    /// Takes the frame's menu.
    BOOL Create(CWnd* parent, DWORD style = WS_CHILD | WS_VISIBLE | CBRS_TOP, UINT id = AFX_IDW_MENUBAR);
    /// Shows this menu, which stays the caller's.
    void CreateFromMenu(HMENU menu);
    HMENU GetHMenu() const { return m_hMenu; }
    /// Back to the menu as it was loaded.
    BOOL RestoreOriginalState();

    /// Opens the menu whose underlined letter this is. FALSE: there is none.
    BOOL OpenByLetter(WCHAR letter);
    void PressButton(int index) override;
    LONG SelfRole() const override { return ROLE_SYSTEM_MENUBAR; }
    controls::AccessibleItem DescribeItem(int item) override;
    int CalcHeight(int width) override;
    void OnUpdateCmdUI(CFrameWnd*, BOOL) override {}

    /// From the frame: what is selected in the open menus.
    void NoteSelection(UINT flags, HMENU menu);

protected:
    void OnDrawBar(CDC* dc, const CRect& client) override;
    void OnLButtonDown(UINT keys, CPoint point);
    DECLARE_MESSAGE_MAP()

private:
    static LRESULT FilterMessage(int code, WPARAM wParam, LPARAM lParam);
    /// Messages of the open menu's loop. TRUE: taken.
    bool Steer(const MSG& message);
    void GoTo(int index);

    HMENU m_hMenu = nullptr;
    // While a menu is open:
    int m_nNext = -1;  ///< the one to open after it
    CPoint m_pointer;  ///< on the screen
    bool m_isSubMenuSelected = false;
    HMENU m_hSelectedMenu = nullptr;
    bool m_isBackToBar = false;
};
