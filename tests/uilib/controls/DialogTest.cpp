/*
 * Runs real dialogs made from the sample template through changes of look, frame, size, placement
 * and ownership. Two kinds of probes report back: looks that draw a known color or record what
 * they are asked to paint, and WrappedEdit, which counts the objects the dialog itself puts on its
 * edit controls. They use static members because the library creates these objects and the tests
 * mostly don't hold them. Wrappers, look and stored placement are shared by the program, so the
 * fixture sets or clears them before a test and puts wrappers and look back after it.
 */
#include "uilib/controls/dialogs/Dialog.h"

#include <gtest/gtest.h>

#include <optional>

#include "platform/app/controls/RichEditCtrl.h"
#include "platform/app/core/Handlers.h"
#include "platform/base/resources/Resource.h"
#include "platform/windows/display/Metrics.h"
#include "tests/hands/User.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/uilib/controls/res/resource.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/controls/dialogs/ControlWrappers.h"
#include "uilib/controls/dialogs/StaticLayout.h"
#include "uilib/controls/shadow/AttachedShadow.h"
#include "uilib/controls/shadow/ShadowSideWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/Registry.h"
#include "uilib/foundation/RegistryPath.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr COLORREF kSand = RGB(240, 230, 200);

// A look with a dialog color of its own, so that a single pixel tells whether it is in use. Looks
// are handed over as runtime classes and created from them, hence DECLARE_DYNCREATE.
class SandLook : public CZavuVisualManager {
    DECLARE_DYNCREATE(SandLook)

public:
    CBrush* GetDialogBackgroundBrush(CWnd*) override { return &sand_; }

private:
    CBrush sand_{kSand};
};
IMPLEMENT_DYNCREATE(SandLook, CZavuVisualManager)

/// Counts itself and what it hears.
class WrappedEdit : public CEdit {
public:
    WrappedEdit() { ++living; }
    ~WrappedEdit() override { --living; }
    LRESULT OnSetVisualManagerMode(WPARAM wParam, LPARAM) {
        isThemed = wParam != 0;
        return 0;
    }
    LRESULT OnChangeVisualManager(WPARAM, LPARAM) { return ++lookChanges; }
    // Counts a WM_DESTROY that reaches this class, which happens as long as the object is still on
    // its window.
    void OnDestroy() {
        ++cleanedUp;
        CEdit::OnDestroy();
    }
    static inline int living = 0;
    static inline int cleanedUp = 0;
    static inline int lookChanges = 0;
    static inline bool isThemed = false;
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(WrappedEdit, CEdit)
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROLVMMODE, OnSetVisualManagerMode)
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
ON_WM_DESTROY()
END_MESSAGE_MAP()

class DialogTest : public testing::Test {
protected:
    // The registry key comes first, since Section is meant to lie below it. Deleting the section
    // lets each test begin without a stored placement.
    DialogTest() {
        program.SetRegistryKey(u"Component library tests");
        ::RegDeleteKey(HKEY_CURRENT_USER, Section());
        // Leaves a single wrapper, for edit controls, so that the other controls of the template
        // stay plain, and keeps the former list for the destructor.
        formerWrappers = std::exchange(ControlWrappers(), {{u"Edit", nullptr, MakeWrapper<WrappedEdit>}});
        windows::EndWhoIsGone();  // from the test before
        // Cleared after the leftovers have ended, because their destructors would otherwise take
        // living below 0.
        WrappedEdit::living = WrappedEdit::cleanedUp = WrappedEdit::lookChanges = 0;
    }
    ~DialogTest() override {
        ControlWrappers() = formerWrappers;
        CZavuVisualManager::SetManagerClass(nullptr);
    }

    /// Where the sample's place is kept.
    static CString Section() {
        CString name;
        // The section name is made from the template's number, so all dialogs of this template
        // share one stored place.
        name.Format(u"ZAVUDialog-%d", IDD_SAMPLE);
        return BuildRegistryPath(name);
    }
    static COLORREF ColorAt(CWnd& window, int x, int y) {
        // Painting that is still due is done first; otherwise the pixel could be from before the
        // change under test.
        window.UpdateWindow();
        CDC* const dc = window.GetDC();
        const COLORREF color = dc->GetPixel(x, y);
        window.ReleaseDC(dc);
        return color;
    }

    TestProgram program;
    std::vector<ControlWrapper> formerWrappers;
};

// ---- the look ----

TEST_F(DialogTest, ChangesItsLookWhileItIsOpen) {
    CZavuDialog dialog;
    dialog.EnableVisualManagerStyle(TRUE);
    ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
    dialog.ShowWindow(SW_SHOW);
    EXPECT_EQ(ColorAt(dialog, 1, 1), GlobalData().clrBarFace);
    EXPECT_TRUE(WrappedEdit::isThemed);

    // Creating the dialog may have been heard, too, so counting starts here, and exactly one
    // message is expected for one change of look.
    WrappedEdit::lookChanges = 0;
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(SandLook));
    EXPECT_EQ(ColorAt(dialog, 1, 1), kSand);
    // The check box has to follow the ground of its dialog, or it would stand out as a patch in
    // the old color.
    EXPECT_EQ(ColorAt(*dialog.GetDlgItem(IDC_CHECK), 90, 1), kSand);
    EXPECT_EQ(WrappedEdit::lookChanges, 1);

    dialog.SetWhiteBackground(TRUE);
    // Erases and repaints the dialog and its controls at once, so the next pixels show the white
    // ground.
    dialog.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    EXPECT_EQ(ColorAt(dialog, 1, 1), RGB(255, 255, 255));
    EXPECT_EQ(ColorAt(*dialog.GetDlgItem(IDC_CHECK), 90, 1), RGB(255, 255, 255));

    dialog.EnableVisualManagerStyle(FALSE);
    EXPECT_FALSE(WrappedEdit::isThemed);
    // Without the library's style the system's dialog color is back.
    EXPECT_EQ(ColorAt(dialog, 1, 1), ::GetSysColor(COLOR_BTNFACE));
}

TEST_F(DialogTest, ATextThatChangesLeavesNothingOfTheFormerOne) {
    CZavuDialog dialog;
    dialog.EnableVisualManagerStyle(TRUE);
    ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
    dialog.ShowWindow(SW_SHOW);
    CWnd& text = *dialog.GetDlgItem(IDC_TEXT);
    text.UpdateWindow();
    text.SetWindowText(u"");
    // Goes along one row where the former text stood. A static control that doesn't erase its
    // ground would leave parts of letters here.
    for (int x = 0; x < 40; ++x) {
        ASSERT_EQ(ColorAt(text, x, 6), GlobalData().clrBarFace) << x;
    }
}

TEST_F(DialogTest, LeavesExcludedControlsAlone) {
    const std::vector<UINT> excluded = {IDC_NAME};
    CZavuDialog dialog;
    dialog.EnableVisualManagerStyle(TRUE, FALSE, &excluded);
    ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
    // The name field is the edit that would be wrapped, so no living WrappedEdit means that it was
    // left out.
    EXPECT_EQ(WrappedEdit::living, 0);

    // A later list adds to the first one.
    const std::vector<UINT> first = {IDC_TEXT};
    CZavuDialog twice;
    twice.EnableVisualManagerStyle(TRUE, FALSE, &first);
    twice.EnableVisualManagerStyle(TRUE, FALSE, &excluded);
    ASSERT_TRUE(twice.Create(IDD_SAMPLE));
    // The name field stands in the later list. Were the earlier list kept alone, the field would
    // be wrapped and this would be 1.
    EXPECT_EQ(WrappedEdit::living, 0);

    CZavuDialog other;
    // Leaves controls out by window class instead of by id.
    other.m_Impl.m_excludedClasses = {u"Edit"};
    other.EnableVisualManagerStyle(TRUE);
    ASSERT_TRUE(other.Create(IDD_SAMPLE));
    EXPECT_EQ(WrappedEdit::living, 0);
}

TEST_F(DialogTest, ControlsCleanUpBeforeTheirObjectsGoInWhateverOrder) {
    // The control's window goes either before the dialog or along with it. In both orders its
    // object has to hear WM_DESTROY while it is still attached.
    for (const bool controlFirst : {true, false}) {
        WrappedEdit::cleanedUp = 0;
        CZavuDialog dialog;
        dialog.EnableVisualManagerStyle(TRUE);
        ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
        EXPECT_EQ(WrappedEdit::living, 1);
        if (controlFirst) {
            ::DestroyWindow(::GetDlgItem(dialog, IDC_NAME));
            windows::EndWhoIsGone();
            EXPECT_EQ(WrappedEdit::living, 0);
        }
        dialog.DestroyWindow();
        windows::EndWhoIsGone();
        EXPECT_EQ(WrappedEdit::living, 0);
        // Exactly one: 0 would mean the object left before its window, and 2 that the dialog
        // cleaned up again after the control had gone on its own.
        EXPECT_EQ(WrappedEdit::cleanedUp, 1);
    }
}

TEST_F(DialogTest, MarksTheButtonThatEnterPresses) {
    // Added to the list that the fixture installed, whose destructor puts the former list back.
    ControlWrappers().push_back({u"Button", nullptr, MakeWrapper<CZavuButton>});
    CZavuDialog dialog;
    dialog.EnableVisualManagerStyle(TRUE);
    ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
    dialog.ShowWindow(SW_SHOW);
    // The button that Enter presses has a frame in this color, which reaches its top left pixel.
    const auto isMarked = [&](int id) { return ColorAt(*dialog.GetDlgItem(id), 0, 0) == GlobalData().clrWindowFrame; };
    EXPECT_TRUE(isMarked(IDOK));
    EXPECT_FALSE(isMarked(IDCANCEL));
    // A push button that gets the focus becomes the one Enter presses.
    dialog.GotoDlgCtrl(dialog.GetDlgItem(IDCANCEL));
    EXPECT_FALSE(isMarked(IDOK));
    EXPECT_TRUE(isMarked(IDCANCEL));
    // On an edit, Enter belongs to the dialog's original default again, so the mark goes back to
    // OK.
    dialog.GotoDlgCtrl(dialog.GetDlgItem(IDC_NAME));
    EXPECT_TRUE(isMarked(IDOK));
    EXPECT_FALSE(isMarked(IDCANCEL));
}

// ---- a frame that the look draws ----

class FramedLook : public CZavuVisualManager {
    DECLARE_DYNCREATE(FramedLook)

public:
    // Claims caption and frame for the look. Dialogs that asked for it then send their frame
    // painting to OnNcPaintFrame.
    BOOL IsOwnerDrawFrameCaption() override { return TRUE; }
    BOOL OnNcPaintFrame(CWnd*, const CObList& buttons, CRect) override {
        ++painted;
        // Keeps the first button of the list, which the tests expect to be the close button. It is
        // borrowed from the dialog's frame, and a paint without buttons sets it to null.
        close = buttons.IsEmpty() ? nullptr : static_cast<const CZavuFrameCaptionButton*>(buttons.GetHead());
        return TRUE;
    }
    BOOL OnNcActivateWindow(CWnd*, BOOL active) override { return isActive = active; }
    static inline bool isActive = false;
    static inline int painted = 0;
    static inline const CZavuFrameCaptionButton* close = nullptr;
};
IMPLEMENT_DYNCREATE(FramedLook, CZavuVisualManager)

TEST_F(DialogTest, ItsFrameIsTheLooksWhenTheLookDrawsFrames) {
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(FramedLook));
    CZavuDialog plain;
    plain.EnableVisualManagerStyle(TRUE);
    ASSERT_TRUE(plain.Create(IDD_SAMPLE));
    plain.ShowWindow(SW_SHOW);
    EXPECT_EQ(FramedLook::painted, 0) << "nobody asked for it";

    CZavuDialog dialog;
    // The second TRUE asks for a frame drawn by the look, which the plain dialog above didn't do.
    dialog.EnableVisualManagerStyle(TRUE, TRUE);
    ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
    dialog.ShowWindow(SW_SHOW);
    dialog.UpdateWindow();
    ASSERT_NE(FramedLook::close, nullptr);
    const CZavuFrameCaptionButton& close = *FramedLook::close;
    EXPECT_EQ(close.m_nHitCode, CZavuFrameCaptionButton::kClose);

    CRect window;
    dialog.GetWindowRect(&window);
    // The button's rectangle counts from the corner of the window, while hit tests and the mouse
    // use screen coordinates.
    const CPoint over = window.TopLeft() + CSize(close.GetRect().CenterPoint().x, close.GetRect().CenterPoint().y);
    // Two button widths further left: still on the caption, but off the close button.
    const CPoint beside(over.x - 2 * close.GetRect().Width(), over.y);
    const auto pack = [](CPoint point) {
        return MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y));
    };
    EXPECT_EQ(dialog.SendMessage(WM_NCHITTEST, 0, pack(over)), static_cast<LRESULT>(close.m_nHitCode));
    EXPECT_EQ(dialog.SendMessage(WM_NCHITTEST, 0, pack(beside)), HTCAPTION);

    // Pressed, but let go beside it.
    user::Mouse(nullptr, over);
    EXPECT_TRUE(close.m_bHasFocus);
    // Hovering marks the button without taking the mouse.
    EXPECT_EQ(::GetCapture(), nullptr);
    user::Press(nullptr, over);
    EXPECT_TRUE(close.m_bPressed);
    // From the press on the dialog holds the capture, so that it hears of a release at any place.
    EXPECT_EQ(::GetCapture(), dialog.m_hWnd);
    user::Release(nullptr, beside);
    EXPECT_FALSE(close.m_bPressed);
    EXPECT_EQ(::GetCapture(), nullptr);
    // Let go beside the button, the press has no effect and the dialog stays open.
    EXPECT_TRUE(dialog.IsWindowVisible());

    user::Click(nullptr, over);
    // Press and release on the same button close the dialog.
    EXPECT_FALSE(dialog.IsWindowVisible());

    CZavuVisualManager::SetManagerClass(nullptr);
    // Under the default look the dialog must stop answering for a button that it no longer draws.
    EXPECT_NE(dialog.SendMessage(WM_NCHITTEST, 0, pack(over)), static_cast<LRESULT>(close.m_nHitCode));
}

TEST_F(DialogTest, ADrawnFrameFollowsTheWindowsState) {
    class Framed : public CZavuDialog {
    public:
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
            // Adds 1 for each message that announces an updated caption and passes all messages on
            // unchanged.
            captionUpdates += message == ROVA_ONAFTERUPDATECAPTION;
            return CZavuDialog::WindowProc(message, wParam, lParam);
        }
        int captionUpdates = 0;
    } dialog;
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(FramedLook));
    dialog.EnableVisualManagerStyle(TRUE, TRUE);
    ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
    dialog.ShowWindow(SW_SHOW);
    EXPECT_GT(dialog.captionUpdates, 0);
    EXPECT_TRUE(FramedLook::isActive);
    dialog.EnableWindow(FALSE);
    // A disabled dialog, such as one behind a modal dialog, has its frame drawn as inactive.
    EXPECT_FALSE(FramedLook::isActive);
    dialog.EnableWindow(TRUE);

    // Maximized, it has a caption and no borders, all inside the work area.
    CRect work;
    CRect window;
    CRect client;
    ::SystemParametersInfo(SPI_GETWORKAREA, 0, &work, 0);
    dialog.ShowWindow(SW_SHOWMAXIMIZED);
    dialog.GetWindowRect(&window);
    dialog.GetClientRect(&client);
    EXPECT_EQ(window, work);
    // The caption is all that the frame takes. In a work area of 1920 by 1040 with a caption of
    // 30, the client area would be 1920 by 1010.
    EXPECT_EQ(client.Size(), work.Size() - CSize(0, dialog.m_Impl.GetCaptionHeight()));

    // From right to left the buttons are at the left.
    dialog.ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    const int y = work.top + dialog.m_Impl.GetCaptionHeight() / 2;
    EXPECT_EQ(dialog.m_Impl.OnNcHitTest(CPoint(work.left + 5, y)), CZavuFrameCaptionButton::kClose);
    // At the right end there is plain caption as long as the dialog has no icon. With one, the
    // same point becomes the system menu.
    EXPECT_EQ(dialog.m_Impl.OnNcHitTest(CPoint(work.right - 5, y)), HTCAPTION);
    dialog.SetIcon(::LoadIcon(nullptr, IDI_INFORMATION), FALSE);
    EXPECT_EQ(dialog.m_Impl.OnNcHitTest(CPoint(work.right - 5, y)), HTSYSMENU);

    // Without a caption the borders are still the look's.
    dialog.ShowWindow(SW_RESTORE);
    dialog.ModifyStyle(WS_CAPTION, WS_THICKFRAME, SWP_FRAMECHANGED);
    // Set to 0 so that the check below sees the painting of this update alone.
    FramedLook::painted = 0;
    dialog.m_Impl.UpdateNonClientArea();
    EXPECT_GT(FramedLook::painted, 0);
    // Without a caption there are no buttons to hand over, so the look got an empty list.
    EXPECT_EQ(FramedLook::close, nullptr);
}

class BorderedLook : public FramedLook {
    DECLARE_DYNCREATE(BorderedLook)

public:
    // The one difference from FramedLook. The dialog's shadow depends on this answer, as switching
    // between the two looks shows.
    BOOL IsCustomFrameBorders() override { return TRUE; }
};
IMPLEMENT_DYNCREATE(BorderedLook, FramedLook)

TEST_F(DialogTest, ItsShadowIsThereWhileTheLookDrawsTheBorders) {
    if (!GlobalData().HasLayeredWindows()) {
        GTEST_SKIP() << "no translucent windows here";
    }
    CZavuDialog dialog;
    dialog.EnableVisualManagerStyle(TRUE, TRUE);
    ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
    dialog.ShowWindow(SW_SHOW);
    EXPECT_EQ(CZavuAttachedShadow::Of(dialog), nullptr);
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(BorderedLook));
    // The dialog is already open, so the change of look itself has to add the shadow.
    ASSERT_NE(CZavuAttachedShadow::Of(dialog), nullptr);
    // This window belongs to the shadow and is gone when the look changes back, so it must not be
    // used after that.
    const CWnd& below = *CZavuAttachedShadow::Of(dialog)->GetSide(CZavuShadowManager::Bottom);
    const auto place = [](const CWnd& window) {
        CRect rect;
        window.GetWindowRect(&rect);
        return rect;
    };
    const auto expectShadowBelow = [&] {
        const CRect owner = place(dialog);
        // The lower side is 6 pixels high and reaches 6 pixels past the dialog at both ends.
        EXPECT_EQ(place(below), CRect(owner.left - 6, owner.bottom, owner.right + 6, owner.bottom + 6));
        EXPECT_TRUE(below.IsWindowVisible());
    };
    expectShadowBelow();
    // The dialog now covers 70 to 370 across and 90 to 290 down, so the lower side has to lie at
    // 64 to 376 and 290 to 296.
    dialog.SetWindowPos(nullptr, 70, 90, 300, 200, SWP_NOZORDER);
    expectShadowBelow();

    dialog.EnableWindow(FALSE);
    // The shadow goes with a disabled dialog although the dialog itself stays visible.
    EXPECT_FALSE(below.IsWindowVisible());
    dialog.EnableWindow(TRUE);
    expectShadowBelow();
    dialog.ShowWindow(SW_HIDE);
    EXPECT_FALSE(below.IsWindowVisible());
    dialog.ShowWindow(SW_SHOW);
    expectShadowBelow();
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(FramedLook));
    EXPECT_EQ(CZavuAttachedShadow::Of(dialog), nullptr);
}

// ---- size and place ----

class SizedDialog : public CZavuDialog {
public:
    // Layout and remembering are switched on before there is a window, so that they already apply
    // while the dialog is created.
    explicit SizedDialog(UINT id = IDD_SAMPLE) : CZavuDialog(id) {
        EnableLayout();
        m_Impl.m_bRememberPlacement = TRUE;
    }
    BOOL OnInitDialog() override {
        CZavuDialog::OnInitDialog();
        // The cast is unchecked and relies on EnableLayout having made a static layout. Anchors
        // are added after the base class's OnInitDialog, when the controls are there.
        auto& layout = static_cast<CZavuStaticLayout&>(*m_Impl.GetLayout());
        // OK moves with the right and the bottom edge and keeps its size.
        layout.AddAnchor(IDOK, CZavuStaticLayout::Both, CZavuStaticLayout::None);
        return TRUE;
    }
    CRect Rect() const {
        CRect rect;
        GetWindowRect(&rect);
        return rect;
    }
};

TEST_F(DialogTest, GrowsByItsGripAndNeverBelowItsDesign) {
    SizedDialog dialog;
    ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
    dialog.ShowWindow(SW_SHOW);
    CRect designed;
    dialog.GetClientRect(&designed);
    // The gap between the lower right corners of OK and the client area. It stays the same if the
    // button follows the dialog's edges.
    const auto distance = [&] {
        CRect button;
        CRect client;
        dialog.GetDlgItem(IDOK)->GetWindowRect(&button);
        dialog.GetClientRect(&client);
        dialog.ClientToScreen(&client);
        return client.BottomRight() - button.BottomRight();
    };
    const CSize before = distance();
    const CRect small = dialog.Rect();
    dialog.SetWindowPos(nullptr, 0, 0, small.Width() + 60, small.Height() + 30, SWP_NOMOVE | SWP_NOZORDER);
    EXPECT_EQ(distance(), before);

    CRect client;
    dialog.GetClientRect(&client);
    dialog.ClientToScreen(&client);
    const auto hit = [&](int x, int y) { return dialog.SendMessage(WM_NCHITTEST, 0, MAKELPARAM(x, y)); };
    // Two pixels in from the lower right corner lies the grip, which makes the client area answer
    // like a sizing border.
    EXPECT_EQ(hit(client.right - 2, client.bottom - 2), HTBOTTOMRIGHT);
    EXPECT_EQ(hit(client.left + 2, client.bottom - 2), HTCLIENT);
    dialog.m_Impl.m_bDragByClientArea = TRUE;
    EXPECT_EQ(hit(client.left + 2, client.bottom - 2), HTCAPTION);
    // The grip is asked first: dragging by the client area must not take it over.
    EXPECT_EQ(hit(client.right - 2, client.bottom - 2), HTBOTTOMRIGHT);

    MINMAXINFO limits{};
    dialog.SendMessage(WM_GETMINMAXINFO, 0, reinterpret_cast<LPARAM>(&limits));
    // The size at creation is the smallest the user can drag to. It is that of the whole window,
    // not of the client area.
    EXPECT_EQ(CSize(limits.ptMinTrackSize.x, limits.ptMinTrackSize.y), small.Size());
}

TEST_F(DialogTest, ComesBackWhereItWas) {
    CRect left;
    {
        SizedDialog dialog;
        ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
        dialog.ShowWindow(SW_SHOW);
        // Moved by 31 and 17 and made 40 wider, so that neither the usual place nor the designed
        // size can pass for the stored one.
        left = dialog.Rect() + CPoint(31, 17);
        left.right += 40;
        dialog.MoveWindow(&left);
        // Closed while maximized, so both the state and the normal rectangle behind it have to be
        // stored.
        dialog.ShowWindow(SW_SHOWMAXIMIZED);
        dialog.DestroyWindow();
    }
    SizedDialog dialog;
    ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
    dialog.ShowWindow(SW_SHOWNORMAL);
    // The stored state wins over the SW_SHOWNORMAL that the caller asked for.
    EXPECT_TRUE(dialog.IsZoomed());
    dialog.ShowWindow(SW_RESTORE);
    // Restoring brings out the normal rectangle, not that of the maximized window.
    EXPECT_EQ(dialog.Rect(), left);
}

TEST_F(DialogTest, IsAsLargeAsItWasOnAScreenWithAnotherScale) {
    CRect left;
    {
        SizedDialog dialog;
        ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
        dialog.ShowWindow(SW_SHOW);
        left = CRect(CPoint(20, 20), dialog.Rect().Size() + CSize(10, 10));
        dialog.MoveWindow(&left);
        dialog.DestroyWindow();
    }
    CRect work;
    ::SystemParametersInfo(SPI_GETWORKAREA, 0, &work, 0);
    // The place was stored under the former scale. Doubling it now acts like opening on a screen
    // with twice the scale, and the former value returns at the end of the test.
    const CZavuScopedValue twofold(GlobalData().dblDPIScale, 2 * GlobalData().dblDPIScale);
    SizedDialog dialog;
    ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
    dialog.ShowWindow(SW_SHOW);
    // A width stored as 310 has to come back as 620, or as the width of the work area if that is
    // smaller. The height follows the same rule.
    EXPECT_EQ(dialog.Rect().Size(),
              CSize(std::min(2 * left.Width(), work.Width()), std::min(2 * left.Height(), work.Height())));
}

class NamedWindow : public CWnd {
    DECLARE_DYNAMIC(NamedWindow)
};
IMPLEMENT_DYNAMIC(NamedWindow, CWnd)

TEST_F(DialogTest, OtherOwnersAreKeptUnderTheirClassAndDialogsMayDecideThemselves) {
    NamedWindow window;
    CString section;
    EXPECT_TRUE(CZavuDlgImpl(window).GetPlacementSection(nullptr, section));
    // An owner without a template number is stored under the name of its runtime class, which is
    // why NamedWindow declares one.
    EXPECT_EQ(section, BuildRegistryPath(u"ZAVUDialog-NamedWindow"));

    class Stubborn : public SizedDialog {
    public:
        // Returning TRUE takes the decision away from the library, so the dialog stays where it is
        // and merely records what was offered.
        BOOL SetPlacement(WINDOWPLACEMENT& placement) override {
            offers.push_back(placement.rcNormalPosition);
            return TRUE;
        }
        std::vector<CRect> offers;
    } dialog;
    CRect left;
    // The first round finds nothing stored and gets no offer; its place is stored when it closes.
    // The second round is offered that place.
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
        // Hiding and showing again must not lead to a second offer.
        for (const int command : {SW_SHOW, SW_HIDE, SW_SHOW}) {
            dialog.ShowWindow(command);
        }
        left = round == 0 ? dialog.Rect() + CPoint(9, 9) : left;
        dialog.MoveWindow(&left);
        dialog.DestroyWindow();
    }
    // A single entry covers three rules: no offer without a stored place, one offer per opening,
    // and the exact rectangle.
    EXPECT_EQ(dialog.offers, std::vector{left});
}

TEST_F(DialogTest, IsAlwaysSeenWhateverWasStored) {
    CRect work;
    ::SystemParametersInfo(SPI_GETWORKAREA, 0, &work, 0);
    const CRect usual(work.left + 20, work.top + 30, work.left + 420, work.top + 330);
    // A rectangle 90000 pixels to the right is on no screen, and one of 0 by 0 is no place at all,
    // so both open like a new dialog. One of 1 by 1 keeps its corner and grows to the designed
    // size. Too large ones are cut to the work area and begin at its edge. A stored hidden or
    // minimized state must not be repeated; maximized is the one that is.
    const struct {
        CRect rect;
        int showCommand;
        bool isMaximized;
        std::optional<CPoint> corner;  ///< none: where a new one opens
    } cases[] = {
        {usual, SW_SHOWNORMAL, false, usual.TopLeft()},
        {usual, SW_HIDE, false, usual.TopLeft()},
        {usual, SW_SHOWMINIMIZED, false, usual.TopLeft()},
        {usual, SW_SHOWMAXIMIZED, true, usual.TopLeft()},
        {usual + CPoint(90000, 0), SW_SHOWNORMAL, false, {}},
        {CRect(usual.TopLeft(), CSize(0, 0)), SW_SHOWNORMAL, false, {}},
        {CRect(usual.TopLeft(), CSize(1, 1)), SW_SHOWNORMAL, false, usual.TopLeft()},
        {CRect(usual.TopLeft(), CSize(1 << 30, 1 << 30)), SW_SHOWNORMAL, false, work.TopLeft()},
        {CRect(work.left - 30000, usual.top, usual.right, usual.bottom), SW_SHOWNORMAL, false,
         CPoint(work.left, usual.top)},
        {CRect(INT_MIN, INT_MIN, INT_MAX, INT_MAX), SW_SHOWNORMAL, false, work.TopLeft()},
    };
    for (const auto& test : cases) {
        // Names the row by its index in the table.
        SCOPED_TRACE(&test - cases);
        CZavuRegistry registry;
        ASSERT_TRUE(registry.CreateKey(Section()));
        // Written by hand under the names the dialog reads, because a dialog would hardly store
        // most of these values itself.
        registry.WriteRect(u"WindowRect", test.rect);
        registry.WriteInt(u"Flags", 0);
        registry.WriteInt(u"ShowCmd", test.showCommand);

        SizedDialog dialog;
        ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
        // For rows without a corner the shown dialog has to be at this place, and in all rows at
        // least this large.
        const CRect designed = dialog.Rect();
        dialog.ShowWindow(SW_SHOWNORMAL);
        EXPECT_TRUE(dialog.IsWindowVisible());
        EXPECT_FALSE(dialog.IsIconic());
        EXPECT_EQ(dialog.IsZoomed() != FALSE, test.isMaximized);
        // Brings a maximized dialog back to its normal rectangle, so that one set of checks fits
        // all rows.
        dialog.ShowWindow(SW_RESTORE);
        const CRect shown = dialog.Rect();
        EXPECT_EQ(shown.TopLeft(), test.corner.value_or(designed.TopLeft()));
        EXPECT_GE(shown.Width(), designed.Width());
        EXPECT_GE(shown.Height(), designed.Height());
        EXPECT_LE(shown.Width(), work.Width());
        EXPECT_LE(shown.Height(), work.Height());
    }
}

// ---- life ----

TEST_F(DialogTest, ItsKeysStayThoseOfADialog) {
    for (const auto& [key, answer] : {std::pair(VK_RETURN, IDOK), std::pair(VK_ESCAPE, IDCANCEL)}) {
        CZavuDialog dialog(IDD_SAMPLE);
        dialog.EnableVisualManagerStyle(TRUE);
        const int pressed = key;
        // DoModal doesn't return before the dialog ends, so the key press is prepared here and
        // queued while the dialog runs.
        const Script script({[&] { user::Queue(dialog, hands::KeyDown(pressed)); }});
        EXPECT_EQ(dialog.DoModal(), answer);
    }
}

TEST_F(DialogTest, LibraryResourcesAreLeftAgainAlsoWithoutADialog) {
    class Library : public CZavuDialog {
    public:
        using CZavuDialog::CZavuDialog;
        BOOL OnInitDialog() override {
            // Notes which module resources come from once the dialog's controls exist.
            seen = AfxGetResourceHandle();
            return CZavuDialog::OnInitDialog();
        }
        HINSTANCE seen = nullptr;
    };
    // The program has chosen resources of its own.
    const HINSTANCE own = GetModuleHandle(u"uilib");
    // If the two were the same, the checks below couldn't tell the program's choice from the
    // default.
    ASSERT_NE(own, AfxGetInstanceHandle());
    AfxSetResourceHandle(own);
    constexpr UINT kMissing = 9999;
    Library missing(kMissing);
    missing.m_bLibraryTemplate = TRUE;
    EXPECT_FALSE(missing.Create(kMissing));
    // Both ways of opening fail for a missing template, and each has to put the program's choice
    // back on its way out.
    EXPECT_EQ(missing.DoModal(), -1);
    EXPECT_EQ(AfxGetResourceHandle(), own);

    Library found;
    found.m_bLibraryTemplate = TRUE;
    ASSERT_TRUE(found.Create(IDD_SAMPLE));
    // The library's resources are needed for loading the template. By the time the dialog sets
    // itself up, the program's own must be in force again.
    EXPECT_EQ(found.seen, own);
    // Gives up the choice made above, which would otherwise hold for the tests that follow.
    AfxSetResourceHandle(nullptr);
}

TEST_F(DialogTest, ABackstagePageClosesWhatItIsIn) {
    class Backstage : public CWnd, public CZavuBackstageHost {
    public:
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
            closings += message == WM_CLOSE;
            // The close message is counted and swallowed, so the host window survives and the page
            // can be examined afterwards.
            return message == WM_CLOSE ? 0 : CWnd::WindowProc(message, wParam, lParam);
        }
        int closings = 0;
    } backstage;
    ASSERT_TRUE(backstage.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 500, 400), nullptr, 0));
    CZavuDialog page;
    page.EnableVisualManagerStyle(TRUE);
    page.m_Impl.EnableBackstageMode();
    ASSERT_TRUE(page.Create(IDD_SAMPLE, &backstage));
    // Windows leaves the styles alone in SetParent, so a popup that becomes a child has to change
    // them itself, and beforehand.
    page.ModifyStyle(WS_POPUP, WS_CHILD);
    page.SetParent(&backstage);
    page.ShowWindow(SW_SHOW);
    EXPECT_EQ(ColorAt(page, 1, 1), RGB(255, 255, 255));

    page.SendMessage(WM_COMMAND, IDOK);
    // On a backstage page OK closes nothing, whereas Cancel closes the host and not the page.
    EXPECT_EQ(backstage.closings, 0);
    page.SendMessage(WM_COMMAND, IDCANCEL);
    EXPECT_EQ(backstage.closings, 1);
    EXPECT_TRUE(page.IsWindowVisible());

    // Home is the key of whatever holds a text.
    CRichEditCtrl notes;
    notes.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 90, 20), &page, 77);
    // An edit and a rich edit need Home to move the caret and keep it. From the check box the key
    // goes to the backstage, which takes the focus.
    for (const auto& [control, isTaken] : {std::pair(IDC_NAME, false), {77, false}, {IDC_CHECK, true}}) {
        page.GetDlgItem(control)->SetFocus();
        user::Keys({VK_HOME});
        EXPECT_EQ(::GetFocus() == backstage.m_hWnd, isTaken);
    }
}

TEST_F(DialogTest, ABackstagePageWithoutParentOrPicture) {
    class Page : public CZavuDialog {
        void OnDrawBackgroundArea(CDC* dc, CRect rect) override { dc->FillSolidRect(&rect, kSand); }
    } page;
    page.EnableVisualManagerStyle(TRUE);
    page.m_Impl.EnableBackstageMode();
    // A place for a picture without a picture. The pixel examined at 1, 1 lies within it and must
    // show the page's own ground.
    page.m_Impl.m_rectPicture = CRect(0, 0, 3, 3);
    ASSERT_TRUE(page.Create(IDD_SAMPLE));
    page.ShowWindow(SW_SHOW);
    EXPECT_EQ(ColorAt(page, 1, 1), kSand);
    page.OnCancel();
    // With no host to close, Cancel leaves the page as it is.
    EXPECT_TRUE(page.IsWindowVisible());
}

TEST_F(DialogTest, InAPopupOnlyTheLinkEndsIt) {
    // Kept outside the link, because the last count is read after the link has been destroyed.
    struct Calls {
        int ok = 0;
        int cancelled = 0;
        int gone = 0;
    } calls;
    class Link : public CZavuClosePopupDialogImpl {
    public:
        explicit Link(Calls& calls) : calls_(calls) {}
        ~Link() override { ++calls_.gone; }
        void OnClosePopup(LPCTSTR, BOOL ok, void*) override { ++(ok ? calls_.ok : calls_.cancelled); }
        void OnPopupDestroyed() override {}
        CWnd* GetParentRect(RECT&) override { return nullptr; }
        void GetParentText(CString&) override {}

    private:
        Calls& calls_;
    };
    CZavuDialog dialog;
    // The dialog owns the link from here on; the test hears of it through the counts alone.
    dialog.m_pPopupLink = std::make_unique<Link>(calls);
    ASSERT_TRUE(dialog.Create(IDD_SAMPLE));
    dialog.ShowWindow(SW_SHOW);
    dialog.SendMessage(WM_COMMAND, IDOK);
    dialog.SendMessage(WM_COMMAND, IDCANCEL);
    EXPECT_EQ(calls.ok, 1);
    EXPECT_EQ(calls.cancelled, 1);
    // OK and Cancel have each reached the link once, and neither has closed the dialog by itself.
    EXPECT_TRUE(dialog.IsWindowVisible());
    dialog.DestroyWindow();
    windows::EndWhoIsGone();
    // The dialog object still exists here, so the link has gone with the window and not with the
    // object.
    EXPECT_EQ(calls.gone, 1);
}

}  // namespace
