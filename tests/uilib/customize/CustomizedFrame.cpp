/*
 * Makes a frame whose docked menu bar and toolbar can be customized, and offers the steps by which
 * tests work the sheet and its dialogs. The frame builds its bars while its window is created;
 * after that the sheet can be opened, and the helpers for pages and for closing need it open.
 * Where a step can be done by mouse or by keys, the wish decides, so both ways have to lead to the
 * same result.
 */
#include "tests/uilib/customize/CustomizedFrame.h"

#include "platform/app/core/Handlers.h"

BEGIN_MESSAGE_MAP(CustomizedFrame, Recording<CZavuFrameWnd>)
ON_WM_CREATE()
END_MESSAGE_MAP()

BOOL CustomizedFrame::PreCreateWindow(CREATESTRUCT& create) {
    create.dwExStyle |= exStyle;
    return CZavuFrameWnd::PreCreateWindow(create);
}

int CustomizedFrame::OnCreate(LPCREATESTRUCT create) {
    if (CZavuFrameWnd::OnCreate(create) == -1) {
        return -1;
    }
    constexpr UINT kFirstUserBar = 400;
    // The range includes both ends: three bars from 400 take 400 to 402.
    InitUserToolbars(kFirstUserBar, kFirstUserBar + kMostUserBars - 1);
    EnableDocking(CBRS_ALIGN_ANY);
    menuBar.Create(this);
    bar.Create(this, CZavuToolBar::kDefaultStyle, 300);
    bar.LoadToolBar(IDR_MAIN);
    bar.SetWindowText(u"Standard");
    for (CZavuToolBar* const each : std::initializer_list<CZavuToolBar*>{&menuBar, &bar}) {
        each->EnableDocking(CBRS_ALIGN_ANY);
        DockControlBar(each, AFX_IDW_DOCKBAR_TOP);
    }
    return 0;
}

void OpenSheet(CFrameWnd& frame) {
    auto sheet = std::make_unique<CZavuToolbarCustomize>(&frame, TRUE,
                                                         CZavuToolbarCustomize::kTextLabels |
                                                             CZavuToolbarCustomize::kMenuShadows |
                                                             CZavuToolbarCustomize::kMenuAnimations);
    sheet->EnableUserDefinedToolbars();
    ASSERT_TRUE(sheet->Create());
    CRect place;
    frame.GetWindowRect(&place);
    // Released only here, so that a failed Create, at which ASSERT_TRUE leaves the function, still
    // deletes the sheet.
    sheet.release()->SetWindowPos(nullptr, place.left, place.top + 150, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
    user::Pump();
}

void CustomizedFrame::CloseSheet() {
    // Sent, not posted, so the sheet has handled it before the pump starts. A sheet must be open.
    g_pActiveCustomizeSheet->SendMessage(WM_CLOSE);
    user::Pump();
}

void PressButton(user::Wish& wish, CWnd& dialog, int id) {
    const HWND button = *dialog.GetDlgItem(id);
    CString name;
    CWnd::FromHandle(button)->GetWindowText(name);
    EXPECT_TRUE(::IsWindowVisible(button) && ::IsWindowEnabled(button)) << ToUtf8(name);
    wish.Click(button, {12, user::MiddleOf(button).y}, ToUtf8(name));
}

void LeaveDialog(user::Wish& wish, HWND dialog, bool isGivenUp) {
    if (wish.Maybe()) {
        wish.Keys({isGivenUp ? VK_ESCAPE : VK_RETURN});
    } else {
        PressButton(wish, *CWnd::FromHandle(dialog), isGivenUp ? IDCANCEL : IDOK);
    }
}

void ChooseRow(user::Wish& wish, CListBox& list, const CString& name) {
    const int row = list.FindStringExact(-1, name);
    ASSERT_GE(row, 0) << ToUtf8(name);
    if (wish.Maybe()) {
        // Scrolls first, since a row out of sight has no place to click.
        list.SetTopIndex(row);
        CRect place;
        list.GetItemRect(row, &place);
        wish.Click(list, {place.left + 40, place.CenterPoint().y}, ToUtf8(name));
        return;
    }
    wish.Note("walks to", name);
    list.SetFocus();
    user::Keys({VK_HOME});
    // The limit ends the walk in a list that doesn't follow the keys.
    for (int steps = 0; list.GetCurSel() != row && steps < 50; ++steps) {
        user::Keys({VK_DOWN});
    }
}

CPoint ShowCommand(user::Wish& wish, const CString& category, const CString& name) {
    CPropertyPage& page = Page(u"Commands");
    // The category comes first because the list of commands depends on it.
    ChooseRow(wish, Control<CListBox>(page, IDC_ZAVU_CATEGORY), category);
    auto& list = Control<CListBox>(page, IDC_ZAVU_COMMANDS);
    const int row = list.FindStringExact(-1, name);
    EXPECT_GE(row, 0) << ToUtf8(name);
    CRect line;
    list.GetItemRect(row, &line);
    // The item's rectangle is relative to the list, but a drag needs screen coordinates.
    list.ClientToScreen(&line);
    return line.CenterPoint();
}
