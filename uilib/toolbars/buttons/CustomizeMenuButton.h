#pragma once

#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

/// An item of the menu that adds and removes a toolbar's buttons: it stands for one of them, and is checked while that
/// shows. The items that reset the toolbar, and that put it on one row with its sibling or on two, are of this class
/// too.
class CZavuCustomizeMenuButton : public CZavuToolbarMenuButton {
    DECLARE_DYNCREATE(CZavuCustomizeMenuButton)

public:
    /// In the place of an index: the item resets the toolbar.
    static constexpr int kResetIndex = 17016;

    /// The toolbar that all items act on. Who fills the menu sets it first.
    static inline CZavuWeakPtr<CZavuToolBar> CustomizedToolBar;

    CZavuCustomizeMenuButton() = default;
    CZavuCustomizeMenuButton(UINT command, HMENU menu, int image, LPCTSTR text = nullptr, BOOL userImage = FALSE)
        : CZavuToolbarMenuButton(command, menu, image, text, userImage) {}

    /// The button's index on the toolbar if it `exists` there, else among the toolbar's `resetItems`.
    void SetItem(int index, BOOL exists, BOOL addSeparator = FALSE);
    void RedrawToolbar();

    void CopyFrom(const CZavuToolbarButton& source) override;
    CSize OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) override;
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal, BOOL customizing,
                BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) override;
    BOOL OnClickMenuItem() override;
    BOOL FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) override;

    int m_nIndex = -1;
    BOOL m_bChecked = FALSE;
    BOOL m_bSeparator = FALSE;
    BOOL m_bExists = FALSE;
    BOOL m_bAddSeparator = FALSE;  ///< behind a button that is put back
    BOOL m_bEnabled = TRUE;
    BOOL m_bRowsItem = FALSE;

protected:
    virtual void DrawCheckArea(CDC* dc, const CRect& place, BOOL highlighted);

private:
    void PutButtonBack(CZavuToolBar& toolbar, CZavuToolBar& menuBar);
    void ToggleButton(CZavuToolBar& toolbar, CZavuToolBar& menuBar);
    void LayOutToolbar(CZavuToolBar& toolbar, CZavuToolBar& menuBar);
};
