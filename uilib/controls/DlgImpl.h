#pragma once

#include <vector>

#include "platform/app/Wnd.h"

/// What all dialog-like windows of the library share. The window, its owner here, holds one and passes its messages on.
class CZavuDlgImpl {
public:
    explicit CZavuDlgImpl(CWnd& owner) : m_owner(owner) {}
    CZavuDlgImpl(const CZavuDlgImpl&) = delete;
    CZavuDlgImpl& operator=(const CZavuDlgImpl&) = delete;

    // ---- the look ----

    /// Draws the controls through the look, or as the system does. Before the window exists this is a wish, which the
    /// owner repeats when its controls are there. The controls with the given numbers are left alone.
    void EnableVisualManagerStyle(BOOL enable, const std::vector<UINT>* excludedIds = nullptr);
    BOOL IsVisualManagerStyle() const { return m_bVisualManagerStyle; }
    /// The ground under a control, and the colour of its text. Null: as usual.
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    /// White was asked for, and neither the user's colours nor the look stand against it.
    BOOL IsWhiteBackground() const;
    /// The look is another one now.
    void OnChangeVisualManager();

    // ---- life ----

    void OnDestroy();

    std::vector<CString> m_excludedClasses;  ///< window classes that are left alone
    BOOL m_bTransparentStatics = TRUE;       ///< texts let the ground shine through instead of painting it
    BOOL m_bWhiteBackground = FALSE;

private:
    bool IsExcluded(HWND control) const;
    HBRUSH Ground() const;

    CWnd& m_owner;
    BOOL m_bVisualManagerStyle = FALSE;
    std::vector<UINT> m_excludedIds;
};
