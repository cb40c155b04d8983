/*
 * Shows the standard button control in its variants: push buttons, check boxes, radio buttons and
 * group boxes, each kind under its own heading. One page function adds them from top to bottom, so
 * the order of calls is the layout and also the tab order. Style bits and an initial state make
 * the differences, and no clicks are handled here.
 */
#include "platform/app/controls/Button.h"

#include "platform/graphics/images/SystemIcons.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/controls/Choices.h"

namespace gallery {

namespace {

// Handed to AddChoices as the maker of its buttons, so one helper serves check boxes and radio
// buttons; the kind comes in with the style.
CButton& AddButton(Page& page, LPCTSTR text, int width, int height, DWORD style) {
    return page.Add<CButton>(text, width, height, style);
}

const ShownPage buttons(u"Standard controls", u"Buttons", [](Page& page) {
    page.Heading(u"Push buttons");
    page.Add<CButton>(u"&Normal", 100, 26);
    page.Add<CButton>(u"&Default", 100, 26, WS_TABSTOP | BS_DEFPUSHBUTTON);
    // SetState only draws the button as pressed. It sends no click, and a real click ends the
    // look.
    page.Add<CButton>(u"Pressed", 100, 26).SetState(TRUE);
    page.Add<CButton>(u"Disabled", 100, 26, WS_DISABLED);
    page.Add<CButton>(u"A text that is too long", 100, 26);
    page.Add<CButton>(u"Left", 60, 26, WS_TABSTOP | BS_LEFT);
    page.Add<CButton>(u"Right", 60, 26, WS_TABSTOP | BS_RIGHT);
    page.NextRow();
    page.Add<CButton>(u"Several lines of text, broken where the button ends", 160, 48, WS_TABSTOP | BS_MULTILINE);
    // An icon loaded without an instance is shared by the system, so nobody has to destroy it.
    page.Add<CButton>(nullptr, 48, 48, WS_TABSTOP | BS_ICON).SetIcon(::LoadIcon(nullptr, IDI_INFORMATION));
    page.Add<CButton>(nullptr, 48, 48, WS_DISABLED | BS_ICON).SetIcon(::LoadIcon(nullptr, IDI_INFORMATION));
    page.Add<CButton>(u"Top", 70, 48, WS_TABSTOP | BS_TOP);
    page.Add<CButton>(u"Bottom", 70, 48, WS_TABSTOP | BS_BOTTOM);
    page.Add<CButton>(u"Flat", 70, 26, WS_TABSTOP | BS_FLAT);

    page.Heading(u"Check boxes");
    // The third state needs BS_AUTO3STATE; a plain check box cannot show BST_INDETERMINATE.
    AddChoices(page, AddButton,
               {{u"&Clear", BS_AUTOCHECKBOX, BST_UNCHECKED},
                {u"C&hecked", BS_AUTOCHECKBOX, BST_CHECKED},
                {u"&In between", BS_AUTO3STATE, BST_INDETERMINATE},
                {u"&A text that is much too long", BS_AUTOCHECKBOX, BST_CHECKED},
                {u"&Text first", BS_AUTOCHECKBOX | BS_LEFTTEXT, BST_CHECKED}});
    page.Add<CButton>(u"Several lines of text, broken where the control ends", 180, 36,
                      WS_TABSTOP | BS_AUTOCHECKBOX | BS_MULTILINE);
    page.Add<CButton>(u"Like a button", 100, 26, WS_TABSTOP | BS_AUTOCHECKBOX | BS_PUSHLIKE);
    page.Add<CButton>(u"Like a button", 100, 26, WS_TABSTOP | BS_AUTOCHECKBOX | BS_PUSHLIKE).SetCheck(BST_CHECKED);
    page.Add<CButton>(u"Like a button", 100, 26, WS_DISABLED | BS_AUTOCHECKBOX | BS_PUSHLIKE).SetCheck(BST_CHECKED);

    page.Heading(u"Radio buttons");
    // WS_GROUP on the first button opens the group within which choosing one clears the others.
    AddChoices(page, AddButton,
               {{u"&One", BS_AUTORADIOBUTTON | WS_GROUP, BST_CHECKED},
                {u"T&wo", BS_AUTORADIOBUTTON, BST_UNCHECKED},
                {u"Th&ree", BS_AUTORADIOBUTTON, BST_UNCHECKED},
                {u"Text first", BS_AUTORADIOBUTTON | BS_LEFTTEXT, BST_UNCHECKED}});

    page.Heading(u"Group boxes");
    // Group boxes take no focus, so they get no WS_TABSTOP.
    page.Add<CButton>(u"&Group", 180, 60, BS_GROUPBOX);
    page.Add<CButton>(u"Disabled", 180, 60, BS_GROUPBOX | WS_DISABLED);
    page.Add<CButton>(nullptr, 180, 60, BS_GROUPBOX);
    page.Add<CButton>(u"A title that is too long for its box", 180, 60, BS_GROUPBOX);
});

}  // namespace

}  // namespace gallery
