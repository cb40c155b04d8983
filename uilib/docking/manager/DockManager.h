#pragma once

#include <map>
#include <memory>
#include <vector>

#include "uilib/docking/DockTypes.h"
#include "uilib/docking/WindowList.h"
#include "uilib/docking/manager/AutoHideSaveInfo.h"
#include "uilib/docking/manager/PaneFacts.h"
#include "uilib/docking/markers/SmartDockingParams.h"

class CZavuAutoHideDockBar;
class CZavuAutoHideToolBar;
class CZavuBaseTabbedBar;
class CZavuControlBar;
class CZavuDockBar;
class CZavuMiniFrameWnd;
class CZavuRecentPlaces;
class CZavuRegistry;
class CZavuSlider;
class CZavuSmartDockingManager;
struct CZavuMarkerTarget;
struct CPrintPreviewState;

/// Knows all bars of one frame, docked, floating and auto-hidden; places them, decides where a dragged one goes, and
/// saves the whole. It owns no window. Points are on the screen.
///
/// The bar list runs from the frame's border inwards: each bar takes a strip of what the earlier ones have left.
class CZavuDockManager : public CObject {
public:
    using MiniFrameList = CZavuWindowList<CZavuMiniFrameWnd>;

    CZavuDockManager();
    ~CZavuDockManager() override;

    // ---- setting up ----

    /// The frame is a `CZavuDockSite`; its window need not exist yet.
    BOOL Create(CFrameWnd* frame);
    CFrameWnd* GetDockSite() const { return m_pSite; }
    /// Makes the dock bars of these edges, and lets panes dock there.
    BOOL EnableDocking(DWORD alignments = CBRS_ALIGN_ANY);
    /// Makes the strips of auto-hidden panes at these edges, inside the toolbars.
    BOOL EnableAutoHideBars(DWORD alignments = CBRS_ALIGN_ANY, BOOL openOnClick = FALSE);
    DWORD GetEnabledAutoHideAlignment() const { return m_dwAutoHideAlignment; }
    bool OpensAutoHideOnClick() const { return m_bOpenOnClick; }
    /// `kDockSmart` includes `kDockImmediate`; `style` chooses its markers, 0 the look's.
    static void SetDockingMode(int mode, int style = 0);

    // ---- the lists ----

    /// Not at the tail: at the head, or before the first bar that allows it. FALSE: it is listed already.
    BOOL AddControlBar(CZavuBaseControlBar* bar, BOOL atTail = TRUE, BOOL autoHide = FALSE,
                       BOOL insertBeforeFirst = FALSE);
    BOOL InsertControlBar(CZavuBaseControlBar* bar, CZavuBaseControlBar* existing, BOOL after = TRUE);
    void RemoveControlBar(CZavuBaseControlBar* bar, BOOL destroy, BOOL adjustLayout, BOOL autoHide = FALSE,
                          CZavuBaseControlBar* replacement = nullptr);
    virtual BOOL AddMiniFrame(CZavuMiniFrameWnd* frame);
    virtual BOOL RemoveMiniFrame(CZavuMiniFrameWnd* frame);
    /// Panes whose tabbed documents were closed; the menu of bars still offers them.
    void AddHiddenDockingPane(CZavuDockingControlBar* pane);
    void RemoveHiddenDockingPane(CZavuDockingControlBar* pane);
    const CZavuBarList& GetBars() const { return m_bars; }
    const MiniFrameList& GetMiniFrames() const { return m_miniFrames; }
    /// Appends all bars, floating ones too.
    void GetControlBarList(CZavuBarList& bars, BOOL includeAutoHide = FALSE, CRuntimeClass* barClass = nullptr,
                           BOOL includeTabs = FALSE) const;
    BOOL SendMessageToControlBars(UINT message, WPARAM wParam = 0, LPARAM lParam = 0);
    BOOL SendMessageToMiniFrames(UINT message, WPARAM wParam = 0, LPARAM lParam = 0);

    // ---- finding ----

    virtual CZavuBaseControlBar* FindBarByID(UINT id, BOOL searchFloating = FALSE) const;
    /// From the tail, an edge's auto-hide strip is met before its dock bar.
    virtual CZavuDockBar* FindDockBar(DWORD alignment, BOOL fromHead = TRUE) const;
    virtual CZavuDockBar* FindDockBarWithControlBar(CZavuControlBar* bar) const;
    /// Unless `exact`, a bar counts within `sensitivity` of it.
    virtual CZavuBaseControlBar* ControlBarFromPoint(CPoint point, int sensitivity, BOOL exact = FALSE,
                                                     CRuntimeClass* barClass = nullptr, BOOL visibleOnly = FALSE,
                                                     const CZavuBaseControlBar* ignored = nullptr);
    virtual CZavuBaseControlBar* ControlBarEdgeFromPoint(CPoint point, int sensitivity, DWORD& alignment,
                                                         CRuntimeClass* barClass = nullptr,
                                                         const CZavuBaseControlBar* ignored = nullptr);
    virtual CZavuMiniFrameWnd* MiniFrameFromPoint(CPoint point, const CZavuMiniFrameWnd* excluded,
                                                  BOOL multiPaneOnly) const;

    // ---- docking ----

    /// A dock bar id of 0 is any edge that the bar allows.
    void DockControlBar(CZavuBaseControlBar* bar, UINT dockBarId = 0, const RECT* rect = nullptr);
    /// Into the row of `existing`, which is docked.
    BOOL DockControlBarLeftOf(CZavuControlBar* bar, CZavuControlBar* existing);
    /// The outer edge lies outside all panes, the inner one along the client area.
    BOOL IsPointNearDockSite(CPoint point, DWORD& alignment, BOOL& outerEdge);
    /// One of the `kStatus` values.
    virtual int DetermineDockingStatus(CPoint point, int sensitivity, DWORD enabledAlignments,
                                       CZavuBaseControlBar*& target, const CZavuBaseControlBar* ignored,
                                       const CZavuBaseControlBar* dragged);
    /// Where a dragged pane or floating frame would go, on the screen; empty where it would float.
    void CalcExpectedDockedRect(CWnd* dragged, CPoint point, CRect& rect, BOOL& asTab, CZavuDockingControlBar** target);
    /// Cuts a rectangle of the frame to the share of the client area that a pane may take. FALSE: it fits.
    virtual BOOL AdjustRectToClientArea(CRect& rect, DWORD alignment) const;
    /// Docks a dragged frame that has rested over a target. FALSE: docked, and the frame may be gone.
    virtual BOOL OnMoveMiniFrame(CZavuMiniFrameWnd* frame);
    /// The same by one of the methods of docking. Only `kDockByMouse`, with the drag going on, waits for that rest.
    BOOL DockMovedFrame(CZavuMiniFrameWnd* frame, int method);
    /// Made when first asked for, and anew after a change of look.
    CZavuSmartDockingManager* GetSmartDockingManager();
    /// Null unless a drag with markers is running.
    CZavuSmartDockingManager* GetStartedSmartDocking() const;
    /// What the docking markers say about the cursor. Null: nothing.
    const CZavuMarkerTarget* GetMarkerTarget() const;
    /// For the Escape key: calls off the drag of a bar, a floating frame or a slider. False: there is none.
    static bool CancelDrag();

    // ---- auto-hide ----

    /// Gives the pane a button, on a new toolbar unless one is given. Null: its edge has no strip.
    CZavuAutoHideToolBar* AutoHideControlBar(CZavuDockingControlBar* pane, CZavuAutoHideToolBar* toolBar = nullptr);
    void HideAutoHideBars(CZavuDockingControlBar* kept = nullptr, BOOL immediately = FALSE);
    /// Puts the slider and its pane inside the edge, or behind it.
    void AlignAutoHideBar(CZavuSlider* slider, BOOL shown = TRUE);
    void BringBarsToTop(DWORD alignment = 0, BOOL skipDockedBars = TRUE);

    // ---- layout ----

    /// Every bar lays out its content, then all are placed.
    virtual void RecalcLayout(BOOL notify = TRUE);
    virtual void AdjustDockingLayout(HDWP batch = nullptr);
    virtual void UpdateFixedRects();
    virtual void RefreshBarFrames();
    static void AlignByRect(const CRect& free, CRect& rect, DWORD alignment, BOOL horizontal, BOOL resizable);
    void UpdateAutoHideDockBarOffsets(CZavuAutoHideDockBar* bar);
    // What the last layout left, in the frame's client coordinates: inside all bars, and inside the dock bars.
    const CRect& GetClientAreaRect() const { return m_rectClientArea; }
    const CRect& GetInnerDockRect() const { return m_rectInnerDock; }
    bool IsInLayout() const { return m_bInLayout; }
    /// Holds back the frame's painting while a rectangle is drawn over it.
    void LockUpdate(BOOL lock);
    bool IsUpdateLocked() const { return m_bUpdateLocked; }

    // ---- hiding and showing many ----

    void SetPrintPreviewMode(BOOL preview, CPrintPreviewState* state = nullptr);
    bool IsPrintPreview() const { return m_bPrintPreview; }
    /// The bars with CBRS_HIDE_INPLACE. FALSE: they are so already.
    virtual BOOL ShowHideInPlaceBars(BOOL show);
    /// With the frame's activation: floating toolbars, and in a document's frame all.
    virtual void ShowMiniFrames(BOOL show);
    void ShowAllMiniFrames(BOOL show);
    void RedrawAllMiniFrames();
    void ResortMiniFramesForZOrder();

    // ---- the menu of bars ----

    /// An `extraCommand` other than 0 ends the menu.
    void EnableControlBarMenu(BOOL enable = TRUE, UINT extraCommand = 0, const CString& extraText = {},
                              BOOL toolbarsOnly = FALSE);
    /// For a menu that is about to open: its commands hold until the next one is built.
    /// That menu, and the list of bars, have those that lie in a rebar too.
    void IncludeReBarBands(BOOL include = TRUE) { m_bReBarBands = include; }
    void BuildControlBarsMenu(CMenu& menu, BOOL toolbarsOnly);
    /// Answers whether it opened.
    BOOL ShowControlBarMenu(CPoint point);
    /// For the frame's command routing. FALSE: no command of that menu.
    BOOL ProcessBarCommand(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info);
    void OnClosePopupMenu() { m_bBarMenuOpen = false; }

    // ---- the saved layout ----

    /// With the state of all bars but toolbars, which the frame saves.
    virtual BOOL SaveState(LPCTSTR profile = nullptr, UINT index = 0);
    /// Only reads: nothing moves before `SetDockState`. FALSE: there is none, or it is damaged.
    virtual BOOL LoadState(LPCTSTR profile = nullptr, UINT index = 0);
    virtual void SetDockState();
    void Serialize(CArchive& archive) override;
    /// What is there now is what the user begins with.
    void NoteArrangement(LPCTSTR profile, UINT index);
    /// Where it is now is its new place, even if it was there before.
    void NoteMoved(const CZavuDockingControlBar& pane);
    /// The layout that others have stored is being kept, and with it what the settings have of each pane.
    bool KeepsStoredPanes() const { return m_bKeepsStoredPanes; }

    // ---- settings of the library ----

    static inline int nDockSensitivity = 15;
    static inline UINT nTimeOutBeforeToolBarDock = 200;
    static inline UINT nTimeOutBeforeDockingBarDock = 220;
    static inline int nDockModeGlobal = kDockStandard;
    static inline int nSmartDockingStyle = 0;
    static inline BOOL bRestoringDockState = FALSE;
    static inline BOOL bDisableRecalcLayout = FALSE;
    static inline BOOL bSavingState = FALSE;
    /// Panes that are docked in a document's frame may float.
    static inline BOOL AllowFloatingInMDIChild = FALSE;
    /// Panes dock at any side, whatever they have enabled.
    static inline bool m_bIgnoreEnabledAlignment = false;
    /// Every frame makes its markers anew for its next drag.
    static void RenewMarkers() { ++m_nMarkerVersion; }
    static CRuntimeClass* pAutoHideToolBarClass;
    static CZavuSmartDockingParams smartDockingParams;
    static constexpr LPCTSTR strRegistrySection = u"ZAVUDockManagers";

    // ---- settings of this frame ----

    BOOL bMaximizeFloatingBars = FALSE;
    BOOL bMaximizeFloatingBarsByDblClick = FALSE;
    bool m_bLayoutEnabled = true;  ///< the frame clears it when it is destroyed
    bool m_bLayoutLocked = false;  ///< only `RecalcLayout` does nothing
    bool m_bRestoreDisabled = false;
    CRect m_rectSiteOverride;  ///< unless empty, it is laid out in place of the client area

private:
    /// What `LoadState` has read and `SetDockState` has not applied yet.
    struct LoadedLayout {
        CZavuBarList bars;  ///< sliders, and panes that have none, in the order of the bar list
        CZavuWindowList<CZavuBaseTabbedBar> tabbedBars;
        MiniFrameList miniFrames;
        std::vector<ZAVU_AUTOHIDEBAR_SAVE_INFO> autoHidden;
        CZavuPaneList hiddenPanes;
        CZavuWindowList<CWnd> made;  ///< the windows that the reading has made
        std::unique_ptr<CZavuRecentPlaces> places;
        docking::PaneFacts changes;  ///< added to it by other windows
        bool isEnlarged = false;     ///< it was saved for a screen with smaller letters
    };
    /// A dragged frame over one target.
    struct Dwell {
        HWND target = nullptr;
        int status = kStatusNone;
        ULONGLONG start = 0;
    };

    template <class Bar>
    BOOL CreateDockBars(DWORD alignments);
    /// Of the panes and the strips for hidden ones at the end of the list. Null: something else is last.
    CZavuBaseControlBar* GetFirstOfLastPanes() const;
    CZavuPaneList GetAutoHidePanes() const;
    /// Tabbed documents, open or closed.
    CZavuPaneList GetPanesWithoutPlace() const;
    bool IsHookedForInPlace() const;
    bool HasDwelt(const CWnd* target, int status, UINT timeout, CZavuMiniFrameWnd* frame);
    CZavuPaneList GetPanesAwayFromHome() const;
    CRect CalcEdgeRect(CWnd* dragged, DWORD enabledAlignments, CPoint point);

    void LayOutBars(HDWP batch);
    bool TakesPartInLayout(const CZavuBaseControlBar* bar) const;
    CRect GetRoomInSite() const;
    /// False while the frame is minimized or being destroyed: a layout would squeeze all bars.
    bool HasRoomInSite() const;
    /// Takes the strip that the bar needs off `free`, and answers it.
    CRect CutOffStrip(CZavuBaseControlBar* bar, CRect& free);
    void PlaceBar(CZavuBaseControlBar* bar, CRect& free, HDWP& batch);
    /// So that their rows know how long they are, before the panes follow.
    void PlaceDockBars();
    void UpdateAutoHideCorners();
    void HidePrintPreviewBars(const CZavuBarList& bars);
    static void ShowForPreview(CWnd* window, BOOL show);
    void ShowOrHideFrames(MiniFrameList& hidden, BOOL show, bool toolbarsOnly);
    void AddToBarsMenu(CMenu& menu, CWnd* window, bool& needsSeparator);

    CZavuBarList GetBarsWithOwnState() const;
    CString GetStateKey(LPCTSTR profile, UINT index) const;
    bool WriteLayout(CZavuRegistry& store);
    void StoreLayout(CArchive& archive);
    void LoadLayout(CArchive& archive);
    void LoadDockEntries(CArchive& archive);
    void DropLoadedLayout();
    void RestoreToolBars();
    void RestoreFixedBars();
    void RestoreHiddenPanes();
    void RemoveEmptyHolders();
    void KeepRoomForDocuments();
    void RestoreDockedPanes();
    void RestoreAutoHidePanes();

    CFrameWnd* m_pSite = nullptr;
    CZavuBarList m_bars;
    CZavuBarList m_autoHideSliders;
    MiniFrameList m_miniFrames;
    CZavuPaneList m_hiddenPanes;
    DWORD m_dwDockAlignment = 0;
    DWORD m_dwAutoHideAlignment = 0;
    bool m_bOpenOnClick = false;

    CRect m_rectClientArea;
    CRect m_rectInnerDock;
    bool m_bInLayout = false;
    bool m_bLayoutDue = false;  ///< asked for since the last one began
    bool m_bInRecalc = false;
    bool m_bUpdateLocked = false;

    Dwell m_dwell;
    std::unique_ptr<CZavuSmartDockingManager> m_pSmartDocking;
    static inline unsigned m_nMarkerVersion = 0;
    unsigned m_nOwnMarkerVersion = 0;

    bool m_bPrintPreview = false;
    bool m_bInPlaceHidden = false;
    CZavuWindowList<CWnd> m_hiddenForPreview;
    CZavuBarList m_hiddenInPlace;
    MiniFrameList m_hiddenFrames;
    MiniFrameList m_hiddenForBackstage;

    std::map<UINT, CZavuWeakPtr<CZavuControlBar>> m_barsInMenu;
    bool m_bBarMenuEnabled = false;
    bool m_bReBarBands = false;
    bool m_bBarMenuOpen = false;
    bool m_bBarMenuToolbarsOnly = false;
    UINT m_nExtraCommand = 0;
    CString m_strExtraCommand;

    LoadedLayout m_loaded;
    CString m_knownSection;  ///< of the settings; empty: none was loaded or stored yet
    docking::KnownPanes m_known;
    docking::StoredPanes m_lastRead;
    bool m_bKeepsStoredPanes = false;
    bool m_bLoadFailed = false;
};
