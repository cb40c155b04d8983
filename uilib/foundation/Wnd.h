#pragma once

#include "platform/app/core/Wnd.h"
#include "uilib/foundation/WindowAnswers.h"
#include "uilib/foundation/gestures/GestureBase.h"

/// What a window passes on to the windows it owns.
class CZavuStyleSource {
public:
    virtual BOOL IsVisualManagerStyle() const = 0;

protected:
    ~CZavuStyleSource() = default;
};

/// Base of the library's own windows: draws in the current look or as the system does, and answers screen readers.
class CZavuWnd : public CWnd, public CZavuWindowAnswers, public CZavuStyleSource, public CZavuGestureBase {
    DECLARE_DYNAMIC(CZavuWnd)

public:
    BOOL IsVisualManagerStyle() const override { return m_bVisualManagerStyle; }
    /// Takes the style over from a dialog or window of the library.
    void InheritVisualManagerStyle(CWnd* owner);

    /// Whether the window answers screen readers itself.
    virtual BOOL IsAccessibilityCompatible() { return TRUE; }
    /// Tells them that the item with this index, counted from 0, has the focus.
    void NotifyAccessibilityFocus(int index);
    /// The layout now runs the other way.
    virtual void OnRTLChanged(BOOL) {}

protected:
    void OnStyleChanged(int kind, LPSTYLESTRUCT style);
    LRESULT OnGetObject(WPARAM wParam, LPARAM lParam);
    LRESULT OnSetVisualManagerMode(WPARAM wParam, LPARAM lParam);
    LRESULT OnGesture(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

    BOOL m_bVisualManagerStyle = FALSE;

private:
    HWND GetAnsweringWindow() const override { return m_hWnd; }
};
