#include "platform/base/files/FileMark.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <functional>
#include <string_view>
#include <vector>

#include "platform/base/files/HostFile.h"

namespace {

/// Fills the buffer but at the file's end, however small the host's portions are.
std::string_view ReadBlock(const HostFile& file, std::vector<char>& buffer) {
    std::size_t filled = 0;
    while (filled < buffer.size()) {
        const ssize_t count = read(file.Get(), buffer.data() + filled, buffer.size() - filled);
        if (count > 0) {
            filled += static_cast<std::size_t>(count);
        } else if (count == 0 || errno != EINTR) {
            break;
        }
    }
    return {buffer.data(), filled};
}

}  // namespace

FileMark::FileMark(const std::string& path) {
    struct stat found {};
    if (stat(path.c_str(), &found) != 0) {
        return;
    }
    size_ = 0;
    if (!S_ISREG(found.st_mode)) {
        return;
    }
    constexpr std::size_t kBlock = std::size_t{1} << 18;
    constexpr std::size_t kGolden = 0x9E3779B97F4A7C15;
    const HostFile file(open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
    std::vector<char> buffer(kBlock);
    for (std::string_view block = ReadBlock(file, buffer); !block.empty(); block = ReadBlock(file, buffer)) {
        size_ += block.size();
        digest_ = digest_ * kGolden + std::hash<std::string_view>()(block);
    }
}
