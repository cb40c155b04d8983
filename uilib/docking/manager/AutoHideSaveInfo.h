#pragma once

#include <vector>

#include "platform/base/Geometry.h"

class CArchive;

/// An auto-hidden pane in a saved layout.
struct ZAVU_AUTOHIDEBAR_SAVE_INFO {
    /// Throws a CArchiveException when what it reads cannot be so.
    void Serialize(CArchive& archive);

    int m_nPaneID = -1;
    DWORD m_dwAlignment = 0;
    BOOL m_bVisible = FALSE;
    CRect m_rect;  ///< on the screen
    std::vector<UINT> m_siblingIDs;
    // Of the toolbar that holds its button.
    BOOL m_bFirstInGroup = TRUE;
    BOOL m_bLastInGroup = TRUE;
    BOOL m_bActiveInGroup = TRUE;
};
