/*
 * Shows recent files beside recent folders, or the files alone across both columns, as dwFlags
 * says. OnInitDialog fills the lists, hides the folders column if it is not wanted and then adds
 * the anchors, so the flags must be set before the dialog is created. The captions are painted by
 * the page itself, both for normal painting and for WM_PRINTCLIENT.
 */
#include "uilib/ribbon/backstage/RibbonBackstagePageRecent.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/drawing/PaintDc.h"
#include "uilib/controls/dialogs/StaticLayout.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/ribbon/backstage/res/resource.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonBackstagePageRecent, CZavuDialog)

BEGIN_MESSAGE_MAP(CZavuRibbonBackstagePageRecent, CZavuDialog)
ON_WM_PAINT()
ON_MESSAGE(WM_PRINTCLIENT, OnPrintClient)
END_MESSAGE_MAP()

CZavuRibbonBackstagePageRecent::CZavuRibbonBackstagePageRecent() : CZavuDialog(IDD_ZAVU_RECENT_PAGE) {
    m_bLibraryTemplate = true;
    // The list has no window yet, so this stores the mode without filling anything.
    wndRecentFolders.SetFoldersMode();
    EnableLayout();
}

void CZavuRibbonBackstagePageRecent::DoDataExchange(CDataExchange* exchange) {
    CZavuDialog::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_RECENT_FILES, wndRecentFiles);
    DDX_Control(exchange, IDC_ZAVU_RECENT_FOLDERS, wndRecentFolders);
}

BOOL CZavuRibbonBackstagePageRecent::OnInitDialog() {
    // The base class runs the data exchange that attaches both list members to their controls;
    // until then they have no window to fill.
    CZavuDialog::OnInitDialog();
    wndRecentFiles.ShowPins((dwFlags & kPins) != 0);
    wndRecentFiles.FillList();
    if (dwFlags & kFolders) {
        wndRecentFolders.ShowPins((dwFlags & kPins) != 0);
        wndRecentFolders.FillList();
    } else {
        HideFolders();
    }
    // Comes after HideFolders, which changes the sizes that the anchors start from.
    AddAnchors();
    return TRUE;
}

/// The files get the room of both columns.
void CZavuRibbonBackstagePageRecent::HideFolders() {
    CRect folders;
    wndRecentFolders.GetWindowRect(&folders);
    for (const int id : {IDC_ZAVU_RECENT_FILES, IDC_ZAVU_RECENT_FILES_LINE}) {
        CWnd* const control = GetDlgItem(id);
        CRect place;
        control->GetWindowRect(&place);
        // Each control keeps its left edge and reaches to the right edge of the folders list. Both
        // values are screen coordinates, so their difference is a valid width: 610 - 10 gives 600.
        control->SetWindowPos(nullptr, 0, 0, folders.right - place.left, place.Height(),
                              SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    for (const int id : {IDC_ZAVU_RECENT_FOLDERS_CAPTION, IDC_ZAVU_RECENT_FOLDERS_LINE, IDC_ZAVU_RECENT_FOLDERS,
                         IDC_ZAVU_RECENT_DIVIDER}) {
        GetDlgItem(id)->EnableWindow(FALSE);
        GetDlgItem(id)->ShowWindow(SW_HIDE);
    }
}

void CZavuRibbonBackstagePageRecent::AddAnchors() {
    using Layout = CZavuStaticLayout;
    auto* const layout = dynamic_cast<Layout*>(m_Impl.GetLayout());
    if (!layout) {
        return;
    }
    // Half of any extra width and all of the extra height. If the page grows by 100 in width, the
    // files list gets 50 wider, and the folders list moves by 50 and gets 50 wider.
    constexpr CSize kHalf(50, 100);
    if (!(dwFlags & kFolders)) {
        // With a single column the files take all of the extra width, and the hidden controls need
        // no anchors.
        layout->AddAnchor(IDC_ZAVU_RECENT_FILES_LINE, Layout::None, Layout::Horizontal);
        layout->AddAnchor(IDC_ZAVU_RECENT_FILES, Layout::None, Layout::Both);
        return;
    }
    layout->AddAnchor(IDC_ZAVU_RECENT_FILES_LINE, Layout::None, Layout::Horizontal, kHalf, kHalf);
    layout->AddAnchor(IDC_ZAVU_RECENT_FILES, Layout::None, Layout::Both, kHalf, kHalf);
    layout->AddAnchor(IDC_ZAVU_RECENT_DIVIDER, Layout::Horizontal, Layout::Vertical, kHalf, kHalf);
    layout->AddAnchor(IDC_ZAVU_RECENT_FOLDERS_CAPTION, Layout::Horizontal, Layout::None, kHalf, kHalf);
    layout->AddAnchor(IDC_ZAVU_RECENT_FOLDERS_LINE, Layout::Horizontal, Layout::Horizontal, kHalf, kHalf);
    layout->AddAnchor(IDC_ZAVU_RECENT_FOLDERS, Layout::Horizontal, Layout::Both, kHalf, kHalf);
}

// ---- captions ----

void CZavuRibbonBackstagePageRecent::OnPaint() {
    CPaintDC dc(this);
    DrawCaptions(dc);
}

LRESULT CZavuRibbonBackstagePageRecent::OnPrintClient(WPARAM dc, LPARAM parts) {
    if (parts & PRF_CLIENT) {
        // The caller supplies the device context, so it is neither created nor released here.
        DrawCaptions(*CDC::FromHandle(reinterpret_cast<HDC>(dc)));
    }
    return 0;
}

void CZavuRibbonBackstagePageRecent::DrawCaptions(CDC& dc) {
    const CZavuSavedDC saved(&dc);
    dc.SetBkMode(TRANSPARENT);
    dc.SelectObject(&GlobalData().fontLarge);
    dc.SetTextColor(CZavuVisualManager::GetInstance()->GetStaticTextColor());
    for (const int id : {IDC_ZAVU_RECENT_FILES_CAPTION, IDC_ZAVU_RECENT_FOLDERS_CAPTION}) {
        const CWnd* const caption = GetDlgItem(id);
        // The hidden folders caption still exists as a control, so finding it is not enough and
        // the flag has to be tested too.
        if (!caption || (id == IDC_ZAVU_RECENT_FOLDERS_CAPTION && !(dwFlags & kFolders))) {
            continue;
        }
        const CString text = windows::TextOf(*caption);
        // The control supplies the text and the place. Its rectangle comes in screen coordinates
        // and has to be converted for drawing on the page.
        CRect place;
        caption->GetWindowRect(&place);
        ScreenToClient(&place);
        // The large font may be taller than the control, so the text is not clipped to its
        // rectangle.
        dc.DrawText(text, &place, DT_SINGLELINE | DT_NOCLIP | DT_END_ELLIPSIS);
    }
}
