/*
 * Wraps the up-down control in thin calls that send it messages; range, position and buddy are
 * kept by the control, and no copy is held here. The names without 32 lead to the 32-bit calls, so
 * both families work on the same values.
 */
#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/controls/ranges/UpDownMessages.h"

/// Two arrows that step a number, mostly that of the edit beside them.
class CSpinButtonCtrl : public CWnd {
    DECLARE_DYNAMIC(CSpinButtonCtrl)

public:
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(UPDOWN_CLASS, nullptr, style, rect, parent, id);
    }

    void SetRange(short lower, short upper) { SetRange32(lower, upper); }
    // The up arrow moves towards upper, even when upper is the smaller number.
    void SetRange32(int lower, int upper) { SendMessage(UDM_SETRANGE32, static_cast<WPARAM>(lower), upper); }
    void GetRange32(int& lower, int& upper) const {
        SendMessage(UDM_GETRANGE32, reinterpret_cast<WPARAM>(&lower), reinterpret_cast<LPARAM>(&upper));
    }
    int SetPos32(int position) { return static_cast<int>(SendMessage(UDM_SETPOS32, 0, position)); }
    int SetPos(int position) { return SetPos32(position); }
    // A position of 0 can be real, so it takes *failed, nonzero on error, to tell a failure apart.
    int GetPos32(BOOL* failed = nullptr) const {
        return static_cast<int>(SendMessage(UDM_GETPOS32, 0, reinterpret_cast<LPARAM>(failed)));
    }
    int GetPos() const { return GetPos32(); }
    // Answers the former buddy, not the new one.
    CWnd* SetBuddy(CWnd* buddy) {
        return FromHandle(reinterpret_cast<HWND>(
            SendMessage(UDM_SETBUDDY, reinterpret_cast<WPARAM>(buddy ? buddy->m_hWnd : nullptr))));
    }
    CWnd* GetBuddy() const { return FromHandle(reinterpret_cast<HWND>(SendMessage(UDM_GETBUDDY))); }
};
