#pragma once

#include <cstdint>
#include <random>
#include <string>
#include <vector>

namespace damage {

/// Does to a file what disks, copies and attackers do. The same seed always does the same.
class Spoiler {
public:
    /// `unit`: pieces begin and end at its multiples, counted from `start`; 1 = anywhere.
    Spoiler(std::uint32_t seed, std::size_t unit, std::size_t start) : chance_(seed), unit_(unit), start_(start) {}

    /// Tells what it did. `boundary`: where another backup begins, and damage is worst; 0 = nowhere.
    std::string spoil(std::string& bytes, std::size_t boundary);
    /// Takes from two backups what tells them apart: the start of the file, and what stands around `boundary`.
    std::string spoilStarts(std::string& bytes, std::size_t boundary);

    /// What happens to the file of one day while that of another is about, or to a copy of it.
    enum class Mishap : std::uint8_t { OldBlocks, OldRest, Inserted, Seam, LostPage, Cut };
    static const char* nameOf(Mishap mishap);
    /// `catalogue`: where the pages lie through which the tables are found.
    std::string befall(Mishap mishap, std::string& bytes, const std::string& otherDay,
                       const std::vector<std::size_t>& catalogue);

private:
    std::size_t below(std::size_t limit) { return limit == 0 ? 0 : chance_() % limit; }
    std::size_t pieceSize(std::size_t limit);
    std::size_t place(std::size_t size, std::size_t limit, std::size_t boundary);
    std::size_t aligned(std::size_t offset) const;
    std::string replaceBlock(std::string& bytes, const std::string& otherDay);

    std::mt19937 chance_;
    std::size_t unit_;
    std::size_t start_;
};

}  // namespace damage
