#include "platform/app/dialogs/DataExchange.h"

#include <utility>

#include "platform/app/core/Wnd.h"
#include "platform/base/Exception.h"

namespace {

/// The dialog whose values move right now.
HWND exchanging = nullptr;

}  // namespace

BOOL CWnd::IsExchangingData() const {
    return exchanging == m_hWnd;
}

BOOL CWnd::UpdateData(BOOL saveAndValidate) {
    CDataExchange exchange(this, saveAndValidate);
    struct Silence {
        explicit Silence(HWND dialog) : former(std::exchange(exchanging, dialog)) {}
        ~Silence() { exchanging = former; }
        HWND former;
    } silence(m_hWnd);
    try {
        DoDataExchange(&exchange);
        return TRUE;
    } catch (const CUserException&) {
        // The user has been told what is wrong.
        return FALSE;
    }
}

HWND CDataExchange::PrepareCtrl(int id) {
    lastControl_ = ::GetDlgItem(m_pDlgWnd->m_hWnd, id);
    lastIsEdit_ = false;
    if (!lastControl_) {
        if (!m_pDlgWnd->m_hWnd) {
            // Closed while its values were under way: there is nothing to tell the user.
            throw CUserException();
        }
        throw CNotSupportedException();
    }
    return lastControl_;
}

HWND CDataExchange::PrepareEditCtrl(int id) {
    const HWND control = PrepareCtrl(id);
    lastIsEdit_ = true;
    return control;
}

void CDataExchange::Fail() {
    if (m_bSaveAndValidate && lastControl_) {
        ::SetFocus(lastControl_);
        if (lastIsEdit_) {
            constexpr UINT kSelectText = 0x00B1;
            ::SendMessage(lastControl_, kSelectText, 0, -1);
        }
    }
    throw CUserException();
}
