// Drawing speed against QPainter, which does the same work on pixels of the same kind in the same run. Each line tells
// the times, how many times faster the own drawing is, and what is demanded. The exit code is 1 when that is missed.

#include <QFontMetrics>
#include <QImage>
#include <QPainter>
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/desktop/Display.h"
#include "platform/graphics/DeviceContext.h"
#include "platform/graphics/gdi/Gdi.h"

namespace {

// Draws the same grid of 600 cells twice, with GDI calls into a surface in memory and with
// QPainter into an image. Each Contest pairs the two ways of doing one job, and Run() times them
// in turn and compares the median factor with the one demanded. main() goes from single operations
// to a whole picture and combines the results into the exit code. One context and one painter
// serve all contests, so a pen, clip or mode set in one is still there in the next unless it is
// put back.
constexpr int kWidth = 1920;
constexpr int kHeight = 1080;
constexpr int kCells = 600;
constexpr int kColumns = 10;
// 600 cells in 10 columns make 60 rows of 18 pixels; with columns of 192 pixels the grid covers
// the surface exactly.
constexpr int kRowHeight = kHeight / (kCells / kColumns);
constexpr int kColumnWidth = kWidth / kColumns;
constexpr int kFontHeight = 12;

struct Contest {
    const char* name;
    double demanded;
    std::function<void()> own;
    std::function<void()> yardstick;
};

/// Of one piece of work, among several in a row.
double Microseconds(const std::function<void()>& work) {
    constexpr int kTimes = 10;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < kTimes; ++i) {
        work();
    }
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count() / kTimes;
}

// Reorders the values, which must not be empty. With an even number it gives the upper middle one:
// 4 for 5, 1, 4, 2.
double MedianOf(std::vector<double>& values) {
    const auto middle = values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2);
    std::nth_element(values.begin(), middle, values.end());
    return *middle;
}

/// Both sides run in turn, and each pair gives one factor: what else the machine does hits both alike.
bool Run(const Contest& contest) {
    constexpr double kMicrosecondsEach = 50'000;
    std::vector<double> own;
    std::vector<double> yardstick;
    std::vector<double> factors;
    // `spent` adds up averages of ten calls, so the real time is about ten times the limit, half a
    // second. With 400 and 600 µs a pair counts 1000 and the loop ends after 50 pairs. The first
    // pass always runs, so the medians have a value to take.
    for (double spent = 0; spent < kMicrosecondsEach; spent += own.back() + yardstick.back()) {
        own.push_back(Microseconds(contest.own));
        yardstick.push_back(Microseconds(contest.yardstick));
        factors.push_back(yardstick.back() / own.back());
    }
    // The median of the factors, not the ratio of the two median times, so it may differ slightly
    // from what the printed times suggest.
    const double factor = MedianOf(factors);
    const bool isMet = factor >= contest.demanded;
    std::printf("%-44s %9.1f us %9.1f us %6.1f x  (at least %.0f x)%s\n", contest.name, MedianOf(own),
                MedianOf(yardstick), factor, contest.demanded, isMet ? "" : "  MISSED");
    return isMet;
}

// Counts along the rows: cell 23 is column 3 of row 2, from 576, 36 to 768, 54. Right and bottom
// lie just outside the cell.
RECT CellAt(int index) {
    const int left = index % kColumns * kColumnWidth;
    const int top = index / kColumns * kRowHeight;
    return {left, top, left + kColumnWidth, top + kRowHeight};
}

QRect ToQt(const RECT& rect) {
    return {rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top};
}

}  // namespace

int main() {
    setenv("QT_QPA_PLATFORM", "offscreen", 0);  // no screen is needed
    desktop::Display::Instance();

    const auto surface = std::make_shared<graphics::Surface>(kWidth, kHeight);
    const HDC dc = graphics::CreateContext({surface, {}, kWidth, graphics::Region(surface->Bounds())});
    // A negative height asks for the size of the characters without internal leading, which is
    // what setPixelSize() sets on the other side.
    const HFONT font = CreateFont(-kFontHeight, 0, 0, 0, FW_NORMAL, FALSE, FALSE, FALSE, DEFAULT_CHARSET, 0, 0, 0, 0,
                                  _T("Liberation Sans"));
    SelectObject(dc, font);
    SetBkMode(dc, TRANSPARENT);
    const HBRUSH brush = CreateSolidBrush(RGB(230, 240, 255));
    const HBRUSH white = static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH));
    const HPEN pen = CreatePen(PS_SOLID, 1, RGB(200, 200, 200));
    SelectObject(dc, pen);

    QImage image(kWidth, kHeight, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    QFont qtFont("Liberation Sans");
    qtFont.setPixelSize(kFontHeight);
    qtFont.setKerning(false);
    qtFont.setHintingPreference(QFont::PreferFullHinting);
    painter.setFont(qtFont);
    const QColor color(230, 240, 255);
    const QColor lineColor(200, 200, 200);

    std::vector<std::u16string> texts;
    std::vector<QString> qtTexts;
    for (int i = 0; i < kCells; ++i) {
        // 7919 shares no divisor with 100000, so all 600 numbers differ, and they have one to five
        // digits: 0, 7919, 15838 and, for cell 13, 2947.
        qtTexts.push_back(QString("Customer %1").arg(i * 7919 % 100000));
        texts.push_back(qtTexts.back().toStdU16String());
    }

    const auto eachCell = [](auto work) {
        // Holds the work by value, since the returned function outlives this call. The drawing
        // lambdas refer to variables of main(), which live until the end.
        return [work] {
            for (int i = 0; i < kCells; ++i) {
                work(i, CellAt(i));
            }
        };
    };
    // A check box, the usual small thing in a cell.
    const auto smallRect = [](const RECT& cell) {
        return RECT{cell.left + 3, cell.top + 2, cell.left + 16, cell.top + 15};
    };
    const auto drawOwnText = [&](int i, const RECT& cell) {
        SIZE size{};
        GetTextExtentPoint32(dc, texts[i].c_str(), static_cast<int>(texts[i].size()), &size);
        // Clips to the cell for this call only and leaves the clip of the context alone. By
        // default GDI takes the given height as the top of the text.
        ExtTextOut(dc, cell.left + 4, cell.top + (kRowHeight - size.cy) / 2, ETO_CLIPPED, &cell, texts[i].c_str(),
                   static_cast<UINT>(texts[i].size()), nullptr);
    };
    const QFontMetrics metrics = painter.fontMetrics();
    const auto drawQtText = [&](int i, const RECT& cell) {
        painter.setClipRect(ToQt(cell));
        const int width = metrics.horizontalAdvance(qtTexts[i]);
        // Qt wants the baseline instead of the top. With an ascent of 11 and a descent of 3 it
        // lies 13 below the cell's top, so the text starts at 2, as (18 - 14) / 2 gives on the own
        // side.
        painter.drawText(cell.left + 4, cell.top + (kRowHeight + metrics.ascent() - metrics.descent()) / 2,
                         width > kColumnWidth ? qtTexts[i].left(10) : qtTexts[i]);
    };

    painter.setPen(Qt::black);
    bool isMet = true;
    std::printf("%-44s %12s %12s\n", "600 times each", "own", "QPainter");
    // With &= each contest runs even after one has missed; && would skip the rest.
    isMet &= Run({"small fills", 2, eachCell([&](int, const RECT& cell) {
                      const RECT rect = smallRect(cell);
                      FillRect(dc, &rect, brush);
                  }),
                  eachCell([&](int, const RECT& cell) { painter.fillRect(ToQt(smallRect(cell)), color); })});
    isMet &= Run({"small fills, each with a clip of its own", 5, eachCell([&](int, const RECT& cell) {
                      const int state = SaveDC(dc);
                      IntersectClipRect(dc, cell.left, cell.top, cell.right, cell.bottom);
                      const RECT rect = smallRect(cell);
                      FillRect(dc, &rect, brush);
                      // Without this the clips would pile up, and as cells do not overlap, nothing
                      // would be drawn from the second one on.
                      RestoreDC(dc, state);
                  }),
                  eachCell([&](int, const RECT& cell) {
                      painter.save();
                      painter.setClipRect(ToQt(cell), Qt::IntersectClip);
                      painter.fillRect(ToQt(smallRect(cell)), color);
                      painter.restore();
                  })});
    painter.setPen(lineColor);
    isMet &= Run({"lines along cells", 5, eachCell([&](int, const RECT& cell) {
                      // LineTo() leaves out its end point. In cell 0 the lines cover x 0 to 190 at
                      // y 17, then x 191 from y 17 up to 0. drawLine() includes both ends, hence
                      // the other coordinates there.
                      MoveToEx(dc, cell.left, cell.bottom - 1, nullptr);
                      LineTo(dc, cell.right - 1, cell.bottom - 1);
                      LineTo(dc, cell.right - 1, cell.top - 1);
                  }),
                  eachCell([&](int, const RECT& cell) {
                      painter.drawLine(cell.left, cell.bottom - 1, cell.right - 2, cell.bottom - 1);
                      painter.drawLine(cell.right - 1, cell.bottom - 1, cell.right - 1, cell.top);
                  })});
    isMet &= Run({"inverting cells", 3, eachCell([&](int, const RECT& cell) { InvertRect(dc, &cell); }),
                  eachCell([&](int, const RECT& cell) {
                      // XOR with white turns each channel into 255 minus itself, 230 into 25, as
                      // inverting does. The mode must go back afterwards, because later contests
                      // fill with the same painter.
                      painter.setCompositionMode(QPainter::RasterOp_SourceXorDestination);
                      painter.fillRect(ToQt(cell), Qt::white);
                      painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
                  })});
    painter.setPen(Qt::black);
    isMet &= Run({"short texts: measured, clipped, drawn", 3, eachCell(drawOwnText), eachCell(drawQtText)});

    const RECT all = surface->Bounds();
    isMet &= Run({"a whole picture of 60 lines with 10 cells", 2,
                  [&] {
                      // The order matters: the background wipes the last picture, and the fill of
                      // every second row must come before the text and lines it would cover.
                      FillRect(dc, &all, white);
                      for (int i = 0; i < kCells; ++i) {
                          const RECT cell = CellAt(i);
                          if (i / kColumns % 2 != 0) {
                              FillRect(dc, &cell, brush);
                          }
                          drawOwnText(i, cell);
                          MoveToEx(dc, cell.left, cell.bottom - 1, nullptr);
                          LineTo(dc, cell.right - 1, cell.bottom - 1);
                          LineTo(dc, cell.right - 1, cell.top - 1);
                      }
                  },
                  [&] {
                      // The clip of the last cell drawn is still set and would confine the white
                      // fill to that cell.
                      painter.setClipping(false);
                      painter.fillRect(image.rect(), Qt::white);
                      for (int i = 0; i < kCells; ++i) {
                          const RECT cell = CellAt(i);
                          painter.setClipRect(ToQt(cell));
                          if (i / kColumns % 2 != 0) {
                              painter.fillRect(ToQt(cell), color);
                          }
                          // QPainter takes the colour of texts and lines from one pen, so it
                          // changes twice a cell; GDI keeps the text colour apart from the pen.
                          painter.setPen(Qt::black);
                          drawQtText(i, cell);
                          painter.setPen(lineColor);
                          painter.drawLine(cell.left, cell.bottom - 1, cell.right - 2, cell.bottom - 1);
                          painter.drawLine(cell.right - 1, cell.bottom - 1, cell.right - 1, cell.top);
                      }
                  }});

    painter.end();
    // Goes first, because font and pen are still selected into it, and GDI objects must not be
    // deleted while they are. The white brush is a stock object and needs no deleting.
    graphics::ReleaseContext(dc);
    DeleteObject(font);
    DeleteObject(brush);
    DeleteObject(pen);
    return isMet ? 0 : 1;
}
