// Adding 200 tabs and switching among them, against Qt's tab widget: processor time from the call until it is painted.
// Pages are plain windows that fill themselves with one colour.

#include <QApplication>
#include <QTabWidget>
#include <cstdio>
#include <deque>
#include <vector>

#include "bench/ProcessorTime.h"
#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "uilib/tabs/TabWnd.h"

namespace {

constexpr int kTabs = 200;
constexpr int kRounds = 15;
constexpr int kWidth = 1600;
constexpr int kHeight = 900;

struct Times {
    std::vector<double> adding;
    std::vector<double> switching;
};

/// Jumps about, so that the strip has to scroll.
int TabOfStep(int step) {
    return step * 37 % kTabs;
}

Times MeasurePeer(int argumentCount, char** arguments) {
    QApplication application(argumentCount, arguments);
    QApplication::setStyle("Fusion");
    Times times;
    for (int round = 0; round < kRounds; ++round) {
        QTabWidget tabs;
        tabs.resize(kWidth, kHeight);
        tabs.show();
        QApplication::processEvents();
        std::vector<QWidget*> pages;
        for (int tab = 0; tab < kTabs; ++tab) {
            pages.push_back(new QWidget(&tabs));
            pages.back()->setAutoFillBackground(true);
        }
        Measure(times.adding, [&] {
            for (int tab = 0; tab < kTabs; ++tab) {
                tabs.addTab(pages[tab], QString("Document %1").arg(tab));
            }
            QApplication::processEvents();
        });
        for (int step = 1; step <= 20; ++step) {
            Measure(times.switching, [&] {
                tabs.setCurrentIndex(TabOfStep(step));
                QApplication::processEvents();
            });
        }
    }
    return times;
}

void Paint() {
    MSG message;
    while (::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
        ::DispatchMessage(&message);
    }
}

Times MeasureOurs() {
    CWinApp program(u"Tab benchmark");
    controls::RegisterStandardControls();
    const CString pageClass = AfxRegisterWndClass(0, nullptr, ::GetSysColorBrush(COLOR_WINDOW));
    const CRect whole(0, 0, kWidth, kHeight);
    Times times;
    for (int round = 0; round < kRounds; ++round) {
        CWnd frame;
        frame.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, whole, nullptr, 0);
        CZavuTabWnd tabs;
        tabs.Create(CZavuTabWnd::Style3DScrolled, whole, &frame, 1, CZavuTabWnd::LocationTop);
        Paint();
        std::deque<CWnd> pages(kTabs);
        for (CWnd& page : pages) {
            page.Create(pageClass, nullptr, WS_CHILD, CRect(), &tabs, 2);
        }
        Measure(times.adding, [&] {
            CString label;
            for (int tab = 0; tab < kTabs; ++tab) {
                label.Format(u"Document %d", tab);
                tabs.AddTab(&pages[tab], label);
            }
            Paint();
        });
        for (int step = 1; step <= 20; ++step) {
            Measure(times.switching, [&] {
                tabs.SetActiveTab(TabOfStep(step));
                Paint();
            });
        }
        frame.DestroyWindow();
    }
    return times;
}

void Report(const char* work, const std::vector<double>& peer, const std::vector<double>& ours) {
    std::printf("%-14s peer %7.2f ms  ours %7.2f ms  %5.1f times as fast\n", work, Median(peer), Median(ours),
                Median(peer) / Median(ours));
}

}  // namespace

int main(int argumentCount, char** arguments) {
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    // One after the other: a process has one application object at a time.
    const Times peer = MeasurePeer(argumentCount, arguments);
    const Times ours = MeasureOurs();
    Report("add 200 tabs", peer.adding, ours.adding);
    Report("switch", peer.switching, ours.switching);
}
