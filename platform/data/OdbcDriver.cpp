#include "platform/data/OdbcDriver.h"

#include <dlfcn.h>
#include <gnu/libc-version.h>
#include <sys/mman.h>
#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <filesystem>

namespace data {

namespace {

/// Debian keeps drivers in a folder below that of the other libraries. Elsewhere they lie among these.
void* loadDriver() {
    Dl_info info{};
    if (dladdr(reinterpret_cast<const void*>(&gnu_get_libc_version), &info) != 0 && info.dli_fname) {
        const auto folder = std::filesystem::weakly_canonical(info.dli_fname).parent_path() / "odbc";
        if (void* const driver = dlopen((folder / "libtdsodbc.so").c_str(), RTLD_NOW | RTLD_LOCAL)) {
            return driver;
        }
    }
    for (const char* const name : {"libtdsodbc.so", "libtdsodbc.so.0"}) {
        if (void* const driver = dlopen(name, RTLD_NOW | RTLD_LOCAL)) {
            return driver;
        }
    }
    throw DatabaseError("The ODBC driver for the server is not installed (package tdsodbc).", 0, false);
}

/// How certificates are checked, the driver takes from a file only, whose path it takes from the environment only. This
/// one has no place on a disk, and is known before there are other threads that might read the environment.
const int settingsFile = [] {
    const int file = ::memfd_create("driver-settings", MFD_CLOEXEC);
    ::setenv("FREETDSCONF", ("/proc/self/fd/" + std::to_string(file)).c_str(), 1);
    return file;
}();

}  // namespace

OdbcDriver::OdbcDriver() {
    void* const library = loadDriver();
    const auto find = [library](auto& function, const char* name) {
        function = reinterpret_cast<std::remove_reference_t<decltype(function)>>(dlsym(library, name));
        if (!function) {
            throw DatabaseError("The ODBC driver for the server lacks " + std::string(name) + ".", 0, false);
        }
    };
    find(allocHandle, "SQLAllocHandle");
    find(freeHandle, "SQLFreeHandle");
    find(setEnvAttr, "SQLSetEnvAttr");
    find(setConnectAttr, "SQLSetConnectAttr");
    find(getConnectAttr, "SQLGetConnectAttr");
    find(driverConnect, "SQLDriverConnectW");
    find(disconnect, "SQLDisconnect");
    find(execDirect, "SQLExecDirectW");
    find(moreResults, "SQLMoreResults");
    find(freeStmt, "SQLFreeStmt");
    find(cancel, "SQLCancel");
    find(getDiagRec, "SQLGetDiagRecW");
    doublesBraces = refusesSingleBrace();
}

bool OdbcDriver::refusesSingleBrace() const {
    SQLHANDLE environment = nullptr;
    SQLHANDLE connection = nullptr;
    allocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &environment);
    setEnvAttr(environment, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3), 0);
    allocHandle(SQL_HANDLE_DBC, environment, &connection);
    // That the server is missing, it only complains of when it could read all.
    std::u16string settings = u"Server=;UID={a}b};";
    driverConnect(connection, nullptr, reinterpret_cast<SQLWCHAR*>(settings.data()),
                  static_cast<SQLSMALLINT>(settings.size()), nullptr, 0, nullptr, SQL_DRIVER_NOPROMPT);
    SQLWCHAR state[6] = {};
    getDiagRec(SQL_HANDLE_DBC, connection, 1, state, nullptr, nullptr, 0, nullptr);
    freeHandle(SQL_HANDLE_DBC, connection);
    freeHandle(SQL_HANDLE_ENV, environment);
    return state[0] == u'H';
}

const OdbcDriver& OdbcDriver::get() {
    static const OdbcDriver driver;
    return driver;
}

std::u16string OdbcDriver::noteServer(const ServerAddress& server, Protection protection) {
    // Each connection has a name of its own, and all stay there: one that was given up may still be about to look for
    // its server, and would take a name that is gone for that of a machine, without any protection.
    static std::atomic<int> count = 0;
    const std::string name = "server" + std::to_string(++count);
    std::string text = "[" + name + "]\nhost = " + server.host + "\n";
    text += server.instance.empty() ? "port = " + std::to_string(server.port) : "instance = " + server.instance;
    text += protection == Protection::None ? "\nencryption = request\n" : "\nencryption = require\n";
    if (protection == Protection::Certified) {
        text += "ca file = system\ncheck certificate hostname = yes\n";
    }
    if (::write(settingsFile, text.data(), text.size()) != static_cast<ssize_t>(text.size())) {
        throw DatabaseError("There is no memory left for the connection's settings.", 0, false);
    }
    return u"Servername=" + std::u16string(name.begin(), name.end()) + u";";
}

bool OdbcDriver::hasTicket() {
    // As its header declares it, which needs a package of its own. The driver brings the library along.
    using AcquireCredential = std::uint32_t(std::uint32_t * minor, void* name, std::uint32_t seconds, void* mechanisms,
                                            int usage, void** credential, void** actual, std::uint32_t* left);
    using ReleaseCredential = std::uint32_t(std::uint32_t * minor, void** credential);
    constexpr int toInitiate = 1;
    void* const library = dlopen("libgssapi_krb5.so.2", RTLD_NOW | RTLD_LOCAL);
    auto* const acquire = library ? reinterpret_cast<AcquireCredential*>(dlsym(library, "gss_acquire_cred")) : nullptr;
    auto* const release = library ? reinterpret_cast<ReleaseCredential*>(dlsym(library, "gss_release_cred")) : nullptr;
    std::uint32_t minor = 0;
    void* credential = nullptr;
    if (!acquire || !release || acquire(&minor, nullptr, 0, nullptr, toInitiate, &credential, nullptr, nullptr) != 0) {
        return false;
    }
    release(&minor, &credential);
    return true;
}

}  // namespace data
