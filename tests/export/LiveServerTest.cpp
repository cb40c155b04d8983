/*
 * Saves sample backups over a real ODBC connection to a DatabaseServer that the test itself holds,
 * then checks the batches it took in and what the error log says. A test sets the server's answers
 * with respondWith, calls save of the fixture and reads arrived and log. The answering function
 * and the keepGoing callback can share atomic flags and counters, which lets a fault or a stop
 * strike at a chosen batch. Batches that the server refused are not among those listed, and the
 * expected counts depend on this.
 */
#include "export/LiveServer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "engine/values/Unicode.h"
#include "export/Saver.h"
#include "export/ScriptFolder.h"
#include "platform/data/ConnectionString.h"
#include "tests/export/SavedFolder.h"
#include "tests/server/DatabaseServer.h"
#include "tests/support/Samples.h"

namespace {

using exporting::ErrorLog;
using exporting::KeepGoing;
using saved::Backup;
using testing::ElementsAreArray;
using Answer = support::DatabaseServer::Answer;

/// Saves through the real driver to a server that writes down what arrives.
class LiveServerTest : public testing::Test {
protected:
    // Also called by hand within a test, to open the connection again after a case that may have
    // broken it.
    void SetUp() override {
        connection_.open(data::connectionString({server_.address(), u"Shop", false, u"sa", u"secret"}),
                         data::Protection::Encrypted, std::chrono::seconds(10));
    }

    // Each call starts with a new log, so a test can save the same backup twice and compare the
    // second log by itself. The log outlives the call because the tests read it afterwards, while
    // target and saver end here.
    void save(const Backup& backup, const KeepGoing& keepGoing = {}) {
        logFile_ = backup.folder() / "ErrorLog.txt";
        std::filesystem::remove(logFile_);
        log_ = std::make_unique<ErrorLog>(logFile_);
        exporting::LiveServer target(connection_, keepGoing);
        exporting::Saver saver(backup.database(), target, *log_, {}, keepGoing);
        saver.saveEverything();
        saver.finish();
        isTargetLost_ = saver.isTargetLost();
    }

    std::u16string log() const { return log_->text(); }

    /// What arrived after the options of the session.
    std::vector<std::u16string> arrived() const {
        std::vector<std::u16string> batches = server_.batches();
        // The first batch holds the session's options. There must be one: erasing from an empty
        // list is undefined, so a test whose connection is cut from the start can't call this.
        batches.erase(batches.begin());
        return batches;
    }

    support::DatabaseServer server_{u"sa", u"secret"};
    data::OdbcConnection connection_;
    std::filesystem::path logFile_;
    std::unique_ptr<ErrorLog> log_;
    bool isTargetLost_ = false;
};

// Goes by the table's name alone. Large values reach a server in pieces through a temporary table,
// so a comparison with the files, or a count of refused rows, would not hold with them.
support::Database withoutLargeColumns(support::Database shop) {
    std::erase_if(shop.tables, [](const support::Table& table) { return table.name == "Documents"; });
    return shop;
}

TEST_F(LiveServerTest, RunsWhatTheFilesHold) {
    const Backup backup(withoutLargeColumns(support::shopDatabase(904)));
    save(backup);
    EXPECT_TRUE(log_->isClean()) << testing::PrintToString(log());

    exporting::ScriptFolder folder(backup.folder(), backup.file());
    ErrorLog log(backup.folder() / "files.txt");
    exporting::Saver saver(backup.database(), folder, log, {}, {});
    saver.saveEverything();
    saver.finish();
    // Files keep tables and rows apart; a server gets each table with its rows.
    std::vector<std::u16string> live = arrived();
    std::vector<std::u16string> files = saved::allBatches(folder.path());
    // The two targets order their batches differently, so both lists are sorted. Duplicates stay
    // in, so a batch that is sent twice but written once still fails the test.
    std::sort(live.begin(), live.end());
    std::sort(files.begin(), files.end());
    EXPECT_THAT(live, ElementsAreArray(files));
}

TEST_F(LiveServerTest, WhatArrivesIsWhatIsStored) {
    support::Database shop;
    shop.modules = {{"P", "A", "CREATE PROC A AS /* a /* b */ don't */ SELECT '{abc}', '?'"},
                    {"P", "B", "CREATE PROC B AS SELECT {fn NOW()}, {d '2024-05-05'}"}};
    save(Backup(shop));
    std::vector<std::string> texts;
    for (const std::u16string& batch : arrived()) {
        texts.push_back(engine::toUtf8(saved::statementOf(batch)));
    }
    EXPECT_THAT(texts, testing::UnorderedElementsAre(shop.modules[0].text, shop.modules[1].text));
}

TEST_F(LiveServerTest, AConnectionThatIsGoneBeforeTheStartIsOneLineToo) {
    // Even the first batch is cut off, so nothing of the backup can be saved, and yet the many
    // objects in it must not give a failure each.
    server_.respondWith([](const std::u16string&) { return Answer{Answer::Kind::Cut, 0, {}}; });
    const Backup backup(support::shopDatabase(904));
    ASSERT_NO_THROW(save(backup));
    EXPECT_TRUE(isTargetLost_);
    EXPECT_EQ(log_->failures(), 1u);
}

TEST_F(LiveServerTest, LosesOnlyTheRowsThatTheServerRefuses) {
    server_.respondWith([](const std::u16string& batch) {
        // The line break before the bracket ties the match to the start of a row, and the comma
        // keeps 170 or 171 from matching. A batch is refused as long as row 17 is in it, so the
        // save has to narrow it down until that row stands alone.
        const bool isBad =
            batch.find(u"\r\n(17,") != std::u16string::npos || batch.starts_with(u"CREATE TABLE [dbo].[None]");
        return isBad ? Answer{Answer::Kind::Refuse, 8115, u"Arithmetic overflow."} : Answer{};
    });
    const Backup backup(withoutLargeColumns(support::shopDatabase(904)));
    save(backup);
    EXPECT_EQ(log_->failures(), 3u);
    EXPECT_EQ(log(),
              u"dbo.Big:  Arithmetic overflow. Row (17,N'Aachen',16.5000,'2024-05-17T10:00:00.000')\r\n"
              u"dbo.Even:  Arithmetic overflow. Row (17,8.5)\r\n"
              u"dbo.None:  Arithmetic overflow.\r\n");
    std::size_t rows = 0;
    for (const std::u16string& batch : arrived()) {
        if (batch.starts_with(u"INSERT INTO [dbo].[Big]")) {
            // Each row starts on a new line with a bracket. The bracket around the column names
            // follows a blank and isn't counted, and the search goes on one character further so
            // that it doesn't find the same row again.
            for (std::size_t at = batch.find(u"\r\n("); at != std::u16string::npos; at = batch.find(u"\r\n(", at + 1)) {
                ++rows;
            }
        }
    }
    EXPECT_EQ(rows, 1236u);
}

/// Who saves one table after the other has its types there from the first one.
TEST_F(LiveServerTest, TakesATypeThatIsThereForNoFailureUnlessItWasChosen) {
    server_.respondWith([](const std::u16string& batch) {
        return batch.starts_with(u"CREATE TYPE") ? Answer{Answer::Kind::Refuse, 219, u"It already exists."} : Answer{};
    });
    support::Database shop;
    shop.userTypes = {{.name = "Code", .type = "varchar(5)"}};
    shop.tables = {{.name = "Items", .columns = {{.name = "Code", .type = "Code"}}}};
    const Backup backup(shop);
    const engine::Catalogue& catalogue = backup.database().catalogue();
    for (const bool isChosen : {false, true}) {
        ErrorLog log(backup.folder() / "ErrorLog.txt");
        exporting::LiveServer target(connection_, {});
        exporting::Saver saver(backup.database(), target, log, {}, {});
        // Saved by name, the type is what the user asked for, and its refusal counts as a failure.
        // Otherwise the table alone brings it along, and the log only mentions it, with a hint
        // that it may be there already.
        if (isChosen) {
            saver.save(catalogue.userTypes.front());
        }
        saver.save(*catalogue.find(u"dbo", u"Items"));
        saver.finish();
        EXPECT_EQ(log.failures(), isChosen ? 1u : 0u);
        EXPECT_TRUE(log.text().starts_with(u"dbo.Code:  It already exists."));
        EXPECT_EQ(log.text().find(u"Where it is there already") != log.text().npos, !isChosen);
    }
}

TEST_F(LiveServerTest, CreatesAPlainerTableWhereTheServerRefusesIt) {
    server_.respondWith([](const std::u16string& batch) {
        // With the type refused, whatever names [dbo].[Code] is refused too. New gets through once
        // its column is written as int, the type beneath. Old is refused in that form as well, so
        // neither the table nor its row arrives.
        const bool isBad = batch.starts_with(u"CREATE TYPE") || batch.find(u"[dbo].[Code]") != batch.npos ||
                           batch.starts_with(u"CREATE TABLE [dbo].[Old]");
        return isBad ? Answer{Answer::Kind::Refuse, 2714, u"Not here."} : Answer{};
    });
    support::Database shop;
    shop.userTypes = {{.name = "Code", .type = "int"}};
    shop.tables = {saved::table("New", {{.name = "ID", .type = "Code"}}, {{1}}),
                   saved::table("Old", {{.name = "ID", .type = "Code"}}, {{1}})};
    save(Backup(shop));
    EXPECT_THAT(arrived(), testing::ElementsAre(u"CREATE TABLE [dbo].[New] (\r\n    [ID] int NULL\r\n)",
                                                u"INSERT INTO [dbo].[New] ([ID]) VALUES\r\n(1)"));
    EXPECT_EQ(log_->failures(), 5u) << engine::toUtf8(log());
}

/// No statement could hold such a value.
TEST_F(LiveServerTest, SendsLargeValuesInPieces) {
    // The text repeats 4 characters 750,000 times, the binary value repeats 2 bytes 1,500,000
    // times: 3,000,000 characters and as many bytes.
    constexpr std::uint64_t size = 3'000'000;
    support::Database shop;
    shop.tables = {{.name = "Files"}};
    shop.tables[0].columns = {{.name = "ID", .type = "int", .isNullable = false},
                              {.name = "Text", .type = "nvarchar(max)"},
                              {.name = "Data", .type = "varbinary(max)"}};
    shop.tables[0].rows =
        support::rowsOf({{1, "small", "0x01"},
                         {2, support::Cell::filled("ab'c", size / 4), support::Cell::filled("0x00FF", size / 2)},
                         {3, nullptr, nullptr}});
    const Backup backup(shop);
    save(backup);
    EXPECT_TRUE(log_->isClean()) << testing::PrintToString(log());

    std::u16string text;
    std::u16string data;
    std::u16string last;
    for (const std::u16string& batch : arrived()) {
        // A value that was sent whole would alone reach this limit.
        EXPECT_LT(batch.size(), 3'000'000u);
        // The 7 is the length of ".WRITE(". Where that isn't found the sum wraps around, which
        // does no harm because start is used only for the two kinds of UPDATE.
        const std::size_t start = batch.find(u".WRITE(") + 7;
        const std::size_t end = batch.rfind(u", NULL, NULL)");
        if (batch.starts_with(u"UPDATE #LargeValues SET [text]")) {
            // Leaves out N' in front and the quote behind: of N'ab''c', 8 characters long, the 5
            // in the middle remain.
            text += batch.substr(start + 2, end - start - 3);
        } else if (batch.starts_with(u"UPDATE #LargeValues SET [bytes]")) {
            // Only 0x is taken off, as a binary literal has no closing mark: 0x00FF leaves 4
            // digits.
            data += batch.substr(start + 2, end - start - 2);
        } else if (batch.find(u"SELECT 2") != std::u16string::npos) {
            last = batch;
        }
    }
    EXPECT_EQ(text.size(), size / 4 * 5);  // each quote is doubled
    // Two hexadecimal digits for each byte, 6,000,000 in all.
    EXPECT_EQ(data.size(), 2 * size);
    // Columns count from zero here: ID is 0, so Text is looked up as 1 and Data as 2. The row
    // itself is inserted only with the values put together.
    EXPECT_EQ(last,
              u"INSERT INTO [dbo].[Files] ([ID], [Text], [Data])\r\nSELECT 2, "
              u"(SELECT [text] FROM #LargeValues WHERE [column] = 1), "
              u"(SELECT [bytes] FROM #LargeValues WHERE [column] = 2)");
}

// The rows are numbered from 0, so a table of 2500 ends with ID 2499.
support::Database withOneTable(std::uint64_t rows, std::string_view text = "x") {
    support::Database shop;
    shop.tables = {{.name = "Orders"}};
    shop.tables[0].columns = {{.name = "ID", .type = "int", .isNullable = false},
                              {.name = "Text", .type = "varchar(8000)"}};
    std::vector<support::Row> all;
    for (std::uint64_t row = 0; row < rows; ++row) {
        all.push_back({static_cast<int>(row), std::string(text)});
    }
    shop.tables[0].rows = support::rowsOf(std::move(all));
    return shop;
}

// The identity has got to 9 while the only row has ID 1, so a reseed to the last number can be
// told from one to the highest row. Both triggers are on the database and thus have to be disabled
// while other objects are made.
support::Database withTriggers() {
    support::Database shop;
    shop.tables = {
        saved::table("Items",
                     {{.name = "ID", .type = "int", .isNullable = false, .identity = support::Identity{1, 1, 9}},
                      {.name = "Text", .type = "varchar(9)"}},
                     {{1, "x"}})};
    shop.modules = {{"TR", "Audit", "CREATE TRIGGER Audit ON DATABASE FOR DDL_TABLE_EVENTS AS RETURN"},
                    {"TR", "Guard", "CREATE TRIGGER Guard ON DATABASE FOR DROP_TABLE AS ROLLBACK"}};
    return shop;
}

/// Triggers of the whole database sleep while others are made. However the save ends, they wake, or are named.
TEST_F(LiveServerTest, LeavesNoTriggerAsleepInSilence) {
    enum class Then { GoOn, Stop, RefuseLogins };
    // Where woken is empty, the last batch must not be an ENABLE; where log is empty, nothing at
    // all may be logged.
    const struct {
        const char* name;
        std::u16string_view at;  // the statement that meets the fault
        Answer answer;
        Then then;
        std::u16string_view woken;  // by the last statement that arrives
        std::u16string_view log;    // a part of it
    } cases[] = {
        {"stopped at the last one", u"DISABLE TRIGGER [Guard]", {}, Then::Stop, u"[Audit], [Guard]", u""},
        {"stopped before", u"DISABLE TRIGGER [Audit]", {}, Then::Stop, u"[Audit]", u"Process aborted.\r\n"},
        {"cut off at the end", u"ENABLE", {Answer::Kind::Cut, 0, {}}, Then::GoOn, u"[Audit], [Guard]", u""},
        {"cut off before",
         u"CREATE TRIGGER Guard",
         {Answer::Kind::Cut, 0, {}},
         Then::GoOn,
         u"[Audit]",
         u"dbo.Guard:  The connection to the server is lost."},
        {"cut off half made",
         u"DISABLE TRIGGER [Guard]",
         {Answer::Kind::Cut, 0, {}},
         Then::GoOn,
         u"[Audit]",
         u"dbo.Guard:  Look at it: it may be there in part only, or enabled or disabled otherwise than it was."},
        {"lost",
         u"ENABLE",
         {Answer::Kind::Cut, 0, {}},
         Then::RefuseLogins,
         u"",
         u"Audit, Guard:  Still disabled, unlike in the backup. To enable: ENABLE TRIGGER [Audit], [Guard] ON "
         u"DATABASE. The server"},
        {"refused",
         u"ENABLE",
         {Answer::Kind::Refuse, 9002, u"The log is full."},
         Then::GoOn,
         u"",
         u"Audit, Guard:  Still disabled, unlike in the backup. To enable: ENABLE TRIGGER [Audit], [Guard] ON "
         u"DATABASE. The log is full."},
    };
    const Backup backup(withTriggers());
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        std::atomic<bool> isMet = false;
        std::atomic<bool> isStopped = false;
        server_.respondWith([&](const std::u16string& batch) {
            // Only the first batch that starts with the chosen text meets the fault. A second try,
            // or the ENABLE that cleans up, is accepted, so the case shows what the save does
            // after one mishap.
            if (!batch.starts_with(one.at) || isMet.exchange(true)) {
                return Answer{};
            }
            isStopped = one.then == Then::Stop;
            // Must happen before the cut is answered: the save tries to connect again, and this is
            // what makes that fail.
            if (one.then == Then::RefuseLogins) {
                server_.refuseLogins(u"Closed.");
            }
            return one.answer;
        });
        save(backup, [&] { return !isStopped; });
        const std::u16string last = server_.batches().back();
        EXPECT_EQ(last.starts_with(u"ENABLE"), !one.woken.empty());
        if (!one.woken.empty()) {
            EXPECT_EQ(last, u"ENABLE TRIGGER " + std::u16string(one.woken) + u" ON DATABASE");
        }
        // An empty text is found in whatever log there is, so the line after this one has to tell
        // a clean log from a full one.
        EXPECT_NE(log().find(one.log), std::u16string::npos) << engine::toUtf8(log());
        EXPECT_EQ(log().empty(), one.log.empty()) << engine::toUtf8(log());

        // The answering function refers to variables of this round, so it has to go before they
        // do. Logins must be allowed again before SetUp connects for the next case.
        server_.respondWith({});
        server_.refuseLogins({});
        SetUp();
    }
}

/// What completes a table follows its rows at once: whatever comes later may never come.
TEST_F(LiveServerTest, NumbersGoOnThoughTheSaveEndsBehindTheRows) {
    const Backup backup(withTriggers());
    std::atomic<bool> isStopped = false;
    server_.respondWith([&](const std::u16string& batch) {
        if (batch.starts_with(u"SET IDENTITY_INSERT [dbo].[Items] OFF")) {
            // The stop comes after the rows are in but before the numbering is set right. The
            // reseed must still be the last batch to arrive, and the log names the two triggers as
            // unsaved but not the table.
            isStopped = true;
            std::this_thread::sleep_for(std::chrono::milliseconds(300));  // the save notices before the answer is there
        }
        return Answer{};
    });
    save(backup, [&] { return !isStopped; });
    EXPECT_NE(server_.batches().back().find(u"DBCC CHECKIDENT (@table, RESEED, 9)"), std::u16string::npos);
    EXPECT_EQ(log(), u"Process aborted.\r\nNot saved, or only in part (2):  dbo.Audit, dbo.Guard\r\n");
}

/// However a table ends early: its next save must not be left to find out.
TEST_F(LiveServerTest, TellsHowMuchOfATableIsThere) {
    constexpr std::u16string_view advice =
        u" To get the rest, save again into an empty database: a table that is there already gets no rows.\r\n";
    const Backup backup(withOneTable(2500));
    std::atomic<int> inserts = 0;
    std::atomic<Answer::Kind> last = Answer::Kind::Hang;
    server_.respondWith([&](const std::u16string& batch) {
        // Counts only INSERT batches, since the second operand isn't evaluated for others. The
        // first one brings 250 rows, the second gets the answer under test.
        const bool isLast = batch.starts_with(u"INSERT") && ++inserts == 2;
        return Answer{isLast ? last.load() : Answer::Kind::Accept, 0, {}};
    });
    save(backup, [&] { return inserts < 2; });
    // A stop while the second INSERT hangs leaves a sure number, 250, with no word of a further
    // 250.
    EXPECT_EQ(log(), u"dbo.Orders:  Only 250 of its rows are saved." + std::u16string(advice) +
                         u"Process aborted.\r\nNot saved, or only in part (1):  dbo.Orders\r\n");

    // Cut off, the second INSERT may have been carried out or not, so the log has to add "perhaps
    // the next 250". The counter goes back to 0 so that the fault again strikes at the second one.
    last = Answer::Kind::Cut;
    inserts = 0;
    save(backup);
    EXPECT_TRUE(isTargetLost_);
    EXPECT_TRUE(log().starts_with(u"dbo.Orders:  Only 250 of its rows are saved, and perhaps the next 250." +
                                  std::u16string(advice) + u"dbo.Orders:  The connection to the server is lost."));
}

TEST_F(LiveServerTest, ATableThatIsThereAlreadyGetsNeitherRowsNorKeys) {
    support::Database shop = withOneTable(3);
    shop.tables[0].keys = {{.name = "PK_Orders", .columns = {"ID"}}};
    // The table that is there may have other columns or rows of its own, so after this refusal
    // neither INSERT nor key may be sent. The list of arrivals stays empty because the refused
    // CREATE TABLE isn't in it.
    server_.respondWith([&](const std::u16string& batch) {
        return batch.starts_with(u"CREATE TABLE") ? Answer{Answer::Kind::Refuse, 2714, u"It is there."} : Answer{};
    });
    const Backup backup(shop);
    save(backup);
    EXPECT_EQ(log(),
              u"dbo.Orders:  It is there.\r\n"
              u"dbo.Orders:  Its rows are not saved.\r\n"
              u"dbo.PK_Orders:  This belongs to a table that could not be created, and is left out.\r\n");
    EXPECT_TRUE(arrived().empty());
}

TEST_F(LiveServerTest, EndsATableAtWhatIsNoRowsFault) {
    const std::string wide(2000, 'x');
    const Backup backup(withOneTable(3000, wide));
    std::atomic<int> inserts = 0;
    std::atomic<int> error = 9002;
    server_.respondWith([&](const std::u16string& batch) {
        // Two inserts go through and each later one is refused, whatever rows it holds, so
        // splitting a batch can't find a culprit.
        const bool isRefused = batch.starts_with(u"INSERT") && ++inserts > 2;
        return isRefused ? Answer{Answer::Kind::Refuse, error, u"The log is full."} : Answer{};
    });
    save(backup);
    // A full log (9002) is no fault of a row: the third INSERT is the last, with no smaller tries
    // after it. How many rows the first two held is left open, as the log is compared only up to
    // "Only ".
    EXPECT_EQ(inserts, 3);
    const std::u16string first = log();
    EXPECT_TRUE(first.starts_with(u"dbo.Orders:  The log is full. The rest of the table is left out. Only "));
    EXPECT_EQ(log_->failures(), 1u);

    // For the server's own reasons, each row might be the last bad one; but not for ever.
    error = 50000;
    inserts = 0;
    save(backup);
    // Error 50000 may come from a trigger that objects to single rows, so here the save does look
    // for them. Without a limit, the rows left of the 3000 would give a failure each.
    EXPECT_LE(log_->failures(), 501u);
    EXPECT_LT(inserts, 1100);
}

/// The server numbers the rows of one table at a time by what it is told.
TEST_F(LiveServerTest, ClosesATableThatCouldNotBeReadToItsEnd) {
    const Backup backup(support::shopDatabase(904));
    std::atomic<bool> hasRows = false;
    server_.respondWith([&](const std::u16string& batch) {
        if (batch.starts_with(u"INSERT")) {
            std::this_thread::sleep_for(std::chrono::milliseconds(25));  // until the next question is due
            hasRows = true;
        }
        return Answer{};
    });
    log_ = std::make_unique<ErrorLog>(backup.folder() / "ErrorLog.txt");
    exporting::LiveServer target(connection_, {});
    // Throws at the first question after an INSERT was answered, and only once, because exchange
    // clears the flag. The memory thus runs out in the middle of the table, not before it.
    exporting::Saver saver(backup.database(), target, *log_, {},
                           [&] { return !hasRows.exchange(false) ? true : throw std::bad_alloc(); });
    saver.save(*backup.database().catalogue().find(u"dbo", u"Big"));
    EXPECT_EQ(log(),
              u"dbo.Big:  There is not enough memory for this. The rest of the table is left out. Only 250 of its rows "
              u"are saved.\r\n");
    // Sent although finish wasn't called: the table is closed as soon as it fails. Left on, the
    // option would keep the session from switching it on for another table.
    EXPECT_THAT(arrived(), testing::Contains(u"SET IDENTITY_INSERT [dbo].[Big] OFF"));
}

TEST_F(LiveServerTest, GivesWayInADeadlockAndTriesAgain) {
    std::atomic<int> tries = 0;
    server_.respondWith([&](const std::u16string&) {
        // Odd tries are refused with 1205, the error of a deadlock's victim, so each batch needs a
        // second one. Only the accepted ones are listed: the table and its rows.
        return ++tries % 2 == 1 ? Answer{Answer::Kind::Refuse, 1205, u"Deadlock victim."} : Answer{};
    });
    save(Backup(withOneTable(3)));
    EXPECT_TRUE(log_->isClean()) << testing::PrintToString(log());
    EXPECT_EQ(arrived().size(), 2u);
}

TEST_F(LiveServerTest, EndsWithOneFailureWhenTheConnectionIsLost) {
    server_.respondWith([](const std::u16string& batch) {
        return Answer{
            batch.starts_with(u"CREATE TABLE [dbo].[Customers]") ? Answer::Kind::Cut : Answer::Kind::Accept, 0, {}};
    });
    const Backup backup(support::shopDatabase(904));
    save(backup);
    EXPECT_TRUE(isTargetLost_);
    // The objects that come after the cut are gathered in one line of the log instead of failing
    // one by one.
    EXPECT_EQ(log_->failures(), 1u);
    EXPECT_TRUE(log().starts_with(u"dbo.Customers:  The connection to the server is lost. CADODataBase Error"));
    // The log quotes the connection string, so the password given in SetUp must be masked there
    // and turn up nowhere else.
    EXPECT_NE(log().find(u"Connection String = Provider=SQLOLEDB.1;Password=***;"), std::u16string::npos);
    EXPECT_EQ(log().find(u"secret"), std::u16string::npos);
    EXPECT_NE(log().find(u"\r\nNot saved either (15):  dbo.Documents, "), std::u16string::npos)
        << engine::toUtf8(log());
}

TEST_F(LiveServerTest, StopsThoughTheServerIsAtWork) {
    std::atomic<bool> isAtWork = false;
    server_.respondWith([&](const std::u16string& batch) {
        isAtWork = batch.starts_with(u"INSERT");
        // Ignore leaves the INSERT without an answer, so the save must look at keepGoing while it
        // waits and not only between batches. What became of the 250 rows stays unknown, which is
        // why the log says "perhaps", and why Big itself is among the 19.
        return Answer{isAtWork ? Answer::Kind::Ignore : Answer::Kind::Accept, 0, {}};
    });
    const Backup backup(support::shopDatabase(904));
    save(backup, [&] { return !isAtWork; });
    EXPECT_TRUE(log_->isStopped());
    EXPECT_TRUE(log().starts_with(u"dbo.Big:  None of its rows is saved, and perhaps the next 250."));
    EXPECT_NE(log().find(u"\r\nProcess aborted.\r\nNot saved, or only in part (19):  dbo.Big, dbo."), log().npos)
        << engine::toUtf8(log());
}

}  // namespace
