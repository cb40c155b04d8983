#pragma once

#include <map>
#include <memory>
#include <vector>

#include "uilib/foundation/BaseAccessibleObject.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/ribbon/elements/RibbonDefaultPanelButton.h"
#include "uilib/ribbon/elements/RibbonLaunchButton.h"

class CZavuRibbonCategory;
class CZavuRibbonCmdUI;
class CZavuRibbonPaletteButton;
class CZavuRibbonPanelMenu;
class CZavuRibbonPanelMenuBar;
class CZavuScrollBar;
class CZavuToolBarImages;
class RibbonPointer;

/// A titled box of elements in a category. It lays them out in columns or rows, gets narrower step by step, and ends as
/// one button that opens it as a popup. Popups show panels too: as a menu, a toolbar, or the items of a gallery.
class CZavuRibbonPanel : public CZavuEnding<CZavuBaseAccessibleObject> {
    DECLARE_DYNCREATE(CZavuRibbonPanel)

public:
    /// What stands behind a line break of the name is the key tip of the collapsed panel, and the icon is its image.
    explicit CZavuRibbonPanel(LPCTSTR name = nullptr, HICON icon = nullptr, BOOL autoDestroyIcon = TRUE);
    /// The drop-down of a gallery.
    explicit CZavuRibbonPanel(CZavuRibbonPaletteButton* gallery);
    ~CZavuRibbonPanel() override;
    void OnGone() override;

    // ---- elements, which the panel owns ----

    /// The arguments are those of the constructor.
    void SetName(LPCTSTR name, HICON icon = nullptr, BOOL autoDestroyIcon = TRUE);
    void SetParentCategory(CZavuRibbonCategory* category);
    /// What the panel's elements belong to.
    CZavuRibbonHosts GetHosts() const;
    /// Attaches all elements anew, after the panel has come to another host.
    void AttachElements();

    virtual void Add(std::unique_ptr<CZavuBaseRibbonElement> element);
    /// Makes an element, adds it, and answers it.
    template <class Element, class... Arguments>
    Element* AddNew(Arguments&&... arguments) {
        auto element = std::make_unique<Element>(std::forward<Arguments>(arguments)...);
        Element* const added = element.get();
        Add(std::move(element));
        return added;
    }
    virtual void AddSeparator();
    /// -1: at the end. FALSE, and the element is gone: there is no such place.
    virtual BOOL Insert(std::unique_ptr<CZavuBaseRibbonElement> element, int index = -1);
    virtual BOOL InsertSeparator(int index);
    virtual void RemoveAll();
    int GetCount() const { return static_cast<int>(arElements.size()); }
    /// Null: there is none.
    CZavuBaseRibbonElement* GetElement(int index) const;
    virtual int GetIndex(const CZavuBaseRibbonElement* element) const;
    /// The button in the caption; an id of 0 takes it away. `image` is one of the category's small images.
    void EnableLaunchButton(UINT id, int image = -1, LPCTSTR keys = nullptr);
    /// Copies the elements too; each copy is linked to the element it stands for.
    virtual void CopyFrom(const CZavuRibbonPanel& source);

    // ---- what it is ----

    /// The application menu or the backstage view.
    virtual BOOL IsMainPanel() const { return FALSE; }
    virtual BOOL IsBackstageViewPanel() const { return FALSE; }
    virtual BOOL IsSingleWidthMenu() const { return FALSE; }
    /// Clears `bNeverCollapse` when an element forbids that.
    virtual BOOL IsNonCollapsible();
    BOOL IsCollapsed() const { return !collapsedButton.rect.IsRectEmpty(); }
    BOOL IsHighlighted() const { return bPanelHot; }
    BOOL IsMainButtonTabStyle() const;
    /// The user's name for it, if there is one.
    CString GetDisplayName() const;
    /// While it is a popup: the element that opened it.
    CZavuBaseRibbonElement* GetPopupOwner() const;
    virtual BOOL GetSubMenuLocation(CRect&) const { return FALSE; }
    /// For the panel of the backstage view, which has pages.
    virtual void SelectPage(CZavuBaseRibbonElement*) {}

    // ---- sizes ----

    virtual CSize GetCaptionSize(CDC* dc) const;
    virtual int GetHeight(CDC* dc);
    /// Finds the widths at which the layout changes.
    virtual void RecalcWidths(CDC* dc, int height);
    int GetMinWidth(CDC* dc);
    void CleanUpSizes();
    /// It has changed: it is measured, and the ribbon lays itself out, once the program has done.
    void RequestLayout();

    // ---- layout ----

    virtual void Reposition(CDC* dc, const CRect& place);
    virtual void RepositionMenu(CDC* dc, const CRect& place);
    virtual void RepositionPalette(CDC* dc, const CRect& place);
    void ShowDefaultButton(CDC* dc);
    /// To the last step, from the next layout on.
    void ForceCollapse();
    virtual void OnAfterChangeRect(CDC* dc);
    virtual void OnShow(BOOL show);
    virtual void OnRTLChanged(BOOL rightToLeft);

    // ---- the drop-down of a gallery ----

    /// The smallest useful one; -1, -1: the panel is none.
    CSize GetPaletteMenuSize();
    CRect GetPaletteRect() const;
    void ScrollPalette(int value, BOOL relative = FALSE);
    /// Whatever it is that scrolls here: the category, a gallery or a long menu.
    void ScrollTo(CZavuBaseRibbonElement& element);
    void MakePaletteItemVisible(CZavuBaseRibbonElement* element, BOOL updateScrollBar = TRUE);

    // ---- drawing ----

    virtual void DoPaint(CDC* dc);
    void DoPaintPalette(CDC* dc);
    virtual void RedrawElement(CZavuBaseRibbonElement* element);
    /// The border of the popup around the panel has just been drawn.
    virtual void OnDrawMenuBorder(CZavuRibbonPanelMenuBar*, CDC*) {}

    // ---- mouse, keys and commands ----

    virtual void Highlight(BOOL highlight, CPoint point);
    /// Answers the pressed element; null when there is none, or the popup has gone.
    virtual CZavuBaseRibbonElement* MouseButtonDown(CPoint point);
    virtual void MouseButtonUp(CPoint point);
    /// What is pressed does nothing, and nothing is highlighted.
    void CancelMode();
    virtual BOOL OnKey(UINT key);
    void SetFocused(CZavuBaseRibbonElement* element);
    /// Chooses the first element that has no field to type into, if there is one.
    void ChooseFirstCommand();
    /// Opens the collapsed panel below that element; null: below its button. Null when that failed.
    CZavuRibbonPanelMenu* ShowPopup(CZavuBaseRibbonElement* element = nullptr);
    virtual void OnUpdateCmdUI(CZavuRibbonCmdUI* cmdUI, CFrameWnd* target, BOOL disableIfNoHandler);
    virtual BOOL NotifyControlCommand(UINT code, WPARAM wParam, LPARAM lParam, LRESULT* result);

    // ---- searches; these answer null, or add nothing, when there is none ----

    virtual CZavuBaseRibbonElement* HitTest(CPoint point, BOOL captionCounts = FALSE);
    virtual int HitTestEx(CPoint point) const;
    CZavuBaseRibbonElement* FindByID(UINT id, BOOL excludeMenuItems = FALSE);
    BOOL HasElement(const CZavuBaseRibbonElement* element) const;
    void GetElements(CZavuRibbonElements& elements);
    void GetElementsByID(UINT id, CZavuRibbonElements& elements);
    void GetElementsByText(const CString& text, CZavuRibbonElements& elements, DWORD flag = 0);
    void GetVisibleElements(CZavuRibbonElements& elements);
    CZavuBaseRibbonElement* GetFirstTabStop() const;
    CZavuBaseRibbonElement* GetLastTabStop() const;
    CZavuBaseRibbonElement* GetPressed() const;
    CZavuBaseRibbonElement* GetDroppedDown();
    CZavuBaseRibbonElement* GetFocused();
    /// Under the mouse, or where the keys are.
    CZavuBaseRibbonElement* GetHighlighted() const;

    // ---- screen readers; the elements that show are counted from 1 ----

    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) override;
    HRESULT accNavigate(LONG direction, VARIANT start, VARIANT* end) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;
    CWnd* GetParentWnd() const override;
    BOOL OnSetAccData(LONG child) override;
    BOOL SetACCData(CWnd* parent, CZavuAccessibilityData& data) override;

    int nKey = -1;  ///< by which the user's changes know it; only above 0
    CString strName;
    CRect rect{0, 0, 0, 0};  ///< in the window that shows it; empty: it is not shown
    CZavuWeakPtr<CZavuRibbonCategory> pParentCategory;
    CZavuRibbonPanelMenuBar* pParentMenuBar = nullptr;  ///< the popup that shows it
    std::vector<int> arWidths;                          ///< the widest first, the collapsed form last
    /// For panels in rows: from the width of the content to that of the layout that made it.
    std::map<int, int> mapTrialWidths;
    int nWidthIndex = 0;
    int nContentWidth = 0;
    int nRowCount = 0;
    int nHorzMargin = 4;
    int nVertMargin = 2;
    CZavuRibbonDefaultPanelButton collapsedButton{this};
    CZavuRibbonLaunchButton launchButton;
    BOOL bCaptionShown = FALSE;  ///< it is not collapsed
    BOOL bCollapsedMark = FALSE;
    BOOL bNeverCollapse = FALSE;
    BOOL bAlwaysCollapsed = FALSE;
    BOOL bPanelHot = FALSE;
    BOOL bInWidthCalc = FALSE;
    BOOL bColumnsAllowed = TRUE;
    BOOL bMenuMode = FALSE;
    BOOL bImageColumn = FALSE;
    BOOL bToolbarMode = FALSE;
    BOOL bSingleRow = FALSE;
    CRect rectCaption{0, 0, 0, 0};
    int nMaxRows = 3;
    BOOL bPanelOption = FALSE;
    CZavuWeakPtr<CZavuRibbonPaletteButton> pPaletteButton;  ///< the panel is its drop-down
    CRect rectTopArea{0, 0, 0, 0};
    CRect rectBottomArea{0, 0, 0, 0};
    CZavuScrollBar* pScrollBarVert = nullptr;
    CZavuScrollBar* pScrollBarHorz = nullptr;
    int nScrollOffsetVert = 0;  ///< of a menu, the first element that shows; else in pixels
    int nScrollOffsetHorz = 0;
    BOOL bMoreBelow = FALSE;
    BOOL bNavigateFromEdit = FALSE;
    CZavuOwnRibbonElements arElements;

protected:
    void CommonInit(LPCTSTR name, HICON icon, BOOL autoDestroyIcon);

private:
    class Columns;
    class Rows;
    struct KeyAction;

    /// Of the window that shows it; null: none does.
    RibbonPointer* GetPointer() const;

    bool FindColumnWidths(CDC* dc, int height, int collapsedWidth);
    void FindRowWidths(CDC* dc, int height, int collapsedWidth);
    void ClosePopup();
    void InsertUserTools();
    void Hide();
    void FitToContent(CDC* dc, bool isColumns, CSize caption);

    /// Up and Down go through these before they leave for what stands below.
    virtual bool IsInList(const CZavuBaseRibbonElement* element) const;
    KeyAction FindKeyAction(UINT key);
    KeyAction FindByMnemonic(UINT key);
    CZavuBaseRibbonElement* FindNextByKey(UINT key);
    CZavuBaseRibbonElement* FindInNearestRow(const CZavuRibbonElements& candidates, bool below) const;
    CZavuBaseRibbonElement* FindInNextColumn(const CZavuRibbonElements& candidates, bool toTheRight) const;
    bool LeaveSubMenu();
    void ScrollPaletteByKey(UINT key);
    void MoveHotTo(CZavuBaseRibbonElement* element);
    void ScrollRowsTo(const CZavuBaseRibbonElement& target);
    void ActivateHot();
};
