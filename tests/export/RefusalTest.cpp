// What a server would refuse, and what that may cost.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/export/SavedFolder.h"
#include "tests/support/BinaryXml.h"

namespace {

using saved::Backup;
using saved::placeOf;
using saved::Result;
using saved::save;
using saved::table;
using support::Cell;
using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

/// Each table has the same damaged rows. A variant keeps the second out of the bulk files, a short text the third.
TEST(Refusal, KnowsWhichValuesAColumnDoesNotTake) {
    const std::vector<support::Column> damaged = {{.name = "Must", .type = "int", .isNullable = false},
                                                  {.name = "Text", .type = "varchar(3)", .isNullable = false},
                                                  {.name = "May", .type = "nvarchar(2)"},
                                                  {.name = "Bytes", .type = "varbinary(2)"}};
    // One fault for each column: NULL where none is allowed, 4 characters for 3, 3 two-byte
    // characters for 2, and 3 bytes for 2. Columns that allow NULL get it, the other two get 0 and
    // an empty text.
    const support::Row row = {nullptr, Cell::stored("four"), Cell::stored("a\0b\0c\0"), Cell::stored("123")};
    // Works on copies of the columns and the row, so the three tables share their damage and
    // differ only in the column at the end, which holds a sound NULL.
    const auto made = [&](const char* name, const char* last) {
        support::Table one = table(name, damaged, {});
        support::Row full = row;
        if (*last != '\0') {
            one.columns.push_back({.name = "Last", .type = last});
            full.push_back(nullptr);
        }
        one.rows = support::rowsOf({full});
        return one;
    };
    support::Database shop;
    shop.tables = {made("Bulk", "varchar(max)"), made("Variant", "sql_variant"), made("Plain", "")};
    const Backup backup(shop);
    const Result result = save(backup);

    // The length is stated because the literal contains zero bytes, at the first of which it would
    // otherwise end.
    const std::string bulk = {"\4\0\0\0\0\0\0\xFF\xFF\xFF\xFF", 11};
    // The closing brackets tell the tables apart: the longer row has the extra column, the shorter
    // one can only be that of Plain.
    EXPECT_THAT(result.utf8("Data0.sql"), AllOf(HasSubstr("(0,N'',NULL,NULL,NULL)"), HasSubstr("(0,N'',NULL,NULL)")));
    std::string data = engine::toUtf8(u"");
    const std::u16string units = result.text("Bulk0.dat");
    // The file was read as two-byte units, so its bytes are taken back from memory, two for each
    // unit.
    data.assign(reinterpret_cast<const char*>(units.data()), units.size() * 2);
    EXPECT_TRUE(data.starts_with(bulk)) << testing::PrintToString(data);
    // 4 damaged values in each of 3 tables.
    EXPECT_EQ(result.failures, 12u) << engine::toUtf8(result.log);
    EXPECT_THAT(
        engine::toUtf8(result.log),
        HasSubstr("dbo.Plain:  Row (0,N'',NULL,NULL) column Must can't be read (it is NULL, which this column doesn't "
                  "allow): an empty value stands in its place."));
}

TEST(Refusal, CostsAComputedColumnWhoseFunctionIsNotThere) {
    support::Database shop;
    // Hidden is encrypted and Gone isn't in the backup, so their columns become plain money
    // columns. Hex uses a function of the system, and Twice finds dbo.Double though the case of
    // its letters differs; both stay computed.
    shop.tables = {table("Items",
                         {{.name = "Price", .type = "money"},
                          {.name = "Secret", .type = "money", .computed = "([dbo].[Hidden]([Price]))"},
                          {.name = "Lost", .type = "money", .computed = "([dbo].[Gone]([Price]))"},
                          {.name = "Hex", .type = "money", .computed = "([sys].[fn_varbintohexstr]([price]))"},
                          {.name = "Twice", .type = "money", .computed = "([DBO].[double]([Price]))"}},
                         {{"1.0000"}})};
    shop.tables.front().references = {"Hidden"};
    shop.modules = {{.type = "FN", .name = "Hidden", .text = "CREATE FUNCTION dbo.Hidden", .isEncrypted = true},
                    {"FN", "Double", "CREATE FUNCTION dbo.Double(@x money) RETURNS money AS BEGIN RETURN 2 * @x END"}};
    const Backup backup(shop);
    const Result result = save(backup);
    const auto batches = saved::allBatches(result.folder);
    EXPECT_THAT(batches,
                Contains(u"CREATE TABLE [dbo].[Items] (\r\n    [Price] money NULL,\r\n    [Secret] money "
                         u"NULL,\r\n    [Lost] money NULL,\r\n    [Hex] AS ([sys].[fn_varbintohexstr]([price])),"
                         u"\r\n    [Twice] AS ([DBO].[double]([Price]))\r\n)"));
    // A computed column needs its function when the table is created, so this one function goes
    // ahead of the tables.
    EXPECT_LT(placeOf(batches, u"CREATE FUNCTION dbo.Double"), placeOf(batches, u"CREATE TABLE"));
    EXPECT_THAT(engine::toUtf8(result.log), AllOf(HasSubstr("What column Secret is computed from is not there"),
                                                  HasSubstr("column Lost"), Not(HasSubstr("Twice"))));
    // The new server may refuse the function as well.
    EXPECT_THAT(result.utf8("Schema.sql"), HasSubstr("[Twice] money NULL\r\n)\r\nEND\r\nGO\r\nIF @@ERROR <> 0 AND"));
}

/// EXEC takes texts and variables, no functions.
TEST(Refusal, PutsAwkwardNamesIntoVariables) {
    support::Database shop;
    // sqlcmd reads $( as the start of a variable, and a control character can't stand in a script
    // as it is. Such names have to be put together by an expression, which EXEC doesn't take as an
    // argument.
    shop.schemas = {"a$(b"};
    shop.tables = {table("Large", {{.name = "Text", .type = "varchar(max)"}}, {{"x"}}),
                   table("Ruled", {{.name = "No\x01", .type = "int"}}, {})};
    shop.tables.front().schema = "a$(b";
    shop.userTypes = {{.name = "Co$(de", .type = "int", .boundRule = "Positive"}};
    shop.modules = {{"R", "Positive", "CREATE RULE dbo.Positive AS @x > 0"}};
    const Backup backup(shop);
    const Result result = save(backup);
    for (const char* file : {"Schema.sql", "Bulk.sql", "Object.sql"}) {
        // Finds an EXEC whose bracket, or whose first argument after a procedure named sp_, starts
        // with anything but a variable.
        EXPECT_THAT(result.utf8(file), Not(testing::ContainsRegex("EXEC \\([^@]|EXEC sp_[a-z]+ [^@]"))) << file;
    }
    EXPECT_EQ(result.failures, 0u) << engine::toUtf8(result.log);
}

/// A computed column forbids that the type of the columns which it uses is changed.
TEST(Refusal, DecidesAboutTheCharactersOfATypeBeforeAnythingUsesIt) {
    support::Database shop{.collation = 0xD015, .localeId = 0x419};
    // Where the new database has another code page than 1251, char and text would lose characters,
    // so the types are made as nchar and ntext from the start. Short is computed from Town, so an
    // ALTER afterwards would be refused.
    shop.userTypes = {{.name = "Town", .type = "char(9)", .isNullable = false}, {.name = "Note", .type = "text"}};
    shop.tables = {table("Items",
                         {{.name = "Town", .type = "Town"},
                          {.name = "Note", .type = "Note"},
                          {.name = "Short", .type = "varchar(3)", .computed = "(left([Town],(3)))"}},
                         {})};
    const Backup backup(shop);
    const Result result = save(backup);
    EXPECT_THAT(result.utf8("Schema.sql"), AllOf(HasSubstr("CREATE TYPE [dbo].[Town] FROM nchar(9) NOT NULL\r\nEND"),
                                                 HasSubstr("CREATE TYPE [dbo].[Note] FROM ntext NULL\r\nEND"),
                                                 HasSubstr("'CodePage') <> 1251"), Not(HasSubstr("ALTER"))));
}

/// Triggers on the whole database run for each object that comes after them, and functions behind a check for each row.
TEST(Refusal, RunsNothingOfTheBackupBeforeAllIsDone) {
    support::Database shop;
    shop.tables = {table("Items", {{.name = "ID", .type = "int"}}, {{1}})};
    shop.tables[0].checks = {{"CK_Good", "([dbo].[IsGood]([ID])=(1))"}};
    shop.modules = {{"FN", "IsGood", "CREATE FUNCTION dbo.IsGood(@id int) RETURNS int AS BEGIN RETURN 1 END"},
                    {"TR", "Audit", "CREATE TRIGGER Audit ON DATABASE FOR DDL_DATABASE_LEVEL_EVENTS AS RETURN"},
                    {.type = "TR",
                     .name = "Asleep",
                     .text = "CREATE TRIGGER Was ON DATABASE FOR CREATE_TABLE AS RETURN",
                     .isDisabled = true},
                    {"TR", "Guard", "CREATE TRIGGER Guard ON DATABASE FOR DROP_TABLE AS ROLLBACK"},
                    {"TR", "Rows", "CREATE TRIGGER dbo.Rows ON dbo.Items FOR INSERT AS RETURN", "dbo", "Items"},
                    {"P", "Last", "CREATE PROCEDURE Last AS RETURN"}};
    const Backup backup(shop);
    const Result result = save(backup);
    EXPECT_EQ(result.log, u"");
    const auto batches = saved::batches(result.folder / "Object.sql");
    const std::size_t audit = placeOf(batches, u"CREATE TRIGGER Audit");
    const std::size_t check = placeOf(batches, u"ALTER TABLE [dbo].[Items] WITH CHECK");
    // WITH CHECK calls IsGood for the rows that are there, so it waits until the modules exist,
    // but it must come before the triggers on the database.
    EXPECT_LT(placeOf(batches, u"CREATE PROCEDURE Last"), check);
    EXPECT_LT(check, audit);
    EXPECT_LT(placeOf(batches, u"CREATE TRIGGER dbo.Rows"), audit);
    // Disabled in the very next batch, so Audit can't react to the objects made after it. Only the
    // end of Result.sql enables it, together with Guard.
    EXPECT_EQ(batches[audit + 1], u"DISABLE TRIGGER [Audit] ON DATABASE");
    EXPECT_THAT(batches, Contains(u"CREATE TRIGGER [Asleep] ON DATABASE FOR CREATE_TABLE AS RETURN"));
    EXPECT_TRUE(result.utf8("Result.sql")
                    .ends_with(";\r\nENABLE TRIGGER [Audit], [Guard] ON DATABASE;\r\n"
                               "IF @error = 0 COMMIT TRANSACTION\r\nGO\r\n"));
}

TEST(Refusal, KeepsBlanksBetweenElementsInBulkFiles) {
    support::Database shop;
    shop.tables = {table("Notes", {{.name = "Xml", .type = "xml"}}, {{"<a> <b> c </b>\n</a>"}})};
    const Backup backup(shop);
    // Blanks that stand alone between elements are dropped when XML is loaded, unless they are
    // written as character references. Those around "c" belong to a text and stay as they are.
    EXPECT_TRUE(save(backup).text("Bulk0.dat").ends_with(u"<a>&#x20;<b> c </b>&#x0A;</a>"));
}

TEST(Refusal, LetsIdentityColumnsGoOnFromTheLastNumber) {
    const auto numbered = [](const char* name, support::Identity identity, std::vector<support::Row> rows) {
        return table(name, {{.name = "ID", .type = "int", .isNullable = false, .identity = identity}}, std::move(rows));
    };
    support::Database shop;
    // The last number plus the step is what comes next: 30 + 1 = 31, and -10 - 5 = -15. With a
    // negative step the comparison turns round as well. New has no last number, so nothing is
    // written for it.
    shop.tables = {numbered("Up", {1, 1, 30}, {{7}}), numbered("Down", {0, -5, -10}, {}), numbered("New", {}, {})};
    const Backup backup(shop);
    const Result result = save(backup);
    EXPECT_THAT(
        result.utf8("Object.sql"),
        AllOf(HasSubstr("DBCC CHECKIDENT (@table, RESEED, 31)"), HasSubstr("IDENT_CURRENT(@table) < 30\r\n"),
              HasSubstr("RESEED, -15)"), HasSubstr("IDENT_CURRENT(@table) > -10\r\n"), Not(HasSubstr("[New]"))));
    // Without identity columns there is nothing to reseed, and as nothing else here needs
    // Object.sql, the file isn't written.
    EXPECT_THAT(saved::fileNames(save(backup, {}, {}, {.noIdentity = true}).folder), Not(Contains("Object.sql")));
}

TEST(Refusal, TellsTheCollationAndKeepsTheWindowOpen) {
    const Backup backup(support::Database{.collation = 0xC016, .localeId = 0x41A});
    const std::string commands = save(backup).commands();
    // The pause comes before the exit, and the result is kept in a variable, so waiting for a key
    // doesn't change what the caller gets.
    EXPECT_THAT(commands, AllOf(HasSubstr("rem     CREATE DATABASE ... COLLATE Croatian_CS_AS\r\n"),
                                HasSubstr("'Collation')) <> 'Croatian_CS_AS' RAISERROR"),
                                HasSubstr("if defined asked pause\r\nexit /b %result%")));
}

TEST(Refusal, WritesTextsWithLoneLineEndsAsBytes) {
    support::Database shop;
    shop.tables = {table("Notes", {{.name = "Text", .type = "varchar(9)"}}, {{"a\r\nb"}, {"a\nb"}, {"a\rb"}})};
    const Backup backup(shop);
    // Only the pair of CR and LF stays in a literal. A lone LF makes the whole text bytes, two for
    // each character with the low one first: 6100 0A00 6200 for a, LF and b.
    EXPECT_THAT(save(backup).utf8("Data0.sql"),
                HasSubstr("(N'a\r\nb'),\r\n(CONVERT(nvarchar(max), 0x61000A006200)),\r\n"
                          "(CONVERT(nvarchar(max), 0x61000D006200))"));
}

}  // namespace
