/*
 * Implements the bar that the user drags to resize docked panes, in two roles. A default slider
 * owns a tree of panes and stands for that whole block towards the dock manager: calls about the
 * block's panes are passed to the tree, mostly followed by a check whether the block still shows.
 * An inner slider belongs to somebody else's tree, which it consults for the limits of a drag and
 * for moving the neighbours. Init has to come before Create, because the role decides whether
 * Create builds a tree. A drag moves only a tracking window; the slider and the panes follow when
 * the button is released.
 */
#include "uilib/docking/tree/Slider.h"

#include <optional>

#include "platform/app/core/Handlers.h"
#include "platform/base/objects/Archive.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/manager/LayoutReading.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/docking/tree/BarContainer.h"
#include "uilib/docking/tree/BarContainerManager.h"
#include "uilib/docking/tree/TrackingWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

IMPLEMENT_DYNCREATE(CZavuSlider, CZavuBaseControlBar)

CRuntimeClass* CZavuSlider::sliderRuntimeClass = RUNTIME_CLASS(CZavuSlider);
CRuntimeClass* CZavuSlider::m_pManagerClass = RUNTIME_CLASS(CZavuBarContainerManager);

BEGIN_MESSAGE_MAP(CZavuSlider, CZavuBaseControlBar)
ON_WM_DESTROY()
ON_WM_SETCURSOR()
ON_WM_LBUTTONDOWN()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
END_MESSAGE_MAP()

// ---- life ----

CZavuSlider::CZavuSlider() = default;

CZavuSlider::~CZavuSlider() {
    // Destroying the window leads to PostNcDestroy, which would delete the object a second time if
    // the flag were still set.
    m_bOwnsItself = false;
    DestroyOwnWindow();
}

// Answers an object without a window, or null when the class cannot be created. The window comes
// from Create, or from Serialize when a layout is loaded.
std::unique_ptr<CZavuSlider> CZavuSlider::Make(BOOL isDefault, CWnd* parent, CRuntimeClass* sliderClass) {
    auto slider = MakeObject<CZavuSlider>(sliderClass ? sliderClass : sliderRuntimeClass);
    if (slider) {
        slider->Init(isDefault, parent);
    }
    return slider;
}

void CZavuSlider::Init(BOOL isDefault, CWnd* parent) {
    bDefault = isDefault;
    // Serialize creates the window itself while loading and has no other way to learn the parent.
    m_pParentForLoading = parent;
}

BOOL CZavuSlider::Create(DWORD style, const RECT& rect, CWnd* parent, UINT id, CCreateContext* context) {
    return CreateEx(0, style, rect, parent, id, context);
}

BOOL CZavuSlider::CreateEx(DWORD exStyle, DWORD style, const RECT& rect, CWnd* parent, UINT id,
                           CCreateContext* context) {
    m_nID = static_cast<int>(id);
    m_dwSliderStyle = style;
    // The width is the thickness across the bar: a vertical one of 4 by 300 and a horizontal one
    // of 300 by 4 both get 4. Without a direction it is 0, and Move then does nothing.
    m_nWidth = (style & kVertical) ? CRect(rect).Width() : (style & kHorizontal) ? CRect(rect).Height() : 0;
    // The tree gets the slider's own parent as dock site, so the panes become siblings of the
    // slider, not its children. It exists before the window does, and without it no window is
    // made.
    if (bDefault) {
        m_pOwnManager = MakeObject<CZavuBarContainerManager>(m_pManagerClass);
        m_pManager = m_pOwnManager.get();
        if (!m_pManager || !m_pManager->Create(parent, this)) {
            return FALSE;
        }
    }
    pDockSite = GetParentFrameOfWnd(parent);
    // Once this succeeds the object goes with its window: PostNcDestroy deletes it. Whoever holds
    // it in a unique_ptr must release it before the window is destroyed from elsewhere.
    m_bOwnsItself = CWnd::CreateEx(exStyle, GlobalData().RegisterWindowClass(u"ZAVUSlider"), nullptr,
                                   style | WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN, rect, parent, id, context);
    return m_bOwnsItself;
}

void CZavuSlider::OnDestroy() {
    // The drag ends while the tree can still be told about it, so this has to precede the lines
    // that let go of the tree.
    StopTracking(FALSE);
    if (m_pManager && !bDefault) {
        m_pManager->RemoveSlider(this);
    }
    // Cleared before the owned tree goes, so that a call arriving during its destruction finds no
    // tree and returns early.
    m_pManager = nullptr;
    m_pOwnManager.reset();
    CZavuBaseControlBar::OnDestroy();
}

void CZavuSlider::PostNcDestroy() {
    if (m_bOwnsItself) {
        delete this;
    }
}

// ---- the block's panes ----

BOOL CZavuSlider::AllowsInsertBefore() const {
    // An empty block that waits for its panes is no wall between the others.
    return !m_pManager || m_pManager->IsEmpty() || m_pManager->AllowsInsertBefore();
}

BOOL CZavuSlider::HasFloatableBar() const {
    return m_pManager && m_pManager->HasFloatableBar();
}

// FALSE has two meanings: the block has nothing to show, or the question does not apply (an inner
// slider, auto-hide mode, no tree) and the window was left as it was.
BOOL CZavuSlider::CheckVisibility() {
    if (!bDefault || m_bAutoHide || !m_pManager) {
        return FALSE;
    }
    const BOOL isVisible = m_pManager->IsRootContainerVisible();
    ShowWindow(isVisible ? SW_SHOWNA : SW_HIDE);
    if (!isVisible) {
        // The first pane that comes back brings the size from when it left: it may have shared the block with others,
        // or the frame had no room for it.
        m_thickness.Interrupt();
    }
    return isVisible;
}

void CZavuSlider::AddControlBar(CZavuDockingControlBar* pane) {
    if (m_pManager) {
        m_pManager->AddControlBar(pane);
        CheckVisibility();
    }
}

CZavuDockingControlBar* CZavuSlider::AddRecentControlBar(CZavuDockingControlBar* pane) {
    const CZavuRecentDockInfo& recent = pane->recentDockInfo;
    CZavuBarContainer* node = recent.GetRecentContainer(TRUE);
    // The node remembered for a tab counts only when there is none for the pane itself. Both may
    // be missing; the tree is then asked with a null node.
    node = node ? node : recent.GetRecentTabContainer(TRUE);
    CZavuDockingControlBar* const placed =
        m_pManager ? m_pManager->AddControlBarToRecentContainer(pane, node) : nullptr;
    CheckVisibility();
    return placed;
}

BOOL CZavuSlider::InsertControlBar(CZavuDockingControlBar* pane, CZavuDockingControlBar* target, DWORD alignment,
                                   const RECT*) {
    const BOOL inserted = m_pManager && m_pManager->InsertControlBar(pane, target, alignment);
    CheckVisibility();
    return inserted;
}

BOOL CZavuSlider::ReplaceControlBar(CZavuDockingControlBar* former, CZavuDockingControlBar* pane) {
    if (!m_pManager) {
        return FALSE;
    }
    pane->SetDefaultSlider(m_hWnd);
    const BOOL replaced = m_pManager->ReplaceControlBar(former, pane);
    CheckVisibility();
    return replaced;
}

// Being empty is not enough: while the tree's reference count is above zero the block stays,
// hidden, so that a pane can return to its remembered node through AddRecentControlBar.
bool CZavuSlider::IsUnused() const {
    return bDefault && m_pManager && m_pManager->IsEmpty() && m_pManager->GetTotalRefCount() == 0;
}

void CZavuSlider::RemoveControlBar(CZavuDockingControlBar* pane) {
    if (!m_pManager) {
        return;
    }
    // The pane leaves the tree first, since IsUnused below judges what remains.
    m_pManager->RemoveControlBarFromContainer(pane);
    RemoveControlBarFromDockManager(pane, FALSE, FALSE, m_bAutoHide);
    if (IsUnused()) {
        RemoveControlBarFromDockManager(this, FALSE, FALSE, m_bAutoHide);
        // This normally deletes the slider through PostNcDestroy, so neither this method nor its
        // caller may touch the object afterwards.
        DestroyWindow();
    } else if (!CheckVisibility()) {
        // In auto-hide mode CheckVisibility answers FALSE without touching the window, so it is
        // hidden here.
        ShowWindow(SW_HIDE);
    }
}

// For a block whose last reference goes after its last pane. It does nothing while either remains.
void CZavuSlider::ReleaseIfEmpty() {
    if (IsUnused()) {
        RemoveControlBarFromDockManager(this, TRUE, FALSE, m_bAutoHide);
    }
}

BOOL CZavuSlider::AddContainerManager(CZavuDockingControlBar* target, CZavuBarContainerManager& source,
                                      DWORD alignment) {
    const BOOL added = m_pManager && m_pManager->AddContainerManager(target, alignment, source, TRUE);
    CheckVisibility();
    return added;
}

BOOL CZavuSlider::AddContainerManagerToEmpty(CZavuBarContainerManager& source, BOOL outerEdge) {
    const BOOL added = m_pManager && m_pManager->AddContainerManagerToEmpty(source, outerEdge);
    CheckVisibility();
    return added;
}

void CZavuSlider::OnShowControlBar(CZavuDockingControlBar* pane, BOOL show) {
    if (!m_pManager || m_bAutoHide) {
        return;
    }
    // Asked before the tree and CheckVisibility change what is shown. If the block was hidden and
    // the pane got a new size meanwhile, the remembered thickness is dropped so that it does not
    // override that size.
    if (show && !IsShown(this) && pane->WasResizedWhileClosed()) {
        m_thickness = {};
    }
    m_pManager->OnShowControlBar(pane, show);
    CheckVisibility();
    BOOL isLeft = FALSE;
    if (CZavuBarContainer* const node = FindContainer(pane, isLeft)) {
        node->OnShowControlBar(pane, show);
    }
}

CZavuDockingControlBar* CZavuSlider::GetFirstControlBar() const {
    return m_pManager ? m_pManager->GetFirstControlBar() : nullptr;
}

void CZavuSlider::GetControlBars(CZavuPaneList& panes) const {
    if (m_pManager) {
        m_pManager->AddControlBarsToList(&panes, nullptr);
    }
}

CZavuDockingControlBar* CZavuSlider::FindTabbedBar(UINT id) const {
    return m_pManager ? m_pManager->FindTabbedBar(id) : nullptr;
}

CZavuBarContainer* CZavuSlider::FindContainer(const CZavuDockingControlBar* pane, BOOL& isLeft) const {
    return m_pManager ? m_pManager->FindContainer(pane, isLeft) : nullptr;
}

void CZavuSlider::StoreRecentDockInfo(CZavuDockingControlBar* pane) {
    if (m_pManager) {
        m_pManager->StoreRecentDockInfo(pane);
    }
}

// Remembers the place of the tabbed bar on behalf of a pane in it. Nothing is recorded in
// auto-hide mode or when the bar is not in this tree.
void CZavuSlider::StoreRecentTabDockInfo(CZavuDockingControlBar* pane, CZavuDockingControlBar* tabbedBar) {
    BOOL isLeft = FALSE;
    if (CZavuBarContainer* const node = m_bAutoHide ? nullptr : FindContainer(tabbedBar, isLeft)) {
        pane->recentDockInfo.RecordDockPosition(node, tabbedBar);
    }
}

// ---- the block's geometry ----

void CZavuSlider::GetRootContainerRect(CRect& rect) const {
    rect.SetRectEmpty();
    if (m_pManager) {
        m_pManager->GetWindowRect(rect);
    }
}

std::optional<CRect> CZavuSlider::GetShownBlock() const {
    const CZavuBarContainer* const root = m_pManager ? m_pManager->GetRootContainer() : nullptr;
    return root ? root->GetShownRect() : std::nullopt;
}

// Thickness counts the slider and the block together: a bar of 4 beside a block 200 wide gives
// 204. While the memory is interrupted, the wanted thickness applies instead of the present one.
BlockThickness CZavuSlider::GetThicknessWith(const std::optional<CRect>& block) const {
    // As the panes stand: with the least size of one that was squeezed to nothing the block would grow by itself.
    const BlockThickness present{m_nWidth + (block ? IsHorizontal() ? block->Height() : block->Width() : 0)};
    return m_thickness.IsInterrupted() ? *m_thickness.GetWanted() : m_thickness.Recall(present);
}

CSize CZavuSlider::CalcFixedLayout(BOOL, BOOL) {
    const std::optional<CRect> block = GetShownBlock();
    CSize size = ScreenRectOf(this).Size() + block.value_or(CRect()).Size();
    // If the frame has less room than the thickness was meant for, the block shrinks in
    // proportion: 300 of 1000 becomes 240 when 800 are left. More room does not enlarge it, and
    // without a dock manager nothing is scaled.
    const auto [extent, roomForAll] = GetThicknessWith(block);
    const CZavuDockManager* const manager = CZavuGlobalUtils::GetDockManager(GetParent());
    const int room = manager ? ThicknessAt(manager->GetInnerDockRect(), GetCurrentAlignment()) : roomForAll;
    (IsHorizontal() ? size.cy : size.cx) = room < roomForAll ? ::MulDiv(extent, room, roomForAll) : extent;
    return size;
}

// Takes `rect` on the screen and hands it back in the parent's client coordinates. The slider gets
// the edge facing the middle of the frame, the tree the rest: docked left in 0 to 204 with a width
// of 4, the panes get 0 to 200 and the bar 200 to 204.
void CZavuSlider::RepositionDefaultSlider(CRect& rect, HDWP& batch) {
    rect = ToClient(GetParent(), rect);
    const DWORD inner = OppositeSide(ClientSide(GetCurrentAlignment(), IsMirrored(GetParent())));
    // Measured from the panes as they stand, hence before the tree lays them out anew. The kept
    // value is at least the slider's width, even when the rectangle is narrower.
    m_thickness.Keep(GetThicknessWith(GetShownBlock()), {std::max(ThicknessAt(rect, inner), m_nWidth)});
    batch = MoveBarWindow(StripAt(rect, inner, std::min(m_nWidth, ThicknessAt(rect, inner))), TRUE, batch);
    if (m_pManager) {
        m_pManager->ResizeBarContainers(WithoutStrip(rect, inner, m_nWidth), batch);
    }
}

void CZavuSlider::CalcExpectedDockedRect(CWnd* dragged, CPoint point, CRect& rect, BOOL& asTab,
                                         CZavuDockingControlBar** target) {
    if (m_pManager) {
        CZavuGlobalUtils::GetDockTargetAtPoint(*m_pManager, dragged, point, rect, asTab, target);
    }
}

void CZavuSlider::Move(CPoint offset, BOOL adjustLayout) {
    if (!(m_dwSliderStyle & (kHorizontal | kVertical))) {
        return;
    }
    // The offset is in screen direction, but in a mirrored parent client x runs from right to
    // left, so the sign turns.
    const int distance = IsHorizontal() ? offset.y : IsMirrored(GetParent()) ? -offset.x : offset.x;
    // The count is only an initial size; the system enlarges the batch when more windows join.
    // Slider and neighbours share it so that they move together.
    HDWP batch = ::BeginDeferWindowPos(m_pManager ? m_pManager->GetContainerCount() : 1);
    batch = MoveBarWindow(RectInParent(this) + (IsHorizontal() ? CSize(0, distance) : CSize(distance, 0)), TRUE, batch);
    if (m_pManager) {
        m_pManager->OnSliderMove(this, distance, batch);
    }
    ::EndDeferWindowPos(batch);
    if (adjustLayout) {
        AdjustDockingLayout();
    }
}

// ---- the mouse ----

BOOL CZavuSlider::OnSetCursor(CWnd*, UINT hit, UINT) {
    if (hit != HTCLIENT) {
        return static_cast<BOOL>(Default());
    }
    ::SetCursor(IsHorizontal() ? GlobalData().hcurVertSplit : GlobalData().hcurHorzSplit);
    // TRUE ends the handling of the message; otherwise the default could set another cursor over
    // this one.
    return TRUE;
}

void CZavuSlider::OnLButtonDown(UINT, CPoint) {
    // A second press during a drag must not start another one and lose the limits of the first.
    if (!std::exchange(m_bTracking, true)) {
        m_drag.Begin(*this);
        auto tracking = std::make_unique<CZavuTrackingWnd>();
        tracking->Create(ScreenRectOf(this), this);
        m_pTrackingWnd = std::move(tracking);
        // With both limits at 0 a slider without a tree cannot be moved; the tree widens them
        // below.
        m_nOffset = m_nMinOffset = m_nMaxOffset = 0;
        if (m_pManager) {
            m_pManager->GetMinMaxOffset(this, m_nMinOffset, m_nMaxOffset, m_nRank);
            m_pManager->NotifySlidingBars(TRUE);
        }
    }
    Default();
}

void CZavuSlider::OnMouseMove(UINT, CPoint) {
    if (m_bTracking) {
        const CRect own = ScreenRectOf(this);
        const CSize distance = CursorPosition() - own.TopLeft();
        // The slider itself stands still during the drag, so the offset always counts from the
        // start. With the bar at 500, a width of 4 and the cursor at 530 it is 28, which a maximum
        // of 20 cuts to 20. The minimum must not exceed the maximum, as std::clamp requires.
        m_nOffset =
            std::clamp<int>((IsHorizontal() ? distance.cy : distance.cx) - m_nWidth / 2, m_nMinOffset, m_nMaxOffset);
        const CRect place = own + (IsHorizontal() ? CSize(0, m_nOffset) : CSize(m_nOffset, 0));
        ::SetWindowPos(m_pTrackingWnd->m_hWnd, HWND_TOPMOST, place.left, place.top, 0, 0,
                       SWP_NOSIZE | SWP_NOACTIVATE | SWP_NOOWNERZORDER);
    }
    Default();
}

void CZavuSlider::OnLButtonUp(UINT, CPoint) {
    StopTracking(TRUE);
    Default();
}

void CZavuSlider::OnCancelMode() {
    StopTracking(FALSE);
    Default();
}

void CZavuSlider::StopTracking(BOOL move) {
    // Button release, cancelling and destruction all end here. Clearing the flag first makes a
    // repeated or nested call do nothing.
    if (!std::exchange(m_bTracking, false)) {
        return;
    }
    m_pTrackingWnd.reset();
    m_drag.End();
    if (move && m_nOffset != 0) {
        // Both coordinates carry the offset because Move reads only the one that suits the
        // slider's direction.
        Move(CPoint(m_nOffset, m_nOffset));
    }
    if (m_pManager) {
        // Comes after the move, so the panes hear of the end of the drag when they have their new
        // places.
        m_pManager->NotifySlidingBars(FALSE);
    }
}

void CZavuSlider::DoPaint(CDC* dc) {
    CZavuVisualManager::GetInstance()->OnDrawSlider(dc, this, ClientRectOf(this), m_bAutoHide);
}

// ---- saved form ----

void CZavuSlider::Serialize(CArchive& archive) {
    // Reading must follow the order of writing exactly. Loading also creates the window, so Init
    // must have been called.
    CZavuBaseControlBar::Serialize(archive);
    if (archive.IsStoring()) {
        archive << m_nID << m_nRank << RectInParent(this) << static_cast<BOOL>(IsShown(this)) << m_dwSliderStyle
                << m_nWidth << bDefault << m_nMinOffset << m_nMaxOffset;
    } else {
        constexpr int kWidest = 64;
        archive >> m_nID >> m_nRank;
        CRect rect = CZavuLayoutReading::ReadRect(archive);
        BOOL isVisible = FALSE;
        DWORD style = 0;
        int width = 0;
        BOOL isDefault = FALSE;
        archive >> isVisible >> style >> width >> isDefault >> m_nMinOffset >> m_nMaxOffset;
        // Drops all other saved style bits, so that the test below means exactly one direction and
        // Create receives nothing else from the archive.
        style &= kHorizontal | kVertical;
        const DWORD side = GetCurrentAlignment();
        // A default slider at the top or bottom must be horizontal, one at the left or right
        // vertical.
        const bool fitsSide = IsOneSide(side) && (style == kHorizontal) == ((side & CBRS_ORIENT_HORZ) != 0);
        CZavuLayoutReading::Require(std::has_single_bit(style) && !isDefault == !bDefault && (!bDefault || fitsSide) &&
                                    (bDefault ? m_nID == -1 : m_nID > 0));
        // Some layouts have a width that has not grown with the screen.
        width = std::min(CZavuLayoutReading::m_scale.Convert(width), GlobalData().Scale(kWidest));
        // The lower bound is applied last and so wins over the cap: a saved width of 0 becomes the
        // default width.
        width = std::max(width, GetDefaultWidth());
        rect = StripAt(rect, style == kHorizontal ? CBRS_ALIGN_TOP : CBRS_ALIGN_LEFT, width);
        CZavuLayoutReading::Require(
            Create(style | (isVisible ? WS_VISIBLE : 0), rect, m_pParentForLoading, static_cast<UINT>(m_nID)));
    }
    // Only a default slider has a tree of its own to save. When loading, Create has just built it,
    // which is why its content comes last in the archive.
    if (m_pOwnManager) {
        m_pOwnManager->Serialize(archive);
    }
}
