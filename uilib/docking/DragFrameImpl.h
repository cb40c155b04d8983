#pragma once

#include <memory>

#include "uilib/docking/WindowList.h"

class CZavuBaseTabbedBar;
class CZavuDockManager;
class CZavuSmartDockingManager;

/// The feedback of a drag: a rectangle that follows the mouse and snaps to where the window would dock, or a preview of
/// the tab that it would become. With markers, the place marker shows the same. Rectangles are on the screen.
class CZavuDragFrameImpl {
public:
    CZavuDragFrameImpl();
    virtual ~CZavuDragFrameImpl();

    /// A bar or a floating frame.
    void Attach(CWnd* dragged) { m_pDragged = dragged; }
    /// One step, to where the cursor is. The first one waits for the drag distance unless it is forced.
    void TrackMove(BOOL force = FALSE);
    /// Takes the rectangle off the screen; with `clear` the preview too, and forgets the drag.
    void FinishDrag(BOOL clear = TRUE);
    void Reset();

    void PreviewTabAt(CZavuDockingControlBar* pane);
    /// Null: from the pane that shows it.
    void RemovePreviewTab(CZavuDockingControlBar* bar = nullptr);

    /// A rectangle or a preview is showing.
    bool IsShown() const { return m_bFrameShown || HasPreview(); }
    bool HasPreview() const { return m_nPreviewTab != -1; }
    bool EndedOverPreview() const { return m_bEndedOverPreview; }
    CZavuDockingControlBar* GetTarget() const { return m_target; }
    /// Where the window would dock; empty where it would float.
    const CRect& GetPlace() const { return m_rectPlace; }

    CPoint ptLastDrag;
    CRect m_rectDrag;  ///< where the window would float

private:
    CZavuDockManager* GetDockManager() const;
    CZavuSmartDockingManager* GetActiveMarkers() const;
    CRect GetFirstRect() const;
    void FollowCursor(CPoint cursor);
    /// Replaces the frame that is on the screen.
    void PaintFrame(const CRect& rect, int width);
    void EraseFrame();
    void InsertPreviewTab(CZavuBaseTabbedBar* bar);
    void DrawTabOutline(bool erase);

    CWnd* m_pDragged = nullptr;
    CRect m_rectPlace;
    CRect m_rectDrawn;
    int m_nDrawnWidth = 0;
    bool m_bFrameShown = false;
    bool m_bEndedOverPreview = false;
    CZavuWeakPtr<CZavuDockingControlBar> m_target;

    int m_nPreviewTab = -1;
    CZavuWeakPtr<CZavuDockingControlBar> m_previewBar;
    CRect m_rectOutlined;  ///< of the pane whose tab outline is drawn
    bool m_bHidDragged = false;
    std::unique_ptr<CWnd> m_placeholder;
};
