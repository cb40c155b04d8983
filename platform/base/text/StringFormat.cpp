/*
 * Writes values into text after a printf-like format. Run copies plain stretches up to each
 * percent sign, ReadConversion takes apart what follows, and Convert fetches the next value and
 * hands it to the function for its kind. Widths and precisions given as * come from the same list
 * as the values, so a conversion has to be read completely before its value is taken. The
 * arguments carry their own kind, which lets a value that does not match its conversion be
 * converted. The finished text goes into the CString only at the end.
 */
#include <locale.h>

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <string>

#include "platform/base/text/HostText.h"
#include "platform/base/text/String.h"

namespace {

/// What stands between "%" and the value's place.
struct Conversion {
    std::string flags;
    int width = 0;
    // Negative means none was given; snprintf takes a negative precision in the same way.
    int precision = -1;
    // Default leaves the choice to the size of the value passed, which Narrow looks at.
    enum class Size { Default, Byte, Short, Int, Wide } size = Size::Default;
    WCHAR kind = 0;
};

class Formatter {
public:
    // Only points at the format and the values, so it must not outlive the expression that made
    // them.
    Formatter(std::u16string_view format, std::initializer_list<FormatArgument> values)
        : format_(format), next_(values.begin()), end_(values.end()) {
        constexpr std::size_t kUsualValues = 64;
        result_.reserve(format.size() + kUsualValues);
    }

    std::u16string Run() {
        while (position_ < format_.size()) {
            // Without a further percent sign the rest of the format is copied and the loop ends. A
            // single one at the very end is dropped: "50%" gives "50".
            const std::size_t percent = std::min(format_.find(u'%', position_), format_.size());
            result_ += format_.substr(position_, percent - position_);
            position_ = percent + 1;
            if (percent + 1 < format_.size()) {
                Convert(ReadConversion());
            }
        }
        return std::move(result_);
    }

private:
    WCHAR Peek() const { return position_ < format_.size() ? format_[position_] : u'\0'; }

    // The position must not be behind the end of the format, where substr throws. ReadConversion
    // keeps to this by stepping over the kind as its last act.
    bool Skip(std::u16string_view text) {
        if (format_.substr(position_, text.size()) != text) {
            return false;
        }
        position_ += text.size();
        return true;
    }

    // Null once the values have run out: a * then counts as 0, and a conversion writes nothing.
    const FormatArgument* TakeValue() { return next_ == end_ ? nullptr : next_++; }

    int ReadNumber() {
        if (Skip(u"*")) {
            const FormatArgument* value = TakeValue();
            return value ? static_cast<int>(value->Integer()) : 0;
        }
        int number = 0;
        // Checking the limit before each digit keeps the number below 10,000,000, far from
        // overflow.
        for (; Peek() >= u'0' && Peek() <= u'9' && number < kMaxWidth; ++position_) {
            number = number * 10 + (Peek() - u'0');
        }
        return number;
    }

    Conversion ReadConversion() {
        Conversion conversion;
        while (Peek() != 0 && std::u16string_view(u"-+ #0").find(Peek()) != std::u16string_view::npos) {
            conversion.flags += static_cast<char>(format_[position_++]);
        }
        conversion.width = ReadNumber();
        // Only a * can bring a negative width, which means left-aligned: -8 becomes the flag "-"
        // and width 8.
        if (conversion.width < 0) {
            conversion.flags += '-';
            conversion.width = -conversion.width;
        }
        // A point without digits means precision 0, not none.
        if (Skip(u".")) {
            conversion.precision = ReadNumber();
        }
        conversion.width = std::min(conversion.width, kMaxWidth);
        conversion.precision = std::min(conversion.precision, kMaxWidth);
        conversion.size = ReadSize();
        conversion.kind = Peek();
        ++position_;
        return conversion;
    }

    Conversion::Size ReadSize() {
        // Longer names must stand before those they begin with. If "I" came first, "%I64d" would
        // leave "6" as the kind of the conversion.
        static constexpr std::pair<std::u16string_view, Conversion::Size> kSizes[] = {
            {u"I64", Conversion::Size::Wide},  {u"I32", Conversion::Size::Int},   {u"ll", Conversion::Size::Wide},
            {u"hh", Conversion::Size::Byte},   {u"h", Conversion::Size::Short},   {u"l", Conversion::Size::Default},
            {u"L", Conversion::Size::Default}, {u"w", Conversion::Size::Default}, {u"I", Conversion::Size::Wide},
            {u"z", Conversion::Size::Wide}};
        for (const auto& [text, size] : kSizes) {
            if (Skip(text)) {
                return size;
            }
        }
        return Conversion::Size::Default;
    }

    void Convert(const Conversion& conversion) {
        if (std::u16string_view(u"diuxXocCsSpeEfFgGaA").find(conversion.kind) == std::u16string_view::npos) {
            // No value is used up here, so the next conversion still gets its own.
            if (conversion.kind != 0) {
                result_ += conversion.kind;  // "%%", and what is no conversion
            }
            return;
        }
        const FormatArgument* value = TakeValue();
        if (!value) {
            return;
        }
        switch (conversion.kind) {
            case u'c':
            case u'C':
                Pad(conversion, std::u16string(1, static_cast<WCHAR>(value->Integer())));
                break;
            // Both letters do the same: whether the text is UTF-16 or UTF-8 is told by the value,
            // not by the letter or a size before it.
            case u's':
            case u'S':
                AddText(conversion, *value);
                break;
            case u'p':
                AddPointer(*value);
                break;
            case u'd':
            case u'i':
            case u'u':
            case u'x':
            case u'X':
            case u'o':
                AddInteger(conversion, *value);
                break;
            default:
                AddReal(conversion, *value);
        }
    }

    void Pad(const Conversion& conversion, std::u16string_view text) {
        const auto width = static_cast<std::size_t>(conversion.width);
        // Only blanks are used and only "-" among the flags matters here. Text wider than the
        // width is not cut.
        const std::size_t padding = width > text.size() ? width - text.size() : 0;
        const bool left = conversion.flags.find('-') != std::string::npos;
        result_.append(left ? 0 : padding, u' ').append(text).append(left ? padding : 0, u' ');
    }

    void AddText(const Conversion& conversion, const FormatArgument& value) {
        const std::size_t limit =
            conversion.precision < 0 ? std::u16string_view::npos : static_cast<std::size_t>(conversion.precision);
        const bool none = value.GetKind() == FormatArgument::Kind::Integer ? value.Integer() == 0 : !value.Pointer();
        if (none) {
            Pad(conversion, std::u16string_view(u"(null)").substr(0, limit));
        } else if (value.GetKind() == FormatArgument::Kind::Text) {
            // With a precision the text need not end with a zero.
            const auto* text = static_cast<LPCWSTR>(value.Pointer());
            std::size_t length = 0;
            // The limit is tested before the unit is read, so nothing behind the precision is
            // touched.
            while (length < limit && text[length] != 0) {
                ++length;
            }
            Pad(conversion, {text, length});
        } else if (value.GetKind() == FormatArgument::Kind::HostText) {
            // The precision counts UTF-16 units after the conversion, not bytes. The temporary
            // text lives until Pad has copied from it.
            Pad(conversion, FromUtf8(static_cast<const char*>(value.Pointer())).View().substr(0, limit));
        } else {
            // A number other than 0 is printed as with %d, keeping flags, width and precision.
            Conversion number = conversion;
            number.kind = u'd';
            AddInteger(number, value);
        }
    }

    void AddPointer(const FormatArgument& value) {
        char digits[32];
        // Gives 16 digits, filled up with zeros; flags, width and precision have no effect.
        const int length = std::snprintf(
            digits, sizeof digits, "%016llX",
            static_cast<unsigned long long>(reinterpret_cast<std::uintptr_t>(
                value.GetKind() == FormatArgument::Kind::Integer ? reinterpret_cast<const void*>(value.Integer())
                                                                 : value.Pointer())));
        result_.append(digits, digits + length);
    }

    void AddInteger(const Conversion& conversion, const FormatArgument& value) {
        const bool isSigned = conversion.kind == u'd' || conversion.kind == u'i';
        const std::int64_t number = Narrow(IntegerOf(value), conversion.size, value.Size(), isSigned);
        // A bare %d, %i or %u needs none of snprintf's rules, and std::to_chars knows no locale.
        // The longest results, such as -9223372036854775808, have 20 characters and fit.
        if (conversion.flags.empty() && conversion.width == 0 && conversion.precision < 0 &&
            (isSigned || conversion.kind == u'u')) {
            char digits[24];
            const auto end = isSigned ? std::to_chars(digits, std::end(digits), number)
                                      : std::to_chars(digits, std::end(digits), static_cast<std::uint64_t>(number));
            result_.append(digits, end.ptr);
            return;
        }
        // Narrow has already applied the size, so the number is always passed on as 64 bits,
        // whatever the format said.
        Print("ll", conversion, number);
    }

    void AddReal(const Conversion& conversion, const FormatArgument& value) {
        const bool isReal = value.GetKind() == FormatArgument::Kind::Real;
        // Whole numbers are converted first, since snprintf expects a double here: 3 with "%.1f"
        // gives "3.0".
        Print("", conversion, isReal ? value.Real() : static_cast<double>(IntegerOf(value)));
    }

    static std::int64_t IntegerOf(const FormatArgument& value) {
        switch (value.GetKind()) {
            case FormatArgument::Kind::Integer:
                return value.Integer();
            case FormatArgument::Kind::Real:
                // The fraction is cut off, not rounded: 2.9 gives 2.
                return static_cast<std::int64_t>(value.Real());
            default:
                return reinterpret_cast<std::intptr_t>(value.Pointer());
        }
    }

    /// The value as the conversion sees it: callers print unsigned numbers with %d and negative ones with %u or %x,
    /// and mean the bits of the type that they passed.
    static std::int64_t Narrow(std::int64_t value, Conversion::Size size, std::size_t bytes, bool isSigned) {
        // With a value of 4 bytes, -1 gives 4294967295 under %u and ff under %hhx, and an unsigned
        // 4294967295 gives -1 under %d. With 8 bytes and no size in the format, all 64 bits stay,
        // so -1 under %x gives sixteen f.
        switch (size) {
            case Conversion::Size::Byte:
                return isSigned ? std::int64_t{static_cast<std::int8_t>(value)} : static_cast<std::uint8_t>(value);
            case Conversion::Size::Short:
                return isSigned ? std::int64_t{static_cast<std::int16_t>(value)} : static_cast<std::uint16_t>(value);
            case Conversion::Size::Wide:
                return value;
            case Conversion::Size::Default:
                if (bytes > sizeof(int)) {
                    return value;
                }
                break;
            case Conversion::Size::Int:
                break;
        }
        return isSigned ? std::int64_t{static_cast<std::int32_t>(value)} : static_cast<std::uint32_t>(value);
    }

    template <class Number>
    void Print(const char* size, const Conversion& conversion, Number number) {
        // The process's locale would put its own decimal sign into numbers that are read back elsewhere.
        static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
        // Switches this thread alone; the former locale is put back at the end.
        const locale_t previous = uselocale(plain);
        // Width and precision are passed as arguments: "%08.3f" becomes "%0*.*f" with 8 and 3.
        // Convert lets only ASCII kinds through, so the cast to char loses nothing.
        const std::string format = '%' + conversion.flags + "*.*" + size + static_cast<char>(conversion.kind);
        char buffer[128];
        const int length =
            std::snprintf(buffer, sizeof buffer, format.c_str(), conversion.width, conversion.precision, number);
        // snprintf answers the length it needed even when the buffer was too small, and the zero
        // takes one more byte, so 128 already means cut. A negative answer is an error and adds
        // nothing.
        if (length < static_cast<int>(sizeof buffer)) {
            result_.append(buffer, buffer + std::max(length, 0));
        } else {
            // The second call has the exact size plus the zero, which is left out when appending.
            std::string longer(static_cast<std::size_t>(length) + 1, '\0');
            std::snprintf(longer.data(), longer.size(), format.c_str(), conversion.width, conversion.precision, number);
            result_.append(longer.begin(), longer.end() - 1);
        }
        uselocale(previous);
    }

    // Bounds width and precision, whether written in the format or passed for a *, and with them
    // the memory that one conversion can ask for.
    static constexpr int kMaxWidth = 1'000'000;

    std::u16string_view format_;
    std::size_t position_ = 0;
    const FormatArgument* next_;
    const FormatArgument* end_;
    std::u16string result_;
};

}  // namespace

void CString::SetFormatted(LPCWSTR format, std::initializer_list<FormatArgument> values) {
    // The values may point into this text: it changes only when all of them are used.
    *this = std::u16string_view(Formatter(ViewOf(format), values).Run());
}

// As in SetFormatted, the new piece is complete before this text changes, so a value may point
// into it. A null format appends nothing.
void CString::AppendFormatted(LPCWSTR format, std::initializer_list<FormatArgument> values) {
    *this += std::u16string_view(Formatter(ViewOf(format), values).Run());
}
