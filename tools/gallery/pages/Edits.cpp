/*
 * Defines the gallery page that shows the standard edit control in its variants. The lambda fills
 * the page from top to bottom when it is given one: first single lines that differ in one style
 * each, then the same long text in four boxes, so that differences come from the styles alone.
 */
#include "platform/app/Edit.h"

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace gallery {

namespace {

constexpr DWORD kField = WS_TABSTOP | WS_BORDER | ES_AUTOHSCROLL;
constexpr DWORD kText = WS_TABSTOP | WS_BORDER | ES_MULTILINE | ES_WANTRETURN;
// An edit control breaks lines at \r\n. Tabs, several scripts and right-to-left text are mixed in
// to exercise the drawing.
constexpr LPCTSTR kLines =
    u"CREATE TABLE [dbo].[Orders]\r\n(\r\n\t[Id] int NOT NULL,\r\n\t[Customer] nvarchar(100) COLLATE "
    u"Latin1_General_CI_AS NULL,\r\n\t[Placed] datetime NOT NULL\r\n)\r\nGO\r\n\r\nGrüße, Привет, 你好, שלום\r\nlast "
    u"line";

void AddField(Page& page, LPCTSTR label, LPCTSTR text, DWORD style = 0) {
    // The label goes before its field, because its mnemonic moves the focus to the control that
    // follows.
    page.Label(label, 90);
    page.Add<CEdit>(text, 160, 23, kField | style);
}

const ShownPage edits(u"Standard controls", u"Edits", [](Page& page) {
    page.Heading(u"One line");
    AddField(page, u"&Text:", u"Some text");
    AddField(page, u"&Long text:", u"A text that is much longer than its field");
    page.Label(u"&Hint:", 90);
    page.Add<CEdit>(nullptr, 160, 23, kField).SetCueBanner(u"Type to search");
    AddField(page, u"&Password:", u"secret", ES_PASSWORD);
    AddField(page, u"&Read-only:", u"Read-only", ES_READONLY);
    AddField(page, u"&Disabled:", u"Disabled", WS_DISABLED);
    AddField(page, u"&Centre:", u"Centre", ES_CENTER);
    AddField(page, u"R&ight:", u"Right", ES_RIGHT);
    AddField(page, u"&Number:", u"42", ES_NUMBER);
    AddField(page, u"&Upper case:", u"UPPER", ES_UPPERCASE);
    page.Label(u"&Selected:", 90);
    // Selects the first six characters, "Partly"; ES_NOHIDESEL keeps them marked without the
    // focus.
    page.Add<CEdit>(u"Partly selected", 160, 23, kField | ES_NOHIDESEL).SetSel(0, 6);
    page.Label(u"No &border:", 90);
    page.Add<CEdit>(u"Without a border", 160, 23, WS_TABSTOP | ES_AUTOHSCROLL);

    page.Heading(u"Many lines");
    // ES_AUTOHSCROLL keeps long lines whole; the next box wraps them.
    page.Add<CEdit>(kLines, 385, 150, kText | ES_AUTOHSCROLL | WS_VSCROLL | WS_HSCROLL);
    page.Add<CEdit>(kLines, 385, 150, kText | ES_AUTOVSCROLL | WS_VSCROLL);
    page.NextRow();
    page.Add<CEdit>(kLines, 385, 110, kText | ES_READONLY | WS_VSCROLL);
    page.Add<CEdit>(kLines, 385, 110, kText | WS_DISABLED | WS_VSCROLL);
});

}  // namespace

}  // namespace gallery
