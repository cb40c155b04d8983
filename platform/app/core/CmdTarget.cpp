#include "platform/app/core/CmdTarget.h"

#include <array>

#include "platform/app/core/Menu.h"
#include "platform/app/core/Wnd.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/queue/Messages.h"

IMPLEMENT_DYNAMIC(CCmdTarget, CObject)

namespace {

bool HasEntry(const AFX_MSGMAP* map, UINT message, int code) {
    for (; map; map = map->baseMap ? map->baseMap() : nullptr) {
        for (const AFX_MSGMAP_ENTRY* entry = map->entries; entry->handler; ++entry) {
            if (entry->message == message && entry->code == code) {
                return true;
            }
        }
    }
    return false;
}

/// Whether there is an entry for this from any control. Of the thousands of notices a second, most concern nobody: what
/// was found is remembered.
bool MayTake(const AFX_MSGMAP* map, UINT message, int code) {
    struct Remembered {
        const AFX_MSGMAP* map = nullptr;
        UINT message = 0;
        int code = 0;
        bool mayTake = false;
    };
    static std::array<Remembered, 1024> cache;
    const UINT_PTR mixed = (reinterpret_cast<UINT_PTR>(map) >> 4) ^ message ^ (static_cast<UINT_PTR>(code) << 3);
    Remembered& place = cache[mixed % cache.size()];
    if (place.map != map || place.message != message || place.code != code) {
        place = {map, message, code, HasEntry(map, message, code)};
    }
    return place.mayTake;
}

}  // namespace

const AFX_MSGMAP* CCmdTarget::GetMessageMap() const {
    return GetThisMessageMap();
}

const AFX_MSGMAP* CCmdTarget::GetThisMessageMap() {
    static const AFX_MSGMAP_ENTRY entries[] = {{}};
    static const AFX_MSGMAP map = {nullptr, entries};
    return &map;
}

BOOL CCmdTarget::OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) {
    // The message travels in the high word of the code; a plain command has none there.
    UINT message = WM_COMMAND;
    if (code != CN_UPDATE_COMMAND_UI) {
        const UINT carried = HIWORD(static_cast<DWORD>(code));
        message = carried ? carried : WM_COMMAND;
        code = static_cast<SHORT>(LOWORD(static_cast<DWORD>(code)));
    }
    const AFX_MSGMAP* map = GetMessageMap();
    if (!MayTake(map, message, code)) {
        return FALSE;
    }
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
