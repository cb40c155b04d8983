/*
 * Builds a gallery page with tooltips, the balloon tip of an edit and a clip that plays by itself.
 * The lambda gets the page and adds the controls under their headings from top to bottom; AddTip
 * ties each of the two buttons to the one tip control they share.
 */
#include "platform/app/controls/AnimateCtrl.h"
#include "platform/app/controls/Button.h"
#include "platform/app/controls/Edit.h"
#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/res/resource.h"

namespace gallery {

namespace {

/// The tip watches the control by itself.
void AddTip(CToolTipCtrl& tip, const CWnd& control, LPCTSTR text) {
    TOOLINFO tool{};
    tool.cbSize = sizeof tool;
    // With TTF_IDISHWND the id is the control's handle, not a number; TTF_SUBCLASS lets the tip
    // see the control's mouse messages without relaying.
    tool.uFlags = TTF_IDISHWND | TTF_SUBCLASS;
    tool.hwnd = ::GetParent(control);
    tool.uId = reinterpret_cast<UINT_PTR>(control.GetSafeHwnd());
    tool.lpszText = const_cast<LPTSTR>(text);
    tip.SendMessage(TTM_ADDTOOL, 0, reinterpret_cast<LPARAM>(&tool));
}

const ShownPage tips(u"Standard controls", u"Tips and clips", [](Page& page) {
    page.Heading(u"Tips under the mouse");
    auto& plain = page.Add<CButton>(u"&Short", 120, 26);
    auto& wide = page.Add<CButton>(u"&Long", 120, 26);
    auto& tip = page.Own<CToolTipCtrl>();
    tip.Create(&page);
    // A tip breaks its text into lines only once it has a greatest width; without one the long
    // text would stay on a single line.
    tip.SetMaxTipWidth(Page::Scaled(220));
    AddTip(tip, plain, u"Saves the objects");
    AddTip(tip, wide,
           u"A tip with so many words that it is broken into lines where its greatest width ends, and with\r\na "
           u"line of its own.");

    page.Heading(u"Balloon of an edit");
    auto& field = page.Add<CEdit>(u"12a", 160, 23, WS_TABSTOP | WS_BORDER);
    auto& check = page.Add<CButton>(u"&Check", 100, 26);
    page.OnClick(check,
                 [&field] { field.ShowBalloonTip(u"Not a number", u"Only digits can be typed here.", TTI_ERROR); });

    page.Heading(u"Clips");
    page.Add<CAnimateCtrl>(nullptr, 470, 60, ACS_CENTER | ACS_TRANSPARENT | ACS_AUTOPLAY).Open(IDC_CLIP);
});

}  // namespace

}  // namespace gallery
