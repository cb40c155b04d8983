/*
 * Writes a database as a chain of SQL scripts, in which the opening of each one after the schema
 * names the script before it: schema, data files, bulk script, objects, result. `begin` has to
 * come first, since it sets the steps that all openings are made from. `make` notes in `madeIn_`
 * the step that makes an object, and `writeTable` looks it up to tie the rows to their table. What
 * is made goes into a running hash, `contents_`, which `finish` turns into the mark of the whole
 * set. Until then `room_` keeps disk space for what can be written only at the end, with
 * `commit.bat` behind all scripts.
 */
#include "export/ScriptFolder.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <functional>
#include <utility>

#include "engine/values/Unicode.h"
#include "export/BulkFile.h"
#include "export/CommitBatch.h"
#include "export/LoadingSteps.h"
#include "export/ShortLines.h"
#include "export/SqlText.h"

namespace exporting {

namespace {

constexpr std::u16string_view byteOrderMark = u"\uFEFF";

std::string dateText(const engine::DateTime& date, const char* format) {
    char text[64];
    std::snprintf(text, sizeof text, format, date.year, date.month, date.day, date.hour, date.minute, date.second);
    return text;
}

std::u16string titleOf(const engine::BackupSet& set) {
    const std::u16string title = u"Database " + set.databaseName + (set.name.empty() ? u"" : u", backup " + set.name);
    // A year of 0 stands for a date that isn't known, and the title then ends before it.
    return set.date.year == 0
               ? title
               : title + u", as of " + engine::toUtf16(dateText(set.date, "%04d-%02d-%02d %02d:%02d:%02d"));
}

/// What a folder's name can't have where the scripts are loaded, and what a code page there may make a quote of, which
/// would end an argument of the loading program.
bool isUnfitForName(char16_t unit) {
    constexpr std::u16string_view unfit =
        u"\\/"
        u":*?\"<>|"
        u"\u02B9\u02BA\u02BB\u02BC\u02BD\u02C8\u02DD\u030D\u030E\u2018\u2019\u201A\u201B\u201C\u201D\u201E\u201F\u2032"
        u"\u2033\u2035\u2036\uFF02\uFF07";
    return unit < u' ' || unit == u'\x7F' || unfit.find(unit) != unfit.npos;
}

/// Of the backup's name, as much as fits into `room` bytes.
std::string fitForName(const std::string& name, std::size_t room) {
    // Characters are replaced and cut in UTF-16, but the room counts UTF-8 bytes, so the text is
    // converted anew after each cut.
    std::u16string text = engine::toUtf16(name);
    std::ranges::replace_if(text, isUnfitForName, u'_');
    std::string fit = engine::toUtf8(text);
    while (fit.size() > room) {
        // A low surrogate at the end goes together with its high one, as half a pair is no
        // character.
        const bool isPair = text.size() > 1 && (text.back() & 0xFC00) == 0xDC00;
        text.resize(text.size() - (isPair ? 2 : 1));
        fit = engine::toUtf8(text);
    }
    return fit;
}

/// Who may not read the backup may not read what comes out of it. Files take this from their folder.
mode_t rightsLike(const std::filesystem::path& backup, const std::filesystem::path& parent) {
    constexpr mode_t owner = 0700, readAndWrite = 0066, read = 0044, everybody = 0006;
    struct stat status {};
    if (::stat(backup.c_str(), &status) != 0) {
        return owner;  // it is gone by now
    }
    // A backup with 0640 leaves 0040 here and gives a folder with 0750, in which `ScriptFile` then
    // makes files with 0640.
    mode_t others = status.st_mode & readAndWrite;
    struct stat above {};
    // Below a folder with the set-group-ID bit a new folder gets the group of its parent,
    // otherwise that of the process.
    const bool isGroupOfParent = ::stat(parent.c_str(), &above) == 0 && (above.st_mode & S_ISGID) != 0;
    // The folder may belong to another group than the backup, to which that is as strange as to everybody.
    if (status.st_gid != (isGroupOfParent ? above.st_gid : ::getegid())) {
        // The group gets what everybody has: of 0640 nothing is left and the folder has 0700,
        // while 0644 leads to 0755.
        others = (others & everybody) | (others & everybody) << 3;
    }
    return owner | others | (others & read) >> 2;  // who may read a folder's names may also open it
}

std::filesystem::path makeFolder(const std::filesystem::path& parent, const std::filesystem::path& backup,
                                 const engine::DateTime& asOf) {
    // Encrypted home folders take no more, and where the scripts are loaded a whole path has 260.
    constexpr std::size_t longestName = 143;
    // Enough for an underscore and five digits, as in "_99999".
    constexpr std::size_t longestNumber = 6;
    const std::time_t now = std::time(nullptr);
    std::tm day{};
    localtime_r(&now, &day);
    char date[16];
    std::strftime(date, sizeof date, "%Y-%m-%d", &day);
    const std::string start = "Recovered_BAK_";
    const std::string end =
        '_' + std::string(date) + (asOf.year != 0 ? dateText(asOf, "_as-of-%04d-%02d-%02d-%02d%02d%02d") : "");
    // The start takes 14 bytes and the day with its underscore 11, so 143 - 6 - 14 - 11 = 112 are
    // left for the backup's name. A time of the backup set takes 24 more and leaves 88. Only the
    // middle is shortened, so the dates stay readable.
    const std::string name =
        start + fitForName(backup.stem().string(), longestName - longestNumber - start.size() - end.size()) + end;
    // `mkdir` itself finds out whether the name is taken, so two programs at work at once can't
    // get the same folder. The second one of a day ends in "_2".
    for (int number = 1;; ++number) {
        const std::filesystem::path path = parent / (number == 1 ? name : name + "_" + std::to_string(number));
        if (::mkdir(path.c_str(), rightsLike(backup, parent)) == 0) {
            return path;
        }
        if (errno != EEXIST) {
            throw TargetLost(std::string(std::strerror(errno)) + ": the folder " + path.string() +
                             " can't be created.");
        }
    }
}

// Numbers by which each script asks for the one before it.
constexpr int schemaScript = steps::scriptsBegin;
constexpr int bulkScript = schemaScript - 1;
constexpr int objectScript = schemaScript - 2;
constexpr int resultScript = schemaScript - 3;
// Data files count downwards from here, clear of the other scripts: "Data0.sql" has `schemaScript`
// - 10 and "Data3.sql" `schemaScript` - 13.
constexpr int firstDataScript = schemaScript - 10;

constexpr const char* schemaName = "Schema.sql";
constexpr const char* batchName = "commit.bat";

std::string dataName(std::size_t number) {
    return "Data" + std::to_string(number) + ".sql";
}

std::u16string batch(std::u16string_view statement) {
    return std::u16string(statement) + std::u16string(batchEnd);
}

/// As much as these batches will take, and what notes that they are done.
std::u16string roomOf(const std::vector<std::u16string>& batches) {
    // Counted in characters, each of which takes two bytes in the file. `objects` works out the
    // same size again to give the room back, so a script may not change while it waits in
    // `numbers_`.
    std::size_t size = 800;
    for (const std::u16string& one : batches) {
        size += one.size() + batchEnd.size();
    }
    return std::u16string(size, u' ');
}

// Writes all 16 digits, so 255 becomes 00000000000000FF. `finish` relies on this width when it
// puts the final mark over the first one.
std::u16string asMark(std::size_t number) {
    char16_t digits[] = u"0000000000000000";
    for (std::size_t place = std::size(digits) - 1; place-- > 0; number /= 16) {
        digits[place] = u"0123456789ABCDEF"[number % 16];
    }
    return digits;
}

}  // namespace

ScriptFolder::ScriptFolder(const std::filesystem::path& parent, const std::filesystem::path& backup, Options options)
    : options_(options), path_(makeFolder(parent, backup, options.asOf)) {}

void ScriptFolder::begin(const engine::Database& database) {
    title_ = titleOf(database.set());
    const engine::Collation& collation = database.catalogue().collation;
    // A collation with the number 0 has no name to ask for.
    collation_ = collation.number != 0 ? collation.name() : "";
    steps_ = LoadingSteps::besideObjectsOf(database.catalogue());
}

std::u16string ScriptFolder::textOf(const LoadingSteps::Opening& opening) const {
    // The byte order mark has to be the first thing in the file. For the schema this text is made
    // twice, at the opening and in `finish`, and must come out equally long both times.
    std::u16string text =
        std::u16string(byteOrderMark) + batch(LoadingSteps::sessionOptions(opening.script != bulkScript));
    for (const std::u16string& statement : steps_.beginScript(opening)) {
        text += batch(statement);
    }
    return text;
}

std::unique_ptr<ScriptFile> ScriptFolder::open(const std::string& name, const LoadingSteps::Opening& opening) const {
    auto file = std::make_unique<ScriptFile>(path_ / name);
    file->write(textOf(opening));
    // The opening counts as whole at once, so taking back a failed part can't take it along.
    file->markWhole();
    return file;
}

LoadingSteps::Opening ScriptFolder::behindData(int script) const {
    // The open file counts too: with two complete ones and one open, the script asks for
    // "Data2.sql". `openData` calls this while none is open, so a new data file asks for the one
    // before it and not for itself.
    const std::size_t files = dataFiles_.size() + (data_ ? 1 : 0);
    return files == 0
               ? LoadingSteps::Opening{script, schemaScript, schemaName}
               : LoadingSteps::Opening{script, firstDataScript - static_cast<int>(files - 1), dataName(files - 1)};
}

LoadingSteps::Opening ScriptFolder::behindRows(int script) const {
    // The bulk script asks for the data files itself, so asking for it is enough.
    return bulkTables_.empty() ? behindData(script)
                               : LoadingSteps::Opening{script, bulkScript, std::string(CommitBatch::bulkScript)};
}

ScriptFolder::Making& ScriptFolder::schema() {
    if (!schema_.file) {
        // The mark comes when all is known that it is made from.
        schema_ = {open(schemaName, {.script = schemaScript, .mark = asMark(0)}), schemaScript, steps::schemaBegin};
    }
    return schema_;
}

ScriptFolder::Making& ScriptFolder::objects() {
    if (!objects_.file) {
        // The script before this one is settled here for good. Rows have to be written by now, as
        // a data file begun later would be missing from the chain.
        objects_ = {open(std::string(CommitBatch::objectScript), behindRows(objectScript)), objectScript,
                    steps::objectsBegin};
        // These were held back until the rows were written, and now come before all other objects.
        for (const auto& [name, script] : numbers_) {
            if (room_) {
                // Gives back just what `make` reserved for this script, so that the script can
                // take its place on a full disk. In `finish` the room is already gone as a whole.
                room_->cutTo(room_->size() - bytesOf(roomOf(script.batches)).size());
            }
            write(objects_, {name}, script);
        }
    }
    return objects_;
}

void ScriptFolder::writeBatch(Making& making, std::u16string_view statement) {
    writeAsIs(making, batchForScript(statement));
}

void ScriptFolder::writeAsIs(Making& making, std::u16string_view statement) {
    making.file->write(batch(statement));
    remember(statement);
}

void ScriptFolder::remember(std::u16string_view content) {
    // The earlier hash goes in front of the new content, so the order of the statements counts as
    // well as their text.
    contents_ = std::hash<std::u16string>()(decimal(contents_) + std::u16string(content));
}

void ScriptFolder::run(Part part, std::u16string_view, std::u16string_view statement) {
    Making& making = part == Part::Schema ? schema() : objects();
    writeBatch(making, statement);
    // Such a statement belongs to no step, and stays even if what follows it is taken back.
    making.file->markWhole();
}

bool ScriptFolder::make(Part part, const Made& made, const Script& script, ErrorLog&) {
    // An empty script opens no file and gets no step.
    if (script.batches.empty()) {
        return true;
    }
    if (!room_) {
        constexpr std::size_t endsOfFiles = 32 * 1024;
        // By a name of its own: network folders keep one that was deleted for a while.
        room_ = std::make_unique<ScriptFile>(path_ / ("room for " + std::string(batchName)));
        // These are 64 KiB, as each character takes two bytes.
        room_->write(std::u16string(endsOfFiles, u' '));
    }
    if (part == Part::Numbers) {
        // The room comes first: if the disk has none, the exception leaves before the script is
        // listed, and nothing later counts on it.
        room_->write(roomOf(script.batches));
        numbers_.emplace_back(made.name, script);
    } else {
        write(part == Part::Schema ? schema() : objects(), made, script);
    }
    return true;
}

void ScriptFolder::write(Making& making, const Made& made, const Script& script) {
    // An earlier object may have failed halfway, and its beginning would still stand here. Its
    // step numbers aren't given out again.
    making.file->cutToWhole();
    // What is left out gets no step, so `madeIn_` doesn't know it.
    if (script.isLeftOut) {
        for (const std::u16string& batch : script.batches) {
            writeBatch(making, batch);
        }
        making.file->markWhole();
        return;
    }
    // Opens a step under the next free number and returns that number, which `done` needs later.
    const auto begin = [&](std::u16string_view name) {
        for (const std::u16string& batch : steps_.begin(making.nextStep, name)) {
            writeAsIs(making, batch);
        }
        return making.nextStep++;
    };
    if (!made.isThere.empty()) {
        // Has to come before `begin`, which raises `nextStep`: both must speak of the same step.
        writeAsIs(making, inShortLines(steps_.skipWhere(making.nextStep, made.isThere)));
    }
    const int step = madeIn_[made.object] = begin(made.name);
    // The last batch may only set options back, and then stands behind the end of the step, so
    // that it isn't part of it. Of three batches two are then written inside, with `proceed`
    // between them, and the third behind `end`.
    const std::size_t count = script.batches.size() - (script.restoresOptions ? 1 : 0);
    for (std::size_t i = 0; i < count; ++i) {
        if (i != 0) {
            writeAsIs(making, LoadingSteps::proceed());
        }
        writeBatch(making, script.batches[i]);
        // The plain form takes the place of the first batch alone, so it has to follow right
        // behind it, before `proceed`.
        if (i == 0 && !script.plainForm.empty()) {
            writeAsIs(making, steps_.instead(step, std::u16string(made.name) + u", " + script.lostByPlainForm,
                                             script.plainForm));
        }
    }
    writeAsIs(making, steps_.done(step));
    writeAsIs(making, LoadingSteps::end());
    if (script.restoresOptions) {
        writeBatch(making, script.batches.back());
    }
    // Each binding is a step of its own behind the object's, so an object with two bindings uses
    // up three numbers.
    for (const std::u16string& binding : script.bindings) {
        const int bound = begin(std::u16string(made.name) + u", bound to a column or type");
        writeBatch(making, binding);
        writeAsIs(making, steps_.done(bound));
        writeAsIs(making, LoadingSteps::end());
    }
    // Only now does the object count. An exception anywhere above leaves it behind the last mark,
    // where the next `cutToWhole` removes it.
    making.file->markWhole();
}

void ScriptFolder::complete(Making& making) {
    making.file->write(batch(steps_.endScript(making.script)));
    making.file->complete();
}

void ScriptFolder::openData() {
    if (!data_) {
        // Complete files alone are counted, so a file that was lost leaves its number to the next
        // one. Tables share a file that is still open.
        const std::size_t number = dataFiles_.size();
        data_ = open(dataName(number), behindData(firstDataScript - static_cast<int>(number)));
    }
}

void ScriptFolder::completeData() {
    // The file isn't on the list yet, so the length of the list is still its own number.
    data_->write(batch(steps_.endScript(firstDataScript - static_cast<int>(dataFiles_.size()))));
    // The size stands for the rows, whose text doesn't go into the hash.
    remember(decimal(data_->size()));
    // A network's disk may tell only now that it has not taken all.
    const std::unique_ptr<ScriptFile> file = std::move(data_);
    // File and names are let go before `complete` can throw. After a failure no data file is open,
    // and the next table begins a new one.
    const std::u16string tables = std::exchange(tablesInData_, {});
    try {
        file->complete();
    } catch (const TargetLost& lost) {
        throw TargetLost(lost.what() +
                         (tables.empty() ? "" : " With it go the rows of " + engine::toUtf8(tables) + '.'));
    }
    // Reached only when the file has its name, so no later script asks for one that isn't there.
    dataFiles_.push_back(file->path().filename().string());
}

bool ScriptFolder::writeBulkTable(const TableRows& rows, int step) {
    const std::string file = "Bulk" + std::to_string(bulkTables_.size());
    BulkFile bulk(path_, file, rows);
    try {
        if (!bulk.write()) {
            return false;
        }
    } catch (const FileTooLarge& tooLarge) {
        throw StatementFailed(tooLarge.what());  // which costs this table alone
    }
    // As with the data files, the size alone goes into the hash.
    remember(decimal(std::filesystem::file_size(path_ / (file + ".dat"))));
    // The folder is known when the scripts are loaded. A variable takes what EXEC can't put together.
    const std::u16string name = rows.scripts.quotedName(rows.table);
    // The path ends up inside a quoted text within the statement, so its quotes are doubled: a
    // folder "Tom's" is passed on as "Tom''s". The file's name follows directly, so a separator
    // has to be part of `[name]`.
    const std::u16string folder = u" + REPLACE([name], N'''', N'''''') + ";
    const std::u16string load =
        u"DECLARE @load nvarchar(max)\r\nSELECT @load = " +
        quotedText(LoadingSteps::ifEmpty(name) + u"BULK INSERT " + name + u" FROM '") + folder +
        quotedText(engine::toUtf16(file) + u".dat' WITH (FORMATFILE = '") + folder +
        quotedText(engine::toUtf16(file) + u".fmt'" + (rows.hasIdentity ? u", KEEPIDENTITY" : u"") +
                   u", KEEPNULLS, MAXERRORS = 1000000, TABLOCK)") +
        u"\r\n    " + steps_.fromBulkFolder() + u"\r\nEXEC (@load)";
    const std::vector<std::u16string> batches = {steps_.beginBulk(step), load, LoadingSteps::end(),
                                                 steps_.countRows(step, name, bulk.rowCount())};
    // The bulk script is written only in `finish`, so its room is set aside now. If that fails,
    // the table isn't listed and no script tries to load it. `room_` is there, since `make` sets
    // it up before it gives out a step.
    room_->write(roomOf(batches));
    bulkTables_.push_back(batches);
    return true;
}

/// The rows of one table, on their way into the data files.
class ScriptFolder::RowFiler {
public:
    RowFiler(ScriptFolder& folder, const TableRows& rows, int step)
        : folder_(folder), rows_(rows), name_(rows.scripts.quotedName(rows.table)), step_(step) {}

    // A stretch is one or more batches that the loader takes as one step. With two batches of the
    // kind Step and a last one, the first opens the stretch, `proceed` follows the first two, and
    // `stretchDone` and `end` follow the third. These statements gather in `before_` and go out in
    // front of the next text.
    void take(RowBatch& next) {
        if (stretch_ == 0) {
            beginStretch();
        }
        for (const std::u16string& problem : next.problems) {
            rows_.report(problem);
        }
        // A large row may come in several batches, of which only the one with this kind counts it.
        count_ += next.kind == RowBatch::Kind::LargeRow ? 1 : next.rows.size();
        next.text += batchEnd;
        folder_.data_->writeSoon(before_, next.text);
        before_.clear();
        if (next.kind == RowBatch::Kind::Step) {
            add(LoadingSteps::proceed());
        } else {
            // Setting `stretch_` to 0 makes the next batch open a new stretch.
            add(folder_.steps_.stretchDone(std::exchange(stretch_, 0)));
            add(LoadingSteps::end());
        }
    }

    /// All rows have come.
    void complete() {
        // Without a batch there was no opening, and nothing has to be closed or counted.
        if (isOpen()) {
            close();
            folder_.data_->write(batch(batchForScript(folder_.steps_.countRows(step_, name_, count_))));
            // Until here all rows of the table in this file can be taken back, so a table that
            // fails doesn't leave some of them behind.
            folder_.data_->markWhole();
            appendToList(folder_.tablesInData_, name_);
        }
    }

    /// How many are in files that nothing can take back.
    std::uint64_t safeCount() const { return safeCount_; }

private:
    void add(std::u16string_view statement) { (before_ += statement) += batchEnd; }
    bool isOpen() const { return taken_ != 0; }

    void beginStretch() {
        // The size is looked at between stretches only, so a file may outgrow the limit by the
        // length of one. The file may also be full of other tables' rows, and then there is
        // nothing of this table to close.
        if (folder_.data_ && folder_.data_->size() >= folder_.options_.dataFileSize) {
            if (isOpen()) {
                close();
            }
            folder_.completeData();
            // All rows counted so far now lie in complete files, out of reach of `cutToWhole`.
            safeCount_ = count_;
        }
        if (!isOpen()) {
            open();
        }
        // Tables and stretches draw from one counter that runs on through all data files, so no
        // two of them share a number.
        stretch_ = folder_.nextRows_++;
        add(folder_.steps_.beginStretch(taken_, stretch_));
        add(LoadingSteps::unlessDone());
    }

    void open() {
        folder_.openData();
        taken_ = folder_.nextRows_++;
        add(inShortLines(folder_.steps_.beginRows(step_, name_, taken_)));
        // Waits in `before_` like the statement above it, and reaches the file with the first
        // rows.
        switchNumbers(u" ON");
    }

    void close() {
        // Has to come before `taken_` is cleared, as the switch asks for that step. A session can
        // have IDENTITY_INSERT on for one table only, so the next table couldn't get its numbers
        // without this.
        switchNumbers(u" OFF");
        taken_ = 0;
        // `write` empties the queue first, so this ends up behind the last rows.
        folder_.data_->write(std::exchange(before_, {}));
    }

    void switchNumbers(std::u16string_view state) {
        if (rows_.hasIdentity) {
            add(folder_.steps_.unlessTaken(taken_));
            add(batchForScript(u"SET IDENTITY_INSERT " + name_ + std::u16string(state)));
            add(LoadingSteps::end());
        }
    }

    ScriptFolder& folder_;
    const TableRows& rows_;
    const std::u16string name_;
    const int step_;         // the step that makes the table
    int taken_ = 0;          // the step that lets the rows into the table, in the file that is open
    int stretch_ = 0;        // the step of the statement at work, which other ones may prepare
    std::u16string before_;  // goes in front of the next rows
    std::uint64_t count_ = 0;
    std::uint64_t safeCount_ = 0;
};

bool ScriptFolder::writeTable(const TableRows& rows) {
    // A table without rows gets no statements, and needs no step.
    if (!rows.database.rows(rows.table.id)->next()) {
        return true;
    }
    // Throws if the table wasn't made before, so `make` has to come first for a table with rows.
    const int step = madeIn_.at(&rows.table);
    if (BulkFile::suits(rows.database, rows.scripts, rows.table)) {
        return writeBulkTable(rows, step);
    }
    if (data_) {
        // An earlier table may have stopped in the middle, and its rows would still stand behind
        // the last mark.
        data_->cutToWhole();
    }
    RowFiler filer(*this, rows, step);
    const auto take = [&filer](RowBatch& next) {
        filer.take(next);
        return true;
    };
    try {
        const bool isWhole = writeRows(rows.database, rows.scripts, rows.table, Reader::Loader, take, rows.keepGoing);
        // If the reading was stopped, the rows stay unmarked, and the next table or `finish` cuts
        // them off.
        if (isWhole) {
            filer.complete();
        }
        return isWhole;
    } catch (...) {
        // Rows in files that were completed on the way are kept although the table failed, so the
        // log tells how many they are.
        if (filer.safeCount() != 0) {
            rows.report(shownCount(filer.safeCount()) + u".");
        }
        throw;
    }
}

void ScriptFolder::writeBulkScript(const std::u16string& mark) {
    LoadingSteps::Opening opening = behindData(bulkScript);
    opening.mark = mark;  // the loading can go on from here
    const std::unique_ptr<ScriptFile> file = open(std::string(CommitBatch::bulkScript), opening);
    for (const std::vector<std::u16string>& table : bulkTables_) {
        for (const std::u16string& statement : table) {
            file->write(batch(batchForScript(statement)));
        }
    }
    file->write(batch(steps_.endScript(bulkScript)));
    file->complete();
}

void ScriptFolder::wake(const std::vector<const engine::Object*>& triggers, ErrorLog&) {
    sleeping_ = triggers;
}

void ScriptFolder::writeResultScript(bool hasObjects, const std::u16string& mark) {
    // Without an objects' script there are no triggers to enable, whatever `wake` was given.
    const bool hasSleeping = hasObjects && !sleeping_.empty();
    const std::unique_ptr<ScriptFile> file =
        open(std::string(CommitBatch::resultScript),
             hasObjects ? LoadingSteps::Opening{resultScript, objectScript, std::string(CommitBatch::objectScript)}
                        : behindRows(resultScript));
    file->write(batch(batchForScript(steps_.report(hasSleeping ? namesOf(sleeping_) : u""))));
    file->write(batch(batchForScript(steps_.finish(
        mark, title_, hasSleeping ? ObjectScripts::switchTriggers(u"ENABLE", sleeping_) : std::u16string()))));
    file->complete();
}

void ScriptFolder::finish(bool isComplete, ErrorLog& log) {
    // Has to be first: what follows is written into the space that this gives back.
    room_.reset();
    schema();  // all others ask for it
    // Any of them may end in a part that failed, and nothing will follow that would cut it off.
    for (ScriptFile* const file : {data_.get(), schema_.file.get(), objects_.file.get()}) {
        if (file != nullptr) {
            file->cutToWhole();
        }
    }
    if (data_) {
        const std::u16string name = engine::toUtf16(data_->path().filename().string());
        try {
            completeData();
        } catch (const TargetLost& lost) {
            log.add(name, engine::toUtf16(lost.what()));
            // If the end of the script couldn't be written, the file is still open here. Letting
            // it go removes it and frees its room.
            data_.reset();
            // The objects' script may ask for it, and would never be loaded.
            schema_.file->write(batch(steps_.endScript(firstDataScript - static_cast<int>(dataFiles_.size()))));
        }
    }
    if (!numbers_.empty()) {
        // Writes the held scripts if no object has opened the file before. It adds to the hash, so
        // it must come before the mark is made.
        objects();
    }
    remember(title_);
    const std::u16string mark = asMark(contents_);
    // Puts the real mark over the zeros. The text is as long as the first one, as marks have a
    // fixed width, so the batches behind it stay untouched.
    schema_.file->overwrite(0, bytesOf(textOf({.script = schemaScript, .mark = mark})));
    complete(schema_);

    CommitBatch commit;
    commit.steps = steps_;
    commit.title = title_;
    commit.collation = collation_;
    commit.mark = mark;
    commit.scripts = dataFiles_;
    // The scripts are listed in the order in which they ask for each other, with the schema before
    // "Data0.sql".
    commit.scripts.insert(commit.scripts.begin(), schemaName);
    commit.hasBulkFiles = !bulkTables_.empty();
    if (commit.hasBulkFiles) {
        writeBulkScript(mark);
    }
    // Whether there are objects is known only now, after the held scripts had their chance to open
    // the file.
    commit.hasObjects = objects_.file != nullptr;
    if (commit.hasObjects) {
        complete(objects_);
    }
    writeResultScript(commit.hasObjects, mark);
    // Lines that came from completing the data file count here too, so this can't be settled
    // earlier.
    if (!log.isClean()) {
        commit.saving = isComplete ? CommitBatch::Saving::Lossy : CommitBatch::Saving::Stopped;
    }
    // Comes behind all scripts, so if one of them throws there is no batch file that would load an
    // unfinished set.
    writeFile(batchName, commit.text());
    try {
        copyLog(log);
    } catch (const TargetLost& lost) {  // a long one may find no room where all else has
        log.add(engine::toUtf16(CommitBatch::logFile), engine::toUtf16(lost.what()));
    }
}

/// Where the log lies, it may not outlive the program; and its disk may have been too full for some lines.
void ScriptFolder::copyLog(const ErrorLog& log) const {
    if (!log.text().empty()) {
        writeFile(CommitBatch::logFile, engine::toUtf8(log.text()));
    }
}

void ScriptFolder::writeFile(std::string_view name, std::string_view bytes) const {
    // If a write fails, the destructor removes what there is, so no half file gets this name.
    ScriptFile file(path_ / name);
    file.write(bytes);
    file.complete();
}

}  // namespace exporting
