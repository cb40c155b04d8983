/*
 * Calls the drawing methods of the styled looks one at a time, each on a canvas of one loud
 * colour, and judges the pixels that changed. A table pairs each part with a count of states and a
 * function that turns a state number into arguments, and one test runs the whole table in each
 * style. The count is a promise: that many numbers from zero must give that many different
 * pictures. Two further tests check what drawing must leave untouched. The fixture resets the
 * chosen look after each test, since that choice is shared by the whole process.
 */
#include <gtest/gtest.h>

#include <functional>
#include <set>

#include "platform/controls/ranges/TrackBarMessages.h"
#include "tests/uilib/foundation/Canvas.h"
#include "tools/gallery/AllLooks.h"
#include "uilib/ribbon/elements/RibbonLaunchButton.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/themes/ControlState.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/toolbars/buttons/ToolbarButton.h"

namespace {

using Look = CZavuVisualManager;

// Pixels are counted as painted when they differ from this colour, so a part that used exactly
// this magenta would go unseen.
constexpr COLORREF kGround = RGB(255, 0, 255);
// 40 by 24 pixels, with 10 free on each side of a 60 by 44 canvas, so paint that spills over shows
// in whichever direction it goes.
constexpr CRect kPlace(10, 10, 50, 34);

class Field final : public CZavuControlState {
public:
    CWnd* GetControlWnd() override { return nullptr; }
    BOOL IsDrawnByLook() const override { return TRUE; }
};

// Carries two flags fixed at construction, because the methods that take a button ask it for its
// state instead of getting the state as arguments.
class SmallButton final : public CZavuButtonState {
public:
    SmallButton(bool isHot, bool isPushed) : m_bHot(isHot), m_bPushed(isPushed) {}
    CWnd* GetControlWnd() override { return nullptr; }
    BOOL IsHighlighted() const override { return m_bHot; }
    BOOL IsPushed() const override { return m_bPushed; }
    // Paints nothing, so the magenta stays wherever the look itself leaves the button open, and
    // the pixel counts hold the look's own work alone.
    void OnDrawParentBackground(CDC*, CRect) override {}

private:
    bool m_bHot, m_bPushed;
};

// kStates must stay last, as it is the count of the others. Entries with several variants pack
// both into one number: the remainder by kStates is the mouse state, the quotient the variant.
enum State { kNormal, kHot, kPressed, kDisabled, kStates };

// A pressed part counts as hot too, since the mouse is still over it. Looks are therefore not
// asked here for pressed without hot.
constexpr bool IsHot(int state) {
    return state == kHot || state == kPressed;
}

// There is no value for disabled: kDisabled comes out as normal. An entry that relies on this can
// therefore promise three states at most, not kStates.
constexpr int ButtonState(int state) {
    return state == kPressed ? Look::kStatePressed : state == kHot ? Look::kStateHighlighted : Look::kStateNormal;
}

struct Part {
    const char* name;
    // The draw function gets each number from 0 up to this count, less one. Two numbers that give
    // the same picture fail the test, and so does a count that is too high for the look.
    int states;  ///< which a user can tell from each other
    std::function<void(Look&, CDC*, int state)> draw;
};

// A template because it only needs the four members by name. Pressed sets bHighlighted as well;
// disabled sets neither of the two.
template <class Element>
void SetState(Element& element, int state) {
    element.rect = kPlace;
    element.bHighlighted = IsHot(state);
    element.bPressed = state == kPressed;
    element.bDisabled = state == kDisabled;
}

// To add a part, give it a function that draws at kPlace and is defined for each number below its
// count. Example of a packed number: 6 for the scroll bar's thumb is variant 6 / 4 = 1 and mouse
// state 6 % 4 = 2, pressed.
const Part kParts[] = {
    // Fields.
    {"browse button", 3,
     [](Look& look, CDC* dc, int state) {
         Field field;
         COLORREF text = 0;
         look.OnDrawBrowseButton(dc, kPlace, &field, ButtonState(state), text);
     }},
    {"clear button", 3,
     [](Look& look, CDC* dc, int state) {
         SmallButton button(IsHot(state), state == kPressed);
         look.OnDrawClearButton(dc, &button, kPlace);
     }},
    {"combo button", kStates,
     [](Look& look, CDC* dc, int state) {
         look.OnDrawComboDropButton(dc, kPlace, state == kDisabled, state == kPressed, IsHot(state), nullptr);
     }},
    {"combo border", 2,
     [](Look& look, CDC* dc, int state) { look.OnDrawComboBorder(dc, kPlace, FALSE, FALSE, IsHot(state), nullptr); }},
    {"date button", kStates,
     [](Look& look, CDC* dc, int state) {
         look.OnDrawDateTimeDropButton(dc, kPlace, state == kDisabled, state == kPressed, IsHot(state), nullptr);
     }},
    {"spin buttons", 6,
     [](Look& look, CDC* dc, int state) {
         // Indexed by the state itself, so the array needs as many entries as the count above
         // promises; a larger count would read past its end.
         constexpr int kBits[] = {0, 4, 8, 1 | 4, 2 | 8, 16};
         look.OnDrawSpinButtons(dc, kPlace, kBits[state], FALSE, nullptr);
     }},
    {"calculator key", 5,
     [](Look& look, CDC* dc, int state) {
         // States 0 to 2 go through three commands with a normal button. States 3 and 4 keep
         // command 0, and state - 2 makes them 1 and 2, highlighted and pressed. The max keeps the
         // first three from going below zero.
         constexpr int kCommands[] = {0, 1, 100, 0, 0};
         look.OnDrawCalculatorButton(dc, kPlace, nullptr, ButtonState(std::max(state - 2, 0)), kCommands[state],
                                     nullptr);
     }},
    {"calculator display", 1,
     [](Look& look, CDC* dc, int) { look.OnDrawCalculatorDisplay(dc, kPlace, u"12", FALSE, nullptr); }},
    {"combo item", 4,
     [](Look& look, CDC* dc, int state) {
         // The two low bits are independent flags: 0 is neither, 1 the first, 2 the second, 3
         // both.
         look.OnFillComboBoxItem(dc, nullptr, 0, kPlace, (state & 1) != 0, (state & 2) != 0);
     }},
    {"group box", 1, [](Look& look, CDC* dc, int) { look.OnDrawGroupBox(dc, nullptr, kPlace, u""); }},
    {"etched line", 2,
     [](Look& look, CDC* dc, int state) { look.OnDrawControlFrameExtra(dc, nullptr, kPlace, state); }},

    // Menus.
    {"tear-off caption", 2, [](Look& look, CDC* dc, int state) { look.OnDrawTearOffCaption(dc, kPlace, state); }},
    {"resize bar", 3, [](Look& look, CDC* dc, int state) { look.OnDrawMenuResizeBar(dc, kPlace, state + 1); }},
    {"scroll button of a menu", 4,
     [](Look& look, CDC* dc, int state) {
         look.OnDrawMenuScrollButton(dc, kPlace, state / 2, state % 2, FALSE, FALSE);
     }},
    {"show-all item", 2,
     [](Look& look, CDC* dc, int state) { look.OnDrawShowAllMenuItem(dc, kPlace, ButtonState(state)); }},
    {"pin", 3,
     [](Look& look, CDC* dc, int state) {
         look.OnDrawMenuArrow(dc, kPlace, state == 1, FALSE, FALSE, FALSE, state == 2);
     }},
    {"split line", 2,
     [](Look& look, CDC* dc, int state) { look.OnDrawMenuSplitLine(dc, nullptr, kPlace, state, FALSE); }},
    {"system button", 12,
     [](Look& look, CDC* dc, int state) {
         constexpr UINT kCommands[] = {SC_CLOSE, SC_MINIMIZE, SC_RESTORE};
         // Twelve states are three commands by four mouse states: state 6 is SC_MINIMIZE, pressed.
         // Hot goes in as a separate argument, so the style bits stay 0 for both normal and hot.
         const int mouse = state % kStates;
         look.OnDrawMenuSystemButton(dc, kPlace, kCommands[state / kStates],
                                     mouse == kDisabled  ? TBBS_DISABLED
                                     : mouse == kPressed ? TBBS_PRESSED
                                                         : 0,
                                     IsHot(mouse));
     }},

    // Panes.
    {"page button", 4,
     [](Look& look, CDC* dc, int state) {
         COLORREF text = 0;
         look.OnFillOutlookPageButton(dc, kPlace, state % 2, state / 2, text);
     }},
    {"splitter", 1, [](Look& look, CDC* dc, int) { look.OnDrawOutlookBarSplitter(dc, kPlace); }},
    {"scroll button of a tasks pane", 2,
     [](Look& look, CDC* dc, int state) {
         look.OnDrawTasksPaneScrollButton(dc, kPlace, 0, CZavuMenuImages::kArrowUp, state);
     }},
    {"end of a status pane", 1,
     [](Look& look, CDC* dc, int) { look.OnDrawStatusBarPaneBorder(dc, nullptr, kPlace, 0, 0); }},
    {"popup window's button", 3,
     [](Look& look, CDC* dc, int state) {
         // State 1 is pushed without the mouse over it and state 2 is both; hot alone is not among
         // the three promised states.
         SmallButton button(state == 2, state > 0);
         look.OnErasePopupAreaButton(dc, kPlace, &button);
     }},

    // Ranges.
    {"scroll bar's thumb", 2 * kStates,
     [](Look& look, CDC* dc, int state) {
         const int mouse = state % kStates;
         look.OnScrollBarDrawThumb(dc, nullptr, kPlace, state / kStates, IsHot(mouse), mouse == kPressed,
                                   mouse == kDisabled);
     }},
    {"scroll bar's arrow", 4 * kStates,
     [](Look& look, CDC* dc, int state) {
         // The quotient from 0 to 3 is split once more into two flags. State 13 has quotient 3, so
         // both flags are 1, and remainder 1, so it is hot.
         const int mouse = state % kStates;
         look.OnScrollBarDrawButton(dc, nullptr, kPlace, state / kStates % 2, IsHot(mouse), mouse == kPressed,
                                    state / kStates / 2, mouse == kDisabled);
     }},
    {"slider's thumb", 6 * kStates,
     [](Look& look, CDC* dc, int state) {
         const int mouse = state % kStates;
         const int shape = state / kStates;
         // Shapes 0 to 2 stand upright, 11 by 19 pixels, and 3 to 5 lie on their side, 19 by 11,
         // in step with the flag shape / 3 below.
         const CRect place = shape < 3 ? CRect(20, 10, 31, 29) : CRect(20, 10, 39, 21);
         // The two comparisons turn the remainder 0, 1, 2 into the pairs no and yes, yes and yes,
         // yes and no. The pair without either is not drawn.
         look.OnDrawSliderCtrlThumb(dc, nullptr, place, IsHot(mouse), mouse == kPressed, mouse == kDisabled, shape / 3,
                                    shape % 3 > 0, shape % 3 < 2, FALSE);
     }},
    {"thumb of a ribbon's slider", 6 * kStates,
     [](Look& look, CDC* dc, int state) {
         constexpr DWORD kTicks[] = {0, TBS_BOTH, TBS_TOP};
         const int mouse = state % kStates;
         const int shape = state / kStates;
         const ZAVU_RIBBON_SLIDER slider{kTicks[shape % 3] | (shape < 3 ? 0 : TBS_VERT), false};
         look.OnDrawRibbonSliderThumb(dc, &slider, kPlace, IsHot(mouse), mouse == kPressed, mouse == kDisabled);
     }},
    {"zoom button", 2 * kStates,
     [](Look& look, CDC* dc, int state) {
         const int mouse = state % kStates;
         look.OnDrawRibbonSliderButton(dc, nullptr, kPlace, state / kStates, IsHot(mouse), mouse == kPressed,
                                       mouse == kDisabled);
     }},
    {"channel of a ribbon's slider", 2,
     [](Look& look, CDC* dc, int state) {
         const ZAVU_RIBBON_SLIDER slider{state ? TBS_VERT : DWORD{0}, false};
         // The channel gets a smaller place than the other parts, so it may reach 6 pixels beyond
         // it before the test's tolerance ends.
         look.OnDrawRibbonSliderChannel(dc, &slider, Deflated(kPlace, 4, 4));
     }},

    // The grid and the planner.
    {"grid header", 2,
     [](Look& look, CDC* dc, int state) { look.OnDrawGridHeaderItemBorder(nullptr, dc, kPlace, state); }},
    {"row header", 2,
     [](Look& look, CDC* dc, int state) { look.OnDrawGridRowHeaderItemBorder(nullptr, dc, kPlace, state); }},
    {"corner of the headers", 2,
     [](Look& look, CDC* dc, int state) {
         // Ground and border count as one part here, so the two states need to differ in only one
         // of them.
         look.OnFillGridSelectAllAreaBackground(nullptr, dc, kPlace, state);
         look.OnDrawGridSelectAllAreaBorder(nullptr, dc, kPlace, state);
     }},
    {"data bar", 1, [](Look& look, CDC* dc, int) { look.OnDrawGridDataBar(nullptr, dc, kPlace); }},
    {"item of the group box", 1,
     [](Look& look, CDC* dc, int) { look.OnDrawGridGroupByBoxItemBorder(nullptr, dc, kPlace); }},
    {"button of a grid", 1,
     [](Look& look, CDC* dc, int) { look.OnDrawGridItemButtonFrame(nullptr, dc, kPlace, FALSE); }},
    {"caption of a day", 3,
     [](Look& look, CDC* dc, int state) {
         // State 1 sets both flags and state 2 only the first, so the three pictures are plain,
         // both, and first alone.
         look.OnDrawAppointmentSelection(dc, nullptr, kPlace, state > 0, FALSE, FALSE, state == 1);
     }},

    // The ribbon.
    {"gallery button", 3 * kStates,
     [](Look& look, CDC* dc, int state) {
         CZavuRibbonPaletteIcon icon;
         // The three variants have the indices -1, -2 and -3. The glyph below is chosen by the
         // same quotient, so button and arrow stay in step.
         icon.nIndex = -1 - state / kStates;
         SetState(icon, state % kStates);
         look.OnDrawRibbonGalleryButton(dc, &icon);
         look.OnDrawRibbonPaletteIconGlyph(dc, &icon, CZavuMenuImages::kArrowUp + state / kStates, kPlace);
     }},
    {"launch button", kStates,
     [](Look& look, CDC* dc, int state) {
         CZavuRibbonLaunchButton button;
         SetState(button, state);
         look.OnDrawRibbonLaunchButton(dc, &button, nullptr);
     }},
    {"button of the application menu", 2,
     [](Look& look, CDC* dc, int state) {
         CZavuRibbonButton button;
         SetState(button, state);
         look.OnFillRibbonElementAsButton(dc, &button);
     }},
    {"minimize button", 3,
     [](Look& look, CDC* dc, int state) {
         CZavuRibbonButton button;
         // The state is translated first: 1 is a normal button with the last argument set, 2 a
         // disabled one without it.
         SetState(button, state == 2 ? kDisabled : kNormal);
         look.OnDrawRibbonMinimizeButtonImage(dc, &button, state == 1);
     }},
};

class SkinnedParts : public testing::Test {
    void TearDown() override {
        Look::SetManagerClass(nullptr);
        CZavuVisualManager2010::FreeStyleResources();
    }
};

// Each state has three conditions: something is painted, nothing is painted far outside the place,
// and the picture differs from those of the part's other states.
TEST_F(SkinnedParts, AreInTheirPlaceAndShowTheirState) {
    for (int style = 0; style < kStyles; ++style) {
        Look& look = ChooseLook(style);
        for (const Part& part : kParts) {
            // Equal pictures fall together in the set, so its size is the number of states that
            // can be told apart.
            std::set<std::vector<COLORREF>> pictures;
            for (int state = 0; state < part.states; ++state) {
                Canvas canvas(60, 44, kGround);
                part.draw(look, &canvas, state);
                const CRect all(0, 0, 60, 44);
                // The place grown by 2 pixels on each side, which lets a border or a shadow reach
                // slightly over. More than 4 pixels must have changed, so a few stray dots do not
                // pass for a part.
                const int inside = canvas.CountOther(Deflated(kPlace, -2, -2), kGround);
                EXPECT_GT(inside, 4) << part.name << ' ' << state << " in style " << style;
                // The count over the whole canvas can equal the inner one only if no pixel outside
                // the tolerance was touched.
                EXPECT_EQ(canvas.CountOther(all, kGround), inside)
                    << part.name << ' ' << state << " in style " << style;
                pictures.insert(canvas.Pixels(all));
            }
            EXPECT_EQ(pictures.size(), part.states) << part.name << " in style " << style;
        }
    }
}

TEST_F(SkinnedParts, ABorderLeavesTheControlsInsideAlone) {
    CWnd window;
    // WS_BORDER gives the window an area outside its client rectangle for the border to go to. An
    // ASSERT is used because nothing below makes sense without the window.
    ASSERT_TRUE(
        window.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_BORDER | WS_VISIBLE, CRect(0, 0, 40, 30), nullptr, 0));
    window.UpdateWindow();
    CRect client;
    window.GetClientRect(&client);
    for (int look = 0; look < kLooks; ++look) {
        CClientDC dc(&window);
        // Each look starts from a freshly filled client area; otherwise paint left by one look
        // would be blamed on the next.
        dc.FillSolidRect(&client, kGround);
        ChooseLook(look).OnDrawControlBorderNC(&window);
        // The two opposite corners touch all four edges of the client area, so a border that is
        // one pixel too wide on any side changes at least one of them.
        EXPECT_EQ(dc.GetPixel(0, 0), kGround) << look;
        EXPECT_EQ(dc.GetPixel(client.right - 1, client.bottom - 1), kGround) << look;
    }
    window.DestroyWindow();
}

TEST_F(SkinnedParts, ALineUnderATextLeavesTheTextAlone) {
    for (int style = 0; style < kStyles; ++style) {
        Look& look = ChooseLook(style);
        Canvas canvas(60, 44, kGround);
        // The place is a single row, y = 20, as a line below a text has. Row 19 would still belong
        // to the text.
        look.OnDrawControlFrameExtra(&canvas, nullptr, CRect(10, 20, 50, 21), TRUE);
        EXPECT_EQ(canvas.CountOther(CRect(0, 0, 60, 20), kGround), 0) << style;
        // The line must fill the row from x = 10 to 49, which is 40 pixels, and add nothing to its
        // left or right.
        EXPECT_EQ(canvas.CountOther(CRect(0, 20, 60, 21), kGround), 40) << style;
    }
}

}  // namespace
