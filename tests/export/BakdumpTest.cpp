/*
 * Runs the BAKDUMP program on small backups written to a temporary folder and judges it by its
 * printed output alone. Each test first writes whole backups through BackupWriter, then reads them
 * with bytesOf and joins pieces of two into one file, so that the joined file holds parts of
 * different backups.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <iterator>

#include "tests/support/BackupWriter.h"
#include "tests/support/Command.h"
#include "tests/support/Samples.h"
#include "tests/support/TemporaryFolder.h"

namespace {

using testing::EndsWith;
using testing::HasSubstr;

std::string bytesOf(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

/// All pages are whole, so nothing but the state of the backup tells.
TEST(Bakdump, TellsThatRowsAreOfTwoDays) {
    const support::TemporaryFolder folder;
    const std::filesystem::path path = folder / "monday.bak";
    const support::Database orders = support::ordersDatabase(904, 2000);
    support::BackupWriter(path).addFull(orders, {.date = {2024, 2, 5, 23, 0, 0}});
    support::BackupWriter(folder / "tuesday.bak").addFull(orders, {.date = {2024, 2, 6, 23, 0, 0}});
    const std::vector<std::string> commands[] = {{BAKDUMP, "rows", path.string(), "-t", "dbo.Orders"},
                                                 {BAKDUMP, "expect", path.string()}};
    // Monday's backup has to pass both commands untouched, or a failure further down would say
    // nothing about the mixture.
    for (const auto& command : commands) {
        EXPECT_THAT(support::OutputOf(command), testing::Not(EndsWith("[failed]")));
    }
    const std::string monday = bytesOf(path);
    // Both halves are cut at one offset, so the second keeps its place in the file. Opening the
    // stream empties the file, which is why its bytes were read before. The stream closes at the
    // end of the statement, so the commands see the complete file.
    std::ofstream(path, std::ios::binary)
        << monday.substr(0, monday.size() / 2) << bytesOf(folder / "tuesday.bak").substr(monday.size() / 2);
    for (const auto& command : commands) {
        EXPECT_THAT(support::OutputOf(command), testing::AllOf(HasSubstr("another backup"), EndsWith("[failed]")));
    }
}

TEST(Bakdump, AWholeBackupIsReadBesideOneFileOfAnother) {
    const support::TemporaryFolder folder;
    const support::Database orders = support::ordersDatabase(661, 20);
    const std::vector<std::filesystem::path> stripes{folder / "1of2.bak", folder / "2of2.bak"};
    support::BackupWriter(folder / "whole.bak").addFull(orders);
    support::BackupWriter(stripes).addFull(orders);
    const auto expect = [](const std::filesystem::path& file) {
        return support::OutputOf({BAKDUMP, "expect", file.string()});
    };
    EXPECT_THAT(expect(stripes.front()), testing::Not(HasSubstr("\"databases\"")));
    // The lone stripe comes first, so the program must get past an incomplete backup to reach the
    // databases of the whole one.
    std::ofstream(folder / "both.bak", std::ios::binary) << bytesOf(stripes.front()) << bytesOf(folder / "whole.bak");
    EXPECT_THAT(expect(folder / "both.bak"), testing::AllOf(HasSubstr("file 1 of 2"), HasSubstr("\"Orders\"")));
}

}  // namespace
