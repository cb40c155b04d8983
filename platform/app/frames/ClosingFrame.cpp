/*
 * Finds the documents that hang on a frame and asks them whether it may close. MayClose walks the
 * frame's child windows and those of the top-level windows it owns, gathers each document it meets
 * once, and then puts the question to them in turn. IsInMainPlace tells whether a view fills the
 * frame's main pane or lies within it.
 */
#include "platform/app/frames/ClosingFrame.h"

#include <algorithm>

#include "platform/app/frames/Document.h"

namespace {

// Goes down to the children before looking at the window itself. Several views of one document add
// it once.
void CollectDocuments(HWND window, std::vector<CDocument*>& found) {
    for (HWND child = ::GetWindow(window, GW_CHILD); child; child = ::GetWindow(child, GW_HWNDNEXT)) {
        CollectDocuments(child, found);
    }
    CWnd* const shown = CWnd::FromHandlePermanent(window);
    const auto* const view = dynamic_cast<const CView*>(shown);
    // A frame may show its document without a view.
    auto* const frame = dynamic_cast<CFrameWnd*>(shown);
    CDocument* const document = view ? view->GetDocument() : frame ? frame->GetActiveDocument() : nullptr;
    if (document && std::ranges::count(found, document) == 0) {
        found.push_back(document);
    }
}

}  // namespace

std::vector<HWND> WindowsOwnedBy(const CFrameWnd& frame) {
    std::vector<HWND> owned;
    for (HWND window = ::GetTopWindow(::GetDesktopWindow()); window; window = ::GetWindow(window, GW_HWNDNEXT)) {
        // GA_ROOTOWNER follows parents and owners to the end, so a window owned by an owned window
        // counts too.
        if (window != frame.m_hWnd && ::GetAncestor(window, GA_ROOTOWNER) == frame.m_hWnd) {
            owned.push_back(window);
        }
    }
    return owned;
}

bool MayClose(CFrameWnd& frame, const CDocument* asked) {
    std::vector<CDocument*> documents;
    CollectDocuments(frame.m_hWnd, documents);
    for (const HWND owned : WindowsOwnedBy(frame)) {
        CollectDocuments(owned, documents);
    }
    // The first refusal stops the round, and later documents are not asked.
    return std::ranges::all_of(documents, [&](CDocument* document) {
        // While the user was asked about another, it may have been closed.
        return document == asked || document->m_life.IsGone() || document->CanCloseFrame(&frame);
    });
}

bool IsInMainPlace(const CFrameWnd& frame, const CView& view) {
    // During a print preview, what lies there waits under another number.
    const HWND waiting = ::GetDlgItem(frame.m_hWnd, AFX_IDW_PANE_SAVE);
    const HWND main = waiting ? waiting : ::GetDlgItem(frame.m_hWnd, AFX_IDW_PANE_FIRST);
    // A frame without a main pane counts as yes.
    return !main || main == view.m_hWnd || ::IsChild(main, view.m_hWnd);
}
