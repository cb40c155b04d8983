/*
 * Builds a window full of sample parts and reacts to their use: three buttons open a modal
 * question, a popup and a menu, and what comes of the question and the menu is written into one
 * answer panel. Buttons call straight into the window through the functions given to them, while
 * menu choices come back as WM_COMMAND. The question runs a nested message loop, so other windows
 * still get their messages while the button's function waits for the answer.
 */
#include "tools/trial/TrialWindow.h"

#include "platform/windows/menus/Menu.h"

namespace trial {

namespace {

constexpr COLORREF kBlue = RGB(214, 228, 245);
constexpr COLORREF kGreen = RGB(218, 240, 218);
constexpr COLORREF kWhite = RGB(250, 250, 250);

/// Asks a question and runs its own message loop until it is answered.
class Question : public Part {
public:
    // The base comes first, so Window() can serve as the parent of both buttons. The text is kept
    // as a pointer and has to outlive the question.
    Question(HWND owner, LPCTSTR text)
        : Part(u"TrialDialog", u"Question", Around(owner)),
          text_(text),
          yes_(u"&Yes", {Window(), {30, 70, 110, 96}, WS_CHILD | WS_VISIBLE, 0, IDYES}, [this] { answer_ = IDYES; }),
          no_(u"&No", {Window(), {130, 70, 210, 96}, WS_CHILD | WS_VISIBLE, 0, IDNO}, [this] { answer_ = IDNO; }) {}

    int Run(HWND owner) {
        EnableWindow(owner, FALSE);
        ShowWindow(Window(), SW_SHOW);
        SetFocus(yes_.Window());
        MSG message{};
        // A button's function or WM_CLOSE sets answer_ during the dispatch, so it is tested before
        // waiting for another message.
        while (answer_ == 0 && GetMessage(&message, nullptr, 0, 0)) {
            TranslateMessage(&message);
            DispatchMessage(&message);
        }
        // GetMessage has already taken WM_QUIT from the queue, so it is posted again for the loop
        // around this one, which would otherwise go on. The answer is still 0 then, and Ask counts
        // that as no.
        if (message.message == WM_QUIT) {
            PostQuitMessage(static_cast<int>(message.wParam));
        }
        // The owner is enabled before the question hides, since a disabled window cannot be
        // activated and the system would turn to another one.
        EnableWindow(owner, TRUE);
        ShowWindow(Window(), SW_HIDE);
        SetActiveWindow(owner);
        return answer_;
    }

private:
    static constexpr int IDYES = 6;
    static constexpr int IDNO = 7;

    // An owner at (120, 80) gives a question from (320, 210) to (570, 360), caption included.
    static Place Around(HWND owner) {
        CRect place;
        GetWindowRect(owner, &place);
        place.MoveToXY(place.left + 200, place.top + 130);
        place.right = place.left + 250;
        place.bottom = place.top + 150;
        return {owner, place, WS_POPUP | WS_CAPTION | WS_SYSMENU, WS_EX_DLGMODALFRAME, 0};
    }
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override {
        // Closing only answers no. The window is not destroyed here, because Run still has to hide
        // it.
        if (message == WM_CLOSE) {
            answer_ = IDNO;
            return 0;
        }
        return Part::OnMessage(message, wParam, lParam);
    }
    void Paint(HDC context, const CRect& client) override {
        FillRect(context, &client, GetSysColorBrush(COLOR_BTNFACE));
        SetTextColor(context, GetSysColor(COLOR_BTNTEXT));
        DrawLabel(context, {client.left, client.top, client.right, 60}, text_);
    }

    LPCTSTR text_;
    PushButton yes_;
    PushButton no_;
    int answer_ = 0;
};

}  // namespace

TrialWindow::TrialWindow()
    : Part(u"TrialWindow", u"Window trial",
           {nullptr, {120, 80, 120 + 640, 80 + 440}, WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN}) {
    const HWND self = Window();
    // Turns a size into the far corner: at(16, 50, 90, 26, id) covers 16 to 106 across and 50 to
    // 76 down.
    const auto at = [self](int left, int top, int width, int height, int id) {
        return Place{self, {left, top, left + width, top + height}, WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS, 0, id};
    };
    Add<TypeField>(at(16, 14, 290, 24, kField));
    Add<PushButton>(u"&Dialog", at(16, 50, 90, 26, kDialogButton), [this] { RunDialog(); });
    Add<PushButton>(u"&Popup", at(116, 50, 90, 26, kPopupButton), [this] { TogglePopup(); });
    Add<PushButton>(u"&Menu", at(216, 50, 90, 26, kMenuButton), [this] { ShowMenu(); });
    Add<Ticker>(at(320, 14, 90, 24, kTicker));
    Add<Panel>(u"", at(320, 50, 290, 26, kAnswer), kWhite);
    Add<Panel>(u"Left", at(16, 92, 290, 280, kLeftPanel), kBlue);
    Add<Panel>(u"Right", at(320, 92, 290, 280, kRightPanel), kGreen);
    // Parents are added before their children, as each child needs its parent's handle: left
    // panel, inner panel, chip.
    const HWND left = Child(kLeftPanel);
    Add<Panel>(u"Inner", Place{left, {20, 40, 270, 190}, WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, 0, kInnerPanel},
               kWhite);
    Add<Chip>(u"Drag me", Place{GetDlgItem(left, kInnerPanel), {30, 50, 120, 80}, WS_CHILD | WS_VISIBLE, 0, kChip});
    disc_ = std::make_unique<Disc>(self, CPoint(620, 400));
}

// Finds direct children only. The inner panel sits in the left one, so it has to be looked up
// through that.
HWND TrialWindow::Child(int id) const {
    return GetDlgItem(Window(), id);
}

LRESULT TrialWindow::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_COMMAND: {
            CString text;
            text.Format(u"Command %d", static_cast<int>(LOWORD(wParam)));
            Answer(text);
            return 0;
        }
        case WM_QUERYENDSESSION:
            // An empty field lets the session end without a question; otherwise only a yes does.
            return GetWindowTextLength(Child(kField)) == 0 || Ask(u"Leave the text behind?");
        case WM_DESTROY:
            PostQuitMessage(0);
            return 0;
        default:
            return Part::OnMessage(message, wParam, lParam);
    }
}

void TrialWindow::Paint(HDC context, const CRect& client) {
    FillRect(context, &client, GetSysColorBrush(COLOR_BTNFACE));
}

bool TrialWindow::Ask(LPCTSTR question) {
    return Question(Window(), question).Run(Window()) == 6;
}

void TrialWindow::RunDialog() {
    Answer(Ask(u"Does the timer go on behind this?") ? u"Yes" : u"No");
}

void TrialWindow::TogglePopup() {
    if (popup_) {
        popup_.reset();
        return;
    }
    CRect place;
    GetWindowRect(Window(), &place);
    // Half of it lies outside of its owner.
    place = {place.right - 80, place.top + 60, place.right + 100, place.top + 180};
    // With the right edge at 760, the popup reaches from 680 to 860. As it is not to be activated,
    // a click on it leaves the focus where it was.
    popup_ = std::make_unique<Panel>(
        u"Popup", Place{Window(), place, WS_POPUP | WS_BORDER | WS_VISIBLE, WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE},
        kWhite);
}

void TrialWindow::ShowMenu() {
    const HMENU menu = CreatePopupMenu();
    const HMENU sizes = CreatePopupMenu();
    AppendMenu(menu, MF_STRING, kCopy, u"&Copy\tCtrl+C");
    AppendMenu(menu, MF_STRING | MF_GRAYED, kPaste, u"&Paste\tCtrl+V");
    AppendMenu(menu, MF_SEPARATOR, 0, nullptr);
    // The submenu now belongs to the menu, so the DestroyMenu below frees both. Its items can
    // still be added through its own handle.
    AppendMenu(menu, MF_POPUP, reinterpret_cast<UINT_PTR>(sizes), u"&Size");
    AppendMenu(sizes, MF_STRING | MF_CHECKED, kSmall, u"S&mall");
    AppendMenu(sizes, MF_STRING, kLarge, u"&Large");
    SetMenuDefaultItem(menu, kCopy, FALSE);
    CRect button;
    GetWindowRect(Child(kMenuButton), &button);
    // Returns when the menu has closed. Without TPM_RETURNCMD the choice arrives as WM_COMMAND, so
    // Copy shows up as "Command 1".
    TrackPopupMenu(menu, TPM_LEFTALIGN | TPM_RIGHTBUTTON, button.left, button.bottom, 0, Window(), nullptr);
    DestroyMenu(menu);
}

void TrialWindow::Answer(const CString& text) {
    SetWindowText(Child(kAnswer), text);
    InvalidateRect(Child(kAnswer), nullptr, FALSE);
}

}  // namespace trial
