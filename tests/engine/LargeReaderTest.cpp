#include "engine/records/LargeReader.h"

#include <gtest/gtest.h>

#include <fstream>

#include "tests/engine/ReadBack.h"

namespace {

template <typename... Numbers>
std::string bytes(Numbers... numbers) {
    std::string result;
    (result.append(reinterpret_cast<const char*>(&numbers), sizeof numbers), ...);
    return result;
}

using U16 = std::uint16_t;
using U32 = std::uint32_t;
using U64 = std::uint64_t;

constexpr U64 valueId = 0x1230000;

/// Pieces of one value, each in its own slot of page (1:0).
class LargeReaderTest : public testing::Test {
protected:
    void addPiece(U16 kind, const std::string& content) {
        pieces_.push_back(bytes(U16{8}, static_cast<U16>(14 + content.size()), valueId, kind) + content);
    }
    void addData(const std::string& data) { addPiece(3, data); }
    /// A node whose parts end at these offsets and lie in these slots.
    void addNode(const std::vector<std::pair<U64, U16>>& links, int count = -1) {
        std::string content = bytes(U16{500}, static_cast<U16>(count < 0 ? links.size() : count), U16{0});
        for (const auto& [end, slot] : links) {
            content += bytes(end, U32{0}, U16{1}, slot);
        }
        addPiece(2, content);
    }
    /// What a record holds in place of a value of this length that begins in a slot.
    static std::string pointer(U32 length, U16 slot) {
        return bytes(U32{4}, U32{0}, static_cast<U32>(valueId >> 16), length, U32{0}, U16{1}, slot);
    }

    /// The value, and the error after its end. Read as often as told, by one reader.
    std::pair<std::string, bool> read(const std::string& pointer, int times = 1) {
        std::string page(engine::extentSize, '\0');
        page[0] = 1;
        page[1] = 3;
        page[36] = 1;
        page[22] = static_cast<char>(pieces_.size());
        std::size_t at = 96;
        for (std::size_t i = 0; i < pieces_.size(); ++i) {
            page.replace(at, pieces_[i].size(), pieces_[i]);
            page.replace(engine::pageSize - 2 - 2 * i, 2, bytes(static_cast<U16>(at)));
            at += pieces_[i].size();
        }
        std::ofstream(folder_ / "page", std::ios::binary) << page;
        const engine::InputFile file(folder_ / "page");
        engine::BackupSet set;
        set.pages = {{0, page.size()}};
        const engine::BackupSet* const sets[] = {&set};
        const engine::PageStore store(file, sets);
        engine::LargeReader reader(store);
        std::string value;
        for (; times > 0; --times) {
            reader.start(pointer);
            value.clear();
            for (std::string_view piece = reader.next(); !piece.empty(); piece = reader.next()) {
                value += piece;
            }
        }
        return {value, reader.error() != nullptr};
    }

    readback::TemporaryFolder folder_;
    std::vector<std::string> pieces_;
};

TEST_F(LargeReaderTest, PiecesInOrder) {
    addData("one ");
    addData("two ");
    addData("three");
    addNode({{4, 0}, {8, 1}});
    addNode({{8, 3}, {13, 2}});
    EXPECT_EQ(read(pointer(13, 4)), std::pair(std::string("one two three"), false));
}

TEST_F(LargeReaderTest, NoValueIsLargerThanItsBackup) {
    constexpr U64 links = 100, piece = 2000;
    addData(std::string(piece, 'x'));
    U64 size = piece;
    for (U16 below = 0; below < 3; ++below, size *= links) {
        std::vector<std::pair<U64, U16>> parts;
        for (U64 part = 1; part <= links; ++part) {
            parts.emplace_back(part * size, below);
        }
        addNode(parts);
    }
    const auto [value, isIncomplete] = read(pointer(static_cast<U32>(size), 3));
    EXPECT_TRUE(isIncomplete);
    EXPECT_LE(value.size(), engine::extentSize);
}

/// Each piece is small, and leads to another page again.
TEST_F(LargeReaderTest, NoValueHasMoreLinksThanItsBackupHasRoomFor) {
    addData("x");
    std::vector<std::pair<U64, U16>> links;
    for (U64 end = 1; end <= 200; ++end) {
        links.emplace_back(end, 0);
    }
    addNode(links);
    for (auto& [end, slot] : links) {
        end *= 200;
        slot = 1;
    }
    addNode(links);
    const auto [value, isIncomplete] = read(pointer(40000, 2));
    EXPECT_TRUE(isIncomplete);
    EXPECT_LT(value.size(), 20000);
}

/// Though each of them may be read once more, where an old copy of its row has come back.
TEST_F(LargeReaderTest, RowsDoNotShareTheirValues) {
    addData(std::string(7000, 'x'));
    EXPECT_FALSE(read(pointer(7000, 0), 2).second);
    EXPECT_TRUE(read(pointer(7000, 0), 20).second);
}

/// That of a text which its table keeps in the row is one.
TEST_F(LargeReaderTest, AnyRootIsTriedWhosePiecesHaveItsNumber) {
    addData("text");
    EXPECT_EQ(read(pointer(4, 0).replace(0, 1, "\1")), std::pair(std::string("text"), false));
    EXPECT_TRUE(read(pointer(4, 0).replace(0, 1, "\1").replace(8, 1, "x")).second);
}

TEST_F(LargeReaderTest, ADamagedRootIsNoEmptyValue) {
    addPiece(5, bytes(U16{5}, U16{0}, U16{0}, U32{0}));      // 0: no links
    addPiece(5, bytes(U16{5}, U16{60000}, U16{0}, U32{0}));  // 1: more than there is room for
    addPiece(77, "text");                                    // 2: of no known kind
    const auto root = [](U16 slot) { return bytes(valueId, U32{0}, U16{1}, slot); };
    EXPECT_EQ(read(root(0)), std::pair(std::string(), false));
    EXPECT_TRUE(read(root(1)).second);
    EXPECT_TRUE(read(root(2)).second);
}

TEST_F(LargeReaderTest, DamageEndsTheValueAtOnce) {
    addData("one ");
    addNode({{4, 0}, {8, 1}});   // 1: its second part is itself
    addNode({{8, 2}});           // 2: nothing but itself
    addNode({{4, 0}, {3, 0}});   // 3: ends run backwards
    addNode({{4, 0}}, 60000);    // 4: more links than there is room for
    addNode({{4, 0}, {9, 0}});   // 5: a part longer than its piece
    addNode({{4, 0}, {8, 77}});  // 6: no such slot
    const std::pair<int, U32> cases[] = {{1, 8}, {2, 8}, {3, 3}, {4, 4}, {5, 9}, {6, 8}, {0, 5}, {0, 0xffffffff}};
    for (const auto& [slot, length] : cases) {
        SCOPED_TRACE(slot);
        const auto [value, isIncomplete] = read(pointer(length, static_cast<U16>(slot)));
        EXPECT_TRUE(isIncomplete);
        EXPECT_LE(value.size(), length);
    }
    EXPECT_TRUE(read("no pointer").second);
    EXPECT_TRUE(read(pointer(4, 0).replace(8, 1, "x")).second) << "a piece of another value";
}

}  // namespace
