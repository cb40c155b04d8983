#pragma once

#include <array>

#include "platform/app/core/Wnd.h"
#include "platform/windows/display/AppBar.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/foundation/GlobalData.h"

/// From the desktop. wParam is an ABN_ value.
inline const UINT ROVA_APPBAR_CALLBACK = ::RegisterWindowMessage(u"ROVA_APPBAR_CALLBACK");

// What a `CZavuAppBarWnd` may do.
inline constexpr UINT APPBAR_DOCK_LEFT_RIGHT = 0x01;
inline constexpr UINT APPBAR_DOCK_TOP_BOTTOM = 0x02;
inline constexpr UINT APPBAR_FLOAT = 0x04;
inline constexpr UINT APPBAR_AUTOHIDE = 0x10;
inline constexpr UINT APPBAR_ALWAYSONTOP = 0x20;

/// A top-level window that stands at a side of the screen and keeps other windows off its strip, as the task bar does.
/// It can hide itself there, float, and be dragged from side to side. The look draws its border and caption.
///
///     bar.CreateEx(WS_EX_TOOLWINDOW, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(), nullptr, 0);
///     bar.LoadState(nullptr, 0) || bar.SetSide(ABE_TOP);
class CZavuAppBarWnd : public CWnd {
    DECLARE_SERIAL(CZavuAppBarWnd)

public:
    /// In the place of an ABE_ value.
    static constexpr int kFloating = -2;

    CZavuAppBarWnd();
    ~CZavuAppBarWnd() override { DestroyWindow(); }

    // ---- for the owner; FALSE: the options or the desktop do not allow it ----

    BOOL SetSide(int side);
    int GetSide() const { return m_nSide; }
    BOOL Float();
    virtual BOOL IsFloating() const { return !m_bRegistered; }
    /// A floating bar keeps the wish for when it docks.
    BOOL SetAutoHide(BOOL autoHide);
    bool IsAutoHide() const { return m_bAutoHideOn; }
    void SetAlwaysOnTop(BOOL onTop);

    /// FALSE, and no change, when nothing is stored.
    virtual BOOL LoadState(LPCTSTR profile = nullptr, int index = 0);
    virtual BOOL SaveState(LPCTSTR profile = nullptr, int index = 0);

    UINT m_nOptions =
        APPBAR_DOCK_LEFT_RIGHT | APPBAR_DOCK_TOP_BOTTOM | APPBAR_FLOAT | APPBAR_AUTOHIDE | APPBAR_ALWAYSONTOP;
    std::array<int, 4> m_dockedSizes{GlobalData().Scale(80), GlobalData().Scale(60), GlobalData().Scale(80),
                                     GlobalData().Scale(60)};  ///< for each side
    CRect m_rectFloat;                                         ///< empty: in the middle of the screen
    bool m_bNoSlideAnimation = false;
    int m_nCaptionHeight;
    HWND m_hwndCaptionSource = nullptr;  ///< its text is the caption

    // ---- the frame; rectangles count from the window's corner ----

    /// One thickness for each side.
    virtual void GetBorderSizes(CRect& sizes) const;
    virtual void GetCaptionRect(CRect& caption) const;
    virtual CString GetCaptionText() const;
    virtual void OnNcPaintBorder(CDC* dc, CRect window, CRect borderSizes);
    virtual void OnNcPaintCaption(CDC* dc, CRect caption);
    virtual LRESULT HitTest(CPoint screen, BOOL detectCaption);
    virtual void GetScreenRect(RECT* screen) const;

protected:
    // ---- the desktop ----

    BOOL RegisterAppBar();
    BOOL UnregisterAppBar();
    // The rectangle becomes what the desktop grants.
    void QueryPos(CRect& rect) const;
    void SetPos(CRect& rect);
    void QueryDockRect(CRect& rect) const;
    UINT GetTaskbarState() const;
    HWND GetAutoHideBar(int side) const;
    BOOL SetAutoHideBar(int side, BOOL isHiding) const;

    virtual void OnAppBarPosChanged();
    virtual void OnAppBarFullScreenApp(BOOL isOpening);
    virtual void OnAppBarWindowArrange(BOOL /*isBeginning*/) {}
    virtual void OnAppBarStateChange(BOOL autoHide, BOOL alwaysOnTop);

    // ---- docking; only for a bar that is registered ----

    BOOL DockAppBar(int side, CRect rect, BOOL move, BOOL noSetPos);
    BOOL DockToSide(int side, BOOL move, BOOL noSetPos);
    BOOL SetAutoHideMode(BOOL on, BOOL move, BOOL noSetPos);
    /// The window's thickness becomes that of its side.
    void UpdateDockedSize();
    void SlideIn();
    void SlideOut();
    void SlideWindow(const CRect& target);

    void OnDestroy();
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    void OnWindowPosChanged(WINDOWPOS* position);
    void OnEnterSizeMove();
    void OnExitSizeMove();
    void OnSettingChange(UINT flags, LPCTSTR section);
    void OnTimer(UINT_PTR timer);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    void OnNcMouseMove(UINT hitCode, CPoint screen);
    void OnNcCalcSize(BOOL validRects, NCCALCSIZE_PARAMS* parameters);
    void OnNcPaint();
    LRESULT OnNcHitTest(CPoint screen);
    LRESULT OnIdleUpdate(WPARAM wParam, LPARAM lParam);
    LRESULT OnAppBarCallback(WPARAM notice, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

private:
    UINT_PTR TellDesktop(DWORD message, int side, CRect* rect = nullptr, LPARAM lParam = 0) const;
    bool IsAllowed(int side) const;
    CRect GetStrip(int side, int thickness) const;
    /// Docks there, and hides itself again where it did or is to. `formerSide` is where the desktop knows it.
    void MoveToSide(int side, int formerSide);
    void Place(const CRect& rect);
    int FindDragTarget(CPoint screen) const;
    void DragTo(CPoint screen);

    /// Lay in front of the bar when a program took the whole screen.
    static inline HWND m_hwndInFront = nullptr;

    int m_nSide = ABE_TOP;
    bool m_bAutoHideWanted = false;
    bool m_bAlwaysOnTop = false;
    bool m_bRegistered = false;
    bool m_bAutoHideOn = false;
    bool m_bCollapsed = false;
    bool m_bPlacing = false;  ///< the bar is moving itself, or telling the desktop where it is
    bool m_bInSizeMove = false;
    CRect m_rectDocked;  ///< when it is not collapsed

    bool m_bDragging = false;
    MousePress<int> m_drag;
    int m_nDragStartSide = ABE_TOP;
    CSize m_sizeDragAnchor;  ///< from the corner of the floating window to the mouse
};
