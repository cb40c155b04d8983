#pragma once

#include <functional>
#include <string>
#include <vector>

/// Work on so many things, which tells the milliseconds that it took, without what it needed before, or the megabytes
/// that it keeps.
struct Job {
    std::string name;
    int size = 0;  ///< the smaller of two
    std::function<double(int size)> work;
    const char* unit = "ms";
    double mostGrowth = 2.3;  ///< from one size to its double
};

// Each family of work.
std::vector<Job> TextJobs();
std::vector<Job> ListJobs();
std::vector<Job> GridJobs();
std::vector<Job> PaneJobs();
std::vector<Job> BackupJobs();

/// Words of one script, as long as so many characters.
std::u16string WordsOf(char16_t firstLetter, int letters, int length, unsigned seed = 1);
inline std::u16string Hebrew(int length, unsigned seed = 1) {
    return WordsOf(0x05D0, 27, length, seed);
}
inline std::u16string Russian(int length, unsigned seed = 1) {
    return WordsOf(0x0430, 32, length, seed);
}
inline std::u16string Arabic(int length, unsigned seed = 1) {
    return WordsOf(0x0628, 19, length, seed);
}
inline std::u16string Thai(int length, unsigned seed = 1) {
    return WordsOf(0x0E01, 46, length, seed);
}
inline std::u16string Hindi(int length, unsigned seed = 1) {
    return WordsOf(0x0915, 37, length, seed);
}
/// Words in two directions by turns.
std::u16string Mixed(int length);
