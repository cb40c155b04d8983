#pragma once

#include "platform/app/core/Wnd.h"

/// Keeps a window's controls in place while the window changes its size.
class CZavuControlsLayout : public CObject {
    DECLARE_DYNAMIC(CZavuControlsLayout)

public:
    /// Ties the layout to its window. FALSE: there is none.
    virtual BOOL Create(CWnd* host);
    /// Places all controls by the window's present size.
    virtual void AdjustLayout() = 0;
    /// What the controls share. It does not get smaller than the least size: the window cuts them off then.
    virtual void GetLayoutArea(CRect& area) const;
    virtual void GetMinSize(CSize& size) const { size = m_sizeMin; }
    virtual void SetMinSize(CSize size) { m_sizeMin = size; }

protected:
    CWnd* m_pHostWnd = nullptr;
    CSize m_sizeMin;
};
