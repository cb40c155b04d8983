/*
 * Connects libFuzzer with the walk over a spoilt backup: each input goes to walkSpoilt, and the
 * mutator either leaves the work to libFuzzer or appends a block to the input and answers the new
 * size. All its choices come from the seed, so a run can be repeated.
 */
#include <algorithm>
#include <array>
#include <random>

#include "tests/fuzz/road/PatchedBackup.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    fuzz::walkSpoilt({data, size});
    return 0;
}

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t maxSize);

/// Every other time adds one more change with a number that tends to hurt: lengths, counts and offsets at their limits.
extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t maxSize,
                                               unsigned int seed) {
    constexpr std::size_t changeSize = 6;
    std::minstd_rand random(seed);
    // The longest block takes 6 + 8 bytes, so one check covers every length chosen below.
    if (size == 0 || random() % 2 == 0 || size + changeSize + 8 > maxSize) {
        return LLVMFuzzerMutate(data, size, maxSize);
    }
    constexpr std::array<std::uint64_t, 12> numbers = {0,      1,          0x7F,       0xFF,       0x7FFF,   0x8000,
                                                       0xFFFF, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF, 1U << 16, ~0ULL};
    const std::uint64_t number = random() % 4 ? numbers[random() % numbers.size()] : random();
    // The remainder is taken before the shift, which gives 1, 2, 4 or 8.
    const std::size_t length = std::size_t{1} << random() % 4;
    const std::array<std::uint8_t, changeSize> head = {
        static_cast<std::uint8_t>(random()), static_cast<std::uint8_t>(random()), 0,
        static_cast<std::uint8_t>(random()), static_cast<std::uint8_t>(random()), static_cast<std::uint8_t>(length)};
    std::copy(head.begin(), head.end(), data + size);
    for (std::size_t i = 0; i < length; ++i) {
        // Low byte first: 0x8000 in two bytes is 00 80, and in one byte just 00.
        data[size + changeSize + i] = static_cast<std::uint8_t>(number >> 8 * i);
    }
    return size + changeSize + length;
}
