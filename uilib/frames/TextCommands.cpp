#include "uilib/frames/TextCommands.h"

#include <algorithm>

#include "platform/app/core/Ids.h"
#include "platform/app/frames/View.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/windows/transfer/Clipboard.h"
#include "uilib/foundation/KeyboardOwner.h"

namespace {

struct TextCommand {
    UINT id;
    UINT message;
    LPARAM lParam = 0;
};

constexpr LPARAM kToTheEnd = -1;
constexpr TextCommand kCommands[] = {{ID_EDIT_CLEAR, WM_CLEAR}, {ID_EDIT_COPY, WM_COPY},
                                     {ID_EDIT_CUT, WM_CUT},     {ID_EDIT_PASTE, WM_PASTE},
                                     {ID_EDIT_UNDO, WM_UNDO},   {ID_EDIT_SELECT_ALL, EM_SETSEL, kToTheEnd}};

bool IsText(HWND window) {
    return (::SendMessage(window, WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL) != 0;
}

/// The text that the user works on; an open menu has the keyboard.
HWND FindText(const CFrameWnd& frame) {
    const HWND focus = ::GetFocus();
    const HWND text = IsText(focus) ? focus : GetKeyboardOwner();
    const bool isOfFrame = frame.IsWindowEnabled() && ::GetAncestor(text, GA_ROOTOWNER) == frame.m_hWnd;
    return isOfFrame && IsText(text) ? text : nullptr;
}

/// The document would run the command, though the text is not in its window.
bool IsTakenByDocument(CFrameWnd& frame, HWND text, UINT command) {
    const CFrameWnd* const active = frame.GetActiveFrame();
    CView* const view = active ? active->GetActiveView() : nullptr;
    AFX_CMDHANDLERINFO handler{};
    return view && view->m_hWnd != text && !::IsChild(view->m_hWnd, text) &&
           view->OnCmdMsg(command, CN_COMMAND, nullptr, &handler);
}

bool CanRun(HWND text, UINT command) {
    const LONG style = ::GetWindowLong(text, GWL_STYLE);
    DWORD start = 0;
    DWORD end = 0;
    ::SendMessage(text, EM_GETSEL, reinterpret_cast<WPARAM>(&start), reinterpret_cast<LPARAM>(&end));
    const bool hasSelection = start != end;
    switch (command) {
        case ID_EDIT_COPY:
            return hasSelection && !(style & ES_PASSWORD);
        case ID_EDIT_CUT:
            return hasSelection && !(style & (ES_PASSWORD | ES_READONLY));
        case ID_EDIT_CLEAR:
            return hasSelection && !(style & ES_READONLY);
        case ID_EDIT_PASTE:
            return !(style & ES_READONLY) && ::IsClipboardFormatAvailable(CF_UNICODETEXT);
        case ID_EDIT_UNDO:
            return ::SendMessage(text, EM_CANUNDO, 0, 0) != 0;
        default:
            return true;
    }
}

}  // namespace

BOOL RunTextCommand(CFrameWnd& frame, UINT id, int code, void* extra, const AFX_CMDHANDLERINFO* info) {
    const TextCommand* const command = std::ranges::find(kCommands, id, &TextCommand::id);
    if (command == std::end(kCommands) || (code != CN_COMMAND && code != CN_UPDATE_COMMAND_UI)) {
        return FALSE;
    }
    const HWND text = FindText(frame);
    if (!text || !IsTakenByDocument(frame, text, id)) {
        return FALSE;
    }
    if (code == CN_UPDATE_COMMAND_UI) {
        static_cast<CCmdUI*>(extra)->Enable(CanRun(text, id));
    } else if (!info) {
        ::SendMessage(text, command->message, 0, command->lParam);
    }
    return TRUE;
}
