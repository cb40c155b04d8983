/*
 * Makes one small step from an input to the next: it varies the reading, or adds, repeats, varies
 * or removes one change. The weights favour what reaches deep into a page over what wrecks it
 * whole. All choices draw on the one generator of the object, so an added or dropped draw shifts
 * every later choice.
 */
#include "tests/fuzz/road/Mutator.h"

#include <bit>

namespace fuzz {

void Mutator::mutate(Input& input) {
    std::vector<Change>& changes = input.changes;
    const std::uint32_t percent = below(100);
    // An empty list must be caught before the later branches, since below(0) would divide by zero.
    if (percent < 8) {
        vary(input.reading);
    } else if (percent < 45 || changes.empty()) {
        // One more than the size, so that the end is a possible place too. The place matters, as
        // changes are applied in order.
        changes.insert(changes.begin() + below(changes.size() + 1), newChange());
    } else if (percent < 60) {
        // One more beside an earlier one: what has led somewhere is worth a second try.
        Change beside = changes[below(changes.size())];
        vary(beside);
        changes.insert(changes.begin() + below(changes.size() + 1), beside);
    } else if (percent < 80) {
        vary(changes[below(changes.size())]);
    } else {
        changes.erase(changes.begin() + below(changes.size()));
    }
}

Change Mutator::newChange() {
    using enum Change::Action;
    using enum Change::Group;
    using enum Change::Part;
    Change change;
    // One in eight hits a whole page or the file; those leave little to read.
    change.action =
        below(8) != 0
            ? oneOf({Set, Set, Set, Set, Set, Add, Add, Copy, Copy, Copy, Point, Fill, Phrase, Phrase, Phrase})
            : oneOf({WipePage, WipePage, WipeUnit, WipeUnit, ReplacePage, ReplacePage, CutFile});
    change.part = oneOf({Record, Record, Record, Record, Record, Record, Record, Header, Header, Slots, Page});
    change.group = oneOf({Rows, Rows, Rows, Catalogue, Catalogue, Catalogue, Catalogue, Allocation, Container});
    change.place = byteBelow();
    change.record = byteBelow(oneOf({4, 16, 40, 256}));
    change.more = byteBelow(oneOf({1, 1, 8, 256}));
    // One less than the number of bytes: 0, 1, 3 and 7 mean 1, 2, 4 and 8, and 5 means the six
    // bytes of a page pointer.
    change.length = oneOf<std::uint8_t>({0, 0, 0, 1, 1, 3, 3, 5, 7});
    change.offset = newOffset();
    change.value = std::bit_cast<decltype(change.value)>(newNumber());
    if (change.action == Add) {
        // A negative step works at any length, because only the low bytes of the sum are kept.
        change.value = std::bit_cast<decltype(change.value)>(oneOf<std::int64_t>({1, -1, 2, -2, 4, -4, 8, -8}));
    } else if (change.action == Copy || change.action == Point) {
        // The bytes are page, record and offset here, not one number. Half the time the source is
        // the page itself.
        change.value = {below(2) ? static_cast<std::uint8_t>(change.place) : byteBelow(), byteBelow(16),
                        oneOf<std::uint8_t>({0, 0, 4})};
    }
    return change;
}

void Mutator::vary(Change& change) {
    switch (below(7)) {
        case 0:
            // Moves by -4 to +4. Below 0 it wraps to the top of the range, which is harmless as
            // offsets count around in their part.
            change.offset = static_cast<std::uint16_t>(change.offset + below(9) - 4);
            break;
        case 1:
            change.offset = newOffset();
            break;
        case 2:
            change.record = static_cast<std::uint8_t>(change.record + below(5) - 2);
            break;
        case 3:
            change.length = byteBelow();
            break;
        case 4:
            // Never grows, so the damage narrows to fewer records.
            change.more = byteBelow(1 + change.more);
            break;
        case 5:
            // Picks among the bytes that the length lets through: with length 3, one of the first
            // four.
            change.value[below(1 + change.length % change.value.size())] = byteBelow();
            break;
        default:
            change.value = std::bit_cast<decltype(change.value)>(newNumber());
    }
}

void Mutator::vary(Reading& reading) {
    switch (below(8)) {
        case 0:
            reading.sample = byteBelow();
            break;
        case 1:
            reading.layout = below(2) ? 0 : byteBelow();
            break;
        case 2:
            reading.stopAt = below(2) ? 0 : byteBelow(32);
            break;
        default:
            reading.flags ^= oneOf({Reading::Advanced, Reading::BreaksSums, Reading::SystemTables, Reading::Saves});
    }
}

std::uint16_t Mutator::newOffset() {
    // At least half of the offsets fall into the first 64 bytes.
    return static_cast<std::uint16_t>(below(oneOf({64, 64, 256, 0x10000})));
}

std::uint64_t Mutator::newNumber() {
    if (below(2) == 0) {
        return random_();
    }
    return oneOf<std::uint64_t>({0, 0, 1, 2, 3, 8, 0x7F, 0x80, 8060, 8191, 0x7FFF, 0x8000, 0x10000, 0x7FFFFFFF,
                                 0x80000000, 0x7FFF'FFFF'FFFF'FFFF, ~0ULL - 7, ~0ULL, ~0ULL});
}

}  // namespace fuzz
