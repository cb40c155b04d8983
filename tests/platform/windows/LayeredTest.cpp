#include <gtest/gtest.h>

#include "platform/base/Geometry.h"
#include "platform/windows/display/ScreenDevice.h"
#include "platform/windows/tree/WindowData.h"
#include "tests/platform/windows/Recorder.h"

namespace {

/// What the desktop gets to see.
DWORD ShownPixel(HWND window, int x, int y) {
    const windows::TopLevelData& top = *windows::Find(window)->top;
    return (top.keyed ? top.keyed : top.surface)->Row(y)[x];
}

TEST(Layered, KeyColourIsTransparentOnTheScreenOnly) {
    Recorder recorder;
    const HWND marker = recorder.Create("marker", {.style = WS_POPUP | WS_VISIBLE});
    EXPECT_FALSE(SetLayeredWindowAttributes(marker, 0, 128, LWA_ALPHA)) << "the style comes first";
    SetWindowLong(marker, GWL_EXSTYLE, WS_EX_LAYERED);
    EXPECT_TRUE(SetLayeredWindowAttributes(marker, RGB(255, 255, 255), 0, LWA_COLORKEY));
    InvalidateRect(marker, nullptr, TRUE);
    recorder.Pump();
    const HDC context = GetDC(marker);
    SetPixel(context, 5, 5, RGB(1, 2, 3));
    ReleaseDC(marker, context);
    // Pictures go out before the program waits.
    SetTimer(nullptr, 0, 10, nullptr);
    MSG message;
    GetMessage(&message, nullptr, 0, 0);
    KillTimer(nullptr, message.wParam);
    EXPECT_EQ(ShownPixel(marker, 5, 5), 0xFF010203U);
    EXPECT_EQ(ShownPixel(marker, 6, 5), 0U);
    EXPECT_EQ(PixelAt(marker, 6, 5), RGB(255, 255, 255));
}

TEST(Layered, PictureWithItsOwnAlphaBecomesTheWindow) {
    Recorder recorder;
    const HWND shadow = recorder.Create(
        "shadow", {.style = WS_POPUP | WS_VISIBLE, .exStyle = WS_EX_LAYERED | WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE});
    const HDC context = CreateCompatibleDC(nullptr);
    BITMAPINFO info{};
    info.bmiHeader = {sizeof(BITMAPINFOHEADER), 20, -10, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    void* bits = nullptr;
    const HBITMAP bitmap = CreateDIBSection(context, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
    static_cast<DWORD*>(bits)[3] = 0x40000000;
    const HGDIOBJ before = SelectObject(context, bitmap);
    SIZE size{20, 10};
    POINT corner{0, 0};
    BLENDFUNCTION blend{AC_SRC_OVER, 0, 255, AC_SRC_ALPHA};
    EXPECT_TRUE(UpdateLayeredWindow(shadow, nullptr, nullptr, &size, context, &corner, 0, &blend, ULW_ALPHA));
    SelectObject(context, before);
    DeleteObject(bitmap);
    DeleteDC(context);
    CRect rect;
    GetWindowRect(shadow, rect);
    EXPECT_EQ(rect.Size(), CSize(20, 10));
    recorder.Pump();
    EXPECT_EQ(ShownPixel(shadow, 3, 0), 0x40000000U);
    EXPECT_EQ(ShownPixel(shadow, 4, 0), 0U);
}

/// As the shadow of a menu needs it.
TEST(Layered, WhatLiesBelowIsDrawnOnlyWhereItIsCertain) {
    Recorder recorder;
    const auto create = [&](const char* name, RECT place, HWND owner, COLORREF color, DWORD exStyle = 0) {
        const HWND window = recorder.Create(
            name, {.style = WS_POPUP | WS_VISIBLE, .exStyle = exStyle, .place = place, .parent = owner});
        recorder.Pump();
        const HDC context = GetDC(window);
        const HBRUSH brush = CreateSolidBrush(color);
        const RECT all{0, 0, 100, 100};
        FillRect(context, &all, brush);
        DeleteObject(brush);
        ReleaseDC(window, context);
        return window;
    };
    constexpr COLORREF kFormer = RGB(1, 2, 3);
    constexpr COLORREF kOwn = RGB(200, 0, 0);
    // Another program may have a window in front of it.
    create("stranger", {100, 100, 200, 200}, nullptr, RGB(0, 200, 0));
    const HWND owner = create("owner", {100, 100, 150, 150}, nullptr, kOwn);
    const HWND glass = create("glass", {140, 100, 180, 200}, owner, RGB(0, 0, 0), WS_EX_LAYERED);
    SetLayeredWindowAttributes(glass, 0, 51, LWA_ALPHA);
    const HWND menu = create("menu", {100, 100, 200, 200}, owner, RGB(9, 9, 9));
    SetActiveWindow(owner);

    const HDC screen = GetDC(nullptr);
    const HDC picture = CreateCompatibleDC(screen);
    const HBITMAP bitmap = CreateCompatibleBitmap(screen, 100, 100);
    ReleaseDC(nullptr, screen);
    const HGDIOBJ before = SelectObject(picture, bitmap);
    const HBRUSH brush = CreateSolidBrush(kFormer);
    const RECT all{0, 0, 100, 100};
    FillRect(picture, &all, brush);
    DeleteObject(brush);
    for (int time = 0; time < 2; ++time) {
        windows::DrawWindowsBelow(menu, picture, {100, 100}, [](HWND) { return true; });
        EXPECT_EQ(GetPixel(picture, 10, 10), kOwn);
        EXPECT_EQ(GetPixel(picture, 45, 10), RGB(160, 0, 0)) << "seen through the glass";
        EXPECT_EQ(GetPixel(picture, 70, 10), kFormer);
        EXPECT_EQ(GetPixel(picture, 10, 90), kFormer);
    }
    windows::DrawWindowsBelow(menu, picture, {100, 100}, [glass](HWND window) { return window != glass; });
    EXPECT_EQ(GetPixel(picture, 45, 10), kOwn);
    SelectObject(picture, before);
    DeleteObject(bitmap);
    DeleteDC(picture);
}

}  // namespace
