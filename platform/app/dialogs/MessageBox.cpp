/*
 * Shows modal message boxes whose buttons, icon and default button come from the MB_ flags. The
 * constructor picks the set of buttons; OnInitDialog measures the text, creates the controls and
 * sizes the window round them, and the chosen button's id becomes the result of DoModal. The free
 * functions and CWnd::MessageBox differ in where they take the owner and the caption from.
 * CMessageSubject also keeps a list of its open boxes, so that End can close them from outside
 * with the answer 0.
 */
#include "platform/app/dialogs/MessageBox.h"

#include <algorithm>
#include <ranges>

#include "platform/app/controls/Edit.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/Dialog.h"
#include "platform/base/resources/DialogTemplate.h"
#include "platform/controls/common/ClipboardText.h"
#include "platform/controls/common/Face.h"
#include "platform/controls/simple/StaticMessages.h"
#include "platform/graphics/images/Icons.h"

namespace {

using controls::Scale;

struct Choice {
    int id;
    LPCTSTR text;
};

constexpr Choice kOk = {IDOK, u"OK"};
constexpr Choice kCancel = {IDCANCEL, u"Cancel"};
constexpr Choice kAbort = {IDABORT, u"&Abort"};
constexpr Choice kRetry = {IDRETRY, u"&Retry"};
constexpr Choice kIgnore = {IDIGNORE, u"&Ignore"};
constexpr Choice kYes = {IDYES, u"&Yes"};
constexpr Choice kNo = {IDNO, u"&No"};

/// By the kind in MB_TYPEMASK.
const std::vector<Choice> kChoices[] = {{kOk},       {kOk, kCancel},   {kAbort, kRetry, kIgnore}, {kYes, kNo, kCancel},
                                        {kYes, kNo}, {kRetry, kCancel}};

struct IconKind {
    UINT type;
    LPCTSTR name;
};
// A type without one of these icons gets no picture, and its text begins at the margin.
const IconKind kIcons[] = {{MB_ICONHAND, IDI_HAND},
                           {MB_ICONQUESTION, IDI_QUESTION},
                           {MB_ICONEXCLAMATION, IDI_EXCLAMATION},
                           {MB_ICONASTERISK, IDI_ASTERISK}};

/// At 100 %.
constexpr int kMargin = 16;
constexpr int kGap = 8;
constexpr int kButtonWidth = 84;
constexpr int kButtonHeight = 26;
// The widest a line of text gets before it is broken; a small screen lowers it further.
constexpr int kTextWidth = 460;

constexpr UINT kTextId = 0xFFFF;

/// The text and its picture on a light ground, the buttons in a band below.
class MessageDialog : public CDialog {
public:
    MessageDialog(CWnd* owner, LPCTSTR text, LPCTSTR caption, UINT type) : text_(text), type_(type) {
        // The template has no controls and no size, because both depend on the text and the font;
        // OnInitDialog supplies them.
        DialogTemplate dialog;
        dialog.title = caption;
        dialog.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME;
        InitModalIndirect(dialog, owner);
        const UINT kind = type & MB_TYPEMASK;
        // A kind beyond the table falls back to "OK" alone, so the index stays in range and there
        // is at least one button.
        choices_ = &kChoices[kind < std::size(kChoices) ? kind : 0];
        if (type & MB_UNASKED) {
            ComeUnasked();
        }
    }

protected:
    BOOL OnInitDialog() override {
        CDialog::OnInitDialog();
        // The order matters from here on: PlaceIcon sets iconHeight_, which PlaceText uses to
        // align the text; both decide band_, and PlaceButtons needs band_.
        const CRect text = PlaceText(PlaceIcon());
        // One gap fewer than there are buttons: three of them at 100 % take 3 * 92 - 8 = 268.
        const int buttons = static_cast<int>(choices_->size()) * Scale(kButtonWidth + kGap) - Scale(kGap);
        // The widest of text, buttons and caption decides. Three buttons under a short text and
        // caption give 16 + 268 + 16 = 300.
        const int width =
            std::max<int>({static_cast<int>(text.right), Scale(kMargin) + buttons, CaptionWidth()}) + Scale(kMargin);
        band_ = std::max<int>(text.bottom, Scale(kMargin) + iconHeight_) + Scale(kMargin);
        const int height = band_ + Scale(kButtonHeight) + 2 * Scale(kGap);

        CRect whole(0, 0, width, height);
        // Width and height so far are those of the client area; this adds the frame and the
        // caption.
        CalcWindowRect(&whole);
        SetWindowPos(nullptr, 0, 0, whole.Width(), whole.Height(), SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
        CenterWindow();
        PlaceButtons(width - Scale(kMargin) - buttons);
        ::MessageBeep(type_ & MB_ICONMASK);
        // PlaceButtons has already set the focus; TRUE would let the dialog move it to the first
        // control.
        return FALSE;
    }

    BOOL PreTranslateMessage(MSG* message) override {
        // GetKeyState is negative while the key is held down. The message is caught here, before
        // it is dispatched to the control that has the focus.
        const bool copies = message->message == WM_KEYDOWN &&
                            (message->wParam == u'C' || message->wParam == VK_INSERT) && ::GetKeyState(VK_CONTROL) < 0;
        if (copies && !HasSelection()) {
            const CString caption = windows::TextOf(*this);
            controls::PutTextOnClipboard(m_hWnd, (caption + u"\r\n\r\n" + text_ + u"\r\n").View());
            return TRUE;
        }
        return CDialog::PreTranslateMessage(message);
    }

    /// Esc and the close button choose "Cancel", or the only button that there is.
    void OnCancel() override {
        // A lone "OK" thus answers IDOK even to Esc. With Yes and No, or Abort, Retry and Ignore,
        // neither branch applies and the box stays open until a button is chosen.
        if (choices_->size() == 1) {
            EndDialog(choices_->front().id);
        } else if (GetDlgItem(IDCANCEL)) {
            EndDialog(IDCANCEL);
        }
    }

    void OnChoice(UINT id) { EndDialog(static_cast<int>(id)); }

    // The two fills meet at band_ and cover the whole client area. TRUE says that the ground is
    // done, so it is not erased again.
    BOOL OnEraseBkgnd(CDC* dc) {
        CRect client;
        GetClientRect(&client);
        dc->FillSolidRect(0, 0, client.Width(), band_, ::GetSysColor(COLOR_WINDOW));
        dc->FillSolidRect(0, band_, client.Width(), client.Height() - band_, ::GetSysColor(COLOR_BTNFACE));
        return TRUE;
    }

    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
        const HBRUSH brush = CDialog::OnCtlColor(dc, control, kind);
        // Read-only edit boxes ask for their colours as static controls do, so a long text gets
        // the same light ground as a label.
        if (kind != CTLCOLOR_STATIC) {
            return brush;
        }
        dc->SetTextColor(::GetSysColor(COLOR_WINDOWTEXT));
        dc->SetBkColor(::GetSysColor(COLOR_WINDOW));
        // A system brush, which must not be deleted.
        return ::GetSysColorBrush(COLOR_WINDOW);
    }

    DECLARE_MESSAGE_MAP()

private:
    bool HasSelection() const {
        const auto* const edit = dynamic_cast<const CEdit*>(GetDlgItem(kTextId));
        int start = 0;
        int end = 0;
        if (edit) {
            edit->GetSel(start, end);
        }
        return start != end;
    }

    /// So that a short text does not cut the caption. The window manager's own font and buttons can only be guessed.
    int CaptionWidth() {
        constexpr int kFrameButtons = 110;
        const CString caption = windows::TextOf(*this);
        CClientDC dc(this);
        dc.SelectObject(GetFont());
        // A third is added to the measured width, then room for the frame's buttons: 150 at 100 %
        // gives 200 + 110 = 310.
        return dc.GetTextExtent(caption).cx * 4 / 3 + Scale(kFrameButtons);
    }

    /// Answers where the text begins.
    int PlaceIcon() {
        const auto* const kind = std::ranges::find(kIcons, type_ & MB_ICONMASK, &IconKind::type);
        if (kind == std::end(kIcons)) {
            return Scale(kMargin);
        }
        const int size = ::GetSystemMetrics(SM_CXICON);
        const HWND picture =
            Add(u"Static", nullptr, SS_ICON, CRect(CPoint(Scale(kMargin), Scale(kMargin)), CSize(size, size)), kTextId);
        ::SendMessage(picture, STM_SETICON, reinterpret_cast<WPARAM>(::LoadIcon(nullptr, kind->name)), 0);
        // Stays 0 without an icon, so the sums that use it need no case of their own.
        iconHeight_ = size;
        return 2 * Scale(kMargin) + size;
    }

    /// A text that is too long for the screen gets a box to scroll in; so does one with words that fill more than a
    /// line, which a label would cut.
    CRect PlaceText(int left) {
        MONITORINFO monitor = {sizeof monitor, {}, {}, 0};
        ::GetMonitorInfo(::MonitorFromWindow(m_hWnd, MONITOR_DEFAULTTOPRIMARY), &monitor);
        const CRect work(monitor.rcWork);
        // At most three quarters of the work area, less what lies left of the text. At 100 % with
        // left 64, a width of 1920 allows 460, while 500 allows 375 - 64 = 311.
        const int widest = std::min(Scale(kTextWidth), work.Width() * 3 / 4 - left);
        const int highest = work.Height() / 2;

        CClientDC dc(this);
        dc.SelectObject(GetFont());
        const auto measure = [&](UINT breaking) {
            CRect room(0, 0, widest, 0);
            // DT_CALCRECT draws nothing but fits the rectangle to the text. DT_NOPREFIX keeps "&"
            // as a character, as SS_NOPREFIX does in the label below.
            dc.DrawText(text_, &room, DT_CALCRECT | DT_EXPANDTABS | DT_NOPREFIX | breaking);
            return room;
        };
        CRect text = measure(DT_WORDBREAK);
        // Breaking at words widens the rectangle when a single word doesn't fit, so a width above
        // the limit reveals such a word.
        const bool isLong = text.Height() > highest || text.Width() > widest;
        if (isLong) {
            // A path that is longer than a line is broken anywhere, and what follows it has to be seen, too.
            const int height = measure(DT_WORDBREAK | DT_EDITCONTROL).Height() + 2 * Scale(kMargin);
            text = CRect(0, 0, widest + ::GetSystemMetrics(SM_CXVSCROLL), std::min(highest, height));
        }
        // A single line stands beside the middle of the icon.
        text.MoveToXY(left, Scale(kMargin) + std::max(0, (iconHeight_ - text.Height()) / 2));
        if (isLong) {
            // The height equals the limit when it was cut down to it, and then there may be more
            // to scroll to. With a limit of 500, a measured 700 becomes 500 with a bar, while 300
            // becomes 332 at 100 % without one.
            const DWORD bar = text.Height() == highest ? WS_VSCROLL : 0;
            Add(u"Edit", text_, ES_MULTILINE | ES_READONLY | WS_TABSTOP | bar, text, kTextId);
        } else {
            Add(u"Static", text_, SS_LEFT | SS_NOPREFIX, text, kTextId);
        }
        return text;
    }

    void PlaceButtons(int left) {
        // The flags hold the default button's number from bit 8 on: MB_DEFBUTTON2 gives 1, the
        // second button. A number past the last button, such as the third of Yes and No, falls
        // back to the first.
        const auto wanted = static_cast<std::size_t>((type_ & MB_DEFMASK) >> 8);
        const std::size_t chosen = wanted < choices_->size() ? wanted : 0;
        CRect place(CPoint(left, band_ + Scale(kGap)), CSize(Scale(kButtonWidth), Scale(kButtonHeight)));
        for (const Choice& choice : *choices_) {
            Add(u"Button", choice.text, WS_TABSTOP, place, static_cast<UINT>(choice.id));
            // The same scaled step as in the width that OnInitDialog reckons, so the row ends at
            // the right margin.
            place.OffsetRect(Scale(kButtonWidth + kGap), 0);
        }
        const int id = (*choices_)[chosen].id;
        // Enter and the focus have to agree on the same button.
        SetDefID(static_cast<UINT>(id));
        GotoDlgCtrl(GetDlgItem(id));
    }

    HWND Add(LPCTSTR className, LPCTSTR text, DWORD style, const CRect& place, UINT id) {
        const HWND control = ::CreateWindow(className, text, style | WS_CHILD | WS_VISIBLE, place.left, place.top,
                                            place.Width(), place.Height(), m_hWnd,
                                            reinterpret_cast<HMENU>(static_cast<UINT_PTR>(id)), nullptr, nullptr);
        ::SendMessage(control, WM_SETFONT, static_cast<WPARAM>(SendMessage(WM_GETFONT)), FALSE);
        return control;
    }

    CString text_;
    UINT type_;
    // Points into kChoices, which outlives the dialog.
    const std::vector<Choice>* choices_;
    int iconHeight_ = 0;
    int band_ = 0;  ///< where the buttons' band begins
};

// Abort, Retry, Ignore, Yes and No have consecutive ids and share one handler; OK and Cancel lie
// outside that range.
BEGIN_MESSAGE_MAP(MessageDialog, CDialog)
ON_WM_ERASEBKGND()
ON_WM_CTLCOLOR()
ON_COMMAND(IDOK, OnOK)
ON_COMMAND(IDCANCEL, OnCancel)
ON_COMMAND_RANGE(IDABORT, IDNO, OnChoice)
END_MESSAGE_MAP()

}  // namespace

int MessageBox(HWND owner, LPCTSTR text, LPCTSTR caption, UINT type) {
    MessageDialog dialog(CWnd::FromHandle(owner), text, caption ? caption : u"Error", type);
    return static_cast<int>(dialog.DoModal());
}

int AfxMessageBox(LPCTSTR text, UINT type, UINT help) {
    CWinApp* const app = AfxGetApp();
    // Without a program object the box belongs to the active window, and the missing caption
    // becomes "Error".
    return app ? app->DoMessageBox(text, type, help) : ::MessageBox(::GetActiveWindow(), text, nullptr, type);
}

int AfxMessageBox(UINT stringId, UINT type, UINT help) {
    // The temporary string lives until the call returns, so the text stays valid while the box is
    // open.
    return AfxMessageBox(CString(MAKEINTRESOURCE(stringId)).GetString(), type, help);
}

int CWnd::MessageBox(LPCTSTR text, LPCTSTR caption, UINT type) {
    return ::MessageBox(m_hWnd, text, caption ? caption : AfxGetAppName(), type);
}

int CMessageSubject::ShowMessage(LPCTSTR text, UINT type) {
    // After End no further box opens; 0 is also the answer of those that End closes.
    if (!isGoingOn_) {
        return 0;
    }
    MessageDialog dialog(CWnd::FromHandle(::GetActiveWindow()), text, AfxGetAppName(), type);
    // The dialog lives on this stack frame, so its pointer must be off the list before the
    // function returns. Several can be listed at once when a message arrives while another box's
    // loop is running.
    open_.push_back(&dialog);
    const auto answer = static_cast<int>(dialog.DoModal());
    std::erase(open_, &dialog);
    return answer;
}

void CMessageSubject::End() {
    // Set first, so that nothing new opens while the open ones are being closed.
    isGoingOn_ = false;
    // Each is taken off the list only when its own loop has ended.
    for (CDialog* const dialog : open_ | std::views::reverse) {
        dialog->EndDialog(0);
    }
}
