// Whatever somebody has done with documents, what they type goes into the one that they see in front.

#include <map>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/frames/preview/PrintPreviewView.h"

using namespace docking;

namespace {

/// Takes what is typed into its document.
class PageView : public LetterView {
    DECLARE_DYNCREATE(PageView)

public:
    inline static std::map<CString, CString> typed;  ///< by the documents' titles

protected:
    void OnChar(UINT character, UINT, UINT) { typed[GetDocument()->GetTitle()] += static_cast<WCHAR>(character); }
    DECLARE_MESSAGE_MAP()
};
IMPLEMENT_DYNCREATE(PageView, LetterView)
BEGIN_MESSAGE_MAP(PageView, LetterView)
ON_WM_CHAR()
END_MESSAGE_MAP()

class TypingWishes : public Workspace {
protected:
    TypingWishes() { program.AddDocTemplate(pages); }

    CMultiDocTemplate* const pages =
        new CMultiDocTemplate(0, RUNTIME_CLASS(Letter), RUNTIME_CLASS(CZavuMDIChildWnd), RUNTIME_CLASS(PageView));
};

TEST_F(TypingWishes, WhatIsTypedGoesIntoTheDocumentInFront) {
    user::TryWishes([this](user::Wish& wish) {
        PageView::typed.clear();
        const int mode = wish.Number(0, 2);
        mode == 0 ? client.SwitchMDITabGroups(TRUE, options) : client.SwitchMDITabs(mode == 1, options);
        int opened = 0;
        const auto open = [&] {
            const CString name(static_cast<WCHAR>(u'a' + opened++));
            wish.Note("opens", name);
            CDocument* const document = pages->OpenDocumentFile(nullptr);
            document->SetTitle(name);
            user::Pump();
        };
        for (int count = wish.Number(2, 4); count > 0; --count) {
            open();
        }
        for (int step = wish.Number(1, 9); step > 0; --step) {
            const CZavuWindowList<CZavuMDIChildWnd> children = client.GetChildren();
            std::vector<CZavuMDIChildWnd*> all;
            for (CZavuMDIChildWnd* const child : children) {
                all.push_back(child);
            }
            if (all.empty()) {
                open();
                continue;
            }
            CZavuMDIChildWnd& child = *wish.Pick(all);
            CZavuMDIChildWnd& front = *static_cast<CZavuMDIChildWnd*>(frame->MDIGetActive());
            CView* const view = front.GetActiveView();
            switch (wish.Number(1, 9)) {
                case 1:
                    wish.Note("chooses from the list of windows", TextOf(&child));
                    child.MDIActivate();
                    break;
                case 2: {
                    const CPoint middle = ScreenRectOf(&child).CenterPoint();
                    if (child.IsChild(CWnd::WindowFromPoint(middle))) {
                        wish.Click(nullptr, middle, ToUtf8(TextOf(&child)));
                    }
                    break;
                }
                case 3:
                    wish.Note("goes to the next one");
                    frame->MDINext();
                    break;
                case 4:
                case 5:
                    if (auto* const printed = dynamic_cast<PageView*>(view)) {
                        wish.Note("looks at the preview of", TextOf(&front));
                        CZavuPrintPreviewView::Show(printed);
                    }
                    break;
                case 6:
                    wish.Note("ends the preview, if there is one");
                    front.ClosePrintPreview();
                    break;
                case 7:
                    wish.Note("closes", TextOf(&child));
                    child.SendMessage(WM_CLOSE);
                    break;
                case 8:
                    wish.Note("has another window for a moment");
                    frame->ShowWindow(SW_MINIMIZE);
                    frame->ShowWindow(SW_RESTORE);
                    break;
                default:
                    open();
            }
            user::Pump();
        }
        auto* const child = static_cast<CZavuMDIChildWnd*>(frame->MDIGetActive());
        if (child) {
            child->ClosePrintPreview();
            user::Pump();
            const CString title = TextOf(child);
            const CPoint middle = ScreenRectOf(child).CenterPoint();
            EXPECT_TRUE(child->IsChild(CWnd::WindowFromPoint(middle))) << "another one covers it";
            PageView::typed.clear();
            wish.Type(u"7");
            EXPECT_EQ(PageView::typed, (std::map<CString, CString>{{title, u"7"}})) << ToUtf8(title);
        }
        client.CloseAllChildren();
        user::Pump();
    });
}

}  // namespace
