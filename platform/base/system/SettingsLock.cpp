#include "platform/base/system/SettingsLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "platform/base/files/HostFile.h"
#include "platform/base/files/UserFolders.h"

std::shared_ptr<const void> LockSettings() {
    static std::weak_ptr<const HostFile> held;
    std::shared_ptr<const HostFile> lock = held.lock();
    const std::string folder = lock ? std::string() : GetUserConfigFolder();
    if (folder.empty()) {
        return lock;
    }
    constexpr int kMostTries = 2000;
    constexpr useconds_t kPause = 1000;
    // Single writes have a lock of their own, so a program that stops here holds up nobody for long.
    lock =
        std::make_shared<HostFile>(open((folder + "/settings.changing").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600));
    // Who has it may be asking a user something. After one save has waited in vain, others wait only as long as a save
    // takes, until it is free.
    static bool wasInVain = false;
    int tries = wasInVain ? kMostTries / 20 : kMostTries;
    while ((wasInVain = flock(lock->Get(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) && tries-- > 0) {
        usleep(kPause);
    }
    held = lock;
    return lock;
}
