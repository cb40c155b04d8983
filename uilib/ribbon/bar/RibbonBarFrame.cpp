// What the bar does for its frame: minimizing, the print preview, the buttons of a maximized document, images of menus.

#include "platform/app/core/Ids.h"
#include "platform/app/frames/FrameWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/Redraw.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/res/resource.h"
#include "uilib/ribbon/menu/RibbonCaptionButton.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/PopupCorner.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"
#include "uilib/toolbars/commands/Labels.h"

// ---- minimizing ----

void CZavuRibbonBar::ToggleMinimize() {
    // Refuses while the frame is too small, the backstage view is open or no category is active.
    // SetMinimized counts on this and compares the state again afterwards.
    if (!(dwHideFlags & kFrameTooSmall) && !bBackstageViewActive && pActiveCategory) {
        const CZavuWeakPtr alive(this);
        CZavuRibbonCategory& category = *pActiveCategory;
        category.tab.ClosePopupMenu();
        pointer.LeavePanel();
        // The argument is the state before the change: a minimized bar asks for its panels to be
        // shown, an open one for them to be hidden. The weak pointer covers the case that the bar
        // is gone after these calls.
        category.ShowPanels(IsMinimized());
        if (alive) {
            RedrawWindow(nullptr, nullptr, kRedrawNow);
        }
    }
}

void CZavuRibbonBar::SetMinimized(BOOL minimized) {
    // Comparing with FALSE makes any nonzero BOOL count as true, so 2 and TRUE mean the same here.
    if (IsMinimized() == (minimized != FALSE)) {
        return;
    }
    ToggleMinimize();
    if (IsMinimized() != (minimized != FALSE)) {
        // There is nothing to minimize now; it holds for what shows later.
        dwHideFlags ^= kMinimized;
        // Reached only when the toggle above was refused, so the flag is flipped once and a toggle
        // that worked isn't undone.
        RequestLayout();
    }
}

// TRUE says that there is a category, not that the state has changed, since ToggleMinimize may
// still refuse.
BOOL CZavuRibbonBar::ToggleMinimized() {
    if (!pActiveCategory) {
        return FALSE;
    }
    ToggleMinimize();
    return TRUE;
}

/// The panels of a minimized bar.
void CZavuRibbonBar::ShowCategoryPopup(CZavuRibbonCategory& category) {
    if (category.GetPanelCount() == 0 || (dwHideFlags & kFrameTooSmall)) {
        return;
    }
    CRect client;
    GetClientRect(&client);
    // Cut off at the lower edge of the tab, so that the popup opens right under the tabs but keeps
    // the full width of the bar.
    client.bottom = category.tab.rect.bottom;
    const CPoint corner = PopupCornerBelow(*this, client);
    auto* const menu = new CZavuRibbonPanelMenu(&category, CSize(client.Width(), nFullCategoryHeight));
    // The tab becomes the parent before Create, so the menu knows where it belongs by the time its
    // window exists.
    menu->SetParentRibbonElement(&category.tab);
    menu->Create(this, corner.x, corner.y, nullptr);
}

void CZavuRibbonBar::OnFrameSize(int width, int height) {
    constexpr int kLeastWidth = 300;
    constexpr int kLeastHeight = 250;
    // Either measure is enough. Without scaling, 299 by 600 and 800 by 249 are too small, while
    // 300 by 250 is not.
    const bool isTooSmall = height < GlobalData().Scale(kLeastHeight) || width < GlobalData().Scale(kLeastWidth);
    if (isTooSmall == ((dwHideFlags & kFrameTooSmall) != 0)) {
        return;
    }
    // The state is known to differ here, so the flip both sets and clears the flag correctly.
    dwHideFlags ^= kFrameTooSmall;
    if (isTooSmall && pMainButton) {
        // The layout comes only later, by the posted message. Until then an old rectangle would
        // keep the button among the accessible children.
        pMainButton->rect.SetRectEmpty();
    }
    if (GetSafeHwnd()) {
        PostMessage(ROVA_POSTRECALCLAYOUT);
    }
}

void CZavuRibbonBar::SetFrameActive(BOOL active) {
    bFrameActive = active;
    // RDW_FRAME takes in the area outside the client rectangle, which a plain redraw leaves as it
    // was.
    constexpr UINT kRedrawFrame = kRedrawNow | RDW_FRAME;
    if (GetSafeHwnd()) {
        RedrawWindow(nullptr, nullptr, kRedrawFrame);
        if (CFrameWnd* const frame = GetParentFrame()) {
            frame->RedrawWindow(nullptr, nullptr, kRedrawFrame);
        }
    }
}

// All elements hear of the new look before the stored sizes are dropped and the frame is laid out,
// so the layout measures with the new look. The main and the backstage category are kept outside
// arCategories and may be absent, hence the second loop.
void CZavuRibbonBar::OnFrameLookChanged() {
    const auto tell = [](CZavuBaseRibbonElement& element) { element.OnChangeVisualManager(); };
    for (const auto& category : arCategories) {
        TellOfLook(*category);
    }
    for (CZavuRibbonCategory* const category : {pMainCategory.get(), pBackstageCategory.get()}) {
        if (category) {
            TellOfLook(*category);
        }
    }
    tell(quickAccessToolbar);
    tell(tabElements);
    if (pMainButton) {
        tell(*pMainButton);
    }
    CleanUpSizes();
    LayOutFrame();
}

void CZavuRibbonBar::TellOfLook(CZavuRibbonCategory& category) {
    for (auto* const panel : PointersTo(category.arPanels)) {
        for (auto* const element : PointersTo(panel->arElements)) {
            element->OnChangeVisualManager();
        }
        // These two buttons are members of the panel and don't stand in arElements, so the loop
        // above misses them.
        panel->collapsedButton.OnChangeVisualManager();
        panel->launchButton.OnChangeVisualManager();
    }
}

BOOL CZavuRibbonBar::TranslateMnemonic(UINT character) {
    // Alt with a letter is the key tip of the bar's own row.
    if (!bKeyTipsEnabled || bBackstageViewActive || (dwHideFlags & kFrameTooSmall)) {
        return FALSE;
    }
    // Remembers who brought the tips up. Only tips raised for this very key are taken down again
    // when no element answers it. Tips that were already there stay for another try.
    const bool wasOn = nKeyTipsLevel >= 0;
    if (!wasOn) {
        ShowKeyTips(nullptr);
    }
    if (OnKeyTipChar(character)) {
        return TRUE;
    }
    // The key may be meant for a control of the frame, which has kept the keyboard.
    if (!wasOn) {
        DeactivateKeyboardFocus(FALSE);
    }
    return FALSE;
}

void CZavuRibbonBar::ResetKeyboardState() {
    // From here TakeHelpCommand answers 0 until another tip names a command.
    nHelpCommand = 0;
    // As a key does it: the tip stays away until the mouse comes back.
    TellToolTip({m_hWnd, WM_KEYDOWN, 0, 0, 0, {}});
}

CZavuFrameRibbon::Element CZavuRibbonBar::GetElementKindAt(CPoint screen) {
    ScreenToClient(&screen);
    const CZavuBaseRibbonElement* const element = HitTest(screen);
    // A disabled element answers like bare ground, so the caller can't tell the two apart.
    if (!element || element->IsDisabled()) {
        return Element::None;
    }
    if (element->IsCaptionButton()) {
        return Element::CaptionButton;
    }
    return element == pMainButton.get() ? Element::BackstageButton : Element::Other;
}

// ---- images of menus ----

BOOL CZavuRibbonBar::DrawMenuImage(CDC* dc, const CZavuToolbarMenuButton* item, const CRect& place) {
    // The commands that edit boxes have in their own menus.
    constexpr std::pair<int, UINT> kEditCommands[] = {
        {-10002, ID_EDIT_CUT}, {-10003, ID_EDIT_COPY}, {-10004, ID_EDIT_PASTE}, {-10005, ID_EDIT_SELECT_ALL}};
    // Unsigned on purpose of the comparison below: -10002 turns into 4294957294 on both sides, and
    // the item then gets the image of ID_EDIT_CUT. An id that isn't in the table passes through
    // unchanged.
    UINT id = item->nCommandId;
    for (const auto& [own, command] : kEditCommands) {
        id = id == static_cast<UINT>(own) ? command : id;
    }
    CZavuBaseRibbonElement* const element = id == 0 ? nullptr : FindByID(id, FALSE, TRUE, TRUE);
    if (!element) {
        return FALSE;
    }
    // Scaling stays off until the method returns, so that the size measured here and the image
    // drawn below agree. The early return for an image that is missing or too large restores it as
    // well.
    const CZavuScopedValue unscaled(GlobalData().bScaleByDPI, FALSE);
    const CSize size = element->GetImageSize(CZavuBaseRibbonElement::SmallImage);
    if (size == CSize(0, 0) || size.cx > place.Width() || size.cy > place.Height()) {
        return FALSE;
    }
    // The element belongs to the ribbon and is only borrowed. It takes on the state of the menu
    // item for the drawing and gets its own back at the end of the scope.
    const CZavuScopedValue disabled(element->bDisabled, (item->nStyle & TBBS_DISABLED) != 0);
    const CZavuScopedValue checked(element->bChecked, (item->nStyle & TBBS_CHECKED) != 0);
    // Centered in the place: an image 16 wide in a place from 0 to 22 starts at 11 - 8 = 3 and
    // ends at 19.
    return element->OnDrawMenuImage(dc, CRect(place.CenterPoint() - CSize(size.cx / 2, size.cy / 2), size));
}

// ---- documents ----

void CZavuRibbonBar::SetMaximizeMode(BOOL maximized, CWnd* child) {
    // Another document may have become the maximized one.
    if (maximized == bMaximizeMode && (!maximized || pMaximizedChild == child)) {
        return;
    }
    auto& buttons = tabElements.arButtons;
    // The caption buttons must be the last ones in tabElements, since only their number is known.
    // With 5 buttons and a count of 3, the first 2 stay. The count is set to 0 at once, because
    // the new buttons are counted from there.
    buttons.erase(buttons.end() - std::exchange(nCaptionButtons, 0), buttons.end());
    pMaximizedChild = maximized ? child : nullptr;
    const HMENU menu = maximized && child ? ::GetSystemMenu(child->GetSafeHwnd(), FALSE) : nullptr;
    const DWORD style = child && child->GetSafeHwnd() ? child->GetStyle() : 0;
    const auto* const frame = dynamic_cast<const CFrameWnd*>(child);
    // A child without a usable system menu gets no buttons, but the mode is still set and the
    // layout still runs below. The same holds for a null child.
    if (menu && ::IsMenu(menu) && ((style & WS_SYSMENU) || (frame && frame->m_pNotifyHook))) {
        const auto add = [&](UINT command) {
            auto button = std::make_unique<CZavuRibbonCaptionButton>(command, child->m_hWnd);
            nCaptionButtons++;
            return tabElements.AddButton(std::move(button));
        };
        if (style & WS_MINIMIZEBOX) {
            add(SC_MINIMIZE);
        }
        // The child is maximized already, so its maximize box shows up as the button that restores
        // it.
        if (style & WS_MAXIMIZEBOX) {
            add(SC_RESTORE);
        }
        // No such item answers all bits.
        add(SC_CLOSE)->bDisabled = (::GetMenuState(menu, SC_CLOSE, MF_BYCOMMAND) & (MF_GRAYED | MF_DISABLED)) != 0;
    }
    // Set before the layout, which thus finds the new mode together with the new buttons.
    bMaximizeMode = maximized;
    if (GetSafeHwnd()) {
        RecalcLayout();
        RedrawWindow(nullptr, nullptr, kRedrawNow);
    }
}

void CZavuRibbonBar::UpdateCaptionButtonsWindow(CWnd* child) {
    // Another child may have other boxes in its style, so the buttons are built anew and not just
    // pointed at it. A null child keeps the buttons and only clears their target in the loop
    // below.
    if (bMaximizeMode && child && pMaximizedChild != child) {
        SetMaximizeMode(TRUE, child);
    }
    for (const auto& element : tabElements.arButtons) {
        if (auto* const button = dynamic_cast<CZavuRibbonCaptionButton*>(element.get())) {
            button->hwndTarget = child ? child->GetSafeHwnd() : nullptr;
        }
    }
}

// ---- the print preview ----

void CZavuRibbonBar::AddUsualPreviewCategory() {
    // Held to the end of the method, since strings are loaded in the loops as well as for the
    // category.
    const CZavuLocalResource ownResources;
    CZavuRibbonCategory& category = *AddPrintPreviewCategory(LibraryString(IDS_ZAVU_PREVIEW), IDB_ZAVU_RIBBON_PREVIEW);
    struct Command {
        UINT id;
        int image;
        LPCTSTR keys;
    };
    // The order of the panels is part of the contract: SetPrintPreviewMode takes them by index as
    // print, zoom and pages. Each command carries its image index and its key tip.
    const struct {
        UINT panel;
        std::vector<Command> commands;
    } panels[] = {
        {IDS_ZAVU_PREVIEW_PRINT, {{AFX_ID_PREVIEW_PRINT, 0, u"P"}}},
        {IDS_ZAVU_PREVIEW_ZOOM,
         {{AFX_ID_PREVIEW_NUMPAGE, 5, u"2"}, {AFX_ID_PREVIEW_ZOOMIN, 6, u"I"}, {AFX_ID_PREVIEW_ZOOMOUT, 7, u"O"}}},
        {IDS_ZAVU_PREVIEW_PAGES,
         {{AFX_ID_PREVIEW_NEXT, 1, u"N"}, {AFX_ID_PREVIEW_PREV, 2, u"V"}, {AFX_ID_PREVIEW_CLOSE, 3, u"C"}}}};
    for (const auto& [name, commands] : panels) {
        CZavuRibbonPanel& panel = *category.AddPanel(LibraryString(name));
        for (const auto& [command, image, keys] : commands) {
            const CString label =
                command == AFX_ID_PREVIEW_NUMPAGE ? LibraryString(IDS_ZAVU_PREVIEW_PAGE_COUNT) : CommandTip(command);
            panel.AddNew<CZavuRibbonButton>(command, label, image)->SetKeys(keys);
        }
    }
}

void CZavuRibbonBar::SetPrintPreviewMode(BOOL preview) {
    constexpr int kPanels = 3;
    // Built on first use and only if no preview category has been set, so one added earlier is
    // kept.
    if (preview && bPrintPreviewEnabled && !pPrintPreviewCategory) {
        AddUsualPreviewCategory();
    }
    CZavuRibbonCategory* const category = pPrintPreviewCategory;
    // The three panels are fetched by index below, so fewer won't do. Asking for the mode that is
    // already on must stop here too: a second entry would store the preview itself as the category
    // to go back to.
    if (!bPrintPreviewEnabled || preview == bPrintPreviewMode || !category || category->GetPanelCount() < kPanels) {
        return;
    }
    bPrintPreviewMode = preview;
    if (preview) {
        SetPrintPreviewPanels(category->GetPanel(0), category->GetPanel(1), category->GetPanel(2));
        // Must come before Activate, which replaces the active category.
        pPrevActiveCategory = pActiveCategory;
        // The old value is kept because the frame needs a layout of its own only if the bar had no
        // active category until now.
        const bool hadNone = std::exchange(bNoActiveCategory, FALSE);
        Activate(category);
        if (hadNone) {
            LayOutFrame();
        }
    } else {
        if (IsCategoryShown(pPrevActiveCategory)) {
            Activate(pPrevActiveCategory);
        } else {
            // It may have been hidden meanwhile.
            ActivateFirstShown();
        }
        // Taken from the result: if no category could be activated, the bar is again one without a
        // category.
        bNoActiveCategory = !pActiveCategory;
    }
    if (GetSafeHwnd()) {
        RecalcLayout();
        RedrawWindow(nullptr, nullptr, kRedrawNow);
    }
}

// Image and key change together, and the image alone decides: a call with the image already shown
// leaves the key as it is. The button starts out with image 5 and key 2.
void CZavuRibbonBar::SetPreviewPagesButton(int image, LPCTSTR keys) {
    auto* const button = dynamic_cast<CZavuRibbonButton*>(FindByID(AFX_ID_PREVIEW_NUMPAGE, FALSE, TRUE));
    if (button && button->nSmallImageIndex != image) {
        button->nSmallImageIndex = image;
        button->SetKeys(keys);
        button->Redraw();
    }
}

// ---- the backstage view ----

void CZavuRibbonBar::SetBackstageViewActive(BOOL active) {
    bBackstageViewActive = active;
    // Reset in both directions, so neither opening nor closing leaves a half-finished closing
    // behind.
    bBackstageClosing = FALSE;
}

// In client coordinates of the frame. Sides and bottom are those of the frame, the top is that of
// the bar plus the offset. With the bar at 0, an offset of 55 and a client area of 800 by 600, it
// runs from (0, 55) to (800, 600).
CRect CZavuRibbonBar::GetBackstageViewRect() const {
    CWnd* const frame = GetParentFrame();
    if (!frame) {
        return {};
    }
    CRect place;
    frame->GetClientRect(&place);
    CRect own;
    GetWindowRect(&own);
    frame->ScreenToClient(&own);
    place.top = own.top + nBackstageViewOffset;
    return place;
}

void CZavuRibbonBar::SetBackstageHorzScroll(int position) {
    // The position is stored even without a window. Only a real change with a window repaints, and
    // then just the part that scrolls.
    if (std::exchange(nBackstageHorzScroll, position) != position && GetSafeHwnd()) {
        RedrawWindow(&rectBackstageRedraw, nullptr, kRedrawNow);
    }
}
