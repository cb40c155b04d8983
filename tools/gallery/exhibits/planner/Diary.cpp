#include "tools/gallery/exhibits/planner/Diary.h"

#include <span>

#include "platform/controls/edit/EditMessages.h"
#include "tools/gallery/Hebrew.h"
#include "tools/gallery/Page.h"
#include "uilib/foundation/Messages.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/AppointmentMultiStorage.h"
#include "uilib/planner/model/AppointmentStorage.h"
#include "uilib/planner/model/Recurrence.h"
#include "uilib/planner/model/RecurrenceRules.h"
#include "uilib/themes/VisualManager.h"

namespace gallery {

namespace {

constexpr LPCTSTR kSecretary = u"gallery secretary";
constexpr int kCaretHeight = 16;

constexpr COLORREF kPlain = CLR_DEFAULT;
constexpr COLORREF kCustomer = RGB(255, 214, 165);
constexpr COLORREF kTeam = RGB(196, 220, 250);
constexpr COLORREF kPrivate = RGB(200, 234, 196);
constexpr COLORREF kTravel = RGB(222, 208, 244);
constexpr COLORREF kUrgent = RGB(255, 190, 184);

/// Days count from this week's Monday. Without hours it is all-day; they may reach into later days.
struct Entry {
    int day;
    double from;
    double to;
    LPCTSTR text;
    COLORREF color;
    int moreDays = 0;
};

constexpr Entry kOwnEntries[] = {
    {-20, 14, 16, u"Budget review", kPlain},
    {-18, 11, 12, u"Call with Northwind", kCustomer},
    {-14, 0, 0, u"Trade fair, Hanover", kTravel, 3},
    {-9, 10, 13, u"Market with Jo", kPrivate},
    {-6, 13, 14.5, u"Lunch with Priya", kPrivate},
    {-5, 10, 12, u"Design review", kTeam},
    {-3, 15, 16, u"Offer for Berglund", kCustomer},
    {0, 10, 12, u"Plan the quarter", kTeam},
    {0, 14, 15, u"Interview: support engineer", kPlain},
    {1, 0, 0, u"Auditors in the house", kUrgent, 2},
    {1, 10.5, 12.5, u"Workshop with Northwind", kCustomer},
    {1, 11.5, 13, u"Call the bank", kPlain},
    {2, 12, 13, u"Lunch with Omar", kPrivate},
    {2, 14, 17, u"Rehearse the restore of the main database", kUrgent},
    {2, 15, 16, u"Dentist", kPrivate},
    {3, 10, 11.5, u"Demo for Berglund", kCustomer},
    {3, 13, 14, u"Release notes", kPlain},
    {3, 22, 30.5, u"Night train to Vienna", kTravel},
    {4, 11, 15, u"Visit to the Vienna office", kTravel},
    {5, 0, 0, u"Mia's birthday", kPrivate},
    {5, 9.5, 11, u"Farmers' market", kPrivate},
    {5, 10.5, 12, u"Pick up the cake", kPlain},
    {5, 14, 17, u"Party in the garden", kCustomer},
    {6, 11, 13, u"Brunch", kPrivate},
    {8, 13, 14, u"Contract with Alfreds", kCustomer},
    {10, 0, 0, u"Holiday", kPrivate, 5},
    {17, 10, 12, u"Retrospective", kTeam},
    {23, 14, 15, u"Salary talks", kPlain},
};
constexpr Entry kColleaguesEntries[] = {
    {0, 9, 11, u"Customer tickets", kCustomer}, {1, 13, 16, u"Training", kTeam},   {2, 0, 0, u"At home", kPrivate},
    {2, 10, 11, u"Code review", kTeam},         {3, 9, 12, u"Migration", kUrgent}, {4, 14, 15, u"Hand-over", kPlain},
    {5, 10, 14, u"On call", kUrgent},           {6, 10, 14, u"On call", kUrgent},
};
constexpr Entry kRoomsEntries[] = {
    {0, 10, 12, u"Planning", kTeam},   {1, 10.5, 12.5, u"Northwind", kCustomer}, {2, 9, 17, u"Auditors", kUrgent},
    {3, 10, 11.5, u"Demo", kCustomer}, {4, 13, 14, u"Yoga", kPrivate},           {5, 9, 12, u"Painters", kPlain},
    {6, 9, 12, u"Painters", kPlain},
};

int Monday() {
    return dates::WeekStart(dates::Today(), 1);
}

int SecondsOf(double hours) {
    return static_cast<int>(hours * dates::kSecondsPerHour);
}

void Add(CZavuPlannerManagerCtrl& planner, std::unique_ptr<CZavuAppointment> appointment, BOOL show = FALSE) {
    if (planner.AddAppointment(appointment.get(), show, show)) {
        static_cast<void>(appointment.release());
    }
}

void AddEntries(CZavuPlannerManagerCtrl& planner, std::span<const Entry> entries) {
    for (const Entry& entry : entries) {
        const int day = Monday() + entry.day;
        auto appointment = std::make_unique<CZavuAppointment>(dates::At(day, SecondsOf(entry.from)),
                                                              dates::At(day + entry.moreDays, SecondsOf(entry.to)),
                                                              TextFor(planner, entry.text));
        appointment->SetAllDay(entry.to == 0);
        appointment->SetBackgroundColor(entry.color);
        Add(planner, std::move(appointment));
    }
}

void AddSeries(CZavuPlannerManagerCtrl& planner, CZavuRecurrenceBaseRule& rule, const Entry& entry) {
    rule.SetStartDate(dates::At(Monday() + entry.day));
    rule.SetTimeStart(dates::SpanOf(SecondsOf(entry.from)));
    rule.SetTimeFinish(dates::SpanOf(SecondsOf(entry.to)));
    rule.CorrectStart();
    auto master = std::make_unique<CZavuAppointment>();
    master->SetDescription(TextFor(planner, entry.text));
    master->SetBackgroundColor(entry.color);
    master->SetRecurrence(new CZavuRecurrence(&rule));
    Add(planner, std::move(master));
}

class Resource : public CZavuAppointmentBaseResourceInfo {
public:
    Resource(LPCTSTR name, int firstHour, int lastHour) : name_(name), firstHour_(firstHour), lastHour_(lastHour) {}

    CString GetDescription() const override { return name_; }
    COleDateTime GetWorkStart() const override { return dates::At(Monday(), SecondsOf(firstHour_)); }
    COleDateTime GetWorkEnd() const override { return dates::At(Monday(), SecondsOf(lastHour_)); }

private:
    CString name_;
    int firstHour_;
    int lastHour_;
};

/// The plain looks have them in a loud yellow. Colours that an exhibit has chosen stay.
void SoftenHours(CZavuPlannerManagerCtrl& planner) {
    constexpr COLORREF kSoft = RGB(255, 246, 205);
    const COLORREF color = planner.GetBackgroundColor();
    const COLORREF wanted = CZavuVisualManager::GetInstance()->GetPlannerDrawFlags() == 0 ? kSoft : CLR_DEFAULT;
    if (color != wanted && (color == kSoft || color == CLR_DEFAULT)) {
        planner.SetBackgroundColor(wanted);
    }
}

}  // namespace

void FillDiary(CZavuPlannerManagerCtrl& planner) {
    using Weekly = CZavuRecurrenceRuleWeekly;
    using Monthly = CZavuRecurrenceRuleMonthly;
    AddEntries(planner, kOwnEntries);

    Weekly weekly;
    weekly.SetDays(Weekly::kMonday | Weekly::kWednesday | Weekly::kFriday);
    AddSeries(planner, weekly, {-70, 9, 9.5, u"Stand-up", kTeam});
    weekly.SetDays(Weekly::kTuesday);
    weekly.SetInterval(2);
    AddSeries(planner, weekly, {-70, 17, 18.5, u"Choir", kPrivate});
    Monthly monthly;
    monthly.SetKind(Monthly::kByOrdinal);
    monthly.SetOrdinal(Monthly::kLast);
    monthly.SetDayKind(Monthly::kFriday);
    AddSeries(planner, monthly, {-70, 16, 17, u"Monthly report", kPlain});
    planner.QueryAppointments();
}

void Dress(CZavuPlannerManagerCtrl& planner) {
    SoftenHours(planner);
    for (CScrollBar* const bar : {planner.GetScrollBarCtrl(SB_VERT), planner.GetHeaderScrollBarCtrl(SB_VERT)}) {
        static_cast<CZavuScrollBar*>(bar)->SetVisualStyle(CZavuScrollBar::StyleLook);
    }
}

void FillTeamDiaries(CZavuPlannerManagerCtrl& planner) {
    planner.SetStorageRTC(RUNTIME_CLASS(CZavuAppointmentMultiStorage));
    CZavuAppointmentBaseMultiStorage& team = *planner.GetMultiStorage();
    team.AddResource(1, new CZavuAppointmentStorage, new Resource(u"Anna", 9, 18));
    team.AddResource(2, new CZavuAppointmentStorage, new Resource(u"Ben", 8, 15));
    team.AddResource(3, new CZavuAppointmentStorage, new Resource(u"Blue room", 8, 20));
    team.SetCurrentResourceID(3);
    AddEntries(planner, kRoomsEntries);
    team.SetCurrentResourceID(2);
    AddEntries(planner, kColleaguesEntries);
    team.SetCurrentResourceID(1);
    FillDiary(planner);
}

// ---- the owner ----

Secretary::Secretary(CZavuPlannerManagerCtrl& planner, CWnd* report)
    : planner_(planner),
      report_(report),
      window_(planner),
      plannersOwn_(reinterpret_cast<WNDPROC>(::GetWindowLongPtr(planner, GWLP_WNDPROC))) {
    Create(nullptr, nullptr, WS_CHILD, CRect(), planner.GetParent(), 0);
    planner.SetNotifyWindow(this);
    ::SetProp(window_, kSecretary, this);
    ::SetWindowLongPtr(window_, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(PlannerProcedure));
    CZavuVisualManager::AddWindow(window_);
}

Secretary::~Secretary() {
    CZavuVisualManager::RemoveWindow(window_);
    if (::IsWindow(window_)) {
        ::SetWindowLongPtr(window_, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(plannersOwn_));
        ::RemoveProp(window_, kSecretary);
    }
    DestroyWindow();
}

void Secretary::Link(CZavuCalendar& calendar) {
    calendar.SetOwner(this);
    planner_.SetCalendar(&calendar);
}

LRESULT Secretary::Answer(UINT question, const CZavuAppointment& appointment) {
    const LPCTSTR what = refuses_                                      ? u"Refused: "
                         : question == ZAVU_PLANNER_ADD_APPOINTMENT    ? u"Added: "
                         : question == ZAVU_PLANNER_REMOVE_APPOINTMENT ? u"Removed: "
                                                                       : u"Changed: ";
    if (report_ && report_->m_hWnd) {
        report_->SetWindowText(what + appointment.GetAccValue());
    }
    return refuses_ ? -1 : 0;
}

LRESULT Secretary::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == ZAVU_PLANNER_ADD_APPOINTMENT || message == ZAVU_PLANNER_BEFORE_UPDATE_APPOINTMENT ||
        message == ZAVU_PLANNER_REMOVE_APPOINTMENT) {
        return Answer(message, *reinterpret_cast<const CZavuAppointment*>(lParam));
    }
    if (message == ZAVU_PLANNER_LBUTTONDBLCLK) {
        AddOrEdit();
    } else if (message == ZAVU_PLANNER_KEYDOWN) {
        OnKey(wParam);
    } else if (message == ROVA_CALENDAR_ON_SELCHANGED) {
        FollowCalendar();
    }
    return CWnd::WindowProc(message, wParam, lParam);
}

void Secretary::AddOrEdit() {
    const bool isNew = !planner_.GetSelectedAppointment();
    if (isNew) {
        const auto [first, last] = std::minmax({planner_.GetSelectionStart(), planner_.GetSelectionEnd()});
        const bool hasTime = IsDayLike(planner_.GetType());
        auto made = std::make_unique<CZavuAppointment>(first, hasTime ? dates::AddSeconds(last, 1) : last, u"New");
        made->SetAllDay(!hasTime);
        const CZavuAppointmentPtr stored(made.get());
        Add(planner_, std::move(made), TRUE);
        planner_.SelectAppointment(stored);
    }
    if (CZavuAppointment* const selected = planner_.GetSelectedAppointment()) {
        planner_.GetCurrentView()->EditAppointment(selected);
        if (isNew) {
            ::SendMessage(::GetFocus(), EM_SETSEL, 0, -1);
        }
    }
}

LRESULT Secretary::PlannerProcedure(HWND planner, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* const secretary = static_cast<Secretary*>(::GetProp(planner, kSecretary));
    const WNDPROC own = secretary->plannersOwn_;
    if (message == WM_CHAR) {
        secretary->AddTyped(wParam);
        return 0;
    }
    if (message == WM_KILLFOCUS) {
        ::DestroyCaret();
    } else if (message == ROVA_CHANGEVISUALMANAGER) {
        SoftenHours(secretary->planner_);
    }
    const LRESULT result = ::CallWindowProc(own, planner, message, wParam, lParam);
    if (message == WM_GETDLGCODE) {
        return result | DLGC_WANTCHARS;
    }
    const bool maySelect = message == WM_SETFOCUS || message == WM_KEYDOWN || message == WM_LBUTTONDOWN ||
                           message == WM_LBUTTONUP || message == WM_VSCROLL || message == WM_MOUSEWHEEL;
    if (maySelect && ::GetFocus() == planner) {
        secretary->PlaceCaret();
    }
    return result;
}

void Secretary::PlaceCaret() {
    const CRect place = planner_.GetCurrentView()->GetDayRect(planner_.GetSelectionStart());
    ::CreateCaret(window_, nullptr, 1, Page::Scaled(kCaretHeight));
    ::SetCaretPos(place.left, place.top);
}

/// What is typed where nothing is selected becomes the text of a new appointment.
void Secretary::AddTyped(WPARAM character) {
    if (character > u' ' && !planner_.GetSelectedAppointment()) {
        AddOrEdit();
        // Nothing is being edited where the planner refused a new one.
        if (const HWND editor = ::GetFocus(); editor != window_) {
            ::SendMessage(editor, WM_CHAR, character, 1);
        }
    }
}

void Secretary::OnKey(WPARAM key) {
    const bool withControl = ::GetKeyState(VK_CONTROL) < 0;
    if (key == VK_RETURN || key == VK_F2) {
        AddOrEdit();
    } else if (key == VK_DELETE) {
        planner_.RemoveSelectedAppointments();
    } else if (withControl && key == 'X') {
        planner_.EditCut();
    } else if (withControl && key == 'C') {
        planner_.EditCopy();
    } else if (withControl && key == 'V') {
        planner_.EditPaste();
    } else if (withControl && (key == VK_ADD || key == VK_OEM_PLUS)) {
        Lengthen(1);
    } else if (withControl && (key == VK_SUBTRACT || key == VK_OEM_MINUS)) {
        Lengthen(-1);
    }
}

void Secretary::Lengthen(int steps) {
    const CZavuAppointmentPtr appointment = planner_.GetSelectedAppointment();
    if (!appointment) {
        return;
    }
    const COleDateTime start = appointment->GetStart();
    const COleDateTime finish = appointment->GetFinish();
    const int seconds = appointment->IsLong() ? dates::kSecondsPerDay
                                              : GetTimeScaleMinutes(planner_.GetTimeScale()) * dates::kSecondsPerMinute;
    const BOOL wasException = appointment->IsRecurrenceException();
    appointment->SetInterval(start, std::max(start, dates::AddSeconds(finish, steps * seconds)));
    appointment->SetRecurrenceException(TRUE);
    if (!planner_.UpdateAppointment(appointment, start, FALSE) && appointment) {
        appointment->SetInterval(start, finish);
        appointment->SetRecurrenceException(wasException);
    }
}

void Secretary::FollowCalendar() {
    CList<DATE> days;
    if (const CZavuCalendar* const calendar = planner_.GetCalendar()) {
        calendar->GetSelectedDates(days);
    }
    if (!days.IsEmpty()) {
        const auto [first, last] = std::ranges::minmax(days);
        planner_.SetDateInterval(first, last);
    }
}

}  // namespace gallery
