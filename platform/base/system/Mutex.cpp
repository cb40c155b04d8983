#include "platform/base/system/Mutex.h"

#include <fcntl.h>
#include <sys/file.h>

#include <algorithm>
#include <cerrno>

#include "platform/base/files/HostFile.h"
#include "platform/base/files/UserFolders.h"
#include "platform/base/system/KernelObject.h"

namespace {

class NamedMutex : public KernelObject {
public:
    explicit NamedMutex(HostFile file) : file_(std::move(file)) {}

private:
    HostFile file_;  // the host drops its lock with the process
};

}  // namespace

HANDLE CreateMutex(void*, BOOL, LPCWSTR name) {
    const std::string folder = GetUserRuntimeFolder();
    if (folder.empty()) {
        Fail(ERROR_PATH_NOT_FOUND);
        return nullptr;
    }
    std::string fileName = ToHostPath(name);
    std::replace(fileName.begin(), fileName.end(), '/', '_');
    HostFile file(open((folder + '/' + fileName + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600));
    if (!file.IsOpen()) {
        FailFromHost();
        return nullptr;
    }
    const bool isFirst = flock(file.Get(), LOCK_EX | LOCK_NB) == 0;
    if (!isFirst && errno != EWOULDBLOCK) {
        FailFromHost();
        return nullptr;
    }
    const HANDLE handle = AddKernelObject(std::make_shared<NamedMutex>(std::move(file)));
    SetLastError(isFirst ? ERROR_SUCCESS : ERROR_ALREADY_EXISTS);
    return handle;
}
