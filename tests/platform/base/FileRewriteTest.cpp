#include "platform/base/files/FileRewrite.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "platform/base/files/Path.h"
#include "tests/platform/base/TemporaryFolder.h"

namespace {

namespace fs = std::filesystem;

class Rewriting : public TemporaryFolder {
protected:
    static std::string Read(const fs::path& path) {
        std::ifstream file(path);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    static void Write(const fs::path& path, std::string_view text) { std::ofstream(path) << text; }
    static int Rewrite(const fs::path& path, std::string_view text) {
        FileRewrite rewrite;
        if (const int error = rewrite.Begin(path.string())) {
            return error;
        }
        Write(rewrite.DraftPath(), text);
        return rewrite.Finish();
    }
    static unsigned RightsOf(const fs::path& path) {
        struct stat status {};
        stat(path.c_str(), &status);
        return status.st_mode & 07777;
    }
    auto CountFiles() const { return std::distance(fs::directory_iterator(Host()), {}); }
};

TEST_F(Rewriting, ChangesNothingButTheContent) {
    const fs::path file = Host() / "file";
    Write(file, "old");
    for (const unsigned rights : {0600, 0640, 0666, 0755}) {
        chmod(file.c_str(), rights);
        EXPECT_EQ(Rewrite(file, "new"), 0);
        EXPECT_EQ(RightsOf(file), rights);
    }
    const bool takesNotes = setxattr(file.c_str(), "user.note", "kept", 4, 0) == 0;
    const fs::path link = Host() / "link";
    fs::create_symlink("file", link);
    EXPECT_EQ(Rewrite(link, "through a link"), 0);
    EXPECT_TRUE(fs::is_symlink(link));
    EXPECT_EQ(Read(file), "through a link");
    char note[4] = {};
    EXPECT_EQ(getxattr(file.c_str(), "user.note", note, sizeof note), takesNotes ? 4 : -1);

    const fs::path otherName = Host() / "other name";
    fs::create_hard_link(file, otherName);
    for (const std::string& text : {std::string("longer than it has been before"), std::string("short")}) {
        EXPECT_EQ(Rewrite(file, text), 0);
        EXPECT_EQ(Read(otherName), text);
    }

    fs::create_symlink("not there yet", Host() / "first link");
    EXPECT_EQ(Rewrite(Host() / "first link", "made"), 0);
    EXPECT_EQ(Read(Host() / "not there yet"), "made");
    EXPECT_EQ(Rewrite("/dev/null", "gone"), 0);
    EXPECT_FALSE(fs::is_regular_file("/dev/null"));
    EXPECT_EQ(CountFiles(), 5) << "no draft is left";
}

TEST_F(Rewriting, LeavesTheOldFileUnlessItIsFinished) {
    const fs::path file = Host() / "file";
    Write(file, "old");
    {
        FileRewrite rewrite;
        ASSERT_EQ(rewrite.Begin(file.string()), 0);
        Write(rewrite.DraftPath(), "half of");
    }
    chmod(file.c_str(), 0444);
    EXPECT_EQ(Rewrite(file, "new"), EACCES) << "also where the host would let the administrator";
    EXPECT_EQ(Rewrite(Host(), "new"), EISDIR);
    EXPECT_EQ(Rewrite(Host() / "no folder/file", "new"), ENOENT);
    EXPECT_EQ(Read(file), "old");
    EXPECT_EQ(CountFiles(), 1) << "no draft is left";
}

TEST_F(Rewriting, TellsWhereTheNewContentIsWhenTheOldFileIsDamaged) {
    const fs::path file = Host() / "file";
    Write(file, std::string(100, 'o'));
    fs::create_hard_link(file, Host() / "other name");  // so it is written in place
    const std::string text(80, 'n');
    FileRewrite rewrite;
    ASSERT_EQ(rewrite.Begin(file.string()), 0);
    const std::string draft = rewrite.DraftPath();
    Write(draft, text);

    rlimit former{};
    getrlimit(RLIMIT_FSIZE, &former);
    const auto formerHandler = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit half = {text.size() / 2, former.rlim_max};
    setrlimit(RLIMIT_FSIZE, &half);
    const int error = rewrite.Finish();
    setrlimit(RLIMIT_FSIZE, &former);
    std::signal(SIGXFSZ, formerHandler);

    EXPECT_EQ(error, EFBIG);
    EXPECT_NE(rewrite.DescribeRescue().Find(FromHostPath(draft)), -1);
    EXPECT_EQ(Read(draft), text);
    fs::remove(draft);
    ASSERT_EQ(rewrite.Begin(file.string()), 0);
    EXPECT_TRUE(rewrite.DescribeRescue().IsEmpty());
}

TEST_F(Rewriting, NeedsNoRightToMakeFilesBesideIt) {
    const fs::path file = Host() / "file";
    Write(file, "old");
    chmod(file.c_str(), 0666);
    chmod(Host().c_str(), 0555);
    const pid_t child = fork();
    if (child == 0) {
        constexpr uid_t kNobody = 65534;
        const bool isPlainUser = geteuid() != 0 || setuid(kNobody) == 0;
        _exit(isPlainUser && access(Host().c_str(), W_OK) != 0 ? Rewrite(file, "new") : -1);
    }
    int status = 0;
    waitpid(child, &status, 0);
    chmod(Host().c_str(), 0755);
    EXPECT_EQ(status, 0);
    EXPECT_EQ(Read(file), "new");
}

}  // namespace
