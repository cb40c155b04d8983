/*
 * Turns typed text into a path by trying readings in a fixed order: text that exists as a name
 * wins, then outer spaces and quotes are dropped, then a file address is decoded, and last a
 * leading ~ is replaced by the home folder.
 */
#include "platform/base/files/TypedPath.h"

#include <charconv>

#include "platform/base/files/FileSystem.h"
#include "platform/base/files/Path.h"
#include "platform/base/files/UserFolders.h"

namespace {

CString WithoutQuotes(const CString& text) {
    const int length = text.GetLength();
    const bool isQuoted = length > 1 && (text[0] == u'"' || text[0] == u'\'') && text[length - 1] == text[0];
    return isQuoted ? text.Mid(1, length - 2) : text;
}

/// "%20" stands for the byte 0x20.
std::string DecodeAddress(std::string_view address) {
    constexpr std::size_t kDigits = 2;
    constexpr int kHexadecimal = 16;
    std::string bytes;
    for (std::size_t position = 0; position < address.size(); ++position) {
        const std::string_view digits = address.substr(position + 1, kDigits);
        unsigned char byte = 0;
        const char* const end = digits.data() + digits.size();
        // "%2" at the end, "%zz" and "%00" stay as they are written; a zero byte would end the
        // name early.
        const bool isCode = address[position] == '%' && digits.size() == kDigits &&
                            std::from_chars(digits.data(), end, byte, kHexadecimal).ptr == end && byte != 0;
        bytes += isCode ? static_cast<char>(byte) : address[position];
        position += isCode ? kDigits : 0;
    }
    return bytes;
}

}  // namespace

CString PathMeantBy(const CString& typed) {
    if (::PathFileExists(typed)) {
        return typed;
    }
    const CString path = WithoutQuotes(CString(typed).Trim());
    if (const CString start = u"file://"; path.Left(start.GetLength() + 1) == start + u'/') {
        // Decoding works on host bytes, so "%C3%A9" joins into one character afterwards, and "%5C"
        // stays part of a name instead of turning into "/".
        return FromHostPath(DecodeAddress(ToHostPath(path.Mid(start.GetLength()).View())));
    }
    const bool isBelowHome = path == u"~" || path.Left(2) == u"~/" || path.Left(2) == u"~\\";
    return isBelowHome ? FromHostPath(GetUserHomeFolder()) + path.Mid(1) : path;
}
