/*
 * Turns mouse, wheel and timer messages into calls on the bar's elements, and finds the tooltip
 * and the help command for what lies under the cursor. Presses, moves and releases go to the
 * active category when GetCategoryAt finds the point in its open panels, and to the shared pointer
 * object otherwise. A click that meets no element but lies in the drag area is handed to the frame
 * as a hit on its caption. Handlers that call out to elements may lose the bar on the way, so they
 * hold a weak pointer and test it before they go on. A tip request also sets nHelpCommand, which
 * TakeHelpCommand hands out once.
 */
#include "platform/app/frames/FrameWnd.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/controls/tips/ToolTipCtrl.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/elements/ElementToolTip.h"
#include "uilib/ribbon/elements/Search.h"
#include "uilib/ribbon/menu/RibbonCaptionButton.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/menus/PopupMenu.h"

// The first match wins, so the order settles overlaps, with the extra elements ahead of all
// others. The toolbar and tabElements are containers: once the point is in one, its own answer is
// final, even if that is null. The panels are searched only on request and after everything else.
CZavuBaseRibbonElement* CZavuRibbonBar::HitTest(CPoint point, BOOL withCategory, BOOL captionCounts) {
    for (const auto& element : arExtraElements) {
        if (IsAt(*element, point)) {
            return element.get();
        }
    }
    if (pMainButton && IsAt(*pMainButton, point)) {
        return pMainButton.get();
    }
    if (IsAt(quickAccessToolbar, point)) {
        return quickAccessToolbar.HitTest(point);
    }
    for (const auto& caption : arContextCaptions) {
        if (IsAt(*caption, point)) {
            return caption.get();
        }
    }
    for (const auto& category : arCategories) {
        if (IsAt(category->tab, point)) {
            return &category->tab;
        }
    }
    if (IsAt(tabElements, point)) {
        return tabElements.HitTest(point);
    }
    return withCategory && pActiveCategory && pActiveCategory->rect.PtInRect(point)
               ? pActiveCategory->HitTest(point, captionCounts)
               : nullptr;
}

/// Where a click opens the frame's menu: its icon, when the application button has left the caption.
CRect CZavuRibbonBar::GetSystemIconRect() const {
    // An empty rectangle contains no point, so callers may test against the result without asking
    // whether there is an icon.
    const bool isThere = (dwHideFlags & kFrameTooSmall) || IsMainButtonTabStyle();
    if (!isThere || (bBackstageViewActive && CZavuVisualManager::GetInstance()->IsRibbonBackstageOverlay())) {
        return {};
    }
    CRect corner = rectCaption;
    // Beside a toolbar in the caption the area ends just before it: a toolbar starting at 40 gives
    // a right edge of 39. Otherwise it is a square, 30 wide in a caption 30 high.
    corner.right = IsQuickAccessToolbarOnTop() && !quickAccessToolbar.rect.IsRectEmpty()
                       ? quickAccessToolbar.rect.left - 1
                       : corner.left + corner.Height();
    return corner;
}

CRect CZavuRibbonBar::GetDragRect() const {
    CRect area = rectCaption;
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    // In these looks the row of tabs counts as caption too, so the free space beside the tabs
    // moves the window. The tabs themselves keep working, since OnLButtonDown looks for an element
    // first.
    if (look->IsRibbonSimplifiedLook() || (bBackstageViewActive && look->IsRibbonBackstageOverlay())) {
        area.bottom += nTabsHeight;
    }
    return area;
}

/// To the frame, as if its own caption had been hit.
void CZavuRibbonBar::PassToCaption(UINT message, CPoint point) {
    // Messages of the non-client area carry screen coordinates. The message is sent, not posted,
    // so a drag of the window may be over only when the call returns.
    ClientToScreen(&point);
    if (CFrameWnd* const frame = GetParentFrame()) {
        frame->SendMessage(message, HTCAPTION, MAKELPARAM(point.x, point.y));
    }
}

void CZavuRibbonBar::OnLButtonDown(UINT keys, CPoint point) {
    CZavuControlBar::OnLButtonDown(keys, point);
    // Key tips, an edit with the focus and an open popup are dealt with before the click itself,
    // in this order. Each step can end the bar, so it is tested before its members are used again.
    const CZavuWeakPtr alive(this);
    LeaveKeyTips();
    if (const auto* const edit = dynamic_cast<CZavuRibbonEditCtrl*>(GetFocus()); edit && edit->pEdit) {
        CPoint inItsBar = point;  // it may lie in the status bar
        MapWindowPoints(edit->GetParent(), &inItsBar, 1);
        edit->pEdit->OnClickOutside(inItsBar);
    }
    if (CZavuBaseRibbonElement* const open = alive ? GetDroppedDown() : nullptr) {
        open->ClosePopupMenu();
    }
    if (!alive) {
        return;
    }
    if (GetSystemIconRect().PtInRect(point)) {
        CPoint corner(rectCaption.left, rectCaption.bottom);
        ClientToScreen(&corner);
        ShowSysMenu(corner);
        return;
    }
    // Moves the highlight to the point first, so the press meets the right element even if no
    // mouse move came before it, as after a popup has closed.
    OnMouseMove(keys, point);
    if (!alive) {
        return;
    }
    // An element or a point outside the drag area is an ordinary press. Only bare caption goes on
    // from here.
    if (HitTest(point) || !GetDragRect().PtInRect(point)) {
        CZavuRibbonCategory* const category = GetCategoryAt(point);
        category ? category->OnLButtonDown(point) : pointer.Press(point);
        return;
    }
    if (CZavuPopupMenu* const menu = CZavuPopupMenu::GetActiveMenu()) {
        menu->SendMessage(WM_CLOSE);
    }
    // Closing the menu may have ended the bar, so it is tested again. The area of the caption
    // buttons is left out, as a press there must not start a drag.
    if (alive && !rectCaptionButtons.PtInRect(point)) {
        PassToCaption(WM_NCLBUTTONDOWN, point);
    }
}

void CZavuRibbonBar::OnLButtonUp(UINT keys, CPoint point) {
    CZavuControlBar::OnLButtonUp(keys, point);
    CZavuRibbonCategory* const category = GetCategoryAt(point);
    category ? category->OnLButtonUp(point) : pointer.Release(point);
}

void CZavuRibbonBar::OnLButtonDblClk(UINT keys, CPoint point) {
    // Weak, because the press repeated further down may destroy the element before it hears of the
    // double click.
    const CZavuWeakPtr<CZavuBaseRibbonElement> element = HitTest(point, TRUE);
    // The application button takes the double click itself unless it looks like a tab. Tabs do so
    // too, and neither gets a second press first. Other elements get the press and then the double
    // click.
    const bool isSystemMenu = element && element == pMainButton.get() && !pMainButton->IsTabStyle();
    const bool isOwnGesture = isSystemMenu || dynamic_cast<CZavuRibbonTab*>(element.Get());
    // The first click has closed the document that was meant.
    if (dynamic_cast<CZavuRibbonCaptionButton*>(element.Get()) && element->GetID() == SC_CLOSE) {
        return;
    }
    if (GetSystemIconRect().PtInRect(point)) {
        // Posted, so the frame doesn't close while this handler is still running.
        GetParentFrame()->PostMessage(WM_SYSCOMMAND, SC_CLOSE);
    } else if (isOwnGesture) {
        element->OnLButtonDblClk(point);
    } else if (!element && GetDragRect().PtInRect(point)) {
        if (!rectCaptionButtons.PtInRect(point)) {
            PassToCaption(WM_NCLBUTTONDBLCLK, point);
        }
    } else {
        // Two quick clicks on a button are two clicks.
        OnLButtonDown(keys, point);
        if (element) {
            element->OnLButtonDblClk(point);
        }
    }
}

void CZavuRibbonBar::OnMouseMove(UINT keys, CPoint point) {
    CZavuControlBar::OnMouseMove(keys, point);
    const bool isInside = point != RibbonPointer::kNowhere;
    // Windows reports a leave once for each request. The flag holds whether one is pending, so it
    // is asked for on entry only and not with every move.
    if (std::exchange(bMouseTracked, isInside) != isInside && isInside) {
        TrackMouseLeave(this);
    }
    const CZavuWeakPtr alive(this);
    CZavuRibbonCategory* const category = GetCategoryAt(point);
    category ? category->OnMouseMove(point) : pointer.Move(point);
    // Only now, since the tip of the former element has just been taken away.
    if (alive && isInside) {
        TellToolTip({m_hWnd, WM_MOUSEMOVE, keys, MAKELPARAM(point.x, point.y), 0, {}});
    }
}

// A minimized bar has no open panels, so its mouse messages all go to the pointer object.
CZavuRibbonCategory* CZavuRibbonBar::GetCategoryAt(CPoint point) const {
    return pActiveCategory && !IsMinimized() && pActiveCategory->rect.PtInRect(point) ? pActiveCategory.Get() : nullptr;
}

CZavuRibbonPanel* CZavuRibbonBar::GetPanelAt(CPoint point) {
    const CZavuRibbonCategory* const category = GetCategoryAt(point);
    return category ? category->GetPanelFromPoint(point) : nullptr;
}

/// Goes from tab to tab. The frame passes on every turn of the wheel, wherever the mouse is.
BOOL CZavuRibbonBar::OnMouseWheel(UINT, short delta, CPoint screen) {
    CRect own;
    GetWindowRect(&own);
    // The wheel point and the window rectangle are both in screen coordinates, so nothing is
    // converted.
    if (!own.PtInRect(screen) || !pActiveCategory || IsMinimized() || bBackstageViewActive || delta == 0) {
        return FALSE;
    }
    // However fast the turn, it moves one tab: 3 notches become 1. A turn too small for a notch
    // gives 0 and still counts as handled.
    const int step = std::clamp(m_wheel.TurnNotches(delta), -1, 1);
    if (step == 0) {
        return TRUE;
    }
    int index = GetCategoryIndex(pActiveCategory) + step;
    // Skips hidden categories in the direction of the turn: from 0, with 1 hidden, a step of 1
    // leads to 2. Past either end GetCategory gives null, which stops the loop.
    while (GetCategory(index) && !IsCategoryShown(GetCategory(index))) {
        index += step;
    }
    SetActiveCategory(GetCategory(index));
    return TRUE;
}

void CZavuRibbonBar::OnMouseLeave() {
    // A leave also arrives when the mouse enters a child window, such as that of an edit. So the
    // window under the cursor decides whether the mouse is really gone.
    const CPoint cursor = CursorPosition();
    const CWnd* const window = WindowFromPoint(cursor);
    if (window && IsChild(window)) {
        // The element of an edit stays highlighted. Its window tells when the mouse leaves.
        bMouseTracked = FALSE;
    } else {
        OnMouseMove(0, RibbonPointer::kNowhere);
    }
}

// The bar gives up keyboard, tip and mouse in turn. Clearing bMouseTracked makes the next move ask
// for a leave message again. The category comes before the pointer object and may end the bar,
// hence the test.
void CZavuRibbonBar::OnCancelMode() {
    CZavuControlBar::OnCancelMode();
    DeactivateKeyboardFocus(FALSE);
    bMouseTracked = FALSE;
    PopTooltip();
    const CZavuWeakPtr alive(this);
    if (pActiveCategory) {
        pActiveCategory->OnCancelMode();
    }
    if (alive) {
        pointer.CallOff();
    }
}

void CZavuRibbonBar::OnTimer(UINT_PTR id) {
    switch (id) {
        case kAutoRepeatTimer:
            pointer.OnTimer();
            break;
        case kAltTimer:
            // The Alt timer is to fire once, so it is stopped before its work is done. The one for
            // repeating is left running for the pointer object.
            KillTimer(kAltTimer);
            OnAltHeld();
            break;
        default:
            CZavuControlBar::OnTimer(id);
            break;
    }
}

void CZavuRibbonBar::ShowSysMenu(CPoint screen) {
    // Weak, since the menu runs its own message loop, in which the frame may be destroyed. It is
    // tested again before the command is posted.
    const CZavuWeakPtr<CFrameWnd> frame = GetParentFrame();
    CMenu* const menu = frame ? frame->GetSystemMenu(FALSE) : nullptr;
    if (!menu || !menu->m_hMenu) {
        return;
    }
    // A maximized frame can only be restored, a normal one only sized, moved or maximized.
    const bool isZoomed = frame->IsZoomed();
    const UINT whenZoomed = isZoomed ? MF_ENABLED : MF_GRAYED;
    const UINT whenNormal = isZoomed ? MF_GRAYED : MF_ENABLED;
    ::SetMenuDefaultItem(*menu, SC_CLOSE, FALSE);
    menu->EnableMenuItem(SC_RESTORE, MF_BYCOMMAND | whenZoomed);
    for (const UINT command : {SC_SIZE, SC_MOVE, SC_MAXIMIZE}) {
        menu->EnableMenuItem(command, MF_BYCOMMAND | whenNormal);
    }
    const DWORD style = frame->GetStyle();
    // GetSystemMenu has given the window's own copy, so what is deleted stays away for later calls
    // as well.
    if (!(style & WS_MAXIMIZEBOX)) {
        menu->DeleteMenu(SC_RESTORE, MF_BYCOMMAND);
        menu->DeleteMenu(SC_MAXIMIZE, MF_BYCOMMAND);
    }
    if (!(style & WS_MINIMIZEBOX)) {
        menu->DeleteMenu(SC_MINIMIZE, MF_BYCOMMAND);
    }
    // With TPM_RETURNCMD the choice comes back as a value instead of a message to the owner, and 0
    // means that nothing was chosen.
    CWnd* const owner = GetOwner() ? GetOwner() : GetParent();
    // The choice goes to the frame, not as a command but as one of the system.
    if (const auto command = static_cast<UINT>(
            ::TrackPopupMenu(*menu, TPM_CENTERALIGN | TPM_RETURNCMD, screen.x, screen.y, 0, owner->m_hWnd, nullptr));
        command != 0 && frame) {
        frame->PostMessage(WM_SYSCOMMAND, command, MAKELPARAM(screen.x, screen.y));
    }
}

// ---- tooltips and help ----

void CZavuRibbonBar::CreateToolTip() {
    CreateElementToolTip(pToolTip, this, kToolTipType);
}

LRESULT CZavuRibbonBar::OnUpdateToolTips(WPARAM types, LPARAM) {
    // The parameter is a set of bits, one for each kind of tip. The tip is made anew only if the
    // bar's kind is among them.
    if (types & kToolTipType) {
        CreateToolTip();
    }
    return 0;
}

void CZavuRibbonBar::TellToolTip(MSG message) {
    if (pToolTip && pToolTip->GetSafeHwnd()) {
        pToolTip->RelayEvent(&message);
    }
}

void CZavuRibbonBar::PopTooltip() {
    if (pToolTip && pToolTip->GetSafeHwnd()) {
        pToolTip->Pop();
    }
}

// FALSE means that the request came from another tip. TRUE without a text means that it is
// answered and nothing is to be shown.
BOOL CZavuRibbonBar::OnNeedTipText(UINT, NMHDR* header, LRESULT*) {
    if (!pToolTip || header->hwndFrom != pToolTip->GetSafeHwnd()) {
        return FALSE;
    }
    if (!bShowToolTips || CZavuPopupMenu::GetActiveMenu()) {
        return TRUE;
    }
    const CPoint point = CursorIn(*this);
    CZavuBaseRibbonElement* const element = HitTest(point, TRUE);
    // Done before the text is looked at, so an element without a tip text can still name its help
    // command. A null element clears the former one.
    SetHelpCommand(element);
    if (!element) {
        return TRUE;
    }
    CString text;
    if (!GetElementToolTipText(element, text)) {
        text = element->GetToolTipText();
    }
    if (text.IsEmpty()) {
        return TRUE;
    }
    // Below the ribbon, so that it covers no command.
    CPoint place = RibbonPointer::kNowhere;
    // Only tips of the panels are moved. For the rest the place stays kNowhere, and SetupToolTip
    // then sets no location.
    if (pActiveCategory && pActiveCategory->rect.PtInRect(point)) {
        place = CPoint(element->rect.left, pActiveCategory->rect.bottom);
        ClientToScreen(&place);
    }
    SetupToolTip(pToolTip, element, place);
    // The tip gets a bare pointer to the text, so the text must outlive this call. A local string
    // would be gone when the tip reads it.
    m_strToolTip = text;
    reinterpret_cast<NMTTDISPINFO*>(header)->lpszText = const_cast<LPTSTR>(m_strToolTip.GetString());
    return TRUE;
}

void CZavuRibbonBar::SetupToolTip(CToolTipCtrl* toolTip, CZavuBaseRibbonElement* element, CPoint screen) {
    auto* const tip = dynamic_cast<CZavuToolTipCtrl*>(toolTip);
    // A plain tooltip control has none of these settings and is left as it is.
    if (!tip) {
        return;
    }
    if (bToolTipDescriptions) {
        tip->SetDescription(element->GetDescription());
    }
    // A null prompt tells the tip that there is no help to point to.
    tip->SetHotRibbonButton(element->GetParentWnd(), element->nID,
                            HasHelp(element) ? strHelpPrompt.GetString() : nullptr);
    tip->m_nFixedWidthRegular = GlobalData().Scale(nToolTipWidthRegular);
    tip->m_nFixedWidthLargeImage = GlobalData().Scale(nToolTipWidthLarge);
    if (screen != RibbonPointer::kNowhere) {
        tip->SetLocation(screen);
    }
}

// The tip may ask at its own time, so the element is looked up anew from the cursor. With nothing
// there the size is 0 by 0.
CSize CZavuRibbonBar::GetTipImageSize() {
    const CZavuBaseRibbonElement* const element = HitTest(CursorIn(*this), TRUE);
    return element ? element->GetTipImageSize() : CSize(0, 0);
}

BOOL CZavuRibbonBar::DrawTipImage(CDC* dc, const CRect& place) {
    CZavuBaseRibbonElement* const element = HitTest(CursorIn(*this), TRUE);
    return element && element->DrawTipImage(dc, place);
}

// An empty list means that every ribbon button has help. Once it holds ids, only those have it.
// Elements that aren't buttons have none in either case.
bool CZavuRibbonBar::HasHelp(const CZavuBaseRibbonElement* element) const {
    return bHelpOnToolTips && dynamic_cast<const CZavuRibbonButton*>(element) &&
           (mapHelpCommands.empty() || std::ranges::find(mapHelpCommands, element->nID) != mapHelpCommands.end());
}

void CZavuRibbonBar::SetHelpCommand(const CZavuBaseRibbonElement* element) {
    nHelpCommand = element && HasHelp(element) ? element->nID : 0;
}

// Gives the command once: a second call answers 0 until another tip sets it. The tip goes away
// only if there was a command to hand out.
UINT CZavuRibbonBar::TakeHelpCommand() {
    const UINT command = std::exchange(nHelpCommand, 0);
    if (command != 0) {
        PopTooltip();
    }
    return command;
}
