/*
 * Makes a fresh tooltip window for each balloon, with the owner as its one tracked tool, and
 * switches tracking on at the target. Show ends the former balloon first, so an object holds at
 * most one window. The timer merely pops the tip; the window stays, hidden, until the next Show,
 * Hide or the destructor.
 */
#include "platform/controls/tips/BalloonTip.h"

#include <utility>

#include "platform/controls/common/Face.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/windows/WindowPlatform.h"

namespace controls {

namespace {

constexpr UINT_PTR kTimer = 100;
constexpr UINT kMillisecondsShown = 10'000;
constexpr int kWidth = 300;

void HideAtLast(HWND window, UINT, UINT_PTR timer, DWORD) {
    ::KillTimer(window, timer);
    ::SendMessage(window, TTM_POP, 0, 0);
}

}  // namespace

BalloonTip::~BalloonTip() {
    Hide();
}

bool BalloonTip::Show(HWND owner, POINT target, const EDITBALLOONTIP& contents) {
    Hide();
    window_ = ::CreateWindowEx(0, TOOLTIPS_CLASS, nullptr, WS_POPUP | TTS_BALLOON | TTS_NOPREFIX | TTS_ALWAYSTIP, 0, 0,
                               0, 0, owner, nullptr, nullptr, nullptr);
    TOOLINFO tool{};
    tool.cbSize = sizeof tool;
    // With the owner given as a window tool, a balloon that finds no room below the target goes
    // above the owner's upper edge.
    tool.uFlags = TTF_IDISHWND | TTF_TRACK;
    tool.hwnd = owner;
    tool.uId = reinterpret_cast<UINT_PTR>(owner);
    tool.lpszText = const_cast<LPWSTR>(contents.pszText);
    const auto toolAddress = reinterpret_cast<LPARAM>(&tool);
    ::SendMessage(window_, TTM_ADDTOOL, 0, toolAddress);
    ::SendMessage(window_, TTM_SETMAXTIPWIDTH, 0, Scale(kWidth));
    ::SendMessage(window_, TTM_SETTITLE, static_cast<WPARAM>(contents.ttiIcon),
                  reinterpret_cast<LPARAM>(contents.pszTitle));
    ::SendMessage(window_, TTM_TRACKPOSITION, 0,
                  MAKELPARAM(static_cast<DWORD_PTR>(target.x), static_cast<DWORD_PTR>(target.y)));
    ::SendMessage(window_, TTM_TRACKACTIVATE, TRUE, toolAddress);
    ::SetTimer(window_, kTimer, kMillisecondsShown, HideAtLast);
    // False, for instance, if the text was empty and the tip stayed away.
    return ::IsWindowVisible(window_);
}

void BalloonTip::Hide() {
    if (window_) {
        ::DestroyWindow(std::exchange(window_, nullptr));
    }
}

}  // namespace controls
