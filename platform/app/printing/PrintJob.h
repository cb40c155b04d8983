#pragma once

#include "platform/app/frames/View.h"
#include "platform/app/printing/PrintInfo.h"

/// A view's way from `OnPreparePrinting` to `OnEndPrinting`, for paper and preview alike.
class PrintJob {
public:
    explicit PrintJob(CView& view) : view_(view), window_(view.m_hWnd) {}
    ~PrintJob() { End(); }
    PrintJob(const PrintJob&) = delete;
    PrintJob& operator=(const PrintJob&) = delete;

    /// False when the view or the user has said no, or there is no printer's context; the user knows then.
    bool Begin();
    /// The view may have gone meanwhile; it is then left alone.
    bool HasView() const { return ::IsWindow(window_); }
    /// Whether there is such a page.
    bool PreparePage(UINT page);
    /// The page that was prepared last, between `StartPage` and `EndPage`.
    void DrawPage();
    void End();

    CPrintInfo info;
    CDC dc;

private:
    void MeasurePage();

    CView& view_;
    HWND window_;
    bool hasBegun_ = false;
};
