// A long table on paper and one page of it in the preview. The yardstick is the same table drawn with the toolkit's own
// painter. Times are processor time.

#include <sys/resource.h>
#include <unistd.h>

#include <QImage>
#include <QPainter>
#include <QPdfWriter>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "bench/ProcessorTime.h"
#include "platform/base/Geometry.h"
#include "platform/base/files/Path.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/graphics/printing/Printing.h"

namespace {

constexpr int kPages = 200;
constexpr int kColumns = 8;
// 58 rows of 8 columns make 464 cells a page, 4480 units wide and 6496 high.
constexpr int kCells = 58 * kColumns;
constexpr int kFontHeight = 75;
constexpr int kPreviews = 50;
constexpr SIZE kPreviewSize{600, 849};

// Cells run from left to right, then down: cell 9 is column 1 of row 1, with its corner at (560,
// 112).
CRect CellAt(int cell) {
    return {CPoint(cell % kColumns * 560, cell / kColumns * 112), CSize(560, 112)};
}

// The numbers run on from page to page, so no text of a document repeats: cell 3 of page 2 is
// "Order 931".
CString TextOf(int page, int cell) {
    CString text;
    text.Format(u"Order %d", page * kCells + cell);
    return text;
}

void DrawPage(HDC printer, int page) {
    for (int cell = 0; cell < kCells; ++cell) {
        CRect place = CellAt(cell);
        DrawText(printer, TextOf(page, cell), -1, &place, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS);
        MoveToEx(printer, place.left, place.bottom - 1, nullptr);
        LineTo(printer, place.right - 1, place.bottom - 1);
        // LineTo leaves out its end point, so the end lies one above the top for the line to cover
        // the top row as well.
        LineTo(printer, place.right - 1, place.top - 1);
    }
}

void DrawPage(QPainter& painter, int page) {
    QFont font("Liberation Sans");
    // The counterpart of the negative height given to CreateFont below, which asks for the height
    // of the characters and not of the line.
    font.setPixelSize(kFontHeight);
    painter.setFont(font);
    for (int cell = 0; cell < kCells; ++cell) {
        const CRect place = CellAt(cell);
        const QRect rect(place.left, place.top, place.Width(), place.Height());
        // The text comes from the same TextOf, so both sides pay alike for formatting it.
        painter.drawText(rect, Qt::AlignVCenter, QString::fromUtf16(TextOf(page, cell).GetString()));
        painter.drawLine(rect.bottomLeft(), rect.bottomRight());
        painter.drawLine(rect.bottomRight(), rect.topRight());
    }
}

}  // namespace

int main() {
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    const std::filesystem::path file =
        std::filesystem::temp_directory_path() / ("print-bench-" + std::to_string(getpid()) + ".pdf");
    PrinterSettings settings;
    settings.file = FromHostPath(file.string());
    const HDC printer = CreatePrinterDC(settings);
    SelectObject(printer, CreateFont(-kFontHeight, 0, 0, 0, FW_NORMAL, 0, 0, 0, 0, 0, 0, 0, 0, u"Arial"));
    SetBkMode(printer, TRANSPARENT);

    bool isPrinted = false;
    const double onPaper = ProcessorTime([&] {
        StartDoc(printer, nullptr);
        for (int page = 0; page < kPages; ++page) {
            StartPage(printer);
            DrawPage(printer, page);
            EndPage(printer);
        }
        // The result is kept and looked at after the clock has stopped; EndDoc gives a positive
        // value on success.
        isPrinted = EndDoc(printer) > 0;
    });
    if (!isPrinted) {
        return EXIT_FAILURE;
    }
    // The peak never falls again, so it has to be read here, before the preview and the toolkit
    // add their own. The size of the file is due now too, as the toolkit later writes to the same
    // path.
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    const double megabytes = static_cast<double>(std::filesystem::file_size(file)) / 1e6;

    const HBITMAP pixels = CreateBitmap(kPreviewSize.cx, kPreviewSize.cy, 1, 32, nullptr);
    const double inPreview = ProcessorTime([&] {
        for (int page = 0; page < kPreviews; ++page) {
            StartPreviewPage(printer, pixels, CRect(CPoint(), kPreviewSize));
            DrawPage(printer, page);
            EndPage(printer);
        }
    });

    const double toolkitOnPaper = ProcessorTime([&] {
        // Writer and painter are made within the timed work, so that finishing the file in their
        // destructors counts. The painter is declared last and thus ends before the writer it
        // draws on.
        QPdfWriter writer(QString::fromStdString(file.string()));
        // With the printer's resolution the same coordinates give the same size on paper.
        writer.setResolution(GetDeviceCaps(printer, LOGPIXELSX));
        QPainter painter(&writer);
        for (int page = 0; page < kPages; ++page) {
            DrawPage(painter, page);
            writer.newPage();
        }
    });
    const double toolkitInPreview = ProcessorTime([&] {
        QImage image(kPreviewSize.cx, kPreviewSize.cy, QImage::Format_RGB32);
        // Shrinks the whole sheet to the width of the image: 4800 units would become 600 pixels by
        // a scale of 0.125.
        const double scale = static_cast<double>(kPreviewSize.cx) / GetDeviceCaps(printer, PHYSICALWIDTH);
        for (int page = 0; page < kPreviews; ++page) {
            image.fill(Qt::white);
            QPainter painter(&image);
            painter.scale(scale, scale);
            DrawPage(painter, page);
        }
    });
    std::filesystem::remove(file);

    // Linux gives ru_maxrss in kilobytes, hence the division by 1024.
    std::printf("%d pages of %d cells: %.0f ms, %.2f of the toolkit's time; file %.1f MB, process %ld MB\n", kPages,
                kCells, onPaper, onPaper / toolkitOnPaper, megabytes, usage.ru_maxrss / 1024);
    std::printf("one page in the preview: %.1f ms, %.2f of the toolkit's time\n", inPreview / kPreviews,
                inPreview / toolkitInPreview);
    return EXIT_SUCCESS;
}
