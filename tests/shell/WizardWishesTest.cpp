// What the wizard hands over to be opened is what somebody wanted, and their choices wait for them where they made
// them.

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <functional>
#include <vector>

#include "platform/app/controls/ListCtrl.h"
#include "platform/app/core/Ids.h"
#include "platform/base/files/Path.h"
#include "platform/base/files/TypedPath.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "res/resource.h"
#include "shell/wizard/WSBKPZedaduvo.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/Samples.h"
#include "tests/support/TemporaryFolder.h"

namespace {

using Marks = std::vector<bool>;

/// Its beginning is destroyed: only the Advanced scan finds what it holds.
constexpr const char* kHeadless = "headless.bak";

struct Backup {
    const char* name;
    std::vector<std::string> sets;
};

/// All sets are made in the same second, and some have one name.
const Backup kBackups[] = {{"one.bak", {"Only"}},
                           {"two words.bak", {"Monday", "Tuesday", "Tuesday"}},
                           {"Größe.bak", {"1", "2", "3", "4", "5"}},
                           {kHeadless, {"Only"}}};

struct VersionChoice {
    int control;  ///< 0: found out by the program
    int versionClass;
};
constexpr VersionChoice kVersions[] = {
    {0, -1}, {0, -1}, {IDC_VERSION_2000, 0}, {IDC_VERSION_2005, 1}, {IDC_VERSION_2008, 2}, {IDC_VERSION_2012, 2}};

struct Goal {
    const Backup* backup;
    bool isAdvanced;
    VersionChoice version;
    Marks sets;
};

class WizardWishes : public testing::Test {
protected:
    WizardWishes() {
        program.m_pMainWnd = &frame;
        frame.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 900, 700), nullptr, 0);
        for (const Backup& backup : kBackups) {
            support::BackupWriter writer(folder.path() / backup.name);
            for (const std::string& set : backup.sets) {
                writer.addFull(support::ordersDatabase(661, 1), {.name = set});
            }
        }
        std::fstream(folder.path() / kHeadless, std::ios::binary | std::ios::in | std::ios::out)
            << std::string(512, '\0');
    }

    static Goal PickGoal(user::Wish& wish) {
        Goal goal{&wish.Pick(kBackups), wish.Maybe(3), wish.Pick(kVersions), {}};
        goal.isAdvanced = goal.isAdvanced || goal.backup->name == kHeadless;
        PickSets(wish, goal);
        return goal;
    }
    /// At least one.
    static void PickSets(user::Wish& wish, Goal& goal) {
        goal.sets.assign(goal.backup->sets.size(), false);
        for (std::size_t set = 0; set < goal.sets.size(); ++set) {
            goal.sets[set] = wish.Maybe();
        }
        goal.sets[static_cast<std::size_t>(wish.Number(0, static_cast<int>(goal.sets.size()) - 1))] = true;
    }
    CString PathOf(const Backup& backup) const { return FromHostPath((folder.path() / backup.name).string()); }
    /// As people write a path, or copy it.
    CString Written(user::Wish& wish, const Backup& backup) const {
        CString path = PathOf(backup);
        if (wish.Maybe(4)) {
            path.Replace(u'/', u'\\');
        }
        return wish.Maybe(4) ? u'"' + path + u'"' : path;
    }

    // ---- the window ----

    HWND Control(int id) const { return ::GetDlgItem(wizard->GetActivePage()->m_hWnd, id); }
    bool IsChecked(int id) const { return ::SendMessage(Control(id), BM_GETCHECK, 0, 0) == BST_CHECKED; }
    CString TextOf(int id) const {
        CString text;
        wizard->GetActivePage()->GetDlgItemText(id, text);
        return text;
    }
    bool IsPathOf(const CString& path, const Backup& backup) const {
        std::error_code none;
        return std::filesystem::equivalent(ToHostPath(path.View()), folder.path() / backup.name, none);
    }
    bool IsNamed(const Backup& backup) const { return IsPathOf(PathMeantBy(TextOf(IDC_BAK_PATH)), backup); }
    CListCtrl& Sets() const { return *static_cast<CListCtrl*>(CWnd::FromHandle(Control(IDC_SET_LIST))); }
    Marks MarkedSets() const {
        Marks marks;
        for (int row = 0; row < Sets().GetItemCount(); ++row) {
            marks.push_back(Sets().GetItemState(row, LVIS_SELECTED) != 0);
        }
        return marks;
    }

    // ---- the hands ----

    void GoTo(user::Wish& wish, const std::function<bool()>& isThere) const {
        for (int steps = 0; !isThere() && steps < 30; ++steps) {
            wish.Keys({VK_TAB});
        }
        EXPECT_TRUE(isThere());
    }
    void Click(user::Wish& wish, int id) const {
        wish.Click(Control(id), user::MiddleOf(Control(id)), "control " + std::to_string(id));
    }
    void Toggle(user::Wish& wish, int id) const {
        if (wish.Maybe()) {
            return Click(wish, id);
        }
        GoTo(wish, [=, this] { return ::GetFocus() == Control(id); });
        wish.Keys({VK_SPACE});
    }
    void Choose(user::Wish& wish, int wanted, std::initializer_list<int> group) const {
        if (IsChecked(wanted)) {
            return;
        }
        if (wish.Maybe()) {
            return Click(wish, wanted);
        }
        GoTo(wish,
             [=, this] { return std::ranges::any_of(group, [this](int id) { return ::GetFocus() == Control(id); }); });
        const int arrow = wish.Pick({VK_DOWN, VK_UP});
        for (int steps = 0; !IsChecked(wanted) && steps < 5; ++steps) {
            wish.Keys({::GetFocus() == Control(wanted) ? VK_SPACE : arrow});
        }
    }
    void EnterPath(user::Wish& wish, const Backup& backup) {
        const CString path = PathOf(backup);
        if (wish.Maybe(4)) {
            // The dialog begins where the file is that the field names.
            const bool isThere = std::ranges::any_of(kBackups, [this](const Backup& other) { return IsNamed(other); });
            answerBrowser = [&wish, &backup, path, isThere] {
                constexpr int kName = 109;
                const HWND name = ::GetDlgItem(::GetActiveWindow(), kName);
                wish.Enter(name, isThere && wish.Maybe() ? FromUtf8(backup.name) : path);
                wish.Keys({VK_RETURN});
            };
            Click(wish, IDC_BROWSE_BAK);
            EXPECT_FALSE(answerBrowser) << "no dialog came";
            EXPECT_EQ(ToUtf8(TextOf(IDC_BAK_PATH)), ToUtf8(path));
            return;
        }
        if (wish.Maybe()) {
            Click(wish, IDC_BAK_PATH);
        } else {
            GoTo(wish, [this] { return ::GetFocus() == Control(IDC_BAK_PATH); });
        }
        wish.Enter(Control(IDC_BAK_PATH), Written(wish, backup));
    }

    /// Only what isn't as it should be, in any order.
    void FillSource(user::Wish& wish, const Goal& goal) {
        std::vector<std::function<void()>> steps = {
            [&] {
                if (!IsNamed(*goal.backup) || wish.Maybe(4)) {
                    EnterPath(wish, *goal.backup);
                }
            },
            [&] {
                Choose(wish, goal.isAdvanced ? IDC_ADVANCED_SCAN : IDC_QUICK_SCAN, {IDC_QUICK_SCAN, IDC_ADVANCED_SCAN});
            },
            [&] {
                if (IsChecked(IDC_AUTO_DETECT) != (goal.version.control == 0)) {
                    Toggle(wish, IDC_AUTO_DETECT);
                }
                if (goal.version.control) {
                    Choose(wish, goal.version.control,
                           {IDC_VERSION_2000, IDC_VERSION_2005, IDC_VERSION_2008, IDC_VERSION_2012});
                }
            }};
        while (!steps.empty()) {
            const auto next = steps.begin() + wish.Number(0, static_cast<int>(steps.size()) - 1);
            const auto step = *next;
            steps.erase(next);
            step();
        }
    }
    void ExpectSource(const Goal& goal) const {
        ASSERT_EQ(wizard->GetActiveIndex(), 0);
        EXPECT_TRUE(IsNamed(*goal.backup)) << ToUtf8(TextOf(IDC_BAK_PATH));
        EXPECT_TRUE(IsChecked(goal.isAdvanced ? IDC_ADVANCED_SCAN : IDC_QUICK_SCAN));
        EXPECT_EQ(IsChecked(IDC_AUTO_DETECT), goal.version.control == 0);
        EXPECT_TRUE(!goal.version.control || IsChecked(goal.version.control));
    }

    CPoint PlaceOf(int row) const {
        CRect place;
        Sets().GetItemRect(row, &place, LVIR_LABEL);
        return {place.left + 10, place.CenterPoint().y};
    }
    void ClickRow(user::Wish& wish, int row) const {
        wish.Click(Sets(), PlaceOf(row), "set " + std::to_string(row + 1));
    }
    void MarkSets(user::Wish& wish, const Marks& wanted) const {
        const int count = static_cast<int>(wanted.size());
        const auto differs = [&](int row) {
            return MarkedSets()[static_cast<std::size_t>(row)] != wanted[static_cast<std::size_t>(row)];
        };
        if (wish.Maybe()) {
            // From row to row with Ctrl held, where a blank marks.
            GoTo(wish, [this] { return ::GetFocus() == Sets(); });
            wish.Keys({VK_CONTROL, VK_HOME});
            for (int row = 0; row < count; ++row) {
                if (differs(row)) {
                    wish.Keys({VK_CONTROL, VK_SPACE});
                }
                wish.Keys({VK_CONTROL, VK_DOWN});
            }
            return;
        }
        if (wish.Maybe()) {
            // The first, or all up to the last.
            ClickRow(wish, static_cast<int>(std::ranges::find(wanted, true) - wanted.begin()));
            if (wish.Maybe()) {
                wish.Note("holds Shift");
                const user::HeldKey shift(VK_SHIFT);
                ClickRow(wish, count - 1 -
                                   static_cast<int>(std::find(wanted.rbegin(), wanted.rend(), true) - wanted.rbegin()));
            }
        }
        for (int row = 0; row < count; ++row) {
            if (differs(row)) {
                wish.Note("holds Ctrl");
                const user::HeldKey control(VK_CONTROL);
                ClickRow(wish, row);
            }
        }
    }

    void Press(user::Wish& wish, int button, int letter) const {
        const HWND window = ::GetDlgItem(*wizard, button);
        if (wish.Maybe(3) && letter) {
            wish.Keys({VK_MENU, letter});
        } else if (wish.Maybe(3) && button != ID_WIZBACK) {
            wish.Keys({VK_RETURN});
        } else {
            wish.Click(window, user::MiddleOf(window), "button " + std::to_string(button));
        }
    }
    void GoOn(user::Wish& wish) const { Press(wish, ID_WIZNEXT, 'N'); }
    void GoBack(user::Wish& wish) const { Press(wish, ID_WIZBACK, 'B'); }

    /// A file that can't be read so. What was entered stays to be corrected.
    void TryInVain(user::Wish& wish, Goal goal) {
        if (wish.Maybe()) {
            goal.backup = &kBackups[std::size(kBackups) - 1];
            goal.isAdvanced = false;
        }
        FillSource(wish, goal);
        if (goal.backup->name != kHeadless || goal.isAdvanced) {
            Click(wish, IDC_BAK_PATH);
            wish.Keys({VK_END});
            wish.Type(u"x");
        }
        const CString path = TextOf(IDC_BAK_PATH);
        GoOn(wish);
        EXPECT_EQ(program.messages.size(), 1U);
        program.messages.clear();
        EXPECT_EQ(ToUtf8(TextOf(IDC_BAK_PATH)), ToUtf8(path));
        EXPECT_TRUE(IsChecked(goal.isAdvanced ? IDC_ADVANCED_SCAN : IDC_QUICK_SCAN));
        EXPECT_TRUE(!goal.version.control || IsChecked(goal.version.control));
    }

    /// From the first page to the last. What was marked waits for who comes back.
    void GoThrough(user::Wish& wish, Goal& goal) {
        FillSource(wish, goal);
        GoOn(wish);
        ASSERT_EQ(wizard->GetActiveIndex(), 1);
        ASSERT_EQ(Sets().GetItemCount(), static_cast<int>(goal.backup->sets.size()));
        MarkSets(wish, goal.sets);
        while (wish.Maybe(3)) {
            const bool isFromLast = wish.Maybe();
            if (isFromLast) {
                GoOn(wish);
                ASSERT_EQ(wizard->GetActiveIndex(), 2);
            }
            GoBack(wish);
            if (!isFromLast) {
                ExpectSource(goal);
                if (wish.Maybe(4)) {
                    TryInVain(wish, PickGoal(wish));
                    FillSource(wish, goal);
                }
                if (goal.backup->name != kHeadless && wish.Maybe(3)) {
                    goal.isAdvanced = !goal.isAdvanced;
                    FillSource(wish, goal);
                }
                GoOn(wish);
            }
            ASSERT_EQ(wizard->GetActiveIndex(), 1);
            EXPECT_EQ(MarkedSets(), goal.sets);
            if (wish.Maybe(3)) {
                PickSets(wish, goal);
                MarkSets(wish, goal.sets);
            }
        }
        GoOn(wish);
        ASSERT_EQ(wizard->GetActiveIndex(), 2);
        CString summary;
        for (std::size_t set = 0; set < goal.sets.size(); ++set) {
            summary += goal.sets[set] ? u"SET Name: " + FromUtf8(goal.backup->sets[set]) + u"\r\n" : CString();
        }
        CString shown;
        for (int place = 0; place >= 0;) {
            const CString line = TextOf(IDC_SUMMARY).Tokenize(u"\r\n", place);
            shown += line.Find(u"SET Name") == 0 ? line + u"\r\n" : CString();
        }
        EXPECT_EQ(ToUtf8(shown), ToUtf8(summary));
    }

    const support::TemporaryFolder folder;
    TestProgram program;
    CWnd frame;
    CWSBKPZedaduvo* wizard = nullptr;
    std::function<void()> answerBrowser;
};

TEST_F(WizardWishes, WhatIsOpenedIsWhatWasWanted) {
    user::TryWishes(
        [this](user::Wish& wish) {
            program.messages.clear();
            CWSBKPZedaduvo sheet(&frame);
            sheet.SetWizardMode();
            wizard = &sheet;
            Goal goal = PickGoal(wish);
            const auto act = [&] {
                if (wish.Maybe(3)) {
                    Goal other = PickGoal(wish);
                    GoThrough(wish, other);
                    GoBack(wish);
                    GoBack(wish);
                    ExpectSource(other);
                }
                if (wish.Maybe(6)) {
                    TryInVain(wish, PickGoal(wish));
                }
                GoThrough(wish, goal);
                Press(wish, ID_WIZFINISH, 0);
            };
            bool hasBegun = false;
            const Script script(std::vector<std::function<void()>>(10'000, [&] {
                if (!std::exchange(hasBegun, true)) {
                    act();
                    CancelIfOpen(sheet);
                } else if (answerBrowser && CWnd::GetActiveWindow() != &sheet) {
                    std::exchange(answerBrowser, nullptr)();
                }
            }));
            ASSERT_EQ(sheet.DoModal(), ID_WIZFINISH);
            EXPECT_TRUE(IsPathOf(sheet.GetBakFilePath(), *goal.backup)) << ToUtf8(sheet.GetBakFilePath());
            EXPECT_EQ(sheet.m_bAdvancedScan, goal.isAdvanced);
            EXPECT_EQ(sheet.m_nVersionClass, goal.version.versionClass);
            Marks chosen;
            for (const CSetName* const set : *sheet.m_pSetList) {
                chosen.push_back(set->m_nSelected != 0);
            }
            EXPECT_EQ(chosen, goal.sets);
            EXPECT_TRUE(program.messages.empty());
        },
        200);
}

TEST_F(WizardWishes, ListTellsWhetherNewerBackupsMayBeMissing) {
    const auto damaged = folder.path() / "damaged.bak";
    support::BackupWriter(damaged).addFull(support::ordersDatabase(661, 1));
    std::ofstream(damaged, std::ios::app) << std::string(512, 'x');
    CWSBKPZedaduvo sheet(&frame);
    sheet.SetWizardMode();
    wizard = &sheet;
    const auto openList = [&](const std::filesystem::path& file) {
        sheet.GetActivePage()->SetDlgItemText(IDC_BAK_PATH, FromHostPath(file.string()));
        sheet.SendMessage(PSM_PRESSBUTTON, PSBTN_NEXT);
        EXPECT_EQ(sheet.GetActiveIndex(), 1);
        CRect list;
        Sets().GetWindowRect(&list);
        CRect remark;
        ::GetWindowRect(Control(IDC_SETS_REMARK), &remark);
        EXPECT_EQ(list.bottom > remark.top, !::IsWindowVisible(Control(IDC_SETS_REMARK)));
        return list.Height();
    };
    const Script script({[&] {
        const int usual = openList(folder.path() / kBackups[0].name);
        EXPECT_FALSE(::IsWindowVisible(Control(IDC_SETS_REMARK)));
        sheet.SendMessage(PSM_PRESSBUTTON, PSBTN_BACK);
        openList(damaged);
        EXPECT_GE(TextOf(IDC_SETS_REMARK).Find(u"may hold a newer backup"), 0);
        sheet.SendMessage(PSM_PRESSBUTTON, PSBTN_BACK);
        EXPECT_EQ(openList(folder.path() / kBackups[0].name), usual);
        CancelIfOpen(sheet);
    }});
    sheet.DoModal();
    EXPECT_TRUE(program.messages.empty());
}

TEST_F(WizardWishes, BackupInAClosedFolderIsNotCalledMissing) {
    const std::filesystem::path closed = folder.path() / "closed";
    std::filesystem::create_directory(closed);
    std::filesystem::rename(folder.path() / kBackups[0].name, closed / kBackups[0].name);
    std::filesystem::permissions(closed, std::filesystem::perms::none);
    CWSBKPZedaduvo sheet(&frame);
    sheet.SetWizardMode();
    const Script script({[&] {
        sheet.GetActivePage()->SetDlgItemText(IDC_BAK_PATH, FromHostPath((closed / kBackups[0].name).string()));
        sheet.GetActivePage()->SetDlgItemText(IDC_TEMP_PATH, FromHostPath(folder.path().string()));
        constexpr uid_t nobody = 65534;
        const uid_t self = ::geteuid();
        const bool isRoot = ::seteuid(nobody) == 0;
        sheet.SendMessage(PSM_PRESSBUTTON, PSBTN_NEXT);
        ASSERT_TRUE(!isRoot || ::seteuid(self) == 0);
        CancelIfOpen(sheet);
    }});
    sheet.DoModal();
    std::filesystem::permissions(closed, std::filesystem::perms::owner_all);
    ASSERT_EQ(program.messages.size(), 1U);
    EXPECT_NE(program.messages[0].Find(u"check that you may read it"), -1) << ToUtf8(program.messages[0]);
}

}  // namespace
