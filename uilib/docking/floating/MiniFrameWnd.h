#pragma once

#include <map>
#include <optional>

#include "platform/windows/input/MousePress.h"
#include "uilib/docking/CaptionButtons.h"
#include "uilib/docking/DockTypes.h"
#include "uilib/docking/DragFrameImpl.h"
#include "uilib/foundation/WindowPlacement.h"

class CZavuBaseToolBar;
class CZavuControlBar;
class CZavuDockManager;

/// The floating window of a bar. It draws its own caption and border, is dragged by the caption, and docks its bar
/// where it is dropped. Once created it owns itself. Points are on the screen.
class CZavuMiniFrameWnd : public CWnd {
    DECLARE_SERIAL(CZavuMiniFrameWnd)

public:
    // Flags of `SetCaptionButtons`.
    static constexpr DWORD kPinButton = 0x01;
    static constexpr DWORD kCloseButton = 0x02;
    static constexpr DWORD kAutoHideButton = 0x04;
    static constexpr DWORD kMaximizeButton = 0x08;  ///< the dock manager decides
    static constexpr DWORD kOptionsButton = 0x10;
    // Hit codes of the buttons.
    static constexpr UINT kHitAutoHide = 8;
    static constexpr UINT kHitPin = 9;
    static constexpr UINT kHitClose = 20;
    static constexpr UINT kHitOptions = 25;
    static constexpr UINT kHitMaximize = 26;
    static constexpr UINT kHitRestore = 27;
    // How a drag ends.
    static constexpr int kDropNowhere = 0;
    static constexpr int kDropBeside = 1;
    static constexpr int kDropAsTab = 2;
    /// Where a drag began, and what it brings back when it is called off.
    enum class Origin {
        Docked,      ///< the bar was torn off its place in the dock site
        OtherFrame,  ///< the pane was dragged out of another floating frame
        Floating,    ///< the frame was there before
    };

    CZavuMiniFrameWnd();
    ~CZavuMiniFrameWnd() override;

    /// `parent` is a frame with a dock manager, or null. After a failure the object is still the caller's.
    virtual BOOL Create(LPCTSTR title, DWORD style, const RECT& rect, CWnd* parent, CCreateContext* context = nullptr);
    virtual BOOL CreateEx(DWORD exStyle, LPCTSTR title, DWORD style, const RECT& rect, CWnd* parent,
                          CCreateContext* context = nullptr);
    /// In place of the owner's.
    void SetDockManager(CZavuDockManager* manager) { m_pDockManager = manager; }
    CZavuDockManager* GetDockManager() const;
    CWnd* GetOwnerFrame() const { return CWnd::FromHandlePermanent(m_hOwnerFrame); }

    // ---- its bar, which is its child ----

    virtual void AddControlBar(CZavuBaseControlBar* bar);
    /// An emptied frame is destroyed at once, or after the current message; or then only hidden.
    virtual void RemoveControlBar(CZavuBaseControlBar* bar, BOOL destroyWhenEmpty = FALSE,
                                  BOOL hideWhenEmptied = FALSE);
    virtual void ReplaceControlBar(CZavuBaseControlBar* former, CZavuBaseControlBar* bar);
    virtual CZavuBaseControlBar* GetControlBar() const { return m_bar; }
    virtual CZavuBaseControlBar* GetFirstVisibleBar() const;
    virtual CZavuBarList GetBars() const;
    virtual int GetControlBarCount() const { return m_bar ? 1 : 0; }
    virtual int GetVisibleBarCount() const { return GetFirstVisibleBar() ? 1 : 0; }
    virtual CZavuBaseControlBar* ControlBarFromPoint(CPoint point, int sensitivity, BOOL visibleOnly);
    bool HoldsToolBar() const { return m_bHoldsToolBar; }
    // What only a frame with several panes has to know.
    virtual void OnShowControlBar(CZavuDockingControlBar*, BOOL /*show*/) {}
    virtual void UpdateContainerForBar(CZavuDockingControlBar*) {}
    virtual void ReplaceContainerBar(CZavuDockingControlBar*, CZavuDockingControlBar* /*tabbedBar*/) {}
    virtual void AdjustBarFrames() {}
    virtual void ReframeBars() {}

    // ---- all floating bars of the program ----

    /// A tabbed bar without an id stands for its tabs. FALSE: the bar has no id.
    static BOOL AddRemoveBarFromGlobalList(CZavuBaseControlBar* bar, BOOL add);
    static CZavuBaseControlBar* FindFloatingBarByID(UINT id);
    static void GetFloatingBars(CZavuBarList& bars, CRuntimeClass* barClass = nullptr, BOOL includeTabs = FALSE);
    static void RedrawAll();

    // ---- caption and border ----

    virtual int GetCaptionHeight() const { return m_nCaptionHeight; }
    virtual void RecalcCaptionHeight();
    /// The widths of the four sides.
    virtual void CalcBorderSize(CRect& borders) const;
    /// Counted from the window's corner.
    virtual void GetCaptionRect(CRect& rect) const;
    virtual CString GetCaptionText() const;
    /// The caption is HTCLIENT unless it is asked for, so that the frame runs its own drag.
    virtual LRESULT HitTest(CPoint point, BOOL detectCaption);
    bool IsActive() const { return m_bActive; }
    /// One of the `kDrop` values.
    int GetDropIndication() const { return m_drop.kind; }

    virtual void SetCaptionButtons(DWORD flags);
    DWORD GetCaptionButtonFlags() const { return m_dwCaptionButtons; }
    CZavuCaptionButton* FindCaptionButton(UINT hitCode) const { return m_captionButtons.Find(hitCode); }
    CZavuCaptionButton* FindCaptionButtonAtPoint(CPoint point) const { return m_captionButtons.FindAtPoint(point); }
    void RedrawCaptionButton(const CZavuCaptionButton* button) { m_captionButtons.Redraw(button); }
    int GetCaptionButtonsWidth() const;
    /// The menu of the options button has gone: the button comes up again.
    void OnOptionsMenuClosed();

    virtual BOOL CanClose();
    /// Hides the frame and its bar, if that can be closed.
    virtual void CloseMiniFrame();
    void Maximize();
    void Restore();
    BOOL IsMaximized() const { return !m_rectBeforeMaximize.IsRectEmpty(); }

    // ---- rolling up to the caption ----

    virtual void SetRollUpTimer();
    virtual void KillRollUpTimer();
    virtual void CheckRollState();
    virtual BOOL IsCursorInFrame() const;
    virtual BOOL CanRollUp() const;
    bool IsRolledUp() const { return m_bRolledUp; }
    bool IsPinned() const { return m_bPinned; }
    void SetPinned(bool pinned) { m_bPinned = pinned; }

    // ---- layout ----

    /// With its full height, and where it is when neither maximized nor dragged.
    CRect GetRestingRect() const;
    /// The same for the settings: what only a smaller screen has changed counts for nothing.
    CRect GetRectToSave() const { return m_place.ToSave(GetRestingRect()); }
    virtual void SizeToContent();
    virtual void RecalcLayout();
    virtual void AdjustLayout();
    virtual void CalcMinSize(CSize content, MINMAXINFO* limits) const;

    // ---- dragging and docking; after each of these the frame may be gone ----

    /// The window that is given is destroyed when the drag ends. In a drag it does nothing.
    virtual void EnterDragMode(HWND destroyedAtEnd = nullptr);
    /// The same for a drag that did not begin at the dock site; one that is under way learns of its origin.
    void EnterDragMode(Origin origin, HWND destroyedAtEnd = nullptr);
    /// Ends a drag where the frame is, and docks nothing.
    void LeaveDragMode();
    bool IsInDragMode() const { return m_drag && m_drag->holdsMouse; }
    /// Also while its drop is being carried out.
    bool IsUnderWay() const { return m_drag.has_value(); }
    virtual void SetDragMode(BOOL on);
    virtual void MoveDragFrame(CZavuBaseControlBar* /*bar*/, int dx, int dy);
    void MoveDragFrameNow() { m_dragFrame.TrackMove(TRUE); }
    virtual int GetDockingMode() const;
    virtual BOOL CanBeAttached() const;
    virtual BOOL CanBeDockedToBar(const CZavuBaseControlBar* target) const;
    /// A drop at the cursor would dock.
    virtual BOOL IsDockingAllowed();
    virtual void GetDockingRectAtPoint(CWnd* dragged, CPoint point, CRect& rect, BOOL& asTab,
                                       CZavuDockingControlBar** target);
    /// Docks where the cursor is.
    virtual CZavuDockingControlBar* FindDockTarget(BOOL& docked);
    virtual CZavuDockingControlBar* DockFloatingBar(BOOL& docked);
    /// Docks at a pane or, without one, at the frame's edge. TRUE: it still floats.
    virtual BOOL EndDragging(int dropKind, CZavuBaseControlBar* target, int method);
    virtual void DockToRecentSite();
    virtual void ConvertToTabbedDocument();
    virtual void SaveRecentFloatingRect();
    void SetRecentFloatingRect(const CRect& rect) { m_rectRecentFloating = rect; }
    /// FALSE: the owner has docked the bar.
    BOOL NotifyFrameOfMove();
    void SetDockingTimer(UINT period);
    void KillDockingTimer();
    /// Lets the user put down a bar that was torn off a popup menu. FALSE: called off; the menu is shown again, a new
    /// bar deleted, and one that was there before hidden.
    BOOL StartTearOff(CWnd* popupMenu, BOOL isNewBar = TRUE);

    // ---- saved state ----

    virtual BOOL SaveState(LPCTSTR profile = nullptr, int index = -1);
    virtual BOOL LoadState(LPCTSTR profile = nullptr, int index = -1);
    /// Loading makes the window, owned by `pParentWndForSerialize`.
    void Serialize(CArchive& archive) override;
    /// Fetches the bar that the archive named; without it the frame destroys itself.
    virtual void SetDockState(CZavuDockManager* manager);
    /// A saved layout has been applied: from now on a move is the user's.
    void NoteOpened();
    int GetRecordedBarID() const { return m_nRecordedBarID; }

    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    BOOL PreTranslateMessage(MSG* message) override;

    static inline UINT nRollUpTimeOut = 250;
    // They grow with the scale.
    static inline int nCaptionButtonSpacing = 4;
    static inline int nCaptionButtonMargin = 0;
    static inline CWnd* pParentWndForSerialize = nullptr;
    static inline CZavuWindowList<CZavuMiniFrameWnd> listFrameWnds;
    static inline std::map<UINT, HWND> mapFloatingBars;

protected:
    /// Answers the button of this code; a new one goes to the head of the list.
    virtual CZavuCaptionButton* AddCaptionButton(UINT hitCode);
    CZavuCaptionButton* AddAtHead(std::unique_ptr<CZavuCaptionButton> button);
    void RemoveAllCaptionButtons();
    void ArrangeCaptionButtons();
    void UpdateTooltipTools(BOOL force = FALSE) { m_captionButtons.UpdateTools(force); }
    void UpdateTooltipRects() { m_captionButtons.UpdateToolRects(); }
    virtual void OnTrackCaptionButtons(CPoint point) { m_captionButtons.Track(point); }
    virtual void StopCaptionButtonsTracking() { m_captionButtons.StopTracking(); }
    /// For all buttons but pin, close, maximize and restore.
    virtual void OnPressCaptionButton(UINT hitCode);
    virtual void DrawBorder(CDC* dc);
    virtual void DrawCaptionButtons(CDC* dc);
    /// Toolbars are being customized, and this frame holds none: it takes no mouse meanwhile.
    BOOL IsInCustomizeMode() const;
    BOOL CreateShadow(BOOL updatePosition);
    void UpdateShadowColor();

    void TakeTitleAndIcons(CWnd* bar);
    void Reframe() { SetWindowPos(nullptr, 0, 0, 0, 0, kReframeOnly); }
    /// Destroys the frame; bars that have left it but are still its children go to the owner, hidden.
    void DestroyEmptyFrame();
    void PostNcDestroy() override;
    /// For destructors: the handlers of the class still see the window go.
    void DestroyOwnWindow();

    int OnCreate(LPCREATESTRUCT create);
    BOOL OnNcCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnClose();
    LRESULT OnCheckEmptyState(WPARAM, LPARAM);
    LRESULT OnFloatStatus(WPARAM flags, LPARAM);
    void OnNcCalcSize(BOOL validRects, NCCALCSIZE_PARAMS* parameters);
    void OnNcPaint();
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    LRESULT OnNcHitTest(CPoint point) { return HitTest(point, FALSE); }
    BOOL OnSetCursor(CWnd* window, UINT hit, UINT message);
    BOOL OnNcActivate(BOOL active);
    int OnMouseActivate(CWnd* top, UINT hit, UINT message);
    void OnSetFocus(CWnd* former);
    LRESULT OnIdleUpdateCmdUI(WPARAM, LPARAM);
    void OnShowWindow(BOOL show, UINT status);
    void OnWindowPosChanging(WINDOWPOS* position);
    void OnSize(UINT kind, int width, int height);
    void OnSizing(UINT side, RECT* rect);
    void OnMoving(UINT side, RECT* rect);
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    LRESULT OnExitSizeMove(WPARAM, LPARAM);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnNcMouseMove(UINT hit, CPoint point);
    void OnContextMenu(CWnd* window, CPoint point);
    void OnChar(UINT character, UINT repeats, UINT flags);
    void OnCancelMode();
    void OnTimer(UINT_PTR id);
    void OnSettingChange(UINT flags, LPCTSTR section);
    BOOL OnNeedTipText(UINT id, NMHDR* header, LRESULT* result);
    LRESULT OnUpdateToolTips(WPARAM types, LPARAM);
    LRESULT OnChangeVisualManager(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

    CZavuWeakPtr<CZavuBaseControlBar> m_bar;
    bool m_bHoldsToolBar = true;
    CZavuCaptionButtons m_captionButtons;
    DWORD m_dwCaptionButtons = 0;
    CRect m_rectRecentFloating{0, 0, 100, 100};
    CRect m_rectSaved;  ///< in the layout that it comes from
    CZavuKeptPlace m_place;
    CZavuDragFrameImpl m_dragFrame;
    int m_nRecordedBarID = 0;

private:
    static constexpr UINT_PTR kDockingTimer = 4;
    static constexpr UINT_PTR kRollUpTimer = 5;

    /// From its press until its drop is done.
    struct Drag {
        Origin origin = Origin::Docked;
        MousePress<int> press;
        bool holdsMouse = false;
        bool hasMoved = false;
        CPoint lastCursor;
        HWND destroyedAtEnd = nullptr;
    };
    /// What `EndDragging` is docking to.
    struct Drop {
        int kind = kDropNowhere;
        CZavuWeakPtr<CZavuBaseControlBar> target;
    };

    CZavuControlBar* GetDraggableBar() const;
    CZavuBaseToolBar* GetToolBar() const;
    /// None while maximized.
    CRect GetVisibleBorders() const;
    LRESULT HitTestBorder(CPoint point, const CRect& window, const CRect& borders) const;
    bool CanPaint() const;
    void PaintNonClient(CDC* dc);
    void DrawCaption(CDC* dc);
    void SetActive(bool active);
    bool WantsRollUp() const;
    void RollUp(bool up);
    void ReleaseCaptionButton();

    /// Leaves drag mode, but keeps what the drop needs.
    void ReleaseMouse();
    bool CanBecomeTabOf(CZavuDockingControlBar* target);
    void RestoreUnderCursor();
    void BeginSmartDocking();
    void DragImmediately(CPoint cursor);
    void FollowCursor(CPoint cursor);
    CZavuDockingControlBar* FindTabTarget(CPoint cursor, CZavuDockingControlBar* paneUnderCursor);
    CZavuDockingControlBar* FindPaneUnderCursor(CPoint cursor);
    void PlaceCentralMarkers(CPoint cursor, CZavuDockingControlBar* paneUnderCursor);
    bool IsOverDocumentMarker();
    /// The user has thought better of it, with the frame already under way: to where the drag began.
    void ReturnFromDrag();
    void DockAtOrigin(Origin origin);
    CZavuDockingControlBar* DockAfterRest(BOOL& docked);
    CZavuDockingControlBar* DockByDrop(BOOL& docked);
    bool RunTearOffLoop(CWnd* bar);

    HWND m_hOwnerFrame = nullptr;
    CZavuDockManager* m_pDockManager = nullptr;
    bool m_bOwnsItself = false;
    bool m_bHideWhenEmptied = false;
    bool m_bActive = false;
    int m_nCaptionHeight = 0;
    CRect m_rectBeforeMaximize;

    bool m_bRollUpTimer = false;
    bool m_bRolledUp = false;
    bool m_bPinned = false;
    int m_nHeightBeforeRollUp = 0;

    std::optional<Drag> m_drag;
    Drop m_drop;
};
