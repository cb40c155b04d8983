#include "uilib/toolbars/commands/CommandCatalogue.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "platform/app/frames/MultiDocTemplate.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/Templates.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/MenuIdPool.h"
#include "uilib/toolbars/res/resource.h"

namespace {

constexpr UINT kFirstWindowCommand = 0xE130;
constexpr UINT kLastWindowCommand = 0xE13F;

/// "File" and "Save as" make "FileSaveAs".
CString JoinedName(const CString& path) {
    CString name;
    bool startsWord = false;
    const CString words = BeforeTab(path);
    for (int index = 0; index < words.GetLength(); ++index) {
        const CString letter = words.Mid(index, 1);
        if (letter != u" ") {
            name += startsWord ? CString(letter).MakeUpper() : letter;
        }
        startsWord = letter == u" ";
    }
    return name;
}

}  // namespace

CZavuCommandCatalogue::CZavuCommandCatalogue(CFrameWnd* frame, BOOL autoFromMenus)
    : m_pFrame(frame), m_bAutoFromMenus(autoFromMenus), m_strAllCommands(LibraryString(IDS_ZAVU_ALL_COMMANDS)) {}

const CZavuButtonList* CZavuCommandCatalogue::FindCategory(const CString& name) const {
    const auto found = m_categories.find(name);
    return found == m_categories.end() ? nullptr : &found->second;
}

CZavuButtonList* CZavuCommandCatalogue::FindCategory(const CString& name) {
    return const_cast<CZavuButtonList*>(std::as_const(*this).FindCategory(name));
}

LPCTSTR CZavuCommandCatalogue::GetCommandName(UINT command) const {
    const auto all = m_categories.find(m_strAllCommands);
    if (all == m_categories.end()) {
        return nullptr;
    }
    const auto found = std::ranges::find(all->second, command, &CZavuToolbarButton::nCommandId);
    return found == all->second.end() ? nullptr : (*found)->strText.GetString();
}

CString CZavuCommandCatalogue::NameOf(const CZavuToolbarButton& button) const {
    CString text = button.strText;
    text.Trim();
    if (IsUserToolCommand(button.nCommandId)) {
        const CZavuUserTool* const tool = g_pUserToolsManager->FindTool(button.nCommandId);
        if (!tool) {
            return {};
        }
        text = tool->m_strLabel;
    }
    return text.IsEmpty() ? CommandTip(button.nCommandId) : BeforeTab(m_bKeepAmpersands ? text : WithoutCues(text));
}

CString CZavuCommandCatalogue::ListedName(const CString& label) const {
    return m_bKeepAmpersands ? label : WithoutMnemonics(label);
}

CString CZavuCommandCatalogue::LabelOfListed(const CString& name) const {
    return m_bKeepAmpersands ? name : AsLabel(name);
}

void CZavuCommandCatalogue::AddCommandButton(LPCTSTR category, const CZavuToolbarButton& button, int index) {
    const UINT command = button.nCommandId;
    if ((m_nExcludedCommand != 0 && command == m_nExcludedCommand) || !button.IsEditable() ||
        CZavuToolBar::forbiddenCommands.contains(command)) {
        return;
    }
    const CString name = NameOf(button);
    auto copy = name.IsEmpty() ? nullptr : button.Clone();
    if (!copy) {
        return;
    }
    const bool isAll = m_strAllCommands == category;
    const auto [entry, isNew] = m_categories.try_emplace(category);
    if (isNew && !isAll) {
        m_names.emplace_back(category);
    }
    CZavuButtonList& list = entry->second;
    if (std::ranges::any_of(list, [&](const auto& filed) {
            return filed->nCommandId == command && (command != kSubMenuId || filed->strText == name);
        })) {
        return;
    }
    copy->strText = name;
    if (IsUserToolCommand(command)) {
        copy->SetImage(0);
    }
    CZavuToolbarButton& filed = *copy;
    list.insert(index >= 0 && index < std::ssize(list) ? list.begin() + index : list.end(), std::move(copy));
    if (!isAll) {
        AddCommandButton(m_strAllCommands, button);
    }
    filed.OnAddToCustomizePage();
}

void CZavuCommandCatalogue::AddUserToolCommands(LPCTSTR category) {
    if (!g_pUserToolsManager) {
        return;
    }
    m_toolCategories.insert(category);
    for (const auto& tool : g_pUserToolsManager->GetTools()) {
        AddCommandButton(category, CZavuToolbarButton(tool->m_nCommandId, 0, tool->m_strLabel));
    }
}

void CZavuCommandCatalogue::UpdateUserTools() {
    for (auto& [category, buttons] : m_categories) {
        const auto gone = std::ranges::stable_partition(buttons, [](const auto& button) {
            return !IsUserToolCommand(button->nCommandId) || FindUserTool(button->nCommandId);
        });
        std::ranges::move(gone, std::back_inserter(m_gone));
        buttons.erase(gone.begin(), gone.end());
        for (const auto& button : buttons) {
            if (IsUserToolCommand(button->nCommandId)) {
                button->strText = NameOf(*button);
            }
        }
    }
    for (const CString& category : m_toolCategories) {
        AddUserToolCommands(category);
    }
}

void CZavuCommandCatalogue::CollectMenuCommands(CMenu* menu, BOOL withPopups, LPCTSTR category, LPCTSTR path) {
    const HMENU handle = menu ? menu->m_hMenu : nullptr;
    bool hasWindowCommands = false;
    for (int position = 0; position < ::GetMenuItemCount(handle); ++position) {
        const UINT command = ::GetMenuItemID(handle, position);
        const CString label = MenuItemText(handle, position);
        const CString text = m_bKeepAmpersands ? label : WithoutCues(label);
        if (const HMENU popup = ::GetSubMenu(handle, position)) {
            CollectPopup(popup, text, withPopups, category, path);
        } else if (command != 0) {
            hasWindowCommands |= withPopups && command >= kFirstWindowCommand && command <= kLastWindowCommand;
            CollectCommand(command, text, category, path);
        }
    }
    const CZavuMenuSite* const site = hasWindowCommands && category ? CZavuMenuSite::Of(m_pFrame) : nullptr;
    UINT command = 0;
    if (CString text; site && site->GetWindowsDialogCommand(command, text)) {
        AddCommandButton(category, CZavuToolbarButton(command, -1, text));
    }
}

void CZavuCommandCatalogue::CollectPopup(HMENU popup, CString text, BOOL withPopups, LPCTSTR category, LPCTSTR path) {
    const UINT tearOffId = TakeTearOffId(text);
    if (!m_bAutoFromMenus) {
        CollectMenuCommands(CMenu::FromHandle(popup), withPopups);
        return;
    }
    const CString ownCategory = category ? CString(category) : WithoutMnemonics(text);
    if (withPopups) {
        CZavuToolbarMenuButton button(kSubMenuId, popup, -1, text);
        button.SetTearOff(tearOffId);
        AddCommandButton(ownCategory, button);
    }
    CollectMenuCommands(CMenu::FromHandle(popup), withPopups, ownCategory, CString(path) + text);
}

void CZavuCommandCatalogue::CollectCommand(UINT command, const CString& text, LPCTSTR category, LPCTSTR path) {
    if (category && IsUserToolsEntry(command)) {
        AddUserToolCommands(category);
        return;
    }
    CZavuToolbarButton button(command, -1, text);
    if (path) {
        button.strListLabel = JoinedName(path + button.strText);
    }
    AddCommandButton(category ? category : m_strAllCommands.GetString(), button);
}

void CZavuCommandCatalogue::BuildCategoriesFromMenus() {
    for (const CMultiDocTemplate* const documents : GetTemplatesWithMenus()) {
        CollectMenuCommands(CMenu::FromHandle(documents->m_hMenuShared), FALSE);
    }
    const CZavuMenuSite* const site = CZavuMenuSite::Of(m_pFrame);
    const CZavuMenuBar* const bar = site ? site->GetMenuBar() : nullptr;
    const HMENU ownMenu = m_pFrame ? m_pFrame->m_hMenuDefault : nullptr;
    CollectMenuCommands(CMenu::FromHandle(ownMenu || !bar ? ownMenu : bar->hDefaultMenu), FALSE);
}
