#pragma once

#include "platform/app/dialogs/Dialog.h"

class ColorPalette;

inline constexpr DWORD CC_RGBINIT = 0x00000001;
inline constexpr DWORD CC_FULLOPEN = 0x00000002;
inline constexpr DWORD CC_ANYCOLOR = 0x00000100;

/// Lets the user choose a colour: from a palette, by its parts, or by its code.
class CColorDialog : public CDialog {
    DECLARE_DYNAMIC(CColorDialog)

public:
    explicit CColorDialog(COLORREF initial = 0, DWORD flags = 0, CWnd* parent = nullptr);
    ~CColorDialog() override;

    COLORREF GetColor() const { return m_clrColor; }
    void SetCurrentColor(COLORREF color);

protected:
    BOOL OnInitDialog() override;

    void OnPaletteChosen();
    void OnPartChanged(UINT id);
    void OnCodeChanged();
    void OnDrawItem(int id, LPDRAWITEMSTRUCT item);
    DECLARE_MESSAGE_MAP()

private:
    enum class Source { Program, Palette, Parts, Code };
    /// Brings all other ways to name the colour in line with the one that was used.
    void Show(COLORREF color, Source source);

    COLORREF m_clrColor;
    bool isShowing_ = true;  ///< the dialog fills the fields itself, which they tell of as of typing
    std::unique_ptr<ColorPalette> palette_;
};
