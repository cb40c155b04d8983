#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// A kind of value within stored xml: a text, or in a typed column a number, a date, bytes.
struct XmlValue {
    /// How its bytes follow the token.
    enum class Size : std::uint8_t {
        Fixed,       // `bytes`
        Characters,  // their number, then UTF-16
        Bytes,       // their number, then they
        Moment,      // a scale, a time of the size that this asks for, then `bytes` more
    };

    std::uint8_t token = 0;
    Size size = Size::Fixed;
    std::size_t bytes = 0;
    /// Appends the text that XML Schema has for the value. Answers false when the bytes are none.
    bool (*append)(std::u16string& out, std::string_view bytes) = nullptr;
    bool isText = false;

    /// nullptr when this token stands for no value.
    static const XmlValue* find(std::uint8_t token);
};

}  // namespace engine
