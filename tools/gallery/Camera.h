#pragma once

#include <string>

#include "tools/gallery/Browser.h"
#include "tools/gallery/Desktop.h"

namespace gallery {

/// Saves pictures of all that the gallery shows. Pages are also seen with the focus, and the mouse, on every control at
/// once, which no window can show by itself. Tells how long each page takes to paint.
class Camera {
public:
    Camera(Browser& browser, std::string folder) : browser_(browser), folder_(std::move(folder)) {}

    /// Of the exhibit with this name, or of all. Makes the folder. False when a picture could not be written.
    bool Take(std::u16string_view only);

private:
    void TakePage(const ShownPage& shown);
    void TakeWindow(const ShownWindow& shown);
    /// What to do next while the window's own message loop may be running.
    void Proceed();
    void Save(HWND window, const std::string& name);
    static void Tick(HWND, UINT, UINT_PTR, DWORD);

    Browser& browser_;
    std::string folder_;
    bool succeeded_ = true;
    const ShownWindow* shown_ = nullptr;  ///< whose windows are being taken
    int taken_ = 0;                       ///< pictures of it
    bool isClosing_ = false;
    Closer closer_;
    inline static Camera* current_ = nullptr;
};

}  // namespace gallery
