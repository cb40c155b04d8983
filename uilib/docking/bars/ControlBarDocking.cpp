// A control bar between its dock bar and its floating frame, and its menu.

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/floating/MultiMiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/tabs/BaseTabWnd.h"

using namespace docking;

namespace {

enum OptionsCommand { kFloat = -102, kDock = -103, kAutoHide = -104, kHide = -105, kTabbedDocument = -106 };

}  // namespace

BEGIN_MESSAGE_MAP(CZavuControlBar, CZavuBaseControlBar)
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_LBUTTONDBLCLK()
ON_WM_MOUSEMOVE()
ON_WM_CONTEXTMENU()
ON_WM_CANCELMODE()
ON_WM_CHAR()
ON_WM_DESTROY()
ON_WM_NCDESTROY()
END_MESSAGE_MAP()

CZavuControlBar::CZavuControlBar() : pMiniFrameClass(RUNTIME_CLASS(CZavuMiniFrameWnd)) {}

CZavuControlBar::~CZavuControlBar() {
    DestroyOwnWindow();
}

void CZavuControlBar::OnDestroy() {
    dragFrame.FinishDrag();
    ReleaseDrag();
    DestroyDragDummy();
    if (CZavuBaseTabbedBar* const tabbedBar = GetParentTabbedBar();
        tabbedBar && GetParent() == tabbedBar->GetTabWnd()) {
        tabbedBar->RemoveTab(this);
    }
    CZavuControlBar::UndockControlBar(TRUE);
    RemoveControlBarFromDockManager(this, FALSE);
    CZavuBaseControlBar::OnDestroy();
}

void CZavuControlBar::OnNcDestroy() {
    CZavuMiniFrameWnd::AddRemoveBarFromGlobalList(this, FALSE);
    if (auto* const frame = dynamic_cast<CZavuMiniFrameWnd*>(GetParent())) {
        frame->RemoveControlBar(this);
    }
    CZavuBaseControlBar::OnNcDestroy();
}

BOOL CZavuControlBar::IsTabbed() const {
    HWND tab = nullptr;
    const CZavuBaseTabWnd* const tabs = GetParentTabWnd(tab);
    // The tab window of a tabbed bar or a tabbed toolbar; any other one merely shows the bar.
    return tabs && (tab != m_hWnd || dynamic_cast<CZavuControlBar*>(tabs->GetParent()));
}

BOOL CZavuControlBar::CanBeTabbedDocument() const {
    const CZavuDockSite* const site = CZavuDockSite::Of(GetDockSite());
    return !IsAutoHideMode() && site && site->AllowsTabbedDocuments();
}

BOOL CZavuControlBar::IsBarAfterPoint(int x, int y) const {
    if (!pParentDockBar) {
        return TRUE;
    }
    const CRect window = ScreenRectOf(this);
    if (!pParentDockBar->IsHorizontal()) {
        return window.top > y;
    }
    return IsMirrored(pParentDockBar) ? window.right < x : window.left > x;
}

void CZavuControlBar::AdjustSizeToLayout() {
    const CSize size = CalcFixedLayout(FALSE, IsHorizontal());
    if (size == ScreenRectOf(this).Size()) {
        return;
    }
    SetBarRect(CRect(CPoint(), size), kSizeOnly);
    if (pParentDockBar && pDockBarRow) {
        UpdateFixedRect();
        pDockBarRow->ShiftControlBars(this);
        pParentDockBar->AdjustSiteLayout();
    }
}

// ---- the recent place ----

void CZavuControlBar::UpdateRecentDockedRect() {
    const CWnd* const tabbedBar = GetParentTabbedBar();
    CRect& place = recentDockInfo.GetRecentDockedRect(TRUE);
    place = ToClient(pParentDockBar ? pParentDockBar : GetDockSite(), ScreenRectOf(tabbedBar ? tabbedBar : this));
    if (pDockBarRow && m_ownPlace) {
        place += IsHorizontal() ? CSize(m_ownPlace->x - place.left, 0) : CSize(0, m_ownPlace->y - place.top);
    }
}

void CZavuControlBar::StoreRecentDockSiteInfo() {
    if (GetParentMiniFrame()) {
        return;
    }
    recentDockInfo.SetRow(pParentDockBar, pDockBarRow);
    UpdateRecentPlace();
}

DWORD CZavuControlBar::GetDockedSide() const {
    const CZavuBaseControlBar* holder = pParentDockBar;
    holder = holder ? holder : GetParentTabbedBar();
    const DWORD side = (holder ? holder : this)->GetCurrentAlignment();
    return IsOneSide(side) && !GetParentMiniFrame() ? side : recentDockInfo.m_dwAlignment;
}

void CZavuControlBar::UpdateRecentPlace() {
    if (const CZavuMiniFrameWnd* const frame = GetParentMiniFrame()) {
        recentDockInfo.m_rectFloating = frame->GetRectToSave();
        recentDockInfo.GetRecentDockedRect(FALSE) = ToClient(frame, ScreenRectOf(this));
        recentDockInfo.UpdateRowNumber();
        return;
    }
    if (IsAutoHideMode() || m_bTabbedDocument) {
        return;
    }
    UpdateRecentDockedRect();
    recentDockInfo.m_dwAlignment = GetDockedSide();
    if (pParentDockBar) {
        recentDockInfo.SetRow(pParentDockBar, pDockBarRow);
    }
}

void CZavuControlBar::DockToRecentPos(CZavuDockManager& manager) {
    recentDockInfo.FindSavedRow(manager);
    if (bRecentFloating) {
        ShowControlBar(GetRecentVisibleState(), TRUE, FALSE);
        return;
    }
    DockToSite(recentDockInfo.m_dockBar.Get(), nullptr, kDockToRecent);
    if (pParentDockBar && pDockBarRow) {
        pParentDockBar->ShowControlBar(this, GetRecentVisibleState(), TRUE, FALSE);
        pDockBarRow->ExpandStretchedBars();
    }
}

// ---- from one parent to another ----

void CZavuControlBar::UndockControlBar(BOOL delay) {
    if (CZavuDockBar* const dockBar = std::exchange(pParentDockBar, nullptr)) {
        dockBar->RemoveControlBar(this);
    }
    if (!delay) {
        AdjustDockingLayout();
    }
}

void CZavuControlBar::OnBeforeChangeParent(CWnd*, BOOL) {
    CZavuControlBar::UndockControlBar(TRUE);
}

void CZavuControlBar::OnAfterChangeParent(CWnd*) {
    UpdateFixedRect();
    if (!dynamic_cast<CZavuDockBar*>(GetParent())) {
        pParentDockBar = nullptr;
        pDockBarRow = nullptr;
    }
}

void CZavuControlBar::ChangeParent(CWnd* parent, int method) {
    CWnd* const former = GetParent();
    OnBeforeChangeParent(parent, TRUE);
    if (auto* const frame = dynamic_cast<CZavuMiniFrameWnd*>(GetParent()); frame && frame != parent) {
        // The frame's own handler is running, and it took the press: it stays until the drag ends.
        const bool isKept = method == kDockByMouse && !hWndDragDummy && frame->IsInDragMode() &&
                            !dynamic_cast<CZavuMultiMiniFrameWnd*>(frame);
        if (method == kDockByMouse || frame->GetControlBarCount() == 1) {
            frame->LeaveDragMode();
        }
        if (isKept) {
            hWndDragDummy = frame->m_hWnd;
        }
        frame->RemoveControlBar(this, FALSE, isKept);
    }
    if (parent && parent != GetParent()) {
        SetParent(parent);
    }
    if (!GetParentMiniFrame()) {
        nBarStyle &= ~CBRS_FLOATING;
    }
    OnAfterChangeParent(former);
}

// ---- docking ----

BOOL CZavuControlBar::OnBeforeDock(CZavuBaseControlBar**, const RECT*, int) {
    if (const CZavuMiniFrameWnd* const frame = GetParentMiniFrame()) {
        nPinState = frame->IsPinned();
    }
    return TRUE;
}

BOOL CZavuControlBar::DockToSite(CZavuBaseControlBar* dockBar, const RECT* rect, int method) {
    const CZavuWeakPtr self(this);
    if (!OnBeforeDock(&dockBar, rect, method)) {
        return FALSE;
    }
    const CZavuWeakPtr<CZavuBaseControlBar> target = dockBar;
    if (!Dock(dockBar, rect, method)) {
        return FALSE;
    }
    if (self) {
        OnAfterDock(pParentDockBar ? pParentDockBar : target.Get(), rect, method);
    }
    return TRUE;
}

BOOL CZavuControlBar::DockToDockBar(CZavuBaseControlBar* dockBar) {
    return DockToSite(dockBar, nullptr, kDockByMouse);
}

BOOL CZavuControlBar::Dock(CZavuBaseControlBar* target, const RECT* rect, int method) {
    CZavuDockBar* const dockBar =
        method == kDockToRecent ? recentDockInfo.m_dockBar.Get() : dynamic_cast<CZavuDockBar*>(target);
    if (method == kDockToRecent && !dockBar) {
        // It has never been docked.
        CZavuDockManager* const manager = GetSiteManager();
        if (manager) {
            manager->DockControlBar(this);
        }
        return manager != nullptr;
    }
    if (!CanBeDocked(dockBar) || !dockBar->CanAcceptBar(this)) {
        return FALSE;
    }
    const CRect window = ScreenRectOf(this);
    const CZavuMiniFrameWnd* const frame = GetParentMiniFrame();
    const bool dragGoesOn = method == kDockByMouse && IsShown(frame) && frame->IsInDragMode();
    AttachToDockBar(dockBar, method);
    dockBar->DockControlBar(this, method, method == kDockByMouse ? &window : rect);
    if (dragGoesOn) {
        StartDrag();
    }
    return TRUE;
}

void CZavuControlBar::AttachToDockBar(CZavuDockBar* dockBar, int method) {
    ChangeParent(dockBar, method);
    pParentDockBar = dockBar;
    SetBarStyle((GetBarStyle() & ~(CBRS_FLOATING | CBRS_ALIGN_ANY)) | CBRS_BORDER_ANY | dockBar->GetCurrentAlignment());
    SetCurrentAlignment(dockBar->GetCurrentAlignment());
}

// ---- floating ----

CZavuMiniFrameWnd* CZavuControlBar::CreateDefaultMiniFrame(CRect rect) {
    auto frame = MakeObject<CZavuMiniFrameWnd>(pMiniFrameClass);
    CWnd* const owner = GetDockSite() ? GetDockSite() : GetParentFrameOfWnd(this);
    if (!frame || !owner) {
        return nullptr;
    }
    frame->SetDockManager(CZavuGlobalUtils::GetDockManager(owner));
    return frame->Create(u"", WS_POPUP, rect, owner) ? frame.release() : nullptr;
}

CRect CZavuControlBar::GetFloatingRect() const {
    constexpr int kGap = 20;
    if (recentDockInfo.HasFloated()) {
        return recentDockInfo.m_rectFloating;
    }
    const CZavuBaseControlBar* const tabbedBar = GetParentTabbedBar();
    const CRect docked = ScreenRectOf(tabbedBar ? tabbedBar : this);
    CSize size = recentDockInfo.m_rectFloating.Size();
    if (!IsResizable()) {
        // A toolbar lies when it floats, below a caption.
        const auto [shorter, longer] = std::minmax({docked.Width(), docked.Height()});
        size = CSize(longer, shorter + 2 * ::GetSystemMetrics(SM_CYSMCAPTION));
    }
    const DWORD side = GetDockedSide();
    CRect rect(CPoint((side & CBRS_ALIGN_RIGHT) ? docked.right - size.cx : docked.left,
                      (side & CBRS_ALIGN_BOTTOM) ? docked.bottom - size.cy : docked.top),
               size);
    rect += Inwards(side, ThicknessAt(docked, side) + GlobalData().Scale(kGap));
    CZavuGlobalUtils::AdjustRectToWorkArea(rect);
    return rect;
}

BOOL CZavuControlBar::FloatControlBar(CRect rect, int method, BOOL show) {
    if (!IsDocked() && !IsTabbed()) {
        return TRUE;
    }
    if (!CanFloat() || !(GetStyle() & WS_CHILD) || !OnBeforeFloat(rect, method)) {
        return FALSE;
    }
    const int kept = GlobalData().Scale(16);
    const CRect keptOnScreen(kept, kept, kept, kept);
    CZavuGlobalUtils::AdjustRectToWorkArea(rect, &keptOnScreen);
    CZavuMiniFrameWnd* const frame = CreateDefaultMiniFrame(rect);
    if (!frame) {
        return FALSE;
    }
    const auto origin =
        GetParentMiniFrame() ? CZavuMiniFrameWnd::Origin::OtherFrame : CZavuMiniFrameWnd::Origin::Docked;
    if (method != kDockByMouse && !CZavuDockManager::bRestoringDockState) {
        StoreRecentDockSiteInfo();
    }
    frame->SetRecentFloatingRect(GetFloatingRect());
    if (method == kDockByMouse) {
        SendMessage(WM_LBUTTONUP, kHandOverKeys);
    }
    RemoveControlBarFromDockManager(this, FALSE);
    ChangeParent(frame);
    frame->AddControlBar(this);
    nBarStyle |= CBRS_FLOATING;
    if (show) {
        ShowWindow(SW_SHOWNA);
    }
    frame->SetWindowPos(nullptr, 0, 0, 0, 0, kReframeOnly);
    frame->RecalcLayout();
    OnAfterFloat();
    AdjustLayout();
    frame->AdjustLayout();
    if (method == kDockByMouse) {
        PutHotPointUnderCursor(frame);
    }
    LayOutDockSite(GetDockSite());
    if (show) {
        frame->ShowWindow(SW_SHOWNA);
        if (CanFocus() && HasFocusInside(this)) {
            frame->SetFocus();
        }
    }
    if (method == kDockByMouse && (GetDockingMode() & kDockImmediate)) {
        frame->EnterDragMode(origin, std::exchange(hWndDragDummy, nullptr));
    }
    return TRUE;
}

void CZavuControlBar::PutHotPointUnderCursor(CZavuMiniFrameWnd* frame) {
    const CRect window = ScreenRectOf(frame);
    CPoint hot = ptHot;
    ClientToScreen(&hot);
    if (hot.x < window.left || hot.x >= window.right) {
        hot.x = window.CenterPoint().x;
    }
    if (hot.y < window.top || hot.y >= window.bottom) {
        hot.y = window.top + frame->GetCaptionHeight() / 2;
    }
    const CSize distance = CursorPosition() - hot;
    frame->MoveDragFrame(this, distance.cx, distance.cy);
}

void CZavuControlBar::OnAfterFloat() {
    SetCurrentAlignment(CBRS_ALIGN_TOP);
    if (CZavuMiniFrameWnd* const frame = GetParentMiniFrame()) {
        frame->SetPinned(nPinState != 0);
        frame->SetWindowPos(nullptr, 0, 0, 0, 0, kReframeOnly);
    }
    SetWindowRgn(nullptr, TRUE);
}

// ---- commands ----

void CZavuControlBar::OnPressCloseButton() {
    if (CZavuMiniFrameWnd* const frame = GetParentMiniFrame(); frame && frame->CanClose()) {
        frame->CloseMiniFrame();
    }
}

BOOL CZavuControlBar::LoadBarString(UINT id, CString& text) const {
    const auto* const tabbed = dynamic_cast<const CZavuBaseTabbedBar*>(this);
    const CZavuBaseTabWnd* const tabs = tabbed ? tabbed->GetTabWnd() : nullptr;
    const auto* const active = tabs ? dynamic_cast<CZavuControlBar*>(tabs->GetActiveWnd()) : nullptr;
    return active ? active->LoadBarString(id, text) : text.LoadString(id);
}

void CZavuControlBar::OnContextMenu(CWnd*, CPoint screen) {
    if (CZavuPopupMenus::GetActiveMenu() || CZavuPopupMenus::IsCustomizing() || ShowBarOptionsMenu(screen)) {
        return;
    }
    CWnd* const site = GetDockSite();
    OnShowControlBarMenu(site && site->IsFrameWnd() ? site : GetLeadingFrame(this), screen);
}

BOOL CZavuControlBar::ShowBarOptionsMenu(CPoint screen) {
    const bool canDock = (GetEnabledAlignment() & CBRS_ALIGN_ANY) != 0;
    // For a pane among the documents this menu is the way back.
    if (!(CZavuPopupMenus::HasContextMenuManager() || m_bTabbedDocument) || !(canDock || CanFloat() || CanAutoHide())) {
        return FALSE;
    }
    const bool isHiding = IsAutoHideMode();
    const bool isPlain = !isHiding && !m_bTabbedDocument;
    const bool floats = GetParentMiniFrame() != nullptr;
    const struct {
        OptionsCommand command;
        UINT text;
        bool isEnabled;
        bool isChecked;
    } items[] = {
        {kFloat, IDS_ZAVU_MENU_FLOATING, isPlain && CanFloat(), isPlain && floats},
        {kDock, IDS_ZAVU_MENU_DOCKING, isPlain && canDock, isPlain && !floats},
        {kTabbedDocument, IDS_ZAVU_MENU_TABBED_DOCUMENT, m_bTabbedDocument || CanBeTabbedDocument(), m_bTabbedDocument},
        {kAutoHide, IDS_ZAVU_MENU_AUTO_HIDE, CanAutoHide() != FALSE, isHiding},
        {kHide, IDS_ZAVU_MENU_HIDE, !isHiding && CanBeClosed(), false},
    };
    CMenu menu;
    menu.CreatePopupMenu();
    for (const auto& item : items) {
        menu.AppendMenu(MF_STRING | (item.isEnabled ? 0 : MF_GRAYED) | (item.isChecked ? MF_CHECKED : 0),
                        static_cast<UINT>(item.command), LibraryString(item.text));
    }
    const CZavuWeakPtr self(this);
    const UINT command = CZavuPopupMenus::TrackMenu(menu.m_hMenu, screen.x, screen.y, this);
    if (self) {
        RunOptionsCommand(static_cast<int>(command));
    }
    return TRUE;
}

void CZavuControlBar::RunOptionsCommand(int command) {
    auto* const pane = dynamic_cast<CZavuDockingControlBar*>(this);
    auto* const tabbed = dynamic_cast<CZavuBaseTabbedBar*>(this);
    CZavuDockSite* const site = CZavuDockSite::Of(GetDockSite());
    CZavuMiniFrameWnd* const frame = GetParentMiniFrame();
    if (command == kTabbedDocument && m_bTabbedDocument && pane && site) {
        site->TabbedDocumentToControlBar(pane);
    } else if (command == kTabbedDocument) {
        ConvertToTabbedDocument();
    } else if (command == kHide) {
        OnPressCloseButton();
    } else if (command == kAutoHide) {
        ToggleAutoHide();
    } else if (command == kDock && frame) {
        frame->DockToRecentSite();
    } else if (command == kFloat && tabbed && tabbed->GetTabsNum() > 1) {
        tabbed->DetachControlBar(tabbed->GetTabWnd()->GetActiveWnd());
    } else if (command == kFloat) {
        FloatControlBar(GetFloatingRect());
    }
}
