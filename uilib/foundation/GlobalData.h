#pragma once

#include <map>

#include "platform/app/core/Wnd.h"
#include "platform/windows/display/Metrics.h"

class CFrameWnd;

/// Colours, brushes, fonts and settings of the system, as all of the library reads them. There is one object of it.
///
/// The "bar" colours start as those of buttons; looks may change them, until the next `UpdateSysColors`.
class CZavuGlobalData {
public:
    CZavuGlobalData();
    ~CZavuGlobalData();
    CZavuGlobalData(const CZavuGlobalData&) = delete;
    CZavuGlobalData& operator=(const CZavuGlobalData&) = delete;

    /// Reads the system's colours again and makes the brushes and pens anew.
    void UpdateSysColors();
    /// Reads sizes and settings again, and makes the fonts anew.
    void UpdateSystemSettings();
    void UpdateFonts();
    /// After the machine slept: everything is read again and a chosen look is set up anew.
    void Resume();

    /// By how much sizes in pixels grow; 1 unless `bScaleByDPI` is set.
    double GetDPIScale() const { return bScaleByDPI ? dblDPIScale : 1.0; }
    int Scale(int pixels) const { return static_cast<int>(pixels * GetDPIScale()); }
    int ScaleRounded(int pixels) const { return static_cast<int>(pixels * GetDPIScale() + 0.5); }
    BOOL IsHighContrast() const { return bIsWhiteHighContrast || bIsBlackHighContrast; }
    BOOL IsHighColor() const { return nBitsPerPixel > 8; }
    /// There are enough colours to mix them, and the user has not asked for few.
    BOOL HasFullColors() const { return IsHighColor() && !IsHighContrast(); }
    /// Whether the library shows its pictures with many colours.
    BOOL HasHighColorImages() const { return bUseHighColorImages && nBitsPerPixel >= 16 && !IsHighContrast(); }

    BOOL GetNonClientMetrics(NONCLIENTMETRICS& metrics) const;
    /// Fills `nAutoHideTaskbarEdges`.
    void UpdateTaskbarAutoHideEdges();
    /// Whether windows can be translucent just now. Without that the next two answer FALSE.
    BOOL HasLayeredWindows() const;
    BOOL SetLayeredAttrib(HWND window, COLORREF key, BYTE alpha, DWORD flags);
    BOOL UpdateLayeredWindow(HWND window, HDC screen, POINT* position, SIZE* size, HDC source, POINT* sourcePoint,
                             COLORREF key, BLENDFUNCTION* blend, DWORD flags);

    HCURSOR GetHandCursor();
    /// Paints what lies under the child; `clip` is in the child's coordinates, null: all of it.
    BOOL DrawParentBackground(CWnd* child, CDC* dc, const CRect* clip);
    /// The name of a window class made from the prefix, registered when it is first asked for.
    CString RegisterWindowClass(LPCTSTR prefix);
    /// Tells screen readers, unless `bEnableAccessibility` is off.
    void NotifyWinEvent(DWORD event, HWND window, LONG objectId, LONG childId);

    // ---- colours ----

    COLORREF clrBtnFace, clrBtnShadow, clrBtnHilite, clrBtnDkShadow, clrBtnLight, clrBtnText;
    COLORREF clrBarFace, clrBarShadow, clrBarHilite, clrBarDkShadow, clrBarLight, clrBarText, clrBarWindow;
    COLORREF clrWindow, clrWindowText, clrWindowFrame;
    COLORREF clrWindowTextLight;  ///< of prompts in empty fields
    COLORREF clrGrayedText;
    COLORREF clrHilite, clrTextHilite;
    COLORREF clrHotLight;     ///< of links
    COLORREF clrHotLightAlt;  ///< of the link under the mouse
    COLORREF clrActiveCaption, clrActiveCaptionGradient, clrCaptionText;
    COLORREF clrInactiveCaption, clrInactiveCaptionText, clrInactiveBorder;

    // ---- brushes and pens ----

    CBrush brBtnFace, brBarFace, brWindow, brHilite, brBtnDkShadow, brActiveCaption, brInactiveCaption;
    CBrush brLight;  ///< every second pixel in the colour of highlights
    HBRUSH hbrBtnShadow = nullptr;
    CPen penHilite, penBarFace, penBarShadow;

    // ---- fonts ----

    CFont fontRegular, fontBold, fontUnderline, fontSmall, fontMedium, fontLarge, fontTooltip;
    CFont fontVert;         ///< text that runs downwards
    CFont fontVertCaption;  ///< text that runs upwards
    CFont fontMarlett;      ///< signs of frames
    CFont fontDefaultGUIBold, fontDefaultGUIUnderline;
    int nTextHeightHorz = 0;  ///< a line in `fontRegular` with its margins
    int nTextHeightVert = 0;
    int nTextHeightLarge = 0;
    int nTextWidthHorz = 0;  ///< the widest letter, with the same margins
    int nTextMarginsHorz = 0;

    // ---- the screen and the user's settings ----

    int nBitsPerPixel = 32;
    double dblDPIScale = 1.0;
    BOOL bScaleByDPI = TRUE;
    CRect rectVirtualScreen;
    int cxSmallIcon = 0;
    int cySmallIcon = 0;
    CSize sizeDrag;                 ///< how far the mouse moves before a press becomes a drag
    int nAutoHideTaskbarEdges = 0;  ///< bits: 1 left, 2 right, 4 top, 8 bottom
    BOOL bAutoHideTaskbarEdgesKnown = FALSE;
    BOOL bIsRemoteSession = FALSE;  ///< slides and animations take one step
    BOOL bMenuAnimation = FALSE;
    BOOL bMenuFadeEffect = FALSE;
    BOOL bSysKeyboardCues = TRUE;   ///< the system always underlines the keys of menus
    BOOL bShowKeyboardCues = TRUE;  ///< the library underlines them now
    BOOL bIsWhiteHighContrast = FALSE;
    BOOL bIsBlackHighContrast = FALSE;
    BOOL bIsRTL = FALSE;  ///< the main window reads from right to left
    BOOL bInSettingChange = FALSE;

    // ---- the program's choices ----

    BOOL bUseHighColorImages = TRUE;
    BOOL bUseLayeredShadows = TRUE;            ///< where there are layered windows
    BOOL bStdDialogsUseVisualManager = FALSE;  ///< the library's own dialogs follow the look
    BOOL bRibbonToolTips = TRUE;               ///< in the popups of the ribbon too
    int nDockedPaneMaxPercent = 50;            ///< of the frame
    // Of the frames that show where a dragged bar will be; they grow with the scale.
    int nDragFrameWidth = 4;
    int nDragFrameWidthDocked = 3;
    BOOL bEnableAccessibility = TRUE;
    int nMaxToolTipWidth = -1;  ///< -1: as wide as the text

    // ---- cursors and icons ----

    HCURSOR hcurHorzSplit = nullptr;  ///< for dragging to the left and right
    HCURSOR hcurVertSplit = nullptr;
    HCURSOR hcurSizeAll = nullptr;
    // Each of these is loaded by who needs it first.
    HCURSOR hcurMoveTab = nullptr;
    HCURSOR hcurNoMoveTab = nullptr;
    HCURSOR hcurCalendarHot = nullptr;
    HICON hiconTool = nullptr;
    HICON hiconLink = nullptr;
    HICON hiconColorMenu = nullptr;

    /// Set by the looks, which this object cannot know: sets up the chosen look again.
    void (*pfnReapplyLook)() = nullptr;
    /// Set by the toolbars: lays them out anew.
    void (*pfnFontsChanged)() = nullptr;

private:
    void UpdateBrushesAndPens();

    HCURSOR m_hcurHand = nullptr;
    std::map<CString, CString> m_windowClasses;
};

/// Made when first asked for.
CZavuGlobalData& GlobalData();

/// Stands in for the top-level frame of every window, while a frame inside another one is active. Else null.
inline CFrameWnd* g_pTopLevelFrame = nullptr;
