#pragma once

#include <memory>

#include "uilib/docking/WindowList.h"

class CZavuBarContainer;
class CZavuDockManager;
class CZavuSlider;

/// One layout tree with its panes and inner sliders, all children of one dock site: the block of a default slider, or
/// the content of a floating frame. It owns the nodes and, through them, the sliders; never a pane.
class CZavuBarContainerManager : public CObject {
    DECLARE_DYNCREATE(CZavuBarContainerManager)

public:
    using SliderList = CZavuWindowList<CZavuSlider>;

    CZavuBarContainerManager();
    ~CZavuBarContainerManager() override;
    /// A `containerClass` is a `CZavuBarContainer` that can be created.
    virtual BOOL Create(CWnd* dockSite, CZavuSlider* defaultSlider = nullptr, CRuntimeClass* containerClass = nullptr);

    // ---- what is in it ----

    virtual CWnd* GetDockSite() const { return m_pDockSite; }
    CZavuBarContainer* GetRootContainer() const { return m_pRoot.get(); }
    const CZavuPaneList& GetPanes() const { return m_panes; }
    void AddControlBarsToList(CZavuPaneList* panes, SliderList* sliders) const;
    BOOL IsEmpty() const { return m_panes.IsEmpty(); }
    virtual int GetVisibleBarCount() const;
    virtual BOOL IsRootContainerVisible() const;
    virtual CZavuDockingControlBar* GetFirstControlBar() const { return m_panes.GetHead(); }
    virtual CZavuDockingControlBar* GetFirstVisibleBar() const;
    /// The node that holds the pane, and on which side.
    virtual CZavuBarContainer* FindContainer(const CZavuDockingControlBar* pane, BOOL& isLeft) const;
    CZavuDockingControlBar* FindTabbedBar(UINT id) const;
    int GetContainerCount() const;
    int GetTotalRefCount() const;
    BOOL IsAutoHideMode() const;
    // The first two hold of any pane, the last of all.
    virtual BOOL HasFloatableBar() const;
    virtual BOOL AllowsInsertBefore() const;
    virtual BOOL CanBeAttached() const;

    // ---- panes come and go; a refusal changes nothing ----

    /// The first pane of an empty tree.
    virtual void AddControlBar(CZavuDockingControlBar* pane);
    virtual BOOL InsertControlBar(CZavuDockingControlBar* pane, CZavuDockingControlBar* target, DWORD alignment);
    BOOL InsertNextToBar(CZavuDockingControlBar* target, CZavuDockingControlBar* pane, DWORD alignment);
    /// Answers the pane, or the tabbed bar that took it; null when it is refused.
    virtual CZavuDockingControlBar* AddControlBarToRecentContainer(CZavuDockingControlBar* pane,
                                                                   CZavuBarContainer* node);
    virtual BOOL RemoveControlBarFromContainer(CZavuDockingControlBar* pane);
    virtual BOOL ReplaceControlBar(CZavuDockingControlBar* former, CZavuDockingControlBar* pane);
    void AddControlBarToList(CZavuDockingControlBar* pane);
    virtual void StoreRecentDockInfo(CZavuDockingControlBar* pane);
    /// Answers whether anything shows now.
    virtual BOOL OnShowControlBar(CZavuDockingControlBar* pane, BOOL show);
    virtual void EnableCaption(BOOL enable);
    virtual void HideAll();
    virtual void NotifySlidingBars(BOOL dragging);

    // ---- another tree comes in; its hidden panes stay where they are ----

    /// Without `copy` the source gives up its whole tree, hidden panes too.
    virtual BOOL AddContainerManager(CZavuDockingControlBar* target, DWORD alignment, CZavuBarContainerManager& source,
                                     BOOL copy = TRUE);
    /// Only for the empty tree of a default slider.
    virtual BOOL AddContainerManagerToEmpty(CZavuBarContainerManager& source, BOOL outerEdge);
    virtual BOOL AddContainerManagerAsTabs(CZavuDockingControlBar* target, CZavuBarContainerManager& source);
    /// Puts a node, whose windows are children of the dock site, beside a pane.
    BOOL InsertContainer(CZavuDockingControlBar* target, CZavuBarContainer* node, DWORD alignment);
    void RemoveVisibleBarsAndSliders();

    // ---- geometry ----

    /// On the screen.
    virtual void GetWindowRect(CRect& rect) const;
    virtual void GetAvailableSpace(CRect& rect) const;
    virtual CSize GetMinSize() const;
    /// In the dock site's client coordinates.
    virtual void ResizeBarContainers(CRect rect, HDWP& batch);
    /// `side` is a WMSZ_ code.
    virtual void StretchBarContainers(UINT side, BOOL grow, int offset, HDWP& batch);
    virtual int OnSliderMove(CZavuSlider* slider, int offset, HDWP& batch);
    /// How far a slider may be dragged to either side, on the screen.
    virtual void GetMinMaxOffset(CZavuSlider* slider, int& minimum, int& maximum, int& rank);
    /// Shares `target` with `inserted`, which comes in at that side.
    static void CalcRects(CRect& target, CRect& inserted, CRect& slider, DWORD& sliderStyle, DWORD alignment,
                          CSize targetMinimum, CSize insertedMinimum);
    /// The visible pane that a drop at this point of the screen would concern.
    virtual CZavuDockingControlBar* ControlBarFromPoint(CPoint point, int sensitivity, BOOL exact, BOOL& onTabArea,
                                                        BOOL& onCaption) const;
    /// The point is on the caption of a floating frame that shows one pane, which is then answered.
    virtual BOOL CheckForMiniFrameAndCaption(CPoint point, CZavuDockingControlBar** pane) const;

    // ---- for nodes and sliders ----

    /// The caller takes it over.
    CZavuBarContainer* CreateContainer();
    /// An `id` of -1 is any. Null: it could not be made.
    CZavuSlider* CreateSlider(const CRect& rect, DWORD style, int id = -1);
    void AddSlider(CZavuSlider* slider);
    virtual void RemoveSlider(CZavuSlider* slider);
    void NotifyDefaultSlider();

    // ---- saved form ----

    /// Loading lists the panes, but leaves them where they are.
    void Serialize(CArchive& archive) override;
    /// Fetches the listed panes from there, and gives them their saved sizes, tabs and visibility.
    void FetchLoadedPanes();
    /// It has an id, or a tab that has one.
    static bool CanBeSaved(const CZavuDockingControlBar* pane);
    /// Its id; for a tabbed bar -1 and the id of its first tab.
    static void StorePaneID(CArchive& archive, const CZavuDockingControlBar* pane);

private:
    CZavuDockManager* GetDockManager() const;
    bool Holds(const CZavuDockingControlBar* pane) const;
    void CheckSliderVisibility();
    CZavuSlider* CreateSliderBeside(const CZavuDockingControlBar* target, DWORD alignment);
    void Graft(CZavuDockingControlBar* target, CZavuBarContainer* node, DWORD alignment, CZavuSlider* slider);
    /// Answers the copy of the source's tree; `panes` are those that have come along.
    CZavuBarContainer* TakeWindows(CZavuBarContainerManager& source, bool visibleOnly, CZavuPaneList& panes);
    void FinishMerge();
    void FetchLoadedTabs(CZavuDockingControlBar* tabbedBar);

    static inline int m_nNextSliderID = 1;

    CWnd* m_pDockSite = nullptr;
    CZavuSlider* m_pDefaultSlider = nullptr;
    CRuntimeClass* m_pContainerClass = nullptr;
    std::shared_ptr<CZavuBarContainer> m_pRoot;
    CZavuPaneList m_panes;
    SliderList m_sliders;
};
