// How a toolbar measures itself, breaks its buttons into rows, and gives each its place.

#include <algorithm>
#include <optional>

#include "platform/app/frames/MiniFrameWnd.h"
#include "uilib/docking/bars/ReBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/CustomizeButton.h"

namespace {

/// Between the edge and the first button of a row.
int RowIndent() {
    // CalcSize and Placer start rows here and compare their position with this value to see
    // whether a row is still empty, so they must use the same one.
    return GlobalData().Scale(1);
}

}  // namespace

// Select this before calling OnCalculateSize, as the width of a text depends on the font.
void CZavuToolBar::SelectBarFont(CDC& dc) {
    if (IsHorizontal()) {
        SelectDefaultFont(&dc);
    } else {
        dc.SelectObject(&GlobalData().fontVert);
    }
}

// With labels that are too tall this relies on nMaxBtnHeight, so CalcMaxButtonHeight must have run
// and its result been stored.
int CZavuToolBar::GetRowHeight() const {
    if (bTextLabelsTooTall) {
        return nMaxBtnHeight;
    }
    int height = GetButtonSize().cy;
    if (bMenuMode) {
        // A program may set sizes that don't follow the screen, while images do.
        height = sizeMenuButton.cy > 0
                     ? sizeMenuButton.cy
                     : std::max(GetMenuButtonSize().cy, GetMenuImageSize().cy + GlobalData().Scale(6));
    }
    // However small the buttons are set, a line of text still fits.
    return std::max(height, IsHorizontal() ? GlobalData().nTextHeightHorz : GlobalData().nTextHeightVert);
}

// WrapToolBar, CalcSize, Placer and FindDropIndexInRows all count rows with this gap; they must
// agree, or drops would land in the wrong row.
int CZavuToolBar::GetRowGap() {
    constexpr int kRowGap = 5;
    return GlobalData().Scale(kRowGap);
}

int CZavuToolBar::GetColumnWidth() const {
    return bMenuMode ? GetMenuButtonSize().cx : GetButtonSize().cx;
}

// Besides returning the height, this sets bTextLabelsTooTall, which GetRowHeight reads together
// with nMaxBtnHeight. Callers store the result there at once to keep the two in step.
int CZavuToolBar::CalcMaxButtonHeight() {
    // Reset first, so that a bar without labels, or a vertical one, doesn't keep an old TRUE.
    bTextLabelsTooTall = FALSE;
    if (!bTextLabels || !IsHorizontal()) {
        return 0;
    }
    CClientDC dc(this);
    SelectBarFont(dc);
    const CSize usual = GetButtonSize();
    int tallest = 0;
    for (const auto& button : buttons) {
        if (button->bTextBelow) {
            // The text must be there before measuring, since it adds to the height.
            if (button->strText.IsEmpty()) {
                OnSetDefaultButtonText(button.get());
            }
            tallest = std::max(tallest, button->OnCalculateSize(&dc, usual, TRUE).cy);
        }
    }
    // With buttons 22 high, a label that needs 36 makes the rows 36 high, while one that needs 20
    // leaves them as they are.
    bTextLabelsTooTall = tallest > usual.cy;
    return tallest;
}

// ---- measuring ----

CSize CZavuToolBar::CalcSize(BOOL vertical) {
    // Adds up the rows as the bWrap flags stand, so for a horizontal bar WrapToolBar must have set
    // them before. An empty bar is as large as one button.
    if (buttons.empty()) {
        return GetButtonSize();
    }
    CClientDC dc(this);
    SelectBarFont(dc);
    const int rowHeight = GetRowHeight();
    const CSize offered(GetColumnWidth(), bTextLabelsTooTall ? GetButtonSize().cy : rowHeight);
    // Starting from one column and one row keeps the bar from shrinking below that.
    CSize total(offered.cx, rowHeight);
    CPoint next = vertical ? CPoint(0, RowIndent()) : CPoint(RowIndent(), 0);
    for (const auto& button : buttons) {
        // A floating bar has no use for the chevron, so it takes no room.
        if (button.get() == pChevron && IsFloating()) {
            break;
        }
        CSize size = button->OnCalculateSize(&dc, offered, !vertical);
        if (bTextLabelsTooTall) {
            size.cy = nMaxBtnHeight;
        }
        if (vertical) {
            // In a column the heights add up and the widest button counts; bWrap has no meaning
            // here.
            next.y += size.cy;
            total = CSize(std::max(total.cx, size.cx), std::max(total.cy, next.y));
            continue;
        }
        if (button->IsSeparator() && (next.x == RowIndent() || button->bWrap)) {
            // A separator at either end of a row separates nothing, so it gets no room.
            size = CSize(0, 0);
        }
        next.x += size.cx;
        total = CSize(std::max(total.cx, next.x), std::max(total.cy, next.y + size.cy));
        if (button->bWrap) {
            // With rows of 22 and a gap of 5 the second row starts at 27, and two rows come to 49.
            next = CPoint(RowIndent(), next.y + rowHeight + GetRowGap());
        }
    }
    return total;
}

// Sets the breaks and returns the number of rows. bWrap marks the last button of a row, not the
// first of the next. A caller that passes a dc must have selected the bar's font in it.
int CZavuToolBar::WrapToolBar(int width, int height, CDC* dc, int columnWidth, int rowHeight) {
    // Holds a device context of our own until the return, if the caller gave none.
    std::optional<CClientDC> own;
    if (!dc) {
        dc = &own.emplace(this);
        SelectBarFont(*dc);
    }
    const CSize offered =
        columnWidth < 0 || rowHeight < 0 ? CSize(GetColumnWidth(), GetRowHeight()) : CSize(columnWidth, rowHeight);
    const BOOL horizontal = IsHorizontal();
    if (pChevron && horizontal && !IsFloating()) {
        // Room for the chevron is set aside beforehand, so that the buttons break early enough for
        // it.
        width -= pChevron->OnCalculateSize(dc, offered, TRUE).cx;
    }
    const int lowest = IsFloating() ? kUnlimitedLength : height;
    int rows = 1;
    CPoint next(0, 0);
    CZavuToolbarButton* previous = nullptr;
    for (const auto& button : buttons) {
        // Cleared for the skipped buttons too, or breaks from an earlier width would remain.
        button->bWrap = FALSE;
        if (button.get() == pChevron || !button->bVisible) {
            continue;
        }
        const CSize size = button->OnCalculateSize(dc, offered, horizontal);
        // A separator doesn't begin a row. With a width of 100 and buttons of 30, the fourth would
        // end at 120 and so wraps. If the height is 22, as high as the buttons, 22 < 22 fails and
        // they stay in one row.
        if (previous && !button->IsSeparator() && next.x + size.cx > width && next.y + size.cy < lowest) {
            previous->bWrap = TRUE;
            next = CPoint(0, next.y + size.cy + GetRowGap());
            ++rows;
        }
        previous = button.get();
        next.x += button->IsSeparator() && next.x == 0 ? 0 : size.cx;
    }
    return rows;
}

// Finds a width by trial. Each call of rowsAt rewrites the breaks of the whole bar, so the last
// call must be the one whose breaks are to stay.
void CZavuToolBar::SizeToolBar(int length, BOOL lengthIsHeight) {
    CClientDC dc(this);
    SelectBarFont(dc);
    const auto rowsAt = [&](int width) { return WrapToolBar(width, kUnlimitedLength, &dc); };
    if (lengthIsHeight) {
        // Tries a single row first. If that is already as high as the length, it stays; otherwise
        // the bar starts at its narrowest and widens by a button at a time until it is low enough.
        rowsAt(kUnlimitedLength);
        if (CalcSize(FALSE).cy < length) {
            const int step = std::max(1, GetButtonSize().cx);
            int width = 0;
            while (rowsAt(width) > 1 && CalcSize(FALSE).cy > length && width < kUnlimitedLength) {
                width += step;
            }
        }
    } else if (const int mostRows = rowsAt(0), rows = rowsAt(length); rows != mostRows && rows > 1) {
        // Looks for the narrowest width with the same number of rows, so that no empty strip stays
        // on the right. Width high gives that number and low doesn't: if 121 is the narrowest for
        // a length of 200, the search tries 100, 150, 125 and so on, and ends with low at 120 and
        // high at 121.
        int low = 0;
        int high = length;
        while (low + 1 < high) {
            const int middle = (low + high) / 2;
            (rowsAt(middle) == rows ? high : low) = middle;
        }
        // The last trial may have been one that was too narrow, so the breaks are set once more.
        rowsAt(high);
    }
}

// Taking the borders off an empty rectangle leaves negative extents: with 2 on each side the width
// is -4, which gives 4.
CSize CZavuToolBar::GetBordersSize(BOOL horizontal) const {
    CRect inside;
    CalcInsideRect(inside, horizontal);
    return {-inside.Width(), -inside.Height()};
}

void CZavuToolBar::WrapForMode(DWORD mode, int length) {
    const bool isDynamic = (GetBarStyle() & CBRS_SIZE_DYNAMIC) != 0;
    if (isDynamic && length != -1 && !(mode & (LM_MRUWIDTH | LM_HORZDOCK | LM_VERTDOCK))) {
        const bool isHeight = (mode & LM_LENGTHY) != 0;
        const CSize borders = GetBordersSize((mode & LM_HORZ) != 0);
        // The length asked for includes the borders, while SizeToolBar counts the buttons alone.
        SizeToolBar(length - (isHeight ? borders.cy : borders.cx), isHeight);
    } else {
        SizeToolBar(GetWrapWidth(mode));
    }
}

// An unlimited width gives one row, and 0 gives one button to a row, as a vertical bar needs. A
// bar of dynamic size returns to its remembered width when it floats or LM_MRUWIDTH asks for it.
int CZavuToolBar::GetWrapWidth(DWORD mode) const {
    if (GetBarStyle() & CBRS_SIZE_DYNAMIC) {
        if (mode & LM_MRUWIDTH) {
            return nMRUWidth;
        }
        if (mode & (LM_HORZDOCK | LM_VERTDOCK)) {
            return mode & LM_HORZDOCK ? kUnlimitedLength : 0;
        }
        if (IsFloating()) {
            return nMRUWidth;
        }
    }
    return mode & LM_HORZ ? kUnlimitedLength : 0;
}

// The steps build on one another: the label height decides the row height, the breaks need both,
// and CalcSize needs the breaks. The borders come last, as the earlier steps measure the buttons
// alone.
CSize CZavuToolBar::CalcLayout(DWORD mode, int length) {
    const bool horizontal = (mode & LM_HORZ) != 0;
    if (pChevron) {
        // The chevron is measured at its full size while the rows are broken. Whether it takes
        // room is settled below, before CalcSize counts it.
        pChevron->m_bTakesNoRoom = FALSE;
    }
    nMaxBtnHeight = CalcMaxButtonHeight();
    if (!(GetBarStyle() & CBRS_SIZE_FIXED)) {
        WrapForMode(mode, length);
    }
    if (pChevron) {
        pChevron->m_bTakesNoRoom = !pChevron->HasCustomizeCommand() && !pChevron->HasHiddenButtons();
    }
    CSize size = CalcSize(!horizontal);
    if ((mode & LM_COMMIT) && horizontal && IsFloating() && (GetBarStyle() & CBRS_SIZE_DYNAMIC)) {
        // Stored without the borders, as GetWrapWidth hands it straight to SizeToolBar. Sizes that
        // are merely tried out, without LM_COMMIT, don't replace it.
        nMRUWidth = size.cx;
    }
    size += GetBordersSize(horizontal);
    if (mode & LM_STRETCH) {
        LONG& stretched = horizontal ? size.cx : size.cy;
        stretched = std::max(stretched, kUnlimitedLength);
    }
    RebuildAccelerationKeys();
    return size;
}

CSize CZavuToolBar::CalcFixedLayout(BOOL stretch, BOOL horizontal) {
    return CalcLayout((stretch ? LM_STRETCH : 0) | (horizontal ? LM_HORZ : 0));
}

// Both the length and the result are those of the buttons, without the borders that CalcLayout
// adds. A mode other than 0 makes the length a height.
CSize CZavuToolBar::CalcDynamicLayout(int length, DWORD mode) {
    if (pChevron) {
        pChevron->m_bTakesNoRoom = FALSE;
    }
    nMaxBtnHeight = CalcMaxButtonHeight();
    SizeToolBar(length, mode != 0);
    const CSize size = CalcSize(!IsHorizontal());
    if (!GetParentDockBar()) {
        nMRUWidth = IsHorizontal() ? size.cx : size.cy;
    }
    return size;
}

// ---- placing ----

/// Walks along the bar once, and gives what does not fit to the chevron.
class CZavuToolBar::Placer {
public:
    explicit Placer(CZavuToolBar& bar)
        : m_bar(bar),
          m_dc(&bar),
          m_bHorizontal(bar.IsHorizontal()),
          m_offered(bar.GetColumnWidth(), bar.GetRowHeight()) {
        bar.SelectBarFont(m_dc);
        bar.GetClientRect(&m_client);
        // While a bar on a rebar is being customized, m_pChevron stays null, so nothing is moved
        // into the chevron.
        const bool isOnCustomizedRebar = bCustomizeMode && IsReBar(bar.GetParent());
        if (bar.pChevron && !bar.IsFloating() && !isOnCustomizedRebar) {
            m_pChevron = bar.pChevron;
            // Emptied before the walk, because Fits asks whether buttons have been hidden so far.
            m_pChevron->m_hiddenButtons.clear();
            // Measured as if it took room, whatever CalcLayout has decided, since this walk may
            // yet hide buttons.
            const CZavuScopedValue measured(m_pChevron->m_bTakesNoRoom, FALSE);
            const CSize across =
                m_bHorizontal ? CSize(m_offered.cx, m_client.Height()) : CSize(m_client.Width(), m_offered.cy);
            m_nChevronLength = Along(m_pChevron->OnCalculateSize(&m_dc, across, m_bHorizontal));
        }
    }

    void Run() {
        // The chevron is the last button and gets its place after the others, once it is known
        // whether it holds hidden ones.
        const int count = m_bar.GetCount() - (m_bar.pChevron ? 1 : 0);
        int firstOfRow = 0;
        for (int index = 0; index < count; ++index) {
            CZavuToolbarButton& button = *m_bar.GetButton(index);
            Place(button, index == count - 1);
            if (m_bHorizontal && (button.bWrap || index == count - 1)) {
                // Must come before the offset is reset, as the end of the row is read from it.
                CenterRow(firstOfRow, index);
                firstOfRow = index + 1;
                m_nOffset = RowIndent();
                m_nTop += m_offered.cy + GetRowGap();
            }
        }
        if (m_bar.pChevron) {
            PlaceChevron(*m_bar.pChevron);
        }
    }

private:
    int Along(CSize size) const { return m_bHorizontal ? size.cx : size.cy; }

    void Place(CZavuToolbarButton& button, bool isLast) {
        CSize size = button.OnCalculateSize(&m_dc, m_offered, m_bHorizontal);
        if (button.bTextBelow && m_bHorizontal) {
            size.cy = m_offered.cy;
        }
        // A separator is dropped at the start of a row and right behind another one.
        bool isShown = !button.IsSeparator() || (m_nOffset != RowIndent() && !m_bAfterSeparator);
        if (!isShown) {
            size = CSize(0, 0);
        }
        const CRect place(m_bHorizontal ? CPoint(m_nOffset, m_nTop) : CPoint(0, m_nOffset), size);
        // While customizing, nothing goes to the chevron, so that the buttons stay in the bar.
        if (m_pChevron && !bCustomizeMode && button.bVisible && !Fits(Along(size), isLast)) {
            isShown = false;
            m_pChevron->m_hiddenButtons.emplace_back(&button);
        } else {
            m_nOffset += Along(size);
        }
        // Hidden buttons don't count, so two separators with nothing shown between them become
        // one.
        if (isShown && button.bVisible) {
            m_bAfterSeparator = button.IsSeparator();
        }
        button.Show(isShown);
        button.SetRect(place);
    }

    bool Fits(int length, bool isLast) const {
        // The last button may use the chevron's room if nothing else needs it. In a length of 100
        // with a chevron of 12, a button that ends at 95 is too long in the middle (95 > 88) but
        // fits as the last one.
        const bool needsChevron = !isLast || m_pChevron->HasCustomizeCommand() || m_pChevron->HasHiddenButtons();
        return m_nOffset + length <= Along(m_client.Size()) - (needsChevron ? m_nChevronLength : 0);
    }

    void CenterRow(int first, int last) const {
        // The indent on the left is matched on the right before the rest is halved: a row that
        // ends at 81 of 101, with an indent of 1, moves by 9. A full row gives 0 or less and
        // stays.
        const int shift = (m_client.right - m_nOffset - RowIndent()) / 2;
        for (int index = first; index <= last && shift > 0 && m_bar.IsFloating() && m_bar.bTextLabels; ++index) {
            CZavuToolbarButton& button = *m_bar.GetButton(index);
            button.SetRect(button.rect + CSize(shift, 0));
        }
    }

    void PlaceChevron(CCustomizeButton& chevron) const {
        // Without m_pChevron, as on a floating bar, the chevron is hidden and gets an empty
        // rectangle.
        const bool isShown = m_pChevron && (chevron.HasCustomizeCommand() || chevron.HasHiddenButtons());
        CRect place = m_client;
        if (m_bHorizontal) {
            place.left = place.right - m_nChevronLength;
            --place.right;
        } else {
            --place.bottom;
            place.top = place.bottom - m_nChevronLength;
        }
        chevron.SetRect(isShown ? place : CRect());
        chevron.Show(isShown);
    }

    CZavuToolBar& m_bar;
    CClientDC m_dc;
    const BOOL m_bHorizontal;
    const CSize m_offered;
    CRect m_client;
    CCustomizeButton* m_pChevron = nullptr;  ///< only where it takes room
    int m_nChevronLength = 0;
    // Where the next button goes along the bar: from the left in a row, from the top in a column.
    int m_nOffset = RowIndent();
    int m_nTop = 0;
    bool m_bAfterSeparator = false;
};

// Places the buttons by the breaks and the window size as they are now, so both must be settled
// before. Without a window there is nothing to measure in.
void CZavuToolBar::AdjustLocations() {
    if (buttons.empty() || !m_hWnd) {
        return;
    }
    Placer(*this).Run();
    InvalidateTooltips();
    InvalidateButton(ButtonToIndex(pChevron));
}

void CZavuToolBar::RecalcLayout() {
    if (!m_hWnd) {
        return;
    }
    for (const auto& button : buttons) {
        // Comes before the measuring, because CalcMaxButtonHeight looks just at buttons with the
        // text below.
        button->bTextBelow = bTextLabels && IsHorizontal() && !button->IsSeparator() && button.get() != pChevron;
    }
    if (!IsReBar(GetParent())) {
        AdjustDockedSize();
    } else {
        // The rebar gives its bands their sizes.
        nMaxBtnHeight = CalcMaxButtonHeight();
        FitBandOfReBar(*this, CalcSize(FALSE) + GetBordersSize(TRUE), OnThisScreen(sizeDefaultButton).cx);
    }
    // The window has its new size by now, from which Placer decides what fits.
    AdjustLocations();
    RedrawAll();
}

void CZavuToolBar::AdjustSizeImmediate() {
    if (IsFloating()) {
        RecalcLayout();
    } else {
        AdjustSizeToLayout();
    }
}

// ---- the window moves ----

void CZavuToolBar::OnWindowPosChanged(WINDOWPOS* position) {
    const CSize former = std::exchange(sizeLastWindow, CSize(position->cx, position->cy));
    CZavuBaseToolBar::OnWindowPosChanged(position);
    // A mere move needs no redraw, except on a rebar.
    if (sizeLastWindow != former || IsReBar(GetParent())) {
        RedrawWindow(nullptr, nullptr, RDW_FRAME | RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);
    }
}

void CZavuToolBar::OnSize(UINT kind, int width, int height) {
    SetRoundedRgn();
    CZavuBaseToolBar::OnSize(kind, width, height);
    if (IsBeingCustomized() && !bMenuMode) {
        OnCancelMode();
    }
    // Lets a caller change the size without the buttons being placed at each step.
    if (!bNoLayoutOnSize) {
        AdjustLocations();
    }
    // The system menu belongs to the small frame around a floating bar. Deleting a command that is
    // already gone just fails, so this may run at each change of size.
    const auto* const frame = IsFloating() ? dynamic_cast<CMiniFrameWnd*>(GetParentFrame()) : nullptr;
    if (CMenu* const menu = frame ? frame->GetSystemMenu(FALSE) : nullptr) {
        for (const UINT command : {SC_RESTORE, SC_MINIMIZE, SC_MAXIMIZE}) {
            menu->DeleteMenu(command, MF_BYCOMMAND);
        }
        if (!CanBeClosed()) {
            menu->EnableMenuItem(SC_CLOSE, MF_BYCOMMAND | MF_GRAYED);
        }
    }
}

void CZavuToolBar::SetRoundedRgn() {
    // As round as the lines that the looks draw there, which are as thin at any scale.
    constexpr int kCorner = 4;
    CRect window;
    GetWindowRect(&window);
    if (bRoundShape && GetParentDockBar()) {
        // The region leaves out its right and bottom edges, hence the 1 added to both. Once set,
        // it belongs to the system and must not be deleted here.
        SetWindowRgn(::CreateRoundRectRgn(0, 0, window.Width() + 1, window.Height() + 1, kCorner, kCorner), FALSE);
    } else {
        // No region gives the window its full rectangle back, as when a rounded bar leaves its
        // dock.
        SetWindowRgn(nullptr, FALSE);
    }
}
