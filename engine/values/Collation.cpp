/*
 * Turns the packed number of a collation, together with a locale, into a code page and a name by
 * searching fixed tables. A high byte that is in the table of sort orders settles the name, and
 * the code page too unless the UTF-8 flag is set. Otherwise the locale finds its row, the version
 * bits choose a name there, and the flags add the ending. The step before that is sibling(), which
 * finds the locale for a number that holds just an index. What the tables lack comes out as 0 or
 * an empty text, and standIn() then tries other versions and another locale by way of name().
 */
#include "engine/values/Collation.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "engine/values/CodePage.h"

namespace engine {

namespace {

/// A number above 0 in the high byte chooses one of these, whatever else the number says.
struct SortOrder {
    // Compared with the number divided by 0x1000000, which leaves its high byte. No row has 0, so
    // a number without a sort order finds none.
    std::uint8_t number;
    // Used in place of the locale's code page, even where the locale is known.
    std::uint16_t codePage;
    // The whole name with its comparison in it, so the flags of the number are not asked.
    std::string_view name;
};
// The search goes row by row and takes the first match, so rows may stand in any order, but a
// second row of the same number would never be found. A high byte that is missing here leaves
// codePage() to the locale, while name() then answers with an empty text.
constexpr SortOrder sortOrders[] = {
    {30, 437, "SQL_Latin1_General_CP437_BIN"},
    {31, 437, "SQL_Latin1_General_CP437_CS_AS"},
    {32, 437, "SQL_Latin1_General_CP437_CI_AS"},
    {33, 437, "SQL_Latin1_General_Pref_CP437_CI_AS"},
    {34, 437, "SQL_Latin1_General_CP437_CI_AI"},
    {40, 850, "SQL_Latin1_General_CP850_BIN"},
    {41, 850, "SQL_Latin1_General_CP850_CS_AS"},
    {42, 850, "SQL_Latin1_General_CP850_CI_AS"},
    {43, 850, "SQL_Latin1_General_Pref_CP850_CI_AS"},
    {44, 850, "SQL_Latin1_General_CP850_CI_AI"},
    {49, 850, "SQL_1xCompat_CP850_CI_AS"},
    {51, 1252, "SQL_Latin1_General_CP1_CS_AS"},
    {52, 1252, "SQL_Latin1_General_CP1_CI_AS"},
    {53, 1252, "SQL_Latin1_General_Pref_CP1_CI_AS"},
    {54, 1252, "SQL_Latin1_General_CP1_CI_AI"},
    {55, 850, "SQL_AltDiction_CP850_CS_AS"},
    {56, 850, "SQL_AltDiction_Pref_CP850_CI_AS"},
    {57, 850, "SQL_AltDiction_CP850_CI_AI"},
    {58, 850, "SQL_Scandinavian_Pref_CP850_CI_AS"},
    {59, 850, "SQL_Scandinavian_CP850_CS_AS"},
    {60, 850, "SQL_Scandinavian_CP850_CI_AS"},
    {61, 850, "SQL_AltDiction_CP850_CI_AS"},
    {81, 1250, "SQL_Latin1_General_CP1250_CS_AS"},
    {82, 1250, "SQL_Latin1_General_CP1250_CI_AS"},
    {83, 1250, "SQL_Czech_CP1250_CS_AS"},
    {84, 1250, "SQL_Czech_CP1250_CI_AS"},
    {85, 1250, "SQL_Hungarian_CP1250_CS_AS"},
    {86, 1250, "SQL_Hungarian_CP1250_CI_AS"},
    {87, 1250, "SQL_Polish_CP1250_CS_AS"},
    {88, 1250, "SQL_Polish_CP1250_CI_AS"},
    {89, 1250, "SQL_Romanian_CP1250_CS_AS"},
    {90, 1250, "SQL_Romanian_CP1250_CI_AS"},
    {91, 1250, "SQL_Croatian_CP1250_CS_AS"},
    {92, 1250, "SQL_Croatian_CP1250_CI_AS"},
    {93, 1250, "SQL_Slovak_CP1250_CS_AS"},
    {94, 1250, "SQL_Slovak_CP1250_CI_AS"},
    {95, 1250, "SQL_Slovenian_CP1250_CS_AS"},
    {96, 1250, "SQL_Slovenian_CP1250_CI_AS"},
    {105, 1251, "SQL_Latin1_General_CP1251_CS_AS"},
    {106, 1251, "SQL_Latin1_General_CP1251_CI_AS"},
    {107, 1251, "SQL_Ukrainian_CP1251_CS_AS"},
    {108, 1251, "SQL_Ukrainian_CP1251_CI_AS"},
    {113, 1253, "SQL_Latin1_General_CP1253_CS_AS"},
    {114, 1253, "SQL_Latin1_General_CP1253_CI_AS"},
    {120, 1253, "SQL_MixDiction_CP1253_CS_AS"},
    {122, 1253, "SQL_AltDiction2_CP1253_CS_AS"},
    {124, 1253, "SQL_Latin1_General_CP1253_CI_AI"},
    {129, 1254, "SQL_Latin1_General_CP1254_CS_AS"},
    {130, 1254, "SQL_Latin1_General_CP1254_CI_AS"},
    {137, 1255, "SQL_Latin1_General_CP1255_CS_AS"},
    {138, 1255, "SQL_Latin1_General_CP1255_CI_AS"},
    {145, 1256, "SQL_Latin1_General_CP1256_CS_AS"},
    {146, 1256, "SQL_Latin1_General_CP1256_CI_AS"},
    {153, 1257, "SQL_Latin1_General_CP1257_CS_AS"},
    {154, 1257, "SQL_Latin1_General_CP1257_CI_AS"},
    {155, 1257, "SQL_Estonian_CP1257_CS_AS"},
    {156, 1257, "SQL_Estonian_CP1257_CI_AS"},
    {157, 1257, "SQL_Latvian_CP1257_CS_AS"},
    {158, 1257, "SQL_Latvian_CP1257_CI_AS"},
    {159, 1257, "SQL_Lithuanian_CP1257_CS_AS"},
    {160, 1257, "SQL_Lithuanian_CP1257_CI_AS"},
    {183, 1252, "SQL_Danish_Pref_CP1_CI_AS"},
    {184, 1252, "SQL_SwedishPhone_Pref_CP1_CI_AS"},
    {185, 1252, "SQL_SwedishStd_Pref_CP1_CI_AS"},
    {186, 1252, "SQL_Icelandic_Pref_CP1_CI_AS"},
    {210, 1252, "SQL_EBCDIC037_CP1_CS_AS"},
    {211, 1252, "SQL_EBCDIC273_CP1_CS_AS"},
    {212, 1252, "SQL_EBCDIC277_CP1_CS_AS"},
    {213, 1252, "SQL_EBCDIC278_CP1_CS_AS"},
    {214, 1252, "SQL_EBCDIC280_CP1_CS_AS"},
    {215, 1252, "SQL_EBCDIC284_CP1_CS_AS"},
    {216, 1252, "SQL_EBCDIC285_CP1_CS_AS"},
    {217, 1252, "SQL_EBCDIC297_CP1_CS_AS"},
};

/// All others are rules of a locale, to whose name the comparison is added.
struct Locale {
    // The low 16 bits are the locale and the next four its sort rules, so one locale can have
    // several rows, as 0x00804 and 0x20804.
    std::uint32_t id;
    std::uint16_t codePage;     // 0 = has none, and so no char or varchar
    // The place is that of the version bits divided by 0x100000: plain names at 0, those in _90 at
    // 1, those with _100 at 2. An empty one means that the locale has no name for that version.
    std::string_view names[3];  // by the version of the rules
};
// Rows are found by the id alone and their order does not matter to the search. They are grouped
// by code page, with those that have none at the end.
constexpr Locale locales[] = {
    {0x0041E, 874, {"Thai", {}, "Thai_100"}},
    {0x00411, 932, {"Japanese", "Japanese_90", "Japanese_XJIS_100"}},
    {0x10411, 932, {"Japanese_Unicode"}},
    {0x40411, 932, {{}, {}, "Japanese_Bushu_Kakusu_100"}},
    {0x00804, 936, {"Chinese_PRC", "Chinese_PRC_90", "Chinese_Simplified_Pinyin_100"}},
    {0x20804, 936, {"Chinese_PRC_Stroke", "Chinese_PRC_Stroke_90", "Chinese_Simplified_Stroke_Order_100"}},
    {0x00412, 949, {"Korean_Wansung", "Korean_90", "Korean_100"}},
    {0x00404, 950, {"Chinese_Taiwan_Stroke", "Chinese_Taiwan_Stroke_90", "Chinese_Traditional_Stroke_Count_100"}},
    {0x00C04, 950, {{}, "Chinese_Hong_Kong_Stroke_90"}},
    {0x01404, 950, {{}, {}, "Chinese_Traditional_Pinyin_100"}},
    {0x21404, 950, {{}, {}, "Chinese_Traditional_Stroke_Order_100"}},
    {0x30404, 950, {"Chinese_Taiwan_Bopomofo", "Chinese_Taiwan_Bopomofo_90", "Chinese_Traditional_Bopomofo_100"}},
    {0x00405, 1250, {"Czech", {}, "Czech_100"}},
    {0x0040E, 1250, {"Hungarian", {}, "Hungarian_100"}},
    {0x00415, 1250, {"Polish", {}, "Polish_100"}},
    {0x00418, 1250, {"Romanian", {}, "Romanian_100"}},
    {0x0041A, 1250, {"Croatian", {}, "Croatian_100"}},
    {0x0041B, 1250, {"Slovak", {}, "Slovak_100"}},
    {0x0041C, 1250, {"Albanian", {}, "Albanian_100"}},
    {0x00424, 1250, {"Slovenian", {}, "Slovenian_100"}},
    {0x00442, 1250, {{}, {}, "Turkmen_100"}},
    {0x0081A, 1250, {{}, {}, "Serbian_Latin_100"}},
    {0x0141A, 1250, {{}, {}, "Bosnian_Latin_100"}},
    {0x1040E, 1250, {"Hungarian_Technical", {}, "Hungarian_Technical_100"}},
    {0x00419, 1251, {"Cyrillic_General", {}, "Cyrillic_General_100"}},
    {0x00422, 1251, {"Ukrainian", {}, "Ukrainian_100"}},
    {0x0042F, 1251, {{}, "Macedonian_FYROM_90", "Macedonian_FYROM_100"}},
    {0x0043F, 1251, {{}, "Kazakh_90", "Kazakh_100"}},
    {0x00444, 1251, {{}, "Tatar_90", "Tatar_100"}},
    {0x0046D, 1251, {{}, {}, "Bashkir_100"}},
    {0x00485, 1251, {{}, {}, "Yakut_100"}},
    {0x0082C, 1251, {{}, {}, "Azeri_Cyrillic_100"}},
    {0x00C1A, 1251, {{}, {}, "Serbian_Cyrillic_100"}},
    {0x0201A, 1251, {{}, {}, "Bosnian_Cyrillic_100"}},
    {0x00406, 1252, {"Danish_Norwegian", {}, "Danish_Greenlandic_100"}},
    {0x00409, 1252, {"Latin1_General", {}, "Latin1_General_100"}},
    {0x0040A, 1252, {"Traditional_Spanish", {}, "Traditional_Spanish_100"}},
    {0x0040B, 1252, {"Finnish_Swedish", {}, "Finnish_Swedish_100"}},
    {0x0040C, 1252, {"French", {}, "French_100"}},
    {0x0040F, 1252, {"Icelandic", {}, "Icelandic_100"}},
    {0x00414, 1252, {{}, {}, "Norwegian_100"}},
    {0x00417, 1252, {{}, {}, "Romansh_100"}},
    {0x0042E, 1252, {{}, {}, "Upper_Sorbian_100"}},
    {0x0043B, 1252, {{}, {}, "Sami_Norway_100"}},
    {0x00452, 1252, {{}, {}, "Welsh_100"}},
    {0x00462, 1252, {{}, {}, "Frisian_100"}},
    {0x0047A, 1252, {{}, {}, "Mapudungan_100"}},
    {0x0047C, 1252, {{}, {}, "Mohawk_100"}},
    {0x0047E, 1252, {{}, {}, "Breton_100"}},
    {0x00483, 1252, {{}, {}, "Corsican_100"}},
    {0x0083B, 1252, {{}, {}, "Sami_Sweden_Finland_100"}},
    {0x0085F, 1252, {{}, {}, "Tamazight_100"}},
    {0x00C0A, 1252, {"Modern_Spanish", {}, "Modern_Spanish_100"}},
    {0x10407, 1252, {"German_PhoneBook", {}, "German_PhoneBook_100"}},
    {0x10437, 1252, {"Georgian_Modern_Sort", {}, "Georgian_Modern_Sort_100"}},
    {0x00408, 1253, {"Greek", {}, "Greek_100"}},
    {0x0041F, 1254, {"Turkish", {}, "Turkish_100"}},
    {0x0042C, 1254, {{}, {}, "Azeri_Latin_100"}},
    {0x00443, 1254, {{}, "Uzbek_Latin_90", "Uzbek_Latin_100"}},
    {0x0040D, 1255, {"Hebrew", {}, "Hebrew_100"}},
    {0x00401, 1256, {"Arabic", {}, "Arabic_100"}},
    {0x00420, 1256, {{}, {}, "Urdu_100"}},
    {0x00429, 1256, {{}, {}, "Persian_100"}},
    {0x00480, 1256, {{}, {}, "Uighur_100"}},
    {0x0048C, 1256, {{}, {}, "Dari_100"}},
    {0x00425, 1257, {"Estonian", {}, "Estonian_100"}},
    {0x00426, 1257, {"Latvian", {}, "Latvian_100"}},
    {0x00427, 1257, {"Lithuanian", {}, "Lithuanian_100"}},
    {0x0042A, 1258, {"Vietnamese", {}, "Vietnamese_100"}},
    {0x00439, 0, {{}, "Indic_General_90", "Indic_General_100"}},
    {0x0043A, 0, {{}, {}, "Maltese_100"}},
    {0x00445, 0, {{}, {}, "Bengali_100"}},
    {0x0044D, 0, {{}, {}, "Assamese_100"}},
    {0x00451, 0, {{}, {}, "Tibetan_100"}},
    {0x00453, 0, {{}, {}, "Khmer_100"}},
    {0x00454, 0, {{}, {}, "Lao_100"}},
    {0x0045A, 0, {{}, "Syriac_90", "Syriac_100"}},
    {0x00461, 0, {{}, {}, "Nepali_100"}},
    {0x00463, 0, {{}, {}, "Pashto_100"}},
    {0x00465, 0, {{}, "Divehi_90", "Divehi_100"}},
    {0x00481, 0, {{}, {}, "Maori_100"}},
};

/// What is known of the numbers that columns have in place of the locale: they ascend with it. Real databases have told
/// some, and where as many places are left between two of these as there are locales, the others follow.
struct LocaleIndex {
    // Compared with the low twelve bits of a number, as indexMask cuts them out.
    std::uint16_t index;
    std::uint32_t locale;
    // Handed on to the collation that sibling() makes, where it keeps isAlphabetKnown() from
    // relying on the locale's code page.
    bool isAssumed = false;
};
// An index that is missing here, as 0x02 or 0x06, gets no locale of its own in sibling(). For the
// index of the database itself a known locale outranks the row here.
constexpr LocaleIndex localeIndexes[] = {
    {0x01, 0x401}, {0x03, 0x404, true}, {0x04, 0x405, true}, {0x05, 0x406, true}, {0x07, 0x408},
    {0x08, 0x409}, {0x09, 0x40A},       {0x0A, 0x40B},       {0x0B, 0x40C},       {0x0C, 0x40D},
    {0x0D, 0x40E}, {0x0E, 0x40F},       {0x10, 0x411, true}, {0x11, 0x412, true}, {0x13, 0x415},
    {0x14, 0x418}, {0x15, 0x419},       {0x16, 0x41A},       {0x17, 0x41B},       {0x18, 0x41C},
    {0x19, 0x41E}, {0x1A, 0x41F},       {0x24, 0x804},       {0x28, 0xC0A},       {0x51, 0x429},
};

// What the rest of the number says.
constexpr std::uint32_t ignoresCase = 0x1000, ignoresAccents = 0x2000, ignoresKana = 0x4000, ignoresWidth = 0x8000,
                        isBinary = 0x10000, isBinary2 = 0x20000, unknownFlag = 0x80000, version = 0x100000,
                        sortOrder = 0x1000000;

// The answer points into the static table, so it stays valid while the program runs. 0x3400D008 /
// 0x1000000 is 0x34, or 52, which is SQL_Latin1_General_CP1_CI_AS; 0x0000D008 gives 0 and so
// nullptr.
const SortOrder* sortOrderOf(std::uint32_t number) {
    const auto* const found = std::ranges::find(sortOrders, number / sortOrder, &SortOrder::number);
    return found == std::end(sortOrders) ? nullptr : found;
}

// Wants the id with its sort rules, since 0x20804 and 0x00804 are different rows. The 0 of an
// unknown locale is no id in the table, so it leads to nullptr like any other that is missing.
const Locale* find(std::uint32_t locale) {
    const auto* const found = std::ranges::find(locales, locale, &Locale::id);
    return found == std::end(locales) ? nullptr : found;
}

/// How the locale's rules are applied, in the server's words.
std::string comparison(std::uint32_t number) {
    // True when at least one of the given bits is set, which the test for both binary flags at
    // once relies on.
    const auto has = [number](std::uint32_t flag) { return (number & flag) != 0; };
    const bool isUtf8 = has(Collation::utf8Flag);
    // A binary comparison has no say on case, accents, kana or width, so this must come before
    // those flags are read.
    if (has(isBinary | isBinary2)) {
        // UTF-8 goes first because its binary form has one name, whichever of the two binary flags
        // is set.
        return isUtf8 ? "_BIN2_UTF8" : has(isBinary2) ? "_BIN2" : "_BIN";
    }
    // Kana and width are named when they are told apart, that is when their flag is missing,
    // whereas case and accents are named either way. 0xD000 has the flags for case, kana and width
    // and gives _CI_AS; 0x1000 alone gives _CI_AS_KS_WS.
    return std::string(has(ignoresCase) ? "_CI" : "_CS") + (has(ignoresAccents) ? "_AI" : "_AS") +
           (has(ignoresKana) ? "" : "_KS") + (has(ignoresWidth) ? "" : "_WS") + (isUtf8 ? "_SC_UTF8" : "");
}

}  // namespace

// Goes from the surest source to the weakest: the database's own locale, then the table, then an
// assumption. The other number is kept whole in the result, so its flags, version and sort order
// still count.
Collation Collation::sibling(std::uint32_t otherNumber) const {
    const std::uint32_t index = otherNumber & indexMask;
    // The same index means the same locale, so what is known of the database is passed on, with
    // its doubt if there is one. Without a locale there is nothing to pass on, and the table is
    // asked instead.
    if (index == (number & indexMask) && locale != 0) {
        return {otherNumber, locale, isAssumed};
    }
    const auto* const known = std::ranges::find(localeIndexes, index, &LocaleIndex::index);
    if (known != std::end(localeIndexes)) {
        return {otherNumber, known->locale, known->isAssumed};
    }
    // The database's own index is not known either, so the column's may well be the same one, and
    // the locale is taken over as assumed. Where the own index is known, it differs from this one
    // or has no locale, and 0 is the answer.
    const bool mayBeOwn = (number & indexMask) == indexMask;
    return {otherNumber, mayBeOwn ? locale : 0, true};
}

// The order of the tests is the order of precedence: the UTF-8 flag, then the sort order, then the
// locale.
std::uint16_t Collation::codePage() const {
    if ((number & utf8Flag) != 0) {
        return CodePage::utf8;
    }
    if (const SortOrder* const order = sortOrderOf(number)) {
        return order->codePage;
    }
    const Locale* const rules = find(locale);
    // 0 stands both for a locale that is not in the table and for one that has no code page.
    return rules == nullptr ? 0 : rules->codePage;
}

// The UTF-8 flag and the sort order are in the number itself, so a doubtful locale does no harm
// there. Only when neither decides must the locale be certain and have a code page.
bool Collation::isAlphabetKnown() const {
    return (number & utf8Flag) != 0 || sortOrderOf(number) != nullptr || (!isAssumed && codePage() != 0);
}

std::string Collation::name() const {
    // This comes before the checks below, which refuse a number with anything in its high byte.
    if (const SortOrder* const order = sortOrderOf(number)) {
        return std::string(order->name);
    }
    const Locale* const rules = find(locale);
    // 0x20D008 & 0xF00000 is 0x200000, and divided by 0x100000 that is 2, the place of the _100
    // names. The four bits can give up to 15, beyond the three places of a row.
    const std::uint32_t edition = (number & versionMask) / version;
    // UTF-8 has no names with the first version of the rules.
    const bool isTooOld = edition == 0 && (number & utf8Flag) != 0;
    // The row must be tested before its names, and the version against their count before it is
    // used as an index. A high byte that is still there belongs to no known sort order, and the
    // unknown flag may change the meaning, so no name is given rather than a wrong one.
    if (rules == nullptr || edition >= std::size(rules->names) || rules->names[edition].empty() || isTooOld ||
        number >= sortOrder || (number & unknownFlag) != 0) {
        return {};
    }
    // With locale 0x409, the number 0x20D008 becomes Latin1_General_100_CI_AS, and with the UTF-8
    // flag added Latin1_General_100_CI_AS_SC_UTF8.
    return std::string(rules->names[edition]) + comparison(number);
}

// Tries candidates through name() and takes the first that has one, so the rules for what may be
// named stay in one place.
std::string Collation::standIn() const {
    // Its row has a name for version 2, which goes with every comparison and with UTF-8 too, so
    // the search ends with a name at the latest here.
    constexpr std::uint32_t western = 0x409;
    // Keeps bits 12 to 18: the comparison flags, the binary ones and UTF-8. Sort order, version,
    // unknown flag and index go, since the first and third would make name() refuse or ignore the
    // locale.
    const std::uint32_t comparisonOnly = number & (unknownFlag - 1) & ~indexMask;
    for (const std::uint32_t rules : {locale, western}) {
        // The number's own version goes first, then the newest to the oldest. Croatian with UTF-8
        // and version 0 is refused at first, and version 2 then gives Croatian_100 with the same
        // comparison.
        for (const std::uint32_t edition : {number & versionMask, 2 * version, version, 0U}) {
            if (std::string name = Collation{comparisonOnly | edition, rules}.name(); !name.empty()) {
                return name;
            }
        }
    }
    return {};
}

}  // namespace engine
