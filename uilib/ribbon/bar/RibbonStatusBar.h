#pragma once

#include "platform/app/core/Ids.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/themes/StatusBarState.h"

/// A status bar of ribbon elements: ordinary ones at its start and, in a darker area at its end, extended ones, such as
/// the buttons of the view. The user chooses in its menu which of them show.
class CZavuRibbonStatusBar : public CZavuRibbonBar, public CZavuFrameRibbonStatusBar, public CZavuStatusBarState {
    DECLARE_DYNCREATE(CZavuRibbonStatusBar)

public:
    CZavuRibbonStatusBar();
    ~CZavuRibbonStatusBar() override;

    BOOL Create(CWnd* parent, DWORD style = WS_CHILD | WS_VISIBLE | CBRS_BOTTOM, UINT id = AFX_IDW_STATUS_BAR);

    // ---- elements, which the bar owns; the label names one in the menu ----

    CZavuBaseRibbonElement* AddElement(std::unique_ptr<CZavuBaseRibbonElement> element, LPCTSTR label = nullptr,
                                       BOOL visible = TRUE);
    CZavuBaseRibbonElement* AddExtendedElement(std::unique_ptr<CZavuBaseRibbonElement> element, LPCTSTR label = nullptr,
                                               BOOL visible = TRUE);
    /// A line between ordinary elements.
    void AddSeparator();
    /// FALSE: there is none with this command.
    BOOL RemoveElement(UINT id);
    void RemoveAll();
    BOOL IsExtendedElement(const CZavuBaseRibbonElement* element) const;
    /// Null: there is none.
    CZavuBaseRibbonElement* FindElement(UINT id) const;
    void ShowElement(UINT id, BOOL show = TRUE);

    /// Instead of the ordinary elements; empty: those are back.
    void SetInformation(LPCTSTR text);
    LPCTSTR GetInformation() const { return strInformation; }

    BOOL GetExtendedArea(CRect& area) const override;
    BOOL IsBottomFrame() const override { return bBottomFrame; }
    void SetBottomFrame(BOOL reachesIn) override { bBottomFrame = reachesIn; }

    BOOL IsMainRibbonBar() const override { return FALSE; }
    BOOL IsMinimizedPopupDisabled() const override { return TRUE; }
    void RecalcLayout() override;
    CSize CalcFixedLayout(BOOL stretch, BOOL horizontal) override;
    CZavuBaseRibbonElement* HitTest(CPoint point, BOOL withCategory = FALSE, BOOL captionCounts = FALSE) override;
    CZavuBaseRibbonElement* GetDroppedDown() override;
    CZavuBaseRibbonElement* GetFocused() override;
    BOOL ShowElementContextMenu(CWnd* window, int x, int y, CZavuBaseRibbonElement* element) override;
    void DoPaint(CDC* dc) override;
    void OnUpdateCmdUI(CFrameWnd* target, BOOL disableIfNoHandler) override;
    BOOL LoadState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;
    BOOL SaveState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;

    BOOL bHiddenByBackstage = FALSE;  ///< set while the backstage view hides the bar

protected:
    std::vector<CZavuBaseAccessibleObject*> GetAccessibleChildren() override;

    LRESULT OnChangeVisualManager(WPARAM, LPARAM);
    DECLARE_MESSAGE_MAP()

private:
    struct Pane {
        std::unique_ptr<CZavuBaseRibbonElement> element;
        CString label;
        bool isVisible = true;
    };

    /// Ordinary and extended ones.
    CZavuRibbonElements GetAll() const;
    Pane MakePane(std::unique_ptr<CZavuBaseRibbonElement> element, LPCTSTR label, BOOL visible);
    int PlaceExtended(CDC* dc, CRect area);
    void OnElementsChanged();
    bool WriteTo(CZavuRegistry& store) const;

    CZavuSettingsSection::Known m_knownPanes;
    std::vector<Pane> m_elements;
    std::vector<Pane> m_extendedElements;
    CString strInformation;
    CRect rectInformation{0, 0, 0, 0};
    CRect rectExtended{0, 0, 0, 0};
    BOOL bBottomFrame = FALSE;
};
