/*
 * Fills a page with static controls: aligned texts, long texts that wrap or are cut, lines and
 * frames, and system icons. Controls that differ only by style come from loops, and repeated texts
 * keep the comparison to the style.
 */
#include "platform/app/controls/Static.h"

#include "platform/graphics/images/SystemIcons.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace gallery {

namespace {

constexpr LPCTSTR kLongText = u"A text with more words than one line of this label can hold, and some more.";

const ShownPage statics(u"Standard controls", u"Labels and pictures", [](Page& page) {
    page.Heading(u"Texts");
    for (const auto& [text, style] : {std::pair(u"Left, &underlined", SS_LEFT), std::pair(u"Centre", SS_CENTER),
                                      std::pair(u"Right", SS_RIGHT), std::pair(u"Simple", SS_SIMPLE)}) {
        page.Add<CStatic>(text, 180, 18, style | WS_BORDER);
    }
    page.NextRow();
    page.Add<CStatic>(u"Disabled", 180, 18, WS_DISABLED);
    // A single & would underline the next letter, so it is doubled; SS_NOPREFIX below turns that
    // off and needs only one.
    page.Add<CStatic>(u"Fish && chips", 180, 18, SS_LEFT);
    page.Add<CStatic>(u"Fish & chips", 180, 18, SS_NOPREFIX);
    page.Add<CStatic>(u"Tab\tstop", 180, 18, SS_LEFT);

    page.Heading(u"Long texts");
    page.Add<CStatic>(kLongText, 180, 52, WS_BORDER);
    page.Add<CStatic>(kLongText, 180, 52, WS_BORDER | SS_CENTER);
    page.Add<CStatic>(kLongText, 180, 52, WS_BORDER | SS_LEFTNOWORDWRAP);
    // With text, this style centres a single line vertically instead of wrapping it.
    page.Add<CStatic>(kLongText, 180, 52, WS_BORDER | SS_CENTERIMAGE);
    page.NextRow();
    page.Add<CStatic>(kLongText, 180, 18, SS_ENDELLIPSIS);
    page.Add<CStatic>(kLongText, 180, 18, SS_WORDELLIPSIS);
    page.Add<CStatic>(u"/home/somebody/Documents/Backups/2024/December/Orders.bak", 180, 18, SS_PATHELLIPSIS);

    page.Heading(u"Lines and frames");
    for (const DWORD style : {SS_ETCHEDHORZ, SS_ETCHEDVERT, SS_ETCHEDFRAME, SS_BLACKFRAME, SS_GRAYFRAME, SS_WHITEFRAME,
                              SS_BLACKRECT, SS_GRAYRECT, SS_WHITERECT}) {
        page.Add<CStatic>(nullptr, 75, 40, style);
    }
    page.NextRow();
    page.Add<CStatic>(u"Sunken", 75, 20, SS_SUNKEN);

    page.Heading(u"Icons");
    for (const LPCTSTR icon : {IDI_APPLICATION, IDI_ERROR, IDI_QUESTION, IDI_WARNING, IDI_INFORMATION}) {
        // System icons loaded with a null instance are shared, so nothing here destroys them.
        page.Add<CStatic>(nullptr, 32, 32, SS_ICON).SetIcon(::LoadIcon(nullptr, icon));
    }
    // SS_ICON alone fits the control to its icon; SS_CENTERIMAGE keeps the 80 by 48 and centres
    // the icon in it.
    page.Add<CStatic>(nullptr, 80, 48, SS_ICON | SS_CENTERIMAGE | WS_BORDER).SetIcon(::LoadIcon(nullptr, IDI_WARNING));
});

}  // namespace

}  // namespace gallery
