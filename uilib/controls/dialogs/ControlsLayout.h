#pragma once

#include "platform/app/core/Wnd.h"

/// A window whose controls do not simply share its client area: it scrolls, or keeps a part for something else.
class CZavuLayoutHost {
public:
    /// `area` comes as the client area. Its corner is where the controls' own (0, 0) lies now.
    virtual void AdjustLayoutArea(CRect& area) const = 0;

protected:
    ~CZavuLayoutHost() = default;
};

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
