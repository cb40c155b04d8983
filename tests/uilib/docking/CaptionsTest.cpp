#include "platform/app/controls/ToolTipCtrl.h"
#include "tests/uilib/docking/Workbench.h"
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
            user::Queue(::GetActiveWindow(), desktop::KeyInput{key, 0, false, pressed, false, {}});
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

}  // namespace
