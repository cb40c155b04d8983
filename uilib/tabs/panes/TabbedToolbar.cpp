#include "uilib/tabs/panes/TabbedToolbar.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/base/objects/Archive.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/tabs/TabWnd.h"

IMPLEMENT_SERIAL(CZavuTabbedToolbar, CZavuToolBar, VERSIONABLE_SCHEMA | 2)

BEGIN_MESSAGE_MAP(CZavuTabbedToolbar, CZavuToolBar)
ON_WM_CREATE()
ON_WM_NCDESTROY()
ON_REGISTERED_MESSAGE(ROVA_ONCHANGE_ACTIVE_TAB, OnChangeActiveTab)
END_MESSAGE_MAP()

namespace {

constexpr UINT kTabWndId = 101;

}  // namespace

CZavuTabbedToolbar::CZavuTabbedToolbar() {
    cxLeftBorder = cxRightBorder = cyTopBorder = cyBottomBorder = 0;
    bNoDropTarget = TRUE;
}

CZavuTabbedToolbar::~CZavuTabbedToolbar() {
    DestroyOwnWindow();
}

BOOL CZavuTabbedToolbar::CreateTabbedToolbar(CWnd* parent, DWORD style, UINT id, DWORD controlBarStyle) {
    style |= WS_CLIPCHILDREN | (controlBarStyle & kBarFloat ? CBRS_GRIPPER : 0);
    style &= ~(CBRS_ORIENT_VERT | CBRS_BORDER_LEFT | CBRS_BORDER_RIGHT);
    return CZavuControlBar::Create(GlobalData().RegisterWindowClass(u"ZAVUTabbedToolBar"), style, CRect(), parent, id,
                                   controlBarStyle);
}

int CZavuTabbedToolbar::OnCreate(LPCREATESTRUCT create) {
    auto tabs = std::make_unique<CZavuTabWnd>();
    if (CZavuToolBar::OnCreate(create) == -1 || !tabs->Create(CZavuTabWnd::Style3D, CRect(0, 0, create->cx, create->cy),
                                                              this, kTabWndId, CZavuTabWnd::LocationTop)) {
        return -1;
    }
    tabs->m_bAutoDestroy = false;
    tabs->m_bAutoWrap = false;
    tabs->m_bTabSwap = false;
    tabs->HideSingleTab(FALSE);
    m_pTabWnd = std::move(tabs);
    return 0;
}

void CZavuTabbedToolbar::OnNcDestroy() {
    m_pTabWnd.reset();
    CZavuToolBar::OnNcDestroy();
}

BOOL CZavuTabbedToolbar::AddTab(CZavuToolBar* toolBar, BOOL visible, BOOL setActive, BOOL detachable) {
    if (!m_pTabWnd || !toolBar) {
        return FALSE;
    }
    toolBar->SetParent(m_pTabWnd.get());
    toolBar->SetOwner(GetParentFrameOfWnd(this));
    toolBar->SetBarStyle(toolBar->GetBarStyle() & ~CBRS_GRIPPER);
    toolBar->Reframe();
    CString label;
    toolBar->GetWindowText(label);
    const int tab = m_pTabWnd->GetTabCount();
    m_pTabWnd->AddTab(toolBar, label, -1, detachable);
    if (setActive) {
        m_pTabWnd->SetActiveTab(tab);
    }
    m_pTabWnd->ShowTab(tab, visible);
    AdjustLayout();
    return m_pTabWnd->GetTabCount() > tab;
}

void CZavuTabbedToolbar::AdjustLayout() {
    if (m_pTabWnd) {
        CRect former;
        m_pTabWnd->GetWindowRect(&former);
        const int borders = 2 * m_pTabWnd->GetTabBorderSize();
        const CSize size = m_pTabWnd->GetMaxWindowSize() + CSize(borders, borders + m_pTabWnd->GetTabsHeight() + 2);
        m_pTabWnd->SetWindowPos(nullptr, 0, 0, size.cx, size.cy, kPlaceOnly);
        m_pTabWnd->RecalcLayout();
        AdjustSizeToLayout();
        UpdateFixedRect();
        if (CZavuMiniFrameWnd* const floating = GetParentMiniFrame()) {
            floating->SizeToContent();
        } else if (auto* const frame =
                       size != former.Size() ? dynamic_cast<CFrameWnd*>(GetParentFrameOfWnd(this)) : nullptr) {
            frame->RecalcLayout();
        }
    }
    CZavuControlBar::AdjustLayout();
}

CSize CZavuTabbedToolbar::CalcFixedLayout(BOOL, BOOL) {
    CRect tabs;
    if (m_pTabWnd) {
        m_pTabWnd->GetWindowRect(&tabs);
    }
    return tabs.Size() + GetBordersSize(TRUE);
}

bool CZavuTabbedToolbar::GetBarSize(CWnd* window, CSize& size) const {
    auto* const bar = dynamic_cast<CZavuBaseControlBar*>(window);
    if (bar) {
        size = bar->CalcFixedLayout(FALSE, TRUE);
    }
    return bar != nullptr;
}

bool CZavuTabbedToolbar::OpensTabForDrag(COleDataObject* data) const {
    return CZavuToolbarButton::CreateFromOleData(data) != nullptr;
}
