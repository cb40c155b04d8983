/*
 * Keeps one tip class and one set of measures for the whole program; a change reaches only the
 * tips made after it.
 */
#include "platform/bars/TooltipManager.h"

#include "platform/controls/common/Face.h"

IMPLEMENT_DYNCREATE(CMFCToolTipCtrl, CToolTipCtrl)

void CTooltipManager::SetTooltipParams(UINT, CRuntimeClass* tipClass, const CMFCToolTipInfo* info) {
    s_tipClass = tipClass;
    s_info = info ? *info : CMFCToolTipInfo();
}

std::unique_ptr<CToolTipCtrl> CTooltipManager::CreateToolTip(CWnd* parent) {
    std::unique_ptr<CToolTipCtrl> tip(static_cast<CToolTipCtrl*>(s_tipClass->CreateObject()));
    tip->Create(parent);
    // The width is stored for 100 % and scaled for each new tip.
    tip->SetMaxTipWidth(controls::Scale(s_info.m_nMaxDescrWidth));
    return tip;
}
