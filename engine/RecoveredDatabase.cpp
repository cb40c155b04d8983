#include "engine/RecoveredDatabase.h"

#include <algorithm>

#include "engine/Errors.h"
#include "engine/catalogue/PageRecords.h"

namespace engine {

namespace {

constexpr std::uint16_t firstVersion2000 = 515;
constexpr std::uint16_t firstVersion2005 = 600;
constexpr std::uint16_t firstVersion2008 = 655;
constexpr std::uint16_t newestKnownVersion = 904;

Layout layoutOf(std::uint16_t version) {
    if (version < firstVersion2000) {
        return Layout::Detect;
    }
    if (version < firstVersion2005) {
        return Layout::Server2000;
    }
    return version < firstVersion2008 ? Layout::Server2005 : Layout::Server2008;
}

}  // namespace

RecoveredDatabase::RecoveredDatabase(const BackupFile& file, std::vector<const BackupSet*> sets,
                                     const OpenOptions& options)
    : file_(file.path()), set_(*sets.back()), progress_(options.progress), store_(file_, sets, progress_) {
    detect(options.layout);
    if (options.advanced) {
        store_.passOver(progress_);
    }
    try {
        readStructure();
    } catch (const Contradiction& reason) {
        turnAdvanced(reason, progress_);
        readStructure();
    }
    if (store_.mayBeOutdated()) {
        remark("This differential backup is damaged: some rows may be as they were at the time of the full backup.");
    }
    for (const Loss& loss : losses()) {
        remark("Objects, or parts of them, may be missing: " + loss.text());
    }
}

void RecoveredDatabase::detect(Layout wanted) {
    version_ = set_.databaseVersion;
    if (layoutOf(version_) == Layout::Detect) {
        constexpr std::size_t versionOffset = 100;
        version_ = numberAt<std::uint16_t>(PageRecords(store_, losses_).bootPage(), versionOffset);
    }
    layout_ = wanted == Layout::Detect ? layoutOf(version_) : wanted;
    if (layout_ == Layout::Detect) {
        throw Refused(
            "Using the \"Auto detect\" process, the SQL database version was not discovered.\r\n"
            "Please manually choose the relevant SQL version and click recover.");
    }
    if (!set_.isComplete) {
        remark("This backup ends too early or is damaged: what should follow is lost.");
    }
    if (version_ > newestKnownVersion) {
        remark("This database comes from a server newer than SQL Server 2019 and is read like one of that version.");
    }
}

void RecoveredDatabase::readStructure() {
    const PageRecords records(store_, losses_, progress_);
    stored_ = readCatalogue(records, set_, layout_, progress_);
    if (records.isGibberish()) {
        throw Refused(
            "This database is encrypted, and only a server that has its certificate can read it. Restore the backup "
            "there, switch the encryption off, and make a new backup.");
    }
}

void RecoveredDatabase::turnAdvanced(const Contradiction& reason, Progress* progress) const {
    store_.passOver(progress);
    remark("The quick scan went on as an advanced scan: " + std::string(reason.what()) + ".");
}

void RecoveredDatabase::remark(std::string text) const {
    const std::lock_guard lock(remarksMutex_);
    if (std::ranges::find(remarks_, text) == remarks_.end()) {
        remarks_.push_back(std::move(text));
    }
}

std::vector<std::string> RecoveredDatabase::remarks() const {
    const std::lock_guard lock(remarksMutex_);
    return remarks_;
}

ObjectText RecoveredDatabase::text(ObjectId object) const {
    return readText(PageRecords(store_, losses_), stored_, layout_, object);
}

TableSource RecoveredDatabase::source(ObjectId table) const {
    static const std::vector<Rowset> noRowsets;
    const auto rowsets = stored_.rowsets.find(table);
    // Rows of which no column has a known place would be nothing but a number of empty lines.
    const bool isKnown = rowsets != stored_.rowsets.end() &&
                         std::ranges::all_of(rowsets->second, &Rowset::hasRecords) &&
                         !std::ranges::all_of(rowsets->second, &std::vector<StoredColumn>::empty, &Rowset::columns);
    return {table, isKnown ? &rowsets->second : &noRowsets, &stored_.catalogue.columnsOf(table)};
}

std::unique_ptr<RowCursor> RecoveredDatabase::rows(ObjectId table, RowPosition start, RowPosition end,
                                                   Progress* progress) const {
    Progress* const listener = progress != nullptr ? progress : progress_;
    const auto turn = [this, listener](const Contradiction& reason) { turnAdvanced(reason, listener); };
    return std::make_unique<TableCursor>(store_, losses_, turn, source(table), start, end, listener);
}

std::vector<RowPosition> RecoveredDatabase::split(ObjectId table, std::size_t parts) const {
    const TableSource whole = source(table);
    for (;;) {
        try {
            return splitTable(store_, *whole.rowsets, parts, progress_);
        } catch (const Contradiction& reason) {
            turnAdvanced(reason, progress_);
        }
    }
}

std::string RecoveredDatabase::unreadable(ObjectId table) const {
    const std::vector<Rowset>& readable = *source(table).rowsets;
    if (!readable.empty()) {
        const bool isEmpty = std::ranges::all_of(readable, &Rowset::isKnownEmpty);
        const bool hasPages =
            std::ranges::any_of(readable, [](const Rowset& one) { return ownerOf(one.rows.id) != 0; });
        return isEmpty || hasPages ? "" : "What tells where this table's rows lie is lost.";
    }
    const auto rowsets = stored_.rowsets.find(table);
    if (rowsets != stored_.rowsets.end() && !std::ranges::all_of(rowsets->second, &Rowset::hasRecords)) {
        return "This table is kept as a columnstore, and only a server can read that.";
    }
    return "What tells how this table's rows are kept is lost.";
}

}  // namespace engine
