#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/app/drawing/PaintDc.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/Messages.h"

/// A standard control whose face the library draws, while the control itself goes on with keys, mouse, values and
/// notifications. Dialogs switch it to the look and back with ROVA_ONSETCONTROLVMMODE.
template <class Control>
class CZavuDrawnControl : public Control {
public:
    BOOL IsVisualManagerStyle() const { return m_bThemed; }

protected:
    /// Draws the whole client area.
    virtual void OnDraw(CDC* dc) = 0;
    /// Otherwise the control draws itself.
    virtual bool IsOwnerDrawn() const { return m_bThemed; }
    virtual void Paint(CDC& dc) {
        CZavuMemDC buffer(dc, this);
        OnDraw(&buffer.GetDC());
    }

    /// The control now draws through the look, or as the system does.
    virtual void OnVisualManagerStyleChanged() { RedrawNow(); }

    void RedrawNow() { this->RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW); }
    /// What lies under the control appears anew, too.
    void RedrawInParent() {
        CWnd* const parent = this->GetParent();
        CRect place;
        this->GetWindowRect(&place);
        parent->ScreenToClient(&place);
        parent->RedrawWindow(&place, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    }

    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        if (message == ROVA_ONSETCONTROLVMMODE) {
            m_bThemed = wParam != 0;
            OnVisualManagerStyleChanged();
            *result = 0;
            return TRUE;
        }
        const bool isPainting = message == WM_PAINT || message == WM_PRINTCLIENT || message == WM_ERASEBKGND;
        if (!isPainting || !IsOwnerDrawn()) {
            return Control::OnWndMsg(message, wParam, lParam, result);
        }
        if (message == WM_PAINT) {
            CPaintDC dc(this);
            Paint(dc);
        } else if (message == WM_PRINTCLIENT && (lParam & PRF_CLIENT) != 0) {
            Paint(*CDC::FromHandle(reinterpret_cast<HDC>(wParam)));
        }
        *result = message == WM_ERASEBKGND;
        return TRUE;
    }

    bool m_bThemed = false;
};
