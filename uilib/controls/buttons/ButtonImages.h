#pragma once

#include "uilib/foundation/ToolBarImages.h"

/// The pictures of a button: one for each of its states, or one of the library's signs.
class CZavuButtonImages {
public:
    /// Null is a picture that is not there; without the first one there is none.
    template <class Handle>
    struct Set {
        Handle normal = nullptr;
        Handle hot = nullptr;
        Handle disabled = nullptr;
    };
    struct State {
        bool isChecked;
        bool isHot;
        bool isDisabled;
    };

    void SetBitmaps(const Set<HBITMAP>& bitmaps, bool checked, bool grayIsTransparent);
    void SetIcons(const Set<HICON>& icons, bool checked, bool keepAlpha);
    /// With -1 a disabled button has the sign, or the colours, of an enabled one.
    void SetSign(int glyph, int colorSet, int disabledGlyph, int disabledColorSet);
    void Clear();
    void Clear(bool checked);
    /// Once, to the screen's resolution; pictures that come later are scaled at once.
    void Scale();

    /// 0 x 0 without pictures.
    CSize GetSize() const { return m_size; }
    const CZavuToolBarImages& GetNormal() const { return m_lists[0][Normal]; }
    void Draw(CDC* dc, CPoint place, const State& state, BOOL fadeInactive);

private:
    enum Slot { Normal, Hot, Disabled, kSlots };

    template <class Handle, class Add>
    void SetAll(const Set<Handle>& images, bool checked, Add add);
    void ScaleList(CZavuToolBarImages& list);
    CZavuToolBarImages& ListFor(bool checked, const State& state);

    CZavuToolBarImages m_lists[2][kSlots];  ///< clear, checked
    CSize m_size{0, 0};
    bool m_bScaled = false;
    int m_glyph = -1;
    int m_colorSet = 0;
    int m_disabledGlyph = -1;
    int m_disabledColorSet = 0;
};
