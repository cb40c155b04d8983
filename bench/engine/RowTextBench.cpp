// All rows of a table of eight ordinary columns as text, on one core, next to what `sqlite3 FILE .dump` needs for the
// same rows: RowTextBench [ROWS]. Fails below five times as many rows a second.

#include <sys/resource.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <limits>
#include <string>

#include "engine/Database.h"
#include "engine/values/ValueText.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/Samples.h"

namespace {

// Writes a sample database into a backup, opens it and lets walk() turn the rows of Orders into
// lines of text. The first walk fills a file for sqlite3 to import, and its row count is checked
// before anything is timed. Then walks and .dump runs alternate, and the least processor time of
// each side gives the factor. Exit code 1 means a factor too small, 2 missing rows or a failed
// command.
constexpr double wantedFactor = 5;
constexpr int rounds = 10;

/// Of this process or of its children, so that other work on the machine counts little.
double processorSeconds(int who) {
    // RUSAGE_CHILDREN counts only children that have ended and been waited for. std::system()
    // waits for its shell, so the second reading includes the dump.
    rusage usage{};
    getrusage(who, &usage);
    const auto seconds = [](const timeval& time) {
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) / 1e6;
    };
    return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

double secondsOf(int who, const std::function<void()>& work) {
    const double start = processorSeconds(who);
    work();
    return processorSeconds(who) - start;
}

void run(const std::string& command) {
    if (std::system(command.c_str()) != 0) {
        std::fprintf(stderr, "failed: %s\n", command.c_str());
        std::exit(2);
    }
}

/// Every row as a line of texts.
std::uint64_t walk(const engine::Database& database, engine::ObjectId table,
                   const std::function<void(std::string&)>& use) {
    // The text is handed on after the row that takes it past 65536 bytes, so it consists of whole
    // rows and may be longer than this.
    constexpr std::size_t enough = 1 << 16;
    std::uint64_t count = 0;
    std::string out;
    const char* why = nullptr;
    const std::unique_ptr<engine::RowCursor> rows = database.rows(table);
    const std::vector<const engine::Column*>& columns = rows->columns();
    // Bound once, before the loop, which relies on next() putting each new row into this same
    // vector.
    const std::vector<engine::Value>& fields = rows->values();
    while (rows->next()) {
        for (std::size_t index = 0; index < columns.size(); ++index) {
            const engine::Value& value = fields[index];
            if (value.isNull()) {
                out += "NULL";
            } else {
                appendText(out, columns[index]->type, value, std::numeric_limits<std::size_t>::max(), why);
            }
            out += '\t';
        }
        // Replaces the tab after the last field, so the table must have at least one column.
        out.back() = '\n';
        ++count;
        if (out.size() > enough) {
            use(out);
            out.clear();
        }
    }
    // Hands on the rows since the last full buffer; for a table without rows this is the one call,
    // with empty text.
    use(out);
    return count;
}

}  // namespace

int main(int count, char** values) {
    const std::uint64_t rows = count > 1 ? std::strtoull(values[1], nullptr, 10) : 1000000;
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "row-text-bench";
    std::filesystem::create_directories(folder);
    const std::string backup = folder / "orders.bak";
    const std::string lines = folder / "orders.txt";
    const std::string other = folder / "orders.db";
    support::BackupWriter(backup).addFull(support::ordersDatabase(904, rows));

    const engine::BackupFile file(backup);
    const std::unique_ptr<engine::Database> database = engine::Database::open(file, 0, {});
    const engine::ObjectId table = database->catalogue().find(u"dbo", u"Orders")->id;
    {
        // The block around the stream closes and so flushes it before sqlite3 reads the file.
        std::ofstream out(lines, std::ios::binary);
        if (walk(*database, table, [&](std::string& text) { out << text; }) != rows) {
            std::fputs("rows are missing\n", stderr);
            return 2;
        }
    }
    // The folder's name is fixed, so an interrupted run may have left a database, in which create
    // table would fail.
    std::filesystem::remove(other);
    run("sqlite3 " + other +
        " 'create table Orders(OrderID integer primary key, CustomerID int, OrderDate text, Freight real, Town text, "
        "Remark text, IsPaid int, Items int)' '.mode tabs' '.import " +
        lines + " Orders'");

    std::size_t size = 0;
    const auto readRows = [&] { walk(*database, table, [&](std::string& text) { size += text.size(); }); };
    const auto dumpRows = [&] { run("sqlite3 " + other + " .dump > /dev/null"); };
    double own = std::numeric_limits<double>::max();
    double theirs = own;
    for (int round = 0; round < rounds; ++round) {  // in turn, and the best of each: a busy machine slows both
        own = std::min(own, secondsOf(RUSAGE_SELF, readRows));
        theirs = std::min(theirs, secondsOf(RUSAGE_CHILDREN, dumpRows));
    }
    std::filesystem::remove_all(folder);

    // The rows are the same, so the times suffice: 0.5 s against 3 s makes 6 and passes, against 2
    // s makes 4 and fails.
    const double factor = theirs / own;
    std::printf("%.2f million rows a second, sqlite3 .dump %.2f: %.1f times as many (at least %.0f wanted)\n",
                static_cast<double>(rows) / own / 1e6, static_cast<double>(rows) / theirs / 1e6, factor, wantedFactor);
    return factor >= wantedFactor ? 0 : 1;
}
