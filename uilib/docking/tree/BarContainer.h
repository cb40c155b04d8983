#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "uilib/docking/KeptSizes.h"
#include "uilib/docking/WindowList.h"
#include "uilib/docking/tree/SplitGeometry.h"

class CZavuBarContainerManager;
class CZavuSlider;

/// A node of a layout tree: two sides with a slider between them. A side holds a pane, another node, or nothing; "left"
/// is the first side, also when it is the upper one. The root uses its left side only.
///
/// A node lives as long as its parent or a pane's memory holds it; out of its tree it is disposed, and holds nothing.
/// Rectangles that are handed in are in the client coordinates of the dock site, those answered are on the screen.
class CZavuBarContainer : public CObject, public std::enable_shared_from_this<CZavuBarContainer> {
    DECLARE_DYNAMIC(CZavuBarContainer)

public:
    enum SearchKind { FindByLeftBar, FindByRightBar, FindBySlider, FindByContainer };

    explicit CZavuBarContainer(CZavuBarContainerManager* manager = nullptr, CZavuDockingControlBar* left = nullptr,
                               CZavuDockingControlBar* right = nullptr, CZavuSlider* slider = nullptr);
    ~CZavuBarContainer() override;
    /// A share in the node; the first one takes over a node that was made with `new`.
    std::shared_ptr<CZavuBarContainer> Share();

    // ---- structure ----

    CZavuDockingControlBar* GetBar(BOOL left) const { return SideOf(left).pane; }
    CZavuBarContainer* GetSubContainer(BOOL left) const { return SideOf(left).node.get(); }
    CZavuBarContainer* GetParentContainer() const { return m_pParent; }
    CZavuSlider* GetSlider() const { return m_slider; }
    CZavuBarContainerManager* GetManager() const { return m_pManager; }
    void SetBar(CZavuDockingControlBar* pane, BOOL left);
    void SetSubContainer(CZavuBarContainer* node, BOOL left);
    void SetSlider(CZavuSlider* slider);
    void SetManager(CZavuBarContainerManager* manager, BOOL deep = FALSE);
    /// `node` holds one of this node's panes, and takes that pane's side.
    void ReplaceBarWithContainer(CZavuBarContainer* node);
    /// Puts `node` where its older pane stands in this subtree. FALSE: that pane is nowhere.
    BOOL AddSubContainer(CZavuBarContainer* node, BOOL newPaneIsRight);
    /// Depth first, from this node.
    CZavuBarContainer* FindSubContainer(const CObject* object, SearchKind kind);

    // ---- questions about the subtree ----

    BOOL IsEmpty() const { return IsLeftPartEmpty() && IsRightPartEmpty(); }
    BOOL IsVisible() const { return !IsLeftPartEmpty(TRUE) || !IsRightPartEmpty(TRUE); }
    BOOL IsLeftPartEmpty(BOOL checkVisibility = FALSE) const { return m_sides[0].IsEmpty(checkVisibility); }
    BOOL IsRightPartEmpty(BOOL checkVisibility = FALSE) const { return m_sides[1].IsEmpty(checkVisibility); }
    BOOL IsLeftBar(const CZavuDockingControlBar* pane) const { return pane && GetBar(TRUE) == pane; }
    /// The slider lies, and the sides are above one another.
    BOOL IsHorizontal() const;
    int GetNodeCount() const;
    /// Appends the subtree, each node before those on its sides.
    void GetNodes(std::vector<CZavuBarContainer*>& nodes);
    int GetTotalRefCount() const;
    virtual int GetContainerRank() const;
    virtual void GetWindowRect(CRect& rect, BOOL ignoreVisibility = FALSE) const;
    /// As the windows stand, on the screen; what has been squeezed to nothing has no extent. None: nothing shows.
    std::optional<CRect> GetShownRect() const;
    virtual CSize GetMinSize() const;
    virtual CSize GetMinSizeLeft() const { return MinSizeOf(m_sides[0]); }
    virtual CSize GetMinSizeRight() const { return MinSizeOf(m_sides[1]); }

    // ---- panes that go and come back ----

    virtual void RemoveControlBar(CZavuDockingControlBar* pane);
    /// Its room goes to what lies next to it.
    virtual void DeleteControlBar(CZavuDockingControlBar* pane, SearchKind side);
    virtual void OnShowControlBar(CZavuDockingControlBar* pane, BOOL show);
    /// A slider shows when both its sides do.
    void CheckSliderVisibility();
    virtual void StoreRecentDockInfo(CZavuDockingControlBar* pane);
    /// Puts a pane back where it remembers; on a side that is taken it becomes a tab. Answers the pane that stands for
    /// it in the tree, null when it was refused.
    CZavuDockingControlBar* AddRecentControlBar(CZavuDockingControlBar* pane);
    /// Makes the slider anew that went with a copy.
    void RestoreSlider();
    /// Moves the visible panes and sliders into a new tree of the same shape, which the caller takes over.
    virtual CZavuBarContainer* CopyVisible(CZavuBarContainer* parent);

    // ---- life ----

    int GetRefCount() const { return m_nRefCount; }
    void AddRef() { ++m_nRefCount; }
    void Release();
    bool IsDisposed() const { return m_bDisposed; }
    /// A node that nobody remembers and that splits nothing leaves the tree; its child takes its place.
    void ReleaseEmptyContainer();
    void ReleaseEmptyContainers();
    /// Disposes of the subtree and destroys its sliders.
    void ReleaseChildren();

    // ---- geometry ----

    /// The windows fill the rectangle afterwards.
    virtual void ResizeContainer(CRect rect, HDWP& batch, BOOL repaint = FALSE);
    void UpdatePercentages();
    /// What the user has given the two sides, also while one of them shows nothing; 0 if both never did.
    docking::SideExtents GetWantedExtents() const { return m_extents.GetWanted().value_or(docking::SideExtents()); }
    void SetWantedExtents(const docking::SideExtents& extents) { m_extents.SetWanted(extents); }
    /// A pane of this node has come back, and lies where it was when it went: neither here nor in the nodes around does
    /// that change what the user has given the sides.
    void KeepExtentsAround();
    /// Moves the sides, not the slider. Answers the offset.
    virtual int OnMoveInternalSlider(int offset, HDWP& batch);
    virtual void ResizePart(int offset, BOOL leftPart, HDWP& batch);
    virtual void Move(int x, int y);
    /// Moves the right or lower edge (`leftSide`), else the left or upper one. Answers by how much.
    virtual int StretchContainer(int offset, BOOL horizontal, BOOL leftSide, BOOL moveSlider, HDWP& batch);
    virtual void StretchPart(int offset, CZavuDockingControlBar* pane, CZavuBarContainer* node, BOOL horizontal,
                             BOOL leftSide, HDWP& batch);
    virtual CSize CalcAvailableSize(CSize request, BOOL leftSide) const;
    virtual int CalcAvailablePartSize(int offset, CZavuDockingControlBar* pane, CZavuBarContainer* node,
                                      BOOL leftSide) const;

    // ---- saved form ----

    /// Loading makes sliders and tabbed bars, and only notes the ids of other panes.
    void Serialize(CArchive& archive) override;
    /// How many sides of the subtree were read with a pane.
    int GetSavedPaneCount() const;
    BOOL SetBarByID(UINT id, CZavuDockingControlBar* pane);
    /// The tabbed bar that was saved with a tab of this id.
    CZavuDockingControlBar* FindTabbedBar(UINT id) const;
    /// Null when the pane is not one of this node's.
    const std::vector<UINT>* GetTabIDList(const CZavuDockingControlBar* pane) const;

private:
    struct Side {
        CZavuWeakPtr<CZavuDockingControlBar> pane;
        std::shared_ptr<CZavuBarContainer> node;
        int savedId = 0;
        std::vector<UINT> savedTabIds;

        bool IsEmpty(bool checkVisibility) const;
        int GetPercent() const;
        void SetPercent(int percent);
    };
    /// The sides' rectangles on the screen; none for a side that shows nothing.
    using Measure = std::array<std::optional<CRect>, 2>;

    Side& SideOf(bool left) { return m_sides[left ? 0 : 1]; }
    const Side& SideOf(bool left) const { return m_sides[left ? 0 : 1]; }
    CWnd* GetDockSite() const;
    /// In auto-hide mode hidden panes count, so that their block keeps its shape.
    bool CountsHidden() const;
    bool IsDockedSide() const;
    int GetSliderWidth() const;
    int GetDepth() const { return m_pParent ? m_pParent->GetDepth() + 1 : 0; }
    CSize MinSizeOf(const Side& side) const;
    CRect RectOf(const Side& side) const;
    void PlaceSide(Side& side, const CRect& rect, HDWP& batch, BOOL repaint);
    void PlaceParts(const docking::SplitRects& rects, HDWP& batch, BOOL repaint);
    /// This node or the nearest ancestor that shows something.
    CZavuBarContainer* FindVisibleAround();
    /// What shows next to `rect`, a pane's former place on the screen, grows into it.
    void GiveRoomAway(const CRect& rect);
    void PlaceReturningPane(CZavuDockingControlBar* pane, bool left);
    /// Measures the whole subtree in one walk, for the layout that follows.
    std::optional<CRect> MeasureSubtree();
    void ForgetMeasures();
    docking::MeasuredSplit GetMeasuredSplit() const;
    /// What a layout of both sides starts from.
    docking::SideExtents RecallExtents(int room) const;
    void StretchSlider(int offset, bool atEnd, HDWP& batch);

    void StoreSide(CArchive& archive, const Side& side);
    void LoadSide(CArchive& archive, Side& side);
    void SaveTabbedBar(CArchive& archive, CZavuDockingControlBar* pane);
    CZavuDockingControlBar* LoadTabbedBar(CArchive& archive, std::vector<UINT>& tabIds);
    void LoadSlider(CArchive& archive);

    std::array<Side, 2> m_sides;
    CZavuWeakPtr<CZavuSlider> m_slider;
    CZavuBarContainer* m_pParent = nullptr;
    CZavuBarContainerManager* m_pManager;
    int m_nPercent = 50;  ///< of the parent
    docking::KeptSizes<docking::SideExtents> m_extents;
    int m_nRefCount = 0;
    bool m_bDisposed = false;
    // Of a slider that has gone.
    bool m_bWasHorizontal = false;
    CRect m_rectFormerSlider;
    std::optional<Measure> m_measure;  ///< only during a layout
};
