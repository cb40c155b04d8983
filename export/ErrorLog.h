#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

namespace exporting {

/// Failures of long work, one line each, also in a text file that is made with the first line (UTF-8).
///
/// What people are shown comes from here: the file may lie where there is no room for it.
class ErrorLog {
public:
    explicit ErrorLog(std::filesystem::path path) : path_(std::move(path)) {}

    void add(std::u16string_view object, std::u16string_view message);
    /// A failure by which nothing is missing: what was done may be wrong.
    void doubt(std::u16string_view object, std::u16string_view message);
    /// Something that the user should know, though nothing is lost.
    void note(std::u16string_view object, std::u16string_view message);
    /// Notes once that the work was stopped before its end.
    void addStop();

    const std::filesystem::path& path() const { return path_; }
    std::uint64_t failures() const { return failures_; }
    bool isStopped() const { return isStopped_; }
    /// Nothing failed and nothing was stopped.
    bool isClean() const { return failures_ == 0 && !isStopped_; }
    /// The same where nothing but doubts counts as a failure.
    bool isWhole() const { return failures_ == doubts_ && !isStopped_; }
    /// All lines, each with its line end.
    const std::u16string& text() const { return text_; }

    static bool appendLine(const std::filesystem::path& path, std::u16string_view line);

private:
    void addLine(std::u16string_view line);

    std::filesystem::path path_;
    std::uint64_t failures_ = 0;
    std::uint64_t doubts_ = 0;
    bool isStopped_ = false;
    std::u16string text_;
};

}  // namespace exporting
