#pragma once

#include <memory>
#include <vector>

#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/ribbon/RibbonPointer.h"
#include "uilib/toolbars/menus/PopupMenuBar.h"

class CZavuBaseRibbonElement;
class CZavuRibbonBar;
class CZavuRibbonButton;
class CZavuRibbonCategory;
class CZavuRibbonPaletteButton;
class CZavuRibbonPanel;

/// What every popup of the ribbon holds: a panel, or the category of a minimized ribbon, that it lays out, draws and
/// feeds with the mouse and the keyboard. It shows copies; each stands for an element of the ribbon, which sends the
/// commands.
class CZavuRibbonPanelMenuBar : public CZavuPopupMenuBar, public RibbonPointer::Host {
    DECLARE_DYNAMIC(CZavuRibbonPanelMenuBar)

public:
    static constexpr UINT_PTR kRepeatTimer = 3;
    using Elements = std::vector<CZavuBaseRibbonElement*>;

    /// An empty panel.
    CZavuRibbonPanelMenuBar();
    /// A copy of the panel.
    explicit CZavuRibbonPanelMenuBar(CZavuRibbonPanel* panel);
    /// Copies of the elements: the menu of a button or, in toolbar mode, a mini toolbar.
    CZavuRibbonPanelMenuBar(CZavuRibbonBar* ribbonBar, const Elements& elements, BOOL toolbarMode);
    /// The drop-down of a gallery.
    explicit CZavuRibbonPanelMenuBar(CZavuRibbonPaletteButton* gallery);
    /// A copy of the category, in this size.
    CZavuRibbonPanelMenuBar(CZavuRibbonCategory* category, CSize size);
    ~CZavuRibbonPanelMenuBar() override;
    void OnGone() override;

    // ---- what it shows ----

    /// Replaces the panel's elements by copies of these.
    void AddElements(CZavuRibbonBar* ribbonBar, const Elements& elements, BOOL toolbarMode);
    CZavuRibbonPanel* GetPanel() const { return pPanel.get(); }
    CZavuRibbonCategory* GetCategory() const { return pCategory.get(); }
    CZavuRibbonBar* GetRibbonBar() const;
    /// The copy of this element; null when there is none.
    CZavuBaseRibbonElement* FindByOriginal(CZavuBaseRibbonElement* element) const;
    /// The element at a point of the client area.
    CZavuBaseRibbonElement* HitTestElement(CPoint point) const;
    /// It shows the application menu or the backstage view.
    BOOL IsMainPanel() const;
    /// The key tips that show are those of its elements.
    bool HasKeyTips() const;
    /// Of the client area, as the opener wants it; 0: as large as needed.
    void SetPreferredSize(int width, int height);

    // ---- the elements' side ----

    /// An element was clicked: it sends its command, and the popup goes.
    virtual void OnClickButton(CZavuBaseRibbonElement* element);
    /// The mouse or the keyboard has come to another element; null: to none.
    void OnChangeHighlighted(CZavuBaseRibbonElement* element) override;
    /// No menu that waits to be opened opens.
    void CloseOpenTimer();
    void PopToolTip();
    /// Scrolls a gallery or the backstage view.
    void ScrollVertically(UINT code, UINT position = 0);

    virtual BOOL IsBackstageView() const { return FALSE; }
    /// The border of the popup around it has just been drawn.
    virtual void OnDrawMenuBorder(CDC* dc);

    // ---- as a toolbar ----

    CSize CalcSize(BOOL vertical) override;
    void AdjustLocations() override;
    void DoPaint(CDC* dc) override;
    BOOL OnKey(UINT key) override;
    void OnUpdateCmdUI(CFrameWnd* target, BOOL disableIfNoHandler) override;
    void CloseDelayedSubMenu() override;
    void RestoreDelayedSubMenu() override;
    BOOL IsRibbonPanel() const override { return TRUE; }
    BOOL IsRibbonPanelKeyboardMode() const override;
    BOOL PreTranslateMessage(MSG* message) override;

    // ---- screen readers; the elements that show are counted from 1 ----

    BOOL OnSetAccData(LONG child) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;
    /// The numbers that lead to the element, of which a popup needs one; empty: it does not show.
    std::vector<int> FindAccessiblePlace(const CZavuBaseRibbonElement& element) const;

    // ---- tooltips ----

    CSize GetTipImageSize() override;
    BOOL DrawTipImage(CDC* dc, const CRect& place) override;

    // First, since elements ask for it until they have ended.
    RibbonPointer pointer{*this, *this, kRepeatTimer, false};
    std::unique_ptr<CZavuRibbonPanel> pPanel;
    std::unique_ptr<CZavuRibbonCategory> pCategory;  ///< instead of the panel
    BOOL bMouseTracked = FALSE;
    CZavuWeakPtr<CZavuRibbonPanel> pSourcePanel;  ///< of which the panel is a copy
    CZavuWeakPtr<CZavuRibbonBar> pRibbonBar;
    BOOL bElementList = FALSE;      ///< the panel was made for a list of elements
    BOOL bShowAsMenu = FALSE;       ///< the elements are the rows of a menu
    BOOL bMenuImageColumn = FALSE;  ///< the rows look like those of an ordinary menu, with a column of images
    int nPreferredWidth = 0;
    int nPreferredHeight = 0;
    CZavuWeakPtr<CZavuBaseRibbonElement> pDelayedClose;  ///< its menu is about to close
    CZavuWeakPtr<CZavuBaseRibbonElement> pDelayedOpen;   ///< its menu is about to open
    CZavuScrollBar scrollVert;
    CZavuScrollBar scrollHorz;
    CSize sizeCategory{0, 0};
    BOOL bOneRow = FALSE;          ///< shows what has no room on the quick access toolbar, in one row
    BOOL bFloaty = FALSE;          ///< it belongs to a mini toolbar
    BOOL bTopmostTips = FALSE;     ///< tooltips come before all other windows, so that key tips don't cover them
    BOOL bKeyTipsPending = FALSE;  ///< they show when the program is next idle
    CPoint ptStartCursor{-1, -1};  ///< where the mouse was when the popup came; small moves from there do not count

protected:
    void ShowPendingKeyTips();

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    void OnTimer(UINT_PTR id);
    void OnContextMenu(CWnd* window, CPoint screen);
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    void OnHScroll(UINT code, UINT position, CScrollBar* bar);
    BOOL OnNeedTipText(UINT id, NMHDR* header, LRESULT* result);
    LRESULT OnUpdateToolTips(WPARAM types, LPARAM);
    DECLARE_MESSAGE_MAP()

private:
    static constexpr UINT kToolTipType = 0x200;
    static constexpr UINT_PTR kOpenTimer = 1;
    static constexpr UINT_PTR kCloseTimer = 2;

    void Adopt(CZavuRibbonPanel& panel);
    /// Null: that of the library's texts.
    CFont* GetRibbonFont() const;
    CRect FindPanelPlace(CDC& dc) const;
    CSize MeasurePanel(CDC& dc);
    CSize MeasureMenu(CDC& dc);
    int GetPanelHeight(CDC& dc) const;
    Elements GetShownElements() const;
    /// Fills the record for the element, and answers its number; 0: it does not show.
    int FillAccDataOf(CZavuBaseRibbonElement* element);

    void CreateToolTip();
    void TellToolTip(MSG message);
    void FollowMouse(CPoint point);
    CZavuBaseRibbonElement* GetElementAt(CPoint point) override { return HitTestElement(point); }
    CZavuRibbonPanel* GetPanelAt(CPoint point) override;
    void StayOpen();
    void OpenDelayedSubMenu(CPoint cursor);
    void ReactivatePopup();
    void FocusElement(CZavuBaseRibbonElement& element);
    void ScrollBackstage(CZavuScrollBar& bar, int& offset, UINT code, UINT position);

    CToolTipCtrl* m_pRibbonToolTip = nullptr;
    CRect m_panelPlace{0, 0, 0, 0};                    ///< the room in which the panel was measured
    CSize m_panelSize{0, 0};                           ///< what the panel needs of that room
    CString m_strToolTip;                              ///< the tooltip points to this text, so it has to stay
    CZavuWeakPtr<CZavuBaseRibbonElement> m_pDwelling;  ///< screen readers hear of it if the mouse stays
};
