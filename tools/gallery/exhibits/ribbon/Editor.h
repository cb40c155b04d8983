#pragma once

#include <functional>
#include <optional>

#include "tools/gallery/exhibits/ribbon/Canvas.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/ribbon/bar/RibbonStatusBar.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"

class CZavuRibbonEdit;

namespace gallery {

/// A small drawing program, whose commands are all in its ribbon.
class Editor : public CZavuFrameWnd {
public:
    explicit Editor(DWORD exStyle) : m_exStyle(exStyle) {}

    static void Open(CWnd& owner) { Open(owner, 0); }
    static void OpenFromRightToLeft(CWnd& owner) { Open(owner, WS_EX_LAYOUTRTL); }
    const Sketch& GetSketch() const { return m_sketch; }
    /// Brings the open editor to what else there is to see of it. False: that was all.
    static bool ShowNext(HWND window);

    /// The canvas is named after the last command.
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnSetFocus(CWnd* former);
    void OnTimer(UINT_PTR id);
    LRESULT OnLookChanged(WPARAM wParam, LPARAM lParam);

    // ---- files ----
    void OnNew();
    void OnOpen();
    void OnSave();
    void OnSaveAs();
    void OnSample();
    /// In the window's language.
    Drawing MakeSample() const;
    void OnCloseEditor() { PostMessage(WM_CLOSE); }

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
    void OnStyles();
    void OnForms();
    void OnShapes();
    void OnColor(UINT id);
    void OnAnyFill();
    /// An edit of the ribbon has a new text.
    void OnEdited(UINT id);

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

    // ---- what the ribbon asks ----

    LRESULT OnHighlightItem(WPARAM item, LPARAM element);
    LRESULT OnBeforeShowMenu(WPARAM, LPARAM element);
    LRESULT OnGetDocumentColors(WPARAM command, LPARAM colors);
    DECLARE_MESSAGE_MAP()

private:
    /// The way of each shape to its place when they are tidied up.
    struct Way {
        CPoint from;
        CPoint to;
    };

    static void Open(CWnd& owner, DWORD exStyle);
    BOOL PreCreateWindow(CREATESTRUCT& create) override;

    /// One step for all chosen shapes.
    void ChangeSelected(LPCTSTR step, const std::function<void(Shape&)>& change, bool joins = false);
    const Shape* GetFirstSelected() const;
    bool Save(const CString& path);
    void Refresh() { m_canvas.Refresh(); }
    /// Lets the ribbon and the status bar show the chosen shapes.
    void ShowSelection();
    /// Null: the ribbon has no such box.
    CZavuRibbonEdit* FindEdit(UINT id);
    /// What the box is to show, of the first chosen shape; none when there is none.
    std::optional<CString> GetValue(UINT edit) const;
    /// It shows something else, which the user has typed.
    bool IsChanged(const CZavuRibbonEdit& edit) const;
    void TakeEdit(const CZavuRibbonEdit& edit);
    /// What was typed is for the shapes that are chosen now. The box's command comes only after the click that has left
    /// it, and that may choose others.
    void TakeEdits();
    /// In the status bar.
    void SetPane(UINT id, const CString& text);
    void EditText();
    void ShowContextMenu(CPoint screen);
    /// Lets the canvas show what the colour or the item would do. False: it would do nothing.
    bool Preview(const CZavuBaseRibbonElement& element, int item);

    DWORD m_exStyle;
    Sketch m_sketch{Drawing()};
    Canvas m_canvas{m_sketch};
    CZavuRibbonBar m_ribbon;
    CZavuRibbonStatusBar m_statusBar;
    CZavuContextMenuManager m_contextMenus;
    CMenu m_contextMenu;
    CString m_path;
    std::vector<Way> m_ways;
    int m_wayDone = 0;  ///< in percent
    int m_nextView = 0;
    int m_commands = 0;
};

}  // namespace gallery
