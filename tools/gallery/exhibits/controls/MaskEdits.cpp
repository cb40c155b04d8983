/*
 * Shows masked edits, one labelled row for each entry of a table, and a last one with a prompt. A
 * new example needs only another entry in kPatterns; the loop sets the mask first and the text
 * after it.
 */
#include "uilib/controls/edits/MaskEdit.h"

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"

namespace gallery {

namespace {

struct Pattern {
    LPCTSTR label;
    // Goes with inputTemplate position by position, so both have the same length. A blank here
    // marks a fixed character of the template, such as a bracket or a dash. Both are null if there
    // is no pattern.
    LPCTSTR mask;
    LPCTSTR inputTemplate;
    WCHAR placeholder;
    LPCTSTR validChars;
    // Just the characters for the fields: "5551234567" becomes (555) 123-4567. Null leaves the
    // template unfilled.
    LPCTSTR text;
    DWORD style;
};

constexpr Pattern kPatterns[] = {
    {u"Phone number:", u" ddd  ddd dddd", u"(___) ___-____", u'_', nullptr, nullptr, 0},
    {u"The same, filled in:", u" ddd  ddd dddd", u"(___) ___-____", u'_', nullptr, u"5551234567", 0},
    {u"Date:", u"DD DD DDDD", u"__.__.____", u'0', nullptr, u"26122026", 0},
    {u"Licence key:", u"AAAA AAAA AAAA", u"____-____-____", u' ', nullptr, u"A1B2C3", ES_UPPERCASE},
    {u"Hexadecimal colour:", u" AAAAAA", u"#______", u'0', u"0123456789ABCDEF", u"1F6FB5", ES_UPPERCASE},
    {u"Signed amount:", u"+DDD DD", u"____.__", u'_', nullptr, u"-012", 0},
    {u"Only digits, no pattern:", nullptr, nullptr, u'_', u"0123456789", u"42", 0},
    {u"Read-only:", u" ddd  ddd dddd", u"(___) ___-____", u'_', nullptr, u"5551234567", ES_READONLY},
    {u"Disabled:", u" ddd  ddd dddd", u"(___) ___-____", u'_', nullptr, u"5551234567", WS_DISABLED},
};

const ShownPage maskEdits(kLibrary, u"Library masked edits", [](Page& page) {
    page.Heading(u"Texts that keep to a pattern");
    for (const Pattern& pattern : kPatterns) {
        page.Label(pattern.label, 160);
        auto& edit =
            AddThemed<CZavuMaskEdit>(page, nullptr, 150, 24, WS_TABSTOP | WS_BORDER | ES_AUTOHSCROLL | pattern.style);
        edit.EnableMask(pattern.mask, pattern.inputTemplate, pattern.placeholder, pattern.validChars);
        // Has to be set before the text, which comes without the fixed characters of the template.
        edit.m_bSetFieldCharsOnly = TRUE;
        if (pattern.text) {
            edit.SetWindowText(pattern.text);
        }
        page.NextRow();
    }
    page.Heading(u"With a prompt while nothing is typed");
    auto& edit = AddThemed<CZavuMaskEdit>(page, nullptr, 150, 24, WS_TABSTOP | WS_BORDER | ES_AUTOHSCROLL);
    edit.EnableMask(u" ddd  ddd dddd", u"(___) ___-____");
    edit.SetPrompt(u"Your phone number");
});

}  // namespace

}  // namespace gallery
