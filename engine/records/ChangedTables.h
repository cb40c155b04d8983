#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

#include "engine/Database.h"
#include "engine/LossList.h"
#include "engine/container/BackupFile.h"
#include "engine/pages/ExtentPages.h"
#include "engine/records/LateChanges.h"

namespace engine {

/// Finds out what the server did to each table while the backup ran, once for all who read it. Thread-safe.
///
/// A small table is looked through. For the first large one the log is read, which names the pages to look at: so the
/// first rows of a table of any size come at once, or after a time that depends on what the server did. Where the log
/// is not whole, only a look at the whole of a large table tells.
class ChangedTables {
public:
    /// What is given here must outlive this object.
    ChangedTables(const PageStore& store, const InputFile& file, const BackupSet& set, LossList& losses);

    /// Nothing where no page of the table was changed late, or where it would take more than a brief look to know.
    /// Throws `Contradiction` or `Stopped`.
    std::shared_ptr<const LateChanges> changesOf(ObjectId table, const std::vector<Rowset>& rowsets,
                                                 Database::Look look, Progress* progress);

private:
    bool isSmall(const std::vector<Rowset>& table) const;
    /// What the log names, or nullptr where it is not whole.
    const std::vector<ExtentPages>* loggedPages(Progress* progress);

    const PageStore& store_;
    const InputFile& file_;
    const BackupSet& set_;
    LossList& losses_;

    std::mutex mutex_;  // of what follows
    std::optional<std::vector<ExtentPages>> loggedPages_;
    bool isLogRead_ = false;
    std::map<ObjectId, std::shared_ptr<const LateChanges>> changes_;
    /// Tables are read one after the other. Where rows are known, which takes much memory, only those of the last table
    /// are kept when no cursor needs them any more.
    std::vector<ObjectId> withRows_;
};

}  // namespace engine
