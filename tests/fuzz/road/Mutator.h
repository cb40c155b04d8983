#pragma once

#include <cstdint>
#include <initializer_list>
#include <random>

#include "tests/fuzz/road/Input.h"

namespace fuzz {

/// Makes the next input out of one that was of interest. It knows what hurts: few bytes near the start of a record,
/// and lengths, counts and offsets at their limits.
class Mutator {
public:
    explicit Mutator(unsigned seed) : random_(seed) {}

    void mutate(Input& input);

private:
    Change newChange();
    void vary(Change& change);
    void vary(Reading& reading);
    std::uint16_t newOffset();
    std::uint64_t newNumber();

    std::uint32_t below(std::size_t limit) { return static_cast<std::uint32_t>(random_() % limit); }
    std::uint8_t byteBelow(std::size_t limit = 256) { return static_cast<std::uint8_t>(below(limit)); }
    /// What stands there twice comes twice as often.
    template <typename T>
    T oneOf(std::initializer_list<T> choices) {
        return choices.begin()[below(choices.size())];
    }

    std::mt19937_64 random_;
};

}  // namespace fuzz
