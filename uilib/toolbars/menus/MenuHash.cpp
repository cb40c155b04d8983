#include "uilib/toolbars/menus/MenuHash.h"

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/toolbars/ToolBar.h"

namespace {

bool Transfer(CFile& set, UINT mode, CZavuToolBar& bar, BOOL& isActive) {
    const CZavuScopedValue active(isActive, TRUE);
    try {
        set.SeekToBegin();
        CArchive archive(&set, mode | CArchive::bNoFlushOnDelete);
        bar.Serialize(archive);
        archive.Close();
        return true;
    } catch (const CException&) {
        return false;
    }
}

}  // namespace

BOOL CZavuMenuHash::SaveMenuBar(HMENU menu, CZavuToolBar* bar) {
    DropDestroyedMenus();
    auto set = std::make_unique<CMemFile>();
    if (!::IsMenu(menu) || bar->GetCount() == 0 || !Transfer(*set, CArchive::store, *bar, bActive)) {
        return FALSE;
    }
    sets[menu] = std::move(set);
    return TRUE;
}

BOOL CZavuMenuHash::LoadMenuBar(HMENU menu, CZavuToolBar* bar) {
    DropDestroyedMenus();
    const auto entry = sets.find(menu);
    return entry != sets.end() && Transfer(*entry->second, CArchive::load, *bar, bActive);
}

void CZavuMenuHash::DropDestroyedMenus() {
    std::erase_if(sets, [](const auto& entry) { return !::IsMenu(entry.first); });
}
