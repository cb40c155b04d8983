#pragma once

#include <cstdint>
#include <filesystem>
#include <string_view>

namespace exporting {

/// A file that has its name only when it is complete: until then "unfinished" stands behind it, and it always ends
/// with a whole statement.
class ScriptFile {
public:
    /// Throws `TargetLost`, as all functions do that write.
    explicit ScriptFile(std::filesystem::path path);
    ~ScriptFile();
    ScriptFile(const ScriptFile&) = delete;
    ScriptFile& operator=(const ScriptFile&) = delete;

    const std::filesystem::path& path() const { return path_; }
    std::uint64_t size() const { return size_; }

    /// Appends all or nothing.
    void write(std::string_view bytes);
    void write(std::u16string_view text);
    /// Replaces bytes written before.
    void overwrite(std::uint64_t offset, std::string_view bytes);

    /// Takes back all behind the first `size` bytes.
    void cutTo(std::uint64_t size);

    /// Gives the file its name.
    void complete();

private:
    std::filesystem::path unfinishedPath() const;

    std::filesystem::path path_;
    int file_ = -1;
    std::uint64_t size_ = 0;
};

}  // namespace exporting
