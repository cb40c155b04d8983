// What a large backup costs: LargeBackupBench [GIGABYTES]. Prints bytes, times and peak memory of opening, paging and
// the pass over everything, each in a process of its own, next to a plain read of the same file in the same run.

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>
#include <vector>

#include "engine/Database.h"
#include "engine/values/ValueText.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/Samples.h"

namespace {

constexpr std::uint64_t mebibyte = 1 << 20;
constexpr int rounds = 5;

// Crosses a pipe as raw bytes, so it may hold plain values only, no pointers or strings. The work
// leaves peakMemory at zero, and costOf fills it in.
struct Cost {
    double seconds = 0;
    std::uint64_t bytesRead = 0;
    std::uint64_t peakMemory = 0;
};

double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

/// Does the work in a new process, so that the peak of memory is its own.
Cost costOf(const std::function<Cost()>& work) {
    int ends[2];
    if (::pipe(ends) != 0) {
        std::abort();
    }
    const pid_t child = ::fork();
    if (child == 0) {
        const Cost cost = work();
        // The child leaves by _exit, because a normal exit would print the text still buffered
        // from the parent a second time.
        const bool isWritten = ::write(ends[1], &cost, sizeof cost) == sizeof cost;
        ::_exit(isWritten ? 0 : 1);
    }
    Cost cost;
    ::close(ends[1]);
    // The parent's writing end is closed by now. Otherwise a child that dies without writing would
    // leave this waiting forever; as it is, the read gives 0 bytes.
    const bool isRead = ::read(ends[0], &cost, sizeof cost) == sizeof cost;
    ::close(ends[0]);
    int status = 0;
    rusage usage{};
    ::wait4(child, &status, 0, &usage);
    // A status other than 0 covers a failed write as well as a child ended by a signal, such as
    // that of abort.
    if (!isRead || status != 0) {
        std::fputs("a measurement failed\n", stderr);
        std::exit(2);
    }
    // Linux gives ru_maxrss in kilobytes.
    cost.peakMemory = static_cast<std::uint64_t>(usage.ru_maxrss) * 1024;
    return cost;
}

/// The fastest of several: other work on the machine only ever slows down.
Cost best(const std::function<Cost()>& work, int times = rounds) {
    // Later runs improve the time and raise the peak, while bytesRead stays that of the first run.
    Cost result = costOf(work);
    for (int i = 1; i < times; ++i) {
        const Cost next = costOf(work);
        result.seconds = std::min(result.seconds, next.seconds);
        result.peakMemory = std::max(result.peakMemory, next.peakMemory);
    }
    return result;
}

Cost open(const std::filesystem::path& path, bool isAdvanced) {
    const double start = now();
    const engine::BackupFile file(path);
    engine::OpenOptions options;
    options.advanced = isAdvanced;
    const auto database = engine::Database::open(file, 0, options);
    // Braces are evaluated from left to right, so the clock is read first. Closing the database
    // isn't counted.
    return {now() - start, database->bytesRead(), 0};
}

/// Of a file whose start is destroyed.
Cost findSets(const std::filesystem::path& path) {
    const double start = now();
    // Finding exactly one set is part of the check: anything else aborts the child, and costOf
    // then ends the program.
    if (engine::BackupFile(path, nullptr, engine::BackupFile::Scan::Advanced).sets().size() != 1) {
        std::abort();
    }
    return {now() - start, 0, 0};
}

/// Up to the first pages, so that no block tells where they end.
void destroyStart(const std::filesystem::path& path) {
    // The offset of the first page is the number of bytes before it, so just as many zeros cover
    // everything up to there.
    const std::string zeros(engine::BackupFile(path).sets().front().pages.front().offset, '\0');
    // Opened for reading as well, since writing alone would cut the file to nothing first.
    std::fstream(path, std::ios::binary | std::ios::in | std::ios::out) << zeros;
}

/// Reads the file as `cat` does.
Cost readPlainly(const std::filesystem::path& path) {
    std::vector<char> buffer(mebibyte);
    const double start = now();
    const int handle = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    std::uint64_t bytes = 0;
    // The 1 only lets the loop begin; at the end of the file read gives 0, which adds nothing and
    // ends it.
    for (ssize_t got = 1; got > 0; bytes += static_cast<std::uint64_t>(got)) {
        got = ::read(handle, buffer.data(), buffer.size());
    }
    ::close(handle);
    return {now() - start, bytes, 0};
}

// The seconds for opening a cursor at the position and turning up to 500 rows into text. Near the
// end of the table there may be fewer.
double pageOfRows(const engine::Database& database, engine::ObjectId table, engine::RowPosition start) {
    constexpr int rowsOfPage = 500;
    const double begin = now();
    const auto cursor = database.rows(table, start);
    std::u16string text;
    const char* why = nullptr;
    for (int row = 0; row < rowsOfPage && cursor->next(); ++row) {
        text.clear();
        for (std::size_t i = 0; i < cursor->values().size(); ++i) {
            engine::appendText(text, cursor->columns()[i]->type, cursor->values()[i], mebibyte, why);
        }
    }
    return now() - begin;
}

/// The slowest page of 500 rows, over the whole table, each at its best.
Cost turnPages(const std::filesystem::path& path) {
    const engine::BackupFile file(path);
    const auto database = engine::Database::open(file, 0, {});
    double slowest = 0;
    for (const char16_t* name : {u"Orders", u"Wide"}) {
        const engine::ObjectId table = database->catalogue().find(u"dbo", name)->id;
        std::vector<engine::RowPosition> starts = database->split(table, 100);
        // Added so that the page at position 0 is timed too, whatever split returns.
        starts.push_back(0);
        for (const engine::RowPosition start : starts) {
            // The best of five for each start, so that a single disturbance doesn't pass for a
            // slow page; the slowest of these bests is what counts.
            double fastest = pageOfRows(*database, table, start);
            for (int i = 1; i < rounds; ++i) {
                fastest = std::min(fastest, pageOfRows(*database, table, start));
            }
            slowest = std::max(slowest, fastest);
        }
    }
    // Here the seconds are those of one page, not of the whole work, whereas bytesRead covers all
    // pages and repetitions.
    return {slowest, database->bytesRead(), 0};
}

/// Every row of every table as text: for what it takes in memory.
Cost readAllRows(const std::filesystem::path& path) {
    const double start = now();
    const engine::BackupFile file(path);
    const auto database = engine::Database::open(file, 0, {});
    for (const char16_t* name : {u"Orders", u"Wide"}) {
        const engine::ObjectId table = database->catalogue().find(u"dbo", name)->id;
        const auto cursor = database->rows(table);
        std::string text;
        const char* why = nullptr;
        while (cursor->next()) {
            // One row at a time: without this the text of a whole table would pile up and count
            // towards the peak of memory.
            text.clear();
            for (std::size_t i = 0; i < cursor->values().size(); ++i) {
                engine::appendText(text, cursor->columns()[i]->type, cursor->values()[i], mebibyte, why);
            }
        }
    }
    return {now() - start, database->bytesRead(), 0};
}

// Prints each line at once and remembers two things for the end: the highest memory of all costs
// added, and whether each limit has held so far.
class Table {
public:
    void add(const char* what, const Cost& cost) {
        std::printf("%-34s %10.2f ms %12.2f MB read %8.1f MB memory\n", what, cost.seconds * 1000,
                    static_cast<double>(cost.bytesRead) / mebibyte, static_cast<double>(cost.peakMemory) / mebibyte);
        memory_ = std::max(memory_, cost.peakMemory);
    }
    void check(const char* what, double value, double limit) {
        std::printf("%-34s %10.2f (at most %.2f wanted)%s\n", what, value, limit, value <= limit ? "" : "  MISSED");
        // A value equal to the limit passes, and one miss settles the result for good.
        isGood_ = isGood_ && value <= limit;
    }
    std::uint64_t memory() const { return memory_; }
    bool isGood() const { return isGood_; }

private:
    std::uint64_t memory_ = 0;
    bool isGood_ = true;
};

void write(const std::filesystem::path& path, std::uint64_t bytes, std::uint16_t version = 904) {
    // Writing happens in a child so that its memory doesn't remain in this process, from which the
    // measured ones are forked. The empty Cost is there only because costOf waits for one.
    costOf([&] {
        support::BackupWriter(path).addFull(support::sizedDatabase(version, bytes));
        return Cost{};
    });
}

}  // namespace

int main(int count, char** values) {
    // Without an argument it is 8; text that isn't a number gives 0.
    const std::uint64_t gibibytes = count > 1 ? std::strtoull(values[1], nullptr, 10) : 8;
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "large-backup-bench";
    std::filesystem::create_directories(folder);
    const std::filesystem::path small = folder / "small.bak";
    const std::filesystem::path large = folder / "large.bak";
    const std::filesystem::path older = folder / "older.bak";
    write(small, 64 * mebibyte);
    write(older, 64 * mebibyte, 869);  // its server repeats no pages and adds no padding
    write(large, gibibytes * 1024 * mebibyte);
    std::printf("backups of 64 MB and %llu GB\n", static_cast<unsigned long long>(gibibytes));

    Table table;
    // 20 runs instead of 5: an opening is short, and the quotient of two short times is easily
    // disturbed.
    const Cost openSmall = best([&] { return open(small, false); }, 4 * rounds);
    const Cost openLarge = best([&] { return open(large, false); }, 4 * rounds);
    const Cost rowsOfSmall = best([&] { return readAllRows(small); });
    const Cost rowsOfOlder = best([&] { return readAllRows(older); });
    // Once is enough here, as turnPages repeats every page itself.
    const Cost pages = best([&] { return turnPages(large); }, 1);
    const Cost rows = costOf([&] { return readAllRows(large); });
    Cost plain = costOf([&] { return readPlainly(large); });  // fills the cache as well
    // Starts with a time longer than any real one, so the first round replaces it.
    Cost advanced{1e9, 0, 0};
    // Both are measured in turn, so that a slow spell of the machine meets the two sides of the
    // quotient alike.
    for (int i = 0; i < rounds; ++i) {
        plain.seconds = std::min(plain.seconds, costOf([&] { return readPlainly(large); }).seconds);
        const Cost next = costOf([&] { return open(large, true); });
        advanced = {std::min(advanced.seconds, next.seconds), next.bytesRead,
                    std::max(advanced.peakMemory, next.peakMemory)};
    }
    // Changes the file for good, so everything that needs it whole has to be measured before this.
    destroyStart(large);
    const Cost search = best([&] { return findSets(large); });
    std::filesystem::remove_all(folder);

    table.add("quick open, small", openSmall);
    table.add("quick open, large", openLarge);
    table.add("all rows as text, small", rowsOfSmall);
    table.add("the same of an older server", rowsOfOlder);
    table.add("slowest page of 500 rows", pages);
    table.add("all rows as text, large", rows);
    table.add("advanced open, large", advanced);
    table.add("sets behind a destroyed start", search);
    table.add("plain read, large", plain);
    // What a quick open reads should hardly grow with the file. Both counts become double before
    // the subtraction, since a difference below zero would wrap around in unsigned numbers.
    table.check("quick open, MB read more",
                (static_cast<double>(openLarge.bytesRead) - static_cast<double>(openSmall.bytesRead)) / mebibyte, 2);
    table.check("quick open, times as long", openLarge.seconds / openSmall.seconds, 2);
    table.check("all rows, times an older server's", rowsOfSmall.seconds / rowsOfOlder.seconds, 1.5);
    table.check("page of 500 rows, ms", pages.seconds * 1000, 5);
    table.check("advanced open, times a plain read", advanced.seconds / plain.seconds, 2);
    table.check("finding sets, times a plain read", search.seconds / plain.seconds, 2);
    // Covers only what has been added to the table, so this check has to follow the last add.
    table.check("peak memory, MB", static_cast<double>(table.memory()) / mebibyte, 150);
    // 1 means that a limit was missed; a measurement that fails ends the program earlier with 2.
    return table.isGood() ? 0 : 1;
}
