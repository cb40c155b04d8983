#pragma once

#include <array>
#include <cstddef>
#include <filesystem>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "tests/fuzz/road/Input.h"

namespace fuzz {

/// A valid backup in memory that is spoilt in a few places at a time, and mended afterwards.
///
/// Random bytes alone would hardly get past the first checks; a few changes to a good file reach everything behind
/// them.
class PatchedBackup {
public:
    /// `write` makes the good file.
    explicit PatchedBackup(const std::function<void(const std::filesystem::path& file)>& write);
    ~PatchedBackup();
    PatchedBackup(const PatchedBackup&) = delete;
    PatchedBackup& operator=(const PatchedBackup&) = delete;

    std::filesystem::path path() const;

    /// Takes back what was applied before. With `keepsSums`, page checksums and header sums are made to match again.
    void apply(std::span<const Change> changes, bool keepsSums);

private:
    struct Range {
        std::size_t offset = 0;  // in the file
        std::size_t size = 0;
    };
    /// A page, a descriptor block or a stream.
    struct Place {
        Range whole;
        std::size_t headerSize = 0;
        std::vector<Range> records{};
    };

    void findBlocks();
    void findPages(Range run);

    const Place& placeOf(Change::Group group, std::size_t number) const;
    Range partOf(const Change& change, std::size_t place, std::size_t record) const;
    std::string bytesFor(const Change& change, Range part) const;

    void apply(const Change& change, bool keepsSums);
    void changeBytes(const Change& change);
    void wipeUnit(const Change& change);
    void replacePage(const Change& change);
    void seal(const Place& place);
    void write(std::size_t offset, std::string_view bytes);
    void store(Range range) const;

    int handle_ = -1;
    std::string original_;
    std::string current_;
    std::array<std::vector<Place>, Change::groups> groups_;
    std::vector<Range> changed_;
    std::size_t end_ = 0;  // of the file as it is cut
};

}  // namespace fuzz
