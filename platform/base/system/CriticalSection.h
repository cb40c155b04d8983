#pragma once

#include <mutex>

#include "platform/base/Types.h"

/// Lets one thread in at a time; that thread may enter again. Also fits std::lock_guard.
class CCriticalSection {
public:
    BOOL Lock() {
        lock();
        return TRUE;
    }
    BOOL Unlock() {
        unlock();
        return TRUE;
    }
    void lock() { mutex_.lock(); }
    void unlock() { mutex_.unlock(); }

private:
    std::recursive_mutex mutex_;
};
