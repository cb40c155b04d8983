/*
 * Shows a list of property pages as a child sheet that fills the dialog. A click on a page's
 * control is sent on to the top-level frame as a command, and the page's controls are then updated
 * from that frame, so the pages keep no settings themselves.
 */
#include "tools/gallery/exhibits/ribbon/OptionsPage.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/exhibits/ribbon/resource.h"

namespace gallery {

IMPLEMENT_DYNCREATE(OptionsPage, CZavuDialog)

BEGIN_MESSAGE_MAP(OptionsPage, CZavuDialog)
ON_WM_SIZE()
END_MESSAGE_MAP()

OptionsPage::Commands::Commands(UINT id, LPCTSTR title) : CZavuPropertyPage(id) {
    m_title = Localized(title);
    // Points into m_title, which must therefore live as long as the page and not be changed
    // afterwards.
    m_psp.pszTitle = m_title;
    m_psp.dwFlags |= PSP_USETITLE;
}

BOOL OptionsPage::Commands::OnInitDialog() {
    CZavuPropertyPage::OnInitDialog();
    Translate(*this);
    return TRUE;
}

BOOL OptionsPage::Commands::OnSetActive() {
    // The commands may have changed state elsewhere while the page was hidden.
    UpdateDialogControls(GetTopLevelFrame(), FALSE);
    return CZavuPropertyPage::OnSetActive();
}

BOOL OptionsPage::Commands::OnCommand(WPARAM wParam, LPARAM lParam) {
    // Only a control's notification has a window handle in lParam; anything else takes the usual
    // way.
    if (!lParam || HIWORD(wParam) != BN_CLICKED) {
        return CZavuPropertyPage::OnCommand(wParam, lParam);
    }
    CFrameWnd* const editor = GetTopLevelFrame();
    // LOWORD alone makes it look like a choice from a menu. It is sent, not posted, so the editor
    // has handled it before the controls are updated.
    editor->SendMessage(WM_COMMAND, LOWORD(wParam));
    UpdateDialogControls(editor, FALSE);
    return TRUE;
}

OptionsPage::OptionsPage()
    : CZavuDialog(IDD_SKETCH_INFO), m_view(IDD_SKETCH_VIEW, u"View"), m_grid(IDD_SKETCH_GRID, u"Grid") {
    EnableVisualManagerStyle(TRUE);
    // The sheet is a member and must not delete itself along with its window.
    m_sheet.m_bAutoDestroy = FALSE;
    m_sheet.SetLook(CZavuPropertySheet::LookList, -1);
    m_sheet.EnableVisualManagerStyle(TRUE);
    m_sheet.AddListCaption(Localized(u"Options"), 0);
    for (Commands* const page : {&m_view, &m_grid}) {
        m_sheet.AddPage(page);
    }
}

BOOL OptionsPage::OnInitDialog() {
    m_sheet.Create(this, WS_CHILD | WS_VISIBLE);
    return CZavuDialog::OnInitDialog();
}

void OptionsPage::OnSize(UINT kind, int width, int height) {
    CZavuDialog::OnSize(kind, width, height);
    // WM_SIZE can arrive before OnInitDialog has created the sheet.
    if (m_sheet.m_hWnd) {
        m_sheet.MoveWindow(0, 0, width, height);
    }
}

}  // namespace gallery
