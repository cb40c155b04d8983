#pragma once

// Printing: a printer's device context, and the documents and pages that are drawn on it. All drawing functions work
// there, but for those that read what is on the page.

#include <vector>

#include "platform/base/text/String.h"
#include "platform/graphics/gdi/GdiTypes.h"

/// Lengths are hundredths of a millimetre.
struct PaperSize {
    CString keyword = u"iso_a4_210x297mm";  ///< what the printing system calls it
    CString title = u"A4";
    SIZE size{21000, 29700};  ///< upright
    RECT unreachable{};       ///< by the printer, on each side of the upright sheet
};

/// Where pages go, and on what. As it is made: A4 into a PDF file.
struct PrinterSettings {
    CString printer;  ///< empty: a PDF file
    CString file;     ///< the PDF file, where the document names none
    PaperSize paper;
    bool isLandscape = false;
    RECT margins{1000, 1000, 1000, 1000};  ///< of the page as it is read; what the printer can't reach is never less
    int copies = 1;
};

/// Asks the desktop's printing system; none where there is none.
std::vector<CString> GetPrinterNames();
/// The usual one first. Never empty: a PDF file, and a printer that does not answer, get the common sizes.
std::vector<PaperSize> GetPaperSizes(const CString& printer);
/// The desktop's usual printer with its usual paper, else a PDF file.
PrinterSettings GetDefaultPrinterSettings();

/// A context of 600 dots per inch whose area is the page inside the margins; null when they leave none. Deleting it in
/// the middle of a document drops the document.
HDC CreatePrinterDC(const PrinterSettings& settings);

// Above 0: it worked. After a failure the document is dropped, and GetLastPrintError() says why. A file appears, or
// replaces an older one, and a printer gets its job, only when the document is whole.

int StartDoc(HDC printer, const DOCINFO* document);
int StartPage(HDC printer);
int EndPage(HDC printer);
int EndDoc(HDC printer);
int AbortDoc(HDC printer);
/// Sentences for the user.
CString GetLastPrintError();

/// A page outside of any document that appears in a bitmap, until EndPage(). The whole sheet lies at `place`, which may
/// reach beyond the bitmap. The context stays the printer's in every respect, so lines break as they do on paper.
int StartPreviewPage(HDC printer, HBITMAP bitmap, const RECT& place);
