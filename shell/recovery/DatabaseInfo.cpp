#include "shell/recovery/DatabaseInfo.h"

#include <memory>

#include "engine/Errors.h"
#include "engine/container/BackupFile.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/files/Path.h"
#include "platform/base/text/HostText.h"
#include "shell/recovery/FileManager.h"

namespace {

/// The same everywhere, and free of "-" and "(": captions are cut there.
CString DateText(const engine::DateTime& date) {
    if (date.year == 0) {
        return {};
    }
    static constexpr LPCTSTR kMonths[] = {u"Jan", u"Feb", u"Mar", u"Apr", u"May", u"Jun",
                                          u"Jul", u"Aug", u"Sep", u"Oct", u"Nov", u"Dec"};
    const bool isMonth = date.month >= 1 && date.month <= 12;
    constexpr int kNoon = 12;
    const int hour = date.hour % kNoon;
    CString text;
    text.Format(u"%02d %s %04d %02d:%02d:%02d %s", date.day, isMonth ? kMonths[date.month - 1] : u"???", date.year,
                hour ? hour : kNoon, date.minute, date.second, date.hour < kNoon ? u"AM" : u"PM");
    return text;
}

LPCTSTR TypeText(const engine::BackupSet& set) {
    if (set.isCopyOnly) {
        return u"Copy Only BackUp";
    }
    switch (set.kind) {
        case engine::SetKind::Full:
            return u"Full BackUp";
        case engine::SetKind::Differential:
            return u"Differential BackUp";
        default:
            return u"";
    }
}

/// One that has lost its own is called by its database, or by its place in the file: nobody sees or finds an empty
/// line.
CString NameOf(const engine::BackupSet& set, int place) {
    CString name(set.name.empty() ? set.databaseName.c_str() : set.name.c_str());
    if (name.Trim().IsEmpty()) {
        name.Format(u"Backup %d", place);
    }
    return name;
}

}  // namespace

ULONGLONG CDatabaseInfo::DataOffset(const engine::BackupSet& set) {
    return set.pages.empty() ? 0 : set.pages.front().offset;
}

std::unique_ptr<CSetName> CDatabaseInfo::Describe(const engine::BackupSet& set, int place) {
    auto name = std::make_unique<CSetName>();
    name->m_strName = NameOf(set, place);
    name->m_strDate = DateText(set.date);
    name->m_strType = TypeText(set);
    name->m_wDatabaseVersion = set.databaseVersion;
    name->m_nDataOffset = DataOffset(set);
    if (!set.pages.empty()) {
        name->m_nDataLength = set.pages.back().offset + set.pages.back().length - set.pages.front().offset;
    }
    return name;
}

CDatabaseInfo::CDatabaseInfo(const CString& path, bool isAdvancedScan, engine::Progress* progress)
    : m_pSetList(new CSetList) {
    if (CFileManager::IsMissing(path)) {
        AfxMessageBox(u"file inaccessible");
        return;
    }
    try {
        m_pFile = std::make_shared<const engine::BackupFile>(ToHostPath(path.View()), progress,
                                                             engine::scanFor(isAdvancedScan));
        for (const engine::BackupSet& set : m_pFile->sets()) {
            m_pSetList->AddTail(Describe(set, static_cast<int>(m_pSetList->GetCount()) + 1).release());
        }
    } catch (const engine::Refused& refused) {
        m_strLastError = FromUtf8(refused.what());
    } catch (const engine::Stopped&) {
        m_bStopped = true;
    }
}

void DeleteSetList(CSetList* sets) {
    if (!sets) {
        return;
    }
    for (CSetName* set : *sets) {
        delete set;
    }
    delete sets;
}
