#include "platform/base/text/TextOrder.h"

#include <algorithm>
#include <array>
#include <compare>
#include <string>
#include <vector>

#include "platform/base/text/Characters.h"
#include "platform/base/time/Locale.h"

namespace {

constexpr WCHAR kFirstAccented = 0xC0;
/// The plain letters under U+00C0 to U+017F; a dot where there is none.
constexpr std::u16string_view kPlainLetters =
    u"AAAAAAACEEEEIIIIDNOOOOO.OUUUUYTsaaaaaaaceeeeiiiidnooooo.ouuuuyty"
    u"AaAaAaCcCcCcCcDdDdEeEeEeEeEeGgGgGgGgHhHhIiIiIiIiIiIiJjKkkLlLlLlL"
    u"lLlNnNnNnnNnOoOoOoOoRrRrRrSsSsSsSsTtTtTtUuUuUuUuUuUuWwYyYZzZzZzs";
static_assert(kPlainLetters.size() == 0x180 - kFirstAccented);

enum Rank : std::uint32_t { kSpace = 0x00000, kPunctuation = 0x10000, kDigit = 0x20000, kLetter = 0x30000 };

constexpr std::uint32_t AsciiWeight(WCHAR character) {
    if (character >= u'a' && character <= u'z') {
        return kLetter + character - (u'a' - u'A');
    }
    if (character >= u'A' && character <= u'Z') {
        return kLetter + character;
    }
    if (character >= u'0' && character <= u'9') {
        return kDigit + character;
    }
    return (character <= u' ' ? kSpace : kPunctuation) + character;
}

constexpr auto kAsciiWeights = [] {
    std::array<std::uint32_t, 128> weights{};
    for (WCHAR character = 0; character < weights.size(); ++character) {
        weights[character] = AsciiWeight(character);
    }
    return weights;
}();

/// Equal for letters that differ only in accent or case.
std::uint32_t Weight(WCHAR character) {
    const WCHAR plain = character < kFirstAccented ? character : WithoutAccent(character);
    if (plain < kAsciiWeights.size()) {
        return kAsciiWeights[plain];
    }
    return (IsCharAlpha(plain) ? kLetter : kPunctuation) + ToUpperCase(plain);
}

int Sign(std::strong_ordering order) {
    return order < 0 ? -1 : order > 0 ? 1 : 0;
}

class PlainOrder : public TextOrder {
public:
    int Compare(std::u16string_view first, std::u16string_view second, bool ignoreCase) const override {
        int byAccent = 0;
        int byCase = 0;
        const std::size_t common = std::min(first.size(), second.size());
        for (std::size_t i = 0; i < common; ++i) {
            const WCHAR left = first[i];
            const WCHAR right = second[i];
            if (left == right) {
                continue;
            }
            if (const auto order = Weight(left) <=> Weight(right); order != 0) {
                return Sign(order);
            }
            const WCHAR leftLower = ToLowerCase(left);
            const WCHAR rightLower = ToLowerCase(right);
            if (byAccent == 0) {
                byAccent = Sign(leftLower <=> rightLower);
            }
            if (byCase == 0 && leftLower == rightLower) {
                byCase = left == leftLower ? -1 : 1;
            }
        }
        if (first.size() != second.size()) {
            return first.size() < second.size() ? -1 : 1;
        }
        return byAccent != 0 || ignoreCase ? byAccent : byCase;
    }
    std::unique_ptr<SortableTexts> MakeSortable() const override;
};

/// Side by side in one block.
class PlainTexts : public SortableTexts {
public:
    void Add(std::u16string_view text) override {
        units_ += text;
        ends_.push_back(units_.size());
    }
    int Compare(std::size_t first, std::size_t second) const override {
        return PlainOrder().Compare(Get(first), Get(second), false);
    }

private:
    std::u16string_view Get(std::size_t index) const {
        return {units_.data() + ends_[index], ends_[index + 1] - ends_[index]};
    }

    std::u16string units_;
    std::vector<std::size_t> ends_{0};
};

std::unique_ptr<SortableTexts> PlainOrder::MakeSortable() const {
    return std::make_unique<PlainTexts>();
}

}  // namespace

WCHAR WithoutAccent(WCHAR character) {
    const std::size_t index = static_cast<std::size_t>(character) - kFirstAccented;
    return index < kPlainLetters.size() && kPlainLetters[index] != u'.' ? kPlainLetters[index] : character;
}

const TextOrder& GetTextOrder() {
    static const PlainOrder plain;
    const TextOrder* const users = GetUserLocale().order.get();
    return users ? *users : plain;
}
