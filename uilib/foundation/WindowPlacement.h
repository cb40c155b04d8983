#pragma once

#include <vector>

#include "platform/app/core/Wnd.h"

/// Like `CWnd::GetWindowPlacement`, but the normal rectangle counts from the corner of the first screen, as those of
/// `SetWindowPos` and of a window's creation do. So it can be kept from one start of the program to the next.
BOOL GetPlacementOnScreen(const CWnd& window, WINDOWPLACEMENT& placement);

/// Where a window opens that has been saved, perhaps on other screens than those that are there now.
class CZavuKeptPlace {
public:
    /// The saved place when all of it can be seen. Else as much of its size as the nearest screen has room for, there.
    /// `taken`: the corners of windows that it would hide by opening exactly over them.
    CRect Open(const CRect& saved, const std::vector<CPoint>& taken = {});
    /// For a window that finds its place by other rules.
    void Keep(const CRect& saved, const CRect& opened) {
        m_saved = saved;
        m_opened = opened;
    }
    /// What is to be saved of a window that lies here now: what only a smaller screen has changed counts for nothing.
    CRect ToSave(const CRect& present) const;

private:
    CRect m_saved;
    CRect m_opened;
};
