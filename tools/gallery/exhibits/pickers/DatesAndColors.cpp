#include "platform/app/dialogs/PropertySheet.h"
#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/Library.h"
#include "uilib/controls/pickers/colors/ColorDialog.h"
#include "uilib/controls/pickers/dates/DateTimeCtrl.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/planner/calendar/Dates.h"

namespace gallery {

namespace {

constexpr UINT kAllOptions = 0x1FF;
constexpr UINT kUsual = DATETIME_CHECKED | DATETIME_TIME24H_LOCALE;

CZavuDateTimeCtrl& AddDate(Page& page, LPCTSTR name, UINT options, int monthFormat = 0, DWORD style = 0) {
    page.Label(TextFor(page, name), 110);
    auto& field = AddThemed<CZavuDateTimeCtrl>(page, name, 270, 24, WS_TABSTOP | WS_BORDER | style);
    field.m_nMonthFormat = monthFormat;
    field.SetState(options, kAllOptions);
    field.SetDate(COleDateTime(2024, 2, 29, 14, 5, 30).m_dt);
    Invariant(field, "the date is possible", [&field] { return dates::IsValid(field.GetDate()); });
    return field;
}

void AddDates(Page& page) {
    constexpr UINT kDate = kUsual | DATETIME_DATE | DATETIME_DROPCALENDAR;
    AddDate(page, u"Everything", kDate | DATETIME_TIME | DATETIME_CHECKBOX | DATETIME_SPIN);
    AddDate(page, u"Time", DATETIME_CHECKED | DATETIME_TIME | DATETIME_SECONDS | DATETIME_TIME24H | DATETIME_SPIN);
    auto& limited = AddDate(page, u"Within 2024", kDate, 1);
    limited.SetMinDate(COleDateTime(2024, 1, 1, 0, 0, 0));
    limited.SetMaxDate(COleDateTime(2024, 12, 31, 12, 0, 0));
    Invariant(limited, "the date is within its limits",
              [&limited] { return COleDateTime(limited.GetDate()).GetYear() == 2024; });
    AddDate(page, u"Numbers", kDate | DATETIME_SPIN, 2).m_bTwoDigitYears = FALSE;
    AddDate(page, u"Not set", kDate | DATETIME_CHECKBOX).SetState(0, DATETIME_CHECKED);
    AddDate(page, u"Disabled", kDate | DATETIME_SPIN, 0, WS_DISABLED);
}

void AddSurfaces(Page& page) {
    using Picker = CZavuColorPickerCtrl;
    constexpr struct {
        Picker::Type type;
        LPCTSTR name;
        int width, height;
    } kSurfaces[] = {{Picker::HEXAGON, u"Colours", 200, 180},    {Picker::SPECTRUM, u"Spectrum", 220, 180},
                     {Picker::LUMINANCE_BAR, u"Light", 36, 180}, {Picker::PREVIEW, u"Preview", 90, 180},
                     {Picker::GREY_HEXAGONS, u"Greys", 200, 44}, {Picker::HUE_STRIP, u"Hue", 360, 24}};
    auto& pickers = page.Own<std::vector<Picker*>>();
    for (const auto& surface : kSurfaces) {
        if (surface.type == Picker::HUE_STRIP) {
            page.NextRow();
        }
        auto& picker = page.Add<Picker>(surface.name, surface.width, surface.height);
        picker.SetType(surface.type);
        picker.SetInitialColor(RGB(240, 200, 80));
        picker.SetColor(RGB(0, 128, 255));
        pickers.push_back(&picker);
        page.OnClick(picker, [&picker, &pickers] {
            for (Picker* const other : pickers) {
                if (other != &picker) {
                    other->SetColor(picker.GetColor());
                }
            }
        });
    }
    Picker::LinkHexagons(*pickers[0], *pickers[4]);
}

void ShowPickers(Page& page) {
    page.Heading(TextFor(page, u"Date and time"));
    AddDates(page);
    page.Heading(TextFor(page, u"The six colour surfaces, showing one colour"));
    AddSurfaces(page);
}

const ShownPage pickers(kLibrary, u"Dates and colours", ShowPickers);
const ShownPage mirrored(kLibrary, u"Dates and colours, mirrored", [](Page& page) {
    page.ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    ShowPickers(page);
});

const ShownWindow colorDialog(
    u"Library colour dialog",
    [](CWnd& owner) {
        const CZavuScopedValue<BOOL> themedDialogs(GlobalData().bStdDialogsUseVisualManager, TRUE);
        CZavuColorDialog(RGB(0, 128, 255), 0, &owner).DoModal();
    },
    [](HWND dialog) {
        for (CWnd* child = CWnd::FromHandle(dialog)->GetTopWindow(); child; child = child->GetNextWindow()) {
            if (auto* const sheet = dynamic_cast<CPropertySheet*>(child); sheet && sheet->GetActiveIndex() == 0) {
                return sheet->SetActivePage(1) != FALSE;
            }
        }
        return false;
    });

}  // namespace

}  // namespace gallery
