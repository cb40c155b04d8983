#include <ranges>

#include "platform/app/controls/ToolTipCtrl.h"
#include "tests/hands/Keyboard.h"
#include "tests/uilib/docking/Workbench.h"
#include "uilib/docking/bars/CaptionBar.h"
#include "uilib/docking/res/resource.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"

using namespace workbench;

namespace {

/// What the tooltip says that is on the screen; nothing without one.
CString ShownTip() {
    for (HWND window = ::GetWindow(::GetDesktopWindow(), GW_CHILD); window; window = ::GetWindow(window, GW_HWNDNEXT)) {
        const auto* const tip = dynamic_cast<CToolTipCtrl*>(CWnd::FromHandlePermanent(window));
        if (tip && tip->IsWindowVisible()) {
            TCHAR text[80] = {};
            TOOLINFO tool{};
            tool.cbSize = sizeof tool;
            tip->SendMessage(TTM_GETCURRENTTOOL, 0, reinterpret_cast<LPARAM>(&tool));
            tool.lpszText = text;
            tip->SendMessage(TTM_GETTEXT, std::size(text), reinterpret_cast<LPARAM>(&tool));
            return text;
        }
    }
    return {};
}

class Captions : public Docking {
protected:
    template <class Window>
    CPoint ButtonOf(const Window& window, const CZavuCaptionButton* button) {
        return button ? ScreenRectOf(&window).TopLeft() + button->GetRect().CenterPoint()
                      : throw std::runtime_error("there is no such button");
    }
    CString TipAt(CPoint point) {
        Mouse(Middle() + CSize(0, 250));
        user::WaitFor([] { return ShownTip().IsEmpty(); });
        Mouse(point + CSize(1, 1));
        Mouse(point);
        user::WaitFor([] { return !ShownTip().IsEmpty(); });
        return ShownTip();
    }
    /// A menu that opens runs until the key has chosen from it.
    void Click(CPoint point, desktop::MouseButton button, int key) {
        Mouse(point);
        for (const bool pressed : {true, false}) {
            user::Queue(::WindowFromPoint(point), desktop::MouseInput{point, button, pressed});
        }
        for (const bool pressed : {true, false}) {
            user::Queue(::GetActiveWindow(), hands::Key(key, pressed));
        }
        user::Pump();
    }
};

TEST_F(Captions, ButtonsSayWhatTheyDo) {
    Pane& docked = bench[0];
    EXPECT_EQ(TipAt(ButtonOf(docked, docked.FindButtonByHitCode(Pane::kHitPin))), u"Auto Hide");
    EXPECT_EQ(TipAt(ButtonOf(docked, docked.FindButtonByHitCode(Pane::kHitClose))), u"Close");
    bench[1].FloatControlBar(CRect(300, 250, 500, 450));
    const CZavuMiniFrameWnd& frame = *bench[1].GetParentMiniFrame();
    EXPECT_EQ(TipAt(ButtonOf(frame, frame.FindCaptionButton(CZavuMiniFrameWnd::kHitClose))), u"Close");
}

TEST_F(Captions, TheirMarginsAreSettings) {
    Pane& pane = bench[0];
    const auto measure = [&] {
        pane.EnableCaption(TRUE);
        const CRect close = pane.FindButtonByHitCode(Pane::kHitClose)->GetRect();
        return std::pair(ClientRectInWindow(&pane).top, ScreenRectOf(&pane).Width() - close.right);
    };
    const auto [height, end] = measure();
    const CZavuScopedValue textMargin(Pane::m_nCaptionTextMargin, Pane::m_nCaptionTextMargin + 5);
    const CZavuScopedValue buttonMargin(Pane::m_nCaptionButtonMargin, Pane::m_nCaptionButtonMargin + 5);
    EXPECT_EQ(measure(), std::pair(height + 10, end + 5));
}

TEST_F(Captions, QuickClicksOnTheirButtonsAllCountWhileTheMouseRests) {
    struct Counting : Pane {
        void OnPressCloseButton() override { ++presses; }
        int presses = 0;
    } pane;
    pane.CreateWithSize(u"Counting", &bench, CSize(100, 80), TRUE, 300, WS_CHILD | WS_VISIBLE | CBRS_LEFT);
    pane.EnableDocking(CBRS_ALIGN_ANY);
    bench.manager.DockControlBar(&pane);
    user::Pump();
    const CPoint close = ButtonOf(pane, pane.FindButtonByHitCode(Pane::kHitClose));
    Mouse(close);
    EXPECT_EQ(::GetCapture(), nullptr);
    for (int click = 0; click < 3; ++click) {
        for (const bool pressed : {true, false}) {
            user::Queue(pane, desktop::MouseInput{close, desktop::MouseButton::Left, pressed}, 50);
            user::Pump();
        }
    }
    EXPECT_EQ(pane.presses, 3);
    EXPECT_EQ(::GetCapture(), nullptr);
    pane.DestroyWindow();
}

TEST_F(Captions, QuickClicksOnACaptionBarAllCount) {
    CZavuCaptionBar bar;
    ASSERT_TRUE(bar.Create(WS_CHILD | WS_VISIBLE, &bench, 301, -1, TRUE));
    bar.SetButton(u"Press", 1234, CZavuCaptionBar::AlignLeft, FALSE);
    bench.manager.DockControlBar(&bar);
    user::Pump();
    CRect button;
    bar.GetClientRect(&button);
    bench.commands.clear();
    user::DoubleClick(bar, CPoint(button.left + 30, button.CenterPoint().y));
    EXPECT_EQ(std::ranges::count(bench.commands, 1234U), 2);
    bar.DestroyWindow();
}

TEST_F(Captions, ADoubleClickOnTheCloseButtonOfACaptionBarLeavesTheNextOne) {
    CZavuCaptionBar bars[2];
    for (UINT id = 301; CZavuCaptionBar & bar : bars) {
        ASSERT_TRUE(bar.Create(WS_CHILD | WS_VISIBLE, &bench, id++, -1, TRUE));
        bench.manager.DockControlBar(&bar);
    }
    bench.AdjustDockingLayout();
    const CRect first = RectInParent(&bars[0]);
    user::DoubleClick(bench, CPoint(first.right - 8, first.CenterPoint().y));
    EXPECT_FALSE(bars[0].IsVisible());
    EXPECT_TRUE(bars[1].IsVisible());
    EXPECT_EQ(RectInParent(&bars[1]), first);
    for (CWnd& bar : bars) {
        bar.DestroyWindow();
    }
}

TEST_F(Captions, TheirMenuMovesThePane) {
    const CZavuContextMenuManager menus;
    const CZavuScopedValue hasButton(Pane::bCaptionMenuButton, TRUE);
    Pane& pane = bench[0];
    pane.SetWindowPos(nullptr, 0, 0, 0, 0, kReframeOnly);
    const CRect home = ScreenRectOf(&pane);
    const auto choose = [&](int key) {
        Click(ButtonOf(pane, pane.FindButtonByHitCode(Pane::kHitMenu)), desktop::MouseButton::Left, key);
        EXPECT_EQ(bench.Fault(), "");
    };
    // A second click closes it, and the key finds no menu.
    const CPoint opener = ButtonOf(pane, pane.FindButtonByHitCode(Pane::kHitMenu));
    Mouse(opener);
    for (const bool pressed : {true, false, true, false}) {
        user::Queue(::WindowFromPoint(opener), desktop::MouseInput{opener, desktop::MouseButton::Left, pressed});
    }
    for (const int key : {int{'F'}, VK_ESCAPE}) {
        user::Queue(::GetActiveWindow(), hands::KeyDown(key));
    }
    user::Pump();
    ASSERT_FALSE(pane.IsFloating());
    choose('F');
    ASSERT_TRUE(pane.IsFloating());
    Click(ScreenRectOf(pane.GetParentMiniFrame()).TopLeft() + CSize(20, 10), desktop::MouseButton::Right, 'D');
    EXPECT_EQ(ScreenRectOf(&pane), home);
    choose('A');
    EXPECT_TRUE(pane.IsAutoHideMode());
    pane.ShowControlBar(TRUE, FALSE, TRUE);
    ASSERT_TRUE(user::WaitFor([&] { return RectInParent(&pane).left >= bench.manager.GetInnerDockRect().left; }));
    choose('A');
    EXPECT_EQ(ScreenRectOf(&pane), home);
    choose('H');
    EXPECT_FALSE(pane.IsVisible());
    EXPECT_EQ(bench.Fault(), "");
}

TEST_F(Captions, TheCloseButtonOfTabsTakesOneAfterTheOther) {
    for (const std::size_t index : {1U, 2U}) {
        bench[index].DockToPane(&bench[0], kDockByCommand);
    }
    const auto* const group = bench[0].GetParentTabbedBar();
    for (int left = 2; left >= 0; --left) {
        const CPoint close = ButtonOf(*group, group->FindButtonByHitCode(Pane::kHitClose));
        Mouse(close);
        Mouse(close, desktop::MouseButton::Left, true);
        Mouse(close, desktop::MouseButton::Left, false);
        EXPECT_EQ(
            std::ranges::count_if(std::views::iota(0U, 3U), [&](unsigned pane) { return bench[pane].IsVisible(); }),
            left);
        EXPECT_EQ(bench.Fault(), "");
    }
    EXPECT_FALSE(group->IsVisible());
    for (const std::size_t index : {0U, 1U, 2U}) {
        bench[index].ShowControlBar(TRUE, FALSE, TRUE);
        user::Pump();
        EXPECT_TRUE(bench[index].IsWindowVisible() && bench[index].IsTabbed());
        EXPECT_EQ(bench.Fault(), "");
    }
}

TEST_F(Captions, ATabShowsTheIconThatItsPaneGetsLater) {
    bench[1].DockToPane(&bench[0], kDockByCommand);
    const CZavuBaseTabWnd& tabs = *bench[1].GetParentTabbedBar()->GetTabWnd();
    for (const HICON icon : {::LoadIcon(nullptr, IDI_APPLICATION), HICON{}}) {
        bench[1].SetIcon(icon, FALSE);
        EXPECT_EQ(tabs.GetTabHicon(1) != nullptr, icon != nullptr);
        EXPECT_EQ(tabs.GetTabHicon(0), nullptr);
    }
}

TEST_F(Captions, AGroupIsNamedAfterItsActivePaneAlsoWhereTheTabShowsOnlyAnIcon) {
    bench[0].SetWindowText(u"First");
    bench[1].SetWindowText(u"Second");
    bench[1].DockToPane(&bench[0], kDockByCommand);
    CZavuBaseTabbedBar& group = *bench[1].GetParentTabbedBar();
    group.GetTabWnd()->SetTabIconOnly(1, TRUE);
    for (const int tab : {0, 1}) {
        group.GetTabWnd()->SetActiveTab(tab);
        EXPECT_EQ(TextOf(&group), TextOf(&bench[static_cast<std::size_t>(tab)]));
    }
    bench[1].SetWindowText(u"Last");
    EXPECT_EQ(TextOf(&group), u"Last");
}

TEST_F(Captions, TheActivePaneOfAGroupStaysInFrontWhenAnotherFloats) {
    for (const std::size_t index : {1U, 2U}) {
        bench[index].DockToPane(&bench[0], kDockByCommand);
    }
    CZavuBaseTabbedBar& group = *bench[2].GetParentTabbedBar();
    group.GetTabWnd()->SetActiveTab(2);
    group.DetachControlBar(&bench[0]);
    ASSERT_TRUE(bench[0].GetParentMiniFrame());
    EXPECT_FALSE(bench[1].IsWindowVisible());
    EXPECT_TRUE(bench[2].IsWindowVisible());
    EXPECT_EQ(bench.Fault(), "");
}

TEST_F(Captions, ABandGrowsWithItsPictureAndItsFont) {
    CZavuCaptionBar band;
    ASSERT_TRUE(band.Create(WS_CHILD | WS_VISIBLE, &bench, 300));
    band.SetText(u"A text");
    bench.AdjustDockingLayout();
    const auto height = [&band] { return ScreenRectOf(&band).Height(); };
    const int plain = height();
    band.SetImage(IDB_ZAVU_MARKER1_CENTRE, CLR_NONE);
    EXPECT_GT(height(), plain + 5);
    band.SetImage(nullptr);
    EXPECT_EQ(height(), plain);
    CFont large;
    large.CreatePointFont(300, u"Sans");
    band.SetFont(&large);
    EXPECT_GT(height(), plain + 10);
    EXPECT_EQ(bench.Fault(), "");
    band.SetFont(nullptr);
    EXPECT_EQ(height(), plain);
    band.DestroyWindow();
}

TEST_F(Captions, ABandSaysWhatItsPartsAreFor) {
    constexpr UINT kCommand = 700;
    struct Band : CZavuCaptionBar {
        using CZavuCaptionBar::m_rectButton;
        using CZavuCaptionBar::m_rectClose;
        using CZavuCaptionBar::m_rectImage;
    } band;
    ASSERT_TRUE(band.Create(WS_CHILD | WS_VISIBLE, &bench, 300, -1, TRUE));
    band.SetText(u"See the \ahelp\a.");
    band.SetImage(::LoadIcon(nullptr, IDI_APPLICATION), CZavuCaptionBar::AlignRight);
    band.SetImageToolTip(u"Picture", u"What it shows");
    band.SetButton(u"Do it", kCommand, CZavuCaptionBar::AlignRight, FALSE);
    band.SetButtonToolTip(u"Does it");
    bench.AdjustDockingLayout();
    user::Pump();
    const auto tipOf = [&](const CRect& part) { return TipAt(ToScreen(&band, part).CenterPoint()); };
    EXPECT_EQ(tipOf(band.m_rectClose), u"Close");
    EXPECT_EQ(tipOf(band.m_rectButton), u"Does it");
    EXPECT_EQ(tipOf(band.m_rectImage), u"Picture");
    EXPECT_EQ(band.m_rectClose.CenterPoint().y, band.m_rectButton.CenterPoint().y);

    const CPoint button = ToScreen(&band, band.m_rectButton).CenterPoint();
    const auto click = [&](CPoint point) {
        Mouse(point);
        Mouse(point, desktop::MouseButton::Left, true);
        Mouse(point, desktop::MouseButton::Left, false);
    };
    band.EnableButton(FALSE);
    click(button);
    EXPECT_EQ(bench.commands, std::vector<UINT>{});
    band.EnableButton();
    click(button);
    EXPECT_EQ(bench.commands, std::vector<UINT>{kCommand});
    click(ToScreen(&band, band.m_rectClose).CenterPoint());
    EXPECT_FALSE(band.IsWindowVisible());
    EXPECT_EQ(bench.Fault(), "");
    band.DestroyWindow();
}

}  // namespace
