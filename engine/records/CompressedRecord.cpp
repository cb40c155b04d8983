#include "engine/records/CompressedRecord.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/records/CompactRecord.h"
#include "engine/records/Record.h"
#include "engine/values/Scsu.h"
#include "engine/values/Value.h"
#include "engine/values/VarDecimal.h"

namespace engine {

namespace {

constexpr const char* notExpanded = "this compressed value can't be understood";

// --- From as few bytes as a value needs to the ones that an ordinary record holds

/// Most significant byte first, its top bit inverted so that values sort by their bytes. Dates and times are numbers,
/// too.
bool expandNumber(std::string& out, const StoredColumn& column, std::string_view compact) {
    if (compact.size() > column.length) {
        return false;
    }
    if (compact.empty()) {
        out.append(column.length, '\0');
        return true;
    }
    constexpr char signBit = '\x80';
    const bool isNegative = (compact[0] & signBit) == 0;
    const std::size_t begin = out.size();
    out.append(compact.rbegin(), compact.rend());
    out.back() = static_cast<char>(out.back() ^ signBit);
    out.resize(begin + column.length, isNegative ? '\xFF' : '\0');
    return true;
}

/// Most significant byte first, without the zeros at the end.
bool expandFloat(std::string& out, const StoredColumn& column, std::string_view compact) {
    if (compact.size() > column.length) {
        return false;
    }
    out.append(column.length - compact.size(), '\0');
    out.append(compact.rbegin(), compact.rend());
    return true;
}

template <char filler>
bool expandFilled(std::string& out, const StoredColumn& column, std::string_view compact) {
    if (compact.size() > column.length) {
        return false;
    }
    out += compact;
    out.append(column.length - compact.size(), filler);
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

/// nullptr: stored as in ordinary records.
Expand expansionOf(const StoredColumn& column) {
    switch (static_cast<TypeId>(column.typeId)) {
        case TypeId::SmallInt:
        case TypeId::Int:
        case TypeId::BigInt:
        case TypeId::Money:
        case TypeId::SmallMoney:
        case TypeId::DateTime:
        case TypeId::SmallDateTime:
        case TypeId::Date:
        case TypeId::Time:
        case TypeId::DateTime2:
        case TypeId::DateTimeOffset:
            return expandNumber;
        case TypeId::Float:
        case TypeId::Real:
            return expandFloat;
        case TypeId::Decimal:
        case TypeId::Numeric:
            return expandDecimal;
        case TypeId::TinyInt:
        case TypeId::Bit:
        case TypeId::Binary:
        case TypeId::Timestamp:
        case TypeId::UniqueIdentifier:
            return expandFilled<'\0'>;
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

/// The record behind the header of a compressed page: values that others begin with, and values that occur often.
///
///     u8 flags, u16 number of changes, u16 length of each part that follows; the anchor, a record whose columns others
///     begin with; the dictionary: u16 count, u16 end of each value counted from the first one, the values
class PageInfo {
public:
    /// Keeps pointing into `page`.
    bool parse(std::string_view page) {
        constexpr std::size_t typeFlags = 2;
        constexpr std::uint8_t compressedFlag = 0x80;
        constexpr std::size_t headerSize = 96;
        constexpr std::uint8_t anchorFlag = 0x2;
        constexpr std::uint8_t dictionaryFlag = 0x4;
        hasAnchor_ = false;
        dictionary_.clear();
        if ((numberAt<std::uint8_t>(page, typeFlags) & compressedFlag) == 0) {
            return true;  // a page that isn't full yet
        }
        const auto flags = numberAt<std::uint8_t>(page, headerSize);
        hasAnchor_ = (flags & anchorFlag) != 0;
        const bool hasDictionary = (flags & dictionaryFlag) != 0;
        std::size_t at = headerSize + 3;
        const std::size_t anchorLength = hasAnchor_ ? numberAt<std::uint16_t>(page, at) : 0;
        at += (std::size_t{hasAnchor_} + std::size_t{hasDictionary}) * sizeof(std::uint16_t);
        if (at + anchorLength > page.size()) {
            return false;
        }
        if (hasAnchor_ &&
            (!anchor_.parse(page.substr(at, anchorLength)) || anchor_.kind() == CompactRecord::Kind::Stub)) {
            return false;
        }
        return !hasDictionary || parseDictionary(page.substr(at + anchorLength));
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
            columns_.push_back({column, column.isDropped ? nullptr : expansionOf(column), {}});
        }
    }

    bool enter(std::string_view page) override { return !hasPages_ || page_.parse(page); }

    Result read(std::string_view record, std::span<StoredField> fields) override {
        if (!record_.parse(record)) {
            return Result::Broken;
        }
        if (record_.kind() != CompactRecord::Kind::Row && record_.kind() != CompactRecord::Kind::Forwarded) {
            return Result::Skip;
        }
        for (std::size_t index = 0; index < columns_.size(); ++index) {
            fields[index] = readField(columns_[index]);
        }
        return Result::Row;
    }

    bool hasAllColumns() const override { return record_.fields().size() == columns_.size(); }
    std::size_t size() const override { return record_.size(); }

private:
    struct Target {
        StoredColumn column;
        Expand expand;
        std::string bytes;  // of the current row, where they differ from the stored ones
    };

    StoredField readField(Target& target) const {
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
        std::string_view compact = field.bytes;
        std::string joined;
        if ((field.kind == CompactField::Kind::Symbol && !lookUp(compact)) || !join(place, compact, joined)) {
            return {StoredField::State::Broken, {}, notExpanded};
        }
        target.bytes.clear();
        if (target.expand == nullptr) {
            if (joined.empty()) {
                return {StoredField::State::Bytes, compact, nullptr};
            }
            target.bytes = std::move(joined);
        } else if (!target.expand(target.bytes, target.column, compact)) {
            return {StoredField::State::Broken, {}, notExpanded};
        }
        return {StoredField::State::Bytes, target.bytes, nullptr};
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
    std::vector<Target> columns_;
    PageInfo page_;
    CompactRecord record_;
};

}  // namespace

std::unique_ptr<CompressedRecords> compressedRecords(const Rowset& rowset) {
    return std::make_unique<Decoder>(rowset);
}

}  // namespace engine
