#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "tests/support/SqlType.h"
#include "tests/support/Storage.h"

namespace support {

/// Writes values that lie outside their rows: pieces on pages of their own, held together by a tree of links.
class LargeValues {
public:
    LargeValues(Storage& storage, AllocationUnit& unit, bool isServer2000);

    /// Stores the value and gives what stands in the row for it.
    std::string store(const SqlType& type, const Cell& cell);

    void finish();

    /// Told of every page that a value uses.
    std::function<void(PageId)> onPage;

private:
    struct Link {
        std::uint64_t end = 0;  // of the piece in the whole value
        RowId place;
    };

    RowId add(std::optional<Page>& page, PageType type, const std::string& record);
    std::string piece(std::uint16_t kind) const;
    std::vector<Link> storePieces(const std::string& unit, std::uint64_t times);
    /// Puts nodes above the links until a root can hold them; gives the number of levels added.
    std::uint16_t addNodes(std::vector<Link>& links);

    Storage& storage_;
    AllocationUnit& unit_;
    bool isServer2000_;
    std::optional<Page> data_;
    std::optional<Page> nodes_;
    std::uint32_t valueId_ = 0x7D0;
};

}  // namespace support
