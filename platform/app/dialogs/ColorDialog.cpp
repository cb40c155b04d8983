#include "platform/app/dialogs/ColorDialog.h"

#include <algorithm>
#include <charconv>

#include "platform/app/controls/SpinButtonCtrl.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/ColorPalette.h"
#include "platform/base/text/HostText.h"
#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/controls/simple/StaticMessages.h"

IMPLEMENT_DYNAMIC(CColorDialog, CDialog)

namespace {

enum Control { kPalette = 100, kRed, kGreen, kBlue, kCode, kSample };

struct Field {
    LPCTSTR className;
    int id;
    LPCTSTR text;
    DWORD style;
    SHORT x, y, width, height;
};

constexpr DWORD kNumber = WS_TABSTOP | WS_BORDER | ES_NUMBER;
constexpr DWORD kArrows = UDS_AUTOBUDDY | UDS_SETBUDDYINT | UDS_ALIGNRIGHT | UDS_ARROWKEYS | UDS_NOTHOUSANDS;

// In dialog units, in the order of the Tab key. The palette comes first.
constexpr RECT kPalettePlace = {7, 17, 127, 107};
constexpr Field kFields[] = {
    {u"Static", -1, u"&Colours:", SS_LEFT, 7, 7, 120, 9},
    {u"Static", -1, u"&Red:", SS_LEFT, 138, 19, 34, 9},
    {u"Edit", kRed, u"", kNumber, 174, 17, 40, 13},
    {UPDOWN_CLASS, -1, u"", kArrows, 0, 0, 0, 0},
    {u"Static", -1, u"&Green:", SS_LEFT, 138, 36, 34, 9},
    {u"Edit", kGreen, u"", kNumber, 174, 34, 40, 13},
    {UPDOWN_CLASS, -1, u"", kArrows, 0, 0, 0, 0},
    {u"Static", -1, u"&Blue:", SS_LEFT, 138, 53, 34, 9},
    {u"Edit", kBlue, u"", kNumber, 174, 51, 40, 13},
    {UPDOWN_CLASS, -1, u"", kArrows, 0, 0, 0, 0},
    {u"Static", -1, u"Co&de:", SS_LEFT, 138, 70, 34, 9},
    {u"Edit", kCode, u"", WS_TABSTOP | WS_BORDER | ES_UPPERCASE, 174, 68, 40, 13},
    {u"Static", kSample, u"", SS_OWNERDRAW, 138, 87, 76, 20},
    {u"Button", IDOK, u"OK", WS_TABSTOP | BS_DEFPUSHBUTTON, 110, 117, 50, 14},
    {u"Button", IDCANCEL, u"Cancel", WS_TABSTOP, 164, 117, 50, 14},
};

}  // namespace

BEGIN_MESSAGE_MAP(CColorDialog, CDialog)
ON_WM_DRAWITEM()
ON_LBN_SELCHANGE(kPalette, OnPaletteChosen)
ON_CONTROL_RANGE(EN_CHANGE, kRed, kBlue, OnPartChanged)
ON_EN_CHANGE(kCode, OnCodeChanged)
END_MESSAGE_MAP()

CColorDialog::CColorDialog(COLORREF initial, DWORD, CWnd* parent) : m_clrColor(initial) {
    DialogTemplate dialog;
    dialog.title = u"Colour";
    dialog.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME | DS_CENTER;
    dialog.width = 221;
    dialog.height = 138;
    for (const Field& field : kFields) {
        DialogControl control;
        control.className = field.className;
        control.id = static_cast<DWORD>(field.id);
        control.text.text = field.text;
        control.style = field.style | WS_VISIBLE;
        control.x = field.x;
        control.y = field.y;
        control.width = field.width;
        control.height = field.height;
        dialog.controls.push_back(control);
    }
    InitModalIndirect(dialog, parent);
}

CColorDialog::~CColorDialog() = default;

BOOL CColorDialog::OnInitDialog() {
    CDialog::OnInitDialog();
    palette_ = std::make_unique<ColorPalette>();
    CRect place(kPalettePlace);
    MapDialogRect(&place);
    palette_->Create(place, this, kPalette);
    // Behind its label, which is the first control.
    palette_->SetWindowPos(GetTopWindow(), 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
    for (HWND control = ::GetTopWindow(m_hWnd); control; control = ::GetWindow(control, GW_HWNDNEXT)) {
        if (auto* const arrows = FromHandleAs<CSpinButtonCtrl>(control)) {
            arrows->SetRange32(0, 255);
        }
    }
    Show(m_clrColor, Source::Program);
    GotoDlgCtrl(palette_.get());
    return FALSE;
}

void CColorDialog::SetCurrentColor(COLORREF color) {
    m_clrColor = color;
    if (m_hWnd) {
        Show(color, Source::Program);
    }
}

void CColorDialog::Show(COLORREF color, Source source) {
    m_clrColor = color;
    isShowing_ = true;
    if (source != Source::Palette) {
        palette_->Select(color);
    }
    if (source != Source::Parts) {
        SetDlgItemInt(kRed, GetRValue(color));
        SetDlgItemInt(kGreen, GetGValue(color));
        SetDlgItemInt(kBlue, GetBValue(color));
    }
    if (source != Source::Code) {
        CString code;
        code.Format(u"%02X%02X%02X", GetRValue(color), GetGValue(color), GetBValue(color));
        SetDlgItemText(kCode, code);
    }
    isShowing_ = false;
    GetDlgItem(kSample)->Invalidate();
}

void CColorDialog::OnPaletteChosen() {
    Show(palette_->GetColor(), Source::Palette);
}

void CColorDialog::OnPartChanged(UINT) {
    if (isShowing_) {
        return;
    }
    const auto part = [this](int id) { return static_cast<BYTE>(std::min(GetDlgItemInt(id), 255u)); };
    Show(RGB(part(kRed), part(kGreen), part(kBlue)), Source::Parts);
}

void CColorDialog::OnCodeChanged() {
    constexpr std::size_t kDigits = 6;
    CString text;
    GetDlgItemText(kCode, text);
    const std::string code = ToUtf8(text.Trim().TrimLeft(u'#'));
    DWORD value = 0;
    const auto [end, error] = std::from_chars(code.data(), code.data() + code.size(), value, 16);
    if (!isShowing_ && code.size() == kDigits && error == std::errc() && end == code.data() + code.size()) {
        Show(RGB(value >> 16 & 0xFF, value >> 8 & 0xFF, value & 0xFF), Source::Code);
    }
}

void CColorDialog::OnDrawItem(int id, LPDRAWITEMSTRUCT item) {
    if (id != kSample) {
        CDialog::OnDrawItem(id, item);
        return;
    }
    CDC* const dc = CDC::FromHandle(item->hDC);
    dc->FillSolidRect(&item->rcItem, m_clrColor);
    dc->Draw3dRect(&item->rcItem, ::GetSysColor(COLOR_BTNSHADOW), ::GetSysColor(COLOR_BTNSHADOW));
}
