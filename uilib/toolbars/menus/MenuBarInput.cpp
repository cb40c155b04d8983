// The menu bar under the keyboard and the mouse.

#include "platform/windows/input/ReadingDirection.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/toolbars/buttons/ToolbarMenuButtonsButton.h"
#include "uilib/toolbars/buttons/ToolbarSystemMenuButton.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

void CZavuMenuBar::SetHiddenUntilAlt(BOOL hidden) {
    bHiddenUntilAlt = hidden;
    if (m_hWnd) {
        ShowControlBar(!hidden, FALSE, TRUE);
    }
}

void CZavuMenuBar::HideIfShownByAlt() {
    if (bHiddenUntilAlt && bShownByAlt && !bTracked) {
        bShownByAlt = FALSE;
        ShowControlBar(FALSE, FALSE, TRUE);
    }
}

void CZavuMenuBar::NotifyHotButtonFocus() {
    NotifyAccessibilityFocus(iHot);
}

void CZavuMenuBar::OnSetFocus(CWnd* former) {
    CZavuToolBar::OnSetFocus(former);
    if (GetDroppedDownMenu()) {
        return;
    }
    ShowIdlePrompt();
    const int first = GetSystemMenuButton() ? 1 : 0;
    if (iHighlighted < 0 && first < GetCount()) {
        iHot = iHighlighted = first;
        InvalidateButton(first);
    }
    NotifyAccessibilityFocus(iHighlighted);
}

void CZavuMenuBar::OnKillFocus(CWnd* next) {
    CZavuToolBar::OnKillFocus(next);
    HideIfShownByAlt();
}

void CZavuMenuBar::OnCancelMode() {
    CZavuToolBar::OnCancelMode();
    HideIfShownByAlt();
}

BOOL CZavuMenuBar::PreTranslateMessage(MSG* message) {
    if (message->message != WM_KEYDOWN || message->hwnd != m_hWnd) {
        return CZavuToolBar::PreTranslateMessage(message);
    }
    if (GetDroppedDownMenu()) {
        return CZavuBaseToolBar::PreTranslateMessage(message);
    }
    const CZavuWeakPtr alive(this);
    return (GetHighlightedButton() && ProcessKey(static_cast<UINT>(message->wParam))) || !alive ||
           CZavuToolBar::PreTranslateMessage(message);
}

bool CZavuMenuBar::ProcessKey(UINT key) {
    CZavuToolbarButton* const button = GetHighlightedButton();
    switch (InReadingDirection(*this, key)) {
        case VK_TAB:
            MoveHighlight(::GetKeyState(VK_SHIFT) < 0 ? -1 : 1);
            return true;
        case VK_LEFT:
            MoveHighlight(-1);
            return true;
        case VK_RIGHT:
            MoveHighlight(1);
            return true;
        case VK_UP:
        case VK_DOWN:
            DropDownMenu(button);
            return true;
        case VK_RETURN:
            if (!DropDownMenu(button)) {
                ProcessCommand(button);
            }
            return true;
        case VK_ESCAPE:
            bShowAllCommands = FALSE;
            Deactivate();
            return true;
        case VK_SHIFT:
            return false;
        default:
            if (TranslateChar(key)) {
                return true;
            }
            HideIfShownByAlt();
            return false;
    }
}

void CZavuMenuBar::MoveHighlight(int step) {
    const int count = GetRegularEnd();
    int index = iHighlighted;
    for (int tried = 0; tried < count; ++tried) {
        index = (index + step + count) % count;
        if (GetButton(index)->IsAccessible()) {
            InvalidateButton(std::exchange(iHighlighted, index));
            iHot = index;
            RedrawButton(index);
            NotifyAccessibilityFocus(index);
            return;
        }
    }
}

void CZavuMenuBar::ChangeHotButton(int index) {
    constexpr UINT kShowAllDelay = 5000;
    CZavuToolBar::ChangeHotButton(index);
    KillTimer(kShowAllTimer);
    if (GetDroppedDownMenu()) {
        SetTimer(kShowAllTimer, kShowAllDelay, nullptr);
    } else {
        bShowAllCommands = FALSE;
    }
}

void CZavuMenuBar::OnTimer(UINT_PTR id) {
    if (id != kShowAllTimer) {
        CZavuToolBar::OnTimer(id);
        return;
    }
    KillTimer(id);
    const CZavuToolbarMenuButton* const title = GetDroppedDownMenu();
    CZavuPopupMenu* const popup = title && title->rect.PtInRect(GetCursorInClient()) ? title->pOpenPopup : nullptr;
    if (popup && !popup->GetMenuBar()->bAllShown) {
        popup->ExpandAllItems();
    }
}

void CZavuMenuBar::OnLButtonDblClk(UINT keys, CPoint point) {
    // The first click has closed the document that was meant.
    const auto* const childButton = dynamic_cast<CZavuToolbarMenuButtonsButton*>(GetButton(HitTest(point)));
    if (childButton && childButton->nSysCommand == SC_CLOSE) {
        return;
    }
    const auto* const pressed = dynamic_cast<CZavuToolbarMenuButton*>(GetButton(HitTest(point)));
    const bool expands = pressed && pressed->IsRegularMenuButton() && !bCustomizeMode && IsHidingRareCommands();
    if (!expands) {
        CZavuToolBar::OnLButtonDblClk(keys, point);
        return;
    }
    const int index = HitTest(point);
    CZavuToolbarButton* const title = GetButton(index);
    title->OnCancelMode();
    bShowAllCommands = TRUE;
    if (!title->IsDisabled() && title->OnClick(this, FALSE)) {
        iHot = index;
        RedrawButton(index);
    }
}

INT_PTR CZavuMenuBar::OnToolHitTest(CPoint point, TOOLINFO* tool) const {
    const CZavuToolbarButton* const button = GetButton(HitTest(point));
    const bool isTitle = dynamic_cast<const CZavuToolbarMenuButton*>(button) != nullptr;
    return !button || isTitle ? -1 : CZavuToolBar::OnToolHitTest(point, tool);
}
