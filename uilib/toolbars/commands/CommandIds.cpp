#include "uilib/toolbars/commands/CommandIds.h"

#include "platform/app/core/Ids.h"
#include "uilib/toolbars/commands/UserToolsManager.h"

BOOL IsStandardCommand(UINT id) {
    constexpr UINT kFirstVerb = 0xE210;
    constexpr UINT kLastVerb = 0xE21F;
    return (id >= ID_FILE_MRU_FILE1 && id <= ID_FILE_MRU_FILE16) || (id >= kFirstVerb && id <= kLastVerb) ||
           IsSystemCommand(id) || id >= kFirstWindowListCommand || IsUserToolsEntry(id);
}

UINT PromptOf(UINT id) {
    constexpr UINT kWindowListPrompt = 0xEF1F;
    if (!IsRealCommand(id) || id == kCustomizeItemId) {
        return AFX_IDS_IDLEMESSAGE;
    }
    if (IsSystemCommand(id)) {
        return AFX_IDS_SCFIRST + ((id - kFirstSystemCommand) >> 4);
    }
    return id >= kFirstWindowListCommand ? kWindowListPrompt : id;
}
