#include "platform/base/files/FileRewrite.h"

#include <fcntl.h>
#include <linux/limits.h>
#include <sys/sendfile.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <random>
#include <utility>

#include "platform/base/files/Path.h"
#include "platform/base/files/UserFolders.h"

namespace {

constexpr mode_t kAllRights = 07777;
constexpr mode_t kMayWrite = S_IWUSR | S_IWGRP | S_IWOTH;
constexpr mode_t kOnlyUser = S_IRUSR | S_IWUSR;
constexpr mode_t kAsUsual = 0666;  // less what the user's mask takes away

/// Lists of who else may use the file, and whatever programs have noted about it.
bool CopyAttributes(const char* from, int to) {
    std::string names(XATTR_LIST_MAX, '\0');
    const ssize_t size = listxattr(from, names.data(), names.size());
    if (size < 0) {
        return errno == ENOTSUP;
    }
    names.resize(static_cast<std::size_t>(size));
    std::string value(XATTR_SIZE_MAX, '\0');
    for (std::size_t start = 0; start < names.size(); start = names.find('\0', start) + 1) {
        const char* const name = names.data() + start;
        const ssize_t length = getxattr(from, name, value.data(), value.size());
        if (length < 0 || fsetxattr(to, name, value.data(), static_cast<std::size_t>(length), 0) != 0) {
            return false;
        }
    }
    return true;
}

/// Whether the draft could be given all that the old file has beside its content.
bool MakeAlike(const char* oldPath, const struct stat& old, int draft) {
    // A folder can give new files a list of further users, who would get the group's rights.
    const bool isPlain = fremovexattr(draft, "system.posix_acl_access") == 0 || errno == ENOTSUP || errno == ENODATA;
    struct stat made {};
    if (!isPlain || old.st_nlink != 1 || fstat(draft, &made) != 0) {
        return false;
    }
    // What is right already is left alone: network folders often can't be told of owners and rights.
    const bool isOwnersOwn = made.st_uid == old.st_uid && made.st_gid == old.st_gid;
    const bool hasRights = ((made.st_mode ^ old.st_mode) & kAllRights) == 0;
    return (isOwnersOwn || fchown(draft, old.st_uid, old.st_gid) == 0) &&
           ((isOwnersOwn && hasRights) || fchmod(draft, old.st_mode & kAllRights) == 0) &&
           CopyAttributes(oldPath, draft);
}

}  // namespace

std::string FollowLinks(const std::string& path) {
    constexpr int kMostLinks = 40;  // as the host has it
    std::filesystem::path end = path;
    std::error_code error;
    for (int link = 0; link < kMostLinks; ++link) {
        const std::filesystem::path target = std::filesystem::read_symlink(end, error);
        if (error) {
            break;
        }
        end = end.parent_path() / target;
    }
    return end.string();
}

int FileRewrite::Begin(const std::string& path) {
    Drop();
    rescuePath_.clear();
    struct stat old {};
    isNew_ = stat(path.c_str(), &old) != 0;
    if (isNew_ && errno != ENOENT) {
        return errno;
    }
    if (!isNew_ && S_ISDIR(old.st_mode)) {
        return EISDIR;
    }
    if (!isNew_ && !S_ISREG(old.st_mode)) {
        draftPath_ = path;
        return 0;
    }
    path_ = FollowLinks(path);
    if (!isNew_ && ((old.st_mode & kMayWrite) == 0 || access(path_.c_str(), W_OK) != 0)) {
        return (old.st_mode & kMayWrite) == 0 ? EACCES : errno;
    }
    const std::string folder = std::filesystem::path(path_).parent_path().string();
    if (MakeDraftIn(folder.empty() ? "." : folder, isNew_ ? kAsUsual : kOnlyUser)) {
        canReplace_ = isNew_ || MakeAlike(path_.c_str(), old, draft_.Get());
        return 0;
    }
    // Who may write the file need not be allowed to make others beside it.
    const int error = errno;
    const std::string other = isNew_ ? std::string() : GetUserTempFolder();
    return !other.empty() && MakeDraftIn(other, kOnlyUser) ? 0 : error;
}

bool FileRewrite::MakeDraftIn(const std::string& folder, unsigned rights) {
    const std::string path = folder + "/unfinished-" + std::to_string(std::random_device()());
    draft_ = HostFile(open(path.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, rights));
    if (draft_.IsOpen()) {
        draftPath_ = path;
    }
    return draft_.IsOpen();
}

int FileRewrite::Finish() {
    if (!draft_.IsOpen()) {
        draftPath_.clear();
        return 0;
    }
    // Or a sudden loss of power might leave the new name with nothing behind it.
    int error = fsync(draft_.Get()) == 0 ? 0 : errno;
    if (error == 0 && canReplace_ && std::rename(draftPath_.c_str(), path_.c_str()) == 0) {
        draftPath_.clear();
    } else if (error == 0) {
        error = isNew_ ? errno : CopyDraft();
    }
    Drop();
    return error;
}

int FileRewrite::CopyDraft() {
    struct stat draft {};
    struct stat old {};
    const HostFile file(open(path_.c_str(), O_WRONLY | O_CLOEXEC));
    if (!file.IsOpen() || fstat(file.Get(), &old) != 0 || fstat(draft_.Get(), &draft) != 0) {
        return errno;
    }
    // The room is taken first, so that a full disk is noticed while nothing is lost.
    if (draft.st_size > old.st_size) {
        if (const int error = posix_fallocate(file.Get(), old.st_size, draft.st_size - old.st_size)) {
            [[maybe_unused]] const int cut = ftruncate(file.Get(), old.st_size);
            return error;
        }
    }
    // From here on the draft is the only whole copy, and stays if the rest fails.
    rescuePath_ = std::exchange(draftPath_, {});
    for (off_t done = 0; done < draft.st_size;) {
        const ssize_t count = sendfile(file.Get(), draft_.Get(), &done, static_cast<std::size_t>(draft.st_size - done));
        if (count <= 0) {
            return count < 0 ? errno : EIO;
        }
    }
    if (ftruncate(file.Get(), draft.st_size) != 0 || fsync(file.Get()) != 0) {
        return errno;
    }
    draftPath_ = std::exchange(rescuePath_, {});
    return 0;
}

CString FileRewrite::DescribeRescue() const {
    return rescuePath_.empty()
               ? CString()
               : u"The file is damaged now. All that was to be saved is in\r\n" + FromHostPath(rescuePath_);
}

void FileRewrite::Drop() {
    if (draft_.IsOpen() && !draftPath_.empty()) {
        unlink(draftPath_.c_str());
    }
    draft_ = HostFile();
    draftPath_.clear();
    canReplace_ = false;
}
