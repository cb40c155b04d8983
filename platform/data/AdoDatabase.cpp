/*
 * Opens an ODBC connection and runs batches on it, turning the exceptions of the data layer into
 * FALSE and a stored text when opening, and into a _com_error when executing.
 */
#include "platform/data/AdoDatabase.h"

#include "platform/base/text/HostText.h"

BOOL CADODatabase::Open(const CString& connectionString, const data::OdbcConnection::KeepWaiting& keepWaiting) {
    lastError_.Empty();
    for (data::Protection protection = data::Protection::Certified;;) {
        try {
            return connection_.open(connectionString.View(), protection, timeout_, keepWaiting);
        } catch (const data::Unprotected& unprotected) {
            // Caught ahead of DatabaseError, its base class, which would otherwise take it and end
            // the attempt without a question.
            const CString text = FromUtf8(unprotected.what());
            if (!confirm_) {
                lastError_ = text;
                return FALSE;
            }
            if (!confirm_(text + u"\r\n\r\nDo you want to connect all the same?")) {
                return FALSE;
            }
            // The next round asks for less, and only after a yes. At None no further Unprotected
            // comes, so the loop ends.
            protection = unprotected.best();
        } catch (const data::DatabaseError& error) {
            lastError_ = FromUtf8(error.what());
            return FALSE;
        }
    }
}

void CADODatabase::Execute(const CString& statements) {
    try {
        connection_.execute(statements.View());
    } catch (const data::DatabaseError& error) {
        lastError_ = FromUtf8(error.what());
        throw _com_error(E_FAIL, lastError_);
    }
}
