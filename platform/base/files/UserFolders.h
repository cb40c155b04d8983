#pragma once

#include <string>

/// Where the user's own files lie; empty if the host knows none.
std::string GetUserHomeFolder();

/// The folder where the user's programs keep their settings, as the desktop's conventions have it, and the one for what
/// only lives while the user is logged in. Both are made if need be, open to nobody else; empty if that fails.
std::string GetUserConfigFolder();
std::string GetUserRuntimeFolder();

/// A folder for temporary files that nobody else can read, in the first of the host's usual places that has room; empty
/// if there is none.
std::string GetUserTempFolder();
