#include "uilib/tabs/panes/tasks/TasksPaneItems.h"

#include "platform/windows/accessibility/Accessible.h"

namespace {

void Describe(CZavuAccessibilityData& data, const CString& name, LONG role, LONG state) {
    data.Clear();
    data.name = name;
    data.role = role;
    data.state = state;
    data.isHit = TRUE;
}

void Locate(CZavuAccessibilityData& data, const CWnd* parent, const CRect& rect) {
    data.location = rect;
    parent->ClientToScreen(&data.location);
    if (rect.IsRectEmpty()) {
        data.state |= STATE_SYSTEM_INVISIBLE;
    }
}

}  // namespace

BOOL CZavuTasksPanePage::SetACCData(CWnd*, CZavuAccessibilityData& data) {
    Describe(data, m_strName, ROLE_SYSTEM_PAGETAB, STATE_SYSTEM_DEFAULT);
    return TRUE;
}

BOOL CZavuTasksPaneTask::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    const LONG role = m_bSeparator ? ROLE_SYSTEM_SEPARATOR : IsLabel() ? ROLE_SYSTEM_STATICTEXT : ROLE_SYSTEM_LINK;
    Describe(data, m_strName, role,
             !m_bEnabled      ? STATE_SYSTEM_UNAVAILABLE
             : IsSelectable() ? STATE_SYSTEM_FOCUSABLE
                              : 0);
    if (!IsLabel()) {
        data.defaultAction = u"Press";
    }
    Locate(data, parent, m_rect);
    return TRUE;
}

BOOL CZavuTasksPaneGroup::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    Describe(data, m_strName, ROLE_SYSTEM_PUSHBUTTON,
             STATE_SYSTEM_FOCUSABLE | (m_bCollapsed ? STATE_SYSTEM_COLLAPSED : STATE_SYSTEM_EXPANDED));
    data.defaultAction = m_bCollapsed ? u"Expand" : u"Collapse";
    Locate(data, parent, m_rectCaption);
    return TRUE;
}
