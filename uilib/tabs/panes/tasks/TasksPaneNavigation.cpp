// The pages of a tasks pane, and the user's ways between them.

#include "uilib/docking/CaptionMenuButton.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/tabs/panes/PaneParts.h"
#include "uilib/tabs/panes/res/resource.h"
#include "uilib/tabs/panes/tasks/TaskPaneMiniFrameWnd.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/tabs/panes/tasks/TasksPaneButtons.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"
#include "uilib/toolbars/menus/PopupMenuBar.h"

namespace {

constexpr std::size_t kHistoryLimit = 10;
constexpr UINT kToolBarId = 1;

/// The text of a navigation button's tooltip; 0 for any other button.
UINT TipOf(UINT hitCode) {
    switch (hitCode) {
        case CZavuTasksPane::kHitBack:
            return ID_ZAVU_NAVIGATE_BACK;
        case CZavuTasksPane::kHitForward:
            return ID_ZAVU_NAVIGATE_FORWARD;
        case CZavuTasksPane::kHitOtherPages:
            return ID_ZAVU_NAVIGATE_OTHER;
        default:
            return 0;
    }
}

/// The entries of the menus of pages share one command, so only their position tells them apart. It is used once.
int TakeChosenEntry() {
    return std::exchange(CZavuPopupMenuBar::lastCommandIndex, -1);
}

}  // namespace

// ---- pages ----

int CZavuTasksPane::AddPage(LPCTSTR name) {
    m_Pages.push_back(std::make_unique<CZavuTasksPanePage>(name, this));
    RebuildMenu();
    if (GetPageCount() == 2) {
        // Now there is a choice, and the caption gets its buttons.
        UpdateCaption();
    }
    return GetPageCount() - 1;
}

CString CZavuTasksPane::GetPageName(int page) const {
    return ItemOf(m_Pages, page) ? ItemOf(m_Pages, page)->m_strName : CString();
}

void CZavuTasksPane::SetActivePage(int page) {
    if (page == GetActivePage() || !ItemOf(m_Pages, page)) {
        return;
    }
    SaveHistory(page);
    const int former = std::exchange(m_nHistoryPosition, GetHistorySize() - 1);
    ChangeActivePage(m_nHistoryPosition, former);
}

void CZavuTasksPane::SaveHistory(int page) {
    if (page == GetActivePage()) {
        return;
    }
    m_History.resize(static_cast<std::size_t>(m_nHistoryPosition) + 1);
    if (m_History.size() == kHistoryLimit) {
        m_History.erase(m_History.begin());
        --m_nHistoryPosition;
    }
    m_History.push_back(page);
}

bool CZavuTasksPane::MoveInHistory(int steps) {
    const int position = m_nHistoryPosition + steps;
    if (position < 0 || position >= GetHistorySize()) {
        return false;
    }
    ChangeActivePage(position, std::exchange(m_nHistoryPosition, position));
    return true;
}

void CZavuTasksPane::ListHistory(int step, CStringList& names) const {
    names.RemoveAll();
    for (int position = m_nHistoryPosition + step; position >= 0 && position < GetHistorySize(); position += step) {
        names.AddTail(GetPageName(m_History[static_cast<std::size_t>(position)]));
    }
}

void CZavuTasksPane::ChangeActivePage(int position, int formerPosition) {
    const int former = m_History.at(static_cast<std::size_t>(formerPosition));
    // A jump through the history may land on the same page; its menus change all the same.
    if (m_History.at(static_cast<std::size_t>(position)) == former) {
        RebuildMenu();
        return;
    }
    if (m_hWnd) {
        DropHotItem();
        m_pAnimatedGroup = nullptr;
        for (const CZavuTasksPaneGroup* group : GetGroupsOf(former)) {
            for (const CZavuTasksPaneTask* task : PointersTo(group->m_Tasks)) {
                if (task->m_hWindow) {
                    ::ShowWindow(task->m_hWindow, SW_HIDE);
                }
            }
        }
        UpdateCaption();
    }
    OnActivePageChanged();
    RebuildMenu();
    m_nScrollOffset = 0;
    RecalcLayout(TRUE);
    if (m_Selected) {
        SelectFirstItem();
    }
}

// ---- the caption ----

void CZavuTasksPane::SetCaption(LPCTSTR text) {
    m_strCaption = text;
    // The caption is the name of a page that is alone.
    if (GetPageCount() == 1) {
        m_Pages.front()->m_strName = m_strCaption;
    }
    if (m_hWnd) {
        SetWindowText(m_strCaption);
        UpdateCaption();
    }
}

LRESULT CZavuTasksPane::OnSetText(WPARAM wParam, LPARAM text) {
    const LRESULT result = CZavuDockingControlBar::OnSetText(wParam, text);
    if (text) {
        m_strCaption = reinterpret_cast<LPCTSTR>(text);
    }
    return result;
}

void CZavuTasksPane::UpdateCaption() {
    if (IsToolBox() || !m_hWnd) {
        return;
    }
    const CString caption = m_strCaption;
    const CString page = GetPageName(GetActivePage());
    SetWindowText(m_bToolBarEnabled || IsNavigationToolbarNeeded() || GetPageCount() > 1 ? caption : page);
    // The name of a page does not become the pane's own.
    m_strCaption = caption;
    m_wndToolBar.UpdateMenuButtonText(page);
    if (CZavuMiniFrameWnd* frame = GetParentMiniFrame()) {
        frame->SetWindowPos(nullptr, 0, 0, 0, 0, kReframeOnly);
    } else {
        Reframe();
    }
}

void CZavuTasksPane::SetCaptionButtons() {
    CZavuDockingControlBar::SetCaptionButtons();
    for (const UINT hitCode : {kHitBack, kHitForward, kHitOtherPages}) {
        m_captionButtons.m_buttons.push_back(CZavuTaskPaneMiniFrameWnd::MakeNavigationButton(hitCode));
    }
    m_captionButtons.UpdateTools();
}

void CZavuTasksPane::DrawCaption(CDC* dc, CRect caption) {
    for (const auto& button : m_captionButtons.m_buttons) {
        if (TipOf(button->m_nHitCode) != 0 && (GetPageCount() < 2 || m_bToolBarEnabled)) {
            button->m_bInvisible = TRUE;
        }
    }
    EnableHistoryButtons();
    UpdateCaptionButtonTips();
    CZavuDockingControlBar::DrawCaption(dc, caption);
}

void CZavuTasksPane::EnableHistoryButtons() {
    EnableCaptionButton(kHitBack, IsBackButtonEnabled());
    EnableCaptionButton(kHitForward, IsForwardButtonEnabled());
}

void CZavuTasksPane::OnCaptionButtonPressed(UINT hitCode) {
    if (hitCode == kHitBack) {
        OnPressBackButton();
    } else if (hitCode == kHitForward) {
        OnPressForwardButton();
    } else if (hitCode == kHitOtherPages) {
        m_bCaptionMenuOpen = true;
        OnPressOtherButton(dynamic_cast<CZavuCaptionMenuButton*>(FindButtonByHitCode(hitCode)), this);
        m_bCaptionMenuOpen = false;
    }
}

void CZavuTasksPane::OnTrackCaptionButtons(CPoint point) {
    if (!m_bCaptionMenuOpen) {
        CZavuDockingControlBar::OnTrackCaptionButtons(point);
    }
}

void CZavuTasksPane::StopCaptionButtonsTracking() {
    if (!m_bCaptionMenuOpen) {
        CZavuDockingControlBar::StopCaptionButtonsTracking();
    }
}

BOOL CZavuTasksPane::OnNeedTipText(UINT id, NMHDR* header, LRESULT* result) {
    const CZavuCaptionButton* const button = m_captionButtons.GetAskedButton(header);
    const UINT tip = button ? TipOf(button->m_nHitCode) : 0;
    return tip != 0 ? CZavuCaptionButtons::AnswerToolTip(header, LibraryString(tip))
                    : CZavuDockingControlBar::OnNeedTipText(id, header, result);
}

// ---- menus and commands ----

HMENU CZavuTasksPane::CreatePagesMenu() const {
    CMenu menu;
    menu.CreatePopupMenu();
    for (int page = 0; page < GetPageCount(); ++page) {
        menu.AppendMenu(MF_STRING | (page == GetActivePage() ? MF_CHECKED : 0), ID_ZAVU_NAVIGATE_OTHER,
                        GetPageName(page));
    }
    return menu.Detach();
}

void CZavuTasksPane::RebuildMenu() {
    m_menuPages.DestroyMenu();
    m_menuPages.Attach(CreatePagesMenu());
    m_wndToolBar.RebuildHistoryMenus();
    EnableHistoryButtons();
}

void CZavuTasksPane::OnPressOtherButton(CZavuCaptionMenuButton* button, CWnd* owner) {
    if (!button) {
        return;
    }
    CMenu menu;
    menu.Attach(CreatePagesMenu());
    // The system's menus tell only the command, so there each entry gets its own.
    const bool isOfSystem = button->m_bSystemMenu || !contextMenuManager;
    for (int page = 0; isOfSystem && page < GetPageCount(); ++page) {
        MENUITEMINFO entry{};
        entry.cbSize = sizeof entry;
        entry.fMask = MIIM_ID;
        entry.wID = static_cast<UINT>(ID_ZAVU_NAVIGATE_OTHER + page);
        ::SetMenuItemInfo(menu.m_hMenu, static_cast<UINT>(page), TRUE, &entry);
    }
    const CZavuWeakPtr alive(this);
    const CZavuWeakPtr ownerAlive(owner);
    TakeChosenEntry();
    button->ShowMenu(menu.m_hMenu, owner);
    if (alive && ownerAlive && button->m_nMenuResult != 0) {
        SetActivePage(isOfSystem ? static_cast<int>(button->m_nMenuResult) - ID_ZAVU_NAVIGATE_OTHER
                                 : TakeChosenEntry());
    }
}

bool CZavuTasksPane::JumpByHistoryMenu(UINT command, int direction) {
    auto* const button =
        dynamic_cast<CZavuTasksPaneHistoryButton*>(m_wndToolBar.GetButton(m_wndToolBar.CommandToIndex(command)));
    const int entry = TakeChosenEntry();
    return button && button->TakeMenuUse() && entry >= 0 && MoveInHistory(direction * (entry + 1));
}

void CZavuTasksPane::OnBack() {
    if (!JumpByHistoryMenu(ID_ZAVU_NAVIGATE_BACK, -1)) {
        OnPressBackButton();
    }
}

void CZavuTasksPane::OnForward() {
    if (!JumpByHistoryMenu(ID_ZAVU_NAVIGATE_FORWARD, 1)) {
        OnPressForwardButton();
    }
}

void CZavuTasksPane::OnOther() {
    SetActivePage(TakeChosenEntry());
}

void CZavuTasksPane::OnUpdateClose(CCmdUI* ui) {
    if (const auto* const owner = dynamic_cast<CZavuTasksPane*>(GetOwner())) {
        ui->Enable(owner->CanBeClosed());
    }
}

// ---- the toolbar ----

BOOL CZavuTasksPane::IsNavigationToolbarNeeded() const {
    const CZavuMiniFrameWnd* const frame = m_hWnd ? GetParentMiniFrame() : nullptr;
    return (m_hWnd && GetParentTabbedBar()) || (frame && !dynamic_cast<const CZavuTaskPaneMiniFrameWnd*>(frame));
}

void CZavuTasksPane::EnableNavigationToolbar(BOOL enable, UINT bitmapId, CSize image, CSize button) {
    m_bToolBarEnabled = enable;
    m_nToolBarBitmap = bitmapId;
    m_sizeToolBarImage = image;
    m_sizeToolBarButton = button;
    if (CreateNavigationToolbar()) {
        SetCaptionButtons();
        Update();
    }
}

void CZavuTasksPane::EnableHistoryMenus(BOOL enable) {
    m_bHistoryMenus = enable;
    if (CreateNavigationToolbar()) {
        Update();
    }
}

BOOL CZavuTasksPane::CreateNavigationToolbar() {
    constexpr DWORD kStyle = CZavuToolBar::kDefaultStyle | CBRS_FLYBY | CBRS_TOOLTIPS;
    if (!m_hWnd || (!m_wndToolBar.m_hWnd && !m_wndToolBar.Create(this, kStyle, kToolBarId))) {
        return FALSE;
    }
    m_wndToolBar.SetBarStyle(m_wndToolBar.GetBarStyle() & ~CBRS_GRIPPER);
    m_wndToolBar.SetOwner(this);
    m_wndToolBar.bRouteCommandsViaFrame = FALSE;

    const bool isHighColor = GlobalData().HasHighColorImages();
    const auto programs = [this](CSize size, CSize usual) {
        return m_nToolBarBitmap && size != CSize() ? size : usual;
    };
    const CSize image = programs(m_sizeToolBarImage, isHighColor ? CSize(16, 16) : CSize(12, 12));
    const CSize button = programs(m_sizeToolBarButton, image + CSize(4, 4));
    m_wndToolBar.imagesLocked.Clear();
    m_wndToolBar.SetLockedSizes({GlobalData().ScaleRounded(button.cx), GlobalData().ScaleRounded(button.cy)}, image);
    if (m_nToolBarBitmap != 0) {
        m_wndToolBar.LoadBitmap(m_nToolBarBitmap, 0, 0, TRUE);
    } else {
        const CZavuLocalResource local;
        m_wndToolBar.LoadBitmap(isHighColor ? IDB_ZAVU_NAVIGATION_HIGH_COLOR : IDB_ZAVU_NAVIGATION, 0, 0, TRUE);
    }
    FillToolBar();
    return TRUE;
}

void CZavuTasksPane::FillToolBar() {
    m_wndToolBar.RemoveAllButtons();
    const auto addPlain = [this](UINT command) {
        m_wndToolBar.InsertButton(std::make_unique<CZavuTasksPaneNavigateButton>(
            command, static_cast<int>(command - ID_ZAVU_NAVIGATE_BACK), LibraryString(command)));
    };
    for (const UINT command : {ID_ZAVU_NAVIGATE_BACK, ID_ZAVU_NAVIGATE_FORWARD}) {
        if (m_bHistoryMenus) {
            m_wndToolBar.InsertButton(std::make_unique<CZavuTasksPaneHistoryButton>(
                command, static_cast<int>(command - ID_ZAVU_NAVIGATE_BACK), LibraryString(command)));
        } else {
            addPlain(command);
        }
    }
    addPlain(ID_ZAVU_NAVIGATE_HOME);
    m_wndToolBar.InsertSeparator();
    m_wndToolBar.InsertButton(std::make_unique<CZavuTasksPaneMenuButton>(m_menuPages.m_hMenu));
    addPlain(ID_ZAVU_NAVIGATE_CLOSE);
    m_wndToolBar.UpdateMenuButtonText(GetPageName(GetActivePage()));
    m_wndToolBar.RebuildHistoryMenus();
    m_wndToolBar.AdjustLocations();
}
