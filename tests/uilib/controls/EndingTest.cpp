// Controls may end in the middle of what they tell their parents: boxes for one value among others often do.

#include "platform/controls/boxes/ComboBoxMessages.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/ranges/TrackBarMessages.h"
#include "platform/controls/ranges/UpDownMessages.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/windows/input/VirtualKeys.h"
#include "tests/uilib/controls/Host.h"
#include "uilib/controls/dialogs/ControlWrappers.h"
#include "uilib/controls/edits/MaskEdit.h"

namespace {

/// Destroys the control that tells it something for the given time.
class Destroyer : public Host {
public:
    int patience = 0;

private:
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        const bool isNews =
            message == WM_COMMAND || message == WM_NOTIFY || message == WM_HSCROLL || message == WM_VSCROLL;
        if (isNews && --patience == 0) {
            ::DestroyWindow(::GetWindow(m_hWnd, GW_CHILD));
            return TRUE;
        }
        return Host::OnWndMsg(message, wParam, lParam, result);
    }
};

/// What a busy user does to the control in the corner, for as long as it is there.
void Use(HWND control, HWND parent) {
    ::SetFocus(control);
    for (const int x : {3, 30, 50, 95}) {
        const CPoint start(x, 10);
        user::Drag(parent, start, start + CSize(10, 0));
        user::DoubleClick(parent, start);
    }
    for (const int key : {VK_DOWN, VK_RIGHT, VK_BACK, VK_SPACE}) {
        user::Keys({key});
    }
    user::Type(u"5a");
    ::SetFocus(parent);
}

TEST(EndingTest, WhateverItTellsMayBeItsLast) {
    const struct {
        LPCTSTR windowClass;
        DWORD style;
    } kinds[] = {
        {u"Button", BS_PUSHBUTTON | BS_NOTIFY},
        {u"Button", BS_AUTO3STATE | BS_NOTIFY},
        {u"Button", BS_AUTORADIOBUTTON | BS_NOTIFY},
        {u"Edit", 0},
        {u"ComboBox", CBS_DROPDOWN},
        {u"ComboBox", CBS_DROPDOWNLIST},
        {UPDOWN_CLASS, 0},
        {TRACKBAR_CLASS, 0},
        {nullptr, 0},
    };
    for (const auto& kind : kinds) {
        SCOPED_TRACE(&kind - kinds);
        int patience = 0;
        for (bool wasDestroyed = true; wasDestroyed;) {
            Destroyer host;
            const CRect place(0, 0, 100, 25);
            HWND control = nullptr;
            if (kind.windowClass) {
                control = ::CreateWindowEx(0, kind.windowClass, u"Text", WS_CHILD | WS_VISIBLE | kind.style, 0, 0,
                                           place.Width(), place.Height(), host, nullptr, nullptr, nullptr);
                WrapControl(control);
                ::SendMessage(control, ROVA_ONSETCONTROLVMMODE, TRUE, 0);
            } else {
                auto* const edit = new OwnedByWindow<CZavuMaskEdit>;
                edit->EnableMask(u"DDAA", u"____");
                edit->Create(WS_CHILD | WS_VISIBLE, place, &host, 1);
                control = *edit;
            }
            host.patience = ++patience;
            Use(control, host);
            wasDestroyed = !::IsWindow(control);
        }
        EXPECT_GT(patience, 1) << "it tells nothing";
    }
}

}  // namespace
