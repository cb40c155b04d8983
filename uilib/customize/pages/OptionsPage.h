#pragma once

#include "platform/app/controls/Button.h"
#include "platform/app/controls/Static.h"
#include "platform/app/dialogs/PropertyPage.h"

/// The page "Options": settings of all toolbars and menus, which each click changes at once.
class CZavuOptionsPage : public CPropertyPage {
    DECLARE_DYNCREATE(CZavuOptionsPage)

public:
    /// Without a menu bar, nothing is said about menus.
    explicit CZavuOptionsPage(BOOL hasMenuBar = FALSE);

    BOOL OnInitDialog() override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    void OnScreenTipsClicked();
    void OnShortcutKeysClicked();
    void OnLargeIconsClicked();
    void OnBarLookClicked();
    void OnRecentlyUsedClicked();
    void OnFullMenusDelayClicked();
    void OnResetUsageClicked();
    DECLARE_MESSAGE_MAP()

private:
    static void Remove(CWnd& control);

    CButton m_btnBarLook;
    CButton m_btnLargeIcons;
    CButton m_btnRecentlyUsed;
    CButton m_btnResetUsage;
    CStatic m_wndUsageTitle;
    CStatic m_wndUsageLine;
    CButton m_btnFullMenusDelay;
    CButton m_btnShortcutKeys;
    // As they were when the page was made.
    BOOL m_bScreenTips;
    BOOL m_bShortcutKeys;
    BOOL m_bRecentlyUsed;
    BOOL m_bFullMenusDelay;
    BOOL m_bLargeIcons;
    BOOL m_bBarLook;
    BOOL m_bHasMenuBar;
};
