/*
 * Drives the browser through the exhibits and writes a PNG for each view. Pages are handled in a
 * straight line: shown, saved, timed, then drawn once more for each entry of kStates. Windows may
 * run a message loop of their own inside Show, so a timer does the work there: Tick reaches the
 * object through current_, and Proceed takes pictures, advances the exhibit and at last closes it.
 * TakeWindow sets up that shared state before the timer starts.
 */
#include "tools/gallery/Camera.h"

#include <chrono>
#include <filesystem>
#include <iostream>

#include "platform/app/core/WinThread.h"
#include "platform/app/drawing/Dc.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/base/text/HostText.h"
#include "platform/windows/menus/Menu.h"
#include "platform/windows/queue/Life.h"
#include "tools/gallery/Desktop.h"
#include "tools/inspect/WindowReport.h"

namespace gallery {

namespace {

void HandleWaitingMessages() {
    // Looks without removing, because PumpMessage would wait if the queue were empty.
    for (MSG message; ::PeekMessage(&message, nullptr, 0, 0, PM_NOREMOVE);) {
        AfxGetThread()->PumpMessage();
    }
}

/// `share` of the width from the left, in percent.
void MoveMouseOver(CWnd& control, int share) {
    CRect place;
    control.GetWindowRect(&place);
    // With the left edge at 100, a width of 200 and a share of 95, x is 290.
    CPoint point(place.left + place.Width() * share / 100, place.CenterPoint().y);
    // The control says which part lies there, as Windows would ask it. Non-client messages take
    // screen coordinates, WM_MOUSEMOVE takes those of the client area. The real pointer stays
    // where it is.
    const LRESULT part = control.SendMessage(WM_NCHITTEST, 0, MAKELPARAM(point.x, point.y));
    if (part != HTCLIENT) {
        control.SendMessage(WM_NCMOUSEMOVE, static_cast<WPARAM>(part), MAKELPARAM(point.x, point.y));
        return;
    }
    control.ScreenToClient(&point);
    control.SendMessage(WM_MOUSEMOVE, 0, MAKELPARAM(point.x, point.y));
}

void TakeMouseAway(CWnd& control) {
    ::ReleaseCapture();
    control.SendMessage(WM_MOUSELEAVE);
}

struct State {
    const char* name;
    void (*begin)(CWnd& control);
    void (*end)(CWnd& control);
};

constexpr State kStates[] = {
    {"focus", [](CWnd& control) { control.SetFocus(); }, [](CWnd&) {}},
    {"mouse", [](CWnd& control) { MoveMouseOver(control, 50); }, TakeMouseAway},
    // Where many have a button.
    {"mouse at the end", [](CWnd& control) { MoveMouseOver(control, 95); }, TakeMouseAway},
};

/// Puts each control into the state and gathers how it looks in it.
void DrawAllIn(const State& state, Page& page) {
    // Without RDW_INVALIDATE this paints just what is already invalid, so the first copy below
    // starts complete.
    page.RedrawWindow(nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
    CRect area;
    page.GetClientRect(&area);
    CClientDC shown(&page);
    CDC gathered;
    gathered.CreateCompatibleDC(&shown);
    CBitmap bitmap;
    bitmap.CreateCompatibleBitmap(&shown, area.Width(), area.Height());
    CBitmap* const before = gathered.SelectObject(&bitmap);
    gathered.BitBlt(0, 0, area.Width(), area.Height(), &shown, 0, 0, SRCCOPY);
    for (CWnd* control = page.GetTopWindow(); control; control = control->GetNextWindow()) {
        // Controls that are disabled or no tab stop keep their plain look in the picture.
        if (!(control->GetStyle() & WS_TABSTOP) || !control->IsWindowEnabled()) {
            continue;
        }
        CRect place;
        control->GetWindowRect(&place);
        page.ScreenToClient(&place);
        state.begin(*control);
        page.RedrawWindow(nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
        // Copied before end undoes the state. Thus one picture gathers states that can't exist
        // together.
        gathered.BitBlt(place.left, place.top, place.Width(), place.Height(), &shown, place.left, place.top, SRCCOPY);
        state.end(*control);
    }
    // Paints what the last end made invalid; a later WM_PAINT would otherwise cover parts of the
    // gathered picture.
    page.RedrawWindow(nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
    // The window keeps what is drawn on it until a part of it becomes invalid.
    shown.BitBlt(0, 0, area.Width(), area.Height(), &gathered, 0, 0, SRCCOPY);
    gathered.SelectObject(before);
}

double RepaintTime(Page& page) {
    const auto start = std::chrono::steady_clock::now();
    page.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace

bool Camera::Take(std::u16string_view only) {
    // What has been shown goes before the next is, and not when the program has started.
    const windows::LoopScope loop;
    std::error_code error;  // what cannot be made shows when the first picture is saved
    std::filesystem::create_directories(folder_, error);
    for (const ShownPage& page : Pages()) {
        if (only.empty() || only == page.name) {
            TakePage(page);
        }
    }
    for (const ShownWindow& window : Windows()) {
        if (only.empty() || only == window.name) {
            TakeWindow(window);
        }
    }
    return succeeded_;
}

void Camera::Save(HWND window, const std::string& name) {
    const std::string path = folder_ + '/' + name + ".png";
    if (!inspect::SavePicture(window, path)) {
        std::cerr << "gallery: cannot write " << path << '\n';
        succeeded_ = false;
    }
}

void Camera::TakePage(const ShownPage& shown) {
    Page& page = browser_.Show(shown);
    HandleWaitingMessages();
    const std::string name = ToUtf8(std::u16string_view(shown.name));
    Save(page, name);
    std::cout << name << ": painted in " << RepaintTime(page) << " ms\n";
    for (const State& state : kStates) {
        DrawAllIn(state, page);
        Save(page, name + ", " + state.name);
        // Removes the gathered picture from the page. DrawAllIn first paints what is invalid, so
        // the next state starts from the plain page.
        page.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);
    }
}

void Camera::TakeWindow(const ShownWindow& shown) {
    constexpr UINT kPause = 20;
    shown_ = &shown;
    taken_ = 0;
    isClosing_ = false;
    closer_ = {};
    current_ = this;
    // Without a window the timer's number is chosen by Windows, and Tick runs in whichever loop
    // dispatches messages, also a modal one inside Show.
    const UINT_PTR timer = ::SetTimer(nullptr, 0, kPause, Tick);
    shown.Show(browser_);
    while (!isClosing_ || !OpenWindows(browser_).empty()) {
        // Bars learn when the program is idle which of their commands are enabled.
        AfxGetThread()->OnIdle(0);
        AfxGetThread()->PumpMessage();
    }
    ::KillTimer(nullptr, timer);
    // Some exhibits can only be shown when the former is gone.
    windows::EndWhoIsGone();
}

void Camera::Tick(HWND, UINT, UINT_PTR, DWORD) {
    current_->Proceed();
}

void Camera::Proceed() {
    const std::vector<HWND> windows = OpenWindows(browser_);
    if (windows.empty()) {
        return;
    }
    if (!isClosing_) {
        for (const HWND window : windows) {
            // Popups may be open without anything to see of them yet.
            if (taken_ > 0 && inspect::PictureOf(window).empty()) {
                continue;
            }
            // The first picture has the bare name, the second ends in " 2".
            ++taken_;
            Save(window, ToUtf8(std::u16string_view(shown_->name)) + (taken_ > 1 ? ' ' + std::to_string(taken_) : ""));
        }
        // A true from advance leads to another round of pictures at the next tick; without
        // advance, closing starts after the first round.
        isClosing_ = !shown_->advance || !shown_->advance(windows.front());
        return;
    }
    // One window per tick, so that messages are handled before the next attempt.
    closer_.CloseOne(windows);
}

}  // namespace gallery
