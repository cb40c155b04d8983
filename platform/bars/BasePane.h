#pragma once

#include "platform/app/core/Ids.h"
#include "platform/app/core/Wnd.h"
#include "platform/app/core/WndItems.h"
#include "platform/app/frames/BarStyles.h"

/// A bar at an edge of the frame. It takes its place when the frame lays itself out.
class CBasePane : public CWnd, public WndItems {
    DECLARE_DYNAMIC(CBasePane)

public:
    DWORD GetPaneStyle() const { return m_dwStyle; }
    void SetPaneStyle(DWORD style) { m_dwStyle = style; }
    /// The frame gives its place to the others, or back.
    void ShowPane(BOOL show);
    /// The height that the bar wants at this width.
    virtual int CalcHeight(int width) = 0;
    /// Asks the update handlers how the bar's items look now.
    virtual void OnUpdateCmdUI(CFrameWnd* frame, BOOL disableIfNoHandler) = 0;

protected:
    BOOL CreateBar(CWnd* parent, DWORD style, UINT id, DWORD exStyle = 0);
    /// Draws what lies on the background, which is there already.
    virtual void OnDrawBar(CDC* dc, const CRect& client) = 0;

    LRESULT OnSizeParent(WPARAM wParam, LPARAM lParam);
    LRESULT OnQueryPreviewHides(WPARAM, LPARAM) { return GetDlgCtrlID() != AFX_IDW_STATUS_BAR; }
    LRESULT OnIdleUpdateCmdUI(WPARAM wParam, LPARAM lParam);
    LRESULT OnPrintClient(WPARAM wParam, LPARAM lParam);
    LRESULT OnGetObject(WPARAM wParam, LPARAM lParam);
    void OnSetFocus(CWnd* former);
    void OnSize(UINT kind, int width, int height);
    void OnPaint();
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    DECLARE_MESSAGE_MAP()

    DWORD m_dwStyle = 0;

private:
    void DrawTo(CDC* dc);
};
