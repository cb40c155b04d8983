/*
 * Puts up the visible main frame that the tests work in, with a template for letters, and takes it
 * down again. Open creates the letters, after which Child finds a window by its title and Tabs
 * describes the order of the labels. While Tabs builds its text, it compares the real windows with
 * it, so calling it is a check in itself.
 */
#include "tests/uilib/frames/Workspace.h"

using namespace docking;

IMPLEMENT_DYNCREATE(Letter, CDocument)
IMPLEMENT_DYNCREATE(LetterView, CView)

Workspace::Workspace() {
    controls::RegisterStandardControls();
    program.SetRegistryKey(u"Component library tests");
    program.AddDocTemplate(letters);
    frame->Create(nullptr, u"Letters", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, CRect(20, 20, 720, 520));
    frame->EnableDocking(CBRS_ALIGN_ANY);
    program.m_pMainWnd = frame;
    frame->ShowWindow(SW_SHOW);
    user::Pump();
}

Workspace::~Workspace() {
    frame->DestroyWindow();
    // Destroying the frame must have closed all letters; one that is left would still be listed
    // here.
    EXPECT_EQ(letters->GetFirstDocPosition(), nullptr);
    user::Pump();
}

void Workspace::Open(std::u16string_view names) {
    for (const WCHAR name : names) {
        // The character is the whole path, and Letter opens any path.
        program.OpenDocumentFile(CString(name));
    }
    user::Pump();
}

CZavuMDIChildWnd* Workspace::Child(LPCTSTR title) const {
    return client.GetChildren().FindIf([title](const CWnd* child) { return TextOf(child) == title; });
}

std::string Workspace::Tabs() const {
    std::string all;
    for (const CZavuTabWnd* const tabs :
         client.HasTabGroups() ? client.GetGroups() : std::vector{&client.GetMDITabs()}) {
        all += all.empty() ? "" : "|";
        const CRect page = ToScreen(tabs, tabs->GetWndArea());
        for (int tab = 0; tab < tabs->GetTabCount(); ++tab) {
            CString label;
            tabs->GetTabLabel(tab, label);
            // Cuts each character down to a byte, so the labels should be ASCII.
            const std::string text(label.GetString(), label.GetString() + label.GetLength());
            all += tab == tabs->GetActiveTab() ? "[" + text + "]" : text;
            EXPECT_TRUE(!client.HasTabGroups() || ScreenRectOf(tabs->GetTabWnd(tab)) == page) << text;
        }
        if (client.HasTabGroups()) {
            EXPECT_TRUE(tabs->GetActiveWnd()->IsChild(CWnd::WindowFromPoint(page.CenterPoint()))) << all;
        }
        if (!client.HasTabGroups() || tabs->IsActiveInMDITabGroup()) {
            EXPECT_EQ(tabs->GetActiveWnd(), frame->MDIGetActive()) << all;
        }
        all += tabs->IsActiveInMDITabGroup() ? "*" : "";
    }
    return all;
}
