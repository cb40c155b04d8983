// Spoils known backups in every way and opens them: tools/damage open, tools/damage starts.

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <exception>
#include <fstream>
#include <mutex>
#include <thread>

#include "engine/container/ExtentMap.h"
#include "engine/values/Unicode.h"
#include "tests/damage/BackupImage.h"
#include "tests/damage/Spoiler.h"
#include "tests/damage/Witness.h"
#include "tests/support/TemporaryFolder.h"

namespace {

using damage::BackupImage;
using damage::Testimony;

/// A whole backup, and what it has.
struct Sample {
    std::string name;
    BackupImage image;
    std::vector<Testimony> whole;
};

class Sweep {
public:
    /// `isAimed`: each file has two backups, and damage takes what tells them apart.
    explicit Sweep(bool isAimed) : isAimed_(isAimed) {}

    /// Answers whether both scans read every whole backup without a word of damage.
    bool prepare(const std::filesystem::path& backups) {
        std::vector<std::filesystem::path> files;
        for (const auto& entry : std::filesystem::directory_iterator(backups)) {
            files.push_back(entry.path());
        }
        std::ranges::sort(files);
        bool isSound = true;
        for (const std::filesystem::path& file : files) {
            const std::vector<Testimony> sets = damage::hear(file, false);
            if (!std::ranges::all_of(sets, [](const Testimony& set) { return set.refusal.empty(); })) {
                continue;
            }
            const std::string name = file.stem().string();
            for (const bool hasSums : {true, false}) {
                const BackupImage image(file, hasSums);
                isSound = add(hasSums ? summed_ : bare_, name, image) && isSound;
            }
            BackupImage next(file, true);
            next.passDay();
            isSound = add(nextDays_, name + " a day later", next) && isSound;
            for (std::uint32_t seed = 1; seed <= 3; ++seed) {
                BackupImage busy(file, true);
                if (busy.changeMeanwhile(seed * 7919)) {
                    isSound = add(busy_, name + " of a busy server", busy) && isSound;
                }
            }
        }
        return isSound;
    }

    /// Spoils one file, and opens it with both scans. A title, and what is wrong with the answers.
    std::vector<std::string> run(std::uint32_t seed, const std::filesystem::path& file) {
        std::mt19937 chance(seed);
        const auto choose = [&chance](const std::vector<Sample>& from) -> const Sample& {
            return from[chance() % from.size()];
        };
        constexpr std::uint32_t kindsWithTwo[] = {2, 5, 6, 7};
        const std::uint32_t kind = isAimed_ ? kindsWithTwo[chance() % 4] : chance() % 8;
        const bool hasSums = kind != 0;
        const bool isBusy = kind == 1 || kind == 2;
        const Sample& first = choose(!hasSums ? bare_ : isBusy ? busy_ : summed_);
        std::vector<Testimony> whole = first.whole;
        BackupImage image = first.image;
        std::string title = std::to_string(seed) + ' ' + first.name;
        std::size_t boundary = 0;
        // Half a page of a database without checksums passes for a whole one: there, pieces are whole pages, and those
        // of a second backup would lie elsewhere.
        const std::size_t unit = hasSums ? 1 : engine::pageSize;
        if (kind >= 5 || kind == 2) {
            const auto later = std::ranges::find(nextDays_, first.name + " a day later", &Sample::name);
            const Sample* other = kind == 7 || later == nextDays_.end() ? &choose(summed_) : &*later;
            if (isBusy && first.name.starts_with(other->name + ' ')) {
                // One and the same backup, of a busy server and of a quiet one: no file has both.
                other = &*std::ranges::find(nextDays_, other->name + " a day later", &Sample::name);
            }
            const Sample& second = *other;
            boundary = image.bytes().size();
            image.append(second.image);
            whole.insert(whole.end(), second.whole.begin(), second.whole.end());
            title += " and " + second.name;
        }
        std::string bytes = image.bytes();
        damage::Spoiler spoiler(chance(), unit, first.whole.front().set.pages.front().offset);
        if (isAimed_) {
            title += ", " + spoiler.spoilStarts(bytes, boundary);
        } else {
            for (std::uint32_t deeds = 1 + chance() % 3 / 2; deeds > 0; --deeds) {
                title += ", " + spoiler.spoil(bytes, boundary);
            }
        }
        std::ofstream(file, std::ios::binary) << bytes;
        const std::vector<Testimony> quick = damage::hear(file, false);
        const std::vector<Testimony> advanced = damage::hear(file, true);
        openings_ += quick.size() + advanced.size();
        std::vector<std::string> lines;
        const auto add = [&lines](const char* scan, const std::vector<std::string>& found) {
            for (const std::string& line : found) {
                lines.push_back(scan + line);
            }
        };
        // Where nothing of the newest is left, nothing tells that there was one.
        constexpr std::size_t smallestBackup = 1 << 20;
        const bool isNewestLeft = bytes.size() >= image.bytes().rfind("SSET") + smallestBackup;
        add("quick: ", damage::hidden(whole, quick, isNewestLeft));
        add("advanced: ", damage::hidden(whole, advanced, isNewestLeft));
        add("", damage::unnamed(quick, advanced));
        if (!lines.empty()) {
            lines.insert(lines.begin(), title);
        }
        return lines;
    }

    std::uint64_t openings() const { return openings_; }

private:
    bool add(std::vector<Sample>& samples, const std::string& name, const BackupImage& image) {
        const support::TemporaryFolder folder;
        std::ofstream(folder / "whole.bak", std::ios::binary) << image.bytes();
        const std::vector<Testimony> whole = damage::hear(folder / "whole.bak", false);
        samples.push_back({name, image, whole});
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
                    std::printf("%s",
                                table.told.empty() ? "" : ("    " + table.name + ": " + table.told + '\n').c_str());
                }
                return false;
            }
        }
        return true;
    }

    bool isAimed_;
    std::vector<Sample> summed_;
    std::vector<Sample> bare_;
    std::vector<Sample> nextDays_;
    std::vector<Sample> busy_;
    std::atomic<std::uint64_t> openings_ = 0;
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

std::uint32_t numberOf(const char* text) {
    std::uint32_t number = 0;
    std::from_chars(text, text + std::strlen(text), number);
    return number;
}

}  // namespace

int main(int count, char** values) {
    const std::string_view kind = count == 5 ? values[4] : "open";
    if (count < 4 || (kind != "open" && kind != "starts")) {
        std::fprintf(stderr, "usage: damage_sweep FOLDER FILES FIRST [open | starts]\n");
        return 2;
    }
    if (!std::filesystem::is_directory(values[1])) {
        std::puts("The backups are not here.");
        return 77;  // CTest takes it for a test that was left out
    }
    Sweep sweep(kind == "starts");
    bool isFine = sweep.prepare(values[1]);
    const std::uint32_t files = numberOf(values[2]);
    const std::uint32_t first = numberOf(values[3]);
    if (files == 1) {
        const std::filesystem::path file = std::filesystem::current_path() / "build" / "spoilt.bak";
        for (const std::string& line : sweep.run(first, file)) {
            std::printf("%s\n", line.c_str());
        }
        print(damage::hear(file, false), "quick");
        print(damage::hear(file, true), "advanced");
        return 0;
    }
    std::atomic<std::uint32_t> next = 0;
    std::atomic<std::uint32_t> failed = 0;
    std::mutex printing;
    {
        std::vector<std::jthread> workers;
        for (unsigned worker = 0; worker < std::clamp(std::thread::hardware_concurrency() / 2, 1U, 4U); ++worker) {
            workers.emplace_back([&] {
                const support::TemporaryFolder folder;
                for (std::uint32_t number; (number = next++) < files;) {
                    std::vector<std::string> lines;
                    try {
                        lines = sweep.run(first + number, folder / "spoilt.bak");
                    } catch (const std::exception& error) {
                        lines = {std::to_string(first + number), error.what()};
                    }
                    if (!lines.empty()) {
                        ++failed;
                        const std::lock_guard lock(printing);
                        for (const std::string& line : lines) {
                            std::printf("%s%s\n", &line == &lines.front() ? "" : "    ", line.c_str());
                        }
                        std::fflush(stdout);
                    }
                }
            });
        }
    }
    isFine = isFine && failed == 0;
    std::printf("%llu openings of %u spoilt files, %u of which hide something\n",
                static_cast<unsigned long long>(sweep.openings()), files, failed.load());
    return isFine ? 0 : 1;
}
