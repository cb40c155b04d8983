#pragma once

#include <vector>

#include "platform/controls/common/Scrolling.h"
#include "uilib/controls/dialogs/DlgImpl.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"

class CZavuRibbonBackstageViewPanel;

/// The backstage: a child of the frame that covers everything below the ribbon's tabs. While it is there, the frame's
/// other children are hidden. It is made with `new` and deletes itself with its window.
class CZavuRibbonBackstageView : public CZavuRibbonPanelMenuBar, public CZavuBackstageHost {
    DECLARE_DYNAMIC(CZavuRibbonBackstageView)

public:
    /// It shows a copy of the panel.
    CZavuRibbonBackstageView(CZavuRibbonBar* ribbonBar, CZavuRibbonBackstageViewPanel* panel);

    /// After FALSE the object is gone.
    virtual BOOL Create();
    /// Where it belongs, in the frame's client area.
    void GetViewRect(CRect& place) const;
    /// Hides the frame's other children, or brings them back.
    void ShowBackstage(BOOL show);

    BOOL PreTranslateMessage(MSG* message) override;
    void Deactivate() override;
    BOOL IsBackstageView() const override { return TRUE; }

protected:
    void PostNcDestroy() override;

    int OnCreate(LPCREATESTRUCT create);
    void OnClose();
    void OnDestroy();
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    BOOL OnMouseWheel(UINT keys, short delta, CPoint screen);
    DECLARE_MESSAGE_MAP()

private:
    /// Null: the bar is in none, or has no window any more.
    CFrameWnd* GetFrame() const;
    bool IsFrameGoing() const;
    void Uncover();
    void HideSiblings(const CWnd& frame);
    void ShowSiblings();

    controls::WheelSteps m_wheel;
    std::vector<HWND> hiddenWindows;  ///< in the order in which they were hidden
    bool m_coversFrame = false;
};
