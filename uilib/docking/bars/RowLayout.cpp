/*
 * Works out where the bars of a row lie, as plain arithmetic on spans. Drag limits a step by
 * RoomOf and moves the span; then either Swap lets it change places, or its neighbours are pushed
 * on and FollowUp brings those behind it along. Both ways end in Resolve, which restores order and
 * bounds. PushAwayFrom relies on the order of the spans in the vector, which only Swap changes.
 * HandOutFreeLength changes lengths but no starts, so spans may overlap until Resolve runs.
 */
#include "uilib/docking/bars/RowLayout.h"

#include <algorithm>
#include <cstdlib>

namespace {

bool Overlap(int start, int end, int otherStart, int otherEnd) {
    return start < otherEnd && otherStart < end;
}

}  // namespace

int CZavuRowLayout::GetFreeLength() const {
    int free = m_nRowLength;
    for (const Span& span : m_spans) {
        free -= span.length;
    }
    return free;
}

// The answer is the new length minus the former one: length 50, change -30 and minLength 30 answer
// -20. minLength must not exceed maxLength, or std::clamp is undefined.
int CZavuRowLayout::Stretch(Span& span, int change) {
    const int length = std::clamp(span.length + change, span.minLength, span.maxLength);
    return length - std::exchange(span.length, length);
}

// A span moves only when the one before it reaches into its place, so gaps soak up the push.
// `index` itself stays put and must exist.
void CZavuRowLayout::PushAwayFrom(int index, int direction) {
    for (int next = index + direction; Has(next); index = next, next += direction) {
        Span& pushed = At(next);
        pushed.start = direction > 0 ? std::max(pushed.start, At(index).End())
                                     : std::min(pushed.start, At(index).start - pushed.length);
    }
}

void CZavuRowLayout::Resolve(int anchor) {
    if (m_spans.empty()) {
        return;
    }
    const int last = Count() - 1;
    int free = GetFreeLength();
    if (free <= 0) {
        // In a row of 100 with lengths 60 and 70, free is -30: the last shrinks to 40 if its
        // minLength allows, and the starts become 0 and 60.
        for (int index = last; index >= 0; --index) {
            free -= Stretch(At(index), free);
            At(index).start = 0;
        }
        PushAwayFrom(0, +1);
        return;
    }
    anchor = std::max(anchor, 0);
    PushAwayFrom(anchor, -1);
    PushAwayFrom(anchor, +1);
    // The pushes may have driven the outer spans over the ends. As free is positive here, the last
    // push to the left cannot drive the first span below 0.
    At(0).start = std::max(At(0).start, 0);
    PushAwayFrom(0, +1);
    At(last).start = std::min(At(last).start, m_nRowLength - At(last).length);
    PushAwayFrom(last, -1);
}

void CZavuRowLayout::HandOutFreeLength() {
    int free = GetFreeLength();
    for (Span& span : m_spans) {
        free -= Stretch(span, free);
        if (free < 1) {
            break;
        }
    }
}

void CZavuRowLayout::DriftHome(int amount) {
    // From the far end, so that a bar finds the room which the next one has just left.
    for (int index = Count() - 1; index >= 0; --index) {
        Span& span = At(index);
        const int earliest = Has(index - 1) ? At(index - 1).End() : 0;
        const int latest = (Has(index + 1) ? At(index + 1).start : m_nRowLength) - span.length;
        // Without this, overlapping spans would give std::clamp a lower bound above the upper one.
        if (earliest < latest) {
            const int step = std::clamp(span.preferredStart - span.start, -amount, amount);
            span.start = std::clamp(span.start + step, earliest, latest);
        }
    }
}

int CZavuRowLayout::RoomOf(int index, int direction) {
    int room = direction > 0 ? m_nRowLength - At(index).End() : At(index).start;
    for (int other = index + direction; Has(other); other += direction) {
        room -= At(other).length;
    }
    return room;
}

int CZavuRowLayout::FindOverlapped(int index) {
    for (int other = 0; other < Count(); ++other) {
        if (other != index && Overlap(At(index).start, At(index).End(), At(other).start, At(other).End())) {
            return other;
        }
    }
    return kNone;
}

bool CZavuRowLayout::Drag(int index, int step, bool swapAllowed) {
    const int direction = step >= 0 ? +1 : -1;
    const int room = RoomOf(index, direction);
    if (room <= 0) {
        return false;
    }
    step = direction * std::min(std::abs(step), room);
    const int formerStart = At(index).start;
    At(index).start += step;

    const int neighbour = FindOverlapped(index);
    // For the first bar dragged to the left, index + direction is -1, the same as kNone; Has tells
    // the two apart.
    if (neighbour == index + direction && Has(neighbour) && swapAllowed) {
        const Span& other = At(neighbour);
        const bool coversItsPlace = Overlap(At(index).start, At(index).End(), other.preferredStart,
                                            other.preferredStart + other.preferredLength);
        // The bar must have passed the neighbour's preferred start before this step. Until then it
        // only pushes.
        if (coversItsPlace && (formerStart > other.preferredStart) == (direction > 0)) {
            Swap(index, neighbour, step);
            Resolve(neighbour);
            return true;
        }
    }
    PushAwayFrom(index, direction);
    FollowUp(index, step);
    Resolve(index);
    return true;
}

/// The neighbour jumps behind the dragged bar, and those that it had pushed on come back.
void CZavuRowLayout::Swap(int index, int neighbour, int step) {
    const int direction = neighbour - index;
    At(neighbour).start = direction > 0 ? At(index).start - At(neighbour).length : At(index).End();
    std::swap(At(index), At(neighbour));
    PushAwayFrom(index, -direction);
    for (int other = neighbour + direction; Has(other); other += direction) {
        if (At(other).start != At(other).preferredStart) {
            // They close up by what the jump has freed: a neighbour 40 long and a step of 5 bring
            // them back by 35.
            At(other).start -= direction * (At(index).length - std::abs(step));
        }
    }
}

/// Bars that were pushed out of their places earlier in the drag come after the dragged one.
void CZavuRowLayout::FollowUp(int index, int step) {
    const int direction = step >= 0 ? +1 : -1;
    for (int other = index - direction; Has(other); other -= direction) {
        Span& span = At(other);
        const int ahead = direction * (span.preferredStart - span.start);
        if (ahead != 0) {
            // A bar at 40 with its preferred place at 46 follows a step of 10 only by 6, so it
            // does not overshoot.
            span.start += direction * (ahead > 0 ? std::min(std::abs(step), ahead) : std::abs(step));
            PushAwayFrom(other, -direction);
        }
    }
}
