#pragma once

#include <memory>
#include <vector>

#include "platform/app/core/Wnd.h"
#include "uilib/frames/mdi/MDITabOptions.h"

/// Which documents a frame shows and where, apart from all windows: what is saved, and what is read and checked before
/// anything is closed.
struct CZavuMDILayout {
    static constexpr int kNoPane = -1;

    /// What a child window shows: a document, or a docking pane.
    struct Content {
        CString document;
        std::unique_ptr<CObject> object;  ///< the program's own notes; may be null
        int paneId = kNoPane;
    };
    struct Tab {
        Content content;
        CString label;
        COLORREF color = CLR_NONE;
    };
    struct Group {
        std::vector<Tab> tabs;
        int activeTab = 0;
        BOOL isActive = FALSE;
        int resizeMode = 0;
        BOOL hasAutoColors = FALSE;
        std::vector<COLORREF> autoColors;
        BOOL hasTabsMenu = FALSE;
        BOOL canDragTabs = TRUE;
        int borderSize = -1;
        CRect rect;  ///< on the screen
    };
    struct Window {
        Content content;
        WINDOWPLACEMENT placement{};
        BOOL isActive = FALSE;
    };

    /// Loading throws a CArchiveException for a record that is cut or foreign, or has a value that none can have.
    void Serialize(CArchive& archive);
    static void SerializeGroup(CArchive& archive, Group& group);
    static void SerializeChildWindows(CArchive& archive, std::vector<Window>& windows);

    CZavuMDITabOptions options;
    BOOL hasTabs = FALSE;
    BOOL hasGroups = FALSE;
    BOOL areTabsShown = FALSE;
    int groupAlign = 0;
    int minGroupSize = 0;
    int newGroupZone = 0;
    std::vector<Group> groups;    ///< exactly one with `hasTabs`
    std::vector<Window> windows;  ///< with neither tabs nor groups; the lowest first
};
