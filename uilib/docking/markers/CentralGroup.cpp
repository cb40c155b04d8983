/*
 * Paints the five markers of the central group into one window and tells where they lie on the
 * screen. CreateInGroup gives a marker no window, just an offset in the group's picture. DrawGroup
 * lays the markers over the background and hands the result to m_window, so a marker that changes
 * its state has the whole group painted again. Until Create has run, Show does nothing and
 * GetGroupRect is empty.
 */
#include "uilib/docking/markers/CentralGroup.h"

#include "uilib/docking/Places.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;
using Marker = CZavuSmartDockingMarker;

namespace {

/// What lies behind the markers, unless the program has a picture for that.
CZavuPixels MakeDiamond(const CZavuSmartDockingParams& params) {
    // Size and margin by style, before scaling. Entry 0 is a filler, as style 0 takes both from
    // the parameters.
    constexpr struct {
        int size;
        int margin;
    } kOfStyle[] = {{0, 0}, {88, 9}, {110, 5}, {114, 5}, {114, 5}};
    const int style = Marker::GetStyle();
    const double scale = GlobalData().bScaleByDPI ? GlobalData().dblDPIScale : 1;
    const CSize plain = style == 0 ? params.m_sizeGroup : CSize(kOfStyle[style].size, kOfStyle[style].size);
    const CSize size(static_cast<int>(plain.cx * scale), static_cast<int>(plain.cy * scale));
    const double margin = scale * (style == 0 ? params.m_nGroupMargin : kOfStyle[style].margin);

    COLORREF face = CLR_NONE;
    COLORREF border = CLR_NONE;
    CZavuVisualManager::GetInstance()->GetSmartDockingMarkerColors(face, border);
    // A colour set in the parameters wins over the white of styles above 2, and that wins over the
    // visual manager's.
    face = params.m_clrGroupBackground != CLR_NONE ? params.m_clrGroupBackground
           : style > 2                             ? RGB(255, 255, 255)
                                                   : face;
    border = params.m_clrGroupBorder != CLR_NONE ? params.m_clrGroupBorder : border;
    CZavuPixels picture(size);
    for (int y = 0; y < size.cy; ++y) {
        for (int x = 0; x < size.cx; ++x) {
            // Adding the distances from the middle along x and y makes the shape a diamond. Style
            // 1 at scale 1 has size 88 and margin 9: in row 44, pixel 8 gives 35 - 35.5 - 0.5 = -1
            // and stays clear, pixel 9 gives 0 and is border, pixel 10 gives 1 and is face.
            const double inside = std::min(size.cx, size.cy) / 2.0 - margin - std::abs(x + 0.5 - size.cx / 2.0) -
                                  std::abs(y + 0.5 - size.cy / 2.0);
            picture.At(x, y) =
                inside < 0 ? 0 : CZavuPixels::PixelOf(inside < scale ? border : face, Marker::IsAlphaMode() ? 0.75 : 1);
        }
    }
    return picture;
}

}  // namespace

// ---- one marker ----

void CZavuSDCentralGroupMarker::CreateInGroup(int kind, CZavuSDCentralGroup* group) {
    m_nKind = kind;
    m_pGroup = group;
    LoadImages(CZavuDockManager::smartDockingParams);
    // What the group leaves free beside a marker. A marker of 30 in a group of 88 leaves 58:
    // offset 0 at the left, 58 at the right, 29 in between.
    const CSize room = group->GetSize() - m_normal.GetSize();
    m_ptOffset = CPoint(kind == CentreLeft    ? 0
                        : kind == CentreRight ? room.cx
                                              : room.cx / 2,
                        kind == CentreTop      ? 0
                        : kind == CentreBottom ? room.cy
                                               : room.cy / 2);
}

void CZavuSDCentralGroupMarker::DrawInGroup(CZavuPixels& picture) const {
    const CZavuPixels own = m_bEnabled ? GetPicture() : CZavuPixels();
    const CRect area = CRect(m_ptOffset, own.GetSize()) & CRect(CPoint(), picture.GetSize());
    for (int y = area.top; y < area.bottom; ++y) {
        for (int x = area.left; x < area.right; ++x) {
            // A marker's pixel that covers less than half does not replace the background. It is
            // kept only where the picture is still blank, as outside the diamond.
            if (const DWORD pixel = own.At(x - m_ptOffset.x, y - m_ptOffset.y);
                CZavuPixels::CoverOf(pixel) >= 0.5 || !picture.At(x, y)) {
                picture.At(x, y) = pixel;
            }
        }
    }
}

void CZavuSDCentralGroupMarker::SetEnabled(BOOL enable, BOOL repaint) {
    if (std::exchange(m_bEnabled, enable != FALSE) != (enable != FALSE) && repaint) {
        m_pGroup->DrawGroup();
    }
}

void CZavuSDCentralGroupMarker::SetHighlight(BOOL on) {
    if (std::exchange(m_bHighlighted, on != FALSE) != (on != FALSE)) {
        m_pGroup->DrawGroup();
    }
}

// Unlike HitTest it does not ask whether the group is shown, so the manager can find a marker that
// is hidden for the moment.
bool CZavuSDCentralGroupMarker::IsPlacedAt(CPoint screen) const {
    return m_bEnabled && m_pGroup->GetWindow().FindPoint(screen) && Covers(CPoint(screen - m_ptOffset));
}

BOOL CZavuSDCentralGroupMarker::HitTest(CPoint screen) const {
    return IsShown(&m_pGroup->GetWindow()) && IsPlacedAt(screen);
}

CRect CZavuSDCentralGroupMarker::GetRect() const {
    return CRect(m_ptOffset, m_normal.GetSize()) + m_pGroup->GetGroupRect().TopLeft();
}

// ---- the group ----

IMPLEMENT_DYNCREATE(CZavuSDCentralGroup, CObject)

void CZavuSDCentralGroup::Create(CWnd* owner) {
    if (m_window.m_hWnd) {
        return;
    }
    const CZavuSmartDockingParams& params = CZavuDockManager::smartDockingParams;
    // The background comes first: GetSize reads it, and the markers work out their offsets from
    // that size.
    m_background = Marker::LoadPicture(params.m_nGroupImageId, false);
    if (m_background.IsEmpty()) {
        m_background = MakeDiamond(params);
    }
    for (int kind = Marker::CentreLeft; kind <= Marker::Centre; ++kind) {
        GetMarker(kind)->CreateInGroup(kind, this);
    }
    m_window.Create(owner, Marker::IsAlphaMode());
    DrawGroup();
}

void CZavuSDCentralGroup::Destroy() {
    if (m_window.m_hWnd) {
        m_window.DestroyWindow();
    }
}

void CZavuSDCentralGroup::DrawGroup() {
    // Starting again from the bare background removes a marker that has been disabled since.
    CZavuPixels picture = m_background;
    for (const auto& marker : m_markers) {
        marker.DrawInGroup(picture);
    }
    m_window.SetBitmap(picture);
}

void CZavuSDCentralGroup::Show(BOOL show) {
    if (m_window.m_hWnd) {
        m_window.ShowWindow(show ? SW_SHOWNA : SW_HIDE);
    }
}

BOOL CZavuSDCentralGroup::PlaceOver(const CRect& rect, int centre) {
    if (centre != -1) {
        EnableMarker(Marker::Centre, centre);
    }
    // Over a rectangle from (100, 100) to (500, 400) a group of 88 gets its corner at (300 - 44,
    // 250 - 44) = (256, 206).
    const CPoint corner = rect.CenterPoint() - CSize(GetSize().cx / 2, GetSize().cy / 2);
    return m_window.m_hWnd && corner != GetGroupRect().TopLeft() &&
           m_window.SetWindowPos(&CWnd::wndTopMost, corner.x, corner.y, 0, 0, SWP_NOSIZE | SWP_NOACTIVATE);
}

CZavuSDCentralGroupMarker* CZavuSDCentralGroup::GetMarker(int kind) {
    return kind >= Marker::CentreLeft && kind <= Marker::Centre ? &m_markers[kind - Marker::CentreLeft] : nullptr;
}

void CZavuSDCentralGroup::EnableMarker(int kind, BOOL enable, BOOL repaint) {
    if (CZavuSDCentralGroupMarker* const marker = GetMarker(kind)) {
        marker->SetEnabled(enable, repaint);
    }
}

CRect CZavuSDCentralGroup::GetGroupRect() const {
    return m_window.m_hWnd ? ScreenRectOf(&m_window) : CRect();
}
