#pragma once

#include <utility>

namespace docking {

/// While a new look is being told to the windows.
inline bool isLookChanging = false;

/// The sizes with which windows share a room, through changes of look: those change the heights of bars, and so the
/// room. Each time the room is shared out anew from the sizes before the first change, until something else has changed
/// them; so rounding adds nothing up, and a look that comes back finds its sizes again.
template <class Sizes>
class SizesThroughLooks {
public:
    /// What a layout starts from; `present` is what it finds.
    Sizes Start(const Sizes& present) {
        if (!isLookChanging) {
            return present;
        }
        if (present != m_after) {
            m_before = present;
        }
        return m_before;
    }
    void Finish(const Sizes& result) {
        if (isLookChanging) {
            m_after = result;
        }
    }

private:
    Sizes m_before{};
    Sizes m_after{};
};

}  // namespace docking
