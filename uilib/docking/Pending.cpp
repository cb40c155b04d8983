// TODO(docking): this file goes when the dock manager lands. Until then a bar stays where it is put.

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/ControlBar.h"
#include "uilib/foundation/GlobalUtils.h"

using B = CZavuBaseControlBar;
using C = CZavuControlBar;

// clang-format off
BOOL CZavuDockSite::OnMoveMiniFrame(CZavuMiniFrameWnd*) { return TRUE; }
CFrameWnd* GetLeadingFrame(const CWnd* window) { return window->GetTopLevelFrame(); }
CZavuContainerRef::CZavuContainerRef(CZavuBarContainer*) {}
CZavuContainerRef::~CZavuContainerRef() = default;
CZavuBarContainer* CZavuContainerRef::Get() const { return nullptr; }
void CZavuRecentContainerInfo::RecordDockPosition(CZavuBarContainer*, CZavuDockingControlBar*, CZavuDockingControlBar*) {}
void CZavuRecentContainerInfo::CopySide(const CZavuRecentContainerInfo&) {}
void CZavuRecentDockInfo::RecordDockPosition(CZavuBarContainer*, CZavuDockingControlBar*) {}
void CZavuRecentDockInfo::CopySide(BOOL, const CZavuRecentDockInfo&) {}
void CZavuRecentDockInfo::CopyFrom(const CZavuRecentDockInfo&) {}
CZavuDragFrameImpl::CZavuDragFrameImpl() = default;
CZavuDragFrameImpl::~CZavuDragFrameImpl() = default;
int B::GetDockingMode() const { return nDockingMode; }
BOOL B::CanFloat() const { return (nControlBarStyle & kBarFloat) != 0; }
BOOL B::IsDocked() const { return TRUE; }
BOOL B::IsTabbed() const { return FALSE; }
BOOL B::IsVisible() const { return docking::IsShown(this); }
CWnd* B::GetDockSite() const { return pDockSite; }
CZavuMiniFrameWnd* B::GetParentMiniFrame(BOOL) const { return nullptr; }
CZavuBaseTabWnd* B::GetParentTabWnd(HWND&) const { return nullptr; }
CZavuBaseTabbedBar* B::GetParentTabbedBar() const { return nullptr; }
CZavuDockManager* B::GetSiteManager() const { return nullptr; }
void B::ShowControlBar(BOOL show, BOOL, BOOL) { ShowWindow(show ? SW_SHOWNOACTIVATE : SW_HIDE); }
BOOL B::OnShowControlBarMenu(CWnd*, CPoint) { return FALSE; }
void B::AdjustDockingLayout(HDWP) {}
void B::OnSize(UINT, int, int) { Default(); }
LRESULT B::OnSetIcon(WPARAM, LPARAM) { return Default(); }
LRESULT B::OnIdleUpdateCmdUI(WPARAM disable, LPARAM) {
    OnUpdateCmdUI(dynamic_cast<CFrameWnd*>(GetParentFrameOfWnd(GetOwner())), static_cast<BOOL>(disable));
    return 0;
}
C::CZavuControlBar() : pMiniFrameClass(nullptr) {}
C::~CZavuControlBar() { DestroyOwnWindow(); }
BEGIN_MESSAGE_MAP(CZavuControlBar, CZavuBaseControlBar)
END_MESSAGE_MAP()
BOOL C::IsTabbed() const { return FALSE; }
BOOL C::CanBeTabbedDocument() const { return FALSE; }
void C::AdjustSizeToLayout() { SetBarRect(CRect(CPoint(), CalcFixedLayout(FALSE, IsHorizontal())), kSizeOnly); }
BOOL C::DockToSite(B*, const RECT*, int) { return FALSE; }
BOOL C::Dock(B*, const RECT*, int) { return FALSE; }
BOOL C::DockToDockBar(B*) { return FALSE; }
void C::AttachToDockBar(CZavuDockBar*, int) {}
void C::DockToRecentPos(CZavuDockManager&) {}
BOOL C::FloatControlBar(CRect, int, BOOL) { return FALSE; }
void C::UndockControlBar(BOOL) {}
CZavuMiniFrameWnd* C::CreateDefaultMiniFrame(CRect) { return nullptr; }
void C::ChangeParent(CWnd* parent, int) { SetParent(parent); }
void C::StoreRecentDockSiteInfo() {}
void C::UpdateRecentPlace() {}
void C::OnAfterFloat() {}
BOOL C::OnBeforeDock(B**, const RECT*, int) { return TRUE; }
void C::OnBeforeChangeParent(CWnd*, BOOL) {}
void C::OnAfterChangeParent(CWnd*) {}
void C::EnterDragMode(BOOL) {}
void C::EndDragMode() {}
int C::TestDockStateChange(int, B*&) const { return kStatusNone; }
C* C::FindDockTarget(BOOL&) { return nullptr; }
BOOL C::LoadBarString(UINT id, CString& text) const { return text.LoadString(id); }
BOOL C::ShowBarOptionsMenu(CPoint) { return FALSE; }
void C::OnPressCloseButton() {}
void C::OnLButtonDown(UINT, CPoint) { Default(); }
void C::OnLButtonUp(UINT, CPoint) { Default(); }
void C::OnLButtonDblClk(UINT, CPoint) { Default(); }
void C::OnMouseMove(UINT, CPoint) { Default(); }
void C::OnContextMenu(CWnd*, CPoint) {}
void C::OnCancelMode() { Default(); }
void C::OnChar(UINT, UINT, UINT) { Default(); }
void C::OnDestroy() { CWnd::OnDestroy(); }
void C::OnNcDestroy() { CWnd::OnNcDestroy(); }
// clang-format on
