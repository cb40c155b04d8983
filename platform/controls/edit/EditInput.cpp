// What the keyboard and the mouse do in an edit control.

#include <algorithm>

#include "platform/controls/edit/Edit.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/menus/Menu.h"
#include "platform/windows/transfer/Clipboard.h"

namespace controls {

namespace {

constexpr UINT kScrollMilliseconds = 50;

bool IsDown(int key) {
    return ::GetKeyState(key) < 0;
}

}  // namespace

void Edit::MoveTo(std::size_t place, bool extends, std::size_t line) {
    text_.Select(extends ? text_.Anchor() : place, place);
    isAtLineEnd_ = line < lines_.LineOf(place);
    wantedX_ = -1;
    Invalidate();
    ShowCaretPlace();
    UpdateCaret();
}

void Edit::MoveByLines(int lines, bool extends) {
    const int x = wantedX_ >= 0 ? wantedX_ : CaretPoint().x + scrollX_;
    const int last = static_cast<int>(lines_.Count()) - 1;
    const auto target = static_cast<std::size_t>(std::clamp(static_cast<int>(CaretLine()) + lines, 0, last));
    const EditLines::Line& line = lines_[target];
    MoveTo(lines_.PlaceAt(text_.Text(), line, x - scrollX_ - LineLeft(line)), extends, target);
    wantedX_ = x;
}

void Edit::OnKey(WPARAM key) {
    const bool extends = IsDown(VK_SHIFT);
    const bool isControl = IsDown(VK_CONTROL);
    const std::size_t caret = text_.Caret();
    const EditLines::Line& line = lines_[CaretLine()];
    switch (key) {
        case VK_LEFT:
            MoveTo(text_.HasSelection() && !extends ? text_.SelectionStart()
                   : isControl                      ? text_.PreviousWord(caret)
                                                    : text_.Previous(caret),
                   extends);
            return;
        case VK_RIGHT:
            MoveTo(text_.HasSelection() && !extends ? text_.SelectionEnd()
                   : isControl                      ? text_.NextWord(caret)
                                                    : text_.Next(caret),
                   extends);
            return;
        case VK_HOME:
            MoveTo(isControl ? 0 : line.start, extends);
            return;
        case VK_END:
            if (isControl) {
                MoveTo(text_.Length(), extends);
            } else {
                MoveTo(EditLines::EndOf(text_.Text(), line), extends, CaretLine());
            }
            return;
        case VK_UP:
        case VK_DOWN:
            if (IsMultiLine()) {
                MoveByLines(key == VK_UP ? -1 : 1, extends);
            } else {
                MoveTo(key == VK_UP ? text_.Previous(caret) : text_.Next(caret), extends);
            }
            return;
        case VK_PRIOR:
        case VK_NEXT:
            MoveByLines((key == VK_PRIOR ? -1 : 1) * std::max(1, LinesShown() - 1), extends);
            return;
        case VK_DELETE:
            if (extends && text_.HasSelection()) {
                ::SendMessage(Window(), WM_CUT, 0, 0);
            } else if (text_.HasSelection()) {
                Remove(text_.SelectionStart(), text_.SelectionEnd());
            } else {
                Remove(caret, isControl ? text_.NextWord(caret) : text_.Next(caret));
            }
            return;
        case VK_INSERT:
            if (isControl) {
                ::SendMessage(Window(), WM_COPY, 0, 0);
            } else if (extends) {
                ::SendMessage(Window(), WM_PASTE, 0, 0);
            }
            return;
        default:
            return;
    }
}

void Edit::OnCharacter(char16_t character) {
    constexpr char16_t kSelectAll = 1;
    constexpr char16_t kCopy = 3;
    constexpr char16_t kPaste = 22;
    constexpr char16_t kCut = 24;
    constexpr char16_t kRedo = 25;
    constexpr char16_t kUndo = 26;
    constexpr char16_t kDeleteWord = 127;
    const std::size_t caret = text_.Caret();
    switch (character) {
        case kSelectAll:
            SetSelection(0, -1);
            return;
        // As messages, so that whoever took the window over can have a say.
        case kCopy:
            ::SendMessage(Window(), WM_COPY, 0, 0);
            return;
        case kPaste:
            ::SendMessage(Window(), WM_PASTE, 0, 0);
            return;
        case kCut:
            ::SendMessage(Window(), WM_CUT, 0, 0);
            return;
        case kUndo:
            ::SendMessage(Window(), ::GetKeyState(VK_SHIFT) < 0 ? EM_REDO : WM_UNDO, 0, 0);
            return;
        case kRedo:
            ::SendMessage(Window(), EM_REDO, 0, 0);
            return;
        case u'\b':
        case kDeleteWord:
            if (text_.HasSelection()) {
                Remove(text_.SelectionStart(), text_.SelectionEnd());
            } else {
                Remove(character == kDeleteWord ? text_.PreviousWord(caret) : text_.Previous(caret), caret);
            }
            return;
        case u'\r':
            if (IsMultiLine() && !IsReadOnly()) {
                Insert(u"\r\n", true);
            }
            return;
        default:
            break;
    }
    const bool isAllowed = (character >= u' ' || (character == u'\t' && IsMultiLine())) && !IsReadOnly();
    const bool isRefusedSign = HasStyle(ES_NUMBER) && (character < u'0' || character > u'9');
    if (!isAllowed || isRefusedSign) {
        ::MessageBeep(0);
        return;
    }
    Insert({&character, 1}, true);
}

void Edit::OnMouseDown(POINT point, bool extends) {
    if (!windows::FocusByPress(Window(), Window())) {
        return;
    }
    press_.Begin(Window());
    MoveTo(PlaceAt(point), extends, LineAt(point));
    ::SetTimer(Window(), kScrollTimer, kScrollMilliseconds, nullptr);
}

void Edit::OnDoubleClick(POINT point) {
    const EditLines::Line& line = lines_[LineAt(point)];
    text_.SelectWord(lines_.CharacterAt(text_.Text(), line, point.x - LineLeft(line)));
    isAtLineEnd_ = false;
    wantedX_ = -1;
    Invalidate();
    UpdateCaret();
}

void Edit::OnMouseMove(POINT point) {
    if (press_ && PlaceAt(point) != text_.Caret()) {
        MoveTo(PlaceAt(point), true, LineAt(point));
    }
}

void Edit::MakeCaret() {
    ::CreateCaret(Window(), nullptr, std::max(1, ::GetScreenResolution() / 96), lines_.Height());
    UpdateCaret();
    ::ShowCaret(Window());
}

void Edit::OnFocus(bool hasFocus) {
    hasFocus ? MakeCaret() : static_cast<void>(::DestroyCaret());
    Invalidate();
    Notify(hasFocus ? EN_SETFOCUS : EN_KILLFOCUS);
}

bool Edit::ShowBalloon(const EDITBALLOONTIP& contents) {
    // The next key ends it, so the keyboard has to be here.
    ::SetFocus(Window());
    const RECT client = Client();
    POINT target = {std::clamp<int>(CaretPoint().x, 0, client.right), client.bottom};
    ::ClientToScreen(Window(), &target);
    return balloon_.Show(Window(), target, contents);
}

void Edit::OnContextMenu(LPARAM place) {
    struct Entry {
        UINT message;
        LPCTSTR text;
        bool isPossible;
    };
    const bool canChange = !IsReadOnly() && IsEnabled();
    const bool hasSelection = text_.HasSelection();
    const Entry entries[] = {
        {WM_UNDO, u"&Undo\tCtrl+Z", canChange && text_.CanUndo()},
        {0, nullptr, false},
        {WM_CUT, u"Cu&t\tCtrl+X", canChange && hasSelection && !IsPassword()},
        {WM_COPY, u"&Copy\tCtrl+C", hasSelection && !IsPassword()},
        {WM_PASTE, u"&Paste\tCtrl+V", canChange && ::IsClipboardFormatAvailable(CF_UNICODETEXT)},
        {WM_CLEAR, u"&Delete\tDel", canChange && hasSelection},
        {0, nullptr, false},
        {EM_SETSEL, u"Select &all\tCtrl+A", text_.Length() > 0},
    };
    const HMENU menu = ::CreatePopupMenu();
    for (const Entry& entry : entries) {
        ::AppendMenu(menu, entry.text ? MF_STRING | (entry.isPossible ? 0 : MF_GRAYED) : MF_SEPARATOR, entry.message,
                     entry.text);
    }

    // From the keyboard there is no place: at the caret then.
    POINT corner = {GET_X_LPARAM(place), GET_Y_LPARAM(place)};
    if (place == -1) {
        corner = CaretPoint();
        corner.y += lines_.Height();
        ::ClientToScreen(Window(), &corner);
    }
    ::SetFocus(Window());
    const HWND window = Window();
    const auto chosen = static_cast<UINT>(
        ::TrackPopupMenu(menu, TPM_RETURNCMD | TPM_RIGHTBUTTON, corner.x, corner.y, 0, window, nullptr));
    ::DestroyMenu(menu);
    if (chosen && ::IsWindow(window)) {
        ::SendMessage(window, chosen, 0, chosen == EM_SETSEL ? -1 : 0);
    }
}

}  // namespace controls
