// Loading a style, repainting 200 controls with skins against the classic look, and changing their look against Qt's
// widgets changing their style: processor time until all is painted.

#include <QApplication>
#include <QCheckBox>
#include <QPushButton>
#include <algorithm>
#include <cstdio>
#include <ctime>
#include <deque>
#include <vector>

#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"

namespace {

constexpr int kControls = 200;
constexpr int kRounds = 21;
constexpr int kColumns = 10;
const CSize kCell(100, 30);

/// `prepare` runs before each round, outside the time. With `start` the time begins when the work has set that.
template <class Prepare, class Work>
double MedianTime(Prepare prepare, Work work, const std::clock_t* start = nullptr) {
    std::vector<double> times;
    for (int round = 0; round < kRounds; ++round) {
        prepare();
        const std::clock_t before = std::clock();
        work();
        times.push_back(1000.0 * static_cast<double>(std::clock() - (start ? *start : before)) / CLOCKS_PER_SEC);
    }
    std::ranges::sort(times);
    return times[kRounds / 2];
}

/// Notes when a new look has been loaded and the windows are about to follow it.
class Frame : public CWnd {
public:
    std::clock_t loaded = 0;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == ROVA_CHANGEVISUALMANAGER) {
            loaded = std::clock();
        }
        return CWnd::WindowProc(message, wParam, lParam);
    }
};

CRect PlaceOf(int control) {
    return {CPoint(control % kColumns * kCell.cx, control / kColumns * kCell.cy), kCell - CSize(4, 4)};
}

double MeasurePeer(int argumentCount, char** arguments) {
    const QApplication program(argumentCount, arguments);
    QWidget window;
    for (int i = 0; i < kControls; ++i) {
        QAbstractButton* const button =
            i % 2 ? static_cast<QAbstractButton*>(new QCheckBox(&window)) : new QPushButton(&window);
        button->setText("Control");
        button->setGeometry(PlaceOf(i).left, PlaceOf(i).top, PlaceOf(i).Width(), PlaceOf(i).Height());
    }
    window.show();
    const auto change = [](const char* style) {
        QApplication::setStyle(style);
        QApplication::processEvents();
    };
    return MedianTime([&] { change("Windows"); }, [&] { change("Fusion"); });
}

}  // namespace

int main(int argumentCount, char** arguments) {
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    // One after the other: a process has one application object at a time.
    const double peer = MeasurePeer(argumentCount, arguments);

    CWinApp program(u"Look benchmark");
    controls::RegisterStandardControls();
    const auto classic = [&program] {
        CZavuVisualManager::SetManagerClass(nullptr);
        // Between two changes a program rests, and tidies up.
        for (LONG count = 0; program.OnIdle(count); ++count) {
        }
    };
    const auto skinned = [] { CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(CZavuVisualManager2007)); };
    const double loading = MedianTime(classic, skinned);

    Frame frame;
    frame.CreateEx(0, AfxRegisterWndClass(0, nullptr, ::GetSysColorBrush(COLOR_BTNFACE)), nullptr,
                   WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, PlaceOf(0) | PlaceOf(kControls - 1), nullptr, 0);
    CZavuVisualManager::AddWindow(frame);
    std::deque<CZavuButton> buttons(kControls);
    for (int i = 0; i < kControls; ++i) {
        buttons[i].m_bVisualManagerStyle = true;
        buttons[i].Create(u"Control", WS_CHILD | WS_VISIBLE | (i % 2 ? BS_AUTOCHECKBOX : BS_PUSHBUTTON), PlaceOf(i),
                          &frame, i);
    }
    const auto repaint = [&] {
        frame.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    };
    const double plainPainting = MedianTime(classic, repaint);
    const double skinPainting = MedianTime(skinned, repaint);
    const double change = MedianTime(classic, skinned, &frame.loaded);
    CZavuVisualManager::RemoveWindow(frame);
    frame.DestroyWindow();

    std::printf("load a style   %7.2f ms\n", loading);
    std::printf("repaint        classic %7.2f ms  skins %7.2f ms  %4.1f times as long\n", plainPainting, skinPainting,
                skinPainting / plainPainting);
    std::printf("change         peer %7.2f ms  ours %7.2f ms  %4.1f times as fast\n", peer, change, peer / change);
}
