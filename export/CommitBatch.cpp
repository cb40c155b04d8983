#include "export/CommitBatch.h"

namespace exporting {

namespace {

/// The head of commit.bat. Names and the password pass through variables and the loader's own environment variable, so
/// that no character in them is taken for a command, and nothing of them is stored.
constexpr std::string_view head =
    "@echo off\r\n"
    "rem Loads the scripts of this folder into an empty database:\r\n"
    "rem     commit.bat SERVER DATABASE [LOGIN [PASSWORD]]\r\n"
    "rem What is not given is asked for. Without a login, the Windows account is used.\r\n"
    "rem With /bulk in front of the server, an earlier run goes on that failed at the bulk files.\r\n"
    "setlocal EnableExtensions DisableDelayedExpansion\r\n"
    "set \"result=0\"\r\n"
    "set \"resume=\"\r\n"
    "if /i \"%~1\"==\"/bulk\" set \"resume=1\"\r\n"
    "if defined resume shift /1\r\n"
    "set \"server=%~1\"\r\n"
    "set \"database=%~2\"\r\n"
    "set \"login=%~3\"\r\n"
    "set \"password=%~4\"\r\n"
    "if defined password set \"OSQLPASSWORD=%password%\"\r\n"
    "if defined server goto haveServer\r\n"
    "set /p \"server=Server: \"\r\n"
    "set /p \"login=Login (empty for the Windows account): \"\r\n"
    ":haveServer\r\n"
    "if not defined database set /p \"database=Database: \"\r\n"
    "set \"account=-E\"\r\n"
    "if not defined login goto haveAccount\r\n"
    "set account=-U \"%login%\"\r\n"
    "if not defined OSQLPASSWORD set /p \"OSQLPASSWORD=Password: \"\r\n"
    ":haveAccount\r\n"
    "pushd \"%~dp0\"\r\n"
    "if defined resume goto bulk\r\n";

constexpr std::string_view end =
    "if %result%==0 echo Done.\r\n"
    "popd\r\n"
    "exit /b %result%\r\n"
    ":bulkFailed\r\n"
    "echo The server reads the bulk files (*.dat) itself, from this folder's path on its own machine.\r\n"
    "echo If it runs on another machine, copy this folder there. All before the bulk files is loaded already.\r\n"
    "echo To go on from here, in the same database: commit.bat /bulk SERVER DATABASE [LOGIN [PASSWORD]]\r\n"
    ":failed\r\n"
    "echo Stopped: %script% could not be loaded.\r\n"
    "popd\r\n"
    "exit /b 1\r\n";

std::string loader(std::string_view arguments) {
    return "osql %account% -S \"%server%\" -d \"%database%\" -n " + std::string(arguments) + "\r\n";
}

std::string loadScript(std::string_view name) {
    const std::string file(name);
    return "set \"script=" + file + "\"\r\necho " + file + "\r\n" + loader("-b -I -i \"" + file + '"') +
           "if errorlevel 1 goto failed\r\n";
}

/// The server opens the bulk files itself, by the path that it is told.
std::string loadBulkFiles() {
    const std::string procedure(CommitBatch::bulkProcedure);
    return loadScript(CommitBatch::bulkScript) +
           "set \"script=the bulk files\"\r\n"
           "set \"folder=%~dp0\"\r\n"
           "set \"folder=%folder:'=''%\"\r\n" +
           loader("-b -I -Q \"EXEC " + procedure + " N'%folder%'; DROP PROCEDURE " + procedure + '"') +
           "if errorlevel 1 goto bulkFailed\r\n";
}

/// Without "-b", which would end the loading at the first error.
std::string loadObjects() {
    const std::string file(CommitBatch::objectScript);
    return "echo " + file + "\r\n" + loader("-I -i \"" + file + '"') +
           "if errorlevel 1 set \"result=1\"\r\n"
           "if %result%==1 echo Not all objects could be created: see above. Tables and rows are loaded.\r\n";
}

std::string warning(std::string_view text) {
    return "echo " + std::string(text) + " See " + std::string(CommitBatch::logFile) + ".\r\nset \"result=1\"\r\n";
}

}  // namespace

std::string CommitBatch::text() const {
    std::string text(head);
    for (const std::string& script : scripts) {
        text += loadScript(script);
    }
    text += ":bulk\r\n";
    if (hasBulkFiles) {
        text += loadBulkFiles();
    }
    if (hasObjects) {
        text += loadObjects();
    }
    if (saving == Saving::Stopped) {
        text += warning("The saving was stopped before its end: these scripts are not the whole database.");
    } else if (saving == Saving::Lossy) {
        text += warning("Not everything could be saved from the backup: these scripts are not the whole database.");
    }
    return text += end;
}

}  // namespace exporting
