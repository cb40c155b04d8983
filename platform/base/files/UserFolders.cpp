#include "platform/base/files/UserFolders.h"

#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>

namespace {

constexpr const char* kProgramFolder = "/zedaduvo";
constexpr mode_t kOnlyUser = 0700;

/// A folder that the desktop names by an absolute path, as its conventions demand; else it is ignored.
std::string FolderFromEnvironment(const char* variable) {
    const char* value = std::getenv(variable);
    return value && value[0] == '/' ? value : "";
}

std::string MakePrivateFolder(const std::string& parent) {
    if (parent.empty()) {
        return "";
    }
    const std::string folder = parent + kProgramFolder;
    mkdir(parent.c_str(), kOnlyUser);
    mkdir(folder.c_str(), kOnlyUser);
    struct stat status;
    const bool isOwnFolder =
        stat(folder.c_str(), &status) == 0 && S_ISDIR(status.st_mode) && status.st_uid == geteuid();
    return isOwnFolder ? folder : "";
}

}  // namespace

std::string GetUserHomeFolder() {
    if (std::string home = FolderFromEnvironment("HOME"); !home.empty()) {
        return home;
    }
    const passwd* user = getpwuid(getuid());
    return user && user->pw_dir ? user->pw_dir : "";
}

std::string GetUserConfigFolder() {
    const std::string configured = FolderFromEnvironment("XDG_CONFIG_HOME");
    const std::string home = GetUserHomeFolder();
    return MakePrivateFolder(!configured.empty() || home.empty() ? configured : home + "/.config");
}

std::string GetUserRuntimeFolder() {
    const std::string folder = MakePrivateFolder(FolderFromEnvironment("XDG_RUNTIME_DIR"));
    return folder.empty() ? GetUserConfigFolder() : folder;
}

std::string GetUserTempFolder() {
    const std::string configured = FolderFromEnvironment("TMPDIR");
    const std::string start = (configured.empty() ? "/tmp" : configured) + kProgramFolder + '-';
    const std::string usual = start + std::to_string(geteuid());
    mkdir(usual.c_str(), kOnlyUser);
    // Anybody can have made something of that name before, also a link to elsewhere.
    struct stat status;
    if (lstat(usual.c_str(), &status) == 0 && S_ISDIR(status.st_mode) && status.st_uid == geteuid() &&
        (status.st_mode & (S_IRWXG | S_IRWXO)) == 0) {
        return usual;
    }
    static const std::string own = [&] {
        std::string name = start + "XXXXXX";
        return std::string(mkdtemp(name.data()) ? name : "");
    }();
    return own;
}
