// TODO(tabs): the large buttons, which need docking panes and toolbars. Until then the list takes their place.

#include "uilib/controls/sheets/PropertySheet.h"

CWnd* CZavuPropertySheet::CreateOutlookBar() {
    return CreateList();
}
void CZavuPropertySheet::AddOutlookButton(int, const CString&) {}
void CZavuPropertySheet::RemoveOutlookButton(int) {}
void CZavuPropertySheet::MarkOutlookButton() {}
void CZavuPropertySheet::ResetOutlookScrolling() {}
bool CZavuPropertySheet::IsOnOutlookButton(CPoint) const {
    return false;
}
