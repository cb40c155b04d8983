#pragma once

#include "platform/app/dialogs/FindReplaceDialog.h"
#include "uilib/foundation/LifeToken.h"

/// The dialog that asks what to look for in a grid. It deletes itself after its window.
class CZavuGridFindDlg : public CFindReplaceDialog {
public:
    explicit CZavuGridFindDlg(const CWnd* grid) : m_Grid(grid) {}

    /// Null once the grid is gone.
    CWnd* GetGrid() const { return m_Grid; }

private:
    CZavuWeakPtr<CWnd> m_Grid;
};
