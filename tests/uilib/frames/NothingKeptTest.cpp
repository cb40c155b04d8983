#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "platform/app/core/WinApp.h"
#include "uilib/frames/FrameWnd.h"

namespace {

[[noreturn]] void CloseAFrame(bool hasKey) {
    CWinApp program(u"Forgetful");
    if (hasKey) {
        program.SetRegistryKey(u"Frame tests");
    }
    auto* const frame = new CZavuFrameWnd;
    frame->Create(nullptr, u"Frame", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(20, 20, 320, 220));
    frame->SendMessage(WM_CLOSE);
    std::filesystem::remove_all(std::getenv("XDG_CONFIG_HOME"));
    std::_Exit(0);
}

/// It is said once in a program's life, so each case has a process of its own.
TEST(NothingKeptDeathTest, AProgramLearnsWhatItLacks) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(CloseAFrame(false), testing::ExitedWithCode(0), "SetRegistryKey");
    EXPECT_EXIT(CloseAFrame(true), testing::ExitedWithCode(0), "CZavuAppWorkspace");
}

}  // namespace
