#pragma once

#include <initializer_list>
#include <optional>
#include <utility>

#include "uilib/foundation/images/TagManager.h"
#include "uilib/themes/looks/2007/StyleItems.h"

class CBrush;
class CPen;

/// Reads one section of a style document. What is missing, or cannot be read, leaves its target as it is. Pictures are
/// named without the style's prefix, and come in the screen's resolution.
class CZavuStyleReader : public CZavuTagManager {
public:
    using CZavuTagManager::CZavuTagManager;

    /// Takes it out of this one. None when there is no such tag.
    std::optional<CZavuStyleReader> Section(LPCTSTR tag);
    /// The same, with an empty section for a missing one.
    CZavuStyleReader Part(LPCTSTR tag) { return Section(tag).value_or(CZavuStyleReader()); }

    void Colors(std::initializer_list<std::pair<LPCTSTR, COLORREF&>> keys);
    COLORREF Color(LPCTSTR tag, COLORREF otherwise);
    void Brush(LPCTSTR tag, CBrush& brush, COLORREF* color = nullptr);
    void Pen(LPCTSTR tag, CPen& pen, COLORREF* color = nullptr);
    /// FALSE also for a size that no button or picture has.
    BOOL Size(LPCTSTR tag, CSize& size);

    // These read the section's keys for such colours, which have the same names in all sections.
    void Texts(CZavuStyleItems2007::TextColors& text);
    void Texts(CZavuStyleItems2007::TabTextColors& text);
    void Field(CZavuStyleItems2007::FieldColors& field);
    void DropButton(CZavuStyleItems2007::DropButton& button);

    // These leave their target empty when they fail.
    BOOL Skin(LPCTSTR tag, CZavuControlRenderer& renderer, const CString& name);
    /// Of a window's frame, whose borders do not grow with the resolution.
    BOOL FrameSkin(LPCTSTR tag, CZavuControlRenderer& renderer, const CString& name);
    void Strip(LPCTSTR tag, CZavuToolBarImages& images, const CString& name);
    /// One record for all colours of context categories, and a picture for each.
    template <class Style, std::size_t count>
    void ContextSkins(LPCTSTR tag, Style (&styles)[count], CZavuControlRenderer Style::*skin, const CString& kind) {
        constexpr LPCTSTR kColors[count] = {u"R_", u"O_", u"Y_", u"G_", u"B_", u"I_", u"V_"};
        const CZavuStyleReader record = Part(tag);
        for (std::size_t color = 0; color < count; ++color) {
            record.AsSkin(styles[color].*skin, u"RB_CTX_" + CString(kColors[color]) + kind);
        }
    }
    /// The whole of this section is the record.
    BOOL AsSkin(CZavuControlRenderer& renderer, const CString& name, BOOL flip = FALSE) const;
    static void LoadStrip(CZavuToolBarImages& images, CSize size, const CString& name);
};
