// Planners whose owner removes them in the middle of what the program itself has called.

#include "tests/uilib/foundation/RemovingOwner.h"
#include "tests/uilib/planner/Appointments.h"
#include "uilib/planner/PlannerManagerCtrl.h"

namespace {

struct Scene {
    Scene() {
        planner->Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 400, 400), &owner, 8);
        for (const int hour : {9, 11}) {
            planner->AddAppointment(new CZavuAppointment(March(12, hour), March(12, hour + 1), u"Visit"));
        }
        planner->SelectAppointment(First());
        owner.SetActiveWindow();
        Pump();
    }
    CZavuAppointment* First() const { return planner->GetQueryAppointments()[0]; }
    CZavuAppointment* Second() const { return planner->GetQueryAppointments()[1]; }
    void Remove() { planner.reset(); }

    FixedWorld world;
    ListeningOwner owner;
    std::unique_ptr<CZavuPlannerManagerCtrl> planner = std::make_unique<CZavuPlannerManagerCtrl>();
};

/// Whatever ends the edit tells the owner of a new text.
struct SceneWithEditor : Scene {
    SceneWithEditor() {
        planner->GetCurrentView()->EditAppointment(First());
        CWnd::GetFocus()->SetWindowText(u"typed");
    }
};

TEST(PlannerEndingTest, TheOwnerMayRemoveItWhateverTheProgramCalls) {
    RemoveAtEachMessage<Scene>({
        [](Scene& scene) {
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
            scene.planner->EditCopy();
            scene.planner->EditPaste();
        },
    });
    RemoveAtEachMessage<SceneWithEditor>({
        [](SceneWithEditor& scene) { scene.planner->GetCurrentView()->StopEditAppointment(); },
        [](SceneWithEditor& scene) { scene.planner->SetTimeScale(ZAVU_PLANNER_TIME_SCALE_15); },
    });
}

}  // namespace
