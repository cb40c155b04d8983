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
#include "uilib/themes/looks/2007/VisualManager2007.h"

namespace {

constexpr int kControls = 200;
constexpr int kRounds = 21;
constexpr int kColumns = 10;
const CSize kCell(100, 30);

/// `prepare` runs before each round, outside the time.
template <class Prepare, class Work>
double MedianTime(Prepare prepare, Work work) {
    std::vector<double> times;
    for (int round = 0; round < kRounds; ++round) {
        prepare();
        const std::clock_t start = std::clock();
        work();
        times.push_back(1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    }
    std::ranges::sort(times);
    return times[kRounds / 2];
}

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
    const auto classic = [] { CZavuVisualManager::SetManagerClass(nullptr); };
    const auto skinned = [] { CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(CZavuVisualManager2007)); };
    const double loading = MedianTime(classic, skinned);

    CWnd frame;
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
    const double change = MedianTime(classic, skinned);
    CZavuVisualManager::RemoveWindow(frame);
    frame.DestroyWindow();

    std::printf("load a style   %7.2f ms\n", loading);
    std::printf("repaint        classic %7.2f ms  skins %7.2f ms  %4.1f times as long\n", plainPainting, skinPainting,
                skinPainting / plainPainting);
    std::printf("change         peer %7.2f ms  ours %7.2f ms with loading, %7.2f ms without  %4.1f times as fast\n",
                peer, change, change - loading, peer / (change - loading));
}
