#include "uilib/toolbars/menus/MenuBar.h"

#include <algorithm>

#include "platform/app/frames/MultiDocTemplate.h"
#include "platform/app/mdi/MDIChildWnd.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/docking/bars/DockBarRow.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/buttons/ToolbarMenuButtonsButton.h"
#include "uilib/toolbars/buttons/ToolbarSystemMenuButton.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/Templates.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"
#include "uilib/toolbars/menus/MenuHash.h"
#include "uilib/toolbars/menus/MenuIdPool.h"
#include "uilib/toolbars/menus/MenuItem.h"
#include "uilib/toolbars/menus/PopupMenu.h"
#include "uilib/toolbars/res/resource.h"

IMPLEMENT_SERIAL(CZavuMenuBar, CZavuToolBar, VERSIONABLE_SCHEMA | 1)

BEGIN_MESSAGE_MAP(CZavuMenuBar, CZavuToolBar)
ON_WM_CREATE()
ON_WM_SETTINGCHANGE()
ON_WM_SETFOCUS()
ON_WM_KILLFOCUS()
ON_WM_CANCELMODE()
ON_WM_LBUTTONDBLCLK()
ON_WM_TIMER()
END_MESSAGE_MAP()

namespace {

bool BelongsToChild(const CZavuToolbarButton* button) {
    return dynamic_cast<const CZavuToolbarMenuButtonsButton*>(button) ||
           dynamic_cast<const CZavuToolbarSystemMenuButton*>(button);
}

}  // namespace

CZavuMenuBar::CZavuMenuBar() {
    bExclusiveRow = TRUE;
    bPermanent = TRUE;
}

CZavuMenuBar::~CZavuMenuBar() {
    DestroyWindow();
    if (bRemoveHashOnDestroy) {
        menuHash.RemoveMenu(hMenu);
    }
    menuHash.RemoveMenu(hDefaultMenu);
    ::DestroyMenu(hDefaultMenu);
}

BOOL CZavuMenuBar::Create(CWnd* parent, DWORD style, UINT id) {
    pParentFrame = parent;
    return CZavuToolBar::Create(parent, style, id);
}

BOOL CZavuMenuBar::CreateEx(CWnd* parent, DWORD controlStyle, DWORD style, CRect borders, UINT id) {
    pParentFrame = parent;
    return CZavuToolBar::CreateEx(parent, controlStyle, style, borders, id);
}

int CZavuMenuBar::OnCreate(LPCREATESTRUCT create) {
    if (CZavuToolBar::OnCreate(create) == -1) {
        return -1;
    }
    auto* site = dynamic_cast<CZavuMenuSite*>(pParentFrame.Get());
    site = site ? site : dynamic_cast<CZavuMenuSite*>(GetParentFrame());
    if (site) {
        site->OnSetMenuBar(this);
    }
    SetWindowText(LibraryString(IDS_ZAVU_MENU_BAR));
    SetBarStyle(GetBarStyle() | CBRS_HIDE_INPLACE);
    CalcSysButtonSize();
    return 0;
}

void CZavuMenuBar::OnSettingChange(UINT flags, LPCTSTR section) {
    CZavuToolBar::OnSettingChange(flags, section);
    CalcSysButtonSize();
    RedrawAll();
}

bool CZavuMenuBar::IsHidingRareCommands() {
    return bRecentlyUsedMenus && !bShowAllCommands && commandUsage.HasEnoughStatistics();
}

CFont& CZavuMenuBar::GetMenuFont(BOOL horizontal) {
    return horizontal ? GlobalData().fontRegular : GlobalData().fontVert;
}

// ---- menus ----

BOOL CZavuMenuBar::FindMenuItemText(HMENU menu, UINT command, CString& text) {
    for (int position = 0; IsRealCommand(command) && position < ::GetMenuItemCount(menu); ++position) {
        if (::GetMenuItemID(menu, position) == command) {
            text = MenuItemText(menu, position);
            return TRUE;
        }
        if (const HMENU subMenu = ::GetSubMenu(menu, position); subMenu && FindMenuItemText(subMenu, command, text)) {
            return TRUE;
        }
    }
    return FALSE;
}

void CZavuMenuBar::UpdateMDIChildrenMenus(CMultiDocTemplate* documents) {
    for (CFrameWnd* const frame : GetFramesOf(*documents)) {
        if (auto* const child = dynamic_cast<CMDIChildWnd*>(frame)) {
            child->SetHandles(documents->m_hMenuShared, documents->m_hAccelTable);
        }
    }
}

BOOL CZavuMenuBar::CreateFromMenu(HMENU menu, BOOL isDefaultMenu, BOOL force) {
    if (!::IsMenu(menu)) {
        return FALSE;
    }
    if (GetFocus() == this) {
        windows::ReturnKeyboard();
    }
    if (isDefaultMenu) {
        hDefaultMenu = menu;
    }
    const BOOL wasMaximized = bChildMaximized;
    const bool isSwitch = menu != hMenu || bCustomizeMode || force;
    // The buttons of a maximized child are made anew in any case: it may be another child.
    SetMaximizeMode(FALSE, nullptr, FALSE);
    if (isSwitch) {
        if (g_pMenuIdPool && hMenu) {
            g_pMenuIdPool->ResetFromMenu(hMenu);
        }
        StoreSet(hMenu);
        TakeSet(menu, force != FALSE);
    }
    if (wasMaximized) {
        RestoreMaximizeMode(FALSE);
    }
    if (m_hWnd && (isSwitch || wasMaximized)) {
        RecalcLayout();
    }
    RebuildAccelerationKeys();
    if (m_hWnd && !bExclusiveRow) {
        AdjustSizeToLayout();
    }
    return TRUE;
}

std::unique_ptr<CZavuToolbarButton> CZavuMenuBar::MakeTitle(HMENU menu, int position) const {
    const CZavuMenuItem item(menu, position);
    std::unique_ptr<CZavuToolbarButton> title;
    if (item.subMenu) {
        std::unique_ptr<CObject> made(pMenuButtonClass->CreateObject());
        auto button =
            dynamic_cast<CZavuToolbarMenuButton*>(made.get())
                ? std::unique_ptr<CZavuToolbarMenuButton>(static_cast<CZavuToolbarMenuButton*>(made.release()))
                : std::make_unique<CZavuToolbarMenuButton>();
        button->strText = item.text;
        button->CreateFromMenu(item.subMenu);
        button->SetTearOff(item.tearOffId);
        title = std::move(button);
    } else {
        title = std::make_unique<CZavuToolbarButton>(item.command, -1, item.text);
        title->nStyle = item.command == 0 ? TBBS_SEPARATOR : 0;
    }
    title->bShowText = !title->IsSeparator();
    title->bShowImage = FALSE;
    return title;
}

void CZavuMenuBar::BuildFromMenu() {
    if (g_pMenuIdPool) {
        g_pMenuIdPool->AssignIdsToMenu(hMenu);
    }
    auto chevron = CopyChevron();
    RemoveAllButtons();
    for (int position = 0; position < ::GetMenuItemCount(hMenu); ++position) {
        if (auto title = MakeTitle(hMenu, position); title->IsSeparator()) {
            InsertSeparator();
        } else {
            InsertButton(std::move(title));
        }
    }
    if (nHelpComboId != 0 && CommandToIndex(nHelpComboId) < 0) {
        InsertButton(std::make_unique<CZavuHelpComboBoxButton>(nHelpComboId, GlobalData().Scale(nHelpComboWidth),
                                                               strHelpComboPrompt));
    }
    AppendChevron(std::move(chevron));
}

CZavuHelpComboBoxButton* CZavuMenuBar::GetHelpCombobox() const {
    return dynamic_cast<CZavuHelpComboBoxButton*>(FindHelpCombo());
}

CZavuToolbarButton* CZavuMenuBar::FindHelpCombo() const {
    const int index = nHelpComboId != 0 ? CommandToIndex(nHelpComboId) : -1;
    return index > 0 && GetButton(index)->HasControlWindow() ? GetButton(index) : nullptr;
}

int CZavuMenuBar::GetPopupDirection(const CZavuToolbarButton* button) const {
    const int index = ButtonToIndex(button);
    const auto firstWrap = std::ranges::find_if(buttons, [](const auto& each) { return each->bWrap; });
    if (index < 0 || !IsFloating() || firstWrap == buttons.end()) {
        return -1;
    }
    if (button->bWrap) {
        return CZavuPopupMenu::dropRight;
    }
    if (index == 0 || GetButton(index - 1)->bWrap) {
        return CZavuPopupMenu::dropLeft;
    }
    return index > firstWrap - buttons.begin() ? CZavuPopupMenu::dropBelow : CZavuPopupMenu::dropAbove;
}

BOOL CZavuMenuBar::IsMenuStyleButton(const CZavuToolbarButton* button) const {
    return bMenuMode || dynamic_cast<const CZavuToolbarMenuButton*>(button);
}

BOOL CZavuMenuBar::OnSetDefaultButtonText(CZavuToolbarButton* button) {
    return FindMenuItemText(hMenu, button->nCommandId, button->strText) || CZavuToolBar::OnSetDefaultButtonText(button);
}

// ---- a maximized child window ----

void CZavuMenuBar::SetMaximizeMode(BOOL maximize, CWnd* child, BOOL recalcLayout) {
    const bool isWanted = maximize && child;
    if (maximize ? bChildMaximized : !bChildMaximized) {
        return;
    }
    if (isWanted) {
        InsertChildButtons(*child);
    } else {
        RemoveChildButtons();
    }
    bChildMaximized = isWanted;
    if (recalcLayout && m_hWnd) {
        RecalcLayout();
        if (!bExclusiveRow) {
            AdjustSizeToLayout();
        }
    }
}

void CZavuMenuBar::RestoreMaximizeMode(BOOL recalcLayout) {
    SetMaximizeMode(TRUE, CZavuToolbarSystemMenuButton::GetActiveChild(pParentFrame), recalcLayout);
}

void CZavuMenuBar::InsertChildButtons(const CWnd& child) {
    const DWORD style = child.GetStyle();
    hSysMenu = style & WS_SYSMENU ? ::GetSystemMenu(child.m_hWnd, FALSE) : nullptr;
    nSysButtons = 0;
    if (!hSysMenu) {
        return;
    }
    hSysIcon = CZavuToolbarSystemMenuButton::GetIconOf(child);
    InsertButton(std::make_unique<CZavuToolbarSystemMenuButton>(hSysMenu, hSysIcon), 0);

    const auto append = [&](UINT command, bool isEnabled) {
        auto button = std::make_unique<CZavuToolbarMenuButtonsButton>(command);
        button->nStyle = isEnabled ? 0 : TBBS_DISABLED;
        FindMenuItemText(hSysMenu, command, button->m_strName);
        nSysButtons += InsertButton(std::move(button)) >= 0 ? 1 : 0;
    };
    if (style & WS_MINIMIZEBOX) {
        append(SC_MINIMIZE, true);
    }
    if (style & WS_MAXIMIZEBOX) {
        append(SC_RESTORE, true);
    }
    append(SC_CLOSE, CZavuToolbarSystemMenuButton::AllowsClosing(hSysMenu));
}

void CZavuMenuBar::RemoveChildButtons() {
    for (int index = GetCount() - 1; index >= 0; --index) {
        if (BelongsToChild(GetButton(index))) {
            RemoveButton(index);
        }
    }
    nSavedSysButtons = std::exchange(nSysButtons, 0);
}

CZavuToolbarSystemMenuButton* CZavuMenuBar::GetSystemMenuButton() const {
    return dynamic_cast<CZavuToolbarSystemMenuButton*>(GetButton(0));
}

void CZavuMenuBar::CalcSysButtonSize() {
    const int side = ::GetSystemMetrics(SM_CXMENUSIZE) - 2 * ::GetSystemMetrics(SM_CXEDGE);
    sizeSysButton = CSize(side + ::GetSystemMetrics(SM_CXEDGE), side);
}

BOOL CZavuMenuBar::OnClick(CZavuToolbarButton* button) {
    const auto* const childButton = dynamic_cast<CZavuToolbarMenuButtonsButton*>(button);
    if (!childButton) {
        return FALSE;
    }
    if (CMDIChildWnd* const child = CZavuToolbarSystemMenuButton::GetActiveChild(pParentFrame)) {
        child->SendMessage(WM_SYSCOMMAND, childButton->nSysCommand);
    } else {
        ::MessageBeep(static_cast<UINT>(-1));
    }
    return TRUE;
}

// ---- layout ----

void CZavuMenuBar::UpdateHaveButtonImages() {
    bHaveButtonImages = std::ranges::any_of(buttons, [](const auto& each) {
        return each->HasImage() && !each->IsSeparator() && !BelongsToChild(each.get());
    });
}

CSize CZavuMenuBar::GetTitleSize() const {
    const int less = GlobalData().Scale(2);
    return bHaveButtonImages ? GetButtonSize() : GetMenuButtonSize() - CSize(less, less);
}

int CZavuMenuBar::GetRowHeight() const {
    return std::max<int>(GetTitleSize().cy,
                         IsHorizontal() ? GlobalData().nTextHeightHorz : GlobalData().nTextHeightVert);
}

int CZavuMenuBar::GetColumnWidth() const {
    return GetTitleSize().cx;
}

int CZavuMenuBar::CalcMaxButtonHeight() {
    UpdateHaveButtonImages();
    return GetRowHeight();
}

int CZavuMenuBar::GetAvailableExpandSize() const {
    constexpr int kAnyRow = 0xFFFF;
    return bExclusiveRow ? kAnyRow : CZavuToolBar::GetAvailableExpandSize();
}

CSize CZavuMenuBar::CalcFixedLayout(BOOL stretch, BOOL horizontal) {
    return buttons.empty() ? GetButtonSize() : CalcLayout((stretch ? LM_STRETCH : 0) | (horizontal ? LM_HORZ : 0));
}

CSize CZavuMenuBar::CalcLayout(DWORD mode, int length) {
    if (!GetDroppedDownMenu() && ::GetFocus() != m_hWnd) {
        ChangeHotButton(-1);
    }
    UpdateHaveButtonImages();
    if (IsFloating() || !bExclusiveRow) {
        return CZavuToolBar::CalcLayout(mode, length);
    }
    CRect row;
    if (pDockBarRow) {
        pDockBarRow->GetClientRect(row);
    }
    if (const CWnd* const owner = row.IsRectEmpty() ? GetOwner() : nullptr) {
        owner->GetClientRect(&row);
    }
    const bool isVertical = (mode & LM_VERTDOCK) || !(mode & LM_HORZ);
    const CSize borders = GetBordersSize(!isVertical);
    CSize size;
    if (isVertical) {
        size = CSize(CalcSize(TRUE).cx + borders.cx, row.Height());
    } else {
        WrapToolBar(row.Width() - borders.cx - 1);
        size = CSize(row.Width(), CalcSize(FALSE).cy + borders.cy);
    }
    RebuildAccelerationKeys();
    return size;
}

void CZavuMenuBar::AdjustLocations() {
    if (!m_hWnd) {
        return;
    }
    CZavuToolBar::AdjustLocations();
    const int right = PlaceChildButtons();
    if (CZavuToolbarButton* const combo = FindHelpCombo()) {
        combo->Show(IsHorizontal());
        const int left = right - GlobalData().Scale(nHelpComboWidth);
        combo->SetRect(IsHorizontal() ? CRect(left, combo->rect.top, right, combo->rect.bottom) : CRect());
    }
}

int CZavuMenuBar::PlaceChildButtons() {
    CRect client;
    GetClientRect(&client);
    CRect place(client.BottomRight() - sizeSysButton, sizeSysButton);
    place.OffsetRect(0, IsHorizontal() ? -std::max<int>(GetRowHeight() - sizeSysButton.cy, 0) / 2 : 0);
    int right = client.right;
    for (int index = GetCount() - 1; index >= 0; --index) {
        if (auto* const button = dynamic_cast<CZavuToolbarMenuButtonsButton*>(GetButton(index))) {
            button->Show(TRUE);
            button->SetRect(place);
            right = place.left;
            place -= IsHorizontal() ? CPoint(sizeSysButton.cx + 1, 0) : CPoint(0, sizeSysButton.cy + 1);
        }
    }
    return right;
}

// ---- customizing ----

void CZavuMenuBar::OnCustomizeMode(BOOL on) {
    CZavuToolBar::OnCustomizeMode(on);
    if (on) {
        NoteUnchanged();
    } else {
        StoreSet(hMenu);
    }
    if (on ? bHiddenUntilAlt : bAltHideSuspended) {
        bAltHideSuspended = on;
        SetHiddenUntilAlt(!on);
    }
}

int CZavuMenuBar::FindDropIndex(CPoint point, CRect& marker) const {
    const int index = CZavuToolBar::FindDropIndex(point, marker);
    if (index == 0 && GetSystemMenuButton()) {
        return -1;
    }
    const CZavuToolbarButton* const combo = FindHelpCombo();
    const int end = combo ? ButtonToIndex(combo) : GetRegularEnd();
    if (index <= end || end == 0) {
        return std::min(index, end);
    }
    const CRect last = GetButton(end - 1)->rect;
    CZavuToolBar::FindDropIndex(last.BottomRight() - CSize(1, IsHorizontal() ? last.Height() / 2 : 1), marker);
    return end;
}
