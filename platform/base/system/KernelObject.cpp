#include "platform/base/system/KernelObject.h"

#include <mutex>
#include <optional>

#include "platform/base/system/HandleTable.h"

namespace {

struct Objects {
    std::mutex mutex;
    HandleTable<std::shared_ptr<KernelObject>, HANDLE> table;
};

Objects& GetObjects() {
    static auto* const objects = new Objects;  // outlives every static object that still closes a handle
    return *objects;
}

}  // namespace

HANDLE AddKernelObject(std::shared_ptr<KernelObject> object) {
    Objects& objects = GetObjects();
    const std::lock_guard lock(objects.mutex);
    return objects.table.Add(std::move(object));
}

std::shared_ptr<KernelObject> FindKernelObject(HANDLE handle) {
    Objects& objects = GetObjects();
    const std::lock_guard lock(objects.mutex);
    const auto* found = objects.table.Find(handle);
    return found ? *found : nullptr;
}

BOOL CloseHandle(HANDLE handle) {
    Objects& objects = GetObjects();
    std::unique_lock lock(objects.mutex);
    const auto removed = objects.table.Remove(handle);
    lock.unlock();  // closing a file may take long
    if (!removed) {
        return Fail(ERROR_INVALID_HANDLE);
    }
    const std::shared_ptr<KernelObject>& object = *removed;
    return object.use_count() > 1 || object->Close() || FailFromHost();
}
