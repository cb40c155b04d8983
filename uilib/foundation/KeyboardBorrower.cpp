#include "uilib/foundation/KeyboardBorrower.h"

#include <utility>

#include "platform/app/frames/FrameWnd.h"
#include "platform/controls/edit/TypingInPlace.h"
#include "platform/windows/input/KeptFocus.h"
#include "platform/windows/queue/Hook.h"
#include "uilib/foundation/ScopedValue.h"

namespace {

HHOOK hook = nullptr;
HWND returnedTo = nullptr;  // who gets the keyboard back just now, and borrows nothing

/// The innermost that the window is or lies in, and moves `window` there; null: none.
CZavuKeyboardBorrower* BorrowerAround(HWND& window) {
    for (; window; window = ::GetAncestor(window, GA_PARENT)) {
        if (auto* const borrower = dynamic_cast<CZavuKeyboardBorrower*>(CWnd::FromHandlePermanent(window))) {
            return borrower;
        }
    }
    return nullptr;
}

CZavuKeyboardBorrower* NextBorrowerAround(HWND& window) {
    window = ::GetAncestor(window, GA_PARENT);
    return BorrowerAround(window);
}

bool IsInPopup(HWND window) {
    const HWND root = ::GetAncestor(window, GA_ROOT);
    return ::GetWindow(root, GW_OWNER) && (::GetWindowLong(root, GWL_STYLE) & WS_CAPTION) != WS_CAPTION;
}

}  // namespace

CZavuKeyboardBorrower::CZavuKeyboardBorrower() {
    if (!hook) {
        hook = ::SetWindowsHookEx(WH_CBT, FollowWindows, nullptr, 0);
        windows::SetBorrowerRule([](HWND window) { return BorrowerAround(window) != nullptr; });
    }
}

LRESULT CZavuKeyboardBorrower::FollowWindows(int code, WPARAM window, LPARAM former) {
    const auto handle = reinterpret_cast<HWND>(window);
    if (code == HCBT_SETFOCUS) {
        OnFocusMoves(handle, reinterpret_cast<HWND>(former));
    } else if (code == HCBT_DESTROYWND) {
        // Else the keyboard would go to the window around it.
        if (auto* const ending = dynamic_cast<CZavuKeyboardBorrower*>(CWnd::FromHandlePermanent(handle))) {
            ending->m_keepsKeyboard = false;
            ending->ReturnKeyboard();
        }
    }
    return ::CallNextHookEx(hook, code, window, former);
}

void CZavuKeyboardBorrower::KeepKeyboard() {
    const HWND owner = windows::GetKeyboardOwner();
    // A text that is typed in place is finished now.
    m_hwndLender = typing_in_place::IsTyping(owner) ? ::GetParent(owner) : owner;
    m_keepsKeyboard = true;
}

void CZavuKeyboardBorrower::OnFocusMoves(HWND next, HWND giver) {
    HWND taker = next;
    const bool isReturned = taker && taker == returnedTo;
    if (giver && !isReturned) {
        HWND place = giver;
        const CZavuKeyboardBorrower* const other = BorrowerAround(place);
        // One bar after the other: it goes back to where the first one had it from. A popup only lies over a bar.
        const bool isPassedOn = other && !other->m_keepsKeyboard && !IsInPopup(taker);
        const HWND lender = isPassedOn ? other->m_hwndLender : giver;
        auto* borrower = BorrowerAround(taker);
        while (borrower && taker != giver && !::IsChild(taker, giver)) {
            borrower->m_hwndLender = borrower->m_keepsKeyboard ? borrower->m_hwndLender : lender;
            borrower = NextBorrowerAround(taker);
        }
    }
}

void CZavuKeyboardBorrower::ReturnKeyboard() {
    if (m_keepsKeyboard) {
        return;
    }
    const HWND lender = std::exchange(m_hwndLender, nullptr);
    HWND self = ::GetFocus();
    const auto* borrower = BorrowerAround(self);
    while (borrower && borrower != this) {
        borrower = NextBorrowerAround(self);
    }
    if (!borrower) {
        return;
    }
    const CWnd* const root = CWnd::FromHandlePermanent(::GetAncestor(self, GA_ROOT));
    if (::IsWindowVisible(lender) && ::IsWindowEnabled(lender)) {
        const CZavuScopedValue returning(returnedTo, lender);
        ::SetFocus(lender);
    } else if (CFrameWnd* const frame = root && root->IsFrameWnd() ? root->GetTopLevelFrame() : nullptr;
               frame && frame->IsWindowVisible()) {
        frame->SetFocus();
    }
}

void CZavuKeyboardBorrower::ReturnAll(CWnd* frame) {
    const HWND handle = frame ? frame->m_hWnd : nullptr;
    HWND former = nullptr;
    while (::GetFocus() != former) {
        former = ::GetFocus();
        HWND place = former;
        if (CZavuKeyboardBorrower* const borrower = BorrowerAround(place)) {
            borrower->ReturnKeyboard();
        }
    }
    if (!former) {
        ::SetFocus(handle);
    }
}
