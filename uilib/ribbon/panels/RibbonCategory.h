#pragma once

#include <memory>
#include <vector>

#include "uilib/foundation/BaseAccessibleObject.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/ribbon/panels/RibbonCategoryScroll.h"
#include "uilib/ribbon/panels/RibbonTab.h"

class CZavuRibbonBar;
class CZavuRibbonCmdUI;
class CZavuRibbonMainPanel;
class CZavuRibbonPanel;
class CZavuRibbonPanelMenuBar;

/// One page of the ribbon: the panels that show under one tab. Where they do not fit they get smaller one step at a
/// time, then become single buttons, and at last the row scrolls.
class CZavuRibbonCategory : public CZavuEnding<CZavuBaseAccessibleObject> {
    DECLARE_DYNCREATE(CZavuRibbonCategory)

public:
    CZavuRibbonCategory();
    /// Images are cut from resources, at 100 %; 0: there are none.
    CZavuRibbonCategory(CZavuRibbonBar* bar, LPCTSTR name, UINT smallImages = 0, UINT largeImages = 0,
                        CSize smallSize = {16, 16}, CSize largeSize = {32, 32});
    ~CZavuRibbonCategory() override;
    void OnGone() override;
    void CommonInit(CZavuRibbonBar* bar, LPCTSTR name, UINT smallImages, UINT largeImages, CSize smallSize,
                    CSize largeSize);

    // ---- panels, which the category owns ----

    /// The class is `CZavuRibbonPanel` or one derived from it. The icon goes with the panel.
    CZavuRibbonPanel* AddPanel(LPCTSTR name, HICON icon = nullptr, CRuntimeClass* panelClass = nullptr);
    CZavuRibbonPanel* AddPanel(std::unique_ptr<CZavuRibbonPanel> panel);
    /// FALSE: there is no such panel.
    BOOL RemovePanel(int index);
    int GetPanelCount() const { return static_cast<int>(arPanels.size()); }
    CZavuRibbonPanel* GetPanel(int index) const { return arPanels[index].get(); }
    /// -1: it is not in this category.
    int GetPanelIndex(const CZavuRibbonPanel* panel) const;
    /// The application menu or the backstage view, when that is all the category holds.
    virtual CZavuRibbonMainPanel* GetMainPanel() const;
    /// An element that is in no panel, but can be found and put on the quick access toolbar.
    void AddHidden(std::unique_ptr<CZavuBaseRibbonElement> element);

    // ---- names ----

    /// A mnemonic, or what stands behind a line break, becomes the tab's key tip.
    void SetName(LPCTSTR name);
    LPCTSTR GetName() const { return strName; }
    /// The user's name for it, if there is one. Never empty.
    CString GetDisplayName(BOOL forTab = FALSE) const;
    /// Panels as indexes, in the order in which they are to get smaller, each time by a step. -1 behind one collapses
    /// it at once. Empty: the panel with the most steps left goes first.
    void SetCollapseOrder(const std::vector<int>& order);

    // ---- layout; the bar sets `rect` first ----

    virtual void RecalcLayout(CDC* dc);
    virtual void ReposPanels(CDC* dc);
    virtual void ReposPanelsVert(CDC* dc);
    int GetMaxHeight(CDC* dc);
    void RecalcPanelWidths(CDC* dc);
    void CleanUpSizes();
    int GetMinWidth(CDC* dc);
    /// Whether the panels fit in their present steps. Those at their last step are marked to collapse.
    BOOL SetPanelsLayout(int width);
    void ResetPanelsLayout();
    void UpdateScrollButtons();
    CRect GetScrollArea() const;
    /// A step of 0 is the usual one. TRUE: something has moved.
    virtual BOOL ScrollHorz(BOOL left, int step = 0);
    void EnsureVisible(CZavuBaseRibbonElement* element);

    // ---- showing ----

    void SetActive(BOOL active);
    /// Restores or minimizes the whole bar.
    void ShowPanels(BOOL show);
    virtual void OnDraw(CDC* dc);
    virtual BOOL OnDrawImage(CDC* dc, CRect rect, CZavuBaseRibbonElement* element, BOOL large, int image, BOOL center);
    /// At the screen's resolution.
    CSize GetImageSize(BOOL large) const;
    /// Between the tabs and the panels; the look's, at the screen's resolution.
    static int GetPanelSpacing();
    virtual void OnRTLChanged(BOOL rightToLeft);
    virtual void OnReservedHook() {}

    // ---- mouse, keys and commands ----

    // The window hands the mouse to the category, this to the panel under it, and that to the window's pointer.
    virtual void OnCancelMode();
    /// Answers the pressed element.
    virtual CZavuBaseRibbonElement* OnLButtonDown(CPoint point);
    virtual void OnLButtonUp(CPoint point);
    virtual void OnMouseMove(CPoint point);
    virtual BOOL OnKey(UINT key);
    /// It gets the keys, and comes into view.
    void SetFocused(CZavuBaseRibbonElement& element);
    virtual void OnUpdateCmdUI(CZavuRibbonCmdUI* cmdUI, CFrameWnd* target, BOOL disableIfNoHandler);
    virtual BOOL NotifyControlCommand(UINT code, WPARAM wParam, LPARAM lParam, LRESULT* result);

    // ---- searches; these answer null, or add nothing, when there is none ----

    CZavuBaseRibbonElement* HitTest(CPoint point, BOOL panelCaption = FALSE);
    CZavuBaseRibbonElement* HitTestScrollButtons(CPoint point);
    CZavuRibbonPanel* GetPanelFromPoint(CPoint point) const;
    CZavuRibbonPanel* FindPanelWithElem(const CZavuBaseRibbonElement* element) const;
    CZavuBaseRibbonElement* FindByID(UINT id, BOOL visibleOnly = TRUE, BOOL excludeMenuItems = FALSE) const;
    void GetElementsByID(UINT id, CZavuRibbonElements& elements) const;
    void GetElementsByText(const CString& text, CZavuRibbonElements& elements, DWORD flag = 0) const;
    void GetElements(CZavuRibbonElements& elements) const;
    void GetVisibleElements(CZavuRibbonElements& elements) const;
    /// These scroll the row to that end.
    CZavuBaseRibbonElement* GetFirstVisibleElement();
    CZavuBaseRibbonElement* GetLastVisibleElement();
    CZavuBaseRibbonElement* GetDroppedDown() const;
    CZavuBaseRibbonElement* GetFocused() const;
    /// While the category is a popup: the element that opened it.
    CZavuBaseRibbonElement* GetParentButton() const;
    BOOL IsMainButtonTabStyle() const;

    /// Copies the panels too.
    virtual void CopyFrom(const CZavuRibbonCategory& source);

    // ---- screen readers; panels are counted from 1 ----

    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accChild(VARIANT child, IDispatch** object) override;
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) override;
    HRESULT accNavigate(LONG direction, VARIANT start, VARIANT* end) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;
    CWnd* GetParentWnd() const override;
    BOOL OnSetAccData(LONG child) override;
    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;

    CString strName;
    int nKey = -1;                  ///< by which the user's changes know it; only above 0
    BOOL bFixedPanelOrder = FALSE;  ///< the user cannot change it
    BOOL bIsActive = FALSE;
    BOOL bIsVisible = TRUE;  ///< it has a tab
    BOOL bIsUserCategory = FALSE;
    BOOL bReserved = FALSE;
    BOOL bColumnLayout = FALSE;  ///< the panels stand one below another
    CZavuOwnedList<CZavuRibbonPanel> arPanels;
    CZavuRibbonBar* pParentRibbonBar = nullptr;
    CZavuRibbonPanelMenuBar* pParentMenuBar = nullptr;  ///< the popup that shows it
    CRect rect{0, 0, 0, 0};                             ///< empty: it is not shown
    CZavuRibbonTab tab;
    CZavuRibbonCategoryScroll scrollLeft;
    CZavuRibbonCategoryScroll scrollRight;
    int nScrollOffset = 0;
    int nReserved0 = 0;
    UINT nContextID = 0;  ///< categories with the same one share a caption above their tabs
    int nLastLayoutWidth = -1;
    int nLastLayoutTop = 0;
    int nMinWidth = -1;  ///< with all panels collapsed; -1: not known
    std::vector<int> arCollapseOrder;
    int nReserved1 = 0;
    int nReserved2 = 0;
    CZavuToolBarImages imagesSmall;
    CZavuToolBarImages imagesLarge;
    CZavuOwnRibbonElements arHiddenElements;

private:
    CWnd* GetHostWnd() const;
    void Invalidate() const;
    void RedrawNow(const CRect& place) const;
    std::vector<CZavuRibbonPanel*> GetPanelsInOrder() const;
    bool IsPanelHidden(const CZavuRibbonPanel& panel) const;
    bool ReduceInOrder(int width);
    bool ReduceOnce();
    void HidePanels(CDC* dc);
    BOOL MoveFocus(UINT key);

    int m_nRowWidth = 0;  ///< from the left edge to the end of the last panel, when not scrolled
};
