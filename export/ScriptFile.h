#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace exporting {

/// A text as files have it.
std::string_view bytesOf(std::u16string_view text);

/// A file that has its name only when it is complete: until then "unfinished" stands behind it, and it always ends
/// with a whole statement.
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
    /// Appends the text together with some of the next ones, as each write has its price. Gives back memory for those.
    void writeSoon(std::u16string& text);
    /// Replaces bytes written before.
    void overwrite(std::uint64_t offset, std::string_view bytes);

    /// Takes back all behind the first `size` bytes.
    void cutTo(std::uint64_t size);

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
    std::vector<std::u16string> waiting_;  // from `writeSoon`: counted, and not written yet
    std::vector<std::u16string> spare_;
    std::size_t waitingSize_ = 0;
};

}  // namespace exporting
