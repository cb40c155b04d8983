#pragma once

#include "platform/app/dialogs/MessageBox.h"

/// What long work is running.
extern bool g_bBusy;         ///< a backup is opened, something is shown, or saved
extern bool g_bListLoading;  ///< rows or a script are being shown
extern bool g_bSaving;
/// What the user is told and asked about it. It waits for no answer: messages close when it ends.
extern CMessageSubject g_workMessages;

/// Sets a mark for as long as the work lasts, whichever way it ends.
class CWorkScope {
public:
    explicit CWorkScope(bool& mark) : m_mark(mark), m_former(mark) { m_mark = true; }
    ~CWorkScope() { m_mark = m_former; }
    CWorkScope(const CWorkScope&) = delete;
    CWorkScope& operator=(const CWorkScope&) = delete;

private:
    bool& m_mark;
    bool m_former;
};
