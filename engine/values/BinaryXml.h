#pragma once

#include <cstddef>
#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Turns the stored form of an xml value, which may come in pieces, into the text it stands for.
///
/// The stored form: df ff, a version, b0 04, then tokens. Names are defined right before their first use and numbered
/// from 1; a number in a token has seven bits a byte, low part first.
class BinaryXml {
public:
    /// Texts of nothing but blanks, between two elements, are dropped where the text is read without care for them.
    /// As references ("&#x20;") they are kept by everyone.
    enum class Blanks : std::uint8_t { Plain, AsReferences };

    explicit BinaryXml(Blanks blanks = Blanks::Plain) : blanks_(blanks) {}

    /// Answers false when the bytes so far are no such value; what was appended before stands.
    bool append(std::u16string& out, std::string_view piece);

    /// After the last piece. Answers false when the value ends in the middle of something.
    bool finish() const {
        return hasHead_ && rest_.empty() && open_.empty() && outerNames_.empty() && place_ == Place::Content;
    }

private:
    class Reader;
    enum class Result : std::uint8_t { Done, NeedsMore, Broken };
    enum class Place : std::uint8_t { Content, Attribute, Tag };  // Tag: a start tag that may still become "<a/>"
    enum class LastValue : std::uint8_t { None, Text, Typed };

    struct QualifiedName {
        std::size_t prefix = 0;
        std::size_t local = 0;
    };
    struct Names {
        std::vector<std::u16string> plain{{}};
        std::vector<QualifiedName> qualified{{}};
    };

    Result readToken(std::u16string& out, Reader& reader);
    Result readDefinition(Reader& reader, std::uint8_t token);
    Result changeNames(Reader& reader, std::uint8_t token);
    static Result skipProlog(Reader& reader, std::uint8_t token);
    Result readStructure(std::u16string& out, Reader& reader, std::uint8_t token);
    Result readValue(std::u16string& out, Reader& reader, std::uint8_t token);
    // Each answers false when it can't stand at the current place, or has a name that is none.
    bool beginElement(std::u16string& out, std::size_t name);
    bool beginAttribute(std::u16string& out, std::size_t name);
    bool closeElement(std::u16string& out);
    bool appendMarkup(std::u16string& out, std::u16string_view markup);
    bool appendName(std::u16string& out, std::size_t number) const;
    void appendContent(std::u16string& out, std::u16string_view text);
    void closeTag(std::u16string& out);
    /// Counts the letters of a name that is given once more.
    bool mayRepeat(std::size_t length);

    const Blanks blanks_;
    std::string rest_;              // of a token that the last piece ended in
    std::uint64_t bytesRead_ = 0;   // in whole tokens
    std::uint64_t namesGiven_ = 0;  // their letters
    bool hasHead_ = false;
    Names names_;
    std::vector<Names> outerNames_;     // of the values around a nested one
    std::vector<std::u16string> open_;  // names of the elements around the current place
    std::set<std::size_t> attributes_;  // of the last element
    Place place_ = Place::Content;
    LastValue lastValue_ = LastValue::None;  // in the current content or attribute
    bool isTyped_ = false;                   // an extension has named the type of what follows
};

}  // namespace engine
