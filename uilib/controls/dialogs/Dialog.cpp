#include "uilib/controls/dialogs/Dialog.h"

#include <optional>
#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinThread.h"
#include "platform/base/resources/Resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuDialog, CDialog)

BEGIN_MESSAGE_MAP(CZavuDialog, CDialog)
ON_WM_CREATE()
ON_WM_SHOWWINDOW()
ON_WM_SIZE()
ON_WM_GETMINMAXINFO()
ON_WM_NCHITTEST()
ON_WM_NCPAINT()
ON_WM_NCACTIVATE()
ON_WM_NCMOUSEMOVE()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_CAPTURECHANGED()
ON_MESSAGE(WM_SETTEXT, OnSetText)
ON_WM_ERASEBKGND()
ON_WM_CTLCOLOR()
ON_WM_SYSCOLORCHANGE()
ON_WM_SETTINGCHANGE()
ON_WM_POWERBROADCAST()
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
ON_WM_DESTROY()
END_MESSAGE_MAP()

/// The library's resources come first from the call that makes a dialog until the dialog's own code runs. They do not
/// stay when no dialog comes of it. The dialog object may be gone at the end of the call.
class CZavuDialog::LibraryTemplate {
public:
    explicit LibraryTemplate(const CZavuDialog* dialog) : dialog_(dialog), outer_(std::exchange(innermost_, this)) {
        if (dialog->m_bLibraryTemplate) {
            resources_.emplace();
        }
    }
    ~LibraryTemplate() { innermost_ = outer_; }
    LibraryTemplate(const LibraryTemplate&) = delete;
    LibraryTemplate& operator=(const LibraryTemplate&) = delete;

    static void IsLoaded(const CZavuDialog* dialog) {
        if (innermost_ && innermost_->dialog_ == dialog) {
            innermost_->resources_.reset();
        }
    }

private:
    static inline LibraryTemplate* innermost_ = nullptr;

    const CZavuDialog* dialog_;
    LibraryTemplate* outer_;
    std::optional<CZavuLocalResource> resources_;
};

// ---- life ----

BOOL CZavuDialog::Create(LPCTSTR name, CWnd* parent) {
    const LibraryTemplate library(this);
    return CDialog::Create(name, parent);
}

INT_PTR CZavuDialog::DoModal() {
    const LibraryTemplate library(this);
    return CDialog::DoModal();
}

void CZavuDialog::PreInitDialog() {
    LibraryTemplate::IsLoaded(this);
}

int CZavuDialog::OnCreate(LPCREATESTRUCT create) {
    return CDialog::OnCreate(create) == -1 ? -1 : m_Impl.OnCreate();
}

BOOL CZavuDialog::OnInitDialog() {
    if (IsMainWindow()) {
        // All pictures follow the direction in which the program is read.
        GlobalData().bIsRTL = (GetExStyle() & WS_EX_LAYOUTRTL) != 0;
        CZavuToolBarImages::EnableRTL(GlobalData().bIsRTL);
    }
    const BOOL result = CDialog::OnInitDialog();
    m_Impl.OnInitDialog();
    return result;
}

void CZavuDialog::OnShowWindow(BOOL show, UINT reason) {
    if (show && !std::exchange(wasShown_, true)) {
        m_Impl.LoadPlacement(PlacementName());
    }
    CDialog::OnShowWindow(show, reason);
}

void CZavuDialog::OnDestroy() {
    m_pPopupLink.reset();
    m_Impl.SavePlacement(PlacementName());
    m_Impl.OnDestroy();
    wasShown_ = false;
    CDialog::OnDestroy();
}

CString CZavuDialog::PlacementName() const {
    CString name;
    if (IS_INTRESOURCE(m_lpszTemplateName)) {
        name.Format(u"%d", static_cast<int>(reinterpret_cast<UINT_PTR>(m_lpszTemplateName)));
        return m_lpszTemplateName ? name : CString();
    }
    return m_lpszTemplateName;
}

void CZavuDialog::OnOK() {
    if (m_pPopupLink) {
        m_pPopupLink->OnClosePopup(nullptr, TRUE, nullptr);
    } else if (!m_Impl.IsBackstageMode()) {
        CDialog::OnOK();
    }
}

void CZavuDialog::OnCancel() {
    if (m_pPopupLink) {
        m_pPopupLink->OnClosePopup(nullptr, FALSE, nullptr);
    } else if (m_Impl.IsBackstageMode()) {
        GetParent()->SendMessage(WM_CLOSE);
    } else {
        CDialog::OnCancel();
    }
}

// ---- size ----

void CZavuDialog::OnSize(UINT kind, int width, int height) {
    CDialog::OnSize(kind, width, height);
    m_Impl.m_frame.Arrange();
    if (kind != SIZE_MINIMIZED) {
        AdjustControlsLayout();
    }
}

void CZavuDialog::OnGetMinMaxInfo(MINMAXINFO* limits) {
    m_Impl.OnGetMinMaxInfo(limits);
    CDialog::OnGetMinMaxInfo(limits);
}

LRESULT CZavuDialog::OnNcHitTest(CPoint screen) {
    const LRESULT hit = m_Impl.OnNcHitTest(screen);
    return hit != HTNOWHERE ? hit : CDialog::OnNcHitTest(screen);
}

// ---- a frame that the look draws ----

void CZavuDialog::OnNcPaint() {
    if (!m_Impl.m_frame.OnNcPaint()) {
        CDialog::OnNcPaint();
    }
}

BOOL CZavuDialog::OnNcActivate(BOOL active) {
    const BOOL result = CDialog::OnNcActivate(active);
    m_Impl.m_frame.OnNcActivate(active);
    return result;
}

LRESULT CZavuDialog::OnSetText(WPARAM, LPARAM) {
    const LRESULT result = Default();
    if (m_Impl.m_frame.IsInUse()) {
        RedrawWindow(nullptr, nullptr, RDW_FRAME | RDW_INVALIDATE | RDW_UPDATENOW | RDW_NOCHILDREN);
    }
    return result;
}

void CZavuDialog::OnNcMouseMove(UINT hitCode, CPoint screen) {
    m_Impl.m_frame.OnMouseMove(screen);
    CDialog::OnNcMouseMove(hitCode, screen);
}

void CZavuDialog::OnMouseMove(UINT keys, CPoint point) {
    CPoint screen = point;
    ClientToScreen(&screen);
    m_Impl.m_frame.OnMouseMove(screen);
    CDialog::OnMouseMove(keys, point);
}

void CZavuDialog::OnLButtonDown(UINT keys, CPoint point) {
    m_Impl.m_frame.OnLButtonDown();
    CDialog::OnLButtonDown(keys, point);
}

void CZavuDialog::OnLButtonUp(UINT keys, CPoint point) {
    m_Impl.m_frame.OnLButtonUp();
    CDialog::OnLButtonUp(keys, point);
}

void CZavuDialog::OnCaptureChanged(CWnd* next) {
    m_Impl.m_frame.OnCaptureLost();
    CDialog::OnCaptureChanged(next);
}

// ---- the look ----

void CZavuDialog::EnableVisualManagerStyle(BOOL enable, BOOL nonClient, const std::vector<UINT>* excludedIds) {
    m_Impl.EnableVisualManagerStyle(enable, nonClient, excludedIds);
}

BOOL CZavuDialog::OnEraseBkgnd(CDC* dc) {
    const BOOL isFilled = (IsVisualManagerStyle() && m_Impl.FillBackground(dc)) || CDialog::OnEraseBkgnd(dc);
    m_Impl.DrawSizeGrip(dc);
    return isFilled;
}

HBRUSH CZavuDialog::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    const HBRUSH brush = IsVisualManagerStyle() ? m_Impl.OnCtlColor(dc, control, kind) : nullptr;
    return brush ? brush : CDialog::OnCtlColor(dc, control, kind);
}

LRESULT CZavuDialog::OnChangeVisualManager(WPARAM, LPARAM) {
    m_Impl.OnChangeVisualManager();
    return 0;
}

// ---- a program whose main window is a dialog ----

bool CZavuDialog::IsMainWindow() const {
    return AfxGetMainWnd() == this;
}

void CZavuDialog::OnSysColorChange() {
    CDialog::OnSysColorChange();
    if (IsMainWindow()) {
        GlobalData().UpdateSysColors();
        CZavuVisualManager::GetInstance()->OnUpdateSystemColors();
    }
}

void CZavuDialog::OnSettingChange(UINT flags, LPCTSTR section) {
    CDialog::OnSettingChange(flags, section);
    if (IsMainWindow()) {
        GlobalData().UpdateSystemSettings();
    }
}

UINT CZavuDialog::OnPowerBroadcast(UINT event, UINT data) {
    constexpr UINT kWokenByUser = 7;
    const UINT result = CDialog::OnPowerBroadcast(event, data);
    if (event == kWokenByUser && IsMainWindow()) {
        GlobalData().Resume();
    }
    return result;
}
