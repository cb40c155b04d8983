#include <gtest/gtest.h>

#include <map>
#include <random>

#include "platform/base/objects/Array.h"
#include "platform/base/objects/List.h"
#include "platform/base/objects/Map.h"
#include "platform/base/text/Characters.h"

namespace {

template <class Container>
std::vector<int> Values(const Container& container) {
    return {container.begin(), container.end()};
}

}  // namespace

TEST(Array, GrowsInsertsAndRemoves) {
    CArray<int, int> array;
    array.SetAtGrow(2, 7);
    EXPECT_EQ(Values(array), (std::vector{0, 0, 7}));
    EXPECT_EQ(array.Add(8), 3);
    array.InsertAt(1, 5, 2);
    array.InsertAt(7, 9);
    EXPECT_EQ(Values(array), (std::vector{0, 5, 5, 0, 7, 8, 0, 9}));
    array.RemoveAt(0, 6);
    array.Append(array);
    EXPECT_EQ(Values(array), (std::vector{0, 9, 0, 9}));
    array.InsertAt(1, &array);
    EXPECT_EQ(Values(array), (std::vector{0, 0, 9, 0, 9, 9, 0, 9}));
    for (const INT_PTR outside : {INT_PTR{-1}, INT_PTR{8}}) {
        EXPECT_THROW(array.GetAt(outside), CInvalidArgException);
        EXPECT_THROW(array.RemoveAt(outside, 1), CInvalidArgException);
    }
    EXPECT_THROW(array.RemoveAt(7, 2), CInvalidArgException);
}

TEST(Array, TakesItsOwnElements) {
    CStringArray array;
    array.Add(u"a text that is long enough");
    for (int i = 0; i < 100; ++i) {
        array.Add(array[0]);
        array.SetAtGrow(array.GetSize(), array[0]);
        array.InsertAt(0, array[array.GetUpperBound()]);
    }
    for (const CString& text : array) {
        EXPECT_EQ(text, u"a text that is long enough");
    }
}

TEST(List, KeepsPlacesWhileOthersComeAndGo) {
    CList<int, int> list;
    const POSITION two = list.AddTail(2);
    list.AddHead(1);
    const POSITION four = list.AddTail(4);
    list.InsertBefore(four, 3);
    list.InsertAfter(four, 5);
    list.RemoveHead();
    EXPECT_EQ(Values(list), (std::vector{2, 3, 4, 5}));
    POSITION position = two;
    EXPECT_EQ(list.GetNext(position), 2);
    list.RemoveAt(two);
    EXPECT_EQ(list.GetNext(position), 3);
    EXPECT_EQ(position, four);
    EXPECT_EQ(list.GetPrev(position), 4);
    EXPECT_EQ(position, list.FindIndex(0));
    list.AddTail(&list);
    list.AddHead(&list);
    EXPECT_EQ(Values(list), (std::vector{3, 4, 5, 3, 4, 5, 3, 4, 5, 3, 4, 5}));
    EXPECT_EQ(list.Find(5, list.Find(5)), list.FindIndex(5));
    EXPECT_EQ(list.FindIndex(12), nullptr);
    EXPECT_EQ(list.RemoveTail(), 5);
    list.RemoveAll();
    EXPECT_THROW(list.GetHead(), CInvalidArgException);
    EXPECT_THROW(list.RemoveTail(), CInvalidArgException);
}

TEST(Map, BehavesAsAMapUnderRandomUse) {
    CMap<int, int, int, int> map;
    std::map<int, int> expected;
    std::mt19937 random(1);
    for (int i = 0; i < 50'000; ++i) {
        const int key = static_cast<int>(random() % 2000) * 4096;
        if (random() % 3 == 0) {
            EXPECT_EQ(map.RemoveKey(key), expected.erase(key) == 1);
        } else {
            map[key] = expected[key] = i;
        }
    }
    EXPECT_EQ(map.GetCount(), static_cast<INT_PTR>(expected.size()));
    for (const auto& [key, value] : expected) {
        int found = -1;
        EXPECT_TRUE(map.Lookup(key, found));
        EXPECT_EQ(found, value);
    }
    int untouched = 42;
    EXPECT_FALSE(map.Lookup(1, untouched));
    EXPECT_EQ(untouched, 42);
}

TEST(Map, WalksInOrderAndLetsThePairGo) {
    CMap<CString, LPCWSTR, int, int> map;
    for (const LPCWSTR key : {u"one", u"two", u"three", u"four"}) {
        map.SetAt(key, lstrlen(key));
    }
    map.SetAt(u"one", 11);
    std::vector<CString> seen;
    for (POSITION position = map.GetStartPosition(); position;) {
        CString key;
        int value = 0;
        map.GetNextAssoc(position, key, value);
        seen.push_back(key);
        EXPECT_TRUE(map.RemoveKey(key));
    }
    EXPECT_EQ(seen, (std::vector<CString>{u"one", u"two", u"three", u"four"}));
    EXPECT_TRUE(map.IsEmpty());
    EXPECT_FALSE(map.RemoveKey(u"one"));
    map[u"again"] = 1;
    EXPECT_EQ(map.GetCount(), 1);
}
