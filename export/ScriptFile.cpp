/*
 * Writes a file under an unfinished name and renames it once all of it is on the disk. Bytes reach
 * the disk through `append`, apart from `overwrite`; long texts first wait in a small queue, so
 * that one system call can take several. `size_` counts what is on the disk and `waitingSize_`
 * what still waits, and `size()` is their sum. `markWhole` and `cutToWhole` let a caller take back
 * a part that failed halfway. After `complete` the descriptor is gone, and nothing more can be
 * written.
 */
#include "export/ScriptFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/uio.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <iterator>
#include <system_error>
#include <utility>

#include "export/ScriptTarget.h"

namespace exporting {

namespace {

[[noreturn]] void fail(const std::filesystem::path& path, int error) {
    const std::string name = path.filename().string();
    if (error == ENOSPC || error == EDQUOT) {
        throw TargetLost("The disk is full: " + name + " can't be completed.");
    }
    if (error == EFBIG) {
        throw FileTooLarge(name + " can't be completed: this disk takes no file of that size. Choose another disk.");
    }
    throw TargetLost(name + " can't be written: " + std::strerror(error) + ".");
}

}  // namespace

std::string_view bytesOf(std::u16string_view text) {
    return {reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t)};
}

ScriptFile::ScriptFile(std::filesystem::path path) : path_(std::move(path)) {
    constexpr mode_t readAndWrite = 0666;
    struct stat folder {};
    // A folder with 0750 gives 0640, from which the process's umask may take more. A folder that
    // can't be asked leaves the file to its owner alone.
    const mode_t rights = ::stat(path_.parent_path().c_str(), &folder) == 0 ? folder.st_mode & readAndWrite : 0600;
    // With O_EXCL a file of that unfinished name makes this fail, instead of being written over.
    file_ = ::open(unfinishedPath().c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, rights);
    if (file_ == -1) {
        fail(path_, errno);
    }
}

ScriptFile::~ScriptFile() {
    // `complete` sets this to -1 even where it fails, so only a file that was given up is removed
    // here.
    if (file_ != -1) {
        ::close(file_);
        std::error_code ignored;
        std::filesystem::remove(unfinishedPath(), ignored);
    }
}

std::filesystem::path ScriptFile::unfinishedPath() const {
    std::filesystem::path path = path_;
    path += ".unfinished";
    return path;
}

void ScriptFile::write(std::string_view bytes) {
    // The queue goes first, or these bytes would stand before texts that were handed over earlier.
    writeWaiting();
    append({&bytes, 1});
}

void ScriptFile::write(std::u16string_view text) {
    write(bytesOf(text));
}

void ScriptFile::writeSoon(std::u16string_view before, std::u16string& text) {
    if (waiting_ == queue_.size()) {
        writeWaiting();
    }
    Waiting& next = queue_[waiting_++];
    next.before = before;
    // The caller gets the slot's earlier string with its old characters still in it, not an empty
    // one.
    next.text.swap(text);
    waitingSize_ += bytesOf(next.before).size() + bytesOf(next.text).size();
}

void ScriptFile::writeWaiting() {
    std::vector<std::string_view> pieces;
    // The queue counts as empty before the write, so texts that fail aren't tried again by the
    // next call. The views point into the slots, which stay as they are until `append` returns.
    for (const Waiting& one : std::span(queue_).first(std::exchange(waiting_, 0))) {
        pieces.push_back(bytesOf(one.before));
        pieces.push_back(bytesOf(one.text));
    }
    waitingSize_ = 0;
    append(pieces);
}

// Moves `size_` on by whole pieces only. Of pieces with 10 and 20 bytes the system may take 15:
// `size_` grows by 10, and the next call starts at byte 5 of the second. If that one fails, the
// file is cut back to the first piece.
void ScriptFile::append(std::span<const std::string_view> pieces) {
    std::vector<iovec> left;
    for (const std::string_view piece : pieces) {
        left.push_back({const_cast<char*>(piece.data()), piece.size()});  // the system's own type knows no constants
    }
    std::uint64_t at = size_;
    for (auto next = left.begin(); next != left.end();) {
        const ssize_t written = ::pwritev(file_, &*next, static_cast<int>(left.end() - next), static_cast<off_t>(at));
        if (written == -1 && errno == EINTR) {
            continue;
        }
        if (written == -1 || (written == 0 && next->iov_len != 0)) {
            // A write that takes nothing sets no `errno`. It is an error only where the next piece
            // has bytes, as empty pieces are passed over below.
            const int error = written == 0 ? ENOSPC : errno;
            // What was there before still fits, so nothing can go wrong that would matter more than the first error.
            [[maybe_unused]] const int cut = ::ftruncate(file_, static_cast<off_t>(size_));
            fail(path_, error);
        }
        at += static_cast<std::uint64_t>(written);
        std::size_t rest = static_cast<std::size_t>(written);
        for (; next != left.end() && rest >= next->iov_len; ++next) {
            rest -= next->iov_len;
            // The length in `left` may have been shortened by an earlier round, so the size comes
            // from the piece itself.
            size_ += pieces[static_cast<std::size_t>(next - left.begin())].size();
        }
        if (next != left.end()) {
            next->iov_base = static_cast<char*>(next->iov_base) + rest;
            next->iov_len -= rest;
        }
    }
}

void ScriptFile::overwrite(std::uint64_t offset, std::string_view bytes) {
    if (::pwrite(file_, bytes.data(), bytes.size(), static_cast<off_t>(offset)) != static_cast<ssize_t>(bytes.size())) {
        fail(path_, errno);
    }
}

void ScriptFile::cutTo(std::uint64_t size) {
    waiting_ = 0;
    waitingSize_ = 0;
    if (::ftruncate(file_, static_cast<off_t>(size)) == -1) {
        fail(path_, errno);
    }
    size_ = size;
}

void ScriptFile::markWhole() {
    writeWaiting();
    wholeSize_ = size_;
}

void ScriptFile::cutToWhole() {
    // `size()` counts the queue too, so texts that only wait are dropped as well.
    if (size() != wholeSize_) {
        cutTo(wholeSize_);
    }
}

void ScriptFile::complete() {
    writeWaiting();
    std::error_code error;
    // The rename waits for `close`, which may be the first to report a write that failed late.
    if (::close(std::exchange(file_, -1)) == -1) {
        error = {errno, std::generic_category()};
    } else {
        std::filesystem::rename(unfinishedPath(), path_, error);
    }
    if (error) {
        std::error_code ignored;
        // The destructor won't do this any more, as the descriptor is already given up.
        std::filesystem::remove(unfinishedPath(), ignored);
        fail(path_, error.value());
    }
}

}  // namespace exporting
