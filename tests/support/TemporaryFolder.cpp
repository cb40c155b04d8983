/*
 * Makes a folder with a random name under the system's temporary path and deletes it with all its
 * contents.
 */
#include "tests/support/TemporaryFolder.h"

#include <unistd.h>

#include <random>
#include <string>

namespace support {

TemporaryFolder::TemporaryFolder() {
    std::random_device random;
    path_ = std::filesystem::temp_directory_path() /
            ("backup-test-" + std::to_string(::getpid()) + "-" + std::to_string(random()));
    std::filesystem::create_directories(path_);
}

TemporaryFolder::~TemporaryFolder() {
    // Errors are dropped, since a destructor must not throw.
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
}

}  // namespace support
