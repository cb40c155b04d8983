// The user changes a program's windows, leaves it and starts it again: everything is where it was, and what floats
// still knows its way home. The tests run once more with a second screen beside the first.
//
// Whatever else a program keeps of its user's changes, such as menus, shortcuts or options, takes part as one more
// `Belonging`.

#include <random>
#include <sstream>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "platform/windows/display/Metrics.h"
#include "tests/uilib/tabs/User.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/floating/MultiMiniFrameWnd.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/ToolBar.h"

#include <gtest/gtest.h>

namespace {

using namespace docking;

#ifdef __SANITIZE_ADDRESS__
constexpr int kRestarts = 12;
#else
constexpr int kRestarts = 40;
#endif
constexpr int kChangesBetween = 12;
constexpr DWORD kSides[] = {CBRS_ALIGN_LEFT, CBRS_ALIGN_RIGHT, CBRS_ALIGN_TOP, CBRS_ALIGN_BOTTOM};

/// The same sequence everywhere, unlike the standard distributions.
class Chance {
public:
    explicit Chance(unsigned seed) : m_engine(seed) {}
    /// From 0 to below `count`.
    int operator()(int count) { return static_cast<int>(m_engine() % static_cast<unsigned>(count)); }
    CPoint OnScreen() {
        return {::GetSystemMetrics(SM_XVIRTUALSCREEN) + (*this)(::GetSystemMetrics(SM_CXVIRTUALSCREEN) - 300),
                ::GetSystemMetrics(SM_YVIRTUALSCREEN) + 100 + (*this)(::GetSystemMetrics(SM_CYVIRTUALSCREEN) - 400)};
    }

private:
    std::mt19937 m_engine;
};

/// Something that the user of a program changes, and the program keeps.
class Belonging {
public:
    virtual ~Belonging() = default;
    /// While the frame is created, as a program does it: before the saved state is loaded.
    virtual void Create(CZavuFrameWnd& frame) = 0;
    /// Something that a user may do.
    virtual void Change(Chance& chance) = 0;
    /// All that has to be the same after a restart.
    virtual std::string Describe() = 0;
};

std::string Place(const CWnd& window) {
    const CRect rect = ScreenRectOf(&window);
    std::ostringstream text;
    text << '(' << rect.left << ' ' << rect.top << ' ' << rect.right << ' ' << rect.bottom << ')';
    return text.str();
}

void DoubleClickCaption(const CWnd& window) {
    const CPoint caption = ToClient(&window, CRect(ScreenRectOf(&window).TopLeft() + CSize(20, 10), CSize())).TopLeft();
    user::DoubleClick(window, caption);
}

/// What docks, by its double click on the caption of its floating frame.
void SendHome(CZavuBaseControlBar& bar) {
    if (CZavuMiniFrameWnd* const frame = bar.GetParentMiniFrame(); frame && frame->IsWindowVisible()) {
        DoubleClickCaption(*frame);
    }
}

class ToolBars : public Belonging {
public:
    void Create(CZavuFrameWnd& frame) override {
        m_pFrame = &frame;
        for (UINT number = 0; number < std::size(m_bars); ++number) {
            CZavuToolBar& bar = m_bars[number];
            bar.Create(&frame, WS_CHILD | WS_VISIBLE | CBRS_GRIPPER | CBRS_TOP, 300 + number);
            for (UINT button = 0; button <= number; ++button) {
                bar.InsertButtonCopy(CZavuToolbarButton(1 + button, -1, u"Button"));
                bar.SetToolBarBtnText(static_cast<int>(button), u"Button", TRUE, FALSE);
            }
            bar.EnableDocking(CBRS_ALIGN_ANY);
            frame.DockControlBar(&bar);
        }
    }
    void Change(Chance& chance) override {
        CZavuToolBar& bar = m_bars[chance(std::size(m_bars))];
        CZavuToolBar& other = m_bars[chance(std::size(m_bars))];
        const int kind = chance(6);
        if (kind == 0) {
            bar.ShowControlBar(!bar.IsVisible(), FALSE, FALSE);
        } else if (kind == 1) {
            SendHome(bar);
        } else if (kind == 2 && other.GetParentDockBar()) {
            m_pFrame->GetDockManager()->DockControlBarLeftOf(&bar, &other);
        } else if (kind == 3) {
            const CZavuDockBar* const target = m_pFrame->GetDockManager()->FindDockBar(kSides[chance(4)]);
            const CRect place(CPoint(chance(400), chance(400)), CSize(100, 20));
            bar.DockToSite(const_cast<CZavuDockBar*>(target), place, kDockToRect);
        } else {
            bar.FloatControlBar(CRect(chance.OnScreen(), CSize(200, 60)));
        }
    }
    std::string Describe() override {
        std::string text;
        for (CZavuToolBar& bar : m_bars) {
            text += TextOfBar(bar);
        }
        return text;
    }
    void SendAllHome() {
        for (CZavuToolBar& bar : m_bars) {
            SendHome(bar);
        }
    }

private:
    static std::string TextOfBar(CZavuToolBar& bar) {
        return "toolbar " + std::to_string(bar.GetDlgCtrlID()) + (bar.GetParentMiniFrame() ? " floats" : "") +
               (bar.IsVisible() ? ' ' + Place(bar) : " hidden") + '\n';
    }

    CZavuFrameWnd* m_pFrame = nullptr;
    CZavuToolBar m_bars[5];
};

class Panes : public Belonging {
public:
    using Pane = CZavuDockingControlBar;

    void Create(CZavuFrameWnd& frame) override {
        for (UINT number = 0; number < std::size(m_panes); ++number) {
            Pane& pane = m_panes[number];
            pane.CreateWithSize(u"Pane", &frame, CSize(150, 120), TRUE, 100 + number,
                                WS_CHILD | WS_VISIBLE | CBRS_FLOAT_MULTI | kSides[number % 4]);
            pane.EnableDocking(CBRS_ALIGN_ANY);
            frame.DockControlBar(&pane);
        }
    }
    void Change(Chance& chance) override {
        Pane& chosen = m_panes[chance(std::size(m_panes))];
        Pane& pane = chance(3) == 0 ? HolderOf(chosen) : chosen;
        Pane& target = HolderOf(m_panes[chance(std::size(m_panes))]);
        auto* const frame = dynamic_cast<CZavuMultiMiniFrameWnd*>(target.GetParentMiniFrame());
        const DWORD side = kSides[chance(4)];
        const int kind = chance(9);
        if (kind == 0) {
            pane.DockToFrameWindow(side, CRect(0, 0, 140, 110), 1, nullptr, -1, chance(2) == 0);
        } else if (kind == 1 && frame) {
            frame->InsertBeside(&pane, &target, side);
        } else if (kind == 1) {
            pane.DockNextToBar(&target, side);
        } else if (kind == 2) {
            pane.DockToPane(&target, kDockByCommand);
        } else if (kind == 3) {
            HolderOf(chosen).ToggleAutoHide();
        } else if (kind == 4 && !chosen.IsAutoHideMode()) {
            chosen.ShowControlBar(!chosen.IsVisible(), FALSE, TRUE);
        } else if (kind == 5) {
            SendHome(chosen);
        } else if (kind == 6 && chosen.GetParentTabbedBar()) {
            chosen.GetParentTabbedBar()->DetachControlBar(&chosen);
        } else {
            pane.FloatControlBar(CRect(chance.OnScreen(), CSize(220, 180)));
        }
    }
    std::string Describe() override {
        std::string text;
        for (Pane& pane : m_panes) {
            text += "pane " + std::to_string(pane.GetDlgCtrlID()) + (pane.GetParentMiniFrame() ? " floats" : "") +
                    (pane.IsTabbed() ? " as a tab" : "") + (pane.IsAutoHideMode() ? " at the edge" : "") +
                    (pane.IsVisible() ? "" : " hidden") +
                    (pane.IsWindowVisible() && !pane.IsAutoHideMode() ? ' ' + Place(pane) : "") + '\n';
        }
        return text;
    }
    void SendAllHome() {
        for (Pane& pane : m_panes) {
            SendHome(pane);
        }
    }

private:
    static Pane& HolderOf(Pane& pane) { return pane.GetParentTabbedBar() ? *pane.GetParentTabbedBar() : pane; }

    Pane m_panes[7];
};

/// From a program's start to its end.
class Session {
public:
    Session() {
        m_program.SetRegistryKey(u"Restart tests");
        m_program.m_pMainWnd = &m_frame;
        m_frame.LoadFrame(1);
        m_frame.ShowWindow(m_program.m_nCmdShow);
        user::Pump();
    }
    /// The user closes the frame.
    ~Session() {
        m_frame.SendMessage(WM_CLOSE);
        user::Pump();
    }

    void Change(Chance& chance) {
        Belonging* const belongings[] = {&toolBars, &panes};
        belongings[chance(std::size(belongings))]->Change(chance);
        user::Pump();
    }
    std::string Describe() { return "frame " + Place(m_frame) + '\n' + toolBars.Describe() + panes.Describe(); }

    ToolBars toolBars;
    Panes panes;

private:
    class Frame : public CZavuFrameWnd {
    public:
        explicit Frame(Session& session) : m_session(session) {}
        void PostNcDestroy() override {}

    protected:
        int OnCreate(LPCREATESTRUCT create) {
            if (CZavuFrameWnd::OnCreate(create) == -1) {
                return -1;
            }
            EnableDocking(CBRS_ALIGN_ANY);
            EnableAutoHideBars(CBRS_ALIGN_ANY);
            m_session.toolBars.Create(*this);
            m_session.panes.Create(*this);
            return 0;
        }
        DECLARE_MESSAGE_MAP()

    private:
        Session& m_session;
    };

    CWinApp m_program{u"Restart"};
    CZavuAppWorkspace m_workspace;
    Frame m_frame{*this};
};

BEGIN_MESSAGE_MAP(Session::Frame, CZavuFrameWnd)
ON_WM_CREATE()
END_MESSAGE_MAP()

TEST(RestartTest, EverythingIsAsItWas) {
    controls::RegisterStandardControls();
    Panes::Pane::m_bDisableAnimation = true;
    Chance chance(1);
    std::string left;
    for (int start = 0; start < kRestarts; ++start) {
        Session session;
        if (start > 0) {
            ASSERT_EQ(session.Describe(), left) << "start " << start;
        }
        for (int change = 0; change < kChangesBetween; ++change) {
            session.Change(chance);
        }
        left = session.Describe();
    }
}

}  // namespace
