#include "uilib/toolbars/commands/Accelerators.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <utility>

#include "platform/app/core/WinApp.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "platform/app/mdi/MDIChildWnd.h"
#include "platform/base/objects/Archive.h"
#include "platform/base/text/Characters.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/KeyInput.h"
#include "uilib/foundation/KeyHelper.h"
#include "uilib/foundation/RegistryPath.h"
#include "uilib/foundation/settings/SettingsSection.h"
#include "uilib/foundation/settings/SharedList.h"
#include "uilib/toolbars/commands/Templates.h"

namespace {

using Entries = std::vector<ACCEL>;

/// Tables never change, and no two get the same handle.
struct Copy {
    HACCEL table = nullptr;
    Entries entries;
};

std::array<Copy, 2> copies;

/// Commands may have several keys, but a key has one command.
struct KeysOfCommands {
    static bool IsSame(const ACCEL& one, const ACCEL& other) { return AreRivals(one, other) && one.cmd == other.cmd; }
    static bool AreRivals(const ACCEL& one, const ACCEL& other) {
        return one.fVirt == other.fVirt && one.key == other.key;
    }
    static ACCEL Join(const ACCEL& /*base*/, const ACCEL& mine, const ACCEL& /*theirs*/) { return mine; }
};

/// A table that has replaced others, null when it would be empty, and what was there before the first change.
struct Replaced {
    HACCEL table;
    Entries original;
};
/// By the handle of the frame, or by the template.
std::map<const void*, Replaced> replacedTables;
std::map<const void*, CZavuSettingsSection::Known> knownTables;

const void* OwnerOf(const CMultiDocTemplate* documents, const CFrameWnd* frame) {
    return documents ? static_cast<const void*>(documents) : frame->m_hWnd;
}

/// Null when the table that is there now has not come from here.
Replaced* FindReplaced(const void* owner, HACCEL table) {
    const auto found = replacedTables.find(owner);
    return found != replacedTables.end() && found->second.table == table ? &found->second : nullptr;
}

Entries Read(HACCEL table) {
    Entries entries(static_cast<std::size_t>(::CopyAcceleratorTable(table, nullptr, 0)));
    ::CopyAcceleratorTable(table, entries.data(), static_cast<int>(entries.size()));
    return entries;
}

std::span<const ACCEL> EntriesOf(CFrameWnd* frame, BOOL isDefaultFrame) {
    const HACCEL table = frame ? frame->GetDefaultAccelerator() : nullptr;
    if (!table) {
        return {};
    }
    Copy& copy = copies[isDefaultFrame ? 0 : 1];
    if (copy.table != table) {
        copy = {table, Read(table)};
    }
    return copy.entries;
}

void Restore(HACCEL table, CMultiDocTemplate* documents, CFrameWnd* frame) {
    if (const Replaced* const replaced = FindReplaced(OwnerOf(documents, frame), table)) {
        const Entries entries = replaced->original;
        SetAcceleratorTableCopy(documents, entries.data(), static_cast<int>(entries.size()), frame);
    }
}

}  // namespace

BOOL CommandToShortcutText(UINT command, CString& text, CFrameWnd* frame, BOOL isDefaultFrame) {
    text.Empty();
    const auto entries = EntriesOf(frame, isDefaultFrame);
    const auto entry = std::ranges::find_if(entries, [&](const ACCEL& each) { return each.cmd == command; });
    if (entry == entries.end()) {
        return FALSE;
    }
    CZavuKeyHelper(&*entry).Format(text);
    return TRUE;
}

BOOL IsAcceleratorKey(UINT key, BYTE flags, CFrameWnd* frame, BOOL isDefaultFrame) {
    return std::ranges::any_of(EntriesOf(frame, isDefaultFrame),
                               [&](const ACCEL& entry) { return entry.key == key && entry.fVirt == flags; });
}

void FreeAcceleratorCaches() {
    copies = {};
}

BOOL SetAcceleratorTableCopy(CMultiDocTemplate* documents, const ACCEL* entries, int count, CFrameWnd* frame) {
    frame = frame ? frame : dynamic_cast<CFrameWnd*>(AfxGetMainWnd());
    const HACCEL table = count > 0 && (documents || frame) ? ::CreateAcceleratorTable(entries, count) : nullptr;
    if (!(documents || frame) || (count > 0 && !table)) {
        return FALSE;
    }
    const HACCEL former = std::exchange(documents ? documents->m_hAccelTable : frame->m_hAccelTable, table);
    for (CFrameWnd* const child : documents ? GetFramesOf(*documents) : std::vector<CFrameWnd*>()) {
        if (child->m_hAccelTable != former) {
            continue;
        }
        child->m_hAccelTable = table;
        // A child of an MDI frame borrows the template's table, others have loaded it themselves.
        if (!dynamic_cast<CMDIChildWnd*>(child)) {
            ::HoldAcceleratorTable(table);
            ::DestroyAcceleratorTable(former);
        }
    }
    const void* const owner = OwnerOf(documents, frame);
    if (FindReplaced(owner, former)) {
        replacedTables[owner].table = table;
    } else if (former) {
        replacedTables[owner] = {table, Read(former)};
    }
    if (former) {
        ::DestroyAcceleratorTable(former);
    }
    return former != nullptr;
}

void RestoreAcceleratorTables() {
    for (CMultiDocTemplate* const documents : GetMultiDocTemplates()) {
        Restore(documents->m_hAccelTable, documents, nullptr);
    }
    std::vector<CFrameWnd*> frames;
    for (const auto& [owner, replaced] : replacedTables) {
        const auto window = static_cast<HWND>(const_cast<void*>(owner));
        if (auto* const frame = dynamic_cast<CFrameWnd*>(CWnd::FromHandlePermanent(window))) {
            frames.push_back(frame);
        }
    }
    for (CFrameWnd* const frame : frames) {
        Restore(frame->m_hAccelTable, nullptr, frame);
    }
}

BOOL HasShortcuts(const CMultiDocTemplate* documents, const CFrameWnd* frame) {
    if (!documents && !frame) {
        return FALSE;
    }
    const HACCEL table = documents ? documents->m_hAccelTable : frame->m_hAccelTable;
    return table || FindReplaced(OwnerOf(documents, frame), table);
}

// ---- from run to run ----

namespace {

class StoredShortcuts : public CObject {
public:
    void Serialize(CArchive& archive) override {
        for (Entries* const entries : {&original, &changed}) {
            archive.IsStoring() ? Write(archive, *entries) : Load(archive, *entries);
        }
    }

    /// What the user has changed, where the program's own entries are these by now.
    Entries ChangedFrom(const Entries& present) const { return MergeLists<KeysOfCommands>(original, changed, present); }
    void TakeIn(const StoredShortcuts& base, const StoredShortcuts& theirs) {
        changed = MergeLists<KeysOfCommands>(base.changed, changed, theirs.ChangedFrom(original));
    }

    Entries original;
    Entries changed;

private:
    static void Write(CArchive& archive, const Entries& entries) {
        archive.WriteCount(entries.size());
        for (const ACCEL& entry : entries) {
            archive << entry.fVirt << entry.key << entry.cmd;
        }
    }
    static void Load(CArchive& archive, Entries& entries) {
        entries.resize(archive.ReadCount());
        for (ACCEL& entry : entries) {
            archive >> entry.fVirt >> entry.key >> entry.cmd;
        }
    }
};

/// Does this for the frame and for all templates, with the name of each one's value.
bool ForEachTable(CFrameWnd& frame, UINT id,
                  const std::function<bool(const CString&, CMultiDocTemplate*, CFrameWnd*)>& work) {
    CString name;
    name.Format(u"Frame%u", id);
    bool isDone = work(name, nullptr, &frame);
    for (CMultiDocTemplate* const documents : GetMultiDocTemplates()) {
        name.Format(u"Documents%u", documents->m_nIDResource);
        isDone = work(name, documents, nullptr) && isDone;
    }
    return isDone;
}

HACCEL TableOf(const CMultiDocTemplate* documents, const CFrameWnd* frame) {
    return documents ? documents->m_hAccelTable : frame->m_hAccelTable;
}

constexpr LPCTSTR kShortcutsSection = u"ZAVUShortcuts";

}  // namespace

BOOL SaveAcceleratorTables(LPCTSTR profile, CFrameWnd& frame, UINT id) {
    const CString section = BuildRegistryPath(kShortcutsSection, profile);
    return ForEachTable(frame, id, [&](const CString& name, CMultiDocTemplate* documents, CFrameWnd* window) {
        const void* const owner = OwnerOf(documents, window);
        const HACCEL table = TableOf(documents, window);
        const Replaced* const replaced = FindReplaced(owner, table);
        if (!replaced) {
            return true;
        }
        const CZavuSettingsSection store(section, CZavuSettingsSection::kWrite, knownTables[owner]);
        StoredShortcuts shortcuts;
        shortcuts.original = replaced->original;
        shortcuts.changed = Read(table);
        return store && store->WriteShared(name, shortcuts);
    });
}

BOOL LoadAcceleratorTables(LPCTSTR profile, CFrameWnd& frame, UINT id) {
    const CString section = BuildRegistryPath(kShortcutsSection, profile);
    ForEachTable(frame, id, [&](const CString& name, CMultiDocTemplate* documents, CFrameWnd* window) {
        const void* const owner = OwnerOf(documents, window);
        const HACCEL table = TableOf(documents, window);
        // What the user has changed in this run is newer.
        if (FindReplaced(owner, table)) {
            return false;
        }
        const CZavuSettingsSection store(section, CZavuSettingsSection::kRead, knownTables[owner]);
        StoredShortcuts stored;
        StoredShortcuts present;
        present.original = present.changed = Read(table);
        const bool isStored = store->ReadObject(name, stored) != FALSE;
        if (isStored) {
            present.changed = stored.ChangedFrom(present.original);
            SetAcceleratorTableCopy(documents, present.changed.data(), static_cast<int>(present.changed.size()),
                                    window);
        }
        store->WriteShared(name, present);
        return isStored;
    });
    return CZavuSettingsSection(section, CZavuSettingsSection::kRead) ? TRUE : FALSE;
}

WCHAR CharacterOf(UINT virtualKey) {
    std::array<BYTE, 256> keys{};
    for (std::size_t key = 0; key < keys.size(); ++key) {
        const SHORT state = ::GetKeyState(static_cast<int>(key));
        keys[key] = static_cast<BYTE>((state < 0 ? 0x80 : 0) | (state & 1));
    }
    std::array<WCHAR, 2> text{};
    const int length =
        ::ToUnicodeEx(virtualKey, ::MapVirtualKey(virtualKey, 0), keys.data(), text.data(), text.size(), 0, nullptr);
    return length > 0 ? text[0] : 0;
}

BOOL IsCharacterKey(UINT virtualKey) {
    return CharacterOf(virtualKey) != 0;
}

UINT VirtualKeyToChar(UINT virtualKey) {
    // Letters and digits are their own keys; what the others make depends on the keyboard.
    if ((virtualKey >= 'A' && virtualKey <= 'Z') || (virtualKey >= '0' && virtualKey <= '9')) {
        return virtualKey;
    }
    CString text(CharacterOf(virtualKey), 1);
    return text.MakeUpper()[0];
}

std::u16string MnemonicsMeantBy(UINT virtualKey) {
    const auto latin = static_cast<WCHAR>(VirtualKeyToChar(virtualKey));
    const WCHAR typed = windows::CharacterTypedBy(virtualKey);
    std::u16string letters = CapitalsMeantBy(typed != 0 ? typed : latin);
    if (letters.find(latin) == letters.npos) {
        letters += latin;
    }
    return letters;
}
