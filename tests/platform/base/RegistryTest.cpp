/*
 * Checks the settings store at three levels: the store over a file, the lock between programs, and
 * the registry calls on top. Several stores on one file stand for several programs, and Refresh
 * makes one of them see what another wrote. Other tests cut the file short or kill writing
 * processes, then read it through a new store to see what survived. The tests on TemporaryFolder
 * keep their files in a folder from Host().
 */
#include "platform/base/system/Registry.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/wait.h>

#include <chrono>
#include <csignal>
#include <fstream>
#include <thread>

#include "platform/base/files/HostFile.h"
#include "platform/base/files/UserFolders.h"
#include "platform/base/system/SettingsLock.h"
#include "platform/base/system/SettingsStore.h"
#include "tests/platform/base/TemporaryFolder.h"

namespace {

using Settings = TemporaryFolder;

// Stores the number as its bytes in memory order, which the test of dying programs reads back the
// same way.
SettingsValue Value(int number) {
    const auto* bytes = reinterpret_cast<const BYTE*>(&number);
    return {REG_DWORD, {bytes, bytes + sizeof number}};
}

}  // namespace

TEST_F(Settings, AreSharedAndSurviveTheProgram) {
    const std::string file = (Host() / "settings").string();
    SettingsStore first(file);
    SettingsStore second(file);
    EXPECT_EQ(first.SetValue(u"Software\\App\\Bars", u"Width", Value(5)), ERROR_SUCCESS);
    // Key names ignore case, so this lands beside Width, and the key holds two values after the
    // refresh. The spelling of the first creation is kept: the listing gives "Software", not
    // "software".
    EXPECT_EQ(second.SetValue(u"software\\app\\BARS", u"Height", Value(6)), ERROR_SUCCESS);
    first.Refresh();
    EXPECT_EQ(first.FindKey(u"Software\\App\\Bars")->size(), 2u);
    EXPECT_EQ(first.GetSubkeys(u"SOFTWARE"), std::vector<CString>{u"App"});
    EXPECT_EQ(first.GetSubkeys(u""), std::vector<CString>{u"Software"});
    EXPECT_EQ(second.DeleteKey(u"Software\\App"), ERROR_SUCCESS);
    // No Refresh comes before the next lookup, so writing a value must itself take in the deletion
    // made through the other store.
    EXPECT_EQ(first.SetValue(u"Software", u"", Value(1)), ERROR_SUCCESS);
    EXPECT_EQ(first.FindKey(u"Software\\App\\Bars"), nullptr);
    EXPECT_EQ(std::filesystem::status(file).permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

/// As while it asks its user something.
TEST(SettingsLock, AProgramThatKeepsItHoldsUpOthersOnce) {
    using Clock = std::chrono::steady_clock;
    // Times only how long getting the lock takes; the returned lock is not kept.
    const auto timeOfASave = [] {
        const Clock::time_point start = Clock::now();
        LockSettings();
        return Clock::now() - start;
    };
    timeOfASave();  // makes the file
    // Opened without O_CREAT, so the call above must have made the file. A flock belongs to the
    // open file description, so this one conflicts with LockSettings even within the same process.
    const HostFile other(open((GetUserConfigFolder() + "/settings.changing").c_str(), O_RDWR | O_CLOEXEC));
    ASSERT_EQ(flock(other.Get(), LOCK_EX | LOCK_NB), 0);
    // The first call waits for the holder and then goes on without it. The next two must take less
    // than a quarter of that time, so the full wait is not repeated.
    const auto first = timeOfASave();
    EXPECT_LT(timeOfASave(), first / 4);
    EXPECT_LT(timeOfASave(), first / 4);
    flock(other.Get(), LOCK_UN);
    // Must stay in a variable: the lock has to be held while the next line tries to take it and
    // fails.
    const auto mine = LockSettings();
    EXPECT_NE(flock(other.Get(), LOCK_EX | LOCK_NB), 0) << "it is used again once it is free";
}

TEST_F(Settings, AnUnfinishedChangeDoesNotCountAndHarmsNothing) {
    const std::string file = (Host() / "settings").string();
    SettingsStore(file).SetValue(u"Key", u"a", Value(1));
    const auto whole = std::filesystem::file_size(file);
    SettingsStore(file).SetValue(u"Key", u"b", Value(2));
    const auto size = std::filesystem::file_size(file);
    // Tries each length from the end of the first change to one byte short of the second, so the
    // second change is never complete and only "a" may show.
    for (auto cut = whole; cut < size; ++cut) {
        const std::filesystem::path copy = Host() / "copy";
        std::filesystem::copy_file(file, copy, std::filesystem::copy_options::overwrite_existing);
        std::filesystem::resize_file(copy, cut);
        SettingsStore store(copy.string());
        store.Refresh();
        ASSERT_EQ(store.FindKey(u"Key")->size(), 1u);
        // The new change must not run into the torn bytes before it. A fresh store then has to
        // find "a" and "c" in the file.
        EXPECT_EQ(store.SetValue(u"Key", u"c", Value(3)), ERROR_SUCCESS);
        SettingsStore again(copy.string());
        again.Refresh();
        EXPECT_EQ(again.FindKey(u"Key")->size(), 2u);
        EXPECT_EQ(again.FindKey(u"Key")->at(u"c").data, Value(3).data);
    }
}

TEST_F(Settings, ProgramsThatWriteAndDieAtOnceLoseNothing) {
    constexpr int kPrograms = 4;
    constexpr int kMostChanges = 20'000;
    const std::string file = (Host() / "settings").string();
    int done[2];
    ASSERT_EQ(pipe(done), 0);
    pid_t programs[kPrograms];
    for (int program = 0; program < kPrograms; ++program) {
        programs[program] = fork();
        if (programs[program] == 0) {
            SettingsStore store(file);
            CString name;
            name.Format(u"%d", program);
            for (int i = 1; i <= kMostChanges; ++i) {
                // Many changes of few values: the log is written anew again and again meanwhile.
                if (store.SetValue(u"Shared", name, Value(i)) != ERROR_SUCCESS) {
                    _exit(1);
                }
                const int report[] = {program, i};
                // Eight bytes are well below PIPE_BUF, so reports of different programs never mix.
                // The report follows the successful SetValue, so a reported number is one the
                // store has accepted.
                [[maybe_unused]] const ssize_t told = write(done[1], report, sizeof report);
            }
            // Leaves without returning into the test runner, whose remaining work belongs to the
            // parent alone.
            _exit(0);
        }
    }
    // The parent must give up its own writing end, or read would never see the end of the pipe
    // once the programs are gone.
    close(done[1]);
    int last[kPrograms] = {};
    int report[2];
    for (int reports = 1; read(done[0], report, sizeof report) == sizeof report; ++reports) {
        last[report[0]] = report[1];
        // Kills one program after each 3000 reports: report 3000 ends program 0, report 6000
        // program 1, up to report 12000 for program 3.
        if (reports % 3000 == 0 && reports / 3000 <= kPrograms) {
            kill(programs[reports / 3000 - 1], SIGKILL);
        }
    }
    close(done[0]);
    for (const pid_t program : programs) {
        waitpid(program, nullptr, 0);
    }
    // A store that took no part in the writing, so it knows only what reached the file.
    SettingsStore store(file);
    store.Refresh();
    for (int program = 0; program < kPrograms; ++program) {
        CString name;
        name.Format(u"%d", program);
        const SettingsValue& value = store.FindKey(u"Shared")->at(name);
        const int number = *reinterpret_cast<const int*>(value.data.data());
        EXPECT_GE(number, last[program]);
        EXPECT_LE(number, last[program] + 1) << "one change may have been written and not yet reported";
    }
    // Four short values are all that is left, so the bound holds only if outdated changes are
    // dropped from the file.
    EXPECT_LT(std::filesystem::file_size(file), 200'000u);
}

TEST_F(Settings, AnswerThroughThePlatformsCalls) {
    // Copied into a string because setenv may invalidate what getenv returned; the last line needs
    // it to restore the variable.
    const std::string usual = getenv("XDG_CONFIG_HOME");
    setenv("XDG_CONFIG_HOME", Host().c_str(), 1);
    HKEY key = nullptr;
    DWORD disposition = 0;
    EXPECT_EQ(RegOpenKeyEx(HKEY_CURRENT_USER, u"Software\\Test", 0, KEY_READ, &key), LONG{ERROR_FILE_NOT_FOUND});
    // Shows that the failed opening above did not create the parent key along the way.
    EXPECT_EQ(RegOpenKeyEx(HKEY_CURRENT_USER, u"Software", 0, KEY_READ, &key), LONG{ERROR_FILE_NOT_FOUND});
    EXPECT_EQ(RegCreateKeyEx(HKEY_CURRENT_USER, u"Software\\Test\\", 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &key,
                             &disposition),
              0);
    EXPECT_EQ(disposition, REG_CREATED_NEW_KEY);
    // Ends in half a surrogate pair, which must come back unchanged.
    const CString text(u"té\xD800");
    // Registry sizes are in bytes and include the closing zero: (3 + 1) * 2 = 8.
    const auto bytes = static_cast<DWORD>((text.GetLength() + 1) * sizeof(WCHAR));
    EXPECT_EQ(RegSetValueEx(key, u"Name", 0, REG_SZ, reinterpret_cast<const BYTE*>(text.GetString()), bytes), 0);
    // A null name means the key's default value, here with no data. It takes index 0 in the
    // enumeration below, which puts "Name" at index 1.
    EXPECT_EQ(RegSetValueEx(key, nullptr, 0, REG_BINARY, nullptr, 0), 0);

    WCHAR buffer[16];
    auto* target = reinterpret_cast<BYTE*>(buffer);
    DWORD type = 0;
    DWORD size = 0;
    EXPECT_EQ(RegQueryValueEx(key, u"NAME", nullptr, &type, nullptr, &size), 0);
    EXPECT_TRUE(size == bytes && type == REG_SZ);
    // Too small for the 8 bytes. The failing call writes the needed size back, and the next one
    // succeeds with it.
    size = 2;
    EXPECT_EQ(RegQueryValueEx(key, u"Name", nullptr, nullptr, target, &size), LONG{ERROR_MORE_DATA});
    EXPECT_EQ(size, bytes);
    EXPECT_EQ(RegQueryValueEx(key, u"Name", nullptr, nullptr, target, &size), 0);
    EXPECT_EQ(CString(buffer), text);
    DWORD length = 16;
    EXPECT_EQ(RegEnumValue(key, 1, buffer, &length, nullptr, &type, nullptr, nullptr), 0);
    EXPECT_EQ(CString(buffer), u"Name");
    EXPECT_EQ(RegEnumValue(key, 2, buffer, &length, nullptr, &type, nullptr, nullptr), LONG{ERROR_NO_MORE_ITEMS});

    HKEY reading = nullptr;
    EXPECT_EQ(RegOpenKeyEx(HKEY_CURRENT_USER, u"Software", 0, KEY_READ, &reading), 0);
    EXPECT_EQ(RegSetValueEx(reading, u"x", 0, REG_DWORD, target, 4), LONG{ERROR_ACCESS_DENIED});
    length = 16;
    EXPECT_EQ(RegEnumKeyEx(reading, 0, buffer, &length, nullptr, nullptr, nullptr, nullptr), 0);
    EXPECT_EQ(CString(buffer), u"Test");
    // Refused because the key still has the subkey Test.
    EXPECT_EQ(RegDeleteKey(HKEY_CURRENT_USER, u"Software"), LONG{ERROR_ACCESS_DENIED});
    EXPECT_EQ(RegDeleteValue(key, u"name"), 0);
    EXPECT_EQ(RegDeleteValue(key, u"name"), LONG{ERROR_FILE_NOT_FOUND});
    EXPECT_EQ(RegDeleteKey(HKEY_CURRENT_USER, u"Software\\Test"), 0);
    // The handle is still open, but its key has been deleted, so reading reports a missing key and
    // not a bad handle.
    EXPECT_EQ(RegQueryValueEx(key, nullptr, nullptr, &type, nullptr, &size), LONG{ERROR_FILE_NOT_FOUND});
    EXPECT_EQ(RegCloseKey(key), 0);
    EXPECT_EQ(RegCloseKey(key), LONG{ERROR_INVALID_HANDLE});
    RegCloseKey(reading);
    EXPECT_EQ(RegCreateKeyEx(HKEY_LOCAL_MACHINE, u"Software", 0, nullptr, 0, KEY_READ, nullptr, &key, nullptr),
              LONG{ERROR_ACCESS_DENIED});
    setenv("XDG_CONFIG_HOME", usual.c_str(), 1);
}
