#include "engine/Database.h"

#include <algorithm>

#include "engine/Errors.h"
#include "engine/RecoveredDatabase.h"

namespace engine {

namespace {

bool buildsOnAnother(const BackupSet& set) {
    return set.kind == SetKind::Differential || set.kind == SetKind::FileDifferential ||
           set.kind == SetKind::PartialDifferential;
}

/// What can't be read at all, in words that help.
void checkReadable(const BackupFile& file, const BackupSet& set, bool isAdvanced) {
    if (set.isPasswordProtected) {
        throw Refused("This backup is protected by a password. Use a backup made without one.");
    }
    if (file.stripes() > 1) {
        throw Refused("This is file " + std::to_string(file.stripe()) + " of " + std::to_string(file.stripes()) +
                      " over which the backup was spread, and each of them holds only a part of every table. Use a "
                      "backup written to a single file.");
    }
    if (set.isOnlyAPart) {
        throw Refused(
            "This backup holds only a part of the database: it is a differential one, or one of several files over "
            "which a backup was spread. Use a full backup written to a single file.");
    }
    if (set.kind == SetKind::Log) {
        throw Refused(
            "This is a backup of the transaction log, which holds changes but no tables. Use a full backup of the "
            "database.");
    }
    if (set.pages.empty() && set.lacksBlocks && !isAdvanced) {
        throw Refused(
            "This backup is damaged before the database's content begins. Choose the Advanced scan, which searches the "
            "whole file.");
    }
    if (set.pages.empty()) {
        throw Refused("The file ends before the database's content begins. Use another copy of the backup.");
    }
}

std::string counted(std::uint64_t count, const char* what) {
    return std::to_string(count) + ' ' + what + (count == 1 ? "" : "s");
}

}  // namespace

std::string Loss::text() const {
    std::string amount = pages != 0 ? counted(pages, "page") : "";
    if (records != 0) {
        amount += (pages != 0 ? " and " : "") + counted(records, "record");
    }
    const bool isThere = kind == Kind::Doubtful || kind == Kind::Narrowed || kind == Kind::Freed ||
                         kind == Kind::Late || kind == Kind::Outdated;
    return amount + (isThere ? " may be wrong (" : " can't be read (") + why + ')';
}

std::unique_ptr<Database> Database::open(const BackupFile& file, std::size_t set, const OpenOptions& options) {
    const std::vector<BackupSet>& sets = file.sets();
    if (set >= sets.size()) {
        throw Refused("There is no such backup in this file.");
    }
    checkReadable(file, sets[set], options.advanced);
    std::vector<const BackupSet*> chain;
    if (buildsOnAnother(sets[set])) {
        const auto base = std::ranges::find(sets, sets[set].base, &BackupSet::id);
        if (base == sets.end() || base->id == Guid{} || buildsOnAnother(*base)) {
            throw Refused(
                "This differential backup holds only what changed since a full backup that is not in this file. Open "
                "that full backup instead, or write both into one file.");
        }
        checkReadable(file, *base, options.advanced);
        chain.push_back(&*base);
    }
    chain.push_back(&sets[set]);
    return std::make_unique<RecoveredDatabase>(file, std::move(chain), options);
}

}  // namespace engine
