/*
 * Draws one of six colour surfaces as an owner-drawn button and lets the user choose on it by
 * mouse, arrow keys or screen reader. The colour is held both as a COLORREF and as hue, lightness
 * and saturation; StoreColor derives the second form from the first, SetHLS the first from the
 * second. Changes by the user pass through MoveMarker on the gradients and through SelectCellAt or
 * ChooseCell on the hexagons, and end in NotifyParent. SetColor, ApplyColor and SetHLS tell
 * nobody. The cells and the spectrum bitmap are made when first needed.
 */
#include "uilib/controls/pickers/colors/ColorPickerCtrl.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/controls/dialogs/Dialog.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/input/ReadingDirection.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/PenSelector.h"
#include "uilib/foundation/images/BitmapContext.h"
#include "uilib/foundation/images/Pixels.h"

IMPLEMENT_DYNAMIC(CZavuColorPickerCtrl, CButton)

BEGIN_MESSAGE_MAP(CZavuColorPickerCtrl, CButton)
ON_WM_SIZE()
ON_WM_SETFOCUS()
ON_WM_KILLFOCUS()
ON_WM_GETDLGCODE()
ON_WM_KEYDOWN()
ON_WM_LBUTTONDOWN()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONUP()
ON_WM_LBUTTONDBLCLK()
ON_WM_ERASEBKGND()
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
END_MESSAGE_MAP()

namespace {

// Lies outside 0 to 1, so it cannot clash with a real value; SetHLS compares with it exactly.
constexpr double kKeep = -1;
constexpr COLORREF kBlack = RGB(0, 0, 0);
constexpr COLORREF kWhite = RGB(255, 255, 255);

int Scaled(int pixels) {
    return GlobalData().Scale(pixels);
}

CString NameOf(COLORREF color) {
    CString name;
    name.Format(u"RGB (%d, %d, %d)", GetRValue(color), GetGValue(color), GetBValue(color));
    return name;
}

void DrawTriangle(CDC* dc, const POINT (&corners)[3], COLORREF line, COLORREF fill) {
    const CZavuPenSelector pen(*dc, line);
    CBrush brush(fill);
    CBrush* const former = dc->SelectObject(&brush);
    dc->Polygon(corners, 3);
    // The brush must be out of the device context before it is destroyed at the end of the
    // function.
    dc->SelectObject(former);
}

}  // namespace

// ---- settings ----

BOOL CZavuColorPickerCtrl::PreCreateWindow(CREATESTRUCT& create) {
    // Button types are numbers and not single bits, so the old one is cleared first: BS_GROUPBOX
    // (7) combined with BS_OWNERDRAW (0xB) would give 0xF.
    create.style = (create.style & ~static_cast<LONG>(BS_TYPEMASK)) | static_cast<LONG>(BS_OWNERDRAW);
    return CButton::PreCreateWindow(create);
}

void CZavuColorPickerCtrl::PreSubclassWindow() {
    // A control made from a dialog template and attached later does not pass through
    // PreCreateWindow, so the style is set here as well.
    ModifyStyle(BS_TYPEMASK, BS_OWNERDRAW);
    CButton::PreSubclassWindow();
}

void CZavuColorPickerCtrl::SetType(int type) {
    if (std::exchange(m_nType, type) != type) {
        // The cells belong to the former type; Cells() makes new ones when they are next asked
        // for.
        m_cells.clear();
    }
}

void CZavuColorPickerCtrl::SetPalette(CPalette* palette) {
    m_pPalette = palette;
    if (m_hWnd) {
        RedrawWindow();
    }
}

void CZavuColorPickerCtrl::SetLuminanceBarWidth(int width) {
    // A negative width becomes 0, so the -1 that stands for the usual width cannot be set from
    // outside.
    m_nLuminanceBarWidth = std::max(width, 0);
    if (m_hWnd) {
        Invalidate();
    }
}

void CZavuColorPickerCtrl::LinkHexagons(CZavuColorPickerCtrl& colors, CZavuColorPickerCtrl& greys) {
    colors.m_pNeighbour = &greys;
    greys.m_pNeighbour = &colors;
}

void CZavuColorPickerCtrl::OnSize(UINT, int, int) {
    Default();
    // The bitmap has one pixel for each pixel of the client area, so a new size needs a new one;
    // DrawSpectrum makes it.
    m_spectrum.DeleteObject();
    Invalidate();
}

// ---- the colour ----

void CZavuColorPickerCtrl::StoreColor(COLORREF color) {
    m_color = color;
    // RGBToHLS gives saturation before lightness, while HLSToRGB takes lightness first.
    CZavuDrawManager::RGBToHLS(color, &m_dblHue, &m_dblSaturation, &m_dblLightness);
}

void CZavuColorPickerCtrl::SetColor(COLORREF color) {
    StoreColor(color);
    if (m_hWnd) {
        Invalidate();
    }
}

void CZavuColorPickerCtrl::ApplyColor(COLORREF color) {
    StoreColor(color);
    if (m_hWnd) {
        RedrawWindow();
    }
}

void CZavuColorPickerCtrl::SetHLS(double hue, double lightness, double saturation, BOOL redraw) {
    m_dblHue = hue == kKeep ? m_dblHue : hue;
    m_dblLightness = lightness == kKeep ? m_dblLightness : lightness;
    m_dblSaturation = saturation == kKeep ? m_dblSaturation : saturation;
    // The colour follows from the three values and not the other way round. Hue and saturation
    // therefore outlast a lightness of 0 or 1, where the colour is plain black or white.
    m_color = CZavuDrawManager::HLSToRGB(m_dblHue, m_dblLightness, m_dblSaturation);
    if (redraw && m_hWnd) {
        RedrawWindow();
    }
}

void CZavuColorPickerCtrl::GetHLS(double* hue, double* lightness, double* saturation) const {
    *hue = m_dblHue;
    *lightness = m_dblLightness;
    *saturation = m_dblSaturation;
}

void CZavuColorPickerCtrl::NotifyParent(int code) const {
    // A local copy, because the picker may be gone when SendMessage returns; after that no member
    // may be touched. Callers, too, make this call their last step.
    const HWND window = m_hWnd;
    ::SendMessage(::GetParent(window), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(), code), reinterpret_cast<LPARAM>(window));
    ::UpdateWindow(window);
}

// ---- places ----

CRect CZavuColorPickerCtrl::Client() const {
    CRect client;
    GetClientRect(&client);
    return client;
}

const CZavuColorPickerCtrl::CellList& CZavuColorPickerCtrl::Cells() const {
    // Nothing is made while the client area is empty, so a later call tries again once there is
    // room.
    if (m_cells.empty() && HasCells() && !Client().IsRectEmpty()) {
        m_cells = m_nType == HEXAGON ? CZavuCellObj::CreateHexagon(Client()) : CZavuCellObj::CreateGreyCells(Client());
    }
    return m_cells;
}

int CZavuColorPickerCtrl::FirstCellOfColor() const {
    // Where two cells share the colour, the first counts. Cells() returns m_cells itself, so its
    // end() may be compared with here.
    const auto cell = std::ranges::find(Cells(), m_color, &CZavuCellObj::GetColor);
    return cell == m_cells.end() ? -1 : static_cast<int>(cell - m_cells.begin());
}

BOOL CZavuColorPickerCtrl::SelectCellAt(int x, int y) {
    const auto cell = std::ranges::find_if(Cells(), [=](const auto& each) { return each->HitTest(CPoint(x, y)); });
    if (cell != m_cells.end()) {
        // Only stores the colour; repainting is left to the caller.
        StoreColor((*cell)->GetColor());
    }
    return cell != m_cells.end();
}

/// The gradient; its bottom row belongs to it.
CRect CZavuColorPickerCtrl::LuminanceRange() const {
    CRect range = Client();
    // The cap leaves room for the triangle beside the bar: at a scale of 1, a client width of 24
    // allows 18 of the usual 20.
    range.right = std::min<int>(m_nLuminanceBarWidth < 0 ? Scaled(20) : m_nLuminanceBarWidth, range.right * 3 / 4);
    // The triangle reaches 4 up and down from its middle, so a margin of 5 keeps it whole at both
    // ends.
    range.DeflateRect(0, Scaled(5));
    return range;
}

// The bottom is 0 and the top 1: in a range from 5 to 105, y = 30 gives 75 / 100 = 0.75, which
// YFromLuminance turns back into 30. A range without height keeps the present lightness, as there
// is nothing to divide by.
double CZavuColorPickerCtrl::LuminanceFromY(int y) const {
    const CRect range = LuminanceRange();
    if (range.Height() <= 0) {
        return m_dblLightness;
    }
    return static_cast<double>(range.bottom - std::clamp<int>(y, range.top, range.bottom)) / range.Height();
}

int CZavuColorPickerCtrl::YFromLuminance(double lightness) const {
    const CRect range = LuminanceRange();
    return static_cast<int>((1 - lightness) * range.Height()) + range.top;
}

CPoint CZavuColorPickerCtrl::GetMarkerPos() const {
    const CRect client = Client();
    const auto x = static_cast<int>(client.Width() * m_dblHue);
    switch (m_nType) {
        case LUMINANCE_BAR:
            // At a scale of 1 this leaves two pixels free between the bar and the triangle, which
            // begins 4 to the left of this point.
            return {LuminanceRange().right + Scaled(6), YFromLuminance(m_dblLightness)};
        case SPECTRUM:
            return {x, static_cast<int>(client.Height() * (1 - m_dblSaturation))};
        case HUE_STRIP:
            return {x, client.CenterPoint().y};
        default:
            return {};
    }
}

CRect CZavuColorPickerCtrl::GetMarkerRect() const {
    if (m_nType == PREVIEW || HasCells()) {
        return {};
    }
    // One pixel in the middle plus the reach on both sides: 19 by 19 on the spectrum and 9 by 9 at
    // the bar, at a scale of 1. The hue strip uses its full height instead.
    const int reach = Scaled(m_nType == SPECTRUM ? 9 : 4);
    CRect rect(GetMarkerPos(), CSize(1, 1));
    rect.InflateRect(reach, reach);
    return m_nType == HUE_STRIP ? CRect(rect.left, 0, rect.right, Client().bottom) : rect;
}

// ---- mouse ----

void CZavuColorPickerCtrl::OnLButtonDown(UINT keys, CPoint point) {
    if (windows::FocusByPress(*this, *this)) {
        // Must come before OnMouseMove, which ignores moves without a press; that call then makes
        // the press itself choose a colour.
        m_press.Begin(*this);
        OnMouseMove(keys, point);
    }
}

void CZavuColorPickerCtrl::OnMouseMove(UINT keys, CPoint point) {
    const CRect client = Client();
    // The test for an empty area also guards the divisions by width and height below.
    if (!m_press || client.IsRectEmpty()) {
        return;
    }
    // The right and bottom edges are allowed, one beyond the last pixel, so that a drag can reach
    // the ends: at a width of 200, x = 200 gives a hue of 1.0, but x = 199 only 0.995.
    point = CPoint(std::clamp(point.x, client.left, client.right), std::clamp(point.y, client.top, client.bottom));
    const double hue = keys & MK_CONTROL ? kKeep : static_cast<double>(point.x) / client.Width();
    const double saturation = keys & MK_SHIFT ? kKeep : 1 - static_cast<double>(point.y) / client.Height();
    if (m_nType == LUMINANCE_BAR) {
        MoveMarker(kKeep, LuminanceFromY(point.y), kKeep);
    } else if (m_nType == SPECTRUM || m_nType == HUE_STRIP) {
        MoveMarker(hue, kKeep, m_nType == SPECTRUM ? saturation : kKeep);
    } else if (m_nType == PREVIEW || SelectCellAt(point.x, point.y)) {
        // The preview has nothing to choose, but a press on it is still reported. A place without
        // a hexagon leaves colour and parent alone.
        Invalidate();
        NotifyParent();
    }
}

void CZavuColorPickerCtrl::MoveMarker(double hue, double lightness, double saturation) {
    const auto invalidateMarker = [this] {
        CRect rect = GetMarkerRect();
        // The triangle of the strip is wider than its place.
        rect.InflateRect(m_nType == HUE_STRIP ? rect.Height() : 1, 1);
        InvalidateRect(&rect);
    };
    // The marker's place depends on the values, so the old place is marked for repainting before
    // SetHLS and the new one after it. The rest of the surface does not change.
    invalidateMarker();
    SetHLS(hue, lightness, saturation, FALSE);
    invalidateMarker();
    ::NotifyWinEvent(EVENT_OBJECT_VALUECHANGE, m_hWnd, OBJID_CLIENT, CHILDID_SELF);
    NotifyParent();
}

void CZavuColorPickerCtrl::OnLButtonUp(UINT, CPoint) {
    m_press.End();
}

void CZavuColorPickerCtrl::OnLButtonDblClk(UINT keys, CPoint point) {
    // Windows sends the second of two quick presses as a double click instead of a button press.
    // On these two types it counts as an ordinary press, so quick clicks are not lost.
    if (m_nType == PREVIEW || m_nType == LUMINANCE_BAR) {
        OnLButtonDown(keys, point);
    } else {
        NotifyParent(BN_DOUBLECLICKED);
    }
}

// ---- keyboard ----

void CZavuColorPickerCtrl::OnSetFocus(CWnd*) {
    // The marker and the selected cell look different with the focus.
    Invalidate();
    Default();
}

void CZavuColorPickerCtrl::OnKillFocus(CWnd*) {
    Invalidate();
    Default();
}

UINT CZavuColorPickerCtrl::OnGetDlgCode() {
    // Without this the dialog would use the arrow keys to go to another control.
    return DLGC_WANTARROWS;
}

void CZavuColorPickerCtrl::OnKeyDown(UINT key, UINT, UINT) {
    key = InReadingDirection(*this, key);
    if (key != VK_LEFT && key != VK_RIGHT && key != VK_UP && key != VK_DOWN) {
        Default();
    } else if (!HasCells()) {
        StepMarker(key);
    } else if (FirstCellOfColor() < 0) {
        // The step functions below use FirstCellOfColor() as an index unchecked, so a colour
        // without a cell must be dealt with first.
        ChooseNearestCell();
    } else {
        m_nType == HEXAGON ? StepInHexagon(key) : StepInGreys(key);
    }
}

void CZavuColorPickerCtrl::StepMarker(UINT key) {
    constexpr double kStep = 0.05;
    const bool isVertical = key == VK_UP || key == VK_DOWN;
    const auto step = [key](double value, bool applies) {
        return applies ? std::clamp(value + (key == VK_UP || key == VK_RIGHT ? kStep : -kStep), 0.0, 1.0) : value;
    };
    // Each key moves only the value that its direction stands for on this type; on a preview none
    // applies.
    const double hue = step(m_dblHue, !isVertical && (m_nType == SPECTRUM || m_nType == HUE_STRIP));
    const double lightness = step(m_dblLightness, isVertical && m_nType == LUMINANCE_BAR);
    const double saturation = step(m_dblSaturation, isVertical && m_nType == SPECTRUM);
    // At the end of the range nothing is reported: 0.98 goes to 1.0, and the next press changes
    // nothing.
    if (hue != m_dblHue || lightness != m_dblLightness || saturation != m_dblSaturation) {
        MoveMarker(hue, lightness, saturation);
    }
}

void CZavuColorPickerCtrl::StepInHexagon(UINT key) {
    const CZavuCellObj& current = *m_cells[static_cast<std::size_t>(FirstCellOfColor())];
    const int size = key == VK_RIGHT || key == VK_DOWN ? current.GetSize() : -current.GetSize();
    // Rows of hexagons are shifted by half a cell, so a step up or down also goes half a cell
    // sideways. From a centre at (50, 50) with size 12, Down aims at (56, 62) and Up at (44, 38),
    // so that the one undoes the other.
    const CPoint target =
        current.GetCenter() + (key == VK_UP || key == VK_DOWN ? CSize(size / 2, size) : CSize(size, 0));
    const auto cell = std::ranges::find_if(m_cells, [target](const auto& each) { return each->HitTest(target); });
    if (cell != m_cells.end()) {
        ChooseCell(**cell);
    } else if (key == VK_DOWN) {
        // Only Down leaves the hexagons; at the other edges the key has no effect.
        CrossToNeighbour(0);
    }
}

void CZavuColorPickerCtrl::StepInGreys(UINT key) {
    // The greys are walked through as one row, whichever way they are laid out: Left and Up go
    // back, Right and Down go on.
    const int target = FirstCellOfColor() + (key == VK_RIGHT || key == VK_DOWN ? 1 : -1);
    if (target < 0) {
        // The first one there is white too.
        CrossToNeighbour(1);
    } else {
        // Past the last grey FocusItem finds the index out of range and does nothing.
        FocusItem(target);
    }
}

void CZavuColorPickerCtrl::CrossToNeighbour(std::size_t cell) {
    auto* const neighbour = dynamic_cast<CZavuColorPickerCtrl*>(m_pNeighbour.Get());
    // Without a link the cast gives null and the key has no effect. Calling Cells() here also
    // makes the neighbour's list, if need be, before m_cells is indexed.
    if (neighbour && cell < neighbour->Cells().size()) {
        neighbour->SetFocus();
        // It is this picker that takes the colour and tells the parent. The neighbour shows it
        // once the parent passes it on, as CZavuColorPage1::Choose does.
        ChooseCell(*neighbour->m_cells[cell]);
    }
}

/// For a colour that is that of no cell: the first key has no place to start from.
void CZavuColorPickerCtrl::ChooseNearestCell() {
    const auto distance = [this](const auto& cell) {
        const COLORREF color = cell->GetColor();
        const int red = GetRValue(color) - GetRValue(m_color);
        const int green = GetGValue(color) - GetGValue(m_color);
        const int blue = GetBValue(color) - GetBValue(m_color);
        // The square of the distance is enough for comparing, and at most 3 * 255 * 255 = 195075.
        // Of equally near cells the first wins.
        return red * red + green * green + blue * blue;
    };
    if (const auto cell = std::ranges::min_element(Cells(), {}, distance); cell != m_cells.end()) {
        ChooseCell(**cell);
    }
}

void CZavuColorPickerCtrl::ChooseCell(const CZavuCellObj& cell) {
    // Comes before the focus event, whose FirstCellOfColor() looks for the new colour. Child ids
    // start at 1, since 0 is the control itself, so cell 0 is reported as 1.
    ApplyColor(cell.GetColor());
    if (GetFocus() == this) {
        ::NotifyWinEvent(EVENT_OBJECT_FOCUS, m_hWnd, OBJID_CLIENT, FirstCellOfColor() + 1);
    }
    NotifyParent();
}

// ---- screen readers ----

LRESULT CZavuColorPickerCtrl::OnGetObject(WPARAM, LPARAM object) {
    return object == OBJID_CLIENT ? AnswerWithItems(m_hWnd) : Default();
}

LONG CZavuColorPickerCtrl::SelfRole() const {
    return HasCells() ? ROLE_SYSTEM_LIST : m_nType == PREVIEW ? ROLE_SYSTEM_GRAPHIC : ROLE_SYSTEM_SLIDER;
}

controls::AccessibleItem CZavuColorPickerCtrl::DescribeItem(int item) {
    if (item == kSelf) {
        return {.value = NameOf(m_color)};
    }
    const CZavuCellObj& cell = *Cells()[static_cast<std::size_t>(item)];
    // A square round the centre: size 12 at (50, 50) gives 44 to 56 both ways.
    CRect place(cell.GetCenter(), CSize());
    place.InflateRect(cell.GetSize() / 2, cell.GetSize() / 2);
    return {.state = STATE_SYSTEM_SELECTABLE | (cell.GetColor() == m_color ? STATE_SYSTEM_SELECTED : 0),
            .name = NameOf(cell.GetColor()),
            .action = u"Select",
            .place = place};
}

void CZavuColorPickerCtrl::FocusItem(int item) {
    // ItemCount() goes through Cells(), so the list exists before m_cells is indexed.
    if (item >= 0 && item < ItemCount()) {
        ChooseCell(*m_cells[static_cast<std::size_t>(item)]);
    }
}

// ---- picture ----

void CZavuColorPickerCtrl::DrawItem(LPDRAWITEMSTRUCT item) {
    CZavuMemDC buffer(*CDC::FromHandle(item->hDC), this);
    CDC& dc = buffer.GetDC();
    const CRect client = Client();
    // These two fill the whole client area and need no background from the parent. The marker goes
    // over the gradient, and the frame comes last so that a marker at the edge does not cut into
    // it.
    if (m_nType == SPECTRUM || m_nType == HUE_STRIP) {
        DrawSpectrum(dc, client.Size());
        DrawMarker(&dc, GetMarkerRect());
        dc.Draw3dRect(&client, GlobalData().clrBtnDkShadow, GlobalData().clrBtnHilite);
        return;
    }
    GlobalData().DrawParentBackground(this, &dc, nullptr);
    if (m_nType == PREVIEW) {
        DrawPreview(dc, client);
    } else if (m_nType == LUMINANCE_BAR) {
        DrawLuminanceBar(dc);
        DrawMarker(&dc, GetMarkerRect());
    } else {
        DrawCells(dc);
    }
}

void CZavuColorPickerCtrl::DrawPreview(CDC& dc, const CRect& client) const {
    // With an odd height one row stays unfilled: of 25 rows, each half takes 12. The frame drawn
    // last covers that bottom row.
    const int half = client.Height() / 2;
    dc.FillSolidRect(0, 0, client.Width(), half, m_color);
    dc.FillSolidRect(0, half, client.Width(), half, m_clrInitial);
    dc.Draw3dRect(&client, GlobalData().clrBtnDkShadow, GlobalData().clrBtnDkShadow);
}

void CZavuColorPickerCtrl::DrawLuminanceBar(CDC& dc) const {
    const CRect range = LuminanceRange();
    // Includes range.bottom, the row where LuminanceFromY gives 0; the top row gives 1, so the bar
    // runs all the way from black to white.
    for (int y = range.top; y <= range.bottom; ++y) {
        dc.FillSolidRect(0, y, range.right, 1,
                         CZavuDrawManager::HLSToRGB(m_dblHue, LuminanceFromY(y), m_dblSaturation));
    }
}

void CZavuColorPickerCtrl::DrawSpectrum(CDC& dc, CSize size) {
    // Converting each pixel is slow, so the picture is kept between paintings. Its lightness is
    // fixed at 0.5, so a new colour does not call for a new bitmap.
    if (!m_spectrum.m_hObject) {
        // Bitmaps are not turned round in a mirrored window, unlike the places in it.
        const bool isMirrored = IsMirrored();
        CZavuPixels pixels(size);
        // Here y counts saturation upwards while the row number falls: at a height of 200, y = 0
        // is grey and goes to row 199, y = 199 has 0.995 and goes to row 0.
        for (int y = 0; y < size.cy; ++y) {
            for (int x = 0; x < size.cx; ++x) {
                pixels.At(isMirrored ? size.cx - 1 - x : x, size.cy - 1 - y) =
                    CZavuPixels::PixelOf(CZavuDrawManager::HLSToRGB(static_cast<double>(x) / size.cx, 0.5,
                                                                    static_cast<double>(y) / size.cy));
            }
        }
        m_spectrum.Attach(pixels.ToBitmap());
    }
    CZavuBitmapContext source(m_spectrum);
    dc.BitBlt(0, 0, size.cx, size.cy, &source, 0, 0, SRCCOPY);
}

void CZavuColorPickerCtrl::DrawCells(CDC& dc) const {
    const CZavuCellObj* selected = nullptr;
    for (const auto& cell : Cells()) {
        cell->Draw(&dc);
        selected = cell->GetColor() == m_color ? cell.get() : selected;
    }
    // Drawn after the loop, so that cells next to it do not paint over the selection.
    if (selected) {
        selected->DrawSelection(&dc, GetFocus() == this);
    }
}

void CZavuColorPickerCtrl::DrawMarker(CDC* dc, const CRect& rect) {
    const bool isFocused = GetFocus() == this;
    const COLORREF color = isFocused ? kBlack : kWhite;
    const int half = rect.Width() / 2;
    if (m_nType == SPECTRUM) {
        const int length = Scaled(5);
        const int width = Scaled(3);
        // Centres the strokes of an open cross. At a scale of 1 the side is 19, half 9 and inset
        // 8, so a stroke covers 8 to 10; two strokes of 5 leave 9 pixels free in the middle, where
        // the chosen colour stays visible.
        const int inset = half - width / 2;
        dc->FillSolidRect(rect.left + inset, rect.top, width, length, color);
        dc->FillSolidRect(rect.left + inset, rect.bottom - length, width, length, color);
        dc->FillSolidRect(rect.left, rect.top + inset, length, width, color);
        dc->FillSolidRect(rect.right - length, rect.top + inset, length, width, color);
    } else if (m_nType == HUE_STRIP) {
        const int top = rect.top + rect.Height() / 3;
        const int bottom = rect.bottom - rect.Height() / 3;
        const int middle = rect.CenterPoint().x;
        // The triangle takes the middle third and points down with sides at 45 degrees: at a
        // height of 30 it goes from 10 to 21 and reaches 11 to either side.
        const int reach = bottom - top + 1;
        DrawTriangle(dc, {{middle - reach, top}, {middle + reach, top}, {middle, bottom + 1}}, kBlack, color);
    } else if (m_nType == LUMINANCE_BAR) {
        // The tip points left, at the bar. Right and bottom lie just outside the rectangle, hence
        // the - 1: with a side of 9 the corners are (0, 4), (8, 0) and (8, 8), seen from its top
        // left.
        DrawTriangle(dc, {{rect.left, rect.top + half}, {rect.right - 1, rect.top}, {rect.right - 1, rect.bottom - 1}},
                     GlobalData().clrBtnText, isFocused ? GlobalData().clrBtnText : GlobalData().clrBtnShadow);
    }
}
