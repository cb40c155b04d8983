/*
 * Turns the fuzzer's bytes into a Reading with its changes and back, by copying memory in the same
 * layout both ways.
 */
#include "tests/fuzz/road/Input.h"

#include <cstring>

namespace fuzz {

namespace {

template <typename Enum>
Enum inRange(Enum value, std::size_t count) {
    // A copied byte may lie outside the enum, so it counts around: action 13 of 10 becomes 3,
    // Point.
    return static_cast<Enum>(static_cast<std::size_t>(value) % count);
}

}  // namespace

Input Input::from(std::span<const std::uint8_t> bytes) {
    Input input;
    if (bytes.size() < sizeof(Reading)) {
        return input;
    }
    std::memcpy(&input.reading, bytes.data(), sizeof(Reading));
    // Only whole changes are taken; a shorter rest at the end is ignored.
    for (std::size_t at = sizeof(Reading); at + sizeof(Change) <= bytes.size(); at += sizeof(Change)) {
        Change& change = input.changes.emplace_back();
        std::memcpy(&change, bytes.data() + at, sizeof(Change));
        change.action = inRange(change.action, Change::actions);
        change.part = inRange(change.part, Change::parts);
        change.group = inRange(change.group, Change::groups);
    }
    return input;
}

std::size_t Input::writeTo(std::span<std::uint8_t> bytes) const {
    if (bytes.size() < sizeof(Reading)) {
        return 0;
    }
    std::memcpy(bytes.data(), &reading, sizeof(Reading));
    std::size_t at = sizeof(Reading);
    // Stops before a change that would not fit whole.
    for (std::size_t i = 0; i < changes.size() && at + sizeof(Change) <= bytes.size(); ++i, at += sizeof(Change)) {
        std::memcpy(bytes.data() + at, &changes[i], sizeof(Change));
    }
    return at;
}

}  // namespace fuzz
