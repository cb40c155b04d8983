#pragma once

#include "platform/base/text/String.h"
#include "uilib/foundation/settings/SettingsSection.h"
#include "uilib/grid/GridTypes.h"

/// The part of a grid that keeps the user's arrangement of the columns, and the chooser's place, in the registry. Both
/// operations answer FALSE in a program without a workspace or a registry key. Only the owner calls them.
class CZavuGridState {
public:
    /// FALSE, and nothing changes, when what is stored is for another number of columns.
    virtual BOOL LoadState(LPCTSTR profile = nullptr, int index = 0);
    /// FALSE also for a grid without columns.
    virtual BOOL SaveState(LPCTSTR profile = nullptr, int index = 0);

protected:
    explicit CZavuGridState(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridState() = default;

private:
    void WriteTo(CZavuRegistry& store) const;
    BOOL ReadFrom(const CZavuRegistry& store);

    CZavuGridCtrl& m_Grid;
    CZavuSettingsSection::Known m_Known;
};
