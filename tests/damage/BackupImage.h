#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/container/ExtentMap.h"

namespace damage {

/// A backup in memory that can become another one, which a server might have written as well.
class BackupImage {
public:
    /// Every page gets a checksum, as databases have them by default; where `hasSums` is false, none has one.
    BackupImage(const std::filesystem::path& file, bool hasSums);

    const std::string& bytes() const { return bytes_; }

    /// The same database a day later: some of its rows have changed, and with them the dates, ids and log positions.
    void passDay();
    /// The same for two that our own writer made of one database: what it has in common with the other stays as old as
    /// it is there.
    void follow(const BackupImage& former);

    /// The server changed tables while the backup ran: newer servers repeat all changed extents at its end. The ones
    /// before them get older rows. False where the backup has no such part.
    bool changeMeanwhile(std::uint32_t seed);

    /// Puts the sets of another backup behind its own, as a server does that adds to a file.
    void append(const BackupImage& next);

    /// Whether pages in this file, into which another day's blocks have got, give themselves away by their places in
    /// the log: they were changed behind the end of the backup, or are older than the server calls them.
    bool showOtherDay(const std::string& spoilt) const;

    /// Where the pages lie through which the tables are found.
    std::vector<std::size_t> catalogue();

private:
    struct Extent {
        std::size_t pages = 0;  // that are whole
        engine::LogPosition lastChange;
        bool isCalledChanged = false;
    };

    void forEachPage(const std::function<void(char* page)>& work);
    void forEachConfiguration(const std::function<void(char* record)>& work);
    bool hasOneSet() const { return bytes_.find("SSET", firstSet_ + 1) == bytes_.npos; }
    void beginDay();
    void tellChanged(const std::set<engine::ExtentId>& extents);
    std::map<engine::ExtentId, Extent> extents();

    std::string bytes_;
    std::vector<engine::PageRun> pages_;
    std::size_t firstSet_ = 0;  // where the block of the first one begins
    bool hasSums_;
    std::uint32_t day_ = 0;
};

}  // namespace damage
