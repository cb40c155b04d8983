// Somebody wants to see a certain row at the top, or a certain column at the edge.

#include <array>

#include "platform/app/controls/Edit.h"
#include "platform/app/controls/ListBox.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/controls/TreeCtrl.h"
#include "platform/app/frames/ScrollView.h"
#include "tests/hands/ScrollBarHands.h"
#include "tests/platform/app/TestProgram.h"

namespace {

constexpr COLORREF kThumb = RGB(205, 205, 205);

/// A table whose cells are told apart by their colours.
class Chart : public CScrollView {
    DECLARE_DYNCREATE(Chart)

public:
    static constexpr int kCell = 20;

    // Takes apart the colour that OnDraw has put together: row 3 and column 5 give 0x0305, and
    // shifting by 8 leaves 3.
    int SeenRow() { return CellAtCorner() >> 8; }
    int SeenColumn() { return CellAtCorner() & 0xFF; }

protected:
    void OnDraw(CDC* dc) override {
        CRect part;
        dc->GetClipBox(&part);
        // Rounding down begins with the cell that is partly in the clip box: a top of 50 gives row
        // 2, which reaches from 40 to 60.
        for (int row = part.top / kCell; row * kCell < part.bottom; ++row) {
            for (int column = part.left / kCell; column * kCell < part.right; ++column) {
                // The column has the low 8 bits and the row the 16 above them, so a chart can tell
                // at most 256 columns and 65,536 rows apart. The largest one below has 250 and
                // 60,000.
                dc->FillSolidRect(column * kCell, row * kCell, kCell, kCell, static_cast<COLORREF>(row << 8 | column));
            }
        }
    }

private:
    int CellAtCorner() {
        // The pixel comes from the screen, so pending painting has to be done first, or the cell
        // from before the scrolling would be read.
        UpdateWindow();
        CClientDC dc(this);
        return static_cast<int>(dc.GetPixel(0, 0));
    }
};
IMPLEMENT_DYNCREATE(Chart, CScrollView)

/// What a bar of the window's own scrolls. A wheel turns three rows.
user::Scrolled OwnBar(CWnd& window, CWnd& ground, int bar, std::function<int()> seen, int unit = 1) {
    const bool isUpright = bar == SB_VERT;
    const bool isMirrored = (window.GetExStyle() & WS_EX_LAYOUTRTL) != 0;
    CRect client;
    window.GetClientRect(&client);
    CRect place;
    window.GetWindowRect(&place);
    const int thickness = ::GetSystemMetrics(SM_CXVSCROLL);
    if (isUpright) {
        // The bar ends with the client area, which leaves out the corner where two bars meet. In a
        // mirrored window the upright bar is at the left.
        place.bottom = place.top + client.Height();
        (isMirrored ? place.right : place.left) = isMirrored ? place.left + thickness : place.right - thickness;
    } else {
        place.top = place.bottom - thickness;
        (isMirrored ? place.left : place.right) =
            isMirrored ? place.right - client.Width() : place.left + client.Width();
    }
    SCROLLINFO info{};
    window.GetScrollInfo(bar, &info);
    // The largest position the bar can reach: nMax 1999 and nPage 400 give 1600, which is 80 cells
    // of 20 pixels.
    const int end = info.nMax - static_cast<int>(info.nPage) + 1;
    constexpr int kNotch = 3;
    // Positions are handed on in rows or columns, not in the bar's own numbers. An end of 1610
    // with a unit of 20 gives 80 as last, the last whole cell, while span keeps 80.5. A page
    // smaller than one unit still counts as 1.
    return {.bar = place,
            .isUpright = isUpright,
            .isFromRight = !isUpright && isMirrored,
            .thumb = kThumb,
            .owner = ground,
            .number = std::move(seen),
            .first = 0,
            .last = end / unit,
            .span = static_cast<double>(end) / unit,
            .page = std::max(1, static_cast<int>(info.nPage) / unit),
            .notch = isUpright ? kNotch : 1000};
}

void See(user::Wish& wish, const user::Scrolled& scrolled, int wanted) {
    user::ScrollBarHands hands(wish, scrolled);
    wish.Note("wants to see " + std::to_string(wanted) + " first, of " + std::to_string(scrolled.last) +
              (scrolled.isUpright ? " rows" : " columns"));
    // Whatever this detour leaves behind, Reach has to arrive at the wanted place from there.
    if (wish.Maybe(4)) {
        hands.ThinkBetterOfIt();
    }
    hands.Reach(wanted);
}

class ScrollWishes : public testing::Test {
protected:
    ScrollWishes() {
        // It measures 600 by 500, so the largest chart, 500 by 400 at (10, 10), fits in, and its
        // corner can be read from the screen.
        ground.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(50, 50, 650, 550), nullptr, 0);
    }

    CWinApp program{u"Scrolling"};
    CWnd ground;
};

TEST_F(ScrollWishes, AViewShowsTheCellThatWasWantedInItsCorner) {
    user::TryWishes([&](user::Wish& wish) {
        // There is no delete here, because a view deletes itself when its window is destroyed. The
        // pointer must not be used after DestroyWindow.
        auto* const chart = new Chart;
        const CSize size(wish.Number(150, 500), wish.Number(150, 400));
        chart->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(CPoint(10, 10), size), &ground, 1);
        chart->ModifyStyleEx(0, wish.ExStyle());
        // 60,000 rows of 20 pixels make 1,200,000, far more than the 16 bits for a position in a
        // scroll message can hold.
        const CSize cells(wish.Pick({40, 100, 250}), wish.Pick({40, 200, 5000, 60'000}));
        constexpr int kCell = Chart::kCell;
        // Page and line are whole cells, so that steps of either kind keep a cell exactly in the
        // corner: a width of 333 gives a page of 320.
        chart->SetScrollSizes(MM_TEXT, CSize(cells.cx * kCell, cells.cy * kCell),
                              CSize(size.cx / kCell * kCell, size.cy / kCell * kCell), CSize(kCell, kCell));
        user::Pump();
        for (int times = wish.Number(1, 3); times > 0; --times) {
            const bool isRow = wish.Maybe();
            const user::Scrolled scrolled = OwnBar(
                *chart, ground, isRow ? SB_VERT : SB_HORZ,
                [&] { return isRow ? chart->SeenRow() : chart->SeenColumn(); }, kCell);
            // Scrolling one way must leave the other way where it was.
            const int other = isRow ? chart->SeenColumn() : chart->SeenRow();
            See(wish, scrolled, wish.Number(0, scrolled.last));
            EXPECT_EQ(isRow ? chart->SeenColumn() : chart->SeenRow(), other);
        }
        chart->DestroyWindow();
    });
}

/// Each kind of control with rows of its own.
struct Rows {
    // Owns the control that top looks at through a bare pointer, so top must not be called once
    // this is gone.
    std::unique_ptr<CWnd> window;
    std::function<int()> top;
};

Rows MakeRows(user::Wish& wish, CWnd& parent, const CRect& place, int count) {
    constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_VSCROLL;
    const auto nameOf = [](int row) { return CString(std::to_string(row).c_str()); };
    switch (wish.Number(1, 4)) {
        case 1: {
            auto edit = std::make_unique<CEdit>();
            edit->Create(kStyle | ES_MULTILINE | ES_AUTOVSCROLL, place, &parent, 1);
            CString text;
            for (int row = 0; row < count; ++row) {
                // The break goes before each row but the first, so there is no empty line at the
                // end and the text has exactly count lines.
                text += (row ? u"\r\n" : u"") + nameOf(row);
            }
            edit->SetWindowText(text);
            // Taken before the move, which leaves edit empty.
            CEdit* const shown = edit.get();
            return {std::move(edit), [shown] { return shown->GetFirstVisibleLine(); }};
        }
        case 2: {
            auto list = std::make_unique<CListBox>();
            // Without LBS_NOINTEGRALHEIGHT the list box would shrink to a whole number of rows.
            list->Create(kStyle | LBS_NOINTEGRALHEIGHT, place, &parent, 1);
            for (int row = 0; row < count; ++row) {
                list->AddString(nameOf(row));
            }
            CListBox* const shown = list.get();
            return {std::move(list), [shown] { return shown->GetTopIndex(); }};
        }
        case 3: {
            auto list = std::make_unique<CListCtrl>();
            list->Create(kStyle | LVS_REPORT | LVS_OWNERDATA, place, &parent, 1);
            list->InsertColumn(0, u"Number", LVCFMT_LEFT, 80);
            // With LVS_OWNERDATA the list holds a count and no items, so even 70,000 rows cost
            // nothing to fill in.
            list->SetItemCount(count);
            CListCtrl* const shown = list.get();
            return {std::move(list), [shown] { return shown->GetTopIndex(); }};
        }
        default: {
            auto tree = std::make_unique<CTreeCtrl>();
            tree->Create(kStyle, place, &parent, 1);
            for (int row = 0; row < count; ++row) {
                // A tree names its items by handle and not by number, so each one carries its row
                // as item data for top to read.
                tree->SetItemData(tree->InsertItem(nameOf(row)), static_cast<DWORD_PTR>(row));
            }
            CTreeCtrl* const shown = tree.get();
            return {std::move(tree),
                    [shown] { return static_cast<int>(shown->GetItemData(shown->GetFirstVisibleItem())); }};
        }
    }
}

TEST_F(ScrollWishes, AListOrTextShowsTheRowThatWasWantedFirst) {
    user::TryWishes([&](user::Wish& wish) {
        const CRect place(CPoint(10, 10), CSize(200, wish.Number(120, 400)));
        // 70,000 is more than a 16-bit scroll position can hold.
        const int count = wish.Maybe(40) ? 70'000 : wish.Pick({40, 100, 1000});
        const Rows rows = MakeRows(wish, ground, place, count);
        rows.window->ModifyStyleEx(0, wish.ExStyle());
        user::Pump();
        const user::Scrolled scrolled = OwnBar(*rows.window, ground, SB_VERT, rows.top);
        for (int times = wish.Number(1, 3); times > 0; --times) {
            const int wanted = wish.Number(0, scrolled.last);
            // This way takes one key press for each row, so it is kept to the short lists.
            if (count <= 100 && wish.Maybe(5)) {
                wish.Note("goes up from the end to " + std::to_string(wanted));
                rows.window->SetFocus();
                wish.Keys({VK_CONTROL, VK_END});
                // The count of steps bounds the loop: if Up did not scroll, the check below would
                // fail instead of the test running forever.
                for (int steps = count; steps > 0 && rows.top() > wanted; --steps) {
                    user::Keys({VK_UP});
                }
                EXPECT_EQ(rows.top(), wanted);
            } else {
                See(wish, scrolled, wanted);
            }
        }
        rows.window->DestroyWindow();
    });
}

}  // namespace
