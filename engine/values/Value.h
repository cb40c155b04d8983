#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/values/Collation.h"

namespace engine {

/// The server's type numbers, as the catalogue holds them.
enum class TypeId : std::uint8_t {
    Image = 34,
    Text = 35,
    UniqueIdentifier = 36,
    Date = 40,
    Time = 41,
    DateTime2 = 42,
    DateTimeOffset = 43,
    TinyInt = 48,
    SmallInt = 52,
    Int = 56,
    SmallDateTime = 58,
    Real = 59,
    Money = 60,
    DateTime = 61,
    Float = 62,
    SqlVariant = 98,
    NText = 99,
    Bit = 104,
    Decimal = 106,
    Numeric = 108,
    SmallMoney = 122,
    BigInt = 127,
    HierarchyId = 128,
    Geometry = 129,
    Geography = 130,
    VarBinary = 165,
    VarChar = 167,
    Binary = 173,
    Char = 175,
    Timestamp = 189,
    NVarChar = 231,
    NChar = 239,
    Clr = 240,
    Xml = 241,
    TableType = 243,
};

/// Whether values are what code behind the type makes of bytes.
constexpr bool isClr(TypeId id) {
    return id == TypeId::Clr || id == TypeId::HierarchyId || id == TypeId::Geometry || id == TypeId::Geography;
}

/// The number that stands beside stored values: all types with code behind them share one.
constexpr std::uint8_t storedId(TypeId id) {
    return static_cast<std::uint8_t>(isClr(id) ? TypeId::Clr : id);
}

/// How many bytes every value of this type has. 0 where that depends on more than the type.
constexpr std::uint8_t fixedSize(TypeId id) {
    switch (id) {
        case TypeId::TinyInt:
        case TypeId::Bit:
            return 1;
        case TypeId::SmallInt:
            return 2;
        case TypeId::Date:
            return 3;
        case TypeId::Int:
        case TypeId::SmallDateTime:
        case TypeId::Real:
        case TypeId::SmallMoney:
            return 4;
        case TypeId::BigInt:
        case TypeId::Money:
        case TypeId::DateTime:
        case TypeId::Float:
        case TypeId::Timestamp:
            return 8;
        case TypeId::UniqueIdentifier:
            return 16;
        default:
            return 0;
    }
}

/// The same for every type that has no declared length. Decimals depend on their precision, times on their scale.
std::uint8_t fixedSize(TypeId id, int precision, int scale);

/// Whether values are texts, with a collation: char, varchar, text and their Unicode forms.
bool isText(TypeId id);

/// Whether they are texts in a code page: char, varchar and text.
constexpr bool isCodedText(TypeId id) {
    return id == TypeId::Char || id == TypeId::VarChar || id == TypeId::Text;
}

/// Whether the type has a greatest length of its own: "varchar(30)", "binary(8)".
constexpr bool hasDeclaredLength(TypeId id) {
    return id == TypeId::Char || id == TypeId::VarChar || id == TypeId::NChar || id == TypeId::NVarChar ||
           id == TypeId::Binary || id == TypeId::VarBinary;
}

/// What is needed to understand a stored value.
struct ColumnType {
    TypeId id = TypeId::Int;
    std::int32_t length = 0;  // bytes, -1 = max
    std::uint8_t precision = 0;
    std::uint8_t scale = 0;
    Collation collation{};          // of texts. What other types hold (variants) may have that of the database
    std::uint16_t codePage = 1252;  // of char, varchar and text; 65001 = UTF-8

    /// With its code page: 1252 where it isn't known, which is right for ASCII at least.
    void setCollation(const Collation& own);

    /// A value of this type may lie outside its record: text, ntext, image, xml, CLR types and everything "(max)".
    bool isLarge() const;
};

/// The pieces of a value that lies outside its record, one after the other.
class LargeValue {
public:
    virtual ~LargeValue() = default;

    /// The whole length in bytes.
    virtual std::uint64_t size() const = 0;

    /// The next piece (valid until the next call), empty at the end. After the end `error()` tells whether
    /// something is missing.
    virtual std::string_view next() = 0;

    /// Why the value is incomplete, or nullptr.
    virtual const char* error() const = 0;
};

/// One column of one row: the type's stored bytes, whatever form (compressed rows, dictionaries) they came in.
struct Value {
    enum class State : std::uint8_t {
        Null,
        AddedLater,  // the row is older than the column, and the catalogue keeps no value for it
        Bytes,       // `bytes`; an empty text is a value of no bytes
        Large,       // to be read from `large`
        Unreadable,  // `why` says why
    };

    State state = State::Null;
    std::string_view bytes;       // valid until the cursor moves
    LargeValue* large = nullptr;  // owned by the cursor, valid until it moves
    const char* why = nullptr;

    bool isNull() const { return state == State::Null || state == State::AddedLater; }
};

}  // namespace engine
