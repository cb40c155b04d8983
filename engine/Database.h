#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/DatabaseCondition.h"
#include "engine/Progress.h"
#include "engine/TableCondition.h"
#include "engine/catalogue/Catalogue.h"
#include "engine/container/BackupFile.h"
#include "engine/values/Value.h"

namespace engine {

/// Decides how the system tables are read.
enum class Layout { Detect = -1, Server2000 = 0, Server2005 = 1, Server2008 = 2 };

struct OpenOptions {
    /// Only counts where the backup doesn't tell which version it is of any more.
    Layout layout = Layout::Detect;
    /// Passes over every page once and files it by its owner, so that rows come back where boot, allocation or
    /// catalogue pages are lost, and takes the sound records of damaged pages. The quick scan reads the catalogue and
    /// what is asked for, nothing else; it leaves damaged pages out, also when it has to go on as an advanced one.
    bool advanced = false;
    /// Must live as long as the database: `split` and cursors report to it too, when they take long or have to turn a
    /// quick scan into an advanced one, and throw `Stopped` after a stop.
    Progress* progress = nullptr;
};

/// A place in a table that can be kept and returned to. The start is 0.
using RowPosition = std::uint64_t;

/// Walks the live rows of one table, each once, in an order that does not change while the database is open.
class RowCursor {
public:
    virtual ~RowCursor() = default;

    /// Steps to the next row. False at the end.
    virtual bool next() = 0;

    /// Of the current row: a cursor opened here gives it again as its first.
    virtual RowPosition position() const = 0;

    /// The values of the current row, in the order of `columns()`.
    virtual const std::vector<Value>& values() const = 0;

    /// The stored columns of the table (computed ones that are not persisted have no place in a row).
    virtual const std::vector<const Column*>& columns() const = 0;
};

/// One opened backup set. After opening, all functions may be called from several threads at once; a cursor
/// belongs to one thread.
class Database {
public:
    /// Opens the set with this index in `file.sets()`; a differential on top of its base when that stands in the
    /// same file. Throws `Refused` or `Stopped`.
    static std::unique_ptr<Database> open(const BackupFile& file, std::size_t set, const OpenOptions& options);

    virtual ~Database() = default;

    virtual const BackupSet& set() const = 0;
    /// 0 where the backup has lost it.
    virtual std::uint16_t version() const = 0;
    virtual Layout layout() const = 0;
    virtual const Catalogue& catalogue() const = 0;

    /// Whether every page was passed over, because it was asked for or because the quick scan met a contradiction.
    virtual bool isAdvanced() const = 0;
    /// What is wrong with the database as a whole, and what else the user should know of it. Reading can add to it.
    virtual DatabaseCondition condition() const = 0;

    /// The text of a view, procedure, function, trigger, rule, check or default. Lost, too, when it lies where only a
    /// pass over everything would find it and the user stopped that.
    virtual ObjectText text(ObjectId object) const = 0;

    enum class Look : std::uint8_t {
        Brief,  // as cheap for a large table as for a small one
        Whole,
    };
    /// Rows of any table, system tables included, from a kept position up to (not including) `end`; 0 = to the end.
    /// A cursor on another thread than the one that opened the database needs a `progress` of its own. Where the
    /// server went on working while the backup ran, and its log is damaged, only a look at the whole of a large table
    /// is sure to give each row once.
    virtual std::unique_ptr<RowCursor> rows(ObjectId table, RowPosition start = 0, RowPosition end = 0,
                                            Progress* progress = nullptr, Look look = Look::Whole) const = 0;

    /// Cuts a table into up to `parts` ranges of about equal size for several cursors at once: the positions at
    /// which the second and later ranges begin.
    virtual std::vector<RowPosition> split(ObjectId table, std::size_t parts) const = 0;

    /// Why a table can't be read although it exists, or empty.
    virtual std::string unreadable(ObjectId table) const = 0;

    /// Whether rows of a table are missing or may be wrong, and why. A brief look counts the rows of a small table,
    /// once, and tells of a large one what is known or reading has met so far: it can be taken after each page of rows
    /// that is shown. One at the whole is for when all rows were read, and counts them if any loss was met. Throws
    /// `Stopped`.
    virtual TableCondition condition(ObjectId table, Look look = Look::Brief) const = 0;

    /// Everything lost so far, grown by the reading of rows and texts.
    virtual std::vector<Loss> losses() const = 0;

    /// Bytes read from the backup file since opening began.
    virtual std::uint64_t bytesRead() const = 0;
};

}  // namespace engine
