/*
 * Turns a piece of XML text into a stream of tokens in one pass from left to right, with no tree
 * in between. The input view shrinks from the front while the output grows behind a fixed
 * five-byte start. Names are kept as views into the input, so the caller's text must outlive the
 * writer.
 */
#include "tests/support/BinaryXml.h"

#include <vector>

#include "tests/support/Encoding.h"

namespace support {

namespace {

constexpr char nameDefinition = '\xF0', qualifiedName = '\xEF', elementStart = '\xF8', elementEnd = '\xF7',
               attribute = '\xF6', attributesEnd = '\xF5', textValue = '\x11';

class Writer {
public:
    explicit Writer(std::string_view text) : rest_(text) {}

    std::string write() {
        while (!rest_.empty()) {
            if (rest_.starts_with("</")) {
                take('>');
                out_ += elementEnd;
            } else if (rest_.front() == '<') {
                writeElement();
            } else {
                const std::string_view content = rest_.substr(0, rest_.find('<'));
                rest_.remove_prefix(content.size());
                writeText(textValue, content);
            }
        }
        return out_;
    }

private:
    /// Up to the delimiter, which is skipped.
    std::string_view take(char delimiter) {
        // The delimiter must still lie ahead, since one character more than the part is dropped.
        const std::string_view part = rest_.substr(0, rest_.find(delimiter));
        rest_.remove_prefix(part.size() + 1);
        return part;
    }

    void writeElement() {
        const std::size_t nameEnd = rest_.find_first_of(" />");
        const std::string_view name = rest_.substr(1, nameEnd - 1);
        rest_.remove_prefix(nameEnd);
        writeName(elementStart, name);
        const bool hasAttributes = rest_.front() == ' ';
        while (rest_.front() == ' ') {
            rest_.remove_prefix(1);
            writeName(attribute, take('='));
            take('"');
            // For ` b="c"`, the name ran up to the equals sign, the take before skipped the
            // opening quote, and this one yields `c`.
            writeText(textValue, take('"'));
        }
        if (hasAttributes) {
            out_ += attributesEnd;
        }
        // Only "/" is left before the bracket of an empty element, which therefore ends here;
        // otherwise the closing tag writes the end.
        if (take('>') == "/") {
            out_ += elementEnd;
        }
    }

    /// A name is defined right before its first use, its qualified form with it.
    void writeName(char token, std::string_view name) {
        // Numbers start at 1 in order of first use, so a repeated name costs just its token and
        // number.
        std::size_t number = 1;
        while (number <= names_.size() && names_[number - 1] != name) {
            ++number;
        }
        if (number > names_.size()) {
            names_.push_back(name);
            writeText(nameDefinition, name);
            out_ += {qualifiedName, 0, 0};
            writeNumber(number);
        }
        out_ += token;
        writeNumber(number);
    }

    void writeText(char token, std::string_view text) {
        const std::string wide = utf16(text);
        out_ += token;
        // Counts UTF-16 units, not bytes.
        writeNumber(wide.size() / 2);
        out_ += wide;
    }

    void writeNumber(std::size_t number) {
        // Seven bits a byte, lowest first, the top bit set while more follow: 300 becomes AC 02.
        for (; number > 0x7F; number >>= 7) {
            out_ += static_cast<char>(0x80 | (number & 0x7F));
        }
        out_ += static_cast<char>(number);
    }

    std::string_view rest_;
    std::string out_ = std::string("\xDF\xFF\x01\xB0\x04", 5);
    std::vector<std::string_view> names_;
};

}  // namespace

std::string binaryXml(std::string_view text) {
    return Writer(text).write();
}

}  // namespace support
