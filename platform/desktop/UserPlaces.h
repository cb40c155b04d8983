#pragma once

#include <string>
#include <vector>

namespace desktop {

/// The user's folders for the desktop, documents and downloads, called as the desktop's language has it. They need not
/// be there.
std::vector<std::string> UserPlaces();

}  // namespace desktop
