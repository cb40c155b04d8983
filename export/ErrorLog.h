#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

namespace exporting {

/// Failures of long work, one line each, in a text file that is made with the first line (UTF-8).
///
/// The count is kept beside the file: a log that could not be written must not look like success.
class ErrorLog {
public:
    explicit ErrorLog(std::filesystem::path path) : path_(std::move(path)) {}

    void add(std::u16string_view object, std::u16string_view message);
    /// Something that the user should know, though nothing is lost.
    void note(std::u16string_view object, std::u16string_view message);
    /// Notes once that the work was stopped before its end.
    void addStop();

    const std::filesystem::path& path() const { return path_; }
    std::uint64_t failures() const { return failures_; }
    bool isStopped() const { return isStopped_; }
    /// Nothing failed and nothing was stopped.
    bool isClean() const { return failures_ == 0 && !isStopped_; }
    /// What to show where the file can't be read: the last failure, or the last note when there was none.
    const std::u16string& lastLine() const { return lastLine_; }

    static bool appendLine(const std::filesystem::path& path, std::u16string_view line);
    /// All lines that are not empty, each with its line end. Empty when there is no log.
    static std::u16string read(const std::filesystem::path& path);

private:
    std::filesystem::path path_;
    std::uint64_t failures_ = 0;
    bool isStopped_ = false;
    std::u16string lastLine_;
};

}  // namespace exporting
