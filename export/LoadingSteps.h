#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// What scripts say beside their statements, so that a refused one costs itself and nothing else.
///
/// Each object that a script makes, and each stretch of rows, is a step with a number. While the scripts are loaded, a
/// table in the database remembers which steps are done. It tells whose rows may come in (those of tables that these
/// scripts made), what is left when they are loaded once more, and at the end what was refused. Then it is dropped.
///
/// What is to be passed over is switched off for the session: the loading program sends all, the server runs nothing.
namespace exporting::steps {

inline constexpr int scriptsBegin = -1000;  // downwards: that the script of this number has come to its end
inline constexpr int bulkFolder = -1;       // has the folder of the bulk files for its name
inline constexpr int whoseSteps = -2;       // has the name of the scripts' folder as it was saved

/// At the start of every script. `folder` tells its steps from those of other scripts, which another load may have left
/// behind. `before` is the script that must have come to its end, or 0.
std::vector<std::u16string> beginScript(std::u16string_view folder, int before, std::string_view nameBefore);
std::u16string endScript(int script);

/// Before the statements of an object. Until `done` runs, it counts as refused.
std::u16string begin(int step, std::u16string_view name);
/// Between two of them: what follows a refused one is passed over.
std::u16string proceed();
/// In place of a refused statement, while `name` tells what is lost by that.
std::u16string instead(int step, std::u16string_view name, std::u16string_view statement);
std::u16string done(int step);
/// Behind whatever may have been passed over.
std::u16string end();

/// Before a stretch of rows. They come in once, and only into a table that step `table` made and that has no trigger
/// yet.
std::u16string beginRows(int table, std::u16string_view quotedTable, int step);
/// Before a bulk file, which is loaded whole or not at all: only into such a table, while it is empty.
std::u16string beginBulk(int table);
/// The second is no batch, but begins the statement that loads: some names can only stand in a text that is run, and
/// what such a text switches off is on again at its end.
std::u16string ifEmpty(std::u16string_view quotedTable);
/// Tells the server where the bulk files are. The folder comes with its quotes doubled.
std::u16string setBulkFolder(std::u16string_view folder);
/// The end of a SELECT, which gets that folder as [name].
std::u16string fromBulkFolder();
/// After all rows of a table: how many of them the server didn't take.
std::u16string countRows(int table, std::u16string_view quotedTable, std::uint64_t rows);
/// Lets the next run begin anew with the stretches `first` to `last` where the table is still empty.
std::u16string retryRows(std::u16string_view quotedTable, int first, int last);

/// Names all that was refused. The loading program then ends with an exit code, and the next batches are not read.
std::u16string report(std::u16string_view triggersLeftOff);
std::u16string forget();

}  // namespace exporting::steps
