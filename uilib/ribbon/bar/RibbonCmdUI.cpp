#include "uilib/ribbon/bar/RibbonCmdUI.h"

#include "uilib/ribbon/elements/BaseRibbonElement.h"

void CZavuRibbonCmdUI::Repaint() const {
    if (m_pOther && m_pOther->GetSafeHwnd() && !pUpdated->rect.IsRectEmpty()) {
        m_pOther->RedrawWindow(&pUpdated->rect, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
    }
}

void CZavuRibbonCmdUI::Enable(BOOL on) {
    m_bEnableChanged = TRUE;
    if (!pUpdated || !pUpdated->IsDisabled() == !!on) {
        return;
    }
    pUpdated->bDisabled = !on;
    pUpdated->OnEnable(on);
    Repaint();
}

void CZavuRibbonCmdUI::SetCheck(int check) {
    if (!pUpdated || pUpdated->IsChecked() == check) {
        return;
    }
    pUpdated->bChecked = check;
    pUpdated->OnCheck(check);
    Repaint();
}

void CZavuRibbonCmdUI::SetRadio(BOOL on) {
    if (pUpdated) {
        pUpdated->bRadio = on;
        SetCheck(on != 0);
    }
}

void CZavuRibbonCmdUI::SetText(LPCTSTR text) {
    if (!pUpdated) {
        return;
    }
    // The text may have a key tip, which the label has not.
    const CString former = pUpdated->strText;
    pUpdated->SetText(text);
    if (pUpdated->strText != former) {
        Repaint();
    }
}
