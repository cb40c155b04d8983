#include "tools/gallery/Desktop.h"

#include "platform/windows/WindowPlatform.h"

namespace gallery {

std::vector<HWND> OpenWindows(HWND browser) {
    std::vector<HWND> windows;
    for (HWND window = ::GetWindow(::GetDesktopWindow(), GW_CHILD); window; window = ::GetWindow(window, GW_HWNDNEXT)) {
        if (window != browser && ::IsWindowVisible(window)) {
            windows.push_back(window);
        }
    }
    return windows;
}

void Closer::CloseOne(const std::vector<HWND>& windows) {
    constexpr std::size_t kPatience = 40;
    // In turn, since some go only with their owner. Tips and shadows are not closed by anybody.
    const HWND window = windows[attempts_++ % windows.size()];
    const bool isAccessory = ::GetWindow(window, GW_OWNER) && (::GetWindowLong(window, GWL_EXSTYLE) & WS_EX_TOOLWINDOW);
    if (attempts_ > kPatience) {
        // "Save changes?" was cancelled again and again.
        ::DestroyWindow(windows.front());
    } else if (::IsWindowEnabled(window)) {
        // Menus know no WM_CLOSE.
        ::PostMessage(window, WM_KEYDOWN, VK_ESCAPE, 0);
        if (!isAccessory || attempts_ > kPatience / 2) {
            ::PostMessage(window, WM_CLOSE, 0, 0);
        }
    }
}

}  // namespace gallery
