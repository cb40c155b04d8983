// What the user has changed of the bar, kept from run to run.

#include "platform/base/text/NumberText.h"
#include "uilib/foundation/settings/RegistryPtr.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/panels/RibbonPanel.h"

namespace {

constexpr LPCTSTR kSectionWord = u"ZAVURibbonBars";
constexpr LPCTSTR kSectionPrefix = u"ZAVURibbonBar";
constexpr LPCTSTR kQuickAccess = u"QuickAccess";
constexpr LPCTSTR kQuickAccessPanels = u"QuickAccessPanels";
constexpr LPCTSTR kQuickAccessPanelCommands = u"QuickAccessPanelCommands";
constexpr LPCTSTR kOnTop = u"QuickAccessOnTop";
constexpr LPCTSTR kMinimizedValue = u"Minimized";
constexpr LPCTSTR kHiddenCategories = u"HiddenCategories";
constexpr LPCTSTR kHiddenPanels = u"HiddenPanels";
constexpr LPCTSTR kPanelOrder = u"PanelOrder";
constexpr LPCTSTR kCategoryNames = u"CategoryNames";
constexpr LPCTSTR kPanelNames = u"PanelNames";

template <class Number>
bool WriteNumbers(CZavuRegistry& registry, LPCTSTR name, const std::vector<Number>& numbers) {
    static_assert(sizeof(Number) == sizeof(int));
    return registry.WriteBinary(name, numbers.data(), numbers.size() * sizeof(int)) != FALSE;
}

/// False, and nothing changes: there are none.
template <class Number>
bool ReadNumbers(const CZavuRegistry& registry, LPCTSTR name, std::vector<Number>& numbers) {
    std::vector<BYTE> data;
    if (!registry.ReadBinary(name, data) || data.size() % sizeof(int) != 0) {
        return false;
    }
    numbers.resize(data.size() / sizeof(int));
    std::ranges::copy(data, reinterpret_cast<BYTE*>(numbers.data()));
    return true;
}

/// One line for each, with its key in front.
CString JoinNames(const std::map<int, CString>& names) {
    CString text;
    for (const auto& [key, name] : names) {
        CString line;
        line.Format(u"%d ", key);
        CString shown = name;
        shown.Replace(u"\n", u" ");
        text += line + shown + u"\n";
    }
    return text;
}

std::map<int, CString> SplitNames(const CString& text) {
    std::map<int, CString> names;
    for (int start = 0; start < text.GetLength();) {
        const int end = text.Find(u'\n', start);
        const CString line = end < 0 ? text.Mid(start) : text.Mid(start, end - start);
        if (const int blank = line.Find(u' '); blank > 0) {
            names[_wtoi(line.Left(blank))] = line.Mid(blank + 1);
        }
        start = end < 0 ? text.GetLength() : end + 1;
    }
    return names;
}

/// The name of each panel, by the number of its button. That number is another one in each run. Of several with one
/// name, the order counts.
std::map<int, CString> PanelNames(const CZavuRibbonBar& bar) {
    std::map<int, CString> names;
    std::map<CString, int> counts;
    for (int category = 0; category < bar.GetCategoryCount(); ++category) {
        const CZavuRibbonCategory& owner = *bar.GetCategory(category);
        for (int panel = 0; panel < owner.GetPanelCount(); ++panel) {
            const CZavuRibbonPanel& each = *owner.GetPanel(panel);
            const CString name = CString(owner.GetName()) + u"\t" + each.strName;
            names[static_cast<int>(each.collapsedButton.nID)].Format(u"%s\t%d", name.GetString(), ++counts[name]);
        }
    }
    return names;
}

/// The first command in each panel: names are others in another language.
std::map<int, CString> PanelCommands(const CZavuRibbonBar& bar) {
    std::map<int, CString> commands;
    for (int category = 0; category < bar.GetCategoryCount(); ++category) {
        const CZavuRibbonCategory& owner = *bar.GetCategory(category);
        for (int panel = 0; panel < owner.GetPanelCount(); ++panel) {
            const CZavuRibbonPanel& each = *owner.GetPanel(panel);
            const auto first = std::ranges::find_if(
                each.arElements, &CZavuBaseRibbonElement::HasCommand,
                [](const auto& element) -> auto& { return *element; });
            if (first != each.arElements.end()) {
                commands[static_cast<int>(each.collapsedButton.nID)].Format(u"%u", (*first)->nID);
            }
        }
    }
    return commands;
}

/// What a former run told of its panels, by the numbers that they had then.
struct FormerPanels {
    std::map<int, CString> names;
    std::map<int, CString> commands;
};

/// Its number now; none where it is gone.
std::optional<UINT> FindPanel(int number, const FormerPanels& former, const CZavuRibbonBar& bar) {
    for (const auto& [then, now] :
         {std::pair(&former.names, PanelNames(bar)), std::pair(&former.commands, PanelCommands(bar))}) {
        const auto sought = then->find(number);
        const auto found = sought == then->end()
                               ? now.end()
                               : std::ranges::find(now, sought->second, &std::pair<const int, CString>::second);
        if (found != now.end()) {
            return static_cast<UINT>(found->first);
        }
    }
    return std::nullopt;
}

/// The commands of a former run with this run's numbers of the panels. Those that are gone are left out.
std::vector<UINT> RenumberPanels(const std::vector<UINT>& commands, const FormerPanels& former,
                                 const CZavuRibbonBar& bar) {
    std::vector<UINT> renumbered;
    for (const UINT command : commands) {
        const auto number = static_cast<int>(command);
        const std::optional<UINT> now = former.names.contains(number) ? FindPanel(number, former, bar) : command;
        if (now) {
            renumbered.push_back(*now);
        }
    }
    return renumbered;
}

std::optional<std::vector<UINT>> ReadQuickAccess(const CZavuRegistry& registry, const CZavuRibbonBar& bar) {
    std::vector<UINT> commands;
    if (!ReadNumbers(registry, kQuickAccess, commands)) {
        return {};
    }
    CString names;  // older settings have none of the two
    CString panelCommands;
    registry.ReadString(kQuickAccessPanels, names);
    registry.ReadString(kQuickAccessPanelCommands, panelCommands);
    return RenumberPanels(commands, {SplitNames(names), SplitNames(panelCommands)}, bar);
}

}  // namespace

BOOL CZavuRibbonBar::SaveState(LPCTSTR profile, int index, UINT extraId) {
    CZavuRegistryPtr store;
    CZavuRegistry& registry = *store.Create(FALSE, FALSE);
    const CString section = GetStateSection(kSectionWord, kSectionPrefix, profile, index, extraId);
    if (!registry.CreateKey(section)) {
        return FALSE;
    }
    const bool isQuickAccessSaved = m_quickAccess.Save(
        section, quickAccessToolbar.GetCommands(), [&] { return ReadQuickAccess(registry, *this); },
        [&](const std::vector<UINT>& commands) { return WriteQuickAccess(registry, commands); });
    registry.WriteChanges(m_known, section);
    return WriteCustomizing(registry) && CZavuControlBar::SaveState(profile, index, extraId) && isQuickAccessSaved;
}

bool CZavuRibbonBar::WriteQuickAccess(CZavuRegistry& registry, const std::vector<UINT>& commands) const {
    const auto writePanels = [&](LPCTSTR name, std::map<int, CString> panels) {
        std::erase_if(panels, [&](const auto& panel) {
            return std::ranges::find(commands, static_cast<UINT>(panel.first)) == commands.end();
        });
        return registry.WriteString(name, JoinNames(panels));
    };
    return WriteNumbers(registry, kQuickAccess, commands) && writePanels(kQuickAccessPanels, PanelNames(*this)) &&
           writePanels(kQuickAccessPanelCommands, PanelCommands(*this));
}

bool CZavuRibbonBar::WriteCustomizing(CZavuRegistry& registry) const {
    std::vector<int> order;
    for (const auto& [key, position] : customizeState.mapPanelOrder) {
        order.push_back(key);
        order.push_back(position);
    }
    return registry.WriteInt(kOnTop, bQuickAccessToolbarOnTop) && registry.WriteInt(kMinimizedValue, IsMinimized()) &&
           WriteNumbers(registry, kHiddenCategories, customizeState.arHiddenCategories) &&
           WriteNumbers(registry, kHiddenPanels, customizeState.arHiddenPanels) &&
           WriteNumbers(registry, kPanelOrder, order) &&
           registry.WriteString(kCategoryNames, JoinNames(customizeState.mapCategoryNames)) &&
           registry.WriteString(kPanelNames, JoinNames(customizeState.mapPanelNames));
}

BOOL CZavuRibbonBar::LoadState(LPCTSTR profile, int index, UINT extraId) {
    CZavuRegistryPtr store;
    CZavuRegistry& registry = *store.Create(FALSE, TRUE);
    const CString section = GetStateSection(kSectionWord, kSectionPrefix, profile, index, extraId);
    const BOOL isSaved = registry.Open(section);
    if (isSaved) {
        ReadCustomizing(registry);
        CZavuControlBar::LoadState(profile, index, extraId);
        LayOutFrame();
    }
    m_quickAccess.Note(section, quickAccessToolbar.GetCommands());
    registry.NoteOnly(m_known, section);
    WriteCustomizing(registry);
    return isSaved;
}

void CZavuRibbonBar::ReadCustomizing(const CZavuRegistry& registry) {
    if (const auto commands = ReadQuickAccess(registry, *this)) {
        quickAccessToolbar.SetCommands(*commands);
    }
    registry.ReadInt(kOnTop, bQuickAccessToolbarOnTop);
    BOOL isMinimized = FALSE;
    registry.ReadInt(kMinimizedValue, isMinimized);
    ReadNumbers(registry, kHiddenCategories, customizeState.arHiddenCategories);
    ReadNumbers(registry, kHiddenPanels, customizeState.arHiddenPanels);
    if (std::vector<int> order; ReadNumbers(registry, kPanelOrder, order)) {
        customizeState.mapPanelOrder.clear();
        for (size_t i = 0; i + 1 < order.size(); i += 2) {
            customizeState.mapPanelOrder[order[i]] = order[i + 1];
        }
    }
    if (CString names; registry.ReadString(kCategoryNames, names)) {
        customizeState.mapCategoryNames = SplitNames(names);
    }
    if (CString names; registry.ReadString(kPanelNames, names)) {
        customizeState.mapPanelNames = SplitNames(names);
    }
    if (pActiveCategory && !IsCategoryShown(pActiveCategory)) {
        ActivateFirstShown();
    }
    SetMinimized(isMinimized);
    CleanUpSizes();
}
