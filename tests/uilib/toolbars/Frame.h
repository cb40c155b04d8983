#pragma once

#include <gtest/gtest.h>

#include <stdexcept>
#include <vector>

#include "platform/app/core/WinApp.h"
#include "tests/hands/User.h"
#include "tests/uilib/toolbars/RecordingFrame.h"
#include "tests/uilib/toolbars/res/resource.h"
#include "uilib/toolbars/menus/PopupMenu.h"

/// It takes all commands of the tests.
template <class Base>
using Recording = RecordingFrame<Base, ID_NEW, 3000>;

template <class Base>
class FrameTest : public testing::Test {
protected:
    FrameTest() {
        app.SetRegistryKey(u"Toolbar tests");
        app.m_pMainWnd = &frame;
        frame.LoadFrame(IDR_MAIN, WS_OVERLAPPEDWINDOW);
        frame.MoveWindow(20, 20, 600, 400);
        frame.ShowWindow(SW_SHOW);
        frame.SetActiveWindow();
        user::Pump();
    }
    ~FrameTest() override {
        app.m_pMainWnd = nullptr;
        frame.DestroyWindow();
        user::Pump();
        EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);
    }

    CWinApp app{u"Toolbars"};
    Recording<Base> frame;
};

/// On a display that others use too, a menu closes when they press a button anywhere. That fails a test, by an
/// exception, and crashes nothing.
class OpenMenu {
public:
    OpenMenu(CZavuPopupMenu* menu) : m_pMenu(menu) {}

    operator CZavuPopupMenu*() const { return m_pMenu; }
    CZavuPopupMenu* operator->() const { return &**this; }
    CZavuPopupMenu& operator*() const {
        if (!m_pMenu) {
            throw std::runtime_error("the menu has closed");
        }
        return *m_pMenu;
    }

private:
    CZavuWeakPtr<CZavuPopupMenu> m_pMenu;
};

inline OpenMenu Active() {
    return CZavuPopupMenu::GetActiveMenu();
}

/// Of the innermost open menu; "-" when none is highlighted, empty when no menu is open.
inline CString Highlighted() {
    const CZavuToolbarButton* const item = Active() ? Active()->GetHighlightedItem() : nullptr;
    return item ? item->strText.SpanExcluding(u"\t") : CString(Active() ? u"-" : u"");
}

inline CPoint Middle(const CZavuToolBar& bar, int index) {
    const CZavuToolbarButton* const button = bar.GetButton(index);
    return button ? button->rect.CenterPoint() : throw std::runtime_error("there is no such button");
}

inline void ClickButton(const CZavuToolBar& bar, int index) {
    user::Click(bar, Middle(bar, index));
}

inline Commands CommandsOf(const CZavuToolBar& bar) {
    Commands commands;
    for (const auto& button : bar.buttons) {
        commands.push_back(button->nCommandId);
    }
    return commands;
}

inline CRect PlaceOf(const CWnd& window) {
    CRect rect;
    window.GetWindowRect(&rect);
    return rect;
}

inline void Type(std::initializer_list<int> keys) {
    for (const int key : keys) {
        user::Keys({key});
    }
}
