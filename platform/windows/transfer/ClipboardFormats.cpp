/*
 * Converts between the blocks the program works with and the bytes that programs exchange under
 * MIME types, and numbers the registered formats. ToTransferPart is the way out. FromOffer is the
 * way in: OfferedType picks the type to ask for, then OwnBytes or BitmapOfFile shapes what was
 * read. Text travels as UTF-8 with LF, HTML without its header of offsets, a bitmap as a picture
 * file, and other formats byte for byte. MimeType builds a registered format's type from its name,
 * so two programs meet by name and not by number.
 */
#include "platform/windows/transfer/ClipboardFormats.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <optional>

#include "platform/base/text/HostText.h"
#include "platform/base/text/String.h"
#include "platform/desktop/PictureFile.h"
#include "platform/graphics/Object.h"
#include "platform/graphics/gdi/GdiObjects.h"
#include "platform/graphics/images/Picture.h"
#include "platform/graphics/raster/Raster.h"
#include "platform/windows/transfer/Clipboard.h"

namespace windows {

namespace {

constexpr std::string_view kPlainText = "text/plain";
constexpr std::string_view kHtml = "text/html";
constexpr const char* kHtmlCharacters = R"(<meta http-equiv="content-type" content="text/html; charset=utf-8">)";
constexpr std::string_view kStartFragment = "<!--StartFragment-->";
constexpr std::string_view kEndFragment = "<!--EndFragment-->";

/// In which other programs offer pictures, the most faithful first. Own ones go out in the first.
constexpr std::string_view kPictures[] = {"image/png",      "image/bmp",  "image/x-bmp",
                                          "image/x-MS-bmp", "image/jpeg", "image/gif"};

constexpr UINT kFirstRegistered = 0xC000;

// A name's position plus kFirstRegistered is its format number. Names may only be added at the
// end: removing or sorting them would change the meaning of numbers already given out.
std::vector<CString>& FormatNames() {
    static std::vector<CString> names;
    return names;
}

UINT HtmlFormat() {
    // Registered at the first call, so the number depends on how many names came before it.
    static const UINT format = RegisterClipboardFormat(u"HTML Format");
    return format;
}

bool IsText(UINT format) {
    return format == CF_UNICODETEXT || format == CF_TEXT;
}

/// Lines end in CR LF here and in LF with other programs.
std::string ToHostLines(std::string text) {
    std::erase(text, '\r');
    return text;
}

// CRs that come in are dropped and each LF gets a new one, so "a\nb" and "a\r\nb" both become
// "a\r\nb".
std::string FromHostLines(std::string_view text) {
    std::string result;
    for (const char letter : text) {
        if (letter == '\n') {
            result += '\r';
        }
        if (letter != '\r') {
            result += letter;
        }
    }
    return result;
}

/// The number behind a keyword in the block's header.
std::optional<std::size_t> HtmlOffset(std::string_view block, std::string_view keyword) {
    const std::size_t found = block.find(keyword);
    if (found == block.npos) {
        return std::nullopt;
    }
    const char* first = block.data() + found + keyword.size();
    std::size_t offset = 0;
    // Reading stops at the first character that is no digit: "StartHTML:0000000105\r\n" gives 105.
    // An offset beyond the block counts as missing, which keeps the substr in HtmlOf within range.
    const auto [end, error] = std::from_chars(first, block.data() + block.size(), offset);
    return error == std::errc() && offset <= block.size() ? std::optional(offset) : std::nullopt;
}

/// The document without the header of offsets.
std::string HtmlOf(std::string_view block) {
    const auto start = HtmlOffset(block, "StartHTML:");
    const auto end = HtmlOffset(block, "EndHTML:");
    if (!start || !end || *start >= *end) {
        return {};
    }
    return std::string(block.substr(*start, *end - *start));
}

/// Four numbers of fixed width, so that the header's own length is known before it is written.
std::string HtmlHeader(std::size_t startHtml, std::size_t endHtml, std::size_t startFragment, std::size_t endFragment) {
    // The lines take 13, 22, 20, 26 and 24 characters, 105 together, which leaves room for the
    // closing zero. The length stays the same as long as no offset needs more than ten digits.
    char header[128];
    const int length = std::snprintf(
        header, sizeof header,
        "Version:0.9\r\nStartHTML:%010zu\r\nEndHTML:%010zu\r\nStartFragment:%010zu\r\nEndFragment:%010zu\r\n",
        startHtml, endHtml, startFragment, endFragment);
    return {header, static_cast<std::size_t>(length)};
}

std::string HtmlBlock(std::string html) {
    if (html.find(kStartFragment) == html.npos || html.find(kEndFragment) == html.npos) {
        html = "<html><body>" + std::string(kStartFragment) + html + std::string(kEndFragment) + "</body></html>";
    }
    // "Hi" without markers grows to 66 characters behind a header of 105, so StartHTML is 105 and
    // EndHTML 171. The first marker stands at 12 and is 20 long, which puts StartFragment at 137
    // and EndFragment at 139. The closing zero lies outside all of them.
    const std::size_t start = HtmlHeader(0, 0, 0, 0).size();
    return HtmlHeader(start, start + html.size(), start + html.find(kStartFragment) + kStartFragment.size(),
                      start + html.find(kEndFragment)) +
           html + '\0';
}

// The block stays locked, because the view points into it. The caller copies the bytes and then
// calls GlobalUnlock.
std::string_view BytesOf(HGLOBAL block) {
    const auto* bytes = static_cast<const char*>(GlobalLock(block));
    return bytes ? std::string_view(bytes, GlobalSize(block)) : std::string_view();
}

/// Up to the terminating zero; the block may be larger.
std::string TextOf(UINT format, std::string_view bytes) {
    if (format == CF_TEXT) {
        return std::string(bytes.substr(0, bytes.find('\0')));
    }
    std::u16string text(bytes.size() / sizeof(WCHAR), u'\0');
    // Copied, since the bytes need not be aligned for WCHAR. The division above drops an odd last
    // byte.
    std::memcpy(text.data(), bytes.data(), text.size() * sizeof(WCHAR));
    return ToUtf8(std::u16string_view(text).substr(0, text.find(u'\0')));
}

std::string OwnBytes(UINT format, std::string_view bytes) {
    if (format == CF_TEXT) {
        return FromHostLines(bytes) + '\0';
    }
    if (format == CF_UNICODETEXT) {
        const CString text = FromUtf8(FromHostLines(bytes));
        // One more than the length takes the terminating zero along: "Hi" makes 6 bytes.
        return std::string(reinterpret_cast<const char*>(text.GetString()),
                           static_cast<std::size_t>(text.GetLength() + 1) * sizeof(WCHAR));
    }
    return format == HtmlFormat() ? HtmlBlock(std::string(bytes)) : std::string(bytes);
}

std::vector<std::byte> FileOfBitmap(HANDLE handle) {
    const auto* const bitmap = graphics::Find<graphics::Bitmap>(handle);
    if (!bitmap || bitmap->surface->Height() == 0) {
        return {};
    }
    // Opaque and from the top, whatever the bitmap's own kind.
    graphics::Surface plain(bitmap->surface->Width(), bitmap->surface->Height());
    graphics::Copy(plain, graphics::Region(plain.Bounds()), plain.Bounds(), *bitmap->surface, {},
                   static_cast<BYTE>(SRCCOPY >> 16), {}, {graphics::kOpaqueBits, ~DWORD{}});
    const std::vector<BYTE> file =
        desktop::EncodePng({plain.Row(0), plain.Width(), plain.Height(), plain.Width()}, false);
    const auto bytes = std::as_bytes(std::span(file));
    return {bytes.begin(), bytes.end()};
}

/// What is clear in the file becomes white.
HBITMAP BitmapOfFile(std::span<const std::byte> file) {
    const std::optional<graphics::Surface> picture = graphics::DecodedPicture(file);
    const HBITMAP handle = picture ? CreateBitmap(picture->Width(), picture->Height(), 1, 32, nullptr) : nullptr;
    if (const auto* const bitmap = graphics::Find<graphics::Bitmap>(handle)) {
        const graphics::Region all(picture->Bounds());
        // White goes in first and the picture is blended over it; the other way round the fill
        // would cover the picture.
        graphics::Fill(*bitmap->surface, all, all.Bounds(), ~DWORD{});
        graphics::Blend(*bitmap->surface, all, all.Bounds(), *picture, {}, 255);
    }
    return handle;
}

/// What to ask the offer for; empty when it has nothing for the format.
std::string OfferedType(UINT format, const desktop::Offer& offer) {
    const std::vector<std::string> types = offer.Types();
    if (format == CF_BITMAP) {
        // The search follows the order of kPictures, not the offer's: with GIF listed before PNG,
        // PNG is still chosen.
        const auto* const found = std::ranges::find_if(
            kPictures, [&types](std::string_view picture) { return std::ranges::count(types, picture) != 0; });
        return found != std::end(kPictures) ? std::string(*found) : std::string();
    }
    const std::string wanted = MimeType(format);
    // Text comes under many names: "text/plain;charset=utf-8" and older ones.
    const bool isOffered = std::ranges::any_of(types, [&](const std::string& type) {
        // A variant such as "text/plain;charset=utf-8" is enough for a match, but what is returned
        // is the plain name.
        return type == wanted || (IsText(format) && type.starts_with(kPlainText));
    });
    return isOffered ? wanted : std::string();
}

}  // namespace

std::string MimeType(UINT format) {
    if (IsText(format)) {
        return std::string(kPlainText);
    }
    if (format == CF_BITMAP) {
        return std::string(kPictures[0]);
    }
    if (format == HtmlFormat()) {
        return std::string(kHtml);
    }
    constexpr int longest = 256;
    WCHAR name[longest];
    const int length = GetClipboardFormatName(format, name, longest);
    std::string type = "application/x-zedaduvo.";
    for (const char letter : ToUtf8(std::u16string_view(name, static_cast<std::size_t>(length)))) {
        const bool plain = (letter >= '0' && letter <= '9') || ((letter | 0x20) >= 'a' && (letter | 0x20) <= 'z');
        // Other bytes are written as a percent sign and their decimal value, not hexadecimal: "My
        // Format" ends up as "My%32Format".
        type += plain ? std::string(1, letter) : '%' + std::to_string(static_cast<unsigned char>(letter));
    }
    return type;
}

void FreeData(UINT format, HANDLE data) {
    // A bitmap's handle is a graphics object and not global memory, so the format given here must
    // be the one the data was stored under.
    if (format == CF_BITMAP) {
        DeleteObject(data);
    } else {
        GlobalFree(data);
    }
}

desktop::TransferPart ToTransferPart(UINT format, HGLOBAL block) {
    if (format == CF_BITMAP) {
        return {MimeType(format), FileOfBitmap(block)};
    }
    // Copied before the unlock, after which the view may no longer be used.
    std::string bytes(BytesOf(block));
    GlobalUnlock(block);
    if (IsText(format)) {
        bytes = ToHostLines(TextOf(format, bytes));
    } else if (format == HtmlFormat()) {
        bytes = HtmlOf(bytes);
        // Some programs take it for an old code page unless it says itself what it is.
        bytes.insert(0, bytes.empty() ? "" : kHtmlCharacters);
    }
    const auto* first = reinterpret_cast<const std::byte*>(bytes.data());
    return {MimeType(format), {first, first + bytes.size()}};
}

bool IsOffered(UINT format, const desktop::Offer& offer) {
    return !OfferedType(format, offer).empty();
}

std::vector<UINT> OfferedFormats(const desktop::Offer& offer) {
    std::vector<UINT> formats;
    // Types are not turned back into formats. Each known number is tried against the offer
    // instead, so a type whose name was never registered here does not show up.
    for (UINT index = 0; index < FormatNames().size(); ++index) {
        formats.push_back(kFirstRegistered + index);
    }
    formats.insert(formats.end(), {CF_UNICODETEXT, CF_TEXT});
    std::erase_if(formats, [&offer](UINT format) { return !IsOffered(format, offer); });
    return formats;
}

HGLOBAL FromOffer(UINT format, const desktop::Offer& offer) {
    if (!IsOffered(format, offer)) {
        return nullptr;
    }
    const std::vector<std::byte> bytes = offer.Read(OfferedType(format, offer));
    if (format == CF_BITMAP) {
        return BitmapOfFile(bytes);
    }
    return MakeBlock(OwnBytes(format, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
}

HGLOBAL MakeBlock(std::string_view bytes) {
    // The block is asked for with exactly this size, so a terminating zero has to be among the
    // bytes already, as OwnBytes and HtmlBlock see to.
    const HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, bytes.size());
    if (LPVOID target = GlobalLock(block)) {
        std::ranges::copy(bytes, static_cast<char*>(target));
        GlobalUnlock(block);
    }
    return block;
}

}  // namespace windows

using namespace windows;

UINT RegisterClipboardFormat(LPCTSTR name) {
    if (!name || !*name) {
        return 0;
    }
    std::vector<CString>& names = FormatNames();
    const auto found = std::ranges::find_if(names, [name](const CString& known) { return !known.CompareNoCase(name); });
    // Taken before emplace_back, which makes the iterator useless. For a new name it is the old
    // size, the very place the name is about to get: the first gets 0xC000, the second 0xC001. A
    // known name in another case keeps its first spelling, which MimeType then uses.
    const auto index = static_cast<UINT>(found - names.begin());
    if (found == names.end()) {
        names.emplace_back(name);
    }
    return kFirstRegistered + index;
}

int GetClipboardFormatName(UINT format, LPTSTR buffer, int room) {
    const std::vector<CString>& names = FormatNames();
    if (format < kFirstRegistered || format - kFirstRegistered >= names.size() || room <= 0) {
        return 0;
    }
    const CString& name = names[format - kFirstRegistered];
    // One place is kept for the zero: with room for 5, "HTML Format" is cut to "HTML" and the
    // answer is 4.
    const int length = std::min(name.GetLength(), room - 1);
    std::copy_n(name.GetString(), length, buffer);
    buffer[length] = 0;
    return length;
}
