#pragma once

#include "platform/bars/BaseToolBar.h"
#include "platform/windows/WindowAccessible.h"

/// A menu bar or toolbar for screen readers; its items are plain children.
class BarAccessible : public WindowAccessible {
public:
    explicit BarAccessible(CMFCBaseToolBar& bar) : WindowAccessible(bar.m_hWnd) {}

    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;
    HRESULT get_accFocus(VARIANT* child) override;
    HRESULT get_accDefaultAction(VARIANT child, BSTR* action) override;
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;

private:
    /// Null when the window is gone: who asks may keep the object.
    CMFCBaseToolBar* Bar() const;
    const CMFCToolBarButton* Item(const VARIANT& child) const;
};
