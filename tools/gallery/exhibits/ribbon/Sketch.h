#pragma once

#include "tools/gallery/exhibits/ribbon/Drawing.h"

namespace gallery {

/// A drawing, and the way back.
class Sketch {
public:
    explicit Sketch(Drawing drawing) : m_drawing(std::move(drawing)) {}

    const Drawing& Get() const { return m_drawing; }
    /// What is done to it next is a step that can be undone by this name. Steps of one name in a row are one if
    /// `joins`.
    Drawing& Change(LPCTSTR step, bool joins = false);
    /// For what is no step: the selection.
    Drawing& WithoutStep() { return m_drawing; }
    /// The next change is a step of its own.
    void EndStep() { m_isStepOpen = false; }

    /// The last comes first.
    std::vector<CString> GetUndoNames() const { return NamesOf(m_done); }
    void Undo(int steps = 1) { Move(m_done, m_undone, steps); }
    void Redo(int steps = 1) { Move(m_undone, m_done, steps); }
    bool CanUndo() const { return !m_done.empty(); }
    bool CanRedo() const { return !m_undone.empty(); }

private:
    struct Step {
        CString name;
        Drawing other;  ///< as it was before the step, or after it if that is undone
    };
    using Steps = std::vector<Step>;

    static std::vector<CString> NamesOf(const Steps& steps);
    void Move(Steps& from, Steps& to, int steps);

    Drawing m_drawing;
    Steps m_done;
    Steps m_undone;
    bool m_isStepOpen = false;
};

}  // namespace gallery
