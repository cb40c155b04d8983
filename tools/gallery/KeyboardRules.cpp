/*
 * Tells in words which keyboard rule is broken at this moment, or returns an empty text. It looks
 * first at visible modal windows among the top-level ones, then at the focus window and its
 * parents up to the root.
 */
#include "tools/gallery/KeyboardRules.h"

#include "platform/app/core/Wnd.h"
#include "platform/base/text/HostText.h"
#include "uilib/controls/WindowClass.h"

namespace gallery {

namespace {

bool IsQuestion(HWND window) {
    const CWnd* const object = CWnd::FromHandlePermanent(window);
    return object && (object->m_nFlags & WF_MODALLOOP) && ::IsWindowVisible(window);
}

bool CanBeUsed(HWND window) {
    // IsWindowEnabled tells only of the window itself, so the climb also finds a disabled parent,
    // which keeps input from an enabled child.
    const HWND root = ::GetAncestor(window, GA_ROOT);
    while (window != root && ::IsWindowEnabled(window)) {
        window = ::GetAncestor(window, GA_PARENT);
    }
    return window && ::IsWindowEnabled(window);
}

std::string NameOf(HWND window) {
    return window ? ToUtf8(std::u16string_view(WindowClassOf(window))) : "none";
}

}  // namespace

std::string BrokenKeyboardRule() {
    bool isAsking = false;
    bool canAnswer = false;
    for (HWND window = ::GetTopWindow(::GetDesktopWindow()); window; window = ::GetWindow(window, GW_HWNDNEXT)) {
        isAsking = isAsking || IsQuestion(window);
        canAnswer = canAnswer || (IsQuestion(window) && ::IsWindowEnabled(window));
    }
    if (isAsking && !canAnswer) {
        return "an open question can be answered";
    }
    const HWND active = ::GetActiveWindow();
    if (!active || !::IsWindowEnabled(active) || ::IsIconic(active)) {
        return {};
    }
    const HWND focus = ::GetFocus();
    // No focus at all breaks the rule too, and is named as none.
    return focus && CanBeUsed(focus) ? ""
                                     : "the keyboard is in a window that can use it; it is in " + NameOf(focus) +
                                           ", and the active window is " + NameOf(active);
}

}  // namespace gallery
