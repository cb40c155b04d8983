#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <iosfwd>
#include <set>
#include <string>
#include <vector>

#include "tests/support/BackupWriter.h"

namespace support {

/// Spoils pages of a backup on purpose, every copy of them. The same seed always spoils the same pages in the same way.
class Damage {
public:
    enum class Fill : std::uint8_t { Zeros, Noise, OtherPage };

    struct PageInfo {
        PageId id;
        PageType type{};
        PageOwner owner;
        PageId next;
        PageId previous;
    };
    using Choice = std::function<bool(const PageInfo&)>;

    Damage(std::filesystem::path file, const WrittenSet& set, std::uint32_t seed = 1);

    /// Overwrites this part of the chosen pages, and gives the ones that were hit.
    std::set<PageId> overwrite(double share, Fill fill, const Choice& choice);

    /// Changes the first chosen page so that its checksum matches again: damage that only its contents show. What was
    /// changed late stands in the log.
    void edit(const Choice& choice, const std::function<void(char* page)>& change);

    /// Has the server change this page when it was copied already: nothing but the log tells.
    void logChange(PageId page);

    /// The same as `edit`, but the checksum stays as it was.
    void scratch(const Choice& choice, const std::function<void(char* page)>& change);

    static PageInfo describe(const char* header);

    // What to choose.
    static bool isRowPage(const PageInfo& page);
    static bool isBoot(const PageInfo& page) { return page.type == PageType::Boot; }
    /// Maps that say which pages are in use and by whom.
    static bool isAllocation(const PageInfo& page);
    static bool isSystemTable(const PageInfo& page);

private:
    struct Place {
        PageInfo page;
        std::uint64_t offset = 0;
    };

    std::uint32_t random();
    void replace(std::ostream& file, const Place& place, const std::string& page) const;

    std::filesystem::path file_;
    std::vector<Place> places_;
    std::vector<Place> repeated_;
    const std::vector<WrittenSet::LogBlock> log_;
    std::set<PageId> logged_;
    std::uint32_t seed_;
};

/// The backup's description doesn't tell the version of its server any more. The database itself still does.
void loseVersion(const std::filesystem::path& backup);

}  // namespace support
