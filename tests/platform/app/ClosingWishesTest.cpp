// Whatever windows and documents somebody closes, and in whatever order: nothing that was changed goes without his
// word, and he isn't asked about what stays.

#include <set>

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "platform/app/frames/View.h"
#include "platform/app/mdi/MDIChildWnd.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/platform/app/res/resource.h"

namespace {

/// Its title tells which one a question is about.
class Paper : public CDocument {
    DECLARE_DYNCREATE(Paper)

public:
    // Together with the destructor this keeps `open` equal to the papers that exist, in the order
    // of their making.
    Paper() { open.push_back(this); }
    ~Paper() override {
        std::erase(open, this);
        // Looks at the last moment of a paper, whichever way it came to its end. Changes may go
        // only if they were saved, which clears the flag, or if the answer was No for this title.
        isAnyLost |= IsModified() && !givenUp.contains(m_strTitle);
    }
    // Stands in for saving to a file: the paper counts as unchanged from then on, and TRUE lets
    // the closing go on.
    BOOL DoSave(LPCTSTR) override {
        SetModifiedFlag(FALSE);
        return TRUE;
    }

    static inline std::vector<Paper*> open;
    static inline std::set<CString> givenUp;
    static inline bool isAnyLost = false;
};
IMPLEMENT_DYNCREATE(Paper, CDocument)

class PaperView : public CView {
    DECLARE_DYNCREATE(PaperView)
    void OnDraw(CDC*) override {}
};
IMPLEMENT_DYNCREATE(PaperView, CView)

/// Docked or floating, with a view in it.
class Pane : public CWnd {
public:
    Pane(CFrameWnd* frame, bool isDocked, CDocument* document) {
        const CRect place(0, 0, 90, 90);
        // A docked pane is a child within the frame, a floating one a popup that the frame owns.
        CreateEx(0, nullptr, nullptr, isDocked ? WS_CHILD | WS_VISIBLE : WS_POPUP | WS_VISIBLE, place, frame, 0);
        CCreateContext context;
        context.m_pCurrentDoc = document;
        auto* const view = new PaperView;  // deletes itself
        view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, place, this, 1, &context);
    }

protected:
    // Nobody keeps a pointer to a pane, so it frees itself when its window is gone.
    void PostNcDestroy() override { delete this; }
};

/// Null: it shows in panes alone.
CMDIChildWnd* AnyFrameOf(const CDocument* document) {
    // `GetNextView` moves the position on. A view in a pane has the main window as its frame,
    // which the cast turns down, so the search goes on to the next view.
    for (POSITION next = document ? document->GetFirstViewPosition() : nullptr; next;) {
        if (auto* const frame = dynamic_cast<CMDIChildWnd*>(document->GetNextView(next)->GetParentFrame())) {
            return frame;
        }
    }
    return nullptr;
}

/// Answers at random, and keeps in mind what was said.
class Owner : public CWinApp {
public:
    Owner() : CWinApp(u"Closing") {}

    // Takes the place of the real box, so no window opens and the closing gets its answer at once.
    int DoMessageBox(LPCTSTR text, UINT, UINT) override {
        // No stands twice, to make it likelier than the others.
        const int answer = wish->Pick({IDYES, IDNO, IDNO, IDCANCEL});
        wish->Note("answers " + std::to_string(answer) + " to", text);
        // Cuts the title out of the question: "Save changes to 7?" loses its first 16 characters
        // and then all from the question mark, which leaves "7".
        const CString title = CString(text).Mid(CString(u"Save changes to ").GetLength()).SpanExcluding(u"?");
        // The set is emptied before each step, so a second question about the same title within
        // one step fails here.
        EXPECT_TRUE(asked.insert(title).second) << "twice";
        hasCancelled |= answer == IDCANCEL;
        if (answer == IDNO) {
            Paper::givenUp.insert(title);
        }
        return answer;
    }

    // Belongs to the running round, and has to be set before anything can ask a question.
    user::Wish* wish = nullptr;
    std::set<CString> asked;
    bool hasCancelled = false;
};

CMDIFrameWnd* NewMainWindow() {
    auto* const frame = new CMDIFrameWnd;  // deletes itself
    frame->LoadFrame(IDR_MAIN);
    frame->ShowWindow(SW_SHOW);
    return frame;
}

TEST(ClosingWishes, NothingThatWasChangedGoesWithoutAWord) {
    Owner program;
    auto* const kind =
        new CMultiDocTemplate(IDR_NOTE, RUNTIME_CLASS(Paper), RUNTIME_CLASS(CMDIChildWnd), RUNTIME_CLASS(PaperView));
    program.AddDocTemplate(kind);
    user::TryWishes([&](user::Wish& wish) {
        program.wish = &wish;
        std::vector<CMDIFrameWnd*> windows = {NewMainWindow()};
        program.m_pMainWnd = windows.front();
        int number = 0;
        // Gives a document one more child window, in any of the main windows. It serves new
        // documents and those that already have a window.
        const auto show = [&](CDocument* document) {
            CFrameWnd* const frame = kind->CreateNewFrame(document, wish.Pick(windows));
            kind->InitialUpdateFrame(frame, document);
        };
        // Ends early once the last main window is closed, as `m_pMainWnd` is null then.
        for (int step = 0; step < 14 && program.m_pMainWnd; ++step) {
            Paper::givenUp.clear();
            program.asked.clear();
            program.hasCancelled = false;
            // A copy, since closing takes papers out of `open`; it is compared with what is left
            // after a Cancel.
            const std::vector<Paper*> before = Paper::open;
            Paper* const paper = before.empty() ? nullptr : wish.Pick(before);
            CMDIChildWnd* const child = AnyFrameOf(paper);
            // Without a paper there is nothing to change or close, so a new one is begun.
            const int choice = paper ? wish.Number(1, 10) : 1;
            if (choice <= 2) {
                CDocument* const fresh = kind->CreateNewDocument();
                CString title;
                // The number only grows within a round, so titles are unique, and the sets of
                // titles can tell the papers apart.
                title.Format(u"%d", ++number);
                wish.Note("begins", title);
                show(fresh);
                fresh->SetTitle(title);
            } else if (choice <= 4) {
                wish.Note("changes", paper->GetTitle());
                paper->SetModifiedFlag();
            } else if (choice == 5) {
                wish.Note("has one more window of", paper->GetTitle());
                show(paper);
            } else if (choice == 6) {
                wish.Note("has a pane with", paper->GetTitle());
                new Pane(wish.Pick(windows), wish.Maybe(), paper);
            } else if (choice <= 8 && child) {
                const bool isWindow = wish.Maybe();
                wish.Note(isWindow ? "closes a window of" : "closes", paper->GetTitle());
                // WM_CLOSE is meant for this one window, the command for the document with all its
                // windows.
                isWindow ? child->SendMessage(WM_CLOSE) : child->SendMessage(WM_COMMAND, ID_FILE_CLOSE);
            } else if (windows.size() == 1 && !wish.Maybe(4)) {
                wish.Note("opens a second main window");
                windows.push_back(NewMainWindow());
            } else {
                // The handle is kept because the frame object deletes itself with its window, and
                // the pointer mustn't be used to find out whether it is still there.
                const HWND window = windows.back()->m_hWnd;
                wish.Note("closes main window", CString(std::to_string(windows.size()).c_str()));
                windows.back()->SendMessage(WM_CLOSE);
                if (!::IsWindow(window)) {
                    windows.pop_back();
                }
                // A main window stays if and only if some question was answered with Cancel.
                EXPECT_EQ(::IsWindow(window) != FALSE, program.hasCancelled);
                program.m_pMainWnd = windows.empty() ? nullptr : windows.front();
            }
            // Lets waiting messages run first, so that the checks see the finished state.
            user::Pump();
            // Also resets the flag, so that a loss is reported for the step in which it happened
            // and not again later.
            EXPECT_FALSE(std::exchange(Paper::isAnyLost, false)) << "lost";
            if (program.hasCancelled) {
                // One Cancel keeps every paper, even those for which the answer before it was Yes
                // or No.
                EXPECT_EQ(Paper::open, before) << "he wants to stay";
                continue;
            }
            // Without a Cancel, whatever was asked about must be gone: if a paper still shows in
            // another window, there was no reason to ask.
            for (const Paper* const left : Paper::open) {
                EXPECT_FALSE(program.asked.contains(left->GetTitle())) << "it stays";
            }
        }
        // The windows are now destroyed without questions. Papers that were still marked as
        // changed would count as lost and fail the next round.
        for (Paper* const left : std::vector(Paper::open)) {
            left->SetModifiedFlag(FALSE);
        }
        program.m_pMainWnd = nullptr;
        for (CMDIFrameWnd* const window : windows) {
            window->DestroyWindow();
        }
        user::Pump();
        // A paper has to go with its last view. One left over would also turn up in the next
        // round, since `open` is static.
        EXPECT_TRUE(Paper::open.empty());
    });
}

}  // namespace
