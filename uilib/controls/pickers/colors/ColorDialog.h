#pragma once

#include <memory>

#include "uilib/controls/buttons/Button.h"
#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/controls/pickers/colors/ColorPickerCtrl.h"

class CZavuPropertySheetCtrl;
class CZavuColorPage1;
class CZavuColorPage2;

/// Lets the user choose a colour: a fixed one, any, or that of a pixel anywhere on the screen. Ctrl+C copies it as
/// text.
class CZavuColorDialog : public CZavuDialog {
    DECLARE_DYNAMIC(CZavuColorDialog)

public:
    /// `flags` mean nothing. The palette stays the caller's; screens here need none.
    explicit CZavuColorDialog(COLORREF initial = 0, DWORD flags = 0, CWnd* parent = nullptr,
                              HPALETTE palette = nullptr);
    ~CZavuColorDialog() override;

    /// After IDOK.
    COLORREF GetColor() const { return m_clrNew; }

    // For the pages.
    void SetNewColor(COLORREF color);
    void SetPageOne(BYTE red, BYTE green, BYTE blue);
    void SetPageTwo(BYTE red, BYTE green, BYTE blue);

    static HCURSOR GetPickerCursor();
    BOOL OnInitDialog() override;
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    /// Returns when a click, Enter, Escape or another program has ended the picking.
    void OnColorSelect();
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnActivateApp(BOOL active, DWORD thread);
    void OnSysColorChange();
    DECLARE_MESSAGE_MAP()

private:
    void CreateSheet();
    void ShowInPages(COLORREF color);
    /// False: the message is for the windows.
    bool TakeWhilePicking(const MSG& message, COLORREF former);
    void Sample(CPoint point);

    CZavuButton m_btnSelect;
    CZavuColorPickerCtrl m_preview;
    std::unique_ptr<CZavuColorPage1> m_pPageOne;
    std::unique_ptr<CZavuColorPage2> m_pPageTwo;
    std::unique_ptr<CZavuPropertySheetCtrl> m_pSheet;  ///< goes before its pages
    COLORREF m_clrNew;
    bool m_bPicking = false;
};
