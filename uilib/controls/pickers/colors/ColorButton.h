#pragma once

#include "uilib/controls/buttons/Button.h"
#include "uilib/controls/pickers/colors/ColorBar.h"
#include "uilib/toolbars/PopupOwner.h"

/// A control that shows a colour and drops a palette. The parent hears of a choice as of a click.
class CZavuColorButton : public CZavuButton, private CZavuPopupOwner {
    DECLARE_DYNAMIC(CZavuColorButton)

public:
    ~CZavuColorButton() override;

    /// CLR_NONE: the automatic one.
    void SetColor(COLORREF color);
    COLORREF GetColor() const { return m_Color; }
    void ShowPalette();

    HRESULT get_accValue(VARIANT child, BSTR* value) override;

    // The palette, as in `CZavuColorBar`.
    CZavuColors m_colors;
    CString m_strAutomatic;
    COLORREF m_clrAutomatic = RGB(0, 0, 0);
    CString m_strOther;

protected:
    void OnDraw(CDC* dc, const CRect& rect, UINT itemState) override;

    BOOL OnClicked();
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    CWnd* GetParentWnd() const override { return const_cast<CZavuColorButton*>(this); }
    CRect GetRect() const override;
    void SetDroppedDown(CZavuPopupMenu* popup) override { m_pPopup = popup; }
    void OnPopupColor(COLORREF color) override;
    void ClosePalette();

    COLORREF m_Color = CLR_NONE;
    CZavuPopupMenu* m_pPopup = nullptr;
};
