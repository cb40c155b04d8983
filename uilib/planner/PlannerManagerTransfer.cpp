// How appointments leave and enter a planner: the clipboard, and drags.
//
// No original is removed before its copy is safe, and none that was not written.

#include <algorithm>

#include "platform/app/dialogs/MessageBox.h"
#include "platform/app/transfer/OleDataSource.h"
#include "platform/base/files/MemoryFile.h"
#include "platform/windows/transfer/Clipboard.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/res/resource.h"

namespace {

// Compares for exact equality, so a combined mask fails: DROPEFFECT_COPY | DROPEFFECT_MOVE is 3
// and gives false, as do DROPEFFECT_NONE and DROPEFFECT_LINK.
bool IsMoveOrCopy(DROPEFFECT effect) {
    return effect == DROPEFFECT_MOVE || effect == DROPEFFECT_COPY;
}

constexpr UINT kInternalErrorText = 16008;

// AfxMessageBox runs its own message loop, so windows can be destroyed before this returns. Call
// it when nothing more has to be done with the planner's members.
void Tell(UINT textId) {
    AfxMessageBox(LibraryString(textId));
}

/// Which text tells the user what did not arrive. 0: all did that the owner wanted.
UINT FindLossText(const CZavuReceivedAppointments& received, bool isAnyTaken) {
    // An empty list counts as a loss even if it was read whole. If three of five could be read and
    // were stored, the text is the one for some damaged; a whole list that the owner refused gives
    // 0.
    const bool isWhole = received.isWhole && !received.items.empty();
    return isWhole ? 0 : isAnyTaken ? IDS_ZAVU_PLANNER_SOME_DAMAGED : IDS_ZAVU_PLANNER_DAMAGED;
}

/// Runs a clipboard command; what it throws is told to the user.
template <class Command>
bool RunGuarded(Command command) {
    // Only std::exception and what derives from it is caught here; anything else passes on to the
    // caller. False can therefore mean a plain failure or one that has already been told.
    try {
        return command();
    } catch (const std::exception&) {
        Tell(kInternalErrorText);
        return false;
    }
}

/// Takes the block over, whatever the outcome.
bool PutOnClipboard(UINT format, HGLOBAL block) {
    // On success the system owns the block and it must not be freed here. On failure it still
    // belongs to this process, so it is freed.
    const bool isTaken = ::SetClipboardData(format, block) != nullptr;
    if (!isTaken && block) {
        ::GlobalFree(block);
    }
    return isTaken;
}

}  // namespace

/// Ends a change operation however its code is left.
class CZavuPlannerManagerCtrl::ChangeScope {
public:
    // A nested drop just asks the owner, where an answer of 0 allows it, and leaves the planner's
    // current operation, the drag, in place. Any other operation goes through SetChangeOperation.
    ChangeScope(CZavuPlannerManagerCtrl& planner, ZAVU_PLANNER_CHANGE_OPERATION operation)
        : m_pPlanner(&planner),
          // The drop of the planner's own drag lies inside the operation of that drag.
          m_bNested(operation == ZAVU_PLANNER_CHANGE_OPERATION_DROP && planner.m_bDragDrop),
          m_bAllowed(m_bNested ? planner.Notify(ZAVU_PLANNER_BEGIN_CHANGE_OPERATION, operation) == 0
                               : planner.SetChangeOperation(operation)) {}
    ~ChangeScope() {
        // A refused operation never began, so no end is announced. The weak pointer is empty if
        // the planner was destroyed meanwhile, which can happen in the message loop of a drag.
        if (!m_bAllowed || !m_pPlanner) {
            return;
        }
        if (m_bNested) {
            m_pPlanner->Notify(ZAVU_PLANNER_END_CHANGE_OPERATION, ZAVU_PLANNER_CHANGE_OPERATION_DROP, m_bResult);
        } else {
            m_pPlanner->SetChangeOperation(ZAVU_PLANNER_CHANGE_OPERATION_NONE, m_bResult);
        }
    }
    // A copy would announce the end of the same operation a second time.
    ChangeScope(const ChangeScope&) = delete;
    ChangeScope& operator=(const ChangeScope&) = delete;

    bool IsAllowed() const { return m_bAllowed; }
    // Hands the value back so that it can be recorded and tested in one condition. Without a call
    // the result stays false, so an early return is reported as a failure.
    bool SetResult(bool result) { return m_bResult = result; }

private:
    CZavuWeakPtr<CZavuPlannerManagerCtrl> m_pPlanner;
    // Must stay declared before m_bAllowed: members are initialised in this order, and the
    // initialiser of m_bAllowed reads m_bNested.
    bool m_bNested;
    bool m_bAllowed;
    bool m_bResult = false;
};

CLIPFORMAT CZavuPlannerManagerCtrl::GetClipboardFormat() {
    // Registered once, on the first call. Windows returns the same number for the same name in
    // every process of the session, which lets planners in different programs exchange data.
    static const auto format = static_cast<CLIPFORMAT>(::RegisterClipboardFormat(GetClipboardFormatName()));
    return format;
}

BOOL CZavuPlannerManagerCtrl::IsPlannerDataAvailable(const COleDataObject* data) {
    return data && data->IsDataAvailable(GetClipboardFormat());
}

// ---- what leaves ----

BOOL CZavuPlannerManagerCtrl::WriteSelectedAppointments(CFile* file) const {
    // Passes on the whole selection without asking CanTransfer here. Its order is the one
    // CopyableSelection walks too, and MoveDropped relies on that when it pairs copies with
    // originals by position.
    CZavuAppointmentArray selected;
    for (CZavuAppointment* const appointment : m_lsSelectedApps) {
        selected.Add(appointment);
    }
    return WriteAppointmentsToFile(file, selected);
}

// Keeps resource, series and date beside the pointer, so that an occurrence can be found again if
// its object has been replaced. A series of 0 marks an appointment that can be found by its
// pointer alone.
CZavuPlannerManagerCtrl::Original CZavuPlannerManagerCtrl::OriginalOf(CZavuAppointment& appointment) {
    return {&appointment, appointment.GetResourceID(),
            appointment.IsRecurrenceClone() ? appointment.GetRecurrenceID() : 0, appointment.GetRecurrenceDate()};
}

/// In the order in which they are written.
std::vector<CZavuPlannerManagerCtrl::Original> CZavuPlannerManagerCtrl::CopyableSelection() const {
    std::vector<Original> originals;
    for (CZavuAppointment* const appointment : m_lsSelectedApps) {
        if (CanTransfer(*appointment)) {
            originals.push_back(OriginalOf(*appointment));
        }
    }
    return originals;
}

CZavuAppointment* CZavuPlannerManagerCtrl::Find(const Original& original) const {
    // A live pointer is returned at once. For a plain appointment whose object is gone this
    // returns null, since there is no key to search with.
    if (original.appointment || original.series == 0) {
        return original.appointment;
    }
    // All three parts must match, because occurrences of one series share its ID: for series 7 on
    // 3 March, the one on 4 March must not be taken.
    const auto found = std::ranges::find_if(m_arQueryApps, [&](const CZavuAppointment* other) {
        return other->GetRecurrenceID() == original.series && other->GetResourceID() == original.resource &&
               other->GetRecurrenceDate() == original.date;
    });
    return found == m_arQueryApps.end() ? nullptr : *found;
}

void CZavuPlannerManagerCtrl::RemoveOriginals(const std::vector<Original>& originals) {
    // Each original is looked up just before its own removal, not all in advance, since removing
    // one may replace or destroy the objects of others.
    for (const Original& original : originals) {
        RemoveAppointments({Find(original)});
    }
    ShowChanges(TRUE, TRUE);
}

/// True: the storage has taken it, and the pointer is empty.
bool CZavuPlannerManagerCtrl::Store(std::unique_ptr<CZavuAppointment>& appointment) {
    // Watches whether the object outlives the call. If the storage took it, or it was destroyed on
    // the way, the unique_ptr must let go or it would be deleted twice. If it was refused and
    // still lives, the caller keeps ownership.
    const CZavuAppointmentPtr alive(appointment.get());
    const bool isStored = AddAppointment(appointment.get(), FALSE, FALSE);
    if (isStored || !alive) {
        static_cast<void>(appointment.release());
    }
    return isStored;
}

// ---- the clipboard ----

BOOL CZavuPlannerManagerCtrl::IsEditCopyEnabled() const {
    // With the in-place editor open the command belongs to the editor, so the selected
    // appointments don't matter.
    return GetDlgItem(CZavuAppointment::kEditorId) || !CopyableSelection().empty();
}

BOOL CZavuPlannerManagerCtrl::IsEditCutEnabled() const {
    return !m_bReadOnly && IsEditCopyEnabled();
}

BOOL CZavuPlannerManagerCtrl::IsEditPasteEnabled() const {
    // The open editor needs text, the planner its own format. Windows derives CF_TEXT from
    // CF_UNICODETEXT, so Unicode text on the clipboard enables pasting into the editor as well.
    return !m_bReadOnly &&
           ::IsClipboardFormatAvailable(GetDlgItem(CZavuAppointment::kEditorId) ? CF_TEXT : GetClipboardFormat());
}

bool CZavuPlannerManagerCtrl::PassToEditor(UINT message) {
    // True means that an editor was there, not that it did anything with the message. The callers
    // then stop and return FALSE, leaving the appointments alone.
    const CWnd* const editor = GetDlgItem(CZavuAppointment::kEditorId);
    if (editor) {
        editor->SendMessage(message);
    }
    return editor != nullptr;
}

bool CZavuPlannerManagerCtrl::WriteClipboard() {
    // Both blocks are built before the clipboard is opened, so a failure while writing leaves its
    // former contents in place.
    CSharedFile appointments;
    if (!WriteSelectedAppointments(&appointments)) {
        return false;
    }
    CString text;
    for (const Original& original : CopyableSelection()) {
        // The line break goes only between two non-empty texts: "A", "" and "B" become "A\r\nB",
        // with no blank line.
        const CString line = original.appointment->GetClipboardText();
        text += text.IsEmpty() || line.IsEmpty() ? line : u"\r\n" + line;
    }
    CSharedFile characters;
    // The extra character is the terminating null that CF_UNICODETEXT requires: "AB" is written as
    // (2 + 1) * 2 = 6 bytes.
    characters.Write(text.GetString(), static_cast<UINT>((text.GetLength() + 1) * sizeof(WCHAR)));

    if (!::OpenClipboard(m_hWnd)) {
        return false;
    }
    // Emptying makes this window the clipboard's owner and has to come before any data is set. If
    // it fails, Detach isn't evaluated and the block stays with its file object.
    const bool isSet = ::EmptyClipboard() && PutOnClipboard(GetClipboardFormat(), appointments.Detach());
    // The planner's own format decides the result. The text is an extra for other programs, and
    // its failure isn't reported.
    if (isSet) {
        PutOnClipboard(CF_UNICODETEXT, text.IsEmpty() ? nullptr : characters.Detach());
    }
    ::CloseClipboard();
    return isSet;
}

BOOL CZavuPlannerManagerCtrl::EditCopy() {
    return !PassToEditor(WM_COPY) && IsEditCopyEnabled() && RunGuarded([this] { return WriteClipboard(); });
}

BOOL CZavuPlannerManagerCtrl::EditCut() {
    if (PassToEditor(WM_CUT) || !IsEditCutEnabled()) {
        return FALSE;
    }
    ChangeScope change(*this, ZAVU_PLANNER_CHANGE_OPERATION_CUT);
    // Listed before the copy is made, so that what is removed afterwards doesn't depend on what
    // the selection has become by then.
    const std::vector<Original> originals = CopyableSelection();
    // The originals are removed only after EditCopy has succeeded; otherwise the scope reports a
    // failed cut and the appointments stay.
    if (!change.IsAllowed() || !change.SetResult(EditCopy())) {
        return FALSE;
    }
    RemoveOriginals(originals);
    return TRUE;
}

BOOL CZavuPlannerManagerCtrl::EditPaste(const COleDateTime& target) {
    if (PassToEditor(WM_PASTE) || !IsEditPasteEnabled()) {
        return FALSE;
    }
    ChangeScope change(*this, ZAVU_PLANNER_CHANGE_OPERATION_PASTE);
    return change.IsAllowed() && change.SetResult(RunGuarded([&] {
        COleDataObject clipboard;
        const std::unique_ptr<CFile> file(clipboard.AttachClipboard() ? clipboard.GetFileData(GetClipboardFormat())
                                                                      : nullptr);
        // Without a target the earlier edge of the selection is used, whichever way it was drawn:
        // from 14:00 back to 10:00 gives 10:00.
        return PasteAppointments(file.get(),
                                 dates::IsSet(target) ? target : std::min(GetSelectionStart(), GetSelectionEnd()));
    }));
}

BOOL CZavuPlannerManagerCtrl::PasteAppointments(CFile* file, const COleDateTime& target) {
    CZavuReceivedAppointments pasted(file, View().GetMinimumSpan(), target);
    std::optional<Interval> last;
    const auto store = [&] {
        try {
            // No resource is prescribed, and one refused appointment doesn't undo the others.
            AddDropped(pasted, 0, false, last);
        } catch (const std::exception&) {
            ShowChanges(TRUE, TRUE);  // what the storage took before it failed stays
            throw;
        }
        if (last && !m_bDragDrop) {
            ShowChanges(TRUE, TRUE);
        }
        // True even if nothing was stored, so that FindLossText gets to judge the outcome. False
        // arises only from an exception, which RunGuarded has already told, and so the user sees
        // one message at most.
        return true;
    };
    if (const UINT problem = RunGuarded(store) ? FindLossText(pasted, last.has_value()) : 0) {
        Tell(problem);
    }
    // One stored appointment is enough for TRUE, even if a later one failed.
    return last.has_value();
}

// ---- the planner as the source of a drag ----

BOOL CZavuPlannerManagerCtrl::NeedStartDragDrop() const {
    // The rectangle is centred on the point of the press. With a drag width of 4 and a press at x
    // = 100 it covers 98 to 101, since PtInRect excludes the right edge; 102 starts a drag.
    const CSize size(::GetSystemMetrics(SM_CXDRAG), ::GetSystemMetrics(SM_CYDRAG));
    const CRect still(m_ptCaptureStart - CSize(size.cx / 2, size.cy / 2), size);
    return !m_bDragDrop && m_pCurrentView && m_pCurrentView->CanStartDragDrop() && !m_lsSelectedApps.IsEmpty() &&
           !still.PtInRect(m_ptCaptureCurrent);
}

void CZavuPlannerManagerCtrl::StartDragDrop() {
    if (!NeedStartDragDrop()) {
        return;
    }
    // Whatever comes of it, the owner is asked once for this press.
    StopCapture();
    {
        ChangeScope change(*this, ZAVU_PLANNER_CHANGE_OPERATION_DRAG);
        CSharedFile file;
        // Leaving here needs no cleanup, because m_bDragDrop and m_Dragged aren't set yet.
        if (!change.IsAllowed() || !RunGuarded([&] { return WriteSelectedAppointments(&file); })) {
            return;
        }
        COleDataSource source;
        // The data source takes over the detached memory block and frees it.
        source.CacheGlobalData(GetClipboardFormat(), file.Detach());
        // MoveDropped takes this list if the drop lands in this planner. The flag set next tells
        // the drop code that the data comes from here.
        m_Dragged = CopyableSelection();
        m_bDragDrop = true;
        m_DropEffect = DROPEFFECT_NONE;
        CZavuPlannerView& view = View();
        view.StartCapture();
        // An empty start rectangle lets DoDragDrop begin without waiting for more movement;
        // NeedStartDragDrop has already tested the distance.
        const CRect atOnce;
        // The planner may go while its appointments are dragged; the drag needs its source until the end.
        const CZavuWeakPtr<CZavuPlannerManagerCtrl> self(this);
        const std::shared_ptr<CZavuPlannerDropSource> dropSource = m_pDropSource;
        // Returns only when the drag is over. OnDrop of this same planner can run inside the call.
        // A move is offered only if the originals may be removed.
        const DROPEFFECT effect = source.DoDragDrop(
            DROPEFFECT_COPY | DROPEFFECT_SCROLL | (m_bReadOnly ? 0 : DROPEFFECT_MOVE), &atOnce, dropSource.get());
        // No member may be touched once the planner is gone. The change scope checks its own weak
        // pointer.
        if (!self) {
            return;
        }
        view.StopCapture();
        OnDragLeave();
        StopDragDrop();

        // After a move within the planner MoveDropped has emptied the list, so nothing is removed
        // twice. It is still filled after a move to another target, and then the originals go
        // here. A copy or a cancelled drag just discards it.
        if (const std::vector<Original> dragged = std::exchange(m_Dragged, {});
            effect == DROPEFFECT_MOVE && !dragged.empty()) {
            RemoveOriginals(dragged);
        }
        if (change.SetResult(IsMoveOrCopy(effect))) {
            Notify(ZAVU_PLANNER_DRAG_APPOINTMENTS, effect);
        }
    }
    // Comes after the inner block, so the owner hears the end of the drag operation first. A
    // cancelled drag gets here too.
    Post(ZAVU_PLANNER_UPDATED_ALL_APPOINTMENTS);
}

void CZavuPlannerManagerCtrl::StopDragDrop() {
    // The exchange makes a second call do nothing.
    if (std::exchange(m_bDragDrop, false)) {
        m_pDropSource->Empty();
        m_DropEffect = DROPEFFECT_NONE;
    }
}

// ---- the planner as the target ----

DROPEFFECT CZavuPlannerManagerCtrl::OnDragEnter(COleDataObject* data, DWORD keyState, CPoint point) {
    return OnDragOver(data, keyState, point);
}

DROPEFFECT CZavuPlannerManagerCtrl::OnDragOver(COleDataObject* data, DWORD keyState, CPoint point) {
    if (m_bReadOnly) {
        return DROPEFFECT_NONE;
    }
    // Remembered so that OnDragLeave can tell whether there is drag feedback to clear.
    m_DropEffect = View().OnDragOver(data, keyState, point);
    // OLE calls this repeatedly while the mouse is over the window, so the display is refreshed
    // only after a change.
    if (View().HasDragChanged()) {
        ShowChanges(FALSE, TRUE);
    }
    return m_DropEffect;
}

void CZavuPlannerManagerCtrl::OnDragLeave() {
    if (std::exchange(m_DropEffect, DROPEFFECT_NONE) != DROPEFFECT_NONE || View().HasDragAppointments()) {
        View().ClearDragAppointments();
        ShowChanges(FALSE, TRUE);
    }
}

BOOL CZavuPlannerManagerCtrl::OnDrop(COleDataObject* data, DROPEFFECT effect, CPoint point) {
    CZavuPlannerView& view = View();
    view.TrackDrag(point);
    // A move that ends where it began counts as cancelled. A copy to the same place goes on and
    // produces a second appointment.
    const bool isBackHome = m_bDragDrop && effect == DROPEFFECT_MOVE && view.IsCaptureMatched();
    if (isBackHome || !IsPlannerDataAvailable(data) || view.HitTestDrag(0, point) == DROPEFFECT_NONE) {
        OnDragLeave();
        return FALSE;
    }
    // Resource and day are read before RunDrop, because TakeDrop starts by clearing the view's
    // drag state.
    const UINT resource = view.GetResourceFromPoint(point);
    const COleDateTime day = view.GetCaptureCurrent();
    return RunDrop(view.ReadDraggedAppointments(data), effect, day, view.IsDragWithinResource() ? 0 : resource,
                   [&](const Interval& last) {
                       View().SelectInterval(last.first, last.second);
                       WatchDate([&] { View().SetCurrentDay(day); });
                       View().SetCurrentResourceID(resource, TRUE, TRUE);
                       Redraw();
                       Post(ZAVU_PLANNER_UPDATED_ALL_APPOINTMENTS);
                   });
}

BOOL CZavuPlannerManagerCtrl::OnDropToCalendar(COleDataObject* data, DROPEFFECT effect, const COleDateTime& day) {
    // Without data or a valid day no file is opened.
    const std::unique_ptr<CFile> file(data && dates::IsSet(day) ? data->GetFileData(GetClipboardFormat()) : nullptr);
    return RunDrop({file.get(), dates::SpanOf(dates::kSecondsPerDay), day}, effect, day, 0, [&](const Interval&) {
        SetDate(day);
        Notify(ZAVU_PLANNER_UPDATED_ALL_APPOINTMENTS);
    });
}

/// A resource of 0: the planner's own appointments keep theirs, others get the current one.
BOOL CZavuPlannerManagerCtrl::RunDrop(CZavuReceivedAppointments dropped, DROPEFFECT effect, const COleDateTime& date,
                                      UINT resource, const std::function<void(const Interval& last)>& show) {
    // The text is only collected during TakeDrop and shown after it, when the change operation has
    // ended and m_dtDrop is restored.
    UINT problem = 0;
    const BOOL isTaken = TakeDrop(dropped, effect, date, resource, show, problem);
    if (problem != 0) {
        Tell(problem);  // last: the planner may be gone when the user has read it
    }
    return isTaken;
}

/// `problem` becomes the text that tells of one. What a storage took before it failed stays stored, and is shown and
/// told of.
BOOL CZavuPlannerManagerCtrl::TakeDrop(CZavuReceivedAppointments& dropped, DROPEFFECT effect, const COleDateTime& date,
                                       UINT resource, const std::function<void(const Interval& last)>& show,
                                       UINT& problem) {
    const CZavuScopedValue dropDate(m_dtDrop, date);
    // Comes before the tests, so that a refused drop leaves no drag feedback behind either.
    OnDragLeave();
    if (m_bReadOnly || !IsMoveOrCopy(effect)) {
        return FALSE;
    }
    ChangeScope change(*this, ZAVU_PLANNER_CHANGE_OPERATION_DROP);
    if (!change.IsAllowed()) {
        return FALSE;
    }
    std::optional<Interval> last;
    try {
        // A move from elsewhere is all or none, because its source removes all its originals after
        // a successful move and a partial one would lose appointments. A copy may be partial.
        if (effect == DROPEFFECT_MOVE && m_bDragDrop) {
            MoveDropped(dropped, resource, last);
        } else {
            AddDropped(dropped, resource, effect == DROPEFFECT_MOVE, last);
        }
        problem = FindLossText(dropped, last.has_value());
    } catch (const std::exception&) {
        problem = kInternalErrorText;
    }
    // Needed after an exception too, since some appointments may have been stored before it.
    ShowChanges(TRUE, TRUE);
    if (!change.SetResult(last.has_value())) {
        return FALSE;
    }
    show(*last);
    Notify(ZAVU_PLANNER_DROP_APPOINTMENTS);
    return TRUE;
}

/// Within the planner. To the owner each is an update, not an addition and a removal. `last` as in `AddDropped`.
void CZavuPlannerManagerCtrl::MoveDropped(CZavuReceivedAppointments& dropped, UINT resource,
                                          std::optional<Interval>& last) {
    // Taking the list also keeps StartDragDrop from removing these originals again.
    const std::vector<Original> originals = std::exchange(m_Dragged, {});
    // Copies and originals are paired by position. If three were dragged and two could be read,
    // the pairs are unknown, so nothing is moved and the drop fails.
    if (originals.size() != dropped.items.size()) {
        return;
    }
    auto original = originals.begin();
    for (std::unique_ptr<CZavuAppointment>& moved : dropped.items) {
        // Advances before any `continue` below, so that a skipped appointment doesn't shift the
        // pairs after it.
        const Original& from = *original++;
        // Within its resource an occurrence stays in its series, as an exception, and so has no original to remove.
        const bool staysInSeries = moved->IsRecurrenceClone() && (resource == 0 || resource == from.resource);
        if (moved->IsRecurrenceClone() && !staysInSeries) {
            moved->RemoveRecurrence();
        }
        moved->SetResourceID(resource != 0 ? resource : from.resource);
        // A nonzero answer refuses this one alone: its original stays and the loop goes on.
        if (Notify(ZAVU_PLANNER_BEFORE_UPDATE_APPOINTMENT, 0, moved.get()) != 0) {
            continue;
        }
        // Pointer and interval are taken now because Store empties `moved` on success.
        const CZavuAppointmentPtr stored(moved.get());
        const Interval interval(moved->GetStart(), moved->GetStart() + moved->GetDuration());
        {
            // The owner must not hear of the addition and removal inside this block. The block
            // ends before the update is sent below.
            const CZavuScopedValue quiet(m_bNotifyParent, false);
            if (!Store(moved)) {
                continue;
            }
            last = interval;
            // The old appointment goes only after the new one is stored, so a refusal loses
            // nothing.
            if (CZavuAppointment* const old = staysInSeries ? nullptr : Find(from)) {
                RemoveFromStorage(old);
            }
            DropSelection();
        }
        Notify(ZAVU_PLANNER_UPDATE_APPOINTMENT, 0, stored.Get());
    }
}

/// As new appointments; an occurrence leaves its series. `last` becomes the interval of the last one that is stored,
/// also when the storage fails after it.
void CZavuPlannerManagerCtrl::AddDropped(CZavuReceivedAppointments& dropped, UINT resource, bool allOrNone,
                                         std::optional<Interval>& last) {
    // Weak pointers, as the storage owns the appointments by then and some may vanish before they
    // are taken back.
    std::vector<CZavuAppointmentPtr> stored;
    const auto takeBack = [&] {
        last.reset();
        for (const CZavuAppointmentPtr& appointment : stored) {
            // The owner has heard of each, and so hears of this too; but it cannot keep them.
            if (appointment) {
                Notify(ZAVU_PLANNER_REMOVE_APPOINTMENT, 0, appointment.Get());
            }
            // Tested again, because the owner may have destroyed it while handling the message.
            if (appointment) {
                RemoveFromStorage(appointment);
            }
        }
    };
    try {
        for (std::unique_ptr<CZavuAppointment>& appointment : dropped.items) {
            if (appointment->IsRecurrenceClone()) {
                appointment->RemoveRecurrence();
            }
            appointment->SetResourceID(resource == 0 && m_bDragDrop ? appointment->GetResourceID() : resource);
            const CZavuAppointmentPtr added(appointment.get());
            const Interval interval(appointment->GetStart(), appointment->GetStart() + appointment->GetDuration());
            // If all are required and some couldn't be read, nothing is stored at all. If the
            // fifth of five is refused, the four before it are taken back and `last` is empty, so
            // the drop fails.
            if ((dropped.isWhole || !allOrNone) && Store(appointment)) {
                stored.push_back(added);
                last = interval;
            } else if (allOrNone) {
                takeBack();
                return;
            }
        }
    } catch (const std::exception&) {
        // A partial addition keeps what was stored. Either way the exception goes on, and the
        // caller picks the text for the user.
        if (allOrNone) {
            takeBack();
        }
        throw;
    }
}
