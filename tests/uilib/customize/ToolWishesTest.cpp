// The tools that somebody puts into the menu run what was written beside their names.

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "platform/base/files/Path.h"
#include "tests/hands/Wishes.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/uilib/customize/CustomizedFrame.h"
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

/// Programs know what their placeholders stand for.
class ToolOfProgram : public CZavuUserTool {
    DECLARE_DYNCREATE(ToolOfProgram)

public:
    static inline CString file;
    static inline CString folder;

    static CString Resolve(CString text) {
        text.Replace(u"$(File)", file);
        text.Replace(u"$(Folder)", folder);
        return text;
    }
    BOOL Run() override {
        CZavuUserTool tool;
        tool.SetCommand(GetCommand());
        tool.m_strArguments = Resolve(m_strArguments);
        tool.m_strInitialDirectory = Resolve(m_strInitialDirectory);
        return tool.Run();
    }
};
IMPLEMENT_DYNCREATE(ToolOfProgram, CZavuUserTool)

class ToolWishes : public SheetTest {
protected:
    ToolWishes() {
        ToolOfProgram::file = PathOf("größe.txt");
        ToolOfProgram::folder = PathOf("a folder");
        std::filesystem::create_directory(folder / "a folder");
        for (const char* const name : kPrograms) {
            const std::filesystem::path program = folder / name;
            std::ofstream(program) << "#!/bin/sh\n{ pwd; for word; do echo \"$word\"; done; } > \"$0.part\"\n"
                                      "mv \"$0.part\" \"$0.told\"\n";
            std::filesystem::permissions(program, std::filesystem::perms::owner_all);
        }
    }
    CString PathOf(const char* name) const { return FromHostPath((folder / name).string()); }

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
    /// In the dialog that the button opens.
    void Browse(user::Wish& wish, CWnd& page, CString& command) {
        const CString program = PathOf(wish.Pick(kPrograms));
        const bool isGivenUp = wish.Maybe(4);
        InNextDialog([&wish, program, isGivenUp](HWND dialog) {
            constexpr int kFileName = 109;
            wish.Enter(::GetDlgItem(dialog, kFileName), program);
            LeaveDialog(wish, dialog, isGivenUp);
        });
        PressButton(wish, page, IDC_ZAVU_TOOL_BROWSE);
        command = isGivenUp ? command : program;
    }
    /// Out of the menu beside the field, in the place of what is selected there. The user goes on typing.
    static void Insert(user::Wish& wish, HWND field, HWND button, CString& text) {
        const int from = wish.Number(0, text.GetLength());
        const int to = wish.Maybe() ? from : wish.Number(from, text.GetLength());
        wish.Note("selects " + std::to_string(from) + " to " + std::to_string(to));
        user::Click(field);
        user::Keys({VK_HOME});
        for (int place = 0; place < to; ++place) {
            place < from ? user::Keys({VK_RIGHT}) : user::Keys({VK_SHIFT, VK_RIGHT});
        }
        const auto& [key, placeholder] =
            wish.Pick({std::pair(int{'F'}, u"$(File)"), {int{'O'}, u"$(Folder)"}, {VK_ESCAPE, u""}});
        wish.Note("chooses", placeholder);
        user::QueueClick(button);
        user::QueueKeys({key});
        user::Pump();
        if (key == VK_ESCAPE) {
            return;
        }
        const CString more = wish.Pick({u"", u" -b", u"/c"});
        wish.Type(more);
        text = text.Left(from) + placeholder + more + text.Mid(to);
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
            CWnd& page = *list->GetParent();
            const HWND field = *page.GetDlgItem(id);
            if (wish.Maybe()) {
                wish.Enter(field, *value = text);
            } else if (id == IDC_ZAVU_TOOL_COMMAND) {
                Browse(wish, page, *value);
            } else {
                const int menu =
                    id == IDC_ZAVU_TOOL_ARGUMENTS ? IDC_ZAVU_TOOL_ARGUMENTS_MENU : IDC_ZAVU_TOOL_DIRECTORY_MENU;
                Insert(wish, field, *page.GetDlgItem(menu), *value);
            }
        }
    }

    /// One that would tell what it was given.
    void RunOne(CZavuUserToolsManager& manager) const {
        const auto runs = [](const Tool& tool) {
            return ::PathFileExists(tool.command) && tool.arguments.Find(u'"') < 0 &&
                   ::PathFileExists(ToolOfProgram::Resolve(tool.folder));
        };
        const auto tool = std::ranges::find_if(tools, runs);
        if (tool == tools.end()) {
            return;
        }
        const std::string told = ToHostPath(tool->command.View()) + ".told";
        EXPECT_TRUE(
            manager.InvokeTool(manager.GetTools()[static_cast<std::size_t>(tool - tools.begin())]->m_nCommandId));
        ASSERT_TRUE(user::WaitFor([&told] { return std::filesystem::exists(told); }));
        std::ostringstream content;
        content << std::ifstream(told).rdbuf();
        std::filesystem::remove(told);
        std::istringstream words(ToUtf8(ToolOfProgram::Resolve(tool->arguments)));
        std::string expected = ToHostPath(ToolOfProgram::Resolve(tool->folder).View()) + '\n';
        for (std::string word; words >> word;) {
            expected += word + '\n';
        }
        EXPECT_EQ(content.str(), expected);
    }

    static constexpr const char* kPrograms[] = {"editor", "two words", "größe; touch x"};

    const support::TemporaryFolder folder;
    CZavuEditListBox* list = nullptr;
    std::vector<Tool> tools;
};

TEST_F(ToolWishes, EachToolIsAsItWasWritten) {
    const auto fulfil = [&](user::Wish& wish) {
        CZavuUserToolsManager manager(500, 501, 510, RUNTIME_CLASS(ToolOfProgram));
        manager.m_nArgumentsMenuId = manager.m_nInitialDirectoryMenuId = IDR_PLACEHOLDERS;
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
            if (wish.Maybe()) {
                RunOne(manager);
            }
        }
    };
    user::TryWishes(fulfil, 100);
}

}  // namespace
