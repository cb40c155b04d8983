/*
 * Draws samples of the user interface in the available looks and judges the pixels: whether text
 * contrasts with its ground, whether states differ, and whether a look that is chosen again draws
 * the same as before. Small functions that paint a ground and answer the text colour are shared by
 * several tests. A second group of tests feeds changed style documents to a subclass of the 2007
 * look and checks what it falls back to. Colour scheme, theme functions and the current look are
 * shared by the process, so a test sets them before it chooses a look, and the fixture puts them
 * back afterwards.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>
#include <random>
#include <set>

#include "platform/graphics/Object.h"
#include "platform/windows/display/ColorScheme.h"
#include "tests/uilib/foundation/Canvas.h"
#include "tests/uilib/themes/Contrast.h"
#include "tools/gallery/AllLooks.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/images/TagManager.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/menu/RecentFileButton.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/tabs/TabButton.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/tabs/panes/outlook/OutlookBarToolBar.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/themes/looks/2007/BitmapCache.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/TabShapes.h"
#include "uilib/toolbars/buttons/ToolbarButton.h"

namespace {

using Look = CZavuVisualManager;
using Look2007 = CZavuVisualManager2007;
using Look2010 = CZavuVisualManager2010;

class StyledLooks : public testing::Test {
    void TearDown() override {
        windows::SetColorScheme(windows::ColorScheme::Usual);
        // The theme functions are emptied before the look is reset, so nothing that the reset sets
        // off can call the lambdas of a test.
        Look::functions = {};
        Look::SetManagerClass(nullptr);
        Look2010::FreeStyleResources();
    }
};

const CRect kPart(0, 0, 40, 24);

// Goes row by row, so in kPart, which is 40 wide, the pixel at x, y has index y * 40 + x. Two
// results can be compared only if they come from rectangles of the same size.
std::vector<COLORREF> PixelsOf(const CDC& dc, const CRect& rect = kPart) {
    std::vector<COLORREF> pixels;
    for (int y = rect.top; y < rect.bottom; ++y) {
        for (int x = rect.left; x < rect.right; ++x) {
            pixels.push_back(dc.GetPixel(x, y));
        }
    }
    return pixels;
}

/// Answers the colour of its text.
COLORREF DrawToolButton(Look& look, CDC* dc, UINT style, int state) {
    CZavuToolbarButton button;
    button.nStyle = style;
    look.OnFillButtonInterior(dc, &button, kPart, state);
    look.OnDrawButtonBorder(dc, &button, kPart, state);
    return look.GetToolbarButtonTextColor(&button, state);
}

/// Paints a ground, and answers the colour of the text on it.
using Sample = std::function<COLORREF(Look&, CDC*)>;

// Each entry has to paint the middle of kPart, as the tests read the ground there, around x = 20
// and y = 12. Where the drawing method answers no colour, a comma expression draws first and then
// yields the one in GlobalData.
const std::pair<const char*, Sample> kSamples[] = {
    {"dialog",
     [](Look& look, CDC* dc) { return look.OnFillDialogBackground(dc, nullptr, kPart), GlobalData().clrBarText; }},
    {"push button",
     [](Look& look, CDC* dc) {
         // Starts as the usual colour and is returned only after the call, so that a colour the
         // look puts there is the one that is judged.
         COLORREF text = GlobalData().clrBtnText;
         look.OnDrawPushButtonFrame(dc, kPart, nullptr, text);
         return text;
     }},
    {"pressed tool button",
     [](Look& look, CDC* dc) { return DrawToolButton(look, dc, TBBS_PRESSED, Look::kStatePressed); }},
    {"menu item",
     [](Look& look, CDC* dc) {
         COLORREF text = look.GetHighlightedMenuItemTextColor(nullptr);
         look.OnFillMenuImageRect(dc, nullptr, kPart, text);
         return text;
     }},
    {"menu label", [](Look& look, CDC* dc) { return look.OnDrawMenuLabel(dc, kPart); }},
    {"list item", [](Look& look, CDC* dc) { return look.OnFillListBoxItem(dc, nullptr, 0, kPart, TRUE, TRUE); }},
    {"tree item",
     [](Look& look, CDC* dc) {
         // The look only names colours for a tree and paints nothing, so the ground is filled by
         // hand. Both calls need the same three flags, or the text would be judged on the ground
         // of another state.
         FillSolid(dc, kPart, look.GetTreeControlFillColor(nullptr, TRUE, FALSE, FALSE));
         return look.GetTreeControlTextColor(nullptr, TRUE, FALSE, FALSE);
     }},
    {"selection",
     [](Look&, CDC* dc) { return FillSolid(dc, kPart, GlobalData().clrHilite), GlobalData().clrTextHilite; }},
    {"pressed header",
     [](Look& look, CDC* dc) {
         CRect rect = kPart;
         look.OnDrawHeaderCtrlBorder(nullptr, dc, rect, TRUE, TRUE);
         return look.GetHeaderCtrlTextColor(nullptr, TRUE, TRUE);
     }},
    {"hint above a grid", [](Look& look, CDC* dc) { return look.OnFillGridGroupByBoxTitle(dc, kPart); }},
    {"active pane", [](Look& look, CDC* dc) { return look.OnFillMiniFrameCaption(dc, kPart, nullptr, TRUE); }},
    {"inactive pane", [](Look& look, CDC* dc) { return look.OnFillMiniFrameCaption(dc, kPart, nullptr, FALSE); }},
    {"page button",
     [](Look& look, CDC* dc) {
         COLORREF text = 0;
         look.OnFillOutlookPageButton(dc, kPart, TRUE, TRUE, text);
         return text;
     }},
    {"time ruler",
     [](Look& look, CDC* dc) {
         // The planner's line colour has to be received but takes no part in the contrast.
         COLORREF line = 0;
         return look.OnFillPlannerTimeRuler(dc, nullptr, kPart, line);
     }},
};

/// All of the above, and the parts without text.
std::vector<COLORREF> DrawEverything(Look& look) {
    // The result is one flat list in a fixed order, so two runs can be compared with ==. The text
    // colours are in it too, so a look that changes nothing but a text colour still gives another
    // list.
    std::vector<COLORREF> pixels;
    // Each drawing gets a new canvas and adds 22 * 24 = 528 pixels. A drawing cannot show through
    // in the next one, and a difference between two runs comes from the look.
    const auto keep = [&](const std::function<void(CDC*)>& draw) {
        Canvas canvas;
        draw(&canvas);
        std::ranges::copy(PixelsOf(canvas, CRect(0, 0, 22, 24)), std::back_inserter(pixels));
    };
    for (const auto& [name, sample] : kSamples) {
        // The text colour is added inside the drawing step, so it stands before the pixels of its
        // own sample.
        keep([&](CDC* dc) { pixels.push_back(sample(look, dc)); });
    }
    keep([&](CDC* dc) { look.OnDrawCheckBoxEx(dc, CRect(0, 0, 15, 15), 1, FALSE, FALSE, TRUE); });
    keep([&](CDC* dc) { look.OnDrawMenuCheck(dc, nullptr, kPart, FALSE, FALSE); });
    keep([&](CDC* dc) { look.OnDrawBarGripper(dc, CRect(0, 0, 8, 24), TRUE, nullptr); });
    keep([&](CDC* dc) { look.OnDrawSpinButtons(dc, kPart, 5, FALSE, nullptr); });
    keep([&](CDC* dc) { look.OnScrollBarDrawThumb(dc, nullptr, kPart, TRUE, TRUE, FALSE, FALSE); });
    keep([&](CDC* dc) { look.OnDrawRibbonProgressBar(dc, nullptr, kPart, CRect(0, 0, 15, 24), FALSE); });
    keep([&](CDC* dc) { look.OnDrawMenuSystemButton(dc, kPart, SC_CLOSE, TBBS_DISABLED, FALSE); });
    keep([&](CDC* dc) { look.OnDrawSizeGripGlyph(dc, nullptr, CRect(0, 0, 20, 20)); });
    return pixels;
}

TEST_F(StyledLooks, TextStandsOutFromItsGround) {
    for (int style = 0; style < kStyles; ++style) {
        // The cast holds because the loop stops at kStyles; the looks from that number on need not
        // derive from the 2007 look.
        auto& look = static_cast<Look2007&>(ChooseLook(style));
        // A look whose document could not be used still draws, in the way of the 2003 look.
        // Without this check the test could pass without having seen a single skin.
        ASSERT_TRUE(look.CanDrawStyleImages()) << style;
        const auto expectReadable = [&](const char* name, const CDC& canvas, COLORREF text) {
            // A column of 14 pixels, y = 5 to 18 at x = 20. Grounds may run from one colour to
            // another, so each height is checked, while the borders at top and bottom stay out.
            for (const COLORREF ground : PixelsOf(canvas, CRect(20, 5, 21, 19))) {
                // This ASSERT leaves only the lambda: a bad ground is reported once, not for each
                // of its pixels, and the loop goes on to the next sample.
                ASSERT_GE(Contrast(text, ground), 4.5) << name << " in style " << style;
            }
        };
        for (const auto& [name, sample] : kSamples) {
            Canvas canvas;
            const COLORREF text = sample(look, &canvas);
            expectReadable(name, canvas, text);
        }
        for (const BOOL active : {TRUE, FALSE}) {
            Canvas canvas;
            // One caption serves for two texts, as the title and the document name stand on the
            // same ground but have colours of their own.
            look.DrawFrameCaption(&canvas, CRect(0, 0, 40, 27), WS_OVERLAPPEDWINDOW, 0, u"", u"", nullptr, FALSE,
                                  active, FALSE, CObList());
            expectReadable("title", canvas, look.GetWindowTextColorFor(active, TRUE));
            expectReadable("document", canvas, look.GetWindowTextColorFor(active, FALSE));
        }
    }
}

TEST_F(StyledLooks, TextStandsOutInControlsToo) {
    const std::pair<const char*, Sample> samples[] = {
        {"combo box item",
         [](Look& look, CDC* dc) { return look.OnFillComboBoxItem(dc, nullptr, 0, kPart, TRUE, TRUE); }},
        {"list",
         [](Look& look, CDC* dc) {
             ::FillRect(*dc, &kPart, look.GetListControlFillBrush(nullptr));
             return look.GetListControlTextColor(nullptr);
         }},
        {"calculator key",
         [](Look& look, CDC* dc) {
             look.OnDrawCalculatorButton(dc, kPart, nullptr, Look::kStateNormal, 1, nullptr);
             return look.GetCalculatorButtonTextColor(FALSE, 1);
         }},
        {"calculator display",
         [](Look& look, CDC* dc) {
             return look.OnDrawCalculatorDisplay(dc, kPart, u"1", FALSE, nullptr), GlobalData().clrBarText;
         }},
        {"outlook caption",
         [](Look& look, CDC* dc) {
             COLORREF text = 0;
             look.OnFillOutlookBarCaption(dc, kPart, text);
             return text;
         }},
        {"popup window",
         [](Look& look, CDC* dc) {
             look.OnFillPopupAreaBackground(dc, kPart);
             return look.GetPopupAreaCaptionTextColor(nullptr, TRUE);
         }},
        {"header of a property sheet",
         [](Look& look, CDC* dc) {
             BOOL drawsLine = TRUE;
             // Has to be a variable for the call, but the answer in it is of no interest here;
             // only the ground counts.
             look.OnFillPropertySheetHeader(dc, nullptr, kPart, drawsLine);
             return GlobalData().clrBarText;
         }},
        {"caption of today",
         [](Look& look, CDC* dc) {
             return look.OnDrawAppointmentSelection(dc, nullptr, kPart, TRUE, FALSE, FALSE, TRUE);
         }},
        {"button of the application menu",
         [](Look& look, CDC* dc) {
             CZavuRibbonButton button(1, u"Exit");
             button.rect = kPart;
             // Highlighted, because the ground under the mouse is the one that this sample is
             // about.
             button.bHighlighted = TRUE;
             return look.OnFillRibbonElementAsButton(dc, &button);
         }},
    };
    for (int style = 0; style < kStyles; ++style) {
        Look& look = ChooseLook(style);
        for (const auto& [name, sample] : samples) {
            Canvas canvas;
            const COLORREF text = sample(look, &canvas);
            for (const COLORREF ground : PixelsOf(canvas, CRect(20, 5, 21, 19))) {
                // Here the ASSERT stands in the test itself, so the first failure ends the test,
                // unlike the one in a lambda above.
                ASSERT_GE(Contrast(text, ground), 4.5) << name << " in style " << style;
            }
        }
    }
}

// Runs through all the looks, not the styled ones alone, and reads one pixel in place of a column.
TEST_F(StyledLooks, TextStandsOutOnWhatIsUnderTheMouse) {
    for (int number = 0; number < kLooks; ++number) {
        Look& look = ChooseLook(number);
        const auto expectReadable = [&](const char* name, const CDC& canvas, COLORREF text) {
            // ColorOr puts in the bar's text colour where a look leaves the choice open; otherwise
            // the marker for no colour would be measured as if it were one.
            EXPECT_GE(Contrast(ColorOr(text, GlobalData().clrBarText), canvas.GetPixel(15, 12)), 4.4)
                << name << " in look " << number;
        };
        for (const UINT bits : {0U, TBBS_PRESSED, TBBS_CHECKED}) {
            Canvas canvas;
            expectReadable("tool button", canvas, DrawToolButton(look, &canvas, bits, Look::kStateHighlighted));
        }
        CZavuRecentFileButton file;
        file.rect = kPart;
        // The row is split at x = 30 into the file's name and its pin. Only the name is marked as
        // hot, which makes the check at x = 35 below meaningful.
        file.rectCommand = CRect(0, 0, 30, 24);
        file.rectMenu = CRect(30, 0, 40, 24);
        file.bHighlighted = file.bCommandAreaHot = TRUE;
        Canvas canvas;
        BOOL isPinDark = FALSE;
        expectReadable("recent file", canvas, look.OnFillRecentFileButton(&canvas, &file, isPinDark));
        // Compared with an untouched canvas: although the mouse is over the name, the highlight
        // has to reach into the pin's part as well.
        EXPECT_NE(canvas.GetPixel(35, 12), Canvas().GetPixel(35, 12)) << "the pin belongs to the row, " << number;

        // A program may put such a button anywhere.
        CZavuTabButton outsideTabs;
        // Nothing is checked after these two calls. The button has no parent window, and the calls
        // only have to come back; they draw over the canvas once it has been read.
        CRect rect = kPart;
        look.OnFillTabButton(&canvas, rect, &outsideTabs, nullptr);
        look.OnDrawTabButtonBorder(&canvas, rect, &outsideTabs, 0, nullptr);
    }
}

TEST_F(StyledLooks, HighContrastAndFewColorsHoldInEveryLook) {
    using windows::ColorScheme;
    for (const ColorScheme scheme : {ColorScheme::OnBlack, ColorScheme::OnWhite, ColorScheme::Few}) {
        // Comes before ChooseLook, so that the look takes its colours from the new scheme.
        windows::SetColorScheme(scheme);
        for (int number = 0; number < kLooks; ++number) {
            Look& look = ChooseLook(number);
            // These three checks make sure that the scheme has arrived in GlobalData. If it had
            // not, the contrasts below would be measured in the usual colours and prove nothing.
            EXPECT_EQ(GlobalData().bIsBlackHighContrast != FALSE, scheme == ColorScheme::OnBlack);
            EXPECT_EQ(GlobalData().bIsWhiteHighContrast != FALSE, scheme == ColorScheme::OnWhite);
            EXPECT_EQ(GlobalData().IsHighColor() == FALSE, scheme == ColorScheme::Few);
            for (const auto& [name, sample] : kSamples) {
                // The ground is the bar's own colour, so a sample that leaves it unpainted is
                // judged on the surface it would lie on in a program.
                Canvas canvas(40, 40, GlobalData().clrBarFace);
                const COLORREF text = ColorOr(sample(look, &canvas), GlobalData().clrBarText);
                EXPECT_GE(Contrast(text, canvas.GetPixel(20, 12)), 4.4)
                    << name << " in look " << number << ", colours " << static_cast<int>(scheme);
            }
        }
    }
}

TEST_F(StyledLooks, TextOfTheRibbonStandsOutInEveryState) {
    enum { kNone, kHot, kPressed, kChecked, kCheckedHot, kStates };
    for (int style = 0; style < kStyles; ++style) {
        Look& look = ChooseLook(style);
        CZavuRibbonBar bar;
        const auto expectReadable = [&](const std::string& name, const CDC& canvas, COLORREF text) {
            // Twelve pixels, y = 6 to 17, one row less at each end than in the tests above.
            for (const COLORREF ground : PixelsOf(canvas, CRect(20, 6, 21, 18))) {
                ASSERT_GE(Contrast(text, ground), 4.5) << name << " in style " << style;
            }
        };
        for (int color = 0; color <= 7; ++color) {
            const std::string of = " of context " + std::to_string(color);
            CZavuRibbonCategory category;
            category.tab.nTabColor = color;
            // The tab gets its way back to the category by hand, because it is drawn here without
            // a bar that would have set it up.
            category.tab.pParentCategory = &category;
            category.tab.rect = kPart;
            for (const int state : {0, 1, 2, 3}) {
                Canvas canvas;
                // The bar's ground and the backstage command go first: where a tab leaves its
                // place open, its text stands on them.
                look.OnFillBarBackground(&canvas, &bar, kPart, kPart, FALSE);
                look.OnDrawRibbonBackstageCommand(&canvas, &bar, kPart);
                category.tab.bHighlighted = state % 2;
                // State 3, for instance, is highlighted by 3 % 2 = 1 and has 3 / 2 = 1 as the last
                // argument; the four numbers cover each pair of the two flags.
                const COLORREF text = look.OnDrawRibbonTab(&canvas, &category.tab, state / 2);
                expectReadable("tab " + std::to_string(state) + of, canvas, text);
            }
            CZavuRibbonPanel panel(u"Panel");
            panel.pParentCategory = &category;
            for (const BOOL hot : {FALSE, TRUE}) {
                Canvas canvas;
                // The category is painted below the panel for the same reason, and anew for each
                // turn, so the hot panel is not drawn over the cold one.
                look.OnDrawRibbonCategory(&canvas, &category, kPart);
                panel.bPanelHot = hot;
                expectReadable("panel" + of, canvas, look.OnDrawRibbonPanel(&canvas, &panel, kPart, kPart));
            }
            // Colour 0 stands for an ordinary category, so there is no caption of a context to
            // draw.
            if (color > 0) {
                CZavuRibbonContextCaption caption(u"Context", 1, color);
                caption.rect = kPart;
                Canvas canvas;
                expectReadable("caption" + of, canvas, look.OnDrawRibbonContextCaption(&canvas, &caption));
            }
        }
        std::set<std::vector<COLORREF>> pictures;
        for (int state = 0; state < kStates; ++state) {
            CZavuRibbonCategory category;
            CZavuRibbonButton button(1, u"Button");
            button.rect = kPart;
            // Pressed includes highlighted, and checked comes with and without it. The flags thus
            // give five different combinations for the five states.
            button.bHighlighted = state == kHot || state == kPressed || state == kCheckedHot;
            button.bPressed = state == kPressed;
            button.bChecked = state >= kChecked;
            Canvas canvas;
            look.OnDrawRibbonCategory(&canvas, &category, kPart);
            expectReadable("button " + std::to_string(state), canvas, look.OnFillRibbonButton(&canvas, &button));
            pictures.insert(PixelsOf(canvas));
        }
        // Being readable is not enough: the grounds of the five states must also differ, or the
        // user could not tell a checked button from a hot one.
        EXPECT_EQ(pictures.size(), kStates) << style;
    }
}

TEST_F(StyledLooks, TheApplicationButtonHasTheApplicationsColor) {
    // Starts behind the styles of the 2007 look, so only the later ones are asked to take on a
    // colour.
    for (int style = kStylesOf2007; style < kStyles; ++style) {
        Look& look = ChooseLook(style);
        CZavuRibbonMainButton button;
        button.rect = kPart;
        const auto pictureIn = [&](COLORREF color) {
            // Set before each drawing and kept by the look, so the order of the calls to pictureIn
            // matters: each one leaves its colour to what follows.
            look.SetMainButtonColor(color);
            Canvas canvas;
            look.OnDrawRibbonApplicationButton(&canvas, &button);
            return PixelsOf(canvas);
        };
        const auto usual = pictureIn(CLR_NONE);
        // The picture has 40 * 24 = 960 pixels, so this is index 480, the first pixel of row 12.
        const std::size_t middle = usual.size() / 2;
        // Channels are compared, not exact colours, since shading may make the button lighter or
        // darker than the colour it was given.
        EXPECT_GT(GetBValue(usual[middle]), GetRValue(usual[middle])) << style;
        const COLORREF red = pictureIn(RGB(192, 0, 0))[middle];
        EXPECT_GT(GetRValue(red), GetBValue(red)) << style;
        const COLORREF green = pictureIn(RGB(0, 128, 0))[middle];
        EXPECT_GT(GetGValue(green), GetRValue(green)) << style;
        // Red and green have been drawn in between, so the same picture now shows that no piece in
        // one of those colours was kept.
        EXPECT_EQ(pictureIn(CLR_NONE), usual) << style;
    }
}

TEST_F(StyledLooks, TheApplicationButtonCanBeReadAsATabInAnyLook) {
    for (int style = 0; style < kLooks; ++style) {
        Look& look = ChooseLook(style);
        CZavuRibbonBar bar;
        // The style belongs to the bar, and the button learns of it only through its parent, which
        // is why both exist here and are linked.
        bar.SetMainButtonTabStyle();
        CZavuRibbonMainButton button;
        button.SetParentRibbonBar(&bar);
        button.strTabText = u"File";
        button.rect = kPart;
        for (const BOOL isHot : {FALSE, TRUE}) {
            button.bHighlighted = isHot;
            Canvas canvas;
            look.OnDrawRibbonApplicationButton(&canvas, &button);
            // Drawn after the button's ground and over it. This call brings the label, so without
            // it there would be nothing to measure.
            button.DrawImage(&canvas, CZavuBaseRibbonElement::LargeImage, kPart);
            // x = 3 lies left of the area searched below, which begins at x = 6, so the ground is
            // taken beside the text and not from a letter.
            const COLORREF ground = canvas.GetPixel(3, kPart.Height() / 2);
            double best = 0;
            for (const COLORREF pixel : PixelsOf(canvas, Deflated(kPart, 6, 6))) {
                // Letters have soft edges, so most of their pixels contrast less than the text
                // colour does. The best pixel is the nearest to the true colour.
                best = std::max(best, Contrast(pixel, ground));
            }
            // Beyond what the shadow of a white text would reach.
            EXPECT_GE(best, 5.5) << style << isHot;
        }
    }
}

TEST_F(StyledLooks, MarksStandOutAndEveryStateIsToldFromTheOthers) {
    for (int style = 0; style < kStyles; ++style) {
        Look& look = ChooseLook(style);
        std::set<std::vector<COLORREF>> pictures;
        for (int state = 0; state < 12; ++state) {
            Canvas canvas;
            // Twelve states are three check values by four mouse states: 0 plain, 1 hot, 2 pressed
            // and hot, 3 disabled. State 9 is check value 2 with the mouse over the box.
            const int mouse = state % 4;
            look.OnDrawCheckBoxEx(&canvas, CRect(0, 0, 13, 13), state / 4, mouse == 1 || mouse == 2, mouse == 2,
                                  mouse != 3);
            pictures.insert(PixelsOf(canvas));
            if (state / 4 == 2 && mouse != 3) {
                // The centre of the box, where the mark of the third value lies, against a pixel
                // near its left side. Disabled boxes are left out, as they may be faint.
                EXPECT_GE(Contrast(canvas.GetPixel(6, 6), canvas.GetPixel(2, 6)), 3) << style << " " << state;
                // The outline at x = 0 has to stand out from the dialog around the box, or only
                // the mark would be seen.
                EXPECT_GE(Contrast(canvas.GetPixel(0, 6), ColorOf(*look.GetDialogBackgroundBrush(nullptr))), 3)
                    << style;
            }
        }
        // A checked button appears in three forms, at rest, under the mouse and disabled. The
        // state argument alone would not tell them apart, since kStatePressed occurs with three
        // different style bits.
        constexpr std::pair<UINT, int> kButtons[] = {{0, Look::kStateNormal},
                                                     {0, Look::kStateHighlighted},
                                                     {TBBS_PRESSED, Look::kStatePressed},
                                                     {TBBS_CHECKED, Look::kStatePressed},
                                                     {TBBS_CHECKED, Look::kStateHighlighted},
                                                     {TBBS_CHECKED | TBBS_DISABLED, Look::kStatePressed}};
        for (const auto& [bits, state] : kButtons) {
            Canvas canvas;
            DrawToolButton(look, &canvas, bits, state);
            pictures.insert(PixelsOf(canvas));
        }
        // Boxes and buttons share one set, which must hold 12 + 6 = 18 pictures. One pair that
        // looks alike anywhere makes it 17.
        EXPECT_EQ(pictures.size(), 12 + std::size(kButtons)) << style;
    }
}

TEST_F(StyledLooks, WhatIsChosenIsToldFromTheRestInEveryLook) {
    for (const auto scheme :
         {windows::ColorScheme::Usual, windows::ColorScheme::OnBlack, windows::ColorScheme::OnWhite}) {
        windows::SetColorScheme(scheme);
        for (int style = 0; style < kLooks; ++style) {
            Look& look = ChooseLook(style);
            const std::string name = std::to_string(style) + " in scheme " + std::to_string(static_cast<int>(scheme));
            const auto dotOf = [&](BOOL checked, BOOL enabled) {
                Canvas canvas;
                look.OnDrawRadioButton(&canvas, CRect(0, 0, 13, 13), checked, FALSE, FALSE, enabled);
                // The centre of a 13 by 13 button, where the dot is if there is one. An empty
                // button answers with its ground there.
                return canvas.GetPixel(6, 6);
            };
            EXPECT_GE(Contrast(dotOf(TRUE, TRUE), dotOf(FALSE, TRUE)), 3) << name;
            // A dot of a disabled button only has to be different; no contrast is asked of it.
            EXPECT_NE(dotOf(TRUE, TRUE), dotOf(TRUE, FALSE)) << name;

            ZAVU_CALENDAR_COLORS colors;
            look.GetCalendarColors(nullptr, colors);
            // A look may leave colours of the calendar open, and then those of the system apply.
            // The same replacement is made for each colour, so the pairs compared are the ones a
            // user would see.
            const COLORREF ground = ColorOr(colors.clrBackground, GlobalData().clrWindow);
            // A low bound, as the selection only has to be noticed against the ground. That its
            // text can be read is checked by the much higher one below.
            EXPECT_GE(Contrast(ColorOr(colors.clrSelected, GlobalData().clrHilite), ground), 1.15) << name;
            EXPECT_GE(Contrast(ColorOr(colors.clrSelected, GlobalData().clrHilite),
                               ColorOr(colors.clrSelectedText, GlobalData().clrTextHilite)),
                      4.45)
                << name;
        }
    }
}

TEST_F(StyledLooks, SignsStandOutInHighContrast) {
    // Makes the method of CZavuTabWnd callable from the test; nothing else is changed.
    struct Tabs final : CZavuTabWnd {
        using CZavuTabWnd::GetButtonStyle;
    };
    // Finds the strongest contrast in an area, for signs of thin lines whose exact pixels are not
    // known. It starts at 1, the contrast of a colour with itself, so an area without a sign stays
    // at 1.
    const auto best = [](const CDC& dc, const CRect& rect, COLORREF ground) {
        double contrast = 1;
        for (const COLORREF pixel : PixelsOf(dc, rect)) {
            contrast = std::max(contrast, Contrast(pixel, ground));
        }
        return contrast;
    };
    for (const auto scheme : {windows::ColorScheme::OnBlack, windows::ColorScheme::OnWhite}) {
        windows::SetColorScheme(scheme);
        // The first look behind the styled ones.
        Look& look = ChooseLook(kStyles);
        Canvas box;
        look.OnDrawCheckBoxEx(&box, CRect(0, 0, 13, 13), 2, FALSE, FALSE, TRUE);
        // Two pixels side by side must differ strongly, so a box filled with one even colour does
        // not pass for the third value.
        EXPECT_GE(Contrast(box.GetPixel(6, 6), box.GetPixel(7, 6)), 3) << "neither on nor off";

        Tabs tabs;
        CZavuTabButton button;
        tabs.ModifyTabStyle(CZavuTabWnd::StyleFlat);
        Canvas tab(40, 24, GlobalData().clrBarFace);
        CZavuMenuImages::Draw(&tab, CZavuMenuImages::kClose, CPoint(2, 2), tabs.GetButtonStyle(&button));
        EXPECT_GE(best(tab, kPart, GlobalData().clrBarFace), 4.5) << "close button of a tab";

        CZavuTasksPane pane;
        // AddPage answers what AddGroup needs as its page. The pane has no other group, so it is
        // found at index 0 below.
        pane.AddGroup(pane.AddPage(u"Page"), u"Special", FALSE, TRUE);
        CZavuTasksPaneGroup& group = *pane.GetGroup(0);
        // The pane has no window and is not laid out, so the caption's place is set by hand before
        // it is drawn.
        group.m_rectCaption = CRect(0, 0, 80, 24);
        Canvas caption(80, 24);
        look.OnDrawTasksGroupCaption(&caption, &group, FALSE, FALSE, TRUE);
        // Only the last part of the caption is searched, x from 58 to 77, so a well readable title
        // at the left cannot pass for the arrow.
        EXPECT_GE(best(caption, CRect(58, 2, 78, 22), GlobalData().clrHilite), 4.5) << "arrow of a special group";
    }
}

TEST_F(StyledLooks, ThePageButtonsOfANavigationPaneShowTheirState) {
    for (int style = 0; style < kLooks; ++style) {
        Look& look = ChooseLook(style);
        CZavuOutlookBarToolBar bar;
        std::set<std::vector<COLORREF>> pictures;
        // The first pair names its type, and the others are built as the same type; a list of bare
        // braces would have none to deduce.
        for (const auto& [bits, state] : {std::pair<UINT, int>{0, Look::kStateNormal},
                                          {0, Look::kStateHighlighted},
                                          {TBBS_CHECKED, Look::kStatePressed}}) {
            Canvas canvas;
            CZavuToolbarButton button;
            // Set before drawing, because the parent is what tells the look that this is a page
            // button of the pane. Without it the button would be tested as an ordinary one.
            button.pParentWnd = &bar;
            button.nStyle = bits;
            look.OnFillButtonInterior(&canvas, &button, kPart, state);
            look.OnDrawButtonBorder(&canvas, &button, kPart, state);
            pictures.insert(PixelsOf(canvas));
        }
        EXPECT_EQ(pictures.size(), 3) << style;
    }
}

/// As often as the colour changes down the column where it does so most.
int CountMarks(const Canvas& canvas, const CRect& rect) {
    // A column of ground, mark, ground, mark, ground gives 4 changes, so this is not the number of
    // marks itself. It suits comparing two grippers at different scales, since larger marks do not
    // add changes.
    int most = 0;
    for (int x = rect.left; x < rect.right; ++x) {
        int changes = 0;
        for (int y = rect.top + 1; y < rect.bottom; ++y) {
            changes += canvas.GetPixel(x, y) != canvas.GetPixel(x, y - 1);
        }
        most = std::max(most, changes);
    }
    return most;
}

TEST_F(StyledLooks, AGripperHasAsManyMarksOnAFineScreen) {
    for (int style = kStyles; style < kLooks; ++style) {
        const auto marksAt = [&](double factor, CSize size) {
            // The scale is multiplied for the length of one call and put back when the lambda
            // ends, so the calls in one comparison do not add up.
            const CZavuScopedValue scale(GlobalData().dblDPIScale, factor * GlobalData().dblDPIScale);
            // Chosen after the scale is set, so that what the look prepares for itself fits the
            // finer screen.
            Look& look = ChooseLook(style);
            const CRect rect(CPoint(), size);
            Canvas canvas(size.cx, size.cy, GlobalData().clrBarFace);
            look.OnDrawBarGripper(&canvas, rect, TRUE, nullptr);
            return CountMarks(canvas, rect);
        };
        // Guards the comparisons below, which would also hold if nothing were drawn at either
        // size.
        EXPECT_GT(marksAt(1, CSize(7, 20)), 0) << style;
        EXPECT_EQ(marksAt(2, CSize(14, 40)), marksAt(1, CSize(7, 20))) << style;
        // A bar's parts are each cut to whole pixels.
        EXPECT_EQ(marksAt(2, CSize(14, 39)), marksAt(1, CSize(7, 20))) << style;
    }
}

TEST_F(StyledLooks, TheChosenPageOfAnOutlookBarIsTold) {
    for (int style = 0; style < kLooks; ++style) {
        Look& look = ChooseLook(style);
        const auto draw = [&](BOOL isChosen) {
            Canvas canvas;
            COLORREF text = 0;
            CRect frame = kPart;
            // Ground and border go onto the same canvas, because either of them might show the
            // choice.
            look.OnFillOutlookPageButton(&canvas, kPart, FALSE, isChosen, text);
            look.OnDrawOutlookPageButtonBorder(&canvas, frame, FALSE, isChosen);
            return PixelsOf(canvas);
        };
        const std::vector<COLORREF> chosen = draw(TRUE);
        const std::vector<COLORREF> other = draw(FALSE);
        int changed = 0;
        for (std::size_t index = 0; index < chosen.size(); ++index) {
            changed += chosen[index] != other[index];
        }
        // A third of the 960 pixels is 320. A frame one pixel wide has 2 * (40 + 24) - 4 = 124, so
        // it cannot reach that, and the ground has to change.
        EXPECT_GT(changed, kPart.Width() * kPart.Height() / 3) << style << ": not by its frame alone";
    }
}

TEST_F(StyledLooks, WhatLiesAtAnEdgeShows) {
    constexpr COLORREF kGround = RGB(255, 0, 255);
    for (int style = 0; style < kLooks; ++style) {
        Look& look = ChooseLook(style);
        Canvas field(40, 40, kGround);
        look.OnDrawEditBorder(&field, kPart, FALSE, TRUE, nullptr);
        // The window of the edit covers the rest.
        EXPECT_EQ(field.CountOther(CRect(0, 0, kPart.right, 1), kGround), kPart.Width()) << style;

        Canvas page(40, 40, kGround);
        COLORREF text = 0;
        look.OnFillOutlookPageButton(&page, kPart, FALSE, FALSE, text);
        // All 960 pixels, so nothing of what was there before shows at the edges of the button.
        EXPECT_EQ(page.CountOther(kPart, kGround), kPart.Width() * kPart.Height()) << style;
    }
}

TEST_F(StyledLooks, AnyLookComesBackAsItWasAndLeavesNothingBehind) {
    std::vector<std::vector<COLORREF>> first;
    for (int look = 0; look < kLooks; ++look) {
        first.push_back(DrawEverything(ChooseLook(look)));
    }
    // Each look must differ from each other one. Otherwise the comparison below could not tell a
    // look that came back from one that failed to change.
    EXPECT_EQ(std::set(first.begin(), first.end()).size(), first.size());
    // Objects are counted with this look chosen, both here and at the end, as different looks may
    // hold different numbers of them. All looks have been drawn once by now, so what they keep for
    // good is already counted.
    DrawEverything(ChooseLook(kStyles));
    const std::size_t objects = graphics::ObjectCount();
    // In another order, so that each follows another than before.
    for (int step = 0; step < kLooks; ++step) {
        // Steps of 7 reach each look once as long as kLooks is not a multiple of 7. Looks that
        // followed each other in the first loop are now apart, so leftovers of a predecessor would
        // show.
        const int look = step * 7 % kLooks;
        EXPECT_TRUE(DrawEverything(ChooseLook(look)) == first[look]) << look;
    }
    DrawEverything(ChooseLook(kStyles));
    EXPECT_EQ(graphics::ObjectCount(), objects);
}

TEST_F(StyledLooks, EachLookKeepsItsOwnChoiceOfStyle) {
    ChooseLook(Look2007::StyleAqua);
    // A number that is no style is refused, and the style chosen before stays in force.
    EXPECT_FALSE(Look2007::SetStyle(9));
    const COLORREF aqua = GlobalData().clrBarFace;
    // The 2010 look is not the current one, so its choice is accepted and stored but must not
    // touch the shared colours.
    EXPECT_TRUE(Look2010::SetStyle(Look2010::StyleBlack));
    EXPECT_EQ(GlobalData().clrBarFace, aqua);

    // Now the stored choice takes effect. The next SetStyle changes the colours at once, because
    // the look it belongs to is current.
    Look::SetManagerClass(Look2010::GetThisClass());
    const COLORREF black = GlobalData().clrBarFace;
    EXPECT_TRUE(Look2010::SetStyle(Look2010::StyleBlue));
    EXPECT_NE(GlobalData().clrBarFace, black);
    // Reads the shared colours anew; neither look may lose its style by this.
    GlobalData().Resume();
    EXPECT_EQ(Look2007::GetStyle(), Look2007::StyleAqua);
    EXPECT_EQ(Look2010::GetStyle(), Look2010::StyleBlue);
}

// ---- documents ----

/// Changes its document before it reads it, and shows what it read.
class Probe : public Look2007 {
public:
    // An empty function would throw when it is called, so Reload sets it before anything loads. It
    // stays set after the load, so a lambda that refers to local variables must not be run by a
    // later one.
    static inline std::function<void(CString&)> spoil;

    // OnUpdateSystemColors is what makes the look load its document again, and on the way it calls
    // the LoadStyleXML below. The change is therefore in effect when this returns.
    void Reload(std::function<void(CString&)> change) {
        spoil = std::move(change);
        OnUpdateSystemColors();
    }
    const CZavuStyleItems2007& Items() const { return *this; }

private:
    BOOL LoadStyleXML(CZavuTagManager& document) override {
        // The base class fills the document first, so each load starts from the whole text and
        // earlier changes do not pile up. The answer is that of the load, whatever the change does
        // to the text.
        const BOOL isLoaded = Look2007::LoadStyleXML(document);
        CString text = document.GetBuffer();
        spoil(text);
        document.SetBuffer(text);
        return isLoaded;
    }
};

TEST_F(StyledLooks, EverySkinHasTheStatesThatItsDrawingUses) {
    Probe look;
    look.Reload([](CString&) {});
    const CZavuStyleItems2007& s = look.Items();
    // Each skin is paired with the number of pictures it must hold, since drawing picks a picture
    // by the number of the state. A new state in the drawing code needs a new number here.
    std::vector<std::pair<const CZavuControlRenderer*, int>> skins = {
        {&s.m_ctrlMainBorder, 2},        {&s.m_ctrlMDIChildBorder, 2},       {&s.m_ctrlDialogBorder, 2},
        {&s.m_ctrlMainBorderCaption, 2}, {&s.m_ctrlMainBorderAppCaption, 2}, {&s.m_ctrlToolBarBtn, 5},
        {&s.m_ctrlMenuBarBtn, 2},        {&s.m_ctrlStatusBarBack, 2},        {&s.m_ctrlStatusBarBackExt, 2},
        {&s.m_ctrlPopupBorder, 1},       {&s.m_ctrlPopupResizeBar, 1},       {&s.m_ctrlMenuItemBack, 2},
        {&s.m_ctrlMenuItemShowAll, 2},   {&s.m_ctrlMenuButtonBorder, 1},     {&s.m_ctrlMenuScrollBtn[0], 2},
        {&s.m_comboBtn.skin, 4},         {&s.m_ctrlCalculatorBtn, 5},        {&s.m_ctrlTaskScrollBtn, 2},
        {&s.m_ctrlOutlookBarBack, 1},    {&s.m_ctrlOutlookPageButton, 5},    {&s.m_ctrlRibbonBtnNormal[0], 4},
        {&s.m_ctrlRibbonBtnCheck, 12},   {&s.m_ctrlRibbonBtnRadio, 8},       {&s.m_ctrlRibbonBtnPush, 7},
        {&s.m_ctrlRibbonBtnGroup, 1},    {&s.m_ribbonComboBtn.skin, 4}};
    // Strips are only asked whether they hold pictures at all, not how many.
    std::vector<const CZavuToolBarImages*> strips = {&s.m_imgGripper,
                                                     &s.m_imgTear,
                                                     &s.m_imgStatusBarPaneBorder,
                                                     &s.m_imgStatusBarSizeBox,
                                                     &s.m_imgMenuItemCheck,
                                                     &s.m_imgMenuItemPin,
                                                     &s.m_imgMenuItemRadio,
                                                     &s.m_imgPopupResizeBarIconHV,
                                                     &s.m_imgPopupResizeBarIconHVT,
                                                     &s.m_imgPopupResizeBarIconV};
    for (const int i : {0, 1}) {
        skins.insert(skins.end(), {{&s.m_ctrlSysBtnBack[i], 2},
                                   {&s.m_ctrlSysBtnCloseBack[i], 2},
                                   {&s.m_ctrlMenuHighlighted[i], 1},
                                   {&s.m_tab3D.skin[i], 5},
                                   {&s.m_tabFlat.skin[i], 3},
                                   {&s.m_ctrlRibbonProgressBack[i], 1},
                                   {&s.m_ctrlRibbonProgressNormal[i], 1},
                                   {&s.m_ctrlRibbonProgressInfinity[i], 8},
                                   {&s.m_ctrlRibbonCategoryBtnPage[i], 3}});
        strips.insert(strips.end(), {&s.m_imgSysBtnClose[i], &s.m_imgSysBtnRestore[i], &s.m_imgSysBtnMaximize[i],
                                     &s.m_imgSysBtnMinimize[i], &s.m_imgSysBtnHelp[i]});
        for (const int j : {0, 1}) {
            skins.insert(skins.end(), {{&s.m_ctrlScrollBarBack[i][j], 2},
                                       {&s.m_ctrlScrollBarItem[i][j], 4},
                                       {&s.m_ctrlScrollBarThumbBack[i][j], 3},
                                       {&s.m_ctrlScrollBarThumbIcon[i][j], 3}});
        }
    }
    // Six shapes of thumb with four states each, the same for an ordinary slider and for that of
    // the ribbon.
    for (int i = 0; i < 6; ++i) {
        skins.insert(skins.end(), {{&s.m_ctrlSliderThumb[i], 4}, {&s.m_ctrlRibbonSliderThumb[i], 4}});
    }
    skins.insert(skins.end(), {{&s.m_ctrlRibbonCaptionQA, 2},
                               {&s.m_ctrlRibbonCategoryBack, 1},
                               {&s.m_ctrlRibbonCategoryTab, 5},
                               {&s.m_ctrlRibbonCategoryTabSep, 1},
                               {&s.m_ctrlRibbonPanelBack_T, 2},
                               {&s.m_ctrlRibbonPanelBack_B, 2},
                               {&s.m_ctrlRibbonContextSeparator, 1},
                               {&s.m_ctrlRibbonContextPanelBack_T, 2},
                               {&s.m_ctrlRibbonContextPanelBack_B, 2},
                               {&s.m_ctrlRibbonPanelQAT, 1},
                               {&s.m_ctrlRibbonMainPanel, 1},
                               {&s.m_ctrlRibbonMainPanelBorder, 1},
                               {&s.m_ctrlRibbonBtnMainPanel, 2},
                               {&s.m_ctrlRibbonBorderQAT, 1},
                               {&s.m_ctrlRibbonBorderFloaty, 1},
                               {&s.m_ctrlRibbonBorderPanel, 1},
                               {&s.m_ctrlRibbonKeyTip, 1},
                               {&s.m_ctrlRibbonBtnMain, 3},
                               {&s.m_ctrlRibbonBtnGroup_S, 5},
                               {&s.m_ctrlRibbonBtnGroup_F, 5},
                               {&s.m_ctrlRibbonBtnGroup_M, 5},
                               {&s.m_ctrlRibbonBtnGroup_L, 5},
                               {&s.m_ctrlRibbonBtnNormal[1], 4},
                               {&s.m_ctrlRibbonBtnLaunch, 4},
                               {&s.m_ctrlRibbonBtnDefault, 4},
                               {&s.m_ctrlRibbonBtnDefaultIcon, 1},
                               {&s.m_ctrlRibbonBtnDefaultQAT, 3},
                               {&s.m_ctrlRibbonBtnStatusPane, 2},
                               {&s.m_ctrlRibbonSliderBtnPlus, 4},
                               {&s.m_ctrlRibbonSliderBtnMinus, 4}});
    for (const auto* const pair :
         {&s.m_ctrlRibbonBtnGroupMenu_F, &s.m_ctrlRibbonBtnGroupMenu_M, &s.m_ctrlRibbonBtnGroupMenu_L}) {
        // The two halves of a split button have different counts, seven and six, so they cannot
        // share one entry.
        skins.insert(skins.end(), {{&(*pair)[0], 7}, {&(*pair)[1], 6}});
    }
    for (const auto* const pair : {&s.m_ctrlRibbonBtnMenu_H, &s.m_ctrlRibbonBtnMenu_V}) {
        skins.insert(skins.end(), {{&(*pair)[0], 6}, {&(*pair)[1], 6}});
    }
    for (const CZavuControlRenderer& button : s.m_ctrlRibbonBtnPalette) {
        skins.emplace_back(&button, 4);
    }
    // Goes over the array itself, so a context added to the styles is checked without a change
    // here.
    for (const CZavuStyleItems2007::ContextCategoryStyle& context : s.m_ctxtCategory) {
        skins.insert(
            skins.end(),
            {{&context.ctrlCaption, 1}, {&context.ctrlBack, 1}, {&context.ctrlTab, 5}, {&context.ctrlBtnDefault, 4}});
    }
    strips.insert(strips.end(),
                  {&s.m_imgRibbonPanelSeparator, &s.m_imgRibbonBtnLaunchIcon, &s.m_imgRibbonBtnDefaultImage});
    for (std::size_t i = 0; i < skins.size(); ++i) {
        // A failure names only the position in the list. The first 26 entries are those at the
        // top, so 26 is the first m_ctrlSysBtnBack; each turn of the first loop adds 9 + 2 * 4 =
        // 17.
        EXPECT_EQ(skins[i].first->GetImageCount(), skins[i].second) << i;
    }
    for (std::size_t i = 0; i < strips.size(); ++i) {
        EXPECT_TRUE(strips[i]->IsValid()) << i;
    }
}

TEST_F(StyledLooks, TheSkinsOfThe2010LookHaveThemToo) {
    // Opens one member of the look for the test; the others are reached through the base class
    // that holds the style items.
    struct Probe2010 : Look2010 {
        using Look2010::m_ctrlRibbonCategoryTab;
        const CZavuStyleItems2010& Items() const { return *this; }
    } look;
    look.OnUpdateSystemColors();
    const CZavuStyleItems2010& s = look.Items();
    // The tab has three pictures here, while the 2007 look has five under the same name. The
    // member must therefore be taken from the look itself.
    std::vector<std::pair<const CZavuControlRenderer*, int>> skins = {
        {&look.m_ctrlRibbonCategoryTab, 3}, {&s.m_ctrlRibbonPanelBack, 2},   {&s.m_ctrlRibbonBtnGroupSeparator, 1},
        {&s.m_ctrlRibbonBsPanelBack, 1},    {&s.m_ctrlRibbonBsBtnNormal, 3}, {&s.m_ctrlRibbonBsBtnView, 3},
        {&s.m_ctrlRibbonBsBtnPush, 7}};
    for (const CZavuStyleItems2010::ContextCategoryStyle& context : s.m_ctxtCategory2010) {
        skins.insert(skins.end(),
                     {{&context.ctrlSeparator, 1}, {&context.ctrlPanelBack, 2}, {&context.ctrlTabGlow, 1}});
    }
    for (std::size_t i = 0; i < skins.size(); ++i) {
        EXPECT_EQ(skins[i].first->GetImageCount(), skins[i].second) << i;
    }
    EXPECT_EQ(s.m_imgRibbonBtnMinimize.GetCount(), 2);
    for (const CZavuToolBarImages* const strip : {&s.m_imgRibbonBsBtnViewIcon, &s.m_imgRibbonBsBtnListIcon,
                                                  &s.m_imgRibbonBsSeparatorHorz, &s.m_imgRibbonBsSeparatorVert}) {
        EXPECT_TRUE(strip->IsValid());
    }
}

TEST_F(StyledLooks, WithoutADocumentItIsThe2003LookAndWithoutPicturesNothingVanishes) {
    // A tool button under the mouse and a check box on one canvas, so one comparison covers both
    // ways of drawing.
    const auto drawn = [](Look& look) {
        Canvas canvas;
        DrawToolButton(look, &canvas, 0, Look::kStateHighlighted);
        look.OnDrawCheckBoxEx(&canvas, CRect(2, 2, 17, 17), 1, FALSE, FALSE, TRUE);
        return PixelsOf(canvas);
    };
    // The last look is the 2003 one. Its picture and the bar's colour are taken before the Probe
    // exists, because the Probe changes the shared colours.
    const std::vector<COLORREF> of2003 = drawn(ChooseLook(kLooks - 1));
    const COLORREF face = GlobalData().clrBarFace;
    Probe look;
    // Two ways to make a document unusable: without its closing tag it is no longer whole, and
    // with the other number it is meant for another look.
    for (const auto& [from, to] : {std::pair{u"</STYLE>", u""}, std::pair{u">2007<", u">2010<"}}) {
        // A good load comes before each bad one, so the fallback has to undo real styles. The
        // ASSERT proves that the colour was indeed different in between.
        look.Reload([](CString&) {});
        ASSERT_NE(GlobalData().clrBarFace, face);
        look.Reload([&](CString& text) { text.Replace(from, to); });
        EXPECT_FALSE(look.CanDrawStyleImages());
        EXPECT_EQ(GlobalData().clrBarFace, face);
        EXPECT_TRUE(drawn(look) == of2003);
    }

    // The names of the pictures no longer match anything, while the rest of the document stays
    // valid. The look still counts as styled, but gives up scroll bars and captions, which it
    // could only draw with pictures.
    look.Reload([](CString& text) { text.Replace(u"BLUE_2007_", u"NONE_"); });
    ASSERT_TRUE(look.CanDrawStyleImages());
    EXPECT_FALSE(look.IsOwnerDrawScrollBar());
    EXPECT_FALSE(look.IsOwnerDrawFrameCaption());
    Canvas box;
    look.OnDrawCheckBoxEx(&box, CRect(0, 0, 15, 15), 1, FALSE, FALSE, TRUE);
    // The check box has to be drawn by other means; more than 20 changed pixels show that it is
    // not just left out.
    EXPECT_GT(box.CountOther(kPart), 20);
}

TEST_F(StyledLooks, ColorsThatADocumentLeavesOutFollowThoseItHas) {
    Probe look;
    look.Reload([](CString& text) {
        for (const auto& [section, tag] : {std::pair{u"<GRID>", u"COLORS>"}, std::pair{u"<KEYTIP>", u"TextNormal>"}}) {
            const int first = text.Find(CString(u"<") + tag, text.Find(section));
            // Deletes from the opening tag up to the closing one, which stays. From
            // <GRID><COLORS>abc</COLORS></GRID> this leaves <GRID></COLORS></GRID>, so the section
            // is still there but its colours are not.
            text.Delete(first, text.Find(CString(u"</") + tag, first) - first);
        }
    });
    const CZavuStyleItems2007& items = look.Items();
    ZAVU_GRID_COLOR_DATA grid;
    ASSERT_TRUE(look.GetGridColors(nullptr, grid));
    // The grid now takes its colours from tool bar buttons and the ribbon's combo button, so it
    // still fits the rest of the style.
    EXPECT_EQ(grid.evenRows.clrText, items.m_textToolBarBtn.normal);
    EXPECT_EQ(grid.oddRows.clrFill, grid.clrHorizontalLine);
    EXPECT_EQ(grid.selection.clrFill, items.m_ribbonComboBtn.highlighted.finish);
    EXPECT_EQ(grid.selectedHeader.clrBorder, items.m_ribbonComboBtn.highlighted.border);
    EXPECT_EQ(items.m_clrRibbonKeyTipText, items.m_paramsToolTip.textColor);
}

/// The states of a ribbon's split button that a user can tell apart.
std::size_t CountSplitStates(Look& look, CZavuBaseRibbonElement::GroupLocation location) {
    // Single bits, so that a state can combine the half under the mouse with pressed or checked.
    enum { kCommand = 1, kMenu = 2, kPressed = 4, kOpen = 8, kChecked = 16, kFocused = 32 };
    std::set<std::vector<COLORREF>> pictures;
    // Nine states. The int{...} is needed where a constant stands alone: it would have the type of
    // the enumeration, while the combined ones are int, and a list needs one type.
    for (const int state : {0, 1, 2, kCommand | kPressed, int{kOpen}, int{kChecked}, kChecked | kCommand,
                            kChecked | kMenu, int{kFocused}}) {
        CZavuRibbonButton button(1, u"Split");
        button.rect = kPart;
        button.rectCommand = CRect(0, 0, 26, 24);
        button.rectMenu = CRect(26, 0, 40, 24);
        button.nGroupLocation = location;
        // Follows from the location, so the two never contradict each other.
        button.bGroupLook = location != CZavuBaseRibbonElement::NotInGroup;
        button.bCommandAreaHot = (state & kCommand) != 0;
        button.bMenuAreaHot = (state & kMenu) != 0;
        // The whole button is highlighted as soon as either half is hot, also when it is checked
        // at the same time.
        button.bHighlighted = button.bCommandAreaHot || button.bMenuAreaHot;
        button.bPressed = (state & kPressed) != 0;
        button.bDroppedDown = (state & kOpen) != 0;
        button.bChecked = (state & kChecked) != 0;
        button.bFocused = (state & kFocused) != 0;
        Canvas canvas;
        look.OnFillRibbonButton(&canvas, &button);
        pictures.insert(PixelsOf(canvas));
    }
    return pictures.size();
}

TEST_F(StyledLooks, EachHalfOfASplitButtonShowsItsState) {
    using Element = CZavuBaseRibbonElement;
    constexpr Element::GroupLocation kLocations[] = {Element::NotInGroup, Element::AloneInGroup, Element::FirstInGroup,
                                                     Element::InsideGroup, Element::LastInGroup};
    for (int style = 0; style < kStyles; ++style) {
        Look& look = ChooseLook(style);
        for (const Element::GroupLocation location : kLocations) {
            EXPECT_EQ(CountSplitStates(look, location), 9U) << "in style " << style << " at " << location;
        }
    }
    // Styles of the first kind light both halves together, and an open button as a checked one.
    Probe look;
    // Puts a type in front of each <NUMBER>, which turns the styles of the document into the first
    // kind.
    look.Reload([](CString& text) { text.Replace(u"<NUMBER>", u"<TYPE>1</TYPE><NUMBER>"); });
    for (const Element::GroupLocation location : kLocations) {
        // Nine states lose three: hot command and hot menu look alike, so do their checked forms,
        // and open looks like checked. That leaves 6. Outside a group one more pair falls
        // together, which leaves 5.
        EXPECT_EQ(CountSplitStates(look, location), location == Element::NotInGroup ? 5U : 6U) << location;
    }
}

TEST_F(StyledLooks, SpoiltDocumentsDoNoHarm) {
    const char* const wanted = std::getenv("FUZZ_ROUNDS");
    // The variable allows a longer run. atoi answers 0 for a text that is no number, and then no
    // round takes place.
    const int rounds = wanted ? std::atoi(wanted) : 12;
    constexpr LPCTSTR kPoison[] = {u"-", u"0", u"2147483647", u"-2147483647", u",", u"<", u"99999", u"</SIZE>"};
    // The fixed seed makes each run apply the same changes, so a failure can be repeated.
    std::mt19937 random(7);
    Probe look;
    for (int round = 0; round < rounds; ++round) {
        look.Reload([&](CString& text) {
            for (int change = 0; change < 60; ++change) {
                // Most changes go to the start of a value.
                const int place = static_cast<int>(random() % text.GetLength());
                const int value = text.Find(change % 2 ? u"SIZE>" : u"CORNERS>", place);
                // Every tenth change, and any for which no tag follows, goes to the random place
                // itself. The others go right behind the tag's closing bracket, where a number is
                // read.
                const int at = change % 10 == 0 || value < 0 ? place : text.Find(u'>', value) + 1;
                text.Delete(at, static_cast<int>(random() % 3));
                text.Insert(at, kPoison[random() % std::size(kPoison)]);
            }
        });
        // No picture is expected of a spoilt document; loading and drawing only have to come to an
        // end.
        DrawEverything(look);
    }
    // After all the rounds a good document must work in full again, so no damage may stay behind
    // in the look.
    look.Reload([](CString&) {});
    EXPECT_TRUE(look.IsOwnerDrawScrollBar());
}

TEST(Shapes, ClipTheSameWhenMirrored) {
    for (const DWORD layout : {DWORD{0}, DWORD{LAYOUT_RTL}}) {
        Canvas canvas;
        // With LAYOUT_RTL the canvas mirrors its x axis. Drawing and reading both go through it,
        // so the same logical pixels are expected in both turns.
        canvas.SetLayout(layout);
        // The shape spans x from 0 to 10 and must appear from 5 to 15, which shows whether the
        // clipping follows the moved origin as the filling does.
        canvas.SetViewportOrg(5, 0);
        const CPoint shape[] = {{0, 0}, {10, 0}, {10, 24}, {0, 24}};
        ClipToPolygon(&canvas, shape);
        canvas.FillSolidRect(&kPart, RGB(0, 0, 0));
        // Clipping and origin are taken back before pixels are read, as GetPixel gives no colour
        // outside the clip and would count from the moved origin.
        canvas.SelectClipRgn(nullptr);
        canvas.SetViewportOrg(0, 0);
        for (int x = 0; x < kPart.right; ++x) {
            EXPECT_EQ(canvas.GetPixel(x, 12) == RGB(0, 0, 0), x >= 5 && x < 15) << x;
        }
    }
}

TEST_F(StyledLooks, TheCacheDrawsAsTheSkinDoesAndStaysSmall) {
    Probe look;
    look.Reload([](CString&) {});
    const CZavuControlRenderer& skin = look.Items().m_ctrlRibbonBtnPush;
    CZavuBitmapCache cache;
    // A skin without pictures is refused with -1 and takes no place, so the cache is still empty
    // in the next line.
    EXPECT_EQ(cache.CacheY(24, CZavuControlRenderer()), -1);
    EXPECT_EQ(cache.Get(0), nullptr);
    ASSERT_EQ(cache.CacheY(24, skin), 0);
    // The height is there already, so no second entry is made; -1 therefore does not always mean
    // that the size cannot be drawn.
    EXPECT_EQ(cache.CacheY(24, skin), -1);

    Canvas direct;
    Canvas cached;
    skin.Draw(&direct, kPart, 1);
    // Has to match the direct drawing pixel for pixel, with the same place and the same picture
    // number, 1.
    cache.Get(0)->DrawY(&cached, kPart, 3, 3, 1);
    EXPECT_TRUE(PixelsOf(direct) == PixelsOf(cached));

    for (int height = 1; height < 40; ++height) {
        cache.CacheY(height, skin);
    }
    // Many heights have been asked for, but the index kMostSizes has no entry, so the cache
    // stopped growing at its limit.
    EXPECT_EQ(cache.Get(CZavuBitmapCache::kMostSizes), nullptr);
}

// ---- colours from the system ----

TEST_F(StyledLooks, The2003LookTakesItsColorsFromAStandardScheme) {
    // Static, so that a lambda without captures can read it.
    static LPCTSTR scheme;
    // The handle is any value that is not null. The functions set here ignore it, so it is not
    // used as a real theme.
    Look::functions.OpenThemeData = [](HWND, LPCWSTR) { return reinterpret_cast<HTHEME>(1); };
    Look::functions.CloseThemeData = [](HTHEME) { return S_OK; };
    Look::functions.GetThemeSysColor = [](HTHEME, int index) {
        // Only the menu highlight is replaced by a fixed colour; the rest comes from the system.
        return index == COLOR_MENUHILIGHT ? RGB(60, 110, 200) : ::GetSysColor(index);
    };
    Look::functions.GetCurrentThemeName = [](LPWSTR file, int, LPWSTR color, int, LPWSTR, int) {
        std::u16string_view(u"luna").copy(file, 4);
        std::u16string_view(scheme).copy(color, 20);
        return S_OK;
    };
    std::set<COLORREF> faces;
    // The order matters: normalcolor goes last because its colours are checked after the loop.
    for (const LPCTSTR name : {u"homestead", u"metallic", u"other", u"normalcolor"}) {
        // Set before the look is chosen, since choosing it is what asks for the name of the
        // scheme.
        scheme = name;
        auto& look = static_cast<CZavuVisualManager2003&>(ChooseLook(kLooks - 1));
        faces.insert(GlobalData().clrBarFace);
        // Only the scheme with the unknown name, the one that begins with o, is without a colour
        // for the highlight's gradient.
        EXPECT_EQ(look.GetHighlightGradientColor() == CLR_NONE, name[0] == u'o');
        if (name[0] == u'm') {
            EXPECT_EQ(GlobalData().clrBarShadow, Scaled(GlobalData().clrBarFace, 70));
        }
    }
    EXPECT_EQ(faces.size(), 4U);
    EXPECT_EQ(GlobalData().clrBarDkShadow, RGB(7, 57, 142));
    ChooseLook(kStyles);
    // The next look must take the plain system colour again, so nothing of the scheme stays in the
    // shared colours.
    EXPECT_EQ(GlobalData().clrBarFace, ::GetSysColor(COLOR_BTNFACE));
}

}  // namespace
