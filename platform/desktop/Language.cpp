#include "platform/desktop/Language.h"

#include <langinfo.h>
#include <locale.h>

#include <QCollator>
#include <QLocale>
#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/text/HostText.h"
#include "platform/base/time/Picture.h"

namespace desktop {

namespace {

QStringView ViewOf(std::u16string_view text) {
    return {text.data(), static_cast<qsizetype>(text.size())};
}

/// Without marks that only steer how a text is laid out, and with plain blanks: nobody types any of these.
CString Plain(QString text) {
    for (const char16_t space : {u'\u00A0', u'\u202F'}) {
        text.replace(QChar(space), u' ');
    }
    for (const char16_t mark : {u'\u200E', u'\u200F', u'\u061C'}) {
        text.remove(QChar(mark));
    }
    return CString(std::u16string_view(text.toStdU16String()));
}

/// What the host marks behind "@" may be a script of its own ("sr_RS@latin").
QLocale LocaleOf(const QString& name) {
    struct Script {
        const char* mark;
        const char* code;
    };
    constexpr Script kScripts[] = {{"latin", "Latn"}, {"cyrillic", "Cyrl"}, {"devanagari", "Deva"}};
    QStringList parts = name.section(u'@', 0, 0).section(u'.', 0, 0).split(u'_');
    for (const auto& [mark, code] : kScripts) {
        if (name.section(u'@', 1) == QLatin1String(mark)) {
            parts.insert(1, QLatin1String(code));
        }
    }
    const QLocale locale(parts.join(u'_'));
    // Of a language that the toolkit doesn't know, its country tells the most. Who knows neither writes as Americans
    // do.
    const QLocale::Territory country = QLocale::codeToTerritory(parts.last());
    const bool isOnlyCountryKnown = locale.language() == QLocale::C && country != QLocale::AnyTerritory;
    return isOnlyCountryKnown && country != QLocale::UnitedStates ? QLocale(QLocale::AnyLanguage, country) : locale;
}

/// The first that is set decides, as for the C library.
QString NameFor(const char* category) {
    for (const char* variable : {"LC_ALL", category, "LANG"}) {
        if (const QByteArray name = qgetenv(variable); !name.isEmpty()) {
            return QString::fromLatin1(name);
        }
    }
    return {};
}

// ---- pictures ----

/// Years have four digits: what is written must be the same when it is read.
CString DatePicture(const QLocale& locale, QLocale::FormatType length) {
    CString picture = Plain(locale.dateFormat(length));
    if (picture.Find(u"yyyy") < 0) {
        picture.Replace(u"yy", u"yyyy");
    }
    return picture;
}

/// In the toolkit's pictures these stand for morning and afternoon, alone or with a "p" behind them.
CString WithOurMarker(const CString& format) {
    CString picture;
    bool isQuoted = false;
    for (int i = 0; i < format.GetLength(); ++i) {
        isQuoted = isQuoted != (format[i] == u'\'');
        if (isQuoted || std::u16string_view(u"aAbB").find(format[i]) == std::u16string_view::npos) {
            picture += format[i];
            continue;
        }
        picture += u"tt";
        i += i + 1 < format.GetLength() && (format[i + 1] | 0x20) == u'p' ? 1 : 0;
    }
    return picture;
}

/// The short form, with the seconds that it lacks. Hours and minutes that have words between them get a colon, and so
/// do those with the date's own sign: nobody could tell whether "05.09.26" is a day or a time.
CString TimePicture(const QLocale& locale, const CString& date) {
    const CString format = WithOurMarker(Plain(locale.timeFormat(QLocale::ShortFormat)));
    CString picture;
    CString sign;
    bool isBehindHour = false;
    for (std::u16string_view rest = format.View(); !rest.empty();) {
        const std::u16string_view before = rest;
        const PicturePiece piece = TakePiece(rest, kTimeLetters);
        if (piece.letter == u'm') {
            // "17h04" would read as a picture with another hour in it.
            const bool isSign = sign.GetLength() == 1 && !QChar(sign[0]).isLetter() && date.Find(sign[0]) < 0;
            sign = isSign ? sign : CString(u":");
            picture += sign + u"mm" + sign + u"ss";
            isBehindHour = false;
        } else if (isBehindHour) {
            sign += piece.text;
        } else {
            picture += CString(before.substr(0, before.size() - rest.size()));
            isBehindHour = piece.letter == u'h' || piece.letter == u'H';
        }
    }
    return picture;
}

/// What the C library has under that name; null where the host has not installed it.
using HostLocale = std::unique_ptr<__locale_struct, decltype(&freelocale)>;

void ReadTimes(LocaleSettings& settings, const QLocale& locale, const HostLocale& host) {
    constexpr int kSunday = 7;
    settings.firstDayOfWeek =
        host ? (*nl_langinfo_l(_NL_TIME_FIRST_WEEKDAY, host.get()) + 5) % kSunday : locale.firstDayOfWeek() - 1;
    settings.shortDate = DatePicture(locale, QLocale::ShortFormat);
    settings.longDate = DatePicture(locale, QLocale::LongFormat);
    settings.time = TimePicture(locale, settings.shortDate);
    settings.morning = Plain(locale.amText());
    settings.afternoon = Plain(locale.pmText());
    for (int day = 0; day < 7; ++day) {
        const auto place = static_cast<std::size_t>(day);
        settings.dayNames[place] = Plain(locale.dayName(day == 0 ? kSunday : day));
        settings.shortDayNames[place] = Plain(locale.dayName(day == 0 ? kSunday : day, QLocale::ShortFormat));
    }
    for (int month = 0; month < 12; ++month) {
        const auto place = static_cast<std::size_t>(month);
        settings.monthNames[place] = Plain(locale.monthName(month + 1));
        settings.monthNamesAlone[place] = Plain(locale.standaloneMonthName(month + 1));
        settings.shortMonthNames[place] = Plain(locale.monthName(month + 1, QLocale::ShortFormat));
    }
}

// ---- numbers ----

/// Numbers are written with the digits 0 to 9, and with the signs that the host's other programs have. The toolkit
/// tells them where the host has not installed the locale.
void ReadNumbers(LocaleSettings& settings, const QLocale& locale, const HostLocale& host) {
    if (host) {
        settings.decimalSign = FromUtf8(nl_langinfo_l(RADIXCHAR, host.get()));
        settings.thousandsSign = FromUtf8(nl_langinfo_l(THOUSEP, host.get()));
    } else if (locale.zeroDigit() == u"0") {
        settings.decimalSign = CString(std::u16string_view(locale.decimalPoint().toStdU16String()));
        settings.thousandsSign = CString(std::u16string_view(locale.groupSeparator().toStdU16String()));
    }
}

// ---- the alphabet ----

class Keys : public SortableTexts {
public:
    explicit Keys(const QCollator& collator) : collator_(collator) {}

    void Add(std::u16string_view text) override {
        const QStringView view = ViewOf(text);
        keys_.push_back(collator_.sortKey(QString::fromRawData(view.data(), view.size())));
    }
    int Compare(std::size_t first, std::size_t second) const override { return keys_[first].compare(keys_[second]); }

private:
    const QCollator& collator_;
    std::vector<QCollatorSortKey> keys_;
};

class Alphabet : public TextOrder {
public:
    explicit Alphabet(const QLocale& locale) : exact_(locale), withoutCase_(locale) {
        withoutCase_.setCaseSensitivity(Qt::CaseInsensitive);
        // They get ready when they are first used, which several threads may do at once.
        for (const QCollator* alphabet : {&exact_, &withoutCase_}) {
            alphabet->compare(u"a", u"b");
        }
    }

    int Compare(std::u16string_view first, std::u16string_view second, bool ignoreCase) const override {
        return std::clamp((ignoreCase ? withoutCase_ : exact_).compare(ViewOf(first), ViewOf(second)), -1, 1);
    }
    std::unique_ptr<SortableTexts> MakeSortable() const override { return std::make_unique<Keys>(exact_); }

private:
    QCollator exact_;
    QCollator withoutCase_;
};

bool IsForPeople(const QLocale& locale) {
    return locale.language() != QLocale::C;
}

LocaleSettings Read(const QString& ofTimes, const QString& ofNumbers, const QString& ofTexts, const char* hostName) {
    const HostLocale host(newlocale(LC_ALL_MASK, hostName, nullptr), &freelocale);
    LocaleSettings settings;
    if (const QLocale times = LocaleOf(ofTimes); IsForPeople(times)) {
        settings.language = Plain(QLocale::languageToString(times.language()));
        settings.country = Plain(QLocale::territoryToString(times.territory()));
        ReadTimes(settings, times, host);
    }
    if (const QLocale numbers = LocaleOf(ofNumbers); IsForPeople(numbers)) {
        ReadNumbers(settings, numbers, host);
    }
    if (const QLocale texts = LocaleOf(ofTexts); IsForPeople(texts)) {
        settings.order = std::make_shared<Alphabet>(texts);
    }
    return settings;
}

}  // namespace

LocaleSettings ReadLocale(const char* name) {
    const QString all = QString::fromLatin1(name);
    return Read(all, all, all, name);
}

LocaleSettings ReadUserLocale() {
    return Read(NameFor("LC_TIME"), NameFor("LC_NUMERIC"), NameFor("LC_COLLATE"), "");
}

}  // namespace desktop
