/*
 * Keeps one shared copy of the system's colours, metrics, fonts and settings, with the drawing
 * objects made from them. UpdateSysColors reads the colours and ends by making brushes and pens;
 * UpdateSystemSettings reads the metrics and ends by making fonts, after which pfnFontsChanged is
 * called if it is set. The constructor runs both, and Resume runs them again before the look is
 * reapplied. The remaining methods wrap system calls for layered windows, backgrounds, window
 * classes and accessibility events, some of them guarded or cached by the fields here.
 */
#include "uilib/foundation/GlobalData.h"

#include <tuple>

#include "platform/base/Exception.h"
#include "platform/base/resources/Resource.h"
#include "platform/windows/accessibility/Accessible.h"
#include "platform/windows/display/AppBar.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/tree/WindowClass.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/Renew.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/TextMargins.h"

namespace {

constexpr int kStandardDpi = 96;

// Compares field by field because the characters after the end of a face name may differ between
// equal fonts. lfOutPrecision and lfClipPrecision are not compared, so a change in these alone
// keeps the old font.
bool IsSame(const LOGFONT& one, const LOGFONT& other) {
    const auto facts = [](const LOGFONT& font) {
        return std::tuple(font.lfHeight, font.lfWidth, font.lfEscapement, font.lfOrientation, font.lfWeight,
                          font.lfItalic, font.lfUnderline, font.lfStrikeOut, font.lfCharSet, font.lfQuality,
                          font.lfPitchAndFamily, std::u16string_view(font.lfFaceName));
    };
    return facts(one) == facts(other);
}

/// A font that does not change keeps its handle: windows were given it.
CFont& Remake(CFont& font, LOGFONT description, int weight, bool isUnderlined = false, int escapement = 0) {
    description.lfWeight = weight;
    description.lfUnderline = isUnderlined;
    // Both angles are in tenths of a degree and are kept equal, as GDI expects in its compatible
    // graphics mode.
    description.lfEscapement = description.lfOrientation = escapement;
    // On the first call there is no handle yet, and the font is simply created.
    if (LOGFONT former{}; font.m_hObject && font.GetLogFont(&former) && IsSame(former, description)) {
        return font;
    }
    // The old handle has to go before the object takes a new one, or it would leak. Whoever still
    // holds it must fetch the new one.
    font.DeleteObject();
    font.CreateFontIndirect(&description);
    return font;
}

TEXTMETRIC MetricsOf(CFont& font) {
    CClientDC screen(nullptr);
    CFont* former = screen.SelectObject(&font);
    TEXTMETRIC text{};
    screen.GetTextMetrics(&text);
    // The font must not stay selected when the context is released, as a selected font cannot be
    // properly deleted later.
    screen.SelectObject(former);
    return text;
}

// The data comes as a parameter because the constructor gets here too, while GlobalData() is still
// making its object and must not be entered again.
int LineHeightOf(CFont& font, const CZavuGlobalData& data) {
    const int text = MetricsOf(font).tmHeight;
    return text + TextMarginsOf(text, data);
}

/// A checkerboard that does not depend on the colours of the context it is used in.
void RenewDithered(CBrush& brush, COLORREF even, COLORREF odd) {
    constexpr int kSide = 8;
    void* bits = nullptr;
    CBitmap bitmap;
    // The bitmap lives only as long as this function; the brush keeps the pattern for itself.
    bitmap.Attach(CZavuDrawManager::CreateBitmap32(CSize(kSide, kSide), &bits));
    for (int i = 0; i < kSide * kSide; ++i) {
        // Adding the row number shifts every second row by one pixel: pixel 0 is even, while pixel
        // 8, the first of row 1, gives 1 + 8 = 9 and is odd. Without it there would be vertical
        // stripes.
        static_cast<DWORD*>(bits)[i] = CZavuDrawManager::PixelOf((i / kSide + i) % 2 == 0 ? even : odd);
    }
    brush.DeleteObject();
    brush.CreatePatternBrush(&bitmap);
}

}  // namespace

CZavuGlobalData& GlobalData() {
    // The constructor runs inside the first call, so nothing it calls may come back to this
    // function.
    static CZavuGlobalData data;
    return data;
}

CZavuGlobalData::CZavuGlobalData()
    : hcurHorzSplit(::LoadCursor(nullptr, IDC_SIZEWE)),
      hcurVertSplit(::LoadCursor(nullptr, IDC_SIZENS)),
      hcurSizeAll(::LoadCursor(nullptr, IDC_SIZEALL)) {
    // The colour fields have no initial values, so they hold nothing usable before this call. The
    // callbacks are still null during both calls.
    UpdateSysColors();
    UpdateSystemSettings();
}

CZavuGlobalData::~CZavuGlobalData() = default;

void CZavuGlobalData::UpdateSysColors() {
    // Pairs each field with its system index. A new colour field needs a row here or a computation
    // below, else it stays unset. Several fields share an index, as the bar colours start out
    // equal to those of buttons.
    static constexpr struct {
        COLORREF CZavuGlobalData::*field;
        int index;
    } kColors[] = {
        {&CZavuGlobalData::clrBtnFace, COLOR_BTNFACE},
        {&CZavuGlobalData::clrBtnShadow, COLOR_BTNSHADOW},
        {&CZavuGlobalData::clrBtnHilite, COLOR_BTNHIGHLIGHT},
        {&CZavuGlobalData::clrBtnDkShadow, COLOR_3DDKSHADOW},
        {&CZavuGlobalData::clrBtnLight, COLOR_3DLIGHT},
        {&CZavuGlobalData::clrBtnText, COLOR_BTNTEXT},
        {&CZavuGlobalData::clrBarFace, COLOR_BTNFACE},
        {&CZavuGlobalData::clrBarShadow, COLOR_BTNSHADOW},
        {&CZavuGlobalData::clrBarHilite, COLOR_BTNHIGHLIGHT},
        {&CZavuGlobalData::clrBarDkShadow, COLOR_3DDKSHADOW},
        {&CZavuGlobalData::clrBarLight, COLOR_3DLIGHT},
        {&CZavuGlobalData::clrBarText, COLOR_BTNTEXT},
        {&CZavuGlobalData::clrBarWindow, COLOR_WINDOW},
        {&CZavuGlobalData::clrWindow, COLOR_WINDOW},
        {&CZavuGlobalData::clrWindowText, COLOR_WINDOWTEXT},
        {&CZavuGlobalData::clrWindowFrame, COLOR_WINDOWFRAME},
        {&CZavuGlobalData::clrGrayedText, COLOR_GRAYTEXT},
        {&CZavuGlobalData::clrHilite, COLOR_HIGHLIGHT},
        {&CZavuGlobalData::clrTextHilite, COLOR_HIGHLIGHTTEXT},
        {&CZavuGlobalData::clrHotLight, COLOR_HOTLIGHT},
        {&CZavuGlobalData::clrActiveCaption, COLOR_ACTIVECAPTION},
        {&CZavuGlobalData::clrActiveCaptionGradient, COLOR_GRADIENTACTIVECAPTION},
        {&CZavuGlobalData::clrCaptionText, COLOR_CAPTIONTEXT},
        {&CZavuGlobalData::clrInactiveCaption, COLOR_INACTIVECAPTION},
        {&CZavuGlobalData::clrInactiveCaptionText, COLOR_INACTIVECAPTIONTEXT},
        {&CZavuGlobalData::clrInactiveBorder, COLOR_INACTIVEBORDER},
    };
    for (const auto& [field, index] : kColors) {
        this->*field = ::GetSysColor(index);
    }

    // Still readable, yet not to be taken for something typed.
    constexpr int kPromptPercent = 60;
    // Needs the two colours read by the loop. Black text on a white window gives 102 in each
    // channel.
    clrWindowTextLight = CZavuDrawManager::MixColors(clrWindowText, clrWindow, kPromptPercent);
    // Away from the ground, so that it stays readable.
    constexpr double kHotterLink = 0.25;
    // On a dark window the lightness of the link is multiplied by 1.25, on others by 0.75.
    clrHotLightAlt = CZavuDrawManager::IsDarkColor(clrWindow)
                         ? CZavuDrawManager::MakeColorLighter(clrHotLight, kHotterLink)
                         : CZavuDrawManager::MakeColorDarker(clrHotLight, kHotterLink);

    HIGHCONTRAST contrast{};
    // The system call fails unless the structure states its size.
    contrast.cbSize = sizeof contrast;
    const bool isHighContrast = ::SystemParametersInfo(SPI_GETHIGHCONTRAST, sizeof contrast, &contrast, 0) &&
                                (contrast.dwFlags & HCF_HIGHCONTRASTON) != 0;
    // The window colour decides which kind it is. With high contrast on exactly one of the two
    // flags is set, otherwise neither.
    bIsWhiteHighContrast = isHighContrast && !CZavuDrawManager::IsDarkColor(clrWindow);
    bIsBlackHighContrast = isHighContrast && !bIsWhiteHighContrast;
    nBitsPerPixel = CClientDC(nullptr).GetDeviceCaps(BITSPIXEL);

    // Comes last because the brushes and pens are made from the fields filled above.
    UpdateBrushesAndPens();
}

// Brushes and pens take the colours as they are at this moment; assigning to a colour field later
// does not recolour them.
void CZavuGlobalData::UpdateBrushesAndPens() {
    Renew(brBtnFace, clrBtnFace);
    Renew(brBarFace, clrBarFace);
    Renew(brWindow, clrWindow);
    Renew(brHilite, clrHilite);
    Renew(brBtnDkShadow, clrBtnDkShadow);
    Renew(brActiveCaption, clrActiveCaption);
    Renew(brInactiveCaption, clrInactiveCaption);
    RenewDithered(brLight, clrBtnFace, clrBtnHilite);
    // This brush belongs to the system and must not be deleted, which is why it is a bare handle
    // and not a CBrush.
    hbrBtnShadow = ::GetSysColorBrush(COLOR_BTNSHADOW);
    Renew(penHilite, clrHilite);
    Renew(penBarFace, clrBarFace);
    Renew(penBarShadow, clrBarShadow);
}

void CZavuGlobalData::UpdateSystemSettings() {
    // Lives until the method ends, so the fonts are remade, and pfnFontsChanged is called, within
    // the setting change.
    const CZavuScopedValue inChange(bInSettingChange, TRUE);
    // At 144 dots per inch this is 1.5.
    dblDPIScale = static_cast<double>(CClientDC(nullptr).GetDeviceCaps(LOGPIXELSX)) / kStandardDpi;
    // The origin can be negative, when a monitor stands to the left of the primary one or above
    // it.
    const CPoint origin(::GetSystemMetrics(SM_XVIRTUALSCREEN), ::GetSystemMetrics(SM_YVIRTUALSCREEN));
    rectVirtualScreen =
        CRect(origin, CSize(::GetSystemMetrics(SM_CXVIRTUALSCREEN), ::GetSystemMetrics(SM_CYVIRTUALSCREEN)));
    cxSmallIcon = ::GetSystemMetrics(SM_CXSMICON);
    cySmallIcon = ::GetSystemMetrics(SM_CYSMICON);
    sizeDrag = CSize(::GetSystemMetrics(SM_CXDRAG), ::GetSystemMetrics(SM_CYDRAG));
    bIsRemoteSession = ::GetSystemMetrics(SM_REMOTESESSION) != 0;
    ::SystemParametersInfo(SPI_GETMENUANIMATION, 0, &bMenuAnimation, 0);
    ::SystemParametersInfo(SPI_GETMENUFADE, 0, &bMenuFadeEffect, 0);
    ::SystemParametersInfo(SPI_GETKEYBOARDCUES, 0, &bSysKeyboardCues, 0);
    // Starts again from the system's setting, dropping what the library had switched on or off
    // meanwhile.
    bShowKeyboardCues = bSysKeyboardCues;
    // The edges are not asked for here. UpdateTaskbarAutoHideEdges fills in the bits but leaves
    // this flag to its caller.
    bAutoHideTaskbarEdgesKnown = FALSE;
    // Follows the reading of the scale and metrics, since TextMarginsOf is handed this object.
    UpdateFonts();
}

BOOL CZavuGlobalData::GetNonClientMetrics(NONCLIENTMETRICS& metrics) const {
    // The size tells the system which layout of the structure is meant; callers need not set it.
    metrics.cbSize = sizeof metrics;
    return ::SystemParametersInfo(SPI_GETNONCLIENTMETRICS, sizeof metrics, &metrics, 0);
}

void CZavuGlobalData::UpdateTaskbarAutoHideEdges() {
    constexpr std::pair<UINT, int> kBits[] = {{ABE_LEFT, 1}, {ABE_RIGHT, 2}, {ABE_TOP, 4}, {ABE_BOTTOM, 8}};
    // Starts from nothing, so that an edge whose bar has gone loses its bit.
    nAutoHideTaskbarEdges = 0;
    for (const auto& [edge, bit] : kBits) {
        APPBARDATA data{sizeof data, nullptr, 0, edge, {}, 0};
        // The answer is the window of the hidden bar at this edge, or null. Bars at the left and
        // the bottom give 1 + 8 = 9.
        nAutoHideTaskbarEdges |= ::SHAppBarMessage(ABM_GETAUTOHIDEBAR, &data) ? bit : 0;
    }
}

BOOL CZavuGlobalData::HasLayeredWindows() const {
    return ::AreLayeredWindowsAvailable();
}

BOOL CZavuGlobalData::SetLayeredAttrib(HWND window, COLORREF key, BYTE alpha, DWORD flags) {
    return HasLayeredWindows() && ::SetLayeredWindowAttributes(window, key, alpha, flags);
}

BOOL CZavuGlobalData::UpdateLayeredWindow(HWND window, HDC screen, POINT* position, SIZE* size, HDC source,
                                          POINT* sourcePoint, COLORREF key, BLENDFUNCTION* blend, DWORD flags) {
    // The leading colons are needed: without them the name would mean this method and not the
    // system's function.
    return HasLayeredWindows() &&
           ::UpdateLayeredWindow(window, screen, position, size, source, sourcePoint, key, blend, flags);
}

void CZavuGlobalData::UpdateFonts() {
    // Zeroed because the result of the query is not checked: should it fail, the fonts are made
    // from an empty description, for which GDI picks defaults.
    NONCLIENTMETRICS metrics{};
    GetNonClientMetrics(metrics);
    const LOGFONT regular = metrics.lfMenuFont;
    Remake(fontRegular, regular, regular.lfWeight);
    Remake(fontBold, regular, FW_BOLD);
    Remake(fontUnderline, regular, regular.lfWeight, true);
    // Angles count anticlockwise in tenths of a degree, so 900 is a quarter turn and the text
    // climbs.
    constexpr int kUpwards = 900;
    constexpr int kDownwards = 2700;
    Remake(fontVert, regular, regular.lfWeight, false, kDownwards);
    Remake(fontVertCaption, regular, regular.lfWeight, false, kUpwards);
    for (const auto& [font, percent] : {std::pair(&fontSmall, 80), {&fontMedium, 125}, {&fontLarge, 150}}) {
        LOGFONT resized = regular;
        // Heights may be negative, which means the height of the letters without leading; the sign
        // survives. A height of -12 becomes -9 at 80 percent, -15 at 125 and -18 at 150.
        resized.lfHeight = resized.lfHeight * percent / 100;
        Remake(*font, resized, resized.lfWeight);
    }
    Remake(fontTooltip, metrics.lfStatusFont, metrics.lfStatusFont.lfWeight);

    LOGFONT symbols{};
    symbols.lfCharSet = SYMBOL_CHARSET;
    symbols.lfHeight = -::GetSystemMetrics(SM_CYHSCROLL);
    // copy writes no terminating zero; it is there because the structure was zeroed and the last
    // place is left free.
    std::u16string_view(u"Marlett").copy(symbols.lfFaceName, LF_FACESIZE - 1);
    Remake(fontMarlett, symbols, FW_NORMAL);

    LOGFONT dialog{};
    ::GetObject(::GetStockObject(DEFAULT_GUI_FONT), sizeof dialog, &dialog);
    // These two follow the stock font of dialogs, not the menu font the others are made from.
    Remake(fontDefaultGUIBold, dialog, FW_BOLD);
    Remake(fontDefaultGUIUnderline, dialog, dialog.lfWeight, true);

    // Only possible once fontRegular is made. The margins come first, as the height and the width
    // below include them.
    const TEXTMETRIC text = MetricsOf(fontRegular);
    nTextMarginsHorz = TextMarginsOf(text.tmHeight, *this);
    nTextHeightHorz = text.tmHeight + nTextMarginsHorz;
    nTextWidthHorz = text.tmMaxCharWidth + nTextMarginsHorz;
    nTextHeightVert = LineHeightOf(fontVert, *this);
    nTextHeightLarge = LineHeightOf(fontLarge, *this);
    // Called last, when fonts and sizes fit together, and even if no font has changed its handle.
    if (pfnFontsChanged) {
        pfnFontsChanged();
    }
}

void CZavuGlobalData::Resume() {
    UpdateSysColors();
    UpdateSystemSettings();
    // Has to follow the updates: UpdateSysColors has just overwritten the bar colours a look may
    // have set.
    if (pfnReapplyLook) {
        pfnReapplyLook();
    }
}

HCURSOR CZavuGlobalData::GetHandCursor() {
    if (!m_hcurHand) {
        // A shared system cursor, so it is kept without ever being destroyed.
        m_hcurHand = ::LoadCursor(nullptr, IDC_HAND);
    }
    return m_hcurHand;
}

BOOL CZavuGlobalData::DrawParentBackground(CWnd* child, CDC* dc, const CRect* clip) {
    CWnd* parent = child ? child->GetParent() : nullptr;
    if (!parent) {
        return FALSE;
    }
    CRect area;
    if (clip) {
        area = *clip;
    } else {
        child->GetClientRect(&area);
    }
    // Finds where the first pixel of the child lies in the parent's coordinates.
    CPoint place(0, 0);
    child->MapWindowPoints(parent, &place, 1);

    // The parent paints in its own coordinates, as if it were asked for this area of itself.
    const int state = dc->SaveDC();
    // The clip is in the child's coordinates, so it has to be set before the origin moves.
    dc->IntersectClipRect(&area);
    CPoint corner(0, 0);
    // True if just one of the two windows is mirrored. The corner is then turned into device units
    // before the layout flips and back afterwards, so that it still names the same spot.
    if ((child->GetExStyle() ^ parent->GetExStyle()) & WS_EX_LAYOUTRTL) {
        // One of them counts its columns from the right: the child's first pixel lies before the edge that was mapped.
        dc->LPtoDP(&corner);
        dc->SetLayout(dc->GetLayout() ^ LAYOUT_RTL);
        dc->DPtoLP(&corner);
        --place.x;
    }
    // For a child at (10, 20) in its parent the origin moves by (-10, -20), and what the parent
    // draws at (10, 20) lands on the child's corner.
    dc->OffsetViewportOrg(corner.x - place.x, corner.y - place.y);
    const BOOL isPainted = parent->SendMessage(WM_ERASEBKGND, reinterpret_cast<WPARAM>(dc->m_hDC)) != 0;
    // Takes back the clip, the layout and the origin together.
    dc->RestoreDC(state);
    return isPainted;
}

CString CZavuGlobalData::RegisterWindowClass(LPCTSTR prefix) {
    // Puts an empty name under a new prefix; for a known one nothing is inserted and the stored
    // name is returned below.
    const auto [entry, isNew] = m_windowClasses.try_emplace(prefix);
    if (isNew) {
        WNDCLASS windowClass{};
        windowClass.style = CS_DBLCLKS;
        windowClass.lpfnWndProc = ::DefWindowProc;
        windowClass.hInstance = AfxGetInstanceHandle();
        windowClass.hCursor = ::LoadCursor(nullptr, IDC_ARROW);
        // The system accepts a colour index in place of a brush if 1 is added to it.
        windowClass.hbrBackground = reinterpret_cast<HBRUSH>(UINT_PTR{COLOR_BTNFACE + 1});
        // The format reads 32 bits for each %x, so handles are cut to that size.
        const auto numberOf = [](auto handle) { return static_cast<UINT>(reinterpret_cast<UINT_PTR>(handle)); };
        CString name;
        name.Format(u"%s:%x:%x:%x:%x", prefix, numberOf(windowClass.hInstance), windowClass.style,
                    numberOf(windowClass.hCursor), numberOf(windowClass.hbrBackground));
        windowClass.lpszClassName = name.GetString();
        if (!::RegisterClass(&windowClass)) {
            // Without this the empty entry would stay, and the next call would return its empty
            // name as if the class were registered.
            m_windowClasses.erase(entry);
            throw CResourceException();
        }
        entry->second = name;
    }
    return entry->second;
}

void CZavuGlobalData::NotifyWinEvent(DWORD event, HWND window, LONG objectId, LONG childId) {
    if (bEnableAccessibility) {
        ::NotifyWinEvent(event, window, objectId, childId);
    }
}
