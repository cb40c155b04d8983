#pragma once

#include <deque>

#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/ListBox.h"
#include "platform/app/controls/Static.h"
#include "platform/controls/dialogs/Dialog.h"
#include "tests/uilib/toolbars/Frame.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/customize/res/resource.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/menus/MenuBar.h"

/// Does this in the next dialog that comes up over what is active now, once the user could do it too.
class InNextDialog {
public:
    explicit InNextDialog(std::function<void(HWND)> act) {
        Waiting().push_back({::GetActiveWindow(), std::move(act)});
        if (m_timer == 0) {
            m_timer = ::SetTimer(nullptr, 0, 10, Tick);
        }
    }

private:
    struct Task {
        HWND below;
        std::function<void(HWND)> act;
    };

    static std::deque<Task>& Waiting() {
        static std::deque<Task> tasks;
        return tasks;
    }
    static bool IsDialog(HWND window) {
        WCHAR name[16]{};
        ::GetClassName(window, name, std::size(name));
        return CString(name) == WC_DIALOG;
    }
    static void Tick(HWND, UINT, UINT_PTR, DWORD) {
        const HWND dialog = ::GetActiveWindow();
        // The sheet itself may become active before its dialog does.
        if (Waiting().empty() || dialog == Waiting().front().below || !::IsWindowVisible(dialog) ||
            dynamic_cast<CZavuToolbarCustomize*>(CWnd::FromHandlePermanent(dialog)) || !IsDialog(dialog)) {
            return;
        }
        const Task task = std::move(Waiting().front());
        Waiting().pop_front();
        task.act(dialog);
    }

    static inline UINT_PTR m_timer = 0;
};

inline void Answer(int button) {
    InNextDialog([button](HWND dialog) { ::PostMessage(dialog, WM_COMMAND, static_cast<WPARAM>(button), 0); });
}

/// Shows the page of this title and answers its window.
inline CPropertyPage& Page(LPCTSTR title) {
    CZavuToolbarCustomize& sheet = *g_pActiveCustomizeSheet;
    for (int index = 0; index < sheet.GetPageCount(); ++index) {
        sheet.SetActivePage(index);
        CString text;
        sheet.GetActivePage()->GetWindowText(text);
        if (text == title) {
            return *sheet.GetActivePage();
        }
    }
    ADD_FAILURE() << "there is no such page";
    return *sheet.GetActivePage();
}

template <class List>
List& Control(CWnd& page, int id) {
    return *static_cast<List*>(page.GetDlgItem(id));
}

/// A frame with a menu bar, a toolbar and a sheet to change them.
class SheetTest : public FrameTest<CZavuFrameWnd> {
protected:
    SheetTest() {
        frame.EnableDocking(CBRS_ALIGN_ANY);
        menuBar.Create(&frame);
        bar.Create(&frame, CZavuToolBar::kDefaultStyle, 300);
        bar.LoadToolBar(IDR_MAIN);
        bar.SetWindowText(u"Standard");
        for (CZavuToolBar* const each : std::initializer_list<CZavuToolBar*>{&menuBar, &bar}) {
            each->EnableDocking(CBRS_ALIGN_ANY);
            frame.DockControlBar(each, AFX_IDW_DOCKBAR_TOP);
        }
        frame.RecalcLayout();
        user::Pump();
    }
    ~SheetTest() override { Close(); }

    CZavuToolbarCustomize& Open(UINT flags = 0) {
        auto sheet = std::make_unique<CZavuToolbarCustomize>(&frame, TRUE, flags);
        sheet->EnableUserDefinedToolbars();
        EXPECT_TRUE(sheet->Create());
        static_cast<void>(sheet.release());
        user::Pump();
        return *g_pActiveCustomizeSheet;
    }
    static void Close() {
        if (g_pActiveCustomizeSheet) {
            g_pActiveCustomizeSheet->DestroyWindow();
        }
        user::Pump();
    }

    static void Click(CWnd& page, int id) { user::Click(::GetDlgItem(page, id)); }
    /// Chooses a row as the user does. False: there is none with this text.
    template <class List>
    static bool Choose(CWnd& page, int id, LPCTSTR text) {
        auto& list = Control<List>(page, id);
        const int row = list.FindStringExact(-1, text);
        list.SetCurSel(row);
        // Selection changes have the same number in lists and combo boxes.
        page.SendMessage(WM_COMMAND, MAKEWPARAM(id, LBN_SELCHANGE), reinterpret_cast<LPARAM>(list.m_hWnd));
        return row >= 0;
    }

    CZavuMenuBar menuBar;
    CZavuToolBar bar;
};
