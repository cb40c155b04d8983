#pragma once

#include <algorithm>
#include <iterator>

#include "tools/stylegen/Palette.h"
#include "uilib/themes/looks/2010/VisualManager2010.h"

// All looks by number, for the gallery and the tests: those with a style document, as the generator lists them, then
// the three without one.

inline constexpr int kStyles = std::size(stylegen::kPalettes);
inline constexpr int kStylesOf2007 = std::ranges::count(stylegen::kPalettes, 2007, &stylegen::Palette::year);
inline constexpr int kLooks = kStyles + 3;

/// Makes it the current one.
inline CZavuVisualManager& ChooseLook(int look) {
    if (look < kStylesOf2007) {
        CZavuVisualManager2007::SetStyle(look);
        CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(CZavuVisualManager2007));
    } else if (look < kStyles) {
        CZavuVisualManager2010::SetStyle(look - kStylesOf2007);
        CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(CZavuVisualManager2010));
    } else {
        CRuntimeClass* const plain[] = {nullptr, RUNTIME_CLASS(CZavuVisualManagerXP),
                                        RUNTIME_CLASS(CZavuVisualManager2003)};
        CZavuVisualManager::SetManagerClass(plain[look - kStyles]);
    }
    return *CZavuVisualManager::GetInstance();
}

/// What users call it: "2007 blue".
inline CString NameOfLook(int look) {
    if (look >= kStyles) {
        constexpr LPCTSTR kPlain[] = {u"Classic", u"XP", u"2003"};
        return kPlain[look - kStyles];
    }
    const stylegen::Palette& palette = stylegen::kPalettes[look];
    CString name(std::string(palette.name).c_str());
    name.MakeLower();
    CString year;
    year.Format(u"%d ", palette.year);
    return year + name;
}
