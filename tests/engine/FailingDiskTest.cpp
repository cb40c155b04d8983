#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>

#include "engine/Errors.h"
#include "tests/engine/ReadBack.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/Damage.h"
#include "tests/support/Samples.h"

namespace {

/// Where the disk can't read, in all files.
std::atomic<off_t> badBegin = 0;
std::atomic<off_t> badEnd = 0;

class BadSectors {
public:
    BadSectors(std::uintmax_t begin, std::uintmax_t length) {
        badBegin = static_cast<off_t>(begin);
        badEnd = static_cast<off_t>(begin + length);
    }
    ~BadSectors() { badEnd = 0; }
    BadSectors(const BadSectors&) = delete;
    BadSectors& operator=(const BadSectors&) = delete;
};

constexpr std::uintmax_t sectorSize = 4096;

}  // namespace

/// Takes the place of the system's own function in this whole program.
extern "C" ssize_t pread(int file, void* buffer, std::size_t length, off_t offset) {
    if (offset < badEnd && offset + static_cast<off_t>(length) > badBegin) {
        if (offset >= badBegin) {
            errno = EIO;
            return -1;
        }
        length = static_cast<std::size_t>(badBegin - offset);
    }
    return ::syscall(SYS_pread64, file, buffer, length, offset);
}

namespace {

/// Where nothing else tells whose they are any more, the pages behind the sector must still be read.
TEST(FailingDisk, OneBadSectorCostsOnePage) {
    support::Database shop;
    shop.tables = {{.name = "T"}};
    shop.tables[0].columns = {{.name = "ID", .type = "int"}};
    shop.tables[0].rows = [](std::uint64_t index, support::Row& row) {
        row = {index};
        return index < 100000;
    };
    const readback::TemporaryFolder folder;
    const std::filesystem::path path = folder / "disk.bak";
    const support::WrittenSet set = support::BackupWriter(path).addFull(shop);
    support::Damage(path, set).overwrite(1, support::Damage::Fill::Zeros, support::Damage::isAllocation);

    const BadSectors one(std::filesystem::file_size(path) / 2 / sectorSize * sectorSize, sectorSize);
    const auto database = readback::open(path, true);
    const std::size_t rows = readback::rows(*database, readback::tableId(*database, u"dbo", u"T")).size();
    EXPECT_THAT(rows, testing::AllOf(testing::Gt(99000), testing::Lt(100000)));
    EXPECT_THAT(database->condition().sentences(),
                testing::Contains(testing::HasSubstr("Parts of the file can't be read")));
}

/// The same file may be sound in another place, so it is not called damaged, or no backup.
TEST(FailingDisk, IsToldWhereverItFails) {
    const readback::TemporaryFolder folder;
    const std::filesystem::path path = folder / "disk.bak";
    support::BackupWriter(path).addFull(support::shopDatabase(904));
    const std::uintmax_t size = std::filesystem::file_size(path);
    for (const bool isAdvanced : {false, true}) {
        SCOPED_TRACE(isAdvanced);
        {
            const BadSectors all(0, size);
            EXPECT_THAT([&] { readback::open(path, isAdvanced); },
                        testing::ThrowsMessage<engine::Refused>(testing::HasSubstr("can't be read: its disk")));
        }
        const BadSectors blocksAtTheEnd(size - 10 * sectorSize, 10 * sectorSize);
        EXPECT_THAT(readback::open(path, isAdvanced)->condition().sentences(),
                    testing::Contains(testing::HasSubstr("Parts of the file can't be read")));
    }
}

}  // namespace
