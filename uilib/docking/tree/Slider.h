#pragma once

#include <memory>
#include <optional>

#include "platform/windows/input/MousePress.h"
#include "uilib/docking/KeptSizes.h"
#include "uilib/docking/bars/BaseControlBar.h"
#include "uilib/foundation/GlobalData.h"

class CZavuBarContainer;
class CZavuBarContainerManager;

namespace docking {

/// A block of panes and its slider, as the user has them.
struct BlockThickness {
    int extent = 0;
    /// In a frame with less room the block is shown thinner by the same proportion; 0: it only has to fit.
    int roomForAll = 0;

    bool operator==(const BlockThickness&) const = default;
};

}  // namespace docking

/// The thin bar between panes. A default slider stands at the inner edge of a block of panes at the frame's edge: it
/// owns the block's tree and stands for it in the dock manager. An inner slider parts the two sides of one node.
///
/// Once created it owns itself. What concerns the block does nothing on a slider without a tree.
class CZavuSlider : public CZavuBaseControlBar {
    DECLARE_DYNCREATE(CZavuSlider)

public:
    // Styles.
    static constexpr DWORD kHorizontal = 1;  ///< it lies, and moves up and down
    static constexpr DWORD kVertical = 2;

    CZavuSlider();
    ~CZavuSlider() override;
    /// Of `sliderRuntimeClass` unless a class is given, without a window. Null when that is no slider.
    static std::unique_ptr<CZavuSlider> Make(BOOL isDefault, CWnd* parent, CRuntimeClass* sliderClass = nullptr);
    /// `parent` is for a slider that makes its window while it is loaded.
    void Init(BOOL isDefault = FALSE, CWnd* parent = nullptr);
    /// The rectangle gives its width.
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id, CCreateContext* context = nullptr);
    virtual BOOL CreateEx(DWORD exStyle, DWORD style, const RECT& rect, CWnd* parent, UINT id,
                          CCreateContext* context = nullptr);

    /// Of new sliders, on this screen.
    static int GetDefaultWidth() { return GlobalData().Scale(m_nDefaultWidth); }
    int GetWidth() const { return m_nWidth; }
    BOOL IsHorizontal() const override { return (m_dwSliderStyle & kHorizontal) != 0; }
    BOOL IsAutoHideMode() const override { return m_bAutoHide; }
    void SetAutoHideMode(bool on) { m_bAutoHide = on; }
    BOOL AllowsInsertBefore() const override;
    CZavuBarContainerManager* GetContainerManager() const { return m_pManager; }
    void SetContainerManager(CZavuBarContainerManager* manager) { m_pManager = manager; }

    /// By a distance on the screen, with the panes.
    virtual void Move(CPoint offset, BOOL adjustLayout = TRUE);
    virtual void StopTracking(BOOL move);

    // ---- the block's panes ----

    virtual void AddControlBar(CZavuDockingControlBar* pane);
    virtual CZavuDockingControlBar* AddRecentControlBar(CZavuDockingControlBar* pane);
    virtual BOOL InsertControlBar(CZavuDockingControlBar* pane, CZavuDockingControlBar* target, DWORD alignment,
                                  const RECT* rect = nullptr);
    virtual BOOL ReplaceControlBar(CZavuDockingControlBar* former, CZavuDockingControlBar* pane);
    /// With its last pane the slider is destroyed, or hidden while a pane remembers it.
    virtual void RemoveControlBar(CZavuDockingControlBar* pane);
    virtual BOOL AddContainerManager(CZavuDockingControlBar* target, CZavuBarContainerManager& source, DWORD alignment);
    virtual BOOL AddContainerManagerToEmpty(CZavuBarContainerManager& source, BOOL outerEdge);
    virtual void OnShowControlBar(CZavuDockingControlBar* pane, BOOL show);
    /// Shows a default slider while one of its panes shows, and answers that.
    virtual BOOL CheckVisibility();
    virtual void ReleaseIfEmpty();
    virtual BOOL HasFloatableBar() const;
    CZavuDockingControlBar* GetFirstControlBar() const;
    void GetControlBars(CZavuPaneList& panes) const;
    CZavuDockingControlBar* FindTabbedBar(UINT id) const;
    CZavuBarContainer* FindContainer(const CZavuDockingControlBar* pane, BOOL& isLeft) const;
    void StoreRecentDockInfo(CZavuDockingControlBar* pane);
    void StoreRecentTabDockInfo(CZavuDockingControlBar* pane, CZavuDockingControlBar* tabbedBar);

    // ---- the block's geometry ----

    /// With the block, as thick as the frame's room lets it be.
    CSize CalcFixedLayout(BOOL stretch, BOOL horizontal) override;
    /// On the screen.
    void GetRootContainerRect(CRect& rect) const;
    /// The visible panes as they stand, on the screen; none: nothing shows.
    std::optional<CRect> GetShownBlock() const;
    /// As the user has it, also while the frame has too little room for it; 0 before the first layout.
    docking::BlockThickness GetWantedThickness() const {
        return m_thickness.GetWanted().value_or(docking::BlockThickness());
    }
    void SetWantedThickness(const docking::BlockThickness& thickness) { m_thickness.SetWanted(thickness); }
    /// The block and the slider fill a rectangle of the screen, which is converted to the parent's client coordinates.
    virtual void RepositionDefaultSlider(CRect& rect, HDWP& batch);
    virtual void CalcExpectedDockedRect(CWnd* dragged, CPoint point, CRect& rect, BOOL& asTab,
                                        CZavuDockingControlBar** target);

    void DoPaint(CDC* dc) override;
    /// Loading makes the window; a default slider's tree follows it.
    void Serialize(CArchive& archive) override;

    static inline int m_nDefaultWidth = 4;  ///< grows with the scale
    static CRuntimeClass* sliderRuntimeClass;
    static CRuntimeClass* m_pManagerClass;

    BOOL bDefault = FALSE;

protected:
    void PostNcDestroy() override;

    void OnDestroy();
    BOOL OnSetCursor(CWnd* window, UINT hit, UINT message);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    DECLARE_MESSAGE_MAP()

private:
    bool IsUnused() const;
    docking::BlockThickness GetThicknessWith(const std::optional<CRect>& block) const;

    int m_nID = -1;
    DWORD m_dwSliderStyle = 0;
    int m_nWidth = 0;
    docking::KeptSizes<docking::BlockThickness> m_thickness;
    bool m_bAutoHide = false;
    bool m_bOwnsItself = false;
    CWnd* m_pParentForLoading = nullptr;
    CZavuBarContainerManager* m_pManager = nullptr;
    std::unique_ptr<CZavuBarContainerManager> m_pOwnManager;

    // Of the last drag.
    int m_nMinOffset = 0;
    int m_nMaxOffset = 0;
    int m_nRank = -1;
    int m_nOffset = 0;
    bool m_bTracking = false;
    MousePress<int> m_drag;
    std::unique_ptr<CWnd> m_pTrackingWnd;
};
