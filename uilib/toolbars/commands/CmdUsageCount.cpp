#include "uilib/toolbars/commands/CmdUsageCount.h"

#include "uilib/toolbars/ToolBar.h"

void CCmdUsageCount::CountCommand(UINT command) {
    if (CZavuToolBar::bCustomizeMode || !IsRealCommand(command) ||
        CZavuToolBar::alwaysShownCommands.contains(command) || IsStandardCommand(command)) {
        return;
    }
    m_counts.SetAt(command, GetCommandCount(command) + 1);
    ++m_nTotal;
}

void CCmdUsageCount::ClearCounts() {
    m_counts.RemoveAll();
    m_nTotal = 0;
}

UINT CCmdUsageCount::GetCommandCount(UINT command) const {
    UINT count = 0;
    m_counts.Lookup(command, count);
    return count;
}

BOOL CCmdUsageCount::IsFrequentlyUsed(UINT command) const {
    if (m_nTotal == 0) {
        return FALSE;
    }
    const ULONGLONG count = GetCommandCount(command);
    return nFrequentPercentage == 0 ? count > 0 : count * 100 / m_nTotal > nFrequentPercentage;
}

void CCmdUsageCount::Serialize(CArchive& archive) {
    if (archive.IsStoring()) {
        archive << m_nTotal;
    } else {
        archive >> m_nTotal;
    }
    m_counts.Serialize(archive);
}
