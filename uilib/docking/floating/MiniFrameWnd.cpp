// A floating frame's life, its bar, its size, and what is saved of it.

#include "uilib/docking/floating/MiniFrameWnd.h"

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/frames/MiniFrameWnd.h"
#include "platform/base/objects/Archive.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/windows/frames/Frame.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/BaseToolBar.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/manager/LayoutReading.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

namespace {

// Keeps a floating frame's window, its one bar, its size and its stored state together. After
// CreateEx() the frame owns itself, so destroying its window also deletes the object. Adding,
// removing or replacing the bar updates a global map from bar ids to windows, and a frame that
// runs empty is hidden or destroyed, at once or through a posted check. The size logic keeps the
// normal rectangle apart from the rolled-up and maximized ones. Loading takes two steps:
// Serialize() creates a hidden frame that knows only its bar's id, and SetDockState() later
// fetches the bar or destroys the frame.
constexpr UINT kToolTipType = 0x08;
/// A frame is at least this much larger than its caption is high, both ways.
int LeastBody() {
    return GlobalData().Scale(15);
}

}  // namespace

IMPLEMENT_SERIAL(CZavuMiniFrameWnd, CWnd, VERSIONABLE_SCHEMA | 2)

BEGIN_MESSAGE_MAP(CZavuMiniFrameWnd, CWnd)
ON_WM_CREATE()
ON_WM_NCCREATE()
ON_WM_DESTROY()
ON_WM_CLOSE()
ON_WM_NCCALCSIZE()
ON_WM_NCPAINT()
ON_WM_ERASEBKGND()
ON_WM_NCHITTEST()
ON_WM_SETCURSOR()
ON_WM_NCACTIVATE()
ON_WM_MOUSEACTIVATE()
ON_WM_SETFOCUS()
ON_WM_SHOWWINDOW()
ON_WM_WINDOWPOSCHANGING()
ON_WM_SIZE()
ON_WM_SIZING()
ON_WM_MOVING()
ON_WM_GETMINMAXINFO()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_LBUTTONDBLCLK()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_NCMOUSEMOVE()
ON_WM_CONTEXTMENU()
ON_WM_CHAR()
ON_WM_CANCELMODE()
ON_WM_TIMER()
ON_WM_SETTINGCHANGE()
ON_MESSAGE(WM_FLOATSTATUS, OnFloatStatus)
ON_MESSAGE(WM_IDLEUPDATECMDUI, OnIdleUpdateCmdUI)
ON_MESSAGE(WM_EXITSIZEMOVE, OnExitSizeMove)
ON_NOTIFY_EX_RANGE(TTN_NEEDTEXT, 0, 0xFFFF, OnNeedTipText)
ON_REGISTERED_MESSAGE(ZAVUMSG_CHECKEMPTYMINIFRAME, OnCheckEmptyState)
ON_REGISTERED_MESSAGE(ROVA_UPDATETOOLTIPS, OnUpdateToolTips)
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
END_MESSAGE_MAP()

// ---- life ----

CZavuMiniFrameWnd::CZavuMiniFrameWnd() : m_captionButtons(*this, kToolTipType) {
    // Named with its class because an override in a derived class can't be reached from this
    // constructor.
    CZavuMiniFrameWnd::RecalcCaptionHeight();
}

CZavuMiniFrameWnd::~CZavuMiniFrameWnd() {
    DestroyOwnWindow();
}

void CZavuMiniFrameWnd::DestroyOwnWindow() {
    // Cleared before the window goes, or PostNcDestroy() would delete the object a second time
    // from within its own destructor.
    m_bOwnsItself = false;
    if (m_hWnd) {
        CWnd::DestroyWindow();
    }
}

BOOL CZavuMiniFrameWnd::Create(LPCTSTR title, DWORD style, const RECT& rect, CWnd* parent, CCreateContext* context) {
    return CreateEx(0, title, style, rect, parent, context);
}

BOOL CZavuMiniFrameWnd::CreateEx(DWORD exStyle, LPCTSTR title, DWORD style, const RECT& rect, CWnd* parent,
                                 CCreateContext* context) {
    // Set before the checks below, where GetDockManager() may have to go by the owner frame.
    m_hOwnerFrame = parent ? parent->m_hWnd : nullptr;
    // A parent must be a frame window with a dock manager. Without a parent the frame is created
    // all the same but isn't entered with a manager here.
    if ((parent && (!parent->IsFrameWnd() || !GetDockManager())) ||
        !CWnd::CreateEx(exStyle | (IsMirrored(parent) ? WS_EX_LAYOUTRTL : 0),
                        GlobalData().RegisterWindowClass(u"ZAVUMiniFrame"), title, style | WS_POPUP, rect, parent, 0,
                        context)) {
        return FALSE;
    }
    if (parent) {
        GetDockManager()->AddMiniFrame(this);
    }
    m_dragFrame.Attach(this);
    // Only a fully created frame owns itself. If creation fails midway, PostNcDestroy() leaves the
    // object to the caller.
    m_bOwnsItself = true;
    return TRUE;
}

BOOL CZavuMiniFrameWnd::PreCreateWindow(CREATESTRUCT& create) {
    create.style |= MFS_SYNCACTIVE | WS_CLIPCHILDREN;
    return CWnd::PreCreateWindow(create);
}

BOOL CZavuMiniFrameWnd::OnNcCreate(LPCREATESTRUCT create) {
    if (!CWnd::OnNcCreate(create)) {
        return FALSE;
    }
    ::UseFloatingWindow(m_hWnd);
    return TRUE;
}

int CZavuMiniFrameWnd::OnCreate(LPCREATESTRUCT create) {
    if (CWnd::OnCreate(create) == -1) {
        return -1;
    }
    // Entered only after the base class has succeeded; OnDestroy() takes it out again.
    listFrameWnds.AddTail(this);
    m_captionButtons.CreateToolTip();
    return 0;
}

LRESULT CZavuMiniFrameWnd::OnUpdateToolTips(WPARAM types, LPARAM) {
    // The parameter is a set of type bits, and only an update that includes this frame's type
    // rebuilds the tooltip.
    if (types & kToolTipType) {
        m_captionButtons.CreateToolTip();
    }
    return 0;
}

void CZavuMiniFrameWnd::OnDestroy() {
    // The drag ends first, while the window, its timers and the manager can still be used.
    LeaveDragMode();
    if (CZavuDockManager* const manager = GetDockManager()) {
        manager->RemoveMiniFrame(this);
    }
    listFrameWnds.Remove(this);
    m_captionButtons.DeleteToolTip();
    CWnd::OnDestroy();
}

// The last call for a window. With m_bOwnsItself set the object is gone afterwards, so a caller
// that has destroyed the window must not touch the frame again.
void CZavuMiniFrameWnd::PostNcDestroy() {
    if (m_bOwnsItself) {
        delete this;
    }
}

// A manager set on the frame itself wins over that of the owner frame.
CZavuDockManager* CZavuMiniFrameWnd::GetDockManager() const {
    return m_pDockManager ? m_pDockManager : CZavuGlobalUtils::GetDockManager(GetOwnerFrame());
}

LRESULT CZavuMiniFrameWnd::OnFloatStatus(WPARAM flags, LPARAM) {
    // It may have lost its last visible bar while its owner had it hidden.
    return AfxHandleFloatStatus(*this, GetVisibleBarCount() > 0 ? flags : flags & ~WPARAM{FS_SHOW});
}

// ---- its bar ----

void CZavuMiniFrameWnd::TakeTitleAndIcons(CWnd* bar) {
    SetWindowText(TextOf(bar));
    for (const BOOL large : {FALSE, TRUE}) {
        SetIcon(bar->GetIcon(large), large);
    }
}

// Takes in the bar with its title, icons and caption buttons. The kind of bar and the keyboard use
// are set even for a bar that is already held; the rest is then skipped.
void CZavuMiniFrameWnd::AddControlBar(CZavuBaseControlBar* bar) {
    const auto* const toolBar = dynamic_cast<CZavuBaseToolBar*>(bar);
    m_bHoldsToolBar = toolBar != nullptr;
    // A toolbar's frame only borrows the keyboard, so the user's focus can go back afterwards.
    windows::SetKeyboardUse(m_hWnd, toolBar ? windows::KeyboardUse::Borrowed : windows::KeyboardUse::Own);
    if (m_bar == bar) {
        return;
    }
    m_bar = bar;
    TakeTitleAndIcons(bar);
    AddRemoveBarFromGlobalList(bar, TRUE);
    // Three cases set the buttons: a toolbar with nothing but options, a bar that can be closed,
    // and a fixed bar that is no toolbar, which gets the present set again. A toolbar that can't
    // be closed changes nothing.
    if (toolBar && toolBar->HasOnlyOptionsButton()) {
        SetCaptionButtons(kOptionsButton);
    } else if (bar->CanBeClosed()) {
        SetCaptionButtons(kCloseButton | (toolBar && toolBar->HasOptionsMenu() ? kOptionsButton : 0));
    } else if (!toolBar) {
        SetCaptionButtons(m_dwCaptionButtons);
    }
    SetRollUpTimer();
}

void CZavuMiniFrameWnd::RemoveControlBar(CZavuBaseControlBar* bar, BOOL destroyWhenEmpty, BOOL hideWhenEmptied) {
    // Kept for OnCheckEmptyState(), which may run later from the posted message.
    m_bHideWhenEmptied = hideWhenEmptied;
    if (m_bar == bar) {
        // Done while the bar is still held, since the map entry is found through the bar's id and
        // window.
        AddRemoveBarFromGlobalList(bar, FALSE);
        bar->OnRemoveFromMiniFrame(this);
        m_bar = nullptr;
        KillRollUpTimer();
    }
    if (GetControlBarCount() == 0 && destroyWhenEmpty) {
        // The frame may have deleted itself after this call, so nothing that follows may use its
        // members.
        DestroyEmptyFrame();
    } else if (GetControlBarCount() == 0) {
        // The check is posted, which gives the caller time to put another bar in before the frame
        // is judged.
        PostMessage(ZAVUMSG_CHECKEMPTYMINIFRAME);
    }
}

void CZavuMiniFrameWnd::ReplaceControlBar(CZavuBaseControlBar* former, CZavuBaseControlBar* bar) {
    // The global map is brought up to date even if the former bar isn't the one held here.
    AddRemoveBarFromGlobalList(former, FALSE);
    if (m_bar == former) {
        m_bar = bar;
    }
    AddRemoveBarFromGlobalList(bar, TRUE);
    SetRollUpTimer();
}

LRESULT CZavuMiniFrameWnd::OnCheckEmptyState(WPARAM, LPARAM) {
    // Counted again, because a bar may have come in since the message was posted; then nothing
    // happens.
    if (GetControlBarCount() == 0 && m_bHideWhenEmptied) {
        ShowWindow(SW_HIDE);
    } else if (GetControlBarCount() == 0) {
        DestroyEmptyFrame();
    }
    return 0;
}

// Rescues control bars that are still child windows, since destroying a parent window destroys its
// children too. They move to the owner, hidden. Without an owner nothing is moved.
void CZavuMiniFrameWnd::DestroyEmptyFrame() {
    CWnd* const owner = GetOwnerFrame();
    for (CWnd* child = GetWindow(GW_CHILD); owner && child;) {
        // The next sibling is fetched first, because SetParent() takes this window out of the
        // chain.
        CWnd* const window = std::exchange(child, child->GetWindow(GW_HWNDNEXT));
        if (dynamic_cast<CZavuControlBar*>(window)) {
            window->ShowWindow(SW_HIDE);
            window->SetParent(owner);
        }
    }
    DestroyWindow();
}

CZavuBaseControlBar* CZavuMiniFrameWnd::GetFirstVisibleBar() const {
    return IsShown(m_bar) ? m_bar.Get() : nullptr;
}

CZavuBarList CZavuMiniFrameWnd::GetBars() const {
    CZavuBarList bars;
    bars.AddTail(m_bar);
    return bars;
}

CZavuControlBar* CZavuMiniFrameWnd::GetDraggableBar() const {
    return dynamic_cast<CZavuControlBar*>(GetControlBar());
}

CZavuBaseToolBar* CZavuMiniFrameWnd::GetToolBar() const {
    return dynamic_cast<CZavuBaseToolBar*>(GetControlBar());
}

// Expects a screen point. The second parameter isn't used, so only the bar's exact rectangle
// counts.
CZavuBaseControlBar* CZavuMiniFrameWnd::ControlBarFromPoint(CPoint point, int, BOOL visibleOnly) {
    CZavuBaseControlBar* const bar = visibleOnly ? GetFirstVisibleBar() : GetControlBar();
    return bar && ScreenRectOf(bar).PtInRect(point) ? bar : nullptr;
}

BOOL CZavuMiniFrameWnd::CanClose() {
    CZavuDockSite* const frame = CZavuDockSite::Of(GetLeadingFrame(this));
    // The dock site can refuse the closing; without one it is allowed.
    return !frame || frame->OnCloseMiniFrame(this);
}

void CZavuMiniFrameWnd::CloseMiniFrame() {
    CZavuBaseControlBar* const bar = GetControlBar();
    // A bar that can't be closed keeps its frame open. An empty frame may close.
    if (bar && !bar->CanBeClosed()) {
        return;
    }
    // First the bar: it may have borrowed the keyboard, and can only give it back while it is in there.
    if (bar) {
        bar->ShowWindow(SW_HIDE);
    }
    // Closing only hides: the window, the bar and the size stay for the next time it is shown.
    ShowWindow(SW_HIDE);
}

void CZavuMiniFrameWnd::OnClose() {
    if (CanClose()) {
        CloseMiniFrame();
    }
}

// ---- all floating bars ----

BOOL CZavuMiniFrameWnd::AddRemoveBarFromGlobalList(CZavuBaseControlBar* bar, BOOL add) {
    const auto id = static_cast<UINT>(bar->GetDlgCtrlID());
    // A bar without an id can't be a key. If it is a tabbed bar, its panes are entered or removed
    // one by one; otherwise nothing happens and the answer is FALSE.
    if (id == kNoBarId) {
        const auto* const tabbed = dynamic_cast<CZavuBaseTabbedBar*>(bar);
        for (CZavuDockingControlBar* pane : tabbed ? tabbed->GetTabPanes() : CZavuPaneList()) {
            AddRemoveBarFromGlobalList(pane, add);
        }
        return tabbed != nullptr;
    }
    if (add) {
        // A later bar with the same id replaces the earlier entry.
        mapFloatingBars[id] = bar->m_hWnd;
    } else if (const auto entry = mapFloatingBars.find(id);
               entry != mapFloatingBars.end() && entry->second == bar->m_hWnd) {
        // Reached only if the entry still names this bar's window, so a late removal doesn't throw
        // out a successor with the same id.
        mapFloatingBars.erase(entry);
    }
    return TRUE;
}

// The map holds window handles, and an entry may outlive its bar's floating. The handle must still
// belong to a lasting window object, and the bar must sit in a floating frame, or the result is
// null.
CZavuBaseControlBar* CZavuMiniFrameWnd::FindFloatingBarByID(UINT id) {
    const auto entry = mapFloatingBars.find(id);
    auto* const bar = entry != mapFloatingBars.end()
                          ? dynamic_cast<CZavuBaseControlBar*>(FromHandlePermanent(entry->second))
                          : nullptr;
    return bar && bar->GetParentMiniFrame() ? bar : nullptr;
}

void CZavuMiniFrameWnd::GetFloatingBars(CZavuBarList& bars, CRuntimeClass* barClass, BOOL includeTabs) {
    for (const auto& entry : mapFloatingBars) {
        CZavuBaseControlBar* const bar = FindFloatingBarByID(entry.first);
        const CWnd* const holder = bar ? bar->GetParentTabbedBar() : nullptr;
        // A tab inside a holder with an id of its own is left to that holder, so that it isn't
        // listed twice.
        if (!bar || (holder && holder->GetDlgCtrlID() != -1)) {
            continue;
        }
        // With includeTabs a tabbed bar adds its tabs in its place and passes the class filter on
        // to them. Otherwise the bar itself is tested, and a null class lets it through.
        if (const auto* const tabbed = includeTabs ? dynamic_cast<CZavuBaseTabbedBar*>(bar) : nullptr) {
            tabbed->GetTabbedBars(bars, barClass);
        } else if (!barClass || bar->IsKindOf(barClass)) {
            bars.AddTail(bar);
        }
    }
}

void CZavuMiniFrameWnd::RedrawAll() {
    for (CWnd* frame : listFrameWnds) {
        frame->RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN | RDW_UPDATENOW);
    }
}

// ---- layout ----

CRect CZavuMiniFrameWnd::GetRestingRect() const {
    // While IsUnderWay() holds, the stored rectangle counts and not the window's present one.
    if (IsUnderWay()) {
        return m_rectRecentFloating;
    }
    CRect rect = IsMaximized() ? m_rectBeforeMaximize : ScreenRectOf(this);
    // A rolled-up window has lost its height, so the stored one is put back: top 100 and a height
    // of 240 give bottom 340. The rectangle kept by Maximize() already has its full height.
    if (m_bRolledUp && !IsMaximized()) {
        rect.bottom = rect.top + m_nHeightBeforeRollUp;
    }
    return rect;
}

void CZavuMiniFrameWnd::SizeToContent() {
    CZavuControlBar* const bar = m_bRolledUp ? nullptr : GetDraggableBar();
    // The difference is taken on the client area and added to the whole window, which leaves the
    // borders out of it. A bar that wants 220 x 90 in a client area of 200 x 100 makes a 210 x 130
    // window 230 x 120.
    const CSize change = bar ? bar->CalcFixedLayout(FALSE, TRUE) - ClientRectOf(this).Size() : CSize();
    if (change == CSize()) {
        return;
    }
    const CRect former = ScreenRectOf(this);
    CRect inArea = former;
    CZavuGlobalUtils::AdjustRectToWorkArea(inArea);
    CRect rect(former.TopLeft(), former.Size() + change);
    // Only a frame that lay wholly inside the work area is pushed back into it. One that the user
    // had left partly outside keeps its corner at this step.
    if (inArea == former) {
        // What could be seen as a whole doesn't grow out of sight.
        CZavuGlobalUtils::AdjustRectToWorkArea(rect);
    }
    SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height(), kPlaceOnly);
}

void CZavuMiniFrameWnd::RecalcLayout() {
    CZavuControlBar* const bar = GetDraggableBar();
    // A rolled-up frame has no room to lay out, and squeezing the bar into it would spoil its
    // size.
    if (!bar || m_bRolledUp) {
        return;
    }
    const CSize client = ClientRectOf(this).Size();
    // With the minimum switched on, the bar can come out larger than the client area.
    const CSize size = CZavuControlBar::m_bHandleMinSize ? AtLeast(client, bar->GetMinSize()) : client;
    bar->SetBarRect(CRect(CPoint(), size), kPlaceOnly | SWP_FRAMECHANGED);
    bar->Invalidate();
    if (size != client) {
        // The window grows to fit the bar. That brings OnSize() and this method again, until the
        // client area is large enough or SizeToContent() finds no change.
        SizeToContent();
    }
}

void CZavuMiniFrameWnd::AdjustLayout() {
    if (CZavuBaseControlBar* const bar = GetControlBar()) {
        bar->AdjustLayout();
    }
    SizeToContent();
}

void CZavuMiniFrameWnd::OnSize(UINT, int, int) {
    Default();
    RecalcLayout();
    if (CZavuControlBar* const bar = m_bRolledUp ? nullptr : GetDraggableBar()) {
        bar->AdjustLayout();
    }
    // The buttons are arranged only after the new size has been taken up, and the frame is then
    // repainted at once.
    ArrangeCaptionButtons();
    SendMessage(WM_NCPAINT);
}

void CZavuMiniFrameWnd::OnWindowPosChanging(WINDOWPOS* position) {
    // Moving, sizing or showing the frame in this way must not take the activation from the window
    // where the user works.
    position->flags |= SWP_NOACTIVATE;
    if (!(position->flags & SWP_NOMOVE)) {
        // With SWP_NOSIZE the cx and cy fields don't count, so the present size is used to judge
        // the place.
        const CSize size =
            (position->flags & SWP_NOSIZE) ? ScreenRectOf(this).Size() : CSize(position->cx, position->cy);
        CRect rect(CPoint(position->x, position->y), size);
        const CRect margins(m_nCaptionHeight, m_nCaptionHeight, m_nCaptionHeight, m_nCaptionHeight);
        CZavuGlobalUtils::AdjustRectToWorkArea(rect, &margins);
        // Only the position is taken over; the requested size stays as it was.
        position->x = rect.left;
        position->y = rect.top;
    }
    Default();
}

void CZavuMiniFrameWnd::CalcMinSize(CSize content, MINMAXINFO* limits) const {
    CRect borders;
    CalcBorderSize(borders);
    // With a caption 20 high and no scaling this is 35. Content 50 wide, buttons 60 wide and
    // borders of 4 on each side then give a least width of 68, because the wider of content and
    // buttons counts.
    const int least = m_nCaptionHeight + LeastBody();
    limits->ptMinTrackSize.x =
        std::max<int>(std::max<int>(GetCaptionButtonsWidth(), content.cx) + borders.left + borders.right, least);
    // Rolled up there is no least height, or the frame couldn't shrink to its caption.
    limits->ptMinTrackSize.y =
        m_bRolledUp ? 0 : std::max<int>(content.cy + m_nCaptionHeight + borders.top + borders.bottom, least);
}

void CZavuMiniFrameWnd::OnGetMinMaxInfo(MINMAXINFO* limits) {
    if (const CZavuControlBar* const bar = GetDraggableBar()) {
        CalcMinSize(bar->GetMinSize(), limits);
    }
    Default();
}

// Makes a toolbar's frame snap while it is being sized. Other bars, and a rolled-up frame, keep
// the rectangle that the mouse asks for.
void CZavuMiniFrameWnd::OnSizing(UINT side, RECT* rect) {
    Default();
    CZavuBaseToolBar* const bar = m_bRolledUp ? nullptr : GetToolBar();
    if (!bar) {
        return;
    }
    const CRect window = ScreenRectOf(this);
    // The left and right edges ask for a width. The others, corners included, ask for a height,
    // and the toolbar works out the other measure itself.
    const bool setsWidth = side == WMSZ_LEFT || side == WMSZ_RIGHT;
    // The toolbar has margins of its own inside the frame.
    CRect inside = ClientRectOf(this);
    bar->CalcInsideRect(inside, TRUE);
    // Everything around the buttons, the frame's borders as well as the toolbar's margins. It is
    // taken off before the toolbar is asked and added again afterwards.
    const CSize border = window.Size() - inside.Size();
    const CSize wanted = CRect(rect).Size() - border;
    // A toolbar of fixed size keeps the window as it is. When the left edge is dragged, the right
    // one holds: with right at 500 and a new width of 180, left becomes 320.
    const CSize size = bar->HasFixedFloatingSize()
                           ? window.Size()
                           : bar->CalcDynamicLayout(setsWidth ? wanted.cx : wanted.cy, setsWidth ? 0 : 1) + border;
    // It snaps to what the toolbar can be, and the edge opposite the dragged one stays.
    *rect = CRect(CPoint(side == WMSZ_LEFT ? window.right - size.cx : window.left,
                         side == WMSZ_TOP ? window.bottom - size.cy : window.top),
                  size);
}

LRESULT CZavuMiniFrameWnd::OnExitSizeMove(WPARAM, LPARAM) {
    // A box of the toolbar keeps the keyboard: there the user goes on typing.
    if (const CWnd* const focus = GetFocus(); m_bHoldsToolBar && (focus == this || focus == GetToolBar())) {
        windows::ReturnKeyboard();
    }
    const int width = ClientRectOf(this).Width();
    // Lays the toolbar out once more for the width it has ended up with. A difference of up to 2
    // pixels is let pass.
    if (CZavuBaseToolBar* const bar = GetToolBar(); bar && std::abs(bar->nMRUWidth - width) > 2) {
        bar->CalcDynamicLayout(width, 0);
        bar->RecalcLayout();
    }
    return 0;
}

void CZavuMiniFrameWnd::Maximize() {
    if (IsMaximized()) {
        return;
    }
    // Taken before m_bRolledUp is cleared, since GetRestingRect() needs that flag to put the full
    // height back.
    m_rectBeforeMaximize = GetRestingRect();
    m_bRolledUp = false;
    if (CZavuCaptionButton* const button = FindCaptionButton(kHitMaximize)) {
        // The same button serves both ways; its hit code decides what the next click does.
        button->m_nHitCode = kHitRestore;
    }
    // The monitor is chosen by the top left corner of the normal rectangle.
    const CRect area = CZavuGlobalUtils::GetWorkArea(m_rectBeforeMaximize.TopLeft());
    SetWindowPos(&wndTop, area.left, area.top, area.Width(), area.Height(), SWP_NOACTIVATE | SWP_FRAMECHANGED);
}

void CZavuMiniFrameWnd::Restore() {
    if (!IsMaximized()) {
        return;
    }
    if (CZavuCaptionButton* const button = FindCaptionButton(kHitRestore)) {
        button->m_nHitCode = kHitMaximize;
    }
    // Emptied before the window is resized, so handlers that run meanwhile no longer find the old
    // rectangle.
    const CRect rect = std::exchange(m_rectBeforeMaximize, CRect());
    SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height(), kPlaceOnly | SWP_FRAMECHANGED);
}

// ---- saved state ----

BOOL CZavuMiniFrameWnd::SaveState(LPCTSTR profile, int index) {
    // A maximized frame is restored first, so the bar's state is saved at its normal size. Without
    // a bar there is nothing to save, and that counts as success.
    Restore();
    CZavuBaseControlBar* const bar = GetControlBar();
    return !bar || bar->SaveState(profile, index);
}

BOOL CZavuMiniFrameWnd::LoadState(LPCTSTR profile, int index) {
    CZavuBaseControlBar* const bar = GetControlBar();
    return !bar || bar->LoadState(profile, index);
}

// Both directions must keep the same order: style, rectangle, visibility, bar id, caption buttons,
// pin state. A frame without a bar stores id 0, which makes SetDockState() destroy it after
// loading.
void CZavuMiniFrameWnd::Serialize(CArchive& archive) {
    if (archive.IsStoring()) {
        const CWnd* const bar = GetControlBar();
        archive << GetStyle() << GetRectToSave() << IsWindowVisible() << (bar ? bar->GetDlgCtrlID() : 0)
                << m_dwCaptionButtons << BOOL{m_bPinned};
        return;
    }
    DWORD style = 0;
    BOOL isVisible = FALSE;
    BOOL isPinned = FALSE;
    archive >> style;
    // m_rectSaved keeps the rectangle as it was read, while the local copy is fitted below.
    // NoteOpened() later needs both the stored and the real place.
    CRect rect = m_rectSaved = CZavuLayoutReading::ReadFloatingRect(archive);
    // The style and the visibility are read to stay in step with the stored order. Neither is
    // applied: the frame is created as a plain hidden popup.
    archive >> isVisible >> m_nRecordedBarID >> m_dwCaptionButtons >> isPinned;
    m_bPinned = isPinned != 0;

    // The same lower limit as in CalcMinSize(), so a stored rectangle that is too small can't open
    // a frame without a body.
    const int least = m_nCaptionHeight + LeastBody();
    rect = CZavuKeptPlace().Open({rect.TopLeft(), AtLeast(rect.Size(), CSize(least, least))});
    m_rectRecentFloating = rect;
    // It shows when it has its bar again, if that does.
    CZavuLayoutReading::Require(Create(u"", WS_POPUP, rect, pParentWndForSerialize));
}

void CZavuMiniFrameWnd::NoteOpened() {
    // Of a toolbar its own record counts.
    const auto* const bar = dynamic_cast<const CZavuControlBar*>(GetControlBar());
    const bool hasOwnRecord = bar && !bar->IsResizable() && bar->IsStateLoaded() && bar->bRecentFloating;
    // Keeps the stored rectangle together with the one the frame really got. With no record and no
    // saved rectangle there is nothing to keep.
    if (hasOwnRecord || !m_rectSaved.IsRectEmpty()) {
        m_place.Keep(hasOwnRecord ? bar->recentDockInfo.m_rectFloating : m_rectSaved, GetRestingRect());
    }
}

// The second step of loading: finds the bar by the id that Serialize() read and moves it into this
// frame.
void CZavuMiniFrameWnd::SetDockState(CZavuDockManager* manager) {
    auto* const bar = dynamic_cast<CZavuControlBar*>(manager->FindBarByID(static_cast<UINT>(m_nRecordedBarID), TRUE));
    // Of a toolbar its own record counts. The layout may have been stored by another window, where it was left alone.
    const bool hasOwnRecord = bar && !bar->IsResizable() && bar->IsStateLoaded();
    if (m_nRecordedBarID == 0 || !bar || !bar->CanFloat() || (!bar->IsResizable() && bar->IsTabbed()) ||
        (hasOwnRecord && !bar->bRecentFloating)) {
        // The frame goes if its bar is missing, can't float, is a toolbar in a tab or was docked
        // by its own record. It may have deleted itself by now, so the method returns at once.
        DestroyWindow();
        return;
    }
    if (hasOwnRecord) {
        // The corner comes from the toolbar's own record, the size from this frame's window.
        const CRect place =
            CZavuKeptPlace().Open({bar->recentDockInfo.m_rectFloating.TopLeft(), ScreenRectOf(this).Size()});
        SetWindowPos(nullptr, place.left, place.top, 0, 0, kMoveOnly);
    }
    // Copied because AddControlBar() sets caption buttons to suit the bar; the loaded ones are put
    // back near the end.
    const DWORD buttons = m_dwCaptionButtons;
    // Read before the move, which could change what the bar reports about itself.
    const BOOL isVisible = bar->IsStateLoaded() ? bar->GetRecentVisibleState() : bar->IsVisible();
    if (auto* const pane = dynamic_cast<CZavuDockingControlBar*>(bar)) {
        pane->MoveInto(this);
    } else {
        // A bar that is no pane is first taken out of the manager's docked bars, then given its
        // new parent.
        manager->RemoveControlBar(bar, FALSE, FALSE);
        bar->ChangeParent(this);
    }
    AddControlBar(bar);
    bar->nBarStyle |= CBRS_FLOATING;
    bar->nPinState = m_bPinned;
    bar->OnAfterFloat();
    // The toolbar arranges itself for the frame's width before the frame is fitted to it.
    bar->CalcDynamicLayout(ClientRectOf(this).Width(), 0);
    RecalcLayout();
    AdjustLayout();
    SetCaptionButtons(buttons);
    // Shown last, when the place, size and buttons are settled. If the bar was hidden, it stays
    // hidden.
    bar->ShowControlBar(isVisible);
}
