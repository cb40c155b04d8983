#include "platform/app/ModalOwner.h"

#include <utility>

#include "platform/app/WinThread.h"
#include "platform/app/Wnd.h"

namespace {

HWND FindOwner(const CWnd* wanted) {
    const CWnd* const chosen = wanted ? wanted : AfxGetMainWnd();
    const HWND window = chosen ? chosen->m_hWnd : ::GetActiveWindow();
    return window ? ::GetLastActivePopup(::GetAncestor(window, GA_ROOT)) : nullptr;
}

}  // namespace

ModalOwner::ModalOwner(const CWnd* wanted) : window_(FindOwner(wanted)) {
    if (window_ && window_ != ::GetDesktopWindow() && ::IsWindowEnabled(window_)) {
        ::EnableWindow(window_, FALSE);
        isDisabled_ = true;
    }
}

CWnd* ModalOwner::Window() const {
    return CWnd::FromHandle(window_);
}

void ModalOwner::Release(HWND modal) {
    if (std::exchange(isDisabled_, false)) {
        ::EnableWindow(window_, TRUE);
    }
    if (modal && window_ && ::GetActiveWindow() == modal) {
        ::SetActiveWindow(window_);
    }
}
