#include <gmock/gmock.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

// Tests run side by side and on people's own machines: each process has its own settings, which go with it.
int main(int argumentCount, char* arguments[]) {
    testing::InitGoogleMock(&argumentCount, arguments);
    std::string pattern = (std::filesystem::temp_directory_path() / "zedaduvo-test-XXXXXX").string();
    const std::filesystem::path folder = ::mkdtemp(pattern.data());
    ::setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
    ::setenv("XDG_RUNTIME_DIR", folder.c_str(), 0);
    ::setenv("QT_QPA_PLATFORM", "offscreen", 0);
    const int result = RUN_ALL_TESTS();
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
    return result;
}
