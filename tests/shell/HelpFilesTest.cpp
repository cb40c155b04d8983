#include "shell/HelpFiles.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/base/files/Path.h"
#include "tests/support/TemporaryFolder.h"

TEST(HelpFilesTest, TheManualIsFoundWhereverTheProgramWasStarted) {
    const support::TemporaryFolder folder;
    const auto write = [](const std::filesystem::path& place) {
        std::filesystem::create_directories(place);
        std::ofstream(place / "Varnitek SQL Backup Zedaduvo.pdf") << "manual";
    };
    const auto isFound = [&] {
        const std::string found = ToHostPath(FindManual(FromHostPath((folder / "bin" / "zedaduvo").string())).View());
        return std::filesystem::exists(found);
    };
    std::filesystem::create_directories(folder / "bin");
    g_strAppFolder = FromHostPath((folder / "start/").string());
    EXPECT_FALSE(isFound());
    write(folder / "share/zedaduvo");
    EXPECT_TRUE(isFound());
    std::filesystem::remove_all(folder / "share");
    write(folder / "start");
    EXPECT_TRUE(isFound());
    g_strAppFolder.Empty();
}
