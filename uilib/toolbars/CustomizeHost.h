#pragma once

#include "platform/app/core/Wnd.h"

class CMultiDocTemplate;
class CZavuPopupMenu;
class CZavuToolBar;
class CZavuToolBarImages;
class CZavuToolbarButton;

/// What toolbars and menus tell the customization sheet and its menu page.
class CZavuCustomizeHost {
public:
    /// The sheet that is open; it sets and clears this itself.
    static inline CZavuCustomizeHost* pActiveSheet = nullptr;

    /// To the open sheet: a toolbar was shown or hidden.
    virtual void OnToolBarVisibilityChanged(CZavuToolBar*, BOOL /*visible*/) {}
    /// To the open sheet: the toolbar's window is going, and the toolbar may go with it.
    virtual void OnToolBarDestroyed(CZavuToolBar*) {}
    /// To the page that shows a menu as a preview: the user closed it.
    virtual void OnContextMenuClosed(CZavuPopupMenu*) {}
    /// To the page that is attached to the menu bar, which was reset: it is to show this template's menu, null the
    /// default one. FALSE: the page does not have it.
    virtual BOOL ShowTemplateMenu(CMultiDocTemplate*, BOOL /*saveCurrent*/) { return FALSE; }

protected:
    ~CZavuCustomizeHost() = default;
};

/// Lets the user choose a button's image and text in a modal dialog. TRUE: the button was changed. It is defined with
/// the dialog.
BOOL EditButtonAppearance(CZavuToolbarButton* button, CZavuToolBarImages* userImages, CWnd* parent, BOOL menuStyle);
