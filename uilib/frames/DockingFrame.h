#pragma once

#include "uilib/docking/manager/DockManager.h"
#include "uilib/frames/FrameImpl.h"

class COleServerDoc;

/// What every frame of the library adds to `Base`, one of the platform's frame classes: bars that dock, the layout
/// around them, and a caption that the look may draw.
///
/// The members are defined in DockingFrameMembers.h, which the source of each frame class instantiates once.
template <class Base>
class CZavuDockingFrame : public Base, public virtual CZavuDockSite {
public:
    using Base::Base;

    // ---- bars ----

    /// The edges at which bars may dock, and those at which panes may hide.
    BOOL EnableDocking(DWORD alignments) { return m_FrameDockMgr.EnableDocking(alignments); }
    BOOL EnableAutoHideBars(DWORD alignments) { return m_FrameDockMgr.EnableAutoHideBars(alignments); }
    BOOL AddControlBar(CZavuBaseControlBar* bar, BOOL atTail = TRUE);
    BOOL InsertControlBar(CZavuBaseControlBar* bar, CZavuBaseControlBar* target, BOOL after = TRUE) {
        return m_FrameDockMgr.InsertControlBar(bar, target, after);
    }
    void RemoveControlBarFromDockManager(CZavuBaseControlBar* bar, BOOL destroy, BOOL adjustLayout, BOOL autoHide,
                                         CZavuBaseControlBar* replacement = nullptr) {
        m_FrameDockMgr.RemoveControlBar(bar, destroy, adjustLayout, autoHide, replacement);
    }
    void DockControlBar(CZavuBaseControlBar* bar, UINT dockBarId = 0, const RECT* rect = nullptr) {
        m_FrameDockMgr.DockControlBar(bar, dockBarId, rect);
    }
    CZavuBaseControlBar* ControlBarFromPoint(CPoint screen, int sensitivity, BOOL exact = FALSE,
                                             CRuntimeClass* barClass = nullptr) {
        return m_FrameDockMgr.ControlBarFromPoint(screen, sensitivity, exact, barClass, FALSE, nullptr);
    }
    BOOL IsPointNearDockBar(CPoint screen, DWORD& alignment, BOOL& outerEdge) {
        return m_FrameDockMgr.IsPointNearDockSite(screen, alignment, outerEdge);
    }
    /// Hides the bars that give way to an embedded object, or brings them back.
    virtual BOOL ShowControlBars(BOOL show);
    CZavuDockManager* GetDockManager() override { return &m_FrameDockMgr; }

    // ---- layout ----

    void RecalcLayout(BOOL notify = TRUE) override;
    void AdjustDockingLayout(HDWP batch = nullptr) override;
    /// Puts what the frame shows between the bars: here the window numbered AFX_IDW_PANE_FIRST.
    virtual void AdjustClientArea();
    BOOL NegotiateBorderSpace(UINT command, RECT* border) override;
    void OnSetPreviewMode(BOOL preview, CPrintPreviewState* state) override;
    BOOL IsPrintPreview() const { return m_FrameImpl.IsPrintPreview(); }

    /// The document that is being edited inside this frame; null when there is none, and during a print preview.
    virtual COleServerDoc* GetInPlaceActiveItem();
    BOOL IsHookedForInPlace() const override { return this->m_pNotifyHook != nullptr; }

    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    BOOL DestroyWindow() override;

protected:
    CRect GetRoomBetweenBars() const;
    /// Null is nothing to place.
    void PlaceBetweenBars(CWnd* child, const CWnd& order);
    void DestroyMiniFrames();
    /// There is no layout after this.
    void DestroyBars();

    void OnSize(UINT kind, int width, int height);
    void OnSizing(UINT edge, RECT* rect);
    void OnWindowPosChanged(WINDOWPOS* position);
    void OnNcCalcSize(BOOL validRects, NCCALCSIZE_PARAMS* parameters);
    void OnNcPaint();
    BOOL OnNcActivate(BOOL active);
    LRESULT OnNcHitTest(CPoint screen);
    void OnNcMouseMove(UINT hitCode, CPoint screen);
    void OnNcMouseLeave();
    void OnNcLButtonDown(UINT hitCode, CPoint screen);
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    LRESULT OnSetText(WPARAM, LPARAM);
    LRESULT OnIdleUpdate(WPARAM wParam, LPARAM lParam);
    LRESULT OnChangeVisualManager(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

    // The toolbars that the helper owns go before the manager that knows them.
    CZavuDockManager m_FrameDockMgr;
    CZavuFrameImpl m_FrameImpl{this};
    bool m_bMaximizedLast = false;
    bool m_bMinimizedNow = false;
};
