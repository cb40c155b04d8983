/*
 * Lets the user choose a colour on two pages of a property sheet or pick one from the screen.
 * m_clrNew holds the current choice: SetNewColor changes it together with the preview, while
 * SetPageOne and SetPageTwo carry a colour into the pages. Picking runs a message loop of its own
 * inside OnColorSelect, with the mouse captured. The mouse, key and activation handlers end that
 * loop by clearing m_bPicking.
 */
#include "uilib/controls/pickers/colors/ColorDialog.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/controls/common/ClipboardText.h"
#include "platform/windows/input/Pointer.h"
#include "uilib/controls/pickers/colors/ColorPage1.h"
#include "uilib/controls/pickers/colors/ColorPage2.h"
#include "uilib/controls/pickers/colors/ScreenWnd.h"
#include "uilib/controls/pickers/colors/res/resource.h"
#include "uilib/controls/sheets/PropertySheetCtrl.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/themes/Look.h"

IMPLEMENT_DYNAMIC(CZavuColorDialog, CZavuDialog)

BEGIN_MESSAGE_MAP(CZavuColorDialog, CZavuDialog)
ON_CONTROL(BN_CLICKED, IDC_ZAVU_COLOR_SELECT, OnColorSelect)
ON_WM_SETCURSOR()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONDOWN()
ON_WM_ACTIVATEAPP()
ON_WM_SYSCOLORCHANGE()
END_MESSAGE_MAP()

CZavuColorDialog::CZavuColorDialog(COLORREF initial, DWORD, CWnd* parent, HPALETTE)
    : CZavuDialog(IDD_ZAVU_COLORS, parent), m_clrNew(initial) {
    m_bLibraryTemplate = true;
    const BOOL isThemed = GlobalData().bStdDialogsUseVisualManager;
    EnableVisualManagerStyle(isThemed, isThemed);
    m_preview.SetType(CZavuColorPickerCtrl::PREVIEW);
    m_preview.SetInitialColor(initial);
    m_preview.SetColor(initial);
}

CZavuColorDialog::~CZavuColorDialog() {
    // Members are destroyed after this body, so the window goes while the sheet and the pages
    // still exist.
    DestroyWindow();
}

void CZavuColorDialog::DoDataExchange(CDataExchange* exchange) {
    CZavuDialog::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_COLOR_SELECT, m_btnSelect);
    DDX_Control(exchange, IDC_ZAVU_COLOR_SURFACE, m_preview);
}

BOOL CZavuColorDialog::OnInitDialog() {
    CZavuDialog::OnInitDialog();
    const CZavuLocalResource resources;
    CreateSheet();
    // The pages exist only after CreateSheet; before it, SetPageOne and SetPageTwo would do
    // nothing.
    ShowInPages(m_clrNew);
    m_btnSelect.m_nBorderStyle = CZavuButton::BorderSystem;
    m_btnSelect.SetImage(static_cast<UINT>(IDB_ZAVU_PIPETTE));
    return TRUE;
}

void CZavuColorDialog::CreateSheet() {
    m_pSheet = std::make_unique<CZavuPropertySheetCtrl>(u"", this);
    // The unique_ptr owns the sheet, so the sheet must not delete itself as well.
    m_pSheet->m_bAutoDestroy = FALSE;
    if (IsVisualManagerStyle()) {
        m_pSheet->SetLook(CZavuPropertySheet::LookSlantedTabs);
        m_pSheet->EnableVisualManagerStyle(TRUE);
    }
    m_pPageOne = std::make_unique<CZavuColorPage1>();
    m_pPageTwo = std::make_unique<CZavuColorPage2>();
    // The pages learn of their dialog before the sheet is created, so they can reach it from the
    // moment their windows exist.
    m_pPageOne->m_pDialog = m_pPageTwo->m_pDialog = this;
    m_pSheet->AddPage(m_pPageOne.get());
    m_pSheet->AddPage(m_pPageTwo.get());
    m_pSheet->Create(this, WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS, WS_EX_CONTROLPARENT);

    CRect place;
    const CWnd* const placeholder = GetDlgItem(IDC_ZAVU_COLOR_PLACEHOLDER);
    placeholder->GetWindowRect(&place);
    ScreenToClient(&place);
    // The sheet covers the placeholder's rectangle and follows it in the Z order, which is also
    // the tab order, so the keyboard reaches the sheet at the placeholder's turn.
    m_pSheet->SetWindowPos(placeholder, place.left, place.top, place.Width(), place.Height(), SWP_NOACTIVATE);
}

// ---- the colour ----

void CZavuColorDialog::SetNewColor(COLORREF color) {
    // The pages are left alone here. While picking, the preview follows the pointer and the pages
    // catch up once, at the end of OnColorSelect.
    m_clrNew = color;
    m_preview.ApplyColor(color);
}

void CZavuColorDialog::SetPageOne(BYTE red, BYTE green, BYTE blue) {
    if (m_pPageOne) {
        m_pPageOne->SetRGB(red, green, blue);
    }
}

void CZavuColorDialog::SetPageTwo(BYTE red, BYTE green, BYTE blue) {
    if (m_pPageTwo) {
        m_pPageTwo->SetRGB(red, green, blue);
    }
}

void CZavuColorDialog::ShowInPages(COLORREF color) {
    // A COLORREF keeps red in its lowest byte: 0x00336699 gives red 0x99, green 0x66 and blue
    // 0x33.
    SetPageOne(GetRValue(color), GetGValue(color), GetBValue(color));
    SetPageTwo(GetRValue(color), GetGValue(color), GetBValue(color));
}

BOOL CZavuColorDialog::PreTranslateMessage(MSG* message) {
    const bool isCopyKey = message->wParam == 'C' || message->wParam == VK_INSERT;
    // A negative key state means that Ctrl is down. Orange, for example, is copied as "RGB (255,
    // 128, 0)". The message still goes on to the base class.
    if (message->message == WM_KEYDOWN && isCopyKey && ::GetKeyState(VK_CONTROL) < 0) {
        CString text;
        text.Format(u"RGB (%d, %d, %d)", GetRValue(m_clrNew), GetGValue(m_clrNew), GetBValue(m_clrNew));
        controls::PutTextOnClipboard(m_hWnd, text.View());
    }
    return CZavuDialog::PreTranslateMessage(message);
}

void CZavuColorDialog::OnSysColorChange() {
    CZavuDialog::OnSysColorChange();
    UpdateSystemColors();
    RedrawWindow();
}

// ---- picking from the screen ----

HCURSOR CZavuColorDialog::GetPickerCursor() {
    return ::LoadCursor(ZavuModule(), MAKEINTRESOURCE(IDC_ZAVU_PIPETTE));
}

void CZavuColorDialog::OnColorSelect() {
    CWinThread* const thread = AfxGetThread();
    CZavuScreenWnd screen;
    // The flag is tested before Create, so a second command during picking makes no other screen
    // window.
    if (m_bPicking || !thread || !screen.Create(this)) {
        return;
    }
    // Messages dispatched by the loop may destroy the dialog, so this is checked before members
    // are touched again.
    const CZavuWeakPtr alive(this);
    const COLORREF former = m_clrNew;
    SetForegroundWindow();
    // Windows sends no WM_SETCURSOR while the mouse is captured, so the cursor is set by hand
    // right after.
    SetCapture();
    ::SetCursor(GetPickerCursor());
    m_bPicking = true;
    // Whatever takes the mouse away ends it too.
    const windows::LoopScope loop;
    // The test of alive must come first, as the others use the dialog. They are looked at again
    // only after a message has been handled, because GetMessage waits.
    for (MSG message; alive && m_bPicking && GetCapture() == this && IsWindowVisible();) {
        // WM_QUIT has been taken out of the queue here, so it is posted again for the outer loop,
        // and the former colour comes back.
        if (!::GetMessage(&message, nullptr, 0, 0)) {
            ::PostQuitMessage(static_cast<int>(message.wParam));
            SetNewColor(former);
            break;
        }
        const windows::HandlerScope handler;
        // Keys taken here never reach PreTranslateMessage, so Enter and Escape end the picking and
        // not the dialog.
        if (!TakeWhilePicking(message, former) && !thread->PreTranslateMessage(&message)) {
            ::TranslateMessage(&message);
            ::DispatchMessage(&message);
        }
    }
    screen.DestroyWindow();
    if (!alive) {
        return;
    }
    // Losing the capture or being hidden ends the loop with the flag still set; left so,
    // OnMouseMove would go on sampling.
    m_bPicking = false;
    // Whatever has ended it: the next change begins with what is seen.
    if (m_clrNew != former) {
        ShowInPages(m_clrNew);
    }
    // If another window has the capture by now, releasing it would take the mouse from that
    // window.
    if (GetCapture() == this) {
        ::ReleaseCapture();
        SetForegroundWindow();
    }
}

bool CZavuColorDialog::TakeWhilePicking(const MSG& message, COLORREF former) {
    const bool isKey = message.message == WM_KEYDOWN;
    const bool isOtherButton = message.message == WM_RBUTTONDOWN || message.message == WM_MBUTTONDOWN;
    // Escape restores the former colour, while Enter and the right or middle button keep the last
    // one sampled. Other keys are swallowed without ending the picking.
    if (isKey && message.wParam == VK_ESCAPE) {
        SetNewColor(former);
    }
    if (isOtherButton) {
        windows::UseUpReleases();
    }
    if (isOtherButton || (isKey && (message.wParam == VK_RETURN || message.wParam == VK_ESCAPE))) {
        m_bPicking = false;
    }
    return isKey || isOtherButton;
}

void CZavuColorDialog::Sample(CPoint point) {
    ClientToScreen(&point);
    // A device context for no window covers the screen, hence the conversion to screen
    // coordinates. Where no pixel can be read, GetPixel answers CLR_INVALID and the colour stays
    // as it was.
    if (const COLORREF color = CClientDC(nullptr).GetPixel(point); color != CLR_INVALID) {
        SetNewColor(color);
    }
}

BOOL CZavuColorDialog::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    if (!m_bPicking) {
        return CZavuDialog::OnSetCursor(window, hitCode, message);
    }
    ::SetCursor(GetPickerCursor());
    return TRUE;
}

void CZavuColorDialog::OnMouseMove(UINT keys, CPoint point) {
    if (m_bPicking) {
        Sample(point);
    } else {
        CZavuDialog::OnMouseMove(keys, point);
    }
}

void CZavuColorDialog::OnLButtonDown(UINT keys, CPoint point) {
    // Clearing the flag makes this click the last: the colour under it is still sampled, then the
    // loop sees the flag and stops.
    if (!std::exchange(m_bPicking, false)) {
        CZavuDialog::OnLButtonDown(keys, point);
        return;
    }
    Sample(point);
}

void CZavuColorDialog::OnActivateApp(BOOL active, DWORD) {
    // Losing activation ends the picking; gaining it cannot start one.
    m_bPicking = m_bPicking && active;
    Default();
    // The loop looks only after a message.
    PostMessage(WM_NULL);
}
