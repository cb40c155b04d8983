#pragma once

#include "platform/app/transfer/OleDropSource.h"
#include "platform/graphics/gdi/GdiTypes.h"

/// The planner's side of a drag that begins in it.
class CZavuPlannerDropSource : public COleDropSource {
public:
    ~CZavuPlannerDropSource() override { CZavuPlannerDropSource::Empty(); }

    HRESULT QueryContinueDrag(BOOL escapePressed, DWORD keyState) override;
    HRESULT GiveFeedback(DROPEFFECT effect) override;
    BOOL OnBeginDrag(CWnd* window) override;
    /// After each drag; it destroys the cursors.
    virtual void Empty();

    BOOL m_bEscapePressed = FALSE;
    // An owner may set these for one drag, when it is told that the drag begins. Null: the usual cursor.
    HCURSOR m_hcurMove = nullptr;
    HCURSOR m_hcurCopy = nullptr;
};
