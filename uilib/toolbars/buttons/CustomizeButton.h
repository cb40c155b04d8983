#pragma once

#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

/// The chevron at the end of a toolbar. Its menu has the buttons that do not fit, and the ways to customize the bar.
class CCustomizeButton : public CZavuToolbarMenuButton {
    DECLARE_DYNCREATE(CCustomizeButton)

public:
    CCustomizeButton() = default;
    /// With a command of 0 or below there is nothing to customize.
    CCustomizeButton(int customizeCommand, const CString& label);

    CString GetCustomizeText() const { return m_strCustomizeText; }
    bool HasCustomizeCommand() const { return m_nCustomizeCommand > 0; }
    bool HasHiddenButtons() const { return !m_hiddenButtons.empty(); }
    /// What a look draws beyond the button's rectangle.
    CSize GetExtraSize() const { return m_bExtraSizeValid ? m_sizeExtra : CSize(0, 0); }
    /// Appends the item that customizes or, where the toolbar allows it, the menu that adds and removes buttons.
    void AddCustomizeItems(CZavuPopupMenu& popup) const;
    /// Runs the hidden button that an item of its menu stands for. FALSE: it stands for none.
    virtual BOOL InvokeCommand(CZavuPopupMenuBar* bar, const CZavuToolbarButton* item);

    void CopyFrom(const CZavuToolbarButton& source) override;
    BOOL CanBeStored() const override { return FALSE; }
    BOOL IsEditable() const override { return FALSE; }
    void OnChangeParentWnd(CWnd* parent) override;
    CSize OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) override;
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal, BOOL customizing,
                BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) override;
    void OnCancelMode() override;
    CZavuPopupMenu* CreatePopupMenu() override;
    BOOL IsEmptyMenuAllowed() const override { return TRUE; }

    int m_nCustomizeCommand = 0;
    CString m_strCustomizeText;
    CZavuToolBar* m_pToolBar = nullptr;
    BOOL m_bTakesNoRoom = FALSE;   ///< set by the layout while it has nothing to offer
    BOOL m_bDefaultGlyphs = TRUE;  ///< cleared by a look that has drawn them with the interior
    CSize m_sizeExtra;
    BOOL m_bExtraSizeValid = TRUE;
    BOOL m_bOnRebar = FALSE;
    BOOL m_bMenuRightAlign = TRUE;
    std::vector<CZavuWeakPtr<CZavuToolbarButton>> m_hiddenButtons;  ///< filled by the layout

protected:
    void Initialize();

private:
    /// An item of the open menu, and the button that it stands for.
    struct StandIn {
        CZavuWeakPtr<CZavuToolbarButton> item;
        CZavuWeakPtr<CZavuToolbarButton> button;
    };

    static CSize GetGlyphCell();
    void DrawGlyphs(CDC* dc, CRect place, BOOL horizontal, int colorSet) const;
    void AddHiddenButtons(CZavuPopupMenu& popup);
    std::vector<CZavuToolBar*> GetToolbarsOfRow() const;

    std::vector<StandIn> m_standIns;
};
