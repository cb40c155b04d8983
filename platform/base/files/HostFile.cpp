/*
 * Closes a descriptor once: Release gives it up before close is called, since even a failed close
 * must not be repeated.
 */
#include "platform/base/files/HostFile.h"

#include <unistd.h>

#include <utility>

HostFile& HostFile::operator=(HostFile&& other) noexcept {
    std::swap(descriptor_, other.descriptor_);
    return *this;
}

HostFile::~HostFile() {
    Close();
}

bool HostFile::Close() {
    return !IsOpen() || close(Release()) == 0;
}

int HostFile::Release() {
    return std::exchange(descriptor_, -1);
}
