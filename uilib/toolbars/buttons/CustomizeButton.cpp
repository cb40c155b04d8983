#include "uilib/toolbars/buttons/CustomizeButton.h"

#include <algorithm>

#include "platform/app/frames/ReBar.h"
#include "uilib/docking/bars/DockBarRow.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/buttons/CustomizeMenuButton.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/menus/PopupMenu.h"
#include "uilib/toolbars/res/resource.h"

IMPLEMENT_DYNCREATE(CCustomizeButton, CZavuToolbarMenuButton)

namespace {

/// The frame finds the toolbar by this item's text when its menu opens, and puts the buttons in its place.
constexpr UINT kToolbarPlaceholderId = 1;

CSize GlyphSize() {
    const CSize size = CZavuMenuImages::Size();
    return CZavuToolBar::bLargeIcons ? CSize(2 * size.cx, 2 * size.cy) : size;
}

}  // namespace

CCustomizeButton::CCustomizeButton(int customizeCommand, const CString& label)
    : m_nCustomizeCommand(customizeCommand), m_strCustomizeText(label) {}

void CCustomizeButton::Initialize() {
    m_nCustomizeCommand = 0;
    m_pToolBar = nullptr;
    m_bDefaultGlyphs = m_bExtraSizeValid = m_bMenuRightAlign = TRUE;
    m_bOnRebar = m_bTakesNoRoom = FALSE;
    m_sizeExtra = CSize(0, 0);
}

void CCustomizeButton::CopyFrom(const CZavuToolbarButton& source) {
    CZavuToolbarMenuButton::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CCustomizeButton*>(&source)) {
        m_nCustomizeCommand = other->m_nCustomizeCommand;
        m_strCustomizeText = other->m_strCustomizeText;
        m_bTakesNoRoom = other->m_bTakesNoRoom;
        m_bExtraSizeValid = other->m_bExtraSizeValid;
        m_bMenuRightAlign = other->m_bMenuRightAlign;
    }
}

void CCustomizeButton::OnChangeParentWnd(CWnd* parent) {
    CZavuToolbarButton::OnChangeParentWnd(parent);
    m_pToolBar = dynamic_cast<CZavuToolBar*>(parent);
    m_bOnRebar = parent && dynamic_cast<CReBar*>(parent->GetParent());
    bShowText = FALSE;
    m_bTakesNoRoom = FALSE;
}

// ---- size and drawing ----

CSize CCustomizeButton::GetGlyphCell() {
    const int margins = 2 * CZavuVisualManager::GetInstance()->GetToolbarSeparatorWidth();
    return GlyphSize() + CSize(margins, margins);
}

CSize CCustomizeButton::OnCalculateSize(CDC*, const CSize& defaultSize, BOOL horizontal) {
    if (m_bTakesNoRoom) {
        return {0, 0};
    }
    if (strText.IsEmpty()) {
        strText = LibraryString(IDS_ZAVU_TOOLBAR_OPTIONS);
    }
    if (m_pToolBar && !m_pToolBar->IsDocked()) {
        return {0, 0};
    }
    const CSize cell = GetGlyphCell();
    return horizontal ? CSize(cell.cx, defaultSize.cy) : CSize(defaultSize.cx, cell.cy);
}

void CCustomizeButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages*, BOOL horizontal, BOOL customizing,
                              BOOL highlighted, BOOL, BOOL) {
    if (bMenuItemMode) {
        return;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const COLORREF text = customizing ? GlobalData().clrBarText : look->GetToolbarButtonTextColor(this, kNormal);
    const bool isDown = IsDown() || IsDroppedDown();
    m_bDefaultGlyphs = TRUE;
    FillInterior(dc, place, highlighted || IsDroppedDown());
    if (m_bDefaultGlyphs) {
        constexpr BYTE kLight = 192;
        const bool isLight = std::min({GetRValue(text), GetGValue(text), GetBValue(text)}) > kLight;
        const int shift = isDown && look->IsOffsetPressedButton() ? 1 : 0;
        DrawGlyphs(dc, place + CPoint(shift, shift), horizontal,
                   isLight ? CZavuMenuImages::kWhite : CZavuMenuImages::kBlack);
    }
    if (!customizing && (isDown || ShowsHotBorder(highlighted))) {
        look->OnDrawButtonBorder(dc, this, place, isDown ? kPressed : kHighlighted);
    }
}

void CCustomizeButton::DrawGlyphs(CDC* dc, CRect place, BOOL horizontal, int colorSet) const {
    const CSize cell = GetGlyphCell();
    CRect arrow = place;
    if (horizontal) {
        arrow.top = arrow.bottom - cell.cy;
        place.bottom = place.top + cell.cy;
    } else {
        arrow.right = arrow.left + cell.cx;
        place.left = place.right - cell.cx;
    }
    if (HasCustomizeCommand()) {
        const int glyph = horizontal ? CZavuMenuImages::kArrowDown : CZavuMenuImages::kArrowLeft;
        CZavuMenuImages::DrawCentered(dc, glyph, arrow, colorSet, GlyphSize());
    }
    if (HasHiddenButtons()) {
        const int glyph = horizontal ? CZavuMenuImages::kMoreButtons : CZavuMenuImages::kShowAll;
        CZavuMenuImages::DrawCentered(dc, glyph, place, colorSet, GlyphSize());
    }
}

void CCustomizeButton::OnCancelMode() {
    CZavuToolbarMenuButton::OnCancelMode();
    if (m_pToolBar && m_sizeExtra != CSize(0, 0)) {
        m_pToolBar->InvalidateButton(m_pToolBar->ButtonToIndex(this));
    }
}

// ---- the menu ----

CZavuPopupMenu* CCustomizeButton::CreatePopupMenu() {
    if (CZavuToolBar::bCustomizeMode || CZavuToolBar::bAltCustomizing) {
        return nullptr;
    }
    auto* const popup = new CZavuPopupMenu;
    if (m_pToolBar) {
        if (m_pToolBar->bLocked) {
            popup->GetMenuBar()->pRelatedToolBar = m_pToolBar;
        }
        popup->bRightAlign = m_bMenuRightAlign && !(m_pToolBar->GetExStyle() & WS_EX_LAYOUTRTL);
        popup->pMessageWnd = m_pToolBar->GetOwner();
    }
    AddHiddenButtons(*popup);
    if (HasCustomizeCommand()) {
        popup->InsertSeparator();
        AddCustomizeItems(*popup);
    }
    return popup;
}

void CCustomizeButton::AddHiddenButtons(CZavuPopupMenu& popup) {
    m_standIns.clear();
    for (const auto& hidden : m_hiddenButtons) {
        CZavuToolbarButton* const button = hidden;
        if (!button || (button->IsSeparator() && &hidden == &m_hiddenButtons.back())) {
            continue;
        }
        int index = -1;
        if (const auto* const menuButton = dynamic_cast<CZavuToolbarMenuButton*>(button)) {
            index = popup.InsertItem(*menuButton);
        } else if (button->nCommandId != 0 && !button->IsSeparator()) {
            CZavuToolbarMenuButton standIn(button->nCommandId, nullptr, button->GetImage(), button->strText,
                                           button->bUserImage);
            button->ExportToMenuButton(standIn);
            index = popup.InsertItem(standIn);
        } else {
            popup.InsertSeparator();
        }
        CZavuToolbarMenuButton* const item = popup.GetMenuItem(index);
        if (!item) {
            continue;
        }
        // The text of a control is what it holds, not its name.
        if (item->strText.IsEmpty() || button->HasControlWindow()) {
            item->strText = CommandTip(item->nCommandId).SpanExcluding(u"\n");
        }
        item->bShowText = TRUE;
        m_standIns.push_back({item, button});
    }
}

std::vector<CZavuToolBar*> CCustomizeButton::GetToolbarsOfRow() const {
    if (!m_pToolBar->pDockBarRow) {
        return {m_pToolBar};
    }
    std::vector<CZavuToolBar*> toolbars;
    for (CZavuControlBar* const bar : m_pToolBar->pDockBarRow->GetBars()) {
        auto* const toolbar = dynamic_cast<CZavuToolBar*>(bar);
        if (toolbar && toolbar->pChevron && toolbar->IsVisible()) {
            toolbars.push_back(toolbar);
        }
    }
    return toolbars;
}

void CCustomizeButton::AddCustomizeItems(CZavuPopupMenu& popup) const {
    const auto command = static_cast<UINT>(m_nCustomizeCommand);
    if (!m_pToolBar || !m_pToolBar->bSyncResetItems) {
        popup.InsertItem({command, nullptr, -1, m_strCustomizeText});
        return;
    }
    CMenu menu;
    menu.CreatePopupMenu();
    for (const CZavuToolBar* const toolbar : GetToolbarsOfRow()) {
        CString id;
        id.Format(u"%d", toolbar->GetDlgCtrlID());
        const HMENU buttons = ::CreatePopupMenu();
        ::AppendMenu(buttons, MF_STRING, kToolbarPlaceholderId, id);
        menu.AppendMenu(MF_POPUP, reinterpret_cast<UINT_PTR>(buttons), AsLabel(toolbar->GetTitle()));
    }
    if (HasCustomizeCommand()) {
        menu.AppendMenu(MF_STRING, command, m_strCustomizeText);
    }
    if (m_pToolBar->IsSameDockBarAsSibling()) {
        const UINT label =
            m_pToolBar->IsSameRowAsSibling() ? IDS_ZAVU_BUTTONS_ON_TWO_ROWS : IDS_ZAVU_BUTTONS_ON_ONE_ROW;
        CZavuCustomizeMenuButton rows(kCustomizeItemId, nullptr, -1, LibraryString(label));
        rows.m_bRowsItem = TRUE;
        CZavuCustomizeMenuButton::CustomizedToolBar = m_pToolBar;
        popup.InsertItem(rows);
    }
    CZavuToolbarMenuButton item(kSubMenuId, menu.m_hMenu, -1, LibraryString(IDS_ZAVU_ADD_REMOVE_BUTTONS));
    item.bQuickCustomizeItem = TRUE;
    popup.InsertItem(item);
    popup.SetQuickCustomizeMode();
    popup.gutterMode = CZavuPopupMenu::gutterOptionsMenu;
}

BOOL CCustomizeButton::InvokeCommand(CZavuPopupMenuBar*, const CZavuToolbarButton* item) {
    const auto standIn = std::ranges::find_if(m_standIns, [&](const StandIn& each) { return each.item.Get() == item; });
    if (!m_pToolBar || !item || standIn == m_standIns.end()) {
        return FALSE;
    }
    // A handler may delete the button, and this one with it.
    const CZavuWeakPtr<CZavuToolbarButton> button = standIn->button;
    CZavuToolBar* const toolbar = m_pToolBar;
    if (!button || toolbar->ButtonToIndex(button) < 0) {
        return TRUE;
    }
    const UINT command = button->nCommandId;
    if (toolbar->OnClick(button) || !IsRealCommand(command)) {
        return TRUE;
    }
    CZavuToolBar::AddCommandUsage(command);
    if (!button || button->OnClickUp() || InvokeUserTool(command)) {
        return TRUE;
    }
    if (CWnd* const owner = toolbar->GetOwner()) {
        owner->PostMessage(WM_COMMAND, command);
    }
    return TRUE;
}
