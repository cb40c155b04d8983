// A frame with a menu bar and three toolbars, and the menus that open over it.

#include <memory>

#include "platform/app/dialogs/MessageBox.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Page.h"
#include "tools/gallery/exhibits/toolbars/ReportingFrame.h"
#include "tools/gallery/exhibits/toolbars/toolbars.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/toolbars/PopupOwner.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"
#include "uilib/toolbars/controls/ToolbarEditBoxButton.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/MenuIdPool.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace gallery {

namespace {

constexpr UINT kManyItems = 500;
constexpr UINT kFirstOfMany = 5000;
constexpr UINT_PTR kQuestionTimer = 1;
constexpr int kEditMenu = 1;

/// Opens a menu whose shadow is a window of its own.
class Opener final : public CZavuPopupOwner {
public:
    explicit Opener(CWnd& window) : m_window(window) {}

    CWnd* GetParentWnd() const override { return &m_window; }
    CRect GetRect() const override { return {}; }
    void SetDroppedDown(CZavuPopupMenu* popup) override { m_pPopup = popup; }
    /// It will not be there when the popup goes.
    void Forget() {
        if (m_pPopup) {
            m_pPopup->pParentRibbonElement = nullptr;
        }
    }

private:
    CWnd& m_window;
    CZavuPopupMenu* m_pPopup = nullptr;
};

class BarsFrame : public ReportingFrame {
public:
    explicit BarsFrame(DWORD exStyle = 0) : ReportingFrame(exStyle) {}
    ~BarsFrame() override {
        m_opener.Forget();
        CZavuToolBar::bPersonalizedMenus = FALSE;
        CZavuToolBar::ApplyGlobalSizes(FALSE);
    }

    void Open(CWnd& owner) {
        if (LoadFrame(IDR_BARS_FRAME, WS_OVERLAPPEDWINDOW, &owner)) {
            SetWindowPos(nullptr, 0, 0, Page::Scaled(720), Page::Scaled(440), SWP_NOMOVE | SWP_NOZORDER);
            ShowWindow(SW_SHOW);
        }
    }

    bool ShowNext() {
        if (CZavuPopupMenu* const open = CZavuPopupMenu::GetActiveMenu()) {
            open->DestroyWindow();
        }
        switch (m_nStep++) {
            case 0:
                return m_menuBar.DropDownMenu(m_menuBar.GetButton(kEditMenu));
            case 1:
                OpenAllLevels();
                return true;
            case 2:
                OnMany();
                return true;
            case 3:
                OnSized();
                return true;
            case 4:
                m_standard.EnableTextLabels();
                return true;
            case 5:
                CZavuToolBar::ApplyGlobalSizes(TRUE);
                return true;
            default:
                return false;
        }
    }

    void OnDrawMenuLogo(CDC* dc, CZavuPopupMenu*, const CRect& place) override {
        CZavuDrawManager(*dc).FillGradient(place, GlobalData().clrHilite, GlobalData().clrBarFace, FALSE);
    }

protected:
    bool IsOwnCommand(UINT id) const override {
        return (id >= ID_BARS_NEW && id <= ID_BARS_WORD) || id - kFirstOfMany < kManyItems;
    }
    void OnReport(UINT id) override { m_nAlignment = id == ID_BARS_LEFT || id == ID_BARS_RIGHT ? id : m_nAlignment; }
    int OnCreate(LPCREATESTRUCT create) {
        if (ReportingFrame::OnCreate(create) == -1) {
            return -1;
        }
        Load(m_standard, IDR_BARS_STANDARD, u"Standard");
        Load(m_format, IDR_BARS_FORMAT, u"Format");
        Load(*m_pShapes, IDR_BARS_SHAPES, u"Shapes");
        m_menuBar.Create(this);
        Dock(m_menuBar, AFX_IDW_DOCKBAR_TOP);
        Dock(m_standard, AFX_IDW_DOCKBAR_TOP);
        Dock(m_format, AFX_IDW_DOCKBAR_TOP);
        Dock(*m_pShapes, AFX_IDW_DOCKBAR_LEFT);
        m_standard.SetSiblingBar(&m_format);
        Invariant(*this, "only a button that is there is pressed",
                  [this] { return m_standard.iPressed < m_standard.GetCount(); });
        return 0;
    }

    /// Puts the special buttons in the places of plain ones.
    LRESULT OnToolBarReset(WPARAM resource, LPARAM) {
        if (resource == IDR_BARS_STANDARD) {
            CMenu steps;
            steps.CreatePopupMenu();
            steps.AppendMenu(MF_STRING, ID_BARS_UNDO, TextFor(*this, u"&Typing"));
            steps.AppendMenu(MF_STRING, ID_BARS_CUT, TextFor(*this, u"&Cutting"));
            Replace(m_standard, CZavuToolbarMenuButton(ID_BARS_UNDO, steps.m_hMenu, -1));
            m_standard.InsertButtonCopy(CZavuToolbarEditBoxButton(ID_BARS_WORD, -1));
        } else if (resource == IDR_BARS_FORMAT) {
            CZavuToolbarComboBoxButton fonts(ID_BARS_FONT, -1);
            for (const LPCTSTR name : {u"Serif", u"Sans", u"Mono"}) {
                fonts.AddItem(name);
            }
            m_format.InsertButtonCopy(fonts, 0);
            Replace(m_format, CZavuColorMenuButton(ID_BARS_COLOR, u"Colour"));
        }
        return 0;
    }

    void OnContextMenu(CWnd* window, CPoint screen) {
        if (window == this || window == &m_report) {
            OpenContextMenu(screen);
        }
    }
    void OnMany() {
        const HMENU menu = ::CreatePopupMenu();
        for (UINT item = 0; item < kManyItems; ++item) {
            CString text;
            text.Format(TextFor(*this, u"Item number %u"), item + 1);
            ::AppendMenu(menu, MF_STRING, kFirstOfMany + item, text);
        }
        auto* const popup = new CZavuPopupMenu;
        popup->nMaxHeight = Page::Scaled(260);
        popup->Create(this, GetMenuPlace().x, GetMenuPlace().y, menu);
    }
    /// With a strip at its side, and a bar by which it is sized.
    void OnSized() {
        auto* const popup = new CZavuPopupMenu;
        popup->SetParentRibbonElement(&m_opener);
        popup->SetMenuLogo(Page::Scaled(20));
        popup->EnableResize(CSize(Page::Scaled(150), Page::Scaled(60)));
        popup->Create(this, GetMenuPlace().x, GetMenuPlace().y, TakeMenu(IDR_BARS_FRAME, 1));
    }
    void OnRare() { CZavuToolBar::bPersonalizedMenus = !CZavuToolBar::bPersonalizedMenus; }
    void OnLarge() { CZavuToolBar::ApplyGlobalSizes(!CZavuToolBar::bLargeIcons); }
    void OnLabels() { m_standard.EnableTextLabels(!m_standard.bTextLabels); }
    void OnDiscard() {
        m_pShapes.reset();
        RecalcLayout();
    }
    /// Whatever the user has open by then.
    void OnAskLater() { SetTimer(kQuestionTimer, 1500, nullptr); }
    void OnTimer(UINT_PTR timer) {
        if (timer == kQuestionTimer) {
            KillTimer(timer);
            const bool isYes = AfxMessageBox(TextFor(*this, u"Save your changes?"), MB_YESNO) == IDYES;
            m_report.SetWindowText(TextFor(*this, isYes ? u"Answer: yes" : u"Answer: no"));
        }
    }
    void OnUpdate(CCmdUI* ui) {
        const UINT id = ui->m_nID;
        ui->Enable(id != ID_BARS_PASTE && (id != ID_BARS_DISCARD || m_pShapes));
        if (id == ID_BARS_LEFT || id == ID_BARS_RIGHT) {
            ui->SetRadio(id == m_nAlignment);
        } else if (id == ID_BARS_LARGE || id == ID_BARS_LABELS || id == ID_BARS_RARE) {
            ui->SetCheck(id == ID_BARS_LARGE    ? CZavuToolBar::bLargeIcons
                         : id == ID_BARS_LABELS ? m_standard.bTextLabels
                                                : CZavuToolBar::bPersonalizedMenus);
        }
    }
    DECLARE_MESSAGE_MAP()

private:
    void Load(CZavuToolBar& bar, UINT resource, LPCTSTR title) {
        bar.Create(this, CZavuToolBar::kDefaultStyle | CBRS_TOOLTIPS | CBRS_FLYBY | CBRS_SIZE_DYNAMIC, resource);
        bar.LoadToolBar(resource);
        Name(bar, title);
        bar.EnableCustomizeButton(TRUE, ID_BARS_CUSTOMIZE, TextFor(*this, u"&Customize..."));
    }
    void Dock(CZavuToolBar& bar, UINT edge) {
        bar.EnableDocking(CBRS_ALIGN_ANY);
        DockControlBar(&bar, edge);
    }
    static void Replace(CZavuToolBar& bar, const CZavuToolbarButton& button) {
        const int index = bar.CommandToIndex(button.nCommandId);
        bar.InsertButtonCopy(button, index);
        bar.RemoveButton(index + 1);
    }
    CPoint GetMenuPlace() const {
        CRect place;
        m_report.GetWindowRect(&place);
        return place.TopLeft() + CSize(20, 20);
    }
    void OpenContextMenu(CPoint screen) {
        const CPoint at = screen == CPoint(-1, -1) ? GetMenuPlace() : screen;
        (new CZavuPopupMenu)->Create(this, at.x, at.y, TakeMenu(IDR_BARS_CONTEXT, 0));
    }
    void OpenAllLevels() {
        OpenContextMenu(GetMenuPlace());
        // The last item has a menu, and so has the first one in that.
        for (const WPARAM key : {VK_UP, VK_RETURN, VK_RETURN}) {
            if (CZavuPopupMenu* const open = CZavuPopupMenu::GetActiveMenu()) {
                open->SendMessage(WM_KEYDOWN, key);
            }
        }
    }

    CZavuMenuIdPool m_tornMenus{ID_BARS_FIRST_TORN, ID_BARS_LAST_TORN};
    CZavuMenuBar m_menuBar;
    CZavuToolBar m_standard;
    CZavuToolBar m_format;
    std::unique_ptr<CZavuToolBar> m_pShapes = std::make_unique<CZavuToolBar>();
    Opener m_opener{*this};
    UINT m_nAlignment = ID_BARS_LEFT;
    int m_nStep = 0;
};

BEGIN_MESSAGE_MAP(BarsFrame, ReportingFrame)
ON_WM_CREATE()
ON_WM_CONTEXTMENU()
ON_WM_TIMER()
ON_REGISTERED_MESSAGE(DOVAVUDAVE_RESETTOOLBAR, OnToolBarReset)
ON_COMMAND(ID_BARS_MANY, OnMany)
ON_COMMAND(ID_BARS_SIZED, OnSized)
ON_COMMAND(ID_BARS_RARE, OnRare)
ON_COMMAND(ID_BARS_LARGE, OnLarge)
ON_COMMAND(ID_BARS_LABELS, OnLabels)
ON_COMMAND(ID_BARS_CUSTOMIZE, OnCustomize)
ON_COMMAND(ID_BARS_DISCARD, OnDiscard)
ON_COMMAND(ID_BARS_ASK, OnAskLater)
ON_COMMAND(ID_BARS_CLOSE, OnCloseFrame)
ON_UPDATE_COMMAND_UI_RANGE(ID_BARS_NEW, ID_BARS_CLOSE, OnUpdate)
END_MESSAGE_MAP()

bool ShowNext(HWND window) {
    // A menu may lie on top.
    for (; window; window = ::GetWindow(window, GW_OWNER)) {
        if (auto* const frame = dynamic_cast<BarsFrame*>(CWnd::FromHandlePermanent(window))) {
            return frame->ShowNext();
        }
    }
    return false;
}

const ShownWindow bars(
    u"Toolbars and menus", [](CWnd& owner) { (new BarsFrame)->Open(owner); }, ShowNext);
const ShownWindow mirroredBars(
    u"Toolbars and menus, mirrored", [](CWnd& owner) { (new BarsFrame(WS_EX_LAYOUTRTL))->Open(owner); }, ShowNext);

}  // namespace

}  // namespace gallery
