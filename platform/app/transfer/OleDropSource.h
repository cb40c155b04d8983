#pragma once

#include "platform/app/core/CmdTarget.h"
#include "platform/base/Geometry.h"
#include "platform/windows/transfer/DragDrop.h"

/// Decides when a drag begins and ends, and which cursor it shows.
class COleDropSource : public CCmdTarget, public IDropSource {
    DECLARE_DYNAMIC(COleDropSource)

public:
    /// Drops when the button that began the drag goes up; Escape and the other button cancel.
    HRESULT QueryContinueDrag(BOOL escapePressed, DWORD keyState) override;
    HRESULT GiveFeedback(DROPEFFECT) override { return DRAGDROP_S_USEDEFAULTCURSORS; }
    /// The pointer has left the start rectangle. FALSE: there is no drag after all.
    virtual BOOL OnBeginDrag(CWnd*) { return TRUE; }

protected:
    CRect m_rectStartDrag;
    BOOL m_bDragStarted = FALSE;
    DWORD m_dwButtonDrop = 0;
    DWORD m_dwButtonCancel = 0;

private:
    friend class COleDataSource;

    /// Whether the press becomes a drag. The release that ends a mere click is taken from the queue.
    bool AwaitDrag(const RECT* startRect);
    bool LeavesStartRect(HWND holder) const;
};
