/*
 * Turns what is drawn on a printer's context into pages of a desktop::Paper, which stand in a PDF
 * file or in a preview's pixels. `paper_` says that a document or preview is open and `isOnPage_`
 * that a page is; by these two, calls out of turn are refused. A document goes StartDocument(),
 * then StartPage() and EndPage() for its pages, then EndDocument(); a preview goes from
 * StartPreviewPage() to EndPage(). Output gathers in a draft or a temporary file, which Deliver()
 * hands over at the end before Drop() clears the state.
 */
#include "platform/graphics/printing/Printer.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <random>

#include "platform/base/files/Path.h"
#include "platform/base/text/HostText.h"
#include "platform/desktop/Printers.h"

namespace graphics {

namespace {

constexpr int kDotsPerInch = 600;
constexpr int kLengthsPerInch = 2540;
constexpr LPCTSTR kOutOfOrder = u"The program printed its pages in a wrong order.";

// MulDiv() rounds to the nearest and does not overflow in between: the 21000 of A4's width are
// 4960.6 dots and become 4961.
int ToDots(int length) {
    return MulDiv(length, kDotsPerInch, kLengthsPerInch);
}

/// A pattern is too fine for paper, where it looks like the mean of its colours.
DWORD MeanOf(const Ink& ink) {
    if (!ink.pattern) {
        return ink.pixel;
    }
    // The ink is laid on a tile that can hold colours, and the tile is reduced to one pixel. A
    // monochrome tile would be settled to black or white at the end of Stretch(), and the mean
    // would be lost.
    Surface tile(ink.pattern->Width(), ink.pattern->Height(), PixelKind::kAlpha);
    graphics::Fill(tile, Region(tile.Bounds()), tile.Bounds(), ink);
    return Stretch(tile, tile.Bounds(), 1, 1, true).Row(0)[0];
}

/// What of the clip region matters to something inside `reach`. Most things lie wholly inside, and need none.
std::span<const RECT> ClipFor(const Region& visible, const RECT& reach) {
    const bool isWhole = visible.IsRect() && CRect(visible.Bounds()) == reach;
    // An empty span stands for no clipping, so callers must turn away an empty `visible` first.
    return isWhole ? std::span<const RECT>() : std::span(visible.begin(), visible.end());
}

}  // namespace

Printer::Printer(PrinterSettings settings) : settings_(std::move(settings)) {
    const SIZE upright = settings_.paper.size;
    RECT least = settings_.paper.unreachable;
    sheet_ = CSize(ToDots(upright.cx), ToDots(upright.cy));
    if (settings_.isLandscape) {
        std::swap(sheet_.cx, sheet_.cy);
        // Printers differ in which way they turn the sheet.
        const LONG along = std::max(least.top, least.bottom);
        const LONG across = std::max(least.left, least.right);
        // Top and bottom of the upright sheet become left and right, either way round, so both
        // sides take the greater value: 500 at the top and 1200 at the bottom give 1200 on the
        // left and on the right.
        least = {along, across, along, across};
    }
    // The default margins of 1000 are 236 dots, so on upright A4 the area is 4489 dots wide, from
    // 236 to 4725, if the printer reaches that far. Margins wider than the sheet leave an empty
    // area, which CreatePrinterDC() refuses.
    const auto margin = [&](LONG RECT::*side) { return ToDots(std::max(settings_.margins.*side, least.*side)); };
    area_ = CRect(margin(&RECT::left), margin(&RECT::top), sheet_.cx - margin(&RECT::right),
                  sheet_.cy - margin(&RECT::bottom));
}

std::optional<int> Printer::Capability(int which) const {
    constexpr int kLengthsPerMillimetre = 100;
    const auto millimetres = [](int dots) {
        return MulDiv(dots, kLengthsPerInch, kDotsPerInch * kLengthsPerMillimetre);
    };
    const std::pair<int, int> answers[] = {{TECHNOLOGY, DT_RASPRINTER},
                                           {LOGPIXELSX, kDotsPerInch},
                                           {LOGPIXELSY, kDotsPerInch},
                                           {HORZRES, area_.Width()},
                                           {VERTRES, area_.Height()},
                                           {HORZSIZE, millimetres(area_.Width())},
                                           {VERTSIZE, millimetres(area_.Height())},
                                           {PHYSICALWIDTH, sheet_.cx},
                                           {PHYSICALHEIGHT, sheet_.cy},
                                           {PHYSICALOFFSETX, area_.left},
                                           {PHYSICALOFFSETY, area_.top}};
    const auto* const found = std::ranges::find(answers, which, &std::pair<int, int>::first);
    return found != std::end(answers) ? std::optional(found->second) : std::nullopt;
}

// ---- documents and pages ----

Printer::Failure Printer::StartDocument(const DOCINFO& document) {
    if (paper_) {
        return kOutOfOrder;
    }
    title_ = document.lpszDocName;
    // The document's own file wins even over a chosen printer. From here on an empty `target_`
    // means a printer's job.
    target_ = document.lpszOutput           ? CString(document.lpszOutput)
              : settings_.printer.IsEmpty() ? settings_.file
                                            : CString();
    if (target_.IsEmpty() && settings_.printer.IsEmpty()) {
        return u"There is no printer, and no file was chosen.";
    }
    int descriptor = -1;
    if (target_.IsEmpty()) {
        // For the user's eyes only.
        std::error_code none;
        job_ = std::filesystem::temp_directory_path(none) / ("print." + std::to_string(std::random_device()()));
        // O_EXCL refuses a name that is already taken, so the job is not written into a file that
        // was there before.
        descriptor = ::open(job_.c_str(), O_WRONLY | O_CLOEXEC | O_CREAT | O_EXCL, 0600);
    } else if (const int error = rewrite_.Begin(ToHostPath(target_.View()))) {
        return DescribeWriteError(error);
    } else {
        descriptor = ::open(rewrite_.DraftPath().c_str(), O_WRONLY | O_CLOEXEC);
    }
    if (descriptor < 0) {
        // What was begun so far is left for Drop(), which OnPrinter() calls after a failure.
        return DescribeWriteError(errno);
    }
    file_ = HostFile(descriptor);
    pageCount_ = 0;
    paper_ = desktop::Paper::OpenPdf(file_.Get(), title_.View(), sheet_, area_.TopLeft(), kDotsPerInch);
    return std::nullopt;
}

Printer::Failure Printer::StartPage() {
    if (!paper_ || isOnPage_) {
        return kOutOfOrder;
    }
    if (pageCount_++ > 0) {
        paper_->NextPage();
    }
    isOnPage_ = true;
    return std::nullopt;
}

Printer::Failure Printer::StartPreviewPage(std::shared_ptr<Surface> pixels, const RECT& place) {
    if (paper_) {
        return kOutOfOrder;
    }
    if (pixels->Stride() <= 0 || pixels->Height() == 0 || pixels->Kind() == PixelKind::kMonochrome) {
        return u"The preview has no room.";
    }
    // Sharing the pixels keeps them alive until EndPage(), even if the bitmap is deleted
    // meanwhile.
    preview_ = std::move(pixels);
    graphics::Fill(*preview_, Region(preview_->Bounds()), place, ToPixel(RGB(255, 255, 255)));
    paper_ = desktop::Paper::OpenPreview(preview_->Row(0), {preview_->Width(), preview_->Height()},
                                         static_cast<int>(preview_->Stride()), place, sheet_, area_.TopLeft());
    isOnPage_ = true;
    return std::nullopt;
}

Printer::Failure Printer::EndPage() {
    if (!std::exchange(isOnPage_, false)) {
        return kOutOfOrder;
    }
    // Asked before Drop() takes the paper away. A preview has no document around it, so the end of
    // its page ends everything.
    const int error = paper_->Error();
    if (preview_) {
        Drop();
    }
    return error != 0 ? Failure(DescribeWriteError(error)) : std::nullopt;
}

Printer::Failure Printer::EndDocument() {
    if (!paper_ || preview_) {
        return kOutOfOrder;
    }
    const Failure failure = pageCount_ == 0 ? Failure(u"There is nothing to print.") : Deliver();
    Drop();
    return failure;
}

Printer::Failure Printer::Deliver() {
    // The order counts: Finish() and Close() can still fail, for instance on a full disk, and
    // neither the printer nor the target file may get a document that is not whole.
    if (const int error = paper_->Finish()) {
        return DescribeWriteError(error);
    }
    if (!file_.Close()) {
        return DescribeWriteError(errno);
    }
    if (target_.IsEmpty()) {
        // EndDocument() removes the temporary file right after this, so Submit() must be done with
        // it when it returns.
        const std::optional<std::string> refusal = desktop::Submit(
            {ToUtf8(settings_.printer), ToUtf8(title_), job_, ToUtf8(settings_.paper.keyword), settings_.copies});
        return refusal ? Failure(u"The printer \"" + settings_.printer + u"\" did not take the document.\r\n" +
                                 FromUtf8(*refusal))
                       : std::nullopt;
    }
    const int error = rewrite_.Finish();
    if (error == 0) {
        return std::nullopt;
    }
    const CString rescue = rewrite_.DescribeRescue();
    return DescribeWriteError(error) + (rescue.IsEmpty() ? rescue : u"\r\n" + rescue);
}

// The paper goes before the pixels and the file it was opened on. With nothing open this does no
// harm, so the destructor and AbortDoc() call it without asking.
void Printer::Drop() {
    isOnPage_ = false;
    paper_.reset();
    preview_.reset();
    file_ = HostFile();
    rewrite_.Drop();
    if (!job_.empty()) {
        ::unlink(std::exchange(job_, {}).c_str());
    }
}

CString Printer::DescribeWriteError(int error) const {
    const bool isFull = error == ENOSPC || error == EDQUOT || error == EFBIG;
    const CString reason = isFull ? CString(u"There is not enough room on the disk.") : FromUtf8(std::strerror(error));
    const CString file = target_.IsEmpty() ? CString(u"The temporary file for the printer") : u"The file " + target_;
    return file + u" can't be written.\r\n" + reason;
}

// ---- drawing ----

void Printer::Fill(std::span<const RECT> parts, const Ink& ink, Mix mix) {
    // Black, white and the ink's own colour need no knowledge of what is there. Marks that invert it are the screen's.
    constexpr Mix kBlack = R2_BLACK - 1;
    constexpr Mix kWhite = R2_WHITE - 1;
    if (isOnPage_ && (mix == kMixCopy || mix == kBlack || mix == kWhite)) {
        paper_->Fill(parts, mix == kMixCopy ? MeanOf(ink) : mix == kBlack ? kOpaqueBits : ~DWORD{});
    }
}

void Printer::Draw(const Region& clip, const RECT& target, const Surface& picture) {
    const Region visible = clip & Region(target);
    if (isOnPage_ && !visible.IsEmpty() && picture.Width() > 0 && picture.Height() > 0) {
        paper_->Draw(ClipFor(visible, target), target,
                     {picture.Row(0), picture.Width(), picture.Height(), static_cast<int>(picture.Stride())});
    }
}

void Printer::Write(const Region& clip, const desktop::Paper::Line& line, int width) {
    const int height = line.face.Ascent() + line.face.Descent();
    CRect reach(line.corner, CSize(width, height));
    // Turned about its corner, no point of the line lies farther off than its width and height
    // together: a line of 300 by 40 gets 340 more on each side.
    if (line.degrees != 0) {
        reach.InflateRect(width + height, width + height);
    }
    const Region visible = clip & Region(reach);
    if (isOnPage_ && !visible.IsEmpty()) {
        paper_->Write(ClipFor(visible, reach), line);
    }
}

}  // namespace graphics
