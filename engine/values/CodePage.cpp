#include "engine/values/CodePage.h"

#include <iconv.h>

#include <algorithm>
#include <mutex>

namespace engine {

namespace {

struct Entry {
    std::uint16_t number;
    const char* converterName;
    std::once_flag isMade{};
    std::unique_ptr<const CodePage> page{};
};

constexpr std::uint16_t firstLead = 0x80;

/// Converts single characters. A state kept from character to character would join accents to their letters, which
/// the server doesn't do.
class Converter {
public:
    explicit Converter(const char* name) : handle_(iconv_open("UTF-16LE", name)) {}
    ~Converter() {
        if (isOpen()) {
            iconv_close(handle_);
        }
    }
    Converter(const Converter&) = delete;
    Converter& operator=(const Converter&) = delete;

    bool isOpen() const { return handle_ != reinterpret_cast<iconv_t>(-1); }

    /// 0 when the bytes are not exactly one character of the page.
    char16_t convert(std::array<char, 2> bytes, std::size_t size) const {
        std::array<unsigned char, 8> result{};
        char* from = bytes.data();
        char* to = reinterpret_cast<char*>(result.data());
        std::size_t fromLeft = size;
        std::size_t toLeft = result.size();
        iconv(handle_, nullptr, nullptr, nullptr, nullptr);
        if (iconv(handle_, &from, &fromLeft, &to, &toLeft) == static_cast<std::size_t>(-1) ||
            iconv(handle_, nullptr, nullptr, &to, &toLeft) == static_cast<std::size_t>(-1) ||
            toLeft != result.size() - 2) {
            return 0;
        }
        return static_cast<char16_t>(result[0] | result[1] << 8);
    }

private:
    iconv_t handle_;
};

}  // namespace

const CodePage* CodePage::find(std::uint16_t number) {
    static std::array<Entry, 16> pages{{{437, "CP437"},
                                        {850, "CP850"},
                                        {874, "CP874"},
                                        {932, "CP932"},
                                        {936, "CP936"},
                                        {949, "CP949"},
                                        {950, "CP950"},
                                        {1250, "CP1250"},
                                        {1251, "CP1251"},
                                        {1252, "CP1252"},
                                        {1253, "CP1253"},
                                        {1254, "CP1254"},
                                        {1255, "CP1255"},
                                        {1256, "CP1256"},
                                        {1257, "CP1257"},
                                        {1258, "CP1258"}}};
    const auto entry = std::find_if(pages.begin(), pages.end(), [&](const Entry& one) { return one.number == number; });
    if (entry == pages.end()) {
        return nullptr;
    }
    std::call_once(entry->isMade, [&] {
        if (Converter(entry->converterName).isOpen()) {
            entry->page.reset(new CodePage(entry->converterName));
        }
    });
    return entry->page.get();
}

CodePage::CodePage(const char* converterName) {
    const Converter converter(converterName);
    for (std::size_t byte = 0; byte < units_.size(); ++byte) {
        const char16_t unit = converter.convert({static_cast<char>(byte)}, 1);
        units_[byte] = unit != 0 ? unit : static_cast<char16_t>(byte);
    }
    std::vector<char16_t> pairs(0x10000);
    bool hasPairs = false;
    for (std::size_t lead = firstLead; lead < 0x100; ++lead) {
        if (converter.convert({static_cast<char>(lead)}, 1) != 0) {
            continue;
        }
        for (std::size_t trail = 0x40; trail < 0x100; ++trail) {
            const char16_t unit = converter.convert({static_cast<char>(lead), static_cast<char>(trail)}, 2);
            pairs[lead << 8 | trail] = unit;
            isLead_[lead] = isLead_[lead] || unit != 0;
        }
        hasPairs = hasPairs || isLead_[lead];
    }
    if (hasPairs) {
        pairs_ = std::move(pairs);
    }
}

CodePage::Character CodePage::firstOfPair(std::string_view bytes) const {
    if (bytes.size() < 2) {
        return {};
    }
    const auto lead = static_cast<unsigned char>(bytes[0]);
    const char16_t unit = pairs_[static_cast<std::size_t>(lead) << 8 | static_cast<unsigned char>(bytes[1])];
    return unit != 0 ? Character{unit, 2} : Character{lead, 1};
}

std::uint16_t codePageOfCollation(std::uint32_t collation) {
    constexpr std::uint32_t utf8Flag = 0x40000;
    struct SortRange {
        std::uint8_t first;
        std::uint8_t last;
        std::uint16_t codePage;
    };
    static constexpr SortRange sortRanges[] = {
        {30, 34, 437},    {40, 49, 850},    {50, 54, 1252},   {55, 61, 850},    {71, 75, 1252},
        {80, 98, 1250},   {104, 108, 1251}, {112, 124, 1253}, {128, 130, 1254}, {136, 138, 1255},
        {144, 146, 1256}, {152, 160, 1257}, {183, 186, 1252},
    };
    struct Locale {
        std::uint8_t index;
        std::uint16_t codePage;
    };
    static constexpr Locale locales[] = {
        {0x00, 1256}, {0x01, 1251}, {0x03, 950}, {0x04, 1250}, {0x07, 1253}, {0x08, 1252}, {0x0C, 1255},
        {0x0D, 1250}, {0x10, 932},  {0x11, 949}, {0x13, 1250}, {0x14, 1250}, {0x15, 1251}, {0x16, 1250},
        {0x17, 1250}, {0x18, 1250}, {0x19, 874}, {0x1A, 1254}, {0x24, 936},  {0x28, 1252}, {0x51, 1256},
    };

    if ((collation & utf8Flag) != 0) {
        return CodePage::utf8;
    }
    if (const std::uint8_t sort = collation >> 24; sort != 0) {
        for (const SortRange& range : sortRanges) {
            if (sort >= range.first && sort <= range.last) {
                return range.codePage;
            }
        }
    }
    for (const Locale& locale : locales) {
        if (locale.index == (collation & 0xFF)) {
            return locale.codePage;
        }
    }
    return 0;
}

std::uint16_t codePageOfLocale(std::uint32_t localeId) {
    struct Language {
        std::uint16_t language;  // low ten bits of the locale id
        std::uint16_t codePage;
    };
    static constexpr Language languages[] = {
        {0x01, 1256}, {0x02, 1251}, {0x05, 1250}, {0x08, 1253}, {0x0D, 1255}, {0x0E, 1250}, {0x11, 932},
        {0x12, 949},  {0x15, 1250}, {0x18, 1250}, {0x19, 1251}, {0x1C, 1250}, {0x1E, 874},  {0x1F, 1254},
        {0x20, 1256}, {0x22, 1251}, {0x23, 1251}, {0x24, 1250}, {0x25, 1257}, {0x26, 1257}, {0x27, 1257},
        {0x29, 1256}, {0x2A, 1258}, {0x2F, 1251}, {0x3F, 1251}, {0x44, 1251},
    };
    struct Script {
        std::uint16_t locale;
        std::uint16_t codePage;
    };
    static constexpr Script scripts[] = {
        // One language, several scripts
        {0x0404, 950},  {0x0804, 936},  {0x0C04, 950},  {0x1004, 936},  {0x1404, 950},  {0x041A, 1250},
        {0x081A, 1250}, {0x0C1A, 1251}, {0x101A, 1250}, {0x141A, 1250}, {0x1C1A, 1251}, {0x201A, 1251},
        {0x042C, 1254}, {0x082C, 1251}, {0x0443, 1254}, {0x0843, 1251},
    };
    for (const Script& script : scripts) {
        if (script.locale == (localeId & 0xFFFF)) {
            return script.codePage;
        }
    }
    for (const Language& language : languages) {
        if (language.language == (localeId & 0x3FF)) {
            return language.codePage;
        }
    }
    return 1252;
}

}  // namespace engine
