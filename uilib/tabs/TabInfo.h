#pragma once

#include "platform/app/core/Wnd.h"

/// One tab of a tab window.
class CZavuTabInfo : public CObject {
public:
    CZavuTabInfo(const CString& label, int image, CWnd* window, int id, BOOL detachable);
    ~CZavuTabInfo() override;

    const CString& GetLabel() const { return m_strLabel; }
    void SetLabel(const CString& label);
    /// The label's width in the font. It is measured again only when one of them has changed.
    int GetLabelWidth(CDC& dc, CFont* font, bool upperCase);

    HICON GetIcon() const { return m_hIcon; }
    HICON GetGrayIcon();
    /// Keeps a copy; null is none.
    void SetIcon(HICON icon);

    /// Null for the pseudo tab, and when the window was destroyed while it had a tab: its object may be gone, too.
    CWnd* GetWindow() const { return !m_hWnd || ::IsWindow(m_hWnd) ? m_pWnd : nullptr; }
    bool HasWindow() const { return GetWindow() && m_pWnd->m_hWnd; }
    /// It can become the active one.
    bool IsSelectable() const { return m_bVisible && !m_bNewTab; }

    CWnd* const m_pWnd;  ///< not owned
    const HWND m_hWnd;   ///< as it was when the tab was made
    const int m_nID;
    const bool m_bListView;
    int m_nImage;
    COLORREF m_clrText = CLR_NONE;
    COLORREF m_clrBack = CLR_NONE;
    bool m_bVisible = true;
    bool m_bIconOnly = false;
    bool m_bAlwaysToolTip = false;
    bool m_bDetachable;
    bool m_bNewTab = false;

    // What the layout found.
    CRect m_rect;          ///< empty while the tab is not in the strip
    int m_nFullWidth = 0;  ///< unclipped
    CRect m_rectClose;
    bool m_bCloseHighlighted = false;
    bool m_bClosePressed = false;

    // What others were last told, so that a layout tells them only of changes.
    CRect m_rectWindow;
    CRect m_rectTool;
    CRect m_rectCloseTool;

private:
    CString m_strLabel;
    HICON m_hIcon = nullptr;
    HICON m_hGrayIcon = nullptr;

    HFONT m_hMeasuredFont = nullptr;
    bool m_bMeasuredUpperCase = false;
    int m_nLabelWidth = 0;
};

/// A tab as an archive had it.
struct CZavuRestoredTabInfo {
    CString m_strLabel;
    BOOL m_bVisible = TRUE;
    int m_nControlID = 0;  ///< of its window, by which it is found again
    BOOL m_bDetachable = FALSE;
    COLORREF m_clrText = CLR_NONE;
    COLORREF m_clrBack = CLR_NONE;
};
