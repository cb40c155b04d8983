#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/app/core/WndItems.h"

inline constexpr DWORD CBRS_ALIGN_LEFT = 0x1000;
inline constexpr DWORD CBRS_ALIGN_TOP = 0x2000;
inline constexpr DWORD CBRS_ALIGN_RIGHT = 0x4000;
inline constexpr DWORD CBRS_ALIGN_BOTTOM = 0x8000;
inline constexpr DWORD CBRS_ALIGN_ANY = 0xF000;
inline constexpr DWORD CBRS_BORDER_TOP = 0x0200;
inline constexpr DWORD CBRS_TOOLTIPS = 0x0010;
inline constexpr DWORD CBRS_FLYBY = 0x0020;
inline constexpr DWORD CBRS_SIZE_DYNAMIC = 0x0004;
inline constexpr DWORD CBRS_GRIPPER = 0x00400000;
inline constexpr DWORD CBRS_TOP = CBRS_ALIGN_TOP | CBRS_BORDER_TOP;
inline constexpr DWORD CBRS_BOTTOM = CBRS_ALIGN_BOTTOM;

/// A bar at an edge of the frame. It takes its place when the frame lays itself out.
class CBasePane : public CWnd, public WndItems {
    DECLARE_DYNAMIC(CBasePane)

public:
    DWORD GetPaneStyle() const { return m_dwStyle; }
    void SetPaneStyle(DWORD style) { m_dwStyle = style; }
    /// The height that the bar wants at this width.
    virtual int CalcHeight(int width) = 0;
    /// Asks the update handlers how the bar's items look now.
    virtual void OnUpdateCmdUI(CFrameWnd* frame, BOOL disableIfNoHandler) = 0;

protected:
    BOOL CreateBar(CWnd* parent, DWORD style, UINT id, DWORD exStyle = 0);
    /// Draws what lies on the background, which is there already.
    virtual void OnDrawBar(CDC* dc, const CRect& client) = 0;

    LRESULT OnSizeParent(WPARAM wParam, LPARAM lParam);
    LRESULT OnIdleUpdateCmdUI(WPARAM wParam, LPARAM lParam);
    LRESULT OnPrintClient(WPARAM wParam, LPARAM lParam);
    LRESULT OnGetObject(WPARAM wParam, LPARAM lParam);
    void OnSetFocus(CWnd* former);
    void OnPaint();
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    DECLARE_MESSAGE_MAP()

    DWORD m_dwStyle = 0;

private:
    void DrawTo(CDC* dc);
};
