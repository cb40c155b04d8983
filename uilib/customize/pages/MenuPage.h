#pragma once

#include "platform/app/controls/Button.h"
#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/Static.h"
#include "platform/app/dialogs/PropertyPage.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/toolbars/CustomizeHost.h"

class CZavuMenuBar;

/// The page "Menu": the menu bar shows any of the program's menus, and a context menu floats beside it, so that the
/// user can drag commands into them. Both can be reset.
class CZavuMenuPage : public CPropertyPage, public CZavuCustomizeHost {
    DECLARE_DYNCREATE(CZavuMenuPage)

public:
    /// With `autoFromMenus` the menus of all kinds of documents are offered.
    explicit CZavuMenuPage(CFrameWnd* frame = nullptr, BOOL autoFromMenus = FALSE);

    BOOL ShowTemplateMenu(CMultiDocTemplate* documents, BOOL saveCurrent) override;
    void OnContextMenuClosed(CZavuPopupMenu* popup) override;

    BOOL OnInitDialog() override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    void OnSelectApplicationMenu();
    void OnSelectContextMenu();
    void OnResetApplicationMenuClicked();
    void OnResetContextMenuClicked();
    /// Keeps the place and the items of the one that is open.
    void StoreContextMenu();
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    void ListMenus();
    void ListContextMenus();
    CFrameWnd* GetFrame() const;
    CMultiDocTemplate* GetTemplate(int index) const;
    void ShowOnMenuBar(HMENU menu);
    /// Null: it cannot be loaded, and nothing has changed.
    HMENU ReplaceMenu(CMultiDocTemplate* documents);

    CStatic m_wndAnimationLabel;
    CComboBox m_wndAnimations;
    CButton m_btnShadows;
    CButton m_wndContextGroup;
    CStatic m_wndContextHint;
    CButton m_btnContextReset;
    CStatic m_wndContextLabel;
    CComboBox m_wndContextMenus;
    CStatic m_wndIcon;
    CComboBox m_wndMenus;  ///< the item data are the templates, 0 for the default menu
    CString m_strDescription;
    CString m_strContextMenu;
    CString m_strMenu;
    int m_nAnimation;
    BOOL m_bShadows;

    CZavuWeakPtr<CZavuMenuBar> m_pMenuBar;
    HMENU m_hCurrentMenu = nullptr;  ///< the bar shows it again in the end
    CZavuWeakPtr<CZavuPopupMenu> m_pContextMenu;
    UINT m_nContextMenuId = 0;
    BOOL m_bAutoFromMenus;
    CZavuWeakPtr<CWnd> m_pFrame;

    static inline CPoint m_ptContextMenu;  ///< where the last one was
};
