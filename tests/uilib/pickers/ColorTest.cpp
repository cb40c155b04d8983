/*
 * Tests the color surfaces and the color dialog through simulated mouse and keys. The surface
 * tests click into a picker made anew for each type and compare its color with the pixel or the
 * position that was hit. The dialog tests run a modal dialog: since DoModal returns only at the
 * end, they queue their steps beforehand, and these run inside the dialog's own message loop.
 * Picking from the screen blocks in the same way, so its input is queued before it as well.
 */
#include <gmock/gmock.h>

#include "platform/app/dialogs/PropertySheet.h"
#include "platform/base/text/HostText.h"
#include "platform/controls/common/ClipboardText.h"
#include "platform/windows/queue/RunLater.h"
#include "tests/hands/User.h"
#include "tests/uilib/lists/ListsHost.h"
#include "uilib/controls/pickers/colors/ColorDialog.h"
#include "uilib/controls/pickers/colors/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"

namespace {

using Picker = CZavuColorPickerCtrl;

class ColorSurface : public testing::Test {
protected:
    // Gives the same picker a new window of the type. The color outlasts this, and the recorded
    // notifications start again from none.
    void Make(int type, CSize size) {
        picker.DestroyWindow();
        picker.SetType(type);
        picker.Create(u"", WS_CHILD | WS_VISIBLE, CRect(CPoint(), size), &host, 1);
        host.codes.clear();
    }
    std::array<double, 3> HLS() const {
        std::array<double, 3> values{};
        picker.GetHLS(&values[0], &values[1], &values[2]);
        return values;
    }

    ListsHost host;
    Picker picker;
};

TEST_F(ColorSurface, AClickGivesTheColourThatIsShownThere) {
    for (const auto& [type, size, count] :
         {std::tuple(Picker::HEXAGON, CSize(210, 180), 127), {Picker::GREY_HEXAGONS, CSize(210, 44), 17}}) {
        Make(type, size);
        ASSERT_EQ(picker.ItemCount(), count);
        // Taken before the first click, which may draw a mark on the cell. The pixels run row by
        // row: in a picture 210 wide, the point (10, 2) is number 2 * 210 + 10 = 430.
        const auto pixels = PixelsOf(picker);
        for (int cell = 0; cell < count; ++cell) {
            const CPoint center = CRect(picker.DescribeItem(cell).place).CenterPoint();
            user::Click(picker, center);
            EXPECT_EQ(picker.GetColor(), pixels[static_cast<std::size_t>(center.y * size.cx + center.x)]) << cell;
        }
        user::Click(picker, CPoint(0, 0));
        EXPECT_EQ(std::ssize(host.codes), count);
    }
    // A value snaps when it is less than 16 away from a step: 140 is 12 from 128 and 15 is 15 from
    // 0, but 16 and 100 stay as they are.
    for (const auto& [value, snapped] : {std::pair(140, 128), {250, 255}, {200, 192}, {100, 100}, {15, 0}, {16, 16}}) {
        EXPECT_EQ(CZavuCellObj::SnapChannel(static_cast<BYTE>(value), 16), snapped);
    }
}

TEST_F(ColorSurface, AKeyLeadsFromAnyColourToTheCellsAndOn) {
    for (const auto& [type, nearest] : {std::pair(Picker::HEXAGON, RGB(255, 0, 0)), {Picker::GREY_HEXAGONS, 0}}) {
        Make(type, CSize(210, 180));
        // Close to red but not red itself, so the first key has to find the nearest cell. For the
        // greys only the presence of a focused cell is checked.
        picker.SetColor(RGB(250, 3, 2));
        picker.SetFocus();
        user::Keys({VK_LEFT});
        EXPECT_GE(picker.FocusedItem(), 0);
        EXPECT_TRUE(type != Picker::HEXAGON || picker.GetColor() == nearest);
        const COLORREF first = picker.GetColor();
        user::Keys({VK_LEFT});
        user::Keys({VK_UP});
        EXPECT_NE(picker.GetColor(), first);
    }
}

TEST_F(ColorSurface, MarkersStopAtTheEdges) {
    Make(Picker::SPECTRUM, CSize(100, 80));
    // On 100 by 80 pixels the hue is 25 / 100 = 0.25 and the saturation 1 - 20 / 80 = 0.75; the
    // lightness stays at 0.5.
    user::Press(picker, CPoint(25, 20));
    EXPECT_EQ(HLS(), (std::array{0.25, 0.5, 0.75}));
    {
        // With Shift held, the hue follows to 50 / 100, but the saturation keeps 0.75 though the
        // mouse moved down by 50. The key is let go at the end of the block, before the mouse
        // button is.
        const user::HeldKey shift(VK_SHIFT);
        user::Mouse(picker, CPoint(50, 70));
    }
    EXPECT_EQ(HLS(), (std::array{0.5, 0.5, 0.75}));
    user::Release(picker, CPoint(500, 500));
    EXPECT_EQ(HLS(), (std::array{1.0, 0.5, 0.0}));

    Make(Picker::LUMINANCE_BAR, CSize(30, 110));
    user::Click(picker, CPoint(5, 0));
    // The click at the top made it white already, so this key changes nothing and sends nothing;
    // the one notification is the click's.
    user::Keys({VK_UP});
    EXPECT_EQ(picker.GetColor(), RGB(255, 255, 255));
    EXPECT_EQ(host.codes.size(), 1U);
    // Takes 0.05 off the full lightness. The next bar is only 10 high, and a click in it leaves
    // the value at 0.95.
    user::Keys({VK_DOWN});
    Make(Picker::LUMINANCE_BAR, CSize(30, 10));
    user::Click(picker, CPoint(5, 5));
    EXPECT_DOUBLE_EQ(HLS()[1], 0.95);
}

/// Runs the dialog; `use` has it open, and is followed by OK.
COLORREF Choose(ListsHost& host, COLORREF initial, const std::function<void(CZavuColorDialog&, CPropertySheet&)>& use) {
    CZavuColorDialog dialog(initial, 0, &host);
    // Queued before DoModal, which would otherwise block first. The references stay valid, as this
    // function waits in DoModal while the steps run.
    windows::RunLater([&] {
        dialog.ShowWindow(SW_SHOW);
        for (CWnd* child = dialog.GetTopWindow(); child; child = child->GetNextWindow()) {
            if (auto* const sheet = dynamic_cast<CPropertySheet*>(child)) {
                use(dialog, *sheet);
            }
        }
        dialog.PostMessage(WM_COMMAND, IDOK);
    });
    EXPECT_EQ(dialog.DoModal(), IDOK);
    return dialog.GetColor();
}

TEST(ColorDialog, AnUntouchedColourComesBackTheSame) {
    ListsHost host;
    for (const COLORREF color : {RGB(1, 2, 3), RGB(254, 0, 16), RGB(77, 201, 133)}) {
        EXPECT_EQ(Choose(host, color, [](auto&, CPropertySheet& sheet) { sheet.SetActivePage(1); }), color);
    }
}

TEST(ColorDialog, NumbersAreClampedAndBothPagesAgree) {
    ListsHost host;
    const COLORREF chosen = Choose(host, RGB(10, 20, 30), [&](CZavuColorDialog& dialog, CPropertySheet& sheet) {
        CWnd& standard = *sheet.GetActivePage();
        standard.GetDlgItem(IDC_ZAVU_GREYS)->SetFocus();
        static_cast<Picker*>(standard.GetDlgItem(IDC_ZAVU_GREYS))->ActOnItem(0);
        user::Keys({VK_LEFT});
        EXPECT_EQ(CWnd::GetFocus(), standard.GetDlgItem(IDC_ZAVU_HEXAGONS));
        const COLORREF pale = dialog.GetColor();
        EXPECT_NE(pale, RGB(255, 255, 255));

        sheet.SetActivePage(1);
        CWnd& custom = *sheet.GetActivePage();
        EXPECT_EQ(custom.GetDlgItemInt(IDC_ZAVU_GREEN), GetGValue(pale));
        // An empty field makes the numbers incomplete: 300 in red has no effect until green holds
        // a number again.
        custom.SetDlgItemText(IDC_ZAVU_GREEN, u"");
        custom.SetDlgItemText(IDC_ZAVU_RED, u"300");
        EXPECT_EQ(dialog.GetColor(), pale);
        // Now the three count, each cut to 0 to 255: 300 gives 255, -5 gives 0 and 16 stays.
        custom.SetDlgItemText(IDC_ZAVU_GREEN, u"-5");
        custom.SetDlgItemText(IDC_ZAVU_BLUE, u"16");
        EXPECT_EQ(custom.GetDlgItemInt(IDC_ZAVU_RED), 255U);
        // In a number field Ctrl+C would copy the field's text.
        dialog.GetDlgItem(IDOK)->SetFocus();
        user::Keys({VK_CONTROL, 'C'});
        EXPECT_EQ(controls::GetTextFromClipboard(dialog), u"RGB (255, 0, 16)");
        custom.SetDlgItemText(IDC_ZAVU_LIGHTNESS, u"0");
        custom.SetDlgItemText(IDC_ZAVU_SATURATION, u"0");
        EXPECT_EQ(custom.GetDlgItemInt(IDC_ZAVU_LIGHTNESS), 0U);
        // Empty again, so this changes nothing, and the black from lightness 0 remains.
        custom.SetDlgItemText(IDC_ZAVU_HUE, u"");
    });
    EXPECT_EQ(chosen, RGB(0, 0, 0));
}

TEST(ColorDialog, ANumberIsTypedAsInAnyField) {
    ListsHost host;
    const COLORREF chosen = Choose(host, RGB(0, 20, 30), [&](CZavuColorDialog& dialog, CPropertySheet& sheet) {
        sheet.SetActivePage(1);
        CWnd& custom = *sheet.GetActivePage();
        custom.GetDlgItem(IDC_ZAVU_RED)->SetFocus();
        const auto shown = [&] {
            CString text;
            custom.GetDlgItemText(IDC_ZAVU_RED, text);
            return ToUtf8(text);
        };
        user::Keys({VK_END});
        user::Type(u"50");
        EXPECT_EQ(shown(), "050");
        EXPECT_EQ(dialog.GetColor(), RGB(50, 20, 30));
        // The field now reads 0500, which counts as 255 but is not rewritten while the user types.
        // Two times Back leaves 05, the 2 makes it 052, and only leaving the field turns it into
        // 52.
        user::Type(u"0");
        EXPECT_EQ(dialog.GetColor(), RGB(255, 20, 30));
        user::Keys({VK_BACK});
        user::Keys({VK_BACK});
        user::Type(u"2");
        custom.GetDlgItem(IDC_ZAVU_HUE)->SetFocus();
        EXPECT_EQ(shown(), "52");
    });
    EXPECT_EQ(chosen, RGB(52, 20, 30));
}

TEST(ColorDialog, SurfacesAndTheScreenGiveTheColourUnderTheMouse) {
    ListsHost host;
    const COLORREF chosen = Choose(host, RGB(10, 20, 30), [&](CZavuColorDialog& dialog, CPropertySheet& sheet) {
        // Out of the way of the host's point (20, 290), which is picked later.
        dialog.SetWindowPos(nullptr, 450, 0, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
        sheet.SetActivePage(1);
        CWnd& custom = *sheet.GetActivePage();
        const auto clickOn = [&](int id, double across, double down) {
            CWnd& surface = *custom.GetDlgItem(id);
            CRect area;
            surface.GetClientRect(&area);
            user::Click(surface, CPoint(static_cast<int>(area.right * across), static_cast<int>(area.bottom * down)));
            const auto channel = [&custom](int field) { return static_cast<BYTE>(custom.GetDlgItemInt(field)); };
            EXPECT_EQ(dialog.GetColor(), RGB(channel(IDC_ZAVU_RED), channel(IDC_ZAVU_GREEN), channel(IDC_ZAVU_BLUE)));
            return dialog.GetColor();
        };
        // A third of the way across is green, and near the top it is strongly saturated. The next
        // click, 0.3 down the lightness bar, makes it lighter, so the green channel grows.
        const COLORREF dark = clickOn(IDC_ZAVU_COLOR_SURFACE, 0.33, 0.1);
        EXPECT_GT(GetGValue(dark), GetRValue(dark));
        EXPECT_GT(GetGValue(clickOn(IDC_ZAVU_LUMINANCE_BAR, 0.2, 0.3)), GetGValue(dark));

        host.UpdateWindow();  // the dialog lay there
        user::Pump();         // the host shows again where the dialog was
        for (const bool endsByKey : {true, false}) {
            custom.SetDlgItemText(IDC_ZAVU_RED, u"7");
            windows::RunLater([&] {
                if (!endsByKey) {
                    return user::Click(host, CPoint(20, 290));
                }
                user::Mouse(host, CPoint(20, 290));
                user::QueueKeys({VK_RETURN});
            });
            // Returns only when picking has ended, so the input must be waiting already.
            dialog.SendMessage(WM_COMMAND, IDC_ZAVU_COLOR_SELECT);
            EXPECT_EQ(custom.GetDlgItemInt(IDC_ZAVU_RED), GetRValue(Host::kGround)) << endsByKey;
        }
    });
    EXPECT_EQ(chosen, Host::kGround);
}

TEST(ColorDialog, LeavesTheLookItsColoursWhenTheSystemsChange) {
    ListsHost host;
    CZavuVisualManager::SetManagerClass(CZavuVisualManager2007::GetThisClass());
    const COLORREF ofLook = GlobalData().clrBarFace;
    Choose(host, RGB(1, 2, 3), [&](CZavuColorDialog& dialog, CPropertySheet&) {
        dialog.SendMessage(WM_SYSCOLORCHANGE);
        EXPECT_EQ(GlobalData().clrBarFace, ofLook);
    });
    // The manager is shared by the whole program, so later tests must not inherit it.
    CZavuVisualManager::SetManagerClass(nullptr);
}

TEST(ColorDialog, InAMirroredProgramAClickStillGivesTheColourThatIsShownThere) {
    ListsHost host;
    host.ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    const CZavuScopedValue main(AfxGetApp()->m_pMainWnd, &host);
    Choose(host, RGB(10, 20, 200), [](CZavuColorDialog& dialog, CPropertySheet& sheet) {
        EXPECT_TRUE(dialog.GetExStyle() & WS_EX_LAYOUTRTL);
        for (const int id : {IDC_ZAVU_HEXAGONS, IDC_ZAVU_COLOR_SURFACE}) {
            if (id == IDC_ZAVU_COLOR_SURFACE) {
                // It shows all colours at half their lightness.
                sheet.SetActivePage(1);
                sheet.GetActivePage()->SetDlgItemText(IDC_ZAVU_LIGHTNESS, u"128");
            }
            CWnd& surface = *sheet.GetActivePage()->GetDlgItem(id);
            CRect area;
            surface.GetWindowRect(&area);
            for (const int percent : {20, 30, 80}) {
                user::Pump();
                CPoint point(area.left + area.Width() * percent / 100, area.CenterPoint().y);
                // Read from the screen before the click, since that moves the marker onto the
                // point. The conversion that follows turns x round in a mirrored window.
                const COLORREF shown = CClientDC(nullptr).GetPixel(point);
                surface.ScreenToClient(&point);
                user::Click(surface, point);
                const COLORREF chosen = dialog.GetColor();
                const auto distance = [&](auto channel) { return std::abs(channel(chosen) - channel(shown)); };
                EXPECT_LT(distance([](COLORREF color) { return int{GetRValue(color)}; }) + distance([](COLORREF color) {
                              return int{GetGValue(color)};
                          }) + distance([](COLORREF color) { return int{GetBValue(color)}; }),
                          20)
                    << id << " at " << percent << " %";
            }
        }
        // The keys lead to where they point.
        const auto hue = [&sheet] { return sheet.GetActivePage()->GetDlgItemInt(IDC_ZAVU_HUE); };
        const UINT before = hue();
        user::Keys({VK_RIGHT});
        // The hue grows to the left here.
        EXPECT_LT(hue(), before);
    });
}

TEST(ColorDialog, ADoubleClickOnTheSpectrumIsOk) {
    ListsHost host;
    CZavuColorDialog dialog(RGB(1, 2, 3), 0, &host);
    // No OK is posted here: the dialog ends only if the double click does it.
    windows::RunLater([&] {
        dialog.ShowWindow(SW_SHOW);
        for (CWnd* child = dialog.GetTopWindow(); child; child = child->GetNextWindow()) {
            if (auto* const sheet = dynamic_cast<CPropertySheet*>(child)) {
                sheet->SetActivePage(1);
                CWnd& spectrum = *sheet->GetActivePage()->GetDlgItem(IDC_ZAVU_COLOR_SURFACE);
                user::DoubleClick(spectrum, CPoint(9, 9));
            }
        }
    });
    EXPECT_EQ(dialog.DoModal(), IDOK);
    EXPECT_NE(dialog.GetColor(), RGB(1, 2, 3));
}

TEST(ColorDialog, PickingEndsAtEscapeAndAtTheProgramsEnd) {
    ListsHost host;
    const COLORREF chosen = Choose(host, RGB(1, 2, 3), [](CZavuColorDialog& dialog, CPropertySheet&) {
        windows::RunLater([&] {
            // Runs while picking is under way: the color changes, and Escape must bring back the
            // one from before picking.
            dialog.SetNewColor(RGB(9, 9, 9));
            user::Queue(dialog, hands::KeyDown(VK_ESCAPE));
        });
        dialog.SendMessage(WM_COMMAND, IDC_ZAVU_COLOR_SELECT);
        EXPECT_EQ(::GetActiveWindow(), dialog.m_hWnd);

        ::PostQuitMessage(7);
        // The quit message must end picking and still be there afterwards with its code 7, or the
        // loop below would wait forever. The loop also uses it up, so that the dialog can go on to
        // its OK.
        dialog.SendMessage(WM_COMMAND, IDC_ZAVU_COLOR_SELECT);
        MSG quit{};
        while (::GetMessage(&quit, nullptr, 0, 0)) {
        }
        EXPECT_EQ(quit.wParam, 7U);
        EXPECT_EQ(::GetCapture(), nullptr);
    });
    EXPECT_EQ(chosen, RGB(1, 2, 3));
}

TEST(ColorDialog, TheRightClickThatEndsPickingOpensNoMenu) {
    struct Field : CWnd {
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
            // Stays set once the message came, so the round with picking has to be first.
            isAsked = isAsked || message == WM_CONTEXTMENU;
            return CWnd::WindowProc(message, wParam, lParam);
        }
        bool isAsked = false;
    };
    ListsHost host;
    Choose(host, RGB(1, 2, 3), [](CZavuColorDialog& dialog, CPropertySheet&) {
        Field field;
        field.Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 20, 20), &dialog, 900);
        field.BringWindowToTop();
        CPoint point(10, 10);
        field.ClientToScreen(&point);
        for (const bool isPicking : {true, false}) {
            for (const bool isPress : {true, false}) {
                // The right button's press and release wait in the queue. Picking takes them;
                // without it they reach the field, where the release asks for a menu.
                user::Queue(field, desktop::MouseInput{point, desktop::MouseButton::Right, isPress});
            }
            if (isPicking) {
                dialog.SendMessage(WM_COMMAND, IDC_ZAVU_COLOR_SELECT);
            }
            user::Pump();
            EXPECT_EQ(field.isAsked, !isPicking);
        }
    });
}

}  // namespace
