#include "uilib/controls/lists/ExCheckList.h"

#include "platform/app/core/Handlers.h"
#include "platform/base/Exception.h"
#include "platform/controls/common/PressedRows.h"
#include "platform/controls/common/TypeAhead.h"
#include "uilib/controls/lists/CheckMark.h"
#include "uilib/foundation/LifeToken.h"

IMPLEMENT_DYNAMIC(CZavuExCheckList, CCheckListBox)

BEGIN_MESSAGE_MAP(CZavuExCheckList, CCheckListBox)
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_WM_KEYDOWN()
END_MESSAGE_MAP()

namespace {

constexpr UINT kSimpleBeep = 0xFFFFFFFF;

}  // namespace

void CZavuExCheckList::Require(int index) const {
    if (index < 0 || index >= GetCount()) {
        throw CInvalidArgException();
    }
}

void CZavuExCheckList::SetItemCheckable(int index, BOOL checkable) {
    Require(index);
    m_locked.resize(static_cast<std::size_t>(GetCount()));
    m_locked[static_cast<std::size_t>(index)] = !checkable;
}

BOOL CZavuExCheckList::IsItemCheckable(int index) const {
    Require(index);
    return !IsLocked(index);
}

bool CZavuExCheckList::IsLocked(int index) const {
    const auto row = static_cast<std::size_t>(index);
    return row < m_locked.size() && m_locked[row];
}

LRESULT CZavuExCheckList::DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    const LRESULT result = CCheckListBox::DefWindowProc(message, wParam, lParam);
    if ((message == LB_ADDSTRING || message == LB_INSERTSTRING) && result >= 0 && result < std::ssize(m_locked)) {
        m_locked.insert(m_locked.begin() + result, false);
    } else if (message == LB_DELETESTRING && result != LB_ERR && wParam < m_locked.size()) {
        m_locked.erase(m_locked.begin() + static_cast<std::ptrdiff_t>(wParam));
    } else if (message == LB_RESETCONTENT) {
        m_locked.clear();
    }
    return result;
}

bool CZavuExCheckList::IsOnLockedCheck(CPoint point) const {
    BOOL inCheck = FALSE;
    const bool isLocked = IsLocked(CheckFromPoint(point, inCheck)) && inCheck;
    if (isLocked) {
        ::MessageBeep(kSimpleBeep);
    }
    return isLocked;
}

void CZavuExCheckList::DrawCheck(CDC* dc, const CRect& place, int check, bool isEnabled) {
    lists::DrawCheck(dc, place, check, false, isEnabled);
}

void CZavuExCheckList::OnLButtonDown(UINT keys, CPoint point) {
    const auto now = controls::FollowPress(*this, point);
    if (now && !IsOnLockedCheck(*now)) {
        CCheckListBox::OnLButtonDown(keys, point);
    }
}

void CZavuExCheckList::OnLButtonDblClk(UINT keys, CPoint point) {
    if (IsOnLockedCheck(point)) {
        return;
    }
    const CZavuWeakPtr alive(this);
    CCheckListBox::OnLButtonDblClk(keys, point);
    if (alive) {
        ::SendMessage(::GetParent(m_hWnd), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(), CLBN_CHKCHANGE),
                      reinterpret_cast<LPARAM>(m_hWnd));
    }
}

void CZavuExCheckList::OnKeyDown(UINT key, UINT repeat, UINT flags) {
    if (key == VK_SPACE && IsLocked(GetCaretIndex()) && !controls::IsBlankSought(*this)) {
        ::MessageBeep(kSimpleBeep);
    } else {
        CCheckListBox::OnKeyDown(key, repeat, flags);
    }
}
