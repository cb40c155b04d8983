#pragma once

#include "uilib/docking/DockTypes.h"
#include "uilib/docking/WindowList.h"

class CZavuDockManager;
class CZavuMiniFrameWnd;

/// A frame window to which bars dock: it owns a dock manager. Bars in any other window stay where they are put.
class CZavuDockSite {
public:
    /// Null for null, and for a window that is no dock site.
    static CZavuDockSite* Of(CWnd* window) { return dynamic_cast<CZavuDockSite*>(window); }

    virtual CZavuDockManager* GetDockManager() = 0;
    /// Lets the dock manager place the bars, and puts the frame's own content into what they leave.
    virtual void AdjustDockingLayout(HDWP batch = nullptr) = 0;
    /// A floating frame is being dragged. FALSE: it has docked. By default the dock manager decides.
    virtual BOOL OnMoveMiniFrame(CZavuMiniFrameWnd* frame);

    // Asked of the top-level frame before the user's click closes something. FALSE forbids it.
    virtual BOOL OnCloseMiniFrame(CZavuMiniFrameWnd*) { return TRUE; }
    virtual BOOL OnCloseDockingBar(CZavuDockingControlBar*) { return TRUE; }
    /// The frame is on its way out: its panes need not look right any more.
    virtual BOOL IsClosing() const { return FALSE; }

    // ---- frames with documents ----

    virtual BOOL IsMDIChildSite() const { return FALSE; }
    /// Documents are shown as tabs, and panes may become such tabs.
    virtual BOOL AllowsTabbedDocuments() const { return FALSE; }
    /// Answers the child frame that holds the pane now. Null: this is no frame that makes documents of panes.
    virtual CWnd* ControlBarToTabbedDocument(CZavuDockingControlBar*) { return nullptr; }
    /// The way back, to where the pane was docked.
    virtual BOOL TabbedDocumentToControlBar(CZavuDockingControlBar*) { return FALSE; }
    /// Appends the panes that are shown as documents.
    virtual void GetTabbedDocumentPanes(CZavuPaneList&) const {}

    // ---- frames with embedded objects ----

    /// An object is being edited in place, and its own frame shares in the layout.
    virtual BOOL IsHookedForInPlace() const { return FALSE; }

protected:
    ~CZavuDockSite() = default;
};

/// The frame that speaks for a window: an active in-place frame, else the window's top-level frame. May be null.
CFrameWnd* GetLeadingFrame(const CWnd* window);
/// Has a dock site place its bars and its content, unless all layout is held back. Other windows are left alone.
void LayOutDockSite(CWnd* site);
