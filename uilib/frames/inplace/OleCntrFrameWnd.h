#pragma once

#include "platform/app/inplace/OleIPFrameWnd.h"
#include "uilib/frames/DockingFrame.h"

extern template class CZavuDockingFrame<COleCntrFrameWnd>;

/// Stands for the host's frame while a document is edited in place: the document's bars dock to it. They go with this
/// object; the window stays the host's.
class CZavuOleCntrFrameWnd : public CZavuDockingFrame<COleCntrFrameWnd> {
    DECLARE_DYNAMIC(CZavuOleCntrFrameWnd)

public:
    explicit CZavuOleCntrFrameWnd(COleIPFrameWnd* inPlaceFrame);
    ~CZavuOleCntrFrameWnd() override;
    void OnGone() override;

    // These also bargain with the host for room.
    void DockControlBar(CZavuBaseControlBar* bar, UINT dockBarId = 0, const RECT* rect = nullptr);
    void RemoveControlBarFromDockManager(CZavuBaseControlBar* bar, BOOL destroy, BOOL adjustLayout, BOOL autoHide,
                                         CZavuBaseControlBar* replacement = nullptr);
    void RecalcLayout(BOOL notify = TRUE) override;
    void AdjustClientArea() override;

    LRESULT OnIdleUpdate(WPARAM wParam, LPARAM lParam);

protected:
    DECLARE_MESSAGE_MAP()

private:
    void TakeBarsAway();
};
