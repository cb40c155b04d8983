#include "uilib/tabs/panes/tasks/TaskCmdUI.h"

void CZavuTaskCmdUI::Enable(BOOL on) {
    m_bEnableChanged = TRUE;
    const bool isEnabled = on != FALSE;
    if (!m_pTask || std::exchange(m_pTask->m_bEnabled, isEnabled) == isEnabled) {
        return;
    }
    if (m_pTask->m_hWindow) {
        ::EnableWindow(m_pTask->m_hWindow, isEnabled);
    }
    Redraw();
}

void CZavuTaskCmdUI::SetText(LPCTSTR text) {
    const CString name = CString(text).SpanExcluding(u"\t");
    if (m_pTask && std::exchange(m_pTask->m_strName, name) != name) {
        Redraw();
    }
}

void CZavuTaskCmdUI::Redraw() const {
    if (m_pTask) {
        m_pOther->InvalidateRect(&m_pTask->m_rect);
    }
}
