// Menus and accelerator tables from resources.

#include <cstring>
#include <map>
#include <span>
#include <vector>

#include "platform/base/Resource.h"
#include "platform/base/String.h"
#include "platform/windows/Accelerator.h"
#include "platform/windows/Menu.h"

namespace {

/// Reads 16-bit units and never past the end: what is cut off reads as zeros.
class UnitReader {
public:
    explicit UnitReader(std::span<const std::byte> bytes) : bytes_(bytes) {}

    // A single byte left over counts as the end, so Next() never copies half a unit.
    bool AtEnd() const { return bytes_.size() < sizeof(WORD); }
    WORD Next() {
        if (AtEnd()) {
            return 0;
        }
        WORD unit;
        std::memcpy(&unit, bytes_.data(), sizeof unit);
        bytes_ = bytes_.subspan(sizeof unit);
        return unit;
    }
    // Reads up to the closing zero and takes that too. Text that is cut off ends as well, since
    // Next() then gives 0.
    CString Text() {
        CString text;
        while (const WORD unit = Next()) {
            text += static_cast<WCHAR>(unit);
        }
        return text;
    }

private:
    std::span<const std::byte> bytes_;
};

/// Flags, id (not for submenus), text; a submenu's items follow it. The last item of each level is marked.
HMENU ReadItems(UnitReader& reader) {
    const HMENU menu = CreatePopupMenu();
    WORD flags = 0;
    // Stops behind the marked item or, where the mark is missing, at the end of the data.
    while (!(flags & MF_END) && !reader.AtEnd()) {
        flags = reader.Next();
        const UINT itemFlags = flags & ~MF_END;
        const WORD id = flags & MF_POPUP ? WORD{0} : reader.Next();
        const CString text = reader.Text();
        if (flags & MF_POPUP) {
            // The submenu's items come next in the same reader, so the recursion must use them up
            // before this level reads on.
            AppendMenu(menu, itemFlags, reinterpret_cast<UINT_PTR>(ReadItems(reader)), text);
        } else {
            const bool separator = id == 0 && text.IsEmpty();
            AppendMenu(menu, separator ? itemFlags | MF_SEPARATOR : itemFlags, id, text);
        }
    }
    return menu;
}

}  // namespace

HMENU LoadMenu(HINSTANCE module, LPCTSTR name) {
    const std::span<const std::byte> data = FindResourceData(module, name, RT_MENU);
    if (data.empty()) {
        return nullptr;
    }
    UnitReader reader(data);
    reader.Next();  // the version: there is only one
    // The second unit counts the header bytes to skip: 4 skips two units, and so does 5. Comparing
    // with the size of a unit keeps the unsigned count from wrapping below 0.
    for (WORD skipped = reader.Next(); skipped >= sizeof(WORD); skipped -= sizeof(WORD)) {
        reader.Next();
    }
    return ReadItems(reader);
}

HACCEL LoadAccelerators(HINSTANCE module, LPCTSTR name) {
    const std::span<const std::byte> data = FindResourceData(module, name, RT_ACCELERATOR);
    if (data.empty()) {
        return nullptr;
    }
    static std::map<const std::byte*, HACCEL> loaded;
    // A reference into the map, so the table made below is kept for the next call with the same
    // data.
    HACCEL& table = loaded[data.data()];
    // Without a buffer the call gives the number of entries. At 0 the kept handle is of no use,
    // and the table is made again.
    if (!table || CopyAcceleratorTable(table, nullptr, 0) == 0) {
        constexpr BYTE known = FVIRTKEY | FNOINVERT | FSHIFT | FCONTROL | FALT;
        std::vector<ACCEL> entries;
        // An entry has four units: flags, key, command and one that the loop's step skips. 24
        // bytes give three entries.
        for (UnitReader reader(data); !reader.AtEnd(); reader.Next()) {
            const auto flags = static_cast<BYTE>(reader.Next() & known);
            const WORD key = reader.Next();
            entries.push_back({flags, key, reader.Next()});
        }
        table = CreateAcceleratorTable(entries.data(), static_cast<int>(entries.size()));
    }
    return table;
}
