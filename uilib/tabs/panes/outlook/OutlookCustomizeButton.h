#pragma once

#include "uilib/toolbars/buttons/CustomizeButton.h"

/// The options button of a navigation pane. Its menu also has more buttons, fewer buttons, and the options dialog.
class CZavuOutlookCustomizeButton : public CCustomizeButton {
    DECLARE_DYNCREATE(CZavuOutlookCustomizeButton)

public:
    CZavuOutlookCustomizeButton() : CCustomizeButton(0, {}) {}

    CZavuPopupMenu* CreatePopupMenu() override;
    BOOL FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) override;
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal, BOOL customizing,
                BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) override;
};
