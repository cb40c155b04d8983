#include "engine/pages/LoggedPages.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "engine/pages/Checksum.h"
#include "engine/records/Record.h"

namespace engine {

namespace {

namespace logBlock {  // some records, and behind them where each begins, the first one last
constexpr std::size_t recordCount = 2, startsEnd = 4, length = 6, place = 12, checksum = 24, headLength = 28;
}  // namespace logBlock

constexpr std::size_t pageOfRecord = 24;

/// The log between two places of one part. Shorter where the backup lacks some of it.
std::string readLog(const InputFile& file, const std::vector<PageRun>& pieces, const LogRange& range) {
    const std::uint64_t length = (std::uint64_t{range.end.block} - range.begin.block) * sectorSize;
    std::string log;
    for (const PageRun& piece : pieces) {
        std::uint64_t skipped = 0;
        if (log.empty()) {
            std::string head(logBlock::headLength, '\0');
            file.read(piece.offset, head.data(), head.size());
            const LogPosition first = logPositionAt(head, logBlock::place);
            skipped = (std::uint64_t{range.begin.block} - first.block) * sectorSize;
            if (first.part != range.begin.part || first.block > range.begin.block || skipped >= piece.length) {
                continue;
            }
        }
        const std::size_t had = log.size();
        log.resize(had + std::min(length - had, piece.length - skipped));
        file.read(piece.offset + skipped, log.data() + had, log.size() - had);
    }
    return log;
}

/// Whether it is the whole block that belongs to this place. Databases may do without checksums.
bool isSound(std::string_view block, LogPosition place) {
    const LogPosition own = logPositionAt(block, logBlock::place);
    const auto kept = numberAt<std::uint32_t>(block, logBlock::checksum);
    return !block.empty() && block.size() % sectorSize == 0 && own.part == place.part && own.block == place.block &&
           (kept == 0 || kept == checksumOf(block.data(), block.size() / sectorSize, logBlock::checksum));
}

/// The server marks each sector in its first byte, and keeps what stood there at the end of the block.
void restoreSectors(char* block, std::size_t length) {
    for (std::size_t sector = 1; sector < length / sectorSize; ++sector) {
        block[sector * sectorSize] = block[length - 1 - sector];
    }
}

/// Of the records with this number and higher ones.
void addPages(std::vector<PageId>& pages, std::string_view block, std::size_t number) {
    const std::size_t startsEnd =
        std::min<std::size_t>(numberAt<std::uint16_t>(block, logBlock::startsEnd), block.size());
    const std::size_t count =
        std::min<std::size_t>(numberAt<std::uint16_t>(block, logBlock::recordCount), startsEnd / 2);
    for (; number <= count; ++number) {
        const std::size_t start = numberAt<std::uint16_t>(block, startsEnd - 2 * number);
        pages.push_back(pageIdAt(block, start + pageOfRecord));
    }
}

}  // namespace

std::optional<std::vector<PageId>> loggedPages(const InputFile& file, const BackupSet& set) {
    const auto& [begin, end] = set.lateChanges;
    if (end <= begin) {
        return std::vector<PageId>();
    }
    // The end is where the next block begins. In the middle of one it would take in records that are not looked at.
    if (begin.part != end.part || end.record > 1) {
        return std::nullopt;
    }
    std::string log = readLog(file, set.log, set.lateChanges);
    std::vector<PageId> pages;
    LogPosition place = begin;
    for (std::size_t at = 0; place.block < end.block;) {
        const std::string_view rest = std::string_view(log).substr(at);
        const std::size_t length = numberAt<std::uint16_t>(rest, logBlock::length);
        const std::string_view block = rest.substr(0, length);
        if (block.size() != length || !isSound(block, place)) {
            return std::nullopt;
        }
        restoreSectors(log.data() + at, length);
        addPages(pages, block, at == 0 ? begin.record + std::size_t{1} : 1);
        at += length;
        place.block += static_cast<std::uint32_t>(length / sectorSize);
    }
    // Records of other things than pages have anything in their place.
    std::erase_if(pages, [&set](PageId page) {
        return page.page == 0 || std::ranges::count(set.files, page.file, &DatabaseFile::id) == 0;
    });
    std::ranges::sort(pages);
    pages.erase(std::unique(pages.begin(), pages.end()), pages.end());
    return pages;
}

}  // namespace engine
