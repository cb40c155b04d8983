#include "uilib/docking/markers/SmartDockingMarker.h"

#include "platform/app/core/Handlers.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

namespace {

constexpr int kStyles = 4;
constexpr double kFaint = 0.75;

}  // namespace

// ---- the window ----

BEGIN_MESSAGE_MAP(CZavuMarkerBmpWnd, CWnd)
ON_WM_PAINT()
ON_WM_ERASEBKGND()
ON_WM_CLOSE()
END_MESSAGE_MAP()

BOOL CZavuMarkerBmpWnd::Create(CWnd* owner, bool translucent) {
    m_bTranslucent = translucent && GlobalData().HasLayeredWindows();
    return CreateEx(WS_EX_TOPMOST | WS_EX_NOACTIVATE | (m_bTranslucent ? WS_EX_LAYERED : 0),
                    GlobalData().RegisterWindowClass(u"ZAVUDockMarker"), u"", WS_POPUP, CRect(), owner, 0);
}

void CZavuMarkerBmpWnd::SetBitmap(const CZavuPixels& picture) {
    if (!m_hWnd || picture.IsEmpty()) {
        return;
    }
    CZavuPixels shown = picture;
    if (!m_bTranslucent) {
        shown.ChangePixels([](DWORD pixel) {
            return CZavuPixels::CoverOf(pixel) < 0.5 ? 0 : CZavuPixels::PixelOf(CZavuPixels::ColorOf(pixel));
        });
    }
    m_bitmap.DeleteObject();
    m_bitmap.Attach(shown.ToBitmap());
    CSize size = shown.GetSize();
    SetWindowPos(nullptr, 0, 0, size.cx, size.cy, kSizeOnly);
    if (!m_bTranslucent) {
        SetWindowRgn(CreateRegionFromImage(m_bitmap, CLR_NONE), FALSE);
        Invalidate();
        return;
    }
    CDC source;
    source.CreateCompatibleDC(nullptr);
    CBitmap* const former = source.SelectObject(&m_bitmap);
    CPoint corner;
    BLENDFUNCTION blend{AC_SRC_OVER, 0, 255, AC_SRC_ALPHA};
    GlobalData().UpdateLayeredWindow(m_hWnd, nullptr, nullptr, &size, source.m_hDC, &corner, 0, &blend, ULW_ALPHA);
    source.SelectObject(former);
}

bool CZavuMarkerBmpWnd::FindPoint(CPoint& screen) const {
    if (!m_hWnd) {
        return false;
    }
    screen -= ScreenRectOf(this).TopLeft();
    return true;
}

void CZavuMarkerBmpWnd::OnPaint() {
    CPaintDC dc(this);
    CDC source;
    if (!m_bTranslucent && m_bitmap.m_hObject && source.CreateCompatibleDC(&dc)) {
        CBitmap* const former = source.SelectObject(&m_bitmap);
        const CSize size = ClientRectOf(this).Size();
        dc.BitBlt(0, 0, size.cx, size.cy, &source, 0, 0, SRCCOPY);
        source.SelectObject(former);
    }
}

// ---- the marker ----

IMPLEMENT_DYNCREATE(CZavuSmartDockingMarker, CObject)

DWORD CZavuSmartDockingMarker::SideOf(int kind) {
    constexpr DWORD kSides[] = {CBRS_ALIGN_LEFT, CBRS_ALIGN_RIGHT, CBRS_ALIGN_TOP, CBRS_ALIGN_BOTTOM};
    return kind >= Left && kind < Centre ? kSides[kind % CentreLeft] : 0;
}

int CZavuSmartDockingMarker::GetStyle() {
    if (CZavuDockManager::smartDockingParams.m_imageIds[0] != 0) {
        return 0;
    }
    const int chosen = CZavuDockManager::nSmartDockingStyle;
    return std::clamp(chosen != 0 ? chosen : CZavuVisualManager::GetInstance()->GetSmartDockingTheme(), 1, kStyles);
}

bool CZavuSmartDockingMarker::IsAlphaMode() {
    return GetStyle() > 1 || CZavuDockManager::smartDockingParams.m_bAlphaMarkers;
}

CZavuPixels CZavuSmartDockingMarker::LoadPicture(UINT id, bool isBuiltIn) {
    CZavuToolBarImages images;
    if (id == 0 || !images.LoadFromResourceId(id, isBuiltIn ? ZavuModule() : nullptr)) {
        return {};
    }
    const CZavuSmartDockingParams& params = CZavuDockManager::smartDockingParams;
    images.SetSingleImage();
    images.SetTransparentColor(params.m_clrTransparent);
    if (!isBuiltIn && params.m_clrToneFrom != CLR_NONE && params.m_clrToneTo != CLR_NONE) {
        images.Recolor(params.m_clrToneFrom, params.m_clrToneTo);
    }
    const CZavuPixels picture = images.GetPicture(0);
    const CSize plain = images.GetImageSize();
    const CSize forScreen(GlobalData().Scale(plain.cx), GlobalData().Scale(plain.cy));
    return picture.GetSize().cx > forScreen.cx ? picture.Resampled(forScreen) : picture;
}

void CZavuSmartDockingMarker::LoadImages(const CZavuSmartDockingParams& params) {
    constexpr UINT kTops[kStyles] = {IDB_ZAVU_MARKER1_TOP, IDB_ZAVU_MARKER2_TOP, IDB_ZAVU_MARKER3_TOP,
                                     IDB_ZAVU_MARKER4_TOP};
    constexpr UINT kCentres[kStyles] = {IDB_ZAVU_MARKER1_CENTRE, IDB_ZAVU_MARKER2_CENTRE, IDB_ZAVU_MARKER3_CENTRE,
                                        IDB_ZAVU_MARKER4_CENTRE};
    const int index = m_nKind == Centre ? CentreLeft : m_nKind % CentreLeft;
    const int style = GetStyle();
    m_normal = LoadPicture(params.m_imageIds[index], false);
    m_light = LoadPicture(params.m_lightImageIds[index], false);
    if (m_normal.IsEmpty()) {
        // The library has one picture for the four sides.
        constexpr int kTurns[] = {3, 1, 0, 2, 0};
        const int drawing = std::max(style, 1) - 1;
        m_normal = LoadPicture(m_nKind == Centre ? kCentres[drawing] : kTops[drawing], true);
        for (int turn = 0; turn < kTurns[index]; ++turn) {
            m_normal = m_normal.Rotated(true);
        }
    }
    if (m_light.IsEmpty()) {
        // Highlighted, it takes on the colour of the place.
        m_light = m_normal;
        m_light.ChangeColors(
            [](COLORREF color) { return RGB(GetRValue(color) * 3 / 4, GetGValue(color) * 7 / 8, GetBValue(color)); });
    }
}

CZavuPixels CZavuSmartDockingMarker::GetPicture() const {
    CZavuPixels picture = m_bHighlighted ? m_light : m_normal;
    if (!m_bHighlighted && IsAlphaMode()) {
        picture.ChangePixels([](DWORD pixel) {
            return pixel ? CZavuPixels::PixelOf(CZavuPixels::ColorOf(pixel), CZavuPixels::CoverOf(pixel) * kFaint) : 0;
        });
    }
    return picture;
}

void CZavuSmartDockingMarker::Create(int kind, CWnd* owner) {
    m_nKind = kind;
    LoadImages(CZavuDockManager::smartDockingParams);
    m_window.Create(owner, IsAlphaMode());
    m_window.SetBitmap(GetPicture());
}

void CZavuSmartDockingMarker::Destroy() {
    if (m_window.m_hWnd) {
        m_window.DestroyWindow();
    }
}

void CZavuSmartDockingMarker::Show(BOOL show) {
    if (m_window.m_hWnd) {
        m_window.ShowWindow(show ? SW_SHOWNA : SW_HIDE);
    }
}

void CZavuSmartDockingMarker::PlaceAtEdge(const CRect& rect) {
    if (!m_window.m_hWnd) {
        return;
    }
    const DWORD side = SideOf(m_nKind);
    const CRect size(CPoint(), m_normal.GetSize());
    const CRect strip = StripAt(rect, side, ThicknessAt(size, side)) + Inwards(side, GlobalData().Scale(16));
    m_window.SetWindowPos(&CWnd::wndTopMost, strip.left + (strip.Width() - size.right) / 2,
                          strip.top + (strip.Height() - size.bottom) / 2, 0, 0, SWP_NOSIZE | SWP_NOACTIVATE);
}

void CZavuSmartDockingMarker::SetHighlight(BOOL on) {
    if (std::exchange(m_bHighlighted, on != FALSE) != (on != FALSE)) {
        m_window.SetBitmap(GetPicture());
    }
}

bool CZavuSmartDockingMarker::Covers(CPoint point) const {
    return CRect(CPoint(), m_normal.GetSize()).PtInRect(point) && m_normal.At(point.x, point.y) != 0;
}

bool CZavuSmartDockingMarker::IsPlacedAt(CPoint screen) const {
    return m_window.FindPoint(screen) && Covers(screen);
}

BOOL CZavuSmartDockingMarker::HitTest(CPoint screen) const {
    return IsShown(&m_window) && IsPlacedAt(screen);
}

CRect CZavuSmartDockingMarker::GetRect() const {
    return m_window.m_hWnd ? ScreenRectOf(&m_window) : CRect();
}
