/*
 * Keeps the lines of a log in memory and appends each to a file at once, while counting failures
 * and doubts for the verdict at the end.
 */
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
    addLine(lineOf(object, message));
}

// Counts in both numbers, by way of `add`, so `isWhole` can compare them.
void ErrorLog::doubt(std::u16string_view object, std::u16string_view message) {
    ++doubts_;
    add(object, message);
}

void ErrorLog::note(std::u16string_view object, std::u16string_view message) {
    addLine(lineOf(object, message));
}

void ErrorLog::addStop() {
    if (!isStopped_) {
        isStopped_ = true;
        addLine(u"Process aborted.");
    }
}

// Memory comes first, and a failed write is ignored: the text stays complete without the file.
void ErrorLog::addLine(std::u16string_view line) {
    (text_ += line) += lineBreak;
    appendLine(path_, line);
}

// Closed before the check, since a full disk may show only when the buffer is written out.
bool ErrorLog::appendLine(const std::filesystem::path& path, std::u16string_view line) {
    std::ofstream file(path, std::ios::binary | std::ios::app);
    file << engine::toUtf8(line) << "\r\n";
    file.close();
    return !file.fail();
}

}  // namespace exporting
