// Menus and toolbars against Qt's: processor time from the call until all is painted.

#include <QApplication>
#include <QMenu>
#include <QToolBar>
#include <cstdio>
#include <map>
#include <string>
#include <vector>

#include "bench/ProcessorTime.h"
#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "uilib/foundation/images/Pixels.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

constexpr int kRounds = 41;
constexpr int kButtons = 40;
constexpr int kWidth = 1600;
constexpr int kIconSide = 16;
constexpr UINT kFirstCommand = 1000;

using Times = std::map<std::string, std::vector<double>>;

std::string MenuWork(int items) {
    return "open a menu of " + std::to_string(items);
}

Times MeasurePeer(int argumentCount, char** arguments) {
    QApplication application(argumentCount, arguments);
    QApplication::setStyle("Fusion");
    QPixmap picture(kIconSide, kIconSide);
    picture.fill(Qt::blue);
    const QIcon icon(picture);
    QWidget frame;
    frame.resize(kWidth, 600);
    frame.show();
    Times times;
    for (int round = 0; round < kRounds; ++round) {
        for (const int items : {30, 500}) {
            QMenu menu(&frame);
            for (int item = 0; item < items; ++item) {
                menu.addAction(QString("Command number %1").arg(item));
            }
            QApplication::processEvents();
            Measure(times[MenuWork(items)], [&] {
                menu.popup({100, 0});
                QApplication::processEvents();
            });
        }
        QToolBar bar(&frame);
        bar.setIconSize({kIconSide, kIconSide});
        bar.resize(kWidth, 30);
        QApplication::processEvents();
        Measure(times["make 40 buttons"], [&] {
            for (int button = 0; button < kButtons; ++button) {
                bar.addAction(icon, "Command");
            }
            bar.show();
            QApplication::processEvents();
        });
        Measure(times["lay them out"], [&] {
            bar.resize(kWidth / 2, 30);
            QApplication::processEvents();
        });
    }
    return times;
}

void Paint() {
    for (MSG message; ::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE);) {
        ::DispatchMessage(&message);
    }
}

/// Has a handler for every command.
class Frame : public CFrameWnd {
public:
    BOOL OnCmdMsg(UINT, int code, void*, AFX_CMDHANDLERINFO*) override { return code == CN_COMMAND; }
    void PostNcDestroy() override {}
};

void MeasureMenu(Times& times, Frame& frame, int items) {
    const HMENU menu = ::CreatePopupMenu();
    for (int item = 0; item < items; ++item) {
        CString text;
        text.Format(u"Command number %d", item);
        ::AppendMenu(menu, MF_STRING, kFirstCommand + static_cast<UINT>(item), text);
    }
    Paint();
    Measure(times[MenuWork(items)], [&] {
        (new CZavuPopupMenu)->Create(&frame, 100, 0, menu);
        Paint();
    });
    CZavuPopupMenu::GetActiveMenu()->DestroyWindow();
}

Times MeasureOurs() {
    CWinApp program(u"Toolbar benchmark");
    controls::RegisterStandardControls();
    CZavuPixels picture({kIconSide, kIconSide});
    picture.ChangePixels([](DWORD) { return CZavuPixels::PixelOf(RGB(0, 0, 255)); });
    CZavuToolBar::SetSizes({kIconSide + 6, kIconSide + 6}, picture.GetSize());
    CZavuToolBar::imagesShared.AddImage(picture.ToBitmap());
    Frame frame;
    frame.Create(nullptr, u"", WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, CRect(0, 0, kWidth, 600));
    Times times;
    for (int round = 0; round < kRounds; ++round) {
        MeasureMenu(times, frame, 30);
        MeasureMenu(times, frame, 500);
        CZavuToolBar bar;
        bar.Create(&frame, CZavuToolBar::kDefaultStyle & ~WS_VISIBLE);
        bar.MoveWindow(0, 0, kWidth, 30);
        Paint();
        Measure(times["make 40 buttons"], [&] {
            for (UINT button = 0; button < kButtons; ++button) {
                bar.InsertButton(std::make_unique<CZavuToolbarButton>(kFirstCommand + button, 0, u"Command"));
            }
            bar.AdjustLocations();
            bar.ShowWindow(SW_SHOWNA);
            Paint();
        });
        Measure(times["lay them out"], [&] {
            bar.MoveWindow(0, 0, kWidth / 2, 30);
            Paint();
        });
    }
    frame.DestroyWindow();
    return times;
}

}  // namespace

int main(int argumentCount, char** arguments) {
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    // One after the other: a process has one application object at a time.
    const Times peer = MeasurePeer(argumentCount, arguments);
    for (const auto& [work, ours] : MeasureOurs()) {
        std::printf("%-20s peer %7.3f ms  ours %7.3f ms  %5.1f times as fast\n", work.c_str(), Median(peer.at(work)),
                    Median(ours), Median(peer.at(work)) / Median(ours));
    }
}
