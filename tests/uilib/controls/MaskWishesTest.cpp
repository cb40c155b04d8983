#include "platform/app/controls/Edit.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/controls/EditInput.h"
#include "uilib/controls/edits/MaskEdit.h"

namespace {

/// How people write something, with an underscore for each digit or letter.
struct Pattern {
    LPCTSTR mask;
    LPCTSTR written;
    bool mayBeShort;       ///< groups needn't be full, not only where the mask says so
    bool hasSign = false;  ///< a plus or minus may stand in front
    WCHAR placeholder = u'_';
};
constexpr Pattern kPatterns[] = {
    {u" DDD  DDD DDDD", u"(___) ___-____", false},
    {u" ddd  ddd dddd", u"(___) ___-____", false},
    {u"DD DD DDDD", u"__.__.____", true},
    {u"dd dd dddd", u"__/__/____", true},
    {u"DD DD", u"__:__", true},
    {u"DDD DDD DDD DDD", u"___.___.___.___", true},
    {u"   DD DDDD", u"No __-____", false},
    {u"+DDD DD", u"___.__", true, true},
    {u"+DDDD", u"____", false, true},
    {u"DD DD DDDD", u"__.__.____", true, false, u'0'},
    {u"DD DD", u"__:__", true, false, u'0'},
    {u"+DDD DD", u"___.__", true, true, u'0'},
    // The number of an account, with and without its country; postcodes of three countries, and a number plate.
    {u"CCDD AAAA AAAA AAAA AAAA AAaa", u"____ ____ ____ ____ ____ ____", false},
    {u"  DD DDDD DDDD DDDD DDDD DD", u"DE__ ____ ____ ____ ____ __", false},
    {u"CAaa DCC", u"____ ___", false},
    {u"CDC DCD", u"___ ___", false},
    // As in the cells of a grid.
    {u" DDD  DDD DDDD", u"(___) ___-____", true, false, u' '},
    {u"CAaa DCC", u"____ ___", false, false, u' '},
    {u"dd dd dddd", u"__/__/____", true, false, u' '},
    {u"DDDD CC", u"____ __", false},
    {u"Ccc Cc Dddd", u"___-__ ____", false},
};

void EnablePattern(CZavuMaskEdit& field, const Pattern& pattern) {
    field.EnableMask(pattern.mask, (pattern.hasSign ? u"_" : u"") + CString(pattern.written), pattern.placeholder);
}

/// The sign in front of a value, if the pattern has a place for it; a blank is none.
CString PickSign(user::Wish& wish, const Pattern& pattern) {
    return pattern.hasSign ? wish.Pick({u" ", u"-", u"+"}) : u"";
}

WCHAR PickCharacter(user::Wish& wish, bool isDigit, bool isLetter) {
    return isDigit || (!isLetter && wish.Maybe()) ? static_cast<WCHAR>(u'0' + wish.Number(0, 9))
                                                  : static_cast<WCHAR>(u'A' + wish.Number(0, 25));
}

/// A value of that pattern, group by group.
std::vector<CString> PickGroups(user::Wish& wish, const Pattern& pattern, bool areFull = false) {
    std::vector<CString> groups;
    const std::u16string_view written = pattern.written;
    for (std::size_t place = written.find(u'_'); place < written.size();) {
        const std::size_t end = std::min(written.find_first_not_of(u'_', place), written.size());
        const std::u16string_view mask = std::u16string_view(pattern.mask).substr(place + pattern.hasSign, end - place);
        const auto length = static_cast<int>(mask.size());
        const auto needed = static_cast<int>(std::ranges::count_if(mask, [](WCHAR kind) { return kind < u'a'; }));
        // With zeros for what is missing, nobody knows where the last number ends.
        const bool isLast = written.find(u'_', end) == written.npos;
        const int shortest = areFull || (isLast && pattern.placeholder == u'0') ? length
                             : pattern.mayBeShort                               ? 1
                                                                                : std::max(needed, 1);
        CString group;
        for (int left = wish.Number(shortest, length); left > 0; --left) {
            const WCHAR kind = mask[static_cast<std::size_t>(group.GetLength())];
            group += PickCharacter(wish, kind == u'D' || kind == u'd', kind == u'C' || kind == u'c');
        }
        groups.push_back(group);
        place = std::min(written.find(u'_', end), written.size());
    }
    return groups;
}

/// As somebody writes it, or with placeholders for what is missing.
CString Written(const Pattern& pattern, const std::vector<CString>& groups, bool isFilledUp) {
    CString text;
    const std::u16string_view written = pattern.written;
    std::size_t group = 0;
    for (std::size_t place = 0; place < written.size();) {
        if (written[place] != u'_') {
            text += written[place++];
            continue;
        }
        const std::size_t end = std::min(written.find_first_not_of(u'_', place), written.size());
        const CString& digits = groups[group++];
        const CString free(pattern.placeholder, isFilledUp ? static_cast<int>(end - place) - digits.GetLength() : 0);
        text += pattern.placeholder == u'0' ? free + digits : digits + free;
        place = end;
    }
    return text;
}

/// Of the digit with this number.
int PlaceOf(const Pattern& pattern, int digit) {
    int place = -1;
    while (digit-- >= 0) {
        place = CString(pattern.written).Find(u'_', place + 1);
    }
    return place + pattern.hasSign;
}

/// With slips that the field takes as well: where it has letters and digits, one for another of its kind.
void TypeWithSlips(user::Wish& wish, const CString& text, const CString& characters) {
    const int place = wish.Number(0, text.GetLength() - 1);
    if (std::ranges::all_of(characters.View(), IsCharDigit)) {
        wish.TypeWithSlips(text, characters.View());
    } else if (IsCharAlphaNumeric(text[place])) {
        wish.Type(text.Left(place) + PickCharacter(wish, IsCharDigit(text[place]) != 0, true));
        wish.Keys({VK_BACK});
        wish.Type(text.Mid(place));
    } else {
        wish.Type(text);
    }
}

int CaretOf(const CEdit& field) {
    int start = 0;
    int end = 0;
    field.GetSel(start, end);
    return end;
}

class MaskWishes : public testing::Test {
protected:
    MaskWishes() {
        controls::RegisterStandardControls();
        host.SetActiveWindow();
        other.Create(WS_CHILD | WS_VISIBLE, CRect(0, 100, 100, 124), &host, 2);
    }

    void Open(CZavuMaskEdit& field, const Pattern& pattern, const user::Wish& wish) {
        EnablePattern(field, pattern);
        field.Create(WS_CHILD | WS_VISIBLE | ES_AUTOHSCROLL, CRect(0, 0, 200, 24), &host, 1);
        field.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
    }

    EditHost host;
    CEdit other;
};

TEST_F(MaskWishes, AFieldWithAPatternTakesWhatFitsIt) {
    user::TryWishes([&](user::Wish& wish) {
        const Pattern& pattern = wish.Pick(kPatterns);
        CZavuMaskEdit field;
        Open(field, pattern, wish);
        if (wish.Maybe()) {
            field.m_bSetFieldCharsOnly = FALSE;
            field.SetWindowText(PickSign(wish, pattern) + Written(pattern, PickGroups(wish, pattern), true));
        }
        wish.Note("has", field.GetFullValue());
        const std::vector<CString> groups = PickGroups(wish, pattern);
        const CString sign = PickSign(wish, pattern);
        const CString wanted = sign + Written(pattern, groups, true);
        wish.Note("wants", wanted);
        field.SetFocus();
        if (wish.Maybe()) {
            wish.Keys({VK_CONTROL, 'A'});
        }

        CString digits;
        for (const CString& group : groups) {
            digits += group;
        }
        const bool isFull = digits.GetLength() == std::ranges::count(std::u16string_view(pattern.written), u'_');
        const bool isOnlyDigits = isFull && wish.Maybe();
        CString text = isOnlyDigits ? digits : Written(pattern, groups, false);
        if (wish.Maybe(4)) {
            // In some countries a date or a number has other signs.
            const WCHAR separator = wish.Pick({u'.', u'/', u'-', u':'});
            for (const WCHAR usual : std::u16string_view(u"./-:")) {
                text.Replace(usual, separator);
            }
        }
        // Nobody writes a blank for a plus.
        const CString writtenSign = CString(sign).Trim();
        if (isFull && wish.Maybe(4)) {
            // One digit is wrong, which is noticed at the end.
            const int place = wish.Number(0, digits.GetLength() - 1);
            CString wrong = digits;
            wrong.SetAt(place, PickCharacter(wish, IsCharDigit(wrong[place]) != 0, true));
            wish.Type(writtenSign + wrong);
            for (int step = 0; step < 40 && CaretOf(field) != PlaceOf(pattern, place) + 1; ++step) {
                wish.Keys({VK_LEFT});
            }
            wish.Keys({VK_BACK});
            wish.Type(CString(digits[place]));
        } else if (isFull && wish.Maybe(4)) {
            // Some copy only its beginning, and type on.
            const CString whole = writtenSign + wanted.Mid(sign.GetLength());
            const int copied = wish.Maybe() ? whole.GetLength() : wish.Number(1, whole.GetLength());
            copied < whole.GetLength() ? wish.Keys({VK_CONTROL, 'A'}) : wish.Keys({VK_HOME});
            wish.Paste(field, whole.Left(copied) + wish.Pick({u"", u"\n", u"\r\n"}));
            wish.Type(whole.Mid(copied));
        } else {
            TypeWithSlips(wish, writtenSign + text, digits);
        }
        EXPECT_EQ(ToUtf8(field.GetFullValue()), ToUtf8(wanted));
        wish.Leave(other);
        EXPECT_EQ(ToUtf8(field.GetFullValue()), ToUtf8(wanted));
    });
}

/// Somebody corrects one group of a number that is there.
TEST_F(MaskWishes, OneGroupBecomesAnother) {
    user::TryWishes([&](user::Wish& wish) {
        const Pattern& pattern = wish.Pick(kPatterns);
        CZavuMaskEdit field;
        Open(field, pattern, wish);
        field.m_bSetFieldCharsOnly = FALSE;
        std::vector<CString> groups = PickGroups(wish, pattern, true);
        const CString sign = PickSign(wish, pattern);
        field.SetWindowText(sign + Written(pattern, groups, false));
        wish.Note("has", field.GetFullValue());
        const int changed = wish.Number(0, static_cast<int>(groups.size()) - 1);
        int start = 0;
        for (int group = 0, digit = 0; group <= changed;
             digit += groups[static_cast<std::size_t>(group++)].GetLength()) {
            start = PlaceOf(pattern, digit);
        }
        CString& group = groups[static_cast<std::size_t>(changed)];
        const int length = group.GetLength();
        const int end = start + length;
        group = PickGroups(wish, pattern, true)[static_cast<std::size_t>(changed)];
        const CString wanted = sign + Written(pattern, groups, false);
        wish.Note("wants", wanted);

        if (wish.Maybe()) {
            field.SetFocus();
        }
        const auto pointOf = [&](int place) {
            return place < wanted.GetLength()
                       ? field.PosFromChar(static_cast<UINT>(place)) + CSize(0, 6)
                       : field.PosFromChar(static_cast<UINT>(place - 1)) + CSize(wish.Who().readsFromRight ? -7 : 7, 6);
        };
        const auto goTo = [&](int place) {
            if (wish.Maybe()) {
                return wish.Click(field, pointOf(place), "place " + std::to_string(place));
            }
            field.SetFocus();
            wish.Keys({VK_HOME});
            for (int steps = 0; steps < 40 && CaretOf(field) != place; ++steps) {
                wish.Keys({CaretOf(field) < place ? VK_RIGHT : VK_LEFT});
            }
        };
        const auto eraseFrom = [&](int place, WORD key) {
            goTo(place);
            for (int digit = 0; digit < length; ++digit) {
                wish.Keys({key});
            }
        };
        const auto writeOver = [&] { wish.Maybe(4) ? wish.Paste(field, group) : TypeWithSlips(wish, group, group); };
        switch (wish.Number(1, 6)) {
            case 1:
                goTo(start);
                wish.Type(group);
                break;
            case 2:
                eraseFrom(end, VK_BACK);
                wish.Type(group);
                break;
            case 3:
                eraseFrom(start, VK_DELETE);
                wish.Type(group);
                break;
            case 4:
                wish.Note("drags over it");
                user::Drag(field, pointOf(start), pointOf(end));
                writeOver();
                break;
            case 5:
                wish.Note("double-clicks it");
                user::DoubleClick(field, {(pointOf(start).x + pointOf(end).x) / 2, pointOf(start).y});
                writeOver();
                break;
            default:
                goTo(start);
                for (int digit = 0; digit < length; ++digit) {
                    wish.Keys({VK_SHIFT, VK_RIGHT});
                }
                writeOver();
                break;
        }
        EXPECT_EQ(ToUtf8(field.GetFullValue()), ToUtf8(wanted));
        wish.Leave(other);
        EXPECT_EQ(ToUtf8(field.GetFullValue()), ToUtf8(wanted));
    });
}

TEST_F(MaskWishes, EveryChangeIsTakenBackAndBroughtAgain) {
    user::TryWishes([&](user::Wish& wish) {
        const Pattern& pattern = wish.Pick(kPatterns);
        CZavuMaskEdit field;
        Open(field, pattern, wish);
        field.SetWindowText(PickSign(wish, pattern) + Written(pattern, PickGroups(wish, pattern), true));
        field.SetFocus();
        std::vector<std::string> values = {ToUtf8(field.GetFullValue())};
        wish.Note("has " + values[0]);
        for (int steps = wish.Number(1, 12); steps > 0; --steps) {
            const CString some = PickGroups(wish, pattern)[0];
            switch (wish.Number(1, 4)) {
                case 1:
                    wish.Keys({wish.Pick({VK_HOME, VK_END, VK_LEFT, VK_RIGHT})});
                    break;
                case 2:
                    wish.Keys({VK_SHIFT, wish.Pick({VK_LEFT, VK_RIGHT})});
                    break;
                case 3:
                    wish.Maybe() ? wish.Keys({wish.Pick({VK_BACK, VK_DELETE})}) : wish.Type(some.Left(1));
                    break;
                default:
                    wish.Maybe() ? wish.Paste(field, some) : wish.Keys({VK_CONTROL, 'X'});
            }
            if (const std::string value = ToUtf8(field.GetFullValue()); value != values.back()) {
                values.push_back(value);
            }
        }
        for (std::size_t value = values.size() - 1; value-- > 0;) {
            wish.Keys({VK_CONTROL, 'Z'});
            EXPECT_EQ(ToUtf8(field.GetFullValue()), values[value]);
        }
        for (std::size_t value = 1; value < values.size(); ++value) {
            wish.Keys({VK_CONTROL, 'Y'});
            EXPECT_EQ(ToUtf8(field.GetFullValue()), values[value]);
        }
    });
}

}  // namespace
