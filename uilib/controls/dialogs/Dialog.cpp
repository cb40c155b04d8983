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
ON_WM_NCCALCSIZE()
ON_WM_WINDOWPOSCHANGED()
ON_WM_SYSCOMMAND()
ON_WM_ACTIVATE()
ON_WM_ENABLE()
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
ON_MESSAGE(WM_DWMCOMPOSITIONCHANGED, OnCompositionChanged)
ON_WM_DESTROY()
END_MESSAGE_MAP()

/// The library's resources come first from the call that makes a dialog until the dialog's own code runs. They do not
/// stay when no dialog comes of it. The dialog object may be gone at the end of the call.
class CZavuDialog::LibraryTemplate {
public:
    explicit LibraryTemplate(const CZavuDialog* dialog) : m_dialog(dialog), m_outer(std::exchange(m_innermost, this)) {
        if (dialog->m_bLibraryTemplate) {
            m_resources.emplace();
        }
    }
    ~LibraryTemplate() { m_innermost = m_outer; }
    LibraryTemplate(const LibraryTemplate&) = delete;
    LibraryTemplate& operator=(const LibraryTemplate&) = delete;

    static void IsLoaded(const CZavuDialog* dialog) {
        if (m_innermost && m_innermost->m_dialog == dialog) {
            m_innermost->m_resources.reset();
        }
    }

private:
    static inline LibraryTemplate* m_innermost = nullptr;

    const CZavuDialog* m_dialog;
    LibraryTemplate* m_outer;
    std::optional<CZavuLocalResource> m_resources;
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
    CDialog::OnInitDialog();
    m_Impl.OnInitDialog();
    return TRUE;
}

void CZavuDialog::OnShowWindow(BOOL show, UINT reason) {
    if (show) {
        m_Impl.LoadPlacement();
    }
    CDialog::OnShowWindow(show, reason);
}

void CZavuDialog::OnDestroy() {
    m_pPopupLink.reset();
    m_Impl.OnDestroy();
    CDialog::OnDestroy();
}

CString CZavuDialog::GetPlacementName() const {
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
    } else if (!m_Impl.IsBackstageMode()) {
        CDialog::OnCancel();
    } else if (CWnd* const parent = GetParent()) {
        parent->SendMessage(WM_CLOSE);
    }
}

BOOL CZavuDialog::PreTranslateMessage(MSG* message) {
    return m_Impl.PreTranslateMessage(message) || CDialog::PreTranslateMessage(message);
}

BOOL CZavuDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
    return m_Impl.OnCommand(wParam, lParam) || CDialog::OnCommand(wParam, lParam);
}

// ---- size ----

void CZavuDialog::OnSize(UINT kind, int width, int height) {
    CDialog::OnSize(kind, width, height);
    m_Impl.LayoutCaptionButtons();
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

void CZavuDialog::OnNcCalcSize(BOOL calculateValid, NCCALCSIZE_PARAMS* params) {
    if (!m_Impl.OnNcCalcSize(calculateValid, params)) {
        CDialog::OnNcCalcSize(calculateValid, params);
    }
}

void CZavuDialog::OnWindowPosChanged(WINDOWPOS* position) {
    m_Impl.OnWindowPosChanged(position);
    m_Impl.UpdateShadowPosition();
    CDialog::OnWindowPosChanged(position);
}

void CZavuDialog::OnSysCommand(UINT command, LPARAM parameter) {
    m_Impl.OnSysCommand(command, parameter);
    CDialog::OnSysCommand(command, parameter);
}

void CZavuDialog::OnActivate(UINT state, CWnd* other, BOOL minimized) {
    CDialog::OnActivate(state, other, minimized);
    m_Impl.OnActivate(state, other);
}

void CZavuDialog::OnEnable(BOOL enable) {
    CDialog::OnEnable(enable);
    // Being enabled again does not make it the active window.
    BOOL active = enable && ::GetActiveWindow() == m_hWnd;
    m_Impl.OnNcActivate(active);
}

void CZavuDialog::OnNcPaint() {
    if (!m_Impl.OnNcPaint()) {
        CDialog::OnNcPaint();
    }
}

BOOL CZavuDialog::OnNcActivate(BOOL active) {
    const auto result = static_cast<BOOL>(DefWindowProc(WM_NCACTIVATE, static_cast<WPARAM>(active), 0));
    if (result) {
        m_Impl.OnNcActivate(active);
    }
    return result;
}

LRESULT CZavuDialog::OnSetText(WPARAM, LPARAM) {
    const LRESULT result = Default();
    m_Impl.OnTextChanged();
    return result;
}

void CZavuDialog::OnNcMouseMove(UINT hitCode, CPoint screen) {
    m_Impl.OnNcMouseMove(screen);
    CDialog::OnNcMouseMove(hitCode, screen);
}

void CZavuDialog::OnMouseMove(UINT keys, CPoint point) {
    m_Impl.OnMouseMove(point);
    CDialog::OnMouseMove(keys, point);
}

void CZavuDialog::OnLButtonDown(UINT keys, CPoint point) {
    m_Impl.OnLButtonDown(point);
    CDialog::OnLButtonDown(keys, point);
}

void CZavuDialog::OnLButtonUp(UINT keys, CPoint point) {
    m_Impl.OnLButtonUp(point);
    CDialog::OnLButtonUp(keys, point);
}

void CZavuDialog::OnCaptureChanged(CWnd* next) {
    m_Impl.ReleaseCaptionButtons();
    CDialog::OnCaptureChanged(next);
}

// ---- the look ----

void CZavuDialog::EnableVisualManagerStyle(BOOL enable, BOOL nonClient, const std::vector<UINT>* excludedIds) {
    m_Impl.EnableVisualManagerStyle(enable, enable && nonClient, excludedIds);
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
    m_Impl.UpdateNonClientArea();
    return 0;
}

LRESULT CZavuDialog::OnCompositionChanged(WPARAM, LPARAM) {
    m_Impl.OnCompositionChanged();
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
