#pragma once

#include <map>

#include "uilib/foundation/GlobalData.h"
#include "uilib/toolbars/ToolBar.h"

class CZavuPopupMenu;

/// The toolbar inside a popup menu: its buttons are the menu's items. It lays them out in columns, opens and closes
/// sub-menus after the menu delay, and runs the chosen command.
class CZavuPopupMenuBar : public CZavuToolBar {
    DECLARE_SERIAL(CZavuPopupMenuBar)

public:
    /// In milliseconds; -1 until the first bar has read the user's setting.
    static inline int menuShowDelay = -1;
    /// Of the item that was chosen last in any menu.
    static inline int lastCommandIndex = -1;

    CZavuPopupMenuBar() { bMenuMode = TRUE; }
    ~CZavuPopupMenuBar() override;

    /// Null when the bar is in another kind of window.
    CZavuPopupMenu* GetPopup() const;

    // ---- items ----

    /// Replaces the items. Unless `showAll`, rarely used ones may be left out. FALSE: that is no menu.
    virtual BOOL ImportFromMenu(HMENU menu, BOOL showAll = FALSE);
    /// A new menu, which the caller owns.
    virtual HMENU ExportToMenu() const;
    /// Runs the command, unless it is 0, and closes all menus of the chain. The bar is gone afterwards.
    void InvokeCommand(UINT command, const CZavuToolbarButton* item);
    /// Also for the bars of the menus that this one was opened from.
    void SetInCommand(BOOL inCommand = TRUE);

    // ---- sub-menus ----

    /// After `factor` times the menu delay. Null: none opens by itself.
    void OpenSubMenuDelayed(CZavuToolbarMenuButton* item, int factor = 1);
    /// Now, with its first item chosen. False: the item has none to open.
    bool OpenByKey(CZavuToolbarMenuButton& item);
    /// The sub-menu that the mouse has left closes now.
    virtual void CloseDelayedSubMenu();
    /// The sub-menu that was about to close stays open.
    virtual void RestoreDelayedSubMenu();
    /// The bar of a menu above this one, or the toolbar that they were opened from; null when none is at the point.
    CZavuToolBar* FindParentBarAtPoint(CPoint screen) const;

    // ---- sizes ----

    virtual CSize GetMenuImageSize() const;
    /// Of the column of images.
    int GetGutterWidth() const;
    virtual BOOL IsGutterVisible() const { return !bPaletteItems; }
    virtual CSize GetEmptyMenuSize() const { return {GlobalData().Scale(50), GlobalData().Scale(20)}; }

    virtual BOOL IsRibbonPanel() const { return FALSE; }
    virtual BOOL IsRibbonPanelKeyboardMode() const { return FALSE; }

    // ---- as a toolbar ----

    CSize CalcSize(BOOL vertical) override;
    void AdjustLocations() override;
    void RecalcLayout() override;
    void AdjustSizeImmediate() override;
    void AdjustSizeToLayout() override {}
    BOOL IsInControlBarMenu() const override { return FALSE; }
    BOOL IsShownInToolbarsList() const override { return FALSE; }
    BOOL IsButtonExtraSizeAvailable() const override { return FALSE; }
    BOOL AllowAltCustomization() const override { return FALSE; }
    BOOL AllowSelectDisabled() const override;
    void SetButtonStyle(int index, UINT style) override;
    CWnd* GetCommandTarget() const override;
    BOOL OnKey(UINT key) override;
    /// Mnemonics are among the keys of `OnKey`.
    BOOL TranslateChar(UINT) override { return FALSE; }
    BOOL OnClick(CZavuToolbarButton* button) override;
    void ChangeHotButton(int index) override;
    void ShowCommandMessageString(UINT command) override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* tool) const override;
    BOOL OnUserToolTip(CZavuToolbarButton*, CString&) const override { return FALSE; }
    BOOL OnSetDefaultButtonText(CZavuToolbarButton* button) override;
    DROPEFFECT OnDragOver(COleDataObject* data, DWORD keys, CPoint point) override;
    int FindDropIndex(CPoint point, CRect& marker) const override;
    std::unique_ptr<CZavuToolbarButton> CreateDroppedButton(COleDataObject* data) override;
    BOOL EnableContextMenuItems(CZavuToolbarButton* button, CMenu* menu) override;

    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;

    BOOL bPaletteItems = FALSE;                  ///< there is no column of images
    CZavuWeakPtr<CZavuToolBar> pRelatedToolBar;  ///< a locked toolbar whose images the items show
    UINT nDefaultCommand = 0;                    ///< drawn bold
    CZavuToolbarMenuButton* pDelayedOpenButton = nullptr;
    CZavuToolbarMenuButton* pDelayedCloseButton = nullptr;
    BOOL bIgnoreOutsideUp = TRUE;  ///< the release of the press that opened the menu does not close it
    int nFirstVisibleRow = 0;
    int nSeparatorLeft = 0;
    int nSeparatorRight = 0;
    BOOL bAllShown = TRUE;  ///< no rarely used item was left out
    int nMaxWidth = -1;
    int nMinWidth = -1;
    std::vector<int> columnEdges;           ///< the right edge of each column
    std::map<WCHAR, UINT> hiddenMnemonics;  ///< the commands of items that were left out
    BOOL bInCommand = FALSE;
    BOOL bModalTracking = FALSE;
    BOOL bProcessButtonUp = TRUE;  ///< off: the menu came up under the mouse, whose release chooses nothing
    BOOL bPaletteMode = FALSE;     ///< the items lie in a grid, as on a toolbar
    int nPaletteRows = 1;
    BOOL bListMode = FALSE;
    int nRowsPerPage = 0;
    BOOL bPaging = FALSE;
    BOOL bKeepSize = FALSE;  ///< the popup is sizing the bar, or laying it out
    CPoint ptCreateCursor{-1, -1};
    BOOL bGutterThroughLogo = FALSE;

protected:
    void OnAfterFillBackground(CDC* dc) override;
    void DrawSeparator(CDC* dc, const CRect& place, BOOL horizontal) override;
    void GetSeparatorRect(const CZavuToolbarButton* button, CRect& place, BOOL horizontal) const override;
    void DrawDragMarker(CDC* dc) override;
    void ForgetButton(const CZavuToolbarButton* button) override;

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnNcCalcSize(BOOL, NCCALCSIZE_PARAMS*) {}
    void OnNcPaint() {}
    void OnTimer(UINT_PTR id);
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    LRESULT OnIdleUpdateCmdUI(WPARAM wParam, LPARAM lParam);
    void OnToolbarImageAndText();
    void OnToolbarText();
    DECLARE_MESSAGE_MAP()

private:
    static constexpr UINT_PTR kOpenTimer = 1;
    static constexpr UINT_PTR kCloseTimer = 2;

    void LetProgramAdjust(HMENU menu) const;
    bool HidesRareCommands(BOOL showAll) const;
    void ImportItem(HMENU menu, int position, bool hidesRare);
    CSize MeasureItem(CDC& dc, CZavuToolbarButton& item, CSize imageSize) const;
    CSize GetItemImageSize() const;

    bool MoveHighlight(int from, int step);
    bool TurnPage(UINT key);
    bool PressMnemonic(UINT key);
    void SetHighlight(int index);
    void PressReturn();

    void DispatchCommand(CZavuPopupMenu* popup, UINT command, const CZavuToolbarButton* item);
    void KeepSubMenu(CZavuToolbarMenuButton& open);
    void LeaveSubMenu(CZavuToolbarMenuButton& open);
    void ReactivatePopup();
    void SendMenuSelect(int index) const;
    bool IsCursorOn(const CZavuToolbarButton* item) const;
    bool IsOutside(CPoint point) const;
    /// Sends a mouse message on to the bar under the point.
    void PassToParentBar(UINT message, UINT keys, CPoint point);
};
