#pragma once

#include <sql.h>
#include <sqlext.h>
#include <sqlucode.h>

#include <string>

#include "platform/data/DatabaseError.h"
#include "platform/data/ServerAddress.h"

namespace data {

/// The functions of Debian's ODBC driver for the server, without the ODBC library in front of them: that one never
/// comes back from collecting the reasons of a refused login when one of them is long.
class OdbcDriver {
public:
    /// Throws `DatabaseError` where the driver is not installed.
    static const OdbcDriver& get();

    decltype(&::SQLAllocHandle) allocHandle;
    decltype(&::SQLFreeHandle) freeHandle;
    decltype(&::SQLSetEnvAttr) setEnvAttr;
    decltype(&::SQLSetConnectAttr) setConnectAttr;
    decltype(&::SQLGetConnectAttr) getConnectAttr;
    decltype(&::SQLDriverConnectW) driverConnect;
    decltype(&::SQLDisconnect) disconnect;
    decltype(&::SQLExecDirectW) execDirect;
    decltype(&::SQLMoreResults) moreResults;
    decltype(&::SQLFreeStmt) freeStmt;
    decltype(&::SQLCancel) cancel;
    decltype(&::SQLGetDiagRecW) getDiagRec;

    /// How a connection's settings have a "}" within braces: newer drivers want it doubled, others take it as it is.
    bool doublesBraces;

    /// Notes where to connect to, and how safely; answers the setting by which the driver finds it.
    static std::u16string noteServer(const ServerAddress& server, Protection protection);

    /// Whether the account that runs the program has a ticket to log in with.
    static bool hasTicket();

private:
    OdbcDriver();

    bool refusesSingleBrace() const;
};

}  // namespace data
