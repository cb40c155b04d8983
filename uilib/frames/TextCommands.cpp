#include "uilib/frames/TextCommands.h"

#include <algorithm>

#include "platform/app/core/Ids.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/frames/View.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/edit/TypingInPlace.h"
#include "platform/windows/input/KeptFocus.h"
#include "platform/windows/transfer/Clipboard.h"
#include "uilib/toolbars/ToolBar.h"

namespace {

struct TextCommand {
    UINT id;
    UINT message;
    LPARAM lParam = 0;
};

constexpr LPARAM kToTheEnd = -1;
constexpr TextCommand kCommands[] = {{ID_EDIT_CLEAR, WM_CLEAR},
                                     {ID_EDIT_COPY, WM_COPY},
                                     {ID_EDIT_CUT, WM_CUT},
                                     {ID_EDIT_PASTE, WM_PASTE},
                                     {ID_EDIT_UNDO, WM_UNDO},
                                     {ID_EDIT_REDO, EM_REDO},
                                     {ID_EDIT_SELECT_ALL, EM_SETSEL, kToTheEnd}};

bool IsText(HWND window) {
    return (::SendMessage(window, WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL) != 0;
}

bool IsInToolbar(HWND window) {
    return std::ranges::any_of(CZavuToolBar::GetAllToolbars(),
                               [window](const CZavuToolBar* bar) { return ::IsChild(bar->m_hWnd, window); });
}

/// The text that has the keyboard when the command runs. Menus and ribbons give it back first, also from a ribbon's own
/// boxes; those of toolbars keep it.
HWND FindText(const CFrameWnd& frame) {
    const HWND focus = ::GetFocus();
    const HWND text = IsText(focus) && IsInToolbar(focus) ? focus : windows::GetKeyboardOwner();
    const bool isOfFrame = frame.IsWindowEnabled() && ::GetAncestor(text, GA_ROOTOWNER) == frame.m_hWnd;
    return isOfFrame && IsText(text) ? text : nullptr;
}

/// Whoever runs the command knows of the text: it lies in the document's own window, or the frame or the program has
/// the handler, and not the document. Nobody knows of a box that a control opens in place.
bool IsTakenForText(CFrameWnd& frame, HWND text, UINT command) {
    AFX_CMDHANDLERINFO handler{};
    if (typing_in_place::IsTyping(text) || !frame.OnCmdMsg(command, CN_COMMAND, nullptr, &handler)) {
        return false;
    }
    const CFrameWnd* const active = frame.GetActiveFrame();
    const CView* const view = active ? active->GetActiveView() : nullptr;
    return handler.pTarget == &frame || handler.pTarget == AfxGetApp() ||
           (view && (view->m_hWnd == text || ::IsChild(view->m_hWnd, text)));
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
        case ID_EDIT_REDO:
            return ::SendMessage(text, EM_CANREDO, 0, 0) != 0;
        default:
            return true;
    }
}

}  // namespace

BOOL RunTextCommand(CFrameWnd& frame, UINT id, int code, void* extra) {
    const TextCommand* const command = std::ranges::find(kCommands, id, &TextCommand::id);
    if (command == std::end(kCommands) || (code != CN_COMMAND && code != CN_UPDATE_COMMAND_UI)) {
        return FALSE;
    }
    const HWND text = FindText(frame);
    if (!text || IsTakenForText(frame, text, id)) {
        return FALSE;
    }
    if (code == CN_UPDATE_COMMAND_UI) {
        static_cast<CCmdUI*>(extra)->Enable(CanRun(text, id));
    } else {
        ::SendMessage(text, command->message, 0, command->lParam);
    }
    return TRUE;
}
