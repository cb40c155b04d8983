/*
 * Writes the sample shop in the format of one server version after the other and checks that rows,
 * catalogue and layout come back the same from a quick and from an advanced scan. SetUp builds the
 * database in memory, writes it to a backup and opens that, and the tests compare what was read
 * with what was written. Since shop_ is both input and measure, it must not be changed after SetUp
 * has written it.
 */
#include <gmock/gmock.h>

#include "tests/engine/ReadBack.h"
#include "tests/support/Damage.h"
#include "tests/support/Encoding.h"
#include "tests/support/Expected.h"
#include "tests/support/Samples.h"

namespace {

using readback::sorted;

// Two bytes make one unit, so half the byte count is the length. The string is copied before
// `bytes` goes away.
std::u16string wide(const std::string& text) {
    const std::string bytes = support::utf16(text);
    return {reinterpret_cast<const char16_t*>(bytes.data()), bytes.size() / 2};
}

/// The same database in the format of each server, read by both scans.
class EveryVersion : public testing::TestWithParam<std::tuple<int, bool>> {
protected:
    void SetUp() override {
        shop_ = support::shopDatabase(static_cast<std::uint16_t>(std::get<0>(GetParam())));
        // Its identity runs backwards from 15 by -2, which gives the rows 15 and 13. The last
        // value of 1007 fits neither, so a reader that worked it out from the rows instead of
        // reading what is stored would be caught.
        support::Table invoices{.name = "Invoices"};
        invoices.columns = {{.name = "Number",
                             .type = "numeric(7)",
                             .isNullable = false,
                             .identity = support::Identity{.seed = 15, .increment = -2, .last = 1007}}};
        invoices.rows = support::rowsOf({{15}, {13}});
        shop_.tables.push_back(invoices);
        support::BackupWriter(folder_ / "shop.bak").addFull(shop_, {.name = "Shop-Full"});
        database_ = readback::open(folder_ / "shop.bak", std::get<1>(GetParam()));
    }

    // The pointer leads into the catalogue of database_ and is valid as long as that is open. Null
    // means that no object has the name.
    const engine::Object* find(const std::string& name) const {
        for (const engine::Object& object : database_->catalogue().objects) {
            if (object.name == wide(name)) {
                return &object;
            }
        }
        return nullptr;
    }

    readback::TemporaryFolder folder_;
    support::Database shop_;
    std::unique_ptr<engine::Database> database_;
};

TEST_P(EveryVersion, GivesBackAllRows) {
    EXPECT_EQ(database_->version(), shop_.version);
    EXPECT_EQ(database_->isAdvanced(), std::get<1>(GetParam()));
    for (const support::Table& table : shop_.tables) {
        const engine::ObjectId id = readback::tableId(*database_, wide(table.schema), wide(table.name));
        // Without this check a missing table would show up further down as an exception from
        // rowCounts.at instead of a failure with its name.
        ASSERT_NE(id, 0) << table.name;
        // Both sides are sorted because the order in which rows are read is not what is tested
        // here.
        EXPECT_EQ(sorted(readback::rows(*database_, id)), sorted(support::expectedRows(table))) << table.name;
        EXPECT_EQ(database_->catalogue().rowCounts.at(id), support::expectedRows(table).size()) << table.name;
    }
    // Complete rows are not enough: a reported loss in an undamaged backup is a failure too.
    for (const engine::Loss& loss : database_->losses()) {
        ADD_FAILURE() << "loss in " << loss.table << ": " << loss.why;
    }
}

TEST_P(EveryVersion, GivesBackTheCatalogue) {
    const engine::Catalogue& catalogue = database_->catalogue();
    for (const support::Module& module : shop_.modules) {
        const engine::Object* object = find(module.name);
        ASSERT_TRUE(object) << module.name;
        // Codes of one letter are filled up to two characters before the lookup: "P" becomes "P ".
        const std::string code = module.type.size() == 1 ? module.type + " " : module.type;
        EXPECT_EQ(object->type, engine::objectType(code)) << module.name;
        const engine::ObjectText text = database_->text(object->id);
        EXPECT_EQ(text.state, engine::ObjectText::State::Readable) << module.name;
        EXPECT_EQ(text.text, wide(module.text)) << module.name;
    }

    // The lines below use the result of find without looking, so each name is asserted first.
    for (const char* name : {"Customers", "CustomersChanged", "Invoices", "Regions"}) {
        ASSERT_TRUE(find(name)) << name;
    }
    const engine::ObjectId customers = find("Customers")->id;
    EXPECT_EQ(find("CustomersChanged")->parent, customers);
    EXPECT_EQ(catalogue.schemaName(find("Regions")->schema), u"sales");

    const std::vector<engine::Column>& columns = catalogue.columnsOf(customers);
    ASSERT_EQ(columns.size(), 6);
    ASSERT_TRUE(columns[0].identity);
    EXPECT_EQ(columns[0].identity->seed, "100");
    EXPECT_EQ(columns[0].identity->increment, "10");
    EXPECT_EQ(columns[0].identity->last, "130");
    EXPECT_FALSE(columns[0].isNullable);
    // Checked apart from Customers because of its negative increment and a numeric column in place
    // of an integer.
    const std::optional<engine::Identity>& number = catalogue.columnsOf(find("Invoices")->id)[0].identity;
    ASSERT_TRUE(number);
    EXPECT_EQ(number->seed, "15");
    EXPECT_EQ(number->increment, "-2");
    EXPECT_EQ(number->last, "1007");
    EXPECT_FALSE(number->isUnused);
    ASSERT_TRUE(catalogue.userType(columns[2].userType));
    EXPECT_EQ(catalogue.userType(columns[2].userType)->name, u"PhoneNumber");
    EXPECT_EQ(columns[4].type.precision, 5);
    EXPECT_EQ(columns[4].type.scale, 2);
    EXPECT_EQ(database_->text(columns[4].defaultId).text, u"((0))");
    EXPECT_EQ(columns[5].computed, u"([Name]+N' *')");

    ASSERT_EQ(catalogue.foreignKeys.size(), 1);
    const engine::ForeignKey& foreign = catalogue.foreignKeys.front();
    EXPECT_EQ(foreign.referenced, customers);
    EXPECT_THAT(foreign.columns, testing::ElementsAre(2));
    EXPECT_THAT(foreign.referencedColumns, testing::ElementsAre(1));

    int keys = 0;
    // Customers has two keys. The primary one is clustered and begins with column 1, the other one
    // is not clustered and begins with column 4. Keys of other tables are passed over.
    for (const engine::Key& key : catalogue.keys) {
        if (key.table == customers) {
            ++keys;
            ASSERT_FALSE(key.columns.empty());
            EXPECT_EQ(key.columns.front().column, key.isPrimary ? 1 : 4);
            EXPECT_EQ(key.isClustered, key.isPrimary);
        }
    }
    EXPECT_EQ(keys, 2);
    EXPECT_EQ(catalogue.checks.size(), 2);
}

TEST_P(EveryVersion, IsReadAsTheBackupTellsWhateverIsChosen) {
    const std::filesystem::path withoutVersion = folder_ / "unknown.bak";
    std::filesystem::copy_file(folder_ / "shop.bak", withoutVersion);
    // The original stays beside the copy, so the same loop covers a backup that names its version
    // and one that doesn't.
    support::loseVersion(withoutVersion);
    for (const std::filesystem::path& path : {folder_ / "shop.bak", withoutVersion}) {
        const engine::BackupFile file(path);
        // Each of the three choices is wrong for some of the versions, yet the result must agree
        // with the database that SetUp opened without a choice.
        for (const auto chosen : {engine::Layout::Server2000, engine::Layout::Server2005, engine::Layout::Server2008}) {
            const auto database = engine::Database::open(file, 0, {.layout = chosen});
            EXPECT_EQ(database->layout(), database_->layout());
            EXPECT_EQ(database->catalogue().objects.size(), database_->catalogue().objects.size());
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Servers, EveryVersion,
                         testing::Combine(testing::Values(539, 598, 611, 655, 661, 706, 782, 852, 869, 904, 957),
                                          testing::Bool()),
                         [](const auto& test) {
                             // Gives names such as 539Advanced and 904Quick, so that a failure
                             // tells version and scan at once.
                             return std::to_string(std::get<0>(test.param)) +
                                    (std::get<1>(test.param) ? "Advanced" : "Quick");
                         });

}  // namespace
