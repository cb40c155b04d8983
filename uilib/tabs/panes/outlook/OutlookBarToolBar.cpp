/*
 * Keeps a row of page buttons in step with the navigation pane that owns it. Reset empties the bar
 * and puts in the options button, after which AddPageButton appends one button per page and notes
 * its page number in m_Pages, so the index of a button is also the index of its page.
 * AdjustLocations shares out the width and hands the buttons that found no room to the options
 * button. A click goes through m_Pages to the owner's SetActiveTab, and OnUpdateCmdUI reads the
 * owner's active tab back into the check marks.
 */
#include "uilib/tabs/panes/outlook/OutlookBarToolBar.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/tabs/panes/outlook/OutlookCustomizeButton.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"

IMPLEMENT_DYNCREATE(CZavuOutlookBarToolBar, CZavuToolBar)

BEGIN_MESSAGE_MAP(CZavuOutlookBarToolBar, CZavuToolBar)
ON_WM_SETCURSOR()
ON_WM_SETFOCUS()
ON_MESSAGE(WM_IDLEUPDATECMDUI, OnIdleUpdateCmdUI)
ON_WM_NCCALCSIZE()
ON_WM_NCPAINT()
END_MESSAGE_MAP()

namespace {

/// Buttons lie over each other, and beyond the bar's edges, so that only their faces show.
constexpr int kOverlap = 2;
constexpr CSize kButtonPadding(10, 14);
constexpr int kOptionsPadding = 10;

}  // namespace

// The owner may be null, as its default argument allows, so the methods that reach for it test it
// first.
CZavuOutlookBarToolBar::CZavuOutlookBarToolBar(CZavuOutlookWnd* owner) : m_pOutlookWnd(owner) {
    bLocked = TRUE;
    bLargeIconsAllowed = FALSE;
}

CSize CZavuOutlookBarToolBar::GetButtonSizeFor(CSize image) {
    // The images come from a list that is in the screen's resolution already.
    return image + CSize(GlobalData().Scale(kButtonPadding.cx), GlobalData().Scale(kButtonPadding.cy));
}

int CZavuOutlookBarToolBar::GetHeightFor(CSize image) {
    // For an image of 16 by 16 at a scale of 1, a button is 30 high and the bar 28.
    return GetButtonSizeFor(image).cy - kOverlap;
}

void CZavuOutlookBarToolBar::Reset(CSize image) {
    // Buttons, page numbers and images go together: AddPageButton counts commands from the size of
    // m_Pages and takes image indexes from the emptied list.
    RemoveAllButtons();
    m_Pages.clear();
    imagesLocked.Clear();
    SetLockedSizes(image + CSize(GlobalData().Scale(6), GlobalData().Scale(kButtonPadding.cy)), image, TRUE);
    auto options = std::make_unique<CZavuOutlookCustomizeButton>();
    options->m_bDefaultGlyphs = FALSE;
    options->m_bMenuRightAlign = FALSE;
    options->bOpenAtSide = TRUE;
    options->pMenuMessageWnd = m_pOutlookWnd;
    AppendChevron(std::move(options));
}

void CZavuOutlookBarToolBar::AddPageButton(int page, const CString& label, HICON icon, BOOL alpha) {
    // The command follows the position in the bar, not the page: the third button gets
    // kFirstPageCommand + 2, even if it opens page 7.
    const UINT command = CZavuOutlookWnd::kFirstPageCommand + static_cast<UINT>(m_Pages.size());
    const int image = icon ? imagesLocked.AddIcon(icon, alpha) : -1;
    // The page is noted only if the button went in; otherwise all later buttons would open the
    // wrong page.
    if (InsertButton(std::make_unique<CZavuToolbarButton>(command, image, label, FALSE, TRUE)) >= 0) {
        m_Pages.push_back(page);
    }
}

void CZavuOutlookBarToolBar::AdjustLocations() {
    if (!m_hWnd) {
        return;
    }
    CRect client;
    GetClientRect(&client);
    const CSize usualImage(GlobalData().Scale(16), GlobalData().Scale(16));
    const CSize size = GetButtonSizeFor(GetImageSize() != CSize() ? GetImageSize() : usualImage);
    const int optionsWidth =
        pChevron ? std::max<int>(size.cx, CZavuMenuImages::Size().cx + GlobalData().Scale(kOptionsPadding)) : 0;
    // At a scale of 1, with a client width of 200 and buttons and options both 26 wide, x is 200 -
    // 26 + 2 = 176. Each button takes 24, so 176 / 24 gives 7 places. With at least 7 pages the
    // row starts at 176 - 168 = 8, and the last button ends at 178, over the options button's left
    // edge.
    int x = client.right - optionsWidth + kOverlap;
    const int count = GetCount() - (pChevron ? 1 : 0);
    // A bar narrower than the options button makes the quotient zero or negative, and then no page
    // button is shown.
    const int shown = std::clamp<int>((x - client.left) / (size.cx - kOverlap), 0, count);
    if (pChevron) {
        pChevron->SetRect({x, -1, x + optionsWidth, size.cy});
        // The list is filled anew below; without this, each layout would add the same buttons
        // again.
        pChevron->m_hiddenButtons.clear();
    }
    x -= shown * (size.cx - kOverlap);
    for (int index = 0; index < count; ++index, x += size.cx - kOverlap) {
        // A button without room gets an empty rectangle, so that it keeps no place from an earlier
        // layout.
        GetButton(index)->SetRect(index < shown ? CRect(x, -1, x + size.cx, size.cy) : CRect());
        if (index >= shown && pChevron) {
            pChevron->m_hiddenButtons.emplace_back(GetButton(index));
        }
    }
    UpdateTooltips();
}

BOOL CZavuOutlookBarToolBar::OnClick(CZavuToolbarButton* button) {
    const int index = ButtonToIndex(button);
    // The options button has no entry in m_Pages and is left to others by answering FALSE.
    if (index < 0 || index >= std::ssize(m_Pages) || !m_pOutlookWnd) {
        return FALSE;
    }
    const int page = m_Pages[static_cast<std::size_t>(index)];
    const CWnd* const frame = m_pOutlookWnd->GetParentFrame();
    // The frame hears of the page only if the switch succeeded, but the click counts as handled
    // either way.
    if (m_pOutlookWnd->SetActiveTab(page) && frame) {
        frame->SendMessage(ROVA_ONCHANGE_ACTIVE_TAB, static_cast<WPARAM>(page));
    }
    return TRUE;
}

LRESULT CZavuOutlookBarToolBar::OnIdleUpdateCmdUI(WPARAM, LPARAM) {
    OnUpdateCmdUI(nullptr, FALSE);
    return 0;
}

void CZavuOutlookBarToolBar::OnUpdateCmdUI(CFrameWnd*, BOOL) {
    for (int index = 0; m_pOutlookWnd && index < std::ssize(m_Pages); ++index) {
        const bool isOpen = m_Pages[static_cast<std::size_t>(index)] == m_pOutlookWnd->GetActiveTab();
        // The other style bits survive; only the check state is made anew, so exactly the buttons
        // of the active page end up checked.
        const UINT kept = GetButtonStyle(index) & ~(TBBS_CHECKED | TBBS_INDETERMINATE);
        SetButtonStyle(index, kept | TBBS_CHECKBOX | (isOpen ? TBBS_CHECKED : 0));
    }
}

BOOL CZavuOutlookBarToolBar::OnUserToolTip(CZavuToolbarButton* button, CString& text) const {
    text = button->strText;
    return TRUE;
}

BOOL CZavuOutlookBarToolBar::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    if (HitTest(GetCursorInClient()) < 0) {
        return CZavuToolBar::OnSetCursor(window, hitCode, message);
    }
    ::SetCursor(GlobalData().GetHandCursor());
    return TRUE;
}

void CZavuOutlookBarToolBar::OnChangeVisualManager() {
    // The bar takes on the new look first, since the owner then lays itself out and rebuilds the
    // bar. An owner without a window is left alone.
    CZavuToolBar::OnChangeVisualManager();
    if (m_pOutlookWnd && m_pOutlookWnd->m_hWnd) {
        m_pOutlookWnd->RecalcLayout();
        m_pOutlookWnd->RebuildToolBar();
    }
}

void CZavuOutlookBarToolBar::OnCustomizeMode(BOOL on) {
    CZavuToolBar::OnCustomizeMode(on);
    // A disabled window gets no mouse or keyboard input, so pages cannot be switched from here
    // during customizing.
    EnableWindow(!on);
}
