/*
 * Turns the tokens of a dialog script into a DialogTemplate by recursive descent, with one token
 * of lookahead. The rectangle comes first, then the options in whatever order the script has them,
 * then the controls between BEGIN and END. Short statements such as LTEXT take their class and
 * default styles from a table, while CONTROL spells them out. The cursor is the only state the
 * functions share: each one takes exactly its own tokens and leaves the next one for its caller.
 * The extended form merely allows additional trailing fields.
 */
#include "tools/rescompiler/DialogParser.h"

#include <algorithm>
#include <limits>

#include "platform/base/text/Characters.h"
#include "platform/windows/tree/Styles.h"

namespace {

/// Type bits of the standard controls that the statements below stand for.
enum : DWORD {
    // The same value means different things for different classes: 0x1 centers a Static but makes
    // a Button the default one. A constant is therefore only valid with the class it is paired
    // with in the table.
    kCenter = 0x1,
    kRight = 0x2,
    kIcon = 0x3,
    kDefaultPush = 0x1,
    kCheckBox = 0x2,
    kAutoCheckBox = 0x3,
    kRadioButton = 0x4,
    kThreeState = 0x5,
    kAutoThreeState = 0x6,
    kGroupBox = 0x7,
    kAutoRadioButton = 0x9,
    kPushBox = 0xA,
    kSimpleCombo = 0x1,
    kListNotify = 0x1,
};
// Set in the dialog's style whenever the script has a FONT statement.
constexpr DWORD kDialogHasFont = 0x40;

/// One statement for a control. `style` always counts; `styleIfNone` only where the script gives none.
struct ControlStatement {
    const char* word;
    const char16_t* className;
    DWORD style;
    DWORD styleIfNone;
    // False for the classes whose statement starts directly with the id; expecting a text there
    // would misread the id as one.
    bool hasText;
};
constexpr ControlStatement kStatements[] = {
    {"LTEXT", u"Static", WS_GROUP, 0, true},
    {"CTEXT", u"Static", kCenter | WS_GROUP, 0, true},
    {"RTEXT", u"Static", kRight | WS_GROUP, 0, true},
    {"ICON", u"Static", kIcon, 0, true},
    {"PUSHBUTTON", u"Button", WS_TABSTOP, 0, true},
    {"DEFPUSHBUTTON", u"Button", kDefaultPush | WS_TABSTOP, 0, true},
    {"CHECKBOX", u"Button", kCheckBox | WS_TABSTOP, 0, true},
    {"AUTOCHECKBOX", u"Button", kAutoCheckBox | WS_TABSTOP, 0, true},
    {"STATE3", u"Button", kThreeState | WS_TABSTOP, 0, true},
    {"AUTO3STATE", u"Button", kAutoThreeState | WS_TABSTOP, 0, true},
    {"RADIOBUTTON", u"Button", kRadioButton, 0, true},
    {"AUTORADIOBUTTON", u"Button", kAutoRadioButton, 0, true},
    {"GROUPBOX", u"Button", kGroupBox, 0, true},
    {"PUSHBOX", u"Button", kPushBox | WS_TABSTOP, 0, true},
    {"EDITTEXT", u"Edit", WS_BORDER | WS_TABSTOP, 0, false},
    {"COMBOBOX", u"ComboBox", 0, kSimpleCombo | WS_TABSTOP, false},
    {"LISTBOX", u"ListBox", kListNotify | WS_BORDER, 0, false},
    {"SCROLLBAR", u"ScrollBar", 0, 0, false},
};

/// The standard classes as programs compare their names, whatever case a script has.
constexpr std::u16string_view kStandardClasses[] = {u"Static",   u"Button",  u"Edit",
                                                    u"ComboBox", u"ListBox", u"ScrollBar"};

CString TakeClassName(TokenCursor& cursor) {
    const bool isWord = cursor.Peek().kind == Token::Kind::Name;
    // The class may be written as a bare word or as a quoted text; both end up as the same string.
    const CString name = isWord ? CString(cursor.Take().spelling.c_str()) : CString(cursor.TakeText());
    for (const std::u16string_view standard : kStandardClasses) {
        if (CompareWithoutCase(name.View(), standard) == 0) {
            // Returns the spelling of the table, so "BUTTON" becomes "Button". A class that is not
            // in the table keeps the script's spelling.
            return standard;
        }
    }
    return name;
}

TextOrNumber TakeTextOrNumber(TokenCursor& cursor) {
    // A quoted text fills the first member and leaves the number 0; otherwise the text stays empty
    // and the number counts, as for an icon given by its id.
    if (cursor.Peek().kind == Token::Kind::Text) {
        return {CString(cursor.TakeText()), 0};
    }
    return {{}, static_cast<WORD>(cursor.TakeNumber())};
}

SHORT TakeUnits(TokenCursor& cursor) {
    const std::int64_t units = cursor.TakeNumber();
    // The check comes before the narrowing: 40000 would otherwise silently turn into -25536.
    if (units < std::numeric_limits<SHORT>::min() || units > std::numeric_limits<SHORT>::max()) {
        cursor.Fail("a place or size is out of range");
    }
    return static_cast<SHORT>(units);
}

// Works for the dialog as well as for a control, as both have the same four members.
template <class Item>
void TakeRectangle(TokenCursor& cursor, Item& item) {
    item.x = TakeUnits(cursor);
    cursor.Expect(",");
    item.y = TakeUnits(cursor);
    cursor.Expect(",");
    item.width = TakeUnits(cursor);
    cursor.Expect(",");
    item.height = TakeUnits(cursor);
}

void TakeLastFields(TokenCursor& cursor, DialogControl& control, bool extended) {
    if (cursor.Accept(",")) {
        control.extendedStyle = cursor.TakeFlags(0);
    }
    // In the plain form a further comma is not taken here, so it remains for the caller, which has
    // no use for it.
    if (extended && cursor.Accept(",")) {
        control.helpId = static_cast<DWORD>(cursor.TakeNumber());
    }
}

/// CONTROL text, id, class, style, x, y, width, height
DialogControl ParseGeneralControl(TokenCursor& cursor, bool extended) {
    DialogControl control;
    control.text = TakeTextOrNumber(cursor);
    cursor.Expect(",");
    control.id = static_cast<DWORD>(cursor.TakeNumber());
    cursor.Expect(",");
    control.className = TakeClassName(cursor);
    cursor.Expect(",");
    // The flags passed in are the starting point for the script's own, so a control is a visible
    // child without the script saying so.
    control.style = cursor.TakeFlags(WS_CHILD | WS_VISIBLE);
    cursor.Expect(",");
    TakeRectangle(cursor, control);
    TakeLastFields(cursor, control, extended);
    return control;
}

/// LTEXT text, id, x, y, width, height, style
DialogControl ParseControl(TokenCursor& cursor, const ControlStatement& statement, bool extended) {
    DialogControl control;
    control.className = statement.className;
    if (statement.hasText) {
        control.text = TakeTextOrNumber(cursor);
        cursor.Expect(",");
    }
    control.id = static_cast<DWORD>(cursor.TakeNumber());
    cursor.Expect(",");
    TakeRectangle(cursor, control);
    // The statement's own bits are there before the script's style is read. A CTEXT starts as a
    // visible child with WS_GROUP and the centering bit.
    control.style = WS_CHILD | WS_VISIBLE | statement.style;
    if (cursor.Accept(",")) {
        control.style = cursor.TakeFlags(control.style);
        // The extended style and the help id can only follow a style, so they are looked for in
        // this branch alone.
        TakeLastFields(cursor, control, extended);
    } else {
        // A COMBOBOX without a style becomes a simple one with a tab stop; once the script gives a
        // style, neither bit is added.
        control.style |= statement.styleIfNone;
    }
    return control;
}

void ParseFont(TokenCursor& cursor, DialogTemplate& dialog, bool extended) {
    dialog.style |= kDialogHasFont;
    dialog.fontPointSize = static_cast<WORD>(cursor.TakeNumber());
    cursor.Expect(",");
    dialog.fontName = cursor.TakeText();
    // Weight, italic and character set exist only in the extended form. They are nested because
    // each can be left out only together with those after it.
    if (extended && cursor.Accept(",")) {
        dialog.fontWeight = static_cast<WORD>(cursor.TakeNumber());
        if (cursor.Accept(",")) {
            dialog.fontItalic = cursor.TakeNumber() != 0;
        }
        if (cursor.Accept(",")) {
            cursor.TakeNumber();  // the character set: every font here has all of them
        }
    }
}

void ParseOptions(TokenCursor& cursor, DialogTemplate& dialog, bool extended) {
    // Bits that follow from other statements are collected apart, because STYLE replaces the whole
    // style and may come after them. CAPTION followed by STYLE WS_POPUP still ends with both
    // WS_POPUP and WS_CAPTION.
    DWORD added = 0;
    // Holds for a script without STYLE; a STYLE statement replaces it completely.
    dialog.style = WS_POPUP | WS_BORDER | WS_SYSMENU;
    while (true) {
        if (cursor.Accept("STYLE")) {
            dialog.style = cursor.TakeFlags(0);
        } else if (cursor.Accept("EXSTYLE")) {
            dialog.extendedStyle = cursor.TakeFlags(0);
        } else if (cursor.Accept("CAPTION")) {
            dialog.title = cursor.TakeText();
            added |= WS_CAPTION;
        } else if (cursor.Accept("CLASS")) {
            dialog.className = cursor.TakeText();
        } else if (cursor.Accept("MENU")) {
            dialog.menu = TakeTextOrNumber(cursor);
        } else if (cursor.Accept("FONT")) {
            ParseFont(cursor, dialog, extended);
            added |= kDialogHasFont;
        } else {
            // The first word that is no option ends the list. It stays in the cursor, where the
            // caller expects it to be BEGIN.
            dialog.style |= added;
            return;
        }
    }
}

}  // namespace

DialogTemplate ParseDialog(TokenCursor& cursor, bool extended) {
    DialogTemplate dialog;
    TakeRectangle(cursor, dialog);
    // The help id belongs to the rectangle's line and so has to be read before the options.
    if (extended && cursor.Accept(",")) {
        dialog.helpId = static_cast<DWORD>(cursor.TakeNumber());
    }
    ParseOptions(cursor, dialog, extended);
    cursor.Expect("BEGIN");
    while (!cursor.Accept("END")) {
        // Only looks at the next word without taking it, so that a word missing from the table is
        // still there for the CONTROL branch.
        const auto statement = std::ranges::find_if(
            kStatements, [&](const ControlStatement& candidate) { return cursor.Peek().Is(candidate.word); });
        if (statement != std::end(kStatements)) {
            // Takes the statement's word, since ParseControl starts with the fields after it.
            cursor.Take();
            dialog.controls.push_back(ParseControl(cursor, *statement, extended));
        } else {
            cursor.Expect("CONTROL");
            dialog.controls.push_back(ParseGeneralControl(cursor, extended));
        }
    }
    return dialog;
}
