/*
 * Fills one gallery page with push buttons, check boxes and radio buttons, in the states and
 * layouts that can be told apart by eye. The page function runs from top to bottom, and each
 * heading starts a section. Looks that need a mouse are held still by a subclass with fixed
 * answers, while other states are set through styles, public members or calls right after a button
 * is added. Check boxes and radio buttons go through AddChoices, which repeats every list in
 * disabled form.
 */
#include "uilib/controls/buttons/Button.h"

#include "platform/graphics/images/SystemIcons.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"
#include "tools/gallery/exhibits/controls/Choices.h"
#include "uilib/foundation/MenuImages.h"

namespace gallery {

namespace {

// `checked` decides on the kind of button as well as on its state: a plain push button cannot keep
// a check, so the checked row is made of check boxes that look like push buttons.
void AddBorders(Page& page, BOOL checked) {
    static constexpr std::pair<int, LPCTSTR> kBorders[] = {{CZavuButton::Border3D, u"Raised"},
                                                           {CZavuButton::BorderSemiFlat, u"Semi-flat"},
                                                           {CZavuButton::BorderFlat, u"Flat"},
                                                           {CZavuButton::BorderNone, u"No border"}};
    for (const auto& [border, text] : kBorders) {
        auto& button = page.Add<CZavuButton>(text, 90, 26, WS_TABSTOP | (checked ? BS_AUTOCHECKBOX | BS_PUSHLIKE : 0));
        button.m_nBorderStyle = border;
        button.m_nAlignment = CZavuButton::AlignCenter;
        button.SetCheck(checked);
    }
}

/// As if the mouse were on it, and held it down.
template <BOOL kPushed>
class HeldButton : public CZavuButton {
    // The answers do not depend on the mouse, so the button looks the same in every repaint.
    BOOL IsHighlighted() const override { return TRUE; }
    BOOL IsPushed() const override { return kPushed; }
};

void AddButtonsOfLook(Page& page) {
    AddThemed<CZavuButton>(page, u"Plain", 90, 26);
    AddThemed<CZavuButton>(page, u"Default", 90, 26, WS_TABSTOP | BS_DEFPUSHBUTTON);
    AddThemed<HeldButton<FALSE>>(page, u"Mouse on it", 90, 26);
    // Both are set: the override answers the library's question, SetState the system's own state
    // of the button.
    AddThemed<HeldButton<TRUE>>(page, u"Pressed", 90, 26).SetState(TRUE);
    AddThemed<CZavuButton>(page, u"Checked", 90, 26, WS_TABSTOP | BS_AUTOCHECKBOX | BS_PUSHLIKE).SetCheck(TRUE);
    AddThemed<CZavuButton>(page, u"Disabled", 90, 26, WS_DISABLED);
}

const ShownPage buttons(kLibrary, u"Library buttons", [](Page& page) {
    page.Heading(u"Push buttons drawn by the look");
    AddButtonsOfLook(page);

    page.Heading(u"Push buttons with borders, and the same checked");
    AddBorders(page, FALSE);
    AddBorders(page, TRUE);
    page.NextRow();
    page.Add<CZavuButton>(u"Disabled", 90, 26, WS_DISABLED);
    page.Add<CZavuButton>(u"Pressed", 90, 26).SetState(TRUE);
    page.Add<CZavuButton>(u"A text that is too long", 90, 26).m_bTooltipOnTruncate = TRUE;
    auto& colored = page.Add<CZavuButton>(u"Colours", 90, 26);
    colored.m_clrFace = RGB(255, 228, 181);
    colored.m_clrText = RGB(128, 64, 0);
    colored.m_clrTextHot = Red();
    auto& link = page.Add<CZavuButton>(u"Transparent", 90, 26);
    link.m_bTransparent = TRUE;
    link.m_nBorderStyle = CZavuButton::BorderNone;
    link.SetMouseCursorHand();
    auto& repeating = page.Add<CZavuButton>(u"Repeats: 0", 110, 26);
    repeating.SetAutorepeatMode(100);
    // The count lives inside the handler, hence `mutable`; the first click shows 1. The button is
    // held by reference and so has to live as long as its handler.
    page.OnClick(repeating, [&repeating, count = 0]() mutable {
        CString text;
        text.Format(u"Repeats: %d", ++count);
        repeating.SetWindowText(text);
    });
    page.Add<CZavuButton>(u"With a tip", 90, 26).SetTooltip(u"This is what it does");

    page.Heading(u"Pictures and lines");
    // An icon of the system loaded in this way is shared: it serves all the buttons below and must
    // not be destroyed.
    const HICON icon = ::LoadIcon(nullptr, IDI_INFORMATION);
    // All the tuples must have the same type for the list to be deduced, hence `0u` and the
    // conversion of WS_DISABLED to unsigned.
    for (const auto& [text, isRight, isOnTop, state] :
         {std::tuple(u"Left", FALSE, FALSE, 0u), std::tuple(u"Right", TRUE, FALSE, 0u),
          std::tuple(u"On top", FALSE, TRUE, 0u), std::tuple(u"Disabled", FALSE, FALSE, unsigned{WS_DISABLED})}) {
        auto& button = page.Add<CZavuButton>(text, 110, 64, WS_TABSTOP | state);
        button.m_bImageRight = isRight;
        button.m_bImageOnTop = isOnTop;
        button.SetImage(icon, FALSE, nullptr, nullptr, TRUE);
    }
    page.Add<CZavuButton>(nullptr, 40, 26).SetStdImage(CZavuMenuImages::kArrowDown);
    page.Add<CZavuButton>(u"Several lines of text, broken where the button ends", 120, 64, WS_TABSTOP | BS_MULTILINE);
    auto& note = page.Add<CZavuButton>(u"Restore", 150, 64);
    note.m_strNote = u"Bring everything back into a new database";
    note.m_nAlignment = CZavuButton::AlignLeft;

    page.Heading(u"Check boxes");
    // Five choices make ten check boxes: a row that can be used and below it the same row
    // disabled.
    AddChoices(page, AddThemed<CZavuButton>,
               {{u"&Clear", BS_AUTOCHECKBOX, BST_UNCHECKED},
                {u"C&hecked", BS_AUTOCHECKBOX, BST_CHECKED},
                {u"&In between", BS_AUTO3STATE, BST_INDETERMINATE},
                {u"&Text first", BS_AUTOCHECKBOX | BS_LEFTTEXT, BST_CHECKED},
                {u"&A text that is much too long", BS_AUTOCHECKBOX, BST_CHECKED}});
    page.Add<CZavuButton>(u"Outside dialogs of the library", 200, 20, WS_TABSTOP | BS_AUTOCHECKBOX);
    AddThemed<CZavuButton>(page, u"Several lines of text, broken where the control ends", 180, 36,
                           WS_TABSTOP | BS_AUTOCHECKBOX | BS_MULTILINE);

    page.Heading(u"Radio buttons");
    // WS_GROUP on the first choice starts a new group in both rows, so a click in the upper row
    // does not clear the check in the disabled one.
    AddChoices(page, AddThemed<CZavuButton>,
               {{u"&One", BS_AUTORADIOBUTTON | WS_GROUP, BST_CHECKED},
                {u"T&wo", BS_AUTORADIOBUTTON, BST_UNCHECKED},
                {u"Th&ree", BS_AUTORADIOBUTTON, BST_UNCHECKED},
                {u"Text first", BS_AUTORADIOBUTTON | BS_LEFTTEXT, BST_UNCHECKED}});
});

}  // namespace

}  // namespace gallery
