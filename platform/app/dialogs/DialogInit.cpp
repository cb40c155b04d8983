#include "platform/app/dialogs/DialogInit.h"

#include <cstring>
#include <string>

#include "platform/base/resources/Resource.h"
#include "platform/controls/boxes/ComboBoxMessages.h"
#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/windows/WindowPlatform.h"

BOOL ExecuteDlgInit(HWND dialog, LPCTSTR templateName) {
    const LPCTSTR kind = MAKEINTRESOURCE(240);
    const auto data = templateName
                          ? FindResourceData(AfxFindResourceHandle(templateName, RT_DIALOG), templateName, kind)
                          : std::span<const std::byte>();
    if (data.empty()) {
        return TRUE;
    }
    std::u16string words(data.size() / sizeof(WCHAR), u'\0');
    std::memcpy(words.data(), data.data(), words.size() * sizeof(WCHAR));
    for (std::size_t row = 0; row < words.size();) {
        const std::size_t text = row + 2;
        const std::size_t end = words.find(u'\0', text);
        if (end == words.npos || (words[row + 1] != LB_ADDSTRING && words[row + 1] != CB_ADDSTRING)) {
            return FALSE;
        }
        ::SendMessage(::GetDlgItem(dialog, words[row]), words[row + 1], 0, reinterpret_cast<LPARAM>(&words[text]));
        row = end + 1;
    }
    return TRUE;
}
