/*
 * Holds one colour as red, green and blue and as hue, lightness and saturation, and shows it in
 * six number fields, a spectrum and a luminance bar. Typing arrives in OnRGBChanged or
 * OnHLSChanged, a click on a picker in Follow; each brings the other forms into line, rewrites the
 * fields and then calls TellDialog. Meanwhile m_nTypedId shields the field being typed in, and
 * m_bListening keeps the page from taking its own writes for typing. SetRGB by itself tells
 * nobody.
 */
#include "uilib/controls/pickers/colors/ColorPage2.h"

#include <algorithm>
#include <tuple>

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/ranges/UpDownMessages.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/controls/pickers/colors/ColorDialog.h"
#include "uilib/controls/pickers/colors/res/resource.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"

IMPLEMENT_DYNCREATE(CZavuColorPage2, CZavuPropertyPage)

BEGIN_MESSAGE_MAP(CZavuColorPage2, CZavuPropertyPage)
ON_CONTROL_RANGE(EN_CHANGE, IDC_ZAVU_RED, IDC_ZAVU_BLUE, OnRGBChanged)
ON_CONTROL_RANGE(EN_CHANGE, IDC_ZAVU_LIGHTNESS, IDC_ZAVU_HUE, OnHLSChanged)
ON_CONTROL_RANGE(EN_KILLFOCUS, IDC_ZAVU_RED, IDC_ZAVU_HUE, OnFieldLeft)
ON_CONTROL(BN_CLICKED, IDC_ZAVU_LUMINANCE_BAR, OnLuminanceClicked)
ON_CONTROL(BN_CLICKED, IDC_ZAVU_COLOR_SURFACE, OnSpectrumClicked)
ON_CONTROL(BN_DOUBLECLICKED, IDC_ZAVU_COLOR_SURFACE, OnPickerDoubleClick)
END_MESSAGE_MAP()

namespace {

constexpr int kMost = 255;
// Red, green and blue are read together, and so are lightness, saturation and hue.
constexpr int kGroup = 3;

}  // namespace

CZavuColorPage2::CZavuColorPage2() : CZavuPropertyPage(IDD_ZAVU_COLOR_PAGE_TWO) {
    EnableVisualManagerStyle(GlobalData().bStdDialogsUseVisualManager);
    m_luminance.SetType(CZavuColorPickerCtrl::LUMINANCE_BAR);
    m_luminance.SetLuminanceBarWidth(GlobalData().Scale(14));
}

// Rounds to the nearest number: 0.5 gives 127.5 + 0.5, so 128.
int CZavuColorPage2::ToByte(double unit) {
    return std::clamp(static_cast<int>(unit * kMost + 0.5), 0, kMost);
}

// Aims at the middle of a step: 0 gives about 0.002 and 254 about 0.998. 255 would give more than
// 1 and is cut to 1.0.
double CZavuColorPage2::ToUnit(int byte) {
    return std::min((byte + 0.5) / kMost, 1.0);
}

void CZavuColorPage2::DoDataExchange(CDataExchange* exchange) {
    CZavuPropertyPage::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_LUMINANCE_BAR, m_luminance);
    DDX_Control(exchange, IDC_ZAVU_COLOR_SURFACE, m_spectrum);
    int id = IDC_ZAVU_RED;
    // The order must be that of the control ids, which follow one another from IDC_ZAVU_RED,
    // because id is only counted up.
    for (int* const value : {&m_nRed, &m_nGreen, &m_nBlue, &m_nLightness, &m_nSaturation, &m_nHue}) {
        const bool isRead = id >= m_nFirstReadId && id < m_nFirstReadId + kGroup;
        // Reading takes only the group that ReadFields has marked. Writing leaves out the field
        // being typed in, so its text does not change under the user's hands.
        if (exchange->m_bSaveAndValidate ? isRead : id != m_nTypedId) {
            DDX_Text(exchange, id, *value);
            *value = std::clamp(*value, 0, kMost);
        }
        ++id;
    }
}

BOOL CZavuColorPage2::OnInitDialog() {
    CZavuPropertyPage::OnInitDialog();
    for (int id = IDC_ZAVU_FIRST_COLOR_SPIN; id < IDC_ZAVU_FIRST_COLOR_SPIN + 2 * kGroup; ++id) {
        // The low word is the upper limit and the high word the lower one, so the arrows run from
        // 0 to 255.
        SendDlgItemMessage(id, UDM_SETRANGE, 0, MAKELONG(kMost, 0));
    }
    // Until here ReadFields refuses everything, so EN_CHANGE sent while the controls are being set
    // up is not taken for typing.
    m_bListening = true;
    ShowFields();
    return TRUE;
}

BOOL CZavuColorPage2::OnKillActive() {
    ShowFields();
    return CZavuPropertyPage::OnKillActive();
}

// ---- one colour in three forms ----

void CZavuColorPage2::SetRGB(BYTE red, BYTE green, BYTE blue) {
    double hue = 0;
    double saturation = 0;
    double lightness = 0;
    // Mind the order: RGBToHLS gives saturation before lightness, TakeHLS takes lightness first.
    CZavuDrawManager::RGBToHLS(RGB(red, green, blue), &hue, &saturation, &lightness);
    TakeHLS(hue, lightness, saturation);
    // Must come after TakeHLS, which sets the channels from the converted colour; rounding there
    // could differ from the bytes that were given.
    TakeChannels(RGB(red, green, blue));
    ShowFields();
}

void CZavuColorPage2::TakeHLS(double hue, double lightness, double saturation) {
    m_nHue = ToByte(hue);
    m_nLightness = ToByte(lightness);
    m_nSaturation = ToByte(saturation);
    // The pickers get the exact values, only the fields the rounded ones.
    m_spectrum.SetHLS(hue, lightness, saturation);
    m_luminance.SetHLS(hue, lightness, saturation);
    TakeChannels(m_spectrum.GetColor());
}

void CZavuColorPage2::TakeChannels(COLORREF color) {
    m_nRed = GetRValue(color);
    m_nGreen = GetGValue(color);
    m_nBlue = GetBValue(color);
}

void CZavuColorPage2::ShowFields() {
    if (m_hWnd) {
        // Writing a field sends EN_CHANGE at once; without this, each write would count as a new
        // change by the user.
        const CZavuScopedValue quiet(m_bListening, false);
        UpdateData(FALSE);
    }
}

void CZavuColorPage2::TellDialog() const {
    const COLORREF color = RGB(m_nRed, m_nGreen, m_nBlue);
    if (m_pDialog) {
        m_pDialog->SetNewColor(color);
        m_pDialog->SetPageOne(GetRValue(color), GetGValue(color), GetBValue(color));
    }
}

// ---- what the user changes ----

bool CZavuColorPage2::ReadFields(int firstId) {
    for (int id = firstId; id < firstId + kGroup; ++id) {
        // A field is empty for a moment while its number is replaced; nothing changes until all
        // three have text.
        if (!m_bListening || GetDlgItem(id)->GetWindowTextLength() == 0) {
            return false;
        }
    }
    const CZavuScopedValue group(m_nFirstReadId, firstId);
    return UpdateData(TRUE);
}

void CZavuColorPage2::OnRGBChanged(UINT id) {
    // Has to last until SetRGB has written the fields.
    const CZavuScopedValue typed(m_nTypedId, static_cast<int>(id));
    if (ReadFields(IDC_ZAVU_RED)) {
        SetRGB(static_cast<BYTE>(m_nRed), static_cast<BYTE>(m_nGreen), static_cast<BYTE>(m_nBlue));
        TellDialog();
    }
}

void CZavuColorPage2::OnHLSChanged(UINT id) {
    const CZavuScopedValue stays(m_nTypedId, static_cast<int>(id));
    if (!ReadFields(IDC_ZAVU_LIGHTNESS)) {
        return;
    }
    // What was typed stays as it is; there and back it would grow by one.
    const std::tuple typed(m_nHue, m_nLightness, m_nSaturation);
    TakeHLS(ToUnit(m_nHue), ToUnit(m_nLightness), ToUnit(m_nSaturation));
    std::tie(m_nHue, m_nLightness, m_nSaturation) = typed;
    // Writes the other five fields; the typed one is still shielded by m_nTypedId.
    ShowFields();
    TellDialog();
}

void CZavuColorPage2::OnFieldLeft(UINT id) {
    if (!windows::IsFocusOnlyLent(::GetDlgItem(m_hWnd, static_cast<int>(id)))) {
        // Now the field just left is written too: a typed 300, which counted as 255, turns into
        // 255, and an empty field gets its last number back.
        ShowFields();
    }
}

void CZavuColorPage2::Follow(const CZavuColorPickerCtrl& picker) {
    double hue = 0;
    double lightness = 0;
    double saturation = 0;
    // Each picker holds all three values, since TakeHLS sets both, so a move on the bar keeps hue
    // and saturation. Going by the RGB colour instead would lose them at black or white.
    picker.GetHLS(&hue, &lightness, &saturation);
    TakeHLS(hue, lightness, saturation);
    ShowFields();
    TellDialog();
}

void CZavuColorPage2::OnPickerDoubleClick() {
    if (m_pDialog) {
        m_pDialog->EndDialog(IDOK);
    }
}
