/*
 * Checks that rows and pages under row or page compression are read back into ordinary values. The
 * helpers describe columns, build records by hand and turn the fields that were read into text,
 * with words such as "NULL", "later" and "broken" for those without a value. For page compression,
 * enter() has to see a page before its records are read, since values may borrow from what the
 * page shares. The last tests cover values whose byte order has to be worked out, from the value
 * itself or from its neighbours.
 */
#include "engine/records/CompressedRecord.h"

#include <gtest/gtest.h>

#include <initializer_list>

#include "engine/values/Value.h"
#include "engine/values/ValueText.h"
#include "tests/engine/Hex.h"

using namespace engine;

namespace {

// Marks a case whose value has to be refused.
constexpr const char* noValue = nullptr;

// A length of 0 asks for the fixed size of the type, so types of varying length have to give
// theirs.
StoredColumn stored(TypeId id, int length, int precision = 0, int scale = 0) {
    StoredColumn column;
    column.typeId = static_cast<std::uint8_t>(id);
    column.length = static_cast<std::uint16_t>(length != 0 ? length : fixedSize(id, precision, scale));
    column.precision = static_cast<std::uint8_t>(precision);
    column.scale = static_cast<std::uint8_t>(scale);
    return column;
}

// Numbers the columns from 1 by their position, as id and as order.
Rowset rowsetOf(std::initializer_list<StoredColumn> columns, Compression compression = Compression::Row) {
    Rowset rowset;
    rowset.compression = compression;
    for (const StoredColumn& column : columns) {
        rowset.columns.push_back(column);
        rowset.columns.back().id = rowset.columns.back().order = static_cast<std::int32_t>(rowset.columns.size());
    }
    return rowset;
}

std::string textOf(const StoredColumn& column, const StoredField& field) {
    ColumnType type;
    type.id = static_cast<TypeId>(column.typeId);
    type.precision = column.precision;
    type.scale = column.scale;
    std::string text;
    switch (field.state) {
        case StoredField::State::Null:
            return "NULL";
        case StoredField::State::AddedLater:
            return "later";
        case StoredField::State::Outside:
            return "outside";
        case StoredField::State::Broken:
            return "broken";
        case StoredField::State::Bytes:
            break;
    }
    return appendText(text, type, field.bytes) ? text : "broken";
}

// Stays empty if the record as a whole is not a row. One bad value does not do that: it gives
// "broken" in its own place and leaves the others readable.
std::vector<std::string> textsOf(const Rowset& rowset, CompressedRecords& records, std::string_view record) {
    std::vector<StoredField> fields(rowset.columns.size());
    std::vector<std::string> texts;
    if (records.read(record, fields) == CompressedRecords::Result::Row) {
        for (std::size_t index = 0; index < fields.size(); ++index) {
            texts.push_back(textOf(rowset.columns[index], fields[index]));
        }
    }
    return texts;
}

// Low byte first: 9000 is 28 23.
std::string word(std::size_t value) {
    return {static_cast<char>(value), static_cast<char>(value >> 8)};
}

/// Of one column whose value has no more than eight bytes.
std::string recordOf(const std::string& compact) {
    // The bytes are the kind of record, the number of columns and the size of the value plus one.
    // A size of 0 thus gives 1, which differs from the 0 of NULL, and 8 gives 9, the last before
    // the a that marks a long value.
    return std::string{'\1', '\1', static_cast<char>(compact.size() + 1)} + compact;
}

}  // namespace

TEST(CompressedRecord, ValuesComeBackInTheirOrdinaryBytes) {
    struct Case {
        StoredColumn column;
        // Hex without the bytes that can be left out. Integers lose leading ones, so 07d1 is a
        // whole timestamp; floating-point numbers, texts and binaries lose trailing ones, so 3ff8
        // is the double 3ff8000000000000.
        const char* compact;
        const char* text;
    };
    // Integers have their high byte first and the sign bit turned over: 812c is 0x812c - 0x8000 =
    // 300, and 7f is -1. A decimal starts with its sign and exponent, then has three digits in
    // every ten bits: in c11ed9, c1 is positive with exponent 1, and 1ed9 holds 123 and 400, so
    // 1.234 * 10 = 12.34. The Unicode texts of even length here are plain UTF-16 and those of odd
    // length are compressed; the final 10 in 616210 makes the length odd and adds no letter.
    const Case cases[] = {
        {stored(TypeId::TinyInt, 0), "ff", "255"},
        {stored(TypeId::Int, 0), "", "0"},
        {stored(TypeId::Int, 0), "85", "5"},
        {stored(TypeId::Int, 0), "7f", "-1"},
        {stored(TypeId::Int, 0), "812c", "300"},
        {stored(TypeId::Int, 0), "00000000", "-2147483648"},
        {stored(TypeId::SmallInt, 0), "800000", noValue},
        {stored(TypeId::Money, 0), "82bf20", "18.0000"},
        {stored(TypeId::DateTime, 0), "843100000000", "1902-12-10 00:00:00.000"},
        {stored(TypeId::Date, 0), "8b3b17", "2016-03-01"},
        {stored(TypeId::Date, 0), "0b3b17", noValue},
        {stored(TypeId::Float, 0), "3ff8", "1.5"},
        {stored(TypeId::Float, 0), "", "0"},
        {stored(TypeId::Real, 0), "c0", "-2"},
        {stored(TypeId::Decimal, 0, 4, 2), "c11ed9", "12.34"},
        {stored(TypeId::Decimal, 0, 4, 2), "3e7d", "-0.05"},
        {stored(TypeId::Decimal, 0, 4, 2), "", "0.00"},
        {stored(TypeId::Decimal, 0, 4, 2), "c01ed9", noValue},  // 1.234 has three decimals
        {stored(TypeId::Decimal, 0, 4, 2), "c21ed9", noValue},  // 123.4 has five digits
        {stored(TypeId::Decimal, 0, 30, 0), "d519", "1000000000000000000000"},
        {stored(TypeId::Char, 4), "6162", "ab  "},
        {stored(TypeId::Binary, 3), "01", "0x010000"},
        {stored(TypeId::UniqueIdentifier, 0), "01", "00000001-0000-0000-0000-000000000000"},
        {stored(TypeId::Timestamp, 0), "07d1", "0x00000000000007D1"},
        {stored(TypeId::Timestamp, 0), "", "0x0000000000000000"},
        {stored(TypeId::NVarChar, 40), "61006200", "ab"},
        {stored(TypeId::NVarChar, 40), "616263", "abc"},
        {stored(TypeId::NVarChar, 40), "616210", "ab"},
        {stored(TypeId::NVarChar, 40), "12 9cbdbe 10", "Мно"},
        {stored(TypeId::NVarChar, 40), "0f 4e2d 6587", "中文"},
        {stored(TypeId::NVarChar, 40), "0b8000 80 81", "\U00010000\U00010001"},
        {stored(TypeId::NVarChar, 40), "61620c", noValue},
        {stored(TypeId::NVarChar, 2), "616263", noValue},  // longer than the column
        {stored(TypeId::NChar, 6), "61", "a  "},
    };
    for (const Case& one : cases) {
        const std::string compact = fromHex(one.compact);
        // A longer value would need another layout than the one recordOf() writes.
        ASSERT_LE(compact.size(), 8u);
        const Rowset rowset = rowsetOf({one.column});
        const std::vector<std::string> texts = textsOf(rowset, *compressedRecords(rowset), recordOf(compact));
        ASSERT_EQ(texts.size(), 1u);
        EXPECT_EQ(texts[0], one.text != noValue ? one.text : "broken")
            << typeName(static_cast<TypeId>(one.column.typeId)) << ' ' << one.compact;
    }
}

TEST(CompressedRecord, ColumnsAreFoundByTheirPlaces) {
    const Rowset rowset = rowsetOf({stored(TypeId::Int, 0), stored(TypeId::Bit, 0), stored(TypeId::VarChar, 100),
                                    stored(TypeId::Bit, 0), stored(TypeId::Image, 16), stored(TypeId::Int, 0)});
    // Each column has half a byte, the lower half first: b2 is one byte, then a set bit; 1a is
    // long, then empty, which for a bit is 0. After the short value 87 come two long ones, ending
    // at 9 and 25. The end 1980 is 0x8019, whose top bit says that the 16 bytes only point to the
    // value. The record counts five columns, so the sixth was added later.
    const std::unique_ptr<CompressedRecords> records = compressedRecords(rowset);
    // five columns: one byte, a set bit, long, a bit that is not set, long and elsewhere
    const std::string record = fromHex("21 05 b2 1a 0a 87 01 0200 0900 1980") + "long text" + std::string(16, 'p');
    const std::vector<std::string> expected{"7", "1", "long text", "0", "outside", "later"};
    EXPECT_EQ(textsOf(rowset, *records, record), expected);
    // The last long value ends with the record, so any cut loses something that was announced.
    for (std::size_t size = 0; size < record.size(); ++size) {
        EXPECT_TRUE(textsOf(rowset, *records, record.substr(0, size)).empty()) << size;
    }

    std::vector<StoredField> fields(rowset.columns.size());
    // The first byte alone decides here: the last three records are otherwise the same. 10 lacks
    // the lowest bit, which the others have.
    EXPECT_EQ(records->read(fromHex("09 000000000000 0000"), fields), CompressedRecords::Result::Skip);  // a stub
    EXPECT_EQ(records->read(fromHex("0d 01 02 81"), fields), CompressedRecords::Result::Skip);           // deleted
    EXPECT_EQ(records->read(fromHex("10 01 02 81"), fields), CompressedRecords::Result::Broken);  // not compressed
    EXPECT_EQ(records->read(fromHex("11 01 02 81"), fields), CompressedRecords::Result::Row);     // moved here
}

TEST(CompressedRecord, ManyColumnsAreCountedInGroups) {
    Rowset rowset;
    for (int column = 1; column <= 130; ++column) {
        rowset.columns.push_back(stored(TypeId::TinyInt, 0));
        rowset.columns.back().order = column;
    }
    // From 128 columns on the count takes two bytes, high one first with its top bit set: 8082 is
    // 130. Then come 65 bytes for two columns each, and for each of the four full groups of 30
    // columns the sum of its short sizes, 1e. The last ten columns have no sum.
    std::string record = fromHex("01 8082") + std::string(65, '\x22') + std::string(4, '\x1e');
    for (int column = 0; column < 130; ++column) {
        record += static_cast<char>(column);
    }
    const std::unique_ptr<CompressedRecords> records = compressedRecords(rowset);
    const std::vector<std::string> texts = textsOf(rowset, *records, record);
    ASSERT_EQ(texts.size(), 130u);
    EXPECT_EQ(texts[0], "0");
    EXPECT_EQ(texts[129], "129");
    // Turns the first 1e into 1f. Later groups are found by these sums, so the whole row is
    // refused rather than shown with shifted values.
    record[3 + 65]++;  // a sum that is not that of its columns
    EXPECT_TRUE(textsOf(rowset, *records, record).empty());
}

TEST(CompressedRecord, PagesShareBeginningsAndFrequentValues) {
    const Rowset rowset =
        rowsetOf({stored(TypeId::VarChar, 20), stored(TypeId::VarChar, 20), stored(TypeId::Int, 0)}, Compression::Page);
    // A record whose first column has six bytes and whose other two are NULL. Values of the first
    // column then begin with the number of bytes they take from aaabcc.
    const std::string anchor = fromHex("01 03 07 00") + "aaabcc";
    // Two entries, ending at 2 and 7 behind the numbers. The first is itself shortened: for the
    // first column, 03 62 is three bytes of the anchor and a b, hence aaab.
    const std::string dictionary = word(2) + word(2) + word(7) + fromHex("0362") + "whole";
    const std::unique_ptr<CompressedRecords> records = compressedRecords(rowset);
    std::string page;  // what is read points into it
    const auto enterPageWith = [&](const std::string& common) {
        // What the page shares follows the 96 bytes of its header, where otherwise the first row
        // would be.
        page = std::string(96, '\0') + common;
        page.resize(8192);
        return records->enter(page);
    };
    const auto read = [&](const char* hex) { return textsOf(rowset, *records, fromHex(hex)); };
    using Texts = std::vector<std::string>;
    // What the two numbers count from is not certain, and makes no difference.
    for (const std::size_t base : {std::size_t{0}, std::size_t{7}, std::size_t{103}}) {
        const std::size_t anchorEnd = base + anchor.size();
        ASSERT_TRUE(enterPageWith('\6' + word(0) + word(anchorEnd) + word(anchorEnd + dictionary.size()) + anchor +
                                  dictionary));
        EXPECT_EQ(read("01 03 c1 00 01"), (Texts{"aaabcc", "whole", "NULL"})) << base;
    }
    // 13 stands for two bytes and then an empty value: 04 78 takes aaab from the anchor and adds
    // an x. In the next record, c1 is an empty value, which means the whole anchor, and then an
    // entry of the dictionary, number 01.
    EXPECT_EQ(read("01 03 13 02 0478 85"), (Texts{"aaabx", "", "5"}));
    EXPECT_EQ(read("01 03 c1 00 01"), (Texts{"aaabcc", "whole", "NULL"}));
    EXPECT_EQ(read("01 03 cc 00 00 01"), (Texts{"aaab", "whole", "NULL"}));
    EXPECT_EQ(read("01 03 0c 00 02"), (Texts{"broken", "NULL", "NULL"}));  // no such entry
    EXPECT_EQ(read("01 03 02 00 07"), (Texts{"broken", "NULL", "NULL"}));  // more than the anchor has
    EXPECT_EQ(read("01 03 02 00 00"), (Texts{"", "NULL", "NULL"}));

    // The bit 4 announces a dictionary and 2 an anchor. With one of them there is one end to give,
    // so five bytes come first instead of seven. The same reader goes on to new pages, so nothing
    // of the page before may remain in use.
    ASSERT_TRUE(enterPageWith('\4' + word(0) + word(5 + dictionary.size()) + dictionary));
    EXPECT_EQ(read("01 03 0c 00 01"), (Texts{"whole", "NULL", "NULL"}));  // without an anchor
    ASSERT_TRUE(enterPageWith('\2' + word(0) + word(5 + anchor.size()) + anchor));
    EXPECT_EQ(read("01 03 02 00 04"), (Texts{"aaab", "NULL", "NULL"}));  // without a dictionary
    // Without an anchor 78 is a letter, not a number of bytes to take over.
    ASSERT_TRUE(enterPageWith(fromHex("01 03 02 00 78")));
    EXPECT_EQ(read("01 03 02 00 78"), (Texts{"x", "NULL", "NULL"}));  // it begins with a row: nothing is shared yet

    // An end of 5 leaves no room for the anchor, whichever place it counts from.
    EXPECT_FALSE(enterPageWith('\2' + word(0) + word(5) + fromHex("01 03 0f")));
    // The only entry would end at 9000, beyond the 8192 bytes of the page.
    EXPECT_FALSE(enterPageWith('\4' + word(0) + word(5) + word(1) + word(9000)));
}

/// Descriptions leave open which end of a moment or a floating-point number comes first.
TEST(CompressedRecord, TheBytesOfAValueTellTheirOrder) {
    struct Case {
        StoredColumn column;
        const char* highFirst;
        const char* asInRows;
        const char* text;
    };
    // High byte first, the top bit is turned over as with integers: 8b3b17 is day 0x0b3b17, which
    // rows store as 173b0b. The parts change places too: in a datetime2 the date comes before the
    // time one way and after it the other. For 1.5, one form drops trailing zeros and the other
    // leading ones.
    const Case cases[] = {
        {stored(TypeId::Date, 0), "8b3b17", "173b0b", "2016-03-01"},
        {stored(TypeId::Date, 0), "b7b9da", "dab937", "9999-12-31"},
        {stored(TypeId::Date, 0), "", "000000", "0001-01-01"},
        {stored(TypeId::Time, 0, 0, 0), "81517f", "7f5101", "23:59:59"},
        {stored(TypeId::SmallDateTime, 0), "34ac0384", "8403acb4", "2026-08-20 15:00:00"},
        {stored(TypeId::DateTime2, 0, 0, 3), "8b3b170295a6d0", "d0a69502173b0b", "2016-03-01 12:02:42.000"},
        {stored(TypeId::DateTimeOffset, 0, 0, 0), "8b3b170001e0", "e00100173b0b0000", "2016-03-01 00:08:00 +00:00"},
        {stored(TypeId::Float, 0), "3ff8", "f83f", "1.5"},
        {stored(TypeId::Real, 0), "40490fdb", "db0f4940", "3.1415927"},
    };
    for (const Case& one : cases) {
        const Rowset rowset = rowsetOf({one.column});
        for (const char* compact : {one.highFirst, one.asInRows}) {
            // No page is entered, so the value has nothing but its own bytes to go by.
            EXPECT_EQ(textsOf(rowset, *compressedRecords(rowset), recordOf(fromHex(compact))),
                      std::vector<std::string>{one.text})
                << typeName(static_cast<TypeId>(one.column.typeId)) << ' ' << compact;
        }
    }
}

/// Some make sense either way, in neither, or in the wrong one: the others on the page tell, and without them nothing
/// is shown.
TEST(CompressedRecord, TheOthersOnItsPageTellTheOrderOfAValue) {
    const Rowset rowset = rowsetOf({stored(TypeId::Date, 0)});
    // 1796-01-18 if the high byte comes first, 1975-10-30 if it comes last.
    const std::string either = recordOf(fromHex("8a010b"));
    // 1616-08-03 one way, a day in the second century the other.
    const std::string neither = recordOf(fromHex("890101"));
    // Reads the record as if it stood on a page with the others, which have to be dates of three
    // bytes. Each call makes a new reader, so nothing learnt from one page reaches the next.
    const auto readOn = [&](const std::string& others, const std::string& record) {
        std::string page(8192, '\0');
        page.replace(96, others.size(), others);
        // The number of rows goes into the page header. "day" merely stands for any three bytes,
        // which make a record of six.
        page[22] = static_cast<char>(others.size() / recordOf("day").size());
        for (std::size_t slot = 0; slot < others.size() / recordOf("day").size(); ++slot) {
            // The places of the rows are listed backwards from the end of the page: the first at
            // 8190 says 96, the second at 8188 says 102.
            page.replace(8190 - 2 * slot, 2, word(96 + slot * recordOf("day").size()));
        }
        const auto records = compressedRecords(rowset);
        EXPECT_TRUE(records->enter(page));
        return textsOf(rowset, *records, record).front();
    };
    const std::string highFirst = recordOf(fromHex("8b3b17"));
    const std::string asInRows = recordOf(fromHex("173b0b"));
    EXPECT_EQ(readOn("", either), "broken");
    EXPECT_EQ(readOn("", neither), "broken");
    EXPECT_EQ(readOn(either + highFirst, either), "1796-01-18");
    EXPECT_EQ(readOn(either + asInRows, either), "1975-10-30");
    EXPECT_EQ(readOn(either + highFirst, neither), "1616-08-03");
    // One for each order: a tie decides nothing.
    EXPECT_EQ(readOn(highFirst + asInRows, either), "broken");
    const std::string deceiving = recordOf(fromHex("89010b"));  // 1616, or 1974
    // Two clear neighbours outweigh what the value suggests about itself.
    EXPECT_EQ(readOn(highFirst + highFirst + deceiving, deceiving), "1616-08-13");
    // The neighbours say nothing, and the value's own word is not enough among so many that are
    // silent.
    EXPECT_EQ(readOn(neither + neither + neither + deceiving, deceiving), "broken");
}
