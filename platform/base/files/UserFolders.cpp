/*
 * Finds the user's folders from the environment, with other places to fall back on, and makes the
 * program's own folder in those for settings, runtime and temporary files. An empty string means
 * "none" throughout, and the helpers pass it on, so candidates can be chained. The result of mkdir
 * is ignored, because the folder often exists already; a look at what lies there afterwards
 * decides.
 */
#include "platform/base/files/UserFolders.h"

#include <pwd.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <cstdlib>
#include <map>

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

/// Whether there is room for anything at all.
bool HasRoom(const std::string& folder) {
    struct statvfs system;
    // A file system may report no totals; a total of 0 therefore counts as "no limit" and not as
    // full.
    return statvfs(folder.c_str(), &system) == 0 && (system.f_flag & ST_RDONLY) == 0 &&
           (system.f_blocks == 0 || system.f_bavail > 0) && (system.f_files == 0 || system.f_favail > 0);
}

std::string MakeTempFolder(const std::string& parent) {
    if (parent.empty() || !HasRoom(parent)) {
        return "";
    }
    const std::string start = parent + kProgramFolder + '-';
    const std::string usual = start + std::to_string(geteuid());
    mkdir(usual.c_str(), kOnlyUser);
    // Anybody can have made something of that name before, also a link to elsewhere.
    struct stat status;
    // lstat does not follow a link, so a link fails S_ISDIR. The folder must also belong to this
    // user and give no rights to group or others.
    if (lstat(usual.c_str(), &status) == 0 && S_ISDIR(status.st_mode) && status.st_uid == geteuid() &&
        (status.st_mode & (S_IRWXG | S_IRWXO)) == 0) {
        return usual;
    }
    // If the usual name cannot be used, a random one is made and kept for each parent, so that
    // later calls in this process get the same folder. A failure is stored as empty and tried
    // again.
    static std::map<std::string, std::string> made;
    std::string& own = made[parent];
    if (own.empty()) {
        std::string name = start + "XXXXXX";
        own = mkdtemp(name.data()) ? name : "";
    }
    return own;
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
    // With neither the variable nor a home the parent stays empty; otherwise it would become
    // "/.config" at the root.
    return MakePrivateFolder(!configured.empty() || home.empty() ? configured : home + "/.config");
}

std::string GetUserRuntimeFolder() {
    const std::string folder = MakePrivateFolder(FolderFromEnvironment("XDG_RUNTIME_DIR"));
    return folder.empty() ? GetUserConfigFolder() : folder;
}

std::string GetUserTempFolder() {
    // The usual one may be full or read-only just when it matters.
    for (const std::string& parent : {FolderFromEnvironment("TMPDIR"), std::string("/tmp"), std::string("/var/tmp"),
                                      FolderFromEnvironment("XDG_RUNTIME_DIR")}) {
        if (const std::string folder = MakeTempFolder(parent); !folder.empty()) {
            return folder;
        }
    }
    return "";
}
