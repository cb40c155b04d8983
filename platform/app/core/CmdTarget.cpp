/*
 * Finds and calls the handler for a command or notification, and manages the wait cursor. OnCmdMsg
 * splits the code, gets from knownMaps a map to start at, and searches from there towards the base
 * classes for an entry whose id range fits too, so a derived class wins over its base. The wait
 * cursor objects share a depth counter and the cursor that the outermost one saved.
 */
#include "platform/app/core/CmdTarget.h"

#include "platform/app/core/MapMemory.h"
#include "platform/app/core/Menu.h"
#include "platform/app/core/Wnd.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/queue/Messages.h"

IMPLEMENT_DYNAMIC(CCmdTarget, CObject)

namespace {

/// The first map, from the class's own on, that has an entry for this from any control.
const AFX_MSGMAP* FindMap(const AFX_MSGMAP* map, UINT message, int code) {
    for (; map; map = map->baseMap ? map->baseMap() : nullptr) {
        for (const AFX_MSGMAP_ENTRY* entry = map->entries; entry->handler; ++entry) {
            // The id is not compared here; OnCmdMsg checks the range itself.
            if (entry->message == message && entry->code == code) {
                return map;
            }
        }
    }
    return nullptr;
}

constinit MapMemory<const AFX_MSGMAP*, FindMap> knownMaps;

}  // namespace

const AFX_MSGMAP* CCmdTarget::GetMessageMap() const {
    return GetThisMessageMap();
}

const AFX_MSGMAP* CCmdTarget::GetThisMessageMap() {
    // The null handler of the one empty entry ends the search loops.
    static const AFX_MSGMAP_ENTRY entries[] = {{}};
    static const AFX_MSGMAP map = {nullptr, entries};
    return &map;
}

BOOL CCmdTarget::OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) {
    // The message travels in the high word of the code; a plain command has none there.
    UINT message = WM_COMMAND;
    if (code != CN_UPDATE_COMMAND_UI) {
        // A code of 0x004EFFFE gives the message 0x004E, WM_NOTIFY, and the code -2, whose sign
        // the cast to SHORT brings back. CN_UPDATE_COMMAND_UI is not packed this way and must stay
        // whole.
        const UINT carried = HIWORD(static_cast<DWORD>(code));
        message = carried ? carried : WM_COMMAND;
        code = static_cast<SHORT>(LOWORD(static_cast<DWORD>(code)));
    }
    const AFX_MSGMAP* map = knownMaps.Find(GetMessageMap(), message, code);
    for (; map; map = map->baseMap ? map->baseMap() : nullptr) {
        for (const AFX_MSGMAP_ENTRY* entry = map->entries; entry->handler; ++entry) {
            if (entry->message != message || entry->code != code || id < entry->firstId || id > entry->lastId) {
                continue;
            }
            if (info) {
                *info = {this, entry->handler};
                return TRUE;
            }
            LRESULT unused = 0;
            // The first fitting entry decides: when its handler answers FALSE, base maps are not
            // tried.
            return entry->handler(*this, {message, id, code, 0, 0, extra}, unused);
        }
    }
    return FALSE;
}

// ---- wait cursor ----

namespace {

int waitDepth = 0;
HCURSOR cursorBeforeWait = nullptr;

}  // namespace

CWaitCursor::CWaitCursor() {
    const HCURSOR former = ::SetCursor(::LoadCursor(nullptr, IDC_WAIT));
    // Only the outermost object saves the cursor, since a nested one would save the wait cursor
    // itself. With two objects the depth goes 1, 2, 1, 0, and the old cursor returns at 0.
    if (waitDepth++ == 0) {
        cursorBeforeWait = former;
    }
}

CWaitCursor::~CWaitCursor() {
    if (--waitDepth == 0) {
        ::SetCursor(cursorBeforeWait);
    }
}

void CWaitCursor::Restore() {
    ::SetCursor(::LoadCursor(nullptr, IDC_WAIT));
}
