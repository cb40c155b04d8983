#pragma once

#include "platform/base/files/FileSystem.h"

/// Tells whether another program of this user holds the name: the last error is then ERROR_ALREADY_EXISTS, else 0. The
/// name is free again when the first holder closes its handle or dies, however it dies. Null on failure.
HANDLE CreateMutex(void* security, BOOL initialOwner, LPCWSTR name);
