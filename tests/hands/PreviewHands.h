/*
 * Works a print preview as a person would, and checks after each wish that the window shows what
 * it should. `Atlas` prints pages of cells whose colours encode page, column and row, so
 * `PreviewHands` can tell from pixels what is in view. It keeps its own account of page, zoom and
 * pairing, and compares that with the pixels, the status text and the enabled commands. An action
 * therefore has to change the account along with the window, or the next `Check` fails.
 */
#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <set>

#include "platform/app/printing/PreviewView.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/Places.h"

namespace user {

/// A cell of a page. Its colour tells which one it is.
struct PageCell {
    // Counts from 1, while columns and rows count from 0.
    int page;
    int column;
    int row;
    // Sorts by page, then column, then row. `TurnTo` and `SeeCell` rely on this when they take the
    // first of `seen_`.
    auto operator<=>(const PageCell&) const = default;
};
inline constexpr int kColumns = 6;
inline constexpr int kRows = 8;
inline constexpr int kMostPages = 12;
// The steps have to keep each part of a colour below 256: page 12 gives 199, column 5 gives 167
// and row 7 gives 175.
inline constexpr int kPageStep = 16;
inline constexpr int kColumnStep = 32;
inline constexpr int kRowStep = 24;
// Smaller than every step, so the division in `CellOf` drops it; not 0, so that black is no cell.
inline constexpr int kMark = 7;

constexpr COLORREF ColorOf(const PageCell& cell) {
    // Page 3, column 2, row 5 becomes 55, 71, 127, and dividing by 16, 32 and 24 gives 3, 2, 5
    // again.
    return RGB(cell.page * kPageStep + kMark, cell.column * kColumnStep + kMark, cell.row * kRowStep + kMark);
}
inline std::optional<PageCell> CellOf(COLORREF color) {
    const PageCell cell{GetRValue(color) / kPageStep, GetGValue(color) / kColumnStep, GetBValue(color) / kRowStep};
    // Going back to the colour rejects whatever isn't an exact match: white divides to page 15,
    // whose red would be 247 and not 255.
    return ColorOf(cell) == color ? std::optional(cell) : std::nullopt;
}
inline std::ostream& operator<<(std::ostream& out, const PageCell& cell) {
    return out << "page " << cell.page << ", column " << cell.column << ", row " << cell.row;
}

/// For `OnPrint` of a view.
inline void PaintCells(CDC* dc, const CPrintInfo& info) {
    const CRect& page = info.m_rectDraw;
    // What the divisions leave over stays unpainted at the right and bottom edges.
    const CSize size(page.Width() / kColumns, page.Height() / kRows);
    for (int row = 0; row < kRows; ++row) {
        for (int column = 0; column < kColumns; ++column) {
            dc->FillSolidRect(CRect(page.TopLeft() + CSize(column * size.cx, row * size.cy), size),
                              ColorOf({static_cast<int>(info.m_nCurPage), column, row}));
        }
    }
}

/// A view of pages with cells.
class Atlas : public CView {
public:
    explicit Atlas(int pages) : pages_(pages) {}

protected:
    // `CView` demands this override; the cells come from `OnPrint`.
    void OnDraw(CDC*) override {}
    void OnBeginPrinting(CDC*, CPrintInfo* info) override { info->SetMaxPage(static_cast<UINT>(pages_)); }
    void OnPrint(CDC* dc, CPrintInfo* info) override { PaintCells(dc, *info); }

private:
    const int pages_;
};

/// A frame of one library or the other, with an atlas in it.
template <class Frame>
class AtlasFrame : public Frame {
public:
    AtlasFrame(int pages, DWORD exStyle) : pages_(pages) {
        // Calls `OnCreateClient` before it returns, so `pages_` has to be set by then, as it is in
        // the initializer list.
        this->Create(nullptr, u"Atlas", WS_OVERLAPPEDWINDOW, CRect(20, 20, 700, 500), nullptr, nullptr, exStyle);
        status.Create(u"Static", u"", 0, CRect(), this, 1);
        this->InitialUpdateFrame(nullptr, TRUE);
        this->SetActiveWindow();
        Pump();
    }
    // Destroyed here, while the overrides of this class still apply.
    ~AtlasFrame() override { this->DestroyWindow(); }
    CWnd* GetMessageBar() override { return &status; }

    CWnd status;

private:
    BOOL OnCreateClient(LPCREATESTRUCT, CCreateContext*) override {
        return (new Atlas(pages_))->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(), this, AFX_IDW_PANE_FIRST);
    }
    // MFC frames delete themselves here. This one belongs to whoever made it, and its destructor
    // destroys the window, so that would delete it twice.
    void PostNcDestroy() override {}

    const int pages_;
};

// Refers to the windows without owning them, so they have to outlive the `PreviewHands` that
// copies this.
struct PreviewWindow {
    CFrameWnd& frame;
    CPreviewView& preview;
    const CWnd& status;  ///< where the frame tells the number of the page
    // The window to click and the place in it, as `Press` hands them to the click.
    std::function<std::pair<HWND, CPoint>(UINT command)> buttonOf;
    std::function<bool(UINT command)> isEnabled;
    bool hasLetters;  ///< on its buttons
};

/// Somebody before the preview of pages with cells, who wants to see this and that.
class PreviewHands {
public:
    // The preview has to be fresh: on page 1, with whole pages and one at a time. `pages` has to
    // match the atlas and be at most `kMostPages`, which bounds the search in `TurnTo`.
    PreviewHands(Wish& wish, const PreviewWindow& window, int pages)
        : wish_(wish), window_(window), frame_(window.frame), preview_(window.preview), pages_(pages) {}

    void SeeWhatIsWished() {
        Check();
        for (int wishes = wish_.Number(1, 6); wishes > 0; --wishes) {
            SeeSomething();
            Check();
        }
    }

private:
    void SeeSomething() {
        // Of nine numbers, two go to looking closer and two to turning pages; the other wishes get
        // one each.
        switch (wish_.Number(1, 9)) {
            case 1:
                return ChangePagesBeside();
            case 2:
                return Resize();
            case 3:
                return wish_.LookElsewhere();
            case 4:
            case 5:
                return LookCloser();
            case 6:
                return SeeCell();
            case 7:
                return SeeWholePage();
            default:
                return TurnTo(wish_.Number(1, pages_));
        }
    }

    void Check() {
        Look();
        const bool isWhole = zoom_ == 0;
        // A second page shows only beside a whole one, and only if there is one: in pairs, page 3
        // of 5 gives 3 and 4, but page 5 stands alone.
        const int last = std::min(page_ + (isWhole && isPair_ ? 1 : 0), pages_);
        std::set<int> pages;
        for (const PageCell& cell : seen_) {
            pages.insert(cell.page);
        }
        EXPECT_EQ(pages, last > page_ ? (std::set{page_, last}) : std::set{page_});
        if (isWhole) {
            // 48 cells for one page and 96 for two. The grid in `Look` has to hit each cell at
            // least once, so cells narrower than its step could be missed.
            EXPECT_EQ(std::ssize(seen_), (last - page_ + 1) * kRows * kColumns);
        }
        const std::string first = std::to_string(page_);
        EXPECT_EQ(ToUtf8(TextOf(&window_.status)),
                  last > page_ ? "Pages " + first + "-" + std::to_string(last) : "Page " + first);
        EXPECT_EQ(IsEnabled(AFX_ID_PREVIEW_NEXT), last < pages_);
        EXPECT_EQ(IsEnabled(AFX_ID_PREVIEW_PREV), page_ > 1);
        EXPECT_EQ(IsEnabled(AFX_ID_PREVIEW_ZOOMIN), zoom_ < 2);
        EXPECT_EQ(IsEnabled(AFX_ID_PREVIEW_ZOOMOUT), zoom_ > 0);
    }

    bool IsEnabled(UINT command) const { return window_.isEnabled(command); }

    /// Takes in what the window shows, when the program has come to rest.
    void Look() {
        // The order matters: queued messages first, then the update of the buttons that otherwise
        // waits for idle time, then the painting, so that the pixels read below are current.
        Pump();
        frame_.SendMessageToDescendants(WM_IDLEUPDATECMDUI, TRUE);
        preview_.UpdateWindow();
        seen_.clear();
        places_.clear();
        CRect client;
        preview_.GetClientRect(&client);
        CClientDC dc(&preview_);
        constexpr int kStep = 16;
        // Reads the middle of each square of 16 pixels. `seen_` has a cell once, `places_` has
        // every point that hit one.
        for (int y = kStep / 2; y < client.bottom; y += kStep) {
            for (int x = kStep / 2; x < client.right; x += kStep) {
                if (const auto cell = CellOf(dc.GetPixel(x, y))) {
                    seen_.insert(*cell);
                    places_.emplace_back(*cell, CPoint(x, y));
                }
            }
        }
    }
    bool IsSeen(int page) const {
        return std::ranges::any_of(seen_, [page](const PageCell& cell) { return cell.page == page; });
    }

    /// By a button or its letter.
    void Press(UINT command, int letter) {
        if (window_.hasLetters && wish_.Maybe(3)) {
            wish_.Keys({VK_MENU, letter});
        } else {
            const auto [button, place] = window_.buttonOf(command);
            wish_.Click(button, place, "button " + std::to_string(command));
        }
        Look();
    }

    void TurnTo(int page) {
        wish_.Note("wants page " + std::to_string(page));
        Look();
        for (int steps = 0; !IsSeen(page) && steps < kMostPages; ++steps) {
            // Decided anew in each round, as `page_` is read back from the window below.
            const bool isForward = page > page_;
            const bool isWhole = zoom_ == 0;
            const int way = wish_.Number(1, 6);
            if (way == 1) {
                // The page keys are tried at any zoom. End, Home, the wheel and the arrows are
                // kept to whole pages, because closer up they may move within the page; the button
                // is used instead.
                wish_.Keys({isForward ? VK_NEXT : VK_PRIOR});
            } else if (way == 2 && isWhole && (page == 1 || page == pages_)) {
                wish_.Keys({isForward ? VK_END : VK_HOME});
            } else if (way <= 3 && isWhole) {
                wish_.Note("turns the wheel");
                Wheel(preview_, MiddleOf(preview_), isForward ? -1 : 1);
            } else if (way == 4 && isWhole) {
                ClickArrow(true, isForward);
            } else {
                isForward ? Press(AFX_ID_PREVIEW_NEXT, 'N') : Press(AFX_ID_PREVIEW_PREV, 'V');
            }
            Look();
            // The lowest page in view. If no cell is seen, 0 makes the next round go forward.
            page_ = seen_.empty() ? 0 : seen_.begin()->page;
        }
        EXPECT_TRUE(IsSeen(page)) << page;
    }
    /// Of a scroll bar.
    void ClickArrow(bool isUpright, bool isForward) {
        // The scroll bars lie just outside the client area. Half a bar beyond its edge, and half a
        // bar in from the end, is within the arrow.
        const int half = ::GetSystemMetrics(SM_CXVSCROLL) / 2;
        CRect client;
        preview_.GetClientRect(&client);
        const CPoint place = isUpright ? CPoint(client.right + half, isForward ? client.bottom - half : half)
                                       : CPoint(isForward ? client.right - half : half, client.bottom + half);
        wish_.Click(preview_, place, isForward ? "the further arrow" : "the nearer arrow");
    }
    void ChangePagesBeside() {
        // Left alone when zoomed in, or when there is no second page to put beside the first.
        if (zoom_ > 0 || (pages_ == 1 && !isPair_)) {
            return;
        }
        // The letter depends on what the button would do now, so `isPair_` changes only after the
        // press.
        isPair_ ? Press(AFX_ID_PREVIEW_NUMPAGE, 'G') : Press(AFX_ID_PREVIEW_NUMPAGE, 'T');
        isPair_ = !isPair_;
    }
    void Resize() {
        const CSize size(wish_.Number(600, 900), wish_.Number(450, 700));
        wish_.Note("makes the window " + std::to_string(size.cx) + " x " + std::to_string(size.cy));
        // Page, zoom and pairing are expected to survive this; the `Check` that follows tells.
        frame_.SetWindowPos(nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER);
    }
    /// At a cell, by a click on it; or at whatever comes.
    void LookCloser() {
        if (zoom_ == 2) {
            return;
        }
        if (wish_.Maybe(4)) {
            wish_.Maybe() ? Press(AFX_ID_PREVIEW_ZOOMIN, 'I') : wish_.Keys({VK_ADD});
            ++zoom_;
            return;
        }
        Look();
        // Nobody clicks on the last pixels of a cell that are in view.
        CRect middle;
        preview_.GetClientRect(&middle);
        middle.DeflateRect(30, 30);
        std::erase_if(places_, [&middle](const auto& seen) { return !middle.PtInRect(seen.second); });
        // A copy, since the `Look` below clears `places_`.
        const auto [cell, place] = wish_.Pick(places_);
        const int width = preview_.GetSheetRect(0).Width();
        wish_.Click(preview_, place, testing::PrintToString(cell));
        ++zoom_;
        // In a pair the click may be on the second page, which then becomes the current one.
        page_ = cell.page;
        Look();
        EXPECT_TRUE(seen_.contains(cell)) << cell;
        EXPECT_GT(preview_.GetSheetRect(0).Width(), width);
    }
    void SeeWholePage() {
        while (zoom_ > 0) {
            // From the closest zoom, a click on the page goes straight back to the whole; the
            // button and the key go back one step at a time.
            if (zoom_ == 2 && wish_.Maybe(3)) {
                wish_.Click(preview_, MiddleOf(preview_), "the page");
                zoom_ = 0;
            } else {
                wish_.Maybe() ? Press(AFX_ID_PREVIEW_ZOOMOUT, 'O') : wish_.Keys({VK_SUBTRACT});
                --zoom_;
            }
        }
    }
    /// Of the page that is shown in part.
    void SeeCell() {
        const PageCell wanted{page_, wish_.Number(0, kColumns - 1), wish_.Number(0, kRows - 1)};
        wish_.Note("wants to see " + testing::PrintToString(wanted));
        Look();
        // With whole pages the cell is in view already and nothing happens. The limit ends the
        // loop if scrolling has no effect, and the check below then fails.
        for (int steps = 0; !seen_.contains(wanted) && steps < 200; ++steps) {
            const PageCell& corner = *seen_.begin();
            // Above, if every row in view comes after the wanted one: with rows 3 to 5 in view,
            // row 1 is above and row 7 below. Rows are settled before columns.
            const bool isAbove =
                std::ranges::none_of(seen_, [&](const PageCell& cell) { return cell.row <= wanted.row; });
            const bool isBelow =
                std::ranges::none_of(seen_, [&](const PageCell& cell) { return cell.row >= wanted.row; });
            if (isAbove || isBelow) {
                const int way = wish_.Number(1, 3);
                if (way == 1) {
                    wish_.Keys({isAbove ? VK_UP : VK_DOWN});
                } else if (way == 2) {
                    ClickArrow(true, isBelow);
                } else {
                    wish_.Note("turns the wheel");
                    Wheel(preview_, MiddleOf(preview_), isAbove ? 1 : -1);
                }
            } else {
                // `corner` has the leftmost column in view: if that is 2, column 4 is to the right
                // and column 1 to the left.
                const bool isToTheRight = wanted.column > corner.column;
                if (wish_.Maybe()) {
                    wish_.Keys({isToTheRight ? VK_RIGHT : VK_LEFT});
                } else {
                    // For somebody who reads from the right the arrow to click changes ends, while
                    // the keys above keep their direction.
                    ClickArrow(false, isToTheRight != wish_.Who().readsFromRight);
                }
            }
            Look();
        }
        EXPECT_TRUE(seen_.contains(wanted)) << wanted;
    }

    Wish& wish_;
    const PreviewWindow window_;
    CFrameWnd& frame_;
    CPreviewView& preview_;
    const int pages_;
    // The first page that should be in view.
    int page_ = 1;
    bool isPair_ = false;
    // 0 shows whole pages; 1 and 2 are closer.
    int zoom_ = 0;
    std::set<PageCell> seen_;
    // In client coordinates of the preview; each `Look` fills it anew.
    std::vector<std::pair<PageCell, CPoint>> places_;
};

}  // namespace user
