#pragma once

#include <optional>
#include <string>

#include "uilib/controls/pickers/dates/DateParts.h"

/// A field into which somebody types.
struct DateField {
    DatePlace place;
    std::size_t chosen;  ///< the part where typing began
    bool isClicked;      ///< then all of a date may be meant; who comes by keys wants just the chosen part
    DateFields before;   ///< what it held then
};

/// What was typed into a field since a part was chosen, read as a whole.
struct TypedDate {
    DateFields fields;
    std::size_t nextPart;                       ///< where another sign goes
    std::optional<std::size_t> partAfterPause;  ///< where something else begins then; nothing: the same goes on
    bool isDoubtful;  ///< digits may also be another date. Who goes on to another part by himself means what he sees
    bool isWhole;     ///< a day and its month, or a time where there is only that. "12.50" may be an amount

    /// A date or time as it is written, or one part after the other from the chosen one on. Nothing, where the text is
    /// neither, or may be two.
    static std::optional<TypedDate> Read(const std::u16string& text, const DateField& field);
};
