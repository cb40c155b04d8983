#pragma once

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/app/frames/MiniFrameWnd.h"
#include "platform/controls/common/Scrolling.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/foundation/WindowAnswers.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"
#include "uilib/toolbars/menus/PopupMenuBar.h"
#include "uilib/toolbars/menus/ShadowWnd.h"

class CZavuCustomizeHost;
class CZavuPopupOwner;

/// One level of a drop-down, context or sub-menu: a frame around a bar of items. It finds its place on the screen,
/// takes the keys for its chain of menus, and never takes the activation from its frame.
///
/// It is made with `new` and deletes itself with its window.
class CZavuPopupMenu : public CMiniFrameWnd, public CZavuWindowAnswers {
    DECLARE_DYNCREATE(CZavuPopupMenu)

public:
    enum Animation { animNone = 0, animUnfold = 1, animSlide = 2, animFade = 3, animSystem = 999 };
    /// The side of its opener on which the popup lies; none when the screen's edge has pushed it away.
    enum Direction { dropNone = 0, dropBelow = 1, dropAbove = 2, dropRight = 3, dropLeft = 4 };
    enum LogoSide { logoLeft = 0, logoRight = 1, logoTop = 2, logoBottom = 3 };
    enum Hit { hitMenu = 0, hitRightShadow = 1, hitBottomShadow = 2, hitLogo = 3, hitOutside = 4, hitTearOff = 5 };
    enum GutterMode { gutterTwoColumns = 0, gutterOptionsMenu = 1, gutterOrdinary = 2 };

    // ---- all popups ----

    static inline int animationType = animNone;
    static inline int animationSpeed = 15;  ///< milliseconds for a step
    static inline CZavuPopupMenu* pActiveMenu = nullptr;
    static inline BOOL bMenuShadows = TRUE;
    static inline BOOL bShadowBeyondFrame = TRUE;     ///< else a shadow that would leave the frame is left out
    static inline BOOL bKeepEmptyToolsEntry = FALSE;  ///< the place of the user's tools shows though there are none
    static inline BOOL bSendMenuSelect = FALSE;
    static inline int nMinMenuWidth = 0;
    static inline BOOL bForceRTL = FALSE;
    static inline ULONGLONG lastAnimationTick = 0;
    static inline BOOL bSavedRecentlyUsedMenus = FALSE;

    /// The one that gets the keys: the innermost that is open. Null when there is none, or when it waits for the answer
    /// to a question of its own.
    static CZavuPopupMenu* GetActiveMenu();
    /// Makes the popup the active one, null: none, unless the frame refuses; then it is closed.
    static BOOL ActivatePopupMenu(CWnd* topFrame, CZavuPopupMenu* popup);
    /// The first of the active chain that has a mini toolbar with it.
    static CZavuPopupMenu* FindMenuWithFloaty();
    /// `animationType`, or what the system's settings make of it.
    static int GetEffectiveAnimation();

    // ---- life ----

    CZavuPopupMenu() { Initialize(); }
    /// A preview with a caption, which tells the page when it is closed.
    CZavuPopupMenu(CZavuCustomizeHost* page, LPCTSTR title);
    ~CZavuPopupMenu() override;
    void OnGone() override;

    /// Shows it at a point of the screen; at -1, -1 in the parent's corner. It owns the menu, which may be null, unless
    /// `bDestroyMenuOnExit` is cleared. With `ownMessage` the commands go to `parent`. After FALSE the object is gone.
    virtual BOOL Create(CWnd* parent, int x, int y, HMENU menu, BOOL locked = FALSE, BOOL ownMessage = FALSE);
    /// Gives control back to what it was opened from. The window goes when the queue is read next.
    void CloseMenu(BOOL setFocusToBar = FALSE);
    /// Tells the dialog that it is open over. FALSE: there is none.
    BOOL NotifyParentDialog(BOOL open);

    // ---- the chain ----

    CZavuPopupMenu* GetParentPopupMenu() const;
    /// The bar of the button that opened it.
    CZavuToolBar* GetParentToolBar() const;
    /// The window of what opened it, and that thing's place in the window. Null when nothing did.
    virtual CWnd* GetParentButtonRect(RECT* rect);
    void SetParentRibbonElement(CZavuPopupOwner* element);
    /// A command that was chosen in its chain is being run.
    virtual BOOL IsInCommand();
    /// To `pMessageWnd`. FALSE: there is none.
    BOOL PostCommand(UINT command);
    /// While the user customizes: the opener, and those of the parents, take over what the menus have become.
    virtual void SaveItemsToParentButton();

    virtual BOOL IsStandaloneMenu() const { return TRUE; }
    virtual BOOL IsRibbonMenuMode() const { return FALSE; }
    virtual BOOL IsRibbonMiniToolbar() const { return FALSE; }
    /// What is going on in it may ask the user something.
    virtual bool IsBusy() { return IsInCommand() || ::IsChild(m_hWnd, ::GetFocus()); }
    /// FALSE: it stays when a popup that one of its elements opened goes.
    virtual BOOL IsClosedWithSubMenus() const { return TRUE; }

    // ---- items ----

    virtual CZavuPopupMenuBar* GetMenuBar() { return &menuBar; }
    /// A copy; answers its index, or -1.
    int InsertItem(const CZavuToolbarMenuButton& item, int index = -1);
    int InsertSeparator(int index = -1) { return GetMenuBar()->InsertSeparator(index); }
    int GetMenuItemCount() { return GetMenuBar()->GetCount(); }
    CZavuToolbarMenuButton* GetMenuItem(int index);
    BOOL RemoveItem(int index) { return GetMenuBar()->RemoveButton(index); }
    void RemoveAllItems() { GetMenuBar()->RemoveAllButtons(); }
    CZavuToolbarMenuButton* GetHighlightedItem() { return GetMenuItem(GetMenuBar()->iHighlighted); }
    /// Closes their sub-menus.
    void CancelMenuItems();
    /// Shows the rarely used ones too.
    void ExpandAllItems();
    /// It is the menu that adds and removes buttons: nothing is hidden while it is open.
    void SetQuickCustomizeMode();
    /// In list mode, instead of a command.
    virtual void OnChooseItem(UINT /*command*/) {}
    virtual void OnHighlightItem(int /*index*/) {}

    // ---- size and place ----

    /// Measures the popup and puts it where it fits.
    void RecalcLayout(BOOL notify = TRUE) override;
    /// To a place like that of `ptLocation`, or as near to it as the screen allows.
    void MoveTo(CPoint corner);
    /// Lays the items out anew in the size that the popup has.
    void RelayoutItems();
    virtual int GetBorderSize() const;
    BOOL IsRightAlign() const { return bRightAlign && !bScrolling; }
    /// Keeps a strip along one side free.
    void SetMenuLogo(int size, int location = logoLeft, BOOL gutterThroughLogo = FALSE);
    /// A bar by which the user sizes it, down to this size; none for 0 by 0. A width of 0 stays as it is.
    void EnableResize(CSize minimum);
    void EnableVertResize(int minimumHeight);
    int HitTestScreenPoint(POINT point) const;

    // ---- scrolling ----

    virtual BOOL IsScrollUpAvailable();
    virtual BOOL IsScrollDownAvailable();
    /// Places the bar and the scroll buttons. TRUE: a button came or went.
    BOOL AdjustScrolling(BOOL force = FALSE);
    void AdjustScrollBar();
    /// As near to that row as the items allow.
    void ScrollToRow(int row);
    /// Neither animation nor scrolling is under way.
    virtual BOOL IsIdle() const { return bAnimationDone && nScrollDirection == 0; }

    // ---- the shadow ----

    /// Leaves it out where it may not be.
    void ValidateShadow(BOOL noResize);
    /// What lies under it has changed in this part of the screen; null: anywhere.
    void UpdateShadow(const RECT* screen = nullptr);
    static void UpdateAllShadows(const RECT* screen = nullptr);
    /// Only for a shadow that is a window.
    void SetShadowTransparency(BYTE alpha);

    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override;
    BOOL PreTranslateMessage(MSG* message) override;

    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accChild(VARIANT child, IDispatch** object) override;
    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;

    BOOL bAutoCloseParent = TRUE;    ///< when it goes, the menu that it was opened from goes too
    CZavuWeakPtr<CWnd> pMessageWnd;  ///< gets the commands
    CZavuToolbarMenuButton* pParentBtn = nullptr;
    int dropDirection = dropNone;
    CZavuPopupMenuBar menuBar;
    HMENU hMenu = nullptr;
    CPoint ptLocation;  ///< on the screen: its left edge, or the right one if it reads from right to left
    CPoint ptOrigin;    ///< where it was asked to be
    CSize sizeFinal;    ///< without the shadow
    int nVisibleBarHeight = 0;
    BOOL bDestroyMenuOnExit = TRUE;
    BOOL bModalTracking = FALSE;  ///< the chosen command goes to the context-menu manager
    BOOL bRightAlign = FALSE;
    BOOL bFrameDrawn = FALSE;
    BOOL bClosing = FALSE;
    int nMaxWidth = -1;
    int nMaxHeight = -1;
    int nLogoSize = 0;
    int logoLocation = logoLeft;
    BOOL bGutterThroughLogo = FALSE;  ///< a logo above or below leaves the column of images free
    CZavuCustomizeHost* pCustomizePage = nullptr;
    CString strTitle;
    BOOL bRTL = FALSE;
    BOOL m_bNoAnimation = FALSE;  ///< to be set before it is made
    int nShadowDepth = 0;         ///< of the shadow that it draws in its own margin
    BOOL bQuickCustomize = FALSE;
    int gutterMode = gutterOrdinary;
    BOOL bEscapeClosed = FALSE;
    CZavuPopupOwner* pParentRibbonElement = nullptr;
    HWND hWndFloaty = nullptr;  ///< a mini toolbar that closes with it

    BOOL bScrolling = FALSE;  ///< the items do not fit
    /// Where a menu was cut that fits neither below its opener nor above. It stays there.
    enum class CutSide { None, Below, Above };
    CutSide cutSide = CutSide::None;
    BOOL bListMode = FALSE;  ///< a scroll bar instead of buttons; the choice goes to `OnChooseItem`
    CRect rectScrollUp;
    CRect rectScrollDown;
    int nScrollDirection = 0;  ///< while the mouse rests on a scroll button: -1 up, 1 down
    int nScrollButtonHeight = 0;
    CZavuScrollBar wndScrollBar;

    BOOL bResizable = FALSE;
    CSize sizeMinResize;
    CRect rectResizeBar;
    BOOL bResizeBarOnTop = FALSE;
    BOOL bSizing = FALSE;
    BOOL bUserSized = FALSE;
    CSize sizeUser;

    CRect rectTearOff;
    BOOL bAnimationDone = TRUE;

protected:
    controls::WheelSteps m_wheel;

    void Initialize();
    /// Fills the bar and has the frame accept the popup. FALSE: `hMenu` is no menu.
    virtual BOOL InitMenuBar();

    /// All but the items.
    virtual void DrawFrame(CDC* dc);
    virtual void DrawAnimationFrame(CDC* dc);
    /// FALSE: nobody draws it.
    virtual BOOL OnDrawMenuLogo(CDC* dc, const CRect& place);

    /// Turns the menu into a floating toolbar that follows the mouse from this point of the client area.
    virtual BOOL TearOff(CPoint point);
    /// A toolbar with the menu's commands, which the caller owns; null when it cannot be made.
    virtual CZavuToolBar* CreateTearOffBar(CWnd* frame, UINT id, LPCTSTR name);
    /// Lets the user size the popup until the mouse button is released. FALSE: that was broken off.
    BOOL TrackResize();

    bool IsMirrored() const { return (GetExStyle() & WS_EX_LAYOUTRTL) != 0; }
    /// The client area without shadow, border and resize bar.
    CRect GetInnerRect() const;

    BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    void PostNcDestroy() override;

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnClose() { DestroyWindow(); }
    void OnActivateApp(BOOL active, DWORD thread);
    void OnEnable(BOOL enabled);
    int OnMouseActivate(CWnd*, UINT, UINT) { return MA_NOACTIVATE; }
    void OnShowWindow(BOOL show, UINT reason);
    void OnWindowPosChanged(WINDOWPOS* position);
    void OnSize(UINT kind, int width, int height);
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    void OnPaint();
    void OnTimer(UINT_PTR id);
    void OnKeyDown(UINT key, UINT repeats, UINT flags);
    LRESULT OnNcHitTest(CPoint screen);
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    void OnNcLButtonDown(UINT hitCode, CPoint screen);
    BOOL OnMouseWheel(UINT keys, short delta, CPoint screen);
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    LRESULT OnGetObject(WPARAM, LPARAM objectId) { return AnswerGetObject(objectId); }
    DECLARE_MESSAGE_MAP()

private:
    class Placement;

    static constexpr UINT_PTR kAnimationTimer = 1;
    static constexpr UINT_PTR kScrollTimer = 2;

    HWND GetAnsweringWindow() const override { return m_hWnd; }
    bool HasBar() { return m_hWnd && GetMenuBar()->m_hWnd; }

    static void SetActive(CZavuPopupMenu* popup);
    CWnd* FindDialog() const;
    BOOL CreateWindowFor(CWnd* parent);
    void ShowOnTop();
    void MakeShadowWindow();
    void InsertRecentFiles();
    void InsertUserTools();
    void LeaveChain();
    void ReleaseOpener();
    bool IsParentClosedWithIt(const CZavuPopupMenu& parent) const;
    void LetGoOfOthers();
    void StepLeft();
    void StepRight();
    void FollowHighlight();

    int GetDrawnShadowDepth() const { return CZavuToolBar::bCustomizeMode ? 0 : nShadowDepth; }
    CRect GetItemsRect() const;
    CRect GetLogoRect(CRect inside, int size) const;
    int GetLastFirstRow();
    void StartScrolling(CPoint point);
    void ScrollByHovering();
    void ShowTearOffTip();
    void SetTearOffHot(BOOL hot);
    void EndTearOffPress();
    CZavuToolBar* FindOrMakeTearOffBar(CWnd* frame, bool& isNew);
    void SizeBy(CSize distance, CSize startSize, int bottom);

    void StartAnimation();
    void StepAnimation();
    bool MakeAnimationPictures(CSize size);
    bool MayCastShadow() const;
    void ResizeKeepingPlace(int depth, UINT flags);
    void CaptureBackground();
    void DrawWindowsBelow(CDC& picture) const;
    void DrawShadow(CDC* dc, CRect& frame);
    void DrawLogo(CDC* dc, const CRect& inside);
    void DrawScrollButtons(CDC* dc, const CRect& inside);
    void ForgetShadow();

    int m_nAnimation = animNone;  ///< the kind that it began with
    CSize sizeAnimated;           ///< what shows so far
    BOOL bAnimFromLeft = TRUE;
    BOOL bAnimFromTop = TRUE;
    int nFadePercent = 0;
    CBitmap bmpBackground;  ///< what the window covers
    CRect rectBackground;   ///< that part of the screen
    CBitmap bmpMenuImage;
    CBitmap bmpFadeResult;
    DWORD* pBackgroundBits = nullptr;
    DWORD* pMenuBits = nullptr;
    DWORD* pFadeBits = nullptr;
    CBitmap bmpShadowBottom;
    CBitmap bmpShadowRight;
    CZavuWeakPtr<CZavuShadowWnd> pShadowWnd;

    BOOL bTearOffTracking = FALSE;
    MousePress<int> m_press;  ///< on the bar for tearing off, or the one for sizing
    BOOL bTearOffHot = FALSE;
    CToolTipCtrl wndToolTip;

    bool m_bHadOpener = false;
    CZavuWeakPtr<CWnd> m_pHostDialog;  ///< the one that it has told of itself
};
