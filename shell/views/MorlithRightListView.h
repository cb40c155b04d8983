#pragma once

#include <vector>

#include "platform/app/controls/Static.h"
#include "platform/app/frames/View.h"
#include "platform/bars/Button.h"
#include "shell/views/EditCustomized.h"
#include "shell/views/LossNotice.h"
#include "shell/views/SortMFCListCtrl.h"

/// The right pane: the rows of a table, 500 a page, or the script of another object.
class CMorlithRightListView : public CView {
    DECLARE_DYNCREATE(CMorlithRightListView)

public:
    /// With less, the pager's buttons would be out of reach.
    static int SmallestWidth();
    /// What is shown and takes the keyboard, in the order of Tab.
    std::vector<CWnd*> TabStops();

    /// Enter presses the pager's buttons too. A click lends them the keyboard, and the rows get it back.
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnDraw(CDC* dc) override;

    int OnCreate(LPCREATESTRUCT create);
    void OnSetFocus(CWnd* former);
    void OnSize(UINT kind, int width, int height);
    LRESULT OnGetListCtrl(WPARAM, LPARAM) { return reinterpret_cast<LRESULT>(&m_wndList); }
    LRESULT OnGetScriptCtrl(WPARAM, LPARAM) { return reinterpret_cast<LRESULT>(&m_wndScript); }
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    LRESULT OnUpdateRecordCount(WPARAM clear, LPARAM table);
    LRESULT OnShowLoss(WPARAM, LPARAM text);
    LRESULT OnSetPage(WPARAM page, LPARAM hasNext);
    LRESULT OnEnablePager(WPARAM enable, LPARAM);
    void OnPageNext();
    void OnPagePrev();
    void OnStopProcess();
    void OnPageReload();
    DECLARE_MESSAGE_MAP()

private:
    /// `x` and `width` at 100 %. In a narrow pane the parts are narrower, and all of them stay in reach.
    CRect PagerPart(int x, int width) const;
    void PlaceContent();
    void ShowLabels();
    void Turn(int direction, UINT message);

    CSortMFCListCtrl m_wndList;
    CEditCustomized m_wndScript;
    CLossNotice m_wndLoss;
    CStatic m_wndTable;  // whose rows are shown: the tree may have gone on to another one
    CBrush m_brBand;
    CString m_strRecords;
    CString m_strPage;
    int m_nPage = 1;
    CMFCButton m_btnNext;
    CMFCButton m_btnPrev;
    CMFCButton m_btnStop;
    CMFCButton m_btnReload;
};
