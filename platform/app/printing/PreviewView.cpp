/*
 * Shows a view's printed pages inside its frame, where they can be turned, enlarged and scrolled.
 * Open starts the print job, puts the frame into preview mode and adds the bar and this window;
 * Close undoes that in a fixed order. Input changes the page, the zoom state or the offset, after
 * which the scroll bars are set and the window is painted anew. Sheet rectangles are not stored,
 * but computed from that state, the window and the printer. Painting has the job prepare each page
 * before it draws it.
 */
#include "platform/app/printing/PreviewView.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "platform/app/controls/ScrollBar.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/printing/PrintJob.h"
#include "platform/windows/input/KeptFocus.h"
#include "platform/windows/input/ReadingDirection.h"

IMPLEMENT_DYNCREATE(CPreviewView, CView)

BEGIN_MESSAGE_MAP(CPreviewView, CView)
ON_WM_DESTROY()
ON_WM_SIZE()
ON_WM_ERASEBKGND()
ON_WM_HSCROLL()
ON_WM_VSCROLL()
ON_WM_MOUSEWHEEL()
ON_WM_LBUTTONDOWN()
ON_WM_KEYDOWN()
ON_COMMAND(AFX_ID_PREVIEW_CLOSE, OnPreviewClose)
ON_COMMAND(AFX_ID_PREVIEW_PRINT, OnPreviewPrint)
ON_COMMAND(AFX_ID_PREVIEW_NUMPAGE, OnNumPageChange)
ON_COMMAND(AFX_ID_PREVIEW_NEXT, OnNextPage)
ON_COMMAND(AFX_ID_PREVIEW_PREV, OnPrevPage)
ON_COMMAND(AFX_ID_PREVIEW_ZOOMIN, OnZoomIn)
ON_COMMAND(AFX_ID_PREVIEW_ZOOMOUT, OnZoomOut)
ON_UPDATE_COMMAND_UI(AFX_ID_PREVIEW_NUMPAGE, OnUpdateNumPageChange)
ON_UPDATE_COMMAND_UI(AFX_ID_PREVIEW_NEXT, OnUpdateNextPage)
ON_UPDATE_COMMAND_UI(AFX_ID_PREVIEW_PREV, OnUpdatePrevPage)
ON_UPDATE_COMMAND_UI(AFX_ID_PREVIEW_ZOOMIN, OnUpdateZoomIn)
ON_UPDATE_COMMAND_UI(AFX_ID_PREVIEW_ZOOMOUT, OnUpdateZoomOut)
END_MESSAGE_MAP()

namespace {

/// Around and between the sheets, and one step of scrolling.
int Gap() {
    return ::GetSystemMetrics(SM_CXVSCROLL) * 2 / 3;
}

CRect ClientOf(const CWnd& window) {
    CRect client;
    window.GetClientRect(&client);
    return client;
}

}  // namespace

// ---- life ----

CPreviewView::CPreviewView() = default;

// Defined here, where PrintJob is a complete type; the header only declares it, and job_ needs the
// definition to delete it.
CPreviewView::~CPreviewView() = default;

void CPreviewView::OnGone() {
    CView::OnGone();
    // It lies beside the preview, in the frame.
    if (m_pToolBar) {
        m_pToolBar->DestroyWindow();
    }
}

BOOL CPreviewView::Open(CFrameWnd& frame, CView& original, CView& printed, UINT barId, CPrintPreviewState* state) {
    m_pOrigView = &original;
    m_pPrintView = &printed;
    job_ = std::make_unique<PrintJob>(printed);
    m_pPreviewInfo = &job_->info;
    m_pPreviewInfo->m_bPreview = TRUE;
    if (!job_->Begin()) {
        delete this;
        return FALSE;
    }
    m_nPages = m_nZoomOutPages = std::clamp(m_pPreviewInfo->m_nNumPreviewPages, 1u, 2u);
    m_nCurrentPage =
        std::max(std::min(m_pPreviewInfo->m_nCurPage, m_pPreviewInfo->GetMaxPage()), m_pPreviewInfo->GetMinPage());

    state->lpfnCloseProc = CloseInsteadOfFrame;
    state->pViewActiveOld = frame.GetActiveView();
    if (frame.GetTopLevelFrame()->IsChild(GetFocus())) {
        ::SetFocus(nullptr);  // who types in what hides now goes on afterwards
    }
    frame.OnSetPreviewMode(TRUE, state);
    m_pToolBar = std::make_unique<CPreviewBar>();
    m_pToolBar->Create(&frame, barId);
    // The window begins empty and gets its size from RecalcLayout. job_ has to exist by now, since
    // OnSize measures the sheet on the printer's context. On failure only the parameters are used,
    // as the object counts as gone.
    if (!Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(), &frame, AFX_IDW_PANE_FIRST)) {
        frame.OnSetPreviewMode(FALSE, state);
        return FALSE;
    }
    windows::SetKeyboardUse(m_hWnd, windows::KeyboardUse::Covering);
    state_.reset(state);
    frame.SetActiveView(this);
    frame.RecalcLayout();
    m_pToolBar->UpdateButtons();
    SetCurrentPage(m_nCurrentPage);
    return TRUE;
}

// Frame and state are kept in locals, because the object may be gone once its window is destroyed;
// no member is used after DestroyWindow.
void CPreviewView::Close() {
    CFrameWnd& frame = *GetParentFrame();
    const std::unique_ptr<CPrintPreviewState> state = std::move(state_);
    const bool hasView = job_->HasView();
    job_->End();
    // Out of the way of the view that takes its number back.
    SetDlgCtrlID(0);
    // While that view is still hidden, since whoever had the keyboard before gets it back from the preview.
    frame.SetActiveView(hasView ? state->pViewActiveOld : nullptr);
    frame.OnSetPreviewMode(FALSE, state.get());
    DestroyWindow();
    frame.RecalcLayout();
    frame.SetMessageText(AFX_IDS_IDLEMESSAGE);
}

// Close has already ended the job when it destroys the window, so End must bear a second call.
void CPreviewView::OnDestroy() {
    // When the whole frame goes: now, while the printed view is still there.
    job_->End();
    CView::OnDestroy();
}

// FALSE says that a preview was found in the first pane and closed in the frame's stead.
// Afterwards the pointer is only compared, since its object may be deleted.
BOOL CPreviewView::CloseInsteadOfFrame(CFrameWnd* frame) {
    auto* const preview = dynamic_cast<CPreviewView*>(frame->GetDlgItem(AFX_IDW_PANE_FIRST));
    if (preview) {
        preview->OnPreviewClose();
    }
    return preview == nullptr;
}

// The page is stored first, so that the view can read where the user stopped. A view that still
// exists receives the preview and handles the ending; without one the preview closes itself.
void CPreviewView::OnPreviewClose() {
    m_pPreviewInfo->m_nCurPage = m_nCurrentPage;
    if (job_->HasView()) {
        m_pOrigView->OnEndPrintPreview(&job_->dc, m_pPreviewInfo, CPoint(), this);
    } else {
        Close();
    }
}

void CPreviewView::OnPreviewPrint() {
    // Taken first, because the members may be gone after closing.
    const HWND printed = job_->HasView() ? m_pPrintView->m_hWnd : nullptr;
    OnPreviewClose();
    ::SendMessage(printed, WM_COMMAND, ID_FILE_PRINT, 0);
}

BOOL CPreviewView::PreTranslateMessage(MSG* message) {
    // The letters of the bar work while the keyboard is here. A button lets it stay here, a field wants it.
    MSG forBar = *message;
    // The copy is aimed at the bar's first control; an empty bar has none. Only WM_SYSCHAR gets as
    // far as IsDialogMessage, so Tab and the arrow keys stay with the preview.
    forBar.hwnd = ::GetTopWindow(*m_pToolBar);
    if (message->message != WM_SYSCHAR || !forBar.hwnd || !m_pToolBar->IsDialogMessage(&forBar)) {
        return FALSE;
    }
    if (::SendMessage(::GetFocus(), WM_GETDLGCODE, 0, 0) & DLGC_BUTTON) {
        SetFocus();
    }
    return TRUE;
}

// ---- pages ----

bool CPreviewView::HasPage(UINT page) const {
    // The question is answered by preparing the page, which can change what the job draws next.
    // Whoever draws has to prepare the wanted page right before.
    return job_->PreparePage(page);
}

// Callers pass neighbouring pages unchecked; one that is not there leaves everything as it was.
// With two sheets side by side, page 5 of 5 is still described as one page.
void CPreviewView::SetCurrentPage(UINT page) {
    if (!HasPage(page)) {
        return;
    }
    m_nCurrentPage = page;
    UpdateScrollBars();
    Invalidate();
    OnDisplayPageNumber(page, m_nPages > 1 && HasPage(page + 1) ? 2 : 1);
}

// The description holds a pattern for one page and, after a line break, one for two. With "Page
// %u\nPages %u-%u", page 3 and two sheets give "Pages 3-4". Without a line break Find returns -1,
// Mid starts at 0, and one pattern serves both.
void CPreviewView::OnDisplayPageNumber(UINT page, UINT pagesDisplayed) {
    const CString& all = m_pPreviewInfo->m_strPageDesc;
    const CString pattern = (pagesDisplayed == 1 ? all : all.Mid(all.Find(u'\n') + 1)).SpanExcluding(u"\n");
    CString text;
    text.Format(pattern, page, page + pagesDisplayed - 1);
    GetParentFrame()->SetMessageText(text);
}

void CPreviewView::OnNumPageChange() {
    // The choice is remembered apart from the number shown now, because an enlarged preview shows
    // one sheet and must find its way back to two.
    m_nPages = m_nZoomOutPages = m_nZoomOutPages == 1 ? 2 : 1;
    SetCurrentPage(m_nCurrentPage);
}

void CPreviewView::OnUpdateNumPageChange(CCmdUI* ui) {
    ui->SetText(m_nZoomOutPages == 1 ? u"&Two Pages" : u"One Pa&ge");
    ui->Enable(m_nZoomState == ZOOM_OUT && (m_nPages > 1 || HasPage(m_pPreviewInfo->GetMinPage() + 1)));
}

// ---- sizes and scrolling ----

CSize CPreviewView::SheetSize() const {
    const CDC& printer = job_->dc;
    const double width = printer.GetDeviceCaps(PHYSICALWIDTH);
    const double height = printer.GetDeviceCaps(PHYSICALHEIGHT);
    // By the whole window, so that the sizes do not change with the scroll bars that they bring.
    CRect room;
    GetWindowRect(&room);
    const auto pages = static_cast<int>(m_nPages);
    // The tighter direction decides. A window of 1017 by 822 with a bar of 17, a gap of 11 and one
    // page of 2000 by 4000 printer pixels gives 978 / 2000 = 0.489 across and 800 / 4000 = 0.2
    // down, so the sheet becomes 400 by 800.
    const double whole =
        std::min((room.Width() - ::GetSystemMetrics(SM_CXVSCROLL) - (pages + 1) * Gap()) / (pages * width),
                 (room.Height() - 2 * Gap()) / height);
    const double lifeSize = static_cast<double>(::GetScreenResolution()) / printer.GetDeviceCaps(LOGPIXELSX);
    const double largest = std::max(1.25 * lifeSize, 2 * whole);
    const double scale = m_nZoomState == ZOOM_OUT ? whole : m_nZoomState == ZOOM_IN ? largest : (whole + largest) / 2;
    // At least one pixel, even in a tiny window, so that SetZoomState can divide by the sheet's
    // sides.
    return {std::max(static_cast<int>(width * scale), 1), std::max(static_cast<int>(height * scale), 1)};
}

CSize CPreviewView::StageSize() const {
    const CSize sheet = SheetSize();
    return {static_cast<int>(m_nPages) * (sheet.cx + Gap()) + Gap(), sheet.cy + 2 * Gap()};
}

CRect CPreviewView::GetSheetRect(UINT index) const {
    const CSize sheet = SheetSize();
    // Room left over centres the stage. A client 1000 wide with one sheet of 400 and gaps of 11
    // has 1000 - 422 = 578 to spare, so the sheet begins at 289 + 11 = 300.
    const CSize spare = ClientOf(*this).Size() - StageSize();
    return {CPoint(std::max<int>(spare.cx, 0) / 2 + Gap() + static_cast<int>(index) * (sheet.cx + Gap()) - offset_.x,
                   std::max<int>(spare.cy, 0) / 2 + Gap() - offset_.y),
            sheet};
}

void CPreviewView::OnSize(UINT kind, int width, int height) {
    CView::OnSize(kind, width, height);
    UpdateScrollBars();
    Invalidate();
}

void CPreviewView::UpdateScrollBars() {
    // Showing or hiding a bar resizes the client area, and OnSize calls this method again; the
    // inner call leaves the work to the outer one.
    if (std::exchange(isLayingOut_, true)) {
        return;
    }
    const auto set = [this](int bar, int first, int last, int page, int position) {
        SCROLLINFO info{sizeof info, SIF_RANGE | SIF_PAGE | SIF_POS, first, last, static_cast<UINT>(page), position, 0};
        SetScrollInfo(bar, &info);
    };
    if (m_nZoomState == ZOOM_OUT) {
        // The upright bar turns the pages, where their number is known.
        const UINT first = m_pPreviewInfo->GetMinPage();
        // With an unknown end the range is a single page, which hides the bar. OnDraw sets it
        // again when the last page changes.
        const UINT last =
            m_pPreviewInfo->GetMaxPage() == CPrintInfo::kUnknownPage ? first : m_pPreviewInfo->GetMaxPage();
        offset_ = {};
        set(SB_HORZ, 0, 0, 1, 0);
        set(SB_VERT, static_cast<int>(first), static_cast<int>(last), 1, static_cast<int>(m_nCurrentPage));
    } else {
        // Twice, since each bar takes room from the other direction.
        for (int round = 0; round < 2; ++round) {
            set(SB_HORZ, 0, StageSize().cx - 1, ClientOf(*this).Width(), offset_.x);
            set(SB_VERT, 0, StageSize().cy - 1, ClientOf(*this).Height(), offset_.y);
        }
        // The bars have limited the position, so callers may ask for any offset. A stage of 1000
        // in a client of 600 scrolls from 0 to 400: 450 comes back as 400, and -20 as 0.
        offset_ = {GetScrollPos(SB_HORZ), GetScrollPos(SB_VERT)};
    }
    isLayingOut_ = false;
}

void CPreviewView::ScrollTo(CPoint offset) {
    offset_ = offset;
    UpdateScrollBars();
    Invalidate();
}

void CPreviewView::Scroll(int bar, UINT code) {
    SCROLLINFO info{};
    GetScrollInfo(bar, &info);
    const bool turnsPages = m_nZoomState == ZOOM_OUT;
    const int position = turnsPages ? static_cast<int>(m_nCurrentPage) : info.nPos;
    const int line = turnsPages ? 1 : 3 * Gap();
    const int page = turnsPages ? 1 : static_cast<int>(info.nPage);
    const std::pair<UINT, int> targets[] = {{SB_LINEUP, position - line},
                                            {SB_LINEDOWN, position + line},
                                            {SB_PAGEUP, position - page},
                                            {SB_PAGEDOWN, position + page},
                                            {SB_TOP, info.nMin},
                                            {SB_BOTTOM, info.nMax},
                                            {SB_THUMBTRACK, info.nTrackPos}};
    const auto* const target = std::ranges::find(targets, code, &std::pair<UINT, int>::first);
    if (target == std::end(targets)) {
        return;
    }
    if (!turnsPages) {
        ScrollTo(bar == SB_HORZ ? CPoint(target->second, offset_.y) : CPoint(offset_.x, target->second));
    } else if (bar == SB_VERT) {
        // A target outside the document, like page 0 above page 1, is left for SetCurrentPage to
        // refuse.
        SetCurrentPage(static_cast<UINT>(target->second));
    }
}

void CPreviewView::SetZoomState(UINT state, CPoint focus) {
    // A point on the second sheet makes that page the current one, since only one sheet is shown
    // enlarged. The old rectangle must be measured before the zoom state and the number of sheets
    // change.
    const bool isOnSecond = m_nPages > 1 && focus.x >= GetSheetRect(1).left && HasPage(m_nCurrentPage + 1);
    const CRect before = GetSheetRect(isOnSecond);
    m_nZoomState = state;
    m_nPages = state == ZOOM_OUT ? m_nZoomOutPages : 1;
    const CSize sheet = SheetSize();
    // The spot's place on the new stage, less the client point where it should stay. With a gap of
    // 11, a sheet at 100 and 800 wide, clicked at 500 and enlarged to 2000, gives 11 + 400 * 2000
    // / 800 - 500 = 511. It then begins at 11 - 511 = -500, with the spot again at 500.
    offset_ = CPoint(Gap() + ::MulDiv(focus.x - before.left, sheet.cx, before.Width()) - focus.x,
                     Gap() + ::MulDiv(focus.y - before.top, sheet.cy, before.Height()) - focus.y);
    SetCurrentPage(m_nCurrentPage + isOnSecond);
}

void CPreviewView::OnZoomIn() {
    SetZoomState(std::min(m_nZoomState + 1, ZOOM_IN), m_nZoomState == ZOOM_OUT ? GetSheetRect(0).TopLeft() : CPoint());
}

void CPreviewView::OnZoomOut() {
    SetZoomState(m_nZoomState == ZOOM_IN ? ZOOM_MIDDLE : ZOOM_OUT, CPoint());
}

// ---- input ----

BOOL CPreviewView::OnMouseWheel(UINT, short delta, CPoint) {
    for (int notches = std::abs(wheel_.TurnNotches(delta)); notches > 0; --notches) {
        Scroll(SB_VERT, delta > 0 ? SB_LINEUP : SB_LINEDOWN);
    }
    return TRUE;
}

void CPreviewView::OnLButtonDown(UINT, CPoint point) {
    SetFocus();
    if (GetSheetRect(0).PtInRect(point) || (m_nPages > 1 && GetSheetRect(1).PtInRect(point))) {
        SetZoomState(m_nZoomState == ZOOM_IN ? ZOOM_OUT : m_nZoomState + 1, point);
    }
}

void CPreviewView::OnKeyDown(UINT key, UINT, UINT) {
    struct Step {
        UINT key;
        int bar;
        UINT code;
    };
    constexpr Step kSteps[] = {{VK_UP, SB_VERT, SB_LINEUP},   {VK_DOWN, SB_VERT, SB_LINEDOWN},
                               {VK_LEFT, SB_HORZ, SB_LINEUP}, {VK_RIGHT, SB_HORZ, SB_LINEDOWN},
                               {VK_HOME, SB_VERT, SB_TOP},    {VK_END, SB_VERT, SB_BOTTOM}};
    constexpr std::pair<UINT, UINT> kCommands[] = {{VK_ESCAPE, AFX_ID_PREVIEW_CLOSE},
                                                   {VK_NEXT, AFX_ID_PREVIEW_NEXT},
                                                   {VK_PRIOR, AFX_ID_PREVIEW_PREV},
                                                   {VK_ADD, AFX_ID_PREVIEW_ZOOMIN},
                                                   {VK_SUBTRACT, AFX_ID_PREVIEW_ZOOMOUT}};
    const UINT arrow = InReadingDirection(m_hWnd, key);
    if (const Step* const step = std::ranges::find(kSteps, arrow, &Step::key); step != std::end(kSteps)) {
        Scroll(step->bar, step->code);
    } else if (const auto* const command = std::ranges::find(kCommands, key, &std::pair<UINT, UINT>::first);
               command != std::end(kCommands)) {
        // Sent like a button's command, through the message map. Nothing after it may use the
        // object, since Escape closes the preview.
        SendMessage(WM_COMMAND, command->second);
    } else {
        Default();
    }
}

// ---- painting ----

BOOL CPreviewView::OnEraseBkgnd(CDC* dc) {
    // The sheets are left out here and painted by OnDraw, which avoids flicker; restoring the
    // context lifts the exclusion.
    const int saved = dc->SaveDC();
    for (UINT index = 0; index < m_nPages && HasPage(m_nCurrentPage + index); ++index) {
        dc->ExcludeClipRect(GetSheetRect(index));
    }
    dc->FillSolidRect(ClientOf(*this), ::GetSysColor(COLOR_APPWORKSPACE));
    dc->RestoreDC(saved);
    return TRUE;
}

void CPreviewView::OnDraw(CDC* dc) {
    // Paper is never mirrored.
    const DWORD layout = dc->SetLayout(0);
    const UINT lastPage = m_pPreviewInfo->GetMaxPage();
    for (UINT index = 0; index < m_nPages && job_->PreparePage(m_nCurrentPage + index); ++index) {
        CRect sheet = GetSheetRect(index);
        if (layout & LAYOUT_RTL) {
            // In a mirrored window the rectangle counts from the right and is turned over here. In
            // a client 1000 wide, 100 to 400 moves by 1000 - 400 - 100 = 500 and becomes 600 to
            // 900.
            sheet.OffsetRect(ClientOf(*this).right - sheet.right - sheet.left, 0);
        }
        DrawSheet(*dc, sheet);
    }
    dc->SetLayout(layout);
    // Some views learn only while they print how many pages there are.
    if (m_pPreviewInfo->GetMaxPage() != lastPage) {
        UpdateScrollBars();
    }
}

void CPreviewView::DrawSheet(CDC& dc, const CRect& sheet) {
    CRect edge = sheet;
    edge.InflateRect(1, 1);
    dc.Draw3dRect(edge, ::GetSysColor(COLOR_WINDOWFRAME), ::GetSysColor(COLOR_WINDOWFRAME));

    // Only what can be seen gets pixels, however far the sheet is enlarged.
    CRect shown;
    dc.GetClipBox(&shown);
    shown &= sheet;
    // The bitmap covers only the visible part, so the sheet is placed relative to that. A sheet at
    // (-500, -200), visible from (0, 40) on, starts at (-500, -240) in the bitmap.
    CBitmap pixels;
    if (shown.IsRectEmpty() || !pixels.CreateCompatibleBitmap(&dc, shown.Width(), shown.Height()) ||
        ::StartPreviewPage(job_->dc, pixels, sheet - shown.TopLeft()) <= 0) {
        return;
    }
    job_->DrawPage();
    job_->dc.EndPage();
    // Declared after the bitmap and so destroyed before it, which means the bitmap is no longer
    // selected when it is deleted.
    CDC memory;
    memory.CreateCompatibleDC(&dc);
    memory.SelectObject(&pixels);
    dc.BitBlt(shown.left, shown.top, shown.Width(), shown.Height(), &memory, 0, 0, SRCCOPY);
}
