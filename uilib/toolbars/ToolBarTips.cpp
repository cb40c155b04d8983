// What a toolbar tells of its buttons: in tooltips, and to screen readers.

#include <algorithm>
#include <cstdlib>

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/foundation/Answers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/toolbars/ImagePass.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/menus/PopupMenu.h"

// ---- tooltips ----

LRESULT CZavuToolBar::OnUpdateToolTips(WPARAM types, LPARAM) {
    if (types & kToolTipType) {
        CZavuToolTipManager::CreateToolTip(pToolTip, this, kToolTipType);
        UpdateTooltips();
    }
    return 0;
}

void CZavuToolBar::UpdateTooltips() {
    m_bToolsStale = false;
    if (!pToolTip || !pToolTip->m_hWnd) {
        return;
    }
    TOOLINFO tool{};
    tool.cbSize = sizeof tool;
    for (int left = pToolTip->GetToolCount(); left > 0; --left) {
        pToolTip->SendMessage(TTM_ENUMTOOLS, static_cast<WPARAM>(left - 1), reinterpret_cast<LPARAM>(&tool));
        pToolTip->SendMessage(TTM_DELTOOL, 0, reinterpret_cast<LPARAM>(&tool));
        tool.lpszText = nullptr;
    }
    CRect client;
    GetClientRect(&client);
    for (int index = 0; CZavuToolbarButton* const button = GetButton(index); ++index) {
        if (button->IsSeparator() || button->bOverflowHidden || !CRect().IntersectRect(&client, &button->rect)) {
            continue;
        }
        CString text = CommandTip(button->nCommandId);
        if (!button->OnUpdateToolTip(this, index, *pToolTip, text)) {
            pToolTip->AddTool(this, LPSTR_TEXTCALLBACK, &button->rect, static_cast<UINT_PTR>(index) + 1);
        }
    }
    nTooltips = pToolTip->GetToolCount();
}

BOOL CZavuToolBar::OnUserToolTip(CZavuToolbarButton* button, CString& text) const {
    // A child frame knows its own bars best.
    auto* site = dynamic_cast<CZavuMenuSite*>(GetParentFrame());
    site = site ? site : CZavuMenuSite::Of(this);
    return site && site->GetToolbarButtonToolTipText(button, text);
}

CString CZavuToolBar::GetTipText(CZavuToolbarButton& button) const {
    CString text;
    if (OnUserToolTip(&button, text)) {
        return text;
    }
    if ((!IsRealCommand(button.nCommandId) || button.bUserImage) && !button.strText.IsEmpty()) {
        return WithoutMnemonics(button.strText);
    }
    return IsUserToolCommand(button.nCommandId) ? button.strText : WithoutMnemonics(CommandTip(button.nCommandId));
}

INT_PTR CZavuToolBar::OnToolHitTest(CPoint point, TOOLINFO* tool) const {
    if (!bShowTooltips) {
        return -1;
    }
    CZavuToolbarButton* const button = GetButton(HitTest(point));
    if (!button) {
        return CZavuBaseToolBar::OnToolHitTest(point, tool);
    }
    if (button->IsDroppedDown()) {
        return -1;
    }
    const UINT command = IsRealCommand(button->nCommandId) ? button->nCommandId : 0;
    if (!tool) {
        return command;
    }
    CString text = GetTipText(*button);
    if (text.IsEmpty()) {
        return -1;
    }
    CString description;
    if (CString shortcut; command != 0 && bShowShortcutKeys && button->GetKeyboardShortcut(shortcut)) {
        text += u" (" + shortcut + u")";
    }
    if (const CFrameWnd* const frame = command != 0 ? GetParentFrame() : nullptr) {
        frame->GetMessageString(command, description);
    }
    CZavuToolTipManager::SetToolTipText(tool, pToolTip, kToolTipType, text, description);
    tool->rect = button->rect;
    tool->uId = command;
    tool->hwnd = m_hWnd;
    return command;
}

BOOL CZavuToolBar::OnNeedTipText(UINT, NMHDR* header, LRESULT*) {
    if (!pToolTip || header->hwndFrom != pToolTip->m_hWnd) {
        return FALSE;
    }
    TOOLINFO tool{};
    tool.cbSize = sizeof tool;
    const INT_PTR hit = OnToolHitTest(GetCursorInClient(), &tool);
    if (!tool.lpszText || tool.lpszText == LPSTR_TEXTCALLBACK) {
        return FALSE;
    }
    // The tooltip reads it after this returns.
    static CString text;
    text = tool.lpszText;
    std::free(tool.lpszText);
    if (hit < 0) {
        return FALSE;
    }
    reinterpret_cast<NMTTDISPINFO*>(header)->lpszText = const_cast<LPWSTR>(text.GetString());
    pToolTip->SetFont(&GlobalData().fontRegular, FALSE);
    return TRUE;
}

CZavuToolBarImages* CZavuToolBar::GetTipImages(const CZavuToolbarButton& button) {
    const Strips strips = GetStrips();
    CZavuToolBarImages* const images = button.bUserImage && !bLocked                      ? pUserImages
                                       : strips[kLargeNormal]->GetCount() > button.iImage ? strips[kLargeNormal]
                                                                                          : strips[kNormal];
    return images && images->GetCount() > 0 && button.GetImage() >= 0 ? images : nullptr;
}

CSize CZavuToolBar::GetTipImageSize() {
    const CZavuToolbarButton* const button = GetButton(HitTest(GetCursorInClient()));
    const CZavuToolBarImages* const images = button ? GetTipImages(*button) : nullptr;
    if (!images) {
        return {0, 0};
    }
    const double scale = std::max(1.0, GlobalData().GetDPIScale() / images->GetScale());
    const CSize size = images->GetImageSize();
    return {static_cast<int>(size.cx * scale), static_cast<int>(size.cy * scale)};
}

BOOL CZavuToolBar::DrawTipImage(CDC* dc, const CRect& place) {
    CZavuToolbarButton* const button = GetButton(HitTest(GetCursorInClient()));
    CZavuToolBarImages* images = button ? GetTipImages(*button) : nullptr;
    if (button) {
        OnChooseButtonImages(button, images);
    }
    if (!images) {
        return FALSE;
    }
    const CZavuImagePass pass(images, GetTipImageSize());
    const CZavuScopedValue plain(button->nStyle, 0);
    const CZavuScopedValue withImage(button->bShowImage, TRUE);
    const CZavuScopedValue withoutText(button->bShowText, FALSE);
    const CZavuScopedValue withoutLabel(button->bTextBelow, FALSE);
    const CZavuScopedValue small(bLargeIcons, FALSE);
    button->CZavuToolbarButton::OnDraw(dc, place, images, button->bHorizontal);
    return TRUE;
}

// ---- screen readers ----

int CZavuToolBar::GetAccessibleButtonCount() const {
    return static_cast<int>(std::ranges::count_if(buttons, &CZavuToolbarButton::IsAccessible));
}

CZavuToolbarButton* CZavuToolBar::GetAccessibleButton(int child) const {
    for (const auto& button : buttons) {
        if (button->IsAccessible() && --child == 0) {
            return button.get();
        }
    }
    return nullptr;
}

int CZavuToolBar::GetAccessibleChildId(int index) const {
    if (!GetButton(index) || !GetButton(index)->IsAccessible()) {
        return 0;
    }
    return static_cast<int>(
        std::ranges::count_if(buttons.begin(), buttons.begin() + index + 1, &CZavuToolbarButton::IsAccessible));
}

void CZavuToolBar::NotifyAccessibilityFocus(int index) {
    if (const int child = GlobalData().bEnableAccessibility ? GetAccessibleChildId(index) : 0; child > 0) {
        OnSetAccData(child);
        GlobalData().NotifyWinEvent(EVENT_OBJECT_FOCUS, m_hWnd, OBJID_CLIENT, child);
    }
}

BOOL CZavuToolBar::OnSetAccData(LONG child) {
    m_AccData.Clear();
    CZavuToolbarButton* const button = GetAccessibleButton(child);
    if (!button || !button->FillAccessibilityData(this, m_AccData)) {
        return FALSE;
    }
    // Items say that they have the focus whenever they are asked; only one can.
    if (m_AccData.role == ROLE_SYSTEM_MENUITEM && button != GetHighlightedButton()) {
        m_AccData.state &= ~STATE_SYSTEM_FOCUSED;
    }
    m_AccData.state |= IsWindowEnabled() ? 0 : STATE_SYSTEM_UNAVAILABLE;
    return TRUE;
}

HRESULT CZavuToolBar::get_accChildCount(LONG* count) {
    return AnswerCount(GetAccessibleButtonCount(), count);
}

HRESULT CZavuToolBar::get_accChild(VARIANT child, IDispatch** object) {
    const auto* const button =
        dynamic_cast<CZavuToolbarMenuButton*>(IsNumbered(child) ? GetAccessibleButton(child.lVal) : nullptr);
    return AnswerWindow(button ? button->pOpenPopup : nullptr, OBJID_CLIENT, object);
}

HRESULT CZavuToolBar::get_accRole(VARIANT child, VARIANT* role) {
    return IsNumbered(child) ? CZavuBaseToolBar::get_accRole(child, role) : AnswerNumber(ROLE_SYSTEM_CLIENT, role);
}

HRESULT CZavuToolBar::get_accState(VARIANT child, VARIANT* state) {
    return IsNumbered(child) ? CZavuBaseToolBar::get_accState(child, state) : AnswerNumber(0, state);
}

HRESULT CZavuToolBar::accNavigate(LONG direction, VARIANT start, VARIANT* end) {
    if (!end) {
        return E_INVALIDARG;
    }
    end->vt = VT_EMPTY;
    if (start.vt != VT_I4) {
        return E_INVALIDARG;
    }
    return AnswerNeighbour(direction, start.lVal, GetAccessibleButtonCount(), end);
}

HRESULT CZavuToolBar::accHitTest(LONG left, LONG top, VARIANT* child) {
    CPoint point(left, top);
    ScreenToClient(&point);
    const int hit = GetAccessibleChildId(HitTest(point));
    OnSetAccData(hit);
    return AnswerNumber(hit, child);
}

HRESULT CZavuToolBar::accDoDefaultAction(VARIANT child) {
    if (child.vt != VT_I4) {
        return E_INVALIDARG;
    }
    CZavuToolbarButton* const button = GetAccessibleButton(child.lVal);
    if (!button || button->IsDisabled() || !IsWindowEnabled() || bCustomizeMode) {
        return S_OK;
    }
    const UINT command = button->nCommandId;
    if (OnClick(button)) {
        return S_OK;
    }
    if (!IsRealCommand(command) || button->HasControlWindow()) {
        button->OnClick(this, FALSE);
    } else if (!button->OnClickUp() && !InvokeUserTool(command)) {
        GetOwner()->SendMessage(WM_COMMAND, command);
    }
    return S_OK;
}
