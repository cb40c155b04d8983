// What a tasks pane keeps between runs, and how its tasks follow the state of their commands.

#include <algorithm>

#include "platform/app/frames/FrameWnd.h"
#include "platform/base/objects/Archive.h"
#include "uilib/foundation/settings/RegistryPtr.h"
#include "uilib/tabs/panes/PaneParts.h"
#include "uilib/tabs/panes/tasks/TaskCmdUI.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/toolbars/commands/UserToolsManager.h"

namespace {

constexpr LPCTSTR kSectionWord = u"ZAVUTasksPanes";
constexpr LPCTSTR kSectionPrefix = u"ZAVUTasksPane";
constexpr LPCTSTR kValue = u"Settings";
constexpr LPCTSTR kGroupsValue = u"Groups";

// Versions of the stored data.
constexpr int kFirstWithPages = 0x60210;
constexpr int kFirstWithCaption = 0x60500;

constexpr CZavuTasksPane::Metric kStoredMetrics[] = {
    CZavuTasksPane::VertMargin,     CZavuTasksPane::HorzMargin,        CZavuTasksPane::GroupSpacing,
    CZavuTasksPane::CaptionHeight,  CZavuTasksPane::CaptionHorzOffset, CZavuTasksPane::CaptionVertOffset,
    CZavuTasksPane::TaskHorzOffset, CZavuTasksPane::IconGap,           CZavuTasksPane::TaskSpacing};

/// Which groups the user has collapsed. They are found by their names, since the program may have others by now.
class SavedGroups : public CObject {
public:
    struct Entry {
        int page = 0;
        CString name;
        BOOL isCollapsed = FALSE;
    };

    void Serialize(CArchive& archive) override {
        if (archive.IsStoring()) {
            archive.WriteCount(m_entries.size());
            for (const Entry& entry : m_entries) {
                archive << entry.page << entry.name << entry.isCollapsed;
            }
            return;
        }
        for (DWORD_PTR left = archive.ReadCount(); left > 0; --left) {
            Entry entry;
            archive >> entry.page >> entry.name >> entry.isCollapsed;
            m_entries.push_back(entry);
        }
    }

    std::vector<Entry> m_entries;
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
        archive >> m_strCaption;
        UpdateCaption();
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
    std::vector<CString> names;
    for (DWORD_PTR count = archive.ReadCount(); count > 0; --count) {
        archive >> names.emplace_back();
    }

    m_Metrics = metrics;
    for (std::size_t page = 0; names.size() == m_Pages.size() && page < names.size(); ++page) {
        m_Pages[page]->m_strName = names[page];
    }
    RebuildMenu();
    SetActivePage(active >= 0 && active < GetPageCount() ? active : 0);
    m_nScrollOffset = 0;
    RecalcLayout(TRUE);
}

bool CZavuTasksPane::SaveGroups(CZavuRegistry& registry) const {
    SavedGroups saved;
    for (int page = 0; page < GetPageCount(); ++page) {
        for (const CZavuTasksPaneGroup* const group : GetGroupsOf(page)) {
            saved.m_entries.push_back({page, group->m_strName, group->m_bCollapsed});
        }
    }
    return registry.WriteObject(kGroupsValue, saved);
}

void CZavuTasksPane::LoadGroups(const CZavuRegistry& registry) {
    SavedGroups saved;
    if (!registry.ReadObject(kGroupsValue, saved)) {
        return;
    }
    for (int page = 0; page < GetPageCount(); ++page) {
        for (CZavuTasksPaneGroup* const group : GetGroupsOf(page)) {
            const auto entry = std::ranges::find_if(saved.m_entries, [&](const SavedGroups::Entry& each) {
                return each.page == page && each.name == group->m_strName;
            });
            if (entry != saved.m_entries.end()) {
                group->m_bCollapsed = entry->isCollapsed != FALSE;
                saved.m_entries.erase(entry);  // another one may have the same name
            }
        }
    }
    RecalcLayout(TRUE);
}

BOOL CZavuTasksPane::SaveState(LPCTSTR profile, int index, UINT extraId) {
    CZavuRegistryPtr store;
    CZavuRegistry& registry = *store.Create(FALSE, FALSE);
    const bool isWritten = registry.CreateKey(GetStateSection(kSectionWord, kSectionPrefix, profile, index, extraId)) &&
                           registry.WriteObject(kValue, *this) && SaveGroups(registry);
    return CZavuDockingControlBar::SaveState(profile, index, extraId) && isWritten;
}

BOOL CZavuTasksPane::LoadState(LPCTSTR profile, int index, UINT extraId) {
    CZavuRegistryPtr store;
    CZavuRegistry& registry = *store.Create(FALSE, TRUE);
    std::vector<BYTE> data;
    if (!registry.Open(GetStateSection(kSectionWord, kSectionPrefix, profile, index, extraId)) ||
        !registry.ReadBinary(kValue, data)) {
        return FALSE;
    }
    // Damaged settings do not keep the pane from its place.
    registry.ReadObject(kValue, *this);
    LoadGroups(registry);
    return CZavuDockingControlBar::LoadState(profile, index, extraId);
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
