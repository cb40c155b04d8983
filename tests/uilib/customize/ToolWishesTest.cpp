// The tools that somebody puts into the menu run what was written beside their names.

#include <algorithm>

#include "tests/hands/Wishes.h"
#include "tests/uilib/customize/Sheet.h"
#include "uilib/controls/lists/EditListBox.h"
#include "uilib/toolbars/commands/UserToolsManager.h"

namespace {

struct Tool {
    CString name;
    CString command;
    CString arguments;
    CString folder;
    bool operator==(const Tool&) const = default;
};

std::ostream& operator<<(std::ostream& out, const Tool& tool) {
    return out << ToUtf8(tool.name + u": " + tool.command + u" | " + tool.arguments + u" | " + tool.folder);
}

class ToolWishes : public SheetTest {
protected:
    /// By a button of the list or its key.
    void Press(user::Wish& wish, int button, const std::vector<int>& keys) {
        if (wish.Maybe() && ::IsChild(*list, ::GetFocus())) {
            wish.Keys(keys);
            return;
        }
        const HWND window = *list->GetDlgItem(2 + button);
        wish.Click(window, user::MiddleOf(window), "button " + std::to_string(button));
    }
    void Select(user::Wish& wish, int row) {
        wish.Click(*list, user::MiddleOf(*list), "the list");
        // A click on the chosen row opens its name.
        if (::SendMessage(::GetFocus(), WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL) {
            wish.Keys({VK_ESCAPE});
        }
        for (int steps = 0; list->GetSelItem() != row && steps < 20; ++steps) {
            wish.Keys({list->GetSelItem() < row ? VK_DOWN : VK_UP});
        }
    }
    void Change(user::Wish& wish) {
        const CString text = wish.Pick({u"edit", u"/usr/bin/two words", u"-a \"b c\"", u"", u"Größe"});
        if (tools.size() < 5 && (tools.empty() || wish.Maybe(4))) {
            Press(wish, 0, {VK_INSERT});
            const CString name = u"Tool " + CString(std::to_string(wish.Number(1, 1000)).c_str());
            wish.TypeWithSlips(name);
            wish.Keys({VK_RETURN});
            tools.push_back({name, {}, {}, {}});
            return;
        }
        const int row = wish.Number(0, static_cast<int>(tools.size()) - 1);
        Tool& tool = tools[static_cast<std::size_t>(row)];
        wish.Note("goes to", tool.name);
        Select(wish, row);
        const std::pair<int, CString*> fields[] = {{IDC_ZAVU_TOOL_COMMAND, &tool.command},
                                                   {IDC_ZAVU_TOOL_ARGUMENTS, &tool.arguments},
                                                   {IDC_ZAVU_TOOL_DIRECTORY, &tool.folder}};
        if (wish.Maybe(6)) {
            Press(wish, 1, {VK_DELETE});
            tools.erase(tools.begin() + row);
        } else if (row > 0 && wish.Maybe(4)) {
            Press(wish, 2, {VK_MENU, VK_UP});
            std::swap(tools[static_cast<std::size_t>(row)], tools[static_cast<std::size_t>(row) - 1]);
        } else if (wish.Maybe(4)) {
            wish.Keys({VK_F2});
            wish.Enter(::GetFocus(), tool.name = u"Other " + tool.name);
            wish.Keys({VK_RETURN});
        } else {
            const auto& [id, value] = wish.Pick(fields);
            wish.Enter(::GetDlgItem(*list->GetParent(), id), *value = text);
        }
    }

    CZavuEditListBox* list = nullptr;
    std::vector<Tool> tools;
};

TEST_F(ToolWishes, EachToolIsAsItWasWritten) {
    const auto fulfil = [&](user::Wish& wish) {
        CZavuUserToolsManager manager(500, 501, 510);
        tools.clear();
        for (int session = wish.Number(1, 2); session > 0; --session) {
            Open();
            list = &Control<CZavuEditListBox>(Page(u"Tools"), IDC_ZAVU_TOOL_LIST);
            for (int changes = wish.Number(1, 6); changes > 0; --changes) {
                Change(wish);
            }
            wish.Note("closes the sheet");
            Close();
            std::vector<Tool> stored;
            for (const auto& tool : manager.GetTools()) {
                stored.push_back(
                    {tool->m_strLabel, tool->GetCommand(), tool->m_strArguments, tool->m_strInitialDirectory});
            }
            EXPECT_EQ(stored, tools);
        }
    };
    user::TryWishes(fulfil, 100);
}

}  // namespace
