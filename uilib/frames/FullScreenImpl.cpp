#include "uilib/frames/FullScreenImpl.h"

#include "platform/app/frames/FrameWnd.h"

void CZavuFullScreenImpl::RestoreState(CFrameWnd* frame) const {
    if (m_bFullScreen && m_nCommand != kNoCommand) {
        frame->SendMessage(WM_COMMAND, static_cast<WPARAM>(m_nCommand));
    }
}
