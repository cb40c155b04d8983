#pragma once

#include "uilib/docking/bars/ControlBar.h"

/// What docking knows of toolbars. They follow the mouse themselves when dragged, whatever the library's mode.
class CZavuBaseToolBar : public CZavuControlBar {
    DECLARE_DYNCREATE(CZavuBaseToolBar)

public:
    CZavuBaseToolBar() { nDockingMode = kDockImmediate; }

    CSize GetMinSize() const override;
    void OnAfterStretch(int length) override;
    /// It only borrows the keyboard, for its menus and boxes. Whoever has it goes on typing while the toolbar moves.
    BOOL CanFocus() const override { return FALSE; }

    /// The user can change its buttons, so they are worth keeping.
    virtual bool CanBeCustomized() const { return false; }

    // ---- what the floating frame asks ----

    /// The frame's caption gets the button that opens the toolbar's options: there is a chevron with such a menu.
    virtual bool HasOptionsMenu() const { return false; }
    /// That button is the only one in the caption: a menu bar with a chevron.
    virtual bool HasOnlyOptionsButton() const { return false; }
    /// Opens that menu at a point of the screen and returns at once. When it has closed, the toolbar calls the frame's
    /// `OnOptionsMenuClosed`. False: nothing opened.
    virtual bool ShowOptionsMenu(CZavuMiniFrameWnd* /*frame*/, CPoint /*screen*/) { return false; }
    /// The frame's borders cannot be dragged.
    virtual bool HasFixedFloatingSize() const { return false; }
    /// The bar was torn off a menu and not put down; it is about to be deleted.
    virtual void OnTearOffCancelled() {}
};
