#pragma once

#include "uilib/toolbars/menus/PopupMenu.h"

/// A popup whose bar fills itself instead of showing a menu.
class CZavuPickerPopup : public CZavuPopupMenu {
protected:
    BOOL InitMenuBar() override;
    /// Makes the window of a bar that was torn off, and hands the bar over. Null: that failed.
    static CZavuToolBar* CreateFloatingCopy(std::unique_ptr<CZavuToolBar> bar, CWnd* frame, UINT id, LPCTSTR name,
                                            DWORD dockSides);
    /// For the popups of toolbar buttons, which stay closed while the user customizes.
    int OnCreateUnlessCustomizing(LPCREATESTRUCT create) {
        return CZavuToolBar::bCustomizeMode ? -1 : OnCreate(create);
    }
};
