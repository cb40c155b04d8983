/*
 * Draws single operations of the looks on a small canvas and holds all of them to the same rules:
 * something appears, it stays in its place, and the device context and the number of graphics
 * objects are as before. `Parts` builds the list of operations once; the test then runs it for
 * every look in each of four colour schemes. A part answers with the colour of text that belongs
 * on it, or with CLR_NONE, and that answer decides whether contrast is checked. The scheme and the
 * chosen look are shared by the whole program, so the fixture resets them afterwards.
 */
#include <gtest/gtest.h>

#include <functional>

#include "platform/controls/ranges/TrackBarMessages.h"
#include "platform/graphics/Object.h"
#include "platform/windows/display/ColorScheme.h"
#include "tests/uilib/foundation/Canvas.h"
#include "tests/uilib/themes/Contrast.h"
#include "tools/gallery/AllLooks.h"
#include "uilib/controls/dialogs/CaptionButton.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/ribbon/menu/RecentFileButton.h"
#include "uilib/ribbon/panels/RibbonCategoryScroll.h"
#include "uilib/themes/ControlState.h"

// The operations of the looks that the library's own windows leave to those of other programs.

namespace {

using Look = CZavuVisualManager;

// A glaring ground, since a pixel painted in exactly this colour counts as not painted.
constexpr COLORREF kGround = RGB(255, 0, 255);
// Leaves 12 pixels free on every side of the 72 by 48 canvas, so that drawing beyond the place can
// be seen.
const CRect kPlace(12, 12, 60, 36);

// A button in name only: it has no window and paints no parent background, so a look has to draw
// from the two flags and the rectangle alone.
struct Button final : CZavuButtonState {
    explicit Button(bool isHot = false, bool isDown = false) : m_bHot(isHot), m_bDown(isDown) {}
    CWnd* GetControlWnd() override { return nullptr; }
    BOOL IsHighlighted() const override { return m_bHot; }
    BOOL IsPushed() const override { return m_bDown; }
    void OnDrawParentBackground(CDC*, CRect) override {}

    bool m_bHot;
    bool m_bDown;
};

// Also without a window; it asks for drawing by the look and in bar colours.
struct List final : CZavuListState {
    CWnd* GetControlWnd() override { return nullptr; }
    BOOL IsDrawnByLook() const override { return TRUE; }
    BOOL IsInBarColors() const override { return TRUE; }
};

struct Item final : CZavuListItemState {
    BOOL IsItemEnabled() const override { return TRUE; }
};

/// Draws in `kPlace`. Answers the colour of the text that belongs there; CLR_NONE: none does.
struct Part {
    // Several parts share a name, for instance one per button state, so a failure's trace may fit
    // more than one of them.
    const char* name;
    std::function<COLORREF(Look&, CDC*)> draw;
};

/// For operations without an answer.
template <class Draw>
auto Silent(Draw draw) {
    // Adds the missing answer: with CLR_NONE the test skips the contrast check. The drawing is
    // copied into the new function, so temporary lambdas may be passed.
    return [draw](Look& look, CDC* dc) {
        draw(look, dc);
        return CLR_NONE;
    };
}

// The functions are called long after this one has returned. What they refer to must therefore be
// static, and loop values must be captured by copy. Colours are to be read inside the functions,
// as scheme and look change between the calls.
std::vector<Part> Parts() {
    static List list;
    static Item item;
    // Hot, hot and pressed, and pressed without being hot, as when a key holds the button down.
    static Button buttons[] = {Button(true), Button(true, true), Button(false, true)};
    static const ZAVU_RIBBON_SLIDER slider{};
    std::vector<Part> parts = {
        {"control border",
         Silent([](Look& look, CDC* dc) { look.OnDrawControlBorderSys(dc, kPlace, nullptr, FALSE); })},
        {"raised border", Silent([](Look& look, CDC* dc) { look.OnDrawControlBorderRaised(dc, nullptr, kPlace); })},
        {"thin border", Silent([](Look& look, CDC* dc) { look.OnDrawControlBorderThin(dc, nullptr, kPlace); })},
        {"face", Silent([](Look& look, CDC* dc) { look.OnFillControlFace(dc, nullptr, kPlace); })},
        {"light area", Silent([](Look& look, CDC* dc) { look.OnFillLightArea(dc, nullptr, kPlace); })},
        {"band", Silent([](Look& look, CDC* dc) { look.OnFillBarWithSeparator(dc, nullptr, kPlace); })},
        {"caption", [](Look& look, CDC* dc) { return look.OnFillInactiveCaption(dc, kPlace); }},
        {"popup",
         [](Look& look, CDC* dc) {
             look.OnFillPopupAreaBackground(dc, kPlace);
             look.OnDrawPopupAreaBorder(dc, kPlace);
             // These operations name no text colour, so the bar's text colour is taken, and read
             // only now, while the look under test is chosen.
             return GlobalData().clrBarText;
         }},
        {"popup's outline", Silent([](Look& look, CDC* dc) { look.OnDrawPopupAreaCaption(dc, kPlace, nullptr, 4); })},
        {"tear-off", Silent([](Look& look, CDC* dc) { look.OnDrawTearOffCaption(dc, kPlace, TRUE); })},
        {"rare items", Silent([](Look& look, CDC* dc) { look.OnDrawMenuItemHighlight(dc, kPlace); })},
        {"all items", Silent([](Look& look, CDC* dc) { look.OnDrawShowAllMenuItem(dc, kPlace, 0); })},
        {"split line", Silent([](Look& look, CDC* dc) { look.OnDrawMenuSplitLine(dc, nullptr, kPlace, TRUE, FALSE); })},
        {"submenu", Silent([](Look& look, CDC* dc) { look.OnDrawMenuArrowOnCustomizeList(dc, kPlace, TRUE); })},
        {"filter", [](Look& look, CDC* dc) { return look.OnFillGridFilterEdit(dc, nullptr, kPlace); }},
        {"cell's button",
         Silent([](Look& look, CDC* dc) { look.OnDrawGridItemButtonFrame(nullptr, dc, kPlace, FALSE); })},
        {"cell",
         Silent([](Look& look, CDC* dc) { look.OnFillGridCellSolidEx(nullptr, dc, kPlace, RGB(9, 99, 9), 0.5); })},
        {"chosen column",
         [](Look& look, CDC* dc) { return look.OnDrawGridColumnChooserItem(nullptr, dc, kPlace, TRUE); }},
        {"list",
         [](Look& look, CDC* dc) {
             // The call needs a variable for the ground, but its value is not used: the test reads
             // the ground from the canvas instead.
             COLORREF ground = 0;
             return look.OnFillGridListBackground(dc, &list, kPlace, ground);
         }},
        {"list's area", Silent([](Look& look, CDC* dc) { look.OnFillGridListArea(dc, &list, kPlace); })},
        {"list's mark", Silent([](Look& look, CDC* dc) { look.OnDrawGridListCaptionFrame(dc, &list, kPlace); })},
        {"list's combo",
         Silent([](Look& look, CDC* dc) { look.OnDrawGridListComboButton(dc, kPlace, &list, 1, 0, 1, 0, 1); })},
        {"list's button",
         [](Look& look, CDC* dc) { return look.OnDrawGridListPushButton(dc, kPlace, &list, 1, 0, 1, 0, 0); }},
        {"slider's button",
         Silent([](Look& look, CDC* dc) { look.OnDrawRibbonSliderButton(dc, &slider, kPlace, 0, 1, 0, 0); })},
        {"slider's channel", Silent([](Look& look, CDC* dc) { look.OnDrawRibbonSliderChannel(dc, &slider, kPlace); })},
        {"slider's thumb", Silent([](Look& look, CDC* dc) {
             // A thumb of 8 by 12 pixels well inside the place, not one that fills it.
             look.OnDrawRibbonSliderThumb(dc, &slider, CRect(32, 20, 40, 32), 0, 0, 0);
         })},
        {"ribbon's line", Silent([](Look& look, CDC* dc) { look.OnDrawRibbonSeparatorEx(dc, nullptr, kPlace); })},
        {"ribbon's arrow", Silent([](Look& look, CDC* dc) { look.OnFillRibbonMenuArrow(dc, nullptr, kPlace); })},
        {"ribbon's status", Silent([](Look& look, CDC* dc) { look.OnFillRibbonStatusBarPane(dc, nullptr, kPlace); })},
        {"ribbon's window", Silent([](Look& look, CDC* dc) { look.OnFillRibbonWindowArea(dc, nullptr, kPlace); })},
        {"floating bar",
         Silent([](Look& look, CDC* dc) { look.OnDrawFloatingToolbarBorder(dc, nullptr, kPlace, CRect(4, 4, 4, 4)); })},
        {"desktop bar",
         Silent([](Look& look, CDC* dc) { look.OnDrawAppBarBorder(dc, nullptr, kPlace, CRect(4, 4, 4, 4)); })},
        {"button's arrow", Silent([](Look& look, CDC* dc) {
             look.OnDrawMenuButtonBorder(dc, nullptr, kPlace, Look::kStatePressed, TRUE);
         })},
        {"tasks' arrow", Silent([](Look& look, CDC* dc) {
             look.OnDrawTasksPaneScrollButton(dc, kPlace, 0, CZavuMenuImages::kArrowUp, TRUE);
         })},
        {"tabs' arrow", Silent([](Look& look, CDC* dc) {
             look.OnDrawTabScrollButton(dc, kPlace, nullptr, TRUE, TRUE, FALSE, FALSE);
         })},
        {"sheet's head", Silent([](Look& look, CDC* dc) {
             BOOL hasLine = TRUE;
             look.OnFillPropertySheetHeader(dc, nullptr, kPlace, hasLine);
         })},
    };
    for (const bool isHot : {false, true}) {
        parts.push_back({"pane's arrow", Silent([isHot](Look& look, CDC* dc) {
                             // The arrow is made anew for each call, so nothing the look may
                             // change in it reaches the next look.
                             CZavuDockingBarScrollButton arrow(CZavuDockingControlBar::kHitScrollUp);
                             arrow.m_rectButton = kPlace;
                             arrow.m_bHasFocus = isHot;
                             look.OnDrawDockingBarScrollButton(dc, &arrow);
                         })});
        parts.push_back({"category's arrow", Silent([isHot](Look& look, CDC* dc) {
                             CZavuRibbonCategoryScroll arrow;
                             // `rect` is set by hand, as no ribbon is there to lay the element
                             // out.
                             arrow.rect = kPlace;
                             arrow.bHighlighted = isHot;
                             look.OnDrawRibbonCategoryScroll(dc, &arrow);
                         })});
    }
    parts.push_back({"recent file", [](Look& look, CDC* dc) {
                         CZavuRecentFileButton file;
                         // The command area covers the whole button, so the spot where the
                         // contrast is measured lies in the hot part.
                         file.rect = file.rectCommand = kPlace;
                         file.bHighlighted = file.bCommandAreaHot = TRUE;
                         BOOL isPinDark = FALSE;
                         const COLORREF text = look.OnFillRecentFileButton(dc, &file, isPinDark);
                         look.OnDrawRecentFileButtonBorder(dc, &file);
                         // A look may leave the text colour open. Then the bar's text colour
                         // stands in, so that the contrast is checked in that case, too.
                         return text == CLR_NONE ? GlobalData().clrBarText : text;
                     }});
    parts.push_back({"status element", [](Look& look, CDC* dc) {
                         CZavuRibbonButton element(1, u"Text");
                         element.rect = kPlace;
                         element.bHighlighted = TRUE;
                         // The frame's answer is passed on as it is; CLR_NONE from a look simply
                         // means no contrast check for this element.
                         return look.OnDrawRibbonElementFrame(dc, nullptr, &element);
                     }});
    // Both cases answer with a text colour, so an item must be readable on the selection as well
    // as without it.
    for (const BOOL selected : {TRUE, FALSE}) {
        parts.push_back({"list's item", [selected](Look& look, CDC* dc) {
                             return look.OnFillGridListSelection(dc, &item, &list, kPlace, selected);
                         }});
    }
    // Capturing the button by reference is sound only because the array is static.
    for (Button& button : buttons) {
        parts.push_back({"button", Silent([&button](Look& look, CDC* dc) {
                             // The interior comes first, since it would otherwise paint over the
                             // border.
                             look.OnFillPushButtonInterior(dc, kPlace, &button);
                             look.OnDrawPushButtonBorder(dc, kPlace, &button);
                         })});
        parts.push_back(
            {"clear button", Silent([&button](Look& look, CDC* dc) { look.OnDrawClearButton(dc, &button, kPlace); })});
        // The only one of the button parts here that answers with a text colour and so has its
        // contrast checked.
        parts.push_back({"popup's grip",
                         [&button](Look& look, CDC* dc) { return look.OnErasePopupAreaButton(dc, kPlace, &button); }});
        parts.push_back({"popup's button", Silent([&button](Look& look, CDC* dc) {
                             // The parent's background goes below, and the border is drawn on top
                             // of it.
                             look.OnFillPopupAreaParentBackground(dc, kPlace, &button);
                             look.OnDrawPopupAreaButtonBorder(dc, kPlace, &button);
                         })});
    }
    // One state at a time, never a combination of them.
    for (const int state : {Look::kElementPressed, Look::kElementHot, Look::kElementFocused}) {
        // Handed to every operation below, and copied into the functions because it ends with the
        // loop's pass.
        const COLORREF ink = RGB(10, 90, 160);
        parts.push_back({"element", Silent([=](Look& look, CDC* dc) {
                             look.OnDrawStateFrame(dc, nullptr, nullptr, kPlace, state, ink);
                         })});
        parts.push_back({"other element", Silent([=](Look& look, CDC* dc) {
                             look.OnDrawStateFrameAlt(dc, nullptr, nullptr, kPlace, state, ink);
                         })});
        parts.push_back({"element's signs", Silent([=](Look& look, CDC* dc) {
                             // Text and both kinds of arrow share one place. They overlap, which
                             // does no harm: the test asks only whether something was drawn and
                             // where.
                             look.OnDrawStateText(dc, nullptr, u"Text", kPlace, state, ink);
                             look.OnDrawStateArrow(dc, nullptr, nullptr, kPlace, state, ink);
                             look.OnDrawStateArrowAlt(dc, nullptr, kPlace, state, ink);
                         })});
    }
    return parts;
}

class ProgramParts : public testing::Test {
protected:
    // Runs after a failed test as well, so that neither the last scheme nor the last look reaches
    // other tests in the same program.
    void TearDown() override {
        windows::SetColorScheme(windows::ColorScheme::Usual);
        Look::SetManagerClass(nullptr);
        CZavuVisualManager2010::FreeStyleResources();
    }
};

TEST_F(ProgramParts, ShowWhereTheyAreDrawnAndLeaveTheContextAsItWas) {
    using windows::ColorScheme;
    const std::vector<Part> parts = Parts();
    for (const auto scheme : {ColorScheme::Usual, ColorScheme::OnBlack, ColorScheme::OnWhite, ColorScheme::Few}) {
        // Set before the look is chosen, so that each look is chosen again under the new colours.
        windows::SetColorScheme(scheme);
        for (int number = 0; number < kLooks; ++number) {
            Look& look = ChooseLook(number);
            for (const Part& part : parts) {
                // Names the part, look and scheme in every failure below, as the line number alone
                // would not tell them apart.
                SCOPED_TRACE(std::string(part.name) + " in look " + std::to_string(number) + ", colours " +
                             std::to_string(static_cast<int>(scheme)));
                // A canvas for each part, so that no pixels or settings of an earlier part are
                // counted.
                Canvas canvas(72, 48, kGround);
                // Two unusual colours, which a drawing would hardly set by chance: if it changes
                // them without putting them back, the comparison below shows it.
                canvas.SetTextColor(RGB(1, 2, 3));
                canvas.SetBkColor(RGB(4, 5, 6));
                // Patterns and pictures are made when first needed, and kept.
                part.draw(look, &canvas);
                // Counted only after the first drawing, so that kept objects are already there. A
                // brush that the second drawing creates and does not delete raises the count by
                // one.
                const std::size_t objects = graphics::ObjectCount();
                const COLORREF text = part.draw(look, &canvas);
                EXPECT_EQ(graphics::ObjectCount(), objects);
                EXPECT_EQ(canvas.GetTextColor(), RGB(1, 2, 3));
                EXPECT_EQ(canvas.GetBkColor(), RGB(4, 5, 6));
                CRect clip;
                canvas.GetClipBox(&clip);
                // A clip region left selected would make this box smaller than the canvas.
                EXPECT_EQ(clip, CRect(0, 0, 72, 48));
                CRect around = kPlace;
                // Allows two pixels beyond the place, so (12, 12, 60, 36) becomes (10, 10, 62,
                // 38).
                around.InflateRect(2, 2);
                EXPECT_GT(canvas.CountOther(around, kGround), 0);
                // Equal counts for the whole canvas and for the widened place mean that no painted
                // pixel lies outside it.
                EXPECT_EQ(canvas.CountOther(CRect(0, 0, 72, 48), kGround), canvas.CountOther(around, kGround));
                if (text != CLR_NONE) {
                    // The pixel is 4 to the right of the middle of the place and serves as the
                    // ground of the text. The limit is a little below the 4.5 that text needs.
                    EXPECT_GE(Contrast(text, canvas.GetPixel(40, 24)), 4.4);
                }
            }
        }
    }
}

}  // namespace
