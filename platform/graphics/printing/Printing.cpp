/*
 * Offers printing as functions on a context's handle, and lists printers and their papers.
 * CreatePrinterDC() puts a Printer as the device behind an ordinary context, so drawing reaches it
 * through the surface. The calls for documents and pages run through OnPrinter(), which finds that
 * Printer, lets it do one step and turns a failure into -1. The sentence it leaves stays until the
 * next failure, so GetLastPrintError() has a meaning only after one.
 */
#include "platform/graphics/printing/Printing.h"

#include <langinfo.h>

#include <algorithm>
#include <clocale>

#include "platform/base/text/HostText.h"
#include "platform/desktop/Printers.h"
#include "platform/graphics/Context.h"
#include "platform/graphics/printing/Printer.h"

using namespace graphics;

namespace {

CString& LastError() {
    static CString error;
    return error;
}

bool PrefersLetter() {
    // The empty name takes the locale from the user's environment. Letter is 215.9 millimetres
    // wide, which comes as the whole number 216.
    const locale_t users = newlocale(LC_PAPER_MASK, "", nullptr);
    if (!users) {
        return false;
    }
    // The answer is a number of millimetres in the place of a pointer.
    constexpr unsigned kLetterWidth = 216;
    const auto width = static_cast<unsigned>(reinterpret_cast<UINT_PTR>(nl_langinfo_l(_NL_PAPER_WIDTH, users)));
    freelocale(users);
    return width == kLetterWidth;
}

std::vector<PaperSize> CommonPaperSizes() {
    std::vector<PaperSize> sizes = {PaperSize(),
                                    {u"na_letter_8.5x11in", u"Letter", {21590, 27940}},
                                    {u"na_legal_8.5x14in", u"Legal", {21590, 35560}},
                                    {u"iso_a3_297x420mm", u"A3", {29700, 42000}},
                                    {u"iso_a5_148x210mm", u"A5", {14800, 21000}}};
    // The usual size has to stand first, as GetDefaultPrinterSettings() takes the front one. A4
    // and Letter change places, the rest stay.
    if (PrefersLetter()) {
        std::swap(sizes[0], sizes[1]);
    }
    return sizes;
}

template <class Step>
int OnPrinter(HDC handle, Step step) {
    Context* const context = Find<Context>(handle);
    // A context on an ordinary surface has no Printer as its device and ends in the same failure
    // as an unknown handle.
    auto* const printer = context ? dynamic_cast<Printer*>(context->GetSurface().GetDevice()) : nullptr;
    const Printer::Failure failure = printer ? step(*printer) : Printer::Failure(u"There is no printer.");
    if (!failure) {
        return 1;
    }
    LastError() = *failure;
    // Even a StartPage() out of turn ends the whole document here. The text is kept before, so
    // Drop() can't take it away.
    if (printer) {
        printer->Drop();
    }
    return -1;
}

}  // namespace

std::vector<CString> GetPrinterNames() {
    std::vector<CString> names;
    for (const std::string& name : desktop::ListPrinters()) {
        names.push_back(FromUtf8(name));
    }
    return names;
}

std::vector<PaperSize> GetPaperSizes(const CString& printer) {
    std::vector<PaperSize> sizes;
    if (!printer.IsEmpty()) {
        for (const desktop::PaperKind& kind : desktop::PaperKindsOf(ToUtf8(printer))) {
            sizes.push_back({FromUtf8(kind.keyword), FromUtf8(kind.title), kind.size, kind.margins});
        }
    }
    return sizes.empty() ? CommonPaperSizes() : sizes;
}

PrinterSettings GetDefaultPrinterSettings() {
    PrinterSettings settings;
    // Without a usual printer the name is empty, which means a PDF file and brings the common
    // sizes.
    settings.printer = FromUtf8(desktop::DefaultPrinter().value_or(""));
    settings.paper = GetPaperSizes(settings.printer).front();
    return settings;
}

HDC CreatePrinterDC(const PrinterSettings& settings) {
    auto printer = std::make_shared<Printer>(settings);
    // The context counts from (0, 0) at the corner of the margins. Where that corner lies on the
    // sheet is the Printer's knowledge, which it hands to its paper.
    const CRect area(CPoint(), printer->Area().Size());
    if (area.IsRectEmpty()) {
        LastError() = u"The margins leave no room on the page.";
        return nullptr;
    }
    return CreateContext(
        {std::make_shared<Surface>(area.Width(), area.Height(), std::move(printer)), {}, area.Width(), Region(area)});
}

int StartDoc(HDC printer, const DOCINFO* document) {
    return OnPrinter(printer,
                     [document](Printer& found) { return found.StartDocument(document ? *document : DOCINFO{}); });
}

int StartPage(HDC printer) {
    return OnPrinter(printer, [](Printer& found) { return found.StartPage(); });
}

int EndPage(HDC printer) {
    return OnPrinter(printer, [](Printer& found) { return found.EndPage(); });
}

int EndDoc(HDC printer) {
    return OnPrinter(printer, [](Printer& found) { return found.EndDocument(); });
}

int AbortDoc(HDC printer) {
    return OnPrinter(printer, [](Printer& found) {
        found.Drop();
        return Printer::Failure();
    });
}

CString GetLastPrintError() {
    return LastError();
}

int StartPreviewPage(HDC printer, HBITMAP bitmap, const RECT& place) {
    const Bitmap* const pixels = Find<Bitmap>(bitmap);
    return pixels ? OnPrinter(printer, [&](Printer& found) { return found.StartPreviewPage(pixels->surface, place); })
                  : -1;
}
