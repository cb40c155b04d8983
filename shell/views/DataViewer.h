#pragma once

#include "platform/app/controls/TreeCtrl.h"
#include "shell/frame/FrameMessages.h"

class CMorlithSQLParser;

/// Fills the object tree with what a backup set holds, and remembers where each category stands.
class CDataViewer {
public:
    virtual ~CDataViewer() = default;

    /// Adds the set below its caption. Does nothing without an engine object.
    void FillObjectTree(const CMorlithSQLParser* parser, CTreeCtrl& tree);

    // The categories, null until a set was filled in.
    HTREEITEM m_hTables = nullptr;
    HTREEITEM m_hRules = nullptr;
    HTREEITEM m_hDefaults = nullptr;
    HTREEITEM m_hProcedures = nullptr;
    HTREEITEM m_hSystemTables = nullptr;
    HTREEITEM m_hTriggers = nullptr;
    HTREEITEM m_hViews = nullptr;
    HTREEITEM m_hFunctions = nullptr;
    HTREEITEM m_hUserTypes = nullptr;
    /// The set's caption at the top level.
    HTREEITEM m_hRoot = nullptr;

    AbortCallback m_pfnAbort = nullptr;
    void* m_pAbortContext = nullptr;
};
