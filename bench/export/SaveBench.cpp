// Saving a table of eight ordinary columns as scripts, against `sqlite3 FILE .dump` of the same rows.
//
//   SaveBench [ROWS]      10 million rows unless told otherwise
//
// Saving uses all cores, so the machine should have nothing else to do. Fails below five times the speed. Where others
// use the machine as well, the processor time of the thread that writes tells how fast it could be: no other takes
// more. It should need little more than a plain write of as many bytes in pieces as small as the statements are.

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <string>

#include "export/Saver.h"
#include "export/ScriptFolder.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/Samples.h"
#include "tests/support/TemporaryFolder.h"

namespace {

constexpr double wantedFactor = 5;
constexpr int rounds = 3;

/// The quickest of several rounds, since other programs run too.
double secondsOf(const std::function<void()>& work) {
    double best = 1e9;
    for (int round = 0; round < rounds; ++round) {
        const auto start = std::chrono::steady_clock::now();
        work();
        best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    return best;
}

double processorSeconds(const rusage& usage) {
    const auto seconds = [](const timeval& time) {
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) / 1e6;
    };
    return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

void fillSqlite(const std::string& file, std::uint64_t rows) {
    FILE* shell = ::popen(("sqlite3 '" + file + "'").c_str(), "w");
    std::fputs("PRAGMA journal_mode=OFF; PRAGMA synchronous=OFF; CREATE TABLE Orders(a,b,c,d,e,f,g,h); BEGIN;\n",
               shell);
    support::Row row;
    for (std::uint64_t i = 0; i < rows; ++i) {
        support::fillOrder(i, row);
        std::string statement = "INSERT INTO Orders VALUES(";
        for (const support::Cell& cell : row) {
            const bool isText = cell.kind() == support::Cell::Kind::Text;
            statement += cell.isNull() ? "NULL" : isText ? "'" + cell.canonical() + "'" : cell.canonical();
            statement += ',';
        }
        statement.back() = ')';
        std::fputs((statement + ";\n").c_str(), shell);
    }
    std::fputs("COMMIT;\n", shell);
    ::pclose(shell);
}

/// Replaces what the round before wrote, as the shell does for sqlite3: the first use of memory may cost far more than
/// writing to it, and must not count for one of the two only.
void save(const std::filesystem::path& backup, const std::filesystem::path& folder) {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directory(folder);
    const auto database = engine::Database::open(engine::BackupFile(backup), 0, {});
    exporting::ScriptFolder target(folder, backup);
    exporting::ErrorLog log(folder / "ErrorLog.txt");
    exporting::Saver saver(*database, target, log, {}, {});
    saver.saveEverything();
    saver.finish();
    if (!log.isClean()) {
        std::fputs("not everything was saved\n", stderr);
    }
}

/// As many bytes as the scripts have, in pieces of one statement. No cache holds them, as the statements of other
/// threads.
void writePlainly(const std::string& text, const std::filesystem::path& parent, const std::filesystem::path& copy,
                  std::uint64_t rows) {
    constexpr std::uint64_t rowsPerStatement = 250;
    std::uint64_t size = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(parent)) {
        size += file.is_regular_file() ? file.file_size() : 0;
    }
    const std::size_t piece = size / (rows / rowsPerStatement);
    std::filesystem::remove(copy);
    const int file = ::open(copy.c_str(), O_WRONLY | O_CREAT | O_EXCL, 0600);
    for (std::uint64_t at = 0; at < size; at += piece) {
        if (::pwrite(file, text.data() + at % (text.size() - piece), piece, static_cast<off_t>(at)) == -1) {
            std::perror("plain write");
            break;
        }
    }
    ::close(file);
}

struct Usage {
    double writer = 1e9;  // processor time of the thread that writes
    rusage all{};
};

/// In a process of its own each time, whose memory then is that of the work alone.
void measure(const std::function<void()>& work, Usage& best) {
    auto* const writer = static_cast<rusage*>(
        ::mmap(nullptr, sizeof(rusage), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    const pid_t child = ::fork();
    if (child == 0) {
        work();
        ::getrusage(RUSAGE_THREAD, writer);
        ::_exit(0);
    }
    ::wait4(child, nullptr, 0, &best.all);
    best.writer = std::min(best.writer, processorSeconds(*writer));
    ::munmap(writer, sizeof(rusage));
}

}  // namespace

int main(int count, char** values) {
    const std::uint64_t rows = count > 1 ? std::strtoull(values[1], nullptr, 10) : 10'000'000;
    const support::TemporaryFolder folder;
    const std::filesystem::path backup = folder / "orders.bak";
    support::BackupWriter(backup).addFull(support::ordersDatabase(904, rows));
    const std::string sqlite = (folder / "orders.db").string();
    fillSqlite(sqlite, rows);

    Usage saving;
    const double ours = secondsOf([&] { measure([&] { save(backup, folder / "scripts"); }, saving); });
    const std::string text(64 * 1024 * 1024, 'x');
    Usage plain;
    secondsOf([&] { measure([&] { writePlainly(text, folder / "scripts", folder / "plain", rows); }, plain); });
    const std::string dump = "sqlite3 '" + sqlite + "' .dump > '" + (folder / "orders.sql").string() + "'";
    const double theirs = secondsOf([&] {
        if (std::system(dump.c_str()) != 0) {
            std::fputs("sqlite3 failed\n", stderr);
        }
    });
    const double perRow = 1e6 / static_cast<double>(rows);
    std::printf("scripts %.3f µs a row, sqlite3 .dump %.3f µs: 1 : %.1f; %ld MB\n", ours * perRow, theirs * perRow,
                theirs / ours, saving.all.ru_maxrss / 1024);
    std::printf(
        "processor time: %.3f µs a row of all together, %.3f µs of the thread that writes; a plain write %.3f "
        "µs: 1 : %.2f\n",
        processorSeconds(saving.all) * perRow, saving.writer * perRow, plain.writer * perRow,
        saving.writer / plain.writer);
    return theirs / ours >= wantedFactor ? 0 : 1;
}
