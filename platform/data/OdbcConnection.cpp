/*
 * Connects to a database server through an ODBC driver and runs batches on it, without letting a
 * silent server hold up the caller. open and execute hand their work to await, which runs it on a
 * thread of its own if there is a callback to ask, and otherwise directly. Both threads share the
 * Session with the driver's handles, so it lives until the last of them lets go. Failures become
 * DatabaseErrors in Session::check; those from connecting pass through explain, which finds out
 * whether less protection would help.
 */
#include "platform/data/OdbcConnection.h"

#include <sys/socket.h>

#include <algorithm>
#include <exception>
#include <filesystem>
#include <future>
#include <iomanip>
#include <set>
#include <sstream>
#include <thread>

#include "platform/data/ConnectionString.h"
#include "platform/data/OdbcDriver.h"

namespace data {

namespace {

using std::chrono::milliseconds;
constexpr milliseconds pause{10};
/// How long a server may take to stop a batch before it is left alone.
constexpr milliseconds longestCancel{500};
/// In bytes. A server may say as much as it likes; what follows is not even looked at.
constexpr std::size_t longestReason = 4000;

// The casts between the two types, here and in Session::check, rely on this.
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
            // Joins a surrogate pair: D83D DE00 gives 0x10000 + 0xF400 + 0x200, which is 1F600.
            // The increment of i skips the second half.
            code = 0x10000 + ((code - 0xD800) << 10) + (text[++i] - 0xDC00u);
        }
        if (code < 0x80) {
            out += static_cast<char>(code);
            continue;
        }
        const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        // The shift yields the marker bits for the number of bytes that follow. For U+20AC more is
        // 2, the marker E0 and the first byte E2; the loop then adds 82 and AC, six bits each.
        out += static_cast<char>((0xFF00 >> (more + 1) & 0xFF) | code >> 6 * more);
        for (int rest = more; rest-- > 0;) {
            out += static_cast<char>(0x80 | (code >> 6 * rest & 0x3F));
        }
    }
    return out;
}

std::u16string braced(std::u16string_view value) {
    const bool isDoubled = OdbcDriver::get().doublesBraces;
    // Without doubling, the driver would take "};" for the end of the value and read the rest as
    // further settings, so such values are refused. With doubling, a}b is passed as {a}}b}.
    if (!isDoubled && value.find(u"};") != std::u16string_view::npos) {
        throw DatabaseError("Names and passwords with \"};\" in them can't be passed to the server.", 0, false);
    }
    std::u16string out = u"{";
    for (const char16_t unit : value) {
        out.append(isDoubled && unit == u'}' ? 2 : 1, unit);
    }
    return out + u"}";
}

/// Everything but the server itself.
std::u16string loginSettings(const ConnectionString& settings, bool isIntegrated) {
    const auto value = [&](std::initializer_list<std::u16string_view> names) {
        return settings.find(names).value_or(std::u16string());
    };
    std::u16string out = u"TDS_Version=7.3;ClientCharset=UTF-8;APP=Zedaduvo;";
    if (const std::u16string database = value({u"Initial Catalog", u"Database"}); !database.empty()) {
        out += u"Database=" + braced(database) + u";";
    }
    if (isIntegrated) {
        return out + u"Trusted_Connection=Yes;";
    }
    return out + u"UID=" + braced(value({u"User ID", u"UID"})) + u";PWD=" + braced(value({u"Password", u"PWD"})) + u";";
}

/// The driver has numbers of its own for what never reached a server.
bool isOfServer(int code) {
    constexpr int firstOfDriver = 20000, lastOfDriver = 20999;
    return code != 0 && (code < firstOfDriver || code > lastOfDriver);
}

/// The driver's own words call every server by the name of another maker's.
std::string sentence(std::string reason) {
    // The order counts, because the first prefix can hide one of the others: "Unable to connect:
    // Adaptive Server is unavailable" loses its start, then becomes "The server is unavailable"
    // and gets its full stop below.
    for (const auto& [words, plain] : {std::pair<std::string_view, std::string_view>{"Unable to connect: ", ""},
                                       {"Adaptive Server", "The server"},
                                       {"TDS server", "The server"}}) {
        if (reason.starts_with(words)) {
            reason.replace(0, words.size(), plain);
        }
    }
    return reason.ends_with('.') ? reason : reason + '.';
}

/// The numbers of this program's connections to other machines.
std::set<int> networkSockets() {
    std::set<int> sockets;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd", error)) {
        const int number = std::stoi(entry.path().filename().string());
        sockaddr_storage address{};
        socklen_t size = sizeof address;
        // Fails for files and for sockets without a peer, which drops them; the families leave out
        // local sockets. If the directory can't be read, the error code keeps that quiet and the
        // set stays empty.
        if (::getpeername(number, reinterpret_cast<sockaddr*>(&address), &size) == 0 &&
            (address.ss_family == AF_INET || address.ss_family == AF_INET6)) {
            sockets.insert(number);
        }
    }
    return sockets;
}

/// How to connect. Belongs to the thread that does so, which may outlive the wish.
struct Access {
    explicit Access(const ConnectionString& settings)
        : name(toUtf8(settings.find({u"Data Source", u"Server"}).value_or(std::u16string()))),
          server(ServerAddress::parse(name)),
          isIntegrated(!settings.find({u"Integrated Security"}).value_or(std::u16string()).empty()),
          login(loginSettings(settings, isIntegrated)) {}

    // Members are initialised in the order they are declared here: server is parsed from name, and
    // login depends on isIntegrated, so these must not change places.
    std::string name;
    ServerAddress server;
    bool isIntegrated;
    std::u16string login;
    Protection protection = Protection::Certified;
    std::chrono::seconds timeout{};
};

/// Says which server it was, and why. For all that goes wrong between the first word and the login, the driver has the
/// same few words.
[[noreturn]] void explain(const Access& access, const DatabaseError& error) {
    const std::string server = "The server \"" + access.name + "\" ";
    // A number of the server's own proves that it was reached and has answered, so its words are
    // passed on and no weaker protection is proposed.
    if (isOfServer(error.code())) {
        throw DatabaseError(server + "refused the connection. " + sentence(error.what()), error.code(), false);
    }
    constexpr int notAgreed = 20002;
    // The driver's one number covers several causes, so the server is asked separately. No value
    // means that it gave no answer to go by, which counts as not reached.
    const std::optional<bool> isEncryptionOffered =
        error.code() == notAgreed ? access.server.offersEncryption(access.timeout) : std::nullopt;
    if (!isEncryptionOffered) {
        throw DatabaseError(server + "could not be reached. " + sentence(error.what()), error.code(), true);
    }
    // Tested before the protection, as connecting with less of it would not get an account without
    // a ticket any further.
    if (access.isIntegrated && !OdbcDriver::hasTicket()) {
        throw DatabaseError(server +
                                "was reached, but the account of this machine can't log in: it has no Kerberos ticket. "
                                "Get one with \"kinit\", or use a login of the server.",
                            error.code(), false);
    }
    const std::string secrets = access.isIntegrated ? "all rows" : "the password and all rows";
    if (!*isEncryptionOffered && access.protection != Protection::None) {
        throw Unprotected(server + "offers no encryption. Anybody on the way to it could read " + secrets + ".",
                          Protection::None);
    }
    // Only Certified leads here to a new proposal. If the caller then tries Encrypted and fails
    // again, the plain error below comes out, so the same question is not asked twice.
    if (access.protection == Protection::Certified) {
        throw Unprotected(server +
                              "can't prove who it is: this machine does not trust its certificate for that name, "
                              "as is usual for one that a server made itself. "
                              "Somebody on the way could pretend to be the server, and would get " +
                              secrets + ".",
                          Protection::Encrypted);
    }
    throw DatabaseError(server + "was reached, but broke off before the login was done.", error.code(), true);
}

}  // namespace

/// The driver's handles. A thread that waits for a deaf server keeps them alive.
class OdbcConnection::Session {
public:
    // The sockets are noted before the driver connects; cutOff later takes those that have been
    // added since for the driver's own.
    Session() : driver_(OdbcDriver::get()), foreignSockets_(networkSockets()) {
        driver_.allocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &environment_);
        driver_.setEnvAttr(environment_, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3), 0);
        driver_.allocHandle(SQL_HANDLE_DBC, environment_, &connection_);
    }

    ~Session() {
        // Handles go in the reverse order of their making: the statement belongs to the
        // connection, and the connection to the environment.
        if (statement_ != SQL_NULL_HSTMT) {
            driver_.freeHandle(SQL_HANDLE_STMT, statement_);
        }
        driver_.disconnect(connection_);
        driver_.freeHandle(SQL_HANDLE_DBC, connection_);
        driver_.freeHandle(SQL_HANDLE_ENV, environment_);
    }

    Session(const Session&) = delete;
    Session& operator=(const Session&) = delete;

    void connect(const Access& access) {
        const auto seconds = static_cast<std::uintptr_t>(access.timeout.count());
        // A login timeout counts only if it is set before the connection is made.
        driver_.setConnectAttr(connection_, SQL_ATTR_LOGIN_TIMEOUT, reinterpret_cast<SQLPOINTER>(seconds),
                               SQL_IS_UINTEGER);
        const std::u16string settings = OdbcDriver::noteServer(access.server, access.protection) + access.login;
        SQLHSTMT statement = SQL_NULL_HSTMT;
        try {
            check(
                driver_.driverConnect(connection_, nullptr, units(settings), static_cast<SQLSMALLINT>(settings.size()),
                                      nullptr, 0, nullptr, SQL_DRIVER_NOPROMPT),
                SQL_HANDLE_DBC, connection_);
            check(driver_.allocHandle(SQL_HANDLE_STMT, connection_, &statement), SQL_HANDLE_DBC, connection_);
        } catch (const DatabaseError& error) {
            explain(access, error);
        }
        // Published only when the connection stands. Another thread that calls cancel thus sees
        // either no handle or one that is ready for use.
        statement_ = statement;
    }

    void execute(const std::u16string& batch) {
        SQLRETURN result = driver_.execDirect(statement_, units(batch), static_cast<SQLINTEGER>(batch.size()));
        // Errors of later statements come with the later results.
        while (SQL_SUCCEEDED(result)) {
            result = driver_.moreResults(statement_);
        }
        // SQL_NO_DATA is the regular end, after the last result. Anything else that stopped the
        // loop is an error of one of the statements.
        if (result != SQL_NO_DATA) {
            check(result, SQL_HANDLE_STMT, statement_);
        }
        driver_.freeStmt(statement_, SQL_CLOSE);
    }

    /// Asks the server to stop.
    void cancel() {
        // While the connection is still being made there is no statement and this does nothing;
        // await then has to fall back on cutOff.
        if (statement_ != SQL_NULL_HSTMT) {
            driver_.cancel(statement_);
        }
    }

    /// Ends what the server still has to say: the thread that listens to it might do so for ever.
    void cutOff() const {
        // Shuts the sockets down but doesn't close them: a blocked read ends, while the
        // descriptors stay with the driver, which still has to close them.
        for (const int socket : networkSockets()) {
            if (!foreignSockets_.contains(socket)) {
                ::shutdown(socket, SHUT_RDWR);
            }
        }
    }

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
             text.size() < longestReason &&
             SQL_SUCCEEDED(driver_.getDiagRec(kind, handle, i, state, &native, message, std::size(message), &length));
             ++i) {
            // For a message that didn't fit, the driver reports its full length, so the length is
            // limited to what the buffer holds beside the closing zero.
            std::u16string_view words(reinterpret_cast<const char16_t*>(message),
                                      std::min<std::size_t>(static_cast<std::size_t>(length), std::size(message) - 1));
            // The driver names itself and its maker in front: "[A][B][C]The server's words".
            while (words.starts_with(u'[') && words.find(u']') != std::u16string_view::npos) {
                words.remove_prefix(words.find(u']') + 1);
            }
            // SQLSTATEs that begin with 08 are the connection errors.
            isLost = isLost || (state[0] == '0' && state[1] == '8');
            // After the reason the driver adds that it has failed, in several ways; a server may say one thing twice.
            const std::string reason = toUtf8(words);
            // The first record is taken whoever it is from, later ones only if they are the
            // server's and say something new. The code likewise settles on the first number of the
            // server: 0 followed by 18456 gives 18456.
            if (text.empty() || (isOfServer(native) && text.find(reason) == std::string::npos)) {
                (text += text.empty() ? "" : " ") += reason;
                code = isOfServer(code) ? code : native;
            }
        }
        if (kind == SQL_HANDLE_STMT) {
            SQLUINTEGER isDead = SQL_CD_FALSE;
            // A broken connection may show only here and not in the SQLSTATE. The statement is
            // closed after its records have been read, since a further call on it would discard
            // them, and can then take the next batch.
            driver_.getConnectAttr(connection_, SQL_ATTR_CONNECTION_DEAD, &isDead, 0, nullptr);
            isLost = isLost || isDead == SQL_CD_TRUE;
            driver_.freeStmt(statement_, SQL_CLOSE);
        }
        throw DatabaseError(text.empty() ? "The database server gave no reason." : text, code, isLost);
    }

    const OdbcDriver& driver_;
    const std::set<int> foreignSockets_;
    SQLHENV environment_ = SQL_NULL_HENV;
    SQLHDBC connection_ = SQL_NULL_HDBC;
    std::atomic<SQLHSTMT> statement_ = SQL_NULL_HSTMT;
};

OdbcConnection::OdbcConnection() = default;
OdbcConnection::~OdbcConnection() {
    close();
}

/// The driver blocks while the server works, so it does so on a thread of its own where someone waits.
template <class Work>
bool OdbcConnection::await(Work work, const KeepWaiting& keepWaiting) {
    // With nobody to ask, the work runs on the caller's thread and blocks until it is done.
    if (!keepWaiting) {
        work(*session_);
        return true;
    }
    // The task holds its own reference to the session and owns the work, so it can go on after
    // this object has dropped the session or is gone.
    std::packaged_task<void()> task([session = session_, work = std::move(work)] { work(*session); });
    std::future<void> end = task.get_future();
    std::thread thread(std::move(task));
    while (end.wait_for(pause) != std::future_status::ready) {
        if (keepWaiting()) {
            continue;
        }
        // A polite stop first. If the server heeds it within longestCancel, the session stays
        // usable; if not, the sockets are shut down, the thread is left to finish alone, and this
        // object gives up the session, so that a later execute finds the connection closed.
        session_->cancel();
        if (end.wait_for(longestCancel) != std::future_status::ready) {
            session_->cutOff();
            thread.detach();
            session_.reset();
            return false;
        }
        thread.join();
        try {
            end.get();
            return true;  // it was done before it heard of the stop
        } catch (const DatabaseError&) {
            return false;
        }
    }
    // Joined before get, which throws the work's exception again on this thread: destroying a
    // thread that is still joinable would end the program.
    thread.join();
    end.get();
    return true;
}

bool OdbcConnection::open(std::u16string_view connectionString, Protection protection, std::chrono::seconds timeout,
                          const KeepWaiting& keepWaiting) {
    close();
    const ConnectionString settings(connectionString);
    // Set before the attempt, so that report can also name a connection that failed.
    shownString_ = settings.withoutPassword();
    Access access(settings);
    access.protection = protection;
    access.timeout = timeout;
    session_ = std::make_shared<Session>();
    try {
        if (await([access = std::move(access)](Session& session) { session.connect(access); }, keepWaiting)) {
            // Remembered only after success, so reopen repeats the last connection that worked,
            // with the protection it had.
            settings_ = connectionString;
            protection_ = protection;
            timeout_ = timeout;
            return true;
        }
    } catch (...) {
        close();
        throw;
    }
    close();
    return false;
}

bool OdbcConnection::reopen(const KeepWaiting& keepWaiting) {
    // Passes a copy, because open assigns to settings_ from the very text it is given.
    return open(std::u16string(settings_), protection_, timeout_, keepWaiting);
}

std::string OdbcConnection::report(const DatabaseError& error) const {
    std::ostringstream text;
    // The code appears as eight hexadecimal digits: 18456 is shown as 00004818.
    text << "CADODataBase Error\n\tCode = " << std::hex << std::setw(8) << std::setfill('0')
         << static_cast<std::uint32_t>(error.code())
         << "\n\tCode meaning = " << (error.isConnectionLost() ? "connection failure" : "error of the server")
         << "\n\tSource = ODBC\n\tDescription = " << error.what() << "\nConnection String = " << toUtf8(shownString_);
    return text.str();
}

void OdbcConnection::close() {
    // Drops this object's reference only. The session disconnects when the last one goes, which
    // may be on a thread that await has left behind.
    session_.reset();
}

bool OdbcConnection::execute(std::u16string_view batch, const KeepWaiting& keepWaiting) {
    if (!session_) {
        throw DatabaseError("The connection is closed.", 0, true);
    }
    // The batch is copied, as the caller's text may be gone before a detached thread is done with
    // it.
    return await([batch = std::u16string(batch)](Session& session) { session.execute(batch); }, keepWaiting);
}

}  // namespace data
