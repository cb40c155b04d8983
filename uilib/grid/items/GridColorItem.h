#pragma once

#include "uilib/grid/items/GridItem.h"

/// A colour as a swatch and six hexadecimal digits, which are typed or chosen from a popup.
class CZavuGridColorItem : public CZavuGridItem {
    DECLARE_SERIAL(CZavuGridColorItem)

public:
    /// No colour was chosen.
    static constexpr COLORREF kAutomatic = CLR_NONE;

    explicit CZavuGridColorItem(COLORREF color = kAutomatic);
    ~CZavuGridColorItem() override;

    /// The value is the colour, as a 32-bit number; an item that was cleared has the automatic one.
    COLORREF GetColor() const { return GetValue().vt == VT_I4 ? static_cast<COLORREF>(GetValue().lVal) : kAutomatic; }
    void SetColor(COLORREF color);

    // The popup reads these when it opens. A button without a label is left out.
    COLORREF m_clrAutomatic = RGB(0, 0, 0);
    CString m_strAutomaticLabel;
    CString m_strOtherLabel;
    bool m_bSystemColorDialog = false;
    std::vector<COLORREF> m_Palette;  ///< empty: the usual one
    int m_nColumns = 5;

    /// For the grid, which the popup tells.
    void OnPopupGone();

    void SetFlags() override { SetItemFlags(HasList | AlignMiddle); }
    CString FormatItem() override;
    void OnDrawValue(CDC* dc, CRect rect) override;
    void OnPrintValue(CDC* dc, CRect rect) override;
    CRect GetValueTooltipRect() override;
    BOOL OnEdit(const CPoint* point) override;
    void AdjustInPlaceEditRect(CRect& editRect, CRect& spinRect) override;
    /// Six digits, or nothing for the automatic colour.
    BOOL TextToVar(const CString& text) override;
    void DoClickButton(CPoint point) override;
    void DestroyInPlaceEdit() override;
    BOOL OnKillFocus(CWnd* taker) override;
    BOOL OnEditKillFocus() override { return !GetPopup(); }
    BOOL ReadFromArchive(CArchive& archive, BOOL testOnly) override;
    void WriteToArchive(CArchive& archive) override;

private:
    class PopupLink;

    /// Null while it is closed.
    CWnd* GetPopup() const;
    /// Runs `show` on the room beside the swatch, with the automatic colour's label as the text.
    template <class Show>
    void ShowText(CRect rect, Show show);
    COLORREF GetShownColor() const { return GetColor() == kAutomatic ? m_clrAutomatic : GetColor(); }

    std::unique_ptr<PopupLink> m_pLink;
    bool m_bShowingText = false;
};
