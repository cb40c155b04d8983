#pragma once

#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

/// A toolbar button or menu item whose arrow drops a picker instead of a menu.
class CZavuPickerMenuButton : public CZavuToolbarMenuButton {
public:
    using CZavuToolbarMenuButton::CZavuToolbarMenuButton;

    BOOL IsEmptyMenuAllowed() const override { return TRUE; }
    void OnChangeParentWnd(CWnd* parent) override;
    int OnDrawOnCustomizeList(CDC* dc, const CRect& line, BOOL selected) override;

protected:
    void Invalidate() const;
};
