#include "engine/records/CompressedRecord.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/pages/PageStore.h"
#include "engine/records/CompactRecord.h"
#include "engine/records/Record.h"
#include "engine/records/ValueOrder.h"
#include "engine/values/Scsu.h"
#include "engine/values/Value.h"
#include "engine/values/VarDecimal.h"

namespace engine {

namespace {

constexpr const char* notExpanded = "this compressed value can't be understood";

// --- From as few bytes as a value needs to the ones that an ordinary record holds

template <char filler>
bool expandFilled(std::string& out, const StoredColumn& column, std::string_view compact) {
    if (compact.size() > column.length) {
        return false;
    }
    out += compact;
    out.append(column.length - compact.size(), filler);
    return true;
}

/// A number of eight bytes, most significant first, without the zeros in front.
bool expandTimestamp(std::string& out, const StoredColumn& column, std::string_view compact) {
    if (compact.size() > column.length) {
        return false;
    }
    out.append(column.length - compact.size(), '\0');
    out += compact;
    return true;
}

bool expandDecimal(std::string& out, const StoredColumn& column, std::string_view compact) {
    return expandVarDecimal(out, compact, column.precision, column.scale);
}

/// Two bytes a character or, told by an odd length, compressed. A compressed text whose length would be even has a tag
/// without effect at its end.
bool expandUnicode(std::string& out, const StoredColumn& column, std::string_view compact) {
    const bool isCompressed = compact.size() % sizeof(char16_t) != 0;
    const std::size_t begin = out.size();
    if (!isCompressed) {
        out += compact;
    } else if (!appendFromScsu(out, compact)) {
        return false;
    }
    if (column.length != 0 && out.size() - begin > column.length) {
        return false;
    }
    if (static_cast<TypeId>(column.typeId) == TypeId::NChar) {
        while (out.size() - begin < column.length) {
            out.append({' ', '\0'});
        }
    }
    return true;
}

using Expand = bool (*)(std::string& out, const StoredColumn& column, std::string_view compact);

/// nullptr: stored as in ordinary records. Not for values of an uncertain order.
Expand expansionOf(const StoredColumn& column) {
    switch (static_cast<TypeId>(column.typeId)) {
        case TypeId::SmallInt:
        case TypeId::Int:
        case TypeId::BigInt:
        case TypeId::Money:
        case TypeId::SmallMoney:
        case TypeId::DateTime:
            return expandNumber;
        case TypeId::Decimal:
        case TypeId::Numeric:
            return expandDecimal;
        case TypeId::TinyInt:
        case TypeId::Bit:
        case TypeId::Binary:
        case TypeId::UniqueIdentifier:
            return expandFilled<'\0'>;
        case TypeId::Timestamp:
            return expandTimestamp;
        case TypeId::Char:
            return expandFilled<' '>;
        case TypeId::NChar:
            return expandUnicode;
        case TypeId::NVarChar:
            return column.length != 0 ? expandUnicode : nullptr;  // "(max)" is never compressed
        default:
            return nullptr;
    }
}

// --- What a page's records have in common

/// What stands behind the header of a compressed page: values that others begin with, and values that occur often.
///
///     u8 flags, u16 number of changes, u16 end of each part that follows; the anchor, a record whose columns others
///     begin with; the dictionary: u16 count, u16 end of each value counted from the first one, the values
///
/// What the ends of the parts count from is not certain. They aren't needed: the anchor tells its own.
class PageInfo {
public:
    /// Keeps pointing into `page`.
    bool parse(std::string_view page) {
        constexpr std::size_t headerSize = 96;
        constexpr std::size_t headLength = 3;
        constexpr std::uint8_t recordFlag = 0x1, anchorFlag = 0x2, dictionaryFlag = 0x4;
        hasAnchor_ = false;
        dictionary_.clear();
        const auto flags = numberAt<std::uint8_t>(page, headerSize);
        if ((flags & recordFlag) != 0) {
            return true;  // the first row: the page isn't full yet
        }
        const bool hasDictionary = (flags & dictionaryFlag) != 0;
        hasAnchor_ = (flags & anchorFlag) != 0;
        const std::size_t parts = std::size_t{hasAnchor_} + std::size_t{hasDictionary};
        std::string_view rest =
            page.substr(std::min(headerSize + headLength + parts * sizeof(std::uint16_t), page.size()));
        if (hasAnchor_) {
            if (!anchor_.parse(rest) || anchor_.kind() == CompactRecord::Kind::Stub) {
                return false;
            }
            rest.remove_prefix(anchor_.size());
        }
        return !hasDictionary || parseDictionary(rest);
    }

    /// The value that others of this column may begin with, or nullptr.
    const CompactField* anchor(std::size_t column) const {
        const bool isThere = hasAnchor_ && column < anchor_.fields().size() &&
                             anchor_.fields()[column].kind == CompactField::Kind::Bytes;
        return isThere ? &anchor_.fields()[column] : nullptr;
    }

    const std::vector<std::string_view>& dictionary() const { return dictionary_; }

private:
    bool parseDictionary(std::string_view bytes) {
        const std::size_t count = numberAt<std::uint16_t>(bytes, 0);
        const std::size_t first = (count + 1) * sizeof(std::uint16_t);
        std::size_t begin = first;
        for (std::size_t index = 0; index < count; ++index) {
            const std::size_t end = first + numberAt<std::uint16_t>(bytes, (index + 1) * sizeof(std::uint16_t));
            if (end < begin || end > bytes.size()) {
                return false;
            }
            dictionary_.push_back(bytes.substr(begin, end - begin));
            begin = end;
        }
        return true;
    }

    bool hasAnchor_ = false;
    CompactRecord anchor_;
    std::vector<std::string_view> dictionary_;
};

class Decoder : public CompressedRecords {
public:
    explicit Decoder(const Rowset& rowset) : hasPages_(rowset.compression == Compression::Page) {
        for (const StoredColumn& column : rowset.columns) {
            const bool isUncertain = !column.isDropped && hasUncertainOrder(column);
            columns_.push_back({column, column.isDropped || isUncertain ? nullptr : expansionOf(column), isUncertain});
        }
    }

    bool enter(std::string_view page) override {
        bytes_ = page;
        hasLookedAround_ = false;
        return !hasPages_ || page_.parse(page);
    }

    Result read(std::string_view record, std::span<StoredField> fields) override {
        if (!record_.parse(record)) {
            return Result::Broken;
        }
        if (!isRow(record_)) {
            return Result::Skip;
        }
        for (std::size_t index = 0; index < columns_.size(); ++index) {
            fields[index] = readField(columns_[index]);
        }
        return fitsPage(fields) ? Result::Row : Result::Broken;
    }

    bool hasAllColumns() const override { return record_.fields().size() == columns_.size(); }
    std::size_t size() const override { return record_.size(); }

private:
    struct Target {
        StoredColumn column;
        Expand expand;
        bool isOrderUncertain;
        std::string bytes{};  // of the current row, where they differ from the stored ones
    };

    /// Compressed or not, a row must have room on a page. Only letters may take half of theirs.
    bool fitsPage(std::span<const StoredField> fields) const {
        std::size_t room = 0;
        for (std::size_t index = 0; index < columns_.size(); ++index) {
            const auto type = static_cast<TypeId>(columns_[index].column.typeId);
            const bool isWide = type == TypeId::NChar || type == TypeId::NVarChar;
            room += fields[index].bytes.size() / (isWide ? sizeof(char16_t) : 1);
        }
        return room <= largestRow;
    }

    static bool isRow(const CompactRecord& record) {
        return record.kind() == CompactRecord::Kind::Row || record.kind() == CompactRecord::Kind::Forwarded;
    }

    StoredField readField(Target& target) {
        if (target.column.order <= 0) {
            return {StoredField::State::Broken, {}, "this column's place is lost"};
        }
        const auto place = static_cast<std::size_t>(target.column.order - 1);
        if (place >= record_.fields().size()) {
            return {StoredField::State::AddedLater, {}, nullptr};
        }
        const CompactField& field = record_.fields()[place];
        switch (field.kind) {
            case CompactField::Kind::Null:
                return {};
            case CompactField::Kind::True:
                return {StoredField::State::Bytes, {"\1", 1}, nullptr};
            case CompactField::Kind::Outside:
                return {StoredField::State::Outside, field.bytes, nullptr};
            case CompactField::Kind::Bytes:
            case CompactField::Kind::Symbol:
                break;
        }
        std::string_view compact;
        std::string joined;
        if (!findShared(place, field, compact, joined)) {
            return {StoredField::State::Broken, {}, notExpanded};
        }
        target.bytes.clear();
        if (target.isOrderUncertain) {
            if (!expandUncertain(target, compact)) {
                return {StoredField::State::Broken, {}, notExpanded};
            }
        } else if (target.expand == nullptr) {
            if (joined.empty()) {
                return {StoredField::State::Bytes, compact, nullptr};
            }
            target.bytes = std::move(joined);
        } else if (!target.expand(target.bytes, target.column, compact)) {
            return {StoredField::State::Broken, {}, notExpanded};
        }
        return {StoredField::State::Bytes, target.bytes, nullptr};
    }

    /// All values of a type on a page have one order.
    bool expandUncertain(Target& target, std::string_view compact) {
        lookAround();
        const OrderVotes& others = votes_[target.column.typeId];
        if (!others.areNone()) {
            return expandInOrder(target.bytes, target.column, compact, others.order());
        }
        OrderVotes own;
        own.add(target.column, compact);
        return expandInOrder(target.bytes, target.column, compact, own.order());
    }

    /// Asks the first values of the page.
    void lookAround() {
        if (std::exchange(hasLookedAround_, true)) {
            return;
        }
        constexpr std::uint16_t enoughRecords = 32;
        votes_.clear();
        CompactRecord record;
        for (std::uint16_t slot = 0; slot < enoughRecords && !bytes_.empty(); ++slot) {
            if (!record.parse(recordAt(bytes_.data(), slot)) || !isRow(record)) {
                continue;
            }
            for (const Target& target : columns_) {
                const auto place = static_cast<std::size_t>(target.column.order - 1);
                if (!target.isOrderUncertain || place >= record.fields().size()) {
                    continue;
                }
                const CompactField& field = record.fields()[place];
                const bool isValue =
                    field.kind == CompactField::Kind::Bytes || field.kind == CompactField::Kind::Symbol;
                std::string_view compact;
                std::string joined;
                if (isValue && findShared(place, field, compact, joined)) {
                    votes_[target.column.typeId].add(target.column, compact);
                }
            }
        }
    }

    /// The whole value of a field that may have a part, or all of it, in common with others. `joined` may have to hold
    /// it.
    bool findShared(std::size_t place, const CompactField& field, std::string_view& compact,
                    std::string& joined) const {
        compact = field.bytes;
        return (field.kind != CompactField::Kind::Symbol || lookUp(compact)) && join(place, compact, joined);
    }

    /// From the number of a dictionary entry to its value.
    bool lookUp(std::string_view& compact) const {
        const std::size_t symbol =
            compact.size() == 1 ? numberAt<std::uint8_t>(compact, 0) : numberAt<std::uint16_t>(compact, 0);
        if (symbol >= page_.dictionary().size()) {
            return false;
        }
        compact = page_.dictionary()[symbol];
        return true;
    }

    /// In a column with an anchor a value is the number of bytes that it has in common with the anchor, then its own.
    /// An empty one is the anchor itself.
    bool join(std::size_t place, std::string_view& compact, std::string& joined) const {
        const CompactField* const anchor = page_.anchor(place);
        if (anchor == nullptr) {
            return true;
        }
        if (compact.empty()) {
            compact = anchor->bytes;
            return true;
        }
        std::size_t common = 0;
        if (!takeShortNumber(compact, common) || common > anchor->bytes.size()) {
            return false;
        }
        if (common != 0) {
            joined.assign(anchor->bytes.substr(0, common));
            joined += compact;
            compact = joined;
        }
        return true;
    }

    const bool hasPages_;
    std::string_view bytes_;  // of the page
    bool hasLookedAround_ = false;
    std::map<std::uint8_t, OrderVotes> votes_;  // of the page, by type
    std::vector<Target> columns_;
    PageInfo page_;
    CompactRecord record_;
};

}  // namespace

std::unique_ptr<CompressedRecords> compressedRecords(const Rowset& rowset) {
    return std::make_unique<Decoder>(rowset);
}

}  // namespace engine
