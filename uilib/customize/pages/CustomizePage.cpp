/*
 * Lists the commands of a chosen category, describes the selected one and lets its button be
 * dragged out. The item data of a category is its list of buttons, that of a command a plain
 * pointer to a button which such a list owns; drawing, dragging and describing read it back. The
 * buttons must therefore outlive the entries, and ListAgain has to refill the list when the
 * catalogue changes. Choosing a category refills the commands, selects the first and then updates
 * the description.
 */
#include "uilib/customize/pages/CustomizePage.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/transfer/OleDataSource.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/input/Input.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/customize/pages/Entries.h"
#include "uilib/customize/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/commands/CommandManager.h"
#include "uilib/toolbars/res/resource.h"

IMPLEMENT_DYNAMIC(CButtonsTextList, CListBox)

BEGIN_MESSAGE_MAP(CButtonsTextList, CListBox)
ON_WM_LBUTTONDOWN()
ON_WM_ERASEBKGND()
ON_WM_CTLCOLOR_REFLECT()
END_MESSAGE_MAP()

IMPLEMENT_DYNCREATE(CZavuCustomizePage, CPropertyPage)

BEGIN_MESSAGE_MAP(CZavuCustomizePage, CPropertyPage)
ON_LBN_SELCHANGE(IDC_ZAVU_CATEGORY, OnCategoryChanged)
ON_LBN_SELCHANGE(IDC_ZAVU_COMMANDS, OnCommandChanged)
END_MESSAGE_MAP()

// ---- the list of commands ----

void CButtonsTextList::PreSubclassWindow() {
    constexpr int kMargins = 6;
    CListBox::PreSubclassWindow();
    // High enough for a menu image with its margins or for a line of text, whichever needs more.
    m_nItemHeight =
        std::max<int>(CZavuToolBar::GetMenuImageSize().cy + GlobalData().Scale(kMargins), GlobalData().nTextHeightHorz);
}

void CButtonsTextList::MeasureItem(LPMEASUREITEMSTRUCT item) {
    item->itemHeight = std::max(item->itemHeight, static_cast<UINT>(m_nItemHeight));
}

void CButtonsTextList::DrawItem(LPDRAWITEMSTRUCT item) {
    // An empty list box asks for item -1 to show the focus; there is no button behind it.
    if (item->itemID == static_cast<UINT>(-1)) {
        return;
    }
    const int index = static_cast<int>(item->itemID);
    auto* const button = reinterpret_cast<CZavuToolbarButton*>(GetItemData(index));
    CString name;
    GetText(index, name);
    auto* const sheet = g_pActiveCustomizeSheet;
    // The button draws its own text, so it borrows the label of the list for the length of this
    // call. Without an active sheet the name in the list is used as it is.
    const CZavuScopedValue text(button->strText, sheet ? sheet->GetCatalogue().LabelOfListed(name) : name);
    CDC* const dc = CDC::FromHandle(item->hDC);
    const CRect line(item->rcItem);
    CZavuVisualManager::GetInstance()->OnFillCommandsListBackground(dc, line, FALSE);
    // The entry is highlighted only while the list also has the focus.
    button->OnDrawOnCustomizeList(dc, line, (item->itemState & ODS_SELECTED) && (item->itemState & ODS_FOCUS));
}

BOOL CButtonsTextList::OnEraseBkgnd(CDC* dc) {
    CRect client;
    GetClientRect(&client);
    CZavuVisualManager::GetInstance()->OnFillCommandsListBackground(dc, client, FALSE);
    return TRUE;
}

void CButtonsTextList::OnLButtonDown(UINT keys, CPoint point) {
    // The list box must handle the press first, so that GetCurSel returns the entry just clicked.
    // A press below the last entry hits no line and starts no drag.
    CListBox::OnLButtonDown(keys, point);
    const int index = GetCurSel();
    CRect line;
    if (index < 0 || GetItemRect(index, &line) == LB_ERR || !line.PtInRect(point)) {
        return;
    }
    // The drag follows the mouse itself from here on.
    SendMessage(WM_LBUTTONUP, keys, MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y)));
    auto* const button = reinterpret_cast<CZavuToolbarButton*>(GetItemData(index));
    COleDataSource data;
    {
        // The mark holds only while PrepareDrag runs; the block ends before the drag starts, so
        // the catalogue's button has its former value again by then.
        const CZavuScopedValue mark(button->bFromCollection, TRUE);
        if (!button->PrepareDrag(data)) {
            return;
        }
    }
    ::SetCursor(::LoadCursor(ZavuModule(), MAKEINTRESOURCE(IDC_ZAVU_BUTTON_DELETE)));
    // DoDragDrop expects screen coordinates, and the drag begins only once the mouse leaves this
    // line, so a plain click just selects.
    ClientToScreen(&line);
    CZavuToolbarDropSource& source = CZavuToolBar::dropSource;
    // The source is shared by all drags, so the outcome of the previous one has to be cleared
    // first.
    source.m_bHasBegun = source.m_bEscapePressed = source.m_bDropped = FALSE;
    data.DoDragDrop(DROPEFFECT_COPY | DROPEFFECT_MOVE, &line, &source);
}

// ---- the page ----

CZavuCustomizePage::CZavuCustomizePage() : CPropertyPage(IDD_ZAVU_COMMANDS_PAGE) {}

void CZavuCustomizePage::DoDataExchange(CDataExchange* exchange) {
    CPropertyPage::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_CATEGORY, m_wndCategories);
    DDX_Control(exchange, IDC_ZAVU_COMMANDS, m_wndCommands);
    DDX_Text(exchange, IDC_ZAVU_COMMAND_DESCRIPTION, m_strDescription);
}

BOOL CZavuCustomizePage::OnInitDialog() {
    CPropertyPage::OnInitDialog();
    if (auto* const sheet = dynamic_cast<CZavuToolbarCustomize*>(GetParentSheet())) {
        sheet->FillCategoryList(m_wndCategories);
        m_wndCategories.SetCurSel(0);
        // SetCurSel sends no LBN_SELCHANGE, so the commands are filled by a direct call.
        OnCategoryChanged();
    }
    return TRUE;
}

// Before the page has a window there is nothing to refill; OnInitDialog does it later. The former
// command is found by its button's address, which is compared but not followed. If it is gone, the
// first entry stays selected, with the description OnCategoryChanged has already shown.
void CZavuCustomizePage::ListAgain() {
    if (m_hWnd && FillAgain(m_wndCommands, [this] { OnCategoryChanged(); })) {
        OnCommandChanged();
    }
}

void CZavuCustomizePage::OnCategoryChanged() {
    UpdateData(TRUE);
    const int category = m_wndCategories.GetCurSel();
    const auto* const sheet = dynamic_cast<const CZavuToolbarCustomize*>(GetParentSheet());
    if (category < 0 || !sheet) {
        return;
    }
    const CWaitCursor wait;
    // No entry may be drawn between AddString and SetItemData, because DrawItem follows the
    // pointer in the item data.
    m_wndCommands.SetRedraw(FALSE);
    m_wndCommands.ResetContent();
    ShowDescription(nullptr);
    CString title;
    m_wndCategories.GetText(category, title);
    const auto* const buttons = reinterpret_cast<const CZavuButtonList*>(m_wndCategories.GetItemData(category));
    static const CZavuButtonList kNone;
    // A category without item data is shown as an empty list.
    const CZavuButtonList& list = buttons ? *buttons : kNone;
    std::vector<std::pair<CString, CZavuToolbarButton*>> entries;
    for (const auto& button : list) {
        // Set for commands that open no submenu and have no image of their own; an index of 0 is a
        // valid image, only negative results mean none.
        button->bUserImage = button->nCommandId != kSubMenuId && LookupCommandImage(button->nCommandId) < 0;
        entries.emplace_back(sheet->GetNameInList(*button, list), button.get());
    }
    if (title == m_strAllCommands) {
        // Other categories keep the order of the catalogue. Being stable, the sort also keeps that
        // order among equal names.
        std::ranges::stable_sort(entries, {}, &decltype(entries)::value_type::first);
    }
    for (const auto& [name, button] : entries) {
        // The data go to the index AddString returns, so they match their text even if the list
        // box places the entry elsewhere.
        m_wndCommands.SetItemData(m_wndCommands.AddString(name), reinterpret_cast<DWORD_PTR>(button));
    }
    m_wndCommands.SetCurSel(entries.empty() ? -1 : 0);
    // Called directly, as a selection made by code sends no notification; -1 for an empty list
    // leads to an empty description.
    OnCommandChanged();
    m_wndCommands.SetRedraw(TRUE);
    m_wndCommands.Invalidate();
}

void CZavuCustomizePage::OnCommandChanged() {
    const int command = m_wndCommands.GetCurSel();
    ShowDescription(command < 0 ? nullptr
                                : reinterpret_cast<const CZavuToolbarButton*>(m_wndCommands.GetItemData(command)));
}

void CZavuCustomizePage::ShowDescription(const CZavuToolbarButton* button) {
    const auto* const sheet = dynamic_cast<const CZavuToolbarCustomize*>(GetParentSheet());
    // No button or no sheet gives an empty text. A button with command 0 is described by its own
    // text, any other by what the sheet knows of its command.
    m_strDescription = !button || !sheet         ? CString()
                       : button->nCommandId == 0 ? button->strText
                                                 : sheet->GetCommandDescription(button->nCommandId);
    // Copies m_strDescription into its control by way of DoDataExchange.
    UpdateData(FALSE);
}
