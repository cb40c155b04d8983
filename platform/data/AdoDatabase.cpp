#include "platform/data/AdoDatabase.h"

#include "platform/base/text/HostText.h"

BOOL CADODatabase::Open(const CString& connectionString) {
    lastError_.Empty();
    try {
        connection_.open(connectionString.View(), timeout_);
        return TRUE;
    } catch (const data::DatabaseError& error) {
        lastError_ = FromUtf8(error.what());
        return FALSE;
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
