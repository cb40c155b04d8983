#include "engine/records/Record.h"

#include <gtest/gtest.h>

#include "engine/records/SparseValues.h"
#include "tests/engine/Hex.h"

using namespace engine;

/// Such a row has neither a count of columns nor bits for NULL.
TEST(Record, OfATableWithNothingButSparseColumns) {
    const std::string bytes = fromHex("2000 0400 0100 1480 0500 0100 0100 0c00 05000000");
    const Record record(bytes);
    ASSERT_TRUE(record.isSound());
    EXPECT_EQ(record.columnCount(), 0);
    const SparseValues values(record);
    ASSERT_EQ(values.count(), 1u);
    EXPECT_EQ(values.columnOf(0), 1);
    EXPECT_EQ(values.value(0).bytes, fromHex("05000000"));

    const std::string allNull = fromHex("0000 0400 0100080000");
    EXPECT_TRUE(Record(allNull).isSound());
    EXPECT_EQ(Record(allNull).columnCount(), 0);
    EXPECT_EQ(SparseValues(Record(allNull)).count(), 0u);
}

TEST(Record, TheLastEndOfSparseValuesTellsWhatTheEndsCountFrom) {
    const auto valuesWithEnds = [](const char* ends) {
        return fromHex("2000 0400 0100 1980") + fromHex("0500 0200 0100 0300") + fromHex(ends) + "a" + "bcde";
    };
    for (const char* ends : {"0d00 1100", "0100 0500"}) {
        const std::string bytes = valuesWithEnds(ends);
        const Record record(bytes);
        ASSERT_TRUE(record.isSound());
        const SparseValues values(record);
        ASSERT_TRUE(values.isSound()) << ends;
        EXPECT_EQ(values.value(0).bytes, "a");
        EXPECT_EQ(values.columnOf(1), 3);
        EXPECT_EQ(values.value(1).bytes, "bcde");
    }
    for (const char* ends : {"0d00 1000", "0100 0400", "1200 1100", "0600 0500"}) {
        const std::string bytes = valuesWithEnds(ends);
        EXPECT_FALSE(SparseValues(Record(bytes)).isSound()) << ends;
    }
}

/// Taken for something else, a row would be left out without a word.
TEST(Record, AnIndexEntryOrAPieceOfAValueIsDamageAmongRows) {
    std::string row = fromHex("1000 0800 746f776e 0100 00");
    EXPECT_TRUE(Record(row).isSound());
    for (const char status : {'\x16', '\x18'}) {
        row[0] = status;
        EXPECT_FALSE(Record(row).isSound());
    }
}

TEST(Record, ADeletedForwardedRowIsToldByItsSecondByte) {
    const auto isLive = [](const char* start) {
        const std::string bytes = fromHex(start) + fromHex("0800 01000000 0100 00");
        return Record(bytes).isLive();
    };
    EXPECT_TRUE(isLive("12 00"));
    EXPECT_TRUE(isLive("92 00"));
    EXPECT_FALSE(isLive("92 01"));
    EXPECT_TRUE(isLive("12 01"));  // without the first byte's highest bit the second one says nothing
    EXPECT_TRUE(isLive("90 01"));  // and it speaks of forwarded rows alone
}
