/*
 * Carries a grid's column arrangement and its chooser's state between the grid and a section of
 * the registry. Saving takes an `Arrangement` from the grid and writes it list by list, together
 * with the scale its widths belong to. Loading collects the lists into an `Arrangement`, converts
 * the widths from the stored scale and offers the whole to the grid, which may refuse it. Both
 * directions go through the same table of names, and both open their section with the same
 * `m_Known`.
 */
#include "uilib/grid/columns/GridState.h"

#include <algorithm>

#include "platform/base/objects/List.h"
#include "platform/base/objects/Map.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/foundation/settings/SavedScale.h"
#include "uilib/grid/GridCtrl.h"

namespace {

using Arrangement = CZavuGridColumnsInfo::Arrangement;
using StoredMap = CMap<int, int, int, int>;

class StoredList : public CList<int, int> {
public:
    StoredList() = default;
    explicit StoredList(const std::vector<int>& values) {
        std::ranges::for_each(values, [this](int value) { AddTail(value); });
    }

    /// For lists with one number for each column.
    void TakeIn(const StoredList& base, const StoredList& theirs) {
        // Numbers are matched by place, so lists of different lengths cannot be merged and this
        // one stays as it is.
        if (GetCount() != base.GetCount() || GetCount() != theirs.GetCount()) {
            return;
        }
        auto former = base.begin();
        auto stored = theirs.begin();
        for (int& value : *this) {
            // A value that still equals its base gives way to the stored one; a changed one stays.
            // Base 80, 100, 60 with own 80, 120, 60 and stored 90, 100, 70 gives 90, 120, 70. Both
            // iterators must advance on every turn, whichever value wins.
            value = value == *former++ ? *stored : value;
            ++stored;
        }
    }
};

constexpr LPCTSTR kWidths = u"ColumnWidth";
// `WriteTo` and `ReadFrom` both walk this table, so a list added here is saved and loaded. The
// names are keys of stored data, odd spelling included: a changed one no longer finds what was
// saved under it. `hasEachColumn` marks lists with one number per column, the others may be
// shorter.
constexpr struct {
    LPCTSTR name;
    std::vector<int> Arrangement::*list;
    bool hasEachColumn;
} kLists[] = {{u"Columns", &Arrangement::visible, true},
              {kWidths, &Arrangement::widths, true},
              {u"ColumnOrder", &Arrangement::order, false},
              {u"Groupping", &Arrangement::groups, false}};
constexpr LPCTSTR kChooserPlace = u"LastFieldChooserPos";
constexpr LPCTSTR kChooserVisible = u"IsFieldChooserVisible";
constexpr LPCTSTR kChooserThemed = u"IsFieldChooserThemed";
constexpr LPCTSTR kSorting = u"SortColumns";

/// Empty when the program keeps nothing.
CString SectionOf(LPCTSTR profile, int index) {
    const CString path = GetAppWorkspace() ? GetAppWorkspace()->GetRegSectionPath(u"ZAVUGrids") : CString();
    CString section;
    if (!path.IsEmpty()) {
        // The index keeps apart the grids that share a profile: index 2 ends in `ZAVUGrid-2`.
        section.Format(u"%sZAVUGrid-%d", path + profile, index);
    }
    return section;
}

bool IsOnSomeScreen(const CRect& place) {
    // Tests the range of both corners and does not ask for the monitors. `PtInRect` leaves out the
    // right and bottom edge, so 32766 is the largest coordinate accepted.
    constexpr CRect kAllScreens(-0x8000, -0x8000, 0x7FFF, 0x7FFF);
    return kAllScreens.PtInRect(place.TopLeft()) && kAllScreens.PtInRect(place.BottomRight());
}

}  // namespace

BOOL CZavuGridState::SaveState(LPCTSTR profile, int index) {
    const CString section = SectionOf(profile, index);
    if (section.IsEmpty()) {
        TellNothingIsKept();
        return FALSE;
    }
    // Without columns there is nothing to keep: its document could not be opened, perhaps.
    if (m_Grid.GetColumnCount() == 0) {
        return FALSE;
    }
    const CZavuSettingsSection store(section, CZavuSettingsSection::kWrite, m_Known);
    // The stored widths are read before anything is written, because their count tells for how
    // many columns the section was made. Five widths for a grid of seven columns make the grid
    // forget what it knew of the section.
    StoredList widths;
    store->ReadObject(kWidths, widths);
    // Nothing can be added to what is there for another scale, or for other columns.
    if (store && (!CZavuSavedScale(*store).IsPresent() || widths.GetCount() != m_Grid.GetColumnCount())) {
        m_Known[section].clear();
    }
    WriteTo(*store);
    return store ? TRUE : FALSE;
}

void CZavuGridState::WriteTo(CZavuRegistry& store) const {
    const Arrangement arrangement = m_Grid.GetColumnsInfoConst().GetArrangement();
    for (const auto& [name, member, hasEachColumn] : kLists) {
        StoredList list(arrangement.*member);
        hasEachColumn ? store.WriteShared(name, list) : store.WriteObject(name, list);
    }
    store.WriteRect(kChooserPlace, m_Grid.m_ChooserState.place);
    store.WriteInt(kChooserVisible, m_Grid.m_ChooserState.isVisible);
    store.WriteInt(kChooserThemed, m_Grid.m_ChooserState.isThemed);
    StoredMap sorting;
    // Copied into a `CMap`, the kind of map that `ReadFrom` reads back.
    for (const auto& [column, direction] : arrangement.sorting) {
        sorting[column] = direction;
    }
    store.WriteObject(kSorting, sorting);
    CZavuSavedScale::Store(store);
}

BOOL CZavuGridState::LoadState(LPCTSTR profile, int index) {
    const CZavuSettingsSection store(SectionOf(profile, index), CZavuSettingsSection::kRead, m_Known);
    const BOOL isLoaded = store && ReadFrom(*store);
    // Runs whether or not loading succeeded, and must come after it: it takes the grid's state as
    // it is now, without the entries that `SetArrangement` dropped.
    WriteTo(*store);
    return isLoaded;
}

// Everything about the columns is gathered in a local `Arrangement` first, so a refusal leaves the
// grid and the chooser untouched.
BOOL CZavuGridState::ReadFrom(const CZavuRegistry& store) {
    Arrangement arrangement;
    for (const auto& [name, member, hasEachColumn] : kLists) {
        // A list that is not stored stays empty; an empty order means by index.
        if (StoredList list; store.ReadObject(name, list)) {
            for (const int value : list) {
                (arrangement.*member).push_back(value);
            }
        }
    }
    const CZavuSavedScale scale(store);
    // Must happen before `SetArrangement`, which has no knowledge of the stored scale.
    std::ranges::transform(arrangement.widths, arrangement.widths.begin(),
                           [&scale](int width) { return scale.Convert(width); });
    if (StoredMap sorting; store.ReadObject(kSorting, sorting)) {
        for (const auto* pair = sorting.PGetFirstAssoc(); pair; pair = sorting.PGetNextAssoc(pair)) {
            arrangement.sorting[pair->key] = pair->value;
        }
    }
    if (!m_Grid.GetColumnsInfo().SetArrangement(arrangement)) {
        return FALSE;
    }
    auto& chooser = m_Grid.m_ChooserState;
    // A place out of range is ignored, and the chooser keeps the one it had.
    if (CRect place; store.ReadRect(kChooserPlace, place) && IsOnSomeScreen(place)) {
        chooser.place = place;
    }
    store.ReadInt(kChooserVisible, chooser.isVisible);
    store.ReadInt(kChooserThemed, chooser.isThemed);
    m_Grid.RefreshColumnChooser();
    // Marked before `AdjustLayout`, so that the layout already runs with the rebuild pending.
    m_Grid.SetRebuildPending();
    m_Grid.AdjustLayout();
    return TRUE;
}
