/*
 * Checks that toolbar buttons and a calendar bar with the same command also share one date. The
 * fixture puts two buttons and a bar under kCommand; a day picked in the bar or in a button's
 * popup is then looked for in the others, while the owner counts the messages it hears. A torn-off
 * popup and a button loaded from an archive are held against the date of the command too.
 */
#include "uilib/controls/pickers/dates/CalendarBar.h"

#include "tests/uilib/planner/Planner.h"
#include "uilib/controls/pickers/dates/CalendarMenuButton.h"
#include "uilib/controls/pickers/dates/CalendarPopup.h"

namespace {

constexpr UINT kCommand = 500;

class CalendarBar : public testing::Test {
protected:
    CalendarBar() {
        toolBar.Create(&owner);
        for (int count = 0; count < 2; ++count) {
            toolBar.InsertButton(std::make_unique<CZavuCalendarMenuButton>(kCommand, u"Date"));
        }
        toolBar.SetBarWindowPos(nullptr, 0, 0, 300, 30, SWP_NOZORDER);
        toolBar.AdjustLocations();
        EXPECT_TRUE(bar.CreateControl(&owner, CRect(400, 300, 640, 520), kCommand));
        // Messages still queued from the setup are handled first, so that the clearing leaves the
        // counts at zero for the test.
        user::Pump();
        owner.heard.clear();
    }
    // Runs before the members are destroyed, so the child windows go while their C++ objects still
    // exist.
    ~CalendarBar() override { owner.DestroyWindow(); }

    CZavuCalendarMenuButton& Button(int index) {
        return static_cast<CZavuCalendarMenuButton&>(*toolBar.GetButton(index));
    }
    CCalendarPopup* ClickButton() {
        user::Click(toolBar, Button(0).rect.TopLeft() + CSize(4, 8));
        return dynamic_cast<CCalendarPopup*>(Button(0).pOpenPopup);
    }
    static void ClickDay(CZavuCalendar& calendar, int day) {
        CRect cell;
        // ASSERT leaves this helper only; the calling test goes on without a click.
        ASSERT_TRUE(calendar.GetDayRect(2025, 3, day, cell));
        user::Click(calendar, cell.CenterPoint());
    }

    FixedWorld world;
    Owner owner;
    CZavuToolBar toolBar;
    CZavuCalendarBar bar;
};

TEST_F(CalendarBar, AsAControlItIsFilledAndSendsItsCommand) {
    CRect filled;
    bar.GetCalendar().GetWindowRect(&filled);
    EXPECT_EQ(filled.Size(), CSize(240, 220));
    EXPECT_EQ(bar.GetCalendar().GetMonthCount(), 1);
    ClickDay(bar.GetCalendar(), 20);
    EXPECT_EQ(owner.heard[ROVA_CALENDAR_ON_SELCHANGED], 1);
    EXPECT_EQ(owner.heard[WM_COMMAND], 1);
    EXPECT_EQ(Button(1).GetDate(), March(20));
    EXPECT_EQ(CZavuCalendarMenuButton::DatesByCommand[kCommand], March(20));
}

TEST_F(CalendarBar, ADayPickedInThePopupReachesAllOfTheCommand) {
    CCalendarPopup* const popup = ClickButton();
    ASSERT_NE(popup, nullptr);
    EXPECT_FALSE(dates::IsSet(popup->GetMenuBar()->GetCalendar().GetDate()));
    ClickDay(popup->GetMenuBar()->GetCalendar(), 31);
    EXPECT_EQ(Button(0).pOpenPopup, nullptr);
    EXPECT_EQ(owner.heard[WM_COMMAND], 1);
    EXPECT_EQ(Button(1).GetDate(), March(31));
    EXPECT_EQ(bar.GetCalendar().GetDate(), March(31));

    ASSERT_NE(ClickButton(), nullptr);
    EXPECT_EQ(ClickButton(), nullptr) << "the second click closes it";
    EXPECT_EQ(owner.heard[WM_COMMAND], 1);
}

TEST_F(CalendarBar, TornOffItShowsTheButtonsDate) {
    // The using-declaration makes the name accessible, yet the pointer taken from it still belongs
    // to CCalendarPopup, so it works on a popup that is no Popup.
    struct Popup : CCalendarPopup {
        using CCalendarPopup::CreateTearOffBar;
    };
    Button(0).SetDate(Date(2025, 6, 3));
    CCalendarPopup* const popup = ClickButton();
    ASSERT_NE(popup, nullptr);
    const std::unique_ptr<CZavuToolBar> torn((popup->*&Popup::CreateTearOffBar)(&owner, 600, u"Date"));
    CZavuCalendar& calendar = dynamic_cast<CZavuCalendarBar&>(*torn).GetCalendar();
    EXPECT_EQ(calendar.GetDate(), Date(2025, 6, 3));
    EXPECT_EQ(calendar.GetMonthDate(0), Date(2025, 6, 1));
}

TEST_F(CalendarBar, ALoadedButtonTakesTheDateOfTheOthers) {
    CMemFile file;
    CArchive storing(&file, CArchive::store);
    Button(0).Serialize(storing);
    storing.Close();
    // Set after the storing, so March 3 can only come from the shared date, not from the file.
    Button(0).SetDate(March(3));
    file.SeekToBegin();
    CArchive loading(&file, CArchive::load);
    CZavuCalendarMenuButton loaded;
    loaded.Serialize(loading);
    EXPECT_EQ(loaded.GetDate(), March(3));
}

}  // namespace
