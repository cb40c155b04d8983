// What stands in the ribbon of the drawing program, tab by tab.

#include "tools/gallery/exhibits/ribbon/EditorRibbon.h"

#include "platform/app/core/Ids.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/exhibits/ribbon/Canvas.h"
#include "tools/gallery/exhibits/ribbon/InfoPage.h"
#include "tools/gallery/exhibits/ribbon/OptionsPage.h"
#include "tools/gallery/exhibits/ribbon/ShapeGallery.h"
#include "tools/gallery/exhibits/ribbon/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/ribbon/backstage/RibbonBackstagePageRecent.h"
#include "uilib/ribbon/backstage/RibbonBackstageViewItemForm.h"
#include "uilib/ribbon/backstage/RibbonBackstageViewPanel.h"
#include "uilib/ribbon/backstage/res/resource.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"
#include "uilib/ribbon/elements/RibbonCheckBox.h"
#include "uilib/ribbon/elements/RibbonLabel.h"
#include "uilib/ribbon/elements/RibbonProgressBar.h"
#include "uilib/ribbon/elements/RibbonRadioButton.h"
#include "uilib/ribbon/elements/RibbonSeparator.h"
#include "uilib/ribbon/galleries/RibbonColorButton.h"
#include "uilib/ribbon/galleries/RibbonUndoButton.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/menu/RibbonMainPanel.h"
#include "uilib/ribbon/menu/RibbonRecentFilesList.h"
#include "uilib/ribbon/menu/RibbonSearchBox.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/themes/VisualManager.h"

namespace gallery {

namespace {

// Builds the commands of the drawing program's ribbon and status bar. FillRibbon sets up the
// application button, fills the main menu and the backstage, then four tabs, and at last the quick
// access commands; FillStatusBar works on its own. The Fill functions get their elements from
// small helpers and give them English texts, which Translate replaces afterwards where the program
// runs from right to left. Texts that Translate does not reach go through Localized where they are
// set. Nothing here handles a command: the elements carry only IDs, which the window has to
// answer.
constexpr int kNone = -1;

// The position of the name in the enum is the position of the picture in the strip, so a name put
// in between shifts all later pictures. The two strips count apart: Paste is 7 among the small
// pictures and 4 among the large ones, hence an overload for each enum.
constexpr int Index(SmallImage image) {
    return static_cast<int>(image);
}
constexpr int Index(LargeImage image) {
    return static_cast<int>(image);
}

// What follows the line break in a text is the keys that reach the element, as the V in
// "&Paste\nV". The text goes in untranslated, since Translate looks it up later.
std::unique_ptr<CZavuRibbonButton> Button(UINT id, LPCTSTR text, SmallImage small) {
    return std::make_unique<CZavuRibbonButton>(id, text, Index(small));
}

std::unique_ptr<CZavuRibbonButton> Button(UINT id, LPCTSTR text, SmallImage small, LargeImage large) {
    return std::make_unique<CZavuRibbonButton>(id, text, Index(small), Index(large));
}

/// With spin buttons.
std::unique_ptr<CZavuRibbonEdit> Number(UINT id, LPCTSTR text, SmallImage image, int least, int most) {
    // One width serves all number boxes. The limits go to the spin buttons, so callers pass the
    // constants of the shape, page or canvas instead of repeating their values.
    constexpr int kWidth = 48;
    auto edit = std::make_unique<CZavuRibbonEdit>(id, kWidth, text, Index(image));
    edit->EnableSpinButtons(least, most);
    return edit;
}

// The large picture is a plain int, unlike in Button, so that a caller without one can pass kNone.
// The label of the automatic button differs by use, such as "&No Fill" or "&White", but its colour
// is white for all of them.
std::unique_ptr<CZavuRibbonColorButton> Colors(UINT id, LPCTSTR text, SmallImage small, int large, LPCTSTR automatic) {
    static const CZavuColors kTheme = {RGB(255, 255, 255), RGB(42, 123, 208), RGB(60, 159, 104), RGB(239, 162, 47),
                                       RGB(212, 80, 74),   RGB(128, 96, 180), RGB(83, 100, 121)};
    auto button = std::make_unique<CZavuRibbonColorButton>(id, text, Index(small), large, kTheme[1]);
    // Each theme colour, and below it the same paler.
    CZavuColors shades;
    // Goes row by row, four rows of seven colours, and the first row with part 100 is the theme
    // itself. The order matters, because the palette is laid out in as many columns as there are
    // theme colours, which puts each shade below its own colour.
    for (const int part : {100, 60, 35, 15}) {
        for (const COLORREF color : kTheme) {
            // Moves a channel towards 255 by what is missing from 100 percent. At 60 the blue (42,
            // 123, 208) becomes (127, 175, 226), with the fractions cut off.
            const auto mix = [&](int channel) { return (channel * part + 255 * (100 - part)) / 100; };
            // White mixed with white would stay white in every row, so its column gets darker
            // instead: 255, 175, 125 and 85 for the four parts.
            const int gray = 255 - (100 - part) * 2;
            shades.push_back(color == kTheme[0]
                                 ? RGB(gray, gray, gray)
                                 : RGB(mix(GetRValue(color)), mix(GetGValue(color)), mix(GetBValue(color))));
        }
    }
    CZavuColors standard;
    CZavuColorBar::InitColors(nullptr, standard);
    // Fourteen colours make two full rows of the seven columns set below.
    standard.resize(14);
    // The headings and button labels of the palette are localized at once, because Translate
    // changes only an element's text, tooltip and description and the items below it.
    button->AddColorsGroup(Localized(u"Theme Colors"), shades, TRUE);
    button->AddColorsGroup(Localized(u"Standard Colors"), standard);
    button->SetColumns(static_cast<int>(kTheme.size()));
    button->SetColorBoxSize(20, 18);
    button->EnableAutomaticButton(Localized(automatic), RGB(255, 255, 255));
    button->EnableOtherButton(Localized(u"&More Colors..."));
    // Only the heading is given here. The colours change with the drawing, and the editor has
    // OnGetDocumentColors to answer for them.
    button->EnableDocumentColors(Localized(u"In This Sketch"));
    return button;
}

// Calls itself for the items of a button's menu, to any depth. The texts must still be English
// when it runs, as InHebrew is given the present text to look up.
void Translate(CZavuBaseRibbonElement& element) {
    element.SetText(InHebrew(element.strText));
    element.strToolTip = InHebrew(element.strToolTip);
    // Dropped rather than translated, so that no English description stays beside a Hebrew text.
    element.strDescription.Empty();
    if (const auto* const button = dynamic_cast<const CZavuRibbonButton*>(&element)) {
        for (const auto& item : button->arSubItems) {
            Translate(*item);
        }
    }
}

/// Where the program runs from right to left.
void Translate(CZavuRibbonCategory& category) {
    if (!GlobalData().bIsRTL) {
        return;
    }
    // The keys of the tab are joined on again after a line break, in the form in which names are
    // given, so that the new name comes with the old keys.
    category.SetName(InHebrew(category.GetName()) + u"\n" + category.tab.strKeys);
    for (int index = 0; index < category.GetPanelCount(); ++index) {
        CZavuRibbonPanel& panel = *category.GetPanel(index);
        panel.SetName(InHebrew(panel.strName));
        CZavuRibbonElements elements;
        panel.GetElements(elements);
        for (CZavuBaseRibbonElement* const element : elements) {
            Translate(*element);
        }
    }
}

// The name may carry keys after a line break, as element texts do. It is passed on in English, for
// Translate to replace once the tab is filled.
CZavuRibbonPanel& AddPanel(CZavuRibbonCategory& category, LPCTSTR name) {
    return *category.AddPanel(name);
}

void FillHome(CZavuRibbonCategory& home) {
    CZavuRibbonPanel& clipboard = AddPanel(home, u"Clipboard\nZC");
    // The menu repeats the button's own command as its first item and adds Duplicate below it. The
    // items have to be added before the button is moved into the panel, since the pointer is empty
    // afterwards.
    auto paste = Button(ID_EDIT_PASTE, u"&Paste\nV", SmallImage::Paste, LargeImage::Paste);
    paste->AddSubItem(Button(ID_EDIT_PASTE, u"&Paste", SmallImage::Paste));
    paste->AddSubItem(Button(ID_SKETCH_DUPLICATE, u"&Duplicate", SmallImage::Duplicate));
    clipboard.Add(std::move(paste));
    clipboard.Add(Button(ID_EDIT_CUT, u"Cu&t\nX", SmallImage::Cut));
    clipboard.Add(Button(ID_EDIT_COPY, u"&Copy\nC", SmallImage::Copy));
    clipboard.Add(Button(ID_SKETCH_DUPLICATE, u"&Duplicate\nD", SmallImage::Duplicate));

    CZavuRibbonPanel& text = AddPanel(home, u"Text\nZT");
    // Nothing stands before the line break, so the box has keys but no label.
    text.Add(std::make_unique<CZavuRibbonEdit>(ID_SKETCH_TEXT, 110, u"\nTX"));
    text.Add(Number(ID_SKETCH_TEXT_SIZE, u"\nTS", SmallImage::TextSize, 6, Shape::kMostTextSize));
    auto font = std::make_unique<CZavuRibbonButtonsGroup>();
    font->AddButton(Button(ID_SKETCH_BOLD, u"\n1", SmallImage::Bold));
    font->AddButton(Button(ID_SKETCH_ITALIC, u"\n2", SmallImage::Italic));
    font->AddButton(Button(ID_SKETCH_UNDERLINE, u"\n3", SmallImage::Underline));
    text.Add(std::move(font));
    auto align = std::make_unique<CZavuRibbonButtonsGroup>();
    align->AddButton(Button(ID_SKETCH_TEXT_LEFT, u"\nAL", SmallImage::TextLeft));
    align->AddButton(Button(ID_SKETCH_TEXT_CENTER, u"\nAC", SmallImage::TextCenter));
    align->AddButton(Button(ID_SKETCH_TEXT_RIGHT, u"\nAR", SmallImage::TextRight));
    text.Add(std::move(align));
    auto color = std::make_unique<CZavuRibbonButtonsGroup>();
    // In a group of small buttons a large picture has no use, hence kNone.
    color->AddButton(Colors(ID_SKETCH_TEXT_COLOR, u"\nFC", SmallImage::TextColor, kNone, u"&Automatic"));
    text.Add(std::move(color));

    CZavuRibbonPanel& styles = AddPanel(home, u"Styles\nZS");
    styles.Add(std::make_unique<ShapeGallery>(ID_SKETCH_STYLES, u"&Styles\nL", Index(SmallImage::Styles),
                                              Index(LargeImage::Styles), ShapeGallery::Content::Styles));

    CZavuRibbonPanel& arrange = AddPanel(home, u"Arrange\nZA");
    auto line = Button(ID_SKETCH_ARRANGE, u"&Line Up\nG", SmallImage::AlignLeft, LargeImage::Arrange);
    // The button stands for six ways to line up and has none of its own, so it is not to act as a
    // command itself, unlike Paste above, whose ID is also that of its first item.
    line->bIsDefaultCommand = FALSE;
    line->AddSubItem(Button(ID_SKETCH_ALIGN_LEFT, u"Align &Left", SmallImage::AlignLeft));
    line->AddSubItem(Button(ID_SKETCH_ALIGN_CENTER, u"Align &Center", SmallImage::AlignCenter));
    line->AddSubItem(Button(ID_SKETCH_ALIGN_RIGHT, u"Align &Right", SmallImage::AlignRight));
    // Parts the three alignments that move shapes sideways from the three that move them up or
    // down.
    line->AddSubItem(std::make_unique<CZavuRibbonSeparator>(TRUE));
    line->AddSubItem(Button(ID_SKETCH_ALIGN_TOP, u"Align &Top", SmallImage::AlignTop));
    line->AddSubItem(Button(ID_SKETCH_ALIGN_MIDDLE, u"Align &Middle", SmallImage::AlignMiddle));
    line->AddSubItem(Button(ID_SKETCH_ALIGN_BOTTOM, u"Align &Bottom", SmallImage::AlignBottom));
    arrange.Add(std::move(line));
    arrange.Add(Button(ID_SKETCH_FRONT, u"To &Front\nTF", SmallImage::Front));
    arrange.Add(Button(ID_SKETCH_BACK, u"To &Back\nTB", SmallImage::Back));
    arrange.Add(Button(ID_SKETCH_TIDY, u"Tidy &Up\nY", SmallImage::Tidy));

    CZavuRibbonPanel& editing = AddPanel(home, u"Editing\nZE");
    editing.Add(std::make_unique<CZavuRibbonUndoButton>(ID_EDIT_UNDO, u"&Undo\nU", Index(SmallImage::Undo)));
    editing.Add(Button(ID_EDIT_SELECT_ALL, u"Select &All\nSA", SmallImage::SelectAll));
    editing.Add(Button(ID_EDIT_CLEAR, u"&Delete\nE", SmallImage::Delete));
    // Redo has no place in a panel, but FillRibbon names its ID among the quick access commands.
    // This element supplies the text and the picture for it.
    home.AddHidden(Button(ID_EDIT_REDO, u"&Redo", SmallImage::Redo));
}

void FillInsert(CZavuRibbonCategory& insert) {
    CZavuRibbonPanel& shapes = AddPanel(insert, u"Shapes\nZS");
    // The gallery offers the same forms as the one on the Format tab, under another ID: this one
    // is for new shapes, the other changes the form of chosen ones.
    shapes.Add(std::make_unique<ShapeGallery>(ID_SKETCH_SHAPES, u"&Shapes\nH", Index(SmallImage::Shapes),
                                              Index(LargeImage::Shapes), ShapeGallery::Content::Forms));
    shapes.Add(Button(ID_SKETCH_TEXT_BOX, u"&Text Box\nX", SmallImage::TextBox, LargeImage::TextBox));

    CZavuRibbonPanel& page = AddPanel(insert, u"Page\nZP");
    page.Add(Colors(ID_SKETCH_PAGE_COLOR, u"Page &Color\nC", SmallImage::PageColor, Index(LargeImage::PageColor),
                    u"&White"));
    page.Add(Button(ID_SKETCH_SAMPLE, u"Sample &Poster\nP", SmallImage::New, LargeImage::New));

    AddPanel(insert, u"Hint\nI")
        .Add(std::make_unique<CZavuRibbonLabel>(
            u"New shapes come to the middle of the page. Drag them to where you want them.", TRUE));
}

void FillView(CZavuRibbonCategory& view) {
    CZavuRibbonPanel& grid = AddPanel(view, u"Grid\nZG");
    // The three grids exclude one another, hence radio buttons, while snapping and rulers below
    // are switched independently. No state is set here.
    grid.Add(std::make_unique<CZavuRibbonRadioButton>(ID_SKETCH_NO_GRID, u"&None\nN"));
    grid.Add(std::make_unique<CZavuRibbonRadioButton>(ID_SKETCH_DOTS, u"&Dots\nD"));
    grid.Add(std::make_unique<CZavuRibbonRadioButton>(ID_SKETCH_LINES, u"&Lines\nL"));
    grid.AddSeparator();
    grid.Add(std::make_unique<CZavuRibbonCheckBox>(ID_SKETCH_SNAP, u"&Snap to Grid\nS"));
    grid.Add(std::make_unique<CZavuRibbonCheckBox>(ID_SKETCH_RULERS, u"&Rulers\nR"));

    CZavuRibbonPanel& zoom = AddPanel(view, u"Zoom\nZZ");
    zoom.Add(Button(ID_SKETCH_ZOOM_FIT, u"&Whole Page\nW", SmallImage::WholePage, LargeImage::WholePage));
    zoom.Add(Button(ID_SKETCH_ZOOM_ACTUAL, u"&Actual Size\nA", SmallImage::ActualSize, LargeImage::ActualSize));
    // The limits are the canvas's own constants, so changing them there changes the box too.
    zoom.Add(Number(ID_SKETCH_ZOOM, u"&Zoom:\nM", SmallImage::Zoom, Canvas::kLeastZoom, Canvas::kMostZoom));
}

void FillFormat(CZavuRibbonCategory& format) {
    CZavuRibbonPanel& colors = AddPanel(format, u"Colors\nZC");
    // The launch button belongs to the panel itself and not to its elements. It has its own
    // command and keys, and kNone because it gets no picture.
    colors.EnableLaunchButton(ID_SKETCH_ANY_FILL, kNone, u"FM");
    colors.Add(Colors(ID_SKETCH_FILL, u"&Fill\nF", SmallImage::Fill, Index(LargeImage::Fill), u"&No Fill"));
    colors.Add(Colors(ID_SKETCH_OUTLINE, u"&Outline\nO", SmallImage::Outline, kNone, u"&No Outline"));
    colors.Add(Number(ID_SKETCH_OUTLINE_WIDTH, u"&Width:\nW", SmallImage::LineWidth, 0, Shape::kMostOutlineWidth));

    CZavuRibbonPanel& form = AddPanel(format, u"Form\nZF");
    form.Add(std::make_unique<ShapeGallery>(ID_SKETCH_FORMS, u"&Change Form\nM", Index(SmallImage::Shapes),
                                            Index(LargeImage::Shapes), ShapeGallery::Content::Forms));

    CZavuRibbonPanel& place = AddPanel(format, u"Place and Size\nZP");
    // A place may begin at 0, but width and height begin at Shape::kSmallest, so the spin buttons
    // do not lead to a shape without extent. The upper limits are the page's size, each box for
    // itself: left plus width may still exceed it.
    place.Add(Number(ID_SKETCH_LEFT, u"\nL", SmallImage::FromLeft, 0, Drawing::kPage.cx));
    place.Add(Number(ID_SKETCH_TOP, u"\nT", SmallImage::FromTop, 0, Drawing::kPage.cy));
    place.AddSeparator();
    place.Add(Number(ID_SKETCH_WIDTH, u"\nD", SmallImage::Width, Shape::kSmallest, Drawing::kPage.cx));
    place.Add(Number(ID_SKETCH_HEIGHT, u"\nH", SmallImage::Height, Shape::kSmallest, Drawing::kPage.cy));
}

void FillMainMenu(CZavuRibbonBar& ribbon) {
    CZavuRibbonCategory* const category = ribbon.AddMainCategory(u"Sketch", IDB_SKETCH_SMALL, IDB_SKETCH_LARGE);
    auto panel = std::make_unique<CZavuRibbonMainPanel>();
    // The reference is taken before the panel is moved into the category. The pointer is empty
    // after that, but the panel lives on and can still be filled.
    CZavuRibbonMainPanel& menu = *panel;
    category->AddPanel(std::move(panel));
    menu.Add(Button(ID_FILE_NEW, u"&New", SmallImage::New, LargeImage::New));
    menu.Add(Button(ID_FILE_OPEN, u"&Open...", SmallImage::Open, LargeImage::Open));
    menu.Add(Button(ID_FILE_SAVE, u"&Save", SmallImage::Save, LargeImage::Save));
    menu.Add(Button(ID_FILE_SAVE_AS, u"Save &As...", SmallImage::Save, LargeImage::Save));
    menu.AddSeparator();
    menu.Add(Button(ID_SKETCH_SAMPLE, u"Sample &Poster", SmallImage::Export, LargeImage::Export));
    menu.SetRightElement(std::make_unique<CZavuRibbonRecentFilesList>(Localized(u"Recent Sketches")));
    auto search = std::make_unique<CZavuRibbonSearchBox>();
    // The prompt is a field of its own that Translate does not touch, so it is localized here.
    search->strSearchPrompt = Localized(u"Search");
    menu.AddToBottom(std::move(search));
    menu.AddToBottom(Button(ID_FILE_CLOSE, u"&Close", SmallImage::Close));
    Translate(*category);
}

void FillBackstage(CZavuRibbonBar& ribbon) {
    CZavuRibbonCategory* const category = ribbon.AddBackstageCategory(u"Sketch", IDB_SKETCH_SMALL, IDB_SKETCH_LARGE);
    auto panel = std::make_unique<CZavuRibbonBackstageViewPanel>();
    CZavuRibbonBackstageViewPanel& view = *panel;
    category->AddPanel(std::move(panel));
    view.Add(Button(ID_FILE_SAVE, u"&Save", SmallImage::Save));
    view.Add(Button(ID_FILE_SAVE_AS, u"Save &As", SmallImage::Save));
    view.Add(Button(ID_FILE_OPEN, u"&Open", SmallImage::Open));
    view.Add(Button(ID_FILE_NEW, u"&New", SmallImage::New));
    // A page's button has ID 0, as it opens the form beside it instead of sending a command. Info
    // and Options share one dialog template and differ only in the class that is handed over to
    // run it.
    view.AddPage(std::make_unique<CZavuRibbonButton>(0, u"&Info"),
                 std::make_unique<CZavuRibbonBackstageViewItemForm>(IDD_SKETCH_INFO, RUNTIME_CLASS(InfoPage)));
    view.AddPage(std::make_unique<CZavuRibbonButton>(0, u"&Recent"),
                 std::make_unique<CZavuRibbonBackstageViewItemForm>(IDD_ZAVU_RECENT_PAGE,
                                                                    RUNTIME_CLASS(CZavuRibbonBackstagePageRecent)));
    view.AddPage(std::make_unique<CZavuRibbonButton>(0, u"O&ptions"),
                 std::make_unique<CZavuRibbonBackstageViewItemForm>(IDD_SKETCH_INFO, RUNTIME_CLASS(OptionsPage)));
    view.Add(Button(ID_FILE_CLOSE, u"&Close", SmallImage::Close));
    Translate(*category);
}

/// A collapsed panel shows the picture of its first element that has one.
void ShowIcons(CZavuRibbonCategory& category) {
    for (int index = 0; index < category.GetPanelCount(); ++index) {
        CZavuRibbonPanel& panel = *category.GetPanel(index);
        int image = Index(SmallImage::Styles);
        // Runs from the last element to the first and overwrites as it goes, so the first one with
        // a picture wins. Clipboard passes 10, 9 and 8 and ends with 7, Paste. A panel without any
        // picture keeps Styles.
        for (int element = panel.GetCount() - 1; element >= 0; --element) {
            const auto* const button = dynamic_cast<const CZavuRibbonButton*>(panel.GetElement(element));
            image = button && button->nSmallImageIndex != kNone ? button->nSmallImageIndex : image;
        }
        panel.collapsedButton.hIcon = CZavuSharedIcon(category.imagesSmall.ExtractIcon(image), TRUE);
    }
}

}  // namespace

void FillRibbon(CZavuRibbonBar& ribbon) {
    auto file = std::make_unique<CZavuRibbonMainButton>();
    // The application button is in no category, so Translate never meets it and its texts are
    // localized here. The keys are joined on after the lookup, which must not see them.
    file->SetText(Localized(u"File") + u"\nF");
    file->SetTabText(Localized(u"File"));
    file->SetImage(IDB_SKETCH_LOGO);
    file->SetToolTipText(Localized(u"File"));
    ribbon.SetApplicationButton(std::move(file));
    FillMainMenu(ribbon);
    FillBackstage(ribbon);
    // Main menu and backstage are both filled whatever the look; this only chooses between them,
    // by the look at the time of the call.
    ribbon.SetBackstageMode(CZavuVisualManager::GetInstance()->IsRibbon2010Style());

    FillHome(*ribbon.AddCategory(u"&Home", IDB_SKETCH_SMALL, IDB_SKETCH_LARGE));
    FillInsert(*ribbon.AddCategory(u"&Insert", IDB_SKETCH_SMALL, IDB_SKETCH_LARGE));
    FillView(*ribbon.AddCategory(u"&View", IDB_SKETCH_SMALL, IDB_SKETCH_LARGE));
    constexpr int kOrange = 2;
    // "Shape Tools" is localized at once, because Translate renames the tab but not the heading of
    // its context. The name of the tab itself is left for the loop below.
    FillFormat(*ribbon.AddContextCategory(u"F&ormat", Localized(u"Shape Tools"), kShapeContext, kOrange,
                                          IDB_SKETCH_SMALL, IDB_SKETCH_LARGE));
    // Runs only when the tabs are complete, since elements added later would keep their English
    // texts and would not count for the panel's picture.
    for (int index = 0; index < ribbon.GetCategoryCount(); ++index) {
        Translate(*ribbon.GetCategory(index));
        ShowIcons(*ribbon.GetCategory(index));
    }
    // The second list goes with the first by position and marks Save, Undo and Redo, but not New
    // and Open. By now there are elements for all five: the main menu has the file commands, and
    // Home has Undo and the hidden Redo.
    ribbon.SetQuickAccessCommands({ID_FILE_SAVE, ID_EDIT_UNDO, ID_EDIT_REDO, ID_FILE_NEW, ID_FILE_OPEN},
                                  {TRUE, TRUE, TRUE, FALSE, FALSE});
}

void FillStatusBar(CZavuRibbonStatusBar& bar) {
    auto status = std::make_unique<CZavuRibbonLabel>(Localized(u"No shape is chosen"));
    // The label gets an ID so that the editor can find it again and replace the text when other
    // shapes are chosen.
    status->SetID(ID_SKETCH_STATUS);
    bar.AddElement(std::move(status), Localized(u"Chosen shapes"));
    bar.AddSeparator();
    bar.AddElement(std::make_unique<CZavuRibbonProgressBar>(ID_SKETCH_PROGRESS, GlobalData().Scale(120)),
                   Localized(u"Progress"), FALSE);
    // A status bar has no images that its buttons could share.
    CZavuToolBarImages images;
    // The size of one picture has to be known before the strip is loaded, so that it can be cut
    // into pictures. Scaling comes after loading and before the icons are taken, which thus have
    // the size that fits the screen. The strip itself is needed only until this function ends.
    images.SetImageSize(CSize(16, 16));
    images.LoadFromResourceId(IDB_SKETCH_SMALL);
    images.SmoothResize(GlobalData().GetDPIScale());
    const auto zoom = [&](UINT id, SmallImage image) {
        return std::make_unique<CZavuRibbonButton>(id, images.ExtractIcon(Index(image)), nullptr, TRUE, TRUE);
    };
    bar.AddExtendedElement(zoom(ID_SKETCH_ZOOM_OUT, SmallImage::ZoomOut), Localized(u"Zoom out"));
    // Shows the zoom as its text and sends the same command as Actual Size on the View tab, so a
    // click goes back to 100 %.
    bar.AddExtendedElement(std::make_unique<CZavuRibbonButton>(ID_SKETCH_ZOOM_ACTUAL, u"100 %"), Localized(u"Zoom"));
    bar.AddExtendedElement(zoom(ID_SKETCH_ZOOM_IN, SmallImage::ZoomIn), Localized(u"Zoom in"));
}

}  // namespace gallery
