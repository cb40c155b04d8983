// A ribbon, a grid and a planner whose owners remove them while they tell something.

#include <memory>

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/careless/Careless.h"
#include "tools/gallery/exhibits/grid/Orders.h"
#include "tools/gallery/exhibits/planner/Diary.h"
#include "tools/gallery/exhibits/ribbon/EditorRibbon.h"
#include "tools/gallery/exhibits/ribbon/resource.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"
#include "uilib/ribbon/galleries/RibbonPaletteButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace gallery {

namespace {

/// Beside each other, with the owner of both around them.
class CarelessDesk : public Careless<CWnd> {
public:
    // Destroyed here and not in a base destructor, as the messages sent on the way still pass
    // through the overrides of this class and find its members alive.
    ~CarelessDesk() override { DestroyWindow(); }
    BOOL Create(CWnd* parent) {
        // The removals only capture `this` and look at the members when they run, so they can be
        // added before there is a window. The remover sleeps until the first refill by timer has
        // ended.
        AddRemovals();
        return CWnd::Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, CRect(), parent,
                            AFX_IDW_PANE_FIRST);
    }

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        const LRESULT result = Careless::WindowProc(message, wParam, lParam);
        // The base has gone first, so the handle is looked at again here: without a window there
        // is no client area to share out.
        if (message == WM_SIZE && m_hWnd) {
            Arrange();
        }
        return result;
    }
    // Brings back just what is missing, so it can run at creation and again on every tick of the
    // timer. The remover sleeps meanwhile, otherwise the messages caused by the filling could take
    // away what is being filled.
    void Refill() override {
        constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_BORDER;
        if (!m_grid) {
            m_grid = std::make_unique<CZavuGridCtrl>();
            m_grid->m_Options.groupByBox = m_grid->m_Options.rowHeader = true;
            m_grid->Create(kStyle, CRect(), this, 1);
            m_grid->EnableFilterBar(TRUE, u"Contains");
        }
        // Rows without columns are of no use, so they go before columns and orders are filled in
        // together.
        if (m_grid->GetColumnCount() == 0) {
            m_grid->RemoveAllRows();
            FillOrders(*m_grid, 40);
        }
        // A grid that kept its columns is only topped up. With 13 rows left, seven are added, each
        // made from the index it is about to get.
        while (m_grid->GetRowCount() < 20) {
            m_grid->AddRow(MakeOrder(*m_grid, m_grid->GetRowCount()));
        }
        m_grid->AdjustLayout();
        if (!m_planner) {
            m_planner = std::make_unique<CZavuPlannerManagerCtrl>();
            m_planner->Create(kStyle, CRect(), this, 2);
            Dress(*m_planner);
            m_secretary = std::make_unique<Secretary>(*m_planner);
        }
        // One or two appointments left over are removed first, so that filling the diary again
        // does not put them in twice.
        if (m_planner->GetQueryAppointmentsCount() < 3) {
            m_planner->RemoveAllAppointments();
            FillDiary(*m_planner);
        }
        Arrange();
    }

private:
    // Each control gets half of the width, rounded down: 801 pixels give 400 to each. If one of
    // them is gone, its half stays empty until the next refill, which ends by calling this again.
    void Arrange() {
        CRect client;
        GetClientRect(&client);
        const int middle = client.Width() / 2;
        if (m_grid) {
            m_grid->SetWindowPos(nullptr, 0, 0, middle, client.Height(), SWP_NOZORDER | SWP_NOACTIVATE);
        }
        if (m_planner) {
            m_planner->SetWindowPos(nullptr, middle, 0, middle, client.Height(), SWP_NOZORDER | SWP_NOACTIVATE);
        }
    }
    // The shares add up to 19, so six removals in 19 take a single row and two in 19 the whole
    // grid. An earlier removal may have taken the control already, hence the null checks in those
    // that use one.
    void AddRemovals() {
        m_remover.Add(6, [this] {
            CZavuGridRow* const current = m_grid ? m_grid->GetCurSel() : nullptr;
            // Without a current row this is -1. SenderOrNeighbour then tries -2, -1 or 0, which
            // gives the last row two times out of three and otherwise the first. The check for a
            // positive count keeps its result within the grid.
            const int row = current ? m_grid->FindRow(current) : -1;
            if (m_grid && m_grid->GetRowCount() > 0) {
                m_grid->RemoveRowAt(SenderOrNeighbour(row, m_grid->GetRowCount()));
            }
        });
        m_remover.Add(2, [this] {
            if (m_grid) {
                m_grid->RemoveAllRows();
            }
        });
        m_remover.Add(1, [this] {
            if (m_grid) {
                m_grid->RemoveAllColumns();
            }
        });
        m_remover.Add(4, [this] {
            if (m_planner) {
                m_planner->RemoveSelectedAppointments();
            }
        });
        m_remover.Add(2, [this] {
            if (m_planner) {
                m_planner->RemoveAllAppointments();
            }
        });
        m_remover.Add(2, [this] { m_grid.reset(); });
        m_remover.Add(2, [this] {
            // The secretary was made from the planner, so it has to go before it.
            m_secretary.reset();
            m_planner.reset();
        });
    }

    std::unique_ptr<CZavuGridCtrl> m_grid;
    std::unique_ptr<CZavuPlannerManagerCtrl> m_planner;
    // Declared after the planner, and therefore destroyed before it when the desk itself goes.
    std::unique_ptr<Secretary> m_secretary;
};

// The outer owner: it loses parts of the ribbon, whole bars, the desk or itself. The desk inside
// has a remover of its own, so either of them can remove something while the other is passing on a
// message.
class CarelessRibbonFrame : public Careless<CZavuFrameWnd> {
public:
    // LoadFrame sends WM_CREATE, so the first Refill has already made the desk and the bars by the
    // time the frame gets its size and is shown.
    void Open(CWnd& owner) {
        AddRemovals();
        if (LoadFrame(IDR_SKETCH_FRAME, WS_OVERLAPPEDWINDOW, &owner)) {
            SetWindowPos(nullptr, 0, 0, Page::Scaled(1000), Page::Scaled(700), SWP_NOMOVE | SWP_NOZORDER);
            ShowWindow(SW_SHOW);
        }
    }

protected:
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
        // Commands from ID_SKETCH_SAMPLE upwards count as handled although nothing is done for
        // them. MFC asks in the same way whether a command has a handler, and disables its button
        // if not.
        const bool isOwn = id >= ID_SKETCH_SAMPLE && code == CN_COMMAND;
        // The base call stands on the left on purpose: after a true `isOwn` the `||` would skip
        // it, and the remover would not be told.
        return Careless::OnCmdMsg(id, code, extra, info) || isOwn;
    }
    void Refill() override {
        if (!m_desk) {
            m_desk = std::make_unique<CarelessDesk>();
            m_desk->Create(this);
        }
        // Has to come before CountElements and FillRibbon below, which use the ribbon without a
        // null check.
        if (!m_ribbon) {
            m_ribbon = std::make_unique<CZavuRibbonBar>();
            m_ribbon->Create(this);
            AddControlBar(m_ribbon.get());
        }
        if (!m_statusBar) {
            m_statusBar = std::make_unique<CZavuRibbonStatusBar>();
            m_statusBar->Create(this);
            AddControlBar(m_statusBar.get());
        }
        // Single gaps stay until fewer than 25 elements are left in all categories together. At 24
        // everything is thrown away and filled anew, so that nothing appears twice.
        if (CountElements() < 25) {
            m_ribbon->RemoveAllCategories();
            FillRibbon(*m_ribbon);
        }
        // One element stands for the whole bar: if it is missing, the bar is taken to be empty.
        if (!m_statusBar->FindElement(ID_SKETCH_STATUS)) {
            FillStatusBar(*m_statusBar);
        }
        RecalcLayout();
    }

private:
    std::size_t CountElements() const {
        CZavuRibbonElements elements;
        for (int index = 0; index < m_ribbon->GetCategoryCount(); ++index) {
            m_ribbon->GetCategory(index)->GetElements(elements);
        }
        return elements.size();
    }
    /// Null: there is none.
    CZavuRibbonCategory* GetCategory() const { return m_ribbon ? m_ribbon->GetActiveCategory() : nullptr; }
    /// Of the panel under the mouse. -1: there is none.
    int GetPanel() const {
        const CZavuRibbonCategory* const category = GetCategory();
        // A missing category ends the loop before its first round, which leads to -1 as well.
        for (int index = 0; category && index < category->GetPanelCount(); ++index) {
            if (category->GetPanel(index)->IsHighlighted()) {
                return index;
            }
        }
        return -1;
    }
    // Hands the first element of the active category that is of this type and is highlighted or
    // dropped down to `remove`; without one nothing happens. The type must be named by the caller,
    // as it cannot be deduced from a lambda.
    template <class Element>
    void ForSender(void (*remove)(Element&)) const {
        CZavuRibbonElements elements;
        if (const CZavuRibbonCategory* const category = GetCategory()) {
            const_cast<CZavuRibbonCategory*>(category)->GetElements(elements);
        }
        const auto isAtWork = [](CZavuBaseRibbonElement* element) {
            return dynamic_cast<Element*>(element) && (element->IsHighlighted() || element->IsDroppedDown());
        };
        if (const auto found = std::ranges::find_if(elements, isAtWork); found != elements.end()) {
            // The search has already tested the type, so the cast to a reference does not throw.
            remove(dynamic_cast<Element&>(**found));
        }
    }
    // The shares add up to 42, and 24 of them go to what is likely to be in use: a button's menu,
    // a group, a palette and an open popup menu. Whole bars, the desk and the frame have one each.
    void AddRemovals() {
        m_remover.Add(4, [this] {
            if (CZavuRibbonCategory* const category = GetCategory()) {
                category->RemovePanel(SenderOrNeighbour(GetPanel(), category->GetPanelCount()));
            }
        });
        m_remover.Add(4, [this] {
            CZavuRibbonCategory* const category = GetCategory();
            // The panel is dereferenced below, so there has to be one: for a count of zero
            // SenderOrNeighbour gives -1.
            if (category && category->GetPanelCount() > 0) {
                category->GetPanel(SenderOrNeighbour(GetPanel(), category->GetPanelCount()))->RemoveAll();
            }
        });
        m_remover.Add(6, [this] { ForSender<CZavuRibbonButton>([](auto& button) { button.RemoveAllSubItems(); }); });
        m_remover.Add(6, [this] { ForSender<CZavuRibbonButtonsGroup>([](auto& group) { group.RemoveAll(); }); });
        m_remover.Add(6, [this] { ForSender<CZavuRibbonPaletteButton>([](auto& palette) { palette.Clear(); }); });
        m_remover.Add(6, [] {
            if (CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu()) {
                popup->DestroyWindow();
            }
        });
        m_remover.Add(3, [this] {
            if (m_ribbon) {
                m_ribbon->RemoveCategory(
                    SenderOrNeighbour(m_ribbon->GetCategoryIndex(GetCategory()), m_ribbon->GetCategoryCount()));
            }
        });
        m_remover.Add(1, [this] {
            if (m_ribbon) {
                m_ribbon->RemoveAllCategories();
            }
        });
        m_remover.Add(2, [this] {
            if (m_statusBar) {
                m_statusBar->RemoveAll();
            }
        });
        m_remover.Add(1, [this] { m_ribbon.reset(); });
        m_remover.Add(1, [this] { m_statusBar.reset(); });
        m_remover.Add(1, [this] { m_desk.reset(); });
        // Final, unlike the others: the refill timer goes with the window, so nothing brings the
        // frame back.
        m_remover.Add(1, [this] { DestroyWindow(); });
    }

    std::unique_ptr<CarelessDesk> m_desk;
    std::unique_ptr<CZavuRibbonBar> m_ribbon;
    std::unique_ptr<CZavuRibbonStatusBar> m_statusBar;
};

// Each call makes another frame with `new`, and nothing here keeps the pointer.
const ShownWindow carelessRibbon(u"Careless owner: ribbon and grid",
                                 [](CWnd& owner) { (new CarelessRibbonFrame)->Open(owner); });

}  // namespace

}  // namespace gallery
