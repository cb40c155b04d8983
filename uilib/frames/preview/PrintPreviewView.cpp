#include "uilib/frames/preview/PrintPreviewView.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/mdi/MDIChildWnd.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/frames/FrameRibbon.h"
#include "uilib/frames/res/resource.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

IMPLEMENT_DYNCREATE(CZavuPrintPreviewView, CPreviewView)

BEGIN_MESSAGE_MAP(CZavuPrintPreviewView, CPreviewView)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_ERASEBKGND()
ON_UPDATE_COMMAND_UI(AFX_ID_PREVIEW_NUMPAGE, OnUpdatePreviewNumPage)
END_MESSAGE_MAP()

namespace {

constexpr int kRibbonId = 0xE806;

}  // namespace

// ---- life ----

BOOL CZavuPrintPreviewView::Show(CView* view) {
    auto state = std::make_unique<CPrintPreviewState>();
    if (!view->DoPrintPreview(0, view, RUNTIME_CLASS(CZavuPrintPreviewView), state.get())) {
        return FALSE;
    }
    static_cast<void>(state.release());
    return TRUE;
}

void CZavuPrintPreviewView::Close() {
    RestoreRibbon();  // first, since only a field that shows can have the keyboard back
    CPreviewView::Close();
}

void CZavuPrintPreviewView::OnGone() {
    CPreviewView::OnGone();
    RestoreRibbon();
}

void CZavuPrintPreviewView::RestoreRibbon() {
    if (CZavuFrameRibbon* const ribbon = GetRibbon()) {
        ribbon->SetPrintPreviewMode(FALSE);
    }
}

CZavuFrameRibbon* CZavuPrintPreviewView::GetRibbon() const {
    return dynamic_cast<CZavuFrameRibbon*>(m_pRibbon.Get());
}

int CZavuPrintPreviewView::OnCreate(LPCREATESTRUCT create) {
    if (CPreviewView::OnCreate(create) == -1) {
        return -1;
    }
    const CFrameWnd* const frame =
        dynamic_cast<CMDIChildWnd*>(GetParentFrame()) ? GetTopLevelFrame() : GetParentFrame();
    if (CWnd* const bar = frame->GetDlgItem(kRibbonId); dynamic_cast<CZavuFrameRibbon*>(bar) && IsShown(bar)) {
        m_pRibbon = bar;
        GetRibbon()->SetPrintPreviewMode(TRUE);
    } else {
        CreateToolBar();
    }
    return 0;
}

// ---- the toolbar ----

void CZavuPrintPreviewView::CreateToolBar() {
    const CZavuLocalResource ownResources;
    const UINT images = GlobalData().HasHighColorImages() ? IDB_ZAVU_PRINT_PREVIEW : 0;
    if (!m_wndToolBar.Create(m_pToolBar.get(),
                             WS_CHILD | WS_VISIBLE | CBRS_TOP | CBRS_GRIPPER | CBRS_HIDE_INPLACE | CBRS_TOOLTIPS,
                             AFX_IDW_TOOLBAR) ||
        !m_wndToolBar.LoadToolBar(IDR_ZAVU_PRINT_PREVIEW, 0, 0, TRUE, 0, 0, images)) {
        return;
    }
    m_wndToolBar.SetOwner(this);
    // The last button is only there to bring its image.
    const int spare = m_wndToolBar.CommandToIndex(ID_ZAVU_PREVIEW_TWO_PAGES);
    m_nOnePageImage = m_wndToolBar.GetButton(m_wndToolBar.CommandToIndex(AFX_ID_PREVIEW_NUMPAGE))->GetImage();
    m_nTwoPagesImage = m_wndToolBar.GetButton(spare)->GetImage();
    m_wndToolBar.RemoveButton(spare);
    m_wndToolBar.SetToolBarBtnText(m_wndToolBar.CommandToIndex(AFX_ID_PREVIEW_PRINT));
    m_wndToolBar.SetToolBarBtnText(m_wndToolBar.CommandToIndex(AFX_ID_PREVIEW_CLOSE), nullptr, TRUE, FALSE);
    if (CZavuDockManager* const manager = CZavuGlobalUtils::GetDockManager(GetParentFrame())) {
        manager->AddControlBar(&m_wndToolBar, FALSE);
    }
    RecalcToolbarLayout();
}

void CZavuPrintPreviewView::RecalcToolbarLayout() {
    if (!m_wndToolBar.m_hWnd) {
        return;
    }
    CFrameWnd* const frame = GetParentFrame();
    const CSize size(ClientRectOf(frame).Width(), m_wndToolBar.CalcFixedLayout(TRUE, TRUE).cy);
    m_pToolBar->SetWindowPos(nullptr, 0, 0, size.cx, size.cy, kSizeOnly | SWP_SHOWWINDOW);
    m_wndToolBar.SetWindowPos(nullptr, 0, 0, size.cx, size.cy, kPlaceOnly | SWP_SHOWWINDOW);
    m_pToolBar->m_sizeDefault.cy = size.cy;
    if (std::exchange(m_sizeToolBar, size) != size) {
        frame->RecalcLayout();
    }
}

void CZavuPrintPreviewView::OnSize(UINT kind, int width, int height) {
    CPreviewView::OnSize(kind, width, height);
    RecalcToolbarLayout();
}

void CZavuPrintPreviewView::OnUpdatePreviewNumPage(CCmdUI* ui) {
    CPreviewView::OnUpdateNumPageChange(ui);
    // The button shows what a click would bring.
    const bool showsOnePage = (m_nZoomState == ZOOM_OUT ? m_nPages : m_nZoomOutPages) == 1;
    const int index = m_wndToolBar.CommandToIndex(AFX_ID_PREVIEW_NUMPAGE);
    const int image = showsOnePage ? m_nTwoPagesImage : m_nOnePageImage;
    if (CZavuToolbarButton* const button = m_wndToolBar.GetButton(index); button && button->GetImage() != image) {
        button->SetImage(image);
        m_wndToolBar.InvalidateButton(index);
    }
    if (CZavuFrameRibbon* const ribbon = GetRibbon()) {
        constexpr int kRibbonOnePage = 4;
        constexpr int kRibbonTwoPages = 5;
        ribbon->SetPreviewPagesButton(showsOnePage ? kRibbonTwoPages : kRibbonOnePage, showsOnePage ? u"2" : u"1");
    }
}

// ---- what it shows ----

void CZavuPrintPreviewView::OnDisplayPageNumber(UINT page, UINT pagesDisplayed) {
    if (pagesDisplayed == 1 || m_pPreviewInfo->m_strPageDesc.Find(u'\n') >= 0) {
        CPreviewView::OnDisplayPageNumber(page, pagesDisplayed);
    }
}

BOOL CZavuPrintPreviewView::OnEraseBkgnd(CDC* dc) {
    return CZavuVisualManager::GetInstance()->OnEraseMDIClientArea(dc, ClientRectOf(this)) ||
           CPreviewView::OnEraseBkgnd(dc);
}
