#include "uilib/foundation/Registry.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "platform/base/objects/Array.h"

namespace {

constexpr LPCTSTR kPath = u"Software\\Registry test\\Window\\";

class Element : public CObject {
    DECLARE_SERIAL(Element)
};
IMPLEMENT_SERIAL(Element, CObject, 1)

class ZavuRegistryTest : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(store.CreateKey(kPath)); }
    void TearDown() override {
        store.Close();
        ::RegDeleteKey(HKEY_CURRENT_USER, u"Software\\Registry test\\Window");
    }
    CZavuRegistry store;
};

TEST_F(ZavuRegistryTest, KeepsValuesOfEachKind) {
    CArray<int, int> list;
    list.Add(7);
    list.Add(-1);
    EXPECT_TRUE(store.WriteInt(u"number", -5));
    EXPECT_TRUE(store.WriteString(u"text", u"Straße"));
    EXPECT_TRUE(store.WriteRect(u"rect", CRect(-1, 2, 3, 4)));
    EXPECT_TRUE(store.WriteObject(u"object", list));

    CZavuRegistry reader(FALSE, TRUE);
    ASSERT_TRUE(reader.Open(kPath));
    int number = 0;
    CString text;
    CRect rect;
    CArray<int, int> found;
    EXPECT_TRUE(reader.ReadInt(u"number", number));
    EXPECT_EQ(number, -5);
    DWORD unsignedNumber = 0;
    EXPECT_TRUE(reader.ReadInt(u"number", unsignedNumber));
    EXPECT_EQ(unsignedNumber, 0xFFFFFFFB);
    EXPECT_TRUE(reader.ReadString(u"text", text));
    EXPECT_EQ(text, u"Straße");
    EXPECT_TRUE(reader.ReadRect(u"rect", rect));
    EXPECT_EQ(rect, CRect(-1, 2, 3, 4));
    EXPECT_TRUE(reader.ReadObject(u"object", found));
    ASSERT_EQ(found.GetSize(), 2);
    EXPECT_EQ(found[1], -1);

    EXPECT_FALSE(reader.WriteInt(u"number", 1));
    EXPECT_FALSE(reader.CreateKey(kPath));
}

TEST_F(ZavuRegistryTest, AnObjectThatCannotBeWrittenLeavesTheStoredOne) {
    class Unwritable : public CObject {
        void Serialize(CArchive&) override { throw std::runtime_error("no class to write"); }
    };
    CArray<int, int> list;
    list.Add(7);
    Unwritable object;
    ASSERT_TRUE(store.WriteObject(u"object", list));
    EXPECT_FALSE(store.WriteObject(u"object", object));
    EXPECT_FALSE(store.ReadObject(u"object", object));
    list.RemoveAll();
    EXPECT_TRUE(store.ReadObject(u"object", list));
    EXPECT_EQ(list.GetSize(), 1);
}

TEST_F(ZavuRegistryTest, AListThatOwnsItsObjectsTakesNoneTwiceAndNoneOfAnotherClass) {
    const auto element = std::make_unique<Element>();
    CObList stored;
    CObList found;
    stored.AddTail(element.get());
    ASSERT_TRUE(store.WriteObject(u"list", stored));
    EXPECT_TRUE(store.ReadObjectList(u"list", found, RUNTIME_CLASS(Element)));
    EXPECT_FALSE(store.ReadObjectList(u"list", found, RUNTIME_CLASS(CZavuRegistry)));
    stored.AddTail(static_cast<CObject*>(nullptr));
    ASSERT_TRUE(store.WriteObject(u"list", stored));
    EXPECT_FALSE(store.ReadObjectList(u"list", found, RUNTIME_CLASS(Element))) << "nothing is of no class";
    stored.RemoveTail();
    stored.AddTail(element.get());
    ASSERT_TRUE(store.WriteObject(u"list", stored));
    EXPECT_FALSE(store.ReadObjectList(u"list", found));
    ASSERT_EQ(found.GetCount(), 1) << "as it was read before";
    delete found.GetHead();
}

TEST_F(ZavuRegistryTest, WhatDoesNotFitLeavesTheCallersValue) {
    const BYTE odd[] = {9, 0, 1};
    ASSERT_TRUE(store.WriteBinary(u"odd", odd, sizeof odd));
    ASSERT_TRUE(store.WriteString(u"text", u"5"));
    int number = 42;
    CRect rect(1, 2, 3, 4);
    CArray<int, int> list;
    EXPECT_FALSE(store.ReadInt(u"text", number));
    EXPECT_FALSE(store.ReadInt(u"missing", number));
    EXPECT_EQ(number, 42);
    EXPECT_FALSE(store.ReadRect(u"odd", rect));
    EXPECT_EQ(rect, CRect(1, 2, 3, 4));
    EXPECT_FALSE(store.ReadObject(u"odd", list));

    EXPECT_FALSE(store.Open(u"Software\\Registry test\\Other"));
    EXPECT_FALSE(store.ReadString(u"text", *std::make_unique<CString>()));
}

}  // namespace
