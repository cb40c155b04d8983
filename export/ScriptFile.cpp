#include "export/ScriptFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "export/ScriptTarget.h"

namespace exporting {

namespace {

[[noreturn]] void fail(const std::filesystem::path& path, int error) {
    const std::string name = path.filename().string();
    if (error == ENOSPC || error == EDQUOT) {
        throw TargetLost("The disk is full: " + name + " can't be completed.");
    }
    throw TargetLost(name + " can't be written: " + std::strerror(error) + ".");
}

}  // namespace

ScriptFile::ScriptFile(std::filesystem::path path) : path_(std::move(path)) {
    file_ = ::open(unfinishedPath().c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    if (file_ == -1) {
        fail(path_, errno);
    }
}

ScriptFile::~ScriptFile() {
    if (file_ != -1) {
        ::close(file_);
    }
}

std::filesystem::path ScriptFile::unfinishedPath() const {
    std::filesystem::path path = path_;
    path += ".unfinished";
    return path;
}

void ScriptFile::write(std::string_view bytes) {
    std::uint64_t at = size_;
    while (!bytes.empty()) {
        const ssize_t written = ::pwrite(file_, bytes.data(), bytes.size(), static_cast<off_t>(at));
        if (written == -1 && errno == EINTR) {
            continue;
        }
        if (written <= 0) {
            const int error = written == 0 ? ENOSPC : errno;
            // What was there before still fits, so nothing can go wrong that would matter more than the first error.
            [[maybe_unused]] const int cut = ::ftruncate(file_, static_cast<off_t>(size_));
            fail(path_, error);
        }
        at += static_cast<std::uint64_t>(written);
        bytes.remove_prefix(static_cast<std::size_t>(written));
    }
    size_ = at;
}

void ScriptFile::write(std::u16string_view text) {
    write(std::string_view(reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t)));
}

void ScriptFile::overwrite(std::uint64_t offset, std::string_view bytes) {
    if (::pwrite(file_, bytes.data(), bytes.size(), static_cast<off_t>(offset)) != static_cast<ssize_t>(bytes.size())) {
        fail(path_, errno);
    }
}

void ScriptFile::cutTo(std::uint64_t size) {
    if (::ftruncate(file_, static_cast<off_t>(size)) == -1) {
        fail(path_, errno);
    }
    size_ = size;
}

void ScriptFile::complete() {
    const int file = file_;
    file_ = -1;
    if (::close(file) == -1) {
        fail(path_, errno);
    }
    std::error_code error;
    std::filesystem::rename(unfinishedPath(), path_, error);
    if (error) {
        fail(path_, error.value());
    }
}

}  // namespace exporting
