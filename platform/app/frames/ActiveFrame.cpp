#include "platform/app/frames/ActiveFrame.h"

BOOL IsActiveFrame(const CFrameWnd& frame) {
    CFrameWnd* const outer = frame.GetParentFrame();
    const CFrameWnd* const active = outer ? outer->GetActiveFrame() : &frame;
    // A frame that is no document, in a pane for example, has no rival.
    return active == &frame || active->GetParent() != frame.GetParent();
}
