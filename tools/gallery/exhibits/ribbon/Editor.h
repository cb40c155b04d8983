#pragma once

#include <functional>

#include "tools/gallery/exhibits/ribbon/Canvas.h"
#include "uilib/frames/FrameWnd.h"

namespace gallery {

/// A small drawing program, whose commands are all in its ribbon.
class Editor : public CZavuFrameWnd {
public:
    static Editor& Open(CWnd& owner);

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnSetFocus(CWnd* former);
    void OnTimer(UINT_PTR id);

    // ---- files ----
    void OnNew();
    void OnOpen();
    void OnSave();
    void OnSaveAs();
    void OnSample();

    // ---- steps and the clipboard ----
    void OnUndo();
    void OnRedo();
    void OnCut();
    void OnCopy();
    void OnPaste();
    void OnDuplicate();
    void OnDelete();
    void OnSelectAll();

    // ---- the chosen shapes ----
    void OnFont(UINT id);
    void OnTextAlign(UINT id);
    void OnAlign(UINT id);
    void OnLayer(UINT id);
    void OnTidy();
    void OnTextBox();

    // ---- the view ----
    void OnSnap();
    void OnRulers();
    void OnGrid(UINT id);
    void OnZoom(UINT id);

    void OnUpdateStep(CCmdUI* ui);
    void OnUpdateSelected(CCmdUI* ui);
    void OnUpdateFont(CCmdUI* ui);
    void OnUpdateTextAlign(CCmdUI* ui);
    void OnUpdatePaste(CCmdUI* ui);
    void OnUpdateView(CCmdUI* ui);
    DECLARE_MESSAGE_MAP()

private:
    /// One step for all chosen shapes.
    void ChangeSelected(LPCTSTR step, const std::function<void(Shape&)>& change, bool joins = false);
    const Shape* GetFirstSelected() const;
    bool Save(const CString& path);
    /// A shape that was chosen for its place, its look or its text has changed, or another one is chosen.
    void Refresh();

    Sketch m_sketch{Drawing::Sample()};
    Canvas m_canvas{m_sketch};
    CString m_path;
    /// The way of each shape to its place when they are tidied up.
    struct Way {
        CPoint from;
        CPoint to;
    };
    std::vector<Way> m_ways;
    int m_wayDone = 0;  ///< in percent
};

}  // namespace gallery
