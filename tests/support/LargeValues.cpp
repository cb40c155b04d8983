/*
 * Cuts a value into pieces, writes them as records on pages and builds nodes of links above them
 * until few enough links remain for a root. store drives this: it calls storePieces, then
 * addNodes, and returns the bytes that the caller puts in the row. Two pages stay open from one
 * call to the next, one for pieces and roots and one for nodes. A page is written when the next
 * record no longer fits it, or by finish, which therefore has to follow the last store.
 */
#include "tests/support/LargeValues.h"

#include "tests/support/Bytes.h"

namespace support {

namespace {

constexpr std::uint16_t smallRoot = 0, innerNode = 2, dataPiece = 3, root2000 = 4, root2005 = 5;
constexpr std::size_t largestPiece = 8040;
constexpr std::size_t linksOfRoot = 5;
// A full node takes 20 + 501 * 16 = 8036 bytes, which with its slot still fits an empty page.
constexpr std::size_t linksOfNode = 501;
constexpr std::size_t rootSize = 84;
// A small root has 20 bytes before its data, so 20 + 64 gives the 84 bytes of rootSize. A root
// with five links comes to the same: 24 + 5 * 12.
constexpr std::size_t largestSmallRoot = 64;
constexpr std::uint8_t rootInRow = 4, overflowInRow = 2;

void setLength(std::string& record) {
    put<std::uint16_t>(record.data() + 2, static_cast<std::uint16_t>(record.size()));
}

/// Roots keep their size; what is not in use is left from before.
void padRoot(std::string& record) {
    record.resize(rootSize, '\x5A');
    setLength(record);
}

}  // namespace

LargeValues::LargeValues(Storage& storage, AllocationUnit& unit, bool isServer2000)
    : storage_(storage), unit_(unit), isServer2000_(isServer2000) {}

std::string LargeValues::piece(std::uint16_t kind) const {
    // The length is given because the literal has zeros in it. Bytes 2 and 3 wait for setLength,
    // which has to run once the record is complete.
    std::string record("\x08\0\0\0", 4);
    append<std::uint64_t>(record, static_cast<std::uint64_t>(valueId_) << 16);
    append<std::uint16_t>(record, kind);
    return record;
}

RowId LargeValues::add(std::optional<Page>& page, PageType type, const std::string& record) {
    if (page && !page->fits(record.size())) {
        storage_.write(*page);
        page.reset();
    }
    if (!page) {
        page.emplace(type, unit_.take(), unit_.owner());
    }
    // Runs for each record, so one page can be reported several times.
    if (onPage) {
        onPage(page->id());
    }
    return {page->id(), page->add(record)};
}

// The value is `unit` repeated `times` times and is never built as a whole. Each link keeps the
// end of its piece counted from the start of the value: 10000 bytes give the ends 8040 and 10000.
// An empty value gives no links.
std::vector<LargeValues::Link> LargeValues::storePieces(const std::string& unit, std::uint64_t times) {
    std::vector<Link> links;
    const std::uint64_t size = unit.size() * times;
    for (std::uint64_t at = 0; at < size;) {
        std::string record = piece(dataPiece);
        const std::size_t head = record.size();
        const std::size_t length = static_cast<std::size_t>(std::min<std::uint64_t>(largestPiece, size - at));
        while (record.size() < head + length) {
            // Finds where in the unit to go on, as a piece can begin in the middle of one. With a
            // unit of 7 bytes the second piece begins at 8040 % 7 = 4, and append stops at the end
            // of the unit, so the loop comes round again.
            const std::size_t from = (at + record.size() - head) % unit.size();
            record.append(unit, from, head + length - record.size());
        }
        setLength(record);
        at += length;
        links.push_back({at, add(data_, PageType::LargeValues, record)});
    }
    return links;
}

// Each turn replaces the links by those of the nodes above them. 1100 links become nodes of 501,
// 501 and 98, so three links remain and the result is 1; five links or fewer stay as they are and
// give 0.
std::uint16_t LargeValues::addNodes(std::vector<Link>& links) {
    std::uint16_t level = 0;
    while (links.size() > linksOfRoot) {
        std::vector<Link> above;
        std::uint64_t before = 0;
        for (std::size_t first = 0; first < links.size(); first += linksOfNode) {
            const std::size_t count = std::min(linksOfNode, links.size() - first);
            std::string record = piece(innerNode);
            append<std::uint16_t>(record, linksOfNode);
            append<std::uint16_t>(record, static_cast<std::uint16_t>(count));
            append<std::uint16_t>(record, level);
            for (std::size_t i = first; i < first + count; ++i) {
                // Ends within a node count from where the node begins, while the link to the node
                // itself keeps its end in the whole value.
                append<std::uint64_t>(record, links[i].end - before);
                record += links[i].place.stored();
            }
            setLength(record);
            const std::uint64_t end = links[first + count - 1].end;
            above.push_back({end, add(nodes_, PageType::LargeNodes, record)});
            before = end;
        }
        links = std::move(above);
        ++level;
    }
    return level;
}

std::string LargeValues::store(const SqlType& type, const Cell& cell) {
    // Raised before any record is made, because piece() puts the number into all records of the
    // value.
    ++valueId_;
    const bool isFilled = cell.kind() == Cell::Kind::Filled;
    // A filled cell is a text and a count; the text is encoded once and repeated later.
    const std::string unit = type.encode(isFilled ? Cell(cell.text()) : cell);
    const std::uint64_t times = isFilled ? static_cast<std::uint64_t>(cell.number()) : 1;

    // A short value of an old type goes into the root itself, an empty one too.
    if (type.isOldLarge() && unit.size() * times <= largestSmallRoot) {
        std::string record = piece(smallRoot);
        append<std::uint16_t>(record, static_cast<std::uint16_t>(unit.size() * times));
        append<std::uint32_t>(record, 0);
        for (std::uint64_t i = 0; i < times; ++i) {
            record += unit;
        }
        padRoot(record);
        return raw(static_cast<std::uint64_t>(valueId_) << 16) + add(data_, PageType::LargeValues, record).stored();
    }

    std::vector<Link> links = storePieces(unit, times);
    const std::uint16_t level = addNodes(links);
    std::string entries;
    for (const Link& link : links) {
        append<std::uint32_t>(entries, static_cast<std::uint32_t>(link.end));
        entries += link.place.stored();
    }
    if (type.isOldLarge()) {
        std::string record = piece(isServer2000_ ? root2000 : root2005);
        append<std::uint16_t>(record, linksOfRoot);
        append<std::uint16_t>(record, static_cast<std::uint16_t>(links.size()));
        append<std::uint16_t>(record, level);
        append<std::uint32_t>(record, 0);
        record += entries;
        padRoot(record);
        return raw(static_cast<std::uint64_t>(valueId_) << 16) + add(data_, PageType::LargeValues, record).stored();
    }
    // Other types have the root in the row: 12 bytes and 12 for each link, so 24 for one piece and
    // at most 72.
    std::string inRow{static_cast<char>(type.mayBeLarge() ? rootInRow : overflowInRow), static_cast<char>(level), '\0',
                      '\0'};
    append<std::uint32_t>(inRow, 1);
    append<std::uint32_t>(inRow, valueId_);
    return inRow + entries;
}

void LargeValues::finish() {
    for (std::optional<Page>* page : {&data_, &nodes_}) {
        if (*page) {
            storage_.write(**page);
            page->reset();
        }
    }
}

}  // namespace support
