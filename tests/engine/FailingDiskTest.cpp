#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>

#include "tests/engine/ReadBack.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/Damage.h"

namespace {

/// Where the disk can't read: one sector in all files.
std::atomic<off_t> badSector = -1;

}  // namespace

/// Takes the place of the system's own function in this whole program.
extern "C" ssize_t pread(int file, void* buffer, std::size_t length, off_t offset) {
    constexpr off_t sectorSize = 4096;
    const off_t bad = badSector;
    if (bad >= 0 && offset < bad + sectorSize && offset + static_cast<off_t>(length) > bad) {
        if (offset >= bad) {
            errno = EIO;
            return -1;
        }
        length = static_cast<std::size_t>(bad - offset);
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

    badSector = static_cast<off_t>(std::filesystem::file_size(path) / 2 / 4096 * 4096);
    const auto database = readback::open(path, true);
    const std::size_t rows = readback::rows(*database, readback::tableId(*database, u"dbo", u"T")).size();
    const std::vector<std::string> remarks = database->remarks();
    badSector = -1;
    EXPECT_THAT(rows, testing::AllOf(testing::Gt(99000), testing::Lt(100000)));
    EXPECT_THAT(remarks, testing::Contains(testing::HasSubstr("Parts of the file can't be read")));
}

}  // namespace
