#pragma once

#include <memory>
#include <vector>

#include "platform/app/dialogs/PropertySheet.h"
#include "platform/base/objects/List.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/toolbars/CustomizeHost.h"
#include "uilib/toolbars/commands/CommandCatalogue.h"
#include "uilib/toolbars/commands/UserToolsManager.h"

class CComboBox;
class CListBox;
class CZavuCustomizePage;
class CZavuKeyboardPage;
class CZavuMenuPage;
class CZavuMousePage;
class CZavuOptionsPage;
class CZavuToolbarsPage;
class CZavuToolsPage;
struct ACCEL;

/// The window "Customize". While it is open, the user drags commands from its pages onto the frame's toolbars and
/// menus, and buttons off them. The other pages change shortcuts, tools and options. Every change holds at once:
/// closing the sheet neither applies nor undoes anything.
///
///     auto sheet = std::make_unique<CZavuToolbarCustomize>(frame, TRUE);
///     if (sheet->Create()) {
///         static_cast<void>(sheet.release());  // it deletes itself with its window
///     }
///
/// Without a window, the sheet only knows the names of commands.
class CZavuToolbarCustomize : public CPropertySheet, public CZavuCustomizeHost {
    DECLARE_DYNAMIC(CZavuToolbarCustomize)

public:
    using PageClasses = CList<CRuntimeClass*, CRuntimeClass*>;

    // What the pages offer, and leave out.
    static constexpr UINT kMenuShadows = 0x01;
    static constexpr UINT kTextLabels = 0x02;
    static constexpr UINT kBarLook = 0x04;
    static constexpr UINT kMenuAnimations = 0x08;
    static constexpr UINT kNoHelpButton = 0x10;
    static constexpr UINT kContextHelp = 0x20;
    static constexpr UINT kNoTools = 0x80;
    static constexpr UINT kKeepAmpersands = 0x100;  ///< in the names of commands
    static constexpr UINT kNoLargeIcons = 0x200;
    /// Added to a control's number it makes that of the control's help.
    static constexpr UINT kHelpBase = 0x41000;

    /// With `autoFromMenus` the commands of all menus are there, under the menus' titles. Objects of `customPages`
    /// become pages of the sheet.
    explicit CZavuToolbarCustomize(CFrameWnd* frame, BOOL autoFromMenus = FALSE, UINT flags = 0,
                                   const PageClasses* customPages = nullptr);
    ~CZavuToolbarCustomize() override;

    /// FALSE leaves the object to its maker. An open sheet comes to the front instead: there is only one.
    virtual BOOL Create();
    /// The user may make toolbars, rename and delete them; to be called before `Create`.
    void EnableUserDefinedToolbars(BOOL enable = TRUE);

    // ---- the commands, as `CZavuCommandCatalogue` has them ----

    CZavuCommandCatalogue& GetCatalogue() { return m_catalogue; }
    void AddCommandButton(LPCTSTR category, const CZavuToolbarButton& button, int index = -1) {
        m_catalogue.AddCommandButton(category, button, index);
    }
    void CollectMenuCommands(CMenu* menu, BOOL withPopups, LPCTSTR category = nullptr, LPCTSTR path = nullptr) {
        m_catalogue.CollectMenuCommands(menu, withPopups, category, path);
    }
    void BuildCategoriesFromMenus() { m_catalogue.BuildCategoriesFromMenus(); }
    void AddUserToolCommands(LPCTSTR category) { m_catalogue.AddUserToolCommands(category); }
    LPCTSTR GetCommandName(UINT command) const { return m_catalogue.GetCommandName(command); }

    // ---- for the pages ----

    /// The item data are the categories' lists of buttons. `addEmpty`: also categories without a command of their own.
    void FillCategoryCombo(CComboBox& combo, BOOL addEmpty = TRUE);
    void FillCategoryList(CListBox& list, BOOL addEmpty = TRUE);
    /// All commands by name, with their numbers as item data.
    virtual void FillCommandsListBox(CListBox& list) const;
    static int CountCommandsWithText(LPCTSTR text, const CZavuButtonList& buttons);
    /// A text that several commands of the list share is replaced by one that tells the menu too.
    CString GetNameInList(const CZavuToolbarButton& button, const CZavuButtonList& category) const;
    /// What the frame says about the command; empty for none.
    CString GetCommandDescription(UINT command) const;
    /// The user has made, renamed or deleted a tool, and all lists of commands follow.
    void OnToolsChanged();
    UINT GetFlags() const { return m_nFlags; }
    /// Null when it is gone.
    CFrameWnd* GetFrame() const;

    /// While it is on, toolbars and menus are there to be changed, and all else in the frame is disabled.
    void EnableCustomizeMode(BOOL on);
    void OnToolBarVisibilityChanged(CZavuToolBar* bar, BOOL visible) override;
    void OnToolBarDestroyed(CZavuToolBar* bar) override;

    // ---- for sheets of one's own ----

    /// Before the tools are listed.
    virtual void OnInitToolsPage() {}
    // Either may be null.
    virtual void OnBeforeChangeTool(CZavuUserTool* /*current*/) {}
    virtual void OnAfterChangeTool(CZavuUserTool* /*chosen*/) {}
    /// FALSE keeps the user on the page of tools.
    virtual BOOL CheckToolsValidity(const CZavuUserToolsManager::Tools&) { return TRUE; }
    /// FALSE: the command does not get the key.
    virtual BOOL OnAssignKey(ACCEL*) { return TRUE; }
    /// Lets the user paint in the bitmap. 0 or less bits per pixel are those of the bitmap. FALSE: cancelled.
    virtual BOOL EditButtonImage(CWnd* parent, CBitmap* bitmap, int bitsPerPixel = -1);

    BOOL OnInitDialog() override;
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;

protected:
    void PostNcDestroy() override;

    int OnCreate(LPCREATESTRUCT create);
    void OnEnable(BOOL enable);
    BOOL OnHelpInfo(HELPINFO* info);
    void OnContextMenu(CWnd* window, CPoint screen);
    DECLARE_MESSAGE_MAP()

private:
    void AddPages(CFrameWnd* frame, BOOL autoFromMenus, const PageClasses* customPages);
    void AddOwnPage(CPropertyPage* page, bool isOffered);
    template <class Control>
    void FillCategories(Control& control, BOOL addEmpty);
    void PlaceHelpButton(int top);
    void AskForHelp();
    void DisableOthers(const CFrameWnd& frame);
    void EnableFrame(BOOL enable);

    CZavuCommandCatalogue m_catalogue;
    CZavuWeakPtr<CWnd> m_pFrame;
    UINT m_nFlags;
    // Pages belong to the sheet, also those that are not shown.
    std::unique_ptr<CZavuCustomizePage> m_pCommandsPage;
    std::unique_ptr<CZavuToolbarsPage> m_pToolbarsPage;
    std::unique_ptr<CZavuKeyboardPage> m_pKeyboardPage;
    std::unique_ptr<CZavuMenuPage> m_pMenuPage;
    std::unique_ptr<CZavuMousePage> m_pMousePage;
    std::unique_ptr<CZavuOptionsPage> m_pOptionsPage;
    std::unique_ptr<CZavuToolsPage> m_pToolsPage;
    std::vector<std::unique_ptr<CPropertyPage>> m_customPages;
    CZavuButton m_btnHelp;
    std::vector<HWND> m_disabled;   ///< by this sheet
    bool m_bFrameDisabled = false;  ///< by a dialog over this sheet
    bool m_bDeletesItself = false;
};

/// The sheet that is open; null when there is none.
inline CZavuToolbarCustomize* g_pActiveCustomizeSheet = nullptr;
