#include "uilib/toolbars/commands/Labels.h"

#include "platform/windows/input/KeyInput.h"
#include "platform/windows/menus/Menu.h"
#include "uilib/foundation/LocalResource.h"

CString CommandTip(UINT command) {
    constexpr UINT kLastString = 0xFFFF;
    CString text;
    if (command == 0 || command > kLastString || !text.LoadString(command)) {
        return {};
    }
    const int lineEnd = text.Find(u'\n');
    return lineEnd < 0 ? CString() : text.Mid(lineEnd + 1);
}

CString MenuItemText(HMENU menu, int position) {
    WCHAR text[1024 + 1];
    const int room = static_cast<int>(std::size(text));
    return {text, ::GetMenuString(menu, static_cast<UINT>(position), text, room, MF_BYPOSITION)};
}

CString BeforeTab(const CString& label) {
    const int tab = label.Find(u'\t');
    return tab < 0 ? label : label.Left(tab);
}
