#include "uilib/customize/pages/OptionsPage.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/customize/pages/Questions.h"
#include "uilib/customize/res/resource.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/menus/MenuBar.h"

IMPLEMENT_DYNCREATE(CZavuOptionsPage, CPropertyPage)

BEGIN_MESSAGE_MAP(CZavuOptionsPage, CPropertyPage)
ON_BN_CLICKED(IDC_ZAVU_SCREEN_TIPS, OnScreenTipsClicked)
ON_BN_CLICKED(IDC_ZAVU_SHORTCUT_KEYS, OnShortcutKeysClicked)
ON_BN_CLICKED(IDC_ZAVU_LARGE_ICONS, OnLargeIconsClicked)
ON_BN_CLICKED(IDC_ZAVU_BAR_LOOK, OnBarLookClicked)
ON_BN_CLICKED(IDC_ZAVU_RECENTLY_USED, OnRecentlyUsedClicked)
ON_BN_CLICKED(IDC_ZAVU_FULL_MENUS_DELAY, OnFullMenusDelayClicked)
ON_BN_CLICKED(IDC_ZAVU_RESET_USAGE, OnResetUsageClicked)
END_MESSAGE_MAP()

CZavuOptionsPage::CZavuOptionsPage(BOOL hasMenuBar)
    : CPropertyPage(IDD_ZAVU_OPTIONS_PAGE),
      m_bScreenTips(CZavuToolBar::bShowTooltips),
      m_bShortcutKeys(CZavuToolBar::bShowShortcutKeys),
      m_bRecentlyUsed(CZavuMenuBar::bRecentlyUsedMenus),
      m_bFullMenusDelay(CZavuMenuBar::bShowAllMenusDelay),
      m_bLargeIcons(CZavuToolBar::bLargeIcons),
      m_bBarLook(CZavuVisualManager::GetInstance()->m_bBarLook),
      m_bHasMenuBar(hasMenuBar) {}

void CZavuOptionsPage::DoDataExchange(CDataExchange* exchange) {
    CPropertyPage::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_BAR_LOOK, m_btnBarLook);
    DDX_Control(exchange, IDC_ZAVU_LARGE_ICONS, m_btnLargeIcons);
    DDX_Control(exchange, IDC_ZAVU_RECENTLY_USED, m_btnRecentlyUsed);
    DDX_Control(exchange, IDC_ZAVU_RESET_USAGE, m_btnResetUsage);
    DDX_Control(exchange, IDC_ZAVU_USAGE_TITLE, m_wndUsageTitle);
    DDX_Control(exchange, IDC_ZAVU_USAGE_LINE, m_wndUsageLine);
    DDX_Control(exchange, IDC_ZAVU_FULL_MENUS_DELAY, m_btnFullMenusDelay);
    DDX_Control(exchange, IDC_ZAVU_SHORTCUT_KEYS, m_btnShortcutKeys);
    DDX_Check(exchange, IDC_ZAVU_SCREEN_TIPS, m_bScreenTips);
    DDX_Check(exchange, IDC_ZAVU_SHORTCUT_KEYS, m_bShortcutKeys);
    DDX_Check(exchange, IDC_ZAVU_RECENTLY_USED, m_bRecentlyUsed);
    DDX_Check(exchange, IDC_ZAVU_FULL_MENUS_DELAY, m_bFullMenusDelay);
    DDX_Check(exchange, IDC_ZAVU_LARGE_ICONS, m_bLargeIcons);
    DDX_Check(exchange, IDC_ZAVU_BAR_LOOK, m_bBarLook);
}

void CZavuOptionsPage::Remove(CWnd& control) {
    control.ShowWindow(SW_HIDE);
    control.EnableWindow(FALSE);
}

BOOL CZavuOptionsPage::OnInitDialog() {
    CPropertyPage::OnInitDialog();
    m_btnShortcutKeys.EnableWindow(m_bScreenTips);
    m_btnFullMenusDelay.EnableWindow(m_bRecentlyUsed);
    // Only the commands that are always shown can make the others count as rarely used.
    if (CZavuToolBar::alwaysShownCommands.empty() || !m_bHasMenuBar) {
        for (CWnd* const control : std::initializer_list<CWnd*>{&m_btnRecentlyUsed, &m_btnResetUsage, &m_wndUsageTitle,
                                                                &m_wndUsageLine, &m_btnFullMenusDelay}) {
            Remove(*control);
        }
    }
    const auto* const sheet = dynamic_cast<const CZavuToolbarCustomize*>(GetParentSheet());
    const UINT flags = sheet ? sheet->GetFlags() : 0;
    if (!(flags & CZavuToolbarCustomize::kBarLook)) {
        Remove(m_btnBarLook);
    }
    if (flags & CZavuToolbarCustomize::kNoLargeIcons) {
        Remove(m_btnLargeIcons);
        m_bLargeIcons = FALSE;
        UpdateData(FALSE);
    }
    return TRUE;
}

void CZavuOptionsPage::OnScreenTipsClicked() {
    UpdateData(TRUE);
    CZavuToolBar::bShowTooltips = m_bScreenTips;
    m_btnShortcutKeys.EnableWindow(m_bScreenTips);
}

void CZavuOptionsPage::OnShortcutKeysClicked() {
    UpdateData(TRUE);
    CZavuToolBar::bShowShortcutKeys = m_bShortcutKeys;
}

void CZavuOptionsPage::OnLargeIconsClicked() {
    UpdateData(TRUE);
    CZavuToolBar::ApplyGlobalSizes(m_bLargeIcons);
}

void CZavuOptionsPage::OnBarLookClicked() {
    UpdateData(TRUE);
    CZavuVisualManager::GetInstance()->SetBarLookFlag(m_bBarLook);
    if (CWnd* const main = AfxGetMainWnd()) {
        main->RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);
    }
}

void CZavuOptionsPage::OnRecentlyUsedClicked() {
    UpdateData(TRUE);
    m_btnFullMenusDelay.EnableWindow(m_bRecentlyUsed);
    CZavuMenuBar::bRecentlyUsedMenus = m_bRecentlyUsed;
}

void CZavuOptionsPage::OnFullMenusDelayClicked() {
    UpdateData(TRUE);
    CZavuMenuBar::bShowAllMenusDelay = m_bFullMenusDelay;
}

void CZavuOptionsPage::OnResetUsageClicked() {
    if (IsConfirmed(*this, LibraryString(IDS_ZAVU_RESET_USAGE_PROMPT), 0)) {
        CZavuToolBar::commandUsage.ClearCounts();
    }
}
