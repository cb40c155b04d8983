/*
 * Checks that a table hands out handles that stay unique, recognises those whose entry is gone,
 * and survives being changed from an entry's destructor. The first test keeps two entries alive at
 * a time and removes one before the other. The second lets the removal of a parent set off further
 * calls into the same table.
 */
#include "platform/base/system/HandleTable.h"

#include <gtest/gtest.h>

#include <memory>
#include <set>

#include "platform/base/Types.h"

TEST(HandleTable, NeverHandsOutAHandleTwiceAndKnowsStaleOnes) {
    HandleTable<int, HWND> table;
    std::set<HWND> seen;
    for (int i = 0; i < 10'000; ++i) {
        const HWND first = table.Add(i);
        const HWND second = table.Add(-i);
        EXPECT_GT(reinterpret_cast<UINT_PTR>(first), 0xFFFFu);
        EXPECT_TRUE(seen.insert(first).second && seen.insert(second).second);
        EXPECT_EQ(*table.Find(first), i);
        EXPECT_EQ(table.Remove(first), i);
        EXPECT_EQ(table.Find(first), nullptr);
        EXPECT_FALSE(table.Remove(first).has_value());
        EXPECT_EQ(*table.Find(second), -i);
        table.Remove(second);
    }
    EXPECT_EQ(table.Count(), 0u);
    for (const UINT_PTR never : {UINT_PTR{0}, UINT_PTR{1}, UINT_PTR{0xFFFF}, ~UINT_PTR{0}}) {
        EXPECT_FALSE(table.Contains(reinterpret_cast<HWND>(never)));
    }
}

TEST(HandleTable, AnEntryMayAddAndRemoveOthersWhileItDies) {
    struct Owner {
        HandleTable<std::unique_ptr<Owner>>* table;
        void* child = nullptr;
        // Runs inside Remove, so the table must already be consistent. The child's own child is
        // null, which Remove must accept.
        ~Owner() {
            table->Remove(child);
            table->Remove(table->Add(nullptr));
        }
    };
    HandleTable<std::unique_ptr<Owner>> table;
    void* const child = table.Add(std::make_unique<Owner>(&table));
    void* const parent = table.Add(std::make_unique<Owner>(&table, child));
    table.Remove(parent);
    EXPECT_EQ(table.Count(), 0u);
    EXPECT_FALSE(table.Contains(child));
}
