#pragma once

// The desktop's printers, by way of CUPS. Without its library or its server there are none.

#include <optional>
#include <string>
#include <vector>

#include "platform/base/Types.h"

namespace desktop {

/// Lengths are hundredths of a millimetre, of the upright sheet.
struct PaperKind {
    std::string keyword;
    std::string title;
    SIZE size;
    RECT margins;  ///< what the printer can't reach, on each side
};

std::vector<std::string> ListPrinters();
std::optional<std::string> DefaultPrinter();
/// Its usual one first; none when the printer does not answer.
std::vector<PaperKind> PaperKindsOf(const std::string& printer);

struct PrintJob {
    std::string printer;
    std::string title;
    std::string file;  ///< a PDF
    std::string paper;
    int copies;
};
/// None when the server has taken the job over; else why not.
std::optional<std::string> Submit(const PrintJob& job);

}  // namespace desktop
