// The kinds of windows that stand beside a frame: floating tools, menus of a program's own, shadows, desktop bars.

#include "platform/app/controls/Button.h"
#include "platform/app/controls/Edit.h"
#include "platform/app/controls/Static.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/frames/MiniFrameWnd.h"
#include "platform/base/time/Clock.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/controls/simple/StaticMessages.h"
#include "platform/windows/display/AppBar.h"
#include "platform/windows/input/MousePress.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"

namespace gallery {

namespace {

// The first five follow the order of kTexts in Host::Open, which counts up from kMenu to get each
// button's id.
enum Control { kMenu = 100, kShadow, kBar, kOwnFrame, kFlash, kField, kHarbour, kToolField };

CRect Scaled(int x, int y, int width, int height) {
    return {CPoint(Page::Scaled(x), Page::Scaled(y)), CSize(Page::Scaled(width), Page::Scaled(height))};
}

// The result is in screen coordinates, so places of different windows can be compared and added.
CRect PlaceOf(const CWnd& window) {
    CRect place;
    window.GetWindowRect(&place);
    return place;
}

LPCTSTR ClassOfColor(int color) {
    return AfxRegisterWndClass(0, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(color));
}

// Reaches only the children that exist at the time of the call, so it has to follow their
// creation. The font is a stock object and needs no deleting.
void UseGuiFont(CWnd& window) {
    window.SendMessageToDescendants(WM_SETFONT, reinterpret_cast<WPARAM>(::GetStockObject(DEFAULT_GUI_FONT)));
}

/// Follows the mouse by itself. Over the harbour it hides and a frame shows where it would land, as in docking.
class Tool : public CMiniFrameWnd {
public:
    // Creates its own window, 30 by 130 scaled units from the owner's corner, so the owner must
    // have its window by then. The harbour is kept by reference and has to outlive the tool.
    Tool(CWnd& owner, const CWnd& harbour) : harbour_(harbour) {
        CreateEx(0, ClassOfColor(COLOR_BTNFACE), u"Tool",
                 WS_POPUP | WS_CAPTION | WS_CLIPCHILDREN | MFS_SYNCACTIVE | MFS_THICKFRAME,
                 Scaled(30, 130, 170, 110) + PlaceOf(owner).TopLeft(), &owner);
        field_.Create(WS_VISIBLE | WS_BORDER, Scaled(10, 10, 140, 24), this, kToolField);
        UseGuiFont(*this);
        ShowWindow(SW_SHOWNA);
    }

protected:
    // Only the caption starts a drag of the tool's own; borders and other parts keep their default
    // handling, so sizing still works.
    void OnNcLButtonDown(UINT hit, CPoint screen) {
        if (hit != HTCAPTION) {
            Default();
            return;
        }
        // The distance from the window's corner to the mouse stays fixed during the drag. With the
        // corner at (200, 150) and a press at (230, 160) it is (30, 10), so a mouse at (300, 300)
        // puts the corner at (270, 290).
        grip_ = screen - PlaceOf(*this).TopLeft();
        press_.Begin(*this);
    }
    void OnMouseMove(UINT, CPoint point) {
        if (press_) {
            // The point arrives in client coordinates, while the harbour's place and SetWindowPos
            // work in those of the screen.
            ClientToScreen(&point);
            ShowLanding(PlaceOf(harbour_).PtInRect(point));
            SetWindowPos(nullptr, point.x - grip_.cx, point.y - grip_.cy, 0, 0,
                         SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
        }
    }
    void OnLButtonUp(UINT, CPoint) { press_.End(); }
    // Windows sends this however the capture is lost, so a drag that is broken off also wipes the
    // landing frame and brings the tool back.
    void OnCaptureChanged(CWnd*) { ShowLanding(false); }
    int OnMouseActivate(CWnd*, UINT, UINT) { return MA_NOACTIVATE; }
    DECLARE_MESSAGE_MAP()

private:
    // An empty landing_ means that no frame is drawn. Calls that change nothing return at once, so
    // a mouse moving within the harbour does not redraw the frame each time.
    void ShowLanding(bool isShown) {
        if (isShown == !landing_.IsRectEmpty()) {
            return;
        }
        const CRect former = std::exchange(landing_, isShown ? PlaceOf(harbour_) : CRect());
        // The drag rectangle inverts the screen, so drawing the former one again removes it. One
        // call therefore both shows and wipes the frame, and landing_ must match what is on the
        // screen.
        CWindowDC(GetDesktopWindow()).DrawDragRect(landing_, CSize(4, 4), former, CSize(4, 4));
        ShowWindow(isShown ? SW_HIDE : SW_SHOWNA);
    }

    const CWnd& harbour_;
    CEdit field_;
    CSize grip_;
    MousePress<int> press_;
    CRect landing_;
};

BEGIN_MESSAGE_MAP(Tool, CMiniFrameWnd)
ON_WM_NCLBUTTONDOWN()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONUP()
ON_WM_CAPTURECHANGED()
ON_WM_MOUSEACTIVATE()
END_MESSAGE_MAP()

/// Takes no capture, as the menus of toolbars do.
class OwnMenu : public CMiniFrameWnd {
protected:
    // Without the capture the menu gets no mouse presses made elsewhere, so a switch to another
    // program is noticed here. Presses in this program are handled by Host::PreTranslateMessage.
    void OnActivateApp(BOOL active, DWORD) {
        if (!active) {
            DestroyWindow();
        }
    }
    int OnMouseActivate(CWnd*, UINT, UINT) { return MA_NOACTIVATE; }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(OwnMenu, CMiniFrameWnd)
ON_WM_ACTIVATEAPP()
ON_WM_MOUSEACTIVATE()
END_MESSAGE_MAP()

class Host : public CFrameWnd {
public:
    void Open() {
        Create(ClassOfColor(COLOR_BTNFACE), u"Floating windows", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN,
               Scaled(120, 100, 560, 300));
        constexpr LPCTSTR kTexts[] = {u"Menu", u"Shadow", u"Desktop bar", u"Own frame", u"Flash"};
        for (int index = 0; index < static_cast<int>(std::size(kTexts)); ++index) {
            // Index 2 gives id 102, which is kBar, and a left edge of 10 + 106 * 2 = 222 before
            // scaling. Shadow, bar and own frame are check boxes because they stay on until the
            // next click.
            const int id = kMenu + index;
            buttons_[index].Create(kTexts[index],
                                   WS_VISIBLE | (id == kMenu || id == kFlash ? BS_PUSHBUTTON : BS_AUTOCHECKBOX),
                                   Scaled(10 + 106 * index, 10, 100, 26), this, static_cast<UINT>(id));
        }
        field_.Create(WS_VISIBLE | WS_BORDER | WS_TABSTOP, Scaled(10, 50, 206, 24), this, kField);
        harbour_.Create(u"Drag the tool over this place", WS_VISIBLE | WS_BORDER | SS_CENTER, Scaled(330, 50, 200, 190),
                        this, kHarbour);
        UseGuiFont(*this);
        ShowWindow(SW_SHOW);
        new Tool(*this, harbour_);  // deletes itself
    }

    // Sees a mouse press before it is dispatched, closes an open menu and then lets the press take
    // its usual way.
    BOOL PreTranslateMessage(MSG* message) override {
        if (message->message == WM_LBUTTONDOWN || message->message == WM_NCLBUTTONDOWN) {
            ::DestroyWindow(menu_);
        }
        return CFrameWnd::PreTranslateMessage(message);
    }

protected:
    void OnMenu() {
        ::DestroyWindow(menu_);
        auto* const menu = new OwnMenu;  // deletes itself
        // The button's place is already in screen pixels, so it is added after the menu's size has
        // been scaled. The menu then hangs from the button's lower left corner.
        const CRect button = PlaceOf(buttons_[0]);
        menu->CreateEx(0, ClassOfColor(COLOR_MENU), u"Own menu", WS_POPUP | WS_BORDER,
                       Scaled(0, 0, 140, 90) + CPoint(button.left, button.bottom), this);
        menu->ShowWindow(SW_SHOWNA);
        menu_ = menu->m_hWnd;
        ::KeepPointer(menu_);
    }
    // Works as a switch: DestroyWindow returns FALSE when there is no shadow window, and only then
    // is one created.
    void OnShadow() {
        if (!shadow_.DestroyWindow()) {
            const CRect place = PlaceOf(*this) + CSize(Page::Scaled(24), Page::Scaled(24));
            // Has no owner, since an owned window stays above its owner, while this one has to lie
            // below the frame.
            shadow_.CreateEx(WS_EX_TOOLWINDOW, ClassOfColor(COLOR_3DDKSHADOW), u"Shadow", WS_POPUP | WS_DISABLED, place,
                             nullptr, 0);
            // Passing the frame as the window to insert after puts the shadow directly beneath it,
            // without activating it.
            shadow_.SetWindowPos(this, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE | SWP_SHOWWINDOW);
        }
    }
    void OnBar() {
        APPBARDATA data{sizeof data, bar_, 0, ABE_TOP, {0, 0, ::GetSystemMetrics(SM_CXSCREEN), Page::Scaled(40)}, 0};
        // The bar has to be taken off the desktop while its handle is still valid, so ABM_REMOVE
        // comes before DestroyWindow.
        if (bar_.m_hWnd) {
            ::SHAppBarMessage(ABM_REMOVE, &data);
            bar_.DestroyWindow();
            return;
        }
        bar_.CreateEx(WS_EX_TOOLWINDOW, ClassOfColor(COLOR_HIGHLIGHT), u"Bar", WS_POPUP, data.rc, nullptr, 0);
        // data was filled before the window existed, so the handle has to be set again for the
        // calls below.
        data.hWnd = bar_;
        if (::SHAppBarMessage(ABM_NEW, &data) && ::SHAppBarMessage(ABM_SETPOS, &data)) {
            // ABM_SETPOS may change the rectangle to fit beside other bars, so the window takes
            // the one that came back. It stays hidden if either call fails.
            bar_.MoveWindow(&data.rc);
            bar_.ShowWindow(SW_SHOWNA);
        }
    }
    // An automatic check box has already changed its mark when the click arrives, so the first
    // click passes false.
    void OnOwnFrame() {
        field_.SetFocus();
        ::UseDesktopFrame(m_hWnd, !IsDlgButtonChecked(kOwnFrame));
    }
    /// A popup that lives only while the program is busy; the field then tells whether the screen showed it.
    void OnFlash() {
        CWnd flash;
        flash.CreateEx(0, ClassOfColor(COLOR_HIGHLIGHT), nullptr, WS_POPUP, PlaceOf(harbour_), this, 0);
        flash.ShowWindow(SW_SHOWNA);
        // Paints at once, because the loop below handles no messages and a waiting paint message
        // would not be delivered.
        flash.RedrawWindow();
        bool isSeen = false;
        // Looks at the screen itself, at the middle of the popup, every 20 ms and for at most 200
        // * 20 ms = 4 seconds. The first match ends the wait.
        for (int frame = 0; frame < 200 && !isSeen; ++frame) {
            ::Sleep(20);
            isSeen = CWindowDC(nullptr).GetPixel(PlaceOf(flash).CenterPoint()) == ::GetSysColor(COLOR_HIGHLIGHT);
        }
        field_.SetWindowText(isSeen ? u"The flash was seen" : u"The flash was not seen");
    }
    DECLARE_MESSAGE_MAP()

private:
    CButton buttons_[5];
    CEdit field_;
    CStatic harbour_;
    CWnd shadow_;
    CWnd bar_;
    // A handle and not a pointer, as the menu object goes away with its window and a pointer would
    // then dangle.
    HWND menu_ = nullptr;
};

BEGIN_MESSAGE_MAP(Host, CFrameWnd)
ON_BN_CLICKED(kMenu, OnMenu)
ON_BN_CLICKED(kShadow, OnShadow)
ON_BN_CLICKED(kBar, OnBar)
ON_BN_CLICKED(kOwnFrame, OnOwnFrame)
ON_BN_CLICKED(kFlash, OnFlash)
END_MESSAGE_MAP()

const ShownWindow floating(u"Floating windows", [](CWnd&) { (new Host)->Open(); });

}  // namespace

}  // namespace gallery
