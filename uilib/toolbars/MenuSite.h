#pragma once

#include "platform/app/frames/FrameWnd.h"

struct TOOLINFO;
class CZavuBaseControlBar;
class CZavuMenuBar;
class CZavuPopupMenu;
class CZavuToolBar;
class CZavuToolbarButton;
class CZavuToolbarMenuButton;

/// What toolbars and menus ask of the library's frames. Under any other window they do without.
///
/// A site passes the user's input on to the menus that it has accepted; `CZavuPopupMenu::pActiveMenu` is kept by the
/// menus themselves.
class CZavuMenuSite {
public:
    /// The site of the window's top-level frame; null when that is none of the library's.
    static CZavuMenuSite* Of(const CWnd* window);

    // ---- popup menus ----

    /// A menu is about to be shown or to be the active one again, and may be changed; null: none is open any more.
    /// FALSE refuses it.
    virtual BOOL ShowPopupMenu(CZavuPopupMenu* popup) = 0;
    virtual void OnClosePopupMenu(CZavuPopupMenu* popup) = 0;
    /// For an item that has no image of its own. TRUE: one was drawn.
    virtual BOOL OnDrawMenuImage(CDC*, const CZavuToolbarMenuButton*, const CRect&) { return FALSE; }
    virtual void OnDrawMenuLogo(CDC*, CZavuPopupMenu*, const CRect&) {}

    // ---- tooltips; TRUE: the text is given ----

    virtual BOOL OnMenuButtonToolHitTest(CZavuToolbarButton*, TOOLINFO*) { return FALSE; }
    virtual BOOL GetToolbarButtonToolTipText(CZavuToolbarButton*, CString&) { return FALSE; }

    // ---- the menu bar ----

    /// Called by a menu bar while it is made. From `CreateFromMenu` as the default menu on, the bar owns that menu.
    virtual void OnSetMenuBar(CZavuMenuBar* bar) = 0;
    virtual CZavuMenuBar* GetMenuBar() const = 0;
    /// A reset has loaded the default menu anew; the former one is about to be destroyed.
    virtual void OnDefaultMenuReplaced(HMENU) {}
    /// The command and text of a dialog of all windows that always stands in the window menu. FALSE: there is none.
    virtual BOOL GetWindowsDialogCommand(UINT&, CString&) const { return FALSE; }

    // ---- toolbars ----

    /// Floating ones too; null when there is none.
    virtual CZavuBaseControlBar* GetControlBar(UINT id) = 0;
    virtual BOOL IsUserDefinedToolbar(const CZavuToolBar* bar) const = 0;
    /// The site owns the bar until it is removed again.
    virtual void AddTearOffToolbar(CZavuToolBar* bar) = 0;
    virtual void RemoveTearOffToolbar(CZavuToolBar* bar) = 0;
    /// A menu is about to become this floating bar. FALSE refuses.
    virtual BOOL OnTearOffMenu(CZavuPopupMenu*, CZavuToolBar*) { return TRUE; }

protected:
    ~CZavuMenuSite() = default;
};

/// The frame that stands for the window's surroundings: the one that is active in place, else its top-level frame.
/// Without a window it is the program's main window. Null when that is no frame.
CFrameWnd* TopLevelFrameOf(const CWnd* window);
/// Where a popup opens: at the point of the screen that is wanted, or for (-1, -1) near the parent's corner.
CPoint PlaceOfPopup(CPoint wanted, const CWnd* parent);
