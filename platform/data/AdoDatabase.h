#pragma once

#include "platform/base/text/String.h"
#include "platform/base/variants/ComError.h"
#include "platform/data/OdbcConnection.h"

/// A connection to a live server, as the application holds it.
class CADODatabase {
public:
    /// Seconds for connecting, since the caller's window stands still meanwhile; 0 = as long as the system waits.
    void SetTimeout(int seconds) { timeout_ = std::chrono::seconds(seconds); }

    /// Closes an open connection first. On failure FALSE, and the reason is the last error text.
    BOOL Open(const CString& connectionString);
    BOOL IsOpen() const { return connection_.isOpen(); }
    void Close() { connection_.close(); }

    /// Runs statements that give no records. Throws a _com_error.
    void Execute(const CString& statements);

    /// What the server or the driver said last, never with a password. Empty when nothing failed.
    CString GetLastErrorText() const { return lastError_; }

    data::OdbcConnection& connection() { return connection_; }

private:
    data::OdbcConnection connection_;
    std::chrono::seconds timeout_{15};
    CString lastError_;
};
