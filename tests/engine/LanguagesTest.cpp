#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <iterator>

#include "engine/values/CodePage.h"
#include "tests/engine/ReadBack.h"

namespace {

using engine::Collation;

constexpr std::uint32_t ignoringCase = 0xD000;  // "_CI_AS"
constexpr std::uint32_t version90 = 0x100000, version100 = 0x200000;

TEST(Languages, HaveTheNameAndTheCharactersOfTheirCollation) {
    struct Case {
        Collation collation;
        std::uint16_t codePage;
        const char* name;
        const char* standIn = "";
    };
    constexpr std::uint32_t unknown = 0x0EE;
    const Case cases[] = {
        {{0x3400D008, 0x409}, 1252, "SQL_Latin1_General_CP1_CI_AS"},
        {{0x7A00C007, 0x409}, 1253, "SQL_AltDiction2_CP1253_CS_AS"},
        {{0xD200C008, 0x409}, 1252, "SQL_EBCDIC037_CP1_CS_AS"},
        {{0xC016, 0x41A}, 1250, "Croatian_CS_AS"},
        {{0x20008, 0x409}, 1252, "Latin1_General_BIN2"},
        {{0x3000, 0x401}, 1256, "Arabic_CI_AI_KS_WS"},
        {{version90 | 0xC000, 0xC04}, 950, "Chinese_Hong_Kong_Stroke_90_CS_AS"},
        {{version100 | 0xC000, 0x439}, 0, "Indic_General_100_CS_AS"},
        {{version100 | 0x4D000, 0x40411}, 65001, "Japanese_Bushu_Kakusu_100_CI_AS_SC_UTF8"},
        {{version100 | 0x60000, 0x409}, 65001, "Latin1_General_100_BIN2_UTF8"},
        // No such version, no such flag, no such sort order, no such locale: as near as it gets.
        {{0x30C010, 0x411}, 932, "", "Japanese_XJIS_100_CS_AS"},
        {{version100 | 0x8D000, 0x41F}, 1254, "", "Turkish_100_CI_AS"},
        {{0x7900D007, 0x408}, 1253, "", "Greek_CI_AS"},
        {{0xF000 | unknown, 0}, 0, "", "Latin1_General_CI_AI"},
        {{0x4D000 | unknown, 0}, 65001, "", "Latin1_General_100_CI_AS_SC_UTF8"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(std::string(one.name) + one.standIn);
        EXPECT_EQ(one.collation.codePage(), one.codePage);
        EXPECT_EQ(one.collation.name(), one.name);
        if (*one.standIn != '\0') {
            EXPECT_EQ(one.collation.standIn(), one.standIn);
        }
    }
}

/// Columns name the locale by an index only.
TEST(Languages, AreSharedWithTheDatabase) {
    const Collation slovenian{ignoringCase | 0x0EE, 0x424};
    EXPECT_EQ(slovenian.sibling(version100 | 0xC0EE).name(), "Slovenian_100_CS_AS");
    EXPECT_EQ(slovenian.sibling(0xD007).name(), "Greek_CI_AS");
    EXPECT_EQ(slovenian.sibling(0xD0EF).codePage(), 0);
    const Collation unnumbered{ignoringCase | Collation::indexMask, 0x424};  // the boot page is lost
    EXPECT_EQ(unnumbered.sibling(0xD0EF).name(), "Slovenian_CI_AS");
    EXPECT_EQ(unnumbered.sibling(0xD007).name(), "Greek_CI_AS");
}

/// Where neither the number nor the backup tells a column's letters, whoever sees its rows must know.
TEST(Languages, ThatAreNotKnownAreToldAboveTheRows) {
    struct Case {
        std::uint32_t collation;
        std::uint32_t locale;
        const char* strange;  // columns
    };
    constexpr std::uint32_t latin = 0xD008, arabic = 0xD001, lithuanian = 0xD01F;
    const Case cases[] = {{latin, 0x409, "Lithuanian, Czech"},
                          {arabic, 0, "Lithuanian, Czech"},
                          {lithuanian, 0x427, "Czech"},
                          {lithuanian, 0, "Own, Lithuanian, Czech"}};
    for (const Case& one : cases) {
        const readback::TemporaryFolder folder;
        support::Table table{.name = "T"};
        table.columns = {{.name = "Own", .type = "varchar(10)"},
                         {.name = "Lithuanian", .type = "text", .collation = lithuanian},
                         {.name = "Any", .type = "nvarchar(10)", .collation = lithuanian},
                         {.name = "Czech", .type = "char(3)", .collation = 0xD004},
                         {.name = "Polish", .type = "char(3)", .collation = 0xD013}};
        table.rows = support::rowsOf({{"a", "b", "c", "d  ", "e  "}});
        support::BackupWriter(folder / "languages.bak")
            .addFull({.tables = {table}, .collation = one.collation, .localeId = one.locale});
        const auto read = readback::open(folder / "languages.bak");
        EXPECT_EQ(read->condition(readback::tableId(*read, u"dbo", u"T")).strangeColumns, one.strange);
    }
}

/// Each byte or pair of bytes that has no character elsewhere comes back as the private one that a server has for it.
TEST(Languages, KeepPrivateCharacters) {
    struct Case {
        std::uint16_t page;
        const char* bytes;
        char16_t unit;
    };
    constexpr Case cases[] = {
        {874, "\xDB", 0xF8C1},     {874, "\xFF", 0xF8C8},     {932, "\xA0", 0xF8F0},     {936, "\xFF", 0xF8F5},
        {949, "\xFF", 0xF8F7},     {950, "\xFF", 0xF8F8},     {1253, "\xD2", 0xF8FA},    {1255, "\xCA", 0x05BA},
        {1255, "\xFF", 0xF896},    {1257, "\xA5", 0xF8FD},    {1252, "\x81", 0x0081},    {936, "\xAA\xA1", 0xE000},
        {936, "\xAF\xFE", 0xE233}, {936, "\xF8\xA1", 0xE234}, {936, "\xFE\xFE", 0xE4C5}, {936, "\xA1\x40", 0xE4C6},
        {936, "\xA7\xA0", 0xE765}, {936, "\xA2\xAB", 0xE766}, {936, "\xFE\xA0", 0xE864}, {936, "\xB0\xA1", u'啊'},
    };
    for (const Case& one : cases) {
        const std::string_view bytes = one.bytes;
        const engine::CodePage::Character found = engine::CodePage::find(one.page)->first(bytes);
        EXPECT_EQ(found.unit, one.unit) << one.page;
        EXPECT_EQ(found.size, bytes.size()) << one.page;
    }
}

/// The file with another locale in the place where the server tells that of the database.
std::filesystem::path withLocale(const std::filesystem::path& backup, const std::filesystem::path& copy,
                                 std::uint32_t locale) {
    constexpr std::size_t place = 216;  // in the record "SCIN"
    constexpr std::uint32_t localeBits = 20;
    std::ifstream source(backup, std::ios::binary);
    std::string bytes{std::istreambuf_iterator<char>(source), {}};
    const std::uint32_t rules = locale | (ignoringCase | version100) >> 12 << localeBits;
    std::memcpy(bytes.data() + bytes.find("SCIN") + place, &rules, sizeof rules);
    std::ofstream(copy, std::ios::binary) << bytes;
    return copy;
}

/// A backup from Croatia, as it would be from elsewhere: the locale alone says what its bytes mean.
TEST(Languages, OfARealBackupAreRead) {
    const std::filesystem::path real = std::filesystem::path(KNOWN_BACKUPS) / "airport-2014.bak";
    if (!exists(real)) {
        GTEST_SKIP() << "known backups lie beside the project only where it is developed";
    }
    struct Case {
        std::uint32_t locale;
        const char* name;
        const char* airport;
    };
    constexpr Case cases[] = {
        {0x41B, "Slovak_100", "Zračna luka Split"},
        {0x442, "Turkmen_100", "Zračna luka Split"},
        {0x425, "Estonian_100", "Zračna luka Split"},
        {0x46D, "Bashkir_100", "Zraиna luka Split"},
        {0x485, "Yakut_100", "Zraиna luka Split"},
        {0x422, "Ukrainian_100", "Zraиna luka Split"},
        {0x480, "Uighur_100", "Zraèna luka Split"},
        {0x48C, "Dari_100", "Zraèna luka Split"},
        {0x401, "Arabic_100", "Zraèna luka Split"},
        {0x42A, "Vietnamese_100", "Zraèna luka Split"},
        {0x41F, "Turkish_100", "Zraèna luka Split"},
        {0x10407, "German_PhoneBook_100", "Zraèna luka Split"},
        {0x408, "Greek_100", "Zraθna luka Split"},
        {0x40D, "Hebrew_100", "Zraטna luka Split"},
        {0x41E, "Thai_100", "Zra่na luka Split"},
        {0x411, "Japanese_XJIS_100", "Zra鈩a luka Split"},
        {0x804, "Chinese_Simplified_Pinyin_100", "Zra鑞a luka Split"},
        {0x412, "Korean_100", "Zraèna luka Split"},
        {0x404, "Chinese_Traditional_Stroke_Count_100", "Zra鋝a luka Split"},
    };
    const readback::TemporaryFolder folder;
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        const auto read = readback::open(withLocale(real, folder / "airport.bak", one.locale));
        const engine::ObjectId table = readback::tableId(*read, u"dbo", u"AirportInstance");
        ASSERT_NE(table, 0);
        EXPECT_EQ(read->catalogue().collation.name(), std::string(one.name) + "_CI_AS");
        EXPECT_EQ(read->catalogue().columnsOf(table)[1].type.collation.name(), std::string(one.name) + "_CI_AS");
        EXPECT_TRUE(std::ranges::any_of(readback::rows(*read, table), [&](const std::string& row) {
            return row.starts_with(std::string("1\t") + one.airport + '\t');
        }));
    }
}

}  // namespace
