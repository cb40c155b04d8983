/*
 * Puts together the text of "commit.bat", which loads the scripts with osql, one after the other,
 * and then asks the database whether all is there. `CommitBatch::text` joins fixed pieces and
 * generated ones, and the pieces work together through batch variables: "script" names the one
 * being loaded, "result" becomes the exit code, "asked" tells that somebody sits in front of the
 * window. They also share the labels "bulk", "ended", "before" and "loaded", so the order in which
 * they are joined is part of the logic.
 */
#include "export/CommitBatch.h"

#include "engine/values/Unicode.h"
#include "export/LoadingSteps.h"

namespace exporting {

namespace {

// These lines do nothing when the batch runs; they are for whoever opens it. Each line of the
// result needs its own "rem", however the literals are split here, or cmd would run it as a
// command.
constexpr std::string_view usage =
    "rem Loads the scripts of this folder into an empty database:\r\n"
    "rem     commit.bat SERVER DATABASE [LOGIN [PASSWORD]]\r\n"
    "rem A server with a port stands in quotes, as in \"HOST,1433\". What is not given is asked for. Without a login, "
    "the\r\n"
    "rem Windows account is used.\r\n"
    "rem What the server refuses is left out, and named at the end. Run once more for the same database, this loads "
    "what\r\n"
    "rem is not there yet, also after it was cut short; with /bulk in front of the server, it begins at the bulk "
    "files.\r\n"
    "rem The exit code is 0 only when all is there. The database then keeps a note that it has these scripts: the "
    "property\r\n"
    "rem \"Recovered ...\" of its schema dbo, which may be dropped. While it is there, they are not loaded again, and "
    "the exit\r\n"
    "rem code is 2.\r\n"
    "rem A password shows while it is typed, and while this runs other users of the machine can see one that stands "
    "in the\r\n"
    "rem command. To avoid both, set the variable OSQLPASSWORD before, and give the login only.\r\n";

/// Names and the password pass through variables and the loader's own environment variable, so that no character in
/// them is taken for a command, and nothing of them is stored.
constexpr std::string_view head =
    "setlocal EnableExtensions DisableDelayedExpansion\r\n"
    "set \"result=0\"\r\n"
    "set \"errorlevel=\"\r\n"
    "set \"asked=\"\r\n"
    "set \"resume=\"\r\n"
    "if /i \"%~1\"==\"/bulk\" set \"resume=1\"\r\n"
    "if defined resume shift /1\r\n"
    "set \"server=%~1\"\r\n"
    "set \"database=%~2\"\r\n"
    "set \"login=%~3\"\r\n"
    "set \"password=%~4\"\r\n"
    "if defined password set \"OSQLPASSWORD=%password%\"\r\n"
    "if defined server goto haveServer\r\n"
    "set \"asked=1\"\r\n"
    "set /p \"server=Server: \"\r\n"
    "set /p \"login=Login (empty for the Windows account): \"\r\n"
    ":haveServer\r\n"
    "if not defined database set /p \"database=Database: \"\r\n"
    "set \"account=-E\"\r\n"
    "if not defined login goto haveAccount\r\n"
    "set account=-U \"%login%\"\r\n"
    "if not defined OSQLPASSWORD set /p \"OSQLPASSWORD=Password (it shows): \"\r\n"
    ":haveAccount\r\n"
    "pushd \"%~dp0\"\r\n";

/// Double-clicked, the window would close before anybody has read it.
constexpr std::string_view end =
    "if %result%==0 echo Done.\r\n"
    "popd\r\n"
    "if defined asked pause\r\n"
    "exit /b %result%\r\n";

// One call of osql as a line of the batch. The variables are filled in when the batch runs, so
// `head` must have set them. No password appears here, since osql takes it from OSQLPASSWORD; "-n"
// keeps line numbers and prompts out of the output.
std::string loader(std::string_view arguments) {
    return "osql %account% -S \"%server%\" -d \"%database%\" -n " + std::string(arguments) + "\r\n";
}

/// A loader that is called off or crashes ends with a negative code, which "if errorlevel 1" doesn't see.
constexpr std::string_view endUnlessLoaded = "if not %errorlevel%==0 goto ended\r\n";

/// Without "-b", which would end the loading at the first error.
std::string loadScript(std::string_view name) {
    // "script" is set before the loader starts, so that after a jump to "ended" it still names the
    // script that broke off. "-I" switches quoted identifiers on, which osql leaves off by itself.
    const std::string file(name);
    return "set \"script=" + file + "\"\r\necho " + file + "\r\n" + loader("-I -i \"" + file + '"') +
           std::string(endUnlessLoaded);
}

/// A key or a name may be refused where the new database compares texts otherwise.
std::string adviseCollation(const std::string& collation) {
    // Only a remark for the reader, who makes the database himself. The check while loading comes
    // from `checkCollation`.
    return "rem The recovered database had this collation:\r\n"
           "rem     CREATE DATABASE ... COLLATE " +
           collation + "\r\n";
}

std::string checkCollation(const std::string& collation) {
    // "-b" turns the raised error into an exit code that the next line sees. Another collation
    // doesn't end the run: with somebody at the window it waits for Enter, otherwise it goes on
    // after the message.
    return loader("-b -Q \"IF CONVERT(varchar(128), DATABASEPROPERTYEX(DB_NAME(), 'Collation')) <> '" + collation +
                  "' RAISERROR ('The recovered database had the collation " + collation +
                  ". This one has another: names and keys may clash that did not before.', 16, 1)\"") +
           "if errorlevel 1 if defined asked set /p \"answer=Press Enter to go on, or close this window. \"\r\n";
}

/// The server opens the bulk files itself, by the path that it is told.
std::string loadBulkFiles(const LoadingSteps& steps) {
    // "%folder%" goes through `setBulkFolder` as plain text and is replaced only when the batch
    // runs, by the folder in which it then lies. Single quotes are doubled before that, as a text
    // in SQL needs: "C:\it's\" becomes "C:\it''s\". "script" is set already here, so that a
    // failure to set the folder is also reported under the bulk script's name.
    return "set \"script=" + std::string(CommitBatch::bulkScript) +
           "\"\r\n"
           "set \"folder=%~dp0\"\r\n"
           "set \"folder=%folder:'=''%\"\r\n" +
           loader("-b -I -Q \"" + engine::toUtf8(steps.setBulkFolder(u"%folder%")) + '"') +
           std::string(endUnlessLoaded) + loadScript(CommitBatch::bulkScript);
}

/// A loader that loses its connection may end as if nothing had happened. So the database is asked whether all is
/// there.
std::string loadResult(const LoadingSteps& steps, bool hasBulkFiles, std::u16string_view mark) {
    // "script" is cleared first, so at "ended" it is defined only if a loader broke off and jumped
    // there. With the answer of the check this gives four ways: all there and no script, done; all
    // there but a script broke off, "before" with result 2; not all there and a script, stopped;
    // not all there and none, something was refused. The last two set result 1.
    std::string text = "set \"script=\"\r\n" + loader("-I -i \"" + std::string(CommitBatch::resultScript) + '"') +
                       ":ended\r\n" + loader("-b -Q \"" + engine::toUtf8(steps.checkLoaded(mark)) + '"') +
                       "if %errorlevel%==0 if defined script goto before\r\n"
                       "if %errorlevel%==0 goto loaded\r\n"
                       "set \"result=1\"\r\n"
                       "if defined script echo Stopped: %script% could not be loaded to its end. Where a reason stands "
                       "above, mend that first. Then run this once more to go on from there.\r\n"
                       "if defined script goto loaded\r\n"
                       "echo Not everything could be loaded: what the server refused is named above.\r\n"
                       "echo Run this once more to try again what is not there. A table that has triggers by now gets "
                       "no more rows: for\r\n"
                       "echo these, begin anew in an empty database. The table " +
                       engine::toUtf8(steps.tableName()) +
                       " remembers what is done: drop it when nothing\r\n"
                       "echo is left to load.\r\n";
    // Stands behind the jump for a script that broke off, so the hint shows only where the run
    // came to its end and something was refused.
    if (hasBulkFiles) {
        text +=
            "echo The server reads the bulk files (*.dat) itself, from this folder's path on its own machine.\r\n"
            "echo If it runs on another machine, copy this folder there. Then, for the same database:\r\n"
            "echo     commit.bat /bulk SERVER DATABASE [LOGIN [PASSWORD]]\r\n";
    }
    // A script that ends early in a database that has them all can only have refused to load them again.
    return text +
           "goto loaded\r\n"
           ":before\r\n"
           "set \"result=2\"\r\n"
           "echo Nothing was loaded: this database got these scripts before, and may have changed since.\r\n"
           ":loaded\r\n";
}

// Makes a text fit for an unquoted "echo", where signs such as & or > would be read as part of a
// command and % as a variable. "Shop & Co" becomes "Shop _ Co". Letters outside ASCII are replaced
// too, so the batch needs no particular code page to show the line.
std::string harmless(std::u16string_view text) {
    std::string shown;
    for (const char16_t unit : text) {
        const bool isKept = (unit >= u'0' && unit <= u'9') || (unit >= u'A' && unit <= u'Z') ||
                            (unit >= u'a' && unit <= u'z') ||
                            std::u16string_view(u" -_.,:").find(unit) != std::u16string_view::npos;
        // The cast loses nothing, as all units that are kept are ASCII.
        shown += isKept ? static_cast<char>(unit) : '_';
    }
    return shown;
}

// With the result at 1, `end` leaves out "Done." and the exit code tells of the gap, even if all
// the scripts were loaded.
std::string warning(std::string_view text) {
    return "echo " + std::string(text) + " See " + std::string(CommitBatch::logFile) + ".\r\nset \"result=1\"\r\n";
}

}  // namespace

// The order of the pieces is the order of the run. A new piece that calls osql must come after
// `head`, and one that loads a script before `loadResult`.
std::string CommitBatch::text() const {
    std::string text = "@echo off\r\n";
    if (!title.empty()) {
        text += "echo " + harmless(title) + "\r\n";
    }
    text += usage;
    text += collation.empty() ? "" : adviseCollation(collation);
    // Besides the variables, this clears one named "errorlevel", which would hide the real exit
    // codes, and goes to the batch's own folder, where the scripts are found by their bare names.
    text += head;
    // With "/bulk" the collation check and the scripts of tables and rows are passed over; the
    // bulk files, the objects and the result still follow.
    text += "if defined resume goto bulk\r\n";
    text += collation.empty() ? "" : checkCollation(collation);
    for (const std::string& script : scripts) {
        text += loadScript(script);
    }
    // Written even without bulk files, because the jump above always names this label and cmd
    // would end the batch if it were not there.
    text += ":bulk\r\n";
    if (hasBulkFiles) {
        text += loadBulkFiles(steps);
    }
    if (hasObjects) {
        text += loadScript(objectScript);
    }
    text += loadResult(steps, hasBulkFiles, mark);
    // Has to follow `loadResult`, whose ways all end at "loaded": put before it, the warning would
    // be jumped over.
    if (saving == Saving::Stopped) {
        text += warning("The saving was stopped before its end: these scripts are not the whole database.");
    } else if (saving == Saving::Lossy) {
        text +=
            warning("These scripts lack a part of the database, or may lack one: not all of the backup is certain.");
    }
    return text += end;
}

}  // namespace exporting
