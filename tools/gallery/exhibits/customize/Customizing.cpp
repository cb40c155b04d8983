// A frame whose toolbars, menus, keys and tools the user changes. They are as they were left when the frame opens
// again.

#include <memory>

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/customize/customize.h"
#include "tools/gallery/exhibits/toolbars/ReportingFrame.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/customize/pages/MouseManager.h"
#include "uilib/foundation/images/Pixels.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/foundation/settings/RegistryPtr.h"
#include "uilib/toolbars/commands/KeyboardManager.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/MenuHash.h"

namespace gallery {

namespace {

// The constructor registers the drawing under this number, and OnDrawingDoubleClicked() asks for
// its command with the same one.
constexpr int kDrawingView = 1;

/// Keeps what the library does not keep by itself: tools, double clicks, changed context menus, and the images that the
/// user drew.
class Memory : public CZavuAppWorkspace {
public:
    explicit Memory(LPCTSTR section) : CZavuAppWorkspace(section) {}

    // Returns FALSE when there is nothing stored yet, and then the tools, mouse commands and menu
    // stay as they are. The drawn images are not read here but by LoadImages(), which the
    // constructor of the frame calls.
    BOOL LoadFrameState(LPCTSTR, CZavuFrameImpl*) override {
        CZavuRegistryPtr holder;
        const CZavuRegistry* const store = Open(holder, FALSE);
        if (!store) {
            return FALSE;
        }
        CObList tools;
        store->ReadObjectList(u"Tools", tools, RUNTIME_CLASS(CZavuUserTool));
        for (POSITION position = tools.GetHeadPosition(); position;) {
            // Reading the list creates objects, and CObList does not delete what it holds, so each
            // one is taken over here and freed after its turn. The frame goes on with a copy in a
            // tool made by the manager; where the manager makes none, the stored tool is skipped.
            const std::unique_ptr<CObject> tool(tools.GetNext(position));
            if (CZavuUserTool* const own = g_pUserToolsManager->CreateNewTool()) {
                own->CopyFrom(static_cast<const CZavuUserTool&>(*tool));
            }
        }
        store->ReadObject(u"Mouse", *g_pMouseManager);
        if (CZavuToolBar items; store->ReadObject(kContextMenu, items)) {
            // The changed items are filed under the handle of the registered menu. The menu must
            // therefore have been added to the context menu manager before this runs, which the
            // constructor of the frame does.
            menuHash.SaveMenuBar(g_pContextMenuRegistry->FindMenuById(IDR_CUSTOMIZING_CONTEXT), &items);
        }
        return TRUE;
    }
    void OnClosingMainFrame(CZavuFrameImpl*) override {
        CZavuRegistryPtr holder;
        CZavuRegistry* const store = Open(holder, TRUE);
        if (!store) {
            return;
        }
        CObList tools;
        for (const auto& tool : g_pUserToolsManager->GetTools()) {
            // The list only borrows the pointers. The tools still belong to the manager, and the
            // list does not delete them when it goes out of scope.
            tools.AddTail(tool.get());
        }
        store->WriteObject(u"Tools", tools);
        store->WriteObject(u"Mouse", *g_pMouseManager);
        CZavuToolBar items;  // without any unless the user has changed the menu
        menuHash.LoadMenuBar(g_pContextMenuRegistry->FindMenuById(IDR_CUSTOMIZING_CONTEXT), &items);
        store->WriteObject(kContextMenu, items);
        SaveImages(*store);
    }

    // Adds the stored images behind those already loaded and stops at the first number that is
    // missing. With three images from the resource and Image0 to Image4 stored, it reads Image3
    // and Image4 and ends at Image5. Both pUserImages and its image size have to be set before.
    void LoadImages() const {
        CZavuRegistryPtr holder;
        const CZavuRegistry* const store = Open(holder, FALSE);
        std::vector<BYTE> data;
        for (int image = CZavuToolBar::pUserImages->GetCount(); store && store->ReadBinary(NameOf(image), data);
             ++image) {
            const CSize size = CZavuToolBar::pUserImages->GetImageSize();
            CZavuPixels pixels(size);
            const auto* next = reinterpret_cast<const DWORD*>(data.data());
            // Each pixel takes one DWORD, so an image of 16 by 16 needs exactly 1024 bytes. Other
            // lengths end the loading, since the lambda below reads one value for each pixel
            // without looking for the end of the data.
            if (data.size() != sizeof(DWORD) * static_cast<std::size_t>(size.cx * size.cy)) {
                return;
            }
            // The old pixel is ignored and replaced by the next stored one. SaveImages() walks the
            // pixels with the same function, which keeps the order alike on both sides.
            pixels.ChangePixels([&next](DWORD) { return *next++; });
            CZavuToolBar::pUserImages->AddPicture(std::move(pixels));
        }
    }

private:
    static constexpr LPCTSTR kContextMenu = u"Context menu";

    static CString NameOf(int image) {
        CString name;
        name.Format(u"Image%d", image);
        return name;
    }
    // The holder owns the registry object, so the returned pointer is good only as long as the
    // holder lives. Writing creates the key if needed, while reading opens an existing one. The
    // result is null when there is no path or the key cannot be had, and callers then do nothing.
    CZavuRegistry* Open(CZavuRegistryPtr& holder, BOOL write) const {
        CZavuRegistry* const store = holder.Create(FALSE, !write);
        const CString path = GetRegSectionPath(u"Own");
        return !path.IsEmpty() && (write ? store->CreateKey(path) : store->Open(path)) ? store : nullptr;
    }
    static void SaveImages(CZavuRegistry& store) {
        const CZavuToolBarImages& images = *CZavuToolBar::pUserImages;
        for (int image = 0; image < images.GetCount(); ++image) {
            // Brought to the nominal image size first, because LoadImages() accepts only data of
            // exactly that many pixels.
            CZavuPixels pixels = images.GetPicture(image).Resampled(images.GetImageSize());
            std::vector<DWORD> data;
            // ChangePixels() serves as a plain walk here: emplace_back() returns the value just
            // added, so each pixel is replaced by itself.
            pixels.ChangePixels([&data](DWORD pixel) { return data.emplace_back(pixel); });
            store.WriteBinary(NameOf(image), data.data(), data.size() * sizeof(DWORD));
        }
    }
};

class Customizing : public ReportingFrame {
public:
    // Menus are kept with their texts, and so each language apart.
    explicit Customizing(DWORD exStyle)
        : ReportingFrame(exStyle), m_memory(exStyle != 0 ? u"Customizing, mirrored" : u"Customizing") {
        m_tools.m_strFilter = u"All files (*.*)|*.*||";
        m_tools.m_nArgumentsMenuId = IDR_CUSTOMIZING_ARGUMENTS;
        const CString drawing = exStyle != 0 ? InHebrew(u"Drawing") : CString(u"Drawing");
        m_views.RegisterView(drawing, kDrawingView);
        m_contextMenus.AddMenu(drawing, IDR_CUSTOMIZING_CONTEXT);
        m_images.SetImageSize(CSize(16, 16));  // as those of the toolbar
        m_images.LoadFromResourceId(IDR_CUSTOMIZING_IMAGES);
        CZavuToolBar::pUserImages = &m_images;
        // Comes after the size, the resource images and pUserImages have been set, as it counts
        // and extends that very list.
        m_memory.LoadImages();
        InitUserToolbars(ID_CUSTOMIZING_FIRST_USER_BAR, ID_CUSTOMIZING_LAST_USER_BAR);
    }
    // The image list is a member and goes away with the frame, so the shared pointer to it must
    // not remain. Clearing m_pOpen lets the next call of OpenWith() create a new frame.
    ~Customizing() override {
        CZavuToolBar::pUserImages = nullptr;
        m_pOpen = nullptr;
    }

    /// There is one at a time, as there is one set of tools, keys and images in a program.
    static void Open(CWnd& owner) { OpenWith(owner, 0); }
    // If a frame is already open it is only brought to the front, and exStyle has no effect:
    // asking for the mirrored frame while the plain one is open shows the plain one.
    static void OpenWith(CWnd& owner, DWORD exStyle) {
        if (m_pOpen) {
            m_pOpen->ActivateFrame();
        } else {
            m_pOpen = new Customizing(exStyle);  // deletes itself
            m_pOpen->Load(owner);
        }
    }

    // Needs an open frame, as m_pOpen is used without a check. Callers go through Open() first.
    static void ShowSheet() { m_pOpen->OnSheet(); }

    void Load(CWnd& owner) {
        if (LoadFrame(IDR_CUSTOMIZING_FRAME, WS_OVERLAPPEDWINDOW, &owner)) {
            SetWindowPos(nullptr, 0, 0, Page::Scaled(560), Page::Scaled(300), SWP_NOMOVE | SWP_NOZORDER);
            ShowWindow(SW_SHOW);
        }
    }

    /// The sheet or a dialog may lie over the frame.
    static bool ShowNextOf(HWND) { return m_pOpen && m_pOpen->ShowNext(); }
    /// One page of the sheet after the other.
    bool ShowNext() {
        // The first call opens the sheet, and later ones each go one page on. With five pages,
        // index 4 gives a next of 5, which is not below the count, so the result is false and the
        // last page stays.
        if (!g_pActiveCustomizeSheet) {
            OnSheet();
            return true;
        }
        const int next = g_pActiveCustomizeSheet->GetActiveIndex() + 1;
        return next < g_pActiveCustomizeSheet->GetPageCount() && g_pActiveCustomizeSheet->SetActivePage(next);
    }

protected:
    // Tests a range, so the identifiers of these commands have to lie together between the two
    // named ones.
    bool IsOwnCommand(UINT id) const override { return id >= ID_CUSTOMIZING_NEW && id <= ID_CUSTOMIZING_RIGHT; }
    int OnCreate(LPCREATESTRUCT create) {
        if (ReportingFrame::OnCreate(create) == -1) {
            return -1;
        }
        GetDockManager()->EnableControlBarMenu(TRUE, ID_CUSTOMIZING_SHEET, TextFor(*this, u"&Customize..."));
        m_bar.Create(this, CZavuToolBar::kDefaultStyle | CBRS_TOOLTIPS | CBRS_FLYBY | CBRS_SIZE_DYNAMIC,
                     IDR_CUSTOMIZING_BAR);
        m_bar.LoadToolBar(IDR_CUSTOMIZING_BAR);
        Name(m_bar, u"Standard");
        m_bar.EnableCustomizeButton(TRUE, ID_CUSTOMIZING_SHEET, TextFor(*this, u"&Customize..."));
        m_menuBar.Create(this);
        // The menu bar comes first so that it is docked above the toolbar. The list names the base
        // type because the two pointers differ in type.
        for (CZavuToolBar* const bar : std::initializer_list<CZavuToolBar*>{&m_menuBar, &m_bar}) {
            bar->EnableDocking(CBRS_ALIGN_ANY);
            DockControlBar(bar, AFX_IDW_DOCKBAR_TOP);
        }
        Invariant(*this, "toolbars are there to be changed exactly while the sheet is open",
                  [] { return (CZavuToolBar::bCustomizeMode != FALSE) == (g_pActiveCustomizeSheet != nullptr); });
        return 0;
    }
    void OnSheet() {
        constexpr UINT kEverything = CZavuToolbarCustomize::kMenuShadows | CZavuToolbarCustomize::kTextLabels |
                                     CZavuToolbarCustomize::kBarLook | CZavuToolbarCustomize::kMenuAnimations;
        // If Create() fails, the unique_ptr deletes the sheet at the end of this method. After
        // success it has to let go, or the sheet would be deleted twice.
        auto sheet = std::make_unique<CZavuToolbarCustomize>(this, TRUE, kEverything);
        sheet->EnableUserDefinedToolbars();
        if (sheet->Create()) {
            static_cast<void>(sheet.release());  // it deletes itself
        }
    }
    void OnDrawingDoubleClicked() {
        // The user may have assigned no command to a double click; the result is then 0 and
        // nothing is sent.
        if (const UINT command = m_views.GetDblClickCommand(kDrawingView)) {
            SendMessage(WM_COMMAND, command);
        }
    }
    void OnContextMenu(CWnd* window, CPoint screen) {
        // Only a click on the drawing opens this menu; for other windows the handler does nothing.
        if (window == &m_report) {
            m_contextMenus.ShowPopupMenu(m_contextMenus.FindMenuById(IDR_CUSTOMIZING_CONTEXT), screen.x, screen.y,
                                         this);
        }
    }
    DECLARE_MESSAGE_MAP()

private:
    static inline Customizing* m_pOpen = nullptr;

    Memory m_memory;
    CZavuKeyboardManager m_keys;
    CZavuMouseManager m_views;
    CZavuContextMenuManager m_contextMenus;
    CZavuUserToolsManager m_tools{ID_CUSTOMIZING_TOOLS, ID_CUSTOMIZING_FIRST_TOOL, ID_CUSTOMIZING_LAST_TOOL};
    CZavuToolBarImages m_images;
    CZavuMenuBar m_menuBar;
    CZavuToolBar m_bar;
};

// The drawing reports a double click in the way of a static control, with STN_DBLCLK, and is
// recognised by AFX_IDW_PANE_FIRST, the identifier of the main pane in a frame.
BEGIN_MESSAGE_MAP(Customizing, ReportingFrame)
ON_WM_CREATE()
ON_WM_CONTEXTMENU()
ON_COMMAND(ID_CUSTOMIZING_SHEET, OnSheet)
ON_COMMAND(ID_CUSTOMIZING_CLOSE, OnCloseFrame)
ON_CONTROL(STN_DBLCLK, AFX_IDW_PANE_FIRST, OnDrawingDoubleClicked)
END_MESSAGE_MAP()

const ShownWindow customizing(u"Customizing", &Customizing::Open, &Customizing::ShowNextOf);

const ShownWindow mirrored(
    u"Customizing, mirrored", [](CWnd& owner) { Customizing::OpenWith(owner, WS_EX_LAYOUTRTL); },
    &Customizing::ShowNextOf);

// Open() leaves an existing frame in place, so the sheet may also come up for a mirrored one that
// was open before.
const ShownWindow sheet(u"Customizing: sheet", [](CWnd& owner) {
    Customizing::Open(owner);
    Customizing::ShowSheet();
});

}  // namespace

}  // namespace gallery
