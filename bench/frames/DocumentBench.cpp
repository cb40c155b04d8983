// Opening 100 tabbed documents and switching among them, against Qt's MDI area: processor time from the call until it
// is painted. A document is a child frame around a plain window that fills itself with one colour.

#include <QApplication>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <algorithm>
#include <cstdio>
#include <deque>
#include <vector>

#include "bench/ProcessorTime.h"
#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"

namespace {

// Runs one sequence of work on two workspaces, Peer with Qt's widgets and Ours with the own
// frames, which Measure() reaches through the same three methods: Open, Activate and Paint. Each
// round builds a new workspace, times the opening of all documents as one sample and then each
// switch as a sample of its own. The medians of both sides are printed side by side; no factor is
// demanded.
constexpr int kDocuments = 100;
constexpr int kRounds = 7;
constexpr int kSwitches = 20;
// Shares no divisor with 100, so the 20 steps reach 20 different documents: 37, 74, 11, 48 and so
// on up to 40. Document 99, opened last, is not among them, so each step changes to another
// document.
constexpr int kStride = 37;
constexpr CSize kSize(1600, 900);

/// Milliseconds, in the order of their size.
struct Series {
    template <class Work>
    void Add(Work work) {
        const double time = ProcessorTime(work);
        // Inserting at the upper bound keeps the list sorted, which Median() relies on. It happens
        // after the measurement and does not count.
        times.insert(std::ranges::upper_bound(times, time), time);
    }
    // Needs at least one sample. Of 7 openings it takes the fourth, of 140 switches the 71st, the
    // upper of the two in the middle.
    double Median() const { return times[times.size() / 2]; }

    std::vector<double> times;
};

/// `Workspace` opens a document, activates one, and paints.
template <class Workspace>
void Measure(Series& opening, Series& switching) {
    for (int round = 0; round < kRounds; ++round) {
        // Built and painted before the clock starts, so the empty workspace does not count as part
        // of opening.
        Workspace workspace;
        workspace.Paint();
        opening.Add([&] {
            for (int document = 0; document < kDocuments; ++document) {
                workspace.Open(document);
            }
            workspace.Paint();
        });
        for (int step = 1; step <= kSwitches; ++step) {
            switching.Add([&] {
                workspace.Activate(step * kStride % kDocuments);
                workspace.Paint();
            });
        }
    }
}

struct Peer {
    Peer() {
        area.setViewMode(QMdiArea::TabbedView);
        area.resize(kSize.cx, kSize.cy);
        area.show();
    }
    void Open(int number) {
        auto* const page = new QWidget;
        page->setAutoFillBackground(true);
        page->setWindowTitle(QString("Document %1").arg(number));
        children.push_back(area.addSubWindow(page));
        children.back()->show();
    }
    void Activate(int number) { area.setActiveSubWindow(children[number]); }
    static void Paint() { QApplication::processEvents(); }

    QMdiArea area;
    // Not owned here: the area owns its subwindows and deletes them with itself.
    std::vector<QMdiSubWindow*> children;
};

struct Ours {
    Ours() {
        frame->Create(nullptr, u"Documents", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, CRect(CPoint(), kSize));
        frame->GetClientArea().SwitchMDITabGroups(TRUE, {});
        frame->ShowWindow(SW_SHOW);
    }
    // The body runs before the members are destroyed, so the objects in `pages` still exist while
    // their windows go down with the frame.
    ~Ours() { frame->DestroyWindow(); }
    void Open(int number) {
        CString title;
        title.Format(u"Document %d", number);
        CZavuMDIChildWnd* const child = children.emplace_back(new CZavuMDIChildWnd);
        child->Create(nullptr, title, WS_CHILD | WS_OVERLAPPEDWINDOW, CFrameWnd::rectDefault, frame);
        pages.emplace_back().Create(pageClass, nullptr, WS_CHILD | WS_VISIBLE, CRect(), child, AFX_IDW_PANE_FIRST);
        child->InitialUpdateFrame(nullptr, TRUE);
    }
    void Activate(int number) { children[number]->MDIActivate(); }
    static void Paint() {
        MSG message;
        while (::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
            ::DispatchMessage(&message);
        }
    }

    const CString pageClass = AfxRegisterWndClass(0, nullptr, ::GetSysColorBrush(COLOR_WINDOW));
    CZavuMDIFrameWnd* frame = new CZavuMDIFrameWnd;
    std::vector<CZavuMDIChildWnd*> children;
    // A deque, since emplace_back() leaves earlier elements where they are; the windows already
    // created belong to objects that must not move.
    std::deque<CWnd> pages;
};

}  // namespace

int main(int argumentCount, char** arguments) {
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    // Index 0 holds the opening, 1 the switching, as the loop that prints expects.
    Series peer[2];
    Series ours[2];
    // One after the other: a process has one application object at a time.
    {
        const QApplication application(argumentCount, arguments);
        QApplication::setStyle("Fusion");
        Measure<Peer>(peer[0], peer[1]);
    }
    const CWinApp program(u"Document benchmark");
    controls::RegisterStandardControls();
    Measure<Ours>(ours[0], ours[1]);
    for (const int work : {0, 1}) {
        std::printf("%-18s peer %7.2f ms  ours %7.2f ms  %5.1f times as fast\n",
                    work == 0 ? "open 100 documents" : "switch", peer[work].Median(), ours[work].Median(),
                    peer[work].Median() / ours[work].Median());
    }
}
