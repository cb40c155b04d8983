#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/controls/simple/AnimateMessages.h"

/// Plays a short clip from the resources.
class CAnimateCtrl : public CWnd {
    DECLARE_DYNAMIC(CAnimateCtrl)

public:
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(ANIMATE_CLASS, nullptr, style, rect, parent, id);
    }

    BOOL Open(UINT clipId) { return Open(MAKEINTRESOURCE(clipId)); }
    /// Null closes the clip.
    BOOL Open(LPCTSTR clip) { return static_cast<BOOL>(SendMessage(ACM_OPEN, 0, reinterpret_cast<LPARAM>(clip))); }
    BOOL Close() { return Open(nullptr); }
    /// From the first frame to the last one (-1: to the end), so many times (-1: for ever).
    BOOL Play(UINT from, UINT to, UINT times) {
        return static_cast<BOOL>(SendMessage(ACM_PLAY, times, MAKELPARAM(from, to)));
    }
    BOOL Stop() { return static_cast<BOOL>(SendMessage(ACM_STOP)); }
    BOOL IsPlaying() const { return static_cast<BOOL>(SendMessage(ACM_ISPLAYING)); }
};
