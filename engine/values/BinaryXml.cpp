#include "engine/values/BinaryXml.h"

#include <algorithm>

#include "engine/records/Record.h"
#include "engine/values/Unicode.h"
#include "engine/values/ValueText.h"

namespace engine {

namespace {

constexpr std::string_view headStart = "\xDF\xFF";
constexpr std::string_view headEnd = "\xB0\x04";  // texts are UTF-16
constexpr std::size_t headSize = 5;
constexpr std::uint8_t lastVersion = 2;
/// Two bytes repeat a name: without a limit to its length, a few pages could stand for gigabytes of text.
constexpr std::size_t longestName = 8000;

// Tokens
constexpr std::uint8_t extension = 0xEA, defineQualified = 0xEF, defineName = 0xF0, cdataEnd = 0xF1, cdata = 0xF2,
                       comment = 0xF3, instruction = 0xF4, endAttributes = 0xF5, attribute = 0xF6, endElement = 0xF7,
                       element = 0xF8, encoding = 0xFD, declaration = 0xFE;

/// How the bytes of a typed value follow its token.
enum class Size : std::uint8_t { Fixed, Characters, Bytes, CodePage, Decimal };

struct ValueToken {
    std::uint8_t token;
    TypeId type;
    Size size = Size::Fixed;
};

constexpr ValueToken valueTokens[] = {
    {0x01, TypeId::SmallInt},
    {0x02, TypeId::Int},
    {0x03, TypeId::Real},
    {0x04, TypeId::Float},
    {0x05, TypeId::Money},
    {0x06, TypeId::Bit},
    {0x07, TypeId::TinyInt},
    {0x08, TypeId::BigInt},
    {0x09, TypeId::UniqueIdentifier},
    {0x0A, TypeId::Decimal, Size::Decimal},
    {0x0B, TypeId::Numeric, Size::Decimal},
    {0x0C, TypeId::Binary, Size::Bytes},
    {0x0D, TypeId::Char, Size::CodePage},
    {0x0E, TypeId::NChar, Size::Characters},
    {0x0F, TypeId::VarBinary, Size::Bytes},
    {0x10, TypeId::VarChar, Size::CodePage},
    {0x11, TypeId::NVarChar, Size::Characters},
    {0x12, TypeId::DateTime},
    {0x13, TypeId::SmallDateTime},
    {0x14, TypeId::SmallMoney},
    {0x16, TypeId::Text, Size::CodePage},
    {0x17, TypeId::Image, Size::Bytes},
    {0x18, TypeId::NText, Size::Characters},
};

std::u16string toBase64(std::string_view bytes) {
    constexpr std::u16string_view digits = u"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::u16string text;
    for (std::size_t at = 0; at < bytes.size(); at += 3) {
        const std::size_t count = std::min<std::size_t>(bytes.size() - at, 3);
        std::uint32_t bits = 0;
        for (std::size_t index = 0; index < 3; ++index) {
            bits = bits << 8 | (index < count ? static_cast<std::uint8_t>(bytes[at + index]) : 0u);
        }
        for (std::size_t index = 0; index < 4; ++index) {
            text += index <= count ? digits[bits >> (18 - 6 * index) & 63] : u'=';
        }
    }
    return text;
}

}  // namespace

/// Reads forwards through the bytes at hand and remembers when they did not suffice.
class BinaryXml::Reader {
public:
    explicit Reader(std::string_view bytes) : bytes_(bytes) {}

    std::size_t position() const { return at_; }
    bool isAtEnd() const { return at_ == bytes_.size(); }
    bool isShort() const { return isShort_; }
    bool isBroken() const { return isBroken_; }

    std::uint8_t byte() {
        const std::string_view one = bytes(1);
        return one.empty() ? std::uint8_t{0} : static_cast<std::uint8_t>(one[0]);
    }

    std::string_view bytes(std::size_t count) {
        if (isShort_ || bytes_.size() - at_ < count) {
            isShort_ = true;
            return {};
        }
        at_ += count;
        return bytes_.substr(at_ - count, count);
    }

    std::size_t number() {
        constexpr int longest = 35;
        std::size_t result = 0;
        for (int shift = 0; shift < longest; shift += 7) {
            const std::uint8_t part = byte();
            result |= static_cast<std::size_t>(part & 0x7F) << shift;
            if ((part & 0x80) == 0) {
                return result;
            }
        }
        isBroken_ = true;
        return 0;
    }

    std::u16string text() { return fromStored(bytes(number() * sizeof(char16_t))); }

private:
    std::string_view bytes_;
    std::size_t at_ = 0;
    bool isShort_ = false;
    bool isBroken_ = false;
};

bool BinaryXml::append(std::u16string& out, std::string_view piece) {
    rest_.append(piece);
    std::size_t done = 0;
    if (!hasHead_) {
        if (rest_.size() < headSize) {
            return true;
        }
        const auto version = static_cast<std::uint8_t>(rest_[headStart.size()]);
        if (!rest_.starts_with(headStart) || rest_.compare(headStart.size() + 1, headEnd.size(), headEnd) != 0 ||
            version == 0 || version > lastVersion) {
            return false;
        }
        hasHead_ = true;
        done = headSize;
    }
    Result result = Result::Done;
    while (result == Result::Done && done < rest_.size()) {
        Reader reader(std::string_view(rest_).substr(done));
        result = readToken(out, reader);
        if (result == Result::Done) {
            done += reader.position();
        }
    }
    rest_.erase(0, done);
    return result != Result::Broken;
}

/// A token is read as a whole before anything is changed, so that it can be read again when more bytes are there.
BinaryXml::Result BinaryXml::readToken(std::u16string& out, Reader& reader) {
    const std::uint8_t token = reader.byte();
    if (token == defineName || token == defineQualified) {
        return readDefinition(reader, token);
    }
    return token >= extension ? readStructure(out, reader, token) : readValue(out, reader, token);
}

BinaryXml::Result BinaryXml::readDefinition(Reader& reader, std::uint8_t token) {
    if (token == defineName) {
        std::u16string name = reader.text();
        if (reader.isShort() || reader.isBroken()) {
            return reader.isBroken() ? Result::Broken : Result::NeedsMore;
        }
        if (name.size() > longestName) {
            return Result::Broken;
        }
        names_.push_back(std::move(name));
        return Result::Done;
    }
    reader.number();  // the namespace: declared by an attribute of its own
    const QualifiedName name{reader.number(), reader.number()};
    if (reader.isShort()) {
        return Result::NeedsMore;
    }
    if (reader.isBroken() || std::max(name.prefix, name.local) >= names_.size()) {
        return Result::Broken;
    }
    qualifiedNames_.push_back(name);
    return Result::Done;
}

BinaryXml::Result BinaryXml::readStructure(std::u16string& out, Reader& reader, std::uint8_t token) {
    std::size_t number = 0;
    std::u16string text;
    switch (token) {
        case extension:
            reader.bytes(reader.number());
            break;
        case element:
        case attribute:
            number = reader.number();
            break;
        case instruction:
            number = reader.number();
            text = reader.text();
            break;
        case cdata:
        case comment:
        case encoding:
        case declaration:
            text = reader.text();
            break;
        case cdataEnd:
        case endAttributes:
        case endElement:
            break;
        default:
            return Result::Broken;
    }
    if (reader.isShort() || reader.isBroken()) {
        return reader.isBroken() ? Result::Broken : Result::NeedsMore;
    }

    switch (token) {
        case element:
            if (place_ == Place::Attribute || number == 0 || number >= qualifiedNames_.size()) {
                return Result::Broken;
            }
            closeTag(out);
            out += u'<';
            appendName(out, qualifiedNames_[number]);
            open_.push_back(number);
            place_ = Place::Tag;
            break;
        case attribute:
            if (place_ == Place::Content || number == 0 || number >= qualifiedNames_.size()) {
                return Result::Broken;
            }
            out += place_ == Place::Attribute ? u"\" " : u" ";
            appendName(out, qualifiedNames_[number]);
            out += u"=\"";
            place_ = Place::Attribute;
            break;
        case endAttributes:
            if (place_ == Place::Attribute) {
                out += u'"';
                place_ = Place::Tag;
            }
            break;
        case endElement:
            if (place_ == Place::Attribute || open_.empty()) {
                return Result::Broken;
            }
            if (place_ == Place::Tag) {
                out += u"/>";
            } else {
                out += u"</";
                appendName(out, qualifiedNames_[open_.back()]);
                out += u'>';
            }
            open_.pop_back();
            place_ = Place::Content;
            break;
        case cdata:
            appendContent(out, text);
            break;
        case comment:
        case instruction:
            if (place_ == Place::Attribute || (token == instruction && number >= names_.size())) {
                return Result::Broken;
            }
            closeTag(out);
            out += token == comment ? u"<!--" : u"<?" + names_[number] + u' ';
            out += text;
            out += token == comment ? u"-->" : u"?>";
            break;
        default:
            break;  // what is left says how the text was written once
    }
    return Result::Done;
}

BinaryXml::Result BinaryXml::readValue(std::u16string& out, Reader& reader, std::uint8_t token) {
    const auto entry = std::find_if(std::begin(valueTokens), std::end(valueTokens),
                                    [&](const ValueToken& one) { return one.token == token; });
    if (entry == std::end(valueTokens)) {
        return Result::Broken;
    }
    ColumnType type;
    type.id = entry->type;
    std::string_view bytes;
    switch (entry->size) {
        case Size::Fixed:
            bytes = reader.bytes(fixedSize(type.id));
            break;
        case Size::Characters:
            bytes = reader.bytes(reader.number() * sizeof(char16_t));
            break;
        case Size::Bytes:
            bytes = reader.bytes(reader.number());
            break;
        case Size::CodePage:
            bytes = reader.bytes(reader.number());
            type.codePage = numberAt<std::uint16_t>(bytes, 0);
            bytes = bytes.substr(std::min(bytes.size(), sizeof(std::uint32_t)));
            break;
        case Size::Decimal: {
            const std::size_t size = reader.byte();
            type.precision = reader.byte();
            type.scale = reader.byte();
            bytes = reader.bytes(size >= 2 ? size - 2 : 0);
            break;
        }
    }
    if (reader.isShort() || reader.isBroken()) {
        return reader.isBroken() ? Result::Broken : Result::NeedsMore;
    }

    std::u16string text;
    std::string swapped;
    if (entry->size == Size::Bytes) {
        text = toBase64(bytes);
    } else {
        if (type.id == TypeId::DateTime || type.id == TypeId::SmallDateTime) {  // the day comes first here
            swapped.append(bytes.substr(bytes.size() / 2)).append(bytes.substr(0, bytes.size() / 2));
            bytes = swapped;
        }
        if (!appendText(text, type, bytes)) {
            return Result::Broken;
        }
        if (!swapped.empty()) {
            std::replace(text.begin(), text.end(), u' ', u'T');
        }
    }
    appendContent(out, text);
    return Result::Done;
}

void BinaryXml::appendName(std::u16string& out, const QualifiedName& name) const {
    if (name.prefix != 0 && !names_[name.prefix].empty()) {
        out += names_[name.prefix];
        out += u':';
    }
    out += names_[name.local];
}

void BinaryXml::appendContent(std::u16string& out, std::u16string_view text) {
    const bool isAttribute = place_ == Place::Attribute;
    if (!isAttribute) {
        closeTag(out);
    }
    for (const char16_t unit : text) {
        switch (unit) {
            case u'&':
                out += u"&amp;";
                break;
            case u'<':
                out += u"&lt;";
                break;
            case u'>':
                out += u"&gt;";
                break;
            case u'\r':
                out += u"&#x0D;";
                break;
            case u'"':
                out += isAttribute ? u"&quot;" : u"\"";
                break;
            case u'\t':
                out += isAttribute ? u"&#x09;" : u"\t";
                break;
            case u'\n':
                out += isAttribute ? u"&#x0A;" : u"\n";
                break;
            default:
                out += unit;
        }
    }
}

void BinaryXml::closeTag(std::u16string& out) {
    if (place_ == Place::Tag) {
        out += u'>';
        place_ = Place::Content;
    }
}

}  // namespace engine
