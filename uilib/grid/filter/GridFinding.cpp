#include "uilib/grid/filter/GridFinding.h"

#include <algorithm>
#include <string>

#include "platform/base/text/Characters.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/filter/GridFindDlg.h"

namespace {

using Request = ZAVU_GRID_FIND_PARAM;

struct LastSearch {
    CString text;
    DWORD flags = FR_DOWN;
} lastSearch;

bool IsWordEnd(std::u16string_view text, std::size_t position) {
    constexpr std::u16string_view kDelimiters = u" \t\n,./?<>;:\"'{[}]~`%^&*()-+=!";
    return position >= text.size() || kDelimiters.find(text[position]) != kDelimiters.npos;
}

bool ContainsWord(std::u16string_view text, std::u16string_view word) {
    for (std::size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1)) {
        if ((at == 0 || IsWordEnd(text, at - 1)) && IsWordEnd(text, at + word.size())) {
            return true;
        }
    }
    return false;
}

/// One step on in a ring. True: it went round.
bool Step(int& place, int count, bool forward) {
    place += forward ? 1 : -1;
    if (place >= 0 && place < count) {
        return false;
    }
    place = forward ? 0 : count - 1;
    return true;
}

}  // namespace

// ---- the dialog ----

BOOL CZavuGridFinding::OpenFindDialog(BOOL findOnly) {
    if (m_Dialog) {
        m_Dialog->SetFocus();
        return TRUE;
    }
    OnPrepareFindDialog(lastSearch.text);
    auto* dialog = new CZavuGridFindDlg(&m_Grid);
    constexpr DWORD kChoices = FR_DOWN | FR_WHOLEWORD | FR_MATCHCASE;
    m_Dialog =
        dialog->Create(findOnly, lastSearch.text, nullptr, lastSearch.flags & kChoices, &m_Grid) ? dialog : nullptr;
    return m_Dialog != nullptr;
}

void CZavuGridFinding::CloseFindDialog() {
    if (m_Dialog) {
        m_Dialog->PostMessage(WM_CLOSE);
    }
}

void CZavuGridFinding::DestroyFindDialog() {
    if (CWnd* dialog = std::exchange(m_Dialog, {})) {
        dialog->DestroyWindow();
    }
}

void CZavuGridFinding::OnPrepareFindDialog(CString&) {}

void CZavuGridFinding::FindNext() {
    if (const auto* dialog = static_cast<CZavuGridFindDlg*>(m_Dialog.Get())) {
        if (dialog->IsTerminating()) {
            return;
        }
        lastSearch = {dialog->GetFindString(), dialog->m_fr.Flags};
    }
    const LastSearch search = lastSearch;
    if (!Find(search.text, search.flags,
              Request::InItems | (m_Grid.IsPreviewRowEnabled() ? DWORD{Request::InDescriptions} : 0))) {
        OnFindNotFound(search.text);
    }
    if (CWnd* next = m_Dialog ? m_Dialog.Get() : &m_Grid; !next->IsChild(CWnd::GetFocus())) {
        next->SetFocus();
    }
}

// ---- a search ----

BOOL CZavuGridFinding::Find(const CString& text, DWORD flags, DWORD scope) {
    if (m_Grid.IsVirtualMode() || (flags & (FR_REPLACE | FR_REPLACEALL))) {
        return FALSE;
    }
    const CWaitCursor wait;
    Request request;
    request.strFind = text;
    GetFindOptions(request, flags, scope);
    CZavuGridItemID found;
    if (!FindText(found, {}, request)) {
        return FALSE;
    }
    OnFindFound(text, found.m_nRow, found.m_nColumn);
    return TRUE;
}

LRESULT CZavuGridFinding::OnFindFound(const CString& text, int row, int column) {
    m_Grid.SetCurSel(CZavuGridItemID(row, column));
    m_Grid.EnsureVisible(m_Grid.GetCurSel(), FALSE);
    if (column >= 0) {
        m_Grid.EnsureColumnVisible(column);
    }
    const ZAVU_GRID_ITEM_INFO record{nullptr, row, column, reinterpret_cast<DWORD_PTR>(text.GetString())};
    return m_Grid.TellOwner(ROVA_GRID_FIND_RESULT, reinterpret_cast<LPARAM>(&record));
}

LRESULT CZavuGridFinding::OnFindNotFound(const CString& text) {
    const ZAVU_GRID_ITEM_INFO record{nullptr, -1, -1, reinterpret_cast<DWORD_PTR>(text.GetString())};
    return m_Grid.TellOwner(ROVA_GRID_FIND_RESULT, reinterpret_cast<LPARAM>(&record));
}

void CZavuGridFinding::GetFindOptions(Request& request, DWORD flags, DWORD scope) const {
    constexpr DWORD kScopes = 0xF0;
    request.bDown = (flags & FR_DOWN) != 0;
    request.bMatchCase = (flags & FR_MATCHCASE) != 0;
    request.bWholeWord = (flags & FR_WHOLEWORD) != 0;
    request.bWholeText = (scope & Request::WholeText) != 0;
    request.bByColumns = (scope & Request::ByColumns) != 0;
    request.dwScope = scope & kScopes;
}

/// All merged cells show one text, which is met where the first of them is seen.
bool CZavuGridFinding::IsMetHere(const CZavuGridItem& item) const {
    CZavuGridRange merged;
    return !item.GetMergedRange(merged) || m_Grid.FindShownItem(merged) == item.GetGridItemID();
}

/// Whether there is a text of its own; the row is shown.
bool CZavuGridFinding::IsPlace(const CZavuGridRow& row, int position, const Request& request) const {
    if ((request.dwScope & Request::InDescriptions) || (row.IsAutoGroup() && !request.bByColumns)) {
        return true;
    }
    const CZavuGridItem* const item = row.GetItem(m_Grid.GetColumnsInfoConst().OrderToIndex(position));
    return item && IsMetHere(*item);
}

/// With the column's position in the place of its index. Behind the last place that is seen comes the first one. Null
/// for a row that isn't there.
CZavuGridItemID CZavuGridFinding::GetFirstPlace(CZavuGridItemID start, const Request& request) const {
    const int columnCount = m_Grid.GetColumnsInfoConst().GetColumnsEnd();
    const int rowCount = m_Grid.CountShownRows();
    start = start.IsNull() ? m_Grid.GetCurSelItemID() : start;
    if (start.m_nRow < 0) {
        return request.bDown ? CZavuGridItemID(0, 0) : CZavuGridItemID(rowCount - 1, columnCount - 1);
    }
    if (CZavuGridRange merged; m_Grid.GetMergedRangeAt(start.m_nRow, start.m_nColumn, nullptr, merged)) {
        start = m_Grid.FindShownItem(merged);
    }
    int row = start.m_nRow;
    int position = m_Grid.GetColumnsInfoConst().IndexToOrder(start.m_nColumn);
    const CZavuGridRow* const former = m_Grid.GetRow(row);
    if (!former) {
        return {};
    }
    // Neither a group nor a hidden row has a second text to be met.
    const bool hasNoMore = former->IsAutoGroup() || !m_Grid.IsRowShown(former);
    if (position < 0 || (!request.bByColumns && hasNoMore)) {
        // A whole row is behind the search: it may be the match that was found last.
        position = request.bDown != request.bByColumns ? columnCount - 1 : 0;
    }
    const auto stepRow = [&] {
        bool wentRound = false;
        for (int left = rowCount; left > 0; --left) {
            wentRound = Step(row, rowCount, request.bDown) || wentRound;
            if (m_Grid.IsRowShown(m_Grid.GetRow(row))) {
                break;
            }
        }
        return wentRound;
    };
    for (LONGLONG left = LONGLONG{rowCount} * columnCount; left > 0; --left) {
        if (request.bByColumns ? stepRow() : Step(position, columnCount, request.bDown)) {
            request.bByColumns ? Step(position, columnCount, request.bDown) : stepRow();
        }
        if (IsPlace(*m_Grid.GetRow(row), position, request)) {
            break;
        }
    }
    return CZavuGridItemID(row, position);
}

BOOL CZavuGridFinding::FindText(CZavuGridItemID& found, CZavuGridItemID start, const Request& request) {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const int rowCount = m_Grid.CountShownRows();
    if (request.strFind.IsEmpty() || m_Grid.IsVirtualMode() || rowCount == 0) {
        return FALSE;
    }
    auto [id, position] = GetFirstPlace(start, request);
    found = CZavuGridItemID(id, columns.OrderToIndex(position));
    const int step = request.bDown ? 1 : -1;
    const bool inItems = (request.dwScope & Request::InItems) != 0;
    if (request.bByColumns) {
        for (; inItems && columns.OrderToIndex(position) >= 0;
             position += step, id = request.bDown ? 0 : rowCount - 1) {
            if (FindInColumn(columns.OrderToIndex(position), found, id, request)) {
                return TRUE;
            }
        }
        return FALSE;
    }
    for (; id >= 0 && id < rowCount; id += step, position = request.bDown ? 0 : columns.GetColumnsEnd() - 1) {
        CZavuGridRow* row = m_Grid.GetRow(id);
        int column = -1;
        int index = 0;
        if (m_Grid.IsRowShown(row) &&
            ((inItems && FindInRow(row, column, columns.OrderToIndex(position), request)) ||
             ((request.dwScope & Request::InDescriptions) && MatchItem(row, index, request.nStartIndex, request)))) {
            found = CZavuGridItemID(id, column);
            return TRUE;
        }
    }
    return FALSE;
}

CZavuGridItem* CZavuGridFinding::FindInRow(CZavuGridRow* row, int& found, int startColumn, const Request& request) {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    if (row->IsAutoGroup()) {
        // Its name runs over all columns, whichever of them are shown.
        CZavuGridItem* const name = row->HasValueField() ? row->GetItem(0) : nullptr;
        if (!name || !IsTextMatch(name, request)) {
            return nullptr;
        }
        found = columns.GetFirstVisibleColumn();
        return name;
    }
    for (int position = columns.IndexToOrder(startColumn); row->HasValueField() && columns.OrderToIndex(position) >= 0;
         position += request.bDown ? 1 : -1) {
        if (CZavuGridItem* item = row->GetItem(columns.OrderToIndex(position));
            item && IsTextMatch(item, request) && IsMetHere(*item)) {
            found = item->GetColumn();
            return item;
        }
    }
    return nullptr;
}

CZavuGridItem* CZavuGridFinding::FindInColumn(int column, CZavuGridItemID& found, int startRow,
                                              const Request& request) {
    for (int id = startRow; id >= 0 && id < m_Grid.CountShownRows(); id += request.bDown ? 1 : -1) {
        const CZavuGridRow* row = m_Grid.GetRow(id);
        if (CZavuGridItem* item = row && m_Grid.IsRowShown(row) ? row->GetItem(column) : nullptr;
            item && IsTextMatch(item, request) && IsMetHere(*item)) {
            found = CZavuGridItemID(id, column);
            return item;
        }
    }
    return nullptr;
}

BOOL CZavuGridFinding::IsTextMatch(CZavuGridItem* item, const Request& request) const {
    CString room;
    std::u16string text(item->PeekLabel(room));
    std::u16string wanted(request.strFind.View());
    if (!request.bMatchCase) {
        std::ranges::transform(text, text.begin(), ToSoughtLetter);
        std::ranges::transform(wanted, wanted.begin(), ToSoughtLetter);
    }
    if (request.bWholeText) {
        return text == wanted;
    }
    if (request.bMatchAtStart) {
        return text.starts_with(wanted);
    }
    return request.bWholeWord ? ContainsWord(text, wanted) : text.find(wanted) != text.npos;
}

BOOL CZavuGridFinding::MatchItem(CZavuGridRow* row, int& position, int startIndex, const Request& request) const {
    CString text = row->GetDescription();
    position = request.bMatchCase ? text.Find(request.strFind, startIndex)
                                  : CString(AsSought(text.View())).Find(CString(AsSought(request.strFind.View())));
    return position >= 0;
}
