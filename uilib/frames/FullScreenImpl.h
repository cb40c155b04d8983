#pragma once

#include "platform/app/core/Wnd.h"

class CZavuFrameImpl;

/// Whether a frame fills the screen. The library has no operation that makes one do so; frames, bars and looks ask all
/// the same, and get their answers here.
class CZavuFullScreenImpl {
public:
    static constexpr int kNoCommand = -1;

    explicit CZavuFullScreenImpl(CZavuFrameImpl* frame) : m_pFrameImpl(frame) {}

    BOOL IsFullScreen() const { return m_bFullScreen; }
    /// The command that leaves the mode.
    int GetCommand() const { return m_nCommand; }
    CZavuFrameImpl* GetFrameImpl() const { return m_pFrameImpl; }

    /// In the mode, lets the frame be as large as its rectangle.
    void OnGetMinMaxInfo(MINMAXINFO* limits) const {
        if (m_bFullScreen) {
            limits->ptMaxSize = limits->ptMaxTrackSize = CPoint(m_rectFullScreen.Size());
        }
    }
    /// Leaves the mode by its command; nothing without one.
    void RestoreState(CFrameWnd* frame) const;

protected:
    CZavuFrameImpl* m_pFrameImpl;
    CRect m_rectFullScreen;  ///< on the screen
    bool m_bFullScreen = false;
    int m_nCommand = kNoCommand;
};
