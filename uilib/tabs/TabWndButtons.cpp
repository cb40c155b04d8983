// The buttons of the strip, and the menu of all tabs.

#include <algorithm>

#include "platform/windows/menus/ClosingPress.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/tabs/res/resource.h"
#include "uilib/themes/VisualManager.h"

namespace {

using Glyph = CZavuMenuImages;

constexpr int kRepeatMilliseconds = 50;
// Scaled for the display before use. Only strips that do not scroll by whole tabs move by this
// distance.
constexpr int kScrollPixels = 20;
/// The commands of the menu count downwards from here, clear of those of programs.
constexpr int kFirstMenuCommand = -100;

// Filled by ShowActiveTabsMenu just before it tracks its menu and emptied right after, so an entry
// is good only while that menu is open. One map serves the whole process. The icons belong to the
// windows or their classes and must not be destroyed here.
std::map<UINT, HICON> menuIcons;

/// Shows a label's ampersand as it is; one that is doubled already stays so.
CString MenuTextOf(CString label) {
    // Doubled ampersands are first made single, then all are doubled: "A&B" and "A&&B" both end as
    // "A&&B". In the other order "A&B" would come out single again, and the menu would underline
    // the B instead of showing the sign.
    label.Replace(u"&&", u"&");
    label.Replace(u"&", u"&&");
    return label;
}

HICON SmallIconOf(const CWnd& window) {
    // A window without a small icon of its own gets the one of its class. The result is null if
    // there is neither.
    const HICON icon = window.GetIcon(FALSE);
    return icon ? icon : reinterpret_cast<HICON>(::GetClassLongPtr(window, GCLP_HICONSM));
}

}  // namespace

// The order of the calls to `add` matters: RepositionButtons places the buttons in the order of
// m_Buttons, and the front one is treated specially there and in IsButtonShown. In a flat strip
// that is m_btnFirst, otherwise m_btnScrollLeft.
void CZavuTabWnd::CreateButtons() {
    const bool isFlat = IsFlatTab();
    const auto add = [&](CZavuTabButton& button, UINT name) {
        // All buttons share one identifier, so OnCommand tells them apart by window handle. They
        // start with empty rectangles and get their places from RecalcLayout.
        button.Create(u"", WS_CHILD | WS_VISIBLE, CRect(), this, ~0u);
        button.m_nBorderStyle = CZavuButton::BorderFlat;
        button.m_bDrawFocus = FALSE;
        button.SetName(name, !isFlat);
        m_Buttons.push_back(&button);
    };
    if (isFlat) {
        add(m_btnFirst, IDS_ZAVU_FIRST_TAB);
    }
    add(m_btnScrollLeft, IDS_ZAVU_SCROLL_LEFT);
    add(m_btnScrollRight, m_bActiveTabsMenu ? IDS_ZAVU_ACTIVE_FILES : IDS_ZAVU_SCROLL_RIGHT);
    if (isFlat) {
        add(m_btnLast, IDS_ZAVU_LAST_TAB);
    }
    add(m_btnClose, IDS_ZAVU_CLOSE);

    UpdateButtonImages();
    // Must follow UpdateButtonImages, which sets the repeat rate and the glyphs of the same
    // buttons and would overwrite these.
    if (IsSlantStyle()) {
        m_btnScrollLeft.SetAutorepeatMode(0);
        m_btnScrollRight.SetAutorepeatMode(0);
    } else if (isFlat && !m_bActiveTabsMenu && (GetExStyle() & WS_EX_LAYOUTRTL) == 0) {
        m_btnScrollLeft.SetGlyphs(Glyph::kLargeArrowLeft);
        m_btnScrollRight.SetGlyphs(Glyph::kLargeArrowRight);
    }
}

void CZavuTabWnd::UpdateButtonImages() {
    const int repeat = IsSlantOverlapStyle() || m_bActiveTabsMenu ? 0 : kRepeatMilliseconds;
    m_btnScrollLeft.SetAutorepeatMode(repeat);
    m_btnScrollRight.SetAutorepeatMode(repeat);

    // Signs are not mirrored with the window, so the buttons exchange theirs.
    const bool isMirrored = m_hWnd && (GetExStyle() & WS_EX_LAYOUTRTL) != 0;
    (isMirrored ? m_btnScrollRight : m_btnScrollLeft).SetGlyphs(Glyph::kMarkerLeft, Glyph::kHollowArrowLeft);
    (isMirrored ? m_btnScrollLeft : m_btnScrollRight).SetGlyphs(Glyph::kMarkerRight, Glyph::kHollowArrowRight);
    (isMirrored ? m_btnLast : m_btnFirst).SetGlyphs(Glyph::kArrowFirst);
    (isMirrored ? m_btnFirst : m_btnLast).SetGlyphs(Glyph::kArrowLast);
    m_btnClose.SetGlyphs(Glyph::kClose);
    if (m_bActiveTabsMenu) {
        // Comes after the general assignment above, since the right button opens the menu in this
        // mode and must not keep its scrolling sign.
        m_btnScrollRight.SetGlyphs(Glyph::kLargeArrowDown, Glyph::kLargeArrowDown);
    }
    // The colours of the signs depend on the style, too.
    for (CZavuTabButton* const button : m_Buttons) {
        button->Invalidate();
    }
}

int CZavuTabWnd::GetButtonStyle(CZavuTabButton* button) {
    // The visual manager is asked first; -1 means that it leaves the choice to the code below.
    const int colorSet = CZavuVisualManager::GetInstance()->GetTabButtonStyle(this, button);
    if (colorSet != -1) {
        return colorSet;
    }
    // Only the black set becomes white on black.
    const bool isSoft = (IsPlain3DStyle() || IsFlatTab()) && !GlobalData().IsHighContrast();
    return isSoft ? Glyph::kDarkGray : Glyph::kBlack;
}

// ScrollTo and AdjustTabsScroll both end here, so the buttons follow each change of the offset or
// its limit. The buttons of flat strips are left as they are.
void CZavuTabWnd::UpdateScrollButtonsState() {
    if (m_Buttons.empty() || IsFlatTab()) {
        return;
    }
    bool canGoLeft = m_nScrollOffset > 0;
    // With the menu enabled this button opens it, so it stays usable however far the strip is
    // scrolled.
    bool canGoRight = m_nScrollOffset < m_nMaxScrollOffset || m_bActiveTabsMenu;
    if (ScrollsByTab()) {
        int last = -1;
        GetLastVisibleTab(last);
        canGoLeft = last >= 0 && m_nFirstDisplayedTab > 0;
        // Scrolling by tab goes on while the last visible tab is cut off at the right, but stops
        // once that tab is itself the first one displayed.
        canGoRight = last >= 0 && (m_bActiveTabsMenu ||
                                   (InfoOf(last)->m_rect.right > m_rectTabArea.right && m_nFirstDisplayedTab < last));
    }
    // A button that is disabled while it is held stops repeating by itself.
    m_btnScrollLeft.EnableWindow(canGoLeft);
    m_btnScrollRight.EnableWindow(canGoRight);
    if (m_bActiveTabsMenu) {
        m_btnScrollRight.SetGlyphs(m_bTabsHidden ? Glyph::kLargeCustomizeDown : Glyph::kLargeArrowDown,
                                   Glyph::kLargeArrowDown);
    }
}

// The direction is -1 for left and 1 for right. ScrollTo keeps the resulting offset within its
// limits.
void CZavuTabWnd::ScrollBy(int direction) {
    if (!ScrollsByTab()) {
        ScrollTo(m_nScrollOffset + direction * GlobalData().Scale(kScrollPixels));
        return;
    }
    int distance = 0;
    // Hidden tabs take no room, and are passed with the next one.
    while (distance == 0 && InfoOf(direction < 0 ? m_nFirstDisplayedTab - 1 : m_nFirstDisplayedTab)) {
        // To the left, the tab that comes into view is measured, so the index is lowered first. To
        // the right, it is the tab that leaves, so the index is raised afterwards. The loop ends
        // at either end of the strip, where InfoOf has no tab.
        distance = GetScrollStep(direction < 0 ? --m_nFirstDisplayedTab : m_nFirstDisplayedTab++);
    }
    // From offset 130 a step of 60 leads to 69 on the way left and to 190 on the way right.
    // Reaching tab 0 sets the offset to 0 outright, so no remainder of the steps is left over.
    ScrollTo(m_nFirstDisplayedTab == 0 ? 0 : m_nScrollOffset + (direction < 0 ? -distance - 1 : distance));
}

BOOL CZavuTabWnd::OnCommand(WPARAM wParam, LPARAM lParam) {
    const auto sender = reinterpret_cast<HWND>(lParam);
    const auto found = std::ranges::find(m_Buttons, sender, &CWnd::m_hWnd);
    if (found == m_Buttons.end()) {
        const BOOL isHandled = CZavuBaseTabWnd::OnCommand(wParam, lParam);
        // An edit box tells of its text and its scrolling, either of which moves the shared bar.
        if (const CWnd* const active = GetActiveWnd(); active && active->m_hWnd == sender) {
            SynchronizeScrollBar();
        }
        return isHandled;
    }
    const CZavuTabButton* const button = *found;
    // Other notifications of the strip's own buttons end here and do not reach the base class.
    if (HIWORD(wParam) != BN_CLICKED) {
        return TRUE;
    }
    if (button == &m_btnClose) {
        if (CWnd* const window = GetActiveWnd()) {
            CloseTabWnd(window);
        }
    } else if (button == &m_btnScrollRight && m_bActiveTabsMenu) {
        OpenTabsMenu();
    } else if (button == &m_btnFirst || button == &m_btnLast) {
        ScrollTo(button == &m_btnFirst ? 0 : m_nMaxScrollOffset);
    } else {
        ScrollBy(button == &m_btnScrollLeft ? -1 : 1);
    }
    return TRUE;
}

void CZavuTabWnd::OnChangeHighlightedTab(int former) {
    const int mode = GetEffectiveCloseMode();
    if (mode == CloseButtonNone) {
        return;
    }
    // The tab the mouse has left loses its close button unless every tab shows one or it is the
    // active tab. Its tools are updated as well, because the label's tool may now cover the room
    // of the button.
    if (CZavuTabInfo* const tab = InfoOf(former)) {
        tab->m_bClosePressed = tab->m_bCloseHighlighted = false;
        if (mode != CloseButtonAll && former != m_nActiveTab) {
            tab->m_rectClose.SetRectEmpty();
            UpdateTabToolRects(tab, NeedsToolTip(*tab));
            InvalidateRect(tab->m_rect);
        }
    }
    CZavuTabInfo* const tab = InfoOf(m_nHighlightedTab);
    // Only in the modes that follow the mouse does the newly highlighted tab get a button.
    // CalcTabCloseButtonRect updates the tools itself.
    if (tab && (mode == CloseButtonHot || mode == CloseButtonHotWithRoom)) {
        CalcTabCloseButtonRect(tab, m_nHighlightedTab);
        InvalidateRect(tab->m_rect);
    }
}

// ---- the menu ----

void CZavuTabWnd::EnableActiveTabsMenu(BOOL enable) {
    if (!m_bScrollButtons) {
        return;
    }
    // The flag is set before the rest, which all depends on it. The old offset must be gone before
    // the tabs are lined up, and EnsureVisible needs their new rectangles.
    m_bActiveTabsMenu = enable;
    m_btnScrollRight.SetName(enable ? IDS_ZAVU_ACTIVE_FILES : IDS_ZAVU_SCROLL_RIGHT, true);
    UpdateButtonImages();
    ResetScrolling();
    RecalcLayout();
    EnsureVisible(m_nActiveTab);
}

void CZavuTabWnd::OpenTabsMenu() {
    CRect rect;
    m_btnScrollRight.GetWindowRect(&rect);
    m_btnScrollRight.SendMessage(WM_CANCELMODE);
    m_btnScrollRight.SetMenuShown(true);
    // GetWindowRect gives screen coordinates, which are not mirrored, so a mirrored window's menu
    // starts from the right edge. The call returns after the menu has closed, and the button is
    // drawn as open until then.
    ShowActiveTabsMenu((GetExStyle() & WS_EX_LAYOUTRTL) != 0 ? rect.right : rect.left,
                       rect.bottom + GlobalData().Scale(2));
    ForgetClosingPress(rect);
    m_btnScrollRight.SetMenuShown(false);
}

void CZavuTabWnd::ShowActiveTabsMenu(int x, int y) {
    std::vector<int> listed;
    for (int tab = 0; InfoOf(tab); ++tab) {
        if (InfoOf(tab)->IsSelectable()) {
            listed.push_back(tab);
        }
    }
    // Only the order in the menu is sorted. Tabs with equal labels stay in the order of their
    // indexes.
    std::ranges::stable_sort(
        listed, [this](int a, int b) { return InfoOf(a)->GetLabel().CollateNoCase(InfoOf(b)->GetLabel()) < 0; });

    CMenu menu;
    menu.CreatePopupMenu();
    for (const int tab : listed) {
        // The command carries the index of the tab, not its place in the menu: tab 3 becomes -103,
        // wherever sorting has put it.
        const auto command = static_cast<UINT>(kFirstMenuCommand - tab);
        menu.AppendMenu(MF_STRING, command, MenuTextOf(InfoOf(tab)->GetLabel()));
        if (InfoOf(tab)->HasWindow()) {
            menuIcons[command] = SmallIconOf(*InfoOf(tab)->m_pWnd);
        }
    }
    const UINT chosen = CZavuPopupMenus::TrackMenu(menu, x, y, this);
    menuIcons.clear();
    // Reverses the numbering: -103 gives tab 3 again. A result of 0 gives -100, for which there is
    // no tab, so nothing is activated.
    if (const int tab = kFirstMenuCommand - static_cast<int>(chosen); InfoOf(tab)) {
        ActivateForUser(tab);
    }
}

HICON CZavuTabWnd::GetActiveTabsMenuIcon(UINT command) {
    // Null is returned for commands without an icon and for all commands once the menu has closed.
    const auto found = menuIcons.find(command);
    return found == menuIcons.end() ? nullptr : found->second;
}
