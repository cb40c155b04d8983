/*
 * Ties a shadow to a window by putting FollowOwner in place of its window procedure. One map,
 * keyed by window handle, holds the former procedure and the shadow; FollowOwner passes each
 * message on, moves the shadow after a change of position and drops the entry when the window
 * ends.
 */
#include "uilib/controls/shadow/AttachedShadow.h"

#include <map>

namespace {

struct Attachment {
    WNDPROC formerProcedure = nullptr;
    std::unique_ptr<CZavuShadowManager> shadow;
};

std::map<HWND, Attachment>& Attachments() {
    static auto* const attachments = new std::map<HWND, Attachment>;  // outlives windows in static storage
    return *attachments;
}

CZavuShadowManager* ShadowOf(HWND window) {
    const auto found = Attachments().find(window);
    return found == Attachments().end() ? nullptr : found->second.shadow.get();
}

LRESULT FollowOwner(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const WNDPROC former = Attachments().at(window).formerProcedure;
    // The shadow goes first, because the former procedure may delete the owner object that the
    // shadow points to.
    if (message == WM_NCDESTROY) {
        Attachments().at(window).shadow.reset();
    }
    const LRESULT answer = ::CallWindowProc(former, window, message, wParam, lParam);
    if (message == WM_NCDESTROY) {
        // The entry outlives the call above, since a nested message looks it up with `at`, which
        // throws for an unknown handle.
        Attachments().erase(window);
    } else if (CZavuShadowManager* const shadow = message == WM_WINDOWPOSCHANGED ? ShadowOf(window) : nullptr) {
        shadow->UpdatePosition();
    }
    return answer;
}

}  // namespace

CZavuShadowManager& CZavuAttachedShadow::Attach(CWnd& owner, bool resizable) {
    Attachment& attachment = Attachments()[owner.m_hWnd];
    // Replacing the procedure twice would store FollowOwner as its own former one and recurse
    // without end.
    if (!attachment.formerProcedure) {
        attachment.formerProcedure =
            reinterpret_cast<WNDPROC>(::SetWindowLongPtr(owner, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(FollowOwner)));
    }
    attachment.shadow = std::make_unique<CZavuShadowManager>(&owner, resizable);
    return *attachment.shadow;
}

CZavuShadowManager* CZavuAttachedShadow::Of(const CWnd& owner) {
    return ShadowOf(owner.m_hWnd);
}

void CZavuAttachedShadow::Remove(const CWnd& owner) {
    // Only the shadow goes. The entry stays, because FollowOwner still needs the former procedure.
    if (Of(owner)) {
        Attachments().at(owner.m_hWnd).shadow.reset();
    }
}
