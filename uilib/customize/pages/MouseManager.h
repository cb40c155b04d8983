#pragma once

#include <map>

#include "platform/base/objects/List.h"
#include "platform/base/objects/Object.h"
#include "platform/base/text/String.h"

/// Which command a double click runs, for each kind of view that the program has registered. The user chooses it on a
/// page of the customization sheet, which is there once the program has made this object. There is one at a time.
///
/// A view asks for its command when it is double-clicked. Of all this, only the commands are stored.
class CZavuMouseManager : public CObject {
    DECLARE_SERIAL(CZavuMouseManager)

public:
    CZavuMouseManager();
    ~CZavuMouseManager() override;

    /// `icon`: a resource, 0 for none.
    void RegisterView(LPCTSTR name, int view, UINT icon = 0);
    void ListViewNames(CStringList& names) const;
    /// -1 when there is no such view.
    int FindViewId(LPCTSTR name) const;
    UINT GetViewIcon(int view) const { return Find(m_icons, view); }

    /// 0: none.
    UINT GetDblClickCommand(int view) const { return Find(m_commands, view); }
    void SetDblClickCommand(int view, UINT command);

    /// Loading changes nothing unless all of the record can be read.
    void Serialize(CArchive& archive) override;

private:
    using Numbers = std::map<int, UINT>;

    static UINT Find(const Numbers& numbers, int view) {
        const auto found = numbers.find(view);
        return found == numbers.end() ? 0 : found->second;
    }

    std::map<CString, int> m_views;
    Numbers m_commands;
    Numbers m_icons;
};

/// Null while the program has none.
inline CZavuMouseManager* g_pMouseManager = nullptr;
