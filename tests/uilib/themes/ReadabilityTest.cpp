#include <gtest/gtest.h>

#include <functional>
#include <limits>

#include "platform/windows/display/ColorScheme.h"
#include "tests/uilib/foundation/Canvas.h"
#include "tests/uilib/themes/AllLooks.h"
#include "tests/uilib/themes/Contrast.h"
#include "uilib/docking/autohide/AutoHideButton.h"
#include "uilib/docking/bars/CaptionBar.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/ToolbarButton.h"

// Whatever the look, the colours and the state: texts can be read, and what is chosen can be told.

namespace {

using Look = CZavuVisualManager;
using windows::ColorScheme;

constexpr double kReadable = 4.45;  ///< 4.5, less what the mixing of colours rounds off
/// Disabled text is pale by intention, but nobody should have to guess at it.
constexpr double kLegible = 1.8;

/// By its brightness, or by a colour of its own.
bool AreTold(COLORREF one, COLORREF other) {
    constexpr int kOwnColor = 64;
    const auto differs = [&](auto channel) { return std::abs(channel(one) - channel(other)) >= kOwnColor; };
    return Contrast(one, other) >= 1.15 || differs([](COLORREF color) { return static_cast<int>(GetRValue(color)); }) ||
           differs([](COLORREF color) { return static_cast<int>(GetBValue(color)); });
}

const CRect kPart(0, 0, 40, 24);

class Readability : public testing::Test {
protected:
    void TearDown() override {
        windows::SetColorScheme(ColorScheme::Usual);
        Look::SetManagerClass(nullptr);
        CZavuVisualManager2010::FreeStyleResources();
    }

    static void InEveryLook(const std::function<void(Look&, const std::string&)>& test) {
        for (const auto scheme : {ColorScheme::Usual, ColorScheme::OnBlack, ColorScheme::OnWhite, ColorScheme::Few}) {
            windows::SetColorScheme(scheme);
            for (int number = 0; number < kLooks; ++number) {
                test(Choose(number),
                     " in look " + std::to_string(number) + ", colours " + std::to_string(static_cast<int>(scheme)));
            }
        }
    }
};

struct Sample {
    std::string name;
    double least;
    /// Paints the ground and answers the colour of the text on it. CLR_NONE: the system draws both.
    std::function<COLORREF(Look&, CDC*)> draw;
};

void AddButtonsOfBars(std::vector<Sample>& samples) {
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
        samples.push_back({std::string("tool button, ") + name, (style & TBBS_DISABLED) ? kLegible : kReadable,
                           [style, state](Look& look, CDC* dc) {
                               CZavuToolBar bar;
                               CZavuToolbarButton button;
                               button.nStyle = style;
                               look.OnFillBarBackground(dc, &bar, kPart, kPart, FALSE);
                               look.OnFillButtonInterior(dc, &button, kPart, state);
                               return look.GetToolbarButtonTextColor(&button, state);
                           }});
    }
}

void AddRowsOfLists(std::vector<Sample>& samples) {
    for (const BOOL isSelected : {FALSE, TRUE}) {
        for (const BOOL isHot : {FALSE, TRUE}) {
            const std::string state = std::string(isSelected ? ", chosen" : "") + (isHot ? ", hot or focused" : "");
            samples.push_back({"row of a list box" + state, kReadable, [=](Look& look, CDC* dc) {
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
                                   FillSolid(dc, kPart, ColorOr(fill, GlobalData().clrWindow));
                                   return fill == CLR_NONE ? CLR_NONE : text;
                               }});
            samples.push_back({"item of a combo box" + state, kReadable, [=](Look& look, CDC* dc) {
                                   return look.OnFillComboBoxItem(dc, nullptr, 0, kPart, isHot, isSelected);
                               }});
            samples.push_back({"header" + state, kReadable, [=](Look& look, CDC* dc) {
                                   CRect rect = kPart;
                                   FillSolid(dc, kPart, GlobalData().clrBtnFace);
                                   look.OnDrawHeaderCtrlBorder(nullptr, dc, rect, isSelected, isHot);
                                   return ColorOr(look.GetHeaderCtrlTextColor(nullptr, isSelected, isHot),
                                                  GlobalData().clrBtnText);
                               }});
        }
    }
}

void AddTextsOfDialogs(std::vector<Sample>& samples) {
    const auto onDialog = [&](const char* name, double least, const std::function<COLORREF(Look&)>& colorOf) {
        samples.push_back({name, least, [colorOf](Look& look, CDC* dc) {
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
    samples.push_back({"prompt", 3, [](Look& look, CDC* dc) {
                           FillSolid(dc, kPart, GlobalData().clrWindow);
                           return look.GetPromptTextColor();
                       }});
    samples.push_back({"tip", kReadable, [](Look& look, CDC* dc) {
                           COLORREF text = ::GetSysColor(COLOR_INFOTEXT);
                           COLORREF border = 0;
                           FillSolid(dc, kPart, ::GetSysColor(COLOR_INFOBK));
                           look.OnFillToolTip(dc, nullptr, kPart, text, border);
                           return text;
                       }});
}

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
    for (const BOOL isActive : {FALSE, TRUE}) {
        samples.push_back({isActive ? "active pane" : "inactive pane", kReadable, [=](Look& look, CDC* dc) {
                               return look.OnFillBarCaption(dc, nullptr, isActive, kPart, CRect());
                           }});
    }
}

/// The worst, over the height that a text takes.
double ContrastOn(const Canvas& canvas, COLORREF text) {
    double least = std::numeric_limits<double>::max();
    for (const COLORREF ground : canvas.Pixels(CRect(20, 6, 21, 18))) {
        least = std::min(least, Contrast(text, ground));
    }
    return least;
}

TEST_F(Readability, TextsCanBeReadInEveryStateLookAndColorMode) {
    std::vector<Sample> samples;
    AddButtonsOfBars(samples);
    AddRowsOfLists(samples);
    AddTextsOfDialogs(samples);
    AddPartsOfFrames(samples);
    InEveryLook([&](Look& look, const std::string& where) {
        for (const Sample& sample : samples) {
            Canvas canvas;
            if (const COLORREF text = sample.draw(look, &canvas); text != CLR_NONE) {
                EXPECT_GE(ContrastOn(canvas, text), sample.least) << sample.name << where;
            }
        }
    });
}

TEST_F(Readability, AChosenRowIsToldFromTheOthers) {
    InEveryLook([](Look& look, const std::string& where) {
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
            EXPECT_TRUE(chosen == CLR_NONE || AreTold(chosen, plain)) << isFocused << where;
        }
    });
}

}  // namespace
