/*
 * Turns the number under which a collation is stored, with the code page of its texts, into a name
 * that the server takes. `collationOf` looks at the high byte first: a sort order there is looked
 * up in `sortOrders`, while zero sends the number to `nameOfLocale`, which puts the name together
 * from the locale and the flag bits. Where neither gives a name, `standInFor` picks one by code
 * page and the answer is marked as not exact. Nothing is kept between calls, the tables are
 * constant.
 */
#include "export/Collation.h"

#include <algorithm>
#include <iterator>

#include "engine/values/CodePage.h"

namespace exporting {

namespace {

// One entry of `sortOrders`. The number is the high byte alone, already shifted down: 0x3400D008
// has 0x34 = 52 there and becomes "SQL_Latin1_General_CP1_CI_AS".
struct NamedNumber {
    std::uint32_t number;
    std::string_view name;
};

/// By the sort order in the number's high byte.
constexpr NamedNumber sortOrders[] = {
    {30, "SQL_Latin1_General_CP437_BIN"},
    {31, "SQL_Latin1_General_CP437_CS_AS"},
    {32, "SQL_Latin1_General_CP437_CI_AS"},
    {33, "SQL_Latin1_General_Pref_CP437_CI_AS"},
    {34, "SQL_Latin1_General_CP437_CI_AI"},
    {40, "SQL_Latin1_General_CP850_BIN"},
    {41, "SQL_Latin1_General_CP850_CS_AS"},
    {42, "SQL_Latin1_General_CP850_CI_AS"},
    {43, "SQL_Latin1_General_Pref_CP850_CI_AS"},
    {44, "SQL_Latin1_General_CP850_CI_AI"},
    {49, "SQL_1xCompat_CP850_CI_AS"},
    {51, "SQL_Latin1_General_CP1_CS_AS"},
    {52, "SQL_Latin1_General_CP1_CI_AS"},
    {53, "SQL_Latin1_General_Pref_CP1_CI_AS"},
    {54, "SQL_Latin1_General_CP1_CI_AI"},
    {55, "SQL_AltDiction_CP850_CS_AS"},
    {56, "SQL_AltDiction_Pref_CP850_CI_AS"},
    {57, "SQL_AltDiction_CP850_CI_AI"},
    {58, "SQL_Scandinavian_Pref_CP850_CI_AS"},
    {59, "SQL_Scandinavian_CP850_CS_AS"},
    {60, "SQL_Scandinavian_CP850_CI_AS"},
    {61, "SQL_AltDiction_CP850_CI_AS"},
    {81, "SQL_Latin1_General_CP1250_CS_AS"},
    {82, "SQL_Latin1_General_CP1250_CI_AS"},
    {83, "SQL_Czech_CP1250_CS_AS"},
    {84, "SQL_Czech_CP1250_CI_AS"},
    {85, "SQL_Hungarian_CP1250_CS_AS"},
    {86, "SQL_Hungarian_CP1250_CI_AS"},
    {87, "SQL_Polish_CP1250_CS_AS"},
    {88, "SQL_Polish_CP1250_CI_AS"},
    {89, "SQL_Romanian_CP1250_CS_AS"},
    {90, "SQL_Romanian_CP1250_CI_AS"},
    {91, "SQL_Croatian_CP1250_CS_AS"},
    {92, "SQL_Croatian_CP1250_CI_AS"},
    {93, "SQL_Slovak_CP1250_CS_AS"},
    {94, "SQL_Slovak_CP1250_CI_AS"},
    {95, "SQL_Slovenian_CP1250_CS_AS"},
    {96, "SQL_Slovenian_CP1250_CI_AS"},
    {105, "SQL_Latin1_General_CP1251_CS_AS"},
    {106, "SQL_Latin1_General_CP1251_CI_AS"},
    {107, "SQL_Ukrainian_CP1251_CS_AS"},
    {108, "SQL_Ukrainian_CP1251_CI_AS"},
    {113, "SQL_Latin1_General_CP1253_CS_AS"},
    {114, "SQL_Latin1_General_CP1253_CI_AS"},
    {120, "SQL_MixDiction_CP1253_CS_AS"},
    {121, "SQL_AltDiction_CP1253_CS_AS"},
    {124, "SQL_Latin1_General_CP1253_CI_AI"},
    {129, "SQL_Latin1_General_CP1254_CS_AS"},
    {130, "SQL_Latin1_General_CP1254_CI_AS"},
    {137, "SQL_Latin1_General_CP1255_CS_AS"},
    {138, "SQL_Latin1_General_CP1255_CI_AS"},
    {145, "SQL_Latin1_General_CP1256_CS_AS"},
    {146, "SQL_Latin1_General_CP1256_CI_AS"},
    {153, "SQL_Latin1_General_CP1257_CS_AS"},
    {154, "SQL_Latin1_General_CP1257_CI_AS"},
    {155, "SQL_Estonian_CP1257_CS_AS"},
    {156, "SQL_Estonian_CP1257_CI_AS"},
    {157, "SQL_Latvian_CP1257_CS_AS"},
    {158, "SQL_Latvian_CP1257_CI_AS"},
    {159, "SQL_Lithuanian_CP1257_CS_AS"},
    {160, "SQL_Lithuanian_CP1257_CI_AS"},
    {183, "SQL_Danish_Pref_CP1_CI_AS"},
    {184, "SQL_SwedishPhone_Pref_CP1_CI_AS"},
    {185, "SQL_SwedishStd_Pref_CP1_CI_AS"},
    {186, "SQL_Icelandic_Pref_CP1_CI_AS"},
};

// The code page is the one that goes with the locale unless the number has the UTF-8 flag.
// `nameOfLocale` compares it with the code page it is given, so a wrong one here makes every
// collation of that locale inexact.
struct Locale {
    std::uint8_t index;
    std::uint16_t codePage;
    std::string_view name;
};

/// Collations without a sort order have their locale in the low byte.
constexpr Locale locales[] = {
    {0x03, 950, "Chinese_Taiwan_Stroke"},
    {0x04, 1250, "Czech"},
    {0x05, 1252, "Danish_Norwegian"},
    {0x07, 1253, "Greek"},
    {0x08, 1252, "Latin1_General"},
    {0x09, 1252, "Traditional_Spanish"},
    {0x0A, 1252, "Finnish_Swedish"},
    {0x0B, 1252, "French"},
    {0x0C, 1255, "Hebrew"},
    {0x0D, 1250, "Hungarian"},
    {0x0E, 1252, "Icelandic"},
    {0x10, 932, "Japanese"},
    {0x11, 949, "Korean_Wansung"},
    {0x13, 1250, "Polish"},
    {0x14, 1250, "Romanian"},
    {0x15, 1251, "Cyrillic_General"},
    {0x16, 1250, "Croatian"},
    {0x17, 1250, "Slovak"},
    {0x18, 1250, "Albanian"},
    {0x19, 874, "Thai"},
    {0x1A, 1254, "Turkish"},
    {0x24, 936, "Chinese_PRC"},
    {0x28, 1252, "Modern_Spanish"},
};

// Above it, what is not told apart, and the version of the rules.
constexpr std::uint32_t ignoresCase = 0x1000, ignoresAccents = 0x2000, ignoresKana = 0x4000, ignoresWidth = 0x8000,
                        isBinary = 0x10000, isBinary2 = 0x20000, isUtf8 = 0x40000, versionMask = 0xF00000,
                        version100 = 0x200000;

// True when at least one of the bits is set, so several flags can be asked for at once, as in
// `isBinary | isBinary2`.
bool has(std::uint32_t number, std::uint32_t flag) {
    return (number & flag) != 0;
}

// The binary flags go before the others: a binary collation never gets "_CI" or "_AI", whatever
// else the number holds, and "_BIN2" wins where both are set. The result is also compared as text
// by the callers, so its spelling matters beyond the name.
std::string comparison(std::uint32_t number) {
    if (has(number, isBinary | isBinary2)) {
        return has(number, isBinary2) ? "_BIN2" : "_BIN";
    }
    return std::string(has(number, ignoresCase) ? "_CI" : "_CS") + (has(number, ignoresAccents) ? "_AI" : "_AS");
}

/// Whether these rules have a later version under the same name.
bool hasVersion100(std::string_view locale) {
    // For these locales a number with version 100 gets no exact name, since "_100" behind the old
    // name would make one that doesn't exist.
    constexpr std::string_view renamed[] = {"Chinese_Taiwan_Stroke", "Danish_Norwegian", "Japanese", "Korean_Wansung",
                                            "Chinese_PRC"};
    return std::ranges::count(renamed, locale) == 0;
}

/// Empty when the number has anything that is not known.
std::string nameOfLocale(std::uint32_t number, std::uint16_t codePage) {
    // Any bit outside this mask, such as 0x80000 or those of 0xF00, means something that the name
    // could not express, so the number is refused rather than named nearly right.
    constexpr std::uint32_t known =
        0xFF | ignoresCase | ignoresAccents | ignoresKana | ignoresWidth | isBinary | isBinary2 | isUtf8 | versionMask;
    // The cast keeps the low byte, which is the locale's index.
    const auto locale = std::ranges::find(locales, static_cast<std::uint8_t>(number), &Locale::index);
    const std::uint32_t version = number & versionMask;
    // The test for a found locale has to stay first, as the later ones read through the iterator.
    // UTF-8 is taken only together with version 100 and never with "_BIN", because the server has
    // no such names. A code page that disagrees with the locale also ends in an empty name.
    if (locale == std::end(locales) || (number & ~known) != 0 || (version != 0 && version != version100) ||
        codePage != (has(number, isUtf8) ? engine::CodePage::utf8 : locale->codePage) ||
        (version == 0 ? has(number, isUtf8) : !hasVersion100(locale->name)) ||
        (has(number, isUtf8) && comparison(number) == "_BIN")) {
        return {};
    }
    // 0x0000D008 with code page 1252 gives "Latin1_General_CI_AS": locale 0x08, with case, kana
    // and width ignored. 0x0020D008 gives "Latin1_General_100_CI_AS".
    std::string name = std::string(locale->name) + (version != 0 ? "_100" : "") + comparison(number);
    // Kana and width work the other way round from case: the name mentions them only where they
    // are told apart, that is where the flag is missing. Binary names have none of these parts.
    if (!has(number, isBinary | isBinary2)) {
        name += has(number, ignoresKana) ? "" : "_KS";
        name += has(number, ignoresWidth) ? "" : "_WS";
        name += has(number, isUtf8) ? "_SC" : "";
    }
    return name + (has(number, isUtf8) ? "_UTF8" : "");
}

/// The collations that stand in for unknown ones of the same characters.
struct StandIn {
    // The key of the search; each code page stands in the table once.
    std::uint16_t codePage;
    // A whole name, returned as it is.
    std::string_view usual;  // where case counts for nothing and accents do
    std::string_view name;   // to which the comparison is added
};
// Code pages 1256 and 1258 have no entry in `locales`, so a collation without a sort order always
// ends here for them. For 1250 to 1257 the two names differ in kind: the usual one is an SQL
// collation, the other a Windows one that takes all the comparisons.
constexpr StandIn standIns[] = {
    {437, "SQL_Latin1_General_CP437_CI_AS", "SQL_Latin1_General_CP437"},
    {850, "SQL_Latin1_General_CP850_CI_AS", "SQL_Latin1_General_CP850"},
    {874, "Thai_CI_AS", "Thai"},
    {932, "Japanese_CI_AS", "Japanese"},
    {936, "Chinese_PRC_CI_AS", "Chinese_PRC"},
    {949, "Korean_Wansung_CI_AS", "Korean_Wansung"},
    {950, "Chinese_Taiwan_Stroke_CI_AS", "Chinese_Taiwan_Stroke"},
    {1250, "SQL_Latin1_General_CP1250_CI_AS", "Polish"},
    {1251, "SQL_Latin1_General_CP1251_CI_AS", "Cyrillic_General"},
    {1252, "SQL_Latin1_General_CP1_CI_AS", "Latin1_General"},
    {1253, "SQL_Latin1_General_CP1253_CI_AS", "Greek"},
    {1254, "SQL_Latin1_General_CP1254_CI_AS", "Turkish"},
    {1255, "SQL_Latin1_General_CP1255_CI_AS", "Hebrew"},
    {1256, "SQL_Latin1_General_CP1256_CI_AS", "Arabic"},
    {1257, "SQL_Latin1_General_CP1257_CI_AS", "Lithuanian"},
    {1258, "Vietnamese_CI_AS", "Vietnamese"},
    {engine::CodePage::utf8, "Latin1_General_100_CI_AS_SC_UTF8", "Latin1_General_100"},
};

std::string standInFor(std::uint32_t number, std::uint16_t codePage) {
    const auto found = std::ranges::find(standIns, codePage, &StandIn::codePage);
    if (found == std::end(standIns)) {
        return {};
    }
    const std::string wanted = comparison(number);
    if (wanted == "_CI_AS") {
        return std::string(found->usual);
    }
    // Both binary forms become "_BIN" here, "_CI_AI" stays, and whatever tells case apart becomes
    // "_CS_AS", even "_CS_AI". "_CI_AS" can't arrive any more, it was answered above.
    if (found->name.starts_with("SQL_")) {  // these have fewer
        const bool isCaseIgnored = has(number, ignoresCase);
        return std::string(found->name) + (wanted.starts_with("_BIN") ? "_BIN" : isCaseIgnored ? wanted : "_CS_AS");
    }
    if (codePage != engine::CodePage::utf8) {
        return std::string(found->name) + wanted;
    }
    // UTF-8 collations have only "_BIN2" as a binary form, and the others need "_SC" in front of
    // "_UTF8": "_CS_AS" becomes "Latin1_General_100_CS_AS_SC_UTF8".
    return std::string(found->name) + (wanted.starts_with("_BIN") ? "_BIN2_UTF8" : wanted + "_SC_UTF8");
}

// Takes the array by reference so that its size is deduced. An empty view says that the number is
// not in it.
template <std::size_t size>
std::string_view nameOf(const NamedNumber (&table)[size], std::uint32_t number) {
    const auto* found =
        std::find_if(std::begin(table), std::end(table), [&](const auto& entry) { return entry.number == number; });
    return found == std::end(table) ? std::string_view() : found->name;
}

}  // namespace

Collation collationOf(std::uint32_t number, std::uint16_t codePage) {
    const std::uint32_t sortOrder = number >> 24;
    std::string name = sortOrder != 0 ? std::string(nameOf(sortOrders, sortOrder)) : nameOfLocale(number, codePage);
    return name.empty() ? Collation{standInFor(number, codePage), false} : Collation{std::move(name), true};
}

}  // namespace exporting
