#include "uilib/controls/dialogs/LibraryDialog.h"

#include "platform/app/core/WinThread.h"
#include "platform/app/dialogs/Dialog.h"
#include "platform/app/dialogs/PropertySheet.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/TemplateMessageMap.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

BEGIN_TEMPLATE_MESSAGE_MAP(CZavuLibraryDialog, Base, Base)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_SHOWWINDOW()
ON_WM_GETMINMAXINFO()
ON_WM_WINDOWPOSCHANGED()
ON_WM_NCCALCSIZE()
ON_WM_NCPAINT()
ON_WM_NCACTIVATE()
ON_WM_ACTIVATE()
ON_WM_ENABLE()
ON_WM_SYSCOMMAND()
ON_MESSAGE(WM_SETTEXT, OnSetText)
ON_WM_NCHITTEST()
ON_WM_NCMOUSEMOVE()
ON_WM_NCMOUSELEAVE()
ON_WM_NCLBUTTONDOWN()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
ON_WM_SYSCOLORCHANGE()
ON_WM_SETTINGCHANGE()
ON_WM_POWERBROADCAST()
ON_MESSAGE(WM_DWMCOMPOSITIONCHANGED, OnCompositionChanged)
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
END_MESSAGE_MAP()

// ---- life ----

template <class Base>
int CZavuLibraryDialog<Base>::OnCreate(LPCREATESTRUCT create) {
    return Base::OnCreate(create) == -1 ? -1 : m_Impl.OnCreate();
}

template <class Base>
void CZavuLibraryDialog<Base>::OnDestroy() {
    m_Impl.OnDestroy();
    Base::OnDestroy();
}

template <class Base>
void CZavuLibraryDialog<Base>::OnShowWindow(BOOL show, UINT reason) {
    if (show) {
        m_Impl.LoadPlacement();
    }
    Base::OnShowWindow(show, reason);
}

// ---- size ----

template <class Base>
void CZavuLibraryDialog<Base>::OnGetMinMaxInfo(MINMAXINFO* limits) {
    m_Impl.OnGetMinMaxInfo(limits);
    Base::OnGetMinMaxInfo(limits);
}

template <class Base>
void CZavuLibraryDialog<Base>::OnWindowPosChanged(WINDOWPOS* position) {
    m_Impl.OnWindowPosChanged(position);
    m_Impl.UpdateShadowPosition();
    Base::OnWindowPosChanged(position);
}

// ---- a frame that the look draws ----

template <class Base>
void CZavuLibraryDialog<Base>::OnNcCalcSize(BOOL calculateValid, NCCALCSIZE_PARAMS* params) {
    if (!m_Impl.OnNcCalcSize(calculateValid, params)) {
        Base::OnNcCalcSize(calculateValid, params);
    }
}

template <class Base>
void CZavuLibraryDialog<Base>::OnNcPaint() {
    if (!m_Impl.OnNcPaint()) {
        Base::OnNcPaint();
    }
}

template <class Base>
BOOL CZavuLibraryDialog<Base>::OnNcActivate(BOOL active) {
    const auto result = static_cast<BOOL>(this->DefWindowProc(WM_NCACTIVATE, static_cast<WPARAM>(active), 0));
    if (result) {
        m_Impl.OnNcActivate(active);
    }
    return result;
}

template <class Base>
void CZavuLibraryDialog<Base>::OnActivate(UINT state, CWnd* other, BOOL minimized) {
    Base::OnActivate(state, other, minimized);
    m_Impl.OnActivate(state, other);
}

template <class Base>
void CZavuLibraryDialog<Base>::OnEnable(BOOL enable) {
    Base::OnEnable(enable);
    // Being enabled again does not make it the active window.
    BOOL active = enable && ::GetActiveWindow() == this->m_hWnd;
    m_Impl.OnNcActivate(active);
}

template <class Base>
void CZavuLibraryDialog<Base>::OnSysCommand(UINT command, LPARAM parameter) {
    m_Impl.OnSysCommand(command, parameter);
    Base::OnSysCommand(command, parameter);
}

template <class Base>
LRESULT CZavuLibraryDialog<Base>::OnSetText(WPARAM, LPARAM) {
    const LRESULT result = this->Default();
    m_Impl.OnTextChanged();
    return result;
}

// ---- the mouse ----

template <class Base>
LRESULT CZavuLibraryDialog<Base>::OnNcHitTest(CPoint screen) {
    const LRESULT hit = m_Impl.OnNcHitTest(screen);
    return hit != HTNOWHERE ? hit : Base::OnNcHitTest(screen);
}

template <class Base>
void CZavuLibraryDialog<Base>::OnNcMouseMove(UINT hitCode, CPoint screen) {
    m_Impl.OnNcMouseMove(screen);
    Base::OnNcMouseMove(hitCode, screen);
}

template <class Base>
void CZavuLibraryDialog<Base>::OnNcMouseLeave() {
    m_Impl.OnNcMouseLeave();
    Base::OnNcMouseLeave();
}

template <class Base>
void CZavuLibraryDialog<Base>::OnNcLButtonDown(UINT hitCode, CPoint screen) {
    if (!m_Impl.OnNcLButtonDown(screen)) {
        Base::OnNcLButtonDown(hitCode, screen);
    }
}

template <class Base>
void CZavuLibraryDialog<Base>::OnMouseMove(UINT keys, CPoint point) {
    m_Impl.OnMouseMove(point);
    Base::OnMouseMove(keys, point);
}

template <class Base>
void CZavuLibraryDialog<Base>::OnLButtonDown(UINT keys, CPoint point) {
    m_Impl.OnLButtonDown(point);
    Base::OnLButtonDown(keys, point);
}

template <class Base>
void CZavuLibraryDialog<Base>::OnLButtonUp(UINT keys, CPoint point) {
    m_Impl.OnLButtonUp(point);
    Base::OnLButtonUp(keys, point);
}

template <class Base>
void CZavuLibraryDialog<Base>::OnCancelMode() {
    m_Impl.ReleaseCaptionButtons();
    Base::OnCancelMode();
}

// ---- a program whose main window it is ----

template <class Base>
bool CZavuLibraryDialog<Base>::IsMainWindow() const {
    return AfxGetMainWnd() == this;
}

template <class Base>
void CZavuLibraryDialog<Base>::PassOnDirection() const {
    if (IsMainWindow()) {
        GlobalData().bIsRTL = (this->GetExStyle() & WS_EX_LAYOUTRTL) != 0;
        CZavuToolBarImages::EnableRTL(GlobalData().bIsRTL);
    }
}

template <class Base>
void CZavuLibraryDialog<Base>::OnSysColorChange() {
    Base::OnSysColorChange();
    if (IsMainWindow()) {
        UpdateSystemColors();
    }
}

template <class Base>
void CZavuLibraryDialog<Base>::OnSettingChange(UINT flags, LPCTSTR section) {
    Base::OnSettingChange(flags, section);
    if (IsMainWindow()) {
        GlobalData().UpdateSystemSettings();
    }
}

template <class Base>
UINT CZavuLibraryDialog<Base>::OnPowerBroadcast(UINT event, UINT data) {
    constexpr UINT kWokenByUser = 7;
    const UINT result = Base::OnPowerBroadcast(event, data);
    if (event == kWokenByUser && IsMainWindow()) {
        GlobalData().Resume();
    }
    return result;
}

// ---- the look ----

template <class Base>
LRESULT CZavuLibraryDialog<Base>::OnCompositionChanged(WPARAM, LPARAM) {
    m_Impl.OnCompositionChanged();
    return 0;
}

template <class Base>
LRESULT CZavuLibraryDialog<Base>::OnChangeVisualManager(WPARAM, LPARAM) {
    m_Impl.UpdateNonClientArea();
    return 0;
}

template class CZavuLibraryDialog<CDialog>;
template class CZavuLibraryDialog<CPropertySheet>;
