#pragma once

#include <vector>

/// The bars of one row as stretches on a line, and the rules by which they make room for one another. It knows no
/// windows: the row fills it, lets it work, and moves what has changed.
class CZavuRowLayout {
public:
    static constexpr int kNone = -1;

    struct Span {
        int start = 0;
        int length = 0;
        int minLength = 0;
        int maxLength = 0;
        int preferredStart = 0;
        int preferredLength = 0;
        int bar = 0;  ///< for the caller; it stays with the span when the order changes

        int End() const { return start + length; }
    };

    CZavuRowLayout(std::vector<Span> spans, int rowLength) : m_spans(std::move(spans)), m_nRowLength(rowLength) {}

    const std::vector<Span>& GetSpans() const { return m_spans; }
    /// Negative when the bars do not fit.
    int GetFreeLength() const;

    /// Pushes overlapping bars apart, away from `anchor`, and all into the row; what still does not fit is taken from
    /// the last bars.
    void Resolve(int anchor = kNone);
    /// Gives the free length to the bars in their order. An overflow is taken from the first one.
    void HandOutFreeLength();
    /// Every bar moves towards its preferred place by `amount` at most.
    void DriftHome(int amount);
    /// Moves a bar as far as there is room. It pushes its neighbours, or changes places with one whose preferred place
    /// it has passed. False: no room.
    bool Drag(int index, int step, bool swapAllowed);

private:
    int Count() const { return static_cast<int>(m_spans.size()); }
    bool Has(int index) const { return 0 <= index && index < Count(); }
    Span& At(int index) { return m_spans[static_cast<std::size_t>(index)]; }
    /// Answers the change that it managed.
    static int Stretch(Span& span, int change);
    /// Directions are +1 and -1.
    void PushAwayFrom(int index, int direction);
    int RoomOf(int index, int direction);
    int FindOverlapped(int index);
    void Swap(int index, int neighbour, int step);
    void FollowUp(int index, int step);

    std::vector<Span> m_spans;
    int m_nRowLength;
};
