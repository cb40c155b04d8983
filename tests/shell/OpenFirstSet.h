#pragma once

#include <filesystem>

#include "platform/base/files/Path.h"
#include "shell/recovery/DatabaseInfo.h"
#include "shell/recovery/MorlithSQLParser.h"

/// The parser has the first set of the backup afterwards, as after the wizard. `caption` is the set's name in the tree.
inline bool openFirstSet(CMorlithSQLParser& parser, const std::filesystem::path& file, LPCTSTR caption) {
    const CString path = FromHostPath(file.string());
    const CDatabaseInfo info(path);
    parser.SetSourceOptions(info.m_pSetList->GetHead()->m_nDataOffset, caption);
    DeleteSetList(info.m_pSetList);
    return parser.ReadDatabaseStructure(path, *info.m_pFile);
}
