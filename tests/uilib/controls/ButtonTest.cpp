/*
 * Sends simulated mouse, key and timer input to a CZavuButton and checks the outcome in its check
 * state, in the clicks its parent hears, in its tooltip and size, and in its pixels. The fixture
 * supplies a Host as parent, whose clicks list collects the ids of clicked controls, and Make,
 * which adds one more button to that parent. Looks are tested by counting or locating pixels of a
 * known color in what PixelsOf returns, so no stored pictures are needed. Host and its list last
 * for a whole test, which is why tests that loop over several kinds clear the list and destroy the
 * button's window in each round.
 */
#include "uilib/controls/buttons/Button.h"

#include <algorithm>

#include "tests/uilib/controls/Host.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/foundation/images/BitmapContext.h"

namespace {

// Lies within the 100 by 30 pixels of a button from Make, while kOutside is far below its bottom
// edge.
constexpr CPoint kInside(10, 10);
constexpr CPoint kOutside(10, 200);
constexpr int kNever = 1'000'000;  ///< in milliseconds: the test plays the timer

class ButtonTest : public testing::Test {
protected:
    // The buttons are held by unique_ptr, so a reference handed out earlier stays valid when a
    // later call makes the vector grow. The width of 100 matters beyond this method: tests derive
    // a pixel's column from its index modulo 100.
    CZavuButton& Make(DWORD style, UINT id = 1) {
        auto& button = *buttons.emplace_back(std::make_unique<CZavuButton>());
        button.Create(u"&Text", WS_CHILD | WS_VISIBLE | style, CRect(0, 0, 100, 30), &host, id);
        return button;
    }
    // Declared before the buttons and so destroyed after them: they go while their parent window
    // still exists.
    Host host;
    std::vector<std::unique_ptr<CZavuButton>> buttons;
};

// The expected checks are BST values: an automatic three-state box goes 0, 1 (checked), 2
// (indeterminate) and back to 0. The kinds without AUTO stay at 0, since changing the check is
// left to the parent, yet they report their clicks all the same.
TEST_F(ButtonTest, EachKindCountsItsClicks) {
    const struct {
        DWORD style;
        std::vector<int> checks;  ///< after each of three clicks
        LONG role;
    } kKinds[] = {
        {BS_PUSHBUTTON, {0, 0, 0}, ROLE_SYSTEM_PUSHBUTTON},   {BS_DEFPUSHBUTTON, {0, 0, 0}, ROLE_SYSTEM_PUSHBUTTON},
        {BS_CHECKBOX, {0, 0, 0}, ROLE_SYSTEM_CHECKBUTTON},    {BS_AUTOCHECKBOX, {1, 0, 1}, ROLE_SYSTEM_CHECKBUTTON},
        {BS_3STATE, {0, 0, 0}, ROLE_SYSTEM_CHECKBUTTON},      {BS_AUTO3STATE, {1, 2, 0}, ROLE_SYSTEM_CHECKBUTTON},
        {BS_RADIOBUTTON, {0, 0, 0}, ROLE_SYSTEM_RADIOBUTTON}, {BS_AUTORADIOBUTTON, {1, 1, 1}, ROLE_SYSTEM_RADIOBUTTON},
    };
    for (const auto& kind : kKinds) {
        SCOPED_TRACE(kind.style);
        CZavuButton& button = Make(kind.style);
        std::vector<int> checks;
        for (int click = 0; click < 3; ++click) {
            user::Click(button, kInside);
            checks.push_back(button.GetCheck());
        }
        EXPECT_EQ(checks, kind.checks);
        EXPECT_EQ(host.clicks.size(), 3u);

        // The accessible object is asked the way a screen reader would ask it, through the window
        // handle, which also proves that the button answers for OBJID_CLIENT.
        IAccessible* object = nullptr;
        ASSERT_EQ(::AccessibleObjectFromWindow(button, OBJID_CLIENT, &object), S_OK);
        VARIANT self;
        self.vt = VT_I4;
        self.lVal = CHILDID_SELF;
        VARIANT answer;
        EXPECT_EQ(object->get_accRole(self, &answer), S_OK);
        EXPECT_EQ(answer.lVal, kind.role);
        EXPECT_EQ(object->get_accState(self, &answer), S_OK);
        // Compares with the check after the third click: BS_AUTO3STATE is back at 0 by then and
        // must not be reported as checked, while BS_AUTOCHECKBOX stands at 1 and must be.
        EXPECT_EQ((answer.lVal & STATE_SYSTEM_CHECKED) != 0, kind.checks.back() != 0);
        // The default action has to reach the parent like a click with the mouse, hence 3 + 1 = 4
        // clicks.
        EXPECT_EQ(object->accDoDefaultAction(self), S_OK);
        EXPECT_EQ(host.clicks.size(), 4u);
        object->Release();
        // The next kind expects exactly 3 clicks again, so nothing may be left from this round.
        host.clicks.clear();
        button.DestroyWindow();
    }
}

TEST_F(ButtonTest, TakesOverTheStateOfTheControlItWraps) {
    CButton plain;
    plain.Create(u"Text", WS_CHILD | WS_VISIBLE | BS_AUTO3STATE, CRect(0, 0, 100, 30), &host, 5);
    plain.SetCheck(BST_INDETERMINATE);
    // Takes the plain object off the window without destroying the window, which keeps its style
    // and check. SubclassWindow then puts the button object on the same window, and the button has
    // to read the state from there.
    const HWND window = plain.UnsubclassWindow();
    CZavuButton button;
    button.SubclassWindow(window);
    EXPECT_EQ(button.GetCheck(), int{BST_INDETERMINATE});
    // 7 is above the largest state, BST_INDETERMINATE (2). The check must still read 2 afterwards.
    button.SetCheck(7);
    EXPECT_EQ(button.GetCheck(), int{BST_INDETERMINATE});
}

TEST_F(ButtonTest, LooksLikeTheControlItWraps) {
    // Finds the leftmost column in which the color occurs. Pixels come row by row, 100 to a row,
    // so index 1205 is column 5 of row 12. Without a match the result is 100, one past the last
    // column.
    const auto firstColumnOf = [](const std::vector<COLORREF>& pixels, COLORREF color) {
        int first = 100;
        for (std::size_t index = 0; index < pixels.size(); ++index) {
            first = pixels[index] == color ? std::min(first, static_cast<int>(index % 100)) : first;
        }
        return first;
    };
    int starts[2];
    for (const DWORD side : {BS_LEFT, BS_CENTER}) {
        CButton plain;
        // The character is a full block, a solid area in the text color, so its first column is
        // where the text begins.
        plain.Create(u"\u2588", WS_CHILD | WS_VISIBLE | side, CRect(0, 0, 100, 30), &host, 5);
        CZavuButton button;
        button.SubclassWindow(plain.UnsubclassWindow());
        // The comparison serves as the index: 0 for BS_LEFT, 1 for BS_CENTER.
        starts[side == BS_CENTER] = firstColumnOf(PixelsOf(button), GlobalData().clrBtnText);
    }
    EXPECT_LT(starts[0], 15);
    // A centered block lies around column 50. The bound of 35 leaves room for fonts of different
    // widths and still rules out text at the left.
    EXPECT_GT(starts[1], 35);

    constexpr COLORREF kRed = RGB(200, 0, 0);
    CBitmap picture;
    // The bitmap belongs to this object, which is declared before the two controls and so outlives
    // them both.
    picture.Attach(CZavuDrawManager::CreateBitmap32(CSize(8, 8)));
    CZavuBitmapContext(picture).FillSolidRect(0, 0, 8, 8, kRed);
    CButton plain;
    plain.Create(u"Text", WS_CHILD | WS_VISIBLE | BS_BITMAP, CRect(0, 0, 100, 30), &host, 5);
    // The picture is given to the plain control before the button takes over the window, so the
    // button has to fetch it from there.
    plain.SendMessage(BM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(picture.m_hObject));
    CZavuButton button;
    button.SubclassWindow(plain.UnsubclassWindow());
    // 8 x 8 = 64 pixels: the picture is drawn once, unscaled and with its color unchanged.
    EXPECT_EQ(std::ranges::count(PixelsOf(button), kRed), 64);
}

TEST_F(ButtonTest, ReleaseElsewhereIsNoClick) {
    CZavuButton& box = Make(BS_AUTOCHECKBOX);
    user::Press(box, kInside);
    // Leaving the button while the mouse is down lifts it but doesn't end the press, as coming
    // back further down pushes it again.
    user::Mouse(box, kOutside);
    EXPECT_FALSE(box.IsPushed());
    user::Release(box, kOutside);
    EXPECT_EQ(box.GetCheck(), 0);
    EXPECT_TRUE(host.clicks.empty());

    user::Press(box, kInside);
    user::Mouse(box, kOutside);
    user::Mouse(box, kInside);
    EXPECT_TRUE(box.IsPushed());
    user::Release(box, kInside);
    EXPECT_EQ(box.GetCheck(), 1);

    // Whatever takes the mouse away ends the press.
    user::Press(box, kInside);
    ::SetCapture(host);
    // The button has lost the capture to the host without a button-up message, so it has to give
    // up the press on that notice alone.
    EXPECT_FALSE(box.IsPushed());
    ::ReleaseCapture();
    // Three presses, one click: the first was released outside and the third lost the capture.
    EXPECT_EQ(host.clicks.size(), 1u);
}

TEST_F(ButtonTest, OneClickForEachReleaseOfADoubleClick) {
    for (const DWORD style : {BS_PUSHBUTTON, BS_AUTO3STATE, BS_AUTORADIOBUTTON, BS_RADIOBUTTON}) {
        SCOPED_TRACE(style);
        host.clicks.clear();
        CZavuButton& button = Make(style);
        // Windows reports the second press of a double click as a message of its own. A button
        // that ignored it would report 1 click instead of 2.
        user::DoubleClick(button, kInside);
        EXPECT_EQ(host.clicks.size(), 2u);
        // A capture kept after the last release would draw all later mouse input to this button.
        EXPECT_NE(::GetCapture(), button.m_hWnd);
        button.DestroyWindow();
    }
}

TEST_F(ButtonTest, RepeatsWhileHeldOverIt) {
    CZavuButton& button = Make(BS_PUSHBUTTON);
    // With so long an interval the real timer stays silent during the test, and the WM_TIMER
    // messages sent by hand decide when a repeat happens.
    button.SetAutorepeatMode(kNever);
    user::Press(button, kInside);
    button.SendMessage(WM_TIMER, 1);
    button.SendMessage(WM_TIMER, 1);
    user::Mouse(button, kOutside);
    // The mouse is outside now, so this third tick adds nothing and the count stays at 2.
    button.SendMessage(WM_TIMER, 1);
    EXPECT_EQ(host.clicks.size(), 2u);
    user::Mouse(button, kInside);
    user::Release(button, kInside);
    // The release over the button counts as one more click after the two repeats.
    EXPECT_EQ(host.clicks.size(), 3u);
    user::DoubleClick(button, kInside, true);
    // KillTimer succeeds for an existing timer, so TRUE proves that the second press of the double
    // click started the repeating as well.
    EXPECT_TRUE(button.KillTimer(1)) << "a quick second press may be held, too";
    user::Release(button, kInside);
    // Drops what the double click added, so that the counts below go on from 3.
    host.clicks.resize(3);

    // Now the press itself is the click: the count goes from 3 to 4 there, and the release must
    // not add a fifth.
    button.m_bClickOnPress = TRUE;
    user::Press(button, kInside);
    EXPECT_EQ(host.clicks.size(), 4u);
    user::Release(button, kInside);
    EXPECT_EQ(host.clicks.size(), 4u);
}

TEST_F(ButtonTest, Keys) {
    CZavuButton& push = Make(BS_PUSHBUTTON, 1);
    CZavuButton& box = Make(BS_AUTOCHECKBOX, 2);
    push.SetFocus();
    user::Keys({VK_RETURN});
    box.SetFocus();
    // Return clicks the push button but leaves the check box alone, so id 2 must not be reported
    // for it.
    user::Keys({VK_RETURN});
    // Held down it stays as it is.
    user::Send(host, hands::KeyDown(VK_SPACE));
    user::Send(host, hands::KeyDown(VK_SPACE, true));
    user::Send(host, hands::KeyDown(VK_SPACE, true));
    EXPECT_EQ(box.GetCheck(), 1);
    user::Send(host, hands::KeyUp(VK_SPACE));
    EXPECT_EQ(box.GetCheck(), 1);
    // Three toggles would also end at a check of 1, so it is the single 2 in this list that proves
    // the two repeated key messages did nothing.
    EXPECT_EQ(host.clicks, (std::vector<UINT>{1, 2}));
}

TEST_F(ButtonTest, ArrowsWalkTheGroup) {
    // A group runs from one WS_GROUP to the next: the first three buttons form one, and the last
    // begins another.
    CZavuButton& first = Make(BS_AUTORADIOBUTTON | WS_GROUP | WS_TABSTOP, 1);
    CZavuButton& disabled = Make(BS_AUTORADIOBUTTON | WS_DISABLED, 2);
    CZavuButton& third = Make(BS_AUTORADIOBUTTON, 3);
    CZavuButton& other = Make(BS_AUTORADIOBUTTON | WS_GROUP, 4);
    other.SetCheck(1);
    // Checking this one must leave the other group's check alone, which is looked at again after
    // the arrow key.
    first.SetCheck(1);

    first.SetFocus();
    // The arrow passes over the disabled button and lands on the third, which gets check and focus
    // together.
    user::Keys({VK_DOWN});
    EXPECT_EQ(first.GetCheck(), 0);
    EXPECT_EQ(disabled.GetCheck(), 0);
    EXPECT_EQ(third.GetCheck(), 1);
    EXPECT_EQ(other.GetCheck(), 1);
    EXPECT_EQ(::GetFocus(), third.m_hWnd);
    // The button that lost its check reports nothing to the parent.
    EXPECT_EQ(host.clicks, std::vector<UINT>{3});
    // Tab finds the chosen one.
    EXPECT_FALSE(first.GetStyle() & WS_TABSTOP);
    EXPECT_TRUE(third.GetStyle() & WS_TABSTOP);

    // Clearing one leaves the others. Those that can't be chosen are set without a look at the group.
    disabled.SetCheck(1);
    // Enabled, it counts as part of the group's choice, so clearing it here goes the way that
    // could disturb the third one's check.
    disabled.EnableWindow();
    disabled.SetCheck(0);
    EXPECT_EQ(third.GetCheck(), 1);
}

TEST_F(ButtonTest, ParentMayDestroyItInTheClick) {
    for (const bool isRepeating : {false, true}) {
        CZavuButton& button = Make(BS_PUSHBUTTON);
        button.SetTooltip(u"gone soon");
        button.SetAutorepeatMode(kNever);
        // The window is destroyed while the button is still inside its own message handler. The
        // object itself lives on in the fixture, so the handler may finish, but it has to cope
        // with a window that is gone.
        host.onClick = [&] { button.DestroyWindow(); };
        user::Press(button, kInside);
        if (isRepeating) {
            // In this round the click comes from the timer while the mouse button is still down,
            // so the window goes in the middle of a press.
            button.SendMessage(WM_TIMER, 1);
        } else {
            user::Release(button, kInside);
        }
        EXPECT_EQ(button.m_hWnd, nullptr);
    }
}

TEST_F(ButtonTest, DisabledOnesLookDisabled) {
    for (const DWORD style : {BS_PUSHBUTTON, BS_AUTOCHECKBOX, BS_AUTO3STATE, BS_RADIOBUTTON}) {
        SCOPED_TRACE(style);
        CZavuButton& button = Make(style);
        const COLORREF text = GlobalData().clrBtnText;
        const auto enabled = PixelsOf(button);
        // Proves that the enabled button has pixels of exactly the text color. Otherwise the zero
        // expected after disabling would mean nothing.
        EXPECT_GT(std::ranges::count(enabled, text), 0);
        button.EnableWindow(FALSE);
        EXPECT_EQ(std::ranges::count(PixelsOf(button), text), 0);
        button.DestroyWindow();
    }
}

TEST_F(ButtonTest, PicturesForStates) {
    CZavuButton& button = Make(BS_PUSHBUTTON);
    const auto makePicture = [](COLORREF color) {
        const HBITMAP picture = CZavuDrawManager::CreateBitmap32(CSize(8, 8));
        CDC dc;
        dc.CreateCompatibleDC(nullptr);
        // The bitmap is selected out again before it is returned: it can't be selected into
        // another DC while this one holds it.
        const HGDIOBJ former = ::SelectObject(dc, picture);
        dc.FillSolidRect(0, 0, 8, 8, color);
        ::SelectObject(dc, former);
        return picture;
    };
    constexpr COLORREF kNormal = RGB(200, 0, 0);
    constexpr COLORREF kDisabled = RGB(0, 200, 0);
    // There is none for the mouse.
    button.SetImage(makePicture(kNormal), TRUE, nullptr, FALSE, makePicture(kDisabled));
    EXPECT_EQ(std::ranges::count(PixelsOf(button), kNormal), 64);
    user::Mouse(button, kInside);
    // With no picture for the hot state the normal one has to stay, complete with its 64 pixels.
    EXPECT_EQ(std::ranges::count(PixelsOf(button), kNormal), 64);
    // Those of the checked button come and go by themselves.
    button.SetImageBitmaps(makePicture(kDisabled), TRUE, nullptr, FALSE, TRUE);
    // TRUE clears the pictures of the checked state. Those set by SetImage must survive, and both
    // are looked at below.
    button.ClearImages(TRUE);
    EXPECT_EQ(std::ranges::count(PixelsOf(button), kNormal), 64);
    button.EnableWindow(FALSE);
    EXPECT_EQ(std::ranges::count(PixelsOf(button), kDisabled), 64);
    button.ClearImages(FALSE);
    EXPECT_EQ(std::ranges::count(PixelsOf(button), kDisabled), 0);
}

/// What the button's tooltip says; nothing without one.
CString TipOf(const CWnd& button) {
    // Tooltips are top-level windows, so they are found among the children of the desktop.
    // FromHandlePermanent gives null for windows without a lasting object, such as those of other
    // programs, and the cast passes that null on.
    for (HWND window = ::GetWindow(::GetDesktopWindow(), GW_CHILD); window; window = ::GetWindow(window, GW_HWNDNEXT)) {
        auto* const tip = dynamic_cast<CToolTipCtrl*>(CWnd::FromHandlePermanent(window));
        if (tip && tip->GetOwner()->m_hWnd == button.m_hWnd) {
            CString text;
            tip->GetText(text, tip->GetOwner());
            return text;
        }
    }
    return {};
}

TEST_F(ButtonTest, TextThatDoesNotFitIsTheTooltip) {
    CZavuButton& button = Make(BS_PUSHBUTTON);
    button.SetWindowText(u"&More than there is room for");
    button.m_bTooltipOnTruncate = TRUE;
    button.MoveWindow(0, 0, 300, 30);
    button.RedrawWindow();
    // Paints right away, so that the tip is looked up after the button was drawn at its new size.
    button.UpdateWindow();
    EXPECT_EQ(TipOf(button), u"");
    button.MoveWindow(0, 0, 50, 30);
    button.UpdateWindow();
    // The tip has the text as it is read, without the & that marks the access key.
    EXPECT_EQ(TipOf(button), u"More than there is room for");
    // Tips are made anew when they are to look different.
    CZavuToolTipManager::UpdateToolTips();
    EXPECT_EQ(TipOf(button), u"More than there is room for");
    button.SetTooltip(nullptr);
    CZavuToolTipManager::UpdateToolTips();
    // Making the tips anew must not bring back one that was taken away.
    EXPECT_EQ(TipOf(button), u"");
}

TEST_F(ButtonTest, TheFocusFrameLiesAroundAllOfACheckBoxsText) {
    constexpr int kWidth = 100;
    for (const DWORD lines : {DWORD{0}, DWORD{BS_MULTILINE}}) {
        CZavuButton& box = Make(BS_AUTOCHECKBOX | lines);
        // The doubled & is drawn as one sign. Measuring the text differently from drawing it would
        // put the frame at the wrong width.
        box.SetWindowText(u"R&&D");
        // Gives the rightmost column among the pixels that the condition picks, or 0 if it picks
        // none.
        const auto lastColumn = [](const std::vector<COLORREF>& pixels, const auto& isPainted) {
            int last = 0;
            for (int place = 0; place < std::ssize(pixels); ++place) {
                last = isPainted(static_cast<std::size_t>(place)) ? std::max(last, place % kWidth) : last;
            }
            return last;
        };
        const std::vector<COLORREF> plain = SeenOf(box);
        box.SetFocus();
        const std::vector<COLORREF> focused = SeenOf(box);
        // The top right pixel serves as the ground color: whatever differs from it belongs to the
        // box or its text.
        const int text = lastColumn(plain, [&](std::size_t place) { return plain[place] != plain[kWidth - 1]; });
        // The two pictures differ by the focus alone, so the pixels that changed are those of the
        // frame.
        const int frame = lastColumn(plain, [&](std::size_t place) { return plain[place] != focused[place]; });
        EXPECT_GE(frame, text) << lines;
        box.DestroyWindow();
    }
}

TEST_F(ButtonTest, SizeFitsTextAndPicture) {
    CZavuButton& button = Make(BS_PUSHBUTTON);
    // TRUE asks for the size alone. It is the measure for the next two sizes: beside the text the
    // picture adds its width, above the text its height and a gap of 5.
    const CSize text = button.SizeToContent(TRUE);
    const CSize sign = CZavuMenuImages::Size();
    button.SetStdImage(CZavuMenuImages::kArrowDown);
    EXPECT_EQ(button.SizeToContent(TRUE), CSize(text.cx + sign.cx, text.cy));
    button.m_bImageOnTop = TRUE;
    EXPECT_EQ(button.SizeToContent(TRUE), CSize(text.cx, text.cy + sign.cy + 5));
    button.SetDrawText(FALSE);
    // Without text, 10 pixels are added in both directions, so a sign of 9 by 9 would give 19 by
    // 19. Called without TRUE, the method also resizes the window, as the rectangle below
    // confirms.
    EXPECT_EQ(button.SizeToContent(), CSize(sign.cx + 10, sign.cy + 10));
    CRect rect;
    button.GetWindowRect(&rect);
    EXPECT_EQ(rect.Size(), CSize(sign.cx + 10, sign.cy + 10));
}

TEST(ButtonTheming, TheSwitchHoldsForAllButtons) {
    Host host;
    CZavuButton button;
    button.Create(u"Go", WS_CHILD | WS_VISIBLE, CRect(0, 0, 80, 24), &host, 1);
    EXPECT_TRUE(CZavuButton::IsThemingEnabled());
    // Switches the theme off for this one button, which gives the picture that the switch for all
    // buttons must produce, too.
    button.m_bNoTheme = true;
    const auto classic = PixelsOf(button);
    button.m_bNoTheme = false;
    CZavuButton::EnableTheming(FALSE);
    EXPECT_EQ(PixelsOf(button), classic);
    user::Mouse(button, kInside);
    EXPECT_FALSE(button.IsHighlighted());
    // The switch is static and would outlast this test, so it has to be on again at the end.
    CZavuButton::EnableTheming();
    user::Mouse(button, kInside);
    EXPECT_TRUE(button.IsHighlighted());
}

}  // namespace
