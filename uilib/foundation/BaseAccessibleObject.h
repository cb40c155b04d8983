#pragma once

#include "platform/app/core/Wnd.h"
#include "uilib/foundation/AccessibleAnswers.h"

/// A thing inside a window, such as a grid's row, that answers screen readers for itself.
class CZavuBaseAccessibleObject : public CCmdTarget, public CZavuAccessibleAnswers {
    DECLARE_DYNAMIC(CZavuBaseAccessibleObject)

public:
    virtual CWnd* GetParentWnd() const { return nullptr; }
    /// Fills the record of the thing itself.
    virtual BOOL SetACCData(CWnd*, CZavuAccessibilityData&) { return FALSE; }
    virtual BOOL IsAccessibleItem() const { return TRUE; }
    /// Told before a change is announced.
    virtual void OnAccessibleNotify(DWORD) {}

    HRESULT get_accParent(IDispatch** parent) override;

protected:
    BOOL FillAccData(const VARIANT& child) override;
    CZavuAccessibilityData& AccData() override { return m_AccData; }

    /// Filled anew for every question, so one serves all things: a grid has millions of them.
    static inline CZavuAccessibilityData m_AccData;
};
