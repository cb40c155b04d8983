#include <gtest/gtest.h>

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "tests/uilib/foundation/Canvas.h"
#include "uilib/docking/bars/ReBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/xp/VisualManagerXP.h"

namespace {

struct DrawnPart {
    std::u16string theme;
    int part;
    int state;
    CRect rect;
};
std::vector<DrawnPart> drawn;
std::vector<std::u16string> openThemes;
std::u16string themeFile;
std::u16string themeColor;
COLORREF colorHint = RGB(0, 0, 200);

/// A system with a theme. Handles are places in the list of opened themes, counted from 1.
ThemeFunctions FakeTheme() {
    ThemeFunctions fake;
    fake.OpenThemeData = [](HWND, LPCWSTR kind) {
        openThemes.push_back(kind);
        return reinterpret_cast<HTHEME>(openThemes.size());
    };
    fake.CloseThemeData = [](HTHEME theme) {
        openThemes[reinterpret_cast<std::size_t>(theme) - 1].clear();
        return S_OK;
    };
    fake.DrawThemeBackground = [](HTHEME theme, HDC, int part, int state, const RECT* rect, const RECT*) {
        drawn.push_back({openThemes[reinterpret_cast<std::size_t>(theme) - 1], part, state, CRect(*rect)});
        return S_OK;
    };
    fake.GetThemeColor = [](HTHEME, int, int, int, COLORREF* color) {
        *color = colorHint;
        return S_OK;
    };
    fake.GetCurrentThemeName = [](LPWSTR file, int, LPWSTR color, int, LPWSTR, int) {
        file[themeFile.copy(file, 200)] = 0;
        color[themeColor.copy(color, 200)] = 0;
        return S_OK;
    };
    return fake;
}

class Button final : public CZavuButtonState {
public:
    CWnd* GetControlWnd() override { return nullptr; }
    BOOL IsHighlighted() const override { return TRUE; }
    BOOL IsPushed() const override { return TRUE; }
    void OnDrawParentBackground(CDC*, CRect) override {}
};

TEST(NoThemeTest, EverythingIsLeftToTheCaller) {
    CZavuVisualManager look(TRUE);
    Canvas canvas;
    Button button;
    const CRect rect(5, 5, 30, 20);
    EXPECT_FALSE(look.DrawPushButtonThemed(&canvas, rect, &button, 0));
    EXPECT_FALSE(look.DrawComboDropButtonThemed(&canvas, rect, FALSE, TRUE, TRUE));
    EXPECT_FALSE(look.DrawComboBorderThemed(&canvas, rect, FALSE, TRUE, TRUE));
    EXPECT_FALSE(look.DrawCheckBoxThemed(&canvas, rect, FALSE, 1, TRUE, FALSE));
    EXPECT_FALSE(look.DrawRadioButtonThemed(&canvas, rect, FALSE, TRUE, TRUE, FALSE));
    EXPECT_FALSE(look.DrawProgressBarThemed(&canvas, nullptr, rect, 10, 5, 0, 0, 0, TRUE));
    EXPECT_FALSE(look.DrawCaptionButtonThemed(&canvas, rect, FALSE, FALSE, FALSE, TRUE));
    EXPECT_EQ(look.GetStandardWinXPTheme(), WinXpTheme_None);
    EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), 0);
    look.DrawRebarBackgroundThemed(&canvas, nullptr, rect);
    EXPECT_EQ(canvas.GetPixel(5, 5), GlobalData().clrBarFace);
}

class ThemeTest : public testing::Test {
protected:
    ThemeTest() {
        openThemes.clear();
        CZavuWinXPThemeManager::functions = FakeTheme();
        look = std::make_unique<CZavuVisualManager>(TRUE);
        drawn.clear();
    }
    ~ThemeTest() override {
        look.reset();
        for (const std::u16string& theme : openThemes) {
            EXPECT_TRUE(theme.empty());
        }
        CZavuWinXPThemeManager::functions = {};
    }
    /// "kind part state" of the only thing drawn since the last call.
    std::string Drawn() {
        EXPECT_EQ(drawn.size(), 1u);
        const DrawnPart one = drawn.empty() ? DrawnPart{} : drawn.back();
        drawn.clear();
        return std::string(one.theme.begin(), one.theme.end()) + " " + std::to_string(one.part) + " " +
               std::to_string(one.state);
    }
    std::unique_ptr<CZavuVisualManager> look;
    Canvas canvas;
    const CRect rect{0, 0, 20, 20};
};

TEST_F(ThemeTest, StatesOfMarksAndButtons) {
    const struct {
        BOOL highlighted;
        int check;
        BOOL enabled;
        BOOL pressed;
        const char* box;
        const char* radio;
    } cases[] = {
        {FALSE, 0, TRUE, FALSE, "BUTTON 3 1", "BUTTON 2 1"}, {TRUE, 1, TRUE, FALSE, "BUTTON 3 6", "BUTTON 2 6"},
        {TRUE, 1, TRUE, TRUE, "BUTTON 3 7", "BUTTON 2 7"},   {TRUE, 1, FALSE, TRUE, "BUTTON 3 8", "BUTTON 2 8"},
        {FALSE, 5, TRUE, FALSE, "BUTTON 3 9", "BUTTON 2 5"}, {FALSE, -1, TRUE, FALSE, "BUTTON 3 1", "BUTTON 2 5"},
    };
    for (const auto& one : cases) {
        EXPECT_TRUE(look->DrawCheckBoxThemed(&canvas, rect, one.highlighted, one.check, one.enabled, one.pressed));
        EXPECT_EQ(Drawn(), one.box);
        EXPECT_TRUE(look->DrawRadioButtonThemed(&canvas, rect, one.highlighted, one.check, one.enabled, one.pressed));
        EXPECT_EQ(Drawn(), one.radio);
    }
    // A button that was never made is a normal one.
    Button button;
    EXPECT_TRUE(look->DrawPushButtonThemed(&canvas, rect, &button, 0));
    EXPECT_EQ(Drawn(), "BUTTON 1 1");
    EXPECT_TRUE(look->DrawComboDropButtonThemed(&canvas, rect, FALSE, TRUE, TRUE));
    EXPECT_EQ(Drawn(), "COMBOBOX 1 3");
    EXPECT_TRUE(look->DrawComboBorderThemed(&canvas, rect, TRUE, FALSE, FALSE));
    EXPECT_TRUE(drawn.empty());
}

TEST_F(ThemeTest, BarsShareThePictureBehindThemUnlessTheyFloat) {
    CWnd frame;
    ASSERT_TRUE(frame.CreateEx(0, nullptr, u"frame", WS_POPUP, CRect(100, 100, 400, 300), nullptr, 0));
    CWnd docked;
    ASSERT_TRUE(docked.CreateEx(0, nullptr, nullptr, WS_CHILD, CRect(30, 20, 130, 50), &frame, 1));
    CWnd floating;
    ASSERT_TRUE(floating.CreateEx(0, nullptr, nullptr, WS_POPUP, CRect(150, 140, 250, 170), &frame, 0));
    const CRect bar(0, 0, 100, 30);
    look->DrawRebarBackgroundThemed(&canvas, &docked, bar);
    look->DrawRebarBackgroundThemed(&canvas, &floating, bar);
    ASSERT_EQ(drawn.size(), 2u);
    EXPECT_EQ(drawn[0].rect, CRect(-30, -20, 270, 180));
    EXPECT_EQ(drawn[1].rect, CRect(0, 0, 250, 160));

    // Every look asks for it.
    drawn.clear();
    CZavuReBar rebar;
    ASSERT_TRUE(static_cast<CWnd&>(rebar).CreateEx(0, nullptr, nullptr, WS_CHILD, bar, &frame, 2));
    look->OnFillBarBackground(&canvas, &rebar, bar, bar, FALSE);
    CZavuVisualManagerXP(TRUE).OnFillBarBackground(&canvas, &rebar, bar, bar, FALSE);
    EXPECT_EQ(drawn.size(), 2u);
}

TEST_F(ThemeTest, CaptionButtonsShowTheirStates) {
    constexpr int kSide = 10;
    constexpr int kFrames = 8;
    static Canvas* pictures = nullptr;
    Canvas strip(kSide, kSide * kFrames);
    for (int frame = 0; frame < kFrames; ++frame) {
        const CRect place(0, frame * kSide, kSide, (frame + 1) * kSide);
        strip.FillSolidRect(&place, RGB(20 * frame, 0, 0));
    }
    pictures = &strip;
    CZavuWinXPThemeManager::functions.GetThemeBitmap = [](HTHEME, int, int, int, ULONG, HBITMAP* bitmap) {
        *bitmap = pictures->Finish();
        return S_OK;
    };
    const struct {
        BOOL disabled;
        BOOL pressed;
        BOOL highlighted;
        BOOL active;
        int frame;
        int alpha;
    } cases[] = {{FALSE, FALSE, FALSE, TRUE, 0, 198}, {FALSE, FALSE, TRUE, TRUE, 1, 198},
                 {FALSE, TRUE, TRUE, TRUE, 2, 198},   {FALSE, TRUE, FALSE, TRUE, 0, 198},
                 {TRUE, FALSE, TRUE, TRUE, 3, 198},   {TRUE, TRUE, TRUE, FALSE, 7, 120}};
    for (const auto& one : cases) {
        Canvas button(20, 20, RGB(0, 0, 0));
        ASSERT_TRUE(
            look->DrawCaptionButtonThemed(&button, rect, one.disabled, one.pressed, one.highlighted, one.active));
        EXPECT_NEAR(GetRValue(button.GetPixel(10, 10)), 20 * one.frame * one.alpha / 255, 1) << one.frame;
    }
}

TEST_F(ThemeTest, ProgressStaysInItsBar) {
    constexpr int kMost = std::numeric_limits<int>::max();
    const struct {
        int total;
        int current;
        int right;  ///< of the bar's filled part, or 0
    } cases[] = {{200, 50, 25}, {kMost, kMost - 1, 99}, {10, 25, 100}, {10, -5, 0}, {0, 5, 0}};
    for (const auto& one : cases) {
        drawn.clear();
        EXPECT_TRUE(
            look->DrawProgressBarThemed(&canvas, nullptr, CRect(0, 0, 100, 10), one.total, one.current, 0, 0, 0, TRUE));
        ASSERT_EQ(drawn.size(), one.right ? 2u : 1u) << one.current;
        EXPECT_EQ(drawn.back().rect.right, one.right ? one.right : 100) << one.current;
    }
}

TEST_F(ThemeTest, KnowsTheStandardThemes) {
    const struct {
        const char16_t* file;
        const char16_t* color;
        COLORREF hint;
        WinXpTheme theme;
    } cases[] = {
        {u"C:\\Themes\\Luna.msstyles", u"NormalColor", 5, WinXpTheme_Blue},
        {u"/themes/AERO.msstyles", u"HomeStead", 5, WinXpTheme_Olive},
        {u"luna", u"metallic", 5, WinXpTheme_Silver},
        {u"C:\\Themes\\ROYALE\\Luna.msstyles", u"metallic", 5, WinXpTheme_NonStandard},
        {u"C:\\Themes\\Luna.msstyles", u"pink", 5, WinXpTheme_NonStandard},
        {u"C:\\Themes\\Luna.msstyles", u"NormalColor", 1, WinXpTheme_NonStandard},
        {u"C:\\Luna\\Other.msstyles", u"NormalColor", 5, WinXpTheme_NonStandard},
    };
    for (const auto& one : cases) {
        themeFile = one.file;
        themeColor = one.color;
        colorHint = one.hint;
        EXPECT_EQ(look->GetStandardWinXPTheme(), one.theme) << "case " << &one - cases;
    }
}

}  // namespace
