/*
 * Builds a main window with empty panes and toolbars and times resizing it and restoring its
 * layout. MeasurePeer paints it once and saves its state before the clock starts, then has MeanOf
 * repeat each work. The counts, Times and MeanOf serve both sides of the comparison, which keeps
 * the two alike.
 */
#pragma once

#include <QApplication>
#include <QDockWidget>
#include <QMainWindow>
#include <QToolBar>
#include <ctime>

// Qt's main window with 20 panes and 6 toolbars, the yardstick for what lays a frame out.

inline constexpr int kPanes = 20;
inline constexpr int kToolBars = 6;

struct Times {
    double resize;
    double restore;
};

/// Milliseconds of processor time.
template <class Work>
double MeanOf(Work work) {
    constexpr int kRounds = 50;
    const std::clock_t start = std::clock();
    for (int round = 0; round < kRounds; ++round) {
        work(round);
    }
    return 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC / kRounds;
}

inline Times MeasurePeer(int argumentCount, char** arguments) {
    QApplication application(argumentCount, arguments);
    QApplication::setStyle("Fusion");
    QMainWindow frame;
    frame.setCentralWidget(new QWidget);
    for (int index = 0; index < kPanes; ++index) {
        auto* const pane = new QDockWidget("Pane");
        // saveState and restoreState know panes and toolbars by these names, so each needs its
        // own.
        pane->setObjectName(QString::number(index));
        pane->setWidget(new QWidget);
        // The areas are the bits 1, 2, 4 and 8, so each side gets five panes.
        frame.addDockWidget(static_cast<Qt::DockWidgetArea>(1 << index % 4), pane);
    }
    for (int index = 0; index < kToolBars; ++index) {
        frame.addToolBar("Tools")->setObjectName(QString::number(kPanes + index));
    }
    frame.resize(1400, 900);
    frame.show();
    QApplication::processEvents();
    const QByteArray state = frame.saveState();
    return {MeanOf([&](int round) {
                frame.resize(1402 + 2 * round, 902 + 2 * round);
                QApplication::processEvents();
            }),
            MeanOf([&](int) {
                frame.restoreState(state);
                frame.update();
                QApplication::processEvents();
            })};
}
