#include "platform/base/files/FileSystem.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <thread>

#include "platform/base/files/File.h"
#include "platform/base/files/TypedPath.h"
#include "platform/base/system/Mutex.h"
#include "platform/base/system/Process.h"
#include "tests/platform/base/TemporaryFolder.h"

namespace {

using Files = TemporaryFolder;

CString ReadAll(const CString& name) {
    CStdioFile file(name, CFile::modeRead);
    CString text, line;
    while (file.ReadString(line)) {
        text += line + u'|';
    }
    return text;
}

}  // namespace

TEST(Path, BackslashesBecomeSlashesOnTheWayOutOnly) {
    EXPECT_EQ(ToHostPath(u"a\\b/c\\"), "a/b/c/");
    EXPECT_EQ(FromHostPath("a/b"), u"a/b");
    for (const std::string_view name : {"plain", "b\xFC\x63her.bak", "with\\backslash", "\xED\xA0\x80", "日本語"}) {
        EXPECT_EQ(ToHostPath(FromHostPath(name).View()), name);
    }
}

TEST_F(Files, AreFoundByWhatOtherProgramsCopyForTheirPaths) {
    const std::string usualHome = getenv("HOME") ? getenv("HOME") : "";
    setenv("HOME", Host().c_str(), 1);
    const CString folder = FromHostPath(Host().string());
    const CString name = folder + u"/a 100%25 bücher.bak";
    const CString address = folder + u"/a%20100%2525%20b%C3%bccher.bak";
    for (const CString& typed : {name, u'"' + name + u'"', u" '" + name + u"'\n", u"file://" + address,
                                 u"\"file://" + address + u'"', CString(u"~/a 100%25 bücher.bak")}) {
        EXPECT_EQ(PathMeantBy(typed), name) << ToHostPath(typed.View());
    }
    for (const LPCTSTR typed : {u"", u"\"", u"file://server/share/a.bak", u"a%20b", u"~other/a"}) {
        EXPECT_EQ(PathMeantBy(typed), typed);
    }
    EXPECT_EQ(PathMeantBy(u"file:///a%"), u"/a%");
    EXPECT_EQ(PathMeantBy(u"file:///a%00b%zz"), u"/a%00b%zz");
    const CString odd = folder + u"/ends with a space ";
    std::ofstream{ToHostPath(odd.View())};
    EXPECT_EQ(PathMeantBy(odd), odd);
    setenv("HOME", usualHome.c_str(), 1);
}

TEST_F(Files, AreMadeReadMovedAndDeleted) {
    const CString name = Path(u"sub\\file.txt");
    EXPECT_EQ(CreateFile(name, GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS, 0, nullptr), INVALID_HANDLE_VALUE);
    EXPECT_EQ(GetLastError(), ERROR_PATH_NOT_FOUND);
    EXPECT_TRUE(CreateDirectory(Path(u"sub"), nullptr));
    EXPECT_FALSE(CreateDirectory(Path(u"sub"), nullptr));
    EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);

    const HANDLE file = CreateFile(name, GENERIC_READ | GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS, 0, nullptr);
    ASSERT_NE(file, INVALID_HANDLE_VALUE);
    EXPECT_EQ(GetLastError(), ERROR_SUCCESS);
    constexpr LONGLONG kFar = 5'000'000'000;
    LARGE_INTEGER size{};
    DWORD count = 0;
    EXPECT_TRUE(SetFilePointerEx(file, {kFar}, nullptr, FILE_BEGIN));
    EXPECT_TRUE(WriteFile(file, "end", 3, &count));
    EXPECT_TRUE(GetFileSizeEx(file, &size));
    EXPECT_EQ(size.QuadPart, kFar + 3);
    char buffer[8] = {};
    EXPECT_TRUE(SetFilePointerEx(file, {-3}, nullptr, FILE_END));
    EXPECT_TRUE(ReadFile(file, buffer, sizeof buffer, &count));
    EXPECT_EQ(std::string(buffer, count), "end");
    EXPECT_FALSE(SetFilePointerEx(file, {-1}, nullptr, FILE_BEGIN));
    EXPECT_EQ(GetLastError(), ERROR_NEGATIVE_SEEK);
    EXPECT_TRUE(CloseHandle(file));
    EXPECT_FALSE(CloseHandle(file));
    EXPECT_FALSE(ReadFile(file, buffer, 1, &count));
    EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);

    CloseHandle(CreateFile(name, GENERIC_WRITE, 0, nullptr, OPEN_ALWAYS, 0, nullptr));
    EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
    EXPECT_EQ(CreateFile(name, GENERIC_WRITE, 0, nullptr, CREATE_NEW, 0, nullptr), INVALID_HANDLE_VALUE);
    EXPECT_EQ(CreateFile(Path(u"sub"), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr), INVALID_HANDLE_VALUE);
    EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);

    EXPECT_TRUE(MoveFile(name, Path(u"moved")));
    EXPECT_FALSE(PathFileExists(name));
    EXPECT_FALSE(MoveFile(Path(u"moved"), Path(u"sub")));
    EXPECT_TRUE(DeleteFile(Path(u"moved")));
    EXPECT_FALSE(DeleteFile(Path(u"moved")));
    EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
    EXPECT_TRUE(RemoveDirectory(Path(u"sub\\")));
}

TEST_F(Files, AreFoundByPatternAndLinksAreNoFolders) {
    std::filesystem::create_directory(Host() / "folder");
    std::filesystem::create_directory_symlink("folder", Host() / "link");
    for (const char* name : {"b.txt", "a.txt", "noext", ".hidden", "b\xFC.txt"}) {
        std::ofstream(Host() / name) << "12345";
    }
    const auto find = [&](LPCWSTR pattern) {
        std::vector<CString> names;
        WIN32_FIND_DATA data;
        const HANDLE search = FindFirstFile(Path(pattern), &data);
        if (search != INVALID_HANDLE_VALUE) {
            do {
                names.push_back(data.cFileName);
                EXPECT_TRUE(PathFileExists(Path(data.cFileName)));
            } while (FindNextFile(search, &data));
            EXPECT_EQ(GetLastError(), ERROR_NO_MORE_FILES);
            EXPECT_TRUE(FindClose(search));
        }
        return names;
    };
    EXPECT_EQ(find(u"*.*").size(), 9u);
    EXPECT_EQ(find(u"*").at(0), u".");
    EXPECT_EQ(find(u"*.txt"), (std::vector<CString>{u"a.txt", u"b.txt", u"b\xDCFC.txt"}));
    EXPECT_EQ(find(u"?.t*t").size(), 2u);
    EXPECT_TRUE(find(u"*.doc").empty());
    EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);

    WIN32_FIND_DATA data;
    FindClose(FindFirstFile(Path(u"link"), &data));
    EXPECT_EQ(data.dwFileAttributes, FILE_ATTRIBUTE_REPARSE_POINT);
    EXPECT_TRUE(GetFileAttributes(Path(u"link")) & FILE_ATTRIBUTE_DIRECTORY);
    FindClose(FindFirstFile(Path(u".hidden"), &data));
    EXPECT_EQ(data.dwFileAttributes, FILE_ATTRIBUTE_HIDDEN);
    EXPECT_EQ(data.nFileSizeLow, 5u);
    SYSTEMTIME written;
    EXPECT_TRUE(FileTimeToSystemTime(&data.ftLastWriteTime, &written));
    EXPECT_GE(written.wYear, 2024);
}

TEST_F(Files, TemporaryOnesGoWithTheirHandle) {
    WCHAR name[MAX_PATH];
    EXPECT_NE(GetTempFileName(Path(u""), u"VADER", 0, name), 0u);
    EXPECT_TRUE(PathFileExists(name));
    EXPECT_EQ(ToHostPath(name).find(Host().string() + "/VAD"), 0u);
    const HANDLE file = CreateFile(name, GENERIC_READ | GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS,
                                   FILE_ATTRIBUTE_TEMPORARY | FILE_FLAG_DELETE_ON_CLOSE, nullptr);
    {
        CFile wrapper(file);
        wrapper.Write("abc", 3);
        wrapper.SeekToBegin();
        EXPECT_EQ(wrapper.GetLength(), 3u);
    }
    char buffer[3];
    DWORD count = 0;
    EXPECT_TRUE(ReadFile(file, buffer, 3, &count)) << "the wrapper leaves a foreign handle open";
    CloseHandle(file);
    EXPECT_FALSE(PathFileExists(name));
}

TEST_F(Files, AFullDiskIsToldApart) {
    if (!PathFileExists(u"/dev/full")) {
        GTEST_SKIP();
    }
    CFile file(u"\\dev\\full", CFile::modeWrite);
    try {
        file.Write("x", 1);
        FAIL();
    } catch (const CFileException& error) {
        EXPECT_EQ(error.m_cause, CFileException::diskFull);
        EXPECT_STREQ(error.what(), "\\dev\\full: The disk is full.");
    }
    CFileException error;
    EXPECT_FALSE(file.Open(Path(u"none"), CFile::modeRead, &error));
    EXPECT_EQ(error.m_cause, CFileException::fileNotFound);
    EXPECT_THROW(CFile(Path(u"none"), CFile::modeRead), CFileException);
}

TEST_F(Files, TextComesByLines) {
    std::ofstream(Host() / "text") << "one\r\n\ntwo é\nlast";
    EXPECT_EQ(ReadAll(Path(u"text")), u"one||two é|last|");
    std::ofstream(Host() / "text") << std::string(10'000, 'x') << "\nend\n";
    EXPECT_EQ(ReadAll(Path(u"text")), CString(u'x', 10'000) + u"|end|");
    std::ofstream(Host() / "text") << "";
    EXPECT_EQ(ReadAll(Path(u"text")), u"");
}

TEST_F(Files, PlacesFillTheirBuffersOrTellTheLength) {
    WCHAR buffer[MAX_PATH];
    const DWORD length = GetCurrentDirectory(MAX_PATH, buffer);
    EXPECT_EQ(GetCurrentDirectory(length, buffer), length + 1);
    EXPECT_EQ(CString(buffer).GetLength(), static_cast<int>(length));
    GetModuleFileName(nullptr, buffer, MAX_PATH);
    EXPECT_EQ(CString(buffer).Right(19), u"platform_base_tests");
    setenv("TMPDIR", Host().c_str(), 1);
    GetTempPath(MAX_PATH, buffer);
    EXPECT_EQ(CString(buffer).Right(1), u"/");
    const std::filesystem::path own = ToHostPath(CString(buffer).TrimRight(u'/').View());
    EXPECT_EQ(std::filesystem::status(own).permissions(), std::filesystem::perms::owner_all);
    std::filesystem::remove(own);
    std::filesystem::create_symlink("/", own);
    GetTempPath(MAX_PATH, buffer);
    const std::filesystem::path other = ToHostPath(CString(buffer).TrimRight(u'/').View());
    EXPECT_NE(other, own) << "somebody else's link must not be followed";
    EXPECT_EQ(std::filesystem::status(other).permissions(), std::filesystem::perms::owner_all);
    // Where nothing can be made, another place has to do.
    setenv("TMPDIR", "/proc", 1);
    EXPECT_GT(GetTempPath(MAX_PATH, buffer), 0u);
    EXPECT_TRUE(std::filesystem::is_directory(ToHostPath(buffer)));
    unsetenv("TMPDIR");
    EXPECT_EQ(GetDriveType(u"Q:\\"), DRIVE_NO_ROOT_DIR);
    EXPECT_NE(GetDriveType(u"\\"), DRIVE_CDROM);
    LPWSTR filePart = nullptr;
    EXPECT_NE(SearchPath(nullptr, u"sh", nullptr, MAX_PATH, buffer, &filePart), 0u);
    EXPECT_EQ(CString(filePart), u"sh");
    EXPECT_EQ(SearchPath(Path(u""), u"none", u".txt", MAX_PATH, buffer, nullptr), 0u);
}

TEST_F(Files, AMutexIsFreeWhenItsHolderDies) {
    setenv("XDG_RUNTIME_DIR", Host().c_str(), 1);
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t child = fork();
    if (child == 0) {
        const HANDLE held = CreateMutex(nullptr, FALSE, u"Test\\{1}");
        const char answer = held && GetLastError() == ERROR_SUCCESS ? 'y' : 'n';
        [[maybe_unused]] const ssize_t told = write(ready[1], &answer, 1);
        pause();
    }
    char answer = 0;
    ASSERT_EQ(read(ready[0], &answer, 1), 1);
    EXPECT_EQ(answer, 'y');
    const HANDLE second = CreateMutex(nullptr, FALSE, u"Test\\{1}");
    EXPECT_NE(second, nullptr);
    EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    CloseHandle(second);
    const HANDLE third = CreateMutex(nullptr, FALSE, u"Test\\{1}");
    EXPECT_EQ(GetLastError(), ERROR_SUCCESS);
    CloseHandle(CreateMutex(nullptr, FALSE, u"Test\\{1}"));
    EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
    CloseHandle(third);
    unsetenv("XDG_RUNTIME_DIR");
}

/// The desktop's opener may take its time, and whoever waits for it outlives this program.
TEST_F(Files, AMutexIsFreeThoughAStartedProgramIsStillWatched) {
    setenv("XDG_RUNTIME_DIR", Host().c_str(), 1);
    const HANDLE held = CreateMutex(nullptr, FALSE, u"Test of programs");
    std::thread starting([this] { StartProgram({"sh", "-c", "mkdir runs; exec sleep 2"}, Host(), 60'000); });
    while (!std::filesystem::exists(Host() / "runs")) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    CloseHandle(held);
    CloseHandle(CreateMutex(nullptr, FALSE, u"Test of programs"));
    EXPECT_EQ(GetLastError(), ERROR_SUCCESS);
    starting.join();
    unsetenv("XDG_RUNTIME_DIR");
}

TEST_F(Files, AMutexWithoutAFolderFailsAndIsHeldByNobody) {
    const std::string usual = getenv("XDG_CONFIG_HOME");
    const std::string file = (Host() / "file").string();
    std::ofstream{file};
    setenv("XDG_RUNTIME_DIR", file.c_str(), 1);
    setenv("XDG_CONFIG_HOME", file.c_str(), 1);
    EXPECT_EQ(CreateMutex(nullptr, FALSE, u"Test without a folder"), nullptr);
    EXPECT_EQ(GetLastError(), ERROR_PATH_NOT_FOUND);
    EXPECT_FALSE(std::filesystem::exists("/Test without a folder.lock"));
    setenv("XDG_CONFIG_HOME", usual.c_str(), 1);
    unsetenv("XDG_RUNTIME_DIR");
}
