// The ribbon without the mouse: Alt and F10 bring the keyboard into the bar and show the key tips, typed keys and
// arrows lead on from there.

#include <algorithm>

#include "platform/app/frames/FrameWnd.h"
#include "platform/base/text/Characters.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/input/KeptFocus.h"
#include "platform/windows/input/KeyInput.h"
#include "platform/windows/input/ReadingDirection.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/keys/ChosenElement.h"
#include "uilib/ribbon/keys/DisableMenuAnimation.h"
#include "uilib/ribbon/keys/RibbonKeyTip.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/toolbars/commands/Accelerators.h"

namespace {

constexpr UINT kRepaintNow = RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW;

bool IsDown(int key) {
    return ::GetKeyState(key) < 0;
}

bool IsMenuKey(WPARAM key) {
    return key == VK_F10 || key == VK_MENU;
}

bool HasFocusInside(const CWnd* window) {
    const HWND focus = ::GetFocus();
    return window && focus && (focus == window->m_hWnd || ::IsChild(window->m_hWnd, focus));
}

void LoseFocus(CZavuBaseRibbonElement* focused) {
    if (focused) {
        GiveKeys(*focused, false);
    }
}

/// Of a popup: the one that it was opened from, when that is one of the ribbon's too.
const CZavuRibbonPanelMenu* ParentMenuOf(const CZavuRibbonPanel& panel) {
    const auto* const popup = panel.pParentMenuBar ? panel.pParentMenuBar->GetPopup() : nullptr;
    return popup ? dynamic_cast<const CZavuRibbonPanelMenu*>(popup->GetParentPopupMenu()) : nullptr;
}

/// Whose key tips come back when the popup with the panel is left.
CZavuRibbonObjectPtr LevelBefore(const CZavuRibbonPanel& panel) {
    const CZavuBaseRibbonElement* const owner = panel.GetPopupOwner();
    if (panel.IsMainPanel() || (owner && owner->bQuickAccessCopy)) {
        return {};
    }
    if (const CZavuRibbonPanelMenu* const menu = ParentMenuOf(panel)) {
        if (CZavuRibbonPanel* const parent = menu->wndRibbonBar.GetPanel()) {
            return parent->rect.IsRectEmpty() ? CZavuRibbonObjectPtr() : parent;
        }
        return menu->wndRibbonBar.GetCategory();
    }
    CZavuRibbonCategory* const category = owner ? owner->pParentCategory.Get() : panel.pParentCategory.Get();
    return category && !category->rect.IsRectEmpty() ? category : CZavuRibbonObjectPtr();
}

/// The first one that goes on with this key after the prefix, if there is one.
CZavuRibbonKeyTip* FindKeyTip(const CZavuRibbonKeyTips& keyTips, UINT prefix, UINT key) {
    const auto match = std::ranges::find_if(keyTips, [=](const auto& keyTip) {
        const CString keys = keyTip->GetKeys();
        return prefix == 0 ? !keys.IsEmpty() && keys[0] == key
                           : keys.GetLength() > 1 && keys[0] == prefix && keys[1] == key;
    });
    return match == keyTips.end() ? nullptr : match->get();
}

}  // namespace

// ---- Alt and F10 ----

BOOL CZavuRibbonBar::TranslateFrameKey(CFrameWnd*, WPARAM key, LPARAM flags) {
    if (!IsWindowVisible()) {
        return FALSE;
    }
    if (bBackstageViewActive && IsMenuKey(key)) {
        return TRUE;
    }
    if (!bKeyTipsEnabled) {
        return IsMenuKey(key);
    }
    const bool isRepeated = windows::IsRepeated(flags);
    if (!isRepeated) {
        bAltAlone = key == VK_MENU && !IsDown(VK_LBUTTON) && !IsDown(VK_RBUTTON) && !IsDown(VK_MBUTTON);
    }
    if (!IsMenuKey(key)) {
        KillTimer(kAltTimer);
        return FALSE;
    }
    if (CZavuPopupMenu::GetActiveMenu() || (dwHideFlags & kFrameTooSmall) != 0 ||
        (key == VK_F10 && (IsDown(VK_CONTROL) || IsDown(VK_SHIFT)))) {
        bAltAlone = FALSE;
        return FALSE;
    }
    if (key == VK_F10) {
        if (::GetFocus() != m_hWnd || isRepeated) {
            EnterKeyTips();
        } else {
            LeaveKeyTips();
        }
    } else if (nKeyTipsLevel < 0 && !isRepeated) {
        constexpr UINT kHeldLong = 200;
        SetTimer(kAltTimer, kHeldLong, nullptr);
    }
    return TRUE;
}

BOOL CZavuRibbonBar::TranslateFrameKeyUp(CFrameWnd*, WPARAM key) {
    if (!IsWindowVisible()) {
        return FALSE;
    }
    if ((bBackstageViewActive && IsMenuKey(key)) || !bKeyTipsEnabled) {
        return IsMenuKey(key);
    }
    KillTimer(kAltTimer);
    if (key != VK_MENU) {
        return FALSE;
    }
    // Alt that was used with another key was no tap.
    if (!std::exchange(bAltAlone, FALSE)) {
        return TRUE;
    }
    if (::GetFocus() != m_hWnd) {
        EnterKeyTips();
    } else if (!CZavuPopupMenu::GetActiveMenu()) {
        LeaveKeyTips();
    }
    RedrawWindow(nullptr, nullptr, kRepaintNow);
    return TRUE;
}

void CZavuRibbonBar::EnterKeyTips() {
    if (nKeyTipsLevel < 0) {
        ShowKeyTips(nullptr, TRUE);
    } else {
        SetFocus();
    }
}

void CZavuRibbonBar::OnAltHeld() {
    KillTimer(kAltTimer);
    if (bAltAlone && IsDown(VK_MENU) && nKeyTipsLevel < 0) {
        ShowKeyTips(nullptr, FALSE);
    }
}

// ---- showing ----

void CZavuRibbonBar::ShowKeyTipsOf(CZavuRibbonObjectPtr parent, BOOL takeFocus) {
    if (!bKeyTipsEnabled || (dwHideFlags & kFrameTooSmall) != 0) {
        return;
    }
    if (takeFocus && ::GetFocus() != m_hWnd) {
        // Outside the mode the bar gives the focus away again.
        const int former = std::exchange(nKeyTipsLevel, std::max(nKeyTipsLevel, 0));
        SetFocus();
        if (::GetFocus() != m_hWnd) {
            nKeyTipsLevel = former;
        }
    }
    DestroyKeyTips();
    chKeyTipsPrefix = 0;
    pKeyTipsPrevLevel = {};
    pKeyTipsParent = parent;
    if (!HasFocusInside(GetParentFrame())) {
        return;
    }
    if (parent) {
        CollectKeyTips(*parent);
        nKeyTipsLevel = 1;
    } else {
        CollectTopKeyTips();
    }
    UpdateKeyTips(FALSE);
    RedrawWindow(nullptr, nullptr, kRepaintNow);
}

void CZavuRibbonBar::CollectKeyTips(CObject& parent) {
    CZavuRibbonElements elements;
    if (auto* const category = dynamic_cast<CZavuRibbonCategory*>(&parent)) {
        if (!IsMinimized() || category->pParentMenuBar) {
            category->GetVisibleElements(elements);
        }
    } else if (auto* const panel = dynamic_cast<CZavuRibbonPanel*>(&parent)) {
        panel->GetVisibleElements(elements);
        pKeyTipsPrevLevel = LevelBefore(*panel);
    }
    for (CZavuBaseRibbonElement* const element : elements) {
        element->AddToKeyTips(arKeyTips);
    }
}

void CZavuRibbonBar::CollectTopKeyTips() {
    if (pMainButton) {
        if (pMainButton->IsDroppedDown()) {
            return;
        }
        pMainButton->AddToKeyTips(arKeyTips);
    }
    nKeyTipsLevel = 0;
    for (const auto& category : arCategories) {
        if (IsCategoryShown(category.get())) {
            category->tab.AddToKeyTips(arKeyTips);
        }
    }
    quickAccessToolbar.AddToKeyTips(arKeyTips);
    tabElements.AddToKeyTips(arKeyTips);
    if (pActiveCategory && (!IsMinimized() || !pMainButton)) {
        pActiveCategory->tab.bFocused = TRUE;
    } else if (pMainButton) {
        pMainButton->bFocused = TRUE;
    }
    ReportFocused();
    for (const auto& element : arExtraElements) {
        if (!element->rect.IsRectEmpty()) {
            element->AddToKeyTips(arKeyTips);
        }
    }
}

void CZavuRibbonBar::UpdateKeyTips(BOOL reposition) {
    for (const auto& keyTip : arKeyTips) {
        const CString keys = keyTip->GetKeys();
        if (chKeyTipsPrefix == 0 || (keys.GetLength() > 1 && keys[0] == chKeyTipsPrefix)) {
            keyTip->Show(reposition);
        } else {
            keyTip->Hide();
        }
    }
    if (pToolTip && pToolTip->m_hWnd && pToolTip->IsWindowVisible()) {
        pToolTip->SetWindowPos(&wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    }
}

void CZavuRibbonBar::RemoveKeyTips() {
    for (const auto& keyTip : arKeyTips) {
        keyTip->Hide();
    }
}

void CZavuRibbonBar::DestroyKeyTips() {
    // Their windows go one by one, and may ask for the list.
    const CZavuRibbonKeyTips gone = std::exchange(arKeyTips, {});
}

// ---- typing ----

void CZavuRibbonBar::TranslateKeyTipChar(UINT& key) {
    constexpr UINT kFirstSign = 0xBA;  // the keys from here on differ from keyboard to keyboard
    const bool isShiftedDigit = key >= '0' && key <= '9' && IsDown(VK_SHIFT);
    // Key tips can be in the keyboard's own script. Latin ones are typed on any keyboard.
    const WCHAR typed = ToUpperCase(windows::CharacterTypedBy(key));
    if (FindKeyTip(arKeyTips, chKeyTipsPrefix, typed)) {
        key = typed;
    } else if (key >= VK_NUMPAD0 && key <= VK_NUMPAD9) {
        key = u'0' + key - VK_NUMPAD0;
    } else if ((key >= kFirstSign || isShiftedDigit) && IsCharacterKey(key)) {
        key = CString(CharacterOf(key)).MakeUpper()[0];
    }
}

BOOL CZavuRibbonBar::OnKeyTipChar(UINT key) {
    TranslateKeyTipChar(key);
    const CZavuRibbonKeyTip* const match = FindKeyTip(arKeyTips, chKeyTipsPrefix, key);
    if (!match) {
        return FALSE;
    }
    if (chKeyTipsPrefix == 0 && match->GetKeys().GetLength() > 1) {
        chKeyTipsPrefix = static_cast<WCHAR>(key);
        UpdateKeyTips(FALSE);
        return TRUE;
    }

    CZavuBaseRibbonElement* const element = match->pElement;
    const BOOL isMenu = match->bIsMenu;
    if (::GetFocus() != m_hWnd) {
        SetFocus();
    }
    const CZavuWeakPtr self(this);
    const CZavuDisableMenuAnimation noAnimation;
    if (element && element->OnKeyTip(isMenu) && self) {
        DeactivateKeyboardFocus(TRUE);
    }
    return TRUE;
}

// ---- leaving ----

void CZavuRibbonBar::EndKeyTips() {
    DestroyKeyTips();
    chKeyTipsPrefix = 0;
    pKeyTipsPrevLevel = {};
    pKeyTipsParent = {};
    nKeyTipsLevel = -1;
}

void CZavuRibbonBar::DeactivateKeyboardFocus(BOOL setFocusToFrame) {
    const bool wasOn = nKeyTipsLevel >= 0;
    bAltAlone = FALSE;
    EndKeyTips();
    const CZavuWeakPtr self(this);
    LoseFocus(GetFocused());
    if (!wasOn || !self) {
        return;
    }
    if (setFocusToFrame) {
        windows::ReturnKeyboard();
    }
    if (self) {
        RedrawWindow(nullptr, nullptr, kRepaintNow);
    }
}

void CZavuRibbonBar::LeaveKeyTips() {
    const CZavuWeakPtr self(this);
    for (CZavuBaseRibbonElement* const focused :
         {GetFocused(), pActiveCategory ? pActiveCategory->GetFocused() : nullptr}) {
        if (focused) {
            LeaveKeys(*focused);
        }
    }
    DeactivateKeyboardFocus(FALSE);
    // What is pressed may want no keyboard, as a status bar, or have given it to a field.
    if (self && ::GetFocus() == m_hWnd) {
        windows::ReturnKeyboard();
    }
}

void CZavuRibbonBar::ShowPreviousKeyTips() {
    ShowKeyTipsOf(pKeyTipsPrevLevel, FALSE);
}

void CZavuRibbonBar::OnSetFocus(CWnd* former) {
    CZavuControlBar::OnSetFocus(former);
    if (nKeyTipsLevel >= 0) {
        ReportFocused();
    } else if (!m_isMovingByTab) {
        // A field of the bar has given it here, since the user has pressed something else of the bar.
        windows::ReturnKeyboard();
    }
}

void CZavuRibbonBar::ReportFocused() {
    if (CZavuBaseRibbonElement* const focused = ::GetFocus() == m_hWnd ? GetFocused() : nullptr) {
        ReportChosen(*focused);
    }
}

void CZavuRibbonBar::OnKillFocus(CWnd* next) {
    CZavuControlBar::OnKillFocus(next);
    if (next && IsChild(next)) {
        // An edit of the bar keeps its element focused.
        EndKeyTips();
        return;
    }
    DeactivateKeyboardFocus(FALSE);
    LoseFocus(pActiveCategory ? pActiveCategory->GetFocused() : nullptr);
}

// ---- moving between the elements ----

BOOL CZavuRibbonBar::PreTranslateMessage(MSG* message) {
    if (message->message != WM_MOUSEMOVE) {
        TellToolTip(*message);
    }
    if (message->message != WM_KEYDOWN) {
        return CZavuControlBar::PreTranslateMessage(message);
    }
    // Arrows, Tab, Enter and Escape do not mean here what they mean in a dialog.
    if (message->hwnd == m_hWnd) {
        return FALSE;
    }
    auto* const edit = dynamic_cast<CZavuRibbonEditCtrl*>(FromHandlePermanent(message->hwnd));
    if (message->wParam != VK_TAB || ::GetKeyState(VK_CONTROL) < 0 || !edit || !edit->pEdit) {
        return CZavuControlBar::PreTranslateMessage(message);
    }
    // It leads on from there, also when the user came by the mouse.
    const CZavuScopedValue moving(m_isMovingByTab, true);
    if (!edit->pEdit->IsFocused()) {
        FocusElement(*edit->pEdit);
    }
    MoveByKey(VK_TAB);
    return TRUE;
}

void CZavuRibbonBar::OnKeyDown(UINT key, UINT repeats, UINT flags) {
    if (windows::IsSpent(key, flags)) {
        return;
    }
    if (key == VK_ESCAPE) {
        LeaveByEscape();
        return;
    }
    // The numbers of arrows and other keys are those of characters too.
    const bool isKeyTip = nKeyTipsLevel >= 0 && IsCharacterKey(key) && OnKeyTipChar(key);
    if (!isKeyTip && !MoveByKey(InReadingDirection(*this, key))) {
        CZavuControlBar::OnKeyDown(key, repeats, flags);
    }
}

void CZavuRibbonBar::LeaveByEscape() {
    if (std::exchange(chKeyTipsPrefix, 0) != 0) {
        UpdateKeyTips(FALSE);
    } else if (nKeyTipsLevel > 0) {
        ShowKeyTips(nullptr);
    } else {
        LeaveKeyTips();
    }
}

CZavuRibbonElements CZavuRibbonBar::GetElementsAroundCategory() {
    CZavuRibbonElements elements;
    if (pMainButton) {
        pMainButton->GetVisibleElements(elements);
    }
    quickAccessToolbar.GetVisibleElements(elements);
    for (const auto& category : arCategories) {
        if (IsCategoryShown(category.get())) {
            category->tab.GetVisibleElements(elements);
        }
    }
    tabElements.GetVisibleElements(elements);
    for (const auto& element : arExtraElements) {
        if (!element->IsCaptionButton()) {
            element->GetVisibleElements(elements);
        }
    }
    return elements;
}

bool CZavuRibbonBar::MoveByKey(UINT key) {
    CZavuRibbonCategory* const category = IsMinimized() ? nullptr : pActiveCategory.Get();
    const CZavuBaseRibbonElement* const inCategory = category ? category->GetFocused() : nullptr;
    if (inCategory) {
        const BOOL isHandled = category->OnKey(key);
        // Above the panels are the tabs, and below them may be the quick access toolbar. Other keys may have run a
        // command.
        if ((key == VK_UP || key == VK_DOWN) && category->GetFocused() == inCategory) {
            CZavuBaseRibbonElement* const below =
                IsQuickAccessToolbarOnTop() ? nullptr : quickAccessToolbar.GetFirstTabStop();
            if (CZavuBaseRibbonElement* const beside = key == VK_UP ? &category->tab : below) {
                FocusElement(*beside);
            }
        }
        return isHandled != FALSE;
    }

    const CZavuRibbonElements elements = GetElementsAroundCategory();
    CZavuBaseRibbonElement* const focused = GetFocused();
    if (!focused) {
        return false;
    }
    if (key == VK_RETURN || key == VK_SPACE) {
        const CZavuWeakPtr self(this);
        if (focused->OnKeyTip(FALSE) && self) {
            LeaveKeyTips();
        }
        return true;
    }
    CRect area;
    GetClientRect(&area);
    int scroll = 0;
    CZavuBaseRibbonElement* const next = FindNextFocusedElement(key, elements, area, focused, FALSE, FALSE, scroll);
    const auto isBelowPanels = [category](const CZavuBaseRibbonElement& element) {
        return element.rect.top >= category->rect.bottom;
    };
    const bool crossesPanels =
        category && (isBelowPanels(*focused) ? key == VK_UP : key == VK_DOWN && (!next || isBelowPanels(*next)));
    if (crossesPanels && category->OnKey(key)) {
        return true;
    }
    if (!next) {
        return false;
    }
    auto* const tab = dynamic_cast<CZavuRibbonTab*>(next);
    if (tab && dynamic_cast<CZavuRibbonTab*>(focused) && !IsMinimized()) {
        SetActiveCategory(tab->pParentCategory);
    }
    FocusElement(*next);
    return true;
}

void CZavuRibbonBar::FocusElement(CZavuBaseRibbonElement& element) {
    DeactivateKeyboardFocus(FALSE);
    LoseFocus(pActiveCategory ? pActiveCategory->GetFocused() : nullptr);
    GiveKeys(element, true);
    ReportChosen(element);
}
