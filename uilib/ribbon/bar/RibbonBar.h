#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "platform/controls/common/Scrolling.h"
#include "uilib/controls/tips/ToolTipSource.h"
#include "uilib/docking/bars/ControlBar.h"
#include "uilib/foundation/settings/SettingsSection.h"
#include "uilib/frames/FrameRibbon.h"
#include "uilib/ribbon/RibbonPointer.h"
#include "uilib/ribbon/bar/RibbonContextCaption.h"
#include "uilib/ribbon/bar/RibbonCustomizeState.h"
#include "uilib/ribbon/bar/RibbonQuickAccessToolbar.h"
#include "uilib/ribbon/bar/RibbonTabList.h"

class CToolTipCtrl;
class CZavuRibbonCaptionButton;
class CZavuRibbonMainButton;
class CZavuRibbonPanel;
class CZavuRibbonTab;

/// To a ribbon: lay yourself out. It is posted, so that the frame gets its size first.
inline const UINT ROVA_POSTRECALCLAYOUT = ::RegisterWindowMessage(u"ROVA_POSTRECALCLAYOUT");

/// Points to a category or to a panel.
using CZavuRibbonObjectPtr = CZavuWeakPtr<CZavuEnding<CZavuBaseAccessibleObject>>;

/// The ribbon at the top of a frame: the application button, the quick access toolbar, the row of tabs and the panels
/// of the active one. In a frame whose caption it replaces, it draws that too.
///
/// A program creates it, adds categories with their panels, and adds it to its frame. It docks itself.
///
/// Its owner may end it in answer to a command, also at once. What it was doing stops there.
class CZavuRibbonBar : public CZavuControlBar,
                       public CZavuFrameRibbon,
                       public CZavuToolTipSource,
                       public RibbonPointer::Host {
    DECLARE_DYNCREATE(CZavuRibbonBar)

public:
    static constexpr UINT kDefaultId = 0xE806;

    static constexpr UINT_PTR kAutoRepeatTimer = 1;

    // Of `dwHideFlags`.
    static constexpr DWORD kMinimized = 1;
    static constexpr DWORD kFrameTooSmall = 2;

    /// `replaceFrameCaption`: it stands in for the frame's caption.
    explicit CZavuRibbonBar(BOOL replaceFrameCaption = TRUE);
    ~CZavuRibbonBar() override;

    BOOL Create(CWnd* parent, DWORD style = WS_CHILD | WS_VISIBLE | CBRS_TOP, UINT id = kDefaultId);

    // ---- categories, which the bar owns ----

    /// Images are cut from resources, at 100 %; 0: there are none. The class is `CZavuRibbonCategory` or derived from
    /// it.
    CZavuRibbonCategory* AddCategory(LPCTSTR name, UINT smallImages = 0, UINT largeImages = 0,
                                     CSize smallSize = {16, 16}, CSize largeSize = {32, 32}, int insertAt = -1,
                                     CRuntimeClass* categoryClass = nullptr);
    /// One that shows only in its context: hidden until `ShowContextCategories`. The colour is one of a tab.
    CZavuRibbonCategory* AddContextCategory(LPCTSTR name, LPCTSTR contextName, UINT contextId, int color,
                                            UINT smallImages = 0, UINT largeImages = 0, CSize smallSize = {16, 16},
                                            CSize largeSize = {32, 32}, CRuntimeClass* categoryClass = nullptr);
    /// The one with the application menu. It is empty: add a `CZavuRibbonMainPanel`.
    CZavuRibbonCategory* AddMainCategory(LPCTSTR name, UINT smallImages = 0, UINT largeImages = 0,
                                         CSize smallSize = {16, 16}, CSize largeSize = {32, 32});
    /// The one with the backstage view: add a `CZavuRibbonBackstageViewPanel`.
    CZavuRibbonCategory* AddBackstageCategory(LPCTSTR name, UINT smallImages = 0, UINT largeImages = 0,
                                              CSize smallSize = {16, 16}, CSize largeSize = {32, 32});
    /// The one that shows alone during a print preview. It needs three panels.
    CZavuRibbonCategory* AddPrintPreviewCategory(LPCTSTR name, UINT smallImages = 0, UINT largeImages = 0,
                                                 CSize smallSize = {16, 16}, CSize largeSize = {32, 32});
    /// FALSE: there is no such category.
    BOOL RemoveCategory(int index);
    void RemoveAllCategories();
    int GetCategoryCount() const { return static_cast<int>(arCategories.size()); }
    /// Null: there is none.
    CZavuRibbonCategory* GetCategory(int index) const;
    int GetCategoryIndex(const CZavuRibbonCategory* category) const;
    CZavuRibbonCategory* GetActiveCategory() const { return pActiveCategory; }
    /// On a minimized bar it opens as a popup, and with `forcePopup` also when it is the active one. FALSE: it does not
    /// show.
    virtual BOOL SetActiveCategory(CZavuRibbonCategory* category, BOOL forcePopup = FALSE);
    void ShowCategory(int index, BOOL show = TRUE);
    void SetTabColor(CZavuRibbonCategory* category, int color);
    /// It shows: it has a tab that neither the program nor the user has hidden, nor the print preview.
    BOOL IsCategoryShown(const CZavuRibbonCategory* category) const;

    // ---- contexts ----

    void ShowContextCategories(UINT contextId, BOOL show = TRUE);
    /// FALSE: the context has no category that shows.
    BOOL ActivateContextCategory(UINT contextId);
    /// TRUE: one was shown.
    BOOL HideAllContextCategories();
    /// Null: there is none.
    CZavuRibbonContextCaption* FindContextCaption(UINT contextId) const;
    void GetVisibleContextCaptions(std::vector<CZavuRibbonContextCaption*>& captions) const;

    // ---- around the categories ----

    /// The bar owns the button. Null takes it away.
    void SetApplicationButton(std::unique_ptr<CZavuRibbonMainButton> button, CSize size = {45, 45});
    CZavuRibbonMainButton* GetApplicationButton() const { return pMainButton.get(); }
    /// It behaves as a tab, or not, whatever the look prefers.
    void SetMainButtonTabStyle(BOOL tabStyle = TRUE);
    virtual BOOL IsMainButtonTabStyle() const;
    /// With both, the application button opens the backstage view and not the application menu.
    void SetBackstageMode(BOOL backstage = TRUE) { bBackstageMode = backstage; }
    BOOL IsBackstageMode() const { return bBackstageMode; }
    /// At the end of the row of tabs.
    void AddToTabs(std::unique_ptr<CZavuBaseRibbonElement> element);
    void RemoveAllFromTabs();
    /// The commands of the quick access toolbar. Its menu offers all of them; those that are not `visible` come when
    /// the user wants them. They hold until `LoadState` finds the user's own.
    void SetQuickAccessCommands(const std::vector<UINT>& commands, const std::vector<BOOL>& visible = {});
    BOOL AddToQuickAccessToolbar(CZavuBaseRibbonElement* element);
    BOOL RemoveFromQuickAccessToolbar(CZavuBaseRibbonElement* element);
    void SetQuickAccessToolbarOnTop(BOOL onTop);
    /// In the caption.
    BOOL IsQuickAccessToolbarOnTop() const { return bQuickAccessToolbarOnTop && bReplaceFrameCaption; }
    CZavuRibbonQuickAccessToolbar& GetQuickAccessToolbar() { return quickAccessToolbar; }

    // ---- options ----

    void EnableToolTips(BOOL enable = TRUE, BOOL descriptions = TRUE);
    /// At 96 pixels an inch.
    void SetToolTipWidth(int regular, int withLargeImage);
    void EnableKeyTips(BOOL enable = TRUE);
    void EnablePrintPreview(BOOL enable = TRUE) { bPrintPreviewEnabled = enable; }
    /// F1 over an element asks for help on its command. Without commands, every one has help.
    void EnableHelp(BOOL enable, LPCTSTR prompt, const std::vector<UINT>& commands = {});
    /// The panels of a minimized bar do not open as a popup.
    void DisableMinimizedPopup(BOOL disable = TRUE) { bNoPopup = disable; }
    virtual BOOL IsMinimizedPopupDisabled() const { return bNoPopup; }

    // ---- minimizing ----

    BOOL IsMinimized() const { return (dwHideFlags & kMinimized) != 0; }
    BOOL IsHidden() const { return dwHideFlags != 0; }
    void ToggleMinimize();
    void SetMinimized(BOOL minimized);

    // ---- layout ----

    /// Something that the layout depends on has changed: it comes once the program has done. Elements, panels and
    /// categories ask for it by themselves.
    void RequestLayout();
    /// At once.
    void RecalcLayout() override;
    /// At once, with all texts measured anew, and the frame's as well.
    void ForceRecalcLayout();
    CSize CalcFixedLayout(BOOL stretch, BOOL horizontal) override;
    /// Of the panels' area; 0: it does not show.
    int GetCategoryHeight() const { return nCategoryHeight; }
    CRect GetCaptionRect() const { return rectCaption; }
    virtual BOOL IsGroupLookAllowed(CZavuBaseRibbonElement*, CZavuRibbonButtonsGroup*) { return TRUE; }

    // ---- the frame's side ----

    BOOL IsMainRibbonBar() const override { return TRUE; }
    BOOL IsReplaceFrameCaption() const override { return bReplaceFrameCaption; }
    BOOL TranslateMnemonic(UINT character) override;
    BOOL IsSwallowingMenuKeys() const override { return bBackstageViewActive; }
    BOOL ToggleMinimized() override;
    void ResetKeyboardState() override;
    UINT TakeHelpCommand() override;
    Element GetElementKindAt(CPoint screen) override;
    BOOL DrawMenuImage(CDC* dc, const CZavuToolbarMenuButton* item, const CRect& place) override;
    void OnFrameLookChanged() override;
    void OnFrameSizeChanged(CSize size) override { OnFrameSize(size.cx, size.cy); }
    void OnFrameSize(int width, int height);
    void OnFrameActivated(BOOL active) override { SetFrameActive(active); }
    void SetFrameActive(BOOL active);
    CRect GetBackstageViewRect() const override;
    void SetMaximizeMode(BOOL maximized, CWnd* child) override;
    void UpdateCaptionButtonsWindow(CWnd* child) override;
    void SetPrintPreviewMode(BOOL preview) override;
    void SetPreviewPagesButton(int image, LPCTSTR keys) override;
    /// The three first panels of the print preview's category, before it shows.
    virtual void SetPrintPreviewPanels(CZavuRibbonPanel*, CZavuRibbonPanel*, CZavuRibbonPanel*) {}

    // ---- the backstage view ----

    virtual BOOL OnBeforeShowBackstageView() { return TRUE; }
    virtual void SetBackstageViewActive(BOOL active);
    void SetBackstageHorzScroll(int position);

    // ---- the mouse ----

    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    void OnMouseMove(UINT keys, CPoint point);
    void OnCancelMode();
    /// What lies under the point beside the active category; with `withCategory` also in that. With `captionCounts` a
    /// panel's caption is its collapsed button.
    virtual CZavuBaseRibbonElement* HitTest(CPoint point, BOOL withCategory = FALSE, BOOL captionCounts = FALSE);
    /// The frame's menu, at a point of the screen.
    void ShowSysMenu(CPoint screen);

    // ---- context menus ----

    /// The one that changes the quick access toolbar. FALSE: none was shown.
    virtual BOOL OnShowRibbonQATMenu(CWnd* window, int x, int y, CZavuBaseRibbonElement* customizeButton);
    /// For the edit that has the focus.
    virtual BOOL ShowContextMenuAt(CWnd* window, int x, int y);
    /// For an element of the bar or of a popup; null: for the bar itself.
    virtual BOOL ShowElementContextMenu(CWnd* window, int x, int y, CZavuBaseRibbonElement* element);

    // ---- tooltips and help ----

    void PopTooltip();
    /// TRUE: the bar has a text of its own for it.
    virtual BOOL GetElementToolTipText(const CZavuBaseRibbonElement*, CString&) { return FALSE; }
    void SetHelpCommand(const CZavuBaseRibbonElement* element);
    /// Before it shows. A point of -1, -1: by the mouse.
    void SetupToolTip(CToolTipCtrl* toolTip, CZavuBaseRibbonElement* element, CPoint screen);
    CSize GetTipImageSize() override;
    BOOL DrawTipImage(CDC* dc, const CRect& place) override;
    void OnTipGone() override { SetHelpCommand(nullptr); }

    // ---- searches; these answer null, or add nothing, when there is none ----

    CZavuBaseRibbonElement* FindByID(UINT id, BOOL visibleOnly = TRUE, BOOL skipQuickAccess = FALSE,
                                     BOOL skipMenuItems = FALSE) const;
    /// These two empty the list first.
    void GetElementsByID(UINT id, CZavuRibbonElements& elements, BOOL withMiniToolbar = FALSE) const;
    void GetElementsByText(const CString& text, CZavuRibbonElements& elements, DWORD flag = 0) const;
    /// Whether the search of the application menu shows what it has found.
    virtual BOOL IsSearchResultAllowed(const CZavuBaseRibbonElement*) const { return TRUE; }
    virtual CZavuBaseRibbonElement* GetDroppedDown();
    virtual CZavuBaseRibbonElement* GetFocused();
    /// All elements with the command make way for copies of this one, which take their place and attributes. FALSE:
    /// there is none.
    BOOL ReplaceByID(UINT id, const CZavuBaseRibbonElement& element);

    // ---- keys: `keys/` ----

    BOOL TranslateFrameKey(CFrameWnd* frame, WPARAM key, LPARAM flags) override;
    BOOL TranslateFrameKeyUp(CFrameWnd* frame, WPARAM key) override;
    /// For the elements of a category or a panel; null: for the bar itself.
    template <class Parent>
    void ShowKeyTips(Parent* parent, BOOL takeFocus = FALSE) {
        ShowKeyTipsOf(CZavuRibbonObjectPtr(parent), takeFocus);
    }
    void ShowKeyTips(std::nullptr_t, BOOL takeFocus = FALSE) { ShowKeyTipsOf({}, takeFocus); }
    void UpdateKeyTips(BOOL reposition);
    /// TRUE: the key belongs to a key tip.
    BOOL OnKeyTipChar(UINT key);
    BOOL PreTranslateMessage(MSG* message) override;
    /// May replace the key by the character that is compared with the key tips.
    virtual void TranslateKeyTipChar(UINT& key);
    void RemoveKeyTips() override;
    void DestroyKeyTips();
    void DeactivateKeyboardFocus(BOOL setFocusToFrame) override;
    void LeaveKeyTips() override;
    /// The popup to which the present ones belong has been left: those before it come back.
    void ShowPreviousKeyTips();
    /// `scroll` becomes 1 or -1: scroll right or left; 2 or -2: go to the last or the first element.
    static CZavuBaseRibbonElement* FindNextFocusedElement(UINT key, const CZavuRibbonElements& elements, CRect area,
                                                          CZavuBaseRibbonElement* focused, BOOL leftScrolls,
                                                          BOOL rightScrolls, int& scroll);
    static CZavuBaseRibbonElement* HitTestElements(CPoint point, const CZavuRibbonElements& elements);

    // ---- the user's changes ----

    BOOL LoadState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;
    BOOL SaveState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;

    // ---- as a bar ----

    BOOL CanFloat() const override { return FALSE; }
    BOOL CanBeClosed() const override { return FALSE; }
    BOOL AllowsInsertBefore() const override { return FALSE; }
    BOOL AllowsSiblingBars() const override { return FALSE; }
    BOOL IsInControlBarMenu() const override { return FALSE; }
    BOOL CanHideInPrintPreview() const override { return FALSE; }
    void DoPaint(CDC* dc) override;
    /// At its rectangle. The open application menu shows it too.
    void DrawApplicationButton(CDC* dc);
    void OnUpdateCmdUI(CFrameWnd* target, BOOL disableIfNoHandler) override;
    void OnRTLChanged(BOOL isRTL) override;

    // ---- screen readers ----

    /// With a reference for the caller; null: the bar has no window.
    IAccessible* GetStdAccessible();
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accChild(VARIANT child, IDispatch** object) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;
    BOOL OnSetAccData(LONG child) override;
    /// The numbers that lead to the element, from the bar's child down; empty: it does not show.
    std::vector<int> FindAccessiblePlace(const CZavuBaseRibbonElement& element);

    // First, since elements ask for it until they have ended.
    RibbonPointer pointer{*this, *this, kAutoRepeatTimer, true};
    const CZavuWeakPtr<CZavuBaseRibbonElement>& pHighlighted = pointer.GetHot();
    const CZavuWeakPtr<CZavuBaseRibbonElement>& pPressed = pointer.GetPressed();
    int nTabsHeight = 0;
    BOOL bLayoutRequest1 = FALSE;  ///< the next layout measures the heights anew
    BOOL bLayoutRequest2 = FALSE;  ///< for derived bars: the texts have changed since the last layout
    CZavuWeakPtr<CZavuRibbonCategory> pActiveCategory;
    CZavuWeakPtr<CZavuRibbonCategory> pPrevActiveCategory;  ///< comes back after the print preview
    CZavuOwnedList<CZavuRibbonCategory> arCategories;
    CRect rectCaption{0, 0, 0, 0};  ///< empty: the frame has its own
    std::unique_ptr<CZavuRibbonMainButton> pMainButton;
    CSize sizeMainButton{0, 0};
    std::unique_ptr<CZavuRibbonCategory> pMainCategory;
    std::unique_ptr<CZavuRibbonCategory> pBackstageCategory;
    CZavuWeakPtr<CZavuRibbonCategory> pPrintPreviewCategory;
    BOOL bPrintPreviewEnabled = TRUE;
    BOOL bMouseTracked = FALSE;
    BOOL bReplaceFrameCaption = FALSE;
    BOOL bQuickAccessToolbarOnTop = TRUE;
    DWORD dwHideFlags = 0;
    CZavuRibbonButtonsGroup tabElements;
    int nBackstageViewOffset = 0;
    CToolTipCtrl* pToolTip = nullptr;
    BOOL bLayoutRequest3 = FALSE;  ///< for derived bars: `ForceRecalcLayout` has asked for the next layout
    int nCaptionButtons = 0;       ///< of a maximized document, at the end of `tabElements`
    BOOL bMaximizeMode = FALSE;
    BOOL bPrintPreviewMode = FALSE;
    BOOL bBackstageViewActive = FALSE;
    BOOL bTransparentCaption = FALSE;
    BOOL bTransparentCaptionActive = FALSE;
    CRect rectCaptionButtons{0, 0, 0, 0};
    BOOL bShowToolTips = TRUE;
    BOOL bToolTipDescriptions = TRUE;
    int nToolTipWidthRegular = 210;
    int nToolTipWidthLarge = 318;
    BOOL bKeyTipsEnabled = TRUE;
    int nKeyTipsLevel = -1;  ///< -1: off; 0: those of the bar; 1: those of a category or panel
    CZavuRibbonObjectPtr pKeyTipsPrevLevel;
    CZavuRibbonObjectPtr pKeyTipsParent;
    WCHAR chKeyTipsPrefix = 0;
    BOOL bBackstageClosing = FALSE;
    BOOL bNoActiveCategory = FALSE;
    CRect rectBackstageRedraw{0, 0, 0, 0};
    /// The buttons of a caption that the bar draws, and the one that minimizes the bar.
    CZavuOwnRibbonElements arExtraElements;
    CZavuOwnedList<CZavuRibbonContextCaption> arContextCaptions;
    CZavuRibbonQuickAccessToolbar quickAccessToolbar;
    CZavuRibbonKeyTips arKeyTips;
    BOOL bMainButtonTabStyle = FALSE;
    BOOL bMainButtonTabStyleSet = FALSE;
    BOOL bBackstageMode = FALSE;
    int nBackstageHorzScroll = 0;
    int nBackstageStartPage = -1;
    int nBackstageLastPage = -1;
    int nPageTransitionEffect = 0;
    int nPageTransitionTime = 300;
    CZavuRibbonCustomizeState customizeState;
    CZavuRibbonTabList tabList;
    BOOL bFrameActive = FALSE;
    BOOL bHelpOnToolTips = FALSE;
    UINT nHelpCommand = 0;
    CString strHelpPrompt;
    std::vector<UINT> mapHelpCommands;  ///< empty: every command has help
    int nTabCompression = 0;            ///< in percent, by how much the tabs are narrower than they would like to be

protected:
    static constexpr UINT_PTR kAltTimer = 2;
    static constexpr UINT kToolTipType = 0x200;

    CFont* SelectDefaultFont(CDC* dc) override;
    /// What screen readers find in the bar.
    virtual std::vector<CZavuBaseAccessibleObject*> GetAccessibleChildren();

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnMouseLeave();
    void OnContextMenu(CWnd* window, CPoint screen);
    BOOL OnMouseWheel(UINT keys, short delta, CPoint screen);
    void OnTimer(UINT_PTR id);
    LRESULT OnSetFont(WPARAM font, LPARAM redraw);
    LRESULT OnGetFont(WPARAM, LPARAM);
    BOOL OnNeedTipText(UINT id, NMHDR* header, LRESULT* result);
    LRESULT OnUpdateToolTips(WPARAM types, LPARAM);
    LRESULT OnPostRecalcLayout(WPARAM, LPARAM);
    // These are defined in the folder `keys`.
    void OnSetFocus(CWnd* former);
    void OnKillFocus(CWnd* next);
    void OnKeyDown(UINT key, UINT repeats, UINT flags);
    /// Alt has been held for a while.
    void OnAltHeld();
    DECLARE_MESSAGE_MAP()

private:
    // These, too, are defined in the folder `keys`.
    void ShowKeyTipsOf(CZavuRibbonObjectPtr parent, BOOL takeFocus);
    void CollectKeyTips(CObject& parent);
    void CollectTopKeyTips();
    void EnterKeyTips();
    void EndKeyTips();
    void LeaveByEscape();
    CZavuRibbonElements GetElementsAroundCategory();
    bool MoveByKey(UINT key);
    void FocusElement(CZavuBaseRibbonElement& element);
    void ReportFocused();

    std::unique_ptr<CZavuRibbonCategory> NewCategory(LPCTSTR name, UINT smallImages, UINT largeImages, CSize smallSize,
                                                     CSize largeSize, CRuntimeClass* categoryClass);
    std::vector<CZavuRibbonCategory*> GetAllCategories() const;
    void AddExtraElements();
    void Activate(CZavuRibbonCategory* category);
    void ActivateFirstShown();
    void ShowCategoryPopup(CZavuRibbonCategory& category);
    static void TellOfLook(CZavuRibbonCategory& category);

    // The saved state.
    bool WriteQuickAccess(CZavuRegistry& registry, const std::vector<UINT>& commands) const;
    bool WriteCustomizing(CZavuRegistry& registry) const;
    void ReadCustomizing(const CZavuRegistry& registry);

    void CleanUpSizes();
    void MeasureHeights(CDC* dc);
    int PlaceCaptionButtons();
    int PlaceMainButton(CDC* dc, const CRect& tabsRow);
    void PlaceTabs(CDC* dc, const CRect& tabsRow);
    void MakeRoomForCaptions(CDC* dc, const std::vector<CZavuRibbonTab*>& tabs, std::vector<int>& widths,
                             int available) const;
    CRect GetTabsOf(const CZavuRibbonContextCaption& caption) const;
    void PlaceQuickAccessToolbar(CDC* dc, const CRect& client, int captionLeft, int captionRight);
    void PlaceContextCaptions(int captionRight);
    CRect GetTitleRect() const;
    void LayOutFrame();

    CRect GetSystemIconRect() const;
    CRect GetDragRect() const;
    void PassToCaption(UINT message, CPoint point);
    CZavuBaseRibbonElement* GetElementAt(CPoint point) override { return HitTest(point, TRUE); }
    /// Of the ribbon's own window; null: none shows there.
    CZavuRibbonCategory* GetCategoryAt(CPoint point) const;
    CZavuRibbonPanel* GetPanelAt(CPoint point) override;
    void OnChangeHighlighted(CZavuBaseRibbonElement*) override { PopTooltip(); }
    void CreateToolTip();
    void TellToolTip(MSG message);
    /// Gives the ribbon a print preview's category, if the program has made none.
    void AddUsualPreviewCategory();
    bool HasHelp(const CZavuBaseRibbonElement* element) const;
    void RunMenuCommand(UINT command, CZavuBaseRibbonElement* element);
    void CloseHiddenItems();
    /// Asks all elements that lie in no panel. Answers the first answer that is not null.
    template <class Answer>
    CZavuBaseRibbonElement* FirstOfOwn(Answer answer);

    bool m_isLayoutPosted = false;
    /// Tab leaves an edit: the bar keeps the keyboard that comes back from there, and doesn't pass it on to the frame.
    bool m_isMovingByTab = false;
    BOOL bAltAlone = FALSE;  ///< Alt is down, and nothing else was pressed since
    BOOL bNoPopup = FALSE;
    CZavuWeakPtr<CWnd> pMaximizedChild;
    HFONT m_hFont = nullptr;
    CString m_strToolTip;  ///< the tooltip points to this text, so it has to stay
    // As measured.
    int nCaptionHeight = 0;
    int nFullCategoryHeight = 0;
    int nQuickAccessHeight = 0;
    int nCategoryHeight = 0;  ///< of the panels' area as it shows now; 0 while that is hidden
    // In the caption and in the row of tabs.
    int m_nTabsStart = 0;
    int m_nTitleStart = 0;
    int m_nTitleEnd = 0;
    controls::WheelSteps m_wheel;

    std::map<CString, std::vector<UINT>> m_quickAccess;  ///< as it was, by the section of the settings
    CZavuSettingsSection::Known m_known;
};
