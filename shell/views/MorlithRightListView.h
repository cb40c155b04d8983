#pragma once

#include "platform/app/frames/View.h"
#include "platform/bars/Button.h"
#include "shell/views/EditCustomized.h"
#include "shell/views/SortMFCListCtrl.h"

/// The right pane: the rows of a table, 500 a page, or the script of another object.
class CMorlithRightListView : public CView {
    DECLARE_DYNCREATE(CMorlithRightListView)

protected:
    void OnDraw(CDC* dc) override;

    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    LRESULT OnGetListCtrl(WPARAM, LPARAM) { return reinterpret_cast<LRESULT>(&m_wndList); }
    LRESULT OnGetScriptCtrl(WPARAM, LPARAM) { return reinterpret_cast<LRESULT>(&m_wndScript); }
    LRESULT OnUpdateRecordCount(WPARAM clear, LPARAM);
    LRESULT OnSetPage(WPARAM page, LPARAM hasNext);
    LRESULT OnEnablePager(WPARAM enable, LPARAM);
    void OnPageNext();
    void OnPagePrev();
    void OnStopProcess();
    void OnPageReload();
    DECLARE_MESSAGE_MAP()

private:
    /// `x` and `width` at 100 %.
    CRect PagerPart(int x, int width) const;
    void ShowLabels();
    void Turn(int direction, UINT message);

    CSortMFCListCtrl m_wndList;
    CEditCustomized m_wndScript;
    CString m_strRecords;
    CString m_strPage;
    int m_nPage = 1;
    CMFCButton m_btnNext;
    CMFCButton m_btnPrev;
    CMFCButton m_btnStop;
    CMFCButton m_btnReload;
};
