#pragma once

#include <memory>
#include <string>

#include "platform/base/Geometry.h"
#include "platform/base/files/FileRewrite.h"
#include "platform/graphics/Device.h"
#include "platform/graphics/printing/Printing.h"

namespace graphics {

/// The device behind a printer's context. Operations that can fail answer why, and nothing when they worked.
class Printer : public Device {
public:
    using Failure = std::optional<CString>;

    explicit Printer(PrinterSettings settings);
    ~Printer() override { Drop(); }

    /// Inside the margins, on the sheet.
    const CRect& Area() const { return area_; }

    Failure StartDocument(const DOCINFO& document);
    Failure StartPage();
    Failure StartPreviewPage(std::shared_ptr<Surface> pixels, const RECT& place);
    Failure EndPage();
    Failure EndDocument();
    /// Leaves nothing of the document behind.
    void Drop();

    std::optional<int> Capability(int which) const override;
    void Fill(std::span<const RECT> parts, const Ink& ink, Mix mix) override;
    void Draw(const Region& clip, const RECT& target, const Surface& picture) override;
    void Write(const Region& clip, const desktop::Paper::Line& line, int width) override;

private:
    CString DescribeWriteError(int error) const;
    Failure Deliver();

    PrinterSettings settings_;
    CSize sheet_;
    CRect area_;

    CString title_;
    CString target_;       ///< the PDF file; empty for a printer's job
    std::string job_;      ///< the temporary file for a printer
    FileRewrite rewrite_;  ///< of the PDF file
    HostFile file_;        ///< that is being written
    std::shared_ptr<Surface> preview_;
    std::unique_ptr<desktop::Paper> paper_;
    int pageCount_ = 0;
    bool isOnPage_ = false;
};

}  // namespace graphics
