// What a tasks pane keeps between runs, and how its tasks follow the state of their commands.

#include <algorithm>

#include "platform/app/frames/FrameWnd.h"
#include "platform/base/objects/Archive.h"
#include "uilib/foundation/settings/SettingsSection.h"
#include "uilib/foundation/settings/SharedList.h"
#include "uilib/tabs/panes/PaneParts.h"
#include "uilib/tabs/panes/tasks/TaskCmdUI.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/toolbars/commands/UserToolsManager.h"

namespace {

constexpr CZavuStateNames kState{u"ZAVUTasksPanes", u"ZAVUTasksPane"};
constexpr LPCTSTR kValue = u"Settings";
constexpr LPCTSTR kGroupsValue = u"Groups";

// Versions of the stored data.
constexpr int kFirstWithPages = 0x60210;
constexpr int kFirstWithCaption = 0x60500;

constexpr CZavuTasksPane::Metric kStoredMetrics[] = {
    CZavuTasksPane::VertMargin,     CZavuTasksPane::HorzMargin,        CZavuTasksPane::GroupSpacing,
    CZavuTasksPane::CaptionHeight,  CZavuTasksPane::CaptionHorzOffset, CZavuTasksPane::CaptionVertOffset,
    CZavuTasksPane::TaskHorzOffset, CZavuTasksPane::IconGap,           CZavuTasksPane::TaskSpacing};

/// Whether each group is collapsed, by its page and its name. Several may have the same.
struct SavedGroups : CObject {
    void Serialize(CArchive& archive) override {
        if (archive.IsStoring()) {
            archive.WriteCount(groups.size());
            for (const auto& [group, isCollapsed] : groups) {
                archive << group.first << group.second << isCollapsed;
            }
            return;
        }
        for (DWORD_PTR left = archive.ReadCount(); left > 0; --left) {
            auto& [group, isCollapsed] = groups.emplace_back();
            archive >> group.first >> group.second >> isCollapsed;
        }
    }
    void TakeIn(const SavedGroups& base, const SavedGroups& theirs) {
        groups = MergeLists(base.groups, std::move(groups), theirs.groups);
    }

    std::vector<std::pair<std::pair<int, CString>, BOOL>> groups;
};

}  // namespace

void CZavuTasksPane::Serialize(CArchive& archive) {
    CZavuDockingControlBar::Serialize(archive);
    if (archive.IsStoring()) {
        for (const Metric metric : kStoredMetrics) {
            archive << m_Metrics[metric];
        }
        archive << GetActivePage();
        archive.WriteCount(m_Pages.size());
        for (const auto& page : m_Pages) {
            archive << page->m_strName;
        }
        archive << m_strCaption;
        return;
    }
    if (HasPaneDataOfVersion(kFirstWithPages)) {
        LoadPages(archive);
    }
    if (HasPaneDataOfVersion(kFirstWithCaption)) {
        CString formerCaption;
        archive >> formerCaption;
    }
}

void CZavuTasksPane::LoadPages(CArchive& archive) {
    constexpr int kLargestMetric = 0x7FFF;
    auto metrics = m_Metrics;
    for (const Metric metric : kStoredMetrics) {
        archive >> metrics[metric];
        if (metrics[metric] < -kLargestMetric || metrics[metric] > kLargestMetric) {
            throw CArchiveException(CArchiveException::badIndex);
        }
    }
    int active = 0;
    archive >> active;
    // The names are the program's, in the language that it speaks now.
    CString formerName;
    for (DWORD_PTR count = archive.ReadCount(); count > 0; --count) {
        archive >> formerName;
    }
    m_Metrics = metrics;
    SetActivePage(active >= 0 && active < GetPageCount() ? active : 0);
    m_nScrollOffset = 0;
    RecalcLayout(TRUE);
}

bool CZavuTasksPane::WriteTo(CZavuRegistry& store) {
    SavedGroups saved;
    for (const auto& group : m_Groups) {
        saved.groups.emplace_back(std::pair(IndexOf(m_Pages, group->m_pPage), group->m_strName), group->m_bCollapsed);
    }
    return store.WriteObject(kValue, *this) && store.WriteShared(kGroupsValue, saved);
}

BOOL CZavuTasksPane::SaveState(LPCTSTR profile, int index, UINT extraId) {
    const CZavuSettingsSection store(GetStateSection(kState, profile, index, extraId), CZavuSettingsSection::kWrite,
                                     m_Known);
    const bool isWritten = store && WriteTo(*store);
    return CZavuDockingControlBar::SaveState(profile, index, extraId) && isWritten;
}

BOOL CZavuTasksPane::LoadState(LPCTSTR profile, int index, UINT extraId) {
    const CZavuSettingsSection store(GetStateSection(kState, profile, index, extraId), CZavuSettingsSection::kRead,
                                     m_Known);
    std::vector<BYTE> data;
    const bool isThere = store && store->ReadBinary(kValue, data);
    if (isThere) {
        // Damaged settings do not keep the pane from its place.
        store->ReadObject(kValue, *this);
        SavedGroups saved;
        store->ReadObject(kGroupsValue, saved);
        for (const auto& group : m_Groups) {
            const auto found =
                std::ranges::find(saved.groups, std::pair(IndexOf(m_Pages, group->m_pPage), group->m_strName),
                                  &decltype(saved.groups)::value_type::first);
            if (found != saved.groups.end()) {
                group->m_bCollapsed = found->second != FALSE;
                saved.groups.erase(found);
            }
        }
        RecalcLayout(TRUE);
    }
    WriteTo(*store);
    return isThere && CZavuDockingControlBar::LoadState(profile, index, extraId);
}

void CZavuTasksPane::OnUpdateCmdUI(CFrameWnd* target, BOOL disableIfNoHandler) {
    CZavuTaskCmdUI ui;
    ui.m_pOther = this;
    ui.m_nIndexMax = static_cast<UINT>(GetGroupCount());
    for (int group = 0; group < GetGroupCount(); ++group) {
        for (int index = 0; CZavuTasksPaneTask* const task = GetTask(group, index); ++index) {
            ui.m_nIndex = static_cast<UINT>(group);
            ui.m_pTask = task;
            ui.m_nID = task->m_nCommand;
            disableIfNoHandler = disableIfNoHandler && !IsUserToolCommand(ui.m_nID);
            if (ui.m_nID != 0 && !IsSystemCommand(ui.m_nID) && ui.m_nID < kFirstWindowListCommand) {
                ui.DoUpdate(target, disableIfNoHandler);
            }
        }
    }
    const bool wasActive = IsActive();
    CZavuDockingControlBar::OnUpdateCmdUI(target, disableIfNoHandler);
    if (IsActive() != wasActive) {
        RedrawSelectedItem();
    }
}
