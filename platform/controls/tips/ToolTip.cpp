/*
 * Decides which tool's tip is seen, and when. Mouse messages arrive through Relay or the shared
 * mouse hook and meet in OnMouse, which keeps `hovered_` current and starts the timers; OnTimer
 * then leads to Show, Hide or Pop. `hovered_` and `shown_` are indexes into the tools, -1 for
 * none, and may differ, as a tip can be gone while the pointer still rests on its tool.
 * Notifications run the program's code, which may change the tools or end the window, so Show
 * looks at both again after them.
 */
#include "platform/controls/tips/ToolTip.h"

#include <algorithm>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/base/resources/Resource.h"
#include "platform/base/time/Clock.h"
#include "platform/desktop/Display.h"

namespace controls {

namespace {

constexpr UINT_PTR kShowTimer = 1;
constexpr UINT_PTR kHideTimer = 2;
constexpr UINT_PTR kWatchTimer = 3;
constexpr UINT kWatchMilliseconds = 100;
/// After a tip went, the next one comes sooner for so long.
constexpr DWORD kMemory = 300;

/// Tips with tools that nobody relays for.
std::vector<ToolTip*> watching;
HHOOK mouseHook = nullptr;

bool IsMove(UINT message) {
    return message == WM_MOUSEMOVE || message == WM_NCMOUSEMOVE;
}

}  // namespace

ToolTip::ToolTip(HWND window) : Control(window), ground_(CLR_DEFAULT), text_(CLR_DEFAULT) {
    // Gives the three delays their first values; they have no initializers of their own.
    SetDelay(TTDT_AUTOMATIC, -1);
}

ToolTip::~ToolTip() {
    // A tip leaves the list only here, even if its self-watched tools were deleted before. The
    // last one to go takes the hook with it.
    std::erase(watching, this);
    if (watching.empty() && mouseHook) {
        ::UnhookWindowsHookEx(std::exchange(mouseHook, nullptr));
    }
    ::DeleteObject(titleFont_);
}

LRESULT ToolTip::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_NCCREATE:
            // Whatever its maker asked for: it lies above all, and the keyboard stays where it is.
            ::SetWindowLong(Window(), GWL_EXSTYLE,
                            ::GetWindowLong(Window(), GWL_EXSTYLE) | static_cast<LONG>(WS_EX_TOPMOST) |
                                static_cast<LONG>(WS_EX_TOOLWINDOW) | static_cast<LONG>(WS_EX_NOACTIVATE));
            return Default(message, wParam, lParam);
        case WM_CREATE:
            ::SendMessage(Window(), WM_SETFONT, reinterpret_cast<WPARAM>(::GetStockObject(DEFAULT_GUI_FONT)), FALSE);
            return 0;
        // The title font is a bold copy of the text font, so it is dropped here and TitleFont
        // makes a new one when it is next needed.
        case WM_SETFONT:
            ::DeleteObject(std::exchange(titleFont_, nullptr));
            return 0;
        case WM_MOUSEACTIVATE:
            return MA_NOACTIVATE;
        case WM_LBUTTONDOWN:
        case WM_RBUTTONDOWN:
            Hide();
            return 0;
        case WM_TIMER:
            OnTimer(wParam);
            return 0;

        case TTM_ACTIVATE:
            isActive_ = wParam != 0;
            if (!isActive_) {
                Pop();
            }
            return 0;
        case TTM_RELAYEVENT:
            Relay(*reinterpret_cast<const MSG*>(lParam));
            return 0;
        case TTM_POP:
            Pop();
            return 0;
        case TTM_SETDELAYTIME:
            // The low word is read with its sign, so that -1 arrives as a negative number and
            // brings back the usual delay.
            SetDelay(wParam, static_cast<SHORT>(LOWORD(static_cast<DWORD_PTR>(lParam))));
            return 0;
        case TTM_GETDELAYTIME:
            return static_cast<LRESULT>(wParam == TTDT_RESHOW    ? reshowDelay_
                                        : wParam == TTDT_AUTOPOP ? showTime_
                                                                 : initialDelay_);
        case TTM_GETTOOLCOUNT:
            return static_cast<LRESULT>(tools_.size());
        case TTM_TRACKPOSITION:
            trackPoint_ = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
            // Only a tracked tip that is showing moves at once. Otherwise the point is kept for
            // the next time one is shown.
            if (const Tool* const tool = At(shown_); tool && (tool->info.uFlags & TTF_TRACK)) {
                Refresh();
            }
            return 0;
        case TTM_ADDTOOL:
        case TTM_DELTOOL:
        case TTM_NEWTOOLRECT:
        case TTM_GETTOOLINFO:
        case TTM_SETTOOLINFO:
        case TTM_GETTEXT:
        case TTM_UPDATETIPTEXT:
        case TTM_ENUMTOOLS:
        case TTM_TRACKACTIVATE:
            return lParam ? OnToolMessage(message, wParam, *reinterpret_cast<TOOLINFO*>(lParam)) : 0;
        case TTM_GETCURRENTTOOL:
            // Without a structure the answer only says whether the pointer is on a tool. It goes
            // by `hovered_`, so the tip itself need not be visible.
            return lParam ? Tell(hovered_, *reinterpret_cast<TOOLINFO*>(lParam)) : hovered_ >= 0;
        default:
            return OnLookMessage(message, wParam, lParam);
    }
}

LRESULT ToolTip::OnToolMessage(UINT message, WPARAM wParam, TOOLINFO& tool) {
    if (message == TTM_ADDTOOL) {
        Add(tool);
        return TRUE;
    }
    // Here wParam is the index and the structure is mere output, so this comes before the search
    // by identity.
    if (message == TTM_ENUMTOOLS) {
        return Tell(static_cast<int>(wParam), tool);
    }
    const int index = Find(tool);
    if (index < 0) {
        return 0;
    }
    Tool& known = tools_[static_cast<std::size_t>(index)];
    switch (message) {
        case TTM_DELTOOL:
            Delete(index);
            return 0;
        case TTM_NEWTOOLRECT:
            known.info.rect = tool.rect;
            return 0;
        case TTM_GETTOOLINFO:
            return Tell(index, tool);
        case TTM_SETTOOLINFO:
            known.info = tool;
            SetText(known, tool);
            return 0;
        case TTM_GETTEXT: {
            constexpr int kUsualRoom = 80;
            // The room includes the closing zero: a wParam of 10 yields at most 9 characters, and
            // 0 stands for the usual 80.
            const int room = wParam > 0 ? static_cast<int>(wParam) : kUsualRoom;
            const CString text = TextOf(index);
            const int length = std::min(text.GetLength(), room - 1);
            std::copy_n(text.GetString(), length, tool.lpszText);
            tool.lpszText[length] = 0;
            return length;
        }
        case TTM_UPDATETIPTEXT:
            // The module goes along with the text, which may be a resource number that means
            // nothing without it.
            known.info.hinst = tool.hinst;
            SetText(known, tool);
            if (index == shown_) {
                Refresh();
            }
            return 0;
        case TTM_TRACKACTIVATE:
            if (wParam) {
                Show(index);
            } else if (index == shown_) {
                Hide();
            }
            return 0;
        default:
            return 0;
    }
}

// ---- tools ----

const ToolTip::Tool* ToolTip::At(int index) const {
    return index >= 0 && index < static_cast<int>(tools_.size()) ? &tools_[static_cast<std::size_t>(index)] : nullptr;
}

int ToolTip::Find(const TOOLINFO& sought) const {
    // A window tool is found by `uId` alone, since its handle is unique; other numbers count only
    // together with their owner. The flag that decides is that of the known tool, not of the one
    // sought.
    const auto found = std::ranges::find_if(tools_, [&](const Tool& tool) {
        const bool isWindow = (tool.info.uFlags & TTF_IDISHWND) != 0;
        return tool.info.uId == sought.uId && (isWindow || tool.info.hwnd == sought.hwnd);
    });
    return found == tools_.end() ? -1 : static_cast<int>(found - tools_.begin());
}

void ToolTip::Add(const TOOLINFO& from) {
    Tool& tool = tools_.emplace_back(Tool{from, {}});
    SetText(tool, from);
    // One hook serves all tips in the list, and each tip stands there once. The hook covers only
    // the thread that sets it, the one that adds the first such tool.
    if ((from.uFlags & TTF_SUBCLASS) && std::ranges::find(watching, this) == watching.end()) {
        watching.push_back(this);
        mouseHook = mouseHook ? mouseHook : ::SetWindowsHookEx(WH_MOUSE, WatchMouse, nullptr, ::GetCurrentThreadId());
    }
}

void ToolTip::Delete(int index) {
    // Must come before the erasing: Hide still notifies with the old index.
    if (index == hovered_ || index == shown_) {
        Pop();
    }
    tools_.erase(tools_.begin() + index);
    // Later tools move down by one, and the indexes follow. If tool 1 goes while 3 is hovered,
    // `hovered_` becomes 2.
    hovered_ -= hovered_ > index ? 1 : 0;
    shown_ -= shown_ > index ? 1 : 0;
}

void ToolTip::SetText(Tool& tool, const TOOLINFO& from) {
    // Keeps the rule TextOf relies on: a real string is copied and `info.lpszText` becomes null,
    // while a callback mark or resource number stays in `info.lpszText` and the copy is empty.
    const bool isText = from.lpszText && from.lpszText != LPSTR_TEXTCALLBACK && !IS_INTRESOURCE(from.lpszText);
    tool.text = isText ? from.lpszText : u"";
    tool.info.lpszText = isText ? nullptr : from.lpszText;
}

bool ToolTip::Tell(int index, TOOLINFO& to) const {
    const Tool* const tool = At(index);
    if (!tool) {
        return false;
    }
    // The next assignment overwrites the caller's pointer, so it is saved first. Without a buffer
    // the caller gets what is stored: null for an own text, else the callback mark or resource
    // number.
    const LPWSTR buffer = to.lpszText;
    to = tool->info;
    if (buffer) {
        // So much room a caller has to have.
        constexpr int kRoom = 80;
        const int length = std::min(tool->text.GetLength(), kRoom - 1);
        std::copy_n(tool->text.GetString(), length, buffer);
        buffer[length] = 0;
        to.lpszText = buffer;
    }
    return true;
}

RECT ToolTip::AreaOf(const Tool& tool) {
    // A tool's rectangle counts from the client area of its window and is mapped as two points; a
    // window tool has its present frame asked for instead.
    RECT area = tool.info.rect;
    if (tool.info.uFlags & TTF_IDISHWND) {
        ::GetWindowRect(reinterpret_cast<HWND>(tool.info.uId), &area);
    } else {
        ::MapWindowPoints(tool.info.hwnd, nullptr, reinterpret_cast<POINT*>(&area), 2);
    }
    return area;
}

int ToolTip::ToolAt(HWND window, POINT screen) const {
    // The first tool that fits wins. Tracked ones are passed over, as the pointer has no say in
    // them, and a window tool matches only its own handle, not that of a child.
    const auto found = std::ranges::find_if(tools_, [&](const Tool& tool) {
        if (tool.info.uFlags & TTF_TRACK) {
            return false;
        }
        if (tool.info.uFlags & TTF_IDISHWND) {
            return reinterpret_cast<HWND>(tool.info.uId) == window;
        }
        const RECT area = AreaOf(tool);
        return tool.info.hwnd == window && ::PtInRect(&area, screen);
    });
    return found == tools_.end() ? -1 : static_cast<int>(found - tools_.begin());
}

// The caller supplies the header because it may be the head of a larger structure, as with
// TTN_GETDISPINFO, where the answer comes back in the fields behind it. The index is not checked
// here.
LRESULT ToolTip::NotifyTool(int index, NMHDR& header, int code) const {
    const TOOLINFO& tool = tools_[static_cast<std::size_t>(index)].info;
    header = {Window(), tool.uId, static_cast<UINT>(code)};
    return ::SendMessage(tool.hwnd, WM_NOTIFY, tool.uId, reinterpret_cast<LPARAM>(&header));
}

CString ToolTip::TextOf(int index) {
    const Tool& tool = tools_[static_cast<std::size_t>(index)];
    LPCWSTR text = tool.info.lpszText;
    HINSTANCE module = tool.info.hinst;
    if (!text) {
        return tool.text;
    }
    NMTTDISPINFO asked{};
    if (text == LPSTR_TEXTCALLBACK) {
        // The program may fill the small buffer, point to a text of its own, or answer a resource
        // number with its module.
        asked.lpszText = asked.szText;
        asked.uFlags = tool.info.uFlags;
        asked.lParam = tool.info.lParam;
        // `tool` is not used after this call, because the program may change the list of tools
        // while it answers.
        NotifyTool(index, asked.hdr, TTN_GETDISPINFO);
        text = asked.lpszText;
        module = asked.hinst;
    }
    if (text && IS_INTRESOURCE(text)) {
        const auto found = ::FindStringResource(module, static_cast<UINT>(reinterpret_cast<UINT_PTR>(text)));
        return found ? CString(found->data(), static_cast<int>(found->size())) : CString();
    }
    return text;
}

// ---- coming and going ----

void ToolTip::SetDelay(WPARAM kind, int milliseconds) {
    constexpr UINT kTimesShown = 10;
    constexpr UINT kPartOfReshow = 5;
    const bool isUsual = milliseconds < 0;
    // Automatic delays derive from one base. With a double-click time of 500, -1 gives 500 before
    // the first tip, 100 before the next and 5000 of showing; an automatic 200 gives 200, 40 and
    // 2000. For a single kind, a value that is not negative is taken as it is.
    const UINT automatic = isUsual || kind != TTDT_AUTOMATIC ? ::GetDoubleClickTime() : static_cast<UINT>(milliseconds);
    const auto set = [&](WPARAM which, UINT& delay, UINT usual) {
        if (kind == which || kind == TTDT_AUTOMATIC) {
            delay = isUsual || kind == TTDT_AUTOMATIC ? usual : static_cast<UINT>(milliseconds);
        }
    };
    set(TTDT_INITIAL, initialDelay_, automatic);
    set(TTDT_RESHOW, reshowDelay_, automatic / kPartOfReshow);
    set(TTDT_AUTOPOP, showTime_, automatic * kTimesShown);
}

LRESULT ToolTip::WatchMouse(int code, WPARAM wParam, LPARAM lParam) {
    if (code == HC_ACTION) {
        const auto& mouse = *reinterpret_cast<const MOUSEHOOKSTRUCT*>(lParam);
        // Works on a copy, since the notifications sent from OnMouse can add tips to the list or
        // remove them and would upset the loop.
        const std::vector<ToolTip*> all = watching;
        for (ToolTip* const tip : all) {
            // A tip may end another one in its notifications.
            if (std::ranges::find(watching, tip) == watching.end()) {
                continue;
            }
            const Tool* const under = tip->At(tip->ToolAt(mouse.hwnd, mouse.pt));
            const Tool* const former = tip->At(tip->hovered_);
            // The former tool counts too: otherwise the step from a self-watched tool onto bare
            // ground would not be passed on. Tips whose tools are all relayed are left out, or
            // they would hear of each movement twice.
            if ((under && (under->info.uFlags & TTF_SUBCLASS)) || (former && (former->info.uFlags & TTF_SUBCLASS))) {
                tip->OnMouse(mouse.hwnd, static_cast<UINT>(wParam), mouse.pt);
            }
        }
    }
    return ::CallNextHookEx(nullptr, code, wParam, lParam);
}

void ToolTip::Relay(const MSG& message) {
    const bool isClient = message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST;
    const bool isFrame = message.message >= WM_NCMOUSEMOVE && message.message <= WM_NCMBUTTONDBLCLK;
    if (isClient || isFrame) {
        // Messages of the frame already carry screen positions, those of the client area do not.
        POINT screen = {GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam)};
        if (isClient) {
            ::ClientToScreen(message.hwnd, &screen);
        }
        OnMouse(message.hwnd, message.message, screen);
    } else if (message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN) {
        ::KillTimer(Window(), kShowTimer);
        Hide();
    }
}

void ToolTip::OnMouse(HWND window, UINT message, POINT screen) {
    if (!isActive_) {
        return;
    }
    if (!IsMove(message)) {
        // It stays away until the pointer comes back to the tool.
        ::KillTimer(Window(), kShowTimer);
        Hide();
        return;
    }
    // Movements leave a tracked tip alone, as the program places and ends it. A button, handled
    // above, still hides it.
    if (const Tool* const tool = At(shown_); tool && (tool->info.uFlags & TTF_TRACK)) {
        return;
    }
    // Windows also sends mouse moves without any change of place, for example when windows come or
    // go under the pointer. They must not prolong the wait.
    const bool hasMoved = screen.x != lastPoint_.x || screen.y != lastPoint_.y;
    lastPoint_ = screen;
    const int under = ToolAt(window, screen);
    // KillTimer succeeds only while the wait is still running. So a movement restarts the wait,
    // but once a button, a key or the time limit has ended it or the tip, nothing starts it again
    // on the same tool.
    if (under == hovered_) {
        // It appears when the pointer rests.
        if (hasMoved && shown_ < 0 && ::KillTimer(Window(), kShowTimer)) {
            ::SetTimer(Window(), kShowTimer, initialDelay_, nullptr);
        }
        return;
    }
    Hide();
    ::KillTimer(Window(), kShowTimer);
    hovered_ = under;
    if (under >= 0) {
        // If a tip was showing, Hide has just set `hiddenAt_`, so going straight from tool to tool
        // takes the short delay. A tip hidden at 1000 makes 1200 count as next, but not 1400. The
        // unsigned difference also holds when the tick count wraps.
        const bool isNext = hiddenAt_ != 0 && ::GetTickCount() - hiddenAt_ < kMemory;
        ::SetTimer(Window(), kShowTimer, isNext ? reshowDelay_ : initialDelay_, nullptr);
        ::SetTimer(Window(), kWatchTimer, kWatchMilliseconds, nullptr);
    }
}

void ToolTip::OnTimer(UINT_PTR timer) {
    switch (timer) {
        case kShowTimer:
            ::KillTimer(Window(), kShowTimer);
            Show(hovered_);
            break;
        case kHideTimer:
            Hide();
            break;
        case kWatchTimer: {
            // Nobody may tell that the pointer has left.
            const Tool* const tool = At(hovered_);
            POINT pointer;
            ::GetCursorPos(&pointer);
            const HWND window = ::WindowFromPoint(pointer);
            const RECT area = tool ? AreaOf(*tool) : RECT{};
            // Being inside the area is not enough, as another window may cover the tool there. The
            // tip's own window is excepted, since it may lie under the pointer itself.
            if (!tool || !desktop::Display::Instance().IsPointerHere() || !::PtInRect(&area, pointer) ||
                (window && window != Window() && ToolAt(window, pointer) < 0)) {
                Pop();
            }
            break;
        }
        default:
            break;
    }
}

bool ToolTip::MayShow(const Tool& tool) const {
    // The program shows these at its own will, even if the tip is inactive or the pointer is far
    // away.
    if (tool.info.uFlags & TTF_TRACK) {
        return true;
    }
    const HWND window = tool.info.uFlags & TTF_IDISHWND ? reinterpret_cast<HWND>(tool.info.uId) : tool.info.hwnd;
    const HWND active = ::GetActiveWindow();
    return isActive_ && ::IsWindowVisible(window) && desktop::Display::Instance().IsPointerHere() &&
           (HasStyle(TTS_ALWAYSTIP) || (active && active == ::GetAncestor(window, GA_ROOT)));
}

void ToolTip::Show(int index) {
    // The former tip gets its TTN_POP before anything is asked about the new one. The index is
    // checked after that, which also turns away the -1 of a pointer on no tool.
    Hide();
    if (!At(index) || !MayShow(*At(index))) {
        return;
    }
    const CString text = TextOf(index);
    if (!::IsWindow(Window()) || !At(index) || text.IsEmpty()) {
        return;
    }
    // Set before placing, because Place finds its tool through `shown_`.
    shown_ = index;
    ::SetWindowText(Window(), text);
    const SIZE size = Measure();
    Place(size);
    NMHDR header;
    const bool isPlaced = NotifyTool(index, header, TTN_SHOW) != 0;
    if (!::IsWindow(Window()) || shown_ != index) {
        return;
    }
    RECT now{};
    ::GetWindowRect(Window(), &now);
    const SIZE wanted = {now.right - now.left, now.bottom - now.top};
    // The program may have resized the window in TTN_SHOW without claiming to have placed it. If
    // 120 by 20 was measured and it is now 140 by 20, the place is worked out again for 140. A
    // balloon's window is higher than the measured size by its stem, so the comparison would
    // mislead there.
    if (!isPlaced && !IsBalloon() && (wanted.cx != size.cx || wanted.cy != size.cy)) {
        Place(wanted);
    }
    ::SetWindowPos(Window(), HWND_TOPMOST, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE | SWP_SHOWWINDOW);
    Invalidate();
    // A tracked tip stays until it is told to go, and a showing time of 0 means no limit.
    if (!(At(index)->info.uFlags & TTF_TRACK) && showTime_ > 0) {
        ::SetTimer(Window(), kHideTimer, showTime_, nullptr);
    }
}

void ToolTip::Hide() {
    if (shown_ < 0) {
        return;
    }
    // Cleared before the notification, so that a Hide called from within it returns at once and
    // TTN_POP is not sent twice. The tool must stay in the list until this is done.
    const int former = std::exchange(shown_, -1);
    hiddenAt_ = ::GetTickCount();
    ::KillTimer(Window(), kHideTimer);
    NMHDR header;
    NotifyTool(former, header, TTN_POP);
    if (::IsWindow(Window())) {
        ::ShowWindow(Window(), SW_HIDE);
    }
}

void ToolTip::Pop() {
    hovered_ = -1;
    ::KillTimer(Window(), kShowTimer);
    ::KillTimer(Window(), kWatchTimer);
    Hide();
}

}  // namespace controls
