#pragma once

#include <functional>
#include <optional>

#include "platform/app/core/Wnd.h"
#include "platform/windows/input/MousePress.h"
#include "tools/gallery/exhibits/ribbon/Sketch.h"

namespace gallery {

/// Shows a sketch and lets the mouse and the keyboard choose, move and size its shapes.
class Canvas : public CWnd {
public:
    enum class Grid { None, Dots, Lines };
    static constexpr int kGridStep = 20;
    static constexpr int kLeastZoom = 25;
    static constexpr int kMostZoom = 400;

    explicit Canvas(Sketch& sketch) : m_sketch(sketch) {}

    BOOL Create(CWnd* parent, UINT id);
    /// The sketch or the selection has changed.
    void Refresh();
    /// Shows another drawing in place of the sketch; null: no longer.
    void ShowPreview(const Drawing* preview);
    /// In percent.
    void SetZoom(int zoom);
    int GetZoom() const { return m_zoom; }
    /// The largest zoom at which all of the page shows.
    int GetZoomThatFits() const;
    /// How far the page shows, seen from its corner: new shapes go there.
    CPoint GetMiddle() const;

    Grid m_grid = Grid::None;
    bool m_snaps = true;
    bool m_hasRulers = true;
    /// The user has asked for a menu, at a point of the screen.
    std::function<void(CPoint screen)> m_onContextMenu = [](CPoint) {};
    /// A double click has come, most likely on a shape.
    std::function<void()> m_onDoubleClick = [] {};
    /// It has got the keyboard, and the click that may have given it is still to be handled.
    std::function<void()> m_onKeyboard = [] {};
    /// After each `Refresh`.
    std::function<void()> m_onRefreshed = [] {};

protected:
    void OnSetFocus(CWnd* former);
    void OnPaint();
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    void OnSize(UINT kind, int width, int height);
    void OnHScroll(UINT code, UINT position, CScrollBar*) { Scroll(SB_HORZ, code, position); }
    void OnVScroll(UINT code, UINT position, CScrollBar*) { Scroll(SB_VERT, code, position); }
    BOOL OnMouseWheel(UINT keys, short delta, CPoint screen);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT, CPoint) { m_onDoubleClick(); }
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCaptureChanged(CWnd* taker);
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    void OnKeyDown(UINT key, UINT repeats, UINT flags);
    void OnContextMenu(CWnd* window, CPoint screen);
    UINT OnGetDlgCode() { return DLGC_WANTARROWS; }
    DECLARE_MESSAGE_MAP()

private:
    /// What the mouse does while its button is held.
    enum class Drag { None, Move, Size, Choose };

    double Scale() const;
    CPoint Origin() const;
    int RulerSize() const;
    CPoint ToPage(CPoint client) const;
    CRect ToClient(const CRect& page) const;
    int Snapped(int length) const;
    void Paint(CDC& dc, const CRect& client);
    void PaintGrid(CDC& dc, const CRect& page);
    void PaintRuler(CDC& dc, CRect ruler, bool isUpright);
    void UpdateScrollBars();
    void Scroll(int bar, UINT code, UINT position);
    CRect GripOf(const Shape& shape) const;
    Shape* GripAt(CPoint client);

    Sketch& m_sketch;
    std::optional<Drawing> m_preview;
    int m_zoom = 100;
    CPoint m_scrolled{0, 0};
    Drag m_drag = Drag::None;
    MousePress<int> m_press;
    CPoint m_dragStart;            ///< on the page
    CPoint m_dragEnd;              ///< the same
    std::vector<CRect> m_started;  ///< where the selected shapes were then
};

}  // namespace gallery
