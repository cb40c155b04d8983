// A small drawing program with a ribbon: what the library's ribbon is for, in one frame.

#include "tools/gallery/exhibits/ribbon/Editor.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "platform/app/dialogs/FileDialog.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/Exception.h"
#include "platform/base/files/File.h"
#include "platform/base/text/HostText.h"
#include "platform/controls/common/ClipboardText.h"
#include "platform/windows/transfer/Clipboard.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/ribbon/sketch.h"

namespace gallery {

namespace {

constexpr UINT_PTR kTidyTimer = 1;
constexpr LPCTSTR kFilter = u"Sketches (*.sketch)|*.sketch|All files (*.*)|*.*||";

}  // namespace

BEGIN_MESSAGE_MAP(Editor, CZavuFrameWnd)
ON_WM_CREATE()
ON_WM_SETFOCUS()
ON_WM_TIMER()
ON_COMMAND(ID_FILE_NEW, OnNew)
ON_COMMAND(ID_FILE_OPEN, OnOpen)
ON_COMMAND(ID_FILE_SAVE, OnSave)
ON_COMMAND(ID_FILE_SAVE_AS, OnSaveAs)
ON_COMMAND(ID_SKETCH_SAMPLE, OnSample)
ON_COMMAND(ID_EDIT_UNDO, OnUndo)
ON_COMMAND(ID_EDIT_REDO, OnRedo)
ON_COMMAND(ID_EDIT_CUT, OnCut)
ON_COMMAND(ID_EDIT_COPY, OnCopy)
ON_COMMAND(ID_EDIT_PASTE, OnPaste)
ON_COMMAND(ID_SKETCH_DUPLICATE, OnDuplicate)
ON_COMMAND(ID_EDIT_CLEAR, OnDelete)
ON_COMMAND(ID_EDIT_SELECT_ALL, OnSelectAll)
ON_COMMAND_RANGE(ID_SKETCH_BOLD, ID_SKETCH_UNDERLINE, OnFont)
ON_COMMAND_RANGE(ID_SKETCH_TEXT_LEFT, ID_SKETCH_TEXT_RIGHT, OnTextAlign)
ON_COMMAND_RANGE(ID_SKETCH_ALIGN_LEFT, ID_SKETCH_ALIGN_BOTTOM, OnAlign)
ON_COMMAND_RANGE(ID_SKETCH_FRONT, ID_SKETCH_BACK, OnLayer)
ON_COMMAND(ID_SKETCH_TIDY, OnTidy)
ON_COMMAND(ID_SKETCH_TEXT_BOX, OnTextBox)
ON_COMMAND(ID_SKETCH_SNAP, OnSnap)
ON_COMMAND(ID_SKETCH_RULERS, OnRulers)
ON_COMMAND_RANGE(ID_SKETCH_NO_GRID, ID_SKETCH_LINES, OnGrid)
ON_COMMAND_RANGE(ID_SKETCH_ZOOM_FIT, ID_SKETCH_ZOOM_OUT, OnZoom)
ON_UPDATE_COMMAND_UI(ID_EDIT_UNDO, OnUpdateStep)
ON_UPDATE_COMMAND_UI(ID_EDIT_REDO, OnUpdateStep)
ON_UPDATE_COMMAND_UI(ID_EDIT_CUT, OnUpdateSelected)
ON_UPDATE_COMMAND_UI(ID_EDIT_COPY, OnUpdateSelected)
ON_UPDATE_COMMAND_UI(ID_EDIT_CLEAR, OnUpdateSelected)
ON_UPDATE_COMMAND_UI(ID_SKETCH_DUPLICATE, OnUpdateSelected)
ON_UPDATE_COMMAND_UI(ID_EDIT_PASTE, OnUpdatePaste)
ON_UPDATE_COMMAND_UI_RANGE(ID_SKETCH_BOLD, ID_SKETCH_UNDERLINE, OnUpdateFont)
ON_UPDATE_COMMAND_UI_RANGE(ID_SKETCH_TEXT_LEFT, ID_SKETCH_TEXT_RIGHT, OnUpdateTextAlign)
ON_UPDATE_COMMAND_UI_RANGE(ID_SKETCH_FRONT, ID_SKETCH_ALIGN_BOTTOM, OnUpdateSelected)
ON_UPDATE_COMMAND_UI_RANGE(ID_SKETCH_SNAP, ID_SKETCH_LINES, OnUpdateView)
END_MESSAGE_MAP()

Editor& Editor::Open(CWnd& owner) {
    auto* const editor = new Editor;  // deletes itself
    editor->LoadFrame(IDR_SKETCH_FRAME, WS_OVERLAPPEDWINDOW, &owner);
    editor->SetWindowPos(nullptr, 0, 0, Page::Scaled(1060), Page::Scaled(760), SWP_NOMOVE | SWP_NOZORDER);
    editor->ShowWindow(SW_SHOW);
    return *editor;
}

int Editor::OnCreate(LPCREATESTRUCT create) {
    if (CZavuFrameWnd::OnCreate(create) == -1 || !m_canvas.Create(this, AFX_IDW_PANE_FIRST)) {
        return -1;
    }
    return 0;
}

void Editor::OnSetFocus(CWnd*) {
    m_canvas.SetFocus();
}

void Editor::Refresh() {
    m_canvas.Refresh();
}

void Editor::ChangeSelected(LPCTSTR step, const std::function<void(Shape&)>& change, bool joins) {
    if (m_sketch.Get().CountSelected() > 0) {
        for (Shape* const shape : m_sketch.Change(step, joins).Selected()) {
            change(*shape);
            shape->KeepInBounds();
        }
        Refresh();
    }
}

const Shape* Editor::GetFirstSelected() const {
    const std::vector<Shape>& shapes = m_sketch.Get().shapes;
    const auto found = std::ranges::find_if(shapes, &Shape::isSelected);
    return found == shapes.end() ? nullptr : &*found;
}

// ---- files ----

void Editor::OnNew() {
    m_sketch = Sketch(Drawing());
    m_path.Empty();
    Refresh();
}

void Editor::OnOpen() {
    CFileDialog dialog(TRUE, u"sketch", nullptr, OFN_HIDEREADONLY | OFN_FILEMUSTEXIST, kFilter, this);
    if (dialog.DoModal() != IDOK) {
        return;
    }
    try {
        CFile file(dialog.GetPathName(), CFile::modeRead);
        std::string text(static_cast<std::size_t>(file.GetLength()), '\0');
        text.resize(file.Read(text.data(), static_cast<UINT>(text.size())));
        Drawing drawing;
        if (!Drawing::FromText(text, drawing)) {
            MessageBox(u"This file holds no sketch.", u"Sketch", MB_ICONWARNING);
            return;
        }
        m_sketch = Sketch(std::move(drawing));
        m_path = dialog.GetPathName();
    } catch (const CException& error) {
        MessageBox(error.GetErrorMessage(), u"Sketch", MB_ICONWARNING);
    }
    Refresh();
}

bool Editor::Save(const CString& path) {
    try {
        const std::string text = m_sketch.Get().ToText(false);
        CFile file(path, CFile::modeCreate | CFile::modeWrite);
        file.Write(text.data(), static_cast<UINT>(text.size()));
        file.Close();
        return true;
    } catch (const CException& error) {
        MessageBox(error.GetErrorMessage(), u"Sketch", MB_ICONWARNING);
        return false;
    }
}

void Editor::OnSave() {
    if (m_path.IsEmpty()) {
        OnSaveAs();
    } else {
        Save(m_path);
    }
}

void Editor::OnSaveAs() {
    CFileDialog dialog(FALSE, u"sketch", u"Poster.sketch", OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT, kFilter, this);
    if (dialog.DoModal() == IDOK && Save(dialog.GetPathName())) {
        m_path = dialog.GetPathName();
    }
}

void Editor::OnSample() {
    m_sketch.Change(u"Sample poster") = Drawing::Sample();
    Refresh();
}

// ---- steps and the clipboard ----

void Editor::OnUndo() {
    m_sketch.Undo();
    Refresh();
}

void Editor::OnRedo() {
    m_sketch.Redo();
    Refresh();
}

void Editor::OnCopy() {
    if (m_sketch.Get().CountSelected() > 0) {
        controls::PutTextOnClipboard(m_hWnd, FromUtf8(m_sketch.Get().ToText(true)).View());
    }
}

void Editor::OnCut() {
    OnCopy();
    OnDelete();
}

void Editor::OnPaste() {
    const std::u16string text = controls::GetTextFromClipboard(m_hWnd);
    if (text.empty()) {
        return;
    }
    Drawing pasted;
    Drawing& drawing = m_sketch.Change(u"Paste");
    if (!Drawing::FromText(ToUtf8(text), pasted)) {
        Shape label;
        label.form = Shape::Form::Rectangle;
        label.style = {CLR_NONE, CLR_NONE, 2, RGB(64, 78, 96)};
        label.text = text.c_str();
        label.place = CRect(m_canvas.GetMiddle(), CSize(240, 60));
        pasted.shapes.push_back(label);
    }
    drawing.Select(false);
    for (Shape& shape : pasted.shapes) {
        shape.isSelected = true;
        shape.place.OffsetRect(Canvas::kGridStep, Canvas::kGridStep);
        shape.KeepInBounds();
        drawing.shapes.push_back(std::move(shape));
    }
    Refresh();
}

void Editor::OnDuplicate() {
    const int count = m_sketch.Get().CountSelected();
    if (count == 0) {
        return;
    }
    std::vector<Shape>& shapes = m_sketch.Change(u"Duplicate").shapes;
    for (std::size_t index = 0, former = shapes.size(); index < former; ++index) {
        if (shapes[index].isSelected) {
            Shape copy = shapes[index];
            shapes[index].isSelected = false;
            copy.place.OffsetRect(Canvas::kGridStep, Canvas::kGridStep);
            copy.KeepInBounds();
            shapes.push_back(std::move(copy));
        }
    }
    Refresh();
}

void Editor::OnDelete() {
    if (m_sketch.Get().CountSelected() > 0) {
        m_sketch.Change(u"Delete").RemoveSelected();
        Refresh();
    }
}

void Editor::OnSelectAll() {
    m_sketch.WithoutStep().Select(true);
    Refresh();
}

// ---- the chosen shapes ----

void Editor::OnFont(UINT id) {
    static constexpr bool Shape::*kFlags[] = {&Shape::isBold, &Shape::isItalic, &Shape::isUnderlined};
    static constexpr LPCTSTR kSteps[] = {u"Bold", u"Italic", u"Underline"};
    const Shape* const first = GetFirstSelected();
    const bool isOn = first && !(first->*kFlags[id - ID_SKETCH_BOLD]);
    ChangeSelected(kSteps[id - ID_SKETCH_BOLD], [&](Shape& shape) { shape.*kFlags[id - ID_SKETCH_BOLD] = isOn; });
}

void Editor::OnTextAlign(UINT id) {
    ChangeSelected(u"Align text",
                   [&](Shape& shape) { shape.align = static_cast<Shape::Align>(id - ID_SKETCH_TEXT_LEFT); });
}

void Editor::OnAlign(UINT id) {
    CRect all(0, 0, 0, 0);
    for (const Shape* const shape : m_sketch.WithoutStep().Selected()) {
        all.UnionRect(all, shape->place);
    }
    // A single shape is lined up with the page.
    if (m_sketch.Get().CountSelected() == 1) {
        all = CRect({0, 0}, Drawing::kPage);
    }
    ChangeSelected(u"Align", [&](Shape& shape) {
        CRect& place = shape.place;
        CPoint to = place.TopLeft();
        switch (id) {
            case ID_SKETCH_ALIGN_LEFT:
                to.x = all.left;
                break;
            case ID_SKETCH_ALIGN_CENTER:
                to.x = (all.left + all.right - place.Width()) / 2;
                break;
            case ID_SKETCH_ALIGN_RIGHT:
                to.x = all.right - place.Width();
                break;
            case ID_SKETCH_ALIGN_TOP:
                to.y = all.top;
                break;
            case ID_SKETCH_ALIGN_MIDDLE:
                to.y = (all.top + all.bottom - place.Height()) / 2;
                break;
            default:
                to.y = all.bottom - place.Height();
        }
        place = CRect(to, place.Size());
    });
}

void Editor::OnLayer(UINT id) {
    if (m_sketch.Get().CountSelected() > 0) {
        const bool toFront = id == ID_SKETCH_FRONT;
        std::ranges::stable_partition(m_sketch.Change(toFront ? u"To the front" : u"To the back").shapes,
                                      [&](const Shape& shape) { return shape.isSelected != toFront; });
        Refresh();
    }
}

void Editor::OnTextBox() {
    Shape label;
    label.form = Shape::Form::Rectangle;
    label.style = {CLR_NONE, CLR_NONE, 2, RGB(64, 78, 96)};
    label.text = u"Text";
    label.place = CRect(m_canvas.GetMiddle() - CSize(80, 20), CSize(160, 40));
    label.KeepInBounds();
    m_sketch.Change(u"Text box").Add(std::move(label));
    Refresh();
}

void Editor::OnTidy() {
    constexpr int kGap = Canvas::kGridStep;
    std::vector<Shape>& shapes = m_sketch.Change(u"Tidy up").shapes;
    m_ways.clear();
    CPoint next(kGap, kGap);
    int rowHeight = 0;
    for (const Shape& shape : shapes) {
        const CSize size = shape.place.Size();
        if (next.x > kGap && next.x + size.cx + kGap > Drawing::kPage.cx) {
            next = {kGap, next.y + rowHeight + kGap};
            rowHeight = 0;
        }
        m_ways.push_back({shape.place.TopLeft(), next});
        next.x += size.cx + kGap;
        rowHeight = std::max<int>(rowHeight, size.cy);
    }
    m_wayDone = 0;
    SetTimer(kTidyTimer, 20, nullptr);
}

void Editor::OnTimer(UINT_PTR id) {
    if (id != kTidyTimer) {
        CZavuFrameWnd::OnTimer(id);
        return;
    }
    std::vector<Shape>& shapes = m_sketch.WithoutStep().shapes;
    m_wayDone += 2;
    for (std::size_t index = 0; index < std::min(shapes.size(), m_ways.size()); ++index) {
        // Quick at first, then slower.
        const int part = 100 - (100 - m_wayDone) * (100 - m_wayDone) / 100;
        const Way& way = m_ways[index];
        Shape& shape = shapes[index];
        shape.place =
            CRect(way.from + CSize((way.to.x - way.from.x) * part / 100, (way.to.y - way.from.y) * part / 100),
                  shape.place.Size());
        shape.KeepInBounds();
    }
    if (m_wayDone >= 100) {
        KillTimer(kTidyTimer);
    }
    Refresh();
}

// ---- the view ----

void Editor::OnSnap() {
    m_canvas.m_snaps = !m_canvas.m_snaps;
}

void Editor::OnRulers() {
    m_canvas.m_hasRulers = !m_canvas.m_hasRulers;
    m_canvas.SetZoom(m_canvas.GetZoom());
}

void Editor::OnGrid(UINT id) {
    m_canvas.m_grid = static_cast<Canvas::Grid>(id - ID_SKETCH_NO_GRID);
    Refresh();
}

void Editor::OnZoom(UINT id) {
    constexpr int kStep = 25;
    const int zoom = m_canvas.GetZoom();
    m_canvas.SetZoom(id == ID_SKETCH_ZOOM_FIT      ? m_canvas.GetZoomThatFits()
                     : id == ID_SKETCH_ZOOM_ACTUAL ? 100
                     : id == ID_SKETCH_ZOOM_IN     ? zoom / kStep * kStep + kStep
                                                   : (zoom - 1) / kStep * kStep);
}

// ---- what can be done now ----

void Editor::OnUpdateStep(CCmdUI* ui) {
    ui->Enable(ui->m_nID == ID_EDIT_UNDO ? m_sketch.CanUndo() : m_sketch.CanRedo());
}

void Editor::OnUpdateSelected(CCmdUI* ui) {
    ui->Enable(m_sketch.Get().CountSelected() > 0);
}

void Editor::OnUpdateFont(CCmdUI* ui) {
    const Shape* const first = GetFirstSelected();
    ui->Enable(first != nullptr);
    ui->SetCheck(first && (ui->m_nID == ID_SKETCH_BOLD     ? first->isBold
                           : ui->m_nID == ID_SKETCH_ITALIC ? first->isItalic
                                                           : first->isUnderlined));
}

void Editor::OnUpdateTextAlign(CCmdUI* ui) {
    const Shape* const first = GetFirstSelected();
    ui->Enable(first != nullptr);
    ui->SetCheck(first && ui->m_nID - ID_SKETCH_TEXT_LEFT == static_cast<UINT>(first->align));
}

void Editor::OnUpdatePaste(CCmdUI* ui) {
    ui->Enable(::IsClipboardFormatAvailable(CF_UNICODETEXT));
}

void Editor::OnUpdateView(CCmdUI* ui) {
    switch (ui->m_nID) {
        case ID_SKETCH_SNAP:
            ui->SetCheck(m_canvas.m_snaps);
            break;
        case ID_SKETCH_RULERS:
            ui->SetCheck(m_canvas.m_hasRulers);
            break;
        default:
            ui->SetRadio(ui->m_nID == ID_SKETCH_NO_GRID + static_cast<UINT>(m_canvas.m_grid));
    }
}

const ShownWindow sketch(u"Ribbon: a drawing program", [](CWnd& owner) { Editor::Open(owner); });

}  // namespace gallery
