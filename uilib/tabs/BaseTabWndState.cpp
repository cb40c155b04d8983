// What tab windows save, and what they tell in tooltips and to screen readers.

#include <algorithm>
#include <set>

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/base/objects/Archive.h"
#include "platform/base/text/Ampersands.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "uilib/foundation/Answers.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/TabHost.h"
#include "uilib/tabs/res/resource.h"

namespace {

/// Reads one tab after the other, so that a wrong count ends at the end of the data and claims no memory.
std::vector<CZavuRestoredTabInfo> LoadTabs(CArchive& archive) {
    int count = 0;
    archive >> count;
    std::vector<CZavuRestoredTabInfo> tabs;
    std::set<int> ids;
    for (int i = 0; i < count; ++i) {
        CZavuRestoredTabInfo& tab = tabs.emplace_back();
        archive >> tab.m_strLabel >> tab.m_bVisible >> tab.m_nControlID >> tab.m_bDetachable >> tab.m_clrText >>
            tab.m_clrBack;
        ids.insert(tab.m_nControlID);
    }
    if (count < 0 || ids.size() != tabs.size()) {
        throw CArchiveException(CArchiveException::badIndex);
    }
    return tabs;
}

}  // namespace

// ---- the archive ----

void CZavuBaseTabWnd::Serialize(CArchive& archive) {
    if (archive.IsLoading()) {
        m_RestoredTabs.clear();
        std::vector<CZavuRestoredTabInfo> tabs = LoadTabs(archive);
        archive >> m_nRestoredActiveTab >> m_nRestoredLocation;
        m_RestoredTabs = std::move(tabs);
        return;
    }
    const int count = static_cast<int>(m_Tabs.size()) - HasNewTab();
    archive << count;
    for (int index = 0; index < count; ++index) {
        const CZavuTabInfo& tab = *InfoOf(index);
        // Tabs whose windows are gone get numbers that differ, and that no window has.
        const int controlId = tab.HasWindow() ? tab.m_pWnd->GetDlgCtrlID() : -1 - tab.m_nID;
        archive << tab.GetLabel() << BOOL{tab.m_bVisible} << controlId << BOOL{tab.m_bDetachable} << tab.m_clrText
                << tab.m_clrBack;
    }
    archive << m_nActiveTab << m_nLocation;
}

void CZavuBaseTabWnd::RestoreTab(const CZavuRestoredTabInfo& saved, int tab) {
    CZavuTabInfo& info = *InfoOf(tab);
    if (IsRestoreTabProps()) {
        if (const CZavuTabHost* const host = GetHost(); !host || !host->KeepsName(info.GetWindow())) {
            SetTabLabel(tab, saved.m_strLabel);
        }
        info.m_clrText = saved.m_clrText;
        info.m_clrBack = saved.m_clrBack;
        info.m_bDetachable = saved.m_bDetachable;
    }
    ShowTab(tab, saved.m_bVisible, FALSE, FALSE);
}

void CZavuBaseTabWnd::ApplyRestoredTabInfo(BOOL useTabIndexes) {
    const std::vector<CZavuRestoredTabInfo> savedTabs = m_RestoredTabs;
    const int formerActive = m_nActiveTab;
    int tab = -1;
    for (const CZavuRestoredTabInfo& saved : savedTabs) {
        if (CZavuTabHost* const host = GetHost(); host && !FindTabInfoByCtrlID(saved.m_nControlID, tab)) {
            host->FetchPaneAsTab(static_cast<UINT>(saved.m_nControlID));
        }
    }

    int position = 0;
    int wantedId = -1;
    for (int record = 0; record < std::ssize(savedTabs); ++record) {
        if (!FindTabInfoByCtrlID(savedTabs[record].m_nControlID, tab)) {
            continue;
        }
        if (record == m_nRestoredActiveTab) {
            wantedId = GetTabID(tab);
        }
        RestoreTab(savedTabs[record], tab);
        if (useTabIndexes && tab != position) {
            const int activeId = GetTabID(m_nActiveTab);
            SwapTabs(tab, position);
            m_nActiveTab = GetTabByID(activeId);
        }
        ++position;
    }

    m_bChangeFired = false;
    const int wanted = GetTabByID(wantedId);
    if (CountSelectableTabs() == 0) {
        if (CZavuTabHost* const host = GetHost()) {
            host->OnNoTabRestored();
        }
    } else if (!IsTabVisible(wanted) || !SetActiveTab(wanted)) {
        SetActiveTab(FindNeighbour(0, -1));
    }
    RecalcLayout();
    if (m_nActiveTab != formerActive && !m_bChangeFired) {
        FireChangeActiveTab(m_nActiveTab);
    }
}

// ---- tooltips ----

void CZavuBaseTabWnd::AddTools(CZavuTabInfo& tab) {
    const auto id = static_cast<UINT_PTR>(tab.m_nID);
    tab.m_rectTool = tab.m_rectCloseTool = CRect();
    if (m_pToolTip) {
        m_pToolTip->AddTool(this, m_bCustomToolTips ? LPSTR_TEXTCALLBACK : tab.GetLabel().GetString(), tab.m_rectTool,
                            id);
    }
    if (m_pCloseToolTip) {
        m_pCloseToolTip->AddTool(this, LPSTR_TEXTCALLBACK, tab.m_rectCloseTool, id);
    }
}

void CZavuBaseTabWnd::SetToolRects(CZavuTabInfo& tab, const CRect& label, const CRect& close) {
    const auto id = static_cast<UINT_PTR>(tab.m_nID);
    if (m_pToolTip && tab.m_rectTool != label) {
        m_pToolTip->SetToolRect(this, id, tab.m_rectTool = label);
    }
    if (m_pCloseToolTip && tab.m_rectCloseTool != close) {
        m_pCloseToolTip->SetToolRect(this, id, tab.m_rectCloseTool = close);
    }
}

void CZavuBaseTabWnd::UpdateToolText(const CZavuTabInfo& tab) {
    if (m_pToolTip) {
        m_pToolTip->UpdateTipText(m_bCustomToolTips ? LPSTR_TEXTCALLBACK : tab.GetLabel().GetString(), this,
                                  static_cast<UINT_PTR>(tab.m_nID));
    }
}

BOOL CZavuBaseTabWnd::EnableCustomToolTips(BOOL enable) {
    if (std::exchange(m_bCustomToolTips, enable != FALSE) != (enable != FALSE) && m_pToolTip) {
        for (const auto& tab : m_Tabs) {
            UpdateToolText(*tab);
        }
        RecalcLayout();
    }
    return TRUE;
}

BOOL CZavuBaseTabWnd::OnNeedTipText(UINT, NMHDR* header, LRESULT*) {
    // The tooltip reads the text after this handler has returned, when the window may be gone.
    static CZavuTabTooltipRequest request;
    request = {CString(), this, -1};
    if (m_pCloseToolTip && header->hwndFrom == m_pCloseToolTip->m_hWnd) {
        request.m_strText = LibraryString(IDS_ZAVU_CLOSE);
    } else if (m_pToolTip && header->hwndFrom == m_pToolTip->m_hWnd) {
        const CPoint point = CursorIn(*this);
        CRect close;
        request.m_nTabIndex = GetTabFromPoint(point);
        if (request.m_nTabIndex >= 0 && !(GetTabCloseButton(m_nHighlightedTab, close) && close.PtInRect(point))) {
            Notify(ROVA_ON_GET_TAB_TOOLTIP, 0, reinterpret_cast<LPARAM>(&request), false);
        }
    }
    if (request.m_strText.IsEmpty()) {
        return FALSE;
    }
    reinterpret_cast<NMTTDISPINFO*>(header)->lpszText = const_cast<LPWSTR>(request.m_strText.GetString());
    return TRUE;
}

// ---- screen readers ----

int CZavuBaseTabWnd::GetTabIndexFromAccChild(LONG child) const {
    for (int tab = 0; InfoOf(tab); ++tab) {
        if (IsTabVisible(tab) && --child == 0) {
            return tab;
        }
    }
    return -1;
}

BOOL CZavuBaseTabWnd::SetTabAccData(CZavuTabInfo* tab, CZavuAccessibilityData& data, BOOL active) {
    data.Clear();
    data.name = m_bNoPrefix ? tab->GetLabel() : WithoutMnemonics(tab->GetLabel());
    data.defaultAction = u"Switch";
    data.role = ROLE_SYSTEM_PAGETAB;
    data.state = active ? STATE_SYSTEM_SELECTED : 0;
    data.location = tab->m_rect;
    ClientToScreen(&data.location);
    return TRUE;
}

BOOL CZavuBaseTabWnd::OnSetAccData(LONG child) {
    m_AccData.Clear();
    const int tab = GetTabIndexFromAccChild(child);
    return tab >= 0 && !InfoOf(tab)->m_rect.IsRectEmpty() && SetTabAccData(InfoOf(tab), m_AccData, tab == m_nActiveTab);
}

HRESULT CZavuBaseTabWnd::get_accChildCount(LONG* count) {
    return AnswerCount(GetVisibleTabCount(), count);
}

HRESULT CZavuBaseTabWnd::get_accValue(VARIANT child, BSTR* value) {
    if (IsNumbered(child) || !value) {
        return CZavuAccessibleAnswers::get_accValue(child, value);
    }
    CString label;
    GetTabLabel(m_nActiveTab, label);
    *value = label.IsEmpty() ? nullptr : ::SysAllocString(label.GetString());
    return *value ? S_OK : S_FALSE;
}

HRESULT CZavuBaseTabWnd::get_accRole(VARIANT child, VARIANT* role) {
    return IsNumbered(child) ? CZavuWnd::get_accRole(child, role) : AnswerNumber(ROLE_SYSTEM_PAGETABLIST, role);
}

HRESULT CZavuBaseTabWnd::get_accState(VARIANT child, VARIANT* state) {
    // A strip that is shown and enabled has no state, whatever has the focus in it.
    const bool isOrdinary = IsWindowVisible() && IsWindowEnabled();
    return IsNumbered(child) || !isOrdinary ? CZavuWnd::get_accState(child, state) : AnswerNumber(0, state);
}

HRESULT CZavuBaseTabWnd::accNavigate(LONG direction, VARIANT start, VARIANT* end) {
    if (!end || start.vt != VT_I4) {
        return E_INVALIDARG;
    }
    const auto count = static_cast<LONG>(
        std::ranges::count_if(m_Tabs, [](const auto& tab) { return tab->m_bVisible && !tab->m_rect.IsRectEmpty(); }));
    end->vt = VT_EMPTY;
    return AnswerNeighbour(direction, start.lVal, count, end);
}

HRESULT CZavuBaseTabWnd::accHitTest(LONG left, LONG top, VARIANT* child) {
    CPoint point(left, top);
    ScreenToClient(&point);
    LONG number = 0;
    for (int tab = 0; InfoOf(tab); ++tab) {
        number += IsTabVisible(tab);
        if (IsTabVisible(tab) && InfoOf(tab)->m_rect.PtInRect(point)) {
            SetTabAccData(InfoOf(tab), m_AccData, tab == m_nActiveTab);
            return AnswerNumber(number, child);
        }
    }
    return AnswerNumber(CHILDID_SELF, child);
}

HRESULT CZavuBaseTabWnd::accDoDefaultAction(VARIANT child) {
    if (child.vt != VT_I4) {
        return E_INVALIDARG;
    }
    const int tab = GetTabIndexFromAccChild(child.lVal);
    if (IsNewTab(tab)) {
        FireNewTab();
    } else if (tab >= 0 && !InfoOf(tab)->m_rect.IsRectEmpty()) {
        SetActiveTab(tab);
        FireChangeActiveTab(m_nActiveTab);
    }
    return S_OK;
}
