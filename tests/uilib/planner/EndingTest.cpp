// Planners whose owner removes them in the middle of what the program itself has called.

#include "platform/app/transfer/OleDataSource.h"
#include "tests/hands/User.h"
#include "tests/uilib/foundation/RemovingOwner.h"
#include "tests/uilib/planner/Appointments.h"
#include "uilib/planner/PlannerManagerCtrl.h"

namespace {

// A day planner with visits at 9 and 11 on 12 March, the first of them selected. The planner is
// held by pointer so that it can be destroyed while one of its own methods is still running.
struct Scene {
    Scene() {
        planner->Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 400, 400), &owner, 8);
        for (const int hour : {9, 11}) {
            planner->AddAppointment(new CZavuAppointment(March(12, hour), March(12, hour + 1), u"Visit"));
        }
        planner->SelectAppointment(First());
        owner.SetActiveWindow();
        user::Pump();
    }
    // Looked up anew at each call by its place among the queried appointments, so no pointer is
    // kept across a change of type, date or storage.
    CZavuAppointment* First() const { return planner->GetQueryAppointments()[0]; }
    CZavuAppointment* Second() const { return planner->GetQueryAppointments()[1]; }
    CZavuPlannerView& View() const { return *planner->GetCurrentView(); }
    CPoint PointOf(const COleDateTime& date) const { return View().GetDayRect(date).CenterPoint(); }
    // Leaves the pointer null: First, Second, View and PointOf must not be called after it.
    void Remove() { planner.reset(); }

    FixedWorld world;
    ListeningOwner owner;
    // Declared last, so it is destroyed first, while the owner that it reports to is still there.
    std::unique_ptr<CZavuPlannerManagerCtrl> planner = std::make_unique<CZavuPlannerManagerCtrl>();
};

struct SceneWithMonth : Scene {
    SceneWithMonth() {
        planner->SetType(ZAVU_PLANNER_TYPE_MONTH);
        planner->SelectAppointment(First());
    }
};

/// Both appointments are selected, and one is pressed again.
struct SceneWithSecondPress : Scene {
    // The selection of the second is added to that of the first. The press is left without its
    // release, which the test sends.
    SceneWithSecondPress() {
        planner->SelectAppointment(Second());
        View().OnLButtonDown(MK_LBUTTON, PointOf(March(12, 9)));
    }
};

/// The first appointment is being made longer.
struct SceneWithResize : Scene {
    SceneWithResize() {
        const CRect place = First()->GetVisibleDrawRect();
        // One pixel above the lower edge, where the end of the appointment is gripped. The move to
        // 14:00 leaves the resize unfinished until the test calls StopCapture.
        planner->StartCapture(CPoint(place.CenterPoint().x, place.bottom - 1));
        View().OnMouseMove(MK_LBUTTON, PointOf(March(12, 14)));
    }
};

/// Whatever ends the edit tells the owner of a new text.
struct SceneWithEditor : Scene {
    SceneWithEditor() {
        planner->GetCurrentView()->EditAppointment(First());
        // The editor is expected to have the focus now. Its text has to differ from "Visit", or
        // there would be no change to tell of.
        CWnd::GetFocus()->SetWindowText(u"typed");
    }
};

// The lambdas are calls that a program may make itself. Any message that they cause is a moment at
// which the planner may vanish, so a lambda should not use the planner after a call that tells the
// owner something.
TEST(PlannerEndingTest, TheOwnerMayRemoveItWhateverTheProgramCalls) {
    RemoveAtEachMessage<Scene>({
        [](Scene& scene) {
            // The planner takes the appointment over only when AddAppointment returns true.
            // Otherwise the unique_ptr still owns it and deletes it.
            auto added = std::make_unique<CZavuAppointment>(March(12, 14), March(12, 15), u"New");
            if (scene.planner->AddAppointment(added.get())) {
                static_cast<void>(added.release());
            }
        },
        [](Scene& scene) { scene.planner->UpdateAppointment(scene.First(), scene.First()->GetStart()); },
        [](Scene& scene) { scene.planner->RemoveSelectedAppointments(); },
        [](Scene& scene) { scene.planner->RemoveAllAppointments(); },
        [](Scene& scene) { scene.planner->QueryAppointments(); },
        [](Scene& scene) { scene.planner->SelectAppointment(scene.Second()); },
        [](Scene& scene) { scene.planner->ClearAppointmentSelection(); },
        [](Scene& scene) { scene.planner->RestoreAppointmentSelection(CZavuAppointmentList()); },
        [](Scene& scene) { scene.planner->SetType(ZAVU_PLANNER_TYPE_MONTH); },
        [](Scene& scene) { scene.planner->SetDate(March(20)); },
        [](Scene& scene) { scene.planner->SetDateInterval(March(13), March(20)); },
        [](Scene& scene) { scene.planner->GetCurrentView()->SetDate(March(20)); },
        [](Scene& scene) { scene.planner->SetStorageRTC(nullptr); },
        [](Scene& scene) { scene.planner->EditCut(); },
        [](Scene& scene) {
            // The second call goes through scene.planner again, so this relies on EditCopy leaving
            // the planner in place. What is to be interrupted is the paste.
            scene.planner->EditCopy();
            scene.planner->EditPaste();
        },
    });
    // Different ways in which an open edit ends: directly, by a new query, from the appointment
    // itself, by a press elsewhere and by a change of storage.
    RemoveAtEachMessage<SceneWithEditor>({
        [](SceneWithEditor& scene) { scene.planner->GetCurrentView()->StopEditAppointment(); },
        [](SceneWithEditor& scene) { scene.planner->QueryAppointments(); },
        [](SceneWithEditor& scene) { scene.First()->OnEndEdit(FALSE); },
        [](SceneWithEditor& scene) {
            // This is where the second appointment begins, so the press hits another one than that
            // being edited.
            const CPoint point = scene.PointOf(March(12, 11));
            scene.planner->SendMessage(WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(point.x, point.y));
        },
        [](SceneWithEditor& scene) { scene.planner->SetStorageRTC(nullptr); },
    });
}

// Goes past the message loop and calls the view's handlers directly. At 11:00 the press meets the
// second appointment, at 13:00 an empty row.
TEST(PlannerEndingTest, TheOwnerMayRemoveItWhileTheProgramPassesItMouseAndKeys) {
    RemoveAtEachMessage<Scene>({
        [](Scene& scene) { scene.View().OnLButtonDown(MK_LBUTTON, scene.PointOf(March(12, 11))); },
        [](Scene& scene) { scene.View().OnLButtonDown(MK_LBUTTON, scene.PointOf(March(12, 13))); },
        [](Scene& scene) { scene.View().OnLButtonDown(MK_LBUTTON, CPoint(200, 5)); },
        [](Scene& scene) { scene.View().OnRButtonDown(MK_RBUTTON, scene.PointOf(March(12, 11))); },
        [](Scene& scene) { scene.View().OnKeyDown(VK_RIGHT, 1, 0); },
        [](Scene& scene) { scene.View().EditAppointment(scene.First()); },
        [](Scene& scene) {
            // A drag needs a gripped appointment, so the one at nine is captured and the mouse
            // moved before StartDragDrop is called.
            scene.planner->StartCapture(scene.PointOf(March(12, 9)));
            scene.planner->SendMessage(WM_MOUSEMOVE, 0, MAKELPARAM(300, 300));
            scene.planner->StartDragDrop();
        },
    });
    RemoveAtEachMessage<SceneWithMonth>({
        [](SceneWithMonth& scene) { scene.View().OnMouseWheel(0, WHEEL_DELTA, CPoint()); },
        [](SceneWithMonth& scene) { scene.View().OnKeyDown(VK_NEXT, 1, 0); },
    });
    // The release completes the press that the scene's constructor has begun, on the appointment
    // at nine.
    RemoveAtEachMessage<SceneWithSecondPress>({
        [](SceneWithSecondPress& scene) { scene.View().OnLButtonUp(0, scene.PointOf(March(12, 9))); },
    });
    RemoveAtEachMessage<SceneWithResize>({
        [](SceneWithResize& scene) { scene.planner->StopCapture(); },
    });
}

TEST(PlannerEndingTest, TheOwnerMayRemoveItWhileTheProgramDropsSomethingOnIt) {
    // Holds the selected appointment, the one at nine, in the form in which the planner itself
    // puts it on the clipboard, ready to be dropped without a real drag.
    struct SceneWithDrag : Scene {
        SceneWithDrag() {
            CSharedFile file;
            planner->WriteSelectedAppointments(&file);
            // Detach takes the memory out of the file, which ends with this constructor, and the
            // source holds it from then on.
            source.CacheGlobalData(CZavuPlannerManagerCtrl::GetClipboardFormat(), file.Detach());
        }
        COleDataSource source;
        // Points to source and so must be declared after it: it is made later and destroyed
        // earlier.
        COleDataObject data{&source};
    };
    RemoveAtEachMessage<SceneWithDrag>({
        [](SceneWithDrag& scene) { scene.planner->OnDrop(&scene.data, DROPEFFECT_COPY, scene.PointOf(March(12, 14))); },
        [](SceneWithDrag& scene) { scene.planner->OnDropToCalendar(&scene.data, DROPEFFECT_COPY, March(14)); },
    });
}

}  // namespace
