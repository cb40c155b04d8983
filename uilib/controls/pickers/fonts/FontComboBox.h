#pragma once

#include "uilib/controls/edits/ComboBox.h"
#include "uilib/controls/pickers/fonts/FontDesc.h"

/// A combo box of fonts, each with a picture of its type; to be made with CBS_OWNERDRAWFIXED and CBS_HASSTRINGS. It
/// fills itself, except on a toolbar. An item's data is its `CZavuFontDesc`.
class CZavuFontComboBox : public CZavuComboBox {
    DECLARE_DYNAMIC(CZavuFontComboBox)

public:
    /// Each name in its own font.
    static inline BOOL DrawUsingFont = FALSE;
    static inline int MinItemHeight = 0;

    ~CZavuFontComboBox() override;

    /// Lists the fonts anew, chosen as by `CZavuToolbarFontCombo`. FALSE: it has no window, or is on a toolbar.
    BOOL Setup(int fontTypes = CZavuFontDesc::kAllTypes, BYTE charSet = DEFAULT_CHARSET, BYTE pitchAndFamily = 0);

    void DrawItem(LPDRAWITEMSTRUCT item) override;
    void MeasureItem(LPMEASUREITEMSTRUCT item) override;
    int CompareItem(LPCOMPAREITEMSTRUCT items) override;
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void PreSubclassWindow() override;
    void ClearFonts();

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    bool IsOnToolbar() const;
    COLORREF FillItem(CDC* dc, const DRAWITEMSTRUCT& item);
    void DrawType(CDC* dc, const CRect& place, const CZavuFontDesc& font);

    std::vector<std::unique_ptr<CZavuFontDesc>> m_fonts;
    CZavuToolBarImages m_images;
};
