#include "uilib/controls/edits/MaskPattern.h"

#include <algorithm>
#include <ranges>

#include "platform/base/text/Characters.h"

namespace {

/// People write the same number with other signs between its groups: "1/2/1985", "732 602-0710".
int FindSign(const CString& signs, WCHAR typed, bool maybeOther) {
    static constexpr std::u16string_view kSeparators = u" .,:-/";
    const int same = signs.Find(typed);
    const bool isOther = same < 0 && maybeOther && kSeparators.find(typed) != kSeparators.npos;
    return isOther ? signs.FindOneOf(kSeparators.data()) : same;
}

void Overwrite(CString& value, int position, const CString& text) {
    value = value.Left(position) + text + value.Mid(position + text.GetLength());
}

}  // namespace

// ---- the pattern ----

bool CZavuMaskPattern::IsInput(int position) const {
    return position >= 0 && position < inputTemplate.GetLength() && inputTemplate[position] == u'_';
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
    int end = position;
    while (IsInput(end)) {
        ++end;
    }
    while (end > 0 && !IsInput(end - 1)) {
        --end;
    }
    return end > 0 ? GroupFrom(end) : Range();
}

CZavuMaskPattern::Range CZavuMaskPattern::FindRun(int position) const {
    int end = position + 1;
    while (IsInput(end) && MaskAt(end) == MaskAt(position)) {
        ++end;
    }
    return {position, end};
}

bool CZavuMaskPattern::LeavesOutPlus(WCHAR character, int position) const {
    return IsInput(position) && MaskAt(position) == u'+' && !allows(character, position) &&
           allows(character, position + 1);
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
        } else if (mayLackPlus && LeavesOutPlus(character, position)) {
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

/// The way of what is typed through the pattern.
class CZavuMaskPattern::Typing {
public:
    Typing(const CZavuMaskPattern& pattern, const State& start)
        : m_pattern(pattern), m_result{start}, m_signs(SignsBefore(pattern.GroupFrom(start.selection.start))) {}

    const Result& Take(WCHAR character) {
        m_result.isSign = TakeSign(character);
        m_result.fits = m_result.isSign || TakeIntoGroup(character);
        m_bFirst = false;
        return m_result;
    }

private:
    bool IsAllSelected() const { return m_result.selection == Range{0, m_result.value.GetLength()}; }
    CString SignsBefore(Range group) const {
        const int end = group.start > 0 ? m_pattern.GroupBefore(group.start - 1).end : 0;
        return m_pattern.inputTemplate.Mid(end, std::max(0, group.start - end));
    }

    /// One of the signs that stay leads on from the group that was begun. Where the caret has skipped it, it is there
    /// already.
    bool TakeSign(WCHAR character) {
        const Range selection = m_result.selection;
        const Range group = m_pattern.GroupFrom(selection.start);
        const bool isBegun = selection.start > group.start;
        const Range next = isBegun ? m_pattern.GroupFrom(group.end + 1) : group;
        if (!next || (isBegun && !selection.IsEmpty())) {
            return false;
        }
        const CString signs = isBegun ? SignsBefore(next) : m_signs;
        // Where the next group takes signs, another one than that between them belongs to it: "12:-05".
        const int found = FindSign(signs, character, !m_pattern.allows(u'-', next.start));
        const bool isInput =
            ((isBegun || m_bFirst) && m_pattern.allows(character, std::max(selection.start, group.start))) ||
            (isBegun && IsForPlusBefore(character, selection.start));
        if (found < 0 || isInput || (isBegun && found > 0)) {
            return false;
        }
        if (isBegun && m_bNewGroup) {
            FillWithZeros(group);
        }
        m_signs = signs.Mid(found + 1);
        // What the next group holds belongs to the former number. So does all where all is selected.
        if (!IsAllSelected()) {
            m_result.selection = next;
        }
        return true;
    }

    /// Where free places are zeros, a number that is shorter than its group keeps its value: "1." becomes 01 and
    /// not 10.
    void FillWithZeros(Range group) {
        const int caret = m_result.selection.start;
        group.start += m_pattern.MaskAt(group.start) == u'+';
        const CString zeros(u'0', group.end - caret);
        const bool isNumber = (m_pattern.MaskAt(group.start) | 0x20) == u'd' && m_pattern.FindRun(group.start) == group;
        if (m_pattern.placeholder == u'0' && isNumber && m_result.value.Mid(caret, zeros.GetLength()) == zeros) {
            Overwrite(m_result.value, group.start, zeros + m_result.value.Mid(group.start, caret - group.start));
        }
    }

    bool TakeIntoGroup(WCHAR character) {
        Range selection = m_result.selection;
        Range group = m_pattern.GroupFrom(selection.start);
        if (selection.end < group.start) {
            selection = {group.start, group.start};
        } else if (selection.start < group.start || selection.end > group.end) {
            selection = group;
        } else if (selection.IsEmpty() && selection.start == group.end) {
            group = m_pattern.GroupFrom(group.end + 1);
            selection = {group.start, group.start};
        } else if (selection.IsEmpty() && IsForPlusBefore(character, selection.start)) {
            selection = {selection.start - 1, selection.start - 1};
        }
        if (m_pattern.LeavesOutPlus(character, selection.start)) {
            return TakeIntoGroup(u' ') && TakeIntoGroup(character);
        }
        if (const Range next = m_pattern.GroupFrom(group.end + 1);
            next && selection.IsEmpty() && selection.start > group.start &&
            !m_pattern.allows(character, selection.start) && m_pattern.allows(character, next.start) &&
            MayStayFree({selection.start, group.end})) {
            group = next;
            selection = {next.start, next.start};
        }
        if (!group || !m_pattern.allows(character, selection.start)) {
            return false;
        }
        if (IsAllSelected()) {
            m_result.value = m_pattern.GetEmptyValue();
        }
        const int place = selection.start;
        const int first = group.start + (m_pattern.MaskAt(group.start) == u'+');
        const bool isEmpty =
            m_result.value.Mid(first, group.end - first) == CString(m_pattern.placeholder, group.end - first);
        if (place == group.start) {
            m_bNewGroup = selection == group || isEmpty || !m_bFirst;
        }
        if (!selection.IsEmpty()) {
            static_cast<State&>(m_result) = m_pattern.ReplaceInRun(m_result, selection, CString(character));
            return m_result.selection.IsEmpty();
        }
        Write(place, character);
        const Range next = place + 1 == group.end ? m_pattern.GroupFrom(group.end + 1) : Range();
        m_signs = SignsBefore(next);
        m_result.selection.start = m_result.selection.end = next ? next.start : place + 1;
        return true;
    }

    /// Who types on without a sign between the groups has left these out: "HH1".
    bool MayStayFree(Range places) const {
        return std::ranges::all_of(std::views::iota(places.start, places.end), [this](int place) {
            return m_result.value[place] == m_pattern.placeholder && m_pattern.allows(u' ', place);
        });
    }

    /// The first digit was typed too early, and erased.
    bool IsForPlusBefore(WCHAR character, int place) const {
        return m_pattern.IsInput(place - 1) && m_pattern.MaskAt(place - 1) == u'+' && !IsCharSpace(character) &&
               m_pattern.allows(character, place - 1) && !m_pattern.allows(character, place);
    }

    /// Over what is there. Where the run ends in a free place, that moves back, as it has moved up when something was
    /// erased.
    void Write(int place, WCHAR character) {
        CString& value = m_result.value;
        const int last = m_pattern.FindRun(place).end - 1;
        const bool hasRoom = value[place] != m_pattern.placeholder && value[last] == m_pattern.placeholder &&
                             !m_pattern.allows(m_pattern.placeholder, last);
        Overwrite(value, place, character + (hasRoom ? value.Mid(place, last - place) : CString()));
    }

    const CZavuMaskPattern& m_pattern;
    Result m_result;
    CString m_signs;           ///< those before the caret's group that may still be typed
    bool m_bFirst = true;      ///< nothing was typed yet
    bool m_bNewGroup = false;  ///< the caret's group is typed anew, and not only corrected
};

CZavuMaskPattern::Result CZavuMaskPattern::Type(const State& start, const CString& typed) const {
    Typing typing(*this, start);
    Result result{start};
    for (int index = 0; index < typed.GetLength() && result.fits; ++index) {
        result = typing.Take(typed[index]);
    }
    return result;
}

// ---- erasing ----

CZavuMaskPattern::Result CZavuMaskPattern::Erase(const State& state, bool backward) const {
    const Range selection = state.selection;
    const Range group = GroupFrom(selection.start);
    const int place = selection.start;
    if (selection == Range{0, state.value.GetLength()}) {
        return {{GetEmptyValue(), {group.start, group.start}}};
    }
    if (place < group.start || selection.end > group.end) {
        return {{state.value, group ? group : selection}, false};
    }
    if (!selection.IsEmpty()) {
        return ReplaceInRun(state, selection, CString());
    }
    int erased = backward ? place - 1 : place;
    if (backward && place == group.start) {
        // The caret may have come here by itself, behind the last character of the group before.
        const Range before = place > 1 ? GroupBefore(place - 1) : Range();
        erased = before ? before.end - 1 : -1;
    }
    if (erased < 0 || erased == group.end) {
        return {state, false};
    }
    return ReplaceInRun(state, {erased, erased + 1}, CString());
}

CZavuMaskPattern::Result CZavuMaskPattern::ReplaceInRun(State state, Range replaced, const CString& text) const {
    // A whole group, as it is selected when the keyboard comes, may have several: nothing of it is left to move up.
    const Range run = replaced == GroupFrom(replaced.start) ? replaced : FindRun(replaced.start);
    if (replaced.end > run.end) {
        return {{state.value, run}, false};
    }
    const CString rest = state.value.Mid(replaced.end, run.end - replaced.end);
    const int freed = replaced.end - replaced.start - text.GetLength();
    Overwrite(state.value, replaced.start, text + rest + CString(placeholder, freed));
    const int caret = replaced.start + text.GetLength();
    return {{state.value, {caret, caret}}};
}
