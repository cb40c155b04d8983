#pragma once

#include "platform/app/core/Wnd.h"

class CZavuPopupMenu;

/// Something other than a toolbar button that opens a popup menu: an element of a ribbon, a cell of a grid. One that
/// goes while its popup is open clears the popup's `pParentRibbonElement`.
class CZavuPopupOwner {
public:
    /// The window that shows it, and its place in that window's client area.
    virtual CWnd* GetParentWnd() const = 0;
    virtual CRect GetRect() const = 0;
    /// It is an item of a menu, so its popup opens beside that menu.
    virtual BOOL IsMenuMode() const { return FALSE; }

    // What screen readers call the popup: the label, else one of the other two.
    virtual CString GetLabel() const { return {}; }
    virtual CString GetAlternativeLabel() const { return {}; }
    virtual CString GetToolTipText() const { return {}; }

    /// The popup that is open from it; null when that goes.
    virtual void SetDroppedDown(CZavuPopupMenu* popup) = 0;
    /// The popup's window is gone.
    virtual void ClosePopupMenu() {}
    /// The user chose this command, and it has been posted.
    virtual void OnPopupMenuCommand(UINT) {}
    /// The user chose a colour in a colour popup.
    virtual void OnPopupColor(COLORREF) {}

protected:
    ~CZavuPopupOwner() = default;
};
