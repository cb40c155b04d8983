/*
 * Gives static controls a class of their own; the template base receives the two messages that set
 * and read a picture.
 */
#pragma once

#include "platform/app/controls/PictureCtrl.h"
#include "platform/controls/simple/StaticMessages.h"

/// Labels, lines, frames and pictures.
class CStatic : public PictureCtrl<STM_SETIMAGE, STM_GETIMAGE> {
    DECLARE_DYNAMIC(CStatic)

public:
    // The default id has the low word 0xFFFF, which CCmdUI::DoUpdate passes over.
    virtual BOOL Create(LPCTSTR text, DWORD style, const RECT& rect, CWnd* parent, UINT id = 0xFFFF) {
        return CWnd::Create(u"Static", text, style, rect, parent, id);
    }
};
