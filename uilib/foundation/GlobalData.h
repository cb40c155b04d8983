#pragma once

#include <map>

#include "platform/app/core/Wnd.h"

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
    BOOL IsHighContrast() const { return bIsWhiteHighContrast || bIsBlackHighContrast; }
    BOOL IsHighColor() const { return nBitsPerPixel > 8; }
    /// There are enough colours to mix them, and the user has not asked for few.
    BOOL HasFullColors() const { return IsHighColor() && !IsHighContrast(); }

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
    CPen penHilite, penBarFace, penBarShadow;

    // ---- fonts ----

    CFont fontRegular, fontBold, fontUnderline, fontLarge, fontTooltip;
    CFont fontVert;     ///< text that runs downwards
    CFont fontMarlett;  ///< signs of frames
    CFont fontDefaultGUIBold, fontDefaultGUIUnderline;
    int nTextHeightHorz = 0;  ///< a line in `fontRegular` with its margins

    // ---- the screen and the user's settings ----

    int nBitsPerPixel = 32;
    double dblDPIScale = 1.0;
    BOOL bScaleByDPI = TRUE;
    CRect rectVirtualScreen;
    BOOL bIsWhiteHighContrast = FALSE;
    BOOL bIsBlackHighContrast = FALSE;
    BOOL bIsRTL = FALSE;  ///< the main window reads from right to left
    BOOL bInSettingChange = FALSE;
    BOOL bEnableAccessibility = TRUE;
    int nMaxToolTipWidth = -1;  ///< -1: as wide as the text

    // ---- cursors, each loaded by who needs it first ----

    HCURSOR hcurHorzSplit = nullptr;
    HCURSOR hcurVertSplit = nullptr;
    HCURSOR hcurSizeAll = nullptr;

    /// Set by the looks, which this object cannot know: sets up the chosen look again.
    void (*pfnReapplyLook)() = nullptr;

private:
    void UpdateBrushesAndPens();

    HCURSOR hcurHand_ = nullptr;
    std::map<CString, CString> windowClasses_;
};

/// Made when first asked for.
CZavuGlobalData& GlobalData();
