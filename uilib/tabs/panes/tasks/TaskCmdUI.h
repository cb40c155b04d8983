#pragma once

#include "platform/app/core/CmdTarget.h"
#include "uilib/tabs/panes/tasks/TasksPaneItems.h"

/// Stands for one task: `m_pOther` is the pane, `m_nIndex` the group.
class CZavuTaskCmdUI : public CCmdUI {
public:
    void Enable(BOOL on = TRUE) override;
    /// Up to a tab, behind which menus name their key.
    void SetText(LPCTSTR text) override;
    void SetCheck(int = 1) override {}
    void SetRadio(BOOL = TRUE) override {}

    CZavuWeakPtr<CZavuTasksPaneTask> m_pTask;

private:
    void Redraw() const;
};
