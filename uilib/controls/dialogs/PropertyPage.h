#pragma once

#include "platform/app/dialogs/PropertyPage.h"
#include "platform/controls/views/TreeMessages.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/dialogs/DlgImpl.h"
#include "uilib/foundation/Wnd.h"

class CZavuPageHost;
class CZavuPropSheetCategory;

/// A property page that can be drawn through the look. In the library's sheet it also makes room for the sheet's header
/// and gets a layout like the sheet's; in a plain sheet it is a plain page.
class CZavuPropertyPage : public CPropertyPage,
                          public CZavuStyleSource,
                          public CZavuPopupMenuHost,
                          public CZavuLayoutHost {
    DECLARE_DYNCREATE(CZavuPropertyPage)

public:
    explicit CZavuPropertyPage(UINT id = 0, UINT captionId = 0);

    void EnableVisualManagerStyle(BOOL enable, const std::vector<UINT>* excludedIds = nullptr);
    BOOL IsVisualManagerStyle() const override { return m_Impl.IsVisualManagerStyle(); }
    /// After each change of size, and when the page becomes active.
    virtual void AdjustControlsLayout() { m_Impl.AdjustControlsLayout(); }
    void SetActiveMenu(CWnd* menu) override { m_Impl.SetActiveMenu(menu); }
    /// Where the sheet draws its header on this page; empty for none.
    CRect GetHeaderRect() const { return m_rectHeader; }
    void UpdateHeaderRect();

    BOOL OnInitDialog() override;
    BOOL OnSetActive() override;
    BOOL OnApply() override;
    BOOL PreTranslateMessage(MSG* message) override;

    /// Holds the page's picture, too.
    CZavuDlgImpl m_Impl{*this};

    // The page's item in a sheet with a tree; the sheet keeps these.
    CZavuPropSheetCategory* m_pCategory = nullptr;
    int m_nImage = -1;
    int m_nSelectedImage = -1;
    HTREEITEM m_hTreeItem = nullptr;

protected:
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
    void AdjustLayoutArea(CRect& area) const override;

    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    BOOL OnNcActivate(BOOL active);
    void OnNcPaint();
    BOOL OnEraseBkgnd(CDC* dc);
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    void OnLButtonDown(UINT keys, CPoint point);
    LRESULT OnRedrawHeader(WPARAM wParam, LPARAM lParam);
    LRESULT OnChangeVisualManager(WPARAM wParam, LPARAM lParam);
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    /// Null in any other sheet.
    CZavuPageHost* GetHost() const;
    int GetHeaderHeight() const;
    void MoveControlsDown(int distance);
    bool FillBackground(CDC* dc);

    CRect m_rectHeader;
    bool m_bGlassPage = false;  ///< in the wizard with the back arrow, whose pages are white
};
