#pragma once

#include <optional>
#include <utility>

namespace docking {

/// The sizes that somebody has set for windows which share a room, and those that the last layout gave them. Each
/// layout shares the room out anew from the wanted sizes, until something else than a layout has changed them; so
/// rounding adds nothing up, and a room that was too small for a while takes nothing away.
template <class Sizes>
class KeptSizes {
public:
    /// What a layout starts from: the wanted sizes if `present` is what the last one made of them, else `present`.
    const Sizes& Recall(const Sizes& present) const { return m_given == present ? *m_wanted : present; }
    void Keep(const Sizes& wanted, const Sizes& given) {
        m_wanted = wanted;
        m_given = given;
    }

    /// None while they have never been laid out together.
    const std::optional<Sizes>& GetWanted() const { return m_wanted; }
    /// The next layout starts from these, whatever the windows have.
    void SetWanted(const Sizes& wanted) {
        m_wanted = wanted;
        m_given.reset();
    }
    /// One of the windows has gone or come back, and what they have now is nobody's wish.
    void Interrupt() { m_given.reset(); }
    /// The next layout is to start from the wanted sizes, not from what `Recall` answers.
    bool IsInterrupted() const { return m_wanted && !m_given; }

private:
    std::optional<Sizes> m_wanted;
    std::optional<Sizes> m_given;
};

}  // namespace docking
