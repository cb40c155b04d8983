// The ribbon as the caption of its frame, and between documents.

#include "tests/hands/Keyboard.h"
#include "tests/uilib/frames/Workspace.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "tools/gallery/AllLooks.h"
#include "uilib/frames/preview/PrintPreviewView.h"
#include "uilib/ribbon/menu/RibbonCaptionButton.h"

namespace {

std::vector<CZavuRibbonCaptionButton*> ShownCaptionButtons(const CZavuOwnRibbonElements& elements) {
    std::vector<CZavuRibbonCaptionButton*> buttons;
    for (const auto& element : elements) {
        auto* const button = dynamic_cast<CZavuRibbonCaptionButton*>(element.get());
        if (button && !button->rect.IsRectEmpty()) {
            buttons.push_back(button);
        }
    }
    return buttons;
}

class CaptionTest : public RibbonTest {
protected:
    CaptionTest() {
        AddCategory(u"Home").AddPanel(u"Panel");
        Show();
    }
};

/// A frame for letters that has a ribbon.
class RibbonWorkspace : public Workspace {
protected:
    RibbonWorkspace() {
        ribbon.Create(frame);
        frame->AddControlBar(&ribbon, FALSE);
        ribbon.AddCategory(u"Home")->AddPanel(u"Panel");
        frame->RecalcLayout();
        user::Pump();
    }
    std::vector<UINT> DocumentCommands() const {
        std::vector<UINT> commands;
        for (const CZavuRibbonCaptionButton* const button : ShownCaptionButtons(ribbon.tabElements.arButtons)) {
            commands.push_back(button->nID);
        }
        return commands;
    }

    CZavuRibbonBar ribbon;
};

}  // namespace

TEST_F(CaptionTest, ItsGroundReachesTheFramesEdges) {
    for (int style = 0; style < kStyles; ++style) {
        ChooseLook(style);
        user::Pump();
        frame.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME | RDW_UPDATENOW);
        CWindowDC dc(&frame);
        for (int y = 4; y < 26; ++y) {
            EXPECT_EQ(dc.GetPixel(2, y), dc.GetPixel(10, y)) << style << ": " << y;
        }
    }
    CZavuVisualManager::SetManagerClass(nullptr);
}

TEST_F(CaptionTest, TheFrameHasNoOtherCaptionAndObeysTheButtons) {
    // The ribbon begins where the frame's border ends.
    CRect window;
    frame.GetWindowRect(&window);
    CRect own;
    ribbon.GetWindowRect(&own);
    EXPECT_LT(own.top - window.top, ::GetSystemMetrics(SM_CYCAPTION) / 2);

    const auto click = [&](UINT command) {
        for (const CZavuRibbonCaptionButton* const button : ShownCaptionButtons(ribbon.arExtraElements)) {
            if (button->nID == command) {
                user::Click(ribbon, button->rect.CenterPoint());
                return true;
            }
        }
        return false;
    };
    EXPECT_FALSE(click(SC_RESTORE));
    ASSERT_TRUE(click(SC_MAXIMIZE));
    EXPECT_TRUE(frame.IsZoomed());
    ASSERT_TRUE(click(SC_RESTORE));
    EXPECT_FALSE(frame.IsZoomed());
    user::DoubleClick(ribbon, CPoint(400, ribbon.rectCaption.CenterPoint().y));
    EXPECT_TRUE(frame.IsZoomed());
    ASSERT_TRUE(click(SC_CLOSE));
    EXPECT_FALSE(::IsWindow(frame.m_hWnd));
}

TEST_F(CaptionTest, ItsIconHasTheFramesMenu) {
    ribbon.SetMainButtonTabStyle(TRUE);
    user::Pump();
    CPoint icon(ribbon.rectCaption.left + 5, ribbon.rectCaption.CenterPoint().y);
    ribbon.ClientToScreen(&icon);
    for (const bool pressed : {true, false}) {
        user::Queue(ribbon, desktop::MouseInput{icon, desktop::MouseButton::Left, pressed});
    }
    for (const bool pressed : {true, false}) {
        user::Queue(ribbon, hands::Key('X', pressed));
    }
    user::Queue(ribbon, hands::KeyDown(VK_ESCAPE));
    user::Pump();
    EXPECT_TRUE(frame.IsZoomed());
}

TEST_F(RibbonWorkspace, AMaximizedDocumentHasItsButtonsInTheRibbon) {
    Open(u"ab");
    CMDIChildWnd* const b = frame->MDIGetActive();
    frame->MDIMaximize(b);
    user::Pump();
    EXPECT_EQ(DocumentCommands(), (std::vector<UINT>{SC_MINIMIZE, SC_RESTORE, SC_CLOSE}));

    // The next one is maximized too, and the buttons are now its own.
    frame->MDINext();
    user::Pump();
    CMDIChildWnd* const a = frame->MDIGetActive();
    ASSERT_NE(a, b);
    const auto buttons = ShownCaptionButtons(ribbon.tabElements.arButtons);
    ASSERT_EQ(buttons.size(), 3u);
    EXPECT_EQ(buttons.back()->hwndTarget, a->m_hWnd);
    EXPECT_EQ(buttons[1]->GetToolTipText(), u"Restore Down");
    user::DoubleClick(ribbon, buttons.back()->rect.CenterPoint());
    EXPECT_EQ(frame->MDIGetActive(), b) << "the next document is not closed as well";
    ASSERT_EQ(DocumentCommands().size(), 3u);
    user::Click(ribbon, ShownCaptionButtons(ribbon.tabElements.arButtons)[1]->rect.CenterPoint());
    EXPECT_FALSE(b->IsZoomed());
    EXPECT_TRUE(DocumentCommands().empty());
}

TEST_F(RibbonWorkspace, ThePrintPreviewHasItsCommandsInTheRibbon) {
    Open(u"a");
    ASSERT_TRUE(CZavuPrintPreviewView::Show(dynamic_cast<CView*>(frame->MDIGetActive()->GetActiveView())));
    user::Pump();
    ASSERT_NE(ribbon.GetActiveCategory(), ribbon.GetCategory(0));
    CZavuBaseRibbonElement* const close = ribbon.FindByID(AFX_ID_PREVIEW_CLOSE, TRUE, TRUE);
    ASSERT_NE(close, nullptr);
    EXPECT_FALSE(close->rect.IsRectEmpty());
    user::Click(ribbon, close->rect.CenterPoint());
    user::Pump();
    EXPECT_EQ(ribbon.GetActiveCategory(), ribbon.GetCategory(0));

    ASSERT_TRUE(CZavuPrintPreviewView::Show(dynamic_cast<CView*>(frame->MDIGetActive()->GetActiveView())));
    for (const int key : {VK_MENU, int{'P'}, int{'C'}}) {
        user::Keys({key});
    }
    EXPECT_EQ(ribbon.GetActiveCategory(), ribbon.GetCategory(0)) << "key tips lead to it too";
}

TEST_F(RibbonWorkspace, APrintPreviewTakesTheRibbonOver) {
    CZavuRibbonCategory& preview = *ribbon.AddPrintPreviewCategory(u"Print Preview");
    for (const LPCTSTR name : {u"Print", u"Zoom", u"Preview"}) {
        preview.AddPanel(name);
    }
    Open(u"a");
    auto* const view = dynamic_cast<CView*>(frame->MDIGetActive()->GetActiveView());
    ASSERT_TRUE(CZavuPrintPreviewView::Show(view));
    user::Pump();
    EXPECT_EQ(ribbon.GetActiveCategory(), &preview);
    EXPECT_TRUE(ribbon.IsWindowVisible());
    frame->SendMessage(WM_COMMAND, AFX_ID_PREVIEW_CLOSE);
    user::Pump();
    EXPECT_EQ(ribbon.GetActiveCategory(), ribbon.GetCategory(0));
}
