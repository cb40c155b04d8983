#include "uilib/grid/input/PostedEditRecords.h"

#include <deque>

namespace {

/// So many stay after their messages were taken: a handler may run a message loop of its own while it holds one.
constexpr std::size_t kKept = 64;

std::deque<ZAVU_GRID_ITEM_INFO>& Records() {
    // Never destroyed, since items of global grids ask for it at the program's end.
    static auto* const records = new std::deque<ZAVU_GRID_ITEM_INFO>;
    return *records;
}

}  // namespace

void CZavuPostedEditRecords::Post(HWND owner, WPARAM controlId, const ZAVU_GRID_ITEM_INFO& record) {
    std::deque<ZAVU_GRID_ITEM_INFO>& records = Records();
    const UINT message = ROVA_GRID_ITEM_ENDINPLACEEDIT;
    if (MSG waiting; records.size() >= 2 * kKept && !::PeekMessage(&waiting, nullptr, message, message, PM_NOREMOVE)) {
        records.erase(records.begin(), records.end() - kKept);
    }
    ::PostMessage(owner, message, controlId, reinterpret_cast<LPARAM>(&records.emplace_back(record)));
}

void CZavuPostedEditRecords::Forget(const CZavuGridItem* item) {
    for (ZAVU_GRID_ITEM_INFO& record : Records()) {
        if (record.pItem == item) {
            record.pItem = nullptr;
        }
    }
}
