#pragma once

#include <cstddef>
#include <cstdint>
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
    /// Answers false when the bytes so far are no such value; what was appended before stands.
    bool append(std::u16string& out, std::string_view piece);

    /// After the last piece. Answers false when the value ends in the middle of something.
    bool finish() const { return hasHead_ && rest_.empty() && open_.empty() && place_ == Place::Content; }

private:
    class Reader;
    enum class Result : std::uint8_t { Done, NeedsMore, Broken };
    enum class Place : std::uint8_t { Content, Attribute, Tag };  // Tag: a start tag that may still become "<a/>"

    struct QualifiedName {
        std::size_t prefix = 0;
        std::size_t local = 0;
    };

    Result readToken(std::u16string& out, Reader& reader);
    Result readDefinition(Reader& reader, std::uint8_t token);
    Result readStructure(std::u16string& out, Reader& reader, std::uint8_t token);
    Result readValue(std::u16string& out, Reader& reader, std::uint8_t token);
    void appendName(std::u16string& out, const QualifiedName& name) const;
    void appendContent(std::u16string& out, std::u16string_view text);
    void closeTag(std::u16string& out);

    std::string rest_;  // of a token that the last piece ended in
    bool hasHead_ = false;
    std::vector<std::u16string> names_{{}};
    std::vector<QualifiedName> qualifiedNames_{{}};
    std::vector<std::size_t> open_;  // qualified names of the elements around the current place
    Place place_ = Place::Content;
};

}  // namespace engine
