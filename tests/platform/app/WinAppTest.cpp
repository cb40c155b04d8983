/*
 * Runs small programs and checks what the application object does around them: settings and recent
 * files, exceptions from handlers and timers, start and end through AfxWinMain, and windows
 * removed while they are in use. Several tests override InitInstance in a local class; returning
 * FALSE there ends the run without a message loop. Errors are read from the messages that
 * TestProgram collects instead of showing them.
 */
#include "platform/app/core/WinApp.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <cstdio>
#include <cstdlib>
#include <functional>
#include <memory>
#include <stdexcept>
#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/Menu.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/Exception.h"
#include "platform/base/system/LastError.h"
#include "platform/base/time/Clock.h"
#include "platform/windows/queue/RunLater.h"
#include "tests/hands/User.h"
#include "tests/platform/app/TestProgram.h"

namespace {

TEST(CWinAppTest, SettingsComeBackAsTheyWereWritten) {
    TestProgram program;
    program.SetRegistryKey(u"Zedaduvo tests");
    const BYTE bytes[] = {1, 0, 255};
    EXPECT_TRUE(program.WriteProfileInt(u"Look", u"Style", -3));
    EXPECT_TRUE(program.WriteProfileString(u"Look", u"Name", u"Blue & äöü"));
    EXPECT_TRUE(program.WriteProfileBinary(u"Look", u"Place", bytes, sizeof bytes));

    // Numbers come back unsigned, so -3 needs the cast.
    EXPECT_EQ(static_cast<int>(program.GetProfileInt(u"Look", u"Style", 215)), -3);
    EXPECT_EQ(program.GetProfileInt(u"Look", u"Missing", 215), 215u);
    EXPECT_EQ(program.GetProfileInt(u"Look", u"Name", 7), 7u) << "a text is no number";
    EXPECT_EQ(program.GetProfileString(u"Look", u"Name"), u"Blue & äöü");
    BYTE* data = nullptr;
    UINT size = 0;
    ASSERT_TRUE(program.GetProfileBinary(u"Look", u"Place", &data, &size));
    // The array belongs to the caller and has to be freed with delete[].
    const std::unique_ptr<BYTE[]> owned(data);
    EXPECT_EQ(std::vector<BYTE>(data, data + size), std::vector<BYTE>(bytes, std::end(bytes)));

    // A null text deletes the entry, so the next read falls back to its default.
    EXPECT_TRUE(program.WriteProfileString(u"Look", u"Name", nullptr));
    EXPECT_EQ(program.GetProfileString(u"Look", u"Name", u"gone"), u"gone");
    EXPECT_FALSE(program.GetProfileBinary(u"Look", u"Name", &data, &size));
}

TEST(CWinAppTest, RecentFilesKeepTheirOrderAcrossRuns) {
    {
        TestProgram program;
        program.LoadStdProfileSettings(3);
        // With room for three, the list goes a; b a; c b a; a c b; d a c. The second "/a" moves to
        // the front instead of appearing twice, and "/b" drops out at the end.
        for (const LPCTSTR path : {u"/a", u"/b", u"/c", u"/a", u"/d"}) {
            program.AddToRecentFileList(path);
        }
        program.SaveStdProfileSettings();
    }
    TestProgram next;
    next.LoadStdProfileSettings(3);
    const CRecentFileList& files = *next.m_pRecentFileList;
    ASSERT_EQ(files.GetSize(), 3);
    EXPECT_EQ(files[0], u"/d");
    EXPECT_EQ(files[1], u"/a");
    EXPECT_EQ(files[2], u"/c");
}

/// Goes after everything that the library itself makes on first use, as what a program's application object holds does.
CMenu lastingMenu;

TEST(CWinAppTest, MenusMayLastUntilTheProgramEnds) {
    ASSERT_TRUE(lastingMenu.CreatePopupMenu());
    EXPECT_TRUE(lastingMenu.AppendMenu(MF_STRING, 1, u"Open"));
    // A crash at the end fails the test.
}

/// Throws whenever it is painted or sent a command.
class Broken : public CWnd {
public:
    int paints = 0;

protected:
    void OnPaint() {
        ++paints;
        throw std::runtime_error("no brush");
    }
    void OnFail() { throw std::runtime_error("no file"); }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Broken, CWnd)
ON_WM_PAINT()
ON_COMMAND(100, OnFail)
END_MESSAGE_MAP()

TEST(CWinAppTest, HandlersThatThrowAreToldAndNeverLoop) {
    TestProgram program;
    Broken window;
    ASSERT_TRUE(window.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 50, 50), nullptr, 0));
    for (int times = 0; times < 3; ++times) {
        window.Invalidate();
        // OnPaint throws before it validates anything. If the window stayed invalid, WM_PAINT
        // would come again without end and this loop would never finish.
        for (MSG message; ::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE);) {
            ::DispatchMessage(&message);
        }
    }
    EXPECT_EQ(window.paints, 3);
    ASSERT_EQ(program.messages.size(), 1u) << "the user hears of a damaged picture once";
    EXPECT_GE(program.messages[0].Find(u"no brush"), 0);

    window.SendMessage(WM_COMMAND, 100);
    window.SendMessage(WM_COMMAND, 100);
    // One message from painting and one for each of the two commands.
    EXPECT_EQ(program.messages.size(), 3u) << "but of each command that failed";
}

TEST(CWinAppTest, FileNamesFromTheCommandLineAreTakenAsTheyAre) {
    class Program : public TestProgram {
        BOOL InitInstance() override {
            CCommandLineInfo info;
            ParseCommandLine(info);
            file = info.m_strFileName;
            return FALSE;
        }

    public:
        CString file;
    } program;
    // The byte 0xE9 before a backslash is not valid UTF-8, and on the host a backslash is an
    // ordinary character of a name. Both must survive the way into a CString and back.
    std::string name = "caf\xE9\\1.bak";
    // The first entry stands where a program's own name would be; the file name is the second.
    char* const texts[] = {nullptr, name.data()};
    AfxWinMain(2, texts);
    EXPECT_EQ(ToHostPath(program.file.View()), name);
}

TEST(CWinAppTest, AProgramThatCantStartSaysWhy) {
    class Program : public TestProgram {
        BOOL InitInstance() override { throw std::runtime_error("no room"); }
    } program;
    // The exception must not leave AfxWinMain; it becomes a message and an exit code other than 0.
    EXPECT_NE(AfxWinMain(0, nullptr), 0);
    ASSERT_EQ(program.messages.size(), 1u);
    EXPECT_GE(program.messages[0].Find(u"no room"), 0);
}

TEST(CWinAppTest, AFileThatMayNotGrowEndsNoProgram) {
    class Program : public TestProgram {
        BOOL InitInstance() override {
            rlimit limit{};
            ::getrlimit(RLIMIT_FSIZE, &limit);
            // Only the soft limit drops to 0. The hard one stays, or the old limit could not be
            // set again for the tests that follow in this process.
            const rlimit none{0, limit.rlim_max};
            ::setrlimit(RLIMIT_FSIZE, &none);
            std::FILE* const file = std::tmpfile();
            std::fputc('x', file);
            // fputc merely fills the buffer; the write happens on closing, so that is where the
            // failure shows. Going over the limit also raises SIGXFSZ, which by default ends the
            // process.
            isWritten = std::fclose(file) == 0;
            ::setrlimit(RLIMIT_FSIZE, &limit);
            return FALSE;
        }

    public:
        // Starts as true, so the test also fails if InitInstance is not reached.
        bool isWritten = true;
    } program;
    AfxWinMain(0, nullptr);
    EXPECT_FALSE(program.isWritten);
}

TEST(CWinAppTest, TheKeyThatClosesAMessageAtTheStartIsNoExitCode) {
    class Program : public TestProgram {
        BOOL InitInstance() override {
            // ::MessageBox doesn't pass through DoMessageBox, so a real box opens and waits. The
            // script's timer runs inside the box's loop and queues the Return that closes it.
            const Script script({[] { user::QueueKeys({VK_RETURN}); }});
            ::MessageBox(nullptr, u"It is already running.", u"Test", MB_OK);
            return FALSE;
        }
    } program;
    // VK_RETURN is 13, and that value must not turn up as the result.
    EXPECT_EQ(AfxWinMain(0, nullptr), 0);
}

TEST(CWinAppTest, WhatIsThrownOutsideOfWindowsIsToldToo) {
    TestProgram program;
    ::SetTimer(nullptr, 0, 0, [](HWND, UINT, UINT_PTR timer, DWORD) {
        ::KillTimer(nullptr, timer);
        // The timer is killed first, or it would throw again on each tick.
        throw std::invalid_argument("no tick");
    });
    for (int times = 0; times < 2; ++times) {
        windows::RunLater([] { throw CFileException(ERROR_DISK_FULL); });
    }
    // Any loop, not only the program's own.
    const ULONGLONG end = ::GetTickCount64() + 1000;
    while (program.messages.size() < 3 && ::GetTickCount64() < end) {
        MSG message;
        ::GetMessage(&message, nullptr, 0, 0);
        ::DispatchMessage(&message);
    }
    // The two disk errors are at 0 and 1 and the timer's at 2, although the timer was set first:
    // WM_TIMER is handed out only when nothing else is waiting.
    ASSERT_EQ(program.messages.size(), 3u);
    EXPECT_GE(program.messages[1].Find(u"The disk is full."), 0) << "each time, since the user has asked for it";
    EXPECT_GE(program.messages[2].Find(u"no tick"), 0) << "timers come last";
}

/// Its owner removes it when it handles a message.
class Passing : public CWnd {
public:
    static void Use() {
        static std::unique_ptr<Passing> passing;
        passing = std::make_unique<Passing>();
        passing->CreateEx(0, nullptr, nullptr, WS_POPUP, CRect(), nullptr, 0);
        // Runs inside the window's own WindowProc, so the owner lets go of an object whose method
        // is still on the stack.
        passing->removal_ = [] { passing.reset(); };
        passing->SendMessage(WM_APP);
        EXPECT_EQ(passing, nullptr);
    }
    ~Passing() override { ++ended; }
    inline static int ended = 0;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_APP) {
            removal_();
        }
        // The call goes on into the base class after removal_, so the object's end has to be put
        // off beyond this point; the counter in the destructor shows when it really comes.
        return CWnd::WindowProc(message, wParam, lParam);
    }

private:
    std::function<void()> removal_;
};

TEST(CWinAppTest, WhatIsRemovedWhileTheProgramStartsOrEndsWaitsForThat) {
    class Program : public TestProgram {
    public:
        explicit Program(BOOL runs) : runs_(runs) {}

    private:
        BOOL InitInstance() override {
            Passing::Use();
            EXPECT_EQ(Passing::ended, 0) << "what has called it goes on";
            // TRUE leads into the message loop, which the quit message ends at once; FALSE skips
            // it. ExitInstance is expected in both cases.
            if (runs_) {
                ::PostQuitMessage(0);
            }
            return runs_;
        }
        int ExitInstance() override {
            EXPECT_EQ(Passing::ended, 1) << "what it was made of is still there for its destructor";
            Passing::Use();
            // Still 1, as the second window has to wait until ExitInstance has returned.
            EXPECT_EQ(Passing::ended, 1);
            return 0;
        }

        BOOL runs_;
    };
    for (const BOOL runs : {TRUE, FALSE}) {
        Program program(runs);
        AfxWinMain(0, nullptr);
        // One window from the start and one from the end make 2. The exchange also sets the
        // counter back to 0 for the next round.
        EXPECT_EQ(std::exchange(Passing::ended, 0), 2);
    }
}

/// Says on the error stream that it has ended.
class Lasting : public CWnd {
public:
    ~Lasting() override { std::fputs("has ended", stderr); }
};

TEST(CWinAppTest, WhatGlobalsOwnEndsWithThem) {
    // The child process starts the test program afresh instead of going on from a fork, so state
    // from earlier tests doesn't reach it.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto run = [] {
        // Statics are destroyed in reverse order. This one is set up before the program runs, so
        // it outlasts the statics that are first made during the run, and its window ends after
        // them.
        static std::unique_ptr<Lasting> global;
        TestProgram program;
        ::PostQuitMessage(0);
        AfxWinMain(0, nullptr);
        global = std::make_unique<Lasting>();
        // Destroys statics but not locals: global ends its window here, while program's destructor
        // doesn't run.
        std::exit(0);
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "has ended");
}

}  // namespace
