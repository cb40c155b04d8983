// Several documents in one frame, and how they are printed.

#include <array>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/FindReplaceDialog.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "platform/app/mdi/MDIChildWnd.h"
#include "platform/app/printing/PrintInfo.h"
#include "platform/bars/MenuBar.h"
#include "platform/bars/StatusBar.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/platform/documents.h"

namespace gallery {

namespace {

constexpr int kRows = 120;
// Must divide kRows evenly, as the page count is an integer division: 120 / 40 = 3 pages.
constexpr int kRowsOnPage = 40;
constexpr COLORREF kLine = RGB(150, 160, 175);
constexpr LPCTSTR kNames[] = {u"Alfreds Futterkiste",
                              u"\u0395\u03BB\u03BB\u03B7\u03BD\u03B9\u03BA\u03AC \u039A\u03C1\u03B1\u03C3\u03B9\u03AC",
                              u"\u0421\u0435\u0432\u0435\u0440\u043D\u044B\u0439 \u0447\u0430\u0439",
                              u"A name that is much too long for its column"};
// Windows assigns the number at run time, so the message map needs ON_REGISTERED_MESSAGE, which
// reads it from this variable.
const UINT kFindMessage = ::RegisterWindowMessage(FINDMSGSTRING);

// Holds no data: the document template needs a document class, while the rows are computed by the
// view.
class Sheet : public CDocument {
    DECLARE_DYNCREATE(Sheet)
};
IMPLEMENT_DYNCREATE(Sheet, CDocument)

/// The same drawing for screen and paper: all lengths follow from the context's resolution.
class SheetView : public CView {
    DECLARE_DYNCREATE(SheetView)

public:
    void OnDraw(CDC* dc) override {
        CRect client;
        GetClientRect(&client);
        // The screen shows the first page's rows, 0 to 39.
        DrawRows(*dc, client, 0);
    }
    BOOL OnPreparePrinting(CPrintInfo* info) override {
        // Set before DoPreparePrinting, which takes the page range for the dialog and the preview
        // from it.
        info->SetMaxPage(kRows / kRowsOnPage);
        return DoPreparePrinting(info);
    }
    void OnPrint(CDC* dc, CPrintInfo* info) override {
        // Pages count from 1: page 2 starts at row (2 - 1) * 40 = 40.
        DrawRows(*dc, info->m_rectDraw, static_cast<int>(info->m_nCurPage - 1) * kRowsOnPage);
    }

protected:
    // The dialog is modeless and deletes itself when closed, so it has to come from new. It
    // reports to this view, through OnFindMessage.
    void OnFind() {
        (new CFindReplaceDialog)
            ->Create(TRUE, sought_, nullptr, FR_HIDEUPDOWN | FR_HIDEWHOLEWORD | FR_HIDEMATCHCASE, this);
    }
    LRESULT OnFindMessage(WPARAM, LPARAM dialog) {
        sought_ = CFindReplaceDialog::GetNotifier(dialog)->GetFindString();
        // Any cell may gain or lose its highlight, so the whole view is drawn again.
        Invalidate();
        return 0;
    }
    DECLARE_MESSAGE_MAP()

private:
    void DrawRows(CDC& dc, const CRect& area, int first) const {
        // Dots per inch, the unit of all lengths here. At 96 the font is 13 high, a row 24 and a
        // column 192; at 600 they are 85, 150 and 1200.
        const int inch = dc.GetDeviceCaps(LOGPIXELSY);
        CFont font;
        font.CreateFont(-inch / 7, 0, 0, 0, FW_NORMAL, 0, 0, 0, DEFAULT_CHARSET, 0, 0, 0, 0, u"Arial");
        CFont* const former = dc.SelectObject(&font);
        dc.SetBkMode(TRANSPARENT);
        for (int row = first; row < first + kRowsOnPage; ++row) {
            // Multiplying before dividing keeps rounding from adding up down the page: at 150 dots
            // per inch, row 3 starts at 450 / 4 = 112, not at 3 * 37 = 111.
            CRect cell(CPoint(area.left, area.top + (row - first) * inch / 4), CSize(2 * inch, inch / 4));
            // All texts follow from the row number, so screen and paper agree. Row 10 gives "Order
            // 10258", the third name and "370.30".
            std::array<CString, 3> texts{CString(), kNames[row % std::size(kNames)], CString()};
            texts[0].Format(u"Order %d", 10248 + row);
            texts[2].Format(u"%d.%02d", row * 37 % 900, row * 13 % 100);
            for (const CString& text : texts) {
                // An empty text would be found in every cell, so it is ruled out first.
                const bool isFound = !sought_.IsEmpty() && text.Find(sought_) >= 0;
                dc.FillSolidRect(cell, isFound   ? RGB(255, 240, 150)
                                       : row % 2 ? RGB(236, 242, 250)
                                                 : RGB(255, 255, 255));
                // The negative height, like the negative width below, draws the line inside the
                // cell, where the fill of the next one does not cover it.
                dc.FillSolidRect(cell.left, cell.bottom, cell.Width(), -1, kLine);
                dc.FillSolidRect(cell.right, cell.top, -1, cell.Height(), kLine);
                CRect inside = cell;
                inside.DeflateRect(inch / 20, 0);
                // The loop runs by reference, so the address tells the column: only the third, the
                // amount, is aligned right.
                dc.DrawText(text, inside,
                            DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | (&text == &texts[2] ? DT_RIGHT : DT_LEFT));
                cell.OffsetRect(cell.Width(), 0);
            }
        }
        // The font must leave the context before its destructor runs, since a selected font cannot
        // be deleted.
        dc.SelectObject(former);
    }

    CString sought_;
};
IMPLEMENT_DYNCREATE(SheetView, CView)

BEGIN_MESSAGE_MAP(SheetView, CView)
ON_COMMAND(ID_FILE_PRINT, OnFilePrint)
ON_COMMAND(ID_FILE_PRINT_PREVIEW, OnFilePrintPreview)
ON_COMMAND(ID_DOCUMENTS_FIND, OnFind)
ON_REGISTERED_MESSAGE(kFindMessage, OnFindMessage)
END_MESSAGE_MAP()

class Documents : public CMDIFrameWnd {
public:
    static Documents& Open(int sheets) {
        auto* const frame = new Documents;  // deletes itself
        frame->LoadFrame(IDR_DOCUMENTS_FRAME);
        frame->MoveWindow(40, 40, Page::Scaled(820), Page::Scaled(560));
        frame->ShowWindow(SW_SHOW);
        while (sheets-- > 0) {
            frame->OnNew();
        }
        Invariant(*frame, "only the active child is maximized", [frame] {
            // Walks the children from the top and stops at one that is maximized without being
            // active. Reaching the end, even with no children at all, means the rule holds.
            const CWnd* child = FromHandle(::GetTopWindow(frame->m_hWndMDIClient));
            while (child && (!child->IsZoomed() || child == frame->MDIGetActive())) {
                child = child->GetNextWindow();
            }
            return child == nullptr;
        });
        return *frame;
    }

    void OnUpdateFrameMenu(HMENU alternate) override {
        // The base class comes first, as it exchanges the window's menu when another child becomes
        // active; the menu bar is then rebuilt from the new one.
        CMDIFrameWnd::OnUpdateFrameMenu(alternate);
        menuBar_.CreateFromMenu(::GetMenu(m_hWnd));
    }

protected:
    int OnCreate(LPCREATESTRUCT create) {
        const UINT panes[] = {ID_SEPARATOR};
        // The steps run in order and stop at the first failure. The resulting -1 makes Windows
        // abandon the frame.
        return CMDIFrameWnd::OnCreate(create) != -1 && menuBar_.Create(this) && statusBar_.Create(this) &&
                       statusBar_.SetIndicators(panes, 1)
                   ? 0
                   : -1;
    }
    BOOL PreTranslateMessage(MSG* message) override {
        // Alt with a letter arrives as WM_SYSCHAR. If the menu bar opens a menu for it, the
        // message ends here; otherwise the base class gets it.
        return (message->message == WM_SYSCHAR && menuBar_.OpenByLetter(static_cast<WCHAR>(message->wParam))) ||
               CMDIFrameWnd::PreTranslateMessage(message);
    }
    void OnNew() { sheets_.OpenDocumentFile(nullptr); }
    void OnPageSetup() { AfxGetApp()->OnFilePrintSetup(); }
    DECLARE_MESSAGE_MAP()

private:
    // Belongs to this frame and is not registered with the application, so each frame makes its
    // sheets from its own template.
    CMultiDocTemplate sheets_{IDR_DOCUMENTS_SHEET, RUNTIME_CLASS(Sheet), RUNTIME_CLASS(CMDIChildWnd),
                              RUNTIME_CLASS(SheetView)};
    CMFCMenuBar menuBar_;
    CMFCStatusBar statusBar_;
};

BEGIN_MESSAGE_MAP(Documents, CMDIFrameWnd)
ON_WM_CREATE()
ON_COMMAND(ID_FILE_NEW, OnNew)
ON_COMMAND(ID_FILE_PAGE_SETUP, OnPageSetup)
END_MESSAGE_MAP()

/// Gives the commands one after the other, a picture for each.
template <UINT... kCommands>
bool GiveNext(HWND window) {
    // The closing 0 marks the end of a round: with two commands the calls post the first, post the
    // second, return false, and start over. Each instance of the template has its own counter.
    constexpr UINT kAll[] = {kCommands..., 0};
    static std::size_t next = 0;
    const UINT command = kAll[next++ % std::size(kAll)];
    return command != 0 && ::PostMessage(window, WM_COMMAND, command, 0);
}

// Of the four sheets the active one is minimized, so the tiling that follows has both an icon and
// open children to arrange.
const ShownWindow documents(
    u"Documents", [](CWnd&) { Documents::Open(4).MDIGetActive()->ShowWindow(SW_MINIMIZE); },
    GiveNext<ID_WINDOW_TILE_VERT>);

const ShownWindow preview(
    u"Print preview",
    [](CWnd&) {
        Documents& frame = Documents::Open(1);
        frame.MDIGetActive()->MDIMaximize();
        frame.SendMessage(WM_COMMAND, ID_FILE_PRINT_PREVIEW);
    },
    GiveNext<AFX_ID_PREVIEW_NUMPAGE, AFX_ID_PREVIEW_ZOOMIN>);

const ShownWindow printDialog(u"Print dialog", [](CWnd& owner) {
    // FALSE asks for the print dialog and not the printer setup. The limits have to include the
    // range shown, here pages 1 to 12.
    CPrintDialog dialog(FALSE, PD_NOSELECTION, &owner);
    dialog.m_pd.nMinPage = dialog.m_pd.nFromPage = 1;
    dialog.m_pd.nMaxPage = dialog.m_pd.nToPage = 12;
    dialog.DoModal();
});

const ShownWindow findDialog(u"Find dialog", [](CWnd& owner) {
    (new CFindReplaceDialog)->Create(TRUE, u"Alfreds", nullptr, FR_DOWN, &owner);
});

// FALSE selects the replace form, which also uses the second text. As in the find dialog, the
// object deletes itself.
const ShownWindow replaceDialog(u"Replace dialog", [](CWnd& owner) {
    (new CFindReplaceDialog)->Create(FALSE, u"Alfreds", u"Berglund", 0, &owner);
});

}  // namespace

}  // namespace gallery
