/*
 * Cuts the long lines of a statement with a small state machine. `after` steps over a character or
 * pair and knows whether it stands in a text, a name or a binary value, `worthOf` rates the place
 * reached, and `inShortLines` remembers the best place of the current line and goes back to it
 * when the line is full.
 */
#include "export/ShortLines.h"

#include "export/SqlText.h"

namespace exporting {

namespace {

enum class Inside : std::uint8_t { Nothing, Text, Name, Binary };

/// A place in the statement, before a character.
struct Place {
    std::size_t at = 0;
    Inside inside = Inside::Nothing;
};

bool isHexDigit(char16_t unit) {
    return (unit >= u'0' && unit <= u'9') || (unit >= u'A' && unit <= u'F');
}

// Needs `place.at` below the statement's size. A doubled closing quote is one step, so 'it''s'
// stays Text up to its last quote. The first character that is no digit ends a binary value and is
// then judged as outside, since it may open something itself.
Place after(Place place, std::u16string_view statement) {
    const char16_t unit = statement[place.at];
    const auto isFollowedBy = [&](char16_t next) { return statement.substr(place.at + 1).starts_with(next); };
    switch (place.inside) {
        case Inside::Text:
        case Inside::Name:
            if (unit != (place.inside == Inside::Text ? u'\'' : u']')) {
                return {place.at + 1, place.inside};
            }
            return isFollowedBy(unit) ? Place{place.at + 2, place.inside} : Place{place.at + 1, Inside::Nothing};
        case Inside::Binary:
            if (isHexDigit(unit)) {
                return {place.at + 1, Inside::Binary};
            }
            break;
        case Inside::Nothing:
            break;
    }
    if (unit == u'0' && isFollowedBy(u'x')) {
        return {place.at + 2, Inside::Binary};
    }
    return {place.at + 1, unit == u'\'' ? Inside::Text : unit == u'[' ? Inside::Name : Inside::Nothing};
}

/// How good a place is for a break; 0 = not at all.
int worthOf(Place place, std::u16string_view statement) {
    constexpr int risky = 1, withinValue = 2, betweenValues = 3;
    const char16_t before = statement[place.at - 1];
    const char16_t next = statement[place.at];
    if (next == u'\r' || next == u'\n' || place.inside == Inside::Name) {
        return 0;
    }
    if (place.inside == Inside::Nothing) {
        return before == u',' ? betweenValues : 0;
    }
    const bool isWithinCharacter = (next & 0xFC00) == 0xDC00;
    if (before == u'\\' || isWithinCharacter ||
        (place.inside == Inside::Binary && !(isHexDigit(before) && isHexDigit(next)))) {
        return 0;
    }
    // Setting the bit 0x20 also gives a tab the code of a closing parenthesis, so that one counts
    // as risky too and merely ranks lower.
    switch (next | 0x20) {  // with what a command of the loading program may begin, in either case
        case u' ':
        case u'\t' | 0x20:
        case u'!':
        case u':':
        case u'e':
        case u'g':
        case u'q':
        case u'r':
            return risky;
        default:
            return withinValue;
    }
}

}  // namespace

std::u16string inShortLines(std::u16string_view statement) {
    std::u16string out;
    out.reserve(statement.size() + statement.size() / 128);
    std::size_t done = 0;
    std::size_t lineStart = 0;
    Place best;
    int bestWorth = 0;
    for (Place place; place.at < statement.size();) {
        if (place.at > lineStart) {
            if (statement[place.at - 1] == u'\n') {
                lineStart = place.at;
                bestWorth = 0;
            } else if (const int worth = worthOf(place, statement); worth >= bestWorth) {
                // Of equal places the later wins, which keeps lines long, but a comma at 100 still
                // beats a place within a value at 900.
                best = place;
                bestWorth = worth;
            }
        }
        // A step may take two characters, and the backslash is one more.
        if (place.at - lineStart + 3 < longestLine || bestWorth == 0) {
            // From offset 986 a step of two reaches 988, and the backslash makes it 989
            // characters, within the 990 allowed. A line without a usable place runs on to the
            // first one.
            place = after(place, statement);
            continue;
        }
        out.append(statement.substr(done, best.at - done)).append(best.inside == Inside::Nothing ? u"" : u"\\");
        out += lineBreak;
        // Scanning resumes in the state it had at the cut. `lineStart` moves there too, so the
        // same place is not offered twice and each cut makes progress.
        place = best;
        done = lineStart = best.at;
        bestWorth = 0;
    }
    return out.append(statement.substr(done));
}

}  // namespace exporting
