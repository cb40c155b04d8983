// Toolbars, menus, panes and tabs whose frame removes them while they tell it something.

#include <array>
#include <memory>

#include "platform/app/controls/Edit.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/careless/Careless.h"
#include "tools/gallery/exhibits/docking/ListPane.h"
#include "tools/gallery/exhibits/toolbars/toolbars.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"
#include "uilib/toolbars/controls/ToolbarEditBoxButton.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace gallery {

namespace {

// Sheets are numbered from here by the count of tabs. Refill stops at five, so they use 100 to 104
// and stay below the panes.
constexpr UINT kTabs = 100;
constexpr UINT kFirstPane = 110;
constexpr int kMenus = 4;

// Deletes itself when its window is gone, so it must be made with `new` and nobody else may delete
// it.
class PassingSheet : public CEdit {
    void PostNcDestroy() override { delete this; }
};

// Each bar, pane and the tab window hangs on a smart pointer that is null while the part is
// missing. The actions from AddRemovals empty these pointers or thin out the contents; Refill
// makes good what is missing and leaves the rest alone.
class CarelessBarsFrame : public Careless<CZavuFrameWnd> {
public:
    void Open(CWnd& owner) {
        // Before LoadFrame, so that the actions are in place when the window gets its first
        // messages.
        AddRemovals();
        if (LoadFrame(IDR_BARS_FRAME, WS_OVERLAPPEDWINDOW, &owner)) {
            SetWindowPos(nullptr, 0, 0, Page::Scaled(720), Page::Scaled(480), SWP_NOMOVE | SWP_NOZORDER);
            ShowWindow(SW_SHOW);
        }
    }

protected:
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
        const bool isOwn = id >= ID_BARS_NEW && id <= ID_BARS_ASK && code == CN_COMMAND;
        // The base class comes first, so real handlers still run. Answering for the other commands
        // keeps their buttons and menu items enabled, since the framework disables those that
        // nobody handles. The ids from ID_BARS_NEW to ID_BARS_ASK must stay one unbroken range for
        // this.
        return Careless::OnCmdMsg(id, code, extra, info) || isOwn;
    }
    // Serves an empty frame as well as one with gaps, and may run any number of times: each part
    // is made only if its pointer is null, and filled only if it has fallen below its least count.
    void Refill() override {
        // Has to precede any docking below, as it makes the dock bars at the frame's edges.
        EnableDocking(CBRS_ALIGN_ANY);
        if (!m_menuBar) {
            m_menuBar = std::make_unique<CZavuMenuBar>();
            m_menuBar->Create(this);
            Dock(*m_menuBar);
        } else if (m_menuBar->GetCount() < kMenus) {
            m_menuBar->RestoreOriginalState();
        }
        for (std::unique_ptr<CZavuToolBar>& bar : m_bars) {
            if (!bar) {
                bar = std::make_unique<CZavuToolBar>();
                bar->Create(this, CZavuToolBar::kDefaultStyle | CBRS_TOOLTIPS | CBRS_FLYBY | CBRS_SIZE_DYNAMIC);
                bar->SetWindowText(u"Tools");
                Dock(*bar);
            }
            // With four buttons or more a bar keeps its gaps, so several removals can pass before
            // it is filled again.
            if (bar->GetCount() < 4) {
                FillBar(*bar);
            }
            // What is removed from a bar leaves its place free until then.
            bar->RecalcLayout();
        }
        // The id moves on for panes that are still there too, so a pane made anew gets its old
        // number: the middle one is 111 each time.
        for (UINT id = kFirstPane; std::unique_ptr<ListPane> & pane : m_panes) {
            if (!pane) {
                MakePane(pane, id);
            }
            ++id;
        }
        if (!m_tabs) {
            m_tabs = std::make_unique<CZavuTabWnd>();
            // The empty rectangle will do: under AFX_IDW_PANE_FIRST the window is the frame's main
            // pane, and the RecalcLayout at the end gives it the room the bars leave.
            m_tabs->Create(CZavuTabWnd::Style3DScrolled, CRect(), this, AFX_IDW_PANE_FIRST, CZavuTabWnd::LocationTop,
                           TRUE);
            m_tabs->m_bAutoDestroy = true;
            m_tabs->EnableInPlaceEdit(TRUE);
            m_tabs->EnableActiveTabsMenu(TRUE);
        }
        // Ends only because AddSheet raises the count each time. With three tabs left, two are
        // added.
        while (m_tabs->GetTabCount() < 5) {
            AddSheet();
        }
        RecalcLayout();
    }

private:
    void Dock(CZavuToolBar& bar) {
        bar.EnableDocking(CBRS_ALIGN_ANY);
        DockControlBar(&bar, AFX_IDW_DOCKBAR_TOP);
    }
    static void FillBar(CZavuToolBar& bar) {
        bar.LoadToolBar(IDR_BARS_STANDARD);
        CMenu steps;
        steps.CreatePopupMenu();
        steps.AppendMenu(MF_STRING, ID_BARS_UNDO, u"&Typing");
        steps.AppendMenu(MF_STRING, ID_BARS_CUT, u"&Cutting");
        // The four insertions go from 0 upwards and push the loaded buttons to the right, so that
        // menu, fonts, word and colour end up at 0 to 3 in this order.
        bar.InsertButtonCopy(CZavuToolbarMenuButton(ID_BARS_SHAPE, steps.m_hMenu, -1, u"Steps"), 0);
        CZavuToolbarComboBoxButton fonts(ID_BARS_FONT, -1);
        for (const LPCTSTR name : {u"Serif", u"Sans", u"Mono"}) {
            fonts.AddItem(name);
        }
        bar.InsertButtonCopy(fonts, 1);
        bar.InsertButtonCopy(CZavuToolbarEditBoxButton(ID_BARS_WORD, -1), 2);
        bar.InsertButtonCopy(CZavuColorMenuButton(ID_BARS_COLOR, u"Colour"), 3);
        bar.EnableCustomizeButton(TRUE, ID_BARS_CUSTOMIZE, u"&Customize...");
    }
    void MakePane(std::unique_ptr<ListPane>& pane, UINT id) {
        pane = std::make_unique<ListPane>();
        pane->CreateWithSize(u"Pane", this, CSize(GlobalData().Scale(150), GlobalData().Scale(90)), TRUE, id,
                             WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | CBRS_LEFT | CBRS_FLOAT_MULTI);
        constexpr LPCTSTR kRows[] = {u"Apples", u"Pears", u"Plums"};
        pane->Fill(kRows);
        pane->EnableDocking(CBRS_ALIGN_ANY);
        // A reference to the pointer itself, so for the first pane it is the same object as
        // `pane`, already filled above.
        const std::unique_ptr<ListPane>& first = m_panes.front();
        // Of the ids 110 to 112 only 111 is odd: it joins the first pane, provided that one is
        // docked. If the first pane floats, 111 goes to the frame's side like the other two.
        if (id % 2 != 0 && first && first != pane && first->IsDocked()) {
            pane->DockToPane(first.get(), kDockByCommand);
        } else {
            DockControlBar(pane.get());
        }
    }
    void AddSheet() {
        // No pointer is kept: the sheet lives as long as its window, which is a child of the tab
        // window.
        auto* const sheet = new PassingSheet;
        sheet->Create(WS_CHILD | ES_MULTILINE, CRect(), m_tabs.get(), kTabs + m_tabs->GetTabCount());
        m_tabs->AddTab(sheet, u"Sheet");
    }

    // The actions run in no order that they could rely on, so each looks up its target afresh and
    // does nothing when an earlier one has taken it away. Those for popup menus ask for the active
    // menu and need nothing of the frame.
    void AddRemovals() {
        m_remover.Add(6, [this] {
            for (const auto& bar : m_bars) {
                // A negative index means that no button is highlighted. The return keeps it to one
                // button a call, from the first bar that has one.
                if (bar && bar->iHighlighted >= 0) {
                    bar->RemoveButton(SenderOrNeighbour(bar->iHighlighted, bar->GetCount()));
                    return;
                }
            }
        });
        m_remover.Add(6, [] {
            if (CZavuPopupMenu* const menu = CZavuPopupMenu::GetActiveMenu()) {
                menu->RemoveItem(SenderOrNeighbour(menu->GetMenuBar()->iHighlighted, menu->GetMenuItemCount()));
            }
        });
        m_remover.Add(2, [] {
            if (CZavuPopupMenu* const menu = CZavuPopupMenu::GetActiveMenu()) {
                // Takes the items but does not ask the window to close; the next action does that.
                menu->RemoveAllItems();
            }
        });
        m_remover.Add(4, [] {
            if (CZavuPopupMenu* const menu = CZavuPopupMenu::GetActiveMenu()) {
                menu->DestroyWindow();
            }
        });
        m_remover.Add(3, [this] {
            if (m_menuBar) {
                // Once fewer than `kMenus` are left, Refill restores the whole menu bar.
                m_menuBar->RemoveButton(SenderOrNeighbour(m_menuBar->iHighlighted, m_menuBar->GetCount()));
            }
        });
        m_remover.Add(6, [this] {
            if (m_tabs) {
                m_tabs->RemoveTab(SenderOrNeighbour(m_tabs->GetActiveTab(), m_tabs->GetTabCount()));
            }
        });
        m_remover.Add(2, [this] {
            if (m_tabs) {
                m_tabs->RemoveAllTabs();
            }
        });
        m_remover.Add(2, [this] {
            if (m_bars[1]) {
                m_bars[1]->RemoveAllButtons();
            }
        });
        // From here on whole objects go, not just their contents. If the one that goes is the
        // sender, its own methods are still on the stack while it is deleted. A reset of a null
        // pointer does nothing, so no test is needed.
        m_remover.Add(2, [this] { m_bars[0].reset(); });
        m_remover.Add(2, [this] { m_bars[1].reset(); });
        m_remover.Add(2, [this] { m_panes[0].reset(); });
        m_remover.Add(2, [this] { m_panes[1].reset(); });
        m_remover.Add(2, [this] { m_panes[2].reset(); });
        m_remover.Add(2, [this] { m_tabs.reset(); });
        m_remover.Add(1, [this] { m_menuBar.reset(); });
        m_remover.Add(1, [this] { DestroyWindow(); });
    }

    // Members are destroyed from the last to the first: the tabs go before the panes, then the
    // bars, then the menu bar, all while the base class of the frame still exists.
    std::unique_ptr<CZavuMenuBar> m_menuBar;
    std::array<std::unique_ptr<CZavuToolBar>, 2> m_bars;
    std::array<std::unique_ptr<ListPane>, 3> m_panes;
    std::unique_ptr<CZavuTabWnd> m_tabs;
};

// Every opening makes a frame of its own, with its own bars and removals, and the pointer is not
// kept here.
const ShownWindow carelessBars(u"Careless owner: bars and panes",
                               [](CWnd& owner) { (new CarelessBarsFrame)->Open(owner); });

}  // namespace

}  // namespace gallery
