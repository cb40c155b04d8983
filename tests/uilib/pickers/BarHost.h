/*
 * Gives toolbar tests a visible popup frame whose two bars are ready once it is built, and a way
 * to save and load one button. A test puts its own copies of buttons on the bars, acts on them as
 * a user would, and then asks which commands came. A message is written down first, then shown to
 * the test's callback, and only then handled by the frame.
 */
#pragma once

#include <gtest/gtest.h>

#include "platform/app/core/WinApp.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/base/files/MemoryFile.h"
#include "platform/base/objects/Archive.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/User.h"
#include "uilib/toolbars/ToolBar.h"

/// A frame with two toolbars, which writes down the commands that it gets.
class BarHost : public CFrameWnd {
public:
    BarHost() {
        controls::RegisterStandardControls();
        m_bAutoMenuEnable = FALSE;
        Create(nullptr, u"Host", WS_POPUP | WS_VISIBLE, CRect(0, 0, 600, 400));
        // The exchange gives the first bar ID 500 and top 0, then the second ID 540 and top 40, so
        // bars 32 high do not overlap.
        for (int top = 0; CZavuToolBar* const bar : {&first, &second}) {
            bar->Create(this, WS_CHILD | WS_VISIBLE | CBRS_TOP, static_cast<UINT>(500 + top));
            bar->MoveWindow(0, std::exchange(top, 40), 500, 32);
        }
        SetActiveWindow();
        user::Pump();
    }
    ~BarHost() override { DestroyWindow(); }

    /// Answers the bar's own copy.
    template <class Button>
    static Button& Put(CZavuToolBar& bar, const Button& button) {
        CZavuToolbarButton* const copy = bar.GetButton(bar.InsertButtonCopy(button));
        bar.AdjustLocations();
        return dynamic_cast<Button&>(*copy);
    }
    int Count(UINT command, int code = 0) const {
        // A WM_COMMAND carries the ID in its low word and the notification code in its high word,
        // so with code 0 a combo box's notifications are not counted.
        return static_cast<int>(std::ranges::count(commands, MAKEWPARAM(command, static_cast<DWORD_PTR>(code))));
    }

    CZavuToolBar first;
    CZavuToolBar second;
    std::vector<WPARAM> commands;
    std::function<void(UINT message, LPARAM lParam)> onMessage;

protected:
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        if (message == WM_COMMAND) {
            commands.push_back(wParam);
        }
        if (onMessage) {
            onMessage(message, lParam);
        }
        return CFrameWnd::OnWndMsg(message, wParam, lParam, result);
    }
    void RecalcLayout(BOOL) override {}
    // CFrameWnd would delete itself here, but the host is a local object or a member of its test.
    void PostNcDestroy() override {}

private:
    CWinApp m_program{u"Bars"};
};

inline std::u16string TextOf(const CWnd& window) {
    CString text;
    window.GetWindowText(text);
    return text.GetString();
}

/// What comes back when the button is saved and loaded.
template <class Button>
std::unique_ptr<Button> Reloaded(Button& button) {
    CMemFile file;
    CArchive storing(&file, CArchive::store);
    button.Write(storing);
    // Closing writes out what the archive still buffers; rewinding before that would lose it.
    storing.Close();
    file.SeekToBegin();
    CArchive loading(&file, CArchive::load);
    return std::unique_ptr<Button>(dynamic_cast<Button*>(CZavuToolbarButton::Read(loading).release()));
}
