#pragma once

#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

class CMDIChildWnd;

/// On the menu bar: the icon of a maximized child window. A click opens its system menu, a double click closes it.
class CZavuToolbarSystemMenuButton : public CZavuToolbarMenuButton {
    DECLARE_DYNCREATE(CZavuToolbarSystemMenuButton)

public:
    CZavuToolbarSystemMenuButton() = default;
    /// Both stay the child's. Without an icon it shows that of any program.
    CZavuToolbarSystemMenuButton(HMENU systemMenu, HICON icon);

    /// Of the frame that the window belongs to, also when it floats; null when there is none.
    static CMDIChildWnd* GetActiveChild(CWnd* window);
    /// The small icon that the child has now, or that of its class.
    static HICON GetIconOf(const CWnd& child);
    /// The menu's item for closing is there, and enabled.
    static bool AllowsClosing(HMENU systemMenu);

    void CopyFrom(const CZavuToolbarButton& source) override;
    void Serialize(CArchive&) override {}
    BOOL CanBeStored() const override { return FALSE; }
    BOOL IsEditable() const override { return FALSE; }
    BOOL IsRegularMenuButton() const override { return FALSE; }
    CSize OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) override;
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal, BOOL customizing,
                BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) override;
    void OnDblClk(CWnd* bar) override;
    void OnCancelMode() override { ClosePopup(); }
    /// The items stay; their states come from this menu.
    int CreateFromMenu(HMENU menu) override;
    HMENU CreateMenu() const override;
    void OnAfterCreatePopupMenu() override;

    HICON hChildIcon = nullptr;
    HMENU hChildSysMenu = nullptr;
};
