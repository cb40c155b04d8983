#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"
#include "uilib/controls/pickers/dates/CalendarBar.h"
#include "uilib/controls/pickers/dates/CalendarMenuButton.h"

namespace gallery {

namespace {

const ShownPage calendarBars(kLibrary, u"Calendar bars", [](Page& page) {
    constexpr UINT kCommand = 30400;
    const auto scaled = [](int left, int top, int right, int bottom) {
        return CRect(Page::Scaled(left), Page::Scaled(top), Page::Scaled(right), Page::Scaled(bottom));
    };
    page.Heading(u"A button that drops a calendar, and a bar of the same command; a bar for several days");
    auto& toolBar = page.Own<CZavuToolBar>();
    toolBar.Create(&page, WS_CHILD | WS_VISIBLE | CBRS_ALIGN_TOP);
    toolBar.bDisableIfNoHandler = FALSE;
    toolBar.InsertButton(std::make_unique<CZavuCalendarMenuButton>(kCommand, u"Date"));
    const CRect place = scaled(16, 44, 136, 72);
    toolBar.SetBarWindowPos(nullptr, place.left, place.top, place.Width(), place.Height(), SWP_NOZORDER);
    toolBar.AdjustLocations();

    page.Own<CZavuCalendarBar>().CreateControl(&page, scaled(220, 44, 460, 264), kCommand);
    page.Own<CZavuCalendarBar>().CreateControl(&page, scaled(480, 44, 720, 264), kCommand + 1, TRUE);
});

}  // namespace

}  // namespace gallery
