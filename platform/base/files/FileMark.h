#pragma once

#include <cstddef>
#include <string>

/// Tells whether a file still holds what it did when the mark was made, by the content itself: times and numbers of
/// files change with each saving, and network folders tell them too coarsely to notice a quick change.
class FileMark {
public:
    /// Of a file that isn't there.
    FileMark() = default;
    /// Takes a path of the host, also over links. What is no plain file, such as a pipe, is not read, and never
    /// changes.
    explicit FileMark(const std::string& path);

    bool IsThere() const { return size_ != kNone; }
    bool operator==(const FileMark&) const = default;

private:
    static constexpr std::size_t kNone = ~std::size_t{0};

    std::size_t size_ = kNone;
    std::size_t digest_ = 0;
};
