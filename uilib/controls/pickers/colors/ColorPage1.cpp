/*
 * Shows two pickers, coloured hexagons and greys, and keeps them on one colour. A click in either
 * goes to Choose, which sets both pickers and then hands the colour to the dialog, as its new
 * colour and for page two. SetRGB only sets the pickers and tells nobody, so a colour that comes
 * from outside is not sent back. A double click ends the dialog with IDOK.
 */
#include "uilib/controls/pickers/colors/ColorPage1.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "uilib/controls/pickers/colors/ColorDialog.h"
#include "uilib/controls/pickers/colors/res/resource.h"
#include "uilib/foundation/GlobalData.h"

IMPLEMENT_DYNCREATE(CZavuColorPage1, CZavuPropertyPage)

BEGIN_MESSAGE_MAP(CZavuColorPage1, CZavuPropertyPage)
ON_CONTROL(BN_CLICKED, IDC_ZAVU_HEXAGONS, OnHexClicked)
ON_CONTROL(BN_CLICKED, IDC_ZAVU_GREYS, OnGreyClicked)
ON_CONTROL(BN_DOUBLECLICKED, IDC_ZAVU_HEXAGONS, OnPickerDoubleClick)
ON_CONTROL(BN_DOUBLECLICKED, IDC_ZAVU_GREYS, OnPickerDoubleClick)
END_MESSAGE_MAP()

CZavuColorPage1::CZavuColorPage1() : CZavuPropertyPage(IDD_ZAVU_COLOR_PAGE_ONE) {
    EnableVisualManagerStyle(GlobalData().bStdDialogsUseVisualManager);
    // SetType does not repaint, so the types are set here, before either picker has a window.
    m_hexPicker.SetType(CZavuColorPickerCtrl::HEXAGON);
    m_greyPicker.SetType(CZavuColorPickerCtrl::GREY_HEXAGONS);
}

void CZavuColorPage1::DoDataExchange(CDataExchange* exchange) {
    CZavuPropertyPage::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_HEXAGONS, m_hexPicker);
    DDX_Control(exchange, IDC_ZAVU_GREYS, m_greyPicker);
}

BOOL CZavuColorPage1::OnInitDialog() {
    CZavuPropertyPage::OnInitDialog();
    CZavuColorPickerCtrl::LinkHexagons(m_hexPicker, m_greyPicker);
    return TRUE;
}

void CZavuColorPage1::SetRGB(BYTE red, BYTE green, BYTE blue) {
    m_hexPicker.SetRGB(red, green, blue);
    m_greyPicker.SetRGB(red, green, blue);
}

void CZavuColorPage1::Choose(COLORREF color) {
    // The clicked picker has the colour already; the other one needs it to move or drop its
    // selection.
    SetRGB(GetRValue(color), GetGValue(color), GetBValue(color));
    if (m_pDialog) {
        m_pDialog->SetNewColor(color);
        m_pDialog->SetPageTwo(GetRValue(color), GetGValue(color), GetBValue(color));
    }
}

void CZavuColorPage1::OnPickerDoubleClick() {
    if (m_pDialog) {
        m_pDialog->EndDialog(IDOK);
    }
}
