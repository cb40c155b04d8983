#include "uilib/tabs/panes/tasks/TaskCmdUI.h"

#include "uilib/tabs/panes/tasks/TasksPane.h"

template <class Change>
void CZavuTaskCmdUI::ChangeTasks(Change change) {
    const auto* const pane = dynamic_cast<CZavuTasksPane*>(m_pOther);
    const CZavuTasksPaneGroup* const group = pane ? pane->GetGroup(static_cast<int>(m_nIndex)) : nullptr;
    if (!group) {
        return;
    }
    for (CZavuTasksPaneTask* const task : PointersTo(group->m_Tasks)) {
        if (task->m_nCommand == m_nID && change(*task)) {
            m_pOther->InvalidateRect(&task->m_rect);
        }
    }
}

void CZavuTaskCmdUI::Enable(BOOL on) {
    m_bEnableChanged = TRUE;
    ChangeTasks([enabled = on != FALSE](CZavuTasksPaneTask& task) {
        const bool changes = std::exchange(task.m_bEnabled, enabled) != enabled;
        if (changes && task.m_hWindow) {
            ::EnableWindow(task.m_hWindow, enabled);
        }
        return changes;
    });
}

void CZavuTaskCmdUI::SetText(LPCTSTR text) {
    const CString name = CString(text).SpanExcluding(u"\t");
    ChangeTasks([&](CZavuTasksPaneTask& task) { return std::exchange(task.m_strName, name) != name; });
}
