#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/base/objects/List.h"
#include "platform/base/variants/Decimal.h"

class CZavuBarContainerManager;
class CZavuBaseControlBar;
class CZavuDockManager;
class CZavuDockingControlBar;

/// Small services around windows, icons and exact numbers.
class CZavuGlobalUtils {
public:
    /// The window's icon, or the one of its class. `destroy`, when given, tells whether the caller has to destroy it.
    static HICON GetWndIcon(CWnd* window, BOOL* destroy, BOOL large);
    /// A grey copy, which the caller destroys.
    static HICON GrayIcon(HICON icon);
    /// The system's shadow, for all windows of its class.
    static void EnableWindowShadow(CWnd* window, BOOL enable);
    /// Width and height of the frame that the window's style gives it.
    static CSize GetSystemBorders(CWnd* window);
    static CSize GetSystemBordersByStyle(DWORD style);
    /// Of the monitor nearest to the point: what bars of the desktop leave free.
    static CRect GetWorkArea(CPoint point);
    static CRect GetWorkArea(HMONITOR monitor);
    /// Moves the rectangle into the work area. With `margins` it may hang out, as long as that much of it stays in:
    /// `margins->left` at the area's left edge, and so on. Its top never leaves the area.
    static void AdjustRectToWorkArea(CRect& rect, const CRect* margins = nullptr);
    /// Four widths, one for each side, turned clockwise by 90, 180 or -90 degrees.
    static void RotateRectSides(CRect& sides, int angle);
    /// Sends WM_MOUSEWHEEL to the program's window under the mouse. FALSE when it is left to the window with the focus.
    static BOOL ProcessMouseWheel(WPARAM wParam, LPARAM lParam);

    // Texts as the user writes them. FALSE leaves the answer as it was; an empty text is 0.
    static BOOL CurrencyToString(const CY& value, CString& text);
    static BOOL StringToCurrency(CY& value, LPCTSTR text);
    static BOOL DecimalToString(const DECIMAL& value, CString& text);
    static BOOL StringToDecimal(DECIMAL& value, LPCTSTR text);

    // ---- docking; defined in its folder ----

    /// Of a frame of the library, or of a mini frame's owner. Null for any other window.
    static CZavuDockManager* GetDockManager(CWnd* window);
    /// Has the dock site laid out again and redrawn.
    static void ForceAdjustLayout(CZavuDockManager* manager, BOOL force = FALSE, BOOL forceInvisible = FALSE,
                                  BOOL forceNonClient = FALSE);
    /// The edge of the bar, or without one of `bounds`, that the point on the screen is near; or the one whose marker
    /// is lit. FALSE when there is none among the allowed ones.
    static BOOL GetDockAlignmentAtPoint(CPoint point, const CZavuBaseControlBar* bar, int sensitivity,
                                        CZavuDockManager* manager, BOOL outerEdge, DWORD& alignment,
                                        DWORD allowed = 0xF000, const RECT* bounds = nullptr);
    /// Where the dragged window would be docked among the manager's panes.
    static void GetDockTargetAtPoint(CZavuBarContainerManager& manager, CWnd* dragged, CPoint point, CRect& place,
                                     BOOL& asTab, CZavuDockingControlBar** target);
    static BOOL GetDockTargetBar(CZavuBarContainerManager& manager, CPoint point, CZavuDockingControlBar** target,
                                 DWORD& alignment, BOOL& onTabArea, BOOL& onCaption);
    /// Whether the pane, or that of a mini frame, may be docked as a tab or beside others in a mini frame.
    static BOOL IsPaneTabbedOrMultiCapable(CWnd* window);
    static void SetNewParent(CObList& bars, CWnd* parent, BOOL visibleOnly = TRUE);

    /// While a window is dragged: its work area is that under the mouse, not that of its corner.
    static inline BOOL bUseCursorMonitor = FALSE;
    static inline BOOL bDialogDockSite = FALSE;
};

/// The nearest frame window, the window itself included. Null when there is none.
CWnd* GetParentFrameOfWnd(CWnd* window);

/// One WM_MOUSELEAVE comes when the mouse leaves the client area, or one WM_NCMOUSELEAVE when it leaves what is around.
void TrackMouseLeave(CWnd* window, bool isNonClient = false);
