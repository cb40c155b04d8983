#pragma once

#include "platform/base/text/String.h"
#include "platform/base/variants/ComError.h"
#include "platform/data/OdbcConnection.h"

/// A connection to a live server, as the application holds it.
class CADODatabase {
public:
    /// Seconds for connecting; 0 = as long as the system waits.
    void SetTimeout(int seconds) { timeout_ = std::chrono::seconds(seconds); }

    /// Who is asked whether to go on where the server can't prove who it is, or offers no encryption. Gets the whole
    /// question. Nobody: such servers are refused.
    using Confirm = std::function<bool(const CString& question)>;
    void SetConfirm(Confirm confirm) { confirm_ = std::move(confirm); }

    /// Closes an open connection first. On failure FALSE, and the reason is the last error text; that is empty when it
    /// was given up, by `keepWaiting` or by the answer to a question.
    BOOL Open(const CString& connectionString, const data::OdbcConnection::KeepWaiting& keepWaiting = {});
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
    Confirm confirm_;
    CString lastError_;
};
