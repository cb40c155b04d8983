/*
 * Hands a printed PDF to pdftotext and pdftoppm and turns what they put out into text or pixels
 * that tests can compare; BytesOf reads the raw file instead.
 */
#include "tests/platform/printing/Pdf.h"

#include <fstream>
#include <iterator>
#include <regex>

#include "tests/support/Command.h"

std::string BytesOf(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

std::string TextOfPdf(const std::filesystem::path& file) {
    // Whether a page's last line has an end as well, depends on the tool's version.
    return std::regex_replace(support::OutputOf({"pdftotext", "-raw", file, "-"}), std::regex("\n?\f"), "\n\f");
}

desktop::Picture PictureOfPdf(const std::filesystem::path& file, int width, int height) {
    const std::string png = support::OutputOf({"pdftoppm", "-png", "-singlefile", "-scale-to-x", std::to_string(width),
                                               "-scale-to-y", std::to_string(height), file});
    // Output that can't be decoded gives an empty picture, so callers must not index its pixels
    // unchecked.
    return desktop::DecodePicture({reinterpret_cast<const BYTE*>(png.data()), png.size()}).value_or(desktop::Picture());
}
