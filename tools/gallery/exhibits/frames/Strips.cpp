// A frame whose view is a form, with toolbars in a rebar and a status bar.

#include "platform/app/core/Handlers.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/frames/workspace.h"
#include "uilib/docking/bars/ReBar.h"
#include "uilib/docking/bars/StatusBar.h"
#include "uilib/frames/FormView.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/ToolBar.h"

namespace gallery {

namespace {

/// Its fields use the room that the window has.
class MessageForm : public CZavuFormView {
public:
    MessageForm() : CZavuFormView(IDD_STRIPS_FORM) {}

    void OnInitialUpdate() override {
        CZavuFormView::OnInitialUpdate();
        using Layout = CZavuStaticLayout;
        // The first value says how a control moves and the second how it grows: the name gets
        // wider, the notes grow both ways, and the button keeps its size but follows the corner.
        GetLayout().AddAnchor(IDC_STRIPS_NAME, Layout::None, Layout::Horizontal);
        GetLayout().AddAnchor(IDC_STRIPS_NOTES, Layout::None, Layout::Both);
        GetLayout().AddAnchor(IDC_STRIPS_SEND, Layout::Both, Layout::None);
    }
};

class StripsFrame : public CZavuFrameWnd {
public:
    // Builds the bars first and the form after them, so that the one RecalcLayout near the end can
    // place everything before the frame is shown.
    void Open(CWnd& owner) {
        if (!Create(nullptr, u"A form between strips", WS_OVERLAPPEDWINDOW,
                    CRect(CPoint(40, 40), CSize(Page::Scaled(520), Page::Scaled(360))), &owner)) {
            return;
        }
        EnableDocking(CBRS_ALIGN_ANY);
        m_rebar.Create(this);
        AddBar(m_letter, 300, IDC_STRIPS_SEND, u"Send");
        AddBar(m_view, 301, ID_VIEW_STATUS_BAR, u"Status bar");
        m_status.Create(this);
        // Id 0 gives a pane no text of its own. Pane 1 becomes the progress bar and pane 2 tells
        // the state in words.
        const UINT panes[] = {0, 0, 0};
        m_status.SetIndicators(panes, 3);
        m_status.SetPaneInfo(1, 0, 0, Page::Scaled(90));
        m_status.EnablePaneProgressBar(1, kSteps, TRUE);
        m_status.SetPaneText(2, u"Draft");
        m_form = new MessageForm;  // deletes itself
        // A frame gives the child with the id AFX_IDW_PANE_FIRST the room that its bars leave
        // over.
        m_form->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(), this, AFX_IDW_PANE_FIRST);
        // No document template makes this view, so its first update has to be called by hand; the
        // anchors are set there.
        m_form->OnInitialUpdate();
        RecalcLayout();
        ShowWindow(SW_SHOW);
        Invariant(*this, "the form lies between the strips", [this] {
            CRect rebar;
            CRect form;
            CRect status;
            m_rebar.GetWindowRect(&rebar);
            m_form->GetWindowRect(&form);
            m_status.GetWindowRect(&status);
            // The order is only demanded where it can hold: a minimized frame, one too low for its
            // strips or one with a hidden status bar passes.
            const bool hasRoom = !IsIconic() && rebar.bottom <= status.top;
            return !hasRoom || !m_status.IsWindowVisible() || (rebar.bottom <= form.top && form.bottom <= status.top);
        });
    }

protected:
    void OnSend() {
        // The step runs from 0 to kSteps and starts again: the fifth click gives 5 and "Sent", the
        // sixth gives 6 % 6 = 0 and an empty progress bar.
        m_nStep = (m_nStep + 1) % (kSteps + 1);
        m_status.SetPaneProgress(1, m_nStep);
        m_status.SetPaneText(2, m_nStep == kSteps ? u"Sent" : u"Sending");
    }
    DECLARE_MESSAGE_MAP()

private:
    void AddBar(CZavuToolBar& bar, UINT id, UINT command, LPCTSTR text) {
        bar.Create(this, WS_CHILD | WS_VISIBLE | CBRS_ALIGN_TOP, id);
        // The button has no image (-1), so it is set to show its text alone. InsertButtonCopy
        // returns the index that SetToolBarBtnText needs.
        bar.SetToolBarBtnText(bar.InsertButtonCopy(CZavuToolbarButton(command, -1, text)), text, TRUE, FALSE);
        m_rebar.AddBar(&bar);
    }

    static constexpr int kSteps = 5;

    CZavuReBar m_rebar;
    CZavuToolBar m_letter;
    CZavuToolBar m_view;
    CZavuStatusBar m_status;
    // Not owned: the form deletes itself with its window.
    MessageForm* m_form = nullptr;
    int m_nStep = 0;
};

// BN_CLICKED is 0, the code that a plain command carries too, so the entry for IDC_STRIPS_SEND
// also serves the toolbar's button.
BEGIN_MESSAGE_MAP(StripsFrame, CZavuFrameWnd)
ON_BN_CLICKED(IDC_STRIPS_SEND, OnSend)
END_MESSAGE_MAP()

const ShownWindow strips(u"A form between strips", [](CWnd& owner) { (new StripsFrame)->Open(owner); });

}  // namespace

}  // namespace gallery
