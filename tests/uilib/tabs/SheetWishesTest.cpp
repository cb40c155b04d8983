// Settings on several pages: what was confirmed is stored, and nothing else.

#include <array>

#include "platform/app/controls/Button.h"
#include "platform/app/controls/Edit.h"
#include "platform/app/core/Ids.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/uilib/controls/res/resource.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/sheets/PropertySheet.h"

namespace {

struct Settings {
    CString name;
    int isOn = 0;
    bool operator==(const Settings&) const = default;
};

std::ostream& operator<<(std::ostream& out, const Settings& settings) {
    return out << '"' << ToUtf8(settings.name) << (settings.isOn ? "\", on" : "\", off");
}

class Page : public CZavuPropertyPage {
public:
    enum : int { kName = 900, kIsOn };

    Page(LPCTSTR title, Settings& stored) : CZavuPropertyPage(IDD_FIRST), m_shown(stored), m_stored(stored) {
        m_psp.pszTitle = title;
        m_psp.dwFlags |= PSP_USETITLE;
    }
    BOOL OnInitDialog() override {
        name.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP | ES_AUTOHSCROLL, CRect(5, 60, 105, 80), this, kName);
        isOn.Create(u"On", WS_CHILD | WS_VISIBLE | WS_TABSTOP | BS_AUTOCHECKBOX, CRect(5, 90, 105, 110), this, kIsOn);
        return CZavuPropertyPage::OnInitDialog();
    }
    void DoDataExchange(CDataExchange* exchange) override {
        CZavuPropertyPage::DoDataExchange(exchange);
        DDX_Text(exchange, kName, m_shown.name);
        DDX_Check(exchange, kIsOn, m_shown.isOn);
    }
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override {
        const int code = HIWORD(wParam);
        if ((LOWORD(wParam) == kName && code == EN_CHANGE) || (LOWORD(wParam) == kIsOn && code == BN_CLICKED)) {
            SetModified();
        }
        return CZavuPropertyPage::OnCommand(wParam, lParam);
    }
    BOOL OnApply() override {
        m_stored = m_shown;
        return CZavuPropertyPage::OnApply();
    }

    CEdit name;
    CButton isOn;

private:
    Settings m_shown;
    Settings& m_stored;
};

TEST(SheetWishes, WhatWasConfirmedIsStored) {
    controls::RegisterStandardControls();
    TestProgram program;
    const auto fulfil = [&](user::Wish& wish) {
        std::array<Settings, 3> stored;
        for (Settings& one : stored) {
            one = {wish.Pick({u"", u"old", u"12"}), wish.Number(0, 1)};
        }
        std::array<Settings, 3> wanted = stored;
        std::array<Settings, 3> shown = stored;
        const int look = wish.Pick({CZavuPropertySheet::LookTabs, CZavuPropertySheet::LookTree,
                                    CZavuPropertySheet::LookSlantedTabs, CZavuPropertySheet::LookList});
        const bool hasTabs = look == CZavuPropertySheet::LookTabs || look == CZavuPropertySheet::LookSlantedTabs;
        Page pages[] = {Page(hasTabs ? u"&One" : u"One", stored[0]), Page(hasTabs ? u"&Two" : u"Two", stored[1]),
                        Page(hasTabs ? u"T&hree" : u"Three", stored[2])};
        CZavuPropertySheet sheet(u"Settings");
        sheet.SetLook(look);
        sheet.EnableVisualManagerStyle(wish.Maybe());
        for (Page& page : pages) {
            sheet.AddPage(&page);
        }
        const auto press = [&](int id, std::string_view what) {
            wish.Press(*sheet.GetDlgItem(id), user::MiddleOf(*sheet.GetDlgItem(id)), what);
        };
        RunDialog(sheet, {[&] {
                      for (int changes = wish.Number(0, 4); changes > 0; --changes) {
                          const int number = wish.Number(0, 2);
                          if (hasTabs && wish.Maybe()) {
                              wish.Keys({VK_MENU, "OTH"[number]});
                              EXPECT_EQ(sheet.GetActiveIndex(), number);
                          }
                          for (int steps = 0; sheet.GetActiveIndex() != number && steps < 3; ++steps) {
                              wish.Keys({VK_CONTROL, VK_TAB});
                          }
                          Settings& settings = shown[number];
                          if (wish.Maybe()) {
                              settings.name = wish.Pick({u"new", u"two words", u"Größe 12", u""});
                              wish.Enter(pages[number].name, settings.name);
                          } else {
                              settings.isOn = 1 - settings.isOn;
                              wish.Press(pages[number].isOn, {8, 10}, "the check box");
                          }
                          if (wish.Maybe(4) && shown != wanted) {
                              press(ID_APPLY_NOW, "Apply");
                              wanted = shown;
                          }
                      }
                      switch (wish.Number(1, 4)) {
                          case 1:
                              return wish.Keys({VK_ESCAPE});
                          case 2:
                              return press(IDCANCEL, "Cancel");
                          case 3:
                              wanted = shown;
                              return press(IDOK, "OK");
                          default:
                              wanted = shown;
                              return wish.Keys({VK_RETURN});
                      }
                  }});
        for (int page = 0; page < 3; ++page) {
            EXPECT_EQ(stored[page], wanted[page]) << page;
        }
    };
    user::TryWishes(fulfil, 60);
}

}  // namespace
