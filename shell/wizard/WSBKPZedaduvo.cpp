#include "shell/wizard/WSBKPZedaduvo.h"

#include <algorithm>

#include "shell/recovery/DatabaseInfo.h"

IMPLEMENT_DYNAMIC(CWSBKPZedaduvo, CPropertySheet)

CWSBKPZedaduvo::CWSBKPZedaduvo(CWnd* parent) : CPropertySheet(u"SQL Backup Zedaduvo", parent) {
    AddPage(&m_pageSource);
    AddPage(&m_pageSets);
    AddPage(&m_pageSummary);
}

CWSBKPZedaduvo::~CWSBKPZedaduvo() {
    DeleteSetList(m_pSetList);
}

void CWSBKPZedaduvo::SetSetList(CSetList* sets) {
    const auto wasSelected = [this](const CSetName& set) {
        return m_pSetList && std::ranges::any_of(*m_pSetList, [&set](const CSetName* former) {
                   return former->m_nSelected && former->m_nDataOffset == set.m_nDataOffset &&
                          former->m_strName == set.m_strName && former->m_strDate == set.m_strDate;
               });
    };
    for (CSetName* set : *sets) {
        set->m_nSelected = wasSelected(*set);
    }
    DeleteSetList(m_pSetList);
    m_pSetList = sets;
}
