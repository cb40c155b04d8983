#include "engine/records/OlderCopies.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {

/// That were made behind a single one: more would take a brief look too long.
constexpr std::size_t mostNewPages = 32;

}  // namespace

void OlderCopies::enter(DataPages& pages) {
    keys_.clear();
    if (!rowKeys_.areThere()) {
        return;
    }
    const PageHeader own(pages.page());
    PageId behind = pages.id();
    PageId front = own.previous;
    bool isWhole = !front;
    for (std::size_t i = 0; front && i < mostNewPages && read(front); ++i) {
        const PageHeader header(page_.data());
        if (header.next != behind) {
            addRows(front, pages);
        }
        if (!header.previous || !store_.isLate(front, page_.data())) {
            isWhole = true;
            break;
        }
        behind = front;
        front = header.previous;
    }
    // Where a page between was not copied any more, the one behind may still name the oldest.
    if (!isWhole && read(own.next)) {
        const PageId oldest = PageHeader(page_.data()).previous;
        if (oldest != pages.id() && read(oldest)) {
            addRows(oldest, pages);
        }
    }
    std::ranges::sort(keys_);
}

/// Rows that nobody gives there must not be taken for repeated here. Of two pages that each name the other one as the
/// one in front, only the older has the say.
void OlderCopies::addRows(PageId id, DataPages& pages) {
    const bool isOlder = std::pair(lastChangeOf(page_.data()), id) < std::pair(lastChangeOf(pages.page()), pages.id());
    if (isOlder && !pages.misses(id)) {
        rowKeys_.addAll(keys_, page_.data());
    }
}

bool OlderCopies::have(const RowKey& key) const {
    return std::ranges::binary_search(keys_, key);
}

bool OlderCopies::read(PageId id) {
    return id && store_.readIfThere(id, page_.data()) && PageHeader(page_.data()).isLeafOf(owner_);
}

}  // namespace engine
