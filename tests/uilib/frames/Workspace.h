#pragma once

#include <gtest/gtest.h>

#include "platform/app/core/WinApp.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "platform/app/printing/PrintInfo.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/User.h"
#include "uilib/docking/Places.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/toolbars/menus/MenuBar.h"

/// A document without a file: its path is only its name.
class Letter : public CDocument {
    DECLARE_DYNCREATE(Letter)

public:
    BOOL OnOpenDocument(LPCTSTR) override { return TRUE; }
    BOOL SaveModified() override { return !IsModified(); }
};

class LetterView : public CView {
    DECLARE_DYNCREATE(LetterView)

public:
    static constexpr COLORREF kInk = RGB(200, 30, 90);

    void OnDraw(CDC* dc) override { dc->FillSolidRect(0, 0, 4000, 4000, kInk); }
    BOOL OnPreparePrinting(CPrintInfo* info) override {
        info->SetMaxPage(3);
        return DoPreparePrinting(info);
    }
    void OnActivateView(BOOL active, CView* activated, CView* deactivated) override {
        isActive = active != FALSE;
        CView::OnActivateView(active, activated, deactivated);
    }

    bool isActive = false;  ///< as it was told last
};

/// A program with a frame for letters.
class Workspace : public testing::Test {
protected:
    Workspace();
    ~Workspace() override;

    /// One letter for each character.
    void Open(std::u16string_view names);
    CZavuMDIChildWnd* Child(LPCTSTR title) const;
    CString ActiveTitle() const { return frame->MDIGetActive() ? docking::TextOf(frame->MDIGetActive()) : CString(); }
    /// The labels of all groups, as "a[b]|[c]*": brackets around each one's active tab, a star behind the active group.
    /// Also checks that the documents lie where their tabs say.
    std::string Tabs() const;

    CWinApp program{u"Frames"};
    CMultiDocTemplate* letters =
        new CMultiDocTemplate(0, RUNTIME_CLASS(Letter), RUNTIME_CLASS(CZavuMDIChildWnd), RUNTIME_CLASS(LetterView));
    CZavuMDIFrameWnd* frame = new CZavuMDIFrameWnd;
    CZavuMainClientAreaWnd& client = frame->GetClientArea();
    CZavuMDITabOptions options;
};
