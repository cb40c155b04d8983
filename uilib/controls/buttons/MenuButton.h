#pragma once

#include "uilib/controls/buttons/Button.h"

/// A button with an arrow that drops a menu. The parent hears of a choice as of a click, and reads it here.
class CZavuMenuButton : public CZavuButton {
    DECLARE_DYNAMIC(CZavuMenuButton)

public:
    HMENU m_hDropMenu = nullptr;  ///< stays the owner's
    BOOL m_bMenuToRight = FALSE;
    BOOL m_bKeepPressed = FALSE;  ///< while the menu is open
    BOOL m_bSplitButton = FALSE;  ///< only the arrow opens the menu; the rest is a plain button
    int m_nChosenCommand = 0;     ///< 0: none, or a plain click

    /// Returns when the menu has closed and the parent was told.
    virtual void ShowDropMenu();
    CSize SizeToContent(BOOL calculateOnly = FALSE) override;

    BOOL PreTranslateMessage(MSG* message) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT accDoDefaultAction(VARIANT child) override;

protected:
    void OnDraw(CDC* dc, const CRect& rect, UINT itemState) override;

    UINT OnGetDlgCode();
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    void OnKillFocus(CWnd* next);
    DECLARE_MESSAGE_MAP()

    bool m_bMenuOpen = false;
    bool m_bMenuClick = false;  ///< the press opened the menu: its release is no click

private:
    static int ArrowWidth();
    CRect GetOpener() const;
    bool IsHeldByMenu() const { return m_bKeepPressed && m_bMenuOpen && m_bPushed; }
    void LetGoOfMouse();
};
