/*
 * Opens two modal windows: a dialog that can be resized and can change the look of the whole
 * program, and a wizard of three white pages. Each is described by one function that opens it and
 * one that moves it on to its next state and returns false at the end. The opening functions block
 * in DoModal(), so the stepping functions work from outside, with messages to the window handle.
 * In the dialog a choice in the list leads to OnLookChosen(), which installs either SandLook or
 * the look found at the start.
 */
#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/ListBox.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "platform/app/dialogs/PropertySheet.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/res/resource.h"
#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/dialogs/StaticLayout.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/themes/VisualManager.h"

namespace gallery {

namespace {

/// Differs from the classic look where a dialog shows it: in its ground and its frame.
class SandLook : public CZavuVisualManager {
    DECLARE_DYNCREATE(SandLook)

public:
    // The brush is a member, so the pointer is good only while this look exists.
    CBrush* GetDialogBackgroundBrush(CWnd*) override { return &sand_; }
    BOOL IsOwnerDrawFrameCaption() override { return TRUE; }
    // Draws the whole frame itself: ground, title and caption buttons, in coordinates of the
    // window and with the client area cut out. An empty limit means that the full frame is drawn.
    // The result TRUE tells the caller that nothing is left to paint.
    BOOL OnNcPaintFrame(CWnd* window, const CObList& buttons, CRect limit) override;

private:
    static constexpr COLORREF kFrame = RGB(196, 164, 108);

    CBrush sand_{RGB(246, 236, 214)};
};
IMPLEMENT_DYNCREATE(SandLook, CZavuVisualManager)

BOOL SandLook::OnNcPaintFrame(CWnd* window, const CObList& buttons, CRect limit) {
    CRect frame;
    window->GetWindowRect(&frame);
    CRect client;
    window->GetClientRect(&client);
    window->ClientToScreen(&client);
    // The client rectangle has to be moved first, because moving the frame sets its own left and
    // top to 0. With a window at (100, 50) and its client area at (108, 81), the client rectangle
    // then starts at (8, 31) and the frame at (0, 0).
    client.OffsetRect(-frame.left, -frame.top);
    frame.OffsetRect(-frame.left, -frame.top);

    CWindowDC dc(window);
    dc.ExcludeClipRect(&client);
    if (!limit.IsRectEmpty()) {
        dc.IntersectClipRect(&limit);
    }
    dc.FillSolidRect(&frame, kFrame);
    CString title;
    window->GetWindowText(title);
    // Here client.left is the width of the border and client.top the height of everything above
    // the client area. With 8 and 31 the title starts at 8 + 31 / 4 = 15.
    CRect caption(client.left + client.top / 4, frame.top, client.right, client.top);
    CFont* const former = dc.SelectObject(GetBoldFont());
    dc.SetBkMode(TRANSPARENT);
    dc.DrawText(title, &caption, DT_SINGLELINE | DT_VCENTER);
    dc.SelectObject(former);

    // GetNext() returns the current entry and moves the place on, so the loop has no step of its
    // own. The cast below requires that the list holds nothing but caption buttons.
    for (POSITION place = buttons.GetHeadPosition(); place;) {
        const auto& button = static_cast<const CZavuCaptionButton&>(*buttons.GetNext(place));
        const CRect rect = button.GetRect();
        // The pressed colour is used only while the button also has m_bHasFocus; otherwise the
        // ground of the frame stays visible behind the glyph.
        if (button.m_bHasFocus) {
            dc.FillSolidRect(&rect, button.m_bPressed ? RGB(150, 116, 60) : RGB(222, 196, 148));
        }
        const int glyph = button.m_nHitCode == CZavuFrameCaptionButton::kClose ? CZavuMenuImages::kClose
                          : window->IsZoomed()                                 ? CZavuMenuImages::kLargeArrowDown
                                                                               : CZavuMenuImages::kLargeArrowUp;
        CZavuMenuImages::DrawCentered(&dc, glyph, rect,
                                      button.m_bButtonEnabled ? CZavuMenuImages::kBlack : CZavuMenuImages::kGray);
    }
    return TRUE;
}

class ThemedDialog : public CZavuDialog {
public:
    explicit ThemedDialog(CWnd* parent) : CZavuDialog(IDD_THEMED, parent) {
        EnableVisualManagerStyle(TRUE, TRUE);
        // OnInitDialog() dereferences the result of GetLayout(), so the layout has to be enabled
        // before the dialog is initialised.
        EnableLayout();
        m_Impl.m_bRememberPlacement = TRUE;
    }

    BOOL OnInitDialog() override {
        CZavuDialog::OnInitDialog();
        using Layout = CZavuStaticLayout;
        auto& layout = static_cast<Layout&>(*m_Impl.GetLayout());
        // The first value says how a control moves and the second how it grows when the dialog
        // does. The search box gets wider, the list below takes up both directions, the row of
        // options moves down, and the two buttons keep to the lower right corner.
        layout.AddAnchor(IDC_SEARCH, Layout::None, Layout::Horizontal);
        layout.AddAnchor(IDC_FOUND, Layout::None, Layout::Both);
        for (const UINT id : {IDC_CASE, IDC_PLACE, IDC_LOOK}) {
            layout.AddAnchor(id, Layout::Vertical, Layout::None);
        }
        layout.AddAnchor(IDOK, Layout::Both, Layout::None);
        layout.AddAnchor(IDCANCEL, Layout::Both, Layout::None);

        for (const LPCTSTR name : {u"dbo.Customers", u"dbo.CustomerOrders", u"dbo.CustomersByCity"}) {
            SendDlgItemMessage(IDC_FOUND, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(name));
        }
        // The order counts: OnLookChosen() and GrowThenRecolor() both take index 1 to be the sand
        // look.
        for (const LPCTSTR name : {u"As before", u"Sand"}) {
            SendDlgItemMessage(IDC_LOOK, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(name));
        }
        // Selecting by message sends no CBN_SELCHANGE, so the look in use is not touched when the
        // dialog opens.
        SendDlgItemMessage(IDC_LOOK, CB_SETCURSEL, 0);
        return TRUE;
    }
    // Anything but index 1, also CB_ERR for no selection, leads back to the look that was in use
    // when the dialog was constructed.
    void OnLookChosen() {
        const bool isSand = SendDlgItemMessage(IDC_LOOK, CB_GETCURSEL) == 1;
        CZavuVisualManager::SetManagerClass(isSand ? RUNTIME_CLASS(SandLook) : formerLook_);
    }
    DECLARE_MESSAGE_MAP()

private:
    CRuntimeClass* const formerLook_ = CZavuVisualManager::GetInstance()->GetRuntimeClass();
};

BEGIN_MESSAGE_MAP(ThemedDialog, CZavuDialog)
ON_CBN_SELCHANGE(IDC_LOOK, OnLookChosen)
END_MESSAGE_MAP()

/// First larger, then in the other look.
bool GrowThenRecolor(HWND dialog) {
    // Counts across calls: the first grows the dialog, the second changes the look, and the third
    // returns false and sets the count back to 0 for the next dialog.
    static int step = 0;
    constexpr int kPercent = 150;
    CRect rect;
    ::GetWindowRect(dialog, &rect);
    switch (step++) {
        // Multiplying comes before dividing, as 150 / 100 alone would be 1 in whole numbers. A
        // dialog of 400 by 300 becomes 600 by 450.
        case 0:
            ::SetWindowPos(dialog, nullptr, 0, 0, rect.Width() * kPercent / 100, rect.Height() * kPercent / 100,
                           SWP_NOMOVE | SWP_NOZORDER);
            return true;
        // CB_SETCURSEL does not notify the parent, so the notification that a user's choice would
        // cause is sent by hand.
        case 1:
            ::SendDlgItemMessage(dialog, IDC_LOOK, CB_SETCURSEL, 1, 0);
            ::SendMessage(dialog, WM_COMMAND, MAKEWPARAM(IDC_LOOK, CBN_SELCHANGE),
                          reinterpret_cast<LPARAM>(::GetDlgItem(dialog, IDC_LOOK)));
            return true;
        default:
            step = 0;
            return false;
    }
}

const ShownWindow themed(
    u"Themed dialog",
    [](CWnd& owner) {
        // The visual manager serves the whole program, so a look chosen in the dialog would
        // outlast it. The former class is remembered before DoModal() and installed again after
        // it.
        CRuntimeClass* const formerLook = CZavuVisualManager::GetInstance()->GetRuntimeClass();
        ThemedDialog(&owner).DoModal();
        CZavuVisualManager::SetManagerClass(formerLook);
    },
    GrowThenRecolor);

/// Paints its ground white, below texts and boxes too.
class WhitePage : public CZavuPropertyPage {
public:
    WhitePage(UINT id, DWORD buttons) : CZavuPropertyPage(id), buttons_(buttons) {}

    BOOL OnInitDialog() override {
        CheckDlgButton(IDC_QUICK, BST_CHECKED);
        return CZavuPropertyPage::OnInitDialog();
    }
    BOOL OnSetActive() override {
        // The buttons belong to the sheet and not to the page, so each page has to set its own
        // whenever it becomes the active one.
        GetParentSheet()->SetWizardButtons(buttons_);
        return CZavuPropertyPage::OnSetActive();
    }
    BOOL OnEraseBkgnd(CDC* dc) {
        CRect client;
        GetClientRect(&client);
        dc->FillRect(&client, &white_);
        return TRUE;
    }
    // The base is asked first, so that the text colours it sets in the device context remain.
    // Static controls, which for Windows include check boxes and group boxes, then get the white
    // brush, while other kinds keep the usual one. Windows does not free the returned brush; it
    // stays with the page.
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
        const HBRUSH usual = CZavuPropertyPage::OnCtlColor(dc, control, kind);
        dc->SetBkMode(TRANSPARENT);
        return kind == CTLCOLOR_STATIC ? HBRUSH(white_) : usual;
    }
    DECLARE_MESSAGE_MAP()

private:
    DWORD buttons_;
    CBrush white_{RGB(255, 255, 255)};
};

BEGIN_MESSAGE_MAP(WhitePage, CZavuPropertyPage)
ON_WM_ERASEBKGND()
ON_WM_CTLCOLOR()
END_MESSAGE_MAP()

const ShownWindow wizard(
    u"Library wizard",
    [](CWnd& owner) {
        // The sheet keeps pointers to the pages, so they have to outlive it. As locals declared
        // before it they are destroyed after it.
        WhitePage welcome(IDD_WELCOME, PSWIZB_NEXT);
        WhitePage source(IDD_SOURCE, PSWIZB_BACK | PSWIZB_NEXT);
        WhitePage ready(IDD_READY, PSWIZB_BACK | PSWIZB_FINISH);
        CPropertySheet sheet(u"Restore", &owner);
        for (CPropertyPage* const page : {&welcome, &source, &ready}) {
            sheet.AddPage(page);
        }
        sheet.SetWizardMode();
        sheet.DoModal();
    },
    [](HWND sheet) {
        // Windows hides Next on a page that shows Finish. Two clicks lead from the first page to
        // the last: the first returns true, and the second finds Next hidden and returns false.
        const HWND next = ::GetDlgItem(sheet, ID_WIZNEXT);
        ::SendMessage(next, BM_CLICK, 0, 0);
        return ::IsWindowVisible(next) != FALSE;
    });

}  // namespace

}  // namespace gallery
