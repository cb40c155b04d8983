// The sheet's life, the changing of its pages, and its messages.

#include "uilib/controls/sheets/PropertySheet.h"

#include "platform/app/controls/TabCtrl.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "platform/app/core/WinThread.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuPropertySheet, CPropertySheet)

BEGIN_MESSAGE_MAP(CZavuPropertySheet, CZavuLibraryDialog)
ON_WM_DESTROY()
ON_WM_SIZE()
ON_WM_NCPAINT()
ON_WM_LBUTTONDOWN()
ON_WM_ERASEBKGND()
ON_WM_PAINT()
ON_WM_CTLCOLOR()
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROBACKSTAGEMMODE, OnSetBackstageMode)
ON_MESSAGE(kMarkPageMessage, OnMarkPage)
ON_MESSAGE(kRestyleButtonsMessage, OnRestyleButtons)
ON_MESSAGE(kFitWizardPageMessage, OnFitWizardPage)
ON_NOTIFY(TVN_SELCHANGED, kTreeId, OnSelectTreeItem)
ON_NOTIFY(TVN_GETDISPINFO, kTreeId, OnGetTreeImages)
ON_LBN_SELCHANGE(kListId, OnSelectListPage)
END_MESSAGE_MAP()

// ---- life ----

CZavuPropertySheet::~CZavuPropertySheet() {
    // Done here, while this class's members and handlers still exist; from a base class destructor
    // OnDestroy would no longer be reached.
    DestroyWindow();
}

void CZavuPropertySheet::SetLook(int look, int navigationWidth, BOOL) {
    m_nLook = look;
    m_nNavBarWidth = navigationWidth;
    if (look == LookWizard || look == LookGlassWizard) {
        SetWizardMode();
    }
    if (look != LookTabs) {
        EnableStackedTabs(FALSE);
    }
    // Zeroed for every look, so a sheet that leaves the glass wizard look keeps no header band of
    // it.
    m_nGlassHeaderHeight = 0;
    if (look == LookGlassWizard) {
        PrepareBackArrow();
    }
}

void CZavuPropertySheet::EnableVisualManagerStyle(BOOL enable, BOOL nonClient) {
    if (enable) {
        EnableStackedTabs(FALSE);
    }
    // The non-client part counts only together with the style itself: FALSE with TRUE gives FALSE
    // for both. Pages added later take the setting over in AddPage.
    m_Impl.EnableVisualManagerStyle(enable, enable && nonClient);
    for (CPropertyPage* const page : m_pages) {
        if (auto* const own = dynamic_cast<CZavuPropertyPage*>(page)) {
            own->EnableVisualManagerStyle(enable);
        }
    }
}

BOOL CZavuPropertySheet::OnInitDialog() {
    PassOnDirection();
    // The first page asks for these while it is made.
    m_bCaptionInHeader = m_bCaptionInHeader && m_nLook == LookGlassWizard;
    const bool isWizard97 = (m_psh.dwFlags & PSH_WIZARD97) != 0;
    if (IsWizard() && !isWizard97 && IsVisualManagerStyle() && m_nHeaderHeight == 0) {
        m_nHeaderHeight = 1;
    }
    const BOOL result = CPropertySheet::OnInitDialog();
    // The sheet may have been closed while its first page was made, and then there is nothing to
    // lay out.
    if (!m_hWnd) {
        return result;
    }

    CWnd* const navigation = CreateNavigationControls();
    if (isWizard97 && IsVisualManagerStyle()) {
        m_Impl.m_excludedClasses.emplace_back(u"Static");
    }
    // The tab window comes first, then a tree, list or other navigation control; a sheet with
    // neither is laid out by its header alone.
    if (m_wndTab.m_hWnd) {
        LayOutWithTabWnd();
    } else if (navigation) {
        LayOutWithNavBar(*navigation);
    } else {
        LayOutWithHeader();
    }
    m_sizeClient = ClientRect().Size();
    if (m_Impl.GetLayout()) {
        CRect window;
        GetWindowRect(&window);
        // The size reached by the layout is also the smallest one: the user can enlarge the sheet
        // but not shrink it below this.
        m_Impl.m_sizeMinTrack = window.Size();
        m_Impl.GetLayout()->SetMinSize(m_sizeClient);
    }
    m_Impl.OnInitDialog();
    // Until now OnActivatePage has left pages unplaced, because the arrangement was not final.
    // PlaceActivePage below makes up for that.
    m_bLayoutReady = true;
    RepositionButtons(FALSE);
    PlaceActivePage();
    ShowInNavigation(GetActivePage());
    // A child sheet stays where it was put.
    if (!IsChildSheet()) {
        CenterWindow();
    }
    return result;
}

void CZavuPropertySheet::OnDestroy() {
    StopPageTransition();
    // It may be shown again.
    m_nPendingPage = -1;
    // Holds page placement back again until the next OnInitDialog has finished its layout.
    m_bLayoutReady = false;
    m_nFooterHeight = 0;
    m_TreeItems.clear();
    m_wndTree.DestroyWindow();
    CZavuLibraryDialog::OnDestroy();
}

// ---- pages ----

void CZavuPropertySheet::AddPage(CPropertyPage* page) {
    CPropertySheet::AddPage(page);
    if (auto* const own = dynamic_cast<CZavuPropertyPage*>(page)) {
        own->EnableVisualManagerStyle(IsVisualManagerStyle());
        if (m_bBackstage) {
            own->m_Impl.EnableBackstageMode();
        }
    }
    if (m_hWnd) {
        // The base class has just appended the page, so its index is the count less one.
        AddPageToNavigation(GetPageCount() - 1);
    }
}

CZavuPageHost::Arrangement CZavuPropertySheet::GetArrangement() const {
    return {m_nHeaderHeight, m_nGlassHeaderHeight, m_bCaptionInHeader, GetNavBarWidth(), m_bLayoutReady};
}

void CZavuPropertySheet::OnActivatePage(CPropertyPage* page) {
    // It fits its controls to its size next. The navigation follows when it has agreed to be shown.
    if (m_bLayoutReady && page && page->m_hWnd) {
        PlacePage(*page);
    }
    PostRestyleButtons();
}

void CZavuPropertySheet::OnPageShown(CPropertyPage* page) {
    // The program has chosen another page in the middle of an animation.
    if (IsPageTransitionRunning()) {
        // The program's choice wins: the animation ends and its pending page is forgotten, so that
        // it cannot replace the page now shown.
        StopPageTransition();
        m_nPendingPage = -1;
        Invalidate();
    }
    ShowInNavigation(page);
}

void CZavuPropertySheet::OnPageApplied() {
    PostRestyleButtons();
}

BOOL CZavuPropertySheet::OnUserChoosesPage(int index) {
    // During an animation the active index is still that of the old page. On the way from 0 to 2,
    // choosing 2 again does nothing, while choosing 0 is a real change.
    if (index == (m_nPendingPage >= 0 ? m_nPendingPage : GetActiveIndex())) {
        return TRUE;
    }
    const CWaitCursor waiting;
    // Changing pages runs the pages' own handlers, which may destroy the sheet. Members are used
    // after that only while this pointer holds.
    const CZavuWeakPtr alive(this);
    const HWND focus = ::GetFocus();
    const BOOL isChanged = SetActivePageWithEffects(index);
    if (alive && !isChanged) {
        // The user's click has already moved the mark in the tree, list or tabs, so after a
        // refusal it is set back to the page that stays.
        ShowInNavigation(GetActivePage());
    }
    // Who walks through the tree or list by the keys stays in it.
    if (alive && isChanged && focus && (focus == m_wndTree.m_hWnd || focus == m_wndList.m_hWnd)) {
        ::SetFocus(focus);
    }
    return isChanged;
}

void CZavuPropertySheet::ActivateAdjacentPage(CPropertyPage* page, BOOL next) {
    // A step before the first page gives -1. Such an index passes without animation to
    // SetActivePage.
    SetActivePageWithEffects(GetPageIndex(page) + (next ? 1 : -1));
}

BOOL CZavuPropertySheet::SetActivePageWithEffects(int index) {
    // A running animation is brought to its end first, so that its pending page is settled before
    // the active index is read below.
    if (IsPageTransitionRunning()) {
        StopPageTransition();
        OnPageTransitionFinished();
    }
    const int current = GetActiveIndex();
    if (!m_hWnd || current < 0 || !HasTransitions() || index == current || index < 0 || index >= GetPageCount()) {
        return SetActivePage(index);
    }
    const bool showsAll = m_nEffect == PTE_STRIP || m_nEffect == PTE_STRIP_VERT;
    std::vector<HWND> pages;
    // From page 1 to 4, the strip effects gather 1, 2, 3 and 4, the others only 1 and 4. The order
    // is ascending even when going back; the direction is passed separately. A page whose window
    // cannot be made is left out.
    for (int each = std::min(current, index); each <= std::max(current, index); ++each) {
        if ((showsAll || each == current || each == index) && CreatePageWindow(*GetPage(each))) {
            PlacePage(*GetPage(each));
            pages.push_back(GetPage(each)->m_hWnd);
        }
    }
    // The pages of a child sheet reach out of it.
    const CSize hidden(IsChildSheet() && m_nEffect != PTE_ZOOM ? GetNavBarWidth() : 0, 0);
    // Set before the start, so that OnUserChoosesPage already compares with the page on its way,
    // and taken back when no animation starts.
    m_nPendingPage = index;
    if (!StartPageTransition(m_hWnd, pages, index < current, hidden)) {
        m_nPendingPage = -1;
        return SetActivePage(index);
    }
    // TRUE means that the change has begun. The old page stays active until
    // OnPageTransitionFinished, where SetActivePage may still be refused.
    return TRUE;
}

void CZavuPropertySheet::DoTransitionStep() {
    // The tab window paints the animation from its own OnPaint, so each step has to make it
    // repaint.
    if (m_wndTab.m_hWnd) {
        m_wndTab.Invalidate(FALSE);
    }
    CZavuPageTransitionManager::DoTransitionStep();
}

void CZavuPropertySheet::OnPageTransitionFinished() {
    const CZavuWeakPtr alive(this);
    const HWND focus = ::GetFocus();
    // Emptied before the call, so that whatever runs during SetActivePage no longer sees a page on
    // its way.
    if (const int pending = std::exchange(m_nPendingPage, -1); pending >= 0) {
        SetActivePage(pending);
    }
    if (!alive || !GetActivePage()) {
        return;
    }
    // This is the new page, or the old one when the change was refused; either way it has to be
    // visible after the animation.
    GetActivePage()->ShowWindow(SW_SHOWNA);
    ShowInNavigation(GetActivePage());
    // Changing the page moves the focus, so it is given back to a tree or list that had it.
    if (focus && (focus == m_wndTree.m_hWnd || focus == m_wndList.m_hWnd)) {
        ::SetFocus(focus);
    }
    if (IsWizard() && m_Impl.GetLayout()) {
        PostMessage(kFitWizardPageMessage);
    }
}

/// False: there is no effect, and the system's sheet turns the page.
bool CZavuPropertySheet::TurnWithEffects(int direction) {
    // The button press is swallowed, so quick presses do not turn several pages during one
    // animation.
    if (IsPageTransitionRunning()) {
        return true;
    }
    CPropertyPage* const page = GetActivePage();
    if (m_nEffect == PTE_NONE || !page) {
        return false;
    }
    const CZavuWeakPtr alive(this);
    // The page answers -1 to stay. Any other answer is made into an index by PageAfterTurn.
    const LRESULT wish = direction > 0 ? page->OnWizardNext() : page->OnWizardBack();
    if (alive && wish != -1) {
        SetActivePageWithEffects(PageAfterTurn(wish, direction));
    }
    // Also true when the page has refused; otherwise the base class would handle the button and
    // ask the page a second time.
    return true;
}

BOOL CZavuPropertySheet::OnCommand(WPARAM wParam, LPARAM lParam) {
    const int direction = wParam == ID_WIZNEXT ? 1 : wParam == ID_WIZBACK ? -1 : 0;
    // Each handler gets the command only when the one before it has not taken it.
    return m_Impl.OnCommand(wParam, lParam) || (direction != 0 && TurnWithEffects(direction)) ||
           CPropertySheet::OnCommand(wParam, lParam);
}

// ---- mouse and keys ----

BOOL CZavuPropertySheet::PreTranslateMessage(MSG* message) {
    if (m_Impl.PreTranslateMessage(message)) {
        return TRUE;
    }
    if (message->hwnd == m_hWnd && (message->message == PSM_SETWIZBUTTONS || message->message == PSM_SETFINISHTEXT)) {
        // The message itself still goes on below. The restyling is posted, so it comes after the
        // sheet has changed its buttons.
        PostRestyleButtons();
    } else if (message->message == WM_SYSKEYDOWN && m_btnBack.m_hWnd) {
        PostMessage(kRestyleButtonsMessage, TRUE);
    } else if (message->message == WM_LBUTTONDOWN && m_Impl.m_bDragByClientArea && IsOnEmptyNavigation(*message)) {
        // The message carries client coordinates of the window that was hit, which may be the tree
        // or list, while DragWindow expects the screen's.
        CPoint point(message->lParam);
        ::ClientToScreen(message->hwnd, &point);
        DragWindow(point);
        return TRUE;
    }
    return CPropertySheet::PreTranslateMessage(message);
}

void CZavuPropertySheet::DragWindow(CPoint screen) {
    // Stands for a press on the title bar, from which the system runs its own moving loop. The
    // cast to WORD keeps the low 16 bits, so x = -5 travels as 0xFFFB and is read back as -5.
    SendMessage(WM_NCLBUTTONDOWN, HTCAPTION, MAKELPARAM(static_cast<WORD>(screen.x), static_cast<WORD>(screen.y)));
}

void CZavuPropertySheet::OnLButtonDown(UINT keys, CPoint point) {
    // Without a glass header the height is 0, and no point meets the condition.
    if (point.y >= 0 && point.y < m_nGlassHeaderHeight) {
        ClientToScreen(&point);
        DragWindow(point);
        return;
    }
    CZavuLibraryDialog::OnLButtonDown(keys, point);
}

// ---- a frame that the look draws ----

void CZavuPropertySheet::OnNcPaint() {
    // Only a child sheet with a border gets the look's frame; other sheets keep the usual one.
    if (IsChildSheet() && (GetStyle() & WS_BORDER) && IsVisualManagerStyle()) {
        CZavuVisualManager::GetInstance()->OnDrawControlBorderNC(this);
    } else {
        CZavuLibraryDialog::OnNcPaint();
    }
}

// ---- changes around it ----

LRESULT CZavuPropertySheet::OnChangeVisualManager(WPARAM wParam, LPARAM lParam) {
    CZavuLibraryDialog::OnChangeVisualManager(wParam, lParam);
    ResetOutlookScrolling();
    return 0;
}

LRESULT CZavuPropertySheet::OnSetBackstageMode(WPARAM, LPARAM) {
    m_bBackstage = true;
    m_bPageFrameLine = false;
    m_wndList.m_bBackstage = TRUE;
    // Reaches the pages already there; those that come later are told in AddPage.
    for (CPropertyPage* const page : m_pages) {
        if (auto* const own = dynamic_cast<CZavuPropertyPage*>(page)) {
            own->m_Impl.EnableBackstageMode();
        }
    }
    // A width that was set by hand is kept; only one that fits the contents is measured anew.
    if (m_bNavBarFits && GetNavigationControl()) {
        // It was made before anybody could know of the backstage.
        m_nNavBarWidth = CalcNavBarWidth();
        FollowClientSize();
    }
    return 0;
}
