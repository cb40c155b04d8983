// Toolbars in the states that a program seldom puts them in: set up before their window is made, disabled, with menus
// that are grids of images, with menus that belong to no window, and sharing a place as tabs.

#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/toolbars/ReportingFrame.h"
#include "tools/gallery/exhibits/toolbars/toolbars.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"
#include "uilib/tabs/panes/TabbedToolbar.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"
#include "uilib/toolbars/controls/ToolbarEditBoxButton.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/MenuIdPool.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace gallery {

namespace {

constexpr UINT kFirstBar = 31300;

class OtherBarsFrame : public ReportingFrame {
public:
    explicit OtherBarsFrame(DWORD exStyle = 0) : ReportingFrame(exStyle) {}

    void Open(CWnd& owner) {
        if (LoadFrame(IDR_BARS_OTHER, WS_OVERLAPPEDWINDOW, &owner)) {
            SetWindowPos(nullptr, 0, 0, Page::Scaled(620), Page::Scaled(420), SWP_NOMOVE | SWP_NOZORDER);
            ShowWindow(SW_SHOW);
        }
    }

protected:
    bool IsOwnCommand(UINT id) const override { return id >= ID_BARS_NEW && id <= ID_BARS_DISABLE_MENUS; }
    int OnCreate(LPCREATESTRUCT create) {
        if (ReportingFrame::OnCreate(create) == -1) {
            return -1;
        }
        m_menuBar.Create(this);
        Dock(m_menuBar);

        SetUp(m_early);
        Load(m_early, u"Set up before it was made");
        Load(m_late, u"Set up after it was made");
        SetUp(m_late);
        Load(m_disabled, u"Disabled", IDR_BARS_STANDARD);
        Load(m_palettes, u"Palettes");
        FillPalettes();
        FillDisabled();
        m_disabled.EnableWindow(FALSE);
        for (CZavuToolBar* const bar : {&m_early, &m_late, &m_palettes, &m_disabled}) {
            Dock(*bar);
        }
        AddTabs();
        Invariant(*this, "options mean the same before and after the window is made",
                  [this] { return m_early.GetCount() != m_late.GetCount() || HaveEqualSizes(); });
        return 0;
    }
    void OnDisableMenus() {
        constexpr UINT kPause = 3000;
        m_menuBar.EnableWindow(FALSE);
        SetTimer(1, kPause, nullptr);
    }
    void OnTimer(UINT_PTR id) {
        KillTimer(id);
        m_menuBar.EnableWindow(TRUE);
    }
    void OnDisable() { m_disabled.EnableWindow(!m_disabled.IsWindowEnabled()); }
    void OnNoParent() {
        auto* const popup = new CZavuPopupMenu;
        popup->pMessageWnd = this;
        popup->Create(nullptr, -1, -1, TakeMenu(IDR_BARS_CONTEXT, 0));
    }
    void OnContextMenu(CWnd* window, CPoint) {
        if (window == this || window == &m_report) {
            OnNoParent();
        }
    }
    void OnUpdatePaste(CCmdUI* ui) { ui->Enable(FALSE); }
    void OnUpdateDisable(CCmdUI* ui) { ui->SetCheck(!m_disabled.IsWindowEnabled()); }
    DECLARE_MESSAGE_MAP()

private:
    void SetUp(CZavuToolBar& bar) const {
        bar.SetLockedSizes(CSize(31, 30), CSize(24, 24));
        bar.EnableTextLabels();
        bar.EnableCustomizeButton(TRUE, ID_BARS_CUSTOMIZE, TextFor(*this, u"&Customize..."));
        bar.EnableDocking(CBRS_ALIGN_TOP | CBRS_ALIGN_BOTTOM);
    }
    void Load(CZavuToolBar& bar, LPCTSTR title, UINT resource = IDR_BARS_SHAPES) {
        bar.Create(this, CZavuToolBar::kDefaultStyle | CBRS_TOOLTIPS | CBRS_FLYBY | CBRS_SIZE_DYNAMIC, m_nNextId++);
        bar.LoadToolBar(resource);
        Name(bar, title);
    }
    void Dock(CZavuToolBar& bar) {
        bar.EnableDocking(CBRS_ALIGN_ANY);
        DockControlBar(&bar, AFX_IDW_DOCKBAR_TOP);
    }
    void AddTabs() {
        m_tabbed.CreateTabbedToolbar(this, WS_CHILD | WS_VISIBLE | CBRS_TOP, m_nNextId++);
        m_tabbed.EnableDocking(CBRS_ORIENT_HORZ);
        DockControlBar(&m_tabbed);
        constexpr std::pair<UINT, LPCTSTR> kTabs[] = {{IDR_BARS_SHAPES, u"Draw"}, {IDR_BARS_STANDARD, u"Edit"}};
        for (int tab = 0; tab < 2; ++tab) {
            m_tabs[tab].Create(&m_tabbed, CZavuToolBar::kDefaultStyle, m_nNextId++);
            m_tabs[tab].LoadToolBar(kTabs[tab].first);
            Name(m_tabs[tab], kTabs[tab].second);
            m_tabbed.AddTab(&m_tabs[tab], TRUE, FALSE, FALSE);
        }
    }
    void FillPalettes() {
        CMenu shapes;
        shapes.CreatePopupMenu();
        for (const UINT command : {ID_BARS_SQUARE, ID_BARS_CIRCLE, ID_BARS_TRIANGLE, ID_BARS_NEW, ID_BARS_OPEN,
                                   ID_BARS_SAVE, ID_BARS_CUT, ID_BARS_COPY}) {
            shapes.AppendMenu(MF_STRING, command, TextFor(*this, CommandTip(command)));
        }
        CZavuToolbarMenuButton palette(ID_BARS_PALETTE, shapes.m_hMenu, CZavuToolBar::GetDefaultImage(ID_BARS_CIRCLE),
                                       TextFor(*this, u"Shapes"));
        palette.bPaletteMode = TRUE;
        palette.nPaletteRows = 2;
        palette.SetTearOff(m_tornMenus.AllocateId());
        m_palettes.InsertButtonCopy(palette);

        CZavuColorMenuButton colors(ID_BARS_COLOR, TextFor(*this, u"Colour"));
        colors.EnableAutomaticButton(TextFor(*this, u"Automatic"), RGB(0, 0, 0));
        colors.EnableOtherButton(TextFor(*this, u"Other..."));
        colors.SetColumns(5, 2, 2);
        colors.SetTearOff(m_tornMenus.AllocateId());
        m_palettes.InsertButtonCopy(colors);
    }
    void FillDisabled() {
        CMenu shapes;
        shapes.CreatePopupMenu();
        shapes.AppendMenu(MF_STRING, ID_BARS_SQUARE, TextFor(*this, u"&Square"));
        m_disabled.InsertButtonCopy(CZavuToolbarMenuButton(ID_BARS_SHAPE, shapes.m_hMenu, 0, TextFor(*this, u"Shape")));
        CZavuToolbarComboBoxButton fonts(ID_BARS_FONT, -1);
        fonts.AddItem(u"Serif");
        fonts.AddItem(u"Sans");
        fonts.SelectItem(0);
        m_disabled.InsertButtonCopy(fonts);
        m_disabled.InsertButtonCopy(CZavuToolbarEditBoxButton(ID_BARS_WORD, -1));
        m_disabled.InsertButtonCopy(CZavuColorMenuButton(ID_BARS_COLOR, TextFor(*this, u"Colour")));
    }
    bool HaveEqualSizes() const {
        return m_early.GetButtonSize() == m_late.GetButtonSize() && m_early.bTextLabels == m_late.bTextLabels;
    }

    CZavuMenuIdPool m_tornMenus{ID_BARS_FIRST_TORN, ID_BARS_LAST_TORN};
    CZavuMenuBar m_menuBar;
    CZavuToolBar m_early;
    CZavuToolBar m_late;
    CZavuToolBar m_palettes;
    CZavuToolBar m_disabled;
    CZavuTabbedToolbar m_tabbed;
    CZavuToolBar m_tabs[2];
    UINT m_nNextId = kFirstBar;
};

BEGIN_MESSAGE_MAP(OtherBarsFrame, ReportingFrame)
ON_WM_CREATE()
ON_WM_CONTEXTMENU()
ON_WM_TIMER()
ON_COMMAND(ID_BARS_CUSTOMIZE, OnCustomize)
ON_COMMAND(ID_BARS_CLOSE, OnCloseFrame)
ON_COMMAND(ID_BARS_DISABLE, OnDisable)
ON_COMMAND(ID_BARS_DISABLE_MENUS, OnDisableMenus)
ON_COMMAND(ID_BARS_NO_PARENT, OnNoParent)
ON_UPDATE_COMMAND_UI(ID_BARS_DISABLE, OnUpdateDisable)
ON_UPDATE_COMMAND_UI(ID_BARS_PASTE, OnUpdatePaste)
END_MESSAGE_MAP()

// Frames delete themselves.
const ShownWindow bars(u"Toolbars in other states", [](CWnd& owner) { (new OtherBarsFrame)->Open(owner); });
const ShownWindow mirroredBars(u"Toolbars in other states, mirrored",
                               [](CWnd& owner) { (new OtherBarsFrame(WS_EX_LAYOUTRTL))->Open(owner); });

}  // namespace

}  // namespace gallery
