#include "uilib/customize/pages/MouseManager.h"

#include "platform/base/objects/Archive.h"

IMPLEMENT_SERIAL(CZavuMouseManager, CObject, 1)

CZavuMouseManager::CZavuMouseManager() {
    g_pMouseManager = this;
}

CZavuMouseManager::~CZavuMouseManager() {
    if (g_pMouseManager == this) {
        g_pMouseManager = nullptr;
    }
}

void CZavuMouseManager::RegisterView(LPCTSTR name, int view, UINT icon) {
    m_views[name] = view;
    m_icons[view] = icon;
}

void CZavuMouseManager::ListViewNames(CStringList& names) const {
    names.RemoveAll();
    for (const auto& [name, view] : m_views) {
        names.AddTail(name);
    }
}

int CZavuMouseManager::FindViewId(LPCTSTR name) const {
    const auto found = m_views.find(name);
    return found == m_views.end() ? -1 : found->second;
}

void CZavuMouseManager::SetDblClickCommand(int view, UINT command) {
    if (command == 0) {
        m_commands.erase(view);
    } else {
        m_commands[view] = command;
    }
}

void CZavuMouseManager::Serialize(CArchive& archive) {
    if (archive.IsStoring()) {
        archive << static_cast<int>(m_commands.size());
        for (const auto& [view, command] : m_commands) {
            archive << view << command;
        }
        return;
    }
    int count = 0;
    archive >> count;
    Numbers commands;
    for (int entry = 0; entry < count; ++entry) {
        int view = 0;
        UINT command = 0;
        archive >> view >> command;
        commands[view] = command;
    }
    m_commands = std::move(commands);
}
