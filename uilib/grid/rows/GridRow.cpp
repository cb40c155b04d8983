/*
 * Holds a row's items and its place among other rows. Sub-rows that the program adds are linked by
 * `m_pParent`, rows of a group made while sorting by `m_pGroup`, and `m_SubRows` lists the
 * children in both cases. `Measure` stores a top and a height, from which rectangles are worked
 * out whenever they are asked for. Calls for editing are passed on to the grid's current item or
 * to the one with an open editor. Sorting, placing and colouring need the owner grid to be set
 * beforehand.
 */
#include "uilib/grid/rows/GridRow.h"

#include <algorithm>
#include <typeinfo>

#include "platform/base/objects/Archive.h"
#include "platform/base/system/BlockPool.h"
#include "uilib/grid/GridCtrl.h"

namespace {

// Constant initialization makes the pool ready before any constructor of a static object could
// create a row.
constinit BlockPool rowMemory(sizeof(CZavuGridRow));

}  // namespace

IMPLEMENT_SERIAL(CZavuGridRow, CObject, VERSIONABLE_SCHEMA | 1)

void* CZavuGridRow::operator new(std::size_t size) {
    // Blocks of the pool fit this exact size, so larger derived rows come from the general heap.
    // `operator delete` has to make the same test, or memory would go back to the wrong place.
    return size == sizeof(CZavuGridRow) ? rowMemory.Take() : ::operator new(size);
}

void CZavuGridRow::operator delete(void* row, std::size_t size) {
    size == sizeof(CZavuGridRow) ? rowMemory.GiveBack(row) : ::operator delete(row, size);
}

CZavuGridRow::CZavuGridRow(int, DWORD_PTR data) : m_dwData(data) {}

// A row made from a text is a group and may have sub-rows; one made from a number is not.
CZavuGridRow::CZavuGridRow(const CString&, DWORD_PTR data) : m_bGroup(true), m_dwData(data) {}

CZavuGridRow::~CZavuGridRow() {
    // Watches and the grid's record of rows on the screen have to let go before parts of the row
    // disappear.
    OnGone();
    // A row that no grid lists owns its sub-rows that are not listed either; a listed one only
    // loses its parent. The rows of an automatic group are not its own, so they are left alone.
    if (!m_bListed && !IsAutoGroup()) {
        // They were waiting for this row to be added to a grid.
        for (CZavuGridRow* row : m_SubRows) {
            row->m_pParent = nullptr;
            if (!row->m_bListed) {
                delete row;
            }
        }
    }
    // An item with an open editor still needs its row.
    while (!m_Items.empty()) {
        m_Items.pop_back();
    }
}

void CZavuGridRow::End(std::unique_ptr<CZavuGridRow> row) {
    row->m_bDoomed = true;
    // A copy, because the row that holds the original is handed over in the call at the end and
    // may be gone before that returns.
    const windows::Birth birth = row->m_Birth;
    // If the row has to outlive this call, it is cut off from watches, screen and editors now, so
    // that nobody takes it for a living one in the meantime.
    if (birth.MustWait()) {
        row->OnGone();
        for (const auto& item : row->m_Items) {
            if (item) {
                item->Close();
            }
        }
    }
    birth.EndLater(std::move(row));
}

void CZavuGridRow::EndReplaced(std::unique_ptr<CZavuGridItem> item) {
    // The former item may exist for a while yet, so it is closed now and not when it is destroyed.
    if (m_Birth.MustWait()) {
        item->Close();
    }
    m_Birth.EndLater(std::move(item));
}

void CZavuGridRow::OnGone() {
    CZavuGridWatch::Expire(this);
    // This runs in `End` and again in the destructor; the flag lets the grid hear of it once.
    if (m_bOnScreen) {
        m_bOnScreen = false;
        m_pGrid->ForgetRowOnScreen(this);
    }
}

void CZavuGridRow::SetOwnerGrid(CZavuGridCtrl* grid) {
    m_pGrid = grid;
    for (CZavuGridRow* row : m_SubRows) {
        row->SetOwnerGrid(grid);
    }
}

int CZavuGridRow::GetCurrentId() const {
    // For a row in the grid's list, or a group row, the grid answers the present id; any other row
    // has just the stored one.
    return m_pGrid && (m_bListed || IsAutoGroup()) ? m_pGrid->GetCurrentIdOf(*this) : m_nId;
}

CString CZavuGridRow::GetName() {
    if (CString caption; m_pGrid && m_pGrid->GetGroupRowCaption(this, caption)) {
        return caption;
    }
    return m_bGroup ? u"Group" : u"";
}

void CZavuGridRow::SetName(const CString&) {}

// ---- items ----

void CZavuGridRow::AddItem(CZavuGridItem* item) {
    // A null item is kept as an empty cell, so that the items behind it keep their columns.
    m_Items.emplace_back(item);
    if (item) {
        item->SetOwnerRow(this);
        item->SetColumn(GetItemCount() - 1);
    }
}

void CZavuGridRow::InsertItem(int column, CZavuGridItem* item) {
    m_Items.emplace(m_Items.begin() + column, item);
    if (item) {
        item->SetOwnerRow(this);
    }
    // Everything from the new item on moves up: inserting at 1 into three items turns the former
    // columns 1 and 2 into 2 and 3. The column must lie between 0 and the number of items.
    for (; column < GetItemCount(); ++column) {
        if (m_Items[column]) {
            m_Items[column]->SetColumn(column);
        }
    }
}

CZavuGridItem* CZavuGridRow::CreateItem(int row, int column) {
    return m_pGrid ? m_pGrid->CreateItem(row, column) : nullptr;
}

BOOL CZavuGridRow::CanReplaceItem(int column, CZavuGridItem* item) const {
    const CZavuGridItem* present = GetItem(column);
    // An item that may not be changed freely can still give way to one whose text is among its
    // permitted choices.
    return item && m_pGrid && (!present || present->CanChange() || present->CanChoose(item->FormatItem())) &&
           m_pGrid->IsItemAccessAllowed(m_nId, column, item->GetRuntimeClass());
}

BOOL CZavuGridRow::ReplaceItem(int column, CZavuGridItem* item, BOOL redraw, BOOL) {
    // After FALSE the new item still belongs to the caller; past this point the row owns it.
    if (!item || column < 0 || column >= GetItemCount()) {
        return FALSE;
    }
    // The editor belongs to the item that is about to leave, so editing ends while that is still
    // in its place.
    if (CZavuGridItem* present = GetItem(column); present && present->IsInPlaceEditing() && m_pGrid) {
        m_pGrid->LoseEdit(*this);
    }
    item->SetOwnerRow(this);
    item->SetColumn(column);
    std::unique_ptr<CZavuGridItem> former = std::exchange(m_Items[column], std::unique_ptr<CZavuGridItem>(item));
    CZavuGridWatch::Expire(former.get());
    // The grid may keep the former item for itself; otherwise it ends, at once or later. Watches
    // have been told already in both cases.
    if (former && !(m_pGrid && m_pGrid->KeepReplacedItem(former))) {
        EndReplaced(std::move(former));
    }
    if (m_pGrid && item == m_pGrid->GetKnownCurrentItem() && item->HasButton()) {
        item->AdjustButtonRect();
    }
    if (redraw) {
        item->Redraw();
    }
    return TRUE;
}

void CZavuGridRow::NotifyItemChanged(CZavuGridItem* item, int row, int column) {
    if (m_pGrid) {
        m_pGrid->OnItemChanged(item, row, column);
    }
}

CString CZavuGridRow::GetItemsText() {
    if (m_Items.empty() || !HasValueField()) {
        return u"There is no items in this row.";
    }
    CString text;
    // An empty cell still gets its separator: with a comma, the labels a and c around one give "a,
    // , c".
    for (int column = 0; column < GetItemCount(); ++column) {
        if (column > 0) {
            text += m_pGrid ? m_pGrid->m_Options.listSeparator : u',';
            text += u' ';
        }
        if (CZavuGridItem* item = GetItem(column)) {
            text += item->GetLabel();
        }
    }
    return text;
}

// ---- the tree ----

BOOL CZavuGridRow::AddSubItem(CZavuGridRow* row, BOOL redraw) {
    // After FALSE the row stays with the caller, as nothing has been linked yet.
    if (!m_bGroup || !row || IsAutoGroup()) {
        return FALSE;
    }
    // The grid's list is flat, so the new row goes behind the deepest last descendant: if the last
    // sub-row B ends with C, that is C. It has to be found before `SetParent`, which would make
    // the new row the last one itself.
    const CZavuGridRow* last = this;
    while (!last->m_SubRows.empty()) {
        last = last->m_SubRows.back();
    }
    row->SetParent(this);
    if (m_bListed) {
        m_pGrid->InsertRowAfter(m_pGrid->FindRow(last), row, redraw);
    } else {
        row->SetOwnerGrid(m_pGrid);
    }
    return TRUE;
}

void CZavuGridRow::SetParent(CZavuGridRow* parent, const CZavuGridRow* next) {
    // The same parent changes nothing, not even the order, whatever `next` is.
    if (parent == m_pParent) {
        return;
    }
    if (m_pParent) {
        std::erase(m_pParent->m_SubRows, this);
    }
    m_pParent = parent;
    if (parent) {
        // A null `next`, or one that is not among the sub-rows, makes the search stop at the end,
        // so the row is appended.
        parent->m_SubRows.insert(std::ranges::find(parent->m_SubRows, next), this);
    }
}

int CZavuGridRow::GetSubItemsCount(BOOL recursive) const {
    int count = static_cast<int>(m_SubRows.size());
    if (recursive) {
        CZavuGridRowList rows;
        CollectSubItems(rows, TRUE);
        count = static_cast<int>(rows.size());
    }
    return count;
}

CZavuGridRow* CZavuGridRow::GetSubItem(int index) const {
    return index >= 0 && index < GetSubItemsCount() ? m_SubRows[index] : nullptr;
}

void CZavuGridRow::CollectSubItems(CZavuGridRowList& rows, BOOL recursive) const {
    for (CZavuGridRow* row : m_SubRows) {
        rows.push_back(row);
        // In a group, the rows of a tree are the group's own.
        if (recursive && (row->IsAutoGroup() || !IsAutoGroup())) {
            row->CollectSubItems(rows, TRUE);
        }
    }
}

BOOL CZavuGridRow::IsSubItem(const CZavuGridRow* row) const {
    while (row && row != this) {
        // A group is followed through the links of groups, any other row through those of parents.
        // A row does not count as its own sub-row.
        row = IsAutoGroup() ? row->m_pGroup : row->m_pParent;
        if (row == this) {
            return TRUE;
        }
    }
    return FALSE;
}

CZavuGridRow* CZavuGridRow::FindSubItemById(int id) const {
    for (CZavuGridRow* row : m_SubRows) {
        if (CZavuGridRow* found = row->m_nId == id ? row : row->FindSubItemById(id)) {
            return found;
        }
    }
    return nullptr;
}

int CZavuGridRow::GetHierarchyLevel() const {
    int level = 0;
    for (const CZavuGridRow* row = GetParent(); row; row = row->GetParent()) {
        ++level;
    }
    return level;
}

bool CZavuGridRow::IsExpandable() const {
    // Once the grid is in order, the program's own trees no longer open and close, but automatic
    // groups do.
    return m_bGroup && (IsAutoGroup() || !m_pGrid || !m_pGrid->IsOrdered());
}

void CZavuGridRow::Expand(BOOL expand) {
    if ((expand != FALSE) == m_bExpanded || m_SubRows.empty()) {
        return;
    }
    const CWaitCursor wait;
    // The row and the grid are told while the flag still has its former value; the layout follows
    // once it has changed, as it depends on it.
    OnExpand(expand);
    if (m_pGrid) {
        expand ? m_pGrid->OnRowExpanding(this) : m_pGrid->OnRowCollapsing(this);
    }
    m_bExpanded = expand != FALSE;
    if (m_pGrid) {
        m_pGrid->AdjustLayoutAfterExpanding();
    }
}

void CZavuGridRow::OnExpand(BOOL) {}

BOOL CZavuGridRow::IsParentExpanded() const {
    for (const CZavuGridRow* row = GetParent(); row; row = row->GetParent()) {
        if (!row->m_bExpanded) {
            return FALSE;
        }
    }
    return TRUE;
}

BOOL CZavuGridRow::IsFiltered() const {
    // While rows are measured the remembered answer is used in place of asking the grid again. A
    // kept row counts as not filtered in both cases.
    return m_pGrid && !m_bKept && (m_pGrid->IsMeasuringRows() ? m_bFiltered : m_pGrid->IsRowFiltered(this));
}

BOOL CZavuGridRow::IsItemVisible() const {
    return IsParentExpanded() && !IsFiltered();
}

// ---- its place in a sorted or grouped list ----

void CZavuGridRow::AddToSortedList(CZavuGridRowList& list) {
    if (IsLeftOutOfOrder()) {
        // A height of 0 gives the row an empty rectangle, so it is neither drawn nor hit while it
        // is out of the list.
        Measure(0, false);
        return;
    }
    const auto comesBefore = [this](const CZavuGridRow* row, const CZavuGridRow* other) {
        return m_pGrid->CompareRowsBySortKeys(other, row) > 0;
    };
    // Comparing with the last row first makes appending in order cheap. Equal rows keep the order
    // in which they were added: a 2 put into 1, 2, 2, 3 lands before the 3.
    const bool isLast = list.empty() || !comesBefore(this, list.back());
    list.insert(isLast ? list.end() : std::upper_bound(list.begin(), list.end(), this, comesBefore), this);
}

void CZavuGridRow::AddToGroupedList(CZavuGridRowList& list) {
    if (IsLeftOutOfOrder()) {
        Measure(0, false);
        return;
    }
    // A group row stands for its first row, so that the list is in order for a binary search.
    const auto firstRowOf = [](const CZavuGridRow* row) {
        while (row->IsAutoGroup() && !row->m_SubRows.empty()) {
            row = row->m_SubRows.front();
        }
        return row;
    };
    const auto comesBefore = [&](const CZavuGridRow* row, const CZavuGridRow* other) {
        return m_pGrid->CompareRowsBySortKeys(firstRowOf(other), row) > 0;
    };
    const bool isLast = list.empty() || !comesBefore(this, list.back());
    const auto next = isLast ? list.end() : std::upper_bound(list.begin(), list.end(), this, comesBefore);
    int position = static_cast<int>(next - list.begin());

    const CZavuGridRow* before = position > 0 ? list[position - 1] : nullptr;
    const CZavuGridRow* after = isLast ? nullptr : firstRowOf(*next);
    // Each level is the deepest group column that the two rows have in common, counted from 0, and
    // below 0 for none.
    const int levelBefore = m_pGrid->GetSharedGroupLevel(before, this);
    const int levelAfter = m_pGrid->GetSharedGroupLevel(after, this);
    // The groups that it shares only with the next row begin before it.
    position += std::max(0, levelAfter - levelBefore);
    const int firstNew = position;
    CZavuGridRow* group =
        CreateGroupRows(list, position, levelAfter > levelBefore ? after : before, std::max(levelBefore, levelAfter));
    list.insert(list.begin() + position, this);
    JoinGroup(group);

    // What was appended to a group belongs before the next row, if that is in the same group.
    CZavuGridRow* added = list[firstNew];
    if (CZavuGridRow* parent = added->m_pGroup; parent && position + 1 < static_cast<int>(list.size())) {
        CZavuGridRowList& rows = parent->m_SubRows;
        // The added row stands last: from a, c, b with c as the next row, the turn makes a, b, c.
        // If the next row is not in this group, the search ends at the added row and nothing
        // moves.
        std::rotate(std::find(rows.begin(), rows.end() - 1, list[position + 1]), rows.end() - 1, rows.end());
    }
}

CZavuGridRow* CZavuGridRow::CreateGroupRows(CZavuGridRowList& list, int& position, const CZavuGridRow* sharing,
                                            int sharedLevel) {
    const CZavuGridColumnsInfo& columns = m_pGrid->GetColumnsInfoConst();
    const int levels = columns.GetGroupColumnCount();
    CZavuGridRow* group = sharing && sharedLevel >= 0 ? sharing->m_pGroup : nullptr;
    // The neighbour's group is the innermost, so the way leads up to the shared one: with three
    // levels and level 0 shared, two steps up, and then groups for levels 1 and 2 are made.
    for (int level = levels - 1; group && level > sharedLevel; --level) {
        group = group->m_pGroup;
    }
    for (int level = group ? sharedLevel + 1 : 0; level < levels; ++level) {
        CZavuGridRow* made = m_pGrid->CreateGroupRow(m_pGrid->GetCaptionOfGroup(this, columns.GetGroupColumn(level)));
        made->m_bGroup = true;
        made->m_dwFlags |= kAutoGroupFlag;
        // The row still points to its former group here, as it joins the new one only after this
        // function, so a group made anew takes over whether the old one was open. Without a former
        // group it is open.
        made->m_bExpanded = GetPrevGroupExpanded(levels - level - 1) != FALSE;
        m_pGrid->AdoptGroupRow(made);
        // The position moves on with each group row, so that outer groups stand before inner ones
        // and the row itself comes after them all.
        list.insert(list.begin() + position++, made);
        made->JoinGroup(group);
        group = made;
    }
    return group;
}

BOOL CZavuGridRow::GetPrevGroupExpanded(int levelsUp) const {
    const CZavuGridRow* group = m_pGroup;
    for (; group && levelsUp > 0; --levelsUp) {
        group = group->m_pGroup;
    }
    return !group || group->m_bExpanded;
}

void CZavuGridRow::JoinGroup(CZavuGridRow* group) {
    m_pGroup = group;
    if (group) {
        group->m_SubRows.push_back(this);
    }
}

// ---- selection ----

BOOL CZavuGridRow::IsSelected() const {
    // The grid's current row counts as selected even if it cannot be selected; marks by id count
    // for selectable rows alone.
    return m_bSelected ||
           (m_pGrid && (m_pGrid->IsCurrentRow(this) || (IsSelectable() && m_pGrid->IsRowMarked(GetCurrentId()))));
}

void CZavuGridRow::OnSetSelection(CZavuGridRow*) {}

void CZavuGridRow::OnKillSelection(CZavuGridRow*) {}

// ---- geometry ----

int CZavuGridRow::GetBaseHeight() const {
    // The number of lines matters to plain rows only: three lines at 20 make 60, while a group
    // keeps its one height.
    return m_bGroup ? m_pGrid->GetDeviceLargeRowHeight() : m_pGrid->GetDeviceRowHeight() * m_nLines;
}

CRect CZavuGridRow::GetBaseRect() const {
    return m_pGrid->GetRowRectAt(m_nTop, GetBaseHeight());
}

void CZavuGridRow::Measure(LONGLONG top, bool isShown) {
    m_nTop = top;
    m_nHeight = 0;
    // Only derived rows adjust anything.
    if (isShown && typeid(*this) == typeid(CZavuGridRow)) {
        m_nHeight = GetBaseHeight();
    } else if (isShown) {
        CRect rect = GetBaseRect();
        // The stored height is still 0 at this point, so an override that asked `GetRect` would
        // get an empty rectangle.
        OnAdjustRowRect(rect);
        m_nHeight = std::max(0, rect.Height());
    }
}

CRect CZavuGridRow::GetRect() const {
    if (m_nHeight == 0 || !m_pGrid) {
        return {};
    }
    CRect rect = GetBaseRect();
    // The adjustment is worked out anew at each call, so an override has to answer as it did in
    // `Measure`, or the rectangle would not match the stored height.
    OnAdjustRowRect(rect);
    return rect;
}

CRect CZavuGridRow::GetItemRect(const CZavuGridItem& item) const {
    if (m_nHeight == 0 || !m_pGrid) {
        return {};
    }
    CRect rect = m_pGrid->GetItemRectIn(GetBaseRect(), *this, item.GetColumn());
    if (!rect.IsRectEmpty()) {
        OnAdjustItemRect(rect, &item);
    }
    return rect;
}

void CZavuGridRow::Repos(int& y) {
    // The former place has to be asked for before `Measure` overwrites the top and the height.
    const CRect former = m_pGrid->GetFormerRowRect(*this);
    Measure(m_pGrid->ToRowsOffset(y), m_pGrid->IsRowShown(this));
    // A row that is not shown has a height of 0, so the next one takes its place.
    y += m_nHeight;
    OnPlaced(former);
}

void CZavuGridRow::OnPlaced(const CRect& former) {
    for (const auto& item : m_Items) {
        if (item && item->IsMerged()) {
            item->UpdateMergedRect();
        } else if (item) {
            item->OnPosSizeChanged(m_pGrid->GetFormerItemRect(former, *this, item->GetColumn()));
        }
    }
    OnPosSizeChanged(former);
}

void CZavuGridRow::Shift(int dx, int dy) {
    const CRect rect = GetRect();
    if (rect.IsRectEmpty()) {
        return;
    }
    for (const auto& item : m_Items) {
        const CRect place = item ? item->GetRect() : CRect();
        if (place.IsRectEmpty()) {
            continue;
        }
        // The row is already at its new place, and the former one is found by going back: an item
        // now at 100 that moved by -20 was at 120. Frozen columns do not move sideways.
        const CSize moved(m_pGrid->GetColumnsInfoConst().IsFreezeColumn(item->GetColumn()) ? 0 : dx, dy);
        if (item->IsMerged()) {
            item->UpdateMergedRect();
        } else if (moved != CSize()) {
            item->OnPosSizeChanged(place - moved);
        }
    }
    OnPosSizeChanged(rect - CSize(dx, dy));
}

void CZavuGridRow::OnAdjustRowRect(CRect&) const {}

void CZavuGridRow::OnAdjustItemRect(CRect&, const CZavuGridItem*) const {}

void CZavuGridRow::OnPosSizeChanged(CRect) {}

void CZavuGridRow::AdjustButtonRects() {
    if (CZavuGridItem* item = GetCurrentItem(); item && item->HasButton()) {
        item->AdjustButtonRect();
        m_pGrid->InvalidateArea(item->GetButtonRect());
    }
}

CZavuGridItem* CZavuGridRow::ItemAt(CPoint point) const {
    const auto found =
        std::ranges::find_if(m_Items, [point](const auto& item) { return item && item->HitTest(point); });
    return found == m_Items.end() ? nullptr : found->get();
}

CZavuGridRow* CZavuGridRow::HitTest(CPoint point, int& column, CZavuGridItem*& item, GridRowArea* area) {
    const CRect rect = GetRect();
    // Outside the row, the caller's `column`, `item` and `area` stay as they were.
    if (!rect.PtInRect(point)) {
        return nullptr;
    }
    GridRowArea found = GridRowArea::Name;
    item = nullptr;
    const int boxLeft = m_pGrid->GetTreeLeft(*this) + m_pGrid->GetTreeIndent(*this);
    const int boxWidth = std::max(m_pGrid->GetButtonWidth(), m_pGrid->GetHierarchyLevelOffset());
    // The expand box is tested before the items, so a click there does not reach an item that lies
    // under it. A box at 10 with a width of 16 takes 10 to 25.
    if (IsExpandable() && point.x >= boxLeft && point.x < boxLeft + boxWidth) {
        found = GridRowArea::ExpandBox;
    } else if (HasValueField() && !IsAutoGroup() && (item = ItemAt(point))) {
        found = GridRowArea::Item;
    }
    column = item ? item->GetColumn() : -1;
    if (area) {
        *area = found;
    }
    return this;
}

// ---- editing ----

CZavuGridItem* CZavuGridRow::GetCurrentItem() const {
    CZavuGridItem* item = m_pGrid ? m_pGrid->GetKnownCurrentItem() : nullptr;
    // The grid has one current item for all its rows; it counts here if this row owns it.
    return item && item->GetOwnerRow() == this ? item : nullptr;
}

CZavuGridItem* CZavuGridRow::GetEditedItem() const {
    if (!m_bEditing) {
        return nullptr;
    }
    const auto found = std::ranges::find_if(m_Items, [](const auto& item) { return item && item->GetInPlaceEdit(); });
    return found == m_Items.end() ? nullptr : found->get();
}

CWnd* CZavuGridRow::GetInPlaceEdit() const {
    const CZavuGridItem* item = GetEditedItem();
    return item ? item->GetInPlaceEdit() : nullptr;
}

CComboBox* CZavuGridRow::GetInPlaceCombo() const {
    const CZavuGridItem* item = GetEditedItem();
    return item ? item->GetInPlaceCombo() : nullptr;
}

CSpinButtonCtrl* CZavuGridRow::GetInPlaceSpin() const {
    const CZavuGridItem* item = GetEditedItem();
    return item ? item->GetInPlaceSpin() : nullptr;
}

BOOL CZavuGridRow::OnEdit(const CPoint* point) {
    if (!m_pGrid) {
        return FALSE;
    }
    CZavuGridItem* item = GetCurrentItem();
    // Without a point the current item is meant. With one, the current item still comes first if
    // the point is anywhere in its cell, and only then the item that is hit.
    if (point && !(item && item->GetCellRect().PtInRect(*point))) {
        item = ItemAt(*point);
    }
    if (!item || !item->CanChange(CZavuGridItem::Change::Choice)) {
        return FALSE;
    }
    if (!item->IsAllowEdit()) {
        // Such an item opens no editor, so the row does not count as editing; TRUE tells that it
        // takes typed characters directly, which a click does not call for.
        return !point && item->TakesCharacters();
    }
    if (!item->OnEdit(point)) {
        return FALSE;
    }
    m_bEditing = true;
    return TRUE;
}

BOOL CZavuGridRow::OnUpdateValue() {
    if (CZavuGridItem* item = GetEditedItem()) {
        return item->OnUpdateValue();
    }
    if (CZavuGridItem* item = GetCurrentItem()) {
        // Without an editor the value has been changed directly, so the row reports it in the
        // item's place.
        m_pGrid->OnItemChanged(item, GetCurrentId(), item->GetColumn());
    }
    return TRUE;
}

BOOL CZavuGridRow::OnEndEdit() {
    if (CZavuGridItem* item = GetEditedItem()) {
        item->OnEndEdit();
    }
    // The flag goes last, because `GetEditedItem` finds nothing without it, and calls made while
    // the item finishes should still find it.
    m_bEditing = false;
    return TRUE;
}

BOOL CZavuGridRow::OnEditClick(UINT message, CPoint point) {
    CZavuGridItem* item = m_bEditing ? ItemAt(point) : nullptr;
    return item && item->OnEditClick(message, point);
}

BOOL CZavuGridRow::OnDblClick(CPoint point) {
    // The owner's handler may replace or delete the item, so it is watched: if it is gone, the
    // click goes no further. An answer other than 0 means that the owner has dealt with it.
    const CZavuWeakPtr<CZavuGridItem> item = ItemAt(point);
    return m_pGrid->TellOwner(ROVA_GRID_ITEM_DBLCLICK, 0, reinterpret_cast<LPARAM>(item.Get())) != 0 ||
           (item && item->OnDblClick(point));
}

void CZavuGridRow::OnClickName(CPoint) {}

void CZavuGridRow::OnRClickName(CPoint) {}

void CZavuGridRow::OnClickValue(CPoint point, BOOL clickedAnother) {
    // While the row is being edited, clicks are the business of `OnEditClick`.
    if (CZavuGridItem* item = m_bEditing ? nullptr : ItemAt(point)) {
        item->OnClickValue(point, clickedAnother);
    }
}

void CZavuGridRow::OnSelectCombo() {
    if (GetInPlaceCombo()) {
        GetEditedItem()->OnSelectCombo();
    }
}

void CZavuGridRow::OnCloseCombo() {
    if (CZavuGridItem* item = GetEditedItem()) {
        item->OnCloseCombo();
    }
}

BOOL CZavuGridRow::PushChar(UINT character) {
    CZavuGridItem* item = GetCurrentItem();
    return item && item->PushChar(character);
}

HBRUSH CZavuGridRow::OnCtlColor(CDC* dc, UINT kind) {
    const ZAVU_GRID_COLOR_DATA& colors = m_pGrid->GetColors();
    if (colors.clrText != CLR_NONE) {
        dc->SetTextColor(colors.clrText);
    }
    // Group brush, then background brush, then the first item's answer: the first that exists
    // wins, and null is left for a row without a first item.
    if (const CBrush* brush = m_bGroup ? m_pGrid->GetGroupBrush() : nullptr) {
        dc->SetBkColor(colors.groupRows.clrFill);
        return *brush;
    }
    if (const CBrush* brush = m_pGrid->GetBackgroundBrush()) {
        dc->SetBkColor(colors.clrBackground);
        return *brush;
    }
    return GetItem(0) ? GetItem(0)->OnCtlColor(dc, kind) : nullptr;
}

BOOL CZavuGridRow::OnKillFocus(CWnd* taker) {
    CZavuGridItem* item = GetCurrentItem();
    // With no current item here there is nobody to object, so the answer is TRUE.
    return !item || item->OnKillFocus(taker);
}

BOOL CZavuGridRow::OnEditKillFocus() {
    CZavuGridItem* item = GetEditedItem();
    return !item || item->OnEditKillFocus();
}

// ---- archives ----

void CZavuGridRow::Serialize(CArchive& archive) {
    if (archive.IsLoading()) {
        ReadFromArchive(archive, FALSE);
    } else {
        WriteToArchive(archive);
    }
}

void CZavuGridRow::WriteToArchive(CArchive& archive) {
    // `ReadFromArchive` takes the fields in this order and with these types; derived rows add
    // theirs behind them.
    archive << m_dwData << IsGroup() << IsEnabled() << IsKeyRouting() << m_dwFlags << m_nLines;
}

BOOL CZavuGridRow::ReadFromArchive(CArchive& archive, BOOL testOnly) {
    constexpr int kMostLines = 10000;
    DWORD_PTR data = 0;
    BOOL isGroup = FALSE;
    BOOL enabled = FALSE;
    BOOL keyRouting = FALSE;
    DWORD flags = 0;
    int lines = 0;
    archive >> data >> isGroup >> enabled >> keyRouting >> flags >> lines;
    // Checked before anything is assigned, so that a bad archive leaves the row unchanged, and in
    // a test as well. The number multiplies the row's height: 0 would make the row vanish.
    if (lines < 1 || lines > kMostLines) {
        throw CArchiveException(CArchiveException::genericException);
    }
    if (!testOnly) {
        m_dwData = data;
        AllowSubItems(isGroup);
        Enable(enabled);
        EnableKeyRouting(keyRouting);
        m_dwFlags = flags;
        m_nLines = lines;
    }
    return TRUE;
}
