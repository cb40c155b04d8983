#include "export/ErrorLog.h"

#include <fstream>

#include "engine/values/Unicode.h"
#include "export/SqlText.h"

namespace exporting {

namespace {

std::u16string lineOf(std::u16string_view object, std::u16string_view message) {
    return inOneLine(object) + u":  " + inOneLine(message);
}

}  // namespace

void ErrorLog::add(std::u16string_view object, std::u16string_view message) {
    ++failures_;
    lastLine_ = lineOf(object, message);
    appendLine(path_, lastLine_);
}

void ErrorLog::note(std::u16string_view object, std::u16string_view message) {
    const std::u16string line = lineOf(object, message);
    lastLine_ = isClean() ? line : lastLine_;
    appendLine(path_, line);
}

void ErrorLog::addStop() {
    if (isStopped_) {
        return;
    }
    isStopped_ = true;
    lastLine_ = u"Process aborted.";
    appendLine(path_, lastLine_);
}

bool ErrorLog::appendLine(const std::filesystem::path& path, std::u16string_view line) {
    std::ofstream file(path, std::ios::binary | std::ios::app);
    file << engine::toUtf8(line) << "\r\n";
    file.close();
    return !file.fail();
}

std::u16string ErrorLog::read(const std::filesystem::path& path) {
    std::u16string text;
    std::ifstream file(path, std::ios::binary);
    for (std::string line; std::getline(file, line);) {
        if (line.ends_with('\r')) {
            line.pop_back();
        }
        if (!line.empty()) {
            text += engine::toUtf16(line) + std::u16string(lineBreak);
        }
    }
    return text;
}

}  // namespace exporting
