/*
 * Turns the stored bytes of one value into a T-SQL expression for a value of the same type.
 * `append` chooses the form by type: numbers as digits, binary, spatial and hierarchy values as
 * hexadecimal, and the rest decoded into `text_` and then quoted. A variant is opened and sent
 * through `append` again with its inner type, then wrapped in casts. `text_` is scratch space that
 * the calls share, so one writer cannot serve two threads at once.
 */
#include "export/ValueWriter.h"

#include <algorithm>
#include <cstring>

#include "engine/values/CodePage.h"
#include "engine/values/NumberText.h"
#include "engine/values/SpatialValue.h"
#include "engine/values/Unicode.h"
#include "engine/values/ValueText.h"
#include "export/ObjectScripts.h"
#include "export/SqlText.h"

namespace exporting {

using engine::ColumnType;
using engine::TypeId;

namespace {

template <class Number>
void appendInteger(std::u16string& out, std::string_view bytes) {
    // Copied because the bytes may lie at any address. Callers have to check the size before, as
    // nothing here does; 24 characters are enough, since the longest number, -9223372036854775808,
    // has 20.
    Number number;
    std::memcpy(&number, bytes.data(), sizeof number);
    char digits[24];
    const char* const end = engine::writeSigned(digits, number);
    appendAscii(out, {digits, end});
}

}  // namespace

// A UTF-16 unit takes at most three bytes in UTF-8, so most short texts are settled without
// converting them. With room for 30 bytes, 10 units surely fit, while 11 might take 33 and are
// converted and counted.
bool isTooLong(const ColumnType& type, std::u16string_view text) {
    constexpr std::size_t longestCharacter = 3;
    return type.codePage == engine::CodePage::utf8 && engine::isCodedText(type.id) &&
           isTooLong(type, longestCharacter * text.size()) && isTooLong(type, engine::toUtf8(text).size());
}

// Changes "2010-12-31 08:30:00 +01:00" to "2010-12-31T08:30:00+01:00". With a blank in the middle,
// the server reads a datetime by the date order of the session's language. Dates and times alone
// have no blank at these places and stay as they are.
void makeUnambiguous(std::u16string& moment) {
    constexpr std::size_t dayLength = 10;
    constexpr std::size_t zoneLength = 6;
    if (moment.size() > dayLength && moment[dayLength] == u' ') {
        moment[dayLength] = u'T';
    }
    if (moment.size() > dayLength + zoneLength && moment[moment.size() - zoneLength - 1] == u' ') {
        moment.erase(moment.size() - zoneLength - 1, 1);
    }
}

// The order of the conditions matters: `openVariant` first replaces both parameters, which are
// copies, by the inner type and its bytes, and the later conditions look at those. Bytes below
// 0x80 raise no doubt.
bool hasDoubtfulLetters(ColumnType type, std::string_view variant) {
    const auto isLetter = [](char byte) { return static_cast<unsigned char>(byte) >= 0x80; };
    return engine::openVariant(variant, type) && engine::isCodedText(type.id) && !type.collation.isAlphabetKnown() &&
           std::ranges::any_of(variant, isLetter);
}

// An empty piece ends the loop at the end and after a failure alike, so `error` has the last word.
// A value that grows too long is given up at once, before the rest is read into memory. `bytes`
// may then hold a part of it.
const char* readWhole(std::string& bytes, engine::LargeValue& value, const ColumnType& type) {
    for (std::string_view piece = value.next(); !piece.empty(); piece = value.next()) {
        bytes += piece;
        if (isTooLong(type, bytes.size())) {
            return noValue;
        }
    }
    return value.error();
}

// Where this code itself turns a value down, it does so before it adds anything to `out`.
bool ValueWriter::append(std::u16string& out, const ColumnType& type, std::string_view bytes) {
    switch (type.id) {
        case TypeId::Int:
            if (bytes.size() != sizeof(std::int32_t)) {
                return false;
            }
            appendInteger<std::int32_t>(out, bytes);
            return true;
        case TypeId::BigInt:
            if (bytes.size() != sizeof(std::int64_t)) {
                return false;
            }
            appendInteger<std::int64_t>(out, bytes);
            return true;
        case TypeId::TinyInt:
        case TypeId::SmallInt:
        case TypeId::Bit:
        case TypeId::Decimal:
        case TypeId::Numeric:
        case TypeId::Money:
        case TypeId::SmallMoney:
            return engine::appendText(out, type, bytes);
        case TypeId::Geometry:
        case TypeId::Geography:
            if (!engine::isSpatialValue(bytes, type.id == TypeId::Geography)) {
                return false;
            }
            [[fallthrough]];
        case TypeId::HierarchyId:
            // A hexadecimal literal is varbinary to the server, and the cast gives it the column's
            // type.
            out += u"CAST(";
            appendBinary(out, bytes);
            out += u" AS ";
            appendType(out, type);
            out += u')';
            return true;
        case TypeId::SqlVariant:
            return appendVariant(out, type, bytes);
        default:
            break;
    }
    if (engine::isBinary(type.id)) {
        if (isTooLong(type, bytes.size())) {
            return false;
        }
        appendBinary(out, bytes);
        return true;
    }

    text_.clear();
    if (!engine::appendText(text_, type, bytes)) {
        return false;
    }
    switch (type.id) {
        case TypeId::Float:
        case TypeId::Real:
            // Without an exponent the server reads a decimal number, and rounds on its way to a float.
            out += text_;
            if (text_.find(u'e') == std::u16string::npos) {
                out += u"e0";
            }
            return true;
        case TypeId::DateTime:
        case TypeId::SmallDateTime:
        case TypeId::Date:
        case TypeId::Time:
        case TypeId::DateTime2:
        case TypeId::DateTimeOffset:
            makeUnambiguous(text_);
            [[fallthrough]];
        case TypeId::UniqueIdentifier:
            ((out += u'\'') += text_) += u'\'';
            return true;
        case TypeId::Xml:
            out += u"CONVERT(xml, ";
            appendText(out, text_, reader_);
            out += u", 1)";  // keeps blanks between elements
            return true;
        default:
            // The stored bytes are measured first. For UTF-8 the decoded text is measured as well,
            // because the server gets it as UTF-16 and encodes it anew.
            if (isTooLong(type, bytes.size()) || isTooLong(type, std::u16string_view(text_))) {
                return false;
            }
            appendText(out, text_, reader_);
            return true;
    }
}

bool ValueWriter::appendVariant(std::u16string& out, ColumnType type, std::string_view bytes) {
    if (!engine::openVariant(bytes, type)) {
        return false;
    }
    if (engine::hasDeclaredLength(type.id)) {  // empty ones may have been given none
        constexpr std::int32_t longest = 8000, shortest = 2;
        if (type.length > longest) {
            return false;
        }
        // No type can be declared with length 0. Two bytes are the least that fits every such
        // type, as one nvarchar character takes both.
        type.length = std::max(type.length, shortest);
    }
    // Rows of one statement would otherwise be brought to one type first.
    std::u16string value;
    // Written to a string of its own, so that `out` stays as it was when the inner value is
    // refused.
    if (!append(value, type, bytes)) {
        return false;
    }
    std::u16string collate;
    if (type.collation.number != 0) {
        const std::string name = type.collation.name();
        collate = u" COLLATE " + engine::toUtf16(name.empty() ? type.collation.standIn() : name);
    }
    // A cast keeps only the characters of the collation that its value has by then.
    const bool isCoded = engine::isCodedText(type.id);
    // For a coded type the collation has to stand inside, as the inner cast already converts to
    // its code page: CAST(CAST(N'x' COLLATE … AS varchar(10)) AS sql_variant). For the others it
    // follows the inner cast, where no code page is involved.
    out += u"CAST(CAST(" + value + (isCoded ? collate : u"") + u" AS ";
    appendType(out, type);
    out += u')' + (isCoded ? u"" : collate);
    out += u" AS sql_variant)";
    return true;
}

// Goes by the type alone and knows nothing of checks or keys on the column. Types that are not
// listed get 0x when binary and 0 otherwise, which covers numbers, bit and sql_variant. The server
// refuses 0 as the reference system of a geography, so that one needs a real identifier.
std::u16string_view ValueWriter::placeholder(TypeId type) {
    switch (type) {
        case TypeId::HierarchyId:
            return u"CAST(0x AS hierarchyid)";
        case TypeId::Geometry:
            return u"geometry::STGeomFromText('POINT EMPTY', 0)";
        case TypeId::Geography:
            return u"geography::STGeomFromText('POINT EMPTY', 4326)";
        case TypeId::Text:
        case TypeId::NText:
        case TypeId::Char:
        case TypeId::VarChar:
        case TypeId::NChar:
        case TypeId::NVarChar:
        case TypeId::Xml:
            return u"N''";
        case TypeId::Date:
        case TypeId::DateTime:
        case TypeId::DateTime2:
        case TypeId::DateTimeOffset:
        case TypeId::SmallDateTime:
            return u"'1900-01-01'";
        case TypeId::Time:
            return u"'00:00:00'";
        case TypeId::UniqueIdentifier:
            return u"'00000000-0000-0000-0000-000000000000'";
        default:
            return engine::isBinary(type) ? u"0x" : u"0";
    }
}

}  // namespace exporting
