#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/base/variants/Decimal.h"

/// Small services around windows, icons and exact numbers.
class CZavuGlobalUtils {
public:
    /// The window's icon, or the one of its class. `destroy`, when given, tells whether the caller has to destroy it.
    static HICON GetWndIcon(CWnd* window, BOOL* destroy, BOOL large);
    /// Width and height of the frame that the window's style gives it.
    static CSize GetSystemBorders(CWnd* window);
    static CSize GetSystemBordersByStyle(DWORD style);
    /// Of the monitor nearest to the point: what bars of the desktop leave free.
    static CRect GetWorkArea(CPoint point);
    static CRect GetWorkArea(HMONITOR monitor);

    // Texts as the user writes them. FALSE leaves the answer as it was; an empty text is 0.
    static BOOL CurrencyToString(const CY& value, CString& text);
    static BOOL StringToCurrency(CY& value, LPCTSTR text);
    static BOOL DecimalToString(const DECIMAL& value, CString& text);
    static BOOL StringToDecimal(DECIMAL& value, LPCTSTR text);
};

/// The nearest frame window, the window itself included. Null when there is none.
CWnd* GetParentFrameOfWnd(CWnd* window);

/// One WM_MOUSELEAVE comes when the mouse leaves the window.
void TrackMouseLeave(CWnd* window);
