#pragma once

#include <string>

/// The folder where the user's programs keep their settings, as the desktop's conventions have it, and the one for what
/// only lives while the user is logged in. Both are made if need be, open to nobody else; empty if that fails.
std::string GetUserConfigFolder();
std::string GetUserRuntimeFolder();
