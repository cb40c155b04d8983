// Of many documents on tabs, the one closes that somebody wants closed, and no other.

#include <set>

#include "tests/hands/Wishes.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/tabs/TabButton.h"
#include "uilib/tabs/TabWnd.h"

using namespace docking;

namespace {

class TabClosingWishes : public Workspace {
protected:
    std::multiset<std::string> Titles() const {
        std::multiset<std::string> titles;
        for (const CWnd* const child : client.GetChildren()) {
            titles.insert(ToUtf8(TextOf(child)));
        }
        return titles;
    }
    CZavuTabWnd* TabsOf(const CWnd& child) const {
        for (CZavuTabWnd* const tabs : client.HasTabGroups() ? client.GetGroups() : std::vector{&client.GetMDITabs()}) {
            if (tabs->GetTabFromHwnd(child) >= 0) {
                return tabs;
            }
        }
        return nullptr;
    }
    static CPoint TabOf(CZavuTabWnd& tabs, const CWnd& child) {
        CRect place;
        tabs.GetTabRect(tabs.GetTabFromHwnd(child), place);
        return ToScreen(&tabs, place).CenterPoint();
    }
    /// A strip scrolls, and then some of its tabs are out of reach.
    static bool IsOn(const CZavuTabWnd& tabs, CPoint point) {
        CRect strip;
        tabs.GetTabsRect(strip);
        return ToScreen(&tabs, strip).PtInRect(point) && ::WindowFromPoint(point) == tabs.m_hWnd;
    }
    /// The last button of the strip closes what is in front.
    static CWnd* StripButton(const CZavuTabWnd& tabs) {
        CWnd* last = nullptr;
        for (CWnd* child = tabs.GetTopWindow(); child; child = child->GetNextWindow()) {
            if (dynamic_cast<CZavuTabButton*>(child) && child->IsWindowVisible() &&
                (!last || ScreenRectOf(child).left > ScreenRectOf(last).left)) {
                last = child;
            }
        }
        return last;
    }
    /// False: there is no such way now.
    bool CloseByItsCross(user::Wish& wish, CZavuTabWnd& tabs, const CWnd& child) {
        const CPoint tab = TabOf(tabs, child);
        if (!IsOn(tabs, tab)) {
            return false;
        }
        user::Mouse(nullptr, tab);
        CRect cross;
        if (!tabs.GetTabCloseButton(tabs.GetTabFromHwnd(child), cross) || cross.IsRectEmpty()) {
            return false;
        }
        const CPoint point = ToScreen(&tabs, cross).CenterPoint();
        if (!IsOn(tabs, point)) {
            return false;
        }
        wish.Click(nullptr, point, "the cross of its tab");
        return true;
    }
    void Close(user::Wish& wish, const CZavuMDIChildWnd& child) {
        CZavuTabWnd& tabs = *TabsOf(child);
        if (wish.Maybe() && CloseByItsCross(wish, tabs, child)) {
            return;
        }
        if (const CPoint tab = TabOf(tabs, child); IsOn(tabs, tab)) {
            wish.Press(nullptr, tab, "its tab");
        } else {
            wish.Note("goes to it by Ctrl+F6");
            for (int steps = 0; frame->MDIGetActive() != &child && steps < 12; ++steps) {
                user::Keys({VK_CONTROL, VK_F6});
            }
        }
        EXPECT_EQ(frame->MDIGetActive(), &child);
        const bool hasButton = options.bStripCloseButton && !tabs.IsTabCloseButton();
        if (CWnd* const button = StripButton(tabs); hasButton && button && wish.Maybe()) {
            wish.Press(*button, user::MiddleOf(*button), "the strip's last button");
        } else {
            wish.Keys({VK_CONTROL, VK_F4});
        }
    }
};

TEST_F(TabClosingWishes, TheDocumentClosesThatWasMeant) {
    const auto fulfil = [&](user::Wish& wish) {
        options.nTabCloseMode = wish.Number(CZavuTabWnd::CloseButtonNone, CZavuTabWnd::CloseButtonAll);
        options.bStripCloseButton = wish.Maybe();
        options.nStyle =
            wish.Pick({CZavuTabWnd::Style3DScrolled, CZavuTabWnd::StyleSlant, CZavuTabWnd::StyleRoundedScrolled});
        const bool hasGroups = wish.Maybe();
        hasGroups ? client.SwitchMDITabGroups(TRUE, options) : client.SwitchMDITabs(TRUE, options);
        for (int count = wish.Number(2, 8); count > 0; --count) {
            CString name(static_cast<WCHAR>(u'a' + count));
            for (int length = wish.Number(0, 12); length > 0; --length) {
                name += u'w';
            }
            program.OpenDocumentFile(name);
        }
        if (hasGroups && wish.Maybe(3)) {
            client.SplitGroup(client.GetActiveGroup(), wish.Maybe());
        }
        user::Pump();
        wish.Note("has in mode " + std::to_string(options.nTabCloseMode) + " " + Tabs());
        std::multiset<std::string> wanted = Titles();
        for (int count = wish.Number(1, 4); count > 0 && !wanted.empty(); --count) {
            const std::string title = *std::next(wanted.begin(), wish.Number(0, static_cast<int>(wanted.size()) - 1));
            wish.Note("wants no more " + title);
            CZavuMDIChildWnd& child = *Child(FromUtf8(title));
            const bool isChanged = wish.Maybe(5);
            // Its document keeps what was changed.
            child.GetActiveDocument()->SetModifiedFlag(isChanged);
            if (!isChanged) {
                wanted.erase(wanted.find(title));
            }
            Close(wish, child);
            user::Pump();
            EXPECT_EQ(Titles(), wanted);
            Tabs();
        }
        for (CWnd* const child : client.GetChildren()) {
            static_cast<CZavuMDIChildWnd*>(child)->GetActiveDocument()->SetModifiedFlag(FALSE);
        }
        client.CloseAllChildren();
        hasGroups ? client.SwitchMDITabGroups(FALSE, options) : client.SwitchMDITabs(FALSE, options);
        user::Pump();
    };
    user::TryWishes(fulfil, 60);
}

}  // namespace
