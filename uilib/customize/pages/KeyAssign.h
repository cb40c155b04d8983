#pragma once

#include "platform/app/controls/Edit.h"
#include "platform/windows/input/Accelerator.h"

/// An edit that takes a shortcut instead of text, and shows its name. The parent hears of each change as of typing.
class CKeyAssign : public CEdit {
    DECLARE_DYNAMIC(CKeyAssign)

public:
    /// A whole shortcut, not only Ctrl, Shift or Alt.
    BOOL IsKeyDefined() const { return m_bIsDefined; }
    const ACCEL& GetKey() const { return m_key; }
    void SetCommand(WORD command) { m_key.cmd = command; }
    void ClearKey();
    /// `bit`: FSHIFT, FCONTROL or FALT.
    void SetModifierFlag(BYTE bit, BOOL on) {
        m_key.fVirt = static_cast<BYTE>(on ? m_key.fVirt | bit : m_key.fVirt & ~bit);
    }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnKillFocus(CWnd* next);
    DECLARE_MESSAGE_MAP()

private:
    /// False: the key is for the dialog.
    bool TakeKey(const MSG& message);

    BOOL m_bIsDefined = FALSE;
    ACCEL m_key{};
    bool m_bIsArmed = false;  ///< there was a click or a key since it got the focus
};
