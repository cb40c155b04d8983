#pragma once

#include "platform/app/core/CmdTarget.h"

/// Stands for the tasks of one command in one group: `m_pOther` is the pane, `m_nIndex` the group.
class CZavuTaskCmdUI : public CCmdUI {
public:
    void Enable(BOOL on = TRUE) override;
    /// Up to a tab, behind which menus name their key.
    void SetText(LPCTSTR text) override;
    void SetCheck(int = 1) override {}
    void SetRadio(BOOL = TRUE) override {}

private:
    /// `change` answers whether the task has to be painted anew.
    template <class Change>
    void ChangeTasks(Change change);
};
