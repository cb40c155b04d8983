#include "uilib/grid/exchange/GridSerializeManager.h"

#include <array>
#include <cstdlib>
#include <functional>
#include <limits>
#include <unordered_map>
#include <unordered_set>

#include "platform/app/transfer/OleDataObject.h"
#include "platform/base/Exception.h"
#include "platform/base/files/MemoryFile.h"
#include "platform/base/objects/Archive.h"
#include "platform/windows/transfer/Clipboard.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/exchange/GridReplacedItems.h"

namespace {

/// No row, position or count is larger, so that the sum of three stays a number.
constexpr int kLargestIndex = 1 << 29;

bool IsIndex(int number) {
    return number >= 0 && number <= kLargestIndex;
}

CZavuGridRange Shifted(const CZavuGridRange& range, int rows, int columns) {
    return {range.m_nLeft + columns, range.m_nTop + rows, range.m_nRight + columns, range.m_nBottom + rows};
}

int RowsOf(const CZavuGridRange& range) {
    return range.m_nBottom - range.m_nTop + 1;
}

int ColumnsOf(const CZavuGridRange& range) {
    return range.m_nRight - range.m_nLeft + 1;
}

/// Rows with rising ids, as blocks without gaps.
std::vector<CZavuGridRange> BlocksOf(const std::vector<int>& ids, int left, int right) {
    std::vector<CZavuGridRange> blocks;
    for (const int id : ids) {
        if (blocks.empty() || blocks.back().m_nBottom != id - 1) {
            blocks.emplace_back(left, id, right, id);
        }
        blocks.back().m_nBottom = id;
    }
    return blocks;
}

/// Not as an object of the archive, which would take a virtual row for an earlier one that lay at the same address.
void WriteOne(CArchive& archive, CObject& object) {
    archive.WriteClass(object.GetRuntimeClass());
    object.Serialize(archive);
}

void WriteRangeStart(CArchive& archive, const CZavuGridRange& range, UINT size) {
    archive << range.m_nTop << range.m_nLeft << RowsOf(range) << ColumnsOf(range) << size;
}

int ReadNumber(CArchive& archive) {
    int number = 0;
    archive >> number;
    return number;
}

/// False also when it throws.
bool Attempt(const auto& work) {
    try {
        return work();
    } catch (const CException&) {
        return false;
    }
}

bool ReadFrom(BYTE* data, UINT size, const auto& read) {
    return Attempt([&] {
        CMemFile file(data, size);
        CArchive archive(&file, CArchive::load);
        return read(archive);
    });
}

}  // namespace

BOOL CZavuGridSerializeManager::SetClipboardFormatType(DWORD flags) {
    if (!(flags & (Rows | Items))) {
        return FALSE;
    }
    m_Mode = (flags & Rows) ? Rows : Items;
    return TRUE;
}

CLIPFORMAT CZavuGridSerializeManager::GetClipboardFormat() const {
    return static_cast<CLIPFORMAT>(::RegisterClipboardFormat(GetClipboardFormatName()));
}

CString CZavuGridSerializeManager::GetClipboardFormatName() const {
    return IsRowsMode() ? u"ZAVUGridCtrlFmt1" : u"ZAVUGridCtrlFmt2";
}

void CZavuGridSerializeManager::CleanUp() {
    m_Ranges.clear();
    m_Origin = CZavuGridItemID(0, 0);
}

// ---- from the grid ----

BOOL CZavuGridSerializeManager::PrepareDataFromSelection() {
    const auto selected = FindSelection();
    return selected && std::ranges::all_of(*selected, [this](const CZavuGridRange& positions) {
               return Attempt([&] { return AddSerializedRange(positions); });
           });
}

std::optional<std::vector<CZavuGridRange>> CZavuGridSerializeManager::FindSelection() {
    CleanUp();
    if (IsRowsMode() && !m_Grid.NormalizeSelectedRows()) {
        return std::nullopt;
    }
    std::vector<CZavuGridRange> selected;
    CZavuGridRange all;
    for (const CZavuGridRange& range : IsRowsMode() ? GetSelectedBlocks() : m_Grid.GetSelectedRanges()) {
        if (CZavuGridRange positions = range.Normalized();
            positions.IsValid() && m_Grid.NormalizeRangeColumns(positions)) {
            selected.push_back(positions);
            m_Grid.UnionRange(all, positions);
        }
    }
    m_Origin = CZavuGridItemID(std::max(all.m_nTop, 0), std::max(all.m_nLeft, 0));
    return selected;
}

std::vector<CZavuGridRange> CZavuGridSerializeManager::GetSelectedBlocks() const {
    if (m_Grid.IsVirtualMode()) {
        return m_Grid.GetSelectedRanges();
    }
    std::vector<int> ids;
    for (const CZavuGridRow* row : m_Grid.CollectSelectedRows()) {
        ids.push_back(m_Grid.GetCurrentIdOf(*row));
    }
    std::ranges::sort(ids);
    ids.erase(std::unique(ids.begin(), ids.end()), ids.end());
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    return BlocksOf(ids, columns.GetFirstVisibleColumn(), columns.GetLastVisibleColumn());
}

bool CZavuGridSerializeManager::AddSerializedRange(const CZavuGridRange& positions) {
    CMemFile file;
    if (!WriteRange(file, positions)) {
        return false;
    }
    const auto size = static_cast<UINT>(file.GetLength());
    m_Ranges.push_back({Shifted(positions, -m_Origin.m_nRow, -m_Origin.m_nColumn), {file.Detach(), std::free}, size});
    return true;
}

bool CZavuGridSerializeManager::WriteRange(CFile& file, const CZavuGridRange& positions) const {
    constexpr ULONGLONG kMostBytes = std::numeric_limits<int>::max();
    CArchive archive(&file, CArchive::store);
    int count = 0;
    const auto write = [&](const CZavuGridRow& row) {
        IsRowsMode() ? WriteRow(archive, row) : WriteItems(archive, row, positions);
        ++count;
        return file.GetLength() <= kMostBytes;
    };
    m_Grid.ForEachRow(positions.m_nTop, positions.m_nBottom, write, true);
    if (IsRowsMode()) {
        WriteTree(archive, positions);
    }
    archive.Close();
    return count == RowsOf(positions) && file.GetLength() <= kMostBytes;
}

void CZavuGridSerializeManager::WriteItems(CArchive& archive, const CZavuGridRow& row,
                                           const CZavuGridRange& positions) const {
    const auto columns =
        std::span(m_Grid.GetColumnsInfoConst().GetShownColumns()).subspan(positions.m_nLeft, ColumnsOf(positions));
    // Hidden rows and headings keep their place without items: no cut clears those. Group rows have fewer than there
    // are columns.
    const auto end = m_Grid.IsRowShown(&row) && !row.IsHeading()
                         ? std::ranges::find_if(columns, [&row](int column) { return !row.GetItem(column); })
                         : columns.begin();
    archive << static_cast<int>(end - columns.begin());
    std::for_each(columns.begin(), end, [&](int column) {
        CZavuGridItem& item = *row.GetItem(column);
        CZavuGridRange merged;
        if (!item.GetMergedRange(merged)) {
            WriteOne(archive, item);
            return;
        }
        // A merged cell is one value, at its first item that is shown.
        CZavuGridItem covered;
        covered.SetItemFlags(CZavuGridItem::Covered);
        const bool isFirst = m_Grid.FindShownItem(merged) == item.GetGridItemID();
        WriteOne(archive, isFirst ? *item.GetMergedMainItem() : covered);
    });
}

void CZavuGridSerializeManager::WriteRow(CArchive& archive, const CZavuGridRow& row) const {
    WriteOne(archive, const_cast<CZavuGridRow&>(row));
    const int count = std::min(m_Grid.GetColumnCount(), row.GetItemCount());
    archive << count;
    for (int column = 0; column < count; ++column) {
        if (!row.GetItem(column)) {
            throw CNotSupportedException();
        }
        WriteOne(archive, *row.GetItem(column));
    }
}

void CZavuGridSerializeManager::WriteTree(CArchive& archive, const CZavuGridRange& positions) const {
    const auto write = [&](const CZavuGridRow& row) {
        const CZavuGridRow* const parent = row.GetTreeParent();
        archive << (parent ? m_Grid.GetCurrentIdOf(*parent) - m_Origin.m_nRow : -1);
        return true;
    };
    m_Grid.ForEachRow(positions.m_nTop, positions.m_nBottom, write, true);
    const auto writeState = [&](const CZavuGridRow& row) {
        archive << static_cast<int>(row.IsExpanded());
        return true;
    };
    m_Grid.ForEachRow(positions.m_nTop, positions.m_nBottom, writeState, true);
}

// ---- to and from bytes ----

void CZavuGridSerializeManager::WriteStart(CArchive& archive, int count) const {
    archive << static_cast<int>(m_Mode) << m_Origin.m_nRow << m_Origin.m_nColumn << count;
}

void CZavuGridSerializeManager::WriteSerializedRanges(CArchive& archive) const {
    WriteStart(archive, GetSerializedRangeCount());
    for (const auto& [range, data, size] : m_Ranges) {
        WriteRangeStart(archive, range, size);
        archive.Write(data.get(), size);
    }
}

BOOL CZavuGridSerializeManager::WriteToFile(CFile* file) const {
    return !m_Ranges.empty() && Attempt([&] {
        CArchive archive(file, CArchive::store);
        WriteSerializedRanges(archive);
        archive.Close();
        return true;
    });
}

HGLOBAL CZavuGridSerializeManager::WriteToGlobalBlock() const {
    CSharedFile file;
    return WriteToFile(&file) ? file.Detach() : nullptr;
}

HGLOBAL CZavuGridSerializeManager::WriteSelectionToGlobalBlock() {
    CSharedFile file;
    const auto selected = FindSelection();
    const auto write = [&](const auto& numbers) {
        CArchive archive(&file, CArchive::store);
        numbers(archive);
        archive.Close();
    };
    const auto writeRange = [&](const CZavuGridRange& positions) {
        const CZavuGridRange range = Shifted(positions, -m_Origin.m_nRow, -m_Origin.m_nColumn);
        const ULONGLONG start = file.GetPosition();
        const auto writeStart = [&](UINT size) {
            write([&](CArchive& archive) { WriteRangeStart(archive, range, size); });
        };
        writeStart(0);
        const ULONGLONG data = file.GetPosition();
        if (!WriteRange(file, positions)) {
            return false;
        }
        file.Seek(static_cast<LONGLONG>(start), CFile::begin);
        writeStart(static_cast<UINT>(file.GetLength() - data));
        file.Seek(0, CFile::end);
        return true;
    };
    const bool isDone = selected && !selected->empty() && Attempt([&] {
                            write([&](CArchive& archive) { WriteStart(archive, static_cast<int>(selected->size())); });
                            return std::ranges::all_of(*selected, writeRange);
                        });
    return isDone ? file.Detach() : nullptr;
}

bool CZavuGridSerializeManager::ReadSerializedRanges(CArchive& archive, ULONGLONG bytesLeft) {
    if (ReadNumber(archive) != m_Mode) {
        return false;
    }
    archive >> m_Origin.m_nRow >> m_Origin.m_nColumn;
    const int count = ReadNumber(archive);
    for (int index = 0; index < count; ++index) {
        int top = 0, left = 0, rows = 0, columns = 0;
        UINT size = 0;
        archive >> top >> left >> rows >> columns >> size;
        // Each row holds a count at least.
        if (!std::ranges::all_of(std::array{top, left, rows, columns}, IsIndex) || rows == 0 || columns == 0 ||
            size > bytesLeft || size / sizeof(int) < static_cast<UINT>(rows)) {
            return false;
        }
        bytesLeft -= size;
        const std::shared_ptr<BYTE> data(static_cast<BYTE*>(std::malloc(size)), std::free);
        if (!data || archive.Read(data.get(), size) != size) {
            return false;
        }
        m_Ranges.push_back({{left, top, left + columns - 1, top + rows - 1}, data, size});
    }
    return count > 0 && IsIndex(m_Origin.m_nRow) && IsIndex(m_Origin.m_nColumn);
}

BOOL CZavuGridSerializeManager::ReadFromFile(CFile* file) {
    CleanUp();
    const bool isRead = Attempt([&] {
        const ULONGLONG length = file->GetLength();
        CArchive archive(file, CArchive::load);
        return ReadSerializedRanges(archive, length);
    });
    if (!isRead) {
        CleanUp();
    }
    return isRead;
}

BOOL CZavuGridSerializeManager::ReadFromDataObject(const COleDataObject* data) {
    const std::unique_ptr<CFile> file(data ? data->GetFileData(GetClipboardFormat()) : nullptr);
    return file && ReadFromFile(file.get());
}

// ---- the ranges ----

BOOL CZavuGridSerializeManager::GetSerializedRange(int index, CZavuGridRange& range) const {
    if (index < 0 || index >= GetSerializedRangeCount()) {
        return FALSE;
    }
    range = m_Ranges[index].range;
    return TRUE;
}

const BYTE* CZavuGridSerializeManager::GetSerializedRangeData(int index, UINT& size) const {
    const bool isThere = index >= 0 && index < GetSerializedRangeCount();
    size = isThere ? m_Ranges[index].size : 0;
    return isThere ? m_Ranges[index].data.get() : nullptr;
}

BOOL CZavuGridSerializeManager::GetBoundingRange(CZavuGridRange& range, CZavuGridItemID origin) const {
    CZavuGridRange all;
    for (const SerializedRange& entry : m_Ranges) {
        m_Grid.UnionRange(all, entry.range);
    }
    if (!origin.IsNull()) {
        all = Shifted(all, origin.m_nRow, origin.m_nColumn);
    }
    range = m_Grid.PositionsToColumns(all);
    return !m_Ranges.empty() && range.IsValid() && (origin.IsNull() || range.m_nBottom < m_Grid.CountShownRows());
}

std::optional<std::vector<CZavuGridRange>> CZavuGridSerializeManager::GetRangesAt(CZavuGridItemID origin) const {
    if (CZavuGridRange all; !GetBoundingRange(all, origin)) {
        return std::nullopt;
    }
    std::vector<CZavuGridRange> ranges;
    for (const SerializedRange& entry : m_Ranges) {
        ranges.push_back(m_Grid.PositionsToColumns(Shifted(entry.range, origin.m_nRow, origin.m_nColumn)));
    }
    return ranges;
}

CZavuGridItemID CZavuGridSerializeManager::CalcPasteOrigin(CZavuGridItemID source, CZavuGridItemID target) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const int to = columns.IndexToOrder(target.m_nColumn);
    const auto limited = [](LONGLONG index) { return static_cast<int>(std::clamp<LONGLONG>(index, 0, kLargestIndex)); };
    if (source.IsNull()) {
        return CZavuGridItemID(limited(target.m_nRow), limited(to));
    }
    // Whole rows move only up and down, and whole columns only sideways.
    const bool spansColumns = std::ranges::any_of(m_Ranges, [&](const SerializedRange& entry) {
        return entry.range.m_nLeft == 0 && ColumnsOf(entry.range) == columns.GetColumnsEnd();
    });
    const bool spansRows = std::ranges::any_of(m_Ranges, [this](const SerializedRange& entry) {
        return entry.range.m_nTop == 0 && RowsOf(entry.range) == m_Grid.CountShownRows();
    });
    const int from = columns.IndexToOrder(source.m_nColumn);
    const int across = from < 0 || to < 0 || spansColumns ? 0 : to - from;
    const int down = source.m_nRow < 0 || target.m_nRow < 0 || spansRows ? 0 : target.m_nRow - source.m_nRow;
    return CZavuGridItemID(limited(LONGLONG{m_Origin.m_nRow} + down), limited(m_Origin.m_nColumn + across));
}

// ---- placing it ----

BOOL CZavuGridSerializeManager::CanPaste(int row, int column, BOOL move) {
    return CanDrop(row, column, -1, -1, move, FALSE);
}

bool CZavuGridSerializeManager::MeetsPartOfMerged(int row, int column) const {
    const auto targets = GetRangesAt(CalcPasteOrigin({}, CZavuGridItemID(row, column)));
    return !IsRowsMode() && targets && CutsMerged(*targets);
}

BOOL CZavuGridSerializeManager::DoPaste(int row, int column, BOOL move) {
    return Drop(row, column, -1, -1, move, FALSE);
}

BOOL CZavuGridSerializeManager::CanDrop(int row, int column, int sourceRow, int sourceColumn, BOOL move, BOOL after) {
    return Place(
        {CZavuGridItemID(row, column), CZavuGridItemID(sourceRow, sourceColumn), move != FALSE, after != FALSE, true});
}

BOOL CZavuGridSerializeManager::Drop(int row, int column, int sourceRow, int sourceColumn, BOOL move, BOOL after) {
    return Place(
        {CZavuGridItemID(row, column), CZavuGridItemID(sourceRow, sourceColumn), move != FALSE, after != FALSE, false});
}

bool CZavuGridSerializeManager::Place(const Request& request) {
    return !m_Ranges.empty() && (IsRowsMode() ? PasteRows(request) : PasteItems(request));
}

BOOL CZavuGridSerializeManager::ClearSource() {
    if (IsRowsMode()) {
        CZavuGridRowsToVisit sources(m_Grid);
        std::ranges::for_each(GetSourceRows(), [&](CZavuGridRow* row) { sources.Add(row); });
        TellOfItems(sources);
        const int count = m_Grid.RemoveRows(CZavuGridRowList(sources.GetRows()));
        m_Grid.AdjustLayout();
        return count > 0;
    }
    const auto sources = GetRangesAt(m_Origin);
    return sources && m_Grid.ClearRanges(*sources);
}

// ---- as items ----

bool CZavuGridSerializeManager::CutsMerged(const std::vector<CZavuGridRange>& ranges) const {
    return std::ranges::any_of(ranges, [this](CZavuGridRange range) { return m_Grid.ExpandRangeToMerged(range); });
}

bool CZavuGridSerializeManager::PasteItems(const Request& request) {
    const CZavuGridItemID origin = CalcPasteOrigin(request.source, request.target);
    const auto targets = GetRangesAt(origin);
    const auto sources = request.move ? GetRangesAt(m_Origin) : std::vector<CZavuGridRange>();
    Trial trial;
    if (m_Grid.m_Options.readOnly || !targets || !sources || !ReadItems(origin, &trial) || trial.filled.empty()) {
        return false;
    }
    const auto mayClear = [this](const CZavuGridRange& range) { return m_Grid.CanClearRange(range); };
    if (!std::ranges::all_of(*sources, mayClear) || CutsMerged(*targets)) {
        return false;
    }
    if (request.testOnly) {
        return true;
    }
    const UINT moves = m_Grid.GetMoveCount();
    if ((trial.meetsValue || trial.meetsHidden) && !m_Grid.ConfirmReplacing(trial.meetsHidden)) {
        return false;
    }
    // The answer is for the cells that the user saw.
    if (m_Grid.GetMoveCount() != moves || !ReplaceItems(origin, *sources)) {
        return false;
    }
    std::ranges::transform(trial.filled, trial.filled.begin(),
                           [this](const CZavuGridRange& range) { return m_Grid.PositionsToColumns(range); });
    // The owner, who has heard of the values, may have brought other rows there.
    if (m_Grid.GetMoveCount() == moves) {
        SelectRanges(trial.filled);
    }
    return true;
}

bool CZavuGridSerializeManager::ReplaceItems(CZavuGridItemID origin, const std::vector<CZavuGridRange>& sources) {
    // A derived row or the owner may still refuse what passed the trial. Clearing takes no more than values.
    CZavuGridReplacedItems replaced(m_Grid);
    for (const CZavuGridRange& range : sources) {
        const auto keep = [&](const CZavuGridRow& row) {
            for (const int column : m_Grid.GetColumnsInfoConst().GetColumnsBetween(range.m_nLeft, range.m_nRight)) {
                if (const CZavuGridItem* item = row.GetItem(column)) {
                    replaced.KeepValue(*item);
                    if (const CZavuGridItem* main = item->GetMergedMainItem(); main && main != item) {
                        replaced.KeepValue(*main);
                    }
                }
            }
            return true;
        };
        m_Grid.ForEachRow(range.m_nTop, range.m_nBottom, keep, true);
    }
    const UINT moves = m_Grid.GetMoveCount();
    if ((sources.empty() || m_Grid.ClearRanges(sources)) && m_Grid.GetMoveCount() == moves && ReadItems(origin)) {
        return true;
    }
    replaced.PutBack();
    return false;
}

bool CZavuGridSerializeManager::ReadItems(CZavuGridItemID origin, Trial* trial) {
    // A copy: the owner hears of each item, and may use the clipboard meanwhile.
    const bool isRead = std::ranges::all_of(std::vector(m_Ranges), [&](const SerializedRange& entry) {
        if (trial) {
            trial->filled.emplace_back();
        }
        return ReadFrom(entry.data.get(), entry.size, [&](CArchive& archive) {
            return ReadItems(archive, Shifted(entry.range, origin.m_nRow, origin.m_nColumn), trial);
        });
    });
    if (trial) {
        std::erase_if(trial->filled, std::not_fn(&CZavuGridRange::IsValid));
    }
    return isRead;
}

bool CZavuGridSerializeManager::ReadItems(CArchive& archive, const CZavuGridRange& positions, Trial* trial) {
    for (int id = positions.m_nTop; id <= positions.m_nBottom; ++id) {
        const int count = ReadNumber(archive);
        if (count < 0 || count > ColumnsOf(positions)) {
            return false;
        }
        for (int position = positions.m_nLeft; position < positions.m_nLeft + count; ++position) {
            const int column = m_Grid.GetColumnsInfoConst().OrderToIndex(position);
            CZavuGridRow* row = m_Grid.GetRow(id);
            const CZavuGridItem* item = row ? row->GetItem(column) : nullptr;
            // The value of merged cells is their main item's, also while its column is hidden.
            if (CZavuGridRange merged;
                item && item->GetMergedRange(merged) && m_Grid.FindShownItem(merged) == item->GetGridItemID()) {
                item = item->GetMergedMainItem();
            }
            const bool hasValue = item && item->HasContent();
            if (!item || !m_Grid.ReadRowItems(archive, item->GetOwnerRow(), item->GetColumn(), trial != nullptr)) {
                return false;
            }
            if (trial && !m_Grid.HasReadCovered()) {
                m_Grid.UnionRange(trial->filled.back(), {position, id, position, id});
                trial->meetsValue |= hasValue;
                trial->meetsHidden |= !m_Grid.IsRowShown(row);
            }
        }
    }
    return true;
}

void CZavuGridSerializeManager::SelectRanges(const std::vector<CZavuGridRange>& ranges) {
    DWORD how = GridSelect::Replace;
    for (const CZavuGridRange& range : ranges) {
        m_Grid.SetCurSel(CZavuGridItemID(range.m_nTop, range.m_nLeft),
                         std::exchange(how, GridSelect::Add) | GridSelect::ByMouse, FALSE);
        m_Grid.SetCurSel(CZavuGridItemID(range.m_nBottom, range.m_nRight), GridSelect::Extend | GridSelect::Drag,
                         FALSE);
    }
    m_Grid.Invalidate();
}

// ---- as rows ----

bool CZavuGridSerializeManager::PasteRows(const Request& request) {
    const int target = CalcPasteOrigin({}, request.target).m_nRow + request.after;
    const auto surrounds = [&](const SerializedRange& entry) {
        return m_Origin.m_nRow + entry.range.m_nTop < target && target <= m_Origin.m_nRow + entry.range.m_nBottom;
    };
    if (m_Grid.IsVirtualMode() || m_Grid.GetColumnCount() == 0 || target > m_Grid.CountShownRows() ||
        (!request.source.IsNull() && std::ranges::any_of(m_Ranges, surrounds))) {
        return false;
    }
    NewRows rows;
    for (const SerializedRange& entry : m_Ranges) {
        const auto read = [&](CArchive& archive) { return ReadRows(archive, entry.range, target, rows); };
        if (!ReadFrom(entry.data.get(), entry.size, read)) {
            return false;
        }
    }
    if (!JoinTree(rows)) {
        return false;
    }
    if (request.testOnly) {
        return true;
    }
    // Found before anything moves: in a sorted grid no count could follow them.
    const bool isFromHere = request.move || !request.source.IsNull();
    const CZavuGridRowList sources = isFromHere ? GetSourceRows() : CZavuGridRowList();
    RowPlace place = FindRowPlace(target - request.after, request.after, sources);
    CZavuGridRowsToVisit inserted(m_Grid);
    for (NewRow& entry : rows) {
        if (!entry.row) {
            continue;
        }
        if (const CZavuGridRow* former =
                m_Grid.IsOrdered() && request.move ? RowAt(m_Origin.m_nRow + entry.id) : nullptr) {
            // A row that is moved within an order stays where that puts it, and in its tree.
            place = {m_Grid.FindRow(former), former->GetTreeParent(), former};
        }
        CZavuGridRowList added = {entry.row.get()};
        entry.row->CollectSubItems(added, TRUE);
        std::ranges::for_each(added, [&](CZavuGridRow* row) { inserted.Add(row); });
        entry.row->SetParent(place.parent, place.next);
        place.position < m_Grid.GetRowCount() ? m_Grid.InsertRowBefore(place.position, entry.row.release(), FALSE)
                                              : m_Grid.AddRow(entry.row.release(), FALSE);
        place.position += static_cast<int>(added.size());
    }
    if (request.move) {
        m_Grid.RemoveRows(sources);
    }
    m_Grid.AdjustLayout();
    SelectRows(inserted.GetRows());
    // The owner of both grids hears last where they are now.
    m_Grid.ClearDragSource();
    TellOfItems(inserted);
    return true;
}

void CZavuGridSerializeManager::TellOfItems(const CZavuGridRowsToVisit& rows) {
    for (CZavuGridRow* const& row : rows.GetRows()) {
        for (int column = 0; row && column < row->GetItemCount(); ++column) {
            if (CZavuGridItem* item = row->GetItem(column)) {
                item->NotifyChanged();
            }
        }
    }
}

bool CZavuGridSerializeManager::ReadRows(CArchive& archive, const CZavuGridRange& range, int firstId, NewRows& rows) {
    const std::size_t first = rows.size();
    for (int id = range.m_nTop; id <= range.m_nBottom; ++id) {
        std::unique_ptr<CZavuGridRow> row(m_Grid.ReadRow(archive, firstId + static_cast<int>(rows.size())));
        const int items = row ? ReadNumber(archive) : -1;
        if (items < 0 || items > m_Grid.GetColumnCount()) {
            return false;
        }
        for (int column = 0; column < items; ++column) {
            if (!m_Grid.ReadRowItem(archive, row.get(), column)) {
                return false;
            }
        }
        rows.push_back({std::move(row), id});
    }
    // Data that says nothing of a tree, or of what is folded in it, ends here.
    static_cast<void>(Attempt([&] {
        const std::span added = std::span(rows).subspan(first);
        std::ranges::for_each(added, [&](NewRow& entry) { entry.parentId = ReadNumber(archive); });
        std::ranges::for_each(added, [&](NewRow& entry) { entry.isExpanded = ReadNumber(archive) != 0; });
        return true;
    }));
    // Each grid makes its own groups.
    std::erase_if(rows, [](const NewRow& entry) { return entry.row->GetRowFlags() & CZavuGridRow::kAutoGroupFlag; });
    return true;
}

bool CZavuGridSerializeManager::JoinTree(NewRows& rows) {
    constexpr int kMostLevels = 1000;
    std::unordered_map<int, CZavuGridRow*> rowsById;
    std::unordered_map<const CZavuGridRow*, CZavuGridRow*> parents;
    for (const NewRow& entry : rows) {
        rowsById.emplace(entry.id, entry.row.get());
    }
    for (const NewRow& entry : rows) {
        if (const auto parent = rowsById.find(entry.parentId); parent != rowsById.end() && parent->second->IsGroup()) {
            parents.emplace(entry.row.get(), parent->second);
        }
    }
    // A row below itself has no end of parents.
    for (const auto& [row, parent] : parents) {
        int levels = 1;
        for (auto above = parents.find(parent); above != parents.end(); above = parents.find(above->second)) {
            if (++levels > kMostLevels) {
                return false;
            }
        }
    }
    for (NewRow& entry : rows) {
        if (const auto parent = parents.find(entry.row.get()); parent != parents.end()) {
            parent->second->AddSubItem(entry.row.release());
        }
    }
    for (const NewRow& entry : rows) {
        rowsById.at(entry.id)->Expand(entry.isExpanded);
    }
    return true;
}

CZavuGridRowList CZavuGridSerializeManager::GetSourceRows() const {
    // Only those that were copied: a sub-row outside the ranges would be lost.
    CZavuGridRowList rows;
    const auto add = [&rows](CZavuGridRow& row) { return rows.push_back(&row), true; };
    for (const SerializedRange& entry : m_Grid.IsVirtualMode() ? std::vector<SerializedRange>() : m_Ranges) {
        m_Grid.ForEachRow(m_Origin.m_nRow + entry.range.m_nTop, m_Origin.m_nRow + entry.range.m_nBottom, add, true);
    }
    return rows;
}

CZavuGridRow* CZavuGridSerializeManager::RowAt(int id) const {
    const CZavuGridRowList& shown = m_Grid.GetDisplayRows();
    return id >= 0 && id < static_cast<int>(shown.size()) ? shown[id] : nullptr;
}

CZavuGridSerializeManager::RowPlace CZavuGridSerializeManager::FindRowPlace(int id, bool after,
                                                                            const CZavuGridRowList& sources) const {
    CZavuGridRow* row = RowAt(id);
    if (m_Grid.IsOrdered() || !row) {
        // The order decides where they are seen. Headings are no rows of the grid's own.
        for (id += after; (row = RowAt(id)); ++id) {
            if (const int position = m_Grid.FindRow(row); position >= 0) {
                return {position};
            }
        }
        return {m_Grid.GetRowCount()};
    }
    const auto isSource = [&](const CZavuGridRow* each) { return std::ranges::find(sources, each) != sources.end(); };
    if (after && row->IsExpandable() && row->IsExpanded() && !isSource(row)) {
        return {m_Grid.FindRow(row) + 1, row, row->GetSubItem(0)};
    }
    while (row->GetTreeParent() && isSource(row->GetTreeParent())) {
        row = row->GetTreeParent();
    }
    CZavuGridRow* const parent = row->GetTreeParent();
    if (!after) {
        return {m_Grid.FindRow(row), parent, row};
    }
    CZavuGridRowList below = {row};
    row->CollectSubItems(below, TRUE);
    int index = parent ? parent->GetSubItemsCount() : 0;
    while (index > 0 && parent->GetSubItem(index - 1) != row) {
        --index;
    }
    return {m_Grid.FindRow(below.back()) + 1, parent, parent ? parent->GetSubItem(index) : nullptr};
}

void CZavuGridSerializeManager::SelectRows(const CZavuGridRowList& rows) {
    // The owner heard of the layout, and may have removed some.
    const std::unordered_set<const CZavuGridRow*> wanted(rows.begin(), rows.end());
    // What a filter hides in a folder stays hidden when that is moved.
    CZavuGridRowList seen;
    std::ranges::copy_if(rows, std::back_inserter(seen), [&](const CZavuGridRow* row) {
        return row && !(row->GetTreeParent() && wanted.contains(row->GetTreeParent()));
    });
    m_Grid.KeepInSight(seen);
    const CZavuGridRowList& shown = m_Grid.GetDisplayRows();
    std::vector<int> ids;
    for (int id = 0; id < static_cast<int>(shown.size()); ++id) {
        // The first row of a range becomes the current one, and would come into view.
        const bool goesOn = !ids.empty() && ids.back() == id - 1;
        if (wanted.contains(shown[id]) && (goesOn || m_Grid.IsRowShown(shown[id]))) {
            ids.push_back(id);
        }
    }
    std::vector<CZavuGridRange> blocks = BlocksOf(ids, -1, -1);
    if (blocks.size() > CZavuGridSelection::kMostPieces) {
        blocks.resize(1);
    }
    SelectRanges(blocks);
}
