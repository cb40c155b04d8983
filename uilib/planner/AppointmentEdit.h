#pragma once

#include "platform/app/controls/Edit.h"

class CZavuAppointment;

/// The box in which an appointment's text is edited in place. Enter, Tab and the loss of the focus keep the text,
/// Escape drops it. The appointment owns the box.
class CZavuAppointmentEdit : public CEdit {
public:
    explicit CZavuAppointmentEdit(CZavuAppointment* appointment) : m_pAppointment(appointment) {}

    BOOL PreTranslateMessage(MSG* message) override;

    /// With the caret behind it.
    void ShowText(const CString& text);
    /// Since the text was shown.
    bool IsChanged() const;

protected:
    void OnFocusLost();
    DECLARE_MESSAGE_MAP()

    CZavuAppointment* m_pAppointment;
    CString m_strShown;  ///< as the box holds it, which may be less than it was given
};
