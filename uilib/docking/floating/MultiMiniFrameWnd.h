#pragma once

#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/tree/BarContainerManager.h"

/// A floating frame for any number of panes, which share its client area through a layout tree. While a pane that has
/// left remembers its place here, the empty frame is kept, hidden.
class CZavuMultiMiniFrameWnd : public CZavuMiniFrameWnd {
    DECLARE_SERIAL(CZavuMultiMiniFrameWnd)

public:
    CZavuMultiMiniFrameWnd() { m_bHoldsToolBar = false; }
    ~CZavuMultiMiniFrameWnd() override;

    CZavuBarContainerManager& GetContainerManager() { return m_tree; }

    // ---- its panes ----

    /// Only the first pane comes in this way.
    void AddControlBar(CZavuBaseControlBar* bar) override;
    /// The frame never destroys itself in here.
    void RemoveControlBar(CZavuBaseControlBar* bar, BOOL destroyWhenEmpty = FALSE,
                          BOOL hideWhenEmptied = FALSE) override;
    void ReplaceControlBar(CZavuBaseControlBar* former, CZavuBaseControlBar* bar) override;
    /// Only registers the bar as floating: a floating frame has no bar list.
    virtual BOOL InsertControlBar(CZavuBaseControlBar* bar, CZavuBaseControlBar* existing, BOOL after = TRUE);
    CZavuBaseControlBar* GetControlBar() const override;
    CZavuBaseControlBar* GetFirstVisibleBar() const override;
    CZavuBarList GetBars() const override;
    int GetControlBarCount() const override { return m_tree.GetPanes().GetCount(); }
    int GetVisibleBarCount() const override { return m_tree.GetVisibleBarCount(); }
    CZavuBaseControlBar* ControlBarFromPoint(CPoint point, int sensitivity, BOOL visibleOnly) override;
    void OnShowControlBar(CZavuDockingControlBar* pane, BOOL show) override;
    void UpdateContainerForBar(CZavuDockingControlBar* pane) override;
    void ReplaceContainerBar(CZavuDockingControlBar* pane, CZavuDockingControlBar* tabbedBar) override;

    // ---- looks and layout ----

    /// That of its only visible pane, else the program's name.
    CString GetCaptionText() const override;
    /// A pane that shows alone has no caption of its own.
    void AdjustBarFrames() override;
    void ReframeBars() override;
    void RecalcLayout() override;
    void AdjustLayout() override {}
    /// Panes that cannot be closed stay, and the frame with them.
    void CloseMiniFrame() override;

    // ---- panes that dock into it ----

    void GetDockingRectAtPoint(CWnd* dragged, CPoint point, CRect& rect, BOOL& asTab,
                               CZavuDockingControlBar** target) override;
    /// Beside the pane under the cursor. TRUE: it was NOT docked.
    virtual BOOL DockBarAtCursor(CZavuDockingControlBar* pane);
    /// Beside one of its panes. FALSE: refused; a pane that has left its place by then floats alone.
    BOOL InsertBeside(CZavuDockingControlBar* pane, CZavuDockingControlBar* target, DWORD alignment);
    /// Takes the visible panes of another frame, where the cursor is. TRUE: NOTHING was merged.
    virtual BOOL MergeFrame(CZavuMiniFrameWnd* other, int method);
    /// Where the pane was when it last floated here. FALSE: it is where it was, or floats alone.
    virtual BOOL RestoreBarToRecentContainer(CZavuDockingControlBar* pane);

    // ---- docking its panes ----

    BOOL CanBeAttached() const override { return m_tree.CanBeAttached(); }
    BOOL CanBeDockedToBar(const CZavuBaseControlBar* target) const override;
    CZavuDockingControlBar* FindDockTarget(BOOL& docked) override;
    BOOL EndDragging(int dropKind, CZavuBaseControlBar* target, int method) override;
    void DockToRecentSite() override;
    virtual void DockBarToRecentSite(CZavuDockingControlBar* pane);
    void SaveRecentFloatingRect() override;

    // ---- saved state ----

    BOOL SaveState(LPCTSTR profile = nullptr, int index = -1) override;
    BOOL LoadState(LPCTSTR profile = nullptr, int index = -1) override;
    void Serialize(CArchive& archive) override;
    void SetDockState(CZavuDockManager* manager) override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    void OnSizing(UINT, RECT*) { Default(); }
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    LRESULT OnCheckEmptyState(WPARAM, LPARAM);
    DECLARE_MESSAGE_MAP()

private:
    /// After panes came or went.
    void OnPanesChanged();
    bool DockBeside(CZavuDockingControlBar* target, int method);
    bool DockAsTabs(CZavuDockingControlBar* target, int method);
    /// The panes that show, each with its place here noted.
    CZavuPaneList PrepareToLeave();
    bool DockAtEdge(CZavuDockManager& manager);
    /// After its visible panes have left: the frame goes, or waits hidden where it last rested.
    void StandDown();

    CZavuBarContainerManager m_tree;
    bool m_bAwaitsPanes = false;  ///< between loading and `SetDockState`; it lists panes that are still elsewhere
};
