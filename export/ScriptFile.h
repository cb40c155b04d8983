#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace exporting {

/// A text as files have it.
std::string_view bytesOf(std::u16string_view text);

/// A file that has its name only when it is complete: until then "unfinished" stands behind it. One that is given up
/// is gone, with the room that it took.
class ScriptFile {
public:
    /// Who may not read its folder may not read the file. Throws `TargetLost`, as all functions do that write.
    explicit ScriptFile(std::filesystem::path path);
    ~ScriptFile();
    ScriptFile(const ScriptFile&) = delete;
    ScriptFile& operator=(const ScriptFile&) = delete;

    const std::filesystem::path& path() const { return path_; }
    std::uint64_t size() const { return size_ + waitingSize_; }

    /// Appends all or nothing.
    void write(std::string_view bytes);
    void write(std::u16string_view text);
    /// Appends a long text, and what stands before it, together with some of the next ones, as each write has its
    /// price. Gives back the memory of an earlier one.
    void writeSoon(std::u16string_view before, std::u16string& text);
    /// Replaces bytes written before.
    void overwrite(std::uint64_t offset, std::string_view bytes);

    /// Takes back all behind the first `size` bytes.
    void cutTo(std::uint64_t size);

    /// What is written by now makes sense by itself. `cutToWhole` takes back all that came later.
    void markWhole();
    void cutToWhole();

    /// Gives the file its name.
    void complete();

private:
    std::filesystem::path unfinishedPath() const;
    void writeWaiting();
    /// Keeps those pieces that are whole when the disk gets full.
    void append(std::span<const std::string_view> pieces);

    std::filesystem::path path_;
    int file_ = -1;
    std::uint64_t size_ = 0;
    std::uint64_t wholeSize_ = 0;
    struct Waiting {
        std::u16string before;
        std::u16string text;
    };
    std::array<Waiting, 4> queue_;
    std::size_t waiting_ = 0;      // in the queue
    std::size_t waitingSize_ = 0;  // bytes
};

}  // namespace exporting
