/*
 * Translates tokens into xml text, one at a time. append gathers the pieces in rest_ and gives
 * each token a Reader over the bytes left; a token that is cut off stays in rest_ and is read anew
 * with the next piece. readToken sends definitions to the name tables, which later tokens refer to
 * by number, and elements, attributes and values to methods that write text. These share place_,
 * which says whether a start tag or an attribute's quote is still open, and so what may come next
 * and what must be closed first.
 */
#include "engine/values/BinaryXml.h"

#include <algorithm>

#include "engine/values/Unicode.h"
#include "engine/values/Value.h"
#include "engine/values/XmlValue.h"

namespace engine {

namespace {

constexpr std::string_view headStart = "\xDF\xFF";
constexpr std::string_view headEnd = "\xB0\x04";  // texts are UTF-16
constexpr std::size_t headSize = 5;
constexpr std::uint8_t lastVersion = 2;
constexpr std::size_t longestName = 8000;
/// Two bytes repeat a name, so that a few pages could stand for gigabytes of text. Even in a value that is nothing but
/// tags, names of up to 90 letters stay below this many for each byte.
constexpr std::uint64_t lettersPerByte = 64;

/// Far more than the 128 levels that a server takes.
constexpr std::size_t deepest = 1024;

// Tokens; those of values are in XmlValue.cpp
constexpr std::uint8_t qualifiedValue = 0x8C, forgetNames = 0xE9, extension = 0xEA, endNested = 0xEB, nested = 0xEC,
                       defineQualified = 0xEF, defineName = 0xF0, cdataEnd = 0xF1, cdata = 0xF2, comment = 0xF3,
                       instruction = 0xF4, endAttributes = 0xF5, attribute = 0xF6, endElement = 0xF7, element = 0xF8,
                       subset = 0xF9, publicId = 0xFA, systemId = 0xFB, documentType = 0xFC, encoding = 0xFD,
                       declaration = 0xFE;

bool isHead(std::string_view bytes) {
    // A version of 0 wraps to a huge number when 1 is subtracted, so one comparison lets only 1
    // and 2 pass.
    return bytes.size() == headSize && bytes.starts_with(headStart) && bytes.ends_with(headEnd) &&
           static_cast<std::uint8_t>(bytes[headStart.size()]) - 1u < lastVersion;
}

bool isHighSurrogate(char16_t unit) {
    return (unit & 0xFC00) == 0xD800;
}
bool isLowSurrogate(char16_t unit) {
    return (unit & 0xFC00) == 0xDC00;
}

/// No xml has other characters. A server refuses them, and with them everything that it is given in one go. A long text
/// may have been cut between two surrogates.
bool isAllowed(std::u16string_view text) {
    for (std::size_t at = 0; at < text.size(); ++at) {
        const char16_t unit = text[at];
        const bool isControl = unit < u' ' && unit != u'\t' && unit != u'\n' && unit != u'\r';
        // A surrogate without its partner is refused inside the text but passes at the open ends:
        // a low one as the first unit, a high one as the last.
        if (isControl || unit >= 0xFFFE || (isLowSurrogate(unit) && at != 0 && !isHighSurrogate(text[at - 1])) ||
            (isHighSurrogate(unit) && at + 1 != text.size() && !isLowSurrogate(text[at + 1]))) {
            return false;
        }
    }
    return true;
}

/// Of the characters beyond ASCII all pass.
bool isName(std::u16string_view text) {
    constexpr std::u16string_view neverFirst = u"-.:0123456789";
    constexpr std::u16string_view never = u"\t\n\r !\"#$%&'()*+,/;<=>?@[\\]^`{|}~\x7F";
    // Names are written without escapes, so this test keeps a quote or a bracket in one from
    // breaking the markup. A colon passes except in front, as a declared namespace such as xmlns:a
    // may come whole in one part.
    return !text.empty() && neverFirst.find(text.front()) == text.npos && text.find_first_of(never) == text.npos &&
           isAllowed(text);
}

}  // namespace

/// Reads forwards through the bytes at hand and remembers when they did not suffice.
class BinaryXml::Reader {
public:
    explicit Reader(std::string_view bytes) : bytes_(bytes) {}

    std::size_t position() const { return at_; }
    bool isAtEnd() const { return at_ == bytes_.size(); }
    /// Of all that was read.
    Result result() const { return isBroken_ ? Result::Broken : isShort_ ? Result::NeedsMore : Result::Done; }

    std::uint8_t byte() {
        const std::string_view one = bytes(1);
        return one.empty() ? std::uint8_t{0} : static_cast<std::uint8_t>(one[0]);
    }

    /// The next byte, which stays to be read.
    std::uint8_t peek() const { return isAtEnd() ? std::uint8_t{0} : static_cast<std::uint8_t>(bytes_[at_]); }

    std::string_view bytes(std::size_t count) {
        // Once short, it stays so: a smaller read after a failed one would otherwise succeed with
        // bytes that belong to something else.
        if (isShort_ || bytes_.size() - at_ < count) {
            isShort_ = true;
            return {};
        }
        at_ += count;
        return bytes_.substr(at_ - count, count);
    }

    std::size_t number() {
        // Five bytes of seven bits. AC 02 gives 0x2C + (2 << 7), or 300. A fifth byte that still
        // announces another breaks the value. If the bytes run out, byte() gives 0, which ends the
        // loop, and result() asks for more.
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

    // The length counts UTF-16 units. One beyond the end of the value just leaves the token
    // waiting, and finish() then answers false.
    std::u16string text() { return fromStored(bytes(number() * sizeof(char16_t))); }

    std::string_view value(const XmlValue& kind) {
        switch (kind.size) {
            case XmlValue::Size::Characters:
                return bytes(number() * sizeof(char16_t));
            case XmlValue::Size::Bytes:
                return bytes(number());
            case XmlValue::Size::Moment:
                // The size of the time depends on the scale in the first byte, which is only
                // peeked at because it belongs to the value handed on. With no byte left peek
                // gives 0, and the read comes out short all the same.
                return bytes(1 + fixedSize(TypeId::Time, 0, peek()) + kind.bytes);
            case XmlValue::Size::Fixed:
                break;
        }
        return bytes(kind.bytes);
    }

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
        if (!isHead(std::string_view(rest_).substr(0, headSize))) {
            return false;
        }
        hasHead_ = true;
        done = headSize;
    }
    Result result = Result::Done;
    while (result == Result::Done && done < rest_.size()) {
        // A new Reader for each token makes position() the token's length, and a short one leaves
        // `done` at its start. It looks into rest_, which is therefore erased only after the loop.
        Reader reader(std::string_view(rest_).substr(done));
        result = readToken(out, reader);
        if (result == Result::Done) {
            done += reader.position();
            bytesRead_ += reader.position();
        }
    }
    rest_.erase(0, done);
    return result != Result::Broken;
}

/// A token is read as a whole before anything is changed, so that it can be read again when more bytes are there.
BinaryXml::Result BinaryXml::readToken(std::u16string& out, Reader& reader) {
    const std::uint8_t token = reader.byte();
    switch (token) {
        case defineName:
        case defineQualified:
            return readDefinition(reader, token);
        case forgetNames:
        case nested:
        case endNested:
            return changeNames(reader, token);
        case extension:
            reader.bytes(reader.number());
            // The flag may be set while the token is still short. That does no harm, as the same
            // token is read again before any other.
            isTyped_ = true;
            return reader.result();
        case declaration:
        case documentType:
        case systemId:
        case publicId:
        case subset:
            return skipProlog(reader, token);
        default:
            // Higher tokens that have no meaning by themselves, such as `encoding` outside a
            // declaration, end in the default of readStructure and break the value.
            return token > extension ? readStructure(out, reader, token) : readValue(out, reader, token);
    }
}

BinaryXml::Result BinaryXml::readDefinition(Reader& reader, std::uint8_t token) {
    if (token == defineName) {
        std::u16string name = reader.text();
        if (reader.result() != Result::Done) {
            return reader.result();
        }
        if (name.size() > longestName) {
            return Result::Broken;
        }
        names_.plain.push_back(std::move(name));
        return Result::Done;
    }
    reader.number();  // the namespace: declared by an attribute of its own
    // Braces guarantee that the prefix is read before the local part; the arguments of a call
    // would have no fixed order.
    const QualifiedName name{reader.number(), reader.number()};
    if (reader.result() != Result::Done) {
        return reader.result();
    }
    // Checked once here, so that appendName can index the plain names without a test. Number 0 is
    // the empty name that each table begins with, and stands for no prefix.
    if (std::max(name.prefix, name.local) >= names_.plain.size()) {
        return Result::Broken;
    }
    names_.qualified.push_back(name);
    return Result::Done;
}

/// A value that stands within another has a head and names of its own.
BinaryXml::Result BinaryXml::changeNames(Reader& reader, std::uint8_t token) {
    if (token == endNested) {
        if (outerNames_.empty()) {
            return Result::Broken;
        }
        names_ = std::move(outerNames_.back());
        outerNames_.pop_back();
        return Result::Done;
    }
    if (token == nested) {
        const std::string_view head = reader.bytes(headSize);
        if (reader.result() != Result::Done) {
            return reader.result();
        }
        if (!isHead(head) || outerNames_.size() == deepest) {
            return Result::Broken;
        }
        outerNames_.push_back(std::move(names_));
    }
    // Both `nested` and `forgetNames` come here. The fresh tables hold just the empty entries at
    // 0, so that numbers start from 1 again.
    names_ = {};
    return Result::Done;
}

/// What says how the text was written once. A server gives none of it back.
BinaryXml::Result BinaryXml::skipProlog(Reader& reader, std::uint8_t token) {
    reader.text();
    if (token == declaration) {
        // If the piece ends right here, peek gives 0 and the last byte below comes out short, so
        // the whole declaration is read again later.
        if (reader.peek() == encoding) {
            reader.byte();
            reader.text();
        }
        reader.byte();  // whether it stands alone
    }
    return reader.result();
}

BinaryXml::Result BinaryXml::readStructure(std::u16string& out, Reader& reader, std::uint8_t token) {
    const bool hasName = token == element || token == attribute || token == instruction;
    const bool hasText = token == instruction || token == cdata || token == comment;
    const std::size_t name = hasName ? reader.number() : 0;
    const std::u16string text = hasText ? reader.text() : std::u16string();
    // Nothing is changed before this point, so a token that is cut off neither writes its text
    // twice nor counts its name twice.
    if (reader.result() != Result::Done) {
        return reader.result();
    }
    if (!isAllowed(text)) {
        return Result::Broken;
    }
    // Markup ends a list of values, and a type named by an extension holds no further than the
    // next token of this kind.
    lastValue_ = LastValue::None;
    isTyped_ = false;
    bool isInPlace = true;
    switch (token) {
        case element:
            isInPlace = beginElement(out, name);
            break;
        case attribute:
            isInPlace = beginAttribute(out, name);
            break;
        case endAttributes:
            if (place_ == Place::Attribute) {
                out += u'"';
                place_ = Place::Tag;
            }
            break;
        case endElement:
            isInPlace = closeElement(out);
            break;
        case cdata:
            // Comes out as escaped text and not as a section of its own, so cdataEnd has nothing
            // to write.
            appendContent(out, text);
            break;
        case cdataEnd:
            break;
        case comment:
            // The extra dash also finds a text that ends in one, which would run into the dashes
            // that close the comment.
            isInPlace = (text + u'-').find(u"--") == text.npos && appendMarkup(out, u"<!--" + text + u"-->");
            break;
        case instruction:
            isInPlace = name < names_.plain.size() && isName(names_.plain[name]) && text.find(u"?>") == text.npos &&
                        mayRepeat(names_.plain[name].size()) &&
                        appendMarkup(out, u"<?" + names_.plain[name] + (text.empty() ? u"" : u" ") + text + u"?>");
            break;
        default:
            isInPlace = false;
    }
    return isInPlace ? Result::Done : Result::Broken;
}

bool BinaryXml::beginElement(std::u16string& out, std::size_t name) {
    std::u16string text;
    // The name counts twice because the end tag repeats it. appendMarkup comes last, as it is the
    // one that writes. The closing bracket is left out until closeTag or closeElement knows how
    // the tag ends.
    if (open_.size() == deepest || !appendName(text, name) || !mayRepeat(2 * text.size()) ||
        !appendMarkup(out, u'<' + text)) {
        return false;
    }
    open_.push_back(std::move(text));
    attributes_.clear();
    place_ = Place::Tag;
    return true;
}

bool BinaryXml::beginAttribute(std::u16string& out, std::size_t name) {
    std::u16string text;
    if (place_ == Place::Content || !appendName(text, name) || !mayRepeat(text.size()) ||
        !attributes_.insert(name).second) {
        return false;
    }
    // Closes the quote of the attribute before, if there was one; that of the last is closed by
    // endAttributes, which has to come before closeElement.
    out += (place_ == Place::Attribute ? u"\" " : u" ") + text + u"=\"";
    place_ = Place::Attribute;
    return true;
}

bool BinaryXml::closeElement(std::u16string& out) {
    if (place_ == Place::Attribute || open_.empty()) {
        return false;
    }
    // The short form is for a tag that nothing has followed. Content and markup go through
    // closeTag, after which place_ is Content and the end tag is written in full.
    out += place_ == Place::Tag ? u"/>" : u"</" + open_.back() + u'>';
    open_.pop_back();
    place_ = Place::Content;
    return true;
}

bool BinaryXml::appendMarkup(std::u16string& out, std::u16string_view markup) {
    if (place_ == Place::Attribute) {
        return false;
    }
    closeTag(out);
    out += markup;
    return true;
}

BinaryXml::Result BinaryXml::readValue(std::u16string& out, Reader& reader, std::uint8_t token) {
    const XmlValue* const kind = XmlValue::find(token);
    if (kind == nullptr && token != qualifiedValue) {
        return Result::Broken;
    }
    const std::size_t name = kind == nullptr ? reader.number() : 0;
    const std::string_view bytes = kind == nullptr ? std::string_view() : reader.value(*kind);
    if (reader.result() != Result::Done) {
        return reader.result();
    }
    std::u16string text;
    if (!(kind == nullptr ? appendName(text, name) && mayRepeat(text.size()) : kind->append(text, bytes)) ||
        !isAllowed(text)) {
        return Result::Broken;
    }
    // Typed values one after the other are the items of a list.
    const bool isPlainText = kind != nullptr && kind->isText && !isTyped_;
    // Plain texts run together, while anything typed is set apart: the typed values 1 and 2 give
    // "1 2", the texts ab and cd give "abcd". With Blanks::AsReferences this space is itself
    // written as a reference.
    if (lastValue_ == LastValue::Typed || (lastValue_ == LastValue::Text && !isPlainText)) {
        appendContent(out, u" ");
    }
    lastValue_ = isPlainText ? LastValue::Text : LastValue::Typed;
    appendContent(out, text);
    return Result::Done;
}

bool BinaryXml::mayRepeat(std::size_t length) {
    // An element with a name of 90 letters counts 180 for its start and end tags, and the three
    // bytes of its two tokens allow 192. Numbers from 128 on take more bytes and so allow more.
    namesGiven_ += length;
    return namesGiven_ <= lettersPerByte * bytesRead_;
}

/// A namespace is declared by an attribute whose whole name is its prefix.
bool BinaryXml::appendName(std::u16string& out, std::size_t number) const {
    // Number 0 is the filler in front of the first name. The parts are appended before they are
    // checked, so callers pass a text of their own and drop it on false.
    if (number == 0 || number >= names_.qualified.size()) {
        return false;
    }
    const std::u16string& prefix = names_.plain[names_.qualified[number].prefix];
    const std::u16string& local = names_.plain[names_.qualified[number].local];
    out.append(prefix).append(prefix.empty() || local.empty() ? u"" : u":").append(local);
    return (prefix.empty() || isName(prefix)) && (local.empty() || isName(local)) && prefix.size() + local.size() != 0;
}

void BinaryXml::appendContent(std::u16string& out, std::u16string_view text) {
    const bool isAttribute = place_ == Place::Attribute;
    // Even an empty text closes the start tag, so that the element then gets a full end tag.
    if (!isAttribute) {
        closeTag(out);
    }
    // Judged for each call by itself: a text of nothing but blanks becomes references throughout,
    // while in "a b" the space stays.
    const bool isBlank = blanks_ == Blanks::AsReferences && text.find_first_not_of(u" \t\r\n") == text.npos;
    for (const char16_t unit : text) {
        if (isBlank) {
            out += unit == u' ' ? u"&#x20;" : unit == u'\t' ? u"&#x09;" : unit == u'\n' ? u"&#x0A;" : u"&#x0D;";
            continue;
        }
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
            // A parser turns a bare carriage return into a line feed, and within attributes tabs
            // and line feeds into spaces. As references they survive.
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
