/*
 * Draws parts of controls on small canvases and checks the contrast of the resulting pixels under
 * the looks and colour schemes. The larger tests first collect samples or marks, each with a name,
 * a least contrast and a lambda that draws it, and then run the whole list for each look.
 * InEveryLook sets the scheme, chooses the look and calls the test's check with a text that names
 * the combination for failure messages. Where the colour of a text or mark is not at hand, the
 * same thing is drawn twice, with and without it, and the pixels are compared. Scheme and look are
 * global state, so windows and canvases are made inside the check, and the fixture resets that
 * state after each test.
 */
#include <gtest/gtest.h>

#include <functional>
#include <limits>
#include <set>

#include "platform/windows/display/ColorScheme.h"
#include "tests/uilib/controls/Host.h"
#include "tests/uilib/controls/res/resource.h"
#include "tests/uilib/foundation/Canvas.h"
#include "tests/uilib/planner/FixedWorld.h"
#include "tests/uilib/themes/Contrast.h"
#include "tools/gallery/AllLooks.h"
#include "uilib/controls/dialogs/CaptionButton.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/edits/Edit.h"
#include "uilib/controls/pickers/dates/DateTimeCtrl.h"
#include "uilib/controls/pickers/edits/Calculator.h"
#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/controls/ranges/SpinButtonCtrl.h"
#include "uilib/controls/sheets/PropertySheet.h"
#include "uilib/docking/autohide/AutoHideButton.h"
#include "uilib/docking/bars/CaptionBar.h"
#include "uilib/docking/bars/StatusBar.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/elements/RibbonButton.h"
#include "uilib/tabs/TabButton.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/tabs/panes/outlook/OutlookBarPane.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/ToolbarButton.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

// Whatever the look, the colours and the state: texts can be read, and what is chosen can be told.

namespace {

using Look = CZavuVisualManager;
using windows::ColorScheme;

constexpr double kReadable = 4.45;  ///< 4.5, less what the mixing of colours rounds off
constexpr double kVisible = 2.95;   ///< a mark; 3, less the same
/// Disabled text is pale by intention, but nobody should have to guess at it.
constexpr double kLegible = 1.8;

/// By its brightness, or by a colour of its own.
bool AreTold(COLORREF one, COLORREF other, double leastContrast = 1.15) {
    // Red and blue are compared by value, while a difference in green alone has to show in the
    // contrast. With red 200 against 136 the step is 64 and the colours are told apart; with 137
    // it is 63 and the contrast decides.
    constexpr int kOwnColor = 64;
    const auto differs = [&](auto channel) { return std::abs(channel(one) - channel(other)) >= kOwnColor; };
    return Contrast(one, other) >= leastContrast ||
           differs([](COLORREF color) { return static_cast<int>(GetRValue(color)); }) ||
           differs([](COLORREF color) { return static_cast<int>(GetBValue(color)); });
}

/// In at least one pixel.
bool AreTold(const std::vector<COLORREF>& ones, const std::vector<COLORREF>& others) {
    // The predicate is inverted: the vectors are equal when no pair of pixels can be told apart.
    // Vectors of different length count as told, two empty ones do not.
    return !std::ranges::equal(ones, others, [](COLORREF one, COLORREF other) { return !AreTold(one, other); });
}

/// What was drawn has changed the others into these.
double BestContrast(const std::vector<COLORREF>& pixels, const std::vector<COLORREF>& others) {
    // Starts at 1, below the limits it is held against, so two identical drawings make a test fail
    // instead of passing unnoticed.
    double best = 1;
    // The index runs over the first vector and is not checked against the second, so both must
    // come from areas of the same size.
    for (std::size_t index = 0; index < pixels.size(); ++index) {
        best = std::max(best, Contrast(pixels[index], others[index]));
    }
    return best;
}

// The tests rely on this size with literal coordinates: its centre is (20, 12), the pixel read in
// several places, and ContrastOn reads column 20 from row 6 to 17. A change here has to be carried
// over to them.
const CRect kPart(0, 0, 40, 24);

// Runs a check under combinations of scheme and look, and leaves neither of them behind for the
// next test.
class Readability : public testing::Test {
protected:
    // Runs even after a fatal failure in the test's body. The manager class is unset before the
    // style resources of the 2010 look are freed, so that look is no longer the chosen one when
    // they go.
    void TearDown() override {
        windows::SetColorScheme(ColorScheme::Usual);
        Look::SetManagerClass(nullptr);
        CZavuVisualManager2010::FreeStyleResources();
    }

    using Check = std::function<void(Look&, const std::string&)>;

    // Calls the check once for each look within each scheme. An ASSERT in a check returns from
    // that one call only, so the remaining combinations still run; for this a check must return
    // void.
    static void InEveryLook(const Check& check,
                            std::initializer_list<ColorScheme> schemes = {ColorScheme::Usual, ColorScheme::OnBlack,
                                                                          ColorScheme::OnWhite, ColorScheme::Few}) {
        for (const auto scheme : schemes) {
            // Set before ChooseLook, so that the look is chosen under the same colours in which
            // the check then draws.
            windows::SetColorScheme(scheme);
            for (int number = 0; number < kLooks; ++number) {
                check(ChooseLook(number),
                      " in look " + std::to_string(number) + ", colours " + std::to_string(static_cast<int>(scheme)));
            }
        }
    }
    // For rules that hold in the two high contrast schemes only; Usual and Few are left out.
    static void InHighContrast(const Check& check) { InEveryLook(check, {ColorScheme::OnBlack, ColorScheme::OnWhite}); }
};

// One text on one ground. Painting and asking for the colour share a lambda, so that both are done
// for the same state and on the same look.
struct Sample {
    std::string name;
    // The lowest contrast that passes, compared with the worst pixel of the ground and not with an
    // average.
    double least;
    /// Paints the ground and answers the colour of the text on it. CLR_NONE: the system draws both.
    std::function<COLORREF(Look&, CDC*)> draw;
};

// Adds a sample for each state of a tool button. The bar is painted first and the button over it,
// so the text is measured on what really lies beneath it, even where a look leaves the button's
// interior open.
void AddButtonsOfBars(std::vector<Sample>& samples) {
    // Style and state are listed side by side because the look is given both: the style through
    // the button, the state as an argument. A button can thus be checked and highlighted at once.
    const struct {
        const char* name;
        UINT style;
        int state;
    } states[] = {{"normal", 0, Look::kStateNormal},
                  {"hot", 0, Look::kStateHighlighted},
                  {"pressed", TBBS_PRESSED, Look::kStatePressed},
                  {"checked", TBBS_CHECKED, Look::kStatePressed},
                  {"checked and hot", TBBS_CHECKED, Look::kStateHighlighted},
                  {"disabled", TBBS_DISABLED, Look::kStateNormal},
                  {"checked but disabled", TBBS_CHECKED | TBBS_DISABLED, Look::kStatePressed}};
    for (const auto& [name, style, state] : states) {
        // The style bit decides on the limit, so "checked but disabled" needs only 1.8 as well,
        // although its state is the pressed one.
        samples.push_back({std::string("tool button, ") + name, (style & TBBS_DISABLED) ? kLegible : kReadable,
                           [style, state](Look& look, CDC* dc) {
                               // Neither bar nor button gets a window; they only carry the type
                               // and the style to the look. Style and state are captured by value,
                               // as the lambda runs after this function has returned.
                               CZavuToolBar bar;
                               CZavuToolbarButton button;
                               button.nStyle = style;
                               look.OnFillBarBackground(dc, &bar, kPart, kPart, FALSE);
                               look.OnFillButtonInterior(dc, &button, kPart, state);
                               return look.GetToolbarButtonTextColor(&button, state);
                           }});
    }
}

// Adds five kinds of rows in each of four states, from plain to chosen and hot, which makes 20
// samples.
void AddRowsOfLists(std::vector<Sample>& samples) {
    for (const BOOL isSelected : {FALSE, TRUE}) {
        for (const BOOL isHot : {FALSE, TRUE}) {
            // One flag stands for hot and for focused, since the calls below take it in the place
            // of either. The name of a row with both flags ends in ", chosen, hot or focused".
            const std::string state = std::string(isSelected ? ", chosen" : "") + (isHot ? ", hot or focused" : "");
            samples.push_back({"row of a list box" + state, kReadable, [=](Look& look, CDC* dc) {
                                   // Filling the box answers the text colour of its plain rows.
                                   // Only a hot or chosen row is filled on top; a plain one gets
                                   // CLR_NONE as its own colour, so that the box's colour is used.
                                   const COLORREF plain = look.OnFillListBox(dc, nullptr, kPart);
                                   const COLORREF own =
                                       isHot || isSelected
                                           ? look.OnFillListBoxItem(dc, nullptr, 0, kPart, isHot, isSelected)
                                           : CLR_NONE;
                                   return ColorOr(own, plain);
                               }});
            samples.push_back({"row of a tree or list" + state, kReadable, [=](Look& look, CDC* dc) {
                                   const COLORREF fill =
                                       look.GetTreeControlFillColor(nullptr, isSelected, isHot, FALSE);
                                   const COLORREF text =
                                       look.GetTreeControlTextColor(nullptr, isSelected, isHot, FALSE);
                                   // Without a fill colour from the look the window colour is
                                   // painted, but the answer is then CLR_NONE and the test skips
                                   // the sample, as the row's colours are not the look's.
                                   FillSolid(dc, kPart, ColorOr(fill, GlobalData().clrWindow));
                                   return fill == CLR_NONE ? CLR_NONE : text;
                               }});
            samples.push_back({"item of a combo box" + state, kReadable, [=](Look& look, CDC* dc) {
                                   return look.OnFillComboBoxItem(dc, nullptr, 0, kPart, isHot, isSelected);
                               }});
            samples.push_back({"day of a planner" + state, kReadable, [=](Look& look, CDC* dc) {
                                   // The caption is the ground for the selection drawn next, and
                                   // the text colour comes from that second call. In the other
                                   // order the caption would cover the selection.
                                   look.OnDrawPlannerDayCaption(dc, nullptr, kPart);
                                   return look.OnDrawAppointmentSelection(dc, nullptr, kPart, isHot, isSelected, FALSE,
                                                                          FALSE);
                               }});
            samples.push_back({"header" + state, kReadable, [=](Look& look, CDC* dc) {
                                   CRect rect = kPart;
                                   // Painted beforehand, so that whatever the look leaves open in
                                   // the header counts as button face and not as the bare canvas.
                                   FillSolid(dc, kPart, GlobalData().clrBtnFace);
                                   look.OnDrawHeaderCtrlBorder(nullptr, dc, rect, isSelected, isHot);
                                   return ColorOr(look.GetHeaderCtrlTextColor(nullptr, isSelected, isHot),
                                                  GlobalData().clrBtnText);
                               }});
        }
    }
}

// Adds the texts that stand on a dialog's ground, and some others that bring a ground of their
// own.
void AddTextsOfDialogs(std::vector<Sample>& samples) {
    // Paints the ground shared by the dialog texts and then asks for the colour. The inner lambda
    // copies colorOf, because the samples are drawn long after this helper is gone.
    const auto onDialog = [&](const char* name, double least, const std::function<COLORREF(Look&)>& colorOf) {
        samples.push_back({name, least, [colorOf](Look& look, CDC* dc) {
                               // A look without a brush for dialogs answers null; the dialog is
                               // then taken to have the colour of button faces.
                               if (CBrush* const brush = look.GetDialogBackgroundBrush(nullptr)) {
                                   dc->FillRect(&kPart, brush);
                               } else {
                                   FillSolid(dc, kPart, GlobalData().clrBtnFace);
                               }
                               return colorOf(look);
                           }});
    };
    onDialog("label", kReadable, [](Look& look) { return look.GetStaticTextColor(); });
    onDialog("link", kReadable, [](Look& look) { return look.GetLinkButtonTextColor(nullptr, FALSE); });
    onDialog("hot link", kReadable, [](Look& look) { return look.GetLinkButtonTextColor(nullptr, TRUE); });
    onDialog("disabled text", kLegible, [](Look& look) { return look.GetDisabledTextColor(); });
    samples.push_back({"day of a disabled calendar", kLegible, [](Look& look, CDC* dc) {
                           CZavuCalendar calendar;
                           // The look is handed the calendar itself, so the calendar needs a real
                           // window that is disabled. It is a popup without WS_VISIBLE and does
                           // not appear on the screen.
                           calendar.CreateEx(0, AfxRegisterWndClass(0), u"", WS_POPUP | WS_DISABLED, CRect(), nullptr,
                                             0);
                           calendar.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
                           ZAVU_CALENDAR_COLORS colors;
                           look.GetCalendarColors(&calendar, colors);
                           // The colours are already in the local structure, so the window can go
                           // before they are used.
                           calendar.DestroyWindow();
                           FillSolid(dc, kPart, ColorOr(colors.clrBackground, GlobalData().clrWindow));
                           return ColorOr(colors.clrText, GlobalData().clrWindowText);
                       }});
    // Hints and prompts need a contrast of 3: paler than the 4.45 of ordinary text, clearer than
    // the 1.8 of disabled text.
    samples.push_back({"hint in an empty box of groups", 3, [](Look& look, CDC* dc) {
                           look.OnFillGridGroupByBoxBackground(dc, kPart);
                           return look.OnFillGridGroupByBoxTitle(dc, kPart);
                       }});
    samples.push_back({"prompt", 3, [](Look& look, CDC* dc) {
                           FillSolid(dc, kPart, GlobalData().clrWindow);
                           return look.GetPromptTextColor();
                       }});
    samples.push_back({"tip", kReadable, [](Look& look, CDC* dc) {
                           // Text and border start with usable values and the look may replace
                           // them. That is why the text colour is returned after the call and not
                           // before it.
                           COLORREF text = ::GetSysColor(COLOR_INFOTEXT);
                           COLORREF border = 0;
                           FillSolid(dc, kPart, ::GetSysColor(COLOR_INFOBK));
                           look.OnFillToolTip(dc, nullptr, kPart, text, border);
                           return text;
                       }});
}

// Adds the texts on panes, bars and ribbon fields, which lie at the edges of a frame window.
void AddPartsOfFrames(std::vector<Sample>& samples) {
    samples.push_back({"tab of a hidden pane", kReadable, [](Look& look, CDC* dc) {
                           CZavuAutoHideButton button;
                           look.OnFillAutoHideButton(dc, kPart, &button);
                           return look.GetAutoHideButtonTextColor(&button);
                       }});
    samples.push_back({"caption bar", kReadable, [](Look& look, CDC* dc) {
                           CZavuCaptionBar bar;
                           look.OnFillBarBackground(dc, &bar, kPart, kPart, FALSE);
                           return look.GetCaptionBarTextColor(&bar);
                       }});
    for (const BOOL isDisabled : {FALSE, TRUE}) {
        samples.push_back(
            {isDisabled ? "disabled field of a ribbon" : "field of a ribbon", isDisabled ? kLegible : kReadable,
             [=](Look& look, CDC* dc) {
                 // Both rectangles are set to the whole part, so that the field covers the column
                 // of pixels that ContrastOn reads.
                 CZavuRibbonEdit edit(1, kPart.Width());
                 edit.rect = edit.rectCommand = kPart;
                 edit.bDisabled = isDisabled;
                 look.OnFillRibbonButton(dc, &edit);
                 // What the window in the field fills itself.
                 const COLORREF ground = look.GetRibbonEditBackgroundColor(nullptr, FALSE, FALSE, isDisabled);
                 // The ribbon paints the field and the edit window inside it fills its own ground.
                 // If the two colours differed, a patch would show around the text. The check is
                 // not fatal, so the contrast is still measured afterwards.
                 EXPECT_EQ(dc->GetPixel(kPart.CenterPoint()), ground);
                 return ColorOr(look.GetRibbonEditTextColor(nullptr, FALSE, isDisabled), GlobalData().clrWindowText);
             }});
    }
    for (const BOOL isActive : {FALSE, TRUE}) {
        samples.push_back({isActive ? "active pane" : "inactive pane", kReadable, [=](Look& look, CDC* dc) {
                               // Filling the caption also answers the colour of its text, so one
                               // call serves as both halves of the sample.
                               return look.OnFillBarCaption(dc, nullptr, isActive, kPart, CRect());
                           }});
    }
}

/// The worst, over the height that a text takes.
double ContrastOn(const Canvas& canvas, COLORREF text) {
    // Looks at the twelve pixels of column 20 from row 6 to 17, and the worst one counts: on a
    // gradient that gives contrasts from 7 down to 4, the answer is 4. The canvas must hold the
    // ground only, without the text.
    double least = std::numeric_limits<double>::max();
    for (const COLORREF ground : canvas.Pixels(CRect(20, 6, 21, 18))) {
        least = std::min(least, Contrast(text, ground));
    }
    return least;
}

// The samples are collected once, before a look is chosen. This works because their lambdas ask
// for system and look colours only when they draw.
TEST_F(Readability, TextsCanBeReadInEveryStateLookAndColorMode) {
    std::vector<Sample> samples;
    AddButtonsOfBars(samples);
    AddRowsOfLists(samples);
    AddTextsOfDialogs(samples);
    AddPartsOfFrames(samples);
    InEveryLook([&](Look& look, const std::string& where) {
        for (const Sample& sample : samples) {
            // A new canvas for each sample, so that nothing is measured on the remains of the one
            // before.
            Canvas canvas;
            if (const COLORREF text = sample.draw(look, &canvas); text != CLR_NONE) {
                EXPECT_GE(ContrastOn(canvas, text), sample.least) << sample.name << where;
            }
        }
    });
}

// Goes through the styles in the usual colours. A disabled field has to show one even ground, and
// the arrows attached to it must continue that ground.
TEST_F(Readability, DisabledArrowsLieOnTheGroundOfTheirField) {
    constexpr DWORD kShown = WS_CHILD | WS_VISIBLE;
    for (int style = 0; style < kStyles; ++style) {
        ChooseLook(style);
        Host host;
        CZavuEdit number;
        number.Create(kShown | WS_BORDER | WS_DISABLED, CRect(0, 0, 80, 24), &host, 1);
        CZavuSpinButtonCtrl arrows;
        arrows.Create(kShown | WS_DISABLED | UDS_ALIGNRIGHT, CRect(0, 0, 20, 24), &host, 2);
        // With UDS_ALIGNRIGHT the arrows are placed at the right edge of the field, which becomes
        // narrower for them. The sizes given above no longer hold after this, so groundOf asks the
        // windows for theirs.
        arrows.SetBuddy(&number);
        CZavuDateTimeCtrl disabled;
        disabled.Create(u"", kShown | WS_BORDER | WS_DISABLED, CRect(0, 30, 200, 54), &host, 3);
        CZavuDateTimeCtrl notSet;
        notSet.Create(u"", kShown | WS_BORDER, CRect(0, 60, 200, 84), &host, 4);
        // This control stays enabled and has no date, a second way to a pale field besides
        // WS_DISABLED.
        notSet.SetDate(0);
        for (CWnd* const control : std::initializer_list<CWnd*>{&number, &arrows, &disabled, &notSet}) {
            control->SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
        }
        // RDW_UPDATENOW paints all the children before the call returns, so their pixels can be
        // read right away.
        host.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);

        /// Inside of the border, and above text and arrows.
        const auto groundOf = [](CWnd& control) {
            CRect rect;
            control.GetWindowRect(&rect);
            const std::vector<COLORREF> pixels = PaintedOf(control);
            // Steps to row 3, so the pixels must come in rows as wide as the window. For a width
            // of 200 the set below covers indices 603 to 796, which leaves out three pixels at
            // either side. An even ground yields a set of one colour.
            const auto row = pixels.begin() + 3 * rect.Width();
            return std::set<COLORREF>(row + 3, row + rect.Width() - 3);
        };
        EXPECT_EQ(groundOf(number).size(), 1u) << style;
        // Together with the check above, the arrows' ground must be that same single colour, not
        // merely an even one.
        EXPECT_EQ(groundOf(arrows), groundOf(number)) << style;
        EXPECT_EQ(groundOf(disabled).size(), 1u) << style;
        EXPECT_EQ(groundOf(notSet).size(), 1u) << style;
    }
}

// Finds the upright stroke of a plus by comparing it with a minus: the level stroke is in both
// drawings and cancels out, so the columns that differ are the upright one.
TEST_F(Readability, PlusAndMinusGrowThickerWithTheScreen) {
    using Sign = std::function<void(Look&, CDC*, CRect, BOOL isMinus)>;
    const std::pair<const char*, Sign> signs[] = {
        {"of a list",
         [](Look& look, CDC* dc, CRect rect, BOOL isMinus) { look.OnDrawGridExpandBox(dc, rect, isMinus, 0); }},
        {"of a grid",
         [](Look& look, CDC* dc, CRect rect, BOOL isMinus) { look.OnDrawGridExpandingBox(dc, rect, isMinus, 0); }},
        {"of a zoom slider", [](Look& look, CDC* dc, CRect rect, BOOL isMinus) {
             // A default element is enough, since the look is told place and sign through the
             // other arguments.
             const ZAVU_RIBBON_SLIDER slider{};
             look.OnDrawRibbonSliderButton(dc, &slider, rect, isMinus, FALSE, FALSE, FALSE);
         }}};
    InEveryLook([&](Look& look, const std::string& where) {
        for (const int scale : {1, 2}) {
            // Lives for one pass of the loop, so the scale is a global value only while the signs
            // of that pass are drawn.
            const CZavuScopedValue scaled(GlobalData().dblDPIScale, static_cast<double>(scale));
            for (const auto& [name, draw] : signs) {
                Canvas minus(40, 40, GlobalData().clrWindow);
                Canvas plus(40, 40, GlobalData().clrWindow);
                // The sign's place grows with the scale, from 9 to 18 pixels. At the larger size
                // it ends at 28, well inside the 40 pixels of the canvas.
                const CRect place(CPoint(10, 10), CSize(9 * scale, 9 * scale));
                draw(look, &minus, place, TRUE);
                draw(look, &plus, place, FALSE);
                int thickness = 0;
                for (int x = 0; x < 40; ++x) {
                    const CRect column(x, 0, x + 1, 40);
                    // Adds 1 for a column with any difference over its height. At scale 2 at least
                    // two columns must differ, otherwise the stroke has stayed as thin as at scale
                    // 1.
                    thickness += minus.Pixels(column) != plus.Pixels(column);
                }
                EXPECT_GE(thickness, scale) << name << where;
            }
        }
    });
}

// Draws a ribbon field as a row of a command list and looks for a mark just left of the square at
// the row's right end.
TEST_F(Readability, TheCursorInAFieldOfACommandListIsSeenInHighContrast) {
    InHighContrast([](Look&, const std::string& where) {
        const CRect line(0, 0, 200, 20);
        Canvas canvas(200, 20, GlobalData().clrWindow);
        CZavuRibbonEdit(1, 60).OnDrawOnList(&canvas, u"", 0, line, FALSE, FALSE);
        // A row of 200 by 20 gives the point (180, 10), whose colour serves as the ground.
        const CPoint field(line.right - line.Height(), line.CenterPoint().y);
        double best = 0;
        // With the same numbers x runs from 162 to 179 at half height. One pixel of sufficient
        // contrast to the ground is enough.
        for (int x = line.right - 2 * line.Height() + 2; x < field.x; ++x) {
            best = std::max(best, Contrast(canvas.GetPixel(x, field.y), canvas.GetPixel(field)));
        }
        EXPECT_GE(best, kVisible) << where;
    });
}

// Paints one key twice in its lit state, without and with text, and takes the text's contrast from
// the pixels that changed.
TEST_F(Readability, LitKeysOfACalculatorCanBeReadInHighContrast) {
    InHighContrast([](Look&, const std::string& where) {
        Host host;
        CZavuCalculator calculator;
        ASSERT_TRUE(calculator.CreateEmbedded(&host, CRect(0, 0, 200, 200), 1));
        // The key belongs to the calculator, so the reference is good only until the window is
        // destroyed below.
        CZavuToolbarButton& key = *calculator.GetButton(4);
        const auto paint = [&](CDC& dc, LPCTSTR text) {
            key.strText = text;
            // Both drawings must go through the same call with the same flags; only the text may
            // differ, or the comparison would find something else.
            key.OnDraw(&dc, kPart, nullptr, TRUE, FALSE, TRUE);
        };
        Canvas without;
        Canvas with;
        paint(without, u"");
        // Full blocks fill their cells, so there are pixels in the pure colour of the text,
        // unmixed by the smoothing of edges.
        paint(with, u"\u2588\u2588");
        EXPECT_GE(BestContrast(with.Pixels(kPart), without.Pixels(kPart)), kReadable) << where;
        calculator.DestroyWindow();
    });
}

// The two drawings differ only in whether the progress shows its text, so the best contrast
// between them is that of the text with the ground at the same pixel.
TEST_F(Readability, ProgressOfAStatusBarCanBeRead) {
    InEveryLook([](Look& look, const std::string& where) {
        CZavuStatusBar bar;
        const auto draw = [&](CDC& dc, BOOL hasText) {
            look.OnFillBarBackground(&dc, &bar, kPart, kPart, FALSE);
            look.OnDrawStatusBarProgress(&dc, &bar, kPart, 100, 0, GlobalData().clrHilite, CLR_NONE, CLR_NONE, hasText);
        };
        Canvas with;
        Canvas without;
        draw(with, TRUE);
        draw(without, FALSE);
        EXPECT_GE(BestContrast(with.Pixels(kPart), without.Pixels(kPart)), kReadable) << where;
    });
}

// Unlike the tests that subtract one drawing from another, this one draws once and compares the
// label with the button beside it.
TEST_F(Readability, TheLabelOfALargeButtonCanBeReadWhenItIsChosen) {
    InEveryLook([](Look&, const std::string& where) {
        Host host;
        CZavuOutlookBarPane pane;
        pane.EnableLocalImages();
        ASSERT_TRUE(pane.Create(&host, CZavuOutlookBarPane::kPageStyle, 1));
        pane.EnableTextLabels();
        pane.AddButton(nullptr, u"\u2588\u2588\u2588\u2588", 0, -1);
        pane.SetButtonStyle(0, TBBS_CHECKED);
        // The pane is given its size before anything is read, because the button's rectangle and
        // the painting below depend on it.
        pane.SetWindowPos(nullptr, 0, 0, 200, 100, SWP_NOZORDER);
        Canvas canvas(200, 100);
        pane.SendMessage(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(canvas.m_hDC), PRF_CLIENT);
        CRect button = pane.GetButton(0)->rect;
        // Leaves out six rows at the top and bottom, so that the button's border is not taken for
        // its label.
        button.DeflateRect(0, 6);
        double best = 1;
        for (int y = button.top; y < button.bottom; ++y) {
            // Compares the middle of the button with x = 10 in the same row, so a gradient from
            // top to bottom does not count as contrast. This needs a label that is centred and
            // does not reach x = 10.
            best = std::max(best, Contrast(canvas.GetPixel(button.CenterPoint().x, y), canvas.GetPixel(10, y)));
        }
        EXPECT_GE(best, kReadable) << where;
        pane.DestroyWindow();
    });
}

// Relief is a second, lighter drawing of disabled text. The test counts exact colours: enough
// pixels of the grayed text, none of the light edge.
TEST_F(Readability, NoReliefBlursDisabledMenuItemsInHighContrast) {
    InHighContrast([](Look&, const std::string& where) {
        CZavuToolbarMenuButton item(1, nullptr, -1, u"\u2588\u2588\u2588\u2588");
        item.bMenuItemMode = TRUE;
        item.nStyle = TBBS_DISABLED;
        Canvas canvas(200, 24, GlobalData().clrWindow);
        // The item draws its text with the font it finds in the canvas, so one is selected
        // beforehand.
        canvas.SelectObject(&GlobalData().fontRegular);
        item.OnDraw(&canvas, CRect(0, 0, 200, 24), nullptr, TRUE, FALSE, FALSE, TRUE, FALSE);
        const auto pixels = canvas.Pixels(CRect(0, 0, 200, 24));
        // More than 20 pixels prove that the text was drawn at all; without this, the count of
        // zero below would also pass for an empty item.
        EXPECT_GT(std::ranges::count(pixels, GlobalData().clrGrayedText), 20) << where;
        EXPECT_EQ(std::ranges::count(pixels, GlobalData().clrBtnHilite), 0) << where;
    });
}

TEST_F(Readability, NoPatternCoversCheckedButtonsOfARibbonInHighContrast) {
    InHighContrast([](Look& look, const std::string& where) {
        CZavuRibbonButton button(1, u"Button");
        button.rect = kPart;
        button.bChecked = TRUE;
        Canvas canvas(40, 24, GlobalData().clrBarFace);
        // The argument is evaluated before ContrastOn starts, so the button is already painted
        // when the pixels are read. As the worst of them counts, single dots of a pattern near the
        // text's colour are enough to fail.
        EXPECT_GE(ContrastOn(canvas, look.OnFillRibbonButton(&canvas, &button)), kReadable) << where;
    });
}

// Checks the colours a property sheet has prepared at the moment it calls for its page header to
// be drawn, with and without the style of the visual manager.
TEST_F(Readability, APageHeaderIsDrawnInAColorThatCanBeRead) {
    struct Sheet : CZavuPropertySheet {
        // Draws nothing itself: it only notes how the text colour set in the device context stands
        // out from the ground painted so far.
        void OnDrawPageHeader(CDC* dc, int, CRect rect) override {
            contrast = Contrast(dc->GetTextColor(), dc->GetPixel(rect.CenterPoint()));
        }
        // Stays 0 when the header is not drawn at all, so that the test fails in that case too.
        double contrast = 0;
    };
    InEveryLook([](Look&, const std::string& where) {
        for (const BOOL isThemed : {FALSE, TRUE}) {
            // Declared before the sheet and hence destroyed after it, so the sheet does not hold a
            // page that is gone.
            CZavuPropertyPage page(IDD_FIRST);
            Sheet sheet;
            sheet.SetLook(CZavuPropertySheet::LookList);
            sheet.EnableVisualManagerStyle(isThemed);
            sheet.m_nHeaderHeight = 30;
            sheet.AddPage(&page);
            ASSERT_TRUE(sheet.Create());
            // Paints at once, so that the override has run by the time its result is read.
            page.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
            EXPECT_GE(sheet.contrast, kReadable) << isThemed << where;
            sheet.DestroyWindow();
        }
    });
}

// Covers grids, reports, list boxes and trees. The chosen row must differ from its surroundings
// and, where the look gives a text colour, that text must be readable on it.
TEST_F(Readability, AChosenRowIsToldFromTheOthers) {
    InEveryLook([](Look& look, const std::string& where) {
        // Each entry fills a chosen row and answers its text colour. They capture by reference,
        // which is fine as they are used within the same check. A failure names the entry by its
        // index, from 0 to 3.
        const std::function<COLORREF(CDC*)> rows[] = {
            [&](CDC* dc) { return look.OnFillGridRowBackground(nullptr, dc, kPart, TRUE); },
            [&](CDC* dc) { return look.OnFillGridItem(nullptr, dc, kPart, TRUE, FALSE, FALSE); },
            [&](CDC* dc) { return look.OnFillReportCtrlRowBackground(nullptr, dc, kPart, TRUE, FALSE); },
            [&](CDC* dc) { return look.OnFillReportCtrlRowBackground(nullptr, dc, kPart, TRUE, TRUE); }};
        for (int kind = 0; kind < std::ssize(rows); ++kind) {
            Canvas canvas;
            const COLORREF text = rows[kind](&canvas);
            EXPECT_TRUE(AreTold(canvas.GetPixel(20, 12), GlobalData().clrWindow)) << kind << where;
            EXPECT_GE(ContrastOn(canvas, text), kReadable) << kind << where;
        }
        // Paints the box and, if asked, the chosen item over it, so both results come from the
        // same ground.
        const auto groundOf = [&](BOOL isSelected) {
            Canvas canvas;
            look.OnFillListBox(&canvas, nullptr, kPart);
            if (isSelected) {
                look.OnFillListBoxItem(&canvas, nullptr, 0, kPart, FALSE, TRUE);
            }
            return canvas.GetPixel(20, 12);
        };
        EXPECT_TRUE(AreTold(groundOf(TRUE), groundOf(FALSE))) << where;
        const COLORREF plain = look.GetTreeControlFillColor(nullptr, FALSE, FALSE, FALSE);
        for (const BOOL isFocused : {FALSE, TRUE}) {
            const COLORREF chosen = look.GetTreeControlFillColor(nullptr, TRUE, isFocused, FALSE);
            // CLR_NONE passes, as the look then leaves the row to the system. Otherwise a contrast
            // of 1.15 or a step of 64 in red or blue will do; without the focus the next check
            // also asks for 1.3 in contrast alone.
            EXPECT_TRUE(chosen == CLR_NONE || AreTold(chosen, plain)) << isFocused << where;
            // Without the focus it has no colour of its own.
            EXPECT_TRUE(chosen == CLR_NONE || isFocused || Contrast(chosen, plain) >= 1.3) << where;
        }
    });
}

// Compares whole areas of planner days and cells, and then reads three pixels at the edge of a day
// in a real calendar.
TEST_F(Readability, TodayAndChosenDaysAreToldFromOthers) {
    const FixedWorld world;
    InEveryLook([](Look& look, const std::string& where) {
        const auto captionOf = [&](BOOL isToday, BOOL isSelected) {
            Canvas canvas;
            // The caption lies beneath the selection, as in the samples for planner days, and a
            // new canvas keeps one state from showing through the next.
            look.OnDrawPlannerDayCaption(&canvas, nullptr, kPart);
            look.OnDrawAppointmentSelection(&canvas, nullptr, kPart, isToday, isSelected, FALSE, TRUE);
            return canvas.Pixels(Deflated(kPart, 4, 1));
        };
        EXPECT_TRUE(AreTold(captionOf(TRUE, FALSE), captionOf(FALSE, FALSE))) << where;
        // Today must not look like a chosen day either; to differ from a plain day is not enough.
        EXPECT_TRUE(AreTold(captionOf(TRUE, FALSE), captionOf(FALSE, TRUE))) << where;

        // In a month, where other days belong to it or not.
        const auto cellOf = [&](BOOL isOfMonth, BOOL isSelected) {
            Canvas canvas;
            // The look remembers these flags for the drawing that follows, so they come first and
            // are cleared again below. Left set, they would make the next cell appear chosen.
            look.SetPlannerCellFlags(FALSE, isSelected);
            look.OnFillPlannerHatchedArea(&canvas, nullptr, kPart, isOfMonth);
            // The selection covers the upper 12 of the 24 rows, like the caption of a cell. The
            // lower half shows only what the cell's ground makes of the flags.
            look.OnDrawAppointmentSelection(&canvas, nullptr, CRect(0, 0, 40, 12), FALSE, isSelected, FALSE, TRUE);
            look.SetPlannerCellFlags(FALSE, FALSE);
            return canvas.Pixels(kPart);
        };
        for (const BOOL isOfMonth : {FALSE, TRUE}) {
            for (const BOOL isNeighbourOfMonth : {FALSE, TRUE}) {
                // All four pairings are tried: a chosen day outside the month, for example, must
                // also be told from a plain day within it.
                EXPECT_TRUE(AreTold(cellOf(isOfMonth, TRUE), cellOf(isNeighbourOfMonth, FALSE)))
                    << isOfMonth << isNeighbourOfMonth << where;
            }
        }

        Host host;
        CZavuCalendar calendar;
        calendar.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 200, 200), &host, 1);
        CRect cell;
        ASSERT_TRUE(calendar.GetDayRect(2025, 3, 12, cell));
        // In a column of pixels that runs past the number: above the day, its frame, its ground.
        const auto pixelsOfDay = [&] {
            Canvas canvas(200, 200);
            calendar.SendMessage(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(canvas.m_hDC), PRF_CLIENT);
            // One pixel wide and three high, so index 0 is above the day, 1 is its frame and 2 its
            // ground. The column is 3 pixels from the left edge, where the number does not reach.
            return canvas.Pixels(CRect(cell.left + 3, cell.top - 1, cell.left + 4, cell.top + 2));
        };
        for (const BOOL isSelected : {FALSE, TRUE}) {
            isSelected ? calendar.SelectDate(March(12)) : calendar.ClearSelectedDates();
            const auto pixels = pixelsOfDay();
            // The frame must show against both sides, whether the day is chosen or not; only the
            // ground may stay the same for a day that is not chosen.
            EXPECT_GE(Contrast(pixels[1], pixels[0]), kVisible) << isSelected << where;
            EXPECT_GE(Contrast(pixels[1], pixels[2]), kVisible) << isSelected << where;
            // Stricter than the default of 1.15, though a step of 64 in red or blue still passes.
            EXPECT_TRUE(!isSelected || AreTold(pixels[2], pixels[0], 1.3)) << where;
        }
        // The loop ended with the 12th chosen, so this asks whether the chosen day still stands
        // out, if faintly, in a disabled calendar. High contrast schemes are exempt.
        calendar.EnableWindow(FALSE);
        const auto pixels = pixelsOfDay();
        EXPECT_TRUE(GlobalData().IsHighContrast() || Contrast(pixels[2], pixels[0]) >= 1.08) << where;
        calendar.DestroyWindow();
    });
}

// ---- marks ----

/// The mouse is over them or not, or has pressed them.
struct MouseState {
    const char* name;
    BOOL isHot;
    BOOL isPressed;
};
// Pressed comes together with hot, so a lambda that looks at both has to ask for pressed first.
constexpr MouseState kMouseStates[] = {{"", FALSE, FALSE}, {", hot", TRUE, FALSE}, {", pressed", TRUE, TRUE}};

/// A sign in the middle of `kPart`.
struct Mark {
    // The counterpart of Sample for signs. Its lambda answers no colour, because the sign itself
    // is painted and is found among the pixels.
    std::string name;
    double least;
    std::function<void(Look&, CDC*)> draw;
};

/// Of the sign's clearest pixel and what lies beside the sign in the same row.
double ContrastOfSign(const Canvas& canvas, CPoint center = kPart.CenterPoint()) {
    // Around the default centre (20, 12) this gives columns 16 to 24 and rows 8 to 16, nine pixels
    // each way. Signs drawn for this check must lie there, or they are missed.
    CRect sign(center, CSize());
    sign.InflateRect(4, 4, 5, 5);
    double best = 1;
    for (int y = sign.top; y < sign.bottom; ++y) {
        // Taken two pixels left of the square, at x = 14 by default, and anew for each row, so
        // that a gradient from top to bottom does not pass for a sign.
        const COLORREF ground = canvas.GetPixel(sign.left - 2, y);
        for (const COLORREF pixel : canvas.Pixels(CRect(sign.left, y, sign.right, y + 1))) {
            best = std::max(best, Contrast(pixel, ground));
        }
    }
    return best;
}

// Adds a close button for panes and floating frames, active or not, in three mouse states: twelve
// marks in all.
void AddButtonsOfCaptions(std::vector<Mark>& marks) {
    for (const bool floats : {false, true}) {
        for (const BOOL isActive : {FALSE, TRUE}) {
            for (const auto& [state, isHot, isPressed] : kMouseStates) {
                const std::string name = std::string(isActive ? "active " : "") + (floats ? "floating frame" : "pane");
                marks.push_back({"close button of a " + name + state, kVisible,
                                 [=, isHot = isHot, isPressed = isPressed](Look& look, CDC* dc) {
                                     CZavuCaptionButton button(HTCLOSE);
                                     // The origin is the button's upper left corner; taking off
                                     // half its size puts the sign in the middle, where
                                     // ContrastOfSign looks.
                                     button.m_ptOrigin =
                                         kPart.CenterPoint() - CSize(CZavuCaptionButton::GetSize().cx / 2,
                                                                     CZavuCaptionButton::GetSize().cy / 2);
                                     button.m_bHasFocus = isHot;
                                     button.m_bPressed = isPressed;
                                     // Filling the caption paints the ground and answers the
                                     // colour for the sign, so it has to come before the button is
                                     // drawn.
                                     button.m_clrGlyph =
                                         floats ? look.OnFillMiniFrameCaption(dc, kPart, nullptr, isActive)
                                                : look.OnFillBarCaption(dc, nullptr, isActive, kPart, CRect());
                                     button.OnDraw(dc, isActive);
                                 }});
            }
        }
    }
}

// Adds the arrows and close buttons of several controls, each in the three mouse states.
void AddArrowsOfControls(std::vector<Mark>& marks) {
    for (const auto& each : kMouseStates) {
        const BOOL isHot = each.isHot;
        const BOOL isPressed = each.isPressed;
        // Appends the mouse state to the name, as in "arrow of a combo box, hot", and gives all
        // these marks the same limit.
        const auto add = [&](const std::string& name, const std::function<void(Look&, CDC*)>& draw) {
            marks.push_back({name + each.name, kVisible, draw});
        };
        add("arrow of a combo box",
            [=](Look& look, CDC* dc) { look.OnDrawComboDropButton(dc, kPart, FALSE, isPressed, isHot, nullptr); });
        add("arrow of a date field",
            [=](Look& look, CDC* dc) { look.OnDrawDateTimeDropButton(dc, kPart, FALSE, isPressed, isHot, nullptr); });
        add("arrow of a spin control", [=](Look& look, CDC* dc) {
            constexpr int kFirstPressed = 1;
            constexpr int kFirstHot = 4;
            // The look draws both spin buttons at once, one above the other. In a rectangle of 40
            // by 48 the upper one is just kPart, so its arrow lies where ContrastOfSign looks.
            const CRect both(kPart.TopLeft(), CSize(kPart.Width(), 2 * kPart.Height()));
            // The flags of the first button are combined. As a pressed button is also hot here, it
            // is drawn with 1 | 4 = 5.
            look.OnDrawSpinButtons(dc, both, (isPressed ? kFirstPressed : 0) | (isHot ? kFirstHot : 0), FALSE, nullptr);
        });
        add("arrow of a menu that scrolls",
            [=](Look& look, CDC* dc) { look.OnDrawMenuScrollButton(dc, kPart, TRUE, isHot, isPressed, FALSE); });
        add("arrow of a tool button", [=](Look& look, CDC* dc) {
            CZavuToolBar bar;
            CZavuToolbarMenuButton button;
            button.nStyle = isPressed ? TBBS_PRESSED : 0;
            // Pressed wins over hot, since both are set for a pressed button.
            const int state = isPressed ? Look::kStatePressed : isHot ? Look::kStateHighlighted : Look::kStateNormal;
            look.OnFillBarBackground(dc, &bar, kPart, kPart, FALSE);
            look.OnFillButtonInterior(dc, &button, kPart, state);
            // The interior does not include the arrow. It is drawn separately, in the set of
            // colours that the look chooses for this state, so a wrong choice shows up as low
            // contrast.
            CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kArrowDown, kPart,
                                          look.GetMenuButtonArrowColorSet(&button, isHot, button.nStyle, FALSE));
        });
        add("close button of a caption bar", [=](Look& look, CDC* dc) {
            CZavuCaptionBar bar;
            look.OnFillBarBackground(dc, &bar, kPart, kPart, FALSE);
            // The fill may answer a colour of its own for the sign; the colour of the bar's text
            // stands in when it does not.
            const COLORREF text = look.OnFillCaptionBarButton(dc, &bar, kPart, isPressed, isHot, FALSE, FALSE, TRUE);
            look.OnDrawCaptionBarCloseButton(dc, &bar, kPart, isPressed, isHot,
                                             ColorOr(text, look.GetCaptionBarTextColor(&bar)));
        });
    }
}

// Adds the signs in lists, grids and headers. One flag means open for the expand signs and the
// direction for the sort arrows.
void AddSignsOfLists(std::vector<Mark>& marks) {
    for (const BOOL isOpen : {FALSE, TRUE}) {
        marks.push_back({"expand sign of a list", kVisible, [=](Look& look, CDC* dc) {
                             FillSolid(dc, kPart, GlobalData().clrWindow);
                             // This rectangle is exactly the square of nine pixels that
                             // ContrastOfSign examines, so the sign's box is measured along with
                             // its plus or minus.
                             look.OnDrawGridExpandBox(dc, CRect(16, 8, 25, 17), isOpen, GlobalData().clrBtnShadow);
                         }});
        marks.push_back({"expand sign of a grid", kVisible, [=](Look& look, CDC* dc) {
                             FillSolid(dc, kPart, GlobalData().clrWindow);
                             look.OnDrawGridExpandingBox(dc, CRect(16, 8, 25, 17), isOpen, GlobalData().clrBtnShadow);
                         }});
        marks.push_back({"sort arrow of a header", kVisible, [=](Look& look, CDC* dc) {
                             CRect rect = kPart;
                             FillSolid(dc, kPart, GlobalData().clrBtnFace);
                             look.OnDrawHeaderCtrlBorder(nullptr, dc, rect, FALSE, FALSE);
                             // Twelve pixels each way around the same centre (20, 12), so the
                             // arrow's middle falls into the square that is examined.
                             look.OnDrawHeaderCtrlSortArrow(nullptr, dc, CRect(14, 6, 26, 18), isOpen);
                         }});
        marks.push_back({"sort arrow of a grid", kVisible, [=](Look& look, CDC* dc) {
                             look.OnFillGridHeaderBackground(nullptr, dc, kPart);
                             look.OnDrawGridSortArrow(nullptr, dc, CRect(14, 6, 26, 18), isOpen);
                         }});
    }
}

/// Other looks leave their scroll bars to the system.
void AddArrowsOfScrollBars(std::vector<Mark>& marks) {
    for (const MouseState& mouse : kMouseStates) {
        for (const BOOL isHorizontal : {FALSE, TRUE}) {
            // Captures by value, which copies the whole mouse state into the lambda.
            marks.push_back({std::string("arrow of a scroll bar") + mouse.name, kVisible, [=](Look& own, CDC* dc) {
                                 own.OnScrollBarDrawButton(dc, nullptr, kPart, isHorizontal, mouse.isHot,
                                                           mouse.isPressed, TRUE, FALSE);
                             }});
        }
    }
}

TEST_F(Readability, MarksCanBeSeenInEveryStateLookAndColorMode) {
    std::vector<Mark> marks;
    AddButtonsOfCaptions(marks);
    AddArrowsOfControls(marks);
    AddSignsOfLists(marks);
    // Kept in a list of their own, because they are drawn only under looks that paint scroll bars
    // themselves.
    std::vector<Mark> ofScrollBars;
    AddArrowsOfScrollBars(ofScrollBars);
    InEveryLook([&](Look& look, const std::string& where) {
        const auto expectVisible = [&](const std::vector<Mark>& drawn) {
            for (const Mark& mark : drawn) {
                Canvas canvas;
                mark.draw(look, &canvas);
                EXPECT_GE(ContrastOfSign(canvas), mark.least) << mark.name << where;
            }
        };
        expectVisible(marks);
        if (look.IsOwnerDrawScrollBar()) {
            expectVisible(ofScrollBars);
        }
    });
}

/// What a check mark or a dot adds to its box.
TEST_F(Readability, WhatIsCheckedCanBeSeenInEveryStateLookAndColorMode) {
    // Draws one box in a given state. Called twice with only isChecked changed, it gives two
    // pictures that differ by the mark alone.
    const auto drawBox = [](Look& look, CDC* dc, int kind, bool isChecked, const MouseState& mouse, BOOL isEnabled) {
        const CRect box(13, 5, 28, 20);
        enum { kCheckBox, kThirdState, kRadioButton, kMenuItem };
        FillSolid(dc, kPart, GlobalData().clrBtnFace);
        if (kind <= kThirdState) {
            // The state is 0 for the empty box, 1 for the check mark and 2 for the third state,
            // which is the kind plus one.
            look.OnDrawCheckBoxEx(dc, box, isChecked ? kind + 1 : 0, mouse.isHot, mouse.isPressed, isEnabled);
        } else if (kind == kRadioButton) {
            look.OnDrawRadioButton(dc, box, isChecked, mouse.isHot, mouse.isPressed, isEnabled);
        } else {
            // A dot in place of the check mark: all else is the same.
            CZavuToolbarMenuButton item;
            // Menu items are checked in both drawings, so their highlighted ground is the same and
            // only the shape of the mark differs.
            item.nStyle = TBBS_CHECKED | (isEnabled ? 0 : TBBS_DISABLED);
            item.bMenuItemMode = TRUE;
            item.bRadio = !isChecked;
            FillSolid(dc, kPart, GlobalData().clrWindow);
            item.OnDraw(dc, kPart, nullptr, TRUE, FALSE, mouse.isHot);
        }
    };
    // The order must match the enumeration in drawBox, since the index is passed on as the kind.
    const char* const kinds[] = {"check box", "third state", "radio button", "menu item"};
    InEveryLook([&](Look& look, const std::string& where) {
        for (int kind = 0; kind < std::ssize(kinds); ++kind) {
            for (const MouseState& mouse : kMouseStates) {
                for (const BOOL isEnabled : {TRUE, FALSE}) {
                    Canvas without;
                    Canvas with;
                    drawBox(look, &without, kind, false, mouse, isEnabled);
                    drawBox(look, &with, kind, true, mouse, isEnabled);
                    // The best pixel of the mark counts. Disabled marks may be as pale as disabled
                    // text, 1.8 instead of 2.95.
                    EXPECT_GE(BestContrast(with.Pixels(kPart), without.Pixels(kPart)), isEnabled ? kVisible : kLegible)
                        << kinds[kind] << mouse.name << (isEnabled ? "" : ", disabled") << where;
                }
            }
        }
    });
}

// Reads one pixel on the box and one on the channel. The scroll position is not set, so the box
// lies at the left end, where x = 22 is expected to hit it and x = 250 to miss it.
TEST_F(Readability, TheBoxOfAScrollBarIsToldFromItsChannel) {
    InHighContrast([](Look&, const std::string& where) {
        Host host;
        CZavuScrollBar bar;
        bar.Create(WS_CHILD | WS_VISIBLE | SBS_HORZ, CRect(0, 0, 300, 17), &host, 1);
        bar.SetVisualStyle(CZavuScrollBar::StyleColors);
        bar.SetScrollRange(0, 100);
        Canvas canvas(300, 17);
        bar.SendMessage(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(canvas.m_hDC), PRF_CLIENT);
        EXPECT_GE(Contrast(canvas.GetPixel(22, 8), canvas.GetPixel(250, 8)), kVisible) << where;
        bar.DestroyWindow();
    });
}

// ---- tabs ----

/// Three tabs, of which the second is active. Its labels can be left out, and all else stays where it is.
class TabStrip : public CZavuTabWnd {
public:
    // The strip must exist before its pages, as they are its children. Labels are switched on by
    // the member's initial value, so they are there for any call of GetTabLabel during
    // construction.
    TabStrip(CWnd& host, int style, int location) {
        Create(style, CRect(0, 0, 400, 80), &host, 1, location, TRUE);
        for (CWnd& page : m_pages) {
            page.Create(AfxRegisterWndClass(0), nullptr, WS_CHILD, CRect(), this, 1);
            // Blocks, whose pixels have the text's colour and nothing else.
            InsertTab(&page, u"\u2588\u2588\u2588\u2588", -1);
        }
        SetActiveTab(1);
        SetTabCloseButtonMode(CloseButtonAll);
        // The notch under a label slides to the active tab.
        constexpr int kLongestSlide = 50;
        // Sends the timer's message directly instead of waiting for it, so the slide is over
        // before the first painting and two paintings in a row show the same picture.
        for (int step = 0; step < kLongestSlide; ++step) {
            SendMessage(WM_TIMER, 1);
        }
    }
    // Destroys the strip and the pages in it while the page objects still exist. They are members,
    // and would be gone by the time the base class is destroyed.
    ~TabStrip() override { DestroyWindow(); }

    // Only the text is emptied; the result still tells whether the tab exists, so callers go on
    // treating it as a tab.
    BOOL GetTabLabel(int tab, CString& label) const override {
        const BOOL exists = CZavuTabWnd::GetTabLabel(tab, label);
        label = m_bHasLabels ? label : CString();
        return exists;
    }
    CRect RectOf(int tab) const {
        CRect rect;
        GetTabRect(tab, rect);
        return rect;
    }
    CPoint CenterOfCloseButton(int tab) const {
        CRect rect;
        GetTabCloseButton(tab, rect);
        return rect.CenterPoint();
    }
    // Sets the hot tab directly, without a mouse; -1 means none. Both settings stay in force after
    // the call until the next one.
    void Paint(CDC& dc, int hotTab, bool hasLabels) {
        m_nHighlightedTab = hotTab;
        m_bHasLabels = hasLabels;
        SendMessage(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(dc.m_hDC), PRF_CLIENT);
    }

private:
    std::array<CWnd, 3> m_pages;
    bool m_bHasLabels = true;
};

// Checks labels and close buttons with and without a hot tab, and then, with none hot, that the
// active tab is told from an inactive one. How it may be told depends on the style.
TEST_F(Readability, TabsCanBeReadAndTheActiveOneIsToldFromTheOthers) {
    constexpr struct {
        int style;
        const char* name;
        bool isInSheet = false;
    } kStyles[] = {{CZavuTabWnd::Style3D, "raised"},           {CZavuTabWnd::Style3D, "sheet's", true},
                   {CZavuTabWnd::StyleFlat, "flat"},           {CZavuTabWnd::StyleSlant, "slanted"},
                   {CZavuTabWnd::StyleRounded, "rounded"},     {CZavuTabWnd::StyleSlantOverlap, "overlapping"},
                   {CZavuTabWnd::StyleLabelOnly, "label only"}};
    InEveryLook([&](Look&, const std::string& where) {
        Host host;
        for (const auto& [style, styleName, isInSheet] : kStyles) {
            for (const int location : {CZavuTabWnd::LocationTop, CZavuTabWnd::LocationBottom}) {
                const std::string of =
                    std::string(styleName) + (location == CZavuTabWnd::LocationTop ? " tab above" : " tab below");
                TabStrip tabs(host, style, location);
                // The sheet's tabs are raised tabs with this flag set, which is why Style3D is
                // listed twice.
                tabs.m_bPropertySheetTab = isInSheet;
                for (const int hotTab : {0, -1}) {
                    Canvas with(400, 80);
                    Canvas without(400, 80);
                    tabs.Paint(with, hotTab, true);
                    tabs.Paint(without, hotTab, false);
                    // Tab 0 stands for the inactive ones and tab 1 is active. With hotTab 0, the
                    // hot tab is thus an inactive one.
                    for (const int tab : {0, 1}) {
                        EXPECT_GE(BestContrast(with.Pixels(tabs.RectOf(tab)), without.Pixels(tabs.RectOf(tab))),
                                  kReadable)
                            << (tab == 1 ? "active " : "") << of << (tab == hotTab ? ", hot" : "") << where;
                        // Measured without labels, so that their blocks cannot be taken for the
                        // close button's sign or ground.
                        EXPECT_GE(ContrastOfSign(without, tabs.CenterOfCloseButton(tab)), kVisible)
                            << "close button of " << (tab == 1 ? "active " : "") << of << (tab == hotTab ? ", hot" : "")
                            << where;
                    }
                    if (hotTab >= 0) {
                        continue;  // What is under the mouse may be lit as the active tab is.
                    }
                    CRect strip;
                    tabs.GetTabsRect(strip);
                    const auto columnAt = [&](const Canvas& canvas, int x) {
                        // Leaves out six rows at either edge, where outlines and marks lie, so
                        // that the column shows ground and, if painted, the label.
                        return canvas.Pixels(CRect(x, strip.top + 6, x + 1, strip.bottom - 6));
                    };
                    const auto isMarked = [&](int tab) {
                        // Sloping tabs reach into their neighbours.
                        CRect middle = tabs.RectOf(tab);
                        // Keeps the middle third: a tab 90 wide loses 30 at either side.
                        middle.DeflateRect(middle.Width() / 3, 0);
                        return std::ranges::count(with.Pixels(middle), GlobalData().clrHilite) > 0;
                    };
                    const int other = tabs.RectOf(0).CenterPoint().x;
                    const int active = tabs.RectOf(1).CenterPoint().x;
                    const bool isMarkedAlone = isMarked(1) && !isMarked(0);
                    // In high contrast the highlight colour has to be on the active tab and must
                    // be missing from the inactive one. Other schemes may tell them apart in other
                    // ways, checked below.
                    EXPECT_TRUE(isMarkedAlone || !GlobalData().IsHighContrast()) << of << where;
                    if (style == CZavuTabWnd::Style3D) {
                        // By the mark, the ground or the text.
                        EXPECT_TRUE(isMarkedAlone || AreTold(columnAt(without, active), columnAt(without, other)) ||
                                    AreTold(columnAt(with, active), columnAt(with, other)))
                            << of << where;
                    } else if (style == CZavuTabWnd::StyleLabelOnly) {
                        const int height = tabs.GetMarkerAreaHeight();
                        // The marker lies on the side of the strip away from the labels' outer
                        // edge: below it for tabs above, above it for tabs below. Both samples are
                        // 18 pixels wide around the middle of a tab, so they can be compared pixel
                        // by pixel.
                        const int top = location == CZavuTabWnd::LocationTop ? strip.bottom : strip.top - height;
                        const auto lineAt = [&](int x) {
                            return without.Pixels(CRect(x - 9, top, x + 9, top + height));
                        };
                        EXPECT_GE(BestContrast(lineAt(active), lineAt(other)), kVisible) << of << where;
                    } else {
                        // One without a ground of its own is told by its outline.
                        const auto ground = columnAt(without, active);
                        // The column two pixels from the strip's right end shows the bare strip.
                        // If the active tab looks just like it, it has no ground to be told by and
                        // passes; otherwise its ground must differ from the inactive tab's.
                        EXPECT_TRUE(AreTold(ground, columnAt(without, other)) ||
                                    !AreTold(ground, columnAt(without, strip.right - 2)))
                            << of << where;
                    }
                }
            }
        }
    });
}

// When all tabs have the same colour, their ground no longer tells which one is active, so the
// difference has to be at their outer edge.
TEST_F(Readability, AmongColoredTabsTheActiveOneIsMarked) {
    InEveryLook([](Look&, const std::string& where) {
        Host host;
        for (const int style : {CZavuTabWnd::Style3D, CZavuTabWnd::StyleSlant, CZavuTabWnd::StyleSlantOverlap,
                                CZavuTabWnd::StyleRounded}) {
            TabStrip tabs(host, style, CZavuTabWnd::LocationBottom);
            for (int tab = 0; tab < 3; ++tab) {
                tabs.SetTabBkColor(tab, RGB(255, 220, 120));
            }
            Canvas canvas(400, 80);
            tabs.Paint(canvas, -1, false);
            const auto outerEdgeOf = [&](int tab) {
                const CRect rect = tabs.RectOf(tab);
                // For tabs below, the outer edge is the bottom one: the last six pixels of the
                // column through the tab's middle.
                return canvas.Pixels(CRect(CPoint(rect.CenterPoint().x, rect.bottom - 6), CSize(1, 6)));
            };
            EXPECT_GE(BestContrast(outerEdgeOf(1), outerEdgeOf(0)), kVisible) << "style " << style << where;
        }
    });
}

// Narrows the window step by step, so that the strip ends at different points of the last label,
// and checks that no letter is cut off there.
TEST_F(Readability, ALabelThatTheStripCutsEndsInDots) {
    InEveryLook([](Look&, const std::string& where) {
        Host host;
        // Counts through the styles by value, so a style put between the first and the last is
        // covered as well.
        for (int style = CZavuTabWnd::Style3D; style <= CZavuTabWnd::StyleLabelOnly; ++style) {
            TabStrip tabs(host, style, CZavuTabWnd::LocationTop);
            // Without close buttons, what lies at the end of the strip is the label.
            tabs.SetTabCloseButtonMode(CZavuTabWnd::CloseButtonNone);
            CRect strip;
            tabs.GetTabsRect(strip);
            // The room right of the strip. With a strip that ends at 380 it is 20, so an end of
            // 350 asks for a window 370 wide.
            const int beside = 400 - strip.right;
            const CRect last = tabs.RectOf(2);
            // The end of the strip wanders through the label.
            for (int end = last.CenterPoint().x; end < last.right; end += 3) {
                tabs.MoveWindow(0, 0, end + beside, 80);
                // Read again, since the strip has moved with the window and the pixels are taken
                // relative to its new end.
                tabs.GetTabsRect(strip);
                Canvas with(400, 80);
                Canvas without(400, 80);
                tabs.Paint(with, -1, true);
                tabs.Paint(without, -1, false);
                // Dots lie lower than the middle of a letter.
                const CRect edge(CPoint(strip.right - 2, strip.CenterPoint().y), CSize(2, 1));
                // Blocks fill the whole height of a letter, so one cut by the strip's end would
                // colour these two pixels at half height. Equal pixels mean that no letter reaches
                // the end.
                EXPECT_EQ(with.Pixels(edge), without.Pixels(edge)) << "style " << style << " at " << end << where;
            }
        }
    });
}

// The extra tab has index 3, after the three of TabStrip, and its sign must reach the contrast of
// text, not just that of a mark.
TEST_F(Readability, TheTabForNewTabsShowsWhatItIsFor) {
    InEveryLook([](Look&, const std::string& where) {
        Host host;
        for (const int style : {CZavuTabWnd::Style3D, CZavuTabWnd::StyleFlat, CZavuTabWnd::StyleLabelOnly}) {
            TabStrip tabs(host, style, CZavuTabWnd::LocationTop);
            tabs.EnableNewTab();
            Canvas canvas(400, 80);
            tabs.Paint(canvas, -1, true);
            // The tab is as narrow as the font is low: one pixel on, so that its border is not taken for the ground.
            EXPECT_GE(ContrastOfSign(canvas, tabs.RectOf(3).CenterPoint() + CSize(1, 0)), kReadable)
                << "style " << style << where;
        }
    });
}

}  // namespace
