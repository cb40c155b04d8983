/*
 * Builds a frame with an edit control in the middle and toolbars, message bars and panes around
 * it, all arranged by a dock manager that the frame holds. Open() sets everything up in a fixed
 * order, and from then on the frame hands its layout calls and several window messages to the
 * manager. After each layout the edit control gets the area that is left over. Commands of the
 * toolbars end in its text, and one further command switches between two ways of showing where a
 * dragged pane will go.
 */
#include <array>

#include "platform/app/frames/FrameWnd.h"
#include "platform/controls/edit/EditMessages.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/exhibits/docking/ListPane.h"
#include "tools/gallery/exhibits/docking/docking.h"
#include "tools/gallery/exhibits/toolbars/toolbars.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/CaptionBar.h"
#include "uilib/docking/floating/MultiMiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/DialogBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/commands/Labels.h"

namespace gallery {

namespace {

constexpr DWORD kPaneStyle = WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | CBRS_FLOAT_MULTI;

using Rows = std::array<LPCTSTR, 3>;

// The order matters: AddPanes() gives entry n to pane n and then names the panes by position, so a
// new entry or a swap has to be repeated there and in the size of m_panes.
constexpr struct {
    LPCTSTR name;
    Rows rows;
} kContents[] = {
    {u"Files", {u"Backup.cpp", u"Backup.h", u"Catalogue.cpp"}},
    {u"Classes", {u"Backup", u"Catalogue", u"PageStore"}},
    {u"Properties", {u"Name: main.cpp", u"Lines: 214", u"Changed: today"}},
    {u"Output", {u"Backup.cpp", u"main.cpp", u"Done: 0 errors"}},
    {u"Outline", {u"main()", u"ReadOptions()", u"OpenBackup()"}},
    {u"Toolbox", {u"Loop", u"Condition", u"Function"}},
    {u"Watch", {u"count = 27", u"page = 1:304", u"row = 12"}},
    {u"Stack", {u"RowCursor::next", u"PrintTables", u"OpenBackup"}},
    {u"Notes", {u"Ask about the dates", u"Test with 2 GB", u"Tidy main()"}},
};

/// Docking by itself, in the least of frames.
class DockingFrame : public CFrameWnd, public CZavuDockSite {
public:
    void Open(LPCTSTR title, DWORD exStyle) {
        // The manager is created before the frame window, since creating the window can already
        // call the layout methods, which ask the manager.
        m_manager.Create(this);
        Create(nullptr, exStyle != 0 ? InHebrew(title) : CString(title), WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN,
               Place(40, 40, 900, 640), nullptr, nullptr, exStyle);
        CZavuVisualManager::AddWindow(m_hWnd);
        // The empty rectangle is enough, as AdjustDockingLayout() gives the control its size.
        // Until this window exists, that method does nothing.
        m_document.CreateEx(WS_EX_CLIENTEDGE, u"EDIT", TextFor(*this, kAdvice),
                            WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | ES_MULTILINE, CRect(), this, AFX_IDW_PANE_FIRST);
        m_document.SetFont(&GlobalData().fontRegular);
        m_manager.EnableDocking();
        AddBars();
        // Has to come before AddPanes(), which puts one of the panes into auto-hide mode.
        m_manager.EnableAutoHideBars();
        AddPanes();
        ShowWindow(SW_SHOW);
        Invariant(*this, "the dock manager knows every pane", [this] {
            return std::ranges::all_of(m_panes, [this](const CWnd& pane) {
                // A pane without a window passes the check, so the rule also holds while the frame
                // is being taken down.
                return !pane.m_hWnd || m_manager.FindBarByID(static_cast<UINT>(pane.GetDlgCtrlID()), TRUE);
            });
        });
    }

    CZavuDockManager* GetDockManager() override { return &m_manager; }
    void AdjustDockingLayout(HDWP batch = nullptr) override {
        // Moving windows can lead back into this method, and IsInLayout() ends such a nested call.
        // The document is moved last, because the area left for it is known only after the bars
        // have their places.
        if (!m_manager.IsInLayout() && m_document.m_hWnd) {
            m_manager.AdjustDockingLayout(batch);
            m_document.MoveWindow(m_manager.GetClientAreaRect());
        }
    }
    // The base is not called, since it would place the main pane by its own rules and not by those
    // of the dock manager.
    void RecalcLayout(BOOL) override { AdjustDockingLayout(); }

    BOOL PreTranslateMessage(MSG* message) override {
        // Escape is swallowed only if CancelDrag() reports that it ended a drag. In other cases
        // the key goes the usual way.
        return (message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE && CZavuDockManager::CancelDrag()) ||
               CFrameWnd::PreTranslateMessage(message);
    }
    /// The document tells which command of the toolbars came last.
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
        if (code != CN_COMMAND || id < ID_BARS_NEW || id > ID_BARS_SHAPE) {
            return CFrameWnd::OnCmdMsg(id, code, extra, info);
        }
        // With info set the caller only asks whether there is a handler. The answer is TRUE, which
        // keeps the buttons enabled, but the text must not change, as no command was given.
        if (!info) {
            m_document.SetWindowText(TextFor(*this, kAdvice) + u"\r\n" + TextFor(*this, CommandTip(id)));
        }
        return TRUE;
    }
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        // Floating panes live in frames of their own, which such a message to this window does not
        // reach. It is passed on to them and then still goes to the base below.
        if (message == WM_IDLEUPDATECMDUI) {
            m_manager.SendMessageToMiniFrames(message, wParam);
        } else if (message == ROVA_CHANGEVISUALMANAGER) {
            m_manager.SendMessageToMiniFrames(message);
            m_manager.SendMessageToControlBars(message);
            // Another look can give bars and captions other sizes, so everything is arranged
            // again.
            AdjustDockingLayout();
        } else if (message == WM_DESTROY) {
            CZavuVisualManager::RemoveWindow(m_hWnd);
            // The bars are destroyed one after the other from here on, and without this each could
            // set off a new layout of those that remain.
            m_manager.m_bLayoutEnabled = false;
        } else if (message == WM_COMMAND && wParam == ID_DOCKING_MODE) {
            // Asks for the mode before the change, and the label then offers the way back: leaving
            // the markers turns the button into "Use markers". The mode is static in the manager,
            // so it applies to other docking frames too.
            const bool hadMarkers = CZavuDockManager::nDockModeGlobal & kDockSmart;
            CZavuDockManager::SetDockingMode(hadMarkers ? kDockStandard : kDockSmart);
            m_message.SetButton(TextFor(*this, hadMarkers ? u"Use markers" : u"Use the rectangle"), ID_DOCKING_MODE,
                                CZavuCaptionBar::AlignLeft, FALSE);
            return 0;
        }
        return CFrameWnd::WindowProc(message, wParam, lParam);
    }

private:
    /// From sizes at 96 dots per inch.
    static CRect Place(int left, int top, int width, int height) {
        // At 144 dots per inch a left of 40 becomes 60 and a width of 900 becomes 1350.
        const CZavuGlobalData& data = GlobalData();
        return {CPoint(data.Scale(left), data.Scale(top)), CSize(data.Scale(width), data.Scale(height))};
    }

    static constexpr LPCTSTR kAdvice = u"Drag the panes by their captions or their tabs.";

    void AddBars() {
        // Each bar uses one number both as its window identifier and as its resource, and the
        // counter moves on only in LoadToolBar(). The three resources therefore need consecutive
        // numbers from IDR_BARS_STANDARD on.
        for (UINT id = IDR_BARS_STANDARD; CZavuToolBar & bar : m_toolBars) {
            bar.Create(this, CZavuToolBar::kDefaultStyle, id);
            bar.LoadToolBar(id++);
            bar.SetWindowText(TextFor(*this, u"Tools"));
            bar.EnableDocking(CBRS_ALIGN_ANY);
            m_manager.DockControlBar(&bar);
        }
        // Both bars have to be docked already. This moves the third into the row of the second, on
        // its left.
        m_manager.DockControlBarLeftOf(&m_toolBars[2], &m_toolBars[1]);
        m_message.Create(WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS, this, 90, -1, TRUE);
        m_message.SetText(TextFor(*this, u"There are \btwo ways\b to show where a pane will go."));
        m_message.SetButton(TextFor(*this, u"Use markers"), ID_DOCKING_MODE, CZavuCaptionBar::AlignLeft, FALSE);
        m_heading.SetImage(::LoadIcon(nullptr, IDI_INFORMATION));
        m_heading.SetText(TextFor(*this, u"A heading with a \alink\a"));
        m_heading.SetButton(TextFor(*this, u"Mode"), ID_DOCKING_MODE, CZavuCaptionBar::AlignRight);
        m_heading.Create(WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS, this, 91);
    }

    void AddPanes() {
        // The identifiers run from 100 to 108. They must stay apart from 90 and 91 of the message
        // bars and 120 of the search pane, as the manager finds bars by identifier.
        for (UINT index = 0; index < m_panes.size(); ++index) {
            const auto& [name, rows] = kContents[index];
            m_panes[index].CreateWithSize(TextFor(*this, name), this, Place(0, 0, 170, 80).Size(), TRUE, 100 + index,
                                          kPaneStyle | CBRS_LEFT);
            m_panes[index].Fill(rows);
            m_panes[index].EnableDocking(CBRS_ALIGN_ANY);
            m_panes[index].recentDockInfo.m_rectFloating = Place(400, 300, 200, 160);
        }
        auto& [files, classes, properties, output, outline, toolbox, watch, stack, notes] = m_panes;
        files.DockToFrameWindow(CBRS_ALIGN_LEFT);
        classes.DockToPane(&files, kDockByCommand);
        properties.DockToFrameWindow(CBRS_ALIGN_RIGHT);
        output.DockToFrameWindow(CBRS_ALIGN_BOTTOM);
        outline.DockToFrameWindow(CBRS_ALIGN_TOP);
        toolbox.DockToFrameWindow(CBRS_ALIGN_LEFT);
        toolbox.SetAutoHideMode(TRUE, CBRS_ALIGN_LEFT, nullptr, FALSE);
        m_search.EnableVisualManagerStyle();
        m_search.Create(TextFor(*this, u"Search"), this, TRUE, MAKEINTRESOURCE(IDD_DOCKING_SEARCH),
                        kPaneStyle | CBRS_RIGHT, 120);
        Translate(m_search);
        m_search.EnableDocking(CBRS_ALIGN_ANY);
        // Takes its place from the properties pane, which therefore has to be docked before.
        m_search.DockNextToBar(&properties, CBRS_ALIGN_BOTTOM);
        // The frame reaches from 40 to 940, so a left of 960 puts this pane 20 units beside it. It
        // ends at 80 + 300 = 380, above the notes, which start at 420.
        watch.FloatControlBar(Place(960, 80, 200, 300));
        // The cast relies on CBRS_FLOAT_MULTI in kPaneStyle, which gives a floating pane a frame
        // that can hold several. The pane has to float before its frame can be asked for.
        static_cast<CZavuMultiMiniFrameWnd*>(watch.GetParentMiniFrame())
            ->InsertBeside(&stack, &watch, CBRS_ALIGN_BOTTOM);
        notes.FloatControlBar(Place(960, 420, 200, 160));
    }

    // Declared before the bars and panes, so it is constructed before them and destroyed after
    // them.
    CZavuDockManager m_manager;
    CWnd m_document;
    std::array<CZavuToolBar, 3> m_toolBars;
    CZavuCaptionBar m_message;
    CZavuCaptionBar m_heading;
    std::array<ListPane, 9> m_panes;
    CZavuDialogBar m_search;
};

// The frame is not deleted here, because a CFrameWnd deletes itself once its window is destroyed.
// It must therefore be created with new.
const ShownWindow docked(u"Docking", [](CWnd&) { (new DockingFrame)->Open(u"Docking", 0); });
const ShownWindow mirrored(u"Docking, mirrored", [](CWnd&) { (new DockingFrame)->Open(u"Docking", WS_EX_LAYOUTRTL); });

}  // namespace

}  // namespace gallery
