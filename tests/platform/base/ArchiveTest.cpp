#include "platform/base/objects/Archive.h"

#include <gtest/gtest.h>

#include <cstring>
#include <functional>
#include <memory>

#include "platform/base/files/MemoryFile.h"
#include "platform/base/objects/Array.h"
#include "platform/base/objects/Map.h"
#include "platform/base/system/GlobalMemory.h"

namespace {

/// Something with a part that other objects may share.
class Part : public CObject {
    DECLARE_SERIAL(Part)

public:
    ~Part() override { --alive; }
    void Serialize(CArchive& archive) override {
        if (archive.IsStoring()) {
            archive << number << next;
        } else {
            schema = archive.GetObjectSchema();
            again = archive.GetObjectSchema();
            archive >> number >> next;
        }
    }

    static inline int alive = 0;
    int number = 0;
    Part* next = nullptr;
    UINT schema = 0;
    UINT again = 0;

protected:
    Part() { ++alive; }

public:
    static std::unique_ptr<Part> Make(int number) {
        std::unique_ptr<Part> part(new Part);
        part->number = number;
        return part;
    }
};
IMPLEMENT_SERIAL(Part, CObject, 3 | VERSIONABLE_SCHEMA)

class StrictPart : public Part {
    DECLARE_SERIAL(StrictPart)
};
IMPLEMENT_SERIAL(StrictPart, Part, 2)

/// Known by name, and never to be stored.
class Unstored : public CObject {
    DECLARE_DYNCREATE(Unstored)
};
IMPLEMENT_DYNCREATE(Unstored, CObject)

std::vector<BYTE> Store(const std::function<void(CArchive&)>& write) {
    CMemFile file;
    CArchive archive(&file, CArchive::store);
    write(archive);
    archive.Close();
    std::vector<BYTE> bytes(file.GetLength());
    file.SeekToBegin();
    file.Read(bytes.data(), static_cast<UINT>(bytes.size()));
    return bytes;
}

void Load(std::vector<BYTE> bytes, const std::function<void(CArchive&)>& read) {
    CMemFile file(bytes.data(), static_cast<UINT>(bytes.size()));
    CArchive archive(&file, CArchive::load);
    read(archive);
}

int CauseOf(const std::vector<BYTE>& bytes, const std::function<void(CArchive&)>& read) {
    try {
        Load(bytes, read);
    } catch (const CArchiveException& error) {
        return error.m_cause;
    }
    return CArchiveException::none;
}

}  // namespace

TEST(RuntimeClass, CreatesByNameAndKnowsItsBases) {
    const CRuntimeClass* found = CRuntimeClass::FromName(u"StrictPart");
    ASSERT_EQ(found, RUNTIME_CLASS(StrictPart));
    const std::unique_ptr<CObject> object(found->CreateObject());
    EXPECT_TRUE(object->IsKindOf(RUNTIME_CLASS(Part)) && object->IsKindOf(RUNTIME_CLASS(CObject)));
    EXPECT_FALSE(object->IsKindOf(RUNTIME_CLASS(Unstored)));
    EXPECT_EQ(CRuntimeClass::FromName("Nobody"), nullptr);
    EXPECT_EQ(RUNTIME_CLASS(CObject)->CreateObject(), nullptr);
}

TEST(Archive, KeepsValuesOfEverySize) {
    const CString longText(u'x', 0x12345);
    const auto bytes = Store([&](CArchive& archive) {
        archive << 0x12345678 << BYTE{1} << WORD{0x2345} << 1.5 << LONGLONG{-2} << CString(u"é\xD800") << longText;
        archive << CString(u'y', 300) << CRect(1, 2, 3, 4);
        archive.WriteCount(50);
        archive.WriteCount(0x10000);
    });
    EXPECT_EQ((std::vector<BYTE>(bytes.begin(), bytes.begin() + 7)),
              (std::vector<BYTE>{0x78, 0x56, 0x34, 0x12, 1, 0x45, 0x23}));
    Load(bytes, [&](CArchive& archive) {
        int number = 0;
        BYTE byte = 0;
        WORD word = 0;
        double real = 0;
        LONGLONG large = 0;
        CString text, second, third;
        CRect rect;
        archive >> number >> byte >> word >> real >> large >> text >> second >> third >> rect;
        EXPECT_TRUE(number == 0x12345678 && byte == 1 && word == 0x2345 && real == 1.5 && large == -2);
        EXPECT_EQ(text, u"é\xD800");
        EXPECT_EQ(second, longText);
        EXPECT_EQ(third, CString(u'y', 300));
        EXPECT_EQ(rect, CRect(1, 2, 3, 4));
        EXPECT_THROW(archive.ReadCount(), CArchiveException) << "fewer bytes are left than elements";
        EXPECT_THROW(archive << 1, CArchiveException);
    });
}

TEST(Archive, SharedAndCircularObjectsComeBackAsTheyWere) {
    const auto first = Part::Make(1);
    const auto second = Part::Make(2);
    first->next = second.get();
    second->next = first.get();
    const auto bytes = Store([&](CArchive& archive) {
        archive << first.get() << second.get();
        archive.WriteObject(nullptr);
    });
    const char name[] = "Part";
    EXPECT_NE(std::search(bytes.begin(), bytes.end(), name, name + 4), bytes.end());
    Load(bytes, [](CArchive& archive) {
        Part* one = nullptr;
        Part* two = nullptr;
        Part* none = nullptr;
        archive >> one >> two >> none;
        const std::unique_ptr<Part> owners[] = {std::unique_ptr<Part>(one), std::unique_ptr<Part>(two)};
        EXPECT_TRUE(one->number == 1 && one->next == two && two->next == one && !none);
        EXPECT_EQ(one->schema, 3u);
        EXPECT_EQ(one->again, ~0u) << "the schema is told once";
    });
}

TEST(Archive, ManyObjectsNeedLongIndexes) {
    constexpr int kCount = 0x8100;
    std::vector<std::unique_ptr<Part>> parts;
    for (int i = 0; i < kCount; ++i) {
        parts.push_back(Part::Make(i));
    }
    const auto bytes = Store([&](CArchive& archive) {
        for (const auto& part : parts) {
            archive << part.get();
        }
        archive << parts.back().get();
    });
    Load(bytes, [&](CArchive& archive) {
        std::vector<std::unique_ptr<Part>> read(kCount);
        for (int i = 0; i < kCount; ++i) {
            Part* part = nullptr;
            archive >> part;
            read[static_cast<std::size_t>(i)].reset(part);
            ASSERT_EQ(part->number, i);
        }
        Part* last = nullptr;
        archive >> last;
        EXPECT_EQ(last, read.back().get());
    });
}

TEST(Archive, RefusesWhatItMustNotCreate) {
    const int before = Part::alive;
    const auto readPart = [](CArchive& archive) { delete archive.ReadObject(RUNTIME_CLASS(Part)); };
    const auto strict = std::unique_ptr<CObject>(RUNTIME_CLASS(StrictPart)->CreateObject());
    auto bytes = Store([&](CArchive& archive) { archive.WriteObject(strict.get()); });

    EXPECT_EQ(CauseOf(bytes, [](CArchive& archive) { archive.ReadObject(RUNTIME_CLASS(CFile)); }),
              CArchiveException::badClass);
    auto otherSchema = bytes;
    otherSchema[2] = 9;
    EXPECT_EQ(CauseOf(otherSchema, readPart), CArchiveException::badSchema);
    auto otherName = bytes;
    otherName[6] = 'Q';
    EXPECT_EQ(CauseOf(otherName, readPart), CArchiveException::badClass);
    std::vector<BYTE> unstored = {0xFF, 0xFF, 0xFF, 0xFF, 8, 0, 'U', 'n', 's', 't', 'o', 'r', 'e', 'd'};
    EXPECT_EQ(CauseOf(unstored, [](CArchive& archive) { archive.ReadObject(nullptr); }), CArchiveException::badClass);
    EXPECT_EQ(CauseOf({5, 0}, readPart), CArchiveException::badIndex);
    EXPECT_EQ(CauseOf({5, 0x80}, readPart), CArchiveException::badIndex);
    EXPECT_THROW(Store([](CArchive& archive) { archive.WriteObject(std::make_unique<Unstored>().get()); }),
                 CNotSupportedException);
    for (std::size_t size = 0; size < bytes.size(); ++size) {
        EXPECT_EQ(CauseOf({bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(size)}, readPart),
                  CArchiveException::endOfFile);
    }
    EXPECT_EQ(Part::alive, before + 1) << "half-read objects are gone";
}

TEST(Archive, DeepNestingEndsInAnErrorAndNotInACrash) {
    std::vector<BYTE> bytes = {0xFF, 0xFF, 3, 0, 4, 0, 'P', 'a', 'r', 't', 0, 0, 0, 0};
    for (int i = 0; i < 200'000; ++i) {
        bytes.insert(bytes.end(), {1, 0x80, 0, 0, 0, 0});
    }
    const int before = Part::alive;
    EXPECT_EQ(CauseOf(bytes, [](CArchive& archive) { archive.ReadObject(nullptr); }), CArchiveException::badClass);
    EXPECT_EQ(Part::alive, before);
}

TEST(Archive, ContainersRoundTrip) {
    CArray<int, int> numbers;
    CStringArray texts;
    CMap<int, int, CString, LPCWSTR> map;
    CObList objects;
    const auto part = Part::Make(5);
    for (int i = 0; i < 3; ++i) {
        numbers.Add(i * i);
        texts.Add(CString(u'a', i));
        map[i] = CString(u'b', i);
    }
    objects.AddTail(part.get());
    objects.AddTail(part.get());
    const auto bytes = Store([&](CArchive& archive) {
        numbers.Serialize(archive);
        texts.Serialize(archive);
        map.Serialize(archive);
        objects.Serialize(archive);
    });
    EXPECT_EQ((std::vector<BYTE>(bytes.begin(), bytes.begin() + 10)),
              (std::vector<BYTE>{3, 0, 0, 0, 0, 0, 1, 0, 0, 0}));
    Load(bytes, [&](CArchive& archive) {
        CArray<int, int> readNumbers;
        CStringArray readTexts;
        CMap<int, int, CString, LPCWSTR> readMap;
        CObList readObjects;
        readNumbers.Serialize(archive);
        readTexts.Serialize(archive);
        readMap.Serialize(archive);
        readObjects.Serialize(archive);
        EXPECT_EQ(readNumbers.GetAt(2), 4);
        EXPECT_EQ(readTexts.GetAt(2), u"aa");
        EXPECT_EQ(readMap[2], u"bb");
        ASSERT_EQ(readObjects.GetCount(), 2);
        EXPECT_EQ(readObjects.GetHead(), readObjects.GetTail());
        const std::unique_ptr<CObject> owner(readObjects.GetHead());
        EXPECT_EQ(dynamic_cast<Part*>(owner.get())->number, 5);
    });
    EXPECT_EQ(
        CauseOf({0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0x7F, 1, 2}, [&](CArchive& archive) { numbers.Serialize(archive); }),
        CArchiveException::endOfFile);
}

TEST(MemoryFile, HandsItsBytesOverAndGivesBackWhatTheArchiveReadAhead) {
    CMemFile file;
    {
        CArchive archive(&file, CArchive::store);
        archive << 1 << 2;
        archive.Close();
        file.Write("tail", 4);
    }
    file.SeekToBegin();
    CArchive archive(&file, CArchive::load);
    int number = 0;
    archive >> number;
    archive.Close();
    EXPECT_EQ(file.GetPosition(), 4u);
    EXPECT_EQ(file.GetLength(), 12u);
    const std::unique_ptr<BYTE, decltype(&std::free)> bytes(file.Detach(), &std::free);
    EXPECT_EQ(std::string(reinterpret_cast<char*>(bytes.get()) + 8, 4), "tail");
    EXPECT_EQ(file.GetLength(), 0u);
    EXPECT_EQ(file.Detach(), nullptr);

    BYTE foreign[4] = {};
    CMemFile fixed(foreign, 4);
    fixed.Write("abcd", 4);
    EXPECT_EQ(foreign[3], 'd');
    try {
        fixed.Write("e", 1);
        FAIL();
    } catch (const CFileException& error) {
        EXPECT_EQ(error.m_cause, CFileException::diskFull);
    }
    EXPECT_THROW(fixed.Seek(-5, CFile::current), CFileException);
}

TEST(MemoryFile, IsWrittenFromItsNewEndAfterItWasCut) {
    CMemFile file;
    file.Write("former", 6);
    file.SetLength(2);
    file.Write("und", 3);
    const std::unique_ptr<BYTE, decltype(&std::free)> bytes(file.Detach(), &std::free);
    EXPECT_EQ(std::string(reinterpret_cast<char*>(bytes.get()), 5), "found");
}

TEST(SharedFile, PassesBlocksOfMemory) {
    CSharedFile file;
    file.Write("content", 7);
    const HGLOBAL block = file.Detach();
    EXPECT_EQ(GlobalSize(block), 7u);
    {
        CSharedFile reader;
        reader.SetHandle(block);
        char text[8] = {};
        EXPECT_EQ(reader.Read(text, 8), 7u);
        EXPECT_STREQ(text, "content");
        EXPECT_EQ(reader.Detach(), block);
        reader.SetHandle(block);
    }
    EXPECT_EQ(GlobalLock(block), nullptr) << "the file owned it";
    BYTE foreign[] = {'a', 'b', 'c'};
    CSharedFile over;
    over.Attach(foreign, sizeof foreign);
    const HGLOBAL copy = over.Detach();
    ASSERT_EQ(GlobalSize(copy), sizeof foreign);
    EXPECT_EQ(std::memcmp(GlobalLock(copy), foreign, sizeof foreign), 0);
    GlobalUnlock(copy);
    GlobalFree(copy);

    CSharedFile empty;
    const HGLOBAL none = empty.Detach();
    EXPECT_EQ(GlobalSize(none), 0u);
    EXPECT_EQ(GlobalFree(none), nullptr);
}
