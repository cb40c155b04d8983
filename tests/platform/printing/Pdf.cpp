#include "tests/platform/printing/Pdf.h"

#include <cstdio>
#include <fstream>
#include <iterator>

std::string OutputOf(const std::string& command) {
    FILE* const pipe = popen((command + " 2>&1").c_str(), "r");
    std::string output;
    for (int byte; (byte = std::fgetc(pipe)) != EOF;) {
        output += static_cast<char>(byte);
    }
    return pclose(pipe) == 0 ? output : output + "[failed]";
}

std::string BytesOf(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

std::string TextOfPdf(const std::filesystem::path& file) {
    return OutputOf("pdftotext -raw '" + file.string() + "' -");
}

desktop::Picture PictureOfPdf(const std::filesystem::path& file, int width, int height) {
    const std::string png = OutputOf("pdftoppm -png -singlefile -scale-to-x " + std::to_string(width) +
                                     " -scale-to-y " + std::to_string(height) + " '" + file.string() + "'");
    return desktop::DecodePicture({reinterpret_cast<const BYTE*>(png.data()), png.size()}).value_or(desktop::Picture());
}
