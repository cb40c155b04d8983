// Before they print, people see the pages and the spots on them that they want to see.

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <set>

#include "platform/app/core/Handlers.h"
#include "platform/app/printing/PreviewView.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/Places.h"
#include "tests/platform/app/TestProgram.h"

namespace {

/// A cell of a page. Its colour tells which one it is.
struct Spot {
    int page;
    int column;
    int row;
    auto operator<=>(const Spot&) const = default;
};
constexpr int kColumns = 6;
constexpr int kRows = 8;
constexpr int kMostPages = 12;
constexpr int kPageStep = 16;
constexpr int kColumnStep = 32;
constexpr int kRowStep = 24;
constexpr int kMark = 7;

constexpr COLORREF ColorOf(const Spot& spot) {
    return RGB(spot.page * kPageStep + kMark, spot.column * kColumnStep + kMark, spot.row * kRowStep + kMark);
}
std::optional<Spot> SpotOf(COLORREF color) {
    const Spot spot{GetRValue(color) / kPageStep, GetGValue(color) / kColumnStep, GetBValue(color) / kRowStep};
    return ColorOf(spot) == color ? std::optional(spot) : std::nullopt;
}
std::ostream& operator<<(std::ostream& out, const Spot& spot) {
    return out << "page " << spot.page << ", column " << spot.column << ", row " << spot.row;
}

class Atlas : public CView {
    DECLARE_DYNCREATE(Atlas)

public:
    static inline int pages = 1;

protected:
    void OnDraw(CDC*) override {}
    void OnBeginPrinting(CDC*, CPrintInfo* info) override { info->SetMaxPage(static_cast<UINT>(pages)); }
    void OnPrint(CDC* dc, CPrintInfo* info) override {
        const CRect page = info->m_rectDraw;
        const CSize cell(page.Width() / kColumns, page.Height() / kRows);
        for (int row = 0; row < kRows; ++row) {
            for (int column = 0; column < kColumns; ++column) {
                dc->FillSolidRect(CRect(page.TopLeft() + CSize(column * cell.cx, row * cell.cy), cell),
                                  ColorOf({static_cast<int>(info->m_nCurPage), column, row}));
            }
        }
    }
    DECLARE_MESSAGE_MAP()
};
IMPLEMENT_DYNCREATE(Atlas, CView)
BEGIN_MESSAGE_MAP(Atlas, CView)
ON_COMMAND(ID_FILE_PRINT_PREVIEW, OnFilePrintPreview)
END_MESSAGE_MAP()

class Frame : public CFrameWnd {
public:
    CWnd* GetMessageBar() override { return &status; }
    CWnd status;
};

/// Somebody before a preview.
class Reader {
public:
    explicit Reader(user::Wish& wish) : wish_(wish) {
        Atlas::pages = wish.Number(1, kMostPages);
        CCreateContext context;
        context.m_pNewViewClass = RUNTIME_CLASS(Atlas);
        frame_->Create(nullptr, u"Atlas", WS_OVERLAPPEDWINDOW, CRect(20, 20, 700, 500), nullptr, nullptr,
                       wish.ExStyle(), &context);
        frame_->status.Create(u"Static", u"", 0, CRect(), frame_, 1);
        frame_->InitialUpdateFrame(nullptr, TRUE);
        frame_->SetActiveWindow();
        user::Pump();
        frame_->SendMessage(WM_COMMAND, ID_FILE_PRINT_PREVIEW);
        preview_ = dynamic_cast<CPreviewView*>(frame_->GetActiveView());
        Look();
    }
    ~Reader() {
        frame_->DestroyWindow();
        user::Pump();
    }

    void Wish() {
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
                return SeeSpot();
            case 7:
                return SeeWholePage();
            default:
                return TurnTo(wish_.Number(1, Atlas::pages));
        }
    }

    void Check() {
        Look();
        const bool isWhole = zoom_ == 0;
        const int last = std::min(page_ + (isWhole && isPair_ ? 1 : 0), Atlas::pages);
        std::set<int> pages;
        for (const Spot& spot : seen_) {
            pages.insert(spot.page);
        }
        EXPECT_EQ(pages, last > page_ ? (std::set{page_, last}) : std::set{page_});
        if (isWhole) {
            EXPECT_EQ(std::ssize(seen_), (last - page_ + 1) * kRows * kColumns);
        }
        const std::string first = std::to_string(page_);
        EXPECT_EQ(ToUtf8(TextOf(&frame_->status)),
                  last > page_ ? "Pages " + first + "-" + std::to_string(last) : "Page " + first);
        EXPECT_EQ(IsEnabled(AFX_ID_PREVIEW_NEXT), last < Atlas::pages);
        EXPECT_EQ(IsEnabled(AFX_ID_PREVIEW_PREV), page_ > 1);
        EXPECT_EQ(IsEnabled(AFX_ID_PREVIEW_ZOOMIN), zoom_ < 2);
        EXPECT_EQ(IsEnabled(AFX_ID_PREVIEW_ZOOMOUT), zoom_ > 0);
    }

private:
    HWND Button(UINT id) const { return *frame_->GetDescendantWindow(static_cast<int>(id)); }
    bool IsEnabled(UINT id) const { return ::IsWindowEnabled(Button(id)) != FALSE; }

    /// Takes in what the window shows, when the program has come to rest.
    void Look() {
        user::Pump();
        frame_->SendMessageToDescendants(WM_IDLEUPDATECMDUI, TRUE);
        preview_->UpdateWindow();
        seen_.clear();
        places_.clear();
        CRect client;
        preview_->GetClientRect(&client);
        CClientDC dc(preview_);
        constexpr int kStep = 16;
        for (int y = kStep / 2; y < client.bottom; y += kStep) {
            for (int x = kStep / 2; x < client.right; x += kStep) {
                if (const auto spot = SpotOf(dc.GetPixel(x, y))) {
                    seen_.insert(*spot);
                    places_.emplace_back(*spot, CPoint(x, y));
                }
            }
        }
    }
    bool IsSeen(int page) const {
        return std::ranges::any_of(seen_, [page](const Spot& spot) { return spot.page == page; });
    }
    int CountOf(const Spot& spot) const {
        return static_cast<int>(std::ranges::count(places_, spot, &std::pair<Spot, CPoint>::first));
    }

    /// By a button or its letter.
    void Press(UINT id, int letter) {
        if (wish_.Maybe(3)) {
            wish_.Keys({VK_MENU, letter});
        } else {
            wish_.Click(Button(id), user::MiddleOf(Button(id)), "button " + std::to_string(id));
        }
        Look();
    }

    void TurnTo(int page) {
        wish_.Note("wants page " + std::to_string(page));
        Look();
        for (int steps = 0; !IsSeen(page) && steps < kMostPages; ++steps) {
            const bool isForward = page > page_;
            const bool isWhole = zoom_ == 0;
            const int way = wish_.Number(1, 5);
            if (way == 1) {
                wish_.Keys({isForward ? VK_NEXT : VK_PRIOR});
            } else if (way == 2 && isWhole && (page == 1 || page == Atlas::pages)) {
                wish_.Keys({isForward ? VK_END : VK_HOME});
            } else if (way <= 3 && isWhole) {
                wish_.Note("turns the wheel");
                user::Wheel(*preview_, user::MiddleOf(*preview_), isForward ? -1 : 1);
            } else {
                isForward ? Press(AFX_ID_PREVIEW_NEXT, 'N') : Press(AFX_ID_PREVIEW_PREV, 'V');
            }
            Look();
            page_ = seen_.empty() ? 0 : seen_.begin()->page;
        }
        EXPECT_TRUE(IsSeen(page)) << page;
    }
    void ChangePagesBeside() {
        if (zoom_ > 0 || (Atlas::pages == 1 && !isPair_)) {
            return;
        }
        isPair_ ? Press(AFX_ID_PREVIEW_NUMPAGE, 'G') : Press(AFX_ID_PREVIEW_NUMPAGE, 'T');
        isPair_ = !isPair_;
    }
    void Resize() {
        const CSize size(wish_.Number(600, 900), wish_.Number(450, 700));
        wish_.Note("makes the window " + std::to_string(size.cx) + " x " + std::to_string(size.cy));
        frame_->SetWindowPos(nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER);
    }
    /// At a spot, by a click on it; or at whatever comes.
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
        const auto [spot, place] = wish_.Pick(places_);
        const int former = CountOf(spot);
        wish_.Click(*preview_, place, testing::PrintToString(spot));
        ++zoom_;
        page_ = spot.page;
        Look();
        EXPECT_GE(CountOf(spot), former) << spot;
    }
    void SeeWholePage() {
        while (zoom_ > 0) {
            if (zoom_ == 2 && wish_.Maybe(3)) {
                wish_.Click(*preview_, user::MiddleOf(*preview_), "the page");
                zoom_ = 0;
            } else {
                wish_.Maybe() ? Press(AFX_ID_PREVIEW_ZOOMOUT, 'O') : wish_.Keys({VK_SUBTRACT});
                --zoom_;
            }
        }
    }
    /// Of the page that is shown in part.
    void SeeSpot() {
        const Spot wanted{page_, wish_.Number(0, kColumns - 1), wish_.Number(0, kRows - 1)};
        wish_.Note("wants to see " + testing::PrintToString(wanted));
        Look();
        for (int steps = 0; !seen_.contains(wanted) && steps < 200; ++steps) {
            const Spot& corner = *seen_.begin();
            const bool isAbove = std::ranges::none_of(seen_, [&](const Spot& spot) { return spot.row <= wanted.row; });
            const bool isBelow = std::ranges::none_of(seen_, [&](const Spot& spot) { return spot.row >= wanted.row; });
            if (isAbove || isBelow) {
                if (wish_.Maybe()) {
                    wish_.Keys({isAbove ? VK_UP : VK_DOWN});
                } else {
                    wish_.Note("turns the wheel");
                    user::Wheel(*preview_, user::MiddleOf(*preview_), isAbove ? 1 : -1);
                }
            } else {
                wish_.Keys({wanted.column < corner.column ? VK_LEFT : VK_RIGHT});
            }
            Look();
        }
        EXPECT_TRUE(seen_.contains(wanted)) << wanted;
    }

    user::Wish& wish_;
    Frame* const frame_ = new Frame;  // deletes itself
    CPreviewView* preview_ = nullptr;
    int page_ = 1;
    bool isPair_ = false;
    int zoom_ = 0;
    std::set<Spot> seen_;
    std::vector<std::pair<Spot, CPoint>> places_;
};

TEST(PreviewWishes, ThePagesAndSpotsAreSeenThatWereWanted) {
    // No server answers there, whatever printers the machine has.
    ::setenv("CUPS_SERVER", "/nonexistent/socket", 1);
    TestProgram program;
    const auto fulfil = [](user::Wish& wish) {
        Reader reader(wish);
        reader.Check();
        for (int wishes = wish.Number(1, 6); wishes > 0; --wishes) {
            reader.Wish();
            reader.Check();
        }
    };
    user::TryWishes(fulfil, 100);
}

}  // namespace
