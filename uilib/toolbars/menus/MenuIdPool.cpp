#include "uilib/toolbars/menus/MenuIdPool.h"

#include <algorithm>

#include "platform/base/text/Characters.h"
#include "platform/windows/menus/Menu.h"
#include "uilib/toolbars/commands/Labels.h"

namespace {

constexpr WCHAR kMarker = u'\x01';

bool IsMarked(const CString& text) {
    return !text.IsEmpty() && text[0] == kMarker;
}

}  // namespace

CZavuMenuIdPool::CZavuMenuIdPool(UINT firstId, UINT lastId)
    : m_nFirstId(firstId), m_holders(firstId != 0 && lastId >= firstId ? lastId - firstId + 1 : 0) {
    g_pMenuIdPool = this;
}

CZavuMenuIdPool::~CZavuMenuIdPool() {
    if (g_pMenuIdPool == this) {
        g_pMenuIdPool = nullptr;
    }
}

int* CZavuMenuIdPool::HoldersOf(UINT id) {
    return id >= m_nFirstId && id - m_nFirstId < m_holders.size() ? &m_holders[id - m_nFirstId] : nullptr;
}

UINT CZavuMenuIdPool::AllocateId() {
    const auto free = std::ranges::find(m_holders, 0);
    if (free == m_holders.end()) {
        return 0;
    }
    *free = 1;
    return m_nFirstId + static_cast<UINT>(free - m_holders.begin());
}

void CZavuMenuIdPool::UpdateIdUsage(UINT id, BOOL add) {
    if (int* const holders = HoldersOf(id)) {
        *holders = std::max(0, *holders + (add ? 1 : -1));
    }
}

UINT CZavuMenuIdPool::ParseMenuItemText(CString& text) const {
    if (!IsMarked(text)) {
        return 0;
    }
    UINT id = 0;
    for (int at = 1; at < text.GetLength() && IsCharDigit(text[at]); ++at) {
        id = id * 10 + (text[at] - u'0');
    }
    text = text.Mid(text.ReverseFind(kMarker) + 1);
    return id;
}

void CZavuMenuIdPool::BuildMenuItemText(UINT id, CString& text) const {
    CString marked;
    marked.Format(u"%c%d%c%s", kMarker, id, kMarker, text);
    text = marked;
}

void CZavuMenuIdPool::ResetFromMenu(HMENU menu) {
    if (!menu) {
        std::ranges::fill(m_holders, 0);
        return;
    }
    for (int position = 0; position < ::GetMenuItemCount(menu); ++position) {
        CString text = MenuItemText(menu, position);
        if (int* const holders = HoldersOf(ParseMenuItemText(text))) {
            *holders = 0;
        }
        if (const HMENU subMenu = ::GetSubMenu(menu, position)) {
            ResetFromMenu(subMenu);
        }
    }
}

bool CZavuMenuIdPool::Assign(HMENU menu) {
    for (int position = 0; position < ::GetMenuItemCount(menu); ++position) {
        const HMENU subMenu = ::GetSubMenu(menu, position);
        if (!subMenu) {
            continue;
        }
        const auto item = static_cast<UINT>(position);
        CString text = MenuItemText(menu, position);
        if ((::GetMenuState(menu, item, MF_BYPOSITION) & MF_MENUBARBREAK) && !IsMarked(text)) {
            const UINT id = AllocateId();
            if (id == 0) {
                return false;
            }
            BuildMenuItemText(id, text);
            MENUITEMINFO info{};
            info.cbSize = sizeof info;
            info.fMask = MIIM_STRING;
            info.dwTypeData = text.GetBuffer();
            ::SetMenuItemInfo(menu, item, TRUE, &info);
        }
        if (!Assign(subMenu)) {
            return false;
        }
    }
    return true;
}
