#include "uilib/toolbars/controls/DropDownToolBar.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/KeyOrder.h"
#include "platform/base/objects/Archive.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/input/ReadingDirection.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/controls/DropDownToolbarButton.h"
#include "uilib/toolbars/menus/MenuInput.h"
#include "uilib/toolbars/menus/MenuSound.h"

// ---- the bar: the button under the mouse is the pressed one ----

IMPLEMENT_SERIAL(CZavuDropDownToolBar, CZavuToolBar, 1)

BEGIN_MESSAGE_MAP(CZavuDropDownToolBar, CZavuToolBar)
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONUP()
ON_WM_CAPTURECHANGED()
END_MESSAGE_MAP()

CZavuDropDownFrame* CZavuDropDownToolBar::GetFrame() const {
    return dynamic_cast<CZavuDropDownFrame*>(GetParent());
}

void CZavuDropDownToolBar::OnGlobalSizesChanged() {
    if (auto* const frame = GetFrame()) {
        frame->RecalcLayout();
    }
}

void CZavuDropDownToolBar::OnMouseMove(UINT, CPoint point) {
    if (std::exchange(ptLastMouse, point) == point) {
        return;
    }
    TrackMouse();
    const int hit = HitTest(point);
    const int index = hit >= 0 && GetButton(hit)->IsDisabled() && !AllowSelectDisabled() ? -1 : hit;
    if (index == iPressed) {
        return;
    }
    PressButton(index);
}

void CZavuDropDownToolBar::PressButton(int index) {
    const int former = std::exchange(iPressed, iHighlighted = index);
    SetButtonStyle(former, GetButtonStyle(former) & ~TBBS_PRESSED);
    SetButtonStyle(index, GetButtonStyle(index) | TBBS_PRESSED);
    UpdateWindow();
    if (index >= 0) {
        ShowCommandMessageString(GetButtonID(index));
    } else if (!HasMouseHook()) {
        ShowIdlePrompt();
    }
    ChangeHotButton(index);
}

BOOL CZavuDropDownToolBar::OnKey(UINT key) {
    key = InReadingDirection(*this, key);
    const bool isForward = key == VK_DOWN || key == VK_TAB || key == VK_RIGHT;
    CZavuToolbarButton* const pressed = GetButton(iPressed);
    if (key == VK_RETURN && pressed) {
        OnClick(pressed);
        return TRUE;
    }
    if (!isForward && key != VK_UP && key != VK_LEFT && key != VK_RIGHT) {
        return FALSE;
    }
    const int count = GetCount();
    int index = iPressed < 0 && !isForward ? count : iPressed;
    for (int tried = 0; tried < count; ++tried) {
        index = (index + (isForward ? 1 : -1) + count) % count;
        if (!GetButton(index)->IsSeparator() && !GetButton(index)->IsDisabled()) {
            PressButton(index);
            break;
        }
    }
    return TRUE;
}

void CZavuDropDownToolBar::OnLButtonUp(UINT keys, CPoint point) {
    auto* const frame = GetFrame();
    if (!frame) {
        CZavuToolBar::OnLButtonUp(keys, point);
        return;
    }
    CZavuToolbarButton* const button = GetButton(HitTest(point));
    if (!button || !OnClick(button)) {
        frame->DestroyWindow();
    }
}

void CZavuDropDownToolBar::OnCaptureChanged(CWnd* next) {
    Default();
    if (auto* const frame = next == this ? nullptr : GetFrame()) {
        frame->PostMessage(WM_CLOSE);
    }
}

BOOL CZavuDropDownToolBar::OnClick(CZavuToolbarButton* button) {
    auto* const frame = GetFrame();
    if (!frame || button->IsDisabled() || !IsRealCommand(button->nCommandId)) {
        return FALSE;
    }
    if (frame->m_pOwnerButton) {
        frame->m_pOwnerButton->SetDefaultCommand(button->nCommandId);
    }
    GetOwner()->PostMessage(WM_COMMAND, button->nCommandId);
    frame->DestroyWindow();
    return TRUE;
}

// ---- the frame ----

IMPLEMENT_DYNCREATE(CZavuDropDownFrame, CMiniFrameWnd)

BEGIN_MESSAGE_MAP(CZavuDropDownFrame, CMiniFrameWnd)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_SIZE()
ON_WM_ERASEBKGND()
ON_WM_PAINT()
ON_WM_ACTIVATEAPP()
ON_WM_MOUSEACTIVATE()
END_MESSAGE_MAP()

BOOL CZavuDropDownFrame::Create(CWnd* parent, int x, int y, CZavuToolBar* source) {
    PlayMenuSound(MenuSound::Popup);
    m_pSource = source;
    m_ptAnchor = PlaceOfPopup(CPoint(x, y), parent);
    const LPCTSTR windowClass =
        AfxRegisterWndClass(CS_SAVEBITS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE));
    CWnd* const owner = parent && parent->GetOwner() ? parent->GetOwner() : parent;
    if (!CMiniFrameWnd::CreateEx(parent ? parent->GetExStyle() & WS_EX_LAYOUTRTL : 0, windowClass, m_strCaption,
                                 WS_POPUP, CRect(m_ptAnchor, CSize(0, 0)), owner)) {
        return FALSE;
    }
    ShowWindow(SW_SHOWNOACTIVATE);
    m_wndToolbar.TakeMouse();
    m_pOpen = this;
    SetMenuInput(TakeKey);
    return TRUE;
}

BOOL CZavuDropDownFrame::TakeKey(const MSG& message) {
    // Text of an input method comes without keys. Nobody types behind a menu.
    const bool isText = message.message == WM_CHAR;
    if (!m_pOpen || (message.message != WM_KEYDOWN && !isText)) {
        return FALSE;
    }
    if (isText || windows::IsSpent(message)) {
        return TRUE;
    }
    if (message.wParam == VK_ESCAPE) {
        m_pOpen->DestroyWindow();
    } else {
        m_pOpen->m_wndToolbar.OnKey(static_cast<UINT>(message.wParam));
    }
    return TRUE;
}

CZavuToolBar* CZavuDropDownFrame::GetOwnerBar() const {
    return m_pOwnerButton ? dynamic_cast<CZavuToolBar*>(m_pOwnerButton->pParentWnd) : nullptr;
}

int CZavuDropDownFrame::OnCreate(LPCREATESTRUCT create) {
    constexpr UINT kBarId = 59431;
    const DWORD sides = IsUpright() ? CBRS_ALIGN_LEFT | CBRS_ALIGN_RIGHT : CBRS_ALIGN_TOP | CBRS_ALIGN_BOTTOM;
    if (CMiniFrameWnd::OnCreate(create) == -1 || !m_pSource ||
        !m_wndToolbar.CreateEx(this, TBSTYLE_FLAT, WS_CHILD | WS_VISIBLE | sides, CRect(1, 1, 1, 1), kBarId)) {
        return -1;
    }
    CopySource();
    RecalcLayout();
    return 0;
}

void CZavuDropDownFrame::CopySource() {
    using Bar = CZavuToolBar;
    const Bar& source = *m_pSource;
    for (const auto strip : {&Bar::imagesLocked, &Bar::imagesLockedCold, &Bar::imagesLockedDisabled,
                             &Bar::imagesLockedLarge, &Bar::imagesLockedLargeCold, &Bar::imagesLockedLargeDisabled}) {
        (source.*strip).CopyTo(m_wndToolbar.*strip);
    }
    for (const auto size :
         {&Bar::sizeLockedButton, &Bar::sizeLockedImage, &Bar::sizeLockedButtonCur, &Bar::sizeLockedImageCur}) {
        m_wndToolbar.*size = source.*size;
    }
    m_wndToolbar.SetBarStyle(m_wndToolbar.GetBarStyle() & ~CBRS_GRIPPER);
    // Under this frame, the bar would otherwise ask it for the state of commands.
    m_wndToolbar.SetOwner(source.GetCommandTarget());
    m_wndToolbar.bRouteCommandsViaFrame = FALSE;
    m_wndToolbar.bDisableIfNoHandler = source.bDisableIfNoHandler;
    for (const auto& button : source.buttons) {
        m_wndToolbar.UpdateButtonCmdUI(m_wndToolbar.InsertButtonCopy(*button));
    }
}

void CZavuDropDownFrame::RecalcLayout(BOOL) {
    if (!m_hWnd || !m_wndToolbar.m_hWnd) {
        return;
    }
    const CSize size = m_wndToolbar.CalcFixedLayout(FALSE, !IsUpright()) + CSize(2 * GetBorder(), 2 * GetBorder());
    const CRect work = CZavuGlobalUtils::GetWorkArea(m_ptAnchor);
    CPoint corner = m_ptAnchor - CSize(GetExStyle() & WS_EX_LAYOUTRTL ? size.cx : 0, 0);
    // At the screen's edge it opens to the other side of an upright bar. Over the button, which is still held, the
    // release would choose something.
    CRect free(work.right - 1, 0, work.left, 0);
    if (!IsUpright()) {
        GetOwnerBar()->GetWindowRect(&free);
    }
    if (corner.x + size.cx > work.right) {
        corner.x = free.left - size.cx;
    } else if (corner.x < work.left) {
        corner.x = free.right;
    }
    if (corner.y + size.cy > work.bottom) {
        corner.y -= size.cy + (m_pOwnerButton ? m_pOwnerButton->rect.Height() + 2 * GetBorder() : 0);
    }
    SetWindowPos(nullptr, std::max(corner.x, work.left), std::max(corner.y, work.top), size.cx, size.cy, kPlaceOnly);
}

void CZavuDropDownFrame::OnSize(UINT, int width, int height) {
    if (const int border = GetBorder(); m_wndToolbar.m_hWnd) {
        m_wndToolbar.SetWindowPos(nullptr, border, border, width - 2 * border, height - 2 * border, kPlaceOnly);
    }
}

BOOL CZavuDropDownFrame::OnEraseBkgnd(CDC* dc) {
    CRect client;
    GetClientRect(&client);
    dc->FillSolidRect(client, GlobalData().clrBarFace);
    return TRUE;
}

void CZavuDropDownFrame::OnPaint() {
    CPaintDC dc(this);
    CRect client;
    GetClientRect(&client);
    const int border = GetBorder();
    CZavuVisualManager::GetInstance()->OnDrawFloatingToolbarBorder(&dc, &m_wndToolbar, client,
                                                                   CRect(border, border, border, border));
}

void CZavuDropDownFrame::OnActivateApp(BOOL active, DWORD) {
    if (!active && !CZavuToolBar::bCustomizeMode) {
        PostMessage(WM_CLOSE);
    }
}

void CZavuDropDownFrame::OnDestroy() {
    if (m_pOpen == this) {
        m_pOpen = nullptr;
        WatchInputForMenus(CZavuPopupMenus::GetActiveMenu() != nullptr);
    }
    if (CZavuDropDownToolbarButton* const button = std::exchange(m_pOwnerButton, nullptr)) {
        button->OnFrameClosed();
    }
    CMiniFrameWnd::OnDestroy();
}
