#pragma once

#include <optional>

#include "platform/app/controls/Edit.h"

class CZavuAppointment;

/// The box in which an appointment's text is edited in place. Enter, Tab and another control keep the text, Escape
/// drops it. The appointment owns the box.
class CZavuAppointmentEdit : public CEdit {
public:
    explicit CZavuAppointmentEdit(CZavuAppointment* appointment) : m_pAppointment(appointment) {}

    BOOL PreTranslateMessage(MSG* message) override;

    /// With the caret behind it.
    void ShowText(const CString& text);
    /// Since the text was shown or stored.
    bool IsChanged() const;
    /// It has become the appointment's, instead of `former`.
    void NoteStored(const CString& former);
    /// What Escape brings back; none: nothing has been stored yet.
    const std::optional<CString>& GetFormerText() const { return m_strFormer; }
    CZavuAppointment* GetAppointment() const { return m_pAppointment; }
    void SetAppointment(CZavuAppointment* appointment) { m_pAppointment = appointment; }

protected:
    void OnFocusLost();
    DECLARE_MESSAGE_MAP()

    CZavuAppointment* m_pAppointment;
    CString m_strShown;  ///< as the box holds it, which may be less than it was given
    std::optional<CString> m_strFormer;
};
