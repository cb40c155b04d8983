/*
 * Turns a code page into tables from bytes to UTF-16 units, so that iconv is asked while a page is
 * built and not for each text. find builds a page on its first use and keeps it. The constructor
 * fills in single bytes, then private ones, then pairs, and firstOfPair looks up double-byte
 * characters in the finished table.
 */
#include "engine/values/CodePage.h"

#include <iconv.h>

#include <algorithm>
#include <mutex>

namespace engine {

namespace {

// The page stays null until isMade has run, and afterwards too if there is no such converter. The
// flag can't be copied or moved, so the entries are built in place.
struct Entry {
    std::uint16_t number;
    const char* converterName;
    std::once_flag isMade{};
    std::unique_ptr<const CodePage> page{};
};

constexpr std::uint16_t firstLead = 0x80;

/// Bytes that stand for characters of which the converter doesn't know: one after the other from `first`, which mostly
/// is private. A server gives the same bytes for them again.
struct PrivateBytes {
    std::uint16_t page;
    char16_t first;
    std::string_view bytes;
};
// The bytes of a row take consecutive characters: the third gets first + 2. A page whose
// characters are not one run has several rows.
constexpr PrivateBytes privateBytes[] = {
    {874, 0xF8C1, "\xDB\xDC\xDD\xDE\xFC\xFD\xFE\xFF"},
    {932, 0xF8F0, "\xA0\xFD\xFE\xFF"},
    {936, 0xF8F5, "\xFF"},
    {949, 0xF8F7, "\xFF"},
    {950, 0xF8F8, "\xFF"},
    {1253, 0xF8F9, "\xAA\xD2\xFF"},
    {1255, 0xF88D, "\xD9\xDA\xDB\xDC\xDD\xDE\xDF\xFB\xFC\xFF"},
    {1255, 0x05BA, "\xCA"},
    {1257, 0xF8FC, "\xA1\xA5"},
};

/// In 936 all pairs without a character are the user's own. Their private characters go through these areas row by row,
/// and at last through the gaps that are left anywhere.
struct PairArea {
    std::uint16_t firstLead, lastLead, firstTrail, lastTrail;
};
constexpr std::uint16_t pageWithUserPairs = 936;
// The order counts: the last area overlaps those before it and gets only what they left. Moving a
// row would give other characters to the pairs that follow.
constexpr PairArea userPairs[] = {
    {0xAA, 0xAF, 0xA1, 0xFE}, {0xF8, 0xFE, 0xA1, 0xFE}, {0xA1, 0xA7, 0x40, 0xA0}, {0xA1, 0xFE, 0x40, 0xFE}};

void addUserPairs(std::vector<char16_t>& pairs) {
    constexpr std::uint16_t neverTrail = 0x7F;
    // The numbers run on from area to area. If no pair of the first is taken, its 6 rows of 94 use
    // up 564, and the second begins at 0xE234.
    char16_t next = 0xE000;
    for (const PairArea& area : userPairs) {
        for (std::size_t lead = area.firstLead; lead <= area.lastLead; ++lead) {
            for (std::size_t trail = area.firstTrail; trail <= area.lastTrail; ++trail) {
                if (char16_t& unit = pairs[lead << 8 | trail]; unit == 0 && trail != neverTrail) {
                    unit = next++;
                }
            }
        }
    }
}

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
    // A copy would close the same handle a second time.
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
        // The second call, without input, makes iconv hand out a letter that it holds back in case
        // an accent follows. Two bytes written mean one unit; two characters or a surrogate pair
        // give more, and a lead byte alone fails.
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
    // Threads that ask at the same time wait while one of them builds the page. A converter that
    // can't be opened settles the matter too: later calls get null without another attempt.
    std::call_once(entry->isMade, [&] {
        if (Converter(entry->converterName).isOpen()) {
            entry->page.reset(new CodePage(number, entry->converterName));
        }
    });
    return entry->page.get();
}

CodePage::CodePage(std::uint16_t number, const char* converterName) {
    const Converter converter(converterName);
    for (std::size_t byte = 0; byte < units_.size(); ++byte) {
        const char16_t unit = converter.convert({static_cast<char>(byte)}, 1);
        // A byte without a character of its own, which a lead byte is too, keeps its number. For
        // byte 0 the 0 from convert is the true answer, and this gives the same.
        units_[byte] = unit != 0 ? unit : static_cast<char16_t>(byte);
    }
    for (const PrivateBytes& one : privateBytes) {
        for (std::size_t i = 0; one.page == number && i < one.bytes.size(); ++i) {
            // Has to come after the loop above, as it replaces what was filled in there.
            units_[static_cast<unsigned char>(one.bytes[i])] = static_cast<char16_t>(one.first + i);
        }
    }
    std::vector<char16_t> pairs(0x10000);
    bool hasPairs = false;
    for (std::size_t lead = firstLead; lead < 0x100; ++lead) {
        // Asks the converter and not units_, where the gaps are filled by now. A byte that is a
        // character by itself isn't tried as a lead.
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
    if (number == pageWithUserPairs) {
        addUserPairs(pairs);
    }
    // Pages of single bytes do without the table of 128 KB. firstOfPair indexes it unchecked and
    // so needs a page with pairs.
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
    // A pair without a character gives its lead byte alone and counts as one byte, so that the
    // second can be read by itself.
    return unit != 0 ? Character{unit, 2} : Character{lead, 1};
}

}  // namespace engine
