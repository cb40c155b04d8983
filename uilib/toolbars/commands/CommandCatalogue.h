#pragma once

#include <map>
#include <set>
#include <vector>

#include "uilib/toolbars/buttons/ToolbarButton.h"

class CFrameWnd;

/// Every command that the user may put on a bar, filed under categories as a button that can be drawn and dragged. One
/// more category holds each command once.
class CZavuCommandCatalogue {
public:
    /// With `autoFromMenus` the top-level popups of collected menus become categories. Nothing is collected yet.
    CZavuCommandCatalogue(CFrameWnd* frame, BOOL autoFromMenus);

    /// Files a copy, also under all commands; at the end when there is no such index. Commands that may not be
    /// customized, have no name or are there already are left out.
    void AddCommandButton(LPCTSTR category, const CZavuToolbarButton& button, int index = -1);
    /// Without a category they go to all commands only. `path` is the titles of the menus above.
    void CollectMenuCommands(CMenu* menu, BOOL withPopups, LPCTSTR category = nullptr, LPCTSTR path = nullptr);
    /// From the menus of all document templates, and the frame's own.
    void BuildCategoriesFromMenus();
    void AddUserToolCommands(LPCTSTR category);
    /// The user's tools have changed: new ones join the others, renamed ones follow, and deleted ones leave.
    void UpdateUserTools();

    /// In the order in which they came; that of all commands is not among them.
    const std::vector<CString>& GetCategoryNames() const { return m_names; }
    const CString& GetAllCommandsName() const { return m_strAllCommands; }
    /// Null when there is no such category. The list stays where it is for as long as the catalogue lives.
    const CZavuButtonList* FindCategory(const CString& name) const;
    CZavuButtonList* FindCategory(const CString& name);
    /// Its label. Null when the command is not known.
    LPCTSTR GetCommandName(UINT command) const;

    /// How a list of commands shows the label of one.
    CString ListedName(const CString& label) const;
    /// A label that looks like that.
    CString LabelOfListed(const CString& name) const;

    UINT m_nExcludedCommand = 0;     ///< is never filed; 0: none
    BOOL m_bKeepAmpersands = FALSE;  ///< labels keep their mnemonics, and lists show them as they stand

private:
    CString NameOf(const CZavuToolbarButton& button) const;
    void CollectPopup(HMENU popup, CString text, BOOL withPopups, LPCTSTR category, LPCTSTR path);
    void CollectCommand(UINT command, const CString& text, LPCTSTR category, LPCTSTR path);

    CFrameWnd* m_pFrame;
    BOOL m_bAutoFromMenus;
    CString m_strAllCommands;
    std::map<CString, CZavuButtonList> m_categories;
    std::vector<CString> m_names;
    std::set<CString> m_toolCategories;  ///< all tools are in each of them
    CZavuButtonList m_gone;              ///< lists that were filled before still point to them
};
