#pragma once

#include <memory>

#include "platform/bars/DockablePane.h"
#include "shell/views/ClassToolBar.h"

class CZavuGridCtrlEx;

/// The report pane: a list under a toolbar, which saves the list as a web page. The frame keeps one, whose window is
/// never made.
class CChilyDockView : public CDockablePane {
public:
    CChilyDockView();
    ~CChilyDockView() override;

    CZavuGridCtrlEx& GetGrid() const { return *m_pGrid; }
    /// Under a name that the folder does not have yet. Answers the file's path; empty when it could not be written.
    CString SaveReportTo(const CString& folder) const;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    void OnSaveHtmlReport();
    DECLARE_MESSAGE_MAP()

private:
    std::unique_ptr<CZavuGridCtrlEx> m_pGrid;
    CClassToolBar m_wndToolBar;
};
