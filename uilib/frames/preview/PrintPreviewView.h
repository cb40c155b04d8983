#pragma once

#include "platform/app/printing/PreviewView.h"
#include "uilib/docking/WindowList.h"
#include "uilib/frames/preview/PrintPreviewToolBar.h"

class CZavuFrameRibbon;

/// The print preview of the library's frames: with a toolbar of the library, or with the frame's ribbon in its mode for
/// previews.
class CZavuPrintPreviewView : public CPreviewView {
    DECLARE_DYNCREATE(CZavuPrintPreviewView)

public:
    /// Shows the view's pages in its place: the handler of ID_FILE_PRINT_PREVIEW. FALSE: there is no preview.
    static BOOL Show(CView* view);
    void OnGone() override;

    void RecalcToolbarLayout();

protected:
    void Close() override;
    void OnDisplayPageNumber(UINT page, UINT pagesDisplayed) override;

    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    BOOL OnEraseBkgnd(CDC* dc);
    void OnUpdatePreviewNumPage(CCmdUI* ui);
    DECLARE_MESSAGE_MAP()

    CZavuPrintPreviewToolBar m_wndToolBar;

private:
    void CreateToolBar();
    /// Null unless it stands in for the toolbar.
    CZavuFrameRibbon* GetRibbon() const;
    void RestoreRibbon();

    int m_nOnePageImage = -1;
    int m_nTwoPagesImage = -1;
    CSize m_sizeToolBar{-1, -1};
    CZavuWeakPtr<CWnd> m_pRibbon;
};
