#include "engine/container/InputFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>

#include "engine/Errors.h"

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::uint64_t smallestSkip = 4096;  // what disks and the system read at once
/// A disk takes seconds over each sector that it has lost, and a server that is gone takes longer. Nobody can stop the
/// work meanwhile.
constexpr std::chrono::seconds longestTrial{10};

}  // namespace

InputFile::InputFile(const std::filesystem::path& path) {
    // Opening a named pipe would otherwise wait for somebody to write into it.
    handle_ = ::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK | O_NOCTTY);
    if (handle_ < 0) {
        const std::string name = path.string();
        throw Refused(errno == ENOENT ? "The file \"" + name + "\" does not exist."
                                      : "The file \"" + name + "\" can't be opened: check that you may read it.");
    }
    if (!measure()) {
        ::close(handle_);
        throw Refused("\"" + path.string() + "\" is not a file.");
    }
}

InputFile::InputFile(const InputFile& former) : handle_(::fcntl(former.handle_, F_DUPFD_CLOEXEC, 0)) {
    if (!measure()) {
        ::close(handle_);
        throw Refused("This file can't be read any more. Open it again.");
    }
}

InputFile::~InputFile() {
    ::close(handle_);
}

bool InputFile::measure() {
    struct stat status {};
    const bool isFile = ::fstat(handle_, &status) == 0 && (S_ISREG(status.st_mode) || S_ISBLK(status.st_mode));
    const off_t size = isFile ? ::lseek(handle_, 0, SEEK_END) : -1;  // a device tells its size in no other way
    size_ = size < 0 ? 0 : static_cast<std::uint64_t>(size);
    written_ = status.st_mtim;
    return size >= 0;
}

bool InputFile::isChanged() const {
    struct stat status {};
    // Some servers of files tell the time of the last change only when the writer is done.
    return ::fstat(handle_, &status) == 0 &&
           (status.st_mtim.tv_sec != written_.tv_sec || status.st_mtim.tv_nsec != written_.tv_nsec ||
            (S_ISREG(status.st_mode) && static_cast<std::uint64_t>(status.st_size) != size_));
}

std::size_t InputFile::read(std::uint64_t offset, char* buffer, std::size_t length) const {
    length = offset < size_ ? std::min<std::uint64_t>(length, size_ - offset) : 0;
    std::size_t done = 0;
    std::uint64_t skipped = smallestSkip;
    const Clock::time_point start = Clock::now();
    while (done < length) {
        const std::uint64_t at = offset + done;
        const ssize_t count = ::pread(handle_, buffer + done, length - done, static_cast<off_t>(at));
        if (count > 0) {
            done += static_cast<std::size_t>(count);
            skipped = smallestSkip;
            continue;
        }
        if (count < 0 && errno == EINTR) {
            continue;
        }
        isFailing_ = true;
        if (count == 0) {
            break;
        }
        // A disk may have lost one sector and still hold what follows.
        const std::uint64_t rest = length - done;
        const bool isWorthTrying = Clock::now() - start < longestTrial;
        const std::size_t gap = isWorthTrying ? std::min(rest, skipped - at % smallestSkip) : rest;
        std::memset(buffer + done, 0, gap);
        done += gap;
        skipped *= 2;
    }
    bytesRead_.fetch_add(done, std::memory_order_relaxed);
    return done;
}

std::string InputFile::read(std::uint64_t offset, std::uint64_t length) const {
    std::string bytes(static_cast<std::size_t>(length), '\0');
    bytes.resize(read(offset, bytes.data(), bytes.size()));
    return bytes;
}

}  // namespace engine
