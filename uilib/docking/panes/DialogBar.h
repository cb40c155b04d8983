#pragma once

#include "uilib/controls/dialogs/DlgImpl.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/foundation/GlobalData.h"

/// A pane whose content is a dialog template. When it is smaller than that, the content scrolls.
class CZavuDialogBar : public CZavuDockingControlBar, public CZavuLayoutHost {
    DECLARE_SERIAL(CZavuDialogBar)

public:
    ~CZavuDialogBar() override { DestroyOwnWindow(); }

    using CZavuDockingControlBar::Create;
    /// The pane gets the template's size.
    BOOL Create(LPCTSTR caption, CWnd* parent, BOOL hasCaption, LPCTSTR templateName, DWORD style, UINT id,
                DWORD tabbedStyle = kRegularTabs, DWORD controlBarStyle = kBarStyleOfPanes);

    /// Its controls are drawn by the look.
    void EnableVisualManagerStyle(BOOL enable = TRUE) { m_Impl.EnableVisualManagerStyle(enable, FALSE); }
    BOOL IsVisualManagerStyle() const override { return m_Impl.IsVisualManagerStyle(); }
    /// Before the window exists.
    BOOL EnableLayout(BOOL enable = TRUE, CRuntimeClass* layoutClass = nullptr) {
        return m_Impl.EnableLayout(enable, layoutClass, FALSE);
    }
    CZavuControlsLayout* GetLayout() const { return m_Impl.GetLayout(); }
    virtual void AdjustControlsLayout() { m_Impl.AdjustControlsLayout(); }

    void AdjustLayoutArea(CRect& area) const override { area -= m_ptScroll; }

    void AdjustScrollSizes() override;
    BOOL CanScrollHorz(BOOL towardsLeft) const override;
    BOOL CanScrollVert(BOOL towardsTop) const override;
    void ScrollClient(UINT code) override;
    /// Within the range.
    virtual void ScrollBy(CSize distance);
    CPoint GetScrollPosition() const override { return m_ptScroll; }
    BOOL OnGesturePan(const CPoint& from, const CPoint& to, CSize& overPan) override;

    bool m_bScrollingEnabled = true;  ///< before the window exists
    CSize m_sizeLine{GlobalData().Scale(5), GlobalData().Scale(5)};

protected:
    void OnEraseBackground(CDC* dc, CRect rect) override;

    int OnCreate(LPCREATESTRUCT create);
    LRESULT HandleInitDialog(WPARAM wParam, LPARAM lParam);
    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnWindowPosChanging(WINDOWPOS* position);
    void OnPaint() { Default(); }
    BOOL OnEraseBkgnd(CDC* dc);
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    LRESULT OnChangeVisualManager(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

    CZavuDlgImpl m_Impl{*this};

private:
    int HitTestClientPoint(CPoint point);

    CPoint m_ptScroll;
    CSize m_sizeRange;
    CSize m_sizeContent;  ///< 0 by 0: it does not scroll
    bool m_bAdjusting = false;
};
