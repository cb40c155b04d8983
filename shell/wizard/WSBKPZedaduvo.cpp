#include "shell/wizard/WSBKPZedaduvo.h"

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
    DeleteSetList(m_pSetList);
    m_pSetList = sets;
}
