/*
 * Decides which rows a grid hides, and runs the controls that set this. IsRowFiltered joins three
 * sources: the bar's texts in m_Texts, the value lists in m_pFilter and the owner's callback. A
 * box in the bar reports typing to ApplyColumnFilter, which stores the text and has the grid laid
 * out again; a header button leads to ShowFilterPopup, whose popup edits a record of m_pFilter in
 * place. Texts, records, boxes and m_nFocusColumn all go by column index, so an insertion must
 * shift them together in ShiftFilterColumns.
 */
#include "uilib/grid/filter/GridFiltering.h"

#include <algorithm>

#include "platform/base/text/Characters.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/filter/GridFilter.h"
#include "uilib/grid/filter/GridFilterEdit.h"
#include "uilib/grid/filter/GridFilterPopupMenu.h"
#include "uilib/grid/res/resource.h"

namespace {

// Only the row's character is converted, since ApplyColumnFilter has already converted the sought
// text. ASCII is done without a call: 'K' is 0x4B, plus 0x20 gives 0x6B, 'k'.
constexpr auto kMatchesLowerCase = [](WCHAR character, WCHAR lower) {
    constexpr WCHAR kAsciiEnd = 0x80;
    constexpr WCHAR kToLower = u'a' - u'A';
    if (character >= kAsciiEnd) {
        return ::ToSoughtLetter(character) == lower;
    }
    return character + (character >= u'A' && character <= u'Z' ? kToLower : 0) == lower;
};

/// Null for a column that has none, or one without a window.
CWnd* EditOf(const CZavuGridCtrl& grid, int column) {
    CWnd* edit = grid.GetColumnsInfoConst().GetColumnFilterEdit(column);
    // A column may still hold an edit object whose window is gone; taking it for missing lets
    // UpdateFilterBarWindows make a new one.
    return edit && edit->m_hWnd ? edit : nullptr;
}

/// An empty rectangle hides the window.
void ShowAt(const CZavuGridCtrl& grid, CWnd& window, const CRect& rect) {
    if (rect.IsRectEmpty()) {
        window.ShowWindow(SW_HIDE);
        return;
    }
    // Neighbours move one after the other, and lie over each other's pictures before those are taken along.
    const bool isMoved = grid.GetChildRect(window).TopLeft() != rect.TopLeft();
    window.SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height(),
                        SWP_NOZORDER | SWP_NOACTIVATE | SWP_SHOWWINDOW | (isMoved ? SWP_NOCOPYBITS : 0));
}

}  // namespace

CZavuGridFiltering::CZavuGridFiltering(CZavuGridCtrl& grid) : m_Grid(grid) {}

CZavuGridFiltering::~CZavuGridFiltering() = default;

BOOL CZavuGridFiltering::IsRowFiltered(const CZavuGridRow* row) const {
    if (IsRowMatchingFilterBar(row)) {
        return TRUE;
    }
    // Popup choices and the callback count only while the buttons are on. The bar above does not
    // depend on them.
    return m_bButtons && ((m_bPopup && m_pFilter && m_pFilter->IsRowFilteredOutByAny(row)) ||
                          (m_pCallback && m_pCallback(row, m_lParameter)));
}

int CZavuGridFiltering::GetFirstFilteredColumn() const {
    // Texts stand in the order in which their columns were first filtered, so this is not always
    // the leftmost column.
    if (m_bBar && !m_Texts.empty()) {
        return m_Texts.front().nColumn;
    }
    return m_bPopup && m_pFilter ? m_pFilter->GetFirstActiveColumn() : -1;
}

bool CZavuGridFiltering::IsColumnFiltered(int column) const {
    return (m_bBar && std::ranges::find(m_Texts, column, &ZAVU_GRID_FILTER_PARAM::nColumn) != m_Texts.end()) ||
           (m_bPopup && m_pFilter && m_pFilter->IsActive(column));
}

void CZavuGridFiltering::ShiftFilterColumns(int inserted) {
    CloseFilterPopup();
    for (ZAVU_GRID_FILTER_PARAM& entry : m_Texts) {
        // The comparison adds 0 or 1: an insertion at 2 turns columns 1, 2, 5 into 1, 3, 6. A
        // focus column of -1 stays -1 below.
        entry.nColumn += entry.nColumn >= inserted;
    }
    m_nFocusColumn += m_nFocusColumn >= inserted;
    if (m_pFilter) {
        m_pFilter->OnColumnInserted(inserted);
    }
    // The grid's columns must include the new one by now, or the boxes behind it would be given
    // their old indices.
    UpdateFilterBarWindows(inserted);
}

void CZavuGridFiltering::ForgetColumnFilters() {
    // The popup points to a record that RemoveAll destroys, so it has to close first.
    CloseFilterPopup();
    m_Texts.clear();
    m_nFocusColumn = -1;
    if (m_pFilter) {
        m_pFilter->RemoveAll();
    }
}

void CZavuGridFiltering::ResetFiltering() {
    ForgetColumnFilters();
    // The flags go down before UpdateFilterBarWindows, which takes the boxes and the clear button
    // away only when it finds m_bBar false.
    m_bButtons = m_bPopup = m_bBar = false;
    m_pCallback = nullptr;
    m_nPopupMenu = m_nPopupCommand = 0;
    UpdateFilterBarWindows();
}

// ---- filter buttons ----

void CZavuGridFiltering::EnableFilter(BOOL enable, FilterCallback callback, LPARAM parameter) {
    m_bButtons = enable != FALSE;
    m_pCallback = callback;
    m_lParameter = parameter;
    m_Grid.ForgetKeptRows();
    m_Grid.PostAdjustLayout();
}

BOOL CZavuGridFiltering::IsFilterEnabled(int column) const {
    return m_bButtons && CanFilterColumn(column);
}

BOOL CZavuGridFiltering::CanFilterColumn(int) const {
    return TRUE;
}

void CZavuGridFiltering::EnableFilterPopup(BOOL enable, UINT menuId, UINT command) {
    CloseFilterPopup();
    m_bPopup = enable != FALSE;
    // Turning the popup off leaves the buttons as they are, as the callback may still use them.
    m_bButtons = m_bButtons || m_bPopup;
    m_nPopupMenu = menuId;
    m_nPopupCommand = command;
    // The filter outlives a switch-off. Its choices merely stop counting, and apply again when the
    // popup is turned back on.
    if (m_bPopup && !m_pFilter) {
        m_pFilter.reset(CreateFilter());
    }
    m_Grid.PostAdjustLayout();
}

CZavuGridFilter* CZavuGridFiltering::CreateFilter() {
    return new CZavuGridFilter;
}

int CZavuGridFiltering::GetColumnValueList(int column, CStringList& values, BOOL sorted, BOOL shownOnly) {
    values.RemoveAll();
    if (m_Grid.IsVirtualMode()) {
        return 0;
    }
    // The set type of the filter record can be searched with a string view, so a repeated text
    // costs no new string.
    decltype(ZAVU_FILTER_COLUMN_INFO::values) seen;
    std::vector<CString> texts;
    for (const CZavuGridRow* row : m_Grid.GetDisplayRows()) {
        CZavuGridItem* item =
            row->IsAutoGroup() || (shownOnly && !row->IsItemVisible()) ? nullptr : row->GetItem(column);
        // The item is tested apart from its text: an empty label is a value of its own, a missing
        // item is none. The label may lie in m_strRoom, which the next item can overwrite, so a
        // new text is copied at once.
        if (const auto text = item ? item->PeekLabel(m_strRoom) : std::u16string_view(); item && !seen.contains(text)) {
            seen.insert(texts.emplace_back(text));
        }
    }
    if (sorted) {
        std::sort(texts.begin(), texts.end());
    }
    for (const CString& text : texts) {
        values.AddTail(text);
    }
    return static_cast<int>(texts.size());
}

void CZavuGridFiltering::OnHeaderFilterButtonClick(int column, CRect) {
    m_Grid.TellOwner(ROVA_GRID_COLUMN_BTN_CLICK, column);
    if (!m_bButtons || !m_bPopup) {
        return;
    }
    CMenu menu;
    // An id of 0, or a menu that fails to load, leaves this null, and the empty menu takes its
    // place.
    const CMenu* popup = m_nPopupMenu != 0 && menu.LoadMenu(m_nPopupMenu) ? menu.GetSubMenu(0) : nullptr;
    CMenu empty;
    empty.CreatePopupMenu();
    // Without a command of the owner's, OK sends kApplyFilterCommand, which the popup directs to
    // the grid itself.
    ShowFilterPopup((popup ? popup : &empty)->m_hMenu, m_nPopupCommand != 0 ? m_nPopupCommand : kApplyFilterCommand,
                    column, nullptr, CStringList());
}

BOOL CZavuGridFiltering::ShowFilterPopup(HMENU menu, UINT command, int column, ZAVU_FILTER_COLUMN_INFO* record,
                                         const CStringList& values, CPoint screen) {
    // First, since the record of an open one may go now.
    CloseFilterPopup();
    CZavuPopupMenus::CloseActiveMenu();
    // A record passed in wins. Otherwise the filter supplies one, making it if need be; with
    // neither there is nothing to edit and the answer is FALSE.
    record = record || !m_pFilter ? record : m_pFilter->GetColumnFilter(column);
    if (!record || !m_Grid.m_hWnd) {
        return FALSE;
    }
    CStringList own;
    if (values.IsEmpty()) {
        GetColumnValueList(column, own);
    }
    CRect button;
    if (screen == CPoint(-1, -1) && column >= 0) {
        CRect header;
        m_Grid.GetColumnsInfoConst().GetColumnRect(column, header);
        button = m_Grid.GetHeaderItemFilterButtonRect(header, column);
        // The popup opens under the button, or under the left edge of the header when the column
        // shows none. Only this point is turned into screen coordinates; the button's rectangle
        // stays relative to the grid.
        screen = button.IsRectEmpty() ? CPoint(header.left, header.bottom) : CPoint(button.left, button.bottom);
        m_Grid.ClientToScreen(&screen);
    }
    auto* popup = new CZavuGridFilterPopupMenu(command, values.IsEmpty() ? own : values, record, &m_Grid);
    popup->bDestroyMenuOnExit = FALSE;
    popup->m_Button = button;
    if (!popup->Create(&m_Grid, screen.x, screen.y, menu)) {
        return FALSE;
    }
    // Its items are read, and the caller may destroy it.
    popup->hMenu = nullptr;
    m_Popup = popup;
    return TRUE;
}

void CZavuGridFiltering::CloseFilterPopup() {
    // The pointer is emptied before the message goes out, so a nested call during the closing
    // finds nothing to do. The message is sent, not posted, so callers may drop the record right
    // after.
    if (CWnd* popup = std::exchange(m_Popup, nullptr)) {
        popup->SendMessage(WM_CLOSE);
    }
}

// ---- the filter bar: its texts ----

void CZavuGridFiltering::ApplyColumnFilter(int column, const CString& text) {
    if (!m_Grid.m_hWnd || !m_Grid.GetColumnsInfoConst().IsColumn(column)) {
        return;
    }
    CString wanted = text;
    if (m_Grid.m_Options.filterBarIgnoresCase) {
        // Converted once here rather than for each row. Going from "ab" to "AB" then gives the
        // same text, and the next test ends the call without a layout.
        wanted = AsSought(wanted.View());
    }
    const auto entry = std::ranges::find(m_Texts, column, &ZAVU_GRID_FILTER_PARAM::nColumn);
    // An empty text for a column without an entry also ends here, so the erase below always has a
    // real entry.
    if (wanted == (entry == m_Texts.end() ? CString() : entry->strFilter)) {
        return;
    }
    if (wanted.IsEmpty()) {
        m_Texts.erase(entry);
    } else if (entry == m_Texts.end()) {
        m_Texts.push_back({column, wanted});
    } else {
        entry->strFilter = wanted;
    }
    OnFilterBarChanged(column);
}

void CZavuGridFiltering::ClearFilterBar() {
    {
        // Each emptied box reports its change through ApplyColumnFilter. The flag makes
        // OnFilterBarChanged ignore those calls, so ten boxes lead to one layout, started after
        // this block has ended.
        const CZavuScopedValue clearing(m_bClearing, true);
        for (int column = 0; column < m_Grid.GetColumnCount(); ++column) {
            if (CWnd* edit = EditOf(m_Grid, column)) {
                edit->SetWindowText(u"");
            }
        }
    }
    // Also drops texts that were set for columns without a box.
    m_Texts.clear();
    m_nFocusColumn = -1;
    OnFilterBarChanged(-1);
    if (m_Grid.m_hWnd) {
        m_Grid.SetFocus();
    }
}

void CZavuGridFiltering::ClearFilters() {
    CloseFilterPopup();
    if (m_pFilter) {
        m_pFilter->RemoveAll();
    }
    // Comes last, since its layout then shows the effect of both clearings.
    ClearFilterBar();
}

void CZavuGridFiltering::OnFilterBarChanged(int) {
    if (!m_bClearing) {
        m_Grid.SetCurSelRow(nullptr, FALSE);
        m_Grid.AdjustLayout();
    }
}

BOOL CZavuGridFiltering::IsRowMatchingFilterBar(const CZavuGridRow* row) const {
    // One failing column is enough to hide the row: with "an" for column 0 and "be" for column 2,
    // both must be found. A column in which the row has no item hides nothing.
    return m_bBar && !row->IsGroup() && std::ranges::any_of(m_Texts, [&](const ZAVU_GRID_FILTER_PARAM& entry) {
               CZavuGridItem* item = row->GetItem(entry.nColumn);
               return item && FilterItemText(item, entry.nColumn, entry.strFilter);
           });
}

BOOL CZavuGridFiltering::FilterItemText(CZavuGridItem* item, int, const CString& text) const {
    const std::u16string_view label = item->PeekLabel(m_strRoom);
    if (!m_Grid.m_Options.filterBarIgnoresCase) {
        return label.find(text.View()) == std::u16string_view::npos;
    }
    // Searching for an empty text yields an empty range, the same as not found, so without the
    // first test it would hide every item. The find above needs no such test: it finds an empty
    // text at 0.
    return !text.IsEmpty() && std::ranges::search(label, text.View(), kMatchesLowerCase).empty();
}

// ---- the filter bar: its windows ----

void CZavuGridFiltering::EnableFilterBar(BOOL enable, LPCTSTR prompt) {
    m_bBar = enable != FALSE;
    // The prompt reaches only boxes made from now on; those already there keep theirs.
    m_strPrompt = prompt;
    UpdateFilterBarWindows();
    m_Grid.AdjustLayout();
}

void CZavuGridFiltering::UpdateFilterBarWindows(int first) {
    CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfo();
    const bool isShown = m_bBar && m_Grid.IsControlCreated();
    // The clear button exists only along with the boxes, so while the bar is not shown its absence
    // means there are none to remove.
    const int count = isShown || m_pClearButton ? columns.GetColumnCount() : 0;  // or there is nothing to be closed
    for (int column = first; column < count; ++column) {
        if (!isShown || !EditOf(m_Grid, column)) {
            // A null pointer takes the column's box away. While the bar is shown, only columns
            // without a live window get a new box, so what was typed in the others stays.
            columns.SetColumnFilterEdit(
                column, std::unique_ptr<CWnd>(isShown ? CreateFilterBarEdit(column, m_strPrompt) : nullptr));
        } else if (auto* edit = dynamic_cast<CZavuGridFilterEdit*>(EditOf(m_Grid, column))) {
            edit->m_nColumn = column;
        }
    }
    if (!isShown) {
        // Without boxes nobody could see or change these texts.
        m_Texts.clear();
        m_nFocusColumn = -1;
        m_pClearButton.reset();
    } else if (!m_pClearButton || !m_pClearButton->m_hWnd) {  // the window ends with the grid's
        const CString name = LibraryString(IDS_ZAVU_GRID_CLEAR_FILTER);
        m_pClearButton = std::make_unique<CZavuButton>();
        // It starts without size and hidden; RepositionFilterBarEdits places and shows it once a
        // filter is active.
        m_pClearButton->Create(name, WS_CHILD | BS_PUSHBUTTON, CRect(), &m_Grid, kClearFilterBarCommand);
        m_pClearButton->SetDrawText(FALSE, FALSE);
        m_pClearButton->SetStdImage(CZavuMenuImages::kClose);
        m_pClearButton->SetTooltip(name);
        m_pClearButton->m_bDrawFocus = FALSE;
    }
}

CWnd* CZavuGridFiltering::CreateFilterBarEdit(int column, const CString& prompt) {
    auto edit = std::make_unique<CZavuGridFilterEdit>(m_Grid, column);
    if (!edit->Create(WS_CHILD | WS_VISIBLE | ES_AUTOHSCROLL, CRect(), &m_Grid, CZavuGridCtrl::kNoId)) {
        // The unfinished box is deleted on the way out. On success the release below passes it to
        // the caller, who must own it.
        return nullptr;
    }
    edit->EnableSearchMode(TRUE, prompt);
    StyleEdit(*edit);
    return edit.release();
}

void CZavuGridFiltering::StyleEdit(CWnd& edit) const {
    // What is typed lines up with the cells below.
    const int margin = CZavuGridItem::GetTextMargin();
    edit.SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(m_Grid.GetTextFont()), TRUE);
    edit.SendMessage(EM_SETMARGINS, EC_LEFTMARGIN | EC_RIGHTMARGIN, MAKELPARAM(margin, margin));
}

void CZavuGridFiltering::UpdateFilterBarFonts() {
    for (int column = 0; column < m_Grid.GetColumnCount(); ++column) {
        if (CWnd* edit = EditOf(m_Grid, column)) {
            StyleEdit(*edit);
        }
    }
}

CRect CZavuGridFiltering::GetClearButtonRect() const {
    CRect rect = m_Grid.GetFilterBarRect();
    if (GetFirstFilteredColumn() < 0 || rect.IsRectEmpty()) {
        return {};
    }
    const CRect& list = m_Grid.GetListRect();
    rect.right = std::min(list.left, list.right);
    // With a bar from 0, a list from 30 to 400 and rows 20 high, the button fills 0 to 30. If the
    // list starts at 5, that width is too small, and in a bar 22 high the button takes 378 to 400.
    if (rect.Width() < m_Grid.GetRowHeight()) {
        rect.right = list.right;
        rect.left = std::max<int>(list.left, rect.right - rect.Height());
    }
    return rect;
}

void CZavuGridFiltering::RepositionFilterBarEdits() {
    if (!m_bBar) {
        return;
    }
    const CRect button = GetClearButtonRect();
    if (m_pClearButton) {
        ShowAt(m_Grid, *m_pClearButton, button);
    }
    const CRect bar = m_Grid.GetFilterBarRect();
    // A button at the end of the bar cuts the boxes off at its left edge; one in the corner, or
    // none, leaves them the full width of the list.
    const int end = button.left > m_Grid.GetListRect().left ? button.left : m_Grid.GetListRect().right;
    for (int column = 0; column < m_Grid.GetColumnCount(); ++column) {
        CWnd* edit = EditOf(m_Grid, column);
        if (!edit) {
            continue;
        }
        CRect rect = m_Grid.GetColumnRectIn(m_Grid.GetRowRectAt(0, 0), column);
        // The left side is held at the column's clip edge, so a box scrolled partly out shrinks
        // instead of covering what lies before it. One pixel stays free on the right and below.
        rect.SetRect(std::max<int>(rect.left, m_Grid.GetColumnClipLeft(column)), bar.top,
                     std::min<int>(rect.right - 1, end), bar.bottom - 1);
        // With rows 20 high, a box narrower than 40 is hidden.
        const bool fits = !bar.IsRectEmpty() && rect.Width() >= 2 * m_Grid.GetRowHeight();
        // Read before ShowAt, which sets the visible style itself.
        const bool comesBack = fits && !(edit->GetStyle() & WS_VISIBLE);
        if (!fits && ::GetFocus() == edit->m_hWnd) {
            // While the grid takes the focus no column is stored, so it is not led back to the box
            // about to be hidden. The old column returns with the end of the block, for the day
            // the box fits again.
            const CZavuScopedValue none(m_nFocusColumn, -1);
            m_Grid.SetFocus();
        }
        ShowAt(m_Grid, *edit, fits ? rect : CRect());
        // The box gets its focus back only if the grid still has it, so no other window loses it
        // to a scroll or a resize.
        if (comesBack && column == m_nFocusColumn && ::GetFocus() == m_Grid.m_hWnd) {
            edit->SetFocus();
        }
    }
}

// ---- the filter bar: the focus ----

void CZavuGridFiltering::SetFilterBarFocusColumn(int column) {
    // An unknown column is ignored and the former one kept; -1 is the way to store none.
    if (column == -1 || m_Grid.GetColumnsInfoConst().IsColumn(column)) {
        m_nFocusColumn = column;
    }
}

bool CZavuGridFiltering::RestoreFilterBarFocus() {
    CWnd* edit = m_bBar ? EditOf(m_Grid, m_nFocusColumn) : nullptr;
    // A box hidden for lack of room does not count, and the focus stays where it was.
    const bool isThere = edit && edit->IsWindowVisible();
    if (isThere) {
        edit->SetFocus();
    }
    return isThere;
}

void CZavuGridFiltering::SetFilterBarFocus(int column) {
    if (!m_bBar || !m_Grid.m_hWnd) {
        return;
    }
    // Scrolling comes first: the box of a column out of view is hidden, and RestoreFilterBarFocus
    // would refuse it.
    m_Grid.EnsureColumnVisible(column);
    SetFilterBarFocusColumn(column);
    if (!RestoreFilterBarFocus()) {
        m_Grid.SetFocus();
    }
}

void CZavuGridFiltering::FocusNextFilterEdit(BOOL backwards) {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    if (!columns.IsColumn(m_nFocusColumn)) {
        return;
    }
    const int position = columns.IndexToOrder(m_nFocusColumn);
    // Tab follows the order on screen, not the index. With columns shown as 2, 0, 1, the step
    // forward from column 2 goes from position 0 to 1 and reaches column 0.
    const int next = position < 0 ? -1 : columns.OrderToIndex(position + (backwards ? -1 : 1));
    // Where there is no next column, the focus stays with the present one.
    SetFilterBarFocus(next >= 0 ? next : m_nFocusColumn);
}
