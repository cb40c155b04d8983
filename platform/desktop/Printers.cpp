#include "platform/desktop/Printers.h"

#include <cups/cups.h>
#include <dlfcn.h>

#include <algorithm>

namespace desktop {

namespace {

/// Loaded at the first question: with all that it needs in turn, it would slow down every start of the program.
void* Library() {
    static void* const library = dlopen("libcups.so.2", RTLD_NOW | RTLD_NODELETE);
    return library;
}

#define ZEDADUVO_CUPS(function) reinterpret_cast<decltype(&function)>(dlsym(Library(), #function))

/// One printer, for as long as questions are asked about it. Null name: the default one.
class Destination {
public:
    explicit Destination(const char* name)
        : printer_(Library() ? ZEDADUVO_CUPS(cupsGetNamedDest)(CUPS_HTTP_DEFAULT, name, nullptr) : nullptr) {}
    ~Destination() {
        if (printer_) {
            ZEDADUVO_CUPS(cupsFreeDests)(1, printer_);
        }
    }
    Destination(const Destination&) = delete;
    Destination& operator=(const Destination&) = delete;

    cups_dest_t* Get() const { return printer_; }

private:
    cups_dest_t* printer_;
};

/// Many printers have each size twice, with margins and without.
void NameBorderless(std::vector<PaperKind>& kinds) {
    const auto hasMargins = [](const PaperKind& kind) {
        const RECT& margins = kind.margins;
        return (margins.left | margins.top | margins.right | margins.bottom) != 0;
    };
    for (PaperKind& kind : kinds) {
        const bool hasTwin = std::ranges::any_of(
            kinds, [&](const PaperKind& other) { return other.title == kind.title && hasMargins(other); });
        if (hasTwin && !hasMargins(kind)) {
            kind.title += " (borderless)";
        }
    }
}

}  // namespace

std::vector<std::string> ListPrinters() {
    std::vector<std::string> names;
    if (!Library()) {
        return names;
    }
    cups_dest_t* printers = nullptr;
    const int count = ZEDADUVO_CUPS(cupsGetDests2)(CUPS_HTTP_DEFAULT, &printers);
    for (int index = 0; index < count; ++index) {
        if (!printers[index].instance) {
            names.emplace_back(printers[index].name);
        }
    }
    ZEDADUVO_CUPS(cupsFreeDests)(count, printers);
    return names;
}

std::optional<std::string> DefaultPrinter() {
    const Destination printer(nullptr);
    return printer.Get() ? std::optional<std::string>(printer.Get()->name) : std::nullopt;
}

std::vector<PaperKind> PaperKindsOf(const std::string& name) {
    std::vector<PaperKind> kinds;
    const Destination destination(name.c_str());
    cups_dest_t* const printer = destination.Get();
    cups_dinfo_t* const facts = printer ? ZEDADUVO_CUPS(cupsCopyDestInfo)(CUPS_HTTP_DEFAULT, printer) : nullptr;
    if (!facts) {
        return kinds;
    }
    const auto add = [&](cups_size_t& size) {
        if (size.width <= 0 || size.length <= 0 || std::ranges::count(kinds, size.media, &PaperKind::keyword) != 0) {
            return;
        }
        const pwg_media_t* const known = ZEDADUVO_CUPS(pwgMediaForSize)(size.width, size.length);
        kinds.push_back({size.media,
                         known && known->ppd ? known->ppd : size.media,
                         {size.width, size.length},
                         {size.left, size.top, size.right, size.bottom}});
    };
    cups_size_t size{};
    if (ZEDADUVO_CUPS(cupsGetDestMediaDefault)(CUPS_HTTP_DEFAULT, printer, facts, CUPS_MEDIA_FLAGS_DEFAULT, &size)) {
        add(size);
    }
    const int count = ZEDADUVO_CUPS(cupsGetDestMediaCount)(CUPS_HTTP_DEFAULT, printer, facts, CUPS_MEDIA_FLAGS_DEFAULT);
    for (int index = 0; index < count; ++index) {
        if (ZEDADUVO_CUPS(cupsGetDestMediaByIndex)(CUPS_HTTP_DEFAULT, printer, facts, index, CUPS_MEDIA_FLAGS_DEFAULT,
                                                   &size)) {
            add(size);
        }
    }
    ZEDADUVO_CUPS(cupsFreeDestInfo)(facts);
    NameBorderless(kinds);
    return kinds;
}

std::optional<std::string> Submit(const PrintJob& job) {
    if (!Library()) {
        return "The desktop's printing system is not installed.";
    }
    const auto addOption = ZEDADUVO_CUPS(cupsAddOption);
    cups_option_t* options = nullptr;
    int count = addOption(CUPS_COPIES, std::to_string(job.copies).c_str(), 0, &options);
    count = addOption("collate", "true", count, &options);
    // The margins are in the pages already.
    count = addOption("print-scaling", "none", count, &options);
    count = addOption(CUPS_MEDIA, job.paper.c_str(), count, &options);
    const int number = ZEDADUVO_CUPS(cupsPrintFile2)(CUPS_HTTP_DEFAULT, job.printer.c_str(), job.file.c_str(),
                                                     job.title.c_str(), count, options);
    ZEDADUVO_CUPS(cupsFreeOptions)(count, options);
    if (number > 0) {
        return std::nullopt;
    }
    const char* const reason = ZEDADUVO_CUPS(cupsLastErrorString)();
    return reason ? reason : "";
}

}  // namespace desktop
