#pragma once

#include <functional>
#include <optional>

#include "platform/base/text/String.h"

/// What an edit box with a mask does to its text, without any window. Positions count in the template, whose
/// underscores are places for input; a row of them is a group.
struct CZavuMaskPattern {
    /// Positions from `start` to before `end`.
    struct Range {
        int start = -1;
        int end = 0;
        explicit operator bool() const { return start >= 0; }
        bool IsEmpty() const { return start == end; }
        bool operator==(const Range&) const = default;
    };
    /// A text that fits, and what is selected in it.
    struct State {
        CString value;
        Range selection;
        bool operator==(const State&) const = default;
    };
    /// A key that does not fit leaves the text as it was, and may select what it could have been for.
    struct Result : State {
        bool fits = true;
    };

    CString mask;  ///< empty: any text fits
    CString inputTemplate;
    WCHAR placeholder = u'_';
    std::function<bool(WCHAR character, int position)> allows;

    bool IsInput(int position) const;
    WCHAR MaskAt(int position) const { return position < mask.GetLength() ? mask[position] : u'\0'; }
    /// A placeholder that is no digit or letter: a zero may be one that was typed.
    bool LooksFree(const CString& value, int position) const;
    /// The group around the position, or else the next one.
    Range GroupFrom(int position) const;
    /// The group around the position, or else the one before.
    Range GroupBefore(int position) const;

    CString GetEmptyValue() const;
    /// The value of a text with or without the signs that stay; none where it does not fit.
    std::optional<CString> Fit(const CString& text, bool withSigns) const;
    /// The same where only the places from `position` on are taken. The caret is behind the text. `mayLackPlus`: a
    /// blank stands for each plus or minus that is left out.
    std::optional<State> Put(CString value, int position, const CString& text, bool withSigns,
                             bool mayLackPlus = true) const;

    static constexpr WCHAR kBackspace = 8;
    static constexpr WCHAR kDelete = 127;
    /// What comes of all that was typed since `start`, with the keys that erase. A character goes to the next place
    /// that takes it, and may leave out those that take a blank. It stands over what was there, but in the place of
    /// what is selected or was erased. A sign that stays, or another that people write for it, leads on to the next
    /// group, to be typed anew. A number that is left shorter than its group keeps its value where free places are
    /// zeros. Erasing moves up what follows, as far as it may stand there; behind a sign, Backspace only takes that
    /// back.
    Result Type(const State& start, const CString& typed) const;
};
