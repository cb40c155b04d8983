/*
 * Keeps undo and redo as two stacks of whole drawings. Change stores a copy before it hands out
 * the drawing, and Move carries entries from one stack to the other.
 */
#include "tools/gallery/exhibits/ribbon/Sketch.h"

namespace gallery {

Drawing& Sketch::Change(LPCTSTR step, bool joins) {
    constexpr std::size_t kMostSteps = 100;
    if (!(joins && m_isStepOpen && !m_done.empty() && m_done.back().name == step)) {
        // With 100 steps stored, the oldest is dropped to make room.
        if (m_done.size() == kMostSteps) {
            m_done.erase(m_done.begin());
        }
        m_done.push_back({step, m_drawing});
    }
    // A new change makes the undone steps meaningless, even when it joins the step before.
    m_undone.clear();
    m_isStepOpen = joins;
    return m_drawing;
}

std::vector<CString> Sketch::NamesOf(const Steps& steps) {
    std::vector<CString> names;
    for (auto step = steps.rbegin(); step != steps.rend(); ++step) {
        names.push_back(step->name);
    }
    return names;
}

void Sketch::Move(Steps& from, Steps& to, int steps) {
    EndStep();
    for (; steps > 0 && !from.empty(); --steps) {
        Step step = std::move(from.back());
        from.pop_back();
        // The entry now holds the state just left, which the opposite move needs.
        std::swap(step.other, m_drawing);
        to.push_back(std::move(step));
    }
}

}  // namespace gallery
