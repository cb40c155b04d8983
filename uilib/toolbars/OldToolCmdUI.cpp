#include "uilib/toolbars/OldToolCmdUI.h"

#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/commands/Labels.h"

COldToolCmdUI::COldToolCmdUI(CZavuToolBar& bar, int index) : m_bar(bar) {
    m_pOther = &bar;
    m_nID = bar.GetButtonID(index);
    m_nIndex = static_cast<UINT>(index);
    m_nIndexMax = static_cast<UINT>(bar.GetCount());
}

void COldToolCmdUI::Enable(BOOL on) {
    m_bEnableChanged = TRUE;
    const UINT enabled = m_bar.GetButtonStyle(GetIndex()) & ~TBBS_DISABLED;
    m_bar.SetButtonStyle(GetIndex(), on ? enabled : enabled | TBBS_DISABLED);
}

void COldToolCmdUI::SetCheck(int check) {
    const UINT plain = m_bar.GetButtonStyle(GetIndex()) & ~(TBBS_CHECKED | TBBS_INDETERMINATE);
    m_bar.SetButtonStyle(GetIndex(), plain | TBBS_CHECKBOX |
                                         (check == 0   ? 0
                                          : check == 2 ? TBBS_INDETERMINATE
                                                       : TBBS_CHECKED));
}

void COldToolCmdUI::SetRadio(BOOL on) {
    SetCheck(on ? 1 : 0);
    if (CZavuToolbarButton* const button = m_bar.GetButton(GetIndex())) {
        button->SetRadio();
    }
}

void COldToolCmdUI::SetText(LPCTSTR text) {
    CZavuToolbarButton* const button = m_bar.GetButton(GetIndex());
    if (!button || m_bar.bLockTextChanges) {
        return;
    }
    const CString label = BeforeTab(text);
    const CString former = BeforeTab(button->strText);
    if (label != former) {
        // A menu item keeps the name of its shortcut.
        button->strText = label + button->strText.Mid(former.GetLength());
        m_bar.RecalcLayout();
    }
}
