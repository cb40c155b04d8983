// From the client area's windows to a `CZavuMDILayout`, and back.

#include <algorithm>

#include "platform/app/frames/Document.h"
#include "platform/app/frames/FinishTyping.h"
#include "platform/base/Exception.h"
#include "platform/base/objects/Archive.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/foundation/RegistryPath.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/settings/SettingsSection.h"
#include "uilib/frames/mdi/MDIChildWnd.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/frames/mdi/MainClientAreaWnd.h"

using namespace docking;

namespace {

// Saves the arrangement of the client area's documents to a settings section and rebuilds it from
// there. Both directions pass through Serialize: storing describes the current mode with its
// groups, tabs or windows, while loading reads a whole layout, closes the open documents and then
// recreates children from the stored contents. LoadState has to put the stored scale in place
// before the object is read, because the restoring methods convert their sizes with it. While
// children are recreated, m_bLockUpdates holds back tab refresh, activation and layout, which then
// run once at the end.
constexpr LPCTSTR kValueName = u"MDITabsState";

// The index ends the key, so several areas can share one profile: index 2 gives a key that ends in
// MDIClientArea-2.
CString KeyOf(LPCTSTR profile, UINT index) {
    CString key;
    key.Format(u"%sMDIClientArea-%d", BuildRegistryPath(u"MDIClientArea", profile).GetString(), index);
    return key;
}

CZavuMDILayout::Content ContentOf(CWnd* window) {
    CZavuMDILayout::Content content;
    if (auto* const child = dynamic_cast<CZavuMDIChildWnd*>(window)) {
        CObject* object = nullptr;
        if (const LPCTSTR name = child->GetDocumentName(&object)) {
            content.document = name;
        }
        // Taken over even when there was no name, so the object is released along with the
        // content.
        content.object.reset(object);
        if (const CWnd* const pane = child->GetTabbedControlBar()) {
            content.paneId = pane->GetDlgCtrlID();
        }
    }
    return content;
}

CZavuMDILayout::Group DescribeGroup(const CZavuTabWnd& tabs, const CZavuMDITabOptions& options) {
    CZavuMDILayout::Group group;
    // Ends at the first tab for which IsNewTab holds, so the stored tabs keep the indices they
    // have in the strip.
    for (int index = 0; index < tabs.GetTabCount() && !tabs.IsNewTab(index); ++index) {
        CZavuMDILayout::Tab& tab = group.tabs.emplace_back();
        tab.content = ContentOf(tabs.GetTabWnd(index));
        tabs.GetTabLabel(index, tab.label);
        tab.color = tabs.GetTabBkColor(index);
    }
    group.activeTab = tabs.GetActiveTab();
    group.isActive = tabs.IsActiveInMDITabGroup();
    group.resizeMode = tabs.GetResizeMode();
    group.hasAutoColors = tabs.IsAutoColor();
    group.autoColors = tabs.GetAutoColors();
    group.hasTabsMenu = options.bActiveTabsMenu;
    group.canDragTabs = tabs.m_bTabSwap;
    // A hidden strip reports no border, and the usual one is not to be stored for one screen.
    const int border = tabs.GetTabBorderSize();
    // A negative option stands for the usual size and is stored as it is: -1 with a strip of the
    // usual size is saved as -1, but a strip of 4 where 1 is usual is saved as 4.
    const bool isUsual = options.nBorderSize < 0 && border == CZavuBaseTabWnd::GetUsualBorderSize();
    group.borderSize = group.tabs.empty() || isUsual ? options.nBorderSize : border;
    group.rect = ScreenRectOf(&tabs);
    return group;
}

/// A window that cannot be seen in the area is moved to its corner.
CRect PulledInto(CRect rect, const CRect& area) {
    const CRect caption = StripAt(rect, CBRS_ALIGN_TOP, ::GetSystemMetrics(SM_CYCAPTION));
    // Only the caption counts, since that is what the user can drag the window back by. An empty
    // area tells nothing and leaves the rectangle alone.
    if (!area.IsRectEmpty() && (caption & area).IsRectEmpty()) {
        // The size is kept but cut at the area: in an area from 0,0 to 800,600, a window of 1000
        // by 300 at 900,100 ends up from 0,0 to 800,300.
        rect = CRect(area.TopLeft(), rect.Size()) & area;
    }
    return rect;
}

}  // namespace

BOOL CZavuMainClientAreaWnd::SaveState(LPCTSTR profile, UINT index) {
    const CZavuSettingsSection store(m_hWnd ? KeyOf(profile, index) : CString(), CZavuSettingsSection::kWrite);
    // The scale goes into the same section as the layout, as the stored pixel sizes cannot be
    // converted without it.
    return store && store->WriteObject(kValueName, *this) && CZavuSavedScale::Store(*store);
}

BOOL CZavuMainClientAreaWnd::LoadState(LPCTSTR profile, UINT index) {
    const CZavuSettingsSection store(KeyOf(profile, index), CZavuSettingsSection::kRead);
    if (!m_hWnd || !store) {
        return FALSE;
    }
    // Replaces the scale just for the duration of the reading.
    const CZavuScopedValue scale(m_savedScale, CZavuSavedScale(*store));
    return store->ReadObject(kValueName, *this);
}

void CZavuMainClientAreaWnd::Serialize(CArchive& archive) {
    if (archive.IsStoring()) {
        DescribeLayout().Serialize(archive);
        return;
    }
    CZavuMDILayout layout;
    // The reader starts from the current options, so whatever the archive does not set keeps its
    // present value.
    layout.options = m_options;
    // Read in full before a document is closed: an archive that fails midway throws while the
    // documents are still open.
    layout.Serialize(archive);
    if (!CloseDocuments()) {
        throw CArchiveException(CArchiveException::genericException);
    }
    RestoreLayout(layout);
}

CZavuMDILayout CZavuMainClientAreaWnd::DescribeLayout() {
    CZavuMDILayout layout;
    layout.options = m_options;
    layout.hasTabs = m_bMDITabs;
    layout.hasGroups = m_bTabGroups;
    layout.areTabsShown = m_bTabsShown;
    layout.groupAlign = m_nGroupAlign;
    layout.minGroupSize = m_nMinGroupSize;
    layout.newGroupZone = m_nNewGroupZone;
    if (m_bMDITabs || m_bTabGroups) {
        // Without groups, the single tab window is stored as a layout of one group.
        for (const CZavuTabWnd* const tabs : m_bTabGroups ? m_lstGroups : std::vector{&m_wndMDITabs}) {
            layout.groups.push_back(DescribeGroup(*tabs, m_options));
        }
        return layout;
    }
    // GetChildren runs from the top window down. Reversed, the lowest is stored first, and
    // recreating in that order makes the topmost last.
    for (CZavuMDIChildWnd* const child : GetChildren().Reversed()) {
        CZavuMDILayout::Window window{ContentOf(child), {}, child->m_hWnd == GetActiveChild()};
        // RestoreChild could not bring back a child that has neither a document name nor a pane.
        if (!window.content.document.IsEmpty() || window.content.paneId != CZavuMDILayout::kNoPane) {
            child->GetWindowPlacement(&window.placement);
            layout.windows.push_back(std::move(window));
        }
    }
    return layout;
}

bool CZavuMainClientAreaWnd::CloseDocuments() {
    // First, since whoever stores what was typed may close documents.
    if (!FinishTyping()) {
        return false;
    }
    // One that also shows in a pane or another main window stays open, with its changes.
    const auto staysOpen = [this](const CDocument* document) {
        return std::ranges::any_of(document->GetViews(), [this](const CView* view) { return !IsChild(view); });
    };
    // All are asked before the first is closed.
    std::vector<CDocument*> documents;
    for (CZavuMDIChildWnd* const child : GetChildren()) {
        child->ClosePrintPreview();
        CDocument* const document = child->GetActiveDocument();
        // A document with several children here is listed once, so the user is asked about it
        // once.
        if (document && !staysOpen(document) && std::ranges::count(documents, document) == 0) {
            documents.push_back(document);
        }
    }
    if (!std::ranges::all_of(documents, &CDocument::SaveModified)) {
        return false;
    }
    // Having been asked, none asks again; one that stays open all the same still has its changes.
    std::erase_if(documents, [](CDocument* document) { return !document->IsModified(); });
    for (CDocument* const document : documents) {
        // CloseAllChildren also stops at a visible child whose document is modified, so the
        // cleared flags let it go on to the rest.
        document->SetModifiedFlag(FALSE);
    }
    CloseAllChildren();
    for (CZavuMDIChildWnd* const child : GetChildren()) {
        // The list may hold pointers to documents that are gone by now, so they are compared but
        // not followed. A child without a document gives null, which is never in the list.
        if (CDocument* const document = child->GetActiveDocument(); std::ranges::count(documents, document) > 0) {
            document->SetModifiedFlag();
        }
    }
    return GetChildren().IsEmpty();
}

// A negative size is the marker for the usual border, not a number of pixels, and must not be
// scaled.
int CZavuMainClientAreaWnd::ConvertBorder(int savedSize) const {
    return savedSize < 0 ? savedSize : m_savedScale.Convert(savedSize);
}

void CZavuMainClientAreaWnd::RestoreLayout(const CZavuMDILayout& layout) {
    m_lstRestoredDocs.clear();
    // Larger ones would push groups out of sight. A frame that has not been laid out yet tells nothing.
    const CRect area = ClientRectOf(this);
    const int room = layout.groupAlign == AlignSideBySide ? area.Width() : area.Height();
    // At least two sharers are assumed, even for one group. With 1000 pixels side by side and two
    // groups the limit is 500: a saved minimum of 600 is ignored and the current one stays, while
    // 300 is taken over.
    const int sharers = std::max(static_cast<int>(layout.groups.size()), 2);
    const int largest = (area.IsRectEmpty() ? ::GetSystemMetrics(SM_CYSCREEN) : room) / sharers;
    const int groupSize = m_savedScale.Convert(layout.minGroupSize);
    const int groupZone = m_savedScale.Convert(layout.newGroupZone);
    m_nMinGroupSize = groupSize <= largest ? groupSize : m_nMinGroupSize;
    m_nNewGroupZone = groupZone <= largest ? groupZone : m_nNewGroupZone;
    CZavuMDITabOptions options = layout.options;
    options.nBorderSize = ConvertBorder(options.nBorderSize);
    m_options = options;
    // Tabs win when both flags are set; with neither, SwitchMDITabs gets FALSE and leaves plain
    // windows.
    if (layout.hasGroups && !layout.hasTabs) {
        SwitchMDITabGroups(TRUE, options);
    } else {
        SwitchMDITabs(layout.hasTabs, options);
    }

    HWND active = nullptr;
    {
        // Refresh, ActivateChildTab and CalcWindowRect return at once under this lock, so a new
        // child gets no tab by itself and RestoreGroup can put it in its saved group and order.
        const CZavuScopedValue locked(m_bLockUpdates, true);
        RestoreChildWindows(layout.windows);
        for (const CZavuMDILayout::Group& saved : layout.groups) {
            CZavuTabWnd* const tabs = m_bTabGroups ? CreateTabWnd(nullptr) : &m_wndMDITabs;
            if (!tabs) {
                continue;
            }
            RestoreGroup(saved, *tabs);
            const CWnd* const inFront = tabs->GetActiveWnd();
            // The first group with a window supplies the one to activate, until a group saved as
            // active replaces it.
            if (inFront && (saved.isActive || !active)) {
                active = inFront->m_hWnd;
            }
            // A group is listed once it has a window in front; one that got no documents back is
            // deleted.
            if (m_bTabGroups && inFront) {
                m_lstGroups.push_back(tabs);
            } else if (m_bTabGroups) {
                DeleteGroup(tabs);
            }
        }
    }
    if (m_bTabGroups) {
        m_nGroupAlign = layout.groupAlign;
        UpdateResizeBars();
    }
    // With the lock gone, this gives tabs to children that got none above. Activation comes last
    // because a refresh may itself activate a child.
    RefreshMDITabs(TRUE);
    RecalcFrameLayout();
    ActivateChildTab(active);
}

void CZavuMainClientAreaWnd::RestoreGroup(const CZavuMDILayout::Group& saved, CZavuTabWnd& tabs) {
    // ApplyTabOptions takes its settings from m_options, so the group's own values have to be
    // there first.
    m_options.bAutoColors = saved.hasAutoColors;
    m_options.bActiveTabsMenu = saved.hasTabsMenu;
    m_options.bTabDrag = saved.canDragTabs;
    m_options.nBorderSize = ConvertBorder(saved.borderSize);
    ApplyTabOptions(&tabs);
    // Before the tabs, whose own colours a new table would wipe out.
    CArray<COLORREF, COLORREF> colors;
    for (const COLORREF color : saved.autoColors) {
        colors.Add(color);
    }
    if (!colors.IsEmpty()) {
        tabs.SetAutoColors(colors);
    }
    // Only the groups' sizes count: the layout shares out the room that there is now.
    tabs.SetWindowPos(nullptr, 0, 0, saved.rect.Width(), saved.rect.Height(), kSizeOnly);

    int activeTab = 0;
    for (int index = 0; index < std::ssize(saved.tabs); ++index) {
        const CZavuMDILayout::Tab& tab = saved.tabs[index];
        CZavuMDIChildWnd* const child = RestoreChild(tab.content, true);
        // A child that already has a group, or a tab in this window, is passed over so that it
        // does not get a second one.
        if (!child || child->m_pTabGroup || tabs.GetTabFromHwnd(child->m_hWnd) >= 0) {
            continue;
        }
        if (m_bTabGroups) {
            child->m_pTabGroup = &tabs;
        }
        tabs.AddTab(child, tab.label);
        const int added = tabs.GetTabFromHwnd(child->m_hWnd);
        tabs.SetTabBkColor(added, tab.color);
        // Lost tabs shift the indices. If tab 2 was active and tab 1 is lost, tab 2 comes back at
        // index 1 and that is activated; if tab 2 is lost as well, the nearest restored tab before
        // it is taken.
        activeTab = index <= saved.activeTab ? added : activeTab;
    }
    tabs.SetActiveTab(activeTab);
}

void CZavuMainClientAreaWnd::RestoreChildWindows(const std::vector<CZavuMDILayout::Window>& windows) {
    bool isMaximized = false;
    HWND active = nullptr;
    for (const CZavuMDILayout::Window& saved : windows) {
        CZavuMDIChildWnd* const child = RestoreChild(saved.content, false);
        if (!child) {
            continue;
        }
        WINDOWPLACEMENT placement = saved.placement;
        // From the first maximized window on, the later ones are maximized too, whatever state was
        // saved for them.
        isMaximized = isMaximized || placement.showCmd == SW_SHOWMAXIMIZED;
        // SetWindowPlacement fails unless the length is the size of the structure.
        placement.length = sizeof placement;
        placement.showCmd = isMaximized ? SW_SHOWMAXIMIZED : placement.showCmd;
        // Converted first, so that the rectangle is compared with the area in the pixels of the
        // present scale.
        placement.rcNormalPosition = PulledInto(m_savedScale.Convert(placement.rcNormalPosition), ClientRectOf(this));
        child->SetWindowPlacement(&placement);
        active = saved.isActive ? child->m_hWnd : active;
    }
    SendMessage(WM_MDIACTIVATE, reinterpret_cast<WPARAM>(active));
}

CZavuMDIChildWnd* CZavuMainClientAreaWnd::RestoreChild(const CZavuMDILayout::Content& content, bool tellsFirst) {
    CZavuMDIFrameWnd* const frame = GetFrame();
    if (!frame) {
        return nullptr;
    }
    // The document name takes precedence over the pane. An ID that leads to no docking pane gives
    // null, and the callers skip that child.
    if (content.document.IsEmpty()) {
        CZavuBaseControlBar* const bar = content.paneId != CZavuMDILayout::kNoPane
                                             ? frame->GetControlBar(static_cast<UINT>(content.paneId))
                                             : nullptr;
        auto* const pane = dynamic_cast<CZavuDockingControlBar*>(bar);
        return pane ? frame->ControlBarToTabbedDocument(pane) : nullptr;
    }
    // RestoreLayout empties this list, so "first" means first within one restore. The object is
    // only lent to the frame; the content keeps it.
    if (tellsFirst && std::ranges::count(m_lstRestoredDocs, content.document) == 0) {
        m_lstRestoredDocs.push_back(content.document);
        return frame->CreateFirstDocumentWindow(content.document, content.object.get());
    }
    return frame->CreateDocumentWindow(content.document, content.object.get());
}
