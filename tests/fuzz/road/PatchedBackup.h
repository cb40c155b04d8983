#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <vector>

#include "tests/support/BackupWriter.h"

namespace fuzz {

/// A valid backup in memory that is spoilt in a few places at a time, and mended afterwards.
///
/// Random bytes alone would hardly get past the first checks; a few changes to a good file reach everything behind
/// them. Page checksums and header sums are made to match again unless the changes say otherwise.
class PatchedBackup {
public:
    explicit PatchedBackup(const support::Database& database);
    ~PatchedBackup();
    PatchedBackup(const PatchedBackup&) = delete;
    PatchedBackup& operator=(const PatchedBackup&) = delete;

    std::filesystem::path path() const;

    /// `changes`: one after the other, see `Change` in the source.
    void apply(std::span<const std::uint8_t> changes, bool keepsSums);
    void restore();

private:
    void write(std::uint64_t offset, std::string_view bytes);
    std::uint64_t pageOffset(std::uint32_t page) const;
    void sealPage(std::uint64_t offset);
    void sealHeaders();

    int handle_ = -1;
    std::string original_;
    std::string current_;
    std::vector<support::WrittenSet::Run> runs_;
    std::vector<std::uint64_t> blocks_;  // offsets of the descriptor blocks
    std::vector<std::pair<std::uint64_t, std::size_t>> changed_;
};

/// Spoils one of several backups as `input` says and takes the whole road through it: sets, catalogue, all rows, all
/// texts, in both scans. Anything but a clean answer or a refusal ends the process.
void walkSpoilt(std::span<const std::uint8_t> input);

}  // namespace fuzz
