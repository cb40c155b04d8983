#include "tools/gallery/Exhibits.h"
#include "uilib/themes/looks/2010/VisualManager2010.h"

namespace gallery {

namespace {

using Look2007 = CZavuVisualManager2007;
using Look2010 = CZavuVisualManager2010;

template <class Look>
void Choose() {
    CZavuVisualManager::SetManagerClass(Look::GetThisClass());
}

template <class Look, int style>
void ChooseStyle() {
    Look::SetStyle(style);
    Choose<Look>();
}

const ShownLook looks[] = {
    {0, u"Classic", [] { CZavuVisualManager::SetManagerClass(nullptr); }},
    {1, u"XP", Choose<CZavuVisualManagerXP>},
    {2, u"2003", Choose<CZavuVisualManager2003>},
    {3, u"2007 blue", ChooseStyle<Look2007, Look2007::StyleBlue>},
    {4, u"2007 black", ChooseStyle<Look2007, Look2007::StyleBlack>},
    {5, u"2007 aqua", ChooseStyle<Look2007, Look2007::StyleAqua>},
    {6, u"2007 silver", ChooseStyle<Look2007, Look2007::StyleSilver>},
    {7, u"2010 blue", ChooseStyle<Look2010, Look2010::StyleBlue>},
    {8, u"2010 silver", ChooseStyle<Look2010, Look2010::StyleSilver>},
    {9, u"2010 black", ChooseStyle<Look2010, Look2010::StyleBlack>},
};

}  // namespace

}  // namespace gallery
