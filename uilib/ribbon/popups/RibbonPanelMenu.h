#pragma once

#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

/// The popup around a panel of the ribbon.
class CZavuRibbonPanelMenu : public CZavuPopupMenu {
    DECLARE_DYNAMIC(CZavuRibbonPanelMenu)

public:
    using Elements = CZavuRibbonPanelMenuBar::Elements;

    // What these show is told at `CZavuRibbonPanelMenuBar`.
    CZavuRibbonPanelMenu() = default;
    explicit CZavuRibbonPanelMenu(CZavuRibbonPanel* panel) : wndRibbonBar(panel) {}
    CZavuRibbonPanelMenu(CZavuRibbonBar* ribbonBar, const Elements& elements, BOOL toolbarMode)
        : wndRibbonBar(ribbonBar, elements, toolbarMode) {}
    explicit CZavuRibbonPanelMenu(CZavuRibbonPaletteButton* gallery);
    CZavuRibbonPanelMenu(CZavuRibbonCategory* category, CSize size) : wndRibbonBar(category, size) {}

    CZavuRibbonPanelMenuBar* GetMenuBar() override { return &wndRibbonBar; }
    BOOL IsRibbonMenuMode() const override { return bCommandChosen || wndRibbonBar.IsMainPanel(); }
    BOOL IsStandaloneMenu() const override { return wndRibbonBar.bFloaty && !wndRibbonBar.bOneRow; }
    BOOL IsScrollUpAvailable() override { return wndRibbonBar.nFirstVisibleRow > 0; }
    BOOL IsScrollDownAvailable() override;
    /// In a popup that the keyboard has just opened; null: there is none. It is no edit, since key tips are typed next.
    static void ChooseFirstItem(CZavuPopupMenu* popup);
    /// A command was chosen in it: the menus that it was opened from go too.
    void CloseWithCommand();
    int GetBorderSize() const override;
    /// Free for derived popups; the library doesn't call it.
    virtual void OnReservedHook(BOOL) {}

    CZavuRibbonPanelMenuBar wndRibbonBar;
    BOOL bCommandChosen = FALSE;  ///< in a popup that was opened from this one

protected:
    void DrawFrame(CDC* dc) override;

    void OnKeyDown(UINT key, UINT repeats, UINT flags);
    BOOL OnMouseWheel(UINT keys, short delta, CPoint screen);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    BOOL bInWheel = FALSE;
};
