#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "tests/support/Cell.h"

/// What a backup written for a test shall contain. All texts are UTF-8.
namespace support {

struct Identity {
    std::int64_t seed = 1;
    std::int64_t increment = 1;
    std::optional<std::int64_t> last{};  // nothing given out yet when empty
};

struct Column {
    std::string name{};
    std::string type{};  // as in CREATE TABLE ("int", "nvarchar(30)", "decimal(10,2)"), or a user type's name
    bool isNullable = true;
    std::optional<Identity> identity{};
    std::string defaultValue{};   // expression of a default constraint
    std::string check{};          // expression of a check constraint of this column
    std::string computed{};       // expression of a computed column; nothing is stored for it
    std::uint32_t collation = 0;  // 0 = the database's
    bool isRowGuid = false;
    bool isSparse = false;
    /// Dropped: not in the catalogue any more, but its place in the rows stays. Its cells are still given.
    bool isDropped = false;
    /// Rows before this one were written before the column was added, and end earlier. Only for the last columns.
    std::uint64_t addedAtRow = 0;
    /// What the catalogue keeps for those rows, from 2012 on; NULL = nothing.
    Cell laterValue{};
};

struct Key {
    std::string name{};
    std::vector<std::string> columns{};  // a leading "-" = descending
    bool isPrimary = true;               // else a unique constraint
    bool isClustered = true;
};

struct ForeignKey {
    enum class Action : std::uint8_t { None, Cascade, SetNull, SetDefault };

    std::string name{};
    std::vector<std::string> columns{};
    std::string referenced{};  // "schema.table" or a table of dbo
    std::vector<std::string> referencedColumns{};
    Action onDelete = Action::None;
    Action onUpdate = Action::None;
    bool isDisabled = false;
    bool isNotTrusted = false;
};

struct Check {
    std::string name{};
    std::string expression{};
};

/// The rows of a columnstore are not written.
enum class Compression : std::uint8_t { None, Row, Page, Columnstore };

/// What makes real tables hard to read, on demand.
struct Traps {
    std::uint64_t ghostEvery = 0;    // after every n-th row a deleted one is left behind
    std::uint64_t forwardEvery = 0;  // every n-th row of a heap has moved: a stub in its place, the row elsewhere
    bool shuffledSlots = false;      // slots do not follow the order of the records
    bool versionTags = false;        // rows carry 14 bytes of a version store's pointer
    bool stalePages = false;         // freed pages of an extent still hold old rows of the table
};

/// Fills `row` with the row of this index; false when there are no more.
using RowSource = std::function<bool(std::uint64_t index, Row& row)>;

/// The rows themselves, one cell for each column that is stored.
RowSource rowsOf(std::vector<Row> rows);

struct Table {
    std::string name{};
    std::string schema = "dbo";
    std::vector<Column> columns{};
    std::vector<Key> keys{};
    std::vector<ForeignKey> foreignKeys{};
    std::vector<Check> checks{};
    /// A clustered index that is no key and not unique: rows of equal keys (given one after the other) are told
    /// apart by a number.
    std::vector<std::string> clusteredOn{};
    RowSource rows{};
    Compression compression = Compression::None;
    Traps traps{};
    bool isSystem = false;  // shipped with the server
    bool isType = false;    // a table type of this name, without rows
    std::string description{};
    std::vector<std::string> references{};  // names of the functions that its columns use
};

/// A view, procedure, function, trigger, or a stand-alone rule or default.
struct Module {
    std::string type{};  // "V", "P", "FN", "IF", "TF", "TR", "R", "D"
    std::string name{};
    std::string text{};
    std::string schema = "dbo";
    std::string table{};                    // a trigger's table
    std::vector<std::string> references{};  // names of the objects its text uses
    std::vector<Column> columns{};          // of a view or table function
    bool isEncrypted = false;
    bool isSystem = false;
    bool hasQuotedIdentifiers = true;     // the session's option when it was made
    std::vector<std::string> numbered{};  // texts of "NAME;2" and on
    bool isDisabled = false;              // of a trigger
};

struct UserType {
    std::string name{};
    std::string type{};
    bool isNullable = true;
    std::string schema = "dbo";
    std::string boundDefault{};  // names of stand-alone modules
    std::string boundRule{};
};

enum class PageProtection : std::uint8_t { None, TornBits, Checksum };

struct Database {
    std::string name = "Test";
    std::uint16_t version = 904;
    std::vector<std::string> schemas{};  // besides dbo
    std::vector<UserType> userTypes{};
    std::vector<Table> tables{};
    std::vector<Module> modules{};
    std::uint32_t collation = 0x3400d008;
    std::uint32_t localeId = 0x409;              // that of the collation
    std::uint32_t catalogueCollation = 0;        // 0 = the database's; contained databases have another
    std::optional<PageProtection> protection{};  // as the version had it when empty
    /// Pages of each data file but the last, which takes the rest.
    std::vector<std::uint32_t> filePages{};
    /// After every n-th extent that is used one is left free (and out of the backup).
    std::uint32_t gapEvery = 0;
    /// Pages that are not in use hold what the disk had before: those of another database.
    bool isOnUsedDisk = false;
    bool hasMemoryFilegroup = false;  // for memory-optimized tables
    std::uint32_t checkpoint = 0;     // where in the log the last one was taken: no two backups share it
};

struct Date {
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
};

struct SetOptions {
    std::string name{};  // empty: made without one
    std::string description{};
    Date date{2024, 5, 5, 19, 15, 1};
    bool isCopyOnly = false;
    bool isPasswordProtected = false;
    bool hasChecksums = false;
    /// The server writes while the backup runs, so that the log goes on for long behind the checkpoint.
    bool isServerBusy = false;
    /// Another full backup was made before, when all pages were as they are.
    bool hasFormer = false;
    /// Pages are written by the megabyte, and the last one filled up. Newer servers do so with all that have more
    /// than 8.
    bool isPadded = false;
    /// The page data is cut into streams of this many pages, also inside an extent.
    std::uint32_t pagesPerStream = 0;
    /// The unit of blocks, for all sets of a file the same; as the version has it when 0. Tapes have 65,536.
    std::uint32_t blockSize = 0;
};

}  // namespace support
