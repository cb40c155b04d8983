#pragma once

#include "uilib/toolbars/buttons/ToolbarButton.h"

/// On the menu bar: the button that minimizes, restores or closes a maximized child window.
class CZavuToolbarMenuButtonsButton : public CZavuToolbarButton {
    DECLARE_DYNCREATE(CZavuToolbarMenuButtonsButton)

public:
    explicit CZavuToolbarMenuButtonsButton(UINT sysCommand = 0) : nSysCommand(sysCommand) {}

    void CopyFrom(const CZavuToolbarButton& source) override;
    void Serialize(CArchive&) override {}
    BOOL CanBeStored() const override { return FALSE; }
    BOOL IsEditable() const override { return FALSE; }
    BOOL HasHotBorder() const override { return FALSE; }
    CSize OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) override;
    void OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal, BOOL customizing,
                BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) override;
    BOOL FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) override;

    UINT nSysCommand;
    CString m_strName;  ///< for screen readers
};
