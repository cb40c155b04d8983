/*
 * Gives the elements of a ribbon their common ground: texts, size modes, hosts, drawing, the
 * command and the popup. Attach tells an element its bar, category and popup menu, and layout,
 * redrawing and commands look up the right host from these at each call, since the same code
 * serves an element in the bar and one in a popup. NotifyCommand sends to the window that
 * GetNotifyTarget finds, and a copy leaves this to its original. Element and popup point at each
 * other, so links are made and undone through SetDroppedDown, ReleasePopup and ClosePopupMenu.
 */
#include "uilib/ribbon/elements/BaseRibbonElement.h"

#include <utility>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/RibbonCmdUI.h"
#include "uilib/ribbon/bar/RibbonStatusBar.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/commands/Accelerators.h"
#include "uilib/toolbars/commands/CommandIds.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/menus/PopupMenu.h"

IMPLEMENT_DYNAMIC(CZavuBaseRibbonElement, CZavuBaseAccessibleObject)

namespace {

/// Of the window, or of the frame that stands over it.
CWnd* HolderOf(const CWnd* window) {
    // A window that has no handle yet, or none any more, has no holder, so callers need to test
    // only for null.
    return window && window->m_hWnd ? window->GetParent() : nullptr;
}

void RedrawPart(CWnd& window, const CRect& part) {
    window.RedrawWindow(&part, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
}

LRESULT SendOrPost(CWnd& window, BOOL delayed, UINT message, WPARAM wParam) {
    // The result differs: for a sent message it is the receiver's answer, for a posted one just
    // whether it was queued.
    return delayed ? window.PostMessage(message, wParam) : window.SendMessage(message, wParam);
}

}  // namespace

CZavuBaseRibbonElement::CZavuBaseRibbonElement() = default;

CZavuBaseRibbonElement::~CZavuBaseRibbonElement() {
    // Named with its class, as the derived parts of the object are already gone here.
    CZavuBaseRibbonElement::OnGone();
}

void CZavuBaseRibbonElement::OnGone() {
    if (CZavuPopupMenu* const popup = pPopupMenu) {
        // The link is cut before the popup closes, so that the popup does not reach back to an
        // element that is going. A popup in the middle of a command is only unlinked, not closed.
        ReleasePopup();
        if (!popup->IsInCommand()) {
            popup->CloseMenu();
        }
    }
    // Nothing finds it at its place, and what it still does sends and draws nothing.
    rect.SetRectEmpty();
    pRibbonBar = nullptr;
    pParentCategory = nullptr;
    pParentMenu = nullptr;
    pNotifyTarget = nullptr;
    pOriginal = nullptr;
}

CSize CZavuBaseRibbonElement::ScaledImageSize(ImageKind kind) {
    const int side = Scaled(kind == LargeImage ? 32 : 16);
    return {side, side};
}

int CZavuBaseRibbonElement::Scaled(int size) {
    return GlobalData().ScaleRounded(size);
}

BOOL CZavuBaseRibbonElement::IsDisabled() const {
    return bDisabled || (pParentGroup && pParentGroup->IsSwitchedOff());
}

// ---- texts ----

void CZavuBaseRibbonElement::SetText(LPCTSTR text) {
    const CString former = std::exchange(strText, text);
    // Keys may follow the label after a line break: "Open\nO" gives the label "Open" and the keys
    // "O". Without a line break the former keys stay.
    if (const int lineEnd = strText.Find(u'\n'); lineEnd >= 0) {
        strKeys = strText.Mid(lineEnd + 1);
        strText = strText.Left(lineEnd);
    }
    strText.Trim();
    // Compared after splitting and trimming, so new keys or outer blanks alone cause no layout.
    if (strText != former) {
        RequestLayout();
    }
}

void CZavuBaseRibbonElement::SetTextAndFlags(const ZAVU_RIBBON_ELEMENT_TEXT& record) {
    SetText(record.text);
    nFlags = record.flags;
}

void CZavuBaseRibbonElement::SetKeys(LPCTSTR keys, LPCTSTR menuKeys) {
    strKeys = keys;
    strMenuKeys = menuKeys;
}

void CZavuBaseRibbonElement::UpdateTooltipInfo() {
    // Ids of string resources have 16 bits, so a larger command number can have no text there.
    constexpr UINT kLastString = 0xFFFF;
    CString text;
    if (!bLoadToolTip || !HasCommand() || nID > kLastString || !text.LoadString(nID)) {
        return;
    }
    const int lineEnd = text.Find(u'\n');
    // The first line is the description, the second the tip, and what follows is dropped: "Saves
    // the file\nSave\nmore" gives "Saves the file" and "Save". If the string can't be loaded, both
    // stay as they were.
    strDescription = lineEnd < 0 ? text : text.Left(lineEnd);
    strToolTip = lineEnd < 0 ? CString() : WithoutMnemonics(text.Mid(lineEnd + 1));
    if (const int next = strToolTip.Find(u'\n'); next >= 0) {
        strToolTip = strToolTip.Left(next);
    }
}

CString CZavuBaseRibbonElement::GetToolTipText() const {
    if (IsDroppedDown()) {
        return {};
    }
    // Where the label can't be read, the tip tells it.
    CString text = strToolTip.IsEmpty() && (bQuickAccessCopy || bCompactMode) ? WithoutMnemonics(strText) : strToolTip;
    CFrameWnd* const frame = bShortcutInToolTip && HasCommand() ? GetTopLevelFrame() : nullptr;
    // The top-level frame is asked first, then its active frame, which in an MDI program may be a
    // child with shortcuts of its own.
    if (CString shortcut; frame && (CommandToShortcutText(nID, shortcut, frame, TRUE) ||
                                    CommandToShortcutText(nID, shortcut, frame->GetActiveFrame(), FALSE))) {
        // With no tip the label leads, without its mnemonic: "&Save" becomes "Save (Ctrl+S)".
        text = (text.IsEmpty() ? WithoutMnemonics(strText) : text) + u" (" + shortcut + u")";
    }
    return text;
}

// ---- size ----

void CZavuBaseRibbonElement::SetInitialMode(BOOL oneRow) {
    // Two flags tell three sizes: neither set means large, and the size methods here set at most
    // one of them. In a group or a single row the smallest available mode is taken; elsewhere an
    // element starts large if it can.
    const bool isSmall = pParentGroup || oneRow;
    bCompactMode = isSmall && HasCompactMode();
    bIntermediateMode = !bCompactMode && (isSmall || !HasLargeMode()) && HasIntermediateMode();
}

// Moves one step between large, intermediate and compact. Growing works only from compact, so an
// intermediate element stays as it is. Shrinking from large needs an intermediate mode: without
// one the element stays large, even if it has a compact mode.
void CZavuBaseRibbonElement::StepSizeMode(BOOL reduce) {
    if (!reduce) {
        if (bCompactMode) {
            bCompactMode = FALSE;
            bIntermediateMode = HasIntermediateMode();
        }
    } else if (bIntermediateMode) {
        bCompactMode = HasCompactMode();
        bIntermediateMode = !bCompactMode;
    } else if (!bCompactMode) {
        bIntermediateMode = HasIntermediateMode();
    }
}

BOOL CZavuBaseRibbonElement::CanReduceSize() const {
    if (IsAlwaysLarge() || bCompactMode) {
        return FALSE;
    }
    // Has to agree with the reducing half of StepSizeMode: TRUE if that step would change the
    // mode.
    return bIntermediateMode ? HasCompactMode() : HasIntermediateMode();
}

CSize CZavuBaseRibbonElement::GetSize(CDC* dc) {
    // Protected commands and the entry for the user's tools take up no room.
    if (CZavuToolbarButton::lstProtectedCmds.contains(nID) || IsUserToolsEntry(nID)) {
        return {0, 0};
    }
    return bIntermediateMode ? GetIntermediateSize(dc) : bCompactMode ? GetCompactSize(dc) : GetRegularSize(dc);
}

BOOL CZavuBaseRibbonElement::StretchToHeight(CDC*, int height) {
    // Only the large form fills the height. For the others FALSE leaves rect as it is.
    if (!CanBeStretched() || bIntermediateMode || bCompactMode) {
        return FALSE;
    }
    rect.bottom = rect.top + height;
    return TRUE;
}

int CZavuBaseRibbonElement::GetTextOffset() const {
    return CZavuMenuImages::Size().cx;
}

void CZavuBaseRibbonElement::RequestLayout() {
    CleanUpSizes();
    // The panel lays out its own elements. Without one the bar is asked, but not for an element in
    // a popup menu, which has no place in the bar's layout.
    if (CZavuRibbonPanel* const panel = GetParentPanel()) {
        panel->RequestLayout();
    } else if (CZavuRibbonBar* const bar = pParentMenu ? nullptr : GetRibbonBar()) {
        bar->RequestLayout();
    }
}

void CZavuBaseRibbonElement::OnAfterChangeRect(CDC*) {
    // Loaded once the element is given a place, and only while it has no tip, so a tip set by the
    // program is kept.
    if (strToolTip.IsEmpty()) {
        UpdateTooltipInfo();
    }
}

BOOL CZavuBaseRibbonElement::IsScrolledOut() const {
    const CZavuRibbonPanel* const panel = GetParentPanel();
    const CWnd* const popup = panel ? static_cast<const CWnd*>(panel->pParentMenuBar) : nullptr;
    if (!popup || !popup->m_hWnd) {
        return FALSE;
    }
    CRect client;
    popup->GetClientRect(&client);
    // Only a panel shown in a popup gets this far. Partly hidden counts as scrolled out: with a
    // client height of 100, an element from 90 to 110 gives TRUE.
    return rect.bottom > client.bottom || rect.top < client.top;
}

CZavuBaseRibbonElement* CZavuBaseRibbonElement::GetFirstTabStop() {
    // An empty rect means that the element has no place, so the keyboard passes it by.
    return IsTabStop() && !rect.IsRectEmpty() ? this : nullptr;
}

CZavuBaseRibbonElement* CZavuBaseRibbonElement::GetLastTabStop() {
    return GetFirstTabStop();
}

// ---- hosts ----

CZavuRibbonBar* CZavuBaseRibbonElement::GetRibbonBar() const {
    // A bar set on the element itself goes before the one of its category.
    return pRibbonBar ? pRibbonBar.Get() : pParentCategory ? pParentCategory->pParentRibbonBar : nullptr;
}

CWnd* CZavuBaseRibbonElement::GetParentWnd() const {
    // In a popup the menu bar is the window that shows the element, and rect is in its
    // coordinates, even if the ribbon bar is known too.
    return pParentMenu ? static_cast<CWnd*>(pParentMenu.Get()) : GetRibbonBar();
}

CFrameWnd* CZavuBaseRibbonElement::GetTopLevelFrame() const {
    const CWnd* const bar = GetRibbonBar();
    // The bar leads to the frame as long as it has a window; otherwise the way goes through the
    // window that shows the element.
    const CWnd* const window = bar && bar->m_hWnd ? bar : GetParentWnd();
    return window && window->m_hWnd ? TopLevelFrameOf(window) : nullptr;
}

CZavuRibbonPanel* CZavuBaseRibbonElement::GetParentPanel() const {
    // In a popup the menu's category counts, not the element's own. Where there is a category, its
    // search is final, even if it finds nothing; the menu's panel is used only without one.
    CZavuRibbonCategory* const category = pParentMenu ? pParentMenu->GetCategory() : pParentCategory.Get();
    return category ? category->FindPanelWithElem(this) : pParentMenu ? pParentMenu->GetPanel() : nullptr;
}

CWnd* CZavuBaseRibbonElement::GetNotifyTarget() const {
    // The order matters: the element's own target, the parent of the bar, the window named by the
    // popup, and last the popup's parent. Null means that there is nobody to send to.
    if (pNotifyTarget) {
        return pNotifyTarget;
    }
    if (const CWnd* const bar = GetRibbonBar(); bar && bar->m_hWnd) {
        return HolderOf(bar);
    }
    const CZavuPopupMenu* const popup = pParentMenu ? pParentMenu->GetPopup() : nullptr;
    return popup && popup->pMessageWnd ? popup->pMessageWnd.Get() : HolderOf(popup);
}

void CZavuBaseRibbonElement::Attach(const CZavuRibbonHosts& hosts) {
    SetParentCategory(hosts.category);
    SetParentRibbonBar(hosts.bar);
    SetParentMenu(hosts.menu);
}

CZavuRibbonHosts CZavuBaseRibbonElement::GetHosts() const {
    return {pRibbonBar, pParentCategory, pParentMenu};
}

void CZavuBaseRibbonElement::SetParentRibbonBar(CZavuRibbonBar* bar) {
    pRibbonBar = bar;
    // Follows from the type of the bar, and a null bar clears it.
    bOnStatusBar = dynamic_cast<CZavuRibbonStatusBar*>(bar) != nullptr;
}

void CZavuBaseRibbonElement::SetParentCategory(CZavuRibbonCategory* category) {
    pParentCategory = category;
}

void CZavuBaseRibbonElement::SetParentMenu(CZavuRibbonPanelMenuBar* menu) {
    pParentMenu = menu;
}

BOOL CZavuBaseRibbonElement::IsMenuMode() const {
    const CZavuRibbonPanel* const panel = pParentMenu ? pParentMenu->GetPanel() : nullptr;
    return panel && panel->bMenuMode;
}

// ---- drawing ----

void CZavuBaseRibbonElement::Redraw() {
    // An empty rect stands for no place on the screen, as after OnGone, and nothing is drawn.
    CWnd* const window = rect.IsRectEmpty() ? nullptr : GetParentWnd();
    if (window && window->m_hWnd) {
        RedrawPart(*window, rect);
    }
}

BOOL CZavuBaseRibbonElement::OnDrawMenuImage(CDC* dc, CRect place) {
    DrawImage(dc, SmallImage, place);
    return TRUE;
}

int CZavuBaseRibbonElement::DoDrawText(CDC* dc, const CString& text, CRect place, UINT format, COLORREF color) {
    // Stays CLR_NONE if no colour was asked for, which below means that there is none to put back.
    const COLORREF former = color == CLR_NONE ? CLR_NONE : dc->SetTextColor(color);
    // Menus underline their keys for who uses the keyboard. The ribbon shows key tips instead.
    const bool isWithCues = pParentMenu && !bSearchResult && GlobalData().bShowKeyboardCues;
    // With DT_NOPREFIX an ampersand is plain text, so "R&D" is left alone. Otherwise "&Open" is
    // drawn as "Open", except in a menu that shows its cues.
    CString shown = (format & DT_NOPREFIX) || isWithCues ? text : WithoutCues(text);
    if (bAccessibleChild && CZavuVisualManager::GetInstance()->IsRibbonTextUpperCase()) {
        shown.MakeUpper();
    }
    const int height = dc->DrawText(shown, &place, format);
    if (former != CLR_NONE) {
        dc->SetTextColor(former);
    }
    return height;
}

// ---- the command ----

BOOL CZavuBaseRibbonElement::NotifyCommand(BOOL delayed) {
    // A copy sends nothing by itself. The original does, with its own id and target.
    if (CZavuBaseRibbonElement* const original = pOriginal) {
        if (bQuickAccessCopy && (IsHighlighted() || IsPressed() || IsFocused())) {
            bHighlighted = bPressed = bFocused = FALSE;
            Redraw();
        }
        return original->NotifyCommand(delayed);
    }
    const UINT id = GetID();
    CWnd* const target = GetNotifyTarget();
    // FALSE tells the caller that nothing was sent.
    if (!IsRealCommand(id) || GetBackstageSubItem() || !target) {
        return FALSE;
    }
    // Settled and drawn before the command, whose handler may open a dialog or delete the element.
    // Nothing of the element is touched after SendOrPost.
    bFocused = bPressed = bHighlighted = FALSE;
    Redraw();
    // An entry of the window list keeps the document's window in dwData. If that window is gone,
    // or the frame is no MDI frame, the id goes out as an ordinary command.
    if (id == kFirstWindowListCommand && ActivateDocument(delayed)) {
        return TRUE;
    }
    if (InvokeUserTool(id)) {
        return TRUE;
    }
    SendOrPost(*target, delayed, WM_COMMAND, id);
    return TRUE;
}

BOOL CZavuBaseRibbonElement::ActivateDocument(BOOL delayed) const {
    const HWND document = reinterpret_cast<HWND>(dwData);
    auto* const frame = dynamic_cast<CZavuMDIFrameWnd*>(GetTopLevelFrame());
    CWnd* const client = frame && ::IsWindow(document) ? CWnd::FromHandle(frame->m_hWndMDIClient) : nullptr;
    if (!client) {
        return FALSE;
    }
    // Activating alone would leave a minimized document as an icon.
    if (::IsIconic(document)) {
        ::ShowWindow(document, SW_RESTORE);
    }
    SendOrPost(*client, delayed, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(document));
    return TRUE;
}

void CZavuBaseRibbonElement::OnUpdateCmdUI(CZavuRibbonCmdUI* cmdUI, CFrameWnd* target, BOOL disableIfNoHandler) {
    // Elements without a command, system commands and the window list are not asked about; their
    // state stays as it is.
    if (nID == 0 || IsSystemCommand(nID) || nID >= kFirstWindowListCommand) {
        return;
    }
    // Valid only during DoUpdate, which reports the new state to this element; cleared afterwards,
    // as cmdUI outlives the call.
    cmdUI->pUpdated = this;
    cmdUI->m_nID = nID;
    CCmdTarget* const receiver = pNotifyTarget ? static_cast<CCmdTarget*>(pNotifyTarget.Get()) : target;
    // User tools have no handler to be found, since NotifyCommand runs them through
    // InvokeUserTool. They must not be disabled for that.
    cmdUI->DoUpdate(receiver, disableIfNoHandler && !IsUserToolCommand(nID));
    cmdUI->pUpdated = nullptr;
}

// ---- the popup ----

void CZavuBaseRibbonElement::OnShowPopupMenu() {
    CWnd* const frame = HolderOf(GetRibbonBar() ? static_cast<CWnd*>(GetRibbonBar()) : GetParentWnd());
    // The frame hears of a popup once, however often this is called. SetDroppedDown and
    // ClosePopupMenu clear the flag for the next time.
    if (frame && !std::exchange(bPopupNotified, TRUE)) {
        frame->SendMessage(ROVA_ON_BEFORE_SHOW_RIBBON_ITEM_MENU, 0, reinterpret_cast<LPARAM>(this));
    }
}

LRESULT CZavuBaseRibbonElement::NotifyHighlightListItem(int index) {
    CWnd* const frame = HolderOf(GetRibbonBar() ? static_cast<CWnd*>(GetRibbonBar()) : GetParentWnd());
    return frame ? frame->SendMessage(ROVA_ON_HIGHLIGHT_RIBBON_LIST_ITEM, static_cast<WPARAM>(index),
                                      reinterpret_cast<LPARAM>(this))
                 : 0;
}

/// The popup does not know the element any more.
void CZavuBaseRibbonElement::ReleasePopup() {
    CZavuPopupMenu* const popup = std::exchange(pPopupMenu, {});
    // The popup may belong to another element by now, and that link must stay.
    if (popup && popup->pParentRibbonElement == this) {
        popup->pParentRibbonElement = nullptr;
    }
}

void CZavuBaseRibbonElement::SetDroppedDown(CZavuPopupMenu* popup) {
    // A former popup is unlinked before the new one takes its place, or it would go on pointing
    // here.
    if (pPopupMenu.Get() != popup) {
        ReleasePopup();
    }
    pPopupMenu = popup;
    bPopupNotified = FALSE;
    if (popup) {
        popup->pParentRibbonElement = this;
    } else {
        // With -1 the frame learns that no item of the list is highlighted any more.
        NotifyHighlightListItem(-1);
    }
    // Redrawn only if the state really changes. Closing also takes away the pressed and
    // highlighted look; opening leaves both as they were.
    if (std::exchange(bDroppedDown, popup != nullptr) != (popup != nullptr)) {
        bPressed = bPressed && popup;
        bHighlighted = bHighlighted && popup;
        Redraw();
    }
    // When a popup closes that was opened out of another one, the outer popup becomes the active
    // menu again, unless it is closing too.
    CZavuPopupMenu* const host = !popup && pParentMenu ? pParentMenu->GetPopup() : nullptr;
    if (host && host->m_hWnd && !host->bClosing) {
        CZavuPopupMenu::ActivatePopupMenu(TopLevelFrameOf(host), host);
    }
}

void CZavuBaseRibbonElement::ClosePopupMenu() {
    CZavuPopupMenu* const popup = pPopupMenu;
    if (popup && popup->m_hWnd) {
        // A popup that is carrying out a command is left open with its links; closing it here
        // would pull it away from under its handler.
        if (popup->IsInCommand()) {
            return;
        }
        popup->pParentBtn = nullptr;
        popup->CloseMenu();
    }
    // The popup's window goes later, or was never made.
    if (bDroppedDown) {
        SetDroppedDown(nullptr);
    }
    // A popup may still be linked although bDroppedDown was not set, so the link is cut in any
    // case.
    ReleasePopup();
    bPopupNotified = FALSE;
}

void CZavuBaseRibbonElement::OnPopupMenuCommand(UINT) {
    // Comes first, so that a text still being typed reaches its handler before the popup's
    // command. FALSE, as that command is not posted.
    CZavuRibbonEditCtrl::EndForCommand(GetTopLevelFrame(), FALSE);
    bFocused = bDroppedDown = FALSE;
    Redraw();
    CZavuPopupMenu* const host = pParentMenu ? pParentMenu->GetPopup() : nullptr;
    if (host && host->m_hWnd) {
        // The menu in which the element stands closes as well, so a command from a nested popup
        // leaves no outer one open.
        host->SendMessage(WM_CLOSE);
    }
}

void CZavuBaseRibbonElement::OnLButtonDown(CPoint) {
    const auto close = [](CZavuBaseRibbonElement* open) {
        if (open) {
            open->ClosePopupMenu();
        }
    };
    if (CZavuRibbonPanel* const panel = GetParentPanel()) {
        close(panel->GetDroppedDown());
    }
    // Left out inside a popup: the element that the bar has open may be the very one whose popup
    // holds this element.
    if (CZavuRibbonBar* const bar = !pParentMenu ? GetRibbonBar() : nullptr) {
        close(bar->GetDroppedDown());
    }
    if (!pParentMenu && pParentCategory) {
        close(pParentCategory->GetDroppedDown());
    }
}
