/*
 * Plays a clip from one 32-bit bitmap in which the frames stand side by side. Open builds that
 * strip, Play sets the range of frames and the start time, Paint blends the current frame, and
 * OnTimer works out which frame is due. The timer is started by Paint, not by Play, so a window
 * that is never painted never ticks; a hidden one drops its timer and gets it back with the next
 * painting while isPlaying_ holds.
 */
#include "platform/controls/simple/Animation.h"

#include <algorithm>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/base/resources/Resource.h"
#include "platform/base/time/Clock.h"
#include "platform/controls/common/Face.h"
#include "platform/graphics/images/Picture.h"

namespace controls {

namespace {

constexpr UINT_PTR kTimer = 1;

/// The strip for the screen's resolution.
HBITMAP MakeStrip(const Clip& clip) {
    const auto picture = graphics::FittingPicture(clip.strips);
    // Fewer pixels than frames would make each frame 0 wide in FrameSize.
    if (!picture || picture->Width() < clip.frames) {
        return nullptr;
    }
    BITMAPINFO info{};
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    info.bmiHeader.biWidth = picture->Width();
    // A negative height puts the top row first, so the rows can be copied in order; at 32 bits a
    // pixel they follow each other without padding.
    info.bmiHeader.biHeight = -picture->Height();
    info.bmiHeader.biPlanes = 1;
    info.bmiHeader.biBitCount = 32;
    LPVOID bits = nullptr;
    const HBITMAP strip = ::CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
    auto* row = static_cast<DWORD*>(bits);
    for (int y = 0; strip && y < picture->Height(); ++y) {
        row = std::copy_n(picture->Row(y), picture->Width(), row);
    }
    return strip;
}

}  // namespace

Animation::~Animation() {
    ::DeleteObject(strip_);
}

LRESULT Animation::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_NCHITTEST:
            return HTTRANSPARENT;
        case WM_GETDLGCODE:
            return DLGC_STATIC;
        case WM_TIMER:
            OnTimer();
            return 0;
        case ACM_OPEN:
            return Open(reinterpret_cast<HINSTANCE>(wParam), reinterpret_cast<LPCTSTR>(lParam));
        case ACM_PLAY: {
            // The last frame is read as a signed word, so 0xFFFF arrives as -1 and means the
            // clip's end.
            const auto frames = static_cast<DWORD_PTR>(lParam);
            return Play(static_cast<int>(wParam), LOWORD(frames), static_cast<SHORT>(HIWORD(frames)));
        }
        case ACM_STOP:
            return Stop();
        case ACM_ISPLAYING:
            return isPlaying_;
        default:
            return Default(message, wParam, lParam);
    }
}

// A strip of 320 by 32 with 10 frames gives 32 by 32. It counts with clip_, so Open stores the
// clip before it asks.
SIZE Animation::FrameSize() const {
    BITMAP strip{};
    ::GetObject(strip_, sizeof strip, &strip);
    return {strip.bmWidth / clip_.frames, strip.bmHeight};
}

void Animation::Close() {
    Stop();
    ::DeleteObject(std::exchange(strip_, nullptr));
    Invalidate();
}

bool Animation::Open(HINSTANCE module, LPCTSTR name) {
    // The old clip goes first, so a failed Open leaves the control empty.
    Close();
    if (!name) {
        return false;
    }
    const HINSTANCE source = module ? module : ::AfxFindResourceHandle(name, RT_CLIP);
    const std::optional<Clip> clip = ReadClip(::FindResourceData(source, name, RT_CLIP));
    if (!clip || !(strip_ = MakeStrip(*clip))) {
        return false;
    }
    clip_ = *clip;
    frame_ = 0;
    if (!HasStyle(ACS_CENTER)) {
        const SIZE size = FrameSize();
        ::SetWindowPos(Window(), nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    if (HasStyle(ACS_AUTOPLAY)) {
        Play(-1, 0, -1);
    }
    return true;
}

bool Animation::Play(int times, int first, int last) {
    if (!strip_) {
        return false;
    }
    first_ = std::clamp(first, 0, clip_.frames - 1);
    // With 10 frames, 3 to 20 becomes 3 to 9; a last frame before the first becomes the first,
    // which keeps the length in OnTimer at 1 or more.
    last_ = last < 0 ? clip_.frames - 1 : std::clamp(last, first_, clip_.frames - 1);
    times_ = times;
    frame_ = first_;
    start_ = ::GetTickCount();
    Invalidate();
    // Playing again while it plays starts over without a second ACN_START.
    if (!std::exchange(isPlaying_, true)) {
        Notify(ACN_START);
    }
    return true;
}

bool Animation::Stop() {
    // An idle clip sends no ACN_STOP, so Close may call this at any time.
    if (std::exchange(isPlaying_, false)) {
        ::KillTimer(Window(), kTimer);
        isTicking_ = false;
        Notify(ACN_STOP);
    }
    return true;
}

void Animation::OnTimer() {
    if (!::IsWindowVisible(Window())) {
        // Painting starts it again.
        ::KillTimer(Window(), kTimer);
        isTicking_ = false;
        return;
    }
    // By the clock: a busy program leaves frames out instead of playing slowly.
    const auto passed = static_cast<int>((::GetTickCount() - start_) / static_cast<DWORD>(clip_.milliseconds));
    // For frames 2 to 5 the length is 4: after 9 steps 9 % 4 = 1 shows frame 3. If it was to play
    // twice, 9 / 4 = 2 ends it on frame 5.
    const int length = last_ - first_ + 1;
    const bool isOver = times_ >= 0 && passed / length >= times_;
    const int frame = isOver ? last_ : first_ + passed % length;
    if (frame != std::exchange(frame_, frame)) {
        Invalidate();
    }
    if (isOver) {
        Stop();
    }
}

void Animation::Paint(HDC context) {
    const RECT client = Client();
    if (const HBRUSH ground = AskColors(context, WM_CTLCOLORSTATIC)) {
        ::FillRect(context, &client, ground);
    }
    if (!strip_) {
        return;
    }
    const SIZE size = FrameSize();
    const bool isCentered = HasStyle(ACS_CENTER);
    const int x = isCentered ? (client.right - size.cx) / 2 : 0;
    const int y = isCentered ? (client.bottom - size.cy) / 2 : 0;
    const HDC source = ::CreateCompatibleDC(context);
    const HGDIOBJ former = ::SelectObject(source, strip_);
    ::AlphaBlend(context, x, y, size.cx, size.cy, source, frame_ * size.cx, 0, size.cx, size.cy,
                 {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
    ::SelectObject(source, former);
    ::DeleteDC(source);
    // Set once, not at each painting, because setting a running timer again would restart its
    // interval.
    if (isPlaying_ && !std::exchange(isTicking_, true)) {
        ::SetTimer(Window(), kTimer, static_cast<UINT>(clip_.milliseconds), nullptr);
    }
}

}  // namespace controls
