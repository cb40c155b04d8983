#pragma once

#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

/// The last item of a menu that hides rarely used commands: it brings them out.
class CZavuShowAllButton : public CZavuToolbarMenuButton {
    DECLARE_SERIAL(CZavuShowAllButton)

public:
    CSize OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) override;
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal, BOOL customizing,
                BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) override;
    BOOL OnClick(CWnd* bar, BOOL delayed = TRUE) override;
    /// Where another item opens its menu, this one expands the menu that it is in.
    BOOL OpenPopupMenu(CWnd* window = nullptr) override { return OnClick(window, FALSE); }
    BOOL OnToolHitTest(const CWnd* bar, TOOLINFO* tool) override;
};
