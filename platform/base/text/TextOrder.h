#pragma once

#include <cstddef>
#include <memory>
#include <string_view>

#include "platform/base/Types.h"

/// Many texts that are to be sorted. Each is looked at once; comparing two of them is cheap from then on.
class SortableTexts {
public:
    virtual ~SortableTexts() = default;

    virtual void Add(std::u16string_view text) = 0;
    /// Two of them by their numbers, in the order in which they came.
    virtual int Compare(std::size_t first, std::size_t second) const = 0;
};

/// The alphabet of a language: where its speakers look for a text in a list.
class TextOrder {
public:
    virtual ~TextOrder() = default;

    virtual int Compare(std::u16string_view first, std::u16string_view second, bool ignoreCase) const = 0;
    /// Compared with regard to case.
    virtual std::unique_ptr<SortableTexts> MakeSortable() const = 0;
};

/// The user's. Where no desktop tells it: punctuation, digits, letters; accents and case (small first) decide only
/// between texts that are otherwise equal.
const TextOrder& GetTextOrder();

/// The letter under it, where that is a Latin one.
WCHAR WithoutAccent(WCHAR character);
