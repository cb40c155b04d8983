#pragma once

#include "platform/app/transfer/OleDropSource.h"

/// The source of all drags of toolbar buttons. Its cursor tells whether the button will be moved, copied or deleted.
class CZavuToolbarDropSource : public COleDropSource {
public:
    BOOL OnBeginDrag(CWnd* window) override;
    HRESULT QueryContinueDrag(BOOL escapePressed, DWORD keys) override;
    HRESULT GiveFeedback(DROPEFFECT effect) override;

    BOOL m_bDeleteMode = TRUE;  ///< the mouse is over no toolbar
    BOOL m_bEscapePressed = FALSE;
    BOOL m_bHasBegun = FALSE;  ///< the mouse has left the button; who starts a drag clears this before
    BOOL m_bDropped = FALSE;   ///< a toolbar has taken the button; cleared with the former

private:
    HCURSOR m_hcurDelete = nullptr;
    HCURSOR m_hcurMove = nullptr;
    HCURSOR m_hcurCopy = nullptr;
};
