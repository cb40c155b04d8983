/*
 * Lays out the backstage's commands with the selected command's page beside them, scrolls both,
 * and changes pages. Reposition picks a start page, then fits the scroll bars and the page.
 * SelectPage either swaps pages at once with HidePage and ShowPage, or lets StartAnimation move
 * the new one in, after which OnPageTransitionFinished makes the same swap. Until then pSelected
 * is still the former command and pNewSelected the coming one. Both are weak, since making a page
 * runs foreign code that may remove commands.
 */
#include "uilib/ribbon/backstage/RibbonBackstageViewPanel.h"

#include <algorithm>

#include "uilib/controls/SelectedFont.h"
#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/backstage/RibbonBackstageViewItemForm.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonBackstageViewPanel, CZavuRibbonMainPanel)

namespace {

constexpr UINT kRepaintNow = RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW;

/// Null unless the command's page is a dialog.
CZavuRibbonBackstageViewItemForm* FormOf(const CZavuBaseRibbonElement* command) {
    return command ? dynamic_cast<CZavuRibbonBackstageViewItemForm*>(command->GetBackstageSubItem()) : nullptr;
}

CZavuRibbonBar* BarOf(const CZavuRibbonMainPanel& panel) {
    return panel.pMainButton ? panel.pMainButton->pRibbonBar.Get() : nullptr;
}

/// Pages are measured as the ribbon's elements are.
class RibbonDC {
public:
    explicit RibbonDC(CZavuRibbonBar& bar) : m_dc(&bar), m_font(&m_dc, bar) {}
    operator CDC*() { return &m_dc; }

private:
    // Declared before the font, so it is built first and destroyed last: the font needs a living
    // DC at both ends.
    CClientDC m_dc;
    CZavuSelectedFont m_font;
};

/// A window that is not painted while this lives.
class HeldPainting {
public:
    // Keeps the bare handle, so the closing message merely fails if the window was destroyed
    // meanwhile.
    explicit HeldPainting(HWND window) : m_hWnd(window) { ::SendMessage(m_hWnd, WM_SETREDRAW, FALSE, 0); }
    ~HeldPainting() { ::SendMessage(m_hWnd, WM_SETREDRAW, TRUE, 0); }
    HeldPainting(const HeldPainting&) = delete;
    HeldPainting& operator=(const HeldPainting&) = delete;

private:
    HWND m_hWnd;
};

}  // namespace

// ---- commands ----

void CZavuRibbonBackstageViewPanel::Add(std::unique_ptr<CZavuBaseRibbonElement> command) {
    command->SetBackstageMode();
    Insert(std::move(command));
}

void CZavuRibbonBackstageViewPanel::AddPage(std::unique_ptr<CZavuRibbonButton> command,
                                            std::unique_ptr<CZavuBaseRibbonElement> page) {
    command->SetBackstageMode();
    // The page has to be a sub-item before the command is of use here: GetPages and SelectPage
    // pass over commands without one.
    command->AddSubItem(std::move(page));
    Insert(std::move(command));
}

// ---- layout ----

void CZavuRibbonBackstageViewPanel::Reposition(CDC* dc, const CRect& place) {
    CZavuRibbonMainPanel::Reposition(dc, place);
    // While widths are only being measured, no page is chosen and no dialog made. As pSelected is
    // weak, a start page is also picked again after the selected command has gone.
    if (!pSelected && !bInWidthCalc) {
        SelectStartPage();
    }
    // Takes up all the room to the right of the commands. UpdateScrollBars then cuts off what the
    // bars cover, so it has to come before RepositionForm.
    rectForm = CRect(rectMenuElements.right, GetTopBand().bottom, rect.right, rect.bottom);
    if (!bInWidthCalc) {
        UpdateScrollBars();
        RepositionForm();
    }
}

/// In the colour of the application, above the commands and the page. It scrolls with them.
CRect CZavuRibbonBackstageViewPanel::GetTopBand() const {
    // With rect.top at 0, a scroll offset of 30 and a height of 10, the band runs from -30 to -20.
    // The page's top edge hangs on its bottom and so scrolls along.
    const int top = rect.top - nScrollOffsetVert;
    const int height = GlobalData().Scale(CZavuVisualManager::GetInstance()->GetRibbonBackstageSpacing());
    return {rect.left, top, rect.right, top + height};
}

/// What can't be used now is no page to begin with.
void CZavuRibbonBackstageViewPanel::UpdateCommands() {
    if (!pParentMenuBar || !pParentMenuBar->m_hWnd) {
        return;
    }
    // The command target is preferred; if it is no frame, the frame around the menu bar answers
    // for the commands.
    auto* frame = dynamic_cast<CFrameWnd*>(pParentMenuBar->GetCommandTarget());
    if (!frame) {
        frame = dynamic_cast<CFrameWnd*>(GetParentFrameOfWnd(pParentMenuBar));
    }
    if (frame) {
        pParentMenuBar->OnUpdateCmdUI(frame, TRUE);
    }
}

/// The commands that show one.
std::vector<CZavuBaseRibbonElement*> CZavuRibbonBackstageViewPanel::GetPages() const {
    // Page numbers count in this list, not in arElements. With a plain command followed by two
    // that have pages, the last one is page 1. FindStartPage and SelectPage must both use it, or
    // the remembered number would mean another page.
    std::vector<CZavuBaseRibbonElement*> pages;
    for (const auto& element : arElements) {
        if (element->GetBackstageSubItem()) {
            pages.push_back(element.get());
        }
    }
    return pages;
}

CZavuBaseRibbonElement* CZavuRibbonBackstageViewPanel::FindStartPage() const {
    const std::vector<CZavuBaseRibbonElement*> pages = GetPages();
    if (const CZavuRibbonBar* const bar = BarOf(*this)) {
        // A start page of -1 stands for the page last selected. If that is 2 and there are four
        // pages, the third one is taken; if it is disabled, or there are just two pages, the first
        // enabled one is. Null if none is enabled.
        const int wanted = bar->nBackstageStartPage == -1 ? bar->nBackstageLastPage : bar->nBackstageStartPage;
        if (wanted >= 0 && wanted < std::ssize(pages) && !pages[wanted]->IsDisabled()) {
            return pages[wanted];
        }
    }
    const auto first = std::ranges::find_if(pages, [](const auto* page) { return !page->IsDisabled(); });
    return first == pages.end() ? nullptr : *first;
}

void CZavuRibbonBackstageViewPanel::SelectStartPage() {
    // Has to come first, as FindStartPage relies on IsDisabled being up to date.
    UpdateCommands();
    pSelected = FindStartPage();
    if (pSelected) {
        pSelected->bChecked = TRUE;
    }
}

void CZavuRibbonBackstageViewPanel::RepositionForm() {
    // During a transition the coming page is the one to be placed.
    const CZavuBaseRibbonElement* const command = pNewSelected ? pNewSelected : pSelected;
    CZavuBaseRibbonElement* const page = command ? command->GetBackstageSubItem() : nullptr;
    CZavuRibbonBar* const bar = BarOf(*this);
    if (!page || !bar) {
        return;
    }
    RibbonDC dc(*bar);
    page->rect = rectForm;
    page->OnAfterChangeRect(dc);
    // Asked after OnAfterChangeRect, since a dialog page learns its size when its dialog is made
    // there.
    sizeForm = page->GetSize(dc);
    if (pNewSelected) {
        RedrawElement(page);
    }
}

namespace {

/// Answers the scroll offset, which is 0 without the bar.
int PlaceScrollBar(CZavuScrollBar* bar, const CRect& place, bool isNeeded, int content, int page, int offset) {
    // An unneeded bar answers 0, so content that fits again also moves back to its start.
    if (!bar || !bar->m_hWnd || !isNeeded) {
        if (bar && bar->m_hWnd) {
            bar->ShowWindow(SW_HIDE);
        }
        return 0;
    }
    // Content of 900 on a page of 600 allows offsets up to 300, so 400 becomes 300. The upper
    // bound can't be negative, because a needed bar means that the content is larger than the
    // page.
    offset = std::clamp(offset, 0, content - page);
    bar->SetWindowPos(nullptr, place.left, place.top, place.Width(), place.Height(), SWP_NOZORDER | SWP_NOACTIVATE);
    SCROLLINFO info{};
    info.cbSize = sizeof info;
    info.fMask = SIF_RANGE | SIF_PAGE | SIF_POS;
    info.nMax = content;
    info.nPage = static_cast<UINT>(page);
    info.nPos = offset;
    bar->SetScrollInfo(&info);
    bar->ShowWindow(SW_SHOWNOACTIVATE);
    bar->RedrawWindow(nullptr, nullptr, kRepaintNow);
    return offset;
}

}  // namespace

void CZavuRibbonBackstageViewPanel::UpdateScrollBars() {
    // Reposition, called further down, leads back here; the flag ends that loop.
    if (bInUpdateScrollBars) {
        return;
    }
    const CZavuScopedValue once(bInUpdateScrollBars, TRUE);
    const CRect all = rect;
    const CSize bars(::GetSystemMetrics(SM_CXVSCROLL), ::GetSystemMetrics(SM_CYHSCROLL));
    // Commands and page lie side by side, so their widths add up. In height the taller one counts:
    // the page below its band, or the column of commands.
    const CSize content(rectMenuElements.Width() + sizeForm.cx,
                        std::max<int>(GetTopBand().Height() + sizeForm.cy, nContentHeight));
    const bool isWide = pScrollBarHorz && all.Width() < content.cx;
    const bool isHigh = pScrollBarVert && all.Height() < content.cy;

    rectWhiteArea.SetRectEmpty();
    // In a rect of 800 by 600 at 0, 0 with content of 1000 by 900 and bars 17 thick, the page gets
    // 783 by 583. The offsets can then reach 217 across and 317 down.
    rectForm.right = all.right - (isHigh ? bars.cx : 0);
    rectForm.bottom = all.bottom - (isWide ? bars.cy : 0);
    const CRect vertical(all.right - bars.cx, all.top, all.right, rectForm.bottom);
    const CRect horizontal(all.left, all.bottom - bars.cy, rectForm.right, all.bottom);
    const CPoint former(nScrollOffsetHorz, nScrollOffsetVert);
    // Where both bars are, each scrolls as far as the other one covers.
    nScrollOffsetVert =
        PlaceScrollBar(pScrollBarVert, vertical, isHigh, content.cy, vertical.Height(), nScrollOffsetVert);
    nScrollOffsetHorz =
        PlaceScrollBar(pScrollBarHorz, horizontal, isWide, content.cx, horizontal.Width(), nScrollOffsetHorz);
    if (isWide && isHigh) {
        // The corner between the two bars, which neither of them covers.
        rectWhiteArea = CRect(rectForm.right - 1, rectForm.bottom - 1, all.right, all.bottom);
    }

    CZavuRibbonBar* const bar = BarOf(*this);
    // A new layout is needed only if an offset changed, be it by clamping or because a bar went
    // away.
    if (former == CPoint(nScrollOffsetHorz, nScrollOffsetVert) || !bar) {
        return;
    }
    {
        // Reposition sets rectForm to its full extent again, and the nested call of this method
        // returns at once, so the edges beside the bars are put back by hand. Both callers place
        // the page once more afterwards.
        const CSize besideBars(rectForm.right, rectForm.bottom);
        RibbonDC dc(*bar);
        Reposition(dc, all);
        rectForm.right = besideBars.cx;
        rectForm.bottom = besideBars.cy;
    }
    if (CWnd* const window = GetParentWnd()) {
        window->RedrawWindow(nullptr, nullptr, kRepaintNow);
    }
    bar->SetBackstageHorzScroll(nScrollOffsetHorz);
}

// ---- changing the page ----

void CZavuRibbonBackstageViewPanel::HidePage(CZavuBaseRibbonElement* command) {
    if (!command) {
        return;
    }
    if (CZavuBaseRibbonElement* const page = command->GetBackstageSubItem()) {
        // An empty rectangle is the sign to hide; a dialog page keeps its dialog for the next
        // time.
        page->rect.SetRectEmpty();
        page->OnAfterChangeRect(nullptr);
    }
    command->bChecked = FALSE;
    RedrawElement(command);
}

void CZavuRibbonBackstageViewPanel::ShowPage(CZavuBaseRibbonElement* command) {
    // Set before the page is placed, since RepositionForm goes by pSelected once pNewSelected is
    // empty.
    pSelected = command;
    command->bChecked = TRUE;
    RepositionForm();
    // The scroll bars depend on the page's size, and leave it less room.
    UpdateScrollBars();
    RepositionForm();
    // Making the page may have removed the command.
    if (pSelected) {
        RedrawElement(pSelected);
    }
}

void CZavuRibbonBackstageViewPanel::SelectPage(CZavuBaseRibbonElement* page) {
    // Held weakly across FinishTransition, which shows another page and may remove this command.
    const CZavuWeakPtr<CZavuBaseRibbonElement> command(page);
    FinishTransition();
    if (!command || command->IsDisabled() || command == pSelected || !command->GetBackstageSubItem()) {
        return;
    }
    // From now on, since the view may be closed while the page moves in.
    if (CZavuRibbonBar* const bar = BarOf(*this)) {
        const std::vector<CZavuBaseRibbonElement*> pages = GetPages();
        bar->nBackstageLastPage = static_cast<int>(std::ranges::find(pages, command.Get()) - pages.begin());
    }
    // Without a former page there is nothing to move out. True also covers a command that vanished
    // meanwhile, so it must not be used after that.
    if (pSelected && StartAnimation(*command)) {
        return;
    }
    HidePage(pSelected);
    ShowPage(command);
}

bool CZavuRibbonBackstageViewPanel::StartAnimation(CZavuBaseRibbonElement& command) {
    const CZavuRibbonBar* const bar = BarOf(*this);
    if (bar) {
        m_nEffect = bar->nPageTransitionEffect;
        m_nDuration = bar->nPageTransitionTime;
    }
    if (!bAllowAnimation || m_nEffect == PTE_NONE || GlobalData().IsHighContrast()) {
        return false;
    }
    // Spent by this change: the next one is animated only after another click.
    bAllowAnimation = FALSE;
    const CZavuRibbonBackstageViewItemForm* const formerForm = FormOf(pSelected);
    CZavuRibbonBackstageViewItemForm* const nextForm = FormOf(&command);
    // The transition works with two dialog windows, so both pages have to be dialogs and the
    // former one must have been made.
    if (!formerForm || !formerForm->GetForm() || !nextForm || !pParentMenuBar || !pParentMenuBar->m_hWnd) {
        return false;
    }
    const HWND host = pParentMenuBar->m_hWnd;
    // Keeps the host from painting while the new dialog is made, placed and hidden again.
    const HeldPainting held(host);
    // Makes RepositionForm place the coming page while pSelected still names the former one.
    pNewSelected = &command;
    RepositionForm();
    if (!pNewSelected) {
        return true;  // the command has gone while its page was made
    }
    // formerForm and nextForm are bare pointers; they are used further only while the weak
    // pointers show that their commands live.
    if (!pSelected || !nextForm->GetForm()) {
        pNewSelected = nullptr;
        return false;
    }
    formerForm->GetForm()->ShowWindow(SW_HIDE);
    nextForm->GetForm()->ShowWindow(SW_HIDE);
    m_clrBackground =
        CZavuVisualManager::GetInstance()->IsDialogBackgroundPlain() ? RGB(255, 255, 255) : GlobalData().clrBarFace;
    // The comparison is true if the new command stands above the former one: tops of 40 and 90
    // give true. On failure both dialogs are hidden, and SelectPage goes on to show the new one at
    // once.
    if (!StartPageTransitionBetween(host, formerForm->GetForm()->m_hWnd, nextForm->GetForm()->m_hWnd,
                                    command.rect.top < pSelected->rect.top, CSize(0, 0), CSize(rectForm.Width(), 0))) {
        pNewSelected = nullptr;
        return false;
    }
    // The marks change as the movement starts; pSelected follows when it ends.
    command.bChecked = TRUE;
    pSelected->bChecked = FALSE;
    RedrawElement(pSelected);
    return true;
}

/// The page that is moving in is there at once.
void CZavuRibbonBackstageViewPanel::FinishTransition() {
    if (IsPageTransitionRunning()) {
        StopPageTransition();
        // Called by hand to complete the swap. Should it be called again, it finds pNewSelected
        // empty and does nothing.
        OnPageTransitionFinished();
    }
}

void CZavuRibbonBackstageViewPanel::OnPageTransitionFinished() {
    // Emptied first, so that ShowPage places the page by pSelected and not as one still moving in.
    if (CZavuBaseRibbonElement* const next = std::exchange(pNewSelected, {})) {
        HidePage(pSelected);
        ShowPage(next);
    }
}

void CZavuRibbonBackstageViewPanel::DoPaint(CDC* dc) {
    CZavuRibbonMainPanel::DoPaint(dc);
    CZavuVisualManager::GetInstance()->OnDrawRibbonBackstageSeparator(dc, GetTopBand());
    // Both dialogs are hidden during the movement, so the panel draws the ground and the moving
    // pages itself.
    if (IsPageTransitionRunning()) {
        CZavuVisualManager::GetInstance()->OnEraseDialogBackground(dc, nullptr, m_rectPages);
        DrawPageTransition(dc, FALSE);
    }
}

// ---- the mouse and the keyboard ----

CZavuBaseRibbonElement* CZavuRibbonBackstageViewPanel::MouseButtonDown(CPoint point) {
    CZavuBaseRibbonElement* const pressed = CZavuRibbonMainPanel::MouseButtonDown(point);
    if (!pressed || pressed->IsDisabled()) {
        return nullptr;
    }
    if (IsPageTransitionRunning()) {
        FinishTransition();
        // Finishing shows the other page and may scroll the commands, so the one that was pressed
        // can have moved from under the pointer. In this branch bAllowAnimation is not raised, and
        // the next page shows at once.
        if (!pressed->rect.PtInRect(point)) {
            return nullptr;
        }
    } else {
        bAllowAnimation = TRUE;
    }
    SelectPage(pressed);
    return pressed;
}

BOOL CZavuRibbonBackstageViewPanel::OnKey(UINT key) {
    // Keys are swallowed while a page moves in.
    if (IsPageTransitionRunning()) {
        return TRUE;
    }
    // The mouse may rest on the page itself, or nowhere.
    if (GetIndex(GetHighlighted()) < 0) {
        // Gives the arrow keys a command to start from.
        SetFocused(pSelected);
    }
    const CZavuRibbonBackstageViewItemForm* const form =
        key == VK_RIGHT || key == VK_TAB ? FormOf(GetHighlighted()) : nullptr;
    // Right and Tab lead into the page if its dialog has been made; otherwise the key goes on to
    // the base below.
    if (form && form->GetForm()) {
        form->GetForm()->SetFocus();
        return FALSE;
    }
    if (!CZavuRibbonMainPanel::OnKey(key)) {
        return FALSE;
    }
    // Home, Up and Down select no page here. For other keys that the base handled, the highlighted
    // command's page shows, without animation, since only a click allows it.
    if (key != VK_HOME && key != VK_UP && key != VK_DOWN) {
        SelectPage(GetHighlighted());
    }
    // Showing a page may have moved the keyboard into its dialog; this brings it back to the
    // commands.
    if (CWnd* const window = GetParentWnd(); window && window->m_hWnd) {
        window->SetFocus();
    }
    return TRUE;
}
