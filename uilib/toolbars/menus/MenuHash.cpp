#include "uilib/toolbars/menus/MenuHash.h"

#include <random>

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/toolbars/ToolBar.h"

namespace {

/// Closes its file, which then is gone.
class CTemporaryFile : public CFile {
public:
    explicit CTemporaryFile(HANDLE file) : CFile(file) {}
    ~CTemporaryFile() override { Abort(); }
};

/// Made new under a name that nobody can foresee, so no file or link that is there already is ever opened.
std::unique_ptr<CFile> MakeTemporaryFile() {
    WCHAR folder[MAX_PATH];
    const DWORD length = ::GetTempPath(MAX_PATH, folder);
    if (length == 0 || length >= MAX_PATH) {
        return nullptr;
    }
    std::random_device random;
    CString name;
    name.Format(u"%sVAD%08x%08x.tmp", folder, random(), random());
    const HANDLE file = ::CreateFile(name, GENERIC_READ | GENERIC_WRITE, 0, nullptr, CREATE_NEW,
                                     FILE_ATTRIBUTE_TEMPORARY | FILE_FLAG_DELETE_ON_CLOSE, nullptr);
    return file == INVALID_HANDLE_VALUE ? nullptr : std::make_unique<CTemporaryFile>(file);
}

bool Transfer(CFile& file, UINT mode, CZavuToolBar& bar, BOOL& isActive) {
    const CZavuScopedValue active(isActive, TRUE);
    try {
        file.SeekToBegin();
        CArchive archive(&file, mode | CArchive::bNoFlushOnDelete);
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
    std::unique_ptr<CFile> file = ::IsMenu(menu) && bar->GetCount() > 0 ? MakeTemporaryFile() : nullptr;
    if (!file || !Transfer(*file, CArchive::store, *bar, bActive)) {
        return FALSE;
    }
    files[menu] = std::move(file);
    return TRUE;
}

BOOL CZavuMenuHash::LoadMenuBar(HMENU menu, CZavuToolBar* bar) {
    DropDestroyedMenus();
    const auto entry = files.find(menu);
    return entry != files.end() && Transfer(*entry->second, CArchive::load, *bar, bActive);
}

void CZavuMenuHash::DropDestroyedMenus() {
    std::erase_if(files, [](const auto& entry) { return !::IsMenu(entry.first); });
}
