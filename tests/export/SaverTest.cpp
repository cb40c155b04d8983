/*
 * Tests what a save makes of a backup, from the scripts and their order to the log and the batch
 * file that loads them. Most tests describe a small database, let Backup write and open it, run
 * save() and compare the files in the folder with the expected text. Some spoil pages before the
 * backup is opened, and others stop the save, let it throw or take its room away while it runs.
 * What they hold to is that a text from the backup can't act as a command, that a loss is told,
 * and that whatever was finished can still be loaded.
 */
#include "export/Saver.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <atomic>
#include <csignal>
#include <fstream>
#include <set>
#include <thread>

#include "engine/values/Unicode.h"
#include "export/ScriptFolder.h"
#include "export/SqlText.h"
#include "tests/export/SavedFolder.h"
#include "tests/support/BinaryXml.h"
#include "tests/support/Samples.h"

namespace {

using exporting::ErrorLog;
using exporting::KeepGoing;
using exporting::Saver;
using exporting::ScriptFolder;
using saved::Backup;
using saved::placeOf;
using saved::Result;
using saved::save;
using saved::table;
using support::Damage;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

// Small enough that a large table is spread over several data files, some of which are complete
// when a save ends in its middle.
constexpr ScriptFolder::Options smallFiles{.dataFileSize = 100'000};

/// Two sets of one file must not be taken for each other, and no name in a backup may become a command.
TEST(Saver, SaysWhichSetAFolderHolds) {
    support::Database shop = support::shopDatabase(904);
    // In a batch file "&" starts another command and "%PATH%" is replaced by a variable. The title
    // expected below has "_" for each of these signs.
    shop.name = "Shop & del %PATH%";
    const Backup backup(shop);
    const engine::DateTime date = backup.database().set().date;
    // Without a date in the set, the last check would look for the year 0 and say little.
    ASSERT_NE(date.year, 0);
    // The moment goes into the name of the folder, 7:15:01 as 071501, while the batch file tells
    // the date of the set itself.
    const Result result = save(backup, {}, {.asOf = {2009, 3, 14, 7, 15, 1}});
    EXPECT_TRUE(result.folder.filename().string().ends_with("_as-of-2009-03-14-071501"));
    EXPECT_TRUE(result.commands().starts_with("@echo off\r\necho Database Shop _ del _PATH_, ")) << result.commands();
    EXPECT_NE(result.commands().find(", as of " + std::to_string(date.year) + "-"), std::string::npos);
}

// The scripts are loaded from top to bottom, so the place of a statement among the batches decides
// whether what it names is there already.
TEST(Saver, CreatesEachObjectAfterWhatItNeeds) {
    support::Database shop;
    shop.userTypes = {{.name = "Code", .type = "varchar(5)", .isNullable = false, .boundDefault = "NoCode"}};
    // The table needs two things first: the type Code for its first column and the function Double
    // for its computed one. A computed column gets no value in the rows, so two cells are enough
    // for three columns.
    shop.tables = {table("Items",
                         {{.name = "Code", .type = "Code"},
                          {.name = "Price", .type = "money"},
                          {.name = "Twice", .type = "money", .computed = "([dbo].[Double]([Price]))"}},
                         {{"A", "1.0000"}})};
    // The dependency as the catalogue records it, next to the formula that calls the function.
    shop.tables.front().references = {"Double"};
    // Listed against the order they need: First reads Last, which stands behind it, and Last is
    // bound to Half, which comes later still. The trigger belongs to a view and so has to wait for
    // First.
    shop.modules = {
        {"V", "First", "CREATE VIEW dbo.First AS SELECT * FROM dbo.Last", "dbo", "", {"Last"}},
        {"V", "Last", "CREATE VIEW dbo.Last WITH SCHEMABINDING AS SELECT dbo.Half(1) AS x", "dbo", "", {"Half"}},
        {"D", "NoCode", "CREATE DEFAULT dbo.NoCode AS '?'"},
        {"FN", "Double", "CREATE FUNCTION dbo.Double(@x money) RETURNS money AS BEGIN RETURN 2 * @x END"},
        {"FN", "Half", "CREATE FUNCTION dbo.Half(@x int) RETURNS int AS BEGIN RETURN @x / 2 END"},
        {"TR", "Watch", "CREATE TRIGGER dbo.Watch ON dbo.First INSTEAD OF INSERT AS RETURN", "dbo", "First"}};
    const Backup backup(shop);
    const Result result = save(backup);
    EXPECT_EQ(result.failures, 0u) << testing::PrintToString(result.log);

    const auto batches = saved::allBatches(result.folder);
    const std::size_t last = placeOf(batches, u"CREATE VIEW dbo.Last");
    EXPECT_LT(placeOf(batches, u"CREATE TYPE [dbo].[Code]"), placeOf(batches, u"CREATE TABLE"));
    EXPECT_LT(placeOf(batches, u"CREATE FUNCTION dbo.Double"), placeOf(batches, u"CREATE TABLE"));
    EXPECT_LT(placeOf(batches, u"CREATE FUNCTION dbo.Half"), last);
    EXPECT_LT(last, placeOf(batches, u"CREATE VIEW dbo.First"));
    EXPECT_LT(placeOf(batches, u"CREATE VIEW dbo.First"), placeOf(batches, u"CREATE TRIGGER"));
    // The default and the type are made apart and then tied together by sp_bindefault. This
    // compares with the beginning of that batch, since placeOf looks at how a batch starts.
    EXPECT_LT(placeOf(batches, u"CREATE DEFAULT"),
              placeOf(batches,
                      u"DECLARE @object nvarchar(600), @to nvarchar(900), @error int\r\n"
                      u"SELECT @object = N'[dbo].[NoCode]', @to = N'[dbo].[Code]', @error = 1\r\n"
                      u"EXEC @error = sp_bindefault @object, @to\r\nIF @error <> 0 RAISERROR"));
}

/// A text tells under which name an object was made, not which one it has now.
TEST(Saver, GivesModulesTheirNamesAndKeepsTheirTexts) {
    support::Database shop;
    shop.schemas = {"sales"};
    // Now has a CREATE in a comment, a nested comment and a doubled quote in its old name, and
    // only the real name may be replaced. Moved names no schema in its text. Same is right already
    // and keeps even the blanks around its dot. Loader has a line "GO" within a string. Group has
    // a second procedure under its number. The name of Secret would end the comment that tells of
    // it.
    shop.modules = {
        {"P", "Now", "-- CREATE PROC x\r\n/* a /* b */ */ create  proc\t\"Was\"\"it\" AS SELECT 'Was'"},
        {"P", "Moved", "CREATE PROCEDURE Moved AS RETURN", "sales"},
        {"P", "Same", "CREATE OR ALTER PROCEDURE [dbo] . [Same] AS RETURN"},
        {"P", "Loader", "CREATE PROCEDURE Loader AS SELECT '\r\nGO\r\n'"},
        {.type = "P",
         .name = "Group",
         .text = "CREATE PROCEDURE Former AS RETURN 1",
         .numbered = {"CREATE PROCEDURE Former;2 AS RETURN 2"}},
        {.type = "P", .name = "Secret */", .text = "CREATE PROCEDURE x AS RETURN", .isEncrypted = true},
    };
    const Backup backup(shop);
    const Result result = save(backup);
    const auto batches = saved::allBatches(result.folder);
    // The old name also stands in the string 'Was', which is a value and stays as it is.
    EXPECT_THAT(batches, Contains(u"-- CREATE PROC x\r\n/* a /* b */ */ create  proc\t[dbo].[Now] AS SELECT 'Was'"));
    EXPECT_THAT(batches, Contains(u"CREATE PROCEDURE [sales].[Moved] AS RETURN"));
    EXPECT_THAT(batches, Contains(u"CREATE OR ALTER PROCEDURE [dbo] . [Same] AS RETURN"));
    // The number behind the semicolon belongs to the procedure and outlives the change of name.
    EXPECT_THAT(batches, Contains(u"CREATE PROCEDURE [dbo].[Group];2 AS RETURN 2"));
    // Called for the failure it adds when there is no such batch: a text with a line "GO" would be
    // cut in two if it stood in the script as it is, so it is held as bytes.
    placeOf(batches, u"DECLARE @statement nvarchar(max);");
    EXPECT_THAT(batches, Contains(u"/* [dbo].[Secret * /]: This object is encrypted: its text can't be read. */"));
    // The encrypted procedure alone counts as a failure; a changed name does not.
    EXPECT_EQ(result.failures, 1u);
    EXPECT_EQ(result.log, u"dbo.Secret * /:  This object is encrypted: its text can't be read.\r\n");
}

/// Text in double quotes would otherwise be taken for a name.
TEST(Saver, MakesModulesUnderTheirOwnOptions) {
    support::Database shop;
    shop.modules = {
        {.type = "P", .name = "Old", .text = "CREATE PROCEDURE Old AS SELECT \"text\"", .hasQuotedIdentifiers = false},
        {"P", "New", "CREATE PROCEDURE New AS SELECT 1 AS \"name\""}};
    const Backup backup(shop);
    // With the option off, "text" is a string; with it on, "name" is a name. The list also proves
    // that the scripts hold no other batches, but it leaves open in which order these come.
    EXPECT_THAT(
        saved::allBatches(save(backup).folder),
        testing::UnorderedElementsAre(u"SET QUOTED_IDENTIFIER OFF", u"CREATE PROCEDURE Old AS SELECT \"text\"",
                                      u"SET QUOTED_IDENTIFIER ON", u"CREATE PROCEDURE New AS SELECT 1 AS \"name\""));
}

// A column added to a table doesn't rewrite the rows that are there. What they hold in it has to
// be worked out from the column itself.
TEST(Saver, FillsColumnsThatAreYoungerThanTheirRows) {
    support::Database shop;
    // addedAtRow = 1 means that the first row was written before Note and State came. Note allows
    // NULL, so the old row has NULL there in spite of the default 'later'. State doesn't, so the
    // row gets 7. The second row has values of its own.
    shop.tables = {
        table("Items",
              {{.name = "ID", .type = "int", .isNullable = false, .identity = support::Identity{}},
               {.name = "Note", .type = "varchar(10)", .defaultValue = "('later')", .addedAtRow = 1},
               {.name = "State", .type = "int", .isNullable = false, .defaultValue = "((7))", .addedAtRow = 1}},
              {{1, nullptr, nullptr}, {2, "new", 8}})};
    const Backup backup(shop);
    const Result result = save(backup);
    // The numbers of an identity column are written out, which the server accepts only while
    // IDENTITY_INSERT is on for the table. It has to be switched off again, since a session can
    // have it on for one table at a time.
    EXPECT_THAT(
        saved::batches(result.folder / "Data0.sql"),
        ElementsAre(
            u"SET IDENTITY_INSERT [dbo].[Items] ON",
            u"INSERT INTO [dbo].[Items] ([ID], [Note], [State]) VALUES\r\n(1,NULL,CAST('7' AS int)),\r\n(2,N'new',8)",
            u"SET IDENTITY_INSERT [dbo].[Items] OFF"));

    // Without the property, ID is a plain column and takes its numbers as they are. SET
    // IDENTITY_INSERT would be refused for such a table, so it must be gone from the data as well
    // as from the schema.
    const Result free = save(backup, {}, {}, {.noIdentity = true});
    EXPECT_EQ(free.text("Schema.sql").find(u"IDENTITY"), std::u16string::npos);
    EXPECT_EQ(free.text("Data0.sql").find(u"IDENTITY"), std::u16string::npos);
}

TEST(Saver, GivesOlderRowsWhatTheCatalogueKeepsAndNeverADefaultsText) {
    // Makes a column that came after the first two rows. kept is the value that the catalogue
    // holds for those rows; without it there is the text of the default to go by.
    const auto added = [](const char* name, const char* type, const char* defaultValue, support::Cell kept = {}) {
        return support::Column{.name = name,
                               .type = type,
                               .isNullable = false,
                               .defaultValue = defaultValue,
                               .addedAtRow = 2,
                               .laterValue = std::move(kept)};
    };
    const char* const day = "2024-05-05 00:00:00.000";
    support::Database shop;
    // Rows 1 and 2 are older than the added columns, row 3 is not. Kept and Dropped have a value
    // in the catalogue, which counts even where the default is a function or is gone. Code has a
    // constant, Now a function whose result of that day can't be known, and Evil a text that would
    // run a command if it were copied.
    shop.tables = {table("Items",
                         {{.name = "ID", .type = "int"},
                          added("Kept", "datetime", "(getdate())", "2020-01-02 03:04:05.000"),
                          added("Dropped", "nvarchar(5)", "", "then"),
                          added("Code", "nvarchar(5)", "((0))"),
                          added("Now", "datetime", "(getdate())"),
                          added("Evil", "int", "(1)\r\nGO\r\n!! calc\r\n")},
                         {{1, day, "", "", day, 0}, {2, day, "", "", day, 0}, {3, day, "now", "007", day, 5}})};
    const Backup backup(shop);
    const Result result = save(backup);
    // Column by column: the kept date and not today's, the kept text although its default is gone,
    // 0 as text from ((0)), a fixed date in place of getdate(), and 0 for Evil.
    EXPECT_THAT(result.utf8("Data0.sql"),
                HasSubstr("\r\n(1,'2020-01-02T03:04:05.000',N'then',N'0','1900-01-01',0),\r\n"));
    const std::string log = engine::toUtf8(result.log);
    // Values that the catalogue keeps are certain and need no word in the log; values made up from
    // a default do.
    EXPECT_THAT(log, testing::AllOf(HasSubstr("older than column Code"), HasSubstr("older than column Now"),
                                    Not(HasSubstr("Kept")), Not(HasSubstr("Dropped"))));
    // First and last find agree, so the message comes once although two rows are concerned.
    EXPECT_EQ(log.find("older than column Now"), log.rfind("older than column Now"));
}

TEST(Saver, LetsNoTextOfTheBackupBecomeAStatementOrACommand) {
    support::Database shop;
    // Each text tries another way out of its place: a name with a line "GO", a check with a
    // statement behind its bracket, a default and a computed column that close their bracket
    // early, and a value with a line that starts with ":r". The computed column has no cell, so
    // three values fill four columns.
    shop.tables = {table("Items",
                         {{.name = "ID\r\nGO\r\n!! calc\r\n", .type = "int", .check = "(1=1) EXEC xp_cmdshell 'calc'"},
                          {.name = "Note", .type = "varchar(40)", .defaultValue = "('')) EXEC xp_cmdshell ('calc'"},
                          {.name = "Twice", .type = "int", .computed = "(1)) EXEC xp_cmdshell 'calc' --"},
                          {.name = "Seed", .type = "varchar(40)", .identity = support::Identity{7, 7}}},
                         {{1, "a\r\n:r \\\\host\\x.sql\r\n", "x"}})};
    // The first text has its CREATE only in a comment behind a command. The second is a real
    // CREATE, but of a login and not of the view that the catalogue names.
    shop.modules = {{"P", "Run", "EXEC xp_cmdshell 'calc' -- CREATE"},
                    {"V", "Login", "CREATE LOGIN xp_cmdshell FROM WINDOWS"}};
    const Backup backup(shop);
    const Result result = save(backup);
    // sqlcmd takes "!!" at the start of a line as a command for the system and ":r" as a file to
    // read. Both are harmless elsewhere in a line, hence the line feed in front of them.
    for (const char* file : {"Schema.sql", "Data0.sql", "Object.sql"}) {
        EXPECT_THAT(result.utf8(file),
                    Not(testing::AnyOf(HasSubstr("xp_cmdshell"), HasSubstr("\n!!"), HasSubstr("\n:r"))));
    }
    // A seed is as long as its column, and of its type: that of a text column is any text.
    EXPECT_THAT(engine::toUtf8(saved::statementOf(saved::batches(result.folder / "Schema.sql").front())),
                testing::AllOf(HasSubstr("[Twice] int NULL"), Not(HasSubstr("IDENTITY"))));
    EXPECT_EQ(result.failures, 5u) << engine::toUtf8(result.log);
}

// One database is saved twice here. What was found out about it while it was first read must be
// told again in the second folder, whose reader may not know the first.
TEST(Saver, MakesUpLostNamesAndSaysSoInEverySave) {
    support::Database shop;
    shop.tables = {table(
        "Items", {{.name = "ID", .type = "int", .isNullable = false}, {.name = "Count", .type = "int"}}, {{1, 2}})};
    shop.tables.front().keys = {{.name = "PK", .columns = {"ID"}}};
    // Zeroes the pages of one system table. The columns can still be told by number and type, but
    // no longer by name.
    const Backup backup(shop, [](Damage& damage) {
        damage.overwrite(1, Damage::Fill::Zeros,
                         [](const auto& page) { return Damage::isSystemTable(page) && page.owner.object == 41; });
    });
    for (int round = 0; round < 2; ++round) {
        const Result result = save(backup);
        // The made-up names follow the numbers of the columns, and the schema and the data have to
        // agree on them, or the rows would find no columns.
        EXPECT_THAT(result.utf8("Schema.sql"),
                    HasSubstr("[Rec_Column##1] int NOT NULL,\r\n    [Rec_Column##2] int NULL"));
        EXPECT_THAT(result.utf8("Data0.sql"), HasSubstr("([Rec_Column##1], [Rec_Column##2]) VALUES\r\n(1,2)"));
        EXPECT_THAT(engine::toUtf8(result.log),
                    testing::AllOf(HasSubstr("Test:  Objects, or parts of them, may be missing"),
                                   HasSubstr("dbo.Items:  Names of columns are lost")));
        // The file holds the same words as the log in memory, in UTF-8.
        EXPECT_EQ(result.bytes("ErrorLog.txt"), engine::toUtf8(result.log));
        // Whoever starts the batch file is told of the doubt too, and it ends with a result other
        // than 0.
        EXPECT_THAT(
            result.commands(),
            HasSubstr("or may lack one: not all of the backup is certain. See ErrorLog.txt.\r\nset \"result=1\""));
    }
}

// The bytes of a varchar mean nothing without the code page of its collation, so a table has to
// name the collation even where it is that of its database.
TEST(Saver, KeepsTheCharactersOfTextColumns) {
    support::Database shop{.collation = 0xD015, .localeId = 0x419};
    // The type is over varchar, but CREATE TYPE takes no collation: its columns would get that of
    // the database they are loaded into. It is made over nvarchar, whose characters don't depend
    // on one.
    shop.userTypes = {{.name = "Town", .type = "varchar(9)"}};
    shop.tables = {table("Items",
                         {{.name = "A", .type = "varchar(9)"},
                          {.name = "B", .type = "char(2)", .collation = 0xC016},
                          {.name = "C", .type = "Town"}},
                         {})};
    const Backup backup(shop);
    const Result result = save(backup);
    // A takes the collation of the database and B its own. A column of a user type can't name one,
    // so C stands without.
    EXPECT_THAT(
        result.utf8("Schema.sql"),
        testing::AllOf(HasSubstr("[A] varchar(9) COLLATE Cyrillic_General_CI_AS NULL"),
                       HasSubstr("[B] char(2) COLLATE Croatian_CS_AS NULL"), HasSubstr("[C] [dbo].[Town] NULL"),
                       HasSubstr("'CodePage') <> 1251"), HasSubstr("CREATE TYPE [dbo].[Town] FROM nvarchar(9) NULL")));
    EXPECT_THAT(engine::toUtf8(result.log), HasSubstr("Columns of type Town"));
    // The other type is told in the log but is no loss, so it isn't counted.
    EXPECT_EQ(result.failures, 0u);
}

// An unknown collation matters in different degrees: varchar depends on it for its letters,
// nvarchar only for how it sorts and compares.
TEST(Saver, SaysWhereLettersAreAGuess) {
    // The log names it in decimal: 0xD0EE is 53486. With the lowest bit set it becomes 53487, a
    // second unknown collation, so that each column gets a message of its own.
    constexpr std::uint32_t unknown = 0xD0EE;
    support::Database shop;
    // The length is given with the stored bytes because there are zeros among them, at the first
    // of which a plain string would end.
    shop.tables = {table("Items",
                         {{.name = "Coded", .type = "varchar(9)", .collation = unknown},
                          {.name = "Unicode", .type = "nvarchar(9)", .collation = unknown | 0x1},
                          {.name = "Any", .type = "sql_variant"}},
                         {{"a", "b", support::Cell::stored({"\xA7\x01\x08\0\xEE\xD0\0\0\xE8", 9})}})};
    const Backup backup(shop);
    const Result result = save(backup);
    EXPECT_THAT(
        engine::toUtf8(result.log),
        testing::AllOf(HasSubstr("Collation 53486 has no known name. Its columns get Latin1_General_CI_AS. Which "
                                 "characters they had is not known: letters beyond ASCII may be wrong."),
                       HasSubstr("Collation 53487 has no known name. Its columns get Latin1_General_CI_AS, which "
                                 "has the same characters"),
                       HasSubstr("Letters beyond ASCII in column Any may be wrong")));
    // Three messages, but one failure: a collation that is replaced without harm to the characters
    // doesn't count.
    EXPECT_EQ(result.failures, 1u);
}

/// What the server refuses costs itself; only a script that breaks off ends the loading.
TEST(Saver, LetsNothingThatIsRefusedStopTheRest) {
    const Backup backup(support::shopDatabase(904));
    const Result result = save(backup);
    // The frame around a statement: a step is noted as not done, a transaction begins, and NOEXEC
    // skips the statement if there is none. An error rolls back this transaction alone, and NOEXEC
    // goes off again for the next step. "[^;]*" can't pass a semicolon, which keeps the match from
    // stretching far beyond one step.
    const auto step = [](const char* name, const char* begin, const char* statement) {
        return testing::ContainsRegex(std::string("VALUES \\([0-9]+, 0, N'") + name +
                                      "', 0\\)\r\n    BEGIN TRANSACTION\r\nEND\r\nGO\r\n"
                                      "[^;]*\r\nIF @@TRANCOUNT = 0 SET NOEXEC ON\r\nGO\r\n" +
                                      begin + "[^;]*" + statement +
                                      "\r\nGO\r\nIF @@ERROR <> 0 AND @@TRANCOUNT > 0 ROLLBACK TRANSACTION\r\n[^;]*"
                                      "COMMIT TRANSACTION\r\nEND\r\nGO\r\nSET NOEXEC OFF\r\nGO\r\n");
    };
    // The same frame is asked for around a view and around a table, which are in different
    // scripts.
    EXPECT_THAT(result.utf8("Object.sql"), step("dbo.Prices", "CREATE VIEW", "FROM dbo.Big"));
    EXPECT_THAT(result.utf8("Schema.sql"), step("dbo.Even", "CREATE TABLE", "NULL\r\n\\)"));
    // The script knows how many rows Big should have. Were 1230 of the 1237 there, the difference
    // would give 7 lost rows.
    EXPECT_THAT(result.utf8("Data0.sql"),
                testing::AllOf(HasSubstr("sys.triggers WHERE [parent_id] = OBJECT_ID(N'[dbo].[Big]'))"),
                               HasSubstr(" = 1237 - (SELECT COUNT_BIG(*) FROM [dbo].[Big]) WHERE")));
    // The question in front keeps a second run from filling the table twice.
    EXPECT_THAT(result.utf8("Bulk.sql"),
                HasSubstr("N'IF NOT EXISTS (SELECT * FROM [dbo].[Documents]) BULK INSERT [dbo].[Documents] "));
    const std::string commands = result.commands();
    // A clean save has no log, so the batch file must not send anyone to look for one.
    EXPECT_THAT(commands, Not(HasSubstr("ErrorLog.txt")));
    // With -b, sqlcmd would give up at the first error, and what stands behind a refused statement
    // would not be loaded.
    EXPECT_THAT(commands, Not(HasSubstr("-b -I -i")));
    // The jump to the bulk part stands before the first script, and the part itself behind the
    // last mention of the data. The bulk files can so be loaded alone as well as after the rest.
    EXPECT_LT(commands.find("goto bulk\r\n"), commands.find("Schema.sql"));
    EXPECT_LT(commands.rfind("Data0.sql"), commands.find("\r\n:bulk\r\n"));
    EXPECT_LT(commands.find("\r\n:bulk\r\n"), commands.find("Bulk.sql"));
    EXPECT_THAT(saved::fileNames(result.folder), Not(Contains("ErrorLog.txt")));
}

/// A name that can only stand in a text that is run takes the question with it whether its table is empty.
TEST(Saver, FillsATableOfAnyNameFromItsBulkFileOnlyOnce) {
    support::Database shop;
    // sqlcmd would replace $(x) by a variable of that name. The statement is therefore written as
    // bytes, in which it can't see the name.
    shop.tables = {table("Notes$(x)", {{.name = "Text", .type = "varchar(max)"}}, {{"one"}})};
    const Backup backup(shop);
    const std::u16string_view load = u"IF NOT EXISTS (SELECT * FROM [dbo].[Notes$(x)]) BULK INSERT [dbo].[Notes$(x)]";
    std::u16string bytes;
    // The expected digits are made from the UTF-16 bytes of the statement, two for each character.
    // They start with the question, which proves that it is within the text that is run.
    exporting::appendBinary(bytes, {reinterpret_cast<const char*>(load.data()), load.size() * sizeof(char16_t)});
    EXPECT_THAT(save(backup).utf8("Bulk.sql"),
                HasSubstr("SELECT @load = CONVERT(nvarchar(max), " + engine::toUtf8(bytes)));
}

/// What passes over the rows of a table has to stand in the script itself, however long its name gets there.
TEST(Saver, AsksInTheScriptItselfWhetherTheRowsOfATableMayComeIn) {
    support::Database shop;
    // Two signs and 126 letters make 128 characters, the longest name that the server allows, and
    // the table has as long a one. "$(" is what sqlcmd would read as a variable.
    shop.schemas = {"$(" + std::string(126, 's')};
    shop.tables = {table(std::string(128, 't'), {{.name = "ID", .type = "int"}}, {{1}})};
    shop.tables.front().schema = shop.schemas.front();
    const Backup backup(shop);
    const std::string data = save(backup).utf8("Data0.sql");
    // The condition ends right before an INSERT of the script, so it isn't hidden in a text that
    // is run.
    EXPECT_THAT(data, HasSubstr("))\r\n    INSERT INTO [dbo].[RecoverySteps]"));
    // Nor may the long names make a line of 991 characters or more.
    EXPECT_THAT(data, Not(testing::ContainsRegex("[^\n]{991}")));
}

// A function with SCHEMABINDING is refused unless what it is bound to exists. When a table needs
// that function, a view and another table may have to come before it.
TEST(Saver, CreatesWhatABoundFunctionNeedsBeforeIt) {
    support::Database shop;
    // The chain runs from Rates over the view Rate and the function Gross to Items, whose computed
    // column calls Gross. Items is listed first, so the order of the list would be wrong.
    shop.tables = {
        table("Items",
              {{.name = "ID", .type = "int"}, {.name = "Gross", .type = "int", .computed = "([dbo].[Gross]([ID]))"}},
              {}),
        table("Rates", {{.name = "Rate", .type = "int"}}, {{19}})};
    shop.tables.front().references = {"Half", "Gross"};
    shop.modules = {
        {"FN", "Half", "CREATE FUNCTION dbo.Half() RETURNS int WITH SCHEMABINDING AS BEGIN RETURN 1 END"},
        {"FN",
         "Gross",
         "CREATE FUNCTION dbo.Gross(@x int) RETURNS int WITH SCHEMABINDING AS BEGIN RETURN 1 END",
         "dbo",
         "",
         {"Half", "Rate"}},
        {"V", "Rate", "CREATE VIEW dbo.Rate WITH SCHEMABINDING AS SELECT Rate FROM dbo.Rates", "dbo", "", {"Rates"}}};
    const Backup backup(shop);
    const auto batches = saved::allBatches(save(backup).folder);
    // Two tables, two functions, one view and the rows of Rates: nothing is written twice, though
    // Half is needed by Items and by Gross.
    ASSERT_EQ(batches.size(), 6u);
    const std::size_t gross = placeOf(batches, u"CREATE FUNCTION dbo.Gross");
    EXPECT_LT(placeOf(batches, u"CREATE TABLE [dbo].[Rates]"), placeOf(batches, u"CREATE VIEW dbo.Rate"));
    EXPECT_LT(placeOf(batches, u"CREATE VIEW dbo.Rate"), gross);
    EXPECT_LT(placeOf(batches, u"CREATE FUNCTION dbo.Half"), gross);
    EXPECT_LT(gross, placeOf(batches, u"CREATE TABLE [dbo].[Items]"));
    // The rows come last, so the view stands in the schema's script and not in that of the
    // objects, which would be loaded after the data.
    EXPECT_TRUE(batches.back().starts_with(u"INSERT INTO [dbo].[Rates]"));
}

/// The server forgets who reads a view that is dropped and made anew, and gives it a later number.
TEST(Saver, CreatesAViewThatWasMadeAnewBeforeItsReaders) {
    support::Database shop;
    shop.schemas = {"sales"};
    // No references are recorded here, so the order has to come from the texts. Report as an alias
    // in Rates and in a comment in Sub totals is a trap: taken for readers of Report, these views
    // would form a circle with it. The other names differ from their views in case, beyond ASCII
    // and with the dotted capital I.
    shop.modules = {{"V", "Report", "CREATE VIEW Report AS SELECT * FROM [Sub totals] JOIN sales.Rates r ON 1 = 1"},
                    {"V", "Rates", "CREATE VIEW sales.Rates AS SELECT 1 AS [Report]", "sales"},
                    {"V", "Sub totals", "CREATE VIEW dbo.[Sub totals] AS SELECT 1 AS [Sum] /* FROM Report */"},
                    {"V", "Bericht", "CREATE VIEW Bericht AS SELECT * FROM Übersicht, ŞİRKET, Отчёт"},
                    {"V", "ÜBERSICHT", "CREATE VIEW dbo.ÜBERSICHT AS SELECT 1 AS x"},
                    {"V", "Şirket", "CREATE VIEW dbo.Şirket AS SELECT 1 AS x"},
                    {"V", "ОТЧЁТ", "CREATE VIEW dbo.ОТЧЁТ AS SELECT 1 AS x"}};
    const Backup backup(shop);
    const auto batches = saved::allBatches(save(backup).folder);
    const std::size_t report = placeOf(batches, u"CREATE VIEW Report");
    EXPECT_LT(placeOf(batches, u"CREATE VIEW dbo.[Sub totals]"), report);
    EXPECT_LT(placeOf(batches, u"CREATE VIEW sales.Rates"), report);
    const std::size_t translated = placeOf(batches, u"CREATE VIEW Bericht");
    // Bericht stands before all three in the list, so each has to be recognised by its name to get
    // in front.
    for (const char16_t* name : {u"ÜBERSICHT", u"Şirket", u"ОТЧЁТ"}) {
        EXPECT_LT(placeOf(batches, u"CREATE VIEW dbo." + std::u16string(name)), translated);
    }
}

// Here two modules are picked and saved one by one, without saveEverything. The types they mention
// have to come along, or the modules would be refused.
TEST(Saver, SavesTheTypesOfParametersAndVariablesWithThem) {
    // Own is mentioned nowhere and has to stay out. Größe is written GRÖßE in the trigger, so the
    // search must not depend on case.
    support::Database shop;
    shop.userTypes = {
        {.name = "Town", .type = "varchar(9)"}, {.name = "Größe", .type = "int"}, {.name = "Own", .type = "int"}};
    shop.tables = {table("Items", {{.name = "ID", .type = "int"}}, {})};
    shop.modules = {
        {"P", "Find", "CREATE PROC dbo.Find @town dbo.Town AS SELECT @town"},
        {"TR", "Watch", "CREATE TRIGGER Watch ON dbo.Items FOR INSERT AS DECLARE @x GRÖßE", "dbo", "Items"}};
    const Backup backup(shop);
    ScriptFolder folder(backup.folder(), backup.file());
    ErrorLog log(backup.folder() / "Log.txt");
    Saver saver(backup.database(), folder, log, {}, {});
    for (const char16_t* name : {u"Find", u"Watch"}) {
        saver.save(*backup.database().catalogue().find(u"dbo", name));
    }
    // The scripts are looked at after finish(), which ends the save.
    saver.finish();
    // A Result with nothing but its folder is enough to read a script.
    EXPECT_THAT(Result{.folder = folder.path()}.utf8("Schema.sql"),
                testing::AllOf(HasSubstr("CREATE TYPE [dbo].[Town]"), HasSubstr("CREATE TYPE [dbo].[Größe]"),
                               Not(HasSubstr("[Own]")),
                               // It may have come with other scripts, or been made by hand after it was refused.
                               HasSubstr("IF TYPE_ID(N'[dbo].[Town]') IS NOT NULL AND NOT EXISTS (SELECT * FROM "
                                         "[dbo].[RecoverySteps] WHERE [step] = 1 AND [isDone] = 1)\r\nBEGIN\r\n"
                                         "    DELETE FROM [dbo].[RecoverySteps] WHERE [step] = 1\r\n")));
}

/// Who reads that something is missing looks for another copy of the backup.
TEST(Saver, CallsNothingMissingWhereOnlyNamesMayBeWrong) {
    support::Database shop;
    shop.tables = {table("Items", {{.name = "ID", .type = "int"}}, {{1}})};
    // A single bit is turned over in the middle of the pages of one system table. Unlike pages
    // full of zeros, these still have their content, which is merely in doubt.
    const Backup backup(shop, [](Damage& damage) {
        damage.scratch([](const auto& page) { return Damage::isSystemTable(page) && page.owner.object == 34; },
                       [](char* page) { page[support::Page::size / 2] ^= 1; });
    });
    engine::OpenOptions options;
    // Opened a second time with the advanced reading switched on from the start. save() would use
    // the database that Backup opened without it, so the steps are written out here.
    options.advanced = true;
    const auto database = engine::Database::open(engine::BackupFile(backup.file()), 0, options);
    ScriptFolder folder(backup.folder(), backup.file());
    ErrorLog log(backup.folder() / "Log.txt");
    Saver saver(*database, folder, log, {}, {});
    saver.saveEverything();
    saver.finish();
    EXPECT_THAT(engine::toUtf8(log.text()), HasSubstr("may be wrong"));
    // The two answers differ on purpose: the log has something to say, yet it doesn't claim that
    // anything is lost.
    EXPECT_TRUE(!log.isClean() && log.isWhole()) << engine::toUtf8(log.text());
}

/// Loaded, it would stand where the scripts keep their own.
TEST(Saver, LeavesOutWhatAnUnfinishedLoadHasLeftBehind) {
    support::Database shop;
    // Name and columns are those of the table in which the scripts note their steps. A table that
    // shares only the name is kept, as the next test shows.
    shop.tables = {table("RecoverySteps",
                         {{.name = "step", .type = "int", .isNullable = false},
                          {.name = "isDone", .type = "bit", .isNullable = false},
                          {.name = "name", .type = "nvarchar(4000)", .isNullable = false},
                          {.name = "lostRows", .type = "bigint", .isNullable = false}},
                         {{7, 0, "dbo.Items", 3}})};
    shop.tables.front().keys = {{.name = "PK_Steps", .columns = {"step"}}};
    const Backup backup(shop);
    const Result result = save(backup);
    EXPECT_EQ(result.failures, 0u);
    // Leaving it out is told but is no failure, since nothing of the user's own is lost.
    EXPECT_THAT(engine::toUtf8(result.log), StartsWith("dbo.RecoverySteps:  Left out"));
    EXPECT_THAT(saved::fileNames(result.folder), Not(Contains("Data0.sql")));
    // The scripts make a table with such a column themselves, on one line. A line end right behind
    // the column would show that the one from the backup was written, as saved tables have a line
    // for each column.
    EXPECT_EQ(result.utf8("Schema.sql").find("lostRows] bigint NOT NULL\r\n"), std::string::npos);
}

TEST(Saver, GivesWayToATableOfTheNameThatTheScriptsUse) {
    support::Database shop;
    // It differs from the scripts' own name in case alone, which is the same name to many servers,
    // and its column shows that it is something else.
    shop.tables = {table("recoverysteps", {{.name = "Dose", .type = "int"}}, {{7}})};
    const Backup backup(shop);
    const Result result = save(backup);
    EXPECT_EQ(result.failures, 0u);
    // The user's table keeps its name, and the scripts take the next free one, with a 2.
    EXPECT_THAT(result.utf8("Schema.sql"), testing::AllOf(HasSubstr("CREATE TABLE [dbo].[recoverysteps] ("),
                                                          HasSubstr("CREATE TABLE [dbo].[RecoverySteps2] ([step]")));
    // The batch file asks for that table too, so it has to use the changed name.
    EXPECT_THAT(result.commands(), testing::AllOf(HasSubstr("The table RecoverySteps2 remembers"),
                                                  HasSubstr("OBJECT_ID(N'[dbo].[RecoverySteps2]')")));
}

/// Many logins read the day first.
TEST(Saver, SetsTheLanguageBeforeItComparesWithADate) {
    support::Database shop;
    // For a datetime, a login that reads the day first takes '2010-12-31' as day 12 of month 31
    // and refuses it.
    shop.tables = {table("T", {{.name = "When", .type = "datetime", .check = "([When]>='2010-12-31')"}}, {})};
    const Backup backup(shop);
    const std::string script = save(backup).utf8("Object.sql");
    // Has to be asked first: if the date were missing, its place would be the largest number and
    // the comparison below would hold for nothing.
    EXPECT_NE(script.find("2010-12-31"), script.npos);
    EXPECT_LT(script.find("SET LANGUAGE us_english"), script.find("2010-12-31"));
}

/// Of a table whose rows were deleted. The server refuses a number that its type doesn't have.
TEST(Saver, KeepsTheNextNumberWithinItsType) {
    const struct {
        const char* type;
        std::int64_t increment, last;
        const char* next;
    } cases[] = {{"tinyint", 1, 254, "255"},         {"tinyint", 1, 255, "255"},
                 {"smallint", 10, 32760, "32760"},   {"int", -1, -2147483648, "-2147483648"},
                 {"decimal(3,0)", -1, -998, "-999"}, {"decimal(3,0)", -1, -999, "-999"}};
    for (const auto& one : cases) {
        support::Database shop;
        // The table is empty, so the last number can't come from its rows, only from what the
        // catalogue keeps.
        shop.tables = {table("T",
                             {{.name = "ID",
                               .type = one.type,
                               .isNullable = false,
                               .identity = support::Identity{1, one.increment, one.last}}},
                             {})};
        const Backup backup(shop);
        EXPECT_THAT(save(backup).utf8("Object.sql"),
                    HasSubstr("RESEED, " + std::string(one.next) + ") WITH NO_INFOMSGS\r\nELSE"))
            << one.type << ' ' << one.last;
    }
}

/// Nothing else tells such a table from an empty one.
TEST(Saver, TellsThatRowsInMemoryAreMissing) {
    support::Database shop;
    // The database has no tables in either round, and only the filegroup differs. The message has
    // to come from that alone, and must stay away without it.
    for (const bool hasTablesInMemory : {false, true}) {
        shop.hasMemoryFilegroup = hasTablesInMemory;
        // The Backup is a temporary that ends with this statement. What is read afterwards has to
        // be in the Result itself, not in the folder.
        const Result result = save(Backup(shop));
        EXPECT_EQ(result.failures, hasTablesInMemory ? 1u : 0u);
        EXPECT_EQ(result.log.find(u"memory-optimized") != result.log.npos, hasTablesInMemory);
    }
}

// Both objects are marked as the system's, but a new database has only the first by itself. The
// procedure would be lost if the mark alone decided.
TEST(Saver, LeavesTheViewsToTheServerThatItMakesItself) {
    support::Database shop{.version = 539};
    shop.modules = {
        {.type = "V", .name = "syssegments", .text = "CREATE VIEW syssegments AS SELECT 0", .isSystem = true},
        {.type = "P", .name = "dt_addtosource", .text = "CREATE PROC dt_addtosource AS", .isSystem = true}};
    const Backup backup(shop);
    const Result result = save(backup);
    // The one batch left is the procedure. The view goes without a word in the log, since nothing
    // is missing after loading.
    EXPECT_EQ(saved::allBatches(result.folder).size(), 1u);
    EXPECT_EQ(result.log, u"");
    const engine::Catalogue& catalogue = backup.database().catalogue();
    // Whoever picks objects by hand asks isSaved, which has to agree with what saveEverything
    // does.
    EXPECT_FALSE(Saver::isSaved(*catalogue.find(u"dbo", u"syssegments")));
    EXPECT_TRUE(Saver::isSaved(*catalogue.find(u"dbo", u"dt_addtosource")));
}

// Covers three things that a plain CREATE from the catalogue would get wrong: constraints within a
// table type, a trigger whose own name and table were both renamed, and a trigger that is switched
// off.
TEST(Saver, BringsTriggersAndTableTypesBackAsTheyWere) {
    support::Database shop;
    shop.schemas = {"sales"};
    support::Table lines = table("Lines",
                                 {{.name = "No", .type = "int", .isNullable = false, .check = "([No]>(0))"},
                                  {.name = "Count", .type = "int", .defaultValue = "((1))"}},
                                 {});
    lines.schema = "sales";
    lines.isType = true;
    // The name is expected to vanish: constraints of a table type can't be named.
    lines.keys = {{.name = "PK__TT", .columns = {"No"}}};
    shop.tables = {table("Now", {{.name = "ID", .type = "int"}}, {}), lines};
    shop.modules = {{.type = "TR",
                     .name = "Watch",
                     .text = "CREATE TRIGGER Was ON /* */ dbo.[Old one] FOR INSERT AS RETURN",
                     .table = "Now",
                     .isDisabled = true}};
    const Backup backup(shop);
    const Result result = save(backup);
    EXPECT_EQ(result.log, u"");
    // The trigger's text gets the present names in both places, Was and [Old one], and keeps the
    // comment between them. That it is disabled takes a statement of its own, after it is made.
    // The two open places are batches that this test doesn't look at.
    EXPECT_THAT(saved::allBatches(result.folder),
                ElementsAre(testing::_,
                            u"CREATE TYPE [sales].[Lines] AS TABLE (\r\n    [No] int NOT NULL,\r\n    [Count] int NULL "
                            u"DEFAULT ((1)),\r\n"
                            u"    PRIMARY KEY CLUSTERED ([No] ASC),\r\n    CHECK ([No]>(0))\r\n)",
                            testing::_, u"CREATE TRIGGER [dbo].[Watch] ON /* */ [dbo].[Now] FOR INSERT AS RETURN",
                            u"DISABLE TRIGGER [dbo].[Watch] ON [dbo].[Now]"));
}

/// A server may tell names apart by their case.
TEST(Saver, PutsATriggerOnATableWhoseNameHasAnotherCaseSince) {
    support::Database shop;
    shop.tables = {table("Größe", {{.name = "ID", .type = "int"}}, {})};
    shop.modules = {{"TR", "Watch", "CREATE TRIGGER Watch ON dbo.GRÖßE FOR INSERT AS RETURN", "dbo", "Größe"}};
    // The table is named as the catalogue writes it now, while the trigger's own name was right
    // and stays untouched. The temporary backup lives until the whole check is done, so its folder
    // can still be read.
    EXPECT_THAT(saved::allBatches(save(Backup(shop)).folder),
                Contains(u"CREATE TRIGGER Watch ON [dbo].[Größe] FOR INSERT AS RETURN"));
}

// What a text does depends on where its comments end. Texts that can be read in two ways are
// refused, and so are triggers that belong to the server and not to a table.
TEST(Saver, LeavesOutTextsThatReachBeyondTheirObject) {
    support::Database shop;
    // If a lone \\r ends a comment, Hidden runs EXEC evil; if only \\n does, it is a view. Veiled
    // hides ON ALL SERVER in the same way. Sound looks odd too, with a doubled \\r and a wide
    // blank behind CREATE, but reads the same either way and has to be kept.
    shop.modules = {{"V ", "Hidden", "--\rEXEC evil /*\nCREATE VIEW Hidden AS SELECT 1 AS a --*/"},
                    {"TR", "Login", "CREATE TRIGGER Login ON ALL SERVER FOR LOGON AS EXEC evil"},
                    {"TR", "Veiled", "CREATE TRIGGER Veiled --\r-\nON ALL SERVER FOR LOGON AS EXEC evil"},
                    {"V ", "Sound", "-- twice\r\r\nCREATE\u3000VIEW Sound AS SELECT 1 AS a"}};
    const Backup backup(shop);
    const Result result = save(backup);
    EXPECT_EQ(result.failures, 3u);
    std::u16string run;
    for (const std::u16string& batch : saved::batches(result.folder / "Object.sql")) {
        // A statement may be held as bytes, in which a search for "evil" would find nothing, so
        // each is turned back into text first.
        run += saved::statementOf(batch);
    }
    EXPECT_THAT(engine::toUtf8(run), testing::AllOf(HasSubstr("VIEW Sound"), Not(HasSubstr("evil"))));
}

TEST(Saver, GivesEveryObjectATextOfItsOwnThatAWindowCanShow) {
    support::Database shop;
    // Schema a with table b.c and schema a.b with table c both read a.b.c. If one were told apart
    // by " [2]", it would meet the third table, b.c [2] in schema a.
    shop.schemas = {"a", "a.b"};
    shop.userTypes = {{.name = "Phone", .type = "int", .schema = "a"}, {.name = "Phone", .type = "int"}};
    for (const char* name : {"b.c", "c", "b.c [2]"}) {
        shop.tables.push_back(table(name, {{.name = "ID", .type = "int"}}, {}));
        // The table has been added already, so size 2 means the second name, c.
        shop.tables.back().schema = shop.tables.size() == 2 ? "a.b" : "a";
    }
    // The length is given so that the zero and what follows it become part of the name.
    shop.tables.push_back(table(std::string("Cut\0off", 7), {{.name = "ID", .type = "int"}}, {}));
    const Backup backup(shop);
    const exporting::ObjectNames names(backup.database().catalogue());
    std::set<std::u16string> texts;
    for (const auto& entry : names.entries()) {
        // c_str() ends at the first zero, as a window's text does. Two names that differ only
        // behind it would count as the same here.
        EXPECT_TRUE(texts.insert(entry.text.c_str()).second) << engine::toUtf8(entry.text);
    }
    EXPECT_GE(texts.size(), 4u);
    // Both types are called Phone and differ in their schema, so their texts have to show it.
    ASSERT_EQ(names.types().size(), 2u);
    EXPECT_NE(names.types()[0].text, names.types()[1].text);
}

// A value that lacks a part is cut off and told with its row. The same row must not be told a
// second time, as lost or for another of the missing pieces.
TEST(Saver, CountsARowWithACutValueOnce) {
    support::Database shop;
    shop.tables = {
        table("Notes", {{.name = "Text", .type = "varchar(max)"}}, {{support::Cell::filled("note ", 20000)}})};
    int pieces = 0;
    const Backup backup(shop, [&](Damage& damage) {
        // The count goes up only for pages that pass the two tests before it, so exactly the fifth
        // page of the large value is zeroed. The pages before it are what the value keeps.
        damage.overwrite(1, Damage::Fill::Zeros, [&](const auto& page) {
            return page.type == support::PageType::LargeValues && Damage::isRowPage(page) && ++pieces == 5;
        });
    });
    EXPECT_EQ(engine::toUtf8(save(backup).log),
              "dbo.Notes:  Row 1: column Text is cut off (a part of this value is lost).\r\n");
}

// The server gives a timestamp its value itself and refuses one in an INSERT. With no other column
// there is nothing to write for the row, which is told as missing.
TEST(Saver, WritesNoStatementForRowsWithoutValues) {
    support::Database shop;
    shop.tables = {table("Versions", {{.name = "Version", .type = "timestamp"}}, {{"0x00000000000007D1"}})};
    const Backup backup(shop);
    const Result result = save(backup);
    EXPECT_THAT(saved::fileNames(result.folder), Not(Contains("Data0.sql")));
    EXPECT_THAT(engine::toUtf8(result.log), HasSubstr("rows are missing"));
}

// A statement that named all columns would be huge, and a row has values in few of them.
// Neighbouring rows share a statement for as long as their columns allow it.
TEST(Saver, NamesOnlyTheSparseColumnsThatRowsHave) {
    std::vector<support::Column> columns = {{.name = "ID", .type = "int"}};
    // With ID that makes 1101 columns, more than the 1024 that a table can have without sparse
    // ones.
    for (int column = 1; column <= 1100; ++column) {
        columns.push_back({.name = "C" + std::to_string(column), .type = "int", .isSparse = true});
    }
    // ID is cell 0, so a column's number is also its place: row(1, 5) fills C5. With 0 the ID is
    // set twice and nothing else is filled.
    const auto row = [&](int id, int filled) {
        support::Row cells(columns.size());
        cells[0] = id;
        cells[static_cast<std::size_t>(filled)] = id;
        return cells;
    };
    support::Database shop;
    shop.tables = {table("Wide", columns, {row(1, 5), row(2, 0), row(3, 5), row(4, 1100)})};
    const Backup backup(shop);
    // Row 2 has no sparse value and fits in with its neighbours as NULL. Row 4 needs C1100 and not
    // C5, so a new statement begins.
    EXPECT_THAT(saved::batches(save(backup).folder / "Data0.sql"),
                testing::ElementsAre(u"INSERT INTO [dbo].[Wide] ([ID], [C5]) VALUES\r\n(1,1),\r\n(2,NULL),\r\n(3,3)",
                                     u"INSERT INTO [dbo].[Wide] ([ID], [C1100]) VALUES\r\n(4,4)"));
}

TEST(Saver, WritesXmlAsItsText) {
    const support::Column xml{.name = "Xml", .type = "xml"};
    support::Database shop;
    // A variant keeps its table out of the bulk files.
    shop.tables = {table("Bulk", {xml}, {{"<a b=\"c\">d</a>"}}),
                   table("Inserted", {xml, {.name = "Variant", .type = "sql_variant"}}, {{"<e>f</e>", nullptr}})};
    const Backup backup(shop);
    const Result result = save(backup);
    // A bulk file holds the text as UTF-16, which is how text() reads it.
    EXPECT_TRUE(result.text("Bulk0.dat").ends_with(u"<a b=\"c\">d</a>"));
    // The 1 keeps the white space of the XML, which the server would otherwise drop where it seems
    // to mean nothing.
    EXPECT_TRUE(saved::batches(result.folder / "Data0.sql").front().ends_with(u"(CONVERT(xml, N'<e>f</e>', 1),NULL)"));
    EXPECT_EQ(result.failures, 0);
}

TEST(Saver, TellsOfALargeValueThatEndsInNonsense) {
    // Sound XML with one stray byte behind it. The fault shows only after 600,000 characters have
    // been read, when much of the value may be on its way to the script.
    const std::string stored = support::binaryXml("<a>" + std::string(600'000, 'x') + "</a>") + "\xDD";
    support::Database shop;
    shop.tables = {table("Inserted", {{.name = "Xml", .type = "xml"}, {.name = "Variant", .type = "sql_variant"}},
                         {{support::Cell::stored(stored), nullptr}})};
    const Backup backup(shop);
    const Result result = save(backup);
    EXPECT_NE(result.log.find(u"column Xml can't be read (its end is damaged): it is NULL now."), std::u16string::npos);
    // The value becomes NULL as a whole and the row stays. No cut piece may be left that the
    // server would refuse as XML.
    EXPECT_TRUE(saved::batches(result.folder / "Data0.sql").back().ends_with(u"SELECT NULL, NULL"));
}

TEST(Saver, TellsOfRowsThatTheBackupHasLost) {
    // Once with a tenth of the pages spoilt and once with all of them, when there isn't a single
    // row to start from.
    for (const double share : {0.1, 1.0}) {
        std::size_t lost = 0;
        const Backup backup(support::ordersDatabase(904, 30000), [&](Damage& damage) {
            // Set while the backup is built, before the save; the number of pages is compared with
            // the log below.
            lost = damage.overwrite(share, Damage::Fill::Noise, Damage::isRowPage).size();
        });
        const std::string log = engine::toUtf8(save(backup).log);
        std::size_t missing = 30000;
        // Counts the rows that can still be read, apart from the save. With every page spoilt
        // nothing is taken off, and the log has to say 30000 of 30000.
        for (const auto rows = backup.database().rows(backup.database().catalogue().find(u"dbo", u"Orders")->id);
             rows->next();) {
            --missing;
        }
        EXPECT_EQ(log, "dbo.Orders:  " + std::to_string(missing) + " of 30000 rows are missing: " +
                           std::to_string(lost) + " pages can't be read (damaged).\r\n");
    }
}

// The changed pages can be read, so no number of lost rows can be given. One sentence for the
// table stands for them all.
TEST(Saver, NamesTheTableThatTheServerChangedDuringTheBackup) {
    const Backup backup(support::ordersDatabase(904, 3000),
                        [](Damage& damage) { damage.edit(Damage::isRowPage, support::changeLate); });
    EXPECT_EQ(engine::toUtf8(save(backup).log),
              "dbo.Orders:  Some rows may be missing or come twice: the table was changed while the backup ran.\r\n");
}

/// Whoever listens to the database works with windows, which belong to one thread.
TEST(Saver, KeepsItsThreadsFromTheCallersProgress) {
    struct Listener : engine::Progress {
        // Goes through advance, so a call of either kind from another thread is counted.
        void begin(Phase, std::uint64_t) override { advance(0); }
        bool advance(std::uint64_t) override {
            foreignCalls += std::this_thread::get_id() != thread;
            return true;
        }

        // Taken when the listener is made, which is in the thread of the test.
        const std::thread::id thread = std::this_thread::get_id();
        // Atomic because the calls it is there to catch would come from several threads at once.
        std::atomic<int> foreignCalls = 0;
    } listener;
    // The last extents are gone, which only the reading of rows finds out.
    const auto isLate = [](const Damage::PageInfo& page) { return page.id.page >= 320; };
    const Backup backup(
        support::ordersDatabase(904, 60000), [&](Damage& damage) { damage.overwrite(1, Damage::Fill::Zeros, isLate); },
        &listener);
    // The two checks around the save prove that the test meets its case: opening has not noticed
    // the damage, and saving has. The database so changes its way of reading while the threads are
    // at work, which is when a call could come from the wrong one.
    ASSERT_FALSE(backup.database().isAdvanced());
    save(backup);
    ASSERT_TRUE(backup.database().isAdvanced());
    EXPECT_EQ(listener.foreignCalls, 0);
}

/// The threads that write a table must not show in the result.
TEST(Saver, KeepsTheOrderOfRowsOverManyFiles) {
    // The rows are numbered from 1 on, so a running number is enough to find one that is missing,
    // doubled or out of place, across the borders of batches and files.
    constexpr std::uint64_t count = 60'000;
    const Backup backup(support::ordersDatabase(904, count));
    const Result result = save(backup, {}, {.dataFileSize = 4'000'000});
    EXPECT_EQ(result.failures, 0u);
    std::uint64_t next = 1;
    int file = 0;
    for (; std::filesystem::exists(result.folder / ("Data" + std::to_string(file) + ".sql")); ++file) {
        const auto batches = saved::batches(result.folder / ("Data" + std::to_string(file) + ".sql"));
        for (const std::u16string& batch : batches) {
            std::size_t rows = 0;
            // A row begins on a new line with a bracket. Those are three characters, so its number
            // stands at at + 3.
            for (std::size_t at = batch.find(u"\r\n("); at != std::u16string::npos; at = batch.find(u"\r\n(", at + 1)) {
                std::u16string number;
                for (const char digit : std::to_string(next++)) {
                    number += static_cast<char16_t>(digit);
                }
                ASSERT_EQ(batch.substr(at + 3, number.size()), number);
                ++rows;
            }
            // The server takes no more than 1000 rows in one VALUES list.
            EXPECT_LE(rows, 1000u);
        }
    }
    // next has gone one past the last row, so none is missing at the end.
    EXPECT_EQ(next, count + 1);
    // With fewer files, the order across their borders would hardly be tested.
    EXPECT_GT(file, 2);
    EXPECT_THAT(result.commands(), HasSubstr("-i \"Data" + std::to_string(file - 1) + ".sql\""));
}

// Two saves with the same options go to two folders but have the same content, so either can go on
// where a load of the other broke off. Other options make other scripts, which must be told apart.
TEST(Saver, NeverMixesTwoSaves) {
    const Backup backup(support::shopDatabase(904));
    const Result first = save(backup);
    const Result second = save(backup);
    EXPECT_NE(first.folder, second.folder);
    EXPECT_THAT(first.folder.filename().string(), StartsWith("Recovered_BAK_Shop & more_"));
    const Result other = save(backup, {}, {}, {.noIdentity = true});
    const auto markOf = [](const Result& result) {
        // Takes the 16 characters behind "Recovered " in the schema's script, by which one set of
        // scripts is known from another.
        const std::string text = result.utf8("Schema.sql");
        constexpr std::string_view before = "= N'Recovered ";
        return text.substr(text.find(before) + before.size(), 16);
    };
    for (const std::string& name : saved::fileNames(first.folder)) {
        EXPECT_EQ(saved::readText(first.folder / name), saved::readText(second.folder / name)) << name;
    }
    // By this a load knows whose steps a database has.
    EXPECT_NE(markOf(first), markOf(other));
}

/// A small table, and behind it a large one.
support::Database smallAndLarge(std::uint64_t rows) {
    support::Database database = support::ordersDatabase(904, rows);
    // Put in front of Orders, so that it is done when a save ends in the middle of the large
    // table.
    database.tables.insert(database.tables.begin(), table("First", {{.name = "ID", .type = "int"}}, {{7}}));
    return database;
}

/// What is behind the table at which a save ended is told, so all before it must be there.
TEST(Saver, KeepsWhatWasDoneWhenItIsStopped) {
    const Backup backup(smallAndLarge(200'000));
    int asked = 0;
    std::chrono::steady_clock::time_point stop;
    const Result result = save(
        backup,
        [&] {
            // However fast the machine: the next question is due before the rows are through.
            std::this_thread::sleep_for(std::chrono::milliseconds(25));
            // Notes when the last question was asked. The fifth answer is the first no.
            stop = std::chrono::steady_clock::now();
            return ++asked < 5;
        },
        smallFiles);
    // Measured from that answer: a save may not first finish the 200,000 rows.
    EXPECT_LT(std::chrono::steady_clock::now() - stop, std::chrono::seconds(2));
    EXPECT_TRUE(result.isStopped);
    // Being stopped is no fault of the backup and isn't counted as one.
    EXPECT_EQ(result.failures, 0u);
    EXPECT_EQ(engine::toUtf8(result.log),
              "Process aborted.\r\nNot saved, or only in part (2):  dbo.Orders, dbo.PK_Orders\r\n");
    // After a no, nobody is asked again.
    EXPECT_EQ(asked, 5);
    EXPECT_THAT(saved::allBatches(result.folder), Contains(u"INSERT INTO [dbo].[First] ([ID]) VALUES\r\n(7)"));

    const std::string commands = result.commands();
    EXPECT_THAT(commands, HasSubstr("Schema.sql"));
    // The script of the objects was not reached, and the batch file must not call for it.
    EXPECT_THAT(commands, Not(HasSubstr("Object.sql")));
    EXPECT_THAT(commands, HasSubstr("stopped before its end: these scripts are not the whole database. See "
                                    "ErrorLog.txt.\r\nset \"result=1\"\r\nif %result%==0 echo Done."));
    // Each data file that is there is also loaded, and it ends with a whole batch. A file cut
    // within a statement would fail here.
    for (const std::string& name : saved::fileNames(result.folder)) {
        if (name.starts_with("Data")) {
            EXPECT_THAT(commands, HasSubstr(name));
            EXPECT_TRUE(result.text(name.c_str()).ends_with(u"\r\nGO\r\n")) << name;
        }
    }
}

/// Half a table would leave its transaction open, and all that follows it would be undone.
TEST(Saver, LeavesNoHalfOfATableThatFailsInTheMiddle) {
    support::Database database = smallAndLarge(200'000);
    // Last stands behind the table that fails, to show that the save goes on after it.
    database.tables.push_back(table("Last", {{.name = "ID", .type = "int"}}, {{8}}));
    const Backup backup(database);
    int asked = 0;
    const Result result = save(backup, [&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(25));
        // The tenth question throws, in the midst of Orders, as if memory had run out.
        return ++asked != 10 ? true : throw std::bad_alloc();
    });
    EXPECT_THAT(engine::toUtf8(result.log), StartsWith("dbo.Orders:  "));
    // With the usual size of files, all three tables share one. The rows of Orders that were
    // written have to be taken out again, without harm to First before them and Last behind.
    EXPECT_THAT(saved::batches(result.folder / "Data0.sql"),
                testing::UnorderedElementsAre(u"INSERT INTO [dbo].[First] ([ID]) VALUES\r\n(7)",
                                              u"INSERT INTO [dbo].[Last] ([ID]) VALUES\r\n(8)"));
}

/// Those in the files before are loaded.
TEST(Saver, SaysHowManyRowsAreThereOfATableThatFailsInTheMiddle) {
    const Backup backup(smallAndLarge(200'000));
    int asked = 0;
    // Fails as in the test before, but with small files. Those that are complete by then stay, so
    // a part of Orders does get loaded.
    const Result result = save(
        backup,
        [&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(25));
            return ++asked != 10 ? true : throw std::bad_alloc();
        },
        smallFiles);
    std::ptrdiff_t rows = 0;
    for (const std::u16string& batch : saved::allBatches(result.folder)) {
        // A line feed stands before each row and nowhere else in the statement: VALUES with two
        // rows under it has two. Counting them counts the rows.
        rows += batch.starts_with(u"INSERT INTO [dbo].[Orders]") ? std::ranges::count(batch, u'\n') : 0;
    }
    // Without a row the sentence below would prove nothing.
    EXPECT_GT(rows, 0);
    EXPECT_THAT(engine::toUtf8(result.log),
                StartsWith("dbo.Orders:  Only " + std::to_string(rows) + " of its rows are saved.\r\ndbo.Orders:  "));
}

/// As on a network's disk, which may tell at the end that it has not taken all.
TEST(Saver, KeepsTheOtherFilesWhenOneCantBeCompleted) {
    const Backup backup(smallAndLarge(20'000));
    const auto saveInto = [&](const ScriptFolder::Options& options) {
        return save(
            backup,
            [&] {
                for (const auto& entry : std::filesystem::directory_iterator(backup.folder())) {
                    if (entry.is_directory()) {
                        // A folder with something in it takes the place of the file's final name
                        // while the save runs, so the file can't get that name. Making it again at
                        // the next question does no harm.
                        std::filesystem::create_directories(entry.path() / "Data0.sql" / "in the way");
                    }
                }
                return true;
            },
            options);
    };
    // With small files, Data0.sql is completed while Orders is being written. The failure is put
    // down to Orders, First goes with it because it is in the same file, and the save ends there.
    const Result result = saveInto(smallFiles);
    EXPECT_TRUE(result.isTargetLost);
    EXPECT_TRUE(result.hasSaved);
    EXPECT_EQ(engine::toUtf8(result.log),
              "dbo.Orders:  Data0.sql can't be written: Is a directory. With it go the rows of [dbo].[First].\r\n"
              "Not saved either (1):  dbo.PK_Orders\r\n");
    EXPECT_THAT(result.commands(), testing::AllOf(HasSubstr("Schema.sql"), Not(HasSubstr("Data0.sql"))));
    EXPECT_THAT(saved::fileNames(result.folder), Each(Not(testing::EndsWith(".unfinished")))) << "it takes room";

    // Now everything fits in one file, which is completed after the last table. Both tables are
    // lost with it, but the script of the objects is still written.
    const Result last = saveInto({});
    EXPECT_TRUE(last.hasSaved);
    EXPECT_EQ(engine::toUtf8(last.log),
              "Data0.sql:  Data0.sql can't be written: Is a directory. With it go the rows of [dbo].[First], "
              "[dbo].[Orders].\r\n");
    EXPECT_THAT(last.commands(), testing::AllOf(HasSubstr("Object.sql"), Not(HasSubstr("Data0.sql"))));
    // What the objects' script asks for before it is loaded is noted all the same.
    const std::string objects = last.utf8("Object.sql");
    constexpr std::string_view step = "[step] = ";
    // Finds the step that the script waits for: the last "[step] = " before the message, and the
    // digits from there to the bracket. Schema.sql has to note that step as done, or the missing
    // file would keep the objects from being loaded.
    const std::size_t asked = objects.rfind(step, objects.find("has not come to its end")) + step.size();
    EXPECT_THAT(last.utf8("Schema.sql"),
                HasSubstr("VALUES (" + objects.substr(asked, objects.find(')', asked) - asked) + ", 1,"));
}

TEST(Saver, CanBeStoppedBeforeItHasReadAllTexts) {
    support::Database shop;
    for (int view = 0; view < 100; ++view) {
        const std::string name = "View" + std::to_string(view);
        // Each text is over 3000 characters long, so reading them would show in the count of
        // bytes.
        shop.modules.push_back({"V", name, "CREATE VIEW " + name + " AS SELECT 1 AS x -- " + std::string(3000, '.')});
    }
    const Backup backup(shop);
    const std::uint64_t before = backup.database().bytesRead();
    EXPECT_TRUE(save(backup, [] { return false; }).isStopped);
    // The first answer is no, and not a single byte may have been read by then.
    EXPECT_EQ(backup.database().bytesRead(), before);
}

/// Files can't grow beyond a limit, as on a full disk.
Result saveWithin(rlim_t room, const Backup& backup) {
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Lowers only the soft limit. A hard limit that is lowered can't be raised again without
    // special rights, and the tests that follow need the old one.
    const rlimit limit{room, before.rlim_max};
    // By default this signal ends the process. Ignored, it leaves the write to fail with an error,
    // which is what the save has to deal with.
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &limit);
    Result result = save(backup);
    // Put back before anything is compared, so that no later test writes under the limit.
    setrlimit(RLIMIT_FSIZE, &before);
    return result;
}

// Unlike a file that can't get its name, one that runs out of room can be cut back to the last
// table that fitted.
TEST(Saver, KeepsWhatWasDoneWhenTheDiskIsFull) {
    const Backup backup(smallAndLarge(20'000));
    const Result result = saveWithin(1'000'000, backup);
    EXPECT_TRUE(result.isTargetLost);
    EXPECT_EQ(
        engine::toUtf8(result.log),
        "dbo.Orders:  Data0.sql can't be completed: this disk takes no file of that size. Choose another disk.\r\n"
        "Not saved either (1):  dbo.PK_Orders\r\n");
    // First was complete before the room ran out and is kept; of Orders, not even a part stays.
    EXPECT_THAT(saved::batches(result.folder / "Data0.sql"),
                ElementsAre(u"INSERT INTO [dbo].[First] ([ID]) VALUES\r\n(7)"));
    EXPECT_THAT(result.commands(), HasSubstr("Data0.sql"));
    // An unfinished file would take the room that is lacking.
    EXPECT_THAT(saved::fileNames(result.folder), Each(Not(testing::EndsWith(".unfinished"))));
}

/// As on a memory stick that takes nothing above 4 GB.
TEST(Saver, LosesOneTableWhereItsFileWouldBeTooLarge) {
    support::Database shop;
    // The value of the first table alone goes beyond the 100,000 bytes allowed below, while that
    // of the second is tiny.
    shop.tables = {
        table("Large", {{.name = "Scan", .type = "varbinary(max)"}}, {{support::Cell::filled("0x00FF", 100'000)}}),
        table("Next", {{.name = "Scan", .type = "varbinary(max)"}}, {{"0x00FF"}})};
    const Backup backup(shop);
    const Result result = saveWithin(100'000, backup);
    // The disk still takes other files, so the save goes on. Had the target been given up here,
    // Next would be missing too.
    EXPECT_FALSE(result.isTargetLost);
    EXPECT_EQ(
        engine::toUtf8(result.log),
        "dbo.Large:  Bulk0.dat can't be completed: this disk takes no file of that size. Choose another disk.\r\n");
    EXPECT_THAT(result.utf8("Bulk.sql"), testing::AllOf(HasSubstr("[dbo].[Next]"), Not(HasSubstr("[dbo].[Large]"))));
}

TEST(Saver, LeavesScriptsThatCanBeLoadedWhereTheLogHasNoRoom) {
    const Backup backup([] {
        support::Database shop;
        // A NULL in each of 2000 rows where the column allows none makes the log long, while the
        // rows themselves take little room.
        shop.tables = {table("Spoilt", {{.name = "ID", .type = "int", .isNullable = false}},
                             std::vector<support::Row>(2000, support::Row{nullptr}))};
        return shop;
    }());
    const Result result = saveWithin(100'000, backup);
    // The log in memory is whole and longer than the file may become. This proves that the limit
    // was met by the log.
    EXPECT_GT(result.log.size(), 100'000u);
    EXPECT_TRUE(result.hasSaved);
    EXPECT_THAT(result.commands(), HasSubstr("Data0.sql"));
    EXPECT_THAT(engine::toUtf8(result.log), HasSubstr("\r\nErrorLog.txt:  ErrorLog.txt can't be completed"));
}

TEST(Saver, SaysThatAFolderWithoutItsBatchFileIsOfNoUse) {
    const Backup backup(smallAndLarge(1));
    // With 1000 bytes not even Schema.sql has room, and without it the other scripts have nothing
    // to be loaded into.
    const Result result = saveWithin(1000, backup);
    EXPECT_THAT(saved::fileNames(result.folder), Not(Contains("commit.bat")));
    EXPECT_THAT(engine::toUtf8(result.log), HasSubstr("commit.bat:  Schema.sql can't be completed"));
    // A folder without commit.bat counts as nothing saved, whatever else may be in it.
    EXPECT_FALSE(result.hasSaved);
}

}  // namespace
