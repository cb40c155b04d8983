#pragma once

#include <memory>

#include "platform/base/text/String.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/input/ReadingDirection.h"
#include "platform/windows/tree/WindowText.h"

namespace controls {

class AccessibleItems;

/// What all standard controls share: an object for each window, painting into any context on request, the font, and
/// word to the parent.
///
/// The object is made before the window's first message. A parent may destroy the window while the control tells it
/// something: the object stays until the control's own handlers have returned, and `Window()` is no window any more.
class Control {
public:
    virtual ~Control() = default;
    Control(const Control&) = delete;
    Control& operator=(const Control&) = delete;

    /// The window procedure of the class whose objects are of type `Kind`. The window needs one pointer of extra bytes.
    template <class Kind>
    static LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        if (message == WM_NCCREATE) {
            Adopt(std::make_shared<Kind>(window));
        }
        return Dispatch(window, message, wParam, lParam);
    }
    static constexpr int kExtraBytes = sizeof(LONG_PTR);

    /// For screen readers; null: the window says all there is to say.
    virtual AccessibleItems* Items() { return nullptr; }

protected:
    explicit Control(HWND window) : window_(window) {}

    /// Whether the left arrow leads forward. Then the two arrows come exchanged.
    virtual bool ReadsToTheLeft() const { return InReadingDirection(window_, VK_LEFT) != VK_LEFT; }
    /// The key that the user has pressed, for those who are told of it.
    WPARAM AsPressed(WPARAM key) const { return ReadsToTheLeft() ? OtherWay(key) : key; }

    /// Only for controls whose background others may want to draw in their place.
    virtual void Erase(HDC) {}
    /// Messages that the control does not know go to `Default`.
    virtual LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) = 0;
    /// Draws the whole client area; the background is the control's own business.
    virtual void Paint(HDC context) = 0;
    LRESULT Default(UINT message, WPARAM wParam, LPARAM lParam) {
        return ::DefWindowProc(window_, message, wParam, lParam);
    }

    HWND Window() const { return window_; }
    /// Whom the control tells what happens to it.
    virtual HWND Parent() const { return ::GetParent(window_); }
    int Id() const { return ::GetDlgCtrlID(window_); }
    DWORD Style() const { return static_cast<DWORD>(::GetWindowLong(window_, GWL_STYLE)); }
    bool HasStyle(DWORD bits) const { return (Style() & bits) == bits; }
    bool IsEnabled() const { return ::IsWindowEnabled(window_); }
    bool HasFocus() const { return ::GetFocus() == window_; }
    RECT Client() const;
    CString Text() const { return windows::TextOf(window_); }

    HFONT Font() const { return font_; }
    /// Selects the control's font into the context.
    void UseFont(HDC context) const;
    /// Of the control's font.
    int LineHeight() const;

    /// Nothing is drawn while the program has switched redrawing off.
    void Invalidate();
    void Invalidate(const RECT& part);

    /// WM_COMMAND with this code.
    void Notify(int code) const;
    /// WM_NOTIFY; the record begins with an NMHDR, which is filled in here.
    LRESULT Notify(NMHDR& header, int code) const;
    LRESULT Notify(int code, std::nullptr_t) const;
    /// Tells screen readers of one of the items, or of the control itself (-1). `event`: an EVENT_OBJECT_ number.
    void Announce(DWORD event, int item = -1) const;
    /// The parent's choice of colours and background for this control.
    HBRUSH AskColors(HDC context, UINT message) const;
    static bool HasBorder(HWND window);

private:
    static void Adopt(std::shared_ptr<Control> control);
    static LRESULT Dispatch(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    /// The border of the style in the colour of all fields: it tells where the keyboard is.
    void PaintBorder() const;
    /// What is the same for all. TRUE: done.
    bool HandleShared(UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result);

    std::shared_ptr<Control> self_;  ///< the window's hold on its object
    HWND window_;
    HFONT font_ = nullptr;  ///< the program's
};

}  // namespace controls
