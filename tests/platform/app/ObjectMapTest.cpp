#include "platform/app/core/ObjectMap.h"

#include <gtest/gtest.h>

#include "platform/base/Types.h"

TEST(ObjectMap, WhatStoodForAGoneHandleNeverStandsForTheNextOneInItsPlace) {
    struct Window {
        HWND handle;
    };
    const auto make = [](HWND handle) { return std::make_unique<Window>(Window{handle}); };
    HandleTable<int, HWND> table;
    ObjectMap<Window, HWND> map;

    const HWND gone = table.Add(0);
    Window goneObject{gone};
    map.SetPermanent(gone, &goneObject);
    table.Remove(gone);
    const HWND living = table.Add(0);
    ASSERT_EQ(SlotOfHandle(living), SlotOfHandle(gone));
    EXPECT_EQ(map.FindPermanent(living), nullptr);
    Window* const temporary = map.Find(living, make);
    EXPECT_EQ(map.Find(living, make), temporary);

    // Asking for the gone one, or leaving it late, does not touch the living one.
    Window livingObject{living};
    map.SetPermanent(living, &livingObject);
    EXPECT_EQ(map.FindPermanent(gone), nullptr);
    EXPECT_EQ(map.Find(gone, make)->handle, gone);
    map.SetPermanent(gone, &goneObject);
    map.RemovePermanent(gone);
    EXPECT_EQ(map.Find(living, make), &livingObject);

    // Temporary objects last until the program is idle, and are told before they go.
    map.RemovePermanent(living);
    EXPECT_EQ(map.Find(living, make), temporary);
    int released = 0;
    const auto isThere = [&](HWND handle) { return table.Find(handle) != nullptr; };
    const auto release = [&](Window& window) {
        EXPECT_EQ(map.FindPermanent(window.handle), nullptr);
        ++released;
    };
    map.DeleteTemporary(release, isThere);
    EXPECT_EQ(released, 2);
    EXPECT_EQ(map.Find(living, make)->handle, living);

    // In a modal loop those go that stand for nothing any more, but what the handlers around it use stays.
    const HWND inner = table.Add(0);
    const HWND brief = table.Add(0);
    {
        const TemporaryObjectsScope loop;
        map.Find(inner, make);
        map.Find(brief, make);
        table.Remove(living);
        table.Remove(brief);
        released = 0;
        map.DeleteTemporary([&](Window& window) { released += window.handle == brief ? 1 : 100; }, isThere);
        EXPECT_EQ(released, 1);
    }
    map.DeleteTemporary(release, isThere);
    EXPECT_EQ(released, 3);

    // Nor does the next loop take what the handler has asked for between the two, or again.
    {
        const TemporaryObjectsScope first;
        map.Find(inner, make);
    }
    const HWND between = table.Add(0);
    map.Find(between, make);
    table.Remove(between);
    {
        const TemporaryObjectsScope second;
        map.DeleteTemporary([](Window&) { ADD_FAILURE(); }, isThere);
    }

    // No handles at all, as programs pass them to name a place in the order of windows.
    for (const INT_PTR number : {-2, -1, 0, 1}) {
        const HWND place = reinterpret_cast<HWND>(number);
        EXPECT_EQ(map.FindPermanent(place), nullptr);
        EXPECT_EQ(map.Find(place, make) != nullptr, number != 0);
    }
}
