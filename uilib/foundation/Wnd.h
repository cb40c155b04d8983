#pragma once

#include "platform/app/Wnd.h"
#include "uilib/foundation/AccessibleAnswers.h"

/// What a window passes on to the windows it owns.
class CZavuStyleSource {
public:
    virtual BOOL IsVisualManagerStyle() const = 0;

protected:
    ~CZavuStyleSource() = default;
};

/// Base of the library's own windows: draws in the current look or as the system does, and answers screen readers.
class CZavuWnd : public CWnd, public CZavuAccessibleAnswers, public CZavuStyleSource {
    DECLARE_DYNAMIC(CZavuWnd)

public:
    BOOL IsVisualManagerStyle() const override { return m_bVisualManagerStyle; }
    /// Takes the style over from a dialog or window of the library.
    void InheritVisualManagerStyle(CWnd* owner);

    /// Whether the window answers screen readers itself.
    virtual BOOL IsAccessibilityCompatible() { return TRUE; }
    /// The layout now runs the other way.
    virtual void OnRTLChanged(BOOL) {}

    // What the system knows of a window holds for it as a whole.
    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) override;

protected:
    void OnStyleChanged(int kind, LPSTYLESTRUCT style);
    LRESULT OnGetObject(WPARAM wParam, LPARAM lParam);
    LRESULT OnSetVisualManagerMode(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

    BOOL m_bVisualManagerStyle = FALSE;
};
