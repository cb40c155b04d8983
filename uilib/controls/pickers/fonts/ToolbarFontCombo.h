#pragma once

#include "uilib/controls/pickers/fonts/FontDesc.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"

/// A toolbar's combo box with the machine's fonts. An item's data is its `CZavuFontDesc`, from a list that all such
/// buttons share while there is one.
class CZavuToolbarFontCombo : public CZavuToolbarComboBoxButton {
    DECLARE_SERIAL(CZavuToolbarFontCombo)

public:
    /// All fonts, by name and script.
    static inline std::vector<std::unique_ptr<CZavuFontDesc>> SharedFonts;
    static inline int InstanceCount = 0;

    /// Without items.
    CZavuToolbarFontCombo() { ++InstanceCount; }
    /// It lists the fonts that have one of the types, the character set and, unless that is 0, a bit of the pitch.
    CZavuToolbarFontCombo(UINT command, int image, int fontTypes = CZavuFontDesc::kAllTypes,
                          BYTE charSet = DEFAULT_CHARSET, DWORD style = CBS_DROPDOWN, int width = 0,
                          BYTE pitchAndFamily = 0);
    ~CZavuToolbarFontCombo() override;

    /// Null when there is no such item.
    const CZavuFontDesc* GetFontDesc(int index = -1) const {
        return reinterpret_cast<const CZavuFontDesc*>(GetItemData(index));
    }
    static int CountFonts(LPCTSTR name);

    void CopyFrom(const CZavuToolbarButton& source) override;
    /// Not the items: they are listed anew.
    void Serialize(CArchive& archive) override;

protected:
    /// To the shared list. FALSE: it is there already, or of no use.
    virtual BOOL AddFont(const ENUMLOGFONTEX* font, int type, LPCTSTR script);
    /// Adds what the shared list lacks.
    void RebuildFonts();
    void FillFontList();
    std::unique_ptr<CComboBox> CreateCombo(CWnd* parent, const CRect& place) override;
    bool ShowsValue() const override { return true; }

private:
    bool IsWanted(const CZavuFontDesc& font) const;

    int m_nFontTypes = CZavuFontDesc::kAllTypes;
    BYTE m_nCharSet = DEFAULT_CHARSET;
    BYTE m_nPitchAndFamily = 0;
};

/// Its items are the program's.
class CZavuToolbarFontSizeCombo : public CZavuToolbarComboBoxButton {
    DECLARE_SERIAL(CZavuToolbarFontSizeCombo)

public:
    using CZavuToolbarComboBoxButton::CZavuToolbarComboBoxButton;

protected:
    std::unique_ptr<CComboBox> CreateCombo(CWnd* parent, const CRect& place) override;
    bool ShowsValue() const override { return true; }
};
