#pragma once

#include <memory>

#include "platform/app/frames/FrameWnd.h"
#include "platform/app/printing/PreviewBar.h"
#include "platform/app/printing/PrintInfo.h"
#include "platform/controls/common/Scrolling.h"

class PrintJob;

inline constexpr UINT ZOOM_OUT = 0;  ///< whole pages
inline constexpr UINT ZOOM_MIDDLE = 1;
inline constexpr UINT ZOOM_IN = 2;

/// Shows another view's pages as they will be printed, in that view's place. The view draws them on the printer's own
/// context, so lines break as they do on paper. Made by `CView::DoPrintPreview`.
class CPreviewView : public CView {
    DECLARE_DYNCREATE(CPreviewView)

public:
    CPreviewView();
    ~CPreviewView() override;
    void OnGone() override;

    /// The first one that is shown; a page that is not there is refused.
    void SetCurrentPage(UINT page);
    /// `focus`, a client point, stays over the same spot of its page as far as that can be.
    void SetZoomState(UINT state, CPoint focus);
    /// The sheet of the first or second page shown, in the client area.
    CRect GetSheetRect(UINT index) const;

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    /// Tells the status bar.
    virtual void OnDisplayPageNumber(UINT page, UINT pagesDisplayed);
    void OnDraw(CDC* dc) override;

    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    BOOL OnEraseBkgnd(CDC* dc);
    void OnHScroll(UINT code, UINT, CScrollBar*) { Scroll(SB_HORZ, code); }
    void OnVScroll(UINT code, UINT, CScrollBar*) { Scroll(SB_VERT, code); }
    BOOL OnMouseWheel(UINT keys, short delta, CPoint screen);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnKeyDown(UINT key, UINT, UINT);

    void OnPreviewClose();
    void OnPreviewPrint();
    void OnNumPageChange();
    void OnNextPage() { SetCurrentPage(m_nCurrentPage + 1); }
    void OnPrevPage() { SetCurrentPage(m_nCurrentPage - 1); }
    void OnZoomIn();
    void OnZoomOut();
    void OnUpdateNumPageChange(CCmdUI* ui);
    void OnUpdateNextPage(CCmdUI* ui) { ui->Enable(HasPage(m_nCurrentPage + m_nPages)); }
    void OnUpdatePrevPage(CCmdUI* ui) { ui->Enable(HasPage(m_nCurrentPage - 1)); }
    void OnUpdateZoomIn(CCmdUI* ui) { ui->Enable(m_nZoomState != ZOOM_IN); }
    void OnUpdateZoomOut(CCmdUI* ui) { ui->Enable(m_nZoomState != ZOOM_OUT); }
    DECLARE_MESSAGE_MAP()
    /// Gives the frame its view back, and destroys this one.
    virtual void Close();

    CView* m_pOrigView = nullptr;
    CView* m_pPrintView = nullptr;
    CPrintInfo* m_pPreviewInfo = nullptr;
    std::unique_ptr<CPreviewBar> m_pToolBar;  ///< there before the preview's own window
    UINT m_nCurrentPage = 1;
    UINT m_nPages = 1;  ///< side by side now
    UINT m_nZoomOutPages = 1;
    UINT m_nZoomState = ZOOM_OUT;

private:
    friend class CView;

    /// On failure the object is gone, and `state` still the caller's.
    BOOL Open(CFrameWnd& frame, CView& original, CView& printed, UINT barId, CPrintPreviewState* state);
    static BOOL CloseInsteadOfFrame(CFrameWnd* frame);

    bool HasPage(UINT page) const;
    CSize SheetSize() const;
    /// All sheets with the gaps around them.
    CSize StageSize() const;
    void UpdateScrollBars();
    void Scroll(int bar, UINT code);
    void ScrollTo(CPoint offset);
    void DrawSheet(CDC& dc, const CRect& sheet);

    std::unique_ptr<PrintJob> job_;
    std::unique_ptr<CPrintPreviewState> state_;
    CPoint offset_;  ///< how far the stage is scrolled
    bool isLayingOut_ = false;
    controls::WheelSteps wheel_;
};
