#pragma once

#include "uilib/ribbon/elements/RibbonButtonsGroup.h"

/// The row of tabs, as screen readers see it. It owns none of them.
class CZavuRibbonTabList : public CZavuRibbonButtonsGroup {
    DECLARE_DYNCREATE(CZavuRibbonTabList)

public:
    /// Those that show, in their order.
    CZavuRibbonElements GetTabs() const;

    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accChild(VARIANT child, IDispatch** object) override;
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) override;
    HRESULT accNavigate(LONG direction, VARIANT start, VARIANT* end) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;
    BOOL OnSetAccData(LONG child) override;
    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;
};
