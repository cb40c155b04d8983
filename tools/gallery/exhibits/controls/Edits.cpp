/*
 * Shows the library's edits with prompts, errors, browse buttons, search mode and colours of their
 * own. AddRow builds the whole set twice, once drawn through the look and once as the system does,
 * so a state added there appears in both parts of the page. Only the edit with several lines
 * stands outside it.
 */
#include "uilib/controls/edits/Edit.h"

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"
#include "uilib/foundation/GlobalData.h"

namespace gallery {

namespace {

/// Shows its button as if the mouse were on it.
template <bool isPressed>
class TouchedEdit : public CZavuEdit {
    // The state passed in is ignored: the button is always drawn as highlighted, and as pressed if
    // the template argument says so.
    void OnDrawBrowseButton(CDC* dc, CRect rect, BOOL, BOOL) override {
        CZavuEdit::OnDrawBrowseButton(dc, rect, isPressed, TRUE);
    }
};

constexpr int kWidth = 150;
constexpr int kHeight = 24;
constexpr DWORD kStyle = WS_TABSTOP | WS_BORDER | ES_AUTOHSCROLL;

void AddRow(Page& page, bool isThemed) {
    // Returns the edit itself, so that a mode can be switched on in the same line. The type of
    // edit is a template parameter that no argument carries; for another than CZavuEdit the call
    // operator has to be named in full.
    const auto add = [&]<class Edit = CZavuEdit>(LPCTSTR text, DWORD style = 0)->Edit& {
        auto& edit = page.Add<Edit>(text, kWidth, kHeight, kStyle | style);
        edit.SendMessage(ROVA_ONSETCONTROLVMMODE, isThemed);
        return edit;
    };
    add(u"Text");
    add(u"Read-only", ES_READONLY);
    add(u"Disabled", WS_DISABLED);
    // The text is null here so that the edit is empty and its prompt can be seen.
    add(nullptr).SetPrompt(u"Your name");
    add(nullptr).SetPrompt(u"A prompt that is too long for its box");
    page.NextRow();
    add(u"wrong").SetErrorText(u"There is no such server", Red());
    add(nullptr).SetErrorText(u"A name is needed", Red());
    add(u"12.5").EnableCalculatorMode();
    add(u"/tmp/backup.bak").EnableFileBrowseButton(u"bak", u"Backups (*.bak)|*.bak|All files (*.*)|*.*||");
    add(u"/tmp").EnableFolderBrowseButton(u"Where to?");
    page.NextRow();
    add(u"Plain button").EnableBrowseButton();
    add.template operator()<TouchedEdit<false>>(u"Mouse on it").EnableBrowseButton();
    add.template operator()<TouchedEdit<true>>(u"Pressed").EnableBrowseButton();
    add(u"Disabled", WS_DISABLED).EnableBrowseButton();
    add(u"/tmp", WS_DISABLED).EnableFolderBrowseButton();
    page.NextRow();
    add(nullptr).EnableSearchMode(TRUE, u"Search tables");
    add(u"order").EnableSearchMode(TRUE, u"Search tables");
    // In search mode too the pressed button comes from the subclass, not from a real click.
    add.template operator()<TouchedEdit<true>>(u"order").EnableSearchMode(TRUE, u"Search tables");
    add(nullptr, WS_DISABLED).EnableSearchMode(TRUE, u"Search tables");
    add(u"order", WS_DISABLED).EnableSearchMode(TRUE, u"Search tables");
    page.NextRow();
    auto& colored = add(u"Colours of its own");
    colored.SetFillColor(RGB(255, 252, 220));
    colored.SetColorTheme({.clrBackground = RGB(255, 252, 220),
                           .clrText = RGB(120, 60, 0),
                           .clrBorder = RGB(220, 160, 0),
                           .clrBorderFocused = RGB(200, 60, 0)});
    auto& pictured = add(u"A picture of its own");
    pictured.EnableBrowseButton();
    // Scaled first, so that the icon is loaded in the size it is drawn in. LR_SHARED leaves it to
    // the system, so nobody here destroys it.
    const int side = GlobalData().Scale(16);
    pictured.SetBrowseButtonImage(
        static_cast<HICON>(::LoadImage(nullptr, IDI_EXCLAMATION, IMAGE_ICON, side, side, LR_SHARED)));
}

const ShownPage edits(kLibrary, u"Library edits", [](Page& page) {
    page.Heading(u"Drawn through the look");
    AddRow(page, true);
    page.NextRow();
    auto& lines = page.Add<CZavuEdit>(u"Several lines\r\nwith a scroll bar\r\nand the look's\r\nborder", 150, 60,
                                      WS_TABSTOP | WS_BORDER | WS_VSCROLL | ES_MULTILINE);
    lines.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    page.Heading(u"As the system does");
    AddRow(page, false);
});

}  // namespace

}  // namespace gallery
