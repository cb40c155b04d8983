// Lists whose owner removes them in the middle of what the program itself has called.

#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "tests/hands/User.h"
#include "tests/uilib/foundation/RemovingOwner.h"
#include "uilib/controls/lists/CheckListBox.h"
#include "uilib/controls/lists/EditListBox.h"

namespace {

constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_TABSTOP;
constexpr RECT kPlace = {10, 10, 210, 160};
constexpr int kUp = 2;  // among the standard buttons

// Reports its overridable calls to the owner just as messages are reported, so the list can also
// be removed in the middle of one of them. After Tell the object may no longer exist, which is why
// no override touches a member afterwards.
class HookedEditList : public CZavuEditListBox {
public:
    explicit HookedEditList(ListeningOwner& owner) : m_owner(owner) {}

    void OnSelectionChanged() override { m_owner.Tell(); }
    // The comma lets the owner hear first and then permits the removal with a constant, without
    // reading anything from the object.
    BOOL OnBeforeRemoveItem(int) override { return m_owner.Tell(), TRUE; }
    void OnAfterAddItem(int) override { m_owner.Tell(); }
    void OnAfterMoveItemUp(int) override { m_owner.Tell(); }

private:
    ListeningOwner& m_owner;
};

template <class List>
struct Scene {
    // The list goes before its owner, and what its end has left in the queue is handled while the
    // owner still exists. If the owner has removed it already, the reset does nothing.
    ~Scene() {
        list.reset();
        user::Pump();
    }
    void Show() {
        owner.SetActiveWindow();
        list->SetFocus();
        user::Pump();
    }
    void Remove() { list.reset(); }

    ListeningOwner owner;
    std::unique_ptr<List> list;
};

struct EditListScene : Scene<CZavuEditListBox> {
    EditListScene() {
        list = std::make_unique<HookedEditList>(owner);
        list->Create(u"Names", kStyle, kPlace, &owner, 7);
        list->CreateStandardButtons();
        for (const LPCTSTR name : {u"One", u"Two", u"Three"}) {
            list->AddItem(name);
        }
        // The middle row is selected, so there is a row above it with which the Up button can
        // change places.
        list->SelectItem(1);
        Show();
    }
};

struct BoxScene : Scene<CZavuCheckListBox> {
    BoxScene() {
        list = std::make_unique<CZavuCheckListBox>();
        list->Create(kStyle | LBS_NOTIFY | LBS_OWNERDRAWFIXED, kPlace, &owner, 7);
        for (const LPCTSTR name : {u"One", u"Two", u"Three"}) {
            list->AddString(name);
        }
        Show();
    }
};

TEST(ListEndingTest, TheOwnerMayRemoveItWhateverTheProgramCalls) {
    CWinApp program{u"Lists"};
    controls::RegisterStandardControls();
    // Each entry is a single call into a complete scene. The calls on a row use 1, the middle one
    // of three, so that it has neighbours on both sides.
    RemoveAtEachMessage<EditListScene>({
        [](EditListScene& scene) { scene.list->CreateStandardButtons(); },
        [](EditListScene& scene) { scene.list->AddItem(u"Four", 0, 0); },
        [](EditListScene& scene) { scene.list->RemoveItem(1); },
        [](EditListScene& scene) { scene.list->CreateNewItem(); },
        [](EditListScene& scene) { scene.list->OnClickButton(kUp); },
    });
    RemoveAtEachMessage<BoxScene>({
        [](BoxScene& scene) { scene.list->FocusItem(1); },
        [](BoxScene& scene) { scene.list->ActOnItem(1); },
    });
}

}  // namespace
