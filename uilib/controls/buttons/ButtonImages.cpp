/*
 * Holds a button's pictures in lists, one row for the unchecked and one for the checked button, or
 * a single menu sign in their place. Setting pictures clears their row and any sign first; drawing
 * prefers the sign, then the row that fits, and falls back to the normal picture. The size that
 * all of them share in `m_size` is updated whenever something is set, cleared or scaled. Once
 * scaling is on, pictures set later are scaled on their way in.
 */
#include "uilib/controls/buttons/ButtonImages.h"

#include <cstdlib>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"

namespace {

BITMAP InfoOf(HBITMAP bitmap) {
    BITMAP info{};
    ::GetObject(bitmap, sizeof info, &info);
    return info;
}

CSize SizeOf(HBITMAP bitmap) {
    const BITMAP info = InfoOf(bitmap);
    // The height can carry a sign for the order of the rows; only its amount counts.
    return {info.bmWidth, std::abs(info.bmHeight)};
}

CSize SizeOf(HICON icon) {
    ICONINFO info{};
    if (!::GetIconInfo(icon, &info)) {
        return {0, 0};
    }
    // Measured before the deletion below: GetIconInfo creates both bitmaps, and the caller has to
    // free them.
    const CSize size = SizeOf(info.hbmColor ? info.hbmColor : info.hbmMask);
    ::DeleteObject(info.hbmColor);
    ::DeleteObject(info.hbmMask);
    return size;
}

/// The colour that stands for "nothing here".
COLORREF TransparentColorOf(HBITMAP bitmap, bool grayIsTransparent) {
    constexpr int kAlphaDepth = 32;
    constexpr int kPaletteDepth = 8;
    const int depth = InfoOf(bitmap).bmBitsPixel;
    // Without the flag, 24 bits give the light grey, 32 bits no colour because alpha does the
    // work, and 8 or fewer the face colour. With the flag it is grey at every depth.
    if (grayIsTransparent || (depth > kPaletteDepth && depth < kAlphaDepth)) {
        return RGB(192, 192, 192);
    }
    return depth == kAlphaDepth ? CLR_NONE : GlobalData().clrBtnFace;
}

}  // namespace

template <class Handle, class Add>
void CZavuButtonImages::SetAll(const Set<Handle>& images, bool checked, Add add) {
    Clear(checked);
    // Hot and disabled pictures alone are not enough: without a normal one the row stays empty.
    if (!images.normal) {
        return;
    }
    m_size = SizeOf(images.normal);
    const Handle handles[kSlots] = {images.normal, images.hot, images.disabled};
    for (int slot = 0; slot < kSlots; ++slot) {
        if (handles[slot]) {
            CZavuToolBarImages& list = m_lists[checked][slot];
            // Not `m_size`, which ScaleList changes. At a scale of 1.5 a normal picture of 16
            // makes it 24, while the hot one still comes in at 16.
            list.SetImageSize(SizeOf(images.normal));
            add(list, handles[slot]);
            if (m_bScaled) {
                ScaleList(list);
            }
        }
    }
}

void CZavuButtonImages::SetBitmaps(const Set<HBITMAP>& bitmaps, bool checked, bool grayIsTransparent) {
    SetAll(bitmaps, checked, [grayIsTransparent](CZavuToolBarImages& list, HBITMAP bitmap) {
        list.AddImage(bitmap);
        list.SetTransparentColor(TransparentColorOf(bitmap, grayIsTransparent));
    });
}

void CZavuButtonImages::SetIcons(const Set<HICON>& icons, bool checked, bool keepAlpha) {
    SetAll(icons, checked, [keepAlpha](CZavuToolBarImages& list, HICON icon) {
        list.AddIcon(icon);
        if (!keepAlpha) {
            list.SetTransparentColor(GlobalData().clrBtnFace);
        }
    });
}

void CZavuButtonImages::SetSign(int glyph, int colorSet, int disabledGlyph, int disabledColorSet) {
    // Must come first, since it resets the sign and the size set below.
    Clear();
    m_size = CZavuMenuImages::Size();
    m_glyph = glyph;
    m_colorSet = colorSet;
    m_disabledGlyph = disabledGlyph;
    m_disabledColorSet = disabledColorSet;
}

void CZavuButtonImages::Clear() {
    // The first call may take its size from the checked row; the second then finds both rows empty
    // and leaves 0 by 0.
    Clear(false);
    Clear(true);
}

void CZavuButtonImages::Clear(bool checked) {
    // A sign stands for both rows, so clearing either one drops it.
    m_glyph = m_disabledGlyph = -1;
    for (CZavuToolBarImages& list : m_lists[checked]) {
        list.Clear();
    }
    // The remaining row decides the size, if it has a normal picture.
    const CZavuToolBarImages& other = m_lists[!checked][Normal];
    m_size = other.GetCount() > 0 ? other.GetImageSize() : CSize(0, 0);
}

void CZavuButtonImages::ScaleList(CZavuToolBarImages& list) {
    if (const double scale = GlobalData().GetDPIScale(); scale != 1.0 && list.GetCount() > 0) {
        list.SmoothResize(scale);
        m_size = list.GetImageSize();
    }
}

void CZavuButtonImages::Scale() {
    // A second call would enlarge pictures that are already scaled.
    if (m_bScaled) {
        return;
    }
    m_bScaled = true;
    for (auto& states : m_lists) {
        for (CZavuToolBarImages& list : states) {
            ScaleList(list);
        }
    }
}

CZavuToolBarImages& CZavuButtonImages::ListFor(bool checked, const State& state) {
    CZavuToolBarImages* const lists = m_lists[checked];
    // Disabled wins over hot. A missing picture is replaced by the normal one of the same row,
    // which may be empty itself.
    const Slot wanted = state.isDisabled ? Disabled : state.isHot ? Hot : Normal;
    return lists[lists[wanted].GetCount() > 0 ? wanted : Normal];
}

void CZavuButtonImages::Draw(CDC* dc, CPoint place, const State& state, BOOL fadeInactive) {
    if (m_glyph != -1) {
        // Glyph and colour set fall back separately, so a disabled sign can differ in colour
        // alone.
        const int glyph = state.isDisabled && m_disabledGlyph != -1 ? m_disabledGlyph : m_glyph;
        const int colorSet = state.isDisabled && m_disabledColorSet != -1 ? m_disabledColorSet : m_colorSet;
        CZavuMenuImages::Draw(dc, glyph, place, colorSet);
        return;
    }
    // A checked button without pictures of its own uses the unchecked row.
    const bool isChecked = state.isChecked && ListFor(true, state).GetCount() > 0;
    CZavuToolBarImages& list = ListFor(isChecked, state);
    if (!list.PrepareDrawImage(CSize(0, 0), fadeInactive)) {
        return;
    }
    // Greyed only when the row has no disabled picture, since such a picture already shows the
    // state.
    const bool isGrayed = state.isDisabled && m_lists[isChecked][Disabled].GetCount() == 0;
    list.Draw(dc, place.x, place.y, 0, state.isHot, isGrayed);
    list.EndDrawImage();
}
