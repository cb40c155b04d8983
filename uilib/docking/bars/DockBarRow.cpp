/*
 * Keeps the control bars of one dock bar row in order along the row, and keeps the row's offset,
 * thickness and visibility in step with them. Positions are reckoned as along and across, so the
 * same code serves horizontal and vertical rows. Bars enter through InsertControlBar and leave
 * through RemoveControlBar, and both may have the dock bar resize the row. Shifting, dragging,
 * expanding and fitting to a new client size go through Rearrange, which copies the counted bars
 * into a CZavuRowLayout, lets it compute, and then touches only the windows whose span has
 * changed.
 */
#include "uilib/docking/bars/DockBarRow.h"

#include "uilib/docking/Places.h"
#include "uilib/docking/bars/ControlBar.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/bars/RowLayout.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

IMPLEMENT_DYNAMIC(CZavuDockBarRow, CObject)

CZavuDockBarRow::CZavuDockBarRow(CZavuDockBar* dockBar, int offset, int thickness)
    : m_pDockBar(dockBar),
      m_dwAlignment(dockBar ? dockBar->GetCurrentAlignment() : 0),
      m_nOffset(offset),
      m_nThickness(thickness) {}

// The bars are not deleted with the row, so they must not keep a pointer to it. A bar that already
// belongs to another row points there and is left alone.
CZavuDockBarRow::~CZavuDockBarRow() {
    for (CZavuControlBar* bar : m_bars) {
        if (bar->pDockBarRow == this) {
            bar->pDockBarRow = nullptr;
        }
    }
}

// ---- what it is like ----

bool CZavuDockBarRow::Counts(const CZavuControlBar* bar) const {
    return m_bCountHiddenBars || bar->IsVisible();
}

// Answers a copy, so that a caller may reorder m_bars while it walks the result, as Rearrange
// does.
std::vector<CZavuControlBar*> CZavuDockBarRow::GetCountedBars() const {
    std::vector<CZavuControlBar*> counted;
    for (CZavuControlBar* bar : m_bars) {
        if (Counts(bar)) {
            counted.push_back(bar);
        }
    }
    return counted;
}

// While RepositionBars runs, m_comingLength holds the length that the dock bar is about to get. It
// takes precedence over the client size, which is still the former one.
int CZavuDockBarRow::GetLength() const {
    return m_pDockBar->m_comingLength.value_or(LengthOf(ClientRectOf(m_pDockBar).Size()));
}

CRect CZavuDockBarRow::WithSpan(CRect rect, int start, int length) const {
    return IsHorizontal() ? CRect(start, rect.top, start + length, rect.bottom)
                          : CRect(rect.left, start, rect.right, start + length);
}

void CZavuDockBarRow::GetClientRect(CRect& rect) const {
    rect = m_pDockBar ? CRect(CPoint(), PointAt(GetLength(), m_nThickness)) : CRect();
}

void CZavuDockBarRow::GetWindowRect(CRect& rect) const {
    GetClientRect(rect);
    if (m_pDockBar) {
        rect = ToScreen(m_pDockBar, rect + PointAt(0, m_nOffset));
    }
}

int CZavuDockBarRow::GetBarCount() const {
    return m_bars.CountIf([this](const CZavuControlBar* bar) { return Counts(bar); });
}

BOOL CZavuDockBarRow::IsExclusiveRow() const {
    return m_bars.FindIf([](const CZavuControlBar* bar) { return !bar->AllowsSiblingBars(); }) != nullptr;
}

// With a row of 300 and bars of 120 and 200 the answer is -20.
int CZavuDockBarRow::GetAvailableLength(BOOL useFixedRects) const {
    int free = GetLength();
    for (const CZavuControlBar* bar : GetCountedBars()) {
        free -= LengthOf((useFixedRects ? bar->rectVirtual : ScreenRectOf(bar)).Size());
    }
    return free;
}

void CZavuDockBarRow::GetAvailableSpaceRect(CRect& rect) const {
    GetWindowRect(rect);
    rect.DeflateRect(CSize(PointAt(GetLength() - GetAvailableLength(FALSE), 0)));
}

int CZavuDockBarRow::GetMaxBarThickness(BOOL visibleOnly) const {
    int thickness = 0;
    for (const CZavuControlBar* bar : m_bars) {
        if (!visibleOnly || Counts(bar)) {
            thickness = std::max(thickness, ThicknessOf(ScreenRectOf(bar).Size()));
        }
    }
    // The margin is added only to a real thickness, so a row with nothing to measure answers 0 and
    // not the bare margin.
    return thickness > 0 ? thickness + m_nMargin : 0;
}

CSize CZavuDockBarRow::CalcFixedLayout(BOOL stretch, BOOL horizontal) {
    if (!m_bVisible) {
        return CSize(PointAt(kUnlimitedLength, 0));
    }
    int length = 0;
    int thickness = 0;
    for (CZavuControlBar* bar : GetCountedBars()) {
        const CSize size = bar->CalcFixedLayout(stretch, horizontal);
        length += LengthOf(size);
        thickness = std::max(thickness, ThicknessOf(size));
    }
    // Lengths add up and the thickest bar decides: in a horizontal row, bars of 60 by 22 and 80 by
    // 26 with a margin of 2 give 140 by 28.
    return CSize(PointAt(length, thickness > 0 ? thickness + m_nMargin : 0));
}

// ---- its bars ----

void CZavuDockBarRow::AddControlBar(CZavuControlBar* bar, int, const RECT* rect, BOOL afterLast) {
    int along = 0;
    int across = m_nOffset;
    if (rect && !::IsRectEmpty(rect)) {
        // Only the place along the row comes from the rectangle; across, the bar goes to the row's
        // own offset.
        along = StartOf(ToClient(m_pDockBar, *rect));
    } else {
        across += m_bMarginFirst ? m_nMargin : 0;
        if (const CZavuControlBar* const last = afterLast ? m_bars.Reversed().GetHead() : nullptr) {
            const CRect place = RectInParent(last);
            const int end = StartOf(place) + LengthOf(place.Size());
            // A last bar that starts at 10 and is 90 long, with a gap of 2, puts the new one at
            // 102.
            along = end > 0 ? end + m_nBarGap : 0;
        }
    }
    bar->SetBarRect(CRect(PointAt(along, across), bar->CalcFixedLayout(FALSE, IsHorizontal())),
                    kPlaceOnly | SWP_FRAMECHANGED);
    InsertControlBar(bar);
    // InsertControlBar may have shifted the bar to resolve overlaps, so the place where it ended
    // up is recorded once more.
    bar->UpdateFixedRect();
}

void CZavuDockBarRow::MoveControlBar(CZavuControlBar* bar, int method) {
    int along = StartOf(RectInParent(bar));
    if (method == kDockByMouse) {
        CPoint cursor = CursorPosition();
        m_pDockBar->ScreenToClient(&cursor);
        // Keeps the grabbed point under the cursor: with the cursor at 200, a hot point of 12 and
        // a client area that begins 3 inside the window, the bar starts at 185.
        along = LengthOf(cursor - (bar->ptHot + ClientRectInWindow(bar).TopLeft()));
    }
    bar->SetBarRect(CRect(PointAt(along, m_nOffset), CSize()), kMoveOnly);
    InsertControlBar(bar);
    bar->UpdateFixedRect();
}

void CZavuDockBarRow::InsertControlBar(CZavuControlBar* bar) {
    // The calls below reach into the dock bar and the bars' windows; this reference keeps the row
    // alive until the method returns. The row must already be owned by a shared_ptr.
    const auto keep = shared_from_this();
    const CRect window = ScreenRectOf(bar);
    // In a mirrored dock bar the row begins at the right of the screen, so the right edge decides
    // the order.
    const int leadingEdge = IsMirrored(m_pDockBar) ? window.right : window.left;
    m_bars.InsertBefore(
        m_bars.FindIf([&](const CZavuControlBar* other) { return other->IsBarAfterPoint(leadingEdge, window.top); }),
        bar);
    bar->pDockBarRow = this;
    // Outside a restore, a new bar makes the whole row forget its own places. During a restore the
    // loop runs over an empty list, and only the new bar's place is recorded.
    for (CZavuControlBar* other : CZavuDockManager::bRestoringDockState ? BarList() : m_bars) {
        other->m_ownPlace.reset();
    }
    if (CZavuDockManager::bRestoringDockState) {
        bar->m_ownPlace = RectInParent(bar).TopLeft();
    }
    // The layouts that follow ask how far the bar may grow.
    bar->UpdateFixedRect();
    UpdateVisibleState(TRUE);
    // The row can only grow here: a thickness of 26, a bar of 30 and a margin of 2 make it 32,
    // while a thinner bar changes nothing.
    if (const int thickness = ThicknessOf(window.Size()); m_nThickness < thickness) {
        m_pDockBar->ResizeRow(this, thickness + m_nMargin, TRUE);
    }
    ShiftControlBars(bar);
}

BOOL CZavuDockBarRow::RemoveControlBar(CZavuControlBar* bar) {
    if (!m_bars.Contains(bar)) {
        return FALSE;
    }
    const auto keep = shared_from_this();
    bar->StretchControlBar(0xFFFF);
    m_bars.Remove(bar);
    bar->pDockBarRow = nullptr;
    // The dock bar gives up an empty row, so nothing after this may lay it out; the reference in
    // keep lets the method return from a living object.
    if (m_bars.IsEmpty()) {
        m_pDockBar->RemoveRow(this);
        return TRUE;
    }
    // The remaining bars first go back to their preferred places and lengths. Then the freed
    // length is handed out and overlaps are resolved, so the order of these two calls matters.
    SyncFixedRects(TRUE, bar);
    ExpandStretchedBars();
    UpdateVisibleState(FALSE);
    // Hidden bars are measured too, so the row stays thick enough for one that is shown again
    // later.
    if (const int thickness = GetMaxBarThickness(FALSE); thickness < m_nThickness) {
        m_pDockBar->ResizeRow(this, thickness, TRUE);
    }
    return TRUE;
}

BOOL CZavuDockBarRow::ReplaceControlBar(CZavuControlBar* former, CZavuControlBar* bar) {
    if (!m_bars.Contains(former)) {
        return FALSE;
    }
    // Inserting behind the former bar before removing it gives the new one exactly its position in
    // the order. No window is moved or laid out here.
    m_bars.InsertAfter(former, bar);
    m_bars.Remove(former);
    former->pDockBarRow = nullptr;
    bar->pDockBarRow = this;
    return TRUE;
}

// The search remembers the latest group start up to and including the bar, and the second walk
// collects from there. With A (first), B (last), C (first), D, asking for D gives C and D. Without
// a group start before the bar, or if the bar is not in this row, nothing is appended; without a
// last bar the group runs to the end of the row.
void CZavuDockBarRow::GetGroupBars(const CZavuControlBar* bar, BarList& group) const {
    const CZavuControlBar* first = nullptr;
    const bool isHere = m_bars.FindIf([&](const CZavuControlBar* other) {
        first = other->bFirstInGroup ? other : first;
        return other == bar;
    });
    bool isInGroup = false;
    for (CZavuControlBar* other : isHere ? m_bars : BarList()) {
        isInGroup = isInGroup || other == first;
        if (isInGroup) {
            group.AddTail(other);
            if (other->bLastInGroup) {
                return;
            }
        }
    }
}

// ---- showing ----

BOOL CZavuDockBarRow::ShowControlBar(CZavuControlBar* bar, BOOL show, BOOL delay) {
    if (!m_bars.Contains(bar)) {
        return FALSE;
    }
    const auto keep = shared_from_this();
    bar->ShowWindow(show ? SW_SHOW : SW_HIDE);
    // ShowWindow sends messages, and their handlers may have taken the bar out of the row, so
    // membership is checked again.
    if (!m_bars.Contains(bar)) {
        return FALSE;
    }
    UpdateVisibleState(delay);
    if (!show) {
        ExpandStretchedBars();
    } else if (!delay) {
        bar->RecalcLayout();
        ShiftControlBars(bar);
    }
    if (!delay) {
        const CRect client = ClientRectOf(m_pDockBar);
        // The rows are placed first, then the bars along this row, both against the same client
        // rectangle.
        m_pDockBar->RepositionRows(client);
        RepositionBars(client, -1, FALSE, 0);
        // The bar may have been the one that made the row thick.
        m_pDockBar->AdjustSiteLayout();
    }
    return TRUE;
}

// While the dock bar's parent is not shown, a bar with loaded state is judged by its recorded
// visibility and not by its window. One bar that counts as shown is enough to show the row.
void CZavuDockBarRow::UpdateVisibleState(BOOL delay) {
    const bool isFrameHidden = !IsShown(m_pDockBar->GetParent());
    const bool visible = m_bars.FindIf([isFrameHidden](const CZavuControlBar* bar) {
        return isFrameHidden && bar->IsStateLoaded() ? bar->GetRecentVisibleState() != FALSE : IsShown(bar);
    });
    if (visible != m_bVisible) {
        ShowDockBarRow(visible, delay);
    }
}

void CZavuDockBarRow::ShowDockBarRow(BOOL show, BOOL delay) {
    m_bVisible = show;
    m_pDockBar->ShowRow(this, show, !delay);
}

// ---- for the dock bar ----

int CZavuDockBarRow::ChangeThickness(int delta) {
    // The thickness changes before the bars adjust, so a bar that asks its row meets the new
    // value.
    m_nThickness += delta;
    for (CZavuControlBar* bar : m_bars) {
        bar->AdjustLayout();
    }
    return delta;
}

void CZavuDockBarRow::OffsetRow(int delta) {
    for (CZavuControlBar* bar : m_bars) {
        bar->MoveByAlignment(m_dwAlignment, delta);
    }
    m_nOffset += delta;
}

// Each counted bar becomes a span, and `change` works on the spans alone. Afterwards differences
// are carried over to the list order, then the length, then the start. `change` is not called when
// no bar counts or the row has no length, so a result that it sets needs a default.
template <class Change>
void CZavuDockBarRow::Rearrange(Change change, const CZavuControlBar* chosen, HDWP* batch) {
    const std::vector<CZavuControlBar*> bars = GetCountedBars();
    if (bars.empty() || GetLength() <= 0) {
        return;
    }
    std::vector<CZavuRowLayout::Span> spans;
    int chosenIndex = CZavuRowLayout::kNone;
    for (const CZavuControlBar* bar : bars) {
        const CRect place = RectInParent(bar);
        const int length = LengthOf(place.Size());
        const int index = static_cast<int>(spans.size());
        chosenIndex = bar == chosen ? index : chosenIndex;
        // The least and greatest lengths come from what the bar can still give up or gain: a
        // length of 100 with 30 to spare and 50 to grow gives 70 to 150. The preferred start and
        // length follow.
        spans.push_back({StartOf(place), length, length - bar->GetAvailableStretchSize(),
                         length + bar->GetAvailableExpandSize(), StartOf(bar->rectVirtual),
                         LengthOf(bar->rectVirtual.Size()), index});
    }
    CZavuRowLayout layout(spans, GetLength());
    change(layout, chosenIndex);

    const CZavuRowLayout::Span* previous = nullptr;
    for (const CZavuRowLayout::Span& span : layout.GetSpans()) {
        const auto index = static_cast<std::size_t>(span.bar);
        CZavuControlBar* const bar = bars[index];
        // A smaller index behind a larger one means that the layout has swapped them. For the
        // order 1, 0, bar 0 is taken out and put back behind bar 1, while hidden bars stay in the
        // list.
        if (previous && span.bar < previous->bar) {
            m_bars.Remove(bar);
            m_bars.InsertAfter(bars[static_cast<std::size_t>(previous->bar)], bar);
        }
        previous = &span;
        if (span.length != spans[index].length) {
            bar->StretchControlBar(span.length - spans[index].length);
        }
        if (span.start != spans[index].start) {
            // The rectangle is read again because stretching may have changed it. A batch handle
            // may be replaced with each deferred move, so the answer must be passed on to the next
            // one.
            const HDWP next =
                bar->SetBarRect(WithSpan(RectInParent(bar), span.start, 0), kMoveOnly, batch ? *batch : nullptr);
            if (batch) {
                *batch = next;
            }
        }
    }
}

void CZavuDockBarRow::RepositionBars(const CRect& client, int edge, BOOL grows, int amount) {
    CZavuControlBar* const first = m_bars.GetHead();
    if (!first || GetBarCount() == 0) {
        return;
    }
    // From here to the return, measurements of the row use the coming length instead of the
    // present window.
    const CZavuScopedValue coming(m_pDockBar->m_comingLength, LengthOf(client.Size()));
    if (IsExclusiveRow()) {
        first->MoveBarWindow(CRect(PointAt(0, m_nOffset), CSize(PointAt(GetLength(), m_nThickness))));
        first->Invalidate();
        return;
    }
    // Only an edge that moves along the row changes its length: left or right for a horizontal
    // row, top or bottom for a vertical one.
    const bool isAlongRow = edge != -1 && IsHorizontal() == (edge == WMSZ_LEFT || edge == WMSZ_RIGHT);
    Rearrange([&](CZavuRowLayout& layout, int) {
        if (layout.GetFreeLength() > 0) {
            layout.HandOutFreeLength();
        }
        layout.Resolve();
        if (grows && isAlongRow) {
            layout.DriftHome(std::abs(amount));
        }
    });
}

void CZavuDockBarRow::RelayoutBars() {
    ExpandStretchedBars();
}

// ---- moving bars along ----

void CZavuDockBarRow::ShiftControlBars(CZavuControlBar* bar) {
    Rearrange([](CZavuRowLayout& layout, int anchor) { layout.Resolve(anchor); }, bar);
}

void CZavuDockBarRow::ExpandStretchedBars() {
    Rearrange([](CZavuRowLayout& layout, int) {
        layout.HandOutFreeLength();
        layout.Resolve();
    });
}

BOOL CZavuDockBarRow::MoveBarBy(CZavuControlBar* bar, int dx, int dy, BOOL swapAllowed, HDWP& batch) {
    // Along a mirrored horizontal row, client coordinates run against the screen: a dx of 5
    // becomes a step of -5.
    const int step = LengthOf(CSize(IsMirrored(m_pDockBar) ? -dx : dx, dy));
    bool moved = false;
    Rearrange([&](CZavuRowLayout& layout,
                  int index) { moved = index != CZavuRowLayout::kNone && layout.Drag(index, step, swapAllowed); },
              bar, &batch);
    return moved;
}

void CZavuDockBarRow::SyncFixedRects(BOOL restore, CZavuControlBar* skipped) {
    for (CZavuControlBar* bar : GetCountedBars()) {
        if (bar == skipped) {
            continue;
        }
        if (restore) {
            // Start and length come from the preferred rectangle, while the place across the row
            // stays as it is.
            bar->MoveBarWindow(
                WithSpan(RectInParent(bar), StartOf(bar->rectVirtual), LengthOf(bar->rectVirtual.Size())));
        } else {
            bar->UpdateFixedRect();
        }
    }
}

void CZavuDockBarRow::KeepPlaces() {
    for (CZavuControlBar* bar : m_bars) {
        bar->m_ownPlace = RectInParent(bar).TopLeft();
    }
}

void CZavuDockBarRow::AlignBarToRow(CZavuControlBar* bar, int position) {
    bar->SetBarRect(WithSpan(RectInParent(bar), position, 0), kMoveOnly);
}

void CZavuDockBarRow::ArrangeBarsSideBySide(int start, int gap) {
    const bool overlapsDeeply = CZavuVisualManager::GetInstance()->GetAutoHideButtonOption();
    int position = start;
    bool isFirst = true;
    for (CZavuControlBar* bar : GetCountedBars()) {
        const CSize size = ScreenRectOf(bar).Size();
        if (!std::exchange(isFirst, false) && !bar->bFirstInGroup) {
            // Takes back the gap and one pixel more, so bars of a group overlap. With a gap of 4,
            // a bar at 0 that is 50 long leaves the position at 54, and the next in its group
            // starts at 49. The deep option pulls it back by half its thickness as well.
            position -= gap + 1 + (overlapsDeeply ? ThicknessOf(size) / 2 : 0);
        }
        AlignBarToRow(bar, position);
        bar->CalcDynamicLayout(LengthOf(size), IsHorizontal() ? 0 : 1);
        // The length is measured again, since CalcDynamicLayout may have changed it.
        position += LengthOf(ScreenRectOf(bar).Size()) + gap;
    }
}

void CZavuDockBarRow::RedrawBars() {
    for (CZavuControlBar* bar : m_bars) {
        bar->RedrawWindow(nullptr, nullptr, RDW_FRAME | RDW_INVALIDATE);
    }
}
