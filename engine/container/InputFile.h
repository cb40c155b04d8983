#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <ctime>
#include <filesystem>
#include <string>

namespace engine {

/// A file opened for reading only, read at any offset by any thread.
///
/// A file that was cut gives fewer bytes; nothing is mapped, so that a file cut while it is being read ends no process.
class InputFile {
public:
    /// Throws `Refused`, also for anything but a regular file or a block device.
    explicit InputFile(const std::filesystem::path& path);
    /// The same file as it is now, whatever it is called by now.
    explicit InputFile(const InputFile& former);
    ~InputFile();
    InputFile& operator=(const InputFile&) = delete;

    std::uint64_t size() const { return size_; }

    /// Answers how many bytes were there. What the disk can't read is zeros.
    std::size_t read(std::uint64_t offset, char* buffer, std::size_t length) const;
    std::string read(std::uint64_t offset, std::uint64_t length) const;

    /// Whether bytes could not be read that the file had when it was opened.
    bool isFailing() const { return isFailing_; }

    /// Whether somebody has written into it since it was opened.
    bool isChanged() const;

    std::uint64_t bytesRead() const { return bytesRead_.load(std::memory_order_relaxed); }

private:
    /// False for what can't be read at any offset.
    bool measure();

    int handle_ = -1;
    std::uint64_t size_ = 0;
    std::timespec written_{};
    mutable std::atomic<std::uint64_t> bytesRead_ = 0;
    mutable std::atomic<bool> isFailing_ = false;
};

}  // namespace engine
