#pragma once

#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/pickers/colors/ColorPickerCtrl.h"

class CZavuColorDialog;

/// The page "Custom" of the colour dialog: any colour, from a spectrum or by its numbers, which go from 0 to 255.
class CZavuColorPage2 : public CZavuPropertyPage {
    DECLARE_DYNCREATE(CZavuColorPage2)

public:
    CZavuColorPage2();
    ~CZavuColorPage2() override { DestroyWindow(); }

    /// Also before the window is there.
    void SetRGB(BYTE red, BYTE green, BYTE blue);

    /// Between the numbers of the fields and the pickers' 0 to 1.
    static int ToByte(double unit);
    static double ToUnit(int byte);

    CZavuColorDialog* m_pDialog = nullptr;  ///< hears of each change

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnInitDialog() override;
    /// A field that is empty, for the moment, does not keep the user on the page.
    BOOL OnKillActive() override;
    void OnRGBChanged(UINT id);
    void OnHLSChanged(UINT id);
    void OnFieldLeft(UINT id);
    void OnLuminanceClicked() { Follow(m_luminance); }
    void OnSpectrumClicked() { Follow(m_spectrum); }
    void OnPickerDoubleClick();
    DECLARE_MESSAGE_MAP()

private:
    /// False: the page is writing them itself, or they hold no three numbers yet.
    bool ReadFields(int firstId);
    void Follow(const CZavuColorPickerCtrl& picker);
    void TakeHLS(double hue, double lightness, double saturation);
    void TakeChannels(COLORREF color);
    void ShowFields();
    void TellDialog() const;

    CZavuColorPickerCtrl m_luminance;
    CZavuColorPickerCtrl m_spectrum;
    int m_nRed = 0;
    int m_nGreen = 0;
    int m_nBlue = 0;
    int m_nHue = 0;
    int m_nLightness = 0;
    int m_nSaturation = 0;
    int m_nFirstReadId = 0;  ///< of the three fields that are being read
    int m_nTypedId = 0;      ///< the field that the user is typing in stays as it is
    bool m_bListening = false;
};
