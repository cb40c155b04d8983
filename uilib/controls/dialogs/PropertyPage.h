#pragma once

#include "platform/app/dialogs/PropertyPage.h"
#include "uilib/controls/dialogs/DlgImpl.h"
#include "uilib/foundation/Wnd.h"

/// A property page that can be drawn through the look. Until that is asked for, it is a plain page.
class CZavuPropertyPage : public CPropertyPage, public CZavuStyleSource {
    DECLARE_DYNCREATE(CZavuPropertyPage)

public:
    explicit CZavuPropertyPage(UINT id = 0, UINT captionId = 0);

    void EnableVisualManagerStyle(BOOL enable, const std::vector<UINT>* excludedIds = nullptr);
    BOOL IsVisualManagerStyle() const override { return m_Impl.IsVisualManagerStyle(); }

    BOOL OnInitDialog() override;

    CZavuDlgImpl m_Impl{*this};

protected:
    void OnDestroy();
    BOOL OnEraseBkgnd(CDC* dc);
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    LRESULT OnChangeVisualManager(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()
};
