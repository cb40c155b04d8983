/*
 * Switches a dialog's direct children between the library's look and the system's, and supplies
 * the brushes and text colour behind them. Enabling wraps the controls first and then tells them
 * by message; the exclusion lists are respected both there and when colours are asked for.
 */
#include "uilib/controls/DlgImpl.h"

#include <algorithm>

#include "platform/controls/StaticMessages.h"
#include "uilib/controls/ControlWrappers.h"
#include "uilib/controls/WindowClass.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"

void CZavuDlgImpl::EnableVisualManagerStyle(BOOL enable, const std::vector<UINT>* excludedIds) {
    m_bVisualManagerStyle = enable;
    // Only the first list that isn't empty counts; later ones are ignored.
    if (excludedIds && m_excludedIds.empty()) {
        m_excludedIds = *excludedIds;
    }
    // Without a window only the wish is stored, and the owner has to call again once its controls
    // exist.
    if (!m_owner.m_hWnd) {
        return;
    }
    CZavuVisualManager::AddWindow(m_owner);
    for (HWND control = ::GetTopWindow(m_owner); control; control = ::GetWindow(control, GW_HWNDNEXT)) {
        if (IsExcluded(control)) {
            continue;
        }
        // Wrapping precedes the message, since it is the wrapper that understands it. Switching
        // off wraps nothing new, but still tells the controls.
        if (enable) {
            WrapControl(control);
        }
        ::SendMessage(control, ROVA_ONSETCONTROLVMMODE, static_cast<WPARAM>(enable), 0);
    }
    if (m_owner.IsWindowVisible()) {
        m_owner.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    }
}

bool CZavuDlgImpl::IsExcluded(HWND control) const {
    return std::ranges::find(m_excludedIds, static_cast<UINT>(::GetDlgCtrlID(control))) != m_excludedIds.end() ||
           std::ranges::find(m_excludedClasses, WindowClassOf(control)) != m_excludedClasses.end();
}

// White goes before the look's own brush. Null means that the look has none, and leaves the ground
// to the usual handling.
HBRUSH CZavuDlgImpl::Ground() const {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    if (IsWhiteBackground()) {
        return static_cast<HBRUSH>(::GetStockObject(WHITE_BRUSH));
    }
    CBrush* const brush = look->GetDialogBackgroundBrush(&m_owner);
    return brush ? HBRUSH(*brush) : nullptr;
}

BOOL CZavuDlgImpl::IsWhiteBackground() const {
    return m_bWhiteBackground && !GlobalData().IsHighContrast() &&
           !CZavuVisualManager::GetInstance()->IsOwnerDrawDialogBackground();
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
    dc->SetTextColor(GlobalData().clrBarText);
    const bool isPicture = (control->GetStyle() & SS_TYPEMASK) == SS_ICON;
    // The empty brush paints nothing, so what the dialog drew stays visible behind a text. Icons
    // and buttons get the real ground.
    return isText && m_bTransparentStatics && !isPicture ? static_cast<HBRUSH>(::GetStockObject(NULL_BRUSH)) : Ground();
}

void CZavuDlgImpl::OnChangeVisualManager() {
    // Reaches direct children only, and of these the ones with a lasting CWnd, as wrapped controls
    // have.
    m_owner.SendMessageToDescendants(ROVA_CHANGEVISUALMANAGER, 0, 0, FALSE, TRUE);
}

// Undoes AddWindow, and runs even if the look was never switched on.
void CZavuDlgImpl::OnDestroy() {
    CZavuVisualManager::RemoveWindow(m_owner);
}
