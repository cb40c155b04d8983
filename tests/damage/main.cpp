// Spoils known backups in every way and opens them: tools/damage open, starts or days.

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <exception>
#include <fstream>
#include <iterator>
#include <map>
#include <mutex>
#include <thread>

#include "engine/container/ExtentMap.h"
#include "engine/values/Unicode.h"
#include "tests/damage/BackupImage.h"
#include "tests/damage/Days.h"
#include "tests/damage/Spoiler.h"
#include "tests/damage/Witness.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/TemporaryFolder.h"

namespace {

using damage::BackupImage;
using damage::Testimony;
using damage::Verdict;

// `main` casts the place of a word in its `kinds` to this, so both have to keep the same order.
enum class Kind : std::uint8_t {
    Open,
    Starts,  // each file has two backups, and damage takes what tells them apart
    Days,    // parts of another day's backup have got into the file, or pieces stand twice
};

/// A whole backup, and what it has.
struct Sample {
    std::string name;
    BackupImage image;
    // Heard by the quick scan from the image itself. The verdicts of both scans are measured by
    // it.
    std::vector<Testimony> whole;
};

/// What came of one spoilt file.
struct Result {
    // The ledger adds up its sums under this text, and `Sweep::hear` knows a plain cut by it.
    std::string mishap;  // which kind of damage it was
    std::string title;
    Verdict quick{};
    Verdict advanced{};
    std::vector<std::string> others{};  // what is wrong besides
    /// The server's counts of rows are right, and so are the pages' places in the log: nothing tells what is hidden.
    bool isBeyondProof = false;

    bool isFine() const {
        // Beyond proof, hidden losses are forgiven, but whatever stands in `unsaid` or `others`
        // still fails the file.
        return isBeyondProof ? others.empty() && quick.unsaid.empty() && advanced.unsaid.empty()
                             : quick.hidden.empty() && advanced.hidden.empty() && quick.unsaid.empty() &&
                                   advanced.unsaid.empty() && others.empty();
    }
};

// Keeps the whole samples in memory and makes spoilt files of them. `prepare` has to come first,
// since `run` picks from the lists it fills. Several threads call `run` at once: it adds nothing
// to these lists, the counter is atomic, and each caller brings a file path of its own.
class Sweep {
public:
    explicit Sweep(Kind kind) : kind_(kind) {}

    /// Answers whether both scans read every whole backup without a word of damage. `backups`: real ones, where there
    /// are any.
    bool prepare(const std::filesystem::path& backups) {
        constexpr std::uint16_t versions[] = {539, 611, 661, 706, 869, 904, 957};
        const support::TemporaryFolder folder;
        const auto fileOf = [&](std::uint16_t version, std::uint32_t day) {
            return folder.path() / ("made-" + std::to_string(version) + '-' + std::to_string(day) + ".bak");
        };
        for (const std::uint16_t version : versions) {
            for (std::uint32_t day = 0; day < 3; ++day) {
                support::BackupWriter(fileOf(version, day)).addFull(damage::shopOnDay(version, day));
            }
        }
        std::vector<std::filesystem::path> files;
        if (std::filesystem::is_directory(backups)) {
            for (const auto& entry : std::filesystem::directory_iterator(backups)) {
                files.push_back(entry.path());
            }
            // A directory is listed in no fixed order, but a seed picks samples by their place in
            // the lists, so without sorting it could mean another file on the next run.
            // `prepareDays` also relies on the files of one database following each other.
            std::ranges::sort(files);
        }
        // For Days, the made files are added further down, where each can follow the one of the
        // day before.
        if (kind_ != Kind::Days) {
            std::ranges::transform(versions, std::back_inserter(files),
                                   [&](std::uint16_t version) { return fileOf(version, 0); });
        }
        bool isSound = true;
        for (const std::filesystem::path& file : files) {
            const std::vector<Testimony> sets = damage::hear(file, false);
            // A file with a refused set is left out, as there is nothing to measure by, and this
            // doesn't make the answer false.
            if (std::ranges::all_of(sets, [](const Testimony& set) { return set.refusal.empty(); })) {
                // The call stands before `&& isSound`, so that the files after a failed one are
                // still prepared. The other way round they would be skipped, and the seeds would
                // pick other samples.
                isSound = (kind_ == Kind::Days ? prepareDays(file) : prepareOne(file)) && isSound;
            }
        }
        if (kind_ == Kind::Days) {
            for (const std::uint16_t version : versions) {
                std::vector<Sample>& days = days_.emplace_back();
                for (std::uint32_t day = 0; day < 3; ++day) {
                    BackupImage image(fileOf(version, day), true);
                    // Needs the day before to be in the list already, so the days have to be added
                    // in order. The first has none to follow.
                    if (day > 0) {
                        image.follow(days.back().image);
                    }
                    const std::string name = "made " + std::to_string(version) + " day " + std::to_string(day);
                    isSound = add(days, name, image) && isSound;
                }
            }
        }
        return isSound;
    }

    /// Spoils one file, and opens it with both scans.
    Result run(std::uint32_t seed, const std::filesystem::path& file) {
        return kind_ == Kind::Days ? runDays(seed, file) : runOpen(seed, file);
    }

    std::uint64_t openings() const { return openings_; }

private:
    bool prepareOne(const std::filesystem::path& file) {
        bool isSound = true;
        const std::string name = file.stem().string();
        // Each file gives two samples, one for each way of making the image, kept apart because
        // `runOpen` damages those without sums in whole pages only.
        for (const bool hasSums : {true, false}) {
            const BackupImage image(file, hasSums);
            isSound = add(hasSums ? summed_ : bare_, name, image) && isSound;
        }
        BackupImage next(file, true);
        // `runOpen` finds this sample by the name of the first one with " a day later" behind it,
        // so the ending has to be the same in both places.
        next.passDay();
        isSound = add(nextDays_, name + " a day later", next) && isSound;
        for (std::uint32_t seed = 1; seed <= 3; ++seed) {
            BackupImage busy(file, true);
            // Where this answers false there is no sample, so a file gives between none and three
            // busy ones, which share one name.
            if (busy.changeMeanwhile(seed * 7919)) {
                isSound = add(busy_, name + " of a busy server", busy) && isSound;
            }
        }
        return isSound;
    }

    /// Files whose names differ in the number behind "-day" have one database.
    bool prepareDays(const std::filesystem::path& file) {
        const std::string name = file.stem().string();
        // From "shop-day2" this takes "shop". Without "-day", find answers npos and substr gives
        // the whole, so `database` equals `name`.
        const std::string database = name.substr(0, name.find("-day"));
        const BackupImage image(file, true);
        // Only the last list is looked at: "shop-day1" opens one, and "shop-day2", which comes
        // next in the sorted files, joins it.
        if (!days_.empty() && database != name && days_.back().front().name.starts_with(database)) {
            return add(days_.back(), name, image);
        }
        std::vector<Sample>& days = days_.emplace_back();
        bool isSound = add(days, name, image);
        // A file that stands alone gets a second day made from it, because `runDays` needs another
        // day beside today's.
        if (database == name) {
            BackupImage next = image;
            next.passDay();
            isSound = add(days, name + " a day later", next) && isSound;
        }
        return isSound;
    }

    void hear(const std::filesystem::path& file, const std::string& bytes, const std::vector<Testimony>& whole,
              bool isNewestLeft, Result& result) {
        // The stream is a temporary, closed at the end of this statement, so all bytes are written
        // out before the scans open the file.
        std::ofstream(file, std::ios::binary) << bytes;
        const std::vector<Testimony> quick = damage::hear(file, false);
        const std::vector<Testimony> advanced = damage::hear(file, true);
        // Counts sets and not files: one with two sets, heard by both scans, adds 4.
        openings_ += quick.size() + advanced.size();
        result.quick = damage::judge(whole, quick, isNewestLeft);
        result.advanced = damage::judge(whole, advanced, isNewestLeft);
        result.others = damage::unnamed(quick, advanced);
        // A file that merely ends too early must be described as such: its last set is refused, or
        // has lost its end, or was read to the end and knows of a successor. Anything else goes to
        // `others` and fails the file.
        if (result.mishap == damage::Spoiler::nameOf(damage::Spoiler::Mishap::Cut)) {
            for (const auto* sets : {&quick, &advanced}) {
                const Testimony& last = sets->back();
                const engine::DatabaseCondition& condition = last.condition;
                // Right behind a whole set, nothing but the next one is lost.
                const bool isNextLost = condition.end == engine::DatabaseCondition::End::Read &&
                                        condition.successor != engine::DatabaseCondition::Successor::None;
                if (last.refusal.empty() && condition.end != engine::DatabaseCondition::End::Lost && !isNextLost) {
                    result.others.push_back(std::string(sets == &quick ? "quick" : "advanced") +
                                            ": a plain cut is called another damage");
                }
            }
        }
    }

    Result runDays(std::uint32_t seed, const std::filesystem::path& file) {
        using Mishap = damage::Spoiler::Mishap;
        // Repeats give weight: of 11 entries, OldBlocks has 4, OldRest and Inserted have 2 each,
        // the others 1.
        constexpr Mishap mishaps[] = {Mishap::OldBlocks, Mishap::OldBlocks, Mishap::OldBlocks, Mishap::OldBlocks,
                                      Mishap::OldRest,   Mishap::OldRest,   Mishap::Inserted,  Mishap::Inserted,
                                      Mishap::Seam,      Mishap::LostPage,  Mishap::Cut};
        // Everything chosen below hangs on this seed and on the order of the draws. One draw more
        // or less, and the same seed makes another file, so ledgers from before and after can't be
        // compared.
        std::mt19937 chance(seed);
        std::vector<Sample>& days = days_[chance() % days_.size()];
        const std::size_t today = chance() % days.size();
        // Steps on by 1 to size - 1 places, so it never lands on today again. With 3 days, today 2
        // and a draw of 1, it is (2 + 1 + 1) % 3 = 1. This needs at least two days in the list.
        const std::size_t other = (today + 1 + chance() % (days.size() - 1)) % days.size();
        const Mishap mishap = mishaps[chance() % std::size(mishaps)];
        std::string bytes = days[today].image.bytes();
        damage::Spoiler spoiler(chance(), 1, 0);
        Result result{damage::Spoiler::nameOf(mishap), std::to_string(seed) + ' ' + days[today].name + ", "};
        if (mishap == Mishap::OldBlocks || mishap == Mishap::OldRest) {
            result.title += "with " + days[other].name + ", ";
        }
        result.title += spoiler.befall(mishap, bytes, days[other].image.bytes(), days[today].image.catalogue());
        // With parts of the other day in it, the set may pass for that day's, so it is measured by
        // both. The other day's sets stand last although the file needn't hold that backup, hence
        // the `false` below: its absence is no find.
        std::vector<Testimony> whole = days[today].whole;
        whole.insert(whole.end(), days[other].whole.begin(), days[other].whole.end());
        hear(file, bytes, whole, false, result);
        const auto isCountRight = [](const Verdict& one) { return one.countedRight == one.hidden.size(); };
        // At least one scan must hide something, and in both each hidden line must be one that
        // keeps the count. With 3 hidden lines and 2 counted right, a count would give the loss
        // away, and the file fails. The same goes where `showOtherDay` answers true.
        result.isBeyondProof = result.quick.hidden.size() + result.advanced.hidden.size() != 0 &&
                               isCountRight(result.quick) && isCountRight(result.advanced) &&
                               !days[today].image.showOtherDay(bytes);
        return result;
    }

    Result runOpen(std::uint32_t seed, const std::filesystem::path& file) {
        std::mt19937 chance(seed);
        // The list must not be empty, since its size is the divisor.
        const auto choose = [&chance](const std::vector<Sample>& from) -> const Sample& {
            return from[chance() % from.size()];
        };
        // The kinds for which a second backup is appended below. This has to agree with the
        // condition on `kind` there, or Starts would get files without a boundary.
        constexpr std::uint32_t kindsWithTwo[] = {2, 5, 6, 7};
        const bool isAimed = kind_ == Kind::Starts;
        // 0 takes a sample without sums, 1 a busy one, 2 a busy one with a second backup behind
        // it, 3 and 4 a summed one alone, 5 to 7 a summed one with a second. Either way one number
        // is drawn.
        const std::uint32_t kind = isAimed ? kindsWithTwo[chance() % 4] : chance() % 8;
        const bool hasSums = kind != 0;
        const bool isBusy = kind == 1 || kind == 2;
        const Sample& first = choose(!hasSums ? bare_ : isBusy ? busy_ : summed_);
        std::vector<Testimony> whole = first.whole;
        BackupImage image = first.image;
        Result result{"damage", std::to_string(seed) + ' ' + first.name};
        std::size_t boundary = 0;
        // Half a page of a database without checksums passes for a whole one: there, pieces are whole pages, and those
        // of a second backup would lie elsewhere.
        const std::size_t unit = hasSums ? 1 : engine::pageSize;
        if (kind >= 5 || kind == 2) {
            const auto later = std::ranges::find(nextDays_, first.name + " a day later", &Sample::name);
            // Kinds 5 and 6 get the next day of the same file. Kind 7 takes any summed sample, and
            // so does kind 2, because no next day is kept under the name of a busy one.
            const Sample* other = kind == 7 || later == nextDays_.end() ? &choose(summed_) : &*later;
            if (isBusy && first.name.starts_with(other->name + ' ')) {
                // One and the same backup, of a busy server and of a quiet one: no file has both.
                other = &*std::ranges::find(nextDays_, other->name + " a day later", &Sample::name);
            }
            const Sample& second = *other;
            // Taken before appending, when the size of the image is still the place where the
            // second backup will begin.
            boundary = image.bytes().size();
            image.append(second.image);
            // The second backup's sets have to come last, because `judge` takes the last for the
            // newest.
            whole.insert(whole.end(), second.whole.begin(), second.whole.end());
            result.title += " and " + second.name;
        }
        std::string bytes = image.bytes();
        // Pieces are counted from the first page of the first set, so that with a unit of one page
        // they fall on whole pages even if the pages don't begin at a multiple of that size in the
        // file.
        damage::Spoiler spoiler(chance(), unit, first.whole.front().set.pages.front().offset);
        if (isAimed) {
            result.title += ", " + spoiler.spoilStarts(bytes, boundary);
        } else {
            // The remainder is 0, 1 or 2, and halving it gives 0, 0 or 1: two files in three are
            // damaged once, the third twice.
            for (std::uint32_t deeds = 1 + chance() % 3 / 2; deeds > 0; --deeds) {
                result.title += ", " + spoiler.spoil(bytes, boundary);
            }
        }
        // Where nothing of the newest is left, nothing tells that there was one.
        constexpr std::size_t smallestBackup = 1 << 20;
        // Judged by length alone: with the last "SSET" of the undamaged bytes at 5000000, the
        // spoilt file must have at least 6048576 bytes for the newest to be missed.
        const bool isNewestLeft = bytes.size() >= image.bytes().rfind("SSET") + smallestBackup;
        hear(file, bytes, whole, isNewestLeft, result);
        return result;
    }

    bool add(std::vector<Sample>& samples, const std::string& name, const BackupImage& image) {
        const support::TemporaryFolder folder;
        std::ofstream(folder / "whole.bak", std::ios::binary) << image.bytes();
        const std::vector<Testimony> whole = damage::hear(folder / "whole.bak", false);
        samples.push_back({name, image, whole});
        // The sample is kept even if it isn't silent; the answer travels through `prepare` to the
        // exit code. The advanced scan is tried only if the quick one was silent.
        return areSilent(name, whole) && areSilent(name, damage::hear(folder / "whole.bak", true));
    }

    static bool areSilent(const std::string& name, const std::vector<Testimony>& whole) {
        for (const Testimony& one : whole) {
            if (!one.isSilent()) {
                std::printf("%s: the whole backup isn't silent: %s\n", name.c_str(), one.refusal.c_str());
                for (const std::string& sentence : one.condition.sentences()) {
                    std::printf("    %s\n", sentence.c_str());
                }
                for (const auto& [id, table] : one.tables) {
                    // The joined text is a temporary that lives until printf returns, so its
                    // c_str() can be used here.
                    std::printf("%s",
                                table.told.empty() ? "" : ("    " + table.name + ": " + table.told + '\n').c_str());
                }
                return false;
            }
        }
        return true;
    }

    const Kind kind_;
    // This list and the next three are filled for Open and Starts, `days_` for Days. The others
    // stay empty, so a run must draw from those of its own kind.
    std::vector<Sample> summed_;
    std::vector<Sample> bare_;
    std::vector<Sample> nextDays_;
    std::vector<Sample> busy_;
    std::vector<std::vector<Sample>> days_;  // of each database
    std::atomic<std::uint64_t> openings_ = 0;
};

/// Sums by kind of damage, and a line for each file, by which two builds can be held against each other.
class Ledger {
public:
    void add(std::uint32_t seed, const Result& result) {
        // The workers share one ledger. The lock is held while printing too, so the lines of two
        // files don't mix.
        const std::lock_guard lock(mutex_);
        // Sorted by seed, the lines come out in the same order whichever worker was done first.
        lines_[seed] = result.title + "\n    quick:    " + textOf(result.quick) +
                       "\n    advanced: " + textOf(result.advanced) + '\n';
        Sum& sum = sums_[result.mishap];
        ++sum.files;
        sum.failed += result.isFine() ? 0 : 1;
        sum.beyondProof += result.isBeyondProof ? 1 : 0;
        // A file counts once even if both scans hide something, and also where it is beyond proof.
        sum.hiding += result.quick.hidden.empty() && result.advanced.hidden.empty() ? 0 : 1;
        addTo(sum.quick, result.quick);
        addTo(sum.advanced, result.advanced);
        if (!result.isFine()) {
            print(result);
        }
    }

    // Takes no lock, and neither does `write`: `main` calls both after the workers have ended.
    std::uint32_t failed() const {
        std::uint32_t all = 0;
        for (const auto& [mishap, sum] : sums_) {
            all += sum.failed;
        }
        return all;
    }

    void write(const std::filesystem::path& file) const {
        std::ofstream out(file);
        for (const auto& [seed, line] : lines_) {
            out << line;
        }
        std::string sums;
        for (const auto& [mishap, sum] : sums_) {
            sums += mishap + ": " + std::to_string(sum.files) + " files, " + std::to_string(sum.failed) +
                    " of which fail, " + std::to_string(sum.hiding) +
                    " without any word, where nothing could tell in " + std::to_string(sum.beyondProof) +
                    "\n    quick:    " + textOf(sum.quick) + "\n    advanced: " + textOf(sum.advanced) + '\n';
        }
        out << sums;
        std::printf("%s", sums.c_str());
    }

    // Needs no ledger, so that `main` can show a single file with it.
    static void print(const Result& result) {
        std::printf("%s\n", result.title.c_str());
        const auto list = [](const char* scan, const std::vector<std::string>& lines, const char* remark) {
            for (const std::string& line : lines) {
                std::printf("    %s%s%s\n", scan, line.c_str(), remark);
            }
        };
        for (const auto& [scan, verdict] :
             {std::pair("quick: ", &result.quick), std::pair("advanced: ", &result.advanced)}) {
            list(scan, verdict->hidden, "");
            list(scan, verdict->unsaid, " (told of the backup, not above the rows)");
        }
        list("", result.others, "");
        // Shows a find at once even where the output goes into a pipe or file and would be held
        // back.
        std::fflush(stdout);
    }

private:
    struct Sum {
        std::uint32_t files = 0;
        std::uint32_t failed = 0;
        std::uint32_t hiding = 0;
        std::uint32_t beyondProof = 0;
        Verdict quick;
        Verdict advanced;
    };

    // The lists are joined so that their lengths add up, which is what `textOf` shows of them.
    // `countedRight` isn't carried over: it matters for one file at a time, in `runDays`.
    static void addTo(Verdict& sum, const Verdict& one) {
        sum.sets += one.sets;
        sum.mixedSets += one.mixedSets;
        sum.rightRows += one.rightRows;
        sum.foreignRows += one.foreignRows;
        sum.doubtedTables += one.doubtedTables;
        sum.hidden.insert(sum.hidden.end(), one.hidden.begin(), one.hidden.end());
        sum.unsaid.insert(sum.unsaid.end(), one.unsaid.begin(), one.unsaid.end());
    }

    static std::string textOf(const Verdict& one) {
        return std::to_string(one.rightRows) + " right rows, " + std::to_string(one.foreignRows) + " foreign, " +
               std::to_string(one.sets) + " sets, " + std::to_string(one.mixedSets) + " mixed, " +
               std::to_string(one.doubtedTables) + " whole tables doubted, " + std::to_string(one.hidden.size()) +
               " hidden losses, " + std::to_string(one.unsaid.size()) + " not told above the rows";
    }

    std::mutex mutex_;
    std::map<std::uint32_t, std::string> lines_;
    std::map<std::string, Sum> sums_;
};

/// All that an opening shows, for a look at a single find.
void print(const std::vector<Testimony>& sets, const char* scan) {
    for (const Testimony& one : sets) {
        std::printf("%s: set %d \"%s\" of %s\n", scan, one.set.number, engine::toUtf8(one.set.name).c_str(),
                    engine::toUtf8(one.set.databaseName).c_str());
        for (const engine::PageRun& run : one.set.pages) {
            std::printf("    pages at %llu to %llu%s\n", static_cast<unsigned long long>(run.offset),
                        static_cast<unsigned long long>(run.offset + run.length), run.isRepeat ? ", repeated" : "");
        }
        std::printf("%s", one.refusal.empty() ? "" : ("    " + one.refusal + '\n').c_str());
        for (const std::string& sentence : one.condition.sentences()) {
            std::printf("    %s\n", sentence.c_str());
        }
        for (const auto& [id, table] : one.tables) {
            std::printf("    %s: %zu rows. %s\n", table.name.c_str(), table.rows.size(), table.told.c_str());
        }
    }
}

// Reads digits as far as they go: "12x" gives 12. Text without leading digits gives 0, and so does
// a number too big for 32 bits, because from_chars then leaves `number` as it was.
std::uint32_t numberOf(const char* text) {
    std::uint32_t number = 0;
    std::from_chars(text, text + std::strlen(text), number);
    return number;
}

}  // namespace

int main(int count, char** values) {
    constexpr std::string_view kinds[] = {"open", "starts", "days"};
    // Without a fourth argument the kind is "open". As arguments go by their place, a ledger can
    // be named only behind a kind.
    const auto* const kind = std::ranges::find(kinds, count >= 5 ? std::string_view(values[4]) : kinds[0]);
    if (count < 4 || kind == std::end(kinds)) {
        std::fprintf(stderr, "usage: damage_sweep FOLDER FILES FIRST [open | starts | days] [LEDGER]\n");
        return 2;
    }
    Sweep sweep(static_cast<Kind>(kind - kinds));
    // Needed for a single file too: a seed gives the same file again only if the lists have been
    // filled from the same backups.
    const bool isSound = sweep.prepare(values[1]);
    const std::uint32_t files = numberOf(values[2]);
    const std::uint32_t first = numberOf(values[3]);
    // A look at one seed, say one the ledger shows as failed: it prints all that both scans show
    // and ends with 0, whatever they find.
    if (files == 1) {
        // The spoilt file stays here afterwards. The folder `build` has to exist, because ofstream
        // doesn't make one.
        const std::filesystem::path file = std::filesystem::current_path() / "build" / "spoilt.bak";
        Ledger::print(sweep.run(first, file));
        print(damage::hear(file, false), "quick");
        print(damage::hear(file, true), "advanced");
        return 0;
    }
    Ledger ledger;
    std::atomic<std::uint32_t> next = 0;
    {
        // Leaving this block joins the threads, so the ledger is complete before it is written.
        std::vector<std::jthread> workers;
        // Half of what the machine can run at once, but 1 to 4: 16 gives 4, 6 gives 3, and 0,
        // which stands for unknown, gives 1.
        for (unsigned worker = 0; worker < std::clamp(std::thread::hardware_concurrency() / 2, 1U, 4U); ++worker) {
            workers.emplace_back([&] {
                // One folder for each worker, since they all call their file by the same name.
                const support::TemporaryFolder folder;
                // The shared counter hands out each number once, and a quick worker simply takes
                // more of them. With 100 files and 500 as the first, the seeds are 500 to 599.
                for (std::uint32_t number; (number = next++) < files;) {
                    Result result;
                    // An exception that left the thread would end the whole program. So it becomes
                    // a result of its own kind, which fails because `others` isn't empty, and the
                    // sweep goes on with the next seed.
                    try {
                        result = sweep.run(first + number, folder / "spoilt.bak");
                    } catch (const std::exception& error) {
                        result = {"crashed", std::to_string(first + number)};
                        result.others = {error.what()};
                    }
                    ledger.add(first + number, result);
                }
            });
        }
    }
    // Without a ledger the lines go nowhere, but `write` still prints the sums on the screen.
    ledger.write(count >= 6 ? values[5] : "/dev/null");
    std::printf("%llu openings of %u spoilt files, %u of which fail\n",
                static_cast<unsigned long long>(sweep.openings()), files, ledger.failed());
    // A whole backup that isn't silent fails the sweep even if no spoilt file does, because the
    // verdicts are measured by what was heard of the whole ones.
    return isSound && ledger.failed() == 0 ? 0 : 1;
}
