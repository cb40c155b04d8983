/*
 * Holds the look, layout and life of a dialog-like window on behalf of its owner. Wishes for the
 * look, the backstage and a layout may come before the window exists: they are stored, `OnCreate`
 * ties the layout to the window, and `OnInitDialog` repeats the rest once the controls are there.
 * Painting follows the same flags, so the ground filled behind the controls and the brush handed
 * to them agree. Each change of size then goes through `AdjustControlsLayout`, which moves the
 * size grip before the controls.
 */
#include "uilib/controls/dialogs/DlgImpl.h"

#include <algorithm>

#include "platform/app/dialogs/PropertyPage.h"
#include "platform/app/dialogs/PropertySheet.h"
#include "platform/controls/simple/StaticMessages.h"
#include "uilib/controls/WindowClass.h"
#include "uilib/controls/dialogs/ControlWrappers.h"
#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/controls/dialogs/Direction.h"
#include "uilib/controls/dialogs/StaticLayout.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/themes/VisualManager.h"

// ---- the look ----

void CZavuDlgImpl::EnableVisualManagerStyle(BOOL enable, BOOL nonClient, const std::vector<UINT>* excludedIds) {
    m_bVisualManagerStyle = enable;
    m_bNonClient = nonClient;
    if (excludedIds) {
        // Exclusions add up from call to call and are never taken out here. That is why
        // `OnInitDialog` can repeat the wish without passing them again.
        m_excludedIds.insert(m_excludedIds.end(), excludedIds->begin(), excludedIds->end());
    }
    if (!m_owner.m_hWnd) {
        return;
    }
    CZavuVisualManager::AddWindow(m_owner);
    for (HWND control = ::GetTopWindow(m_owner); control; control = ::GetWindow(control, GW_HWNDNEXT)) {
        if (IsExcluded(control)) {
            continue;
        }
        // Wrapping comes before the message, so that a new wrapper already receives it. Switching
        // the look off removes no wrappers; they are only told the new mode.
        if (enable) {
            WrapControl(control);
        }
        ::SendMessage(control, ROVA_ONSETCONTROLVMMODE, static_cast<WPARAM>(enable), 0);
    }
    UpdateNonClientArea();
    if (m_owner.IsWindowVisible()) {
        m_owner.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    }
}

bool CZavuDlgImpl::IsExcluded(HWND control) const {
    // Controls that share a number are excluded together.
    return std::ranges::find(m_excludedIds, static_cast<UINT>(::GetDlgCtrlID(control))) != m_excludedIds.end() ||
           std::ranges::find(m_excludedClasses, WindowClassOf(control)) != m_excludedClasses.end();
}

void CZavuDlgImpl::EnableBackstageMode() {
    m_bBackstageMode = true;
    // Makes `OnCtlColor` answer texts with the brush from `Ground` instead of drawing the parent's
    // background under them.
    m_bTransparentStatics = false;
    m_bWhiteBackground = CZavuVisualManager::GetInstance()->IsDialogBackgroundPlain();
    if (m_owner.m_hWnd) {
        m_owner.SendMessageToDescendants(ROVA_ONSETCONTROBACKSTAGEMMODE, 0, 0, FALSE);
    }
}

static bool MayBeWhite() {
    return !GlobalData().IsHighContrast() && !CZavuVisualManager::GetInstance()->IsOwnerDrawDialogBackground();
}

BOOL CZavuDlgImpl::FillBackground(CDC* dc) {
    CRect client;
    m_owner.GetClientRect(&client);
    if (m_bBackstageMode) {
        CZavuMemDC buffer(*dc, &m_owner);
        CZavuVisualManager::GetInstance()->OnEraseDialogBackground(&buffer.GetDC(), &m_owner, client);
        // The picture is left out in high contrast, where it could make the page hard to read. The
        // page's ground is painted by then, so TRUE is right without it.
        if (m_rectPicture.IsRectEmpty() || GlobalData().IsHighContrast()) {
            return TRUE;
        }
        if (m_pPicture) {
            m_pPicture->DrawInRect(&buffer.GetDC(), m_rectPicture, 0);
        } else if (auto* const dialog = dynamic_cast<CZavuDialog*>(&m_owner)) {
            dialog->OnDrawBackgroundArea(&buffer.GetDC(), m_rectPicture);
        }
        return TRUE;
    }
    if (m_bWhiteBackground && MayBeWhite()) {
        dc->FillSolidRect(&client, RGB(255, 255, 255));
        return TRUE;
    }
    return CZavuVisualManager::GetInstance()->OnFillDialogBackground(dc, &m_owner, client);
}

HBRUSH CZavuDlgImpl::Ground() const {
    // The same condition as in `FillBackground`; if the two differ, controls stand out as patches
    // on the dialog. A stock brush needs no deleting.
    if (m_bWhiteBackground && MayBeWhite()) {
        return static_cast<HBRUSH>(::GetStockObject(WHITE_BRUSH));
    }
    CBrush* const brush = CZavuVisualManager::GetInstance()->GetDialogBackgroundBrush(&m_owner);
    return brush ? HBRUSH(*brush) : nullptr;
}

HBRUSH CZavuDlgImpl::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    // Check boxes, radio buttons and group boxes ask like texts do.
    if (kind != CTLCOLOR_STATIC || IsExcluded(*control)) {
        return nullptr;
    }
    const CString windowClass = WindowClassOf(*control);
    const bool isText = windowClass == u"Static";
    if (!isText && windowClass != u"Button") {
        return nullptr;
    }
    dc->SetBkMode(TRANSPARENT);
    if (m_bVisualManagerStyle) {
        dc->SetTextColor(GlobalData().clrBarText);
    }
    // The style bits mean something else for a button: BS_AUTOCHECKBOX is 3, like SS_ICON. That
    // changes nothing, as every button gets the ground anyway.
    const bool isPicture = (control->GetStyle() & SS_TYPEMASK) == SS_ICON;
    if (!isText || isPicture || !m_bTransparentStatics) {
        return Ground();
    }
    // Nobody else would take a former text away.
    GlobalData().DrawParentBackground(control, dc, nullptr);
    // The parent's background has just been drawn, and a real brush would paint over it.
    return static_cast<HBRUSH>(::GetStockObject(NULL_BRUSH));
}

// ---- layout ----

BOOL CZavuDlgImpl::EnableLayout(BOOL enable, const CRuntimeClass* layoutClass, BOOL sizeGrip) {
    // The former layout is gone even when the call fails afterwards, so FALSE leaves the owner
    // without one.
    m_pLayout.reset();
    if (!enable) {
        return TRUE;
    }
    layoutClass = layoutClass ? layoutClass : RUNTIME_CLASS(CZavuStaticLayout);
    // Guards the `static_cast` below, which checks nothing itself.
    if (!layoutClass->IsDerivedFrom(RUNTIME_CLASS(CZavuControlsLayout))) {
        return FALSE;
    }
    m_pLayout.reset(static_cast<CZavuControlsLayout*>(layoutClass->CreateObject()));
    m_bSizeGrip = sizeGrip;
    return m_pLayout != nullptr;
}

void CZavuDlgImpl::MakeResizable() {
    CRect rect;
    // The client size is taken before the styles change and turned into a window size after, so
    // the thicker frame grows outwards. If a client area of 300 by 200 needs a window of 316 by
    // 239, the window gets that size, and it becomes the least one for tracking.
    m_owner.GetClientRect(&rect);
    m_owner.ModifyStyle(DS_MODALFRAME, WS_POPUP | WS_THICKFRAME);
    m_owner.CalcWindowRect(&rect);
    // SWP_FRAMECHANGED is needed for the new border styles to take effect.
    m_owner.SetWindowPos(nullptr, 0, 0, rect.Width(), rect.Height(),
                         SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED | SWP_NOOWNERZORDER);
    // A sheet has no size of its own before its pages are there.
    if (!dynamic_cast<CPropertySheet*>(&m_owner)) {
        m_sizeMinTrack = rect.Size();
    }
}

void CZavuDlgImpl::AdjustControlsLayout() {
    if (!m_pLayout) {
        return;
    }
    // Both the old and the new place of the grip are repainted, or a growing window would keep the
    // old picture. With a client area of 400 by 300 and scroll bars 17 wide, the grip covers (383,
    // 283) to (400, 300). An empty rectangle means no grip, for drawing and hit testing alike.
    m_owner.InvalidateRect(&m_rectSizeGrip);
    m_rectSizeGrip.SetRectEmpty();
    if (m_bSizeGrip && !IsChild() && !m_owner.IsZoomed()) {
        m_owner.GetClientRect(&m_rectSizeGrip);
        m_rectSizeGrip.left = m_rectSizeGrip.right - ::GetSystemMetrics(SM_CXVSCROLL);
        m_rectSizeGrip.top = m_rectSizeGrip.bottom - ::GetSystemMetrics(SM_CYHSCROLL);
        m_owner.InvalidateRect(&m_rectSizeGrip);
    }
    m_pLayout->AdjustLayout();
}

void CZavuDlgImpl::DrawSizeGrip(CDC* dc) {
    if (!m_rectSizeGrip.IsRectEmpty()) {
        CZavuVisualManager::GetInstance()->OnDrawDialogSizeGrip(dc, &m_owner, m_rectSizeGrip);
    }
}

void CZavuDlgImpl::OnGetMinMaxInfo(MINMAXINFO* limits) const {
    // The system would let such a window cover the bars of the desktop.
    if (!IsChild() && (m_frame.IsInUse() || (m_owner.GetStyle() & WS_CAPTION) != WS_CAPTION)) {
        m_frame.LimitToWorkArea(*limits);
    }
    // A zero size means that none has been set, as for a sheet before its pages are there.
    if (m_pLayout && m_sizeMinTrack.cx > 0 && m_sizeMinTrack.cy > 0) {
        limits->ptMinTrackSize = {m_sizeMinTrack.cx, m_sizeMinTrack.cy};
    }
}

// ---- life ----

CZavuDlgImpl::~CZavuDlgImpl() = default;

int CZavuDlgImpl::OnCreate() {
    FollowProgramDirection(m_owner);
    if (!m_pLayout) {
        return 0;
    }
    if (!m_pLayout->Create(&m_owner)) {
        m_pLayout.reset();
        // The layout is dropped first, so nothing later uses one that has no window.
        return -1;
    }
    if (!IsChild()) {
        MakeResizable();
    }
    if (dynamic_cast<CPropertySheet*>(&m_owner) || dynamic_cast<CPropertyPage*>(&m_owner)) {
        return 0;
    }
    // The controls stay apart as they were designed.
    CRect client;
    m_owner.GetClientRect(&client);
    // `MakeResizable` has kept the client size, so this is still the designed one.
    m_pLayout->SetMinSize(client.Size());
    return 0;
}

void CZavuDlgImpl::OnInitDialog() {
    if (m_bVisualManagerStyle) {
        EnableVisualManagerStyle(TRUE, m_bNonClient);
    }
    if (m_bBackstageMode) {
        EnableBackstageMode();
    }
}

void CZavuDlgImpl::OnDestroy() {
    // Goes first, while the window still has a place to save. Clearing the flag afterwards lets
    // the same object restore a place for its next window.
    SavePlacement();
    m_bPlacementRestored = false;
    m_frame.Forget();
    CZavuVisualManager::RemoveWindow(m_owner);
}
