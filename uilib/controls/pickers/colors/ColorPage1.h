#pragma once

#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/pickers/colors/ColorPickerCtrl.h"

class CZavuColorDialog;

/// The page "Standard" of the colour dialog: fixed colours and greys.
class CZavuColorPage1 : public CZavuPropertyPage {
    DECLARE_DYNCREATE(CZavuColorPage1)

public:
    CZavuColorPage1();
    ~CZavuColorPage1() override { DestroyWindow(); }

    /// Also before the window is there.
    void SetRGB(BYTE red, BYTE green, BYTE blue);

    CZavuColorDialog* m_pDialog = nullptr;  ///< hears of each change

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnInitDialog() override;
    void OnHexClicked() { Choose(m_hexPicker.GetColor()); }
    void OnGreyClicked() { Choose(m_greyPicker.GetColor()); }
    void OnPickerDoubleClick();
    DECLARE_MESSAGE_MAP()

private:
    void Choose(COLORREF color);

    CZavuColorPickerCtrl m_hexPicker;
    CZavuColorPickerCtrl m_greyPicker;
};
