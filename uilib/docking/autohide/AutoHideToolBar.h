#pragma once

#include <memory>
#include <vector>

#include "uilib/docking/autohide/AutoHideButton.h"
#include "uilib/docking/bars/ControlBar.h"

/// Carries the button of an auto-hidden pane on a strip, and slides the pane out when the mouse rests on it. Panes that
/// were tabs of one bar have toolbars that form a group. It is destroyed with its last button, and deletes itself.
class CZavuAutoHideToolBar : public CZavuControlBar {
    DECLARE_DYNCREATE(CZavuAutoHideToolBar)

public:
    ~CZavuAutoHideToolBar() override { m_bOwnsItself = false; }

    /// Null: it could not be made.
    CZavuAutoHideButton* AddAutoHideButton(CZavuDockingControlBar* pane, DWORD alignment);
    // FALSE: the pane has no button here.
    BOOL RemoveAutoHideButton(CZavuDockingControlBar* pane);
    BOOL ShowAutoHideButton(CZavuDockingControlBar* pane, BOOL show);
    void RemoveAllButtons();
    /// It shows while one of its buttons does.
    void UpdateVisibility();
    /// Its panes dock again: where they were, or as tabs of the one that is given.
    void UnSetAutoHideMode(CZavuDockingControlBar* dockNextTo);

    CZavuDockingControlBar* GetFirstPane() const;
    CZavuAutoHideButton* FindButton(const CZavuDockingControlBar* pane) const;
    CZavuAutoHideButton* ButtonFromPoint(CPoint point) const;
    int GetVisibleButtonCount() const;

    /// The others of its group become inactive.
    void SetActiveInGroup(BOOL active) override;
    CSize CalcFixedLayout(BOOL stretch, BOOL horizontal) override;
    CSize CalcDynamicLayout(int length, DWORD mode) override;
    /// It is as long as its button.
    int GetAvailableStretchSize() const override { return 0; }
    int GetAvailableExpandSize() const override { return 0; }
    void DoPaint(CDC* dc) override;
    BOOL IsInControlBarMenu() const override { return FALSE; }
    BOOL ShowBarOptionsMenu(CPoint) override { return FALSE; }

    // ---- screen readers: the children are the visible buttons ----

    BOOL OnSetAccData(LONG child) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;

    static inline UINT m_nHoverDelay = 400;
    static CRuntimeClass* m_pButtonClass;

protected:
    void PostNcDestroy() override;

    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point) { OnLButtonDown(keys, point); }
    void OnTimer(UINT_PTR id);
    LRESULT OnChangeVisualManager(WPARAM, LPARAM);
    DECLARE_MESSAGE_MAP()

private:
    bool OpensOnClick() const;
    CZavuAutoHideButton* GetButtonUnderCursor() const;
    /// Visible ones only, from 1; null: there is none.
    CZavuAutoHideButton* GetButtonOfAccChild(LONG child) const;
    void Press(CZavuAutoHideButton& button);
    void SetHotButton(CZavuAutoHideButton* button);
    void StopHoverTimer();
    /// Its neighbours take over what it is in its group.
    void LeaveGroup();

    std::vector<std::unique_ptr<CZavuAutoHideButton>> m_buttons;
    CZavuAutoHideButton* m_pHotButton = nullptr;
    bool m_bSlidePending = false;
    bool m_bTrackingMouse = false;
    bool m_bMeasureAnew = false;
    bool m_bOwnsItself = false;
};
