#include "uilib/foundation/OwnedList.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

/// Looks through its list when it ends.
struct Member {
    using List = CZavuOwnedList<Member>;

    Member(const List& itsList, int itsNumber) : list(itsList), number(itsNumber) {}
    ~Member() {
        for (const auto& other : list) {
            EXPECT_TRUE(other && other.get() != this) << number;
        }
    }

    const List& list;
    const int number;
};

TEST(OwnedList, WhoEndsHasLeftItBefore) {
    const struct {
        const char* name;
        std::function<void(Member::List&)> change;
        std::vector<int> left;
    } cases[] = {{"one goes", [](auto& list) { list.erase(list.begin() + 1); }, {0, 2, 3}},
                 {"the last two go", [](auto& list) { list.erase(list.end() - 2, list.end()); }, {0, 1}},
                 {"the even ones go",
                  [](auto& list) { erase_if(list, [](auto& one) { return one->number % 2 == 0; }); },
                  {1, 3}},
                 {"all go", [](auto& list) { list.clear(); }, {}},
                 {"another list takes its place", [](auto& list) { list = Member::List(); }, {}},
                 {"it ends", [](auto&) {}, {0, 1, 2, 3}}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Member::List list;
        for (int number = 0; number < 4; ++number) {
            list.push_back(std::make_unique<Member>(list, number));
        }
        each.change(list);
        std::vector<int> left;
        for (const Member* const one : PointersTo(list)) {
            left.push_back(one->number);
        }
        EXPECT_EQ(left, each.left);
    }
}

}  // namespace
