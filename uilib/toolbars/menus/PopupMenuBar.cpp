// The items of a popup menu: where they come from, where they lie, and what the user may make of them.

#include "uilib/toolbars/menus/PopupMenuBar.h"

#include <algorithm>
#include <optional>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/base/objects/Archive.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/foundation/Answers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/PopupOwner.h"
#include "uilib/toolbars/Selected.h"
#include "uilib/toolbars/buttons/ShowAllButton.h"
#include "uilib/toolbars/commands/CommandManager.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/MenuIdPool.h"
#include "uilib/toolbars/menus/MenuItem.h"
#include "uilib/toolbars/menus/PopupMenu.h"
#include "uilib/toolbars/res/resource.h"

// Turns a system menu into toolbar buttons and back, lays them out as the items of a popup, and
// answers customizing, tooltips and screen readers. ImportFromMenu lets the program update the
// menu before it reads the entries. CalcSize then measures the items and fills columnEdges, from
// which AdjustLocations gives each item its rectangle, so new items need both, in that order.
// Painting, drop positions and tooltips work from those rectangles. In palette mode the base
// toolbar does the sizing and placing instead.
IMPLEMENT_SERIAL(CZavuPopupMenuBar, CZavuToolBar, 1)

BEGIN_MESSAGE_MAP(CZavuPopupMenuBar, CZavuToolBar)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_NCCALCSIZE()
ON_WM_NCPAINT()
ON_WM_TIMER()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_LBUTTONDBLCLK()
ON_MESSAGE(WM_IDLEUPDATECMDUI, OnIdleUpdateCmdUI)
ON_COMMAND(ID_ZAVU_BUTTON_IMAGE_AND_TEXT, OnToolbarImageAndText)
ON_COMMAND(ID_ZAVU_BUTTON_TEXT, OnToolbarText)
END_MESSAGE_MAP()

namespace {

// Before scaling; MeasureItem passes it through GlobalData().Scale.
constexpr int kSeparatorHeight = 8;

// CalcSize and AdjustLocations both ask this, so that they break columns by the same rule. While
// customizing, breaks are ignored and all items lie in one column.
bool StartsColumn(const CZavuToolbarButton& item) {
    return (item.nStyle & TBBS_BREAK) && !CZavuToolBar::bCustomizeMode;
}

}  // namespace

// The window goes while the object is still a CZavuPopupMenuBar. In a base destructor, virtual
// calls would no longer reach the overrides of this class.
CZavuPopupMenuBar::~CZavuPopupMenuBar() {
    DestroyOwnWindow();
}

// Only a window with a permanent C++ object is found. Without a window, or with a parent of
// another class, the answer is null, so callers have to test it.
CZavuPopupMenu* CZavuPopupMenuBar::GetPopup() const {
    return dynamic_cast<CZavuPopupMenu*>(FromHandlePermanent(::GetParent(m_hWnd)));
}

// ---- from a menu, and back ----

BOOL CZavuPopupMenuBar::ImportFromMenu(HMENU menu, BOOL showAll) {
    // The old items go before the handle is checked, so after FALSE the bar is empty rather than
    // unchanged.
    RemoveAllButtons();
    bAllShown = TRUE;
    hiddenMnemonics.clear();
    if (!::IsMenu(menu)) {
        return FALSE;
    }
    // Has to come before the count is taken, as the handler may add or remove entries.
    LetProgramAdjust(menu);
    const bool hidesRare = HidesRareCommands(showAll);
    // The count is -1 when the call fails. The max() below keeps that from turning into a huge
    // size, and the loop then does not run.
    const int count = ::GetMenuItemCount(menu);
    buttons.reserve(static_cast<std::size_t>(std::max(count, 0)));
    for (int position = 0; position < count; ++position) {
        ImportItem(menu, position, hidesRare);
    }
    // When the entries after a separator were left out, it would end the menu. ImportItem puts no
    // two separators in a row, so removing one is enough.
    if (GetButtonStyle(GetCount() - 1) & TBBS_SEPARATOR) {
        RemoveButton(GetCount() - 1);
    }
    if (bPaletteMode) {
        // The clamp keeps the divisor below above zero, even for an empty menu.
        const int rows = std::clamp(nPaletteRows, 1, std::max(count, 1));
        // The entries divided by the rows, rounded to the nearest whole number: 10 entries in 4
        // rows give (20 + 4) / 8 = 3 columns, with a wrap after the third, sixth and ninth item.
        const int columns = std::max(1, (2 * count + rows) / (2 * rows));
        for (int index = 0; index < GetCount(); ++index) {
            GetButton(index)->bWrap = (index + 1) % columns == 0;
        }
    }
    // A disabled default item counts too. Without one the call returns -1, and the code that uses
    // this value asks IsRealCommand first.
    nDefaultCommand = ::GetMenuDefaultItem(menu, FALSE, GMDI_USEDISABLED);
    return TRUE;
}

// Sends the message that Windows sends before it shows a menu, so that the program can enable,
// check or change entries. The popup's own message window is preferred, then the top-level frame,
// then the main window; with none of them the menu is read as it is.
void CZavuPopupMenuBar::LetProgramAdjust(HMENU menu) const {
    const CZavuPopupMenu* const popup = GetPopup();
    CWnd* target = popup ? popup->pMessageWnd.Get() : nullptr;
    target = target ? target : TopLevelFrameOf(this);
    target = target ? target : AfxGetMainWnd();
    if (!target) {
        return;
    }
    // The commands of a tracked menu go back to who showed it, and need no handlers.
    std::optional<CZavuScopedValue<BOOL>> handlersOptional;
    // While m_bAutoMenuEnable is set, an MFC frame greys entries that have no handler. The
    // optional holds the changed value until this function returns, and so throughout the
    // SendMessage below.
    if (auto* const frame = bModalTracking ? dynamic_cast<CFrameWnd*>(target) : nullptr) {
        handlersOptional.emplace(frame->m_bAutoMenuEnable, FALSE);
    }
    // The message is sent, not posted: the changes must be in the menu before ImportFromMenu goes
    // on to read it.
    target->SendMessage(WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(menu), MAKELPARAM(nFirstVisibleRow, 0));
}

// Any single reason is enough to show everything. ImportFromMenu asks once and applies the answer
// to all entries, so a menu is never filtered halfway.
bool CZavuPopupMenuBar::HidesRareCommands(BOOL showAll) const {
    const bool isSubMenuInHelp = HasMouseHook() && GetPopup() && GetPopup()->GetParentPopupMenu();
    return !showAll && !bModalTracking && !bPaletteMode && !isSubMenuInHelp && CZavuMenuBar::IsHidingRareCommands();
}

void CZavuPopupMenuBar::ImportItem(HMENU menu, int position, bool hidesRare) {
    const CZavuMenuItem source(menu, position);
    if (source.command == 0) {
        // Leaving out rare items can bring two separators together, and the second is dropped
        // here. A palette takes none at all.
        if (!bPaletteMode && !(GetButtonStyle(GetCount() - 1) & TBBS_SEPARATOR)) {
            InsertSeparator();
        }
        return;
    }
    if (hidesRare && IsCommandRarelyUsed(source.command)) {
        // A forbidden command is left out without a trace: it neither clears bAllShown nor leaves
        // a mnemonic.
        if (!forbiddenCommands.contains(source.command)) {
            bAllShown = FALSE;
            if (const WCHAR mnemonic = MnemonicOf(source.text); mnemonic && !(source.style & TBBS_DISABLED)) {
                // emplace keeps the first entry, so when two hidden items share a mnemonic, the
                // earlier one in the menu has it. A disabled item leaves no mnemonic, though it
                // still clears bAllShown.
                hiddenMnemonics.emplace(mnemonic, source.command);
            }
        }
        return;
    }
    std::unique_ptr<CZavuToolbarButton> item;
    if (bPaletteMode) {
        item = std::make_unique<CZavuToolbarButton>(source.command, -1, source.text);
    } else {
        auto menuItem = std::make_unique<CZavuToolbarMenuButton>(source.command, source.subMenu, -1, source.text);
        menuItem->SetTearOff(source.tearOffId);
        menuItem->bRadio = source.isRadio;
        if (const int userImage = GetCommandManager()->GetMenuUserImage(source.command); userImage >= 0) {
            menuItem->bUserImage = TRUE;
            menuItem->iUserImage = userImage;
        }
        item = std::move(menuItem);
    }
    item->dwItemData = source.data;
    // The drag mark is kept in pDragButton below, not in the style. A user tool also loses
    // TBBS_DISABLED, so it stays enabled whatever the menu says.
    item->nStyle = source.style & ~(TBBS_DRAGGED | (IsUserToolCommand(source.command) ? TBBS_DISABLED : 0));
    // The item has been moved away by now, so the button is fetched back by its new index, and the
    // lines below are skipped if there is none.
    if (CZavuToolbarButton* const inserted = GetButton(InsertButton(std::move(item)))) {
        inserted->bShowImage = inserted->GetImage() >= 0;
        pDragButton = source.style & TBBS_DRAGGED ? inserted : pDragButton;
    }
}

HMENU CZavuPopupMenuBar::ExportToMenu() const {
    const HMENU menu = ::CreatePopupMenu();
    for (const auto& button : buttons) {
        const auto* const item = dynamic_cast<CZavuToolbarMenuButton*>(button.get());
        if (button->IsSeparator()) {
            ::AppendMenu(menu, MF_SEPARATOR, 0, nullptr);
        }
        if (!item || dynamic_cast<const CZavuShowAllButton*>(item)) {
            continue;
        }
        const UINT flags = item->GetMenuFlags() | (item == pDragButton ? MF_HILITE : 0);
        // Once appended, the sub-menu belongs to the new menu and is destroyed with it, so the
        // caller frees only the outer one. The tear-off id travels within the text.
        if (const HMENU subMenu = item->CreateMenu()) {
            ::AppendMenu(menu, flags | MF_POPUP, reinterpret_cast<UINT_PTR>(subMenu),
                         WithTearOffId(item->nTearOffId, item->strText));
        } else {
            ::AppendMenu(menu, flags | MF_STRING, item->nCommandId, item->strText);
            // AppendMenu has no parameter for item data, so it is set on the entry just added,
            // before another one follows.
            CZavuMenuItem::SetDataOfLast(menu, item->dwItemData);
        }
    }
    if (IsRealCommand(nDefaultCommand)) {
        ::SetMenuDefaultItem(menu, nDefaultCommand, FALSE);
    }
    return menu;
}

// ---- sizes and places ----

CSize CZavuPopupMenuBar::GetMenuImageSize() const {
    // A related toolbar decides alone: a locked one gives its locked image size, any other gives 0
    // by 0. The base class is asked only when there is none.
    if (const CZavuToolBar* const related = pRelatedToolBar) {
        return related->bLocked ? related->sizeLockedImage : CSize(0, 0);
    }
    return CZavuToolBar::GetMenuImageSize();
}

int CZavuPopupMenuBar::GetGutterWidth() const {
    if (bPaletteItems) {
        return 0;
    }
    // Names the base class on purpose, so that a related toolbar does not change the gutter. An
    // image 16 wide with a margin of 3 gives 16 + 2 + 6 = 24, or 48 with two columns.
    const int column = CZavuToolBar::GetMenuImageSize().cx + 2 + 2 * Look()->GetMenuImageMargin();
    return GetPopup() && GetPopup()->gutterMode == CZavuPopupMenu::gutterTwoColumns ? 2 * column : column;
}

CSize CZavuPopupMenuBar::GetItemImageSize() const {
    const CSize image = CZavuToolBar::GetMenuImageSize();
    // The height never falls below that of the text: a 16 by 16 image beside text 20 high gives 18
    // by 20.
    return {image.cx + 2, std::max(image.cy + 2, GlobalData().nTextHeightHorz)};
}

// Expects the regular font to be selected into the DC already, as both callers do.
CSize CZavuPopupMenuBar::MeasureItem(CDC& dc, CZavuToolbarButton& item, CSize imageSize) const {
    constexpr int kShortcutGap = 10;
    if (item.IsSeparator()) {
        // With no width of its own, a separator never widens its column; a hidden one takes no
        // height either.
        return {0, item.bVisible ? GlobalData().Scale(kSeparatorHeight) : 0};
    }
    const bool isDefault = IsRealCommand(item.nCommandId) && item.nCommandId == nDefaultCommand;
    // The default command is drawn bold and therefore wider, so it is measured in that font. The
    // selection lasts until the function returns.
    const CZavuSelected font(&dc, isDefault ? GlobalData().fontBold.m_hObject : nullptr);
    CSize size = item.OnCalculateSize(&dc, imageSize, TRUE);
    // Find gives -1 without a tab, so only a text with something before the tab, such as
    // "Open\tCtrl+O", gets the gap in front of its shortcut.
    if (item.bShowText && item.strText.Find(u'\t') > 0) {
        size.cx += GlobalData().Scale(kShortcutGap);
    }
    return size;
}

// Adds up the heights within a column and the widths across columns. Two columns, 100 wide and 60
// high, then 80 wide and 40 high, give edges at 101 and 183 and a total of 183 by 62.
CSize CZavuPopupMenuBar::CalcSize(BOOL) {
    if (bPaletteMode) {
        return CZavuToolBar::CalcSize(FALSE);
    }
    CClientDC dc(this);
    dc.SelectObject(&GlobalData().fontRegular);
    const CSize imageSize = GetItemImageSize();
    columnEdges.clear();
    CSize total = buttons.empty() ? GetEmptyMenuSize() : CSize(0, 0);
    CSize column(0, 0);
    for (const auto& item : buttons) {
        const CSize size = MeasureItem(dc, *item, imageSize);
        // A break on the very first item starts nothing, as there is no column to close yet.
        if (StartsColumn(*item) && column.cx > 0 && column.cy > 0) {
            total.cx += 1 + column.cx;
            columnEdges.push_back(total.cx);
            column = CSize(0, 0);
        }
        // The 2 is the border that is added below: with a maximum width of 200, items up to 198
        // wide show their whole text. Zero or less means no limit.
        item->bWholeText = nMaxWidth <= 0 || size.cx <= nMaxWidth - 2;
        column = CSize(std::max(column.cx, size.cx), column.cy + size.cy);
        total.cy = std::max(total.cy, column.cy);
    }
    total += CSize(column.cx + 2, 2);
    // The minimum is applied last and wins over the maximum: a total of 300 with a maximum of 200
    // and a minimum of 250 becomes 250.
    total.cx = std::max(nMaxWidth > 0 ? std::min<int>(total.cx, nMaxWidth) : total.cx, nMinWidth);
    columnEdges.push_back(total.cx);
    return total;
}

void CZavuPopupMenuBar::AdjustLocations() {
    if (!m_hWnd || bNoLayoutOnSize) {
        return;
    }
    if (bPaletteMode) {
        CZavuToolBar::AdjustLocations();
        return;
    }
    // The offsets are fetched only while both are still zero, and kept from then on.
    if (nSeparatorLeft == 0 && nSeparatorRight == 0) {
        CZavuToolbarMenuButton::GetMenuTextOffsets(nSeparatorLeft, nSeparatorRight);
    }
    CRect client;
    GetClientRect(&client);
    CClientDC dc(this);
    dc.SelectObject(&GlobalData().fontRegular);
    const CSize imageSize = GetItemImageSize();
    const int rowHeight = GetRowHeight();
    // Scrolling moves all items up by whole rows. With rows 20 high and 2 of them scrolled off,
    // the top is 1 - 40 = -39, and the third row lies at 1.
    const int top = 1 - rowHeight * nFirstVisibleRow;
    // The last column reaches to the edge, however wide the user has made the menu.
    const auto edgeOf = [&](std::size_t column) {
        return column + 1 < columnEdges.size() && !bCustomizeMode ? columnEdges[column] : client.right;
    };
    std::size_t column = 0;
    CPoint next(0, top);
    for (const auto& item : buttons) {
        if (StartsColumn(*item) && next.y != top) {
            // edgeOf gets the column that ends here, and only then does the index move on. After
            // an edge at 101, the next column starts at 102.
            next = CPoint(edgeOf(column++) + 1, top);
        }
        // Measuring a text takes most of the time here, and a plain item's height does not depend on it.
        const bool isPlain =
            !bListMode && item->bVisible && item->GetRuntimeClass() == RUNTIME_CLASS(CZavuToolbarMenuButton);
        // The class has to match exactly for the short cut: a derived button may have a height of
        // its own, so it is measured.
        CRect place(next.x, next.y, edgeOf(column),
                    next.y + (isPlain ? rowHeight : MeasureItem(dc, *item, imageSize).cy));
        if (item->IsSeparator()) {
            // Only the sides move in. The bottom stays, as the next item starts from it.
            place.DeflateRect(nSeparatorLeft, 0, nSeparatorRight, 0);
        }
        item->SetRect(place);
        next.y = place.bottom;
    }
    RebuildAccelerationKeys();
    // The press that opens the menu may be released over an item that has come up there.
    if (const CPoint cursor = GetCursorInClient();
        !IsWindowVisible() && client.PtInRect(cursor) && HitTest(cursor) >= 0) {
        bProcessButtonUp = FALSE;
    }
    InvalidateTooltips();
}

void CZavuPopupMenuBar::RecalcLayout() {
    if (!m_hWnd) {
        return;
    }
    if (CZavuPopupMenu* const popup = bCustomizeMode && !bKeepSize ? GetPopup() : nullptr) {
        // Should the popup's layout lead back here, the condition above fails and the popup is not
        // asked a second time.
        const CZavuScopedValue once(bKeepSize, TRUE);
        popup->RecalcLayout(FALSE);
    }
    // Comes after the popup has taken its new size, because the places are worked out from the
    // client area.
    AdjustLocations();
    Invalidate();
    UpdateWindow();
}

void CZavuPopupMenuBar::AdjustSizeImmediate() {
    RecalcLayout();
    RedrawAll();
}

// ---- painting ----

void CZavuPopupMenuBar::OnAfterFillBackground(CDC* dc) {
    // Marks the rarely used items, and only in a menu that was opened from a button. Neighbouring
    // ones are joined into one rectangle, so that each run gets a single highlight.
    if (bCustomizeMode || bPaletteMode || !bPersonalizedMenus || !CZavuMenuBar::bRecentlyUsedMenus || !GetPopup() ||
        !GetPopup()->pParentBtn) {
        return;
    }
    std::optional<CRect> group;
    for (int index = 0; const CZavuToolbarButton* const item = GetButton(index); ++index) {
        // A separator goes with the item after it, so a run may begin with the line above its
        // first item.
        if (IsCommandRarelyUsed(GetButtonID(item->IsSeparator() ? index + 1 : index))) {
            // The sides come from a real item, because AdjustLocations has made the separator's
            // own rectangle narrower.
            const CRect& full = GetButton(item->IsSeparator() ? index + 1 : index)->rect;
            group = CRect(full.left, group ? group->top : item->rect.top, full.right, item->rect.bottom);
        } else if (group) {
            // Drawing also empties the group, so the next rare item starts a run of its own.
            Look()->OnDrawMenuItemHighlight(dc, *std::exchange(group, std::nullopt));
        }
    }
    // A run that reaches the last item has no ordinary item after it to end it in the loop.
    if (group) {
        Look()->OnDrawMenuItemHighlight(dc, *group);
    }
}

void CZavuPopupMenuBar::GetSeparatorRect(const CZavuToolbarButton* button, CRect& place, BOOL) const {
    CZavuToolBar::GetSeparatorRect(button, place, bPaletteMode);
}

void CZavuPopupMenuBar::DrawSeparator(CDC* dc, const CRect& place, BOOL) {
    Look()->OnDrawSeparator(dc, this, place, FALSE);
}

// FindDropIndex offers no place in a palette, so there is nothing to mark.
void CZavuPopupMenuBar::DrawDragMarker(CDC* dc) {
    if (!bPaletteMode) {
        DrawMarkerBeam(dc, false);
    }
}

void CZavuPopupMenuBar::SetButtonStyle(int index, UINT style) {
    CZavuToolbarButton* const item = GetButton(index);
    if (!item || item->nStyle == style) {
        return;
    }
    const UINT former = std::exchange(item->nStyle, style);
    // The new style is stored in any case; only the repainting is spared, when the item was
    // pressed and stays so, or when nothing but TBBS_CHECKBOX has changed.
    if (m_hWnd && !(former & style & TBBS_PRESSED) && (former ^ style) != TBBS_CHECKBOX) {
        // The frame of a check mark may reach beyond its item.
        const int margin = (former ^ style) & TBBS_CHECKED ? 2 : 0;
        CRect changed = item->rect;
        changed.InflateRect(margin, margin);
        InvalidateRect(&changed);
    }
}

// ---- customizing ----

BOOL CZavuPopupMenuBar::OnSetDefaultButtonText(CZavuToolbarButton* button) {
    CZavuToolBar* const opener = GetPopup() ? GetPopup()->GetParentToolBar() : nullptr;
    return (opener && opener->OnSetDefaultButtonText(button)) || CZavuToolBar::OnSetDefaultButtonText(button);
}

DROPEFFECT CZavuPopupMenuBar::OnDragOver(COleDataObject* data, DWORD keys, CPoint point) {
    // A menu cannot be moved into itself.
    for (const CZavuPopupMenu* popup = GetPopup(); popup && !(keys & MK_CONTROL); popup = popup->GetParentPopupMenu()) {
        const CZavuToolBar* const opener = popup->GetParentToolBar();
        // Every menu up the chain is checked, since a sub-menu several levels below the dragged
        // item is inside it as well. With Ctrl held the item is copied, and the loop does not run.
        if (opener && opener->pDragButton == popup->pParentBtn) {
            return DROPEFFECT_NONE;
        }
    }
    return CZavuToolBar::OnDragOver(data, keys, point);
}

// Returns the index at which to insert, and in the marker the beam to draw there. Below the last
// item the index is the number of items; in a palette it is -1.
int CZavuPopupMenuBar::FindDropIndex(CPoint point, CRect& marker) const {
    if (bPaletteMode) {
        marker.SetRectEmpty();
        return -1;
    }
    GetClientRect(&marker);
    const int width = GetMarkerWidth();
    // The height alone is enough to find the item, as there is only one column while customizing.
    const auto item = std::ranges::find_if(buttons, [point](const auto& each) { return point.y < each->rect.bottom; });
    auto index = static_cast<int>(item - buttons.begin());
    if (item != buttons.end()) {
        const CRect& place = (*item)->rect;
        // The nearer edge wins. For item 2 at 41 to 61 and a point at 55, 14 is more than 6, so
        // the index becomes 3, and a beam 4 wide lies from 59 to 63.
        const bool isBehind = point.y - place.top > place.bottom - point.y;
        marker.top = (isBehind ? place.bottom : place.top) - width / 2;
        index += isBehind ? 1 : 0;
    } else if (!buttons.empty()) {
        marker.top = marker.bottom - width - width / 2;
    }
    marker.bottom = marker.top + width;
    return index;
}

std::unique_ptr<CZavuToolbarButton> CZavuPopupMenuBar::CreateDroppedButton(COleDataObject* data) {
    std::unique_ptr<CZavuToolbarButton> item = CZavuToolbarButton::CreateFromOleData(data);
    // Items of a menu have to be menu buttons, as ExportToMenu skips other kinds. A button that
    // cannot be converted is refused.
    if (item && !dynamic_cast<CZavuToolbarMenuButton*>(item.get())) {
        auto converted = std::make_unique<CZavuToolbarMenuButton>(
            item->nCommandId, nullptr, item->bLocked ? -1 : item->GetImage(), item->strText, item->bUserImage);
        const bool isConverted = item->ExportToMenuButton(*converted);
        item = isConverted ? std::move(converted) : nullptr;
    }
    // Without a text there would be nothing to read in the menu, so such a button is not accepted.
    if (!item || item->strText.IsEmpty()) {
        return nullptr;
    }
    item->bShowText = TRUE;
    return item;
}

BOOL CZavuPopupMenuBar::EnableContextMenuItems(CZavuToolbarButton* button, CMenu* menu) {
    if (!bCustomizeMode) {
        return FALSE;
    }
    button->bShowText = TRUE;
    // The base class goes first, so that the states set below are the ones that remain.
    CZavuToolBar::EnableContextMenuItems(button, menu);
    menu->EnableMenuItem(ID_ZAVU_BUTTON_IMAGE, MF_GRAYED);
    menu->EnableMenuItem(ID_ZAVU_BUTTON_TEXT, MF_ENABLED);
    menu->EnableMenuItem(ID_ZAVU_BUTTON_IMAGE_AND_TEXT, MF_ENABLED);
    // Whether a menu item shows its image is kept per command in the command manager, not in the
    // button, so the check marks are taken from there.
    if (GetCommandManager()->IsMenuItemWithoutImage(button->nCommandId)) {
        menu->CheckMenuItem(ID_ZAVU_BUTTON_TEXT, MF_CHECKED);
        menu->CheckMenuItem(ID_ZAVU_BUTTON_IMAGE_AND_TEXT, MF_UNCHECKED);
    }
    return TRUE;
}

void CZavuPopupMenuBar::OnToolbarText() {
    if (const CZavuToolbarButton* const item = GetButton(iSelected)) {
        GetCommandManager()->SetMenuImageState(item->nCommandId, FALSE);
        RecalcLayout();
    }
}

void CZavuPopupMenuBar::OnToolbarImageAndText() {
    const CZavuToolbarButton* const item = GetButton(iSelected);
    if (item && item->GetImage() < 0) {
        // An item without an image gets the chance to receive one here. The image is asked for
        // again below, and if there is still none, nothing changes.
        OnButtonAppearance();
    }
    if (item && item->GetImage() >= 0) {
        GetCommandManager()->SetMenuImageState(item->nCommandId, TRUE, item->bUserImage ? item->iUserImage : -1);
        RecalcLayout();
    }
}

// ---- tooltips and screen readers ----

INT_PTR CZavuPopupMenuBar::OnToolHitTest(CPoint point, TOOLINFO* tool) const {
    if (bPaletteMode) {
        return CZavuToolBar::OnToolHitTest(point, tool);
    }
    CZavuToolbarButton* const item = GetButton(HitTest(point));
    if (!item) {
        return -1;
    }
    // The caller may pass null when it only wants to know which item was hit.
    if (tool) {
        tool->uId = item->nCommandId;
        tool->hwnd = m_hWnd;
        tool->rect = item->rect;
    }
    // LPSTR_TEXTCALLBACK is a marker, not a string, and must be neither copied nor freed.
    if (tool && item->OnToolHitTest(this, tool) && tool->lpszText && tool->lpszText != LPSTR_TEXTCALLBACK) {
        // Copied before the buffer is freed, because SetToolTipText builds the final tip from it.
        const CString text = tool->lpszText;
        std::free(tool->lpszText);
        CString description;
        if (const CFrameWnd* const frame = IsRealCommand(item->nCommandId) ? GetParentFrame() : nullptr) {
            frame->GetMessageString(item->nCommandId, description);
        }
        CZavuToolTipManager::SetToolTipText(tool, pToolTip, kToolTipType, text, description);
    }
    // 0 still means that an item was hit, one without a command of its own; a miss is -1.
    return IsRealCommand(item->nCommandId) ? item->nCommandId : 0;
}

HRESULT CZavuPopupMenuBar::get_accParent(IDispatch** parent) {
    return AnswerWindow(GetParent(), OBJID_CLIENT, parent);
}

HRESULT CZavuPopupMenuBar::get_accName(VARIANT child, BSTR* name) {
    if (IsNumbered(child)) {
        return CZavuToolBar::get_accName(child, name);
    }
    // The bar itself is named after what opened it: the button's text, or else the ribbon
    // element's label, or its tooltip when the label is empty. "Popup" remains when neither is
    // there.
    const CZavuPopupMenu* const popup = GetPopup();
    CString text = u"Popup";
    if (popup && popup->pParentBtn) {
        text = WithoutMnemonics(popup->pParentBtn->strText);
    } else if (const CZavuPopupOwner* const element = popup ? popup->pParentRibbonElement : nullptr) {
        text = element->GetLabel().IsEmpty() ? element->GetToolTipText() : WithoutMnemonics(element->GetLabel());
    }
    // A menu opened from "Save As" is thus announced as "Save_As".
    text.Replace(u' ', u'_');
    return AnswerName(text, name);
}

HRESULT CZavuPopupMenuBar::get_accRole(VARIANT child, VARIANT* role) {
    return IsNumbered(child) ? CZavuToolBar::get_accRole(child, role) : AnswerNumber(ROLE_SYSTEM_TOOLBAR, role);
}

HRESULT CZavuPopupMenuBar::get_accState(VARIANT child, VARIANT* state) {
    return IsNumbered(child) ? CZavuToolBar::get_accState(child, state) : AnswerNumber(STATE_SYSTEM_DEFAULT, state);
}
