#include "uilib/toolbars/menus/DropDownList.h"

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalData.h"

IMPLEMENT_DYNAMIC(CZavuDropDownList, CZavuPopupMenu)

BEGIN_MESSAGE_MAP(CZavuDropDownList, CZavuPopupMenu)
ON_WM_KEYDOWN()
END_MESSAGE_MAP()

CZavuDropDownList::CZavuDropDownList(CWnd* edit) : m_pEdit(edit) {
    Initialize();
}

void CZavuDropDownList::Initialize() {
    bListMode = TRUE;
    m_bNoAnimation = TRUE;
    bDestroyMenuOnExit = FALSE;
    m_listMenu.CreatePopupMenu();
}

void CZavuDropDownList::AddString(LPCTSTR text) {
    m_listMenu.AppendMenu(MF_STRING, CommandOf(GetCount()), text);
}

CZavuToolbarButton* CZavuDropDownList::GetItem(int index) {
    for (const auto& item : GetMenuBar()->buttons) {
        if (!item->IsSeparator() && index-- == 0) {
            return item.get();
        }
    }
    return nullptr;
}

void CZavuDropDownList::GetItemText(int index, CString& text) {
    // Not the item's: that is a label, and may have lost what followed a tab.
    if (index >= 0 && index < GetCount()) {
        m_listMenu.GetMenuString(static_cast<UINT>(index), text, MF_BYPOSITION);
    }
}

int CZavuDropDownList::GetCurSel() {
    if (!m_hWnd) {
        return m_nSelection;
    }
    const CZavuToolbarButton* const item = GetMenuBar()->GetHighlightedButton();
    return item ? m_nSelection = IndexOf(item->nCommandId) : -1;
}

void CZavuDropDownList::SetCurSel(int index) {
    if (index < 0) {
        return;
    }
    m_nSelection = index;
    if (CZavuPopupMenuBar* const bar = m_hWnd ? GetMenuBar() : nullptr) {
        bar->iHighlighted = bar->iHot = bar->ButtonToIndex(GetItem(index));
        ScrollToRow(index);
        bar->Invalidate();
    }
}

BOOL CZavuDropDownList::Track(int x, int y, CWnd* parent) {
    GetMenuBar()->nMinWidth = m_nMinWidth;
    GetMenuBar()->bPaletteItems = TRUE;
    if (!Create(parent, x, y, m_listMenu, FALSE, TRUE)) {
        return FALSE;
    }
    SetCurSel(m_nSelection);
    return TRUE;
}

int CZavuDropDownList::OnDrawItem(CDC* dc, CZavuToolbarMenuButton* item, BOOL) {
    CRect place = item->rect;
    place.DeflateRect(GlobalData().Scale(6), 0);
    return dc->DrawText(item->strText, &place, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}

bool CZavuDropDownList::IsListKey(UINT key) {
    return key == VK_RETURN || key == VK_ESCAPE || key == VK_PRIOR || key == VK_NEXT || key == VK_UP || key == VK_DOWN;
}

void CZavuDropDownList::OnKeyDown(UINT key, UINT repeats, UINT flags) {
    if (m_pEdit && !IsListKey(key)) {
        m_pEdit->SendMessage(WM_KEYDOWN, key, MAKELPARAM(repeats, flags));
    } else {
        CZavuPopupMenu::OnKeyDown(key, repeats, flags);
    }
}
