/*
 * Copies UTF-16 text between strings and the clipboard's global memory, opening and closing the
 * clipboard within each call.
 */
#include "platform/controls/common/ClipboardText.h"

#include <algorithm>

#include "platform/base/system/GlobalMemory.h"
#include "platform/windows/transfer/Clipboard.h"

namespace controls {

void PutTextOnClipboard(HWND owner, std::u16string_view text) {
    // The extra unit is the terminator, which GHND has zeroed: "abc" takes 8 bytes.
    const HGLOBAL block = ::GlobalAlloc(GHND, (text.size() + 1) * sizeof(char16_t));
    // Until the clipboard takes the block, it belongs to this function.
    if (!block || !::OpenClipboard(owner)) {
        ::GlobalFree(block);
        return;
    }
    std::copy(text.begin(), text.end(), static_cast<char16_t*>(::GlobalLock(block)));
    ::GlobalUnlock(block);
    ::EmptyClipboard();
    ::SetClipboardData(CF_UNICODETEXT, block);
    ::CloseClipboard();
}

std::u16string GetTextFromClipboard(HWND owner) {
    std::u16string text;
    if (!::IsClipboardFormatAvailable(CF_UNICODETEXT) || !::OpenClipboard(owner)) {
        return text;
    }
    const HANDLE block = ::GetClipboardData(CF_UNICODETEXT);
    if (const auto* const units = static_cast<const char16_t*>(::GlobalLock(block))) {
        // The block may be larger than its text, so the text ends at the first zero, or at the
        // block's end if there is none.
        const char16_t* const end = units + ::GlobalSize(block) / sizeof(char16_t);
        text.assign(units, std::find(units, end, u'\0'));
        ::GlobalUnlock(block);
    }
    ::CloseClipboard();
    return text;
}

}  // namespace controls
