/*
 * Drives the image editor and the button appearance dialog with simulated mouse and keys, and
 * checks the pixels, button fields and images that result. Both fixtures work alike: an action is
 * registered with InNextDialog, a modal call opens the dialog, the action runs inside it, and a
 * posted command ends it. Checks within the action see the live dialog, those after the modal call
 * see what was kept. The editor tests share one bitmap that is edited in place, the appearance
 * tests a toolbar and a list of images.
 */
#include "platform/app/dialogs/PropertyPage.h"
#include "platform/windows/transfer/Clipboard.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/customize/Sheet.h"
#include "uilib/customize/images/ButtonAppearanceDlg.h"
#include "uilib/customize/images/ButtonsList.h"
#include "uilib/customize/images/ImageEditDlg.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/images/BitmapContext.h"

namespace {

// A fresh bitmap is white, so counting red pixels counts just what the tools have drawn.
constexpr COLORREF kRed = RGB(255, 0, 0);
constexpr COLORREF kGrey = RGB(192, 192, 192);

class ImageEditorTest : public FrameTest<CFrameWnd> {
protected:
    ImageEditorTest() { SetSize(CSize(16, 15)); }

    // Replaces the bitmap by a white one. The old handle goes first, because Attach needs a
    // wrapper that holds none. The wrapper's address stays the same, but the handle behind it is
    // new.
    void SetSize(CSize size) {
        bitmap.DeleteObject();
        bitmap.Attach(CZavuDrawManager::CreateBitmap32(size));
        const CRect whole(CPoint(), size);
        CZavuBitmapContext(bitmap).FillSolidRect(&whole, RGB(255, 255, 255));
    }
    /// Runs `use` in the open dialog.
    void Edit(const std::function<void(CZavuImageEditDlg&, CImagePaintArea&)>& use) {
        CZavuImageEditDlg dialog(&bitmap, &frame);
        // Registered before DoModal, since that call does not return until the dialog ends. The
        // captures by reference hold for the same reason: the action runs while dialog and use
        // still exist.
        InNextDialog([&](HWND) {
            use(dialog, *static_cast<CImagePaintArea*>(dialog.GetDlgItem(IDC_ZAVU_PAINT_AREA)));
            // Posted rather than sent, so that the action is finished before the dialog handles
            // OK.
            dialog.PostMessage(WM_COMMAND, IDOK);
        });
        EXPECT_EQ(dialog.DoModal(), IDOK);
    }
    /// In the corner of the dialog, with cells of ten by ten.
    static void Spread(CImagePaintArea& area) { area.SetWindowPos(&CWnd::wndTop, 0, 0, 162, 152, 0); }
    /// The middle of such a cell.
    static CPoint At(CPoint pixel) { return {1 + pixel.x * 10 + 5, 1 + pixel.y * 10 + 5}; }
    COLORREF Pixel(int x, int y) { return CZavuBitmapContext(bitmap).GetPixel(x, y); }
    // Walks the fixed 16 by 15, so it fits the default bitmap and not the one of 400 by 300.
    int Count(COLORREF color) {
        int count = 0;
        for (int y = 0; y < 15; ++y) {
            for (int x = 0; x < 16; ++x) {
                count += Pixel(x, y) == color;
            }
        }
        return count;
    }

    CBitmap bitmap;
};

TEST_F(ImageEditorTest, ToolsChangeExactlyTheirPixels) {
    Edit([&](CZavuImageEditDlg& dialog, CImagePaintArea& area) {
        Spread(area);
        area.SetColor(kRed);
        // Chooses the tool by its command and drags between two pixels; equal points make it a
        // plain click.
        const auto use = [&](UINT tool, CPoint from, CPoint to) {
            dialog.SendMessage(WM_COMMAND, tool);
            user::Drag(area, At(from), At(to));
        };
        // Dragged from bottom right to top left, as the direction must not matter. The outline is
        // 4 wide and 6 high, which makes 2 * (4 + 6) - 4 = 16 pixels.
        use(ID_ZAVU_TOOL_RECTANGLE, {5, 7}, {2, 2});
        EXPECT_EQ(Count(kRed), 16);
        EXPECT_EQ(Pixel(2, 2), kRed);
        EXPECT_EQ(Pixel(5, 7), kRed);
        EXPECT_NE(Pixel(3, 3), kRed);
        // The inside is 2 by 4, and 16 + 8 = 24. A fill that crossed the outline would give far
        // more.
        use(ID_ZAVU_TOOL_FILL, {3, 3}, {3, 3});
        EXPECT_EQ(Count(kRed), 24);
        // Both ends belong to the line: rows 0 to 4 are five pixels, and 24 + 5 = 29.
        use(ID_ZAVU_TOOL_LINE, {10, 0}, {10, 4});
        EXPECT_EQ(Count(kRed), 29);
        use(ID_ZAVU_TOOL_ELLIPSE, {15, 14}, {15, 14});
        EXPECT_EQ(Pixel(15, 14), kRed);
        int red = Count(kRed);
        for (const UINT tool : {ID_ZAVU_TOOL_RECTANGLE, ID_ZAVU_TOOL_ELLIPSE}) {
            // One pixel high, and one wide.
            const int place = tool == ID_ZAVU_TOOL_RECTANGLE ? 0 : 2;
            use(tool, {2, 10 + place}, {6, 10 + place});
            // The expected count is raised inside the check: columns 2 to 6 add 5, and rows 7 to 9
            // add 3 below.
            EXPECT_EQ(Count(kRed), red += 5);
            use(tool, {12 + place, 9}, {12 + place, 7});
            EXPECT_EQ(Count(kRed), red += 3);
        }
        // The system's colour of buttons is stored, and picked as the grey that stands for it.
        area.SetColor(kGrey);
        use(ID_ZAVU_TOOL_PENCIL, {0, 0}, {0, 0});
        EXPECT_EQ(Pixel(0, 0), GlobalData().clrBtnFace);
        // With red set in between, the click at (1, 0) gives the button colour only if picking has
        // changed the area's colour.
        area.SetColor(kRed);
        use(ID_ZAVU_TOOL_PICK_COLOR, {0, 0}, {0, 0});
        // Picking returns to the pencil, which is why the next click draws without choosing a
        // tool.
        EXPECT_EQ(area.GetTool(), CImagePaintArea::pencil);
        user::Click(area, At({1, 0}));
        EXPECT_EQ(Pixel(1, 0), GlobalData().clrBtnFace);
        dialog.SendMessage(WM_COMMAND, ID_ZAVU_IMAGE_CLEAR);
        EXPECT_EQ(Count(GlobalData().clrBtnFace), 240);
    });
}

TEST_F(ImageEditorTest, AShapeReachesFromWhereItWasBegunToWhereItWasEnded) {
    Edit([&](CZavuImageEditDlg& dialog, CImagePaintArea& area) {
        Spread(area);
        area.SetColor(kRed);
        user::TryWishes([&](user::Wish& wish) {
            // A run must not see the red of the one before. The area is told of the new bitmap
            // because SetSize has replaced the handle.
            SetSize(CSize(16, 15));
            area.SetBitmap(&bitmap);
            const auto wishPlace = [&wish] { return CPoint(wish.Number(0, 15), wish.Number(0, 14)); };
            const CPoint from = wishPlace();
            // Some drags stay in one column, so that shapes one pixel wide turn up more often than
            // two free choices would give.
            const CPoint to = wish.Maybe(4) ? CPoint(from.x, wishPlace().y) : wishPlace();
            const UINT tool = wish.Pick({ID_ZAVU_TOOL_LINE, ID_ZAVU_TOOL_RECTANGLE, ID_ZAVU_TOOL_ELLIPSE});
            wish.Note("draws with " + std::to_string(tool) + " from " + std::to_string(from.x) + "," +
                      std::to_string(from.y) + " to " + std::to_string(to.x) + "," + std::to_string(to.y));
            dialog.SendMessage(WM_COMMAND, tool);
            user::Drag(area, At(from), At(to));
            // Both end pixels belong to the shape, while a CRect leaves out its right and bottom
            // edge. From (5, 7) to (2, 2) this becomes (2, 2, 5, 7) and then (2, 2, 6, 8), 4 wide
            // and 6 high.
            CRect wanted(from, to);
            wanted.NormalizeRect();
            wanted.InflateRect(0, 0, 1, 1);
            CRect there;
            for (int y = 0; y < 15; ++y) {
                for (int x = 0; x < 16; ++x) {
                    if (Pixel(x, y) == kRed) {
                        // UnionRect ignores an empty rectangle, so the first red pixel sets the
                        // bounds and later ones widen them.
                        there.UnionRect(there, CRect(x, y, x + 1, y + 1));
                    }
                }
            }
            // An ellipse of two pixels' height or width has its ends rounded off.
            if (tool != ID_ZAVU_TOOL_ELLIPSE || std::min(wanted.Width(), wanted.Height()) != 2) {
                EXPECT_TRUE(there == wanted);
            }
        });
    });
}

TEST_F(ImageEditorTest, AShapeShowsWhileItIsDrawnAndCanBeGivenUp) {
    Edit([&](CZavuImageEditDlg& dialog, CImagePaintArea& area) {
        Spread(area);
        area.SetColor(kRed);
        dialog.SendMessage(WM_COMMAND, ID_ZAVU_TOOL_LINE);
        // Reads the screen in the middle of cell (5, 2), which the line from (2, 2) to (9, 2)
        // crosses: 1 + 50 + 5 = 56 and 1 + 20 + 5 = 26. Pending painting is done first, or the
        // pixel could be an outdated one.
        const auto middle = [&area] {
            area.UpdateWindow();
            return CClientDC(&area).GetPixel(56, 26);
        };
        const COLORREF usual = middle();
        user::Press(area, At({2, 2}));
        user::Mouse(area, At({9, 2}));
        EXPECT_NE(middle(), usual);
        // Windows sends this to make a window give up a capture or drag. The preview has to
        // vanish, and the release that follows must not finish the line.
        area.SendMessage(WM_CANCELMODE);
        EXPECT_EQ(middle(), usual);
        user::Release(area, At({9, 2}));
    });
    EXPECT_EQ(Count(kRed), 0);
}

TEST_F(ImageEditorTest, TheColoursStandInTheMiddleOfTheirPlace) {
    Edit([](CZavuImageEditDlg& dialog, CImagePaintArea&) {
        auto& colors = dynamic_cast<CZavuColorBar&>(*dialog.GetDlgItem(IDC_ZAVU_IMAGE_COLORS));
        CRect client;
        colors.GetClientRect(&client);
        CRect all = colors.GetButton(0)->rect;
        for (int button = 1; button < colors.GetCount(); ++button) {
            all.UnionRect(all, colors.GetButton(button)->rect);
        }
        // The margins on opposite sides may differ by up to half a button's height.
        const int most = colors.GetButton(0)->rect.Height() / 2;
        EXPECT_NEAR(all.left, client.right - all.right, most);
        EXPECT_NEAR(all.top, client.bottom - all.bottom, most);
    });
}

TEST_F(ImageEditorTest, AnImageLargerThanItsAreaIsEditedToo) {
    SetSize(CSize(400, 300));
    Edit([&](CZavuImageEditDlg&, CImagePaintArea& area) {
        area.SetColor(kRed);
        area.RedrawWindow();
        // A cell is one screen pixel here, so with the border of one, client (11, 21) is image
        // pixel (10, 20).
        user::Click(area, CPoint(11, 21));
    });
    EXPECT_EQ(Pixel(10, 20), kRed);
}

TEST_F(ImageEditorTest, AnImageGoesThroughTheClipboard) {
    Edit([&](CZavuImageEditDlg& dialog, CImagePaintArea&) {
        CZavuBitmapContext(bitmap).SetPixel(3, 4, kRed);
        dialog.SendMessage(WM_COMMAND, ID_ZAVU_IMAGE_COPY);
        dialog.SendMessage(WM_COMMAND, ID_ZAVU_IMAGE_CLEAR);
        EXPECT_NE(Pixel(3, 4), kRed);
        dialog.SendMessage(WM_COMMAND, ID_ZAVU_IMAGE_PASTE);
        EXPECT_EQ(Pixel(3, 4), kRed);
        // While somebody else has it, nothing is taken from it, and the user is told.
        ASSERT_TRUE(::OpenClipboard(frame));
        // Arranged before the command, because SendMessage does not return until the message has
        // been answered.
        Answer(IDOK);
        dialog.SendMessage(WM_COMMAND, ID_ZAVU_IMAGE_COPY);
        // The bitmap of the first copy is still there, so the failed one has not emptied the
        // clipboard.
        EXPECT_TRUE(::IsClipboardFormatAvailable(CF_BITMAP));
        ::CloseClipboard();
    });
}

// ---- the appearance of a button ----

class AppearanceTest : public FrameTest<CFrameWnd> {
protected:
    AppearanceTest() {
        bar.Create(&frame, CZavuToolBar::kDefaultStyle, 300);
        bar.LoadToolBar(IDR_MAIN);
        images.SetImageSize(CSize(16, 15));
        images.LoadFromResourceId(IDR_MAIN);
    }
    /// Clicks the controls and then OK, and answers what became of the dialog.
    BOOL Edit(CZavuToolbarButton& button, std::initializer_list<int> clicks, LPCTSTR text = nullptr,
              int lastClick = IDOK) {
        // Copying an initializer_list does not copy its elements. They live until the full
        // expression that calls Edit ends, and the action runs before that, within
        // EditButtonAppearance.
        InNextDialog([=](HWND dialog) {
            for (const int id : clicks) {
                user::Click(::GetDlgItem(dialog, id));
            }
            if (text) {
                ::SetWindowText(::GetDlgItem(dialog, IDC_ZAVU_BUTTON_TEXT), text);
            }
            ::PostMessage(dialog, WM_COMMAND, static_cast<WPARAM>(lastClick), 0);
        });
        return EditButtonAppearance(&button, &images, &bar, FALSE);
    }

    CZavuToolBar bar;
    CZavuToolBarImages images;
};

TEST_F(AppearanceTest, TheButtonChangesAtOkOnly) {
    CZavuToolbarButton& button = *bar.GetButton(0);
    button.strText = u"New\tCtrl+N";
    EXPECT_FALSE(Edit(button, {IDC_ZAVU_TEXT_ONLY}, u"Fresh", IDCANCEL));
    EXPECT_EQ(button.strText, u"New\tCtrl+N");
    EXPECT_TRUE(Edit(button, {IDC_ZAVU_IMAGE_AND_TEXT}, u"Fresh"));
    // The tab parts the label from the key. The dialog changes the label and keeps the rest.
    EXPECT_EQ(button.strText, u"Fresh\tCtrl+N");
    EXPECT_TRUE(button.bShowText && button.bShowImage);
    const int usual = button.GetImage();
    button.bUserImage = TRUE;
    button.SetImage(2);
    EXPECT_TRUE(Edit(button, {IDC_ZAVU_IMAGE_ONLY, IDC_ZAVU_USE_DEFAULT_IMAGE}));
    EXPECT_FALSE(button.bShowText || button.bUserImage);
    EXPECT_EQ(button.GetImage(), usual);
}

TEST_F(AppearanceTest, AnImageOfTheUsersOwnIsDrawnAndChosen) {
    CZavuToolbarButton& button = *bar.GetButton(0);
    // Indices start at zero, so the count before adding is also the index of the new image.
    const int before = images.GetCount();
    InNextDialog([](HWND appearance) {
        user::Click(::GetDlgItem(appearance, IDC_ZAVU_USE_USER_IMAGE));
        // Without an image it stays open.
        Answer(IDOK);
        ::SendMessage(appearance, WM_COMMAND, IDOK, 0);
        // Registered before the click that opens the editor, since that click does not return
        // until the editor has closed.
        InNextDialog([](HWND editor) {
            user::Click(::GetDlgItem(editor, IDC_ZAVU_PAINT_AREA), CPoint(4, 4));
            ::PostMessage(editor, WM_COMMAND, IDOK, 0);
        });
        user::Click(::GetDlgItem(appearance, IDC_ZAVU_NEW_IMAGE));
        InNextDialog([](HWND editor) {
            ::SendMessage(editor, WM_COMMAND, ID_ZAVU_IMAGE_CLEAR, 0);
            user::Click(::GetDlgItem(editor, IDC_ZAVU_PAINT_AREA), CPoint(4, 4));
            ::PostMessage(editor, WM_COMMAND, IDOK, 0);
        });
        // Editing replaces the image in place: two sessions in the editor leave one more image,
        // not two.
        user::Click(::GetDlgItem(appearance, IDC_ZAVU_EDIT_IMAGE));
        ::PostMessage(appearance, WM_COMMAND, IDOK, 0);
    });
    EXPECT_TRUE(EditButtonAppearance(&button, &images, &bar, FALSE));
    ASSERT_EQ(images.GetCount(), before + 1);
    EXPECT_TRUE(button.bUserImage);
    EXPECT_EQ(button.GetImage(), before);
    // Painted in one place, clear everywhere else, also for a program that starts with it.
    images.SetTransparentColor(kGrey);
    const CZavuPixels picture = images.GetPicture(before);
    // The click at (4, 4) lies in the cell of pixel (0, 0), while (8, 8) kept the colour of the
    // cleared image.
    EXPECT_EQ(picture.At(0, 0), CZavuPixels::kOpaque);
    EXPECT_EQ(picture.At(8, 8), 0U);
}

TEST_F(AppearanceTest, ManyImagesAreScrolledAndChosenByMouseAndKeys) {
    while (images.GetCount() < 150) {
        images.AddPicture(images.GetPicture(0));
    }
    CZavuToolbarButton& button = *bar.GetButton(0);
    InNextDialog([](HWND appearance) {
        user::Click(::GetDlgItem(appearance, IDC_ZAVU_USE_USER_IMAGE));
        auto& list = *static_cast<CButtonsList*>(CWnd::FromHandle(::GetDlgItem(appearance, IDC_ZAVU_USER_IMAGES)));
        user::Pump();
        // Gives the index of the chosen image, or -1 for none, and checks on the way that it is in
        // view: a rectangle joined with the client area leaves that unchanged just when it lies
        // inside.
        const auto chosen = [&list] {
            const CZavuToolbarButton* const selected = list.GetSelectedButton();
            CRect client;
            list.GetClientRect(&client);
            EXPECT_TRUE(!selected || (selected->rect | client) == client) << "it is in view";
            return selected ? selected->GetImage() : -1;
        };
        // The point falls in the first visible image, so the answer tells how far the list is
        // scrolled.
        const auto clickAtTop = [&] {
            user::Click(list, CPoint(15, 15));
            return chosen();
        };
        const auto scroll = [&list](UINT code) { list.SendMessage(WM_VSCROLL, code); };
        EXPECT_EQ(chosen(), -1);
        EXPECT_EQ(clickAtTop(), 0);
        ASSERT_NE(list.GetScrollBarCtrl(SB_VERT), nullptr);
        scroll(SB_LINEDOWN);
        // One line down brings the second row to the top, so its first index is the number of
        // images in a row. With five in a row this is 5, and the wheel then leads to 10.
        const int row = clickAtTop();
        EXPECT_GT(row, 1);
        user::Wheel(list, CPoint(15, 15), -1);
        EXPECT_EQ(clickAtTop(), 2 * row);
        scroll(SB_TOP);
        EXPECT_EQ(clickAtTop(), 0);
        scroll(SB_PAGEDOWN);
        // The rows in a page depend on the list's height, so just the start of a row is asked for.
        EXPECT_EQ(clickAtTop() % row, 0);
        // Up and Down move by one image, as Left and Right do, and the ends hold: Right stays at
        // 149, Up gives 148, Left stays at 0 and Down gives 1.
        for (const auto& [key, image] :
             {std::pair(VK_END, 149), {VK_RIGHT, 149}, {VK_UP, 148}, {VK_HOME, 0}, {VK_LEFT, 0}, {VK_DOWN, 1}}) {
            user::Keys({key});
            EXPECT_EQ(chosen(), image);
        }
        list.ModifyStyleEx(0, WS_EX_LAYOUTRTL);
        user::Keys({VK_LEFT});
        EXPECT_EQ(chosen(), 2) << "the next one lies at the left";
        list.ModifyStyleEx(WS_EX_LAYOUTRTL, 0);
        // Tall enough for the 150 images, so the list goes back to its top and has nothing left to
        // scroll.
        list.SetWindowPos(&CWnd::wndTop, 0, 0, 400, 2000, 0);
        EXPECT_EQ(clickAtTop(), 0);
        EXPECT_FALSE(list.GetScrollBarCtrl(SB_VERT)->IsWindowEnabled());
        user::Keys({VK_RIGHT});
        ::PostMessage(appearance, WM_COMMAND, IDOK, 0);
    });
    EXPECT_TRUE(EditButtonAppearance(&button, &images, &bar, FALSE));
    EXPECT_TRUE(button.bUserImage);
    EXPECT_EQ(button.GetImage(), 1);
}

}  // namespace
