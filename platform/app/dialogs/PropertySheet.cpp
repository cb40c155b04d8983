/*
 * Runs a set of pages as a tabbed dialog or as a wizard, modal through DoModal or modeless through
 * Create. MakeTemplate sizes the window for the largest page; OnInitDialog has MakeTabs correct
 * that size and then shows the first page. Tab clicks, Ctrl+Tab and the wizard buttons all change
 * the page through Activate. The tab control's items keep the order of `m_pages`, in wizards too,
 * where the control is hidden. Handlers of pages may close the sheet, which is why Activate, Turn
 * and OnInitDialog look at `m_hWnd` again after calling them.
 */
#include "platform/app/dialogs/PropertySheet.h"

#include <algorithm>

#include "platform/app/controls/TabCtrl.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "platform/base/resources/Resource.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/controls/simple/StaticMessages.h"
#include "platform/windows/input/KeptFocus.h"

IMPLEMENT_DYNAMIC(CPropertySheet, CWnd)

BEGIN_MESSAGE_MAP(CPropertySheet, CWnd)
ON_MESSAGE(WM_INITDIALOG, HandleInitDialog)
ON_MESSAGE(PSM_SETWIZBUTTONS, OnSetWizardButtons)
ON_MESSAGE(PSM_SETFINISHTEXT, OnSetFinishText)
ON_MESSAGE(PSM_SETCURSEL, OnSetCurrentPage)
ON_MESSAGE(PSM_CHANGED, OnPageChanged)
ON_MESSAGE(PSM_UNCHANGED, OnPageUnchanged)
ON_MESSAGE(PSM_CANCELTOCLOSE, OnCancelToClose)
ON_MESSAGE(PSM_QUERYSIBLINGS, OnQuerySiblings)
ON_MESSAGE(PSM_PRESSBUTTON, OnPressButton)
ON_MESSAGE(PSM_GETTABCONTROL, OnGetTabControl)
ON_MESSAGE(PSM_GETCURRENTPAGEHWND, OnGetCurrentPage)
ON_MESSAGE(PSM_APPLY, OnApplyNow)
END_MESSAGE_MAP()

namespace {

// In dialog units.
constexpr int kMargin = 7;
constexpr int kGap = 4;
constexpr int kButtonWidth = 50;
constexpr int kButtonHeight = 14;

// `inWizards` decides for Back, Next, Finish and OK. HasButton has rules of its own for Cancel,
// Apply and Help.
struct SheetButton {
    int id;
    LPCTSTR text;
    bool inWizards;
};

/// In the order of the Tab key. "Finish" takes the place of "Next".
constexpr SheetButton kButtons[] = {{ID_WIZBACK, u"< &Back", true},  {ID_WIZNEXT, u"&Next >", true},
                                    {ID_WIZFINISH, u"Finish", true}, {IDOK, u"OK", false},
                                    {IDCANCEL, u"Cancel", true},     {ID_APPLY_NOW, u"&Apply", false},
                                    {IDHELP, u"Help", true}};

}  // namespace

CPropertySheet::CPropertySheet(LPCTSTR caption, CWnd* parent, UINT firstPage)
    : m_pParentWnd(parent), m_strCaption(caption) {
    m_psh = {sizeof m_psh, 0, firstPage};
}

CPropertySheet::CPropertySheet(UINT captionId, CWnd* parent, UINT firstPage)
    : CPropertySheet(MAKEINTRESOURCE(captionId), parent, firstPage) {}

CPropertySheet::~CPropertySheet() {
    if (m_hWnd) {
        DestroyWindow();
    }
    // The pointers are cleared directly. LeaveSheet would call Forget, which erases from `m_pages`
    // while this loop walks through it.
    for (CPropertyPage* const page : m_pages) {
        page->sheet_ = nullptr;
    }
}

// ---- pages ----

void CPropertySheet::AddPage(CPropertyPage* page) {
    // A page belongs to one sheet at a time. Adding it again to the same sheet moves it to the
    // end.
    page->LeaveSheet();
    page->sheet_ = this;
    m_pages.push_back(page);
    if (m_hWnd) {
        GetTabControl()->InsertItem(GetPageCount() - 1, page->Title());
    }
}

// A page that isn't in the sheet is ignored. The active page is replaced by the next one, or by
// the one before if it is the last, and isn't asked through OnKillActive.
void CPropertySheet::RemovePage(CPropertyPage* page) {
    const int index = GetPageIndex(page);
    if (index < 0) {
        return;
    }
    if (index == m_nActive) {
        const int neighbour = index + 1 < GetPageCount() ? index + 1 : index - 1;
        // With no active page, Activate doesn't treat the one that goes as the former page. The
        // new index still counts the page that goes, and Forget corrects it: of pages 0 to 2,
        // removing active page 1 activates 2, which then becomes 1.
        m_nActive = -1;
        if (neighbour >= 0) {
            Activate(neighbour, 1);
        }
    }
    page->DestroyWindow();
    page->LeaveSheet();
}

// Called from LeaveSheet. The page must still be in `m_pages`, because its index is used
// unchecked. When the active page is forgotten, no other is shown in its place; RemovePage has
// already seen to that.
void CPropertySheet::Forget(const CPropertyPage* page) {
    const int index = GetPageIndex(page);
    m_pages.erase(m_pages.begin() + index);
    if (m_hWnd) {
        GetTabControl()->DeleteItem(index);
    }
    if (m_nActive == index) {
        m_nActive = -1;
    } else if (m_nActive > index) {
        --m_nActive;
    }
    // Comes last, so that the handler finds pages, tabs and `m_nActive` in their new state.
    // `index` is the place the page had before.
    OnPageRemoved(page, index);
}

int CPropertySheet::GetPageIndex(const CPropertyPage* page) const {
    const auto found = std::ranges::find(m_pages, page);
    return found == m_pages.end() ? -1 : static_cast<int>(found - m_pages.begin());
}

CPropertyPage* CPropertySheet::GetActivePage() const {
    return m_nActive < 0 ? nullptr : GetPage(m_nActive);
}

// Before the window exists, the index is merely kept as the start page. Afterwards the present
// page must first agree to be left. The direction follows the way to the new page: from 3 to 1 it
// is -1, so if page 1 refuses, page 0 is tried next.
BOOL CPropertySheet::SetActivePage(int index) {
    if (index < 0 || index >= GetPageCount()) {
        return FALSE;
    }
    if (!m_hWnd) {
        m_psh.nStartPage = static_cast<UINT>(index);
        return TRUE;
    }
    CPropertyPage* const former = GetActivePage();
    if (former && !(windows::StoreTypedIn(former->m_hWnd) && former->OnKillActive())) {
        return FALSE;
    }
    return Activate(index, index < m_nActive ? -1 : 1);
}

CTabCtrl* CPropertySheet::GetTabControl() const {
    return FromHandleAs<CTabCtrl>(::GetDlgItem(m_hWnd, AFX_IDC_TAB_CONTROL));
}

// In client coordinates of the sheet. For tabs, AdjustRect turns the control's whole rectangle
// into the part left for pages, so the result depends on the tabs already inserted.
CRect CPropertySheet::PageArea() const {
    CRect area;
    if (IsWizard()) {
        // The whole width, down to the line above the buttons.
        CRect line;
        ::GetWindowRect(::GetDlgItem(m_hWnd, ID_WIZLINE), &line);
        ScreenToClient(&line);
        GetClientRect(&area);
        area.bottom = line.top;
    } else {
        CTabCtrl* const tabs = GetTabControl();
        tabs->GetWindowRect(&area);
        ScreenToClient(&area);
        tabs->AdjustRect(FALSE, &area);
    }
    return area;
}

void CPropertySheet::MakeTabs() {
    CTabCtrl* const tabs = GetTabControl();
    for (const CPropertyPage* const page : m_pages) {
        tabs->InsertItem(tabs->GetItemCount(), page->Title());
    }
    if (IsWizard()) {
        return;
    }
    // Only now it is known how much the tabs take away from the pages: the window grows or shrinks by what is missing.
    CRect wanted(CPoint(), pageUnits_);
    ::MapDialogRect(m_hWnd, &wanted);
    // If the largest page needs 400 by 200 pixels and the tabs leave 392 by 176, `missing` is 8 by
    // 24. Window and tab control then grow by that much, and the buttons move 8 to the right and
    // 24 down. Negative values shrink the window and move the buttons back.
    const CSize missing = wanted.Size() - PageArea().Size();
    CRect place;
    GetWindowRect(&place);
    SetWindowPos(nullptr, 0, 0, place.Width() + missing.cx, place.Height() + missing.cy,
                 SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    tabs->GetWindowRect(&place);
    tabs->SetWindowPos(nullptr, 0, 0, place.Width() + missing.cx, place.Height() + missing.cy,
                       SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    for (const SheetButton& button : kButtons) {
        if (CWnd* const control = GetDlgItem(button.id)) {
            control->GetWindowRect(&place);
            ScreenToClient(&place);
            control->SetWindowPos(nullptr, place.left + missing.cx, place.top + missing.cy, 0, 0,
                                  SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
        }
    }
}

// Shows the page at `index`, or the first one after it in `direction` that accepts OnSetActive.
// When none does, or a page window can't be made, the old page stays active and visible. The page
// that is left isn't asked here: callers call OnKillActive first where it matters.
bool CPropertySheet::Activate(int index, int direction) {
    // OnSetActive may itself ask for another page. Such a nested request fails, so that it can't
    // change the page in the middle of the loop below.
    if (isChanging_) {
        return false;
    }
    isChanging_ = true;
    CPropertyPage* shown = nullptr;
    // A page may end the sheet when it is to be left or seen.
    for (; m_hWnd && index >= 0 && index < GetPageCount(); index += direction) {
        CPropertyPage* const page = GetPage(index);
        if (!CreatePageWindow(*page)) {
            break;
        }
        if (page->OnSetActive()) {
            shown = page;
            break;
        }
    }
    isChanging_ = false;
    if (!shown || !m_hWnd) {
        return false;
    }

    // The old page is looked up before `m_nActive` changes, and hidden only after the new one is
    // in place. When a page is activated again, `former` equals `shown` and must not be hidden.
    CPropertyPage* const former = GetActivePage();
    m_nActive = index;
    GetTabControl()->SetCurSel(index);
    const CRect area = PageArea();
    // On top: the keyboard reaches the page's controls before the sheet's buttons.
    shown->SetWindowPos(nullptr, area.left, area.top, area.Width(), area.Height(), SWP_SHOWWINDOW | SWP_NOACTIVATE);
    if (former && former != shown) {
        Hide(former->m_hWnd);
    }
    if (IsWizard() && (shown->m_psp.dwFlags & PSP_USETITLE)) {
        SetWindowText(shown->Title());
    }
    OnPageShown(shown);
    // Who walks through the tabs goes on there; a page that took the keyboard would take the next arrow, too.
    const bool isOnTabs = ::GetFocus() && ::GetFocus() == GetTabControl()->m_hWnd;
    // The keyboard goes to the page's first tab stop, if it has one. WM_NEXTDLGCTL moves the
    // default button's mark along with the focus, which a plain SetFocus wouldn't do.
    const HWND first = ::GetNextDlgTabItem(shown->m_hWnd, nullptr, FALSE);
    if (!isOnTabs && first && first != shown->m_hWnd && IsWindowVisible()) {
        SendMessage(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(first), TRUE);
    }
    return true;
}

// ---- life ----

CSize CPropertySheet::RoomBesidePages() {
    CRect room;
    // A tab control made just for measuring. AdjustRect(TRUE) turns a page area into the control's
    // whole rectangle, so from an empty area it gives what borders and one row of tabs add. In
    // wizards nothing is added.
    if (CTabCtrl tabs; !IsWizard() && tabs.CreateEx(0, WC_TABCONTROL, nullptr, WS_POPUP, CRect(), nullptr, 0)) {
        tabs.InsertItem(0, u"");
        tabs.AdjustRect(TRUE, &room);
        tabs.DestroyWindow();
    }
    return room.Size();
}

// Builds the sheet from the templates of its pages, before any page window exists. It also sets
// `pageUnits_`, which MakeTabs needs later to correct the size.
DialogTemplate CPropertySheet::MakeTemplate() {
    DialogTemplate sheet;
    sheet.title = m_strCaption;
    sheet.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME | WS_CLIPCHILDREN;
    int width = 0;
    int height = 0;
    for (const CPropertyPage* const page : m_pages) {
        if (const auto form = page->LoadTemplate()) {
            width = std::max<int>(width, form->width);
            height = std::max<int>(height, form->height);
            if (sheet.fontName.IsEmpty()) {
                // The same font makes the same units.
                sheet.fontName = form->fontName;
                sheet.fontPointSize = form->fontPointSize;
                sheet.fontWeight = form->fontWeight;
                sheet.fontItalic = form->fontItalic;
            }
        }
    }
    int buttonsWidth = 0;
    for (const SheetButton& button : kButtons) {
        if (HasButton(button.id)) {
            // Finish adds nothing, as it shares its place with Next. A wizard without Help has
            // Back, Next and Cancel: 3 * 54 = 162 units, so the width is at least 162 + 2 * 7 =
            // 176.
            buttonsWidth += button.id == ID_WIZFINISH ? 0 : kButtonWidth + kGap;
        }
    }
    width = std::max(width, buttonsWidth + 2 * kMargin);
    pageUnits_ = {width, height};

    const auto add = [&sheet](LPCTSTR className, int id, DWORD style, const CRect& place) -> DialogControl& {
        DialogControl& control = sheet.controls.emplace_back();
        control.className = className;
        control.id = static_cast<DWORD>(id);
        control.style = style;
        control.x = static_cast<SHORT>(place.left);
        control.y = static_cast<SHORT>(place.top);
        control.width = static_cast<SHORT>(place.Width());
        control.height = static_cast<SHORT>(place.Height());
        return control;
    };
    if (IsWizard()) {
        // Made without WS_VISIBLE, but not left out: AddPage, MakeTabs, Forget and Activate use
        // the tab control in wizards as well.
        add(WC_TABCONTROL, AFX_IDC_TAB_CONTROL, 0, CRect(0, 0, width, height));
        add(u"Static", ID_WIZLINE, WS_VISIBLE | SS_ETCHEDHORZ, CRect(0, height, width, height + 1));
    } else {
        add(WC_TABCONTROL, AFX_IDC_TAB_CONTROL,
            WS_VISIBLE | WS_TABSTOP | WS_CLIPSIBLINGS | (m_bStacked ? TCS_MULTILINE : 0),
            CRect(kGap, kGap, kGap + width, kGap + height));
        width += 2 * kGap;
        height += kGap;
    }

    // From the right edge, in the order of the Tab key.
    int x = width - kMargin - buttonsWidth + kGap;
    // In a wizard 176 units wide without Help, `x` starts at 176 - 7 - 162 + 4 = 11. Back stands
    // at 11 and Next at 65, which leaves `x` at 119; Finish goes back to 119 - 50 - 4 = 65, over
    // Next, and Cancel takes 119. It ends at 169, 7 units from the edge.
    for (const SheetButton& button : kButtons) {
        if (!HasButton(button.id)) {
            continue;
        }
        const bool isDefault = button.id == IDOK || button.id == ID_WIZNEXT;
        // Arrows stay among the buttons.
        const DWORD group = button.id == IDOK || button.id == ID_WIZBACK ? WS_GROUP : 0;
        const int left = button.id == ID_WIZFINISH ? x - kButtonWidth - kGap : x;
        add(u"Button", button.id,
            WS_TABSTOP | group | (button.id == ID_WIZFINISH ? 0 : WS_VISIBLE) |
                (isDefault ? BS_DEFPUSHBUTTON : BS_PUSHBUTTON),
            CRect(CPoint(left, height + kMargin), CSize(kButtonWidth, kButtonHeight)))
            .text.text = button.text;
        x += button.id == ID_WIZFINISH ? 0 : kButtonWidth + kGap;
    }
    sheet.width = static_cast<SHORT>(width);
    sheet.height = static_cast<SHORT>(height + kButtonHeight + 2 * kMargin);
    const CSize added = RoomBesidePages();
    sheet.addedWidth = added.cx;
    sheet.addedHeight = added.cy;
    return sheet;
}

// `id` must be one from `kButtons`, since the default case uses the entry found without a check.
bool CPropertySheet::HasButton(int id) const {
    const auto* const button = std::ranges::find(kButtons, id, &SheetButton::id);
    switch (id) {
        case IDHELP:
            return (m_psh.dwFlags & PSH_HASHELP) != 0;
        case ID_APPLY_NOW:
            return !IsWizard() && !(m_psh.dwFlags & PSH_NOAPPLYNOW);
        case IDCANCEL:
            return true;
        default:
            return button->inWizards == (IsWizard() != FALSE);
    }
}

INT_PTR CPropertySheet::DoModal() {
    if (m_pages.empty()) {
        return -1;
    }
    m_bModeless = FALSE;
    const int result = RunModalDialog(MakeTemplate(), m_pParentWnd, AfxGetResourceHandle());
    // The page windows ended with the sheet, so no page is active until the sheet is run again.
    m_nActive = -1;
    return result;
}

// A style of all ones keeps the one from MakeTemplate and makes the sheet visible. Another style
// replaces it altogether, so the caller must include WS_VISIBLE if the sheet is to be seen at
// once. A child sheet also gets DS_CONTROL.
BOOL CPropertySheet::Create(CWnd* parent, DWORD style, DWORD exStyle) {
    m_bModeless = TRUE;
    DialogTemplate sheet = MakeTemplate();
    constexpr DWORD kUsual = 0xFFFFFFFF;
    if (style != kUsual) {
        sheet.style = style | (style & WS_CHILD ? DS_CONTROL : 0);
    } else {
        sheet.style |= WS_VISIBLE;
    }
    sheet.extendedStyle = exStyle;
    return CreateDlgIndirect(sheet, parent, AfxGetResourceHandle());
}

LRESULT CPropertySheet::HandleInitDialog(WPARAM, LPARAM) {
    // A derived class may have closed the sheet in answer to this very message.
    return m_hWnd && OnInitDialog();
}

BOOL CPropertySheet::OnInitDialog() {
    MakeTabs();
    const int first = std::clamp(static_cast<int>(m_psh.nStartPage), 0, GetPageCount() - 1);
    if (IsWizard()) {
        // Set before the first page is activated. What that page asks for through SetWizardButtons
        // is posted, arrives later and so prevails.
        OnSetWizardButtons(0, (first > 0 ? PSWIZB_BACK : 0) | PSWIZB_NEXT);
    }
    // No page could be shown, so the sheet ends with -1. That may destroy the window, hence the
    // look at `m_hWnd` next.
    if (!Activate(first, 1) && m_nActive < 0) {
        EndDialog(-1);
    }
    if (!m_hWnd) {
        return FALSE;
    }
    UpdateApplyButton();
    if (!(GetStyle() & WS_CHILD)) {
        CenterWindow();
    }
    const CPropertyPage* const page = GetActivePage();
    if (IsWizard() && page && !::GetNextDlgTabItem(page->m_hWnd, nullptr, FALSE)) {
        // Else the first button gets the keyboard, which may be the one that leads back.
        GiveKeyboardToDefaultButton();
    }
    return !GetKeyboardHolder();  // whom a page or the wizard has chosen keeps the keyboard
}

// A modeless sheet is destroyed right here, so callers must not count on its window afterwards.
void CPropertySheet::EndDialog(int result) {
    if (m_nFlags & (WF_MODALLOOP | WF_CONTINUEMODAL)) {
        EndModalLoop(result);
    }
    if (m_bModeless) {
        DestroyWindow();
    } else {
        ::EndDialog(m_hWnd, result);
    }
}

void CPropertySheet::SetTitle(LPCTSTR text, UINT) {
    m_strCaption = text;
    if (m_hWnd) {
        SetWindowText(text);
    }
}

// ---- what the buttons do ----

BOOL CPropertySheet::OnCommand(WPARAM wParam, LPARAM lParam) {
    // BN_CLICKED is 0, so a WM_COMMAND that carries just an id, as OnPressButton sends it, is
    // taken for a click.
    if (HIWORD(wParam) != BN_CLICKED) {
        return CWnd::OnCommand(wParam, lParam);
    }
    CPropertyPage* const page = GetActivePage();
    switch (const int id = LOWORD(wParam)) {
        case ID_WIZNEXT:
            Turn(1);
            return TRUE;
        case ID_WIZBACK:
            Turn(-1);
            return TRUE;
        case ID_WIZFINISH:
            // OnKillActive comes first, so that the last page's values have reached its members
            // when OnWizardFinish reads them.
            if (page && page->OnKillActive() && page->OnWizardFinish()) {
                EndDialog(ID_WIZFINISH);
            }
            return TRUE;
        case IDOK:
        case ID_APPLY_NOW:
            // Apply runs for both buttons, and the sheet closes for OK only when it has succeeded.
            // In wizards both ids are swallowed.
            if (!IsWizard() && Apply() && id == IDOK) {
                EndDialog(IDOK);
            }
            return TRUE;
        case IDCANCEL:
            Cancel();
            return TRUE;
        case IDHELP:
            if (page) {
                page->SendMessage(WM_COMMAND, ID_HELP);
            }
            return TRUE;
        default:
            return CWnd::OnCommand(wParam, lParam);
    }
}

BOOL CPropertySheet::OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) {
    const auto* const header = reinterpret_cast<const NMHDR*>(lParam);
    if (header->idFrom != AFX_IDC_TAB_CONTROL || header->code != static_cast<UINT>(TCN_SELCHANGE)) {
        return CWnd::OnNotify(wParam, lParam, result);
    }
    CTabCtrl* const tabs = GetTabControl();
    if (!SetActivePage(tabs->GetCurSel())) {
        // The page with a wrong value stays, and so does its tab.
        tabs->SetCurSel(m_nActive);
    }
    return TRUE;
}

void CPropertySheet::Turn(int direction) {
    CPropertyPage* const page = GetActivePage();
    if (!page || isChanging_) {
        return;
    }
    // The button that was pressed has the keyboard by the user's own wish.
    standIn_ = nullptr;
    // Unlike with Finish, the page is asked for its wish before OnKillActive stores its values. An
    // override of OnWizardNext that reads members must fetch them itself. The handler may also
    // close the sheet, so `m_hWnd` is checked before the page is used further.
    const LRESULT wish = direction > 0 ? page->OnWizardNext() : page->OnWizardBack();
    if (wish == -1 || !m_hWnd || !page->OnKillActive()) {
        return;
    }
    Activate(PageAfterTurn(wish, direction), direction);
}

// With templates 201, 202 and 203 and the first page active, going forward with wish 0 gives index
// 1 and wish 203 gives index 2. A number that no page has counts as 0. The result may lie outside
// the pages; Activate then shows nothing new.
int CPropertySheet::PageAfterTurn(LRESULT wish, int direction) const {
    const auto wanted = std::ranges::find_if(m_pages, [wish](const CPropertyPage* page) {
        return wish != 0 && page->m_lpszTemplateName == MAKEINTRESOURCE(wish);
    });
    return wanted == m_pages.end() ? m_nActive + direction : static_cast<int>(wanted - m_pages.begin());
}

// The active page's values are checked first; then each page that has a window gets OnApply, in
// order. Pages never shown are skipped. After a refusal, earlier pages have already applied
// theirs, but all marks of change remain, so Apply stays available.
bool CPropertySheet::Apply() {
    CPropertyPage* const current = GetActivePage();
    if (!current || !current->OnKillActive()) {
        return false;
    }
    for (int index = 0; index < GetPageCount(); ++index) {
        CPropertyPage* const page = GetPage(index);
        if (page->m_hWnd && !page->OnApply()) {
            // The page that refuses is the one to look at.
            Activate(index, 1);
            return false;
        }
    }
    for (CPropertyPage* const page : m_pages) {
        page->isChanged_ = false;
    }
    UpdateApplyButton();
    return true;
}

void CPropertySheet::Cancel() {
    const HWND button = ::GetDlgItem(m_hWnd, IDCANCEL);
    // OnCancelToClose disables this button. The check makes the same hold for a cancel command
    // that didn't come from a click.
    if (button && !::IsWindowEnabled(button)) {
        return;
    }
    // All pages are asked before the first OnReset, so a refusal leaves none of them half reset.
    // Pages without a window have no say.
    const auto agrees = [](CPropertyPage* page) { return !page->m_hWnd || page->OnQueryCancel(); };
    if (!std::ranges::all_of(m_pages, agrees)) {
        return;
    }
    for (CPropertyPage* const page : m_pages) {
        if (page->m_hWnd) {
            page->OnReset();
        }
    }
    EndDialog(IDCANCEL);
}

BOOL CPropertySheet::PressButton(int button) {
    return PostMessage(PSM_PRESSBUTTON, static_cast<WPARAM>(button));
}

// The number is a position in `kIds`, so their order must stay: 3 presses OK, 6 Help, and 7 does
// nothing. A negative number becomes a huge WPARAM and is ignored as well.
LRESULT CPropertySheet::OnPressButton(WPARAM wParam, LPARAM) {
    constexpr int kIds[] = {ID_WIZBACK, ID_WIZNEXT, ID_WIZFINISH, IDOK, ID_APPLY_NOW, IDCANCEL, IDHELP};
    if (wParam < std::size(kIds)) {
        SendMessage(WM_COMMAND, static_cast<WPARAM>(kIds[wParam]));
    }
    return 0;
}

// ---- how the buttons look ----

void CPropertySheet::SetWizardButtons(DWORD buttons) {
    PostMessage(PSM_SETWIZBUTTONS, 0, buttons);
}

void CPropertySheet::SetFinishText(LPCTSTR text) {
    // The posted message carries a bare pointer, and the caller's text may be gone when it
    // arrives. `finishText_` keeps the copy it points to.
    finishText_ = text;
    PostMessage(PSM_SETFINISHTEXT, 0, reinterpret_cast<LPARAM>(finishText_.GetString()));
}

// Shows the given buttons, makes one the default and hides the other wizard buttons. The order
// matters: Hide may hand the keyboard to the default button, which must be the new one and visible
// by then.
void CPropertySheet::ShowButtons(std::initializer_list<int> shown, int defaultId) {
    for (const int id : shown) {
        ::ShowWindow(::GetDlgItem(m_hWnd, id), SW_SHOWNA);
    }
    SendMessage(DM_SETDEFID, static_cast<WPARAM>(defaultId));
    for (const int id : {ID_WIZBACK, ID_WIZNEXT, ID_WIZFINISH}) {
        if (std::ranges::find(shown, id) == shown.end()) {
            Hide(::GetDlgItem(m_hWnd, id));
        }
    }
}

void CPropertySheet::Hide(HWND window) {
    // Read before hiding, because hiding a window may take the focus away from it.
    const HWND holder = GetKeyboardHolder();
    ::ShowWindow(window, SW_HIDE);
    if (IsWizard() && holder && (holder == window || ::IsChild(window, holder))) {
        // Else the first button keeps the keyboard, and Enter leads back where the user came from.
        GiveKeyboardToDefaultButton();
    }
}

// When no window has the focus, the sheet still counts as having the keyboard if its top-level
// window is the active one.
bool CPropertySheet::HasKeyboard() const {
    const HWND focus = ::GetFocus();
    return focus ? focus == m_hWnd || ::IsChild(m_hWnd, focus) : ::GetActiveWindow() == ::GetAncestor(m_hWnd, GA_ROOT);
}

HWND CPropertySheet::GetKeyboardHolder() const {
    const HWND focus = ::GetFocus();
    return ::IsChild(m_hWnd, focus) ? focus : windows::GetKeptFocus(m_hWnd);
}

// When the default button is disabled, the sheet's first tab stop gets the keyboard instead.
// `standIn_` remembers it if it is a direct child of the sheet, so that OnSetWizardButtons can
// pass the keyboard on later; a control inside a page is not remembered.
void CPropertySheet::GiveKeyboardToDefaultButton() {
    HWND button = ::GetDlgItem(m_hWnd, LOWORD(SendMessage(DM_GETDEFID)));
    standIn_ = nullptr;
    if (!::IsWindowEnabled(button)) {
        button = ::GetNextDlgTabItem(m_hWnd, nullptr, FALSE);
        standIn_ = ::GetParent(button) == m_hWnd ? button : nullptr;
    }
    if (HasKeyboard()) {
        SendMessage(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(button), TRUE);
    } else {
        windows::KeepFocusFor(button);
    }
}

void CPropertySheet::EnableButton(int id, bool enable) {
    ::EnableWindow(::GetDlgItem(m_hWnd, id), enable);
}

void CPropertySheet::KeepFocus(int fallback) {
    // Enter has just pressed a button that is gone or switched off now: the keyboard must not go with it.
    const HWND focus = ::GetFocus();
    // Nothing moves unless the sheet is visible and has the keyboard, so focus isn't pulled away
    // from another window.
    const bool isLost = !focus || !::IsWindowVisible(focus) || !::IsWindowEnabled(focus);
    if (IsWindowVisible() && HasKeyboard() && isLost) {
        SendMessage(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(::GetDlgItem(m_hWnd, fallback)), TRUE);
    }
}

LRESULT CPropertySheet::OnSetWizardButtons(WPARAM, LPARAM lParam) {
    if (!IsWizard()) {
        // Pages that also serve in wizards ask for buttons that are not here.
        return 0;
    }
    const auto buttons = static_cast<DWORD>(lParam);
    const bool isLast = (buttons & (PSWIZB_FINISH | PSWIZB_DISABLEDFINISH)) != 0;
    const int forward = isLast ? ID_WIZFINISH : ID_WIZNEXT;
    const HWND holder = GetKeyboardHolder();
    const bool goesOn = holder && (holder == standIn_ || holder == ::GetDlgItem(m_hWnd, ID_WIZNEXT) ||
                                   holder == ::GetDlgItem(m_hWnd, ID_WIZFINISH));
    // The button that goes on comes first, so that it can take the keyboard from one that is hidden.
    EnableButton(forward, (buttons & (PSWIZB_NEXT | PSWIZB_FINISH)) != 0);
    ShowButtons({ID_WIZBACK, forward}, forward);
    EnableButton(ID_WIZBACK, (buttons & PSWIZB_BACK) != 0);
    EnableButton(ID_WIZNEXT, (buttons & PSWIZB_NEXT) != 0);
    EnableButton(ID_WIZFINISH, (buttons & PSWIZB_FINISH) != 0);
    goesOn ? GiveKeyboardToDefaultButton() : KeepFocus(forward);
    return 0;
}

// A null text keeps the label. Back and Next disappear, so the user can no longer leave the last
// page backwards.
LRESULT CPropertySheet::OnSetFinishText(WPARAM, LPARAM lParam) {
    if (const auto text = reinterpret_cast<LPCTSTR>(lParam)) {
        SetDlgItemText(ID_WIZFINISH, text);
    }
    EnableButton(ID_WIZFINISH, true);
    ShowButtons({ID_WIZFINISH}, ID_WIZFINISH);
    KeepFocus(ID_WIZFINISH);
    return 0;
}

// Apply is enabled as long as at least one page is marked as changed. If it had the keyboard when
// it is disabled, OK takes over.
void CPropertySheet::UpdateApplyButton() {
    EnableButton(ID_APPLY_NOW,
                 std::ranges::any_of(m_pages, [](const CPropertyPage* page) { return page->isChanged_; }));
    KeepFocus(IDOK);
}

// ---- messages from pages ----

LRESULT CPropertySheet::OnSetCurrentPage(WPARAM wParam, LPARAM lParam) {
    // A page pointer in `lParam` goes before the index in `wParam`. An unknown page gives -1,
    // which SetActivePage refuses.
    const auto page = lParam ? GetPageIndex(reinterpret_cast<CPropertyPage*>(lParam)) : static_cast<int>(wParam);
    return SetActivePage(page);
}

LRESULT CPropertySheet::MarkPage(HWND window, bool isChanged) {
    const auto page = std::ranges::find(m_pages, window, &CPropertyPage::m_hWnd);
    if (page != m_pages.end()) {
        (*page)->isChanged_ = isChanged;
        UpdateApplyButton();
    }
    return 0;
}

LRESULT CPropertySheet::OnPageChanged(WPARAM wParam, LPARAM) {
    return MarkPage(reinterpret_cast<HWND>(wParam), true);
}

LRESULT CPropertySheet::OnPageUnchanged(WPARAM wParam, LPARAM) {
    return MarkPage(reinterpret_cast<HWND>(wParam), false);
}

// For changes that can't be taken back. Disabling Cancel also stops the other ways into Cancel().
LRESULT CPropertySheet::OnCancelToClose(WPARAM, LPARAM) {
    SetDlgItemText(IDOK, u"Close");
    EnableButton(IDCANCEL, false);
    return 0;
}

// The first answer other than 0 ends the round. The page that asks is asked too, and pages without
// a window are passed over.
LRESULT CPropertySheet::OnQuerySiblings(WPARAM wParam, LPARAM lParam) {
    for (CPropertyPage* const page : m_pages) {
        const LRESULT answer = page->m_hWnd ? page->OnQuerySiblings(wParam, lParam) : 0;
        if (answer != 0) {
            return answer;
        }
    }
    return 0;
}

LRESULT CPropertySheet::OnGetTabControl(WPARAM, LPARAM) {
    return reinterpret_cast<LRESULT>(::GetDlgItem(m_hWnd, AFX_IDC_TAB_CONTROL));
}

LRESULT CPropertySheet::OnGetCurrentPage(WPARAM, LPARAM) {
    const CPropertyPage* const page = GetActivePage();
    return reinterpret_cast<LRESULT>(page ? page->m_hWnd : nullptr);
}

LRESULT CPropertySheet::OnApplyNow(WPARAM, LPARAM) {
    return Apply();
}

// ---- keyboard and commands ----

BOOL CPropertySheet::PreTranslateMessage(MSG* message) {
    if (standIn_ && standIn_ != GetKeyboardHolder()) {
        // The user has moved it.
        standIn_ = nullptr;
    }
    if (CWnd::PreTranslateMessage(message)) {
        return TRUE;
    }
    const bool turnsPage = message->message == WM_KEYDOWN && ::GetKeyState(VK_CONTROL) < 0 && !IsWizard() &&
                           (message->wParam == VK_TAB || message->wParam == VK_PRIOR || message->wParam == VK_NEXT);
    if (turnsPage) {
        const bool back = message->wParam == VK_PRIOR || (message->wParam == VK_TAB && ::GetKeyState(VK_SHIFT) < 0);
        // Going back adds the count less one, which keeps the sum from being negative: with 4
        // pages, from 0 back is (0 + 3) % 4 = 3, and from 3 forward is (3 + 1) % 4 = 0. The key is
        // used up even if the page refuses to be left.
        SetActivePage((m_nActive + (back ? GetPageCount() - 1 : 1)) % GetPageCount());
        return TRUE;
    }
    return PreTranslateInput(message);
}

// The program gets a command only when the sheet's own handlers leave it.
BOOL CPropertySheet::OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) {
    return CWnd::OnCmdMsg(id, code, extra, info) || RouteToProgram(id, code, extra, info);
}
