#include "platform/data/OdbcConnection.h"

#include <dlfcn.h>
#include <sql.h>
#include <sqlext.h>
#include <sqlucode.h>

#include <exception>
#include <filesystem>
#include <future>
#include <iomanip>
#include <sstream>
#include <thread>

#include "platform/data/ConnectionString.h"

namespace data {

namespace {

using std::chrono::milliseconds;
constexpr milliseconds pause{10};
/// How long a server may take to stop a batch before it is left alone.
constexpr milliseconds longestCancel{50};

static_assert(sizeof(SQLWCHAR) == sizeof(char16_t));

SQLWCHAR* units(std::u16string_view text) {
    return const_cast<SQLWCHAR*>(reinterpret_cast<const SQLWCHAR*>(text.data()));
}

/// The text class has this too, but its names and those of the ODBC headers exclude each other.
std::string toUtf8(std::u16string_view text) {
    std::string out;
    for (std::size_t i = 0; i < text.size(); ++i) {
        char32_t code = text[i];
        if (code >= 0xD800 && code < 0xDC00 && i + 1 < text.size()) {
            code = 0x10000 + ((code - 0xD800) << 10) + (text[++i] - 0xDC00u);
        }
        if (code < 0x80) {
            out += static_cast<char>(code);
            continue;
        }
        const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        out += static_cast<char>((0xFF00 >> (more + 1) & 0xFF) | code >> 6 * more);
        for (int rest = more; rest-- > 0;) {
            out += static_cast<char>(0x80 | (code >> 6 * rest & 0x3F));
        }
    }
    return out;
}

/// Debian keeps drivers in a folder below that of the ODBC library itself. Elsewhere the driver's registered name must
/// do.
std::u16string driver() {
    constexpr std::string_view library = "libtdsodbc.so";
    Dl_info info{};
    if (dladdr(reinterpret_cast<const void*>(&SQLDriverConnectW), &info) != 0 && info.dli_fname) {
        const std::filesystem::path folder =
            std::filesystem::weakly_canonical(std::filesystem::path(info.dli_fname)).parent_path();
        for (const auto& path : {folder / "odbc" / library, folder / library}) {
            if (std::error_code error; std::filesystem::exists(path, error)) {
                return path.u16string();
            }
        }
    }
    return u"{FreeTDS}";
}

/// The driver takes everything up to "};" as it is, and knows no way to write these two characters themselves.
std::u16string braced(std::u16string_view value) {
    if (value.find(u"};") != std::u16string_view::npos) {
        throw DatabaseError("Names and passwords with \"};\" in them can't be passed to the server.", 0, false);
    }
    return u"{" + std::u16string(value) + u"}";
}

/// "(local)", "server\instance" and "server,port" in the driver's terms.
std::u16string serverSettings(std::u16string server) {
    if (server.starts_with(u"tcp:")) {
        server.erase(0, 4);
    }
    std::u16string port;
    if (const std::size_t comma = server.find(u','); comma != std::u16string::npos) {
        port = server.substr(comma + 1);
        server.resize(comma);
    }
    const std::size_t instance = server.find(u'\\');
    if (!port.empty() && instance != std::u16string::npos) {
        server.resize(instance);  // the port says it all, and the driver takes only one of them
    }
    const std::u16string host = server.substr(0, instance);
    if (host == u"(local)" || host == u"." || host.empty()) {
        server.replace(0, host.size(), u"localhost");
    }
    std::u16string settings = u"Server=" + braced(server) + u";";
    if (!port.empty()) {
        settings += u"Port=" + braced(port) + u";";
    } else if (instance == std::u16string::npos) {
        settings += u"Port=1433;";
    }
    return settings;
}

std::u16string serverOf(const ConnectionString& settings) {
    return settings.find({u"Data Source", u"Server"}).value_or(std::u16string());
}

std::u16string driverSettings(std::u16string_view text) {
    const ConnectionString settings(text);
    const auto value = [&](std::initializer_list<std::u16string_view> names) {
        return settings.find(names).value_or(std::u16string());
    };
    std::u16string out = u"Driver=" + driver() + u";TDS_Version=7.3;ClientCharset=UTF-8;APP=Zedaduvo;";
    out += serverSettings(serverOf(settings));
    if (const std::u16string database = value({u"Initial Catalog", u"Database"}); !database.empty()) {
        out += u"Database=" + braced(database) + u";";
    }
    if (!value({u"Integrated Security"}).empty()) {
        return out + u"Trusted_Connection=Yes;";
    }
    return out + u"UID=" + braced(value({u"User ID", u"UID"})) + u";PWD=" + braced(value({u"Password", u"PWD"})) + u";";
}

/// The driver has numbers of its own for what never reached a server.
bool isOfServer(int code) {
    constexpr int firstOfDriver = 20000, lastOfDriver = 20999;
    return code != 0 && (code < firstOfDriver || code > lastOfDriver);
}

/// Which server it was, and why. The driver's own words call every server by the name of another maker's.
DatabaseError failureToConnect(std::u16string_view server, const DatabaseError& error) {
    std::string reason = error.what();
    for (const auto& [words, plain] : {std::pair<std::string_view, std::string_view>{"Unable to connect: ", ""},
                                       {"Adaptive Server", "The server"}}) {
        if (reason.starts_with(words)) {
            reason.replace(0, words.size(), plain);
        }
    }
    const char* const what = isOfServer(error.code()) ? "\" refused the connection. " : "\" could not be reached. ";
    return {"The server \"" + toUtf8(server) + what + reason + (reason.ends_with('.') ? "" : "."), error.code(),
            error.isConnectionLost()};
}

}  // namespace

/// The driver's handles. A thread that waits for a deaf server keeps them alive.
class OdbcConnection::Session {
public:
    Session() {
        SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &environment_);
        SQLSetEnvAttr(environment_, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3), 0);
        SQLAllocHandle(SQL_HANDLE_DBC, environment_, &connection_);
    }

    ~Session() {
        if (statement_ != SQL_NULL_HSTMT) {
            SQLFreeHandle(SQL_HANDLE_STMT, statement_);
        }
        SQLDisconnect(connection_);
        SQLFreeHandle(SQL_HANDLE_DBC, connection_);
        SQLFreeHandle(SQL_HANDLE_ENV, environment_);
    }

    Session(const Session&) = delete;
    Session& operator=(const Session&) = delete;

    void connect(const std::u16string& settings, std::chrono::seconds timeout) {
        const auto seconds = static_cast<std::uintptr_t>(timeout.count());
        SQLSetConnectAttr(connection_, SQL_ATTR_LOGIN_TIMEOUT, reinterpret_cast<SQLPOINTER>(seconds), SQL_IS_UINTEGER);
        check(SQLDriverConnectW(connection_, nullptr, units(settings), static_cast<SQLSMALLINT>(settings.size()),
                                nullptr, 0, nullptr, SQL_DRIVER_NOPROMPT),
              SQL_HANDLE_DBC, connection_);
        check(SQLAllocHandle(SQL_HANDLE_STMT, connection_, &statement_), SQL_HANDLE_DBC, connection_);
    }

    void execute(const std::u16string& batch) {
        SQLRETURN result = SQLExecDirectW(statement_, units(batch), static_cast<SQLINTEGER>(batch.size()));
        // Errors of later statements come with the later results.
        while (result == SQL_SUCCESS || result == SQL_SUCCESS_WITH_INFO) {
            result = SQLMoreResults(statement_);
        }
        if (result != SQL_NO_DATA) {
            check(result, SQL_HANDLE_STMT, statement_);
        }
        SQLFreeStmt(statement_, SQL_CLOSE);
    }

    void cancel() { SQLCancel(statement_); }

private:
    void check(SQLRETURN result, SQLSMALLINT kind, SQLHANDLE handle) {
        if (SQL_SUCCEEDED(result)) {
            return;
        }
        std::string text;
        int code = 0;
        bool isLost = false;
        SQLWCHAR state[6];
        SQLWCHAR message[2048];
        SQLINTEGER native = 0;
        SQLSMALLINT length = 0;
        for (SQLSMALLINT i = 1;
             SQL_SUCCEEDED(SQLGetDiagRecW(kind, handle, i, state, &native, message, std::size(message), &length));
             ++i) {
            std::u16string_view words(reinterpret_cast<const char16_t*>(message),
                                      std::min<std::size_t>(static_cast<std::size_t>(length), std::size(message) - 1));
            // The driver names itself and its maker in front: "[A][B][C]The server's words".
            while (words.starts_with(u'[') && words.find(u']') != std::u16string_view::npos) {
                words.remove_prefix(words.find(u']') + 1);
            }
            isLost = isLost || (state[0] == '0' && state[1] == '8');
            // After the reason the driver adds that it has failed, in several ways; a server may say one thing twice.
            const std::string reason = toUtf8(words);
            if (text.empty() || (isOfServer(native) && text.find(reason) == std::string::npos)) {
                (text += text.empty() ? "" : " ") += reason;
                code = isOfServer(code) ? code : native;
            }
        }
        if (kind == SQL_HANDLE_STMT) {
            SQLUINTEGER isDead = SQL_CD_FALSE;
            SQLGetConnectAttr(connection_, SQL_ATTR_CONNECTION_DEAD, &isDead, 0, nullptr);
            isLost = isLost || isDead == SQL_CD_TRUE;
            SQLFreeStmt(statement_, SQL_CLOSE);
        }
        throw DatabaseError(text.empty() ? "The database server gave no reason." : text, code, isLost);
    }

    SQLHENV environment_ = SQL_NULL_HENV;
    SQLHDBC connection_ = SQL_NULL_HDBC;
    SQLHSTMT statement_ = SQL_NULL_HSTMT;
};

OdbcConnection::OdbcConnection() = default;
OdbcConnection::~OdbcConnection() {
    close();
}

/// The driver blocks while the server works, so it does so on a thread of its own where someone waits.
template <class Work>
bool OdbcConnection::await(Work work, const KeepWaiting& keepWaiting) {
    if (!keepWaiting) {
        work(*session_);
        return true;
    }
    std::packaged_task<void()> task([session = session_, work = std::move(work)] { work(*session); });
    std::future<void> end = task.get_future();
    std::thread thread(std::move(task));
    while (end.wait_for(pause) != std::future_status::ready) {
        if (keepWaiting()) {
            continue;
        }
        session_->cancel();
        if (end.wait_for(longestCancel) != std::future_status::ready) {
            thread.detach();
            session_.reset();
            return false;
        }
        thread.join();
        return false;
    }
    thread.join();
    end.get();
    return true;
}

void OdbcConnection::open(std::u16string_view connectionString, std::chrono::seconds timeout,
                          const KeepWaiting& keepWaiting) {
    close();
    session_ = std::make_shared<Session>();
    shownString_ = ConnectionString(connectionString).withoutPassword();
    try {
        await([settings = driverSettings(connectionString),
               timeout](Session& session) { session.connect(settings, timeout); },
              keepWaiting);
    } catch (const DatabaseError& error) {
        session_.reset();
        throw failureToConnect(serverOf(ConnectionString(connectionString)), error);
    } catch (...) {
        session_.reset();
        throw;
    }
}

std::string OdbcConnection::report(const DatabaseError& error) const {
    std::ostringstream text;
    text << "CADODataBase Error\n\tCode = " << std::hex << std::setw(8) << std::setfill('0')
         << static_cast<std::uint32_t>(error.code())
         << "\n\tCode meaning = " << (error.isConnectionLost() ? "connection failure" : "error of the server")
         << "\n\tSource = ODBC\n\tDescription = " << error.what() << "\nConnection String = " << toUtf8(shownString_);
    return text.str();
}

void OdbcConnection::close() {
    session_.reset();
}

bool OdbcConnection::execute(std::u16string_view batch, const KeepWaiting& keepWaiting) {
    if (!session_) {
        throw DatabaseError("The connection is closed.", 0, true);
    }
    return await([batch = std::u16string(batch)](Session& session) { session.execute(batch); }, keepWaiting);
}

}  // namespace data
