#pragma once

#include "platform/app/controls/Edit.h"

class CZavuAppointment;

/// The box in which an appointment's text is edited in place. Enter, Tab and the loss of the focus keep the text,
/// Escape drops it. The appointment owns the box.
class CZavuAppointmentEdit : public CEdit {
public:
    explicit CZavuAppointmentEdit(CZavuAppointment* appointment) : m_pAppointment(appointment) {}

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnFocusLost();
    DECLARE_MESSAGE_MAP()

    CZavuAppointment* m_pAppointment;
};
