#include "engine/records/CompressedRecord.h"

#include <gtest/gtest.h>

#include <initializer_list>

#include "engine/values/Value.h"
#include "engine/values/ValueText.h"
#include "tests/engine/Hex.h"

using namespace engine;

namespace {

constexpr const char* noValue = nullptr;

StoredColumn stored(TypeId id, int length, int precision = 0, int scale = 0) {
    StoredColumn column;
    column.typeId = static_cast<std::uint8_t>(id);
    column.length = static_cast<std::uint16_t>(length != 0 ? length : fixedSize(id, precision, scale));
    column.precision = static_cast<std::uint8_t>(precision);
    column.scale = static_cast<std::uint8_t>(scale);
    return column;
}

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

std::string word(std::size_t value) {
    return {static_cast<char>(value), static_cast<char>(value >> 8)};
}

}  // namespace

TEST(CompressedRecord, ValuesComeBackInTheirOrdinaryBytes) {
    struct Case {
        StoredColumn column;
        const char* compact;
        const char* text;
    };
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
        ASSERT_LE(compact.size(), 8u);
        const Rowset rowset = rowsetOf({one.column});
        const std::string record = std::string{'\1', '\1', static_cast<char>(compact.size() + 1)} + compact;
        const std::vector<std::string> texts = textsOf(rowset, *compressedRecords(rowset), record);
        ASSERT_EQ(texts.size(), 1u);
        EXPECT_EQ(texts[0], one.text != noValue ? one.text : "broken")
            << typeName(static_cast<TypeId>(one.column.typeId)) << ' ' << one.compact;
    }
}

TEST(CompressedRecord, ColumnsAreFoundByTheirPlaces) {
    const Rowset rowset = rowsetOf({stored(TypeId::Int, 0), stored(TypeId::Bit, 0), stored(TypeId::VarChar, 100),
                                    stored(TypeId::Bit, 0), stored(TypeId::Image, 16), stored(TypeId::Int, 0)});
    const std::unique_ptr<CompressedRecords> records = compressedRecords(rowset);
    // five columns: one byte, a set bit, long, a bit that is not set, long and elsewhere
    const std::string record = fromHex("21 05 b2 1a 0a 87 01 0200 0900 1980") + "long text" + std::string(16, 'p');
    const std::vector<std::string> expected{"7", "1", "long text", "0", "outside", "later"};
    EXPECT_EQ(textsOf(rowset, *records, record), expected);
    for (std::size_t size = 0; size < record.size(); ++size) {
        EXPECT_TRUE(textsOf(rowset, *records, record.substr(0, size)).empty()) << size;
    }

    std::vector<StoredField> fields(rowset.columns.size());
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
    std::string record = fromHex("01 8082") + std::string(65, '\x22') + std::string(4, '\x1e');
    for (int column = 0; column < 130; ++column) {
        record += static_cast<char>(column);
    }
    const std::unique_ptr<CompressedRecords> records = compressedRecords(rowset);
    const std::vector<std::string> texts = textsOf(rowset, *records, record);
    ASSERT_EQ(texts.size(), 130u);
    EXPECT_EQ(texts[0], "0");
    EXPECT_EQ(texts[129], "129");
    record[3 + 65]++;  // a sum that is not that of its columns
    EXPECT_TRUE(textsOf(rowset, *records, record).empty());
}

TEST(CompressedRecord, PagesShareBeginningsAndFrequentValues) {
    const Rowset rowset =
        rowsetOf({stored(TypeId::VarChar, 20), stored(TypeId::VarChar, 20), stored(TypeId::Int, 0)}, Compression::Page);
    const std::string anchor = fromHex("01 03 07 00") + "aaabcc";
    const std::string dictionary = word(2) + word(2) + word(7) + fromHex("0362") + "whole";
    std::string page(96, '\0');
    page[2] = '\x80';
    page += '\6' + word(0) + word(anchor.size()) + word(dictionary.size()) + anchor + dictionary;
    page.resize(8192);

    const std::unique_ptr<CompressedRecords> records = compressedRecords(rowset);
    ASSERT_TRUE(records->enter(page));
    const auto read = [&](const char* hex) { return textsOf(rowset, *records, fromHex(hex)); };
    using Texts = std::vector<std::string>;
    EXPECT_EQ(read("01 03 13 02 0478 85"), (Texts{"aaabx", "", "5"}));
    EXPECT_EQ(read("01 03 c1 00 01"), (Texts{"aaabcc", "whole", "NULL"}));
    EXPECT_EQ(read("01 03 cc 00 00 01"), (Texts{"aaab", "whole", "NULL"}));
    EXPECT_EQ(read("01 03 0c 00 02"), (Texts{"broken", "NULL", "NULL"}));  // no such entry
    EXPECT_EQ(read("01 03 02 00 07"), (Texts{"broken", "NULL", "NULL"}));  // more than the anchor has
    EXPECT_EQ(read("01 03 02 00 00"), (Texts{"", "NULL", "NULL"}));

    page[2] = '\0';  // not compressed as a page yet
    ASSERT_TRUE(records->enter(page));
    EXPECT_EQ(read("01 03 02 00 78"), (Texts{"x", "NULL", "NULL"}));

    page[2] = '\x80';
    page.replace(99, 2, word(9000));
    EXPECT_FALSE(records->enter(page));
}
