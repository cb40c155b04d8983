/*
 * Builds one gallery page of edit controls, each showing what a style does to look and behaviour.
 * AddField puts a label before a one-line field, and its style argument replaces kField, so
 * callers repeat kField to add to it. The lower half gives the same kLines text to four multi-line
 * fields, so that wrapping and scrolling differ by style alone.
 */
#include "platform/app/controls/Edit.h"

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace gallery {

namespace {

constexpr DWORD kField = WS_TABSTOP | WS_BORDER | ES_AUTOHSCROLL;
// ES_WANTRETURN lets Enter start a new line in a dialog instead of pressing the default button.
constexpr DWORD kText = WS_TABSTOP | WS_BORDER | ES_MULTILINE | ES_WANTRETURN;
constexpr LPCTSTR kLines =
    u"CREATE TABLE [dbo].[Orders]\r\n(\r\n\t[Id] int NOT NULL,\r\n\t[Customer] nvarchar(100) COLLATE "
    u"Latin1_General_CI_AS NULL,\r\n\t[Placed] datetime NOT NULL\r\n)\r\nGO\r\n\r\nGrüße, Привет, 你好, שלום\r\nlast "
    u"line";

CEdit& AddField(Page& page, LPCTSTR label, LPCTSTR text, DWORD style = kField) {
    page.Label(label, 75);
    return page.Add<CEdit>(text, 165, 23, style);
}

const ShownPage edits(u"Standard controls", u"Edits", [](Page& page) {
    page.Heading(u"One line");
    AddField(page, u"&Text:", u"Some text");
    AddField(page, u"&Long text:", u"A text that is much longer than its field");
    // The text is null because a cue banner shows only while the field is empty.
    AddField(page, u"&Hint:", nullptr).SetCueBanner(u"Type to search");
    page.NextRow();
    AddField(page, u"&Password:", u"secret", kField | ES_PASSWORD);
    AddField(page, u"&Read-only:", u"Read-only", kField | ES_READONLY);
    AddField(page, u"&Disabled:", u"Disabled", kField | WS_DISABLED);
    page.NextRow();
    AddField(page, u"&Centre:", u"Centre", kField | ES_CENTER);
    AddField(page, u"R&ight:", u"Right", kField | ES_RIGHT);
    AddField(page, u"&Number:", u"42", kField | ES_NUMBER);
    page.NextRow();
    AddField(page, u"&Upper case:", u"UPPER", kField | ES_UPPERCASE);
    // Selects characters 0 to 5, "Partly"; ES_NOHIDESEL keeps them marked without the focus.
    AddField(page, u"&Selected:", u"Partly selected", kField | ES_NOHIDESEL).SetSel(0, 6);
    AddField(page, u"No &border:", u"Without a border", WS_TABSTOP | ES_AUTOHSCROLL);

    page.Heading(u"Many lines");
    // ES_AUTOHSCROLL keeps long lines whole; the next field lacks it and wraps them.
    page.Add<CEdit>(kLines, 385, 150, kText | ES_AUTOHSCROLL | WS_VSCROLL | WS_HSCROLL);
    page.Add<CEdit>(kLines, 385, 150, kText | ES_AUTOVSCROLL | WS_VSCROLL);
    page.NextRow();
    page.Add<CEdit>(kLines, 385, 110, kText | ES_READONLY | WS_VSCROLL);
    page.Add<CEdit>(kLines, 385, 110, kText | WS_DISABLED | WS_VSCROLL);
});

}  // namespace

}  // namespace gallery
