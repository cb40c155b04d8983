#include "uilib/frames/appbar/AppBarWnd.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/base/time/Clock.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/RegistryPath.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/WindowPlacement.h"
#include "uilib/foundation/settings/SavedScale.h"
#include "uilib/foundation/settings/SettingsSection.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

IMPLEMENT_SERIAL(CZavuAppBarWnd, CWnd, VERSIONABLE_SCHEMA | 2)

BEGIN_MESSAGE_MAP(CZavuAppBarWnd, CWnd)
ON_WM_DESTROY()
ON_WM_ACTIVATE()
ON_WM_WINDOWPOSCHANGED()
ON_WM_ENTERSIZEMOVE()
ON_WM_EXITSIZEMOVE()
ON_WM_SETTINGCHANGE()
ON_WM_TIMER()
ON_WM_LBUTTONDOWN()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
ON_WM_NCMOUSEMOVE()
ON_WM_NCCALCSIZE()
ON_WM_NCPAINT()
ON_WM_NCHITTEST()
ON_MESSAGE(WM_IDLEUPDATECMDUI, OnIdleUpdate)
ON_REGISTERED_MESSAGE(ROVA_APPBAR_CALLBACK, OnAppBarCallback)
END_MESSAGE_MAP()

namespace {

constexpr UINT_PTR kHideTimer = 1;
constexpr UINT kHideDelay = 500;
constexpr int kHiddenThickness = 2;
constexpr int kSlideTime = 200;
constexpr UINT kOrderOnly = SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE;

/// By ABE_ value.
constexpr struct {
    DWORD alignment;
    UINT option;
    LRESULT innerEdge;
} kSides[] = {{CBRS_ALIGN_LEFT, APPBAR_DOCK_LEFT_RIGHT, HTRIGHT},
              {CBRS_ALIGN_TOP, APPBAR_DOCK_TOP_BOTTOM, HTBOTTOM},
              {CBRS_ALIGN_RIGHT, APPBAR_DOCK_LEFT_RIGHT, HTLEFT},
              {CBRS_ALIGN_BOTTOM, APPBAR_DOCK_TOP_BOTTOM, HTTOP}};

bool IsSide(int side) {
    return side >= 0 && side < std::ssize(kSides);
}

CString KeyOf(LPCTSTR profile, int index) {
    CString key;
    key.Format(u"%sZAVUAppBar-%d", BuildRegistryPath(u"ZAVUAppBars", profile).GetString(), index);
    return key;
}

CString SizeNameOf(int side) {
    CString name;
    name.Format(u"DimsDock%d", side);
    return name;
}

}  // namespace

CZavuAppBarWnd::CZavuAppBarWnd() : m_nCaptionHeight(GlobalData().nTextHeightHorz + GlobalData().Scale(4)) {}

void CZavuAppBarWnd::OnDestroy() {
    UnregisterAppBar();
    CWnd::OnDestroy();
}

// ---- the desktop ----

UINT_PTR CZavuAppBarWnd::TellDesktop(DWORD message, int side, CRect* rect, LPARAM lParam) const {
    APPBARDATA data{sizeof data, m_hWnd, ROVA_APPBAR_CALLBACK, static_cast<UINT>(side), rect ? *rect : CRect(), lParam};
    const UINT_PTR answer = ::SHAppBarMessage(message, &data);
    if (rect) {
        *rect = data.rc;
    }
    return answer;
}

BOOL CZavuAppBarWnd::RegisterAppBar() {
    return m_bRegistered = m_bRegistered || (m_hWnd && TellDesktop(ABM_NEW, ABE_TOP));
}

BOOL CZavuAppBarWnd::UnregisterAppBar() {
    const CZavuScopedValue placing(m_bPlacing, true);
    m_bRegistered = m_bRegistered && !TellDesktop(ABM_REMOVE, ABE_TOP);
    return !m_bRegistered;
}

void CZavuAppBarWnd::QueryPos(CRect& rect) const {
    TellDesktop(ABM_QUERYPOS, m_nSide, &rect);
}

void CZavuAppBarWnd::SetPos(CRect& rect) {
    const CZavuScopedValue placing(m_bPlacing, true);
    TellDesktop(ABM_SETPOS, m_nSide, &rect);
}

UINT CZavuAppBarWnd::GetTaskbarState() const {
    return static_cast<UINT>(TellDesktop(ABM_GETSTATE, ABE_TOP));
}

HWND CZavuAppBarWnd::GetAutoHideBar(int side) const {
    return reinterpret_cast<HWND>(TellDesktop(ABM_GETAUTOHIDEBAR, side));
}

BOOL CZavuAppBarWnd::SetAutoHideBar(int side, BOOL isHiding) const {
    return TellDesktop(ABM_SETAUTOHIDEBAR, side, nullptr, isHiding) != 0;
}

LRESULT CZavuAppBarWnd::OnAppBarCallback(WPARAM notice, LPARAM lParam) {
    if (notice == ABN_STATECHANGE) {
        const UINT state = GetTaskbarState();
        OnAppBarStateChange((state & ABS_AUTOHIDE) != 0, (state & ABS_ALWAYSONTOP) != 0);
    } else if (notice == ABN_POSCHANGED) {
        OnAppBarPosChanged();
    } else if (notice == ABN_FULLSCREENAPP) {
        OnAppBarFullScreenApp(lParam != 0);
    } else if (notice == ABN_WINDOWARRANGE) {
        OnAppBarWindowArrange(lParam != 0);
    }
    return 0;
}

void CZavuAppBarWnd::OnAppBarStateChange(BOOL autoHide, BOOL alwaysOnTop) {
    if ((autoHide != FALSE) != m_bAutoHideWanted) {
        SetAutoHide(autoHide);
    }
    if ((alwaysOnTop != FALSE) != m_bAlwaysOnTop) {
        SetAlwaysOnTop(alwaysOnTop);
    }
}

void CZavuAppBarWnd::OnAppBarPosChanged() {
    if (!m_bInSizeMove && !m_bDragging) {
        UpdateDockedSize();
    }
}

void CZavuAppBarWnd::OnAppBarFullScreenApp(BOOL isOpening) {
    const HWND inFront = std::exchange(m_hwndInFront, isOpening ? ::GetWindow(m_hWnd, GW_HWNDPREV) : nullptr);
    ::SetWindowPos(m_hWnd, isOpening ? HWND_BOTTOM : m_bAlwaysOnTop ? HWND_TOPMOST : inFront, 0, 0, 0, 0, kOrderOnly);
}

void CZavuAppBarWnd::OnActivate(UINT state, CWnd* other, BOOL minimized) {
    CWnd::OnActivate(state, other, minimized);
    if (m_bRegistered) {
        TellDesktop(ABM_ACTIVATE, m_nSide);
    }
    if (state == WA_INACTIVE && m_bAutoHideOn) {
        SetTimer(kHideTimer, kHideDelay);
    }
}

void CZavuAppBarWnd::OnSettingChange(UINT flags, LPCTSTR section) {
    CWnd::OnSettingChange(flags, section);
    // The work area changes with this bar's own strip, too.
    if (flags == SPI_SETWORKAREA) {
        OnAppBarPosChanged();
    } else if (m_bRegistered && !m_bPlacing && !m_bDragging) {
        SetSide(m_nSide);
    }
}

LRESULT CZavuAppBarWnd::OnIdleUpdate(WPARAM wParam, LPARAM lParam) {
    SendMessageToDescendants(WM_IDLEUPDATECMDUI, wParam, lParam, TRUE, TRUE);
    return 0;
}

// ---- docking ----

void CZavuAppBarWnd::GetScreenRect(RECT* screen) const {
    *screen = CRect(0, 0, ::GetSystemMetrics(SM_CXSCREEN), ::GetSystemMetrics(SM_CYSCREEN));
}

bool CZavuAppBarWnd::IsAllowed(int side) const {
    return IsSide(side) && (m_nOptions & kSides[side].option) != 0;
}

CRect CZavuAppBarWnd::GetStrip(int side, int thickness) const {
    CRect screen;
    GetScreenRect(&screen);
    const DWORD alignment = kSides[side].alignment;
    return StripAt(screen, alignment, std::clamp(thickness, 1, std::max(ThicknessAt(screen, alignment) / 2, 1)));
}

void CZavuAppBarWnd::Place(const CRect& rect) {
    const CZavuScopedValue placing(m_bPlacing, true);
    SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height(), kPlaceOnly | SWP_FRAMECHANGED);
}

void CZavuAppBarWnd::QueryDockRect(CRect& rect) const {
    if (!m_bRegistered || !IsSide(m_nSide)) {
        return;
    }
    const DWORD alignment = kSides[m_nSide].alignment;
    rect = GetStrip(m_nSide, ThicknessAt(rect, alignment));
    const int thickness = ThicknessAt(rect, alignment);
    QueryPos(rect);
    rect = StripAt(rect, alignment, thickness);
}

BOOL CZavuAppBarWnd::DockAppBar(int side, CRect rect, BOOL move, BOOL noSetPos) {
    if (!m_bRegistered || !IsSide(side)) {
        return FALSE;
    }
    m_nSide = side;
    QueryDockRect(rect);
    if (!noSetPos) {
        SetPos(rect);
    }
    m_rectDocked = rect;
    m_dockedSizes[side] = ThicknessAt(rect, kSides[side].alignment);
    if (move) {
        m_bCollapsed = false;
        Place(rect);
    }
    return TRUE;
}

BOOL CZavuAppBarWnd::DockToSide(int side, BOOL move, BOOL noSetPos) {
    return IsSide(side) && DockAppBar(side, GetStrip(side, m_dockedSizes[side]), move, noSetPos);
}

BOOL CZavuAppBarWnd::SetSide(int side) {
    if (side == kFloating) {
        return Float();
    }
    const bool wasRegistered = m_bRegistered;
    if (!IsAllowed(side) || !RegisterAppBar()) {
        return FALSE;
    }
    MoveToSide(side, m_nSide);
    // The wish may be older than the window. A docked bar stays below a program that has taken the whole screen.
    if (m_bAlwaysOnTop && !wasRegistered) {
        SetAlwaysOnTop(TRUE);
    }
    return TRUE;
}

void CZavuAppBarWnd::MoveToSide(int side, int formerSide) {
    const bool hides = m_bAutoHideOn || m_bAutoHideWanted;
    if (std::exchange(m_bAutoHideOn, false)) {
        SetAutoHideBar(formerSide, FALSE);
    }
    DockToSide(side, TRUE, hides);
    if (hides && !SetAutoHideMode(TRUE, FALSE, FALSE)) {
        DockToSide(side, FALSE, FALSE);
    }
}

BOOL CZavuAppBarWnd::Float() {
    if (!(m_nOptions & APPBAR_FLOAT)) {
        return FALSE;
    }
    if (std::exchange(m_bAutoHideOn, false)) {
        SetAutoHideBar(m_nSide, FALSE);
    }
    UnregisterAppBar();
    m_bCollapsed = false;
    m_nSide = kFloating;
    if (m_rectFloat.IsRectEmpty()) {
        GetScreenRect(&m_rectFloat);
        m_rectFloat.DeflateRect(m_rectFloat.Width() * 3 / 8, m_rectFloat.Height() * 3 / 8);
    }
    Place(m_rectFloat);
    if (m_bAlwaysOnTop) {
        SetAlwaysOnTop(TRUE);
    }
    return TRUE;
}

void CZavuAppBarWnd::SetAlwaysOnTop(BOOL onTop) {
    if (m_nOptions & APPBAR_ALWAYSONTOP) {
        m_bAlwaysOnTop = onTop;
        SetWindowPos(onTop ? &wndTopMost : &wndNoTopMost, 0, 0, 0, 0, kOrderOnly);
    }
}

void CZavuAppBarWnd::UpdateDockedSize() {
    if (!m_bRegistered || m_bCollapsed || m_bPlacing || !IsSide(m_nSide)) {
        return;
    }
    CRect rect = ScreenRectOf(this);
    QueryDockRect(rect);
    if (rect != m_rectDocked) {
        DockAppBar(m_nSide, rect, TRUE, m_bAutoHideOn);
    }
}

void CZavuAppBarWnd::OnWindowPosChanged(WINDOWPOS* position) {
    CWnd::OnWindowPosChanged(position);
    if (m_bRegistered) {
        TellDesktop(ABM_WINDOWPOSCHANGED, m_nSide);
    }
    if (!(position->flags & SWP_NOSIZE) && !m_bInSizeMove && !m_bDragging) {
        UpdateDockedSize();
    }
}

void CZavuAppBarWnd::OnEnterSizeMove() {
    m_bInSizeMove = true;
}

void CZavuAppBarWnd::OnExitSizeMove() {
    m_bInSizeMove = false;
    if (m_bRegistered) {
        UpdateDockedSize();
    } else {
        m_rectFloat = ScreenRectOf(this);
    }
}

// ---- hiding itself ----

BOOL CZavuAppBarWnd::SetAutoHide(BOOL autoHide) {
    if (!(m_nOptions & APPBAR_AUTOHIDE)) {
        return FALSE;
    }
    m_bAutoHideWanted = autoHide;
    return SetAutoHideMode(autoHide, !autoHide, FALSE);
}

BOOL CZavuAppBarWnd::SetAutoHideMode(BOOL on, BOOL move, BOOL noSetPos) {
    if (!m_bRegistered || !IsSide(m_nSide)) {
        return FALSE;
    }
    const HWND holder = GetAutoHideBar(m_nSide);
    if (!on) {
        if (holder != m_hWnd || !m_bAutoHideOn || !SetAutoHideBar(m_nSide, FALSE)) {
            return FALSE;
        }
        m_bAutoHideOn = m_bCollapsed = false;
        return DockToSide(m_nSide, move, noSetPos);
    }
    if (!(m_nOptions & APPBAR_AUTOHIDE) || (holder != m_hWnd && (holder || !SetAutoHideBar(m_nSide, TRUE)))) {
        return FALSE;
    }
    m_bAutoHideOn = true;
    CRect strip = GetStrip(m_nSide, GlobalData().Scale(kHiddenThickness));
    QueryDockRect(strip);
    if (!noSetPos) {
        SetPos(strip);
    }
    if (move) {
        m_bCollapsed = true;
        Place(strip);
    }
    SetTimer(kHideTimer, kHideDelay);
    return TRUE;
}

void CZavuAppBarWnd::OnTimer(UINT_PTR timer) {
    if (timer != kHideTimer) {
        CWnd::OnTimer(timer);
    } else if (!m_bDragging && !m_bInSizeMove && !ScreenRectOf(this).PtInRect(CursorPosition())) {
        KillTimer(kHideTimer);
        SlideIn();
    }
}

void CZavuAppBarWnd::SlideIn() {
    if (m_bRegistered && m_bAutoHideOn && !std::exchange(m_bCollapsed, true)) {
        SlideWindow(StripAt(m_rectDocked, kSides[m_nSide].alignment, GlobalData().Scale(kHiddenThickness)));
    }
}

void CZavuAppBarWnd::SlideOut() {
    if (m_bRegistered && m_bAutoHideOn && std::exchange(m_bCollapsed, false)) {
        SlideWindow(m_rectDocked);
        SetTimer(kHideTimer, kHideDelay);
    }
}

void CZavuAppBarWnd::SlideWindow(const CRect& target) {
    constexpr DWORD kStepTime = 10;
    BOOL showsContents = FALSE;
    ::SystemParametersInfo(SPI_GETDRAGFULLWINDOWS, 0, &showsContents, 0);
    if (showsContents && !m_bNoSlideAnimation) {
        // The bar keeps its full size, and comes from behind the screen's edge or goes there.
        const CZavuScopedValue placing(m_bPlacing, true);
        const CRect now = ScreenRectOf(this);
        const CSize way = (target.TopLeft() - now.TopLeft()) + (target.BottomRight() - now.BottomRight());
        const bool grows = now.Width() < target.Width() || now.Height() < target.Height();
        const CRect start = grows ? target - way : now;
        Place(start);
        const DWORD begin = ::GetTickCount();
        for (int time = 0; time < kSlideTime; time = static_cast<int>(::GetTickCount() - begin)) {
            SetWindowPos(nullptr, start.left + way.cx * time / kSlideTime, start.top + way.cy * time / kSlideTime, 0, 0,
                         kMoveOnly);
            UpdateWindow();
            ::Sleep(kStepTime);
        }
    }
    Place(target);
}

void CZavuAppBarWnd::OnNcMouseMove(UINT hitCode, CPoint screen) {
    SlideOut();
    CWnd::OnNcMouseMove(hitCode, screen);
}

// ---- dragging ----

void CZavuAppBarWnd::OnLButtonDown(UINT, CPoint) {
    m_bDragging = true;
    m_nDragStartSide = m_bRegistered ? m_nSide : kFloating;
    m_sizeDragAnchor = CursorPosition() - ScreenRectOf(this).TopLeft();
    if (!m_bRegistered) {
        m_rectFloat = ScreenRectOf(this);
    }
    KillTimer(kHideTimer);
    m_drag.Begin(*this);
    ::SetCursor(GlobalData().hcurSizeAll);
}

void CZavuAppBarWnd::OnMouseMove(UINT keys, CPoint point) {
    if (m_bDragging) {
        DragTo(CursorPosition());
    } else if (!m_bInSizeMove) {
        SlideOut();
    }
    CWnd::OnMouseMove(keys, point);
}

int CZavuAppBarWnd::FindDragTarget(CPoint point) const {
    CRect inside = CZavuGlobalUtils::GetWorkArea(point);
    inside.DeflateRect(::GetSystemMetrics(SM_CXVSCROLL), ::GetSystemMetrics(SM_CYHSCROLL));
    if ((m_nOptions & APPBAR_FLOAT) && (inside.PtInRect(point) || IsControlKeyDown())) {
        return kFloating;
    }
    CRect screen;
    GetScreenRect(&screen);
    const bool isLeft = point.x < screen.CenterPoint().x;
    const bool isUp = point.y < screen.CenterPoint().y;
    const int fromUpright = isLeft ? point.x - screen.left : screen.right - point.x;
    const int fromLevel = isUp ? point.y - screen.top : screen.bottom - point.y;
    const bool isLevel = screen.Width() * fromLevel <= screen.Height() * fromUpright || !IsAllowed(ABE_LEFT);
    const auto side = static_cast<int>(isLevel ? (isUp ? ABE_TOP : ABE_BOTTOM) : (isLeft ? ABE_LEFT : ABE_RIGHT));
    return IsAllowed(side) ? side : (m_nOptions & APPBAR_FLOAT) ? kFloating : m_nSide;
}

void CZavuAppBarWnd::DragTo(CPoint point) {
    // Only the window moves: the desktop hears of it when the button goes up.
    const int target = FindDragTarget(point);
    m_bCollapsed = false;
    if (IsSide(target) && RegisterAppBar()) {
        m_nSide = target;
        CRect rect = GetStrip(target, m_dockedSizes[target]);
        QueryDockRect(rect);
        Place(rect);
        return;
    }
    m_nSide = kFloating;
    const CSize size =
        m_rectFloat.IsRectEmpty() ? CSize(4 * m_dockedSizes[ABE_LEFT], 4 * m_dockedSizes[ABE_TOP]) : m_rectFloat.Size();
    if (!CRect(point - m_sizeDragAnchor, size).PtInRect(point)) {
        m_sizeDragAnchor = CSize(m_nCaptionHeight, m_nCaptionHeight);
    }
    Place(CRect(point - m_sizeDragAnchor, size));
}

void CZavuAppBarWnd::OnLButtonUp(UINT keys, CPoint point) {
    if (!std::exchange(m_bDragging, false)) {
        CWnd::OnLButtonUp(keys, point);
        return;
    }
    m_drag.End();
    ::SetCursor(::LoadCursor(nullptr, IDC_ARROW));
    const int target = std::exchange(m_nSide, m_nDragStartSide);
    if (IsSide(target) && m_bRegistered) {
        MoveToSide(target, m_nDragStartSide);
    } else {
        m_rectFloat = ScreenRectOf(this);
        Float();
    }
}

void CZavuAppBarWnd::OnCancelMode() {
    if (std::exchange(m_bDragging, false)) {
        m_drag.End();
        m_nSide = m_nDragStartSide;
        SetSide(m_nSide);
    }
    CWnd::OnCancelMode();
}

// ---- the frame ----

void CZavuAppBarWnd::GetBorderSizes(CRect& sizes) const {
    const bool isDocked = !IsFloating() && IsSide(m_nSide);
    const auto size = [&](UINT opposite, int metric) {
        // The system tells the width of its own frames, which don't grow.
        return !isDocked || m_nSide == static_cast<int>(opposite) ? GlobalData().Scale(::GetSystemMetrics(metric)) : 0;
    };
    sizes.SetRect(size(ABE_RIGHT, SM_CXFRAME), size(ABE_BOTTOM, SM_CYFRAME), size(ABE_LEFT, SM_CXFRAME),
                  size(ABE_TOP, SM_CYFRAME));
}

void CZavuAppBarWnd::GetCaptionRect(CRect& caption) const {
    CRect border;
    GetBorderSizes(border);
    caption.SetRect(border.left, border.top, ScreenRectOf(this).Width() - border.right, border.top + m_nCaptionHeight);
}

CString CZavuAppBarWnd::GetCaptionText() const {
    return ::IsWindow(m_hwndCaptionSource) ? TextOf(FromHandle(m_hwndCaptionSource)) : CString(u"SideBar");
}

void CZavuAppBarWnd::OnNcCalcSize(BOOL, NCCALCSIZE_PARAMS* parameters) {
    CRect border;
    GetBorderSizes(border);
    border.top += m_nCaptionHeight;
    CRect client = parameters->rgrc[0];
    client.DeflateRect(&border);
    parameters->rgrc[0] = CRect(client.TopLeft(), AtLeast(client.Size(), CSize()));
}

void CZavuAppBarWnd::OnNcPaint() {
    const CRect window(CPoint(), ScreenRectOf(this).Size());
    CRect border;
    CRect caption;
    GetBorderSizes(border);
    GetCaptionRect(caption);
    CWindowDC dc(this);
    dc.ExcludeClipRect(ClientRectInWindow(this));
    CZavuMemDC buffer(dc, window);
    OnNcPaintBorder(&buffer.GetDC(), window, border);
    OnNcPaintCaption(&buffer.GetDC(), caption);
}

void CZavuAppBarWnd::OnNcPaintBorder(CDC* dc, CRect window, CRect borderSizes) {
    CZavuVisualManager::GetInstance()->OnDrawAppBarBorder(dc, this, window, borderSizes);
}

void CZavuAppBarWnd::OnNcPaintCaption(CDC* dc, CRect caption) {
    CZavuVisualManager::GetInstance()->OnDrawAppBarCaption(dc, this, caption, GetCaptionText());
}

LRESULT CZavuAppBarWnd::HitTest(CPoint screen, BOOL detectCaption) {
    const CRect window = ScreenRectOf(this);
    if (!window.PtInRect(screen)) {
        return HTNOWHERE;
    }
    CRect caption;
    GetCaptionRect(caption);
    if ((caption + window.TopLeft()).PtInRect(screen)) {
        return detectCaption ? HTCAPTION : HTCLIENT;
    }
    if (ToScreen(this, ClientRectOf(this)).PtInRect(screen)) {
        return HTCLIENT;
    }
    constexpr LRESULT kCodes[3][3] = {
        {HTTOPLEFT, HTTOP, HTTOPRIGHT}, {HTLEFT, HTBORDER, HTRIGHT}, {HTBOTTOMLEFT, HTBOTTOM, HTBOTTOMRIGHT}};
    CRect inside = window;
    CRect border;
    GetBorderSizes(border);
    if (IsFloating()) {
        inside.DeflateRect(::GetSystemMetrics(SM_CXCURSOR) / 2, ::GetSystemMetrics(SM_CYCURSOR) / 2);
    } else {
        inside.DeflateRect(&border);
    }
    const auto band = [](int place, int first, int end) { return place < first ? 0 : place < end ? 1 : 2; };
    return kCodes[band(screen.y, inside.top, inside.bottom)][band(screen.x, inside.left, inside.right)];
}

LRESULT CZavuAppBarWnd::OnNcHitTest(CPoint screen) {
    // The bar drags itself, also by its caption.
    const LRESULT hitCode = HitTest(screen, FALSE);
    return !m_bRegistered || !IsSide(m_nSide) || hitCode == kSides[m_nSide].innerEdge ? hitCode : HTCLIENT;
}

// ---- from run to run ----

BOOL CZavuAppBarWnd::SaveState(LPCTSTR profile, int index) {
    const CZavuSettingsSection registry(KeyOf(profile, index), CZavuSettingsSection::kWrite);
    bool isSaved = registry && registry->WriteInt(u"IsAutoHide", m_bAutoHideWanted) &&
                   registry->WriteInt(u"IsAlwaysOnTop", m_bAlwaysOnTop) && registry->WriteInt(u"Side", m_nSide) &&
                   registry->WriteRect(u"RectFloat", m_rectFloat) && CZavuSavedScale::Store(*registry);
    for (int side = 0; IsSide(side); ++side) {
        isSaved = isSaved && registry->WriteInt(SizeNameOf(side), m_dockedSizes[side]);
    }
    return isSaved;
}

BOOL CZavuAppBarWnd::LoadState(LPCTSTR profile, int index) {
    const CZavuSettingsSection registry(KeyOf(profile, index), CZavuSettingsSection::kRead);
    if (!registry) {
        return FALSE;
    }
    const auto read = [&registry](LPCTSTR name, int value) {
        registry->ReadInt(name, value);
        return value;
    };
    m_bAutoHideWanted = read(u"IsAutoHide", m_bAutoHideWanted) != 0;
    m_bAlwaysOnTop = read(u"IsAlwaysOnTop", m_bAlwaysOnTop) != 0;
    const CZavuSavedScale scale(*registry);
    for (int side = 0; IsSide(side); ++side) {
        if (int size = 0; registry->ReadInt(SizeNameOf(side), size)) {
            m_dockedSizes[side] = ThicknessAt(GetStrip(side, scale.Convert(size)), kSides[side].alignment);
        }
    }
    if (CRect rect; registry->ReadRect(u"RectFloat", rect) && IsSaneRect(rect) && !rect.IsRectEmpty()) {
        m_rectFloat = CZavuKeptPlace().Open(scale.ConvertSize(rect));
    }
    const int saved = read(u"Side", m_nSide);
    const int side = IsSide(saved) || saved == kFloating ? saved : m_nSide;
    if (!m_hWnd) {
        m_nSide = side;
        return TRUE;
    }
    if (m_bAutoHideOn && !m_bAutoHideWanted) {
        SetAutoHideMode(FALSE, FALSE, TRUE);
    }
    SetAlwaysOnTop(m_bAlwaysOnTop);
    SetSide(side);
    return TRUE;
}
