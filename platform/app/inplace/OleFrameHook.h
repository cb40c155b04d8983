#pragma once

#include "platform/app/frames/FrameWnd.h"

class COleServerDoc;

/// The host's side of editing in place: it lends room at the edges of its frame to the bars of another document. Both
/// are in this process. While it lives, the frame names it in `m_pNotifyHook`.
class COleFrameHook {
public:
    COleFrameHook(CFrameWnd& frame, COleServerDoc& server);
    ~COleFrameHook();
    COleFrameHook(const COleFrameHook&) = delete;
    COleFrameHook& operator=(const COleFrameHook&) = delete;

    /// A bare child of the frame, behind its view and as large as all the room that can be lent: the bars' parent.
    HWND GetWindow() const { return ground_; }
    COleServerDoc& GetServer() const { return server_; }
    /// The thickness on each side; null gives all back. FALSE: the frame refuses.
    BOOL SetBorderSpace(const RECT* border);
    /// The frame's layout is about to change: the bars are asked again.
    void OnRecalcLayout();

private:
    HWND frameWindow_;
    CFrameWnd& frame_;
    COleServerDoc& server_;
    HWND ground_;
    bool isAsking_ = false;
};
