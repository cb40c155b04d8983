#include <deque>

#include "bench/ProcessorTime.h"
#include "bench/growth/Growth.h"
#include "platform/app/controls/Button.h"
#include "platform/app/controls/ListBox.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/controls/TreeCtrl.h"
#include "platform/base/system/Registry.h"
#include "platform/windows/WindowPlatform.h"

namespace {

class Parent : public CWnd {
public:
    Parent() { CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 500, 500), nullptr, 0); }
    ~Parent() override { DestroyWindow(); }

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_MEASUREITEM) {
            auto& item = *reinterpret_cast<MEASUREITEMSTRUCT*>(lParam);
            item.itemHeight = 15 + item.itemID % 7;
            return TRUE;
        }
        return message == WM_DRAWITEM || CWnd::WindowProc(message, wParam, lParam);
    }
};

double AddControls(int size) {
    Parent parent;
    std::deque<CButton> buttons(size);
    return ProcessorTime([&] {
        int number = 0;
        for (CButton& button : buttons) {
            const CPoint place(number % 20 * 25, number / 20 * 5);
            button.Create(u"OK", WS_CHILD | WS_VISIBLE, CRect(place, CSize(20, 4)), &parent, 1 + number++);
        }
        parent.UpdateWindow();
    });
}

double GoToEndOfUnevenRows(int size) {
    Parent parent;
    CListBox list;
    list.Create(WS_CHILD | WS_VISIBLE | WS_VSCROLL | LBS_OWNERDRAWVARIABLE | LBS_HASSTRINGS, CRect(0, 0, 300, 400),
                &parent, 1);
    list.SetRedraw(FALSE);
    for (int row = 0; row < size; ++row) {
        list.AddString(u"Row");
    }
    list.SetRedraw(TRUE);
    return ProcessorTime([&] {
        list.SendMessage(WM_KEYDOWN, VK_HOME);
        list.SendMessage(WM_KEYDOWN, VK_END);
        list.UpdateWindow();
    });
}

double SelectAll(int size) {
    Parent parent;
    CListCtrl list;
    list.Create(WS_CHILD | WS_VISIBLE | LVS_REPORT, CRect(0, 0, 300, 400), &parent, 1);
    list.InsertColumn(0, u"Name", LVCFMT_LEFT, 100);
    for (int row = 0; row < size; ++row) {
        list.InsertItem(row, u"Row");
    }
    return ProcessorTime([&] {
        list.SetItemState(-1, LVIS_SELECTED, LVIS_SELECTED);
        list.UpdateWindow();
    });
}

double InsertAtTop(int size) {
    Parent parent;
    CListCtrl list;
    list.Create(WS_CHILD | WS_VISIBLE | LVS_REPORT, CRect(0, 0, 300, 400), &parent, 1);
    list.InsertColumn(0, u"Name", LVCFMT_LEFT, 100);
    return ProcessorTime([&] {
        for (int row = 0; row < size; ++row) {
            list.InsertItem(0, u"Row");
        }
        list.UpdateWindow();
    });
}

double OpenAllItems(int size) {
    Parent parent;
    CTreeCtrl tree;
    tree.Create(WS_CHILD | WS_VISIBLE | TVS_HASBUTTONS | TVS_CHECKBOXES, CRect(0, 0, 300, 400), &parent, 1);
    const HTREEITEM tables = tree.InsertItem(u"Tables", 0, 0, TVI_ROOT);
    for (int table = 0; table < size; ++table) {
        tree.InsertItem(u"Keys", 0, 0, tree.InsertItem(u"Table", 0, 0, tables));
    }
    tree.SelectItem(tables);
    return ProcessorTime([&] {
        tree.SendMessage(WM_CHAR, u'*');
        tree.UpdateWindow();
    });
}

double ListSettings(int size) {
    CString path;
    path.Format(u"Software\\%d bars", size);
    HKEY parent = nullptr;
    ::RegCreateKeyEx(HKEY_CURRENT_USER, path, 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &parent, nullptr);
    for (int number = 0; number < size; ++number) {
        CString name;
        name.Format(u"Bar-%d", number);
        HKEY key = nullptr;
        ::RegCreateKeyEx(parent, name, 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &key, nullptr);
        ::RegCloseKey(key);
    }
    const double time = ProcessorTime([&] {
        WCHAR name[100];
        for (DWORD index = 0;; ++index) {
            DWORD length = 100;
            if (::RegEnumKeyEx(parent, index, name, &length, nullptr, nullptr, nullptr, nullptr) != ERROR_SUCCESS) {
                break;
            }
        }
    });
    ::RegCloseKey(parent);
    return time;
}

}  // namespace

std::vector<Job> ListJobs() {
    return {
        {"buttons put into a window", 500, AddControls},
        {"End in a list with rows of different heights", 50'000, GoToEndOfUnevenRows},
        {"all rows of a list selected", 50'000, SelectAll},
        {"all items of a tree opened", 10'000, OpenAllItems},
        {"rows inserted at the top of a list", 50'000, InsertAtTop},
        {"the keys of the settings listed", 2'000, ListSettings},
    };
}
