/*
 * Runs the text window of a ribbon edit. The window holds what is being typed, while the element
 * in pEdit holds the lasting text, the focus flags and the command. Getting the focus stores the
 * text in strOldText and marks the element as edited; losing it, Return, a command given elsewhere
 * or WM_FINISHTYPING hands the text to the element and may send its command. strOldText and
 * bNotifyOnKillFocus together decide whether there is still something to send, so each way of
 * sending early must settle both. PreTranslateMessage sees mouse and keys before the rich edit
 * does. pEdit is weak and may be empty while the window lives.
 */
#include "uilib/ribbon/edits/RibbonEditCtrl.h"

#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/controls/edits/TextKeys.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/edits/ClearButton.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/commands/Accelerators.h"

IMPLEMENT_DYNAMIC(CZavuRibbonEditCtrl, CRichEditCtrl)

BEGIN_MESSAGE_MAP(CZavuRibbonEditCtrl, CRichEditCtrl)
ON_WM_SETFOCUS()
ON_WM_KILLFOCUS()
ON_WM_PAINT()
ON_WM_CONTEXTMENU()
ON_CONTROL_REFLECT_EX(EN_CHANGE, OnChange)
ON_WM_ENABLE()
ON_WM_MOUSELEAVE()
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
ON_MESSAGE(WM_FINISHTYPING, OnFinishTyping)
END_MESSAGE_MAP()

namespace {

// The high bit of the state makes it negative while the key is down. The state belongs to the
// message being handled, not to the present moment.
bool IsDown(int key) {
    return ::GetKeyState(key) < 0;
}

/// The open popup that shows the element; null: it is not in one.
CZavuRibbonPanelMenu* GetPopupOf(const CZavuRibbonEdit& edit) {
    auto* const popup = dynamic_cast<CZavuRibbonPanelMenu*>(edit.pParentMenu ? edit.pParentMenu->GetPopup() : nullptr);
    // Null also if another menu than the element's own popup is the active one.
    return popup && popup == CZavuPopupMenu::GetActiveMenu() ? popup : nullptr;
}

}  // namespace

CZavuRibbonEditCtrl::CZavuRibbonEditCtrl(CZavuRibbonEdit* edit) : pEdit(edit) {}

void CZavuRibbonEditCtrl::RedrawNow() {
    if (m_hWnd) {
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
    }
}

CString CZavuRibbonEditCtrl::GetText() const {
    return windows::TextOf(*this);
}

// ---- the focus ----

void CZavuRibbonEditCtrl::OnSetFocus(CWnd* former) {
    CRichEditCtrl::OnSetFocus(former);
    // Who comes back from another program goes on typing, or takes it back by Escape.
    if (pEdit && pEdit->bIsEditFocused) {
        return;
    }
    // Escape goes back to this text, and EndEditing compares with it.
    strOldText = GetText();
    if (pEdit) {
        pEdit->bIsEditFocused = TRUE;
        // From now on leaving sends the command even if the text stays the same, until one of the
        // early ways of sending clears the flag.
        pEdit->bNotifyOnKillFocus = TRUE;
        pEdit->Redraw();
    }
}

void CZavuRibbonEditCtrl::OnKillFocus(CWnd* next) {
    CRichEditCtrl::OnKillFocus(next);
    // A lent focus leaves bIsEditFocused set, so that OnSetFocus returns early when it comes back
    // and strOldText keeps the text from before the typing.
    if (!windows::IsFocusOnlyLent(m_hWnd)) {
        EndEditing(next);
    }
}

void CZavuRibbonEditCtrl::EndEditing(CWnd* next) {
    CZavuRibbonEdit* const edit = pEdit;
    // A second call does nothing. The spin buttons may call this by hand, and the loss of the
    // focus that follows finds the flag cleared.
    if (!edit || !edit->bIsEditFocused) {
        return;
    }
    edit->bIsEditFocused = FALSE;
    edit->Redraw();
    // The element may have another window by now; then this one must not overwrite its text or
    // send for it.
    if (edit->pWndEdit.get() != this) {
        return;
    }
    SetSel(0, 0);
    RedrawNow();
    // The present text goes in and the one from before comes out. With "10" stored and "12" in the
    // window, former is "10" and strOldText "12": that is new, even if Return had cleared the
    // flag.
    const CString former = std::exchange(strOldText, GetText());
    const bool isNew = edit->bNotifyOnKillFocus || strOldText != former;
    // On the way to the clear button the command is held back, but the element still gets the text
    // below.
    const bool isToBeSent = isNew && !(next && next == edit->pBtnClear.get());
    if (isToBeSent) {
        edit->nNotifyReason = CZavuRibbonEdit::NotifyLeft;
    }
    // The command's handler may read any of the edits.
    edit->SetEditText(strOldText);
    // Delayed, so that the handler does not run in the middle of the focus change.
    if (isToBeSent) {
        edit->NotifyCommand(TRUE);
    }
}

// Goes through the windows that own the keyboard and picks the ribbon edits under this frame that
// are still being edited. For a command that is sent, each one sends its own text first. For a
// posted one the sending is left to EndEditing, whose command is posted before the caller's.
void CZavuRibbonEditCtrl::EndForCommand(const CWnd* frame, BOOL delayed) {
    for (const HWND owner : windows::GetKeyboardOwners()) {
        auto* const window = dynamic_cast<CZavuRibbonEditCtrl*>(FromHandlePermanent(owner));
        // Weak, as leaving the field and giving back the keyboard run other handlers, in which the
        // element may go. It is tested again before its command.
        const CZavuWeakPtr edit(window ? window->pEdit.Get() : nullptr);
        if (!edit || !edit->bIsEditFocused || window->GetTopLevelFrame() != frame) {
            continue;
        }
        // A posted command would come too late for one that is sent.
        const bool isToBeSent = !delayed && (edit->bNotifyOnKillFocus || window->strOldText != window->GetText());
        if (isToBeSent) {
            edit->nNotifyReason = CZavuRibbonEdit::NotifyLeft;
            // The flag and strOldText are both settled before the focus moves; otherwise
            // EndEditing would send the same text a second time.
            edit->bNotifyOnKillFocus = FALSE;
            window->strOldText = window->GetText();
        }
        windows::LeaveField(owner);
        // Before a posted command the keyboard is given back only if LeaveField has left the focus
        // in this window.
        if (!delayed || ::GetFocus() == owner) {
            windows::ReturnKeyboard();
        }
        if (isToBeSent && edit) {
            edit->NotifyCommand(FALSE);
        }
    }
}

/// A document is about to be saved or closed: a posted command would come too late.
LRESULT CZavuRibbonEditCtrl::OnFinishTyping(WPARAM, LPARAM) {
    // Here a changed text alone counts, not bNotifyOnKillFocus. The editing itself goes on:
    // bIsEditFocused stays set and the focus stays where it is.
    if (CZavuRibbonEdit* const edit = pEdit; edit && edit->bIsEditFocused && strOldText != GetText()) {
        strOldText = GetText();
        edit->nNotifyReason = CZavuRibbonEdit::NotifyLeft;
        edit->SetEditText(strOldText);
        // Sent again when the focus goes, it would change the document that was saved.
        edit->bNotifyOnKillFocus = FALSE;
        edit->NotifyCommand(FALSE);
        strOldText = GetText();  // the program may have written it in its own way
    }
    return 0;
}

// ---- the text ----

BOOL CZavuRibbonEditCtrl::OnChange() {
    // The message map reflects EN_CHANGE in its _EX form: FALSE lets the parent have it too, TRUE
    // ends it here. Below, the element's answer decides.
    if (!pEdit) {
        return FALSE;
    }
    // CompleteText and OnPaint read strEdit instead of the window, so it has to follow each
    // change.
    pEdit->strEdit = GetText();
    if (pEdit->bSearchMode && pEdit->pBtnClear && pEdit->pBtnClear->m_hWnd && IsWindowVisible()) {
        // The button appears without being activated, so the user can go on typing.
        pEdit->pBtnClear->ShowWindow(pEdit->strEdit.IsEmpty() ? SW_HIDE : SW_SHOWNOACTIVATE);
    }
    return pEdit->OnEditChange();
}

BOOL CZavuRibbonEditCtrl::HandleClipboardKey(UINT key) {
    // With Alt the key makes a letter on some keyboards.
    const auto work = IsDown(VK_MENU) ? std::nullopt : FindTextWork(key, IsDown(VK_CONTROL), IsDown(VK_SHIFT));
    if (work) {
        SendMessage(work->message, work->wParam, work->lParam);
    }
    // TRUE says that the key has a meaning in the text, not that the text has changed. It is used
    // up either way.
    return work.has_value();
}

// Looks for an item that begins with the text before the selection plus the key's character,
// writes it whole and selects the part not typed yet. With "Ar" in the field and the key I, a
// found "Arial" is shown with "al" selected. The next key starts from "Ari" again, as start is
// then 3.
BOOL CZavuRibbonEditCtrl::CompleteText(UINT key) {
    int start = -1;
    int end = -1;
    GetSel(start, end);
    // The selection must reach the end of the text, or the characters behind it would be lost to
    // the item. FALSE leaves the key to the rich edit.
    if (IsDown(VK_MENU) || !IsCharacterKey(key) || start < 0 || end < GetWindowTextLength()) {
        return FALSE;
    }
    CString text;
    const CString prefix = pEdit->strEdit.Left(start) + MnemonicsMeantBy(key).front();
    if (pEdit->FindItemByPrefix(prefix, text) < 0) {
        return FALSE;
    }
    CZavuRibbonEdit* const edit = pEdit;
    // Set just for this call, as the new text may come back through OnChange.
    edit->bSyncingText = TRUE;
    edit->SetEditText(text);
    edit->bSyncingText = FALSE;
    SetSel(start + 1, -1);
    // The key must be used up here. Its character would otherwise replace the selected rest and
    // turn "Arial" into "Arii".
    return TRUE;
}

// ---- keys and the mouse, before the frame gets them ----

BOOL CZavuRibbonEditCtrl::PreTranslateMessage(MSG* message) {
    // The flag is set while ShowContextMenuAt runs; keys and clicks are then not taken as editing.
    if (!pEdit || bInContextMenu) {
        return CRichEditCtrl::PreTranslateMessage(message);
    }
    switch (message->message) {
        case WM_ERASEBKGND:
            return TRUE;
        case WM_LBUTTONDOWN:
            if (!pEdit->bIsEditFocused) {
                return StartEditing();
            }
            // Messages for child windows pass through here as well, so the message's window need
            // not be this one.
            if (!pEdit->IsFocused() && message->hwnd != m_hWnd) {
                pEdit->OnSetFocus(FALSE);
            }
            break;
        case WM_LBUTTONUP:
            m_firstPress.End();
            break;
        case WM_MOUSEMOVE:
            if (!pEdit->IsDisabled() && FollowMouse()) {
                return TRUE;
            }
            break;
        case WM_KEYDOWN:
            if (!pEdit->IsDisabled() && OnKey(*message)) {
                return TRUE;
            }
            break;
        default:
            break;
    }
    // What was called above may have destroyed the window; the base class is then not asked.
    return m_hWnd && CRichEditCtrl::PreTranslateMessage(message);
}

/// The first click selects everything. It is a press like any other: let go beside the edit, it does nothing there.
BOOL CZavuRibbonEditCtrl::StartEditing() {
    CZavuRibbonEdit* const edit = pEdit;
    m_firstPress.Begin(*this);
    edit->OnSetFocus(TRUE);
    const CZavuPopupMenu* const open = CZavuPopupMenu::GetActiveMenu();
    // A used click does not reach the rich edit, where it would set the caret and drop the
    // selection. It is passed on if the element is in a toolbar row, or if a menu is open that is
    // not the element's own popup.
    const bool isUsed = !(open && open->m_hWnd && !GetPopupOf(*edit)) && !edit->bToolbarRow;
    if (!isUsed) {
        m_firstPress.End();
    }
    return isUsed;
}

/// TRUE: the move belongs to something that is being dragged.
BOOL CZavuRibbonEditCtrl::FollowMouse() {
    if (IsDown(VK_LBUTTON) && ::GetFocus() != m_hWnd) {
        return TRUE;
    }
    // The host's handler runs inside SendMessage and may delete this object, so no member is
    // touched afterwards without this test.
    const CZavuWeakPtr<CWnd> alive(this);
    CWnd* const host = pEdit->GetParentWnd();
    if (!bIsHighlighted && host && host->m_hWnd) {
        bIsHighlighted = TRUE;
        RedrawNow();
        const CPoint point = CursorIn(*host);
        // While the mouse is over this window the host gets no moves of its own. It is told once,
        // in its own coordinates.
        host->SendMessage(WM_MOUSEMOVE, 0, MAKELPARAM(point.x, point.y));
    }
    // Last, as the host may have asked for its own leaving, and only one window is watched at a time.
    if (alive && !bTracked) {
        // One request brings one WM_MOUSELEAVE. OnMouseLeave clears the flag, and the next move
        // asks again.
        bTracked = TRUE;
        TrackMouseLeave(this);
        RedrawNow();
    }
    return FALSE;
}

void CZavuRibbonEditCtrl::OnMouseLeave() {
    bTracked = FALSE;
    CZavuRibbonEdit::PassMouseLeave(pEdit ? pEdit->GetParentWnd() : nullptr);
    if (std::exchange(bIsHighlighted, FALSE)) {
        RedrawNow();
    }
}

/// TRUE: the key is used up.
BOOL CZavuRibbonEditCtrl::OnKey(const MSG& message) {
    const UINT key = static_cast<UINT>(message.wParam);
    // OnNavigateKey may lead to the end of the element, hence the second look at pEdit. A key
    // whose element is gone counts as used up.
    if (pEdit->OnNavigateKey(key) || !pEdit || HandleClipboardKey(key)) {
        return TRUE;
    }
    CZavuPopupMenu* const open = CZavuPopupMenu::GetActiveMenu();
    const bool isDroppedDown = pEdit->IsDroppedDown();
    switch (key) {
        case VK_TAB:
            return FALSE;  // whoever shows the edit leads on from there
        case VK_RETURN:
            // With the list dropped down Return passes on, and the typed text is not sent.
            return !isDroppedDown && OnReturn();
        case VK_ESCAPE:
            return OnEscape();
        case VK_F4:
            // F4 works both ways: it closes an open list here, or goes on to the next case to open
            // one.
            if (isDroppedDown && open) {
                open->SendMessage(WM_CLOSE);
                return TRUE;
            }
            [[fallthrough]];
        case VK_DOWN:
            if (pEdit->bHasDropDown && !isDroppedDown) {
                pEdit->DropDownList();
                return TRUE;
            }
            // F4 must not get as far as the arrow keys, which are handed to the open menu.
            if (key == VK_F4) {
                return FALSE;
            }
            [[fallthrough]];
        case VK_UP:
        case VK_PRIOR:
        case VK_NEXT:
            // These keys move in the open list. Without one they stay with the rich edit and move
            // the caret.
            if (!isDroppedDown || !open) {
                return FALSE;
            }
            open->SendMessage(WM_KEYDOWN, message.wParam, message.lParam);
            return TRUE;
        default:
            return pEdit->bAutoComplete && CompleteText(key);
    }
}

BOOL CZavuRibbonEditCtrl::OnReturn() {
    CZavuRibbonEdit* const edit = pEdit;
    CZavuRibbonPanelMenu* const popup = GetPopupOf(*edit);
    edit->nNotifyReason = CZavuRibbonEdit::NotifyEnter;
    // Makes the stored text equal to the shown one, which is the other half of what EndEditing
    // tests.
    strOldText = GetText();
    edit->SetEditText(strOldText);
    // The focus goes next, and must not send it again.
    edit->bNotifyOnKillFocus = FALSE;
    edit->NotifyCommand(TRUE);
    if (popup) {
        popup->CloseWithCommand();
    } else {
        windows::ReturnKeyboard();
    }
    return TRUE;
}

BOOL CZavuRibbonEditCtrl::OnEscape() {
    CZavuRibbonEdit* const edit = pEdit;
    // Escape takes two steps: with the list open it closes the list and keeps what was typed, and
    // only the next one brings the former text back.
    if (edit->IsDroppedDown()) {
        CZavuPopupMenu* const open = CZavuPopupMenu::GetActiveMenu();
        if (open) {
            open->SendMessage(WM_CLOSE);
        }
        return open != nullptr;
    }
    const CString former = strOldText;
    // Window and element both get the former text before the focus goes, so that EndEditing finds
    // it equal to strOldText.
    SetWindowText(former);
    edit->SetEditText(former);
    windows::ReturnKeyboard();
    return TRUE;
}

void CZavuRibbonEditCtrl::OnContextMenu(CWnd*, CPoint screen) {
    CZavuRibbonBar* const bar = pEdit && !CZavuPopupMenu::GetActiveMenu() ? pEdit->GetRibbonBar() : nullptr;
    if (!bar) {
        return;
    }
    if (screen == CPoint(-1, -1)) {  // by the keyboard
        CRect place;
        GetWindowRect(&place);
        // The keyboard gives no position, so the menu opens at the middle of the field.
        screen = place.CenterPoint();
    }
    bInContextMenu = TRUE;
    bar->ShowContextMenuAt(this, screen.x, screen.y);
    bInContextMenu = FALSE;
}

// ---- painting ----

void CZavuRibbonEditCtrl::OnPaint() {
    if (!pEdit) {
        CRichEditCtrl::OnPaint();
        return;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const BOOL isDisabled = !IsWindowEnabled();
    const BOOL isHot = pEdit->IsHighlighted() || pEdit->IsDroppedDown() || pEdit->IsFocused() || bIsHighlighted;
    const CZavuRibbonPanel* const panel = pEdit->GetParentPanel();
    const COLORREF ground = look->GetRibbonEditBackgroundColor(this, isHot, panel && panel->bPanelHot, isDisabled);
    const COLORREF ink = look->GetRibbonEditTextColor(this, isHot, isDisabled);
    // The format is set only when the colour changes. Set in every paint, it could ask for the
    // next paint by itself.
    if (ink != pEdit->nLastTextColour) {
        // CLR_NONE means that the look names no colour, and the window text colour is used. The
        // element remembers the CLR_NONE itself, so the comparison above still holds next time.
        SetDefaultCharFormat({sizeof(CHARFORMAT), CFM_COLOR, 0, ink == CLR_NONE ? GlobalData().clrWindowText : ink});
        pEdit->nLastTextColour = ink;
    }
    // The prompt shows only in an empty, enabled field that is not being edited. In the other
    // cases the rich edit paints itself on the look's ground.
    if (pEdit->strSearchPrompt.IsEmpty() || !pEdit->strEdit.IsEmpty() || pEdit->bIsEditFocused || isDisabled) {
        SetBackgroundColor(FALSE, ground);
        CRichEditCtrl::OnPaint();
        return;
    }
    CPaintDC dc(this);
    CRect client;
    GetClientRect(&client);
    dc.FillSolidRect(&client, ground);
    dc.SetTextColor(look->GetPromptTextColor());
    dc.SetBkMode(TRANSPARENT);
    CFont* const former = dc.SelectObject(&GlobalData().fontRegular);
    client.DeflateRect(pEdit->GetHorzMargin() + 1, 0);
    dc.DrawText(pEdit->strSearchPrompt, &client, DT_SINGLELINE | DT_VCENTER);
    // The font is shared, so it must not stay selected when the dc goes.
    dc.SelectObject(former);
}

void CZavuRibbonEditCtrl::OnEnable(BOOL enable) {
    CRichEditCtrl::OnEnable(enable);
    // The look has other colours for it.
    RedrawNow();
}

// ---- screen readers: the element answers ----

LRESULT CZavuRibbonEditCtrl::OnGetObject(WPARAM, LPARAM objectId) {
    // Zero means that there is no answer for this object id; the window's own procedure then gets
    // the message.
    const LRESULT answer = AnswerGetObject(objectId);
    return answer ? answer : Default();
}

template <class... Parameters>
HRESULT CZavuRibbonEditCtrl::AskElement(HRESULT (CZavuAccessibleAnswers::*question)(VARIANT, Parameters...),
                                        VARIANT child, Parameters... arguments) {
    // The window speaks only for itself: another child id, or an element that is gone, gives
    // S_FALSE and leaves the output untouched.
    return pEdit && child.vt == VT_I4 && child.lVal == CHILDID_SELF ? (pEdit.Get()->*question)(child, arguments...)
                                                                    : S_FALSE;
}

HRESULT CZavuRibbonEditCtrl::get_accName(VARIANT child, BSTR* name) {
    return AskElement(&CZavuAccessibleAnswers::get_accName, child, name);
}

HRESULT CZavuRibbonEditCtrl::get_accValue(VARIANT child, BSTR* value) {
    return AskElement(&CZavuAccessibleAnswers::get_accValue, child, value);
}

HRESULT CZavuRibbonEditCtrl::get_accDescription(VARIANT child, BSTR* description) {
    return AskElement(&CZavuAccessibleAnswers::get_accDescription, child, description);
}

HRESULT CZavuRibbonEditCtrl::get_accKeyboardShortcut(VARIANT child, BSTR* shortcut) {
    return AskElement(&CZavuAccessibleAnswers::get_accKeyboardShortcut, child, shortcut);
}

HRESULT CZavuRibbonEditCtrl::get_accRole(VARIANT child, VARIANT* role) {
    // The role does not come from the element: the window is a text field in any case. A null
    // output is an invalid argument, another child id gives S_FALSE.
    if (!role || child.vt != VT_I4 || child.lVal != CHILDID_SELF) {
        return role ? S_FALSE : E_INVALIDARG;
    }
    role->vt = VT_I4;
    role->lVal = ROLE_SYSTEM_TEXT;
    return S_OK;
}
