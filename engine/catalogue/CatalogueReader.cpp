#include "engine/catalogue/CatalogueReader.h"

#include <algorithm>

#include "engine/catalogue/CatalogueBuilder.h"
#include "engine/values/Unicode.h"

namespace engine {

namespace {

constexpr std::int64_t encryptedFlag = 0x1;
constexpr std::int64_t oneByteFlag = 0x2;  // each character has one byte, whatever the code page

/// A number of its own, or one within a variant.
std::int64_t formOf(const Record& record, Place form) {
    constexpr std::size_t variantHead = 2;
    return form.size != 0 ? form.number(record) : numberAt<std::int32_t>(form.bytes(record), variantHead);
}

void appendPiece(std::u16string& text, std::string_view bytes, bool isOneByte) {
    if (isOneByte) {
        for (const char byte : bytes) {
            text.push_back(static_cast<unsigned char>(byte));
        }
        return;
    }
    appendStored(text, bytes);
}

/// What is created by a statement of its own has that statement as its text.
bool isModule(const Object& object) {
    switch (object.type) {
        case ObjectType::View:
        case ObjectType::Procedure:
        case ObjectType::ReplicationFilter:
        case ObjectType::ScalarFunction:
        case ObjectType::InlineFunction:
        case ObjectType::TableFunction:
        case ObjectType::Trigger:
        case ObjectType::Rule:
            return true;
        case ObjectType::Default:
            return object.parent == 0;
        default:
            return false;
    }
}

bool containsCreate(std::u16string_view text) {
    constexpr std::u16string_view word = u"create";
    const auto lower = [](char16_t unit) { return unit < 0x80 ? static_cast<char16_t>(unit | 0x20) : unit; };
    return std::search(text.begin(), text.end(), word.begin(), word.end(),
                       [&](char16_t one, char16_t other) { return lower(one) == other; }) != text.end();
}

/// Old servers cut a text into pieces of this many characters. Behind a whole one nothing shows that the next is lost.
bool endsInWholePiece(const ObjectText& text, const StoredText& stored, Layout layout) {
    constexpr std::size_t wholePiece = 4000;
    return layout == Layout::Server2000 && text.text.size() == stored.pieces.size() * wholePiece;
}

}  // namespace

StoredCatalogue readCatalogue(const SystemRecords& records, const BackupSet& set, Layout layout, Progress* progress) {
    return CatalogueBuilder::forLayout(layout, records, set)->build(progress);
}

ObjectText readPieces(const SystemRecords& records, const StoredText& stored, Layout layout) {
    const TextTable& table = systemTables(layout).texts;
    ObjectText result;
    result.state = stored.pieces.empty() ? ObjectText::State::Lost : ObjectText::State::Readable;
    std::int64_t expected = table.firstPiece;
    for (const RecordId id : stored.pieces) {
        bool isWhole = false;
        records.read(id, [&](const Record& record) {
            const std::int64_t form = formOf(record, table.form);
            const std::optional<std::string> bytes =
                records.value(record.variable(static_cast<std::size_t>(table.text.at)));
            isWhole = bytes.has_value() && table.piece.number(record) == expected++;
            if ((form & encryptedFlag) != 0) {
                result.state = ObjectText::State::Encrypted;
            } else if (bytes) {
                appendPiece(result.text, *bytes, (form & oneByteFlag) != 0);
            }
        });
        if (!isWhole && result.state == ObjectText::State::Readable) {
            result.state = ObjectText::State::Lost;
        }
    }
    return result;
}

ObjectText readText(const SystemRecords& records, const StoredCatalogue& catalogue, Layout layout, ObjectId id,
                    bool mayLackPieces) {
    const auto stored = catalogue.texts.find(id);
    const Object* const object = catalogue.catalogue.find(id);
    if (stored == catalogue.texts.end() || object == nullptr) {
        return {};
    }
    std::vector<ObjectText> texts;
    for (const StoredText& one : stored->second) {
        ObjectText& text = texts.emplace_back(readPieces(records, one, layout));
        if (text.state == ObjectText::State::Readable && isModule(*object) && !containsCreate(text.text)) {
            text.state = ObjectText::State::Encrypted;
        }
        if (text.state == ObjectText::State::Readable && mayLackPieces && endsInWholePiece(text, one, layout)) {
            text.state = ObjectText::State::Lost;
        }
        if (text.state == ObjectText::State::Encrypted) {
            text.text.clear();
        }
    }
    ObjectText result = std::move(texts.front());
    texts.erase(texts.begin());
    result.numbered = std::move(texts);
    return result;
}

}  // namespace engine
