// A small drawing program with a ribbon: what the library's ribbon is for, in one frame.

#include "tools/gallery/exhibits/ribbon/Editor.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "platform/app/dialogs/FileDialog.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/app/frames/FinishTyping.h"
#include "platform/base/Exception.h"
#include "platform/base/files/File.h"
#include "platform/base/text/HostText.h"
#include "platform/base/text/NumberText.h"
#include "platform/controls/common/ClipboardText.h"
#include "platform/windows/transfer/Clipboard.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/ribbon/EditorRibbon.h"
#include "tools/gallery/exhibits/ribbon/ShapeGallery.h"
#include "tools/gallery/exhibits/ribbon/resource.h"
#include "uilib/controls/pickers/colors/ColorDialog.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"
#include "uilib/foundation/Messages.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/elements/RibbonProgressBar.h"
#include "uilib/ribbon/galleries/RibbonColorButton.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/ribbon/galleries/RibbonUndoButton.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/popups/RibbonFloaty.h"
#include "uilib/themes/VisualManager.h"

namespace gallery {

namespace {

constexpr UINT_PTR kTidyTimer = 1;

// ShowSelection writes these boxes and TakeEdits reads them. An id added here needs its own case
// in GetValue and TakeEdit, since the last branch of both means the height.
constexpr UINT kEdits[] = {ID_SKETCH_ZOOM, ID_SKETCH_TEXT, ID_SKETCH_TEXT_SIZE, ID_SKETCH_OUTLINE_WIDTH,
                           ID_SKETCH_LEFT, ID_SKETCH_TOP,  ID_SKETCH_WIDTH,     ID_SKETCH_HEIGHT};
constexpr LPCTSTR kFilter = u"Sketches (*.sketch)|*.sketch|All files (*.*)|*.*||";

}  // namespace

// Several handlers subtract the first id of their range to get an index, so the ids of a range
// must stay consecutive and in order. The colors stand as ranges, some of a single id, because
// OnColor needs the id and a plain ON_COMMAND handler gets none.
BEGIN_MESSAGE_MAP(Editor, CZavuFrameWnd)
ON_WM_CREATE()
ON_WM_SETFOCUS()
ON_WM_TIMER()
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnLookChanged)
ON_COMMAND(ID_FILE_NEW, OnNew)
ON_COMMAND(ID_FILE_OPEN, OnOpen)
ON_COMMAND(ID_FILE_SAVE, OnSave)
ON_COMMAND(ID_FILE_SAVE_AS, OnSaveAs)
ON_COMMAND(ID_SKETCH_SAMPLE, OnSample)
ON_COMMAND(ID_FILE_CLOSE, OnCloseEditor)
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
ON_COMMAND(ID_SKETCH_STYLES, OnStyles)
ON_COMMAND(ID_SKETCH_FORMS, OnForms)
ON_COMMAND(ID_SKETCH_SHAPES, OnShapes)
ON_COMMAND_RANGE(ID_SKETCH_TEXT_COLOR, ID_SKETCH_TEXT_COLOR, OnColor)
ON_COMMAND_RANGE(ID_SKETCH_PAGE_COLOR, ID_SKETCH_PAGE_COLOR, OnColor)
ON_COMMAND_RANGE(ID_SKETCH_FILL, ID_SKETCH_OUTLINE, OnColor)
ON_COMMAND(ID_SKETCH_ANY_FILL, OnAnyFill)
ON_COMMAND_RANGE(ID_SKETCH_TEXT, ID_SKETCH_TEXT_SIZE, OnEdited)
ON_COMMAND_RANGE(ID_SKETCH_OUTLINE_WIDTH, ID_SKETCH_HEIGHT, OnEdited)
ON_COMMAND_RANGE(ID_SKETCH_ZOOM, ID_SKETCH_ZOOM, OnEdited)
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
ON_UPDATE_COMMAND_UI_RANGE(ID_SKETCH_TEXT, ID_SKETCH_TEXT_SIZE, OnUpdateSelected)
ON_UPDATE_COMMAND_UI(ID_SKETCH_TEXT_COLOR, OnUpdateSelected)
ON_UPDATE_COMMAND_UI_RANGE(ID_SKETCH_STYLES, ID_SKETCH_ALIGN_BOTTOM, OnUpdateSelected)
ON_UPDATE_COMMAND_UI_RANGE(ID_SKETCH_SNAP, ID_SKETCH_LINES, OnUpdateView)
ON_REGISTERED_MESSAGE(ROVA_ON_HIGHLIGHT_RIBBON_LIST_ITEM, OnHighlightItem)
ON_REGISTERED_MESSAGE(ROVA_ON_BEFORE_SHOW_RIBBON_ITEM_MENU, OnBeforeShowMenu)
ON_REGISTERED_MESSAGE(DOVAVUDAVE__GETDOCUMENTCOLORS, OnGetDocumentColors)
END_MESSAGE_MAP()

void Editor::Open(CWnd& owner, DWORD exStyle) {
    auto* const editor = new Editor(exStyle);  // deletes itself
    if (editor->LoadFrame(IDR_SKETCH_FRAME, WS_OVERLAPPEDWINDOW, &owner)) {
        // SWP_NOMOVE leaves the position to the system, so the two zeros count for nothing.
        editor->SetWindowPos(nullptr, 0, 0, Page::Scaled(1060), Page::Scaled(760), SWP_NOMOVE | SWP_NOZORDER);
        editor->ShowWindow(SW_SHOW);
    }
}

// The style has to be in the structure before the window exists. Elsewhere in the class a nonzero
// m_exStyle stands for a window from right to left.
BOOL Editor::PreCreateWindow(CREATESTRUCT& create) {
    create.dwExStyle |= m_exStyle;
    return CZavuFrameWnd::PreCreateWindow(create);
}

// Builds the window from the inside out: the canvas and the bars first, then what is in them, then
// the callbacks, and the sample last, because ShowSelection needs filled bars to write to. A
// result of -1 makes the creation of the frame fail.
int Editor::OnCreate(LPCREATESTRUCT create) {
    if (CZavuFrameWnd::OnCreate(create) == -1 || !m_canvas.Create(this, AFX_IDW_PANE_FIRST) || !m_ribbon.Create(this) ||
        !m_statusBar.Create(this)) {
        return -1;
    }
    // The library sets this too, but only when the frame is complete.
    GlobalData().bIsRTL = m_exStyle != 0;
    FillRibbon(m_ribbon);
    AddControlBar(&m_ribbon);
    FillStatusBar(m_statusBar);
    AddControlBar(&m_statusBar);
    m_ribbon.SetBackstageMode(CZavuVisualManager::GetInstance()->IsRibbon2010Style());
    m_contextMenu.LoadMenu(IDR_SKETCH_CONTEXT);
    if (m_exStyle != 0) {
        SetWindowText(InHebrew(u"Sketch"));
        TranslateMenu(m_contextMenu.m_hMenu);
    }
    // The canvas knows nothing of the ribbon and reports back through these four. ShowSelection
    // brings the drawing into the ribbon, TakeEdits goes the other way.
    m_canvas.m_onRefreshed = [this] { ShowSelection(); };
    m_canvas.m_onContextMenu = [this](CPoint screen) { ShowContextMenu(screen); };
    m_canvas.m_onDoubleClick = [this] { EditText(); };
    m_canvas.m_onKeyboard = [this] { TakeEdits(); };
    // Nothing is chosen in the gallery from which new shapes come.
    if (auto* const shapes = dynamic_cast<ShapeGallery*>(m_ribbon.FindByID(ID_SKETCH_SHAPES, FALSE, TRUE))) {
        shapes->Select(nullptr);
    }
    // Set without a step, unlike in OnSample, as the sample is here the state from which the
    // editor starts.
    m_sketch.WithoutStep() = MakeSample();
    // The sample must have at least three shapes. With one of them chosen, the tab for shapes is
    // there from the start.
    m_sketch.WithoutStep().shapes[2].isSelected = true;
    ShowSelection();
    // Here and in ShowSelection the tab for shapes is found as the last category, so a category
    // added behind it would break both.
    Invariant(*this, "the tab for shapes shows exactly while one is chosen", [this] {
        const CZavuRibbonCategory* const format = m_ribbon.GetCategory(m_ribbon.GetCategoryCount() - 1);
        return format && (format->bIsVisible != FALSE) == (m_sketch.Get().CountSelected() > 0);
    });
    return 0;
}

LRESULT Editor::OnLookChanged(WPARAM wParam, LPARAM lParam) {
    // The younger looks have a backstage view where the older ones had a menu.
    m_ribbon.SetBackstageMode(CZavuVisualManager::GetInstance()->IsRibbon2010Style());
    Refresh();
    return OnChangeVisualManager(wParam, lParam);
}

// A command from a menu, a shortcut or the ribbon comes with lParam 0, one from a child control
// with its handle. The running number makes the text differ even when a command is repeated:
// "Command 1: 500", then "Command 2: 500".
BOOL Editor::OnCommand(WPARAM wParam, LPARAM lParam) {
    if (lParam == 0) {
        CString name;
        name.Format(u"Command %d: %d", ++m_commands, static_cast<int>(LOWORD(wParam)));
        m_canvas.SetWindowText(name);
    }
    return CZavuFrameWnd::OnCommand(wParam, lParam);
}

// The frame itself has no use for keys, so it hands the focus on to the drawing.
void Editor::OnSetFocus(CWnd*) {
    m_canvas.SetFocus();
}

// ---- the ribbon shows the chosen shapes ----

CZavuRibbonEdit* Editor::FindEdit(UINT id) {
    return dynamic_cast<CZavuRibbonEdit*>(m_ribbon.FindByID(id, FALSE));
}

// The text a box should show, taken from the lowest chosen shape. There is none without a chosen
// shape, except for the zoom, which belongs to the view.
std::optional<CString> Editor::GetValue(UINT edit) const {
    const Shape* const shape = GetFirstSelected();
    if (!shape && edit != ID_SKETCH_ZOOM) {
        return std::nullopt;
    }
    if (edit == ID_SKETCH_TEXT) {
        return shape->text;
    }
    // The zoom must be asked for first: with that id the shape may be null here, and the other
    // branches read from it.
    const int number = edit == ID_SKETCH_ZOOM            ? m_canvas.GetZoom()
                       : edit == ID_SKETCH_TEXT_SIZE     ? shape->textSize
                       : edit == ID_SKETCH_OUTLINE_WIDTH ? shape->style.outlineWidth
                       : edit == ID_SKETCH_LEFT          ? shape->place.left
                       : edit == ID_SKETCH_TOP           ? shape->place.top
                       : edit == ID_SKETCH_WIDTH         ? shape->place.Width()
                                                         : shape->place.Height();
    CString text;
    text.Format(u"%d", number);
    return text;
}

// A box without a value counts as unchanged, so with nothing chosen the boxes for shapes are
// neither read nor filled. Texts are compared, not numbers: "016" differs from "16".
bool Editor::IsChanged(const CZavuRibbonEdit& edit) const {
    const std::optional<CString> value = GetValue(edit.GetID());
    return value && edit.GetEditText() != *value;
}

// Does nothing when the text is already there, which spares the status bar a new layout on
// refreshes that change nothing in it.
void Editor::SetPane(UINT id, const CString& text) {
    CZavuBaseRibbonElement* const pane = m_statusBar.FindElement(id);
    if (pane && pane->strText != text) {
        pane->SetText(text);
        m_statusBar.RecalcLayout();
        pane->Redraw();
    }
}

// Brings the tab for shapes, the status bar, the galleries and the boxes in line with the drawing,
// and changes nothing in the drawing itself. It runs whenever the canvas reports a refresh, so
// each part is written so that repeating it does no harm.
void Editor::ShowSelection() {
    const int chosen = m_sketch.Get().CountSelected();
    const CZavuRibbonCategory* const format = m_ribbon.GetCategory(m_ribbon.GetCategoryCount() - 1);
    // The ribbon is touched just when the choice goes from none to some or back, not when it goes
    // from one shape to two.
    if (format && (format->bIsVisible != FALSE) != (chosen > 0)) {
        m_ribbon.ShowContextCategories(kShapeContext, chosen > 0);
    }
    CString status;
    // A translation of this format must keep both %d, the chosen shapes before all shapes.
    status.Format(TextFor(*this, u"%d of %d shapes chosen"), chosen, static_cast<int>(m_sketch.Get().shapes.size()));
    SetPane(ID_SKETCH_STATUS, status);
    CString zoom;
    zoom.Format(u"%d %%", m_canvas.GetZoom());
    SetPane(ID_SKETCH_ZOOM_ACTUAL, zoom);

    const Shape* const shape = GetFirstSelected();
    // A null shape means that nothing is chosen. The gallery for new shapes is left out, as it
    // never marks one.
    for (const UINT id : {ID_SKETCH_STYLES, ID_SKETCH_FORMS}) {
        if (auto* const gallery = dynamic_cast<ShapeGallery*>(m_ribbon.FindByID(id, FALSE, TRUE))) {
            gallery->Select(shape);
        }
    }
    for (const UINT id : kEdits) {
        CZavuRibbonEdit* const edit = FindEdit(id);
        // A box in which someone is typing is left alone, or a refresh would overwrite the
        // half-typed text. IsChanged is true only if there is a value, so GetValue can be
        // dereferenced below.
        if (edit && !edit->IsEditActive() && IsChanged(*edit)) {
            edit->SetEditText(*GetValue(id));
        }
    }
}

// Takes over what was typed but not yet confirmed. Boxes that still show the value of the shape
// are passed over, so no needless steps arise.
void Editor::TakeEdits() {
    for (const UINT id : kEdits) {
        if (const CZavuRibbonEdit* const edit = FindEdit(id); edit && IsChanged(*edit)) {
            TakeEdit(*edit);
        }
    }
}

/// In the ribbon, where the text of the chosen shape stands.
void Editor::EditText() {
    // A minimized ribbon has no box on show to type in.
    if (!GetFirstSelected() || m_ribbon.IsMinimized()) {
        return;
    }
    // The category with the box must be the active one before its window is looked for, as a
    // hidden window can't take the focus.
    m_ribbon.SetActiveCategory(m_ribbon.GetCategory(0));
    const auto* const edit = dynamic_cast<const CZavuRibbonEdit*>(m_ribbon.FindByID(ID_SKETCH_TEXT));
    if (edit && edit->pWndEdit && edit->pWndEdit->IsWindowVisible()) {
        edit->pWndEdit->SetFocus();
        // From 0 to -1 is the whole text, so the first key typed replaces it.
        edit->pWndEdit->SetSel(0, -1);
    }
}

// Shows the menu and, if shapes are chosen, a small toolbar above it. The tools are taken from the
// ribbon by their ids, and one that isn't found there is left out.
void Editor::ShowContextMenu(CPoint screen) {
    if (CMenu* const menu = m_contextMenu.GetSubMenu(0)) {
        CZavuRibbonElements tools;
        for (const UINT id : {ID_SKETCH_TEXT_SIZE, ID_SKETCH_BOLD, ID_SKETCH_ITALIC, ID_SKETCH_TEXT_COLOR,
                              ID_SKETCH_FILL, ID_SKETCH_OUTLINE, ID_SKETCH_FRONT, ID_SKETCH_BACK}) {
            if (CZavuBaseRibbonElement* const tool = m_ribbon.FindByID(id, FALSE, TRUE)) {
                tools.push_back(tool);
            }
        }
        if (m_sketch.Get().CountSelected() > 0) {
            auto* const floaty = new CZavuRibbonFloaty(&m_ribbon, tools);
            floaty->bContextMenuMode = TRUE;
            if (floaty->Show(this, screen)) {
                CRect place;
                floaty->GetWindowRect(&place);
                // The toolbar ends a little above the point, so that the menu opening there
                // doesn't cover it. At 100 %, a click at y = 400 and a height of 60 give a top of
                // 400 - 60 - 12 = 328. It must not be activated, as it is just an addition to the
                // menu.
                floaty->SetWindowPos(nullptr, screen.x, screen.y - place.Height() - Page::Scaled(12), 0, 0,
                                     SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
            }
        }
        m_contextMenus.ShowPopupMenu(menu->m_hMenu, screen.x, screen.y, this);
    }
}

// The pointer has gone to another item, or to none. The cast to int turns a -1 sent as WPARAM
// negative again, and Preview refuses it. Then the canvas goes back to the drawing itself.
LRESULT Editor::OnHighlightItem(WPARAM item, LPARAM element) {
    if (!Preview(*reinterpret_cast<const CZavuBaseRibbonElement*>(element), static_cast<int>(item))) {
        m_canvas.ShowPreview(nullptr);
    }
    return 0;
}

// Shows what a click on the item would do. The change is made to a copy, so neither the sketch nor
// its steps are touched. False means that there is nothing to try out.
bool Editor::Preview(const CZavuBaseRibbonElement& element, int item) {
    Drawing preview = m_sketch.Get();
    const auto* const colors = dynamic_cast<const CZavuRibbonColorButton*>(&element);
    const COLORREF color = colors ? colors->GetHighlightedColor() : CLR_NONE;
    // For a color button what counts is the color, not the number of the item: without a
    // highlighted color there is nothing to show.
    if (item < 0 || (colors && color == CLR_NONE)) {
        return false;
    }
    // The page needs no chosen shape. The loop below then runs with an id that falls to its
    // default and leaves the shapes as they are.
    if (element.GetID() == ID_SKETCH_PAGE_COLOR) {
        preview.page = color;
    }
    for (Shape* const shape : preview.Selected()) {
        switch (element.GetID()) {
            case ID_SKETCH_STYLES:
                shape->style = ShapeGallery::StyleAt(item);
                break;
            case ID_SKETCH_FORMS:
                shape->form = ShapeGallery::FormAt(item);
                break;
            case ID_SKETCH_FILL:
                shape->style.fill = color;
                break;
            case ID_SKETCH_OUTLINE:
                shape->style.outline = color;
                break;
            case ID_SKETCH_TEXT_COLOR:
                shape->style.text = color;
                break;
            default:
                break;
        }
    }
    m_canvas.ShowPreview(&preview);
    return true;
}

// The list is built anew each time the menu opens, as the steps may have changed since. The order
// of the names matters, because OnUndo takes the number of chosen entries as the number of steps
// to go back.
LRESULT Editor::OnBeforeShowMenu(WPARAM, LPARAM element) {
    if (auto* const undo = dynamic_cast<CZavuRibbonUndoButton*>(reinterpret_cast<CZavuBaseRibbonElement*>(element))) {
        undo->ClearUndoActions();
        for (const CString& name : m_sketch.GetUndoNames()) {
            undo->AddUndoAction(TextFor(*this, name));
        }
    }
    return 0;
}

// Fills the list that came with the message with the fills and outlines in use, each color once.
// Text colors and the page color are not among them.
LRESULT Editor::OnGetDocumentColors(WPARAM, LPARAM colors) {
    auto& list = *reinterpret_cast<CList<COLORREF, COLORREF>*>(colors);
    for (const Shape& shape : m_sketch.Get().shapes) {
        for (const COLORREF color : {shape.style.fill, shape.style.outline}) {
            if (color != CLR_NONE && !list.Find(color)) {
                list.AddTail(color);
            }
        }
    }
    return 0;
}

// ---- files ----

void Editor::ChangeSelected(LPCTSTR step, const std::function<void(Shape&)>& change, bool joins) {
    // All changes to chosen shapes that make up one step come through here. With nothing chosen no
    // step is made, so undoing never meets an empty one. KeepInBounds runs after each change,
    // which lets callers pass on typed numbers as they are.
    if (m_sketch.Get().CountSelected() > 0) {
        for (Shape* const shape : m_sketch.Change(step, joins).Selected()) {
            change(*shape);
            shape->KeepInBounds();
        }
        Refresh();
    }
}

// The lowest chosen shape, as the vector starts with the lowest. It stands for all chosen ones in
// the boxes, the galleries and the check marks. The pointer goes into the vector and is no longer
// good once shapes are added, removed or replaced.
const Shape* Editor::GetFirstSelected() const {
    const std::vector<Shape>& shapes = m_sketch.Get().shapes;
    const auto found = std::ranges::find_if(shapes, &Shape::isSelected);
    return found == shapes.end() ? nullptr : &*found;
}

// A whole new Sketch takes the place of the old one, so its steps are gone too. Without a path the
// next save asks for a name.
void Editor::OnNew() {
    m_sketch = Sketch(Drawing());
    m_path.Empty();
    Refresh();
}

// The sketch and the path change only after the text has been read as a drawing. On an error or
// with a foreign file both stay as they were.
void Editor::OnOpen() {
    CFileDialog dialog(TRUE, u"sketch", nullptr, OFN_HIDEREADONLY | OFN_FILEMUSTEXIST, kFilter, this);
    if (dialog.DoModal() != IDOK) {
        return;
    }
    try {
        CFile file(dialog.GetPathName(), CFile::modeRead);
        std::string text(static_cast<std::size_t>(file.GetLength()), '\0');
        // Read may deliver less than the length asked for, so the text is cut to what has really
        // come.
        text.resize(file.Read(text.data(), static_cast<UINT>(text.size())));
        Drawing drawing;
        if (!Drawing::FromText(text, drawing)) {
            MessageBox(TextFor(*this, u"This file holds no sketch."), TextFor(*this, u"Sketch"), MB_ICONWARNING);
            return;
        }
        m_sketch = Sketch(std::move(drawing));
        m_path = dialog.GetPathName();
    } catch (const CException& error) {
        MessageBox(error.GetErrorMessage(), TextFor(*this, u"Sketch"), MB_ICONWARNING);
    }
    Refresh();
}

// True only if everything has been written; an error is shown here, so callers needn't do so.
bool Editor::Save(const CString& path) {
    try {
        // The text is made before the file is opened, because modeCreate empties a file that is
        // already there.
        const std::string text = m_sketch.Get().ToText(false);
        CFile file(path, CFile::modeCreate | CFile::modeWrite);
        file.Write(text.data(), static_cast<UINT>(text.size()));
        // Closed by hand inside the try block, so that an error on closing is reported too, and
        // not lost in the destructor.
        file.Close();
        return true;
    } catch (const CException& error) {
        MessageBox(error.GetErrorMessage(), TextFor(*this, u"Sketch"), MB_ICONWARNING);
        return false;
    }
}

// Without a path this becomes "Save as". Otherwise typing has to be finished first, so that the
// file gets what the boxes show; if that is refused, nothing is written.
void Editor::OnSave() {
    if (m_path.IsEmpty()) {
        OnSaveAs();
    } else if (FinishTyping()) {
        Save(m_path);
    }
}

void Editor::OnSaveAs() {
    CFileDialog dialog(FALSE, u"sketch", u"Poster.sketch", OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT, kFilter, this);
    // The new path is kept only when the file has been written. After a failure, a plain save
    // still goes to the former file.
    if (dialog.DoModal() == IDOK && Save(dialog.GetPathName())) {
        m_path = dialog.GetPathName();
    }
}

Drawing Editor::MakeSample() const {
    Drawing sample = Drawing::Sample();
    for (Shape& shape : sample.shapes) {
        shape.text = TextFor(*this, shape.text);
    }
    return sample;
}

void Editor::OnSample() {
    // Replaces all shapes and the page color in one named step, so the former drawing can be
    // brought back.
    m_sketch.Change(u"Sample poster") = MakeSample();
    Refresh();
}

// ---- steps and the clipboard ----

void Editor::OnUndo() {
    const auto* const undo = dynamic_cast<const CZavuRibbonUndoButton*>(m_ribbon.FindByID(ID_EDIT_UNDO, FALSE));
    // The number of entries picked in the list of the button. A plain click or a shortcut picks
    // none, and a ribbon may lack the button; both go back a single step.
    m_sketch.Undo(undo ? std::max(undo->GetActionNumber(), 1) : 1);
    Refresh();
}

void Editor::OnRedo() {
    m_sketch.Redo();
    Refresh();
}

// The chosen shapes go out as text in the format of the files, which OnPaste reads back. With
// nothing chosen the clipboard keeps what it has.
void Editor::OnCopy() {
    if (m_sketch.Get().CountSelected() > 0) {
        controls::PutTextOnClipboard(m_hWnd, FromUtf8(m_sketch.Get().ToText(true)).View());
    }
}

// Copying must come first, as deleting takes away the chosen shapes that are to be copied.
void Editor::OnCut() {
    OnCopy();
    OnDelete();
}

// Text that is a drawing adds its shapes; other text becomes a new label that shows it.
void Editor::OnPaste() {
    const std::u16string text = controls::GetTextFromClipboard(m_hWnd);
    if (text.empty()) {
        return;
    }
    Drawing pasted;
    Drawing& drawing = m_sketch.Change(u"Paste");
    // A failed FromText leaves the drawing as it was, so the label is then the only shape in it.
    if (!Drawing::FromText(ToUtf8(text), pasted)) {
        Shape label;
        label.form = Shape::Form::Rectangle;
        // Without a fill the label stands right on the page, where the usual white text would not
        // show on white.
        label.style = {CLR_NONE, CLR_NONE, 2, RGB(64, 78, 96)};
        label.text = text.c_str();
        label.place = CRect(m_canvas.GetMiddle(), CSize(240, 60));
        pasted.shapes.push_back(label);
    }
    // The former choice is dropped, so that afterwards just the pasted shapes are chosen and can
    // be moved at once.
    drawing.Select(false);
    for (Shape& shape : pasted.shapes) {
        shape.isSelected = true;
        // One grid step aside, so that a copy doesn't hide the shape it came from.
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
    // The former count is fixed before the loop. The copies are chosen as well and land at the
    // end, so with a live count they would be copied again without end.
    for (std::size_t index = 0, former = shapes.size(); index < former; ++index) {
        if (shapes[index].isSelected) {
            // A copy of its own, taken while the shape is still chosen: the copy stays chosen and
            // the original doesn't. Adding may move the whole vector, so nothing may refer to the
            // old element afterwards.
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
    // Choosing shapes is no step, here as elsewhere.
    m_sketch.WithoutStep().Select(true);
    Refresh();
}

// ---- the chosen shapes ----

void Editor::OnFont(UINT id) {
    // Both tables follow the order of the ids for bold, italic and underline.
    static constexpr bool Shape::*kFlags[] = {&Shape::isBold, &Shape::isItalic, &Shape::isUnderlined};
    static constexpr LPCTSTR kSteps[] = {u"Bold", u"Italic", u"Underline"};
    const Shape* const first = GetFirstSelected();
    // The first chosen shape decides for all. If it is bold and a second one isn't, both end up
    // not bold; the next click makes both bold.
    const bool isOn = first && !(first->*kFlags[id - ID_SKETCH_BOLD]);
    ChangeSelected(kSteps[id - ID_SKETCH_BOLD], [&](Shape& shape) { shape.*kFlags[id - ID_SKETCH_BOLD] = isOn; });
}

void Editor::OnTextAlign(UINT id) {
    // The ids stand in the order of Shape::Align: left is 0, center 1, right 2.
    ChangeSelected(u"Align text",
                   [&](Shape& shape) { shape.align = static_cast<Shape::Align>(id - ID_SKETCH_TEXT_LEFT); });
}

void Editor::OnAlign(UINT id) {
    // Starts empty, because UnionRect ignores an empty rectangle; the first shape thus gives just
    // its own. The whole is measured before anything moves, so all shapes are lined up with the
    // same edges.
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
                // Twice the middle, less the width, then halved. With edges at 100 and 500 and a
                // width of 120 this is (600 - 120) / 2 = 240, so the shape reaches from 240 to 360
                // around the middle at 300.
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
        // Shapes for which the condition holds go first, which means lowest. With A, B, C and B
        // chosen, "to the front" gives A, C, B and "to the back" gives B, A, C. The partition is
        // stable, so the shapes within both groups keep their order.
        std::ranges::stable_partition(m_sketch.Change(toFront ? u"To the front" : u"To the back").shapes,
                                      [&](const Shape& shape) { return shape.isSelected != toFront; });
        Refresh();
    }
}

void Editor::OnTextBox() {
    Shape label;
    label.form = Shape::Form::Rectangle;
    label.style = {CLR_NONE, CLR_NONE, 2, RGB(64, 78, 96)};
    label.text = TextFor(*this, u"Text");
    // Half the size is taken off the middle, so the box is centered there.
    label.place = CRect(m_canvas.GetMiddle() - CSize(80, 20), CSize(160, 40));
    label.KeepInBounds();
    m_sketch.Change(u"Text box").Add(std::move(label));
    Refresh();
}

void Editor::OnStyles() {
    // The command brings just its id, so the item is asked of the gallery. It is read once, before
    // the change, and holds for all chosen shapes.
    const int item = CZavuRibbonPaletteButton::GetChosenItem(ID_SKETCH_STYLES);
    ChangeSelected(u"Style", [item](Shape& shape) { shape.style = ShapeGallery::StyleAt(item); });
}

void Editor::OnForms() {
    const int item = CZavuRibbonPaletteButton::GetChosenItem(ID_SKETCH_FORMS);
    ChangeSelected(u"Form", [item](Shape& shape) { shape.form = ShapeGallery::FormAt(item); });
}

void Editor::OnShapes() {
    Shape shape;
    shape.form = ShapeGallery::FormAt(CZavuRibbonPaletteButton::GetChosenItem(ID_SKETCH_SHAPES));
    shape.place = CRect(m_canvas.GetMiddle() - CSize(60, 40), CSize(120, 80));
    shape.KeepInBounds();
    m_sketch.Change(u"New shape").Add(std::move(shape));
    Refresh();
}

void Editor::OnColor(UINT id) {
    const auto* const button = dynamic_cast<const CZavuRibbonColorButton*>(m_ribbon.FindByID(id, FALSE));
    if (!button) {
        return;
    }
    // The button already holds the new color when its command arrives.
    const COLORREF color = button->GetColor();
    if (id == ID_SKETCH_PAGE_COLOR) {
        // A page must have a color, so "none" becomes white.
        m_sketch.Change(u"Page color").page = color == CLR_NONE ? RGB(255, 255, 255) : color;
        Refresh();
        return;
    }
    ChangeSelected(id == ID_SKETCH_FILL      ? u"Fill"
                   : id == ID_SKETCH_OUTLINE ? u"Outline"
                                             : u"Text color",
                   [&](Shape& shape) {
                       if (id == ID_SKETCH_TEXT_COLOR) {
                           // Text can't go without a color either and gets the dark one of the
                           // text boxes. For fill and outline CLR_NONE is a value of its own:
                           // nothing is drawn.
                           shape.style.text = color == CLR_NONE ? RGB(64, 78, 96) : color;
                       } else {
                           (id == ID_SKETCH_FILL ? shape.style.fill : shape.style.outline) = color;
                       }
                   });
}

void Editor::OnAnyFill() {
    auto* const button = dynamic_cast<CZavuRibbonColorButton*>(m_ribbon.FindByID(ID_SKETCH_FILL, FALSE));
    const Shape* const first = GetFirstSelected();
    // Starts with the fill of the first chosen shape, or with black if there is none.
    CZavuColorDialog dialog(first && first->style.fill != CLR_NONE ? first->style.fill : 0, 0, this);
    if (button && dialog.DoModal() == IDOK) {
        // The color has to be in the button before OnColor runs, because OnColor reads it from
        // there.
        button->SetColor(dialog.GetColor());
        OnColor(ID_SKETCH_FILL);
    }
}

void Editor::OnEdited(UINT id) {
    // Who has only looked into a box changes nothing. Enter gives all chosen shapes what it shows.
    const CZavuRibbonEdit* const edit = FindEdit(id);
    // If two shapes have text sizes 16 and 24, the box shows 16. Leaving it changes nothing, while
    // Enter makes both 16.
    if (edit && (edit->nNotifyReason == CZavuRibbonEdit::NotifyEnter || IsChanged(*edit))) {
        TakeEdit(*edit);
    }
}

void Editor::TakeEdit(const CZavuRibbonEdit& edit) {
    const UINT id = edit.GetID();
    const CString text = edit.GetEditText();
    // Text that is no number gives 0. The limits of the shape then decide what becomes of it.
    const int number = _wtoi(text);
    if (id == ID_SKETCH_ZOOM) {
        // The zoom belongs to the view: it makes no step and needs no chosen shape.
        m_canvas.SetZoom(number);
        return;
    }
    ChangeSelected(
        id == ID_SKETCH_TEXT        ? u"Text"
        : id == ID_SKETCH_TEXT_SIZE ? u"Text size"
                                    : u"Resize",
        [&](Shape& shape) {
            CRect& place = shape.place;
            switch (id) {
                case ID_SKETCH_TEXT:
                    shape.text = text;
                    break;
                case ID_SKETCH_TEXT_SIZE:
                    shape.textSize = number;
                    break;
                case ID_SKETCH_OUTLINE_WIDTH:
                    shape.style.outlineWidth = number;
                    break;
                case ID_SKETCH_LEFT:
                    // Moves the shape without changing its width. With left at 50 and 900 typed,
                    // the number is held at 760 and the shape moves by 710; KeepInBounds then
                    // brings it back onto the page.
                    place.OffsetRect(std::clamp<int>(number, 0, Drawing::kPage.cx) - place.left, 0);
                    break;
                case ID_SKETCH_TOP:
                    place.OffsetRect(0, std::clamp<int>(number, 0, Drawing::kPage.cy) - place.top);
                    break;
                case ID_SKETCH_WIDTH:
                    // The number is limited before it is added, so a huge one can't overflow. A
                    // width of 0 can come out here and is left to KeepInBounds.
                    place.right = place.left + std::clamp<int>(number, 0, Drawing::kPage.cx);
                    break;
                default:
                    place.bottom = place.top + std::clamp<int>(number, 0, Drawing::kPage.cy);
            }
        },
        true);
}

/// In rows, with even gaps.
void Editor::OnTidy() {
    // Shapes side by side. The width is the sum of theirs without the gaps, the height that of the
    // tallest.
    struct Row {
        std::vector<const Shape*> shapes;
        CSize size{0, 0};
    };
    constexpr int kLeastGap = Canvas::kGridStep;
    std::vector<Row> rows;
    int height = 0;
    // The step is made here, before anything moves, and the timer then moves the shapes without
    // further steps. So one undo takes back the whole tidying.
    for (const Shape& shape : m_sketch.Change(u"Tidy up").shapes) {
        const CSize size = shape.place.Size();
        // The new shape would make one more than the row has, and gaps stand on both outer sides
        // too: with two shapes in the row, a third needs four gaps.
        const int gaps = rows.empty() ? 0 : static_cast<int>(rows.back().shapes.size() + 2) * kLeastGap;
        if (rows.empty() || rows.back().size.cx + size.cx + gaps > Drawing::kPage.cx) {
            rows.emplace_back();
        }
        Row& row = rows.back();
        // Only the growth of the row is added. A shape 100 high in a row of 80 adds 20; the first
        // in a new row adds its full height.
        height += std::max<int>(0, size.cy - row.size.cy);
        row.size = CSize(row.size.cx + size.cx, std::max(row.size.cy, size.cy));
        row.shapes.push_back(&shape);
    }
    // One gap more than rows, so there is one above and one below. Two rows with 180 together
    // leave (480 - 180) / 3 = 100. The added 1 also keeps an empty drawing from a division by
    // zero.
    const int gapBelow = (Drawing::kPage.cy - height) / static_cast<int>(rows.size() + 1);
    // Shapes are put into rows in their own order, so the ways come out in that order too. OnTimer
    // relies on it and matches both by index.
    m_ways.clear();
    int top = gapBelow;
    for (const Row& row : rows) {
        // Three shapes of 120 leave (760 - 360) / 4 = 100 as the gap, and stand at 100, 320 and
        // 540.
        const int gap = (Drawing::kPage.cx - row.size.cx) / static_cast<int>(row.shapes.size() + 1);
        int left = gap;
        for (const Shape* const shape : row.shapes) {
            const CSize size = shape->place.Size();
            // Lower shapes are centered on the height of their row.
            m_ways.push_back({shape->place.TopLeft(), CPoint(left, top + (row.size.cy - size.cy) / 2)});
            left += size.cx + gap;
        }
        top += row.size.cy + gapBelow;
    }
    m_wayDone = 0;
    m_statusBar.ShowElement(ID_SKETCH_PROGRESS);
    // With 2 percent for each tick of 20 ms the way takes 50 ticks, about a second. Tidying again
    // meanwhile starts from where the shapes are now.
    SetTimer(kTidyTimer, 20, nullptr);
}

void Editor::OnTimer(UINT_PTR id) {
    if (id != kTidyTimer) {
        CZavuFrameWnd::OnTimer(id);
        return;
    }
    std::vector<Shape>& shapes = m_sketch.WithoutStep().shapes;
    m_wayDone += 2;
    // Shapes may be added or removed while the timer runs, so the shorter of the two lists sets
    // the end. Below, half the time gives 100 - 50 * 50 / 100 = 75 percent of the way, and the
    // full time exactly 100.
    for (std::size_t index = 0; index < std::min(shapes.size(), m_ways.size()); ++index) {
        // Quick at first, then slower.
        const int part = 100 - (100 - m_wayDone) * (100 - m_wayDone) / 100;
        const Way& way = m_ways[index];
        Shape& shape = shapes[index];
        // Reckoned from the start of the way, not from the last place, so rounding doesn't add up
        // over the ticks.
        shape.place =
            CRect(way.from + CSize((way.to.x - way.from.x) * part / 100, (way.to.y - way.from.y) * part / 100),
                  shape.place.Size());
        shape.KeepInBounds();
    }
    // The last tick has put the shapes at their goals. Back at 0, the progress bar is empty for
    // the next run.
    if (m_wayDone >= 100) {
        KillTimer(kTidyTimer);
        m_wayDone = 0;
        m_statusBar.ShowElement(ID_SKETCH_PROGRESS, FALSE);
    }
    if (auto* const progress = dynamic_cast<CZavuRibbonProgressBar*>(m_statusBar.FindElement(ID_SKETCH_PROGRESS))) {
        progress->SetPos(m_wayDone);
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
    // The ids from "no grid" to "lines" follow the order of Canvas::Grid; OnUpdateView turns the
    // value back into an id.
    m_canvas.m_grid = static_cast<Canvas::Grid>(id - ID_SKETCH_NO_GRID);
    Refresh();
}

void Editor::OnZoom(UINT id) {
    constexpr int kStep = 25;
    const int zoom = m_canvas.GetZoom();
    // In and out go to the next multiple of 25. From 110, in gives 125 and out gives 100. Taking
    // off 1 first makes out leave an exact multiple: 100 becomes 99 / 25 * 25 = 75.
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
    // Shows the state of the first chosen shape, the same one whose state OnFont turns around.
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
    // Any text will do, as OnPaste makes a label of what is no drawing.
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

// ---- in the gallery ----

bool Editor::ShowNext(HWND window) {
    // The topmost one may be a popup.
    while (::GetWindow(window, GW_OWNER) && !dynamic_cast<Editor*>(CWnd::FromHandlePermanent(window))) {
        // Goes from owner to owner until an editor is found or a window has no owner.
        window = ::GetWindow(window, GW_OWNER);
    }
    auto* const editor = dynamic_cast<Editor*>(CWnd::FromHandlePermanent(window));
    if (!editor) {
        return false;
    }
    // What the former view has opened must go before the next one shows.
    if (CZavuPopupMenu* const open = CZavuPopupMenu::GetActiveMenu()) {
        open->DestroyWindow();
    }
    // True even if the element isn't found, so that the round goes on to the next view.
    const auto drop = [editor](UINT id) {
        if (CZavuBaseRibbonElement* const element = editor->m_ribbon.FindByID(id, TRUE, TRUE)) {
            element->OnShowPopupMenu();
        }
        return true;
    };
    CZavuRibbonBar& ribbon = editor->m_ribbon;
    // Every call moves on by one view, and after the last one false ends the round. The count
    // belongs to the editor, so two open windows go through their views independently.
    switch (editor->m_nextView++) {
        case 0:
            return drop(ID_SKETCH_STYLES);
        case 1:
            return drop(ID_SKETCH_ARRANGE);
        case 2:
            ribbon.ActivateContextCategory(kShapeContext);
            return drop(ID_SKETCH_FILL);
        case 3:
            editor->ShowContextMenu(CPoint(Page::Scaled(400), Page::Scaled(420)));
            return true;
        case 4:
            ribbon.SetActiveCategory(ribbon.GetCategory(1));
            return true;
        case 5:
            ribbon.SetActiveCategory(ribbon.GetCategory(2));
            return true;
        case 6:
            return ribbon.GetApplicationButton()->ShowMainMenu();
        case 7:
            // Turned on whatever the look is; the next view turns it off again.
            ribbon.SetBackstageMode();
            return ribbon.GetApplicationButton()->ShowMainMenu();
        case 8:
            // The backstage view left open by the view before is closed first, while the ribbon is
            // still in that mode.
            if (CZavuToolBar* const backstage = editor->GetFrameImpl().m_pOpenBackstage) {
                backstage->SendMessage(WM_CLOSE);
            }
            ribbon.SetBackstageMode(FALSE);
            ribbon.SetActiveCategory(ribbon.GetCategory(0));
            // Much narrower than at the start, so the ribbon has to make do with less room.
            editor->SetWindowPos(nullptr, 0, 0, Page::Scaled(620), Page::Scaled(600), SWP_NOMOVE | SWP_NOZORDER);
            return true;
        default:
            return false;
    }
}

const ShownWindow sketch(u"Ribbon: a drawing program", Editor::Open, Editor::ShowNext);
const ShownWindow mirrored(u"Ribbon: from right to left", Editor::OpenFromRightToLeft, Editor::ShowNext);

}  // namespace gallery
