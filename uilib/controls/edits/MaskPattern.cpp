#include "uilib/controls/edits/MaskPattern.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "platform/base/text/Characters.h"

namespace {

/// Where among the signs that stay the one is that was typed first. People write the same number with other signs
/// between its groups: "1/2/1985", "732 602-0710". Letters and digits they leave out, or type all of them: "+49 171".
int FindSign(const CString& signs, const CString& typed, bool maybeOther) {
    static constexpr std::u16string_view kSeparators = u" .,:-/";
    const int same = signs.Find(typed[0]);
    if (same < 0) {
        return maybeOther && kSeparators.find(typed[0]) != kSeparators.npos ? signs.FindOneOf(kSeparators.data()) : -1;
    }
    int length = 1;
    while (IsCharAlphaNumeric(typed[0]) && IsCharAlphaNumeric(signs[same + length])) {
        ++length;
    }
    return typed.Left(length) == signs.Mid(same, length) ? same : -1;
}

void Overwrite(CString& value, int position, const CString& text) {
    value = value.Left(position) + text + value.Mid(position + text.GetLength());
}

/// The way of what is typed through the pattern.
class Typing {
public:
    using Range = CZavuMaskPattern::Range;
    using State = CZavuMaskPattern::State;

    Typing(const CZavuMaskPattern& pattern, const State& start) : m_pattern(pattern), m_now{start} {}

    const State& Now() const { return m_now; }

    /// The first key; the others tell what it means. False: it does not fit.
    bool Take(const CString& keys) {
        const WCHAR key = keys[0];
        if (!m_pattern.GroupFrom(m_now.selection.start)) {
            return false;
        }
        if (key == CZavuMaskPattern::kBackspace || key == CZavuMaskPattern::kDelete) {
            return Erase(key == CZavuMaskPattern::kBackspace);
        }
        const Step before = m_now;
        if (IsAllSelected()) {
            m_now.value = m_pattern.GetEmptyValue();
        }
        const bool isSignFirst = LeadsOn() && TakeSign(keys);
        const bool isInput = !isSignFirst && TakeInput(key);
        m_now.isSign = isSignFirst || (!isInput && TakeSign(keys));
        if (!isInput && !m_now.isSign) {
            m_now.value = before.value;
            return false;
        }
        m_before.push_back(before);
        return true;
    }

private:
    struct Step : State {
        int signsEnd = 0;     ///< behind the last sign that was typed
        int freed = 0;        ///< places that were erased at the caret, for what is typed instead
        bool isNew = false;   ///< the caret's group was free, and isn't only corrected
        bool isSign = false;  ///< the last key was a sign that stays
    };

    bool IsAllSelected() const { return m_now.selection == Range{0, m_now.value.GetLength()}; }
    bool IsBegun() const { return m_now.selection.start > m_pattern.GroupFrom(m_now.selection.start).start; }
    bool IsForPlus(int place) const { return m_pattern.IsInput(place) && m_pattern.MaskAt(place) == u'+'; }
    bool IsBehindPlus() const { return IsForPlus(m_now.selection.start - 1); }
    /// All of the group, where more is selected.
    Range SelectionInGroup() const {
        const Range group = m_pattern.GroupFrom(m_now.selection.start);
        const bool isInside = m_now.selection.start >= group.start && m_now.selection.end <= group.end;
        return isInside ? m_now.selection : group;
    }
    bool IsFree(Range places) const {
        const int count = places.end - places.start;
        return m_now.value.Mid(places.start, count) == CString(m_pattern.placeholder, count);
    }
    bool MayStayFree(int place) const {
        constexpr std::u16string_view kOrBlank = u"dca";
        return kOrBlank.find(m_pattern.MaskAt(place)) != kOrBlank.npos && IsFree({place, place + 1});
    }
    /// A group without the place for its plus.
    Range NumberIn(Range group) const { return {group.start + IsForPlus(group.start), group.end}; }
    /// How far from the position on the places of a group take the same characters.
    Range FindRun(int position) const {
        int end = position + 1;
        while (m_pattern.IsInput(end) && m_pattern.MaskAt(end) == m_pattern.MaskAt(position)) {
            ++end;
        }
        return {position, end};
    }

    /// What may be input, too, is first of all a sign that the caret has skipped, or the one behind a group that needs
    /// no more: "M1 1AE".
    bool LeadsOn() const {
        const int caret = m_now.selection.start;
        return !IsBegun() ? !m_before.empty()
                          : std::ranges::all_of(std::views::iota(caret, m_pattern.GroupFrom(caret).end),
                                                [this](int place) { return MayStayFree(place); });
    }

    /// One of the signs that stay leads on to the next group. Where the caret has skipped it, it is there already.
    bool TakeSign(const CString& keys) {
        const Range group = m_pattern.GroupFrom(m_now.selection.start);
        const Range next = IsBegun() ? m_pattern.GroupFrom(group.end + 1) : group;
        const int from = std::max(m_now.signsEnd, m_pattern.inputTemplate.Left(next.start).ReverseFind(u'_') + 1);
        // Where the next group takes signs, another one than that between them belongs to it: "12:-05". Nor does the
        // blank in "- 5" end a number.
        const int found = FindSign(m_pattern.inputTemplate.Mid(from, std::max(0, next.start - from)), keys,
                                   !IsBehindPlus() && !m_pattern.allows(u'-', next.start));
        if (found < 0) {
            return false;
        }
        if (IsBegun() && m_now.isNew) {
            FillWithZeros(group);
        }
        m_now.freed = 0;
        m_now.signsEnd = from + found + 1;
        m_now.selection = next;
        return true;
    }

    /// Where free places are zeros, a number that is shorter than its group keeps its value: "1." becomes 01 and
    /// not 10.
    void FillWithZeros(Range group) {
        const int caret = m_now.selection.start;
        const Range number = NumberIn(group);
        const bool isNumber = (m_pattern.MaskAt(number.start) | 0x20) == u'd';
        if (m_pattern.placeholder == u'0' && isNumber) {
            Overwrite(m_now.value, number.start,
                      CString(u'0', number.end - caret) + m_now.value.Mid(number.start, caret - number.start));
        }
    }

    /// Over what is there, or in the place of what is selected.
    bool TakeInput(WCHAR character) {
        const Step before = m_now;
        if (!m_now.selection.IsEmpty() && !Replace(SelectionInGroup(), CString())) {
            return false;
        }
        const int caret = m_now.selection.start;
        const int place = FindPlace(caret, character);
        if (place < 0) {
            m_now = before;
            return false;
        }
        if (place > caret && IsForPlus(place - 1)) {
            m_now.value.SetAt(place - 1, u' ');
        }
        const Range group = m_pattern.GroupFrom(place);
        const Range number = NumberIn(group);
        m_now.isNew = place == number.start ? IsFree(number) : m_now.isNew;
        // Where the run ends in a free place, that moves back, as it has moved up when something was erased.
        const int last = FindRun(place).end - 1;
        const bool hasRoom = m_now.freed > 0 || m_pattern.LooksFree(m_now.value, last);
        Replace({place, place + !hasRoom}, CString(character));
        if (const Range next = m_pattern.GroupFrom(group.end + 1); place + 1 == group.end && next) {
            m_now.selection = {next.start, next.start};
        }
        return true;
    }

    /// The next one that takes the character. Who types on behind what may stay free leaves that out: "HH1".
    int FindPlace(int caret, WCHAR character) const {
        int place = caret - (IsBehindPlus() && !IsCharSpace(character));
        while (place < m_now.value.GetLength() && !m_pattern.allows(character, place) &&
               (!m_pattern.IsInput(place) || IsForPlus(place) || MayStayFree(place))) {
            ++place;
        }
        return m_pattern.allows(character, place) ? place : -1;
    }

    bool Erase(bool backward) {
        const Range selection = m_now.selection;
        if (backward && m_now.isSign) {
            // What was typed over behind it does not come back.
            const CString behind = m_now.value.Mid(selection.start);
            m_now = m_before.back();
            m_before.pop_back();
            Overwrite(m_now.value, selection.start, behind);
            return true;
        }
        if (backward && !m_before.empty()) {
            m_now.isSign = m_before.back().isSign;
            m_now.isNew = m_before.back().isNew;
            m_before.pop_back();
        }
        const Range inGroup = SelectionInGroup();
        if (IsAllSelected()) {
            m_now.value = m_pattern.GetEmptyValue();
        } else if (inGroup != selection) {
            m_now.selection = inGroup;
            return false;
        }
        // The caret may have skipped the signs behind the group before.
        const int erased = backward ? m_pattern.inputTemplate.Left(selection.start).ReverseFind(u'_') : selection.start;
        return !selection.IsEmpty() ? Replace(inGroup, CString())
                                    : m_pattern.IsInput(erased) && Replace({erased, erased + 1}, CString());
    }

    /// What follows moves up or back, as far as it may stand there. False: that is less than is to be replaced.
    bool Replace(Range replaced, const CString& text) {
        // A whole group, as it is selected when the keyboard comes, may have several runs: nothing of it is left.
        const Range run = replaced == m_pattern.GroupFrom(replaced.start) ? replaced : FindRun(replaced.start);
        if (replaced.end > run.end) {
            m_now.selection = run;
            return false;
        }
        const int erased = replaced.end - replaced.start;
        const CString rest = m_now.value.Mid(replaced.end, run.end - replaced.end);
        const CString places = text + rest + CString(m_pattern.placeholder, erased);
        Overwrite(m_now.value, replaced.start, places.Left(run.end - replaced.start));
        const int caret = replaced.start + text.GetLength();
        m_now.selection = {caret, caret};
        m_now.freed = std::max(m_now.freed + erased - text.GetLength(), 0);
        return true;
    }

    const CZavuMaskPattern& m_pattern;
    Step m_now;
    std::vector<Step> m_before;  ///< each key that wasn't taken back
};

}  // namespace

// ---- the pattern ----

bool CZavuMaskPattern::IsInput(int position) const {
    return position >= 0 && position < inputTemplate.GetLength() && inputTemplate[position] == u'_';
}

bool CZavuMaskPattern::LooksFree(const CString& value, int position) const {
    return value[position] == placeholder && !IsCharAlphaNumeric(placeholder);
}

CZavuMaskPattern::Range CZavuMaskPattern::GroupFrom(int position) const {
    int start = position;
    while (IsInput(start - 1)) {
        --start;
    }
    start = inputTemplate.Find(u'_', start);
    if (start < 0) {
        return {};
    }
    int end = start;
    while (IsInput(end)) {
        ++end;
    }
    return {start, end};
}

CZavuMaskPattern::Range CZavuMaskPattern::GroupBefore(int position) const {
    while (IsInput(position)) {
        ++position;
    }
    const int last = inputTemplate.Left(position).ReverseFind(u'_');
    return last < 0 ? Range() : GroupFrom(last);
}

// ---- whole texts ----

CString CZavuMaskPattern::GetEmptyValue() const {
    CString value = mask.IsEmpty() ? CString() : inputTemplate;
    value.Replace(u'_', placeholder);
    return value;
}

std::optional<CString> CZavuMaskPattern::Fit(const CString& text, bool withSigns) const {
    const std::optional<State> whole = Put(mask.IsEmpty() ? text : GetEmptyValue(), 0, text, withSigns, false);
    return whole ? std::optional(whole->value) : std::nullopt;
}

std::optional<CZavuMaskPattern::State> CZavuMaskPattern::Put(CString value, int position, const CString& text,
                                                             bool withSigns, bool mayLackPlus) const {
    int taken = 0;
    for (; position < value.GetLength() && taken < text.GetLength(); ++position) {
        const WCHAR character = text[taken];
        const bool isAllowed = allows(character, position);
        // Texts come from fields with other placeholders, too.
        const bool isFree = !mask.IsEmpty() && (character == placeholder || character == u' ' || character == u'_');
        if (!mask.IsEmpty() && !IsInput(position)) {
            if (withSigns && character != value[position]) {
                return std::nullopt;
            }
            taken += withSigns;
        } else if (mayLackPlus && MaskAt(position) == u'+' && !isAllowed && allows(character, position + 1)) {
            value.SetAt(position, u' ');
        } else if (isAllowed || isFree) {
            value.SetAt(position, isAllowed ? character : placeholder);
            ++taken;
        } else {
            return std::nullopt;
        }
    }
    return taken == text.GetLength() ? std::optional(State{value, {position, position}}) : std::nullopt;
}

// ---- typing ----

CZavuMaskPattern::Result CZavuMaskPattern::Type(const State& start, const CString& typed) const {
    Typing typing(*this, start);
    bool fits = true;
    for (int index = 0; index < typed.GetLength() && fits; ++index) {
        fits = typing.Take(typed.Mid(index));
    }
    return {typing.Now(), fits};
}
