/*
 * Paints a sketch on a page that can be zoomed and scrolled, and turns mouse and keyboard input
 * into selections, moves and resizes of its shapes. Shapes are kept in page units; ToPage and
 * ToClient convert between these and client pixels, both by way of Origin and Scale, so hit tests
 * and painting agree. A drag starts in OnLButtonDown, which notes where the selected shapes are,
 * goes on in OnMouseMove and ends in OnCaptureChanged. Handlers that change something finish with
 * Refresh, which repaints and tells the owner.
 */
#include "tools/gallery/exhibits/ribbon/Canvas.h"

#include <algorithm>
#include <cmath>

#include "platform/app/controls/ScrollBar.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/SavedDC.h"

namespace gallery {

namespace {

constexpr COLORREF kAccent = RGB(42, 123, 208);
constexpr int kMargin = 28;   ///< around the page
constexpr int kGripSize = 9;  ///< at the corner of a chosen shape

int Scaled(int length) {
    return GlobalData().ScaleRounded(length);
}

}  // namespace

BEGIN_MESSAGE_MAP(Canvas, CWnd)
ON_WM_SETFOCUS()
ON_WM_PAINT()
ON_WM_ERASEBKGND()
ON_WM_SIZE()
ON_WM_HSCROLL()
ON_WM_VSCROLL()
ON_WM_MOUSEWHEEL()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONUP()
ON_WM_CAPTURECHANGED()
ON_WM_SETCURSOR()
ON_WM_KEYDOWN()
ON_WM_CONTEXTMENU()
ON_WM_GETDLGCODE()
END_MESSAGE_MAP()

BOOL Canvas::Create(CWnd* parent, UINT id) {
    // Without CS_DBLCLKS Windows sends no double-click messages, and OnLButtonDblClk would never
    // run. The empty rectangle leaves the size to the parent.
    if (!CWnd::Create(AfxRegisterWndClass(CS_DBLCLKS, ::LoadCursor(nullptr, IDC_ARROW)), u"Drawing",
                      WS_CHILD | WS_VISIBLE | WS_TABSTOP, CRect(0, 0, 0, 0), parent, id)) {
        return FALSE;
    }
    // The page is the same for all readers.
    ModifyStyleEx(WS_EX_LAYOUTRTL, 0);
    return TRUE;
}

void Canvas::Refresh() {
    // Every refresh also ends a preview, so whoever wants one to stay must call ShowPreview again
    // afterwards.
    m_preview.reset();
    Invalidate(FALSE);
    m_onRefreshed();
}

void Canvas::ShowPreview(const Drawing* preview) {
    // A copy is kept, so the caller's drawing need not live on.
    m_preview = preview ? std::optional<Drawing>(*preview) : std::nullopt;
    Invalidate(FALSE);
}

// ---- places ----

double Canvas::Scale() const {
    // Pixels for one page unit: at a zoom of 150 and a DPI scale of 1.25 it is 1.875.
    return m_zoom / 100.0 * GlobalData().GetDPIScale();
}

int Canvas::RulerSize() const {
    return m_hasRulers ? Scaled(20) : 0;
}

CPoint Canvas::Origin() const {
    CRect client;
    GetClientRect(&client);
    // A page smaller than the room is centred, a larger one starts at the margin and is moved by
    // the scroll position. With a ruler of 20, a room of 1000 and a margin of 28, a page 800 wide
    // starts at 20 + 90 = 110; one 960 wide would have only 10 left, so it starts at 20 + 28 = 48,
    // less what is scrolled.
    const auto place = [&](int ruler, LONG room, LONG page, LONG scrolled) {
        const LONG whole = std::lround(page * Scale());
        return static_cast<int>(ruler + std::max((room - ruler - whole) / 2, LONG{Scaled(kMargin)}) - scrolled);
    };
    return {place(RulerSize(), client.Width(), Drawing::kPage.cx, m_scrolled.x),
            place(RulerSize(), client.Height(), Drawing::kPage.cy, m_scrolled.y)};
}

CPoint Canvas::ToPage(CPoint client) const {
    const CPoint origin = Origin();
    // Rounds down, not towards zero: at scale 2 a point one pixel left of the page gives -0.5 and
    // must become -1, as 0 would count as on the page.
    return {static_cast<int>(std::floor((client.x - origin.x) / Scale())),
            static_cast<int>(std::floor((client.y - origin.y) / Scale()))};
}

CRect Canvas::ToClient(const CRect& page) const {
    const CPoint origin = Origin();
    // Edges are rounded one by one in the same way as in Drawing::Draw, so that frames and grips
    // fit the painted shapes.
    const auto scaled = [&](LONG length) { return static_cast<int>(std::lround(length * Scale())); };
    return {origin.x + scaled(page.left), origin.y + scaled(page.top), origin.x + scaled(page.right),
            origin.y + scaled(page.bottom)};
}

int Canvas::Snapped(int length) const {
    // Shapes snap to half a grid step, to the nearest multiple of 10: 14 becomes 10 and 15 becomes
    // 20.
    constexpr int kStep = kGridStep / 2;
    return m_snaps ? (length + kStep / 2) / kStep * kStep : length;
}

CPoint Canvas::GetMiddle() const {
    CRect client;
    GetClientRect(&client);
    const CPoint middle = ToPage(client.CenterPoint());
    // The middle of the window can lie beside the page, in the margin, so the result is held to
    // the page.
    return {std::clamp<int>(middle.x, 0, Drawing::kPage.cx), std::clamp<int>(middle.y, 0, Drawing::kPage.cy)};
}

// ---- zoom and scrolling ----

void Canvas::SetZoom(int zoom) {
    // Must be read before m_zoom changes, as ToPage converts with the current zoom.
    const CPoint middle = GetMiddle();
    m_zoom = std::clamp(zoom, kLeastZoom, kMostZoom);
    // Showing or hiding a scroll bar changes the client area, so the bars are updated before it is
    // measured.
    UpdateScrollBars();
    // What was in the middle stays there.
    CRect client;
    GetClientRect(&client);
    const CPoint moved = ToClient({middle, middle}).TopLeft();
    // Origin subtracts m_scrolled, so adding the distance brings the point back: if it now lies at
    // 700 and the centre is at 500, the page scrolls 200 further. The second update then limits
    // the result to the valid range.
    m_scrolled += moved - client.CenterPoint();
    UpdateScrollBars();
    Refresh();
}

int Canvas::GetZoomThatFits() const {
    CRect client;
    GetClientRect(&client);
    const int taken = RulerSize() + 2 * Scaled(kMargin);
    const double dpi = GlobalData().GetDPIScale();
    const double zoom = std::min((client.Width() - taken) / (Drawing::kPage.cx * dpi),
                                 (client.Height() - taken) / (Drawing::kPage.cy * dpi));
    // The cast drops the fraction, so 87.9 gives 87 and the page still fits. In a tiny window the
    // room can be negative; then the least zoom is returned, although the page does not fit at it.
    return std::clamp(static_cast<int>(zoom * 100), kLeastZoom, kMostZoom);
}

void Canvas::UpdateScrollBars() {
    CRect client;
    GetClientRect(&client);
    const auto update = [&](int bar, LONG room, LONG page, LONG& scrolled) {
        const int whole = static_cast<int>(std::lround(page * Scale())) + 2 * Scaled(kMargin);
        // At least 1, even if the window is smaller than the ruler.
        const int shown = std::max<int>(room - RulerSize(), 1);
        // The caller's position is corrected in place, so changes to m_scrolled may overshoot as
        // long as this function runs next.
        scrolled = std::clamp<LONG>(scrolled, 0, std::max(whole - shown, 0));
        SCROLLINFO info{};
        info.cbSize = sizeof(info);
        info.fMask = SIF_ALL;
        // The range includes nMax, so Windows lets the bar go up to nMax - nPage + 1, which is
        // whole - shown, the same limit as above: 356 for a whole of 856 with 500 shown.
        info.nMax = whole - 1;
        info.nPage = static_cast<UINT>(shown);
        info.nPos = static_cast<int>(scrolled);
        SetScrollInfo(bar, &info);
    };
    update(SB_HORZ, client.Width(), Drawing::kPage.cx, m_scrolled.x);
    update(SB_VERT, client.Height(), Drawing::kPage.cy, m_scrolled.y);
}

void Canvas::Scroll(int bar, UINT code, UINT) {
    SCROLLINFO info{};
    info.cbSize = sizeof(info);
    info.fMask = SIF_ALL;
    GetScrollInfo(bar, &info);
    LONG& scrolled = bar == SB_HORZ ? m_scrolled.x : m_scrolled.y;
    const int line = Scaled(kGridStep);
    const int page = static_cast<int>(info.nPage);
    switch (code) {
        case SB_LINEUP:
            scrolled -= line;
            break;
        case SB_LINEDOWN:
            scrolled += line;
            break;
        case SB_PAGEUP:
            scrolled -= page;
            break;
        case SB_PAGEDOWN:
            scrolled += page;
            break;
        case SB_THUMBTRACK:
        case SB_THUMBPOSITION:
            // The position that comes with the message has only 16 bits; nTrackPos has the full
            // value, which is why that parameter is not used.
            scrolled = info.nTrackPos;
            break;
        default:
            // Other codes, such as SB_ENDSCROLL, move nothing and need no repainting.
            return;
    }
    UpdateScrollBars();
    Refresh();
}

void Canvas::OnSize(UINT, int, int) {
    UpdateScrollBars();
    Refresh();
}

BOOL Canvas::OnMouseWheel(UINT keys, short delta, CPoint) {
    if (keys & MK_CONTROL) {
        // Only the direction of the wheel counts, not how far it was turned: each message is one
        // step of 10 percent, or one line below.
        SetZoom(m_zoom + (delta > 0 ? 10 : -10));
    } else {
        Scroll(keys & MK_SHIFT ? SB_HORZ : SB_VERT, delta > 0 ? SB_LINEUP : SB_LINEDOWN, 0);
    }
    return TRUE;
}

// ---- painting ----

void Canvas::OnPaint() {
    CPaintDC paint(this);
    CRect client;
    GetClientRect(&client);
    CZavuMemDC buffer(paint, this);
    Paint(buffer.GetDC(), client);
}

void Canvas::Paint(CDC& dc, const CRect& client) {
    CZavuDrawManager draw(dc);
    const COLORREF ground = CZavuDrawManager::MixColors(GlobalData().clrBarFace, RGB(128, 140, 156), 70);
    // Has to cover the whole client area, as OnEraseBkgnd erases nothing.
    dc.FillSolidRect(client, ground);

    const CRect page = ToClient({{0, 0}, Drawing::kPage});
    draw.DrawShadow(page, Scaled(5), 100, 78, nullptr, nullptr, ground);
    (m_preview ? *m_preview : m_sketch.Get()).Draw(dc, page.TopLeft(), Scale());
    PaintGrid(dc, page);
    draw.DrawRect(page, CLR_NONE, CZavuDrawManager::ScaleColor(ground, -15));

    // Frames and grips come from the sketch even while a preview is painted in its place.
    for (const Shape& shape : m_sketch.Get().shapes) {
        if (shape.isSelected) {
            CRect frame = ToClient(shape.place);
            frame.InflateRect(Scaled(2), Scaled(2));
            draw.DrawRect(frame, CLR_NONE, kAccent);
            draw.DrawRect(GripOf(shape), RGB(255, 255, 255), kAccent);
        }
    }
    if (m_drag == Drag::Choose) {
        CRect frame(m_dragStart, m_dragEnd);
        frame.NormalizeRect();
        draw.DrawRect(ToClient(frame), CLR_NONE, kAccent);
    }
    // Painted last, so the rulers cover whatever has been scrolled beneath them. The square where
    // they meet is filled after both.
    if (m_hasRulers) {
        const int size = RulerSize();
        PaintRuler(dc, {size, 0, client.right, size}, false);
        PaintRuler(dc, {0, size, size, client.bottom}, true);
        dc.FillSolidRect(CRect(0, 0, size, size), GlobalData().clrBarFace);
    }
}

void Canvas::PaintGrid(CDC& dc, const CRect& page) {
    if (m_grid == Grid::None) {
        return;
    }
    constexpr COLORREF kLine = RGB(196, 208, 222);
    for (int x = kGridStep; x < Drawing::kPage.cx; x += kGridStep) {
        const int column = ToClient({x, 0, x, 0}).left;
        if (m_grid == Grid::Lines) {
            // A line runs down the whole page, so the inner loop, which sets a dot at each
            // crossing, is skipped; the lines across follow in the loop below.
            dc.FillSolidRect(column, page.top, 1, page.Height(), kLine);
            continue;
        }
        for (int y = kGridStep; y < Drawing::kPage.cy; y += kGridStep) {
            dc.FillSolidRect(column, ToClient({0, y, 0, y}).top, Scaled(1), Scaled(1), RGB(140, 156, 176));
        }
    }
    for (int y = kGridStep; m_grid == Grid::Lines && y < Drawing::kPage.cy; y += kGridStep) {
        dc.FillSolidRect(page.left, ToClient({0, y, 0, y}).top, page.Width(), 1, kLine);
    }
}

void Canvas::PaintRuler(CDC& dc, CRect ruler, bool isUpright) {
    const CZavuSavedDC saved(&dc);
    const COLORREF face = GlobalData().clrBarFace;
    const COLORREF ink = CZavuDrawManager::MixColors(face, GlobalData().clrBarText, 45);
    dc.FillSolidRect(ruler, face);
    // Marks and numbers are placed for the whole page, even for parts scrolled away, and would
    // otherwise be painted outside the ruler.
    dc.IntersectClipRect(ruler);
    dc.SelectObject(&GlobalData().fontSmall);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(ink);
    // Where the chosen shapes are.
    for (const Shape& shape : m_sketch.Get().shapes) {
        if (shape.isSelected) {
            // Only the extent along the ruler is kept; across it the band is narrowed to the part
            // from 14 to 20, next to the page.
            CRect part = ToClient(shape.place);
            (isUpright ? part.left : part.top) = Scaled(14);
            (isUpright ? part.right : part.bottom) = RulerSize();
            dc.FillSolidRect(part, CZavuDrawManager::MixColors(face, kAccent, 45));
        }
    }
    // At a zoom of 50, marks ten units apart would stand just 5 pixels apart before DPI scaling,
    // so a small zoom shows every fifth one only.
    const int step = m_zoom < 60 ? 50 : 10;
    const int length = isUpright ? Drawing::kPage.cy : Drawing::kPage.cx;
    for (int at = 0; at <= length; at += step) {
        const CPoint mark = ToClient({at, at, at, at}).TopLeft();
        // Hundreds cross the whole ruler and get a number, fifties and tens are short.
        const int tick = Scaled(at % 100 == 0 ? 20 : at % 50 == 0 ? 6 : 3);
        if (isUpright) {
            dc.FillSolidRect(RulerSize() - tick, mark.y, tick, 1, ink);
        } else {
            dc.FillSolidRect(mark.x, RulerSize() - tick, 1, tick, ink);
        }
        if (at % 100 == 0) {
            CString number;
            number.Format(u"%d", at);
            dc.TextOut(isUpright ? Scaled(2) : mark.x + Scaled(3), isUpright ? mark.y + Scaled(1) : 0, number);
        }
    }
}

// ---- the mouse ----

CRect Canvas::GripOf(const Shape& shape) const {
    CRect grip(ToClient(shape.place).BottomRight(), CSize(Scaled(kGripSize), Scaled(kGripSize)));
    // Moves the square back by a third of its size, so of 9 pixels 3 lie over the shape and 6
    // outside its corner.
    grip.OffsetRect(-grip.Width() / 3, -grip.Height() / 3);
    return grip;
}

Shape* Canvas::GripAt(CPoint client) {
    // Only selected shapes have a grip. Where grips overlap, the shape further back is returned;
    // that does not matter to the callers, which just ask whether there is one, as a drag sizes
    // all selected shapes.
    for (Shape* const shape : m_sketch.WithoutStep().Selected()) {
        if (GripOf(*shape).PtInRect(client)) {
            return shape;
        }
    }
    return nullptr;
}

void Canvas::OnSetFocus(CWnd* former) {
    CWnd::OnSetFocus(former);
    m_onKeyboard();
}

void Canvas::OnLButtonDown(UINT keys, CPoint point) {
    if (!windows::FocusByPress(*this, *this)) {
        return;
    }
    m_press.Begin(*this);
    Drawing& drawing = m_sketch.WithoutStep();
    m_dragStart = m_dragEnd = ToPage(point);
    // Grips are tested first because they lie partly outside their shape, where Drawing::At would
    // find another shape or nothing and the selection would be lost.
    if (GripAt(point)) {
        m_drag = Drag::Size;
    } else {
        Shape* const shape = drawing.At(m_dragStart);
        const bool adds = keys & (MK_CONTROL | MK_SHIFT);
        // A plain press on a shape that is already selected keeps the selection, so that several
        // shapes can be dragged together.
        if (!adds && (!shape || !shape->isSelected)) {
            drawing.Select(false);
        }
        if (shape) {
            // A plain press selects the shape; with Ctrl or Shift the press toggles it.
            shape->isSelected = !adds || !shape->isSelected;
        }
        m_drag = shape ? Drag::Move : Drag::Choose;
    }
    // OnMouseMove works from these places and the whole distance, not from the last position, so
    // that snapping and limits do not add up during a drag.
    m_started.clear();
    for (const Shape* const shape : drawing.Selected()) {
        m_started.push_back(shape->place);
    }
    m_sketch.EndStep();
    Refresh();
}

void Canvas::OnMouseMove(UINT, CPoint point) {
    const CPoint to = ToPage(point);
    // Moves within the same page unit are ignored, so a click without a drag never gets to Change.
    if (m_drag == Drag::None || to == m_dragEnd) {
        return;
    }
    m_dragEnd = to;
    const CSize distance = to - m_dragStart;
    if (m_drag == Drag::Choose) {
        CRect frame(m_dragStart, m_dragEnd);
        frame.NormalizeRect();
        for (Shape& shape : m_sketch.WithoutStep().shapes) {
            // Set anew for every shape on each move, so shapes are dropped again when the frame
            // shrinks. Touching the frame is enough; a frame without width or height chooses
            // nothing.
            shape.isSelected = CRect(0, 0, 0, 0).IntersectRect(frame, shape.place) != FALSE;
        }
    } else if (m_sketch.Get().CountSelected() == static_cast<int>(m_started.size())) {
        const bool moves = m_drag == Drag::Move;
        // Places and shapes are matched by their index, which is why the number of selected shapes
        // must still be the one noted at the press.
        std::size_t index = 0;
        for (Shape* const shape : m_sketch.Change(moves ? u"Move" : u"Resize", true).Selected()) {
            const CRect& start = m_started[index++];
            if (moves) {
                // The new position is snapped, not the distance: a shape at 312 dragged by 4 goes
                // to 316 and so to 320. The size stays as it was.
                shape->place =
                    CRect({Snapped(start.left + distance.cx), Snapped(start.top + distance.cy)}, start.Size());
            } else {
                shape->place.right = std::max(Snapped(start.right + distance.cx), start.left + Shape::kSmallest);
                shape->place.bottom = std::max(Snapped(start.bottom + distance.cy), start.top + Shape::kSmallest);
            }
            shape->KeepInBounds();
        }
    }
    Refresh();
}

void Canvas::OnLButtonUp(UINT, CPoint) {
    // End has to lead to OnCaptureChanged, the only place that clears m_drag; a capture lost to
    // another window ends the drag there, too.
    m_press.End();
}

void Canvas::OnCaptureChanged(CWnd*) {
    m_drag = Drag::None;
    m_sketch.EndStep();
    Refresh();
}

BOOL Canvas::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    CPoint point;
    ::GetCursorPos(&point);
    ScreenToClient(&point);
    if (hitCode != HTCLIENT) {
        return CWnd::OnSetCursor(window, hitCode, message);
    }
    // Asked in the same order as in OnLButtonDown, so the cursor tells what a press would do.
    const LPCTSTR cursor = GripAt(point)                              ? IDC_SIZENWSE
                           : m_sketch.WithoutStep().At(ToPage(point)) ? IDC_SIZEALL
                                                                      : IDC_ARROW;
    ::SetCursor(::LoadCursor(nullptr, cursor));
    return TRUE;
}

void Canvas::OnContextMenu(CWnd*, CPoint screen) {
    CPoint point = screen;
    // The menu was asked for with the keyboard, which gives no position: it opens at the first
    // selected shape or, without one, at the corner by the rulers.
    if (screen == CPoint(-1, -1)) {
        const std::vector<Shape*> selected = m_sketch.WithoutStep().Selected();
        point = selected.empty() ? CPoint(RulerSize(), RulerSize()) : ToClient(selected.front()->place).CenterPoint();
        screen = point;
        ClientToScreen(&screen);
    } else {
        ScreenToClient(&point);
        Drawing& drawing = m_sketch.WithoutStep();
        // A click on a selected shape keeps the selection for the menu; any other click selects
        // just the shape under the mouse, or nothing.
        if (Shape* const shape = drawing.At(ToPage(point)); !shape || !shape->isSelected) {
            drawing.Select(false);
            if (shape) {
                shape->isSelected = true;
            }
            Refresh();
        }
    }
    m_onContextMenu(screen);
}

// ---- the keyboard ----

void Canvas::OnKeyDown(UINT key, UINT repeats, UINT flags) {
    // Arrow keys add the step to the place without snapping it: from 312 a shape goes to 322, not
    // to 320.
    const int step = m_snaps ? kGridStep / 2 : 1;
    const CSize move = key == VK_LEFT    ? CSize(-step, 0)
                       : key == VK_RIGHT ? CSize(step, 0)
                       : key == VK_UP    ? CSize(0, -step)
                       : key == VK_DOWN  ? CSize(0, step)
                                         : CSize(0, 0);
    if (key == VK_TAB && !m_sketch.Get().shapes.empty()) {
        // On to the next shape, and around.
        std::vector<Shape>& shapes = m_sketch.WithoutStep().shapes;
        const auto chosen = std::ranges::find_if(shapes, &Shape::isSelected);
        // Starts from the first selected shape, in the order of painting. After the last shape, or
        // with none selected, the first one follows. Select changes only flags, so the iterator
        // stays valid.
        const auto next = chosen == shapes.end() || chosen + 1 == shapes.end() ? shapes.begin() : chosen + 1;
        m_sketch.WithoutStep().Select(false);
        next->isSelected = true;
    } else if (move != CSize(0, 0) && m_sketch.Get().CountSelected() > 0) {
        for (Shape* const shape : m_sketch.Change(u"Move", true).Selected()) {
            shape->place.OffsetRect(move.cx, move.cy);
            shape->KeepInBounds();
        }
    } else if (key == VK_ESCAPE) {
        m_sketch.WithoutStep().Select(false);
    } else {
        CWnd::OnKeyDown(key, repeats, flags);
        // Nothing has changed, so there is no refresh, and a preview stays.
        return;
    }
    Refresh();
}

}  // namespace gallery
