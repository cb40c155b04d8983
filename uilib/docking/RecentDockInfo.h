#pragma once

#include <memory>

#include "uilib/docking/DockTypes.h"
#include "uilib/docking/WindowList.h"

class CZavuBarContainer;
class CZavuControlBar;
class CZavuDockBar;
class CZavuDockBarRow;
class CZavuDockManager;
class CZavuMiniFrameWnd;
class CZavuSlider;

/// A counted reference to a node of a layout tree. While there is one, the node keeps its place in the tree, empty or
/// not.
class CZavuContainerRef {
public:
    CZavuContainerRef() = default;
    explicit CZavuContainerRef(CZavuBarContainer* container);
    CZavuContainerRef(const CZavuContainerRef& other) : CZavuContainerRef(other.Get()) {}
    CZavuContainerRef& operator=(CZavuContainerRef other) {
        m_container.swap(other.m_container);
        return *this;
    }
    ~CZavuContainerRef();

    /// Null also when the node's tree is gone.
    CZavuBarContainer* Get() const;

private:
    std::shared_ptr<CZavuBarContainer> m_container;
};

/// Where a pane stood in one layout tree.
class CZavuRecentContainerInfo : public CObject {
public:
    void Reset();
    /// With `tabbedBar`, the pane was a tab of that bar, which stands in the container.
    virtual void RecordDockPosition(CZavuBarContainer* container, CZavuDockingControlBar* pane,
                                    CZavuDockingControlBar* tabbedBar = nullptr);
    /// All but the left-bar flag.
    virtual void CopySide(const CZavuRecentContainerInfo& source);
    void CopyFrom(const CZavuRecentContainerInfo& source);

    CZavuContainerRef m_container;
    CZavuContainerRef m_tabContainer;
    CRect m_rectDocked{0, 0, 30, 30};
    int m_nPercent = 50;
    bool m_bLeftBar = true;
    CZavuPaneList m_bars;        ///< the panes of the tree when this one left
    CZavuPaneList m_tabsBehind;  ///< behind the pane, when it left its group
};

/// Where a bar was docked and where it floated, so that it can go back to either. `docked` chooses the side.
class CZavuRecentDockInfo : public CObject {
public:
    explicit CZavuRecentDockInfo(CZavuControlBar* owner) : m_pOwner(owner) {}

    void Reset();
    /// Fills the side on which the owner, a pane, is now.
    virtual void RecordDockPosition(CZavuBarContainer* container, CZavuDockingControlBar* tabbedBar = nullptr);
    virtual void CopySide(BOOL docked, const CZavuRecentDockInfo& source);
    void CopyFrom(const CZavuRecentDockInfo& source);

    /// A place that a saved layout tells of. The node is on the docked side; with `isTab`, the pane was a tab there,
    /// before `tabBehind` unless that is null.
    void SetDockedPlace(CZavuSlider* slider, const CZavuContainerRef& node, BOOL isTab,
                        CZavuDockingControlBar* tabBehind, BOOL isLeft, int percent, const CRect& rect);

    // ---- floating ----

    /// For a bar that has not floated yet: only the size counts.
    void SetFirstFloatingRect(const CRect& rect) { m_rectFloating = m_rectNeverFloated = rect; }
    void CopyFloatingRect(const CZavuRecentDockInfo& source) {
        m_rectFloating = source.m_rectFloating;
        m_rectNeverFloated = source.m_rectNeverFloated;
    }
    /// The user or the program has said where it floats.
    bool HasFloated() const { return m_rectFloating != m_rectNeverFloated; }

    // ---- a toolbar's row ----

    void SetRow(CZavuDockBar* dockBar, CZavuDockBarRow* row);
    /// For saving. Since a bar has left, other rows may have come or gone.
    void UpdateRowNumber();
    /// While a saved layout is applied: takes dock bar and row from their numbers, and makes the row if need be.
    void FindSavedRow(CZavuDockManager& manager);

    CZavuBarContainer* GetRecentContainer(BOOL docked) const { return Side(docked).m_container.Get(); }
    CZavuBarContainer* GetRecentTabContainer(BOOL docked) const { return Side(docked).m_tabContainer.Get(); }
    /// In the client coordinates of the dock bar, the dock site or the floating frame.
    CRect& GetRecentDockedRect(BOOL docked) { return Side(docked).m_rectDocked; }
    int GetRecentPercent(BOOL docked) const { return Side(docked).m_nPercent; }
    const CZavuPaneList& GetRecentTabsBehind(BOOL docked) const { return Side(docked).m_tabsBehind; }
    BOOL IsRecentLeftBar(BOOL docked) const { return Side(docked).m_bLeftBar; }
    const CZavuPaneList& GetRecentBarList(BOOL docked) const { return Side(docked).m_bars; }
    void SetRecentBarList(const CZavuPaneList& bars, BOOL docked) { Side(docked).m_bars = bars; }
    CZavuSlider* GetRecentDefaultSlider() const { return m_slider; }

    CRect m_rectFloating{10, 10, 110, 110};  ///< of the floating frame, on the screen
    DWORD m_dwAlignment = CBRS_ALIGN_LEFT;
    int m_nRowIndex = 0;
    BOOL m_bSharesRow = TRUE;  ///< the row at that index is the bar's; otherwise it had one of its own before that
    CZavuWeakPtr<CZavuDockBar> m_dockBar;
    std::weak_ptr<CZavuDockBarRow> m_row;
    CZavuWeakPtr<CZavuSlider> m_slider;
    CZavuWeakPtr<CZavuMiniFrameWnd> m_miniFrame;

private:
    void SetMiniFrame(CZavuMiniFrameWnd* frame);
    CZavuRecentContainerInfo& Side(BOOL docked) { return docked ? m_docked : m_floating; }
    const CZavuRecentContainerInfo& Side(BOOL docked) const { return docked ? m_docked : m_floating; }

    CRect m_rectNeverFloated = m_rectFloating;
    CZavuRecentContainerInfo m_docked;
    CZavuRecentContainerInfo m_floating;
    CZavuControlBar* const m_pOwner;
};
